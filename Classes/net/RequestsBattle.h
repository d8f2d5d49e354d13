// The end of a battle, routed to the request of its kind, and what the town's red dots ask. A base of GameContext.
#pragma once

#include "data/Records.h"
#include "player/PlayerRecords.h"

#include <string>

struct BattleEnterData;
struct TowerBattleResult;

class RequestsBattle {
public:
    using HeroEntries = std::array<ST_CharacterBattleStatusWithCharacterUniqueNumber, kDeckSize>;
    using Statuses = std::array<ST_CharacterBattleStatus, kDeckSize>;

    // Called when a battle's script has ended: shows the result screen and reports.
    void ZYRPlayer_PACKET_REQ_BATTLECLEAR(const BattleEnterData* battle, bool isWin, std::uint8_t stars,
        std::int16_t value, std::int64_t bossLife, const std::string& proof);

    // A map of 0 means the one that was entered last.
    void ZYRPlayer_PACKET_REQ_MAP_CLEAR(
        bool isWin, std::uint8_t stars, int buy, int tickets, int map, std::uint8_t value);
    void ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_SET(int boss, std::int16_t index, std::int16_t value);
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_ATTACK_RESULT(const TowerBattleResult& result);
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_RESULT(
        bool isWin, const HeroEntries& own, const Statuses& enemies);
    void ZYRPlayer_PACKET_REQ_PVP12_ATTACK_END(std::uint8_t league, bool isWin, const std::string& proof);
    void ZYRPlayer_PACKET_REQ_PVP3_ATTACK_END(bool isWin, const std::string& proof);
    void ZYRPlayer_PACKET_REQ_PVP_UNDERGROUND_RESULT(bool isWin, const HeroIds& heroes);
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_END(std::uint8_t map, std::int64_t bossLife, const std::string& proof);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_END(
        bool isWin, std::uint8_t castle, std::int64_t enemyPlayer, const HeroEntries& enemies, const HeroEntries& own);
    void ZYRPlayer_PACKET_REQ_DATASET_PVPBATTLE_RESULTDATA(const BattleEnterData* battle, bool isWin);

    // Whether something new has come to a feature since the player last looked at it.
    void ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind);
    void ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(); // the last two weeks of kind 3
    void Record_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind); // the player has looked
    void ZYRPlayer_PACKET_DATA_TRACKING(int step);
};
