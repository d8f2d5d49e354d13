/*
 * Loads three tables, for the weapons of each hero, the upgrades by level and the battle power of
 * options, and answers lookups in them. The upgrade table also sets m_maxLevel, which limits the
 * weapon lookups too, so no weapon is found until upgrades are loaded. The value getters build on
 * GetWeaponInfo and GetWeaponUpgradeInfo and turn a failed lookup into 0. Each loader resets its
 * own table first, so load can be repeated, but pointers handed out earlier must then be fetched
 * again.
 */
#include "data/WeaponInfoMgr.h"

#include "data/Lookup.h"

// A loader that fails keeps the later ones from running, and their tables then hold what they held
// before.
bool WeaponInfoMgr::load(const char* weaponFile, const char* upgradeFile, const char* optionPowerFile)
{
    return loadWeapons(weaponFile) && loadUpgrades(upgradeFile) && loadOptionPower(optionPowerFile);
}

bool WeaponInfoMgr::loadWeapons(const char* file)
{
    m_weapons.clear();
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        ST_WeaponInfo weapon;
        if (!r.require(FIELD(weapon, ucWeaponLevel)) || weapon.ucWeaponLevel > kWeaponLevels)
            return false;
        r.read(FIELD(weapon, siOnwerCharacterUniqueNumber));
        r.read(FIELD(weapon, siWeaponBattlePower));
        readStats(r, weapon.stats);
        // Rows are kept in file order, and GetWeaponInfo picks them by position without comparing
        // ucWeaponLevel. Each hero's rows must therefore run from level 1 upwards without gaps.
        m_weapons[weapon.siOnwerCharacterUniqueNumber].push_back(weapon);
        return true;
    });
}

bool WeaponInfoMgr::loadUpgrades(const char* file)
{
    m_maxLevel = 0;
    std::fill(std::begin(m_upgrades), std::end(m_upgrades), ST_WeaponUpgradeInfo{});
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::uint8_t level = 0;
        r.read("ucWeaponLevel", level);
        if (level > kWeaponLevels)
            return false;
        // A level of 0, also the value left when the attribute is not read, skips the row without
        // failing the load.
        if (level == 0)
            return true;
        ST_WeaponUpgradeInfo& upgrade = m_upgrades[level - 1];
        upgrade.ucWeaponLevel = level;
        for (int stat = 0; stat < STAT_COUNT; ++stat) {
            const std::string attribute = kStatAttribute[stat];
            std::int32_t least = 0;
            std::int32_t most = 0;
            // Without a minimum the maximum is not even looked at, and both keep their earlier
            // values.
            if (!r.read((attribute + "Min").c_str(), least))
                continue;
            r.read((attribute + "Max").c_str(), most);
            // A negative limit is ignored and leaves the stored one. The values are read in 32
            // bits and then cut to 16.
            if (least >= 0)
                upgrade.optionMin[stat] = static_cast<std::int16_t>(least);
            if (most >= 0)
                upgrade.optionMax[stat] = static_cast<std::int16_t>(most);
        }
        r.read(FIELD(upgrade, ssOptionAddNeedCrystal));
        r.read(FIELD(upgrade, siUpgradeNeedGameMoney));
        r.read(FIELD(upgrade, siUpgradeNeedPowernitePoint));
        // Rows should thus come in ascending order: if level 5 came last after 12, levels 6 to 12
        // would be out of reach.
        m_maxLevel = level; // the last record, not the highest
        return true;
    });
}

bool WeaponInfoMgr::loadOptionPower(const char* file)
{
    std::fill(std::begin(m_optionPower), std::end(m_optionPower), 0.0f);
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::uint8_t stat = 0;
        r.read("ucStatType", stat);
        // The range test must stand first, as it guards the index. A stat that already has a
        // positive power makes the load fail, so duplicates don't overwrite.
        if (stat >= STAT_COUNT || m_optionPower[stat] > 0)
            return false;
        r.read("rlStatBattlePower", m_optionPower[stat]);
        return true;
    });
}

// Returns null for an unknown hero or level. Rows stored under hero number 0 can't be fetched.
const ST_WeaponInfo* WeaponInfoMgr::GetWeaponInfo(std::int32_t heroId, std::uint8_t level) const
{
    if (heroId <= 0 || level == 0 || level > m_maxLevel)
        return nullptr;
    const auto* levels = entryOf(m_weapons, heroId);
    // A hero may have fewer rows than m_maxLevel, so the position is looked up through entryAt
    // instead of being indexed directly.
    return levels ? entryAt(*levels, level - 1) : nullptr;
}

std::int32_t WeaponInfoMgr::GetWeaponBasicStatValue(
    std::int32_t heroId, std::uint8_t level, std::uint8_t statType) const
{
    // The stat type is tested before the lookup because it indexes the array below.
    const ST_WeaponInfo* weapon = statType < STAT_COUNT ? GetWeaponInfo(heroId, level) : nullptr;
    return weapon ? weapon->stats[statType] : 0;
}

const ST_WeaponUpgradeInfo* WeaponInfoMgr::GetWeaponUpgradeInfo(std::uint8_t level) const
{
    // A level that the file left out below the maximum yields a zeroed record, not null.
    return level >= 1 && level <= m_maxLevel ? &m_upgrades[level - 1] : nullptr;
}

std::int32_t WeaponInfoMgr::GetWeaponUpgradeNeedGameMoney(std::uint8_t level) const
{
    const ST_WeaponUpgradeInfo* upgrade = GetWeaponUpgradeInfo(level);
    // Cost 0 can also mean an unknown level, so check the level before charging.
    return upgrade ? upgrade->siUpgradeNeedGameMoney : 0;
}

std::int32_t WeaponInfoMgr::GetWeaponUpgradeNeedPowernite(std::uint8_t level) const
{
    const ST_WeaponUpgradeInfo* upgrade = GetWeaponUpgradeInfo(level);
    return upgrade ? upgrade->siUpgradeNeedPowernitePoint : 0;
}

std::int16_t WeaponInfoMgr::GetWeaponOptionAddNeedCrystal(std::uint8_t level) const
{
    const ST_WeaponUpgradeInfo* upgrade = GetWeaponUpgradeInfo(level);
    return upgrade ? upgrade->ssOptionAddNeedCrystal : 0;
}

std::int16_t WeaponInfoMgr::GetWeaponOptionAddStatValueMin(std::uint8_t level, std::uint8_t statType) const
{
    const ST_WeaponUpgradeInfo* upgrade = statType < STAT_COUNT ? GetWeaponUpgradeInfo(level) : nullptr;
    return upgrade ? upgrade->optionMin[statType] : 0;
}

std::int16_t WeaponInfoMgr::GetWeaponOptionAddStatValueMax(std::uint8_t level, std::uint8_t statType) const
{
    const ST_WeaponUpgradeInfo* upgrade = statType < STAT_COUNT ? GetWeaponUpgradeInfo(level) : nullptr;
    return upgrade ? upgrade->optionMax[statType] : 0;
}

// Depends on the stat type alone, not on the weapon level.
float WeaponInfoMgr::GetWeaponUpgradeStatBattlePower(std::uint8_t statType) const
{
    return statType < STAT_COUNT ? m_optionPower[statType] : 0;
}
