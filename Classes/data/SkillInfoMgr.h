#pragma once

#include "data/StatType.h"

#include <array>
#include <deque>
#include <map>
#include <unordered_map>

constexpr int kSkillEffects = 2;

struct ST_SkillEffect {
    std::uint8_t strValueType = 0; // see skillValueType
    float rlDefaultValue = 0;
    float rlPlusValue = 0; // per skill level
    std::uint8_t ucScriptValue = 0;
    std::uint8_t ucPassiveSkill = 0; // 1: counts in the hero's stats
};

struct ST_SkillInfo {
    std::int32_t slSkillUniqueNumber = 0;
    char cstrEngName[256] = {};
    char cstrEngScriptName[256] = {};
    char cstrEngScript2Name[256] = {};
    std::uint8_t ucSkillGrade = 0; // also the battle power per skill level
    std::int32_t siSkillBattlePower = 0;
    std::uint8_t ucSkillRange = 0;
    std::uint8_t ucLevelCondition = 0;
    ST_SkillEffect effects[kSkillEffects];
};

// When a hero's skill slot opens and how far it can be raised. Ranks of 0 are not set.
struct ST_SkillLevelInfo {
    std::uint8_t ucSkillIndex = 0;
    std::uint8_t ucSkillOpenReinforcementRank = 0;
    std::uint8_t ucSkillOpenEvolutionRank = 0;
    std::int16_t ssSkillLevelLimit = 0;
    std::int16_t ssSkillLevelLimitPlus_Star[7] = {};
};

// Skill definitions, the rules of the ten skill slots and the prices of skill levels and skill points.
class SkillInfoMgr {
public:
    virtual ~SkillInfoMgr() = default;

    bool load(const char* skillFile, const char* slotFile, const char* priceFile);
    bool load_skillpoint_chargeInfo(const char* file);

    const ST_SkillInfo* GetSkillInfo(std::int32_t id) const;
    int GetSkillInfoCount() const { return static_cast<int>(m_skills.size()); }
    const std::deque<ST_SkillInfo>& GetSkillInfoList() const { return m_skills; }
    float GetSkillValue(std::int32_t id, std::uint8_t valueType, int level) const;

    const ST_SkillLevelInfo* GetSkillLevelInfo(std::uint8_t slot) const;
    std::int32_t GetSkillLevelUpPrice(std::uint8_t slot, std::int16_t level) const; // from that level to the next
    std::int32_t GetSkillLevelUpTotalPrice(std::uint8_t slot, std::int16_t level, int levels) const;
    bool CanUseSkill(std::uint8_t reinforcementRank, std::uint8_t star, std::uint8_t slot) const;
    std::uint8_t getOpenSkillIndexByReinforcementRank(std::uint8_t rank) const;
    std::uint8_t getOpenSkillIndexByEvolutionRank(std::uint8_t star) const;

    // Crystals for the n-th recharge of the day, from 0; the last price goes on for ever.
    std::int32_t getSkillPointChargePrice(int n) const;

private:
    bool loadSkills(const char* file);
    bool loadSlots(const char* file);
    bool loadPrices(const char* file);

    std::deque<ST_SkillInfo> m_skills; // records stay where they are: the map points at them
    std::unordered_map<std::int32_t, const ST_SkillInfo*> m_skillById;
    ST_SkillLevelInfo m_slots[kSkillSlots];
    std::map<std::uint8_t, std::uint8_t> m_slotByRank;
    std::map<std::uint8_t, std::uint8_t> m_slotByStar;
    std::map<std::int16_t, std::array<std::int32_t, kSkillSlots>> m_levelUpPrices;
    std::vector<std::int32_t> m_chargePrices;
};
