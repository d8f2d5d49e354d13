/*
 * Sorts the items by comparing tuples: place of the type, order of meeting, equip level, then id.
 * A soul stone met at 0 thus comes after junk met at 5.
 */
#include "game/system/adventure/DropList.h"

#include "data/ItemInfoMgr.h"

#include <algorithm>
#include <tuple>

// Types without a case get 3, just ahead of soul stones.
static int placeOfType(int itemType)
{
    switch (itemType) {
    case ITEM_JUNK:
        return 0;
    case ITEM_HERO_EXP:
        return 1;
    case ITEM_REINFORCEMENT:
        return 2;
    case ITEM_SOUL_STONE:
        return 4;
    default:
        return 3;
    }
}

std::vector<int> DropList::sorted(const ItemInfoMgr& items) const
{
    std::vector<std::tuple<int, int, int, int>> entries;
    for (const auto& [id, order] : orders_)
        if (const ST_ItemInfo* item = items.GetItemInfo(id))
            entries.emplace_back(placeOfType(item->ucType), order, int{item->slEquipMinLevel}, id);
    std::sort(entries.begin(), entries.end());
    std::vector<int> ids;
    for (const auto& entry : entries)
        ids.push_back(std::get<3>(entry));
    return ids;
}
