#include "AbsLayer.h"
#include "AbsScene.h"
#include "engine/event/Events.h"
#include "engine/widget/Widgets.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kMaxAncestors = 50;
constexpr int kSilentCatcher = 25007002;

struct TagRange {
    int first, last;
    bool holds(int tag) const { return tag >= first && tag <= last; }
};
constexpr TagRange kChatButtons{26007900, 26007909};

// Buttons that mean the same on every screen, once the screen itself has left them alone.
constexpr struct {
    TagRange tags;
    bool (AbsScene::*handle)(engine::Node*);
} kShared[] = {
    {{1007002, 1007011}, &AbsScene::topMenuCallback},
    {{23007001, 23007011}, &AbsScene::righttopMenuCallback},
    {{22007001, 22007021}, &AbsScene::popupMenuCallback},
};

bool pressShared(AbsScene& scene, engine::Node* sender, int tag)
{
    if (tag == ui::kBackButton) {
        layouts().CloseScene(true, 1);
        return true;
    }
    for (const auto& row : kShared)
        if (row.tags.holds(tag))
            return (scene.*row.handle)(sender);
    return false;
}

void playClick(int tag)
{
    if (tag == kSilentCatcher)
        return;
    const bool isBack = tag == ui::kBackButton || tag == ui::kPopupClose;
    sounds().playEffect(isBack ? SoundManager::BACKBUTTON_TOUCH : SoundManager::BUTTON_TOUCH);
}

}

AbsScene* LayoutManager::findOwner(Node* sender) const
{
    Node* node = sender;
    for (int i = 0; node && i < kMaxAncestors; ++i, node = node->parent())
        if (auto* scene = dynamic_cast<AbsScene*>(node))
            return scene;
    return nullptr;
}

void LayoutManager::menuCallback(Node* sender)
{
    if (!sender || std::exchange(hadEventThisFrame_, true) || stack_.empty())
        return;
    // Handlers close popups and scenes.
    const engine::RefPtr<Node> keepSender(sender);
    const engine::RefPtr<AbsScene> top(getScene());
    const int tag = sender->tag();
    if (tag < 0)
        return;
    if (kChatButtons.holds(tag)) {
        if (AbsLayer* chat = chatLayer())
            chat->menuCallback(sender);
        return;
    }
    if (top && top->menuCallback_networkError(sender))
        return;
    if (top && top->getAbsLayer() && top->getAbsLayer()->getIgnoreMenuEvent())
        return;
    if (tutorial().processButton(sender) || isAsyncLoad_ || ignoresMenuEvents_)
        return;
    const engine::RefPtr<AbsScene> owner(findOwner(sender));
    if (!owner || owner != getScene())
        return;

    if (!owner->menuCallback(sender) && !tutorial().menuCallback(sender))
        pressShared(*owner, sender, tag);
    if (playsClick_)
        playClick(tag);
    playsClick_ = true;
}

void LayoutManager::uiButtonEvent(engine::Button* sender, engine::ButtonEvent event)
{
    if (event == engine::ButtonEvent::Ended)
        menuCallback(sender);
}

void LayoutManager::pageViewEvent(Node*, int page)
{
    if (AbsScene* scene = getScene())
        scene->drawPageviewAtIndex(page);
}

// --- Input of whole trees

namespace {

using Tags = std::initializer_list<int>;

bool isExcepted(const engine::Node& node, Tags exceptions)
{
    return std::find(exceptions.begin(), exceptions.end(), node.tag()) != exceptions.end();
}

bool setButtonEnabled(engine::Node* node, bool enable)
{
    if (auto* menu = dynamic_cast<engine::Menu*>(node))
        menu->setEnabled(enable);
    else if (auto* button = dynamic_cast<CustomActionButton*>(node))
        button->setEnable(enable);
    else
        return false;
    return true;
}

bool setScrollingEnabled(engine::Node* node, bool enable)
{
    if (auto* table = dynamic_cast<engine::TableView*>(node))
        table->setTouchEnabled(enable);
    else if (auto* pages = dynamic_cast<engine::PageView*>(node))
        pages->setTouchEnabled(enable);
    else
        return false;
    return true;
}

// The cells of a table stand in its moving content, which is a child like any other.
std::vector<engine::RefPtr<engine::Node>> childrenOf(const engine::Node* node)
{
    return node ? node->children() : std::vector<engine::RefPtr<engine::Node>>();
}

}

void LayoutManager::enableAllButtons(Node* node, bool enable, Tags exceptions)
{
    for (const auto& child : childrenOf(node))
        if (!isExcepted(*child, exceptions) && !setButtonEnabled(child, enable))
            enableAllButtons(child, enable);
}

void LayoutManager::enableAllEvent(Node* node, bool enable, Tags exceptions)
{
    for (const auto& child : childrenOf(node)) {
        if (isExcepted(*child, exceptions))
            continue;
        if (setButtonEnabled(child, enable) || setScrollingEnabled(child, enable))
            engine::dispatcher().removeAll(child);
        enableAllEvent(child, enable);
    }
}

void LayoutManager::setMenuEnable(engine::Menu* menu, bool enable)
{
    for (const auto& child : childrenOf(menu))
        if (auto* item = dynamic_cast<engine::MenuItem*>(child.get()); item && item->visible())
            item->setEnabled(enable);
}

void LayoutManager::forceTouchEnded(Node* node)
{
    for (const auto& child : childrenOf(node)) {
        auto* button = dynamic_cast<CustomActionButton*>(child.get());
        if (button && button->isPressed())
            button->forceTouchEnded();
        else
            forceTouchEnded(child);
    }
}
