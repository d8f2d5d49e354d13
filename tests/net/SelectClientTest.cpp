/*
 * Drives LSelectClient over real sockets against a loopback server and checks how it cuts the
 * incoming stream into packets, queues outgoing ones and reports failures. onWire() builds the
 * bytes the server writes or expects to read, while packet() builds the same message as the client
 * takes it. Nothing moves by itself: Network_Update() has to be called repeatedly to finish a
 * connection and to pass data, so the tests wait with eventually() around it.
 */
#include "net/LSecurity.h"
#include "net/LSelectClient.h"

#include "net/LoopbackServer.h"

using namespace LQuindle;

namespace {

struct Hub {
    int completed = 0;
    int failures = 0;
    void Network_Connect_Complete() { ++completed; }
    void Network_Connect_Fail() { ++failures; }
};

// A frame is a 16-bit length that counts its own four header bytes, a 16-bit id, then the payload;
// "one" gives length 7. The cipher starts behind the length, so a reader can cut the stream before
// deciphering.
std::string onWire(std::uint16_t id, const std::string& payload)
{
    PacketWriter out;
    out.u16(static_cast<std::uint16_t>(payload.size() + 4)).u16(id).raw(payload.data(), payload.size());
    std::string bytes(out.data(), out.size());
    LSecurity::LSecuirty_EncryptDecrypt(
        reinterpret_cast<unsigned char*>(bytes.data()) + 2, static_cast<unsigned>(bytes.size()) - 2, nullptr, 0);
    return bytes;
}

ST_Packet packet(std::uint16_t id, const std::string& payload)
{
    return {id, PacketWriter().raw(payload.data(), payload.size())};
}

class SelectClientTest : public testing::Test {
protected:
    void SetUp() override { client.SetConnectInfo("127.0.0.1", server.port, true, true); }

    void connect()
    {
        ASSERT_TRUE(client.TryConnect());
        ASSERT_TRUE(server.accept());
        ASSERT_TRUE(eventually([this] {
            client.Network_Update(0);
            return client.GetState() == SelectClient::State::Connected;
        }));
    }

    // The ids of the packets that arrive until there are as many as asked for.
    std::string arrivals(std::size_t count)
    {
        // One space ends each listed packet, so counting spaces counts packets as long as no
        // payload contains one. Text is cut at 99 characters.
        std::string list;
        ST_Packet next;
        eventually(
            [&] {
                client.Network_Update(0);
                while (client.NextPacket(next))
                    list += std::to_string(next.id) + ":" + next.payloadReader().text(0, 99) + " ";
                return static_cast<std::size_t>(std::count(list.begin(), list.end(), ' ')) >= count;
            },
            std::chrono::seconds(2));
        return list;
    }

    // The client points at the hub, so it is declared after it and destroyed first.
    LoopbackServer server;
    Hub hub;
    LSelectClient<Hub> client{&hub};
};

TEST_F(SelectClientTest, CutsTheStreamIntoPackets)
{
    connect();
    const std::string third = onWire(9, "later");
    // Three bytes are the length and half of the id, so even the header is incomplete. The
    // 16380-byte payload later makes a frame of 16384, the longest accepted.
    server.write(onWire(3, "one") + onWire(4, "") + third.substr(0, 3));
    EXPECT_EQ(arrivals(2), "3:one 4: ");
    server.write(third.substr(3) + onWire(5, std::string(16380, 'x')));
    EXPECT_EQ(arrivals(2), "9:later 5:" + std::string(99, 'x') + " ");
}

TEST_F(SelectClientTest, ALengthThatCannotBeCutEndsTheConnection)
{
    // 0 and 3 are shorter than the header, 16385 is one above the limit. The good packet ahead of
    // the bad length must still be delivered.
    for (const int length : {0, 3, 16385}) {
        SCOPED_TRACE(length);
        connect();
        server.write(onWire(3, "good") + std::string{static_cast<char>(length), static_cast<char>(length >> 8), 1, 1});
        EXPECT_EQ(arrivals(1), "3:good ");
        EXPECT_EQ(client.GetState(), SelectClient::State::Closed);
    }
}

TEST_F(SelectClientTest, AHalfPacketDoesNotSpoilTheNextConnection)
{
    connect();
    server.write(onWire(2, "whole") + onWire(3, "half").substr(0, 6));
    EXPECT_EQ(arrivals(1), "2:whole ");
    server.hangUp();
    ASSERT_TRUE(eventually([this] { return client.Network_Update(0), !client.HasSocket(); }));
    connect();
    server.write(onWire(7, "whole"));
    EXPECT_EQ(arrivals(1), "7:whole ");
}

TEST_F(SelectClientTest, QueuesWhileConnectingAndSendsInOrder)
{
    EXPECT_EQ(client.SendPacket(packet(1, "d")), 0u) << "sending starts the connection";
    client.SendPacket(packet(2, "second"));
    ASSERT_TRUE(server.accept());
    ASSERT_TRUE(eventually([this] { return client.Network_Update(0), client.PendingBytes() == 0; }));
    EXPECT_EQ(hub.completed, 1);
    // 5 bytes for "d" and 10 for "second", four of each being the header.
    EXPECT_EQ(server.read(15), onWire(1, "d") + onWire(2, "second"));
}

// More than the kernel takes at once: the frame goes on, and the packet that was cut off comes whole again.
TEST_F(SelectClientTest, AStalledPeerNeitherBlocksNorLosesPackets)
{
    connect();
    const ST_Packet big = packet(8, std::string(16380, 'b'));
    while (client.PendingBytes() + big.length <= SelectClient::kBufferSize)
        client.SendPacket(big);
    EXPECT_EQ(client.SendPacket(big), 0u) << "a full queue takes no more";
    // A packet the kernel took in part still counts with its full length, so the pending bytes
    // stay a multiple of 16384.
    EXPECT_EQ(client.PendingBytes() % big.length, 0u);
    const std::size_t left = client.PendingBytes();

    client.CloseConnection();
    connect();
    std::string again;
    eventually([&] {
        client.Network_Update(0);
        again += server.read(left - again.size(), 0);
        return again.size() == left;
    });
    EXPECT_TRUE(again.substr(0, big.length) == onWire(8, std::string(16380, 'b')));
    EXPECT_EQ(again.size(), left);
}

TEST_F(SelectClientTest, AnotherServerGetsNothingOfTheFirst)
{
    LoopbackServer other;
    server.stopListening();
    client.SendPacket(packet(2, "for the first"));
    // Closing alone keeps the queue, as the stalled peer's test needs; the new address is what
    // empties it.
    client.CloseConnection();
    client.SetConnectInfo("127.0.0.1", other.port, true, true);
    EXPECT_EQ(client.PendingBytes(), 0u);
}

// The name stands for two addresses on most machines, and the server listens on one.
TEST_F(SelectClientTest, EveryAddressOfANameIsTried)
{
    client.SetConnectInfo("localhost", server.port, true, true);
    connect();
    EXPECT_EQ(hub.failures, 0);
}

TEST_F(SelectClientTest, ARefusedPortIsReportedOnce)
{
    server.stopListening();
    const bool started = client.TryConnect();
    // When the refusal comes at once, TryConnect() returns false and the hub is not told, so
    // failures must still be 0; otherwise the failure has ten seconds to arrive.
    EXPECT_EQ(started,
        eventually(
            [this] { return client.Network_Update(0), hub.failures > 0; }, std::chrono::seconds(started ? 10 : 0)));
    EXPECT_EQ(hub.completed, 0);
    EXPECT_FALSE(client.HasSocket());
    for (int i = 0; i < 10; ++i)
        client.Network_Update(0.5f);
    EXPECT_LE(hub.failures, 1);
}

TEST(Packet, KeepsToItsBounds)
{
    ST_Packet record;
    record.Set(7, 3, "abc");
    // The three refused calls, with length 0, one byte above 16380 and no data, must leave packet
    // 7 as it was.
    record.Set(8, 0, "x");
    record.Set(8, 16381, std::string(16381, 'x').data());
    record.Set(8, 3, nullptr);
    EXPECT_EQ(record.id, 7);
    EXPECT_EQ(record.length, 7);
    EXPECT_EQ((ST_Packet{9, PacketWriter().zeros(16381)}.length), 0);
    record.assign("\5\0\1\0z", 5);
    EXPECT_EQ(record.payload[1], 0) << "nothing of the longer packet before it is left";
}

}
