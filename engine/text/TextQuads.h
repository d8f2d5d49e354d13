// The corners of a drawn text, one list for each page of pictures that it uses.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

#include <vector>

namespace engine {

class TextQuads {
public:
    void clear() { batches_.clear(); }
    void add(Texture* page, const Rect& place, const Rect& texture); // the texture's rectangle counts downwards
    void setColor(Color4 premultiplied);
    void draw(Renderer& renderer, float globalZ, const Affine& transform);

private:
    struct Batch {
        RefPtr<Texture> page;
        std::vector<Quad> quads;
        KeptPlace kept;
    };
    std::vector<Batch> batches_;
};

// A text that only stands somewhere is put on whole pixels, which keeps it sharp.
Affine onWholePixels(const Affine& transform, float pixelScale);

} // namespace engine
