/*
 * Keeps the loaded tables in vectors and maps and hands out const pointers into them, null when
 * nothing matches. The loaders have to run first: addMapID() and setSpecialMapMaxClearCount()
 * change records that are already there and do nothing when they find none. Growing, reloading or
 * clearing a vector ends the life of the pointers into it.
 */
#pragma once

#include "data/BattleChapterInfo.h"

#include <map>

// The chapters of the world map, the special maps, the proving ground and the chapter clear rewards,
// with the rules of who may enter when.
class CBattleChapterInfoMgr : public TableRecord {
public:
    // False also when the file holds no chapter.
    bool load(const char* file);
    bool loadSpecialMapInfo(const char* file);
    bool loadProveMapInfo(const char* file);
    // Rows are merged by chapter, one row for each difficulty.
    bool loadChapterClearReward(const char* file);

    TABLE_PROPERTY(std::int32_t, getReviewMapId, setReviewMapId, m_reviewMapId, 0)
    TABLE_PROPERTY(std::int32_t, getReviewRewardCrystal, setReviewRewardCrystal, m_reviewRewardCrystal, 0)

    int getCountChapter() const { return static_cast<int>(m_chapters.size()); }
    // Position in file order, from 0; use findBattleChapterInfo() for an id.
    const CBattleChapterInfo* getBattleChapterInfoByIndex(int index) const { return entryAt(m_chapters, index); }
    const CBattleChapterInfo* findBattleChapterInfo(std::int32_t id) const;
    const CMapLinkInfo* findMapLinkInfoByBtnId(std::int32_t chapterId, std::int32_t tag) const;
    void addMapID(int chapterIndex, int difficulty, std::int32_t mapId);

    // Both 0 when nothing is stored.
    std::int32_t getOpenChapterID_ByLevel(std::int16_t level) const;
    std::int16_t getOpenLevel_ByChapterID(std::int32_t chapterId) const;
    void setOpenChapterInfo(std::int32_t chapterId, std::int16_t level);

    int getCountSpecialMap() const { return static_cast<int>(m_specialMaps.size()); }
    const CSpecialMapInfo* getSpecialMapInfo(int index) const { return entryAt(m_specialMaps, index); }
    const CSpecialMapInfo* getSpecialMapInfoByCategory(int category) const;
    // A copy, so it outlives a reload, unlike the pointers from the other getters.
    CSpecialMapInfo::_MAP_INFO findSpecialMapInfo(int category, int difficulty) const;
    // The server sets the daily limits after the tables are loaded.
    void setSpecialMapMaxClearCount(int category, int count);

    // A category that the table lacks is open.
    bool queryEnterCategory(
        int category, std::time_t now, int level, int todayClears, int multiplier, bool ignoreWeekday) const;
    bool queryEnterCategory(int category, std::time_t now, int level, int todayClears, int multiplier, int addCount,
        bool ignoreWeekday) const;
    bool queryEnterMap(
        int category, int difficulty, std::time_t now, int level, int todayClears, bool ignoreWeekday) const;

    int getCountProveMap() const { return static_cast<int>(m_proveMaps.size()); }
    const CProveMapInfo* getProveMapInfo(int index) const { return entryAt(m_proveMaps, index); }
    // The first map with this boss, if several have it.
    const CProveMapInfo* getProveMapInfoByCharUnique(std::int32_t bossId) const;
    void pushProveMapInfo(CProveMapInfo map) { m_proveMaps.push_back(std::move(map)); }
    // todayClears counts all six difficulties.
    bool CanEnterBattleFieldOfProofMap(
        int difficulty, std::int32_t bossId, int level, std::int16_t todayClears, std::uint8_t addCount) const;

    // Null for a chapter without rows; a difficulty without a valid row has ucMaxStar 0.
    const ST_ChapterDifficultyInfo* GetChapterDifficultyInfo(std::uint8_t chapter, std::uint8_t difficulty) const;

    void clearAll();

private:
    // In file order, which is what the index getters and addMapID() count by.
    std::vector<CBattleChapterInfo> m_chapters;
    std::vector<CSpecialMapInfo> m_specialMaps;
    // Written together with m_levelByChapter by setOpenChapterInfo(). It holds one chapter for a
    // level, so it can have fewer entries than its counterpart.
    std::map<std::int16_t, std::int32_t> m_chapterByLevel;
    std::map<std::int32_t, std::int16_t> m_levelByChapter;
    std::vector<CProveMapInfo> m_proveMaps;
    // By ucChapter.
    std::map<std::uint8_t, ST_ChapterClearRewardInfo> m_clearRewards;
};
