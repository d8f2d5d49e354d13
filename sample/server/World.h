// Everything that the game server knows: the players, and what they share.
#pragma once

#include "PlayerEntry.h"
#include "Save.h"
#include "Strangers.h"
#include "data/ExchangeInfoMgr.h"
#include "data/GachaInfoMgr.h"
#include "lib/PacketWriter.h"
#include "net/ST_ChatMsgData.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"
#include "player/GuildWarRecords.h"

#include <array>
#include <functional>
#include <map>
#include <vector>

namespace server {

// What a new account finds when it first comes.
enum class Beginning { Newcomer, Veteran };

// A packet for a player who didn't ask for it; it is lost when he isn't there.
struct Push {
    std::int64_t player;
    std::uint16_t id;
    PacketWriter payload;
};

// What has happened in a guild.
struct GuildLogEntry {
    std::uint8_t type = 0;
    std::int32_t time = 0;
    char json[240] = {};
};

#pragma pack(push, 1)

struct RaidDamage { // of a member to the boss of a spot
    std::uint8_t spot = 0;
    std::int64_t player = 0;
    std::int64_t damage = 0;
};

// Between two guilds; who fights for what is in the guilds' model.
struct War {
    std::int64_t id = 0;
    ST_GuildWarKey guilds; // the first one defends
    std::int32_t defenderPoints = 0; // guild points at the declaration
    std::int32_t attackerPoints = 0;
    std::int32_t start = 0;
    std::int32_t end = 0;
    std::int32_t nextAttack = 0; // of a stranger
    std::uint8_t isBegun = 0;
};

struct FinishedWar {
    War war;
    std::uint8_t isAttackerAhead = 0;
};

#pragma pack(pop)

constexpr int kRaidSpots = 8;
using RaidTimes = std::array<std::int32_t, kRaidSpots>; // the shortest one of each boss, seconds; 0: not beaten

class World {
public:
    explicit World(Beginning beginning);

    Save& create(std::int64_t account, const std::string& nickName);
    Save* find(std::int64_t player);
    Save* findByAccount(std::int64_t account);
    Save* findOnArrival(std::int64_t account); // a veteran is there before he first comes
    std::vector<PlayerEntry> playersOf(std::int64_t account) const;
    std::map<std::int64_t, Save>& saves() { return saves_; }

    // About anybody, real or made up
    ST_PlayerBasic basicOf(std::int64_t player);
    std::array<ST_Character, kDeckSize> teamOf(std::int64_t player); // the best heroes
    int powerOf(std::int64_t player);
    std::string guildNameOf(std::int64_t player);
    std::int64_t findByName(const std::string& nickName); // 0: nobody
    bool isNameTaken(const std::string& nickName) { return findByName(nickName) != 0; }

    // The player's data is still needed while his last request is served.
    void forgetLater(std::int64_t player) { leaving_ = player; }
    void forgetNow();

    // Whatever has become due since the player was last served: the game's days, weeks and months.
    void catchUp(Save& save);

    void push(std::int64_t player, std::uint16_t id, PacketWriter payload = {});

    std::string state();
    bool restore(const std::string& state);

    CGuildMgr guilds;
    CEventMgr events;
    CGachaInfoMgr gacha;
    CExchangeInfoMgr exchange;
    Strangers strangers;
    std::array<std::vector<std::int64_t>, 2> ladders; // of the rank leagues, the best first
    std::map<std::int64_t, std::vector<ST_ChatMsgData>> guildChats;
    std::map<std::int64_t, std::vector<std::int64_t>> guildApplicants; // by guild
    std::map<std::int64_t, std::vector<GuildLogEntry>> guildLogs; // by guild, oldest first
    std::map<std::int64_t, RaidTimes> raidTimes; // by guild
    std::map<std::int64_t, std::vector<RaidDamage>> raidDamages; // by guild
    std::int64_t lastGuild = 0;
    std::map<std::int64_t, War> wars; // by number
    std::vector<FinishedWar> finishedWars; // oldest first
    std::map<std::int64_t, std::vector<ST_GuildWar_History_Detail>> warScores; // by war
    std::int64_t lastWar = 0;
    std::int32_t lastTreasure = 0; // the full hour at which the guilds gave away what raids have won
    std::vector<Push> pushes;
    std::function<bool(std::int64_t player)> isHere = [](std::int64_t) { return false; };

private:
    template <class File>
    void describe(File& file);
    void bind(Save& save);

    Beginning beginning_;
    std::map<std::int64_t, Save> saves_; // by player
    std::int64_t leaving_ = 0;
};

}
