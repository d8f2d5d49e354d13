/*
 * Moves a content node behind a clipped window, by finger or from code. The offset is the position
 * of that node, and changes to it end in scrolled(), where derived views react. A touch makes the
 * motion Held; letting go after a drag makes it Pushed, without one Still, and setOffset() with a
 * time makes it Gliding. One timer drives advance() through these states and is cancelled there
 * once the motion is Still. ScrollPanel builds on this with a content that is at least as large as
 * the window and starts at its top.
 */
#include "engine/widget/ScrollView.h"

#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr const char* kTimer = "engine.scroll";
constexpr float kDragStart = 8; // points; the buttons inside give up their press at the same distance
// Used as an exponent: after one second about 5% of the speed is left, whatever the frame rate.
constexpr float kSlowing = 3; // how fast a pushed list loses speed, per second
constexpr float kSlowest = 30; // points a second
constexpr float kReturnSeconds = 0.2f;
constexpr int kNoTouch = -1;

float easeOut(float t)
{
    return 1 - (1 - t) * (1 - t);
}

} // namespace

// touch and kind are separate because code may start a glide while the finger is still down.
struct ScrollView::Motion {
    enum Kind { Still, Held, Pushed, Gliding } kind = Still;
    int touch = kNoTouch;
    Point last; // of the finger
    Point seen; // the offset one frame ago
    Point speed; // points a second
    Point from;
    Point to;
    float elapsed = 0;
    float seconds = 0;
};

RefPtr<ScrollView> ScrollView::create(Size viewSize)
{
    auto view = make<ScrollView>();
    view->setViewSize(viewSize);
    return view;
}

ScrollView::ScrollView()
    : content_(Node::create())
    , motion_(std::make_unique<Motion>())
{
    // Calls the base directly, since add() of this class would put the content into itself.
    Layer::add(content_, 0);
    dispatcher().listen(this, touchHooksOf(this));
}

ScrollView::~ScrollView() = default;

void ScrollView::add(Node* child, int z)
{
    content_->add(child, z);
}
void ScrollView::removeAll(bool cleanup)
{
    content_->removeAll(cleanup);
}

Node* ScrollView::childByTag(int tag) const
{
    // Looks among the direct children first, then inside the content. The content node itself is
    // passed over even if its tag matches.
    Node* fixed = Layer::childByTag(tag);
    return fixed && fixed != content_ ? fixed : content_->childByTag(tag);
}

Node* ScrollView::childNamed(const std::string& name) const
{
    Node* fixed = Layer::childNamed(name);
    return fixed && fixed != content_ ? fixed : content_->childNamed(name);
}

void ScrollView::setViewSize(Size size)
{
    viewSize_ = size;
    Layer::setContentSize(size);
}

void ScrollView::setScrollSize(Size size)
{
    content_->setContentSize(size);
}
Size ScrollView::scrollSize() const
{
    return content_->contentSize();
}
Point ScrollView::offset() const
{
    return content_->position();
}

Point ScrollView::minOffset() const
{
    // A view 100 high with content 300 high gives -200, so the offset runs from -200 to 0. Content
    // smaller than the view gives a positive value, above maxOffset().
    return {viewSize_.width - scrollSize().width, viewSize_.height - scrollSize().height};
}

Point ScrollView::inRange(Point offset) const
{
    const Point low = minOffset();
    const Point high = maxOffset();
    // Content lower than the view cannot scroll, so it gets one resting place: low.y puts it
    // against the top edge, high.y against the bottom.
    const float restingY = startsAtTop() ? low.y : high.y;
    return {low.x > high.x ? high.x : std::clamp(offset.x, low.x, high.x),
        low.y > high.y ? restingY : std::clamp(offset.y, low.y, high.y)};
}

void ScrollView::setOffset(Point offset)
{
    // Ends a push or a glide, but not a touch: a finger that is down goes on dragging from the new
    // offset.
    if (motion_->kind == Motion::Pushed || motion_->kind == Motion::Gliding)
        motion_->kind = Motion::Still;
    content_->setPosition(offset);
    scrolled();
}

void ScrollView::setOffset(Point offset, float seconds)
{
    if (seconds <= 0)
        return setOffset(offset);
    motion_->kind = Motion::Gliding;
    // Starts from where the content is now, so a glide can replace another halfway without a jump.
    motion_->from = this->offset();
    motion_->to = offset;
    motion_->elapsed = 0;
    motion_->seconds = seconds;
    every(kTimer, 0, [this](float dt) { advance(dt); });
}

void ScrollView::setTouchEnabled(bool enabled)
{
    touchEnabled_ = enabled;
    if (!enabled)
        touchCancelled({});
}

Rect ScrollView::viewRect() const
{
    Rect shown = worldTransform().apply(Rect{0, 0, viewSize_.width, viewSize_.height});
    for (const Node* node = parent(); node; node = node->parent()) {
        const auto* outer = dynamic_cast<const ScrollView*>(node);
        if (!outer)
            continue;
        const Rect limit = outer->viewRect(); // has the ones further out in it
        const float x = std::max(shown.x, limit.x);
        const float y = std::max(shown.y, limit.y);
        // Where the two do not overlap the size becomes 0 instead of negative.
        return {x, y, std::max(0.f, std::min(shown.right(), limit.right()) - x),
            std::max(0.f, std::min(shown.top(), limit.top()) - y)};
    }
    return shown;
}

bool ScrollView::isShownAt(const Node* node, Point world)
{
    // Starts at the parent: the node's own bounds are left to isHit().
    for (node = node->parent(); node; node = node->parent()) {
        const bool clips = dynamic_cast<const ScrollView*>(node) || dynamic_cast<const PageView*>(node);
        if (clips && !Rect{0, 0, node->width(), node->height()}.contains(node->fromWorld(world)))
            return false;
    }
    return true;
}

bool ScrollView::isHit(const Node* node, const Touch& touch)
{
    return node->visibleInTree() && Rect{0, 0, node->width(), node->height()}.contains(touch.in(node))
        && isShownAt(node, touch.location);
}

bool ScrollView::scrollsAlong(ScrollDirection axis) const
{
    return direction_ == axis || direction_ == ScrollDirection::Both;
}

bool ScrollView::touchBegan(const Touch& touch)
{
    if (motion_->touch == touch.id)
        return true; // a second listener may bring the same touch
    if (!touchEnabled_ || motion_->touch != kNoTouch || !isHit(this, touch))
        return false;
    motion_->touch = touch.id;
    motion_->kind = Motion::Held;
    motion_->last = fromWorld(touch.location);
    motion_->speed = {};
    return true;
}

void ScrollView::touchMoved(const Touch& touch)
{
    if (motion_->touch != touch.id)
        return;
    const Point finger = fromWorld(touch.location);
    const Point delta = finger - motion_->last;
    // last stays at the starting point until the drag begins, so slow small moves add up. A move
    // of (6, 6) is about 8.5 long and starts a drag; (8, 0) does not yet.
    if (!dragging_ && delta.length() <= kDragStart)
        return;
    // Also true when code began a glide during the drag: the next move takes the content back.
    // seen is set anew so that the glide does not count as finger speed.
    if (!dragging_ || motion_->kind != Motion::Held) {
        dragging_ = true;
        motion_->kind = Motion::Held;
        motion_->seen = offset();
        every(kTimer, 0, [this](float dt) { advance(dt); });
    }
    motion_->last = finger;
    // Movement along a locked axis is dropped, though it did count towards starting the drag.
    dragBy({scrollsAlong(ScrollDirection::Horizontal) ? delta.x : 0,
        scrollsAlong(ScrollDirection::Vertical) ? delta.y : 0});
}

void ScrollView::dragBy(Point delta)
{
    Point wanted = offset() + delta;
    const Point allowed = inRange(wanted);
    if (!bounce_)
        wanted = allowed;
    else { // the content follows the finger by half where it leaves its range
        // With the upper limit 0, offset 0 and a finger move of 10, wanted is 10 but allowed is 0,
        // so the content moves to 5.
        wanted.x = wanted.x == allowed.x ? wanted.x : offset().x + delta.x / 2;
        wanted.y = wanted.y == allowed.y ? wanted.y : offset().y + delta.y / 2;
    }
    content_->setPosition(wanted);
    scrolled();
}

void ScrollView::touchEnded(const Touch& touch)
{
    if (motion_->touch != touch.id)
        return;
    letGo();
}

void ScrollView::touchCancelled(const Touch&)
{
    if (motion_->touch != kNoTouch)
        letGo();
}

void ScrollView::letGo()
{
    motion_->touch = kNoTouch;
    if (motion_->kind != Motion::Held)
        return; // moved from code meanwhile
    motion_->kind = dragging_ ? Motion::Pushed : Motion::Still;
    dragging_ = false;
}

// One timer follows the finger to learn its speed, then lets the content run out, and glides.
void ScrollView::advance(float dt)
{
    Motion& m = *motion_;
    if (m.kind == Motion::Held) {
        // Measured each frame from the content, not the finger. A finger that rests before lifting
        // brings the speed to 0, so the content is not pushed on. Without the test a frame of no
        // length would divide by zero.
        if (dt > 0)
            m.speed = (offset() - m.seen) * (1 / dt);
        m.seen = offset();
    } else if (m.kind == Motion::Pushed) {
        const Point wanted = offset() + m.speed * dt;
        m.speed = m.speed * std::exp(-kSlowing * dt);
        const Point allowed = inRange(wanted);
        // With bounce this turns the push into a short glide back to the edge. Without it the
        // content stops there and the next tick cancels the timer.
        if (wanted != allowed)
            return bounce_ ? setOffset(allowed, kReturnSeconds) : setOffset(allowed);
        if (m.speed.length() < kSlowest)
            m.kind = Motion::Still;
        content_->setPosition(wanted);
        scrolled();
    } else if (m.kind == Motion::Gliding) {
        m.elapsed += dt;
        const float share = std::min(m.elapsed / m.seconds, 1.f);
        // Set before scrolled(): if that starts another glide the kind is Gliding again, and the
        // check at the end leaves the timer running.
        if (share >= 1)
            m.kind = Motion::Still;
        content_->setPosition(share < 1 ? m.from + (m.to - m.from) * easeOut(share) : m.to);
        scrolled();
    }
    if (m.kind == Motion::Still)
        cancel(kTimer);
}

void ScrollView::exited()
{
    Layer::exited();
    touchCancelled({});
}

void ScrollView::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    if (!visible())
        return;
    // The clip covers the view's own box in the space of the renderer and has to be popped after
    // the children are drawn.
    renderer.pushClip((parentTransform * toParent()).apply(Rect{0, 0, viewSize_.width, viewSize_.height}));
    Layer::drawTree(renderer, parentTransform, flags);
    renderer.popClip();
}

RefPtr<ScrollPanel> ScrollPanel::create(Size viewSize)
{
    auto panel = make<ScrollPanel>();
    panel->setViewSize(viewSize);
    return panel;
}

ScrollPanel::ScrollPanel()
{
    setIgnoresAnchorForPosition(false);
    setAnchor(0, 0);
    direction_ = ScrollDirection::Vertical;
    bounce_ = false;
}

void ScrollPanel::setViewSize(Size size)
{
    ScrollView::setViewSize(size);
    // Applies the size that was asked for again, as the minimum depends on the window. This also
    // returns to the top.
    setScrollSize(innerSize_);
}

void ScrollPanel::setScrollSize(Size size)
{
    // Kept before it is enlarged, so the content can shrink again with the window. In a window 200
    // high, a request of 150 gives content 200 high.
    innerSize_ = size;
    ScrollView::setScrollSize({std::max(size.width, viewSize_.width), std::max(size.height, viewSize_.height)});
    scrollToTop();
}

void ScrollPanel::scrollToTop(float seconds)
{
    // The top is the lowest y offset, as y grows upwards; x is kept.
    setOffset({offset().x, minOffset().y}, seconds);
}

} // namespace engine
