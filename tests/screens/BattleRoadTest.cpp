/*
 * Plays whole battles on a local server and compares what the player's side (mine()) and the
 * server's side (theirs()) hold afterwards. Each test signs in, puts an Opener on the screen stack
 * and describes the battle in a TeamEntry. start() sets up the team and gets into the script's
 * battle; fight() does the same, then plays on to the result and closes it, which leads back to
 * the Opener. The fixture's flags have to be set before these calls, because they decide the team,
 * its strength and what goes wrong during the battle.
 */
#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/TeamEntry.h"
#include "lua/BattleStart.h"
#include "platform/InAppPurchaseBridge.h"
#include "player/CGuildMgr.h"
#include "screens/LiveKit.h"

// From the team screen through the fight of the sample's scripts to the result, with the server's word on it.
class BattleRoadTest : public LiveKit {
protected:
    // Stands in for the screen from which a battle is entered. It names no opponent until a test
    // fills in the optional, and what is filled in stays for later fights of the same test.
    class Opener : public AbsLayer, public TeamCaller {
    public:
        std::optional<TeamOpponent> teamOpponent() override { return opponent; }
        std::optional<TeamOpponent> opponent;
    };

    // Call it after signIn(). The reference is to the layer on the screen stack, so it holds only
    // as long as that screen isn't closed.
    Opener& openerOnTown()
    {
        layouts().openScene(SCENE_SYSTEM, false, false);
        play();
        registerScenes({{SCENE_TEST, ScreenScene<Opener, SCENE_TEST>::create}});
        layouts().openScene(SCENE_TEST, false, false);
        play();
        return layer<Opener>();
    }
    void start(const TeamEntry& entry)
    {
        // A hired hero needs a free place, so the third one is left empty when hires is set.
        // Otherwise the player's own hero kLent stands there.
        const HeroIds team{9, 2, hires ? 0 : kLent, 4, 5};
        CTeamSetMgr::save(entry.kind, team);
        // Strength decides the outcome: level 100 with 7 stars is meant to win, level 30 with 1
        // star to lose.
        for (const int id : {9, 2, kLent, 4, 5}) { // whatever luck they have
            mine().GetCharacter(id)->level = isStrong ? 100 : 30;
            mine().GetCharacter(id)->star = isStrong ? 7 : 1;
        }
        openTeamScreen(entry);
        // The team screen loads in the background; presses before that would find no buttons.
        ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
        play(1.5);
        if (hires) {
            press(2007007);
            play(1);
            pressInRow({10000, 10000, 10000, 500000}, 0, 3007005);
            look("team_hired");
        }
        press(4007002);
        // The question about the hired hero doesn't come up in each battle, so it is answered only
        // when it is there.
        if (popupName() == "GuildMercenaryUsePopup.xml")
            press(22007002);
        ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    }
    void fight(const TeamEntry& entry)
    {
        start(entry);
        // The connection is cut after the battle has begun, so that entering it is not affected.
        if (isCutOff)
            hub->Network_GiveUp();
        if (storeAnswersInBattle)
            InAppPurchaseBridge::sharedIAP().checkedErrorBuyCrystal(nullptr, nullptr, nullptr);
        constexpr int longest = 300; // seconds of the game
        // Plays second by second and stops as soon as the result is on top. A battle that never
        // ends gives up after 300 seconds and fails the check below.
        for (int second = 0; second < longest && layouts().topSceneTag() != SCENE_RESULT; ++second)
            play(1);
        EXPECT_EQ(layouts().topSceneTag(), SCENE_RESULT);
        play(1);
        // Takes the result away, so that the next fight of the same test starts from the Opener
        // again.
        layouts().CloseScene(false, 1);
        play(1);
    }
    void joinLenders() // one of them lends a hero whom the player has himself
    {
        hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
        // The guild's number is known only after the server has answered, and the hero is
        // registered under it below.
        play();
        constexpr std::int64_t lender = 7;
        ST_Character lent = *theirs().GetCharacter(kLent);
        local->world.guilds.Register_GuildMercenaryData(mine().guild.uniqueNumber, lender, {lent, 1, 0});
    }
    void findGatherer()
    {
        hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
        play();
        hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH();
        // The target of an earlier robbery may still be there. Its used heroes give it away, so
        // the wait goes on until one with a count of 0 is found.
        ASSERT_TRUE(playUntil([this] {
            const auto& found = mine().forest.searched;
            return found && found->value > 0 && found->usedCount == 0;
        }));
    }

    static constexpr int kLent = 1;
    bool isStrong = true;
    bool hires = false;
    bool isCutOff = false; // in the battle; the server can be reached again at once
    bool storeAnswersInBattle = false;
};

TEST_F(BattleRoadTest, AMapIsWonOnTheServerToo)
{
    signIn();
    Opener& opener = openerOnTown();
    const int clears = theirs().GetMapClear_TodayCount(1);
    fight({.kind = BATTLE_MAP, .caller = &opener, .mapFile = stageOfItemSource(1).mapFile, .place = 1, .mapId = 1});
    EXPECT_EQ(theirs().GetMapClear_TodayCount(1), clears + 1);
}

TEST_F(BattleRoadTest, PracticeAndRuinsNeedNoPermission)
{
    signIn();
    Opener& opener = openerOnTown();
    opener.opponent.emplace();
    opener.opponent->player.uniqueNumber = 5;
    for (std::size_t place = 0; place < 3; ++place)
        opener.opponent->heroes[place] = mine().characters().GetCharacterList()[place];
    fight({.kind = BATTLE_PRACTICE, .caller = &opener});
    // Read after the practice fight, so that the step of one comes from the ruins alone.
    const int stage = theirs().pvp.underGroundStage;
    fight({.kind = BATTLE_UNDERGROUND, .caller = &opener});
    EXPECT_EQ(theirs().pvp.underGroundStage, stage + 1);
}

TEST_F(BattleRoadTest, ARobberCarriesHisWoundsHome)
{
    signIn();
    Opener& opener = openerOnTown();
    joinLenders();
    struct Case {
        const char* name;
        bool isStrong;
        bool hires;
    };
    for (const Case& c :
        {Case{"won", true, false}, Case{"lost", false, false}, Case{"won with a hired hero", true, true}}) {
        SCOPED_TRACE(c.name);
        isStrong = c.isStrong;
        hires = c.hires;
        findGatherer();
        // Read after the search, so that a difference can only come from the fight.
        const int money = mine().purse.gameMoney;
        fight({.kind = BATTLE_ROBBERY, .caller = &opener});
        const auto& here = *mine().forest.searched;
        const auto& there = *theirs().forest.searched;
        // A hired hero is kept apart from the player's own: a deck of five counts 5 used heroes
        // without him and 4 with him.
        ASSERT_EQ(int{there.usedCount}, kDeckSize - c.hires);
        for (int i = 0; i < there.usedCount; ++i) {
            EXPECT_EQ(int{there.usedCharacters[i].id}, int{here.usedCharacters[i].id});
            EXPECT_FALSE(c.hires && there.usedCharacters[i].id == kLent) << "the own one stays at home";
            EXPECT_EQ(int{there.usedStatuses[i].life}, int{here.usedStatuses[i].life});
            // The strong team brings all its heroes home alive, the weak one none.
            EXPECT_EQ(there.usedStatuses[i].life > 0, c.isStrong);
        }
        for (int i = 0; i < kDeckSize; ++i)
            EXPECT_EQ(int{there.enemyStatuses[i].life}, int{here.enemyStatuses[i].life});
        EXPECT_EQ(int{there.mercenary.character.id}, c.hires ? kLent : 0);
        EXPECT_EQ(int{there.mercenary.status.life}, int{here.mercenary.status.life});
        EXPECT_EQ(there.mercenary.status.life > 0, c.hires);
        // Money goes down exactly when a hero was hired; the other two robberies must not cost
        // any.
        EXPECT_EQ(mine().purse.gameMoney < money, c.hires) << "he is paid";
        EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);
        EXPECT_EQ(mine().GetCurrentMysteriousForestStamina(), theirs().GetCurrentMysteriousForestStamina());
    }
}

TEST_F(BattleRoadTest, TheTowersFloorIsFought)
{
    signIn();
    Opener& opener = openerOnTown();
    // The level has to be set before the status is asked for, and each request needs its play()
    // for the answer. The keeper of the floor is then in the first place of the enemies.
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
    play();
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
    play();
    const ST_TrialsTower_EnemyPlayerInfo& keeper = mine().tower.enemies[0];
    opener.opponent.emplace();
    opener.opponent->player = keeper.player;
    std::copy(std::begin(keeper.characters), std::end(keeper.characters), opener.opponent->heroes.begin());
    joinLenders();
    hires = true;
    fight({.kind = BATTLE_TOWER, .caller = &opener});
    EXPECT_EQ(theirs().tower.usedCharacters.size(), kDeckSize - 1u);
    for (const auto& used : theirs().tower.usedCharacters)
        EXPECT_NE(int{used.characterId}, kLent) << "the own one stays at home";
    EXPECT_GT(int{theirs().tower.mercenary.status.life}, 0);
}

TEST_F(BattleRoadTest, AGuildsRaidBossIsHurt)
{
    constexpr std::uint8_t spot = 1;
    signIn();
    Opener& opener = openerOnTown();
    hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
    play();
    const CRaidMapInfo* map = mine().GetMapInfoMgr()->findRaidMapInfoBySpotID(spot);
    const std::int64_t guild = mine().guild.uniqueNumber;
    ASSERT_TRUE(map);
    // The raid is opened directly in the server's world, with the boss at full life, so that any
    // loss seen later comes from this fight. The list and the permission to enter are requested
    // afterwards, since the player's side doesn't know of it yet.
    ST_GuildRaidStatus open;
    open.spot = spot;
    open.phase = 1;
    open.bossLife = map->getRaidBossLife();
    open.openTime = static_cast<std::int32_t>(Player::getCurrentTimeT());
    open.state = RAID_OPEN;
    local->world.guilds.Register_Guild_Raid_Status(guild, open);
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST();
    play();
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER_WAIT(spot);
    play();
    fight({.kind = BATTLE_GUILD_RAID,
        .caller = &opener,
        .mapFile = text::format("Kelda/data/map_%04d.xml", map->getId()),
        .place = spot,
        .mapId = map->getId(),
        .bossHero = map->getBossEnemyCharacterID()});
    EXPECT_LT(local->world.guilds.Guild_Raid_Get_Boss_Life(guild, spot), map->getRaidBossLife());
    // Goes through the server's stacks and expects the player's side to hold the same count of
    // each item.
    for (int i = 0; i < theirs().items().GetItemListCount(); ++i) {
        const ST_Item stack = theirs().items().GetItemList()[i];
        EXPECT_EQ(mine().GetItemCount(stack.itemId), stack.count) << stack.itemId;
    }
}

TEST_F(BattleRoadTest, ABattleOutlivesAnOutage)
{
    signIn();
    Opener& opener = openerOnTown();
    isCutOff = true;
    const int stage = theirs().pvp.underGroundStage;
    fight({.kind = BATTLE_UNDERGROUND, .caller = &opener});
    // The result reaches the server although the connection was lost during the battle, because
    // reporting it connects again.
    EXPECT_EQ(theirs().pvp.underGroundStage, stage + 1);
    EXPECT_TRUE(hub->IsGameServerConnected());

    opener.opponent.emplace();
    opener.opponent->heroes[0] = mine().characters().GetCharacterList()[0];
    // With nothing to report there is no reason to connect again, so the player is asked on the
    // Opener's screen and Ok does it.
    fight({.kind = BATTLE_PRACTICE, .caller = &opener}); // nothing is reported
    EXPECT_EQ(popupName(), "gameserver_ConnectFail.xml") << "also on the screen after the result";
    press(22007002);
    EXPECT_TRUE(playUntil([this] { return hub->IsGameServerConnected(); }));
}

TEST_F(BattleRoadTest, AVictoryCountsThoughTheStoreAnswersLate)
{
    signIn();
    Opener& opener = openerOnTown();
    const TeamEntry entry{
        .kind = BATTLE_MAP, .caller = &opener, .mapFile = stageOfItemSource(1).mapFile, .place = 1, .mapId = 1};
    isCutOff = true;
    fight(entry); // the data is loaded anew on the result's screen, which asks the store
    // Read after the first victory, so that the second one alone makes the difference of 1.
    const int clears = theirs().GetMapClear_TodayCount(1);
    isCutOff = false;
    storeAnswersInBattle = true;
    fight(entry);
    EXPECT_EQ(theirs().GetMapClear_TodayCount(1), clears + 1);
    EXPECT_EQ(mine().GetMapClear_TodayCount(1), clears + 1);
}

// The team is gone from the screen by then: there is nothing to come back to but the screen below.
TEST_F(BattleRoadTest, AFailedScriptCostsNothing)
{
    signIn();
    Opener& opener = openerOnTown();
    opener.opponent.emplace();
    opener.opponent->heroes[0] = mine().characters().GetCharacterList()[0];
    // Uses start() and not fight(), because this battle is broken off and never gets to a result.
    start({.kind = BATTLE_PRACTICE, .caller = &opener});
    play();
    // Reports the error by hand in place of a script that really fails.
    Utils::sendErrorLog("attempt to index a nil value", false);
    play();
    EXPECT_EQ(popupName(), "ErrorExitLuaPopup.xml");
    press(22007002);
    play();
    // Compares addresses: it has to be the same screen as before, not a newly opened one.
    EXPECT_EQ(&layer(), &opener);
    EXPECT_FALSE(hub->getIsInLuaBattle());
    EXPECT_FALSE(layouts().getIsIgnoreMenuEvent());
}
