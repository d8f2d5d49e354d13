// The guilds of the world: those that were there before the players came, and their own.
#pragma once

#include "World.h"

#include <json/value.h>

namespace server {

constexpr std::int64_t kOldGuilds = 5; // their numbers are 1 to this
constexpr std::int64_t kFirstOwnGuild = 1000;

void fillGuilds(World& world);
std::int64_t guildOfStranger(World& world, std::int64_t stranger);

// To all members who play; whoever has caused it may know already.
void tellGuild(
    World& world, std::int64_t guild, std::uint16_t id, const PacketWriter& payload, std::int64_t except = 0);

// News in the guild's chat, by which the clients of those concerned also learn what has become of them.
enum ChatNews : std::uint8_t {
    MEMBER_JOINED = 4,
    MEMBER_LEFT = 6,
    MEMBER_EXPELLED = 7,
    POSITION_CHANGED = 8,
    WAR_DECLARED = 27,
    WAR_BEGUN = 28,
};
PacketWriter chatNews(ChatNews kind);

// Who has left or was sent away takes his team off the wall, and his mercenaries' pay comes by mail.
void settleWithLeaver(World& world, std::int64_t guild, std::int64_t member, int mercenaryPay);
void writeHired(World& world, std::int64_t player, std::int64_t owner, std::int32_t hero);

// What the guild's chronicle tells; the fields are those that the client's texts name.
void writeChronicle(World& world, std::int64_t guild, std::uint8_t type, const Json::Value& fields);

// Strangers look for guilds too: they join an open one, or ask.
void receiveStrangers(World& world, std::int64_t guild);
bool takeIn(World& world, std::int64_t guild, std::int64_t stranger);

template <class Use>
void forEachGuild(World& world, Use use)
{
    for (std::int64_t id = 1; id <= world.lastGuild; id = id == kOldGuilds ? kFirstOwnGuild + 1 : id + 1)
        if (const CGuildCommon* guild = world.guilds.FindGuild(id))
            use(*guild);
}

const CGuildCommon* findGuildByName(World& world, const std::string& name);

// For the tower or the forest (E_MERCENARY_USE), where he stays. Nothing: he isn't lent, or not to be paid for.
std::optional<ST_MercenaryCharacterWithPlayerDataAndBattleStatus> hireMercenary(
    World& world, Player& player, std::int64_t owner, std::int32_t hero, int use);

// A guild as it lies in the state file
struct GuildRecord {
    ST_GuildData data;
    std::vector<ST_GuildMember> members;
    std::vector<std::int32_t> emblems;
    std::vector<ST_GuildMercenaryDataWithPlayerData> mercenaries;
    std::vector<ST_GuildRaidStatus> raids;
    std::vector<ST_GuildRaidBuffStatus> raidBuffs;
    std::vector<ST_Item> raidRewards;
    std::vector<ST_GuildRaidOrderInfo> raidOrders;
    std::vector<RaidDamage> raidDamages;
    std::vector<std::int64_t> applicants;
    std::vector<GuildLogEntry> log;
    RaidTimes raidTimes;

    template <class File>
    void describe(File& file)
    {
        file.value(data);
        file.list(members);
        file.list(emblems);
        file.list(mercenaries);
        file.list(raids);
        file.list(raidBuffs);
        file.list(raidRewards);
        file.list(raidOrders);
        file.list(raidDamages);
        file.list(applicants);
        file.list(log);
        file.value(raidTimes);
    }
};

GuildRecord recordOf(World& world, const CGuildCommon& guild);
void restoreGuild(World& world, const GuildRecord& record);

}
