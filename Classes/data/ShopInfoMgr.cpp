/*
 * Reads the shops of each type and draws what they offer. A type leads to a group, a group to the
 * shop whose level range holds the player, and a shop to its positions, each with weighted
 * candidates. Loading brings the candidates' chances to a common scale before a position is
 * stored, and the draw later relies on those chances. The result is a list of slot ids, not of
 * items.
 */
#include "data/ShopInfoMgr.h"

#include "data/PropertyReader.h"
#include "data/RecordText.h"
#include "data/ShopChances.h"

using table::readInto;
using table::Record;

namespace {

// Every position of a shop needs something to draw.
bool readGoods(const Record& r, CShopInfo& shop)
{
    CShopGoods goods;
    table::forEachChild(r, "Candidate", [&](const Record& c) {
        CShopGoodsCandidate candidate;
        readInto(c, "slotId", candidate, &CShopGoodsCandidate::setSlotId);
        readInto(c, "Probablility", candidate, &CShopGoodsCandidate::setProbability); // the files spell it so
        goods.pushCandidate(candidate);
    });
    if (goods.getCandidates().empty())
        return false;
    // Must come after the last candidate is in, since every chance depends on the sum of all.
    goods.rescaleChances();
    shop.pushGoods(std::move(goods));
    return true;
}

bool readShop(const Record& r, CShopInfo& shop)
{
    readInto(r, "id", shop, &CShopInfo::setId);
    readInto(r, "minUserLevel", shop, &CShopInfo::setMinUserLevel);
    readInto(r, "maxUserLevel", shop, &CShopInfo::setMaxUserLevel);
    readInto(r, "desc", shop, &CShopInfo::setDesc);
    return table::forEachChild(r, "Goods", [&](const Record& goods) { return readGoods(goods, shop); });
}

}

// An index outside the list changes nothing. The chances are not rescaled here, so a caller that
// changes one has to call rescaleChances.
void CShopGoods::updateCandidate(int index, const CShopGoodsCandidate& candidate)
{
    if (CShopGoodsCandidate* known = entryAt(m_candidates, index))
        *known = candidate;
}

void CShopGoods::rescaleChances()
{
    rescaleShopChances(m_candidates);
}

void CShopInfo::setDesc(const char* text)
{
    setRecordText(m_desc, text);
}

// The position of a name is its E_SHOP_TYPE value, so both lists must keep the same order: PVP
// gives 3. The assertion checks only their length.
int CShopInfoGroup::string2Type(const char* name)
{
    constexpr std::string_view kNames[] = {"NORMAL", "SECRETE_1", "SECRETE_2", "PVP", "GUILD", "TOWER", "PVP3"};
    static_assert(std::size(kNames) == SHOP_TYPE_COUNT);
    const auto found = std::find(std::begin(kNames), std::end(kNames), std::string_view(name ? name : ""));
    return found != std::end(kNames) ? static_cast<int>(found - std::begin(kNames)) : -1;
}

const CShopInfo* CShopInfoGroup::findShopInfoByLevel(int level) const
{
    // Both ends of the range count. Where ranges overlap, the shop with the lowest id wins,
    // because the map is walked in id order.
    for (const auto& [id, info] : m_infos)
        if (info.getMinUserLevel() <= level && level <= info.getMaxUserLevel())
            return &info;
    return nullptr;
}

// A shop with a known id replaces the earlier one.
void CShopInfoGroup::setShopInfo(CShopInfo info)
{
    const std::int32_t id = info.getId();
    m_infos.insert_or_assign(id, std::move(info));
}

bool CShopInfoMgr::load(const char* fileName)
{
    return table::forEachRecord(fileName, "root", "ShopInfoGroup", [&](const Record& r) {
        std::string name;
        r.read("type", name);
        const int type = CShopInfoGroup::string2Type(name.c_str());
        if (type < 0)
            return false;
        auto& group = m_groups[static_cast<std::size_t>(type)];
        // A fresh group replaces the one from an earlier load, so pointers taken from the old
        // group are no longer valid.
        group = std::make_unique<CShopInfoGroup>();
        group->setType(static_cast<std::uint8_t>(type));
        return table::forEachChild(r, "ShopInfo", [&](const Record& s) {
            CShopInfo shop;
            if (!readShop(s, shop))
                return false;
            group->setShopInfo(std::move(shop));
            return true;
        });
    });
}

const CShopInfoGroup* CShopInfoMgr::getShopInfoGroup(int type) const
{
    const auto* group = entryAt(m_groups, type);
    return group ? group->get() : nullptr;
}

int CShopInfoMgr::GetShopGoodsSlotIDList(int type, int level, std::int32_t* outIds, int maxIds) const
{
    const CShopInfoGroup* group = getShopInfoGroup(type);
    if (!group || !outIds || maxIds <= 0 || level < 1)
        return 0;
    const CShopInfo* shop = group->findShopInfoByLevel(level);
    if (!shop)
        return 0;
    int written = 0;
    for (const CShopGoods& goods : shop->getGoods()) {
        // A position without a pick is left out and leaves no gap, so an index in outIds need not
        // match the position in the shop.
        const auto* picked = table::pickShopEntry(goods.getCandidates(), &CShopGoodsCandidate::getProbability);
        if (picked)
            outIds[written++] = picked->getSlotId();
        if (written == maxIds)
            break;
    }
    return written;
}
