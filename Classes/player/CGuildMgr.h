/*
 * Turns a guild id or a war key into a call on the right guild or war. withGuild is the shared
 * path for guild ids: it takes mutex_, searches guilds_ and runs the given call on the guild it
 * finds, so the lookup, the lock and the answer for a missing guild sit in one place. Wars are
 * named by an ST_GuildWarKey and kept in wars_, apart from the guilds. Methods with a lock flag
 * take the mutex by default; false is for code that already holds it.
 */
#pragma once

#include "player/CGuildCommon.h"
#include "player/CGuildWarMgr.h"
#include "player/PooledRegistry.h"
#include <type_traits>

// Every guild and guild war that the client knows: the front through which replies, screens and the player's rules
// reach a guild. An operation finds the guild under the lock and hands the call on; the ones with a Player argument
// and no guild id act on the player's own guild. Unknown guilds and invalid ids give 0, false or null.
class CGuildMgr {
public:
    bool Create(); // fills the pools

    // Registry
    CGuildCommon* FindGuild(std::int64_t guild, bool lock = true) const;
    // The emblem span is a view that owns nothing, so the caller's array has to stay alive and
    // unchanged until the call returns.
    bool Register_Guild(const ST_GuildData& data, std::span<const std::int32_t> emblems, bool lock = true);
    bool Guild_Data_Register_OR_Update(std::int64_t guild, const ST_GuildData& data);
    // Read out only after a true result, since false is also the answer for a guild that is not
    // registered.
    bool GetGuildData(std::int64_t guild, ST_GuildData& out) const;

    // Members
    bool Guild_Create(Player& player, const ST_GuildData& data);
    bool Register_GuildMember(std::int64_t guild, const ST_GuildMember& member, bool count, bool lock = true);
    bool Init_GuildMember(std::int64_t guild);
    bool Guild_Join(Player& player, std::int64_t guild);
    bool Guild_Join_Allow(Player& player, const ST_PlayerBasic& applicant);
    bool Guild_KickOut(Player& player, std::int64_t member);
    bool Guild_Withdrawal(Player& player);
    bool Can_Guild_Position_Change(const Player& player, std::int64_t member, int position) const;
    bool Guild_Position_Change(Player& player, std::int64_t member, int position);
    bool GuildMasterChange_NotConnected(std::int64_t guild, std::int64_t oldMaster, std::int64_t newMaster);
    bool GuildMember_KickOut_NotConnected() { return true; }
    bool Guild_ContributionIn7Days_Set(std::int64_t guild, std::int64_t member, int value);
    bool Guild_PlayerData_Update(std::int64_t guild, const ST_PlayerBasic& player);

    // The guild's own affairs
    bool Guild_Notice_Set(Player& player, const char* text);
    bool Guild_Join_Option_Setting(Player& player, int option, int level);
    bool Guild_Emblem_Change(Player& player, const EmblemIds& emblems);
    bool Init_GuildEmblemUniqueNumberList(std::int64_t guild);
    bool Guild_EmblemUniqueNumber_Set(std::int64_t guild, std::span<const std::int32_t> emblems);
    bool Guild_EmblemUniqueNumber_Add(std::int64_t guild, int emblem);
    // guildPoint and levels are non-const references that the call can write to, so pass variables
    // whose old values are no longer needed.
    bool Guild_Exp_Change(std::int64_t guild, Player& player, int exp, int& guildPoint, int& levels);
    bool Guild_Reinforcement(Player& player, int type);
    bool Guild_Church_Bless(Player& player, std::int64_t member, int blessType);

    // Mercenaries
    bool Init_GuildMercenaryData(std::int64_t guild);
    bool Register_GuildMercenaryData(std::int64_t guild, std::int64_t owner, const ST_GuildMercenaryData& data);
    bool Guild_Mercenary_Register(Player& player, int characterId, std::time_t time);
    bool Guild_Mercenary_Reward_Receive(Player& player, int characterId, std::time_t time, int income);
    // Both the player and the registry are const here, so asking changes neither, while
    // Guild_MercenaryUse takes a Player it can modify. The reference lets the price come back
    // beside the yes or no.
    bool Can_Guild_MercenaryUse(
        const Player& player, std::int64_t owner, int characterId, int useKind, int& cost) const;
    bool Guild_MercenaryUse(Player& player, std::int64_t owner, int characterId, int useKind);
    bool Update_GuildMercenaryCharacterEquipItem(
        std::int64_t guild, std::int64_t owner, int characterId, int slot, const ST_CharacterEquipItem& item);
    bool Update_GuildMercenaryCharacterWeaponOption(
        std::int64_t guild, std::int64_t owner, int characterId, int slot, const ST_CharacterWeaponOption& option);

    // Raid spots
    bool Guild_Raid_Map_Open(Player& player, int spot);
    bool Guild_UpdateStatus_Open(std::int64_t guild, std::int64_t bossLife, int spot, std::time_t openTime);
    bool Register_Guild_Raid_Status(std::int64_t guild, const ST_GuildRaidStatus& status, bool lock = true);
    bool Init_Guild_Raid_Status(std::int64_t guild);
    bool End_Guild_Raid(std::int64_t guild, int spot, std::int64_t bossLife, int phase);
    // Null for an unknown guild, so test the pointer before reading the spot's state through it.
    const ST_GuildRaidStatus* Get_Guild_Raid_Status_BySpotID(std::int64_t guild, int spot) const;
    int Guild_Raid_GetPhaseNumber(std::int64_t guild, int spot) const;
    // An unknown guild gives 0, which reads the same as a boss with no life left. Where the
    // difference matters, ask Get_Guild_Raid_Status_BySpotID and test for null.
    std::int64_t Guild_Raid_Get_Boss_Life(std::int64_t guild, int spot) const;
    // The result is a code, not a yes or no. CGuildRaidMgr's method of this name gives 1 when the
    // player may wait, 2 when the spot is not free for them and 6 when it has no status, so
    // compare with 1 instead of testing for non-zero.
    int Can_EnterWaitGuildRaid(std::int64_t guild, std::int64_t player, int spot) const;
    // CGuildRaidMgr's check of this name also gives 6 for a spot without a status, which would
    // pass as true in a plain condition. Compare with 1.
    int Can_EnterGuildRaid(std::int64_t guild, std::int64_t player, int spot) const;
    bool Enter_Wait_GuildRaid(std::int64_t guild, int spot, const ST_PlayerBasic& player, std::time_t time);
    bool Enter_GuildRaid(std::int64_t guild, int spot, std::int64_t player, std::time_t time);
    // The spot comes before the guild here, unlike in the neighbouring raid calls. Both are
    // integers that convert to each other, so swapped arguments can still compile.
    bool Register_Guild_Raid_JoinMember(int spot, std::int64_t guild, std::int64_t player, std::int64_t damage,
        int enterCount, std::time_t enterTime, bool lock = true);

    // Raid buffs
    bool Register_Guild_Raid_BuffStatus(std::int64_t guild, const ST_GuildRaidBuffStatus& status, bool lock = true);
    bool Register_Guild_Raid_BuffStatus(
        std::int64_t guild, int spot, int buffType, std::time_t endTime, bool lock = true);
    // In CGuildRaidMgr the codes for this question are 1 for usable, 2 for still running, 4 for no
    // boss life and 0 for bad arguments. Only 1 means go ahead.
    int Can_Guild_Raid_Use_Buff(const Player& player, int spot, int buffType, int duration) const;
    bool Guild_Raid_Use_Buff(Player& player, std::int64_t guild, int spot, int buffType, int duration);
    std::time_t Get_Guild_Raid_Buff_EndDateTime(std::int64_t guild, int spot, int buffType) const;
    // CGuildRaidMgr's setter of this name refuses a time of 0 or less, so an end time can be moved
    // with it but not wiped.
    bool Set_Guild_Raid_Buff_EndDateTime(std::int64_t guild, int spot, int buffType, std::time_t time);
    const ST_GuildRaidBuffStatus* GetGuildRaidBuffEndDateTimeList(std::int64_t guild, int spot) const;

    // Raid rewards
    bool Init_Guild_Raid_RewadList(std::int64_t guild);
    bool Guild_Raid_Reward_Add(std::int64_t guild, int item, int count);
    bool Guild_Raid_Reward_Insert(std::int64_t guild, int item, int count);
    int Get_Guild_Raid_Item_Count(std::int64_t guild, int item) const;
    bool Init_Guild_Raid_OrderList(std::int64_t guild);
    bool Guild_Raid_Order(std::int64_t guild, const ST_PlayerBasic& player, int item, std::time_t time);
    bool Guild_Raid_Order_Insert(std::int64_t guild, std::int64_t player, int item, std::time_t time);
    bool Get_Guild_Raid_OrderedList(std::int64_t guild, int item, std::vector<ST_GuildRaidOrderInfo>& out) const;
    int Get_Guild_Raid_Player_OrderItemUniqueNumber(std::int64_t guild, std::int64_t player) const;

    // Guild war, the guild's side
    bool GuildWar_Start_Click(Player& player, std::int64_t target);
    bool GuildWar_Stamina_Buy_Client(std::int64_t guild);
    bool Notify_GuildWar_End(std::int64_t guild, int guildPoint);
    bool Register_GuildWar_DefensePlayer_Deck_Setting(Player& player, int castle, const HeroIds& heroes);
    bool Update_GuildWar_DefensePlayer_Deck_Setting(Player& player);
    bool Unregister_GuildWar_DefensePlayer_Deck_Setting(std::int64_t guild, std::int64_t player, int castle);

    // Guild war, the war's side
    bool Notify_GuildWar_Start_Click(const GuildWarTerms& terms);
    bool GuildWar_Start(const ST_GuildWarKey& key);
    bool Init_GuildWar_Data_Client(const ST_GuildWarKey& key);
    // The method is const but the war it returns is not, so a caller can change the war through
    // the pointer. Check for null first.
    CGuildWarCommon* GetGuildWarCommon(const ST_GuildWarKey& key) const;
    bool Register_GuildWar_Player_Client(const ST_GuildWarKey& key, std::span<const ST_GuildWar_Player> records);
    bool Register_GuildWar_Occupation_Client(
        const ST_GuildWarKey& key, std::span<const ST_GuildWar_OccupationData> records);
    bool Register_GuildWar_BuffUseList_Client(
        const ST_GuildWarKey& key, std::span<const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber> records);
    bool GuildWar_Buff_Buy(Player& player, const ST_GuildWarKey& key, int buffType);
    bool Notify_GuildWar_Buff_Buy(std::int64_t player, std::int64_t guild, int buffType);
    bool Has_GuildWar_BuffType(std::int64_t player, const ST_GuildWarKey& key, int buffType) const;
    bool Get_GuildWar_BuffUseDataList(
        std::int64_t player, const ST_GuildWarKey& key, ST_GuildWar_BuffUseData& out) const;
    // The array type fixes the length at kWarHeroes, so a caller with fewer heroes still has to
    // pass a full array.
    bool GuildWar_UseCharacter_Setting(std::int64_t player, const ST_GuildWarKey& key,
        const std::array<ST_CharacterWithBattleStatus, kWarHeroes>& heroes);
    bool GuildWar_Attack_Start(const ST_GuildWarKey& key, int castle, std::int64_t attacker, std::int64_t defender,
        std::time_t now, const HeroIds& heroes);
    bool GuildWar_Attack_End(const ST_GuildWarKey& key, int castle, bool isWin, const GuildWarFighter& attacker,
        const GuildWarFighter& defender, std::time_t now);
    bool GuildWar_Castle_Deck_Setting_Change(
        std::int64_t player, const ST_GuildWarKey& key, int castle, const HeroIds& heroes);
    bool GuildWar_Characters_Rebirth(Player& player, const ST_GuildWarKey& key, int crystals, const WarHeroIds& heroes);
    bool Notify_GuildWar_Characters_Rebirth(
        const ST_GuildWarKey& key, std::int64_t player, const WarHeroIds& heroes, int limit);

private:
    // Runs the call on the guild, under the lock when asked; a zero result without the guild.
    // What runs inside must not lock the registry again.
    template <class Call>
    auto withGuild(std::int64_t guild, bool lock, Call&& call) const -> std::invoke_result_t<Call, CGuildCommon&>
    {
        // Locks once, then calls itself with lock false, so the lookup below is written only once
        // and the mutex is held until the call has returned. The spelled-out return type is needed
        // for this: a deduced one would not be known yet at the recursive call.
        if (lock) {
            LQuindle::LLocker locker(mutex_);
            return withGuild(guild, false, call);
        }
        // Ids of 0 or less never reach the registry. withGuild(0, true, call) takes the lock,
        // skips the search and returns the empty result without running the call.
        CGuildCommon* found = guild > 0 ? guilds_.find(guild) : nullptr;
        // The empty braces give false, 0 or null to match what the call returns, so the call's
        // result type must be one that can be built from nothing. A caller cannot tell that value
        // from the same one returned by the guild itself.
        return found ? call(*found) : std::invoke_result_t<Call, CGuildCommon&>{};
    }

    // Mutable because withGuild is const and still has to lock, which lets the const queries use
    // it too.
    mutable LQuindle::LMutex mutex_;
    // Keyed by guild id. Its find hands out a non-const guild even from a const method, which is
    // how withGuild serves both queries and changes.
    PooledRegistry<std::int64_t, CGuildCommon, ST_GuildKey_Compare> guilds_;
    // withGuild searches guilds_ only, so a war has to be looked up here by its key.
    CGuildWarMgr wars_;
};
