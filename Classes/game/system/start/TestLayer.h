// For developers: each press shows the next hero illustration.
#pragma once

#include "AbsScene.h"

class TestLayer : public AbsLayer {
public:
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
};

using TestScene = ScreenScene<TestLayer, SCENE_TEST>;
