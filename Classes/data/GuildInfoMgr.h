/*
 * Declares the records of four guild tables and the manager that holds them for lookup. Four
 * separate load calls, one for each table, fill the private containers, and the const getters then
 * hand out pointers or references to records. Emblems and levels are kept in maps by number,
 * reinforcements in one list for each type, blessings in a plain list. A getter has something to
 * find once the load call of its table has run.
 */
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

struct ST_GuildEmblemInfo {
    std::int32_t siEmblemUniqueNumber = 0;
    char cstrEngName[256] = {};
    char cstrEngScriptName[256] = {};
    std::int32_t siEmblemImageUniqueNumber = 0;
    std::uint8_t ucEmblemPartsType = 0; // 0 shape, 1 mark, 2 sub-mark
    std::uint8_t ucFlagDisplayType = 0;
    std::uint8_t ucIsBuyDefault = 0; // owned without purchase
    std::int16_t ssOpenConditionRanking = 0;
    std::int32_t siOpenConditionRaidClearCount = 0;
    std::int32_t siOpenConditionGuildLevel = 0;
    std::uint8_t ucEmblemPriceType = 0;
    std::int32_t siEmblemPriceValue = 0;
};

struct ST_GuildReinforcementInfo {
    std::int32_t siGuildReinforcementUniqueNumber = 0;
    std::uint8_t ucType = 0;
    char cstrEngName[256] = {};
    char cstrEngScriptName[256] = {};
    std::int16_t ssReinforcementLevel = 0;
    std::int16_t ssOpenGuildLevel = 0;
    std::uint8_t ucConditionReinforcementType = 0; // another reinforcement that must have a level
    std::int16_t ssConditionReinforcementLevel = 0;
    std::int32_t siNeedGuildPoint = 0; // price of the next level
    // Three separate bytes, each from 0 to 255; the enum in CGuildInfoMgr says for each type
    // whether they are percentages or blessing values.
    std::array<std::uint8_t, 3> ucGrowValue{};
};

struct ST_GuildLevelInfo {
    std::int16_t ssLevel = 0;
    std::int64_t siStartExp = 0;
    std::int64_t siEndExp = 0;
};

struct ST_GuildBlessInfo {
    std::uint8_t ucBlessType = 0;
    std::uint8_t ucFeePointType = 0;
    std::int16_t ssFeePointValue = 0;
    std::int16_t ssRewardStaminaValue = 0;
};

// Emblems, reinforcements, levels and church blessings of the guilds.
class CGuildInfoMgr {
public:
    enum ReinforcementType : std::uint8_t {
        REINFORCEMENT_MERCENARY_INCOME, // percent
        REINFORCEMENT_BLESS_STAMINA, // one value for each blessing
        REINFORCEMENT_ITEM_SALE, // percent
        REINFORCEMENT_WAR_REWARD, // percent
        // Sizes m_reinforcements, so a new type must be placed before it; with the four types
        // above it is 4.
        REINFORCEMENT_COUNT,
    };

    // Opens nothing and fills nothing: it tells only whether the name is neither null nor empty.
    bool load(const char* file) const { return file && *file; }
    bool guildEmblemInfoLoad(const char* file);
    bool guildReinforcementInfoLoad(const char* file);
    bool guildLevelInfoLoad(const char* file);
    bool guildBlessInfoLoad(const char* file);

    const ST_GuildEmblemInfo* GetGuildEmblemInfoByUniqueNumber(std::int32_t id) const;
    // Gives the map itself, not a copy, so the reference must not outlive this manager.
    const std::map<std::int32_t, ST_GuildEmblemInfo>& GetGuildEmblemInfoMap() const { return m_emblems; }
    // The index is the guild's current level of the type.
    const ST_GuildReinforcementInfo* GetGuildReinforcementInfo(std::uint8_t type, std::int16_t index) const;
    std::int32_t GetGuildReinforcementInfoLevelSize_ByType(std::uint8_t type) const;
    const ST_GuildLevelInfo* GetGuildLevelInfo(std::int16_t level) const;
    std::int16_t GetGuildLevel_ByExp(std::int64_t exp) const;
    const ST_GuildBlessInfo* GetGuildBlessInfo(std::uint8_t type) const;

private:
    std::map<std::int32_t, ST_GuildEmblemInfo> m_emblems;
    // The outer index is a ReinforcementType and must be below REINFORCEMENT_COUNT; the inner
    // lists may differ in length.
    std::array<std::vector<ST_GuildReinforcementInfo>, REINFORCEMENT_COUNT> m_reinforcements;
    std::map<std::int16_t, ST_GuildLevelInfo> m_levels;
    std::int16_t m_lastLevel = 0;
    std::int64_t m_lastEndExp = 0;
    std::vector<ST_GuildBlessInfo> m_blessings;
};
