/*
 * Checks how a player fills, cooks, collects, revives and discards restaurant foods. The fixture
 * enters a world with four foods that differ in number and stamina alone. The tests hand out
 * ingredients, put them into a food's six places, start the cooking and move the shared clock
 * `now` forward. A complete food gives its reward for a limited time, after which it has to be
 * revived or thrown away. Refused and accepted calls alternate on one player, so later steps build
 * on the state left by earlier ones.
 */
#include "GrowthWorld.h"

// Six ingredients: the shield twice, else one each of the basic things. Cooks an hour, keeps a day.
class Restaurant : public GrowthWorld {
protected:
    Restaurant()
    {
        // A day's 100 stamina and two foods cooking at once are the limits the first test runs
        // into.
        enter({{"restaurantfood.xml", "<root>" + food(1, 30) + food(2, 20) + food(3, 10) + food(4, 1) + "</root>"},
            {"restaurantdefine.xml", "<root><d ucTodayReceiveMaxStamina='100' ucDefaultCookingMaxCount='2'/></root>"}});
    }

    static std::string food(int id, int stamina)
    {
        std::string row = "<f siFoodUniqueNumber='" + std::to_string(id) + "' ucStaminaFromFood='"
            + std::to_string(stamina)
            + "' ssMakeMinLevel='1' cstrEngName='n' cstrEngScriptName='s' siFoodSellMoney='700' "
              "siFoodCompleteMinute='60' siFoodGetLimitMinute='1440'"
              " siRevivalCostCrystal='9'";
        const int items[] = {kStrap, kPlate, kStrap, kOre, kOre, kOre};
        for (int i = 0; i < 6; ++i)
            row += " siNeedItemUniqueNumber" + std::to_string(i + 1) + "='" + std::to_string(items[i])
                + "' ssNeedItemCount" + std::to_string(i + 1) + "='2'";
        return row + "/>";
    }

    void place(int food)
    {
        // Exactly what the six places take at two units each: straps fill two places, plates one
        // and ores three, so the bag ends up empty again.
        give({{kStrap, 4}, {kPlate, 2}, {kOre, 6}});
        for (int i = 0; i < 6; ++i)
            ASSERT_TRUE(player.Use_Item_ForRestaurantFood(food, i));
    }
};

TEST_F(Restaurant, CooksWhatIsCompleteWithinPlacesAndTheDaysStamina)
{
    EXPECT_FALSE(player.Use_Item_ForRestaurantFood(1, 0)) << "nothing held";
    for (const int food : {1, 2, 3, 4})
        place(food);
    EXPECT_TRUE(bag().empty());
    give({{kStrap, 2}});
    EXPECT_FALSE(player.Use_Item_ForRestaurantFood(1, 0)) << "the place is filled";
    // Foods being cooked count against the day as well: 60 + 30 makes 90, food 2 would make it
    // 110, and food 3 just reaches 100.
    player.foodStamina = 60;
    EXPECT_TRUE(player.CookingStart_RestaurantFood(1));
    EXPECT_FALSE(player.CookingStart_RestaurantFood(1)) << "cooking already";
    EXPECT_FALSE(player.CookingStart_RestaurantFood(2)) << "110 of 100 stamina";
    EXPECT_TRUE(player.CookingStart_RestaurantFood(3));
    // With nothing eaten, food 4 would bring the day to 30 + 10 + 1 = 41, so stamina cannot be
    // what refuses it.
    player.foodStamina = 0;
    EXPECT_FALSE(player.CookingStart_RestaurantFood(4)) << "both places taken";
}

TEST_F(Restaurant, QuickCookingCountsEveryUnitOnce)
{
    // The strap is needed 2 + 2, the plate 2 x 2 and the ore 3 x 6; a plate is made of one ore for 50.
    const auto canCook = [&](int straps, int plates, int ores, std::int64_t money) {
        // The bag is emptied first, so that a call is judged by its own counts and not by
        // leftovers.
        for (const auto& [item, count] : bag())
            player.pay(POINT_ITEM, count, item);
        player.grant(POINT_ITEM, straps, kStrap);
        player.grant(POINT_ITEM, plates, kPlate);
        player.grant(POINT_ITEM, ores, kOre);
        player.purse.gameMoney = money;
        ItemPlan parts;
        std::int64_t price = 0;
        return player.Can_Quick_CookingStart_RestaurantFood(1, parts, price);
    };
    constexpr int perPlate = 3; // ores
    EXPECT_FALSE(canCook(3, 4, 18, 0));
    EXPECT_TRUE(canCook(4, 4, 18, 0));
    EXPECT_FALSE(canCook(4, 3, 18 + perPlate - 1, 50));
    EXPECT_FALSE(canCook(4, 3, 18 + perPlate, 49)) << "crafting costs money";
    // One missing plate takes 3 more ores, 21 in all, and 50 money. This last call also leaves the
    // bag and purse that the real cooking below uses up to the last unit.
    ASSERT_TRUE(canCook(4, 3, 18 + perPlate, 50));
    EXPECT_TRUE(player.Quick_CookingStart_RestaurantFood(1));
    EXPECT_TRUE(bag().empty());
    EXPECT_EQ(player.purse.gameMoney, 0);
    EXPECT_EQ(player.Get_RestaurantFood_CompleteLeftTime(1), 3600);
    EXPECT_FALSE(player.Quick_CookingStart_RestaurantFood(1));
}

TEST_F(Restaurant, QuickCookingFillsOnlyTheEmptyPlaces)
{
    place(1);
    // Place 2 wants a strap, so the food is one ingredient short and plain cooking refuses it.
    player.restaurantFood().GetRestaurantFoodStatusData(1)->usedItems[2] = 0;
    EXPECT_FALSE(player.CookingStart_RestaurantFood(1));
    give({{kStrap, 3}});
    int states[6] = {};
    EXPECT_TRUE(player.Get_RestaurantFood_UsedItemState(1, states));
    // 3 marks an empty place whose item is held in the bag, 4 a place already filled.
    EXPECT_EQ(states[2], 3);
    EXPECT_EQ(states[1], 4);
    EXPECT_TRUE(player.Quick_CookingStart_RestaurantFood(1));
    // The one empty place takes 2 of the 3 straps.
    EXPECT_EQ(player.GetItemCount(kStrap), 1);
}

TEST_F(Restaurant, AFoodIsCollectedInTimeRevivedOrThrownAway)
{
    place(1);
    ASSERT_TRUE(player.CookingStart_RestaurantFood(1));
    // Cooking takes 60 minutes, or 3600 seconds. One second earlier the food can be neither
    // collected nor thrown away.
    now += 3599;
    EXPECT_FALSE(player.RestaurantFood_RewardReceive(1, POINT_STAMINA));
    EXPECT_FALSE(player.Init_RestaurantFood(1));
    ++now;
    EXPECT_FALSE(player.RestaurantFood_RewardReceive(1, POINT_CRYSTAL));
    EXPECT_TRUE(player.RestaurantFood_RewardReceive(1, POINT_STAMINA));
    EXPECT_FALSE(player.RestaurantFood_RewardReceive(1, POINT_STAMINA));
    EXPECT_EQ(player.purse.stamina.stored, 30);
    EXPECT_EQ(player.foodStamina, 30);

    place(2);
    ASSERT_TRUE(player.CookingStart_RestaurantFood(2));
    // One second beyond the 1440 minutes that a complete food keeps, so it gives nothing until it
    // is revived for 9 crystals.
    now += 3600 + 86400 + 1;
    EXPECT_FALSE(player.RestaurantFood_RewardReceive(2, POINT_GAME_MONEY));
    player.purse.crystals = 8;
    EXPECT_FALSE(player.Revival_RestaurnatFood(2));
    player.purse.crystals = 9;
    EXPECT_TRUE(player.Revival_RestaurnatFood(2));
    EXPECT_EQ(player.purse.crystals, 0);
    EXPECT_TRUE(player.RestaurantFood_RewardReceive(2, POINT_GAME_MONEY));
    EXPECT_EQ(player.purse.gameMoney, 1000700);
    EXPECT_EQ(player.foodStamina, 30) << "sold, not eaten";

    place(3);
    ASSERT_TRUE(player.CookingStart_RestaurantFood(3));
    now += 3600 + 86400;
    EXPECT_TRUE(player.Init_RestaurantFood(3));
}
