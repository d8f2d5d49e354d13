/*
 * Keeps a set of hero records and declares the queries on them by hero id: ranks, levels, worn
 * items, evolution costs and battle stats. The records lie side by side in one vector, and a map
 * holds addresses into it, so both have to be filled and cleared together. The fixed game tables
 * are not owned alone but shared read-only through setInfos. Most stat getters return one number
 * and hand back two more, base and bonus, through references.
 */
#pragma once

#include "data/InfoMgr.h"
#include "data/Records.h"
#include <map>
#include <vector>

// A forward declaration is enough here because the type appears only behind references and
// pointers; code that reads its fields must include the definition.
struct ST_CharacterInfo;

// What the next evolution of a hero takes and gives; for a hero not owned, what summoning it takes.
struct EvolutionParam {
    int needed = 0; // soul stones for the steps that are covered, or for the next one
    int total = 0; // soul stones up to the next star
    int money = 0;
    int starUp = 0; // for a hero not owned: its start star
    int subStarSteps = 0;
    int skillSlot = 0; // the slot that opens, 0 for none
};

// The heroes that the player owns (or, on some screens, a team of enemies). Heroes are never removed and never move,
// so a record's address is good until init.
class CharacterMgr {
public:
    CharacterMgr();
    virtual ~CharacterMgr() = default;
    void init();
    // Takes shared ownership, so the tables stay alive as long as this manager holds them.
    void setInfos(std::shared_ptr<const CInfos> infos) { infos_ = std::move(infos); }
    // Null until setInfos has been given tables. The raw pointer keeps nothing alive, so don't
    // store it across a later setInfos.
    const CInfos* infos() const { return infos_.get(); }

    int GetCharacterCount() const { return static_cast<int>(characters_.size()); }
    // Points to GetCharacterCount records in a row. With a count of 0 there is nothing to read
    // behind it.
    const ST_Character* GetCharacterList() const { return characters_.data(); }
    ST_Character* GetCharacter(int id);
    const ST_Character* GetCharacter(int id) const;
    void SetCharacter(ST_Character* record, int id);
    bool addCharacterData(const ST_Character& record);
    void SetCharacterData(const ST_Character* records, int count);

    int GetReinforcementRank(int id) const;
    int GetStarRank(int id) const;
    int GetSubStarRank(int id) const;
    int GetType(int id) const;
    int GetPosition(int id) const;
    std::int64_t GetExp(int id) const;
    std::int64_t GetCharacterExp(int id) const { return GetExp(id); }
    int GetLevel(int id) const;
    int GetLevelInfo(int id, int& accrued, int& needed) const;

    int Get_ucEquipItemStarRank(int id, int slot) const;
    // The array is taken by reference with its length, so an array of another size than
    // kEquipSlots does not compile.
    bool GetCharacterEquipItems(int id, int (&items)[kEquipSlots]) const;
    bool UpdateCharacterEquipItem(int id, int slot, int itemId);
    bool GetCharacterEvolutionParam(int id, int ownedStones, EvolutionParam& out) const;

    int GetReinforcementRankCharacterCount(int rank) const;
    int GetEvolutionCharacterCount(int star) const;
    int GetCharactersBattlePower() const;
    float Get_SKillValuebyType(const ST_CharacterInfo& info, const ST_Character& hero, int valueType) const;

    float GetPowerIncrement(int id) const;
    float GetAgilityIncrement(int id) const;
    float GetIntelligenceIncrement(int id) const;
    float GetStatIncrementValue_ByType(int statType, int id) const;
    float GetStatValue_ByType(int statType, int id, float& base, float& bonus) const;

    // From here to GetSideStepProbability the getters share one signature. base and bonus are
    // plain references, so a caller must supply two floats even if it wants only the returned
    // value.
    float GetPower(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetAgility(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetIntelligence(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetLifeForce(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetPhysicalAttack(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetMagicAttack(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetPhysicalDefenseProbability(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetMagicDefenseProbability(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetPhysicalFatalAttackProbability(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetMagicFatalAttackProbability(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetBloodsucking(int id, float& base, float& bonus, bool skipSkills = false) const;
    float GetSideStepProbability(int id, float& base, float& bonus, bool skipSkills = false) const;

    // This group works in int: floats used for the getters above cannot be bound to these
    // references.
    int GetAvoidancePhysicalDefenseProbability(int id, int& base, int& bonus) const;
    int GetAvoidanceMagicDefenseProbability(int id, int& base, int& bonus) const;
    int GetLifeForceAfterBattle(int id, int& base, int& bonus) const;
    int GetEnergyAfterBattle(int id, int& base, int& bonus) const;
    int GetMinusEnergyProbability(int id, int& base, int& bonus) const;
    int GetRemedialValueProbability(int id, int& base, int& bonus) const;

    float GetPhysicalAttackPlusPercent(int id, float& base, float& bonus) const;
    float GetMagicAttackPlusPercent(int id, float& base, float& bonus) const;
    float GetLifeForcePlusPercent(int id, float& base, float& bonus) const;
    float GetDamagePlusPercent(int id, float& base, float& bonus) const;
    float GetEnemyDamageMinusPercent(int id, float& base, float& bonus) const;
    float GetDamagePlusPercent_CounterType(int id, float& base, float& bonus) const;
    float GetEnemyDamageMinusPercent_CounterType(int id, float& base, float& bonus) const;

private:
    const ST_CharacterInfo* findInfo(int id) const;

    // byId_ holds addresses of these elements. Growing past the reserved capacity would move them
    // and leave those addresses dangling, so an insertion has to respect the limit.
    std::vector<ST_Character> characters_; // reserved once for kMaxOwnedHeroes
    // Owns nothing; its pointers are valid only while characters_ keeps its elements.
    std::map<int, ST_Character*> byId_;
    std::shared_ptr<const CInfos> infos_;
};
