/*
 * Counts progress in the current mission of each type. A mission is found in the tables by type
 * and index; its counter climbs to the clear condition, and completing it moves on to the next
 * index with the counter back at 0.
 */
#include "player/CMissionMgr.h"

#include "data/Lookup.h"
#include "data/MissionInfoMgr.h"
#include <limits>

bool CMissionMgr::IncreaseMissionClearCount(int type)
{
    const auto it = statuses_.find(type);
    // The first event of a type opens its chain at index 0 with one clear already counted.
    if (it == statuses_.end()) {
        AddMissionStatus({static_cast<std::uint8_t>(type), 0, 1});
        return true;
    }
    ST_MissionStatus& status = it->second;
    const ST_MissionInfo* info = infos_ ? infos_->missions->GetMissionInfo(status.type, status.index) : nullptr;
    // Progress beyond the goal is not saved up: with a condition of 3, a fourth event leaves the
    // counter at 3 and returns false.
    if (!info || status.counter >= info->slMissionClearCondition
        || status.counter == std::numeric_limits<std::int16_t>::max())
        return false;
    ++status.counter;
    return true;
}

void CMissionMgr::Set_Mission_CompleteStatus(int type)
{
    ST_MissionStatus& status = statuses_[type];
    status.type = static_cast<std::uint8_t>(type);
    // Stops at 255, because one more would wrap the byte to 0 and start the chain again.
    status.index = static_cast<std::uint8_t>(std::min(status.index + 1, 255));
    status.counter = 0;
}

const ST_MissionStatus* CMissionMgr::GetMissionStatus(int type) const
{
    return entryOf(statuses_, type);
}

int CMissionMgr::GetMissionClearCount(int type) const
{
    const ST_MissionStatus* status = GetMissionStatus(type);
    return status ? status->counter : 0;
}

int CMissionMgr::GetCurrentMissionIndex(int type) const
{
    const ST_MissionStatus* status = GetMissionStatus(type);
    return status ? status->index : 0;
}

void CMissionMgr::AddMissionStatus(const ST_MissionStatus& status)
{
    statuses_[int{status.type}] = status;
}
