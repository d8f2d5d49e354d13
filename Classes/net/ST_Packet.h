// One packet as it travels: total length, id, payload. Requests are built with a PacketWriter and replies are read
// through payloadReader().
#pragma once

#include "lib/PacketReader.h"
#include "lib/PacketWriter.h"

#include <cstdint>

namespace LQuindle {

#pragma pack(push, 1)
struct ST_Packet {
    static constexpr std::uint16_t kHeaderSize = 4;
    static constexpr std::uint16_t kMaxPayload = 16380;
    static constexpr std::uint16_t kMaxSize = kHeaderSize + kMaxPayload;

    std::uint16_t length = 0; // with the header; 0: nothing to send
    std::uint16_t id = 0;
    char payload[kMaxPayload] = {};

    ST_Packet() = default;

    // A payload that is too long leaves the packet empty.
    ST_Packet(std::uint16_t packetId, const PacketWriter& body);

    // Refuses an empty or too long payload and leaves the record as it was.
    void Set(std::uint16_t packetId, std::uint16_t size, const char* source);

    // Takes over the bytes of a whole packet. What lies behind them is zero.
    void assign(const char* bytes, std::uint16_t size);

    PacketReader payloadReader() const
    {
        return {payload, length > kHeaderSize ? std::min<std::size_t>(length, kMaxSize) - kHeaderSize : 0};
    }
};
#pragma pack(pop)

static_assert(sizeof(ST_Packet) == ST_Packet::kMaxSize);

}
