#pragma once

#include "data/PurchaseFees.h"

#include <cstdint>
#include <vector>

struct ST_GuildWarBuffInfoData {
    std::uint8_t ucGuildWarBuffType = 0;
    std::uint8_t ucBuffIncreasePercent = 0;
    std::int16_t ssCrystalFee = 0;
};

// Buffs, stamina fees and revival fees of the guild war.
class CGuildWarInfoMgr {
public:
    bool LoadGuildWarBuffInfo(const char* file);
    bool LoadGuildWar_StaminaChargeFee(const char* file);
    bool LoadGuildWar_CharactersRebirth(const char* file);

    const std::vector<ST_GuildWarBuffInfoData>& GetGuildWarBuffInfoList() const { return m_buffs; }
    // Null for a type that is not sold.
    const ST_GuildWarBuffInfoData* GetGuildWarBuffInfo(std::uint8_t type) const;

    // Crystals of the n-th purchase; beyond the table as much as the last one. False when the row is missing.
    bool GetGuildWar_StaminaChargeFee(std::uint8_t n, std::int16_t& crystals) const;
    bool GetGuildWar_CharactersRebirth(std::uint8_t n, std::int16_t& crystals) const;
    // The purchases that a day allows.
    int GetGuildWar_StaminaChargeFeeSize() const { return m_staminaFees.size(); }
    std::uint8_t GetGuildWar_CharactersRebirthMaxCount() const { return m_rebirthFees.maxCount(); }

private:
    std::vector<ST_GuildWarBuffInfoData> m_buffs;
    PurchaseFees<std::uint8_t> m_staminaFees;
    PurchaseFees<std::uint8_t> m_rebirthFees;
};
