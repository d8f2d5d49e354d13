// What this server itself writes to players, in the language that their client asks for.
#pragma once

#include "player/PlayerRecords.h"

#include <string_view>

namespace server {

constexpr std::uint8_t kKorean = 1; // languages are numbered in requests

// The text as it is when it isn't the server's own: players write what they like.
const char* inLanguage(std::uint8_t language, const char* english);

template <std::size_t N>
void translate(std::uint8_t language, char (&text)[N])
{
    copyText(text, inLanguage(language, text));
}

}
