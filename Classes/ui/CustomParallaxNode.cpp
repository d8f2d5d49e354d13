/*
 * Shifts the whole node by the sideways part of each finger move and keeps it between its left end
 * and its reach.
 */
#include "ui/CustomParallaxNode.h"

#include "engine/scene/Director.h"
#include "manager/TutorialAndChat.h"

using namespace engine;

CustomParallaxNode::CustomParallaxNode()
{
    TouchListener listener;
    listener.began = [this](const Touch&) { return isEntered(); };
    listener.moved = [this](const Touch& touch) { onTouchMoved(touch); };
    dispatcher().listen(1, this, std::move(listener)); // after everything that stands in the scene
}

void CustomParallaxNode::onTouchMoved(const Touch& touch)
{
    if (!isDragEnabled_ || !isEntered() || tutorial().IsForcePlaying())
        return;
    const float wanted = x() + touch.delta().x;
    // With a reach of 2000 and a screen 1136 wide, x stays between -864 and 0.
    const float farthest = director().visibleSize().width - reach_;
    setX(wanted > 0 ? 0 : wanted < farthest ? farthest : wanted);
}
