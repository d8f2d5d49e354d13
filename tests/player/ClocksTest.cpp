/*
 * Checks the arithmetic of a counter that refills with time, and of game days that begin at 05:00
 * on the server's wall clock. A RegenClock pairs a stored amount with a start time: current reads
 * the amount at a given moment, update books the whole periods waited, and add changes the amount
 * and starts or stops the clock.
 */
#include "lib/CLocalTimer.h"
#include "player/GameDay.h"
#include "player/RegenClock.h"

constexpr RegenRule kStamina{.period = 360, .maximum = 60, .toleratesClockBehind = true};

TEST(RegenClock, ReadsWholePeriodsUpToTheMaximum)
{
    struct Case {
        const char* name;
        int stored;
        std::time_t start;
        int current;
    };
    // 1000 seconds hold two periods of 360, so 10 reads as 12; 90000 seconds would add 250 but
    // stop at 60. With a start of 0, an amount below the maximum reads as 0, while one above it
    // stays.
    constexpr std::time_t now = 100000;
    for (const Case& c : {
             Case{"stopped below the maximum", 20, 0, 0},
             Case{"above the maximum", 75, 0, 75},
             Case{"two periods and a rest", 10, now - 1000, 12},
             Case{"long ago", 10, now - 90000, 60},
             Case{"start ahead of the clock", 10, now + 100, 19},
         }) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ((RegenClock{c.stored, c.start}.current(kStamina, now)), c.current);
    }
}

TEST(RegenClock, KeepsThePartOfAPeriodAlreadyWaited)
{
    RegenClock clock{10, 1000};
    EXPECT_TRUE(clock.update(kStamina, 2000));
    EXPECT_EQ(clock.stored, 12);
    // The start moves by the two booked periods only, 1000 + 720, so the 280 seconds left over
    // still count.
    EXPECT_EQ(clock.start, 1720);

    clock.update(kStamina, 1000); // a clock set back takes nothing away
    EXPECT_EQ(clock.stored, 12);
}

TEST(RegenClock, RunsOnlyBelowTheMaximum)
{
    RegenClock clock{60, 0};
    clock.add(kStamina, -1, 5000);
    EXPECT_EQ(clock.start, 5000);
    clock.add(kStamina, -1, 6000);
    EXPECT_EQ(clock.start, 5000);
    clock.add(kStamina, 30, 7000);
    // 60 - 1 - 1 + 30: add does not book the periods waited meanwhile. Reaching the maximum stops
    // the clock, which a start of 0 stands for.
    EXPECT_EQ(clock.stored, 88);
    EXPECT_EQ(clock.start, 0);

    // storeLimit, not maximum, bounds an addition: 88 + 250 is cut to 255.
    clock.add({.period = 300, .maximum = 10, .storeLimit = 255}, 250, 0);
    EXPECT_EQ(clock.stored, 255);
}

class GameDay : public testing::Test {
protected:
    void TearDown() override { CLocalTimer::s_diffTimeZoneSrvVsLocal = 0; }

    // The game time at which the server's wall clock shows this.
    static std::time_t at(int month, int day, int hour, int minute = 0)
    {
        std::tm wall{};
        // 2024 is a leap year, so the day before 1 March is 29 February.
        wall.tm_year = 124;
        wall.tm_mon = month - 1;
        wall.tm_mday = day;
        wall.tm_hour = hour;
        wall.tm_min = minute;
        return fromServerWallClock(wall);
    }
};

TEST_F(GameDay, BeginsAtFiveOnTheServersWallClock)
{
    for (const int difference : {0, 9 * 3600, -7 * 3600}) {
        SCOPED_TRACE(difference);
        CLocalTimer::s_diffTimeZoneSrvVsLocal = difference;
        EXPECT_EQ(gameDayStart(at(3, 1, 4, 59)), at(2, 29, 5));
        EXPECT_EQ(gameDayStart(at(3, 1, 5)), at(3, 1, 5));
        EXPECT_EQ(nextGameDayStart(at(3, 1, 4, 59)), at(3, 1, 5));
        EXPECT_EQ(nextGameDayStart(at(3, 1, 5)), at(3, 2, 5));
        EXPECT_EQ(gameMonthStart(at(3, 17, 12)), at(3, 1, 5));
    }
}
