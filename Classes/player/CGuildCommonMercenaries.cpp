/*
 * Keeps the copies of characters that players lend to their guild, filed in mercenaries_ under the
 * lender's number. Lending copies the character in, a paid use raises the copy's use count, and
 * collecting the income removes it. The copy does not follow the player's own character, so
 * equipment and weapon option changes are written to it separately. The Can_ checks leave the
 * guild unchanged and hand back a cost or income. Finding an entry takes both the lender's number
 * and the character id.
 */
#include "data/CharacterStat.h"
#include "data/GuildInfoMgr.h"
#include "lib/Edition.h"
#include "player/CGuildCommon.h"
#include "player/Player.h"

#include <limits>

// A stay must be longer than this before it pays: at 1800 the claim is refused, at 1801 it passes.
constexpr std::time_t kMercenaryMinStay = 1800;

// Gives 0 when GetLastInfos returns nothing, so costs and incomes can still be worked out, just
// without any power in them.
static int battlePower(const ST_Character& hero)
{
    const auto infos = CInfoMgr::GetInstance()->GetLastInfos();
    return infos ? GetCharacterBattlePower(
               hero, infos->characters.get(), infos->items.get(), infos->skills.get(), infos->weapons.get())
                 : 0;
}

// An owner can have several entries, so the owner's range is searched for the character id. The
// pointer leads into mercenaries_ and must not be used after that entry is erased.
ST_GuildMercenaryData* CGuildCommon::findMercenary(std::int64_t owner, int characterId)
{
    const auto [first, last] = mercenaries_.equal_range(owner);
    const auto it =
        std::find_if(first, last, [&](const auto& entry) { return entry.second.character.id == characterId; });
    return it == last ? nullptr : &it->second;
}

const ST_GuildMercenaryData* CGuildCommon::GetGuildMercenaryData(std::int64_t owner, int characterId) const
{
    // The cast lets both versions share one search. findMercenary changes nothing, and the result
    // is const again for the caller.
    return const_cast<CGuildCommon*>(this)->findMercenary(owner, characterId);
}

bool CGuildCommon::Register_GuildMercenaryData(std::int64_t owner, const ST_GuildMercenaryData& data)
{
    // Refusing a second entry for the same owner and character keeps each lookup unambiguous.
    if (owner <= 0 || data.character.id < 1 || findMercenary(owner, data.character.id))
        return false;
    mercenaries_.emplace(owner, data);
    return true;
}

bool CGuildCommon::Unregister_GuildMercenaryData(std::int64_t owner, int characterId)
{
    // Registration refuses duplicates, so this erases one entry at most; the count only tells
    // whether there was one.
    return std::erase_if(mercenaries_, [&](const auto& entry) {
        return entry.first == owner && entry.second.character.id == characterId;
    }) > 0;
}

bool CGuildCommon::Can_Guild_Mercenary_Register(const Player& player, int characterId) const
{
    const std::int64_t owner = player.profile.uniqueNumber;
    // The limit is per owner and strict: with 3 places, a player with 2 characters lent may add
    // one, a player with 3 may not.
    return player.HasCharacter(characterId) && !player.IsMysteriousUseCharacter(characterId)
        && !GetGuildMercenaryData(owner, characterId)
        && static_cast<int>(mercenaries_.count(owner)) < player.Get_Guild_Mercenary_Register_Available_Count();
}

bool CGuildCommon::Guild_Mercenary_Register(Player& player, int characterId, std::time_t time)
{
    const ST_Character* hero = player.GetCharacter(characterId);
    if (!hero)
        return false;
    ST_GuildMercenaryData mercenary;
    mercenary.character = *hero;
    // Negative times become 0 before the value is narrowed to 32 bits.
    mercenary.registerTime = static_cast<std::int32_t>(std::max<std::time_t>(time, 0));
    if (!Register_GuildMercenaryData(player.profile.uniqueNumber, mercenary))
        return false;
    // Counted only after the entry is stored, so a refused registration brings no quest progress.
    player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_GUILD_MERCENARY, 1, Player::getCurrentTimeT());
    return true;
}

bool CGuildCommon::Can_Guild_MercenaryUse(
    const Player& player, std::int64_t owner, int characterId, int useKind, int& cost) const
{
    cost = 0;
    const ST_GuildMercenaryData* mercenary = GetGuildMercenaryData(owner, characterId);
    if (!mercenary)
        return false;
    // A power of 10000 costs 4 * (10000 + 2500) = 50000, and a power of 0 still costs 10000. In
    // the Japanese edition the cost stays 0.
    if (!IS_JAPAN_VERSION)
        cost = 4 * (battlePower(mercenary->character) + 2500);
    return player.Can_Guild_MercenaryUse(owner, characterId, useKind, cost);
}

bool CGuildCommon::Guild_MercenaryUse(Player& player, std::int64_t owner, int characterId, int useKind)
{
    int cost = 0;
    // The cost is worked out again here, and the player's side must succeed before the use is
    // counted.
    if (!Can_Guild_MercenaryUse(player, owner, characterId, useKind, cost)
        || !player.Guild_MercenaryUse(owner, characterId, cost, useKind))
        return false;
    // The check above already found this entry, so the lookup result is dereferenced directly.
    ST_GuildMercenaryData& mercenary = *findMercenary(owner, characterId);
    // The counter stops at 32767 instead of overflowing.
    if (mercenary.useCount < std::numeric_limits<std::int16_t>::max())
        ++mercenary.useCount;
    return true;
}

// Without the guild's mercenary income reinforcement the growth value passed on is 0.
int CGuildCommon::incomeOf(const ST_GuildMercenaryData& mercenary, std::time_t now) const
{
    const ST_GuildReinforcementInfo* hall = reinforcementInfo(CGuildInfoMgr::REINFORCEMENT_MERCENARY_INCOME);
    return mercenary.GetIncome(battlePower(mercenary.character), now, hall ? hall->ucGrowValue[0] : 0);
}

int CGuildCommon::GetGuildMercenary_Income(std::int64_t owner, std::time_t time) const
{
    // Summed in 64 bits and capped on return, so many large incomes cannot overflow int.
    std::int64_t income = 0;
    const auto [first, last] = mercenaries_.equal_range(owner);
    for (auto it = first; it != last; ++it)
        income += incomeOf(it->second, time);
    return static_cast<int>(std::min<std::int64_t>(income, std::numeric_limits<int>::max()));
}

bool CGuildCommon::Can_Guild_Mercenary_Reward_Receive(
    const Player& player, int characterId, std::time_t now, int& income) const
{
    // Set before any check, so a refusal for a missing character or a short stay leaves 0.
    income = 0;
    const ST_GuildMercenaryData* mercenary = GetGuildMercenaryData(player.profile.uniqueNumber, characterId);
    if (!player.HasCharacter(characterId) || !mercenary || now - mercenary->registerTime <= kMercenaryMinStay)
        return false;
    return player.Can_Guild_Mercenary_Reward_Receive(incomeOf(*mercenary, now), income);
}

bool CGuildCommon::Guild_Mercenary_Reward_Receive(Player& player, int characterId, std::time_t, int income)
{
    const std::int64_t owner = player.profile.uniqueNumber;
    // The order matters: the player is paid first and the entry is removed only if that worked, so
    // a failed payout keeps the mercenary.
    return findMercenary(owner, characterId) && player.Guild_Mercenary_Reward_Receive(income)
        && Unregister_GuildMercenaryData(owner, characterId);
}

bool CGuildCommon::Update_GuildMercenaryCharacterEquipItem(
    std::int64_t owner, int characterId, int slot, const ST_CharacterEquipItem& item)
{
    ST_GuildMercenaryData* mercenary = findMercenary(owner, characterId);
    // Slots count from 0 here, unlike the weapon option levels below.
    if (!mercenary || slot < 0 || slot >= kEquipSlots)
        return false;
    mercenary->character.equips[slot] = item;
    return true;
}

// Option levels count from 1; level 0 is accepted and changes nothing.
bool CGuildCommon::Update_GuildMercenaryCharacterWeaponOption(
    std::int64_t owner, int characterId, int slot, const ST_CharacterWeaponOption& option)
{
    ST_GuildMercenaryData* mercenary = findMercenary(owner, characterId);
    if (!mercenary || slot < 0 || slot > kWeaponOptions)
        return false;
    // Level 1 is stored at index 0, so level 3 writes weaponOptions[2].
    if (slot > 0)
        mercenary->character.weaponOptions[slot - 1] = option;
    return true;
}
