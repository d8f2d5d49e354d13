/*
 * Builds requests in a packet of fixed capacity and decides only in packet() what really goes out.
 * The identity is read when a Request is made, the sender then writes its fields, and the rule
 * keeps, completes or blanks a copy. One flag, shared by all senders, holds a batch open between
 * beginBatch and endBatch.
 */
#include "net/RequestBuilder.h"

#include "GameContext.h"
#include "engine/base/Log.h"
#include "net/LSecurity.h"
#include "player/Player.h"

using LQuindle::ST_Packet;

PlayerIdentity PlayerIdentity::current()
{
    const Player* player = GameContext::exists() ? GameContext::getCtx()->GetPlayer() : nullptr;
    return player ? PlayerIdentity{player->profile.uniqueNumber, player->profile.gameKey} : PlayerIdentity();
}

PlayerIdentity PlayerIdentity::obscured() const
{
    std::int64_t cipherKey = 0;
    std::memcpy(&cipherKey, LQuindle::LSecurity::key().data(), sizeof cipherKey);
    // The second number is hidden behind the first: unique 5 and cipher 3 give 6, then gameKey 9
    // gives 15. Back again, 6 ^ 3 is 5 and 15 ^ 6 is 9.
    const std::int64_t hidden = unique ^ cipherKey;
    return {hidden, gameKey ^ hidden};
}

Request::Request(std::uint16_t id, std::size_t length, Rule rule, bool argumentsHold)
    : rule_(rule)
    , argumentsHold_(argumentsHold)
{
    packet_.id = id;
    if (ENGINE_ASSERT(length >= ST_Packet::kHeaderSize && length <= ST_Packet::kMaxSize))
        packet_.length = static_cast<std::uint16_t>(length);
}

Request& Request::raw(std::size_t offset, const void* bytes, std::size_t count)
{
    if (bytes && count > 0 && ENGINE_ASSERT(packet_.payloadReader().holds(offset, count)))
        std::memcpy(packet_.payload + offset, bytes, count);
    return *this;
}

Request& Request::text(std::size_t offset, std::size_t width, const char* value)
{
    // One byte of the field is left for the end of the text, so 32 takes 31. The width is unsigned
    // and must be at least 1.
    const std::string kept = text::cut(value ? value : "", width - 1);
    return raw(offset, kept.data(), kept.size());
}

Request& Request::identityAt(std::size_t uniqueOffset, std::size_t keyOffset)
{
    uniqueOffset_ = uniqueOffset;
    keyOffset_ = keyOffset;
    return *this;
}

ST_Packet Request::packet() const
{
    const bool blank = (rule_ == Rule::Zeros && !isValid()) || (rule_ == Rule::IfArguments && !argumentsHold_);
    Request request = *this;
    if (blank)
        std::fill(std::begin(request.packet_.payload), std::end(request.packet_.payload), '\0');
    else if (rule_ != Rule::IfKnown || isValid())
        request.i64(uniqueOffset_, identity_.unique).i64(keyOffset_, identity_.gameKey);
    return request.packet_;
}

void Request::send() const
{
    if (GameContext::exists())
        GameContext::getCtx()->Network_SendPacket(packet());
}

void sendAbout(std::uint16_t id, std::int64_t number)
{
    Request(id, 28, Rule::Zeros, number > 0).i64(16, number).send();
}

namespace {

bool batchOpen = false;

}

void beginBatch(const Request& first, std::uint16_t lastId)
{
    const GameContext* hub = GameContext::getCtx();
    // Both ends are asked before anything is sent, so a batch that could begin but not end stays
    // here.
    batchOpen = hub->canSend(first.id()) && hub->canSend(lastId);
    if (batchOpen)
        first.send();
}

void endBatch(const Request& last)
{
    // The flag falls before sending, so a second call sends nothing.
    if (std::exchange(batchOpen, false))
        last.send();
}

bool isBatchOpen()
{
    return batchOpen;
}
