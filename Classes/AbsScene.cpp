/*
 * Carries a screen from opening to leaving and hands outside events to its layer. runThisScene
 * makes the layer, inits it and adds it as a child, then show pushes or replaces the scene by its
 * tag. exited sets isReturning_ and the next entered reads and clears it, which is how a first
 * entry is told from coming back out from under another scene. Presses, packets and waiting
 * messages go through layer_, which is null until runThisScene, so the forwarding methods test it
 * first.
 */
#include "AbsScene.h"

#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/event/Events.h"
#include "engine/scene/Director.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "ui/NodeTools.h"

#include <cstring>

namespace {

constexpr const char* kFadeMusic = "schedule_fadeOutBGM";
constexpr const char* kLoadingName = "net_delay_loading";
constexpr const char* kRetryPopup = "popup_net_error";
constexpr const char* kLogoutPopup = "popup_net_force_logout";

bool prologueMusicFaded = false; // once a run

}

AbsScene::AbsScene(int sceneTag)
    : sceneTag_(sceneTag)
{
}

AbsScene::~AbsScene()
{
    // GameApplication listens for this name with GameContext::listenPurgeCachedData, so a dying
    // scene sets off a purge of the engine's caches.
    engine::dispatcher().dispatch("SceneDestruct");
}

// --- Opening

void AbsScene::runThisScene(const char* param)
{
    // The local reference keeps the layer alive until add makes it a child, as layer_ is a plain
    // pointer. layer_ is set before init so that code run from there can already find the layer
    // through getAbsLayer.
    const auto layer = makeLayer();
    layer_ = layer;
    layer->init(param);
    add(layer);
    show(param);
}

void AbsScene::show(const char* param)
{
    if (isAsync_)
        return; // LayoutManager shows it when its pictures have come
    auto& director = engine::director();
    switch (sceneTag_) {
    case SCENE_INIT:
    case SCENE_START:
    case SCENE_PROLOG:
    case SCENE_TEST:
        return director.replace(this);
    case SCENE_SYSTEM:
        // Popping comes first so that replace acts on the root and no older scene stays below. A
        // param of "slow" gives 1.2, anything else 0.1; null must be ruled out before strcmp.
        director.popToRoot();
        return director.replace(this, param && std::strcmp(param, "slow") == 0 ? 1.2f : 0.1f);
    case SCENE_RESULT:
        return director.push(this); // it stands on the battle's last picture
    default:
        director.push(this, s_fSCENE_TRANSIT_TIME);
    }
}

// --- Coming and going

void AbsScene::entered()
{
    Scene::entered();
    playMusic();
    if (isReturning_)
        AbsLayer::hub().setIsInLuaBattle(false); // a battle would have its own scene above
    if (layer_) {
        // exchange reads the flag and clears it in one step, so one setReturnsUnnoticed(true)
        // silences one notifyEnter and no more.
        if (!std::exchange(returnsUnnoticed_, false))
            layer_->notifyEnter(isReturning_);
        layer_->lockEventListener(true);
    }
    if (isReturning_)
        updateLayer(nullptr, true);
    // Cleared last, because playMusic, notifyEnter and the refresh above depend on it.
    isReturning_ = false;
}

void AbsScene::exited()
{
    Scene::exited();
    if (layer_)
        layer_->lockEventListener(false);
    if (sceneTag_ == SCENE_SYSTEM) {
        // With active false this runs just updateDataOnPause, and no packet is needed.
        updateLayer(nullptr, false);
        LayoutManager::forceTouchEnded(layer_);
    }
    isReturning_ = true;
}

void AbsScene::playMusic()
{
    // The system scene starts its music on the first entry only, the start scene on every entry. A
    // tag without a branch here leaves the music as it is.
    if (sceneTag_ == SCENE_SYSTEM) {
        if (!isReturning_)
            sounds().playBGM(SoundManager::BGM_MAIN, 0.5f, true);
        LayoutManager::forceTouchEnded(layer_);
    } else if (sceneTag_ == SCENE_START) {
        sounds().playBGM(SoundManager::BGM_START, 0.5f, true);
    } else if (sceneTag_ == SCENE_PROLOG && !prologueMusicFaded && AbsLayer::hub().getIsNewAccount()) {
        prologueMusicFaded = true;
        // Saved before the first step lowers it, since the end of the fade puts this value back.
        savedMusicVolume_ = sounds().getVolumeBGM();
        every(kFadeMusic, 0.05f, [this](float dt) { schedule_fadeOutBGM(dt); });
    }
}

void AbsScene::schedule_fadeOutBGM(float dt)
{
    // Each call takes dt off the volume: from 1 with steps of 0.05 it goes to 0.95, 0.90 and so
    // on, about twenty calls in all. The first result below 0 is not set but ends the fade.
    const float volume = sounds().getVolumeBGM() - dt;
    if (volume >= 0)
        return sounds().setVolumBGM(volume);
    cancel(kFadeMusic);
    // The music stops before the volume is restored, or it would be heard loud again for a moment.
    sounds().stopBGM();
    sounds().setVolumBGM(savedMusicVolume_);
}

// --- Replies and presses

void AbsScene::updateLayer(const LQuindle::ST_Packet* packet, bool active)
{
    // A handler may close the screen.
    const engine::RefPtr<AbsScene> self(this);
    const engine::RefPtr<AbsLayer> layer(layer_);
    if (!layer)
        return;
    if (!active)
        return layer->updateDataOnPause();
    layer->updateAbsData(packet);
    layer->updateDataOnTop(packet);
    layer->updateTopMenuData(packet);
}

void AbsScene::updateTopMenuData()
{
    if (layer_)
        layer_->updateTopMenuData(nullptr);
}

bool AbsScene::menuCallback(engine::Node* sender)
{
    // An open popup gets the first chance; the layer's own menuCallback runs only when
    // runPopupAction returns false.
    return layer_ && (layer_->runPopupAction(sender) || layer_->menuCallback(sender));
}

bool AbsScene::topMenuCallback(engine::Node* sender)
{
    return layer_ && layer_->topMenuCallback(sender);
}

bool AbsScene::righttopMenuCallback(engine::Node* sender)
{
    return layer_ && layer_->righttopMenuCallback(sender);
}

bool AbsScene::popupMenuCallback(engine::Node* sender)
{
    return layer_ && layer_->popupMenuCallback(sender);
}

void AbsScene::showNetworkErrorPopup(bool gameServer)
{
    if (!layer_)
        return;
    layer_->showStoreBusy(false); // what it reported is not answered any more
    layouts().netwait_blockButtons(false); // by a sale or a training: the question is to be answered first
    layouts().netwait_displayLoading(false);
    layer_->showNetworkErrorPopup(gameServer);
}

void AbsScene::response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj* result)
{
    if (layer_)
        layer_->response_DownLoadData(result);
}

void AbsScene::onSceneClose(bool opensNormalScene)
{
    if (layer_)
        layer_->onSceneClose(opensNormalScene);
}

void AbsScene::drawPageviewAtIndex(int index)
{
    if (layer_)
        layer_->drawPageviewAtIndex(index);
}

void AbsScene::finalizeAsyncLoad()
{
    if (layer_)
        layer_->finalizeAsyncLoad();
}

// --- Waiting for a reply

void AbsScene::netwait_show_msg(int kind)
{
    constexpr int retry = 0;
    constexpr int logout = 1;
    constexpr int close = 2;
    if (!layer_)
        return;
    if (kind == close) {
        layer_->closePopupNamed(kRetryPopup);
        layer_->closePopupNamed(kLogoutPopup);
    } else if (kind == retry || kind == logout) {
        const char* name = kind == retry ? kRetryPopup : kLogoutPopup;
        const char* key = kind == retry ? "ui.err.pkt.delay.1" : "ui.err.pkt.delay.2";
        // Looking by name first keeps a repeated message from stacking a second popup.
        // menuCallback_networkError recognises the popups by these same names.
        if (!layer_->getPopupByName(name))
            layer_->pushMessage("PopupOkCancel.xml", name, ui::words(key), {ui::kPopupSecond});
    }
}

bool AbsScene::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    return layer_ && layer_->netwait_do_proper_action(awaitedReply);
}

bool AbsScene::menuCallback_networkError(engine::Node* sender)
{
    // The reference keeps the layer alive while the press is handled, even if that closes the
    // screen. False means that the press belonged to none of the popups tested here.
    const engine::RefPtr<AbsLayer> layer(layer_);
    if (!sender || !layer)
        return false;
    for (const char* cutOff : {"gameserver_ConnectFail.xml", "frontserver_ConnectFail.xml"})
        if (sceneTag_ != SCENE_START && layer->isTopPopup(cutOff)) // no screen may swallow its button
            return layer->popupMenuCallback(sender);
    const bool isRetry = layer->isTopPopup(kRetryPopup);
    if (!isRetry && !layer->isTopPopup(kLogoutPopup))
        return false;

    GameContext& hub = AbsLayer::hub();
    const std::uint16_t reply = hub.getNetDelayedCmd();
    // The layer's own action is tried first, then the common one for all layers. askAgain runs
    // only when both return false, so the request isn't repeated on top of an action already
    // taken.
    if (isRetry && !layer->netwait_do_proper_action(reply) && !layer->netwait_do_proper_action_for_abslayer(reply))
        hub.askAgain();
    layer->closePopupNamed(isRetry ? kRetryPopup : kLogoutPopup, true);
    sounds().playEffect(SoundManager::BUTTON_TOUCH);
    if (isRetry)
        hub.show_send_retry();
    else
        layouts().GoInitScene(false);
    return true;
}

void AbsScene::displayLoading(bool show)
{
    // Calls aren't counted: a second show adds no second dimmer, one hide ends any number of
    // shows, and a hide without a dimmer does nothing.
    engine::Node* shown = childNamed(kLoadingName);
    if (show && !shown)
        add(ui::dimmer(), 10, kLoadingName);
    else if (!show && shown)
        remove(shown);
}
