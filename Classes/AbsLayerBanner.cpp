// Promotion banners: when one may be shown, the popup, and sequences of several at one place of the game.
#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/app/Application.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/text/RichText.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "platform/WriteableFileSystem.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/PurchaseOffer.h"

using engine::Node;

namespace {

// Stored in a banner's displayKind. Only 0 and 2 can be dismissed; isBannerDismissed ignores a
// stored choice for every other value.
enum DisplayKind : std::uint8_t { HiddenForADay = 0, Always = 1, HiddenForAWeek = 2 };
// Any other value, 0 included, makes bannerLinkAction open the banner's link. ToPackages and Buys
// also make CheckValidBanner test the package behind the banner.
enum LinkKind : std::uint8_t { ToProducts = 1, ToPackages = 2, ToTickets = 3, Buys = 4 };

constexpr const char* kBannerPopup = "BannerUITest.xml";
constexpr const char* kSequencePopup = "BannerUITest_Multi.xml";
constexpr int kCheckMark = 8002;

std::string settingOf(const char* pattern, std::int64_t banner)
{
    return text::format(pattern, banner);
}

// The setting under this key holds the time of the dismissal, not a flag, so that
// isBannerDismissed can work out when the banner returns. 0 stands for never dismissed.
std::string dismissedKey(std::int64_t banner)
{
    return settingOf("banner.unique.%lld", banner);
}

std::string viewsKey(std::int64_t banner)
{
    return settingOf("banner.unique.viewcount.%lld", banner);
}

// Banners that belong to a place show whatever the player has chosen.
bool showsAlways(const ST_Banner& banner, int position)
{
    // At these places ShowBannerPopup skips the dismissal and the view limit, counts no view and
    // hides the check mark.
    constexpr int fixed[] = {BANNER_TOWN_BAR, BANNER_TOWN_BUTTON, BANNER_CRYSTAL_SHOP_BAR, BANNER_SUMMON_VIP,
        BANNER_PACKAGES, BANNER_ATTENDANCE, BANNER_DURATION};
    return banner.displayKind == Always || std::find(std::begin(fixed), std::end(fixed), position) != std::end(fixed);
}

bool isSeenOften(const ST_Banner& banner)
{
    // A limit of 0 means no limit. With a limit of 3 the banner passes at stored counts 0, 1 and
    // 2, and the fourth showing is refused, because ShowBannerPopup tests this before it counts
    // the view.
    return banner.viewLimit > 0 && engine::settings().getInt(viewsKey(banner.uniqueNumber)) >= banner.viewLimit;
}

void countView(const ST_Banner& banner)
{
    if (banner.viewLimit == 0)
        return;
    const std::string key = viewsKey(banner.uniqueNumber);
    engine::settings().setInt(key, engine::settings().getInt(key) + 1);
}

// The popup's root knows its banner by number: the list may be replaced while it is open.
const ST_Banner* shownBanner(const AbsLayer& layer)
{
    // Null when no popup is open or the hub finds no banner of that number, so callers must test
    // the result. Looking it up at each press avoids keeping a pointer into a list that can
    // change.
    const Node* root = layer.popupRoot();
    return root ? AbsLayer::hub().getBannerByUniqueNumber(root->userWord()) : nullptr;
}

void rememberDismissal(const Node* root, std::int64_t banner)
{
    // The visibility of the mark is the player's choice itself; no other state is kept.
    // ShowBannerPopup hides it for banners that always show, so closing those stores nothing.
    const Node* mark = ui::find(root, {10000, kCheckMark});
    if (mark && mark->visible())
        AbsLayer::dismissBanner(banner);
}

void toggle(Node* node)
{
    if (node)
        node->setVisible(!node->visible());
}

// The store asks for it next. False: nobody sells it any more.
bool selectProductOf(const ST_Banner& banner)
{
    const auto* package = findPackage(banner.packageByte);
    const auto* duration = findDuration(banner.packageByte);
    // A package wins over a duration product when both tables know the number. The purchase id is
    // left as it was when neither does.
    if (package || duration)
        AbsLayer::hub().SetPurchaseProductId(package ? package->productId : duration->productId);
    return package || duration;
}

}

// --- What may be shown

bool AbsLayer::isBannerDismissed(const ST_Banner& banner)
{
    const std::time_t chosen = engine::settings().getInt(dismissedKey(banner.uniqueNumber));
    // The stored time counts only while the banner still has a kind that can be dismissed; changed
    // to Always, it shows again at once.
    if (chosen == 0 || (banner.displayKind != HiddenForADay && banner.displayKind != HiddenForAWeek))
        return false;
    // Hiding ends at the start of a game day, not a fixed number of hours after the choice. For
    // one day that is the next start after the choice; for a week six days are added first, so a
    // choice made on a Monday lasts until the first start after the same hour on Sunday.
    const int days = banner.displayKind == HiddenForAWeek ? 7 : 1;
    return Player::getCurrentTimeT() < nextGameDayStart(chosen + (days - 1) * kDaySeconds);
}

void AbsLayer::dismissBanner(std::int64_t bannerNumber)
{
    engine::settings().setInt(dismissedKey(bannerNumber), static_cast<int>(Player::getCurrentTimeT()));
}

bool AbsLayer::CheckValidBanner(const ST_Banner* banner)
{
    // The end time itself still counts as valid; the banner expires one second later.
    if (!banner || banner->endTime < Player::getCurrentTimeT())
        return false;
    const auto standsAt = [banner](std::uint8_t position) {
        return hub().IsBannerInPosition(position, static_cast<int>(banner->uniqueNumber));
    };
    // packageByte matters only for a banner that sells, by its link or by its place. For others
    // the number is ignored and the end time alone decides.
    const bool sells = banner->linkKind == ToPackages || banner->linkKind == Buys || standsAt(BANNER_PACKAGES)
        || standsAt(BANNER_DURATION);
    if (banner->packageByte == 0 || !sells)
        return true;
    // A number found among the packages must be on sale now. One found only among the duration
    // products is enough by itself, and one in neither table makes the banner invalid.
    if (const auto* package = findPackage(banner->packageByte))
        return isOnSale(*package);
    return findDuration(banner->packageByte) != nullptr;
}

std::string AbsLayer::GetBannerSavePath(std::string imageAddress)
{
    // The last character of the address is dropped before the name is cut out: "x/spring1" gives
    // "spring". Without a slash rfind returns npos, and npos + 1 wraps to 0, so the whole text
    // becomes the name. Callers append the ending for the picture they want.
    if (!imageAddress.empty())
        imageAddress.pop_back();
    const std::string name = imageAddress.substr(imageAddress.rfind('/') + 1);
    return engine::files().writableFolder() + "banner/" + hub().getLocaleString() + "/" + name + "_"
        + hub().getRegionString();
}

// A broken one is removed, so that it is downloaded again.
bool AbsLayer::checkValidBannerImage(const std::string& path)
{
    if (path.empty() || !engine::files().exists(path))
        return false;
    // Loading the texture is the test. A file that exists but doesn't load is deleted and then
    // reported just like an absent one.
    if (engine::textures().load(path))
        return true;
    WriteableFileSystem::delFile(path);
    engine::files().purgeLookup();
    return false;
}

std::string AbsLayer::bannerPicture(const ST_Banner* banner, const char* use)
{
    if (!banner || banner->image[0] == '\0')
        return {};
    // An empty result covers no banner, no image address and no usable file alike; ShowBannerPopup
    // then shows nothing.
    const std::string path = GetBannerSavePath(banner->image) + use;
    return checkValidBannerImage(path) ? path : "";
}

// --- The popup

Node* AbsLayer::ShowBannerPopup(std::uint8_t position, int index)
{
    return ShowBannerPopup(position, hub().getBannerByTypeNIndex(position, index));
}

Node* AbsLayer::ShowBannerPopup(std::uint8_t position, const ST_Banner* banner)
{
    // Null means nothing was opened, which ShowMultiBannerPopup takes as a reason to try the next
    // banner. A forced tutorial blocks even the banners that always show.
    if (!CheckValidBanner(banner) || tutorial().IsForcePlaying())
        return nullptr;
    const bool always = showsAlways(*banner, position);
    if (!always && (isBannerDismissed(*banner) || isSeenOften(*banner)))
        return nullptr;
    // Checked before the view is counted, so a banner whose picture isn't there yet doesn't use up
    // one of its views.
    const std::string picture = bannerPicture(banner, "big.jpg");
    if (picture.empty())
        return nullptr;
    if (!always)
        countView(*banner);

    pushPopup(kBannerPopup);
    Node* root = popupRoot();
    if (!root)
        return getPopup();
    // The button callbacks and the price update find the banner through this number. While it is
    // 0, _menucallback_banner refuses every button.
    root->setUserWord(banner->uniqueNumber);
    LayoutManager::setTextureImage(ui::find<Sprite>(root, {8000}), picture);
    ui::show(root, {10000});
    ui::show(root, {22007003}, !ui::isFeatureOff("ios_review_mode") || banner->link[0] == '\0');
    for (const int part : {8001, kCheckMark, 22007004, 9000})
        ui::show(root, {10000, part}, !always);
    if (always) {
        if (Node* link = ui::find(root, {22007003, 22007003}))
            link->setScaleY(538); // over the whole picture
    } else {
        ui::setText(root, {10000, 9000},
            ui::words(banner->displayKind == HiddenForAWeek ? "ui.banner.week.agree" : "ui.banner.today.agree"));
    }
    // Comes after the push, because it looks for the bar in the popup now open. It also hides the
    // bar for banners that sell nothing.
    ShowBannerPuchaseDlg(banner);
    return getPopup();
}

// --- Its purchase bar

// In one line, at its right end; there are two places for it, with and without a countdown beside it.
static void showOfferTexts(Node* bar, const PurchaseOffer& offer)
{
    const bool hasTimer = offer.endTime > 0;
    const ui::ColoredText parts[] = {
        {vipPointsText(offer.vipPoints), ui::kWhite}, {offer.limit, {90, 216, 0}}, {offer.stock, {255, 120, 110}}};
    std::string line;
    std::vector<ui::ColoredText> shown;
    // Empty parts are left out. The same text, spaces included, goes into the coloured parts and
    // into the plain line, so that the width measured from one fits the other.
    for (const ui::ColoredText& part : parts)
        if (!part.text.empty()) {
            shown.push_back({part.text + "  ", part.color});
            line += shown.back().text;
        }
    ui::show(bar, {9000}, hasTimer);
    ui::show(bar, {9001}, !hasTimer);
    auto* rich = ui::find<engine::RichText>(bar, {hasTimer ? 9000 : 9001});
    auto* measure = ui::find<engine::Label>(bar, {hasTimer ? 9005 : 9006});
    if (!rich || !measure)
        return;
    // The hidden label serves only as a ruler for the text. With a rich text 300 wide and a line
    // of 220, the text moves 80 to the right; a line wider than its box stays where it is.
    measure->setText(line);
    measure->setVisible(false);
    ui::setRichText(rich, {}, shown, measure->fontSize());
    rich->setX(rich->x() + std::max(rich->width() - measure->width(), 0.0f));
}

void AbsLayer::ShowBannerPuchaseDlg(const ST_Banner* banner)
{
    Node* bar = ui::find(popupRoot(), {20000});
    // Hidden first, so that each early return below leaves no empty bar behind.
    ui::hide(bar, {});
    if (!bar || !banner || banner->packageByte == 0 || banner->linkKind != Buys)
        return;
    const PurchaseOffer offer = offerOfBanner(banner->packageByte);
    if (offer.price.empty())
        return;
    bar->setVisible(true);
    ui::setText(bar, {9002}, offer.price);
    ui::setText(bar, {9003}, offer.price);

    Node* timer = ui::find(bar, {10000});
    ui::show(timer, {}, offer.endTime > 0);
    if (offer.endTime > 0)
        countDown(ui::find(timer, {9000}), offer.endTime);
    showOfferTexts(bar, offer);

    const auto& settings = engine::settings();
    // The list is asked for only while connected and while setCashItemPrice isn't set;
    // readyToAndroidSend counts as true when it was never stored.
    if (hub().IsGameServerConnected() && !settings.getBool("setCashItemPrice")
        && settings.getBool("readyToAndroidSend", true))
        hub().ZYRPlayer_PACKET_REQ_CASHITEMINFO_LIST();
}

void AbsLayer::UpdatePurchaseBannerPopupPrice()
{
    // Works on whatever banner popup is open now and quietly does nothing if its banner or product
    // can't be found. It fills the same two labels as ShowBannerPuchaseDlg.
    const ST_Banner* banner = shownBanner(*this);
    if (!banner || banner->packageByte == 0)
        return;
    const auto* package = findPackage(banner->packageByte);
    const auto* duration = findDuration(banner->packageByte);
    if (!package && !duration)
        return;
    const std::string price = package ? package->priceText : duration->priceText;
    for (const int label : {9002, 9003})
        ui::setText(popupRoot(), {20000, label}, price);
}

void AbsLayer::SetPackageEndTimeByCondition(std::uint8_t kind, std::uint8_t condition)
{
    constexpr int byPlayerLevel = 1;
    constexpr int byScreen = 2;
    // A condition of 0 or an unknown kind starts no sale. The current time is handed over as the
    // moment of the start.
    if ((kind == byPlayerLevel || kind == byScreen) && condition != 0)
        hub().StartPackageSales(kind, condition, Player::getCurrentTimeT());
}

// --- Several at one place, one after another

void AbsLayer::ShowMultiBannerPopup(int position, int index, int filter)
{
    const auto place = static_cast<std::uint8_t>(position);
    for (; const ST_Banner* banner = hub().getBannerByTypeNIndex(place, index); ++index) {
        // Saved before the banner is tried, so that the next call goes on behind the last one
        // looked at. If banner 0 is dismissed and banner 1 shows, index 1 is stored and
        // ShowNextMultiBannerPopup begins at 2.
        bannerSequence_ = {place, index, banner->uniqueNumber, filter};
        // A filter below 1 lets every banner through.
        if (filter >= 1 && filter != banner->conditionValue)
            continue;
        if (Node* popup = ShowBannerPopup(place, banner))
            return popup->setName(kSequencePopup);
    }
}

void AbsLayer::ShowNextMultiBannerPopup()
{
    ShowMultiBannerPopup(bannerSequence_.position, bannerSequence_.index + 1, bannerSequence_.filter);
}

// --- Buttons

void AbsLayer::bannerLinkAction(const ST_Banner* banner)
{
    if (!banner)
        return;
    if (banner->linkKind == Buys) {
        // The product has to be selected before buyCrystal runs. The popup isn't closed on this
        // path.
        if (selectProductOf(*banner))
            buyCrystal();
        return;
    }
    // Copied before the popup closes, so that nothing below reads through the banner pointer
    // afterwards.
    const std::string link = banner->link;
    const int kind = banner->linkKind;
    popPopup(false);
    switch (kind) {
    case ToProducts:
        return showShopTab("Normal");
    case ToPackages:
        return showShopTab("Package");
    case ToTickets:
        return showShopTab("Duration");
    default:
        return engine::openUrl(link);
    }
}

bool AbsLayer::_menucallback_banner(Node* sender)
{
    const Node* root = popupRoot();
    // A press during a purchase is swallowed: true reports it as handled though nothing happened.
    if (isStoreBusy())
        return true;
    if (!root || root->userWord() == 0)
        return false;
    switch (sender->tag()) {
    case 22007002:
        rememberDismissal(root, root->userWord());
        popPopup(false);
        return true;
    case 22007003:
        bannerLinkAction(shownBanner(*this));
        return true;
    case 22007004:
        toggle(ui::find(root, {10000, kCheckMark}));
        return true;
    default:
        return false;
    }
}

bool AbsLayer::_menucallback_multibanner(Node* sender)
{
    // Read before the call below, which may close the popup the sender belongs to. The busy test
    // is needed because a swallowed press also returns true, and the sequence would move on with
    // the old popup still open.
    const bool closes = sender->tag() == 22007002 && !isStoreBusy();
    const bool handled = _menucallback_banner(sender);
    if (handled && closes)
        ShowNextMultiBannerPopup();
    return handled;
}

// The row of the shop that opened the popup has selected what its button buys.
static bool pressRowBanner(AbsLayer& layer, int button)
{
    if (layer.isStoreBusy())
        return true;
    // The check mark button is reported as handled but does nothing here; unknown buttons return
    // false.
    if (button != 22007002 && button != 22007003)
        return button == 22007004;
    layer.popPopup(false);
    if (button == 22007003)
        layer.buyCrystal();
    return true;
}

bool AbsLayer::_menucallback_package(Node* sender)
{
    return pressRowBanner(*this, sender->tag());
}

bool AbsLayer::_menucallback_duration(Node* sender)
{
    return pressRowBanner(*this, sender->tag());
}
