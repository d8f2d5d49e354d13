/*
 * Flows text runs and nodes into rows and places them from the top down. Changes to the elements
 * or the size set dirty_, and the next layout or drawTree does the work once: layoutLines fills
 * lines_ while roomLeft_ counts down the space of the last line, then placeLines measures the
 * rows, settles the content size and puts the nodes under holder_. Subclasses can replace
 * layoutLines or layoutRun, as placeLines relies on lines_ alone.
 */
#include "engine/text/RichText.h"

#include "engine/base/Utf8.h"
#include "engine/text/TextLines.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kFree = 1e9f;

Size shownSize(const Node& node)
{
    return {node.width() * std::abs(node.scaleX()), node.height() * std::abs(node.scaleY())};
}

// How far the lines of one row reach above and below the common baseline.
struct Row {
    float above = 0;
    float below = 0;
    float width = 0;
    float height() const { return above + below; }
};

// Labels stand on the baseline; anything else is centred beside them.
Row measureRow(const std::vector<RefPtr<Node>>& nodes)
{
    Row row;
    float tallest = 0;
    for (const auto& node : nodes) {
        row.width += shownSize(*node).width;
        if (const auto* label = dynamic_cast<const Label*>(node.get())) {
            row.below = std::max(row.below, label->baseline());
            row.above = std::max(row.above, label->height() - label->baseline());
        } else {
            tallest = std::max(tallest, shownSize(*node).height);
        }
    }
    const float missing = std::max(0.f, tallest - row.height());
    row.below += std::floor(missing / 2);
    row.above += std::ceil(missing / 2);
    return row;
}

} // namespace

RichTextElement::RichTextElement(
    int tag, Color3 color, std::uint8_t opacity, std::string text, std::string font, float size)
    : RichElement(tag, color, opacity)
    , text_(std::move(text))
    , font_(std::move(font))
    , size_(size)
{
}

RichNodeElement::RichNodeElement(int tag, Color3 color, std::uint8_t opacity, Node* node)
    : RichElement(tag, color, opacity)
    , node_(node)
{
}

RichText::RichText()
    : holder_(Node::create())
{
    setAnchor(0.5f, 0.5f);
    holder_->setFollowsParent(true);
    holder_->setCascadeOpacity(true);
    holder_->setCascadeColor(true);
    add(holder_, 0);
}

void RichText::append(RichElement* element)
{
    insert(element, elements_.size());
}

// A null element is ignored, and an index past the end appends.
void RichText::insert(RichElement* element, std::size_t index)
{
    if (!element)
        return;
    elements_.insert(elements_.begin() + static_cast<std::ptrdiff_t>(std::min(index, elements_.size())), element);
    dirty_ = true;
}

void RichText::removeAllElements()
{
    elements_.clear();
    dirty_ = true;
}

void RichText::setAdaptSize(bool adapt)
{
    adaptSize_ = adapt;
    dirty_ = true;
}

// Remembers the height asked for, since placeLines may replace the content height with that of the
// rows. The |= keeps an earlier change pending when the size is the same.
void RichText::setContentSize(Size size)
{
    dirty_ |= size != contentSize();
    givenHeight_ = size.height;
    Node::setContentSize(size);
}

void RichText::layout()
{
    if (!dirty_)
        return;
    lines_.clear();
    // layoutLines and layoutRun look at lines_.back(), so one line has to exist before they run.
    newLine();
    layoutLines();
    placeLines();
    dirty_ = false;
}

void RichText::layoutLines()
{
    for (const auto& element : elements_) {
        if (const auto* text = dynamic_cast<const RichTextElement*>(element.get())) {
            layoutRun(text->text(), text->font(), text->fontSize(), text->color(), text->opacity());
            continue;
        }
        const auto* holder = dynamic_cast<const RichNodeElement*>(element.get());
        Node* node = holder ? holder->node() : nullptr;
        if (!node)
            continue;
        const float needed = shownSize(*node).width;
        // A node too wide for any line still gets placed, at the start of its own. With 50 left of
        // 200, a node of 60 opens a new line and leaves 140; newLine has to come first because it
        // resets roomLeft_.
        if (needed > roomLeft_ && !lines_.back().empty())
            newLine();
        roomLeft_ -= needed;
        // The element's colour and opacity replace those the node had.
        node->setColor(element->color());
        node->setOpacity(element->opacity());
        appendToLine(node);
    }
}

// Breaks the run with the room left beside earlier pieces and makes one label of each line. In a
// free layout both widths are 0, so just line ends break it.
void RichText::layoutRun(
    const std::string& text, const std::string& font, float size, Color3 color, std::uint8_t opacity)
{
    const std::u32string characters = toCharacters(text);
    const float width = adaptSize_ ? 0 : this->width();
    const auto face = Font::openOrSystem(font, size);
    bool isFirst = true;
    for (const TextLine& line : breakLines(face, characters, width, width > 0 ? roomLeft_ : 0)) {
        if (!std::exchange(isFirst, false))
            newLine();
        // An empty first line means that the run's first word didn't fit or a line end came first,
        // and the row already has content. On an empty row the empty label is kept, because it
        // gives a blank line its height.
        if (line.first == line.last && !lines_.back().empty())
            continue;
        std::string piece;
        for (std::size_t i = line.first; i < line.last; ++i)
            piece += utf8::encode(characters[i]);
        auto label = Label::create(piece, font, size);
        label->setColor(color);
        label->setOpacity(opacity);
        // The label's width includes blanks at its end, so the next run starts behind them.
        roomLeft_ -= label->width();
        appendToLine(label);
    }
}

void RichText::newLine()
{
    lines_.emplace_back();
    roomLeft_ = !adaptSize_ && width() > 0 ? width() : kFree;
}

void RichText::appendToLine(Node* node)
{
    if (lines_.empty())
        newLine();
    lines_.back().push_back(node);
}

void RichText::placeLines()
{
    holder_->removeAll(false);
    // Removing this node's children takes the holder out as well, so it is put back here.
    if (!holder_->parent())
        add(holder_, 0);
    std::vector<Row> rows;
    Size needed;
    for (const auto& line : lines_) {
        rows.push_back(measureRow(line));
        needed.width = std::max(needed.width, rows.back().width);
        needed.height += rows.back().height();
    }
    // Calls Node's version, since the override would store the computed height as a given one, and
    // later layouts could no longer adjust it. The size has to be final before height() is read
    // for the top below.
    if (adaptSize_)
        Node::setContentSize(needed);
    else if (givenHeight_ <= 0)
        Node::setContentSize({width(), needed.height});

    float top = height();
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        float left = 0;
        const float baseline = top - rows[i].above;
        for (const auto& node : lines_[i]) {
            const auto* label = dynamic_cast<const Label*>(node.get());
            const Size size = shownSize(*node);
            const float bottom =
                label ? baseline - label->baseline() : baseline - rows[i].below + (rows[i].height() - size.height) / 2;
            // An element's node may still have another parent, which it must leave before it is
            // added here.
            node->detach(false);
            // A position is where the anchor goes: 40 wide at left 100 with anchor 0.5 gives x
            // 120.
            node->setPosition(left + size.width * node->anchor().x, bottom + size.height * node->anchor().y);
            holder_->add(node);
            left += size.width;
        }
        top -= rows[i].height();
    }
}

// Laying out comes first, so that the tree is drawn with its rows in place.
void RichText::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    layout();
    Node::drawTree(renderer, parentTransform, flags);
}

} // namespace engine
