#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

// Fills formats that come from data (string tables, server texts). They look like those of printf, but the
// arguments are typed: a specifier without an argument that fits it is printed as it stands.
namespace text {

class Arg {
public:
    template <typename T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) Arg(T value)
        : kind(std::is_signed_v<T> || std::is_enum_v<T> ? Kind::Signed : Kind::Unsigned)
        , integer(static_cast<std::int64_t>(value))
        , bytes(sizeof(T))
    {
    }
    Arg(double value)
        : kind(Kind::Real)
        , real(value)
    {
    }
    Arg(const char* value)
        : kind(Kind::Text)
        , words(value ? value : "")
    {
    }
    Arg(std::string_view value)
        : kind(Kind::Text)
        , words(value)
    {
    }
    Arg(const std::string& value)
        : Arg(std::string_view(value))
    {
    }

    enum class Kind { Signed, Unsigned, Real, Text };
    Kind kind;
    std::int64_t integer = 0;
    std::size_t bytes = 0;
    double real = 0;
    std::string_view words;
};

std::string formatArgs(std::string_view format, std::initializer_list<Arg> args);

// %d %i %u %x %X %c %s %f %e %g with flags, width, precision and any length letters, %% and %1$s. The result is
// at most 16 KiB.
// Values are copied, since they may come straight from packed records.
template <typename... Args>
std::string format(std::string_view pattern, Args... args)
{
    return formatArgs(pattern, {Arg(args)...});
}

// The longest beginning of a UTF-8 text that fits the bytes and does not end inside a character.
std::string cut(std::string_view value, std::size_t maxBytes);

}
