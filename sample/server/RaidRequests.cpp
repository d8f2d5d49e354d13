// The guild raid: spots that a guild opens, and bosses whose life all members share.
#include "Families.h"

#include "Accounts.h"
#include "Guilds.h"
#include "Raids.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/MapInfoMgr.h"

namespace server {
namespace {

constexpr int kEntered = 1;
constexpr int kMoneyPerDamage = 10; // damage for one gold

std::int64_t guildId(const Request& r)
{
    return r.player.guild.uniqueNumber;
}

// Hands tellGuild the player's own number as the one to pass over, since he learns the outcome
// from his reply.
void tellOthers(const Request& r, std::uint16_t id, const PacketWriter& payload)
{
    tellGuild(r.world, guildId(r), id, payload, r.player.profile.uniqueNumber);
}

// What a member has done about a boss
void chronicle(const Request& r, std::uint8_t type, std::uint8_t spot, int buff = -1)
{
    // Goes into the guild's chronicle as named fields. Without a buff, which is -1, its field is
    // missing altogether rather than negative.
    Json::Value fields;
    fields["strNickName"] = r.world.basicOf(r.player.profile.uniqueNumber).nickName;
    fields["ucGuildPosition"] = int{r.player.guild.position};
    fields["ucSpotID"] = spot;
    if (buff >= 0)
        fields["ucBuffType"] = buff;
    writeChronicle(r.world, guildId(r), type, fields);
}

void listOrders(const Request& r)
{
    const CGuildCommon* guild = r.world.guilds.FindGuild(guildId(r));
    std::vector<ST_GuildRaidOrderInfo> orders;
    // A player without a guild gets an empty list, and packet 444 all the same.
    if (guild)
        for (const auto& [item, queue] : guild->raidRewards().orders())
            orders.insert(orders.end(), queue.begin(), queue.end());
    r.send(444);
    sendList<ST_GuildRaidOrderInfo>(r.client, 445, orders);
}

#pragma pack(push, 1)
// Goes out as raw memory, so it must be packed: 6 bytes a record, where the usual alignment would
// make it 8.
struct GuildItem {
    std::int32_t item;
    std::uint16_t count;
};
#pragma pack(pop)

// The guild's stock is asked for each item that a raid map can drop for guilds, and only items it
// has are listed. Packet 440 begins the list even if nothing follows.
void listRewards(const Request& r)
{
    std::vector<GuildItem> rewards;
    for (int spot = 1; spot <= kRaidSpots; ++spot)
        if (const CRaidMapInfo* map =
                r.player.GetMapInfoMgr()->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot)))
            for (int i = 0; i < map->getGuildDropItemCount(); ++i) {
                const int item = map->getGuildDropItemUniqueNumber(i);
                if (const int count = r.world.guilds.Get_Guild_Raid_Item_Count(guildId(r), item); count > 0)
                    rewards.push_back({item, static_cast<std::uint16_t>(count)});
            }
    r.send(440);
    sendList<GuildItem>(r.client, 441, rewards);
}

// Sends the whole picture of the raid: 425 opens it, then come spots, buffs, rewards and orders,
// and 446 closes it. Spots and buffs that the guild doesn't have are left out.
void listSpots(const Request& r)
{
    std::vector<ST_GuildRaidStatus> spots;
    std::vector<ST_GuildRaidBuffStatus> buffs;
    for (int spot = 1; spot <= kRaidSpots; ++spot) {
        if (const auto* status = r.world.guilds.Get_Guild_Raid_Status_BySpotID(guildId(r), spot))
            spots.push_back(*status);
        if (const auto* buff = r.world.guilds.GetGuildRaidBuffEndDateTimeList(guildId(r), spot))
            buffs.push_back(*buff);
    }
    r.send(425);
    sendList<ST_GuildRaidStatus>(r.client, 426, spots);
    sendList<ST_GuildRaidBuffStatus>(r.client, 496, buffs);
    listRewards(r);
    listOrders(r);
    r.send(446);
}

void openSpot(const Request& r)
{
    const std::uint8_t spot = r.in.u8(16);
    const CGuildCommon* guild = r.world.guilds.FindGuild(guildId(r));
    int cost = 0;
    const int code = guild ? guild->Can_Guild_RaidMap_Open(r.player, spot, now(), cost) : 0;
    if (code == 1 && r.world.guilds.Guild_Raid_Map_Open(r.player, spot)) {
        // A newly opened spot has a new boss, so the damage done to the last one is forgotten
        // before anybody fights.
        std::erase_if(r.world.raidDamages[guildId(r)], [&](const RaidDamage& entry) { return entry.spot == spot; });
        tellOthers(r, reply::RaidMemberOpenedSpot, PacketWriter().u8(spot).i32(now()));
        chronicle(r, 12, spot);
    }
    r.reply(r.result(code).u8(spot));
}

void order(const Request& r)
{
    const std::int32_t item = r.in.i32(16);
    const bool isDone = r.world.guilds.Guild_Raid_Order(guildId(r), r.player.GetPlayerBasic(), item, now());
    if (isDone)
        tellOthers(r, reply::RaidMemberOrdered, PacketWriter().i32(item).i32(now()).put(r.player.GetPlayerBasic()));
    r.reply(PacketWriter().u8(isDone).i32(item));
}

void waitAtSpot(const Request& r)
{
    const std::uint8_t spot = r.in.u8(16);
    const int code = r.player.Can_Guild_Raid_Map_EnterWait(spot);
    // The guild is asked only if the player himself may wait, for Enter_Wait_GuildRaid takes him
    // in.
    const bool isIn =
        code == 1 && r.world.guilds.Enter_Wait_GuildRaid(guildId(r), spot, r.player.GetPlayerBasic(), now());
    // Three outcomes: 1 if he waits now, 0 if he was allowed to but the guild did not take him,
    // and else the code that tells why he may not.
    r.reply(r.result(isIn ? 1 : code == 1 ? 0 : code).u8(spot));
    const ST_PlayerBasic self = r.player.GetPlayerBasic();
    if (isIn)
        tellOthers(r, reply::RaidMemberWaits,
            PacketWriter()
                .u8(spot)
                .i64(self.uniqueNumber)
                .i32(self.profileImage)
                .u8(self.frameIndex)
                .text(self.nickName, 32));
}

// Finds the phase that belongs to the boss's remaining life. The result is null if the map has no
// phase of that number, and enter then refuses with code 0.
const CPhaseInfo* phaseOf(const CRaidMapInfo& map, std::int64_t life)
{
    const std::uint8_t number = map.CalPhaseNum(life);
    const auto& phases = map.getPhaseInfos();
    const auto found =
        std::find_if(phases.begin(), phases.end(), [&](const CPhaseInfo& phase) { return phase.getId() == number; });
    return found == phases.end() ? nullptr : &*found;
}

// Starts a raid battle against the boss as the guild has left him. The phase follows from the life
// he has now, and the drops from the phase. As on other maps they are settled on entry, but
// whether they are granted is decided in finish.
void enter(const Request& r)
{
    const std::uint8_t spot = r.in.u8(16);
    const auto heroes = r.in.at<HeroIds>(17);
    const std::int64_t owner = r.in.i64(37);
    const std::size_t place = r.in.u8(45);
    // The place is checked against the deck because it comes from the client; without an owner
    // there is no hired hero.
    const std::int32_t mercenary = owner > 0 && place < heroes.size() ? heroes[place] : 0;
    const std::int64_t life = r.world.guilds.Guild_Raid_Get_Boss_Life(guildId(r), spot);
    const CRaidMapInfo* map = r.player.GetMapInfoMgr()->findRaidMapInfoBySpotID(spot);
    const CPhaseInfo* phase = map ? phaseOf(*map, life) : nullptr;
    const std::int64_t key = randomKey();
    int fee = 0;
    int today = 0;
    const int code =
        phase ? r.player.Guild_Raid_Map_Enter(phase->getId(), spot, key, heroes, owner, mercenary, fee, today) : 0;
    if (code != kEntered)
        return r.reply(r.result(code).u8(spot).zeros(49));

    writeHired(r.world, r.player.profile.uniqueNumber, owner, mercenary);
    // Two separate rolls: one for the player, one for his guild. They are kept apart because
    // finish grants them on different conditions.
    ST_EnemyDropItem own;
    ST_EnemyDropItem guilds;
    phase->getEnemyDropItemList(own, 1);
    phase->getEnemyDropItemList_Guild(guilds, 1);
    for (const ST_Item& item : std::span(own.items).first(own.count))
        r.player.AddDropItem(item);
    for (const ST_Item& item : std::span(guilds.items).first(guilds.count))
        r.player.AddGuildDropItem(item);
    PacketWriter out = r.result(1);
    out.u8(spot).u8(own.count > 0).zeros(4).i64(key).i64(life);
    // One end time for each type of buff, in fixed order and whether used or not, so the reply
    // keeps its length.
    for (int buff = 0; buff < kRaidBuffTypes; ++buff)
        out.i32(static_cast<std::int32_t>(r.world.guilds.Get_Guild_Raid_Buff_EndDateTime(guildId(r), spot, buff)));
    r.reply(out.u8(3).text("lamp", 7).put(own));
    r.send(432, PacketWriter().u8(guilds.count > 0).put(guilds));
}

// Notes a victory once: the best time, two entries in the chronicle and the rewards. finish calls
// it before it hands the new life to End_Guild_Raid, as the time is taken from the status of the
// open spot.
void celebrate(const Request& r, std::uint8_t spot)
{
    const ST_GuildRaidStatus* status = r.world.guilds.Get_Guild_Raid_Status_BySpotID(guildId(r), spot);
    if (!status || status->state == RAID_CLEARED || spot < 1 || spot > kRaidSpots)
        return;
    std::int32_t& best = r.world.raidTimes[guildId(r)][spot - 1u];
    // At least one second, because 0 in the table means that there is no time yet.
    const std::int32_t taken = std::max(now() - status->openTime, 1);
    // The first victory sets the time and later ones can only shorten it: 500 seconds, then 420,
    // then 600 leave 420.
    best = best == 0 ? taken : std::min(best, taken);
    chronicle(r, 11, spot);
    chronicle(r, 10, spot);
    rewardVictory(r.world, guildId(r), *status, r.player.profile.uniqueNumber);
}

// Adds to the one entry that a player has for a spot, or makes it at the end of the list. The list
// is thus in the order of first blows, not of damage.
void countDamage(const Request& r, std::uint8_t spot, std::int64_t player, std::int64_t damage)
{
    auto& all = r.world.raidDamages[guildId(r)];
    auto entry = std::find_if(
        all.begin(), all.end(), [&](const RaidDamage& each) { return each.spot == spot && each.player == player; });
    if (entry == all.end())
        entry = all.insert(entry, {spot, player, 0});
    entry->damage += damage;
}

// A stranger of the guild follows every battle with one of his own, but leaves the last blow to others.
std::int64_t letStrangerFight(const Request& r, std::uint8_t spot, std::int64_t life, std::int64_t damage)
{
    const CGuildCommon* guild = r.world.guilds.FindGuild(guildId(r));
    std::vector<std::int64_t> strangers;
    for (const auto& [number, member] : guild->members())
        if (Strangers::isStranger(number))
            strangers.push_back(number);
    // At most half of what is left, rounded down, so a living boss keeps at least 1. After 1000
    // damage with 300 left, the stranger takes 150; with 1 left, or a dead boss, he takes nothing.
    const std::int64_t hurt = std::min(damage / 2, life / 2);
    if (strangers.empty() || hurt <= 0)
        return life;
    // The clock picks the stranger, so they take turns without any state to keep.
    countDamage(r, spot, strangers[static_cast<std::size_t>(now()) % strangers.size()], hurt);
    return life - hurt;
}

// Members see the boss as this battle has left it.
void finish(const Request& r)
{
    const std::uint8_t spot = r.in.u8(16);
    const std::int64_t life = r.in.i64(25);
    const CRaidMapInfo* map = r.player.GetMapInfoMgr()->findRaidMapInfoBySpotID(spot);
    const std::int64_t before = r.world.guilds.Guild_Raid_Get_Boss_Life(guildId(r), spot);
    // The key must belong to the battle that this player began on this map.
    const bool isOwn = map && r.player.Can_Guild_Raid_Map_End(map->getId(), battleKeyOf(r, 17)) == 1;
    const ST_GuildRaidStatus* status = r.world.guilds.Get_Guild_Raid_Status_BySpotID(guildId(r), spot);
    // The client reports the life that is left, and it can only be between 0 and what the guild
    // knows. A higher one would heal the boss.
    if (!isOwn || !status || life < 0 || life > before)
        return r.refuse();
    constexpr int tooLate = 3; // somebody else fights there by now
    // A spot without a holder is no hindrance; only another player's hold makes this result too
    // late, and then nothing is counted.
    if (status->holder.isValid() && status->holder.uniqueNumber != r.player.profile.uniqueNumber)
        return r.reply(r.result(tooLate));
    // Damage is sent in 32 bits, so it is capped at 2000000000, just below the largest value that
    // fits. Gold is reckoned from the capped number too.
    const auto damage = static_cast<std::int32_t>(std::min<std::int64_t>(before - life, 2000000000));
    const ST_GuildRaidSpotInfo* info = r.player.GetGuildRaidInfoMgr()->GetGuildRaidSpotInfoBySpotID(spot);
    countDamage(r, spot, r.player.profile.uniqueNumber, damage);
    // Looks at the player's own result, before the stranger's blow. That blow never kills, so this
    // is the only place where a victory can arise.
    if (life == 0)
        celebrate(r, spot);
    const std::int64_t lifeNow = letStrangerFight(r, spot, life, damage);
    // From here on the guild has the life after both blows, and the phase is worked out from that,
    // not from what the player reported.
    r.world.guilds.End_Guild_Raid(guildId(r), spot, lifeNow, map->CalPhaseNum(lifeNow));
    r.player.battle.battleKey = 0;

    PacketWriter news;
    // The fighter's own client counts what his battle has won.
    const PacketWriter ownNews = PacketWriter().u8(0).u8(spot).zeros(8).i64(lifeNow);
    // The guild's drops are won only if the player's own battle ended a phase. The comparison uses
    // life and not lifeNow, so a phase that the stranger ends brings nothing. Otherwise the list
    // is empty and the news says 0 items.
    const auto won =
        map->isPhaseOver(before, life) ? r.player.battle.guildDrops : decltype(r.player.battle.guildDrops){};
    news.u8(static_cast<std::uint8_t>(won.size())).u8(spot).zeros(8).i64(lifeNow);
    for (const ST_Item& item : won) {
        r.world.guilds.Guild_Raid_Reward_Add(guildId(r), item.itemId, item.count);
        news.put(item);
    }
    // The player's own drops hang on a line being passed, again by his blow alone.
    if (map->isLineOver(before, life))
        for (const ST_Item& item : r.player.battle.drops)
            r.player.grantUpToCap(POINT_ITEM, item.count, item.itemId);
    // Rounded down: 12345 damage brings 1234 gold.
    const std::int32_t money = damage / kMoneyPerDamage;
    int exp = 0;
    r.player.grantUpToCap(POINT_GAME_MONEY, money);
    r.player.AddPlayerExp(info->rewardPVEExp, exp);
    r.reply(r.result(1).u8(spot).i32(money).i32(damage).i16(info->rewardPVEExp));
    // The others get the won items with the news, while the fighter gets the same packet with a
    // count of 0, or his client would count them twice.
    tellOthers(r, reply::RaidMemberEnded, news);
    r.send(reply::RaidMemberEnded, ownNews);
}

// Sends a table of fixed size: a count, 50 rows of 22 bytes with the damage, then 50 rows of 60
// bytes with the players. Row for row both halves speak of the same member, so they must be
// written in the same order. Members beyond the fiftieth are left out.
void listDamage(const Request& r)
{
    constexpr std::size_t rows = 50;
    std::vector<RaidDamage> damages;
    for (const RaidDamage& entry : r.world.raidDamages[guildId(r)])
        if (entry.spot == r.in.u8(16) && damages.size() < rows)
            damages.push_back(entry);
    PacketWriter list;
    list.u8(static_cast<std::uint8_t>(damages.size()));
    for (const RaidDamage& entry : damages)
        list.zeros(8).i64(entry.damage).zeros(6);
    // Fills up the unused rows, so that the second half always begins at the same place. With 3
    // entries, 66 bytes are used and 47 * 22 = 1034 zeros follow, together 1100.
    list.zeros((rows - damages.size()) * 22);
    for (const RaidDamage& entry : damages)
        list.put(r.world.basicOf(entry.player)).zeros(13);
    list.zeros((rows - damages.size()) * 60);
    r.send(436);
    r.send(437, list);
    r.send(438);
}

void useBuff(const Request& r)
{
    const std::uint8_t spot = r.in.u8(16);
    const std::uint8_t buff = r.in.u8(17);
    const bool isDone = r.world.guilds.Guild_Raid_Use_Buff(r.player, guildId(r), spot, buff, r.in.i32(18));
    if (isDone) {
        // Read back after the use, so the others are told the end that the guild now holds.
        const auto end = r.world.guilds.Get_Guild_Raid_Buff_EndDateTime(guildId(r), spot, buff);
        tellOthers(r, 494, PacketWriter().u8(spot).u8(buff).i32(static_cast<std::int32_t>(end)));
        chronicle(r, 15, spot, buff);
    }
    r.reply(r.result(isDone).u8(spot).u8(buff));
}

// Rows with 0 send their packets under ids of their own. listRewards and listOrders must, since
// listSpots calls them as well, in answer to another request.
constexpr RequestRow kRows[] = {
    {request::OrderRaidItem, reply::RaidOrdered, order},
    {request::OpenRaidSpot, reply::RaidSpotOpened, openSpot},
    {request::LoadRaidSpots, reply::RaidSpotsLoaded, listSpots},
    {request::WaitForRaid, reply::RaidWaiting, waitAtSpot},
    {request::EndRaid, reply::RaidEnded, finish},
    {request::ListRaidDamage, reply::RaidRankingEnd, listDamage},
    {request::ListRaidRewards, 0, listRewards},
    {request::ListRaidOrders, 0, listOrders},
    {request::UseRaidHelp, 493, useBuff},
    {request::EnterRaid, reply::RaidEntered, enter},
};

}

RequestRows raidRequests()
{
    return kRows;
}

}
