/*
 * Reads the two clocks and converts calendar time in both directions.
 */
#include "engine/base/Clock.h"

#include <chrono>

namespace engine {

std::int64_t wallMicroseconds()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(now).count();
}

double steadySeconds()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::tm toLocalTime(std::time_t time)
{
    std::tm result = {};
    tzset(); // localtime_r alone keeps the zone that it saw first
    localtime_r(&time, &result);
    return result;
}

std::time_t fromLocalTime(std::tm local)
{
    // A negative flag makes mktime find out for itself whether summer time holds on that date; a
    // wrong 0 or 1 from the caller could shift the result by an hour.
    local.tm_isdst = -1;
    return std::mktime(&local);
}

} // namespace engine
