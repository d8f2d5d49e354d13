#pragma once

#include "data/StatType.h"

class CharacterInfoMgr;
class ItemInfoMgr;
class SkillInfoMgr;
class WeaponInfoMgr;
struct ST_CharacterInfo;

// Every number the game shows about an owned hero, worked out from the hero's record and the tables.
// A hero without a definition, a missing table or an unknown equipped item gives 0. The two parts of a total come out
// where asked for: base (level, star and grade) and bonus (equipment, skills and weapon).

#define STAT_FORMULA(name)                                                                                             \
    float name(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,                     \
        const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr,       \
        bool skipSkills = false);
STAT_FORMULA(GetCharacterPower)
STAT_FORMULA(GetCharacterAgility)
STAT_FORMULA(GetCharacterIntelligence)
STAT_FORMULA(GetCharacterLifeForce)
STAT_FORMULA(GetCharacterPhysicalAttack)
STAT_FORMULA(GetCharacterMagicAttack)
STAT_FORMULA(GetCharacterPhysicalDefenseProbability)
STAT_FORMULA(GetCharacterMagicDefenseProbability)
STAT_FORMULA(GetCharacterPhysicalFatalAttackProbability)
STAT_FORMULA(GetCharacterMagicFatalAttackProbability)
STAT_FORMULA(GetCharacterBloodsucking)
STAT_FORMULA(GetCharacterSideStepProbability)
#undef STAT_FORMULA

// These always count skills.
#define STAT_FORMULA(name)                                                                                             \
    float name(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,                     \
        const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base = nullptr, float* bonus = nullptr);
STAT_FORMULA(GetCharacterPhysicalAttackPlusPercent)
STAT_FORMULA(GetCharacterMagicAttackPlusPercent)
STAT_FORMULA(GetCharacterLifeForcePlusPercent)
STAT_FORMULA(GetCharacterDamagePlusPercent)
STAT_FORMULA(GetCharacterEnemyDamageMinusPercent)
STAT_FORMULA(GetCharacterDamagePlusPercent_CounterType)
STAT_FORMULA(GetCharacterEnemyDamageMinusPercent_CounterType)
#undef STAT_FORMULA

// No skill adds to these.
#define STAT_FORMULA(name)                                                                                             \
    int name(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,                       \
        const WeaponInfoMgr* weapons, int* base = nullptr, int* bonus = nullptr);
STAT_FORMULA(GetCharacterAvoidancePhysicalDefenseProbability)
STAT_FORMULA(GetCharacterLifeForceAfterBattle)
STAT_FORMULA(GetCharacterEnergyAfterBattle)
STAT_FORMULA(GetCharacterMinusEnergyProbability)
STAT_FORMULA(GetCharacterAvoidanceMagicDefenseProbability)
STAT_FORMULA(GetCharacterRemedialValueProbability)
#undef STAT_FORMULA

// Any stat by its type; both parts must be asked for.
float GetCharacterStatValue_ByType(std::uint8_t statType, const ST_Character& hero, const CharacterInfoMgr* heroes,
    const ItemInfoMgr* items, const SkillInfoMgr* skills, const WeaponInfoMgr* weapons, float* base, float* bonus,
    bool skipSkills = false);

// Growth per level: only power, agility and intelligence grow.
float GetCharacterStatIncrementValue_ByType(
    std::uint8_t statType, const ST_Character& hero, const CharacterInfoMgr* heroes);
float GetCharacterPowerIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes);
float GetCharacterAgilityIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes);
float GetCharacterIntelligenceIncrement(const ST_Character& hero, const CharacterInfoMgr* heroes);

// From the value of the hero's star to that of the next one, as far as the sub-stars have come.
float GetCharacterSubStarRankValue(
    const ST_Character& hero, float atStar, float atNextStar, const CharacterInfoMgr* heroes);
float GetCharacterSubStarRankValueByStatType(
    const ST_Character& hero, std::uint8_t statType, const CharacterInfoMgr* heroes);
int GetWeaponOptionStatSum(const ST_Character& hero, std::uint8_t statType);
float GetCharacterSKillValuebyType(
    const ST_CharacterInfo* info, const SkillInfoMgr* skills, const ST_Character& hero, std::uint8_t valueType);
std::uint8_t GetCharacterEquipItemStarRank(const ST_Character& hero, int slot, const ItemInfoMgr* items);

int GetCharacterBattlePower(const ST_Character& hero, const CharacterInfoMgr* heroes, const ItemInfoMgr* items,
    const SkillInfoMgr* skills, const WeaponInfoMgr* weapons);

bool CreateNewCharacter(std::int32_t id, const CharacterInfoMgr* heroes, ST_Character& hero);

// The soul stones given in place of a hero that the player already has.
int Convert_SoulCount_ByCharacter(std::int32_t id, const CharacterInfoMgr* heroes);
int Convert_Gacha_SoulCount_ByCharacter(std::int32_t id, const CharacterInfoMgr* heroes);

int GetCharacterLevel(const ST_Character& hero);

// How much of a gain fits below the top of a level; negative when the hero is above it already.
int Get_CharacterUpExp(const ST_Character& hero, int gain, std::int16_t maxLevel, const CharacterInfoMgr* heroes);
// Adds what fits and gives it; neither the level nor (by a gain) the experience ever falls.
int Change_CharacterExp(ST_Character& hero, int gain, std::int16_t maxLevel, const CharacterInfoMgr* heroes);
