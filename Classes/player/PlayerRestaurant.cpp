/*
 * Runs the player's kitchen: ingredients are placed, cooking starts, and the finished food is
 * turned into stamina or game money within a limited time. The recipes give items, durations and
 * rewards, while restaurantFood_ keeps the placed items and the start time of a food. A start time
 * above 0 means that the food occupies a cooking place. Food left too long is either revived for
 * crystals or cleared away, and both end its spoiled state. The Can_ methods check without
 * changing the player, and the methods that act call them first.
 */
#include "data/ItemInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "player/Player.h"

constexpr int kIngredients = 6;

const ST_RestaurantFoodInfo* Player::recipeOf(int food) const
{
    const CRestaurantFoodInfoMgr* recipes = GetRestaurantFoodInfoMgr();
    return recipes && food > 0 ? recipes->GetRestaurantFoodInfo(food) : nullptr;
}

// A wrong food or place leaves item and count untouched; otherwise both are filled, even when the
// player has too little and the answer is false.
bool Player::Can_UseItem_ForRestaurantFood(int food, int place, int& item, int& count) const
{
    const ST_RestaurantFoodInfo* recipe = recipeOf(food);
    if (!recipe || place < 0 || place >= kIngredients)
        return false;
    item = recipe->siNeedItemUniqueNumber[place];
    count = recipe->ssNeedItemCount[place];
    return HasPoint(POINT_ITEM, count, item);
}

bool Player::Use_Item_ForRestaurantFood(int food, int place)
{
    int item = 0;
    int count = 0;
    int placed[kIngredients] = {};
    restaurantFood_.GetUsedItemUniqueNumber(food, placed);
    // The order matters: the first check also proves that place is within 0 to 5, so placed[place]
    // may be read after it. An occupied place is refused before the item is paid.
    return Can_UseItem_ForRestaurantFood(food, place, item, count) && placed[place] == 0 && pay(POINT_ITEM, count, item)
        && restaurantFood_.UseItemForFood(food, place, item, count);
}

// What is cooking counts as if it had been eaten.
bool Player::Can_TodayReceive_FoodStamina_Reward(int stamina) const
{
    const CRestaurantFoodInfoMgr* recipes = GetRestaurantFoodInfoMgr();
    if (!recipes)
        return false;
    // With 40 stamina eaten today, a food worth 20 cooking and a new one worth 30, the total is
    // 90, which passes if the daily maximum is at least 90. Counting the cooking food keeps the
    // player from starting more than may be received today.
    int total = stamina + foodStamina;
    for (const auto& [food, recipe] : recipes->GetRestaurantFoodInfoMap())
        if (restaurantFood_.GetRestaurantFoodStartTime(food) > 0)
            total += recipe.ucStaminaFromFood;
    return total <= recipes->GetTodayReceiveMaxStamina();
}

// A true answer also guarantees that recipeOf(food) is not null, and the callers dereference it on
// that ground. A food that is already cooking is refused, so its start time can't be overwritten
// by a second start.
bool Player::hasPlaceToCook(int food) const
{
    const ST_RestaurantFoodInfo* recipe = recipeOf(food);
    if (!recipe || !GetVIPInfoMgr() || restaurantFood_.GetRestaurantFoodStartTime(food) > 0)
        return false;
    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    // Without a VIP row the player just gets the default number of places.
    const int places =
        GetRestaurantFoodInfoMgr()->GetDefaultCookingMaxCount() + (vip ? vip->ucRestaurantFoodIncreaseCount : 0);
    return restaurantFood_.GetRestaurantMakeFoodCount() < places
        && Can_TodayReceive_FoodStamina_Reward(recipe->ucStaminaFromFood);
}

bool Player::Can_CookingStart_RestaurantFood(int food) const
{
    const ST_RestaurantFoodStatusData* status = restaurantFood_.GetRestaurantFoodStatusData(food);
    if (!status || !hasPlaceToCook(food))
        return false;
    const ST_RestaurantFoodInfo& recipe = *recipeOf(food);
    // All six places must hold exactly the recipe's item; a place still at 0 blocks the start.
    for (int place = 0; place < kIngredients; ++place)
        if (status->usedItems[place] == 0 || status->usedItems[place] != recipe.siNeedItemUniqueNumber[place])
            return false;
    return true;
}

bool Player::CookingStart_RestaurantFood(int food)
{
    return Can_CookingStart_RestaurantFood(food) && restaurantFood_.CookingStartFood(food, getCurrentTimeT());
}

// What the player has goes into the plan first; only the rest of each ingredient is crafted.
bool Player::Can_Quick_CookingStart_RestaurantFood(int food, ItemPlan& parts, std::int64_t& money) const
{
    parts.clear();
    money = 0;
    const ItemInfoMgr* items = GetItemInfoMgr();
    if (!items || !hasPlaceToCook(food))
        return false;
    const ST_RestaurantFoodInfo& recipe = *recipeOf(food);
    int placed[kIngredients] = {};
    restaurantFood_.GetUsedItemUniqueNumber(food, placed);
    for (int place = 0; place < kIngredients; ++place) {
        // A filled place was paid for when its item was placed, so it adds nothing to the plan or
        // the bill.
        if (placed[place] != 0)
            continue;
        const int item = recipe.siNeedItemUniqueNumber[place];
        const ST_ItemInfo* info = items->GetItemInfo(item);
        if (!info || recipe.ssNeedItemCount[place] < 1)
            return false;
        const int needed = recipe.ssNeedItemCount[place] * info->ucNeedCount;
        // An item may be needed in several places, so what earlier places have reserved is taken
        // off the stock. With 5 in stock, 4 planned and 3 needed, 1 is taken and 2 are left to
        // craft.
        const int planned = parts.contains(item) ? parts[item] : 0;
        const int held = std::clamp(GetItemCount(item) - planned, 0, needed);
        if (held > 0)
            parts[item] += held;
        // The crafting check gets the running plan and bill, so that parts promised to one
        // ingredient are known when the next is planned.
        if (held < needed && !items_.CanQuickCompositeItem(item, needed - held, parts, money))
            return false;
    }
    // The money is tested once for the whole bill, as several affordable ingredients may be too
    // dear together.
    return canPay(POINT_GAME_MONEY, money);
}

bool Player::Quick_CookingStart_RestaurantFood(int food)
{
    ItemPlan parts;
    std::int64_t money = 0;
    if (!Can_Quick_CookingStart_RestaurantFood(food, parts, money) || !pay(parts) || !pay(POINT_GAME_MONEY, money))
        return false;
    const ST_RestaurantFoodInfo& recipe = *recipeOf(food);
    // All six places are written, including those filled before; these were left out of the plan
    // and so are not paid twice.
    for (int place = 0; place < kIngredients; ++place)
        if (!restaurantFood_.UseItemForFood(
                food, place, recipe.siNeedItemUniqueNumber[place], recipe.ssNeedItemCount[place]))
            return false;
    return restaurantFood_.CookingStartFood(food, getCurrentTimeT());
}

// The reward can be fetched from completion until the limit has run out. With 600 seconds to
// complete and a limit of 300, that is 600 to 900 seconds after the start. For a point type other
// than stamina or game money, true only means that the food is within this time, and amount stays
// 0.
bool Player::Can_RestaurantFood_RewardReceive(int food, int pointType, int& amount) const
{
    amount = 0;
    const ST_RestaurantFoodInfo* recipe = recipeOf(food);
    const std::time_t start = restaurantFood_.GetRestaurantFoodStartTime(food);
    const std::time_t elapsed = getCurrentTimeT() - start;
    if (!recipe || start <= 0 || elapsed < recipe->completeSeconds
        || elapsed > std::time_t{recipe->completeSeconds} + recipe->getLimitSeconds)
        return false;
    if (pointType != POINT_STAMINA && pointType != POINT_GAME_MONEY)
        return true;
    const int reward = pointType == POINT_STAMINA ? recipe->ucStaminaFromFood : recipe->siFoodSellMoney;
    return CanReceivePoint(pointType, reward, 0, amount, false);
}

bool Player::RestaurantFood_RewardReceive(int food, int pointType)
{
    int amount = 0;
    // An amount of 0 ends here, so the food stays in its place when nothing can be received or the
    // point type has no reward.
    if (!Can_RestaurantFood_RewardReceive(food, pointType, amount) || amount <= 0 || !grant(pointType, amount))
        return false;
    restaurantFood_.CookingEndFood(food);
    // Only stamina counts towards the daily maximum; selling the food for game money leaves
    // foodStamina alone.
    if (pointType == POINT_STAMINA)
        foodStamina = std::min(foodStamina + amount, 255);
    return true;
}

bool Player::isSpoiled(int food) const
{
    const ST_RestaurantFoodInfo* recipe = recipeOf(food);
    const std::time_t start = restaurantFood_.GetRestaurantFoodStartTime(food);
    return recipe && start > 0
        && getCurrentTimeT() - start >= std::time_t{recipe->completeSeconds} + recipe->getLimitSeconds;
}

bool Player::Can_Revival_RestaurnatFood(int food, int& crystals, std::time_t& newStart) const
{
    crystals = 0;
    newStart = 0;
    if (!isSpoiled(food))
        return false;
    const ST_RestaurantFoodInfo& recipe = *recipeOf(food);
    crystals = recipe.siRevivalCostCrystal;
    // The start is set back by the full cooking time, so the food is ready at once and its time
    // limit begins anew. At time 10000 with 600 seconds to complete, the new start is 9400.
    newStart = getCurrentTimeT() - recipe.completeSeconds;
    return canPay(POINT_CRYSTAL, crystals);
}

bool Player::Revival_RestaurnatFood(int food)
{
    int crystals = 0;
    std::time_t newStart = 0;
    return Can_Revival_RestaurnatFood(food, crystals, newStart) && pay(POINT_CRYSTAL, crystals)
        && restaurantFood_.CookingStartFood(food, newStart);
}

bool Player::Can_Init_RestaurantFood(int food) const
{
    return isSpoiled(food);
}

// Ends the cooking without a reward, which frees the place for another food.
bool Player::Init_RestaurantFood(int food)
{
    return Can_Init_RestaurantFood(food) && restaurantFood_.CookingEndFood(food);
}

// 4 placed, 3 held, 2 can be crafted, 1 missing
bool Player::Get_RestaurantFood_UsedItemState(int food, int (&states)[6]) const
{
    const ST_RestaurantFoodInfo* recipe = recipeOf(food);
    if (!recipe)
        return false;
    int placed[kIngredients] = {};
    restaurantFood_.GetUsedItemUniqueNumber(food, placed);
    // Each place is compared with the whole stock by itself; unlike in the quick start, nothing is
    // reserved for the other places.
    for (int place = 0; place < kIngredients; ++place) {
        const int item = recipe->siNeedItemUniqueNumber[place];
        const int needed = recipe->ssNeedItemCount[place];
        if (placed[place] != 0)
            states[place] = 4;
        else if (items_.HasItem(item, needed))
            states[place] = 3;
        else
            states[place] = items_.CanQuickCompositeItem(item, needed - GetItemCount(item)) ? 2 : 1;
    }
    return true;
}

// Falls below 0 once the food is done: start 1000, 600 seconds to complete and a time of 1700 give
// -100. The answer 0 also stands for an unknown food or one that is not cooking.
std::time_t Player::Get_RestaurantFood_CompleteLeftTime(int food) const
{
    const ST_RestaurantFoodInfo* recipe = recipeOf(food);
    const std::time_t start = restaurantFood_.GetRestaurantFoodStartTime(food);
    return recipe && start > 0 ? start + recipe->completeSeconds - getCurrentTimeT() : 0;
}
