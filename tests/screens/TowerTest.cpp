/*
 * Tests the tower screen in two ways. The first test plays a floor against a live server and
 * compares the player's data on both sides. The others call openAlone and then feed the screen
 * handmade answers through load, which describes the player's heroes, the floor's keeper and the
 * end of loading. What the screen asks for next, read with sentIds, shows what it made of them.
 */
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/challenge/TowerLayer.h"
#include "net/ReplyIds.h"
#include "screens/LiveKit.h"

namespace {

enum Button {
    PlainFloor = 2007002,
    Here = 2007004,
    Reset = 4007004,
    Ok = 22007002,
    Fight = 22007007,
    Other = 22007008
};

// The defaults describe a tower just begun, so a test names only what differs. The conversion lets
// a Status be handed to tell as a finished packet.
struct Status {
    int difficulty = 1;
    int floor = 0;
    int marker = 0;
    ST_Point topReward{};
    std::vector<ST_CharacterBattleStatusWithCharacterUniqueNumber> heroes{};

    operator PacketWriter() const
    {
        PacketWriter out;
        out.i32(1).u8(0).u8(static_cast<std::uint8_t>(difficulty)).u8(static_cast<std::uint8_t>(floor));
        out.u8(static_cast<std::uint8_t>(marker)).i16(0).i16(0).put(topReward).put(topReward);
        out.u16(static_cast<std::uint16_t>(heroes.size())).zeros(160);
        // The heroes are copied byte for byte. sizeof doesn't evaluate heroes[0], so an empty list
        // is fine and adds nothing.
        return out.raw(heroes.data(), heroes.size() * sizeof heroes[0]);
    }
};

// stated is the number of keepers the packet claims, while exactly one is written. A life of 0
// throughout means a beaten team, and -1 one that hasn't been beaten.
PacketWriter keeperOf(int floor, int life, std::uint8_t stated = 1)
{
    ST_TrialsTower_EnemyPlayerInfo enemy;
    enemy.player.uniqueNumber = 5;
    enemy.characters[2].id = 9; // there are gaps in a team
    enemy.characters[4].id = 1;
    for (auto& status : enemy.statuses)
        status.life = life;
    return PacketWriter().u8(stated).u8(static_cast<std::uint8_t>(floor)).u16(0).put(enemy);
}

PacketWriter chest(ST_Point reward, int money, int medals)
{
    return PacketWriter().i32(1).i32(money).put(reward).u16(static_cast<std::uint16_t>(medals));
}

}

class Below : public AbsLayer { };

class TowerTest : public LiveKit {
protected:
    TowerLayer& openAlone()
    {
        enterWorld();
        HubTest::signIn(77, 88);
        connectToGame();
        TowerLayer::install();
        // A scene lies underneath, so leaving the tower has somewhere to go.
        open<Below, SCENE_TEST>();
        auto& tower = open<TowerLayer, SCENE_TOWER>();
        reply(reply::TowerOwnHeroes, Status{}); // it is awaited
        EXPECT_TRUE(eventually([&] { return frame(), tower.towerDifficulty() == 1; }));
        // Throws away what opening the screen has sent, so that tests see only their own packets.
        sent();
        return tower;
    }
    void load(const Status& status, int floor, int life)
    {
        tell(reply::TowerOwnHeroes, status);
        tell(reply::TowerEnemies, keeperOf(floor, life));
        tell(reply::TowerLoaded);
    }
};

TEST_F(TowerTest, AFloorIsWonAndWoundsStay)
{
    constexpr HeroIds team{9, 2, 1, 4, 5};
    signIn();
    layouts().openScene(SCENE_SYSTEM, false, false);
    settle();
    layouts().openScene(SCENE_TOWER, false, false);
    settle();
    play(1);
    look("tower_new");
    press(Here);
    look("tower_levels");
    press(22007005);
    press(Ok);
    play(1);
    press(Here);
    look("tower_keeper");
    press(Other);
    look("tower_other");
    const int crystals = mine().purse.crystals;
    press(Ok);
    play(1);
    EXPECT_LT(mine().purse.crystals, crystals);
    // The game's own purse and the server's must agree, so the price was taken once on each side.
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);

    for (const int id : team) // whatever luck they have
        mine().GetCharacter(id)->level = 100;
    CTeamSetMgr::save(BATTLE_TOWER, team);
    press(Fight);
    ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
    play(1.5);
    press(4007002);
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    // Gives the battle at most 300 seconds. The check that follows then reports a battle that
    // never ended.
    for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT);
    play(5);
    const int medals = static_cast<int>(mine().GetPointValue(POINT_TOWER_MEDAL));
    layouts().CloseScene(false, 1);
    play(2);
    auto& tower = layer<TowerLayer>();
    EXPECT_EQ(popupName(), "PopupTowerReward.xml");
    look("tower_reward");
    EXPECT_GT(mine().GetPointValue(POINT_TOWER_MEDAL), medals);
    EXPECT_EQ(mine().GetPointValue(POINT_TOWER_MEDAL), theirs().GetPointValue(POINT_TOWER_MEDAL));
    press(22007012);
    look("tower_again");
    press(Ok);
    play(1);
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    press(22007001);
    play(3);
    look("tower_second");
    // The server has noted all five heroes who fought, and the screen must show each with the life
    // the server kept.
    ASSERT_EQ(theirs().tower.usedCharacters.size(), team.size());
    for (const auto& used : theirs().tower.usedCharacters)
        EXPECT_EQ(tower.towerStatus(used.characterId)->life, int{used.status.life});
    press(Here);
    EXPECT_EQ(TowerLayer::getCurFloor(), 1);
}

TEST_F(TowerTest, ABattleIsRememberedByHero)
{
    openAlone();
    // Hero 9 is listed twice, and the later entry wins: 50, not 100.
    load({.heroes = {{9, {100, 0, 0}}, {9, {50, 0, 0}}}}, 0, -1);
    EXPECT_EQ(layer<TowerLayer>().towerStatus(9)->life, 50);
    EXPECT_FALSE(layer<TowerLayer>().towerStatus(1));

    TowerBattleResult lost;
    lost.ownIds[0] = 9;
    lost.own[0].life = 7;
    lost.ownIds[1] = 4;
    lost.mercenaryOwner = 3;
    // Slot 1 holds a hero borrowed from player 3, so the wounds of hero 4 must not be noted among
    // the player's own.
    lost.mercenarySlot = 1;
    // The battle numbers enemies without gaps, so results are matched by hero id. Hero 1 is first
    // in the battle but stands in slot 4 of the keeper's team, and that is where the 20 belongs.
    lost.enemyIds[0] = 1; // battles close the gaps
    lost.enemies[0].life = 20;
    screenServices().setBattleResInfo(lost);
    EXPECT_EQ(layer<TowerLayer>().towerStatus(9)->life, 7);
    EXPECT_FALSE(layer<TowerLayer>().towerStatus(4)) << "not one of the player's own";
    const auto keeper = layer<TowerLayer>().teamOpponent();
    EXPECT_EQ(int{keeper->statuses[4].life}, 20);
    EXPECT_EQ(int{keeper->statuses[2].life}, -1);
}

TEST_F(TowerTest, AChestThatWasNeverOpenedIsOpenedOnTheNextVisit)
{
    openAlone();
    load({}, 0, -1);
    EXPECT_EQ(sentIds(), "");
    // The keeper is beaten but the marker hasn't moved past floor 0, so the chest is still due and
    // the screen asks for it with 171.
    load({}, 0, 0);
    EXPECT_EQ(sentIds(), "171 ");
    // A 0 is a refusal. The screen then loads the tower afresh with 161, and the next load must
    // not ask for the chest again.
    tell(reply::TowerRewarded, PacketWriter().i32(0));
    EXPECT_EQ(sentIds(), "161 ") << "another screen may have heard of it";
    hub->on_received_wait_packet();
    load({}, 0, 0);
    EXPECT_EQ(sentIds(), "") << "it isn't asked for again and again";
    // Floor 14 is the top. A marker of 15 lies beyond it, so its chest has been opened and nothing
    // is left to ask for.
    load({.floor = 14, .marker = 15}, 14, 0);
    EXPECT_EQ(sentIds(), "") << "the tower is climbed";
    tell(reply::TowerEnemies, keeperOf(15, 0, 200)); // more than it brings, for a floor that doesn't exist
}

TEST_F(TowerTest, TheWayUpGoesOnWithoutASecondChest)
{
    openAlone();
    load({}, 0, 0);
    tell(reply::TowerRewarded, chest({POINT_CRYSTAL, 0, 0}, 100, 0));
    // Gives the player crystals enough, so the request for a second chest really goes out.
    AbsLayer::player()->purse.crystals = 10000;
    sent();
    press(22007012);
    press(Ok);
    EXPECT_EQ(sentIds(), "516 ");
    // When the second chest is refused, the tower is loaded again and the player can go on.
    tell(reply::TowerRepeatRewarded, PacketWriter().i32(0));
    EXPECT_EQ(sentIds(), "161 ");
}

TEST_F(TowerTest, TheTopHasARewardOfItsOwn)
{
    struct Case {
        const char* name;
        int difficulty;
        ST_Point reward;
        const char* popup;
    };
    openAlone();
    // The marker equals the top floor, so its chest is still closed. Difficulty and top reward
    // then decide the popup, and without a top reward the ordinary small one appears.
    for (const Case& c : {
             Case{"normal", 1, {POINT_CRYSTAL, 5, 0}, "FacebookBoastingBannerPopup.xml"},
             Case{"hard", 2, {POINT_CRYSTAL, 5, 0}, "PopupTowerTopFloorReward.xml"},
             Case{"heroic without one", 3, {}, "PopupTowerReward_small.xml"},
         }) {
        SCOPED_TRACE(c.name);
        load({.difficulty = c.difficulty, .floor = 14, .marker = 14, .topReward = c.reward}, 14, 0);
        tell(reply::TowerRewarded, chest({POINT_CRYSTAL, 3, 0}, 100, 0));
        EXPECT_EQ(popupName(), c.popup);
        look(c.name);
        // A popup left open would still be on top when the next round looks for its own.
        layer().clearPopup();
    }
}

TEST_F(TowerTest, AnAnswerThatAnotherScreenHearsIsLoaded)
{
    openAlone();
    load({}, 0, 0);
    sent();
    // The request for the chest is still unanswered when the player leaves, so the data is loaded
    // anew with packet 8.
    pressBack();
    EXPECT_EQ(sentIds(), "8 ");
}

TEST_F(TowerTest, LeavesWhenThereIsNobodyToFight)
{
    openAlone();
    const std::size_t screensBefore = layouts().sceneCount();
    press(Reset);
    EXPECT_EQ(popupName(), "PopupMiniOkCancel.xml");
    press(22007001);
    // Once the heroes are refused the reset button does nothing, and within 3 seconds the screen
    // closes by itself.
    tell(reply::TowerOwnHeroes, PacketWriter().i32(0));
    press(Reset);
    EXPECT_EQ(popupName(), "");
    step(3);
    EXPECT_LT(layouts().sceneCount(), screensBefore);
}
