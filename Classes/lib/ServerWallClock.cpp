#include "lib/ServerWallClock.h"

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
