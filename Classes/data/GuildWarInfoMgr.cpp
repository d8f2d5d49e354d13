/*
 * Loads the guild war buffs and two fee tables, then answers price questions from them. Buffs are
 * searched by type in a list, while the fees are left to two PurchaseFees members whose rows
 * copyFee turns into a flag and an amount.
 */
#include "data/GuildWarInfoMgr.h"

#include "data/TableReader.h"

using table::Record;

namespace {

bool copyFee(const std::int16_t* fee, std::int16_t& crystals)
{
    // On a null fee the caller's amount stays unchanged, so it may be used only after a true
    // result.
    if (fee)
        crystals = *fee;
    return fee != nullptr;
}

}

bool CGuildWarInfoMgr::LoadGuildWarBuffInfo(const char* file)
{
    return table::forEachRecord(file, "root", [&](const Record& r) {
        ST_GuildWarBuffInfoData info;
        // The record is stored only when the three attributes have been read, so no half-filled
        // buff enters m_buffs.
        if (!r.require("ucGuildWarBuffType", info.ucGuildWarBuffType)
            || !r.require("ucBuffIncreasePercent", info.ucBuffIncreasePercent)
            || !r.require("ssCrystalFee", info.ssCrystalFee))
            return false;
        m_buffs.push_back(info);
        return true;
    });
}

bool CGuildWarInfoMgr::LoadGuildWar_StaminaChargeFee(const char* file)
{
    return m_staminaFees.load(file, "guildwar_stamina");
}

bool CGuildWarInfoMgr::LoadGuildWar_CharactersRebirth(const char* file)
{
    return m_rebirthFees.load(file, "guildwar_characters_rebirth");
}

const ST_GuildWarBuffInfoData* CGuildWarInfoMgr::GetGuildWarBuffInfo(std::uint8_t type) const
{
    // If two records share a type, the first in file order wins.
    for (const ST_GuildWarBuffInfoData& buff : m_buffs)
        if (buff.ucGuildWarBuffType == type)
            return &buff;
    return nullptr;
}

bool CGuildWarInfoMgr::GetGuildWar_StaminaChargeFee(std::uint8_t n, std::int16_t& crystals) const
{
    return copyFee(m_staminaFees.at(n), crystals);
}

bool CGuildWarInfoMgr::GetGuildWar_CharactersRebirth(std::uint8_t n, std::int16_t& crystals) const
{
    return copyFee(m_rebirthFees.at(n), crystals);
}
