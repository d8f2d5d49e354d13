/*
 * Plays visits to the shop, the wagon, the store and the forge against a local server. mine() is
 * the player as the client knows him and theirs() the same player on the server, and
 * expectTheSame() compares the two. A test gives both sides equal means, opens a screen, presses
 * buttons and calls play() to let requests and replies go through before it checks. Results that
 * can take longer are awaited with playUntil(), which must succeed because the next presses act on
 * the popup it waits for.
 */
#include "LiveKit.h"

#include "app/DesktopDevice.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "game/system/items/ForgeLayer.h"
#include "game/system/items/StoreLayer.h"
#include "platform/JavaEvent.h"
#include "player/Player.h"

class TradeRoad : public LiveKit {
protected:
    // Makes the same change on both sides without a packet. Changing just one would make
    // expectTheSame() fail for a reason that has nothing to do with the trade.
    void both(const std::function<void(Player&)>& change)
    {
        change(mine());
        change(theirs());
    }
    // Grants count pieces each of the first few items of a type, going up by id, so both sides get
    // the same ones. If fewer kinds exist below 6000, fewer are given.
    static void give(Player& player, int type, int kinds, int count)
    {
        for (int id = 1; id < 6000 && kinds > 0; ++id)
            if (const ST_ItemInfo* item = player.GetItemInfoMgr()->GetItemInfo(id); item && item->ucType == type) {
                player.grantUpToCap(POINT_ITEM, count, id);
                --kinds;
            }
    }
};

// Junk is sold, new goods are paid for, one is bought.
TEST_F(TradeRoad, AVisitToTheShop)
{
    signIn();
    both([](Player& player) {
        give(player, 7, 12, 3);
        player.purse.gameMoney = 10000000;
        player.purse.crystals = 10000;
    });
    open<StoreLayer, SCENE_STORE>("0");
    play();
    // The junk is sold in two goes, each with its own popup, and after the second no popup may be
    // left.
    for (int sale = 0; sale < 2; ++sale) {
        ASSERT_EQ(popupName(), "PopupCellItem.xml") << "sale " << sale;
        press(22007012);
        play();
    }
    EXPECT_EQ(popupName(), "");
    expectTheSame();

    // The stock is renewed first and the purchase made from the new goods, so both sides must
    // agree on these too.
    press(4007002);
    play();
    look("shop_refresh");
    press(22007002);
    play();
    EXPECT_EQ(mine().shops.refreshCounts[0], 1);
    EXPECT_EQ(theirs().shops.refreshCounts[0], 1);
    pressInRow({10000, 10000, 500000}, 0, 3007002);
    play();
    look("shop_buy");
    press(22007008);
    play();
    EXPECT_TRUE(mine().GetShopData(0)->goods[0].isSold);
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    expectTheSame();
}

// A trader whom a player met after a battle has goods until he leaves, and new ones for whoever pays.
TEST_F(TradeRoad, AVisitToTheWagon)
{
    signIn(server::Beginning::Newcomer);
    both([](Player& player) { player.purse.crystals = 1000; });
    const auto leaves = static_cast<std::int32_t>(Player::getCurrentTimeT() + 1800);
    // Only the server is told of the trader, who leaves in 1800 seconds, half an hour. The data
    // load that follows is how the client hears of him.
    local->world.find(mine().profile.uniqueNumber)->foundShopEnds[0] = leaves;
    hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    play();
    open<StoreLayer, SCENE_STORE>("1");
    // Each round checks what the one before has paid for: 1000 crystals at the start, 990 after
    // one renewal at 10. The time the trader leaves must not change with new goods.
    for (const int crystals : {1000, 990}) {
        play();
        EXPECT_GT(mine().GetShopData(SHOP_SECRETE_1)->goodsCount, 0);
        EXPECT_EQ(int{mine().GetShopData(SHOP_SECRETE_1)->closeTime}, leaves);
        EXPECT_EQ(mine().purse.crystals, crystals);
        EXPECT_EQ(theirs().purse.crystals, crystals);
        press(4007002);
        press(22007002);
    }
    look("wagon_stocked");
}

// What is paid for with money comes, and is sold once where it can be had once.
TEST_F(TradeRoad, AVisitToTheStore)
{
    signIn();
    app->createView("store", {16, 9}, false); // without one it isn't heard
    connectDesktopDevice();
    open<AbsLayer, SCENE_SYSTEM>();
    layer().makeChargeCrystalPopup("Normal");
    play();
    constexpr std::uint8_t kGiftNews = 1;
    // Clears the mailbox news, so that a value above zero at the end can only come from the
    // purchases.
    layouts().set_RES_MAINSTATUS_CHANGE_CHECK(kGiftNews, 0);
    // A reference into the server's world, so that new mail shows up here without another lookup.
    const auto& gifts = local->world.find(mine().profile.uniqueNumber)->gifts;
    const struct {
        const char* product;
        std::size_t gifts;
        // The rise in charged crystals expected from this purchase, not the total. The pass adds
        // 100 the first time and 0 the second, while the crystals add 10 each time.
        int vipPoints;
    } purchases[] = {{"kelda.package.start", 1, 50}, {"kelda.package.week", 1, 100}, {"kelda.pass.level", 0, 100},
        {"kelda.pass.level", 0, 0}, {"kelda.crystal.1", 0, 10}, {"kelda.crystal.1", 0, 10}};
    for (const auto& each : purchases) {
        SCOPED_TRACE(each.product);
        // Taken before each purchase because the counts run on from one product to the next.
        const std::size_t mails = gifts.size();
        const int points = theirs().purse.chargedCrystals;
        hub->SetPurchaseProductId(each.product);
        layer().buyCrystal();
        play();
        EXPECT_EQ(gifts.size(), mails + each.gifts);
        EXPECT_EQ(theirs().purse.chargedCrystals, points + each.vipPoints);
        EXPECT_EQ(mine().purse.chargedCrystals, theirs().purse.chargedCrystals);
        expectTheSame();
    }
    // The pass and the crystals send no mail, so the last one is from the weekly package.
    EXPECT_EQ(gifts.back().pointCount, 2);
    EXPECT_GT(int{layouts().get_RES_MAINSTATUS_CHANGE_CHECK(kGiftNews).value}, 0) << "the mailbox has a red dot";
    // Undoes connectDesktopDevice(), so that the device isn't called after the test.
    setJavaSide(nullptr);
}

// What the fires ask for is what they take, whoever the stones belong to.
TEST_F(TradeRoad, EachFireTakesWhatItShows)
{
    signIn();
    const CharacterInfoMgr& heroes = *mine().GetCharacterInfoMgr();
    // A stone of an ordinary hero and one of the first premium hero found, so that the price is
    // tried with both sorts.
    const int common = heroes.GetCharacterInfo(9)->slSoulUniqueNumber;
    int rare = 0;
    for (int id = 1; id < 100 && rare == 0; ++id)
        if (const ST_CharacterInfo* hero = heroes.GetCharacterInfo(id); hero && hero->ucpremium)
            rare = hero->slSoulUniqueNumber;
    both([&](Player& player) {
        // Empties the bag first, so that the two stones are all there is to choose from.
        player.items().init();
        for (const int stone : {common, rare})
            player.grantUpToCap(POINT_ITEM, 20, stone);
        player.purse.level = 60;
        player.purse.gameMoney = 10000000;
        player.purse.crystals = 10000;
    });
    open<ForgeLayer, SCENE_FORGE>();
    press(2007006);
    for (const int fire : {0, 1}) {
        SCOPED_TRACE(fire);
        for (const int stone : {4007002, 4007004, 4007004})
            pressInRow({10000, 10000, 20000, 40000, 500000}, 0, stone);
        // Reads a price from the fire's own panel: 50000 for fire 0 and 60000 for fire 1. The
        // commas are taken out because atoi() stops at the first one and would read "12,500" as
        // 12.
        const auto shown = [&](int label) {
            std::string text = textAt({10000, 10000, 20000, (fire + 5) * 10000, label});
            std::erase(text, ',');
            return std::atoi(text.c_str());
        };
        // What should be left is worked out before the press, while the purse is still full and
        // the prices are on show.
        const auto gold = mine().purse.gameMoney - shown(9000);
        const auto crystals = mine().purse.crystals - shown(9001);
        look(fire ? "melt_great" : "melt_small");
        press(2007008 + fire);
        press(22007002);
        ASSERT_TRUE(playUntil([&] { return popupName() == "ForgeSoulStoneDivideResultPopup.xml"; }));
        play();
        EXPECT_EQ(mine().purse.gameMoney, gold);
        EXPECT_EQ(mine().purse.crystals, crystals);
        EXPECT_EQ(theirs().purse.crystals, crystals);
        expectTheSame();
        // Closes the result, so that the second round can reach the stones again.
        press(22007001);
        play();
    }
}

// Soul stones become Powernite, and that goes into a weapon and its powers.
TEST_F(TradeRoad, ADayAtTheForge)
{
    signIn();
    // The id is taken once from the client and used on both sides, so that the same hero is
    // prepared on each.
    const int hero = mine().characters().GetCharacterList()[0].id;
    both([hero](Player& player) {
        give(player, 9, 5, 20);
        // Enough of everything, so that no step fails for want of goods, gold, crystals or level.
        give(player, 13, 5, 500);
        player.purse.level = 60;
        player.purse.gameMoney = 10000000;
        player.purse.crystals = 10000;
        ST_Character& smithy = *player.GetCharacter(hero);
        smithy.level = 99;
        smithy.star = 5;
        smithy.reinforcementRank = 10;
        smithy.weaponLevel = 2;
    });
    open<ForgeLayer, SCENE_FORGE>();
    play();
    press(2007006);
    // Row 0 is pressed three times, which puts three stones into the fire.
    for (int i = 0; i < 3; ++i)
        pressInRow({10000, 10000, 20000, 40000, 500000}, 0, 4007002);
    press(2007009);
    play();
    press(22007002);
    ASSERT_TRUE(playUntil([&] { return popupName() == "ForgeSoulStoneDivideResultPopup.xml"; }));
    play();
    expectTheSame();
    press(22007001);
    play();

    // Leaves the melting page for the weapon's; the hero is then picked from a list before
    // Powernite can be added.
    press(2007007);
    press(2007002);
    play();
    pressInRow({550000}, 0, 5007002);
    play();
    pressInRow({10000, 10000, 30000, 40000, 500000}, 0, 4007002);
    press(2007011);
    play();
    press(22007002);
    ASSERT_TRUE(playUntil([&] { return popupName() == "ForgeWeaponUpgradeResultPopup.xml"; }));
    play();
    look("forge_outcome");
    press(22007001);
    play();
    // The weapon's powers come after its upgrade, on the same hero, so the result popup has to be
    // closed first.
    press(2007010);
    play();
    pressInRow({30000, 560000}, 0, 22007003);
    play();
    press(22007002);
    ASSERT_TRUE(playUntil([&] { return popupName() == "ForgeWeaponOptionUpgradeResultPopup.xml"; }));
    look("forge_power");
    play();
    // The last comparison covers melting, upgrade and power together, after play() has let the
    // final replies through.
    expectTheSame();
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
}
