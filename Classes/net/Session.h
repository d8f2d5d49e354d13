// Which server the client talks to. The hub's part of the session: connecting, sending, and waiting for replies.
#pragma once

#include <cstdint>
#include <string>

struct Session {
    bool isConnected = false;
    bool isFront = false; // the connected or connecting peer is the front server
    std::string host;
    std::uint16_t port = 0;
};

Session& session();
