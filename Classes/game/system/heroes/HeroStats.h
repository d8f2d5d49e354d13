// What a hero is worth at one moment: taken before a growth action is sent and compared when it has succeeded.
#pragma once

#include "data/StatType.h"
#include "engine/base/Geometry.h"

#include <array>
#include <string>
#include <vector>

struct HeroStats {
    std::array<float, STAT_COUNT> stats{};
    std::array<float, 3> growth{}; // per level, of power, agility and intelligence
    int battlePower = 0;
};

HeroStats heroStats(const ST_Character& hero, bool baseOnly = false);
HeroStats heroStats(int heroId, bool baseOnly = false); // all 0 for a hero whom the player doesn't have

// One line of the stat sheet.
struct StatRow {
    std::string name; // with " : "
    std::string value;
    std::string bonus; // " +12", or nothing
    bool isGrowth = false;
};
std::vector<StatRow> statRows(int heroId);

std::string statName(int index); // a stat, or STAT_COUNT + 0 to 2 for the growth of the first three
std::string withoutZeros(std::string number, const std::string& zeros = ".00"); // the first ones only
