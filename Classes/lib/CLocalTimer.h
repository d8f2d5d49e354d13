#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>

// The game's only notion of "now": the device clock, corrected to the server's at each game-server login. Also
// turns times into the short texts of the screens and reads those of the tables. Engine thread only.
class CLocalTimer {
public:
    static void setServerTimeAtLogin(long serverTime, long serverZone);

    static std::time_t getTimeT_DeviceTimeTsync2ServerTimeT();

    // Shows the server's wall clock when it is broken down as device local time.
    static std::time_t getTimeT4TM_DeviceTimeTsync2ServerTimeT();
    static std::time_t getTimeT4TM(std::time_t time);
    static bool getTM_DeviceTimeTsync2ServerTM(std::tm& out);

    // The day shift is written only when the hour falls on another day.
    static int getCurrentDeviceDisplayHourfromServerHour(int serverHour, int* dayShift);

    static std::time_t convertString2time_t(const char* text); // 2016-1-5 9:7:3
    static std::string converttime_t2String(long time); // 2016-1-5 9:7:3
    static std::string converttime_t2String_M(long time); // 2016-01-05 09:07
    static std::string converttime_t2String_NoYear(long time); // 01-05 09:07
    static std::string converttime_t2String_OnlyTime(long time); // 09:07
    static std::string converttime_t2String_OnlyDate(long time); // 01-05
    static std::string converttime_t2String_OnlyTime_AMPM(long time); // 09:07 AM

    static long convertSecond(const char* text); // 1:30:05

    // Now, with the given parts replaced: a date part of 0 and a time part below 0 stay.
    static std::time_t makeTime(int year, int month, int day, int hour, int minute, int second);
    static std::time_t makeTime(const char* text); // today at 1:30:05

    // Tests and development builds set the device's clock; null gives the real one back.
    static void setDeviceClock(std::function<std::time_t()> clock);
    static std::time_t deviceTime();

    static std::int32_t s_diffTimeSrvVsLocal; // device minus server, whole hours in seconds
    // The same at any time: the device may have changed between summer and winter time since the login.
    static std::int32_t zoneDifferenceAt(std::time_t time);
    static std::int32_t s_diffTimeZoneSrvVsLocal; // at the login: device minus server offset from UTC, in seconds
    static std::int32_t s_srvTimeAtLogin;
};
