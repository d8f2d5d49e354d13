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
    const int alpha = shownOpacity();
    if (alpha == 0)
        return;
    const auto premultiplied = [&](int channel) { return static_cast<std::uint8_t>(channel * alpha / 255); };
    const Color3 c = shownColor();
    const Color4 color = {premultiplied(c.r), premultiplied(c.g), premultiplied(c.b), static_cast<std::uint8_t>(alpha)};
    const auto corner = [&](float x, float y) {
        return Vertex{transform.apply(Point{x * width(), y * height()}), {}, color};
    };
    const Vertex triangles[] = {corner(0, 0), corner(1, 0), corner(0, 1), corner(0, 1), corner(1, 0), corner(1, 1)};
    renderer.addTriangles(globalZ(), triangles, Blend{});
}

} // namespace engine
