/*
 * Declares the keeper of mission progress, one record per mission type, which is advanced event by
 * event and moved along its chain on completion.
 */
#pragma once

#include "data/InfoMgr.h"
#include "player/PlayerRecords.h"
#include <map>

constexpr int kMissionEquipReinforcement = 11;
constexpr int kMissionHeroMapRetry = 12;

// The current mission of each type's chain. Player::Mission_RewardReceive pays them out.
class CMissionMgr {
public:
    void Init() { statuses_.clear(); }
    void setInfos(std::shared_ptr<const CInfos> infos) { infos_ = std::move(infos); }

    bool IncreaseMissionClearCount(int type);
    void Set_Mission_CompleteStatus(int type);

    const ST_MissionStatus* GetMissionStatus(int type) const;
    // Gives 0 for a type without a record, the same as for a mission just begun.
    int GetMissionClearCount(int type) const;
    int GetCurrentMissionIndex(int type) const;
    // Replaces the whole record of the type, index and counter included.
    void AddMissionStatus(const ST_MissionStatus& status);

private:
    std::map<int, ST_MissionStatus> statuses_;
    std::shared_ptr<const CInfos> infos_;
};
