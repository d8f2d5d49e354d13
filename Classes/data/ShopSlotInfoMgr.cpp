/*
 * Turns slot ids into the goods that a player sees. Each shop type has its own map of slots, and
 * each slot holds weighted units of which one is drawn, followed by a second draw between its
 * smaller and larger count. Loading gathers the units first and then rescales both kinds of
 * chances, which the draws rely on. Item data is needed only for the price of soul stones in
 * secret slots.
 */
#include "data/ShopSlotInfoMgr.h"

#include "data/ItemInfoMgr.h"
#include "data/PropertyReader.h"
#include "data/RecordText.h"
#include "data/ShopChances.h"

using table::readInto;
using table::Record;

namespace {

// Soul stones in these slots belong to the secret shops and cost crystals.
constexpr std::int32_t kFirstSecretSlot = 2000;
constexpr std::int32_t kLastSecretSlot = 3000;

CShopUnit readUnit(const Record& r)
{
    CShopUnit unit;
    readInto(r, "srcId", unit, &CShopUnit::setSourceId);
    readInto(r, "sellMin", unit, &CShopUnit::setSellMinCount);
    readInto(r, "sellMax", unit, &CShopUnit::setSellMaxCount);
    readInto(r, "sellMinProb", unit, &CShopUnit::setSellMinCountProb);
    readInto(r, "sellMaxProb", unit, &CShopUnit::setSellMaxCountProb);
    readInto(r, "probablility", unit, &CShopUnit::setProbability); // the files spell it so
    return unit;
}

// The record was cleared by the caller; a unit that makes no sense leaves it so.
void sell(const CShopUnit& unit, std::int32_t slotId, const ItemInfoMgr& items, ST_ShopItem& out)
{
    const bool smaller = lrand48() % 1000 <= unit.getSellMinCountProb();
    const std::int16_t count = smaller ? unit.getSellMinCount() : unit.getSellMaxCount();
    if (unit.getSourceId() > 0 && count > 0) {
        out.itemId = unit.getSourceId();
        out.count = count;
    }
    out.priceType = POINT_NONE;
    out.unitPrice = 0;
    // Both bounds belong to the secret range. Goods of other slots leave here with no price.
    if (slotId < kFirstSecretSlot || slotId > kLastSecretSlot)
        return;
    const ST_ItemInfo* item = items.GetItemInfo(unit.getSourceId());
    if (item && item->ucType == ITEM_SOUL_STONE) {
        out.priceType = POINT_CRYSTAL;
        // The price list is indexed by point type, so the index must match the priceType set
        // above.
        out.unitPrice = item->prices[POINT_CRYSTAL];
    }
}

}

void CShopSlot::updateShopUnit(int index, const CShopUnit& unit)
{
    if (CShopUnit* known = entryAt(m_units, index))
        *known = unit;
}

void CShopSlot::setDesc(const char* text)
{
    setRecordText(m_desc, text);
}

void CShopSlot::rescaleChances()
{
    for (CShopUnit& unit : m_units) {
        // Brings the two count chances to a sum of 1000: 300 and 100 make 750 for the smaller
        // count. Only that one is stored, because the draw compares against it alone and takes the
        // larger count otherwise. A sum of 0 is left alone to avoid dividing by it.
        const int sum = unit.getSellMinCountProb() + unit.getSellMaxCountProb();
        if (sum != 1000 && sum != 0)
            unit.setSellMinCountProb(static_cast<std::int16_t>(
                static_cast<float>(unit.getSellMinCountProb()) * 1000.0f / static_cast<float>(sum)));
    }
    rescaleShopChances(m_units);
}

bool CShopSlotInfoMgr::load(const char* fileName, int type)
{
    auto* slots = entryAt(m_slots, type);
    if (!slots || !fileName || !*fileName)
        return false;
    // Only this type's slots are replaced; pointers to them from findShopSlot end here.
    slots->clear();
    const bool read = table::forEachRecord(fileName, "root", "Unit", [&](const Record& r) {
        std::int32_t id = -1;
        r.read("id", id);
        if (id < 0)
            return;
        // Several records may share an id and together form one slot. The first gives the
        // description, and each adds a unit.
        const auto [slot, isNew] = slots->try_emplace(id);
        if (isNew) {
            slot->second.setId(id);
            readInto(r, "desc", slot->second, &CShopSlot::setDesc);
        }
        slot->second.pushShopUnit(readUnit(r));
    });
    // Has to wait until all records are read, as the units of a slot need not stand together in
    // the file.
    for (auto& [id, slot] : *slots)
        slot.rescaleChances();
    return read;
}

const CShopSlot* CShopSlotInfoMgr::findShopSlot(int type, std::int32_t slotId) const
{
    const auto* slots = entryAt(m_slots, type);
    return slots ? entryOf(*slots, slotId) : nullptr;
}

int CShopSlotInfoMgr::GetShopSlotItems(int type, const std::int32_t* slotIds, int slotCount, ST_ShopItem* outItems,
    int maxItems, const ItemInfoMgr* items) const
{
    if (!entryAt(m_slots, type) || !items || !slotIds || slotCount <= 0 || !outItems || maxItems <= 0)
        return 0;
    int written = 0;
    for (int i = 0; i < slotCount && written < maxItems; ++i) {
        const CShopSlot* slot = findShopSlot(type, slotIds[i]);
        // One unknown slot voids the whole result, even if earlier entries of outItems have
        // already been filled, so callers must go by the returned count.
        if (!slot)
            return 0;
        // The output advances for every drawn unit, even one that sell leaves without an item. A
        // slot from which nothing is drawn takes no place.
        if (const CShopUnit* unit = table::pickShopEntry(slot->getShopUnits(), &CShopUnit::getProbability))
            sell(*unit, slotIds[i], *items, outItems[written++]);
    }
    return written;
}
