// Everything that one battle needs to know, and afterwards its outcome. The screen that starts a battle fills it in,
// the battle's script reads it, and the request that reports the end is made from it.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#define BATTLE_FIELD(Type, name, initial)                                                                              \
    Type name = initial;                                                                                               \
    virtual Type get_##name() const { return name; }                                                                   \
    virtual void set_##name(Type value) { name = value; }

#define BATTLE_PROPERTY(Type, Name, initial)                                                                           \
    Type Name = initial;                                                                                               \
    virtual Type get##Name() const { return Name; }                                                                    \
    virtual void set##Name(Type value) { Name = std::move(value); }

struct BattleEnterCharacterData {
    virtual ~BattleEnterCharacterData() = default;
    BattleEnterCharacterData() = default;
    BattleEnterCharacterData(const BattleEnterCharacterData&) = default;
    BattleEnterCharacterData& operator=(const BattleEnterCharacterData&) = default;
    void Init() { *this = {}; }

    BATTLE_FIELD(std::int32_t, slCharacterUniqueNumber, -1) // -1: an empty slot
    BATTLE_FIELD(std::uint8_t, ucPosition, 0)
    BATTLE_FIELD(std::uint8_t, ucReinforcementRank, 0)
    BATTLE_FIELD(std::uint8_t, ucStarRank, 0)
    BATTLE_FIELD(double, rl64Exp, 0)
    BATTLE_FIELD(float, rlPower, 0)
    BATTLE_FIELD(float, rlAgility, 0)
    BATTLE_FIELD(float, rlIntelligence, 0)
    BATTLE_FIELD(float, rlLifeForce, 0)
    BATTLE_FIELD(float, rlPhysicalAttack, 0)
    BATTLE_FIELD(float, rlMagicAttack, 0)
    BATTLE_FIELD(float, rlPhysicalDefenseProbability, 0)
    BATTLE_FIELD(float, rlMagicDefenseProbability, 0)
    BATTLE_FIELD(float, rlPhysicalFatalAttackProbability, 0)
    BATTLE_FIELD(float, rlMagicFatalAttackProbability, 0)
    BATTLE_FIELD(float, rlBloodsucking, 0)
    BATTLE_FIELD(float, rlAvoidancePhysicalDefenseProbability, 0)
    BATTLE_FIELD(float, rlSideStepProbability, 0)
    BATTLE_FIELD(float, rlLifeForceAfterBattle, 0) // life won back when the battle is over
    BATTLE_FIELD(float, rlEnergyAfterBattle, 0)
    BATTLE_FIELD(float, rlMinusEnergyProbability, 0)
    BATTLE_FIELD(float, rlAvoidanceMagicDefenseProbability, 0)
    BATTLE_FIELD(float, rlRemedialValueProbability, 0)
    BATTLE_FIELD(float, rlDamagePlusPercent, 0)
    BATTLE_FIELD(float, rlEnemyDamageMinusPercent, 0)
    BATTLE_FIELD(float, rlDamagePlusPercent_CounterType, 0)
    BATTLE_FIELD(float, rlEnemyDamageMinusPercent_CounterType, 0)
    BATTLE_FIELD(std::int16_t, ssAvatarLevel, 0)
    BATTLE_FIELD(std::uint8_t, ucSkillCount, 0)
    // These three change in the battle.
    BATTLE_FIELD(float, rlSkillEnegy, 0)
    BATTLE_FIELD(std::int64_t, CurLifeForce, 0) // -1: starts with full life
    BATTLE_FIELD(std::int16_t, ssSkillRemainCount, 0) // -1: none
    BATTLE_FIELD(float, rlSumDamage, 0) // dealt in the battle
    float wholeLife = 0; // with the skills that always help: rlLifeForce leaves them to the script
    std::array<std::int32_t, 10> skillIds{};
    std::array<std::int16_t, 10> skillLevels{};
};

// What one enemy of the map drops.
struct _ENEMY_DROP_ITEM {
    struct Item {
        std::int32_t itemId = 0;
        std::int16_t count = 0;
    };
    std::int32_t enemyId = 0;
    std::uint8_t itemCount = 0;
    std::array<Item, 40> items{};
};

struct BattleEnterData {
    using Team = std::array<BattleEnterCharacterData, 5>;
    using BuffFlags = std::array<std::uint8_t, 5>; // kinds 1 to 5

    virtual ~BattleEnterData() = default;
    BattleEnterData() = default;
    BattleEnterData(const BattleEnterData&) = default;
    BattleEnterData& operator=(const BattleEnterData&) = default;

    Team own; // filled from the front
    BATTLE_FIELD(std::uint8_t, ucCharacterCount, 0)
    BATTLE_FIELD(std::int32_t, slMapUniqueNumber, 0)
    BATTLE_FIELD(std::uint8_t, ucBattleType, 0)
    BATTLE_FIELD(std::uint8_t, ucStarCount, 0) // earned earlier; 255: never cleared
    BATTLE_FIELD(std::uint8_t, ucShowEpisode, 0)
    BATTLE_FIELD(std::uint8_t, ucFirstTutorialMap, 0)
    BATTLE_FIELD(std::int32_t, siMercenaryCharacterUniqueNumber, 0) // the borrowed hero and its owner
    BATTLE_FIELD(std::int64_t, sl64MercenaryPlayerUniqueNumber, 0)
    std::vector<_ENEMY_DROP_ITEM> drops;
    std::vector<_ENEMY_DROP_ITEM> guildDrops;
    BATTLE_PROPERTY(std::string, MapFileName, {})
    BATTLE_PROPERTY(std::string, MyNickName, {})
    BATTLE_PROPERTY(std::int32_t, MyProfileImageUniqueNumber, 0)
    BATTLE_PROPERTY(std::uint8_t, MyProfileFrameIndex, 0)
    BATTLE_PROPERTY(std::string, EnemyNickName, {})
    BATTLE_PROPERTY(std::int32_t, EnemyProfileImageUniqueNumber, 0)
    BATTLE_PROPERTY(std::uint8_t, EnemyProfileFrameIndex, 0)
    BATTLE_PROPERTY(std::int64_t, EnemyPlayerUniqueNumber, 0)
    Team enemies; // empty where the map file has them
    BuffFlags ownBuffs{};
    BuffFlags enemyBuffs{};
};

#undef BATTLE_FIELD
#undef BATTLE_PROPERTY
