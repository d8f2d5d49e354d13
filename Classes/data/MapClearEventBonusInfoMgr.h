#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

struct ST_MapClearEventBonusPoint {
    std::uint8_t type = 0;
    std::int32_t value = 0;
    std::vector<std::int32_t> params; // at most 16
};

struct ST_MapClearEventBonusInfo {
    std::uint8_t count = 0;
    std::array<ST_MapClearEventBonusPoint, 3> points;
    std::int32_t siboss_id = 0;
};

// The extra rewards that a running map-clear event adds to single maps.
class CMapClearEventBonusInfoMgr {
public:
    bool Init(const char* fileName);
    const ST_MapClearEventBonusInfo* GetMapClearEventBonusInfo(std::int32_t mapId) const;

private:
    std::map<std::int32_t, ST_MapClearEventBonusInfo> m_bonuses;
};
