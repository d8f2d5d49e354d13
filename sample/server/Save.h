// One saved game.
#pragma once

#include "player/Player.h"

#include <array>
#include <map>
#include <vector>

namespace server {

struct Save {
    std::int64_t account = 0;
    std::int64_t gameKey = 0; // of the last login; requests must name it
    Player player;
    std::vector<std::uint8_t> finishedTutorials; // groups
    std::int64_t day = 0; // the beginning of the last game day that was reckoned with
    std::array<std::int32_t, 2> foundShopEnds{}; // secret shops that appeared after a battle
    std::map<std::int32_t, std::array<std::int16_t, 6>> provingTimes; // by boss: best seconds by difficulty

    // The equipment that a batch of requests is going to reinforce
    std::int32_t batchHero = 0;
    std::uint8_t batchSlot = 0;
};

}
