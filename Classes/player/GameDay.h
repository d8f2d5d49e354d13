#pragma once

#include "lib/ServerWallClock.h"

#include <ctime>

// The game's calendar: a game day begins at 05:00 on the server's wall clock. Every time here is a game time
// (Player::getCurrentTimeT), whatever zone the phone is in.

constexpr int kDaySeconds = 86400;
constexpr int kGameDayHour = 5;

// The last 05:00 at or before the time.
std::time_t gameDayStart(std::time_t time);

// The first 05:00 after the time.
std::time_t nextGameDayStart(std::time_t time);

// The date that the time's game day bears.
std::tm gameDate(std::time_t time);

// 05:00 of day 1 of the time's calendar month.
std::time_t gameMonthStart(std::time_t time);
