/*
 * Feeds the gacha, exchange and cash package managers record by record, as they have no file to
 * load, and checks their draws and lookups. Two helpers build the gacha records, and VIPSummonTest
 * adds the hero tables that the preview needs. For the gacha, registering comes first, then the
 * update calls that check the chances and prepare them for drawing. Draws are random, so the tests
 * repeat them and set the chances so that only one outcome, or a small set of outcomes, is
 * possible.
 */
#include "data/CashItemPackageMgr.h"
#include "data/ExchangeInfoMgr.h"
#include "data/GachaInfoMgr.h"
#include "data/HeroTables.h"

#include <cstring>
#include <gtest/gtest.h>
#include <set>

namespace {

// The seven chances belong to grades 1 to 7 and have to add up to 10000 to pass the update.
ST_GachaInfo category(std::uint8_t number, const std::array<std::uint16_t, 7>& chances)
{
    ST_GachaInfo info;
    info.category = number;
    for (std::size_t i = 0; i < 7; ++i)
        info.gradeProbability[i] = chances[i];
    return info;
}

ST_GachaRewardInfo reward(std::uint8_t number, std::uint8_t grade, std::int32_t id, std::uint16_t chance)
{
    ST_GachaRewardInfo info;
    info.category = number;
    info.grade = grade;
    info.id = id;
    info.probability = chance;
    return info;
}

TEST(GachaInfoMgrTest, UpdatingTheChancesTwiceChangesNothing)
{
    CGachaInfoMgr gacha;
    gacha.RegisterGachaCategory(category(2, {7000, 2000, 1000, 0, 0, 0, 0}));
    gacha.RegisterGachaRewardInfo(reward(2, 1, 11, 4000));
    gacha.RegisterGachaRewardInfo(reward(2, 1, 12, 6000));
    // The update turns the chances into running sums: 7000, 2000 and 1000 become 7000, 9000 and
    // 10000. The second round must start from the chances again; summing up the sums would give
    // 16000 in second place.
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(gacha.UpdateGachaCategoryProbability());
        EXPECT_TRUE(gacha.UpdateGachaRewardProbability());
        const std::uint16_t sums[] = {7000, 9000, 10000, 10000, 10000, 10000, 10000};
        const ST_GachaInfo info = *gacha.GetGachaInfo(2, true);
        EXPECT_EQ(std::memcmp(sums, &info.gradeProbability, sizeof(sums)), 0);
    }
    // One short of 10000 is enough to make the update fail, even though category 2 is still in
    // order.
    gacha.RegisterGachaCategory(category(3, {9999, 0, 0, 0, 0, 0, 0}));
    EXPECT_FALSE(gacha.UpdateGachaCategoryProbability());
}

TEST(GachaInfoMgrTest, DrawsOnlyWhatHasAChance)
{
    CGachaInfoMgr gacha;
    // Only grade 2 can be drawn, which rules out reward 10. Within the grade, reward 20 has no
    // chance, so 21 is the sole outcome.
    gacha.RegisterGachaCategory(category(2, {0, 10000, 0, 0, 0, 0, 0}));
    gacha.RegisterGachaRewardInfo(reward(2, 1, 10, 10000));
    gacha.RegisterGachaRewardInfo(reward(2, 2, 20, 0));
    gacha.RegisterGachaRewardInfo(reward(2, 2, 21, 10000));
    gacha.RegisterGachaRewardInfo(reward(5, 6, 30, 10000));
    ASSERT_TRUE(gacha.UpdateGachaCategoryProbability() && gacha.UpdateGachaRewardProbability());
    for (int i = 0; i < 100; ++i)
        ASSERT_EQ(std::int32_t{gacha.GetGachaRewardInfo(2)->id}, 21);
    EXPECT_EQ(gacha.GetGachaRewardInfo(9), nullptr);
    // The grade has to match as well: reward 30 is registered under grade 6 and isn't found under
    // 8.
    EXPECT_EQ(gacha.GetVIPGachaRewardInfo(5, 8, 30), nullptr);
    EXPECT_NE(gacha.GetVIPGachaRewardInfo(5, 6, 30), nullptr);
    EXPECT_EQ(gacha.GetVIPGachaProbability_PieceItem(30), 10000);
}

TEST(GachaInfoMgrTest, TheTenDrawBonusPrefersMissingHeroes)
{
    CGachaInfoMgr gacha;
    const std::int32_t owned[] = {1, 3};
    EXPECT_EQ(gacha.GetCrystalTenGachaBonusCharacterUniqueNumber(0, owned, 2), 0);
    // The three chances add up to 10000, and the missing hero 2 gets just 10 of them. Fifty draws
    // in a row can only give hero 2 if the heroes already owned are left out.
    for (const std::int32_t id : {1, 2, 3})
        gacha.RegisterCrystalTenGachaBonusData({id, static_cast<std::int16_t>(id == 2 ? 10 : 4995)});
    ASSERT_TRUE(gacha.UpdateGachaCrystalTenGachaProbability());
    for (int i = 0; i < 50; ++i)
        ASSERT_EQ(gacha.GetCrystalTenGachaBonusCharacterUniqueNumber(1, owned, 2), 2);
    // Without a list of owned heroes there is no bonus, although the table is filled.
    EXPECT_EQ(gacha.GetCrystalTenGachaBonusCharacterUniqueNumber(1, nullptr, 0), 0);
    const std::int32_t all[] = {1, 2, 3};
    // With every hero owned the draw falls back on the full list, so the bonus is not lost.
    EXPECT_NE(gacha.GetCrystalTenGachaBonusCharacterUniqueNumber(1, all, 3), 0);
}

class VIPSummonTest : public HeroTables { };

TEST_F(VIPSummonTest, ThePreviewShowsTheNextHeroAndOtherSoulStones)
{
    ASSERT_TRUE(load());
    CGachaInfoMgr gacha;
    ST_VIPGachaData data;
    EXPECT_FALSE(gacha.MakeVIPGachaData(0, data, heroes.get()));
    // Grade 7 holds the heroes of the rotation and grade 6 the soul stones shown beside them. Hero
    // 77 can be registered without being in the hero tables; only building the preview finds out.
    gacha.RegisterGachaRewardInfo(reward(5, 7, 5, 1));
    gacha.RegisterGachaRewardInfo(reward(5, 7, 77, 1));
    gacha.RegisterGachaRewardInfo(reward(5, 6, 50, 1));
    EXPECT_TRUE(gacha.MakeVIPGachaData(77, data, heroes.get())) << "after the last comes the first";
    EXPECT_EQ(std::int32_t{data.characterId}, 5);
    EXPECT_EQ(std::int32_t{data.items[0][0]}, 0) << "only its own soul stone is there";
    // Soul stone 50 belongs to hero 5 and is left out of that hero's preview. With 60 there is
    // something to show, and it fills the places to the last.
    gacha.RegisterGachaRewardInfo(reward(5, 6, 60, 1));
    EXPECT_TRUE(gacha.MakeVIPGachaData(0, data, heroes.get()));
    EXPECT_EQ(std::int32_t{data.items[6][2]}, 60);
    EXPECT_FALSE(gacha.MakeVIPGachaData(5, data, heroes.get())) << "hero 77 is in no table";
    // Number 6 is not in the rotation, so it has no successor. The 0 used above is different and
    // asks for the first hero.
    EXPECT_FALSE(gacha.MakeVIPGachaData(6, data, heroes.get()));
}

TEST(ExchangeInfoMgrTest, OffersReportOnlyChanges)
{
    CExchangeInfoMgr exchange;
    ST_ExchangeInfo_Client offer;
    offer.id = 5;
    offer.materialCount = 200;
    EXPECT_TRUE(exchange.SetExchangeInfo(5, offer));
    // The offer still says 200 materials while the stored one says 6, so the count must be limited
    // before the two are compared. Otherwise every repeat would be reported as a change.
    EXPECT_FALSE(exchange.SetExchangeInfo(5, offer));
    EXPECT_EQ(exchange.GetExchangeInfo(5)->materialCount, 6) << "never more than the record holds";
    offer.limit = 1;
    EXPECT_TRUE(exchange.SetExchangeInfo(5, offer));
    EXPECT_EQ(exchange.GetExchangeInfo(-5), nullptr);
}

TEST(ExchangeInfoMgrTest, LaterExchangesCostTheLastStep)
{
    CExchangeInfoMgr exchange;
    for (std::int16_t step = 0; step < 3; ++step)
        EXPECT_TRUE(exchange.SetExchangeCostInfo(5, {5, step, {POINT_CRYSTAL, step * 10, 0}}));
    // A step that exists is not replaced, which is why step 7 below still costs 20 and not 99.
    EXPECT_FALSE(exchange.SetExchangeCostInfo(5, {5, 2, {POINT_CRYSTAL, 99, 0}}));
    EXPECT_EQ(*exchange.GetExchangeCostPoint(5, 1), (ST_Point{POINT_CRYSTAL, 10, 0}));
    EXPECT_EQ(*exchange.GetExchangeCostPoint(5, 7), (ST_Point{POINT_CRYSTAL, 20, 0}));
    // The lookup of the record wants the exact step, while the lookup of the price falls back on
    // the last one. A negative step or an unknown exchange has no price at all.
    EXPECT_EQ(exchange.GetExchangeCostInfo(5, 7), nullptr);
    EXPECT_EQ(exchange.GetExchangeCostPoint(5, -1), nullptr);
    EXPECT_EQ(exchange.GetExchangeCostPoint(6, 0), nullptr);
}

TEST(ExchangeInfoMgrTest, RandomRewardsLieBelowTheirHighest)
{
    CExchangeInfoMgr exchange;
    ST_ExchangeRandomItem item;
    item.probability = 10000;
    // Nine is more than the five places there are, and reading points[4] below shows that all five
    // get filled.
    item.rewardCount = 9;
    for (auto& entry : item.rewards)
        entry = {POINT_CRYSTAL, 3, 6, 0};
    exchange.SetExchangeRandomItemInfo(1, item, false);
    std::set<std::int32_t> amounts;
    ST_Point points[5];
    for (int i = 0; i < 200; ++i) {
        ASSERT_TRUE(exchange.GetExchangeRandomItemList(1, points));
        amounts.insert(std::int32_t{points[4].value});
    }
    // The highest value is exclusive, so 3 to 6 gives 3, 4 or 5. With 200 draws it is practically
    // impossible for one of them to be missing.
    EXPECT_EQ(amounts, (std::set<std::int32_t>{3, 4, 5}));

    // Only the last reward is broken, by a lowest value of 0. The array still holds points from
    // the draws above, so the empty first place proves that it was cleared.
    item.rewards[4].lowest = 0;
    exchange.SetExchangeRandomItemInfo(2, item, false);
    EXPECT_FALSE(exchange.GetExchangeRandomItemList(2, points));
    EXPECT_EQ(points[0], ST_Point{}) << "a broken reward gives nothing at all";
}

TEST(CashItemPackageMgrTest, PackagesAreKeptByCategoryAndNumber)
{
    CCashItemPackageMgr packages;
    ST_CashItemPackageInfo package{};
    package.uniqueNumber = 8;
    package.category = 7;
    package.saleEnd = 100;
    // Five bytes take in the four letters and the terminating zero.
    std::memcpy(package.productId, "gems", 5);
    EXPECT_TRUE(packages.AddCashItemInfo(package));
    EXPECT_FALSE(packages.AddCashItemInfo(package));
    // The package exists, but in category 7 it isn't found by its product id. It is found by time
    // instead, up to but not including saleEnd: 99 is in time and 100 too late.
    EXPECT_EQ(packages.GetCashItemPackageInfo(7, "gems"), nullptr);
    EXPECT_NE(packages.GetCashItemPackageInfo(7, 0, 99), nullptr);
    EXPECT_EQ(packages.GetCashItemPackageInfo(7, 0, 100), nullptr);
    package.category = 1;
    package.endConditionKind = 2;
    package.endConditionValue = 30;
    package.hoursAfterCondition = 48;
    // The number stays 8 while the category changes from 7 to 1, and the package is then found by
    // its product id there.
    EXPECT_TRUE(packages.UpdateCashItemInfo(package));
    EXPECT_NE(packages.GetCashItemPackageInfo(1, "gems"), nullptr);
    EXPECT_EQ(packages.GetShowConditionCashItemPackageUniqueNumberList(2, 30).size(), 1u);
    // The condition value has to be met exactly; a higher one doesn't include the package.
    EXPECT_TRUE(packages.GetShowConditionCashItemPackageUniqueNumberList(2, 31).empty());
    package.category = 8;
    EXPECT_FALSE(packages.UpdateCashItemInfo(package));
}

}
