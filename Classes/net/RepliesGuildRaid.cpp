/*
 * Follows the guild's raids: who holds a spot, how much life its boss has left, which buffs run,
 * and what was ordered, dropped and rewarded. State lives in CGuildMgr under the player's guild
 * number, while the battle's key and chosen heroes sit in the shared game context. Lists arrive as
 * one reply that empties the old content and others that add records, so the emptying has to come
 * first. Entering a spot is the longest path: the boss is refreshed, then the buffs, then the
 * battle is entered and the drops are stored.
 */
#include "GameContext.h"
#include "data/MapInfoMgr.h"
#include "net/RepliesGuild.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

using namespace NS_GAME_CTX;

namespace {

#pragma pack(push, 1)
// Packed to the 6 bytes that a record has in the reply. With normal alignment it would take 8, and
// the second record of a list would be read from the wrong place.
struct RaidItem {
    std::int32_t id;
    std::uint16_t count;
};
#pragma pack(pop)

// Where the two entry replies have their drops, and whether they tell the end of the buffs.
struct EntryLayout {
    // Offset of the one-byte count; the drops start at the next byte.
    std::size_t dropCountAt;
    bool hasBuffs;
};
// Both are used as reference template arguments, which needs objects with static storage. In the
// first the drops begin at byte 59, in the second at byte 31.
constexpr EntryLayout kEntry{58, true};
constexpr EntryLayout kEntryNotice{30, false};

// The result is null when there is no map table, so callers test it before use.
const CRaidMapInfo* raidMapOf(const Player& player, std::uint8_t spot)
{
    return player.GetMapInfoMgr() ? player.GetMapInfoMgr()->findRaidMapInfoBySpotID(spot) : nullptr;
}

// Whoever held the spot holds it no longer. A negative life: the boss is as it was.
void endBattle(Player& player, std::uint8_t spot, std::int64_t bossLife)
{
    CGuildMgr& guilds = *player.GetGuildMgr();
    const CRaidMapInfo* map = raidMapOf(player, spot);
    const ST_GuildRaidStatus* status = guilds.Get_Guild_Raid_Status_BySpotID(player.guild.uniqueNumber, spot);
    // The phase needs the map, and an unchanged life needs the status, so without either nothing
    // is ended.
    if (!map || !status)
        return;
    // With -1 the stored life is kept; 0 is a real value and means that the boss is dead.
    const std::int64_t life = bossLife < 0 ? std::int64_t{status->bossLife} : bossLife;
    std::uint8_t phase = 0;
    std::uint8_t lifeLines = 0;
    // The phase is worked out from the life that remains. lifeLines is required by the call but
    // not used here.
    map->CalPhase(life, phase, lifeLines);
    guilds.End_Guild_Raid(player.guild.uniqueNumber, spot, life, phase);
}

// Byte 0 is the flag that ownOrder tests, so the item's id starts at byte 1.
bool itemOrdered(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Guild_Raid_Order(
        player.guild.uniqueNumber, player.GetPlayerBasic(), reply.i32(1), Player::getCurrentTimeT());
}
void ownOrder(const Reply& reply, Player& player)
{
    // The order is entered only if the server's flag is set, and the screens are told only if the
    // manager takes it.
    if (reply.u8(0) != 0 && itemOrdered(reply, player))
        reply.toScreens();
}

void spotOpened(const Reply& reply, Player& player)
{
    player.GetGuildMgr()->Guild_Raid_Map_Open(player, reply.u8(4));
}

// Must arrive before the spots themselves, since addSpots only adds to what is there.
void clearSpots(const Reply&, Player& player)
{
    player.GetGuildMgr()->Init_Guild_Raid_Status(player.guild.uniqueNumber);
}
// Adds without clearing, so a long list may be spread over several replies.
void addSpots(const Reply& reply, Player& player)
{
    for (const ST_GuildRaidStatus& status : reply.list<ST_GuildRaidStatus>())
        player.GetGuildMgr()->Register_Guild_Raid_Status(player.guild.uniqueNumber, status);
}
void addSpotBuffs(const Reply& reply, Player& player)
{
    for (const ST_GuildRaidBuffStatus& status : reply.list<ST_GuildRaidBuffStatus>())
        player.GetGuildMgr()->Register_Guild_Raid_BuffStatus(player.guild.uniqueNumber, status);
}

// The waiting time starts at the local clock's present, as the reply names only the spot.
bool waitsAtSpot(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Enter_Wait_GuildRaid(
        player.guild.uniqueNumber, reply.u8(4), player.GetPlayerBasic(), Player::getCurrentTimeT());
}

// Others may have fought since the boss was last heard of.
void refreshBoss(Player& player, std::uint8_t spot, std::int64_t bossLife)
{
    CGuildMgr& guilds = *player.GetGuildMgr();
    const std::int64_t guild = player.guild.uniqueNumber;
    // A negative life brings no news, and an equal one needs no change; in both cases the current
    // holder stays.
    if (bossLife < 0 || bossLife == guilds.Guild_Raid_Get_Boss_Life(guild, spot))
        return;
    // Ending the battle stores the new life and phase but also frees the spot, so the player has
    // to be put back afterwards. If 900 was known and 700 arrives, the battle ends at 700 and the
    // player waits there again; at 0 the spot stays free.
    endBattle(player, spot, bossLife);
    if (bossLife > 0) // the spot is the player's all the same
        guilds.Enter_Wait_GuildRaid(guild, spot, player.GetPlayerBasic(), Player::getCurrentTimeT());
}

void refreshBuffs(const Reply& reply, Player& player, std::uint8_t spot)
{
    CGuildMgr& guilds = *player.GetGuildMgr();
    const std::int64_t guild = player.guild.uniqueNumber;
    const std::time_t now = Player::getCurrentTimeT();
    for (int buff = 0; buff < kRaidBuffTypes; ++buff) {
        // The end times are 32-bit values in a row: buff 0 at byte 26, buff 1 at 30, buff 2 at 34.
        const std::time_t end = reply.i32(26 + 4 * static_cast<std::size_t>(buff));
        // Only an end that lies ahead and differs from the known one is stored; a past or zero
        // time does not erase anything.
        if (end > now && end != guilds.Get_Guild_Raid_Buff_EndDateTime(guild, spot, buff))
            guilds.Set_Guild_Raid_Buff_EndDateTime(guild, spot, buff, end);
    }
}

// Handles both entry replies, which agree up to the boss's life at byte 18 and differ in what
// follows. The layout is fixed at compile time, so each row of the table gets its own version.
template <const EntryLayout& layout>
void spotEntered(const Reply& reply, Player& player)
{
    const std::uint8_t spot = reply.u8(4);
    CGuildMgr& guilds = *player.GetGuildMgr();
    // Stored before the checks, so the key is kept even if the spot turns out to be unknown.
    sl64BattleClearKey = reply.i64(10);
    // An unknown spot also skips the drops.
    if (!raidMapOf(player, spot) || !guilds.Get_Guild_Raid_Status_BySpotID(player.guild.uniqueNumber, spot))
        return;
    // Has to precede Guild_Raid_Map_Enter, whose phase number is looked up from the status that
    // this call may change.
    refreshBoss(player, spot, reply.i64(18));
    if (layout.hasBuffs)
        refreshBuffs(reply, player, spot);

    int mercenaryFee = 0;
    int todayCount = 0;
    player.Guild_Raid_Map_Enter(guilds.Guild_Raid_GetPhaseNumber(player.guild.uniqueNumber, spot), spot,
        sl64BattleClearKey, slCharIdList, sl64MercenaryPlayerUniqueNumber, siMercenaryCharacterUniqueNumber,
        mercenaryFee, todayCount);
    // Byte 5 tells whether there are drops at all; the count behind it is not looked at otherwise.
    // kDropItems is passed along as the limit.
    if (reply.u8(5) != 0)
        for (const ST_Item& item : reply.records<ST_Item>(layout.dropCountAt, layout.dropCountAt + 1, kDropItems))
            player.AddDropItem(item);
}

void guildDrops(const Reply& reply, Player& player)
{
    // Here the flag is at byte 0, the count at byte 5 and the items from byte 6.
    if (reply.u8(0) != 0)
        for (const ST_Item& item : reply.records<ST_Item>(5, 6, kDropItems))
            player.AddGuildDropItem(item);
}

void ownBattleEnded(const Reply& reply, Player& player)
{
    // Zero and negative amounts are ignored. Money is granted up to the cap, so a nearly full
    // purse does not refuse the whole reward.
    if (const int gameMoney = reply.i32(5); gameMoney >= 1)
        player.grantUpToCap(POINT_GAME_MONEY, gameMoney);
    if (const int exp = reply.i16(13); exp >= 1) {
        // The record gets the amount that AddPlayerExp reports in added, not the amount the server
        // offered.
        int added = 0;
        player.AddPlayerExp(exp, added);
        player.recordExpGain(added);
    }
}

void clearRewards(const Reply&, Player& player)
{
    player.GetGuildMgr()->Init_Guild_Raid_RewadList(player.guild.uniqueNumber);
}
void addRewards(const Reply& reply, Player& player)
{
    // The records are 6 bytes each, which is why RaidItem is packed.
    for (const RaidItem& item : reply.list<RaidItem>())
        player.GetGuildMgr()->Guild_Raid_Reward_Insert(player.guild.uniqueNumber, item.id, item.count);
}
// The notice carries no content that is used; the whole list is requested again instead.
void rewardsChanged(const Reply& reply, Player&)
{
    reply.hub.ZYRPlayer_PACKET_REQ_GUILD_RAID_REWARD_LIST();
}

void clearOrders(const Reply&, Player& player)
{
    player.GetGuildMgr()->Init_Guild_Raid_OrderList(player.guild.uniqueNumber);
}
// Unlike the player's own order, these bring their own member and time.
void addOrders(const Reply& reply, Player& player)
{
    for (const ST_GuildRaidOrderInfo& order : reply.list<ST_GuildRaidOrderInfo>())
        player.GetGuildMgr()->Guild_Raid_Order(player.guild.uniqueNumber, order.player, order.itemId, order.time);
}
void ordersChanged(const Reply& reply, Player&)
{
    reply.hub.ZYRPlayer_PACKET_REQ_GUILD_RAID_ORDER_LIST();
}
// The fields stand in another order than the arguments: item at 0, time at 4, member from byte 8.
void memberOrdered(const Reply& reply, Player& player)
{
    player.GetGuildMgr()->Guild_Raid_Order(
        player.guild.uniqueNumber, reply.at<ST_PlayerBasic>(8), reply.i32(0), reply.i32(4));
}

// Only the numbers of the members come, in a list of their own behind the items.
void membersOrdered(const Reply& reply, Player& player)
{
    // Both lists have a fixed 50 places, however many are filled. The items take 50 * 4 = 200
    // bytes from byte 1, so the members start at 201. For i = 2 the item is at byte 9 and the
    // member at 217.
    constexpr std::size_t places = 50;
    constexpr std::size_t itemsAt = 1;
    constexpr std::size_t membersAt = itemsAt + places * sizeof(std::int32_t);
    // A count above 50 is cut, because a 51st item would be read from the members' numbers.
    for (std::size_t i = 0; i < std::min<std::size_t>(reply.u8(0), places); ++i) {
        ST_PlayerBasic member;
        // The name and the ones are fillers; only the number identifies the member.
        member.Set(reply.i64(membersAt + i * sizeof(std::int64_t)), "user", 1, 1, 1);
        player.GetGuildMgr()->Guild_Raid_Order(player.guild.uniqueNumber, member,
            reply.i32(itemsAt + i * sizeof(std::int32_t)), Player::getCurrentTimeT());
    }
}

void memberWaitsAtSpot(const Reply& reply, Player& player)
{
    ST_PlayerBasic member;
    // The size of the nickname field bounds the text that is read from byte 14.
    member.Set(reply.i64(1), reply.text(14, sizeof member.nickName).c_str(), reply.i32(9), reply.u8(13), 1);
    player.GetGuildMgr()->Enter_Wait_GuildRaid(
        player.guild.uniqueNumber, reply.u8(0), member, Player::getCurrentTimeT());
}

void memberBattleEnded(const Reply& reply, Player& player)
{
    // This frees the spot for the others. A negative life at byte 10 leaves the boss as it was
    // known.
    endBattle(player, reply.u8(1), reply.i64(10));
    // The count is at byte 0, apart from its records, which follow the 8 bytes of the boss's life.
    // As the count is one byte, 255 sets no tighter limit.
    for (const RaidItem& item : reply.records<RaidItem>(0, 18, 255))
        player.GetGuildMgr()->Guild_Raid_Reward_Add(player.guild.uniqueNumber, item.id, item.count);
}

void memberOpenedSpot(const Reply& reply, Player& player)
{
    const std::uint8_t spot = reply.u8(0);
    const CRaidMapInfo* map = raidMapOf(player, spot);
    // The boss starts with the life given in the map table. The screens hear of the opening only
    // if the spot is in that table and the manager accepts the change.
    if (map
        && player.GetGuildMgr()->Guild_UpdateStatus_Open(
            player.guild.uniqueNumber, map->getRaidBossLife(), spot, reply.i32(1)))
        reply.toScreens();
}

bool buffBought(const Reply& reply, Player& player)
{
    // The duration comes from the shared game context, not from the reply.
    return player.GetGuildMgr()->Guild_Raid_Use_Buff(
        player, player.guild.uniqueNumber, reply.u8(4), reply.u8(5), siGuildRaidBuffDuration);
}

// Takes the end of the buff straight from the server, where buffBought works with a duration.
void buffRuns(const Reply& reply, Player& player)
{
    player.GetGuildMgr()->Set_Guild_Raid_Buff_EndDateTime(
        player.guild.uniqueNumber, reply.u8(0), reply.u8(1), reply.i32(2));
}

// The lists and buff updates marked Never only change the stored data; the screens get no call for
// them. Rows with ByHandler depend on their handler calling toScreens.
constexpr ReplyRow kReplies[] = {
    {reply::RaidOrdered, ownOrder, Forward::ByHandler},
    {reply::RaidSpotOpened, whenAccepted<spotOpened>, Forward::Always},
    {425, clearSpots, Forward::Never},
    {426, addSpots, Forward::Never},
    {reply::RaidWaiting, showWhenApplied<waitsAtSpot>, Forward::ByHandler},
    {reply::RaidEnteredNotice, whenAccepted<spotEntered<kEntryNotice>>, Forward::Always},
    {reply::RaidGuildDrops, guildDrops, Forward::Always},
    {reply::RaidEnded, whenAccepted<ownBattleEnded>, Forward::Always},
    {reply::RaidRankingBegin, nullptr, Forward::Always},
    {reply::RaidRanking, nullptr, Forward::Always},
    {reply::RaidRankingEnd, nullptr, Forward::Always},
    {440, clearRewards, Forward::Never},
    {441, addRewards, Forward::Never},
    {442, ordersChanged, Forward::Never},
    {444, clearOrders, Forward::Never},
    {445, addOrders, Forward::Never},
    {reply::RaidSpotsLoaded, nullptr, Forward::Always},
    {reply::RaidMemberOrdered, memberOrdered, Forward::Always},
    {reply::RaidMemberWaits, memberWaitsAtSpot, Forward::Always},
    {reply::RaidMemberEnded, memberBattleEnded, Forward::Always},
    {450, nullptr, Forward::Always},
    {reply::RaidMembersOrdered, membersOrdered, Forward::Always},
    {reply::RaidMemberOpenedSpot, memberOpenedSpot, Forward::ByHandler},
    {493, whenAccepted<buffBought>, Forward::Never},
    {494, buffRuns, Forward::Never},
    {496, addSpotBuffs, Forward::Never},
    {497, rewardsChanged, Forward::Never},
    {reply::RaidEntered, whenAccepted<spotEntered<kEntry>>, Forward::Always},
};

}

// The span points to static data and needs no owner.
std::span<const ReplyRow> guildRaidReplies()
{
    return kReplies;
}
