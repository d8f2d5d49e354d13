/*
 * Turns the attributes of a layout element into values and applies them to nodes. The readers
 * replace missing or odd values by usable ones, and apply sets just those properties whose bits
 * the caller passes.
 */
#include "manager/LayoutAttributes.h"

#include "GameContext.h"
#include "engine/render/Sprite.h"
#include "lib/NodeTags.h"
#include "manager/StringManager.h"

#include <algorithm>

namespace layout {

int tag(pugi::xml_node element)
{
    return String2TAG(element.attribute("tag").as_string());
}

// Clamped before the cast, which would wrap: 300 gives 255, not 44. A missing attribute gives 255,
// so colours default to white and opacity to full.
static std::uint8_t byte(pugi::xml_node element, const char* name)
{
    return static_cast<std::uint8_t>(std::clamp(integer(element, name, 255), 0, 255));
}

engine::Color3 color(pugi::xml_node element)
{
    return {byte(element, "colorR"), byte(element, "colorG"), byte(element, "colorB")};
}

std::string picture(pugi::xml_node element, const char* name)
{
    return StringManager::getStringManager()->convertLocaleFilePath(element.attribute(name).as_string());
}

std::string text(pugi::xml_node element)
{
    constexpr std::string_view mark = "@+id/";
    const std::string written = element.attribute("text").as_string();
    // The mark may stand anywhere; what precedes it is dropped, and the rest is the key:
    // "@+id/title" looks up "title".
    const std::size_t at = written.find(mark);
    return at == written.npos ? written
                              : StringManager::getStringManager()->getStringValue(written.substr(at + mark.size()));
}

// Each axis falls back by itself: with only y="30" in a parent 200 wide the point is (100, 30).
engine::Point centredPoint(const engine::Node* parent, pugi::xml_node element)
{
    return {has(element, "x") ? static_cast<float>(integer(element, "x")) : parent->width() / 2,
        has(element, "y") ? static_cast<float>(integer(element, "y")) : parent->height() / 2};
}

engine::Point regional(pugi::xml_node element, engine::Point otherwise)
{
    // Both coordinates must be there; a single one is ignored.
    if (!has(element, "ex") || !has(element, "ey") || GameContext::getCtx()->getRegionString() == "ko")
        return otherwise;
    return {number(element, "ex"), number(element, "ey")};
}

Pattern pattern(pugi::xml_node element)
{
    const int pattern = integer(element, "pattern", Plain);
    // Any other number becomes Plain, so callers never see a value outside the enum.
    return pattern == Tiled || pattern == NineSlice ? static_cast<Pattern>(pattern) : Plain;
}

engine::RefPtr<engine::Sprite> tiledSprite(const std::string& file, engine::Size size)
{
    const auto sprite = engine::Sprite::create(file);
    // Without a texture there is nothing to repeat, but the sprite still gets its rectangle.
    if (sprite->texture())
        sprite->texture()->setRepeat(true);
    sprite->setRect({0, 0, size.width, size.height});
    return sprite;
}

static void applyBlending(engine::Sprite& sprite, pugi::xml_node element)
{
    constexpr unsigned one = 1, zero = 0, sourceAlpha = 0x0302, oneMinusSourceAlpha = 0x0303, destinationColor = 0x0306;
    constexpr engine::Blend blends[] = {
        {one, zero}, {destinationColor, oneMinusSourceAlpha}, {sourceAlpha, one}, {one, oneMinusSourceAlpha}};
    // BlendFunc is an index into the table above: 2 adds the picture, weighted by its alpha, to
    // what is behind it. Missing or out of range leaves the blending alone.
    const int kind = integer(element, "BlendFunc", -1);
    if (kind >= 0 && kind < static_cast<int>(std::size(blends)))
        sprite.setBlend(blends[kind]);
}

// A chosen bit whose attribute is missing sets the default and doesn't keep the node's value, so
// anything set by hand must come after this call or leave its bit out.
void apply(engine::Node* node, pugi::xml_node element, unsigned shared)
{
    if (shared & Anchor)
        node->setAnchor(number(element, "ax", 0.5f), number(element, "ay", 0.5f));
    if (shared & Scale)
        node->setScale(number(element, "scaleX", 1), number(element, "scaleY", 1));
    if (shared & Rotation)
        node->setRotation(number(element, "rotation"));
    if (shared & Opacity)
        node->setOpacity(byte(element, "opacity"));
    if (shared & Visible)
        node->setVisible(flag(element, "visible", true));
    if (shared & Color)
        node->setColor(color(element));
    // Flip and Blending are skipped for nodes that aren't sprites.
    auto* sprite = dynamic_cast<engine::Sprite*>(node);
    if (sprite && (shared & Flip)) {
        sprite->setFlipX(flag(element, "flipX", false));
        sprite->setFlipY(flag(element, "flipY", false));
    }
    if (sprite && (shared & Blending))
        applyBlending(*sprite, element);
}

} // namespace layout
