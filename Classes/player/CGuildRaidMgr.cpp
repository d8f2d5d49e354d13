/*
 * Keeps the raid state of one guild, spot by spot: a status with boss life and current holder, the
 * members who have fought there, and the end time of each buff. A spot is opened, then a player
 * waits, enters and finally ends, exits or times out, which frees it for the next one. The Can_
 * methods answer with codes and change nothing; the methods that act repeat only part of those
 * checks, so ask first. Statuses, members and buffs sit in separate maps under the same spot
 * number, and a spot counts as known only while it has a status.
 */
#include "player/CGuildRaidMgr.h"

#include "data/Lookup.h"

// Seconds, as it is added to a time_t start. A battle begun at 1000 ends at 1180.
constexpr std::time_t kBattleLimit = 180;

// Guards the index into endTimes, so test a buff type here before using it as a subscript.
static bool isBuff(int buffType)
{
    return buffType >= 0 && buffType < kRaidBuffTypes;
}

// Boss life, phase and the start times stay as they were. Old start times do no harm because
// deadline looks at the state before it reads one.
static void release(ST_GuildRaidStatus& status)
{
    status.holder.Init();
    status.state = RAID_OPEN;
}

void CGuildRaidMgr::Init()
{
    ClearRaidStatus();
    ClearJoinMember();
}

// Leaves the member lists alone, which is why Init clears those separately.
void CGuildRaidMgr::ClearRaidStatus()
{
    statuses_.clear();
    buffs_.clear();
}

ST_GuildRaidStatus* CGuildRaidMgr::GetGuildRaidStatus(int spot)
{
    return entryOf(statuses_, spot);
}

const ST_GuildRaidStatus* CGuildRaidMgr::GetGuildRaidStatus(int spot) const
{
    return entryOf(statuses_, spot);
}

std::int64_t CGuildRaidMgr::GetGuildRaidBossLife(int spot) const
{
    const ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    return status ? status->bossLife : 0;
}

// 0 can mean "holds no spot" because AddGuildRaidStatus refuses spot 0.
int CGuildRaidMgr::GetGuildRaidSpotID(std::int64_t player) const
{
    for (const auto& [spot, status] : statuses_)
        if (player > 0 && status.holder.uniqueNumber == player)
            return spot;
    return 0;
}

bool CGuildRaidMgr::AddGuildRaidStatus(const ST_GuildRaidStatus& status)
{
    const int spot = status.spot;
    if (spot == 0)
        return false;
    // emplace keeps the status of a spot that is already known, so only a new entry needs its
    // nickname terminated, and that is done on the stored copy because the argument is const.
    if (const auto [added, isNew] = statuses_.emplace(spot, status); isNew)
        terminate(added->second.holder.nickName);
    // Runs for known spots too. For a new one, the subscript also creates the empty list without
    // which AddGuildRaidJoinMember and Enter_Player_GuildRaid return false.
    members_[spot].clear();
    return true;
}

// The first opening of a spot creates its status, member list and buff record. A later one resets
// the existing status but keeps clearCount and the buff end times.
bool CGuildRaidMgr::Open_GuildRaid(const ST_GuildRaidStatus& opened)
{
    const int spot = opened.spot;
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status) {
        if (!AddGuildRaidStatus(opened))
            return false;
        ST_GuildRaidBuffStatus buffs;
        buffs.spot = opened.spot;
        buffs_.emplace(spot, buffs);
        return true;
    }
    // A spot in waiting or battle cannot be reopened under its holder.
    if (status->state != RAID_OPEN && status->state != RAID_CLEARED)
        return false;
    // Incomplete values leave the old status in place, yet the member list below is still emptied
    // and the result is true.
    if (opened.bossLife >= 0 && opened.phase != 0 && opened.openTime > 0) {
        status->bossLife = opened.bossLife;
        status->phase = opened.phase;
        status->openTime = opened.openTime;
        status->waitStartTime = status->battleStartTime = 0;
        status->state = RAID_OPEN;
    }
    members_[spot].clear();
    return true;
}

// A negative bossLife means no news: nothing changes and the result is still true. Any other value
// also releases the holder. Life 0 leaves the spot in RAID_OPEN; marking it cleared is the
// separate step Clear_GuildRaid, which has to come after this.
bool CGuildRaidMgr::Update_GuildRaidStatus(int spot, std::int64_t bossLife, int phase)
{
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status)
        return false;
    if (bossLife >= 0) {
        status->bossLife = bossLife;
        status->phase = static_cast<std::uint8_t>(phase);
        release(*status);
    }
    return true;
}

// Needs the boss life to be down to 0 already. Each successful call adds one to clearCount, so
// call it once per kill.
bool CGuildRaidMgr::Clear_GuildRaid(int spot)
{
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status || status->bossLife > 0)
        return false;
    status->holder.Init();
    status->state = RAID_CLEARED;
    status->waitStartTime = status->battleStartTime = 0;
    ++status->clearCount;
    return true;
}

int CGuildRaidMgr::Can_EnterWaitGuildRaid(std::int64_t player, int spot) const
{
    if (player <= 0 || spot <= 0)
        return 0;
    const ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status)
        return 6;
    const bool isHeld = status->state == RAID_WAITING || status->state == RAID_BATTLE;
    // The holder gets 1 again while waiting or fighting, so they can come back. Anyone else gets 2
    // then, as does everybody on a cleared spot.
    return status->state == RAID_OPEN || (isHeld && status->holder.uniqueNumber == player) ? 1 : 2;
}

// Replaces whoever holds the spot without asking, so check Can_EnterWaitGuildRaid for 1 first. A
// time of 0 or less changes nothing but still returns true.
bool CGuildRaidMgr::Enter_Wait_Player_GuildRaid(int spot, const ST_PlayerBasic& player, std::time_t time)
{
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status || !player.isValid())
        return false;
    if (time > 0) {
        status->holder = player;
        terminate(status->holder.nickName);
        status->waitStartTime = static_cast<std::int32_t>(time);
        status->state = RAID_WAITING;
    }
    return true;
}

int CGuildRaidMgr::Can_EnterGuildRaid(std::int64_t player, int spot) const
{
    if (player <= 0 || spot <= 0)
        return 0;
    const ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status)
        return 6;
    // The bool becomes 1 or 0, so a player who is not the holder gets the same 0 as an invalid id.
    return status->holder.uniqueNumber == player && (status->state == RAID_WAITING || status->state == RAID_BATTLE);
}

bool CGuildRaidMgr::Enter_Player_GuildRaid(int spot, std::int64_t player, std::time_t time)
{
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    auto* members = entryOf(members_, spot);
    if (!status || !members || player <= 0 || status->holder.uniqueNumber != player)
        return false;
    // Negative times become 0, which below means the entry is counted but the state and clocks
    // stay put.
    const auto now = static_cast<std::int32_t>(std::max<std::time_t>(time, 0));
    if (now > 0) {
        status->battleStartTime = now;
        status->waitStartTime = 0;
        status->state = RAID_BATTLE;
    }
    ST_GuildRaid_JoinMemeber* member = GetGuildRaidJoinMember(spot, player);
    if (!member) {
        // Damage 0, first entry, entered now. Entering at 1000 and again at 1500 leaves an
        // enterCount of 2 and a lastEnterTime of 1500.
        members->push_back({player, 0, 1, now});
        return true;
    }
    ++member->enterCount;
    if (now > 0)
        member->lastEnterTime = now;
    return true;
}

bool CGuildRaidMgr::Exit_Player_GuildRaid(int spot, std::int64_t player)
{
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    if (!status || player <= 0 || status->holder.uniqueNumber != player)
        return false;
    release(*status);
    return true;
}

// When the stage that the spot is in ends; 0 while nobody holds it.
static std::time_t deadline(const ST_GuildRaidStatus* status, std::time_t waitLimit, std::time_t battleLimit)
{
    if (status && status->state == RAID_WAITING)
        return status->waitStartTime + waitLimit;
    if (status && status->state == RAID_BATTLE)
        return status->battleStartTime + battleLimit;
    return 0;
}

bool CGuildRaidMgr::Exit_Player_GuildRaid_TimeOut(int spot, std::int64_t& player, std::time_t now)
{
    player = 0;
    const ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    const std::time_t end = deadline(status, kWaitLimit, kBattleLimit);
    // The deadline itself is still in time: with an end of 1180, the player stays at 1180 and is
    // put out at 1181.
    if (end == 0 || now <= end)
        return false;
    // Has to be read before the exit, which resets the holder. The caller learns from it who was
    // put out.
    player = status->holder.uniqueNumber;
    return Exit_Player_GuildRaid(spot, player);
}

std::time_t CGuildRaidMgr::GetGuildRaidJoinMemberTimeOut(int spot) const
{
    // Uses ten times the limits that Exit_Player_GuildRaid_TimeOut applies: a battle begun at 1000
    // gives 2800 here, not 1180.
    return deadline(GetGuildRaidStatus(spot), 10 * kWaitLimit, 10 * kBattleLimit);
}

bool CGuildRaidMgr::End_Player_GuildRaid(
    int spot, std::int64_t player, std::int64_t damage, std::int64_t bossLife, int phase)
{
    ST_GuildRaidStatus* status = GetGuildRaidStatus(spot);
    // A spot without a valid holder still accepts the report, so damage that arrives after a
    // timeout is counted. While someone holds it, only that player may report.
    if (!status || player <= 0 || damage < 0 || (status->holder.isValid() && status->holder.uniqueNumber != player))
        return false;
    // Comes after the holder check because it releases the spot. The new boss life is kept even
    // when the player is not in the member list and the result is false.
    Update_GuildRaidStatus(spot, bossLife, phase);
    ST_GuildRaid_JoinMemeber* member = GetGuildRaidJoinMember(spot, player);
    if (member)
        member->damage += damage;
    return member != nullptr;
}

// Does not look for the player first. GetGuildRaidJoinMember returns the first match, so a second
// entry would stay hidden behind it; test isExistJoinMember before adding.
bool CGuildRaidMgr::AddGuildRaidJoinMember(int spot, const ST_GuildRaid_JoinMemeber& member)
{
    auto* members = entryOf(members_, spot);
    if (members)
        members->push_back(member);
    return members != nullptr;
}

// The pointer goes into the spot's list, so adding or deleting a member there can invalidate it.
ST_GuildRaid_JoinMemeber* CGuildRaidMgr::GetGuildRaidJoinMember(int spot, std::int64_t player)
{
    auto* members = player > 0 ? entryOf(members_, spot) : nullptr;
    if (!members)
        return nullptr;
    const auto it = std::find_if(
        members->begin(), members->end(), [&](const auto& member) { return member.uniqueNumber == player; });
    return it == members->end() ? nullptr : &*it;
}

bool CGuildRaidMgr::isExistJoinMember(int spot, std::int64_t player) const
{
    return const_cast<CGuildRaidMgr*>(this)->GetGuildRaidJoinMember(spot, player) != nullptr;
}

bool CGuildRaidMgr::DeleteGuildRaidJoinMember(std::int64_t player)
{
    // Erasing changes a spot's list and not the map being walked, so the loop stays valid. The
    // pointer difference gives the member's index. A spot that the player holds stays held.
    for (auto& [spot, members] : members_)
        if (const auto* member = GetGuildRaidJoinMember(spot, player))
            members.erase(members.begin() + (member - members.data()));
    return true;
}

bool CGuildRaidMgr::AddGuildRaidBuffStatus(const ST_GuildRaidBuffStatus& status)
{
    // False for a spot without a status and for one that already has a buff record, which is kept.
    return GetGuildRaidStatus(status.spot) && buffs_.emplace(int{status.spot}, status).second;
}

bool CGuildRaidMgr::AddGuildRaidBuffStatus(int spot, int buffType, std::time_t endTime)
{
    if (!GetGuildRaidStatus(spot) || !isBuff(buffType))
        return false;
    ST_GuildRaidBuffStatus& buffs = buffs_[spot];
    buffs.spot = static_cast<std::uint8_t>(spot);
    // 0 is let through because the methods that end a buff write it; a negative time leaves the
    // stored one alone.
    if (endTime >= 0)
        buffs.endTimes[buffType] = static_cast<std::int32_t>(endTime);
    return true;
}

bool CGuildRaidMgr::Set_Guild_Raid_Buff_EndDateTime(int spot, int buffType, std::time_t time)
{
    return time > 0 && AddGuildRaidBuffStatus(spot, buffType, time);
}

std::time_t CGuildRaidMgr::GetGuildRaidBuffEndDateTime(int spot, int buffType) const
{
    const ST_GuildRaidBuffStatus* buffs = entryOf(buffs_, spot);
    return buffs && isBuff(buffType) ? buffs->endTimes[buffType] : 0;
}

const ST_GuildRaidBuffStatus* CGuildRaidMgr::GetGuildRaidBuffEndDateTimeList(int spot) const
{
    return GetGuildRaidStatus(spot) ? entryOf(buffs_, spot) : nullptr;
}

int CGuildRaidMgr::Can_Guild_Raid_Use_Buff(int spot, int buffType, std::time_t now) const
{
    if (spot <= 0 || !isBuff(buffType) || now < 1)
        return 0;
    if (GetGuildRaidBossLife(spot) <= 0)
        return 4;
    // A buff can be used again from its end time on: with an end of 500, 499 gives 2 and 500 gives
    // 1.
    return now < GetGuildRaidBuffEndDateTime(spot, buffType) ? 2 : 1;
}

bool CGuildRaidMgr::Guild_Raid_Use_Buff(int spot, int buffType, int duration, std::time_t now)
{
    // Compares with 1 because the refusals 2 and 4 would also count as true. This keeps a running
    // buff from being overwritten. Used at 1000 for 600, it ends at 1600.
    return duration > 0 && Can_Guild_Raid_Use_Buff(spot, buffType, now) == 1
        && AddGuildRaidBuffStatus(spot, buffType, now + duration);
}

bool CGuildRaidMgr::GuildRaid_Buff_End(int spot, int buffType)
{
    return GetGuildRaidBossLife(spot) != 0 && GetGuildRaidBuffEndDateTime(spot, buffType) > 0
        && AddGuildRaidBuffStatus(spot, buffType, 0);
}

bool CGuildRaidMgr::Can_GuildRaid_Buff_TimeOut(int spot, int buffType, std::time_t now) const
{
    const std::time_t end = GetGuildRaidBuffEndDateTime(spot, buffType);
    // An end of 0 marks a buff that is not running, so it cannot time out again after
    // GuildRaid_Buff_TimeOut has written 0.
    return end > 0 && end < now;
}

bool CGuildRaidMgr::GuildRaid_Buff_TimeOut(int spot, int buffType, std::time_t now)
{
    return Can_GuildRaid_Buff_TimeOut(spot, buffType, now) && AddGuildRaidBuffStatus(spot, buffType, 0);
}
