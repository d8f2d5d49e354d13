#pragma once

#include "data/MapInfo.h"
#include "data/RaidMapInfo.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

// What buying back the clears of a map costs after so many purchases.
class CInitInfo : public TableRecord {
    TABLE_PROPERTY(std::int16_t, getInitCount, setInitCount, m_initCount, 0)
    TABLE_PROPERTY(std::int16_t, getPriceCrystal, setPriceCrystal, m_priceCrystal, 0)
};

#pragma pack(push, 1)

struct ST_MapEpisodeInfo {
    std::uint8_t chapterID = 0;
    std::int32_t mapID = 0;
    std::uint8_t ucEnterShow = 0; // 0: shown after the map is cleared
    char zipFile[256] = {};
};
static_assert(sizeof(ST_MapEpisodeInfo) == 262);

#pragma pack(pop)

// Every map of the game: each file is read once, found by map id or file name, and indexed by what its boss drops.
class CMapInfoMgr {
public:
    // Where the reset prices of each kind of map begin in the common price table.
    enum InitBase {
        INIT_HERO = 1000,
        INIT_RAID = 2000,
        INIT_TRAINING = 3000, // special maps of kinds 4 to 6
        INIT_GOBLIN_LAB = 4000, // kind 2
        INIT_GOBLIN_TREASURE = 5000, // kind 3
    };

    explicit CMapInfoMgr(std::shared_ptr<const ItemInfoMgr> items);
    ~CMapInfoMgr();

    // The map of that file, read the first time; null when the file is refused.
    const CMapInfo* add(const std::string& fileName);
    const CRaidMapInfo* addRaidMap(const std::string& fileName, std::uint8_t spotId);

    const CMapInfo* findMapInfo(std::int32_t id) const;
    const CMapInfo* findMapInfoByFileName(const std::string& fileName) const;
    const CRaidMapInfo* findRaidMapInfo(std::int32_t id) const;
    const CRaidMapInfo* findRaidMapInfoBySpotID(std::uint8_t spotId) const;
    const CRaidMapInfo* findRaidMapInfoByFileName(const std::string& fileName) const;
    void InsertMapUniqueNumberList(std::vector<std::int32_t>& ids) const;

    // The maps whose boss can drop an item, by ascending id; 0 outside the list.
    std::int32_t GetItemDropedMap(std::int32_t itemId, int index) const;
    std::int32_t GetItemDropedMapSize(std::int32_t itemId) const;
    void SetItemDropedMap(std::int32_t itemId, std::int32_t mapId, int kind, const std::string& fileName);

    // The first pairing of a hero map stays.
    void SetPairMapFileName(const std::string& normalName, const std::string& heroName);
    // The normal map that belongs to a hero map; empty when there is none.
    const std::string& GetPairMapFileName(const std::string& heroName) const;

    bool add_initInfo(int base, const char* fileName);
    bool add_specialMapInitInfo(int base, const char* fileName);
    // Crystals for the n-th purchase of the day.
    std::int16_t get_initPriceCrystalByCount(int base, int n) const;
    std::int16_t get_initSpecialPriceCrystalByCount(int difficulty, int base, int n) const;

    bool load_episodeInfo(const char* fileName);
    const ST_MapEpisodeInfo* GetMapEpisodeInfoByMapID(std::int32_t mapId) const;
    const ST_MapEpisodeInfo* GetMapEpisodeInfoByChapterID(std::uint8_t chapterId) const;
    bool IsEpisodeMap(std::int32_t mapId) const { return GetMapEpisodeInfoByMapID(mapId) != nullptr; }

    // The item table that the drop rolls of these maps need.
    const ItemInfoMgr* GetItemInfoMgr() const { return m_items.get(); }

    void clearAll();

private:
    void indexBossDrops(const CMapInfo& map, const std::string& fileName);
    void setInitPrice(int key, std::int16_t crystals);
    std::int16_t initPrice(int key, int firstKey) const;

    std::shared_ptr<const ItemInfoMgr> m_items;
    std::map<std::int32_t, std::unique_ptr<CMapInfo>> m_maps;
    std::map<std::string, const CMapInfo*> m_mapByFile;
    std::map<std::int32_t, std::shared_ptr<CRaidMapInfo>> m_raidMaps;
    std::map<std::uint8_t, std::shared_ptr<CRaidMapInfo>> m_raidMapBySpot;
    std::map<std::string, std::shared_ptr<CRaidMapInfo>> m_raidMapByFile;
    std::map<std::int32_t, std::vector<std::int32_t>> m_mapsByDrop;
    std::map<std::string, std::string> m_normalByHeroFile;
    std::map<int, CInitInfo> m_initPrices;
    std::map<std::int32_t, ST_MapEpisodeInfo> m_episodeByMap;
    std::map<std::uint8_t, ST_MapEpisodeInfo> m_episodeByChapter;
};
