#pragma once

#include "data/Records.h"
#include "data/TableProperty.h"

#include <array>
#include <cstdint>
#include <ctime>
#include <string>
#include <vector>

enum E_CHAPTER_DIFFICULTY : std::uint8_t {
    CHAPTER_DIFFICULTY_0,
    CHAPTER_DIFFICULTY_1,
    CHAPTER_DIFFICULTY_2,
    CHAPTER_DIFFICULTY_COUNT,
};

// One map button of a chapter and the map files behind it.
class CMapLinkInfo : public TableRecord {
public:
    enum ELINK_TYPE {
        LINK_NORMAL,
        LINK_HERO,
        LINK_FOOD,
        LINK_DIFFICULTY1,
        LINK_DIFFICULTY2,
        LINK_COUNT,
    };

    TABLE_PROPERTY(std::int32_t, getBtnTag, setBtnTag, m_btnTag, -1)

    // Empty when the button has no map of that kind.
    const std::string& getMapXmlFileName(int linkType) const;
    void setMapXmlFileName(const char* name, int linkType);

private:
    std::array<std::string, LINK_COUNT> m_fileNames;
};

// One chapter of the world map.
class CBattleChapterInfo : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, 0)
    TABLE_PROPERTY(std::int32_t, getPosX, setPosX, m_posX, 0)
    TABLE_PROPERTY(std::int32_t, getPosY, setPosY, m_posY, 0)

    void setChapterName(const char* name);
    const std::string& getChapterName() const { return m_name; }

    void pushbackMapLinkInfo(CMapLinkInfo link) { m_mapLinks.push_back(std::move(link)); }
    const CMapLinkInfo* getMapLinkInfo(int index) const { return entryAt(m_mapLinks, index); }
    const std::vector<CMapLinkInfo>& getMapLinkInfos() const { return m_mapLinks; }

    // Ignores ids below 1 and ids already listed.
    void addMapID(int difficulty, std::int32_t mapId);
    const std::vector<std::int32_t>* getMapIDList(int difficulty) const { return entryAt(m_mapIds, difficulty); }

    void clear();

private:
    std::vector<CMapLinkInfo> m_mapLinks;
    std::string m_name;
    std::array<std::vector<std::int32_t>, CHAPTER_DIFFICULTY_COUNT> m_mapIds;
};

struct RecommendedHero {
    std::int32_t characterId = 0;
    std::int8_t reinforcementRank = 0;
};

// What special and proving-ground maps share: six difficulties with a map file each.
class DifficultyMaps : public TableRecord {
public:
    enum EDIFFICULTY { EASY, NORMAL, HARD, EXPERT, HELL, FIREHELL, DIFFICULTY_COUNT };

    // One difficulty.
    struct _MAP_INFO {
        std::int32_t difficulty = -1;
        std::string fileName;
        std::int32_t level = 0; // lowest player level; 0 = closed
        std::vector<RecommendedHero> recommendedHeroes;
    };

    _MAP_INFO getMapInfo(int difficulty) const;
    void setMapInfo(int difficulty, const _MAP_INFO& info);

private:
    std::array<_MAP_INFO, DIFFICULTY_COUNT> m_maps;
};

// One special map category: open on some weekdays, for some clears a day.
class CSpecialMapInfo : public DifficultyMaps {
public:
    enum ECATEGORY { CATEGORY_NONE = -1, CATEGORY_COUNT = 5 };
    enum EWEEK { SUNDAY, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY, WEEK_COUNT };

    TABLE_PROPERTY(std::int32_t, getCategory, setCategory, m_category, CATEGORY_NONE)
    TABLE_PROPERTY(std::int32_t, getLevel, setLevel, m_level, 0)
    TABLE_PROPERTY(std::uint8_t, getMaxClearCount, setMaxClearCount, m_maxClearCount, 0)

    std::uint8_t getOpened(int day) const;
    void setOpened(int day, std::uint8_t flag);
    // The hour at which a day of the special maps begins.
    static constexpr int getOpenTime() { return 5; }

    // Whether the category can be entered now. A clear bonus event multiplies the daily limit.
    bool queryEnterCategory(std::time_t now, int level, int todayClears, int multiplier, bool ignoreWeekday) const;
    bool queryEnterCategory(
        std::time_t now, int level, int todayClears, int multiplier, int addCount, bool ignoreWeekday) const;
    bool queryEnterMap(int difficulty, std::time_t now, int level, int todayClears, bool ignoreWeekday) const;

private:
    std::array<std::uint8_t, WEEK_COUNT> m_opened{};
};

// One proving-ground map, fought against one boss hero.
class CProveMapInfo : public DifficultyMaps {
    TABLE_PROPERTY(std::int32_t, getBossCharUnique, setBossCharUnique, m_bossCharUnique, 0)
    TABLE_PROPERTY(std::int32_t, getLevel, setLevel, m_level, 0)
    TABLE_PROPERTY(std::uint8_t, getMaxClearCount, setMaxClearCount, m_maxClearCount, 0)
    TABLE_PROPERTY(std::int32_t, getMapUnique, setMapUnique, m_mapUnique, 0)
};

// What clearing a chapter with all stars gives in one difficulty.
struct ST_ChapterDifficultyInfo {
    std::uint8_t ucDifficulty = 0;
    std::uint8_t ucMaxStar = 0; // stars needed
    ST_Point reward;
    std::int16_t ssOpenLevel = 0;
};
static_assert(sizeof(ST_ChapterDifficultyInfo) == 14);

struct ST_ChapterClearRewardInfo {
    std::uint8_t ucChapter = 0;
    std::array<ST_ChapterDifficultyInfo, CHAPTER_DIFFICULTY_COUNT> difficulties{};
};
