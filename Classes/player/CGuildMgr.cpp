/*
 * Gives the rest of the program one entrance to guilds and guild wars, keyed by number. A guild
 * call finds the model in guilds_ and runs a lambda on it through withGuild, while war calls go to
 * wars_ under the same mutex_. Much of the checking is left to the models; what is added here is
 * input checks, locking and rules that need both guilds and wars. The lock flag tells whether the
 * call should take mutex_, so a method that already holds it passes false to the methods it calls.
 * Guilds are added by registration or founding and released when the last member leaves.
 */
#include "player/CGuildMgr.h"

#include "player/Player.h"

#include <optional>

using LQuindle::LLocker;

constexpr int kReservedGuilds = 30;

// Relies on the positions being numbered in order of rank, as do the comparisons with
// GUILD_SUB_MASTER in the raid and war code.
static bool isPosition(int position)
{
    return position >= GUILD_MEMBER && position <= GUILD_MASTER;
}

// Buff types count from 0, so kRaidBuffTypes itself is already out of range.
static bool isRaidBuff(int buffType)
{
    return buffType >= 0 && buffType < kRaidBuffTypes;
}

// Methods that act for a player take the guild from here, so the caller cannot name a different
// one. A number of 0 or less finds no guild.
static std::int64_t ownGuild(const Player& player)
{
    return player.guild.uniqueNumber;
}

// The result is that of wars_ alone; reserving room for guilds reports nothing.
bool CGuildMgr::Create()
{
    guilds_.reserve(kReservedGuilds);
    return wars_.Create();
}

// The lock covers only the search and is gone when the pointer is returned. Code that keeps using
// the guild while others may release it must hold mutex_ throughout and pass false, as
// Guild_Withdrawal does.
CGuildCommon* CGuildMgr::FindGuild(std::int64_t guild, bool lock) const
{
    // The optional stays empty when no lock is wanted; when filled, it releases the mutex on
    // return.
    std::optional<LLocker> locker;
    if (lock)
        locker.emplace(mutex_);
    return guild > 0 ? guilds_.find(guild) : nullptr;
}

// Numbers of 0 or less are refused because FindGuild would never return such a guild.
bool CGuildMgr::Register_Guild(const ST_GuildData& data, std::span<const std::int32_t> emblems, bool lock)
{
    const std::int64_t guild = data.uniqueNumber;
    if (guild <= 0)
        return false;
    std::optional<LLocker> locker;
    if (lock)
        locker.emplace(mutex_);
    // The new model is filled by the lambda, and its Create gets the emblem list separately from
    // the guild data.
    return guilds_.add(guild, [&](CGuildCommon& model) { return model.Create(data, emblems); });
}

bool CGuildMgr::Guild_Data_Register_OR_Update(std::int64_t guild, const ST_GuildData& data)
{
    // Both numbers must agree, otherwise one guild's data could be written over another's.
    if (guild != data.uniqueNumber)
        return false;
    // One lock spans the search and the registration, so two threads cannot both find the guild
    // absent and both add it.
    LLocker locker(mutex_);
    CGuildCommon* known = FindGuild(guild, false);
    // A guild first seen here starts with an empty emblem list, while a founded one starts with
    // kFoundingEmblems.
    return known ? known->Guild_Data_Update(data) : Register_Guild(data, {}, false);
}

// The data is written to out under the lock, so the caller has no need of a pointer to the model.
bool CGuildMgr::GetGuildData(std::int64_t guild, ST_GuildData& out) const
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.GetGuildData(out); });
}

// Founding touches both the guild list and the player, so one lock is held for the whole sequence
// and the inner calls are told not to lock.
bool CGuildMgr::Guild_Create(Player& player, const ST_GuildData& data)
{
    ST_GuildMember master;
    master.player = player.GetPlayerBasic();
    master.position = GUILD_MASTER;
    // Both times get the same value, so the founder's last connection is never earlier than the
    // joining.
    master.joinTime = master.lastConnectionTime = static_cast<std::int32_t>(Player::getCurrentTimeT());

    ST_GuildData founded = data;
    // Done on a copy because data is const, and before the checks, since each later step reads the
    // name from founded.
    terminate(founded.name);
    const EmblemIds emblems{founded.emblems[0], founded.emblems[1], founded.emblems[2]};
    LLocker locker(mutex_);
    // The order matters: the player's right to found is checked first, the guild must exist before
    // the founder can be entered as a member, and the first refusal ends the chain.
    return player.Can_Guild_Create(founded.name, founded.joinOption, founded.joinLevel, emblems)
        && Register_Guild(founded, kFoundingEmblems, false)
        && player.Guild_Create(founded.uniqueNumber, founded.name, founded.joinOption, founded.joinLevel, emblems)
        && Register_GuildMember(founded.uniqueNumber, master, true, false);
}

// Guild_Create calls this with lock false because it already holds the mutex.
bool CGuildMgr::Register_GuildMember(std::int64_t guild, const ST_GuildMember& member, bool count, bool lock)
{
    return withGuild(guild, lock, [&](CGuildCommon& model) { return model.Register_GuildMember(member, count); });
}

bool CGuildMgr::Init_GuildMember(std::int64_t guild)
{
    // The lambda returns true by itself, so the result tells only that the guild was reached. The
    // other Init_ methods that go through withGuild do the same.
    return withGuild(guild, true, [](CGuildCommon& model) {
        model.Init_GuildMember();
        return true;
    });
}

bool CGuildMgr::Guild_Join(Player& player, std::int64_t guild)
{
    // Someone who already belongs to a guild is turned away before the target guild is looked up.
    return !player.isGuildMember()
        && withGuild(guild, true, [&](CGuildCommon& model) { return model.Guild_Join(player); });
}

// The acting player decides which guild is meant; the applicant is only described by basic data
// and need not be present as a Player.
bool CGuildMgr::Guild_Join_Allow(Player& player, const ST_PlayerBasic& applicant)
{
    return withGuild(
        ownGuild(player), true, [&](CGuildCommon& guild) { return guild.Guild_Join_Allow(player, applicant); });
}

bool CGuildMgr::Guild_KickOut(Player& player, std::int64_t member)
{
    // The time is read here and passed in, so the model does not ask for the clock itself.
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Guild_KickOut(player, member, Player::getCurrentTimeT()); });
}

bool CGuildMgr::Guild_Withdrawal(Player& player)
{
    // Read before leaving, because Guild_Withdrawal gets the player as changeable and the number
    // is still needed to release the guild.
    const std::int64_t left = ownGuild(player);
    // Held until the end, so nobody can join or look up the guild between the last member leaving
    // and the release.
    LLocker locker(mutex_);
    CGuildCommon* guild = FindGuild(left, false);
    if (!guild || !guild->Guild_Withdrawal(player, Player::getCurrentTimeT()))
        return false;
    // The count is taken after the withdrawal, so 0 means the last member has gone. The guild
    // pointer must not be used after the release.
    if (guild->GetGuildMemberNum() == 0)
        guilds_.release(left);
    return true;
}

bool CGuildMgr::Can_Guild_Position_Change(const Player& player, std::int64_t member, int position) const
{
    // The range is checked before the lookup, so the model sees only known positions here. This is
    // a check alone; the change itself asks for the lock.
    return isPosition(position) && withGuild(ownGuild(player), false, [&](CGuildCommon& guild) {
        return guild.Can_Guild_Position_Change(player, member, position);
    });
}

bool CGuildMgr::Guild_Position_Change(Player& player, std::int64_t member, int position)
{
    return isPosition(position) && withGuild(ownGuild(player), true, [&](CGuildCommon& guild) {
        return guild.Guild_Position_Change(player, member, position);
    });
}

// Works from numbers alone, so neither the old nor the new master needs a Player object.
bool CGuildMgr::GuildMasterChange_NotConnected(std::int64_t guild, std::int64_t oldMaster, std::int64_t newMaster)
{
    return withGuild(
        guild, false, [&](CGuildCommon& model) { return model.GuildMasterChange_NotConnected(oldMaster, newMaster); });
}

bool CGuildMgr::Guild_ContributionIn7Days_Set(std::int64_t guild, std::int64_t member, int value)
{
    return withGuild(
        guild, true, [&](CGuildCommon& model) { return model.Guild_ContributionIn7Days_Set(member, value); });
}

// The guild is named by the caller because ST_PlayerBasic is passed on without asking it for one.
bool CGuildMgr::Guild_PlayerData_Update(std::int64_t guild, const ST_PlayerBasic& player)
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.Guild_PlayerData_Update(player); });
}

bool CGuildMgr::Guild_Notice_Set(Player& player, const char* text)
{
    return withGuild(ownGuild(player), true, [&](CGuildCommon& guild) { return guild.Guild_Notice_Set(player, text); });
}

bool CGuildMgr::Guild_Join_Option_Setting(Player& player, int option, int level)
{
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Guild_Join_Option_Setting(player, option, level); });
}

bool CGuildMgr::Guild_Emblem_Change(Player& player, const EmblemIds& emblems)
{
    return withGuild(
        ownGuild(player), true, [&](CGuildCommon& guild) { return guild.Guild_Emblem_Change(player, emblems); });
}

bool CGuildMgr::Init_GuildEmblemUniqueNumberList(std::int64_t guild)
{
    return withGuild(guild, true, [](CGuildCommon& model) {
        model.Init_GuildEmblemUniqueNumberList();
        return true;
    });
}

// Hands over a whole list, while the method below passes a single emblem. The span only borrows
// the caller's array for the length of the call.
bool CGuildMgr::Guild_EmblemUniqueNumber_Set(std::int64_t guild, std::span<const std::int32_t> emblems)
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.Guild_EmblemUniqueNumber_Set(emblems); });
}

bool CGuildMgr::Guild_EmblemUniqueNumber_Add(std::int64_t guild, int emblem)
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.Guild_EmblemUniqueNumber_Add(emblem); });
}

bool CGuildMgr::Guild_Exp_Change(std::int64_t guild, Player& player, int exp, int& guildPoint, int& levels)
{
    // Cleared first so that both outputs hold 0, not leftovers, when the guild is not found.
    guildPoint = levels = 0;
    return withGuild(
        guild, true, [&](CGuildCommon& model) { return model.Guild_Exp_Change(player, exp, guildPoint, levels); });
}

bool CGuildMgr::Guild_Reinforcement(Player& player, int type)
{
    return withGuild(ownGuild(player), true, [&](CGuildCommon& guild) {
        // No reinforcement while wars_ reports the guild in a war. The test runs inside the
        // lambda, so it and the change happen under the same lock.
        return !wars_.IsGuildWarStatus(guild.GetGuildUniqueNumber()) && guild.Guild_Reinforcement(player, type);
    });
}

bool CGuildMgr::Guild_Church_Bless(Player& player, std::int64_t member, int blessType)
{
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Guild_Church_Bless(player, member, blessType); });
}

bool CGuildMgr::Init_GuildMercenaryData(std::int64_t guild)
{
    return withGuild(guild, true, [](CGuildCommon& model) {
        model.Init_GuildMercenaryData();
        return true;
    });
}

// Stores a ready record with no player involved, whereas Guild_Mercenary_Register builds one from
// the player's character and counts the daily quest.
bool CGuildMgr::Register_GuildMercenaryData(std::int64_t guild, std::int64_t owner, const ST_GuildMercenaryData& data)
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.Register_GuildMercenaryData(owner, data); });
}

bool CGuildMgr::Guild_Mercenary_Register(Player& player, int characterId, std::time_t time)
{
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Guild_Mercenary_Register(player, characterId, time); });
}

bool CGuildMgr::Guild_Mercenary_Reward_Receive(Player& player, int characterId, std::time_t time, int income)
{
    // The model pays the income it is given and leaves the time unused.
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Guild_Mercenary_Reward_Receive(player, characterId, time, income); });
}

bool CGuildMgr::Can_Guild_MercenaryUse(
    const Player& player, std::int64_t owner, int characterId, int useKind, int& cost) const
{
    // The model clears the cost too, but it never runs if the guild is not found.
    cost = 0;
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Can_Guild_MercenaryUse(player, owner, characterId, useKind, cost); });
}

// The caller passes no cost; the model works it out again before the player is charged.
bool CGuildMgr::Guild_MercenaryUse(Player& player, std::int64_t owner, int characterId, int useKind)
{
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Guild_MercenaryUse(player, owner, characterId, useKind); });
}

// The guild is named directly because the lent copy belongs to it and not to the player's own
// data. Owner and character id together pick the copy.
bool CGuildMgr::Update_GuildMercenaryCharacterEquipItem(
    std::int64_t guild, std::int64_t owner, int characterId, int slot, const ST_CharacterEquipItem& item)
{
    return withGuild(guild, true, [&](CGuildCommon& model) {
        return model.Update_GuildMercenaryCharacterEquipItem(owner, characterId, slot, item);
    });
}

bool CGuildMgr::Update_GuildMercenaryCharacterWeaponOption(
    std::int64_t guild, std::int64_t owner, int characterId, int slot, const ST_CharacterWeaponOption& option)
{
    return withGuild(guild, true, [&](CGuildCommon& model) {
        // The slot is a level counted from 1 here, while the equipment method above counts from 0.
        return model.Update_GuildMercenaryCharacterWeaponOption(owner, characterId, slot, option);
    });
}

bool CGuildMgr::Guild_Raid_Map_Open(Player& player, int spot)
{
    return withGuild(ownGuild(player), true, [&](CGuildCommon& guild) {
        // Follows the same rule as reinforcement: nothing is opened during a war. Rank, price and
        // charge are left to the model.
        return !wars_.IsGuildWarStatus(guild.GetGuildUniqueNumber())
            && guild.Guild_Raid_Map_Open(player, spot, Player::getCurrentTimeT());
    });
}

bool CGuildMgr::Guild_UpdateStatus_Open(std::int64_t guild, std::int64_t bossLife, int spot, std::time_t openTime)
{
    // Writes the opened status without charging points or checking rank. A life of 0 is stopped
    // here, although the model would accept it.
    return bossLife > 0 && withGuild(guild, false, [&](CGuildCommon& model) {
        return model.Guild_UpdateStatus_Open(bossLife, spot, openTime);
    });
}

// The lock flag is passed through, so a caller already holding the mutex can add several records
// in one go.
bool CGuildMgr::Register_Guild_Raid_Status(std::int64_t guild, const ST_GuildRaidStatus& status, bool lock)
{
    return withGuild(guild, lock, [&](CGuildCommon& model) { return model.raid().AddGuildRaidStatus(status); });
}

bool CGuildMgr::Init_Guild_Raid_Status(std::int64_t guild)
{
    return withGuild(guild, false, [](CGuildCommon& model) {
        model.raid().Init();
        return true;
    });
}

// Takes the boss life left after a fight. With 500 left only the life and phase are updated; with
// 0 left the raid is also cleared.
bool CGuildMgr::End_Guild_Raid(std::int64_t guild, int spot, std::int64_t bossLife, int phase)
{
    return withGuild(guild, false, [&](CGuildCommon& model) {
        const ST_GuildRaidStatus* status = model.raid().GetGuildRaidStatus(spot);
        // Answering early keeps a repeated report from clearing the raid a second time, and still
        // tells the sender it succeeded.
        if (status && status->state == RAID_CLEARED && bossLife <= 0)
            return true; // the last hit is told more than once
        // The life is stored first, and the raid is cleared only if that worked.
        return model.raid().Update_GuildRaidStatus(spot, bossLife, phase)
            && (bossLife != 0 || model.raid().Clear_GuildRaid(spot));
    });
}

// Null when the spot has no status. The pointer comes from the guild's raid data and is not a
// copy, so it should not be kept.
const ST_GuildRaidStatus* CGuildMgr::Get_Guild_Raid_Status_BySpotID(std::int64_t guild, int spot) const
{
    return withGuild(guild, false, [&](const CGuildCommon& model) { return model.raid().GetGuildRaidStatus(spot); });
}

int CGuildMgr::Guild_Raid_GetPhaseNumber(std::int64_t guild, int spot) const
{
    return withGuild(guild, true, [&](const CGuildCommon& model) {
        const ST_GuildRaidStatus* status = model.raid().GetGuildRaidStatus(spot);
        // Opening a raid sets phase 1, so 0 clearly means that there is no status for the spot.
        return status ? int{status->phase} : 0;
    });
}

// Returned by value while the lock is asked for, so the caller gets a number and no link into the
// raid data.
std::int64_t CGuildMgr::Guild_Raid_Get_Boss_Life(std::int64_t guild, int spot) const
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.raid().GetGuildRaidBossLife(spot); });
}

int CGuildMgr::Can_EnterWaitGuildRaid(std::int64_t guild, std::int64_t player, int spot) const
{
    return withGuild(
        guild, true, [&](CGuildCommon& model) { return model.raid().Can_EnterWaitGuildRaid(player, spot); });
}

// The player comes before the spot here, but after it in Enter_GuildRaid. Both are integers, so a
// swap would still compile.
int CGuildMgr::Can_EnterGuildRaid(std::int64_t guild, std::int64_t player, int spot) const
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.raid().Can_EnterGuildRaid(player, spot); });
}

bool CGuildMgr::Enter_Wait_GuildRaid(std::int64_t guild, int spot, const ST_PlayerBasic& player, std::time_t time)
{
    // A time of 0 or less is refused before the guild is looked up.
    return time > 0 && withGuild(guild, true, [&](CGuildCommon& model) {
        return model.raid().Enter_Wait_Player_GuildRaid(spot, player, time);
    });
}

bool CGuildMgr::Enter_GuildRaid(std::int64_t guild, int spot, std::int64_t player, std::time_t time)
{
    // Entering takes just the player's number, while waiting above needs the basic data.
    return time > 0 && withGuild(guild, true, [&](CGuildCommon& model) {
        return model.raid().Enter_Player_GuildRaid(spot, player, time);
    });
}

// The spot comes before the guild here, unlike in the neighbouring methods, and the compiler would
// accept them in the wrong order.
bool CGuildMgr::Register_Guild_Raid_JoinMember(int spot, std::int64_t guild, std::int64_t player, std::int64_t damage,
    int enterCount, std::time_t enterTime, bool lock)
{
    return withGuild(guild, lock, [&](CGuildCommon& model) {
        return model.Register_Guild_Raid_JoinMember(spot, player, damage, enterCount, enterTime);
    });
}

bool CGuildMgr::Register_Guild_Raid_BuffStatus(std::int64_t guild, const ST_GuildRaidBuffStatus& status, bool lock)
{
    return withGuild(guild, lock, [&](CGuildCommon& model) { return model.raid().AddGuildRaidBuffStatus(status); });
}

bool CGuildMgr::Register_Guild_Raid_BuffStatus(
    std::int64_t guild, int spot, int buffType, std::time_t endTime, bool lock)
{
    // An end time of 0 is accepted and only negative ones are refused, while entering a raid needs
    // a time above 0.
    return endTime >= 0 && withGuild(guild, lock, [&](CGuildCommon& model) {
        return model.raid().AddGuildRaidBuffStatus(spot, buffType, endTime);
    });
}

int CGuildMgr::Can_Guild_Raid_Use_Buff(const Player& player, int spot, int buffType, int duration) const
{
    // Turned away with the same 0 that the model gives for a duration without a price.
    if (spot <= 0 || !isRaidBuff(buffType) || duration <= 0)
        return 0;
    return withGuild(ownGuild(player), false, [&](CGuildCommon& guild) {
        // The price is needed only for the model's output parameter and is dropped; callers here
        // get just the code.
        int crystals = 0;
        return guild.Can_Guild_Raid_Use_Buff(player, spot, buffType, duration, crystals);
    });
}

// The guild is given by the caller instead of being read from the player. The model repeats its
// own check before it takes crystals.
bool CGuildMgr::Guild_Raid_Use_Buff(Player& player, std::int64_t guild, int spot, int buffType, int duration)
{
    return withGuild(
        guild, true, [&](CGuildCommon& model) { return model.Guild_Raid_Use_Buff(player, spot, buffType, duration); });
}

std::time_t CGuildMgr::Get_Guild_Raid_Buff_EndDateTime(std::int64_t guild, int spot, int buffType) const
{
    return withGuild(
        guild, false, [&](CGuildCommon& model) { return model.raid().GetGuildRaidBuffEndDateTime(spot, buffType); });
}

// Sets the end time directly, with no price or player involved.
bool CGuildMgr::Set_Guild_Raid_Buff_EndDateTime(std::int64_t guild, int spot, int buffType, std::time_t time)
{
    return withGuild(guild, false,
        [&](CGuildCommon& model) { return model.raid().Set_Guild_Raid_Buff_EndDateTime(spot, buffType, time); });
}

// Hands back a pointer from the raid data, not a copy, so it should be read at once and not
// stored.
const ST_GuildRaidBuffStatus* CGuildMgr::GetGuildRaidBuffEndDateTimeList(std::int64_t guild, int spot) const
{
    return withGuild(
        guild, true, [&](CGuildCommon& model) { return model.raid().GetGuildRaidBuffEndDateTimeList(spot); });
}

// Empties only the rewards; reservations are cleared by their own Init_ method further down.
bool CGuildMgr::Init_Guild_Raid_RewadList(std::int64_t guild)
{
    return withGuild(guild, false, [](CGuildCommon& model) {
        model.raidRewards().InitGuildRaidRewardMap();
        return true;
    });
}

bool CGuildMgr::Guild_Raid_Reward_Add(std::int64_t guild, int item, int count)
{
    return withGuild(guild, true, [&](CGuildCommon& model) { return model.raidRewards().AddRewardItem(item, count); });
}

bool CGuildMgr::Guild_Raid_Reward_Insert(std::int64_t guild, int item, int count)
{
    return withGuild(
        guild, true, [&](CGuildCommon& model) { return model.raidRewards().InsertRewardItem(item, count); });
}

int CGuildMgr::Get_Guild_Raid_Item_Count(std::int64_t guild, int item) const
{
    return withGuild(guild, false, [&](CGuildCommon& model) { return model.raidRewards().GetItemCount(item); });
}

bool CGuildMgr::Init_Guild_Raid_OrderList(std::int64_t guild)
{
    return withGuild(guild, false, [](CGuildCommon& model) {
        model.raidRewards().InitGuildRaidOrderMap();
        return true;
    });
}

bool CGuildMgr::Guild_Raid_Order(std::int64_t guild, const ST_PlayerBasic& player, int item, std::time_t time)
{
    return player.isValid() && withGuild(guild, false, [&](CGuildCommon& model) {
        // The model's answer is dropped. True means that the player data was valid and the guild
        // was reached, not that an order now exists, since the same call can also cancel one.
        model.Guild_Raid_Order(player, item, time);
        return true;
    });
}

// Takes only the player's number and lets the model fill in the rest from its member list, so it
// works only for current members.
bool CGuildMgr::Guild_Raid_Order_Insert(std::int64_t guild, std::int64_t player, int item, std::time_t time)
{
    return time > 0 && withGuild(guild, true, [&](CGuildCommon& model) {
        return model.Guild_Raid_Order_Insert(player, item, time);
    });
}

bool CGuildMgr::Get_Guild_Raid_OrderedList(std::int64_t guild, int item, std::vector<ST_GuildRaidOrderInfo>& out) const
{
    // Emptied before anything can fail, so a bad item or unknown guild never leaves old entries
    // behind. An empty list can still come with true.
    out.clear();
    return item > 0 && withGuild(guild, false, [&](CGuildCommon& model) {
        model.raidRewards().GetOrderedList(item, out);
        return true;
    });
}

int CGuildMgr::Get_Guild_Raid_Player_OrderItemUniqueNumber(std::int64_t guild, std::int64_t player) const
{
    return withGuild(guild, false, [&](CGuildCommon& model) { return model.raidRewards().GetOrderedItem(player); });
}

// Takes one point of stamina from the player's own guild and does not touch wars_; the war itself
// is entered by Notify_GuildWar_Start_Click.
bool CGuildMgr::GuildWar_Start_Click(Player& player, std::int64_t target)
{
    return withGuild(
        ownGuild(player), true, [&](CGuildCommon& guild) { return guild.GuildWar_Start_Click(player, target); });
}

// Raises the stamina and the purchase count without a payment, so it suits only a purchase paid
// for elsewhere.
bool CGuildMgr::GuildWar_Stamina_Buy_Client(std::int64_t guild)
{
    return withGuild(guild, true, [](CGuildCommon& model) { return model.GuildWar_Stamina_Buy_Client(); });
}

// False also when guildPoint is 0, because the model then records no result.
bool CGuildMgr::Notify_GuildWar_End(std::int64_t guild, int guildPoint)
{
    return withGuild(guild, false, [&](CGuildCommon& model) {
        // The model needs somewhere to put this value, but it is not passed on.
        int applied = 0;
        return model.GuildWar_End(guildPoint, applied);
    });
}

// The deck is filed under the player's own number, so a player can set no one else's.
bool CGuildMgr::Register_GuildWar_DefensePlayer_Deck_Setting(Player& player, int castle, const HeroIds& heroes)
{
    return withGuild(ownGuild(player), true, [&](CGuildCommon& guild) {
        return guild.Register_GuildWar_DefensePlayer_Deck_Setting(player, castle, heroes);
    });
}

// To be called after the player's characters change, since the stored deck keeps its old copies
// until then.
bool CGuildMgr::Update_GuildWar_DefensePlayer_Deck_Setting(Player& player)
{
    return withGuild(ownGuild(player), true,
        [&](CGuildCommon& guild) { return guild.Update_GuildWar_DefensePlayer_Deck_Setting(player); });
}

// Takes numbers in place of a Player and does no rank check; that is the task of
// Can_Unregister_GuildWar_DefensePlayer_Deck_Setting.
bool CGuildMgr::Unregister_GuildWar_DefensePlayer_Deck_Setting(std::int64_t guild, std::int64_t player, int castle)
{
    return withGuild(guild, true,
        [&](CGuildCommon& model) { return model.Unregister_GuildWar_DefensePlayer_Deck_Setting(player, castle); });
}

// From here on the calls go to wars_ and not to a single guild. Each takes the same mutex as the
// guild calls, so war state cannot change in the middle of a guild call that holds it.
bool CGuildMgr::Notify_GuildWar_Start_Click(const GuildWarTerms& terms)
{
    LLocker locker(mutex_);
    return wars_.GuildWar_Start_Click(terms);
}

bool CGuildMgr::GuildWar_Start(const ST_GuildWarKey& key)
{
    LLocker locker(mutex_);
    // This method of wars_ takes the two halves of the key separately, and their order must be
    // kept.
    return wars_.GuildWar_Start(key.first, key.second);
}

bool CGuildMgr::Init_GuildWar_Data_Client(const ST_GuildWarKey& key)
{
    LLocker locker(mutex_);
    return wars_.Init_GuildWar_Data_Client(key);
}

// Only the lookup is locked. The pointer leads to the war object itself, so changes made through
// it are not covered by this mutex.
CGuildWarCommon* CGuildMgr::GetGuildWarCommon(const ST_GuildWarKey& key) const
{
    LLocker locker(mutex_);
    return wars_.GetGuildWarCommon(key);
}

// The span borrows the caller's array, which must stay alive until the call returns.
bool CGuildMgr::Register_GuildWar_Player_Client(const ST_GuildWarKey& key, std::span<const ST_GuildWar_Player> records)
{
    LLocker locker(mutex_);
    return wars_.Register_GuildWar_Player_Client(key, records);
}

bool CGuildMgr::Register_GuildWar_Occupation_Client(
    const ST_GuildWarKey& key, std::span<const ST_GuildWar_OccupationData> records)
{
    LLocker locker(mutex_);
    return wars_.Register_GuildWar_Occupation_Client(key, records);
}

// Each record carries its own player number, so one call can cover several players.
bool CGuildMgr::Register_GuildWar_BuffUseList_Client(
    const ST_GuildWarKey& key, std::span<const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber> records)
{
    LLocker locker(mutex_);
    return wars_.Register_GuildWar_BuffUseList_Client(key, records);
}

// Gets the Player itself, while the notification below works from numbers.
bool CGuildMgr::GuildWar_Buff_Buy(Player& player, const ST_GuildWarKey& key, int buffType)
{
    LLocker locker(mutex_);
    return wars_.GuildWar_Buff_Buy(player, key, buffType);
}

// Identifies the war by a guild number and not by a key, so wars_ has to find the right one.
bool CGuildMgr::Notify_GuildWar_Buff_Buy(std::int64_t player, std::int64_t guild, int buffType)
{
    LLocker locker(mutex_);
    return wars_.Notify_GuildWar_Buff_Buy(player, guild, buffType);
}

bool CGuildMgr::Has_GuildWar_BuffType(std::int64_t player, const ST_GuildWarKey& key, int buffType) const
{
    LLocker locker(mutex_);
    return wars_.Has_GuildWar_BuffType(player, key, buffType);
}

// The result is written to out while the lock is held, so the caller reads its own copy
// afterwards.
bool CGuildMgr::Get_GuildWar_BuffUseDataList(
    std::int64_t player, const ST_GuildWarKey& key, ST_GuildWar_BuffUseData& out) const
{
    LLocker locker(mutex_);
    return wars_.Get_GuildWar_BuffUseDataList(player, key, out);
}

// The array type fixes the size at kWarHeroes, so no length has to be passed or checked.
bool CGuildMgr::GuildWar_UseCharacter_Setting(
    std::int64_t player, const ST_GuildWarKey& key, const std::array<ST_CharacterWithBattleStatus, kWarHeroes>& heroes)
{
    LLocker locker(mutex_);
    return wars_.GuildWar_UseCharacter_Setting(player, key, heroes);
}

// Attacker and defender are both plain numbers side by side, so swapped arguments would compile
// without a word.
bool CGuildMgr::GuildWar_Attack_Start(const ST_GuildWarKey& key, int castle, std::int64_t attacker,
    std::int64_t defender, std::time_t now, const HeroIds& heroes)
{
    LLocker locker(mutex_);
    return wars_.GuildWar_Attack_Start(key, castle, attacker, defender, now, heroes);
}

// Each side comes bundled in one GuildWarFighter, and the castle and key should be those given at
// the start of the attack.
bool CGuildMgr::GuildWar_Attack_End(const ST_GuildWarKey& key, int castle, bool isWin, const GuildWarFighter& attacker,
    const GuildWarFighter& defender, std::time_t now)
{
    LLocker locker(mutex_);
    return wars_.GuildWar_Attack_End(key, castle, isWin, attacker, defender, now);
}

bool CGuildMgr::GuildWar_Castle_Deck_Setting_Change(
    std::int64_t player, const ST_GuildWarKey& key, int castle, const HeroIds& heroes)
{
    LLocker locker(mutex_);
    return wars_.GuildWar_Castle_Deck_Setting_Change(player, key, castle, heroes);
}

bool CGuildMgr::GuildWar_Characters_Rebirth(
    Player& player, const ST_GuildWarKey& key, int crystals, const WarHeroIds& heroes)
{
    LLocker locker(mutex_);
    // Membership is tested after locking and before wars_ sees the request, so someone without a
    // guild never reaches the rebirth step.
    return player.isGuildMember() && wars_.GuildWar_Characters_Rebirth(player, key, crystals, heroes);
}

// Works without a Player, so it can record a rebirth for someone who is known only by number.
bool CGuildMgr::Notify_GuildWar_Characters_Rebirth(
    const ST_GuildWarKey& key, std::int64_t player, const WarHeroIds& heroes, int limit)
{
    LLocker locker(mutex_);
    return wars_.Notify_GuildWar_Characters_Rebirth(key, player, heroes, limit);
}
