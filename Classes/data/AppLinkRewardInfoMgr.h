/*
 * Holds the invitation rewards in a map ordered by their number; load fills it through SetInfo,
 * and callers read single rewards or the whole map.
 */
#pragma once

#include "data/Records.h"

#include <cstdint>
#include <map>

struct ST_AppLinkRewardInfo {
    std::int32_t siInviteRewardUniqueNumber = 0;
    std::uint8_t ucAppLinkRewardType = 0;
    std::int16_t ssNeedCount = 0; // invitations needed
    ST_Point reward;
};

// Rewards for inviting friends through app links.
class CAppLinkRewardInfoMgr {
public:
    bool load(const char* file);
    // A number that is already known is overwritten, so the last record with it wins.
    void SetInfo(std::int32_t number, const ST_AppLinkRewardInfo& info) { m_rewards[number] = info; }
    const ST_AppLinkRewardInfo* GetAppLinkRewardInfo(std::int32_t number) const;
    const std::map<std::int32_t, ST_AppLinkRewardInfo>& GetAppLinkRewardInfoMap() const { return m_rewards; }

private:
    std::map<std::int32_t, ST_AppLinkRewardInfo> m_rewards;
};
