/*
 * Reads missions into one chain per type and level-up rewards into one list, then serves both by
 * position. Position is what callers ask for, so unusable rows are stored blank instead of being
 * skipped. Loading appends to what is already held.
 */
#include "data/MissionInfoMgr.h"

#include "data/Lookup.h"
#include "data/PointReader.h"

bool CMissionInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_MissionInfo info;
        // Read into a local because the packed field is unaligned and cannot be bound to an int
        // reference.
        std::int32_t condition = 0;
        r.read("cstrMissionTitle", info.cstrMissionTitle);
        r.read("cstrMissionDescription", info.cstrMissionDescription);
        if (!r.require("ucMissionType", info.ucMissionType) || !r.require("slMissionClearCondition", condition)
            || !r.require("ucMissionClearParam", info.ucMissionClearParam)
            || !table::requireRawPoint(r, "ucMissionReward_PointType0", "siMissionReward_PointValue0",
                "slMissionReward_PointParam0", info.rewards[0])
            || !table::requireRawPoint(r, "ucMissionReward_PointType1", "siMissionReward_PointValue1",
                "slMissionReward_PointParam1", info.rewards[1]))
            return false;
        info.slMissionClearCondition = condition;
        const bool complete = *info.cstrMissionTitle && *info.cstrMissionDescription;
        // A mission without title or description becomes a blank under its own type: if the third
        // is incomplete, index 2 is blank and the fourth stays at index 3.
        SetMissionInfo(complete ? info : ST_MissionInfo{}, info.ucMissionType);
        return true;
    });
}

bool CMissionInfoMgr::levelUpMissionLoad(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        std::int16_t level = 0;
        std::uint8_t type = 0;
        std::int32_t value = 0;
        std::int32_t param = 0;
        r.read("ssReceiveLevel", level);
        r.read("ucPointType", type);
        r.read("siPointValue", value);
        r.read("siPointParam", param);
        // A level of 0 or less gives a blank entry, which keeps the later indexes in step with the
        // file.
        m_levelUpRewards.push_back(level > 0 ? ST_LevelUpMissionReward{level, table::makePoint(type, value, param)}
                                             : ST_LevelUpMissionReward{});
    });
}

const ST_MissionInfo* CMissionInfoMgr::GetMissionInfo(std::uint8_t type, std::uint8_t index) const
{
    const auto* chain = entryOf(m_missions, type);
    return chain ? entryAt(*chain, index) : nullptr;
}

bool CMissionInfoMgr::GetLevelUpMissionReward(int index, ST_LevelUpMissionReward& out) const
{
    // Index 0 is refused here, though GetLevelUpMissionRewardInfo does return that entry.
    const ST_LevelUpMissionReward* info = index >= 1 ? GetLevelUpMissionRewardInfo(index) : nullptr;
    out = info ? *info : ST_LevelUpMissionReward{};
    return info != nullptr;
}

const ST_LevelUpMissionReward* CMissionInfoMgr::GetLevelUpMissionRewardInfo(int index) const
{
    return entryAt(m_levelUpRewards, index);
}
