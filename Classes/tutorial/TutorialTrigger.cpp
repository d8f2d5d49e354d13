// Which group plays: what starts one, what makes it needless, and where play goes on after the next login.
#include "AbsLayer.h"
#include "GameContext.h"
#include "data/SkillInfoMgr.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "net/Query.h"
#include "player/Player.h"
#include "tutorial/TutorialProcMgr.h"
#include "tutorial/TutorialTags.h"
#include "ui/CustomActionButton.h"
#include "ui/CustomParallaxNode.h"
#include "ui/NodeTools.h"

namespace {

using Step = CTutorialStep;
using Group = CTutorialGroup;

// Hero numbers, as the queries below take them.
constexpr int kAlen = 9;
constexpr int kLes = 2;
constexpr int kCelly = 27;
constexpr int kFirstMap = 1;

bool isFinishable(int group)
{
    // NONE is shut out, FINISH still counts.
    return group > Group::NONE && group <= Group::FINISH;
}

std::int64_t askHero(const char* notice, int hero)
{
    // The answer is read on the spot, so it must be there when ask returns.
    return ask(notice, hero)->number;
}

bool fightsAlong(int hero)
{
    const auto team = ask("nc_qeury_pve_normal_deck_set")->numbers;
    constexpr std::size_t full = 5;
    // Keeps the end inside a team of fewer than five.
    const auto end = team.begin() + static_cast<std::ptrdiff_t>(std::min(team.size(), full));
    // A full team counts as well, since it has no free place: {9, 2} holds for hero 2, {9} does
    // not, and five others do.
    return team.size() >= full || std::find(team.begin(), end, hero) != end;
}

bool canTrainSkills(int hero)
{
    const Player* player = GameContext::getCtx()->GetPlayer();
    const SkillInfoMgr* skills = player ? player->GetSkillInfoMgr() : nullptr;
    if (!skills || askHero("nc_query_char_skill_upgrade", hero) != 0)
        return false;
    // The money must cover both prices together: 300 and 500 need 800.
    return player->purse.gameMoney >= skills->GetSkillLevelUpPrice(0, 1) + skills->GetSkillLevelUpPrice(1, 1);
}

}

bool CTutorialProcMgr::isAt(Step::EPLACE place) const
{
    // Indexed by EPLACE, so the order must match the enum: place 0 is SCENE_SYSTEM, place 2 is
    // SCENE_MAP. Places beyond the table match no scene.
    constexpr int scenes[] = {SCENE_SYSTEM, SCENE_GACHA, SCENE_MAP, SCENE_MAP_INFO, SCENE_MAP_ENTER_CHARACTER,
        SCENE_CHARACTER_LIST, SCENE_MISSION};
    if (place == Step::ANY)
        return true;
    return place >= 0 && place < static_cast<int>(std::size(scenes)) && scenes[place] == sceneTag_;
}

// --- What is finished

void CTutorialProcMgr::clearFinishedGroupList()
{
    finished_.clear();
}

void CTutorialProcMgr::addFinishedGroupFromServer(std::uint8_t group)
{
    // Put in directly, not through _writeGroupFinishInfo, which would send the server its own
    // news.
    if (isFinishable(group))
        finished_.insert(group);
}

void CTutorialProcMgr::_writeGroupFinishInfo(int groupType)
{
    // The insertion succeeds once per group, so repeated calls send no second message until the
    // list is cleared.
    if (isFinishable(groupType) && finished_.insert(groupType).second)
        hub().ZYRPlayer_PACKET_REQ_TUTORIAL_INDEX_SET(groupType, 0, true);
}

bool CTutorialProcMgr::_haveSkipConditionAtGroup(int groupType)
{
    constexpr int wholeGear = 6;
    // True means that the lesson has no use now. _skipCurGroup then records the group as finished,
    // so the hub does not offer it again.
    switch (groupType) {
    case Group::FIRST_BATTLE: // won, though its start was refused or its end was never heard of
        return player() && player()->mapProgress().findMapClearInfo(kFirstMap);
    case Group::PUT_ITEM_ON_TO_ALEN:
        return askHero("nc_qeury_char_upgrade", kAlen) > 0 || askHero("nc_qeury_char_put_item", kAlen) == wholeGear;
    case Group::EVOLUTION_ALEN:
        return askHero("nc_qeury_char_star", kAlen) > 1;
    case Group::UPGRADE_ALEN:
        // The lesson plays for a hero above level 1 without an upgrade: level 5 and upgrade 0
        // play, level 1 or upgrade 1 skip.
        return askHero("nc_qeury_char_level", kAlen) <= 1 || askHero("nc_qeury_char_upgrade", kAlen) > 0;
    case Group::SUMMON_LES:
        return askHero("nc_qeury_have_char", kLes) != 0;
    case Group::BATTLE_WITH_LES:
        return fightsAlong(kLes);
    case Group::SUMMON_CELLY:
        return askHero("nc_qeury_have_char", kCelly) != 0;
    case Group::BATTLE_WITH_CELLY:
        return fightsAlong(kCelly);
    case Group::UPGRADE_SKILL_OF_ALEN:
    case Group::MAP_UPGRADE_SKILL_OF_ALEN:
        // Here the lesson is skipped because it can't be carried out, for example for want of
        // money.
        return !canTrainSkills(kAlen);
    default:
        return false;
    }
}

void CTutorialProcMgr::enterGroup(Group::ETYPE type)
{
    // The position is set before the test, because _skipCurGroup and _process both read it.
    groupType_ = type;
    stepIndex_ = 0;
    if (_haveSkipConditionAtGroup(type))
        _skipCurGroup();
    else
        _process();
}

// What a lesson has held back on the screen.
void CTutorialProcMgr::freeScreen()
{
    if (!layer_)
        return;
    if (auto* scenery = ui::find<CustomParallaxNode>(layer_->getView(), {26000001}))
        scenery->setEnableDrag(true);
    constexpr int heroMapsTag = 6007003;
    // The cast gives null if the button is missing or of another kind, and the screen is then left
    // alone.
    if (auto* heroMaps =
            dynamic_cast<CustomActionButton*>(_findTargetButtonRecusively(layer_->getView(), heroMapsTag, -1)))
        heroMaps->setEnable(true);
}

void CTutorialProcMgr::waitAtHub()
{
    // Clears what the broken-off step was waiting for, so that no old press counts at the hub.
    // state_ is not touched: the hub's PAUSE step sets WAITING if a target is still open.
    isPointingPending_ = false;
    awaitedTag_ = -1;
    pointedTag_ = -1;
    groupType_ = Group::CONDITION_TRIGGER;
    stepIndex_ = 0;
    _process();
}

void CTutorialProcMgr::_skipCurGroup()
{
    // Taken before waitAtHub moves the position, since its place decides whether the screen is
    // freed.
    const Step* step = getCurTutorialStep();
    if (!getTutorialGroup(groupType_))
        return;
    // A delay left over would otherwise act on the hub's position.
    driver_->stopAll();
    loadTutorialUI();
    const auto place = step ? step->getPlaceType() : Step::NOWHERE;
    if (place == Step::MAIN || place == Step::MAP || place == Step::ANY)
        freeScreen();
    stopVoice();
    // Must come before waitAtHub, whose PAUSE step looks in finished_ for what is left to wait
    // for.
    _writeGroupFinishInfo(groupType_);
    if (groupType_ == Group::PROLOG)
        finishPrologue(); // its screen waits for the end
    waitAtHub();
}

void CTutorialProcMgr::beginAnew()
{
    if (isWaitingForPlayer() || !getCurTutorialStep() || !view())
        return;
    driver_->stopAll();
    view()->removeAll();
    // The hub has to be entered first: a trigger is heard only in the WAITING state at a PAUSE
    // step.
    waitAtHub();
    cb_forceTrigger();
}

// --- Events

void CTutorialProcMgr::triggerAtCondition(const std::vector<int>& clearedMaps, int userRank)
{
    // -1 stands for no team setting, as 0 has a meaning of its own.
    _triggerAtCondition(clearedMaps, userRank, -1);
}

void CTutorialProcMgr::triggerAtCondition(int teamSetting)
{
    _triggerAtCondition({}, -1, teamSetting);
}

void CTutorialProcMgr::cb_forceTrigger()
{
    // With no maps and rank 0, no MAP_CLEAR jump holds, and USER_RANK holds only for a wanted rank
    // of 0 or less. What remains are the rules that read the hero count and teamHero_.
    _triggerAtCondition({}, 0, -1);
}

bool CTutorialProcMgr::holds(const CTutorialJump& jump, const std::vector<int>& clearedMaps, int userRank) const
{
    // The rule decides what this number is: a map, a rank, a count of heroes or a hero.
    const int wanted = jump.getTargetTag();
    switch (jump.getContinueType()) {
    case CTutorialJump::MAP_CLEAR:
        return std::find(clearedMaps.begin(), clearedMaps.end(), wanted) != clearedMaps.end();
    case CTutorialJump::USER_RANK:
        return userRank >= wanted;
    case CTutorialJump::NUM_HERO:
        // Exactly this many: a wanted 3 no longer holds with 4 heroes.
        return player() && player()->characters().GetCharacterCount() == wanted;
    case CTutorialJump::ENTER_TEAM_SETTING:
        return teamHero_ == wanted;
    case CTutorialJump::NEVER:
        return false;
    }
    return false;
}

void CTutorialProcMgr::_triggerAtCondition(const std::vector<int>& clearedMaps, int userRank, int teamSetting)
{
    // Comes before the layer check, and this event serves for nothing else.
    if (returnsFromPrologueBattle_)
        return continueAfterPrologueBattle();
    if (!layer_)
        return;
    ui::hide(overlay(), {tag::SkipHint});
    const Step* step = getCurTutorialStep();
    // An event at any other time is dropped, not kept for later.
    if (state_ != WAITING || !step || step->getActionType() != Step::PAUSE)
        return;
    for (int i = step->getJumpCount() - 1; i >= 0; --i) { // the last one in the file wins
        const CTutorialJump jump = *step->getJump(i);
        const int target = jump.getTargetGroupType();
        // The target must exist and be unfinished, one of the two places must be the current one,
        // and the rule must hold. If jumps 1 and 3 both pass, 3 is taken.
        if (!getTutorialGroup(target) || finished_.contains(target)
            || (!isAt(jump.getPlaceType()) && !isAt(jump.getPlaceType2())) || !holds(jump, clearedMaps, userRank))
            continue;
        state_ = RUNNING;
        if (jump.getContinueType() == CTutorialJump::ENTER_TEAM_SETTING) {
            teamHero_ = 0;
            if (teamSetting == 0)
                return _skipCurGroup();
        }
        // One event starts one group at most; other jumps that hold wait for another event.
        return take(jump);
    }
}

void CTutorialProcMgr::take(const CTutorialJump& jump)
{
    // Kept for endGroup, which may have to finish the jump's target along with the second group.
    startedBy_ = jump;
    stepIndex_ = 0;
    // On the map the second group plays in place of the target, and without the test for a goal
    // already met. On other scenes the target itself plays.
    if (jump.getPlaceType2() == Step::MAP && sceneTag_ == SCENE_MAP && jump.getGroupType2() != Group::NONE) {
        groupType_ = jump.getGroupType2();
    } else {
        groupType_ = jump.getTargetGroupType();
        if (_haveSkipConditionAtGroup(groupType_))
            return _skipCurGroup();
    }
    // layer_ is set here, because _triggerAtCondition has checked it.
    layer_->clearPopup();
    _process();
}

// --- After the login

int CTutorialProcMgr::findProperResumeStep(const Group* group, int& index)
{
    constexpr int none = 1, found = 2;
    // An index outside the group gives no step, and index stays unchanged.
    const Step* step = group ? group->getTutorialStep(index) : nullptr;
    if (!step)
        return none;
    const int way = step->getIsGroupSearchDirForward() ? 1 : -1;
    // The stored step is tested first, then its neighbours in the direction it names itself, until
    // the group ends. With starts at 0 and 4, a stored 6 that searches backwards becomes 4.
    for (int i = index; const Step* candidate = group->getTutorialStep(i); i += way)
        if (candidate->getIsGroupStart()) {
            index = i;
            return found;
        }
    return none;
}

void CTutorialProcMgr::resume(AbsLayer* layer, int groupType, int stepIndex, int heroCount)
{
    constexpr int newcomer = 1;
    // Elsewhere the call has no effect, and layer_ is not replaced either.
    if (!layer || (sceneTag_ != SCENE_SYSTEM && sceneTag_ != SCENE_PROLOG && sceneTag_ != SCENE_START))
        return;
    layer_ = layer;
    if (groupType <= Group::NONE && stepIndex > 0) { // everything is done
        state_ = STOPPED;
        return layouts().showChat();
    }
    if (groupType == Group::NONE && stepIndex == 0 && heroCount == newcomer)
        return startTutorial();
    // Writing 2 keeps these settings from being switched off again at the next resume.
    if (groupType == Group::PROLOG && engine::settings().getInt("ProcessCode") == 1) {
        for (const char* luxury : {"BGResolutionHighSetting", "BGEffectSetting", "BattleCutInOnOffSetting"})
            engine::settings().setBool(luxury, false);
        engine::settings().setInt("ProcessCode", 2);
    }

    const Group* stored = getTutorialGroup(groupType);
    if (!stored)
        return;
    // Groups in this range need a full deck. With fewer heroes, play goes back to the last step of
    // GET_ALEN, without a search for a group start.
    if (groupType >= Group::IN_GACHA_4 && groupType <= Group::CONDITION_TRIGGER && heroCount < kDeckSize) {
        stored = getTutorialGroup(Group::GET_ALEN);
        stepIndex = stored ? stored->getStepCount() - 1 : 0;
    } else if (constexpr int none = 1; findProperResumeStep(stored, stepIndex) == none) {
        // No start was found: with one hero or none the tutorial begins again, with more it stops
        // for good rather than repeat.
        if (heroCount <= newcomer)
            startTutorial();
        else
            state_ = STOPPED;
        return;
    }
    const Step* step = stored ? stored->getTutorialStep(stepIndex) : nullptr;
    if (!step)
        return;
    // An earlier resume may have left STOPPED, which would make _process return at once.
    state_ = RUNNING;
    groupType_ = stored->getType();
    stepIndex_ = stepIndex;
    if (groupType_ == Group::PROLOG)
        _preloadPrologueTextures();
    _preloadBase();
    processResumed(*step);
}

void CTutorialProcMgr::processResumed(const Step& step)
{
    constexpr float sceneChange = 0.4f;
    const auto action = step.getActionType();
    if (action == Step::PAUSE || action == Step::JUMP) {
        // These two run at once, whatever their place.
        _process();
        if (action != Step::PAUSE || groupType_ != Group::FIRST_BATTLE || !player()
            || !player()->mapProgress().findMapClearInfo(kFirstMap))
            return;
        // The first map is cleared although the stored step still waits in FIRST_BATTLE. Both
        // groups are closed before the hub is processed, so that it offers neither again.
        _writeGroupFinishInfo(Group::FIRST_BATTLE);
        _writeGroupFinishInfo(Group::PUT_ITEM_ON_TO_ALEN);
        state_ = RUNNING;
        groupType_ = Group::CONDITION_TRIGGER;
        stepIndex_ = 0;
        return _process();
    }
    // A group at its first step goes through enterGroup, which skips it if its goal is met; a
    // later step simply goes on.
    if (step.getPlaceType() == Step::MAIN)
        return stepIndex_ == 0 ? enterGroup(groupType_) : _process();
    if (step.getPlaceType() == Step::PROG_BATTLE)
        return after(sceneChange, [this] { _process(); });
    if (step.getPlaceType() != Step::GACHA) {
        // The player has to open the screen himself. setCurAbsLayerInfo sees this flag when the
        // step's place is reached, and showAgain then starts the step.
        waitsForScreen_ = true;
        return;
    }
    // One wait before the scene is opened and one after it, so the step begins after about 0.8
    // seconds. Both are held by pauseProc.
    after(sceneChange, [this] {
        layouts().openScene(SCENE_GACHA, false, false);
        after(sceneChange, [this] { _process(); });
    });
}
