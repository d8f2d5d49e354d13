/*
 * Expands printf-like formats whose text is data, without letting that text choose the type that
 * printf reads. formatArgs copies plain text, has Scanner parse what follows each '%', picks an
 * argument by position or by order and hands both to convert. Where convert returns nothing, the
 * specifier is printed as written. Numbers go through print, which builds a pattern of its own for
 * snprintf; strings and characters are padded here. Widths, precisions and the result are all
 * bounded.
 */
#include "lib/TextFormat.h"

#include <algorithm>
#include <cstdio>
#include <optional>

namespace text {
namespace {

constexpr std::size_t kMaxResult = 16 * 1024;
constexpr int kMaxWidth = 256;
constexpr int kMaxPrecision = 64;

struct Specifier {
    std::size_t length = 0; // characters it takes in the format
    std::size_t position = 0; // from 1 when it names its argument, else 0
    std::string flags;
    int width = 0;
    // -1 means that no precision was given; a bare point, as in "%.f", gives 0.
    int precision = -1;
    char conversion = 0;
};

class Scanner {
public:
    explicit Scanner(std::string_view source)
        : source_(source)
    {
    }

    std::optional<Specifier> read()
    {
        Specifier s;
        const std::size_t start = at_;
        // Leading digits may be a position or a width, and only the '$' tells. For "12d" or "08d"
        // the scan goes back to start, so that flags and width read them again.
        if (const int number = digits(); number > 0 && accept('$'))
            s.position = static_cast<std::size_t>(number);
        else
            at_ = start;
        // Each flag is kept once, so there are at most five and print's pattern has room for them.
        while (isOneOf("-+ #0"))
            if (s.flags.find(source_[at_++]) == std::string::npos)
                s.flags += source_[at_ - 1];
        s.width = std::min(digits(), kMaxWidth);
        if (accept('.'))
            s.precision = digits();
        while (isOneOf("hlLqjzt"))
            ++at_;
        // A '*' as width ends here too, since it is no conversion letter.
        if (!isOneOf("diuxXcsfFeEgG"))
            return std::nullopt;
        s.conversion = source_[at_++];
        s.length = at_;
        return s;
    }

private:
    bool isOneOf(std::string_view set) const
    {
        return at_ < source_.size() && set.find(source_[at_]) != std::string_view::npos;
    }
    bool accept(char c)
    {
        const bool found = at_ < source_.size() && source_[at_] == c;
        at_ += found;
        return found;
    }
    int digits()
    {
        int value = 0;
        // Held at a million after each digit, so that a long run of digits can't overflow the int.
        for (; isOneOf("0123456789"); ++at_)
            value = std::min(value * 10 + (source_[at_] - '0'), 1'000'000);
        return value;
    }

    std::string_view source_;
    std::size_t at_ = 0;
};

// The format handed on is built here from checked parts and always fits the value's type.
template <typename T>
std::string print(const Specifier& s, const char* type, T value)
{
    // The width travels as an argument and the precision inside the pattern: "%-8.3f" becomes
    // "%-*.3f".
    char pattern[32];
    if (s.precision >= 0)
        std::snprintf(
            pattern, sizeof pattern, "%%%s*.%d%s", s.flags.c_str(), std::min(s.precision, kMaxPrecision), type);
    else
        std::snprintf(pattern, sizeof pattern, "%%%s*%s", s.flags.c_str(), type);
    // The longest output is "%f" of about 1.8e308: a sign, 309 digits, a point and 64 decimals
    // make 375 characters.
    char out[640];
    const int length = std::snprintf(out, sizeof out, pattern, s.width, value);
    return {out, static_cast<std::size_t>(std::clamp(length, 0, static_cast<int>(sizeof out) - 1))};
}

std::string padded(const Specifier& s, std::string words)
{
    // The width counts bytes, not letters: three letters of two bytes each fill six.
    const std::size_t width = static_cast<std::size_t>(s.width);
    if (words.size() >= width)
        return words;
    const bool left = s.flags.find('-') != std::string::npos;
    words.insert(left ? words.size() : 0, width - words.size(), ' ');
    return words;
}

std::string character(std::uint32_t code)
{
    if (code == 0 || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000))
        return {};
    if (code < 0x80)
        return {static_cast<char>(code)};
    // Each turn moves six bits into the tail and halves the lead byte's room. For 0x20AC: tail AC,
    // rest 0x82, room 0x1F; then tail 82 AC, rest 2, room 0x0F. The lead is ~0x1F | 2 = E2.
    std::string tail;
    std::uint32_t leadRoom = 0x3F;
    do {
        tail.insert(tail.begin(), static_cast<char>(0x80 | (code & 0x3F)));
        code >>= 6;
        leadRoom >>= 1;
    } while (code > leadRoom);
    return static_cast<char>(~(leadRoom * 2 + 1) | code) + tail;
}

std::string hexadecimal(const Specifier& s, const Arg& arg)
{
    const std::uint64_t all = static_cast<std::uint64_t>(arg.integer);
    // A negative value was widened with its sign; the mask brings it back to its own size, so an
    // int8_t of -1 prints ff. Eight bytes skip the mask, as a shift by 64 is undefined.
    const std::uint64_t value = arg.bytes >= 8 ? all : all & ((std::uint64_t{1} << (arg.bytes * 8)) - 1);
    return print(s, s.conversion == 'x' ? "llx" : "llX", static_cast<unsigned long long>(value));
}

std::optional<std::string> convert(const Specifier& s, const Arg& arg)
{
    const bool integer = arg.kind == Arg::Kind::Signed || arg.kind == Arg::Kind::Unsigned;
    switch (s.conversion) {
    // The argument decides about the sign, not the letter: -1 prints as -1 even with %u.
    case 'd':
    case 'i':
    case 'u':
        if (arg.kind == Arg::Kind::Signed)
            return print(s, "lld", static_cast<long long>(arg.integer));
        if (arg.kind == Arg::Kind::Unsigned)
            return print(s, "llu", static_cast<unsigned long long>(arg.integer));
        return std::nullopt;
    case 'x':
    case 'X':
        return integer ? std::optional(hexadecimal(s, arg)) : std::nullopt;
    case 'c':
        return integer ? std::optional(padded(s, character(static_cast<std::uint32_t>(arg.integer)))) : std::nullopt;
    case 's':
        if (arg.kind != Arg::Kind::Text)
            return std::nullopt;
        return padded(s, cut(arg.words, s.precision < 0 ? kMaxResult : static_cast<std::size_t>(s.precision)));
    default:
        if (arg.kind != Arg::Kind::Real)
            return std::nullopt;
        const char type[] = {s.conversion, '\0'};
        return print(s, type, arg.real);
    }
}

}

std::string formatArgs(std::string_view format, std::initializer_list<Arg> args)
{
    std::string result;
    std::size_t next = 0;
    while (!format.empty() && result.size() <= kMaxResult) {
        const std::size_t plain = std::min(format.find('%'), format.size());
        result += format.substr(0, plain);
        format.remove_prefix(plain);
        if (format.empty())
            break;
        if (format.starts_with("%%")) {
            result += '%';
            format.remove_prefix(2);
            continue;
        }
        const std::optional<Specifier> s = Scanner(format.substr(1)).read();
        // Only the '%' is copied and the rest is scanned again as plain text, so "50% off" comes
        // out unchanged.
        if (!s) {
            result += '%';
            format.remove_prefix(1);
            continue;
        }
        // A named position leaves next alone: in "%2$s %s" the second specifier takes the first
        // argument.
        const std::size_t index = s->position > 0 ? s->position - 1 : next++;
        const std::optional<std::string> value = index < args.size() ? convert(*s, args.begin()[index]) : std::nullopt;
        result += value ? std::string_view(*value) : format.substr(0, s->length + 1);
        format.remove_prefix(s->length + 1);
    }
    return cut(result, kMaxResult);
}

std::string cut(std::string_view value, std::size_t maxBytes)
{
    if (value.size() <= maxBytes)
        return std::string(value);
    std::size_t end = maxBytes;
    // value[end] is the first byte left out; while it continues a character, the cut lies inside
    // one. "aé" (61 C3 A9) cut to 2 bytes goes back to 1 and leaves "a".
    while (end > 0 && (static_cast<unsigned char>(value[end]) & 0xC0) == 0x80)
        --end;
    return std::string(value.substr(0, end));
}

}
