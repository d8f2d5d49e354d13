// Text in a font file's shapes, and in the pictures of a bitmap font. Sizes are final right after any setter.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/text/Font.h"

namespace engine {

enum class HAlign { Left, Center, Right };
enum class VAlign { Top, Center, Bottom };

class Label : public Node {
public:
    static RefPtr<Label> create(const std::string& text = {}, const std::string& font = {}, float size = 24,
        Size box = {}, HAlign horizontal = HAlign::Left, VAlign vertical = VAlign::Top);
    Label();

    virtual void setText(const std::string& text);
    const std::string& text() const { return text_; }
    void setFont(const std::string& file);
    const std::string& font() const { return font_; }
    void setFontSize(float size);
    float fontSize() const { return fontSize_; }
    void setBox(Size box); // 0 = free
    Size box() const { return box_; }
    void setAlign(HAlign horizontal, VAlign vertical);
    HAlign horizontalAlign() const { return horizontal_; }
    VAlign verticalAlign() const { return vertical_; }
    int lineCount() const;
    GlyphInfo glyph(char16_t unit) const; // of its font
    float baseline() const;               // of the last line, above the line's bottom

    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

protected:
    void updateShownColor(std::uint8_t parentOpacity, Color3 parentColor) override;
    ~Label() override;

private:
    void openFont();
    void layOut();
    void buildQuads(float scale);
    std::string text_;
    std::string font_;
    float fontSize_ = 24;
    Size box_;
    HAlign horizontal_ = HAlign::Left;
    VAlign vertical_ = VAlign::Top;
    struct Layout;
    std::unique_ptr<Layout> layout_;
};

// Font file: the widespread text format of bitmap fonts (info, common, page, char, kerning lines).
class BitmapLabel : public Node {
public:
    static RefPtr<BitmapLabel> create(const std::string& fontFile, const std::string& text); // null: no such font
    void setText(const std::string& text);
    const std::string& text() const { return text_; }
    const std::string& font() const { return font_; }
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

protected:
    void updateShownColor(std::uint8_t parentOpacity, Color3 parentColor) override;
    ~BitmapLabel() override;

private:
    friend RefPtr<BitmapLabel> make<BitmapLabel>();
    BitmapLabel();
    void layOut();
    std::string text_;
    std::string font_;
    struct Layout;
    std::unique_ptr<Layout> layout_;
};

} // namespace engine
