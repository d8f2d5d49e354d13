// How each service goes back to its first state. Only resetServices() calls these, in this order.
#pragma once

namespace engine {

void resetDirector();
void resetActions();
void resetScheduler();
void resetDispatcher();
void resetNotifications();
void resetFiles();
void resetSettings();
void resetCredentials();
void resetScripts();
void resetArmatures();
void resetAudio();
void resetRenderer();
void resetTextures();
void resetSpriteFrames();
void resetFonts();

} // namespace engine
