/*
 * Hands replies to the hub and checks what the screens are told, what becomes of the account and
 * its stored credentials, and which requests follow by themselves. The session decides whether a
 * packet number is looked up among the front server's replies or the game server's, so the tests
 * that use the hub connect to one of the two first. The last test needs no connection and walks
 * the game server's reply table instead.
 */
#include "net/HubFixture.h"

#include "engine/storage/Settings.h"
#include "net/Dispatcher.h"
#include "net/StoredText.h"

#include <set>

namespace {

// In order: the result, account number 77, account key 88, whether the account was just issued,
// permission 3, the id in 10 bytes and the password in 20.
PacketWriter signInReply(int result, bool issued)
{
    return PacketWriter().i32(result).i64(77).i64(88).u8(issued).u8(3).text("g123456", 10).text("secret", 20);
}

using Dispatcher = HubTest;

TEST_F(Dispatcher, EachServerHasItsOwnNumbers)
{
    connectToGame();
    // 12 is the front server's sign-in reply. Coming from the game server it must leave the
    // account number at 0, even after ten frames in which it could be read.
    reply(12, signInReply(1, true));
    for (int i = 0; i < 10; ++i)
        frame();
    EXPECT_EQ(GameContext::GetAccountUniqueNumber(), 0);

    session() = {};
    hub->Network_Process_Packet({5, PacketWriter().u8(1)});
    EXPECT_EQ(screens.told(), "packet 5") << "what comes late is the front server's";
    for (const int id : {0, 4, 37, 51, 616, 65535})
        hub->Network_Process_Packet({static_cast<std::uint16_t>(id), PacketWriter().u8(1)});
    EXPECT_EQ(screens.told(), "");
}

TEST_F(Dispatcher, ARefusedFrontSignInChangesNothing)
{
    connectToFront();
    EXPECT_EQ(toldAfter(12, signInReply(21, true)), "packet 12");
    // Both results refuse the sign-in, but 5 also raises a game error while 21 is just passed to
    // the screens.
    EXPECT_EQ(toldAfter(12, signInReply(5, true)), "game error, packet 12");
    EXPECT_EQ(GameContext::GetAccountUniqueNumber(), 0);
    EXPECT_EQ(hub->storedGuestId(), "");
}

TEST_F(Dispatcher, ASignInKeepsTheCredentialsThatWereGood)
{
    connectToFront();
    hub->setRegionString("us");
    engine::settings().setText("strGameServerIP", "1.2.3.4");
    engine::settings().setInt("sns_send_agreement", 1);

    EXPECT_EQ(toldAfter(12, signInReply(1, true)), "packet 12");
    EXPECT_EQ(GameContext::GetAccountUniqueNumber(), 77);
    EXPECT_EQ(GameContext::GetAccountKey(), 88);
    EXPECT_EQ(hub->getAccountPermission(), 3);
    EXPECT_EQ(hub->storedGuestId(), "g123456");
    EXPECT_EQ(engine::credentials().get("us.strAccountEncodedPW"), "secret");
    EXPECT_EQ(sentIds(), "13 ") << "the agreement";

    // With issued at 0 the id and password in the reply are passed over. The temporary pair
    // becomes the stored one, and the temporary password is then removed.
    engine::credentials().set({{"strTempAccountID", "mine"}, {"strTempAccountEncodedPW", "word"}});
    toldAfter(12, signInReply(1, false));
    EXPECT_EQ(hub->storedGuestId(), "mine");
    EXPECT_EQ(engine::credentials().get("us.strAccountEncodedPW"), "word");
    EXPECT_EQ(engine::credentials().get("strTempAccountEncodedPW"), kNoData);

    engine::credentials().remove("us.strAccountEncodedPW");
    toldAfter(12, signInReply(1, true));
    EXPECT_EQ(hub->storedGuestId(), "g123456") << "a new account";
    EXPECT_EQ(engine::credentials().get("us.strAccountID.earlier"), "mine") << "that only lacks its password";
}

TEST_F(Dispatcher, WithoutAServerChosenOneIsSuggested)
{
    connectToFront();
    hub->Network_Process_Packet({12, signInReply(1, false)});
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].id, 26);
    EXPECT_EQ(hex(payloadOf(packets[0])), "64 ");
    // Server number 0 suggests nothing, so the screens hear of the reply only when it names a
    // server, here 4.
    hub->Network_Process_Packet({27, PacketWriter().u8(1).i16(0)});
    EXPECT_EQ(screens.told(), "");
    hub->Network_Process_Packet({27, PacketWriter().u8(1).i16(4)});
    EXPECT_EQ(screens.told(), "packet 27");
}

TEST_F(Dispatcher, AnAwaitedReplyEndsTheWaitWhateverItSays)
{
    connectToGame();
    signIn(5, 6);
    hub->Network_SendPacket({57, PacketWriter().zeros(21)});
    // Only the first 23 characters are compared, the length of the expected start.
    EXPECT_EQ(toldAfter(58, PacketWriter().i32(7)).substr(0, 23), "free, loaded, message 2");
}

TEST(ReplyTables, NoReplyHasTwoRows)
{
    std::set<int> ids;
    for (const auto& part : gameReplies())
        for (const ReplyRow& row : part)
            EXPECT_TRUE(ids.insert(row.id).second && row.id >= 3 && row.id <= 615) << row.id;
}

}
