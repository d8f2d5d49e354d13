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
    resetArmatures();
    resetAudio();
    Object::destroyDropped();
}

} // namespace engine
