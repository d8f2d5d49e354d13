// The story before the game: two animations with a battle between them.
#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/app/Application.h"
#include "engine/event/NotificationCenter.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/StringManager.h"
#include "tutorial/TutorialProcMgr.h"
#include "tutorial/TutorialTags.h"
#include "ui/NodeTools.h"

namespace {

using Step = CTutorialStep;

constexpr engine::Point kMiddle{640, 360};
constexpr const char* kBattleHeroes[] = {
    "char001", "char004", "char007", "char110", "char101", "char200", "char201", "char016", "char042"};

// The message of an animation step names both its motion and its voice: "s1" gives
// s/voice/prologue/pr_s1.mp3.
std::string voiceOf(const Step& step)
{
    return text::format("s/voice/prologue/pr_%s.mp3", step.getStrMsg());
}

bool isAnimation(const Step& step)
{
    return step.getActionType() == Step::SHOW
        && (step.getTargetType() == Step::PROLOG_PRE_ARM || step.getTargetType() == Step::PROLOG_POST_ARM);
}

engine::RefPtr<engine::Armature> loadFigure(const char* file, const char* name)
{
    // The data must be loaded before create can find the figure by its name in it.
    engine::armatures().load(StringManager::getStringManager()->convertLocaleFilePath(file));
    return engine::Armature::create(name);
}

void release(engine::RefPtr<engine::Armature>& figure)
{
    // Empties the member first, while the local reference keeps the figure alive until it is
    // detached. An empty member is fine.
    if (const auto released = std::exchange(figure, nullptr))
        released->detach();
}

// The large pictures of the story and of its battle are never in memory together.
void dropPictures()
{
    engine::armatures().clear();
    engine::director().purgeCaches();
}

}

void CTutorialProcMgr::startTutorial()
{
    state_ = RUNNING;
    stopAll();
    stepIndex_ = 0;
    groupType_ = Group::PROLOG;
    layouts().hideChat();
    // Both preloads come before _process, because the first animation step already plays on
    // prologueBefore_.
    _preloadBase();
    _preloadPrologueTextures();
    _process();
}

void CTutorialProcMgr::_preloadPrologueTextures()
{
    const Group* story = getTutorialGroup(Group::PROLOG);
    if (!story)
        return;
    // Loads the voices of both animations, but below only the first figure: the second has to wait
    // until the battle has given back its memory.
    for (int i = 0; i < story->getStepCount(); ++i)
        if (const Step& step = *story->getTutorialStep(i); isAnimation(step))
            sounds().preloadEffect(voiceOf(step));
    // A figure from an earlier start may still hang on the stage; overwriting the pointer alone
    // would leave it there.
    release(prologueBefore_);
    prologueBefore_ = loadFigure(strPROLOG_ARMATURE_FILE00, strPROLOG_ARMATURE00);

    if (!view())
        return;
    if (!hasOverlay())
        loadTutorialUI();
    if (Node* stage = ui::find(overlay(), {tag::Stage}))
        darken(*stage);
}

void CTutorialProcMgr::darken(Node& stage)
{
    // Both the preload and each move of a figure to a new stage come here, so a second call must
    // not add a second backdrop.
    if (stage.childNamed(BLACK_SCREEN))
        return;
    const auto black = engine::Sprite::create("blackpoint.png");
    const engine::Size visible = GameContext::getVisibleSize();
    black->setScale(visible.width, visible.height);
    black->setPosition(kMiddle);
    // At -1 it lies behind the figure, which is added at 0.
    stage.add(black, -1, BLACK_SCREEN);
}

// --- The animations

void CTutorialProcMgr::showPrologueAnimation(const Step& step)
{
    // Only these two motions are reported, "s1" as step 3 and "s11" as step 9; the battle between
    // them reports 5.
    for (const auto& [motion, trackingStep] : {std::pair{"s1", 3}, std::pair{"s11", 9}})
        if (step.getStrMsg() == motion)
            hub().ZYRPlayer_PACKET_DATA_TRACKING(trackingStep);
    if (auto* application = engine::Application::instance())
        application->setFrameInterval(1.0 / LayoutManager::UI_FPS);

    const auto& figure = step.getTargetType() == Step::PROLOG_PRE_ARM ? prologueBefore_ : prologueAfter_;
    // Turns frames into seconds: 150 frames last 2.5. It is the rate of the motions, whatever
    // frame interval was set above.
    constexpr float framesPerSecond = 60;
    const float length =
        figure ? static_cast<float>(figure->frameCount(step.getStrMsg())) / framesPerSecond : 0; // none: go on
    if (figure)
        playPrologueMotion(*figure, step);
    // Only a step that waits for its animation gets the timer; for others the motion just plays.
    if (step.getContinueType() != Step::FX_DELAY)
        return;
    if (constexpr int skippable = 1; step.getReservedAction() == skippable) {
        awaitedTag_ = tag::PrologueSkip;
        showSkipButtons(true, false);
        ui::hide(overlay(), {tag::SkipHint}); // of a press during the animation before
    }
    once(kPrologueWait, length, [this](float) {
        // Cleared before going on, since the next step may await a tag of its own.
        awaitedTag_ = -1;
        _processNext();
    });
}

void CTutorialProcMgr::playPrologueMotion(engine::Armature& figure, const Step& step)
{
    stopVoice();
    voice_ = sounds().playEffect(voiceOf(step), 1);
    figure.stopAll(); // the motion before may have been skipped and is fading out
    // Undoes what a fade after a skip has left, or the new motion would play unseen.
    figure.setVisible(true);
    figure.setOpacity(255);
    figure.setName(step.getStrMsg());
    figure.play(step.getStrMsg());
    Node* stage = ui::find(overlay(), {tag::Stage});
    // Once on the stage, the figure stays there from motion to motion; only a new stage needs the
    // steps below.
    if (!stage || figure.parent() == stage)
        return;
    figure.detach(false); // of a screen that has been left
    darken(*stage);
    // Stretches the height alone: 900 visible over a design height of 720 would give 1.25.
    figure.setScaleY(GameContext::getVisibleSize().height / GameContext::getDesignResolutionSize().height);
    figure.setPosition(kMiddle);
    stage->add(&figure, 0);
}

// --- The battle between them

void CTutorialProcMgr::startPrologueBattle()
{
    // Otherwise the timer of the animation would move the script on during the battle.
    cancel(kPrologueWait);
    driver_->stopAll();
    release(prologueBefore_);
    dropPictures();
    // A hero without a file is passed over. This loading has to follow dropPictures, which would
    // throw it away again.
    for (const char* hero : kBattleHeroes)
        if (const std::string file = text::format("a/%s.csb", hero); engine::files().exists(file))
            engine::armatures().load(file);
    transitToBattle();
    for (const int part : {tag::SkipHint, tag::Loading, tag::Cover})
        ui::hide(overlay(), {part});
}

void CTutorialProcMgr::transitToBattle()
{
    returnsFromPrologueBattle_ = true;
    applyLUABattleBySetting();
    hub().ZYRPlayer_PACKET_DATA_TRACKING(5);
    // If no battle starts, the story goes on by itself, but through a timer, so that
    // startPrologueBattle can first hide its parts of the overlay.
    if (!battles().runPrologue())
        after(0, [this] { continueAfterPrologueBattle(); });
}

void CTutorialProcMgr::continueAfterPrologueBattle()
{
    // Frees the battle's pictures before the second figure is loaded.
    dropPictures();
    prologueAfter_ = loadFigure(strPROLOG_ARMATURE_FILE01, strPROLOG_ARMATURE01);
    returnsFromPrologueBattle_ = false;
    _processContinue();
}

void CTutorialProcMgr::finishPrologue()
{
    if (Node* stage = ui::find(overlay(), {tag::Stage}))
        if (Node* black = stage->childNamed(BLACK_SCREEN))
            black->detach();
    showSkipButtons(false, false);
    // The figures go before the caches are emptied, as a texture still held by one would not count
    // as unused. The notification comes last, when all is cleared away.
    release(prologueBefore_);
    release(prologueAfter_);
    engine::armatures().clear();
    engine::textures().removeUnused();
    engine::notifications().post("nc_tut_end_of_prolog");
}
