/*
 * Loads the reward bands and stamina fees of three leagues and answers lookups by rank or battle
 * point. The first two leagues share one season file, whose rows are split by their league column
 * into two lists of the same type. Lookups return pointers into these lists, null when no band
 * fits. The reward for climbing isn't stored: it is summed from the bands between the old and the
 * new rank on each call.
 */
#include "data/PVPInfoMgr.h"

#include "data/PointReader.h"

using table::Record;

namespace {

constexpr const char* kFeeElement = "pvpstamina";

// Packed fields can't be read in place.
bool requireRange(const Record& r, const char* lowName, const char* highName, std::int32_t& low, std::int32_t& high)
{
    return r.require(lowName, low) && r.require(highName, high);
}

bool requireRewards(const Record& r, ST_Point (&rewards)[5])
{
    return table::requirePoints(r, "ucpvpRewardType", "slpvpRewardValue", "ucpvpRewardParam", rewards);
}

// Both ends of a band belong to it, and the first match in file order wins if bands overlap. Ranks
// start at 1, so 0 or less finds nothing.
template <class Info>
const Info* bandOfRank(const std::vector<Info>& bands, std::int32_t rank)
{
    if (rank < 1)
        return nullptr;
    for (const Info& band : bands)
        if (band.minRank <= rank && rank <= band.maxRank)
            return &band;
    return nullptr;
}

// What the ranks passed on the way up are worth, band by band.
float climbReward(const std::vector<ST_PVP1Reward_Info>& bands, std::int32_t oldRank, std::int32_t newRank)
{
    // Each step up is priced by the band of the rank it arrives at. With bands 1-10 worth 2 and
    // 11-20 worth 1, climbing from 15 to 8 adds 3 ranks at 2 and 4 ranks at 1, together 10 for 7
    // steps.
    float sum = 0;
    for (const ST_PVP1Reward_Info& band : bands) {
        // The first band that pays something other than crystals ends the sum, so the order of the
        // rows matters: later bands add nothing, even if they pay crystals.
        if (band.ascendantType != POINT_CRYSTAL)
            break;
        const auto holds = [&](std::int32_t rank) { return band.minRank <= rank && rank <= band.maxRank; };
        const auto add = [&](std::int32_t ranks) { sum += static_cast<float>(ranks) * band.ascendantValue; };
        // The whole climb lies in one band, so no other band can add to it.
        if (holds(oldRank) && holds(newRank)) {
            add(oldRank - newRank);
            break;
        }
        // Three cases remain. The old rank's band counts the steps up to its best rank; the new
        // rank's band has one more, for the step that enters it; a band wholly in between counts
        // all its ranks.
        if (holds(oldRank))
            add(oldRank - band.minRank);
        else if (holds(newRank))
            add(band.maxRank - newRank + 1);
        else if (newRank < band.maxRank && band.maxRank < oldRank)
            add(band.maxRank - band.minRank + 1);
    }
    return sum;
}

bool ascendantReward(const std::vector<ST_PVP1Reward_Info>& bands, std::int32_t oldRank, std::int32_t newRank,
    ST_Point& out, bool crystals)
{
    // The output is reset before the ranks are checked, so a refused call doesn't leave the
    // caller's earlier reward in place.
    out.Init();
    if (oldRank <= 0 || newRank <= 0 || newRank >= oldRank)
        return false;
    constexpr std::int32_t kGameMoneyForCrystal = 100;
    const float sum = climbReward(bands, oldRank, newRank);
    // A sum between 0 and 1 is raised to 1 so that a short climb still pays; others lose their
    // fraction. So 0.4 becomes 1 crystal and 2.7 becomes 2, or 200 in game money. A sum of 0 still
    // returns true, with value 0.
    const auto value = static_cast<std::int32_t>(sum > 0 && sum < 1 ? 1 : sum);
    if (crystals)
        out = {POINT_CRYSTAL, value, 0};
    else
        out = {POINT_GAME_MONEY, value * kGameMoneyForCrystal, 0};
    return true;
}

}

bool CPVPInfoMgr::load()
{
    // The chain stops at the first table that fails, and those after it stay unread.
    return loadSeasonRewards() && m_pvp1Fees.load("Kelda/data/pvp_stamina_chargefee.xml", kFeeElement)
        && m_pvp2Fees.load("Kelda/data/pvp2_stamina_chargefee.xml", kFeeElement)
        && m_pvp3Fees.load("Kelda/data/pvp3_stamina_chargefee.xml", kFeeElement) && loadPVP3Rewards()
        && loadPVP3SeasonRewards();
}

bool CPVPInfoMgr::loadSeasonRewards()
{
    return table::forEachRecord("Kelda/data/pvp_reward_season.xml", "root", [&](const Record& r) {
        ST_PVP1Reward_Info band;
        std::int32_t low = 0;
        std::int32_t high = 0;
        std::uint8_t league = 0;
        float ascendantValue = 0;
        if (!requireRange(r, "minRank", "maxRank", low, high) || !r.require("ucPVPType", league)
            || !requireRewards(r, band.rewards)
            || !table::requirePoint(
                r, "ucpvpSeasonalRewardType", "slpvpSeasonalRewardValue", nullptr, band.seasonReward)
            || !r.require("ucpvpAscendantRewardType", band.ascendantType)
            || !r.require("slpvpAscendantRewardValue", ascendantValue))
            return false;
        band.minRank = low;
        band.maxRank = high;
        band.ascendantValue = ascendantValue;
        // Counts rows of every league, even those that neither list below takes.
        m_maxRank = std::max(m_maxRank, high);
        // Other league numbers are left out without failing the load.
        if (league == 1)
            m_pvp1Bands.push_back(band);
        else if (league == 2)
            m_pvp2Bands.push_back(band);
        return true;
    });
}

bool CPVPInfoMgr::loadPVP3Rewards()
{
    return table::forEachRecord("Kelda/data/pvp3_reward.xml", "root", [&](const Record& r) {
        ST_PVP3Reward_Info info;
        std::int32_t low = 0;
        std::int32_t high = 0;
        // The league column only has to exist; unlike in the season table, its value isn't used.
        if (!requireRange(r, "minBattlePoint", "maxBattlePoint", low, high) || !r.has("ucPVPType")
            || !requireRewards(r, info.rewards))
            return false;
        info.minBattlePoint = low;
        info.maxBattlePoint = high;
        m_pvp3Rewards.push_back(info);
        return true;
    });
}

bool CPVPInfoMgr::loadPVP3SeasonRewards()
{
    return table::forEachRecord("Kelda/data/pvp3_reward_season.xml", "root", [&](const Record& r) {
        ST_PVP3SeasonReward_Info info;
        std::int32_t low = 0;
        std::int32_t high = 0;
        if (!requireRange(r, "minRank", "maxRank", low, high)
            || !table::requirePoint(r, "ucpvp3SeasonalRewardType", "slpvp3SeasonalRewardValue", nullptr, info.reward))
            return false;
        info.minRank = low;
        info.maxRank = high;
        m_pvp3SeasonRewards.push_back(info);
        return true;
    });
}

const ST_PVP1Reward_Info* CPVPInfoMgr::GetPVP1Reward_Info(std::int32_t rank) const
{
    return bandOfRank(m_pvp1Bands, rank);
}

const ST_PVP1Reward_Info* CPVPInfoMgr::GetPVP2Reward_Info(std::int32_t rank) const
{
    return bandOfRank(m_pvp2Bands, rank);
}

const ST_PVP3Reward_Info* CPVPInfoMgr::GetPVP3Reward_Info(std::int32_t battlePoint) const
{
    // Both ends are inclusive, and unlike the rank lookups this one has no lower limit of its own:
    // 0 matches if a band covers it.
    for (const ST_PVP3Reward_Info& info : m_pvp3Rewards)
        if (info.minBattlePoint <= battlePoint && battlePoint <= info.maxBattlePoint)
            return &info;
    return nullptr;
}

const ST_PVP3SeasonReward_Info* CPVPInfoMgr::GetPVP3SeasonReward_Info(std::int32_t rank) const
{
    return bandOfRank(m_pvp3SeasonRewards, rank);
}

bool CPVPInfoMgr::GetPVP1Reward_Ascendant(
    std::int32_t oldRank, std::int32_t newRank, ST_Point& out, bool crystals) const
{
    return ascendantReward(m_pvp1Bands, oldRank, newRank, out, crystals);
}

bool CPVPInfoMgr::GetPVP2Reward_Ascendant(
    std::int32_t oldRank, std::int32_t newRank, ST_Point& out, bool crystals) const
{
    return ascendantReward(m_pvp2Bands, oldRank, newRank, out, crystals);
}
