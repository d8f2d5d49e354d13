// Records of the game server that the screen framework keeps.
#pragma once

#include "lib/PacketReader.h"

#include <cstdint>

#pragma pack(push, 1)

struct ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE {
    std::uint8_t languageType = 0;
    std::uint8_t repeatCount = 0;
    std::uint8_t isUrgent = 0;
    char text[256] = {};

    void endTexts() { terminate(text); }
};

// A main-menu feature has, or no longer has, unseen changes.
struct ST_LZYRPlayer_PACKET_RES_MAINSTATUS_CHANGE_CHECK {
    std::uint8_t kind = 0; // E_MAINSTATUS_CHANGE_CHECK_TYPE
    std::int32_t value = 0;
};

// One question to the support, and its answer.
struct ST_LZYRPlayer_PACKET_RES_QA_LIST_ADD {
    std::int64_t number = 0;
    std::int32_t askedAt = 0;
    std::int32_t isAnswered = 0;
    char question[500] = {};
    char answer[500] = {};

    void endTexts()
    {
        terminate(question);
        terminate(answer);
    }
};

#pragma pack(pop)

static_assert(sizeof(ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE) == 259);
static_assert(sizeof(ST_LZYRPlayer_PACKET_RES_MAINSTATUS_CHANGE_CHECK) == 5);
static_assert(sizeof(ST_LZYRPlayer_PACKET_RES_QA_LIST_ADD) == 1016);
