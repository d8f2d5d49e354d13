// What drifts over a landscape.
#pragma once

#include "engine/scene/Node.h"

namespace ui {

// Ten high clouds and two that are near, tagged from 8000 on.
void driftClouds(engine::Node* high, engine::Node* near);

}
