#pragma once

#include "data/TableReader.h"

// The order of the 25 hero stats: shared by the formulas, the tables, the weapon options and the screens.
enum E_STAT : std::uint8_t {
    STAT_POWER,
    STAT_AGILITY,
    STAT_INTELLIGENCE,
    STAT_LIFE_FORCE,
    STAT_PHYSICAL_ATTACK,
    STAT_MAGIC_ATTACK,
    STAT_PHYSICAL_DEFENSE,
    STAT_MAGIC_DEFENSE,
    STAT_PHYSICAL_CRITICAL,
    STAT_MAGIC_CRITICAL,
    STAT_BLOODSUCKING,
    STAT_AVOIDANCE_PHYSICAL_DEFENSE,
    STAT_SIDE_STEP,
    STAT_LIFE_FORCE_AFTER_BATTLE,
    STAT_ENERGY_AFTER_BATTLE,
    STAT_MINUS_ENERGY,
    STAT_AVOIDANCE_MAGIC_DEFENSE,
    STAT_REMEDIAL_VALUE,
    STAT_PHYSICAL_ATTACK_PLUS_PERCENT,
    STAT_MAGIC_ATTACK_PLUS_PERCENT,
    STAT_LIFE_FORCE_PLUS_PERCENT,
    STAT_DAMAGE_PLUS_PERCENT,
    STAT_ENEMY_DAMAGE_MINUS_PERCENT,
    STAT_DAMAGE_PLUS_PERCENT_COUNTER_TYPE,
    STAT_ENEMY_DAMAGE_MINUS_PERCENT_COUNTER_TYPE,
    STAT_COUNT,
};

// The string-table key of each stat, then of the growth per level of the first three.
constexpr int kStatDisplayKeys = STAT_COUNT + 3;
extern const char* const kStatDisplayKey[kStatDisplayKeys];

// The stats as attributes: of heroes, sub-stars and weapons, and (the first 18 only) of items.
constexpr int kItemStats = STAT_REMEDIAL_VALUE + 1;
extern const char* const kStatAttribute[STAT_COUNT];
extern const char* const kItemStatAttribute[kItemStats];

// The code that the skill table gives a skill value of that name (1 to 31), 0 for any other text.
std::uint8_t skillValueType(std::string_view name);
constexpr int kSkillValueTypes = 31;
// The skill value type that adds to a stat, 0 when none does.
extern const std::uint8_t kSkillValueTypeOfStat[STAT_COUNT];

// Reads the 25 stats of a record; absent and negative ones stay.
void readStats(const table::Record& record, std::int32_t (&stats)[STAT_COUNT]);
