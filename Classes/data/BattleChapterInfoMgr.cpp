/*
 * Fills chapters, special maps, proving-ground maps and chapter clear rewards from one table file
 * each, then answers lookups and entry questions on them. Each loader empties its own container
 * before reading, and the helpers at the top turn one record into one finished object that is then
 * stored. Most lookups are a linear search that returns a pointer into a container, so a pointer
 * must not be kept across a reload, a push or clearAll(). The entry queries check the category or
 * difficulty number first and then leave the weekday, level and clear-count rules to the map
 * found.
 */
#include "data/BattleChapterInfoMgr.h"

#include "data/PointReader.h"
#include "data/PropertyReader.h"
#include "data/RecordText.h"
#include "lib/NodeTags.h"

using table::readInto;
using table::Record;

namespace {

// Each row names its own link type, so the order of the rows is free and need not follow
// ELINK_TYPE.
constexpr struct {
    const char* attribute;
    CMapLinkInfo::ELINK_TYPE type;
} kLinkFiles[] = {
    {"fileName", CMapLinkInfo::LINK_NORMAL},
    {"imFileName", CMapLinkInfo::LINK_DIFFICULTY1},
    {"adFileName", CMapLinkInfo::LINK_DIFFICULTY2},
    {"heroFileName", CMapLinkInfo::LINK_HERO},
    {"foodFileName", CMapLinkInfo::LINK_FOOD},
};

CMapLinkInfo readMapLink(const Record& r)
{
    CMapLinkInfo link;
    // The setter runs only for attributes that are present; a kind that the record lacks keeps its
    // empty name, which is how callers recognise it.
    for (const auto& file : kLinkFiles) {
        std::string name;
        if (r.read(file.attribute, name))
            link.setMapXmlFileName(name.c_str(), file.type);
    }
    // The file holds the tag as text, and String2TAG turns it into the number that
    // findMapLinkInfoByBtnId() compares. Without the attribute the tag stays -1.
    std::string tag;
    if (r.read("btnTag", tag))
        link.setBtnTag(String2TAG(tag));
    return link;
}

CBattleChapterInfo readChapter(const Record& r)
{
    CBattleChapterInfo chapter;
    readInto(r, "id", chapter, &CBattleChapterInfo::setId);
    readInto(r, "x", chapter, &CBattleChapterInfo::setPosX);
    readInto(r, "y", chapter, &CBattleChapterInfo::setPosY);
    readInto(r, "name", chapter, &CBattleChapterInfo::setChapterName);
    // Links are appended in file order, so their order in the file is the index that
    // getMapLinkInfo() takes.
    table::forEachChild(r, "mapLink", [&](const Record& link) { chapter.pushbackMapLinkInfo(readMapLink(link)); });
    return chapter;
}

// One difficulty of a special or proving-ground map; the files count difficulties from 1.
void readDifficulties(const Record& r, DifficultyMaps& owner)
{
    table::forEachChild(r, "map", [&](const Record& map) {
        DifficultyMaps::_MAP_INFO info;
        std::string fileName;
        // Shifts to the enum's count from 0: 1 becomes EASY (0) and 6 becomes FIREHELL (5). Zero
        // and negative numbers are raised to 0 first, so they all end as -1, the value that stands
        // for no difficulty.
        if (map.read("difficulty", info.difficulty))
            info.difficulty = std::max(info.difficulty, 0) - 1;
        map.read("fileName", fileName);
        setRecordText(info.fileName, fileName.c_str());
        map.read("level", info.level);
        table::forEachChild(map, "recommend_hero", [&](const Record& hero) {
            RecommendedHero recommended;
            hero.read("unique", recommended.characterId);
            hero.read("reinforceRank", recommended.reinforcementRank);
            info.recommendedHeroes.push_back(recommended);
        });
        // Comes last because the whole info is handed over in one go; heroes added to it
        // afterwards would not belong to this call.
        owner.setMapInfo(info.difficulty, info);
    });
}

CSpecialMapInfo readSpecialMap(const Record& r)
{
    CSpecialMapInfo map;
    std::int32_t type = 0;
    // Types also count from 1 in the file: 1 to 5 become categories 0 to 4, and anything lower
    // becomes CATEGORY_NONE.
    if (r.read("type", type))
        map.setCategory(std::max(type, 0) - 1);
    readInto(r, "level", map, &CSpecialMapInfo::setLevel);
    readInto(r, "maxClear", map, &CSpecialMapInfo::setMaxClearCount);
    // Day 0 is SUNDAY and takes the attribute numbered 1; SATURDAY takes number 7. The flag starts
    // at 0 in each round, so no day inherits the one before.
    for (int day = 0; day < CSpecialMapInfo::WEEK_COUNT; ++day) {
        std::uint8_t open = 0;
        r.read(Record::numbered("openDay", day + 1).c_str(), open);
        map.setOpened(day, open);
    }
    readDifficulties(r, map);
    return map;
}

CProveMapInfo readProveMap(const Record& r)
{
    CProveMapInfo map;
    // This id is the key by which getProveMapInfoByCharUnique() finds the map.
    readInto(r, "unique", map, &CProveMapInfo::setBossCharUnique);
    readInto(r, "level", map, &CProveMapInfo::setLevel);
    readInto(r, "maxClear", map, &CProveMapInfo::setMaxClearCount);
    readDifficulties(r, map);
    return map;
}

// Returns the first match in list order, or null. The pointer is const or not as the list is,
// which lets setSpecialMapMaxClearCount() change the record it finds while the const getters
// cannot.
template <class List, class Match>
auto* firstOf(List& list, Match match)
{
    const auto found = std::find_if(list.begin(), list.end(), match);
    return found != list.end() ? &*found : nullptr;
}

}

bool CBattleChapterInfoMgr::load(const char* file)
{
    m_chapters.clear();
    const bool read = table::forEachRecord(file, "root", [&](const Record& r) {
        // Two kinds of element share the root: one sets the review values on the manager itself,
        // the other adds a chapter. Elements with another name are skipped.
        const std::string_view element = r.name();
        if (element == "review") {
            readInto(r, "mapId", *this, &CBattleChapterInfoMgr::setReviewMapId);
            readInto(r, "rewardCrystal", *this, &CBattleChapterInfoMgr::setReviewRewardCrystal);
        } else if (element == "chapter") {
            m_chapters.push_back(readChapter(r));
            // A chapter without this attribute passes on 0, which setOpenChapterInfo() ignores, so
            // it gets no opening level.
            std::int16_t enterLevel = 0;
            r.read("ssEnterMinLevel", enterLevel);
            setOpenChapterInfo(m_chapters.back().getId(), enterLevel);
        }
    });
    // A readable file without a single chapter counts as a failure too.
    return read && !m_chapters.empty();
}

bool CBattleChapterInfoMgr::loadSpecialMapInfo(const char* file)
{
    m_specialMaps.clear();
    return table::forEachRecord(
        file, "root", "category", [&](const Record& r) { m_specialMaps.push_back(readSpecialMap(r)); });
}

bool CBattleChapterInfoMgr::loadProveMapInfo(const char* file)
{
    m_proveMaps.clear();
    return table::forEachRecord(file, "root", "prove_map", [&](const Record& r) { pushProveMapInfo(readProveMap(r)); });
}

bool CBattleChapterInfoMgr::loadChapterClearReward(const char* file)
{
    m_clearRewards.clear();
    return table::forEachRecord(file, "root", [&](const Record& r) {
        std::uint8_t chapter = 0;
        ST_ChapterDifficultyInfo info;
        // A row that lacks one of these values returns false before anything of it is stored.
        if (!r.require("ucChapter", chapter) || !r.require("ucDifficulty", info.ucDifficulty)
            || !r.require("ucMaxStar", info.ucMaxStar)
            || !table::requirePoint(r, "ucRewardType", "siRewardValue", "siRewardParam", info.reward)
            || !r.require("ssOpenLevel", info.ssOpenLevel))
            return false;
        // The first row of a chapter creates its entry; further rows of that chapter fill the
        // other difficulty slots.
        ST_ChapterClearRewardInfo& rewards = m_clearRewards[chapter];
        rewards.ucChapter = chapter;
        // A row that asks for 0 stars or has a negative opening level resets its slot to the
        // defaults instead of failing the load.
        const bool makesSense = info.ucMaxStar != 0 && info.ssOpenLevel >= 0;
        if (ST_ChapterDifficultyInfo* place = entryAt(rewards.difficulties, info.ucDifficulty))
            *place = makesSense ? info : ST_ChapterDifficultyInfo{};
        return true;
    });
}

const CBattleChapterInfo* CBattleChapterInfoMgr::findBattleChapterInfo(std::int32_t id) const
{
    return firstOf(m_chapters, [&](const auto& chapter) { return chapter.getId() == id; });
}

// Should several chapters share the id, the search goes on through all of them, whereas
// findBattleChapterInfo() stops at the first.
const CMapLinkInfo* CBattleChapterInfoMgr::findMapLinkInfoByBtnId(std::int32_t chapterId, std::int32_t tag) const
{
    for (const CBattleChapterInfo& chapter : m_chapters)
        if (chapter.getId() == chapterId)
            for (const CMapLinkInfo& link : chapter.getMapLinkInfos())
                if (link.getBtnTag() == tag)
                    return &link;
    return nullptr;
}

// Takes the position in m_chapters, not the chapter's id, so the chapters must be loaded before
// map ids are added.
void CBattleChapterInfoMgr::addMapID(int chapterIndex, int difficulty, std::int32_t mapId)
{
    if (CBattleChapterInfo* chapter = entryAt(m_chapters, chapterIndex))
        chapter->addMapID(difficulty, mapId);
}

// Matches the exact level only. If a chapter opens at 20 and none at 21, level 20 gives its id and
// 21 gives 0.
std::int32_t CBattleChapterInfoMgr::getOpenChapterID_ByLevel(std::int16_t level) const
{
    const std::int32_t* chapterId = entryOf(m_chapterByLevel, level);
    return chapterId ? *chapterId : 0;
}

std::int16_t CBattleChapterInfoMgr::getOpenLevel_ByChapterID(std::int32_t chapterId) const
{
    const std::int16_t* level = entryOf(m_levelByChapter, chapterId);
    return level ? *level : 0;
}

void CBattleChapterInfoMgr::setOpenChapterInfo(std::int32_t chapterId, std::int16_t level)
{
    // Level 0 is not stored because 0 is the getters' answer for "nothing known".
    if (level == 0)
        return;
    // One level leads to one chapter, and the last one set wins. If chapters 2 and 3 are both set
    // to level 10, level 10 leads to 3, while both chapters still report 10.
    m_chapterByLevel[level] = chapterId;
    m_levelByChapter[chapterId] = level;
}

const CSpecialMapInfo* CBattleChapterInfoMgr::getSpecialMapInfoByCategory(int category) const
{
    return firstOf(m_specialMaps, [&](const auto& map) { return map.getCategory() == category; });
}

// Returns a copy. An unknown category gives a default record with difficulty -1, no file name and
// level 0.
CSpecialMapInfo::_MAP_INFO CBattleChapterInfoMgr::findSpecialMapInfo(int category, int difficulty) const
{
    const CSpecialMapInfo* map = getSpecialMapInfoByCategory(category);
    return map ? map->getMapInfo(difficulty) : CSpecialMapInfo::_MAP_INFO{};
}

void CBattleChapterInfoMgr::setSpecialMapMaxClearCount(int category, int count)
{
    // The limit is kept in eight bits, so count has to lie between 0 and 255.
    if (CSpecialMapInfo* map = firstOf(m_specialMaps, [&](const auto& m) { return m.getCategory() == category; }))
        map->setMaxClearCount(static_cast<std::uint8_t>(count));
}

bool CBattleChapterInfoMgr::queryEnterCategory(
    int category, std::time_t now, int level, int todayClears, int multiplier, bool ignoreWeekday) const
{
    // Numbers from 5 up are refused here, before the lookup, because a category that is merely not
    // found counts as open below.
    if (category >= CSpecialMapInfo::CATEGORY_COUNT)
        return false;
    const CSpecialMapInfo* map = getSpecialMapInfoByCategory(category);
    return !map || map->queryEnterCategory(now, level, todayClears, multiplier, ignoreWeekday);
}

bool CBattleChapterInfoMgr::queryEnterCategory(
    int category, std::time_t now, int level, int todayClears, int multiplier, int addCount, bool ignoreWeekday) const
{
    if (category >= CSpecialMapInfo::CATEGORY_COUNT)
        return false;
    const CSpecialMapInfo* map = getSpecialMapInfoByCategory(category);
    return !map || map->queryEnterCategory(now, level, todayClears, multiplier, addCount, ignoreWeekday);
}

bool CBattleChapterInfoMgr::queryEnterMap(
    int category, int difficulty, std::time_t now, int level, int todayClears, bool ignoreWeekday) const
{
    if (category >= CSpecialMapInfo::CATEGORY_COUNT)
        return false;
    const CSpecialMapInfo* map = getSpecialMapInfoByCategory(category);
    return !map || map->queryEnterMap(difficulty, now, level, todayClears, ignoreWeekday);
}

const CProveMapInfo* CBattleChapterInfoMgr::getProveMapInfoByCharUnique(std::int32_t bossId) const
{
    return firstOf(m_proveMaps, [&](const auto& map) { return map.getBossCharUnique() == bossId; });
}

bool CBattleChapterInfoMgr::CanEnterBattleFieldOfProofMap(
    int difficulty, std::int32_t bossId, int level, std::int16_t todayClears, std::uint8_t addCount) const
{
    // Ids start at 1; refusing 0 keeps a record whose boss id was never set from matching.
    if (difficulty < 0 || difficulty >= CSpecialMapInfo::DIFFICULTY_COUNT || bossId <= 0)
        return false;
    const CProveMapInfo* map = getProveMapInfoByCharUnique(bossId);
    // Unlike a special category, a boss without a map is refused. The sum may reach the limit:
    // with a limit of 3 and addCount 1, a player with 2 clears may enter and one with 3 may not.
    return map && level >= map->getMapInfo(difficulty).level && todayClears + addCount <= map->getMaxClearCount();
}

const ST_ChapterDifficultyInfo* CBattleChapterInfoMgr::GetChapterDifficultyInfo(
    std::uint8_t chapter, std::uint8_t difficulty) const
{
    const ST_ChapterClearRewardInfo* rewards = entryOf(m_clearRewards, chapter);
    // A slot that no valid row filled still comes back as a pointer, with ucMaxStar 0, so a result
    // that isn't null does not by itself mean there is a reward.
    return rewards ? entryAt(rewards->difficulties, difficulty) : nullptr;
}

// Ends the life of the pointers handed out for chapters, special maps and proving-ground maps.
void CBattleChapterInfoMgr::clearAll()
{
    m_chapters.clear();
    m_specialMaps.clear();
    m_proveMaps.clear();
}
