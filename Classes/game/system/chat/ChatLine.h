// What a chat message says, in the pieces that a line shows it in. Drawing a line and measuring it both read these.
#pragma once

#include "engine/base/Geometry.h"
#include "net/ST_ChatMsgData.h"

#include <string>
#include <vector>

struct ChatPart {
    std::string text;
    engine::Color3 color;
    float fontSize;
};

struct ChatLine {
    std::vector<ChatPart> parts; // empty: there is nothing to tell
    engine::Color3 color; // of its kind, and of its time
    bool hasTime = true;

    std::string plainText() const;
};

namespace chat {

constexpr engine::Color3 kWhite{255, 255, 255};
constexpr engine::Color3 kGuild{0, 255, 0};
constexpr engine::Color3 kWhisper{255, 0, 255};

ChatLine lineOf(const ST_ChatMsgData& message);
std::string timeOf(const ST_ChatMsgData& message); // "AM 09:05", on the clock of the device

struct Talk { // a message that a player has written
    std::int64_t sender = 0;
    std::string senderName;
    std::int64_t addressee = 0; // of a whisper; 0: it did not arrive
    std::string addresseeName;
    std::string text;
};
Talk talkOf(const ST_ChatMsgData& message);

}
