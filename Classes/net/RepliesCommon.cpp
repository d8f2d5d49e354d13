/*
 * Handles banners, the closing of an account and the replies to a test tool, and passes lists such
 * as rankings and friends straight on to the screens. Banners gather in the hub over a series of
 * packets: the first empties the store, the following ones add to it and the last arranges it. The
 * test tool's handlers change the player only when the server has accepted, and read their fields
 * from byte 4 on.
 */
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

#include "GameContext.h"
#include "net/Screens.h"

namespace {

void clearBanners(const Reply& reply, Player&)
{
    reply.hub.clearBanners();
}
void addBanner(const Reply& reply, Player&)
{
    // A packet too short for a whole banner adds nothing.
    if (reply.holds(0, sizeof(ST_Banner)))
        reply.hub.storeBanner(reply.at<ST_Banner>(0));
}
void showBanners(const Reply& reply, Player&)
{
    // Needs the parts to be stored already. Unlike the packets before it, this one goes to the
    // screens as well.
    reply.hub.arrangeBanners();
}

void accountClosed(const Reply&, Player&)
{
    screens().GoInitScene(true);
}

// Of the developers' test tool.
void playerSet(const Reply& reply, Player& player)
{
    // The fields are packed without padding: two bytes at 4, then four each at 6, 10 and 14.
    player.DataSet_Player(reply.i16(4), reply.i32(6), reply.i32(10), reply.i32(14));
}
void heroSet(const Reply& reply, Player& player)
{
    bool isEquipChanged = false;
    // The skills start at byte 12 and the flag behind them is read at byte 32. That leaves 20
    // bytes, room for 10 slots of 16 bits; a larger kSkillSlots would run into the flag.
    player.DataSet_Character(reply.i32(4), reply.i16(8), reply.u8(10), reply.u8(11),
        reply.at<std::array<std::int16_t, kSkillSlots>>(12), reply.u8(32) != 0, reply.u8(33), isEquipChanged);
}
void itemSet(const Reply& reply, Player& player)
{
    player.DataSet_Item(reply.i32(4), reply.i16(8));
}
void allMapsCleared(const Reply&, Player& player)
{
    std::vector<int> maps;
    player.DataSet_MapClearAll(maps);
}

// Rows without a handler leave nothing in the player or the hub, so the screens have to put such a
// list together themselves from its begin, part and end packets.
constexpr ReplyRow kReplies[] = {
    {592, clearBanners, Forward::Never},
    {593, addBanner, Forward::Never},
    {reply::BannersEnd, showBanners, Forward::Always},
    {reply::AccountClosed, whenAccepted<accountClosed>, Forward::Never},
    {609, whenAccepted<playerSet>, Forward::OnSuccess},
    {611, whenAccepted<heroSet>, Forward::OnSuccess},
    {613, whenAccepted<itemSet>, Forward::OnSuccess},
    {615, whenAccepted<allMapsCleared>, Forward::OnSuccess},
    {reply::RankingsBegin, nullptr, Forward::Always},
    {reply::Rankings, nullptr, Forward::Always},
    {reply::RankingsEnd, nullptr, Forward::Always},
    {reply::ApplicationVersion, nullptr, Forward::Always},
    {reply::PatchVersion, nullptr, Forward::Always},
    {reply::OperatorNotice, nullptr, Forward::Always},
    {reply::QuestionAsked, nullptr, Forward::Always},
    {reply::QuestionsBegin, nullptr, Forward::Always},
    {reply::Question, nullptr, Forward::Always},
    {reply::QuestionsEnd, nullptr, Forward::Always},
    {reply::MainStatus, nullptr, Forward::Always},
    {reply::ProveMapData, nullptr, Forward::Always},
    {reply::PackagesBegin, nullptr, Forward::Always},
    {reply::Packages, nullptr, Forward::Always},
    {reply::PackagesEnd, nullptr, Forward::Always},
    {reply::DurationsBegin, nullptr, Forward::Always},
    {reply::Durations, nullptr, Forward::Always},
    {reply::DurationsEnd, nullptr, Forward::Always},
    {reply::StrangersBegin, nullptr, Forward::Always},
    {reply::Strangers, nullptr, Forward::Always},
    {reply::StrangersEnd, nullptr, Forward::Always},
    {reply::FriendRequestsBegin, nullptr, Forward::Always},
    {reply::FriendRequests, nullptr, Forward::Always},
    {reply::FriendRequestsEnd, nullptr, Forward::Always},
    {reply::FriendRequested, nullptr, Forward::Always},
    {reply::FriendAccepted, nullptr, Forward::Always},
    {reply::FriendRejected, nullptr, Forward::Always},
    {reply::FriendsBegin, nullptr, Forward::Always},
    {reply::Friends, nullptr, Forward::Always},
    {reply::FriendsEnd, nullptr, Forward::Always},
    {reply::FriendRemoved, nullptr, Forward::Always},
    {reply::FriendInfo, nullptr, Forward::Always},
    {reply::FriendRewarded, nullptr, Forward::Always},
    {reply::FriendConnectAsked, nullptr, Forward::Always},
    {reply::FriendCounts, nullptr, Forward::Always},
    {reply::FriendInvitations, nullptr, Forward::Always},
};

}

std::span<const ReplyRow> commonReplies()
{
    return kReplies;
}
