/*
 * Checks the mail box and the friends screens, mostly against a local server. A test signs in,
 * plants known gifts or friends directly in the server's save, presses buttons by tag and row, and
 * compares the client's player with the server's. Gifts are planted before the mail box opens.
 * MailBoxLayer::s_oDataMgr is static, so the tests share it. One test checks the mail store alone,
 * another feeds the client handmade replies without a server, and a third brings in a second
 * player through plain connections.
 */
#include "data/DefineInformation.h"
#include "engine/storage/Settings.h"
#include "game/system/social/MailBoxLayer.h"
#include "game/system/social/SocialLayer.h"
#include "game/system/town/SystemLayer.h"
#include "net/ReplyIds.h"
#include "sample/server/Mail.h"
#include "screens/LiveKit.h"
#include "server/ServerTest.h"

namespace {

// Each gift holds 60 pieces of item 1203, so the sums in the tests grow in steps of 60. An expiry
// of 0 means that the gift does not run out.
ST_MailBoxGift giftOf(std::int64_t id, int time, int expiry = 0)
{
    ST_MailBoxGift gift;
    gift.id = id;
    gift.kind = 6;
    gift.sendTime = time;
    gift.expiryTime = expiry;
    gift.pointCount = 1;
    gift.points[0] = {POINT_ITEM, 60, 1203};
    return gift;
}

// Each number is followed by a space, the last one too, so three gifts read as "7 5 3 " and an
// empty list as "".
template <class Mail>
std::string idsOf(const std::vector<Mail>& list)
{
    std::string ids;
    for (const Mail& mail : list)
        ids += std::to_string(std::int64_t{mail.id}) + " ";
    return ids;
}

// Somebody else at the same server, without screens.
struct Other : ServerTest {
    using Who = Identity;
    // Goes the same way as a real client: the account reply holds two numbers, at bytes 4 and 12,
    // which the game server's login wants. Loading comes last and needs the player that the login
    // returned.
    static Who arrive(PlainClient& front, PlainClient& game)
    {
        const Answer account = signIn(front);
        const Who player = login(game, {account.in().i64(4), account.in().i64(12)});
        load(game, player);
        return player;
    }
    static PacketWriter from(const Who& player) { return as(player); }
};

class SocialTest : public LiveKit {
protected:
    // The clock is set for the whole process, so a test that moved it would otherwise shift the
    // time of the following ones.
    ~SocialTest() override { CLocalTimer::setDeviceClock(nullptr); }

    bool playUntilPopup(const std::string& name)
    {
        return playUntil([&] { return popupName() == name; });
    }
    // Gives 0 when the node is no table or has no source yet, so it can be asked again and again
    // while a screen is being built.
    std::size_t rows(ui::Path path)
    {
        auto* table = dynamic_cast<engine::TableView*>(at(path));
        return table && table->source() ? static_cast<std::size_t>(table->source()->cellCount(table)) : 0;
    }
    server::Save& save() { return *local->world.find(mine().profile.uniqueNumber); }
    static constexpr int kWater = 1203;
};

}

// --- The store

TEST(MailBoxData, KeepsTheNewestFirstAndEachOnce)
{
    CMailBoxDataMgr mail;
    // Gift 7 comes twice, first with time 100 and then with 400. The later one takes the place of
    // the earlier, which gives the times 400, 300 and 100 and so the order 7, 5, 3. Had the first
    // one stayed, 5 would lead.
    for (const auto& gift : {giftOf(7, 100), giftOf(3, 100), giftOf(5, 300), giftOf(7, 400)})
        mail.pushGift(gift);
    EXPECT_EQ(idsOf(mail.gifts()), "7 5 3 ");
    for (const int kind : {3, 1, 2, 3, 5, 4, 3}) {
        ST_MailBoxMessage message;
        // The number grows with what is already stored, so no two kept messages share one. With
        // two notices and one message it is 2 + 10 + 1 = 13. It also serves as the time, so later
        // ones are newer.
        message.id = message.sendTime = static_cast<int>(mail.notices().size() + 10 * mail.messages().size()) + 1;
        message.kind = static_cast<std::uint8_t>(kind);
        // The title is filled to its last byte with no terminator, as a server might send it.
        std::fill(std::begin(message.title), std::end(message.title), 'x');
        mail.pushMessage(message);
    }
    mail.finalizeData();
    // Seven went in. Two are messages and three are notices, so the other two belong to neither
    // list.
    EXPECT_EQ(mail.messages().size(), 2u);
    ASSERT_EQ(mail.notices().size(), 3u);
    EXPECT_GT(int{mail.notices()[0].sendTime}, int{mail.notices()[2].sendTime});
    // The last byte has been turned into a terminator, and the title can be read as a string.
    EXPECT_EQ(std::strlen(mail.notices()[0].title), sizeof(ST_MailBoxMessage::title) - 1);
}

// --- The mail box

TEST_F(SocialTest, GiftsAreTakenOnceAndOnBothSides)
{
    signIn();
    const int now = static_cast<int>(Player::getCurrentTimeT());
    // Gift 1 never runs out, gift 2 has 25 hours left, and gift 3 has one minute. By the time of
    // sending they are listed as 3, 2, 1.
    save().gifts = {giftOf(1, now - 500), giftOf(2, now - 400, now + 90000), giftOf(3, now - 300, now + 60)};
    save().lastMail = 3;
    const std::int64_t held = mine().GetPointValue(POINT_ITEM, kWater);
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return MailBoxLayer::s_oDataMgr.gifts().size() == 3; }));
    look("social_gifts");
    // Row 1 is gift 2.
    pressInRow({10000, 10000, 10000, 500000}, 1, 3007002);
    // The second press must do nothing. If it took gift 2 again, or the one that moves up into its
    // row, more than 60 pieces would arrive.
    pressInRow({10000, 10000, 10000, 500000}, 1, 3007002); // impatient
    ASSERT_TRUE(playUntilPopup("PopupGiftRecv.xml"));
    look("social_taken");
    press(22007001);
    EXPECT_EQ(mine().GetPointValue(POINT_ITEM, kWater), held + 60);
    EXPECT_EQ(idsOf(MailBoxLayer::s_oDataMgr.gifts()), "3 1 ");

    // A hundred seconds ahead is past the minute of gift 3, while nothing changes for the others.
    CLocalTimer::setDeviceClock([] { return std::time(nullptr) + 100; });
    play(1.5); // the newest one expires before the player's eyes
    look("social_expired");
    press(2007006);
    ASSERT_TRUE(playUntilPopup("PopupGiftRecv.xml"));
    press(22007001);
    // Only gift 1 was still there to take: 60 from before and 60 now. The expired one pays
    // nothing.
    EXPECT_EQ(mine().GetPointValue(POINT_ITEM, kWater), held + 120);
    EXPECT_EQ(theirs().GetPointValue(POINT_ITEM, kWater), held + 120);
    EXPECT_EQ(idsOf(MailBoxLayer::s_oDataMgr.gifts()), "");
    // Gift 3 ran out and was not taken, so it is missing here.
    EXPECT_EQ(idsOf(MailBoxLayer::s_oDataMgr.receivedGifts()), "2 1 ");
    look("social_all_taken");
}

// The answer to a claim finds the screen closed and another one open.
TEST_F(SocialTest, AGiftIsNotLostWithTheScreen)
{
    signIn();
    save().gifts = {giftOf(1, 500), giftOf(2, 400)};
    const std::int64_t held = mine().GetPointValue(POINT_ITEM, kWater);
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return MailBoxLayer::s_oDataMgr.gifts().size() == 2; }));
    pressInRow({10000, 10000, 10000, 500000}, 0, 3007002);
    // Empties the store before the answer arrives, as leaving the screen would. The client then
    // has no gift left to look up, so the points have to reach the player from the answer itself.
    MailBoxLayer::s_oDataMgr.clearAll();
    ASSERT_TRUE(playUntil([&] { return mine().GetPointValue(POINT_ITEM, kWater) > held; }));
    // Gift 1 was sent later, so it was in row 0, and it is paid exactly once.
    EXPECT_EQ(mine().GetPointValue(POINT_ITEM, kWater), held + 60);
}

// When a gift is too large for the bag, the player is warned before anything is claimed. After the
// consent both sides must agree on how much went in.
TEST_F(SocialTest, FullBagsAskFirst)
{
    signIn();
    ST_MailBoxGift large = giftOf(1, 500);
    large.points[0].value = 99999;
    save().gifts = {large};
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return !MailBoxLayer::s_oDataMgr.gifts().empty(); }));
    press(2007006);
    // No time is played between the press and this check, so the client finds out by itself
    // without asking the server.
    EXPECT_EQ(popupName(), "pointover_PopupOkCancel.xml");
    look("social_full_bags");
    press(22007002);
    ASSERT_TRUE(playUntilPopup("PopupGiftRecv.xml"));
    EXPECT_EQ(mine().GetPointValue(POINT_ITEM, kWater), theirs().GetPointValue(POINT_ITEM, kWater));
}

TEST_F(SocialTest, LettersNewsAndNotices)
{
    signIn();
    server::sendNotice(save(), "The harvest fair", "Come to the fair!//n//nBring a basket.");
    server::sendNotice(save(), "The fair is over", "Thank you all.");
    const std::int64_t friendly = save().friends.begin()->first;
    server::sendMessage(
        save(), local->world.basicOf(friendly), "Shall we meet in the arena tonight? Bring your best heroes!");
    // Opens the scene with an argument, which leads straight to the notices.
    open<MailBoxLayer, SCENE_MAIL_BOX>("last");
    ASSERT_TRUE(playUntil([&] { return isShown({10000, 10000, 20000}); })) << "opens with the notices";
    EXPECT_EQ(textAt({10000, 10000, 20000, 10000, 9000}), "The fair is over");
    // The newest notice is on show, so there is nothing newer to turn to. The other button,
    // 4007002, leads to the older one.
    EXPECT_FALSE(isShown({10000, 10000, 20000, 20000, 4007003}));
    press(4007002);
    step(0.5);
    EXPECT_EQ(textAt({10000, 10000, 20000, 10000, 9000}), "The harvest fair");
    look("social_notice");
    // The finger moves in three parts, to 10, 50 and 100 percent of the way, because a single jump
    // would not look like a drag.
    const auto drag = [this](engine::Point by) {
        const engine::Point from{640, 260};
        engine::dispatcher().touchBegan(1, from);
        for (const float part : {0.1f, 0.5f, 1.f})
            engine::dispatcher().touchMoved(1, {from.x + by.x * part, from.y + by.y * part});
        engine::dispatcher().touchEnded(1, {from.x + by.x, from.y + by.y});
        step(0.6);
    };
    // More down than sideways, so it scrolls the text and leaves the page alone, although it also
    // moves 150 to the left.
    drag({-150, 220}); // reading on
    EXPECT_EQ(textAt({10000, 10000, 20000, 10000, 9000}), "The harvest fair");
    // Almost level and far to the left, so it turns the page back to the newer notice.
    drag({-300, 10});
    EXPECT_EQ(textAt({10000, 10000, 20000, 10000, 9000}), "The fair is over");
    press(2007004);
    EXPECT_EQ(rows({10000, 10000, 10000, 510000}), save().friends.size());
    look("social_news");
    press(2007003);
    look("social_letters");
    pressInRow({10000, 10000, 10000, 510000}, 0, 3007003);
    ui::setText(at({6000}), {}, "I am already there. Look for the green hat, and don't forget the cake this time!");
    look("social_answer");
    press(22007002);
    // Pressed twice without a pause, before the server can have answered the first time. A second
    // letter would make six messages in the save.
    press(22007002); // one letter only
    ASSERT_TRUE(playUntilPopup(""));
    EXPECT_EQ(save().messages.size(), 5u) << "one answer to one letter";

    press(2007007);
    press(22007003);
    ASSERT_TRUE(playUntil([&] { return rows({30000, 550000}) == save().friends.size(); }));
    pressInRow({30000, 550000}, 0, 22007004);
    look("social_writer");
    // The back key has to close the writing window, leaving no popup behind.
    pressBack();
    EXPECT_EQ(popupName(), "");
}

// --- Friends

TEST_F(SocialTest, FriendsAreGreetedAndThank)
{
    signIn();
    const std::int64_t gold = mine().purse.gameMoney;
    open<SocialLayer, SCENE_SOCIAL>();
    const ui::Path list = {10000, 10000, 30000, 10000, 500000};
    ASSERT_TRUE(playUntil([&] { return rows(list) == 4; }));
    look("social_friends");
    press(4007005); // all thanks: there is one
    ASSERT_TRUE(playUntilPopup("PopupRewardItem.xml"));
    play(0.3);
    look("social_thanks");
    press(22007002);
    EXPECT_GT(mine().purse.gameMoney, gold);
    // The thanks are paid on both sides by the same amount.
    EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);

    press(4007006);
    EXPECT_EQ(popupName(), "Friend_connect_request_all.xml");
    look("social_greet");
    press(22007002);
    // Polls the server's save, as the greeting is done only when the server has marked the friend.
    // The last one in the map stands for all of them.
    ASSERT_TRUE(playUntil([&] { return save().friends.rbegin()->second.reward == server::Friend::REWARD_WAITS; }));
    play(0.3);
    // Everybody has been greeted by now, so the button must not even ask.
    press(4007006);
    EXPECT_EQ(popupName(), "") << "nobody is left";
    look("social_greeted");
}

// The server pays only a limited number of thanks per day. What goes beyond stays waiting and is
// neither paid nor thrown away.
TEST_F(SocialTest, MoreThanADaysThanksWaitForTheNextDay)
{
    signIn();
    save().friends.clear();
    // The map makes each friend as it is named, so fifty friends with waiting thanks appear, more
    // than one day allows.
    for (int number = 1; number <= 50; ++number)
        save().friends[number].reward = server::Friend::REWARD_WAITS;
    const auto waiting = [this] {
        return std::ranges::count_if(
            save().friends, [](const auto& each) { return each.second.reward == server::Friend::REWARD_WAITS; });
    };
    const int most = mine().GetDefineInformation()->max_daily_connectrequest_receive_count;
    open<SocialLayer, SCENE_SOCIAL>();
    const ui::Path list = {10000, 10000, 30000, 10000, 500000};
    ASSERT_TRUE(playUntil([&] { return rows(list) == 50; }));
    press(4007005);
    ASSERT_TRUE(playUntilPopup("PopupRewardItem.xml"));
    press(22007002);
    // If the limit were 20, then 30 friends would still be waiting.
    EXPECT_EQ(waiting(), 50 - most);
    EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);

    play(0.3);
    press(4007005);
    EXPECT_NE(textAt({100000, 9000}), "") << "the player is told";
    // Scrolls to the last friend, whose thanks have not been taken, so that row 49 can be pressed.
    dynamic_cast<engine::TableView*>(at(list))->setOffset({0, 0});
    step(0.1);
    pressInRow(list, 49, 4007003);
    play(0.3);
    // The limit holds for a single friend as well as for all at once.
    EXPECT_EQ(waiting(), 50 - most);
}

TEST_F(SocialTest, StrangersBecomeFriendsAndPart)
{
    signIn();
    open<SocialLayer, SCENE_SOCIAL>();
    play(0.3);
    press(3007003);
    const ui::Path applicants = {10000, 10000, 30000, 20000, 500000};
    ASSERT_TRUE(playUntil([&] { return rows(applicants) == 4; }));
    look("social_applicants");
    // Accepts only the first of the four.
    pressInRow(applicants, 0, 4007004);
    ASSERT_TRUE(playUntil([&] { return rows(applicants) == 3; }));
    // Turns the remaining three away. The server's list shows it: four friends from the beginning
    // and one accepted make five, where accepting them all would make eight.
    press(4007005);
    ASSERT_TRUE(playUntil([&] { return rows(applicants) == 0; }));
    look("social_no_applicants");
    EXPECT_EQ(save().friends.size(), 5u);

    press(3007004);
    const ui::Path found = {10000, 10000, 30000, 30000, 500000};
    ASSERT_TRUE(playUntil([&] { return rows(found) > 0; }));
    look("social_search");
    // Invites everybody found. The count is read from the server, so it shows that the invitations
    // have arrived.
    press(4007006);
    ASSERT_TRUE(playUntil([&] { return save().friends.size() > 5; }));

    play(0.3);
    press(3007002);
    play(0.3);
    pressInRow({10000, 10000, 30000, 10000, 500000}, 0, 4007002);
    ASSERT_TRUE(playUntilPopup("SoicalUserInfoPopup.xml")) << popupName();
    look("social_profile");
    // The invitations may have brought any number of friends, so the parting is measured against
    // the count of this moment.
    const std::size_t before = save().friends.size();
    press(22007005);
    look("social_part");
    press(22007002);
    ASSERT_TRUE(playUntilPopup(""));
    EXPECT_EQ(save().friends.size(), before - 1);
    // The save has already lost the friend. The list on the screen has to follow.
    EXPECT_TRUE(playUntil([&] { return rows({10000, 10000, 30000, 10000, 500000}) == before - 1; }));
    play(0.3);
    press(3007005);
    play(0.3);
    look("social_invitations");
}

// Two real connections meet on one server: the player with screens, and another who speaks in bare
// packets. Applying, accepting, writing and parting are each done by one side and then seen by the
// other.
TEST_F(SocialTest, TwoPlayersMeet)
{
    signIn();
    const std::int64_t me = mine().profile.uniqueNumber;
    // With no applicants and friends of its own, the save shows only what the other player causes.
    save().applicants.clear();
    save().friends.clear();
    PlainClient front(local->front.port(), *local);
    PlainClient game(local->game.port(), *local);
    const Other::Who other = Other::arrive(front, game);
    ASSERT_GT(other.number, 0);
    // Packet 567 asks for friendship, and a 1 at the start of the reply 568 means that the server
    // has taken it.
    EXPECT_EQ(game.ask(567, Other::from(other).u8(1).i64(me), 568).in().i32(0), 1);

    constexpr std::uint8_t applicantNews = 8;
    // The client keeps such a mark for each kind of news. It is above zero while applicants are
    // waiting unseen.
    const auto hasNews = [&] { return layouts().get_RES_MAINSTATUS_CHANGE_CHECK(applicantNews).value > 0; };
    open<SystemLayer, SCENE_SYSTEM>();
    EXPECT_TRUE(playUntil(hasNews)) << "the town tells of it";
    open<SocialLayer, SCENE_SOCIAL>();
    play(0.3);
    press(3007003);
    const ui::Path applicants = {10000, 10000, 30000, 20000, 500000};
    ASSERT_TRUE(playUntil([&] { return rows(applicants) == 1; }));
    // Opening the list of applicants takes the mark away.
    EXPECT_FALSE(hasNews());
    play(0.3);
    auto& others = local->world.find(other.number)->friends;
    // Fills the other player's list to fifty, so that accepting must fail on his side although
    // there is room on this one.
    for (int number = 1; number <= 50; ++number)
        others.try_emplace(number);
    pressInRow(applicants, 0, 4007004);
    play(0.3);
    EXPECT_EQ(others.size(), 50u) << "he has no room";
    // The refused applicant stays in the list and can be accepted later.
    EXPECT_EQ(rows(applicants), 1u);
    // The same press works as soon as he has room, and the friendship then stands in his save too.
    others.clear();
    pressInRow(applicants, 0, 4007004);
    ASSERT_TRUE(playUntil([&] { return rows(applicants) == 0; }));
    EXPECT_TRUE(local->world.find(other.number)->friends.contains(me));

    EXPECT_EQ(
        game.ask(107, Other::from(other).i64(me).text(" ", 200).text("Hello, friend!", 2000), 108).in().i32(0), 1);
    // Ends the friendship from the other side. As he was the only friend, the list of this player
    // must be empty afterwards.
    game.ask(577, Other::from(other).i64(me), 578);
    play(0.3);
    press(3007002);
    play(0.5);
    EXPECT_EQ(rows({10000, 10000, 30000, 10000, 500000}), 0u);
    look("social_no_friends");
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([] { return !MailBoxLayer::s_oDataMgr.messages().empty(); }));
    EXPECT_STREQ(MailBoxLayer::s_oDataMgr.messages()[0].text, "Hello, friend!");
}

// Practice with the same friend is open again an hour after the last time. Coming back from the
// choice of heroes must lead to the same profile.
TEST_F(SocialTest, PracticeWaitsAnHourAndLosesNobody)
{
    signIn();
    open<SocialLayer, SCENE_SOCIAL>();
    play(0.3);
    const std::int64_t rival = save().friends.begin()->first;
    // The client keeps the time of the last practice in its own settings, apart for each pair of
    // player and friend.
    const std::string key = text::format("%lld.practicePVP.%lld", mine().profile.uniqueNumber, rival);
    const auto isOpen = [&] { return ui::find<CustomActionButton>(at({22007004}), {})->isEnabled(); };
    // 3500 seconds have passed and 100 are missing, which is more than enough for a slow run not
    // to cross the hour.
    engine::settings().setInt(key, static_cast<int>(Player::getCurrentTimeT()) - 3500);
    pressInRow({10000, 10000, 30000, 10000, 500000}, 0, 4007002);
    ASSERT_TRUE(playUntilPopup("SoicalUserInfoPopup.xml"));
    EXPECT_FALSE(isOpen());
    look("social_practice_waits");
    // Exactly an hour is already enough. Time only moves on, so this cannot become too early
    // again.
    engine::settings().setInt(key, static_cast<int>(Player::getCurrentTimeT()) - 3600);
    // The popup is still open, and entering the layer again makes it look at the settings anew.
    layer().notifyEnter(true);
    EXPECT_TRUE(isOpen());
    ASSERT_TRUE(layer<SocialLayer>().teamOpponent());
    // The friend pressed in row 0 is the one whose time was set. Otherwise the button would have
    // been judged by somebody else's hour.
    EXPECT_EQ(layer<SocialLayer>().teamOpponent()->player.uniqueNumber, rival);
    play(0.3);
    press(22007004);
    EXPECT_TRUE(playUntil([] { return layouts().topSceneTag() == SCENE_MAP_ENTER_CHARACTER; }));
    settle();
    look("social_practice");
    layouts().CloseScene(true, 1);
    settle();
    EXPECT_EQ(popupName(), "SoicalUserInfoPopup.xml");
}

// What a server would never send, and what fits no list.
TEST_F(SocialTest, EmptyRecordsAreNeverAsked)
{
    // The time stands still, since a single second decides below whether a friend may be greeted.
    const std::time_t standing = Player::getCurrentTimeT();
    CLocalTimer::setDeviceClock([standing] { return standing; });
    enterWorld();
    HubTest::signIn(77, 88);
    connectToGame();
    open<SocialLayer, SCENE_SOCIAL>();
    ST_PlayerBasic person;
    person.Set(501, "Rose", 9, 1, 30);
    // Fetches the packets sent so far, so that later calls return only new ones.
    sent();
    const auto now = static_cast<std::int32_t>(Player::getCurrentTimeT());
    tell(reply::FriendsBegin);
    // The first byte promises 200 friends, but only two follow. The first of them was last greeted
    // 10799 seconds ago, one second short of three hours.
    tell(reply::Friends,
        PacketWriter()
            .u8(200)
            .put(person)
            .u8(1)
            .i32(now)
            .i32(now - 10799)
            .u8(0)
            .put(person)
            .u8(1)
            .i32(now)
            .i32(0)
            .u8(3));
    tell(reply::FriendsEnd);
    // Reading stops where the packet ends, and the missing 198 do not become empty rows.
    EXPECT_EQ(rows({10000, 10000, 30000, 10000, 500000}), 2u);
    hub->on_received_wait_packet();
    press(4007006);
    EXPECT_EQ(popupName(), "") << "greeted a second too early";

    press(3007004);
    // 48 friends of at most 50 leave two places.
    tell(reply::FriendCounts, PacketWriter().u8(48));
    tell(reply::StrangersBegin);
    PacketWriter found;
    found.u8(6);
    for (int i = 0; i < 6; ++i) {
        // The first stranger has number 0, which is an empty record. The others are 601 to 605.
        person.uniqueNumber = i == 0 ? 0 : 600 + i;
        found.put(person).u8(0).u8(0).u8(1).i32(now);
    }
    tell(reply::Strangers, found);
    tell(reply::StrangersEnd);
    // Leaves only the packets of the next press to be counted.
    sent();
    hub->on_received_wait_packet();
    press(4007006);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].payloadReader().u8(16), 2) << "two places are left";
    // The numbers start right behind the count at byte 16. The first is 601, so the empty record
    // was passed over and did not use up one of the two places.
    EXPECT_EQ(packets[0].payloadReader().i64(17), 601);
}

TEST_F(SocialTest, GiftsSayWhatTheyAreFor)
{
    signIn();
    // Pairs a gift's kind and its parameter with words that the row has to contain.
    struct Case {
        std::uint8_t kind;
        int param;
        const char* said;
    };
    constexpr Case cases[] = {{7, 23, "4. step - Collection reward"}, {10, 360001, "1h"}, {12, 301, "place 3"},
        {18, 0, "Stamina ticket (2 days left)"}, {31, 1, "Package: Start"}, {5, 0, "Thank you for waiting"}};
    const auto now = static_cast<std::int32_t>(Player::getCurrentTimeT());
    // Two full days and 100 seconds, so that the rest does not fall below two days while the test
    // runs.
    mine().purchases.dailyStamina.end = now + 2 * 86400 + 100;
    save().gifts.clear();
    for (const Case& c : cases) {
        // All are sent at the same moment and numbered in the order of cases, and the rows are
        // expected in that order as well.
        ST_MailBoxGift gift = giftOf(std::ssize(save().gifts) + 1, now, now + 29 * 86400 + 3700);
        gift.kind = c.kind;
        gift.kindParam = c.param;
        // All five places are filled, the first of them by giftOf, to see whether long amounts
        // still fit in the row.
        gift.pointCount = 5;
        gift.points[1] = {POINT_CRYSTAL, 12500, 0};
        gift.points[2] = {POINT_HERO, 1, 9};
        gift.points[3] = {POINT_GAME_MONEY, 12000000, 0};
        gift.points[4] = {POINT_ITEM, 999, 1231};
        // A long text for the pictures. It has to fit in the gift's field together with its
        // terminator.
        std::strcpy(
            gift.text, "Thank you for waiting while the gates of Kelda were repaired. See you inside, traveller!");
        save().gifts.push_back(gift);
    }
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return MailBoxLayer::s_oDataMgr.gifts().size() == std::size(cases); }));
    auto* table = dynamic_cast<engine::TableView*>(at({10000, 10000, 10000, 500000}));
    look("social_kinds_1");
    for (int i = 0; i < std::ssize(cases); ++i) {
        SCOPED_TRACE(cases[i].said);
        // The cell comes from the source and not from the screen, so rows that are scrolled out of
        // view are checked too.
        const auto row = table->source()->cellAt(table, i);
        const std::string said = ui::textAt(ui::rowContent(row), {9002});
        EXPECT_NE(said.find(cases[i].said), std::string::npos) << said;
    }
    // Scrolls to the other end, so that the second picture shows the rows missing from the first.
    table->setOffset({0, 0});
    look("social_kinds_2");
    press(2007006);
    playUntilPopup("PopupGiftRecv.xml");
    look("social_kinds_taken");
}
