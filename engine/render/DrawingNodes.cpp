/*
 * Implements nodes that hand their own geometry to the renderer or change how their children are
 * drawn. Clipping and parallax step in at drawTree, before the children are visited, while
 * polygons, nine-slices and progress bars only override draw. Colours are premultiplied with the
 * shown opacity before they reach the renderer. The nine-slice keeps its quads between frames and
 * rebuilds them after a change, whereas polygons and progress bars work theirs out at each draw.
 */
#include "engine/render/DrawingNodes.h"

#include "engine/base/Log.h"
#include "engine/render/Pixels.h"

#include <algorithm>

namespace engine {

// Clipping

RefPtr<ClippingNode> ClippingNode::create(Node* stencil)
{
    auto node = make<ClippingNode>();
    node->setStencil(stencil);
    return node;
}

// The stencil is held beside the children, not among them, so nothing else tells it when it enters
// or leaves the scene. A swap in a running scene therefore sends the old one out before it is let
// go and brings the new one in.
void ClippingNode::setStencil(Node* stencil)
{
    if (stencil == stencil_)
        return;
    if (stencil_ && isEntered())
        stencil_->exited();
    stencil_ = stencil;
    if (stencil_ && isEntered())
        stencil_->entered();
}

void ClippingNode::entered()
{
    Node::entered();
    if (stencil_)
        stencil_->entered();
}

// The reverse of entered: the stencil leaves while the node itself is still in the scene.
void ClippingNode::exited()
{
    if (stencil_)
        stencil_->exited();
    Node::exited();
}

void ClippingNode::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    if (!visible())
        return;
    if (!stencil_) {
        Node::drawTree(renderer, parentTransform, flags);
        return;
    }
    // The order matters: what is drawn up to endStencilShape forms the mask, and what follows,
    // until endStencil, is tested against it.
    renderer.beginStencil(inverted_, threshold_);
    // Gets the transform a child would get. The changed flag is always set, so the stencil works
    // out its place anew even when the node's own flags report no move.
    stencil_->drawTree(renderer, parentTransform * toParent(), flags | TransformChanged);
    renderer.endStencilShape();
    Node::drawTree(renderer, parentTransform, flags);
    renderer.endStencil();
}

// Polygons

void DrawNode::addPolygon(const std::vector<Point>& corners, Color4 color)
{
    // Makes a fan around the first corner: four corners give the triangles 0-1-2 and 0-2-3, six
    // vertices in all. Fewer than three corners add nothing.
    for (std::size_t i = 2; i < corners.size(); ++i)
        for (const Point corner : {corners[0], corners[i - 1], corners[i]})
            triangles_.push_back({corner, {}, color});
}

void DrawNode::addRect(const Rect& r, Color4 color)
{
    addPolygon({{r.x, r.y}, {r.right(), r.y}, {r.right(), r.top()}, {r.x, r.top()}}, color);
}

void DrawNode::clear()
{
    triangles_.clear();
}

void DrawNode::draw(Renderer& renderer, const Affine& transform, std::uint32_t)
{
    // Shared by all polygon nodes to save an allocation per draw, so drawing has to stay on one
    // thread. The stored triangles remain untouched in node space, ready for the next transform.
    static std::vector<Vertex> world;
    world = triangles_;
    for (Vertex& vertex : world) {
        vertex.position = transform.apply(vertex.position);
        // The opacity goes in before premultiplying, otherwise the colour channels would be too
        // bright for the final alpha.
        vertex.color.a = multiply(vertex.color.a, shownOpacity());
        vertex.color = premultiplied(vertex.color);
    }
    renderer.addTriangles(globalZ(), world, {});
}

// Nine slices

NineSlice::NineSlice()
{
    setAnchor(0.5f, 0.5f);
}

// Returns a node even if the file is missing. It then has no texture and draws nothing until a
// later load succeeds.
RefPtr<NineSlice> NineSlice::create(const std::string& file, Rect insets)
{
    auto node = make<NineSlice>();
    node->load(file, insets);
    return node;
}

RefPtr<NineSlice> NineSlice::create(Texture* texture, Rect rect, Rect insets)
{
    auto node = make<NineSlice>();
    node->setPicture(texture, rect, insets);
    return node;
}

// On failure the earlier picture, if there is one, stays in use.
bool NineSlice::load(const std::string& file, Rect insets)
{
    Texture* texture = textures().load(file);
    if (!texture) {
        log(LogLevel::Warning, "picture", "a nine-slice finds no " + file);
        return false;
    }
    setPicture(texture, {0, 0, texture->size().width, texture->size().height}, insets);
    return true;
}

void NineSlice::setPicture(Texture* texture, Rect rect, Rect insets)
{
    // Insets without a middle in either direction mean thirds: a picture of 48 by 48 gets a middle
    // of 16 by 16 that starts at (16, 16).
    const bool isThirds = insets.width <= 0 && insets.height <= 0;
    texture_ = texture;
    rect_ = rect;
    insets_ = isThirds ? Rect{rect.width / 3, rect.height / 3, rect.width / 3, rect.height / 3} : insets;
    dirty_ = true;
    // A size set earlier wins; only a node without one takes the size of the picture.
    if (contentSize() == Size{})
        setContentSize(rect.size());
}

void NineSlice::setContentSize(Size size)
{
    Node::setContentSize(size);
    dirty_ = true;
}

// The colour is stored in the quads, so a fade has to rebuild them. The transform is not, so
// moving the node costs nothing here.
void NineSlice::updateShownColor(std::uint8_t parentOpacity, Color3 parentColor)
{
    Node::updateShownColor(parentOpacity, parentColor);
    dirty_ = true;
}

namespace {

// The four lines that bound the three parts along one axis.
struct Cuts {
    float place[4]; // in the node, from its left or top
    float texture[4]; // 0..1
};

// The outer parts keep their size; where even they don't fit, they shrink together.
Cuts cut(
    float length, float pictureStart, float pictureLength, float insetStart, float insetLength, float textureLength)
{
    const float before = insetStart, after = pictureLength - insetStart - insetLength;
    // With a picture of 48 and insets 16 and 16, a length of 220 gives places 0, 16, 204, 220. A
    // length of 20 shrinks by 20 / 32 = 0.625 to 0, 10, 10, 20, so the middle vanishes. The
    // texture places don't shrink, so the outer parts are squeezed rather than cropped.
    const float shrink = before + after > length && before + after > 0 ? length / (before + after) : 1;
    const auto at = [&](float offset) { return (pictureStart + offset) / textureLength; };
    return {{0, before * shrink, length - after * shrink, length},
        {at(0), at(before), at(before + insetLength), at(pictureLength)}};
}

} // namespace

void NineSlice::draw(Renderer& renderer, const Affine& transform, std::uint32_t)
{
    // A node out of view stays dirty and is rebuilt when it is next seen. buildQuads relies on the
    // texture checked here.
    if (!texture_ || !renderer.isVisible(transform, contentSize()))
        return;
    if (dirty_)
        buildQuads();
    renderer.add({globalZ(), texture_, state_, {}, quads_.data(), quads_.size(), transform});
}

void NineSlice::buildQuads()
{
    dirty_ = false;
    quads_.clear();
    const Size picture = texture_->size();
    const Cuts x = cut(width(), rect_.x, rect_.width, insets_.x, insets_.width, picture.width);
    const Cuts y = cut(height(), rect_.y, rect_.height, insets_.y, insets_.height, picture.height);
    const Color4 color = premultiplied(shownColor(), shownOpacity());
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            // Skips parts without an area, such as the middle of a node too small for it.
            if (x.place[column] >= x.place[column + 1] || y.place[row] >= y.place[row + 1])
                continue;
            // Cuts count from the top but the node's y grows upwards, hence the subtraction: at
            // height 70 and a top part of 16, row 0 reaches from 54 to 70.
            quads_.push_back(
                {{x.place[column], height() - y.place[row + 1]}, {x.place[column + 1], height() - y.place[row]},
                    {x.texture[column], y.texture[row + 1]}, {x.texture[column + 1], y.texture[row]}, color});
        }
}

// Parallax

void ParallaxNode::add(Node* child, int z, Point ratio, Point offset)
{
    if (!child)
        return;
    entries_.push_back({ratio, offset, child});
    add(child, z);
}

void ParallaxNode::removeAll(bool cleanup)
{
    entries_.clear();
    Node::removeAll(cleanup);
}

void ParallaxNode::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    // A child may also leave by ways that don't touch the entries. Until this sweep its entry
    // still holds a reference to it.
    std::erase_if(entries_, [this](const Entry& entry) { return entry.child->parent() != this; });
    for (const Entry& entry : entries_) {
        // The child already moves with the node, so only the difference is set. With the node at x
        // = 100 and a ratio of 0.25 the child is put at -75 plus its offset, and so seems to have
        // moved by 25.
        const Point place{x() * (entry.ratio.x - 1) + entry.offset.x, y() * (entry.ratio.y - 1) + entry.offset.y};
        if (entry.child->position() != place)
            entry.child->setPosition(place);
    }
    Node::drawTree(renderer, parentTransform, flags);
}

// Progress

ProgressBar::ProgressBar()
{
    setAnchor(0.5f, 0.5f);
}

RefPtr<ProgressBar> ProgressBar::create(const std::string& file)
{
    return create(Sprite::create(file));
}

// The sprite only supplies texture, rectangle and blending. It doesn't become a child, so it is
// never drawn by itself.
RefPtr<ProgressBar> ProgressBar::create(Sprite* picture)
{
    auto bar = make<ProgressBar>();
    bar->picture_ = picture;
    if (picture)
        bar->setContentSize(picture->contentSize());
    return bar;
}

void ProgressBar::setPercent(float percent)
{
    percent_ = std::clamp(percent, 0.f, 100.f);
}

void ProgressBar::draw(Renderer& renderer, const Affine& transform, std::uint32_t)
{
    Texture* texture = picture_ ? picture_->texture() : nullptr;
    if (!texture || percent_ <= 0)
        return;
    const Rect rect = picture_->rect();
    const Size size = texture->size();
    // Cuts the picture instead of squeezing it, as the quad and its texture part narrow alike: 25
    // percent of a width of 200 shows the left 50 at full scale.
    const float share = percent_ / 100, w = rect.width * share, h = rect.height;
    const float left = rect.x / size.width, right = (rect.x + w) / size.width;
    // Texture rows run downwards, so the larger y, which Rect calls top, is the lower edge of the
    // picture.
    const float top = rect.y / size.height, bottom = rect.top() / size.height;
    const Color4 color = premultiplied(shownColor(), shownOpacity());
    const Quad quad = {{0, 0}, {w, h}, {left, bottom}, {right, top}, color};
    renderer.add({globalZ(), texture, picture_->programState(), picture_->blend(), &quad, 1, transform});
}

} // namespace engine
