/*
 * Tests the daily attendance screen with a clock set by hand and a server played by the test. A
 * test sets how many days were taken and when the last one was, opens DailyAttendLayer, taps a
 * slot and then lets serverGrants() answer. The tap has to come first, because the grant is
 * matched to the slot remembered in DA_UI, which outlives a single test.
 */
#include "data/DailyBonusInfoMgr.h"
#include "game/system/town/DailyAttendLayer.h"
#include "lib/PacketWriter.h"
#include "net/ScreenServices.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

namespace {

// Noon of a day in May.
std::time_t may(int day, int hour = 12, int minute = 0)
{
    std::tm parts{};
    parts.tm_year = 123;
    parts.tm_mon = 4;
    parts.tm_mday = day;
    parts.tm_hour = hour;
    parts.tm_min = minute;
    parts.tm_isdst = -1;
    // mktime() carries a day past the end into the next month: may(32) is noon of 1 June, which
    // CelebratesAWholeMonth relies on.
    return std::mktime(&parts);
}

}

class AttendanceTest : public ScreenKit {
protected:
    AttendanceTest()
    {
        CLocalTimer::setDeviceClock([this] { return now; });
        enterWorld();
        DailyAttendLayer::install();
        signIn(77, 88);
        hub->GetPlayer()->purse.level = 10;
        DA_UI::idxSelectedItem = -1;
    }
    ~AttendanceTest() override
    {
        // The clock's lambda points to this fixture and must not outlive it.
        CLocalTimer::setDeviceClock(nullptr);
        screenServices() = {};
    }

    Player& me() { return *hub->GetPlayer(); }
    void attended(int days, std::time_t last, bool vipShare = false)
    {
        me().attendance.day = days;
        me().attendance.lastTime = last;
        me().attendance.todayFlag = vipShare;
    }
    void reachVip(int level)
    {
        // The index is the VIP level, from 0 to 5: level 2 takes 300 crystals.
        constexpr int crystals[] = {0, 100, 300, 700, 1500, 3000};
        me().purse.chargedCrystals = crystals[level];
        ASSERT_EQ(me().GetVIPLevel(), level);
    }
    // A row holds five days, tagged in steps of 10000. Day 31 is in row 30 / 5 = 6 at place 30 % 5
    // + 1 = 1, so its tag is 10000.
    Node* slot(int day) // from 1
    {
        auto* table = ui::find<engine::TableView>(layer().getView(), {500000});
        Node* row = ui::rowContent(table->cell((day - 1) / 5));
        return ui::find(row, {((day - 1) % 5 + 1) * 10000});
    }
    void tap(int day)
    {
        // The button has the same tag in each slot, so it is looked up inside its slot and touched
        // at its middle.
        Node* button = ui::find(slot(day), {3007002});
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    void serverGrants()
    {
        screenServices().receiveDailyBonus();
        tell(90, PacketWriter().i32(1));
    }

    std::time_t now = may(10);
};

TEST_F(AttendanceTest, ADayBeginsAtFive)
{
    struct Case {
        const char* name;
        int days;
        std::time_t last;
        std::time_t now;
        bool isOpen;
    };
    // Forty minutes can span two days, as from 4:30 to 5:10, while 23:00 to 4:59 stays within one.
    // A count of 31 doesn't keep the next day closed.
    for (const Case& c : {
             Case{"never", 0, 0, may(10), true},
             Case{"yesterday", 3, may(9), may(10), true},
             Case{"before and after five", 3, may(10, 4, 30), may(10, 5, 10), true},
             Case{"late in the evening and in the night", 3, may(9, 23), may(10, 4, 59), false},
             Case{"today", 4, may(10, 6), may(10, 22), false},
             Case{"all days used up", 31, may(9), may(10), true},
         }) {
        SCOPED_TRACE(c.name);
        attended(c.days, c.last);
        now = c.now;
        EXPECT_EQ(DailyAttendLayer::hasRewardToGet(), c.isOpen);
    }
}

TEST_F(AttendanceTest, GivesTodaysRewardOnce)
{
    connectToGame();
    attended(3, may(9));
    open<DailyAttendLayer, SCENE_DAILY_ATTEND>();
    EXPECT_TRUE(ui::find(slot(3), {8009})->visible());
    EXPECT_FALSE(ui::find(slot(4), {8009})->visible());
    const auto* reward = me().GetDailyBonusInfoMgr()->GetDailyBonusInfo(4, 3);
    const std::int64_t before = me().GetPointValue(reward->ucPointType, reward->slPointParam);

    tap(4);
    tap(4); // impatient
    // sent() also empties the record, so the last check sees just what the final tap sends.
    const auto requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].id, 89);
    EXPECT_EQ(requests[0].payloadReader().u8(16), 4);

    serverGrants();
    EXPECT_EQ(me().GetPointValue(reward->ucPointType, reward->slPointParam), before + reward->ssPointValue);
    EXPECT_EQ(me().attendance.day, 4);
    EXPECT_EQ(popupName(), "PopupDailyAttendCheck.xml");
    press(22007002);
    EXPECT_TRUE(ui::find(slot(4), {8009})->visible());
    tap(4);
    EXPECT_EQ(popupName(), "PopupDailyAttend.xml") << "nothing is left to take today";
    EXPECT_EQ(sentIds(), "");
}

TEST_F(AttendanceTest, AsksForEverythingWhenItDoesNotKnowWhatWasGranted)
{
    connectToGame();
    // Nothing was tapped, so the selected slot is still -1: the day stays at 0 and request 8 goes
    // out instead.
    screenServices().receiveDailyBonus();
    EXPECT_EQ(sentIds(), "8 ");
    EXPECT_EQ(me().attendance.day, 0);
}

TEST_F(AttendanceTest, DoublesTheRewardForVips)
{
    const auto* info = me().GetDailyBonusInfoMgr()->GetDailyBonusInfo(4, 0); // VIP 2
    ASSERT_EQ(info->ucVIPLevelConditionForDoublePointValue, 2);
    reachVip(2);
    open<DailyAttendLayer, SCENE_DAILY_ATTEND>();
    tap(1);
    serverGrants();
    // One tap takes both shares: a reward of 50 would arrive as 100 and read "x 100".
    EXPECT_EQ(int{DA_UI::oPointReceived.value}, 2 * info->ssPointValue);
    EXPECT_TRUE(isShown({8006}));
    EXPECT_EQ(textAt({9000}), "x " + std::to_string(2 * info->ssPointValue));
    EXPECT_FALSE(DailyAttendLayer::hasRewardToGet());
}

TEST_F(AttendanceTest, KeepsTheSecondShareForWhoBecomesVipToday)
{
    connectToGame();
    open<DailyAttendLayer, SCENE_DAILY_ATTEND>();
    tap(1);
    serverGrants();
    press(22007002);
    EXPECT_TRUE(ui::find(slot(1), {8010})->visible());
    // Below the required VIP level the second share is marked in the slot but doesn't count as a
    // reward to get.
    EXPECT_FALSE(DailyAttendLayer::hasRewardToGet());
    sent();
    tap(1);
    EXPECT_EQ(popupName(), "daily.PopupOkCancel.xml");
    press(22007001);

    reachVip(2);
    EXPECT_TRUE(DailyAttendLayer::hasRewardToGet());
    tap(1);
    EXPECT_EQ(sentIds(), "89 ");
    serverGrants();
    EXPECT_EQ(me().attendance.day, 1);
    EXPECT_FALSE(DA_UI::isReceived_2X);
    EXPECT_EQ(DA_UI::eState, DA_UI::Done);
}

TEST_F(AttendanceTest, RefusesWhatThePlayerCanNotHold)
{
    connectToGame();
    const auto* info = me().GetDailyBonusInfoMgr()->GetDailyBonusInfo(4, 30);
    // Otherwise the 9999 granted below wouldn't fill the stock that the reward of day 31 goes to.
    ASSERT_EQ(info->ucPointType, POINT_ITEM);
    now = may(31);
    attended(30, may(30));
    me().grant(POINT_ITEM, 9999, info->slPointParam);
    open<DailyAttendLayer, SCENE_DAILY_ATTEND>();
    tap(31);
    EXPECT_EQ(sentIds(), "");
}

TEST_F(AttendanceTest, CelebratesAWholeMonth)
{
    now = may(31);
    attended(30, may(30));
    open<DailyAttendLayer, SCENE_DAILY_ATTEND>();
    tap(31);
    serverGrants();
    press(22007002);
    EXPECT_EQ(popupName(), "FacebookBoastingBannerPopup.xml");
    now = may(32);
    EXPECT_TRUE(DailyAttendLayer::hasRewardToGet());
    layer().clearPopup();
    press(1007000);
}
