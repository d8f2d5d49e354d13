// Shops, charges for crystals, the store and the summons.
#include "Families.h"

#include "Mail.h"
#include "Offers.h"
#include "data/CharacterInfoMgr.h"
#include "data/ChargeInfoMgr.h"
#include "data/ShopRecords.h"
#include "lib/Edition.h"
#include "player/FirstTeam.h"

#include <cmath>

namespace server {
namespace {

// A shop without goods counts as closed whatever its time says, and at closeTime itself it is
// already closed.
bool isOpen(const ST_ShopData& shop)
{
    return shop.goodsCount > 0 && Player::getCurrentTimeT() < shop.closeTime;
}

// Until when a travelling shop stays that the player met after a battle; 0: none did.
std::int32_t endOfVisit(const Save& save, int type)
{
    if (type != SHOP_SECRETE_1 && type != SHOP_SECRETE_2)
        return 0;
    // Works as an index only while the two secret types are numbered one after the other: the
    // first gives 0, the second 1.
    const auto which = static_cast<std::size_t>(type - SHOP_SECRETE_1);
    const std::int32_t end = save.foundShopEnds[which];
    // A shop that the player has opened for good gives 0 as well, so its closing time is not
    // replaced by that of a visit.
    return !save.player.shops.isSecretShopOpened[which] && Player::getCurrentTimeT() < end ? end : 0;
}

// A shop whose time has come has new goods; false: it is closed.
bool restock(const Request& r, int type)
{
    ST_ShopData* shop = r.player.GetShopData(type);
    if (!shop)
        return false;
    // Goods stay as they are until the shop closes. Without this return each look at the shop
    // would deal out new ones.
    if (isOpen(*shop))
        return true;
    ST_Point price;
    std::time_t close = 0;
    // A visit that is still running lets MakeShopData fill a shop that the player has not opened.
    // The closing time is then set to the end of the visit, so that new goods don't prolong it.
    const std::int32_t end = endOfVisit(r.save, type);
    if (r.player.MakeShopData(type, end > 0, false, price, close) && end > 0)
        shop->closeTime = end;
    return isOpen(*shop);
}

// Only an unknown type is refused. What restock returns is not looked at, so a closed shop is
// listed too, in the state it is in.
void listGoods(const Request& r)
{
    const int type = r.in.u8(16);
    if (!r.player.GetShopData(type))
        return r.refuse();
    restock(r, type);
    r.reply(PacketWriter().u8(1).put(*r.player.GetShopData(type)));
}

void refreshGoods(const Request& r)
{
    const int type = r.in.u8(16);
    ST_Point price;
    std::time_t close = 0;
    // restock comes first, so a shop that can't be opened is refused before a refresh is tried.
    // The third argument, true only here, sets the refresh that the player asked for apart from
    // ordinary restocking.
    if (!restock(r, type) || !r.player.MakeShopData(type, false, true, price, close))
        return r.refuse();
    r.reply(r.result(1).u8(0).put(*r.player.GetShopData(type)));
}

void buyGoods(const Request& r)
{
    ST_Point price;
    ST_Point goods;
    r.replyIf(r.player.PurcahseShopItem(r.in.u8(16), r.in.u8(17), r.in.i32(18), price, goods));
}

// Goods are made only after the opening has succeeded. A failure is answered as well, with its
// result and the type, not with a refusal.
void openSecretShop(const Request& r)
{
    const std::uint8_t type = r.in.u8(16);
    int crystals = 0;
    const bool isOpened = r.player.SecretShopOpen(type, crystals);
    ST_Point price;
    std::time_t close = 0;
    if (isOpened)
        r.player.MakeShopData(type, true, false, price, close);
    r.reply(r.result(isOpened).u8(type));
}

// The table gives the chance of each multiplier from 2 to 9.
int rollMultiplier(const ST_ChargeGamemoney& step)
{
    // The chances are in thousandths and are taken off the roll one after another until it falls
    // below 0. With chances of 500 and 300, a roll of 620 becomes 120, then -180, which gives the
    // multiplier 3. A roll that outlasts the table gives 1.
    long roll = lrand48() % 1000;
    for (std::size_t i = 0; i < step.ssProbabilityx.size(); ++i)
        if ((roll -= step.ssProbabilityx[i]) < 0)
            return static_cast<int>(i) + 2;
    return 1;
}

void buyGameMoney(const Request& r)
{
    const std::uint8_t count = r.in.u8(16);
    std::vector<std::int32_t> results;
    // Each charge has its own step in the table, counted on from the charges already made: after 3
    // of them, a count of 2 looks up steps 4 and 5. The amounts are rolled before the purchase,
    // because GameMoney_Charge_Client takes them as input.
    for (int n = 1; n <= count; ++n)
        if (const auto* step = r.player.GetChargeInfoMgr()->GetChargeGamemoneyInfo(
                static_cast<std::int16_t>(r.player.purchases.gameMoneyChargeCount + n)))
            results.push_back(step->slGameMoney * rollMultiplier(*step));
    int crystals = 0;
    int gameMoney = 0;
    if (!r.player.GameMoney_Charge_Client(results, crystals, gameMoney))
        return r.refuse();
    r.reply(r.result(1).u8(count).raw(results.data(), results.size() * sizeof results[0]));
}

void buyStamina(const Request& r)
{
    int crystals = 0;
    int stamina = 0;
    r.replyIf(r.player.Stamina_Charge(crystals, stamina));
}

// In the money of the player's country; in Korea the game puts the unit before it.
template <class Product>
std::vector<Product> priced(std::span<const Product> offers)
{
    // Works on a copy, as the offers are constant. The global edition gets their prices unchanged.
    std::vector<Product> list(offers.begin(), offers.end());
    if (IS_GLOBAL_VERSION)
        return list;
    for (Product& product : list) {
        constexpr double wonForADollar = 1200;
        // Rounds to whole thousands: 4.99 becomes 5988, then 6 thousands, so the price is 6000 and
        // its text "6,000". The text is built from the same number, so the two agree.
        const auto thousands = static_cast<int>(std::lround(product.price * wonForADollar / 1000));
        product.price = static_cast<float>(thousands * 1000);
        copyText(product.priceText, (std::to_string(thousands) + ",000").c_str());
    }
    return list;
}

// The packages go out between 541 and 543, the tickets between 588 and 590. The products come
// last, under the id of the reply itself.
void listProducts(const Request& r)
{
    r.send(541);
    sendList<ST_CashItemPackageInfo>(r.client, 542, priced(packageOffers()));
    r.send(543);
    r.send(588);
    sendList<ST_CashItemInfo>(r.client, 589, priced(ticketOffers()));
    r.send(590);
    sendList<ST_CashItemInfo>(r.client, r.replyId, priced(productOffers()));
}

// The result points into the offers and is valid as long as they are. If an id occurs twice the
// first one counts, and nullptr means that there is none.
template <class Record>
const Record* findProduct(std::span<const Record> offers, const std::string& productId)
{
    const auto found =
        std::find_if(offers.begin(), offers.end(), [&](const Record& offer) { return productId == offer.productId; });
    return found == offers.end() ? nullptr : &*found;
}

// Looks among products, then tickets, then packages. The first two are credited directly after a
// check; the rewards of a package are sent as a gift by mail.
bool credit(const Request& r, const std::string& productId)
{
    const ST_CashItemInfo* product = findProduct(productOffers(), productId);
    if (!product)
        product = findProduct(ticketOffers(), productId);
    bool isFirst = false;
    bool isVipRaised = false;
    CashItemCheck check;
    if (product)
        return r.player.Can_CashItem_Purchase(*product, check)
            && r.player.CashItem_Purchase(*product, isFirst, isVipRaised);
    const ST_CashItemPackageInfo* package = findProduct(packageOffers(), productId);
    PackageReward bought;
    if (!package || !r.player.CashItem_Purchase(*package, bought))
        return false;
    const auto& goods = bought.rewards; // past their count they are empty
    sendGift(
        r.save, GIFT_WITH_TEXT, 0, {goods[0], goods[1], goods[2], goods[3], goods[4]}, "Thank you for your purchase!");
    return true;
}

// There is no store here that could be asked about the receipt: whoever plays on this machine buys for nothing. But a
// purchase is reported again when the answer got lost, until the client has used it up at its store.
void buyProduct(const Request& r)
{
    // A receipt that is already known is answered with PURCHASE_KNOWN and credits nothing again.
    // An empty one can't tell purchases apart, so it is neither looked up nor kept.
    constexpr std::size_t mostReceipts = 100;
    const std::string receipt = r.in.text(81, 512);
    auto& known = r.save.receipts;
    if (!receipt.empty() && std::ranges::any_of(known, [&](const auto& each) { return each.second == receipt; }))
        return r.reply(r.result(PURCHASE_KNOWN));
    const bool isCredited = credit(r, r.in.text(16, 64));
    // Only credited purchases are remembered, so one that failed can be reported again. The key is
    // one above the highest, which keeps the map in the order of purchase.
    if (isCredited && !receipt.empty())
        known[known.empty() ? 1 : known.rbegin()->first + 1] = receipt;
    // The lowest key is the oldest receipt. With keys 1 to 101, number 1 goes and 100 are left.
    if (known.size() > mostReceipts)
        known.erase(known.begin());
    r.replyIf(isCredited);
}

// --- Summons

constexpr std::int32_t kTutorialHeroes[] = {4, 5, 6, 8, 11};

// Not random: the first hero of the list that the player lacks. Whoever has 4 and 5 gets 6;
// whoever has all of them gets 4 again.
ST_Point drawHeroForBeginner(const Player& player)
{
    for (const std::int32_t hero : kTutorialHeroes)
        if (!player.HasCharacter(hero))
            return {POINT_HERO, 1, hero};
    return {POINT_HERO, 1, kTutorialHeroes[0]};
}

// The grade decides what the id means: for kSummonedHeroes it is a hero, and one is given;
// otherwise it is an item, given kSummonedItems times. Without a reward for the type the row is
// empty.
ST_Point draw(const Request& r, std::uint8_t type)
{
    const ST_GachaRewardInfo* reward = r.world.gacha.GetGachaRewardInfo(type);
    if (!reward)
        return {};
    const bool isHero = reward->grade == kSummonedHeroes;
    return {isHero ? POINT_HERO : POINT_ITEM, isHero ? 1 : kSummonedItems, reward->id};
}

void markFreeSummon(PlayerGacha& gacha, int type)
{
    const std::time_t now = Player::getCurrentTimeT();
    if (type == GACHA_1) {
        gacha.freeTime1 = now;
        gacha.freeCount = std::max(gacha.freeCount - 1, 0);
    }
    if (type == GACHA_3)
        gacha.freeTime3 = now;
}

void summon(const Request& r)
{
    const std::uint8_t type = r.in.u8(16);
    const bool isTen = r.in.u8(17) != 0;
    ST_Point price;
    // Ten at once are always drawn from the table, even while heroes are missing.
    const bool isTutorial = !isTen && missingHeroes(r.player) > 0;
    const bool isPromised = isTutorial && (type == GACHA_3 || type == GACHA_4); // whatever the player can pay
    // CanRunGacha has to stay in front: it also fills in the price that is paid below. With
    // isPromised tested first it would be skipped.
    if (!r.player.CanRunGacha(type, isTen, price) && !isPromised)
        return r.refuse();

    PacketWriter heroFlags;
    PacketWriter rows;
    const int count = isTen ? 10 : 1;
    for (int i = 0; i < count; ++i) {
        const ST_Point row = isTutorial ? drawHeroForBeginner(r.player) : draw(r, type);
        heroFlags.u8(row.type == POINT_HERO);
        rows.put(row);
        // Has to be asked before the grant, after which the player has the hero in any case.
        const bool isNewHero = row.type == POINT_HERO && !r.player.HasCharacter(row.param);
        r.player.grantUpToCap(row.type, row.value, row.param);
        // Counts on the grant above having added the hero. One that the player had before keeps
        // its rank and skills.
        if (isTutorial && isNewHero && (type == GACHA_3 || type == GACHA_4)) {
            ST_Character& hero = *r.player.GetCharacter(row.param);
            hero.reinforcementRank = 1;
            hero.skillLevels[1] = 1;
        }
    }
    // Paid once for the whole summon, not for each row, and only after the rows were granted.
    r.player.pay(price.type, price.value);
    // The Korean edition adds one thing for each draw, so ten for a summon of ten. Tutorial
    // summons go without, except for GACHA_VIP.
    if (const std::int32_t thing = thingSoldWithSummon(type);
        thing > 0 && r.save.isKorean && (!isTutorial || type == GACHA_VIP))
        r.player.grantUpToCap(POINT_ITEM, count, thing);
    markFreeSummon(r.player.gacha, type);
    r.player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_SUMMON, count, Player::getCurrentTimeT());

    // The flags always take up ten bytes: a single summon sends one flag and nine zeros. The rows
    // after them are not filled up.
    heroFlags.zeros(10 - heroFlags.size());
    PacketWriter out = r.result(1);
    out.u8(static_cast<std::uint8_t>(count)).raw(heroFlags.data(), heroFlags.size()).raw(rows.data(), rows.size());
    r.reply(out);
}

// Only shows a draw: nothing is granted or paid. A hero that the table doesn't know is sent with
// star rank 0.
void previewVipSummon(const Request& r)
{
    ST_VIPGachaData preview;
    r.world.gacha.MakeVIPGachaData(0, preview, r.player.GetCharacterInfoMgr());
    PacketWriter out;
    out.i32(preview.characterId);
    for (const std::int32_t item : preview.items[0])
        out.i32(item);
    const ST_CharacterInfo* hero = r.player.GetCharacterInfoMgr()->GetCharacterInfo(preview.characterId);
    r.reply(out.i32(0).i16(0).u8(hero ? hero->ucStartStarRank : 0));
}

// The server picks the hero and hands it to GachaTutorialCleared. It is sent back even if that
// fails; the result tells the client which it was.
void summonForTutorial(const Request& r)
{
    const ST_Point hero = drawHeroForBeginner(r.player);
    const bool isDone = r.player.GachaTutorialCleared(r.in.u8(16), hero.param, r.in.u8(17), r.in.i16(18));
    r.reply(r.result(isDone).put(hero));
}

// The handlers are local to this file, so a request reaches them only through its row here.
constexpr RequestRow kRows[] = {
    {request::ListShop, reply::ShopListed, listGoods},
    {request::RefreshShop, reply::ShopRefreshed, refreshGoods},
    {request::BuyGoods, reply::GoodsBought, buyGoods},
    {request::OpenSecretShop, reply::SecretShopOpened, openSecretShop},
    {request::BuyGold, reply::GoldBought, buyGameMoney},
    {request::BuyStamina, reply::StaminaBought, buyStamina},
    {request::ReportPurchase, reply::PurchaseReported, buyProduct},
    {request::Summon, reply::Summoned, summon},
    {request::PreviewVipSummon, reply::VipSummonPreview, previewVipSummon},
    {request::SummonForTutorial, reply::TutorialSummon, summonForTutorial},
    {request::ListProducts, reply::ProductList, listProducts},
};

}

RequestRows shopRequests()
{
    return kRows;
}

}
