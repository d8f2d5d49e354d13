/*
 * Loads the item definitions, the reinforcement steps and the random boxes from three record files
 * and answers lookups on them. The item pass stores the records and, as it goes, builds the id
 * map, the part-to-composite lists and the shortcuts by item type, so the later getters need no
 * scan over the items. Part amounts are filled in a second pass once the whole item file is read,
 * because a part may stand after the item made from it. Random boxes need one more call after
 * load: UpdateItemRandomBoxProbability builds the running sums that a draw searches.
 */
#include "data/ItemInfoMgr.h"

#include "data/Lookup.h"
#include "lib/Edition.h"

#include <cstdio>

namespace {

// The point type is also the index into ST_ItemInfo::prices, so a new currency needs an attribute
// here and a slot within POINT_TYPE_MAX.
constexpr struct {
    const char* attribute;
    std::uint8_t pointType;
} kPrices[] = {
    {"price_cristal", POINT_CRYSTAL},
    {"price_gamemoney", POINT_GAME_MONEY},
    {"price_tower_point", POINT_TOWER_MEDAL},
    {"price_pvp_point", POINT_PVP_MEDAL},
    {"price_pvp3_point", POINT_PVP3},
    {"price_guild_point", POINT_GUILD_MEDAL},
};

// Item pieces: the only goods of the two highest ranks that game money buys.
bool isPiece(const ST_ItemInfo& item)
{
    return item.ucType == 0 || item.ucType == 3;
}

// Picks the currency that GetPriceInfo reports: rank decides first, then type, and for pieces of
// ranks 3 and 4 the edition and the minimum level.
bool soldForCrystals(const ST_ItemInfo& item)
{
    switch (item.ucRank) {
    case 0:
        return item.ucType == ITEM_JUNK;
    case 1:
        return item.ucType == ITEM_JUNK || item.ucType == ITEM_SOUL_STONE;
    case 2:
        // Types 6 and above cost crystals, so a ticket, type 5, is still sold for game money.
        return item.ucType > ITEM_TICKET;
    case 3:
        // In the global edition a rank 3 piece with minimum level 64 costs game money and one with
        // 65 costs crystals.
        return !isPiece(item) || (IS_GLOBAL_VERSION && item.slEquipMinLevel > 64);
    default:
        // For GetPriceInfo this is rank 4 alone, since it turns away higher ranks before asking.
        return !isPiece(item) || IS_GLOBAL_VERSION;
    }
}

template <class Map, class Key>
std::int32_t valueOr(const Map& map, Key key, std::int32_t fallback)
{
    const std::int32_t* value = entryOf(map, key);
    return value ? *value : fallback;
}

}

bool ItemInfoMgr::load(const char* itemFile, const char* reinforcementFile, const char* randomBoxFile)
{
    // Stops at the first file that fails. Nothing is emptied beforehand, so this expects a newly
    // built manager.
    return loadItems(itemFile) && loadReinforcement(reinforcementFile) && loadRandomBoxes(randomBoxFile);
}

bool ItemInfoMgr::loadItems(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& record) { addItem(record); }) && countParts();
}

void ItemInfoMgr::addItem(const table::Record& r)
{
    ST_ItemInfo& item = m_items.emplace_back();
    r.read(FIELD(item, slItemUniqueNumber));
    r.read(FIELD(item, cstrEngName));
    r.read(FIELD(item, cstrEngScriptName));
    r.read(FIELD(item, slItemImageUniqueNumber));
    r.read(FIELD(item, slEquipMinLevel));
    r.read(FIELD(item, slExp));
    r.read(FIELD(item, slSellMoney));
    r.read(FIELD(item, ucRank));
    r.read(FIELD(item, ucType));
    r.read(FIELD(item, ucMaxReinforcementRank));
    r.read(FIELD(item, ssReinforcementGage));
    for (const auto& price : kPrices)
        r.read(price.attribute, item.prices[price.pointType]);
    r.read(FIELD(item, rlItemBattlePower));
    r.read(FIELD(item, ucGachaPriority));
    for (int stat = 0; stat < kItemStats; ++stat) {
        r.read(kItemStatAttribute[stat], item.stats[stat]);
        r.read(table::Record::numbered(kItemStatAttribute[stat], 2).c_str(), item.starStats[stat]);
    }
    r.read(FIELD(item, ucNeedCount));
    r.read(FIELD(item, ucPartCount));
    // countParts uses this count to index arrays of four. A larger one is dropped to 0 rather than
    // cut to 4, so an item with 5 has no counted parts.
    if (item.ucPartCount > kItemParts)
        item.ucPartCount = 0;
    r.readFamily(FIELD(item, slItemUniqueNumberPart));
    r.read(FIELD(item, sl64CompositeUseGameMoney));

    // Negative ids become 0, the mark of an empty slot, and empty slots are not indexed.
    for (std::int32_t& part : item.slItemUniqueNumberPart) {
        part = std::max(part, 0);
        if (part == 0)
            continue;
        std::vector<std::int32_t>& composites = m_compositesByPart[part];
        // An item that names the same part in two slots is listed once, so GetItemTargetItemSize
        // counts composites and not uses.
        if (std::find(composites.begin(), composites.end(), item.slItemUniqueNumber) == composites.end())
            composites.push_back(item.slItemUniqueNumber);
    }
    indexByType(item);
    // If an id occurs twice, the later record answers lookups, while both stay in m_items and in
    // its count.
    m_itemById[item.slItemUniqueNumber] = &item;
}

void ItemInfoMgr::indexByType(const ST_ItemInfo& item)
{
    const std::int32_t id = item.slItemUniqueNumber;
    switch (item.ucType) {
    case ITEM_TICKET:
        // The last ticket becomes the default, but try_emplace keeps the first id of a type. With
        // tickets 10 and then 11, type 5 gives 10, and a type without a ticket falls back to 11.
        m_defaultTicket = id;
        [[fallthrough]];
    case ITEM_SPECIAL_TICKET:
    case ITEM_ADVANCED_TICKET:
        m_tickets.try_emplace(item.ucType, id);
        break;
    case ITEM_WEAPON_UPGRADE:
        m_weaponUpgradeItems.try_emplace(item.ucRank, id);
        break;
    case ITEM_HERO_EXP:
        // File order matters here: the position in this list is the index that
        // GetCharacterExpUpItemUniqueNumber takes.
        m_heroExpItems.push_back(id);
        break;
    case ITEM_CHANGEABLE_SOUL_STONE:
        m_changeableSoulStone = id;
        break;
    default:
        break;
    }
}

// Fails the load when a counted slot holds an unknown id. An empty slot fails too, since id 0 is
// never found, so parts must fill the slots from the front.
bool ItemInfoMgr::countParts()
{
    for (ST_ItemInfo& item : m_items) {
        for (int i = 0; i < item.ucPartCount; ++i) {
            const ST_ItemInfo* part = GetItemInfo(item.slItemUniqueNumberPart[i]);
            if (!part)
                return false;
            // The amount comes from the part's own record, so composites sharing a part all need
            // the same number of it.
            item.partCounts[i] = part->ucNeedCount;
        }
    }
    return true;
}

bool ItemInfoMgr::loadReinforcement(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::uint8_t rank = 0;
        // Skips a record without a usable rank; the rank indexes an array of kItemRanks entries.
        if (!r.read("ucRank", rank) || rank >= kItemRanks)
            return;
        Reinforcement& steps = m_reinforcement[rank];
        r.readFamily(FIELD(steps, ssNeedExp));
        r.read(FIELD(steps, ssPerGameMoney));
        r.read(FIELD(steps, ucPerCrystal));
    });
}

bool ItemInfoMgr::loadRandomBoxes(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        ST_ItemRandomBoxDataInfo entry;
        std::uint8_t pointType = 0;
        std::int32_t value = 0;
        std::int32_t param = 0;
        r.read(FIELD(entry, siItemUniqueNumber));
        r.read(FIELD(entry, ssProbability));
        r.read("ucPointType", pointType);
        r.read("siPointValue", value);
        r.read("siPointParam", param);
        // A negative chance would make the running sums fall, so it counts as 0.
        entry.ssProbability = std::max<std::int16_t>(entry.ssProbability, 0);
        entry.runningTotal = entry.ssProbability;
        entry.reward = {pointType, std::max(value, 0), param};
        m_randomBoxes[entry.siItemUniqueNumber].push_back(entry);
    });
}

const ST_ItemInfo* ItemInfoMgr::GetItemInfo(std::int32_t id) const
{
    // The map stores pointers, so entryOf yields a pointer to a pointer, which is why the result
    // is dereferenced once more.
    const auto* item = id >= 1 ? entryOf(m_itemById, id) : nullptr;
    return item ? *item : nullptr;
}

const std::int16_t* ItemInfoMgr::GetItemReinforcementList(std::uint8_t rank) const
{
    return rank < kItemRanks ? m_reinforcement[rank].ssNeedExp : nullptr;
}

std::int16_t ItemInfoMgr::GetReinforcementGameMoney(std::uint8_t rank) const
{
    return rank < kItemRanks ? m_reinforcement[rank].ssPerGameMoney : 0;
}

std::uint8_t ItemInfoMgr::GetReinforcementCrystal(std::uint8_t rank) const
{
    return rank < kItemRanks ? m_reinforcement[rank].ucPerCrystal : 0;
}

// Takes the total experience and adds up the steps until one is not reached. With steps of 100 and
// 200, 250 passes the first sum of 100 but not the second of 300, which gives star 1. Unknown
// items, rank 0 and experience of 0 or less give 0.
std::uint8_t ItemInfoMgr::GetEquipItemStarRank(std::int32_t id, std::int32_t exp) const
{
    const ST_ItemInfo* item = exp > 0 ? GetItemInfo(id) : nullptr;
    if (!item || item->ucRank == 0 || item->ucRank >= kItemRanks)
        return 0;
    // The step list has only kItemStars entries, so a higher maximum in the table must not drive
    // the loop.
    const std::uint8_t most = std::min<std::uint8_t>(item->ucMaxReinforcementRank, kItemStars);
    std::int32_t needed = 0;
    for (std::uint8_t star = 0; star < most; ++star) {
        needed += m_reinforcement[item->ucRank].ssNeedExp[star];
        if (exp < needed)
            return star;
    }
    return most;
}

std::int32_t ItemInfoMgr::GetItemStat_ByType(std::uint8_t statType, std::int32_t id) const
{
    const ST_ItemInfo* item = statType < STAT_COUNT ? GetItemInfo(id) : nullptr;
    return item ? item->stats[statType] : 0;
}

std::int32_t ItemInfoMgr::GetItemPlusStat_ByType(std::uint8_t statType, std::int32_t id, std::uint8_t star) const
{
    const ST_ItemInfo* item = statType < STAT_COUNT ? GetItemInfo(id) : nullptr;
    // The gain is linear: 7 for each star at star 3 gives 21. The star is not capped here, so the
    // caller passes a valid one.
    return item ? item->starStats[statType] * star : 0;
}

// When it returns false, both output arguments keep their old values.
bool ItemInfoMgr::GetPriceInfo(std::int32_t id, std::uint8_t& pointType, std::int32_t& price) const
{
    const ST_ItemInfo* item = GetItemInfo(id);
    if (!item || item->ucRank >= kItemRanks)
        return false;
    pointType = soldForCrystals(*item) ? POINT_CRYSTAL : POINT_GAME_MONEY;
    price = item->prices[pointType];
    return true;
}

std::int32_t ItemInfoMgr::GetItemTargetItem(std::int32_t partId, int index) const
{
    const auto* composites = entryOf(m_compositesByPart, partId);
    const std::int32_t* composite = composites ? entryAt(*composites, index) : nullptr;
    return composite ? *composite : 0;
}

int ItemInfoMgr::GetItemTargetItemSize(std::int32_t partId) const
{
    const auto* composites = entryOf(m_compositesByPart, partId);
    return composites ? static_cast<int>(composites->size()) : 0;
}

bool ItemInfoMgr::IsSameTypeItem(std::uint8_t type, std::int32_t id) const
{
    const ST_ItemInfo* item = type < kItemTypes ? GetItemInfo(id) : nullptr;
    return item && item->ucType == type;
}

bool ItemInfoMgr::IsSameRankItem(std::uint8_t rank, std::int32_t id) const
{
    const ST_ItemInfo* item = rank < kItemRanks ? GetItemInfo(id) : nullptr;
    return item && item->ucRank == rank;
}

std::int32_t ItemInfoMgr::GetTicketItemUniqueNumber(std::uint8_t type) const
{
    // Gives 0 when neither the type nor the default has a ticket.
    return valueOr(m_tickets, type, m_defaultTicket);
}

std::int32_t ItemInfoMgr::GetCharacterExpUpItemUniqueNumber(std::uint8_t index) const
{
    return index < m_heroExpItems.size() ? m_heroExpItems[index] : 0;
}

std::int32_t ItemInfoMgr::GetWeaponUpgradeItemUniqueNumber(std::uint8_t rank) const
{
    return valueOr(m_weaponUpgradeItems, rank, 0);
}

const std::vector<ST_ItemRandomBoxDataInfo>* ItemInfoMgr::GetRandomBox(std::int32_t boxId) const
{
    return boxId >= 1 ? entryOf(m_randomBoxes, boxId) : nullptr;
}

// The result points into the box entry itself, so it must not outlive this manager. It is null for
// an unknown box or when no entry is drawn.
const ST_Point* ItemInfoMgr::GetRandomBoxItemInfo(std::int32_t boxId, long random) const
{
    const auto* box = GetRandomBox(boxId);
    const auto* drawn = box ? table::pickByRunningSum(*box, &ST_ItemRandomBoxDataInfo::runningTotal, random) : nullptr;
    return drawn ? &drawn->reward : nullptr;
}

bool ItemInfoMgr::UpdateItemRandomBoxProbability()
{
    for (auto& [id, box] : m_randomBoxes) {
        const int total =
            table::runningSums(box, &ST_ItemRandomBoxDataInfo::ssProbability, &ST_ItemRandomBoxDataInfo::runningTotal);
        // The chances of a box must add up to exactly 10000, as 2500 and 7500 do. The first box
        // that misses it ends the loop, and the boxes with higher ids are then not summed.
        if (total != 10000) {
            std::printf("ItemInfoMgr::UpdateItemRandomBoxProbability  preProbability(%d) != 10000\n", total);
            return false;
        }
    }
    return true;
}
