/*
 * Decodes, counts, cuts and converts UTF-8. Everything that reads UTF-8 goes through first(),
 * which returns one code and the bytes it took, so counting, cutting and decoding agree on where
 * characters begin. Bad input becomes U+FFFD instead of an error, in both directions.
 */
#include "engine/base/Utf8.h"

namespace engine::utf8 {

namespace {

constexpr char32_t kReplacement = 0xFFFD;

struct Character {
    char32_t code;
    std::size_t bytes;
};

bool isSurrogate(char32_t c)
{
    return c >= 0xD800 && c <= 0xDFFF;
}

// Overlong forms, surrogates and cut sequences count as malformed.
Character first(std::string_view text)
{
    // The only case that takes no bytes, so loops must test for the end themselves.
    if (text.empty())
        return {0, 0};
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned lead = byte(0);
    if (lead < 0x80)
        return {lead, 1};
    // A stray continuation byte, 0x80 to 0xBF, gets 0. Leads from 0xF8 up come out as 3 here and
    // are turned away by the next test.
    const std::size_t size = lead >= 0xF0 && lead < 0xF8 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 0;
    if (size == 0 || lead >= 0xF8 || text.size() < size)
        return {kReplacement, 1};
    // The shift leaves the payload bits of the lead: 0x1F, 0x0F or 0x07 for 2, 3 or 4 bytes. E2 82
    // AC gives 2, then 0x82, then 0x20AC.
    char32_t code = lead & (0x7F >> size);
    for (std::size_t i = 1; i < size; ++i) {
        // Takes only the lead, so the byte that broke the sequence is read afresh as a possible
        // start.
        if ((byte(i) & 0xC0) != 0x80)
            return {kReplacement, 1};
        code = code << 6 | (byte(i) & 0x3F);
    }
    // Indexed by size. C0 80 would give 0, below 0x80, and is therefore overlong.
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (code < kSmallest[size] || code > 0x10FFFF || isSurrogate(code))
        return {kReplacement, 1};
    return {code, size};
}

} // namespace

std::size_t nextSize(std::string_view text)
{
    return first(text).bytes;
}

char32_t decode(std::string_view& text)
{
    const Character c = first(text);
    text.remove_prefix(c.bytes);
    return c.code;
}

std::size_t length(std::string_view text)
{
    std::size_t count = 0;
    for (; !text.empty(); text.remove_prefix(nextSize(text)))
        ++count;
    return count;
}

std::string substring(std::string_view text, std::size_t start, std::size_t count)
{
    // A start beyond the end leaves an empty text and so an empty result.
    for (; start > 0 && !text.empty(); --start)
        text.remove_prefix(nextSize(text));
    std::size_t bytes = 0;
    for (; count > 0 && bytes < text.size(); --count)
        bytes += nextSize(text.substr(bytes));
    return std::string(text.substr(0, bytes));
}

std::string encode(char32_t c)
{
    if (c > 0x10FFFF || isSurrogate(c))
        c = kReplacement;
    const auto tail = [&](int shift) { return static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80)
        return {static_cast<char>(c)};
    if (c < 0x800)
        return {static_cast<char>(0xC0 | c >> 6), tail(0)};
    if (c < 0x10000)
        return {static_cast<char>(0xE0 | c >> 12), tail(6), tail(0)};
    return {static_cast<char>(0xF0 | c >> 18), tail(12), tail(6), tail(0)};
}

std::u16string toUtf16(std::string_view text)
{
    std::u16string result;
    while (!text.empty()) {
        const char32_t c = decode(text);
        if (c < 0x10000) {
            result += static_cast<char16_t>(c);
        } else {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction. U+1F600 gives 0xD7C0
            // + 0x7D = 0xD83D, then 0xDE00.
            result += static_cast<char16_t>(0xD7C0 + (c >> 10));
            result += static_cast<char16_t>(0xDC00 | (c & 0x3FF));
        }
    }
    return result;
}

std::string fromUtf16(std::u16string_view text)
{
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t c = text[i];
        // Half a pair is not joined; encode() then turns it into U+FFFD.
        const bool isPair = (c & 0xFC00) == 0xD800 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
        if (isPair)
            c = ((c - 0xD7C0) << 10) + (text[++i] & 0x3FF);
        result += encode(c);
    }
    return result;
}

} // namespace engine::utf8
