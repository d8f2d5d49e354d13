/*
 * Puts the services back one after another, then destroys dropped objects last, so that those the
 * resets let go are included.
 */
#include "engine/app/Services.h"

#include "engine/app/Application.h"

namespace engine {

void resetServices()
{
    resetDirector();
    resetActions();
    resetScheduler();
    resetDispatcher();
    resetNotifications();
    resetFiles();
    resetSettings();
    resetCredentials();
    resetScripts();
    resetArmatures();
    resetAudio();
    resetRenderer();
    resetTextures();
    resetSpriteFrames();
    resetFonts();
    Object::destroyDropped();
}

} // namespace engine
