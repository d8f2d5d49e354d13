// Buttons that call back with themselves. A menu hears touches in scene order and swallows those that hit an item.
#pragma once

#include "engine/event/Events.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Layer.h"

#include <functional>

namespace engine {

class MenuItem : public Node {
public:
    using Callback = std::function<void(Node* sender)>;
    MenuItem();
    void setCallback(Callback callback) { callback_ = std::move(callback); }
    // Virtual, like setSelected(), so that an item with pictures can change them along with the
    // flag.
    virtual void setEnabled(bool enabled) { enabled_ = enabled; }
    bool enabled() const { return enabled_; }
    virtual void setSelected(bool selected) { selected_ = selected; }
    bool selected() const { return selected_; }
    virtual void activate(); // as if pressed and released

protected:
    // May be empty; activate() then does nothing.
    Callback callback_;
    bool enabled_ = true;
    bool selected_ = false;
};

// Three pictures; a missing disabled one shows the normal one.
class SpriteItem : public MenuItem {
public:
    static RefPtr<SpriteItem> create(Node* normal, Node* selected, Node* disabled = nullptr, Callback callback = {});
    // Also gives the item the size of this node, or no size for null.
    void setNormal(Node* node);
    void setSelectedPicture(Node* node);
    void setDisabled(Node* node);
    Node* normal() const { return pictures_[0]; }
    Node* selectedPicture() const { return pictures_[1]; }
    Node* disabled() const { return pictures_[2]; }
    void setEnabled(bool enabled) override;
    void setSelected(bool selected) override;

private:
    void setPicture(int index, Node* node);
    void showRightPicture();
    // By state: 0 normal, 1 selected, 2 disabled. Places may be null, and those in use are
    // children of the item too.
    RefPtr<Node> pictures_[3];
};

class Menu : public Layer {
public:
    static RefPtr<Menu> create() { return make<Menu>(); }
    Menu();
    // Does not end a press under way: the item stays selected until the finger lifts, and
    // touchEnded() then skips its callback.
    void setEnabled(bool enabled) { enabled_ = enabled; }
    bool enabled() const { return enabled_; }
    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    void exited() override;

protected:
    // Null where no enabled, visible item lies under the touch.
    MenuItem* itemAt(const Touch& touch) const;

private:
    bool enabled_ = true;
    // The item the finger went down on, kept even while the finger is off it. Holding a reference
    // lets the touch end properly if the item is removed meanwhile.
    RefPtr<MenuItem> pressed_;
};

} // namespace engine
