/*
 * Sells the goods of the player's shops and renews what they offer. Each shop type has one record
 * in shops.data, which is replaced either by a received record in Client_SetShopData or by goods
 * drawn here in MakeShopData. A purchase works on that record: the discount of a running event
 * lowers the price, and the good is marked as sold after payment. Refreshing costs more points
 * according to a price table read by the day's refresh count, and the secret shops can be opened
 * for crystals by players with the VIP privilege.
 */
#include "data/ItemInfoMgr.h"
#include "data/ShopInfoMgr.h"
#include "data/ShopRefreshInfoMgr.h"
#include "data/ShopSlotInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "player/CEventMgr.h"
#include "player/Player.h"

// Sales of the secret shops.
static constexpr struct {
    int shopType;
    int event;
} kDiscountEvents[] = {{SHOP_SECRETE_1, 36}, {SHOP_SECRETE_2, 37}};

const ST_ShopData* Player::GetShopData(int shopType) const
{
    return shopType >= 0 && shopType < SHOP_TYPE_COUNT ? &shops.data[shopType] : nullptr;
}

// Reuses the range check of the const overload. Removing const is allowed here because this object
// itself is not const.
ST_ShopData* Player::GetShopData(int shopType)
{
    return const_cast<ST_ShopData*>(std::as_const(*this).GetShopData(shopType));
}

// Gives 0, the full price, when there is no event manager, no running sale for this shop, or a
// sale limited to another slot.
static int discountPercent(const CEventMgr* events, int shopType, int slot)
{
    for (const auto& row : kDiscountEvents) {
        if (row.shopType != shopType || !events || !events->IsEventStatus(row.event))
            continue;
        const int onlySlot = events->GetEventSatusParam2(row.event); // 0 or below: all
        return onlySlot <= 0 || onlySlot == slot ? events->GetEventSatusParam(row.event) : 0;
    }
    return 0;
}

int Player::GetShopDiscount(int shopType, int slot) const
{
    return discountPercent(eventMgr_, shopType, slot);
}

// Fills price before the last checks, so a caller still learns the cost when the points are
// lacking, the good is sold or the shop has closed.
bool Player::CanPurcahseShopItem(int shopType, int slot, int item, ST_Point& price) const
{
    price.Init();
    const ST_ShopData* shop = GetShopData(shopType);
    // The count is a byte from the record and may exceed the array, so it is capped at kShopGoods
    // before slot is compared with it.
    if (!shop || slot < 0 || slot >= std::min<int>(shop->goodsCount, kShopGoods))
        return false;
    const ST_ShopItem& good = shop->goods[slot];
    const std::int64_t percent = 100 - GetShopDiscount(shopType, slot);
    // The discount applies to a single piece, rounded down but at least 1, and is then multiplied.
    // A unit price of 15 at 10 percent off becomes 13, so 3 pieces cost 39, not 40. The 64-bit
    // total is tested before it is narrowed to the 32-bit price.
    const std::int64_t unit = std::max<std::int64_t>(good.unitPrice * percent / 100, 1);
    const std::int64_t total = unit * good.count;
    if (good.priceType > POINT_TYPE_MAX || total <= 0 || total > std::numeric_limits<std::int32_t>::max())
        return false;
    price = {good.priceType, static_cast<std::int32_t>(total), 0};
    // The item must match what the slot holds now, so a choice made before the goods were replaced
    // can't buy something else.
    return HasPoint(price.type, total) && item > 0 && good.itemId == item && !good.isSold
        && getCurrentTimeT() < shop->closeTime;
}

bool Player::PurcahseShopItem(int shopType, int slot, int item, ST_Point& price, ST_Point& goods)
{
    if (!CanPurcahseShopItem(shopType, slot, item, price))
        return false;
    ST_ShopItem& good = GetShopData(shopType)->goods[slot];
    if (!ChangePoint(POINT_ITEM, good.count, item, goods, false))
        return false;
    // The cost is copied because price is also passed to ChangePoint as its result, so it can't
    // serve as the input too.
    const ST_Point cost = price;
    good.isSold = ChangePoint(cost.type, -cost.value, 0, price, true);
    return good.isSold;
}

bool Player::CanRefreshShopData(int shopType, ST_Point& price) const
{
    price.Init();
    const CShopRefreshInfo* prices =
        GetShopRefreshInfoMgr() ? GetShopRefreshInfoMgr()->getShopRefreshInfo(shopType) : nullptr;
    // The table is read for the next refresh: after 2 refreshes, row 3 gives the price. A missing
    // row or a price of 0 or less means that no refresh is possible. The daily reset puts the
    // count back to 0.
    const CUnitRefreshInfo* next = prices ? prices->getURefreshInfo(shops.refreshCounts[shopType] + 1) : nullptr;
    if (!next || next->getPoint() <= 0)
        return false;
    price = {next->getPointType(), next->getPoint(), 0};
    return HasPoint(price.type, price.value);
}

bool Player::Client_RefreshShopData(const ST_ShopData& record, ST_Point& price)
{
    // The size of the record is checked before the payment, so that a record which
    // Client_SetShopData would refuse costs nothing.
    if (!CanRefreshShopData(record.shopType, price) || record.goodsCount > kShopGoods)
        return false;
    ++shops.refreshCounts[record.shopType];
    const ST_Point cost = price;
    return ChangePoint(cost.type, -cost.value, 0, price, true) && Client_SetShopData(record);
}

bool Player::Client_SetShopData(const ST_ShopData& record)
{
    ST_ShopData* shop = GetShopData(record.shopType);
    if (!shop || record.goodsCount > kShopGoods)
        return false;
    *shop = record;
    return true;
}

bool Player::CanSecretShopOpen(int shopType, int& crystals) const
{
    crystals = 0;
    if (!GetVIPInfoMgr() || (shopType != SHOP_SECRETE_1 && shopType != SHOP_SECRETE_2))
        return false;
    crystals = GetShopRefreshInfoMgr()->GetShopVIPOpenPriceCrystalFee(shopType);
    const ST_VIPInfo* vip = GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(GetVIPLevel()));
    if (!vip || !HasPoint(POINT_CRYSTAL, crystals))
        return false;
    const bool isPrivileged =
        shopType == SHOP_SECRETE_1 ? vip->ucIsSecretShopAlwaysOpen : vip->ucTradeFlyingBoatAlwaysOpen;
    // A shop that is already open is refused, so the fee is not charged a second time. The index
    // counts from SHOP_SECRETE_1, which has entry 0.
    return isPrivileged && !shops.isSecretShopOpened[shopType - SHOP_SECRETE_1];
}

bool Player::SecretShopOpen(int shopType, int& crystals)
{
    if (!CanSecretShopOpen(shopType, crystals) || !pay(POINT_CRYSTAL, crystals))
        return false;
    shops.isSecretShopOpened[shopType - SHOP_SECRETE_1] = true;
    return true;
}

bool Player::GetShopCloseDateTimeT(
    int shopType, std::time_t oldClose, bool isVipOpen, bool isRefresh, std::time_t& close) const
{
    return GetShopRefreshInfoMgr()
        && GetShopRefreshInfoMgr()->GetShopCloseDateTimeT(
            shopType, oldClose, GetVIPLevel(), isVipOpen, isRefresh, getCurrentTimeT(), close);
}

// The medals that a shop takes; the other shops sell at the drawn price or the item's own.
static int medalOfShop(int shopType)
{
    switch (shopType) {
    case SHOP_PVP:
        return POINT_PVP_MEDAL;
    case SHOP_GUILD:
        return POINT_GUILD_MEDAL;
    case SHOP_TOWER:
        return POINT_TOWER_MEDAL;
    case SHOP_PVP3:
        return POINT_PVP3;
    default:
        return POINT_NONE;
    }
}

// A medal shop always replaces the drawn price with the item's price in its medal. Elsewhere a
// drawn price above 0 stays, and only a good without one gets the item's own price.
static void priceGood(const ItemInfoMgr& items, int shopType, ST_ShopItem& good)
{
    const int medal = medalOfShop(shopType);
    if (medal == POINT_NONE && good.unitPrice > 0)
        return;
    std::uint8_t type = 0;
    std::int32_t price = 0;
    if (medal == POINT_NONE) {
        items.GetPriceInfo(good.itemId, type, price);
    } else if (const ST_ItemInfo* item = items.GetItemInfo(good.itemId)) {
        type = static_cast<std::uint8_t>(medal);
        price = item->prices[medal];
    }
    good.priceType = type;
    good.unitPrice = price;
}

bool Player::MakeShopData(int shopType, bool isVipOpen, bool isRefresh, ST_Point& price, std::time_t& close)
{
    price.Init();
    close = 0;
    // The new closing time is worked out from the old one, so this must happen before the record
    // is cleared.
    ST_ShopData* shop = GetShopData(shopType);
    if (!shop || !GetShopCloseDateTimeT(shopType, shop->closeTime, isVipOpen, isRefresh, close))
        return false;
    // Payment also comes before the clearing: a refresh that can't be paid leaves the old goods on
    // sale. Without isRefresh nothing is charged and the refresh count stays as it is.
    if (isRefresh) {
        if (!CanRefreshShopData(shopType, price) || !pay(price.type, price.value))
            return false;
        ++shops.refreshCounts[shopType];
    }

    *shop = {};
    std::int32_t slots[kShopGoods] = {};
    // The player's level goes into the choice of slots, and the slots then supply the goods. Both
    // calls are given kShopGoods as the limit of their arrays.
    const int slotCount = GetShopInfoMgr()->GetShopGoodsSlotIDList(shopType, purse.level, slots, kShopGoods);
    const int count =
        GetShopSlotInfoMgr()->GetShopSlotItems(shopType, slots, slotCount, shop->goods, kShopGoods, GetItemInfoMgr());
    // Prices are settled now and stored with the goods, so a later purchase reads them from the
    // record and applies only the discount.
    for (int i = 0; i < count; ++i)
        priceGood(*GetItemInfoMgr(), shopType, shop->goods[i]);
    shop->shopType = static_cast<std::uint8_t>(shopType);
    shop->goodsCount = static_cast<std::uint8_t>(count);
    shop->closeTime = static_cast<std::int32_t>(close);
    return true;
}
