#pragma once

// Hangs the screens into the hub and makes them known by their numbers. Programs call it once, before the first frame.
void installScreens();
