/*
 * Corrects the device clock to the server's and converts between time values, wall-clock parts and
 * short texts. A login fixes two differences, one between the clocks and one between the zones;
 * until then both are 0 and device time stands in for server time. A corrected time first loses
 * the clock difference and then, where the server's wall clock is to be shown, is shifted by the
 * zone difference. The text functions break times down in device local time and apply neither.
 */
#include "lib/CLocalTimer.h"

#include "lib/TextFormat.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <optional>
#include <string_view>

std::int32_t CLocalTimer::s_diffTimeSrvVsLocal = 0;
std::int32_t CLocalTimer::s_diffTimeZoneSrvVsLocal = 0;
std::int32_t CLocalTimer::s_srvTimeAtLogin = 0;

namespace {

constexpr int kHour = 3600;
// A device up to this much behind the server counts as in step with it.
constexpr int kLag = 200;

std::function<std::time_t()> deviceClock;
// Empty until the first login, which zoneDifferenceAt takes as no change of zone.
std::optional<long> deviceZoneAtLogin;

std::tm brokenDown(std::time_t time)
{
    std::tm parts{};
    localtime_r(&time, &parts);
    return parts;
}

// Numbers parted by the given separators; those that are missing or malformed are 0.
template <std::size_t N>
std::array<int, N> readNumbers(const char* source, std::string_view separators)
{
    std::array<int, N> numbers{};
    std::string_view rest = source ? source : "";
    for (std::size_t i = 0; i < N; ++i) {
        // With only blanks left the search returns npos; min turns that into the whole length.
        rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
        const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), numbers[i]);
        if (error != std::errc())
            break;
        // Keeps later sums such as year - 1900 far from overflow. A number too large for an int
        // never gets here: from_chars reports an error and leaves the 0.
        numbers[i] = std::clamp(numbers[i], -99999, 99999);
        rest.remove_prefix(static_cast<std::size_t>(end - rest.data()));
        // The last number ends the loop before separators is indexed, so one separator fewer than
        // numbers is enough.
        if (i + 1 == N || rest.empty() || rest.front() != separators[i])
            break;
        rest.remove_prefix(1);
    }
    return numbers;
}

std::string printed(const char* format, std::initializer_list<int std::tm::*> parts, long time)
{
    const std::tm tm = brokenDown(time);
    // Room for six parts, so a caller may list no more; places not listed stay 0.
    std::array<int, 6> values{};
    std::transform(parts.begin(), parts.end(), values.begin(), [&tm](int std::tm::*part) {
        // A tm counts years from 1900 and months from 0.
        return tm.*part + (part == &std::tm::tm_year ? 1900 : part == &std::tm::tm_mon ? 1 : 0);
    });
    return text::format(format, values[0], values[1], values[2], values[3], values[4], values[5]);
}

}

void CLocalTimer::setDeviceClock(std::function<std::time_t()> clock)
{
    deviceClock = std::move(clock);
}

std::time_t CLocalTimer::deviceTime()
{
    return deviceClock ? deviceClock() : std::time(nullptr);
}

void CLocalTimer::setServerTimeAtLogin(long serverTime, long serverZone)
{
    // localtime_r need not reread the zone settings by itself, so this comes before the offset is
    // taken.
    tzset();
    const std::time_t now = deviceTime();
    deviceZoneAtLogin = brokenDown(now).tm_gmtoff;
    // serverZone counts seconds west of UTC, hence the sum: a server at UTC+9 sends -32400, and a
    // device at UTC+1 gets -32400 + 3600 = -28800.
    s_diffTimeZoneSrvVsLocal = static_cast<std::int32_t>(serverZone + *deviceZoneAtLogin);
    s_srvTimeAtLogin = static_cast<std::int32_t>(serverTime);
    // Integer division keeps whole hours only: a device 7300 s ahead gives 7500 / 3600 = 2, stored
    // as 7200.
    s_diffTimeSrvVsLocal = static_cast<std::int32_t>((now - serverTime + kLag) / kHour * kHour);
}

std::int32_t CLocalTimer::zoneDifferenceAt(std::time_t time)
{
    // A login in winter at offset 3600 and a time in summer at 7200 add 3600 to the stored
    // difference.
    const long change = deviceZoneAtLogin ? brokenDown(time).tm_gmtoff - *deviceZoneAtLogin : 0;
    return static_cast<std::int32_t>(s_diffTimeZoneSrvVsLocal + change);
}

std::time_t CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT()
{
    return deviceTime() - s_diffTimeSrvVsLocal;
}

std::time_t CLocalTimer::getTimeT4TM_DeviceTimeTsync2ServerTimeT()
{
    return getTimeT4TM(getTimeT_DeviceTimeTsync2ServerTimeT());
}

std::time_t CLocalTimer::getTimeT4TM(std::time_t time)
{
    // Amounts to time plus the server's offset. With the server at UTC+9 and the device at UTC+1,
    // midnight UTC becomes 0 + 3600 + 28800 = 32400, which gmtime_r reads as 09:00. mktime then
    // returns the moment at which the device's own clock shows 09:00, so the result is for display
    // and not for comparing with real times.
    const std::time_t asUtc = time + brokenDown(time).tm_gmtoff - zoneDifferenceAt(time);
    std::tm shown{};
    gmtime_r(&asUtc, &shown);
    // Lets mktime work out whether summer time applies on that date.
    shown.tm_isdst = -1;
    return std::mktime(&shown);
}

bool CLocalTimer::getTM_DeviceTimeTsync2ServerTM(std::tm& out)
{
    const std::time_t time = getTimeT4TM_DeviceTimeTsync2ServerTimeT();
    return localtime_r(&time, &out) != nullptr;
}

int CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(int serverHour, int* dayShift)
{
    // With a zone difference of -28800 and clocks in step, server hour 5 gives -10800 / 3600 = -3:
    // hour 21 of the day before.
    const int hour = (s_diffTimeZoneSrvVsLocal + serverHour * kHour) / kHour + s_diffTimeSrvVsLocal / kHour;
    const int shift = hour >= 24 ? 1 : hour < 0 ? -1 : 0;
    if (dayShift && shift != 0)
        *dayShift = shift;
    return (hour % 24 + 24) % 24; // a device may be days off
}

std::time_t CLocalTimer::convertString2time_t(const char* text)
{
    // The blank in the separators stands between day and hour; a text with the date alone gives
    // midnight.
    const auto [year, month, day, hour, minute, second] = readNumbers<6>(text, "-- ::");
    std::tm parts{};
    parts.tm_year = year - 1900;
    parts.tm_mon = month - 1;
    parts.tm_mday = day;
    parts.tm_hour = hour;
    parts.tm_min = minute;
    parts.tm_sec = second;
    parts.tm_isdst = -1;
    return std::mktime(&parts);
}

std::string CLocalTimer::converttime_t2String(long time)
{
    return printed("%d-%d-%d %d:%d:%d",
        {&std::tm::tm_year, &std::tm::tm_mon, &std::tm::tm_mday, &std::tm::tm_hour, &std::tm::tm_min, &std::tm::tm_sec},
        time);
}

std::string CLocalTimer::converttime_t2String_M(long time)
{
    return printed("%d-%02d-%02d %02d:%02d",
        {&std::tm::tm_year, &std::tm::tm_mon, &std::tm::tm_mday, &std::tm::tm_hour, &std::tm::tm_min}, time);
}

std::string CLocalTimer::converttime_t2String_NoYear(long time)
{
    return printed(
        "%02d-%02d %02d:%02d", {&std::tm::tm_mon, &std::tm::tm_mday, &std::tm::tm_hour, &std::tm::tm_min}, time);
}

std::string CLocalTimer::converttime_t2String_OnlyTime(long time)
{
    return printed("%02d:%02d", {&std::tm::tm_hour, &std::tm::tm_min}, time);
}

std::string CLocalTimer::converttime_t2String_OnlyDate(long time)
{
    return printed("%02d-%02d", {&std::tm::tm_mon, &std::tm::tm_mday}, time);
}

std::string CLocalTimer::converttime_t2String_OnlyTime_AMPM(long time)
{
    const std::tm parts = brokenDown(time);
    // Hours 0 and 12 both show as 12, and 13 shows as 1.
    const int hour = parts.tm_hour % 12 == 0 ? 12 : parts.tm_hour % 12;
    return text::format("%02d:%02d %s", hour, parts.tm_min, parts.tm_hour < 12 ? "AM" : "PM");
}

long CLocalTimer::convertSecond(const char* text)
{
    // Numbers fill from the left: "1:30:05" is 3600 + 1800 + 5 = 5405, while "30" alone means 30
    // hours.
    const auto [hours, minutes, seconds] = readNumbers<3>(text, "::");
    return hours * 3600L + minutes * 60L + seconds;
}

std::time_t CLocalTimer::makeTime(int year, int month, int day, int hour, int minute, int second)
{
    // Starts from the device's clock without the server correction.
    std::tm parts = brokenDown(deviceTime());
    if (second >= 0)
        parts.tm_sec = second;
    if (minute >= 0)
        parts.tm_min = minute;
    if (hour >= 0)
        parts.tm_hour = hour;
    if (day != 0)
        parts.tm_mday = day;
    if (month != 0)
        parts.tm_mon = month - 1;
    if (year != 0)
        parts.tm_year = year - 1900;
    parts.tm_isdst = -1;
    return std::mktime(&parts);
}

std::time_t CLocalTimer::makeTime(const char* text)
{
    // Missing parts are read as 0, not as "stay", so "1:30" means 1:30:00.
    const auto [hour, minute, second] = readNumbers<3>(text, "::");
    return makeTime(0, 0, 0, hour, minute, second);
}
