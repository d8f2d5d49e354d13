#include "player/GameDay.h"

#include "lib/CLocalTimer.h"

bool GetTM(std::time_t time, std::tm& out)
{
    return localtime_r(&time, &out) != nullptr;
}

std::tm serverWallClock(std::time_t time)
{
    std::tm parts{};
    if (!GetTM(time - CLocalTimer::s_diffTimeZoneSrvVsLocal, parts))
        return {};
    return parts;
}

std::time_t fromServerWallClock(std::tm wallClock)
{
    wallClock.tm_isdst = -1;
    return std::mktime(&wallClock) + CLocalTimer::s_diffTimeZoneSrvVsLocal;
}

static std::time_t atGameDayHour(std::tm day)
{
    day.tm_hour = kGameDayHour;
    day.tm_min = day.tm_sec = 0;
    return fromServerWallClock(day);
}

std::time_t gameDayStart(std::time_t time)
{
    std::tm day = serverWallClock(time);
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
