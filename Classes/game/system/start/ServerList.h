// What the front server tells about the game servers, and about the account's characters there.
#pragma once

#include "lib/PacketReader.h"

#include <cstdint>

#pragma pack(push, 1)

// Mirrors the records byte for byte as they come in packets, hence the packing and the size checks
// below. The number in an unused field's name is its offset, so a field can't be moved or resized
// without shifting all after it. endTexts must run before the texts are read as C strings.
struct ST_ServerInfo {
    std::uint8_t unused0;
    std::uint16_t number;
    std::uint8_t unused3[3];
    std::uint16_t players;
    std::uint16_t capacity;
    std::uint8_t isOpen;
    std::uint8_t state; // other than 0: under maintenance
    std::uint8_t unused12;
    std::uint8_t isRecommended;
    char name[32];
    char address[65];
    std::uint16_t port;
    std::int32_t maintenanceStart;
    std::int32_t maintenanceEnd; // 0: not known
    std::uint8_t unused121;
    char unused122[25];

    bool hasRoom() const { return isOpen != 0 && players < capacity; }
    void endTexts()
    {
        terminate(name);
        terminate(address);
    }
};

struct ST_GamePlayerData {
    std::int16_t server;
    std::int64_t uniqueNumber;
    char nickName[32];
    std::int16_t level;
    char unused44[16];

    void endTexts() { terminate(nickName); }
};

#pragma pack(pop)

static_assert(sizeof(ST_ServerInfo) == 147);
static_assert(sizeof(ST_GamePlayerData) == 60);

struct ServerState {
    const char* picture; // base name in the list
    const char* text; // key, in the bar
};

// The first match wins, so a recommended server that is full shows as full. With a capacity of
// 1000, 900 players make it full (9000 <= 9000), 501 make it busy (1000 < 1002) and 500 leave it
// good.
constexpr ServerState serverState(const ST_ServerInfo& server)
{
    constexpr std::uint8_t maintenance = 1;
    if (server.isOpen == 0 || server.state == maintenance)
        return {"txt_serveroff", "ui.server.state.maintenance"};
    if (server.capacity * 9 <= server.players * 10)
        return {"txt_fullserver", "ui.server.state.full"};
    if (server.isRecommended)
        return {"txt_recommandedserver", "ui.server.state.recomman"};
    if (server.capacity < server.players * 2)
        return {"txt_busyserver", "ui.server.state.busy"};
    return {"txt_goodserver", "ui.server.state.good"};
}
