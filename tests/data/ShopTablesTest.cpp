/*
 * Checks the shop tables from their XML text to the answers a caller gets: scaled chances, slots
 * for a level, priced goods and expiry times. Each test packs small tables into an archive through
 * the fixture, loads a manager by its path in that archive and then asks it. A refused table shows
 * as false from load, while a question without an answer shows as 0 or a null pointer. Packing has
 * to come before loading, since a manager can find only what the last pack wrote.
 */
#include "data/ItemInfoMgr.h"
#include "data/ShopInfoMgr.h"
#include "data/ShopRefreshInfoMgr.h"
#include "data/ShopSlotInfoMgr.h"
#include "data/TableFixture.h"

namespace {

class ShopTablesTest : public TableFixture {
protected:
    // Wraps the goods in a single shop for levels 1 to 9 and returns what the loader says. Each
    // call replaces the archive and loads into the same m_shops, so a later load in one test must
    // push out the goods of the earlier one.
    bool loadGoods(const std::string& goods, const std::string& type = "NORMAL")
    {
        pack({{"s.xml",
            "<root><ShopInfoGroup type='" + type + "'><ShopInfo id='1' minUserLevel='1' maxUserLevel='9'>" + goods
                + "</ShopInfo></ShopInfoGroup></root>"}});
        return m_shops.load("Kelda/data/s.xml");
    }
    // Sends the chances through a whole load, as candidates of one position, and reads them back
    // as stored. Level 5 lies inside the 1 to 9 written by loadGoods, so the shop is found once
    // the load succeeds.
    std::vector<int> chancesOf(const std::vector<int>& chances)
    {
        std::string goods = "<Goods>";
        for (const int chance : chances)
            goods += "<Candidate slotId='1' Probablility='" + std::to_string(chance) + "'/>";
        // EXPECT rather than ASSERT, because the ASSERT macros return without a value and this
        // function has to return one.
        EXPECT_TRUE(loadGoods(goods + "</Goods>"));
        std::vector<int> scaled;
        const CShopInfo* shop = m_shops.getShopInfoGroup(SHOP_NORMAL)->findShopInfoByLevel(5);
        for (const CShopGoodsCandidate& candidate : shop->getShopGoods(0)->getCandidates())
            scaled.push_back(candidate.getProbability());
        return scaled;
    }

    CShopInfoMgr m_shops;
};

TEST_F(ShopTablesTest, ChancesAreScaledToOneThousand)
{
    // 300 out of a total of 600 becomes 300 * 1000 / 600 = 500.
    EXPECT_EQ(chancesOf({300, 300}), (std::vector<int>{500, 500}));
    // Three times 333 makes 999; the last candidate takes the missing 1, so the sum stays 1000.
    EXPECT_EQ(chancesOf({1, 1, 1}), (std::vector<int>{333, 333, 334}));
    EXPECT_EQ(chancesOf({100, 900}), (std::vector<int>{100, 900}));
    // A total of 0 leaves nothing to divide by, so the chances stay as they are.
    EXPECT_EQ(chancesOf({0, 0}), (std::vector<int>{0, 0}));
}

TEST_F(ShopTablesTest, EachPositionOffersOneSlot)
{
    // One position without a candidate is enough to refuse the table.
    EXPECT_FALSE(loadGoods("<Goods/>"));
    EXPECT_FALSE(loadGoods("", "normal"));
    ASSERT_TRUE(loadGoods("<Goods><Candidate slotId='4' Probablility='1000'/></Goods>"
                          "<Goods><Candidate slotId='5' Probablility='1000'/></Goods>"
                          "<Goods><Candidate slotId='6' Probablility='1000'/></Goods>"));
    std::int32_t slots[3] = {};
    // Three positions fit level 5, but the caller has room for 2: slots 4 and 5 are written and
    // the count is 2, not 3.
    EXPECT_EQ(m_shops.GetShopGoodsSlotIDList(SHOP_NORMAL, 5, slots, 2), 2);
    EXPECT_EQ(slots[1], 5);
    EXPECT_EQ(slots[2], 0) << "nothing past the caller's room";
    // Level 10 is one past maxUserLevel, the table holds no PVP group, and 7 names no group
    // either; all three simply find nothing.
    EXPECT_EQ(m_shops.GetShopGoodsSlotIDList(SHOP_NORMAL, 10, slots, 3), 0);
    EXPECT_EQ(m_shops.GetShopGoodsSlotIDList(SHOP_PVP, 5, slots, 3), 0);
    EXPECT_EQ(m_shops.GetShopGoodsSlotIDList(7, 5, slots, 3), 0);
}

TEST_F(ShopTablesTest, SoulStonesOfSecretSlotsCostCrystals)
{
    // A sellMinProb of 1000 pins the count to sellMin, so the goods below can be expected to hold
    // exactly 3 although sellMax is 5.
    const auto unit = [](int slot, int item) {
        return "<Unit id='" + std::to_string(slot) + "' srcId='" + std::to_string(item)
            + "' sellMin='3' sellMax='5' sellMinProb='1000' probablility='10'/>";
    };
    // A price needs both the slot and the item to fit. Slots 1999 and 2500 sell the same item 9,
    // yet only 2500 costs 40 crystals; slot 2501 sells item 7, which has the same price_cristal
    // but no ucType 9, and costs 0. The row with id -1 must not make the load fail.
    pack({{"slots.xml", "<root>" + unit(1999, 9) + unit(2500, 9) + unit(2501, 7) + unit(-1, 7) + "</root>"},
        {"i.xml",
            "<root><i slItemUniqueNumber='9' ucType='9' price_cristal='40'/><i slItemUniqueNumber='7' "
            "price_cristal='40'/></root>"},
        {"none.xml", "<root/>"}});
    ItemInfoMgr items;
    ASSERT_TRUE(items.load("Kelda/data/i.xml", "Kelda/data/none.xml", "Kelda/data/none.xml"));
    CShopSlotInfoMgr slots;
    ASSERT_TRUE(slots.load("Kelda/data/slots.xml", SHOP_SECRETE_1));
    const std::int32_t ids[] = {1999, 2500, 2501};
    ST_ShopItem goods[3];
    ASSERT_EQ(slots.GetShopSlotItems(SHOP_SECRETE_1, ids, 3, goods, 3, &items), 3);
    const std::pair<int, int> prices[] = {{0, 0}, {POINT_CRYSTAL, 40}, {0, 0}};
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(goods[i].priceType, prices[i].first) << ids[i];
        // The braces copy the field into a temporary, so the macro binds no reference to the
        // member itself, and they refuse to compile if the field ever becomes wider.
        EXPECT_EQ(std::int32_t{goods[i].unitPrice}, prices[i].second) << ids[i];
        EXPECT_EQ(std::int16_t{goods[i].count}, 3);
    }
    // All or nothing: 2500 alone would be found, but the unknown id 1 beside it brings the whole
    // answer down to 0.
    const std::int32_t unknown[] = {2500, 1};
    EXPECT_EQ(slots.GetShopSlotItems(SHOP_SECRETE_1, unknown, 2, goods, 3, &items), 0);
    // The slots were loaded under SHOP_SECRETE_1, so no other shop type sees them.
    EXPECT_EQ(slots.GetShopSlotItems(SHOP_NORMAL, ids, 1, goods, 3, &items), 0);
}

// 2 January 2017, or the day after.
std::time_t at(int hour, int day = 2)
{
    // The zeroed fields give month 0, which is January, and no minutes or seconds; tm_year counts
    // from 1900, so 117 is 2017.
    std::tm time{};
    time.tm_year = 117;
    time.tm_mday = day;
    time.tm_hour = hour;
    // A negative value lets mktime work out daylight saving for the local zone itself.
    time.tm_isdst = -1;
    return std::mktime(&time);
}

TEST_F(ShopTablesTest, ListsExpireAtTheNextRefreshHour)
{
    // Also closes the element, so it has to come last in each refresh row.
    const std::string none =
        " time3='-1' time4='-1' time5='-1' time6='-1' time7='-1' time8='-1' time9='-1' time10='-1'/>";
    pack({{"r.xml",
              "<root><refreshTime><refresh shopType='0' time1='12' time2='18'" + none
                  + "<refresh shopType='3' time1='18' time2='12'" + none
                  + "<refresh shopType='1' vipAlways='4' time1='12' "
                    "time2='-1'"
                  + none
                  + "</refreshTime><shopOpen><open shopType='1' startPercent='10' maxPercent='35' "
                    "increaseRate='2' durationTime='3600' vipOpenPrice='77'/></shopOpen>"
                    "<shopRefresh shopType='0'><refresh count='1' point='10' pointType='3'/><refresh count='2' "
                    "point='20' "
                    "pointType='3'/></shopRefresh></root>"},
        {"bad.xml", "<root><shopRefresh shopType='7'/></root>"}});
    CShopRefreshInfoMgr refresh;
    ASSERT_TRUE(refresh.load("Kelda/data/r.xml"));
    // Only an hour later than now counts: at 12 sharp the answer is 18, and at 19 it is the first
    // hour of the next day. Shop 3 lists 18 before 12 and gets 18 at 11, so hours are tried in
    // table order, not sorted. A close time still ahead means no new list unless keep is set. Shop
    // 1 needs VIP level 4 or openedNow, and openedNow shuts out shop 0.
    const struct {
        const char* name;
        int type;
        std::time_t close;
        int vipLevel;
        bool openedNow, keep;
        std::time_t now;
        bool drawn;
        std::time_t expires;
    } cases[] = {
        {"morning", 0, 0, 0, false, false, at(11), true, at(12)},
        {"on the hour", 0, 0, 0, false, false, at(12), true, at(18)},
        {"evening", 0, 0, 0, false, false, at(19), true, at(12, 3)},
        {"hours as they stand", 3, 0, 0, false, false, at(11), true, at(18)},
        {"still valid", 0, at(12), 0, false, false, at(11), false, 0},
        {"kept", 0, at(12), 0, false, true, at(11), true, at(12)},
        {"VIP level too low", 1, 0, 3, false, false, at(11), false, 0},
        {"VIP level reached", 1, 0, 4, false, false, at(11), true, at(12)},
        {"secret shop opened", 1, 0, 0, true, false, at(11), true, at(12)},
        {"only secret shops open", 0, 0, 0, true, false, at(11), false, 0},
        {"unknown shop", 7, 0, 0, false, false, at(11), false, 0},
    };
    for (const auto& c : cases) {
        // Starts at 1, so the 0 expected in the refused cases proves that the call wrote it.
        std::time_t expires = 1;
        EXPECT_EQ(
            refresh.GetShopCloseDateTimeT(c.type, c.close, c.vipLevel, c.openedNow, c.keep, c.now, expires), c.drawn)
            << c.name;
        EXPECT_EQ(expires, c.expires) << c.name;
    }

    // The start of 10 doubles to 20; the next step would give 40 and is cut to maxPercent, 35. The
    // huge count must end at the same limit without overflowing.
    const std::pair<int, float> percents[] = {{0, 0.f}, {1, 10.f}, {2, 20.f}, {3, 35.f}, {2000000000, 35.f}};
    for (const auto& [n, percent] : percents)
        EXPECT_EQ(refresh.getShopOpenPercent(SHOP_SECRETE_1, n), percent) << n;
    // Unlike the call above, this one takes a percentage, not a count: 15 times the rate of 2 is
    // 30.
    EXPECT_EQ(refresh.GetShopOpenPercent(SHOP_SECRETE_1, 15), 30);
    EXPECT_EQ(refresh.GetShopVIPOpenPriceCrystalFee(SHOP_SECRETE_1), 77);

    const CShopRefreshInfo* prices = refresh.getShopRefreshInfo(SHOP_NORMAL);
    // Refresh counts start at 1, and a count past the last row keeps the last price, so the fifth
    // refresh costs 20 like the second.
    EXPECT_EQ(prices->getURefreshInfo(0), nullptr);
    EXPECT_EQ(prices->getURefreshInfo(1)->getPoint(), 10);
    EXPECT_EQ(prices->getURefreshInfo(5)->getPoint(), 20);
    EXPECT_FALSE(refresh.load("Kelda/data/bad.xml"));
}

}
