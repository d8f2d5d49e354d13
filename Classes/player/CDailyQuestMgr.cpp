/*
 * Keeps one status per daily quest type and decides when its reward may be taken. Deeds raise the
 * count through IncreaseDailyQuestClearCount, while other quests depend on the hour, an active
 * crystal ticket or the VIP level. GetDailyQuest_RewardReceive works out the reward but does not
 * mark it as received; SetDailyQuestCompleteStatus has to do that afterwards, or the same reward
 * is due again. A received status lapses when the next game day starts.
 */
#include "player/CDailyQuestMgr.h"

#include "data/DailyQuestInfoMgr.h"
#include "data/Lookup.h"
#include "data/PlayerInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "player/GameDay.h"

// Quests that wait for their hours on the server's clock, not for deeds. The doors open a minute early.
struct TimeWindow {
    int type;
    int firstHour;
    // Included to its last minute: noon with 12 and 13 is open from 11:59 until 13:59.
    int lastHour;
};

static constexpr TimeWindow kTimeWindows[] = {
    {QUEST_NOON, 12, 13},
    {QUEST_EVENING, 18, 19},
    {QUEST_NIGHT, 21, 23},
    {QUEST_MORNING, 8, 9},
};

// Hours are compared within one day, so a window cannot run past midnight, and one that starts at
// hour 0 would get no early minute.
static bool isOpenAt(int type, std::time_t now)
{
    const std::tm clock = serverWallClock(now);
    return std::any_of(std::begin(kTimeWindows), std::end(kTimeWindows), [&](const TimeWindow& window) {
        return window.type == type
            && ((clock.tm_hour >= window.firstHour && clock.tm_hour <= window.lastHour)
                || (clock.tm_hour == window.firstHour - 1 && clock.tm_min == 59));
    });
}

// Depends on the order of the quest numbers: a type placed between QUEST_MAP and
// QUEST_FOREST_ATTACK counts deeds automatically.
static bool isCounted(int type)
{
    return (type >= QUEST_MAP && type <= QUEST_FOREST_ATTACK) || type == QUEST_PROVING_MAP
        || type == QUEST_STAMINA_CHARGE;
}

// Only a received status can lapse; with receiveTime 0 the progress stays.
static bool isOver(const ST_DailyQuestStatus& status, std::time_t now)
{
    return status.receiveTime > 0 && status.receiveTime < gameDayStart(now);
}

static const ST_DailyQuestInfo* findInfo(const CInfos* infos, int type)
{
    return infos ? infos->dailyQuests->GetDailyQuestInfo(static_cast<std::uint8_t>(type)) : nullptr;
}

bool CDailyQuestMgr::SCHEDULE_EACH_05_AM_A_DAY()
{
    Init();
    return true;
}

void CDailyQuestMgr::UpdateDailyQuestStatus(std::time_t now)
{
    std::erase_if(statuses_, [&](const auto& entry) { return isOver(entry.second, now); });
}

// Changes nothing, so it treats a lapsed status as absent instead of erasing it.
bool CDailyQuestMgr::CanIncreaseDailyQuestClearCount(int type, std::time_t now) const
{
    const ST_DailyQuestInfo* info = findInfo(infos_.get(), type);
    const ST_DailyQuestStatus* status = GetDailyQuestStatus(type);
    return info && (!status || isOver(*status, now) || status->clearCount < info->ucDailyQuestClearCount);
}

bool CDailyQuestMgr::IncreaseDailyQuestClearCount(int type, int count, std::time_t now)
{
    // Erases a lapsed status, so that the count below starts from 0 and not from the previous
    // day's.
    UpdateDailyQuestStatus(now);
    if (count < 1 || !CanIncreaseDailyQuestClearCount(type, now))
        return false;
    // Not null, since CanIncreaseDailyQuestClearCount has just found the same entry.
    const int limit = findInfo(infos_.get(), type)->ucDailyQuestClearCount;
    ST_DailyQuestStatus& status = statuses_[type];
    status.type = static_cast<std::uint8_t>(type);
    // Summed in 64 bits and cut to the limit before narrowing: 8 plus 5 with a limit of 10 gives
    // 10.
    status.clearCount =
        static_cast<std::uint8_t>(std::min<std::int64_t>(std::int64_t{status.clearCount} + count, limit));
    return true;
}

// Passes grow with the VIP level, so a level gained during the day pays once more.
static bool vipReward(
    const CVIPInfoMgr& vip, int vipLevel, const ST_DailyQuestStatus* status, ST_Point& reward0, ST_Point& reward1)
{
    const ST_VIPInfo* info = vipLevel > 0 ? vip.GetVIPInfo(static_cast<std::uint8_t>(vipLevel)) : nullptr;
    // Level 4 pays after a receipt at level 3, but not after one at level 4.
    if (!info || (status && status->vipLevel >= vipLevel) || info->usDailyPassTicketCount == 0)
        return false;
    // Only the amounts are replaced; the kinds of reward come from the quest's entry. Without
    // special passes the second amount stays as it was there.
    reward0.value = info->usDailyPassTicketCount;
    if (info->usDailySpecialPassTicketCount > 0)
        reward1.value = info->usDailySpecialPassTicketCount;
    return true;
}

// Once a status exists, only counted quests can be due, and only before their receipt. That is why
// a timed quest pays once: its receipt creates the status.
bool CDailyQuestMgr::isRewardDue(int type, int clearCount, std::time_t now, bool isCrystalTicketActive) const
{
    if (const ST_DailyQuestStatus* status = GetDailyQuestStatus(type))
        return status->receiveTime == 0 && isCounted(type) && status->clearCount >= clearCount;
    return isOpenAt(type, now) || (type == QUEST_CRYSTAL_TICKET && isCrystalTicketActive);
}

bool CDailyQuestMgr::GetDailyQuest_RewardReceive(int type, std::time_t now, int vipLevel, bool isCrystalTicketActive,
    int& rewardedVipLevel, ST_Point& reward0, ST_Point& reward1, std::int64_t playerExp)
{
    // Cleared before any check, so a refusal leaves no reward in the caller's variables.
    rewardedVipLevel = 0;
    reward0.Init();
    reward1.Init();
    UpdateDailyQuestStatus(now);
    const ST_DailyQuestInfo* info = findInfo(infos_.get(), type);
    if (!info || (type != QUEST_VIP && !isRewardDue(type, info->ucDailyQuestClearCount, now, isCrystalTicketActive)))
        return false;

    // Works on copies, because the second reward may still be refused after the first was
    // adjusted.
    ST_Point rewards[] = {info->rewards[0], info->rewards[1]};
    if (type == QUEST_VIP && !vipReward(*infos_->vip, vipLevel, GetDailyQuestStatus(type), rewards[0], rewards[1]))
        return false;
    for (ST_Point& reward : rewards)
        if (!fitPlayerExpReward(infos_->players.get(), playerExp, reward))
            return false;
    rewardedVipLevel = type == QUEST_VIP ? vipLevel : 0;
    reward0 = rewards[0];
    reward1 = rewards[1];
    return true;
}

void CDailyQuestMgr::SetDailyQuestCompleteStatus(int type, std::time_t time, int vipLevel)
{
    ST_DailyQuestStatus& status = statuses_[type];
    // Type 0 marks a record that the lookup has just created, for a quest that never counted
    // deeds.
    if (status.type == 0) {
        status.type = static_cast<std::uint8_t>(type);
        status.clearCount = 1;
    }
    status.receiveTime = static_cast<std::int32_t>(time);
    if (type == QUEST_VIP)
        status.vipLevel = vipLevel;
}

const ST_DailyQuestStatus* CDailyQuestMgr::GetDailyQuestStatus(int type) const
{
    return entryOf(statuses_, type);
}

int CDailyQuestMgr::GetDailyQuestClearCount(int type) const
{
    const ST_DailyQuestStatus* status = GetDailyQuestStatus(type);
    return status ? status->clearCount : 0;
}

// Replaces any status of the same type, count and receipt included.
void CDailyQuestMgr::AddDailyQuestStatus(const ST_DailyQuestStatus& status)
{
    statuses_[int{status.type}] = status;
}

// Cuts experience to what still fits below the maximum: with a maximum of 1000 and 950 reached, 80
// becomes 50. At the maximum the 80 turn into tower medals instead. Other rewards pass unchanged,
// and false comes only from a missing level table.
bool fitPlayerExpReward(const PlayerInfoMgr* levels, std::int64_t playerExp, ST_Point& reward)
{
    if (reward.type != POINT_PLAYER_EXP || reward.value <= 0)
        return true;
    if (!levels)
        return false;
    const std::int64_t room = levels->GetMaxExp() - playerExp;
    if (room <= 0)
        reward.type = POINT_TOWER_MEDAL;
    else
        reward.value = static_cast<std::int32_t>(std::min<std::int64_t>(reward.value, room));
    return true;
}
