// What the server remembers is described once, field by field, by functions that take either of these two.
#pragma once

#include "lib/PacketReader.h"
#include "lib/PacketWriter.h"

#include <map>
#include <string>
#include <vector>

namespace server {

class StateWriter {
public:
    static constexpr bool kReads = false;

    static constexpr bool has(int) { return true; }

    template <class T>
    void value(const T& field)
    {
        out_.put(field);
    }
    void text(const std::string& field)
    {
        out_.u32(static_cast<std::uint32_t>(field.size())).raw(field.data(), field.size());
    }
    template <class T>
    void list(const std::vector<T>& records)
    {
        out_.u32(static_cast<std::uint32_t>(records.size())).raw(records.data(), records.size() * sizeof(T));
    }
    // Describes each entry with the function.
    template <class Key, class Value, class Describe>
    void entries(std::map<Key, Value>& entries, Describe describe)
    {
        out_.u32(static_cast<std::uint32_t>(entries.size()));
        for (auto& [key, entry] : entries) {
            out_.put(key);
            describe(*this, entry);
        }
    }

    std::string bytes() const { return {out_.data(), out_.size()}; }

private:
    PacketWriter out_;
};

// Past the end of a file that was cut short everything is empty, and isWhole turns false.
class StateReader {
public:
    static constexpr bool kReads = true;

    explicit StateReader(const std::string& bytes)
        : in_(bytes.data(), bytes.size())
    {
    }

    template <class T>
    void value(T& field)
    {
        field = in_.at<T>(take(sizeof(T)));
    }
    void text(std::string& field)
    {
        const std::size_t size = count(1);
        const std::size_t at = take(size);
        field.assign(in_.from(at).data() ? in_.data() + at : "", size);
    }
    template <class T>
    void list(std::vector<T>& records)
    {
        records.resize(count(sizeof(T)));
        for (T& record : records)
            value(record);
    }
    template <class Key, class Value, class Describe>
    void entries(std::map<Key, Value>& entries, Describe describe)
    {
        entries.clear();
        for (std::size_t left = count(sizeof(Key)); left > 0; --left) {
            Key key{};
            value(key);
            describe(*this, entries[key]);
        }
    }

    // What came with a later version is missing in an older file.
    bool has(int version) const { return version <= version_; }
    void setVersion(int version) { version_ = version; }

    bool isWhole() const { return isWhole_ && at_ == in_.size(); }

private:
    std::size_t take(std::size_t bytes)
    {
        isWhole_ = isWhole_ && in_.holds(at_, bytes);
        return std::exchange(at_, at_ + bytes);
    }
    // No list is longer than the rest of the file.
    std::size_t count(std::size_t recordSize)
    {
        std::uint32_t stated = 0;
        value(stated);
        const std::size_t room = in_.size() > at_ ? (in_.size() - at_) / recordSize : 0;
        isWhole_ = isWhole_ && stated <= room;
        return isWhole_ ? stated : 0;
    }

    PacketReader in_;
    std::size_t at_ = 0;
    int version_ = 0;
    bool isWhole_ = true;
};

}
