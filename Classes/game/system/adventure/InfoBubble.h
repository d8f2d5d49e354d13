// What a finger learns that rests on an item or an enemy. The bubble is a piece of the screen's layout, see bubble() in
// sample/layouts/screens/map_info.py; a long text makes it higher.
#pragma once

#include "engine/scene/Node.h"

struct MetEnemy {
    int heroId = 0;
    int grade = 0;
    int star = 0;
    int level = 0; // 0: nobody knows
    bool isBoss = false;
};

// Beside the node that is pressed, and wholly on the screen.
void showItemBubble(engine::Node* bubble, int itemId, const engine::Node& pressed);
void showEnemyBubble(engine::Node* bubble, const MetEnemy& enemy, const engine::Node& pressed);
