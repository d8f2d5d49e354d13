#pragma once

// Plays the app's Java side on a desktop: grants what start-up asks for, and sells without a store.
void connectDesktopDevice();
