/*
 * Declares the list of foods in preparation, keyed by food number. A record lives from the first
 * placed item, or from loading, until cooking ends.
 */
#pragma once

#include "player/PlayerRecords.h"
#include <ctime>
#include <map>

// The foods whose ingredients are being placed or that are cooking.
class CRestaurantFoodMgr {
public:
    void Init() { foods_.clear(); }

    void AddRestaurantFoodStatusData(const ST_RestaurantFoodStatusData& status);
    ST_RestaurantFoodStatusData* GetRestaurantFoodStatusData(int food);
    const ST_RestaurantFoodStatusData* GetRestaurantFoodStatusData(int food) const;

    bool UseItemForFood(int food, int place, int item, int count);
    bool CookingStartFood(int food, std::time_t time);
    bool CookingEndFood(int food);

    // Counts only foods with a start time, not those still waiting for ingredients.
    int GetRestaurantMakeFoodCount() const;
    // Returns 0 for an unknown food as well as for one that has not started.
    std::time_t GetRestaurantFoodStartTime(int food) const;
    bool GetUsedItemUniqueNumber(int food, int (&items)[6]) const;

private:
    std::map<int, ST_RestaurantFoodStatusData> foods_;
};
