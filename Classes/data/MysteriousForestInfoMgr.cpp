/*
 * Loads the six tables of the mysterious forest and rolls the reward of a won battle. Fees are
 * keyed by step, gathering yields by hour, and battle rows stay in file order for the weighted
 * draw. The loaders refuse rows that lack a required field, while battle rows with unusable values
 * are kept as blanks.
 */
#include "data/MysteriousForestInfoMgr.h"

#include "data/Lookup.h"
#include "data/Records.h"
#include "data/TableReader.h"

using table::Record;

namespace {

// A gathering table: for each hour a base amount and its 41 percentages.
template <class Info, class Percents>
bool loadGathering(const char* file, std::map<std::uint8_t, Info>& hours, const char* amountName,
    std::uint8_t Info::*amount, const char* percentStem, Percents Info::*percents)
{
    return table::forEachRecord(file, "Root", [&](const Record& r) {
        std::uint8_t hour = 0;
        Info info;
        // The number of percentages read must fill the whole array, so a row with 40 of the 41 is
        // refused.
        if (!r.require("ucHour", hour) || !r.require(amountName, info.*amount)
            || r.readFamily(percentStem, info.*percents, 0) != static_cast<int>((info.*percents).size()))
            return false;
        // The first row of an hour stays; emplace ignores a later one.
        hours.emplace(hour, info);
        return true;
    });
}

}

bool CMysteriousForestInfoMgr::load()
{
    using Crystals = ST_MysteriousForest_GatherCrystalInfo;
    using SummonStones = ST_MysteriousForest_GatherSummonStoneInfo;
    // The chain stops at the first table that fails, and the tables after it are not read.
    return loadSearchFees("Kelda/data/mysteriousforest_searchfee.xml")
        && loadRefillFees("Kelda/data/mysteriousforest_staminarefill.xml")
        && loadGathering("Kelda/data/mysteriousforest_gathercrystalinfo.xml", m_gatherCrystals, "ucCrystal",
            &Crystals::ucCrystal, "usCrystalPercent", &Crystals::usCrystalPercent)
        && loadBattleCrystals("Kelda/data/mysteriousforest_battlecrystalinfo.xml")
        && loadBattleStamina("Kelda/data/mysteriousforest_battlestaminainfo.xml")
        && loadGathering("Kelda/data/mysteriousforest_gathersummoninfo.xml", m_gatherSummonStones, "ucSummon",
            &SummonStones::ucSummon, "ucSummonPercent", &SummonStones::ucSummonPercent);
}

bool CMysteriousForestInfoMgr::loadSearchFees(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const Record& r) {
        std::uint8_t step = 0;
        std::uint16_t fee = 0;
        if (!r.require("ucStep", step) || step < 1 || !r.require("usSearchFee", fee))
            return false;
        // The file counts steps from 1, the table from 0: step 1 is stored under 0. That is why
        // step 0 is refused above; the subtraction would wrap it to 255.
        const auto index = static_cast<std::uint8_t>(step - 1);
        m_searchFees.emplace(index, fee);
        // The highest step and its fee are tracked together, in whatever order the rows come. The
        // size test lets the first row in: its index may be 0, which is not greater than the
        // initial maximum, and its fee would otherwise be missed.
        if (m_searchFees.size() == 1 || index > m_maxSearchStep) {
            m_maxSearchStep = index;
            m_maxSearchFee = fee;
        }
        return true;
    });
}

bool CMysteriousForestInfoMgr::loadRefillFees(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const Record& r) {
        std::uint8_t step = 0;
        std::uint16_t fee = 0;
        if (!r.require("ucStep", step) || step < 1 || !r.require("usCrystalFee", fee))
            return false;
        m_refillFees.emplace(static_cast<std::uint8_t>(step - 1), fee);
        // Keeps the step as the file counts it, so the maximum is a number of refills and not the
        // last key: with steps 1 to 5 the keys run from 0 to 4 and the maximum is 5.
        m_maxRefillStep = std::max(m_maxRefillStep, step);
        return true;
    });
}

// Rows that make no sense keep their place, so that they can never be drawn.
bool CMysteriousForestInfoMgr::loadBattleCrystals(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const Record& r) {
        ST_MysteriousForest_BattleCrystalInfo info;
        if (!r.require("ucCrystalCount", info.ucCrystalCount) || !r.require("ucSummonCount", info.ucSummonCount)
            || !r.require("ssProbability", info.ssProbability)
            || !r.require("ssCrystalProbability", info.ssCrystalProbability))
            return false;
        // Negative chances or an amount of 0 make a row unusable; its blank replacement has
        // probability 0.
        const bool makesSense = info.ssProbability >= 0 && info.ssCrystalProbability >= 0 && info.ucSummonCount != 0;
        m_battleCrystals.push_back(makesSense ? info : ST_MysteriousForest_BattleCrystalInfo{});
        return true;
    });
}

bool CMysteriousForestInfoMgr::loadBattleStamina(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const Record& r) {
        ST_MysteriousForest_BattleStaminaInfo info;
        if (!r.require("ucStaminaCount", info.ucStaminaCount) || !r.require("ucProbability", info.ucProbability))
            return false;
        // A row with no chance loses its stamina count as well but still takes up its position.
        m_battleStamina.push_back(info.ucProbability != 0 ? info : ST_MysteriousForest_BattleStaminaInfo{});
        return true;
    });
}

// Null when the table has no row for that hour; the same holds for the summon stones below.
const ST_MysteriousForest_GatherCrystalInfo* CMysteriousForestInfoMgr::GetGatherCrystalInfo(std::uint8_t hour) const
{
    return entryOf(m_gatherCrystals, hour);
}

const ST_MysteriousForest_GatherSummonStoneInfo* CMysteriousForestInfoMgr::GetGatherSummonStoneInfo(
    std::uint8_t hour) const
{
    return entryOf(m_gatherSummonStones, hour);
}

bool CMysteriousForestInfoMgr::GetBattlen_WinReward(std::uint8_t& pointType, std::int32_t& amount) const
{
    // Both results are reset first, so a draw that finds no row leaves no point type and amount 0.
    pointType = POINT_NONE;
    amount = 0;
    const auto* row = table::pickForestEntry(m_battleCrystals, &ST_MysteriousForest_BattleCrystalInfo::ssProbability);
    if (!row)
        return false;
    // The amount comes from ucSummonCount whichever type is won; the second roll decides only the
    // type.
    amount = row->ucSummonCount;
    // The roll runs from 1 to 1000, so a chance of 300 gives crystals for 1 to 300, about 30
    // percent; 0 never gives them and 1000 always does.
    pointType = row->ssCrystalProbability >= lrand48() % 1000 + 1 ? POINT_CRYSTAL : POINT_SUMMON_STONE;
    return amount != 0;
}
