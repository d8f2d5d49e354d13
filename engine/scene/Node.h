// The tree of everything that is shown: place, size, look, children, and what belongs to a node
// (its actions, timers and listeners wait while it is not entered).
#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Object.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <variant>
#include <vector>

namespace engine {

class Action;
struct ActionSet;
class Renderer;
class Scene;

class Node : public Object {
public:
    static RefPtr<Node> create() { return make<Node>(); }
    Node();
    virtual bool init() { return true; }

    // Tree
    void add(Node* child) { add(child, child ? child->z() : 0); }
    virtual void add(Node* child, int z);
    void add(Node* child, int z, int tag);
    void add(Node* child, int z, const std::string& name);
    void remove(Node* child, bool cleanup = true);
    void detach(bool cleanup = true);
    virtual void removeAll(bool cleanup = true);
    void removeByTag(int tag, bool cleanup = true);
    Node* parent() const { return parent_; }
    Scene* scene() const; // the scene that the node stands in, or null
    std::vector<RefPtr<Node>> children() const; // a copy, safe to walk while it changes
    std::size_t childCount() const { return children_.size(); }
    virtual Node* childByTag(int tag) const; // scrolling views look into their content
    virtual Node* childNamed(const std::string& name) const;
    Node* childAt(std::initializer_list<int> tags) const; // null as soon as one is missing
    template <class T>
    T* childAs(std::initializer_list<int> tags) const { return dynamic_cast<T*>(childAt(tags)); }
    bool isInside(const Node* ancestor) const; // true for the node itself

    // Who
    int tag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }
    int z() const { return z_; }
    void setZ(int z); // moves the node behind its equals
    float globalZ() const { return globalZ_; }
    void setGlobalZ(float z) { globalZ_ = z; }

    // Place and shape
    virtual void setPosition(Point position);
    void setPosition(float x, float y) { setPosition(Point{x, y}); }
    Point position() const { return position_; }
    float x() const { return position_.x; }
    float y() const { return position_.y; }
    void setX(float x) { setPosition(Point{x, position_.y}); }
    void setY(float y) { setPosition(Point{position_.x, y}); }
    virtual void setScale(float x, float y);
    void setScale(float scale) { setScale(scale, scale); }
    void setScaleX(float scale) { setScale(scale, scaleY_); }
    void setScaleY(float scale) { setScale(scaleX_, scale); }
    float scaleX() const { return scaleX_; }
    float scaleY() const { return scaleY_; }
    float scale() const { return scaleX_; }
    virtual void setRotation(float degrees);
    float rotation() const { return rotation_; }
    virtual void setSkew(float x, float y);
    float skewX() const { return skewX_; }
    float skewY() const { return skewY_; }
    virtual void setAnchor(Point anchor);
    void setAnchor(float x, float y) { setAnchor(Point{x, y}); }
    Point anchor() const { return anchor_; }
    virtual void setContentSize(Size size);
    Size contentSize() const { return contentSize_; }
    float width() const { return contentSize_.width; }
    float height() const { return contentSize_.height; }
    Rect boundingBox() const; // in the parent's space

    // Look
    virtual void setVisible(bool visible);
    bool visible() const { return visible_; }
    bool visibleInTree() const; // with all ancestors
    virtual void setOpacity(std::uint8_t opacity);
    std::uint8_t opacity() const { return opacity_; }
    virtual void setColor(Color3 color);
    Color3 color() const { return color_; }
    void setCascadeOpacity(bool cascade);
    bool cascadeOpacity() const { return cascadeOpacity_; }
    void setCascadeColor(bool cascade);
    bool cascadeColor() const { return cascadeColor_; }
    // Inner parts of composite nodes take their parent's opacity and colour whatever its cascade flags say.
    void setFollowsParent(bool follows);
    std::uint8_t shownOpacity() const { return shownOpacity_; } // with what ancestors pass down
    Color3 shownColor() const { return shownColor_; }

    // Space
    const Affine& toParent() const;
    Affine worldTransform() const;
    Point toWorld(Point local) const { return worldTransform().apply(local); }
    Point fromWorld(Point world) const { return worldTransform().inverse().apply(world); }

    // One slot holding nothing, a number, a plain pointer or a weak link; the wrong kind reads as 0 or null.
    void setUserWord(std::int64_t value) { userWord_ = value; }
    void setUserPointer(void* pointer) { userWord_ = pointer; }
    void setUserLink(Trackable* target) { userWord_ = WeakPtr<Trackable>(target); }
    std::int64_t userWord() const;
    void* userPointer() const;
    Trackable* userLink() const;
    void setUserObject(Object* object) { userObject_ = object; }
    Object* userObject() const { return userObject_; }

    // Life. Overrides call the base first; both may be called by hand and repeatedly.
    virtual void entered();
    virtual void exited();
    bool isEntered() const { return entered_; }
    void pause();
    void resume();
    bool isPaused() const { return paused_; }
    bool isRunning() const { return entered_ && !paused_; }

    // Actions
    Action* run(Action* action);
    void stopTagged(int tag);
    Action* actionTagged(int tag) const;
    std::size_t runningActions() const;
    virtual void cleanup(); // stops actions and timers of the whole subtree
    void stopAll();

    // Timers, known by (this node, name). Interval 0 means each frame.
    void every(const std::string& name, float interval, std::function<void(float)> callback);
    void once(const std::string& name, float delay, std::function<void(float)> callback);
    void cancel(const std::string& name);
    bool isScheduled(const std::string& name) const;

    // Drawing. `flags` tells whether an ancestor moved.
    enum DrawFlags : std::uint32_t { TransformChanged = 1 };
    virtual void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags);
    virtual void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags);
    // Draws the tree in another place than its own (offscreen pictures); the next frame finds its way back.
    void drawElsewhere(Renderer& renderer, const Affine& parentTransform);
    bool isDrawnAfter(const Node& other) const; // nearer to the eye

protected:
    ~Node() override;

    // Layers, menus and scrolling views stand with their corner on their position, whatever their anchor.
    void setIgnoresAnchorForPosition(bool ignores);
    virtual void updateShownColor(std::uint8_t parentOpacity, Color3 parentColor); // cascade
    // For who works places out itself; holds until one of the values above is set again.
    void setToParent(const Affine& transform);
    const std::vector<RefPtr<Node>>& childList() const { return children_; } // in drawing order
    void sortChildren() const;

    // What a child gets from this node to multiply its own look with.
    std::uint8_t passedOpacity(const Node& child) const;
    Color3 passedColor(const Node& child) const;

private:
    friend class ActionRunner;
    void forgetActions();
    void refreshLook();
    void refreshSleep();

    // What every frame reads comes first.
    bool visible_ = true;
    bool entered_ = false;
    bool paused_ = false;
    bool moved_ = true;
    mutable bool localDirty_ = true;
    mutable bool unsorted_ = false;
    bool ignoresAnchor_ = false;
    bool cascadeOpacity_ = false;
    bool cascadeColor_ = false;
    bool followsParent_ = false;
    std::uint8_t opacity_ = 255;
    std::uint8_t shownOpacity_ = 255;
    Color3 color_;
    Color3 shownColor_;
    int z_ = 0;
    float globalZ_ = 0;
    mutable std::vector<RefPtr<Node>> children_;
    Affine world_; // as last drawn
    mutable Affine local_;
    Point position_;
    Point anchor_;
    Size contentSize_;
    float scaleX_ = 1;
    float scaleY_ = 1;
    float rotation_ = 0;
    float skewX_ = 0;
    float skewY_ = 0;
    Node* parent_ = nullptr;
    std::uint32_t order_ = 0; // of adding
    int tag_ = -1;
    ActionSet* actions_ = nullptr; // the runner's
    std::string name_;
    std::variant<std::monostate, std::int64_t, void*, WeakPtr<Trackable>> userWord_;
    RefPtr<Object> userObject_;
};

} // namespace engine
