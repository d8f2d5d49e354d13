/*
 * Gives access to the wars by the pair of guilds or by one guild, and guards the registry with one
 * mutex. Callers can either get a pointer to a war or use the forwarding calls, which find the war
 * and act on it under a single hold of the lock. Prefer the latter for changes, since a pointer is
 * used after the lock has been released. Objects come from a pool, so a war must be declared
 * before records can be registered.
 */
#pragma once

#include "player/CGuildWarCommon.h"
#include "player/PooledRegistry.h"
#include <span>
#include <type_traits>

// The guild wars that the client knows. CGuildMgr owns it and calls it with its own lock held:
// the order is guild registry, war registry, pool.
class CGuildWarMgr {
public:
    bool Create(); // fills the pool

    bool GuildWar_Start_Click(const GuildWarTerms& terms); // declares a war
    bool GuildWar_Start(std::int64_t first, std::int64_t second);
    bool Init_GuildWar_Data_Client(const ST_GuildWarKey& key); // releases the war

    // With lock set to false the search runs without taking the mutex. The lock covers the search
    // alone, not the later use of the pointer.
    CGuildWarCommon* FindGuildWar(const ST_GuildWarKey& key, bool lock = true) const;
    CGuildWarCommon* GetGuildWarCommon(const ST_GuildWarKey& key) const { return FindGuildWar(key); }
    bool IsGuildWarStatus(const ST_GuildWarKey& key, bool lock = true) const;
    int GetGuildWarStatus(const ST_GuildWarKey& key, bool lock = true) const;
    // True also for a war that has ended but is not yet released.
    bool IsGuildWarStatus(std::int64_t guild, bool lock = true) const;
    // The key holds the guilds in their declared order, whichever of the two was asked for.
    ST_GuildWarKey GetGuildWarKey(std::int64_t guild, bool lock = true) const; // all zero without a war

    bool Register_GuildWar_Player(const ST_GuildWarKey& key, const ST_GuildWar_Player& record);
    bool Register_GuildWar_OccupationData(const ST_GuildWarKey& key, const ST_GuildWar_OccupationData& record);
    // True means that the war was found, not that each record was accepted.
    bool Register_GuildWar_Player_Client(const ST_GuildWarKey& key, std::span<const ST_GuildWar_Player> records);
    bool Register_GuildWar_Occupation_Client(
        const ST_GuildWarKey& key, std::span<const ST_GuildWar_OccupationData> records);
    bool Register_GuildWar_BuffUseList_Client(
        const ST_GuildWarKey& key, std::span<const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber> records);

    bool GuildWar_Buff_Buy(Player& player, const ST_GuildWarKey& key, int buffType);
    // Needs just one guild of the war and looks up the key itself.
    bool Notify_GuildWar_Buff_Buy(std::int64_t player, std::int64_t guild, int buffType);
    bool Has_GuildWar_BuffType(std::int64_t player, const ST_GuildWarKey& key, int buffType) const;
    bool Get_GuildWar_BuffUseDataList(
        std::int64_t player, const ST_GuildWarKey& key, ST_GuildWar_BuffUseData& out) const;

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
    // Runs the call on the war under the lock; a zero result without the war.
    template <class Call>
    auto withWar(const ST_GuildWarKey& key, Call&& call) const -> std::invoke_result_t<Call, CGuildWarCommon&>
    {
        // Held until the call returns, so the war cannot be released by this manager while the
        // call works on it.
        LQuindle::LLocker locker(mutex_);
        // The registry gives a changeable war even from a const method, so the const queries and
        // the calls that change a war can share this helper.
        CGuildWarCommon* found = wars_.find(key);
        return found ? call(*found) : std::invoke_result_t<Call, CGuildWarCommon&>{};
    }

    // Mutable because the const queries lock it too.
    mutable LQuindle::LMutex mutex_;
    // Owns the entries by key; the pointers it hands out last only until release.
    PooledRegistry<ST_GuildWarKey, CGuildWarCommon, ST_GuildWar_Compare> wars_;
};
