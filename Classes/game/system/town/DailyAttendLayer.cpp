/*
 * Shows the month's rewards, asks the server for today's and books it on the player once it is
 * granted. The booking is static and works on DA_UI: a press on today's slot stores its day in
 * idxSelectedItem and sends the request, and receiveDailyBonus takes that day, pays it and moves
 * eState on. The popup of updateDataOnTop shows the amount booked there, so the booking has to
 * come first. readToday turns the player's attendance into days_, today_ and eState, which the
 * rows and the presses go by.
 */
#include "game/system/town/DailyAttendLayer.h"

#include "GameContext.h"
#include "data/DailyBonusInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "platform/SocialBridges.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "ui/NodeTools.h"

namespace DA_UI {
int curMonth = 0;
int idxSelectedItem = -1;
State eState = NotReceived;
bool isReceived_2X = false;
ST_Point oPointReceived;
}

namespace {

constexpr int kDaysInRow = 5;
constexpr int kHighestBadge = 15;
constexpr int kDayButton = 3007002;
constexpr int kBannerButton = 11007011;
constexpr int kCloseButton = 2007002;
constexpr const char* kConfirmPopup = "PopupDailyAttendCheck.xml";
constexpr const char* kBoastPopup = "FacebookBoastingBannerPopup.xml";

bool isSameDay(std::time_t one, std::time_t other)
{
    return gameDayStart(one) == gameDayStart(other);
}

int monthOfToday()
{
    return gameDate(Player::getCurrentTimeT()).tm_mon + 1;
}

// Takes the month from 1 and the day from 0. curMonth is 0 until it is read, hence the lower
// bound; readToday takes a null as the end of the month. The checks come before the casts, which
// would turn a day of -1 into 255.
const ST_DailyBonusInfo* rewardOf(const Player& player, int month, int day)
{
    const auto* table = player.GetDailyBonusInfoMgr();
    if (!table || month < 1 || day < 0 || day >= CDailyBonusInfoMgr::kDays)
        return nullptr;
    return table->GetDailyBonusInfo(static_cast<std::uint8_t>(month - 1), static_cast<std::uint8_t>(day));
}

bool hasVipShare(const ST_DailyBonusInfo& info)
{
    return info.ucVIPLevelConditionForDoublePointValue > 0;
}

bool canTakeVipShare(const Player& player, const ST_DailyBonusInfo& info)
{
    return hasVipShare(info) && player.GetVIPLevel() >= info.ucVIPLevelConditionForDoublePointValue;
}

ST_Point grant(Player& player, const ST_DailyBonusInfo& info)
{
    ST_Point granted;
    player.ChangePoint(info.ucPointType, info.ssPointValue, info.slPointParam, granted, false);
    return granted;
}

}

// --- The rules, also without the screen

void DailyAttendLayer::install()
{
    screenServices().attendanceHasReward = hasRewardToGet;
    screenServices().receiveDailyBonus = receiveDailyBonus;
}

// A day without a share taken counts as a reward at once. Otherwise the first share has already
// raised attendance.day, so today's entry is at day - 1, and only a second share within the
// player's VIP level is left.
bool DailyAttendLayer::hasRewardToGet()
{
    if (!player())
        return false;
    const PlayerAttendance& attendance = player()->attendance;
    if (!isSameDay(attendance.lastTime, Player::getCurrentTimeT()))
        return true;
    const ST_DailyBonusInfo* info = rewardOf(*player(), monthOfToday(), attendance.day - 1);
    return info && attendance.todayFlag == 0 && canTakeVipShare(*player(), *info);
}

void DailyAttendLayer::receiveDailyBonus()
{
    // Cleared before any return, so one request pays once: a second answer finds -1 and loads the
    // game data instead.
    const int day = std::exchange(DA_UI::idxSelectedItem, -1);
    if (!player())
        return;
    if (day < 0) // only the server knows which one
        return hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    const ST_DailyBonusInfo* info = rewardOf(*player(), DA_UI::curMonth, day);
    const bool isFirstShare = DA_UI::eState == DA_UI::NotReceived;
    const bool takesVipShare = info && canTakeVipShare(*player(), *info);
    DA_UI::isReceived_2X = false;
    if (!info || DA_UI::eState == DA_UI::Done || (!isFirstShare && !takesVipShare))
        return;

    DA_UI::oPointReceived = grant(*player(), *info);
    // Both shares come with one answer here. Two grants of 50 of one type show as 100; if the
    // types differ, both are paid but the popup gets only the first.
    if (isFirstShare && takesVipShare) {
        DA_UI::isReceived_2X = true;
        const ST_Point second = grant(*player(), *info);
        if (second.type == DA_UI::oPointReceived.type) // a hero who comes twice brings soul stones
            DA_UI::oPointReceived.value += second.value;
    }
    // The day counts first shares only: with day at 4, the first share makes it 5, and a second
    // one later that day leaves it at 5. The new lastTime tells readToday that today's entry is
    // now at day - 1.
    PlayerAttendance& attendance = player()->attendance;
    attendance.day += isFirstShare;
    attendance.todayFlag = takesVipShare;
    attendance.lastTime = Player::getCurrentTimeT();
    DA_UI::eState = hasVipShare(*info) && !takesVipShare ? DA_UI::VipShareOpen : DA_UI::Done;
}

// --- The board

DailyAttendLayer::DailyAttendLayer()
{
    tutorial().helper_preloadCharSummonEffect();
}

void DailyAttendLayer::initData(const char*)
{
    // Needed although initMenu refreshes too: updateDataOnTop skips the reading while
    // getNetDelayedCmd names an attendance answer.
    readToday();
}

void DailyAttendLayer::readToday()
{
    if (!player())
        return;
    player()->UpdateDailyBonus();
    const PlayerAttendance& attendance = player()->attendance;
    DA_UI::curMonth = monthOfToday();
    for (days_ = 0; rewardOf(*player(), DA_UI::curMonth, days_);)
        ++days_;

    // Before today's first share, attendance.day is the index of the slot to take; after it, one
    // past that slot. So today_ is 4 with 4 days taken, and stays 4 when the share raises day to
    // 5.
    if (!isSameDay(attendance.lastTime, Player::getCurrentTimeT())) {
        today_ = attendance.day;
        DA_UI::eState = DA_UI::NotReceived;
        return;
    }
    today_ = std::max(attendance.day - 1, 0);
    const ST_DailyBonusInfo* info = rewardOf(*player(), DA_UI::curMonth, today_);
    // Asks whether the day has a second share, not whether the player may take it, so that a press
    // can offer VIP to those below the level.
    const bool isVipShareOpen = attendance.todayFlag == 0 && info && hasVipShare(*info);
    DA_UI::eState = isVipShareOpen ? DA_UI::VipShareOpen : DA_UI::Done;
}

void DailyAttendLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    layouts().createLayer(view, "DailyAttendUITest.xml");
    layouts().createLayer(menu, "MainUIMenuTest.xml");
    // Taken out of the layout and held by glow_ before the rows are filled, since fillDay hangs it
    // into today's slot.
    glow_ = ui::find(view, {8009});
    if (glow_)
        glow_->detach();
    chooseBanner();
    updateDataOnTop(nullptr);
    scrollToToday();
}

// Runs after the table is filled. With a minOffset of -300 and rows of 100, index 12 lies in row 2
// and gives -100; index 30 in row 6 would give 300 and is cut to 0. Without days, the division
// would be by 0 rows.
void DailyAttendLayer::scrollToToday()
{
    auto* board = ui::find<engine::TableView>(getView(), {500000});
    if (!board || days_ == 0)
        return;
    const float rowHeight = board->scrollSize().height / static_cast<float>(rowCount());
    const float top = board->minOffset().y + rowHeight * static_cast<float>(today_ / kDaysInRow);
    board->setOffset({0, std::min(top, 0.f)});
}

// Rounds up: 31 days make 7 rows, 30 make 6, none make 0.
int DailyAttendLayer::rowCount() const
{
    return (days_ + kDaysInRow - 1) / kDaysInRow;
}

void DailyAttendLayer::chooseBanner()
{
    auto* shown = ui::find<Sprite>(getView(), {8014});
    const int count = hub().getBannerListSizeByOpenPosition(BANNER_ATTENDANCE);
    if (!shown || count == 0)
        return;
    // Starts at a random banner and tries each once in a circle: with 4 banners and first at 2,
    // the order is 3, 0, 1, 2. If none is valid, banner_ stays -1 and a press opens nothing.
    const int first = engine::random31() % count;
    for (int tried = 1; tried <= count && banner_ < 0; ++tried) {
        const int index = (first + tried) % count;
        const ST_Banner* banner = hub().getBannerByTypeNIndex(BANNER_ATTENDANCE, index);
        if (!CheckValidBanner(banner))
            continue;
        banner_ = index;
        if (const std::string picture = bannerPicture(banner, "mini_dailybonus.jpg"); !picture.empty())
            LayoutManager::setTextureImage(shown, picture);
    }
}

void DailyAttendLayer::updateDataOnTop(const Packet* packet)
{
    if (packet && packet->id == reply::AttendanceRewarded && packet->payloadReader().i32(0) == 1) {
        _displayConfirmPopup();
        keeperVoice().playSystemMessage("daily_attend_ok");
    }
    if (hub().getNetDelayedCmd() != reply::AttendanceRewarded) // the answer belongs to the board as it was
        readToday();
    ui::refillTable(getView(), {500000}, static_cast<std::size_t>(rowCount()),
        [this](Node& row, int index) { fillRow(row, index); });
    // The month is 0 until readToday has found a player, hence the lower bound.
    ui::setMaskPicture(
        getView(), {8001}, text::format("Kelda/ko/image/mask/txt_attend_mon%d", std::max(DA_UI::curMonth, 1)));
    updateTopMenuData(nullptr);
}

void DailyAttendLayer::fillRow(Node& row, int index)
{
    // The slots of a row have the tags 10000 to 50000: row 1, place 2 is day 7 in slot 30000. With
    // 31 days, the last row shows day 30 and hides the other four.
    for (int place = 0; place < kDaysInRow; ++place) {
        Node* slot = ui::find(&row, {(place + 1) * 10000});
        const int day = index * kDaysInRow + place;
        ui::show(slot, {}, day < days_);
        if (slot && day < days_)
            fillDay(*slot, day);
    }
}

void DailyAttendLayer::fillDay(Node& slot, int day)
{
    const ST_DailyBonusInfo* info = rewardOf(*player(), DA_UI::curMonth, day);
    if (!info)
        return;
    ui::showReward(&slot, {info->ucPointType, info->ssPointValue, info->slPointParam});
    ui::setText(&slot, {ui::kText}, std::to_string(info->ssPointValue));
    for (const int badge : {8005, 8006, 8007})
        ui::show(&slot, {badge}, hasVipShare(*info));
    // Levels above kHighestBadge share its picture: 18 shows that of 15.
    if (hasVipShare(*info))
        ui::setMaskPicture(&slot, {8006},
            text::format("Kelda/ko/image/mask/txt_attend_vip%d",
                std::min<int>(info->ucVIPLevelConditionForDoublePointValue, kHighestBadge)));
    if (Node* button = ui::find(&slot, {kDayButton}))
        button->setUserWord(day);

    // Slots follow the number of days taken, not the calendar, so those before today_ are
    // received; today counts only once no share is open.
    const bool isToday = day == today_;
    const bool isReceived = day < today_ || (isToday && DA_UI::eState == DA_UI::Done);
    ui::show(&slot, {8008}, isReceived);
    ui::show(&slot, {8009}, isReceived);
    ui::show(&slot, {8010}, isToday && DA_UI::eState == DA_UI::VipShareOpen);
    // One glow serves the whole board, so only today's slot may touch it. It is hung up again only
    // while nothing has been taken today.
    if (!isToday || !glow_)
        return;
    glow_->detach();
    if (DA_UI::eState != DA_UI::NotReceived)
        return;
    glow_->setVisible(true);
    glow_->setOpacity(0);
    glow_->run(engine::forever(engine::sequence({engine::fadeTo(0.8f, 150), engine::fadeTo(0.8f, 20)})));
    glow_->setPosition(slot.width() / 2, slot.height() / 2);
    slot.add(glow_, 10);
}

// --- Presses

bool DailyAttendLayer::menuCallback(Node* sender)
{
    // While the confirmation is on top, a press only closes it, whatever was hit.
    if (isTopPopup(kConfirmPopup)) {
        closeConfirmPopup();
        return true;
    }
    switch (sender->tag()) {
    case ui::kBackButton:
    case kCloseButton:
        layouts().CloseScene(true, 1);
        return true;
    case kBannerButton:
        if (banner_ >= 0)
            ShowBannerPopup(BANNER_ATTENDANCE, banner_);
        return true;
    case kDayButton:
        _showAttendPopup(static_cast<int>(sender->userWord()));
        return true;
    default:
        return false;
    }
}

void DailyAttendLayer::_showAttendPopup(int day)
{
    const ST_DailyBonusInfo* info = player() ? rewardOf(*player(), DA_UI::curMonth, day) : nullptr;
    if (!info)
        return;
    // Other days and a finished today get only the description. After the first share, a player
    // below the VIP level is offered VIP and no request is sent.
    if (day != today_ || DA_UI::eState == DA_UI::Done)
        return showDayInfo(*info);
    if (DA_UI::eState == DA_UI::VipShareOpen && !canTakeVipShare(*player(), *info))
        return offerVip(info->ucVIPLevelConditionForDoublePointValue);
    if (!_checkCanReceive_Reward(*info))
        return;
    // Kept for receiveDailyBonus, which pays this day. The board counts from 0, the request from
    // 1: index 4 asks for day 5.
    DA_UI::idxSelectedItem = day;
    hub().ZYRPlayer_PACKET_REQ_DAILYBONUS_RECEIVE(day + 1);
}

bool DailyAttendLayer::_checkCanReceive_Reward(const ST_DailyBonusInfo& info)
{
    // Room for two shares is needed only if they come together: 50 is then checked as 100, but a
    // second share taken alone as 50.
    const bool isDoubled = DA_UI::eState == DA_UI::NotReceived && canTakeVipShare(*player(), info);
    return check_PointOver(info.ucPointType, info.ssPointValue * (isDoubled ? 2 : 1), info.slPointParam,
        ui::find(getView(), {10000, 20000}));
}

// --- Popups

void DailyAttendLayer::showDayInfo(const ST_DailyBonusInfo& info)
{
    const ST_Point reward{info.ucPointType, info.ssPointValue, info.slPointParam};
    pushPopup("PopupDailyAttend.xml");
    Node* root = popupRoot();
    ui::showReward(root, reward);
    ui::setText(root, {9000}, ui::pointName(reward));
    ui::setText(root, {9001}, std::to_string(reward.value));
    std::string description;
    if (reward.type == POINT_ITEM)
        description = ui::localized(text::format("itemScript.%d", reward.param));
    else if (reward.type == POINT_HERO)
        description = ui::localized(text::format("characterSimpleScript.%d", reward.param));
    else if (reward.type == POINT_CRYSTAL)
        description = ui::words("ui.daily.attend.crystal");
    ui::setText(root, {9002}, description);
}

void DailyAttendLayer::offerVip(int vipLevel)
{
    Node* root = pushMessage("PopupOkCancel.xml", "daily.PopupOkCancel.xml",
        ui::words("ui.daily.attend.vip.1", ui::vipName(vipLevel)), {ui::kPopupClose, ui::kPopupOk});
    ui::setText(root, {9001}, ui::words("ui.daily.attend.vip.2"));
    onPopup(ui::kPopupOk, [this] { makeChargeCrystalPopup("Normal"); });
}

void DailyAttendLayer::_displayConfirmPopup()
{
    const ST_Point& reward = DA_UI::oPointReceived;
    pushPopup(kConfirmPopup);
    Node* root = popupRoot();
    ui::show(root, {8006}, DA_UI::isReceived_2X);
    ui::showReward(root, reward);
    ui::setText(root, {9000}, text::format("x %d", int{reward.value}));
    ui::setText(root, {9001}, ui::pointName(reward));
    if (reward.type == POINT_HERO)
        presentNewHero(*this, reward.param);
}

void DailyAttendLayer::closeConfirmPopup()
{
    popPopup(true);
    // attendance.day counts the days taken, so it equals days_ once the month's last reward is in;
    // only then comes the popup for boasting.
    if (player()->attendance.day != days_)
        return;
    pushPopup(kBoastPopup);
    ui::show(popupRoot(), {8001});
    onPopup(ui::kPopupOk, [this] { boast(); });
}

void DailyAttendLayer::boast()
{
    FaceBookBridge::sharedFB().fbShare_Boast(nullptr, ui::words("ui.facebook.boast.attend").c_str(), nullptr);
}
