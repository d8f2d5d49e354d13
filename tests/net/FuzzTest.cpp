#include "net/HubFixture.h"

#include <random>

namespace {

// Whatever a server sends, nothing is read or written outside its packet. The sanitizers watch.
class Fuzz : public HubTest {
protected:
    std::string randomBytes(std::size_t size)
    {
        std::string bytes(size, '\0');
        for (char& byte : bytes)
            byte = static_cast<char>(random());
        return bytes;
    }
    // Short ones, long ones, and ones with the small numbers that counts and results have.
    LQuindle::ST_Packet randomPacket(std::uint16_t id)
    {
        constexpr std::size_t sizes[] = {0, 1, 4, 9, 40, 700, 16380};
        std::string bytes = randomBytes(sizes[random() % std::size(sizes)]);
        if (random() % 2 == 0)
            for (std::size_t i = 0; i < std::min<std::size_t>(bytes.size(), 64); ++i)
                bytes[i] = static_cast<char>(random() % 4 == 0);
        if (bytes.size() >= 4 && random() % 2 == 0)
            bytes.replace(0, 4, std::string("\1\0\0\0", 4));
        return {id, PacketWriter().raw(bytes.data(), bytes.size())};
    }

    std::mt19937 random{20180511};
};

TEST_F(Fuzz, RepliesOfBothServers)
{
    constexpr int rounds = 12;
    enterWorld();
    hub->GetPlayer()->profile.uniqueNumber = 5;
    for (const bool isFront : {true, false})
        for (int round = 0; round < rounds; ++round)
            for (std::uint16_t id = 0; id < 620; ++id) {
                session() = {!isFront, isFront, "", 0};
                hub->Network_Process_Packet(randomPacket(id));
            }
    session() = {};
    frame();
    EXPECT_NE(hub->GetPlayer(), nullptr);
}

TEST_F(Fuzz, StreamsThatNobodyCanCut)
{
    for (int round = 0; round < 60; ++round) {
        ASSERT_NO_FATAL_FAILURE(connectToFront()); // finds nothing of the connection before
        const std::string good = ciphered(std::string("\6\0\5\0ok", 6));
        std::string stream;
        for (int i = 0; i < 5; ++i)
            stream += random() % 3 == 0 ? randomBytes(random() % 300) : good;
        server.write(stream);
        for (int i = 0; i < 5; ++i)
            frame();
    }
}

}
