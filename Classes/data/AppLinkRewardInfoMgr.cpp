/*
 * Fills the reward table from an XML file, one record at a time, and looks rewards up by number.
 */
#include "data/AppLinkRewardInfoMgr.h"

#include "data/Lookup.h"
#include "data/PointReader.h"

bool CAppLinkRewardInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_AppLinkRewardInfo info;
        // The first missing field ends the chain and makes the callback return false, so nothing
        // of that record is stored.
        if (!r.require("siInviteRewardUniqueNumber", info.siInviteRewardUniqueNumber)
            || !r.require("ucAppLinkRewardType", info.ucAppLinkRewardType)
            || !r.require("ssNeedCount", info.ssNeedCount)
            || !table::requireRawPoint(r, "ucAppLinkReward_PointType", "siAppLinkReward_PointValue",
                "siAppLinkReward_PointParam", info.reward))
            return false;
        // Records without a positive number, a positive value or a point type are passed over, but
        // still return true, so they don't count as a failure.
        if (info.siInviteRewardUniqueNumber > 0 && info.reward.value > 0 && info.reward.type != 0)
            SetInfo(info.siInviteRewardUniqueNumber, info);
        return true;
    });
}

const ST_AppLinkRewardInfo* CAppLinkRewardInfoMgr::GetAppLinkRewardInfo(std::int32_t number) const
{
    return entryOf(m_rewards, number);
}
