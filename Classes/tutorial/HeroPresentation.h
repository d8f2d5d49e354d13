// The one way in which the game shows a hero who has just joined the player.
#pragma once

#include <functional>

class AbsLayer;

// Menus, chat and the open popup make room for the stage until the player has seen enough. Some soul stones instead of
// a hero who is there already: the stage tells how many. `done` comes at the end, at once when there is nothing to
// show.
constexpr int kNoRoomForStones = -1; // he is there already, and the player can't carry more of them
void presentNewHero(AbsLayer& layer, int heroId, int stoneCount = 0, std::function<void()> done = {});
