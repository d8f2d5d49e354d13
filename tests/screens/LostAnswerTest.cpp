#include "LiveKit.h"

#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "player/Player.h"

// What was paid for is there in the end, it was paid for once, and the screen's buttons work again.
class LostAnswer : public LiveKit {
protected:
    void lose(const char* fault) { local->game.faults.add(server::Fault::parse(fault)); }
    void tryAgain()
    {
        ASSERT_TRUE(playUntilLate([this] { return popupName() == "popup_net_error"; }));
        press(22007003);
        play(2);
        EXPECT_EQ(popupName(), "");
    }
    void sweep()
    {
        press(2007004);
        if (popupName() != "")
            press(22007002);
    }
    template <class Condition>
    bool playUntilLate(Condition condition)
    {
        for (int second = 0; second < 20 && !condition(); ++second)
            play(1);
        return condition();
    }
};

TEST_F(LostAnswer, ASummonOutlivesTheConnection)
{
    signIn();
    layouts().openScene(SCENE_GACHA, false, false);
    play(2);
    const int crystals = mine().purse.crystals;
    lose("silence:157");
    press(2007002);
    ASSERT_EQ(hub->getNetDelayedCmd(), 158);
    play(1);
    hub->Network_GiveUp();
    ASSERT_EQ(popupName(), "gameserver_ConnectFail.xml");
    press(22007002);
    play(3);
    EXPECT_EQ(popupName(), "");
    EXPECT_LE(mine().purse.crystals, crystals);
    expectTheSame();
}

TEST_F(LostAnswer, ASweepIsCountedAndItsButtonsComeBack)
{
    signIn();
    installScreens();
    const MapInfoEnterParam stage = stageOfItemSource(7);
    open<MapInfoLayer, SCENE_MAP_INFO>(reinterpret_cast<const char*>(&stage));
    play();
    const int stamina = mine().GetCurrentStamina();
    lose("silence:483");
    sweep();
    play(17);
    EXPECT_LT(mine().GetCurrentStamina(), stamina);
    expectTheSame();
    const int left = mine().GetCurrentStamina();
    sweep();
    play(2);
    EXPECT_LT(mine().GetCurrentStamina(), left);
}

TEST_F(LostAnswer, TheRuinsAskForTheirLimitsAgain)
{
    signIn();
    lose("silence:381");
    layouts().openScene(SCENE_HISTORIC_SITE, false, false);
    tryAgain();
    EXPECT_EQ(hub->getNetDelayedCmd(), 0);
    EXPECT_EQ(hub->getCntNetWaitRetry(), 0);
}
