/*
 * Turns the records of packages and single products into the price, points, limit, stock and end
 * time that a shop screen shows. Records come from the game context and past purchases from its
 * player, and nothing is cached, so an offer must be built again after a purchase. The remaining
 * count feeds both the limit text and the test of whether a package is on sale.
 */
#include "ui/PurchaseOffer.h"

#include "GameContext.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kLongestCountdown = 3599999; // 999:59:59

GameContext& hub()
{
    return *GameContext::getCtx();
}

std::string limitText(const ST_CashItemPackageInfo& package)
{
    enum { PerDay = 1, PerWeek = 2, PerMonth = 3 };
    constexpr int byPeriod = 1;
    constexpr const char* everyDays = "ui.BillingText.Package.DurationType.Count";
    if (package.purchaseLimit < 1)
        return {};
    // A weekly package with a limit of 3 and one purchase passes 7 and 2 to the text.
    const int left = purchasesLeft(package);
    if (package.limitKind != byPeriod)
        return ui::words("ui.BillingText.Package.Purchase.Count", left);
    switch (package.limitPeriodKind) {
    case PerDay:
        return ui::words(everyDays, 1, left);
    case PerWeek:
        return ui::words(everyDays, 7, left);
    case PerMonth:
        return ui::words("ui.BillingText.Package.DurationType.Count2", left);
    default:
        return {};
    }
}

// Gives the end time itself, not the seconds left. 0 means no countdown: the end has passed or is
// too far off for the display, as with 3600000 seconds left.
int countdownTo(std::int64_t endTime)
{
    const std::int64_t left = endTime - Player::getCurrentTimeT();
    return left > 0 && left <= kLongestCountdown ? static_cast<int>(endTime) : 0;
}

// The value pack is sold once, and only for a while.
PurchaseOffer offerOf(const ST_CashItemInfo& product)
{
    constexpr int valuePack = 3;
    PurchaseOffer offer{product.priceText, product.vipPoints, {}, {}, 0};
    const Player* player = hub().GetPlayer();
    if (product.kind != valuePack || !player)
        return offer;
    const PlayerPurchases& bought = player->purchases;
    // Buying either set ends the offer for both. Afterwards the price and points stay, without
    // limit or countdown.
    if (!bought.isSetBought && !bought.isNewSetBought && bought.setOfferEnd > Player::getCurrentTimeT()) {
        offer.limit = ui::words("ui.BillingText.Package.Purchase.Count", 1);
        offer.endTime = countdownTo(bought.setOfferEnd);
    }
    return offer;
}

}

// Without a player nothing counts as bought. The answer means something only if the package has a
// limit: with a limit of 0 it is 0 or below.
int purchasesLeft(const ST_CashItemPackageInfo& package)
{
    const Player* player = hub().GetPlayer();
    return package.purchaseLimit - (player ? player->GetPurchasedCashItemPackageCount(package.packageByte) : 0);
}

bool isOnSale(const ST_CashItemPackageInfo& package)
{
    enum { ByPeriod = 1, ByStock = 2 };
    const int left = purchasesLeft(package);
    // A limit by period decides alone: neither the end of sale nor the stock is looked at.
    if (package.limitKind == ByPeriod)
        return left > 0;
    // A limit of 0 is no limit here, so such a package never counts as sold out.
    const bool isSoldOut = package.purchaseLimit > 0 && left <= 0;
    const bool isRunning = package.saleEnd > Player::getCurrentTimeT();
    return !isSoldOut && isRunning && (package.limitKind != ByStock || package.productCount > 0);
}

PurchaseOffer offerOf(const ST_CashItemPackageInfo& package)
{
    constexpr int byPeriod = 1;
    constexpr int byStock = 2;
    PurchaseOffer offer{package.priceText, package.vipPoints, limitText(package), {}, 0};
    if (package.productCount > 0 && package.limitKind == byStock)
        offer.stock = ui::words("ui.BillingText.Package.Product.Count", int{package.productCount});
    if (package.limitKind != byPeriod)
        offer.endTime = countdownTo(package.saleEnd);
    return offer;
}

// The number can name a package or a group of duration products, and the package goes first. The
// first match with a purchase limit settles the search: if it has no price text, the duration
// product takes its place. With neither, the offer is empty.
PurchaseOffer offerOfBanner(int packageByte)
{
    for (const ST_CashItemPackageInfo& package : hub().GetCashItemPackageInfoList())
        if (package.packageByte == packageByte && package.purchaseLimit > 0) {
            if (PurchaseOffer offer = offerOf(package); !offer.price.empty())
                return offer;
            break;
        }
    const ST_CashItemInfo* duration = findDuration(packageByte);
    return duration ? offerOf(*duration) : PurchaseOffer{};
}

const ST_CashItemPackageInfo* findPackage(int packageByte)
{
    return hub().FindCashItemPackageInfo(packageByte);
}

const ST_CashItemInfo* findDuration(int group)
{
    const auto list = hub().GetDurationCashItemInfoList();
    const auto found =
        std::find_if(list.begin(), list.end(), [=](const auto& product) { return product.group == group; });
    return found == list.end() ? nullptr : &*found;
}

std::string vipPointsText(int points)
{
    const Player* player = hub().GetPlayer();
    // Names the level that the player would reach with this purchase, as the points are added to
    // the crystals charged so far.
    return player ? ui::words(
               "ui.BillingText.VIP", points, ui::vipName(player->GetVIPLevel(player->purse.chargedCrystals + points)))
                  : "";
}
