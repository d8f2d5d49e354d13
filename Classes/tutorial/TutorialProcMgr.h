// Plays the tutorial script over whatever screen is on top: people who talk, a finger that points at the button to
// press next, and the waiting for events that start another group. Every press of a button passes here first.
// Each section is implemented in the file it names; docs of the script's format: TutorialData.h.
#pragma once

#include "engine/armature/Armature.h"
#include "manager/TutorialAndChat.h"
#include "tutorial/TutorialData.h"

#include <array>
#include <functional>
#include <set>
#include <vector>

class GameContext;
class Player;

class CTutorialProcMgr final : public engine::Node, public TutorialGuide {
public:
    using Step = CTutorialStep;
    using Group = CTutorialGroup;
    enum ESTATE { RUNNING, WAITING, STOPPED }; // waiting: at a PAUSE step, for an event

    static CTutorialProcMgr* getInstance(); // installs itself as the guide of all screens
    static void removeInstance(); // tests start anew

    // --- TutorialProcMgr.cpp: the script, the state, and one step after the other

    bool load(const std::string& path); // an entry of the data archive
    void clearAll();
    const Group* getTutorialGroup(int type) const; // null: the script has none
    const Step* getCurTutorialStep() const;
    void setTriggerContentsUserRank(int groupType, int rank); // the level that opens what the group points at
    int storeMap() override;

    ESTATE getState() const { return state_; }
    void setState(ESTATE state) { state_ = state; }
    AbsLayer* getCurAbsLayer() const { return layer_; }
    void setCurAbsLayerInfo(AbsLayer* layer, AbsScene* scene) override;
    void forgetLayer(AbsLayer* layer) override;
    int getCurGroupType() override { return groupType_; }
    void setCurGroupType(Group::ETYPE type) { groupType_ = type; }
    bool inFirstGroup() override { return groupType_ == Group::PROLOG; }
    int getIdxCurStep() override { return stepIndex_; }
    void setIdxCurStep(int index) { stepIndex_ = index; }
    int getModalBypassTag() const { return pointedTag_; }
    void setModalBypassTag(int tag) { pointedTag_ = tag; }
    int getCurTeamSetConditionCharUnique() const { return teamHero_; }
    void setCurTeamSetConditionCharUnique(int hero) { teamHero_ = hero; }
    int getIdCurClearedMap() const { return clearedMap_; } // kept for the map screens; -1: none
    void setIdCurClearedMap(int map) override { clearedMap_ = map; }
    bool getIsPauseSearchTarget() const { return pausesSearch_; }
    void setIsPauseSearchTarget(bool pause) override { pausesSearch_ = pause; } // a popup is still growing
    bool getIsStopedWithError() override { return stoppedWithError_; }
    void setIsStopedWithError(bool stopped) { stoppedWithError_ = stopped; }

    bool IsPlayingTutorial() override; // also for everybody with few heroes
    bool IsForcePlaying() override;
    bool isPresentingHero() override;
    int getCurButtonTargetTag() override;
    void pauseProc(bool autoResume) override;
    void resumeProc() override;
    void onNetworkConnectFail() override;
    void applyLUABattleBySetting(); // before every battle

    void _process(bool tellsServer = true); // the current step
    void _processContinue(); // it is done: the next one follows as its rule says
    void _processNext();

    // --- TutorialOverlay.cpp: what is drawn over the screen

    void loadTutorialUI();
    void _hideAllTutorialNodes();

    // --- TutorialInput.cpp: pointing at buttons, and what may be pressed

    bool processButton(Node* sender) override; // true: the screen does not get the press
    void _processPointing();

    // --- TutorialTrigger.cpp: what starts, skips and resumes groups

    void clearFinishedGroupList() override; // the player's data comes anew
    void addFinishedGroupFromServer(std::uint8_t group) override;
    void triggerAtCondition(const std::vector<int>& clearedMaps, int userRank) override;
    void beginAnew() override; // with the lesson that is due now
    void triggerAtCondition(int teamSetting); // 0: the hero asked for can't join the team
    static int findProperResumeStep(const Group* group, int& index); // 2: found, 1: there is none
    void resume(AbsLayer* layer, int groupType, int stepIndex, int heroCount) override;

    // --- HeroPresentation.cpp: the stage of a new hero

    // The caller adds the node to its view and hears "nc_on_close_char_summon_eff" when the player has seen enough.
    engine::RefPtr<Node> helper_triggerCharSummonEffect(
        AbsLayer* layer, int heroId, float extraDelay, bool showsInfo, int stoneCount, bool keepsMarks);
    void helper_preloadCharSummonEffect() override { }
    bool closeSummonEffect();
    void breakOffPresentation(); // nobody is told
    bool menuCallback(Node* sender) override;

    // --- Prologue.cpp

    static constexpr const char* strPROLOG_ARMATURE_FILE00 = "Kelda/ko/prologue/prologue.csb";
    static constexpr const char* strPROLOG_ARMATURE00 = "prologue";
    static constexpr const char* strPROLOG_ARMATURE_FILE01 = "Kelda/ko/prologue/prologue2.csb";
    static constexpr const char* strPROLOG_ARMATURE01 = "prologue2";
    static constexpr const char* BLACK_SCREEN = "blk_screen";

    void startTutorial();
    void transitToBattle();

private:
    static constexpr const char* kPrologueWait = "prologueWait"; // timer: the end of a prologue animation

    CTutorialProcMgr();
    ~CTutorialProcMgr() override;

    static Player* player();
    static GameContext& hub();
    Group* group(int type);
    void after(float seconds, std::function<void()> action); // held by pauseProc
    void drag(const Step& step);
    void point(const Step& step);
    void pauseOrPass(const Step& step);
    void endGroup(const Step& step);
    bool isAwaitingPress() const { return awaitedTag_ >= 0 || pointedTag_ >= 0; }
    bool isWaitingForPlayer() const; // who may then do everything
    static bool isFighting();
    bool isAt(Step::EPLACE place) const;
    void showAgain(); // on the screen that has taken the place of the one where the step began

    // Overlay
    Node* view() const;
    Node* overlay() const; // null while it is not built
    bool hasOverlay() const;
    void show(const Step& step);
    void hide(const Step& step);
    void showElement(const Step& step);
    void hideElement(const Step& step);
    void showPortrait(const Step& step, Node* holder);
    void showText(const Step& step, Node* label);
    void speak(const Step& step);
    void showNewHero(const Step& step);
    void restoreTalk();
    void showSkipButtons(bool button, bool confirmation);
    Node* finger(const Step& step) const;
    void _preloadBase();
    void stopVoice();

    // Presses
    Node* _findTargetButton(const Step* step) const;
    static Node* _findTargetButtonRecusively(Node* root, int tag, int parentTag);
    bool processSkipButton(Node* sender);
    bool _processButton_fingerBtn(int tag, int heroUnique);
    bool _processButton_nextBtn(int tag);
    bool _processButton_pologPopup(int tag);
    void pressPrologueSkip();
    void _cb_turnOffSkipBtn();
    void searchAgain(const Step& step);

    // Triggers
    void _triggerAtCondition(const std::vector<int>& clearedMaps, int userRank, int teamSetting);
    void cb_forceTrigger();
    bool holds(const CTutorialJump& jump, const std::vector<int>& clearedMaps, int userRank) const;
    void take(const CTutorialJump& jump);
    void _writeGroupFinishInfo(int groupType);
    static bool _haveSkipConditionAtGroup(int groupType);
    void _skipCurGroup();
    void freeScreen();
    void waitAtHub();
    void enterGroup(Group::ETYPE type); // from its first step, unless its goal is met
    void processResumed(const Step& step);

    // Presentation
    void showHeroInfo();
    bool _onCloseSummonEffect();
    void callback_onCloseSummonEff(); // of the tutorial's own first hero

    // Prologue
    void _preloadPrologueTextures();
    static void darken(Node& stage);
    void showPrologueAnimation(const Step& step);
    void playPrologueMotion(engine::Armature& figure, const Step& step);
    void startPrologueBattle();
    void continueAfterPrologueBattle();
    void finishPrologue();

    std::vector<Group> groups_;
    ESTATE state_ = RUNNING;
    AbsLayer* layer_ = nullptr; // deregisters itself
    int sceneTag_ = 0;
    Group::ETYPE groupType_ = Group::NONE;
    int stepIndex_ = -1;
    int pointedTag_ = -1; // of the screen's button to press
    int awaitedTag_ = -1; // of the overlay's own button to press
    int teamHero_ = 0;
    int clearedMap_ = -1;
    bool pausesSearch_ = false;
    bool stoppedWithError_ = false;
    std::set<int> finished_;
    int pointingRetries_ = 0;
    bool isPointingPending_ = false; // the finger is not placed yet
    bool waitsForScreen_ = false; // resumed at a step of a screen that is not open
    int voice_ = -1;
    engine::RefPtr<Node> driver_;
    engine::RefPtr<Node> npcEffect_;
    std::optional<CTutorialJump> startedBy_; // the current group
    std::array<engine::Point, 5> textAnchors_{};

    engine::RefPtr<engine::Armature> prologueBefore_, prologueAfter_; // the battle
    bool returnsFromPrologueBattle_ = false;

    engine::WeakPtr<Node> presentation_;
    int presentedHero_ = 0;
    int presentedStones_ = 0;
    bool presentsInfo_ = false;
};
