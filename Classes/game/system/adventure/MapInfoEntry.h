// The way to the stage information screen, and the popups that it shares with the maps that lead there.
//
//     openMapInfo(stageOfItemSource(mapId));
#pragma once

#include <functional>
#include <string>

class AbsLayer;

struct MapInfoEnterParam {
    int enterType = 0; // battle kind, 0 to 22
    int mapId = 0;
    std::string mapFile;
    int chapterId = -1;
    int mapButtonTag = 0; // in the chapter

    // Special maps and the proving ground
    int difficulty = -1;
    int maxClearCount = 0; // a day
    int remainClearCount = 0;

    // The proving ground
    int proveMapIndex = -1; // among those of the chapter table
    int proveMapNumber = 0; // the boss hero's id
    int proveBestSeconds = 0; // 0: no record yet
};

void openMapInfo(const MapInfoEnterParam& stage);
// Of a story, hero or food map, known by its id alone; a map id of 0 when there is no such map.
MapInfoEnterParam stageOfItemSource(int mapId);

// Story maps come in three difficulties, map kinds 0, 10 and 11. The one that was chosen last is remembered.
int lastStoryMapType();
void rememberStoryMapType(int mapType);
std::string difficultyRefusal(int chapterId, int mapType); // why it isn't open yet; empty: it is
void showDifficultyPopup(AbsLayer& screen, int chapterId, std::function<void(int mapType)> choose);

// One more clear of a special map today, for crystals; reply 418 tells that it was bought.
void offerExtraClear(AbsLayer& screen, int mapType);
