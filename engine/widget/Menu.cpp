/*
 * Turns touches into button presses. touchBegan() finds the item under the finger and keeps it in
 * pressed_; moves switch its selected state as the finger leaves it and comes back, and
 * touchEnded() activates it if the finger lifts over it. The flags live in the item, and a picture
 * item shows one of its pictures to match them.
 */
#include "engine/widget/Menu.h"

#include "engine/widget/ScrollView.h"

namespace engine {

MenuItem::MenuItem()
{
    setAnchor(0.5f, 0.5f);
}

void MenuItem::activate()
{
    if (!enabled_ || !callback_)
        return;
    // The callback may take this item out of its menu, which could drop the last reference while
    // activate() still runs.
    const RefPtr<MenuItem> keep(this);
    const Callback callback = callback_; // it may be replaced by what it calls
    callback(this);
}

RefPtr<SpriteItem> SpriteItem::create(Node* normal, Node* selected, Node* disabled, Callback callback)
{
    auto item = make<SpriteItem>();
    item->setNormal(normal);
    item->setSelectedPicture(selected);
    item->setDisabled(disabled);
    item->setCallback(std::move(callback));
    return item;
}

void SpriteItem::setNormal(Node* node)
{
    setPicture(0, node);
    // Hits are tested against this size, so the normal picture alone decides how large the button
    // is.
    setContentSize(node ? node->contentSize() : Size{});
}

void SpriteItem::setSelectedPicture(Node* node)
{
    setPicture(1, node);
}
void SpriteItem::setDisabled(Node* node)
{
    setPicture(2, node);
}

void SpriteItem::setPicture(int index, Node* node)
{
    RefPtr<Node>& place = pictures_[index];
    if (place == node)
        return;
    if (place)
        remove(place);
    place = node;
    if (node) {
        node->setAnchor(0, 0);
        node->setPosition(0, 0);
        node->setFollowsParent(true);
        add(node);
    }
    showRightPicture();
}

void SpriteItem::setEnabled(bool enabled)
{
    // The flag changes first, because showRightPicture() reads it.
    MenuItem::setEnabled(enabled);
    showRightPicture();
}

void SpriteItem::setSelected(bool selected)
{
    MenuItem::setSelected(selected);
    showRightPicture();
}

void SpriteItem::showRightPicture()
{
    // Disabled wins over selected. A wanted picture that is missing falls back to 0: selected
    // without picture 1 shows picture 0.
    const int wanted = !enabled_ ? 2 : selected_ ? 1 : 0;
    const int shown = pictures_[wanted] ? wanted : 0;
    for (int i = 0; i < 3; ++i)
        if (pictures_[i])
            pictures_[i]->setVisible(i == shown);
}

Menu::Menu()
{
    TouchListener listener = touchHooksOf(this);
    listener.swallow = true;
    dispatcher().listen(this, std::move(listener));
}

static bool isHit(const MenuItem& item, const Touch& touch)
{
    return item.enabled() && ScrollView::isHit(&item, touch);
}

MenuItem* Menu::itemAt(const Touch& touch) const
{
    const auto items = children();
    // From the last child to the first, so where items overlap the later child gets the touch.
    for (auto item = items.rbegin(); item != items.rend(); ++item)
        if (auto* hit = dynamic_cast<MenuItem*>(item->get()); hit && isHit(*hit, touch))
            return hit;
    return nullptr;
}

bool Menu::touchBegan(const Touch& touch)
{
    // A second finger is refused while an item is pressed.
    if (!enabled_ || pressed_)
        return false;
    pressed_ = itemAt(touch);
    if (pressed_)
        pressed_->setSelected(true);
    return pressed_;
}

void Menu::touchMoved(const Touch& touch)
{
    if (pressed_)
        pressed_->setSelected(isHit(*pressed_, touch));
}

void Menu::touchEnded(const Touch& touch)
{
    // Cleared before activate(), so the callback finds no press under way.
    const RefPtr<MenuItem> item = std::exchange(pressed_, nullptr);
    if (!item)
        return;
    item->setSelected(false);
    // The callback is skipped if the item was disabled, hidden or taken out of this menu since the
    // press.
    if (enabled_ && item->parent() == this && isHit(*item, touch))
        item->activate();
}

void Menu::touchCancelled(const Touch&)
{
    if (const RefPtr<MenuItem> item = std::exchange(pressed_, nullptr))
        item->setSelected(false);
}

void Menu::exited()
{
    Layer::exited();
    touchCancelled({});
}

} // namespace engine
