/*
 * Opens guild raid spots, sells raid buffs and takes reservations for raid rewards. Opening runs a
 * chain of checks that also works out the price in guild points, then writes a fresh status and
 * charges the guild. Raid progress sits in raid_, reservations in raidRewards_, and the guild's
 * points in data_. The int results are codes: 1 means allowed, and other values name the reason
 * for a refusal.
 */
#include "data/GuildRaidInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "player/CEventMgr.h"
#include "player/CGuildCommon.h"
#include "player/Player.h"

constexpr int kRaidSaleEvent = 27; // its parameter divides the price of a spot

// Null when the player has no map manager as well as when the lookup finds no map.
static const CRaidMapInfo* raidMapOf(const Player& player, int spot)
{
    const CMapInfoMgr* maps = player.GetMapInfoMgr();
    return maps ? maps->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot)) : nullptr;
}

static int saleDivisor(const CEventMgr& events, std::time_t now)
{
    const int divisor = events.IsExistEventStatus(kRaidSaleEvent, now) ? events.GetEventSatusParam(kRaidSaleEvent) : 0;
    // Without a running sale, or with a parameter of 0 or less, the divisor is 1. That keeps the
    // full price and avoids a division by zero.
    return std::max(divisor, 1);
}

// The first failing check decides the code: 2 rank too low, 5 level too low, 7 boss at full life,
// 6 wrong state, 4 too few guild points, 3 previous spot never cleared, 0 bad input or absent
// data.
int CGuildCommon::Can_Guild_RaidMap_Open(const Player& player, int spot, std::time_t now, int& cost) const
{
    cost = 0;
    if (spot <= 0 || !isMember(player))
        return 0;
    if (positionOf(player) < GUILD_SUB_MASTER)
        return 2;
    const CGuildRaidInfoMgr* tables = player.GetGuildRaidInfoMgr();
    const auto* info = tables ? tables->GetGuildRaidSpotInfoBySpotID(static_cast<std::uint8_t>(spot)) : nullptr;
    if (!player.getEventMgr() || !info)
        return 0;
    if (player.purse.level < info->enterPlayerMinLevel)
        return 5;
    const CRaidMapInfo* map = raidMapOf(player, spot);
    if (!map)
        return 0;

    const ST_GuildRaidStatus* status = raid_.GetGuildRaidStatus(spot);
    // Opening again would only restore the full life that the boss still has.
    if (status && status->bossLife >= map->getRaidBossLife())
        return 7;
    if (status && status->state != RAID_OPEN && status->state != RAID_CLEARED)
        return 6;
    // A spot that already has a status is charged the init price, a first opening the open price.
    const int price = status ? info->initGuildpoint : info->openGuildPoint;
    if (price <= 0)
        return 0;
    // A price of 1000 with a divisor of 2 costs 500; fractions are dropped. The cost is set before
    // the last checks, so it is filled in even when they refuse.
    cost = price / saleDivisor(*player.getEventMgr(), now);
    if (data_.guildPoint < cost)
        return 4;

    // The first spot has no predecessor. Spot 3 needs spot 2 to have at least one clear, and if
    // spot 2 has no status at all the answer is 0, not 3.
    if (spot == 1)
        return 1;
    const ST_GuildRaidStatus* previous = raid_.GetGuildRaidStatus(spot - 1);
    if (!previous)
        return 0;
    return previous->clearCount >= 1 ? 1 : 3;
}

bool CGuildCommon::Guild_Raid_Map_Open(const Player& player, int spot, std::time_t now)
{
    int cost = 0;
    int applied = 0;
    // The result 1 is given only after raidMapOf found a map for this spot, so the pointer can be
    // dereferenced. It also means the points covered the cost.
    return Can_Guild_RaidMap_Open(player, spot, now, cost) == 1
        && Guild_UpdateStatus_Open(raidMapOf(player, spot)->getRaidBossLife(), spot, now)
        && data_.ChangeGuildPoint(-cost, applied);
}

bool CGuildCommon::Guild_UpdateStatus_Open(std::int64_t bossLife, int spot, std::time_t openTime)
{
    // Accepts a boss life of 0, while the CGuildMgr method of the same name asks for more than 0.
    if (spot <= 0 || openTime <= 0 || bossLife < 0)
        return false;
    ST_GuildRaidStatus status;
    status.bossLife = bossLife;
    status.phase = 1;
    status.spot = static_cast<std::uint8_t>(spot);
    status.openTime = static_cast<std::int32_t>(openTime);
    status.state = RAID_OPEN;
    return raid_.Open_GuildRaid(status);
}

// Gives 0 when the duration has no price and 3 when crystals are short; otherwise raid_ decides.
// The price is handed back once the player can afford it, even if raid_ then refuses.
int CGuildCommon::Can_Guild_Raid_Use_Buff(
    const Player& player, int spot, int buffType, int duration, int& crystals) const
{
    crystals = 0;
    const CGuildRaidInfoMgr* tables = player.GetGuildRaidInfoMgr();
    const int price = tables ? tables->GetGuildRaidBuffNeedCrystal_ByDuration(duration) : 0;
    if (price <= 0)
        return 0;
    if (!player.HasPoint(POINT_CRYSTAL, price))
        return 3;
    crystals = price;
    return raid_.Can_Guild_Raid_Use_Buff(spot, buffType, Player::getCurrentTimeT());
}

bool CGuildCommon::Guild_Raid_Use_Buff(Player& player, int spot, int buffType, int duration)
{
    int crystals = 0;
    // Paying comes after the full check and before the buff starts, so a failed payment starts no
    // buff.
    return Can_Guild_Raid_Use_Buff(player, spot, buffType, duration, crystals) == 1
        && player.pay(POINT_CRYSTAL, crystals)
        && raid_.Guild_Raid_Use_Buff(spot, buffType, duration, Player::getCurrentTimeT());
}

bool CGuildCommon::Register_Guild_Raid_JoinMember(
    int spot, std::int64_t player, std::int64_t damage, int enterCount, std::time_t enterTime)
{
    // Join records are accepted only for players on the guild's member list.
    if (spot <= 0 || !GetGuildMember(player))
        return false;
    if (damage < 0 || enterCount < 0 || enterTime <= 0)
        return raid_.AddGuildRaidJoinMember(spot, {});
    return raid_.AddGuildRaidJoinMember(
        spot, {player, damage, static_cast<std::int16_t>(enterCount), static_cast<std::int32_t>(enterTime)});
}

// Ordering the reserved item again gives it up.
bool CGuildCommon::Guild_Raid_Order(const ST_PlayerBasic& player, int item, std::time_t time)
{
    // DeleteOrder runs only when UpdateOrder returns false, and the result is true if either call
    // succeeded.
    return raidRewards_.UpdateOrder(player, item, time) || raidRewards_.DeleteOrder(item, player.uniqueNumber);
}

bool CGuildCommon::Guild_Raid_Order_Insert(std::int64_t player, int item, std::time_t time)
{
    const ST_GuildMember* member = GetGuildMember(player);
    // The player data comes from the guild's own member record, so an order from someone who is
    // not a member is dropped.
    return member && raidRewards_.InsertOrder(member->player, item, time);
}

int CGuildCommon::Can_EndGuildRaid(std::int64_t player, int spot) const
{
    return raid_.isExistJoinMember(spot, player) ? 1 : 5;
}
