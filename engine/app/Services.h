// How each service goes back to its first state. Only resetServices() calls these.
#pragma once

namespace engine {

void resetFiles();
void resetSettings();
void resetCredentials();
void resetRenderer();
void resetTextures();
void resetSpriteFrames();

} // namespace engine
