/*
 * Implements the record methods that need more than a plain getter. Positions go through entryAt,
 * so one outside the list changes nothing and reads as -1 for an effect. Drop rolls are handed to
 * rollDrops, with a callback that looks each item up.
 */
#include "data/MapInfo.h"

#include "data/DropRoll.h"
#include "data/ItemInfoMgr.h"
#include "data/RecordText.h"

bool CDropItem::updateItemCandidate(int index, const CItemCandidate& candidate)
{
    CItemCandidate* known = entryAt(m_candidates, index);
    if (!known)
        return false;
    *known = candidate;
    return true;
}

std::int8_t CAdditionalEffect::getType(int position) const
{
    const std::int8_t* type = entryAt(m_types, position);
    return type ? *type : -1;
}

std::int8_t CAdditionalEffect::getEffect(int position) const
{
    const std::int8_t* effect = entryAt(m_effects, position);
    return effect ? *effect : -1;
}

void CAdditionalEffect::setType(std::int8_t value, int position)
{
    if (std::int8_t* type = entryAt(m_types, position))
        *type = value;
}

void CAdditionalEffect::setEffect(std::int8_t value, int position)
{
    if (std::int8_t* effect = entryAt(m_effects, position))
        *effect = value;
}

void CEnemyInfo::setName(const char* name)
{
    setRecordText(m_name, name);
}

std::uint8_t CEnemyInfo::getEnemyDropItemList(
    ST_EnemyDropItem& out, std::int16_t countFactor, std::int16_t typeNineFactor, const ItemInfoMgr* items) const
{
    if (!items)
        return 0;
    // The callback chooses the multiplier by item: typeNineFactor for a soul stone, countFactor
    // otherwise, and no value for an id that the item table lacks.
    return rollDrops(m_dropItems, getId(), out, [&](std::int32_t itemId) -> std::optional<std::int16_t> {
        const ST_ItemInfo* item = items->GetItemInfo(itemId);
        if (!item)
            return std::nullopt;
        return item->ucType == ITEM_SOUL_STONE ? typeNineFactor : countFactor;
    });
}

void CStageInfo::setName(const char* name)
{
    setRecordText(m_name, name);
}

void MapBase::setName(const char* text)
{
    setRecordText(m_name, text);
}

void MapBase::setEngName(const char* text)
{
    setRecordText(m_engName, text);
}

void MapBase::setEngScriptName(const char* text)
{
    setRecordText(m_engScriptName, text);
}

void MapBase::setBGName(const char* text)
{
    setRecordText(m_bgName, text);
}

void CMapInfo::setType(int type)
{
    // Keeps -1 to 12, so 12 is stored although eTYPE has no name for it, while 13 becomes
    // TYPE_NONE.
    m_type = type >= -1 && type <= 12 ? static_cast<eTYPE>(type) : TYPE_NONE;
}

int CMapInfo::getSpecialMapCategory() const
{
    // Type 4 gives category 2; type 7 lies past the range and gives -1.
    return m_type >= TYPE_SPECIAL_FIRST && m_type <= TYPE_SPECIAL_LAST ? m_type - TYPE_SPECIAL_FIRST : -1;
}

void CMapInfo::pushTicketItemInfo(const CItemCandidate& item)
{
    // Once five are stored, further ticket items are dropped without a sign to the caller.
    if (m_ticketItems.size() < kMaxTicketItems)
        m_ticketItems.push_back(item);
}
