#include "game/system/social/MailBoxLayer.h"

#include "GameContext.h"
#include "engine/event/NotificationCenter.h"
#include "engine/widget/ScrollView.h"
#include "game/system/social/Letter.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "ui/BaseTextTableView.h"

CMailBoxDataMgr MailBoxLayer::s_oDataMgr;

namespace {

constexpr int kFirstTab = 2007002;
constexpr int kTabs = 4;
constexpr int kReplyToLetter = 3007003;
constexpr int kReplyToNews = 3007004;
constexpr int kPreviousNotice = 4007002;
constexpr int kNextNotice = 4007003;
constexpr int kGiftTable = 500000;
constexpr int kLetterTable = 510000;
constexpr int kNoticeText = 500000;
constexpr const char* kWriter = "PopupMessageEditor.xml";
constexpr engine::Color3 kCastleColor{252, 203, 98};

// Whether there is news, by tab; the server counts by these numbers.
constexpr std::uint8_t kNewsKinds[kTabs] = {1, 9, 11, 10};
constexpr std::uint8_t kNoticesRead = 4;

void markSeen(std::uint8_t kind)
{
    AbsLayer::hub().Record_MAINSTATUS_CHANGE_CHECK(kind);
}

void showSender(engine::Node& row, const ST_PlayerBasic& sender, long time)
{
    ui::showPlayer(&row, sender, {.level = -1, .name = -1});
    ui::setText(&row, {9000}, text::format("%s : %s", ui::localized("ui.mail.box.from"), std::string(sender.nickName)));
    ui::setText(&row, {9001},
        text::format("%s : %s", ui::localized("ui.mail.box.date"), CLocalTimer::converttime_t2String(time)));
}

ST_PlayerBasic senderOf(const ST_MailBoxMessage& message)
{
    ST_PlayerBasic sender;
    sender.uniqueNumber = message.senderUniqueNumber;
    std::copy(std::begin(message.senderNickName), std::end(message.senderNickName), sender.nickName);
    sender.profileImage = message.senderProfileImage;
    sender.frameIndex = message.senderFrameIndex;
    return sender;
}

ST_PlayerBasic senderOf(const ST_MailBoxFriends& news)
{
    ST_PlayerBasic sender;
    sender.uniqueNumber = news.uniqueNumber;
    std::copy(std::begin(news.nickName), std::end(news.nickName), sender.nickName);
    sender.profileImage = news.profileImage;
    sender.frameIndex = news.frameIndex;
    return sender;
}

}

// --- The list as it comes

void MailBoxLayer::install()
{
    ScreenServices& services = screenServices();
    services.clearMail = [] { s_oDataMgr.clearAll(); };
    services.updateMessageList = updateMessageList;
    services.updateGiftList = updateGiftList;
    services.updateMailboxFriendsList = updateMailboxFriendsList;
    services.finalizeMail = [] {
        s_oDataMgr.finalizeData();
        checkGifts();
    };
    services.receiveGifts = receiveItems;
}

void MailBoxLayer::updateMessageList(const PacketReader& body)
{
    if (body.holds(0, sizeof(ST_MailBoxMessage)))
        s_oDataMgr.pushMessage(body.at<ST_MailBoxMessage>(0));
}

void MailBoxLayer::updateGiftList(const PacketReader& body)
{
    const auto gifts = body.records<ST_MailBoxGift>(0, 1, 255);
    const std::time_t now = Player::getCurrentTimeT();
    for (auto gift = gifts.rbegin(); gift != gifts.rend(); ++gift) {
        if (gift->expiryTime > 0 && gift->expiryTime < now)
            continue;
        if (gift->isReceived)
            s_oDataMgr.pushReceivedGift(*gift);
        else
            s_oDataMgr.pushGift(*gift);
    }
}

void MailBoxLayer::updateMailboxFriendsList(const PacketReader& body)
{
    const auto news = body.records<ST_MailBoxFriends>(0, 1, 255);
    for (auto each = news.rbegin(); each != news.rend(); ++each)
        s_oDataMgr.pushFriends(*each);
}

// --- The screen

MailBoxLayer::MailBoxLayer()
{
    engine::notifications().observe(
        this, "nc_refresh_mailbox", [this](engine::Object*) { callback_endOfReceiveMsg(); });
    for (const std::string widget : {"nc_pageview", "nc_text_tableview"}) {
        engine::notifications().observe(this, widget + "_on_touch_moved",
            [this](engine::Object* touch) { callback_pageTouchMoved(dynamic_cast<Node*>(touch)); });
        engine::notifications().observe(this, widget + "_on_touch_ended", [this](auto*) {
            if (auto* pages = ui::find<engine::PageView>(panel(), {20000, 20000, 10000}))
                pages->setTouchEnabled(true);
        });
    }
}

MailBoxLayer::~MailBoxLayer()
{
    s_oDataMgr.clearAll();
}

void MailBoxLayer::initData(const char* param)
{
    constexpr float glance = 0.5f;
    hub().ZYRPlayer_PACKET_REQ_MAILBOX_LIST();
    if (!param || std::string(param) != "last")
        return markSeen(kNewsKinds[GIFTS]);
    markSeen(kNewsKinds[NOTICES]);
    once("_cb_showNoticeTab", glance, [this](float) {
        isNoticeWanted_ = true;
        callback_endOfReceiveMsg();
    });
}

void MailBoxLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "MailBoxUITest.xml");
    if (auto* pages = ui::find<engine::PageView>(panel(), {20000, 20000, 10000})) {
        noticeTemplate_ = pages->page(0);
        pages->removeAllPages();
    }
    every("schedule_mailBox", 1, [this](float) { schedule_mailBox(); });
    callback_updateUI();
}

AbsLayer::Node* MailBoxLayer::panel() const
{
    return ui::find(getView(), {10000, 10000});
}

void MailBoxLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    if (returning)
        callback_updateUI();
}

void MailBoxLayer::callback_endOfReceiveMsg()
{
    if (!panel())
        return;
    if (isNoticeWanted_ && !s_oDataMgr.notices().empty())
        return openTab(NOTICES);
    if (tab_ == NOTICES)
        _showNoticeTab();
    callback_updateUI();
}

void MailBoxLayer::openTab(Tab tab)
{
    tab_ = tab;
    isNoticeWanted_ = false;
    markSeen(kNewsKinds[tab]);
    if (tab == NOTICES) {
        notice_ = std::max(static_cast<int>(s_oDataMgr.notices().size()) - 1, 0);
        _showNoticeTab();
    }
    callback_updateUI(true);
}

void MailBoxLayer::refreshMarks()
{
    for (int tab = 0; tab < kTabs; ++tab)
        ui::show(panel(), {8000 + tab}, layouts().get_RES_MAINSTATUS_CHANGE_CHECK(kNewsKinds[tab]).value > 0);
}

void MailBoxLayer::callback_updateUI(bool fromTheTop)
{
    Node* list = ui::find(panel(), {10000});
    refreshMarks();
    ui::chooseTab(panel(), {}, kFirstTab, kTabs, tab_);
    ui::show(list, {}, tab_ != NOTICES);
    ui::show(panel(), {20000}, tab_ == NOTICES);
    if (tab_ == NOTICES)
        return drawPageviewAtIndex(notice_);

    ui::show(list, {kGiftTable}, tab_ == GIFTS);
    ui::show(list, {kLetterTable}, tab_ != GIFTS);
    ui::show(list, {2007006}, tab_ == GIFTS && !ui::isFeatureOff("mainbox_collectall"));
    ui::show(list, {2007007}, tab_ == MESSAGES);
    const char* names[] = {"gift", "message", "friendsnews"};
    for (const int line : {1, 2})
        ui::setText(list, {9003 + line}, ui::localized(text::format("ui.mail.%s.expire.%d", names[tab_], line)));

    const auto fill = fromTheTop ? ui::fillTable : ui::refillTable;
    if (tab_ == GIFTS) {
        const std::size_t count = s_oDataMgr.gifts().size() + s_oDataMgr.receivedGifts().size();
        fill(list, {kGiftTable}, count, [this](Node& row, int index) { fillGift(row, index); });
    } else if (tab_ == MESSAGES) {
        fill(list, {kLetterTable}, s_oDataMgr.messages().size(),
            [this, messages = s_oDataMgr.messages()](
                Node& row, int index) { fillMessage(row, messages[static_cast<std::size_t>(index)]); });
    } else {
        fill(list, {kLetterTable}, s_oDataMgr.friendsNews().size(),
            [this, news = s_oDataMgr.friendsNews()](
                Node& row, int index) { fillNews(row, news[static_cast<std::size_t>(index)]); });
    }
}

bool MailBoxLayer::menuCallback(Node* sender)
{
    const int button = sender->tag();
    if (button >= kFirstTab && button < kFirstTab + kTabs) {
        openTab(static_cast<Tab>(button - kFirstTab));
        return true;
    }
    const auto row = static_cast<std::size_t>(ui::rowOf(sender));
    switch (button) {
    case 3007002:
        if (row < s_oDataMgr.gifts().size())
            claim(s_oDataMgr.gifts()[row].id);
        return true;
    case 2007006:
        claim(-1);
        return true;
    case 2007007:
        writeToSomebody();
        return true;
    case kReplyToLetter:
        if (row < s_oDataMgr.messages().size())
            letter::write(*this, senderOf(s_oDataMgr.messages()[row]));
        return true;
    case kReplyToNews:
        if (row < s_oDataMgr.friendsNews().size())
            letter::write(*this, senderOf(s_oDataMgr.friendsNews()[row]));
        return true;
    case kPreviousNotice:
        turnNotice(notice_ - 1);
        return true;
    case kNextNotice:
        turnNotice(notice_ + 1);
        return true;
    default:
        return false;
    }
}

void MailBoxLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return callback_updateUI();
    constexpr std::size_t most = 255;
    const PacketReader in = packet->payloadReader();
    switch (packet->id) {
    case reply::DataLoaded: // the mail comes apart from the player's data
    case reply::PurchaseReported: // and brings packages
        hub().ZYRPlayer_PACKET_REQ_MAILBOX_LIST();
        break;
    case reply::GiftReceived:
        _displayGiftRecvPopup();
        break;
    case reply::MessageSent:
        if (isTopPopup(kWriter) || isTopPopup(letter::kToOne))
            popPopup(true);
        ui::toast(getView(), {100000}, letter::answer(in.i32(0) == 1));
        break;
    case reply::RecipientsBegin:
        receivers_.clear();
        break;
    case reply::Recipients:
        for (const ST_PlayerBasic& receiver : in.records<ST_PlayerBasic>(0, 1, most - receivers_.size()))
            receivers_.push_back(receiver);
        break;
    case reply::RecipientsEnd:
        showReceivers();
        break;
    default:
        break;
    }
    callback_updateUI();
}

// --- Letters and news

void MailBoxLayer::fillMessage(Node& row, const ST_MailBoxMessage& message)
{
    const ST_PlayerBasic sender = senderOf(message);
    const bool isCastle = message.kind == CMailBoxDataMgr::CASTLE_LOST;
    showSender(row, sender, message.sendTime);
    ui::show(&row, {kReplyToLetter});
    ui::hide(&row, {kReplyToNews});
    ui::setText(&row, {9002},
        isCastle ? ui::words("ui.guild.war.castle.unregister.mailbox", std::string(sender.nickName)) : message.text);
    if (isCastle)
        ui::setColor(&row, {9002}, kCastleColor);
}

void MailBoxLayer::fillNews(Node& row, const ST_MailBoxFriends& news)
{
    constexpr int reachedLevel = 1;
    showSender(row, senderOf(news), news.sendTime);
    ui::hide(&row, {kReplyToLetter});
    ui::show(&row, {kReplyToNews});
    ui::setText(&row, {9002},
        news.kind == reachedLevel
            ? ui::words("ui.mail.friendsnews.type.2", std::string(news.nickName), std::int32_t{news.value})
            : news.text);
}

void MailBoxLayer::writeToSomebody()
{
    if (isTopPopup(kWriter))
        return;
    pushPopup(kWriter);
    receivers_.clear();
    showReceivers();
    ui::enable(popupRoot(), {ui::kPopupOk}, false); // until somebody is chosen
    inPopup(ui::kPopupSecond, [](Node*) { hub().ZYRPlayer_PACKET_REQ_MAILBOX_SEND_PLAYER_LIST(); });
    inPopup(22007004, [this](Node* sender) {
        const auto row = static_cast<std::size_t>(ui::rowOf(sender));
        if (row >= receivers_.size())
            return;
        const ST_PlayerBasic receiver = receivers_[row];
        letter::address(popupRoot(), receiver.nickName);
        ui::enable(popupRoot(), {ui::kPopupOk}, true);
        inPopup(ui::kPopupOk,
            [this, number = std::int64_t{receiver.uniqueNumber}](Node*) { letter::send(popupRoot(), number); });
    });
}

void MailBoxLayer::showReceivers()
{
    if (isTopPopup(kWriter))
        ui::fillTable(popupRoot(), {30000, 550000}, receivers_.size(), [this](Node& row, int index) {
            if (static_cast<std::size_t>(index) < receivers_.size())
                ui::showPlayer(&row, receivers_[static_cast<std::size_t>(index)]);
        });
}

// --- Notices

void MailBoxLayer::_showNoticeTab()
{
    auto* pages = ui::find<engine::PageView>(panel(), {20000, 20000, 10000});
    const auto* look = ui::find<BaseTextTableView>(noticeTemplate_.get(), {kNoticeText});
    if (!pages || !look)
        return;
    const auto& notices = s_oDataMgr.notices();
    if (static_cast<std::size_t>(pages->pageCount()) != notices.size()) {
        pages->removeAllPages();
        for (const ST_MailBoxMessage& notice : notices) {
            const auto page = engine::Panel::create(noticeTemplate_->contentSize());
            page->setTag((pages->pageCount() + 1) * 10000);
            page->add(look->copyWith(notice.text), 0, kNoticeText);
            pages->addPage(page);
        }
        notice_ = std::max(static_cast<int>(notices.size()) - 1, 0);
    }
    pages->scrollTo(notice_, 0);
    markSeen(kNoticesRead);
}

// Also when a drag has turned the page.
void MailBoxLayer::drawPageviewAtIndex(int index)
{
    if (tab_ != NOTICES)
        return;
    const int count = static_cast<int>(s_oDataMgr.notices().size());
    for (const int part : {9000, 9001, 9002})
        ui::show(panel(), {20000, 10000, part}, count > 0);
    if (index >= 0 && index < count) {
        notice_ = index;
        _refreshNoticeUI();
    }
    ui::show(panel(), {20000, 20000, kPreviousNotice}, notice_ > 0);
    ui::show(panel(), {20000, 20000, kNextNotice}, notice_ < count - 1);
}

void MailBoxLayer::_refreshNoticeUI()
{
    const ST_MailBoxMessage& notice = s_oDataMgr.notices()[static_cast<std::size_t>(notice_)];
    const std::string time = CLocalTimer::converttime_t2String(notice.sendTime);
    const std::size_t gap = std::min(time.find(' '), time.size() - 1);
    Node* header = ui::find(panel(), {20000, 10000});
    ui::setText(header, {9000}, notice.title);
    ui::setText(header, {9001}, time.substr(gap + 1));
    ui::setText(header, {9002}, time.substr(0, gap));
}

void MailBoxLayer::turnNotice(int index)
{
    index = std::clamp(index, 0, std::max(static_cast<int>(s_oDataMgr.notices().size()) - 1, 0));
    auto* pages = ui::find<engine::PageView>(panel(), {20000, 20000, 10000});
    if (pages && index != notice_)
        pages->scrollTo(index);
    drawPageviewAtIndex(index);
}

// Who reads on downwards doesn't turn the page. The notice brings the place of the touch, and as its size the one
// before.
void MailBoxLayer::callback_pageTouchMoved(Node* touch)
{
    auto* pages = ui::find<engine::PageView>(panel(), {20000, 20000, 10000});
    if (!touch || !pages || tab_ != NOTICES || layouts().topSceneTag() != SCENE_MAIL_BOX || !pages->touchEnabled())
        return;
    const float across = std::abs(touch->x() - touch->width());
    const float along = std::abs(touch->y() - touch->height());
    if (along > across)
        pages->setTouchEnabled(false);
}
