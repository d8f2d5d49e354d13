// Promotion in the town: pictures that take turns on the notice board and beside the menu, an icon that shakes, and the
// list that opens from all of them.
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "game/system/town/SystemLayer.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/PurchaseOffer.h"

using engine::Node;

namespace {

// Layout of the list popup, pushed by ShowBannerListPopup. The numbers below it are node tags in
// that layout and in the menu, so they have to match the XML.
constexpr const char* kList = "BannerListPopup.xml";
constexpr int kCheckMark = 8002;
constexpr int kBar = 100000; // boxes in the menu
constexpr int kIcon = 60000;
constexpr std::uint8_t kNeverHidden = 1, kHiddenForAWeek = 2; // display kinds

// Loads one picture into both looks of a button, so it doesn't change back to an old banner while
// pressed. A missing button or a look that isn't a sprite is passed over.
void setButtonPicture(Node* button, const std::string& file)
{
    for (const char* look : {"normalbtn", "selectedbtn"})
        if (auto* picture = button ? dynamic_cast<engine::Sprite*>(button->childNamed(look)) : nullptr)
            picture->load(file);
}

// Where banners open by themselves, players may ask to be left alone.
bool canBeHidden(const ST_Banner& banner, int position)
{
    // Positions outside these three open on a press, so their banners get no check mark and an
    // earlier dismissal doesn't count for them.
    const bool opensItself = position == BANNER_TOWN || position == BANNER_SUMMON || position == BANNER_BOOT;
    return opensItself && banner.displayKind != kNeverHidden;
}

// A package on sale can end at another time than the banner that promotes it; its saleEnd wins.
// The banner's own endTime counts where there is no package or its saleEnd is 0.
int endOf(const ST_Banner& banner)
{
    const auto* package = banner.packageByte != 0 ? findPackage(banner.packageByte) : nullptr;
    return package && package->saleEnd != 0 ? package->saleEnd : banner.endTime;
}

}

// --- The list from the server

void SystemLayer::cb_reqBanner()
{
    if (tutorial().IsPlayingTutorial() || layouts().getIsBannerShowed())
        return;
    // Set before the requests go out, so entering the town again doesn't ask for the lists twice
    // while the flag stands.
    layouts().setIsBannerShowed(true);
    hub().ZYRPlayer_PACKET_REQ_CASHITEMINFO_LIST();
    hub().ZYRPlayer_PACKET_REQ_BANNERLIST();
}

void SystemLayer::onBannerList()
{
    // The turns start from -1 because nextBanner steps before it looks, so the first picture is
    // entry 0. The icon takes no turns and is set at once.
    ShowMultiBannerPopup(BANNER_TOWN, 0, 0);
    mainButtonBanner_ = -1;
    if (hub().getBannerListSizeByOpenPosition(BANNER_TOWN_BUTTON) > 0)
        once("cb_setMainButtonBanner", 0, [this](float) { cb_setMainButtonBanner(); });
    barBanner_ = -1;
    if (hub().getBannerListSizeByOpenPosition(BANNER_TOWN_BAR) > 0)
        once("cb_setBarBanner", 0, [this](float) { cb_setBarBanner(); });
    _updateIconBanner();
}

// --- Taking turns

const ST_Banner* SystemLayer::nextBanner(E_BANNER_POSITION_TYPE position, int& index) const
{
    // Looks at each entry at most once, beginning after the index and wrapping round. With 3
    // banners and index 2 it tries 0, 1, 2, so a single valid banner is found again on every turn.
    // The modulo also brings back an index left over from a longer list. With an empty list the
    // index stays as it was.
    const int count = hub().getBannerListSizeByOpenPosition(position);
    for (int tries = 0; tries < count; ++tries) {
        index = (index + 1) % count;
        const ST_Banner* banner = hub().getBannerByTypeNIndex(position, index);
        if (CheckValidBanner(banner))
            return banner;
    }
    return nullptr;
}

void SystemLayer::cb_setMainButtonBanner()
{
    constexpr float pause = 5;
    const auto again = [this] { once("cb_setMainButtonBanner", pause, [this](float) { cb_setMainButtonBanner(); }); };
    // While a still picture stands in for the town there is no button to paint. The timer goes on
    // without stepping the index, so no banner loses its turn.
    if (!town())
        return again();
    const std::string picture = bannerPicture(nextBanner(BANNER_TOWN_BUTTON, mainButtonBanner_), "mini_town.jpg");
    Node* button = ui::find(buildings(), {100000, 2007016});
    // Without a button or a picture no new timer is set and the turns end here; onBannerList
    // starts them again.
    if (!button || picture.empty())
        return;
    setButtonPicture(button, picture);
    again();
}

void SystemLayer::cb_setBarBanner()
{
    constexpr float pause = 8;
    updateIconNBarBannerPosition();
    Node* box = ui::find(hubMenu(), {kBar});
    // Hidden first and shown again only once a picture is loaded, so an early return leaves no bar
    // with an outdated banner.
    ui::hide(box, {});
    const std::string picture = bannerPicture(nextBanner(BANNER_TOWN_BAR, barBanner_), "mini_top.jpg");
    Node* button = ui::find(box, {1007013});
    if (!button || picture.empty())
        return;
    setButtonPicture(button, picture);
    ui::show(box, {});
    once("cb_setBarBanner", pause, [this](float) { cb_setBarBanner(); });
}

// --- The icon

void SystemLayer::_updateIconBanner()
{
    Node* box = ui::find(hubMenu(), {kIcon});
    Node* button = ui::find(box, {1007018});
    if (!button)
        return;
    // The box's user word carries the index of the banner on the icon, which pressBanner reads
    // back. The loop stops at the first valid banner that has a picture, so if entry 0 has expired
    // and entry 1 is fine, the word becomes 1.
    box->setUserWord(0);
    box->setVisible(false);
    const ST_Banner* banner = nullptr;
    std::string picture;
    for (int i = 0; picture.empty() && i < hub().getBannerListSizeByOpenPosition(BANNER_TOWN_ICON); ++i) {
        banner = hub().getBannerByTypeNIndex(BANNER_TOWN_ICON, i);
        picture = CheckValidBanner(banner) ? bannerPicture(banner, "icon.png") : "";
        box->setUserWord(i);
    }
    if (picture.empty())
        return updateIconNBarBannerPosition();

    box->setVisible(true);
    setButtonPicture(button, picture);
    // The shake moves the button, so its resting x is kept in its user word the first time and
    // restored on later calls. Otherwise a refresh in the middle of a shake would take the shifted
    // place as the new rest. Old actions are stopped before the new loop, or the shakes would pile
    // up.
    if (button->userWord() == 0)
        button->setUserWord(static_cast<int>(button->x()));
    button->setX(static_cast<float>(button->userWord()));
    button->stopAll();
    button->run(engine::forever(engine::sequence({ui::shake(), engine::wait(8.2f)})));

    constexpr int countdownFrom = 3600000;
    if (Node* label = ui::find(box, {ui::kText})) {
        const int end = endOf(*banner);
        const bool hasCountdown = end - Player::getCurrentTimeT() <= countdownFrom;
        label->setVisible(hasCountdown);
        // An earlier countdown is cancelled even if the label is now hidden, since it would go on
        // counting to the end of the previous banner.
        label->cancel(kCountDown);
        if (hasCountdown)
            countDown(label, end);
    }
    updateIconNBarBannerPosition();
}

// Reads the visibility of its neighbours, so call it after they are shown or hidden. With an offer
// or gifts visible the base is 900: the icon goes to 794 and the bar to 1000, or to 900 without an
// icon. With neither, the base is 800. If one of the four nodes is missing, nothing moves.
void SystemLayer::updateIconNBarBannerPosition()
{
    const Node* offer = ui::find(hubMenu(), {40000, 10000});
    const Node* gifts = ui::find(hubMenu(), {40000, 20000});
    Node* icon = ui::find(hubMenu(), {kIcon});
    Node* bar = ui::find(hubMenu(), {kBar});
    if (!offer || !gifts || !icon || !bar)
        return;
    const float base = offer->visible() || gifts->visible() ? 900 : 800;
    bar->setX(icon->visible() ? base + 100 : base);
    icon->setX(base - 106);
}

// --- The popup of a list

bool SystemLayer::pressBanner(int buttonTag)
{
    // Checked again at the press, because a banner may have expired since its picture was put up.
    const auto open = [this](E_BANNER_POSITION_TYPE position, int index) {
        if (CheckValidBanner(hub().getBannerByTypeNIndex(position, index)))
            ShowBannerListPopup(position, index);
    };
    const Node* icon = ui::find(hubMenu(), {kIcon});
    if (buttonTag == 2007016)
        open(BANNER_TOWN_BUTTON, mainButtonBanner_);
    else if (buttonTag != 1007018)
        open(BANNER_TOWN_BAR, barBanner_);
    else if (icon)
        open(BANNER_TOWN_ICON, static_cast<int>(icon->userWord()));
    return true;
}

void SystemLayer::ShowBannerListPopup(E_BANNER_POSITION_TYPE position, int start)
{
    const int count = hub().getBannerListSizeByOpenPosition(position);
    if (start < 0 || start >= count)
        return;
    // Starts from an empty state, so check marks from the list opened before don't carry over.
    bannerList_ = {};
    bannerList_.position = position;
    for (int i = 0; i < count; ++i) {
        // The pressed banner comes first and the rest follow in a circle: with 4 banners and start
        // 2 the order is 2, 3, 0, 1. Entries are copied, so the open popup keeps its pages if the
        // hub's list changes.
        const ST_Banner* banner = hub().getBannerByTypeNIndex(position, (start + i) % count);
        if (!banner)
            return;
        if (canBeHidden(*banner, position) && isBannerDismissed(*banner))
            continue;
        bannerList_.isHidden[std::int64_t{banner->uniqueNumber}] = false;
        if (CheckValidBanner(banner))
            bannerList_.banners.push_back(*banner);
    }
    if (bannerList_.banners.empty())
        return;
    // The popup has to be open before the first page is filled, because UpdateBannerListPopup
    // writes into popupRoot(). If no page could be shown, turnBannerPage puts the index back to -1
    // and the popup is closed again.
    pushPopup(kList);
    bannerList_.index = -1;
    turnBannerPage(1);
    if (bannerList_.index < 0)
        popPopup(false);
}

// To the next page that can be shown; where there is none, the shown one stays.
void SystemLayer::turnBannerPage(int step)
{
    const int shown = bannerList_.index;
    const int pages = static_cast<int>(bannerList_.banners.size());
    // The reference moves bannerList_.index itself, since UpdateBannerListPopup reads the page
    // from there. Stepping forward from page 1 when page 2 has no picture lands on page 3;
    // stepping past the last page ends the loop and the old index is restored.
    for (int& page = bannerList_.index; (page += step) >= 0 && page < pages;)
        if (UpdateBannerListPopup())
            return;
    bannerList_.index = shown;
}

bool SystemLayer::UpdateBannerListPopup()
{
    const auto index = static_cast<std::size_t>(bannerList_.index);
    if (index >= bannerList_.banners.size())
        return true;
    const ST_Banner& banner = bannerList_.banners[index];
    // Decided before any node is touched, so a page that can't be shown leaves the previous one
    // intact on the screen.
    const std::string picture = CheckValidBanner(&banner) ? bannerPicture(&banner, "big.jpg") : "";
    if (picture.empty())
        return false;

    Node* root = popupRoot();
    if (ui::isFeatureOff("ios_review_mode"))
        ui::hide(root, {22007003});
    LayoutManager::setTextureImage(ui::find<Sprite>(root, {8000}), picture);
    ui::show(root, {10000});
    const bool hasCheck = canBeHidden(banner, bannerList_.position);
    for (const int part : {8001, 22007004, 9000})
        ui::show(root, {10000, part}, hasCheck);
    // The check mark comes from the map and not from the node, so a choice made on one page is
    // still there when the player turns back to it.
    ui::show(root, {10000, kCheckMark}, hasCheck && bannerList_.isHidden[std::int64_t{banner.uniqueNumber}]);
    if (hasCheck)
        ui::setText(root, {10000, 9000},
            ui::words(banner.displayKind == kHiddenForAWeek ? "ui.banner.week.agree" : "ui.banner.today.agree"));
    ui::show(root, {22007005}, index > 0);
    ui::show(root, {22007006}, index + 1 < bannerList_.banners.size());
    bannerList_.shown = banner.uniqueNumber;
    ui::setText(root, {10000, 9001}, text::format("(%d/%d)", index + 1, bannerList_.banners.size()));
    ShowBannerPuchaseDlg(&banner);
    return true;
}

// Stores the mark under the banner in bannerList_.shown, so it has to run before another page is
// drawn. On pages without a check box the mark is hidden, which stores false.
void SystemLayer::rememberBannerCheck()
{
    const Node* mark = ui::find(popupRoot(), {10000, kCheckMark});
    bannerList_.isHidden[bannerList_.shown] = mark && mark->visible();
}

bool SystemLayer::_menucallback_bannerList(Node* sender)
{
    switch (sender->tag()) {
    case 22007002:
        // The mark of the current page is not in the map yet, so it is saved before the marks of
        // all pages are turned into dismissals.
        rememberBannerCheck();
        for (const auto& [banner, isHidden] : bannerList_.isHidden)
            if (isHidden)
                dismissBanner(banner);
        popPopup(false);
        return true;
    case 22007003: {
        // Looked up again in the hub instead of using the copy; a banner that has left the list
        // gives null and the press does nothing. Link kinds 1 to 4 work without a link text,
        // others need one that isn't empty.
        const ST_Banner* banner = hub().getBannerByUniqueNumber(bannerList_.shown);
        constexpr int lastKindWithoutLink = 4;
        if (banner && ((banner->linkKind >= 1 && banner->linkKind <= lastKindWithoutLink) || banner->link[0] != '\0'))
            bannerLinkAction(banner);
        return true;
    }
    case 22007004:
        if (Node* mark = ui::find(popupRoot(), {10000, kCheckMark}))
            mark->setVisible(!mark->visible());
        return true;
    case 22007005:
    case 22007006:
        rememberBannerCheck();
        turnBannerPage(sender->tag() == 22007006 ? 1 : -1);
        return true;
    default:
        return false;
    }
}

void SystemLayer::showSubstantialSetInfoPopup()
{
    constexpr int crystalSet = 7;
    // Goes on until the hub returns null after the last entry and opens the first banner of the
    // crystal set. If there is none, nothing opens.
    for (int i = 0; const ST_Banner* banner = hub().getBannerByTypeNIndex(BANNER_DURATION, i); ++i)
        if (banner->kind == crystalSet) {
            ShowBannerPopup(BANNER_DURATION, banner);
            return;
        }
}
