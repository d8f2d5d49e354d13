// The people, boxes, texts and buttons that the tutorial draws over a screen: "TutorialUI.xml".
#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/event/NotificationCenter.h"
#include "engine/text/RichText.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "tutorial/TutorialProcMgr.h"
#include "tutorial/TutorialTags.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;
using Step = CTutorialStep;

constexpr const char* kNpcEffect = "e/npc_tutorial.xml";
constexpr const char* kNpcMotion = "npc_tutorial";
constexpr int kFade = 5211; // action tag
constexpr int kHeroAlen = 9;

// The kind tells showElement() and hideElement() what to do besides the common fade. A new kind
// needs a case in both.
enum class Part { Portrait, Box, Message, Text, NextButton, Bubble, Loading, Cover };

// What the script calls the parts of the overlay. A place of 0: directly in the root, or the whole bubble.
struct Element {
    Step::ETARGET target;
    Part part;
    int bubble;
    int node;
};

// The first row with the target counts. Loading and Cover each serve two targets with one node, so
// the node doesn't tell which step showed it.
constexpr Element kElements[] = {
    {Step::NPCL, Part::Portrait, 0, tag::LeftPerson},
    {Step::NPCR, Part::Portrait, 0, tag::RightPerson},
    {Step::MSG_BOX, Part::Message, 0, tag::MessageBox},
    {Step::TEXT, Part::Text, 0, tag::MessageText},
    {Step::BTN_NEXT, Part::NextButton, 0, tag::Next},
    {Step::ALEN, Part::Box, 0, tag::Alen},
    {Step::TXT_RESET_NICK, Part::Box, 0, tag::NicknameHint},
    {Step::PROLOG_PRE_LOADING, Part::Loading, 0, tag::Loading},
    {Step::PROLOG_POST_LOADING, Part::Loading, 0, tag::Loading},
    {Step::PROLOG_PRE_COVER, Part::Cover, 0, tag::Cover},
    {Step::PROLOG_POST_COVER, Part::Cover, 0, tag::Cover},

    {Step::CHAT_BOX_UL, Part::Box, tag::Bubbles[0], tag::BubbleBox},
    {Step::CHAT_BOX_UR, Part::Box, tag::Bubbles[1], tag::BubbleBox},
    {Step::CHAT_BOX_DL, Part::Box, tag::Bubbles[2], tag::BubbleBox},
    {Step::CHAT_BOX_DR, Part::Box, tag::Bubbles[3], tag::BubbleBox},
    {Step::CHAT_TEXT_UL, Part::Text, tag::Bubbles[0], tag::BubbleText},
    {Step::CHAT_TEXT_UR, Part::Text, tag::Bubbles[1], tag::BubbleText},
    {Step::CHAT_TEXT_DL, Part::Text, tag::Bubbles[2], tag::BubbleText},
    {Step::CHAT_TEXT_DR, Part::Text, tag::Bubbles[3], tag::BubbleText},
    {Step::CHAT_BTN_NEXT_UL, Part::NextButton, tag::Bubbles[0], tag::BubbleNext[0]},
    {Step::CHAT_BTN_NEXT_UR, Part::NextButton, tag::Bubbles[1], tag::BubbleNext[1]},
    {Step::CHAT_BTN_NEXT_DL, Part::NextButton, tag::Bubbles[2], tag::BubbleNext[2]},
    {Step::CHAT_BTN_NEXT_DR, Part::NextButton, tag::Bubbles[3], tag::BubbleNext[3]},
    {Step::SKIP_UL, Part::Bubble, tag::Bubbles[0], 0},
    {Step::SKIP_UR, Part::Bubble, tag::Bubbles[1], 0},
    {Step::SKIP_DL, Part::Bubble, tag::Bubbles[2], 0},
    {Step::SKIP_DR, Part::Bubble, tag::Bubbles[3], 0},
};

const Element* elementOf(Step::ETARGET target)
{
    const auto found = std::find_if(
        std::begin(kElements), std::end(kElements), [target](const Element& row) { return row.target == target; });
    return found == std::end(kElements) ? nullptr : found;
}

// CHAT_TEXT_UR goes through its bubble to the text, TEXT straight from the overlay, and SKIP_UR,
// with node 0, gives the bubble itself.
Node* find(Node* overlay, const Element& element)
{
    Node* bubble = element.bubble ? ui::find(overlay, {element.bubble}) : overlay;
    return element.node ? ui::find(bubble, {element.node}) : bubble;
}

// Texts move from where the layout has put them; this is their number among the anchors.
std::size_t anchorOf(const Element& element)
{
    // TEXT gets 0 and CHAT_TEXT_DL, in bubble 2, gets 3, so textAnchors_ needs one place more than
    // there are bubbles.
    for (std::size_t i = 0; i < std::size(tag::Bubbles); ++i)
        if (element.bubble == tag::Bubbles[i])
            return i + 1;
    return 0;
}

void fade(Node* node, const Step& step, engine::RefPtr<engine::Action> fading)
{
    if (!node)
        return;
    node->setCascadeOpacity(true);
    // Only the earlier fade is stopped, by its tag, so that hiding and showing don't pull at the
    // same opacity; a pulse on the same node goes on.
    node->stopTagged(kFade);
    const auto action = engine::sequence({engine::wait(step.getActDelay()), std::move(fading)});
    action->setTag(kFade);
    node->run(action);
}

void fadeIn(Node* node, const Step& step)
{
    if (!node)
        return;
    // Visible but clear until the delay is over: with a delay of 0.5 and a duration of 0.3 it is
    // fully there after 0.8 s.
    node->setVisible(true);
    node->setOpacity(0);
    fade(node, step, engine::fadeIn(step.getActDuration()));
}

void fadeOut(Node* node, const Step& step)
{
    // The node ends with opacity 0 but stays visible by its flag.
    fade(node, step, engine::fadeOut(step.getActDuration()));
}

void pulse(Node* button)
{
    button->run(engine::forever(engine::sequence({engine::scaleTo(0.6f, 1.15f), engine::scaleTo(0.6f, 1)})));
}

// How far players get is counted by a few of the texts.
constexpr struct {
    // speak() compares this with the whole message key of a step, so a key renamed in the script
    // has to be renamed here too.
    const char* text;
    int trackingStep;
} kTrackedTexts[] = {{"ui.tutorial.035", 11}, {"ui.tutorial.002", 15}, {"ui.tutorial.006", 28}, {"ui.tutorial.009", 29},
    {"ui.tutorial.012", 35}, {"ui.tutorial.013", 36}, {"ui.tutorial.015", 37}, {"ui.tutorial.016", 38}};

}

// --- Building

engine::Node* CTutorialProcMgr::view() const
{
    return layer_ ? layer_->getTutorialView() : nullptr;
}

engine::Node* CTutorialProcMgr::overlay() const
{
    return ui::find(view(), {tag::Overlay});
}

bool CTutorialProcMgr::hasOverlay() const
{
    return view() && view()->childCount() > 0;
}

void CTutorialProcMgr::_hideAllTutorialNodes()
{
    if (!view())
        return;
    stopVoice();
    // The overlay is thrown away and built again from its layout, which undoes what the steps did
    // to its nodes. Pointers to them must be fetched anew afterwards.
    view()->removeAll();
    layouts().createLayer(view(), "TutorialUI.xml");
    if (Node* ring = ui::find(overlay(), {tag::Ring}))
        ring->pause();
}

void CTutorialProcMgr::loadTutorialUI()
{
    _hideAllTutorialNodes();
    // Noted while the layout is fresh. showElement() adds the step's offset to this anchor and not
    // to the current place, so a text at (100, 50) with an offset of (10, 0) is at (110, 50)
    // however often it is shown.
    for (const Element& element : kElements)
        if (const Node* text = element.part == Part::Text ? find(overlay(), element) : nullptr)
            textAnchors_[anchorOf(element)] = text->position();
}

// A new screen has not seen the beginning of the talk that goes on there.
void CTutorialProcMgr::restoreTalk()
{
    const Group* current = getTutorialGroup(groupType_);
    const Step* now = getCurTutorialStep();
    const auto belongs = [&](const Step* step) {
        return step && step->getPlaceType() == now->getPlaceType()
            && (step->getActionType() == Step::SHOW || step->getActionType() == Step::HIDE);
    };
    int first = stepIndex_;
    // Goes back to where the talk starts: it stops at a step marked as a start, or when the one
    // before is at another place, neither shows nor hides, or is null because index 0 is reached.
    // If step 4 points, 5 to 7 show or hide at the place of the current step 8 and none is a
    // start, 5 to 7 are played again.
    while (now && !current->getTutorialStep(first)->getIsGroupStart() && belongs(current->getTutorialStep(first - 1)))
        --first;
    for (; first < stepIndex_; ++first) {
        // A copy, because the times set to 0 below must not reach the script.
        Step step = *current->getTutorialStep(first);
        const Element* element = elementOf(step.getTargetType());
        // A next button of an earlier step is left out, or it would pulse again beside the current
        // step.
        if (!element || element->part == Part::NextButton)
            continue;
        step.setActDelay(0);
        step.setActDuration(0);
        // showElement() and not show(): nothing is spoken, no press is awaited and the script
        // doesn't move on.
        if (step.getActionType() == Step::SHOW)
            showElement(step);
        else
            hideElement(step);
    }
}

void CTutorialProcMgr::_preloadBase()
{
    EffectManager& effects = *EffectManager::getEffectManager();
    effects.LoadXML(kNpcEffect);
    effects.preloadEffect(kNpcEffect, kNpcMotion, {}, this);
}

void CTutorialProcMgr::showSkipButtons(bool button, bool confirmation)
{
    ui::show(overlay(), {tag::PrologueSkip}, button);
    ui::show(overlay(), {tag::PrologueSkipConfirm}, confirmation);
    // The hint goes at once only when both buttons do; when the confirmation times out,
    // _cb_turnOffSkipBtn() fades it out.
    if (!button && !confirmation)
        ui::hide(overlay(), {tag::SkipHint});
}

// --- SHOW

void CTutorialProcMgr::show(const Step& step)
{
    // Each case settles how the script gets on. Music and BG move it on at once, the battle is
    // handed to startPrologueBattle(), and PROLOG_FX and TARGET_POPUP do nothing here. The rest go
    // on to the check of the continue type below.
    switch (step.getTargetType()) {
    case Step::TARGET_PROG_BATTLE:
        return startPrologueBattle();
    case Step::PROLOG_FX:
    case Step::TARGET_POPUP:
        return;
    case Step::BGM:
        sounds().playBGM(step.getStrMsg(), 0.5f, step.getIsLoop());
        return _processContinue();
    case Step::BG:
        return _processContinue();
    case Step::ALEN_FX:
        showNewHero(step);
        break;
    case Step::PROLOG_PRE_ARM:
    case Step::PROLOG_POST_ARM:
        showPrologueAnimation(step);
        break;
    default:
        showElement(step);
        if (const Element* element = elementOf(step.getTargetType()); element && element->part == Part::Text)
            speak(step);
    }
    // Only a next button sets awaitedTag_ here, so a text step with TOUCH_NEXT awaits no press by
    // itself.
    const Element* element = elementOf(step.getTargetType());
    if (step.getContinueType() == Step::DELAY)
        _processContinue();
    else if (step.getContinueType() == Step::TOUCH_NEXT && element && element->part == Part::NextButton)
        awaitedTag_ = element->node;
}

void CTutorialProcMgr::showElement(const Step& step)
{
    const Element* element = elementOf(step.getTargetType());
    Node* node = element ? find(overlay(), *element) : nullptr;
    if (!node)
        return;
    switch (element->part) {
    case Part::Portrait:
        // The node is only a holder; the effect put into it does the fading, so the common fade at
        // the end is left out.
        return showPortrait(step, node);
    case Part::Text:
        node->setPosition(textAnchors_[anchorOf(*element)] + step.getTextOffset());
        showText(step, node);
        break;
    case Part::Message:
        if (step.getIsWithNameTag())
            for (const int part : {tag::NamePlate, tag::NameText})
                fadeIn(ui::find(overlay(), {part}), step);
        break;
    case Part::NextButton:
        node->setZ(10);
        // Pulses started twice would run side by side on the scale. The fade starts after this, so
        // it isn't stopped.
        node->stopAll();
        pulse(node);
        if (groupType_ == Group::PROLOG)
            showSkipButtons(true, false);
        break;
    case Part::Bubble:
        if (!step.getIsWithNameTag())
            break;
        for (const int part : {tag::SkipGroup, tag::SkipAnimation})
            fadeIn(ui::find(node, {part}), step);
        if (Node* animation = ui::find(node, {tag::SkipAnimation}))
            animation->resume();
        break;
    case Part::Loading:
        // PRE and POST use the same node, and the count sent here is what tells them apart.
        hub().ZYRPlayer_PACKET_DATA_TRACKING(step.getTargetType() == Step::PROLOG_PRE_LOADING ? 4 : 10);
        break;
    case Part::Cover: {
        const engine::Size visible = GameContext::getVisibleSize();
        // The scale is the visible size itself, which fills the screen with a node one unit wide
        // and high.
        node->setScale(visible.width, visible.height);
        ui::hide(overlay(), {tag::SkipHint});
        break;
    }
    case Part::Box:
        if (step.getTargetType() == Step::TXT_RESET_NICK)
            node->setPosition(step.getPoint());
        break;
    }
    fadeIn(node, step);
}

void CTutorialProcMgr::showPortrait(const Step& step, Node* holder)
{
    EffectManager& effects = *EffectManager::getEffectManager();
    effects.LoadXML(kNpcEffect);
    // One effect serves both sides, so showing a person on the right takes away the one on the
    // left.
    if (npcEffect_)
        npcEffect_->detach();
    npcEffect_ = effects.startLoop(kNpcEffect, kNpcMotion);
    holder->setVisible(true);
    holder->setOpacity(255);
    if (!npcEffect_)
        return;
    if (step.getTargetType() == Step::NPCR)
        npcEffect_->setScaleX(-1);
    npcEffect_->setCascadeOpacity(true);
    npcEffect_->setOpacity(0);
    npcEffect_->run(engine::fadeIn(step.getActDuration()));
    holder->add(npcEffect_, 1);
}

void CTutorialProcMgr::showText(const Step& step, Node* label)
{
    constexpr engine::Color3 onDark{248, 255, 185}, onLight{0, 0, 0}, marked{255, 127, 23};
    constexpr float fontSize = 30;
    LayoutManager::makeRichTextUI(dynamic_cast<engine::RichText*>(label), ui::localized(step.getStrMsg()), nullptr,
        step.getTargetType() == Step::TEXT ? onDark : onLight, marked, fontSize);
}

void CTutorialProcMgr::speak(const Step& step)
{
    for (const auto& tracked : kTrackedTexts)
        if (step.getStrMsg() == tracked.text)
            hub().ZYRPlayer_PACKET_DATA_TRACKING(tracked.trackingStep);
    stopVoice();
    constexpr std::size_t prefix = 3; // "ui."
    // The key ui.tutorial.035 plays s/voice/tutorial/tutorial.035.mp3; a key of three characters
    // or fewer has no voice.
    if (step.getStrMsg().size() > prefix)
        voice_ = sounds().playEffect("s/voice/tutorial/" + step.getStrMsg().substr(prefix) + ".mp3");
}

void CTutorialProcMgr::stopVoice()
{
    // The id is given up as it is stopped, so a second call can't stop a later sound that got the
    // same number.
    sounds().stopEffect(std::exchange(voice_, -1));
}

void CTutorialProcMgr::showNewHero(const Step& step)
{
    hub().ZYRPlayer_PACKET_DATA_TRACKING(12);
    const auto stage = helper_triggerCharSummonEffect(layer_, kHeroAlen, 0, true, 0, true);
    // Without a stage there is no closing to wait for, so nothing is observed and the menus stay.
    if (!stage)
        return;
    engine::notifications().observe(
        this, "nc_on_close_char_summon_eff", [this](engine::Object*) { callback_onCloseSummonEff(); });
    ui::hide(layer_->getMenu(), {});
    ui::hide(layer_->getRightTopMenu(), {});
    layer_->getView()->add(stage, 0, "alen_fx_bg");
    fadeIn(stage, step);
}

// --- HIDE

void CTutorialProcMgr::hide(const Step& step)
{
    if (step.getTargetType() == Step::TARGET_POPUP)
        layer_->popPopup(true);
    else
        hideElement(step);
    // BG goes on whatever its continue type; other targets only with DELAY.
    if (step.getContinueType() == Step::DELAY || step.getTargetType() == Step::BG)
        _processContinue();
}

void CTutorialProcMgr::hideElement(const Step& step)
{
    const Element* element = elementOf(step.getTargetType());
    Node* node = element ? find(overlay(), *element) : nullptr;
    if (!node)
        return;
    switch (element->part) {
    case Part::Portrait:
        if (!npcEffect_)
            return;
        // A fade in still running is cut short. At the end the effect removes itself, while its
        // holder stays in the overlay.
        npcEffect_->setOpacity(255);
        npcEffect_->stopAll();
        npcEffect_->run(engine::sequence({engine::fadeOut(step.getActDuration()), engine::removeSelf()}));
        return;
    // These stay as they are; a rebuilding of the overlay by _hideAllTutorialNodes() clears them.
    case Part::Loading:
    case Part::Cover:
        return;
    case Part::Message:
        if (step.getIsWithNameTag())
            for (const int part : {tag::NamePlate, tag::NameText})
                fadeOut(ui::find(overlay(), {part}), step);
        break;
    case Part::Text:
        // The words vanish at once; the fade below then only takes the empty label to opacity 0.
        ui::setRichText(node, {}, {}, 0);
        stopVoice();
        break;
    case Part::NextButton:
        node->stopAll();
        ui::hide(overlay(), {tag::PrologueSkip});
        break;
    case Part::Bubble:
        if (!step.getIsWithNameTag())
            break;
        ui::hide(node, {tag::SkipGroup});
        ui::hide(node, {tag::SkipAnimation});
        if (Node* animation = ui::find(node, {tag::SkipAnimation}))
            animation->pause();
        break;
    case Part::Box:
        break;
    }
    fadeOut(node, step);
}
