/*
 * Describes a tower floor's five enemies, its drop and its experience, and keeps the floors in a
 * map ordered by index. All five enemies share one level, star, grade and skill.
 */
#pragma once

#include "data/Records.h"

#include <array>
#include <cstdint>
#include <map>

struct ST_PVPUnderGroundInfo {
    std::int16_t index = 0;
    std::array<std::int32_t, 5> character_id{};
    std::int16_t character_level = 0;
    std::uint8_t character_star = 0;
    std::uint8_t character_grade = 0; // reinforcement rank
    std::uint8_t character_skill = 0; // skill level
    ST_Point dropitem;
    std::int16_t player_exp = 0;
    std::int16_t character_exp = 0;
};

// The fixed enemy teams of the underground tower, one for each floor.
class CPVPUnderGroundInfoMgr {
public:
    bool load(const char* file);

    // Null when the floor isn't listed. An entry whose own index is 0 stands for a floor with an
    // unusable drop, so check that before using the team.
    const ST_PVPUnderGroundInfo* GetPVPUnderGroundInfo(std::int16_t index) const;
    std::int32_t count() const { return static_cast<std::int32_t>(m_floors.size()); }
    const std::map<std::int16_t, ST_PVPUnderGroundInfo>& GetPVPUnderGroundInfoMap() const { return m_floors; }

private:
    std::map<std::int16_t, ST_PVPUnderGroundInfo> m_floors;
};
