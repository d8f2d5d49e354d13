// The player's managers as lists of records: packets and the state file carry them alike.
#pragma once

#include "player/Player.h"

#include <vector>

namespace server {

std::vector<ST_Item> itemsOf(const Player& player);
std::vector<ST_Character> heroesOf(const Player& player);
std::vector<ST_MapClear> mapClearsOf(const Player& player);
void addMapClear(Player& player, ST_MapClear clear); // a small map has all its stars: it can't be fought again
std::vector<ST_ChapterClear> chapterClearsOf(const Player& player);
std::vector<ST_DailyQuestStatus> dailyQuestsOf(const Player& player);
std::vector<ST_MissionStatus> missionsOf(const Player& player);
std::vector<ST_HistoricalArchiveStatus> archiveOf(const Player& player); // the levels that were rewarded
std::vector<ST_RestaurantFoodStatusData> foodsOf(const Player& player);

#pragma pack(push, 1)
struct ExchangeCount { // of an offer
    std::int64_t offer = 0;
    std::int16_t count = 0;
};
struct ExchangeLimitCount {
    std::int64_t offer = 0;
    std::uint8_t count = 0;
};
#pragma pack(pop)

std::vector<ExchangeCount> exchangesOf(const Player& player);
std::vector<ExchangeLimitCount> limitedExchangesOf(const Player& player);

// The type's next level is at stake from now on; the last one stays, marked as rewarded.
void rewardArchiveLevel(Player& player, const ST_HistoricalArchiveStatus& rewarded);

}
