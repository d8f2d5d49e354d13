/*
 * Escapes the report one UTF-8 character at a time, so the size limit cuts neither a character nor
 * an escape in half.
 */
#include "net/ErrorLog.h"

#include "lib/TextFormat.h"
#include "net/LTAsyncHttpMgr.h"

namespace {

std::string escaped(std::string_view character)
{
    std::string result;
    for (const char c : character) {
        const auto byte = static_cast<unsigned char>(c);
        // Bytes above 0x7F pass unescaped; a space becomes %20, an ampersand %26.
        const bool plain = byte > 0x20 && byte != 0x7F && std::string_view("&%+=#").find(c) == std::string_view::npos;
        result += plain ? std::string(1, c) : text::format("%%%02X", byte);
    }
    return result;
}

std::string_view firstCharacter(std::string_view rest)
{
    std::size_t size = 1;
    // Takes up continuation bytes (10xxxxxx), to four bytes at most; starting at one keeps the
    // caller's loop moving even on malformed text.
    while (size < rest.size() && size < 4 && (static_cast<unsigned char>(rest[size]) & 0xC0) == 0x80)
        ++size;
    return rest.substr(0, size);
}

}

std::string errorLogBody(std::int64_t accountUnique, int gameServer, std::string_view report)
{
    constexpr int kGame = 1;
    std::string body = text::format("a=%lld&g=%d&s=%d&e=", accountUnique, kGame, gameServer);
    while (!report.empty()) {
        const std::string_view character = firstCharacter(report);
        report.remove_prefix(character.size());
        if (character == "\"" || character == "'")
            continue;
        const std::string next = escaped(character);
        // The size counted is the escaped one, so a space takes three.
        if (body.size() + next.size() > LQuindle::ST_AsyncHttpObj::kMaxText)
            break;
        body += next;
    }
    return body;
}
