/*
 * Checks the screen after a battle: waiting for the server's answer, showing gains, booking the
 * outcome and returning to the right scene. The fixture fills the shared battle data and the
 * player's team, and `openResult` stacks three plain scenes before it opens the result with a
 * short binary record. A test then feeds in answers with `tell`, or withholds them, and steps the
 * time on. Texts, popups, sent packet ids and the scene left on top tell whether the screen acted
 * correctly. The shared data is purged at the end, so one battle does not reach the next test.
 */
#include "data/MapInfoMgr.h"
#include "engine/storage/Settings.h"
#include "game/system/adventure/ResultLayer.h"
#include "lib/PacketWriter.h"
#include "lua/Utils.h"
#include "player/CGuildMgr.h"
#include "ui/ScreenKit.h"

// A screen of no interest below the result.
class StageBelow : public AbsLayer {
public:
    void initData(const char*) override { }
};

class ResultTest : public ScreenKit {
protected:
    static constexpr int kContinueWon = 2007003;
    static constexpr int kContinueLost = 2007004;

    ResultTest()
    {
        enterWorld();
        signIn(77, 88);
        hub->setRegionString("us");
        me().purse.exp = 100000;
        // Level and experience have to agree, so the level is worked out from the 100000.
        me().purse.level = me().GetLevelByExp(100000);
        // Marks the tip for the first defeat as seen, so that it does not cover the lost battles
        // of the other tests.
        engine::settings().setBool("IsCheckBattleLoseFirst", true);
        BattleEnterData& battle = Utils::share()->battle();
        battle = {};
        battle.slMapUniqueNumber = me().battle.mapId = 7;
        // Deliberately out of order, so that a hero looked up by position instead of by number
        // gives a wrong value.
        const int team[] = {9, 2, 1, 4, 5};
        for (int i = 0; i < kDeckSize; ++i) {
            ST_Character hero;
            hero.id = team[i];
            hero.star = 2;
            hero.exp = 1000;
            hero.level = 5;
            me().Add_Character(hero);
            battle.own[i].slCharacterUniqueNumber = team[i];
            battle.own[i].rl64Exp = 400;
            // Lives run 0, 100, 200, 300, 400, which tells in later checks whose value was stored.
            battle.own[i].CurLifeForce = 100 * i;
            battle.enemies[i].slCharacterUniqueNumber = 20 + i;
            battle.enemies[i].CurLifeForce = 7;
        }
    }
    ~ResultTest() override { Utils::purge(); }

    Player& me() { return *hub->GetPlayer(); }
    void openResult(bool isWon, int kind, int value = 0)
    {
        open<StageBelow, SCENE_SYSTEM>();
        open<StageBelow, SCENE_MAP>();
        open<StageBelow, SCENE_MAP_INFO>();
        // A lost battle begins with a zero byte, so this is a record of three bytes and not text.
        const char record[] = {static_cast<char>(isWon), static_cast<char>(kind), static_cast<char>(value)};
        open<ResultLayer, SCENE_RESULT>(record);
    }
    bool isShownOnBoard(int tag) { return isShown({10000, tag}); }
    // An absent toast reads as empty, so one comparison covers both its presence and its words.
    std::string toast() { return isShown({20000}) ? textAt({20000, 9000}) : ""; }
};

TEST_F(ResultTest, WaitsForTheServerWhereItWasTold)
{
    struct Case {
        const char* name;
        bool isWon;
        int kind;
        const char* region;
        int answer; // 0: none is awaited
        int sceneBehind;
    };
    // The kind, the outcome and the region decide together whether an answer is awaited: a lost
    // story battle waits in "us" but not in "ko", and a lost underground battle not even in "us".
    for (const Case& c : {
             Case{"story won", true, BATTLE_MAP, "us", 484, SCENE_MAP},
             Case{"story lost", false, BATTLE_MAP, "us", 484, SCENE_MAP},
             Case{"story lost, at home", false, BATTLE_MAP, "ko", 0, SCENE_MAP},
             Case{"practice won", true, BATTLE_PRACTICE, "us", 0, SCENE_MAP_INFO},
             Case{"practice lost", false, BATTLE_PRACTICE, "us", 0, SCENE_MAP_INFO},
             Case{"underground won", true, BATTLE_UNDERGROUND, "us", 454, SCENE_MAP_INFO},
             Case{"underground lost", false, BATTLE_UNDERGROUND, "us", 0, SCENE_MAP_INFO},
             Case{"tower", true, BATTLE_TOWER, "us", 170, SCENE_MAP_INFO},
             Case{"league lost", false, BATTLE_PVP1, "us", 462, SCENE_MAP_INFO},
             Case{"guild war", true, BATTLE_GUILD_WAR, "us", 321, SCENE_MAP_INFO},
         }) {
        SCOPED_TRACE(c.name);
        hub->setRegionString(c.region);
        openResult(c.isWon, c.kind);
        EXPECT_EQ(isShownOnBoard(8001), c.answer != 0);
        // Back must not leave yet, neither while the answer is awaited nor while the result is
        // still being shown.
        pressBack();
        EXPECT_EQ(layouts().topSceneTag(), SCENE_RESULT);
        // Result 1 is success; the zeros stand for the remaining fields, which this test has no
        // interest in.
        if (c.answer > 0)
            tell(static_cast<std::uint16_t>(c.answer), PacketWriter().i32(1).zeros(40));
        step(4.5);
        layer().clearPopup();
        press(c.isWon ? kContinueWon : kContinueLost);
        settle();
        // After a story battle the info scene is closed as well, so the map comes up; the other
        // kinds return to the info scene.
        EXPECT_EQ(layouts().topSceneTag(), c.sceneBehind);
    }
}

TEST_F(ResultTest, SaysWhyABattleDoesNotCount)
{
    me().guild.uniqueNumber = 5;
    struct Case {
        const char* name;
        int kind, answer, result;
        std::string reason;
        int sceneBehind;
    };
    for (const Case& c : {
             Case{"late", BATTLE_PVP1, 462, 50000, "ui.PVP_ATTACK_END_ERROR.TIME.RESULT", SCENE_MAP_INFO},
             Case{"unheard of", BATTLE_PVP3, 504, 7, "ui.PVP_ATTACK_END_ERROR.UNKNOWN", SCENE_MAP_INFO},
             Case{"war over", BATTLE_GUILD_WAR, 321, -1, "ui.guild.war.attack.end.err", SCENE_MAP_INFO},
             Case{"robbery", BATTLE_ROBBERY, 194, 2, "ui.E_MYSTERIOUSFOREST_ATTACK_RESULT_FAIL", SCENE_MAP_INFO},
             Case{"items", BATTLE_MAP, 484, 8, "ui.E_MAP_CLEAR_RESULT_FAIL_ITEM_RECEIVE", SCENE_MAP},
             Case{"map, unheard of", BATTLE_MAP, 484, 99, "ui.PVP_ATTACK_END_ERROR.UNKNOWN", SCENE_MAP},
         }) {
        SCOPED_TRACE(c.name);
        openResult(true, c.kind);
        // The packet ends after the result, so a failure has to be handled before any further
        // field is read.
        tell(static_cast<std::uint16_t>(c.answer), PacketWriter().i32(c.result));
        step(0.5);
        EXPECT_EQ(toast(), ui::localized(c.reason));
        // Nothing is pressed: after the toast the screen leaves by itself.
        step(2);
        settle();
        EXPECT_EQ(layouts().topSceneTag(), c.sceneBehind);
    }
}

TEST_F(ResultTest, NeverKeepsThePlayerWithoutAnswer)
{
    connectToGame();
    openResult(true, BATTLE_UNDERGROUND);
    // Longer than the screen is willing to wait, so it offers the way out and sends packet 8
    // instead of the report again.
    step(16);
    EXPECT_TRUE(isShownOnBoard(kContinueWon));
    EXPECT_EQ(sentIds(), "8 ") << "the server may have counted the battle";
    hub->on_received_wait_packet();
    tell(454); // late, but welcome
    tell(9);
    // With the answer there the result is shown after all, and the button is gone until that has
    // run.
    EXPECT_FALSE(isShownOnBoard(kContinueWon));
    step(4.5);
    pressBack();
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MAP_INFO);
}

TEST_F(ResultTest, ForgetsWhatTheBattleBeforeHasBrought)
{
    // Gains left in the player's battle data would be added to or shown with the next battle, so
    // they are cleared once the screen is gone.
    me().battle.playerExp = 60;
    me().battle.isFirstClear = true;
    openResult(true, BATTLE_PRACTICE);
    layouts().GoMainScene();
    settle();
    EXPECT_EQ(me().battle.playerExp, 0);
    EXPECT_FALSE(me().battle.isFirstClear);
}

TEST_F(ResultTest, AsksForEverythingInsteadOfReportingTwice)
{
    connectToGame();
    openResult(true, BATTLE_MAP);
    // Stands for a lost answer to the report: the screen takes the matter over and sends packet 8.
    EXPECT_TRUE(layer().netwait_do_proper_action(484));
    EXPECT_EQ(sentIds(), "8 ");
    tell(9);
    step(0.5);
    EXPECT_EQ(toast(), ui::localized("ui.PVP_ATTACK_END_ERROR.UNKNOWN"));
    EXPECT_TRUE(layer().netwait_do_proper_action(484));
    // Reading the sent ids also empties them, so this shows that the second call is handled
    // without another packet.
    EXPECT_EQ(sentIds(), "");
}

TEST_F(ResultTest, AsksForTheGuildsBossesApart)
{
    connectToGame();
    openResult(false, BATTLE_GUILD_RAID);
    step(16);
    EXPECT_EQ(sentIds(), "8 ");
    tell(9);
    // Packet 424 goes out after the answer to packet 8 has come, not along with it.
    EXPECT_EQ(sentIds(), "424 ");
}

TEST_F(ResultTest, GivesAdviceAfterTheFirstDefeatOnly)
{
    engine::settings().setBool("IsCheckBattleLoseFirst", false);
    // Two defeats in a row: showing the tip sets the flag, so the second round finds no popup.
    for (const char* popup : {"battle_lose_first_tip.xml", ""}) {
        openResult(false, BATTLE_PRACTICE);
        step(4);
        EXPECT_EQ(popupName(), popup);
        layouts().GoMainScene();
        settle();
    }
}

TEST_F(ResultTest, KeepsWhatTheForestHasCost)
{
    auto& searched = me().forest.searched.emplace();
    searched.usedCount = 2;
    // Heroes 5 and 2 sit at places 4 and 1 of the battle's team, hence the lives 400 and 100
    // below. They are matched by number, not by place.
    searched.usedCharacters[0].id = 5;
    searched.usedCharacters[1].id = 2;
    searched.enemy.gather.characters[3].id = 21;
    openResult(true, BATTLE_ROBBERY);
    tell(194, PacketWriter().i32(1).i32(500).u8(3).u8(9).i16(0));
    EXPECT_EQ(int{searched.robbedAmount}, 500);
    EXPECT_EQ(int{searched.usedStatuses[0].life}, 400);
    EXPECT_EQ(int{searched.usedStatuses[1].life}, 100);
    // Enemy 21 still had life 7 in the battle data, but a won battle stores him as beaten.
    EXPECT_EQ(int{searched.enemyStatuses[3].life}, 0);
    EXPECT_EQ(int{searched.enemyStatuses[3].remainingCount}, -1);
}

TEST_F(ResultTest, SharesOutARaidByPhasesAndLifeLines)
{
    constexpr int spot = 1;
    const CRaidMapInfo* map = me().GetMapInfoMgr()->findRaidMapInfoBySpotID(spot);
    ASSERT_TRUE(map);
    const std::int64_t whole = map->getRaidBossLife();
    const std::int64_t line = map->getPhaseInfos().front().getLifeline();
    ST_GuildData guild;
    guild.uniqueNumber = me().guild.uniqueNumber = 5;
    copyText(guild.name, "Owls");
    const std::int32_t emblem[] = {1, 1, 1};
    hub->GetGuildMgr()->Register_Guild(guild, emblem);
    ST_GuildRaidStatus raid;
    raid.spot = spot;
    hub->GetGuildMgr()->Register_Guild_Raid_Status(5, raid);
    // Drops need damage beyond a life line, the guild's reward needs the kill. Damage 80 against
    // 50 life leaves 0, not -30.
    struct Case {
        const char* name;
        std::int64_t before, damage, left;
        bool getsDrops, guildGets;
    };
    for (const Case& c : {
             Case{"a scratch", whole, 1, whole - 1, false, false},
             Case{"a line", whole, line + 1, whole - line - 1, true, false},
             Case{"a kill", 50, 80, 0, true, true},
         }) {
        SCOPED_TRACE(c.name);
        // Puts the boss at the life the case starts from, as the case before has changed it.
        hub->GetGuildMgr()->End_Guild_Raid(5, spot, c.before, 1);
        me().battle.drops = {{1201, 2}};
        me().battle.guildDrops = {{1212, 1}};
        // Earlier cases may have added to the bag, so the gain is measured as a difference.
        const int held = me().GetItemCount(1201);
        openResult(false, BATTLE_GUILD_RAID);
        tell(434, PacketWriter().i32(1).u8(spot).i32(300).i32(static_cast<std::int32_t>(c.damage)));
        EXPECT_EQ(std::int64_t{hub->GetGuildMgr()->Get_Guild_Raid_Status_BySpotID(5, spot)->bossLife}, c.left);
        EXPECT_EQ(me().GetItemCount(1201) - held, c.getsDrops ? 2 : 0);
        step(3.5);
        EXPECT_EQ(popupName(), c.guildGets ? "ResultGuildRaidRewardPopup.xml" : "");
        if (c.guildGets)
            press(22007002);
        EXPECT_EQ(popupName(), "");
        layouts().GoMainScene();
        settle();
    }
}

TEST_F(ResultTest, ShowsGrowthDropsAndDamage)
{
    BattleEnterData& battle = Utils::share()->battle();
    // Hero 5 fights as the mercenary and gains no experience here, though the other heroes get
    // their 600.
    battle.siMercenaryCharacterUniqueNumber = 5;
    for (int i = 0; i < kDeckSize; ++i) {
        battle.own[i].rlSumDamage = 1000.f * i;
        battle.enemies[i].slCharacterUniqueNumber = -1; // of a map: known by their numbers there
        // For enemies of a map this field carries their number, 1 to 5, in place of a character
        // number.
        battle.enemies[i].ssSkillRemainCount = static_cast<std::int16_t>(i + 1);
    }
    me().battle.characterExp = 600;
    me().battle.playerExp = 60;
    me().battle.gameMoney = 1234;
    // Six different items, so that the sixth has to find its place in the row layout checked
    // below.
    me().battle.drops = {{1201, 2}, {1212, 1}, {1231, 1}, {1254, 1}, {1241, 1}, {1233, 1}};
    openResult(true, BATTLE_MAP, 3);
    tell(484, PacketWriter().i32(1).zeros(40));
    step(1.5);
    EXPECT_EQ(textAt({10000, 10000, 10000, 9000}), "+600 " + ui::localized("ui.point.type.15"));
    EXPECT_EQ(textAt({10000, 10000, 50000, 9000}), "") << "the mercenary";
    // The drops come after the experience, so the time is stepped on once more.
    step(3);
    const Node* sixth = at({10000, 20000, 60000});
    ASSERT_TRUE(sixth);
    EXPECT_EQ(sixth->position(), (engine::Point{640, -70}));
    press(2007005);
    step(0.5);
    const auto* table = ui::find<engine::TableView>(layer().popupRoot(), {550000});
    // The last hero did 1000 x 4 damage, the most of all, so his bar has its full length.
    EXPECT_EQ(ui::textAt(ui::rowContent(table->cell(4)), {10000, 9000}), "4,000");
    EXPECT_EQ(ui::find(ui::rowContent(table->cell(4)), {10000, 8003})->scaleX(), 1);
}
