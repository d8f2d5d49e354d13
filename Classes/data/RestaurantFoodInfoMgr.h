/*
 * Holds the recipe record and the manager that owns all recipes by food number. Lookups hand out
 * pointers into the map, which the next load empties, so they must not be kept across it.
 */
#pragma once

#include <array>
#include <cstdint>
#include <map>

struct ST_RestaurantFoodInfo {
    std::int32_t siFoodUniqueNumber = 0;
    char cstrEngName[64] = {};
    char cstrEngScriptName[128] = {};
    std::int16_t ssMakeMinLevel = 0;
    std::uint8_t ucStaminaFromFood = 0;
    std::int32_t siFoodSellMoney = 0;
    // Converted from the file's minutes when loaded, as is getLimitSeconds.
    std::int32_t completeSeconds = 0;
    std::int32_t getLimitSeconds = 0;
    std::int32_t siRevivalCostCrystal = 0;
    std::array<std::int32_t, 6> siNeedItemUniqueNumber{};
    std::array<std::int16_t, 6> ssNeedItemCount{};
};

// The restaurant's recipes and its two constants.
class CRestaurantFoodInfoMgr {
public:
    bool load(const char* file);
    bool load_defineInfo(const char* file);

    const ST_RestaurantFoodInfo* GetRestaurantFoodInfo(std::int32_t id) const;
    // Unlike the lookup, this also shows entries with numbers below 1.
    const std::map<std::int32_t, ST_RestaurantFoodInfo>& GetRestaurantFoodInfoMap() const { return m_foods; }
    std::uint8_t GetTodayReceiveMaxStamina() const { return m_ucTodayReceiveMaxStamina; }
    std::uint8_t GetDefaultCookingMaxCount() const { return m_ucDefaultCookingMaxCount; }

private:
    std::map<std::int32_t, ST_RestaurantFoodInfo> m_foods;
    std::uint8_t m_ucTodayReceiveMaxStamina = 0;
    std::uint8_t m_ucDefaultCookingMaxCount = 0;
};
