/*
 * Declares the weapon records and the manager that holds them by hero and by level. Weapon levels
 * count from 1 and are stored at level - 1. Pointers returned by the lookups lead into the
 * manager's own tables and must not be kept across another load.
 */
#pragma once

#include "data/StatType.h"

#include <map>
#include <unordered_map>

// Sizes the upgrade table; the loaders refuse rows with a higher level.
constexpr int kWeaponLevels = 12;

struct ST_WeaponInfo {
    std::uint8_t ucWeaponLevel = 0;
    std::int32_t siOnwerCharacterUniqueNumber = 0;
    std::int32_t siWeaponBattlePower = 0;
    // Indexed by stat type, which must be below STAT_COUNT.
    std::int32_t stats[STAT_COUNT] = {};
};

struct ST_WeaponUpgradeInfo {
    std::uint8_t ucWeaponLevel = 0;
    // Limits for each stat type; 0 where the table gives none.
    std::int16_t optionMin[STAT_COUNT] = {};
    std::int16_t optionMax[STAT_COUNT] = {};
    std::int16_t ssOptionAddNeedCrystal = 0;
    std::int32_t siUpgradeNeedGameMoney = 0;
    std::int32_t siUpgradeNeedPowernitePoint = 0;
};

// Each hero's weapon by weapon level, what an upgrade costs, and what options a weapon can get.
class WeaponInfoMgr {
public:
    // Lets a derived manager be deleted through a pointer to this class.
    virtual ~WeaponInfoMgr() = default;

    bool load(const char* weaponFile, const char* upgradeFile, const char* optionPowerFile);

    const ST_WeaponInfo* GetWeaponInfo(std::int32_t heroId, std::uint8_t level) const;
    std::int32_t GetWeaponBasicStatValue(std::int32_t heroId, std::uint8_t level, std::uint8_t statType) const;

    // Stays 0 until upgrades are loaded, and is at most 12.
    std::uint8_t GetMaxWeaponLevel() const { return m_maxLevel; }
    const ST_WeaponUpgradeInfo* GetWeaponUpgradeInfo(std::uint8_t level) const;
    std::int32_t GetWeaponUpgradeNeedGameMoney(std::uint8_t level) const;
    std::int32_t GetWeaponUpgradeNeedPowernite(std::uint8_t level) const;
    std::int16_t GetWeaponOptionAddNeedCrystal(std::uint8_t level) const;
    std::int16_t GetWeaponOptionAddStatValueMin(std::uint8_t level, std::uint8_t statType) const;
    std::int16_t GetWeaponOptionAddStatValueMax(std::uint8_t level, std::uint8_t statType) const;
    float GetWeaponUpgradeStatBattlePower(std::uint8_t statType) const; // per point of an option

private:
    bool loadWeapons(const char* file);
    bool loadUpgrades(const char* file);
    bool loadOptionPower(const char* file);

    // The n-th record of a hero serves weapon level n.
    std::unordered_map<std::int32_t, std::vector<ST_WeaponInfo>> m_weapons;
    ST_WeaponUpgradeInfo m_upgrades[kWeaponLevels];
    // Bounds both upgrade and weapon lookups, so that an index never passes the end of m_upgrades.
    std::uint8_t m_maxLevel = 0;
    // The value 0 also means not set yet, which is how the loader recognises a repeated stat.
    float m_optionPower[STAT_COUNT] = {};
};
