/*
 * Runs the four tabs of the friends screen: a button press sends a request through hub(), and its
 * answer arrives in updateDataOnTop, which changes the stored lists and redraws. A list of players
 * comes in steps: a Begin reply empties it, part replies append to it, and an End reply shows it.
 * Handlers remember the pressed row and a copy of its player, because replies and popup answers
 * come later and need both. After a change the list is asked for again rather than patched; only a
 * claimed invitation reward is marked locally.
 */
#include "game/system/social/SocialLayer.h"

#include "GameContext.h"
#include "data/DefineInformation.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/Opponents.h"

#include <utility>

namespace {

// Tab buttons are numbered in the order of the Tab enum, so button minus kFirstTab is the tab:
// 3007004 - 3007002 = 2, which is SEARCH. A new tab needs its enum value and button at the same
// position.
constexpr int kFirstTab = 3007002;
constexpr int kTabs = 4;
constexpr int kTable = 500000;
constexpr int kSearchBox = 6000;

// Buttons of a row, then those below the lists
constexpr int kFirstOfRow = 4007002;
// What this button and the next do depends on the tab. Among friends the second takes the reward
// and the third greets; among applicants the second rejects and the third accepts.
constexpr int kSecondOfRow = 4007003;
constexpr int kThirdOfRow = 4007004;
// The first and second for all don't match the row buttons of the same rank: for applicants the
// first rejects everybody and the second accepts everybody.
constexpr int kFirstForAll = 4007005;
constexpr int kSecondForAll = 4007006;

// Limits the player's own list: at this count new friendship requests are refused before anything
// is sent.
constexpr int kMostFriends = 50;
constexpr std::size_t kMostInRequest = 50;
constexpr std::size_t kMostFound = 50;
// In seconds, 10800 in all, to be compared with lastGreeting and the current time.
constexpr int kGreetingPause = 3 * 3600;

// Keys of the news marks on the tab bar. The friends' one is reset when their list has arrived
// completely, the applicants' one is reported through hub() while their tab is drawn.
constexpr std::uint8_t kFriendNews = 7;
constexpr std::uint8_t kApplicantNews = 8;

// Records of the lists
#pragma pack(push, 1)
struct FriendRecord {
    ST_PlayerBasic player;
    std::uint8_t isOnline;
    std::int32_t lastLogin;
    std::int32_t lastGreeting;
    std::uint8_t reward;

    void endTexts() { player.endTexts(); }
};
struct FoundRecord {
    ST_PlayerBasic player;
    std::uint8_t isAsked;
    std::uint8_t isFriend;
    std::uint8_t isOnline;
    std::int32_t lastLogin;

    void endTexts() { player.endTexts(); }
};
#pragma pack(pop)
// Records are read straight from the payload, so their layout must match it byte for byte.
// ST_PlayerBasic takes 47 bytes; a friend adds 1 + 4 + 4 + 1 = 10, a found player 1 + 1 + 1 + 4 =
// 7.
static_assert(sizeof(FriendRecord) == 57 && sizeof(FoundRecord) == 54);

// A record that makes no sense keeps its row, but stays empty.
ST_SocialUI_Player read(const FriendRecord& record)
{
    ST_SocialUI_Player person;
    // Besides the number and the login, the reward must lie within the enum, since fillPerson and
    // the greeting checks compare it with those three values. Returning the untouched person makes
    // fillPerson hide the row's buttons and numbersOf pass it over.
    if (record.player.uniqueNumber <= 0 || record.lastLogin <= 0 || record.reward > ST_SocialUI_Player::RECEIVED)
        return person;
    person.player = record.player;
    person.isOnline = record.isOnline != 0;
    person.lastLogin = record.lastLogin;
    person.reward = record.reward;
    person.lastGreeting = record.lastGreeting;
    return person;
}

// Used for applicants as well as for search results. These records carry no greeting data, so
// reward stays NONE and lastGreeting 0.
ST_SocialUI_Player read(const FoundRecord& record)
{
    ST_SocialUI_Player person;
    if (record.player.uniqueNumber <= 0 || record.lastLogin <= 0)
        return person;
    person.player = record.player;
    person.isOnline = record.isOnline != 0;
    person.lastLogin = record.lastLogin;
    person.isAsked = record.isAsked != 0;
    person.isFriend = record.isFriend != 0;
    return person;
}

// Only adds, so a list may be spread over several packets; emptying it is up to the Begin reply.
// The record type picks the matching read().
template <class Record>
void append(std::vector<ST_SocialUI_Player>& people, const PacketReader& in)
{
    for (const Record& record : in.records<Record>(0, 1, 255))
        people.push_back(read(record));
}

// Collects the numbers of those who pass the rule, in list order, until most is reached. Empty
// rows are skipped before the rule is asked, so a rule needn't handle them.
template <class Rule>
std::vector<std::int64_t> numbersOf(const std::vector<ST_SocialUI_Player>& people, Rule rule, std::size_t most)
{
    std::vector<std::int64_t> numbers;
    for (const ST_SocialUI_Player& person : people)
        if (numbers.size() < most && person.player.uniqueNumber > 0 && rule(person))
            numbers.push_back(std::int64_t{person.player.uniqueNumber});
    return numbers;
}

bool isAnybody(const ST_SocialUI_Player&)
{
    return true;
}

// What a greeting brings.
ST_Point greetingReward(int times = 1)
{
    // The times factor turns the reward of one greeting into a total: with a value of 10 and 3
    // times, the result is 30. Without the definitions an empty point comes back, and texts built
    // from it still work.
    const CDefineInformation* define = AbsLayer::player()->GetDefineInformation();
    if (!define)
        return {};
    return {define->daily_connectrequest_receive_type, define->daily_connectrequest_receive_value * times,
        define->daily_connectrequest_receive_param};
}

std::string greetingRewardName()
{
    return ui::localized(text::format("ui.point.type.%d", greetingReward().type));
}

int mostGreetingRewards()
{
    const CDefineInformation* define = AbsLayer::player()->GetDefineInformation();
    return define ? define->max_daily_connectrequest_receive_count : 0;
}

std::string dayIsFull()
{
    return ui::words("ui.social.reward.receive.today.full.flexible", greetingRewardName());
}

// Meant for somebody who is not rested yet, otherwise the wait would be zero or negative; callers
// check isRested() first. Greeted an hour ago, the wait is 10800 - 3600 = 7200 seconds. The pause
// itself is passed in minutes, 180.
std::string tooEarly(const ST_SocialUI_Player& person)
{
    const long wait = person.lastGreeting + kGreetingPause - Player::getCurrentTimeT();
    return ui::words(
        "ui.social.connect.req.time.sec.err", kGreetingPause / 60, AbsLayer::GetTimeString(wait, 2, false, 2));
}

// Used where a press should explain the refusal: a greyed greeting button still reaches
// askToGreet, which tells why. Buttons that must not react go through ui::enable instead.
void look(engine::Node* root, int button, bool enabled) // it still answers
{
    if (auto* shown = ui::find<CustomActionButton>(root, {button}))
        shown->setEnableColor(enabled);
}

}

bool ST_SocialUI_Player::isRested() const
{
    // Exactly three hours count as rested. Somebody never greeted has lastGreeting 0 and passes
    // too.
    return Player::getCurrentTimeT() - lastGreeting >= kGreetingPause;
}

bool ST_SocialUI_Player::canBeAsked() const
{
    // The player can turn up in his own search results, hence the comparison with the own number.
    return player.uniqueNumber != AbsLayer::player()->profile.uniqueNumber && !isAsked && !isFriend;
}

// --- The screen

void SocialLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    // The nodes must exist before _refreshUI looks them up. The first drawing shows empty lists,
    // and the reply fills them.
    buildScreen(view, menu, "SocialUI.xml");
    _refreshUI();
    askForList(FRIENDS); // which tells how many there are, too
}

void SocialLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    updateSocialUserInfoPopup_PVPPracticeInfo();
}

AbsLayer::Node* SocialLayer::bar() const
{
    return ui::find(getView(), {10000, 10000, 20000});
}

AbsLayer::Node* SocialLayer::page(int tab) const
{
    // Pages are tagged 10000, 20000 and so on in tab order, so SEARCH, tab 2, is found under
    // 30000.
    return ui::find(getView(), {10000, 10000, 30000, (tab + 1) * 10000});
}

void SocialLayer::toast(const std::string& text)
{
    ui::toast(getView(), {100000}, text);
}

void SocialLayer::openTab(Tab tab)
{
    tab_ = tab;
    // With no previous tab, refreshPage fills the table afresh instead of keeping the scroll
    // position of another list.
    previousTab_ = NO_TAB;
    // Otherwise askForList would repeat the last search when the tab is opened again.
    searchText_.clear();
    ui::setText(page(SEARCH), {kSearchBox}, "");
    // Shows what is stored from an earlier visit until the new list has arrived.
    _refreshUI();
    askForList(tab);
}

void SocialLayer::askForList(Tab tab)
{
    // The request uses the stored searchText_, so asking again after a change repeats the same
    // search. INVITATIONS falls to the default.
    switch (tab) {
    case FRIENDS:
        return hub().LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_PLAYER_LIST();
    case APPLICANTS:
        return hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST_PLAYER_LIST();
    case SEARCH:
        return hub().LZYRPlayer_PACKET_REQ_COMMUNITY_SEARCH_PLAYER(searchText_.c_str());
    default:
        return hub().LZYRPlayer_PACKET_REQ_FBINVITE_STATE();
    }
}

void SocialLayer::_refreshUI()
{
    // Runs at each redraw while the applicants are open, and before the marks below are read.
    if (tab_ == APPLICANTS)
        hub().Record_MAINSTATUS_CHANGE_CHECK(kApplicantNews);
    for (int tab = 0; tab < kTabs; ++tab)
        ui::show(page(tab), {}, tab == tab_);
    ui::chooseTab(bar(), {}, kFirstTab, kTabs, tab_);
    ui::show(bar(), {8000}, layouts().get_RES_MAINSTATUS_CHANGE_CHECK(kFriendNews).value > 0);
    ui::show(bar(), {8001}, layouts().get_RES_MAINSTATUS_CHANGE_CHECK(kApplicantNews).value > 0);
    refreshPage();
}

void SocialLayer::refreshPage()
{
    constexpr int farDown = 5;
    // The scroll position is kept only if the same tab is being reloaded and the last press was in
    // the sixth row or further down. Rows 0 to 4, and buttons for all with row -1, take the plain
    // fill.
    const auto fill = previousTab_ == tab_ && touchedRow_ >= farDown ? ui::refillTable : ui::fillTable;
    // Invitations have their own vector, because people_ has entries for the first three tabs
    // only. Each row filler holds a copy of its list, so its indexes stay valid even when a Begin
    // reply empties the member.
    if (tab_ == INVITATIONS)
        fill(page(tab_), {kTable}, invitations_.size(), [this, list = invitations_](Node& row, int index) {
            fillInvitation(row, list[static_cast<std::size_t>(index)]);
        });
    else
        fill(page(tab_), {kTable}, people_[tab_].size(), [this, list = people_[tab_]](Node& row, int index) {
            fillPerson(row, list[static_cast<std::size_t>(index)]);
        });

    ui::setText(page(tab_), {9000}, ui::words("ui.social.friend.count", friendCount_, kMostFriends));
    // The tab has to be tested first: people_[INVITATIONS] would be index 3 of an array of three.
    const bool hasRows = tab_ != INVITATIONS && !people_[tab_].empty();
    switch (tab_) {
    case FRIENDS:
        // Gives what today's rewards have brought so far and the most a day can bring, both as the
        // value of one reward times a count.
        ui::setText(page(tab_), {9001},
            ui::words("ui.social.today.receive.flexible", greetingRewardName(),
                std::int32_t{greetingReward(player()->attendance.connectRequestRewards).value},
                std::int32_t{greetingReward(mostGreetingRewards()).value}));
        ui::show(page(tab_), {kFirstForAll}, friendCount_ > 0);
        ui::show(page(tab_), {kSecondForAll}, friendCount_ > 0);
        return;
    case APPLICANTS:
        ui::setText(
            page(tab_), {9001}, ui::words("ui.social.applicant.count", static_cast<int>(people_[APPLICANTS].size())));
        ui::show(page(tab_), {kFirstForAll}, hasRows);
        ui::show(page(tab_), {kSecondForAll}, hasRows);
        return;
    case SEARCH:
        return ui::show(page(tab_), {kSecondForAll}, hasRows);
    default:
        return ui::setText(page(tab_), {9001}, std::to_string(invitationCount_));
    }
}

// --- Rows

void SocialLayer::fillPerson(Node& row, const ST_SocialUI_Player& person)
{
    // False for a record that read() left empty. Buttons are then hidden and the rest is skipped,
    // so no request can be sent for number 0.
    const bool isKnown = person.player.uniqueNumber > 0;
    ui::showPlayer(&row, person.player, {.face = 8002, .frame = 8003, .level = 9000, .name = 9002});
    ui::setText(&row, {9004}, ui::lastSeen(person.isOnline, person.lastLogin));
    ui::setMaskPicture(&row, {8005}, ui::presenceLight(person.isOnline, person.lastLogin));
    for (const int button : {kFirstOfRow, kSecondOfRow, kThirdOfRow})
        ui::show(&row, {button}, isKnown);
    if (!isKnown)
        return;
    if (tab_ == FRIENDS) {
        // Hidden without a reward, bright while it can be taken, grey once it was. The greeting
        // button is bright only with no reward at all and the pause over.
        ui::show(&row, {kSecondOfRow}, person.reward != ST_SocialUI_Player::NONE);
        look(&row, kSecondOfRow, person.reward == ST_SocialUI_Player::RECEIVABLE);
        look(&row, kThirdOfRow, person.canBeGreeted());
    } else if (tab_ == SEARCH) {
        // Neither the player himself nor a friend gets a request button; somebody already asked
        // keeps it, but disabled.
        const bool isMe = person.player.uniqueNumber == player()->profile.uniqueNumber;
        ui::show(&row, {kSecondOfRow}, !isMe && !person.isFriend);
        ui::enable(&row, {kSecondOfRow}, !person.isAsked);
    }
}

void SocialLayer::fillInvitation(Node& row, const ST_AppLinkReward& reward)
{
    const int id = reward.id;
    ui::showReward(ui::find(&row, {10000}), reward.reward);
    ui::setText(&row, {9001},
        ui::words(
            text::format("ui.social.facebook.reward.title.%d", id), int{reward.currentCount}, int{reward.needCount}));
    ui::setText(&row, {9002}, ui::localized(text::format("ui.social.facebook.reward.condition.%d", id)));
    ui::show(&row, {kFirstOfRow}, !reward.isReceived);
    ui::show(&row, {8001}, reward.isReceived != 0);
    // A reward that needs 5 stays disabled at 4 and opens at 5; once received, the button is gone
    // and a mark takes its place.
    ui::enable(&row, {kFirstOfRow}, reward.currentCount >= reward.needCount);
}

// --- Buttons

bool SocialLayer::menuCallback(Node* sender)
{
    const int button = sender->tag();
    if (button >= kFirstTab && button < kFirstTab + kTabs) {
        openTab(static_cast<Tab>(button - kFirstTab));
        return true;
    }
    // Relies on the row buttons and those for all being numbered without a gap, 4007002 to
    // 4007006. Other buttons are left to the caller.
    if (button < kFirstOfRow || button > kSecondForAll)
        return false;
    // Kept beyond this call: onGreeted and onInvitationRewarded use it to tell which row, or all,
    // the answer is about.
    touchedRow_ = ui::rowOf(sender);
    // Must leave before people_ is indexed with the tab below.
    if (tab_ == INVITATIONS)
        return pressInvitations(button);
    const auto row = static_cast<std::size_t>(touchedRow_);
    // The sign is tested first, since -1 turns into a huge number when cast. A row beyond the end,
    // as after a Begin reply emptied the list while its rows are still shown, leads to no action
    // at all.
    const bool isRow = touchedRow_ >= 0 && row < people_[tab_].size();
    // A copy, not a reference: the list may be reloaded while a popup or a request is still open.
    selected_ = isRow ? people_[tab_][row] : ST_SocialUI_Player();
    if (isRow && button == kFirstOfRow)
        hub().LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_SPECIFIC_INFO(selected_.player.uniqueNumber);
    else if (isRow)
        pressRow(button);
    else if (touchedRow_ < 0)
        pressForAll(button);
    return true;
}

void SocialLayer::pressRow(int button)
{
    // The requests take a list of numbers, so a single player is sent as a list of one.
    const std::int64_t number[] = {selected_.player.uniqueNumber};
    const bool isSecond = button == kSecondOfRow;
    switch (tab_) {
    case FRIENDS:
        return isSecond ? receiveReward() : askToGreet();
    case APPLICANTS:
        // Remembered because the reply doesn't say whether one or all were answered, and the texts
        // differ.
        isForAll_ = false;
        return isSecond ? hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REJECT(number)
                        : hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_ACCEPT(number);
    default:
        return friendCount_ < kMostFriends ? hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST(number)
                                           : toast(ui::localized("ui.social.relationship.request.friend.max.me.err"));
    }
}

void SocialLayer::pressForAll(int button)
{
    const bool isFirst = button == kFirstForAll;
    if (tab_ == FRIENDS)
        return isFirst ? receiveAllRewards() : askToGreetAll();
    if (tab_ == APPLICANTS) {
        // One request carries at most 50 numbers; applicants beyond that stay in the list, which
        // is fetched again after the reply.
        const auto numbers = numbersOf(people_[APPLICANTS], isAnybody, kMostInRequest);
        isForAll_ = true;
        return isFirst ? hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REJECT(numbers)
                       : hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_ACCEPT(numbers);
    }
    if (button == kSecondForAll)
        return requestAll();
    // Outside a row, kThirdOfRow is the search button and insists on a text. The first button for
    // all searches as well, but accepts an empty box.
    searchText_ = ui::textAt(page(SEARCH), {kSearchBox});
    if (button == kThirdOfRow && searchText_.empty())
        return toast(ui::localized("ui.social.relationship.search.err"));
    askForList(SEARCH);
}

bool SocialLayer::pressInvitations(int button)
{
    const auto row = static_cast<std::size_t>(touchedRow_);
    if (button == kFirstOfRow && touchedRow_ >= 0 && row < invitations_.size())
        hub().LZYRPlayer_PACKET_REQ_APPLINK_REWARD_RECEIVE(invitations_[row].id);
    if (button == kSecondOfRow) // the answer comes when the player returns; the screen may be closed by then
        FaceBookBridge::sharedFB().fbApp_Invite(
            nullptr, [self = engine::WeakPtr<SocialLayer>(this)](bool isDone, int, const char*) {
                if (isDone && self)
                    self->toast(ui::localized("ui.social.facebook.invite.success"));
            });
    return true;
}

void SocialLayer::requestAll()
{
    if (friendCount_ >= kMostFriends)
        return toast(ui::localized("ui.social.relationship.request.friend.max.me.err"));
    // The check above keeps this from going below zero and wrapping round in the cast. With 47
    // friends there is room for 3, so the first three who can be asked get a request.
    const auto room = static_cast<std::size_t>(kMostFriends - friendCount_);
    const auto numbers = numbersOf(
        people_[SEARCH], [](const auto& person) { return person.canBeAsked(); }, room);
    if (numbers.empty())
        return toast(ui::localized("ui.social.relationship.request.sent.all.nothing"));
    hub().LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST(numbers);
}

// --- Greetings, and what friends thank with

void SocialLayer::receiveReward()
{
    const std::int64_t number[] = {selected_.player.uniqueNumber};
    int granted = 0;
    if (!player()->CanReceiveTodayConnectRequestReward(1, granted))
        toast(dayIsFull());
    else if (selected_.reward == ST_SocialUI_Player::RECEIVED)
        return toast(ui::localized("ui.social.reward.receive.already"));
    hub().LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_REWARD_RECEIVE(number);
}

void SocialLayer::receiveAllRewards()
{
    auto numbers = numbersOf(
        people_[FRIENDS], [](const auto& person) { return person.reward == ST_SocialUI_Player::RECEIVABLE; },
        kMostInRequest);
    if (numbers.empty())
        return toast(ui::localized("ui.social.reward.receive.nothing"));
    int granted = 0;
    // Fills granted with how many may still be taken; it must not exceed the number asked for, as
    // resize would then append zeros. If 8 are receivable and 5 granted, the first five are sent.
    if (!player()->CanReceiveTodayConnectRequestReward(static_cast<int>(numbers.size()), granted))
        return toast(dayIsFull());
    numbers.resize(static_cast<std::size_t>(granted)); // the others thank tomorrow
    hub().LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_REWARD_RECEIVE(numbers);
}

void SocialLayer::askToGreet()
{
    if (selected_.reward != ST_SocialUI_Player::NONE)
        return toast(ui::localized("ui.social.connect.req.err.already"));
    if (!selected_.isRested())
        return toast(tooEarly(selected_));
    // The answer comes later, so the lambda reads selected_ and checks the pause when OK is
    // pressed, not when the popup opens.
    confirmGreeting("Friend_connect_request.xml", [this] {
        const std::int64_t number[] = {selected_.player.uniqueNumber};
        if (!selected_.isRested())
            return toast(tooEarly(selected_));
        hub().LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_CONNECT_REQUEST(number);
    });
}

void SocialLayer::askToGreetAll()
{
    // A lambda rather than a finished list: it is evaluated again at OK, when the list may have
    // been reloaded or further friends may be rested.
    const auto numbers = [this] {
        return numbersOf(
            people_[FRIENDS], [](const auto& person) { return person.canBeGreeted(); }, kMostInRequest);
    };
    if (numbers().empty())
        return toast(ui::localized("ui.social.connect.req.all.nothing"));
    confirmGreeting("Friend_connect_request_all.xml", [this, numbers] {
        if (numbers().empty())
            return toast(ui::localized("ui.social.connect.req.all.nothing"));
        hub().LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_CONNECT_REQUEST(numbers());
    });
}

void SocialLayer::confirmGreeting(const char* popup, std::function<void()> greet)
{
    // The popup states the value of one greeting's reward and the most that a day can bring, so
    // the player knows both before confirming.
    const std::string name = greetingRewardName();
    pushMessage("PopupOkCancel.xml", popup,
        ui::words("ui.social.connect.ask.flexible", name, std::int32_t{greetingReward().value}, name,
            std::int32_t{greetingReward(mostGreetingRewards()).value}),
        {ui::kPopupClose, ui::kPopupOk});
    onPopup(ui::kPopupOk, std::move(greet));
}

// --- Replies

void SocialLayer::updateDataOnTop(const Packet* packet)
{
    // Without a packet there is nothing to store, only a redraw.
    if (!packet)
        return _refreshUI();
    const PacketReader in = packet->payloadReader();
    // Read for every packet, but meaningful only for replies that start with a result; the lists,
    // the counts and the profile interpret the same bytes differently and ignore it.
    const int result = in.i32(0);
    switch (packet->id) {
    // Clearing doesn't redraw: the old rows stay visible until the End reply, which avoids showing
    // a half-filled list.
    case reply::FriendsBegin:
        return people_[FRIENDS].clear();
    case reply::FriendRequestsBegin:
        return people_[APPLICANTS].clear();
    case reply::StrangersBegin:
        return people_[SEARCH].clear();
    case reply::Friends:
        return append<FriendRecord>(people_[FRIENDS], in);
    case reply::FriendRequests:
        append<FoundRecord>(people_[APPLICANTS], in);
        // The record has the same friend flag as a search result; for applicants it is dropped.
        for (ST_SocialUI_Player& person : people_[APPLICANTS])
            person.isFriend = false;
        return;
    case reply::Strangers:
        append<FoundRecord>(people_[SEARCH], in);
        // Trimmed after each part, so the list never holds more than 50 once a part is handled.
        // The minimum keeps resize from adding empty rows to a shorter list.
        return people_[SEARCH].resize(std::min(people_[SEARCH].size(), kMostFound));
    case reply::FriendsEnd:
        layouts().set_RES_MAINSTATUS_CHANGE_CHECK(kFriendNews, 0);
        // Counts rows, including those left empty by read(), and has to be set before the redraw
        // that shows it.
        friendCount_ = static_cast<int>(people_[FRIENDS].size());
        return _refreshUI();
    case reply::FriendRequestsEnd:
        return _refreshUI();
    case reply::StrangersEnd:
        if (people_[SEARCH].empty())
            toast(ui::localized("ui.social.relationship.search.nothing"));
        return _refreshUI();
    case reply::FriendRequested:
        return onRequested(result);
    case reply::FriendAccepted:
        // The new count follows the four bytes of the result and is taken over only on success.
        if (result == 1)
            friendCount_ = in.u8(4);
        return onApplicantsAnswered("accept", result);
    case reply::FriendRejected:
        return onApplicantsAnswered("reject", result);
    case reply::FriendRemoved:
        return onRemoved(result);
    case reply::FriendInfo:
        // The profile has a fixed size, so a shorter payload is ignored instead of being read past
        // its end.
        if (in.holds(0, sizeof(ST_PlayerSpecific)))
            showProfile(in.at<ST_PlayerSpecific>(0));
        return;
    case reply::FriendRewarded:
        return onRewarded(result, in.u8(4));
    case reply::FriendConnectAsked:
        return onGreeted(result);
    case reply::FriendCounts:
        return onCounts(in.u8(0));
    case reply::FriendInvitations:
        invitationCount_ = in.i16(0);
        invitations_ = in.records<ST_AppLinkReward>(2, 3, 255);
        // Sorted before it is shown, because touchedRow_ indexes this same order. Equal ids keep
        // the order in which they were sent.
        std::stable_sort(invitations_.begin(), invitations_.end(),
            [](const auto& a, const auto& b) { return std::int32_t{a.id} < std::int32_t{b.id}; });
        return _refreshUI();
    case reply::InvitationRewarded:
        return onInvitationRewarded(result, in.at<ST_Point>(4));
    case reply::MessageSent:
        return onLetterSent(result == 1);
    case reply::Community:
        if (result == 1)
            player()->profile.socialValue = in.i32(4);
        toast(ui::localized(result == 1 ? "ui.social.community.request.sent" : "ui.social.community.request.err"));
        return _refreshUI();
    default:
        return;
    }
}

void SocialLayer::askAgain()
{
    previousTab_ = tab_; // the list stays where it is scrolled
    askForList(tab_);
}

void SocialLayer::onRequested(int result)
{
    // Indexed by the result: 2 gives "friend.max.me.err". A negative result becomes huge in the
    // cast and, like anything above 4, falls back to the first text, the general error.
    constexpr const char* texts[] = {"sent.err", "sent", "friend.max.me.err", "friend.max.err", "already.friend.err"};
    const auto text = static_cast<std::size_t>(result);
    toast(ui::localized(std::string("ui.social.relationship.request.") + texts[text < std::size(texts) ? text : 0]));
    if (tab_ == SEARCH)
        askAgain();
    else
        _refreshUI();
}

void SocialLayer::onApplicantsAnswered(const std::string& deed, int result)
{
    // The text key is put together from deed and ending: "accept" with result 2 gives
    // "accept.maxfriends.me.err". The full-list results apply to accepting only; with "reject"
    // they end in plain ".err".
    enum { DONE = 1, OWN_LIST_FULL = 2, OTHER_LIST_FULL = 3 };
    const char* end = ".err";
    if (result == DONE)
        end = isForAll_ ? ".all" : "";
    else if (deed == "accept" && (result == OWN_LIST_FULL || result == OTHER_LIST_FULL))
        end = result == OWN_LIST_FULL ? ".maxfriends.me.err" : ".maxfriends.err";
    toast(ui::localized("ui.social.relationship.request." + deed + end));
    // The applicants are asked for whichever tab is open by now, so their list is current when it
    // is opened next.
    previousTab_ = tab_;
    askForList(APPLICANTS);
}

void SocialLayer::onRemoved(int result)
{
    constexpr int removed = 2;
    if (isTopPopup(kProfile))
        popPopup(true);
    if (result == removed)
        toast(ui::localized("ui.social.friend.withdraw"));
    // Set before the counts are requested, whatever the result was; onCounts sees it and then asks
    // for the list.
    isListOutdated_ = true; // one request at a time: the counts come first
    hub().LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_COUNT_INFO();
}

void SocialLayer::onRewarded(int result, int count)
{
    // The reward shown is based on granted, not on count: with 2 granted the popup shows twice the
    // value of one greeting. When the day is full no popup appears, yet the list is still reloaded
    // below.
    int granted = 0;
    if (result != 1) {
        toast(ui::localized("ui.social.reward.receive.err"));
    } else if (player()->CanReceiveTodayConnectRequestReward(count, granted)) {
        player()->ReceiveTodayConnectRequestReward(count);
        showReward("ui.mail.gift.type.26", greetingReward(granted));
        updateTopMenuData(nullptr);
    }
    afterGreeting();
}

void SocialLayer::onGreeted(int result)
{
    enum { DONE = 1, TOO_EARLY = 2, NO_FRIEND = 3 };
    // Only a press inside a row left a player in selected_ to talk about; after greeting everybody
    // the texts must stay general.
    const bool isOne = touchedRow_ >= 0;
    if (result == DONE)
        toast(ui::localized("ui.social.connect.req"));
    else if (isOne && result == TOO_EARLY)
        toast(selected_.isRested() ? ui::localized("ui.social.connect.req.time.err") : tooEarly(selected_));
    else if (isOne && result == NO_FRIEND && tab_ == FRIENDS)
        toast(ui::localized("ui.social.connect.req.notfriend.err"));
    else if (!isOne || result != NO_FRIEND)
        toast(ui::localized("ui.social.connect.req.err"));
    afterGreeting();
}

void SocialLayer::showReward(const char* text, const ST_Point& reward)
{
    showRewardPopup(ui::localized(text).c_str(), reward, {});
    // The redraw waits until the player has confirmed the popup.
    onPopup(ui::kPopupOk, [this] { _refreshUI(); });
}

void SocialLayer::afterGreeting()
{
    // Rewards and greetings alter the friends' rows only, so another open tab needs no new list.
    if (tab_ == FRIENDS)
        askAgain();
    else
        _refreshUI();
}

void SocialLayer::onCounts(int friends)
{
    friendCount_ = friends;
    _refreshUI();
    // The exchange clears the mark as it reads it, so one removal causes one reload and ordinary
    // count replies cause none. On INVITATIONS the mark is dropped as well, since opening another
    // tab asks for its list anyway.
    if (std::exchange(isListOutdated_, false) && tab_ != INVITATIONS)
        askAgain();
}

void SocialLayer::onInvitationRewarded(int result, const ST_Point& reward)
{
    const auto row = static_cast<std::size_t>(touchedRow_);
    if (result == 1 && touchedRow_ >= 0 && row < invitations_.size()) {
        ST_AppLinkReward& invitation = invitations_[row];
        // Checked again against the stored invitation, so a second reply for the same row shows no
        // second popup.
        if (!invitation.isReceived && invitation.currentCount >= invitation.needCount) {
            showReward("ui.reward", reward);
            // Set by hand, as no new list is requested here; the redraw below then swaps the
            // button for the received mark.
            invitation.isReceived = 1;
        }
    }
    _refreshUI();
}
