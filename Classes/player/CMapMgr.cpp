/*
 * Records which maps the player has cleared, with the best stars and the counts of the day, and
 * which chapters have been rewarded. The clears sit in a plain list that is searched by map id,
 * while the data tables tell the type of a map, its place on the world map and its chapter.
 * Clearing a map adds or raises a record, the addition methods give tries back, and the daily
 * schedule sets the day's counts to 0. Without tables, questions about types and chapters find
 * nothing, but records by map id still work.
 */
#include "player/CMapMgr.h"

#include "data/BattleChapterInfoMgr.h"
#include "data/MapInfoMgr.h"

// The story maps of each chapter difficulty, and the other maps that hang on the same buttons.
static constexpr struct {
    CMapLinkInfo::ELINK_TYPE link;
    CMapInfo::eTYPE map;
} kLinkedMaps[] = {
    {CMapLinkInfo::LINK_NORMAL, CMapInfo::TYPE_STORY},
    {CMapLinkInfo::LINK_HERO, CMapInfo::TYPE_HERO},
    {CMapLinkInfo::LINK_FOOD, CMapInfo::TYPE_FOOD},
    {CMapLinkInfo::LINK_DIFFICULTY1, CMapInfo::TYPE_STORY_DIFFICULTY1},
    {CMapLinkInfo::LINK_DIFFICULTY2, CMapInfo::TYPE_STORY_DIFFICULTY2},
};

// Upper bounds for the narrow integers in the records; counts stop there instead of wrapping
// round.
constexpr int kByteLimit = 255;
constexpr int kShortLimit = 32767;

// Works because CHAPTER_DIFFICULTY_COUNT is what the conversion returns for a type that is no
// story map.
bool CMapMgr::IsNormalMapType(int mapType)
{
    return MapInfoType2ChapterDifficultyType(mapType) < CHAPTER_DIFFICULTY_COUNT;
}

int CMapMgr::MapLinkType2MapInfoType(int linkType)
{
    const auto* entry = std::find_if(
        std::begin(kLinkedMaps), std::end(kLinkedMaps), [&](const auto& row) { return row.link == linkType; });
    // Both conversions through this table give -1 for a kind it doesn't list, so callers have to
    // check before using the result as a type.
    return entry == std::end(kLinkedMaps) ? -1 : entry->map;
}

int CMapMgr::MapInfoType2MapLinkType(int mapType)
{
    const auto* entry = std::find_if(
        std::begin(kLinkedMaps), std::end(kLinkedMaps), [&](const auto& row) { return row.map == mapType; });
    return entry == std::end(kLinkedMaps) ? -1 : entry->link;
}

int CMapMgr::MapInfoType2ChapterDifficultyType(int mapType)
{
    switch (mapType) {
    case CMapInfo::TYPE_STORY:
        return CHAPTER_DIFFICULTY_0;
    case CMapInfo::TYPE_STORY_DIFFICULTY1:
        return CHAPTER_DIFFICULTY_1;
    case CMapInfo::TYPE_STORY_DIFFICULTY2:
        return CHAPTER_DIFFICULTY_2;
    default:
        return CHAPTER_DIFFICULTY_COUNT;
    }
}

// Special map types form one unbroken range, so a category is just the offset from its first type.
// Category 2 becomes TYPE_SPECIAL_FIRST + 2, and mapType2category turns that back into 2.
int CMapMgr::category2MapType(int category)
{
    return category >= 0 && category < CSpecialMapInfo::CATEGORY_COUNT ? category + CMapInfo::TYPE_SPECIAL_FIRST : -1;
}

int CMapMgr::mapType2category(int mapType)
{
    const bool isSpecial = mapType >= CMapInfo::TYPE_SPECIAL_FIRST && mapType <= CMapInfo::TYPE_SPECIAL_LAST;
    return isSpecial ? mapType - CMapInfo::TYPE_SPECIAL_FIRST : -1;
}

// Only the day's counts go back to 0; the records themselves and their stars stay.
bool CMapMgr::SCHEDULE_EACH_05_AM_A_DAY()
{
    for (ST_MapClear& clear : clears_)
        clear.todayClearCount = clear.todayAdditionCount = 0;
    return true;
}

ST_MapClear CMapMgr::getMapClearInfo(int index) const
{
    return index >= 0 && index < getMapClearInfoSize() ? clears_[index] : ST_MapClear{.mapId = -1};
}

// The pointer leads into the vector, so it is good only until a record is added or the list is
// cleared. Ids below 1 find nothing, which keeps the -1 of an empty answer from matching.
ST_MapClear* CMapMgr::findMapClearInfo(int mapId)
{
    const auto found = std::find_if(
        clears_.begin(), clears_.end(), [&](const ST_MapClear& clear) { return mapId > 0 && clear.mapId == mapId; });
    return found == clears_.end() ? nullptr : &*found;
}

const ST_MapClear* CMapMgr::findMapClearInfo(int mapId) const
{
    // Shares the search with the other overload; the result goes out as a pointer to const, so
    // callers can't write through it.
    return const_cast<CMapMgr*>(this)->findMapClearInfo(mapId);
}

// Keeps one record per map id above 0: a known map is overwritten in place and keeps its position
// in the list.
void CMapMgr::pushMapClearInfo(const ST_MapClear& record)
{
    if (ST_MapClear* known = findMapClearInfo(record.mapId))
        *known = record;
    else
        clears_.push_back(record);
}

// The last one of an unbroken row of clears, in the order of the world map. Buttons without such a map don't count.
const ST_MapClear* CMapMgr::findLastMapClearInfo(int mapType) const
{
    const int link = MapInfoType2MapLinkType(mapType);
    if (!infos_ || link < 0)
        return nullptr;
    const auto clearOf = [&](const CMapLinkInfo& button, int linkType) -> const ST_MapClear* {
        // Buttons name their maps by file, while clears are kept by id, so the tables have to
        // translate. A file the tables don't know counts as not cleared.
        const CMapInfo* map = infos_->maps->findMapInfoByFileName(button.getMapXmlFileName(linkType));
        return map ? findMapClearInfo(map->getId()) : nullptr;
    };

    const ST_MapClear* last = nullptr;
    for (int i = 0; i < infos_->battleChapters->getCountChapter(); ++i)
        for (const CMapLinkInfo& button : infos_->battleChapters->getBattleChapterInfoByIndex(i)->getMapLinkInfos()) {
            if (button.getMapXmlFileName(link).empty())
                continue;
            const ST_MapClear* clear = clearOf(button, link);
            // A hero or food map also needs the normal map of its button cleared. The first gap
            // ends the walk: with maps 1, 2 and 4 of a row cleared, the answer is 2, and with map
            // 1 missing it is null.
            if (!clear || (!IsNormalMapType(mapType) && !clearOf(button, CMapLinkInfo::LINK_NORMAL)))
                return last;
            last = clear;
        }
    return last;
}

int CMapMgr::GetClearStarRank(int mapId) const
{
    const ST_MapClear* clear = findMapClearInfo(mapId);
    return clear ? clear->stars : 0;
}

int CMapMgr::GetTodayClearCountFromMapUniqueNumber(int mapId) const
{
    const ST_MapClear* clear = findMapClearInfo(mapId);
    return clear ? clear->todayClearCount : 0;
}

// A map that the tables don't know belongs to no type and is left out of the sums.
static bool isOfType(const CInfos* infos, const ST_MapClear& clear, int mapType)
{
    const CMapInfo* map = infos ? infos->maps->findMapInfo(clear.mapId) : nullptr;
    return map && map->getType() == mapType;
}

int CMapMgr::getTodayClearCount(int mapType) const
{
    int sum = 0;
    for (const ST_MapClear& clear : clears_)
        if (isOfType(infos_.get(), clear, mapType))
            sum += clear.todayClearCount;
    return sum;
}

// Adds up how often tries were given back today on the maps of this type.
int CMapMgr::getTodaySpecialMapAdditionCount(int mapType) const
{
    int sum = 0;
    for (const ST_MapClear& clear : clears_)
        if (isOfType(infos_.get(), clear, mapType))
            sum += clear.todayAdditionCount;
    return sum;
}

bool CMapMgr::Map_Clear(int mapId, int stars, int count)
{
    if (mapId <= 0 || count < 1)
        return false;
    // Clamped before the cast, since a byte would wrap: 300 becomes 255 and not 44, and -1 becomes
    // 0.
    const auto rank = static_cast<std::uint8_t>(std::clamp(stars, 0, kByteLimit));
    ST_MapClear* clear = findMapClearInfo(mapId);
    if (!clear) {
        clears_.push_back({mapId, rank, 1, 0});
        return true;
    }
    // A worse result later on doesn't lower the stars: 3 followed by 1 stays 3.
    clear->stars = std::max(std::uint8_t{clear->stars}, rank);
    // The sum is made as an int and cut to 32767 before it goes back into 16 bits.
    clear->todayClearCount = static_cast<std::int16_t>(std::min(clear->todayClearCount + count, kShortLimit));
    return true;
}

static void countAddition(ST_MapClear& clear)
{
    if (clear.todayAdditionCount < kByteLimit)
        ++clear.todayAdditionCount;
}

// Gives back all tries of one map at once. However many there were, this counts as a single
// addition.
bool CMapMgr::InitTodayClearCount(int mapId)
{
    ST_MapClear* clear = findMapClearInfo(mapId);
    if (!clear)
        return false;
    clear->todayClearCount = 0;
    countAddition(*clear);
    return true;
}

bool CMapMgr::AdditionTodayClearCount(int mapId)
{
    ST_MapClear* clear = findMapClearInfo(mapId);
    // Refuses a count below 2, so a map cleared today keeps at least one clear on record.
    if (!clear || clear->todayClearCount < 2)
        return false;
    --clear->todayClearCount;
    countAddition(*clear);
    return true;
}

// Takes back one clear from the first map of the type that has any today, in the order the records
// arrived. The caller learns which map it was through mapId, which is 0 on failure. Unlike
// AdditionTodayClearCount, this may bring the count down to 0.
bool CMapMgr::AdditionSpecialTodayClearCount(int mapType, int& mapId)
{
    mapId = 0;
    for (ST_MapClear& clear : clears_)
        if (clear.todayClearCount > 0 && isOfType(infos_.get(), clear, mapType)) {
            --clear.todayClearCount;
            countAddition(clear);
            mapId = clear.mapId;
            return true;
        }
    return false;
}

// Null when the tables, the chapter or its list for the difficulty are missing, which lets callers
// test once.
static const std::vector<std::int32_t>* mapsOfChapter(const CInfos* infos, int chapter, int difficulty)
{
    const CBattleChapterInfo* info = infos ? infos->battleChapters->findBattleChapterInfo(chapter) : nullptr;
    return info ? info->getMapIDList(difficulty) : nullptr;
}

// Maps not cleared yet add 0, so this also works for a chapter in progress.
int CMapMgr::getCurrentChapterStarCount(int chapter, int difficulty) const
{
    int sum = 0;
    if (const auto* maps = mapsOfChapter(infos_.get(), chapter, difficulty))
        for (const int map : *maps)
            sum += GetClearStarRank(map);
    return sum;
}

bool CMapMgr::isChapterMaxStarCount(int chapter, int difficulty) const
{
    const auto* maps = mapsOfChapter(infos_.get(), chapter, difficulty);
    if (!maps || maps->empty())
        return false;
    // infos_ needs no test of its own here, since a map list can only have come from it.
    const ST_ChapterDifficultyInfo* rule = infos_->battleChapters->GetChapterDifficultyInfo(
        static_cast<std::uint8_t>(chapter), static_cast<std::uint8_t>(difficulty));
    // Every map needs a clear record and the sum of stars must reach the chapter's limit; enough
    // stars alone don't do while one map has no record.
    return rule && std::all_of(maps->begin(), maps->end(), [&](int map) { return findMapClearInfo(map) != nullptr; })
        && getCurrentChapterStarCount(chapter, difficulty) >= rule->ucMaxStar;
}

void CMapMgr::AddChapterClear(const ST_ChapterClear& record)
{
    // Keeps the record that is already there for the chapter, whereas Chapter_Clear replaces it.
    chapters_.emplace(int{record.chapter}, record);
}

void CMapMgr::Chapter_Clear(int chapter, int difficulty)
{
    chapters_[chapter] = {static_cast<std::uint8_t>(chapter), static_cast<std::uint8_t>(difficulty)};
}

const ST_ChapterClear* CMapMgr::findChapterClearInfo(int chapter) const
{
    const auto found = chapters_.find(chapter);
    return found == chapters_.end() ? nullptr : &found->second;
}

bool CMapMgr::IsClearChpaterDifficulty(int chapter, int difficulty) const
{
    const ST_ChapterClear* clear = findChapterClearInfo(chapter);
    // One record per chapter stands for the lower difficulties too: a chapter recorded at
    // difficulty 1 passes for 0 and 1 but not for 2.
    return clear && clear->difficulty >= difficulty;
}
