#include "LiveKit.h"

#include "data/TrialsTowerInfoMgr.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "game/system/adventure/TeamEntry.h"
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
    void pressAtOnce(int tag) // without waiting for an answer
    {
        if (Node* button = findButton(layouts().getScene(), tag)) {
            engine::dispatcher().touchBegan(1, button->toWorld({button->width() / 2, button->height() / 2}));
            app->frame(0);
            engine::dispatcher().touchEnded(1, button->toWorld({button->width() / 2, button->height() / 2}));
            app->frame(0);
        }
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

TEST_F(LostAnswer, AHiredClimberIsPaidOnce)
{
    constexpr std::int64_t lender = 7;
    signIn();
    hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
    play();
    local->world.guilds.Register_GuildMercenaryData(
        mine().guild.uniqueNumber, lender, {*theirs().GetCharacter(1), 1, 0});
    layouts().openScene(SCENE_TOWER, false, false);
    play(2);
    CTeamSetMgr::save(BATTLE_TOWER, {9, 2, 4, 5});
    press(2007004);
    press(22007007);
    ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
    play(1.5);
    press(2007007);
    play(1);
    pressInRow({10000, 10000, 10000, 500000}, 0, 3007005);
    const int money = mine().purse.gameMoney;
    lose("silence:167");
    press(4007002);
    press(22007002);
    tryAgain();
    const int left = mine().purse.gameMoney;
    EXPECT_LT(left, money);
    press(4007002);
    EXPECT_EQ(textAt({9002}), "0") << "he is hired";
    press(22007002);
    ASSERT_TRUE(playUntilLate([this] { return hub->getIsInLuaBattle(); }));
    EXPECT_EQ(mine().purse.gameMoney, left);
    EXPECT_EQ(theirs().purse.gameMoney, left);
}

// Another keeper and another top reward are paid once, however often the player presses.
TEST_F(LostAnswer, ASecondPressInTheTowerPaysNothing)
{
    signIn();
    layouts().openScene(SCENE_TOWER, false, false);
    play(2);
    press(2007004);
    const auto pressTwice = [this](int opener) {
        for (int time = 0; time < 2; ++time) {
            pressAtOnce(opener);
            pressAtOnce(22007002);
        }
        play(2);
        EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    };
    const int price = CInfoMgr::GetInstance()->GetLastInfos()->trialsTower->GetTrialsTowerFixedRewardInitPrice(1);
    int crystals = mine().purse.crystals;
    pressTwice(22007006);
    EXPECT_EQ(mine().purse.crystals, crystals - price);
    press(22007002); // the level
    press(22007002);
    play(2);
    press(2007004);
    crystals = mine().purse.crystals;
    pressTwice(22007008);
    EXPECT_EQ(mine().purse.crystals,
        crystals - CInfoMgr::GetInstance()->GetLastInfos()->trialsTower->GetTrialsTowerDeckInitPriceInfo(0));
}

// The chest of a won floor: the player presses on, or the answer is lost.
TEST_F(LostAnswer, TheTowerGoesOnAfterAWonFloor)
{
    signIn();
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
    play();
    layouts().openScene(SCENE_TOWER, false, false);
    play(2);
    for (int floor = 0; floor < 2; ++floor) {
        SCOPED_TRACE(floor);
        press(2007004);
        pressBack();
        TowerBattleResult won;
        won.isWin = true;
        for (std::size_t place = 0; place < kDeckSize; ++place)
            won.enemyIds[place] = theirs().tower.enemies[floor].characters[place].id;
        hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_ATTACK_RESULT(won);
        play(1);
        if (floor == 0)
            lose("silence:171");
        layer().notifyEnter(true);
        if (floor == 0) {
            tryAgain();
        } else {
            pressAtOnce(4007003); // the shop
            play(2);
            if (layouts().topSceneTag() == SCENE_STORE) {
                layouts().CloseScene(false, 1);
                play(2);
            }
        }
        play(2);
        if (popupName() != "")
            press(22007001);
        play(2);
        look("tower_after_chest");
        EXPECT_EQ(theirs().tower.receivedRewards, floor + 1);
        EXPECT_EQ(mine().GetPointValue(POINT_TOWER_MEDAL), theirs().GetPointValue(POINT_TOWER_MEDAL));
        expectTheSame();
    }
    press(2007004);
    EXPECT_EQ(popupName(), "PopupTowerAttack.xml");
    EXPECT_TRUE(isShown({20000, 22007007}) || isShown({22007006})) << "the third floor can be fought for";
}

TEST_F(LostAnswer, AChapterRewardIsTakenOnce)
{
    constexpr int claim = 6007010;
    signIn();
    layouts().openScene(SCENE_MAP, false, false);
    play(2);
    while (!findButton(layouts().getScene(), claim)) // a finished chapter
        press(6007004);
    const int crystals = mine().purse.crystals;
    lose("silence:554");
    press(claim);
    tryAgain();
    EXPECT_GT(mine().purse.crystals, crystals);
    EXPECT_EQ(theirs().purse.crystals, mine().purse.crystals);
    EXPECT_FALSE(findButton(layouts().getScene(), claim));
}
