#pragma once

// Lets the bridges to the app's Java side see what they need of the hub.
void installBridgeHub();
void removeBridgeHub();
