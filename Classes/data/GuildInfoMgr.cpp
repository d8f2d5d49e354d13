/*
 * Loads four guild tables (emblems, reinforcements, levels and blessings) and answers lookups in
 * them. Each load empties its own container first, so a reload doesn't mix old and new records.
 * Emblems and levels are found by their number, but reinforcements and blessings by their
 * position, which makes the record order of those two tables part of the data.
 */
#include "data/GuildInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

using table::Record;

bool CGuildInfoMgr::guildEmblemInfoLoad(const char* file)
{
    m_emblems.clear();
    return table::forEachRecord(file, "root", [&](const Record& r) {
        ST_GuildEmblemInfo info;
        r.read("siEmblemUniqueNumber", info.siEmblemUniqueNumber);
        r.read("cstrEngName", info.cstrEngName);
        r.read("cstrEngScriptName", info.cstrEngScriptName);
        r.read("siEmblemImageUniqueNumber", info.siEmblemImageUniqueNumber);
        r.read("ucEmblemPartsType", info.ucEmblemPartsType);
        r.read("ucFlagDisplayType", info.ucFlagDisplayType);
        r.read("ucIsBuyDefault", info.ucIsBuyDefault);
        r.read("ssOpenConditionRanking", info.ssOpenConditionRanking);
        r.read("siOpenConditionRaidClearCount", info.siOpenConditionRaidClearCount);
        r.read("siOpenConditionGuildLevel", info.siOpenConditionGuildLevel);
        r.read("ucEmblemPriceType", info.ucEmblemPriceType);
        r.read("siEmblemPriceValue", info.siEmblemPriceValue);
        // When two records share a number, the later one wins.
        m_emblems[info.siEmblemUniqueNumber] = info;
    });
}

bool CGuildInfoMgr::guildReinforcementInfoLoad(const char* file)
{
    m_reinforcements = {};
    return table::forEachRecord(file, "root", [&](const Record& r) {
        ST_GuildReinforcementInfo info;
        r.read("siGuildReinforcementUniqueNumber", info.siGuildReinforcementUniqueNumber);
        r.read("ucType", info.ucType);
        r.read("cstrEngName", info.cstrEngName);
        r.read("cstrEngScriptName", info.cstrEngScriptName);
        r.read("ssReinforcementLevel", info.ssReinforcementLevel);
        r.read("ssOpenGuildLevel", info.ssOpenGuildLevel);
        // The condition is read only when the record names a needed reinforcement; otherwise both
        // condition fields keep their defaults.
        if (r.has("siNeedReinforcementUniquenNumber")) {
            r.read("ucConditionReinforcementType", info.ucConditionReinforcementType);
            r.read("ssConditionReinforcementLevel", info.ssConditionReinforcementLevel);
        }
        r.read("siNeedGuildPoint", info.siNeedGuildPoint);
        r.readFamily("ucGrowValue", info.ucGrowValue);
        // Each type has its own list in file order. A record whose type has no list is dropped.
        if (auto* levels = entryAt(m_reinforcements, info.ucType))
            levels->push_back(info);
    });
}

bool CGuildInfoMgr::guildLevelInfoLoad(const char* file)
{
    m_levels.clear();
    return table::forEachRecord(file, "root", [&](const Record& r) {
        ST_GuildLevelInfo info;
        r.read("ssLevel", info.ssLevel);
        r.read("siStartExp", info.siStartExp);
        r.read("siEndExp", info.siEndExp);
        // The first record of a level stays if the level is repeated, while the two fields below
        // follow the last record read. The table's last record therefore decides the top level.
        m_levels.emplace(info.ssLevel, info);
        m_lastLevel = info.ssLevel;
        m_lastEndExp = info.siEndExp;
    });
}

bool CGuildInfoMgr::guildBlessInfoLoad(const char* file)
{
    m_blessings.clear();
    return table::forEachRecord(file, "root", [&](const Record& r) {
        ST_GuildBlessInfo info;
        r.read("ucBlessType", info.ucBlessType);
        r.read("ucFeePointType", info.ucFeePointType);
        r.read("ssFeePointValue", info.ssFeePointValue);
        r.read("ssRewardStaminaValue", info.ssRewardStaminaValue);
        // Blessings are found by position, so one without a stamina reward still takes its place
        // as a blank entry. Skipping it would shift those after it.
        m_blessings.push_back(info.ssRewardStaminaValue > 0 ? info : ST_GuildBlessInfo{});
    });
}

const ST_GuildEmblemInfo* CGuildInfoMgr::GetGuildEmblemInfoByUniqueNumber(std::int32_t id) const
{
    return entryOf(m_emblems, id);
}

// The index is the position within the type's list, not the reinforcement level stored in the
// record.
const ST_GuildReinforcementInfo* CGuildInfoMgr::GetGuildReinforcementInfo(std::uint8_t type, std::int16_t index) const
{
    const auto* levels = entryAt(m_reinforcements, type);
    return levels ? entryAt(*levels, index) : nullptr;
}

std::int32_t CGuildInfoMgr::GetGuildReinforcementInfoLevelSize_ByType(std::uint8_t type) const
{
    const auto* levels = entryAt(m_reinforcements, type);
    return levels ? static_cast<std::int32_t>(levels->size()) : 0;
}

const ST_GuildLevelInfo* CGuildInfoMgr::GetGuildLevelInfo(std::int16_t level) const
{
    return entryOf(m_levels, level);
}

std::int16_t CGuildInfoMgr::GetGuildLevel_ByExp(std::int64_t exp) const
{
    // Both ends of a range belong to the level: with ranges 0 to 99 and 100 to 299, 99 gives the
    // first level and 100 the second. Experience outside all ranges, such as 300 here, gives the
    // last level loaded.
    for (const auto& [level, info] : m_levels)
        if (info.siStartExp <= exp && exp <= info.siEndExp)
            return level;
    return m_lastLevel;
}

const ST_GuildBlessInfo* CGuildInfoMgr::GetGuildBlessInfo(std::uint8_t type) const
{
    // The type serves as the position, so the table must list its blessings in the order of their
    // types, starting from 0. Types above 2 are refused even if the table has more records.
    return type <= 2 ? entryAt(m_blessings, type) : nullptr;
}
