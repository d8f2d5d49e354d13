// The families of coreReplies(), and what their handlers share.
#pragma once

#include "net/Dispatcher.h"
#include "player/Player.h"

std::span<const ReplyRow> signInReplies(); // RepliesCoreSignIn.cpp: sign-in, data load, notices of the game day
std::span<const ReplyRow> mapReplies(); // RepliesCoreMap.cpp
std::span<const ReplyRow> growthReplies(); // RepliesCoreGrowth.cpp: heroes and items
std::span<const ReplyRow> shopReplies(); // RepliesCoreShop.cpp: shops, charges, purchases, summons
std::span<const ReplyRow> accountReplies(); // RepliesCoreAccount.cpp: daily rewards, mail, profile

// A refused request changes nothing.
template <auto apply>
void whenAccepted(const Reply& reply, Player& player)
{
    if (reply.succeeded())
        apply(reply, player);
}

// The screens hear of it only once the player's rules have agreed as well.
template <bool (*apply)(const Reply& reply, Player& player)>
void showWhenApplied(const Reply& reply, Player& player)
{
    if (reply.succeeded() && apply(reply, player))
        reply.toScreens();
}
