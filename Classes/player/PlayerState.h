#pragma once

#include "player/PlayerRecords.h"
#include "player/RegenClock.h"
#include <ctime>
#include <deque>
#include <optional>
#include <vector>

// Everything that the signed-in player has and counts, apart from what the managers keep. The data load fills it,
// the rules of Player change it, replies and screens read it and set single values. A fresh one is an empty player.
// Times are game times, 0 for never; counts are today's unless they say otherwise.

struct PlayerProfile {
    std::int64_t uniqueNumber = 0;
    std::int64_t gameKey = 0; // from the game server's login reply
    char nickName[32] = {}; // Player::SetNickName
    char introduce[128] = {}; // Player::SetPlayerProfileIntroduce
    int profileImage = 0;
    int frameIndex = 0;
    std::time_t nickNameChangeTime = 0;
    bool isAppReviewed = false;
    int socialValue = 0; // sent with the data load and with a community reply; nothing reads it
    int facebookInviteAccountCount = 0;
};

// The store behind each point type; amounts change only through Player::ChangePoint.
struct PlayerPurse {
    std::int64_t gameMoney = 0;
    int crystals = 0;
    int towerMedals = 0;
    int pvpMedals = 0;
    int pvp3Points = 0;
    int guildMedals = 0;
    int collectionMedals = 0;
    int summonStones = 0;
    int guildWarPoints = 0;
    std::int64_t exp = 0;
    int level = 0;

    RegenClock stamina;
    RegenClock skillPoint;
    RegenClock forestStamina;
    RegenClock pvp1Stamina;
    RegenClock pvp2Stamina;
    int pvp3Stamina = 0;

    int chargedCrystals = 0; // all ever bought: they decide the VIP level
    std::time_t vipTrialEnd = 0;
    int vipTrialLevel = 0;
};

struct TicketState {
    std::time_t end = 0;
    bool isTakenToday = false;
};

struct FirstPurchase {
    int kind = 0;
    int group = 0;
};

struct PackageCounter {
    int packageId = 0;
    int periodKind = 0; // 1 daily, 2 weekly, 3 monthly, others are never reset
    int count = 0;
};

// Cash products and the charges for crystals.
struct PlayerPurchases {
    static constexpr std::size_t kMaxFirstPurchases = 11;
    static constexpr std::size_t kMaxPackageCounters = 90;

    TicketState dailyCrystal; // product kind 2
    TicketState dailyStamina; // 4
    TicketState dailyGold; // 6
    TicketState expBooster; // 7
    TicketState premiumCrystal; // 8
    TicketState standardCrystal; // 10

    std::time_t setOfferEnd = 0; // sale of the substantial set, kinds 3 and 12
    int setOfferState = 0; // read by the screens only
    bool isSetBought = false; // kind 3
    bool isNewSetBought = false; // kind 12
    int setReceivedDays = 0;
    std::time_t setReceiveTime = 0;
    int levelUpMission = 0; // kind 11: 0 not bought, n the n-th reward comes next

    std::vector<FirstPurchase> firstPurchases;
    std::vector<PackageCounter> packageCounters;

    int gameMoneyChargeCount = 0;
    int lastGameMoneyBatch = 2; // 0: unset
    int earlierGameMoneyBatch = 0; // 0: unset
    int staminaChargeCount = 0;
    int skillPointChargeCount = 0;
};

struct SpecialBonus {
    int uniqueNumber = 0; // above 0 when one is granted
    int receivedDays = 0;
    std::time_t receiveTime = 0;
    std::time_t startTime = 0;
};

struct PlayerAttendance {
    int day = 0; // days received this month
    int todayFlag = 0; // the VIP share is taken
    std::time_t lastTime = 0;
    int beginnerDays = 0;
    std::time_t beginnerTime = 0;
    SpecialBonus special;
    int connectRequestRewards = 0;
    int connectRequestByte = 0; // cleared together with the count; nothing reads it
};

struct PlayerShops {
    std::array<ST_ShopData, SHOP_TYPE_COUNT> data{};
    std::array<int, SHOP_TYPE_COUNT> refreshCounts{};
    std::array<bool, 2> isSecretShopOpened{}; // for good, shops 1 and 2
};

struct PlayerGacha {
    int freeCount = 0; // free summons of type 1 left today
    std::time_t freeTime1 = 0;
    std::time_t freeTime3 = 0;
    bool isTutorialDone1 = false;
    bool isTutorialDone3 = false;
    int tutorialStep = 0; // with the value: where the tutorial stands
    int tutorialValue = 0;
};

// The two rank leagues.
struct PvpLeague {
    int currentRank = 0; // 0: none
    int bestRank = 0;
    HeroIds defenseDeck{};
    HeroIds attackDeck{}; // of the last battle: receives the win's experience
    int staminaChargeCount = 0;
    bool hasChampionTrophy = false;
};

struct PlayerPvp {
    static constexpr int kOpponents = 4;

    std::array<PvpLeague, 2> leagues; // PVP1, PVP2
    std::int64_t battleKey = 0; // shared by all leagues

    int battlePoint = 0; // PVP3, times 100; 0: never prepared
    HeroIds pvp3Deck{};
    int pvp3StaminaChargeCount = 0;
    int opponentCount = 0;
    std::array<ST_PVP3_PlayerInfo, kOpponents> opponents{};

    int underGroundStage = 0; // last one reached
};

// The battle entered last. Player::InitMapClearData empties it.
struct PlayerBattle {
    static constexpr int kDropSlots = 10;
    static constexpr std::size_t kMaxEnemyDrops = 101;
    static constexpr std::size_t kMaxDrops = 50;

    int mapId = 0;
    int gameMoney = 0;
    int playerExp = 0;
    int characterExp = 0; // per hero
    std::int64_t battleKey = 0;
    HeroIds characters{};
    std::int64_t mercenaryOwner = 0;
    int mercenaryCharacter = 0;
    bool isFirstClear = false;

    std::array<std::vector<ST_EnemyDropItem>, kDropSlots> enemyDrops;
    ST_EnemyDropItem guildRaidDrop;
    std::vector<ST_Item> drops;
    std::vector<ST_Item> guildDrops;
    std::vector<ST_Item> sweepRewards;
};

struct PlayerMaps {
    int highestEpisodeMap = 0; // entered so far
    int enteredMapByte = 0; // from the map-enter reply
    std::time_t enterTime = 0;
};

struct TowerFloorInit {
    int kind = 0;
    int value = 0; // reward repeats made
};

struct TowerReinitMark {
    int count = 0;
    std::time_t time = 0;
};

// The run through the trials tower.
struct PlayerTower {
    int highestFloor = 0; // with enemy data
    int receivedRewards = 0;
    std::array<ST_Point, 2> rewards{}; // at the top of difficulties 2 and 3; the local server keeps its choice here
    int reinitCount = 0;
    TowerReinitMark reinitMark;
    std::array<int, 2> fixedRewardInitCounts{}; // difficulties 2 and 3
    std::array<int, kTowerFloors> dayCounters{}; // zeroed every day
    std::array<TowerFloorInit, kTowerFloors> initInfos{};
    std::vector<ST_CharacterBattleStatusWithCharacterUniqueNumber> usedCharacters; // at most kMaxOwnedHeroes
    ST_MercenaryCharacterWithPlayerDataAndBattleStatus mercenary;
    std::array<ST_TrialsTower_EnemyPlayerInfo, kTowerFloors> enemies{};
};

struct PlayerGuild {
    std::int64_t uniqueNumber = 0; // 0 or below: none
    int position = 0; // E_GUILD_POSITION
    int expContribution = 0;
    std::int64_t previousUniqueNumber = 0;
    std::time_t leaveTime = 0;
    int blessingsGiven = 0;
    int blessingsReceived = 0; // since the last reward
    std::vector<ST_UsedGuildMercenary> usedMercenaries; // in order of use
};

struct PlayerForest {
    std::vector<ST_MysteriousForest_GatherStatus> gatherSlots; // empty until the first is written, then kForestSlots
    std::optional<ST_MysteriousForest_SearchedData> searched;
    bool isOpen = false; // the gather state is known
    bool mayHaveLoot = false; // the enemy is known from the server, which doesn't tell what was won
    int searchCount = 0;
    int staminaChargeCount = 0;
};

// What the forge and the exchange screens have picked; request senders and the rules read it.
struct PlayerSelections {
    std::vector<ST_Item> reinforcementMaterials; // equipment reinforcement and weapon upgrade
    std::vector<ST_Item> soulStones; // to be divided
    std::vector<ST_Point> exchangeMaterials;
    std::int64_t exchangeId = 0; // the exchange in progress
};

struct PlayerState {
    PlayerProfile profile;
    PlayerPurse purse;
    PlayerPurchases purchases;
    PlayerAttendance attendance;
    PlayerShops shops;
    PlayerGacha gacha;
    PlayerPvp pvp;
    PlayerBattle battle;
    PlayerMaps maps;
    PlayerTower tower;
    PlayerGuild guild;
    PlayerForest forest;
    int foodStamina = 0; // received from the restaurant
    PlayerSelections selections;
    std::deque<int> alarms; // ids of the local notifications to plan anew; the hub drains them
};
