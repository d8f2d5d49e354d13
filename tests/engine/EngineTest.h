// Whole frames without a window, from a clean start.
#pragma once

#include "engine/app/Application.h"
#include "engine/scene/Director.h"

#include <gtest/gtest.h>

namespace engine {

class EngineTest : public testing::Test {
protected:
    // The body runs once app exists, and that of the destructor while it still does, so both
    // resets happen within its life. No test inherits services from the one before.
    EngineTest() { resetServices(); }
    ~EngineTest() override { resetServices(); }

    void frame(double dt = 0.1) { app.frame(dt); }
    void frames(int count, double dt = 0.1)
    {
        for (int i = 0; i < count; ++i)
            frame(dt);
    }
    RefPtr<Scene> showScene()
    {
        // The frame without time gives the director its turn to take up the scene before the test
        // goes on.
        auto scene = Scene::create();
        director().replace(scene);
        frame(0);
        return scene;
    }

    Application app;
};

} // namespace engine
