/*
 * Lays the map buttons of one kind out as a single row through the chapters and finds where the
 * player stands in it. findFrontier() builds the row with mapRoad(), looks up the last cleared map
 * by its id and takes the stop after it. Nothing is kept between calls.
 */
#include "game/system/adventure/MapRoad.h"

#include "AbsLayer.h"
#include "data/BattleChapterInfoMgr.h"
#include "player/Player.h"

#include <algorithm>

std::vector<MapStop> mapRoad(int mapType)
{
    std::vector<MapStop> road;
    const Player* player = AbsLayer::player();
    const auto* chapters = player ? player->GetBattleChapterInfoMgr() : nullptr;
    const auto* maps = player ? player->GetMapInfoMgr() : nullptr;
    if (!chapters || !maps)
        return road;
    const int link = CMapMgr::MapInfoType2MapLinkType(mapType);
    for (int i = 0; i < chapters->getCountChapter(); ++i) {
        const CBattleChapterInfo& chapter = *chapters->getBattleChapterInfoByIndex(i);
        for (const CMapLinkInfo& button : chapter.getMapLinkInfos())
            if (const std::string& file = button.getMapXmlFileName(link); !file.empty())
                if (const CMapInfo* map = maps->findMapInfoByFileName(file))
                    road.push_back({i, chapter.getId(), button.getBtnTag(), map->getId()});
    }
    return road;
}

static std::size_t placeOf(const std::vector<MapStop>& road, int mapId) // its length: not there
{
    const auto stop = std::find_if(road.begin(), road.end(), [&](const MapStop& s) { return s.mapId == mapId; });
    return static_cast<std::size_t>(stop - road.begin());
}

const CEnemyInfo* findBossEnemy(const CMapInfo* map)
{
    if (map)
        for (const CStageInfo& stage : map->getStageInfos())
            for (const CEnemyInfo& enemy : stage.getEnemyInfos())
                if (enemy.getId() == map->getBossEnemyId())
                    return &enemy;
    return nullptr;
}

Frontier findFrontier(int mapType)
{
    const auto road = mapRoad(mapType);
    if (road.empty())
        return {};
    // A road with stops proves that there is a player, since mapRoad() returns an empty one
    // without.
    const ST_MapClear* last = AbsLayer::player()->mapProgress().findLastMapClearInfo(mapType);
    if (!last)
        return {road.front()};
    // With 5 stops, a last clear at place 1 gives stop 2; at place 4, or off the road (placeOf()
    // gives 5), it gives stop 4.
    return {road[std::min(placeOf(road, last->mapId) + 1, road.size() - 1)], true};
}
