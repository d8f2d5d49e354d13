#pragma once

#include "data/PurchaseFees.h"
#include "data/Records.h"

#include <cstdint>
#include <vector>

#pragma pack(push, 1)

// One rank band of the first and second league.
struct ST_PVP1Reward_Info {
    std::int32_t minRank = 0;
    std::int32_t maxRank = 0;
    ST_Point rewards[5];
    ST_Point seasonReward;
    std::uint8_t ascendantType = 0;
    float ascendantValue = 0; // for each rank climbed
};
static_assert(sizeof(ST_PVP1Reward_Info) == 67);

struct ST_PVP3Reward_Info {
    std::int32_t minBattlePoint = 0;
    std::int32_t maxBattlePoint = 0;
    ST_Point rewards[5];
};
static_assert(sizeof(ST_PVP3Reward_Info) == 53);

struct ST_PVP3SeasonReward_Info {
    std::int32_t minRank = 0;
    std::int32_t maxRank = 0;
    ST_Point reward;
};
static_assert(sizeof(ST_PVP3SeasonReward_Info) == 17);

#pragma pack(pop)

// Rewards and stamina fees of the PVP leagues.
class CPVPInfoMgr {
public:
    bool load();

    const ST_PVP1Reward_Info* GetPVP1Reward_Info(std::int32_t rank) const;
    const ST_PVP1Reward_Info* GetPVP2Reward_Info(std::int32_t rank) const;
    const ST_PVP3Reward_Info* GetPVP3Reward_Info(std::int32_t battlePoint) const;
    const ST_PVP3SeasonReward_Info* GetPVP3SeasonReward_Info(std::int32_t rank) const;
    const std::vector<ST_PVP1Reward_Info>& GetPVP1Reward_InfoList() const { return m_pvp1Bands; }
    const std::vector<ST_PVP1Reward_Info>& GetPVP2Reward_InfoList() const { return m_pvp2Bands; }
    const std::vector<ST_PVP3Reward_Info>& GetPVP3Reward_InfoList() const { return m_pvp3Rewards; }
    const std::vector<ST_PVP3SeasonReward_Info>& GetPVP3SeasonReward_InfoList() const { return m_pvp3SeasonRewards; }
    std::int32_t GetMaxRank() const { return m_maxRank; }

    // What climbing from one rank to a better one gives, in crystals or in game money.
    bool GetPVP1Reward_Ascendant(std::int32_t oldRank, std::int32_t newRank, ST_Point& out, bool crystals) const;
    bool GetPVP2Reward_Ascendant(std::int32_t oldRank, std::int32_t newRank, ST_Point& out, bool crystals) const;

    // Crystals for the n-th purchase of the day; beyond the table as much as the last one.
    std::int16_t GetPVP1StaminaChargeFee(int n) const { return feeOf(m_pvp1Fees, n); }
    std::int16_t GetPVP2StaminaChargeFee(int n) const { return feeOf(m_pvp2Fees, n); }
    std::int16_t GetPVP3StaminaChargeFee(int n) const { return feeOf(m_pvp3Fees, n); }

private:
    using Fees = PurchaseFees<std::int16_t>;
    static std::int16_t feeOf(const Fees& fees, int n)
    {
        const std::int16_t* fee = fees.at(n);
        return fee ? *fee : std::int16_t{0};
    }

    bool loadSeasonRewards();
    bool loadPVP3Rewards();
    bool loadPVP3SeasonRewards();

    std::vector<ST_PVP1Reward_Info> m_pvp1Bands;
    std::vector<ST_PVP3Reward_Info> m_pvp3Rewards;
    std::vector<ST_PVP3SeasonReward_Info> m_pvp3SeasonRewards;
    Fees m_pvp1Fees;
    Fees m_pvp2Fees;
    Fees m_pvp3Fees;
    std::int32_t m_maxRank = 0;
    std::vector<ST_PVP1Reward_Info> m_pvp2Bands;
};
