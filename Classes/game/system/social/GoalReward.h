// What a finished daily quest or mission has brought.
#pragma once

#include "data/Records.h"

#include <functional>
#include <string>

class AbsLayer;

// Shows it, and the new level where one was reached; `closed` runs when the player has seen it.
void showGoalReward(AbsLayer& screen, const std::string& title, const ST_Point& first, const ST_Point& second,
    int levelBefore, std::function<void()> closed);
