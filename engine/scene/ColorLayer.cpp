/*
 * Fills a layer's rectangle with one colour, as two triangles. The colour's alpha is kept as the
 * node's opacity, so draw() works from shown values that already include what the parent passes
 * down.
 */
#include "engine/render/Pixels.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Layer.h"

namespace engine {

RefPtr<ColorLayer> ColorLayer::create(Color4 color)
{
    auto layer = make<ColorLayer>();
    layer->setColor(color.rgb());
    layer->setOpacity(color.a);
    return layer;
}

RefPtr<ColorLayer> ColorLayer::create(Color4 color, Size size)
{
    auto layer = create(color);
    layer->setContentSize(size);
    return layer;
}

void ColorLayer::draw(Renderer& renderer, const Affine& transform, std::uint32_t)
{
    if (shownOpacity() == 0)
        return;
    const Color4 color = premultiplied(shownColor(), shownOpacity());
    // x and y are fractions of the layer's size, here 0 or 1.
    const auto corner = [&](float x, float y) {
        return Vertex{transform.apply(Point{x * width(), y * height()}), {}, color};
    };
    const Vertex triangles[] = {corner(0, 0), corner(1, 0), corner(0, 1), corner(0, 1), corner(1, 0), corner(1, 1)};
    renderer.addTriangles(globalZ(), triangles, Blend{});
}

} // namespace engine
