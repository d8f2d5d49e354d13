#pragma once

#include "data/MapInfo.h"
#include "data/RaidMapInfo.h"
#include "data/TableReader.h"

// Read one "Map" element of a map file with everything in it.
bool readMap(const table::Record& record, CMapInfo& map); // false for an unknown kind of map
void readRaidMap(const table::Record& record, CRaidMapInfo& map);
