/*
 * Reads a hero's stats in two forms: plain numbers in HeroStats, for comparing two moments, and
 * labelled rows for the stat sheet. Given an ST_Character, heroStats values just that object, so a
 * changed copy can be measured as well; given an id it looks up the player's hero first. statRows
 * asks the player's CharacterMgr instead. The player comes from me(), and the functions that take
 * an id check that there is one, while the other heroStats relies on it.
 */
#include "game/system/heroes/HeroStats.h"

#include "GameContext.h"
#include "data/CharacterStat.h"
#include "lib/TextFormat.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// The first three stats. It must not exceed the size of HeroStats::growth, which is filled up to
// this count.
constexpr int kGrowingStats = 3;

// What a player looks for first stands first.
constexpr E_STAT kOrder[] = {STAT_POWER, STAT_AGILITY, STAT_INTELLIGENCE, STAT_LIFE_FORCE, STAT_LIFE_FORCE_PLUS_PERCENT,
    STAT_PHYSICAL_ATTACK_PLUS_PERCENT, STAT_MAGIC_ATTACK_PLUS_PERCENT, STAT_DAMAGE_PLUS_PERCENT,
    STAT_ENEMY_DAMAGE_MINUS_PERCENT, STAT_PHYSICAL_ATTACK, STAT_MAGIC_ATTACK, STAT_PHYSICAL_DEFENSE, STAT_MAGIC_DEFENSE,
    STAT_PHYSICAL_CRITICAL, STAT_MAGIC_CRITICAL, STAT_BLOODSUCKING, STAT_AVOIDANCE_PHYSICAL_DEFENSE, STAT_SIDE_STEP,
    STAT_LIFE_FORCE_AFTER_BATTLE, STAT_ENERGY_AFTER_BATTLE, STAT_MINUS_ENERGY, STAT_AVOIDANCE_MAGIC_DEFENSE,
    STAT_REMEDIAL_VALUE};

// For these, base and bonus are told as one number instead of "base +bonus".
bool isShownAsSum(E_STAT stat)
{
    return stat == STAT_LIFE_FORCE_PLUS_PERCENT || stat == STAT_DAMAGE_PLUS_PERCENT
        || stat == STAT_ENEMY_DAMAGE_MINUS_PERCENT;
}

std::string label(int index)
{
    return statName(index) + " : ";
}

const Player* me()
{
    return GameContext::getCtx()->GetPlayer();
}

}

std::string statName(int index)
{
    return index >= 0 && index < kStatDisplayKeys ? ui::localized(kStatDisplayKey[index]) : "";
}

// "12.00" becomes "12", while "3.50" has no match and stays.
std::string withoutZeros(std::string number, const std::string& zeros)
{
    if (const auto at = number.find(zeros); at != std::string::npos)
        number.erase(at, zeros.size());
    return number;
}

// baseOnly affects the stats alone; growth and battle power are the same either way.
HeroStats heroStats(const ST_Character& hero, bool baseOnly)
{
    const CharacterInfoMgr* heroes = me()->GetCharacterInfoMgr();
    const auto* items = me()->GetItemInfoMgr();
    const auto* skills = me()->GetSkillInfoMgr();
    const auto* weapons = me()->GetWeaponInfoMgr();
    HeroStats out;
    for (std::uint8_t stat = 0; stat < STAT_COUNT; ++stat) {
        float base = 0;
        float bonus = 0;
        const float whole = GetCharacterStatValue_ByType(stat, hero, heroes, items, skills, weapons, &base, &bonus);
        out.stats[stat] = baseOnly ? base : whole;
    }
    for (std::uint8_t stat = 0; stat < kGrowingStats; ++stat)
        out.growth[stat] = GetCharacterStatIncrementValue_ByType(stat, hero, heroes);
    out.battlePower = GetCharacterBattlePower(hero, heroes, items, skills, weapons);
    return out;
}

HeroStats heroStats(int heroId, bool baseOnly)
{
    const ST_Character* hero = me() ? me()->GetCharacter(heroId) : nullptr;
    return hero ? heroStats(*hero, baseOnly) : HeroStats{};
}

std::vector<StatRow> statRows(int heroId)
{
    std::vector<StatRow> rows;
    if (!me() || !me()->HasCharacter(heroId))
        return rows;
    const CharacterMgr& heroes = me()->characters();
    // Growth rows come first, without those that are 0.
    for (int stat = 0; stat < kGrowingStats; ++stat)
        if (const float growth = heroes.GetStatIncrementValue_ByType(stat, heroId); growth != 0)
            rows.push_back({label(STAT_COUNT + stat), withoutZeros(text::format("%0.2f", growth)), "", true});
    // Only stats listed in kOrder get a row, and only when base or bonus isn't 0.
    for (const E_STAT stat : kOrder) {
        float base = 0;
        float bonus = 0;
        heroes.GetStatValue_ByType(stat, heroId, base, bonus);
        if (base == 0 && bonus == 0)
            continue;
        // A base of 120 with a bonus of 15.5 gives "120" and " +15.50", or "135.50" for a stat
        // shown as a sum.
        StatRow row{
            label(stat), withoutZeros(text::format("%0.2f", isShownAsSum(stat) ? base + bonus : base)), "", false};
        if (!isShownAsSum(stat) && bonus > 0)
            row.bonus = withoutZeros(text::format(" +%0.2f", bonus));
        rows.push_back(row);
    }
    return rows;
}
