// One saved game.
#pragma once

#include "player/Player.h"

#include <vector>

namespace server {

struct Save {
    std::int64_t account = 0;
    std::int64_t gameKey = 0; // of the last login; requests must name it
    Player player;
    std::vector<std::uint8_t> finishedTutorials; // groups
    std::int64_t day = 0; // the beginning of the last game day that was reckoned with
};

}
