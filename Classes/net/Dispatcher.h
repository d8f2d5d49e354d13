// What is done with each packet that a server sends: tables of rows, one row a packet id. A row without a handler only
// passes its packet on to the screens.
#pragma once

#include "net/ST_Packet.h"

#include <initializer_list>
#include <span>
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

// The tables of several families, and a row for each id that only the screens care about.
std::vector<ReplyRow> joinReplies(
    std::initializer_list<std::span<const ReplyRow>> families, std::span<const std::uint16_t> forScreens);

std::span<const FrontReplyRow> frontReplies(); // FrontReplies.cpp
std::span<const ReplyRow> coreReplies(); // RepliesCore.cpp: sign-in, data, heroes, items, shops, maps, quests, mail
std::span<const ReplyRow> modeReplies(); // RepliesModes.cpp: leagues, tower, forest, events, restaurant, store, friends
std::span<const ReplyRow> guildReplies(); // RepliesGuild.cpp: guild, raid, war, chat
