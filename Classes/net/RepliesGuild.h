// What the handlers of the guild, its raids and its wars share.
#pragma once

#include "net/Dispatcher.h"
#include "player/CGuildMgr.h"

// A refusal is shown, and so is a success that the player's rules agree with.
template <bool (*apply)(const Reply& reply, Player& player)>
void showUnlessImpossible(const Reply& reply, Player& player)
{
    if (!reply.succeeded() || apply(reply, player))
        reply.toScreens();
}
