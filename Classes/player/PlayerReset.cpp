/*
 * Clears the player's counters at the end of the game day, week and month, and hands out the
 * attendance bonus. The daily handler passes the reset on to the map progress, the daily quests
 * and the exchange, and resets the other state itself. Package counters are split by period, so a
 * handler clears those of its own period and leaves the rest. The attendance day survives the
 * daily reset; UpdateDailyBonus takes it back to 0 in a new month.
 */
#include "lib/CLocalTimer.h"
#include "player/GameDay.h"
#include "player/Player.h"

constexpr int kDailyPvp3Stamina = 5;
constexpr int kDailyFreeSummons = 5;

enum E_PACKAGE_PERIOD { PERIOD_DAY = 1, PERIOD_WEEK, PERIOD_MONTH };

static void resetPackages(std::vector<PackageCounter>& counters, int period)
{
    for (PackageCounter& counter : counters)
        if (counter.periodKind == period)
            counter.count = 0;
}

// The mark outlives one day's end: a run that was begun again counts on over the next day.
static bool isMarkOver(const TowerReinitMark& mark, std::time_t now)
{
    // With kGameDayHour at 5, a mark of 20:00 gives 15 hours plus the time passed and is over
    // beyond 48, so after 33 hours. A mark of 03:00 belongs to the game day before and gets one
    // day: -2 hours plus the time passed must exceed 24, so 26 hours.
    const int hour = serverWallClock(mark.time).tm_hour;
    const int days = hour >= kGameDayHour ? 2 : 1;
    return (hour - kGameDayHour) * 3600 + (now - mark.time) > days * kDaySeconds;
}

bool Player::SCHEDULE_EACH_05_AM_A_DAY()
{
    for (PvpLeague& league : pvp.leagues)
        league.staminaChargeCount = 0;
    pvp.pvp3StaminaChargeCount = 0;
    pvp.opponentCount = 0;
    pvp.opponents = {};
    purse.pvp3Stamina = kDailyPvp3Stamina;

    shops.refreshCounts = {};
    mapProgress_.SCHEDULE_EACH_05_AM_A_DAY();
    dailyQuests_.SCHEDULE_EACH_05_AM_A_DAY();

    attendance.todayFlag = 0;
    attendance.connectRequestRewards = 0;
    attendance.connectRequestByte = 0;

    purchases.gameMoneyChargeCount = 0;
    purchases.lastGameMoneyBatch = purchases.earlierGameMoneyBatch = 0;
    purchases.staminaChargeCount = 0;
    purchases.skillPointChargeCount = 0;
    for (TicketState* ticket :
        {&purchases.dailyStamina, &purchases.dailyGold, &purchases.premiumCrystal, &purchases.standardCrystal})
        ticket->isTakenToday = false;
    resetPackages(purchases.packageCounters, PERIOD_DAY);

    gacha.freeCount = kDailyFreeSummons;
    gacha.freeTime1 = 0;

    tower.reinitCount = 0;
    tower.dayCounters = {};
    if (isMarkOver(tower.reinitMark, getCurrentTimeT()))
        tower.reinitMark = {};

    forest.searchCount = 0;
    forest.staminaChargeCount = 0;

    // Uses of kind MERCENARY_TOWER outlive the daily reset, so this list can hold more than
    // today's uses.
    std::erase_if(guild.usedMercenaries, [](const auto& used) { return used.kind != MERCENARY_TOWER; });
    guild.expContribution = 0;
    guild.blessingsGiven = guild.blessingsReceived = 0;
    foodStamina = 0;

    exchange_.ExchangeCountClear();
    return true;
}

bool Player::SCHEDULE_EACH_MONDAY_05_AM_A_WEEK()
{
    resetPackages(purchases.packageCounters, PERIOD_WEEK);
    return true;
}

bool Player::SCHEDULE_EACH_1DAY_05_AM_A_MONTH()
{
    resetPackages(purchases.packageCounters, PERIOD_MONTH);
    return true;
}

// Once lastTime is 0 the first test ends later calls, so repeating the call within a month changes
// nothing.
void Player::UpdateDailyBonus()
{
    const std::time_t now = getCurrentTimeT();
    const std::time_t monthStart = gameMonthStart(now);
    if (attendance.lastTime <= 0 || attendance.lastTime >= monthStart || now < monthStart)
        return;
    attendance.day = 0;
    attendance.todayFlag = 0;
    attendance.lastTime = 0;
}

bool Player::CanReceiveDailyBonus(int type, int value, int param, int crystals) const
{
    int receivable = 0;
    return CanReceivePoint(type, value, param, receivable, false)
        && (crystals <= 0 || HasPoint(POINT_CRYSTAL, crystals));
}

// The bonus and the fee are both checked before anything is paid, because the payment comes ahead
// of the grant. A negative fee counts as 0.
bool Player::ReceiveDailyBonus(int day, int type, int value, int param, ST_Point& received, int todayFlag, int crystals)
{
    if (!CanReceiveDailyBonus(type, value, param, crystals) || !pay(POINT_CRYSTAL, std::max(crystals, 0)))
        return false;
    attendance.day = day;
    attendance.todayFlag = todayFlag;
    attendance.lastTime = CLocalTimer::deviceTime();
    return ChangePoint(type, value, param, received, false);
}
