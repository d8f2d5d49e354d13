// Tells everyone by name where a widget is being touched. The notice comes with a node that stands at the touch.
#pragma once

#include "engine/event/Events.h"
#include "engine/event/NotificationCenter.h"
#include "engine/scene/Node.h"

#include <string>

inline void postTouch(const std::string& notice, const engine::Touch& touch)
{
    const auto place = engine::Node::create();
    place->setPosition(touch.location);
    engine::notifications().post(notice, place);
}

// The node's size is where the touch was before.
inline void postMove(const std::string& notice, const engine::Touch& touch)
{
    const auto place = engine::Node::create();
    place->setPosition(touch.location);
    place->setContentSize({touch.previous.x, touch.previous.y});
    engine::notifications().post(notice, place);
}
