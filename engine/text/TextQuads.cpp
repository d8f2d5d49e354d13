/*
 * Collects a text's quads by page texture, so that each page becomes one renderer call. Adding or
 * recolouring quads also forgets the batch's kept place, which draw hands over with them.
 */
#include "engine/text/TextQuads.h"

#include <cmath>

namespace engine {

void TextQuads::add(Texture* page, const Rect& p, const Rect& t)
{
    auto batch =
        std::find_if(batches_.begin(), batches_.end(), [page](const Batch& b) { return b.page.get() == page; });
    if (batch == batches_.end())
        batch = batches_.insert(batches_.end(), Batch{page, {}, {}});
    batch->kept.forget();
    // v grows downwards, so the place's bottom corner is paired with the larger v, t.top().
    batch->quads.push_back({p.origin(), {p.right(), p.top()}, {t.x, t.top()}, {t.right(), t.y}, {}});
}

void TextQuads::setColor(Color4 color)
{
    for (Batch& batch : batches_) {
        batch.kept.forget();
        for (Quad& quad : batch.quads)
            quad.color = color;
    }
}

void TextQuads::draw(Renderer& renderer, float globalZ, const Affine& transform)
{
    for (Batch& batch : batches_) {
        renderer.add(
            {globalZ, batch.page, nullptr, {}, batch.quads.data(), batch.quads.size(), transform, &batch.kept});
    }
}

// Rounds pure translations alone: at scale 2, 10.3 becomes 10.5. Scaled or turned transforms pass
// unchanged.
Affine onWholePixels(const Affine& transform, float pixelScale)
{
    Affine t = transform;
    if (t.a != 1 || t.d != 1 || t.b != 0 || t.c != 0)
        return t;
    t.tx = std::round(t.tx * pixelScale) / pixelScale;
    t.ty = std::round(t.ty * pixelScale) / pixelScale;
    return t;
}

} // namespace engine
