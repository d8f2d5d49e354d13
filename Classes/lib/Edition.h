#pragma once

#include <cstdint>
#include <string_view>

// What the servers and the installed resources know this build by.
inline constexpr std::int64_t kBuildVersion = 17090600;

// Which edition of the game runs: prices, currencies and a few rules differ. Settled at launch and whenever
// the player chooses a region.
extern bool IS_GLOBAL_VERSION;
extern bool IS_JAPAN_VERSION;

void setEdition(std::string_view region);
