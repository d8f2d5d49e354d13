/*
 * Checks how crystals, money, items, skill points and VIP time are granted and paid, and what a
 * nickname change costs. The player reads the time through the device clock, which the fixture
 * ties to its now field, so a test moves time by changing that field. Refused payments are
 * expected to leave the balance as it was.
 */
#include "lib/CLocalTimer.h"
#include "player/Player.h"

class Points : public testing::Test {
protected:
    Points()
    {
        CLocalTimer::setDeviceClock([this] { return now; });
    }
    // The clock function captures this fixture and must not outlive it.
    ~Points() override { CLocalTimer::setDeviceClock(nullptr); }

    std::time_t now = 1700000000;
    Player player;
};

TEST_F(Points, AGainStopsAtTheCap)
{
    struct Case {
        const char* name;
        int held;
        int gain;
        bool partial;
        bool accepted;
        int after;
        int applied;
    };
    constexpr int cap = 99999999;
    // Only gains can be cut. With nine below the cap, a gain of 50 is refused whole, or with
    // partial set is accepted as 9. At the cap it is accepted as 0. A spend of 50 from 49 is
    // refused even with partial set.
    for (const Case& c : {
             Case{"fits", 100, 50, false, true, 150, 50},
             Case{"whole or nothing", cap - 9, 50, false, false, cap - 9, 50},
             Case{"cut", cap - 9, 50, true, true, cap, 9},
             Case{"full", cap, 50, true, true, cap, 0},
             Case{"spent to the last", 50, -50, true, true, 0, -50},
             Case{"one short", 49, -50, true, false, 49, -50},
         }) {
        SCOPED_TRACE(c.name);
        player.purse.crystals = c.held;
        ST_Point applied;
        EXPECT_EQ(player.ChangePoint(POINT_CRYSTAL, c.gain, 0, applied, c.partial), c.accepted);
        EXPECT_EQ(player.purse.crystals, c.after);
        EXPECT_EQ(int{applied.value}, c.applied);
    }
}

TEST_F(Points, APriceOfNothingIsPaid)
{
    ST_Point applied{POINT_STAMINA, 7, 7};
    // ChangePoint refuses a change of zero and leaves applied untouched, while pay and grant
    // accept zero and refuse negative amounts.
    EXPECT_FALSE(player.ChangePoint(POINT_CRYSTAL, 0, 0, applied, true));
    EXPECT_EQ(applied, (ST_Point{POINT_STAMINA, 7, 7}));

    EXPECT_TRUE(player.pay(POINT_GAME_MONEY, 0));
    EXPECT_TRUE(player.grant(POINT_GAME_MONEY, 0));
    EXPECT_FALSE(player.pay(POINT_GAME_MONEY, 1));
    EXPECT_FALSE(player.pay(POINT_GAME_MONEY, -1));
    EXPECT_FALSE(player.grant(POINT_GAME_MONEY, -1));
    EXPECT_EQ(player.purse.gameMoney, 0);
}

TEST_F(Points, AmountsBeyondAStackNeverWrap)
{
    player.items().SetItemData(std::array{ST_Item{7, 9995}, ST_Item{8, 3}}.data(), 2);
    // Cut to 16 bits, 70000 would become 4464, which the 9995 held could cover.
    EXPECT_FALSE(player.pay(POINT_ITEM, 70000, 7));

    int applied = 0;
    EXPECT_TRUE(player.grantUpToCap(POINT_ITEM, 10, 7, &applied));
    EXPECT_EQ(applied, 4);
    EXPECT_EQ(player.GetItemCount(7), 9999);

    // One list that names an item twice must not pass on half of it.
    EXPECT_FALSE(player.pay(mergeItems(std::array{ST_Item{7, 1}, ST_Item{8, 2}, ST_Item{8, 2}})));
    EXPECT_EQ(player.GetItemCount(7), 9999);
    // Paying a stack down to zero removes it from the list.
    EXPECT_TRUE(player.pay(ItemPlan{{7, 9999}, {8, 1}}));
    EXPECT_EQ(player.items().GetItemListCount(), 1);
    EXPECT_EQ(player.GetItemCount(8), 2);
}

TEST_F(Points, AFullBagRefusesBeforeAnythingIsSpent)
{
    for (int id = 1; id <= ItemMgr::kMaxStacks; ++id)
        player.items().addItemData({id, 1});
    int receivable = 0;
    // Item 9999 would need a new stack, while item 1 can join its own.
    EXPECT_FALSE(player.CanReceivePoint(POINT_ITEM, 1, 9999, receivable, true));
    EXPECT_TRUE(player.CanReceivePoint(POINT_ITEM, 1, 1, receivable, true));
}

TEST_F(Points, SkillPointsPassTheirMaximumAndRefillBelowIt)
{
    player.purse.skillPoint.stored = 8;
    player.purse.skillPoint.start = now;
    EXPECT_TRUE(player.grant(POINT_SKILL, 20));
    EXPECT_EQ(player.GetCurrentSkillPoint(), 28);
    // Above the maximum no refill runs, so its start time is cleared.
    EXPECT_EQ(player.purse.skillPoint.start, 0);

    EXPECT_TRUE(player.pay(POINT_SKILL, 20));
    now += 650;
    EXPECT_EQ(player.GetCurrentSkillPoint(), 10);
    EXPECT_EQ(player.alarms, (std::deque{5, 5}));

    // A spend that only the refill covers.
    EXPECT_TRUE(player.pay(POINT_SKILL, 9));
    EXPECT_EQ(player.GetCurrentSkillPoint(), 1);
}

TEST_F(Points, AVipTrialEndsOnTheSecond)
{
    EXPECT_TRUE(player.grant(POINT_VIP_TRIAL, 2, 5));
    now += 2 * 86400 - 1;
    EXPECT_EQ(player.GetVIPLevel(), 5);
    ++now;
    EXPECT_EQ(player.GetVIPLevel(), 0);
}

TEST_F(Points, NickNamesChangeOnceAWeekForCrystals)
{
    ST_Point cost;
    for (const char* bad : {"", "가", "a'b", "a\"b", "12345678901234567890123456789012"})
        EXPECT_FALSE(player.SetNickNameChange(bad, cost)) << bad;
    EXPECT_TRUE(player.SetNickNameChange("가나", cost));
    EXPECT_EQ(cost, ST_Point{});

    player.purse.crystals = 150;
    // Exactly a week is still too early; one second more is needed. The first change was free.
    now += 604800;
    EXPECT_FALSE(player.SetNickNameChange("Mina", cost));
    ++now;
    EXPECT_FALSE(player.SetNickNameChange("가나", cost));
    EXPECT_TRUE(player.SetNickNameChange("Mina", cost));
    EXPECT_EQ(cost, (ST_Point{POINT_CRYSTAL, -100, 0}));
    EXPECT_STREQ(player.profile.nickName, "Mina");
    EXPECT_EQ(player.purse.crystals, 50);
}
