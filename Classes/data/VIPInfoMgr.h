#pragma once

#include <cstdint>
#include <map>

struct ST_VIPInfo {
    std::uint8_t ucVIPLevel = 0;
    char cstrEngScriptName[256] = {};
    std::int32_t slChargeCrystalCount = 0; // crystals charged to reach the level
    std::uint16_t usDailyPassTicketCount = 0;
    std::uint16_t usDailySpecialPassTicketCount = 0;
    std::uint8_t ucIsTenPassTicketUseAvailable = 0;
    std::uint8_t ucIncreaseMaxSkillPoint = 0;
    std::uint8_t ucTowerIncreaseUseCount = 0;
    std::uint8_t ucIsTowerDropProbabilityIncreaseFiftyPercent = 0;
    std::uint8_t ucIsSecretShopAlwaysOpen = 0;
    std::uint8_t ucTradeFlyingBoatAlwaysOpen = 0;
    std::uint8_t ucIsPeriodGachaUseAvailable = 0;
    std::uint8_t ucMysteryForestIncreaseCount = 0;
    std::uint8_t ucGuildMercenaryIncreaseCount = 0;
    std::uint8_t ucGuildBlessCount = 0;
    std::uint8_t ucIsGuildCrystalBlessOpen = 0;
    std::uint8_t ucRestaurantFoodIncreaseCount = 0;
    float fCrystalBonusPercent = 0;
    float fStaminaChargeBonusPercent = 0;
    float fGameMoneyChargeBonusPercent = 0;
};

// What one of the rates above adds to an amount, rounded up. They are decimals like 0.09, which a float only comes near
// to: hundredths of a percent are exact.
int vipBonus(int amount, float rate);

// VIP levels and their privileges.
class CVIPInfoMgr {
public:
    bool load(const char* file);

    const ST_VIPInfo* GetVIPInfo(std::uint8_t level) const;
    std::uint8_t GetVIPLevel(std::int32_t chargedCrystals) const;
    std::uint8_t GetMaxVIPLevel() const { return m_maxLevel; }

private:
    std::map<std::uint8_t, ST_VIPInfo> m_levels;
    std::uint8_t m_maxLevel = 0;
};
