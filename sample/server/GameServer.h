// The server on which the game is played: signs players in, sends them what they own and serves their requests.
#pragma once

#include "Accounts.h"
#include "PacketServer.h"
#include "World.h"

#include <algorithm>

namespace server {

class GameServer : public PacketServer {
public:
    GameServer(std::uint16_t port, const Accounts& accounts, World& world, std::string downloads)
        : PacketServer(port)
        , accounts_(accounts)
        , world_(world)
        , downloads_(std::move(downloads))
    {
        world_.isHere = [this](std::int64_t player) {
            return std::ranges::any_of(clients(), [player](const Client& client) { return client.player == player; });
        };
    }

    void passTime(); // what happens in the world without a request
    void closeForMaintenance(std::time_t end); // tells everyone who plays

protected:
    void answer(Client& client, const LQuindle::ST_Packet& request) override;
    std::uint16_t replyTo(std::uint16_t request) const override;

private:
    void dispatch(Client& client, std::uint16_t id, const PacketReader& in);
    void login(Client& client, const PacketReader& in);
    void createPlayer(Client& client, const PacketReader& in);
    void loadData(Client& client, const PacketReader& in);
    void serveRequest(Client& client, std::uint16_t id, const PacketReader& in);
    void deliverPushes();

    const Accounts& accounts_;
    World& world_;
    std::string downloads_;
};

}
