#pragma once

#include "World.h"

namespace server {

// What the server offers to everyone and the tables don't know.
void fillOffers(World& world);

}
