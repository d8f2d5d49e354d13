/*
 * Ties the order of E_STAT to the texts and codes that other data uses for the same stats: display
 * keys, attribute names and skill value types. The arrays are indexed by stat, so adding or moving
 * a stat means changing each of them in step with the enum. skillValueType turns a name from the
 * skill table into its code, and readStats fills a stat array through kStatAttribute.
 */
#include "data/StatType.h"

// The growth keys follow the stats: power's is at STAT_COUNT + 0 = 25, intelligence's at 27.
const char* const kStatDisplayKey[kStatDisplayKeys] = {
    "ui.StatText.Power",
    "ui.StatText.Agility",
    "ui.StatText.Intelligence",
    "ui.StatText.HP",
    "ui.StatText.PhysicalAttack",
    "ui.StatText.MagicAttack",
    "ui.StatText.PhysicalDefense",
    "ui.StatText.MagicDefense",
    "ui.StatText.PhysicalCriticalAttack",
    "ui.StatText.MagicCriticalAttack",
    "ui.StatText.Bloodsucking",
    "ui.StatText.AvoidancePhysicalDefense",
    "ui.StatText.SideStep",
    "ui.StatText.HPRecoverAfterBattle",
    "ui.StatText.SkillEnergyRecoverAfterBattle",
    "ui.StatText.SkillEnergyMinus",
    "ui.StatText.AvoidanceMagicDefense",
    "ui.StatText.RemedialValue",
    "ui.StatText.PhysicalAttackPlusPercent",
    "ui.StatText.MagicAttackPlusPercent",
    "ui.StatText.HPPlusPercent",
    "ui.StatText.DamagePlusPercent",
    "ui.StatText.EnemyDamageMinusPercent",
    "ui.StatText.DamagePlusPercent_CounterType",
    "ui.StatText.EnemyDamageMinusPercent_CounterType",
    "ui.StatText.PowerIncrement",
    "ui.StatText.AgilityIncrement",
    "ui.StatText.IntelligenceIncrement",
};

// Spelled as the table files spell them.
const char* const kStatAttribute[STAT_COUNT] = {
    "siPower",
    "siAgility",
    "siIntelligence",
    "siLifeForce",
    "siPhysicalAttack",
    "siMagicAttack",
    "ucPhysicalDefenseProbability",
    "ucMagicDefenseProbability",
    "ucPhysicalFatalAttackProbability",
    "ucMagicFatalAttackProbability",
    "siBloodsucking",
    "ucAvoidancePhysicalDefenseProbability",
    "ucSideStepProbability",
    "siLifeForceAfterBattle",
    "siEnergyAfterBattle",
    "ucMinusEnergyProbability",
    "ucAvoidanceMagicDefenseProbability",
    "ucRemedialValueProbability",
    "rlPhysicalAttackPlusPercent",
    "rlMagicattackPlusPercent",
    "rlLifeforcePlusPercent",
    "rlDamagePlusPercent",
    "rlEnemyPamagePlusPercent",
    "rlDamagePlusPercent_CounterType",
    "rlEnemyPamagePlusPercent_CounterType",
};

// Same order as the first 18 of kStatAttribute, but the wide numbers start with sl here instead of
// si, so the two lists can't stand in for each other.
const char* const kItemStatAttribute[kItemStats] = {
    "slPower",
    "slAgility",
    "slIntelligence",
    "slLifeForce",
    "slPhysicalAttack",
    "slMagicAttack",
    "ucPhysicalDefenseProbability",
    "ucMagicDefenseProbability",
    "ucPhysicalFatalAttackProbability",
    "ucMagicFatalAttackProbability",
    "slBloodsucking",
    "ucAvoidancePhysicalDefenseProbability",
    "ucSideStepProbability",
    "slLifeForceAfterBattle",
    "slEnergyAfterBattle",
    "ucMinusEnergyProbability",
    "ucAvoidanceMagicDefenseProbability",
    "ucRemedialValueProbability",
};

// The two orders differ, hence a table instead of an offset: stat 4, physical attack, has code 8,
// and stat 6, physical defense, has code 6.
const std::uint8_t kSkillValueTypeOfStat[STAT_COUNT] = {
    2, 3, 4, 5, 8, 9, 6, 7, 10, 11, 13, 0, 12, 0, 0, 0, 0, 0, 14, 15, 16, 17, 18, 19, 20};

std::uint8_t skillValueType(std::string_view name)
{
    // The position is the code, so inserting or moving a name shifts the codes after it and breaks
    // kSkillValueTypeOfStat. The match is exact, including upper and lower case.
    static constexpr std::string_view kNames[kSkillValueTypes] = {
        "rlRecoverHP",
        "rlPower",
        "rlAgility",
        "rlIntelligence",
        "rlLifeForce",
        "rlPhysicalDefense",
        "rlMagicDefense",
        "rlPhysicalAttack",
        "rlMagicAttack",
        "rlPhysicalCritical",
        "rlMagicCritical",
        "rlSideStepProbability",
        "rlBloodsucking",
        "rlPhysicalAttackPlusPercent",
        "rlMagicAttackPlusPercent",
        "rlLifeForcePlusPercent",
        "rlDamagePlusPercent",
        "rlEnemyDamageMinusPercent",
        "rlDamagePlusPercent_CounterType",
        "rlEnemyDamageMinusPercent_CounterType",
        "rlDebuffPhysicalDefense",
        "rlDebuffMagicDefense",
        "rlBuffPhysicalAttack",
        "rlBuffMagicAttack",
        "rlAttackSpeed",
        "rlRevivalHP",
        "rlSkillEnergyAttack",
        "rlRecoverSkillEnergy",
        "rlCommonShieldHP",
        "rlPhysicalShieldHP",
        "rlMagicShieldHP",
    };
    // One is added to keep 0 free for unknown names: rlRecoverHP at position 0 gives 1, rlAgility
    // at position 2 gives 3.
    const auto found = std::find(std::begin(kNames), std::end(kNames), name);
    return found == std::end(kNames) ? 0 : static_cast<std::uint8_t>(found - std::begin(kNames) + 1);
}

void readStats(const table::Record& record, std::int32_t (&stats)[STAT_COUNT])
{
    for (int stat = 0; stat < STAT_COUNT; ++stat) {
        // Starting at -1 makes an absent attribute fail the same test as a negative one. With 40
        // in the array, a written 0 replaces it, while -5 leaves 40.
        std::int32_t value = -1;
        if (record.read(kStatAttribute[stat], value) && value >= 0)
            stats[stat] = value;
    }
}
