/*
 * Follows each food from its first ingredient to the end of cooking. Placing an item creates the
 * record if needed, starting stamps it with a time, and ending erases it. A start time of 0 or
 * less means that the food is not cooking yet.
 */
#include "player/CRestaurantFoodMgr.h"

#include "data/Lookup.h"

void CRestaurantFoodMgr::AddRestaurantFoodStatusData(const ST_RestaurantFoodStatusData& status)
{
    // A food that already has a record keeps it; the new data is dropped.
    foods_.emplace(int{status.foodId}, status);
}

ST_RestaurantFoodStatusData* CRestaurantFoodMgr::GetRestaurantFoodStatusData(int food)
{
    return entryOf(foods_, food);
}

const ST_RestaurantFoodStatusData* CRestaurantFoodMgr::GetRestaurantFoodStatusData(int food) const
{
    return entryOf(foods_, food);
}

bool CRestaurantFoodMgr::UseItemForFood(int food, int place, int item, int count)
{
    // Checked before the map is touched, because the lookup below creates a record and a bad place
    // would write outside the six slots.
    if (food < 1 || item < 1 || count < 1 || place < 0 || place >= 6)
        return false;
    ST_RestaurantFoodStatusData& status = foods_[food];
    status.foodId = food;
    // Placing on a filled slot replaces the item there.
    status.usedItems[place] = item;
    return true;
}

bool CRestaurantFoodMgr::CookingStartFood(int food, std::time_t time)
{
    ST_RestaurantFoodStatusData* status = GetRestaurantFoodStatusData(food);
    // A time of 0 would look like a food that hasn't started. The food also needs a record, so an
    // ingredient must have been placed or the data loaded first.
    if (!status || time <= 0)
        return false;
    status->startTime = static_cast<std::int32_t>(time);
    return true;
}

bool CRestaurantFoodMgr::CookingEndFood(int food)
{
    return foods_.erase(food) > 0;
}

int CRestaurantFoodMgr::GetRestaurantMakeFoodCount() const
{
    return static_cast<int>(
        std::count_if(foods_.begin(), foods_.end(), [](const auto& food) { return food.second.startTime > 0; }));
}

std::time_t CRestaurantFoodMgr::GetRestaurantFoodStartTime(int food) const
{
    const ST_RestaurantFoodStatusData* status = GetRestaurantFoodStatusData(food);
    return status ? status->startTime : 0;
}

bool CRestaurantFoodMgr::GetUsedItemUniqueNumber(int food, int (&items)[6]) const
{
    const ST_RestaurantFoodStatusData* status = GetRestaurantFoodStatusData(food);
    // Without a record the array is left as the caller passed it, so test the result before
    // reading it.
    for (int place = 0; status && place < 6; ++place)
        items[place] = status->usedItems[place];
    return status != nullptr;
}
