/*
 * Tests the forest, where teams gather and players rob each other. Some tests play against the
 * local server and compare the player's data on both sides; others open the screen alone and hand
 * in the answers themselves, which gives them control over lost, late and repeated ones. Searched
 * enemy, loot and gather slots live in the player's data, and the screen has to follow them
 * through reloads and broken connections. One table checks the sum that a robber gets by itself.
 */
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/challenge/MysteriousForestLayer.h"
#include "lib/Edition.h"
#include "net/ReplyIds.h"
#include "screens/LiveKit.h"

namespace {

enum Button { Ok = 22007002 };

}

// Lies under the forest in the tests without a server, so that leaving has somewhere to lead.
class Below : public AbsLayer { };

// enterForest() goes through the local server, openAlone() does without it, and findGold()
// continues from openAlone() with an enemy found.
class ForestTest : public LiveKit {
protected:
    // enterForest() changes the edition, which outlives the test.
    ~ForestTest() override { setEdition("ko"); }

    void enterForest()
    {
        // Set before signing in, so that both sides work with the same edition from the first
        // packet.
        setEdition("us"); // as the local server has it
        signIn();
        layouts().openScene(SCENE_SYSTEM, false, false);
        settle();
        layouts().openScene(SCENE_MYSTERIOUS_FOREST, false, false);
        settle();
        play(1);
    }
    void openAlone()
    {
        enterWorld();
        connectToGame();
        // Named in full because the signIn() used above is the one that goes to the server.
        HubTest::signIn(77, 88);
        copyText(hub->GetPlayer()->profile.nickName, "Robin");
        hub->GetPlayer()->grant(POINT_GAME_MONEY, 100000);
        hub->GetPlayer()->purse.forestStamina.stored = 30;
        hub->GetPlayer()->profile.profileImage = 9;
        hub->GetPlayer()->purse.level = 40;
        open<Below, SCENE_TEST>();
        open<MysteriousForestLayer, SCENE_MYSTERIOUS_FOREST>();
        // Drops the requests sent while opening, so later checks see just their own.
        sent();
        reply(reply::ForestLoaded, {}); // it is awaited
        // Draws a frame and then looks, until the empty answer has opened the forest.
        EXPECT_TRUE(eventually([&] { return frame(), hub->GetPlayer()->forest.isOpen; }));
    }
    void findGold()
    {
        ST_MysteriousForest_GatherStatusWithPlayerData enemy;
        enemy.gather.type = enemy.gather.tree = 1;
        enemy.gather.robDeadline = static_cast<std::int32_t>(Player::getCurrentTimeT()) + 1000;
        // The fourth place, with the first three empty, so a screen that looks at the first one
        // alone finds nobody.
        enemy.gather.characters[3].id = 9; // alone, and not in the first place
        // The packet below carries no more than a number, so the enemy must be in the player's
        // data before it arrives.
        ASSERT_TRUE(mine().SetMysteriousForest_EnemySearch_Result(1, "Lantern", enemy));
        ASSERT_GT(mine().forest.searched->value, 0);
        tell(reply::ForestEnemyFound, PacketWriter().i32(1));
        step(1);
    }
    void chooseTeam(const HeroIds& team, int kind)
    {
        for (const int id : team) // whatever luck they have
            mine().GetCharacter(id)->level = 100;
        CTeamSetMgr::save(kind, team);
    }
};

TEST_F(ForestTest, AGathererIsRobbed)
{
    enterForest();
    look("forest_start");
    press(2007004);
    step(1);
    look("forest_search");
    play(4);
    ASSERT_TRUE(mine().forest.searched);
    look("forest_found");
    press(4007002);
    look("forest_enemy");
    // Saved before the team screen opens, which then has it ready.
    chooseTeam({9, 2, 1, 4, 5}, BATTLE_ROBBERY);
    press(Ok);
    ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
    play(1.5);
    press(4007002);
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    // The battle plays by itself; 300 seconds are the limit for it.
    for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT);
    play(5);
    layouts().CloseScene(false, 1);
    play(2);
    look("forest_won");
    press(4007005);
    play(0.6);
    look("forest_carried");
    play(4);
    look("forest_after");
    // What the player was given has to match the server's books.
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);
}

TEST_F(ForestTest, ATeamGathersAndIsFound)
{
    constexpr int hour = 3600;
    std::time_t later = 0;
    // Real time plus a jump, so time goes on running between the jumps.
    CLocalTimer::setDeviceClock([&] { return std::time(nullptr) + later; });
    enterForest();
    press(2007002);
    look("forest_trees");
    press(22007003); // three hours
    ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
    play(1.5);
    for (int place = 0; place < kDeckSize; ++place)
        pressInRow({10000, 10000, 10000, 500000}, place / 3, 3007002 + place % 3);
    look("forest_team");
    press(4007003);
    play(3);
    look("forest_gathering");
    ASSERT_TRUE(mine().IsGatherStatus(0));

    later = hour;
    press(5007004);
    ASSERT_TRUE(playUntil([] { return findButton(layouts().getScene(), 22007003); }));
    look("forest_attacks");
    press(22007003);
    look("forest_fight");
    press(22007001);
    // Taken before the gift, to compare with the end of the test.
    const int stamina = mine().GetCurrentMysteriousForestStamina();
    press(Ok);
    play(1);
    look("forest_gift");
    press(22007003);
    press(22007001);
    EXPECT_EQ(float{mine().forest.gatherSlots[0].gathered}, float{theirs().forest.gatherSlots[0].gathered});
    // Sets, so that a team counts as changed by who is in it and not by their places.
    std::set<int> first;
    for (const ST_Character& hero : mine().forest.gatherSlots[0].characters)
        first.insert(int{hero.id});
    press(3007002);
    look("forest_own");
    press(Ok);
    ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
    play(1.5);
    press(5007002); // one of them goes home
    // Place 5 by the counting above: 5 / 3 = 1 and 5 % 3 = 2. He fills the gap.
    pressInRow({10000, 10000, 10000, 500000}, 1, 3007004);
    press(4007003);
    play(2);
    EXPECT_EQ(float{mine().forest.gatherSlots[0].yieldPerMinute}, float{theirs().forest.gatherSlots[0].yieldPerMinute});
    std::set<int> team;
    for (int place = 0; place < kDeckSize; ++place) {
        const int hero = theirs().forest.gatherSlots[0].characters[place].id;
        EXPECT_EQ(hero, int{mine().forest.gatherSlots[0].characters[place].id});
        team.insert(hero);
    }
    EXPECT_NE(team, first);
    press(22007001);

    // Counted from the start, not from the last jump, so the three hours chosen are over.
    later = 4 * hour;
    play(2);
    look("forest_ripe");
    press(3007005);
    play(0.5);
    look("forest_home");
    play(4);
    look("forest_collected");
    EXPECT_TRUE(playUntil([this] { return !mine().IsGatherStatus(0); }));
    EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    EXPECT_GE(mine().GetCurrentMysteriousForestStamina(), stamina);
    // The clock refers to a local variable and has to go before it does.
    CLocalTimer::setDeviceClock(nullptr);
}

TEST_F(ForestTest, ATeamWhoseStartWasLostIsFoundAtWork)
{
    enterForest();
    press(2007002);
    press(22007003);
    ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
    play(1.5);
    for (int place = 0; place < kDeckSize; ++place)
        pressInRow({10000, 10000, 10000, 500000}, place / 3, 3007002 + place % 3);
    // The server starts the team, but its answer is lost, so the client does not know of it.
    local->game.faults.add(server::Fault::parse("silence:183"));
    press(4007003);
    for (int second = 0; second < 20 && popupName() != "popup_net_error"; ++second)
        play(1);
    // After the new connection the data shows the team at work, and the forest must open on its
    // tree instead of offering a new start.
    press(22007003);
    ASSERT_TRUE(playUntil([] { return layouts().topSceneTag() == SCENE_MYSTERIOUS_FOREST; }));
    play(1);
    EXPECT_EQ(popupName(), "");
    EXPECT_TRUE(isShown({10000, 20000})) << "the page of the tree";
}

// The connection breaks between the victory and the loot.
TEST_F(ForestTest, LootOutlivesTheConnection)
{
    struct Case {
        const char* name;
        const char* fault;
        // Needs no fault: the reload itself must not lose the loot.
        bool isTakenByLoad; // the player's data is loaded before he presses
        bool isGivenUp = false;
    };
    enterForest();
    // "silence" lets the server act and loses the answer; "hangup" ends the connection before it
    // acts. The loot must arrive in both cases.
    for (const Case& c : {
             Case{"served, the answer lost", "silence:195", false},
             Case{"never served", "hangup:195", false},
             Case{"the connection given up", "silence:195", false, true},
             Case{"data loaded while it waits", nullptr, true},
         }) {
        SCOPED_TRACE(c.name);
        // The requests are sent directly, as the battle between them is not what is tested.
        hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH();
        play(2);
        ASSERT_TRUE(mine().forest.searched->value > 0);
        hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_START({9}, 0, 0);
        ASSERT_EQ(mine().SetMysteriousForest_AttackStart({9}, nullptr), 1);
        mine().forest.searched->robbedAmount = 1;
        play(1);
        hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_RESULT(true, {}, {});
        play(1);
        // A copy, because the server's own loot is empty once it has been handed over and the kind
        // of bonus is needed after that.
        const server::Loot loot = local->world.find(mine().profile.uniqueNumber)->loot;
        ASSERT_GT(loot.amount, 0);
        // No battle ran on this side, so the figures of the server's result are filled in by hand.
        mine().forest.searched->robbedAmount = loot.amount;
        mine().forest.searched->bonusKind = loot.bonusType;
        mine().forest.searched->bonusValue = loot.bonus;
        // Brings the screen to where it would be on the return from a won battle.
        layer<MysteriousForestLayer>().forestTeamDone(BATTLE_ROBBERY, -1);
        layer<MysteriousForestLayer>().notifyEnter(true);
        play(1);
        const int crystals = mine().purse.crystals;
        if (c.isTakenByLoad) {
            hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
            play(2);
            press(5007002);
            play(1);
            EXPECT_TRUE(isShown({10000, 30000}));
            look("forest_loot_kept");
        }
        // Added right before the press, so it strikes the request for the loot.
        if (c.fault)
            local->game.faults.add(server::Fault::parse(c.fault));
        press(4007005);
        if (c.isGivenUp) {
            play(0.5);
            hub->Network_GiveUp();
        }
        // Answers whatever popup comes: a network error with its own button, others with the usual
        // one. After 40 seconds none may be left.
        for (int second = 0; second < 40; ++second) {
            play(1);
            if (popupName() == "popup_net_error")
                press(22007003);
            else if (popupName() != "")
                press(22007002);
        }
        look(c.fault ? "forest_loot_lost" : "forest_loot_late");
        EXPECT_EQ(popupName(), "");
        EXPECT_TRUE(!mine().forest.searched || mine().forest.searched->value == 0);
        // Crystals must have grown if the bonus was crystals; for another bonus this says nothing.
        EXPECT_TRUE(mine().purse.crystals > crystals || loot.bonusType != POINT_CRYSTAL);
        EXPECT_EQ(local->world.find(mine().profile.uniqueNumber)->loot.amount, 0);
        expectTheSame();
    }
}

TEST_F(ForestTest, WhatARobberGets)
{
    struct Case {
        const char* name;
        float rate;
        float settled;
        int minutes;
        int stolen;
    };
    // The figures fit 0.67 of the yield: 10 a minute for 20 minutes is 200 and gives 134, with 100
    // settled it is 300 and gives 201. The very long case stops at 402, which is 0.67 of 600.
    // Where nothing grows there is still 1.
    for (const Case& c : {
             Case{"nothing grows", 0, 0, 600, 1},
             Case{"a while", 10, 0, 20, 134},
             Case{"with what was settled", 10, 100, 20, 201},
             Case{"very long", 10, 0, 100000, 402},
         }) {
        SCOPED_TRACE(c.name);
        ST_MysteriousForest_GatherStatus gather;
        gather.yieldPerMinute = c.rate;
        gather.gathered = c.settled;
        EXPECT_EQ(GetAvailableStealValue(gather, c.minutes * 60), c.stolen);
    }
}

TEST_F(ForestTest, LootIsTakenBeforeThePlayerLeaves)
{
    openAlone();
    findGold();
    press(4007002);
    look("forest_alone");
    press(22007001);
    // Stands for a battle that was fought and won with 70 to carry home.
    mine().forest.searched->usedCount = 1;
    mine().forest.searched->robbedAmount = 70;
    step(1.1);
    press(5007003);
    EXPECT_TRUE(isShown({10000, 30000})) << "the page can't be left";
    EXPECT_FALSE(isShown({10000, 30000, 20000, 10000})) << "nor can he be attacked again";
    sent();
    // Two ways to leave, one after the other, must ask for the loot just once.
    pressBack();
    press(1007000);
    EXPECT_EQ(sentIds(), "195 ");
    const auto money = mine().GetPointValue(POINT_GAME_MONEY);
    reply(reply::ForestLootReceived, PacketWriter().i32(1).u8(0).i32(70).u8(POINT_CRYSTAL).u8(2));
    EXPECT_TRUE(eventually([&] { return frame(), mine().GetPointValue(POINT_GAME_MONEY) == money + 70; }));
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MYSTERIOUS_FOREST) << "the player sees it";
    // The wish to leave is kept: once the loot has been shown, the screen closes without another
    // press.
    step(5);
    EXPECT_EQ(layouts().topSceneTag(), SCENE_TEST);
}

TEST_F(ForestTest, ATrailGoesColdUnderTheEnemysTeam)
{
    openAlone();
    findGold();
    press(4007002);
    // The time for robbing is long past now, while the enemy's team is on the screen. The next
    // tick has to lead back to the first page, without a popup.
    mine().forest.searched->enemy.gather.robDeadline = 1;
    step(1.1);
    EXPECT_EQ(popupName(), "");
    EXPECT_TRUE(isShown({10000, 10000}));
}

TEST_F(ForestTest, ASearchEndsWithTheConnection)
{
    openAlone();
    press(2007004);
    // The second press falls into a running search and must send nothing.
    press(2007004);
    step(3);
    EXPECT_EQ(sentIds(), "189 ");
    hub->on_received_wait_packet();
    // Fresh data ends the search whose answer will not come, and the button works again.
    tell(reply::ForestLoaded); // after a new sign-in
    step(1);
    EXPECT_FALSE(isShown({50000}));
    press(2007004);
    step(3);
    EXPECT_EQ(sentIds(), "189 ");
    // Here 2 instead of the 1 that findGold() sends: nobody was found.
    tell(reply::ForestEnemyFound, PacketWriter().i32(2));
    EXPECT_EQ(popupName(), "NotExist_PopupOkCancel.xml");
}

TEST_F(ForestTest, GiftsAreTakenThirtyTwoAtATime)
{
    openAlone();
    press(5007004);
    tell(reply::ForestDefencesBegin);
    for (int id = 1; id <= 40; ++id) {
        ST_MysteriousForest_DefenseLog attack;
        attack.id = id;
        // Odd ids are robberies with an amount, even ones are not and have 0, so both kinds stand
        // in the list.
        attack.type = attack.isRobbed = static_cast<std::uint8_t>(id % 2);
        attack.amount = id % 2 * 123456;
        // Higher ids lie further back, 5000 seconds apart.
        attack.time = static_cast<std::int32_t>(Player::getCurrentTimeT()) - id * 5000;
        copyText(attack.attacker.nickName, "Somebody with a name");
        tell(reply::ForestDefences, PacketWriter().put(attack));
    }
    tell(reply::ForestDefencesEnd);
    look("forest_many");
    sent();
    // 40 gifts are 32 and then the remaining 8.
    for (const int expected : {32, 8}) {
        press(22007004);
        // Pressed twice on purpose: while the first request is open, a second one for gifts must
        // not go out.
        press(22007004);
        const auto requests = sent();
        ASSERT_EQ(requests.size(), 2u) << "and the news";
        // The number of gifts asked for is the byte after the first 16.
        EXPECT_EQ(requests[0].payloadReader().u8(16), expected);
        tell(reply::ForestDefencesRewarded, PacketWriter().i32(expected).i32(expected).i32(1));
        press(22007003);
    }
    // Nothing is left to take, so the button is gone.
    EXPECT_FALSE(isShown({22007004}));
}
