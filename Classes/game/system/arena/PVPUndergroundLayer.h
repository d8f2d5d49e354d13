// The dark ruins: one guarded floor after the other, each with a reward that is taken once. The walls move slower than
// the list, and clouds drift by.
#pragma once

#include "AbsScene.h"

class PVPUndergroundLayer : public AbsLayer {
public:
    static void install(); // the reward of the last floor comes while other screens are on top

    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void notifyEnter(bool returning) override;

private:
    Node* panel() const;
    int floorCount() const;
    void showFloors();
    void fillFloor(Node& row, int floor);
    void scrollToNext();
    void moveBackground();
    void _showRulePopup();
    void _showRewardPopup();

    int toldFloor_ = 0; // the last one whose reward was shown
};

using PVPUndergroundScene = ScreenScene<PVPUndergroundLayer, SCENE_PVP_UNDERGROUND>;
