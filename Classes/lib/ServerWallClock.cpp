/*
 * Converts between game time and the server's wall clock by adding the device's UTC offset, taking
 * off CLocalTimer's zone difference, and leaving the calendar to the UTC functions.
 */
#include "lib/ServerWallClock.h"

#include "lib/CLocalTimer.h"

bool GetTM(std::time_t time, std::tm& out)
{
    return localtime_r(&time, &out) != nullptr;
}

std::tm serverWallClock(std::time_t time)
{
    std::tm parts{};
    std::tm device{};
    if (!GetTM(time, device))
        return {};
    // The server knows no summer time, so neither may the breaking down.
    const std::time_t shown = time + device.tm_gmtoff - CLocalTimer::zoneDifferenceAt(time);
    return gmtime_r(&shown, &parts) ? parts : std::tm{};
}

std::time_t fromServerWallClock(std::tm wallClock)
{
    // timegm carries parts that exceed their ranges: 32 January becomes 1 February.
    const std::time_t asUtc = timegm(&wallClock);
    std::tm device{};
    GetTM(asUtc, device);
    return asUtc - device.tm_gmtoff + CLocalTimer::zoneDifferenceAt(asUtc);
}
