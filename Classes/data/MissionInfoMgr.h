/*
 * Holds the packed mission and level-up reward records and the manager that stores them by type
 * and position.
 */
#pragma once

#include "data/Records.h"

#include <cstdint>
#include <map>
#include <vector>

#pragma pack(push, 1)

struct ST_MissionInfo {
    char cstrMissionTitle[64] = {};
    char cstrMissionDescription[128] = {};
    std::uint8_t ucMissionType = 0;
    std::int32_t slMissionClearCondition = 0;
    std::uint8_t ucMissionClearParam = 0;
    ST_Point rewards[2];
};
// 64 + 128 + 1 + 4 + 1 bytes and two points of 9 bytes each; without the packing, padding would
// change the sum.
static_assert(sizeof(ST_MissionInfo) == 216);

struct ST_LevelUpMissionReward {
    std::int16_t ssReceiveLevel = 0;
    ST_Point reward;
};
static_assert(sizeof(ST_LevelUpMissionReward) == 11);

#pragma pack(pop)

// Missions: for each type a chain in file order, and the rewards of the level-up pass.
class CMissionInfoMgr {
public:
    bool load(const char* file);
    bool levelUpMissionLoad(const char* file);

    // Null for an unknown type or an index past the end. The pointer leads into a vector, so
    // adding a mission of that type can invalidate it.
    const ST_MissionInfo* GetMissionInfo(std::uint8_t type, std::uint8_t index) const;
    void SetMissionInfo(const ST_MissionInfo& info, std::uint8_t type) { m_missions[type].push_back(info); }
    const std::map<std::uint8_t, std::vector<ST_MissionInfo>>& GetMissionInfoMap() const { return m_missions; }

    // Zeroes out; fills it for every index but the first.
    bool GetLevelUpMissionReward(int index, ST_LevelUpMissionReward& out) const;
    // Unlike GetLevelUpMissionReward, this accepts index 0.
    const ST_LevelUpMissionReward* GetLevelUpMissionRewardInfo(int index) const;
    int GetLevelUpMissionRewardInfoSize() const { return static_cast<int>(m_levelUpRewards.size()); }

private:
    std::map<std::uint8_t, std::vector<ST_MissionInfo>> m_missions;
    std::vector<ST_LevelUpMissionReward> m_levelUpRewards;
};
