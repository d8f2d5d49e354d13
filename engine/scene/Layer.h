// Scenes fill the window; layers fill a scene and hear keys; colour layers are filled.
#pragma once

#include "engine/scene/Node.h"

namespace engine {

struct Touch;

class Scene : public Node {
public:
    static RefPtr<Scene> create() { return make<Scene>(); }
    Scene();
};

class Layer : public Node {
public:
    static RefPtr<Layer> create() { return make<Layer>(); }
    Layer();

    // A layer registers no touch listener by itself.
    virtual bool touchBegan(const Touch&) { return false; }
    virtual void touchMoved(const Touch&) { }
    virtual void touchEnded(const Touch&) { }
    virtual void touchCancelled(const Touch&) { }

    void setKeysEnabled(bool enabled);
    bool keysEnabled() const { return keysEnabled_; }
    virtual void keyReleased(int /*code*/) { }

protected:
    ~Layer() override;

private:
    bool keysEnabled_ = false;
};

class ColorLayer : public Layer {
public:
    static RefPtr<ColorLayer> create(Color4 color);            // as large as the window
    static RefPtr<ColorLayer> create(Color4 color, Size size);
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;
};

} // namespace engine
