/*
 * Finds the bounds of game days and months by editing the fields of a server wall clock date and
 * converting it back.
 */
#include "player/GameDay.h"

static std::time_t atGameDayHour(std::tm day)
{
    day.tm_hour = kGameDayHour;
    day.tm_min = day.tm_sec = 0;
    return fromServerWallClock(day);
}

std::time_t gameDayStart(std::time_t time)
{
    std::tm day = serverWallClock(time);
    // Before 05:00 the game day began yesterday: 03:00 on the 10th gives 05:00 on the 9th.
    if (day.tm_hour < kGameDayHour)
        --day.tm_mday;
    return atGameDayHour(day);
}

std::time_t nextGameDayStart(std::time_t time)
{
    std::tm day = serverWallClock(time);
    if (day.tm_hour >= kGameDayHour)
        ++day.tm_mday;
    return atGameDayHour(day);
}

std::time_t gameMonthStart(std::time_t time)
{
    std::tm day = serverWallClock(time);
    day.tm_mday = 1;
    return atGameDayHour(day);
}

std::tm gameDate(std::time_t time)
{
    return serverWallClock(time - kGameDayHour * 3600);
}
