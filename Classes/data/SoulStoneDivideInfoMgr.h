#pragma once

#include "data/ItemInfoMgr.h"

struct ST_SoulStoneDivideInfo {
    std::uint8_t ucDivideType = 0;
    std::uint8_t ucPremium = 0;
    std::int32_t siDivideCostGold = 0;
    std::int16_t ssDivideCostCrystal = 0;
    std::int16_t ssProbabilityRank[kItemRanks] = {}; // per thousand
};

// What dividing soul stones costs and which item ranks it yields.
class CSoulStoneDivideInfoMgr {
public:
    bool load(const char* file);
    const ST_SoulStoneDivideInfo* GetSoulStoneDivideInfo(std::uint8_t divideType, std::uint8_t premium) const;

private:
    ST_SoulStoneDivideInfo m_infos[2][2]; // by divide type and premium
};
