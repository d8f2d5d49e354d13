#pragma once

#include "player/PlayerRecords.h"
#include <map>
#include <utility>

// The rewards for invited friends, as the server tells them; the social screen lists them.
class CAppLinkRewardMgr {
public:
    void Init() { rewards_.clear(); }
    void SetAppLinkReward(const ST_AppLinkReward& reward) { rewards_[int{reward.id}] = reward; }
    const ST_AppLinkReward* GetAppLinkReward(int id) const
    {
        const auto it = rewards_.find(id);
        return it == rewards_.end() ? nullptr : &it->second;
    }
    ST_AppLinkReward* GetAppLinkReward(int id)
    {
        return const_cast<ST_AppLinkReward*>(std::as_const(*this).GetAppLinkReward(id));
    }
    const std::map<int, ST_AppLinkReward>& all() const { return rewards_; }

private:
    std::map<int, ST_AppLinkReward> rewards_;
};
