// A request of a signed-in player, and the tables that say who serves it.
#pragma once

#include "PacketServer.h"
#include "World.h"
#include "net/ReplyIds.h"
#include "net/RequestIds.h"

#include <span>

namespace server {

struct Request {
    World& world;
    Save& save;
    Player& player;
    Client& client;
    PacketReader in; // the whole payload, identity included
    std::uint16_t replyId;
    const std::string& downloads;

    void send(std::uint16_t id, const PacketWriter& payload = {}) const { client.send(id, payload); }
    void reply(const PacketWriter& payload) const { client.send(replyId, payload); }
    // The plain answer: a result code and, as most replies have it, what the request named.
    PacketWriter result(std::int32_t code) const { return PacketWriter().i32(code); }
    void refuse() const { reply(result(0)); }
    void replyIf(bool isDone) const { reply(result(isDone)); }
};

struct RequestRow {
    std::uint16_t request;
    std::uint16_t reply; // what a refused request is answered with; 0: nothing
    void (*serve)(const Request&);
    std::uint8_t playerAt = 0; // where the identity stands in the payload
    std::uint8_t keyAt = 8;
};

using RequestRows = std::span<const RequestRow>;

void sendPlayerData(const Request& request);

}
