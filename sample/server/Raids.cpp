/*
 * Settles what a guild's raids owe its members, with no request from a player behind it.
 * rewardVictory handles one won raid: it mails medals to the members, the last attacker and the
 * best damage dealers, and reads world.raidDamages, so the raid's entries must still be there when
 * it runs. passRaidTime looks at each guild instead: it first frees spots whose time is over, then
 * gives out one round of treasure per hour passed since world.lastTreasure, which it moves on
 * itself.
 */
#include "Raids.h"

#include "Guilds.h"
#include "Mail.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/InfoMgr.h"
#include "lib/ServerWallClock.h"
#include "net/ReplyIds.h"

namespace server {
namespace {

constexpr std::int32_t kHour = 3600;
constexpr std::uint8_t kMoreMedals = 28; // event; its value multiplies them

// A member without a save is passed over, and so is an amount of zero or less, so callers may hand
// over any computed number.
void sendMedals(World& world, std::int64_t member, GiftKind kind, int kindParam, int medals)
{
    if (Save* save = world.find(member); save && medals > 0)
        sendGift(*save, kind, kindParam, {{POINT_GUILD_MEDAL, medals, 0}});
}

// Who stayed away too long makes room for the others.
void freeSpots(World& world, std::int64_t guild)
{
    for (int spot = 1; spot <= kRaidSpots; ++spot) {
        std::int64_t holder = 0;
        if (!world.guilds.FindGuild(guild)->raid().Exit_Player_GuildRaid_TimeOut(spot, holder, now()))
            continue;
        const std::int64_t life = world.guilds.Guild_Raid_Get_Boss_Life(guild, spot);
        tellGuild(world, guild, reply::RaidMemberEnded,
            PacketWriter().u8(0).u8(static_cast<std::uint8_t>(spot)).zeros(8).i64(life));
    }
}

// One of each thing goes to the first who waits for it.
bool shareTreasure(World& world, std::int64_t guild)
{
    constexpr std::uint16_t ordersChanged = 442;
    constexpr std::uint16_t rewardsChanged = 497;
    CGuildRaidRewardMgr& chest = world.guilds.FindGuild(guild)->raidRewards();
    bool isAnyGiven = false;
    // The loop walks a copy of the map, because DeleteRewardItem works on the chest itself and
    // could pull the current entry from under the iterator.
    for (const auto& [item, count] : std::map(chest.rewards())) {
        std::vector<ST_GuildRaidOrderInfo> queue;
        chest.GetOrderedList(item, queue);
        if (queue.empty() || count < 1)
            continue;
        const std::int64_t first = queue[0].player.uniqueNumber;
        // The order goes together with the item, so whoever was served doesn't stand first again
        // in the next round.
        chest.DeleteOrder(item, first);
        chest.DeleteRewardItem(item);
        if (Save* save = world.find(first))
            sendGift(*save, GIFT_OF_RAID_ITEM, 0, {{POINT_ITEM, 1, item}});
        Json::Value fields;
        fields["strNickName"] = world.basicOf(first).nickName;
        fields["siItemUniqueNumber"] = item;
        writeChronicle(world, guild, 14, fields);
        isAnyGiven = true;
    }
    if (isAnyGiven) {
        tellGuild(world, guild, ordersChanged, {});
        tellGuild(world, guild, rewardsChanged, {});
    }
    return isAnyGiven;
}

}

void rewardVictory(World& world, std::int64_t guild, const ST_GuildRaidStatus& raid, std::int64_t lastAttacker)
{
    const CGuildRaidInfoMgr& table = *CInfoMgr::GetInstance()->GetLastInfos()->guildRaid;
    const ST_GuildRaidSpotInfo* info = table.GetGuildRaidSpotInfoBySpotID(raid.spot);
    const CGuildCommon* model = world.guilds.FindGuild(guild);
    if (!info || !model)
        return;
    const bool isEvent = world.events.IsExistEventStatus(kMoreMedals, now());
    // An event whose value is 0 or less still pays the plain medals: the factor never falls below
    // 1.
    const int factor = isEvent ? std::max(world.events.GetEventSatusParam(kMoreMedals), 1) : 1;
    const int medals = table.GetClearReward(raid.openTime, now(), raid.spot) * factor;
    // At least one second, even if the clock shows no time passed. The mail's parameter packs both
    // numbers: 5000 seconds on spot 3 give 500003.
    const int taken = std::max(now() - raid.openTime, 1);
    for (const auto& [member, record] : model->members())
        sendMedals(world, member, GIFT_OF_RAID_VICTORY, taken * 100 + raid.spot, medals);
    sendMedals(world, lastAttacker, GIFT_OF_LAST_BLOW, raid.spot, info->lastAttackReward * factor);

    // A copy is filtered and sorted, so the world's own list keeps its order and the other spots'
    // entries. The sort is stable: of two players with equal damage, the one listed earlier gets
    // the better place.
    std::vector<RaidDamage> ranking = world.raidDamages[guild];
    std::erase_if(ranking, [&](const RaidDamage& entry) { return entry.spot != raid.spot; });
    std::ranges::stable_sort(ranking, [](const auto& a, const auto& b) { return a.damage > b.damage; });
    for (std::size_t place = 0; place < std::min(ranking.size(), info->mostDamageReward.size()); ++place) {
        // The first place sends the bare spot, the others put their place in front: on spot 3 the
        // second place sends 203 and the third 303.
        const int param = place == 0 ? raid.spot : static_cast<int>(place + 1) * 100 + raid.spot;
        sendMedals(world, ranking[place].player, place == 0 ? GIFT_OF_MOST_DAMAGE : GIFT_OF_DAMAGE_PLACE, param,
            info->mostDamageReward[place] * factor);
    }
    if (ranking.empty())
        return;
    Json::Value fields;
    fields["strNickName"] = world.basicOf(ranking[0].player).nickName;
    fields["ucSpotID"] = raid.spot;
    writeChronicle(world, guild, 13, fields);
}

// The hours while the server was closed count too.
void passRaidTime(World& world)
{
    std::vector<std::int64_t> guilds;
    // The numbers are gathered first, so that guilds are changed only after the walk over them has
    // ended.
    forEachGuild(world, [&](const CGuildCommon& guild) { guilds.push_back(guild.GetGuildUniqueNumber()); });
    for (const std::int64_t guild : guilds)
        freeSpots(world, guild);

    const std::tm clock = serverWallClock(now());
    // The start of the current hour: at 14:25:10 it takes off 1500 + 10 seconds. Keeping full
    // hours in lastTreasure stops the rounds from drifting with the moment of the call.
    const std::int32_t hour = now() - clock.tm_min * 60 - clock.tm_sec;
    // From 10:00 to a call at 13:25 there are 3 rounds, and a second call at 13:40 finds 0. With
    // no earlier time stored there is nothing to catch up, and the hour is just noted.
    const std::int32_t turns = world.lastTreasure > 0 ? (hour - world.lastTreasure) / kHour : 0;
    world.lastTreasure = hour;
    // A round that gives nothing ends the guild's turn early, since the rounds after it would find
    // the same chest and the same orders.
    for (const std::int64_t guild : guilds)
        for (std::int32_t turn = 0; turn < turns && shareTreasure(world, guild);)
            ++turn;
}

}
