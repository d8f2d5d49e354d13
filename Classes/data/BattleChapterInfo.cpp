/*
 * Holds chapter and map data by link type, difficulty or weekday, and decides whether a special
 * map may be entered. Lookups by index go through entryAt: reading outside the range gives an
 * empty or zero value, and writing there does nothing.
 */
#include "data/BattleChapterInfo.h"

#include "data/RecordText.h"
#include "lib/ServerWallClock.h"

const std::string& CMapLinkInfo::getMapXmlFileName(int linkType) const
{
    // Static because the function returns a reference, which must stay valid after the call.
    static const std::string kNone;
    const std::string* name = entryAt(m_fileNames, linkType);
    return name ? *name : kNone;
}

void CMapLinkInfo::setMapXmlFileName(const char* name, int linkType)
{
    std::string* field = entryAt(m_fileNames, linkType);
    // A null or empty name keeps the one already set.
    if (field && name && *name)
        setRecordText(*field, name);
}

void CBattleChapterInfo::setChapterName(const char* name)
{
    setRecordText(m_name, name);
}

void CBattleChapterInfo::addMapID(int difficulty, std::int32_t mapId)
{
    auto* ids = entryAt(m_mapIds, difficulty);
    // Ids start at 1, and one already listed is not added again, so the list keeps the order of
    // first appearance.
    if (ids && mapId >= 1 && std::find(ids->begin(), ids->end(), mapId) == ids->end())
        ids->push_back(mapId);
}

void CBattleChapterInfo::clear()
{
    // The chapter's name is kept.
    m_mapLinks.clear();
    m_mapIds = {};
}

DifficultyMaps::_MAP_INFO DifficultyMaps::getMapInfo(int difficulty) const
{
    const _MAP_INFO* info = entryAt(m_maps, difficulty);
    return info ? *info : _MAP_INFO{};
}

void DifficultyMaps::setMapInfo(int difficulty, const _MAP_INFO& info)
{
    if (_MAP_INFO* known = entryAt(m_maps, difficulty))
        *known = info;
}

std::uint8_t CSpecialMapInfo::getOpened(int day) const
{
    const std::uint8_t* opened = entryAt(m_opened, day);
    return opened ? *opened : 0;
}

void CSpecialMapInfo::setOpened(int day, std::uint8_t flag)
{
    if (std::uint8_t* opened = entryAt(m_opened, day))
        *opened = flag;
}

bool CSpecialMapInfo::queryEnterCategory(
    std::time_t now, int level, int todayClears, int multiplier, bool ignoreWeekday) const
{
    // The multiplier raises the daily limit: with a limit of 3 and a multiplier of 2, the sixth
    // clear is still allowed and a seventh is not.
    if (multiplier == 0 || level < getLevel() || todayClears >= getMaxClearCount() * multiplier)
        return false;
    // Skips the opening hour too, since that only decides which weekday counts.
    if (ignoreWeekday)
        return true;
    const std::tm time = serverWallClock(now);
    // Before the opening hour the previous day still counts. With opening at 5, Sunday 3:00 gives
    // (0 + 7 - 1) % 7 = 6, Saturday; adding WEEK_COUNT keeps Sunday from going negative.
    const int day = time.tm_hour < getOpenTime() ? (time.tm_wday + WEEK_COUNT - 1) % WEEK_COUNT : time.tm_wday;
    return getOpened(day) != 0;
}

bool CSpecialMapInfo::queryEnterCategory(
    std::time_t now, int level, int todayClears, int multiplier, int addCount, bool ignoreWeekday) const
{
    // Checks that all addCount clears fit at once: with a limit of 3 and one clear done, 2 more
    // pass and 3 don't.
    return todayClears + addCount <= getMaxClearCount() * multiplier
        && queryEnterCategory(now, level, todayClears, multiplier, ignoreWeekday);
}

bool CSpecialMapInfo::queryEnterMap(
    int difficulty, std::time_t now, int level, int todayClears, bool ignoreWeekday) const
{
    const int entryLevel = getMapInfo(difficulty).level;
    // The difficulty's level and the category's own level must both be reached. A difficulty with
    // no positive level can't be entered, and the daily limit is not multiplied here.
    return entryLevel > 0 && level >= entryLevel && queryEnterCategory(now, level, todayClears, 1, ignoreWeekday);
}
