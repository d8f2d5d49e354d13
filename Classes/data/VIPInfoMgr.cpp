/*
 * Loads the VIP levels from an XML table, finds the level that a sum of charged crystals reaches,
 * and works out the bonus a rate adds to an amount. The level search relies on the highest level
 * number, which load tracks while it stores the rows.
 */
#include "data/VIPInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

#include <cmath>

int vipBonus(int amount, float rate)
{
    constexpr std::int64_t whole = 10000;
    // Rounding to whole ten-thousandths removes the float error: 0.09 becomes exactly 900. A rate
    // that rounds to 0 or less gives no bonus.
    const std::int64_t share = std::lround(rate * whole);
    // Adding whole - 1 before the division rounds up: 150 at 900 is 135000, plus 9999 makes
    // 144999, and the result is 14 instead of 13.5. The 64-bit share keeps large amounts from
    // overflowing in the product.
    return share > 0 ? static_cast<int>((amount * share + whole - 1) / whole) : 0;
}

bool CVIPInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "VIPINFO", [&](const table::Record& r) {
        ST_VIPInfo info;
        if (!r.require("ucVIPLevel", info.ucVIPLevel) || !r.require("cstrEngScriptName", info.cstrEngScriptName)
            || !r.require("slChargeCrystalCount", info.slChargeCrystalCount))
            return false;
        // The results of these reads are ignored, so a row lacking a privilege is still accepted.
        r.read("usDailyPassTicketCount", info.usDailyPassTicketCount);
        r.read("usDailySpecialPassTicketCount", info.usDailySpecialPassTicketCount);
        r.read("ucIsTenPassTicketUseAvailable", info.ucIsTenPassTicketUseAvailable);
        r.read("ucIncreaseMaxSkillPoint", info.ucIncreaseMaxSkillPoint);
        r.read("ucTowerIncreaseUseCount", info.ucTowerIncreaseUseCount);
        r.read("ucIsTowerDropProbabilityIncreaseFiftyPercent", info.ucIsTowerDropProbabilityIncreaseFiftyPercent);
        r.read("ucIsSecretShopAlwaysOpen", info.ucIsSecretShopAlwaysOpen);
        r.read("ucTradeFlyingBoatAlwaysOpen", info.ucTradeFlyingBoatAlwaysOpen);
        r.read("ucIsPeriodGachaUseAvailable", info.ucIsPeriodGachaUseAvailable);
        r.read("ucMysteryForestIncreaseCount", info.ucMysteryForestIncreaseCount);
        r.read("ucGuildMercenaryIncreaseCount", info.ucGuildMercenaryIncreaseCount);
        r.read("ucGuildBlessCount", info.ucGuildBlessCount);
        r.read("ucIsGuildCrystalBlessOpen", info.ucIsGuildCrystalBlessOpen);
        r.read("ucRestaurantFoodIncreaseCount", info.ucRestaurantFoodIncreaseCount);
        r.read("fCrystalBonusPercent", info.fCrystalBonusPercent);
        r.read("fStaminaChargeBonusPercent", info.fStaminaChargeBonusPercent);
        r.read("fGameMoneyChargeBonusPercent", info.fGameMoneyChargeBonusPercent);
        // A repeated level replaces the earlier row. Nothing is cleared, so loading a second file
        // merges it into the first.
        m_levels[info.ucVIPLevel] = info;
        m_maxLevel = std::max(m_maxLevel, info.ucVIPLevel);
        return true;
    });
}

const ST_VIPInfo* CVIPInfoMgr::GetVIPInfo(std::uint8_t level) const
{
    return entryOf(m_levels, level);
}

// Searches from the top for the first level whose threshold is met: with 100, 500 and 1000 for
// levels 1 to 3, 700 crystals give level 2. Numbers missing from the table are skipped, and 0
// means that no level is reached.
std::uint8_t CVIPInfoMgr::GetVIPLevel(std::int32_t chargedCrystals) const
{
    if (chargedCrystals <= 0)
        return 0;
    for (std::uint8_t level = m_maxLevel; level > 0; --level) {
        const ST_VIPInfo* info = GetVIPInfo(level);
        if (info && info->slChargeCrystalCount <= chargedCrystals)
            return level;
    }
    return 0;
}
