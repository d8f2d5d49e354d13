#pragma once

#include "data/Records.h"
#include "lib/LMutex.h"
#include "lib/PacketReader.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

constexpr int kHandedMaterials = 3; // of the fixed ones, whatever else an offer lists

#pragma pack(push, 1)

// One exchange offer, as the server sends it.
struct ST_ExchangeInfo_Client {
    std::int64_t id = 0;
    std::uint8_t kind = 0; // 1 equipment, 2 soul stones chosen by the player, 3 fixed materials
    std::uint8_t materialRank = 0;
    std::uint8_t rewardRank = 0; // for the picture
    std::uint8_t tab = 0; // 0 default, 1 event
    std::uint8_t limit = 0; // exchanges for each player, 0 = no limit
    std::uint8_t materialTypes[5] = {}; // 1 = items of this type are taken
    std::uint8_t rewardTypes[5] = {}; // for the picture
    std::uint8_t materialCount = 0; // at most 6
    std::uint8_t rewardCount = 0; // at most 5
    std::int32_t startTime = 0;
    std::int32_t endTime = 0;
    ST_Point rewards[5];
    char title[200] = {};
    ST_Point materials[6];

    void endTexts() { terminate(title); }
};
static_assert(sizeof(ST_ExchangeInfo_Client) == 332);

// What the n-th exchange of an offer costs besides the materials.
struct ST_ExchangeCostInfo {
    std::int64_t id = 0;
    std::int16_t step = 0;
    ST_Point cost;
};
static_assert(sizeof(ST_ExchangeCostInfo) == 19);

// One weighted random reward of an offer.
struct ST_ExchangeRandomItem {
    struct Reward {
        std::uint8_t type = 0;
        std::int16_t lowest = 0;
        std::int16_t highest = 0; // never drawn itself, unless it equals the lowest
        std::int32_t param = 0;
    };

    std::int64_t id = 0;
    std::uint16_t probability = 0; // per ten thousand
    std::uint8_t rewardCount = 0; // at most 5
    Reward rewards[5];
};
static_assert(sizeof(ST_ExchangeRandomItem) == 56);

#pragma pack(pop)

// The exchange offers that the game server sends.
class CExchangeInfoMgr {
public:
    using CostList = std::vector<ST_ExchangeCostInfo>;
    using RandomItemList = std::vector<ST_ExchangeRandomItem>;
    using CostLists = std::map<std::int64_t, std::shared_ptr<CostList>>;
    using RandomItemLists = std::map<std::int64_t, std::shared_ptr<RandomItemList>>;

    void InitExchangeInfo();
    void InitExchangeCostInfo();
    void InitExchangeRandomItemInfo();

    // False when the very same offer is stored already.
    bool SetExchangeInfo(std::int64_t id, const ST_ExchangeInfo_Client& offer);
    const ST_ExchangeInfo_Client* GetExchangeInfo(std::int64_t id) const;
    void GetExchangeInfoList(std::map<std::int64_t, ST_ExchangeInfo_Client>& out) const;

    // False when the step is listed already.
    bool SetExchangeCostInfo(std::int64_t id, const ST_ExchangeCostInfo& cost);
    // The cost of the n-th exchange (from 0); beyond the list that of the last step.
    const ST_Point* GetExchangeCostPoint(std::int64_t id, int n) const;
    const ST_ExchangeCostInfo* GetExchangeCostInfo(std::int64_t id, int n) const;
    void GetExchangeCostInfoList(CostLists& out) const; // the lists are shared, not copied

    // Chances are kept as running sums; an absolute one is a running sum already.
    void SetExchangeRandomItemInfo(std::int64_t id, const ST_ExchangeRandomItem& item, bool absolute);
    const RandomItemList* GetExchangeRandomItemInfo(std::int64_t id) const;
    void GetExchangeRandomItemInfoList(RandomItemLists& out) const;
    // Draws the rewards of an offer with random ones into five points.
    bool GetExchangeRandomItemList(std::int64_t id, ST_Point* outPoints) const;

private:
    const CostList* costList(std::int64_t id) const;

    std::map<std::int64_t, ST_ExchangeInfo_Client> m_offers;
    RandomItemLists m_randomItems;
    CostLists m_costs;

    mutable LQuindle::LMutex m_offerLock;
    mutable LQuindle::LMutex m_randomItemLock;
    mutable LQuindle::LMutex m_costLock;
};
