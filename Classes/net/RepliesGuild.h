// The families of guildReplies(), and what their handlers share.
#pragma once

#include "net/RepliesCore.h"
#include "player/CGuildMgr.h"

std::span<const ReplyRow> guildRaidReplies(); // RepliesGuildRaid.cpp
std::span<const ReplyRow> guildWarReplies(); // RepliesGuildWar.cpp

// A refusal is shown, and so is a success that the player's rules agree with.
template <bool (*apply)(const Reply& reply, Player& player)>
void showUnlessImpossible(const Reply& reply, Player& player)
{
    if (!reply.succeeded() || apply(reply, player))
        reply.toScreens();
}
