#pragma once

#include "data/StatType.h"

#include <deque>
#include <map>
#include <unordered_map>

constexpr int kItemRanks = 5;
constexpr int kItemTypes = 16;
constexpr int kItemStars = 5;
constexpr int kItemParts = 4;

enum E_ITEM_TYPE : std::uint8_t {
    ITEM_PIECE = 0,
    ITEM_HIGH_PIECE = 3,
    ITEM_TICKET = 5,
    ITEM_HERO_EXP = 6,
    ITEM_JUNK = 7,
    ITEM_REINFORCEMENT = 8,
    ITEM_SOUL_STONE = 9,
    ITEM_SPECIAL_TICKET = 11,
    ITEM_ADVANCED_TICKET = 12,
    ITEM_WEAPON_UPGRADE = 13,
    ITEM_CHANGEABLE_SOUL_STONE = 14,
    ITEM_RANDOM_BOX = 15,
};

struct ST_ItemInfo {
    std::int32_t slItemUniqueNumber = 0;
    char cstrEngName[256] = {};
    char cstrEngScriptName[256] = {};
    std::int32_t slItemImageUniqueNumber = 0; // of a soul stone: its hero
    std::int32_t slEquipMinLevel = 0;
    std::int32_t slExp = 0;
    std::int32_t slSellMoney = 0;
    std::uint8_t ucRank = 0;
    std::uint8_t ucType = 0; // E_ITEM_TYPE
    std::uint8_t ucMaxReinforcementRank = 0;
    std::int16_t ssReinforcementGage = 0;
    std::int32_t prices[POINT_TYPE_MAX + 1] = {}; // by point type
    float rlItemBattlePower = 0;
    std::uint8_t ucGachaPriority = 0;
    std::int32_t stats[STAT_COUNT] = {};
    std::int32_t starStats[STAT_COUNT] = {}; // added for each star
    std::uint8_t ucNeedCount = 0; // how many of it a composite item needs
    std::uint8_t ucPartCount = 0;
    std::int32_t slItemUniqueNumberPart[kItemParts] = {};
    std::int16_t partCounts[kItemParts] = {};
    std::int32_t sl64CompositeUseGameMoney = 0;
};

struct ST_ItemRandomBoxDataInfo {
    std::int32_t siItemUniqueNumber = 0;
    std::int16_t ssProbability = 0; // per ten thousand
    std::int16_t runningTotal = 0;
    ST_Point reward;
};

// Every item definition, how equipment gains stars, and what random boxes hold.
class ItemInfoMgr {
public:
    virtual ~ItemInfoMgr() = default;

    bool load(const char* itemFile, const char* reinforcementFile, const char* randomBoxFile);

    const ST_ItemInfo* GetItemInfo(std::int32_t id) const;
    int GetItemInfoCount() const { return static_cast<int>(m_items.size()); }
    const std::deque<ST_ItemInfo>& GetItemInfoList() const { return m_items; }

    // Experience from one star to the next, five steps; null above rank 4.
    const std::int16_t* GetItemReinforcementList(std::uint8_t rank) const;
    std::int16_t GetReinforcementGameMoney(std::uint8_t rank) const;
    std::uint8_t GetReinforcementCrystal(std::uint8_t rank) const;
    std::uint8_t GetEquipItemStarRank(std::int32_t id, std::int32_t exp) const;
    std::int32_t GetItemStat_ByType(std::uint8_t statType, std::int32_t id) const;
    std::int32_t GetItemPlusStat_ByType(std::uint8_t statType, std::int32_t id, std::uint8_t star) const;

    // What the shop asks for the item; it differs between the editions of the game.
    bool GetPriceInfo(std::int32_t id, std::uint8_t& pointType, std::int32_t& price) const;

    // The composite items that use an item as a part.
    std::int32_t GetItemTargetItem(std::int32_t partId, int index) const;
    int GetItemTargetItemSize(std::int32_t partId) const;

    bool IsSameTypeItem(std::uint8_t type, std::int32_t id) const;
    bool IsSameRankItem(std::uint8_t rank, std::int32_t id) const;

    // For the item types 5, 11 and 12; the default ticket when a type has none.
    std::int32_t GetTicketItemUniqueNumber(std::uint8_t type) const;
    std::int32_t GetCharacterExpUpItemUniqueNumber(std::uint8_t index) const;
    int GetCharacterExpUpItemCount() const { return static_cast<int>(m_heroExpItems.size()); }
    std::int32_t GetWeaponUpgradeItemUniqueNumber(std::uint8_t rank) const; // 0 when the rank has none
    std::int32_t GetChangeableSoulStoneUniqueNumber() const { return m_changeableSoulStone; }

    // One reward by chance; UpdateItemRandomBoxProbability must have run.
    const ST_Point* GetRandomBoxItemInfo(std::int32_t boxId, long random = lrand48()) const;
    const std::vector<ST_ItemRandomBoxDataInfo>* GetRandomBox(std::int32_t boxId) const;
    bool UpdateItemRandomBoxProbability();

private:
    struct Reinforcement {
        std::int16_t ssNeedExp[kItemStars] = {};
        std::int16_t ssPerGameMoney = 0;
        std::uint8_t ucPerCrystal = 0;
    };

    bool loadItems(const char* file);
    void addItem(const table::Record& record);
    void indexByType(const ST_ItemInfo& item);
    bool countParts();
    bool loadReinforcement(const char* file);
    bool loadRandomBoxes(const char* file);

    std::deque<ST_ItemInfo> m_items; // records stay where they are: the map points at them
    std::unordered_map<std::int32_t, const ST_ItemInfo*> m_itemById;
    Reinforcement m_reinforcement[kItemRanks];
    std::map<std::int32_t, std::vector<ST_ItemRandomBoxDataInfo>> m_randomBoxes;
    std::map<std::int32_t, std::vector<std::int32_t>> m_compositesByPart;
    std::map<std::uint8_t, std::int32_t> m_tickets;
    std::map<std::uint8_t, std::int32_t> m_weaponUpgradeItems;
    std::vector<std::int32_t> m_heroExpItems;
    std::int32_t m_defaultTicket = 0;
    std::int32_t m_changeableSoulStone = 0;
};
