#pragma once

#include "data/MapInfo.h"

// One phase of a raid boss: an equal share of its life, shown as ten life lines.
class CPhaseInfo : public TableRecord {
    TABLE_PROPERTY(std::uint8_t, getId, setId, m_id, 0)
    TABLE_PROPERTY(std::int64_t, getLifeline, setLifeline, m_lifeline, 0)
    TABLE_PROPERTY(std::int64_t, getLife, setLife, m_life, 0)
    TABLE_PROPERTY(std::int64_t, getMaxLife, setMaxLife, m_maxLife, 0) // boss life at the start of the phase
    TABLE_PROPERTY(std::int64_t, getMinLife, setMinLife, m_minLife, 0) // and at its end
    TABLE_PROPERTY(std::int32_t, getCharId, setCharId, m_charId, 0)
    TABLE_PROPERTY(std::int32_t, getLoopSkill, setLoopSkill, m_loopSkill, 0)
    TABLE_PROPERTY(std::int32_t, getMaxDamage, setMaxDamage, m_maxDamage, 0)

    const CDropItem* getDropItem(int index) const { return entryAt(m_dropItems, index); }
    const CDropItem* getGuildDropItem(int index) const { return entryAt(m_guildDropItems, index); }
    void pushDropItem(CDropItem group) { m_dropItems.push_back(std::move(group)); }
    void pushGuildDropItem(CDropItem group) { m_guildDropItems.push_back(std::move(group)); }

    // Both give how many candidates dropped, which can be more than the record holds.
    std::uint8_t getEnemyDropItemList(ST_EnemyDropItem& out, std::int16_t factor) const;
    std::uint8_t getEnemyDropItemList_Guild(ST_EnemyDropItem& out, std::int16_t factor) const;

    bool isPhaseLifeRange(std::int64_t life) const { return m_minLife < life && life <= m_maxLife; }
    // Life lines left, the broken one included.
    std::uint8_t CalLifeLineNum(std::int64_t life) const;

private:
    DropGroups m_dropItems;
    DropGroups m_guildDropItems;
};

// One guild raid map.
class CRaidMapInfo : public MapBase {
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, -1)
    TABLE_PROPERTY(CMapInfo::eTYPE, getType, setType, m_type, CMapInfo::TYPE_RAID)
    TABLE_PROPERTY(std::int64_t, getRaidBossLife, setRaidBossLife, m_raidBossLife, 0)
    TABLE_PROPERTY(std::int32_t, getMaxDamage, setMaxDamage, m_maxDamage, 0)
    TABLE_PROPERTY(bool, getIsSmallMap, setIsSmallMap, m_isSmallMap, false)
    TABLE_PROPERTY(std::int16_t, getUsableCountPerDay, setUsableCountPerDay, m_usableCountPerDay, 0)
    TABLE_PROPERTY(std::int32_t, getBossEnemyId, setBossEnemyId, m_bossEnemyId, 0)
    TABLE_PROPERTY(std::int32_t, getBossEnemyCharacterID, setBossEnemyCharacterID, m_bossEnemyCharacterId, 0)

    const CPhaseInfo* getPhaseInfo(int index) const { return entryAt(m_phases, index); }
    const std::vector<CPhaseInfo>& getPhaseInfos() const { return m_phases; }
    void pushPhaseInfo(CPhaseInfo phase) { m_phases.push_back(std::move(phase)); }
    // Gives each phase its share of the boss life; the map is complete after this.
    void splitBossLife();

    // The items that the guild can win here; 0 outside the list.
    std::int32_t getGuildDropItemUniqueNumber(int index) const;
    int getGuildDropItemCount() const { return static_cast<int>(m_guildDropItems.size()); }
    void AddGuildDropItemUniqueNumber(std::int32_t itemId);

    // Life of the phases that follow this one.
    std::int64_t CalPhaseMinLife(int phaseIndex) const;
    // The id of the phase that a boss life lies in; 0 for a dead boss.
    std::uint8_t CalPhaseNum(std::int64_t life) const;
    // The phase and its life lines left; both stay untouched for a dead boss.
    void CalPhase(std::int64_t life, std::uint8_t& phaseId, std::uint8_t& lineCount) const;
    // What a fight has ended: a dead boss ends both.
    bool isPhaseOver(std::int64_t lifeBefore, std::int64_t life) const;
    bool isLineOver(std::int64_t lifeBefore, std::int64_t life) const;
    // The top of the life line that a boss life lies in; 0 for a dead boss.
    std::int64_t CalCurrentPhaseLineMaxLife(std::int64_t life) const;

private:
    const CPhaseInfo* phaseOf(std::int64_t& life) const;

    std::vector<std::int32_t> m_guildDropItems;
    std::vector<CPhaseInfo> m_phases;
};
