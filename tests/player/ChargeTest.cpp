/*
 * Buys cash products, packages, gold, stamina and skill points through the player and checks what
 * a purchase adds, costs or refuses. A test typically fills a product, sets the clock and the
 * purse, asks the matching check and then buys, comparing the state before and after. VIP points
 * of a purchase add up in purse.chargedCrystals, and the VIP level that follows from them adds a
 * tenth to later crystals and stamina. A refused purchase has to leave purse and records as they
 * were. Price tables are loaded with enter before the purchases that read them.
 */
#include "GrowthWorld.h"
#include "data/StoreRecords.h"
#include "lib/Edition.h"

class Charges : public GrowthWorld {
protected:
    // The flag is global, so it is put back here, which happens even when a failed ASSERT leaves a
    // test early; otherwise later tests would run with it set.
    ~Charges() override { IS_GLOBAL_VERSION = false; }

    static ST_CashItemInfo product(int kind, int hours)
    {
        ST_CashItemInfo info{};
        info.kind = static_cast<std::uint8_t>(kind);
        info.hours = hours;
        return info;
    }

    bool buy(const ST_CashItemInfo& info)
    {
        bool isFirst = false;
        bool isVipRaised = false;
        return player.CashItem_Purchase(info, isFirst, isVipRaised);
    }
};

TEST_F(Charges, ATicketEndsWithAGameDayAndIsExtendedToTheSecond)
{
    // A fresh ticket runs its hours and then on to the next 05:00: Monday 10:00 plus 24 hours is
    // Tuesday 10:00, so it ends on Wednesday at 05:00, while Monday 03:00 leads to Tuesday 05:00.
    // A running ticket gains exactly its hours, and one whose end equals now counts as over. The
    // booster, kind 7, is not rounded.
    const struct {
        const char* name;
        int kind;
        std::time_t now, end, newEnd;
    } cases[] = {
        {"bought at ten", 2, monday(10), 0, monday(24 + 24 + 5)},
        {"bought at three", 4, monday(3), 0, monday(24 + 5)},
        {"running", 6, monday(10), monday(11), monday(11 + 24)},
        {"over", 8, monday(10), monday(10), monday(24 + 24 + 5)},
        {"booster", 7, monday(10), 0, monday(10 + 24)},
        {"running booster", 7, monday(10), monday(11), monday(11 + 24)},
    };
    // Indexed by product kind. Only kinds 2, 4, 6, 7 and 8 have a ticket here; a case with another
    // kind would dereference a null member pointer.
    TicketState PlayerPurchases::*const states[] = {nullptr, nullptr, &PlayerPurchases::dailyCrystal, nullptr,
        &PlayerPurchases::dailyStamina, nullptr, &PlayerPurchases::dailyGold, &PlayerPurchases::expBooster,
        &PlayerPurchases::premiumCrystal};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        now = c.now;
        std::time_t& end = (player.purchases.*states[c.kind]).end;
        end = c.end;
        CashItemCheck check;
        EXPECT_TRUE(player.Can_CashItem_Purchase(product(c.kind, 24), check));
        // The check alone must not move the end; only the purchase does.
        EXPECT_EQ(end, c.end);
        EXPECT_TRUE(buy(product(c.kind, 24)));
        EXPECT_EQ(end, c.newEnd);
    }
}

TEST_F(Charges, TicketsAreRenewedInTheirLastDays)
{
    now = monday(12);
    // Both ends lie one second inside the renewal window: three days less a second and one day
    // less a second. Stepping the clock back once leaves exactly 259200 and 86400 seconds, which
    // is already too long to renew.
    player.purchases.dailyCrystal.end = now + 259199;
    player.purchases.expBooster.end = now + 86399;
    EXPECT_TRUE(player.CanPurcahseDailyCrystalTicketCashItem());
    EXPECT_TRUE(player.CanPurcahseEXPBoosterCashItem());
    EXPECT_TRUE(player.CanPurcahseDailyGoldTicketCashItem()) << "never bought";
    --now;
    EXPECT_FALSE(player.CanPurcahseDailyCrystalTicketCashItem());
    EXPECT_FALSE(player.CanPurcahseEXPBoosterCashItem());
    // At exactly three days left the rest time already reads 0, though the purchase is still
    // refused at this second.
    EXPECT_EQ(player.CanPurcahseDailyCrystalTicketCashItemRestTime(), 0);
}

TEST_F(Charges, AProductPaysItsCrystalsOnceExtra)
{
    ST_CashItemInfo info = product(1, 0);
    info.group = 3;
    info.crystals = 105;
    info.firstPurchaseBonus = 50;
    info.repeatBonus = 7;
    info.extraCrystals = 1;
    info.vipPoints = 100;
    player.purse.crystals = 0;
    bool isFirst = false;
    bool isVipRaised = false;
    CashItemCheck check;
    ASSERT_TRUE(player.Can_CashItem_Purchase(info, check));
    EXPECT_TRUE(check.isFirstPurchase);
    EXPECT_EQ(check.skillPointRise, 5);
    ASSERT_TRUE(player.CashItem_Purchase(info, isFirst, isVipRaised));
    EXPECT_TRUE(isFirst && isVipRaised);
    // The 100 VIP points of this purchase raise the level to 1, but its own crystals are still
    // paid without the VIP share.
    EXPECT_EQ(player.purse.crystals, 105 + 50 + 1);
    ASSERT_TRUE(player.CashItem_Purchase(info, isFirst, isVipRaised));
    EXPECT_FALSE(isFirst || isVipRaised);
    // A tenth of 105 is 10.5, hence 11. The repeat bonus takes the place of the first one and the
    // extra crystal is paid again, so 124 come on top of 156.
    EXPECT_EQ(player.purse.crystals, 156 + 105 + 11 + 7 + 1) << "a tenth more, rounded up, at VIP level 1";

    // With the flag set, group 4 is no first purchase, although the earlier purchases were of
    // group 3.
    IS_GLOBAL_VERSION = true;
    info.group = 4;
    player.CashItem_Purchase(info, isFirst, isVipRaised);
    EXPECT_FALSE(isFirst);
    // Twenty more groups are bought, but the list of first purchases stops at eleven entries.
    for (int group = 10; group < 30; ++group) {
        info.group = static_cast<std::uint8_t>(group);
        buy(info);
    }
    EXPECT_EQ(player.purchases.firstPurchases.size(), 11u);
}

TEST_F(Charges, AProductThatDoesNotFitChangesNothing)
{
    ST_CashItemInfo info = product(2, 24);
    info.group = 3;
    info.crystals = 10;
    info.vipPoints = 100;
    // Ten more would make 100000000, one above the largest purse, so the ticket, the VIP points
    // and the first purchase are withheld along with the crystals. With one crystal less the sum
    // lands exactly on the limit.
    player.purse.crystals = 99999990;
    EXPECT_FALSE(buy(info));
    EXPECT_EQ(player.purchases.dailyCrystal.end, 0);
    EXPECT_EQ(player.purse.chargedCrystals, 0);
    EXPECT_TRUE(player.purchases.firstPurchases.empty());
    player.purse.crystals = 99999989;
    EXPECT_TRUE(buy(info));
    EXPECT_EQ(player.purse.crystals, 99999999);
}

TEST_F(Charges, OffersAndThePassAreSoldOnceAndInTime)
{
    CashItemCheck check;
    // The end second still belongs to the offer: kind 3 passes at setOfferEnd itself, kind 12
    // fails one second later.
    player.purchases.setOfferEnd = now;
    EXPECT_TRUE(player.Can_CashItem_Purchase(product(3, 0), check));
    ++now;
    EXPECT_FALSE(player.Can_CashItem_Purchase(product(12, 0), check));

    EXPECT_TRUE(player.Can_CashItem_Purchase(product(11, 0), check));
    EXPECT_TRUE(buy(product(11, 0)));
    EXPECT_EQ(player.purchases.levelUpMission, 1);
    EXPECT_FALSE(player.Can_CashItem_Purchase(product(11, 0), check));
    // Clearing the mark leaves level 61 as the reason for the next refusal.
    player.purchases.levelUpMission = 0;
    player.purse.level = 61;
    EXPECT_FALSE(player.Can_CashItem_Purchase(product(11, 0), check));
}

TEST_F(Charges, PackagesAreCountedByPeriod)
{
    ST_CashItemPackageInfo package{};
    package.packageByte = 9;
    package.limitPeriodKind = 2;
    package.vipPoints = 30;
    package.contentsCount = 200;
    package.contents[4] = {POINT_CRYSTAL, 5, 0};
    // Only slot 4 is filled and contentsCount claims 200. The reward reports 5 and keeps the entry
    // in slot 4, so empty slots hold their place and the oversized count is cut.
    PackageReward reward;
    EXPECT_TRUE(player.CashItem_Purchase(package, reward));
    EXPECT_EQ(reward.count, 5);
    EXPECT_EQ(reward.rewards[4], (ST_Point{POINT_CRYSTAL, 5, 0}));
    EXPECT_TRUE(player.CashItem_Purchase(package, reward));
    EXPECT_EQ(player.GetPurchasedCashItemPackageCount(9), 2);
    EXPECT_EQ(player.GetPurchasedCashItemPackageCount(8), 0);
    EXPECT_EQ(player.purse.chargedCrystals, 60);
}

TEST_F(Charges, GoldBatchesGrowThroughTheDay)
{
    enter({{"charge_gamemoney.xml",
        "<root><s ssDailyStep='1' ssCrystal='2' slGameMoney='15' ssProbabilityx2='5' ssProbabilityx4='1'/></root>"}});
    player.purse.crystals = 2000;
    player.purse.gameMoney = 0;
    int batch = 0;
    int crystals = 0;
    int money = 0;
    // From 4 on, a batch is the sum of the two before it (3 + 4 = 7, 4 + 7 = 11) until 128 caps 76
    // + 123. The single table row goes on applying to all 575 charges.
    for (const int size : {1, 3, 4, 7, 11, 18, 29, 47, 76, 123, 128, 128}) {
        ASSERT_TRUE(player.Get_GameMoney_ChargeInfo(batch, crystals, money));
        EXPECT_EQ(batch, size);
        EXPECT_EQ(crystals, 2 * size);
        EXPECT_EQ(money, 15 * size);
        // The list holds one amount per charge of the batch; 30 against the table's 15 is recorded
        // as multiplier 2. Costs come back negative, gains positive.
        ASSERT_TRUE(player.GameMoney_Charge_Client(std::vector(static_cast<std::size_t>(size), 30), crystals, money));
        EXPECT_EQ(crystals, -2 * size);
        EXPECT_EQ(money, 30 * size);
    }
    EXPECT_EQ(player.purse.gameMoney, 30 * 575);
    EXPECT_EQ(player.purchases.gameMoneyChargeCount, 575);
    EXPECT_EQ(player.gameMoneyHistory().multipliers, std::vector(575, 2));
    std::int64_t most = 0;
    // The highest yield counts each of the three charges at four times 15 gold.
    EXPECT_TRUE(player.GetMaxChargeGameMoney(3, most));
    EXPECT_EQ(most, 3 * 4 * 15);
}

TEST_F(Charges, GoldThatDoesNotFitCostsNoCrystals)
{
    int crystals = 0;
    int money = 0;
    // Ten more gold would pass 99999999, and the refusal leaves crystals and charge count alone.
    // An empty list of amounts is refused as well.
    player.purse.gameMoney = 99999990;
    EXPECT_FALSE(player.GameMoney_Charge_Client(std::array{10}, crystals, money));
    EXPECT_EQ(player.purse.crystals, 1000);
    EXPECT_EQ(player.purchases.gameMoneyChargeCount, 0);
    EXPECT_FALSE(player.GameMoney_Charge_Client({}, crystals, money));
}

TEST_F(Charges, StaminaAndSkillPointsAreBoughtAtRisingPrices)
{
    enter({{"charge_wing.xml",
               "<root><s ssDailyStep='1' ssCrystal='50' ssWing='15'/><s ssDailyStep='2' ssCrystal='60' ssWing='15'/>"
               "<s ssDailyStep='3' ssCrystal='70' ssWing='15'/></root>"},
        {"skillpoint_charge_info.xml", "<root><s point='10'/><s point='20'/></root>"}});
    // Enough for stamina at 50 and 60 and skill points at 10 and 20. The 19 left are one short of
    // a third skill point charge, because the last row's price of 20 is asked again.
    player.purse.crystals = 50 + 60 + 10 + 20 + 19;
    player.purse.chargedCrystals = 100;
    player.purse.stamina.stored = 60;
    int crystals = 0;
    int stamina = 0;
    EXPECT_TRUE(player.Stamina_Charge(crystals, stamina));
    EXPECT_EQ(crystals, -50);
    EXPECT_EQ(stamina, 17) << "VIP level 1 adds a tenth, rounded up";
    EXPECT_TRUE(player.Stamina_Charge(crystals, stamina));
    EXPECT_EQ(player.GetCurrentStamina(), 94);
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_STAMINA_CHARGE), 1);

    player.purse.skillPoint.stored = 15;
    EXPECT_TRUE(player.ChargeSkillPoint());
    EXPECT_TRUE(player.ChargeSkillPoint());
    EXPECT_FALSE(player.ChargeSkillPoint());
    // Each purchase adds 10 to the stored 15, whatever its price.
    EXPECT_EQ(player.GetCurrentSkillPoint(), 35);
    EXPECT_EQ(player.purse.crystals, 19);
}
