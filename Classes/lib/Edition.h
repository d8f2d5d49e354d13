#pragma once

#include <string_view>

// Which edition of the game runs: prices, currencies and a few rules differ. Settled at launch and whenever
// the player chooses a region.
extern bool IS_GLOBAL_VERSION;
extern bool IS_JAPAN_VERSION;

void setEdition(std::string_view region);
