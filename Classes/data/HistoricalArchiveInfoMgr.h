#pragma once

#include "data/Records.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

struct ST_HistoricalArchiveInfo {
    std::uint8_t type = 0;
    std::uint8_t quest_level = 0;
    std::array<std::int32_t, 6> char_id{};
    std::array<std::uint8_t, 6> need_star{}; // 0 = the slot does not count
    std::array<ST_Point, 3> reward{};
};

// The hero collection: for each archive type a chain of levels that ask for heroes at given stars.
class CHistoricalArchiveInfoMgr {
public:
    using Levels = std::vector<ST_HistoricalArchiveInfo>;

    bool load(const char* file);

    const ST_HistoricalArchiveInfo* GetHistoricalArchiveInfo(std::uint8_t type, std::uint8_t questLevel) const;
    bool NextHistoricalArchiveInfo(std::uint8_t type, std::uint8_t questLevel) const;
    bool PreviousHistoricalArchiveInfo(std::uint8_t type, std::uint8_t questLevel) const;
    std::int32_t GetHistoricalArchiveInfoTypeCount() const { return static_cast<std::int32_t>(m_types.size()); }
    std::int32_t GetHistoricalArchiveAllCharacterCount() const { return m_characterCount; }
    const std::map<std::uint8_t, Levels>& GetHistoricalArchiveInfoMap() const { return m_types; }

private:
    std::map<std::uint8_t, Levels> m_types;
    std::int32_t m_characterCount = 0;
};
