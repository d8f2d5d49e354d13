// What the renderer collects and remembers; shared by the files of this folder only.
#pragma once

#include "engine/render/Renderer.h"

#include <cstdlib>
#include <memory>

namespace engine {

// Corners in world space, as the hardware reads them. Grows without clearing what is about to be overwritten.
class VertexList {
public:
    Vertex* extend(std::size_t count)
    {
        if (size_ + count > capacity_)
            grow(size_ + count);
        size_ += count;
        return data_.get() + size_ - count;
    }
    const Vertex* data() const { return data_.get(); }
    std::size_t size() const { return size_; }
    void clear() { size_ = 0; }

private:
    void grow(std::size_t least);
    struct Free {
        void operator()(Vertex* p) const { std::free(p); }
    };
    std::unique_ptr<Vertex, Free> data_;
    std::size_t size_ = 0;
    std::size_t capacity_ = 0;
};

struct PixelRect {
    int x = 0, y = 0, width = -1, height = -1; // negative: the whole surface
    bool operator==(const PixelRect&) const = default;
};

struct Run {
    enum class Kind : std::uint8_t { Quads, Triangles, BeginStencil, EndStencilShape, EndStencil };
    Kind kind = Kind::Quads;
    bool inverted = false;
    float globalZ = 0;
    float threshold = 1;
    Texture* texture = nullptr;
    ProgramState* state = nullptr;
    Blend blend;
    PixelRect clip;
    std::size_t first = 0; // vertex
    std::size_t count = 0;
};

struct Surface {
    unsigned framebuffer = 0;
    int width = 0; // pixels
    int height = 0;
    Size points;
    int x = 0; // where it begins; beside it the window stays black
    int y = 0;
};

std::uint32_t nextFrameNumber(); // never 0, never the same for two queues

struct Queue {
    Surface surface;
    VertexList vertices; // cleared, it still holds the corners of the frame before
    std::uint32_t frame = nextFrameNumber();
    std::uint32_t frameBefore = nextFrameNumber();
    std::vector<Run> runs;
    std::vector<PixelRect> clips;
    int stencilDepth = 0;
    bool inShape = false; // of a stencil
    bool hasOtherZ = false;

    void clear();
};

struct Renderer::State {
    class Player; // sends one queue to the hardware

    Queue queue;
    Statistics running;
    std::size_t texturesMade = 0;
    unsigned context = 1; // counts drawing contexts: what was made in an earlier one is gone
    unsigned probedContext = 0;
    bool repeatsAnySize = true; // by hardware; found out once for each context

    unsigned vertexBuffer = 0;
    unsigned indexBuffer = 0;
    unsigned buffersContext = 0;
    RefPtr<Texture> white; // what untextured shapes are drawn with
    RefPtr<Program> alphaTest;
    RefPtr<Program> wrapping;
};

Renderer::State& renderState();

inline bool isFromNow(unsigned context)
{
    return context == renderState().context;
}

} // namespace engine
