/*
 * Declares the tower's reward and price records and the manager that owns them. Tables with a row
 * for each step are fixed arrays, where a missing row reads as zeros; weighted rewards and prices
 * sit in maps and vectors, where it is simply absent. The Add methods and load write, the const
 * queries read, and some of these hand out pointers into the tables, which stay valid no longer
 * than the manager itself.
 */
#pragma once

#include "data/Records.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

// One weighted reward.
struct ST_TrialsTowerRewardItemInfo {
    std::uint8_t type = 0;
    std::int16_t lowest = 0;
    std::int16_t highest = 0; // never drawn itself, unless it equals the lowest
    std::int32_t param = 0;
    std::int16_t probability = 0; // per ten thousand

    // Goes back to type 0, a state that Set can't produce.
    void Init() { *this = {}; }
    // Keeps the record as it is when a value makes no sense.
    void Set(std::uint8_t newType, std::int16_t newLowest, std::int16_t newHighest, std::int32_t newParam,
        std::int16_t newProbability);
};
// The size includes padding: the members end at byte 14, and the 4-byte alignment of param rounds
// that up to 16. Reordering the members can change it.
static_assert(sizeof(ST_TrialsTowerRewardItemInfo) == 16);

// Serves both price tables. The price for a new deck is used as it stands, without the increase.
struct ST_TrialsTower_DeckInit_PriceInfo {
    std::int16_t price = 0;
    std::int16_t increase = 0;
};

// How the bot that stands in for a missing opponent is set up.
struct ST_TrialsTower_AISelectInfo {
    // Counted from 1, unlike the index used to fetch the record; 0 marks a step without data.
    std::uint8_t ucStep = 0;
    // load stores only 0 or 1 here, as a higher value blanks the whole record.
    std::uint8_t ucPlayerPriority = 0;
    std::uint8_t ucDeathHeroCount_intermediate = 0;
    std::uint8_t skillLevelPlusStep_intermediate = 0;
    std::uint8_t ucDeathHeroCount_advanced = 0;
    std::uint8_t skillLevelPlusStep_advanced = 0;
};
// Six single bytes need no padding, so any wider member breaks this check.
static_assert(sizeof(ST_TrialsTower_AISelectInfo) == 6);

// Rewards and prices of the trials tower: 15 steps in difficulties 1 to 3. Queries count the steps from 0.
class CTrialsTowerInfoMgr {
public:
    // Sizes the step arrays and bounds the counts of the price tables, which run from 0 to 14.
    static constexpr int kSteps = 15;
    static constexpr int kDifficulties = 3;

    struct BattlePowerBand {
        std::int16_t minPercent = 0;
        std::int16_t maxPercent = 0;
    };

    // Has to succeed before the queries give meaningful answers.
    bool load();

    std::int16_t GetTrialsTowerRewardPlayerExp(int stepIndex) const;
    std::int16_t GetTrialsTowerDeckInitPriceInfo(int count) const;
    std::int16_t GetTrialsTowerRewardRepeatPriceInfo(int count, int repeats) const;
    std::int16_t GetTrialsTowerFixedRewardInitPrice(int n) const;
    void GetTrialsTowerAISelectInfo(int stepIndex, ST_TrialsTower_AISelectInfo* out) const;
    // The team battle power that opponents of a step may have, in percent of the player's.
    const BattlePowerBand* GetTeamBattlePowerBand(int stepIndex) const;

    // False means that nothing was drawn. Difficulty must be 2 or 3.
    bool GetTrialsTowerFixedRewardInfo(int difficulty, ST_Point* out) const;
    // Can return true without an item, with outPoint merely reset, so check outPoint before
    // handing it out.
    bool GetTrialsTowerRewardInfo(int stepIndex, int difficulty, std::int16_t base, bool itemBonus,
        std::uint8_t pointsCountA, std::int32_t& outMoney, ST_Point* outPoint, std::uint16_t& outTowerPoints,
        std::uint8_t pointsCountB, bool extraBonus) const;
    bool GetTrialsTowerRepeatRewardInfo(int stepIndex, int difficulty, std::int16_t base, bool itemBonus,
        std::int32_t& outMoney, ST_Point* outPoint, std::uint16_t& outTowerPoints, std::uint8_t pointsCountA,
        std::uint8_t pointsCountB) const;

    // Here and in AddTrialsTowerAISelectInfo the step counts from 1, while the queries take an
    // index from 0: step 1 is read back with stepIndex 0.
    void AddTrialsTowerRewardItemInfo(int step, int difficulty, const ST_TrialsTowerRewardItemInfo& item);
    void AddTrialsTowerFixedRewardInfo(int difficulty, const ST_TrialsTowerRewardItemInfo& item);
    void AddTrialsTowerFixedRewardInitPrice(int count, std::int16_t price);
    void AddTrialsTowerAISelectInfo(int step, const ST_TrialsTower_AISelectInfo& info);

private:
    using RewardItems = std::vector<ST_TrialsTowerRewardItemInfo>;

    struct StepReward {
        // Factors applied to the base amount the caller passes in, not sums of money.
        std::uint16_t minMultiply = 0;
        std::uint16_t maxMultiply = 0;
        std::uint16_t towerPoints = 0;
        std::int16_t playerExp = 0;
    };
    struct Roll {
        bool valid = false;
        // Points into m_rewardItems, so it must not outlive a change to that table.
        const ST_TrialsTowerRewardItemInfo* item = nullptr;
        std::int32_t amount = 0;
    };

    bool loadStepRewards(const char* file, int difficulty);
    bool loadRewardItems(const char* file, int difficulty);
    bool loadFixedRewards(const char* file, int difficulty);
    bool loadBattlePowerBands();
    bool loadPrices();
    bool loadAISelect();
    bool loadFixedRewardPrices();
    Roll rollStep(int stepIndex, int difficulty, std::int16_t base, bool withTowerPoints, std::int32_t& outMoney,
        ST_Point* outPoint, std::uint16_t& outTowerPoints) const;

    // Indexed by difficulty - 1, then step - 1. A step that was not loaded is still found here,
    // with multipliers of 0 that yield no money.
    std::array<std::array<StepReward, kSteps>, kDifficulties> m_stepRewards{};
    // Keyed by the step index from 0. A step without a list makes rollStep report failure.
    std::array<std::map<std::uint8_t, RewardItems>, kDifficulties> m_rewardItems;
    std::array<BattlePowerBand, kSteps> m_battlePowerBands{};
    std::map<std::uint8_t, ST_TrialsTower_DeckInit_PriceInfo> m_deckInitPrices;
    std::map<std::uint8_t, ST_TrialsTower_DeckInit_PriceInfo> m_rewardRepeatPrices;
    std::array<RewardItems, 2> m_fixedRewards; // difficulties 2 and 3
    // Entry n - 1 is the price of the n-th renewal.
    std::vector<std::int16_t> m_fixedRewardInitPrices;
    std::array<ST_TrialsTower_AISelectInfo, kSteps> m_aiSelect{};
};
