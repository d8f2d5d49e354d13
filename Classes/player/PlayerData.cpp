/*
 * Converts the player's single values from and to the fixed binary record. eachField holds the
 * order once and runs with either a Reading, which assigns the fields, or a Writing, which emits
 * them, so the two directions can't drift apart. There are no tags or names in the record:
 * position and wire type alone tell what a value is, and both classes must advance by the same
 * number of bytes for each call.
 */
#include "player/PlayerData.h"

#include "player/Player.h"

namespace {

// Takes the fields one after the other.
class Reading {
public:
    // Keeps a reference to the record, which therefore has to outlive this object.
    explicit Reading(const PacketReader& record)
        : record_(record)
    {
    }

    template <class Wire, class Value>
    void field(Value& value)
    {
        value = static_cast<Value>(record_.at<Wire>(offset_));
        // Advances by the size on the wire, not by that of the member, which may be wider.
        offset_ += sizeof(Wire);
    }

    template <std::size_t N>
    void text(char (&value)[N])
    {
        // Cut to N - 1 characters to leave room for the terminator, while the offset still moves
        // by the full N. A field of 20 bytes yields at most 19 bytes of text.
        copyText(value, text::cut(record_.text(offset_, N), N - 1).c_str());
        offset_ += N;
    }

    void skip(std::size_t bytes) { offset_ += bytes; }

private:
    const PacketReader& record_;
    std::size_t offset_ = 0;
};

class Writing {
public:
    explicit Writing(PacketWriter& record)
        : record_(record)
    {
    }

    template <class Wire, class Value>
    void field(const Value& value)
    {
        record_.put(static_cast<Wire>(value));
    }

    template <std::size_t N>
    void text(const char (&value)[N])
    {
        record_.text(value, N);
    }

    // Writes zeros where Reading merely moves on, so the fields behind the gap keep their offsets.
    void skip(std::size_t bytes) { record_.zeros(bytes); }

private:
    PacketWriter& record_;
};

// The order of the record, for both directions.
template <class Record, class State>
void eachField(Record&& record, State& player)
{
    // The comma fold visits the values from left to right, so the order of the arguments is the
    // order in the record. Changing a wrapper, say from i16 to i32, shifts everything after it.
    const auto u8 = [&](auto&... values) { (record.template field<std::uint8_t>(values), ...); };
    const auto i16 = [&](auto&... values) { (record.template field<std::int16_t>(values), ...); };
    const auto i32 = [&](auto&... values) { (record.template field<std::int32_t>(values), ...); };
    const auto i64 = [&](auto&... values) { (record.template field<std::int64_t>(values), ...); };
    const auto deck = [&](auto& heroes) { record.template field<HeroIds>(heroes); };
    const auto unread = [&](std::size_t bytes) { record.skip(bytes); };

    auto& profile = player.profile;
    auto& purse = player.purse;
    auto& purchases = player.purchases;
    auto& attendance = player.attendance;
    auto& shops = player.shops;
    auto& gacha = player.gacha;
    auto& pvp = player.pvp;
    // The names refer to the two leagues themselves, so reading through them fills the player.
    auto& [pvp1, pvp2] = pvp.leagues;
    auto& forest = player.forest;
    auto& guild = player.guild;

    i32(profile.profileImage);
    u8(profile.frameIndex);
    record.text(profile.nickName);
    i64(purse.gameMoney);
    i32(purse.crystals, purse.stamina.stored, purse.stamina.start);
    deck(pvp1.defenseDeck);
    i32(purse.pvp1Stamina.stored);
    i16(purse.level);
    i64(purse.exp);
    i32(pvp1.currentRank, pvp1.bestRank);
    unread(8);
    deck(pvp1.attackDeck);
    i32(purse.pvpMedals, pvp1.staminaChargeCount);
    u8(pvp1.hasChampionTrophy);
    i32(purse.chargedCrystals);

    u8(purchases.earlierGameMoneyBatch, purchases.lastGameMoneyBatch);
    i16(purchases.gameMoneyChargeCount);
    u8(purchases.staminaChargeCount);
    i32(purchases.skillPointChargeCount);
    u8(attendance.day, attendance.todayFlag);
    i32(attendance.lastTime);
    u8(attendance.beginnerDays);
    i32(attendance.beginnerTime);
    u8(purse.skillPoint.stored);
    // Ticket ends are time_t in memory but take 32 bits here; field converts them both ways.
    i32(purse.skillPoint.start, purchases.dailyCrystal.end);
    u8(gacha.freeCount);
    i32(gacha.freeTime1, gacha.freeTime3, profile.nickNameChangeTime, purse.towerMedals);

    u8(purse.forestStamina.stored);
    i32(purse.forestStamina.start);
    u8(forest.staminaChargeCount);
    i32(forest.searchCount);
    u8(gacha.tutorialStep);
    i16(gacha.tutorialValue);
    u8(gacha.isTutorialDone1, gacha.isTutorialDone3);
    // The lengths of both shop arrays are part of the layout: one more shop moves all later
    // fields.
    for (auto& count : shops.refreshCounts)
        i16(count);
    for (auto& isOpened : shops.isSecretShopOpened)
        u8(isOpened);
    i32(player.maps.highestEpisodeMap);

    i64(guild.uniqueNumber);
    u8(guild.position);
    i32(purse.guildMedals, guild.expContribution);
    i64(guild.previousUniqueNumber);
    i32(guild.leaveTime);
    u8(guild.blessingsGiven);
    i32(guild.blessingsReceived);
    u8(purse.vipTrialLevel);
    i32(purse.vipTrialEnd, purse.collectionMedals);
    u8(player.foodStamina);
    i32(purse.summonStones);

    i16(pvp.underGroundStage);
    i32(pvp2.currentRank, pvp2.bestRank);
    unread(8);
    deck(pvp2.defenseDeck);
    deck(pvp2.attackDeck);
    u8(pvp2.hasChampionTrophy);

    i32(purchases.setOfferEnd);
    u8(purchases.setReceivedDays);
    i32(purchases.setReceiveTime);
    u8(purchases.setOfferState, purchases.isSetBought);
    i32(purchases.dailyStamina.end);
    u8(purchases.dailyStamina.isTakenToday);

    i32(pvp.battlePoint, purse.pvp3Points);
    deck(pvp.pvp3Deck);
    i32(purse.pvp2Stamina.stored, pvp2.staminaChargeCount, purse.pvp1Stamina.start, purse.pvp2Stamina.start);
    u8(purse.pvp3Stamina);
    i32(pvp.pvp3StaminaChargeCount, purse.guildWarPoints);
    u8(attendance.connectRequestRewards);
    unread(1);
    record.text(profile.introduce);
    i32(profile.socialValue);

    i32(purchases.dailyGold.end);
    u8(purchases.dailyGold.isTakenToday);
    i32(purchases.expBooster.end, purchases.premiumCrystal.end);
    u8(purchases.premiumCrystal.isTakenToday, attendance.connectRequestByte);
    i32(purchases.standardCrystal.end);
    u8(purchases.standardCrystal.isTakenToday, purchases.levelUpMission, purchases.isNewSetBought);
}

}

bool readPlayerData(const PacketReader& record, Player& player)
{
    // Tested before the first assignment, so a short record leaves the player untouched. A longer
    // one is accepted and its tail ignored. A change to the fields in eachField has to be matched
    // in kPlayerDataSize.
    if (record.size() < kPlayerDataSize)
        return false;
    eachField(Reading(record), player);
    return true;
}

void writePlayerData(const Player& player, PacketWriter& record)
{
    // The player is const here, so the same eachField hands constant references to Writing.
    eachField(Writing(record), player);
}
