// Replies of the game server to a player of the sample world, without a server.
#pragma once

#include "net/HubFixture.h"
#include "net/ScreenServices.h"
#include "player/CGuildMgr.h"

class ReplyWorld : public HubTest {
protected:
    static constexpr std::int64_t kSelf = 5'000'000'001;
    static constexpr int kHero = 9;

    ReplyWorld()
    {
        enterWorld();
        session() = {true, false, "", 0};
        NS_GAME_CTX::sl64MercenaryPlayerUniqueNumber = 0;
        player().profile.uniqueNumber = kSelf;
        player().SetNickName("Mina");
        player().purse.level = 30;
        player().purse.exp = 0;
        player().purse.gameMoney = 1'000'000;
        player().purse.crystals = 1000;
        EXPECT_TRUE(player().grant(POINT_HERO, 1, kHero));
    }
    ~ReplyWorld() override
    {
        session() = {};
        screenServices() = {};
        NS_GAME_CTX::isPVPWin = false;
        NS_GAME_CTX::slCharIdList = {};
    }

    Player& player() { return *hub->GetPlayer(); }

    // What the screens are told of it.
    std::string arrives(std::uint16_t id, const PacketWriter& payload)
    {
        hub->Network_Process_Packet({id, payload});
        return screens.told();
    }
};

// A list as packets carry it: a count, then the records.
template <class Record>
PacketWriter listOf(const std::vector<Record>& records)
{
    PacketWriter out;
    out.u8(static_cast<std::uint8_t>(records.size()));
    for (const Record& record : records)
        out.put(record);
    return out;
}
