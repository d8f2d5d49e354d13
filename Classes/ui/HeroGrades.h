// How a reinforcement rank is written: ranks go in steps of three through four colours, "Blue +2".
#pragma once

#include "engine/base/Geometry.h"

#include <string>

namespace ui {

engine::Color3 gradeColor(int rank); // rank 0 has none and is grey
std::string gradeName(int rank);
std::string gradeSuffix(int rank); // " +2" behind a hero's name; empty for the first of a colour

} // namespace ui
