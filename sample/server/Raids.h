// What guild raids bring without anybody's asking: rewards by mail, treasure that is given away, spots that get free.
#pragma once

#include "World.h"

namespace server {

void rewardVictory(World& world, std::int64_t guild, const ST_GuildRaidStatus& raid, std::int64_t lastAttacker);
void passRaidTime(World& world);

}
