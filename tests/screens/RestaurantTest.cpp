/*
 * Cooks, warms up and eats dishes, and trades things for rewards in the same screen. The server is
 * played by hand: a test checks the request, makes the change to the player that the answer stands
 * for, and then tells the answer so that the screen shows it. The order matters, because the
 * answers to cooking carry ids and not the new state of the bag. Time is the fixture's own
 * variable, and a short step afterwards lets the screen notice that it has moved.
 */
#include "data/ItemInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "game/system/social/RestaurantLayer.h"
#include "lib/PacketWriter.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

class RestaurantTest : public ScreenKit {
protected:
    RestaurantTest()
    {
        // The lambda holds this fixture's address, so the destructor has to remove it before the
        // object is gone.
        CLocalTimer::setDeviceClock([this] { return now; });
        enterWorld();
        hub->setRegionString("us");
        signIn(77, 88);
        me().purse.level = 40;
        me().purse.gameMoney = 5000000;
        connectToGame();
    }
    ~RestaurantTest() override { CLocalTimer::setDeviceClock(nullptr); }

    Player& me() { return *hub->GetPlayer(); }
    // Returns a reference into the recipe table without a check, so the food must exist there.
    const ST_RestaurantFoodInfo& recipe(int food)
    {
        return *me().GetRestaurantFoodInfoMgr()->GetRestaurantFoodInfo(food);
    }
    void fillBag(int food, int times = 1)
    {
        // A recipe has six ingredients. The amounts come from the table, so the bag holds just
        // enough for the given number of dishes.
        for (int i = 0; i < 6; ++i)
            me().grantUpToCap(
                POINT_ITEM, recipe(food).ssNeedItemCount[i] * times, recipe(food).siNeedItemUniqueNumber[i]);
    }
    std::time_t now = 1700000000;
};

TEST_F(RestaurantTest, ADishIsCookedAndEaten)
{
    open<RestaurantLayer, SCENE_RESTAURANT>();
    fillBag(1);
    press(2007002);
    look("chef");
    pressInRow({10000, 550000}, 0, 22007002);
    look("food");
    press(22007002);
    look("ingredient");
    press(22007007);
    EXPECT_EQ(sentIds(), "399 ");
    // One ingredient, in slot 0, is put in by hand first. The quick start afterwards has to make
    // do with the five that remain.
    me().Use_Item_ForRestaurantFood(1, 0);
    tell(reply::FoodIngredientUsed, PacketWriter().i32(1).i32(1).u8(0));
    EXPECT_TRUE(isShown({20000, 10000, 8001}));

    press(22007008); // the other five come from the bag
    look("costs");
    press(22007904);
    EXPECT_EQ(sentIds(), "403 ");
    ASSERT_TRUE(me().Quick_CookingStart_RestaurantFood(1));
    tell(reply::FoodCookedQuickly, PacketWriter().i32(1).i32(1));
    EXPECT_EQ(popupName(), "RestaurantChefPopup.xml");
    step(1.2);
    look("cooking");

    // The button in the row changes with the state of the dish: 22007002 chooses one, 22007003
    // takes a finished one and 22007004 deals with a spoiled one.
    now += recipe(1).completeSeconds; // to the second
    step(1.2);
    EXPECT_TRUE(RestaurantLayer::hasNotiFood());
    pressInRow({10000, 550000}, 0, 22007003);
    look("reward");
    press(22007003);
    EXPECT_EQ(sentIds(), "405 ");
    ASSERT_TRUE(me().RestaurantFood_RewardReceive(1, POINT_STAMINA));
    tell(reply::FoodReceived, PacketWriter().i32(1).i32(1).u8(POINT_STAMINA));
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    look("eaten");
}

TEST_F(RestaurantTest, ASpoiledDishIsWarmedUpOrThrownAway)
{
    fillBag(1);
    me().Quick_CookingStart_RestaurantFood(1);
    open<RestaurantLayer, SCENE_RESTAURANT>();
    press(2007002);
    // The dish spoils once the cooking time and the time for fetching it have both passed, to the
    // second.
    now += recipe(1).completeSeconds + recipe(1).getLimitSeconds;
    step(1.2);
    pressInRow({10000, 550000}, 0, 22007004);
    press(22007003); // too few crystals
    EXPECT_EQ(sentIds(), "");
    // The attempt to pay sent nothing. Popups are cleared and the dish is opened again, so that
    // the other choice starts afresh.
    layer().clearPopup();
    press(2007002);
    pressInRow({10000, 550000}, 0, 22007004);
    press(22007002);
    EXPECT_EQ(sentIds(), "407 ");
}

TEST_F(RestaurantTest, WhatIsMissingIsListedOnceForEachThing)
{
    open<RestaurantLayer, SCENE_RESTAURANT>();
    press(2007002);
    pressInRow({10000, 550000}, 0, 22007002);
    press(22007008);
    look("missing");
    EXPECT_EQ(popupName(), ItemGuide::kPopup);
    EXPECT_EQ(textAt({30000, 600000}), "");
    press(22007900);
    look("way");
    // The bag is filled while the hint about the missing things is still open, and the load
    // message must be enough to go on from there.
    fillBag(1);
    tell(reply::DataLoaded); // everything has come meanwhile: it goes on by itself
    EXPECT_TRUE(isShown({40000}));
}

// Adds two offers to the kitchen and opens the exchange tab. The offer with id 1 stands in row 0
// and has a fixed price. The one with id 2 stands in row 1 and lets the player choose what to
// give.
class ExchangeTest : public RestaurantTest {
protected:
    ExchangeTest()
    {
        ST_ExchangeInfo_Client stones;
        stones.id = 2;
        stones.kind = 2;
        stones.limit = 2;
        stones.materialCount = stones.rewardCount = 1;
        stones.rewards[0] = {POINT_ITEM, 5, 1234};
        // Three items are wanted but the item number is 0, so no particular item is named and the
        // player has to choose.
        stones.materials[0] = {POINT_ITEM, 3, 0};
        hub->GetExchangeInfoMgr()->SetExchangeInfo(2, stones);
        hub->GetExchangeInfoMgr()->SetExchangeCostInfo(2, {2, 1, {POINT_GAME_MONEY, 1000, 0}});
        ST_ExchangeInfo_Client fixed = stones;
        fixed.id = 1;
        fixed.kind = 3;
        // This offer ends in 7200 seconds, two hours from the fixture's clock. The other one keeps
        // no end time of its own here.
        fixed.endTime = static_cast<std::int32_t>(now + 7200);
        fixed.materials[0] = {POINT_CRYSTAL, 20, 0};
        // The first of the three rewards is still the one copied from the offer above.
        fixed.rewardCount = 3;
        fixed.rewards[1] = {POINT_GAME_MONEY, 500, 0};
        fixed.rewards[2] = {POINT_CRYSTAL, 5, 0};
        hub->GetExchangeInfoMgr()->SetExchangeInfo(1, fixed);
        open<RestaurantLayer, SCENE_RESTAURANT>();
        press(2007004);
        // Opening the tab asks for the offers. Reading these ids also empties the list, so the
        // tests count from zero.
        EXPECT_EQ(sentIds(), "526 530 ");
    }
    int soulStone()
    {
        int id = 1;
        // The search begins at id 2 and passes over gaps in the table. It relies on the table
        // holding an item of type 9.
        for (const ST_ItemInfo* item = nullptr; !item || item->ucType != 9;)
            item = me().GetItemInfoMgr()->GetItemInfo(++id);
        return id;
    }
};

TEST_F(ExchangeTest, ChosenThingsGoForTheReward)
{
    // Ten stones are more than the three needed, so it is the offer that stops the count at 3/3
    // and not the bag.
    me().grantUpToCap(POINT_ITEM, 10, soulStone());
    tell(reply::ExchangeListed, PacketWriter().i32(1));
    look("offers");
    pressInRow({10000, 560000}, 1, 22007004); // nothing chosen yet
    EXPECT_EQ(popupName(), "RestaurantExchangePopup.xml");
    pressInRow({10000, 560000}, 1, 22007002);
    for (int i = 0; i < 5; ++i) // more than it takes
        press(22007002);
    EXPECT_EQ(textAt({10000, 9001}), "3/3");
    look("choose");
    press(22007010);
    pressInRow({10000, 560000}, 1, 22007004);
    look("consume");
    press(22007002);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 3u);
    // While the first exchange is unanswered, a second try must send nothing, or the stones would
    // be given twice.
    pressInRow({10000, 560000}, 1, 22007004); // again, before the answer
    press(22007002);
    EXPECT_EQ(sentIds(), "");
    EXPECT_EQ(int{packets[1].payloadReader().at<ST_Point>(17).value}, 3);
    // After the result and twelve zero bytes come the number of rewards and the reward itself:
    // five of item 1234, as the offer promised.
    tell(reply::Exchanged, PacketWriter().i32(1).zeros(12).u8(1).i8(POINT_ITEM).i32(5).i32(1234));
    look("received");
    EXPECT_EQ(popupName(), "RestaurantExchangeRewardPopup.xml");
}

TEST_F(ExchangeTest, WhatHasGoneMeanwhileIsNotOffered)
{
    me().grantUpToCap(POINT_ITEM, 3, soulStone());
    tell(reply::ExchangeListed, PacketWriter().i32(1));
    pressInRow({10000, 560000}, 1, 22007002);
    for (int i = 0; i < 3; ++i)
        press(22007002);
    press(22007010);
    // All three stones were chosen and one is gone, so two are left where three are needed. The
    // old choice may not be taken on trust: the exchange popup stays and no confirmation opens.
    ASSERT_TRUE(me().pay(POINT_ITEM, 1, soulStone()));
    pressInRow({10000, 560000}, 1, 22007004);
    EXPECT_EQ(popupName(), "RestaurantExchangePopup.xml");
}

TEST_F(ExchangeTest, AnOfferThatEndsTakesNobodysThings)
{
    // A hundred crystals easily cover the price of 20, so nothing but the time can stop this
    // exchange.
    me().purse.crystals = 100;
    tell(reply::ExchangeListed, PacketWriter().i32(1));
    EXPECT_EQ(me().GetExchangeLimitCount(1), 0);
    // The clock now stands exactly at the end time, which already counts as over. The press sends
    // nothing, and the list shrinks to one row.
    now += 7200;
    pressInRow({10000, 560000}, 0, 22007004);
    EXPECT_EQ(popupName(), "RestaurantExchangePopup.xml");
    EXPECT_EQ(sentIds(), "");
    auto* list = dynamic_cast<engine::TableView*>(at({10000, 560000}));
    EXPECT_FALSE(list->cell(1)) << "only the other one is left";
}
