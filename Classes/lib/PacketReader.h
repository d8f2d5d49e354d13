#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <type_traits>
#include <vector>

static_assert(std::endian::native == std::endian::little, "records are copied as they lie on the wire");

// For a text that may fill its field to the last byte.
template <std::size_t N>
void terminate(char (&text)[N])
{
    text[N - 1] = '\0';
}

// Reads little-endian values and packed records out of bytes that came from outside. Nothing is read past the
// end: there numbers are 0, texts are empty and lists are short. It does not own the bytes.
// A record with texts has an operation `endTexts` that terminates them; the reader calls it.
class PacketReader {
public:
    PacketReader() = default;
    PacketReader(const void* data, std::size_t size)
        : data_(static_cast<const char*>(data))
        , size_(data ? size : 0)
    {
    }

    std::size_t size() const { return size_; }
    const char* data() const { return data_; }

    bool holds(std::size_t offset, std::size_t bytes) const { return offset <= size_ && bytes <= size_ - offset; }

    // A number or a packed record; all zero when it does not lie wholly inside.
    template <typename T>
    T at(std::size_t offset) const
    {
        static_assert(std::is_trivially_copyable_v<T>);
        T value{};
        if (holds(offset, sizeof(T)))
            std::memcpy(static_cast<void*>(&value), data_ + offset, sizeof(T));
        endTexts(value);
        return value;
    }

    std::uint8_t u8(std::size_t offset) const { return at<std::uint8_t>(offset); }
    std::int8_t i8(std::size_t offset) const { return at<std::int8_t>(offset); }
    std::uint16_t u16(std::size_t offset) const { return at<std::uint16_t>(offset); }
    std::int16_t i16(std::size_t offset) const { return at<std::int16_t>(offset); }
    std::uint32_t u32(std::size_t offset) const { return at<std::uint32_t>(offset); }
    std::int32_t i32(std::size_t offset) const { return at<std::int32_t>(offset); }
    std::int64_t i64(std::size_t offset) const { return at<std::int64_t>(offset); }
    float f32(std::size_t offset) const { return at<float>(offset); }

    // The text of a fixed field: up to its terminator, the end of the field or the end of the bytes.
    std::string text(std::size_t offset, std::size_t width) const
    {
        if (offset >= size_)
            return {};
        const char* first = data_ + offset;
        return {first, std::find(first, first + std::min(width, size_ - offset), '\0')};
    }

    // The packed records behind a count field: at most max, and only those that lie wholly inside.
    template <typename T, typename Count = std::uint8_t>
    std::vector<T> records(std::size_t countOffset, std::size_t firstOffset, std::size_t max) const
    {
        static_assert(std::is_trivially_copyable_v<T>);
        const std::int64_t stated = std::max<std::int64_t>(at<Count>(countOffset), 0);
        const std::size_t room = firstOffset < size_ ? (size_ - firstOffset) / sizeof(T) : 0;
        const std::size_t count = std::min({static_cast<std::size_t>(stated), max, room});
        std::vector<T> list(count);
        if (count > 0)
            std::memcpy(static_cast<void*>(list.data()), data_ + firstOffset, count * sizeof(T));
        for (T& record : list)
            endTexts(record);
        return list;
    }

    // The bytes from an offset on, for records that hold lists of their own.
    PacketReader from(std::size_t offset) const
    {
        return offset < size_ ? PacketReader(data_ + offset, size_ - offset) : PacketReader();
    }

private:
    template <typename T>
    static void endTexts(T& record)
    {
        if constexpr (requires { record.endTexts(); })
            record.endTexts();
    }

    const char* data_ = nullptr;
    std::size_t size_ = 0;
};
