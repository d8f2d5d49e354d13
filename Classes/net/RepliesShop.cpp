/*
 * Applies the replies of the shops, of purchases and of summons. Most charging handlers let Player
 * work out the cost and the gain, and report them to analytics once Player has accepted the
 * change. Purchase histories are rebuilt from scratch by each reply, while the summon categories
 * come as a clearing reply and adding ones. The result of a summon goes to the screen services and
 * isn't applied to Player here.
 */
#include "GameContext.h"
#include "data/GachaInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"

namespace {

GameAnalyticsBridge& analytics()
{
    return GameAnalyticsBridge::shareds_psharedGameAnalytics();
}

// Only the goods that there are need to be in the packet.
ST_ShopData shopAt(const PacketReader& record)
{
    // Offsets are relative to the record, which starts at byte 1 of one reply and byte 5 of the
    // other; the closing time is thus at byte 2 or byte 6 of the packet.
    ST_ShopData shop;
    shop.shopType = record.u8(0);
    shop.closeTime = record.i32(1);
    shop.goodsCount = record.u8(5);
    // The number of goods comes from byte 5 again, and kShopGoods limits it to what the array
    // holds.
    const auto goods = record.records<ST_ShopItem>(5, 6, kShopGoods);
    std::copy(goods.begin(), goods.end(), shop.goods);
    return shop;
}

void shopListed(const Reply& reply, Player& player)
{
    player.Client_SetShopData(shopAt(reply.from(1)));
}

bool shopRefreshed(const Reply& reply, Player& player)
{
    ST_Point price;
    return player.Client_RefreshShopData(shopAt(reply.from(5)), price);
}

bool secretShopOpened(const Reply& reply, Player& player)
{
    int crystals = 0;
    // A refusal by Player leaves before the report, so analytics sees completed openings only.
    if (!player.SecretShopOpen(reply.u8(4), crystals))
        return false;
    analytics().traceMoneyAcquisition_E_POINT_TYPE_SERECTSHOP_OPEN(crystals, 1);
    return true;
}

bool gameMoneyCharged(const Reply& reply, Player& player)
{
    int crystals = 0;
    int gameMoney = 0;
    // The reply holds a list of amounts, counted by the byte at 4, so one reply can cover several
    // charges.
    if (!player.GameMoney_Charge_Client(reply.records<std::int32_t>(4, 5, 255), crystals, gameMoney))
        return false;
    // The sign is turned around for the report: a crystal change of -30 is sent as 30.
    analytics().traceMoneyAcquisition_E_POINT_TYPE_GAMEMONEY(-crystals, gameMoney);
    return true;
}

bool staminaCharged(const Reply&, Player& player)
{
    int crystals = 0;
    int stamina = 0;
    if (!player.Stamina_Charge(crystals, stamina))
        return false;
    analytics().traceMoneyAcquisition_E_POINT_TYPE_STAMINA(-crystals, stamina);
    return true;
}

void setCrystalsReceived(const Reply& reply, Player& player)
{
    // The day count goes up by one for each accepted reply and the time is taken from the current
    // clock; neither is in the packet, so handling a reply twice would count two days.
    ++player.purchases.setReceivedDays;
    player.purchases.setReceiveTime = Player::getCurrentTimeT();
    // Uses grant and not grantUpToCap, unlike the items and prizes won in battles.
    for (const ST_Point& point : reply.records<ST_Point>(4, 5, 255))
        player.grant(point.type, point.value, point.param);
}

void setOfferEnds(const Reply& reply, Player& player)
{
    player.purchases.setOfferEnd = reply.i32(4);
}

void firstPurchases(const Reply& reply, Player& player)
{
    constexpr std::size_t limit = PlayerPurchases::kMaxFirstPurchases;
    auto& bought = player.purchases.firstPurchases;
    bought.clear();
    // The packet has two columns of fixed length, whatever the count: all first values, then all
    // groups. If the limit were 10, entry 2 would be bytes 3 and 13. Capping the count keeps the
    // first column from running into the second, and group 0 marks an empty entry.
    for (std::size_t i = 0; i < std::min<std::size_t>(reply.u8(0), limit); ++i)
        if (const int group = reply.u8(1 + limit + i); group != 0)
            bought.push_back({reply.u8(1 + i), group});
}

void packageCounters(const Reply& reply, Player& player)
{
    // Three columns of this length follow the count byte: period kinds, packages, then 16-bit
    // counts. If it were 10, entry 3 would be at bytes 4, 14 and 27. Changing the constant moves
    // the later columns, so it has to match the server's layout.
    constexpr std::size_t limit = PlayerPurchases::kMaxPackageCounters;
    constexpr int periodKinds = 4;
    auto& counters = player.purchases.packageCounters;
    counters.clear();
    for (std::size_t i = 0; i < std::min<std::size_t>(reply.u8(0), limit); ++i) {
        const int periodKind = reply.u8(1 + i);
        const int package = reply.u8(1 + limit + i);
        const int count = reply.i16(1 + 2 * limit + 2 * i);
        // Drops entries with a period kind above 3, no package or a negative count, so readers of
        // the list needn't check for them.
        if (periodKind < periodKinds && package != 0 && count >= 0)
            counters.push_back({package, periodKind, count});
    }
}

void summoned(const Reply& reply, Player&)
{
    screenServices().processRunGacha(reply);
}

void clearSummons(const Reply& reply, Player&)
{
    reply.hub.GetGachaInfoMgr()->ClearGachaCategory();
}
void addSummons(const Reply& reply, Player&)
{
    for (const ST_GachaInfo& summon : reply.list<ST_GachaInfo>())
        reply.hub.GetGachaInfoMgr()->RegisterGachaCategory(summon);
}

// 605 and 606 use the same handlers as 602 and 603, so both lists go through the same calls into
// one manager.
constexpr ReplyRow kReplies[] = {
    {reply::ShopListed, shopListed, Forward::Always},
    {reply::ShopRefreshed, whenAccepted<shopRefreshed>, Forward::OnSuccess},
    {reply::GoodsBought, nullptr, Forward::Always},
    {reply::SecretShopOpened, whenAccepted<secretShopOpened>, Forward::OnSuccess},
    {reply::GoldBought, whenAccepted<gameMoneyCharged>, Forward::Always},
    {reply::StaminaBought, whenAccepted<staminaCharged>, Forward::Always},
    {reply::PurchaseReported, nullptr, Forward::Always},
    {reply::CrystalGift, whenAccepted<setCrystalsReceived>, Forward::Always},
    {reply::SetOfferEnd, whenAccepted<setOfferEnds>, Forward::Always},
    {489, firstPurchases, Forward::Never},
    {reply::ProductList, nullptr, Forward::Always},
    {595, packageCounters, Forward::Never},

    {reply::Summoned, whenAccepted<summoned>, Forward::Always},
    {reply::VipSummonPreview, nullptr, Forward::Always},
    {reply::TutorialSummon, nullptr, Forward::Always},
    {602, clearSummons, Forward::Never},
    {603, addSummons, Forward::Never},
    {605, clearSummons, Forward::Never},
    {606, addSummons, Forward::Never},
};

}

std::span<const ReplyRow> shopReplies()
{
    return kReplies;
}
