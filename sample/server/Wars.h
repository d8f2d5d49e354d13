// Wars between guilds. The strangers of both sides fight for the castles too, so that one player alone sees a whole
// war; a guild that was beaten strikes back when the winners have teams on their walls.
#pragma once

#include "World.h"

namespace server {

// Members whose guild can declare war, tell and be told.
bool declareWar(World& world, std::int64_t attacker, std::int64_t defender);
const War* warOf(const World& world, std::int64_t guild);
ST_GuildWar_GuildData_Basic summaryOf(World& world, std::int64_t guild);
void tellFighters(World& world, const ST_GuildWarKey& war, std::uint16_t id, const PacketWriter& payload);

// A side's report of an attack; false when it isn't the one that was begun.
using WarHeroes = decltype(GuildWarFighter::statuses);
bool endAttack(World& world, const ST_GuildWarKey& war, int castle, bool isWin, GuildWarFighter attacker,
    GuildWarFighter defender);

void passWarTime(World& world); // beginnings, attacks of strangers, ends

ST_GuildWar_History_Basic historyFor(World& world, const FinishedWar& war, std::int64_t guild);

struct WarRecord { // a war as it lies in the state file
    War war;
    std::vector<ST_GuildWar_Player> players;
    std::vector<ST_GuildWar_OccupationData> castles;
    std::vector<ST_GuildWar_BuffUseDataWithPlayerUniqueNumber> buffs;

    template <class File>
    void describe(File& file)
    {
        file.value(war);
        file.list(players);
        file.list(castles);
        file.list(buffs);
    }
};

std::map<std::int64_t, WarRecord> recordsOfWars(World& world);
void restoreWars(World& world, const std::map<std::int64_t, WarRecord>& records);

}
