#pragma once

#include "data/ShopRecords.h"
#include "data/TableProperty.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

class ItemInfoMgr;

// One item that a slot can sell, in a smaller or a larger number.
class CShopUnit : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getSourceId, setSourceId, m_sourceId, 0)
    TABLE_PROPERTY(std::int16_t, getSellMinCount, setSellMinCount, m_sellMinCount, 0)
    TABLE_PROPERTY(std::int16_t, getSellMaxCount, setSellMaxCount, m_sellMaxCount, 0)
    TABLE_PROPERTY(std::int16_t, getSellMinCountProb, setSellMinCountProb, m_sellMinCountProb, 0) // per mille
    TABLE_PROPERTY(std::int16_t, getSellMaxCountProb, setSellMaxCountProb, m_sellMaxCountProb, 0)
    TABLE_PROPERTY(std::int16_t, getProbability, setProbability, m_probability, 0) // of the unit, per mille
};

class CShopSlot : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, 0)

    const CShopUnit* getShopUnit(int index) const { return entryAt(m_units, index); }
    const std::vector<CShopUnit>& getShopUnits() const { return m_units; }
    void pushShopUnit(const CShopUnit& unit) { m_units.push_back(unit); }
    void updateShopUnit(int index, const CShopUnit& unit);
    void setDesc(const char* text);
    const std::string& getDesc() const { return m_desc; }
    // Brings the chances to their scale once all units are there.
    void rescaleChances();

private:
    std::vector<CShopUnit> m_units;
    std::string m_desc;
};

// What the slots of the shops sell.
class CShopSlotInfoMgr {
public:
    virtual ~CShopSlotInfoMgr() = default;

    bool load(const char* fileName, int type);
    void clearAll() { m_slots = {}; }

    const CShopSlot* findShopSlot(int type, std::int32_t slotId) const;
    // Draws the item of each slot into zeroed records; gives how many were written. Prices are left to the shop's
    // own rule, except for soul stones of the secret shops' slots.
    int GetShopSlotItems(int type, const std::int32_t* slotIds, int slotCount, ST_ShopItem* outItems, int maxItems,
        const ItemInfoMgr* items) const;

private:
    std::array<std::map<std::int32_t, CShopSlot>, SHOP_TYPE_COUNT> m_slots;
};
