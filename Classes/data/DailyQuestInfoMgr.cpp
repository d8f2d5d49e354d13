/*
 * Fills a map of daily quests from a table and looks them up by quest type. The getters find
 * nothing until load has run. The crystal ticket's reward goes through the same lookup and reward
 * check as that of other quests.
 */
#include "data/DailyQuestInfoMgr.h"

#include "data/Lookup.h"
#include "data/PointReader.h"

const ST_Point* ST_DailyQuestInfo::GetDailyQuestReward_Point(int index) const
{
    const ST_Point* point = index == 0 || index == 1 ? &rewards[index] : nullptr;
    // What VIPs receive is in the VIP table, not here.
    const bool valueCounts = ucDailyQuestType != CDailyQuestInfoMgr::kVIPQuest;
    // A reward of type 0 counts as none. A value below 1 hides it too, except for the VIP quest,
    // where the type alone is enough.
    return point && point->type != 0 && (!valueCounts || point->value >= 1) ? point : nullptr;
}

bool CDailyQuestInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "Root", [&](const table::Record& r) {
        ST_DailyQuestInfo info;
        // The quest struct is packed and its fields can't be bound to a non-const reference, so
        // the level is read here and copied.
        std::int16_t limitLevel = 0;
        r.read("cstrDailyQuestTitle", info.cstrDailyQuestTitle);
        r.read("cstrDailyQuestDescription", info.cstrDailyQuestDescription);
        if (!r.require("ucDailyQuestType", info.ucDailyQuestType)
            || !r.require("ucDailyQuestClearCount", info.ucDailyQuestClearCount)
            || !r.require("ssLimitLevel", limitLevel)
            || !table::requireRawPoint<std::int16_t>(r, "ucDailyQuestReward_PointType0",
                "ssDailyQuestReward_PointValue0", "slDailyQuestReward_PointParam0", info.rewards[0])
            || !table::requireRawPoint<std::int16_t>(r, "ucDailyQuestReward_PointType1",
                "ssDailyQuestReward_PointValue1", "slDailyQuestReward_PointParam1", info.rewards[1]))
            return false;
        info.ssLimitLevel = limitLevel;
        const bool complete = *info.cstrDailyQuestTitle && *info.cstrDailyQuestDescription;
        // A quest without title or description is stored as a blank entry under its type. A later
        // record of the same type replaces the earlier one.
        m_quests[info.ucDailyQuestType] = complete ? info : ST_DailyQuestInfo{};
        return true;
    });
}

const ST_DailyQuestInfo* CDailyQuestInfoMgr::GetDailyQuestInfo(std::uint8_t type) const
{
    return entryOf(m_quests, type);
}

const ST_Point* CDailyQuestInfoMgr::GetDailyCrystalTicket_RewardPoint() const
{
    const ST_DailyQuestInfo* quest = GetDailyQuestInfo(kCrystalTicketQuest);
    return quest ? quest->GetDailyQuestReward_Point(0) : nullptr;
}
