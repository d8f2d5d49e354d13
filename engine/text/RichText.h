// Lines of differently coloured text and of nodes, wrapped at a width.
#pragma once

#include "engine/text/Label.h"

#include <vector>

namespace engine {

class RichElement : public Object {
public:
    RichElement(int tag, Color3 color, std::uint8_t opacity)
        : tag_(tag)
        , color_(color)
        , opacity_(opacity)
    {
    }
    int tag() const { return tag_; }
    Color3 color() const { return color_; }
    std::uint8_t opacity() const { return opacity_; }

private:
    int tag_;
    Color3 color_;
    std::uint8_t opacity_;
};

class RichTextElement : public RichElement {
public:
    RichTextElement(int tag, Color3 color, std::uint8_t opacity, std::string text, std::string font, float size);
    const std::string& text() const { return text_; }
    const std::string& font() const { return font_; }
    float fontSize() const { return size_; }

private:
    std::string text_;
    std::string font_;
    float size_;
};

class RichNodeElement : public RichElement {
public:
    RichNodeElement(int tag, Color3 color, std::uint8_t opacity, Node* node);
    Node* node() const { return node_; }

private:
    RefPtr<Node> node_;
};

class RichText : public Node {
public:
    static RefPtr<RichText> create() { return make<RichText>(); }
    RichText();
    void append(RichElement* element);
    void insert(RichElement* element, std::size_t index);
    void removeAllElements();
    void setAdaptSize(bool adapt); // off: wraps at the content width
    void layout(); // does now what drawing would do; then the height is right
    void setContentSize(Size size) override;
    void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags) override;

protected:
    virtual void layoutLines(); // all elements into lines
    virtual void layoutRun(const std::string& text, const std::string& font, float size, Color3 color,
        std::uint8_t opacity);
    void newLine();
    void appendToLine(Node* node);
    void placeLines();

    std::vector<RefPtr<RichElement>> elements_;
    std::vector<std::vector<RefPtr<Node>>> lines_;
    float roomLeft_ = 0;
    bool dirty_ = true;
    bool adaptSize_ = true;
    RefPtr<Node> holder_; // the placed lines

private:
    float givenHeight_ = 0; // 0: as high as the lines
};

} // namespace engine
