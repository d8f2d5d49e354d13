#pragma once

#include "lib/CLocalTimer.h"

#include <ctime>

namespace table {

// A game time as the server's wall clock shows it, and back.
inline std::tm toWallClock(std::time_t time)
{
    const std::time_t shown = time - CLocalTimer::s_diffTimeZoneSrvVsLocal;
    std::tm parts{};
    localtime_r(&shown, &parts);
    return parts;
}
inline std::time_t fromWallClock(std::tm parts)
{
    parts.tm_isdst = -1;
    return std::mktime(&parts) + CLocalTimer::s_diffTimeZoneSrvVsLocal;
}

}
