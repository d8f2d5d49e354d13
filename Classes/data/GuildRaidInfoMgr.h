/*
 * Declares the records of the guild raid tables and the manager that keeps them in lists. The load
 * calls fill the lists, the index getters walk them together with the size getters, and the reward
 * methods combine spots with early bonuses. Pointers that the getters return refer to entries of
 * these lists, so a later load of the same list can invalidate them.
 */
#pragma once

#include <array>
#include <cstdint>
#include <ctime>
#include <vector>

struct ST_GuildRaidSpotInfo {
    char fileName[65] = {};
    char recommendHeroes[455] = {}; // hero ids joined by ':'
    std::array<std::int32_t, 5> mostDamageReward{}; // of the five highest damage ranks
    std::uint8_t spotID = 0;
    std::int32_t enterPlayerMinLevel = 0;
    std::int32_t openGuildPoint = 0;
    std::int32_t initGuildpoint = 0; // price of opening the spot again
    std::int32_t clearBasicReward = 0;
    // Paid in place of clearBasicReward, not on top of it, when the clear comes after the deadline
    // in GetClearReward.
    std::int32_t after7DaysReward = 0;
    std::int32_t lastAttackReward = 0;
    std::int16_t rewardPVEExp = 0;
};

struct ST_GuildRaidEarlyBonusInfo {
    std::uint8_t ucEarlyMinClearTime = 0; // hours
    // Derived on loading as ucEarlyMinClearTime times 3600, so the two must change together.
    std::int32_t earlyMinClearSeconds = 0;
    std::int32_t siEarlyBouns = 0;
};

struct ST_GuildRaidBuffInfo {
    std::uint8_t ucBuffType = 0;
    char cstrEngName[256] = {};
    char cstrEngScriptName[256] = {};
};

struct ST_GuildRaidBuffPriceInfo {
    std::int32_t siBuffDuration = 0; // seconds
    // Zero together with a zero duration marks a row that is not sold but keeps its place in the
    // list.
    std::int16_t ssNeedCrystal = 0;
};

// The spots of the guild raid, their rewards and buffs.
class CGuildRaidInfoMgr {
public:
    bool loadGuildRaidMapInfo(const char* file);
    bool loadEarlyClearBonusInfo(const char* file);
    bool loadGuildRaidBuffInfo(const char* buffFile, const char* priceFile);

    const ST_GuildRaidSpotInfo* GetGuildRaidSpotInfo(int index) const;
    int GetGuildRaidSpotInfoSize() const { return static_cast<int>(m_spots.size()); }
    // Searches by the id in the record, which need not equal the index; null when no spot has it.
    const ST_GuildRaidSpotInfo* GetGuildRaidSpotInfoBySpotID(std::uint8_t spotId) const;
    const ST_GuildRaidBuffInfo* GetGuildRaidBuffInfo(int index) const;
    int GetGuildRaidBuffInfoSize() const { return static_cast<int>(m_buffs.size()); }
    const ST_GuildRaidBuffPriceInfo* GetGuildRaidBuffPriceInfo(int index) const;
    int GetGuildRaidBuffPriceInfoSize() const { return static_cast<int>(m_buffPrices.size()); }
    // 0 for a duration that is not sold.
    std::int16_t GetGuildRaidBuffNeedCrystal_ByDuration(std::int32_t seconds) const;

    std::int32_t GetEarlyClearBonusReward(std::int32_t secondsLeft) const;
    std::int32_t GetClearReward(std::int32_t openTime, std::int32_t clearTime, std::uint8_t spotId) const;

private:
    // Must stay in ascending order of earlyMinClearSeconds, because the bonus lookup stops at the
    // first threshold it misses.
    std::vector<ST_GuildRaidEarlyBonusInfo> m_earlyBonuses;
    std::vector<ST_GuildRaidSpotInfo> m_spots;
    std::vector<ST_GuildRaidBuffInfo> m_buffs;
    std::vector<ST_GuildRaidBuffPriceInfo> m_buffPrices;
};
