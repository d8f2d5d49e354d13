// Where a new account meets the game: an empty black stage on which the tutorial tells its first group, the story.
#pragma once

#include "AbsScene.h"

class PrologLayer : public AbsLayer {
public:
    PrologLayer();
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void notifyEnter(bool returning) override;

private:
    void _checkStartTutoral();
    void _startTutorial();
    void skip();
    void cb_endOfProlog();
};

using PrologScene = ScreenScene<PrologLayer, SCENE_PROLOG>;
