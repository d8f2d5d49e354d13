/*
 * Holds the tree that scenes are made of. A node owns its children by reference and knows its
 * parent by a plain pointer, so add(), remove() and the destructor must keep both sides in step.
 * Matrices and child order are worked out late, when flags say they are stale, while shown colour
 * and opacity are pushed down the tree at once. entered() and exited() spread from parent to
 * children and decide, with pause(), whether a node sleeps. drawTree() refreshes world transforms,
 * then draws the children below zero, the node itself and the rest.
 */
#include "engine/scene/Node.h"

#include "engine/base/Log.h"
#include "engine/render/Pixels.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Scheduler.h"

#include <algorithm>

namespace engine {

namespace {

// Each add() and setZ() takes the next number, so among children of equal z the latest comes last.
std::uint32_t additions = 0;

// A long row of pictures waits for memory more than for anything else.
void fetchAhead(const Node* node)
{
    constexpr int kCacheLine = 64;
    constexpr int kPicture = 7; // lines
    for (int line = 0; line < kPicture; ++line)
        __builtin_prefetch(reinterpret_cast<const char*>(node) + line * kCacheLine);
}

} // namespace

Node::Node()
{
    refreshSleep();
}

Node::~Node()
{
    forgetActions();
    // Others may still hold the children, so their parent pointers must be cleared before this
    // node is gone. The list is emptied first, so exit handlers find no children here.
    for (const RefPtr<Node>& child : std::exchange(children_, {})) {
        child->parent_ = nullptr;
        if (child->entered_)
            child->exited();
    }
}

// --- Tree

void Node::add(Node* child, int z)
{
    // isInside() counts the node itself, so this refuses to add a node to itself or to one of its
    // descendants, which would close a loop.
    const bool isFree = child && !child->parent_ && !isInside(child);
    if (!ENGINE_ASSERT(isFree))
        return;
    child->z_ = z;
    child->order_ = ++additions;
    child->parent_ = this;
    child->moved_ = true;
    // A child with the same z as the last needs no sort, as its order is higher: after z 0 and 5,
    // adding 5 keeps the list sorted, adding 3 does not.
    unsorted_ |= !children_.empty() && children_.back()->z_ > z;
    children_.emplace_back(child);
    child->refreshLook();
    if (entered_)
        child->entered();
}

void Node::add(Node* child, int z, int tag)
{
    // add() refuses a child that already has a parent, so its tag is left alone.
    if (child && !child->parent())
        child->setTag(tag);
    add(child, z);
}

void Node::add(Node* child, int z, const std::string& name)
{
    if (child && !child->parent())
        child->setName(name);
    add(child, z);
}

void Node::remove(Node* child, bool cleanup)
{
    if (!child || child->parent_ != this)
        return;
    // The list may hold the last reference; this one keeps the child alive through its handlers
    // and the erase.
    const RefPtr<Node> kept = child;
    if (child->entered_)
        child->exited();
    if (cleanup)
        child->cleanup();
    if (child->parent_ != this) // a handler was faster
        return;
    child->parent_ = nullptr;
    std::erase(children_, kept);
    child->refreshLook();
}

void Node::detach(bool cleanup)
{
    if (parent_)
        parent_->remove(this, cleanup);
}

void Node::removeAll(bool cleanup)
{
    // children() returns a copy, so the loop survives removals. The qualified call uses this
    // class's remove() even where a subclass has its own.
    for (const RefPtr<Node>& child : children())
        Node::remove(child, cleanup);
}

void Node::removeByTag(int tag, bool cleanup)
{
    if (Node* child = childByTag(tag))
        child->detach(cleanup); // a scrolling view holds it one node further down
}

Scene* Node::scene() const
{
    const Node* root = this;
    while (root->parent_)
        root = root->parent_;
    return dynamic_cast<Scene*>(const_cast<Node*>(root));
}

std::vector<RefPtr<Node>> Node::children() const
{
    sortChildren();
    return children_;
}

Node* Node::childByTag(int tag) const
{
    sortChildren();
    for (const RefPtr<Node>& child : children_)
        if (child->tag_ == tag)
            return child;
    return nullptr;
}

Node* Node::childNamed(const std::string& name) const
{
    sortChildren();
    for (const RefPtr<Node>& child : children_)
        if (child->name_ == name)
            return child;
    return nullptr;
}

Node* Node::childAt(std::initializer_list<int> tags) const
{
    auto* node = const_cast<Node*>(this);
    for (int tag : tags)
        if (node = node->childByTag(tag); !node)
            return nullptr;
    return node;
}

bool Node::isInside(const Node* ancestor) const
{
    const Node* node = this;
    while (node && node != ancestor)
        node = node->parent_;
    return node && ancestor;
}

void Node::setZ(int z)
{
    z_ = z;
    // Taken even when z stays the same, which moves the node behind its equals in the list and so
    // draws it later.
    order_ = ++additions;
    if (parent_)
        parent_->unsorted_ = true;
}

void Node::sortChildren() const
{
    if (!std::exchange(unsorted_, false))
        return;
    std::sort(children_.begin(), children_.end(), [](const RefPtr<Node>& a, const RefPtr<Node>& b) {
        return a->z_ != b->z_ ? a->z_ < b->z_ : a->order_ < b->order_;
    });
}

bool Node::isDrawnAfter(const Node& other) const
{
    const auto depth = [](const Node* node) {
        int count = 0;
        while ((node = node->parent_))
            ++count;
        return count;
    };
    const Node* a = this;
    const Node* b = &other;
    const Node* belowA = nullptr;
    const Node* belowB = nullptr;
    const int depthA = depth(a);
    const int depthB = depth(b);
    const auto climb = [](const Node*& node, const Node*& below) { below = std::exchange(node, node->parent_); };
    for (int i = depthB; i < depthA; ++i)
        climb(a, belowA);
    for (int i = depthA; i < depthB; ++i)
        climb(b, belowB);
    // Both stand at the same depth now and climb until they meet, which leaves belowA and belowB
    // as the children of the common ancestor. One stays null if its node is that ancestor, both if
    // the nodes are the same. Separate trees meet at null, and their roots are compared.
    while (a != b) {
        climb(a, belowA);
        climb(b, belowB);
    }
    // Children below zero are drawn before their parent's own picture.
    if (!belowA || !belowB)
        return belowA ? belowA->z_ >= 0 : belowB && belowB->z_ < 0;
    if (belowA->z_ != belowB->z_)
        return belowA->z_ > belowB->z_;
    return belowA->order_ != belowB->order_ ? belowA->order_ > belowB->order_ : belowA->id() > belowB->id();
}

// --- Place and shape

void Node::setPosition(Point position)
{
    if (position == position_)
        return;
    position_ = position;
    // The two flags are cleared at different times: localDirty_ by toParent(), moved_ by
    // drawTree(), which has to tell the children as well.
    localDirty_ = moved_ = true;
}

void Node::setScale(float x, float y)
{
    if (x == scaleX_ && y == scaleY_)
        return;
    scaleX_ = x;
    scaleY_ = y;
    localDirty_ = moved_ = true;
}

void Node::setRotation(float degrees)
{
    if (degrees == rotation_)
        return;
    rotation_ = degrees;
    localDirty_ = moved_ = true;
}

void Node::setSkew(float x, float y)
{
    if (x == skewX_ && y == skewY_)
        return;
    skewX_ = x;
    skewY_ = y;
    localDirty_ = moved_ = true;
}

void Node::setAnchor(Point anchor)
{
    if (anchor == anchor_)
        return;
    anchor_ = anchor;
    localDirty_ = moved_ = true;
}

void Node::setContentSize(Size size)
{
    contentSize_ = size;
    localDirty_ = moved_ = true;
}

void Node::setIgnoresAnchorForPosition(bool ignores)
{
    ignoresAnchor_ = ignores;
    localDirty_ = moved_ = true;
}

const Affine& Node::toParent() const
{
    if (!std::exchange(localDirty_, false))
        return local_;
    Affine& t = local_;
    t = placed(position_, {scaleX_, scaleY_}, rotation_, {skewX_, skewY_});
    const Point pivot = {anchor_.x * contentSize_.width, anchor_.y * contentSize_.height};
    // Brings the anchor point to the position. If the anchor is ignored, the unscaled pivot is
    // added back: at scale 2 with a pivot x of 50, tx loses 100 and regains 50, so the pivot stays
    // where scale 1 had it.
    t.tx -= t.a * pivot.x + t.c * pivot.y;
    t.ty -= t.b * pivot.x + t.d * pivot.y;
    if (ignoresAnchor_) {
        t.tx += pivot.x;
        t.ty += pivot.y;
    }
    return t;
}

void Node::setToParent(const Affine& transform)
{
    position_ = {transform.tx, transform.ty};
    // Scale, rotation and skew keep their old values, so the next setter that marks the node dirty
    // makes toParent() rebuild the matrix from them, and this one is lost.
    local_ = transform;
    localDirty_ = false;
    moved_ = true;
}

Affine Node::worldTransform() const
{
    Affine result = toParent();
    for (const Node* node = parent_; node; node = node->parent_)
        result = node->toParent() * result;
    return result;
}

Rect Node::boundingBox() const
{
    return toParent().apply(Rect{0, 0, contentSize_.width, contentSize_.height});
}

// --- Look

void Node::setVisible(bool visible)
{
    moved_ |= visible && !visible_; // what moved meanwhile was not seen
    visible_ = visible;
}

bool Node::visibleInTree() const
{
    const Node* node = this;
    while (node && node->visible_)
        node = node->parent_;
    return !node;
}

void Node::setOpacity(std::uint8_t opacity)
{
    if (opacity == opacity_)
        return;
    opacity_ = opacity;
    refreshLook();
}

void Node::setColor(Color3 color)
{
    if (color == color_)
        return;
    color_ = color;
    refreshLook();
}

void Node::setCascadeOpacity(bool cascade)
{
    cascadeOpacity_ = cascade;
    for (const RefPtr<Node>& child : children_)
        child->refreshLook();
}

void Node::setCascadeColor(bool cascade)
{
    cascadeColor_ = cascade;
    for (const RefPtr<Node>& child : children_)
        child->refreshLook();
}

void Node::setFollowsParent(bool follows)
{
    followsParent_ = follows;
    refreshLook();
}

std::uint8_t Node::passedOpacity(const Node& child) const
{
    return cascadeOpacity_ || child.followsParent_ ? shownOpacity_ : std::uint8_t{255};
}

Color3 Node::passedColor(const Node& child) const
{
    return cascadeColor_ || child.followsParent_ ? shownColor_ : Color3{};
}

void Node::refreshLook()
{
    updateShownColor(
        parent_ ? parent_->passedOpacity(*this) : std::uint8_t{255}, parent_ ? parent_->passedColor(*this) : Color3{});
}

void Node::updateShownColor(std::uint8_t parentOpacity, Color3 parentColor)
{
    // The parent's value already includes its own ancestors: opacity 128 under a passed 128 shows
    // as about 64.
    shownOpacity_ = multiply(opacity_, parentOpacity);
    shownColor_ = {
        multiply(color_.r, parentColor.r), multiply(color_.g, parentColor.g), multiply(color_.b, parentColor.b)};
    for (const RefPtr<Node>& child : children_)
        if (cascadeOpacity_ || cascadeColor_ || child->followsParent_)
            child->updateShownColor(passedOpacity(*child), passedColor(*child));
}

// --- User word

std::int64_t Node::userWord() const
{
    // get_if gives null when another type is stored, so these getters answer 0 or null instead of
    // throwing.
    const auto* value = std::get_if<std::int64_t>(&userWord_);
    return value ? *value : 0;
}

void* Node::userPointer() const
{
    void* const* value = std::get_if<void*>(&userWord_);
    return value ? *value : nullptr;
}

Trackable* Node::userLink() const
{
    const auto* value = std::get_if<WeakPtr<Trackable>>(&userWord_);
    return value ? value->get() : nullptr;
}

// --- Life

void Node::entered()
{
    // Set before the children are visited, so a repeated call does nothing. The loop below runs
    // over a copy, and a handler may have moved or entered a child meanwhile, hence both tests.
    if (std::exchange(entered_, true))
        return;
    refreshSleep();
    for (const RefPtr<Node>& child : children())
        if (child->parent_ == this && !child->entered_)
            child->entered();
}

void Node::exited()
{
    if (!std::exchange(entered_, false))
        return;
    refreshSleep();
    for (const RefPtr<Node>& child : children())
        if (child->parent_ == this && child->entered_)
            child->exited();
}

void Node::pause()
{
    paused_ = true;
    refreshSleep();
}

void Node::resume()
{
    paused_ = false;
    refreshSleep();
}

void Node::refreshSleep()
{
    // The link keeps a copy of isRunning(), so this must follow each change of entered_ or
    // paused_.
    link()->asleep = !isRunning();
}

// --- Timers

void Node::every(const std::string& name, float interval, std::function<void(float)> callback)
{
    scheduler().every(this, name, interval, std::move(callback));
}

void Node::once(const std::string& name, float delay, std::function<void(float)> callback)
{
    scheduler().once(this, name, delay, std::move(callback));
}

void Node::cancel(const std::string& name)
{
    scheduler().cancel(this, name);
}

bool Node::isScheduled(const std::string& name) const
{
    return scheduler().isScheduled(this, name);
}

// --- Drawing

void Node::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    if (!visible_)
        return;
    // A node that moved hands TransformChanged on to its children, since their world transforms
    // build on its own. Without it they reuse world_.
    if (moved_ || (flags & TransformChanged)) {
        moved_ = false;
        flags |= TransformChanged;
        world_ = parentTransform * toParent();
    }
    if (children_.empty()) {
        draw(renderer, world_, flags);
        return;
    }
    sortChildren();
    std::size_t i = 0;
    for (; i < children_.size() && children_[i]->z_ < 0; ++i)
        children_[i]->drawTree(renderer, world_, flags);
    draw(renderer, world_, flags);
    for (; i < children_.size(); ++i) {
        if (i + 3 < children_.size())
            fetchAhead(children_[i + 3]);
        children_[i]->drawTree(renderer, world_, flags);
    }
}

void Node::draw(Renderer&, const Affine&, std::uint32_t) { }

void Node::drawElsewhere(Renderer& renderer, const Affine& parentTransform)
{
    drawTree(renderer, parentTransform, TransformChanged);
    // world_ now belongs to the other place, so the next ordinary draw must work it out again, for
    // the children too.
    moved_ = true;
}

} // namespace engine
