/*
 * Walks through the arena against the local server: a defence team is set, a league is opened from
 * the gate, an opponent is picked from the list, the battle runs and its result leads back to the
 * screen it began on. Each player exists twice, as mine() on the client and theirs() on the
 * server, and the tests compare both after a fight. The attacking team is saved before the
 * opponent is pressed, because the team selection starts from what was saved. The raid test sends
 * its requests through the hub instead and looks at the ranking alone.
 */
#include "data/Contents.h"
#include "engine/storage/Settings.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/arena/Leagues.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "screens/LiveKit.h"

// From each of the arena's screens into a battle and back, as a player walks.
class ArenaRoadTest : public LiveKit {
protected:
    static constexpr int kStart = 4007002;
    static constexpr int kWon = 2007003;
    static constexpr int kLost = 2007004;
    static constexpr HeroIds kTeam{9, 2, 1, 4, 5};

    void arrive()
    {
        signIn();
        // Both copies are raised alike; otherwise client and server would reckon with heroes of
        // different strength.
        for (Player* player : {&mine(), &theirs()})
            for (const int id : kTeam) { // whatever luck they have
                player->GetCharacter(id)->level = 100;
                player->GetCharacter(id)->star = 7;
            }
        engine::settings().setBool("IsCheckBattleLoseFirst", true);
        layouts().openScene(SCENE_SYSTEM, false, false);
        goTo(SCENE_PVP_ENTER);
    }
    // An ASSERT in a helper ends just the helper, so a scene that does not come is reported here
    // while the calling test goes on.
    void goTo(int scene, const char* param = nullptr)
    {
        layouts().openScene(scene, false, false, param);
        ASSERT_TRUE(comesTo(scene));
    }
    // Answers with a bool so that the caller can put its own ASSERT around it and stop there. The
    // extra 1.5 seconds pass in either case.
    bool comesTo(int scene)
    {
        const bool came =
            playUntil([scene] { return layouts().topSceneTag() == scene && !layouts().getIsAsyncLoad(); });
        play(1.5);
        return came;
    }
    // The event battle takes others than those who defend in the team battle.
    HeroIds teamFor(E_PVP_TYPE league)
    {
        if (league != PVP2)
            return kTeam;
        HeroIds team{};
        std::size_t count = 0;
        // Takes the first five heroes of the list that are not in kTeam, so the player must own at
        // least five others; the loop has no other end.
        for (int i = 0; count < team.size(); ++i)
            if (const int id = mine().characters().GetCharacterList()[i].id; std::ranges::count(kTeam, id) == 0)
                team[count++] = id;
        return team;
    }
    void defend(E_PVP_TYPE league)
    {
        beforeTouch(); // one request after the other
        hub->ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(league, teamFor(league));
        play();
    }
    void pressInList(ui::Path list, int row, int tag)
    {
        engine::TableView* table = nullptr; // its rows come from the server
        ASSERT_TRUE(playUntil([&] {
            table = ui::find<engine::TableView>(layer().getView(), list);
            return table && table->cell(row);
        }));
        // The button is searched for inside its row, since the same tag comes back in every row
        // that offers a fight.
        Node* button = findButton(table->cell(row), tag);
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    // From the team selection to the result and out of it.
    void fight(const std::string& name)
    {
        ASSERT_TRUE(comesTo(SCENE_MAP_ENTER_CHARACTER)) << name;
        look(name + "-team");
        press(kStart);
        ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); })) << name;
        constexpr int longest = 300;
        // The picture is taken after the fifth second, so a battle that ends sooner leaves none.
        // After 300 seconds the loop gives up and the check below fails.
        for (int second = 0; second < longest && layouts().topSceneTag() != SCENE_RESULT; ++second) {
            play(1);
            if (second == 4)
                look(name + "-battle");
        }
        ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT) << name;
        int leave = 0;
        // Falls back to kLost when kWon is not there, and keeps polling until one of the two
        // exists; the button found is the one that leaves the result.
        ASSERT_TRUE(playUntil([&] {
            leave = findButton(layouts().getScene(), kWon) ? kWon : kLost;
            return findButton(layouts().getScene(), leave);
        })) << name;
        play(3);
        look(name + "-result");
        press(leave);
    }
};

TEST_F(ArenaRoadTest, EachLeagueIsFoughtAndShowsWhatCameOfIt)
{
    arrive();
    look("gate");
    for (const E_PVP_TYPE league : {PVP1, PVP2}) {
        defend(league);
        // The league's number is part of the tag: PVP1 is 1 and gives 3007006, PVP2 gives 3007007.
        // The leagues array starts at zero, hence league - 1 below.
        press(3007005 + league);
        ASSERT_TRUE(comesTo(SCENE_PVP_MAIN));
        look("league" + std::to_string(league));
        const int rank = mine().pvp.leagues[league - 1u].currentRank;
        const int crystals = mine().purse.crystals;
        CTeamSetMgr::save(leagueRow(league).attack, teamFor(league));
        pressInList({10000, 10000, 30000, 500000}, 0, 2007010);
        fight("league" + std::to_string(league));
        ASSERT_TRUE(comesTo(SCENE_PVP_MAIN));
        look("league" + std::to_string(league) + "-after");
        // A better place is a smaller number.
        EXPECT_LT(mine().pvp.leagues[league - 1u].currentRank, rank);
        EXPECT_EQ(fightsLeft(league), kMostFights - 1);
        EXPECT_EQ(popupName(), "PopupPVPBestRecord.xml");
        // The prize is read from the popup itself: with "70" on it the purse must have grown by
        // exactly 70. Since atoi makes 0 of a text without digits, the next check demands a real
        // gain.
        EXPECT_EQ(mine().purse.crystals, crystals + std::atoi(textAt({10000, 9000}).c_str())) << "as promised";
        EXPECT_GT(mine().purse.crystals, crystals);
        EXPECT_EQ(theirs().purse.crystals, mine().purse.crystals);
        press(22007002);
        press(1007000);
        ASSERT_TRUE(comesTo(SCENE_PVP_ENTER));
    }

    defend(PVP3);
    press(3007008);
    ASSERT_TRUE(comesTo(SCENE_PVP_SPECIAL));
    look("special");
    // The special league counts battle points instead of places, and its opponent is confirmed in
    // a popup before the team selection opens.
    CTeamSetMgr::save(BATTLE_PVP3, kTeam);
    const int point = mine().pvp.battlePoint;
    pressInList({10000, 10000, 30000, 500000}, 0, 4007010);
    look("special-opponent");
    press(22007003);
    fight("special");
    ASSERT_TRUE(comesTo(SCENE_PVP_SPECIAL));
    look("special-after");
    EXPECT_GT(mine().pvp.battlePoint, point);
    EXPECT_EQ(theirs().pvp.battlePoint, mine().pvp.battlePoint);
}

// Whoever the owl sends here on the day when the arena opens.
TEST_F(ArenaRoadTest, ABeginnerBeatsTheWeakest)
{
    signIn(server::Beginning::Newcomer);
    for (Player* player : {&mine(), &theirs()}) {
        player->DataSet_Player(5, 0, 5000, 300);
        for (const int id : kTeam) {
            player->grant(POINT_HERO, 1, id);
            player->GetCharacter(id)->level = 2;
            // The odd heroes 9, 1 and 5 get rank 1, while 2 and 4 stay at 0.
            player->GetCharacter(id)->reinforcementRank = id % 2; // some have worn out their first gear
        }
    }
    layouts().openScene(SCENE_SYSTEM, false, false);
    goTo(SCENE_PVP_ENTER);
    defend(PVP1);
    press(3007006);
    ASSERT_TRUE(comesTo(SCENE_PVP_MAIN));
    const int rank = mine().pvp.leagues[0].currentRank;
    CTeamSetMgr::save(BATTLE_PVP1, kTeam);
    pressInList({10000, 10000, 30000, 500000}, 0, 2007010);
    fight("beginner");
    ASSERT_TRUE(comesTo(SCENE_PVP_MAIN));
    EXPECT_LT(mine().pvp.leagues[0].currentRank, rank);
}

TEST_F(ArenaRoadTest, TheRuinsAndAPracticeLeadBackToTheirScreens)
{
    arrive();
    press(3007009);
    ASSERT_TRUE(comesTo(SCENE_PVP_UNDERGROUND));
    look("ruins");
    CTeamSetMgr::save(BATTLE_UNDERGROUND, kTeam);
    // Read from the server's copy, so the check after the fight proves that the floor was booked
    // there and not merely shown.
    const int floor = theirs().pvp.underGroundStage;
    pressInList({10000, 10000, 500000}, 0, 5007002);
    fight("ruins");
    ASSERT_TRUE(comesTo(SCENE_PVP_UNDERGROUND));
    look("ruins-after");
    EXPECT_EQ(theirs().pvp.underGroundStage, floor + 1);
    EXPECT_EQ(popupName(), "PopupTowerReward_small.xml");
    press(22007001);
    press(1007000);
    ASSERT_TRUE(comesTo(SCENE_PVP_ENTER));

    defend(PVP1);
    goTo(SCENE_RANKING, "1");
    look("ranking");
    CTeamSetMgr::save(BATTLE_PRACTICE, kTeam);
    pressInList({10000, 10000, 500000}, 3, 6007002);
    ASSERT_TRUE(playUntil([this] { return popupName() == "PopupPVPEnemyInfo.xml"; }));
    look("ranking-team");
    press(22007002);
    fight("practice");
    ASSERT_TRUE(comesTo(SCENE_RANKING));
    look("practice-after");
    EXPECT_EQ(popupName(), "PopupPVPEnemyInfo.xml");
    // The popup that the practice was started from is open again on return, now with a waiting
    // time in it.
    EXPECT_FALSE(ui::textAt(layer().popupRoot(), {9005}).empty()) << "the next practice has to wait";
}

TEST_F(ArenaRoadTest, ABeatenRaidBossIsRanked)
{
    constexpr std::uint8_t spot = 1;
    constexpr int hour = 3600;
    arrive();
    hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
    play();
    // Known only after the server has answered the creation, hence the play before it.
    const std::int64_t guild = mine().guild.uniqueNumber;
    ST_GuildRaidStatus boss;
    boss.spot = spot;
    boss.phase = 1;
    boss.bossLife = 1;
    // The raid has been open for an hour already, so the requests below find it running.
    boss.openTime = static_cast<std::int32_t>(Player::getCurrentTimeT()) - hour;
    boss.state = RAID_OPEN;
    // Put straight into the server's world, and before the client asks for the raid's maps, so
    // that the answer contains it.
    local->world.guilds.Register_Guild_Raid_Status(guild, boss);
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST();
    play();
    // Waiting, entering and ending are separate requests, with a play after each so that its
    // answer is in before the next one leaves.
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER_WAIT(spot);
    play();
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER(spot, kTeam, 0, 0);
    play();
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_END(spot, 0, "lamp");
    play();

    goTo(SCENE_RANKING, "1");
    press(4007006);
    play();
    look("ranking-guilds");
    press(7007006);
    play();
    look("ranking-raid");
    auto* table = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 500000});
    ASSERT_TRUE(table && table->cell(0));
    EXPECT_TRUE(ui::find(ui::rowContent(table->cell(0)), {8001})->visible()) << "the own guild";
    EXPECT_EQ(ui::textAt(ui::rowContent(table->cell(0)), {9000}), "1");
    EXPECT_GT(table->source()->cellCount(table), 1);
}
