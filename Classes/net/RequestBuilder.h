// How requests to the game server are written. A sender names its packet, fills in the fields where they lie and sends:
//
//     Request(81, 34, Rule::Zeros, hero > 0 && levels).i32(16, hero).raw(20, levels, 10).send();
//
// The player's identity is written by itself. A sender whose arguments make no request at all returns before that.
#pragma once

#include "data/Records.h"
#include "lib/TextFormat.h"
#include "net/RequestIds.h"
#include "net/ST_Packet.h"

#include <span>
#include <string_view>

inline bool hasText(const char* value)
{
    return value && *value;
}

struct PlayerIdentity {
    std::int64_t unique = 0;
    std::int64_t gameKey = 0;

    static PlayerIdentity current();
    bool isKnown() const { return unique > 0 && gameKey > 0; }

    // As sign-in and the data load send a pair of numbers.
    PlayerIdentity obscured() const;
};

// What is sent while the player is not signed in, or with arguments that make no sense.
enum class Rule {
    Zeros, // zeros only, when either is the case
    Plain, // everything as it is, even an identity of zeros
    IfKnown, // the fields as they are; the identity when neither is the case
    IfArguments, // zeros only with bad arguments, else everything as it is
};

class Request {
public:
    // The length counts the whole packet; a list's depends on its entries.
    Request(std::uint16_t id, std::size_t length, Rule rule, bool argumentsHold = true);

    // Offsets count from the start of the payload.
    Request& u8(std::size_t offset, std::uint8_t value) { return put(offset, value); }
    Request& i8(std::size_t offset, std::int8_t value) { return put(offset, value); }
    Request& u16(std::size_t offset, std::uint16_t value) { return put(offset, value); }
    Request& i16(std::size_t offset, std::int16_t value) { return put(offset, value); }
    Request& i32(std::size_t offset, std::int32_t value) { return put(offset, value); }
    Request& i64(std::size_t offset, std::int64_t value) { return put(offset, value); }
    Request& text(std::size_t offset, std::size_t width, const char* value); // null: empty
    Request& raw(std::size_t offset, const void* bytes, std::size_t count); // null: nothing

    // A number or a packed record.
    template <class T>
    Request& put(std::size_t offset, const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
        return raw(offset, &value, sizeof value);
    }

    // A few requests have other places for the identity than the first 16 bytes.
    Request& identityAt(std::size_t offset) { return identityAt(offset, offset + sizeof(std::int64_t)); }
    Request& identityAt(std::size_t uniqueOffset, std::size_t keyOffset);

    std::uint16_t id() const { return packet_.id; }
    bool isValid() const { return argumentsHold_ && identity_.isKnown(); }
    LQuindle::ST_Packet packet() const;
    void send() const;

private:
    LQuindle::ST_Packet packet_;
    PlayerIdentity identity_ = PlayerIdentity::current();
    Rule rule_;
    bool argumentsHold_;
    std::size_t uniqueOffset_ = 0;
    std::size_t keyOffset_ = sizeof(std::int64_t);
};

// The whole request is the number of one player, guild or war.
void sendAbout(std::uint16_t id, std::int64_t number);

// A list too long for one packet: a first packet, as many packets of entries as it takes, a last packet. The server
// never sees a part of it: when the first can't go out because another reply is awaited, the rest stays here too.
void beginBatch(const Request& first, std::uint16_t lastId);
void endBatch(const Request& last);
bool isBatchOpen();

template <class Entry>
void addToBatch(std::uint16_t id, std::size_t entriesInPacket, std::span<const Entry> entries)
{
    constexpr std::size_t countOffset = 16;
    while (isBatchOpen() && !entries.empty()) {
        const auto part = entries.first(std::min(entries.size(), entriesInPacket));
        entries = entries.subspan(part.size());
        const std::size_t length = LQuindle::ST_Packet::kHeaderSize + countOffset + 1 + entriesInPacket * sizeof(Entry);
        Request(id, length, Rule::IfKnown)
            .u8(countOffset, static_cast<std::uint8_t>(part.size()))
            .raw(countOffset + 1, part.data(), part.size_bytes())
            .send();
    }
}
