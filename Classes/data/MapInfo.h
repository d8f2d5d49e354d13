/*
 * Describes a map as records nested by value: a map holds stages, a stage holds enemies, an enemy
 * holds drop groups, and a group holds candidates. The push methods store their own copy, so a
 * tree is built from the inside out: fill a group before pushing it to its enemy, and the enemy
 * before its stage. Readers walk down with an index, where null marks the end, or take the whole
 * list. Pointers and references obtained this way live no longer than the record that owns the
 * list.
 */
#pragma once

#include "data/Records.h"
#include "data/TableProperty.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class ItemInfoMgr;

// One possible drop.
class CItemCandidate : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, 0)
    TABLE_PROPERTY(std::int32_t, getItemId, setItemId, m_itemId, 0)
    TABLE_PROPERTY(std::int16_t, getCount, setCount, m_count, 0)
};

// A group of drops that come together.
class CDropItem : public TableRecord {
    // No public label follows, so the methods below have whatever access this macro leaves behind;
    // keep it in front of them.
    TABLE_PROPERTY(std::uint16_t, getRate, setRate, m_rate, 0) // per mille

    const CItemCandidate* getItemCandidate(int index) const { return entryAt(m_candidates, index); }
    const std::vector<CItemCandidate>& getItemCandidates() const { return m_candidates; }
    // Growing the list may move its entries, so a pointer from getItemCandidate must not be kept
    // across this call.
    void pushItemCandidate(const CItemCandidate& candidate) { m_candidates.push_back(candidate); }
    // Replaces an existing candidate only. An index outside the list gives false and does not
    // extend it.
    bool updateItemCandidate(int index, const CItemCandidate& candidate);

private:
    std::vector<CItemCandidate> m_candidates;
};

using DropGroups = std::vector<CDropItem>;

// Three effects that an enemy carries into the fight.
class CAdditionalEffect {
public:
    // Gives -1 for a position outside 0 to 2, while an effect that was never set reads 0.
    std::int8_t getType(int position) const;
    std::int8_t getEffect(int position) const;
    // The value comes first and the position second. Both are integers, so swapped arguments still
    // compile.
    void setType(std::int8_t value, int position);
    void setEffect(std::int8_t value, int position);

private:
    // The two arrays run in parallel: the same position in both describes one effect.
    std::array<std::int8_t, 3> m_types{};
    std::array<std::int8_t, 3> m_effects{};
};

// An enemy with its own level, stats and drops. Because stages hold enemies by value, two stages
// with the same enemy id carry separate copies.
class CEnemyInfo : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, 0)
    TABLE_PROPERTY(std::int32_t, getCharId, setCharId, m_charId, 0)
    TABLE_PROPERTY(std::int16_t, getGrade, setGrade, m_grade, 0)
    TABLE_PROPERTY(std::int32_t, getLevel, setLevel, m_level, 0)
    TABLE_PROPERTY(std::int16_t, getStar, setStar, m_star, 0)
    TABLE_PROPERTY(std::int32_t, getPower, setPower, m_power, 0)
    TABLE_PROPERTY(std::int32_t, getAgility, setAgility, m_agility, 0)
    TABLE_PROPERTY(std::int32_t, getInteligence, setInteligence, m_inteligence, 0)
    TABLE_PROPERTY(std::int32_t, getLife, setLife, m_life, 0)
    TABLE_PROPERTY(std::int32_t, getPhygicAttack, setPhygicAttack, m_phygicAttack, 0)
    TABLE_PROPERTY(std::int32_t, getMagicAttack, setMagicAttack, m_magicAttack, 0)
    TABLE_PROPERTY(std::int32_t, getPhygicDefence, setPhygicDefence, m_phygicDefence, 0)
    TABLE_PROPERTY(std::int32_t, getMagicDefence, setMagicDefence, m_magicDefence, 0)
    TABLE_PROPERTY(std::int32_t, getPhygicCritical, setPhygicCritical, m_phygicCritical, 0)
    TABLE_PROPERTY(std::int32_t, getSkill, setSkill, m_skill, 0)
    TABLE_PROPERTY(std::int32_t, getGameMoney, setGameMoney, m_gameMoney, 0)
    TABLE_PROPERTY(CAdditionalEffect, getAddEffect, setAddEffect, m_addEffect, {})

    void setName(const char* name);
    const std::string& getName() const { return m_name; }

    const CDropItem* getDropItem(int index) const { return entryAt(m_dropItems, index); }
    const DropGroups& getDropItems() const { return m_dropItems; }
    // Takes the group by value and moves it in, so a caller that is done with its group can pass
    // it with std::move and avoid copying the candidates.
    void pushDropItem(CDropItem group) { m_dropItems.push_back(std::move(group)); }

    // Rolls the drops; items of type 9 (soul stones) are multiplied by their own factor. Gives how many candidates
    // dropped, which can be more than the record holds: loop over its item count.
    std::uint8_t getEnemyDropItemList(
        ST_EnemyDropItem& out, std::int16_t countFactor, std::int16_t typeNineFactor, const ItemInfoMgr* items) const;

private:
    std::string m_name;
    DropGroups m_dropItems;
};

// One group of enemies that is fought at once.
class CStageInfo : public TableRecord {
    // The minimum and maximum are stored beside the enemy list; nothing in this class compares
    // them with the number of enemies pushed.
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, 0)
    TABLE_PROPERTY(std::int32_t, getEnemyMinNum, setEnemyMinNum, m_enemyMinNum, 0)
    TABLE_PROPERTY(std::int32_t, getEnemyMaxNum, setEnemyMaxNum, m_enemyMaxNum, 0)

    void setName(const char* name);
    const std::string& getName() const { return m_name; }

    const CEnemyInfo* getEnemyInfo(int index) const { return entryAt(m_enemies, index); }
    const std::vector<CEnemyInfo>& getEnemyInfos() const { return m_enemies; }
    void pushEnemyInfo(CEnemyInfo enemy) { m_enemies.push_back(std::move(enemy)); }

private:
    std::string m_name;
    std::vector<CEnemyInfo> m_enemies;
};

// What ordinary maps and raid maps share: their texts and stages. A null text changes nothing.
class MapBase : public TableRecord {
public:
    void setName(const char* text);
    void setEngName(const char* text);
    void setEngScriptName(const char* text);
    void setBGName(const char* text);
    const std::string& getName() const { return m_name; }
    const std::string& getEngName() const { return m_engName; }
    const std::string& getEngScriptName() const { return m_engScriptName; }
    const std::string& getBGName() const { return m_bgName; }

    // Null for a negative index or one past the last stage, so callers must test the result before
    // using it.
    const CStageInfo* getStageInfo(int index) const { return entryAt(m_stages, index); }
    const std::vector<CStageInfo>& getStageInfos() const { return m_stages; }
    void pushStageInfo(CStageInfo stage) { m_stages.push_back(std::move(stage)); }

private:
    std::string m_name;
    std::string m_engName; // text keys
    std::string m_engScriptName;
    std::string m_bgName;
    std::vector<CStageInfo> m_stages;
};

// An ordinary map: adds the type, entry limits, energy costs, rewards and ticket items to the
// shared texts and stages.
class CMapInfo : public MapBase {
public:
    enum eTYPE {
        TYPE_NONE = -1,
        TYPE_STORY = 0,
        TYPE_HERO = 1,
        // Keep the special types contiguous, since the category is found by subtracting this
        // value.
        TYPE_SPECIAL_FIRST = 2, // 2 to 6: the special map categories 0 to 4
        TYPE_SPECIAL_LAST = 6,
        TYPE_RAID = 7,
        TYPE_PROVE = 8,
        TYPE_FOOD = 9,
        TYPE_STORY_DIFFICULTY1 = 10,
        TYPE_STORY_DIFFICULTY2 = 11,
    };
    // The limit is applied by pushTicketItemInfo, not by the vector itself.
    static constexpr int kMaxTicketItems = 5;

    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, -1)

    virtual eTYPE getType() const { return m_type; }
    // Takes a plain int so that a raw number can be passed and checked. getSpecialMapCategory
    // reads m_type directly, so overriding getType alone does not change the category.
    virtual void setType(int type);

    TABLE_PROPERTY(bool, getIsSmallMap, setIsSmallMap, m_isSmallMap, false)
    TABLE_PROPERTY(std::int16_t, getUsableCountPerDay, setUsableCountPerDay, m_usableCountPerDay, 0) // 0 = no limit
    TABLE_PROPERTY(std::int16_t, getMinLvForEnter, setMinLvForEnter, m_minLvForEnter, 0)
    TABLE_PROPERTY(std::int16_t, getCostEnterEnergy, setCostEnterEnergy, m_costEnterEnergy, 0)
    TABLE_PROPERTY(std::int16_t, getCostClearEnergy, setCostClearEnergy, m_costClearEnergy, 0)
    TABLE_PROPERTY(std::int32_t, getRewardWinExp, setRewardWinExp, m_rewardWinExp, 0)
    TABLE_PROPERTY(std::int32_t, getRewardLoseExp, setRewardLoseExp, m_rewardLoseExp, 0)
    TABLE_PROPERTY(std::int32_t, getRewardWinCharExp, setRewardWinCharExp, m_rewardWinCharExp, 0)
    TABLE_PROPERTY(std::int32_t, getBossEnemyId, setBossEnemyId, m_bossEnemyId, 0)

    // -1 for maps that are not special.
    int getSpecialMapCategory() const;

    const CItemCandidate* getTicketItemInfo(int index) const { return entryAt(m_ticketItems, index); }
    const std::vector<CItemCandidate>& getTicketItemInfos() const { return m_ticketItems; }
    void pushTicketItemInfo(const CItemCandidate& item);

private:
    // A map whose type was never set counts as a story map; only setType can turn it into
    // TYPE_NONE.
    eTYPE m_type = TYPE_STORY;
    std::vector<CItemCandidate> m_ticketItems;
};
