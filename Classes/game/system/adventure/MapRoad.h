// The order in which the maps of one kind follow each other: chapter by chapter, button by button. Buttons without a
// map of that kind are no stops.
#pragma once

#include "data/MapInfoMgr.h"

#include <vector>

struct MapStop {
    int chapter = 0; // its place among the chapters
    int chapterId = 0;
    int button = 0; // tag in the chapter
    int mapId = 0;
};

std::vector<MapStop> mapRoad(int mapType);
const CEnemyInfo* findBossEnemy(const CMapInfo* map); // null: nobody leads them

// Where the player has come to on a road: the next map to clear, or the last one of all.
struct Frontier {
    MapStop stop;
    bool hasBegun = false; // at least one map is cleared
};
Frontier findFrontier(int mapType);
