/*
 * Declares free functions that turn a hero's record and the tables handed in into stat totals,
 * growth, battle power and experience changes. The stat functions return the total and give its
 * two parts through pointers. They fall into three groups: float with a switch for skills, float
 * without that switch, and int without a skill table. The _ByType functions reach a stat through a
 * type code instead of a function name. CreateNewCharacter and Change_CharacterExp take the record
 * by non-const reference and can write to it, so totals obtained before such a call must be asked
 * for again.
 */
#pragma once

#include "data/StatType.h"

// The managers appear here only as pointers, so these names are enough to compile the
// declarations. A caller that builds a manager or calls into it needs that manager's own header.
class CharacterInfoMgr;
class ItemInfoMgr;
class SkillInfoMgr;
class WeaponInfoMgr;
// Needed only for the pointer that GetCharacterSKillValuebyType takes. ST_Character is not
// declared here and has to come in through the include above.
struct ST_CharacterInfo;

// Every number the game shows about an owned hero, worked out from the hero's record and the tables.
// A hero without a definition, a missing table or an unknown equipped item gives 0. The two parts of a total come out
// where asked for: base (level, star and grade) and bonus (equipment, skills and weapon).

float GetCharacterPower(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
// skipSkills comes last, so a caller who wants to set it must also fill in base and bonus, with
// nullptr for a part that is not wanted.
float GetCharacterAgility(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
// base and bonus have the same type and stand side by side, so the compiler accepts them swapped;
// the order is base first in these declarations.
float GetCharacterIntelligence(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
float GetCharacterLifeForce(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
float GetCharacterPhysicalAttack(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
float GetCharacterMagicAttack(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
// The four tables are distinct types in a fixed order (heroes, items, skills, weapons), so two of
// them exchanged by mistake do not compile.
float GetCharacterPhysicalDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr, bool skipSkills = false);
float GetCharacterMagicDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr, bool skipSkills = false);
float GetCharacterPhysicalFatalAttackProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr, bool skipSkills = false);
float GetCharacterMagicFatalAttackProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr, bool skipSkills = false);
float GetCharacterBloodsucking(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,
    bool skipSkills = false);
float GetCharacterSideStepProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr, bool skipSkills = false);

// These always count skills.
float GetCharacterPhysicalAttackPlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr);
// There is no skipSkills here. A caller that turns skills off for the stats above still gets them
// in these percentages, which matters when the two kinds are combined.
float GetCharacterMagicAttackPlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr);
float GetCharacterLifeForcePlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr);
float GetCharacterDamagePlusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr);
float GetCharacterEnemyDamageMinusPercent(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr);
// Has the same signature as GetCharacterDamagePlusPercent, so the compiler cannot tell when one is
// called in place of the other.
float GetCharacterDamagePlusPercent_CounterType(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr);
float GetCharacterEnemyDamageMinusPercent_CounterType(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr,
    float* bonus = nullptr);

// No skill adds to these.
int GetCharacterAvoidancePhysicalDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);
// The parts are int here, so float variables used with the groups above cannot be passed. The
// weapon table follows the item table directly, as there is no skill table between them.
int GetCharacterLifeForceAfterBattle(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);
int GetCharacterEnergyAfterBattle(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);
int GetCharacterMinusEnergyProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);
int GetCharacterAvoidanceMagicDefenseProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);
int GetCharacterRemedialValueProbability(const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);

// Any stat by its type; both parts must be asked for.
float GetCharacterStatValue_ByType(std::uint8_t statType, const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills = false);

// Growth per level: only power, agility and intelligence grow.
float GetCharacterStatIncrementValue_ByType(
    std::uint8_t statType, const ST_Character& hero, const CharacterInfoMgr* heroes);
// Only the hero table is asked for: items, skills and weapons are not inputs, and there is no
// split into base and bonus.
float GetCharacterPowerIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes);
float GetCharacterAgilityIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes);
float GetCharacterIntelligenceIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes);

// From the value of the hero's star to that of the next one, as far as the sub-stars have come.
float GetCharacterSubStarRankValue(
    const ST_Character& hero, float atStar, float atNextStar, const CharacterInfoMgr* heroes);
// Takes a stat code where the function above wants the two star values, so the caller does not
// have to work out those values first.
float GetCharacterSubStarRankValueByStatType(
    const ST_Character& hero, std::uint8_t statType, const CharacterInfoMgr* heroes);
// Takes no table, so it can be called with nothing but the record, and it gives a whole number.
int GetWeaponOptionStatSum(const ST_Character& hero, std::uint8_t statType);
// Wants the hero's definition itself instead of the hero table, so the caller has to look it up
// first. The record comes third here, not first.
float GetCharacterSKillValuebyType(
    const ST_CharacterInfo* info, const SkillInfoMgr* skills, const ST_Character& hero, std::uint8_t valueType);
// The result is an unsigned byte, so no negative value can mark an empty slot or an error.
std::uint8_t GetCharacterEquipItemStarRank(const ST_Character& hero, int slot, const ItemInfoMgr* items);

// Gives one whole number, with no parts and no way to leave skills out.
int GetCharacterBattlePower(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons);

// The caller owns the record and passes it in to be filled; the outcome comes back separately as
// the bool, so test that before using the record.
bool CreateNewCharacter(std::int32_t id, const CharacterInfoMgr* heroes, ST_Character& hero);

// The soul stones given in place of a hero that the player already has.
int Convert_SoulCount_ByCharacter(std::int32_t id, const CharacterInfoMgr* heroes);
// Same parameters and result type as Convert_SoulCount_ByCharacter, so choosing the right one of
// the two is up to the caller.
int Convert_Gacha_SoulCount_ByCharacter(std::int32_t id, const CharacterInfoMgr* heroes);

// Needs only the record, while the experience functions below also ask for a level limit and the
// hero table.
int GetCharacterLevel(const ST_Character& hero);

// How much of a gain fits below the top of a level; negative when the hero is above it already.
int Get_CharacterUpExp(const ST_Character& hero, int gain, std::int16_t maxLevel, const CharacterInfoMgr* heroes);
// Adds what fits and gives it; neither the level nor (by a gain) the experience ever falls.
int Change_CharacterExp(ST_Character& hero, int gain, std::int16_t maxLevel, const CharacterInfoMgr* heroes);
