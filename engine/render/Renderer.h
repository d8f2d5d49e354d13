// Collects what a frame draws and draws it in as few calls as order allows.
#pragma once

#include "engine/render/Program.h"

#include <cmath>
#include <functional>
#include <span>

namespace engine {

struct Blend {
    unsigned source = 1; // GL_ONE: colours are premultiplied
    unsigned destination = 0x0303; // GL_ONE_MINUS_SRC_ALPHA
    bool operator==(const Blend&) const = default;
    static Blend additive() { return {1, 1}; }
};

struct Vertex {
    Point position;
    Point texture; // 0..1, v down
    Color4 color; // premultiplied
};

// A piece of a picture, upright in the node's space; its lower left corner and the opposite one.
struct Quad {
    Point from, to;
    Point textureFrom, textureTo;
    Color4 color;
};

// Where quads were put in an earlier frame. Who keeps one with his quads, and forgets it when he changes them,
// spares the renderer placing them again while nothing moves.
struct KeptPlace {
    std::uint32_t frame = 0;
    std::uint32_t first = 0;
    Affine transform;
    void forget() { frame = 0; }
};

struct QuadCommand {
    float globalZ = 0;
    Texture* texture = nullptr;
    ProgramState* state = nullptr; // null: the standard one
    Blend blend;
    const Quad* quads = nullptr;
    std::size_t count = 0;
    Affine transform;
    KeptPlace* kept = nullptr;
};

class Renderer {
public:
    struct Statistics {
        std::size_t drawCalls = 0;
        std::size_t quads = 0;
    };

    // Copies the corners; equal global z keeps the order of adding.
    void add(const QuadCommand& command);
    void addTriangles(float globalZ, std::span<const Vertex> worldTriangles, Blend blend);
    bool isVisible(const Affine& t, Size size) const
    {
        const Point middle = t.apply(Point{size.width / 2, size.height / 2});
        const float x = (std::abs(t.a) * size.width + std::abs(t.c) * size.height) / 2;
        const float y = (std::abs(t.b) * size.width + std::abs(t.d) * size.height) / 2;
        return middle.x + x >= 0 && middle.x - x <= view_->width && middle.y + y >= 0 && middle.y - y <= view_->height;
    }

    // Everything added between the two is drawn only inside the rectangle (world space); nests.
    void pushClip(const Rect& world);
    void popClip();
    // Stencil clipping: draw the shape between begin and shape end, the content until end; nests.
    void beginStencil(bool inverted, float alphaThreshold);
    void endStencilShape();
    void endStencil();

    void beginFrame(Size visibleSize);
    void flush(); // draws what was added; without a drawing context it only counts
    const Statistics& statistics() const { return lastFrame_; }
    RefPtr<Image> readFrame() const; // the picture as last drawn, upright; null without a context

    bool hasContext() const;
    float pixelScale() const; // pixels of the drawing surface for one point
    struct State;

private:
    friend Renderer& renderer();
    friend class RenderTarget;
    Renderer();
    Statistics lastFrame_;
    State* state_;
    const Size* view_; // what is drawn into just now
};

Renderer& renderer();

// Where a picture of this shape stands in a window: whole, in the middle.
Rect fitted(Size picture, Size window);

} // namespace engine
