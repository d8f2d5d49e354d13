/*
 * Plays a guild's raid spots through from opening to clearing, then checks the hold one member has
 * on a spot, the timed buffs and the reserved items. The fixture supplies the player, the guild
 * manager, the events and a time, now, which the tests push forward by hand. Steps inside a test
 * build on one another, so their order matters. Many answers are number codes, where 1 says yes
 * and other numbers tell what stands in the way.
 */
#include "GuildWorld.h"
#include "data/MapInfoMgr.h"

class GuildRaid : public GuildWorld {
protected:
    int canOpen(int spot)
    {
        int cost = 0;
        return guild().Can_Guild_RaidMap_Open(player, spot, now, cost);
    }

    // Follows the pointer unchecked, and an unopened spot yields nullptr, so call it for spots
    // that have been opened.
    const ST_GuildRaidStatus& spot(int id) { return *guilds.Get_Guild_Raid_Status_BySpotID(kGuild, id); }

    static ST_PlayerBasic profile(std::int64_t id)
    {
        ST_PlayerBasic basic;
        basic.Set(id, "m", 1, 1, 10);
        return basic;
    }
};

TEST_F(GuildRaid, SpotsOpenOneAfterTheOther)
{
    EXPECT_EQ(canOpen(0), 0);
    EXPECT_EQ(canOpen(2), 0) << "the first was never open";
    player.purse.level = 2;
    EXPECT_EQ(canOpen(1), 5);
    player.purse.level = 10;
    player.guild.position = GUILD_MEMBER;
    EXPECT_EQ(canOpen(1), 2);
    EXPECT_FALSE(guilds.Guild_Raid_Map_Open(player, 1)) << "a refusal must open nothing";
    EXPECT_EQ(guilds.Get_Guild_Raid_Status_BySpotID(kGuild, 1), nullptr);
    player.guild.position = GUILD_SUB_MASTER;

    events.AddEvent(27, now - 1, now + 1, 0, 2, 0);
    EXPECT_TRUE(guilds.Guild_Raid_Map_Open(player, 1));
    EXPECT_EQ(guild().GetGuildPoint(), 1000 - 150);
    // A fresh boss can't be opened again (7), and spot 2 waits until spot 1 has been cleared (3).
    EXPECT_EQ(canOpen(1), 7);
    EXPECT_EQ(canOpen(2), 3);

    EXPECT_TRUE(guilds.Enter_Wait_GuildRaid(kGuild, 1, profile(2), now));
    guilds.End_Guild_Raid(kGuild, 1, 5000, 2);
    EXPECT_EQ(canOpen(1), 1) << "hurt, so it may start afresh";
    EXPECT_TRUE(guilds.Enter_Wait_GuildRaid(kGuild, 1, profile(2), now));
    EXPECT_EQ(canOpen(1), 6);

    // The last hit is told by the battle and by the server.
    guilds.End_Guild_Raid(kGuild, 1, 0, 0);
    guilds.End_Guild_Raid(kGuild, 1, 0, 0);
    EXPECT_EQ(int{spot(1).state}, RAID_CLEARED);
    // Both reports carry 0 life left, yet the clearing is counted once.
    EXPECT_EQ(int{spot(1).clearCount}, 1);
    EXPECT_EQ(canOpen(2), 1);
    // A cleared spot may be opened again, this time for 100 points, and its boss is back at the
    // full life of the map table.
    EXPECT_TRUE(guilds.Guild_Raid_Map_Open(player, 1));
    EXPECT_EQ(guild().GetGuildPoint(), 1000 - 150 - 100);
    EXPECT_EQ(std::int64_t{spot(1).bossLife}, player.GetMapInfoMgr()->findRaidMapInfoBySpotID(1)->getRaidBossLife());

    ASSERT_TRUE(guilds.Notify_GuildWar_Start_Click({kGuild, 3, 100, 100, 5, -3}));
    EXPECT_FALSE(guilds.Guild_Raid_Map_Open(player, 2));
}

TEST_F(GuildRaid, OneMemberHoldsASpotAndNotForever)
{
    ASSERT_TRUE(guilds.Guild_UpdateStatus_Open(kGuild, 1000, 1, now));
    CGuildRaidMgr& raid = guild().raid();
    // The Can_ methods take the member first and the spot second, while Enter_, Exit_ and End_
    // take the spot first. Both are integers, so a swap compiles unnoticed.
    EXPECT_EQ(raid.Can_EnterWaitGuildRaid(2, 5), 6);
    EXPECT_EQ(raid.Can_EnterWaitGuildRaid(2, 1), 1);
    EXPECT_TRUE(raid.Enter_Wait_Player_GuildRaid(1, profile(2), now));
    // Member 2 holds the spot, so member 3 is told 2, while the holder may ask again and still
    // gets 1.
    EXPECT_EQ(raid.Can_EnterWaitGuildRaid(3, 1), 2);
    EXPECT_EQ(raid.Can_EnterWaitGuildRaid(2, 1), 1);
    EXPECT_EQ(raid.Can_EnterGuildRaid(3, 1), 0);
    EXPECT_EQ(raid.Can_EnterGuildRaid(2, 1), 1);
    EXPECT_FALSE(raid.Enter_Player_GuildRaid(1, 3, now));
    EXPECT_TRUE(raid.Enter_Player_GuildRaid(1, 2, now));
    EXPECT_EQ(raid.GetGuildRaidSpotID(2), 1);

    std::int64_t late = 0;
    // The hold lasts through second 180 and lapses at 181; late then brings back the member who
    // was put out.
    EXPECT_FALSE(raid.Exit_Player_GuildRaid_TimeOut(1, late, now + 180));
    EXPECT_TRUE(raid.Exit_Player_GuildRaid_TimeOut(1, late, now + 181));
    EXPECT_EQ(late, 2);
    EXPECT_EQ(raid.GetGuildRaidSpotID(2), 0);

    // Member 2 has been timed out by now, yet the result still counts. Damage adds up, 300 + 100 =
    // 400, while the boss's life is replaced by the latest figure, 600. A negative damage changes
    // neither.
    EXPECT_TRUE(raid.End_Player_GuildRaid(1, 2, 300, 700, 1));
    EXPECT_TRUE(raid.End_Player_GuildRaid(1, 2, 100, 600, 2));
    EXPECT_FALSE(raid.End_Player_GuildRaid(1, 2, -1, 600, 2));
    EXPECT_EQ(std::int64_t{raid.GetGuildRaidJoinMember(1, 2)->damage}, 400);
    EXPECT_EQ(std::int64_t{spot(1).bossLife}, 600);

    for (const std::int64_t id : {3, 4, 5})
        raid.AddGuildRaidJoinMember(1, {id, 0, 1, 1});
    raid.DeleteGuildRaidJoinMember(3);
    EXPECT_FALSE(raid.isExistJoinMember(1, 3));
    EXPECT_TRUE(raid.isExistJoinMember(1, 5));
}

TEST_F(GuildRaid, ABuffIsNotPaidTwice)
{
    EXPECT_EQ(guilds.Can_Guild_Raid_Use_Buff(player, 1, 0, 3600), 4) << "no boss";
    ASSERT_TRUE(guilds.Guild_UpdateStatus_Open(kGuild, 1000, 1, now));
    EXPECT_EQ(guilds.Can_Guild_Raid_Use_Buff(player, 1, 0, 3599), 0) << "not for sale";
    EXPECT_EQ(guilds.Can_Guild_Raid_Use_Buff(player, 1, 5, 3600), 0);
    player.purse.crystals = 19;
    // The buff costs 20 crystals, so 19 fall one short.
    EXPECT_EQ(guilds.Can_Guild_Raid_Use_Buff(player, 1, 0, 3600), 3);
    player.purse.crystals = 100;
    EXPECT_TRUE(guilds.Guild_Raid_Use_Buff(player, kGuild, 1, 0, 3600));
    now += 3599;
    // One second of the 3600 is left, so buying again is refused and the 80 crystals stay.
    EXPECT_EQ(guilds.Can_Guild_Raid_Use_Buff(player, 1, 0, 3600), 2);
    EXPECT_FALSE(guilds.Guild_Raid_Use_Buff(player, kGuild, 1, 0, 3600));
    EXPECT_EQ(player.purse.crystals, 80);
    ++now;
    EXPECT_TRUE(guilds.Guild_Raid_Use_Buff(player, kGuild, 1, 0, 3600));
    EXPECT_EQ(guilds.Get_Guild_Raid_Buff_EndDateTime(kGuild, 1, 0), now + 3600);
}

TEST_F(GuildRaid, AMemberReservesOneItem)
{
    const ST_PlayerBasic self = player.GetPlayerBasic();
    const auto reserved = [&] { return guilds.Get_Guild_Raid_Player_OrderItemUniqueNumber(kGuild, kSelf); };
    guilds.Guild_Raid_Order(kGuild, profile(2), 102, now);
    guilds.Guild_Raid_Order(kGuild, self, 101, now);
    EXPECT_EQ(reserved(), 101);
    // A new order replaces the old one, and the member queues behind whoever ordered 102 earlier.
    guilds.Guild_Raid_Order(kGuild, self, 102, now);
    EXPECT_EQ(reserved(), 102);
    std::vector<ST_GuildRaidOrderInfo> queue;
    EXPECT_TRUE(guilds.Get_Guild_Raid_OrderedList(kGuild, 102, queue));
    ASSERT_EQ(queue.size(), 2U);
    EXPECT_EQ(std::int64_t{queue[1].player.uniqueNumber}, kSelf);
    // The list still holds two entries from the last call, so the method has to empty it even when
    // nobody ordered the item.
    EXPECT_TRUE(guilds.Get_Guild_Raid_OrderedList(kGuild, 101, queue));
    EXPECT_TRUE(queue.empty());
    // Ordering the same item a second time cancels the order.
    guilds.Guild_Raid_Order(kGuild, self, 102, now);
    EXPECT_EQ(reserved(), 0);

    guilds.Guild_Raid_Order(kGuild, self, 101, now);
    guilds.Guild_Raid_Order(kGuild, self, 0, now);
    EXPECT_EQ(reserved(), 0) << "ordering nothing gives the reservation up";

    EXPECT_TRUE(guilds.Guild_Raid_Reward_Add(kGuild, 101, 2));
    // Insert refuses an item that is already listed, so the count stays at 2 and taking one away
    // leaves 1.
    EXPECT_FALSE(guilds.Guild_Raid_Reward_Insert(kGuild, 101, 5));
    EXPECT_TRUE(guild().raidRewards().DeleteRewardItem(101));
    EXPECT_EQ(guilds.Get_Guild_Raid_Item_Count(kGuild, 101), 1);
}
