/*
 * Gives new scenes and layers the director's visible size and a central pivot, and enlists layers
 * for keys.
 */
#include "engine/scene/Layer.h"

#include "engine/event/Events.h"
#include "engine/scene/Director.h"

namespace engine {

Scene::Scene()
{
    setIgnoresAnchorForPosition(true);
    setAnchor(0.5f, 0.5f);
    setContentSize(director().visibleSize());
}

Layer::Layer()
{
    setIgnoresAnchorForPosition(true);
    setAnchor(0.5f, 0.5f);
    setContentSize(director().visibleSize());
}

Layer::~Layer() = default;

void Layer::setKeysEnabled(bool enabled)
{
    keysEnabled_ = enabled;
    // Disabling only clears the flag; nothing is withdrawn from the dispatcher here.
    if (enabled)
        dispatcher().enlistKeys(this);
}

} // namespace engine
