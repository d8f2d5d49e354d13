/*
 * Runs the hub against a loopback server, frame by frame, and compares two records: the packet ids
 * the server received and what the screens were told. Both sentIds() and told() hand over what
 * came since their last call, so the order of the checks matters. A request that is awaited sets
 * getNetDelayedCmd() to the reply's id; the tests follow that wait through a reply, a timeout, a
 * lost connection and a retry.
 */
#include "net/HubFixture.h"

#include "net/RequestBuilder.h"

namespace {

using GameSession = HubTest;
using LQuindle::ST_Packet;

constexpr const char* kEndOfWait = "free, loaded, message 2, packet ";

void request(GameContext& hub, std::uint16_t id)
{
    hub.Network_SendPacket({id, PacketWriter().zeros(16)});
}

TEST_F(GameSession, ConnectsToTheFrontServerOfTheRegion)
{
    const std::string port = std::to_string(server.port);
    hub->Network_ConnectTry();
    EXPECT_EQ(hub->getFrontServerIP(), "") << "nothing is configured: nothing happens";
    hub->setRegionString("ko");
    folder.write("package/UserGameData.xml",
        R"(<ROOT><IP value="0.0.0.0"/><Server_ko ip="127.0.0.1" port=")" + port + R"("/></ROOT>)");
    // The first try ran before the file existed, so the lookup is purged for the second one to
    // find it.
    engine::files().purgeLookup();
    hub->Network_ConnectTry();
    accept();
    EXPECT_FALSE(hub->IsGameServerConnected());
    EXPECT_EQ(hub->getOriginFrontServerPort(), server.port);
    EXPECT_EQ(sentIds(), "4 ") << "the version check goes out by itself";
}

TEST_F(GameSession, SignsInToTheGameServerUnlessTheSessionGoesOn)
{
    connectToFront();
    // Without account numbers the hub signs in as soon as it is connected; after signIn(5, 6)
    // below the same connection must send nothing.
    GameContext::SetAccountInfo(0, 0);
    hub->SetDataVersion(17);
    hub->Network_ConnectTry("127.0.0.1", 0);
    EXPECT_TRUE(session().isConnected) << "a host without a port changes nothing";

    hub->Network_ConnectTry("127.0.0.1", server.port);
    EXPECT_FALSE(session().isConnected);
    accept();
    EXPECT_TRUE(hub->IsGameServerConnected());
    const auto login = sent();
    ASSERT_EQ(login.size(), 1u);
    // Four header bytes and three 8-byte fields: the start of the key twice, then data version 17.
    EXPECT_EQ(login[0].length, 28);
    const std::string key(LQuindle::LSecurity::key().substr(0, 8));
    EXPECT_EQ(hex(payloadOf(login[0])), hex(PacketWriter().raw(key.data(), 8).raw(key.data(), 8).i64(17)));

    signIn(5, 6);
    hub->Network_ConnectTry("127.0.0.1", server.port);
    accept();
    EXPECT_EQ(sentIds(), "");
}

TEST_F(GameSession, AFailedConnectionIsReportedOnce)
{
    server.stopListening();
    hub->Network_ConnectTry("127.0.0.1", server.port);
    eventually([this] { return frame(), !hub->getIsNewAccount() && session().host.empty(); });
    for (int i = 0; i < 5; ++i)
        frame(1.1f);
    EXPECT_EQ(screens.told(), "game error");
}

// Else the blocked buttons would keep the player from answering the popup.
TEST_F(GameSession, ALostConnectionEndsTheWaitForItsReply)
{
    connectToGame();
    server.hangUp();
    server.stopListening();
    // The hang-up needs a moment to reach the client's socket; the frame after it notices the
    // loss, so the request starts a new connection.
    poll(nullptr, 0, 20);
    frame();
    request(*hub, 57);
    std::string story;
    eventually([&] { return frame(1.1f), (story += screens.told()).ends_with("game error"); });
    EXPECT_TRUE(story.ends_with("free, loaded, message 2, game error")) << story;
    EXPECT_EQ(hub->getNetDelayedCmd(), 0);
}

TEST_F(GameSession, WhatWasGivenUpIsNotCarriedOutAfterTheRetry)
{
    connectToGame();
    server.hangUp();
    poll(nullptr, 0, 20);
    frame();
    server.stopListening();
    request(*hub, 157); // a summons, paid for
    request(*hub, 107); // a letter, which nobody waits for
    request(*hub, 8); // the data, loaded with the new connection anyway
    std::string story;
    eventually([&] { return frame(1.1f), (story += screens.told()).ends_with("game error"); });
    server.listenAgain();
    hub->Network_Connect_Retry();
    ASSERT_TRUE(server.accept());
    eventually([&] { return frame(), session().isConnected; });
    request(*hub, 157);
    // 157 and 8 from before the failure are gone, 107 was kept, and 2 is sent by the hub itself on
    // the new connection. The last 157 also shows that the first one is no longer awaited.
    EXPECT_EQ(sentIds(), "107 2 157 ");
}

TEST_F(GameSession, ABattlesReportWaitsForTheConnection)
{
    connectToGame();
    server.hangUp();
    poll(nullptr, 0, 20);
    frame();
    server.stopListening();
    request(*hub, 169); // the tower's
    std::string story;
    eventually([&] { return frame(1.1f), (story += screens.told()).ends_with("game error"); });
    server.listenAgain();
    request(*hub, 461); // one that ends when the connection has been given up
    hub->Network_Connect_Retry();
    ASSERT_TRUE(server.accept());
    eventually([&] { return frame(), session().isConnected; });
    EXPECT_EQ(sentIds(), "169 461 2 ") << "before the data is loaded anew";
    request(*hub, 157);
    request(*hub, 169);
    EXPECT_EQ(sentIds(), "157 169 ") << "also while something else isn't answered";
}

TEST_F(GameSession, ARetryThatCannotEvenStartIsReportedToo)
{
    // A connection to the broadcast address is refused within the call, so the error is there
    // without a frame.
    constexpr const char* nobody = "255.255.255.255";
    hub->Network_ConnectTry(nobody, 1);
    EXPECT_EQ(screens.told(), "game error");
    hub->Network_Connect_Retry();
    EXPECT_EQ(screens.told(), "game error");
}

// The earlier attempt would else complete and be taken for the new one.
TEST_F(GameSession, ANewConnectionGivesUpOneThatIsStillBeingMade)
{
    hub->Network_ConnectTry("127.0.0.1", server.port);
    hub->setFrontServerIP("127.0.0.1");
    hub->setFrontServerPort(server.port);
    screens.told();
    hub->Network_ConnectTry();
    EXPECT_EQ(screens.told(), "free, loaded, message 2, front error");
    // The kernel completes a connection to a listening socket without accept(), so these frames
    // would let the first attempt finish if it were still held.
    for (int i = 0; i < 20; ++i)
        frame();
    EXPECT_FALSE(session().isConnected);
}

TEST_F(GameSession, WaitsForTheReplyThatEndsAList)
{
    connectToGame();
    request(*hub, 37);
    frame(0.1f);
    EXPECT_EQ(screens.told(), "block");
    frame(1);
    EXPECT_EQ(screens.told(), "loading");

    // The repeated 37 is dropped, while 73 is held back until reply 40 ends the list and then goes
    // out, awaiting 74.
    request(*hub, 37); // pressed twice
    request(*hub, 73);
    request(*hub, 47);
    EXPECT_EQ(sentIds(), "37 47 ") << "no second request is awaited meanwhile, others go out";

    reply(38, PacketWriter().i32(1));
    reply(39, PacketWriter().u8(0));
    reply(40, PacketWriter().i32(0));
    ASSERT_TRUE(eventually([this] { return frame(), hub->getNetDelayedCmd() == 74; }));
    // The first 23 characters are the end of the wait without the ", packet " that follows.
    EXPECT_EQ(screens.told().substr(0, 23), std::string(kEndOfWait).substr(0, 23));
    EXPECT_EQ(sentIds(), "73 ") << "a question waits its turn";
}

TEST_F(GameSession, ThreeRetriesThenLogOut)
{
    connectToGame();
    request(*hub, 57);
    std::string story;
    for (int attempt = 1; attempt <= 4; ++attempt) {
        for (int second = 0; second < 15; ++second)
            frame(1);
        story += screens.told() + " / ";
        // The fourth timeout brings message 1 and sets the count back to 0, so 57 goes out once
        // plus three retries.
        if (attempt == 4)
            break;
        request(*hub, 57); // the screen sends again
        hub->show_send_retry();
    }
    EXPECT_EQ(story,
        "block, loading, free, loaded, message 0 / block, loading, free, loaded, message 0 / "
        "block, loading, free, loaded, message 0 / block, loading, free, loaded, message 1 / ");
    EXPECT_EQ(hub->getCntNetWaitRetry(), 0);
    EXPECT_EQ(sentIds(), "57 57 57 57 ");
}

TEST_F(GameSession, TheDataLoadIsAwaitedOnlyWhenItIsARetry)
{
    connectToGame();
    request(*hub, 8);
    EXPECT_EQ(hub->getNetDelayedCmd(), 0);
    hub->setCntNetWaitRetry(1);
    request(*hub, 8);
    EXPECT_EQ(hub->getNetDelayedCmd(), 9);
}

TEST_F(GameSession, AFrontConnectionForgetsWhatTheGameServerOwed)
{
    connectToGame();
    request(*hub, 57);
    connectToFront();
    // Twenty seconds are more than the fifteen after which an awaited reply times out.
    for (int second = 0; second < 20; ++second)
        frame(1);
    EXPECT_EQ(screens.told(), "");
}

TEST_F(GameSession, KeepsTheConnectionAlive)
{
    connectToGame();
    EXPECT_EQ(sentIds(), "");
    // Exactly 60 seconds is not yet enough; the heartbeat goes out once the idle time exceeds it.
    hub->Update(60);
    EXPECT_EQ(sentIds(), "");
    hub->Update(0.1f);
    const std::string heartbeat = ciphered(server.read(5));
    // hex() writes a run of zero bytes as 0x and its length, so this is 05 00 01 00 64: length 5,
    // id 1 and one byte.
    EXPECT_EQ(hex(heartbeat), "05 0x1 01 0x1 64 ");
}

TEST_F(GameSession, PacketsOfOneFrameAreHandledInThatFrame)
{
    connectToFront();
    reply(5, PacketWriter().i32(1));
    reply(8, PacketWriter().i32(1));
    poll(nullptr, 0, 20);
    frame();
    EXPECT_EQ(screens.told(), "packet 5, packet 8");
}

TEST_F(GameSession, ABatchGoesOutWholeOrNotAtAll)
{
    connectToGame();
    signIn(5, 6);
    const std::vector<ST_Item> items(130, {3, 4});
    const auto reinforce = [&] {
        beginBatch(Request(61, 25, Rule::Zeros), 63);
        addToBatch<ST_Item>(62, 128, items);
        endBatch(Request(63, 20, Rule::Zeros));
    };
    reinforce();
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 4u);
    // 4 header bytes, two 8-byte account numbers, a count byte and 128 items of 6 bytes. The
    // second packet has the same layout with count 2 and zeros in the other 126 places.
    EXPECT_EQ(packets[1].length, 789);
    EXPECT_EQ(packets[1].payloadReader().u8(16), 128);
    EXPECT_EQ(
        hex(payloadOf(packets[2])), hex(PacketWriter().i64(5).i64(6).u8(2).put(items[0]).put(items[1]).zeros(126 * 6)));

    reinforce();
    EXPECT_EQ(sentIds(), "") << "the first is still awaited";
}

}
