/*
 * Loads attendance rewards and looks them up by day or by bonus number. load reads twelve month
 * files, then the beginner and special tables, and stops at the first failure; the two crystal
 * tables have their own load calls and share one reader. For a returning player,
 * GetDailySpecialBonusUniqueNumber first picks a bonus number, which GetDailySpecialBonusInfo then
 * takes together with a position. The day numbering differs between the tables: monthly and
 * beginner lookups count from 0, crystal lookups use the day as written in the file.
 */
#include "data/DailyBonusInfoMgr.h"

#include "data/Lookup.h"
#include "data/PointReader.h"

namespace {

constexpr std::int64_t kSecondsOfDay = 86400;

// The common part of the beginner's and the returner's reward: a type makes the value necessary.
template <class Info>
bool readReward(const table::Record& r, Info& info)
{
    // A row without a type is accepted as having no reward, so value and parameters are not read.
    if (!r.read("ucPointType", info.ucPointType))
        return true;
    std::int32_t value = 0;
    if (!r.require("siPointValue", value))
        return false;
    if (value > 0)
        info.siPointValue = value;
    return r.readList("siPointParam", info.siPointParam);
}

}

bool CDailyBonusInfoMgr::load(const char* monthlyStem, const char* beginnerFile, const char* specialFile)
{
    if (!monthlyStem || !*monthlyStem)
        return false;
    for (int month = 1; month <= kMonths; ++month)
        if (!loadMonth(month, monthlyStem))
            return false;
    return loadBeginner(beginnerFile) && loadSpecial(specialFile);
}

bool CDailyBonusInfoMgr::loadMonth(int month, const char* stem)
{
    // The stem carries no extension: stem "bonus" and month 3 give "bonus_3.xml".
    const std::string file = std::string(stem) + '_' + std::to_string(month) + ".xml";
    auto& days = m_months[static_cast<std::size_t>(month - 1)];
    return table::forEachRecord(file.c_str(), "Root", [&](const table::Record& r) {
        ST_DailyBonusInfo info;
        if (!r.require("ucDay", info.ucDay) || !r.require("ucPointType", info.ucPointType)
            || !r.require("ssPointValue", info.ssPointValue) || !r.require("slPointParam", info.slPointParam)
            || !r.require("ucVIPLevelConditionForDoublePointValue", info.ucVIPLevelConditionForDoublePointValue))
            return false;
        // A day outside 1 to 31 is skipped without failing the load. The check also protects the
        // array index, since day 1 goes to slot 0 and day 31 to slot 30.
        if (info.ucDay >= 1 && info.ucDay <= kDays)
            days[info.ucDay - 1u] = info;
        return true;
    });
}

bool CDailyBonusInfoMgr::loadBeginner(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const table::Record& r) {
        std::uint8_t day = 0;
        ST_DailyBonusForBeginnerInfo info;
        r.read("ucResType", info.ucResType);
        if (!r.require("ucDay", day) || !readReward(r, info) || !r.require("ucAutoReceive", info.ucAutoReceive))
            return false;

        constexpr const char* kVIPLevel = "ucMaxVIPLevelCondition";
        constexpr const char* kVIPRewardType = "ucMaxVIPLevelCondition_RewardPointType";
        // The VIP reward counts only when both level and type are present; from then on a missing
        // value fails the whole load.
        if (r.has(kVIPLevel) && r.has(kVIPRewardType)) {
            std::uint8_t type = 0;
            std::int32_t value = 0;
            std::int32_t param = 0;
            r.read(kVIPLevel, info.ucMaxVIPLevelCondition);
            r.read(kVIPRewardType, type);
            r.read("siMaxVIPLevelCondition_RewardPointParam", param);
            if (!r.require("siMaxVIPLevelCondition_RewardPointValue", value))
                return false;
            info.vipReward = table::makePoint(type, value, param);
        }
        // Stored from 0, so the file's day 1 is found under 0. emplace keeps the first row when a
        // day is repeated.
        m_beginner.emplace(static_cast<std::uint8_t>(day - 1), info);
        return true;
    });
}

bool CDailyBonusInfoMgr::loadSpecial(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const table::Record& r) {
        std::int32_t number = 0;
        ST_DailySpecialBonusInfo info;
        r.read("ucCustomResourceID", info.ucCustomResourceID);
        // The day must be present, but its value is not kept: a row's place within its bonus
        // number decides which n finds it, so the order of rows in the file matters.
        if (!r.has("ucDay") || !readReward(r, info))
            return false;
        r.read("siDailySpecialBonusUniqueNumber", number);
        info.siDailySpecialBonusUniqueNumber = std::max(number, 0);
        r.read("ssReturnDaysCondition", info.ssReturnDaysCondition);
        r.read("ssMinLevelCondtiion", info.ssMinLevelCondtiion);
        r.read("ssMaxLevelCondtiion", info.ssMaxLevelCondtiion);
        m_special[number].push_back(info);
        return true;
    });
}

bool CDailyBonusInfoMgr::loadCrystals(const char* file, CrystalDays& days)
{
    return table::forEachRecord(file, "Root", [&](const table::Record& r) {
        ST_DailyCrystalForBeginnerInfo info;
        if (!r.require("ucDay", info.ucDay)
            || !table::requirePoints(r, "ucPointType", "siPointValue", "siPointParam", info.rewards))
            return false;
        info.rewardCount = static_cast<std::uint8_t>(info.rewards.size());
        // The key is the day unchanged, unlike in loadBeginner, and the first row for a day stays.
        days.emplace(info.ucDay, info);
        return true;
    });
}

bool CDailyBonusInfoMgr::crystal_beginner_load(const char* file)
{
    return loadCrystals(file, m_crystals);
}

bool CDailyBonusInfoMgr::new_crystal_beginner_load(const char* file)
{
    return loadCrystals(file, m_newCrystals);
}

const ST_DailyBonusInfo* CDailyBonusInfoMgr::GetDailyBonusInfo(std::uint8_t month, std::uint8_t day) const
{
    const auto* days = entryAt(m_months, month);
    const ST_DailyBonusInfo* info = days ? entryAt(*days, day) : nullptr;
    // Slots that no row filled still have day 0, which is how a missing day, such as the 31st of a
    // short month, becomes null.
    return info && info->ucDay != 0 ? info : nullptr;
}

const ST_DailyBonusForBeginnerInfo* CDailyBonusInfoMgr::GetDailyBonusForBeginnerInfo(std::uint8_t day) const
{
    return day <= 6 ? entryOf(m_beginner, day) : nullptr;
}

const ST_DailySpecialBonusInfo* CDailyBonusInfoMgr::GetDailySpecialBonusInfo(std::int32_t number, std::uint8_t n) const
{
    const auto* list = n <= 7 ? entryOf(m_special, number) : nullptr;
    return list ? entryAt(*list, n) : nullptr;
}

std::int32_t CDailyBonusInfoMgr::GetDailySpecialBonusUniqueNumber(std::int16_t level, std::int64_t seconds) const
{
    std::int32_t best = 0;
    std::int64_t longest = 0;
    for (const auto& [number, list] : m_special) {
        // Only the first row of a bonus number decides its conditions. The list cannot be empty,
        // because loadSpecial creates it by adding a row.
        const ST_DailySpecialBonusInfo& first = list.front();
        const std::int64_t away = first.ssReturnDaysCondition * kSecondsOfDay;
        const bool levelFits = first.ssMinLevelCondtiion <= level && level <= first.ssMaxLevelCondtiion;
        // Among the bonuses that fit, the longest absence wins: after 8 days, a 7-day bonus beats
        // a 3-day one. Numbers are visited in ascending order, so >= gives a tie to the higher
        // one. The comparison is strict, so a 7-day condition (604800 seconds) needs at least
        // 604802 seconds.
        if (levelFits && away < seconds - 1 && away >= longest) {
            best = first.siDailySpecialBonusUniqueNumber;
            longest = away;
        }
    }
    return best;
}

const ST_DailyCrystalForBeginnerInfo* CDailyBonusInfoMgr::GetDailyCrystalForBeginnerInfo(std::uint8_t day) const
{
    return day <= 7 ? entryOf(m_crystals, day) : nullptr;
}

const ST_DailyCrystalForBeginnerInfo* CDailyBonusInfoMgr::GetNewDailyCrystalForBeginnerInfo(std::uint8_t day) const
{
    return day <= 7 ? entryOf(m_newCrystals, day) : nullptr;
}
