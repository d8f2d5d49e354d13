/*
 * Reads the tower's tables of rewards, prices, opponents' battle power and bots from XML files and
 * draws random rewards from them. load fills the member tables through the private loaders, some
 * of which hand their rows to the Add methods; the const queries then only read. Both step reward
 * queries go through rollStep, which draws the money and an item, and then multiply the drawn
 * amount by a bonus factor of their own. Files and Add methods count steps from 1, storage and
 * queries from 0. Nothing is cleared before loading, so load is meant to run once on a fresh
 * object: a second run would append the reward items again.
 */
#include "data/TrialsTowerInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"
#include "lib/Edition.h"

using table::Record;

namespace {

using Item = ST_TrialsTowerRewardItemInfo;

// Checks a step as the files count it, 1 to 15. It has to come before the subtraction of 1 that
// makes an index, or step 0 would land outside the table.
bool isStep(int step)
{
    return step >= 1 && step <= CTrialsTowerInfoMgr::kSteps;
}

// Reads a reward row whose attribute names differ between the tables, except for the shared
// ssProbability. False means that an attribute could not be read. A row whose values Set refuses
// still counts as read, and item keeps what it held, which for both loaders is a blank entry with
// probability 0.
bool readItem(const Record& r, const char* type, const char* lowest, const char* highest, const char* param, Item& item)
{
    Item read;
    if (!r.require(type, read.type) || !r.require(lowest, read.lowest) || !r.require(highest, read.highest)
        || !r.require(param, read.param) || !r.require("ssProbability", read.probability))
        return false;
    item.Set(read.type, read.lowest, read.highest, read.param, read.probability);
    return true;
}

// Draws from lowest up to highest - 1: limits 10 and 15 give 10 plus 0 to 4. Equal or swapped
// limits give the lowest, which also keeps the modulo from dividing by zero.
std::int32_t rollAmount(const Item& item)
{
    const int spread = item.highest - item.lowest;
    return spread > 0 ? item.lowest + static_cast<std::int32_t>(lrand48() % spread) : item.lowest;
}

// Draws between two multiples of base, the upper one excluded: base 100 with multipliers 2 and 5
// gives 200 plus 0 to 299. A maximum that is not above the minimum gives the lower multiple.
std::int32_t rollMoney(std::int16_t base, std::uint16_t minMultiply, std::uint16_t maxMultiply)
{
    // The products are made in 64 bits, but the result fits the 32-bit return value: the largest,
    // 32767 * 65535 = 2147385345, is just below the limit of 2147483647.
    const std::int64_t lowest = std::int64_t{base} * minMultiply;
    const std::int64_t spread = std::int64_t{base} * (maxMultiply - minMultiply);
    return static_cast<std::int32_t>(spread > 0 ? lowest + lrand48() % spread : lowest);
}

}

// Takes all five values or none. Type 0 is refused and so remains the mark of a blank entry. A
// lowest above the highest is let through, since rollAmount copes with it, and param may have any
// value.
void ST_TrialsTowerRewardItemInfo::Set(std::uint8_t newType, std::int16_t newLowest, std::int16_t newHighest,
    std::int32_t newParam, std::int16_t newProbability)
{
    if (newType != 0 && newLowest >= 0 && newHighest >= 0 && newProbability >= 0)
        *this = {newType, newLowest, newHighest, newParam, newProbability};
}

// Ends at the first loader that returns false and leaves the tables filled so far as they are, so
// the result must be checked before the queries are used. Difficulty 1 has no fixed rewards to
// load.
bool CTrialsTowerInfoMgr::load()
{
    return loadStepRewards("Kelda/data/trialstower_rewardinfo.xml", 1)
        && loadStepRewards("Kelda/data/trialstower_rewardinfo_intermediate.xml", 2)
        && loadStepRewards("Kelda/data/trialstower_rewardinfo_advanced.xml", 3)
        && loadRewardItems("Kelda/data/trialstower_rewarditeminfo.xml", 1)
        && loadRewardItems("Kelda/data/trialstower_rewarditeminfo_intermediate.xml", 2)
        && loadRewardItems("Kelda/data/trialstower_rewarditeminfo_advanced.xml", 3)
        && loadFixedRewards("Kelda/data/trialstower_fixitem_intermediate.xml", 2)
        && loadFixedRewards("Kelda/data/trialstower_fixitem_advanced.xml", 3) && loadBattlePowerBands() && loadPrices()
        && loadAISelect() && loadFixedRewardPrices();
}

bool CTrialsTowerInfoMgr::loadStepRewards(const char* file, int difficulty)
{
    auto& steps = m_stepRewards[static_cast<std::size_t>(difficulty - 1)];
    return table::forEachRecord(file, "root", [&](const Record& r) {
        std::uint8_t step = 0;
        StepReward reward;
        // A multiplier of 0 is refused, so zeros in the table mean that a step had no row.
        if (!r.require("ucStep", step) || !isStep(step)
            || !r.require("usRewardGameMoney_MinMultiply", reward.minMultiply) || reward.minMultiply == 0
            || !r.require("usRewardGameMoney_MaxMultiply", reward.maxMultiply) || reward.maxMultiply == 0
            || !r.require("usTrialsTowerPointValue", reward.towerPoints)
            || !r.require("ssRewardPVEExp", reward.playerExp))
            return false;
        // When a step comes twice, the later row replaces the earlier one.
        steps[step - 1u] = reward;
        return true;
    });
}

// A step can have several rows: each adds one weighted entry to the list from which rollStep
// draws.
bool CTrialsTowerInfoMgr::loadRewardItems(const char* file, int difficulty)
{
    return table::forEachRecord(file, "root", [&](const Record& r) {
        std::uint8_t step = 0;
        Item item;
        if (!r.require("ucStep", step) || !isStep(step)
            || !readItem(r, "ucPointType", "ssMinPointValue", "ssMaxPointValue", "slPointParam", item))
            return false;
        AddTrialsTowerRewardItemInfo(step, difficulty, item);
        return true;
    });
}

// No step is read here, because one pool of fixed rewards serves a whole difficulty.
bool CTrialsTowerInfoMgr::loadFixedRewards(const char* file, int difficulty)
{
    return table::forEachRecord(file, "root", [&](const Record& r) {
        Item item;
        if (!readItem(r, "ucfixRewardType", "ssfixRewardMinValue", "ssfixRewardMaxValue", "slfixRewardParam", item))
            return false;
        AddTrialsTowerFixedRewardInfo(difficulty, item);
        return true;
    });
}

bool CTrialsTowerInfoMgr::loadBattlePowerBands()
{
    constexpr const char* kFile = "Kelda/data/trialstower_teambattlepower_machinginfo.xml";
    return table::forEachRecord(kFile, "Root", [&](const Record& r) {
        std::uint8_t step = 0;
        BattlePowerBand band;
        if (!r.require("ucStep", step) || !isStep(step) || !r.require("ssTeamBattlePower_MinPercent", band.minPercent)
            || !r.require("ssTeamBattlePower_MaxPercent", band.maxPercent))
            return false;
        // A step without a row keeps the band 0 to 0, and a repeated step takes its last row.
        m_battlePowerBands[step - 1u] = band;
        return true;
    });
}

bool CTrialsTowerInfoMgr::loadPrices()
{
    return table::forEachRecord("Kelda/data/TrialsTower_Add.xml", "root", [&](const Record& r) {
        std::uint8_t count = 0;
        std::int16_t deckInit = 0;
        std::int16_t rewardRepeat = 0;
        std::int16_t increase = 0;
        // In this table ucStep is a count from 0 to 14 and not a step from 1, hence a range check
        // of its own instead of isStep.
        if (!r.require("ucStep", count) || count >= kSteps || !r.require("ssDeckInit", deckInit)
            || !r.require("ssRewardRepeat", rewardRepeat) || !r.require("ssIncrease", increase))
            return false;
        // emplace keeps the first row of a count, while the tables held in arrays keep the last.
        // Both prices carry the same increase, but only the repeat price query adds it.
        m_deckInitPrices.emplace(count, ST_TrialsTower_DeckInit_PriceInfo{deckInit, increase});
        m_rewardRepeatPrices.emplace(count, ST_TrialsTower_DeckInit_PriceInfo{rewardRepeat, increase});
        return true;
    });
}

bool CTrialsTowerInfoMgr::loadAISelect()
{
    return table::forEachRecord("Kelda/data/trialstower_bot_matching_probability.xml", "root", [&](const Record& r) {
        ST_TrialsTower_AISelectInfo info;
        // Step 0 passes this check and is then ignored by AddTrialsTowerAISelectInfo, so such a
        // row is skipped without failing the load.
        if (!r.require("ucStep", info.ucStep) || info.ucStep > kSteps
            || !r.require("ucPlayerPriority", info.ucPlayerPriority)
            || !r.require("ucDeathHeroCount_intermediate", info.ucDeathHeroCount_intermediate)
            || !r.require("skillLevelPlusStep_intermediate", info.skillLevelPlusStep_intermediate)
            || !r.require("ucDeathHeroCount_advanced", info.ucDeathHeroCount_advanced)
            || !r.require("skillLevelPlusStep_advanced", info.skillLevelPlusStep_advanced))
            return false;
        // A priority above 1 stores a blank record, which also wipes what an earlier row left for
        // that step.
        AddTrialsTowerAISelectInfo(info.ucStep, info.ucPlayerPriority <= 1 ? info : ST_TrialsTower_AISelectInfo{});
        return true;
    });
}

bool CTrialsTowerInfoMgr::loadFixedRewardPrices()
{
    return table::forEachRecord("Kelda/data/trialstower_fixitem_renew.xml", "root", [&](const Record& r) {
        std::int16_t count = 0;
        std::int16_t crystals = 0;
        if (!r.require("ssRenewCount", count) || count <= 0 || !r.require("ssCrystal", crystals) || crystals < 0)
            return false;
        AddTrialsTowerFixedRewardInitPrice(count, crystals);
        return true;
    });
}

// Files the item under step - 1, the key by which rollStep looks it up. The first item of a step
// creates its list; an unknown step or difficulty is ignored.
void CTrialsTowerInfoMgr::AddTrialsTowerRewardItemInfo(int step, int difficulty, const Item& item)
{
    auto* steps = entryAt(m_rewardItems, difficulty - 1);
    if (steps && isStep(step))
        (*steps)[static_cast<std::uint8_t>(step - 1)].push_back(item);
}

void CTrialsTowerInfoMgr::AddTrialsTowerFixedRewardInfo(int difficulty, const Item& item)
{
    // Difficulties 2 and 3 use slots 0 and 1, so difficulty 1 maps to -1 and gets no list.
    if (RewardItems* items = entryAt(m_fixedRewards, difficulty - 2))
        items->push_back(item);
}

// Accepts prices only in unbroken order from count 1, because the position in the vector stands
// for the count. After count 1 the next must be 2: a 3 is dropped without notice, and so is a
// repeated 1.
void CTrialsTowerInfoMgr::AddTrialsTowerFixedRewardInitPrice(int count, std::int16_t price)
{
    if (price >= 0 && count == static_cast<int>(m_fixedRewardInitPrices.size()) + 1)
        m_fixedRewardInitPrices.push_back(price);
}

void CTrialsTowerInfoMgr::AddTrialsTowerAISelectInfo(int step, const ST_TrialsTower_AISelectInfo& info)
{
    if (isStep(step))
        m_aiSelect[static_cast<std::size_t>(step - 1)] = info;
}

std::int16_t CTrialsTowerInfoMgr::GetTrialsTowerRewardPlayerExp(int stepIndex) const
{
    // Only the table of difficulty 1 is asked, whichever difficulty is played. The result -1
    // stands for an unknown step.
    const StepReward* reward = entryAt(m_stepRewards[0], stepIndex);
    return reward ? reward->playerExp : std::int16_t{-1};
}

std::int16_t CTrialsTowerInfoMgr::GetTrialsTowerDeckInitPriceInfo(int count) const
{
    // The range is checked before the cast, as 256 would otherwise wrap to count 0. A count
    // without a row costs 0, which a caller can't tell from a price of 0.
    const auto* info =
        count >= 0 && count < kSteps ? entryOf(m_deckInitPrices, static_cast<std::uint8_t>(count)) : nullptr;
    return info ? info->price : std::int16_t{0};
}

// Adds the increase once per repeat to the base price of the count: price 10, increase 5 and 3
// repeats give 25. The sum is cut to 16 bits, and repeats is not checked.
std::int16_t CTrialsTowerInfoMgr::GetTrialsTowerRewardRepeatPriceInfo(int count, int repeats) const
{
    const auto* info =
        count >= 0 && count < kSteps ? entryOf(m_rewardRepeatPrices, static_cast<std::uint8_t>(count)) : nullptr;
    return info ? static_cast<std::int16_t>(info->price + repeats * info->increase) : std::int16_t{0};
}

// Beyond the last listed price the last one goes on applying: with 10, 20 and 30, n = 2 costs 20
// and n = 9 costs 30. The result -1 means that n is below 1 or no prices are loaded.
std::int16_t CTrialsTowerInfoMgr::GetTrialsTowerFixedRewardInitPrice(int n) const
{
    if (n < 1 || m_fixedRewardInitPrices.empty())
        return -1;
    const std::int16_t* price = entryAt(m_fixedRewardInitPrices, n - 1);
    return price ? *price : m_fixedRewardInitPrices.back();
}

// Leaves out untouched for an unknown step, so the caller should set it up beforehand.
void CTrialsTowerInfoMgr::GetTrialsTowerAISelectInfo(int stepIndex, ST_TrialsTower_AISelectInfo* out) const
{
    const ST_TrialsTower_AISelectInfo* info = entryAt(m_aiSelect, stepIndex);
    if (info && out)
        *out = *info;
}

const CTrialsTowerInfoMgr::BattlePowerBand* CTrialsTowerInfoMgr::GetTeamBattlePowerBand(int stepIndex) const
{
    return entryAt(m_battlePowerBands, stepIndex);
}

bool CTrialsTowerInfoMgr::GetTrialsTowerFixedRewardInfo(int difficulty, ST_Point* out) const
{
    const RewardItems* items = entryAt(m_fixedRewards, difficulty - 2);
    if (!items || items->empty() || !out)
        return false;
    // From here on a failure leaves out reset, whereas the checks above return without touching
    // it.
    out->Init();
    const Item* item = table::pickTowerEntry(*items, &Item::probability);
    if (!item)
        return false;
    *out = table::makePoint(item->type, rollAmount(*item), item->param);
    return true;
}

// Does the common part of both step reward queries. An invalid result comes from bad arguments or
// from a step without an item list; in the second case money and tower points are already written.
// A valid result with a null item means that the draw gave no item, and outPoint stays reset. The
// amount returned has no bonus in it yet.
CTrialsTowerInfoMgr::Roll CTrialsTowerInfoMgr::rollStep(int stepIndex, int difficulty, std::int16_t base,
    bool withTowerPoints, std::int32_t& outMoney, ST_Point* outPoint, std::uint16_t& outTowerPoints) const
{
    const auto* steps = entryAt(m_stepRewards, difficulty - 1);
    const StepReward* reward = steps ? entryAt(*steps, stepIndex) : nullptr;
    if (!reward || base <= 0 || !outPoint)
        return {};
    outMoney = rollMoney(base, reward->minMultiply, reward->maxMultiply);
    outPoint->Init();
    outTowerPoints = withTowerPoints ? reward->towerPoints : std::uint16_t{0};

    // The plain index and the cast hold because the lookups above have already limited difficulty
    // to 1 to 3 and stepIndex to 0 to 14.
    const RewardItems* items =
        entryOf(m_rewardItems[static_cast<std::size_t>(difficulty - 1)], static_cast<std::uint8_t>(stepIndex));
    if (!items)
        return {};
    const Item* item = table::pickTowerEntry(*items, &Item::probability);
    return {true, item, item ? rollAmount(*item) : 0};
}

bool CTrialsTowerInfoMgr::GetTrialsTowerRewardInfo(int stepIndex, int difficulty, std::int16_t base, bool itemBonus,
    std::uint8_t pointsCountA, std::int32_t& outMoney, ST_Point* outPoint, std::uint16_t& outTowerPoints,
    std::uint8_t pointsCountB, bool extraBonus) const
{
    // Tower points are given only while neither count is above 1; otherwise rollStep writes 0.
    const bool withTowerPoints = pointsCountA <= 1 && pointsCountB <= 1;
    const Roll roll = rollStep(stepIndex, difficulty, base, withTowerPoints, outMoney, outPoint, outTowerPoints);
    if (!roll.item)
        return roll.valid;
    // extraBonus alone doubles every type. itemBonus doubles POINT_ITEM, or triples it together
    // with extraBonus, and leaves other types at 1. A drawn amount of 4 items thus becomes 8, 8 or
    // 12.
    int factor = 1;
    if (!itemBonus)
        factor = extraBonus ? 2 : 1;
    else if (roll.item->type == POINT_ITEM)
        factor = extraBonus ? 3 : 2;
    *outPoint = table::makePoint(roll.item->type, roll.amount * factor, roll.item->param);
    return true;
}

bool CTrialsTowerInfoMgr::GetTrialsTowerRepeatRewardInfo(int stepIndex, int difficulty, std::int16_t base,
    bool itemBonus, std::int32_t& outMoney, ST_Point* outPoint, std::uint16_t& outTowerPoints,
    std::uint8_t pointsCountA, std::uint8_t pointsCountB) const
{
    // Global editions give tower points on each repeat, without regard to the two counts.
    const bool withTowerPoints = IS_GLOBAL_VERSION || (pointsCountA <= 1 && pointsCountB <= 1);
    const Roll roll = rollStep(stepIndex, difficulty, base, withTowerPoints, outMoney, outPoint, outTowerPoints);
    if (!roll.item)
        return roll.valid;
    // There is no extra bonus here, so the amount is at most doubled, and only for POINT_ITEM.
    const int factor = itemBonus && roll.item->type == POINT_ITEM ? 2 : 1;
    *outPoint = table::makePoint(roll.item->type, roll.amount * factor, roll.item->param);
    return true;
}
