#include "net/HubFixture.h"
#include "player/CGuildMgr.h"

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
        if (bytes.size() >= 8 && random() % 2 == 0)
            bytes.replace(0, 8, std::string("\1\0\0\0\11\0\0\0", 8)); // a success, for the hero that is there
        return {id, PacketWriter().raw(bytes.data(), bytes.size())};
    }

    // An account that has something to lose, in the middle of everything.
    void live()
    {
        Player& player = *hub->GetPlayer();
        player.profile.uniqueNumber = 5;
        player.guild.uniqueNumber = 6;
        player.purse.level = 40;
        player.purse.gameMoney = 5000000;
        player.purse.crystals = 50000;
        player.purse.stamina.stored = 500;
        for (const int hero : {1, 2, 9})
            player.grant(POINT_HERO, 1, hero);
        for (int item = 1201; item < 1260; ++item)
            player.grant(POINT_ITEM, 50, item);
        ST_GuildData guild;
        guild.uniqueNumber = 6;
        guild.guildPoint = 100000;
        hub->GetGuildMgr()->Guild_Data_Register_OR_Update(6, guild);
        hub->GetGuildMgr()->Guild_UpdateStatus_Open(6, 1000, 1, 1);
        player.selections.reinforcementMaterials = {{1221, 9}, {1222, 9}};
        NS_GAME_CTX::vectItemsToSell = {{1251, 3}};
        NS_GAME_CTX::slTryingMapUnique = 1;
        NS_GAME_CTX::slCharIdList = {9, 1};
        NS_GAME_CTX::isWin = true;
    }

    std::mt19937 random{20180511};
};

TEST_F(Fuzz, RepliesOfBothServers)
{
    constexpr int rounds = 12;
    enterWorld();
    connectToGame(); // some replies are answered
    for (int round = 0; round < rounds; ++round) {
        live();
        for (const bool isFront : {true, false})
            for (std::uint16_t id = 0; id < 620; ++id) {
                session() = {true, isFront, "", 0};
                hub->Network_Process_Packet(randomPacket(id));
            }
        hub->init(); // what a round has left behind must not close the ways of the next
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
