#pragma once

#include "lib/TextFormat.h"

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>
#include <vector>

static_assert(std::endian::native == std::endian::little, "records are copied as they lie on the wire");

// Builds the payload of a request, field after field, little-endian and without gaps.
class PacketWriter {
public:
    PacketWriter& u8(std::uint8_t value) { return put(value); }
    PacketWriter& i8(std::int8_t value) { return put(value); }
    PacketWriter& u16(std::uint16_t value) { return put(value); }
    PacketWriter& i16(std::int16_t value) { return put(value); }
    PacketWriter& u32(std::uint32_t value) { return put(value); }
    PacketWriter& i32(std::int32_t value) { return put(value); }
    PacketWriter& i64(std::int64_t value) { return put(value); }
    PacketWriter& f32(float value) { return put(value); }

    // A fixed field: cut at a whole character so that a terminator fits, the rest of the field is zero.
    PacketWriter& text(std::string_view value, std::size_t width)
    {
        if (width == 0)
            return *this;
        const std::string kept = text::cut(value.substr(0, value.find('\0')), width - 1);
        return raw(kept.data(), kept.size()).zeros(width - kept.size());
    }

    // A number or a packed record.
    template <typename T>
    PacketWriter& put(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
        return raw(&value, sizeof(T));
    }

    PacketWriter& raw(const void* source, std::size_t count)
    {
        const std::size_t end = bytes_.size();
        bytes_.resize(end + count);
        if (count > 0)
            std::memcpy(bytes_.data() + end, source, count);
        return *this;
    }

    PacketWriter& zeros(std::size_t count)
    {
        bytes_.resize(bytes_.size() + count);
        return *this;
    }

    // Writes over a field that was reserved earlier, such as a count that is known only at the end.
    template <typename T>
    PacketWriter& set(std::size_t offset, const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
        if (offset <= bytes_.size() && sizeof(T) <= bytes_.size() - offset) {
            const char* first = reinterpret_cast<const char*>(&value);
            std::copy(first, first + sizeof(T), bytes_.begin() + static_cast<std::ptrdiff_t>(offset));
        }
        return *this;
    }

    std::size_t size() const { return bytes_.size(); }
    const char* data() const { return bytes_.data(); }

private:
    std::vector<char> bytes_;
};
