/*
 * Loads map files, reset prices and episode rows into in-memory tables and answers lookups on
 * them. Normal maps are owned by id in m_maps, while the file index holds bare pointers into it;
 * raid maps are shared between the id, spot and file tables. Adding a normal map also feeds the
 * list of maps whose boss drops an item. Reset prices of the various kinds of map share one
 * ordered table, told apart by a base offset that loading and lookup must compute the same way.
 */
#include "data/MapInfoMgr.h"

#include "data/MapReader.h"
#include "data/PropertyReader.h"

namespace {

// Turns a table entry into a plain pointer, or null when the key is absent. The double dereference
// lets the same code serve tables of unique_ptr, shared_ptr and bare pointers, so the stored
// pointers must not be null.
template <class Map, class Key>
auto* pointerOf(const Map& map, const Key& key)
{
    const auto* found = entryOf(map, key);
    return found ? &**found : nullptr;
}

// Each special map difficulty has its own stretch of the price table.
constexpr int kKeysForDifficulty = 100;

}

CMapInfoMgr::CMapInfoMgr(std::shared_ptr<const ItemInfoMgr> items)
    : m_items(std::move(items))
{
}

CMapInfoMgr::~CMapInfoMgr() = default;

// A file already known by name is answered from the index without being read again. If a file
// holds several maps, each is stored by id, but the file name leads to the last one.
const CMapInfo* CMapInfoMgr::add(const std::string& fileName)
{
    if (const CMapInfo* known = findMapInfoByFileName(fileName))
        return known;
    const CMapInfo* last = nullptr;
    const bool sound = table::forEachRecord(fileName.c_str(), "Root", "Map", [&](const table::Record& r) {
        auto map = std::make_unique<CMapInfo>();
        // The id must be new among the normal maps: m_maps.emplace would keep the older entry and
        // destroy the new map, leaving last dangling.
        if (!readMap(r, *map) || findMapInfo(map->getId()))
            return false;
        // The bare pointer and the drop index are taken before the emplace, because the move
        // leaves map empty.
        last = map.get();
        indexBossDrops(*map, fileName);
        m_maps.emplace(map->getId(), std::move(map));
        return true;
    });
    if (!sound || !last)
        return nullptr;
    // The name is entered only after a sound read that gave at least one map, so a refused file is
    // tried again on the next call.
    m_mapByFile[fileName] = last;
    return last;
}

const CRaidMapInfo* CMapInfoMgr::addRaidMap(const std::string& fileName, std::uint8_t spotId)
{
    if (const CRaidMapInfo* known = findRaidMapInfoByFileName(fileName))
        return known;
    std::shared_ptr<CRaidMapInfo> last;
    const bool sound = table::forEachRecord(fileName.c_str(), "Root", "Map", [&](const table::Record& r) {
        auto map = std::make_shared<CRaidMapInfo>();
        readRaidMap(r, *map);
        // Raid maps may not reuse the id of a normal map. Among raid maps a later one takes over
        // the id, and shared ownership keeps the earlier one alive while a spot or a file still
        // refers to it.
        if (findMapInfo(map->getId()))
            return false;
        m_raidMaps[map->getId()] = map;
        last = std::move(map);
        return true;
    });
    if (!sound || !last)
        return nullptr;
    m_raidMapBySpot[spotId] = last;
    m_raidMapByFile[fileName] = last;
    return last.get();
}

const CMapInfo* CMapInfoMgr::findMapInfo(std::int32_t id) const
{
    return pointerOf(m_maps, id);
}

const CMapInfo* CMapInfoMgr::findMapInfoByFileName(const std::string& fileName) const
{
    return pointerOf(m_mapByFile, fileName);
}

const CRaidMapInfo* CMapInfoMgr::findRaidMapInfo(std::int32_t id) const
{
    return pointerOf(m_raidMaps, id);
}

const CRaidMapInfo* CMapInfoMgr::findRaidMapInfoBySpotID(std::uint8_t spotId) const
{
    return pointerOf(m_raidMapBySpot, spotId);
}

const CRaidMapInfo* CMapInfoMgr::findRaidMapInfoByFileName(const std::string& fileName) const
{
    return pointerOf(m_raidMapByFile, fileName);
}

// Appends the ids of the normal maps in ascending order and keeps what the vector already holds;
// raid maps are not included.
void CMapInfoMgr::InsertMapUniqueNumberList(std::vector<std::int32_t>& ids) const
{
    for (const auto& [id, map] : m_maps)
        ids.push_back(id);
}

// Needs a map that readMap has filled, since it uses the boss id, the type and the stages. An
// enemy counts wherever its id equals the boss id, so the same item can come up several times;
// SetItemDropedMap drops the repeats.
void CMapInfoMgr::indexBossDrops(const CMapInfo& map, const std::string& fileName)
{
    if (map.getIsSmallMap())
        return;
    for (const CStageInfo& stage : map.getStageInfos())
        for (const CEnemyInfo& enemy : stage.getEnemyInfos())
            if (enemy.getId() == map.getBossEnemyId())
                for (const CDropItem& group : enemy.getDropItems())
                    for (const CItemCandidate& candidate : group.getItemCandidates())
                        SetItemDropedMap(candidate.getItemId(), map.getId(), map.getType(), fileName);
}

void CMapInfoMgr::SetItemDropedMap(std::int32_t itemId, std::int32_t mapId, int kind, const std::string&)
{
    // Maps of other kinds never enter the drop lists.
    const bool shown = kind == CMapInfo::TYPE_STORY || kind == CMapInfo::TYPE_HERO || kind == CMapInfo::TYPE_FOOD;
    if (itemId < 1 || !shown)
        return;
    std::vector<std::int32_t>& maps = m_mapsByDrop[itemId];
    // Keeps the list sorted and free of duplicates. With 3 and 7 stored, map 5 goes in before the
    // 7, while a second 7 is found in place and skipped.
    const auto place = std::lower_bound(maps.begin(), maps.end(), mapId);
    if (place == maps.end() || *place != mapId)
        maps.insert(place, mapId);
}

std::int32_t CMapInfoMgr::GetItemDropedMap(std::int32_t itemId, int index) const
{
    const auto* maps = entryOf(m_mapsByDrop, itemId);
    const std::int32_t* id = maps ? entryAt(*maps, index) : nullptr;
    return id ? *id : 0;
}

std::int32_t CMapInfoMgr::GetItemDropedMapSize(std::int32_t itemId) const
{
    const auto* maps = entryOf(m_mapsByDrop, itemId);
    return maps ? static_cast<std::int32_t>(maps->size()) : 0;
}

void CMapInfoMgr::SetPairMapFileName(const std::string& normalName, const std::string& heroName)
{
    // A pair is ignored only when both names are empty. The emplace leaves an existing entry for
    // the hero file untouched.
    if (!normalName.empty() || !heroName.empty())
        m_normalByHeroFile.emplace(heroName, normalName);
}

const std::string& CMapInfoMgr::GetPairMapFileName(const std::string& heroName) const
{
    // Static, so that the returned reference stays valid after the call.
    static const std::string kNone;
    const std::string* normalName = entryOf(m_normalByHeroFile, heroName);
    return normalName ? *normalName : kNone;
}

constexpr std::int32_t kMostInits = 0x7fff; // a day

bool CMapInfoMgr::add_initInfo(int base, const char* fileName)
{
    // The base selects the element name to read; any other base returns false before the file is
    // touched.
    const char* element = base == INIT_HERO ? "init_hero" : base == INIT_RAID ? "init_Raid" : nullptr;
    return element && table::forEachRecord(fileName, "root", element, [&](const table::Record& r) {
        std::int32_t count = 0;
        std::int16_t crystals = 0;
        // Hero count 3 is stored under 1003. A row without a count goes to key 0, below the bases,
        // where the price lookups do not reach it.
        const int key = r.read("ssInitCount", count) ? base + std::clamp(count, 0, kMostInits) : 0;
        r.read("ssCrystal", crystals);
        setInitPrice(key, crystals);
    });
}

bool CMapInfoMgr::add_specialMapInitInfo(int base, const char* fileName)
{
    const char* element = base == INIT_TRAINING ? "init_Training"
        : base == INIT_GOBLIN_LAB               ? "init_GoblinLab"
        : base == INIT_GOBLIN_TREASURE          ? "init_GoblinTreasure"
                                                : nullptr;
    return element && table::forEachRecord(fileName, "root", element, [&](const table::Record& r) {
        std::int32_t count = 0;
        r.read("ssInitCount", count);
        // Count 2 of the goblin lab starts at 4002 for Easy, then takes 4102 for Normal and so on
        // up to 4502 for Firehell. The order of the names therefore defines the difficulty numbers
        // 0 to 5 used in the lookup.
        int key = base + std::clamp(count, 0, kMostInits);
        for (const char* difficulty : {"Easy", "Normal", "Hard", "Expert", "Hell", "Firehell"}) {
            // Starts at 0 for each difficulty, so that no price carries over from the one before.
            std::int16_t crystals = 0;
            r.read(difficulty, crystals);
            setInitPrice(key, crystals);
            key += kKeysForDifficulty;
        }
    });
}

void CMapInfoMgr::setInitPrice(int key, std::int16_t crystals)
{
    CInitInfo info;
    info.setInitCount(static_cast<std::int16_t>(key));
    info.setPriceCrystal(crystals);
    // A later row with the same key replaces the earlier price.
    m_initPrices[key] = info;
}

std::int16_t CMapInfoMgr::get_initPriceCrystalByCount(int base, int n) const
{
    return n < 1 ? std::int16_t{0} : initPrice(base + n, base + 1);
}

std::int16_t CMapInfoMgr::get_initSpecialPriceCrystalByCount(int difficulty, int base, int n) const
{
    if (n < 1 || difficulty < 0)
        return 0;
    // Mirrors the keys of add_specialMapInitInfo: difficulty 2 of the goblin lab begins at 4201,
    // and its third purchase is 4203.
    const int firstKey = base + difficulty * kKeysForDifficulty + 1;
    return initPrice(firstKey + n - 1, firstKey);
}

// A count that the file lacks costs as much as the last listed one before it.
std::int16_t CMapInfoMgr::initPrice(int key, int firstKey) const
{
    if (const CInitInfo* exact = entryOf(m_initPrices, key))
        return exact->getPriceCrystal();
    // The first price must exist for the fallback to work: it guarantees an entry below key and
    // stops the step back from leaving the range. With 1001 to 1003 listed, purchase 5 looks for
    // 1005, and the entry before that place is 1003.
    if (!m_initPrices.contains(firstKey) || key < firstKey)
        return 0;
    return std::prev(m_initPrices.lower_bound(key))->second.getPriceCrystal();
}

bool CMapInfoMgr::load_episodeInfo(const char* fileName)
{
    // Old episodes go first, even when there is no file name to load from.
    m_episodeByMap.clear();
    m_episodeByChapter.clear();
    if (!fileName)
        return false;
    // A data version without episodes is sound.
    table::forEachRecord(fileName, "Root", [&](const table::Record& r) {
        ST_MapEpisodeInfo info;
        // Read into a local because mapID sits unaligned in the packed struct and cannot be bound
        // to an ordinary int reference.
        std::int32_t mapId = 0;
        r.read("chapterID", info.chapterID);
        r.read("mapID", mapId);
        r.read("ucEnterShow", info.ucEnterShow);
        r.read("zipFile", info.zipFile);
        info.mapID = mapId;
        m_episodeByMap[mapId] = info;
        m_episodeByChapter[info.chapterID] = info;
    });
    return true;
}

const ST_MapEpisodeInfo* CMapInfoMgr::GetMapEpisodeInfoByMapID(std::int32_t mapId) const
{
    return entryOf(m_episodeByMap, mapId);
}

const ST_MapEpisodeInfo* CMapInfoMgr::GetMapEpisodeInfoByChapterID(std::uint8_t chapterId) const
{
    return entryOf(m_episodeByChapter, chapterId);
}

void CMapInfoMgr::clearAll()
{
    // The file index points into m_maps, so it is emptied before the maps are destroyed. Pointers
    // handed out earlier by the find and add methods are invalid afterwards; the item table stays.
    m_mapByFile.clear();
    m_maps.clear();
    m_raidMaps.clear();
    m_raidMapBySpot.clear();
    m_raidMapByFile.clear();
    m_mapsByDrop.clear();
    m_normalByHeroFile.clear();
    m_initPrices.clear();
    m_episodeByMap.clear();
    m_episodeByChapter.clear();
}
