/*
 * Checks buying from shops and drawing from the gacha categories, both on the sample world's
 * player. `Shops` hands the player a ready list of goods with a closing time, and its tests then
 * buy, discount, refresh and open shops. `Summons` registers six categories with the same prices
 * and tests when a draw is free, paid or refused. Calls report prices and goods through out
 * parameters, while the purse and the bag show what was really taken or given.
 */
#include "SampleWorldPlayer.h"
#include "data/GachaInfoMgr.h"
#include "data/ShopRefreshInfoMgr.h"

namespace {

constexpr int kGood = 1201;

class Shops : public SampleWorldPlayer {
protected:
    Shops()
    {
        ST_ShopData shop;
        shop.shopType = SHOP_SECRETE_1;
        shop.closeTime = static_cast<std::int32_t>(now + 100);
        shop.goodsCount = 5;
        // A good is sold as a bundle of 3 at 10 crystals a unit, so it costs 30. All places are
        // filled, also those beyond the five on sale, so that slot 5 can be refused by the count
        // alone.
        for (ST_ShopItem& good : shop.goods)
            good = {kGood, 3, POINT_CRYSTAL, 10, 0};
        // At 1 crystal a unit this is the good that a discount could bring down to nothing.
        shop.goods[1].unitPrice = 1;
        EXPECT_TRUE(player.Client_SetShopData(shop));
    }
    // Asks without buying, so the same slot can be priced again under another event.
    int priceOf(int slot)
    {
        ST_Point price;
        EXPECT_TRUE(player.CanPurcahseShopItem(SHOP_SECRETE_1, slot, kGood, price));
        return price.value;
    }
};

TEST_F(Shops, AGoodIsSoldOnce)
{
    ST_Point price;
    ST_Point goods;
    EXPECT_FALSE(player.PurcahseShopItem(SHOP_SECRETE_1, 0, kGood + 1, price, goods)) << "the list has changed";
    EXPECT_FALSE(player.PurcahseShopItem(SHOP_SECRETE_1, 5, kGood, price, goods));
    EXPECT_TRUE(player.PurcahseShopItem(SHOP_SECRETE_1, 0, kGood, price, goods));
    // What is paid comes back negative and what is received positive.
    EXPECT_EQ(price, (ST_Point{POINT_CRYSTAL, -30, 0}));
    EXPECT_EQ(goods, (ST_Point{POINT_ITEM, 3, kGood}));
    EXPECT_FALSE(player.PurcahseShopItem(SHOP_SECRETE_1, 0, kGood, price, goods));
    EXPECT_EQ(held(kGood), 3);

    // 3 + 9995 makes 9998 held, and another bundle would bring the stack to 10001.
    player.grant(POINT_ITEM, 9995, kGood);
    EXPECT_FALSE(player.PurcahseShopItem(SHOP_SECRETE_1, 2, kGood, price, goods)) << "no room for three";
    // Makes room again, so that the next refusal is due to the closing time, which itself already
    // counts as closed.
    player.pay(POINT_ITEM, 100, kGood);
    now += 100;
    EXPECT_FALSE(player.PurcahseShopItem(SHOP_SECRETE_1, 2, kGood, price, goods)) << "closed";
    EXPECT_EQ(player.purse.crystals, 9970);
}

TEST_F(Shops, SalesMayCoverOneSlotAndNeverGiveAway)
{
    EXPECT_EQ(priceOf(2), 30);
    // Half price on slot 3 alone; without the second parameter, as below, the sale reaches the
    // other slots too.
    activate(36, 50, 3);
    EXPECT_EQ(priceOf(2), 30);
    EXPECT_EQ(priceOf(3), 15);
    events.EventClear();
    activate(36, 50);
    EXPECT_EQ(priceOf(2), 15);
    // The discount applies to the unit price, which stops at 1: three units still cost 3, not half
    // of that.
    EXPECT_EQ(priceOf(1), 3);
}

TEST_F(Shops, ARefreshIsPaidForWithItsNewList)
{
    // The table row for the first refresh, read here so that the test follows the table's price.
    const CUnitRefreshInfo& next =
        *player.GetShopRefreshInfoMgr()->getShopRefreshInfo(SHOP_SECRETE_1)->getURefreshInfo(1);
    ASSERT_EQ(next.getPointType(), POINT_CRYSTAL);
    ST_ShopData fresh;
    fresh.shopType = SHOP_SECRETE_1;
    fresh.goodsCount = 17;
    ST_Point price;
    EXPECT_FALSE(player.Client_RefreshShopData(fresh, price)) << "more goods than places";
    EXPECT_FALSE(player.Client_SetShopData(fresh));
    fresh.goodsCount = 1;
    EXPECT_TRUE(player.Client_RefreshShopData(fresh, price));
    // One payment in all: the refused refresh above has cost nothing.
    EXPECT_EQ(player.purse.crystals, 10000 - next.getPoint());
    EXPECT_EQ(player.getTodayShopDataRefreshCount_Secret1(), 1);
    EXPECT_EQ(player.GetShopData(SHOP_SECRETE_1)->goodsCount, 1);
    fresh.shopType = SHOP_TYPE_COUNT;
    EXPECT_FALSE(player.Client_RefreshShopData(fresh, price));
}

TEST_F(Shops, SecretShopsOpenForGoodWithThePrivilege)
{
    int crystals = 0;
    // The VIP privilege hangs on the charged crystals, while the opening itself is paid from the
    // ordinary ones.
    player.purse.chargedCrystals = 0;
    EXPECT_FALSE(player.SecretShopOpen(SHOP_SECRETE_2, crystals));
    player.purse.chargedCrystals = 180000;
    EXPECT_TRUE(player.SecretShopOpen(SHOP_SECRETE_2, crystals));
    EXPECT_EQ(player.purse.crystals, 10000 - crystals);
    EXPECT_FALSE(player.SecretShopOpen(SHOP_SECRETE_2, crystals));
    EXPECT_FALSE(player.SecretShopOpen(SHOP_PVP, crystals));
}

TEST_F(Shops, ShopsOfMedalsDrawTheirOwnPrices)
{
    ST_Point price;
    std::time_t close = 0;
    ASSERT_TRUE(player.MakeShopData(SHOP_TOWER, false, false, price, close));
    const ST_ShopData& shop = *player.GetShopData(SHOP_TOWER);
    // The goods are drawn, so just their common traits can be checked, and an empty list would
    // pass the loop unchecked.
    ASSERT_GT(shop.goodsCount, 0);
    EXPECT_GT(close, now);
    for (int i = 0; i < shop.goodsCount; ++i) {
        EXPECT_EQ(shop.goods[i].priceType, POINT_TOWER_MEDAL);
        EXPECT_GT(int{shop.goods[i].unitPrice}, 0);
    }
}

class Summons : public SampleWorldPlayer {
protected:
    Summons()
    {
        player.setGachaInfoMgr(&definitions);
        for (std::uint8_t type = 1; type <= 6; ++type)
            definitions.RegisterGachaCategory(
                {.category = type, .freeCoolTime = 300, .pointType = POINT_CRYSTAL, .price = 100, .tenPrice = 900});
    }
    CGachaInfoMgr definitions;
};

TEST_F(Summons, FreeDrawsNeedACountAndATime)
{
    ST_Point price;
    EXPECT_FALSE(player.CanRunGacha(1, false, price)) << "none left";
    player.gacha.freeCount = 1;
    // The cool time is 300 seconds: 299 are too few, and the next second makes the draw free. A
    // draw of ten is not covered by it.
    player.gacha.freeTime1 = now - 299;
    EXPECT_FALSE(player.CanRunGacha(1, false, price));
    ++now;
    EXPECT_TRUE(player.CanRunGacha(1, false, price));
    EXPECT_FALSE(player.CanRunGacha(1, true, price));
    EXPECT_TRUE(player.CanRunGacha(3, false, price));
    EXPECT_EQ(price, ST_Point{});

    player.purse.crystals = 899;
    EXPECT_TRUE(player.CanRunGacha(2, false, price));
    EXPECT_FALSE(player.CanRunGacha(2, true, price));
    // The price is reported even when 899 crystals cannot pay the 900.
    EXPECT_EQ(price, (ST_Point{POINT_CRYSTAL, 900, 0}));
    EXPECT_TRUE(player.CanRunGacha(GACHA_VIP, false, price));
    player.purse.chargedCrystals = 0;
    EXPECT_FALSE(player.CanRunGacha(GACHA_VIP, false, price));
}

TEST_F(Summons, TheTutorialGivesEachHeroOnce)
{
    player.gacha.freeCount = 5;
    EXPECT_TRUE(player.GachaTutorialCleared(1, 10, 7, 8));
    EXPECT_FALSE(player.GachaTutorialCleared(1, 11, 7, 8));
    // The refused second call has used up no free draw.
    EXPECT_EQ(player.gacha.freeCount, 4);
    EXPECT_EQ(player.gacha.freeTime1, now);
    EXPECT_EQ(player.GetCharacter(10)->reinforcementRank, 0);

    player.GetCharacter(4)->reinforcementRank = 6;
    EXPECT_TRUE(player.GachaTutorialCleared(4, 4, 7, 8));
    EXPECT_EQ(player.GetCharacter(4)->reinforcementRank, 6) << "a hero already owned keeps its rank";
    // Hero 11, refused in category 1, is still new here and arrives with rank 1, where category 1
    // gave rank 0.
    EXPECT_TRUE(player.GachaTutorialCleared(3, 11, 7, 8));
    EXPECT_EQ(player.GetCharacter(11)->reinforcementRank, 1);
    EXPECT_EQ(int{player.GetCharacter(11)->skillLevels[1]}, 1);
}

}
