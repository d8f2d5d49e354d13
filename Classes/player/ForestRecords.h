// Robberies in the mysterious forest: how much a robber gets, and the record of an attack on the player's own
// gatherers.
#pragma once

#include "player/PlayerRecords.h"

#include <algorithm>

// What has been gathered until a time. Rates come from outside, so the result is kept within what a number can hold.
inline float gatheredUntil(const ST_MysteriousForest_GatherStatus& gather, std::int64_t time)
{
    constexpr float most = 2e9F;
    const float amount = gather.gathered + gather.yieldPerMinute * static_cast<float>(time - gather.startTime) / 60;
    return amount == amount ? std::clamp(amount, 0.F, most) : 0;
}

// Two thirds of it, up to those of an hour.
inline float robbedShare(const ST_MysteriousForest_GatherStatus& gather, std::int64_t time)
{
    constexpr float share = 0.67F;
    const float gathered = gatheredUntil(gather, time);
    const float most = gather.yieldPerMinute * 60 * share;
    return gathered < most ? share * gathered : most;
}

inline int GetAvailableStealValue(const ST_MysteriousForest_GatherStatus& gather, std::int64_t now)
{
    constexpr float most = 2e9F;
    return static_cast<int>(std::clamp(robbedShare(gather, now), 1.F, most));
}

#pragma pack(push, 1)

struct ST_MysteriousForest_DefenseLog {
    std::uint8_t isRewarded = 0;
    std::int64_t id = 0;
    std::int64_t unread9 = 0;
    std::int16_t serverNumber = 0;
    char serverName[32] = {};
    ST_PlayerBasic attacker;
    std::int32_t time = 0;
    std::uint8_t isRobbed = 0; // else the gatherers held their ground
    std::uint8_t type = 0; // of the gathering, 1 game money
    std::uint8_t unread104 = 0;
    std::int32_t amount = 0;
    ST_Character defenders[kDeckSize];
    ST_CharacterBattleStatus defenderStatuses[kDeckSize];
    ST_CharacterBattleStatus unread709[kDeckSize];
    ST_Character attackers[kDeckSize];
    ST_CharacterBattleStatus attackerStatuses[kDeckSize];
    ST_CharacterBattleStatus unread1359[kDeckSize];

    void endTexts()
    {
        terminate(serverName);
        attacker.endTexts();
    }
};

#pragma pack(pop)

static_assert(sizeof(ST_MysteriousForest_DefenseLog) == 1409);
