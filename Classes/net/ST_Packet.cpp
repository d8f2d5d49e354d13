/*
 * Fills a packet from a written body, from loose bytes or from a whole packet. Input of a wrong
 * size is refused without an error, so the caller has to look at the length.
 */
#include "net/ST_Packet.h"

#include <algorithm>
#include <cstring>

namespace LQuindle {

ST_Packet::ST_Packet(std::uint16_t packetId, const PacketWriter& body)
    : id(packetId)
{
    if (body.size() > kMaxPayload)
        return;
    length = static_cast<std::uint16_t>(body.size() + kHeaderSize);
    std::copy_n(body.data(), body.size(), payload);
}

void ST_Packet::Set(std::uint16_t packetId, std::uint16_t size, const char* source)
{
    if (size == 0 || size > kMaxPayload || !source)
        return;
    id = packetId;
    length = static_cast<std::uint16_t>(size + kHeaderSize);
    std::copy_n(source, size, payload);
    std::fill(payload + size, payload + kMaxPayload, '\0');
}

void ST_Packet::assign(const char* bytes, std::uint16_t size)
{
    if (size < kHeaderSize || size > kMaxSize)
        return;
    // Read before the copy overwrites it, and limited because it may itself have come from copied
    // bytes.
    const std::uint16_t before = std::min(length, kMaxSize);
    std::memcpy(static_cast<void*>(this), bytes, size);
    if (before > size)
        std::memset(reinterpret_cast<char*>(this) + size, 0, before - size);
}

}
