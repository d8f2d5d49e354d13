/*
 * Plays the guild's raid through its screens against the local server, from waking the boss to the
 * spoils, and once with an answer lost on the way. Both tests begin with openSpot(), which founds
 * a guild and opens the raid scene. raid() reads the server's own record, so that what the client
 * shows can be held against it.
 */
#include "data/BattleKinds.h"
#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/guild/GuildRaidLayer.h"
#include "screens/GuildKit.h"

class GuildRaidTest : public GuildKit {
protected:
    void openSpot()
    {
        foundGuild();
        layouts().openScene(SCENE_GUILD_RAID, true, false, "0");
        ASSERT_TRUE(comesTo(SCENE_GUILD_RAID));
        play(0.5);
    }
    // Null as long as nobody has woken the boss. It is looked up anew at each call, so a check
    // sees the server's present state.
    const ST_GuildRaidStatus* raid()
    {
        return local->world.guilds.Get_Guild_Raid_Status_BySpotID(mine().guild.uniqueNumber, 1);
    }
};

TEST_F(GuildRaidTest, ABossIsWokenFoughtAndRobbed)
{
    openSpot();
    look("raid_asleep");
    press(2007003);
    EXPECT_EQ(popupName(), "Guild_Raid_Spot_Open.xml");
    look("raid_question");
    press(22007002);
    play(1);
    ASSERT_TRUE(raid());
    look("raid_open");

    press(3007003);
    look("raid_help");
    press(22007004);
    press(22007002);
    play(1);
    look("raid_helped");
    press(2007006);
    look("raid_advice");
    press(22007001);
    play(0.5);

    press(2007005);
    look("raid_queue");
    pressRow(570000, 1, 22007003);
    press(22007002);
    play(1);
    look("raid_reserved");
    press(22007001);
    play(0.5);

    CTeamSetMgr::save(BATTLE_GUILD_RAID, {9, 2, 1, 4, 5});
    press(2007003);
    ASSERT_TRUE(comesTo(SCENE_MAP_ENTER_CHARACTER));
    play(1.5);
    press(4007002);
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    // Gives the battle at most 300 rounds of play(1). The assertion after the loop tells a
    // finished battle from one that ran out of time.
    for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT);
    play(4);
    look("raid_result");
    layouts().CloseScene(false, 1);
    // Another scene may still lie between the result and the raid, so a second one is closed only
    // if the raid is not yet on top.
    if (layouts().topSceneTag() != SCENE_GUILD_RAID)
        layouts().CloseScene(false, 1);
    ASSERT_TRUE(comesTo(SCENE_GUILD_RAID));
    const std::int64_t whole = mine().GetMapInfoMgr()->findRaidMapInfoBySpotID(1)->getRaidBossLife();
    EXPECT_LT(std::int64_t{raid()->bossLife}, whole);
    EXPECT_EQ(
        mine().GetGuildMgr()->Guild_Raid_Get_Boss_Life(mine().guild.uniqueNumber, 1), std::int64_t{raid()->bossLife});
    // Goes through the server's stacks and expects the same count on the client, so spoils booked
    // on one side alone are noticed.
    for (int i = 0; i < theirs().items().GetItemListCount(); ++i) {
        const ST_Item& stack = theirs().items().GetItemList()[i];
        EXPECT_EQ(mine().GetItemCount(stack.itemId), stack.count) << stack.itemId;
    }
    look("raid_hurt");
    press(2007004);
    play(1);
    look("raid_ranking");
    EXPECT_EQ(popupName(), "GuildMainRaidAttackRankPopup.xml");
    EXPECT_TRUE(ui::find<engine::TableView>(layer().popupRoot(), {550000})->cell(0));
}

TEST_F(GuildRaidTest, ALostReplyIsCaughtUpWith)
{
    openSpot();
    // Set before the press, so the request to wake the boss gets no answer. The long play(18) then
    // lets the client's wait run out.
    local->game.faults.add({server::Fault::Silence, "422"});
    press(2007003);
    press(22007002);
    play(18);
    press(22007003);
    EXPECT_TRUE(playUntil([this] { return isShown({10000, 10000, 30000, 2007002}); })) << "the boss is awake";
    EXPECT_EQ(popupName(), "");
    look("raid_caught_up");
}
