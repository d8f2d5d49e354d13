// The record that opens the data load, field after field: the client reads it and the state file keeps it.
#pragma once

#include "player/Player.h"

namespace server {

// The order of the calls is the format itself: nothing names a field, so moving, adding or
// widening one shifts what follows for whoever reads the record. The type given to as is the width
// in the record, which may be narrower than the member. Fields are handed over by reference, so
// the same list can serve a File that stores and one that fetches.
template <class File>
void describeBasics(File& file, Player& player)
{
    using u8 = std::uint8_t;
    using i16 = std::int16_t;
    using i32 = std::int32_t;
    using i64 = std::int64_t;

    // These names bind by position, not by name. They must follow the members of PlayerState in
    // number and order; swapping two members of like type there would compile and exchange their
    // values here.
    auto& [profile, purse, purchases, attendance, shops, gacha, pvp, battle, maps, tower, guild, forest, foodStamina,
        selections, alarms] = static_cast<PlayerState&>(player);
    // Needs exactly two leagues to compile.
    auto& [league1, league2] = pvp.leagues;
    // Stands in for places of the record that no member backs. It starts as 0, and whatever a File
    // puts into it is dropped at the end.
    i64 unread = 0;

    // Eight bytes: the count and the start time, four each.
    const auto clock = [&](RegenClock& stamina) {
        file.template as<i32>(stamina.stored);
        file.template as<i32>(stamina.start);
    };
    // Five bytes: the count shrinks to one, so it has to stay within 0 to 255 to survive.
    const auto shortClock = [&](RegenClock& stamina) {
        file.template as<u8>(stamina.stored);
        file.template as<i32>(stamina.start);
    };
    // The last value has no member behind it but keeps the fields after it in place.
    const auto ranks = [&](PvpLeague& league) {
        file.template as<i32>(league.currentRank);
        file.template as<i32>(league.bestRank);
        file.value(unread);
    };
    const auto ticket = [&](TicketState& state) {
        file.template as<i32>(state.end);
        file.template as<u8>(state.isTakenToday);
    };

    file.template as<i32>(profile.profileImage);
    file.template as<u8>(profile.frameIndex);
    file.value(profile.nickName);
    file.template as<i64>(purse.gameMoney);
    file.template as<i32>(purse.crystals);
    clock(purse.stamina);
    file.value(league1.defenseDeck);
    // Only the count goes here. The start times of both arena clocks follow together much further
    // down, which is why the clock helper can't be used for them.
    file.template as<i32>(purse.pvp1Stamina.stored);
    file.template as<i16>(purse.level);
    file.template as<i64>(purse.exp);
    ranks(league1);
    file.value(league1.attackDeck);
    file.template as<i32>(purse.pvpMedals);
    file.template as<i32>(league1.staminaChargeCount);
    file.template as<u8>(league1.hasChampionTrophy);
    file.template as<i32>(purse.chargedCrystals);
    file.template as<u8>(purchases.earlierGameMoneyBatch);
    file.template as<u8>(purchases.lastGameMoneyBatch);
    file.template as<i16>(purchases.gameMoneyChargeCount);
    file.template as<u8>(purchases.staminaChargeCount);
    file.template as<i32>(purchases.skillPointChargeCount);
    file.template as<u8>(attendance.day);
    file.template as<u8>(attendance.todayFlag);
    file.template as<i32>(attendance.lastTime);
    file.template as<u8>(attendance.beginnerDays);
    file.template as<i32>(attendance.beginnerTime);
    shortClock(purse.skillPoint);
    // Just the end time, without the flag for today that the ticket helper adds.
    file.template as<i32>(purchases.dailyCrystal.end);
    file.template as<u8>(gacha.freeCount);
    file.template as<i32>(gacha.freeTime1);
    file.template as<i32>(gacha.freeTime3);
    file.template as<i32>(profile.nickNameChangeTime);
    file.template as<i32>(purse.towerMedals);
    shortClock(purse.forestStamina);
    file.template as<u8>(forest.staminaChargeCount);
    file.template as<i32>(forest.searchCount);
    file.template as<u8>(gacha.tutorialStep);
    file.template as<i16>(gacha.tutorialValue);
    file.template as<u8>(gacha.isTutorialDone1);
    file.template as<u8>(gacha.isTutorialDone3);
    // The number of elements is part of the format too: one more counter would push all later
    // fields back by two bytes.
    for (int& count : shops.refreshCounts)
        file.template as<i16>(count);
    for (bool& isOpened : shops.isSecretShopOpened)
        file.template as<u8>(isOpened);
    file.template as<i32>(maps.highestEpisodeMap);
    file.template as<i64>(guild.uniqueNumber);
    file.template as<u8>(guild.position);
    file.template as<i32>(purse.guildMedals);
    file.template as<i32>(guild.expContribution);
    file.template as<i64>(guild.previousUniqueNumber);
    file.template as<i32>(guild.leaveTime);
    file.template as<u8>(guild.blessingsGiven);
    file.template as<i32>(guild.blessingsReceived);
    file.template as<u8>(purse.vipTrialLevel);
    file.template as<i32>(purse.vipTrialEnd);
    file.template as<i32>(purse.collectionMedals);
    file.template as<u8>(foodStamina);
    file.template as<i32>(purse.summonStones);
    file.template as<i16>(pvp.underGroundStage);
    // The second league isn't laid out like the first: both its decks follow the ranks, while the
    // first has its defense deck ahead of them. Its charge count comes later still.
    ranks(league2);
    file.value(league2.defenseDeck);
    file.value(league2.attackDeck);
    file.template as<u8>(league2.hasChampionTrophy);
    file.template as<i32>(purchases.setOfferEnd);
    file.template as<u8>(purchases.setReceivedDays);
    file.template as<i32>(purchases.setReceiveTime);
    file.template as<u8>(purchases.setOfferState);
    file.template as<u8>(purchases.isSetBought);
    ticket(purchases.dailyStamina);
    file.template as<i32>(pvp.battlePoint);
    file.template as<i32>(purse.pvp3Points);
    file.value(pvp.pvp3Deck);
    file.template as<i32>(purse.pvp2Stamina.stored);
    file.template as<i32>(league2.staminaChargeCount);
    // The start times that belong to the two counts stored above, first league before second.
    file.template as<i32>(purse.pvp1Stamina.start);
    file.template as<i32>(purse.pvp2Stamina.start);
    // A plain number rather than a clock, so no start time goes with it.
    file.template as<u8>(purse.pvp3Stamina);
    file.template as<i32>(pvp.pvp3StaminaChargeCount);
    file.template as<i32>(purse.guildWarPoints);
    file.template as<u8>(attendance.connectRequestRewards);
    // Here the placeholder takes a single byte, not the width it has in the ranks.
    file.template as<u8>(unread);
    file.value(profile.introduce);
    file.template as<i32>(profile.socialValue);
    ticket(purchases.dailyGold);
    file.template as<i32>(purchases.expBooster.end);
    ticket(purchases.premiumCrystal);
    file.template as<u8>(attendance.connectRequestByte);
    ticket(purchases.standardCrystal);
    file.template as<u8>(purchases.levelUpMission);
    file.template as<u8>(purchases.isNewSetBought);
}

}
