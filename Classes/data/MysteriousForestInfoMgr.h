#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

// What an hour of gathering yields: a base amount and its percentages.
struct ST_MysteriousForest_GatherCrystalInfo {
    std::uint8_t ucCrystal = 0;
    std::array<std::int16_t, 41> usCrystalPercent{};
};
static_assert(sizeof(ST_MysteriousForest_GatherCrystalInfo) == 84);

struct ST_MysteriousForest_GatherSummonStoneInfo {
    std::uint8_t ucSummon = 0;
    std::array<std::int16_t, 41> ucSummonPercent{};
};
static_assert(sizeof(ST_MysteriousForest_GatherSummonStoneInfo) == 84);

struct ST_MysteriousForest_BattleCrystalInfo {
    std::uint8_t ucCrystalCount = 0;
    std::uint8_t ucSummonCount = 0; // the amount won
    std::int16_t ssProbability = 0; // per mille
    std::int16_t ssCrystalProbability = 0; // per mille: crystals, else summon stones
};
static_assert(sizeof(ST_MysteriousForest_BattleCrystalInfo) == 6);

struct ST_MysteriousForest_BattleStaminaInfo {
    std::uint8_t ucStaminaCount = 0;
    std::uint8_t ucProbability = 0;
};
static_assert(sizeof(ST_MysteriousForest_BattleStaminaInfo) == 2);

// Fees and yields of the mysterious forest.
class CMysteriousForestInfoMgr {
public:
    bool load();

    // Steps count from 0 here: the first search, the first refill of the day.
    const std::map<std::uint8_t, std::uint16_t>& GetSearchFees() const { return m_searchFees; }
    std::uint8_t GetMaxSearchStep() const { return m_maxSearchStep; }
    std::uint16_t GetMaxSearchFee() const { return m_maxSearchFee; }
    const std::map<std::uint8_t, std::uint16_t>& GetStaminaRefillFees() const { return m_refillFees; }
    // The number of refills of a day.
    std::uint8_t GetMaxStaminaRefillStep() const { return m_maxRefillStep; }

    const ST_MysteriousForest_GatherCrystalInfo* GetGatherCrystalInfo(std::uint8_t hour) const;
    const ST_MysteriousForest_GatherSummonStoneInfo* GetGatherSummonStoneInfo(std::uint8_t hour) const;
    const std::vector<ST_MysteriousForest_BattleCrystalInfo>& GetBattleCrystalInfos() const { return m_battleCrystals; }
    const std::vector<ST_MysteriousForest_BattleStaminaInfo>& GetBattleStaminaInfos() const { return m_battleStamina; }

    // Rolls what a won battle gives.
    bool GetBattlen_WinReward(std::uint8_t& pointType, std::int32_t& amount) const;

private:
    bool loadSearchFees(const char* file);
    bool loadRefillFees(const char* file);
    bool loadBattleCrystals(const char* file);
    bool loadBattleStamina(const char* file);

    std::map<std::uint8_t, std::uint16_t> m_searchFees;
    std::uint8_t m_maxSearchStep = 0;
    std::uint16_t m_maxSearchFee = 0;
    std::map<std::uint8_t, std::uint16_t> m_refillFees;
    std::uint8_t m_maxRefillStep = 0;
    std::map<std::uint8_t, ST_MysteriousForest_GatherCrystalInfo> m_gatherCrystals;
    std::map<std::uint8_t, ST_MysteriousForest_GatherSummonStoneInfo> m_gatherSummonStones;
    std::vector<ST_MysteriousForest_BattleCrystalInfo> m_battleCrystals;
    std::vector<ST_MysteriousForest_BattleStaminaInfo> m_battleStamina;
};
