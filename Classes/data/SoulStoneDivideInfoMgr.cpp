/*
 * Reads what dividing costs and the chance of each rank into a two by two table, then looks
 * entries up by divide type and premium. A refused record ends the load, but those stored before
 * it stay.
 */
#include "data/SoulStoneDivideInfoMgr.h"

#include <numeric>

bool CSoulStoneDivideInfoMgr::load(const char* file)
{
    if (!file || !*file)
        return false;
    return table::forEachRecord(file, "SOULSTONEDIVIDEINFO", [this](const table::Record& r) {
        ST_SoulStoneDivideInfo info;
        if (!r.require(FIELD(info, ucDivideType)) || !r.require(FIELD(info, ucPremium))
            || !r.require(FIELD(info, siDivideCostGold)) || !r.require(FIELD(info, ssDivideCostCrystal)))
            return false;
        // This family is numbered from 0, not from 1 as elsewhere.
        r.readFamily("ssProbabilityRank", info.ssProbabilityRank, 0);
        const auto& chances = info.ssProbabilityRank;
        // Chances of 700 and 300 pass; 700 and 299 refuse the table.
        if (info.siDivideCostGold < 0 || info.ssDivideCostCrystal < 0
            || std::any_of(std::begin(chances), std::end(chances), [](std::int16_t chance) { return chance < 0; })
            || std::accumulate(std::begin(chances), std::end(chances), 0) != 1000)
            return false;
        if (info.ucDivideType < 2 && info.ucPremium < 2)
            m_infos[info.ucDivideType][info.ucPremium] = info;
        return true;
    });
}

const ST_SoulStoneDivideInfo* CSoulStoneDivideInfoMgr::GetSoulStoneDivideInfo(
    std::uint8_t divideType, std::uint8_t premium) const
{
    // A pair that the table left out gives a zeroed record, not null.
    return divideType < 2 && premium < 2 ? &m_infos[divideType][premium] : nullptr;
}
