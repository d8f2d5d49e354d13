/*
 * Runs the tutorial as a state machine: groupType_ and stepIndex_ name the current step of the
 * loaded script, and _process carries it out by its action type. A step that is done goes through
 * _processContinue, which waits as its rule says, and _processNext, which moves the index on. A
 * PAUSE step with an unfinished target sets WAITING until an event picks a group; a JUMP step ends
 * its group and enters the next. Most delays run as actions on driver_, so pausing or stopping
 * that node holds or drops them. Nothing is processed without layer_, so screens must report
 * themselves first.
 */
#include "tutorial/TutorialProcMgr.h"

#include "AbsLayer.h"
#include "AbsScene.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/app/Application.h"
#include "engine/event/NotificationCenter.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "player/FirstTeam.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// Tag of the node that drag moves; freeScreen looks up the same number as a literal, so change
// both together.
constexpr int kTownScenery = 26000001;
constexpr const char* kAutoResume = "resumeProc";
constexpr const char* kShowAgain = "showAgain";

CTutorialProcMgr* instance = nullptr;

}

// --- Life

CTutorialProcMgr::CTutorialProcMgr()
    : driver_(Node::create())
{
    // The flow's delays run on this child, so pauseProc can hold them while this node's own timers
    // go on.
    add(driver_);
    entered(); // it stands in no scene, yet its timers run
}

CTutorialProcMgr::~CTutorialProcMgr() = default;

CTutorialProcMgr* CTutorialProcMgr::getInstance()
{
    if (!instance) {
        instance = new CTutorialProcMgr;
        install(instance);
    }
    return instance;
}

void CTutorialProcMgr::removeInstance()
{
    if (!instance)
        return;
    // The registration is withdrawn first, so that it does not outlive the object.
    install(static_cast<TutorialGuide*>(nullptr));
    instance->exited();
    std::exchange(instance, nullptr)->dropReference();
}

Player* CTutorialProcMgr::player()
{
    return hub().GetPlayer();
}

GameContext& CTutorialProcMgr::hub()
{
    return *GameContext::getCtx();
}

// --- The script

bool CTutorialProcMgr::load(const std::string& path)
{
    // Read before anything is cleared: if it fails, the old script and the position in it stay.
    auto groups = readTutorialScript(path);
    if (!groups)
        return false;
    clearAll();
    stoppedWithError_ = false; // this is the start that it asked for
    groups_ = std::move(*groups);
    return true;
}

void CTutorialProcMgr::clearAll()
{
    // Group pointers handed out earlier dangle from here on. groupType_, state_ and finished_ are
    // left as they are.
    groups_.clear();
    stepIndex_ = -1;
    awaitedTag_ = -1;
    pointedTag_ = -1;
    pointingRetries_ = 0;
    layer_ = nullptr;
    // Each member is emptied first, while the local reference keeps the figure alive until it is
    // detached.
    for (auto* figure : {&prologueBefore_, &prologueAfter_})
        if (const auto released = std::exchange(*figure, nullptr))
            released->detach();
}

CTutorialProcMgr::Group* CTutorialProcMgr::group(int type)
{
    // The result points into groups_, so it is good until the next load or clearAll. Of two groups
    // with one type the first is found.
    const auto found =
        std::find_if(groups_.begin(), groups_.end(), [type](const Group& group) { return group.getType() == type; });
    return found == groups_.end() ? nullptr : &*found;
}

const CTutorialProcMgr::Group* CTutorialProcMgr::getTutorialGroup(int type) const
{
    return const_cast<CTutorialProcMgr*>(this)->group(type);
}

const CTutorialProcMgr::Step* CTutorialProcMgr::getCurTutorialStep() const
{
    const Group* current = getTutorialGroup(groupType_);
    return current ? current->getTutorialStep(stepIndex_) : nullptr;
}

namespace {

// The jump to a group among those that the hub waits for.
template <class Group>
auto findHubJump(Group* hub, int target, std::optional<CTutorialJump::ECONTINUE> rule = {})
    -> decltype(hub->getTutorialStep(0)->getJump(0))
{
    // The hub's jumps are read from its first step alone. Without a hub the loop does not run and
    // the result is null.
    auto* step = hub ? hub->getTutorialStep(0) : nullptr;
    for (int i = 0; step && i < step->getJumpCount(); ++i)
        if (auto* jump = step->getJump(i);
            jump->getTargetGroupType() == target && (!rule || jump->getContinueType() == *rule))
            return jump;
    return nullptr;
}

}

void CTutorialProcMgr::setTriggerContentsUserRank(int groupType, int rank)
{
    // Changes the loaded script itself, which holds later compares with: rank 12 lets the jump
    // pass from 12 upwards. The next load brings back the file's value.
    if (CTutorialJump* jump = findHubJump(group(Group::CONDITION_TRIGGER), groupType, CTutorialJump::USER_RANK))
        jump->setTargetTag(rank);
}

int CTutorialProcMgr::storeMap()
{
    const CTutorialJump* jump = findHubJump(getTutorialGroup(Group::CONDITION_TRIGGER), Group::POINT_STORE);
    return jump ? jump->getTargetTag() : 0;
}

// --- Screens

void CTutorialProcMgr::setCurAbsLayerInfo(AbsLayer* layer, AbsScene* scene)
{
    // Compared before layer_ is overwritten. A new layer starts the showAgain timer if a press was
    // awaited, or if a resumed step waits for just this place.
    const bool isNew = layer != layer_;
    layer_ = layer;
    if (scene)
        sceneTag_ = scene->getSceneTag();
    const Step* step = getCurTutorialStep();
    if (!layer || !step || state_ != RUNNING)
        return;
    // What the player has to press went away with the other screen.
    if (isNew && (waitsForScreen_ ? isAt(step->getPlaceType()) : isAwaitingPress()))
        every(kShowAgain, 0, [this](float) { showAgain(); });
}

void CTutorialProcMgr::forgetLayer(AbsLayer* layer)
{
    // The next screen may have reported itself already; then its layer must stay.
    if (layer_ == layer)
        layer_ = nullptr;
}

// Waits until the new screen is built.
void CTutorialProcMgr::showAgain()
{
    // The timer keeps calling until the view exists and loading is over.
    if (!view() || layouts().getIsAsyncLoad())
        return;
    cancel(kShowAgain);
    // Checked again, because the press may have come or the flow stopped while the screen was
    // loading.
    if (state_ != RUNNING || !(waitsForScreen_ || isAwaitingPress()))
        return;
    awaitedTag_ = -1;
    pointedTag_ = -1;
    // With the overlay gone, _process builds it anew on this screen and restores the talk. Showing
    // a step again is no progress, so the server is not told.
    view()->removeAll();
    _process(false);
}

// --- What the screens ask

bool CTutorialProcMgr::IsPlayingTutorial()
{
    if (player() && missingHeroes(*player()) > 0)
        return true;
    const Step* step = getCurTutorialStep();
    return step && step->getActionType() != Step::PAUSE;
}

bool CTutorialProcMgr::isWaitingForPlayer() const
{
    const Step* step = getCurTutorialStep();
    return step && (step->getActionType() == Step::PAUSE || waitsForScreen_);
}

// Or on the way there: the heroes are running to the door.
bool CTutorialProcMgr::isFighting()
{
    return hub().getIsInLuaBattle() || layouts().getIsIgnoreMenuEvent();
}

bool CTutorialProcMgr::IsForcePlaying()
{
    const Group* current = getTutorialGroup(groupType_);
    if (!current || isWaitingForPlayer() || !IsPlayingTutorial())
        return false;
    // A group without force play still binds the player during talk and animations; once a press
    // is awaited, he may go elsewhere.
    return current->getIsForcePlay() || !isAwaitingPress();
}

int CTutorialProcMgr::getCurButtonTargetTag()
{
    // The overlay's own button goes before the screen's: awaited -1 and pointed 7 give 7.
    return awaitedTag_ > 0 ? awaitedTag_ : pointedTag_ > 0 ? pointedTag_ : -1;
}

// --- Holding the flow

void CTutorialProcMgr::after(float seconds, std::function<void()> action)
{
    // Negative seconds count as 0. stopAll on driver_ drops the action together with its wait.
    driver_->run(engine::sequence({engine::wait(std::max(seconds, 0.f)), engine::call(std::move(action))}));
}

void CTutorialProcMgr::pauseProc(bool autoResume)
{
    constexpr float longestPause = 5;
    if (!IsPlayingTutorial())
        return;
    driver_->pause();
    if (!autoResume)
        return;
    // A second pause starts the five seconds afresh. The timer belongs to this node, since driver_
    // stands still.
    cancel(kAutoResume);
    once(kAutoResume, longestPause, [this](float) { resumeProc(); });
}

void CTutorialProcMgr::resumeProc()
{
    if (!IsPlayingTutorial())
        return;
    // Otherwise the old timer could cut a later pause short.
    cancel(kAutoResume);
    driver_->resume();
}

void CTutorialProcMgr::onNetworkConnectFail()
{
    if (!IsPlayingTutorial() || isWaitingForPlayer())
        return;
    if (isFighting() && !inFirstGroup()) // a new start would lose what is being won
        return;
    const Group* current = getTutorialGroup(groupType_);
    if (current && current->getIsForcePlay())
        stoppedWithError_ = true;
    // Pending delays go first, or they would move on a step that has been given up.
    driver_->stopAll();
    loadTutorialUI();
    if (!isFighting())
        layouts().showChat();
    groupType_ = Group::NONE;
    awaitedTag_ = -1;
    pointedTag_ = -1;
}

void CTutorialProcMgr::applyLUABattleBySetting()
{
    constexpr int rates[] = {30, 50, 60};
    const int rate = engine::settings().getInt("FrameRate", 2);
    // 0 gives 30 frames, 1 gives 50 and any other value 60, so a setting of 1 means an interval of
    // 0.02 seconds.
    if (auto* application = engine::Application::instance())
        application->setFrameInterval(1.0 / (rate == 0 || rate == 1 ? rates[rate] : rates[2]));
    battles().setBackground(engine::settings().getBool("BGEffectSetting", true),
        !engine::settings().getBool("BGResolutionHighSetting", true));
}

// --- One step after the other

void CTutorialProcMgr::_process(bool tellsServer)
{
    if (state_ == STOPPED || !layer_)
        return;
    const Step* step = getCurTutorialStep();
    // Running past a group's last step ends here, and STOPPED then keeps further calls out.
    if (!step) {
        state_ = STOPPED;
        return;
    }
    waitsForScreen_ = false;
    layouts().hideChat();
    // Steps that need a network response are not reported from here.
    if (tellsServer && !step->getIsNeedNetworkResponse())
        hub().ZYRPlayer_PACKET_REQ_TUTORIAL_INDEX_SET(groupType_, stepIndex_, false);
    if (!hasOverlay()) {
        loadTutorialUI();
        restoreTalk();
    }
    if (groupType_ != Group::PROLOG)
        showSkipButtons(false, false);

    // Several handlers call _process again for another step, so nothing may follow this switch
    // that counts on the old one.
    switch (step->getActionType()) {
    case Step::SHOW:
        return show(*step);
    case Step::HIDE:
        return hide(*step);
    case Step::DRAG:
        return drag(*step);
    case Step::POINTING:
        return point(*step);
    case Step::PAUSE:
        return pauseOrPass(*step);
    case Step::JUMP:
        return endGroup(*step);
    // These two leave the flow standing until some other call moves it.
    case Step::SUMMON:
    case Step::NO_ACTION:
        return;
    }
}

void CTutorialProcMgr::_processContinue()
{
    const Step* step = layer_ ? getCurTutorialStep() : nullptr;
    if (!step)
        return;
    float delay = step->getContinueDelay();
    switch (step->getContinueType()) {
    case Step::TOUCH_TARGET:
    case Step::TOUCH_NEXT:
        break;
    case Step::DELAY:
        // A continue delay of 1.5 and an act delay of 0.5 make 2 seconds. A negative delay skips
        // the sum and goes on at once, without passing through driver_.
        if (delay >= 0)
            delay += step->getActDelay();
        break;
    case Step::FX_DELAY:
    case Step::NEVER:
        return;
    }
    if (delay < 0)
        return _processNext();
    after(delay, [this] { _processNext(); });
}

void CTutorialProcMgr::_processNext()
{
    // The hub is left through a trigger's jump, not by counting on.
    if (state_ == STOPPED || !layer_ || groupType_ == Group::CONDITION_TRIGGER)
        return;
    ++stepIndex_;
    _process();
}

// On the chapter map a drag has only to bring back what was pointed at.
void CTutorialProcMgr::drag(const Step& step)
{
    const Step* previous = getTutorialGroup(groupType_)->getTutorialStep(stepIndex_ - 1);
    if (sceneTag_ == SCENE_MAP_CHAPTER && previous && previous->getActionType() == Step::POINTING) {
        // With the finger at step 4 and the drag at step 5, this goes back to 4 and points again.
        --stepIndex_;
        return _process();
    }
    if (step.getPlaceType() != Step::MAIN)
        return;
    // The move and the wait for the next step begin together, so the script's delays must cover
    // the duration if the next step is to find the town at rest.
    if (Node* town = ui::find(layer_->getView(), {kTownScenery}))
        town->run(engine::moveTo(step.getActDuration(), step.getPoint()));
    _processContinue();
}

void CTutorialProcMgr::point(const Step& step)
{
    isPointingPending_ = true;
    pointingRetries_ = 0;
    // Hidden during the delay, so that it does not show at its former place.
    if (Node* hand = finger(step))
        hand->setVisible(false);
    after(step.getActDelay(), [this] { _processPointing(); });
}

void CTutorialProcMgr::pauseOrPass(const Step& step)
{
    freeScreen();
    // One target that is not finished is enough to wait for.
    for (int i = 0; i < step.getJumpCount(); ++i)
        if (!finished_.contains(step.getJump(i)->getTargetGroupType())) {
            if (!isFighting())
                layouts().showChat();
            state_ = WAITING;
            return;
        }
    // Counted on by hand because _processNext refuses the hub. If no step follows, _process sets
    // STOPPED.
    ++stepIndex_;
    _process();
}

void CTutorialProcMgr::endGroup(const Step& step)
{
    // Kept, because enterGroup overwrites groupType_.
    const Group::ETYPE ended = groupType_;
    // A jump from an earlier step leaves the group unfinished.
    if (stepIndex_ == getTutorialGroup(ended)->getStepCount() - 1) {
        _writeGroupFinishInfo(ended);
        // On the map, take may have played the jump's second group in place of its target; the
        // target then counts as finished too.
        if (startedBy_ && startedBy_->getPlaceType2() == Step::MAP && startedBy_->getGroupType2() != Group::NONE)
            _writeGroupFinishInfo(startedBy_->getTargetGroupType());
    }
    // Runs on this node, not on driver_, so the stopAll that enterGroup may lead to does not drop
    // it.
    if (step.getIsForceTrigger())
        run(engine::sequence(
            {engine::wait(std::max(step.getContinueDelay(), 0.f)), engine::call([this] { cb_forceTrigger(); })}));
    if (ended == Group::PROLOG)
        finishPrologue();
    else if (ended == Group::PUT_ITEM_ON_TO_ALEN)
        engine::notifications().post("nc_force_tutorial_is_over");

    startedBy_.reset();
    // The hero that an ENTER_TEAM_SETTING jump at the hub is compared with; a negative tag becomes
    // 0, for none.
    teamHero_ = std::max(step.getTargetTag(), 0);
    enterGroup(step.getTargetGroupType());
}
