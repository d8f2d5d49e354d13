/*
 * Applies the server's replies about rewards, the mail box and the profile, and settles for each
 * packet number whether the screens receive the reply too. The table ties a number to a handler
 * and a forwarding rule; where the handler is null, nothing is stored here. Handlers wrapped in
 * whenAccepted run only for successful replies, and the fields they read start at byte 4. The mail
 * packets depend on their order: one clears, the parts add, the last one finishes.
 */
#include "engine/event/NotificationCenter.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"

namespace {

void attendanceRewarded(const Reply&, Player&)
{
    screenServices().receiveDailyBonus();
}

void specialBonus(const Reply& reply, Player& player)
{
    // A negative first number leaves the stored bonus as it was. The fields are packed without
    // padding, at bytes 0, 4, 5 and 9.
    if (reply.i32(0) >= 0)
        player.attendance.special = {reply.i32(0), reply.u8(4), reply.i32(5), reply.i32(9)};
}

void levelUpMissionRewarded(const Reply& reply, Player&)
{
    // The row says ByHandler, so a reply with 0 here reaches no screen.
    if (reply.i32(0) != 0)
        reply.toScreens();
}

void couponRedeemed(const Reply& reply, Player& player)
{
    for (const ST_Point& point : reply.records<ST_Point>(4, 5, 255))
        player.grantUpToCap(point.type, point.value, point.param);
}

void appLinkRewarded(const Reply& reply, Player& player)
{
    const auto reward = reply.at<ST_Point>(4);
    player.grantUpToCap(reward.type, reward.value, reward.param);
}

// The mail box arrives in parts, between a packet that empties it and one that shows it.
void clearMail(const Reply&, Player&)
{
    screenServices().clearMail();
}
void addMessage(const Reply& reply, Player&)
{
    screenServices().updateMessageList(reply);
}
void addGift(const Reply& reply, Player&)
{
    screenServices().updateGiftList(reply);
}
void addFriend(const Reply& reply, Player&)
{
    screenServices().updateMailboxFriendsList(reply);
}
void showMail(const Reply&, Player&)
{
    screenServices().finalizeMail();
    // Posted after finalizeMail(), so that whoever reacts to the notice finds the mail finished.
    engine::notifications().post("nc_refresh_mailbox");
}

// Also when the mail box has been closed meanwhile.
void giftReceived(const Reply& reply, Player&)
{
    // Not wrapped in whenAccepted, so the service hears of a refusal as well, while the row
    // forwards successes only.
    screenServices().receiveGifts(reply.succeeded());
}

void championOfPVP1(const Reply&, Player& player)
{
    player.setIsPVP1ChampionTrophy_Has(true);
}

void nickNameChanged(const Reply& reply, Player& player)
{
    ST_Point cost;
    // The width of the text in the packet comes from the profile's buffer, so resizing nickName
    // changes how the reply is read. The player's rules can still turn the change down; only one
    // that went through is traced, a cost of 100 as -100.
    if (player.SetNickNameChange(reply.text(4, sizeof player.profile.nickName).c_str(), cost))
        GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_CHANGE_NICKNAME(
            -cost.value, 1);
}
void profileImageChanged(const Reply& reply, Player& player)
{
    player.profile.profileImage = reply.i32(4);
}
void profileFrameChanged(const Reply& reply, Player& player)
{
    player.profile.frameIndex = reply.u8(4);
}
void introductionChanged(const Reply& reply, Player& player)
{
    player.SetPlayerProfileIntroduce(reply.text(4, sizeof player.profile.introduce).c_str());
}

void appReviewed(const Reply&, Player& player)
{
    player.profile.isAppReviewed = true;
}

// A row with Forward::ByHandler needs a handler that calls toScreens() itself. Forward::Always
// also passes on the refusals that whenAccepted keeps from the handler, as with a nickname.
constexpr ReplyRow kReplies[] = {
    {reply::AttendanceRewarded, whenAccepted<attendanceRewarded>, Forward::OnSuccess},
    {reply::BeginnerRewarded, nullptr, Forward::Always},
    {reply::SpecialBonusRewarded, nullptr, Forward::Always},
    {95, specialBonus, Forward::Never},
    {reply::DailyQuestRewarded, nullptr, Forward::Always},
    {reply::MissionRewarded, nullptr, Forward::Always},
    {reply::LevelUpMissionRewarded, levelUpMissionRewarded, Forward::ByHandler},
    {reply::CouponAnswered, whenAccepted<couponRedeemed>, Forward::Always},
    {reply::InvitationRewarded, whenAccepted<appLinkRewarded>, Forward::OnSuccess},

    {97, clearMail, Forward::Never},
    {98, addMessage, Forward::Never},
    {99, addGift, Forward::Never},
    {100, addFriend, Forward::Never},
    {reply::MailEnd, showMail, Forward::Never},
    {reply::GiftReceived, giftReceived, Forward::OnSuccess},
    {reply::MessageSent, nullptr, Forward::Always},
    {reply::RecipientsBegin, nullptr, Forward::Always},
    {reply::Recipients, nullptr, Forward::Always},
    {reply::RecipientsEnd, nullptr, Forward::Always},

    {146, championOfPVP1, Forward::Never},
    {reply::NickNameChanged, whenAccepted<nickNameChanged>, Forward::Always},
    {reply::ProfileImageChanged, whenAccepted<profileImageChanged>, Forward::OnSuccess},
    {reply::ProfileFrameChanged, whenAccepted<profileFrameChanged>, Forward::OnSuccess},
    {reply::IntroductionChanged, whenAccepted<introductionChanged>, Forward::Always},
    {reply::Community, nullptr, Forward::Always},
    {361, whenAccepted<appReviewed>, Forward::Never},
};

}

std::span<const ReplyRow> accountReplies()
{
    // The table has static storage, so the span stays valid for the whole run.
    return kReplies;
}
