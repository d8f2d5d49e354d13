/*
 * Keeps exchange offers, their step costs and their random rewards in three maps keyed by offer
 * id, each with its own lock. The Set methods fill them one entry at a time and the Init methods
 * empty them. Draws use running sums that grow as random rewards are added, so the order of those
 * calls matters. Costs and random rewards sit in shared lists, which a caller who fetched them can
 * go on holding after the maps are cleared.
 */
#include "data/ExchangeInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

#include <cstring>

using LQuindle::LLocker;

// The records are packed: chances are copied, not referred to.
static constexpr auto chanceOf = [](const ST_ExchangeRandomItem& item) -> int { return item.probability; };

void CExchangeInfoMgr::InitExchangeInfo()
{
    LLocker lock(m_offerLock);
    m_offers.clear();
}

void CExchangeInfoMgr::InitExchangeCostInfo()
{
    LLocker lock(m_costLock);
    m_costs.clear();
}

void CExchangeInfoMgr::InitExchangeRandomItemInfo()
{
    LLocker lock(m_randomItemLock);
    m_randomItems.clear();
}

bool CExchangeInfoMgr::SetExchangeInfo(std::int64_t id, const ST_ExchangeInfo_Client& offer)
{
    ST_ExchangeInfo_Client checked = offer;
    // Counts are cut to the array sizes before storing, so a loop over a stored offer stays inside
    // materials and rewards.
    checked.materialCount = std::min<std::uint8_t>(offer.materialCount, std::size(offer.materials));
    checked.rewardCount = std::min<std::uint8_t>(offer.rewardCount, std::size(offer.rewards));

    LLocker lock(m_offerLock);
    const auto [known, isNew] = m_offers.try_emplace(id, checked);
    if (isNew)
        return true;
    // The struct is packed without padding, so comparing bytes compares fields. Bytes of the title
    // behind its terminator count as well.
    if (std::memcmp(&known->second, &checked, sizeof(checked)) == 0)
        return false;
    known->second = checked;
    return true;
}

const ST_ExchangeInfo_Client* CExchangeInfoMgr::GetExchangeInfo(std::int64_t id) const
{
    LLocker lock(m_offerLock);
    return id >= 0 ? entryOf(m_offers, id) : nullptr;
}

void CExchangeInfoMgr::GetExchangeInfoList(std::map<std::int64_t, ST_ExchangeInfo_Client>& out) const
{
    LLocker lock(m_offerLock);
    out = m_offers;
}

bool CExchangeInfoMgr::SetExchangeCostInfo(std::int64_t id, const ST_ExchangeCostInfo& cost)
{
    LLocker lock(m_costLock);
    std::shared_ptr<CostList>& list = m_costs[id];
    if (!list)
        list = std::make_shared<CostList>();
    // The first cost given for a step stays; a later one for the same step is dropped, even at
    // another price.
    const bool known = std::any_of(
        list->begin(), list->end(), [&](const auto& info) { return info.id == cost.id && info.step == cost.step; });
    if (!known)
        list->push_back(cost);
    return !known;
}

// Takes no lock itself: the caller must hold m_costLock. Negative ids have no list.
const CExchangeInfoMgr::CostList* CExchangeInfoMgr::costList(std::int64_t id) const
{
    const auto* list = id >= 0 ? entryOf(m_costs, id) : nullptr;
    return list ? list->get() : nullptr;
}

const ST_Point* CExchangeInfoMgr::GetExchangeCostPoint(std::int64_t id, int n) const
{
    LLocker lock(m_costLock);
    const CostList* list = costList(id);
    // n is a position in the list, not a step number: with three costs, n = 1 gives the second and
    // n = 7 the third.
    if (!list || list->empty() || n < 0)
        return nullptr;
    const ST_ExchangeCostInfo* info = entryAt(*list, n);
    return info ? &info->cost : &list->back().cost;
}

const ST_ExchangeCostInfo* CExchangeInfoMgr::GetExchangeCostInfo(std::int64_t id, int n) const
{
    LLocker lock(m_costLock);
    const CostList* list = costList(id);
    return list ? entryAt(*list, n) : nullptr;
}

void CExchangeInfoMgr::GetExchangeCostInfoList(CostLists& out) const
{
    LLocker lock(m_costLock);
    out = m_costs;
}

void CExchangeInfoMgr::SetExchangeRandomItemInfo(std::int64_t id, const ST_ExchangeRandomItem& item, bool absolute)
{
    LLocker lock(m_randomItemLock);
    std::shared_ptr<RandomItemList>& list = m_randomItems[id];
    if (!list)
        list = std::make_shared<RandomItemList>();
    ST_ExchangeRandomItem added = item;
    added.rewardCount = std::min<std::uint8_t>(item.rewardCount, std::size(item.rewards));
    // Relative chances of 3000, 2000 and 5000 are stored as 3000, 5000 and 10000.
    if (!absolute && !list->empty())
        added.probability = static_cast<std::uint16_t>(added.probability + list->back().probability);
    list->push_back(added);
}

const CExchangeInfoMgr::RandomItemList* CExchangeInfoMgr::GetExchangeRandomItemInfo(std::int64_t id) const
{
    LLocker lock(m_randomItemLock);
    const auto* list = entryOf(m_randomItems, id);
    return list ? list->get() : nullptr;
}

void CExchangeInfoMgr::GetExchangeRandomItemInfoList(RandomItemLists& out) const
{
    LLocker lock(m_randomItemLock);
    out = m_randomItems;
}

bool CExchangeInfoMgr::GetExchangeRandomItemList(std::int64_t id, ST_Point* outPoints) const
{
    if (!outPoints)
        return false;
    ST_Point points[5];
    // Blank points go out first, so a failed draw leaves none of the caller's old values behind.
    std::copy(std::begin(points), std::end(points), outPoints);

    LLocker lock(m_randomItemLock);
    const auto* list = entryOf(m_randomItems, id);
    const auto* drawn = list ? table::pickByRunningSum(**list, chanceOf) : nullptr;
    if (!drawn || drawn->rewardCount == 0)
        return false;
    for (std::uint8_t i = 0; i < drawn->rewardCount; ++i) {
        const ST_ExchangeRandomItem::Reward reward = drawn->rewards[i];
        // One unusable reward fails the whole draw. The points made so far are only in the local
        // array, so the caller sees all rewards or none.
        if (reward.type == POINT_NONE || reward.lowest < 1 || reward.highest < 1)
            return false;
        // For 10 to 20 the spread is 10, the remainder 0 to 9 and the amount 10 to 19. Equal
        // bounds give a spread of 0, which must not reach the modulo.
        const int spread = reward.highest - reward.lowest;
        const auto amount = static_cast<std::int32_t>(reward.lowest + (spread > 0 ? lrand48() % spread : 0));
        points[i] = table::makePoint(reward.type, amount, reward.param);
    }
    std::copy(std::begin(points), std::end(points), outPoints);
    return true;
}
