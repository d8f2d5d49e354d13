// What is done with each packet that a server sends: tables of rows, one row a packet id. A row without a handler only
// passes its packet on to the screens. A new reply is a row in its family's table, with a name in net/ReplyIds.h.
#pragma once

#include "net/ST_Packet.h"

#include <span>
#include <type_traits>
#include <vector>

class GameContext;
class Player;

// The payload, with the result that most replies begin with and the way to the screens.
class Reply : public PacketReader {
public:
    Reply(GameContext& receiver, const LQuindle::ST_Packet& received)
        : PacketReader(received.payloadReader())
        , hub(receiver)
        , packet(received)
    {
    }

    bool succeeded() const { return i32(0) == 1; }
    void toScreens() const;

    // What most lists are: a count, and the records behind it.
    template <class Record>
    std::vector<Record> list(std::size_t most = 255) const
    {
        return records<Record>(0, 1, most);
    }

    GameContext& hub;
    const LQuindle::ST_Packet& packet;
    mutable bool wasShown = false;
    mutable bool isDisputed = false; // accepted by the server, refused by the player's own rules
};

// When the screens get the packet. Where it isn't ByHandler they get it after the handler has changed the state.
enum class Forward {
    Never,
    Always,
    OnSuccess, // the reply's result is 1
    ByHandler, // the handler calls toScreens() itself
};

template <class Handler>
struct DispatchRow {
    std::uint16_t id;
    Handler apply; // null: only the screens care
    Forward forward;
};

using ReplyRow = DispatchRow<void (*)(const Reply& reply, Player& player)>; // of the game server
using FrontReplyRow = DispatchRow<void (*)(const Reply& reply)>; // of the front server

// A refused request changes nothing. A handler may answer whether the player's own rules agree; where they don't, the
// server is right, and the player's data is loaded anew.
template <auto apply>
bool isApplied(const Reply& reply, Player& player)
{
    if constexpr (std::is_void_v<decltype(apply(reply, player))>)
        apply(reply, player);
    else if (!apply(reply, player))
        return !(reply.isDisputed = true);
    return true;
}

template <auto apply>
void whenAccepted(const Reply& reply, Player& player)
{
    if (reply.succeeded())
        isApplied<apply>(reply, player);
}

// The screens hear of it only once the player's rules have agreed as well.
template <bool (*apply)(const Reply& reply, Player& player)>
void showWhenApplied(const Reply& reply, Player& player)
{
    if (reply.succeeded() && isApplied<apply>(reply, player))
        reply.toScreens();
}

// The families, one file each: signInReplies() stands in RepliesSignIn.cpp.
std::span<const FrontReplyRow> frontReplies(); // FrontReplies.cpp
std::span<const ReplyRow> signInReplies(); // sign-in, data load, notices of the game day
std::span<const ReplyRow> mapReplies();
std::span<const ReplyRow> growthReplies(); // heroes and items
std::span<const ReplyRow> shopReplies(); // shops, charges, purchases, summons
std::span<const ReplyRow> accountReplies(); // daily rewards, mail, profile
std::span<const ReplyRow> leagueReplies();
std::span<const ReplyRow> towerReplies();
std::span<const ReplyRow> forestReplies();
std::span<const ReplyRow> eventReplies(); // timed events and the hero collection
std::span<const ReplyRow> restaurantReplies(); // the kitchen and its exchange
std::span<const ReplyRow> guildReplies(); // and the chat
std::span<const ReplyRow> guildRaidReplies();
std::span<const ReplyRow> guildWarReplies();
std::span<const ReplyRow> commonReplies(); // banners, friends, rankings, support, the developers' tool
std::vector<std::span<const ReplyRow>> gameReplies(); // all of them
