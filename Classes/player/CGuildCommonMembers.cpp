/*
 * Keeps the member list and the guild's count in step as players join, leave, are expelled or
 * change rank, and picks a new master when the old one is gone. Joining goes through addMember and
 * leaving through expel, which clears the member's deck, mercenaries and raid entry as well.
 * Rights are judged by the acting player's own record, while the ranks of others come from
 * members_, so a handover by the master must write both. Absence is measured by the last
 * connection, against the phone's clock or a time passed in.
 */
#include "lib/CLocalTimer.h"
#include "lib/Edition.h"
#include "player/CGuildCommon.h"
#include "player/GameDay.h"
#include "player/Player.h"

#include <optional>

constexpr int kSubMasterLimit = 5; // not in the domestic edition
constexpr std::time_t kMasterAbsence = 6 * kDaySeconds; // after it somebody else may lead
// The same span also decides which successors count as active when a master is expelled.
constexpr std::time_t kMemberAbsence = 29 * kDaySeconds; // after it a member may be expelled

// Decks and mercenaries stay; only the list and its count start over.
void CGuildCommon::Init_GuildMember()
{
    members_.clear();
    data_.memberCount = 0;
}

const ST_GuildMember* CGuildCommon::GetGuildMember(std::int64_t member) const
{
    return const_cast<CGuildCommon*>(this)->findMember(member);
}

ST_GuildMember* CGuildCommon::findMember(std::int64_t member)
{
    const auto it = member > 0 ? members_.find(member) : members_.end();
    return it == members_.end() ? nullptr : &it->second;
}

const char* CGuildCommon::GetGuildMasterNickName() const
{
    for (const auto& [id, member] : members_)
        if (member.position == GUILD_MASTER)
            return member.player.nickName;
    return nullptr;
}

bool CGuildCommon::Register_GuildMember(const ST_GuildMember& member, bool count)
{
    const std::int64_t id = member.player.uniqueNumber;
    if (id <= 0 || !members_.emplace(id, member).second)
        return false;
    terminate(members_.at(id).player.nickName);
    if (count)
        ++data_.memberCount;
    return true;
}

bool CGuildCommon::addMember(const ST_PlayerBasic& player)
{
    ST_GuildMember member;
    member.player = player;
    member.position = GUILD_MEMBER;
    // A last connection of zero would make the newcomer look long absent and put him up for
    // expulsion.
    member.joinTime = member.lastConnectionTime = static_cast<std::int32_t>(CLocalTimer::deviceTime());
    return Register_GuildMember(member, true);
}

bool CGuildCommon::Unregister_GuildMember(std::int64_t member)
{
    if (!CInfoMgr::GetInstance()->GetLastInfos() || !GetGuildMember(member))
        return false;
    forget(member);
    // The count may have come with a guild record, apart from the list, so it is kept from going
    // below zero.
    if (data_.memberCount > 0)
        --data_.memberCount;
    return true;
}

void CGuildCommon::forget(std::int64_t member)
{
    defenseDecks_.erase(member);
    // Removes all heroes of this owner, as erase by key does in a multimap.
    mercenaries_.erase(member);
    members_.erase(member);
}

bool CGuildCommon::Guild_PlayerData_Update(const ST_PlayerBasic& player)
{
    ST_GuildMember* member = findMember(player.uniqueNumber);
    if (!member)
        return false;
    // Only the player's data is replaced; rank, join time and contribution stay. The raid rewards
    // get the copy after its name is closed.
    member->player = player;
    terminate(member->player.nickName);
    raidRewards_.SetPlayerBasic(member->player);
    return true;
}

bool CGuildCommon::Guild_Member_Seen(const ST_PlayerBasic& player, std::time_t time)
{
    if (!Guild_PlayerData_Update(player))
        return false;
    // The update above has just found this member, so the pointer isn't null.
    findMember(player.uniqueNumber)->lastConnectionTime = static_cast<std::int32_t>(time);
    return true;
}

bool CGuildCommon::Guild_ContributionIn7Days_Set(std::int64_t member, int value)
{
    ST_GuildMember* found = findMember(member);
    if (found)
        found->contributionIn7Days = value;
    return found != nullptr;
}

int CGuildCommon::Can_Guild_Join(const Player& player) const
{
    // A full guild answers 5 before its join option is looked at. Can_Guild_Join_Request looks at
    // the option first, so a guild both full and closed gives 5 here and 3 there.
    if (GetGuildMemberNum() >= kGuildMemberLimit)
        return 5;
    switch (data_.joinOption) {
    case GUILD_JOIN_OPEN:
        if (player.purse.level < data_.joinLevel)
            return 2;
        return player.Can_Guild_Join(data_.uniqueNumber, data_.joinLevel);
    case GUILD_JOIN_BY_REQUEST:
        return 4;
    case GUILD_JOIN_CLOSED:
        return 3;
    default:
        return 0;
    }
}

int CGuildCommon::Can_Guild_Join_Request(const Player& player) const
{
    switch (data_.joinOption) {
    case GUILD_JOIN_OPEN:
        return 4;
    case GUILD_JOIN_BY_REQUEST:
        if (player.purse.level < data_.joinLevel)
            return 2;
        return GetGuildMemberNum() >= kGuildMemberLimit ? 5 : 1;
    case GUILD_JOIN_CLOSED:
        return 3;
    default:
        return 0;
    }
}

// The server has let the player in: the guild's join option no longer matters.
bool CGuildCommon::Guild_Join(Player& player)
{
    if (!player.Can_Guild_Join(data_.uniqueNumber, data_.joinLevel))
        return false;
    // Who was expelled earlier is still listed here.
    forget(player.profile.uniqueNumber);
    // The limit is tested after the old entry is gone, so someone coming back doesn't count twice.
    // The player's own record is changed last, once he is listed.
    return GetGuildMemberNum() < kGuildMemberLimit && addMember(player.GetPlayerBasic())
        && player.Guild_Join(data_.uniqueNumber, GUILD_MEMBER);
}

bool CGuildCommon::Can_Guild_Join_Allow(const Player& player, std::int64_t applicant) const
{
    return applicant > 0 && GetGuildMemberNum() < kGuildMemberLimit && !GetGuildMember(applicant)
        && positionOf(player) == GUILD_MASTER;
}

bool CGuildCommon::Guild_Join_Allow(const Player& player, const ST_PlayerBasic& applicant)
{
    return Can_Guild_Join_Allow(player, applicant.uniqueNumber) && addMember(applicant);
}

int CGuildCommon::Can_Guild_Withdrawal(const Player& player, std::time_t time, int& income) const
{
    income = 0;
    if (!isMember(player))
        return 0;
    const std::int64_t id = player.profile.uniqueNumber;
    // Whoever acts may not be in the list yet, so he is subtracted only if he is. A master alone
    // in the list gives 1 - 1 = 0 others and may leave; with a second member he can't.
    const int others = GetGuildMemberNum() - (GetGuildMember(id) ? 1 : 0);
    if (positionOf(player) == GUILD_MASTER && others > 0)
        return 2;
    income = GetGuildMercenary_Income(id, time);
    return 1;
}

bool CGuildCommon::Guild_Withdrawal(Player& player, std::time_t time)
{
    int income = 0;
    if (Can_Guild_Withdrawal(player, time, income) != 1)
        return false;
    expel(player.profile.uniqueNumber);
    return player.Guild_Withdrawal();
}

void CGuildCommon::expel(std::int64_t member)
{
    Unregister_GuildMember(member);
    // Done whether or not the member was still listed.
    raid_.DeleteGuildRaidJoinMember(member);
}

bool CGuildCommon::Can_Guild_KickOut(const Player& player, std::int64_t member, std::time_t time, int& income) const
{
    income = 0;
    if (positionOf(player) != GUILD_MASTER || member == player.profile.uniqueNumber || !GetGuildMember(member))
        return false;
    // Worked out while the member's mercenaries are still registered, as expelling erases them.
    income = GetGuildMercenary_Income(member, time);
    return true;
}

bool CGuildCommon::Guild_KickOut(const Player& player, std::int64_t member, std::time_t time)
{
    int income = 0;
    if (!Can_Guild_KickOut(player, member, time, income))
        return false;
    expel(member);
    return true;
}

bool CGuildCommon::Can_GuildMember_KickOut(std::int64_t member, std::time_t time, int& income) const
{
    income = 0;
    if (!CInfoMgr::GetInstance()->GetLastInfos() || !GetGuildMember(member))
        return false;
    income = GetGuildMercenary_Income(member, time);
    return true;
}

bool CGuildCommon::GuildMember_KickOut(std::int64_t member, std::time_t time)
{
    int income = 0;
    if (!Can_GuildMember_KickOut(member, time, income))
        return false;
    expel(member);
    return true;
}

bool CGuildCommon::Exist_GuildMember_KickOut_NotConnected(std::int64_t& member, int& position) const
{
    member = position = 0;
    // Someone last seen exactly 29 days ago is kept; a second more and he is found.
    const std::time_t oldest = CLocalTimer::deviceTime() - kMemberAbsence;
    const auto it = std::find_if(
        members_.begin(), members_.end(), [&](const auto& entry) { return entry.second.lastConnectionTime < oldest; });
    if (it == members_.end())
        return false;
    member = it->first;
    position = it->second.position;
    return true;
}

int CGuildCommon::countSubMasters() const
{
    return static_cast<int>(std::count_if(
        members_.begin(), members_.end(), [](const auto& entry) { return entry.second.position == GUILD_SUB_MASTER; }));
}

bool CGuildCommon::Can_Guild_Position_Change(const Player& player, std::int64_t member, int position) const
{
    if (position < GUILD_MEMBER || position > GUILD_MASTER || member == player.profile.uniqueNumber
        || !GetGuildMember(member) || positionOf(player) != GUILD_MASTER)
        return false;
    // With four sub-masters a fifth can be named, with five nobody more. The domestic edition has
    // no such limit.
    return !IS_GLOBAL_VERSION || position != GUILD_SUB_MASTER || countSubMasters() < kSubMasterLimit;
}

bool CGuildCommon::Guild_Position_Change(Player& player, std::int64_t member, int position)
{
    if (!Can_Guild_Position_Change(player, member, position))
        return false;
    findMember(member)->position = static_cast<std::uint8_t>(position);
    if (position == GUILD_MASTER) {
        if (ST_GuildMember* self = findMember(player.profile.uniqueNumber))
            self->position = GUILD_MEMBER;
        // positionOf reads this record, so without the change the old master would still pass as
        // master.
        player.guild.position = GUILD_MEMBER;
    }
    return true;
}

bool CGuildCommon::Can_GuildMasterChange_NotConnected(std::int64_t& oldMaster, std::int64_t& newMaster) const
{
    oldMaster = newMaster = 0;
    const std::time_t oldest = CLocalTimer::deviceTime() - kMasterAbsence;
    const auto master = std::find_if(
        members_.begin(), members_.end(), [](const auto& entry) { return entry.second.position == GUILD_MASTER; });
    if (master == members_.end() || master->second.lastConnectionTime >= oldest)
        return false;

    // Sub-masters come first, and a plain member is considered only when no sub-master was seen
    // within the six days. Within a rank the earliest join wins, and of two equal join times the
    // lower id, since the comparison is strict.
    for (const int position : {GUILD_SUB_MASTER, GUILD_MEMBER}) {
        const ST_GuildMember* senior = nullptr;
        for (const auto& [id, member] : members_)
            if (member.position == position && member.lastConnectionTime >= oldest
                && (!senior || member.joinTime < senior->joinTime))
                senior = &member;
        if (senior) {
            oldMaster = master->first;
            newMaster = senior->player.uniqueNumber;
            return true;
        }
    }
    return false;
}

bool CGuildCommon::GuildMasterChange_NotConnected(std::int64_t oldMaster, std::int64_t newMaster)
{
    ST_GuildMember* from = findMember(oldMaster);
    ST_GuildMember* to = findMember(newMaster);
    // Both are looked up before either rank changes, so a missing successor can't leave the guild
    // without a master.
    if (!from || !to)
        return false;
    from->position = GUILD_MEMBER;
    to->position = GUILD_MASTER;
    return true;
}

bool CGuildCommon::Can_GuildMasterChange_KickOut(
    std::int64_t master, std::int64_t& successor, std::time_t time, int& income) const
{
    // Whoever joined before all of his rank seen so far is the candidate of his rank and activity.
    struct Rank {
        std::optional<std::int32_t> earliestJoin;
        std::int64_t active = 0;
        std::int64_t inactive = 0;
    };
    Rank subMasters;
    Rank plain;
    for (const auto& [id, member] : members_) {
        if (member.position != GUILD_SUB_MASTER && member.position != GUILD_MEMBER)
            continue;
        Rank& rank = member.position == GUILD_SUB_MASTER ? subMasters : plain;
        // Members come in order of id. Say 7 joined on day 10 and is active, 8 on day 5 and is
        // not, 9 on day 7 and is: 7 becomes the active candidate, 8 the inactive one, and 9 is
        // passed over because day 5 is earlier.
        if (rank.earliestJoin && member.joinTime >= *rank.earliestJoin)
            continue;
        rank.earliestJoin = int{member.joinTime};
        (member.lastConnectionTime >= time - kMemberAbsence ? rank.active : rank.inactive) = id;
    }
    successor = 0;
    // Activity outweighs rank: an active plain member comes before an inactive sub-master. With
    // nobody to choose from, successor stays 0.
    for (const std::int64_t candidate : {subMasters.active, plain.active, subMasters.inactive, plain.inactive})
        if (successor == 0)
            successor = candidate;
    return Can_GuildMember_KickOut(master, time, income);
}

bool CGuildCommon::GuildMasterChange_KickOut(std::int64_t master, std::int64_t successor, std::time_t time)
{
    int income = 0;
    // Asked before the ranks change, so a refused expulsion leaves the old master in place.
    if (!Can_GuildMember_KickOut(master, time, income))
        return false;
    // Zero means there is nobody to hand over to. The handover has to come first, since it needs
    // the old master still listed.
    if (successor != 0 && !GuildMasterChange_NotConnected(master, successor))
        return false;
    return GuildMember_KickOut(master, time);
}
