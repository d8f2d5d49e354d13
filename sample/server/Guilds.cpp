/*
 * Peoples the founding guilds with strangers and handles what happens to guilds afterwards:
 * joining, leaving, hiring, notices and storage. A guild's state lies in two places. CGuildCommon
 * in world.guilds holds its data, members, mercenaries and raids, while chronicle, applicants,
 * raid times and raid damages lie in World under the same guild number. recordOf therefore gathers
 * from both and restoreGuild puts back both, so a new piece of guild state has to be added to the
 * two of them. Chronicle entries pass through writeChronicle, which keeps the log short.
 */
#include "Guilds.h"

#include "Mail.h"
#include "data/GuildInfoMgr.h"
#include "data/InfoMgr.h"
#include "net/ReplyIds.h"

#include <json/writer.h>

namespace server {
namespace {

// Indexed by id - 1, as is kOptions, so both need an entry for each number from 1 to kOldGuilds.
constexpr const char* kNames[] = {"Lamplighters", "Iron Larks", "Moss & Mortar", "Evening Tide", "Second Breakfast"};
// Integer division: strangers left over when kCount is no multiple of kOldGuilds start without a
// guild.
constexpr int kMembers = Strangers::kCount / kOldGuilds;
constexpr int kLenders = 5;
constexpr int kFriendlySize = 12; // strangers don't come to larger guilds
constexpr std::size_t kLogSize = 60;
constexpr E_GUILD_JOIN_OPTION kOptions[] = {
    GUILD_JOIN_CLOSED, GUILD_JOIN_BY_REQUEST, GUILD_JOIN_OPEN, GUILD_JOIN_BY_REQUEST, GUILD_JOIN_OPEN};

// The level falls as the number rises: guild 1 gets 5 + 1 - 1 = 5 and guild 5 gets 1. The id must
// lie between 1 and kOldGuilds, because it indexes the tables above.
ST_GuildData dataOf(std::int64_t id, int lowestLevel)
{
    ST_GuildData data;
    data.uniqueNumber = id;
    copyText(data.name, kNames[id - 1]);
    copyText(data.notice, "Everybody who brings cake is welcome.");
    data.guildPoint = 20000;
    data.level = static_cast<std::int16_t>(kOldGuilds + 1 - id);
    // Half way through the level's range, so that experience and level agree. Without an entry for
    // the level, exp keeps its initial value.
    if (const auto* level = CInfoMgr::GetInstance()->GetLastInfos()->guild->GetGuildLevelInfo(data.level))
        data.exp = (level->siStartExp + level->siEndExp) / 2;
    data.joinOption = kOptions[id - 1];
    // A lowest level of 31 asks for 15; the maximum keeps a level of 1 from asking for 0.
    data.joinLevel = static_cast<std::int16_t>(std::max(lowestLevel / 2, 1));
    data.warStamina = 1;
    // The table has three emblems in a row for each part, and id % 3 picks one of them: guilds 1
    // and 4 take entry part * 3 + 1.
    for (int part = 0; part < kEmblemParts; ++part)
        data.emblems[part] = kFoundingEmblems[part * 3 + id % 3];
    return data;
}

ST_GuildMember memberOf(World& world, std::int64_t stranger, int position)
{
    ST_GuildMember member;
    member.player = world.strangers.get(stranger).basic;
    member.position = static_cast<std::uint8_t>(position);
    // Varied, yet the same at each call: stranger 3 gets 111 % 50 * 10 = 110. The results are
    // multiples of 10 from 0 to 490.
    member.contributionIn7Days = static_cast<std::int32_t>(stranger * 37 % 50 * 10);
    member.joinTime = member.lastConnectionTime = now();
    return member;
}

// So that there is something to read from the beginning.
void writeHistory(World& world, std::int64_t id, std::int64_t master)
{
    // Appends through writeChronicle, then dates back the entry that now stands at the end of the
    // log. For guild 2, on(3, 1, ...) goes back 3 * 86400 + 60 * 2 * 1 = 259320 seconds; the part
    // with the id keeps the guilds from showing equal times.
    const auto on = [&](int daysAgo, std::uint8_t type,
                        std::initializer_list<std::pair<const char*, Json::Value>> data) {
        Json::Value fields;
        for (const auto& [name, value] : data)
            fields[name] = value;
        writeChronicle(world, id, type, fields);
        world.guildLogs[id].back().time -= daysAgo * 86400 + 60 * static_cast<int>(id) * type;
    };
    const auto name = [&](std::int64_t stranger) { return Json::Value(world.basicOf(stranger).nickName); };
    on(3, 1, {{"strNickName", name(master + 3)}});
    // fillGuilds makes master + 1 a sub-master, so this entry agrees with the member list.
    on(2, 5, {{"strNickName", name(master + 1)}, {"ucGuildPosition", GUILD_SUB_MASTER}});
    on(1, 1, {{"strNickName", name(master + 7)}});
    // The same formula as in dataOf; the two must change together.
    on(1, 6, {{"ssGuildLevel", static_cast<int>(kOldGuilds + 1 - id)}});
}

}

// Searches the guilds themselves, since membership is read from their member lists. The result is
// 0 if none has the stranger.
std::int64_t guildOfStranger(World& world, std::int64_t stranger)
{
    std::int64_t found = 0;
    forEachGuild(world, [&](const CGuildCommon& guild) {
        if (guild.GetGuildMember(stranger))
            found = guild.GetGuildUniqueNumber();
    });
    return found;
}

void tellGuild(World& world, std::int64_t guild, std::uint16_t id, const PacketWriter& payload, std::int64_t except)
{
    // Without the test for guild > 0, a call with guild 0 would reach every save whose guild
    // number is 0.
    for (const auto& [number, save] : world.saves())
        if (guild > 0 && save.player.guild.uniqueNumber == guild && number != except)
            world.push(number, id, payload);
}

PacketWriter chatNews(ChatNews kind)
{
    return PacketWriter().u8(kind).i32(now());
}

// Raid orders are dropped for any member, but castle and pay concern only those with a save.
void settleWithLeaver(World& world, std::int64_t guild, std::int64_t member, int mercenaryPay)
{
    if (CGuildCommon* left = world.guilds.FindGuild(guild))
        left->raidRewards().DeleteOrder(member);
    Save* save = world.find(member);
    if (!save)
        return;
    // kWarCastles as a value means that no castle is held. The notice names the castle being given
    // up, so it must go out before the field is reset.
    if (save->castle < kWarCastles)
        tellGuild(world, guild, reply::WarDeckRemovedNotice, PacketWriter().i64(member).u8(save->castle), member);
    save->castle = kWarCastles;
    if (mercenaryPay > 0)
        sendGift(*save, GIFT_OF_MERCENARIES, 0, {{POINT_GAME_MONEY, mercenaryPay, 0}});
}

// The entry goes to the chronicle of the hirer's guild. Nothing is written if the hirer has no
// save or the owner's number isn't positive.
void writeHired(World& world, std::int64_t player, std::int64_t owner, std::int32_t hero)
{
    const Save* save = world.find(player);
    if (!save || owner <= 0)
        return;
    Json::Value fields;
    fields["strFromNickName"] = world.basicOf(player).nickName;
    fields["strToNickName"] = world.basicOf(owner).nickName;
    fields["siUseCharacterUniqueNumber"] = hero;
    writeChronicle(world, save->player.guild.uniqueNumber, 17, fields);
}

void writeChronicle(World& world, std::int64_t guild, std::uint8_t type, const Json::Value& fields)
{
    Json::StreamWriterBuilder style;
    // An empty indentation puts the JSON on one line, and emitUTF8 leaves letters beyond ASCII
    // unescaped; both keep the text short for the entry's json field.
    style["indentation"] = "";
    style["emitUTF8"] = true;
    GuildLogEntry entry{type, static_cast<std::int32_t>(now()), {}};
    copyText(entry.json, Json::writeString(style, fields).c_str());
    auto& log = world.guildLogs[guild];
    log.push_back(entry);
    // One entry is added per call, so dropping one is enough: the 61st pushes out the oldest.
    if (log.size() > kLogSize)
        log.erase(log.begin());
}

// All refusals (no such guild, guild full, already a member) come before the stranger leaves the
// old guild, so a refused stranger stays where he was.
bool takeIn(World& world, std::int64_t guild, std::int64_t stranger)
{
    CGuildCommon* joined = world.guilds.FindGuild(guild);
    if (!joined || joined->GetGuildMemberNum() >= kGuildMemberLimit || joined->GetGuildMember(stranger))
        return false;
    if (CGuildCommon* left = world.guilds.FindGuild(guildOfStranger(world, stranger)))
        left->Unregister_GuildMember(stranger);
    return joined->Register_GuildMember(memberOf(world, stranger, GUILD_MEMBER), true);
}

// Does nothing for founding guilds, for those with 12 members or more, or while earlier applicants
// still wait for an answer.
void receiveStrangers(World& world, std::int64_t guild)
{
    const CGuildCommon* own = world.guilds.FindGuild(guild);
    auto& waiting = world.guildApplicants[guild];
    if (!own || guild <= kOldGuilds || own->GetGuildMemberNum() >= kFriendlySize || !waiting.empty())
        return;
    // The guild's size chooses the candidates: with 2 members they are kCount - 10, - 11 and - 12,
    // and each further member moves the window down by 5. It is fixed before the loop, so a
    // stranger taken in doesn't shift it.
    const std::int64_t first = Strangers::kCount - 5 * own->GetGuildMemberNum();
    for (std::int64_t stranger = first; stranger > first - 3; --stranger) {
        if (own->GetGuildMember(stranger) || own->data().joinOption == GUILD_JOIN_CLOSED)
            continue;
        if (own->data().joinOption == GUILD_JOIN_BY_REQUEST) {
            waiting.push_back(stranger);
        } else if (takeIn(world, guild, stranger)) {
            Json::Value fields;
            fields["strNickName"] = world.basicOf(stranger).nickName;
            writeChronicle(world, guild, 1, fields);
        }
    }
}

// Guild id gets the strangers from (id - 1) * kMembers + 1 onwards: the first is master, the next
// two are sub-masters, and the first five lend their first hero. The guild is registered before
// its members and mercenaries, which are added by its id.
void fillGuilds(World& world)
{
    for (std::int64_t id = 1; id <= kOldGuilds; ++id) {
        const std::int64_t first = (id - 1) * kMembers + 1;
        const int lowestLevel = world.strangers.get(first + kMembers - 1).basic.level;
        world.guilds.Register_Guild(dataOf(id, lowestLevel), kFoundingEmblems);
        for (std::int64_t number = first; number < first + kMembers; ++number) {
            const int position = number == first ? GUILD_MASTER : number < first + 3 ? GUILD_SUB_MASTER : GUILD_MEMBER;
            world.guilds.Register_GuildMember(id, memberOf(world, number, position), true);
            if (number < first + kLenders)
                world.guilds.Register_GuildMercenaryData(id, number, {world.strangers.get(number).heroes[0], now(), 0});
        }
        writeHistory(world, id, first);
        // Guild 1 gets times for spots 0 to 4, guild 5 only for spot 0. For guild 1 the first is
        // 5000 + 7 % 5 * 431 = 5862.
        for (std::int32_t spot = 0; spot <= kOldGuilds - id; ++spot) // the higher guilds have beaten more bosses
            world.raidTimes[id][static_cast<std::size_t>(spot)] =
                static_cast<std::int32_t>((spot + 1) * 5000 + id * 7 % 5 * 431);
    }
}

const CGuildCommon* findGuildByName(World& world, const std::string& name)
{
    const CGuildCommon* found = nullptr;
    forEachGuild(world, [&](const CGuildCommon& guild) {
        if (name == guild.GetGuildName())
            found = &guild;
    });
    return found;
}

std::optional<ST_MercenaryCharacterWithPlayerDataAndBattleStatus> hireMercenary(
    World& world, Player& player, std::int64_t owner, std::int32_t hero, int use)
{
    const CGuildCommon* guild = world.guilds.FindGuild(player.guild.uniqueNumber);
    const ST_GuildMercenaryData* lent = guild ? guild->GetGuildMercenaryData(owner, hero) : nullptr;
    // Guild_MercenaryUse comes last in the test, so it is tried only for a hero who is really
    // lent, and the chronicle mentions only hirings that succeeded.
    if (!lent || !world.guilds.Guild_MercenaryUse(player, owner, hero, use))
        return {};
    writeHired(world, player.profile.uniqueNumber, owner, hero);
    ST_MercenaryCharacterWithPlayerDataAndBattleStatus mercenary;
    mercenary.Set(owner, world.basicOf(owner).nickName, lent->character, {-1, 0, -1});
    return mercenary;
}

GuildRecord recordOf(World& world, const CGuildCommon& guild)
{
    const std::int64_t id = guild.GetGuildUniqueNumber();
    GuildRecord record;
    record.data = guild.data();
    record.emblems.assign(guild.emblems().begin(), guild.emblems().end());
    record.raidDamages = world.raidDamages[id];
    record.raidTimes = world.raidTimes[id];
    record.applicants = world.guildApplicants[id];
    record.log = world.guildLogs[id];
    for (const auto& [number, member] : guild.members())
        record.members.push_back(member);
    for (const auto& [owner, data] : guild.mercenaries())
        record.mercenaries.emplace_back().Set(owner, world.basicOf(owner).nickName, data);
    // Raid spots count from 1; those without a status or buffs are left out of the record.
    for (int spot = 1; spot <= kRaidSpots; ++spot) {
        if (const ST_GuildRaidStatus* raid = guild.raid().GetGuildRaidStatus(spot))
            record.raids.push_back(*raid);
        if (const ST_GuildRaidBuffStatus* buffs = guild.raid().GetGuildRaidBuffEndDateTimeList(spot))
            record.raidBuffs.push_back(*buffs);
    }
    for (const auto& [item, count] : guild.raidRewards().rewards())
        record.raidRewards.push_back({item, static_cast<std::int16_t>(count)});
    // The queues of all items are joined into one list. Each order names its own item, and the
    // order within a queue is kept, so restoreGuild can place them again one by one.
    for (const auto& [item, queue] : guild.raidRewards().orders())
        record.raidOrders.insert(record.raidOrders.end(), queue.begin(), queue.end());
    return record;
}

void restoreGuild(World& world, const GuildRecord& record)
{
    const std::int64_t id = record.data.uniqueNumber;
    world.guildApplicants[id] = record.applicants;
    world.guildLogs[id] = record.log;
    world.raidTimes[id] = record.raidTimes;
    // The guild's data goes in first, as the calls below add to the guild by its id.
    world.guilds.Guild_Data_Register_OR_Update(id, record.data);
    world.guilds.Init_GuildMember(id);
    world.guilds.Init_GuildMercenaryData(id);
    world.guilds.Guild_EmblemUniqueNumber_Set(id, record.emblems);
    for (const ST_GuildMember& member : record.members)
        world.guilds.Register_GuildMember(id, member, true);
    // Only owner and hero are used again; the nickname in the record is looked up anew by
    // recordOf.
    for (const auto& lent : record.mercenaries)
        world.guilds.Register_GuildMercenaryData(id, lent.ownerUniqueNumber, lent.mercenary);
    for (const ST_GuildRaidStatus& raid : record.raids)
        world.guilds.Register_Guild_Raid_Status(id, raid);
    for (const ST_GuildRaidBuffStatus& buffs : record.raidBuffs)
        world.guilds.Register_Guild_Raid_BuffStatus(id, buffs);
    for (const ST_Item& reward : record.raidRewards)
        world.guilds.Guild_Raid_Reward_Insert(id, reward.itemId, reward.count);
    for (const ST_GuildRaidOrderInfo& order : record.raidOrders)
        world.guilds.Guild_Raid_Order(id, order.player, order.itemId, order.time);
    world.raidDamages[id] = record.raidDamages;
}

}
