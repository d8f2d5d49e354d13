#pragma once

#include "lib/LMutex.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class CharacterInfoMgr;

// 1 and 2 are one summon (free and paid), so are 3 and 4; 5 is for VIPs.
enum E_GACHA_TYPE : std::uint8_t {
    GACHA_1 = 1,
    GACHA_2,
    GACHA_3,
    GACHA_4,
    GACHA_VIP,
    GACHA_6,
    GACHA_7,
    GACHA_8,
    GACHA_9,
    GACHA_10,
};

// In Korea things are sold, and the summons of kinds 1 to 5 come with them; 0: nothing is.
constexpr std::int32_t thingSoldWithSummon(int kind)
{
    constexpr std::int32_t things[] = {0, 1203, 1203, 2304, 2304, 3304};
    return kind >= GACHA_1 && kind <= GACHA_VIP ? things[kind] : 0;
}

#pragma pack(push, 1)

// One summon category, as the server sends it.
struct ST_GachaInfo {
    std::uint8_t category = 0; // E_GACHA_TYPE
    std::uint8_t dailyFreeCount = 0;
    std::int32_t freeCoolTime = 0; // seconds
    std::uint8_t pointType = 0;
    std::int32_t price = 0;
    std::int32_t tenPrice = 0;
    std::uint8_t unknown[2] = {};
    std::uint16_t gradeProbability[7] = {}; // per ten thousand
};
static_assert(sizeof(ST_GachaInfo) == 31);

struct ST_GachaRewardInfo {
    std::uint8_t category = 0;
    std::uint8_t grade = 0;
    std::uint8_t unknown[3] = {};
    std::int32_t id = 0; // hero or item
    std::uint16_t probability = 0; // per ten thousand
};
static_assert(sizeof(ST_GachaRewardInfo) == 11);

struct ST_CrystalTenGachaBonusData {
    std::int32_t characterId = 0;
    std::int16_t probability = 0;
};
static_assert(sizeof(ST_CrystalTenGachaBonusData) == 6);

// The preview of the VIP summon: the featured hero and rows of soul items.
struct ST_VIPGachaData {
    std::uint8_t unknown1[8] = {};
    std::int32_t characterId = 0;
    std::int32_t items[7][3] = {};
    std::uint8_t unknown2[3] = {};
};
static_assert(sizeof(ST_VIPGachaData) == 99);

#pragma pack(pop)

struct ST_GachaTypeKey {
    std::uint8_t category = 0;
    std::uint8_t grade = 0;
    auto operator<=>(const ST_GachaTypeKey&) const = default;
};

// The summon definitions that the game server sends. Chances show as sent until an Update... call turns them
// into running sums; only then can anything be drawn by them.
class CGachaInfoMgr {
public:
    using RewardList = std::vector<ST_GachaRewardInfo>;
    using RewardLists = std::map<ST_GachaTypeKey, std::shared_ptr<RewardList>>;

    void ClearGachaCategory();
    void RegisterGachaCategory(const ST_GachaInfo& info);
    const ST_GachaInfo* GetGachaInfo(std::uint8_t category, bool lock) const;
    void GetGachaCategoryList(std::map<std::uint8_t, ST_GachaInfo>& out) const;

    void ClearGachaRewardInfo();
    void RegisterGachaRewardInfo(const ST_GachaRewardInfo& reward);
    void GetGachaDataList(RewardLists& out) const; // the lists are shared, not copied

    // False when chances don't sum to 10000.
    bool UpdateGachaCategoryProbability();
    bool UpdateGachaRewardProbability();
    bool UpdateGachaCrystalTenGachaProbability();

    const ST_GachaRewardInfo* GetGachaRewardInfo(std::uint8_t category, std::uint8_t grade, bool lock) const;
    const ST_GachaRewardInfo* GetGachaRewardInfo(std::uint8_t category) const;
    const ST_GachaRewardInfo* GetVIPGachaRewardInfo(std::uint8_t category, std::uint8_t grade, std::int32_t id) const;
    std::uint16_t GetVIPGachaProbability_PieceItem(std::int32_t id) const;
    bool MakeVIPGachaData(std::int32_t heroId, ST_VIPGachaData& out, const CharacterInfoMgr* characters) const;

    void ClearCrystalTenGachaBonusData();
    void RegisterCrystalTenGachaBonusData(const ST_CrystalTenGachaBonusData& entry);
    void GetCrystalTenGachaList(std::vector<ST_CrystalTenGachaBonusData>& out) const;
    // The bonus hero of a ten-draw; kinds 0 to 2 prefer heroes that the player lacks.
    std::int32_t GetCrystalTenGachaBonusCharacterUniqueNumber(
        std::uint8_t kind, const std::int32_t* ownedHeroes, int ownedCount) const;

private:
    const RewardList* rewardList(std::uint8_t category, std::uint8_t grade) const;

    // What is shown and drawn from, beside the chances as they were sent.
    std::map<std::uint8_t, ST_GachaInfo> m_categories;
    std::map<std::uint8_t, std::array<std::uint16_t, 7>> m_sentGradeChances;
    RewardLists m_rewards;
    std::map<ST_GachaTypeKey, std::vector<std::uint16_t>> m_sentRewardChances;
    std::vector<ST_CrystalTenGachaBonusData> m_tenBonus;
    std::vector<std::int16_t> m_sentTenBonusChances;

    mutable LQuindle::LMutex m_categoryLock;
    mutable LQuindle::LMutex m_rewardLock;
    mutable LQuindle::LMutex m_tenBonusLock;
};
