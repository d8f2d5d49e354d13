// The local server with plain clients of its packets. The server works while they wait.
#pragma once

#include "TemporaryFolder.h"
#include "data/InfoMgr.h"
#include "data/TableReader.h"
#include "lib/PacketWriter.h"
#include "net/AccountRecords.h"
#include "net/LSecurity.h"
#include "net/ST_Packet.h"
#include "sample/server/LocalServer.h"

#include <arpa/inet.h>
#include <chrono>
#include <gtest/gtest.h>
#include <sys/socket.h>

// The reader from in() is given the payload's own bytes, so the answer has to live as long as it
// is used. In ask(...).in().i32(0) the temporary lasts to the end of the full expression, which is
// enough.
struct Answer {
    std::uint16_t id = 0; // 0: the connection has ended, or nothing came
    std::string payload;

    PacketReader in() const { return {payload.data(), payload.size()}; }
};

// A connection that knows packets but nothing of the game. Since the server shares its thread,
// waiting means giving the server turns; sending alone doesn't make it work.
class PlainClient {
public:
    PlainClient(std::uint16_t port, server::LocalServer& local)
        : local_(local)
        , stream_(server::Socket(connectedTo(port)))
    {
    }

    // Sends bytes just as they are, without framing or cipher, so a test can also send what isn't
    // a packet.
    void sendBytes(const std::string& bytes)
    {
        stream_.out += bytes;
        stream_.flush();
    }
    void send(std::uint16_t id, const PacketWriter& payload = {})
    {
        const LQuindle::ST_Packet packet(id, payload);
        std::string bytes(reinterpret_cast<const char*>(&packet), packet.length);
        cipher(bytes);
        sendBytes(bytes);
    }

    // Returns the next whole packet, or one with id 0 when the connection has ended or five
    // seconds have passed. Bytes behind the packet stay in the stream for the next call.
    Answer next()
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        std::string& in = stream_.in;
        while (!hasPacket()) {
            if (!stream_.isOpen() || std::chrono::steady_clock::now() > end)
                return {};
            local_.step(1);
            stream_.receive();
        }
        // The length includes the four bytes of header: a packet without payload has length 4. It
        // is read before deciphering, as the first two bytes are plain; the id at byte 2 is not.
        const std::uint16_t length = PacketReader(in.data(), 2).u16(0);
        std::string packet = in.substr(0, length);
        in.erase(0, length);
        cipher(packet);
        return {PacketReader(packet.data() + 2, 2).u16(0), packet.substr(4)};
    }
    // Whatever comes first is skipped, but counted.
    Answer waitFor(std::uint16_t id)
    {
        for (Answer answer = next(); answer.id != 0; answer = next()) {
            ++received[answer.id];
            if (answer.id == id)
                return answer;
        }
        // Marks the test as failed but lets it go on with an empty answer, so callers that depend
        // on the payload need their own check.
        ADD_FAILURE() << "no packet " << id;
        return {};
    }
    Answer ask(std::uint16_t id, const PacketWriter& payload, std::uint16_t answer)
    {
        send(id, payload);
        return waitFor(answer);
    }
    // The end of a connection shows only when the stream is read, so the server gets up to 100
    // turns, with a read after each.
    bool isHungUp()
    {
        for (int i = 0; i < 100 && stream_.isOpen(); ++i) {
            local_.step(1);
            stream_.receive();
        }
        return !stream_.isOpen();
    }
    std::string rest() const { return stream_.in; }

    // Counted by waitFor(), the wanted packet included, over the life of the connection; packets
    // taken with next() directly are not in it.
    std::map<std::uint16_t, int> received;

private:
    static int connectedTo(std::uint16_t port)
    {
        // Non-blocking, because a read that waited would stop the thread in which the server has
        // to produce the answer.
        const int handle = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(port);
        connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address);
        return handle;
    }
    // Works in both directions. The length in the first two bytes is left out, as the receiver
    // needs it before it can decipher; the packet must therefore have at least two bytes.
    static void cipher(std::string& packet)
    {
        LQuindle::LSecurity::LSecuirty_EncryptDecrypt(
            reinterpret_cast<unsigned char*>(packet.data()) + 2, static_cast<unsigned>(packet.size()) - 2, nullptr, 0);
    }
    // The size is tested first, so that the length is read only once it has arrived. With 10 bytes
    // in and a stated length of 12 it is still false; a stated length below 4 never counts as a
    // packet.
    bool hasPacket() const
    {
        const PacketReader in(stream_.in.data(), stream_.in.size());
        return in.size() >= 4 && in.size() >= in.u16(0) && in.u16(0) >= 4;
    }

    // Not owned. After the fixture's start() this server is gone, and the client must not be used
    // any more.
    server::LocalServer& local_;
    server::Stream stream_;
};

class ServerTest : public testing::Test {
protected:
    ServerTest()
    {
        table::setArchivePath([] { return sampleFolder() + "/data.zip"; });
        // The tables belong to a single instance shared by the tests of one process, so they are
        // loaded only if no earlier test has done so.
        const bool isLoaded = CInfoMgr::GetInstance()->GetLastInfos() || CInfoMgr::GetInstance()->Req_Load(1);
        EXPECT_TRUE(isLoaded) << CInfoMgr::GetInstance()->failure();
        start();
    }

    // Again, as after a night: what isn't in the state file is gone.
    void start(server::Beginning beginning = server::Beginning::Newcomer)
    {
        // The old server has to be gone before the new one opens the same state file. The
        // assignment alone would build the new one first and destroy the old one after it.
        local.reset();
        local = std::make_unique<server::LocalServer>(server::Ports{}, downloadFolder(), beginning, folder / "state");
    }

    PlainClient frontClient() { return {local->front.port(), *local}; }
    PlainClient gameClient() { return {local->game.port(), *local}; }

    struct Identity {
        std::int64_t number = 0;
        std::int64_t key = 0;
    };

    // An empty id asks for a new guest account, any other signs in to an existing one.
    static Answer signIn(PlainClient& front, const std::string& id = {}, const std::string& password = {})
    {
        ST_LFrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN request{};
        request.signInKind = 1;
        const E_ACCOUNT_TYPE type = id.empty() ? ACCOUNT_NEW_GUEST : ACCOUNT_GUEST;
        request.account.guest.Set(type, id.c_str(), password.c_str());
        return front.ask(37, PacketWriter().put(request), 12);
    }
    // The connection to the front server closes on return; number and key are all that the game
    // server needs.
    Identity signIn()
    {
        PlainClient front = frontClient();
        const Answer answer = signIn(front);
        return {answer.in().i64(4), answer.in().i64(12)};
    }

    // Both values are obscured in place, in this order: the key is obscured with the number as it
    // stands after its own turn. who is a copy, so the caller's identity stays readable.
    static PacketWriter obscured(Identity who)
    {
        const auto number = reinterpret_cast<unsigned char*>(&who.number);
        const auto key = reinterpret_cast<unsigned char*>(&who.key);
        LQuindle::LSecurity::LSecuirty_EncryptDecrypt(number, 8, nullptr, 0);
        LQuindle::LSecurity::LSecuirty_EncryptDecrypt(key, 8, reinterpret_cast<char*>(number), 8);
        return PacketWriter().i64(who.number).i64(who.key);
    }
    // Signs in at the game server; a new account gets its player.
    static Identity login(PlainClient& game, Identity account)
    {
        const Answer answer = game.ask(2, obscured(account).i64(17090600), 3);
        // The reply holds a result at byte 0, the key at 1 to 8, a flag at 9 for an existing
        // player and his number from 10. If the login is accepted and the flag is 0, a player is
        // created and his number comes from that reply.
        Identity player{answer.in().i64(10), answer.in().i64(1)};
        if (answer.in().u8(0) == 1 && answer.in().u8(9) == 0)
            player.number = game.ask(4, PacketWriter().i64(player.key).text("Tester", 32), 5).in().i64(4);
        return player;
    }
    static Answer load(PlainClient& game, Identity player)
    {
        // Packet 9 comes first and is returned; 31 ends the load. What arrives in between is
        // skipped, but remains visible in received.
        const Answer basics = game.ask(8, obscured(player), 9);
        game.waitFor(31);
        return basics;
    }

    // A player at the game server, with his data loaded.
    Identity play(PlainClient& game)
    {
        const Identity player = login(game, signIn());
        load(game, player);
        return player;
    }
    // The start of a request within the game: number and key unobscured, unlike at login and load.
    static PacketWriter as(const Identity& player) { return PacketWriter().i64(player.number).i64(player.key); }
    // The server's own record, not a copy. The reference ends with the next start(), and the
    // player must exist.
    Player& owned(const Identity& player) { return local->world.find(player.number)->player; }

    // Declared before local and so destroyed after it: the folder with the state file is still
    // there when the server closes.
    TemporaryFolder folder;
    std::unique_ptr<server::LocalServer> local;
};
