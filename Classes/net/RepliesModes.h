// The families of modeReplies().
#pragma once

#include "net/Dispatcher.h"

std::span<const ReplyRow> leagueReplies(); // RepliesModesLeague.cpp
std::span<const ReplyRow> towerReplies(); // RepliesModesTower.cpp
std::span<const ReplyRow> forestReplies(); // RepliesModesForest.cpp
std::span<const ReplyRow> eventReplies(); // RepliesModesEvent.cpp: timed events and the hero collection
std::span<const ReplyRow> restaurantReplies(); // RepliesModesRestaurant.cpp: the kitchen and its exchange
