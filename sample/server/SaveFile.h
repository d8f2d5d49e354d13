// How a saved game lies in the state file.
#pragma once

#include "Records.h"
#include "Save.h"
#include "StateFile.h"
#include "player/PlayerData.h"

#include <array>

namespace server {

// A manager's records are taken out to be written, and put in after they were read.
template <class File, class Records, class PutIn>
void describeRecords(File& file, Records records, PutIn putIn)
{
    // When reading, the list that was passed in is overwritten by what the file holds, so only
    // records from the file reach putIn. An empty list puts in nothing.
    file.list(records);
    if constexpr (File::kReads)
        for (const auto& record : records)
            putIn(record);
}

// The player data takes up a block of fixed size. Shorter data leaves zeros at the end of the
// block, longer data is cut off at kPlayerDataSize, and what follows in the file begins at the
// same distance either way.
template <class File>
void describeBasics(File& file, Player& player)
{
    std::array<char, kPlayerDataSize> record{};
    if constexpr (!File::kReads) {
        PacketWriter out;
        writePlayerData(player, out);
        std::copy_n(out.data(), std::min(out.size(), record.size()), record.begin());
    }
    file.value(record);
    if constexpr (File::kReads)
        readPlayerData({record.data(), record.size()}, player);
}

// The order of these lists is the order in the file, and the lists carry no names. Swapping two of
// them would make an older file put the records of one manager into another.
template <class File>
void describeManagers(File& file, Player& player)
{
    describeRecords(file, itemsOf(player), [&](const ST_Item& item) { player.items().addItemData(item); });
    describeRecords(file, heroesOf(player), [&](const ST_Character& hero) { player.Add_Character(hero); });
    describeRecords(file, mapClearsOf(player), [&](const ST_MapClear& clear) { addMapClear(player, clear); });
    describeRecords(file, chapterClearsOf(player),
        [&](const ST_ChapterClear& clear) { player.mapProgress().AddChapterClear(clear); });
    describeRecords(file, dailyQuestsOf(player),
        [&](const ST_DailyQuestStatus& quest) { player.dailyQuests().AddDailyQuestStatus(quest); });
    describeRecords(file, missionsOf(player),
        [&](const ST_MissionStatus& mission) { player.missions().AddMissionStatus(mission); });
    describeRecords(file, foodsOf(player),
        [&](const ST_RestaurantFoodStatusData& food) { player.restaurantFood().AddRestaurantFoodStatusData(food); });
    // Has its place between the lists: it runs only on reading, and before the rewarded levels are
    // put in by rewardArchiveLevel.
    if constexpr (File::kReads)
        player.HistoricalArchive_SetInitLevel();
    describeRecords(file, archiveOf(player),
        [&](const ST_HistoricalArchiveStatus& rewarded) { rewardArchiveLevel(player, rewarded); });
}

// What the data load leaves out: the screens ask for it.
template <class File>
void describeRuns(File& file, Player& player)
{
    // Fields of fixed size go through value, vectors through list, which puts their length in
    // front. Turning one into the other changes the format.
    PlayerTower& tower = player.tower;
    file.value(tower.receivedRewards);
    file.value(tower.rewards);
    file.value(tower.reinitCount);
    file.value(tower.reinitMark.count);
    file.value(tower.reinitMark.time);
    file.value(tower.fixedRewardInitCounts);
    file.value(tower.initInfos);
    file.list(tower.usedCharacters);
    file.value(tower.mercenary);
    file.value(tower.enemies);
    file.list(player.forest.gatherSlots);
    file.value(player.shops.data);
    file.value(player.attendance.special);
}

// One description serves both directions, so writing and reading can't drift apart. The file holds
// bare bytes without field names: a new field in the middle, or a record of another size, shifts
// all that follows. New fields therefore belong at the end, behind a has() with a higher version.
template <class File>
void describeSave(File& file, Save& save)
{
    Player& player = save.player;
    file.value(save.account);
    file.value(save.gameKey);
    file.value(save.isKorean);
    file.value(save.day);
    file.value(player.profile.uniqueNumber);
    describeBasics(file, player);
    describeManagers(file, player);
    file.list(player.purchases.firstPurchases);
    file.list(player.purchases.packageCounters);
    file.list(player.guild.usedMercenaries);
    file.list(save.finishedTutorials);
    file.value(save.foundShopEnds);
    file.value(save.lastMail);
    file.list(save.gifts);
    file.list(save.messages);
    file.entries(save.friends, [](File& part, Friend& state) { part.value(state); });
    file.list(save.applicants);
    file.list(save.askedFriends);
    file.value(save.usedCoupons);
    file.value(save.towerLevel);
    for (auto& records : save.arenaRecords)
        file.list(records);
    file.value(save.loot);
    file.list(save.forestAttacks);
    file.value(save.castle);
    file.value(save.castleDeck);
    describeRuns(file, player);
    file.entries(save.provingTimes, [](File& part, auto& times) { part.value(times); });
    // The writer's has() is true for any version. A reader needs setVersion before this runs: its
    // version starts at 0, and both blocks would be skipped. For a file of version 5 nothing is
    // read here, and the counts stay as the player has them.
    if (file.has(6)) {
        describeRecords(file, exchangesOf(player),
            [&](const ExchangeCount& each) { player.SetExchangeCount(each.offer, each.count); });
        describeRecords(file, limitedExchangesOf(player),
            [&](const ExchangeLimitCount& each) { player.SetExchangeLimitCount(each.offer, each.count); });
    }
    // Receipts differ in length, so each is stored with its size by text, not as a plain value.
    if (file.has(7))
        file.entries(save.receipts, [](File& part, std::string& receipt) { part.text(receipt); });
}

}
