/*
 * Trades chosen materials and a crystal price for a reward, and checks the result codes: 1 for
 * done or allowed, 2 outside the offer's time, 3 when the choice does not match or the price
 * cannot be paid, 5 when the limit is used up. The exchange helper stores the offer, puts the
 * choice into player.selections and then calls Player::Exchange, which reads both. Prices are kept
 * apart from the offer, one row per exchange number.
 */
#include "GrowthWorld.h"
#include "data/ExchangeInfoMgr.h"

class Exchanges : public GrowthWorld {
protected:
    static constexpr std::int64_t kOffer = 3;

    // Any ten units for a sword, and crystals that rise with each exchange.
    ST_ExchangeInfo_Client anyTen() const
    {
        ST_ExchangeInfo_Client offer;
        offer.id = kOffer;
        offer.kind = 1;
        offer.limit = 2;
        offer.materialCount = 1;
        // Item 0 stands for any item, and the ten units may be spread over several entries, such
        // as 4 ores and 6 straps.
        offer.materials[0] = {POINT_ITEM, 10, 0};
        return offer;
    }

    int exchange(const ST_ExchangeInfo_Client& offer, std::vector<ST_Point> materials)
    {
        offers.SetExchangeInfo(kOffer, offer);
        player.selections.exchangeMaterials = std::move(materials);
        ST_Point cost;
        return player.Exchange(kOffer, offers, cost, {ST_Point{POINT_ITEM, 1, kSword}});
    }

    CExchangeInfoMgr offers;
};

TEST_F(Exchanges, TakeExactlyWhatTheyAskForAndNothingWhenRefused)
{
    offers.SetExchangeCostInfo(kOffer, {kOffer, 1, {POINT_CRYSTAL, 100, 0}});
    offers.SetExchangeCostInfo(kOffer, {kOffer, 2, {POINT_CRYSTAL, 300, 0}});
    give({{kOre, 12}, {kStrap, 12}});
    const auto before = bag();
    const ST_Point ores{POINT_ITEM, 4, kOre};
    const ST_Point straps{POINT_ITEM, 6, kStrap};

    EXPECT_EQ(exchange(anyTen(), {}), 3);
    // 4 + 5 is one short of the ten asked for.
    EXPECT_EQ(exchange(anyTen(), {ores, {POINT_ITEM, 5, kStrap}}), 3);
    EXPECT_EQ(exchange(anyTen(), {ores, {POINT_ITEM, 6, kPlate}}), 3) << "not held";
    EXPECT_EQ(exchange(anyTen(), {{POINT_ITEM, 5, kPlate}, {POINT_ITEM, 5, kPlate}}), 3);
    player.purse.crystals = 99;
    EXPECT_EQ(exchange(anyTen(), {ores, straps}), 3);
    EXPECT_EQ(bag(), before);

    player.purse.crystals = 400;
    EXPECT_EQ(exchange(anyTen(), {ores, straps}), 1);
    EXPECT_EQ(exchange(anyTen(), {ores, straps}), 1);
    // After two exchanges the crystals, the straps and the limit of 2 are all used up. Code 3 now
    // and code 5 once 300 crystals are back show the order of the checks: price first, then limit,
    // then the materials held.
    EXPECT_EQ(exchange(anyTen(), {ores, straps}), 3) << "no crystals left";
    player.purse.crystals = 300;
    EXPECT_EQ(exchange(anyTen(), {ores, straps}), 5);
    EXPECT_EQ(bag(), (std::map{std::pair{kSword, 2}, {kOre, 4}}));

    player.InitExchangeCount();
    EXPECT_EQ(exchange(anyTen(), {ores, straps}), 5) << "the limit outlives the day";
}

TEST_F(Exchanges, TheCostMayBeOfTheSameKindAsAMaterial)
{
    offers.SetExchangeCostInfo(kOffer, {kOffer, 1, {POINT_CRYSTAL, 60, 0}});
    ST_ExchangeInfo_Client offer = anyTen();
    offer.kind = 3;
    offer.limit = 0;
    offer.materials[0] = {POINT_CRYSTAL, 50, 0};
    // Price and material are both crystals and have to be added: 109 covers 60 and 50 one by one,
    // but not the 110 they make together.
    player.purse.crystals = 109;
    EXPECT_EQ(exchange(offer, {{POINT_CRYSTAL, 50, 0}}), 3);
    EXPECT_EQ(player.purse.crystals, 109);
    player.purse.crystals = 110;
    EXPECT_EQ(exchange(offer, {{POINT_CRYSTAL, 50, 0}}), 1);
    EXPECT_EQ(player.purse.crystals, 0);
    EXPECT_EQ(player.GetExchangeCount(kOffer), 0) << "only limited offers are counted";
}

TEST_F(Exchanges, OfFourFixedThingsTakeThree)
{
    give({{kOre, 9}, {kStrap, 9}, {kPlate, 9}});
    ST_ExchangeInfo_Client offer = anyTen();
    offer.kind = 3;
    // Four materials are listed and three chosen ones suffice; the 500 crystals in the fourth
    // place are not asked for.
    offer.materialCount = 4;
    const ST_Point things[] = {{POINT_ITEM, 1, kOre}, {POINT_ITEM, 2, kStrap}, {POINT_ITEM, 3, kPlate}};
    std::copy(std::begin(things), std::end(things), offer.materials);
    offer.materials[3] = {POINT_CRYSTAL, 500, 0};
    EXPECT_EQ(exchange(offer, {std::begin(things), std::end(things)}), 1);
    EXPECT_EQ(bag(), (std::map{std::pair{kSword, 1}, {kOre, 8}, {kStrap, 7}, {kPlate, 6}}));
}

TEST_F(Exchanges, RunWithinTheirTime)
{
    const struct {
        int start, end, code;
    } cases[] = {{0, 0, 1}, {0, -9, 1}, {1, 9, 2}, {-9, -1, 2}, {-9, 9, 1}};
    // An offset of 0 leaves that time unset. Without a start the end is ignored, so {0, -9} is
    // still open. No ore is given here, yet CanExchange answers 1: it does not look at whether the
    // chosen items are held.
    for (const auto& c : cases) {
        ST_ExchangeInfo_Client offer = anyTen();
        offer.startTime = c.start ? static_cast<std::int32_t>(now + c.start) : 0;
        offer.endTime = c.end ? static_cast<std::int32_t>(now + c.end) : 0;
        offers.SetExchangeInfo(kOffer, offer);
        player.selections.exchangeMaterials = {{POINT_ITEM, 10, kOre}};
        ST_Point cost;
        EXPECT_EQ(player.CanExchange(kOffer, offers, cost), c.code) << c.start << " " << c.end;
    }
}
