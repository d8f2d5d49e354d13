/*
 * Checks the tables behind an account: levels, VIP, bonuses, prices, constants and recipes. The
 * table tests pack small XML texts, load them by their paths and ask for values at the edges and
 * beyond them. Bonus tests go through loadBonuses(), which packs anew and makes a new manager on
 * each call, so that one test can try several texts. Several tests also check which incomplete
 * records make load() fail.
 */
#include "data/ChargeInfoMgr.h"
#include "data/DailyBonusInfoMgr.h"
#include "data/DefineInformation.h"
#include "data/PlayerInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "data/TableFixture.h"
#include "data/VIPInfoMgr.h"

namespace {

class AccountTablesTest : public TableFixture {
protected:
    // Attendance with empty months, and the given beginner and return bonuses.
    bool loadBonuses(const std::string& beginner, const std::string& special, const std::string& february = "")
    {
        Files files = {{"begin.xml", "<Root>" + beginner + "</Root>"}, {"special.xml", "<Root>" + special + "</Root>"}};
        // load() gets the common beginning of the twelve names, so a file is made for each month,
        // though February alone may hold days.
        for (int month = 1; month <= 12; ++month)
            files["day_" + std::to_string(month) + ".xml"] = "<Root>" + (month == 2 ? february : "") + "</Root>";
        pack(files);
        m_bonuses = std::make_unique<CDailyBonusInfoMgr>();
        return m_bonuses->load("Kelda/data/day", "Kelda/data/begin.xml", "Kelda/data/special.xml");
    }

    std::unique_ptr<CDailyBonusInfoMgr> m_bonuses;
};

// Level 80 is the top because its slNeedExp is 0, and its slAccrueExp of 60 is then the most
// experience. It has no ucOpenContentsType, which reads as 0 and doesn't fail the load.
TEST_F(AccountTablesTest, TheTopLevelIsTheOneThatNeedsNoExperience)
{
    pack({{"p.xml",
        "<root><l ssLevel='79' slAccrueExp='50' slNeedExp='10' ucOpenContentsType='10'/>"
        "<l ssLevel='80' slAccrueExp='60' slNeedExp='0'/></root>"}});
    PlayerInfoMgr levels;
    ASSERT_TRUE(levels.load("Kelda/data/p.xml"));
    EXPECT_EQ(levels.GetMaxLevel(), 80);
    EXPECT_EQ(levels.GetMaxExp(), 60);
    EXPECT_EQ(levels.Get_OpenLevel_ByContentsType(10), 79);
    EXPECT_EQ(levels.Get_OpenContentsType_ByPlayerLevel(79), 10);
    EXPECT_EQ(levels.Get_OpenContentsType_ByPlayerLevel(80), 0);
    EXPECT_EQ(levels.GetPlayerLevelInfo(81), nullptr);
}

TEST_F(AccountTablesTest, ChargedCrystalsGiveTheVIPLevel)
{
    const auto level = [](int number, int crystals) {
        return "<v ucVIPLevel='" + std::to_string(number) + "' cstrEngScriptName='v' slChargeCrystalCount='"
            + std::to_string(crystals) + "'/>";
    };
    pack({{"vip.xml", "<VIPINFO>" + level(0, 0) + level(1, 100) + level(2, 500) + level(3, 2000) + "</VIPINFO>"},
        {"bad.xml", "<VIPINFO><v ucVIPLevel='1' slChargeCrystalCount='1'/></VIPINFO>"}});
    CVIPInfoMgr vip;
    ASSERT_TRUE(vip.load("Kelda/data/vip.xml"));
    // A level begins exactly at its count: 499 still gives 1, and 500 gives 2. Less than nothing
    // counts as level 0, and 5000 stays at the last level, 3.
    const std::pair<int, int> cases[] = {{-1, 0}, {0, 0}, {99, 0}, {100, 1}, {499, 1}, {500, 2}, {5000, 3}};
    for (const auto& [crystals, expected] : cases)
        EXPECT_EQ(vip.GetVIPLevel(crystals), expected) << crystals << " crystals";
    // This table differs from the good one in two ways: its record has no cstrEngScriptName, and
    // there is no level 0.
    EXPECT_FALSE(CVIPInfoMgr().load("Kelda/data/bad.xml"));
}

// Shops tell what the purchase then gives: one point too many is a promise broken.
TEST(VipBonus, IsRoundedUpFromTheDecimalRate)
{
    // As a float, 0.1 is slightly more than 0.1, so 1000 times it, rounded up exactly, would be
    // 101. The expected 100 needs the decimal rate. 1005 gives 100.5, which does round up to 101.
    constexpr struct {
        int amount;
        float rate;
        int bonus;
    } cases[] = {{300, 0.09f, 27}, {1000, 0.1f, 100}, {1005, 0.1f, 101}, {70, 0, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(vipBonus(c.amount, c.rate), c.bonus) << c.amount << " x " << c.rate;
}

TEST_F(AccountTablesTest, MonthsHoldOnlyTheirOwnDays)
{
    const auto day = [](int number) {
        return "<d ucDay='" + std::to_string(number)
            + "' ucPointType='3' ssPointValue='7' slPointParam='0' ucVIPLevelConditionForDoublePointValue='2'/>";
    };
    // Months and days are asked for from 0, so February is month 1 and its day 29 has index 28.
    // Days 0, 32 and 255 don't fail the load.
    ASSERT_TRUE(loadBonuses("", "", day(1) + day(29) + day(0) + day(32) + day(255)));
    ASSERT_NE(m_bonuses->GetDailyBonusInfo(1, 28), nullptr);
    EXPECT_EQ(m_bonuses->GetDailyBonusInfo(1, 28)->ssPointValue, 7);
    // (1, 29) would be day 30, which the file lacks, and (1, 31) would be day 32. Months 0 and 2
    // have empty files, and 12 and 255 lie beyond the year.
    const std::pair<int, int> none[] = {{1, 29}, {0, 0}, {2, 0}, {1, 31}, {12, 0}, {255, 255}};
    for (const auto& [month, index] : none)
        EXPECT_EQ(m_bonuses->GetDailyBonusInfo(month, index), nullptr) << month << ", " << index;
    // A day without its points is an error, unlike a day out of range.
    EXPECT_FALSE(loadBonuses("", "", "<d ucDay='1'/>"));
}

TEST_F(AccountTablesTest, BeginnersRewardsListTheirItems)
{
    // Both records are for day 1 and differ in ucAutoReceive, so the value shows which of them was
    // kept.
    const auto load = [&](const std::string& params) {
        return loadBonuses("<b ucDay='1' ucAutoReceive='0' ucPointType='1' siPointValue='2' siPointParam='" + params
                + "'/><b ucDay='1' ucAutoReceive='1'/>",
            "");
    };
    // A 0 in the list is left out, so three parts give two items. Below, a colon with nothing
    // behind it makes the load fail.
    ASSERT_TRUE(load("1001:0:1003"));
    EXPECT_EQ(m_bonuses->GetDailyBonusForBeginnerInfo(0)->siPointParam, (std::vector<std::int32_t>{1001, 1003}));
    EXPECT_EQ(m_bonuses->GetDailyBonusForBeginnerInfo(0)->ucAutoReceive, 0) << "the first record of a day stays";
    EXPECT_TRUE(load("5"));
    EXPECT_FALSE(load("1001:"));
}

TEST_F(AccountTablesTest, TheLongestAbsenceReachedChoosesTheReturnBonus)
{
    ASSERT_TRUE(loadBonuses("",
        "<s ucDay='1' siDailySpecialBonusUniqueNumber='4' ssReturnDaysCondition='7' "
        "ssMinLevelCondtiion='1' ssMaxLevelCondtiion='99'/>"
        "<s ucDay='1' siDailySpecialBonusUniqueNumber='9' ssReturnDaysCondition='30' "
        "ssMinLevelCondtiion='10' ssMaxLevelCondtiion='99'/>"));
    // The absence must be longer than the condition: 8 days reach the bonus for 7, exactly 7
    // don't. At level 9, 31 days fall back to number 4, because number 9 begins at level 10. Level
    // 100 is above both ranges.
    const struct {
        int level, days, number;
    } cases[] = {{50, 31, 9}, {50, 8, 4}, {50, 7, 0}, {9, 31, 4}, {100, 31, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(m_bonuses->GetDailySpecialBonusUniqueNumber(c.level, c.days * 86400), c.number)
            << c.days << " days at level " << c.level;
}

TEST_F(AccountTablesTest, PurchasesBeyondTheTableHaveAPrice)
{
    std::string steps;
    for (int step = 1; step <= 5; ++step)
        steps += "<s ssDailyStep='" + std::to_string(step) + "' ssCrystal='" + std::to_string(step * 10) + "'/>";
    pack({{"c.xml", "<root>" + steps + "</root>"}, {"none.xml", "<root/>"}});
    ChargeInfoMgr charges;
    ASSERT_TRUE(charges.load("Kelda/data/c.xml", "Kelda/data/c.xml"));
    // Both tables are loaded from the same file, where step n costs n * 10. Beyond the last step
    // the game money price stays at that of step 5, which is 50.
    EXPECT_EQ(charges.GetChargeGamemoneyInfo(2)->ssCrystal, 20);
    EXPECT_EQ(charges.GetChargeGamemoneyInfo(9)->ssCrystal, 50);
    EXPECT_EQ(charges.GetChargeWingInfo(5)->ssCrystal, 50);
    // Wings differ here: step 5 still costs 50, but beyond the table the price is 40, that of step
    // 4.
    EXPECT_EQ(charges.GetChargeWingInfo(9)->ssCrystal, 40);
    EXPECT_EQ(charges.GetChargeGamemoneyInfo(0), nullptr);

    // A table without records loads, so callers have to expect null even for step 1.
    ChargeInfoMgr empty;
    ASSERT_TRUE(empty.load("Kelda/data/none.xml", "Kelda/data/none.xml"));
    EXPECT_EQ(empty.GetChargeGamemoneyInfo(1), nullptr);
    EXPECT_EQ(empty.GetChargeWingInfo(1), nullptr);
}

TEST_F(AccountTablesTest, ConstantsNeedTheirValue)
{
    // An unknown element is passed over even without a value, while a known one without its value
    // fails the load.
    pack({{"good.xml",
              "<root><pass_ticket_buy_fee value='12'/><of_a_later_version/>"
              "<daily_connectrequest_receive_value value='-3'/></root>"},
        {"bad.xml", "<root><pass_ticket_buy_fee/></root>"}});
    CDefineInformation define;
    ASSERT_TRUE(define.load("Kelda/data/good.xml"));
    EXPECT_EQ(define.pass_ticket_buy_fee, 12);
    EXPECT_EQ(define.daily_connectrequest_receive_value, -3);
    EXPECT_FALSE(define.load("Kelda/data/bad.xml"));
}

TEST_F(AccountTablesTest, RecipesWithoutANameAreEmpty)
{
    const std::string numbers =
        " ssMakeMinLevel='1' ucStaminaFromFood='5' siFoodSellMoney='9' siFoodCompleteMinute='30'"
        " siFoodGetLimitMinute='60' siRevivalCostCrystal='2'/>";
    // The second recipe has a cstrEngName but no cstrEngScriptName, and that is enough to leave it
    // empty.
    pack({{"f.xml",
        "<root><f siFoodUniqueNumber='1' cstrEngName='Soup' cstrEngScriptName='Hot' siNeedItemUniqueNumber6='77'"
            + numbers + "<f siFoodUniqueNumber='2' cstrEngName='Soup'" + numbers + "</root>"}});
    CRestaurantFoodInfoMgr foods;
    ASSERT_TRUE(foods.load("Kelda/data/f.xml"));
    // The table counts minutes, the record seconds: 30 * 60 = 1800. In the next check the
    // attribute ending in 6 lands at index 5, since the attributes count from 1.
    EXPECT_EQ(foods.GetRestaurantFoodInfo(1)->completeSeconds, 1800);
    EXPECT_EQ(foods.GetRestaurantFoodInfo(1)->siNeedItemUniqueNumber[5], 77);
    // Recipe 2 is still found, but as a record whose number is 0. Number 0 itself gives null, so a
    // caller has to tell the two apart.
    EXPECT_EQ(foods.GetRestaurantFoodInfo(2)->siFoodUniqueNumber, 0);
    EXPECT_EQ(foods.GetRestaurantFoodInfo(0), nullptr);
}

}
