#pragma once

#include <ctime>

// Breaks a time down as local time; true on success.
bool GetTM(std::time_t time, std::tm& out);

// The server's wall clock at that game time; all zero when the conversion fails.
std::tm serverWallClock(std::time_t time);

// The game time at which the server's wall clock shows these parts; they may lie outside their ranges.
std::time_t fromServerWallClock(std::tm wallClock);
