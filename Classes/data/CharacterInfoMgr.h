/*
 * Declares the records of the hero tables and the manager that keeps them. The load methods take
 * the names of the table files, and the getters answer from the containers, so loading comes
 * before any lookup. Heroes and levels each sit in a deque with a hash map of pointers beside it,
 * which allows both a walk through the list and a quick search by number. Evolution rows and team
 * power are keyed by star and by grade instead.
 */
#pragma once

#include "data/StatType.h"

#include <deque>
#include <map>
#include <memory>
#include <unordered_map>

class ItemInfoMgr;

constexpr int kHeroGrades = 12; // reinforcement ranks 0 to 11
constexpr int kHeroStars = 7;
// Sub-stars run from 0 to this number, so a table indexed by sub-star needs kSubStars + 1 columns.
constexpr int kSubStars = 5;

// Describes a kind of hero, not one that a player owns: level, star, rank and worn items live in
// ST_Character, and the stat formulas combine the two.
struct ST_CharacterInfo {
    std::int32_t slCharacterUniqueNumber = 0;
    char cstrEngName[256] = {};
    char cstrEngScriptName[256] = {};
    std::int32_t slSoulUniqueNumber = 0; // 0: can't be collected from soul stones
    std::uint8_t ucSoulItemDropType = 0;
    std::uint8_t ucStartStarRank = 0;
    std::uint8_t ucType = 0; // 0 power, 1 intelligence, 2 agility
    std::uint8_t ucPosition = 0;
    std::uint8_t gender = 0;
    // The values from here to the critical value are those at level 1, before growth, grades,
    // items and skills add to them.
    std::int32_t slPower = 0;
    std::int32_t slAgility = 0;
    std::int32_t slIntelligence = 0;
    std::int32_t slLifeForce = 0;
    std::int32_t slPhysicalAttack = 0;
    std::int32_t slMagicAttack = 0;
    std::int32_t ucPhysicalDefenseProbability = 0;
    std::int32_t ucMagicDefenseProbability = 0;
    std::int32_t ucPhysicalFatalAttackProbability = 0;
    // Index is star - 1. The arrays belong to power, agility and intelligence in that order, and
    // sub-stars move the growth step by step towards the next star's entry.
    float rlPlusP[kHeroStars] = {}; // growth per level by star
    float rlPlusA[kHeroStars] = {};
    float rlPlusI[kHeroStars] = {};
    std::int32_t equipItems[kHeroGrades][kEquipSlots] = {};
    std::int32_t skill1 = 0;
    std::int32_t skill2 = 0;
    std::uint8_t ucExtraSkillCount = 0;
    std::int32_t exSkill[kSkillSlots] = {};
    std::uint8_t ucExtraSkillMinReinforcementRank[kSkillSlots] = {};
    // What the items of all grades up to and with this one give.
    std::int32_t equipStats[kHeroGrades][STAT_COUNT] = {};
    // Indexed by reinforcement rank. The battle power formula reads it for ranks 1 to 11 and
    // counts 0 for rank 0.
    float equipBattlePower[kHeroGrades] = {};
    std::uint8_t ucpremium = 0;
    std::uint8_t ucGachaPriority = 0;
    float fReadyScale = 1.0f;

    // What the equipment used up on the way to a reinforcement rank gives for good.
    std::int32_t GetEquipItemAccumulateStat(std::uint8_t reinforcementRank, std::uint8_t statType) const;
};

// The sum of both exp fields is the total at which the level is full: 900 accrued and 100 needed
// give 1000. The cap on exp gains is computed this way.
struct ST_CharacterLevelInfo {
    std::int16_t ssLevel = 0;
    std::int32_t slAccrueExp = 0; // before this level
    std::int32_t slNeedExp = 0; // within this level
};

struct ST_CharacterEvolutionInfo {
    std::uint8_t ucStartRank = 0;
    std::int16_t ssMaxCharacterLevel = 0;
    std::uint8_t ucMaxCharacterReinforcement = 0;
    std::uint8_t ucMaxCharacterWeaponLevel = 0;
    // Number of equal steps that the gap to the next star is divided into. 0 means no steps, and
    // the interpolation then stays at the value of the current star.
    std::uint8_t subStarSteps = 0;
    std::int16_t ssNeedSoulCount = 0;
    std::int32_t slEvolutionUseGameMoney = 0;
    std::int32_t slSummonsUseGameMoney = 0;
    std::int16_t ssCharacterConvertSoulstoneCount = 0;
    std::int16_t ssGachaCharacterConvertSoulstoneCount = 0;
    std::int16_t ssSubNeedSoulCount[kSubStars] = {};
};

// One range of summed item exp and the reward that belongs to it.
struct ST_CharacterUpgradeRewardInfo {
    std::int16_t ssEqiupItemExpSumMin = 0;
    std::int16_t ssEqiupItemExpSumMax = 0; // 0: no upper bound
    ST_Point reward;
};

// Every hero definition and how heroes grow in level, grade and star.
class CharacterInfoMgr {
public:
    // Taken by value and moved, so the manager holds its own share of the item tables and they
    // live at least as long as it does.
    explicit CharacterInfoMgr(std::shared_ptr<const ItemInfoMgr> items)
        : m_items(std::move(items))
    {
    }
    virtual ~CharacterInfoMgr() = default;

    virtual int get_MAX_RANK_COUNT() const { return MAX_RANK_COUNT; } // equipment grades per hero
    virtual void set_MAX_RANK_COUNT(int count) { MAX_RANK_COUNT = count; }

    bool load(const char* characterFile, const char* equipFile);
    bool load_character_level(const char* file);
    bool load_character_reinforcement_rank_battle_power(const char* file);
    bool load_character_evolutioninfo(const char* file);
    bool load_character_upgrade_reward(const char* file);
    bool load_character_substarrankinfo(const char* file);
    bool loadAvatarXml(const char* file);

    const ST_CharacterInfo* GetCharacterInfo(std::int32_t id) const;
    int GetCharacterInfoCount() const { return static_cast<int>(m_heroes.size()); }
    const std::deque<ST_CharacterInfo>& GetCharacterInfoList() const { return m_heroes; }
    // Counts distinct ids, whereas GetCharacterInfoCount counts records.
    int GetCharacterInfoSize() const { return static_cast<int>(m_heroById.size()); }

    const ST_CharacterLevelInfo* GetCharacterLevelInfo(std::int16_t level) const;
    std::int16_t GetCharacterLevelInfoCount() const { return static_cast<std::int16_t>(m_levels.size()); }
    const std::deque<ST_CharacterLevelInfo>& GetCharacterLevelInfoList() const { return m_levels; }
    int GetLevelByExp(std::int64_t exp) const;
    int GetLevelInfoByExp(std::int64_t exp, std::int64_t& accrue, std::int64_t& need) const;

    const ST_CharacterEvolutionInfo* GetCharacterEvolutionInfo(std::uint8_t star) const;
    int GetCharacterEvolutionInfoCount() const { return static_cast<int>(m_evolutions.size()); }
    void GetCharacter_UpgradeRewardInfo(int equipItemExpSum, ST_Point& reward) const;

    float GetGradeTeamPower(std::uint8_t grade) const; // 0 for an unknown grade
    std::int32_t GetSubStarStat(std::uint8_t star, std::uint8_t subStar, std::uint8_t statType) const;

    std::int32_t getAd_byUnique(std::int32_t id) const; // -1 when absent
    const std::string& getUnShowBoneName_byUnique(std::int32_t id) const;

    // The heroes that wear an item, as hero id x 1000 + grade.
    std::int32_t GetEquipItemTargetCharacter(std::int32_t itemId, int index) const;
    // Upper bound for the index of GetEquipItemTargetCharacter. A result such as 12003 splits into
    // hero 12 (divide by 1000) and grade 3 (remainder).
    int GetEquipItemTargetCharacterSize(std::int32_t itemId) const;

private:
    int readEquipment(ST_CharacterInfo& hero, const std::vector<table::Record>& grades);
    void addWearer(std::int32_t itemId, const ST_CharacterInfo& hero, int grade);
    void accumulateEquipment(ST_CharacterInfo& hero) const;

    std::shared_ptr<const ItemInfoMgr> m_items;
    std::deque<ST_CharacterInfo> m_heroes; // records stay where they are: the maps point at them
    // Owns nothing. Clearing or replacing m_heroes leaves these pointers dangling unless the map
    // is rebuilt with it.
    std::unordered_map<std::int32_t, const ST_CharacterInfo*> m_heroById;
    std::deque<ST_CharacterLevelInfo> m_levels;
    std::unordered_map<std::int16_t, const ST_CharacterLevelInfo*> m_levelByNumber;
    std::map<std::uint8_t, ST_CharacterEvolutionInfo> m_evolutions;
    std::map<std::uint8_t, float> m_gradeTeamPower;
    // One more column than kSubStars so that sub-star 0 has its own place. Entries start at zero,
    // so a combination that was not loaded adds nothing.
    std::int32_t m_subStarStats[kHeroStars][kSubStars + 1][STAT_COUNT] = {};
    std::vector<ST_CharacterUpgradeRewardInfo> m_upgradeRewards;
    std::map<std::int32_t, std::vector<std::int32_t>> m_wearers;
    std::map<std::int32_t, std::int32_t> m_avatars;
    std::map<std::int32_t, std::string> m_hiddenBones;
    // Starts at 0 and is separate from kHeroGrades, which fixes the array sizes; changing it
    // resizes nothing.
    int MAX_RANK_COUNT = 0;
};
