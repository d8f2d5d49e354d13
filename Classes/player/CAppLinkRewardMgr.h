#pragma once

#include "data/Lookup.h"
#include "player/PlayerRecords.h"
#include <map>

// The rewards for invited friends, as the server tells them; the social screen lists them.
class CAppLinkRewardMgr {
public:
    void Init() { rewards_.clear(); }
    void SetAppLinkReward(const ST_AppLinkReward& reward) { rewards_[int{reward.id}] = reward; }
    const ST_AppLinkReward* GetAppLinkReward(int id) const { return entryOf(rewards_, id); }
    ST_AppLinkReward* GetAppLinkReward(int id) { return entryOf(rewards_, id); }
    const std::map<int, ST_AppLinkReward>& all() const { return rewards_; }

private:
    std::map<int, ST_AppLinkReward> rewards_;
};
