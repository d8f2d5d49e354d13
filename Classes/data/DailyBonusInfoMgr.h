#pragma once

#include "data/Records.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

// One day of the monthly attendance.
struct ST_DailyBonusInfo {
    std::uint8_t ucDay = 0; // 0 = the month has no such day
    std::uint8_t ucPointType = 0;
    std::int16_t ssPointValue = 0;
    std::int32_t slPointParam = 0;
    std::uint8_t ucVIPLevelConditionForDoublePointValue = 0;
};

struct ST_DailyBonusForBeginnerInfo {
    std::uint8_t ucPointType = 0;
    std::uint8_t ucResType = 0;
    std::int32_t siPointValue = 0;
    std::vector<std::int32_t> siPointParam; // at most 16
    std::uint8_t ucAutoReceive = 0;
    std::uint8_t ucMaxVIPLevelCondition = 0;
    ST_Point vipReward;
};

// A bonus for players who come back after some days.
struct ST_DailySpecialBonusInfo {
    std::int32_t siDailySpecialBonusUniqueNumber = 0;
    std::uint8_t ucCustomResourceID = 0;
    std::int16_t ssMinLevelCondtiion = 0;
    std::int16_t ssMaxLevelCondtiion = 0;
    std::int16_t ssReturnDaysCondition = 0;
    std::uint8_t ucPointType = 0;
    std::int32_t siPointValue = 0;
    std::vector<std::int32_t> siPointParam; // at most 16
};

struct ST_DailyCrystalForBeginnerInfo {
    std::uint8_t ucDay = 0;
    std::uint8_t rewardCount = 0;
    std::array<ST_Point, 5> rewards{};
};

// Attendance rewards: by month, for beginners, for players who return, and the beginners' daily crystals.
class CDailyBonusInfoMgr {
public:
    static constexpr int kMonths = 12;
    static constexpr int kDays = 31;

    bool load(const char* monthlyStem, const char* beginnerFile, const char* specialFile);
    bool crystal_beginner_load(const char* file);
    bool new_crystal_beginner_load(const char* file);

    // Month 0 to 11, day 0 to 30.
    const ST_DailyBonusInfo* GetDailyBonusInfo(std::uint8_t month, std::uint8_t day) const;
    const ST_DailyBonusForBeginnerInfo* GetDailyBonusForBeginnerInfo(std::uint8_t day) const;
    const ST_DailySpecialBonusInfo* GetDailySpecialBonusInfo(std::int32_t number, std::uint8_t n) const;
    // The special bonus for a player of this level who was away for so many seconds; 0 when none.
    std::int32_t GetDailySpecialBonusUniqueNumber(std::int16_t level, std::int64_t seconds) const;
    const ST_DailyCrystalForBeginnerInfo* GetDailyCrystalForBeginnerInfo(std::uint8_t day) const;
    const ST_DailyCrystalForBeginnerInfo* GetNewDailyCrystalForBeginnerInfo(std::uint8_t day) const;

private:
    using CrystalDays = std::map<std::uint8_t, ST_DailyCrystalForBeginnerInfo>;

    bool loadMonth(int month, const char* stem);
    bool loadBeginner(const char* file);
    bool loadSpecial(const char* file);
    static bool loadCrystals(const char* file, CrystalDays& days);

    std::array<std::array<ST_DailyBonusInfo, kDays>, kMonths> m_months{};
    std::map<std::uint8_t, ST_DailyBonusForBeginnerInfo> m_beginner;
    std::map<std::int32_t, std::vector<ST_DailySpecialBonusInfo>> m_special;
    CrystalDays m_crystals;
    CrystalDays m_newCrystals;
};
