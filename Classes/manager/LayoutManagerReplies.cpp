#include "AbsLayer.h"
#include "AbsScene.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/widget/Menu.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kBlockerName = "net_delay_menu_enable";

bool isChat(std::uint16_t id)
{
    return id == 337 || id == 338 || id == 339 || id == 341;
}

}

void LayoutManager::updataData(const LQuindle::ST_Packet& packet)
{
    if (stack_.empty())
        return;
    updataChatData(packet);
    if (AbsScene* scene = getScene())
        scene->updateLayer(&packet, true);
}

void LayoutManager::updataChatData(const LQuindle::ST_Packet& packet)
{
    if (AbsLayer* chat = isChat(packet.id) ? chatLayer() : nullptr)
        chat->updateDataOnTop(&packet);
}

void LayoutManager::updateTopMenuData()
{
    if (AbsScene* scene = getScene())
        scene->updateTopMenuData();
}

void LayoutManager::response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj& result)
{
    if (AbsScene* scene = getScene())
        scene->response_DownLoadData(&result);
}

// --- While a reply is awaited

// An invisible button as large as the window takes every press.
static engine::RefPtr<engine::Node> makeBlocker(engine::MenuItem::Callback pressed)
{
    const engine::Size visible = engine::director().visibleSize();
    const auto item =
        engine::SpriteItem::create(ui::container(visible), ui::container(visible), nullptr, std::move(pressed));
    item->setTag(25007002);
    const auto menu = engine::Menu::create();
    menu->setPosition(visible.width / 2, visible.height / 2);
    menu->add(item);
    const auto blocker = engine::ColorLayer::create({0, 0, 0, 0});
    blocker->add(menu, 0, 25007002);
    return blocker;
}

// Another scene may have come on top since the wait began, so that the end of it goes to all of them.
void LayoutManager::netwait_blockButtons(bool block)
{
    AbsScene* top = getScene();
    if (block && top && !top->childNamed(kBlockerName))
        top->add(makeBlocker(pressed()), 10, kBlockerName);
    if (block)
        return;
    for (const auto& scene : stack_)
        if (Node* blocker = scene ? scene->childNamed(kBlockerName) : nullptr)
            scene->remove(blocker);
}

void LayoutManager::netwait_displayLoading(bool show)
{
    if (AbsScene* top = getScene(); top && show)
        top->displayLoading(true);
    if (show)
        return;
    for (const auto& scene : stack_)
        if (scene)
            scene->displayLoading(false);
}

void LayoutManager::netwait_show_msg(int kind)
{
    if (AbsScene* scene = getScene())
        scene->netwait_show_msg(kind);
}

bool LayoutManager::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    AbsScene* scene = getScene();
    return scene && scene->netwait_do_proper_action(awaitedReply);
}

void LayoutManager::discardData(std::uint16_t awaitedReply)
{
    AbsScene* scene = getScene();
    if (AbsLayer* layer = scene ? scene->getAbsLayer() : nullptr)
        layer->discardData(awaitedReply);
}

void LayoutManager::showNetworkErrorPopup(bool gameServer)
{
    if (!history_.empty() && history_.back().sceneTag == SCENE_START)
        removeLoadingDimmer(engine::director().runningScene());
    if (AbsScene* scene = getScene())
        scene->showNetworkErrorPopup(gameServer);
}

void LayoutManager::keepNetworkErrorPopup()
{
    AbsScene* scene = getScene();
    const int tag = topSceneTag();
    if (!scene || !scene->getAbsLayer() || tag == SCENE_INIT || tag == SCENE_START) // these connect by themselves
        return;
    if (!scene->getAbsLayer()->getPopupByName("gameserver_ConnectFail.xml"))
        scene->showNetworkErrorPopup(true);
}

void LayoutManager::showKickOutPopup(int kind)
{
    AbsScene* scene = getScene();
    if (AbsLayer* layer = scene ? scene->getAbsLayer() : nullptr)
        layer->showKickOutPopup(static_cast<std::uint8_t>(kind));
}

int LayoutManager::topSceneTag()
{
    AbsScene* scene = getScene();
    return scene ? scene->getSceneTag() : 0;
}

// --- Effects

std::string LayoutManager::effectNoticeText(int index)
{
    return effects().getNotiStringAtIndex(index);
}

void LayoutManager::initEffects(const std::string& common, const std::string& localized, const std::string& sounds)
{
    effects().init(common, localized, sounds);
}
