// The application object: settles language, region and resources at launch and opens the logo scene.
#pragma once

#include "engine/app/Application.h"
#include "engine/event/Events.h"

class GameApplication : public engine::Application {
public:
    GameApplication() = default;
    ~GameApplication() override;

    static void bindXXOSFuncPtr(int (*function)(int, const char*, int, int, const char*));
    static void setResourcePath();

    bool launched() override;
    void toBackground() override;
    void toForeground() override;

private:
    engine::EventListenerRef sceneDestructListener_;
};
