#pragma once

#include "lib/PacketReader.h"

// Kinds of messages that screens treat apart; all others are news of the game.
enum ChatKind : std::uint8_t {
    CHAT_TO_ALL = 1,
    CHAT_WHISPER = 2,
    CHAT_TO_GUILD = 3,
    CHAT_EXPULSION_NOTICE = 5, // shown by its time only
    CHAT_WAR_DECLARED = 27,
    CHAT_WAR_BEGUN = 28,
    CHAT_WAR_ENDED = 30,
    CHAT_MERCENARY_HIRED = 32,
};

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
