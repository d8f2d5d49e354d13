/*
 * Reads the hero collection into one chain of levels for each archive type and answers lookups on
 * it. Each record passes through readSlots and readRewards before it is counted and appended. The
 * order of a chain is the order of the file, and the checks for a next or previous level rest on
 * that order, not on the level numbers.
 */
#include "data/HistoricalArchiveInfoMgr.h"

#include "data/Lookup.h"
#include "data/PointReader.h"

namespace {

using Levels = CHistoricalArchiveInfoMgr::Levels;

// The attributes carry two-digit numbers: char01_id, need01_star, reward01_type.
std::string numbered(const char* before, int number, const char* after)
{
    // The zero is always put in front, so this holds for numbers 1 to 9; the callers stay within 1
    // to 6 and 1 to 3.
    return std::string(before) + '0' + std::to_string(number) + after;
}

bool readSlots(const table::Record& r, ST_HistoricalArchiveInfo& info)
{
    for (int slot = 0; slot < 6; ++slot) {
        const auto index = static_cast<std::size_t>(slot);
        if (!r.require(numbered("char", slot + 1, "_id").c_str(), info.char_id[index])
            || !r.require(numbered("need", slot + 1, "_star").c_str(), info.need_star[index]))
            return false;
    }
    return true;
}

bool readRewards(const table::Record& r, ST_HistoricalArchiveInfo& info)
{
    int number = 0;
    for (ST_Point& reward : info.reward) {
        ++number;
        if (!table::requirePoint(r, numbered("reward", number, "_type").c_str(),
                numbered("reward", number, "_amount").c_str(), numbered("reward", number, "_id").c_str(), reward))
            return false;
    }
    return true;
}

Levels::const_iterator findLevel(const Levels& levels, std::uint8_t questLevel)
{
    return std::find_if(levels.begin(), levels.end(), [&](const auto& info) { return info.quest_level == questLevel; });
}

}

bool CHistoricalArchiveInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_HistoricalArchiveInfo info;
        if (!r.require("type", info.type) || !r.require("quest_level", info.quest_level) || !readSlots(r, info)
            || !readRewards(r, info))
            return false;
        // Counted only once the whole record has been read, so a refused record adds nothing.
        // Slots with an id of 0 or less are left out, and a hero asked for by two levels counts
        // twice: ids 11, 12, 0, 0, 0, 0 add 2.
        m_characterCount += static_cast<std::int32_t>(
            std::count_if(info.char_id.begin(), info.char_id.end(), [](std::int32_t id) { return id > 0; }));
        // The first record of a type creates its chain; later ones go to the end.
        m_types[info.type].push_back(info);
        return true;
    });
}

const ST_HistoricalArchiveInfo* CHistoricalArchiveInfoMgr::GetHistoricalArchiveInfo(
    std::uint8_t type, std::uint8_t questLevel) const
{
    const Levels* levels = entryOf(m_types, type);
    if (!levels)
        return nullptr;
    const auto found = findLevel(*levels, questLevel);
    return found != levels->end() ? &*found : nullptr;
}

bool CHistoricalArchiveInfoMgr::NextHistoricalArchiveInfo(std::uint8_t type, std::uint8_t questLevel) const
{
    const ST_HistoricalArchiveInfo* info = GetHistoricalArchiveInfo(type, questLevel);
    // The lookup returns the address of the entry in the chain itself, so comparing it with that
    // of the last entry is enough. A found entry also proves that the type exists, so at() cannot
    // throw here.
    return info && info != &m_types.at(type).back();
}

bool CHistoricalArchiveInfoMgr::PreviousHistoricalArchiveInfo(std::uint8_t type, std::uint8_t questLevel) const
{
    const ST_HistoricalArchiveInfo* info = GetHistoricalArchiveInfo(type, questLevel);
    // False for an unknown level as well as for the first one of the chain.
    return info && info != &m_types.at(type).front();
}
