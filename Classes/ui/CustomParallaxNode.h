// A wide place with depth that a finger drags sideways, as far as it reaches.
#pragma once

#include "engine/event/Events.h"
#include "engine/render/DrawingNodes.h"

class CustomParallaxNode : public engine::ParallaxNode {
public:
    static engine::RefPtr<CustomParallaxNode> create() { return engine::make<CustomParallaxNode>(); }
    CustomParallaxNode();
    bool getEnableDrag() const { return isDragEnabled_; }
    void setEnableDrag(bool enabled) { isDragEnabled_ = enabled; }
    float getWidth() const { return reach_; }
    void setWidth(float width) { reach_ = width; }

private:
    void onTouchMoved(const engine::Touch& touch);
    bool isDragEnabled_ = true;
    float reach_ = 0;
};
