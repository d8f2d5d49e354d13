// The rich text of the layouts. In its custom way "\r\n" ends a line, and a text too long for its line is cut where the
// room ends, even inside a word.
#pragma once

#include "engine/text/RichText.h"

class CustomRichElementText : public engine::RichTextElement {
public:
    using RichTextElement::RichTextElement;
    static engine::RefPtr<CustomRichElementText> create(int tag, engine::Color3 color, std::uint8_t opacity,
        const std::string& text, const std::string& fontFile, float fontSize);
};

class CustomRichText : public engine::RichText {
public:
    static engine::RefPtr<CustomRichText> create() { return engine::make<CustomRichText>(); }
    void SetCustom(bool custom);
    bool GetCustom() const { return isCustom_; }
    void setEnabled(bool enabled) { isEnabled_ = enabled; } // false: not drawn
    void removeAllElement() { removeAllElements(); }
    void formatText() { layout(); }
    void drawTree(engine::Renderer& renderer, const engine::Affine& parentTransform, std::uint32_t flags) override;

protected:
    void layoutLines() override;

private:
    void handleTextRenderer(const engine::RichTextElement& run);
    void placeLine(const engine::RichTextElement& run, std::string_view text);
    void appendLabel(engine::Label* label, const engine::RichElement& look);
    bool isCustom_ = false;
    bool isEnabled_ = true;
};
