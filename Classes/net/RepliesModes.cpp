/*
 * Gathers the reply rows of the game's modes into one list: its own rows for banners, account
 * closing and the test tool, those of the other families, and bare numbers that need no handler.
 * Banners arrive as a clearing reply, one reply for each banner, and a last one that arranges them
 * before the screens are told.
 */
#include "net/RepliesModes.h"

#include "GameContext.h"
#include "net/RepliesCore.h"
#include "net/Screens.h"

namespace {

void clearBanners(const Reply& reply, Player&)
{
    reply.hub.clearBanners();
}
void addBanner(const Reply& reply, Player&)
{
    // A reply too short for a whole banner is skipped instead of being read past its end.
    if (reply.holds(0, sizeof(ST_Banner)))
        reply.hub.storeBanner(reply.at<ST_Banner>(0));
}
void showBanners(const Reply& reply, Player&)
{
    reply.hub.arrangeBanners();
}

void accountClosed(const Reply&, Player&)
{
    screens().GoInitScene(true);
}

// Of the developers' test tool.
void playerSet(const Reply& reply, Player& player)
{
    player.DataSet_Player(reply.i16(4), reply.i32(6), reply.i32(10), reply.i32(14));
}
void heroSet(const Reply& reply, Player& player)
{
    bool isEquipChanged = false;
    // The skills start at byte 12 and the next field is at 32, which leaves 20 bytes, or ten
    // 16-bit slots; a larger kSkillSlots would overlap that field.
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

constexpr ReplyRow kReplies[] = {
    {592, clearBanners, Forward::Never},
    {593, addBanner, Forward::Never},
    {594, showBanners, Forward::Always},
    {414, whenAccepted<accountClosed>, Forward::Never},
    {609, whenAccepted<playerSet>, Forward::OnSuccess},
    {611, whenAccepted<heroSet>, Forward::OnSuccess},
    {613, whenAccepted<itemSet>, Forward::OnSuccess},
    {615, whenAccepted<allMapsCleared>, Forward::OnSuccess},
};

// Replies that change nothing in Player here; joinReplies adds them beside the rows with handlers.
constexpr std::uint16_t kForScreens[] = {
    211, 212, 213, // rankings
    346, 347, 348, 350, 352, 353, 354, // questions to the support, and notices
    359, // red dots
    380, // proving ground
    541, 542, 543, 588, 589, 590, // products
    560, 561, 562, 564, 565, 566, 568, 570, 572, 574, 575, 576, 578, 580, 582, 584, 586, // friends
    599, // invitations
};

}

std::span<const ReplyRow> modeReplies()
{
    // Built on the first call and kept until the program ends, so the returned span stays valid. A
    // plain local would leave it dangling.
    static const auto rows = joinReplies(
        {kReplies, leagueReplies(), towerReplies(), forestReplies(), eventReplies(), restaurantReplies()}, kForScreens);
    return rows;
}
