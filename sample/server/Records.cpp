/*
 * Copies what a Player's managers hold into plain vectors of records, and puts two kinds of record
 * back. The readers leave out what a manager has no entry for, so a list can be shorter than the
 * range or table it was built from. Some ask for a fixed range of keys, some copy a manager's own
 * list, and some take their keys from an info table and return an empty list if that table is
 * null.
 */
#include "Records.h"

#include "data/BattleChapterInfoMgr.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"

namespace server {
namespace {

// The highest keys that are asked for, counted from 1. A type or an offer above its bound would be
// missing from the lists, without any error.
constexpr int kDailyQuestTypes = 21;
constexpr int kMissionTypes = 16;
constexpr std::int64_t kExchangeOffers = 100;

// The managers answer by key only.
template <class Record, class Find>
std::vector<Record> found(int first, int last, Find find)
{
    // Both ends belong to the range, and a key that yields null is skipped: with records for 1 and
    // 3 only, the range 1 to 3 gives two of them.
    std::vector<Record> records;
    for (int key = first; key <= last; ++key)
        if (const Record* record = find(key))
            records.push_back(*record);
    return records;
}

}

// Offers that were not exchanged are left out, so a missing offer means a count of zero.
std::vector<ExchangeCount> exchangesOf(const Player& player)
{
    std::vector<ExchangeCount> counts;
    for (std::int64_t offer = 1; offer <= kExchangeOffers; ++offer)
        if (const int count = player.GetExchangeCount(offer); count > 0)
            counts.push_back({offer, static_cast<std::int16_t>(count)});
    return counts;
}

// Works as exchangesOf does, on the separate limit counts, whose records hold the count in a
// single byte.
std::vector<ExchangeLimitCount> limitedExchangesOf(const Player& player)
{
    std::vector<ExchangeLimitCount> counts;
    for (std::int64_t offer = 1; offer <= kExchangeOffers; ++offer)
        if (const int count = player.GetExchangeLimitCount(offer); count > 0)
            counts.push_back({offer, static_cast<std::uint8_t>(count)});
    return counts;
}

// The list is copied from the manager's array, so later changes to the items don't show in it.
std::vector<ST_Item> itemsOf(const Player& player)
{
    const ItemMgr& items = player.items();
    return {items.GetItemList(), items.GetItemList() + items.GetItemListCount()};
}

std::vector<ST_Character> heroesOf(const Player& player)
{
    const CharacterMgr& heroes = player.characters();
    return {heroes.GetCharacterList(), heroes.GetCharacterList() + heroes.GetCharacterCount()};
}

std::vector<ST_MapClear> mapClearsOf(const Player& player)
{
    std::vector<ST_MapClear> clears;
    for (int i = 0; i < player.mapProgress().getMapClearInfoSize(); ++i)
        clears.push_back(player.mapProgress().getMapClearInfo(i));
    return clears;
}

// The record comes by value, so the stars are changed in a copy before it is stored. A map that
// the table doesn't know keeps the stars it came with.
void addMapClear(Player& player, ST_MapClear clear)
{
    constexpr std::uint8_t allStars = 3;
    if (const CMapInfo* map = player.GetMapInfoMgr()->findMapInfo(clear.mapId); map && map->getIsSmallMap())
        clear.stars = allStars;
    player.mapProgress().pushMapClearInfo(clear);
}

// The chapters table is walked by index from 0, but progress is looked up by the chapter's id, so
// the two must not be mixed.
std::vector<ST_ChapterClear> chapterClearsOf(const Player& player)
{
    std::vector<ST_ChapterClear> clears;
    const CBattleChapterInfoMgr* chapters = player.GetBattleChapterInfoMgr();
    for (int i = 0; chapters && i < chapters->getCountChapter(); ++i)
        if (const auto* clear =
                player.mapProgress().findChapterClearInfo(chapters->getBattleChapterInfoByIndex(i)->getId()))
            clears.push_back(*clear);
    return clears;
}

std::vector<ST_DailyQuestStatus> dailyQuestsOf(const Player& player)
{
    return found<ST_DailyQuestStatus>(
        1, kDailyQuestTypes, [&](int type) { return player.dailyQuests().GetDailyQuestStatus(type); });
}

std::vector<ST_MissionStatus> missionsOf(const Player& player)
{
    return found<ST_MissionStatus>(
        1, kMissionTypes, [&](int type) { return player.missions().GetMissionStatus(type); });
}

// A status holds the level being worked on, so the rewarded one is often the level below. Status
// 4, not complete, gives 3; status 4, complete, gives 4. A type whose first level is still open
// has no previous level and is left out.
std::vector<ST_HistoricalArchiveStatus> archiveOf(const Player& player)
{
    std::vector<ST_HistoricalArchiveStatus> levels;
    const CHistoricalArchiveInfoMgr* table = player.GetHistoricalArchiveInfoMgr();
    if (!table)
        return levels;
    for (const auto& [type, chain] : table->GetHistoricalArchiveInfoMap()) {
        const auto* status = player.historicalArchive().GetHistoricalArchiveStatus(type);
        if (!status)
            continue;
        const bool isLastRewarded = player.historicalArchive().GetHistoricalArchiveComplete(type, status->level);
        if (isLastRewarded)
            levels.push_back(*status);
        else if (table->PreviousHistoricalArchiveInfo(type, status->level))
            levels.push_back({type, static_cast<std::uint8_t>(status->level - 1)});
    }
    return levels;
}

std::vector<ST_RestaurantFoodStatusData> foodsOf(const Player& player)
{
    std::vector<ST_RestaurantFoodStatusData> foods;
    const CRestaurantFoodInfoMgr* recipes = player.GetRestaurantFoodInfoMgr();
    if (!recipes)
        return foods;
    for (const auto& [id, recipe] : recipes->GetRestaurantFoodInfoMap())
        if (const auto* food = player.restaurantFood().GetRestaurantFoodStatusData(id))
            foods.push_back(*food);
    return foods;
}

// Undoes what archiveOf does, so that a rewarded level survives being listed and put back. With a
// level 4 in the table, a rewarded 3 becomes status 4, not complete; if 3 is the last, it stays 3
// and is marked complete. hasNext adds 1 or 0 to the level. The type must be in the table, and the
// table must not be null.
void rewardArchiveLevel(Player& player, const ST_HistoricalArchiveStatus& rewarded)
{
    CHistoricalArchiveMgr& archive = player.historicalArchive();
    const bool hasNext = player.GetHistoricalArchiveInfoMgr()->NextHistoricalArchiveInfo(rewarded.type, rewarded.level);
    const auto level = static_cast<std::uint8_t>(rewarded.level + hasNext);
    archive.AddHistoricalArchiveStatus({rewarded.type, level});
    archive.SetHistoricalArchiveComplete(rewarded.type, level, !hasNext);
}

}
