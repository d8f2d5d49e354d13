// The crystal shop, and purchases from the platform's store: bought there, reported to the game server, credited by its
// reply, and then consumed at the store. What was paid but never credited is found and reported again.
#include "AbsLayer.h"
#include "AbsScene.h"
#include "GameContext.h"
#include "GameUserData.h"
#include "data/VIPInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/scene/Director.h"
#include "engine/storage/Settings.h"
#include "engine/text/RichText.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "platform/AdjustSDK.h"
#include "platform/GameAnalyticsBridge.h"
#include "platform/InAppPurchaseBridge.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/PurchaseOffer.h"

using engine::Node;

namespace {

// The shop is one popup whose name tells the tab: turning a tab renames it, and isTopPopup
// compares against these names. A name that is changed here changes what the buttons, the rows and
// the purchase answers take to be open.
constexpr const char* kProducts = "ChargeCrystalPopup_Normal.xml";
constexpr const char* kPackages = "ChargeCrystalPopup_Package.xml";
constexpr const char* kTickets = "ChargeCrystalPopup_Duration.xml";
constexpr const char* kVip = "ChargeCrystalPopup_VIPInfo.xml";
constexpr const char* kTabs[] = {kProducts, kPackages, kTickets, kVip};
constexpr const char* kLevelRewards = "PopupLevelUpMissionBonus.xml";
constexpr int kToast = 30000;
// Tag of the dimmer that covers the layer while the store is awaited. Its presence is itself the
// busy state that isStoreBusy reads, so there is no separate flag to keep in step.
constexpr int kPurchaseDimmer = 100000000;

// Prices have been told by the platform's store; it may be asked for them.
constexpr const char* kHasPrices = "setCashItemPrice";
// Cleared before prices are asked for, or before a look for uncredited purchases that follows a
// new list; set again by the closing answer of either.
constexpr const char* kMayAsk = "readyToAndroidSend";

// Without a player this is "0", so an answer asked for by one account no longer matches once the
// player is gone or has changed.
std::string playerNumber()
{
    const Player* player = AbsLayer::player();
    return std::to_string(player ? player->profile.uniqueNumber : 0);
}

// The screen on top takes what the platform's store answers: the one that asked may be left by then, and must not be kept
// for it. None can while a battle hides them all, or before the game, where a report would be refused.
AbsLayer* storeScreen()
{
    const AbsScene* scene = layouts().getScene();
    const int tag = layouts().topSceneTag();
    const bool isPlaying = tag != SCENE_INIT && tag != SCENE_START && !AbsLayer::hub().getIsInLuaBattle();
    return scene && isPlaying ? scene->getAbsLayer() : nullptr;
}

// The store keeps what was paid for, and the next screen looks for it.
void lookForUncreditedSoon()
{
    // Calls itself again for as long as no screen can take the answer, so a purchase that ends
    // during a battle is looked for after it.
    AbsLayer::hub().once("uncredited", 1, [](float) {
        if (AbsLayer* layer = storeScreen())
            layer->lookForUncredited();
        else
            lookForUncreditedSoon();
    });
}

using StoreAnswer = std::function<void(AbsLayer& layer, bool ok, const char*, const char*, const char*)>;

// The asker's number is taken now and compared when the answer comes, so a purchase of one account
// is not reported for another. An answer that can't be delivered is dropped, and a later look asks
// the store for it again. The callback may be called many times, as it is for prices.
InAppPurchaseBridge::Callback toTopScreen(StoreAnswer then)
{
    return [then = std::move(then), asker = playerNumber()](bool ok, const char* a, const char* b, const char* c) {
        AbsLayer* layer = storeScreen();
        if (layer && playerNumber() == asker)
            then(*layer, ok, a, b, c);
        else
            lookForUncreditedSoon();
    };
}

bool isBannerPopup(const std::string& popup)
{
    return popup == "BannerUITest_Multi.xml" || popup == "BannerUITest.xml" || popup == "BannerListPopup.xml";
}

// Null without a player, a table or a record for the level, so callers must check it.
const ST_VIPInfo* vipRecord(int level)
{
    const auto* table = AbsLayer::player() ? AbsLayer::player()->GetVIPInfoMgr() : nullptr;
    return table ? table->GetVIPInfo(static_cast<std::uint8_t>(level)) : nullptr;
}

int topVipLevel()
{
    const auto* table = AbsLayer::player() ? AbsLayer::player()->GetVIPInfoMgr() : nullptr;
    return table ? table->GetMaxVIPLevel() : 0;
}

// A fraction, not a percentage: 0.1 is shown as 10 in the VIP script. It is 0 when there is no
// record.
float vipCrystalRate()
{
    const auto* info = AbsLayer::player() ? vipRecord(AbsLayer::player()->GetVIPLevel()) : nullptr;
    return info ? info->fCrystalBonusPercent : 0;
}

bool isKorean()
{
    return AbsLayer::hub().getRegionString() == "ko";
}

// In Korea a level is a number in a label, elsewhere a picture.
void showVipLevel(Node* root, int label, int picture, int level, float scale)
{
    // Both forms are set each time: outside Korea the label is emptied, in Korea the picture is
    // hidden, so the two never show together.
    ui::setText(root, {label}, isKorean() ? std::to_string(level) : "");
    auto* sprite = ui::find<engine::Sprite>(root, {picture});
    ui::show(sprite, {}, !isKorean());
    if (!sprite || isKorean())
        return;
    LayoutManager::setTextureImage(sprite, text::format("Kelda/ko/image/mask/txt_vip_%d.png", level));
    sprite->setScale(scale);
}

}

// --- The shop

bool AbsLayer::isShopTab(const std::string& popup)
{
    // The VIP page is left out on purpose of the callers: they use this to decide whether prices
    // are needed and whether a toast has a place to appear.
    return popup == kProducts || popup == kPackages || popup == kTickets;
}

// The tab is the middle part of a popup name, as "Package" for ChargeCrystalPopup_Package.xml.
// Nothing happens if the shop is already among the open popups, under whichever tab name.
void AbsLayer::makeChargeCrystalPopup(const char* tab)
{
    for (const char* name : kTabs)
        if (getPopupByName(name))
            return;
    pushPopup("ChargeCrystalPopup.xml");
    const std::string name = text::format("ChargeCrystalPopup_%s.xml", tab);
    if (std::find(std::begin(kTabs), std::end(kTabs), name) == std::end(kTabs))
        return;
    // The name has to be set before the update and the bar below, as both read the open tab from
    // it.
    getPopup()->setName(name);
    if (auto* table = ui::find<engine::TableView>(popupRoot(), {10000, 560000})) {
        table->setSource(&tableView_);
        table->setDelegate(&tableView_);
    }
    updateChargeCrystalPopup();
    setPurchaseBarBanner();
    // The shop is first drawn from the lists already held. The reply to this goes to
    // onProductList, which asks for prices, and the last price answer draws the shop again.
    hub().ZYRPlayer_PACKET_REQ_CASHITEMINFO_LIST();
}

// Opens the shop, or turns the open one to the tab.
void AbsLayer::showShopTab(const char* tab)
{
    const std::string shown = getPopup() ? getPopup()->name() : "";
    if (isShopTab(shown) || shown == kVip)
        turnShopTo(text::format("ChargeCrystalPopup_%s.xml", tab));
    else
        makeChargeCrystalPopup(tab);
}

// Needs an open popup, as it is used without a check. Callers make sure that it is the shop.
void AbsLayer::turnShopTo(const std::string& popup)
{
    // Read before the renaming, which would make the answer that of the new tab.
    const bool wasVip = isTopPopup(kVip);
    getPopup()->setName(popup);
    updateChargeCrystalPopup();
    // A product list that arrives while the VIP page is on top asks for no prices and leaves the
    // setting false, so they are asked for on the way back to a list.
    if (wasVip && isShopTab(popup) && !engine::settings().getBool(kHasPrices))
        askPrices(); // that page had no need of them
}

// New products or prices came while a banner covered the shop.
void AbsLayer::refreshOutdatedShop()
{
    // IAPPriceReult sets the flag and updateChargeCrystalPopup clears it, so it is still set here
    // only if the shop could not be redrawn when the prices came.
    if (isShopOutdated_ && getPopup() && isShopTab(getPopup()->name()))
        updateChargeCrystalPopup();
}

void AbsLayer::updateChargeCrystalPopup()
{
    Node* root = popupRoot();
    if (!root || !player())
        return;
    setVIPTitle();
    const bool isVip = isTopPopup(kVip);
    isShopOutdated_ = false;
    // The button of the open tab is disabled. On the VIP page all three stay enabled, since none
    // of them is its own.
    ui::enable(root, {22007004}, !isTopPopup(kProducts));
    ui::enable(root, {22007005}, !isTopPopup(kPackages));
    ui::enable(root, {22007006}, !isTopPopup(kTickets));
    ui::showOnly(root, {}, isVip ? 20000 : 10000, {10000, 20000});
    // These two take each other's place: the first leads to the VIP page, the second from there
    // back to the products.
    ui::show(root, {22007020}, !isVip);
    ui::show(root, {22007021}, isVip);
    // The pages begin at level 1, so a player of level 0 is shown that one.
    if (isVip)
        return makeChargeVIPPopupInfo(
            ui::find(root, {20000, 10000}), static_cast<std::uint8_t>(std::max(player()->GetVIPLevel(), 1)));

    // The list must be made before the reload, because the rows are counted and filled from it.
    if (isTopPopup(kPackages))
        listPackages();
    if (auto* table = ui::find<engine::TableView>(root, {10000, 560000})) {
        table->setVisible(true);
        table->setTouchEnabled(true);
        table->reload();
    }
}

// Keeps banner indexes rather than pointers. With banners 0, 1 and 2, of which 1 is not valid, the
// list is {0, 2}: row 1 then shows and buys banner 2. Filling a row and buying from it must both
// go through this list.
void AbsLayer::listPackages()
{
    packageBanners_.clear();
    for (int i = 0; const ST_Banner* banner = hub().getBannerByTypeNIndex(BANNER_PACKAGES, i); ++i)
        if (CheckValidBanner(banner) && findPackage(banner->packageByte) && !bannerPicture(banner, "pack.jpg").empty())
            packageBanners_.push_back(i);
}

void AbsLayer::setPurchaseBarBanner()
{
    Node* bar = ui::find(popupRoot(), {40000});
    const int count = hub().getBannerListSizeByOpenPosition(BANNER_CRYSTAL_SHOP_BAR);
    // Hidden first, so that each early return below leaves no bar of an earlier draw.
    ui::hide(bar, {});
    if (!bar || count == 0 || !isShopTab(getPopup()->name()))
        return;
    // A random start, from which each banner is tried once. With a count of 3 and a start of 1 the
    // order is 2, 0, 1.
    const int start = engine::random31() % count;
    for (int i = 1; i <= count; ++i) {
        const int index = (start + i) % count;
        const ST_Banner* banner = hub().getBannerByTypeNIndex(BANNER_CRYSTAL_SHOP_BAR, index);
        if (!CheckValidBanner(banner))
            continue;
        if (const std::string picture = bannerPicture(banner, "mini_crystal_shop.jpg"); !picture.empty()) {
            bar->setVisible(true);
            // The button of the bar reads the index back from here to open the same banner.
            bar->setUserWord(index);
            ui::setPicture(bar, {8000}, picture);
        }
        return;
    }
}

// --- VIP levels

void AbsLayer::setVIPTitle()
{
    Node* root = popupRoot();
    const int total = player()->purse.chargedCrystals;
    const int level = player()->GetVIPLevel(total);
    // At the top level the next level is the level itself, so both pictures show the same one.
    const int next = std::min(level + 1, topVipLevel());
    const auto* nextRecord = vipRecord(next);
    const int needed = nextRecord ? nextRecord->slChargeCrystalCount : 0;
    // Capped so that the remainder is never negative. A total of 50 with 80 needed gives "50/80"
    // and 30 left; a total of 500 with 400 needed gives "400/400", 0 left and a full bar.
    const int gained = std::min(total, needed);
    showVipLevel(root, 9000, 8000, level, 1.1f);
    showVipLevel(root, 9004, 8005, next, 1.1f);
    ui::setText(root, {9001}, text::format("%d/%d", gained, needed));
    ui::setText(root, {9002}, std::to_string(needed - gained));
    ui::setBar(root, {8002}, gained, needed);
    const bool isTrial = player()->GetVIPExperienceEndDateTimeT() > Player::getCurrentTimeT();
    ui::setText(root, {9006}, isTrial ? ui::words("ui.vip.trial") : "");
}

void AbsLayer::makeChargeVIPPopupInfo(Node* node, std::uint8_t level)
{
    if (!node)
        return;
    // The page remembers its level here; the arrows in storeMenuCallback count from it, not from
    // the player's own level.
    node->setUserWord(level);
    showVipLevel(node, 9000, 8001, level, 1.5f);
    // Each arrow is hidden at its end of the range, 1 to the top level.
    ui::show(node, {22007002}, level > 1);
    ui::show(node, {22007003}, level < topVipLevel());
    auto* script = ui::find<engine::RichText>(node, {10000, 10000, 10000, 9000});
    LayoutManager::makeRichTextUI(script, getVipInfoScript(level), nullptr, {254, 255, 255}, {244, 196, 26}, 28);
}

// Builds one line for each benefit the level has, in the order of the calls below. An unknown
// level gives an empty text.
std::string AbsLayer::getVipInfoScript(std::uint8_t level)
{
    const auto* vip = vipRecord(level);
    if (!vip)
        return {};
    std::string out;
    // The number is the end of the text key, so it must stay paired with its benefit. Flags go
    // through here as well: 0 gives no line, like a count of 0.
    const auto addLine = [&out](int number, auto value, const auto&... others) {
        if (value > 0)
            out += ui::words(text::format("vipScript.%d", number), value, others...) + "\r\n";
    };
    // A count of 0 has no line; others are told with what everybody has.
    const auto addCount = [&](int number, int more, int basic) {
        // Tests the increase alone, as the sum is above 0 even without one. With a basic count of
        // 2, an increase of 3 is told as 5, and an increase of 0 is not told.
        if (more > 0)
            addLine(number, more + basic);
    };
    std::string contents;
    for (const auto& [isOpen, key] : {std::pair{vip->ucIsSecretShopAlwaysOpen, "ui.unlock.contents.type.19"},
             std::pair{vip->ucTradeFlyingBoatAlwaysOpen, "ui.unlock.contents.type.20"}})
        if (isOpen)
            contents += (contents.empty() ? "" : ",") + ui::localized(key);

    addLine(1, vip->slChargeCrystalCount, ui::vipName(level));
    // The record holds a fraction, so 0.1 is told as 10.
    addLine(2, vip->fCrystalBonusPercent * 100);
    addLine(3, vip->usDailyPassTicketCount, vip->usDailySpecialPassTicketCount);
    addLine(4, vip->ucIsTenPassTicketUseAvailable);
    addCount(5, vip->ucMysteryForestIncreaseCount, 2);
    addLine(6, vip->fStaminaChargeBonusPercent * 100);
    addLine(7, vip->fGameMoneyChargeBonusPercent * 100);
    addLine(8, vip->ucIsTowerDropProbabilityIncreaseFiftyPercent);
    addCount(9, vip->ucTowerIncreaseUseCount, 1);
    if (!contents.empty())
        out += ui::words("vipScript.10", contents) + "\r\n";
    addCount(11, vip->ucGuildMercenaryIncreaseCount, 1);
    addLine(12, vip->ucIsPeriodGachaUseAvailable);
    addCount(13, vip->ucRestaurantFoodIncreaseCount, 2);
    addLine(14, vip->ucIsGuildCrystalBlessOpen);
    return out;
}

// --- Rows

std::size_t AbsLayer::countProducts()
{
    ui::hide(popupRoot(), {10000, 9000});
    return hub().GetCashItemInfoList().size();
}

std::size_t AbsLayer::countPackages()
{
    // Counting also decides on the notice for an empty list. Only packages show it; the other two
    // counts hide it, so it doesn't stay when the tab is turned.
    ui::show(popupRoot(), {10000, 9000}, packageBanners_.empty());
    return packageBanners_.size();
}

std::size_t AbsLayer::countDurations()
{
    ui::hide(popupRoot(), {10000, 9000});
    return hub().GetDurationCashItemInfoList().size();
}

static std::string bonusLines(const ST_CashItemInfo& product, bool isFirstPurchase)
{
    std::string lines;
    const auto add = [&lines](const std::string& line) { lines += (lines.empty() ? "" : "\n") + line; };
    const int crystals = product.crystals;
    // The two bonuses exclude each other, so at most one of these lines is shown; the event and
    // VIP lines are added beside it.
    if (isFirstPurchase && product.firstPurchaseBonus > 0)
        add(ui::words("ui.BillingText.FirstBonus", int{product.firstPurchaseBonus}));
    else if (product.repeatBonus > 0)
        add(ui::words("ui.BillingText.BasicBonus", int{product.repeatBonus}));
    if (product.extraCrystals > 0) {
        // An extra of 50 on 200 crystals is 25 percent. The test keeps a product without crystals
        // from dividing by zero.
        const double percent = crystals > 0 ? 100.0 * product.extraCrystals / crystals : 0;
        add(ui::words("ui.BillingText.EventBonus", percent, int{product.extraCrystals}, crystals));
    }
    if (const float rate = vipCrystalRate(); rate > 0)
        add(ui::words("ui.BillingText.VIPBonus", ui::vipName(AbsLayer::player()->GetVIPLevel()),
            double(vipBonus(crystals, rate)), crystals));
    return lines;
}

// Asks for the whole check but uses only the flag, not whether the product may be bought. There
// must be a player, as it is used without a check.
static bool isFirstPurchase(const ST_CashItemInfo& product)
{
    CashItemCheck check;
    AbsLayer::player()->Can_CashItem_Purchase(product, check);
    return check.isFirstPurchase;
}

void AbsLayer::fillProductRow(Node& row, int index)
{
    const auto products = hub().GetCashItemInfoList();
    // The cast also turns a negative index into a huge one, so a single comparison refuses both
    // ends.
    if (static_cast<std::size_t>(index) >= products.size())
        return;
    const ST_CashItemInfo& product = products[static_cast<std::size_t>(index)];
    const bool isFirst = isFirstPurchase(product);
    ui::setPicture(&row, {8002}, text::format("Kelda/image/icon_buy_crystal_%d.png", product.group));
    ui::setText(&row, {9000}, vipPointsText(product.vipPoints));
    ui::setText(&row, {9001}, ui::words("ui.BillingText.Crystal", int{product.crystals}));
    ui::setText(&row, {9002}, product.priceText);
    ui::setText(&row, {9003}, bonusLines(product, isFirst));
    ui::show(&row, {8001}, isFirst);
    ui::show(&row, {8004}, product.saleMark1 != 0);
    ui::show(&row, {8005}, product.saleMark2 != 0);
}

// Shared by packages and timed products. Texts are set even if empty, so that a row used before
// keeps nothing of its former offer.
static void showOffer(Node& row, const std::string& picture, const PurchaseOffer& offer)
{
    ui::show(&row, {8000}, !picture.empty());
    if (!picture.empty())
        ui::setPicture(&row, {8000}, picture);
    ui::setText(&row, {9000}, vipPointsText(offer.vipPoints));
    ui::setText(&row, {9002}, offer.price);
    ui::setText(&row, {9003}, offer.limit);
    ui::setText(&row, {9004}, offer.stock);
    // Emptied before the countdown, which is started only for an offer that has an end.
    ui::setText(&row, {9005}, "");
    if (offer.endTime > 0)
        AbsLayer::countDown(ui::find(&row, {9005}), offer.endTime);
}

void AbsLayer::fillPackageRow(Node& row, int index)
{
    if (static_cast<std::size_t>(index) >= packageBanners_.size())
        return;
    const ST_Banner* banner =
        hub().getBannerByTypeNIndex(BANNER_PACKAGES, packageBanners_[static_cast<std::size_t>(index)]);
    // The banner list may have changed since the rows were counted, so both the banner and its
    // package are looked up again and may be gone.
    if (const auto* package = banner ? findPackage(banner->packageByte) : nullptr)
        showOffer(row, bannerPicture(banner, "pack.jpg"), offerOf(*package));
}

// The banner that shows a timed product, among those of its place; -1: none.
static int bannerOfDuration(int group)
{
    for (int i = 0; const ST_Banner* banner = AbsLayer::hub().getBannerByTypeNIndex(BANNER_DURATION, i); ++i)
        if (banner->packageByte == group)
            return i;
    return -1;
}

void AbsLayer::fillDurationRow(Node& row, int index)
{
    const auto products = hub().GetDurationCashItemInfoList();
    if (static_cast<std::size_t>(index) >= products.size())
        return;
    const ST_CashItemInfo& product = products[static_cast<std::size_t>(index)];
    const ST_Banner* banner = hub().getBannerByTypeNIndex(BANNER_DURATION, bannerOfDuration(product.group));
    // A timed product has no limit, stock or end time to show, so those parts of the offer stay
    // empty.
    showOffer(row, bannerPicture(banner, "pack.jpg"), {product.priceText, product.vipPoints, {}, {}, 0});
}

// --- Buttons of the shop

namespace {

template <class Product>
const Product* withId(std::span<const Product> list, const std::string& id)
{
    // The result points into the list itself and must not be kept beyond the life of its elements.
    const auto found = std::find_if(list.begin(), list.end(), [&](const Product& one) { return id == one.productId; });
    return found == list.end() ? nullptr : &*found;
}

// With every bonus.
int crystalsOf(const ST_CashItemInfo& product)
{
    // With 100 crystals, a VIP bonus of 10, 20 extra and a first bonus of 50 this is 180. The sum
    // depends on the player's present VIP level and on whether this is a first purchase, so it has
    // to be taken before the purchase is credited.
    return product.crystals + vipBonus(product.crystals, vipCrystalRate()) + product.extraCrystals
        + (isFirstPurchase(product) ? product.firstPurchaseBonus : product.repeatBonus);
}

// Tickets may be renewed only towards their end.
constexpr struct {
    // Matched with the kind of the product. A kind without an entry has no renewal rule and goes
    // straight to the general check.
    int kind;
    bool (Player::*isBuyable)() const;
    const char* refusal;
} kTicketRules[] = {
    {2, &Player::CanPurcahseDailyCrystalTicketCashItem, "ui.BillingText.MessageText.OnDurationCrystal"},
    {4, &Player::CanPurcahseDailyStaminaTicketCashItem, "ui.BillingText.MessageText.OnDurationStamina"},
    {6, &Player::CanPurcahseDailyGoldTicketCashItem, "ui.BillingText.MessageText.OnDurationGold"},
    {7, &Player::CanPurcahseEXPBoosterCashItem, "ui.BillingText.MessageText.OnDurationExpBooster"},
    {8, &Player::CanPurcahseDailyPremiumCrystalTicketCashItem, "ui.BillingText.MessageText.OnDurationCrystal"},
    {10, &Player::CanPurcahseDailyStandardCrystalTicketCashItem, "ui.BillingText.MessageText.OnDurationCrystal"},
};

// The popup of level rewards has its toast place under another tag than the shop and the banners.
Node* toastBox(const AbsLayer& layer)
{
    return ui::find(layer.popupRoot(), {layer.isTopPopup(kLevelRewards) ? 100000 : kToast});
}

// What the server would refuse is refused here: the platform's store has taken the money by then.
bool mayBuy(AbsLayer& layer, const ST_CashItemInfo& product)
{
    // The tickets come first because they have words of their own for a refusal; the general check
    // below can only tell that it failed.
    for (const auto& rule : kTicketRules)
        if (rule.kind == product.kind && !(AbsLayer::player()->*rule.isBuyable)()) {
            ui::toast(toastBox(layer), {}, ui::words(rule.refusal));
            return false;
        }
    CashItemCheck check;
    if (!AbsLayer::player()->Can_CashItem_Purchase(product, check)) {
        ui::toast(toastBox(layer), {}, ui::words("ui.BillingText.Fail"));
        return false;
    }
    const int crystals = crystalsOf(product);
    // The limit is tested with every bonus, since that is what will be credited. Products without
    // crystals skip it. The toast place is handed on, so no words are added here.
    return crystals <= 0 || layer.check_PointOver(POINT_CRYSTAL, crystals, 0, toastBox(layer));
}

bool mayBuy(AbsLayer& layer, const std::string& productId)
{
    const GameContext& hub = AbsLayer::hub();
    const auto* package = withId(hub.GetCashItemPackageInfoList(), productId);
    const auto* product = withId(hub.GetDurationCashItemInfoList(), productId);
    if (!product)
        product = withId(hub.GetCashItemInfoList(), productId);
    // Packages are judged only by whether they are on sale, timed and plain products by the full
    // check above. An id in none of the lists ends in the refusal below.
    if (!package && product)
        return mayBuy(layer, *product);
    if (package && isOnSale(*package))
        return true;
    ui::toast(toastBox(layer), {}, ui::words("ui.BillingText.Fail"));
    return false;
}

void buyPackage(AbsLayer& layer, int bannerIndex)
{
    const ST_Banner* banner = AbsLayer::hub().getBannerByTypeNIndex(BANNER_PACKAGES, bannerIndex);
    const auto* package = banner ? findPackage(banner->packageByte) : nullptr;
    if (!package)
        return;
    AbsLayer::hub().SetPurchaseProductId(package->productId); // also for the popup's button
    // Here the global edition goes straight to the store; the other opens the banner popup first,
    // whose button buys the product selected above.
    if (IS_GLOBAL_VERSION)
        layer.buyCrystal();
    else if (Node* popup = layer.ShowBannerPopup(BANNER_PACKAGES, bannerIndex))
        popup->setName("ChargeCrystalPopup_Package_BannerUITest.xml");
}

void buyTicket(AbsLayer& layer, const ST_CashItemInfo& product)
{
    AbsLayer::hub().SetPurchaseProductId(product.productId); // also for the popup's button
    if (IS_GLOBAL_VERSION)
        return layer.buyCrystal();
    // The player is told of a refusal before a popup opens. A group of 0 isn't checked at all, and
    // the same -1 stands for no group, a refusal and no banner: nothing opens.
    const int banner = product.group != 0 && mayBuy(layer, product) ? bannerOfDuration(product.group) : -1;
    if (Node* popup = banner >= 0 ? layer.ShowBannerPopup(BANNER_DURATION, banner) : nullptr)
        popup->setName("ChargeCrystalPopup_Duration_BannerUITest.xml");
}

}

void AbsLayer::buyFromRow(int index)
{
    // A negative index becomes huge here and is refused just below, before it can be used.
    const auto row = static_cast<std::size_t>(index);
    const auto products = hub().GetCashItemInfoList();
    const auto tickets = hub().GetDurationCashItemInfoList();
    if (index < 0)
        return;
    // The row counts in the list of the open tab, so the tab decides which list it is looked up
    // in. Lists may have shrunk since the row was drawn, hence the size tests.
    if (isTopPopup(kProducts) && row < products.size()) {
        hub().SetPurchaseProductId(products[row].productId);
        buyCrystal();
    } else if (isTopPopup(kPackages) && row < packageBanners_.size()) {
        buyPackage(*this, packageBanners_[row]);
    } else if (isTopPopup(kTickets) && row < tickets.size()) {
        buyTicket(*this, tickets[row]);
    }
}

// True means the button has been dealt with and the caller need not look further.
bool AbsLayer::storeMenuCallback(Node* sender)
{
    constexpr struct {
        int button;
        const char* popup;
    } tabs[] = {
        {22007004, kProducts}, {22007005, kPackages}, {22007006, kTickets}, {22007020, kVip}, {22007021, kProducts}};
    const int tag = sender->tag();
    // While the store or the server is awaited each button that comes here is swallowed, also
    // those that are not the shop's.
    if (isStoreBusy())
        return true;
    for (const auto& tab : tabs)
        if (tab.button == tag) {
            turnShopTo(tab.popup);
            return true;
        }
    if (tag == 22007007) {
        if (const Node* bar = ui::find(popupRoot(), {40000}); bar && bar->visible())
            ShowBannerPopup(BANNER_CRYSTAL_SHOP_BAR, static_cast<int>(bar->userWord()));
        return true;
    }
    // These two tags serve twice: on the VIP page they are the arrows, on the other tabs the
    // buttons of a row.
    if (tag != 22007002 && tag != 22007003)
        return false;
    if (isTopPopup(kVip)) {
        Node* page = ui::find(popupRoot(), {20000, 10000});
        // From page 3 the first button leads to 2 and the second to 4. A missing page gives 0,
        // which the range test below refuses.
        const std::int64_t level = page ? page->userWord() + (tag == 22007002 ? -1 : 1) : 0;
        if (level >= 1 && level <= topVipLevel())
            makeChargeVIPPopupInfo(page, static_cast<std::uint8_t>(level));
    } else {
        buyFromRow(ui::rowOf(sender));
    }
    return true;
}

// --- Buying at the platform's store

bool AbsLayer::isStoreBusy() const
{
    // Busy lasts beyond the store's window, until the server has answered the report. The context
    // holds one selected purchase at a time, and a second one started earlier would replace it.
    return childByTag(kPurchaseDimmer) || hub().getNetDelayedCmd() == reply::PurchaseReported;
}

void AbsLayer::showStoreBusy(bool busy)
{
    constexpr float longestSilence = 30; // of a store that has closed its window: while it is open, no time passes here
    // Removed in each case, so that a repeated call starts the time anew and doesn't leave two
    // dimmers.
    removeByTag(kPurchaseDimmer);
    if (!busy)
        return;
    add(ui::dimmer(), 200, kPurchaseDimmer);
    childByTag(kPurchaseDimmer)->run(engine::sequence({engine::wait(longestSilence), engine::removeSelf()}));
}

// The product must have been selected with SetPurchaseProductId before. The check comes last since
// it may show a toast, which a busy store should not cause.
void AbsLayer::buyCrystal()
{
    if (!player() || isStoreBusy() || !mayBuy(*this, hub().GetPurchaseProductId()))
        return;
    // Set before the store is called, so that even an answer given at once finds the dimmer and
    // takes it away.
    showStoreBusy(true);
    InAppPurchaseBridge::sharedIAP().buyCrystal(
        hub().GetPurchaseProductId().c_str(), playerNumber().c_str(), nullptr, toTopScreen(&AbsLayer::IAPReult));
}

// The answer credits what is selected here. While anything is awaited the report would be dropped.
void AbsLayer::selectAndReport(const char* productId, const char* receipt, const char* signature)
{
    GameContext& hub = AbsLayer::hub();
    // Nothing is lost by giving up here: the store still holds the purchase, and the later look
    // brings it back to this method.
    if (hub.getNetDelayedCmd() != 0)
        return lookForUncreditedSoon();
    // Kept to recognise the same purchase if the store offers it again after its consumption. The
    // receipt and the id must not be null; both callers check them.
    reportedReceipt_ = receipt;
    // An id found in none of the lists is reported too, but then selects nothing new.
    hub.SetPurchaseCashItemInfo(nullptr);
    if (const auto* package = withId(hub.GetCashItemPackageInfoList(), productId))
        hub.SetPurchaseCashItemPackageInfo(package);
    else if (const auto* ticket = withId(hub.GetDurationCashItemInfoList(), productId))
        hub.SetPurchaseCashItemInfo(ticket);
    else if (const auto* product = withId(hub.GetCashItemInfoList(), productId))
        hub.SetPurchaseCashItemInfo(product);
    constexpr int storeWithSignature = 1;
    hub.ZYRPlayer_PACKET_REQ_CASHITEM_PURCHASE(storeWithSignature, productId, receipt, signature ? signature : "");
}

void AbsLayer::IAPReult(bool ok, const char* productId, const char* receipt, const char* signature)
{
    showStoreBusy(false);
    // An answer without an id or a receipt can't be reported, so it is treated as a failure even
    // if the store calls it a success.
    if (ok && productId && receipt)
        return selectAndReport(productId, receipt, signature);
    const std::string popup = getPopup() ? getPopup()->name() : "";
    if (!isShopTab(popup) && !isBannerPopup(popup))
        return;
    // On a failure the first string is not a product but the key of the words to show; without it
    // the general refusal is told.
    ui::toast(popupRoot(), {kToast}, ui::words(productId ? productId : "ui.BillingText.Fail"));
    if (!engine::settings().getBool(kHasPrices))
        askPrices();
}

// --- The game server's answer

namespace {

// A sale made from an id alone is one that was not credited: isDone stays false, and only the id
// is used, for the consumption.
struct Sale {
    std::string productId;
    bool isPackage = false;
    bool isDone = false;
    // For a product the amount without bonuses; for a package the sum of its crystal rewards.
    int crystals = 0;
    int firstBonus = 0; // 0 unless it applied
    int received = 0; // with every bonus
    std::uint8_t kind = 0;
    float price = 0;
    int vipPoints = 0;
};

Sale creditPackage(const ST_CashItemPackageInfo& package)
{
    constexpr std::uint8_t kindOfPackages = 5;
    PackageReward reward;
    Sale sale;
    sale.productId = package.productId;
    sale.isPackage = true;
    sale.isDone = true;
    AbsLayer::player()->CashItem_Purchase(package, reward);
    // The rewards are filled by the purchase just above. Several of them may be crystals: 100 and
    // 50 are told as 150.
    for (int i = 0; i < reward.count; ++i)
        if (const ST_Point& point = reward.rewards[static_cast<std::size_t>(i)]; point.type == POINT_CRYSTAL)
            sale.crystals += point.value;
    sale.kind = kindOfPackages;
    sale.price = package.price;
    sale.vipPoints = package.vipPoints;
    return sale;
}

Sale creditProduct(const ST_CashItemInfo& product)
{
    Sale sale;
    sale.received = crystalsOf(product); // before the purchase raises the VIP level
    bool isFirst = false;
    bool isVipRaised = false;
    sale.productId = product.productId;
    sale.isDone = true;
    AbsLayer::player()->CashItem_Purchase(product, isFirst, isVipRaised);
    sale.crystals = product.crystals;
    sale.firstBonus = isFirst ? product.firstPurchaseBonus : 0;
    sale.kind = product.kind;
    sale.price = product.price;
    sale.vipPoints = product.vipPoints;
    return sale;
}

std::string selectedId()
{
    // Looks at the package before the product, as creditSelected does, so that what is consumed is
    // what was credited.
    const GameContext& hub = AbsLayer::hub();
    if (const auto* package = hub.GetPurchaseCashItemPackageInfo())
        return package->productId;
    const auto* product = hub.GetPurchaseCashItemInfo();
    return product ? product->productId : "current"; // what the store calls the open purchase when we don't know it
}

Sale creditSelected(AbsLayer& layer)
{
    GameContext& hub = AbsLayer::hub();
    Sale sale{selectedId()};
    if (!AbsLayer::player())
        return sale;
    // Taking the purchase lets it be credited only once. onDataLoaded takes it as well, so an
    // answer that comes after a reload doesn't add the same crystals a second time. The sale then
    // stays undone and nobody is thanked.
    if (!hub.TakePurchase()) { // nobody here can say whether it has been counted
        hub.ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
        return sale;
    }
    if (const auto* package = hub.GetPurchaseCashItemPackageInfo())
        sale = creditPackage(*package);
    else
        sale = creditProduct(*hub.GetPurchaseCashItemInfo());
    // Comes after the crediting, because the VIP milestones are worked out from the new total.
    layer.TrankingIAP(sale.kind, sale.productId.c_str(), sale.price, sale.crystals + sale.firstBonus, sale.vipPoints);
    return sale;
}

// Without a next step the store gets no callback, and nothing more is asked of it here.
void consume(const std::string& productId, StoreAnswer then)
{
    InAppPurchaseBridge::sharedIAP().consumebuyCrystal(
        productId.c_str(), nullptr, then ? toTopScreen(std::move(then)) : nullptr);
}

void thank(const Sale& sale, int crystals, Node* toast)
{
    std::string words = ui::words("ui.BillingText.Success.Package");
    // A package has words of its own, whatever the crystals. A product that brought none is a
    // timed one; only crystals are told with their number and the keeper's voice.
    if (!sale.isPackage && crystals < 1) {
        words = ui::words("ui.BillingText.Success.Duration");
    } else if (!sale.isPackage) {
        keeperVoice().playSystemMessage("buy_crystal_ok");
        words = ui::words("ui.BillingText.Success", crystals);
    }
    ui::toast(toast, {}, words);
}

// The popup of a banner has done its work; it stays above the screen for as long as its words take to read.
Node* leaveForToast(AbsLayer& layer)
{
    // This reference keeps the popup alive between its removal from the layer and its adding to
    // the notification node. The toast place returned below belongs to it and lasts only as long
    // as the popup does.
    const engine::RefPtr<Node> popup(layer.getPopup());
    layer.popPopup(false);
    engine::director().notificationNode()->add(popup, 10);
    popup->run(engine::sequence({engine::wait(1.6f), engine::removeSelf()}));
    return ui::find(popup, {ui::kPopupRoot, kToast});
}

}

void AbsLayer::onPurchaseReported(const Packet& packet)
{
    constexpr std::uint8_t gifts = 1;
    const int result = packet.payloadReader().i32(0);
    const bool succeeded = result == PURCHASE_CREDITED, isKnown = result == PURCHASE_KNOWN;
    if ((succeeded || isKnown) && hub().GetPurchaseCashItemPackageInfo())
        layouts().set_RES_MAINSTATUS_CHANGE_CHECK(gifts, 1); // a package comes by mail
    // The reply may belong to a purchase found again while the player is in the store for another
    // one. The dimmer then belongs to that one and stays.
    if (!InAppPurchaseBridge::sharedIAP().isBuying())
        showStoreBusy(false);
    // Read before anything is closed, since leaveForToast below takes the banner popup away and
    // the name is needed afterwards.
    const std::string popup = getPopup() ? getPopup()->name() : "";
    if (popup == kLevelRewards && succeeded)
        return creditInMissionPopup();
    // Nobody waits for words here: the purchase was found again or its popup has been left. It is
    // settled in silence, and its consumption leads to the next look.
    if (isKnown || (!isShopTab(popup) && !isBannerPopup(popup))) {
        // A purchase the server already knows is not credited again; only its id is needed.
        const Sale sale = succeeded ? creditSelected(*this) : Sale{selectedId()};
        return consume(sale.productId, &AbsLayer::IAPConsumeReultforRecovery);
    }

    Node* toast = isBannerPopup(popup) ? leaveForToast(*this) : ui::find(popupRoot(), {kToast});
    const Sale sale = succeeded ? creditSelected(*this) : Sale{selectedId()};
    consume(sale.productId, succeeded ? StoreAnswer(&AbsLayer::IAPConsumeReult) : nullptr);
    if (!succeeded)
        ui::toast(toast, {}, ui::words("ui.BillingText.Fail"));
    // Also ends here if the server agreed but the purchase had been taken before.
    if (!sale.isDone)
        return;
    // Banners tell the crystals of the offer itself, the shop the amount with every bonus. For a
    // package the latter is 0, which does no harm, as its words have no number.
    thank(sale, isBannerPopup(popup) ? sale.crystals : sale.received, toast);
    _refreshRightTopNoty();
}

void AbsLayer::creditInMissionPopup()
{
    // Read before the crediting, so that the words tell by how much the purse really grew: from
    // 100 to 160 is told as 60. Without growth nothing is said.
    const int before = player() ? player()->purse.crystals : 0;
    const Sale sale = creditSelected(*this);
    consume(sale.productId, &AbsLayer::IAPConsumeReult);
    const int growth = player() ? player()->purse.crystals - before : 0;
    if (growth > 0)
        thank(sale, growth, toastBox(*this));
    _refreshRightTopNoty();
}

// --- After a consumption: the product list anew, its prices, and what else was paid and never credited

void AbsLayer::IAPConsumeReult(bool, const char*, const char*, const char*)
{
    // The reply starts the round again: onProductList, then the prices if the shop or a banner is
    // open, then the look for uncredited purchases. How the consumption ended makes no difference.
    hub().ZYRPlayer_PACKET_REQ_CASHITEMINFO_LIST();
}

void AbsLayer::IAPConsumeReultforRecovery(bool, const char*, const char*, const char*)
{
    // Uncredited purchases are settled one by one: each is reported and consumed, and then the
    // next is looked for, until the store has none or offers the same receipt again.
    lookForUncredited(true);
}

// A purchase that is found again right after its consumption can't be used up now. It is left for another time.
void AbsLayer::lookForUncredited(bool isAfterConsumption)
{
    // Copied into the callback, because the answer comes later, when another report may have
    // replaced the member. Otherwise it is empty and holds back no real receipt.
    const std::string left = isAfterConsumption ? reportedReceipt_ : "";
    const auto report = [left](AbsLayer& layer, bool ok, const char* id, const char* receipt, const char* signature) {
        layer.IAPErrReult(ok && receipt && receipt != left, id, receipt, signature);
    };
    InAppPurchaseBridge::sharedIAP().checkErrorbuyCrystal(playerNumber().c_str(), nullptr, toTopScreen(report));
}

void AbsLayer::IAPErrReult(bool ok, const char* productId, const char* receipt, const char* signature)
{
    // Set whether or not anything was found, since the look has ended either way.
    engine::settings().setBool(kMayAsk, true);
    if (ok && productId && receipt)
        selectAndReport(productId, receipt, signature);
}

void AbsLayer::onDataLoaded()
{
    // Called only for its effect; the result doesn't matter here.
    hub().TakePurchase(); // its answer may still come, and the data has it already
    if (!hub().GetCashItemInfoList().empty()) // else it is looked for when the products are known
        lookForUncredited();
}

void AbsLayer::onProductList(const Packet& packet)
{
    const auto products = packet.payloadReader().records<ST_CashItemInfo>(0, 1, StoreLists::kMaxProducts);
    hub().SetCashItemInfoList(products);
    // A new list has not been given the store's prices yet, so those asked for earlier no longer
    // count.
    engine::settings().setBool(kHasPrices, false);
    // The store is not asked for anything else while a purchase is open in it.
    if (InAppPurchaseBridge::sharedIAP().isBuying())
        return;
    const std::string popup = getPopup() ? getPopup()->name() : "";
    // Prices are asked for only where they are seen. The look for uncredited purchases isn't
    // skipped by this: it follows the last price answer.
    if (isShopTab(popup) || isBannerPopup(popup))
        return askPrices();
    engine::settings().setBool(kMayAsk, false);
    lookForUncredited();
}

void AbsLayer::askPrices()
{
    constexpr float patience = 10; // a store without a network may never answer
    engine::settings().setBool(kMayAsk, false);
    showStoreBusy(true);
    // Runs beside the longer wait that showStoreBusy has started, and the shorter one removes the
    // dimmer. A store that stays silent thus blocks the shop for 10, not 30.
    childByTag(kPurchaseDimmer)->run(engine::sequence({engine::wait(patience), engine::removeSelf()}));
    InAppPurchaseBridge::sharedIAP().setDisplayPrice(1, nullptr, toTopScreen(&AbsLayer::IAPPriceReult));
}

void AbsLayer::IAPPriceReult(bool ok, const char* productId, const char* price, const char*)
{
    // Called once for each product. A call that is not ok or has no id closes the series, and only
    // that one goes on below.
    if (ok && productId) {
        if (price)
            hub().SetDisplayPrice(productId, price);
        return;
    }
    engine::settings().setBool(kMayAsk, true);
    // Set even if the store closed the series with a failure, so that the shop doesn't ask again
    // at each turn of a tab.
    engine::settings().setBool(kHasPrices, true);
    showStoreBusy(false);
    const std::string popup = getPopup() ? getPopup()->name() : "";
    // Set before the redraw, which clears it. With a banner on top it stays set, and
    // refreshOutdatedShop makes up for the redraw later.
    isShopOutdated_ = true;
    if (isShopTab(popup))
        updateChargeCrystalPopup();
    else if (isBannerPopup(popup))
        UpdatePurchaseBannerPopupPrice();
    lookForUncredited();
}

// --- Who wants to know of a purchase

namespace {

using Track = void (*)(const char* token);

// An event without a token is not sent.
void track(const char* event, Track send)
{
    if (const std::string token = GameUserData().attributionToken(event); !token.empty())
        send(token.c_str());
}

constexpr struct {
    int points;
    const char* event;
    Track send;
} kVipMilestones[] = {
    {40, "VIP40", AdjustSDK::TrackEvent_VIP40},
    {80, "VIP80", AdjustSDK::TrackEvent_VIP80},
    {120, "VIP120", AdjustSDK::TrackEvent_VIP120},
    {400, "VIP400", AdjustSDK::TrackEvent_VIP400},
    {4000, "VIP4000", AdjustSDK::TrackEvent_VIP4000},
};

// The day is that of the device's local time, not of UTC.
int dayOfMonth(std::time_t time)
{
    std::tm parts{};
    localtime_r(&time, &parts);
    return parts.tm_mday;
}

void trackDailyPurchase()
{
    constexpr const char* key = "siLastDailyPurchaseTime";
    constexpr int aDay = 86401;
    const std::time_t now = Player::getCurrentTimeT();
    const std::time_t last = engine::settings().getInt(key);
    // Both tests are needed. From 23:50 on the 3rd to 00:10 on the 4th only 1200 seconds pass, but
    // the day differs, so it is sent; from the 3rd of one month to the 3rd of the next the day is
    // the same, but the time is too long, so it is sent as well.
    if (now - last < aDay && dayOfMonth(now) == dayOfMonth(last))
        return;
    track("DailyPurchase", AdjustSDK::TrackEvent_DailyPurchase);
    engine::settings().setInt(key, static_cast<int>(now));
}

}

void AbsLayer::TrankingIAP(std::uint8_t kind, const char* productId, float price, int crystals, int vipPoints)
{
    constexpr int valuePack = 3;
    GameAnalyticsBridge::shareds_psharedGameAnalytics().tracePurchase(productId, price, crystals);
    const int total = player() ? player()->purse.chargedCrystals : 0;
    // The total already includes this purchase, so the points are taken off to get the one before.
    // With a total of 130 and 60 points it was 70: the milestones 80 and 120 are passed now, 40
    // was before. One purchase may pass several.
    for (const auto& milestone : kVipMilestones)
        if (total - vipPoints < milestone.points && milestone.points <= total)
            track(milestone.event, milestone.send);
    if (kind == valuePack)
        track("ValuePack", AdjustSDK::TrackEvent_ValuePack);
    // Not sent through track, because this event carries the price as well.
    if (const std::string token = GameUserData().attributionToken("Purchase"); !token.empty())
        AdjustSDK::TrackEvent_Purchase(price, token.c_str());
    track("PurchaseCheck", AdjustSDK::TrackEvent_PurchaseCheck);
    trackDailyPurchase();
}
