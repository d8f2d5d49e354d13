#pragma once

#include "lib/PacketReader.h"

#pragma pack(push, 1)

// One chat message; what the body holds depends on its kind.
struct ST_ChatMsgData {
    std::uint8_t kind = 0;
    std::int32_t time = 0; // seconds since 1970
    char body[531] = {};

    // The bytes that the message takes up, with the terminator of the text that ends it. 0 for an unknown kind.
    std::uint16_t GetSize() const;
};

#pragma pack(pop)

static_assert(sizeof(ST_ChatMsgData) == 536);
