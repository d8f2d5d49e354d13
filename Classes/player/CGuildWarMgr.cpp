/*
 * Finds the war that a call is meant for and passes the call on while the registry lock is held.
 * Nearly all the work goes through withWar, which gives false when the key has no war, so a caller
 * cannot tell a missing war from a refusal by the war itself. A declaration adds a war under the
 * key of its two guilds, and Init_GuildWar_Data_Client gives it back. The end of a war does not
 * remove it: it stays registered until that release.
 */
#include "player/CGuildWarMgr.h"

#include <optional>

using LQuindle::LLocker;

// The number of war objects made ready in advance.
constexpr int kReservedWars = 30;

bool CGuildWarMgr::Create()
{
    wars_.reserve(kReservedWars);
    return true;
}

// Bad terms are refused before the lock is taken: both guild points and the win points must be
// positive, and the lose points negative. For example, 0 for losing is not accepted.
bool CGuildWarMgr::GuildWar_Start_Click(const GuildWarTerms& terms)
{
    if (!terms.key().isValid() || terms.firstGuildPoint <= 0 || terms.secondGuildPoint <= 0 || terms.winPoint <= 0
        || terms.losePoint >= 0)
        return false;
    LLocker locker(mutex_);
    return wars_.add(terms.key(), [&](CGuildWarCommon& war) { return war.Create(terms); });
}

bool CGuildWarMgr::GuildWar_Start(std::int64_t first, std::int64_t second)
{
    return withWar({first, second}, [](CGuildWarCommon& war) { return war.GuildWar_Start(); });
}

// After this, pointers from FindGuildWar to this war must no longer be used, because the object
// goes back to the pool.
bool CGuildWarMgr::Init_GuildWar_Data_Client(const ST_GuildWarKey& key)
{
    LLocker locker(mutex_);
    return wars_.release(key);
}

CGuildWarCommon* CGuildWarMgr::FindGuildWar(const ST_GuildWarKey& key, bool lock) const
{
    // The optional lets the lock be taken on request and still last until the return; a locker
    // inside the if would let go before the search.
    std::optional<LLocker> locker;
    if (lock)
        locker.emplace(mutex_);
    return wars_.find(key);
}

bool CGuildWarMgr::IsGuildWarStatus(const ST_GuildWarKey& key, bool lock) const
{
    return FindGuildWar(key, lock) != nullptr;
}

// WAR_NONE has two meanings: there is no such war, or GuildWar_End has closed it and it is still
// registered. IsGuildWarStatus tells them apart.
int CGuildWarMgr::GetGuildWarStatus(const ST_GuildWarKey& key, bool lock) const
{
    const CGuildWarCommon* war = FindGuildWar(key, lock);
    return war ? war->getStatus() : WAR_NONE;
}

bool CGuildWarMgr::IsGuildWarStatus(std::int64_t guild, bool lock) const
{
    return GetGuildWarKey(guild, lock).isValid();
}

// Searches the keys for a war with the guild on either side. The test for a positive id keeps 0
// from matching.
ST_GuildWarKey CGuildWarMgr::GetGuildWarKey(std::int64_t guild, bool lock) const
{
    std::optional<LLocker> locker;
    if (lock)
        locker.emplace(mutex_);
    const ST_GuildWarKey* key = wars_.findKey(
        [&](const ST_GuildWarKey& war) { return guild > 0 && (war.first == guild || war.second == guild); });
    // Returned as a copy, so the result stays usable after the lock is gone and the war is
    // released.
    return key ? *key : ST_GuildWarKey{};
}

bool CGuildWarMgr::Register_GuildWar_Player(const ST_GuildWarKey& key, const ST_GuildWar_Player& record)
{
    return withWar(key, [&](CGuildWarCommon& war) { return war.Register_GuildWar_Player(record); });
}

bool CGuildWarMgr::Register_GuildWar_OccupationData(const ST_GuildWarKey& key, const ST_GuildWar_OccupationData& record)
{
    return withWar(key, [&](CGuildWarCommon& war) { return war.Register_GuildWar_OccupationData(record); });
}

// Takes the lock once for the whole batch. The result says only that the war exists; a record that
// the war refuses, such as a second one for a player, is skipped silently.
bool CGuildWarMgr::Register_GuildWar_Player_Client(
    const ST_GuildWarKey& key, std::span<const ST_GuildWar_Player> records)
{
    return withWar(key, [&](CGuildWarCommon& war) {
        for (const ST_GuildWar_Player& record : records)
            war.Register_GuildWar_Player(record);
        return true;
    });
}

// A later record for the same castle replaces the earlier one, so the order of the records counts.
bool CGuildWarMgr::Register_GuildWar_Occupation_Client(
    const ST_GuildWarKey& key, std::span<const ST_GuildWar_OccupationData> records)
{
    return withWar(key, [&](CGuildWarCommon& war) {
        for (const ST_GuildWar_OccupationData& record : records)
            war.Register_GuildWar_OccupationData(record);
        return true;
    });
}

// Lists for players who already have one are passed over, and the result is still true.
bool CGuildWarMgr::Register_GuildWar_BuffUseList_Client(
    const ST_GuildWarKey& key, std::span<const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber> records)
{
    return withWar(key, [&](CGuildWarCommon& war) {
        for (const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber& record : records)
            war.Register_GuildWar_BuffUseList(record);
        return true;
    });
}

// The check, the payment and the mark all run under one hold of the lock, so two purchases of the
// same buff cannot both pass the check.
bool CGuildWarMgr::GuildWar_Buff_Buy(Player& player, const ST_GuildWarKey& key, int buffType)
{
    return withWar(key, [&](CGuildWarCommon& war) { return war.GuildWar_Buff_Buy(player, buffType); });
}

bool CGuildWarMgr::Notify_GuildWar_Buff_Buy(std::int64_t player, std::int64_t guild, int buffType)
{
    // The key lookup takes and frees the lock before withWar takes it again, so the two do not
    // nest. If the war is released in between, withWar finds nothing and the result is false.
    return withWar(
        GetGuildWarKey(guild), [&](CGuildWarCommon& war) { return war.Notify_GuildWar_Buff_Buy(player, buffType); });
}

bool CGuildWarMgr::Has_GuildWar_BuffType(std::int64_t player, const ST_GuildWarKey& key, int buffType) const
{
    return withWar(key, [&](CGuildWarCommon& war) { return war.Has_GuildWar_BuffType(player, buffType); });
}

// When the war is missing, out keeps its old content; when it exists, out is always overwritten.
bool CGuildWarMgr::Get_GuildWar_BuffUseDataList(
    std::int64_t player, const ST_GuildWarKey& key, ST_GuildWar_BuffUseData& out) const
{
    return withWar(key, [&](CGuildWarCommon& war) { return war.Get_GuildWar_BuffUseDataList(player, out); });
}

bool CGuildWarMgr::GuildWar_UseCharacter_Setting(
    std::int64_t player, const ST_GuildWarKey& key, const std::array<ST_CharacterWithBattleStatus, kWarHeroes>& heroes)
{
    return withWar(key, [&](CGuildWarCommon& war) {
        // The status is tested here, under the same lock as the change, because the war's own
        // method does not look at it. A war that is only declared refuses the choice.
        return war.getStatus() == WAR_RUNNING && war.GuildWar_UseCharacter_Setting(player, heroes);
    });
}

bool CGuildWarMgr::GuildWar_Attack_Start(const ST_GuildWarKey& key, int castle, std::int64_t attacker,
    std::int64_t defender, std::time_t now, const HeroIds& heroes)
{
    return withWar(
        key, [&](CGuildWarCommon& war) { return war.GuildWar_Attack_Start(castle, attacker, defender, now, heroes); });
}

bool CGuildWarMgr::GuildWar_Attack_End(const ST_GuildWarKey& key, int castle, bool isWin,
    const GuildWarFighter& attacker, const GuildWarFighter& defender, std::time_t now)
{
    return withWar(
        key, [&](CGuildWarCommon& war) { return war.GuildWar_Attack_End(castle, isWin, attacker, defender, now); });
}

bool CGuildWarMgr::GuildWar_Castle_Deck_Setting_Change(
    std::int64_t player, const ST_GuildWarKey& key, int castle, const HeroIds& heroes)
{
    return withWar(
        key, [&](CGuildWarCommon& war) { return war.GuildWar_Castle_Deck_Setting_Change(player, castle, heroes); });
}

// The price comes from the caller and is paid while the lock is held.
bool CGuildWarMgr::GuildWar_Characters_Rebirth(
    Player& player, const ST_GuildWarKey& key, int crystals, const WarHeroIds& heroes)
{
    return withWar(
        key, [&](CGuildWarCommon& war) { return war.GuildWar_Characters_Rebirth(player, crystals, heroes); });
}

// Takes no payment; it records rebirths that are already settled.
bool CGuildWarMgr::Notify_GuildWar_Characters_Rebirth(
    const ST_GuildWarKey& key, std::int64_t player, const WarHeroIds& heroes, int limit)
{
    return withWar(
        key, [&](CGuildWarCommon& war) { return war.Notify_GuildWar_Characters_Rebirth(player, heroes, limit); });
}
