// During a tutorial only what the script asks for can be pressed.
#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/widget/Menu.h"
#include "engine/widget/ScrollView.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/Query.h"
#include "tutorial/TutorialProcMgr.h"
#include "tutorial/TutorialTags.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;
using Step = CTutorialStep;

// A miss is counted only when the button was really looked for; waiting for the net or a layout
// costs no try. The group is given up at the miss after the 50th wait of 0.1 s, about 5 s in.
constexpr int kMaxRetries = 50; // of an optional group, ten a second
constexpr const char* kSkipPopup = "skip_popup";
constexpr const char* kSkipTimeout = "skipTimeout";
constexpr int kHeroRows = 3000000; // menu part of the buttons in hero tables

bool isButton(const Node* node)
{
    return dynamic_cast<const engine::MenuItem*>(node) || dynamic_cast<const CustomActionButton*>(node);
}

void enableButton(Node* node)
{
    if (auto* item = dynamic_cast<engine::MenuItem*>(node))
        item->setEnabled(true);
    else if (auto* button = dynamic_cast<CustomActionButton*>(node))
        button->setEnable(true);
}

void playTouch()
{
    sounds().playEffect(SoundManager::BUTTON_TOUCH);
}

// The screens know their buttons by what they stand for.
Node* askForButton(const char* notice, int unique)
{
    return dynamic_cast<Node*>(ask(notice, unique)->object.get());
}

// The answer is read right after the post, so the screen has to give it during the call. Without
// one the result is -1, which _processButton_fingerBtn() takes as hero unknown and then goes by
// the tag alone.
int heroOfRow(Node* pressed)
{
    const auto query = engine::make<Query>(0);
    query->object = pressed;
    engine::notifications().post("nc_query_char_unique_at_charlist", query);
    return query->isAnswered ? static_cast<int>(query->number) : -1;
}

// In a table every row has the same buttons.
Node* findRow(Node* root, int index)
{
    // Depth first: the first table that has the row decides, and a table is not searched for
    // tables inside it.
    if (auto* table = dynamic_cast<engine::TableView*>(root))
        return table->cell(index);
    for (const auto& child : root->children())
        if (Node* row = findRow(child, index))
            return row;
    return nullptr;
}

// With index 2 the search starts at cell 2, so a tag shared by all rows finds the button of that
// row. With -1, or when no table has the row, it covers the whole root.
Node* rowOrAll(Node* root, int index)
{
    Node* row = index >= 0 ? findRow(root, index) : nullptr;
    return row ? row : root;
}

bool isPrologueShow(const Step& step)
{
    const auto target = step.getTargetType();
    return step.getActionType() == Step::SHOW
        && (target == Step::PROLOG_FX || target == Step::PROLOG_PRE_ARM || target == Step::PROLOG_POST_ARM);
}

}

// --- Finding the button

engine::Node* CTutorialProcMgr::_findTargetButtonRecusively(Node* root, int tag, int parentTag)
{
    if (!root)
        return nullptr;
    for (const auto& child : root->children()) {
        // Only the direct parent is compared, and a negative parentTag accepts any. The root
        // itself is not a candidate, just what hangs below it.
        if (isButton(child) && child->tag() == tag && (parentTag < 0 || root->tag() == parentTag))
            return child;
        if (Node* found = _findTargetButtonRecusively(child, tag, parentTag))
            return found;
    }
    return nullptr;
}

engine::Node* CTutorialProcMgr::_findTargetButton(const Step* step) const
{
    if (!step || pausesSearch_ || layouts().getIsAsyncLoad())
        return nullptr;
    Node* root = nullptr;
    switch (step->getParentType()) {
    case Step::VIEW:
        root = layer_->getView();
        break;
    case Step::MENU:
        root = layer_->getMenu();
        break;
    case Step::POPUP:
        root = layer_->getPopup();
        break;
    case Step::RT:
        root = layer_->getRightTopMenu();
        break;
    case Step::NO_PARENT:
        break;
    }
    if (!root)
        return nullptr;
    if (step->getTargetTag() > 0)
        return _findTargetButtonRecusively(
            rowOrAll(root, step->getTargetIndex()), step->getTargetTag(), step->getTargetParentTag());
    if (step->getTargetCharUnique() > 0)
        return askForButton("nc_query_ui_tag_by_char_id", step->getTargetCharUnique());
    if (step->getTargetItemUnique() > 0)
        return askForButton("nc_query_ui_tag_by_item_id", step->getTargetItemUnique());
    if (step->getTargetSkillUnique() > 0)
        return askForButton("nc_query_ui_tag_by_skill_id", step->getTargetSkillUnique());
    return nullptr;
}

// --- Pointing at it

engine::Node* CTutorialProcMgr::finger(const Step& step) const
{
    return ui::find(overlay(), {step.getSrcTag() >= 0 ? step.getSrcTag() : tag::Finger});
}

void CTutorialProcMgr::_processPointing()
{
    // Read anew on every try, as the script may have moved on during the 0.1 s wait; then the
    // chain of tries ends here.
    const Step* step = getCurTutorialStep();
    if (!step || step->getActionType() != Step::POINTING || !view())
        return;
    if (!hasOverlay())
        loadTutorialUI();
    Node* hand = finger(*step);
    if (hand)
        hand->setVisible(false);
    if (hub().getNetDelayedCmd() != 0 || layouts().getIsAsyncLoad()) // the button may come with the answer
        return after(0.1f, [this] { _processPointing(); });
    Node* button = _findTargetButton(step);
    if (!button || !button->parent())
        return searchAgain(*step);

    pointingRetries_ = 0;
    isPointingPending_ = false;
    pointedTag_ = button->tag();
    enableButton(button);
    // A position is relative to the parent, so it goes through world coordinates into those of the
    // overlay, and the script's offset is added there. A button at (300, 200) in the overlay with
    // no offset gets the ring at (300, 200) and the common finger at (290, 280); a finger of its
    // own stands at (380, 155).
    const engine::Point world = button->parent()->toWorld(button->position());
    const engine::Point place = overlay() ? overlay()->fromWorld(world) + step->getPoint() : world;
    if (hand) {
        const engine::Point beside = step->getSrcTag() < 0 ? engine::Point{-10, 80} : engine::Point{80, -45};
        // A fade begun by the last press, or the old bobbing, would otherwise go on along with the
        // new one. The bobbing goes 20 down and 20 up, so the hand doesn't drift.
        hand->stopAll();
        hand->setVisible(true);
        hand->setOpacity(255);
        hand->setPosition(place + beside);
        hand->run(engine::forever(engine::sequence({engine::moveBy(0.5f, {0, -20}), engine::moveBy(0.5f, {0, 20})})));
    }
    if (Node* ring = ui::find(overlay(), {tag::Ring})) {
        ring->setVisible(true);
        ring->resume();
        ring->setPosition(place);
    }
}

// What follows a miss depends on the step and its group. An optional group is dropped once the
// tries are used up. A forced one begins anew if the player isn't at the step's place by then, and
// otherwise goes on looking without limit. A step that needn't find its button is passed at once
// when it is about an item or a skill.
void CTutorialProcMgr::searchAgain(const Step& step)
{
    if (step.getIsMustFind()) {
        const bool isForced = getTutorialGroup(groupType_)->getIsForcePlay();
        if (pointingRetries_ >= kMaxRetries && !isForced) {
            view()->removeAll();
            return _skipCurGroup();
        }
        if (pointingRetries_ >= kMaxRetries && !isAt(step.getPlaceType())) // its screen didn't open, or was left
            return beginAnew();
        ++pointingRetries_;
        return after(0.1f, [this] { _processPointing(); });
    }
    if (step.getTargetItemUnique() > 0) {
        ++stepIndex_; // what was to be done with the item goes with it
        _processNext();
    } else if (step.getTargetSkillUnique() > 0) {
        _processNext();
    }
}

// --- Presses

bool CTutorialProcMgr::processButton(Node* sender)
{
    // True means the press ends here, false that the screen may act on it.
    const Step* step = getCurTutorialStep();
    if (!sender || !layer_ || !step || isWaitingForPlayer() || !IsPlayingTutorial())
        return false;
    // Asked before the awaited and pointed tags, since a forced group would swallow the skip
    // button as a wrong press.
    if (processSkipButton(sender))
        return true;

    const int tag = sender->tag();
    const bool isHeroRow = step->getPlaceType() == Step::CHAR_LIST && ui::menuPart(tag) == kHeroRows;
    if (awaitedTag_ >= 0)
        return _processButton_nextBtn(tag);
    if (pointedTag_ > 0) {
        // In this group the tag alone doesn't do: with a target row of 2, the same button in row 0
        // is swallowed. A sender without a row goes on to the check of the tag.
        const int row = groupType_ == Group::FIRST_BATTLE && step->getTargetIndex() >= 0 ? ui::rowOf(sender) : -1;
        if (row >= 0 && row != step->getTargetIndex())
            return true;
        return _processButton_fingerBtn(tag, isHeroRow ? heroOfRow(sender) : -1);
    }
    if (step->getActionType() == Step::POINTING && !isPointingPending_) {
        driver_->stopAll();
        driver_->resume();
        _processContinue();
    }
    // With no tag awaited or pointed at, presses are swallowed in optional groups too.
    return true;
}

// A forced group that can be skipped asks whether the player means it.
bool CTutorialProcMgr::processSkipButton(Node* sender)
{
    // Both flags are needed; an optional group can do without the question, as a wrong press
    // already leaves it.
    const Group* current = getTutorialGroup(groupType_);
    if (!current->getIsForcePlay() || !current->getIsSkipable())
        return false;
    if (layer_->isTopPopup(kSkipPopup) && sender->isInside(layer_->getPopup())) {
        // Read before popPopup(), because the sender lies inside the popup that goes.
        const bool confirmed = sender->tag() == ui::kPopupOk;
        playTouch();
        layer_->popPopup(true);
        if (confirmed)
            _skipCurGroup();
        return true;
    }
    if (sender->tag() != tag::SkipGroup)
        return false;
    playTouch();
    if (Node* question = layer_->pushMessage("PopupOkCancel.xml", kSkipPopup, ui::words("ui.tutorial.skip")))
        ui::setText(question, {9002}, ui::words("ui.tutorial.continue"));
    // The question has to stand above the tutorial's own view, which would cover it.
    if (Node* popup = layer_->getPopup())
        popup->setZ(view()->z() + 1);
    return true;
}

bool CTutorialProcMgr::_processButton_fingerBtn(int tag, int heroUnique)
{
    const Step* step = getCurTutorialStep();
    if (!step)
        return false;
    // Rows share a tag, so the hero decides: if the step wants hero 9, the same button in the row
    // of hero 12 is wrong. An unknown hero, 0 or below, leaves it to the tag.
    const bool isRight = tag == pointedTag_ && (heroUnique <= 0 || heroUnique == step->getTargetCharUnique());
    if (!isRight) {
        if (getTutorialGroup(groupType_)->getIsForcePlay())
            return true;
        pointedTag_ = -1;
        _skipCurGroup();
        return false;
    }
    for (const int hand : {tag::Finger, tag::SecondFinger})
        if (Node* shown = ui::find(overlay(), {hand}); shown && shown->visible() && shown->opacity() == 255) {
            shown->stopAll();
            shown->run(engine::fadeOut(0.2f));
            break;
        }
    if (Node* ring = ui::find(overlay(), {tag::Ring})) {
        ring->setVisible(false);
        ring->pause();
    }
    if (step->getIsHideAll())
        _hideAllTutorialNodes();
    // Cleared before going on, as the next step may point at once and set a tag of its own. The
    // false then lets the pressed button do its work on the screen.
    pointedTag_ = -1;
    _processContinue();
    return false;
}

bool CTutorialProcMgr::_processButton_nextBtn(int tag)
{
    const Step* step = getCurTutorialStep();
    if (!step)
        return false;
    // The prologue's skip button is shown together with the next button of a talk, so it is
    // accepted in its stead though its tag isn't the awaited one.
    if (tag != awaitedTag_ && tag != tag::PrologueSkip) {
        if (getTutorialGroup(groupType_)->getIsForcePlay())
            return true;
        awaitedTag_ = -1;
        _skipCurGroup();
        return false;
    }
    playTouch();
    if (isPrologueShow(*step)) {
        pressPrologueSkip();
        return true;
    }

    // The tag may belong to a button in the root or to one inside a bubble, so the bubbles are
    // tried in turn.
    Node* button = ui::find(overlay(), {awaitedTag_});
    for (const int bubble : tag::Bubbles)
        if (!button)
            button = ui::find(overlay(), {bubble, awaitedTag_});
    awaitedTag_ = -1;
    if (!button)
        return false;
    button->setVisible(false);
    button->stopAll();
    if (Node* stage = ui::find(overlay(), {tag::Stage}))
        if (Node* black = stage->childNamed(BLACK_SCREEN))
            black->detach();
    ui::hide(overlay(), {tag::PrologueSkip});
    _processContinue();
    return true;
}

// --- Skipping an animation of the prologue takes two presses

void CTutorialProcMgr::pressPrologueSkip()
{
    // awaitedTag_ holds the state: PrologueSkip before the first press, PrologueSkipConfirm for 5
    // s after it, and then PrologueSkip again. A second press in that time is handled as an OK.
    if (awaitedTag_ == tag::PrologueSkipConfirm) {
        _processButton_pologPopup(ui::kPopupOk);
        return;
    }
    if (awaitedTag_ != tag::PrologueSkip)
        return;
    awaitedTag_ = tag::PrologueSkipConfirm;
    showSkipButtons(false, true);
    if (Node* hint = ui::find(overlay(), {tag::SkipHint})) {
        hint->stopAll();
        hint->setVisible(true);
        hint->setOpacity(0);
        hint->run(engine::fadeIn(0.3f));
    }
    cancel(kSkipTimeout);
    once(kSkipTimeout, 5, [this](float) { _cb_turnOffSkipBtn(); });
}

void CTutorialProcMgr::_cb_turnOffSkipBtn()
{
    const Step* step = getCurTutorialStep();
    // The timer may fire after the second press, when the script has gone on; the awaited tag
    // tells that there is nothing left to turn back.
    if (!step || !isPrologueShow(*step) || awaitedTag_ != tag::PrologueSkipConfirm)
        return;
    awaitedTag_ = tag::PrologueSkip;
    showSkipButtons(true, false);
    if (Node* hint = ui::find(overlay(), {tag::SkipHint})) {
        hint->stopAll();
        hint->setOpacity(255);
        hint->run(engine::sequence({engine::fadeOut(0.3f), engine::hide()}));
    }
}

bool CTutorialProcMgr::_processButton_pologPopup(int tag)
{
    const Group* current = getTutorialGroup(groupType_);
    const Step* step = getCurTutorialStep();
    if (!step)
        return false;
    if (tag == ui::kPopupOk && awaitedTag_ >= 0) {
        awaitedTag_ = -1;
        cancel(kPrologueWait);
        Node* stage = ui::find(overlay(), {tag::Stage});
        // The figure carries the step's message as its name. It fades for 1 s and removes itself
        // while the script already goes on.
        if (Node* figure = stage ? stage->childNamed(step->getStrMsg()) : nullptr) {
            figure->setCascadeOpacity(true);
            figure->run(engine::sequence({engine::fadeOut(1), engine::removeSelf()}));
        }
        stopVoice();
        int next = stepIndex_ + 1;
        findProperResumeStep(current, next);
        if (current->getTutorialStep(next)) {
            stepIndex_ = next;
            _process();
        } else {
            _skipCurGroup();
        }
    }
    layer_->popPopup(true);
    return true;
}
