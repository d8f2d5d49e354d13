#pragma once

#include "Save.h"

namespace server {

// A player who has just set out, before the prologue.
void equipNewcomer(Save& save);

// One who has seen half of the story: for trying out what opens late.
void equipVeteran(Save& save);

}
