/*
 * Tests the item table and what is worked out from it: stars from experience, prices by edition,
 * composite parts, special items by kind and draws from random boxes. A test passes bare records
 * to load, which wraps them as the three files the manager reads, and then asks m_items. Box
 * chances need a further call to UpdateItemRandomBoxProbability before the draws.
 */
#include "data/ItemInfoMgr.h"
#include "data/TableFixture.h"
#include "lib/Edition.h"

namespace {

class ItemInfoMgrTest : public TableFixture {
protected:
    // Builds a new manager each time, so nothing carries over from an earlier load, and record
    // pointers from the earlier manager must not be used any more.
    bool load(const std::string& items, const std::string& steps = "", const std::string& boxes = "")
    {
        pack({{"i.xml", "<root>" + items + "</root>"}, {"s.xml", "<root>" + steps + "</root>"},
            {"b.xml", "<root>" + boxes + "</root>"}});
        m_items = std::make_unique<ItemInfoMgr>();
        return m_items->load("Kelda/data/i.xml", "Kelda/data/s.xml", "Kelda/data/b.xml");
    }

    std::unique_ptr<ItemInfoMgr> m_items;
};

TEST_F(ItemInfoMgrTest, EquipmentGainsStarsByExperience)
{
    ASSERT_TRUE(load("<i slItemUniqueNumber='1' ucRank='2' ucMaxReinforcementRank='3' slPower='5' slPower2='2'/>"
                     "<i slItemUniqueNumber='2' ucRank='0' ucMaxReinforcementRank='3'/>"
                     "<i slItemUniqueNumber='3' ucRank='2' ucMaxReinforcementRank='99'/>"
                     "<i slItemUniqueNumber='4' ucRank='9' ucMaxReinforcementRank='3'/>",
        "<s ucRank='2' ssNeedExp1='10' ssNeedExp2='20' ssNeedExp3='30' ssNeedExp4='1' ssNeedExp5='1'/>"
        "<s ucRank='200' ssNeedExp1='1'/>"));
    // The steps of 10, 20 and 30 add up, so the stars of item 1 come at 10, 30 and 60, and its own
    // maximum stops it at 3. Item 3 allows 99 but there are only five steps. Items 2 and 4 have
    // ranks without a step record and stay at 0, as does the unknown item 77.
    const struct {
        int id, exp, stars;
    } cases[] = {{1, 0, 0}, {1, 9, 0}, {1, 10, 1}, {1, 29, 1}, {1, 30, 2}, {1, 60, 3}, {1, 30000, 3}, {2, 60, 0},
        {3, 30000, 5}, {4, 30000, 0}, {77, 60, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(m_items->GetEquipItemStarRank(c.id, c.exp), c.stars) << c.id << " with " << c.exp;
    EXPECT_EQ(m_items->GetItemStat_ByType(STAT_POWER, 1), 5);
    // This is the gain alone, 3 stars * 2, without the base power of 5.
    EXPECT_EQ(m_items->GetItemPlusStat_ByType(STAT_POWER, 1, 3), 6);
    EXPECT_EQ(m_items->GetItemStat_ByType(STAT_COUNT, 1), 0);
}

TEST_F(ItemInfoMgrTest, ThePriceFollowsRankTypeAndEdition)
{
    // The expected number is both the point type and the price, because the records price an item
    // at 3 in type 3 and at 4 in type 4. A 0 means the item has no price. At rank 3 and type 0,
    // the step from level 64 to 65 changes the answer in the global edition only.
    const struct {
        int rank, type, level, globalType, homeType;
    } cases[] = {
        {0, 7, 1, 3, 3},
        {0, 9, 1, 4, 4},
        {1, 9, 1, 3, 3},
        {1, 8, 1, 4, 4},
        {2, 5, 1, 4, 4},
        {2, 6, 1, 3, 3},
        {3, 1, 1, 3, 3},
        {3, 0, 64, 4, 4},
        {3, 0, 65, 3, 4},
        {4, 3, 1, 3, 4},
        {4, 1, 1, 3, 3},
        {5, 1, 1, 0, 0},
    };
    const bool edition = IS_GLOBAL_VERSION;
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "rank " << c.rank << " type " << c.type << " level " << c.level);
        ASSERT_TRUE(
            load("<i slItemUniqueNumber='1' price_cristal='3' price_gamemoney='4' ucRank='" + std::to_string(c.rank)
                + "' ucType='" + std::to_string(c.type) + "' slEquipMinLevel='" + std::to_string(c.level) + "'/>"));
        for (const bool global : {true, false}) {
            IS_GLOBAL_VERSION = global;
            // Both outputs start at 0, so after a refusal any other value would have come from the
            // call.
            std::uint8_t pointType = 0;
            std::int32_t price = 0;
            const int expected = global ? c.globalType : c.homeType;
            EXPECT_EQ(m_items->GetPriceInfo(1, pointType, price), expected != 0);
            EXPECT_EQ(pointType, expected);
            EXPECT_EQ(price, expected);
        }
    }
    IS_GLOBAL_VERSION = edition;
}

TEST_F(ItemInfoMgrTest, CompositeItemsNeedTheirParts)
{
    const std::string part = "<i slItemUniqueNumber='7' ucNeedCount='20'/>";
    ASSERT_TRUE(load("<i slItemUniqueNumber='1' ucPartCount='1' slItemUniqueNumberPart1='7'"
                     " slItemUniqueNumberPart2='99'/>"
        + part));
    EXPECT_EQ(m_items->GetItemInfo(1)->partCounts[0], 20) << "a part may follow later in the file";
    EXPECT_EQ(m_items->GetItemTargetItemSize(7), 1);
    EXPECT_EQ(m_items->GetItemTargetItem(7, 0), 1);
    EXPECT_EQ(m_items->GetItemTargetItem(7, 1), 0);
    EXPECT_EQ(m_items->GetItemTargetItem(99, 0), 1) << "a part beyond the count is only indexed";

    // The count promises two parts but the record names one, which refuses the table. So does a
    // part that has no item record. A count of 6 is different: it loads and reads as 0 parts.
    EXPECT_FALSE(load("<i slItemUniqueNumber='1' ucPartCount='2' slItemUniqueNumberPart1='7'/>" + part));
    EXPECT_FALSE(load("<i slItemUniqueNumber='1' ucPartCount='1' slItemUniqueNumberPart1='8'/>" + part));
    ASSERT_TRUE(load("<i slItemUniqueNumber='1' ucPartCount='6'/>"));
    EXPECT_EQ(m_items->GetItemInfo(1)->ucPartCount, 0);
}

TEST_F(ItemInfoMgrTest, SpecialItemsAreFoundByKind)
{
    // Several items share a type here, and the lookups by type give the first of them in the file.
    ASSERT_TRUE(load("<i slItemUniqueNumber='1' ucType='5'/><i slItemUniqueNumber='2' ucType='5'/>"
                     "<i slItemUniqueNumber='3' ucType='12'/><i slItemUniqueNumber='4' ucType='12'/>"
                     "<i slItemUniqueNumber='5' ucType='13' ucRank='3'/><i slItemUniqueNumber='6' ucType='6'/>"
                     "<i slItemUniqueNumber='8' ucType='14'/>"));
    EXPECT_EQ(m_items->GetTicketItemUniqueNumber(5), 1);
    EXPECT_EQ(m_items->GetTicketItemUniqueNumber(12), 3);
    EXPECT_EQ(m_items->GetTicketItemUniqueNumber(11), 2) << "the last plain ticket stands in";
    EXPECT_EQ(m_items->GetWeaponUpgradeItemUniqueNumber(3), 5);
    // Kinds without a match give 0 and not an error: there is one item of type 6, so place 1 is
    // empty.
    EXPECT_EQ(m_items->GetCharacterExpUpItemUniqueNumber(0), 6);
    EXPECT_EQ(m_items->GetCharacterExpUpItemUniqueNumber(1), 0);
    EXPECT_EQ(m_items->GetChangeableSoulStoneUniqueNumber(), 8);
    EXPECT_TRUE(m_items->IsSameTypeItem(12, 4));
    EXPECT_TRUE(m_items->IsSameRankItem(3, 5));
    EXPECT_FALSE(m_items->IsSameRankItem(3, 4));
}

TEST_F(ItemInfoMgrTest, ARandomBoxDrawsByItsChances)
{
    ASSERT_TRUE(load("", "",
        "<b siItemUniqueNumber='9' ssProbability='2500' ucPointType='3' siPointValue='1'/>"
        "<b siItemUniqueNumber='9' ssProbability='2500' ucPointType='3' siPointValue='2'/>"
        "<b siItemUniqueNumber='9' ssProbability='5000' ucPointType='1' siPointValue='3' siPointParam='40'/>"));
    EXPECT_TRUE(m_items->UpdateItemRandomBoxProbability());
    // The chances must not be added up a second time, or the draws below would shift.
    EXPECT_TRUE(m_items->UpdateItemRandomBoxProbability()) << "again changes nothing";
    // The chances run up to 2500, 5000 and 10000, and a roll belongs to the first entry whose
    // running sum is above it. So 2499 still gives the first and 2500 the second. A roll of 10000
    // is past the end and gives the first entry.
    const struct {
        long roll;
        int value;
    } cases[] = {{0, 1}, {2499, 1}, {2500, 2}, {5000, 3}, {9999, 3}, {10000, 1}};
    for (const auto& c : cases)
        EXPECT_EQ(int {m_items->GetRandomBoxItemInfo(9, c.roll)->value}, c.value) << c.roll;
    EXPECT_EQ(m_items->GetRandomBoxItemInfo(8, 0), nullptr);

    // A box whose chances add up to 2500 instead of 10000 loads, and only the update reports it.
    ASSERT_TRUE(load("", "", "<b siItemUniqueNumber='9' ssProbability='2500'/>"));
    EXPECT_FALSE(m_items->UpdateItemRandomBoxProbability());
}

}
