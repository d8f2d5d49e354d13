#pragma once

#include <cstdint>
#include <map>
#include <vector>

struct ST_PlayerLevelInfo {
    std::int16_t ssLevel = 0;
    std::int32_t slAccrueExp = 0; // experience before this level
    std::int32_t slNeedExp = 0; // experience within this level, 0 at the top level
    std::int16_t ssLevelUpBonusStamina = 0;
    std::int16_t ssStaminaMax = 0;
    std::int16_t ssCharacterLevelMax = 0; // the heroes' level cap at this player level
    std::int16_t ssPVPWinExp = 0;
    std::int16_t ssPVPWinPVEExp = 0;
    std::int16_t ssMysteriousForestWinPVEExp = 0;
};

struct ST_Battle_Loading_Info {
    std::uint8_t ucLoadingID = 0;
    std::uint8_t ucContentsType = 0;
    std::uint8_t ucCashItemType = 0;
};

// Player levels with their experience, stamina and unlocks, and the pictures shown while a battle loads.
class PlayerInfoMgr {
public:
    virtual ~PlayerInfoMgr() = default;

    bool load(const char* file);
    bool loadBattleLoadingInfo(const char* file);

    const ST_PlayerLevelInfo* GetPlayerLevelInfo(std::int16_t level) const;
    std::uint16_t GetPlayerLevelInfoCount() const { return static_cast<std::uint16_t>(m_levels.size()); }
    const std::vector<ST_PlayerLevelInfo>& GetPlayerLevelInfoList() const { return m_levels; }
    std::int16_t GetMaxLevel() const { return m_maxLevel; }
    std::int32_t GetMaxExp() const { return m_maxExp; }

    // 0 when nothing opens at the level.
    std::uint8_t Get_OpenContentsType_ByPlayerLevel(std::int16_t level) const;
    // 0 when the type is not listed.
    std::int16_t Get_OpenLevel_ByContentsType(std::uint8_t type) const;
    const std::map<std::int16_t, std::uint8_t>& GetOpenContentsTypes() const { return m_typeByLevel; }

    const std::vector<ST_Battle_Loading_Info>& GetBattleLoadingInfoList() const { return m_loadingScreens; }

private:
    std::vector<ST_PlayerLevelInfo> m_levels;
    std::map<std::int16_t, std::size_t> m_byLevel;
    std::int16_t m_maxLevel = 0;
    std::int32_t m_maxExp = 0;
    std::map<std::uint8_t, std::int16_t> m_levelByType;
    std::map<std::int16_t, std::uint8_t> m_typeByLevel;
    std::vector<ST_Battle_Loading_Info> m_loadingScreens;
};
