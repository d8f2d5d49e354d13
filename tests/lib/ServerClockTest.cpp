/*
 * Checks how CLocalTimer turns the device's clock into the server's time and how it writes and
 * reads times. The device clock is replaced by a fixed one and TZ is set by hand, so the results
 * don't depend on the machine. A login compares that clock with the server's time and keeps the
 * differences in static fields, which the later conversions use; clock and zone must therefore be
 * set before it.
 */
#include "lib/CLocalTimer.h"
#include "lib/ServerWallClock.h"

#include <cstdlib>

namespace {

constexpr std::time_t kNow = 1'451'984'823; // 2016-01-05 09:07:03 UTC

class ServerClock : public testing::Test {
protected:
    void SetUp() override
    {
        setZone("UTC");
        CLocalTimer::setDeviceClock([] { return kNow; });
        CLocalTimer::setServerTimeAtLogin(kNow, 0);
    }
    void TearDown() override
    {
        setZone("UTC");
        CLocalTimer::setServerTimeAtLogin(kNow, 0);
        CLocalTimer::setDeviceClock(nullptr);
        // The login above still runs on the test's own clock, which may stand weeks after kNow, so
        // the difference it stores has to be cleared after it.
        CLocalTimer::s_diffTimeSrvVsLocal = CLocalTimer::s_diffTimeZoneSrvVsLocal = CLocalTimer::s_srvTimeAtLogin = 0;
    }
    static void setZone(const char* zone)
    {
        setenv("TZ", zone, 1);
        // localtime_r need not look at TZ again by itself.
        tzset();
    }
};

TEST_F(ServerClock, CorrectsADeviceByWholeHours)
{
    // A device 3450 seconds ahead lacks 150 to the hour and is corrected by a whole one; at 3399
    // it lacks 201 and is left alone. Of 11400 seconds three hours are taken off, and ten minutes
    // of error remain.
    const struct {
        int ahead, correction;
    } cases[] = {{-150, 0}, {3399, 0}, {3450, 3600}, {11400, 10800}, {-11400, -10800}};
    for (const auto& c : cases) {
        CLocalTimer::setServerTimeAtLogin(kNow - c.ahead, 0);
        EXPECT_EQ(CLocalTimer::s_diffTimeSrvVsLocal, c.correction) << c.ahead;
        EXPECT_EQ(CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT(), kNow - c.correction);
    }
}

TEST_F(ServerClock, ShowsTheServersWallClockAbroad)
{
    setZone("KST-9");
    CLocalTimer::setServerTimeAtLogin(kNow, 5 * 3600); // the server stands five hours west of Greenwich
    std::tm wall{};
    ASSERT_TRUE(CLocalTimer::getTM_DeviceTimeTsync2ServerTM(wall));
    EXPECT_EQ(wall.tm_hour, 4);
}

TEST_F(ServerClock, DoesNotFollowTheDeviceIntoSummer)
{
    constexpr std::time_t beforeTheChange = 1'457'830'800; // 2016-03-12 20:00 in New York, a night before it
    constexpr std::time_t afterIt = beforeTheChange + 86400;
    setZone("EST5EDT,M3.2.0,M11.1.0");
    CLocalTimer::setDeviceClock([] { return beforeTheChange; });
    CLocalTimer::setServerTimeAtLogin(beforeTheChange, -9 * 3600);
    for (const std::time_t now : {beforeTheChange, afterIt}) {
        CLocalTimer::setDeviceClock([now] { return now; });
        std::tm wall{};
        ASSERT_TRUE(CLocalTimer::getTM_DeviceTimeTsync2ServerTM(wall));
        // It is 01:00 UTC, and the server stands nine hours east. The device's own clock jumps
        // from 20:00 to 21:00 overnight, so a difference kept from the login and added to local
        // time would give 11.
        EXPECT_EQ(wall.tm_hour, 10);
        EXPECT_EQ(serverWallClock(now).tm_hour, 10);
        EXPECT_EQ(fromServerWallClock(serverWallClock(now)), now);
    }
}

TEST_F(ServerClock, ShowsServerHoursInDeviceTime)
{
    // The zone difference is added to the server's hour: 23 + 2 = 25 shows as 1 on the next day.
    // With -54 the sum is -49, which wraps to 23, while the shift tells the direction and not the
    // number of days.
    const struct {
        int zoneHours, serverHour, hour, shift;
    } cases[] = {{0, 23, 23, 0}, {2, 23, 1, 1}, {2, 22, 0, 1}, {-6, 5, 23, -1}, {-54, 5, 23, -1}};
    for (const auto& c : cases) {
        CLocalTimer::s_diffTimeZoneSrvVsLocal = c.zoneHours * 3600;
        int shift = 0;
        EXPECT_EQ(CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(c.serverHour, &shift), c.hour);
        EXPECT_EQ(shift, c.shift);
    }
}

TEST_F(ServerClock, WritesAndReadsTimes)
{
    EXPECT_EQ(CLocalTimer::converttime_t2String(kNow), "2016-1-5 9:7:3");
    EXPECT_EQ(CLocalTimer::converttime_t2String_M(kNow), "2016-01-05 09:07");
    EXPECT_EQ(CLocalTimer::converttime_t2String_NoYear(kNow), "01-05 09:07");
    EXPECT_EQ(CLocalTimer::converttime_t2String_OnlyTime(kNow), "09:07");
    EXPECT_EQ(CLocalTimer::converttime_t2String_OnlyDate(kNow), "01-05");
    EXPECT_EQ(CLocalTimer::convertString2time_t("2016-01-05 09:07:03"), kNow);
    EXPECT_EQ(CLocalTimer::convertSecond("01:30:05"), 5405);
    EXPECT_EQ(CLocalTimer::convertSecond("2:x"), 7200);
    EXPECT_EQ(CLocalTimer::convertSecond(nullptr), 0);
    EXPECT_EQ(CLocalTimer::converttime_t2String(CLocalTimer::makeTime("5:00:00")), "2016-1-5 5:0:0");
    // Zero keeps the year and the day, but the hour needs -1 to stay, as zero is an hour of its
    // own.
    EXPECT_EQ(CLocalTimer::converttime_t2String(CLocalTimer::makeTime(0, 2, 0, -1, 0, 0)), "2016-2-5 9:0:0");
}

}
