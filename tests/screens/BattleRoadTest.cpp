#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/TeamEntry.h"
#include "lua/BattleStart.h"
#include "player/CGuildMgr.h"
#include "screens/LiveKit.h"

// From the team screen through the fight of the sample's scripts to the result, with the server's word on it.
class BattleRoadTest : public LiveKit {
protected:
    class Opener : public AbsLayer, public TeamCaller {
    public:
        std::optional<TeamOpponent> teamOpponent() override { return opponent; }
        std::optional<TeamOpponent> opponent;
    };

    class Result : public AbsLayer { };

    Opener& openerOnTown()
    {
        layouts().openScene(SCENE_SYSTEM, false, false);
        play();
        registerScenes({{SCENE_TEST, ScreenScene<Opener, SCENE_TEST>::create},
            {SCENE_RESULT, ScreenScene<Result, SCENE_RESULT>::create}});
        layouts().openScene(SCENE_TEST, false, false);
        play();
        return layer<Opener>();
    }
    void start(const TeamEntry& entry)
    {
        constexpr HeroIds team{9, 2, 1, 4, 5};
        for (const int id : team) { // whatever luck they have
            mine().GetCharacter(id)->level = 100;
            mine().GetCharacter(id)->star = 7;
        }
        CTeamSetMgr::save(entry.kind, team);
        openTeamScreen(entry);
        ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
        play(1.5);
        press(4007002);
        ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    }
    void fight(const TeamEntry& entry)
    {
        start(entry);
        constexpr int longest = 300; // seconds of the game
        for (int second = 0; second < longest && layouts().topSceneTag() != SCENE_RESULT; ++second)
            play(1);
        EXPECT_EQ(layouts().topSceneTag(), SCENE_RESULT);
        play(1);
        layouts().CloseScene(false, 1);
        play(1);
    }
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
    const int stage = theirs().pvp.underGroundStage;
    fight({.kind = BATTLE_UNDERGROUND, .caller = &opener});
    EXPECT_EQ(theirs().pvp.underGroundStage, stage + 1);
}

TEST_F(BattleRoadTest, ARobberCarriesHisWoundsHome)
{
    signIn();
    Opener& opener = openerOnTown();
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
    play();
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH();
    play();
    ASSERT_TRUE(mine().forest.searched);
    fight({.kind = BATTLE_ROBBERY, .caller = &opener});
    EXPECT_EQ(int{theirs().forest.searched->usedCount}, kDeckSize);
}

TEST_F(BattleRoadTest, TheTowersFloorIsFought)
{
    signIn();
    Opener& opener = openerOnTown();
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
    play();
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
    play();
    const ST_TrialsTower_EnemyPlayerInfo& keeper = mine().tower.enemies[0];
    opener.opponent.emplace();
    opener.opponent->player = keeper.player;
    std::copy(std::begin(keeper.characters), std::end(keeper.characters), opener.opponent->heroes.begin());
    fight({.kind = BATTLE_TOWER, .caller = &opener});
    EXPECT_FALSE(theirs().tower.usedCharacters.empty());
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
}

// The team is gone from the screen by then: there is nothing to come back to but the screen below.
TEST_F(BattleRoadTest, AFailedScriptCostsNothing)
{
    signIn();
    Opener& opener = openerOnTown();
    opener.opponent.emplace();
    opener.opponent->heroes[0] = mine().characters().GetCharacterList()[0];
    start({.kind = BATTLE_PRACTICE, .caller = &opener});
    play();
    Utils::sendErrorLog("attempt to index a nil value", false);
    play();
    EXPECT_EQ(popupName(), "ErrorExitLuaPopup.xml");
    press(22007002);
    play();
    EXPECT_EQ(&layer(), &opener);
    EXPECT_FALSE(hub->getIsInLuaBattle());
    EXPECT_FALSE(layouts().getIsIgnoreMenuEvent());
}
