#pragma once

#include <cstdint>

// The packed records that tables, packets, the player's state and the screens share.
// Their fields are not aligned, so no reference may be bound to one, not even by std::max or EXPECT_EQ: copy the field
// first (int {hero.level}).

constexpr int kSkillSlots = 10;
constexpr int kEquipSlots = 6;
constexpr int kWeaponOptions = 12;

enum E_POINT_TYPE : std::uint8_t {
    POINT_NONE = 0,
    POINT_ITEM = 1, // param: item id
    POINT_STAMINA = 2,
    POINT_CRYSTAL = 3,
    POINT_GAME_MONEY = 4,
    POINT_FOREST_STAMINA = 5,
    POINT_TOWER_MEDAL = 6,
    POINT_PVP_MEDAL = 7,
    POINT_PVP3 = 8,
    POINT_GUILD_MEDAL = 9,
    POINT_SKILL = 10,
    POINT_PLAYER_EXP = 11,
    POINT_PVP1_STAMINA = 12,
    POINT_PVP3_STAMINA = 13,
    POINT_HERO = 14, // param: hero id
    POINT_HERO_EXP = 15, // param: hero id
    POINT_COLLECTION_MEDAL = 16,
    POINT_SUMMON_STONE = 17,
    POINT_PVP2_STAMINA = 18,
    POINT_GUILD_WAR = 19,
    POINT_VIP_TRIAL = 30, // value: days, param: VIP level
    POINT_GUILD = 50, // the guild's, not the player's
    POINT_TYPE_MAX = 50,
};

constexpr bool IsValidPointType(int type)
{
    return (type >= POINT_ITEM && type <= POINT_GUILD_WAR) || type == POINT_VIP_TRIAL || type == POINT_GUILD;
}

#pragma pack(push, 1)

// Every cost and every reward.
struct ST_Point {
    std::uint8_t type = 0; // E_POINT_TYPE
    std::int32_t value = 0;
    std::int32_t param = 0;

    void Init() { *this = {}; }
    void Set(const ST_Point& other) { *this = other; }
    bool operator==(const ST_Point&) const = default;
};

// One stack of an item.
struct ST_Item {
    std::int32_t itemId = 0;
    std::int16_t count = 0;

    void Init() { *this = {}; }
};

constexpr int kDropItems = 20;

// The result of one drop roll.
struct ST_EnemyDropItem {
    std::int32_t sourceId = 0; // enemy or raid phase
    std::uint8_t count = 0;
    ST_Item items[kDropItems];
};

struct ST_EquipItem {
    std::int32_t itemId = 0; // 0: empty slot
    std::int16_t exp = 0;
};

struct ST_WeaponOption {
    std::uint8_t statType = 0;
    std::int16_t value = 0; // 0: empty
};

// One owned hero.
struct ST_Character {
    std::int32_t id = 0;
    std::uint8_t reinforcementRank = 0; // 0 to 11
    std::uint8_t star = 0; // 1 to 7
    std::uint8_t subStar = 0;
    std::int16_t level = 0;
    std::uint8_t weaponLevel = 0;
    std::int64_t exp = 0;
    std::int16_t skillLevels[kSkillSlots] = {}; // 0: slot not open
    ST_EquipItem equips[kEquipSlots];
    ST_WeaponOption weaponOptions[kWeaponOptions];

    // Options fill from the front: the index of the first empty one.
    int GetMaxWeaponOptionLevel() const
    {
        int count = 0;
        while (count < kWeaponOptions && weaponOptions[count].value != 0)
            ++count;
        return count;
    }
};

// What a hero carries from one fight to the next in the tower, the forest and the guild war.
struct ST_CharacterBattleStatus {
    std::int32_t life = 0;
    std::int32_t skillEnergy = 0; // at most 1000
    std::int16_t remainingCount = 0;

    void Init() { *this = {}; }
};

#pragma pack(pop)

static_assert(sizeof(ST_Point) == 9);
static_assert(sizeof(ST_Item) == 6);
static_assert(sizeof(ST_EnemyDropItem) == 125);
static_assert(sizeof(ST_Character) == 110);
static_assert(sizeof(ST_CharacterBattleStatus) == 10);
