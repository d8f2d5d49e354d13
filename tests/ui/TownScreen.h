// A screen with the top bar, in the sample world, for tests of what every screen can show.
#pragma once

#include "manager/EffectManager.h"
#include "ui/ScreenKit.h"

class Town : public AbsLayer {
public:
    void initMenu(Sprite*, Sprite* menu, Sprite*) override
    {
        layouts().createLayer(menu, "MainUIMenuTest.xml");
        updateTopMenuData(nullptr);
    }
    void callFuncRankUpORUnlockEffectEnd() override { ++presentationsEnded; }
    int presentationsEnded = 0;
};

class TownKit : public ScreenKit {
protected:
    TownKit()
    {
        enterWorld();
        hub->setRegionString("us");
        signIn(77, 88);
        hub->GetPlayer()->purse.level = 1;
    }
    Town& enterTown()
    {
        for (const char* file : {"e/effect_main_ui.xml", "e/effect_team_rankup.xml"})
            effects().LoadXML(file);
        return open<Town, SCENE_STORE>();
    }
};
