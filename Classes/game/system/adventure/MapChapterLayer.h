// All chapters in one picture: those behind the player, the one he plays, and those still locked. A chapter opens the
// world map there. The story before the first chapter can be seen again.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/PrologueReplay.h"

bool isSceneBelow(int sceneTag); // directly below the top one

class MapChapterLayer : public AbsLayer {
public:
    static int s_eLinkType; // CMapLinkInfo::ELINK_TYPE: the road that this screen and the world map show
    static void install(); // answers for who doesn't know this screen

    void initData(const char* param) override; // any text: a chapter has just been completed
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    bool onBackKey_released() override;

private:
    void showChapters();
    void openMap(int chapter);
    void askForReview();

    int current_ = 0; // chapter
    bool asksReview_ = false;
    engine::WeakPtr<PrologueReplay> prologue_; // while it is told
};

using MapChapterScene = ScreenScene<MapChapterLayer, SCENE_MAP_CHAPTER>;
