/*
 * Lays out a text in one font and draws it as textured quads. Setters that change the text, font
 * or box break the lines and set the content size at once, while quads are made in draw, when the
 * pixel scale is known. A quadScale of 0 asks for new quads, and colorDirty for new colours on the
 * existing ones.
 */
#include "engine/text/Label.h"

#include "engine/render/Pixels.h"
#include "engine/text/Glyphs.h"
#include "engine/text/TextLines.h"
#include "engine/text/TextQuads.h"

#include <cmath>

namespace engine {

struct Label::Layout {
    RefPtr<Font> font;
    std::u32string characters;
    std::vector<TextLine> lines;
    TextQuads quads;
    float quadScale = 0; // pixels a point that the quads were made for; 0: to be made
    bool colorDirty = true;
};

Label::Label()
    : layout_(std::make_unique<Layout>())
{
    setAnchor(0.5f, 0.5f);
    openFont();
}

Label::~Label() = default;

// Fills the fields directly and calls openFont once, which spares a layout for each setter.
RefPtr<Label> Label::create(
    const std::string& text, const std::string& font, float size, Size box, HAlign horizontal, VAlign vertical)
{
    auto label = make<Label>();
    label->font_ = font;
    label->fontSize_ = size;
    label->box_ = box;
    label->horizontal_ = horizontal;
    label->vertical_ = vertical;
    label->text_ = text;
    label->openFont();
    return label;
}

void Label::setText(const std::string& text)
{
    if (text == text_)
        return;
    text_ = text;
    layOut();
}

void Label::setFont(const std::string& file)
{
    font_ = file;
    openFont();
}

void Label::setFontSize(float size)
{
    fontSize_ = size;
    openFont();
}

void Label::setBox(Size box)
{
    box_ = box;
    layOut();
}

// Alignment moves lines but doesn't change where they break or how large the text is, so new quads
// are enough.
void Label::setAlign(HAlign horizontal, VAlign vertical)
{
    horizontal_ = horizontal;
    vertical_ = vertical;
    layout_->quadScale = 0;
}

int Label::lineCount() const
{
    return static_cast<int>(layout_->lines.size());
}

GlyphInfo Label::glyph(char16_t unit) const
{
    return layout_->font ? layout_->font->glyph(unit) : GlyphInfo{};
}

float Label::baseline() const
{
    return layout_->font ? layout_->font->lineHeight() - layout_->font->ascent() : 0;
}

void Label::openFont()
{
    layout_->font = Font::openOrSystem(font_, fontSize_);
    layOut();
}

// An empty text still yields one line, so with a font it is one line high. A free width is rounded
// up, 40.2 to 41; a box side above 0 is taken as it is.
void Label::layOut()
{
    Layout& l = *layout_;
    l.characters = toCharacters(text_);
    l.lines = breakLines(l.font, l.characters, box_.width);
    l.quadScale = 0;
    float width = 0;
    for (const TextLine& line : l.lines)
        width = std::max(width, line.width);
    const float height = l.font ? l.font->lineHeight() * static_cast<float>(l.lines.size()) : 0;
    setContentSize({box_.width > 0 ? box_.width : std::ceil(width), box_.height > 0 ? box_.height : height});
}

// Colour and opacity are worked into the quads at the next draw, so several changes before it cost
// one pass.
void Label::updateShownColor(std::uint8_t parentOpacity, Color3 parentColor)
{
    Node::updateShownColor(parentOpacity, parentColor);
    layout_->colorDirty = true;
}

// Needs a font, which draw checks first.
void Label::buildQuads(float scale)
{
    Layout& l = *layout_;
    l.quads.clear();
    l.quadScale = scale;
    l.colorDirty = true;
    const Font& font = *l.font;
    const auto share = [](int align) { return static_cast<float>(align) / 2; }; // start, middle, end
    // Rounds to the pixel grid: 10.3 points at scale 2 are 20.6 pixels, so 21, or 10.5 points. The
    // pen itself stays unrounded, so the errors don't add up along a line.
    const auto onPixel = [scale](float place) { return std::round(place * scale) / scale; };
    const float unused = height() - font.lineHeight() * static_cast<float>(l.lines.size());
    // With height 100, two lines of 20 and ascent 16, 60 points are unused; centred text starts 30
    // below the top, with baselines at 54 and 34.
    float baseline = height() - unused * share(static_cast<int>(vertical_)) - font.ascent();
    for (const TextLine& line : l.lines) {
        float pen = (width() - line.width) * share(static_cast<int>(horizontal_));
        for (std::size_t i = line.first; i < line.last; ++i) {
            const char32_t c = l.characters[i];
            if (i > line.first)
                pen += font.kerning(l.characters[i - 1], c);
            const Glyph& glyph = findGlyph(font, c, scale);
            if (glyph.page) {
                const Rect& p = glyph.place;
                l.quads.add(
                    glyph.page, {onPixel(pen) + p.x, onPixel(baseline) + p.y, p.width, p.height}, glyph.texture);
            }
            // Blanks have no page but still move the pen.
            pen += font.advance(c);
        }
        baseline -= font.lineHeight();
    }
}

void Label::draw(Renderer& renderer, const Affine& transform, std::uint32_t)
{
    Layout& l = *layout_;
    if (!l.font || text_.empty())
        return;
    const float scale = renderer.pixelScale();
    // Also true when the renderer's scale has changed since the quads were made.
    if (l.quadScale != scale)
        buildQuads(scale);
    if (l.colorDirty)
        l.quads.setColor(premultiplied(shownColor(), shownOpacity()));
    l.colorDirty = false;
    l.quads.draw(renderer, globalZ(), onWholePixels(transform, scale));
}

} // namespace engine
