/*
 * Loads two price tables into lists, each with a map from daily step to list position, and looks
 * prices up by step. Both lookups fall back to a step derived from the list's size, so steps must
 * run from 1 without gaps or repeats.
 */
#include "data/ChargeInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

namespace {

template <class Info>
const Info* infoOf(const std::vector<Info>& list, const std::map<std::int16_t, std::size_t>& byStep, std::size_t step)
{
    const auto* index = entryOf(byStep, static_cast<std::int16_t>(step));
    return index ? &list[*index] : nullptr;
}

}

bool ChargeInfoMgr::load(const char* gamemoneyFile, const char* wingFile)
{
    const bool gamemoney = table::forEachRecord(gamemoneyFile, "root", [&](const table::Record& r) {
        ST_ChargeGamemoney info;
        r.read("ssDailyStep", info.ssDailyStep);
        r.read("ssCrystal", info.ssCrystal);
        r.read("slGameMoney", info.slGameMoney);
        r.readFamily("ssProbabilityx", info.ssProbabilityx, 2);
        for (std::int16_t& chance : info.ssProbabilityx)
            chance = std::max<std::int16_t>(chance, 0);
        // The position is taken before the push, so it is the index the new row is about to get.
        m_gamemoneyByStep[info.ssDailyStep] = m_gamemoney.size();
        m_gamemoney.push_back(info);
    });
    return gamemoney && table::forEachRecord(wingFile, "root", [&](const table::Record& r) {
        ST_ChargeWing info;
        r.read("ssDailyStep", info.ssDailyStep);
        r.read("ssCrystal", info.ssCrystal);
        r.read("ssWing", info.ssWing);
        m_wingByStep[info.ssDailyStep] = m_wings.size();
        m_wings.push_back(info);
    });
}

const ST_ChargeGamemoney* ChargeInfoMgr::GetChargeGamemoneyInfo(std::int16_t step) const
{
    if (step == 0)
        return nullptr;
    const auto* info = infoOf(m_gamemoney, m_gamemoneyByStep, static_cast<std::size_t>(step));
    // With rows 1 to 5, step 9 is not found, so the size, 5, is looked up as a step.
    return info ? info : infoOf(m_gamemoney, m_gamemoneyByStep, m_gamemoney.size());
}

const ST_ChargeWing* ChargeInfoMgr::GetChargeWingInfo(std::int16_t step) const
{
    if (step == 0)
        return nullptr;
    const auto* info = infoOf(m_wings, m_wingByStep, static_cast<std::size_t>(step));
    // The empty check keeps size() - 1 from wrapping around below zero.
    return info || m_wings.empty() ? info : infoOf(m_wings, m_wingByStep, m_wings.size() - 1);
}
