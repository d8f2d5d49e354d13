/*
 * Declares the record of story and special map progress. The static methods translate between the
 * numberings of map types, buttons, difficulties and special categories without any state. The
 * others work on the clears and chapters kept here, and reach into the shared tables where they
 * need a map's type or its chapter.
 */
#pragma once

#include "data/InfoMgr.h"
#include "player/PlayerRecords.h"
#include <map>
#include <vector>

// The player's progress: a record per cleared map and per rewarded chapter.
// Map kinds are those of CMapInfo::eTYPE.
class CMapMgr {
public:
    static bool IsNormalMapType(int mapType);
    static int MapLinkType2MapInfoType(int linkType);
    static int MapInfoType2MapLinkType(int mapType);
    static int MapInfoType2ChapterDifficultyType(int mapType);
    static int category2MapType(int category);
    static int mapType2category(int mapType);

    void Init() { clears_.clear(); } // the chapters stay
    // Separate from Init, so that the map records can be loaded anew without losing the chapters.
    void InitChapterClear() { chapters_.clear(); }
    // The tables are shared and stay alive as long as this object holds them.
    void setInfos(std::shared_ptr<const CInfos> infos) { infos_ = std::move(infos); }
    bool SCHEDULE_EACH_05_AM_A_DAY();

    int getMapClearInfoSize() const { return static_cast<int>(clears_.size()); }
    ST_MapClear getMapClearInfo(int index) const; // map id -1 outside the list
    // Lets the caller change the record in place; don't hold the pointer across a call that adds
    // records.
    ST_MapClear* findMapClearInfo(int mapId);
    const ST_MapClear* findMapClearInfo(int mapId) const;
    void pushMapClearInfo(const ST_MapClear& record);
    void updateMapClearInfo(const ST_MapClear& record) { pushMapClearInfo(record); }
    const ST_MapClear* findLastMapClearInfo(int mapType) const;

    int GetClearStarRank(int mapId) const;
    int GetTodayClearCountFromMapUniqueNumber(int mapId) const;
    int getTodayClearCount(int mapType) const;
    int getTodaySpecialMapAdditionCount(int mapType) const;

    bool Map_Clear(int mapId, int stars, int count);
    bool InitTodayClearCount(int mapId);
    bool AdditionTodayClearCount(int mapId);
    // Sets mapId to the map it changed, or to 0 if there was none.
    bool AdditionSpecialTodayClearCount(int mapType, int& mapId);

    int getCurrentChapterStarCount(int chapter, int difficulty) const;
    bool isChapterMaxStarCount(int chapter, int difficulty) const;
    void AddChapterClear(const ST_ChapterClear& record);
    void Chapter_Clear(int chapter, int difficulty);
    const ST_ChapterClear* findChapterClearInfo(int chapter) const;
    bool IsClearChpaterDifficulty(int chapter, int difficulty) const;

private:
    // No index by map id: lookups walk the list, and the order decides which special map gives
    // back a try first.
    std::vector<ST_MapClear> clears_; // in order of arrival
    std::map<int, ST_ChapterClear> chapters_;
    std::shared_ptr<const CInfos> infos_;
};
