// The families of requests, one file each.
#pragma once

#include "Request.h"

namespace server {

RequestRows heroRequests();
RequestRows shopRequests();
RequestRows mapRequests();
RequestRows rewardRequests();
RequestRows accountRequests();
RequestRows friendRequests();
RequestRows restaurantRequests();
RequestRows arenaRequests();
RequestRows towerRequests();
RequestRows forestRequests();
RequestRows guildRequests();
RequestRows raidRequests();
RequestRows guildWarRequests();

// The search isn't kept in the state file: after it is read, nobody could ask for what was won.
void payForgottenLoot(Save& save);

// Results name their battle by a key that travels obscured with the player's number.
std::int64_t battleKeyOf(const Request& request, std::size_t offset);

}
