#include "Guilds.h"

namespace server {
namespace {

constexpr const char* kNames[] = {"Lamplighters", "Iron Larks", "Moss & Mortar", "Evening Tide", "Second Breakfast"};
constexpr int kMembers = Strangers::kCount / kOldGuilds;
constexpr int kLenders = 5;
constexpr int kRaidSpots = 8;

ST_GuildData dataOf(std::int64_t id, int lowestLevel)
{
    ST_GuildData data;
    data.uniqueNumber = id;
    copyText(data.name, kNames[id - 1]);
    copyText(data.notice, "Everybody who brings cake is welcome.");
    data.guildPoint = 20000;
    data.level = static_cast<std::int16_t>(kOldGuilds + 1 - id);
    data.joinLevel = static_cast<std::int16_t>(std::max(lowestLevel / 2, 1));
    data.warStamina = 1;
    for (int part = 0; part < kEmblemParts; ++part)
        data.emblems[part] = kFoundingEmblems[part * 3 + id % 3];
    return data;
}

}

std::int64_t guildOfStranger(std::int64_t stranger)
{
    return (stranger - 1) / kMembers + 1;
}

void fillGuilds(World& world)
{
    for (std::int64_t id = 1; id <= kOldGuilds; ++id) {
        const std::int64_t first = (id - 1) * kMembers + 1;
        const int lowestLevel = world.strangers.get(first + kMembers - 1).basic.level;
        world.guilds.Register_Guild(dataOf(id, lowestLevel), kFoundingEmblems);
        for (std::int64_t number = first; number < first + kMembers; ++number) {
            const Stranger& stranger = world.strangers.get(number);
            ST_GuildMember member;
            member.player = stranger.basic;
            member.position = number == first ? GUILD_MASTER : GUILD_MEMBER;
            member.joinTime = member.lastConnectionTime = now();
            world.guilds.Register_GuildMember(id, member, true);
            if (number < first + kLenders)
                world.guilds.Register_GuildMercenaryData(id, number, {stranger.heroes[0], now(), 0});
        }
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

GuildRecord recordOf(World& world, const CGuildCommon& guild)
{
    GuildRecord record{guild.data(), {}, {guild.emblems().begin(), guild.emblems().end()}, {}, {}};
    for (const auto& [number, member] : guild.members())
        record.members.push_back(member);
    for (const auto& [owner, data] : guild.mercenaries())
        record.mercenaries.emplace_back().Set(owner, world.basicOf(owner).nickName, data);
    for (int spot = 1; spot <= kRaidSpots; ++spot)
        if (const ST_GuildRaidStatus* raid = guild.raid().GetGuildRaidStatus(spot))
            record.raids.push_back(*raid);
    return record;
}

void restoreGuild(World& world, const GuildRecord& record)
{
    const std::int64_t id = record.data.uniqueNumber;
    world.guilds.Guild_Data_Register_OR_Update(id, record.data);
    world.guilds.Init_GuildMember(id);
    world.guilds.Init_GuildMercenaryData(id);
    world.guilds.Guild_EmblemUniqueNumber_Set(id, record.emblems);
    for (const ST_GuildMember& member : record.members)
        world.guilds.Register_GuildMember(id, member, true);
    for (const auto& lent : record.mercenaries)
        world.guilds.Register_GuildMercenaryData(id, lent.ownerUniqueNumber, lent.mercenary);
    for (const ST_GuildRaidStatus& raid : record.raids)
        world.guilds.Register_Guild_Raid_Status(id, raid);
}

}
