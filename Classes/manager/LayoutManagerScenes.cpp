/*
 * Opens and closes the game's screens on two stacks that have to agree: stack_, kept here, and the
 * director's, whose switches are only planned until the frame's end. CreateScene puts a scene on
 * stack_ and into pending_; RunScene then takes it from pending_ and starts it, so the two are
 * called in that order. With a loading screen the scene stays hidden in asyncScene_ until its
 * layout is built and its pictures are in, and _finalizeAsyncLoad shows it. CloseScene pops both
 * stacks and lets parts of the old screen fade out on the one below.
 */
#include "AbsLayer.h"
#include "AbsScene.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/base/Log.h"
#include "engine/event/Events.h"
#include "engine/scene/Director.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ScreenServices.h"
#include "platform/SocialBridges.h"
#include "ui/NodeTools.h"

using engine::director;

namespace {

constexpr int kDimmerTag = 22000001;
constexpr int kDimmerZ = 22000000;
constexpr int kMainDialog = 10000;
// A shrinking dialog stands in the revealed scene under this name, so that the next close can find
// and remove it.
constexpr const char* kShrinking = "actionTarget";

enum HistoryKind { Opened = 0, Uncovered = 1, Root = 2 };

// What is shown once the switches planned in this frame are carried out.
AbsScene* shownScene()
{
    // Null when nothing is planned, and also when the scene is not an AbsScene; dropForeignScenes
    // relies on the latter.
    return dynamic_cast<AbsScene*>(director().nextScene());
}

void setTouchable(AbsScene* scene, bool touchable)
{
    // The flag is passed on unchanged: lockEventListener(true) is what lets touches through.
    if (AbsLayer* layer = scene ? scene->getAbsLayer() : nullptr)
        layer->lockEventListener(touchable);
}

// The tutorial must not wait for a popup that stops growing because its screen is left.
void leave(AbsScene* scene)
{
    setTouchable(scene, false);
    tutorial().setIsPauseSearchTarget(false);
    keeperVoice().stopNpcSound();
    keeperVoice().stopSystemMsgSound();
}

// Entering a scene unlocks it; one that was covered and uncovered within a frame is never left.
void unlockIfStaying()
{
    if (director().nextScene() == director().runningScene())
        setTouchable(shownScene(), true);
}

int tagOf(AbsScene* scene)
{
    return scene ? scene->getSceneTag() : 0;
}

}

AbsScene* LayoutManager::getScene() const
{
    return stack_.empty() ? nullptr : stack_.back().get();
}

AbsScene* LayoutManager::getSceneByIndex(int index) const
{
    return index >= 0 && index < static_cast<int>(stack_.size()) ? stack_[static_cast<std::size_t>(index)].get()
                                                                 : nullptr;
}

// --- Opening

void LayoutManager::CreateScene(int sceneTag, bool showLoading, bool replaceTop)
{
    if (isAsyncLoad_)
        return;
    // Cleared before the return below, so that RunScene finds nothing to start after a refused
    // tag.
    pending_ = nullptr;
    const SceneMaker make = findScene(sceneTag);
    // A known tag without a maker is only announced. An unknown one goes on and puts a null entry
    // on the stack, which is why tagOf and CloseScene check for null.
    if (!make && isSceneTag(sceneTag))
        return showToast(ui::words("ui.not.yet.support"));

    if (showLoading && make)
        beginAsyncLoad();
    // The map gets the dimmer from beginAsyncLoad, but RunScene neither hides it nor waits for
    // pictures.
    isAsyncLoad_ = showLoading && make && sceneTag != SCENE_MAP;
    director().purgeCaches();

    if (replaceTop && !stack_.empty())
        stack_.pop_back();
    if (sceneTag == SCENE_SYSTEM)
        stack_.clear();
    pending_ = make ? make() : nullptr;
    stack_.push_back(pending_);
    const HistoryKind kind = isRootScene(sceneTag) ? Root : Opened;
    history_.push_back({sceneTag, kind});
    // The new scene has not reached the director yet, so this is still the old one. It is not told
    // when the stack was just cleared or its only entry replaced, as the size is then 1.
    if (AbsScene* covered = shownScene(); covered && stack_.size() >= 2)
        covered->onSceneClose(kind == Opened);
}

void LayoutManager::RunScene(const char* param)
{
    const engine::RefPtr<AbsScene> scene = std::exchange(pending_, nullptr);
    if (!scene)
        return;
    // Has to come before runThisScene, while shownScene() still gives the screen being left.
    leave(shownScene());
    if (isAsyncLoad_) {
        scene->setIsAsyncMode(true);
        scene->setVisible(false);
        asyncScene_ = scene;
    }
    scene->runThisScene(param);
    engine::textures().removeUnused();
    tutorial().resumeProc();
    if (!isAsyncLoad_)
        return;
    isLayoutBuilt_ = true;
    // The pictures may be in before the layout is done, or none were requested (0 >= 0). With 3 of
    // 5 loaded the scene stays hidden for now.
    if (loadedPictures_ >= requestedPictures_)
        _finalizeAsyncLoad();
}

void LayoutManager::openScene(int sceneTag, bool showLoading, bool replaceTop, const char* param)
{
    CreateScene(sceneTag, showLoading, replaceTop);
    RunScene(param);
}

// --- Opening once all pictures are there

void LayoutManager::beginAsyncLoad()
{
    requestedPictures_ = 0;
    loadedPictures_ = 0;
    isLayoutBuilt_ = false;
    asyncScene_ = nullptr;
    addLoadingDimmer();
}

void LayoutManager::_finalizeAsyncLoad()
{
    if (!ENGINE_ASSERT(isAsyncLoad_) || !ENGINE_ASSERT(isLayoutBuilt_) || !ENGINE_ASSERT(asyncScene_))
        return;
    engine::textures().cancelAsync(this);
    asyncFiles_.clear();
    requestedPictures_ = 0;
    loadedPictures_ = 0;
    // The load is marked as over before show() runs, because CreateScene refuses every scene while
    // this flag is set.
    isAsyncLoad_ = false;
    isLayoutBuilt_ = false;
    const engine::RefPtr<AbsScene> scene = std::exchange(asyncScene_, nullptr);
    scene->setIsAsyncMode(false);
    scene->show(nullptr);
    scene->setVisible(true);
    scene->finalizeAsyncLoad();
}

// The scene being loaded leaves the stack as if it had never been opened.
void LayoutManager::cancelAsyncLoad()
{
    if (!isAsyncLoad_)
        return;
    engine::textures().cancelAsync(this);
    asyncFiles_.clear();
    isAsyncLoad_ = false;
    isLayoutBuilt_ = false;
    asyncScene_ = nullptr;
    pending_ = nullptr;
    // CreateScene refuses other scenes during a load, so the top entry is the one being loaded.
    if (!stack_.empty())
        stack_.pop_back();
    removeLoadingDimmer(director().nextScene());
    // Undoes the lock that leave() put on the screen below.
    setTouchable(shownScene(), true);
}

void LayoutManager::addLoadingDimmer()
{
    Node* scene = director().nextScene();
    if (!scene || scene->childByTag(kDimmerTag))
        return;
    const auto dimmer = ui::dimmer();
    // Read before it is set to 0, since the fade has to end at the dimmer's own opacity.
    const std::uint8_t opacity = dimmer->opacity();
    dimmer->setOpacity(0);
    dimmer->run(engine::fadeTo(0.3f, opacity));
    scene->add(dimmer, kDimmerZ, kDimmerTag);
}

void LayoutManager::removeLoadingDimmer(Node* scene)
{
    if (scene)
        scene->removeByTag(kDimmerTag);
}

// --- Closing

// What of the closing screen is still to be seen while it gives way.
struct LayoutManager::Carried {
    engine::RefPtr<Node> dialog;
    engine::Point dialogPlace; // in the world
    std::vector<engine::RefPtr<Node>> surroundings;
};

static engine::RefPtr<engine::Node> takeOut(engine::Node* node)
{
    // Held before detaching, which could otherwise drop the last reference and destroy the node.
    const engine::RefPtr<engine::Node> taken(node);
    if (node) {
        LayoutManager::enableAllEvent(node, false);
        node->detach();
    }
    return taken;
}

LayoutManager::Carried LayoutManager::carryVisibleParts(AbsScene* closing)
{
    Carried parts;
    AbsLayer* layer = closing ? closing->getAbsLayer() : nullptr;
    if (!layer)
        return parts;
    if (Node* dialog = ui::find(layer->getView(), {kMainDialog})) {
        // Worked out while the dialog still has its parent, in whose space the position is given.
        parts.dialogPlace = dialog->parent()->toWorld(dialog->position());
        parts.dialog = takeOut(dialog);
        layer->pause();
    }
    for (const int group : {10000, 20000})
        ui::hide(layer->getMenu(), {10000, group});
    for (Node* node : {layer->getBG(), layer->getMenu(), layer->getRightTopMenu()})
        if (const auto taken = takeOut(node))
            parts.surroundings.push_back(taken);
    return parts;
}

// With a dialog, every path here leads to cb_closeScene, at once or after the shrinking of 0.1 s;
// without one, CloseScene calls it. A new path has to keep to this, or the tutorial is not
// resumed.
void LayoutManager::landVisibleParts(const Carried& parts, AbsScene* revealed, bool animated)
{
    if (!revealed)
        return parts.dialog ? cb_closeScene() : void();
    for (const auto& node : animated ? parts.surroundings : decltype(parts.surroundings)()) {
        revealed->add(node, 1);
        node->run(engine::sequence({engine::fadeOut(0.3f), engine::removeSelf()}));
    }
    if (!parts.dialog)
        return;
    if (Node* earlier = revealed->childNamed(kShrinking))
        revealed->remove(earlier);
    if (!animated)
        return cb_closeScene();
    Node* dialog = parts.dialog;
    revealed->add(dialog, 1000, kShrinking);
    dialog->setPosition(parts.dialogPlace);
    dialog->setCascadeOpacity(true);
    dialog->run(engine::sequence({engine::together({engine::scaleTo(0.1f, 0.01f), engine::fadeOut(0.08f)}),
        engine::call([] { getLayoutManager()->cb_closeScene(); }), engine::removeSelf()}));
}

void LayoutManager::CloseScene(bool animate, int count)
{
    // The bottom scene can't be closed: with 3 on the stack, count may be 1 or 2.
    if (count < 1 || count >= static_cast<int>(stack_.size()) || !director().nextScene())
        return;
    // The cancelled scene counts as one of those to close. Stack and count shrink alike, so the
    // check above still holds for the rest.
    if (isAsyncLoad_) {
        cancelAsyncLoad(); // it was the top one
        if (--count == 0)
            return;
    }
    dropForeignScenes();
    // The top one need not be shown yet; then the screen to be seen stays as it is.
    AbsScene* closing = getScene() == shownScene() ? getScene() : nullptr;
    tutorial().pauseProc(true);
    leave(closing);
    const Carried parts = animate ? carryVisibleParts(closing) : Carried();

    for (int i = 0; i < count; ++i) {
        const engine::RefPtr<AbsScene> scene = stack_.back();
        stack_.pop_back();
        // A scene that was created but not run, or a null entry, has nothing on the director's
        // stack to pop.
        if (scene == pending_)
            pending_ = nullptr;
        else if (scene)
            director().pop();
        // Closing 2 of A, B, C records B and then A.
        history_.push_back({tagOf(getScene()), Uncovered});
    }
    unlockIfStaying();
    // Loading SCENE_MAP doesn't set isAsyncLoad_, so cancelAsyncLoad would not take its dimmer
    // away.
    removeLoadingDimmer(getScene());
    landVisibleParts(parts, getScene(), count == 1);
    engine::dispatcher().dispatch("SceneDestruct");
    if (!parts.dialog)
        cb_closeScene();
}

void LayoutManager::cb_closeScene()
{
    engine::textures().removeUnused();
    tutorial().resumeProc();
}

void LayoutManager::GoMainScene()
{
    if (!director().nextScene())
        return;
    // Has to come before the cut to one entry: it pops the top, which would then be the root.
    cancelAsyncLoad();
    pending_ = nullptr;
    if (stack_.size() > 1)
        stack_.resize(1);
    director().popToRoot();
    unlockIfStaying();
    engine::textures().removeUnused();
    removeLoadingDimmer(director().nextScene());
    history_.push_back({SCENE_SYSTEM, Uncovered});
}

// --- Starting over

void LayoutManager::GoInitScene(bool logout)
{
    if (ChatOverlay* chat = chatOverlay()) {
        chat->hideChat();
        // chatOverlay() is a cast of chatLayer(), so the layer is there too.
        chatLayer()->initData(nullptr);
    }
    if (!logout)
        return restart();

    // The restart follows when the other service has signed the player out.
    GameContext* hub = GameContext::getCtx();
    const auto then = [hub](auto method) {
        return [hub, method](bool success, int code, const char* message) { (hub->*method)(success, code, message); };
    };
    // Only the low byte chooses the case: 0x103 gives 3.
    switch (engine::settings().getInt("strAccountType") & 0xff) {
    case 0:
        engine::settings().setInt("strAccountType", 8);
        return restart();
    case 2:
        return FaceBookBridge::sharedFB().fblogout(hub, then(&GameContext::FBLogout));
    case 3:
        return TwitterBridge::sharedTwitter().twitterlogout(hub, then(&GameContext::TwitterLogout));
    case 4:
        return GoogleBridge::sharedGoogle().googlelogout(hub, then(&GameContext::GoogleLogout));
    case 5:
        return NaverBridge::sharedNaver().naverlogout(hub, then(&GameContext::NaverLogout));
    default:
        return;
    }
}

// The stack ends up with the init scene alone: town, map, store is first cut to town, which is
// then replaced. The load is cancelled first because CreateScene does nothing during one.
void LayoutManager::restart()
{
    SoundManager::getSoundManager()->stopBGM();
    cancelAsyncLoad();
    if (const int tag = topSceneTag(); tag != SCENE_START && tag != SCENE_INIT)
        GoMainScene();
    openScene(SCENE_INIT, false, true);
    if (NaverBridge::sharedNaver().getNaverCafeEnable())
        NaverBridge::sharedNaver().naverCafeStop(nullptr, {});
}

// --- Short ways

void LayoutManager::RunSideMenu(int sceneTag)
{
    const int top = topSceneTag();
    if (top == sceneTag)
        return;
    // These four take each other's place instead of piling up: from town, mission to equipment
    // gives town, equipment.
    if (top == SCENE_CHARACTER_LIST || top == SCENE_EQUIPMENT || top == SCENE_MISSION || top == SCENE_DAILY_QUEST)
        CloseScene(false, 1);
    openScene(sceneTag, false, false);
}

void LayoutManager::dropForeignScenes()
{
    while (director().plannedDepth() > 1 && !shownScene())
        director().pop();
}

void LayoutManager::moveResultScene(int mode, bool flag, int value)
{
    constexpr int guildWar = 22;
    if (mode != guildWar)
        CloseScene(true, 1);
    GameContext::getCtx()->setIsInLuaBattle(false);
    // Three raw bytes without a closing zero, so they can't be read as text, and value has to fit
    // into a char. The array lives only until openScene returns.
    const char record[] = {static_cast<char>(flag), static_cast<char>(mode), static_cast<char>(value)};
    openScene(SCENE_RESULT, false, false, record);
}

// A script that failed may have left a scene of its own above ours, which the frame's end then uncovers.
void LayoutManager::ExitLuaNotPopScene()
{
    AbsScene* scene = getScene();
    if (!scene)
        return;
    dropForeignScenes();
    // The pops are only planned, so a script's scene may still be running. Ours is then entered at
    // the frame's end and must not be entered by hand as well.
    const bool isCovered = director().runningScene() != scene;
    if (scene->getSceneTag() == SCENE_MAP_ENTER_CHARACTER && scene->getAbsLayer()) {
        scene->setReturnsUnnoticed(isCovered);
        screenServices().showFailedBattle(*scene->getAbsLayer());
    } else if (!isCovered) {
        scene->entered();
    }
}
