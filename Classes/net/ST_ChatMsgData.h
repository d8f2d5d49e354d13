#pragma once

#include "lib/PacketReader.h"

#pragma pack(push, 1)

// One chat message; what the body holds depends on its kind.
struct ST_ChatMsgData {
    std::uint8_t kind = 0;
    char unused[4] = {};
    char body[531] = {};

    // The bytes that the message takes up, with the terminator of the text that ends it. 0 for an unknown kind.
    std::uint16_t GetSize() const;
};

#pragma pack(pop)

static_assert(sizeof(ST_ChatMsgData) == 536);
