/*
 * Plays the steps of the prologue one after another over another screen and gives that screen back
 * at the end. play() looks at the step at index_ and hands it to a page, a fade, the music or the
 * battle; each of these raises index_ and leads back to play(), mostly through a timer. The battle
 * breaks this chain until battleEnded() takes it up again. Beyond the last step close() clears up
 * and detaches the node.
 */
#include "game/system/adventure/PrologueReplay.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/StringManager.h"
#include "tutorial/TutorialProcMgr.h"
#include "tutorial/TutorialTags.h"
#include "ui/NodeTools.h"

using engine::Armature;
using engine::RefPtr;

namespace {

// Names of the two timers: the first carries the story on, the second takes back a first press on
// the skip button. skip() cancels both by these names.
constexpr const char* kNextStep = "next step";
constexpr const char* kSkipOffer = "skip offer";
constexpr engine::Point kMiddle{640, 360};

std::string voiceOf(const CTutorialStep& page)
{
    return text::format("s/voice/prologue/pr_%s.mp3", page.getStrMsg());
}

bool isPage(const CTutorialStep& step)
{
    return step.getActionType() == CTutorialStep::SHOW
        && (step.getTargetType() == CTutorialStep::PROLOG_PRE_ARM
            || step.getTargetType() == CTutorialStep::PROLOG_POST_ARM);
}

RefPtr<Armature> loadFigure(const char* file, const char* name)
{
    engine::armatures().load(StringManager::getStringManager()->convertLocaleFilePath(file));
    return Armature::create(name);
}

}

PrologueReplay* PrologueReplay::start(AbsLayer& screen)
{
    const CTutorialGroup* story = CTutorialProcMgr::getInstance()->getTutorialGroup(CTutorialGroup::PROLOG);
    if (!story)
        return nullptr;
    layouts().hideChat();
    sounds().stopBGM();
    // The voices are loaded ahead, so that playPage() doesn't have to fetch one while its picture
    // already moves.
    for (int i = 0; i < story->getStepCount(); ++i)
        if (const Step& page = *story->getTutorialStep(i); isPage(page))
            sounds().preloadEffect(voiceOf(page));

    const auto replay = engine::make<PrologueReplay>();
    replay->screen_ = &screen;
    replay->story_ = story;
    // Has to come before both figures are loaded, or it would throw them out again.
    engine::armatures().clear();
    replay->before_ =
        loadFigure(CTutorialProcMgr::strPROLOG_ARMATURE_FILE00, CTutorialProcMgr::strPROLOG_ARMATURE00);
    replay->after_ = loadFigure(CTutorialProcMgr::strPROLOG_ARMATURE_FILE01, CTutorialProcMgr::strPROLOG_ARMATURE01);

    screen.getTutorialView()->removeAll();
    layouts().createLayer(screen.getTutorialView(), "TutorialUI.xml");
    if (Node* ring = ui::find(replay->overlay(), {tag::Ring}))
        ring->pause();
    if (Node* stage = ui::find(replay->overlay(), {tag::Stage})) {
        const auto black = engine::Sprite::create("blackpoint.png");
        const engine::Size visible = GameContext::getVisibleSize();
        black->setScale(visible.width, visible.height);
        black->setPosition(kMiddle);
        stage->add(black, -1, CTutorialProcMgr::BLACK_SCREEN);
    }
    screen.add(replay);
    replay->play();
    return replay;
}

PrologueReplay::~PrologueReplay() = default;

engine::Node* PrologueReplay::overlay() const
{
    return ui::find(screen_->getTutorialView(), {tag::Overlay});
}

const CTutorialStep* PrologueReplay::step() const
{
    return story_->getTutorialStep(index_);
}

// --- Telling

void PrologueReplay::goOn(float seconds)
{
    // The index moves at once and not when the time is up, so during this wait it already names
    // the step to come.
    ++index_;
    once(kNextStep, seconds, [this](float) { play(); });
}

void PrologueReplay::play()
{
    const Step* now = step();
    if (!now)
        return close();
    // Steps of other actions are passed over without a pause.
    if (now->getActionType() != Step::SHOW)
        return goOn(0);
    switch (now->getTargetType()) {
    case Step::TARGET_PROG_BATTLE:
        return fight();
    case Step::BGM:
        sounds().playBGM(now->getStrMsg(), 0.5f, now->getIsLoop());
        return goOn(0);
    case Step::PROLOG_PRE_ARM:
    case Step::PROLOG_POST_ARM:
        return playPage(*now);
    case Step::PROLOG_PRE_LOADING:
    case Step::PROLOG_POST_LOADING:
        return fadeIn(tag::Loading, *now);
    case Step::PROLOG_PRE_COVER:
    case Step::PROLOG_POST_COVER:
        return fadeIn(tag::Cover, *now);
    default:
        return goOn(0);
    }
}

void PrologueReplay::playPage(const Step& page)
{
    const bool isBefore = page.getTargetType() == Step::PROLOG_PRE_ARM;
    const RefPtr<Armature>& figure = isBefore ? before_ : after_;
    ui::hide(isBefore ? after_ : before_, {});
    if (!figure)
        return goOn(0);
    voice_ = sounds().playEffect(voiceOf(page));
    // A figure serves several pages, and skip() leaves it faded out; so its actions, visibility
    // and opacity are set afresh each time.
    figure->stopAll();
    figure->setVisible(true);
    figure->setOpacity(255);
    figure->play(page.getStrMsg());
    // The figure joins the stage with its first page and stays there; later pages find a parent
    // and leave it in place.
    if (Node* stage = ui::find(overlay(), {tag::Stage}); stage && !figure->parent()) {
        figure->setScaleY(GameContext::getVisibleSize().height / GameContext::getDesignResolutionSize().height);
        figure->setPosition(kMiddle);
        stage->add(figure);
    }
    constexpr int skippable = 1;
    constexpr float framesPerSecond = 60;
    if (page.getReservedAction() == skippable)
        offerSkip();
    // The page lasts as long as its motion: 300 frames at 60 a second make 5 seconds. Unlike in
    // goOn(), the index moves only afterwards, so that skip() can count on from the page being
    // shown.
    once(kNextStep, static_cast<float>(figure->frameCount(page.getStrMsg())) / framesPerSecond, [this](float) {
        ++index_;
        play();
    });
}

void PrologueReplay::fadeIn(int part, const Step& step)
{
    Node* node = ui::find(overlay(), {part});
    ui::hide(overlay(), {tag::SkipHint});
    if (node) {
        if (part == tag::Cover)
            node->setScale(GameContext::getVisibleSize().width, GameContext::getVisibleSize().height);
        node->setVisible(true);
        node->setOpacity(0);
        node->run(engine::sequence({engine::wait(step.getActDelay()), engine::fadeIn(step.getActDuration())}));
    }
    // Waits for the delay and the fade together: 0.5 and 1 second make 1.5. The wait is kept even
    // when the node isn't found, so the story goes on.
    goOn(step.getActDelay() + step.getActDuration());
}

// --- The battle in the middle

void PrologueReplay::fight()
{
    // Moved past the battle before it starts, because the next play(), here or from battleEnded(),
    // must not start it again.
    ++index_;
    for (const int part : {int{tag::SkipHint}, int{tag::Loading}, int{tag::Cover}, int{tag::PrologueSkip},
             int{tag::PrologueSkipConfirm}})
        ui::hide(overlay(), {part});
    ui::hide(before_, {});
    CTutorialProcMgr::getInstance()->applyLUABattleBySetting();
    isFighting_ = startPrologueBattle(true);
    // A battle that didn't start will bring no battleEnded(), so the story goes on from here.
    if (!isFighting_)
        play();
}

void PrologueReplay::battleEnded()
{
    // The flag is taken down in the same step, so a second call can't push the story on twice.
    if (std::exchange(isFighting_, false))
        play();
}

// --- A page is skipped with two presses

void PrologueReplay::offerSkip()
{
    // Called for a new page, by the timer and by the back key; in the last case the timer is still
    // running and would fire later without this.
    cancel(kSkipOffer);
    ui::show(overlay(), {tag::PrologueSkip});
    ui::hide(overlay(), {tag::PrologueSkipConfirm});
    ui::hide(overlay(), {tag::SkipHint});
}

void PrologueReplay::press(int button)
{
    if (button == tag::PrologueSkipConfirm)
        return skip();
    if (button != tag::PrologueSkip)
        return;
    ui::hide(overlay(), {tag::PrologueSkip});
    ui::show(overlay(), {tag::PrologueSkipConfirm});
    if (Node* hint = ui::find(overlay(), {tag::SkipHint})) {
        hint->stopAll();
        hint->setVisible(true);
        hint->setOpacity(0);
        hint->run(engine::fadeIn(0.3f));
    }
    constexpr float patience = 5;
    // Without a second press within 5 seconds the first button comes back.
    once(kSkipOffer, patience, [this](float) { offerSkip(); });
}

// The back key never skips a page itself: it makes the first press, or takes it back when the
// confirming button is there.
void PrologueReplay::pressBack()
{
    const Node* confirm = ui::find(overlay(), {tag::PrologueSkipConfirm});
    const Node* first = ui::find(overlay(), {tag::PrologueSkip});
    if (confirm && confirm->visible())
        offerSkip();
    else if (first && first->visible())
        press(tag::PrologueSkip);
}

void PrologueReplay::skip()
{
    constexpr int found = 2;
    // The end of the page is still to come and would raise the index a second time.
    cancel(kNextStep);
    cancel(kSkipOffer);
    for (const int part : {int{tag::PrologueSkipConfirm}, int{tag::SkipHint}})
        ui::hide(overlay(), {part});
    sounds().stopEffect(voice_);
    for (const auto& figure : {before_, after_})
        if (figure && figure->visible())
            figure->run(engine::fadeOut(0.2f));
    int next = index_ + 1;
    // The search starts behind the current page. When it finds nothing, the index goes to the step
    // count, where step() has nothing left and play() closes.
    index_ = CTutorialProcMgr::findProperResumeStep(story_, next) == found ? next : story_->getStepCount();
    // As long as the figures take to fade, so the next step doesn't cut them off.
    once(kNextStep, 0.2f, [this](float) { play(); });
}

void PrologueReplay::close()
{
    for (const auto& figure : {before_, after_})
        if (figure)
            figure->detach();
    screen_->getTutorialView()->removeAll();
    sounds().playBGM(SoundManager::BGM_MAIN, 0.5f, true);
    AbsLayer::s_bEnableDeviceBackBtn = true;
    layouts().showChat();
    // Has to stay the last call: the parent may hold the last reference, and the node may be gone
    // afterwards.
    detach();
}
