#pragma once

#include "player/PlayerRecords.h"

// The packed records of guilds, guild raids and guild wars, exactly as packets carry them.

constexpr int kGuildMemberLimit = 50;
constexpr int kGuildPointLimit = 200000;
constexpr int kGuildReinforcementTypes = 4;
// Part of the layout of two records, ST_GuildData and ST_GuildWar_GuildData_Basic: each further
// part adds 4 bytes to both.
constexpr int kEmblemParts = 3;
constexpr int kRaidBuffTypes = 5;
// Castles are numbered from 0, so the valid ones are 0 to 6.
constexpr int kWarCastles = 7;
// Each further hero adds 121 bytes to ST_GuildWar_Player: a slot of 120 and a rebirth count of 1.
constexpr int kWarHeroes = 10;
// What every new guild owns, and what its founder chooses from.
constexpr std::int32_t kFoundingEmblems[] = {20001, 20002, 20003, 21001, 21002, 21003, 22001, 22002, 22003, 22004};

using ST_CharacterEquipItem = ST_EquipItem;
using ST_CharacterWeaponOption = ST_WeaponOption;
using EmblemIds = std::array<std::int32_t, kEmblemParts>;
using WarHeroIds = std::array<std::int32_t, kWarHeroes>;

enum E_GUILD_POSITION : std::uint8_t { GUILD_MEMBER = 1, GUILD_SUB_MASTER = 2, GUILD_MASTER = 3 };
// Starts at 0, so a zeroed ST_GuildData reads as open to join.
enum E_GUILD_JOIN_OPTION : std::uint8_t { GUILD_JOIN_OPEN, GUILD_JOIN_BY_REQUEST, GUILD_JOIN_CLOSED };
// Starts at 1, so the 0 of a fresh ST_GuildRaidStatus matches none of these states.
enum E_RAID_STATE : std::uint8_t { RAID_OPEN = 1, RAID_WAITING = 2, RAID_BATTLE = 3, RAID_CLEARED = 4 };
enum E_WAR_STATE : std::uint8_t { WAR_NONE, WAR_DECLARED, WAR_RUNNING };

#pragma pack(push, 1)

struct ST_GuildData {
    std::int64_t uniqueNumber = 0;
    std::int16_t memberCount = 0;
    char name[32] = {};
    char notice[128] = {};
    std::int32_t guildPoint = 0; // 0 to kGuildPointLimit
    std::int64_t exp = 0;
    std::int16_t level = 0;
    std::int16_t reinforcementLevels[kGuildReinforcementTypes] = {};
    std::uint8_t joinOption = 0; // E_GUILD_JOIN_OPTION
    std::int16_t joinLevel = 0;
    std::int32_t emblems[kEmblemParts] = {};
    std::uint8_t warStamina = 0; // declarations of war left
    std::uint8_t warStaminaPurchases = 0;
    std::int32_t warWins = 0;
    std::int32_t warLosses = 0;
    // The number in the name is the byte offset: the fields before it take 217 bytes, and these 4
    // complete the 221.
    std::int32_t unread217 = 0;

    // A gain is cut at the limit; a spend that is not covered is refused.
    bool ChangeGuildPoint(int delta, int& applied);
    void endTexts()
    {
        terminate(name);
        terminate(notice);
    }
};

struct ST_GuildMember {
    ST_PlayerBasic player;
    std::uint8_t position = 0; // E_GUILD_POSITION
    std::int32_t contributionIn7Days = 0;
    std::int32_t joinTime = 0;
    std::int32_t lastConnectionTime = 0;

    void endTexts() { player.endTexts(); }
};

struct ST_GuildApplicant {
    ST_PlayerBasic player;
    std::int32_t unread47 = 0;

    void endTexts() { player.endTexts(); }
};

// A hero that a member lends to the guild.
struct ST_GuildMercenaryData {
    ST_Character character;
    // GetIncome counts the lending time from here, in seconds.
    std::int32_t registerTime = 0;
    // Each use adds 2 * (battle power + 2500) to the income, which is 15000 at power 5000.
    std::int16_t useCount = 0;

    // The game money earned so far.
    int GetIncome(int battlePower, std::int64_t now, int bonusPercent) const;
};

struct ST_GuildMercenaryDataWithPlayerData {
    std::int64_t ownerUniqueNumber = 0;
    char ownerNickName[32] = {};
    ST_GuildMercenaryData mercenary;

    // Without a positive owner and a non-empty name nothing is written, so the record keeps what
    // it held before. The caller gets no sign of this.
    void Set(std::int64_t owner, const char* name, const ST_GuildMercenaryData& data)
    {
        if (owner <= 0 || !name || !*name)
            return;
        ownerUniqueNumber = owner;
        copyText(ownerNickName, name);
        mercenary = data;
    }
    void endTexts() { terminate(ownerNickName); }
};

struct ST_GuildWar_DefenseCharacters {
    std::uint8_t castle = 0;
    ST_Character characters[kDeckSize];
};

struct ST_GuildWar_GuildData_Basic {
    std::int64_t uniqueNumber = 0;
    std::int16_t memberCount = 0;
    char name[32] = {};
    std::int32_t emblems[kEmblemParts] = {};
    std::int32_t guildPoint = 0;
    char masterNickName[32] = {};
    std::int16_t level = 0;
    std::int32_t warWins = 0;
    std::int32_t warLosses = 0;

    void endTexts()
    {
        terminate(name);
        terminate(masterNickName);
    }
};

struct ST_GuildRaidStatus {
    std::int64_t bossLife = 0;
    std::uint8_t phase = 0;
    std::uint8_t spot = 0; // 0 is no spot
    ST_PlayerBasic holder; // the member who waits or fights there
    std::int32_t openTime = 0;
    std::int32_t waitStartTime = 0;
    std::int32_t battleStartTime = 0;
    std::uint8_t state = 0; // E_RAID_STATE
    std::int32_t clearCount = 0;

    void endTexts() { holder.endTexts(); }
};

struct ST_GuildRaidBuffStatus {
    std::uint8_t spot = 0;
    std::int32_t endTimes[kRaidBuffTypes] = {}; // 0: not running
};

struct ST_GuildRaid_JoinMemeber {
    std::int64_t uniqueNumber = 0;
    std::int64_t damage = 0;
    std::int16_t enterCount = 0;
    std::int32_t lastEnterTime = 0;
};

struct ST_GuildRaidOrderInfo {
    ST_PlayerBasic player;
    std::int32_t itemId = 0;
    std::int32_t time = 0;

    void endTexts() { player.endTexts(); }
};

struct ST_GuildWarKey {
    std::int64_t first = 0;
    std::int64_t second = 0;

    void Init() { *this = {}; }
    // A default or freshly initialised key is invalid, as both guild numbers must be positive.
    bool isValid() const { return first > 0 && second > 0; }
};

struct ST_GuildWar_OccupationData {
    static constexpr int kAttackSeconds = 119;

    std::uint8_t castle = 0;
    ST_PlayerBasic occupier; // none while the castle is free
    std::int64_t guildUniqueNumber = 0;
    std::int32_t characters[kDeckSize] = {};
    std::int32_t occupationTime = 0;
    std::int64_t attacker = 0; // 0 while nobody attacks
    std::int32_t attackTime = 0;

    // The last second counts: an attack begun at 1000 is still running at 1119 and over at 1120.
    // The sum is made in 64 bits so that a late attackTime cannot overflow.
    bool IsBattleStatus(std::int64_t now) const
    {
        return attacker > 0 && std::int64_t{attackTime} + kAttackSeconds >= now;
    }
    void endTexts() { occupier.endTexts(); }
};

struct ST_GuildWar_Player {
    ST_PlayerBasic player;
    std::int64_t guildUniqueNumber = 0;
    std::int32_t warPoint = 0;
    std::uint8_t isCharactersSet = 0;
    std::uint8_t rebirthCounts[kWarHeroes] = {};
    ST_CharacterWithBattleStatus characters[kWarHeroes];

    // Searches the slots in order and returns a pointer into this record, valid only as long as
    // the record is. An id of 0 or less gives null, so it can never match a slot that carries id
    // 0.
    ST_CharacterWithBattleStatus* GetCharacterWithBattleStatus(int characterId)
    {
        const auto end = std::end(characters);
        const auto it = std::find_if(
            std::begin(characters), end, [&](const auto& slot) { return slot.character.id == characterId; });
        return characterId > 0 && it != end ? it : nullptr;
    }
    const ST_CharacterWithBattleStatus* GetCharacterWithBattleStatus(int characterId) const
    {
        // Dropping const is harmless here, since the search writes nothing and the result is
        // handed out as const again.
        return const_cast<ST_GuildWar_Player*>(this)->GetCharacterWithBattleStatus(characterId);
    }
    void endTexts() { player.endTexts(); }
};

struct ST_GuildWar_BuffUseData {
    std::uint8_t isBought[5] = {}; // by buff type; types 1 to 4 are used
};

struct ST_GuildWar_BuffUseDataWithPlayerUniqueNumber {
    std::int64_t uniqueNumber = 0;
    ST_GuildWar_BuffUseData buffs;
};

#pragma pack(pop)

// Plain ascending order, for ordered containers keyed by a 64-bit number.
struct ST_GuildKey_Compare {
    bool operator()(std::int64_t a, std::int64_t b) const { return a < b; }
};

using ST_GuildMercenaryData_Compare = ST_GuildKey_Compare;

// Orders by first, and by second only on a tie: (1, 9) comes before (2, 3), which comes before (2,
// 5). Keys with swapped guilds, such as (1, 2) and (2, 1), stay distinct.
struct ST_GuildWar_Compare {
    bool operator()(const ST_GuildWarKey& a, const ST_GuildWarKey& b) const
    {
        return a.first != b.first ? a.first < b.first : a.second < b.second;
    }
};

static_assert(sizeof(ST_GuildData) == 221);
static_assert(sizeof(ST_GuildMember) == 60);
static_assert(sizeof(ST_GuildApplicant) == 51);
static_assert(sizeof(ST_GuildMercenaryData) == 116);
static_assert(sizeof(ST_GuildMercenaryDataWithPlayerData) == 156);
// One byte for the castle and five heroes of 110 bytes each.
static_assert(sizeof(ST_GuildWar_DefenseCharacters) == 551);
static_assert(sizeof(ST_GuildWar_GuildData_Basic) == 100);
static_assert(sizeof(ST_GuildRaidStatus) == 74);
static_assert(sizeof(ST_GuildRaidBuffStatus) == 21);
static_assert(sizeof(ST_GuildRaid_JoinMemeber) == 22);
static_assert(sizeof(ST_GuildRaidOrderInfo) == 55);
static_assert(sizeof(ST_GuildWarKey) == 16);
static_assert(sizeof(ST_GuildWar_OccupationData) == 92);
// The player takes 47 bytes, the three fields after it 13, the rebirth counts 10 and the ten slots
// 1200.
static_assert(sizeof(ST_GuildWar_Player) == 1270);
static_assert(sizeof(ST_GuildWar_BuffUseDataWithPlayerUniqueNumber) == 13);
