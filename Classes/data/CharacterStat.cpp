/*
 * Computes what a hero's stats and battle power are from its own state and the static tables, and
 * applies exp gains. The public stat functions build a short-lived Formula, which looks up the
 * hero's definition once and picks the formula for the stat. Power, agility and intelligence come
 * first, because attack, defense and life force are derived from what those three have gained.
 * Results split into a base, from the hero itself, and a bonus, from items, skills and weapon.
 * Battle power is a separate sum that does not go through Formula.
 */
#include "data/CharacterStat.h"

#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "data/WeaponInfoMgr.h"

#include <limits>

namespace {

// Keeps the hero's own share and the share from items, skills and weapon apart, so that a derived
// stat can scale each by the same factor and still report them separately.
struct Parts {
    float base = 0;
    float bonus = 0;
};

// One hero with its tables: the terms that all formulas are made of, then the formulas.
class Formula {
public:
    Formula(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
        const SkillInfoMgr* skills, const WeaponInfoMgr* weapons)
        : m_hero(hero)
        , m_heroes(heroes)
        , m_items(items)
        , m_skills(skills)
        , m_weapons(weapons)
    {
        // Skills are left out of this check because the whole-number stats work without them;
        // value() tests them itself. Any other missing table, or an id below 1, leaves m_info
        // null, and both entry points then return 0.
        if (hero.id > 0 && heroes && items && weapons)
            m_info = heroes->GetCharacterInfo(hero.id);
    }

    // When the hero or the skill table is missing, this returns 0 and leaves base and bonus as the
    // caller set them. Either pointer may be null if that part isn't wanted.
    float value(int stat, float* base, float* bonus, bool skipSkills) const
    {
        if (!m_info || !m_skills)
            return 0;
        switch (stat) {
        case STAT_POWER:
        case STAT_AGILITY:
        case STAT_INTELLIGENCE:
            return growing(stat, base, bonus, skipSkills);
        case STAT_LIFE_FORCE:
            return lifeForce(base, bonus, skipSkills);
        case STAT_PHYSICAL_ATTACK:
            return physicalAttack(base, bonus, skipSkills);
        case STAT_MAGIC_ATTACK:
            return magicAttack(base, bonus, skipSkills);
        case STAT_PHYSICAL_DEFENSE:
            return physicalDefense(base, bonus, skipSkills);
        case STAT_MAGIC_DEFENSE:
            return magicDefense(base, bonus, skipSkills);
        case STAT_PHYSICAL_CRITICAL:
            return physicalCritical(base, bonus, skipSkills);
        case STAT_SIDE_STEP:
            return sideStep(base, bonus, skipSkills);
        // Stats that no other stat feeds into: only sub-star and grade make up the base. The
        // percent stats come through here too, so percent() can call value() from inside another
        // formula without going round in a circle.
        default:
            return sum(stat, substar(stat) + grade(stat), 0, base, bonus, skipSkills);
        }
    }

    // Turns a percent stat into a factor: 25 becomes 1.25, and 0 leaves the total unchanged.
    // Skills count here even when the calling formula skips them.
    float percent(int stat) const { return 1.0f + 0.01f * value(stat, nullptr, nullptr, false); }

    // Integer counterpart of value() for stats that skills don't touch. The base is written before
    // the items are checked, so with an unknown item the result is 0 and bonus stays untouched
    // although base is already set.
    int wholeValue(int stat, int* base, int* bonus) const
    {
        if (!m_info)
            return 0;
        const int basePart = static_cast<int>(substar(stat)) + m_info->GetEquipItemAccumulateStat(rank(), type(stat));
        if (base)
            *base = basePart;
        int equipped = 0;
        if (!equipment(stat, equipped))
            return 0;
        const int bonusPart = equipped + weaponStat(stat);
        if (bonus)
            *bonus = bonusPart;
        return basePart + bonusPart;
    }

private:
    static std::uint8_t type(int stat) { return static_cast<std::uint8_t>(stat); }
    std::uint8_t rank() const { return m_hero.reinforcementRank; }

    float substar(int stat) const { return GetCharacterSubStarRankValueByStatType(m_hero, type(stat), m_heroes); }
    float grade(int stat) const { return static_cast<float>(m_info->GetEquipItemAccumulateStat(rank(), type(stat))); }

    // False for an item that the tables don't know: then nothing about the hero can be said.
    bool equipment(int stat, int& total) const
    {
        // Adds to total, so callers start it at 0, and after a false return it may hold a partial
        // sum that must not be used. An item with 40 in the stat, 5 per star and star rank 3 gives
        // 40 + 5 * 3 = 55. Empty slots are passed over and don't end the loop.
        for (const ST_EquipItem& slot : m_hero.equips) {
            if (slot.itemId == 0)
                continue;
            const ST_ItemInfo* item = m_items->GetItemInfo(slot.itemId);
            if (!item)
                return false;
            total += item->stats[stat];
            if (item->starStats[stat] != 0)
                total += item->starStats[stat] * m_items->GetEquipItemStarRank(slot.itemId, slot.exp);
        }
        return true;
    }

    float skill(int stat, bool skipSkills) const
    {
        // The table translates a stat into the skill tables' own numbering. A stat whose entry is
        // outside the valid value types gets 0 from the called function.
        return skipSkills ? 0.0f : GetCharacterSKillValuebyType(m_info, m_skills, m_hero, kSkillValueTypeOfStat[stat]);
    }

    int weaponStat(int stat) const
    {
        // Two sources: the options on this hero's weapon, and the fixed value that the table gives
        // for the hero's weapon at its level.
        return GetWeaponOptionStatSum(m_hero, type(stat))
            + m_weapons->GetWeaponBasicStatValue(m_hero.id, m_hero.weaponLevel, type(stat));
    }

    // The common end of most formulas; `extra` is what other stats add to the bonus.
    float sum(int stat, float basePart, float extra, float* base, float* bonus, bool skipSkills) const
    {
        // Written before the items are checked, so a caller can receive a base together with a
        // result of 0. The bonus is written only once all worn items are known.
        if (base)
            *base = basePart;
        int equipped = 0;
        if (!equipment(stat, equipped))
            return 0;
        const float bonusPart =
            static_cast<float>(equipped) + extra + skill(stat, skipSkills) + static_cast<float>(weaponStat(stat));
        if (bonus)
            *bonus = bonusPart;
        return basePart + bonusPart;
    }

    float growing(int stat, float* base, float* bonus, bool skipSkills) const
    {
        // Growth applies from level 2 on, hence level - 1. With a start value of 20, growth 2.5
        // and level 11 the hero has 20 + 2.5 * 10 = 45 before sub-star and grade are added.
        const float growth = GetCharacterStatIncrementValue_ByType(type(stat), m_hero, m_heroes);
        const float basePart =
            start(stat) + growth * static_cast<float>(GetCharacterLevel(m_hero) - 1) + substar(stat) + grade(stat);
        return sum(stat, basePart, 0, base, bonus, skipSkills);
    }

    float start(int stat) const
    {
        // Indexed directly by the stat number, so the order must match the enum and only the three
        // growing stats may be passed.
        const std::int32_t values[] = {m_info->slPower, m_info->slAgility, m_info->slIntelligence};
        return static_cast<float>(values[stat]);
    }

    // What the hero has gained in one of the three growing stats since the start.
    Parts gained(int stat, bool skipSkills) const
    {
        Parts parts;
        // The result of growing() is ignored on purpose, as only the two parts matter. With an
        // unknown item the bonus stays 0, and the calling formula then meets the same item in its
        // own check and returns 0.
        growing(stat, &parts.base, &parts.bonus, skipSkills);
        // The start value is taken out because the derived stats have start values of their own;
        // only growth beyond it is converted.
        parts.base -= start(stat);
        return parts;
    }

    float lifeForce(float* base, float* bonus, bool skipSkills) const
    {
        // Each point of gained power is worth 18 life force, in base and bonus alike. The percent
        // factor applies to the returned total only: a base of 1000 and a bonus of 200 with 10
        // percent return 1320, while base and bonus still read 1000 and 200.
        const Parts power = gained(STAT_POWER, skipSkills);
        const float basePart = static_cast<float>(m_info->slLifeForce) + 18.0f * power.base + substar(STAT_LIFE_FORCE)
            + grade(STAT_LIFE_FORCE);
        return sum(STAT_LIFE_FORCE, basePart, 18.0f * power.bonus, base, bonus, skipSkills)
            * percent(STAT_LIFE_FORCE_PLUS_PERCENT);
    }

    // What agility and the stat of the hero's attack type add to the start value.
    bool attackCore(bool skipSkills, Parts& core) const
    {
        const float attack = static_cast<float>(m_info->slPhysicalAttack);
        const Parts agility = gained(STAT_AGILITY, skipSkills);
        // Agility is the main stat of this type, so it counts once in full and once at the 0.4
        // that every type gets: 50 gained agility gives 70 attack.
        if (m_info->ucType == 2) {
            core = {attack + 1.4f * agility.base, 1.4f * agility.bonus};
            return true;
        }
        // An unknown type leaves core at zero. The caller then doesn't write base, but still adds
        // up items, skills, weapon, sub-star and grade.
        if (m_info->ucType > 2)
            return false;
        // Type 0 fights with power and type 1 with intelligence, at one attack per point. With 100
        // gained in that stat and 50 in agility the hero gets 100 + 0.4 * 50 = 120 on top of the
        // start value.
        const Parts main = gained(m_info->ucType == 0 ? STAT_POWER : STAT_INTELLIGENCE, skipSkills);
        core = {attack + 0.4f * agility.base + main.base, main.bonus + 0.4f * agility.bonus};
        return true;
    }

    // The sub-star value counts in the total but is not shown in the base.
    float physicalAttack(float* base, float* bonus, bool skipSkills) const
    {
        // Doesn't use sum(), which would report the same base part that it adds to the total; here
        // the two differ by the sub-star value.
        constexpr int kStat = STAT_PHYSICAL_ATTACK;
        Parts core;
        if (attackCore(skipSkills, core) && base)
            *base = core.base + grade(kStat);
        int equipped = 0;
        if (!equipment(kStat, equipped))
            return 0;
        const float worn = static_cast<float>(equipped);
        const float learned = skill(kStat, skipSkills);
        const float weapon = static_cast<float>(weaponStat(kStat));
        if (bonus)
            *bonus = worn + core.bonus + learned + weapon;
        // Has to include every term of base and bonus plus the sub-star value. A new source of
        // attack must be added both here and in the part that reports it.
        return (core.base + substar(kStat) + worn + core.bonus + learned + weapon + grade(kStat))
            * percent(STAT_PHYSICAL_ATTACK_PLUS_PERCENT);
    }

    float magicAttack(float* base, float* bonus, bool skipSkills) const
    {
        // Works like life force, with 2.4 magic attack per point of gained intelligence and its
        // own percent factor on the total. The hero's type plays no role.
        const Parts intelligence = gained(STAT_INTELLIGENCE, skipSkills);
        const float basePart = static_cast<float>(m_info->slMagicAttack) + 2.4f * intelligence.base
            + substar(STAT_MAGIC_ATTACK) + grade(STAT_MAGIC_ATTACK);
        return sum(STAT_MAGIC_ATTACK, basePart, 2.4f * intelligence.bonus, base, bonus, skipSkills)
            * percent(STAT_MAGIC_ATTACK_PLUS_PERCENT);
    }

    float physicalDefense(float* base, float* bonus, bool skipSkills) const
    {
        const Parts power = gained(STAT_POWER, skipSkills);
        const Parts agility = gained(STAT_AGILITY, skipSkills);
        // Seven points of gained power or fourteen of agility give one point of defense, so 70 of
        // each add 10 + 5 = 15. The bonus parts go through the same divisions below.
        const float basePart = static_cast<float>(m_info->ucPhysicalDefenseProbability) + power.base / 7.0f
            + agility.base / 14.0f + substar(STAT_PHYSICAL_DEFENSE) + grade(STAT_PHYSICAL_DEFENSE);
        return sum(
            STAT_PHYSICAL_DEFENSE, basePart, power.bonus / 7.0f + agility.bonus / 14.0f, base, bonus, skipSkills);
    }

    float magicDefense(float* base, float* bonus, bool skipSkills) const
    {
        const Parts intelligence = gained(STAT_INTELLIGENCE, skipSkills);
        const float basePart = static_cast<float>(m_info->ucMagicDefenseProbability) + 0.1f * intelligence.base
            + substar(STAT_MAGIC_DEFENSE) + grade(STAT_MAGIC_DEFENSE);
        return sum(STAT_MAGIC_DEFENSE, basePart, 0.1f * intelligence.bonus, base, bonus, skipSkills);
    }

    float physicalCritical(float* base, float* bonus, bool skipSkills) const
    {
        const Parts agility = gained(STAT_AGILITY, skipSkills);
        const float basePart = static_cast<float>(m_info->ucPhysicalFatalAttackProbability) + 0.4f * agility.base
            + substar(STAT_PHYSICAL_CRITICAL) + grade(STAT_PHYSICAL_CRITICAL);
        return sum(STAT_PHYSICAL_CRITICAL, basePart, 0.4f * agility.bonus, base, bonus, skipSkills);
    }

    // What agility gives is shown in the base but does not count in the total.
    float sideStep(float* base, float* bonus, bool skipSkills) const
    {
        const float basePart = substar(STAT_SIDE_STEP) + grade(STAT_SIDE_STEP);
        const float total = sum(STAT_SIDE_STEP, basePart, 0, base, bonus, skipSkills);
        // The added amount rises with agility but flattens out below 10000: at 1000 agility it is
        // 10000 - 10000 * 5000 / 5500, about 909. Here agility is the full value with start and
        // bonus, not just the gain. Callers that skip skills get the base without this part.
        if (base && !skipSkills) {
            const double agility = growing(STAT_AGILITY, nullptr, nullptr, skipSkills);
            *base += static_cast<float>(10000.0 - 10000.0 * 5000.0 / (5000.0 + 0.5 * agility));
        }
        return total;
    }

    // A reference, not a copy, so the hero must outlive the Formula. The functions below use it
    // only within one call.
    const ST_Character& m_hero;
    const CharacterInfoMgr* m_heroes;
    const ItemInfoMgr* m_items;
    const SkillInfoMgr* m_skills;
    const WeaponInfoMgr* m_weapons;
    // Stays null if the hero can't be evaluated. The private terms use it unchecked, so a new
    // public method has to test it first.
    const ST_CharacterInfo* m_info = nullptr;
};

bool isWhole(int stat)
{
    // The second test relies on the enum order: a stat inserted between the two ends would be
    // handled as a whole number as well.
    return stat == STAT_AVOIDANCE_PHYSICAL_DEFENSE
        || (stat >= STAT_LIFE_FORCE_AFTER_BATTLE && stat <= STAT_REMEDIAL_VALUE);
}

// The member pointer selects which conversion column to read, so both public functions share the
// checks. The row is that of the star the hero kind starts with, not the star a player's hero has
// reached. An unknown hero, a star outside 1 to 7 or a missing row gives 0.
int soulStones(std::int32_t id, const CharacterInfoMgr* heroes, std::int16_t ST_CharacterEvolutionInfo::*count)
{
    const ST_CharacterInfo* info = heroes ? heroes->GetCharacterInfo(id) : nullptr;
    if (!info || info->ucStartStarRank < 1 || info->ucStartStarRank > kHeroStars)
        return 0;
    const ST_CharacterEvolutionInfo* evolution = heroes->GetCharacterEvolutionInfo(info->ucStartStarRank);
    return evolution ? evolution->*count : 0;
}

}

// In this and the following stat functions base and bonus are optional and are not cleared on
// failure, so a caller that reads them should set them first. skipSkills leaves out the stat's own
// skill values and those of the stats it is derived from.
float GetCharacterPower(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_POWER, base, bonus, skipSkills);
}
float GetCharacterAgility(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_AGILITY, base, bonus, skipSkills);
}
float GetCharacterIntelligence(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_INTELLIGENCE, base, bonus, skipSkills);
}
float GetCharacterLifeForce(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_LIFE_FORCE, base, bonus, skipSkills);
}
float GetCharacterPhysicalAttack(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_PHYSICAL_ATTACK, base, bonus, skipSkills);
}
float GetCharacterMagicAttack(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_MAGIC_ATTACK, base, bonus, skipSkills);
}
float GetCharacterPhysicalDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_PHYSICAL_DEFENSE, base, bonus, skipSkills);
}
float GetCharacterMagicDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_MAGIC_DEFENSE, base, bonus, skipSkills);
}
float GetCharacterPhysicalFatalAttackProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_PHYSICAL_CRITICAL, base, bonus, skipSkills);
}
// Has no formula of its own: sub-star and grade make the base; items, skills and weapon make the
// bonus. No other stat feeds into it, unlike the physical counterpart, which grows with agility.
float GetCharacterMagicFatalAttackProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_MAGIC_CRITICAL, base, bonus, skipSkills);
}
float GetCharacterBloodsucking(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus, bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_BLOODSUCKING, base, bonus, skipSkills);
}
float GetCharacterSideStepProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_SIDE_STEP, base, bonus, skipSkills);
}

// The percent functions offer no way to skip skills and always pass false, which agrees with how
// percent() reads these stats inside the formulas.
float GetCharacterPhysicalAttackPlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_PHYSICAL_ATTACK_PLUS_PERCENT, base, bonus, false);
}
float GetCharacterMagicAttackPlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_MAGIC_ATTACK_PLUS_PERCENT, base, bonus, false);
}
float GetCharacterLifeForcePlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_LIFE_FORCE_PLUS_PERCENT, base, bonus, false);
}
float GetCharacterDamagePlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_DAMAGE_PLUS_PERCENT, base, bonus, false);
}
float GetCharacterEnemyDamageMinusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons).value(STAT_ENEMY_DAMAGE_MINUS_PERCENT, base, bonus, false);
}
float GetCharacterDamagePlusPercent_CounterType(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons)
        .value(STAT_DAMAGE_PLUS_PERCENT_COUNTER_TYPE, base, bonus, false);
}
float GetCharacterEnemyDamageMinusPercent_CounterType(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus)
{
    return Formula(hero, heroes, items, skills, weapons)
        .value(STAT_ENEMY_DAMAGE_MINUS_PERCENT_COUNTER_TYPE, base, bonus, false);
}

// This and the next functions return integers and need no skill table. The null passed for it is
// harmless because wholeValue() doesn't look at skills.
int GetCharacterAvoidancePhysicalDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base, int* bonus)
{
    return Formula(hero, heroes, items, nullptr, weapons).wholeValue(STAT_AVOIDANCE_PHYSICAL_DEFENSE, base, bonus);
}
int GetCharacterLifeForceAfterBattle(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const WeaponInfoMgr* weapons, int* base, int* bonus)
{
    return Formula(hero, heroes, items, nullptr, weapons).wholeValue(STAT_LIFE_FORCE_AFTER_BATTLE, base, bonus);
}
int GetCharacterEnergyAfterBattle(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const WeaponInfoMgr* weapons, int* base, int* bonus)
{
    return Formula(hero, heroes, items, nullptr, weapons).wholeValue(STAT_ENERGY_AFTER_BATTLE, base, bonus);
}
int GetCharacterMinusEnergyProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base, int* bonus)
{
    return Formula(hero, heroes, items, nullptr, weapons).wholeValue(STAT_MINUS_ENERGY, base, bonus);
}
int GetCharacterAvoidanceMagicDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base, int* bonus)
{
    return Formula(hero, heroes, items, nullptr, weapons).wholeValue(STAT_AVOIDANCE_MAGIC_DEFENSE, base, bonus);
}
int GetCharacterRemedialValueProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base, int* bonus)
{
    return Formula(hero, heroes, items, nullptr, weapons).wholeValue(STAT_REMEDIAL_VALUE, base, bonus);
}

float GetCharacterStatValue_ByType(std::uint8_t statType, const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills)
{
    // Unlike the single functions, this one needs both outputs, since it clears them before
    // anything can fail. With one of them null it returns 0 and writes nothing.
    if (!base || !bonus)
        return 0;
    *base = *bonus = 0;
    // The stat number indexes fixed arrays further down, so it has to be below STAT_COUNT before a
    // formula runs.
    if (statType >= STAT_COUNT)
        return 0;
    const Formula formula(hero, heroes, items, skills, weapons);
    // From the first percent stat on the skip request is dropped, so the result equals that of the
    // separate percent functions. This too depends on the enum order.
    if (!isWhole(statType))
        return formula.value(statType, base, bonus, skipSkills && statType < STAT_PHYSICAL_ATTACK_PLUS_PERCENT);
    int wholeBase = 0;
    int wholeBonus = 0;
    const int total = formula.wholeValue(statType, &wholeBase, &wholeBonus);
    *base = static_cast<float>(wholeBase);
    *bonus = static_cast<float>(wholeBonus);
    return static_cast<float>(total);
}

float GetCharacterStatIncrementValue_ByType(
    std::uint8_t statType, const ST_Character& hero, const CharacterInfoMgr* heroes)
{
    const ST_CharacterInfo* info = hero.id > 0 && heroes ? heroes->GetCharacterInfo(hero.id) : nullptr;
    // The star has to be 1 to 7 because star - 1 is an index, and the stat has to be one of the
    // three that have a growth array.
    if (!info || statType > STAT_INTELLIGENCE || hero.star < 1 || hero.star > kHeroStars)
        return 0;
    const float* const families[] = {info->rlPlusP, info->rlPlusA, info->rlPlusI};
    const float* growth = families[statType];
    // Blends the growth of this star with that of the next. At star 7 both indexes are 6, so the
    // two values are equal and the top star's growth is used as it is. At star 3 with 2.0, next
    // 3.0 and sub-star 2 of 5, the growth is 2.4 per level.
    return GetCharacterSubStarRankValue(
        hero, growth[hero.star - 1], growth[std::min<int>(hero.star, kHeroStars - 1)], heroes);
}

float GetCharacterPowerIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes)
{
    return GetCharacterStatIncrementValue_ByType(STAT_POWER, hero, heroes);
}

float GetCharacterAgilityIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes)
{
    return GetCharacterStatIncrementValue_ByType(STAT_AGILITY, hero, heroes);
}

float GetCharacterIntelligenceIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes)
{
    return GetCharacterStatIncrementValue_ByType(STAT_INTELLIGENCE, hero, heroes);
}

float GetCharacterSubStarRankValue(
    const ST_Character& hero, float atStar, float atNextStar, const CharacterInfoMgr* heroes)
{
    if (!heroes || hero.id < 1)
        return 0;
    // Without a rise to the next star there is nothing to blend, so this returns before the
    // evolution row is looked up and works even if that row is absent.
    if (!(atNextStar > atStar))
        return atStar;
    const ST_CharacterEvolutionInfo* evolution = heroes->GetCharacterEvolutionInfo(hero.star);
    if (!evolution)
        return 0;
    // Guards the division below.
    if (evolution->subStarSteps == 0)
        return atStar;
    // Equal steps: from 6 to 9 with 5 steps each sub-star adds 0.6, so sub-star 2 gives 7.2. The
    // sub-star isn't limited here, and one above the number of steps would go past the next star's
    // value.
    return atStar
        + (atNextStar - atStar) / static_cast<float>(evolution->subStarSteps) * static_cast<float>(hero.subStar);
}

float GetCharacterSubStarRankValueByStatType(
    const ST_Character& hero, std::uint8_t statType, const CharacterInfoMgr* heroes)
{
    if (!heroes || hero.id < 1)
        return 0;
    return static_cast<float>(heroes->GetSubStarStat(hero.star, hero.subStar, statType));
}

int GetWeaponOptionStatSum(const ST_Character& hero, std::uint8_t statType)
{
    int sum = 0;
    for (const ST_WeaponOption& option : hero.weaponOptions) {
        // The list is filled from the front: the first option with value 0 or an invalid stat ends
        // it, and later ones don't count.
        if (option.value == 0 || option.statType >= STAT_COUNT)
            break;
        // Several options may carry the same stat and add up, so 5 and 3 give 8.
        if (option.statType == statType)
            sum += option.value;
    }
    return sum;
}

float GetCharacterSKillValuebyType(
    const ST_CharacterInfo* info, const SkillInfoMgr* skills, const ST_Character& hero, std::uint8_t valueType)
{
    if (!info || !skills || valueType < 1 || valueType > kSkillValueTypes)
        return 0;
    float sum = 0;
    for (int slot = 0; slot < kSkillSlots; ++slot) {
        // Skill slots open in order, so the first slot without a skill or with level 0 ends the
        // sum. Whatever stands behind such a gap adds nothing.
        if (info->exSkill[slot] == 0 || hero.skillLevels[slot] == 0)
            break;
        sum += skills->GetSkillValue(info->exSkill[slot], valueType, hero.skillLevels[slot]);
    }
    return sum;
}

std::uint8_t GetCharacterEquipItemStarRank(const ST_Character& hero, int slot, const ItemInfoMgr* items)
{
    // The slot is an index into the hero's equipment, so it is checked before use.
    if (!items || slot < 0 || slot >= kEquipSlots)
        return 0;
    return items->GetEquipItemStarRank(hero.equips[slot].itemId, hero.equips[slot].exp);
}

int GetCharacterBattlePower(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons)
{
    const ST_CharacterInfo* info = hero.id > 0 && heroes ? heroes->GetCharacterInfo(hero.id) : nullptr;
    if (!info || !items || !skills || !weapons)
        return 0;

    const int rank = hero.reinforcementRank;
    const float team = rank < kHeroGrades ? heroes->GetGradeTeamPower(hero.reinforcementRank) : 0;
    // Rank is checked against the array size before it is used as an index. Rank 0 gives 0 here
    // but may still have team power.
    const float grades = rank >= 1 && rank < kHeroGrades ? info->equipBattlePower[rank] : 0;

    int stars = 0;
    // Each star rank of a worn item is worth 15, so ranks 2 and 1 on two items give 45.
    for (int slot = 0; slot < kEquipSlots; ++slot)
        stars += 15 * GetCharacterEquipItemStarRank(hero, slot, items);

    const float star = hero.star;
    // Power per level goes from 3 * (star - 1) towards 3 * star with the sub-stars and is cut to a
    // whole number before 7 is added. Star 3 with sub-star 2 of 5 gives 7.2, cut to 7, so 14 per
    // level.
    const int perLevel =
        static_cast<int>(GetCharacterSubStarRankValue(hero, 3.0f * (star - 1.0f), 3.0f * star, heroes)) + 7;

    int learned = 0;
    for (int slot = 0; slot < kSkillSlots; ++slot) {
        // Unlike the stat sum over skills, a gap doesn't end this loop: each learned slot counts
        // by itself. A skill of power 50, grade 3 and level 4 adds 50 + 3 * 4 = 62.
        const ST_SkillInfo* skill = hero.skillLevels[slot] > 0 ? skills->GetSkillInfo(info->exSkill[slot]) : nullptr;
        if (skill)
            learned += skill->siSkillBattlePower + skill->ucSkillGrade * hero.skillLevels[slot];
    }

    int armed = 0;
    if (const ST_WeaponInfo* weapon = weapons->GetWeaponInfo(hero.id, hero.weaponLevel)) {
        armed = weapon->siWeaponBattlePower;
        // The product is cut to a whole number for each stat, not once at the end: two stats worth
        // 3.5 each add 3 + 3 = 6. Without a weapon record the options don't count either.
        for (std::uint8_t stat = 0; stat < STAT_COUNT; ++stat)
            armed += static_cast<int>(static_cast<float>(GetWeaponOptionStatSum(hero, stat))
                * weapons->GetWeaponUpgradeStatBattlePower(stat));
    }

    // The float sum is cut to a whole number once, so regrouping the terms can shift a result by
    // one. With team 100, level 10 at 14 per level, stars 45, grades 30, skills 62 and weapon 40
    // it is 187 + 182 + 75 + 62 + 40 = 546.
    return static_cast<int>((team + 87.0f) + static_cast<float>(GetCharacterLevel(hero) * perLevel) * 1.3f
        + (static_cast<float>(stars) + grades) + static_cast<float>(learned) + static_cast<float>(armed));
}

bool CreateNewCharacter(std::int32_t id, const CharacterInfoMgr* heroes, ST_Character& hero)
{
    const ST_CharacterInfo* info = id > 0 && heroes ? heroes->GetCharacterInfo(id) : nullptr;
    if (!info)
        return false;
    // Clears whatever the caller's object held before. This happens only after the id is found, so
    // on failure the hero stays as it was.
    hero = {};
    hero.id = id;
    hero.level = 1;
    hero.star = info->ucStartStarRank;
    // The first skill is learned from the start. The skill sum stops at the first slot with level
    // 0, so this one has to be filled before others can count.
    hero.skillLevels[0] = 1;
    return true;
}

int Convert_SoulCount_ByCharacter(std::int32_t id, const CharacterInfoMgr* heroes)
{
    return soulStones(id, heroes, &ST_CharacterEvolutionInfo::ssCharacterConvertSoulstoneCount);
}

int Convert_Gacha_SoulCount_ByCharacter(std::int32_t id, const CharacterInfoMgr* heroes)
{
    return soulStones(id, heroes, &ST_CharacterEvolutionInfo::ssGachaCharacterConvertSoulstoneCount);
}

int GetCharacterLevel(const ST_Character& hero)
{
    // An empty hero counts as level 1, which makes the growth term, level - 1, zero.
    return hero.id < 1 ? 1 : hero.level;
}

int Get_CharacterUpExp(const ST_Character& hero, int gain, std::int16_t maxLevel, const CharacterInfoMgr* heroes)
{
    // The table row of the highest level allowed sets the limit; if that level isn't in the table,
    // no exp can be gained.
    const ST_CharacterLevelInfo* top = heroes ? heroes->GetCharacterLevelInfo(maxLevel) : nullptr;
    if (!top)
        return 0;
    // Room up to the end of the highest level, in 64 bits so that the sum can't overflow. With 900
    // + 100 exp as the limit, a hero at 950 has room for 50.
    const std::int64_t room = std::int64_t{top->slAccrueExp} + top->slNeedExp - hero.exp;
    // Takes the smaller of room and gain: a gain of 80 with room 50 gives 50. Room is negative for
    // a hero already above the limit, and so is the result then.
    return static_cast<int>(std::clamp<std::int64_t>(room, std::numeric_limits<int>::min(), gain));
}

int Change_CharacterExp(ST_Character& hero, int gain, std::int16_t maxLevel, const CharacterInfoMgr* heroes)
{
    if (!heroes)
        return 0;
    int usable = Get_CharacterUpExp(hero, gain, maxLevel, heroes);
    // A hero already above the limit keeps its exp when it gains some, instead of being pulled
    // down to the limit. A negative gain skips this and does lower the exp.
    if (gain >= 0)
        usable = std::max(usable, 0);
    hero.exp += usable;
    const int level = heroes->GetLevelByExp(hero.exp);
    // The level only goes up: taking exp away doesn't undo a level that was reached.
    if (level > hero.level)
        hero.level = static_cast<std::int16_t>(level);
    // The exp actually applied, which can be less than the gain asked for, so the caller can tell
    // how much was used.
    return usable;
}
