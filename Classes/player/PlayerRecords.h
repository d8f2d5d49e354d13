#pragma once

#include "data/Records.h"
#include "data/ShopRecords.h"
#include "lib/PacketReader.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

// The packed records of the player's own data, exactly as packets carry them. Game-wide ones are in data/Records.h,
// those of guilds in GuildRecords.h.

constexpr int kDeckSize = 5;
constexpr int kTowerFloors = 15;
constexpr int kForestSlots = 4;
constexpr int kMaxOwnedHeroes = 512;

// Hero ids of a team; 0 is an empty place.
using HeroIds = std::array<std::int32_t, kDeckSize>;

// Copies a text that may lack its terminator; what does not fit is cut.
template <std::size_t N>
void copyText(char (&to)[N], const char* from)
{
    const std::size_t length = from ? ::strnlen(from, N - 1) : 0;
    std::memmove(to, from ? from : "", length);
    std::memset(to + length, 0, N - length);
}

#pragma pack(push, 1)

struct ST_PlayerBasic {
    std::int64_t uniqueNumber = 0;
    char nickName[32] = {};
    std::int32_t profileImage = 0;
    std::uint8_t frameIndex = 0;
    std::int16_t level = 0;

    void Init() { *this = {}; }
    bool isValid() const { return uniqueNumber > 0; }

    // An incomplete profile leaves the record untouched.
    void Set(std::int64_t number, const char* name, int image, int frame, int playerLevel)
    {
        if (number <= 0 || playerLevel < 1 || !name || !*name)
            return;
        uniqueNumber = number;
        copyText(nickName, name);
        profileImage = image;
        frameIndex = static_cast<std::uint8_t>(frame);
        level = static_cast<std::int16_t>(playerLevel);
    }
    void endTexts() { terminate(nickName); }
};

struct ST_CharacterBattleStatusWithCharacterUniqueNumber {
    std::int32_t characterId = 0;
    ST_CharacterBattleStatus status;
};

struct ST_CharacterWithBattleStatus {
    ST_Character character;
    ST_CharacterBattleStatus status;
};

// A borrowed hero as it fights.
struct ST_MercenaryCharacterWithPlayerDataAndBattleStatus {
    std::int64_t ownerUniqueNumber = 0;
    char ownerNickName[32] = {};
    ST_Character character;
    ST_CharacterBattleStatus status;

    void Set(std::int64_t owner, const char* name, const ST_Character& hero, const ST_CharacterBattleStatus& state)
    {
        if (owner <= 0 || !name || !*name)
            return;
        ownerUniqueNumber = owner;
        copyText(ownerNickName, name);
        character = hero;
        status = state;
    }
    void endTexts() { terminate(ownerNickName); }
};

// One use of a guild mercenary.
struct ST_UsedGuildMercenary {
    std::int64_t ownerUniqueNumber = 0;
    std::int32_t characterId = 0;
    std::uint8_t kind = 0; // E_MERCENARY_USE
    std::int32_t time = 0;
};

struct ST_EventStatus {
    std::int64_t id = 0;
    std::uint8_t type = 0; // 0 to 45
    std::int32_t startTime = 0;
    std::int32_t endTime = 0;
    std::int32_t value = 0;
    std::uint8_t param = 0;
    std::int32_t param2 = 0;
    std::uint8_t action = 0; // only in the update notice: 1 modify, 2 delete

    bool isActive(std::int64_t time) const { return startTime <= time && time <= endTime; }
    bool operator==(const ST_EventStatus&) const = default;
};

struct ST_MapClear {
    std::int32_t mapId = 0;
    std::uint8_t stars = 0; // best result, 1 to 3
    std::int16_t todayClearCount = 0;
    std::uint8_t todayAdditionCount = 0; // extra entries bought today
};

struct ST_ChapterClear {
    std::uint8_t chapter = 0;
    std::uint8_t difficulty = 0;
};

constexpr int kShopGoods = 16;

struct ST_ShopData {
    std::uint8_t shopType = 0; // E_SHOP_TYPE
    std::int32_t closeTime = 0;
    std::uint8_t goodsCount = 0;
    ST_ShopItem goods[kShopGoods];
};

struct ST_DailyQuestStatus {
    std::uint8_t type = 0;
    std::uint8_t clearCount = 0;
    std::int32_t receiveTime = 0; // 0: reward not received
    std::int32_t vipLevel = 0; // VIP level last rewarded
};

struct ST_MissionStatus {
    std::uint8_t type = 0;
    std::uint8_t index = 0; // the current mission of the type's chain
    std::int16_t counter = 0;
};

struct ST_HistoricalArchiveStatus {
    std::uint8_t type = 0;
    std::uint8_t level = 0;
};

struct ST_MailBoxGift {
    std::int64_t id = 0;
    std::uint8_t kind = 0;
    std::int32_t kindParam = 0;
    std::int32_t sendTime = 0;
    std::uint8_t pointCount = 0;
    ST_Point points[5];
    char text[128] = {};
    std::uint8_t isReceived = 0;
    std::int32_t expiryTime = 0; // 0 or less: never

    void endTexts() { terminate(text); }
};

struct ST_MailBoxMessage {
    std::int64_t id = 0;
    std::uint8_t kind = 0;
    std::uint8_t unread9 = 0;
    char senderNickName[32] = {};
    std::int64_t senderUniqueNumber = 0;
    std::uint8_t senderFrameIndex = 0;
    std::int32_t senderProfileImage = 0;
    std::int32_t unread55 = 0;
    std::int32_t sendTime = 0;
    char title[200] = {};
    char text[2000] = {};

    void endTexts()
    {
        terminate(senderNickName);
        terminate(title);
        terminate(text);
    }
};

struct ST_RestaurantFoodStatusData {
    std::int32_t foodId = 0;
    std::int32_t startTime = 0; // 0: not cooking
    std::int32_t usedItems[6] = {}; // 0: empty place
};

struct ST_AppLinkReward {
    std::int32_t id = 0;
    std::int16_t currentCount = 0;
    std::int16_t needCount = 0;
    std::uint8_t isReceived = 0;
    ST_Point reward;
};

// A row of the ranked leagues' rankings.
struct ST_PlayerBasic_PVP12 {
    ST_PlayerBasic player; // number 0: a computer's team, -1: nobody
    std::int32_t rank = 0;
    std::int32_t battlePower = 0;
    char guildName[32] = {};

    void endTexts()
    {
        player.endTexts();
        terminate(guildName);
    }
};

struct ST_PVP12_PlayerInfo : ST_PlayerBasic_PVP12 {
    ST_Character characters[kDeckSize];
};

struct ST_PVP3_PlayerInfo {
    ST_PlayerBasic player;
    std::int32_t battlePoint = 0;
    char guildName[32] = {};
    ST_Character characters[kDeckSize];

    void endTexts()
    {
        player.endTexts();
        terminate(guildName);
    }
};

struct ST_TrialsTower_EnemyPlayerInfo {
    ST_PlayerBasic player;
    std::uint8_t unread47 = 0;
    char guildName[32] = {};
    ST_Character characters[kDeckSize];
    ST_CharacterBattleStatus statuses[kDeckSize];

    void endTexts()
    {
        player.endTexts();
        terminate(guildName);
    }
};

struct ST_MysteriousForest_GatherStatus {
    std::uint8_t slot = 0;
    std::uint8_t type = 0; // 1 game money, 2 growth potions
    std::uint8_t tree = 0;
    std::int32_t startTime = 0;
    std::int32_t endTime = 0; // above 0 while the slot gathers
    float yieldPerMinute = 0;
    float gathered = 0;
    std::int32_t unread19 = 0;
    std::int32_t robDeadline = 0;
    std::int32_t unread27 = 0;
    std::uint8_t multiplier = 0;
    ST_Character characters[kDeckSize];
};

struct ST_MysteriousForest_GatherStatusWithPlayerData {
    std::int16_t serverNumber = 0;
    char serverName[32] = {};
    ST_PlayerBasic player;
    ST_MysteriousForest_GatherStatus gather;

    bool isAttackable() const { return serverNumber > 0 && player.isValid() && gather.slot < kForestSlots; }
    void endTexts()
    {
        terminate(serverName);
        player.endTexts();
    }
};

struct ST_MysteriousForest_SearchedData {
    std::int16_t value = 0; // above 0 for a stored enemy
    char text[32] = {};
    ST_PlayerBasic self; // the player's own profile at the time of the search
    ST_MysteriousForest_GatherStatusWithPlayerData enemy;
    std::uint8_t unread744 = 0;
    std::int32_t robbedAmount = 0; // the last three are written by the battle result
    std::uint8_t bonusKind = 0;
    std::uint8_t bonusValue = 0;
    ST_CharacterBattleStatus enemyStatuses[kDeckSize];
    ST_MercenaryCharacterWithPlayerDataAndBattleStatus mercenary;
    std::uint16_t usedCount = 0; // own heroes used against this enemy
    ST_CharacterBattleStatus usedStatuses[kMaxOwnedHeroes];
    ST_Character usedCharacters[kMaxOwnedHeroes];
};

#pragma pack(pop)

// What a content gate answers: which content, and what opens it.
struct ST_CONTENTS_INFO {
    std::uint8_t contentsType = 0;
    std::uint8_t gateKind = 0; // 1 by level or chapter, 2 by a cleared map
    std::int32_t id = 0; // chapter or map
    std::int16_t level = 0;
};

static_assert(sizeof(ST_PlayerBasic) == 47);
static_assert(sizeof(ST_CharacterBattleStatusWithCharacterUniqueNumber) == 14);
static_assert(sizeof(ST_CharacterWithBattleStatus) == 120);
static_assert(sizeof(ST_MercenaryCharacterWithPlayerDataAndBattleStatus) == 160);
static_assert(sizeof(ST_UsedGuildMercenary) == 17);
static_assert(sizeof(ST_EventStatus) == 27);
static_assert(sizeof(ST_MapClear) == 8);
static_assert(sizeof(ST_ChapterClear) == 2);
static_assert(sizeof(ST_ShopData) == 198);
static_assert(sizeof(ST_DailyQuestStatus) == 10);
static_assert(sizeof(ST_MissionStatus) == 4);
static_assert(sizeof(ST_HistoricalArchiveStatus) == 2);
static_assert(sizeof(ST_MailBoxGift) == 196);
static_assert(sizeof(ST_MailBoxMessage) == 2263);
static_assert(sizeof(ST_RestaurantFoodStatusData) == 32);
static_assert(sizeof(ST_AppLinkReward) == 18);
static_assert(sizeof(ST_PlayerBasic_PVP12) == 87);
static_assert(sizeof(ST_PVP12_PlayerInfo) == 637);
static_assert(sizeof(ST_PVP3_PlayerInfo) == 633);
static_assert(sizeof(ST_TrialsTower_EnemyPlayerInfo) == 680);
static_assert(sizeof(ST_MysteriousForest_GatherStatus) == 582);
static_assert(sizeof(ST_MysteriousForest_GatherStatusWithPlayerData) == 663);
static_assert(sizeof(ST_MysteriousForest_SearchedData) == 62403);
