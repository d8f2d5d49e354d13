/*
 * Keeps the raid state of one guild in three maps that share the spot number as key: one for
 * status, one for buffs and one for the members who took part. The calls follow a visit to a spot:
 * a member first waits there, then enters, and leaves by an exit, a time-out or an end that
 * carries the damage dealt and the boss life and phase. The Can_ queries are const, so asking
 * changes nothing, and the calls that act are separate. Times come in as arguments.
 */
#pragma once

#include "player/GuildRecords.h"
#include <ctime>
#include <map>
#include <vector>

// The raid spots of one guild: boss, phase, who holds the spot, its buffs and who took part.
// A spot has buffs and members only when it has a status.
class CGuildRaidMgr {
public:
    // Where time_t counts seconds, a wait that starts at 1000 reaches this limit at 1060.
    static constexpr std::time_t kWaitLimit = 60; // to choose a team, before another member may

    void Init();
    void ClearRaidStatus();
    // Drops the member lists of all spots together with their keys; statuses_ and buffs_ stay as
    // they are.
    void ClearJoinMember() { members_.clear(); }

    bool AddGuildRaidStatus(const ST_GuildRaidStatus& status);
    bool Open_GuildRaid(const ST_GuildRaidStatus& status);
    bool Update_GuildRaidStatus(int spot, std::int64_t bossLife, int phase);
    bool Clear_GuildRaid(int spot);
    ST_GuildRaidStatus* GetGuildRaidStatus(int spot);
    const ST_GuildRaidStatus* GetGuildRaidStatus(int spot) const;
    std::int64_t GetGuildRaidBossLife(int spot) const;
    int GetGuildRaidSpotID(std::int64_t player) const; // the spot that the player holds

    int Can_EnterWaitGuildRaid(std::int64_t player, int spot) const;
    bool Enter_Wait_Player_GuildRaid(int spot, const ST_PlayerBasic& player, std::time_t time);
    int Can_EnterGuildRaid(std::int64_t player, int spot) const;
    bool Enter_Player_GuildRaid(int spot, std::int64_t player, std::time_t time);
    bool Exit_Player_GuildRaid(int spot, std::int64_t player);
    // The player is a non-const reference, so this call can write to the caller's variable.
    bool Exit_Player_GuildRaid_TimeOut(int spot, std::int64_t& player, std::time_t now);
    std::time_t GetGuildRaidJoinMemberTimeOut(int spot) const;
    bool End_Player_GuildRaid(int spot, std::int64_t player, std::int64_t damage, std::int64_t bossLife, int phase);

    bool AddGuildRaidJoinMember(int spot, const ST_GuildRaid_JoinMemeber& member);
    ST_GuildRaid_JoinMemeber* GetGuildRaidJoinMember(int spot, std::int64_t player);
    bool isExistJoinMember(int spot, std::int64_t player) const;
    bool DeleteGuildRaidJoinMember(std::int64_t player); // from every spot

    bool AddGuildRaidBuffStatus(const ST_GuildRaidBuffStatus& status);
    bool AddGuildRaidBuffStatus(int spot, int buffType, std::time_t endTime);
    bool Set_Guild_Raid_Buff_EndDateTime(int spot, int buffType, std::time_t time);
    std::time_t GetGuildRaidBuffEndDateTime(int spot, int buffType) const;
    const ST_GuildRaidBuffStatus* GetGuildRaidBuffEndDateTimeList(int spot) const;
    int Can_Guild_Raid_Use_Buff(int spot, int buffType, std::time_t now) const;
    bool Guild_Raid_Use_Buff(int spot, int buffType, int duration, std::time_t now);
    bool GuildRaid_Buff_End(int spot, int buffType);
    bool Can_GuildRaid_Buff_TimeOut(int spot, int buffType, std::time_t now) const;
    bool GuildRaid_Buff_TimeOut(int spot, int buffType, std::time_t now);

private:
    // Keyed by spot, as are the two maps below; a spot that goes must leave all three.
    std::map<int, ST_GuildRaidStatus> statuses_;
    std::map<int, ST_GuildRaidBuffStatus> buffs_;
    std::map<int, std::vector<ST_GuildRaid_JoinMemeber>> members_;
};
