// The tutorial script: groups of steps, and the jumps that lead from a waiting step to another group.
// CTutorialProcMgr plays it; the map screens and the rules of what is open read it too.
#pragma once

#include "engine/base/Geometry.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// A value with its reader and its writer: the script has many of them.
#define SCRIPT_VALUE(type, name, get, set, initial)                                                                    \
public:                                                                                                                \
    const type& get() const                                                                                            \
    {                                                                                                                  \
        return name;                                                                                                   \
    }                                                                                                                  \
    void set(const type& value)                                                                                        \
    {                                                                                                                  \
        name = value;                                                                                                  \
    }                                                                                                                  \
                                                                                                                       \
private:                                                                                                               \
    type name = initial;

// Named ahead because a group holds a vector of steps, while a step in turn needs
// CTutorialGroup::ETYPE. A vector member may be declared on an incomplete type, but the step has
// to be complete before the vector is used.
class CTutorialStep;

// isForcePlay_ decides what a wrong press does while a button is pointed at or awaited: in a
// forced group it is swallowed and the player stays at the step, in any other it ends the group
// and reaches the screen. isSkipable_ counts only for a forced group, where it lets the skip
// button open its question.
class CTutorialGroup {
public:
    // The server stores these numbers.
    enum ETYPE : int {
        // Each number is the place in this list, from NONE 0 and PROLOG 1 through
        // CONDITION_TRIGGER 19 to FINISH 37. A type put in the middle shifts the ones after it,
        // FINISH included, and stored numbers would then mean other groups.
        NONE,
        PROLOG,
        GET_ALEN,
        IN_GACHA,
        FIRST_BATTLE,
        PUT_ITEM_ON_TO_ALEN,
        EVOLUTION_ALEN,
        UPGRADE_ALEN,
        GET_LES_BY_MISSION,
        SUMMON_LES,
        BATTLE_WITH_LES,
        UPGRADE_SKILL_OF_ALEN,
        GET_CELLY_BY_MISSION,
        SUMMON_CELLY,
        BATTLE_WITH_CELLY,
        IN_GACHA_4,
        IN_GACHA_3,
        IN_GACHA_2,
        IN_GACHA_1,
        CONDITION_TRIGGER, // waits for what starts the others
        POINT_PVP,
        POINT_PVE_HERO,
        POINT_STORE,
        POINT_SPECIAL_DUNGEON1,
        POINT_SPECIAL_DUNGEON2,
        POINT_FORGE,
        POINT_TOWER,
        POINT_GUILD,
        POINT_FOREST,
        MAP_POINT_PVP,
        MAP_POINT_SPECIAL_DUNGEON1,
        MAP_POINT_SPECIAL_DUNGEON2,
        MAP_POINT_FORGE,
        MAP_POINT_TOWER,
        MAP_POINT_GUILD,
        MAP_POINT_FOREST,
        MAP_UPGRADE_SKILL_OF_ALEN,
        FINISH,
    };
    static ETYPE string2Type(const std::string& name);

    void addStep(const CTutorialStep& step);
    // Callers lean on the null to find the ends: restoreTalk() may ask for the step before the
    // first one, and _processButton_pologPopup() takes null for the end of the group. Steps lie in
    // the vector by value, so addStep() may move them and a pointer must not be kept across it.
    const CTutorialStep* getTutorialStep(int index) const; // null outside
    CTutorialStep* getTutorialStep(int index);
    int getStepCount() const;

    // The macro leaves the class in a private section, so steps_ below is private too; a public
    // member added after these lines needs its own label.
    SCRIPT_VALUE(ETYPE, type_, getType, setType, NONE)
    SCRIPT_VALUE(bool, isForcePlay_, getIsForcePlay, setIsForcePlay, false) // other presses are swallowed
    SCRIPT_VALUE(bool, isSkipable_, getIsSkipable, setIsSkipable, false) // though forced
    SCRIPT_VALUE(std::int32_t, targetCharUnique_, getTargetCharUnique, setTargetCharUnique, -1)
    std::vector<CTutorialStep> steps_;
};

class CTutorialJump;

class CTutorialStep {
public:
    enum EPLACE { NOWHERE = -1, MAIN, GACHA, MAP, MAP_INFO, TEAM_SETTING, CHAR_LIST, QUEST, PROG_BATTLE, ANY };
    // SHOW and HIDE steps are the ones restoreTalk() plays again on a new screen; a step of
    // another kind marks where the talk began.
    enum EACTION { NO_ACTION = -1, SUMMON, SHOW, HIDE, DRAG, POINTING, PAUSE, JUMP };
    // DELAY lets show() and hide() move the script on themselves. TOUCH_NEXT waits for a press,
    // and show() sets the awaited tag for it when the step's target is a next button.
    enum ECONTINUE { NEVER = -1, TOUCH_TARGET, TOUCH_NEXT, DELAY, FX_DELAY };
    // _findTargetButton() starts at the part of the layer named here; with NO_PARENT it finds
    // nothing, whatever tag the step gives.
    enum EPARENT { NO_PARENT = -1, VIEW, MENU, POPUP, RT }; // where a pointed button stands
    // A target is drawn through its row in kElements or through a case of its own in show(). One
    // with neither is passed over quietly, as showElement() finds no row and returns. The endings
    // UL, UR, DL and DR stand for the bubbles 0 to 3.
    enum ETARGET {
        NO_TARGET = -1,
        NPCL,
        NPCR,
        CHAT_BOX_UL,
        CHAT_TEXT_UL,
        CHAT_BTN_NEXT_UL,
        CHAT_BOX_UR,
        CHAT_TEXT_UR,
        CHAT_BTN_NEXT_UR,
        CHAT_BOX_DL,
        CHAT_TEXT_DL,
        CHAT_BTN_NEXT_DL,
        CHAT_BOX_DR,
        CHAT_TEXT_DR,
        CHAT_BTN_NEXT_DR,
        MSG_BOX,
        TEXT,
        BTN_NEXT,
        BG,
        ALEN,
        ALEN_FX,
        PROLOG_FX,
        TARGET_PROG_BATTLE,
        TARGET_POPUP,
        BGM,
        PROLOG_PRE_ARM,
        PROLOG_POST_ARM,
        TXT_RESET_NICK,
        PROLOG_PRE_LOADING,
        PROLOG_PRE_COVER,
        SKIP_UL,
        SKIP_UR,
        SKIP_DL,
        SKIP_DR,
        PROLOG_POST_LOADING,
        PROLOG_POST_COVER,
    };
    static EPLACE string2PlaceType(const std::string& name);
    static EACTION string2ActionType(const std::string& name);
    static ECONTINUE string2ContinueType(const std::string& name);
    static ETARGET string2TargetType(const std::string& name);
    static EPARENT string2ParentType(const std::string& name);

    void pushJump(const CTutorialJump& jump);
    const CTutorialJump* getJump(int index) const; // null outside
    CTutorialJump* getJump(int index);
    int getJumpCount() const;

    // A pointed button is named in one of four ways, and the first value above 0 wins: targetTag_,
    // targetCharUnique_, targetItemUnique_, targetSkillUnique_. A tag of 0 therefore counts as
    // none. targetIndex_ narrows only the search by tag. isWithNameTag_ has two uses: the name
    // plate beside the message box, and the skip buttons inside a bubble.
    SCRIPT_VALUE(EPLACE, place_, getPlaceType, setPlaceType, NOWHERE)
    SCRIPT_VALUE(EACTION, action_, getActionType, setActionType, NO_ACTION)
    SCRIPT_VALUE(ECONTINUE, continue_, getContinueType, setContinueType, NEVER)
    SCRIPT_VALUE(ETARGET, target_, getTargetType, setTargetType, NO_TARGET)
    SCRIPT_VALUE(EPARENT, parent_, getParentType, setParentType, NO_PARENT)
    SCRIPT_VALUE(bool, isWithNameTag_, getIsWithNameTag, setIsWithNameTag, true)
    SCRIPT_VALUE(std::string, message_, getStrMsg, setStrMsg, {}) // key of a text, a motion, or a file of music
    SCRIPT_VALUE(engine::Point, point_, getPoint, setPoint, {})
    SCRIPT_VALUE(engine::Point, textOffset_, getTextOffset, setTextOffset, {})
    SCRIPT_VALUE(float, continueDelay_, getContinueDelay, setContinueDelay, 0) // seconds; below 0: at once
    SCRIPT_VALUE(float, actDelay_, getActDelay, setActDelay, 0)
    SCRIPT_VALUE(float, actDuration_, getActDuration, setActDuration, 0)
    SCRIPT_VALUE(std::int32_t, targetTag_, getTargetTag, setTargetTag, -1)
    SCRIPT_VALUE(std::int32_t, targetParentTag_, getTargetParentTag, setTargetParentTag, -1)
    SCRIPT_VALUE(std::int32_t, srcTag_, getSrcTag, setSrcTag, -1) // a finger of its own
    SCRIPT_VALUE(std::int32_t, targetCharUnique_, getTargetCharUnique, setTargetCharUnique, 0)
    SCRIPT_VALUE(std::int32_t, targetIndex_, getTargetIndex, setTargetIndex, -1) // row of a table
    SCRIPT_VALUE(std::int32_t, targetItemUnique_, getTargetItemUnique, setTargetItemUnique, 0)
    SCRIPT_VALUE(std::int32_t, targetSkillUnique_, getTargetSkillUnique, setTargetSkillUnique, 0)
    SCRIPT_VALUE(bool, isGroupStart_, getIsGroupStart, setIsGroupStart, false) // play may resume here
    SCRIPT_VALUE(bool, searchesForward_, getIsGroupSearchDirForward, setIsGroupSearchDirForward, false)
    SCRIPT_VALUE(bool, isLoop_, getIsLoop, setIsLoop, true)
    SCRIPT_VALUE(std::int32_t, reservedAction_, getReservedAction, setReservedAction, -1) // 1: it can be skipped
    SCRIPT_VALUE(CTutorialGroup::ETYPE, targetGroupType_, getTargetGroupType, setTargetGroupType, CTutorialGroup::NONE)
    SCRIPT_VALUE(bool, isHideAll_, getIsHideAll, setIsHideAll, false)
    SCRIPT_VALUE(bool, isMustFind_, getIsMustFind, setIsMustFind, true)
    SCRIPT_VALUE(bool, needsNetworkResponse_, getIsNeedNetworkResponse, setIsNeedNetworkResponse, false)
    SCRIPT_VALUE(bool, isForceTrigger_, getIsForceTrigger, setIsForceTrigger, false)
    std::vector<CTutorialJump> jumps_;
};

class CTutorialJump {
public:
    // Not the ECONTINUE of a step, though both have NEVER as -1 and count on from 0. Which of
    // these is set decides how targetTag_ has to be read, so the two belong together.
    enum ECONTINUE { NEVER = -1, MAP_CLEAR, USER_RANK, ENTER_TEAM_SETTING, NUM_HERO };
    static ECONTINUE string2ContinueType(const std::string& name);

    SCRIPT_VALUE(ECONTINUE, continue_, getContinueType, setContinueType, NEVER)
    SCRIPT_VALUE(std::int32_t, targetTag_, getTargetTag, setTargetTag, 0) // a map, a level, a hero, how many heroes
    SCRIPT_VALUE(CTutorialGroup::ETYPE, targetGroupType_, getTargetGroupType, setTargetGroupType, CTutorialGroup::NONE)
    SCRIPT_VALUE(CTutorialStep::EPLACE, place_, getPlaceType, setPlaceType, CTutorialStep::NOWHERE)
    SCRIPT_VALUE(CTutorialStep::EPLACE, place2_, getPlaceType2, setPlaceType2, CTutorialStep::NOWHERE)
    // Takes the place of the target group on the map.
    SCRIPT_VALUE(CTutorialGroup::ETYPE, groupType2_, getGroupType2, setGroupType2, CTutorialGroup::NONE)
};

#undef SCRIPT_VALUE

// From an entry of the data archive; nothing when it can't be read.
std::optional<std::vector<CTutorialGroup>> readTutorialScript(const std::string& path);
