/*
 * Checks what time and progress do to a player: the daily and weekly resets, the tower mark,
 * monthly attendance, timed events, content that opens with maps or levels, and the tool that sets
 * test data. The resets do not wait for a timer here; a test sets now and calls the schedule
 * method itself, then compares what was cleared with what must survive. Times are built from the
 * server's wall clock, because the resets follow it rather than plain multiples of 24 hours.
 */
#include "SampleWorldPlayer.h"
#include "data/CharacterInfoMgr.h"
#include "lib/ServerWallClock.h"

namespace {

class Days : public SampleWorldPlayer {
protected:
    // The zone difference is global and would shift the days of later tests.
    ~Days() override { CLocalTimer::s_diffTimeZoneSrvVsLocal = 0; }
};

TEST_F(Days, ANewDayKeepsWhatIsNotTodays)
{
    player.mapProgress().pushMapClearInfo({1, 3, 4, 1});
    player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_PVP, 1, now);
    player.purchases.dailyCrystal = player.purchases.dailyGold = {now + 100, true};
    // Four counters of 2 that differ in their period, the middle number. After the daily and the
    // weekly call, periods 1 and 2 are back at 0, while 3 and 0 keep their count.
    player.purchases.packageCounters = {{7, 1, 2}, {8, 2, 2}, {9, 3, 2}, {10, 0, 2}};
    player.guild.usedMercenaries = {{1, 2, MERCENARY_BATTLE, 3}, {4, 5, MERCENARY_TOWER, 6}};
    player.guild.uniqueNumber = 12;
    player.guild.expContribution = 600;
    player.gacha.freeTime3 = 5;

    EXPECT_TRUE(player.SCHEDULE_EACH_05_AM_A_DAY());
    EXPECT_EQ(player.mapProgress().GetClearStarRank(1), 3);
    EXPECT_EQ(player.GetMapClear_TodayCount(1), 0);
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_PVP), 0);
    // The daily call clears the taken mark of the gold ticket but not that of the crystal ticket,
    // and it leaves the ticket's end alone.
    EXPECT_TRUE(player.purchases.dailyCrystal.isTakenToday);
    EXPECT_FALSE(player.purchases.dailyGold.isTakenToday);
    EXPECT_EQ(player.purchases.dailyGold.end, now + 100);
    // Mercenaries hired for battles are forgotten each day; the one in the tower stays used.
    ASSERT_EQ(player.guild.usedMercenaries.size(), 1U);
    EXPECT_EQ(player.guild.usedMercenaries[0].kind, MERCENARY_TOWER);
    EXPECT_EQ(player.guild.expContribution, 0);
    EXPECT_EQ(player.guild.uniqueNumber, 12);
    EXPECT_EQ(player.gacha.freeCount, 5);
    EXPECT_EQ(player.gacha.freeTime3, 5);
    EXPECT_EQ(player.purse.pvp3Stamina, 5);

    player.SCHEDULE_EACH_MONDAY_05_AM_A_WEEK();
    std::vector<int> counts;
    for (const PackageCounter& counter : player.purchases.packageCounters)
        counts.push_back(counter.count);
    EXPECT_EQ(counts, (std::vector{0, 0, 2, 2}));
}

TEST_F(Days, TheTowersMarkLastsItsTimeInEveryZone)
{
    for (const int difference : {0, 9 * 3600}) {
        SCOPED_TRACE(difference);
        CLocalTimer::s_diffTimeZoneSrvVsLocal = difference;
        struct Case {
            int hour; // of the mark, on the server's clock
            int hoursLater;
            bool isKept;
        };
        // A mark survives up to the second 05:00 after the start of its game day. Set at 06:00, it
        // is kept 47 hours later, at 05:00, and gone at 06:00. Set at 03:00, it still belongs to
        // the day before, so 26 hours are the most of these cases that keep it.
        for (const Case& c : {Case{6, 47, true}, Case{6, 48, false}, Case{3, 26, true}, Case{3, 27, false}}) {
            std::tm mark = serverWallClock(monday(12));
            mark.tm_hour = c.hour;
            player.tower.reinitMark = {3, fromServerWallClock(mark)};
            now = player.tower.reinitMark.time + c.hoursLater * 3600;
            player.SCHEDULE_EACH_05_AM_A_DAY();
            EXPECT_EQ(player.tower.reinitMark.count, c.isKept ? 3 : 0) << c.hour << " + " << c.hoursLater;
        }
    }
}

TEST_F(Days, AttendanceBeginsAnewWithTheMonth)
{
    std::tm first = serverWallClock(now);
    // Minutes and seconds are taken over from now, so now has to lie on a whole hour for this to
    // be the month's first 05:00.
    first.tm_mday = 1;
    first.tm_hour = 5;
    const std::time_t monthStart = fromServerWallClock(first);
    player.attendance.day = 30;
    player.attendance.lastTime = monthStart - 3600;
    // One second before the month begins, day 30 stands; at the first second both the day and the
    // last time are cleared.
    now = monthStart - 1;
    player.UpdateDailyBonus();
    EXPECT_EQ(player.attendance.day, 30);
    now = monthStart;
    player.UpdateDailyBonus();
    EXPECT_EQ(player.attendance.day, 0);
    EXPECT_EQ(player.attendance.lastTime, 0);

    ST_Point received;
    player.purse.crystals = 15;
    // The last argument is the price in crystals: 20 is more than the 15 held, 10 leaves 5.
    EXPECT_FALSE(player.ReceiveDailyBonus(1, POINT_GAME_MONEY, 500, 0, received, 1, 20));
    EXPECT_TRUE(player.ReceiveDailyBonus(1, POINT_GAME_MONEY, 500, 0, received, 1, 10));
    EXPECT_EQ(player.purse.crystals, 5);
    EXPECT_EQ(player.purse.gameMoney, 500);
    EXPECT_EQ(player.attendance.day, 1);
}

TEST_F(Days, EventsLastUntilTheirLastSecond)
{
    events.AddEvent({.id = 1, .type = 9, .startTime = 100, .endTime = 200, .param = 2, .param2 = 3});
    EXPECT_TRUE(events.IsExistEventStatus(9, 200));
    EXPECT_FALSE(events.IsExistEventStatus(9, 201));
    // The first second counts as running too.
    now = 100;
    EXPECT_EQ(events.GetEventSatusParam(9), 2);
    EXPECT_EQ(events.GetEventSatusParam2(9), 3);

    ST_EventStatus change{.id = 1, .type = 9, .startTime = 100, .endTime = 300};
    // A change whose end has already passed is refused; at 300, its last second, it is still
    // taken.
    EXPECT_FALSE(events.ModifyEvent(change, 301));
    EXPECT_TRUE(events.ModifyEvent(change, 300));
    EXPECT_FALSE(events.ModifyEvent(change, 300)) << "nothing new";
    EXPECT_EQ(events.GetEventSize(), 1);
    // An unknown id is not refused but added, which is why two events remain after event 1 is
    // deleted and another one is added.
    change.id = 2;
    EXPECT_TRUE(events.ModifyEvent(change, 300));
    EXPECT_TRUE(events.DeleteEvent(1));
    EXPECT_FALSE(events.DeleteEvent(1));
    events.AddEvent(46, 1, 1000, 0, 1, 1);
    EXPECT_FALSE(events.IsEventStatus(46));
    EXPECT_EQ(events.GetEventSize(), 2);
}

TEST_F(Days, TheStoreOpensWithTheTutorialsMap)
{
    int asked = 0;
    // The lookup counts its calls. Three questions about the store end with asked at 1, so the
    // answer is kept after the first.
    player.setStoreMapLookup([&] { return ++asked, 3; });
    for (const int map : {1, 2})
        player.mapProgress().pushMapClearInfo({map, 3, 0, 0});
    ST_CONTENTS_INFO info;
    EXPECT_FALSE(player.Check_ContentsOpen_ByContentsType(2, 0, &info));
    // A refusal fills info with what is still needed: here the map to clear, further down the
    // level to reach.
    EXPECT_EQ(info.id, 3);
    player.mapProgress().pushMapClearInfo({3, 3, 0, 0});
    EXPECT_TRUE(player.Check_ContentsOpen_ByContentsType(2));
    EXPECT_TRUE(player.Get_ContentsOpenInfo_ByOpenType(2, 3, info));
    EXPECT_EQ(asked, 1);

    const int secondChapter = player.GetBattleChapterInfoMgr()->getOpenLevel_ByChapterID(2);
    player.purse.level = secondChapter - 1;
    EXPECT_FALSE(player.Check_ContentsOpen_ByContentsType(1, 2, &info));
    EXPECT_EQ(info.level, secondChapter);
    ++player.purse.level;
    EXPECT_TRUE(player.Check_ContentsOpen_ByContentsType(1, 2));
}

TEST_F(Days, TheTestToolSetsWholeHeroes)
{
    std::array<std::int16_t, kSkillSlots> skills{};
    bool isChanged = false;
    const int id = 4;
    player.GetCharacter(id)->equips[0] = {5, 5};
    player.GetCharacter(id)->weaponOptions[0] = {1, 9};
    // The same call passes with 5 in place of 8, so 8 is out of range for this hero.
    EXPECT_FALSE(player.DataSet_Character(id, 20, 8, 2, skills, false, 1, isChanged));
    EXPECT_TRUE(player.DataSet_Character(id, 20, 5, 2, skills, false, 1, isChanged));
    EXPECT_TRUE(isChanged) << "the gear of another rank is gone";
    const ST_Character& hero = *player.GetCharacter(id);
    EXPECT_EQ(int{hero.equips[0].itemId}, 0);
    EXPECT_EQ(hero.GetMaxWeaponOptionLevel(), 0);
    // The experience is set to the total that level 20 requires, so level and experience agree.
    EXPECT_EQ(std::int64_t{hero.exp}, player.GetCharacterInfoMgr()->GetCharacterLevelInfo(20)->slAccrueExp);
    // With the flag true the hero gets gear, where the call before left the slot empty.
    EXPECT_TRUE(player.DataSet_Character(id, 99, 5, 2, skills, true, 1, isChanged));
    EXPECT_GT(int{hero.equips[0].itemId}, 0);

    EXPECT_TRUE(player.DataSet_Player(10, 5, 7, 8));
    EXPECT_EQ(player.purse.level, 10);
    EXPECT_EQ(player.GetCurrentStamina(), 5);
    EXPECT_TRUE(player.DataSet_Item(1201, 20000));
    // 20000 is cut to the largest stack, 9999.
    EXPECT_EQ(held(1201), 9999);
    std::vector<int> maps;
    EXPECT_TRUE(player.DataSet_MapClearAll(maps));
    EXPECT_EQ(player.mapProgress().GetClearStarRank(maps.back()), 1);
}

}
