#pragma once

#include <ctime>

// A time of one Monday on the device's clock, which is the server's too in these tests. Hours from 24 on are Tuesday's.
inline std::time_t monday(int hour, int minute = 0)
{
    std::tm day{};
    day.tm_year = 123;
    day.tm_mon = 10;
    day.tm_mday = 13;
    day.tm_hour = hour;
    day.tm_min = minute;
    day.tm_isdst = -1;
    return std::mktime(&day);
}
