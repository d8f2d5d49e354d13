/*
 * Loads the restaurant's recipes into a map keyed by food number and reads two daily constants
 * from a second file. Times are given in minutes and kept in seconds. The two loaders do not
 * depend on each other, and a lookup before load finds nothing.
 */
#include "data/RestaurantFoodInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

namespace {

// Multiplies in 64 bits, so the product itself cannot overflow before it is narrowed: 90 minutes
// give 5400.
std::int32_t toSeconds(std::int32_t minutes)
{
    return static_cast<std::int32_t>(std::int64_t{minutes} * 60);
}

}

bool CRestaurantFoodInfoMgr::load(const char* file)
{
    m_foods.clear();
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_RestaurantFoodInfo info;
        std::int32_t completeMinutes = 0;
        std::int32_t getLimitMinutes = 0;
        if (!r.require("siFoodUniqueNumber", info.siFoodUniqueNumber)
            || !r.require("ssMakeMinLevel", info.ssMakeMinLevel)
            || !r.require("ucStaminaFromFood", info.ucStaminaFromFood)
            || !r.require("siFoodSellMoney", info.siFoodSellMoney)
            || !r.require("siFoodCompleteMinute", completeMinutes)
            || !r.require("siFoodGetLimitMinute", getLimitMinutes)
            || !r.require("siRevivalCostCrystal", info.siRevivalCostCrystal))
            return false;
        info.completeSeconds = toSeconds(completeMinutes);
        info.getLimitSeconds = toSeconds(getLimitMinutes);
        r.read("cstrEngName", info.cstrEngName);
        r.read("cstrEngScriptName", info.cstrEngScriptName);
        r.readFamily("siNeedItemUniqueNumber", info.siNeedItemUniqueNumber);
        r.readFamily("ssNeedItemCount", info.ssNeedItemCount);

        const bool complete = info.siFoodUniqueNumber > 0 && *info.cstrEngName && *info.cstrEngScriptName;
        // An incomplete recipe still takes its key, but with a blank record whose number is 0, so
        // a lookup of it is not null. A repeated number replaces the earlier recipe.
        m_foods[info.siFoodUniqueNumber] = complete ? info : ST_RestaurantFoodInfo{};
        return true;
    });
}

bool CRestaurantFoodInfoMgr::load_defineInfo(const char* file)
{
    pugi::xml_document document;
    if (!getDataFileDocument(document, file))
        return false;
    const table::Record define(document.child("root").first_child());
    // The second constant is read only if the first one was found.
    return define.require("ucTodayReceiveMaxStamina", m_ucTodayReceiveMaxStamina)
        && define.require("ucDefaultCookingMaxCount", m_ucDefaultCookingMaxCount);
}

const ST_RestaurantFoodInfo* CRestaurantFoodInfoMgr::GetRestaurantFoodInfo(std::int32_t id) const
{
    return id >= 1 ? entryOf(m_foods, id) : nullptr;
}
