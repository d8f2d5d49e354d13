/*
 * Reads a tutorial script into groups, which hold steps, which in turn hold jumps.
 * readTutorialScript goes through the group records, and readGroup, readStep and readJump each
 * build one object from its attributes and its child records, keeping the order of the data. Names
 * in the data become enum values by their position in the lists below. An attribute that is
 * missing leaves the default of its object alone. The finished lists are reached by index, with
 * null for an index out of range.
 */
#include "tutorial/TutorialData.h"

#include "data/TableReader.h"

namespace {

// The position of a name is its number.
template <class Enum, std::size_t count>
Enum numberOf(const std::string& name, const char* const (&names)[count], Enum none)
{
    for (std::size_t i = 0; i < count; ++i)
        if (name == names[i])
            return static_cast<Enum>(i);
    // A misspelt name ends here too, without a message, and then looks like a value that was never
    // chosen.
    return none;
}

// Here "NONE" is itself an entry and takes 0, so "PROLOG" is 1 and "GET_ALEN" 2. The other lists
// start with a real value at 0 and have their "none" only as the fallback of numberOf.
constexpr const char* kGroups[] = {"NONE", "PROLOG", "GET_ALEN", "IN_GACHA", "1ST_BATTLE", "PUT_ITEM_ON_TO_ALEN",
    "EVOLUTION_ALEN", "UPGRADE_ALEN", "GET_LES_BY_MISSION", "SUMMON_LES", "BATTLE_WITH_LES", "UPGRADE_SKILL_OF_ALEN",
    "GET_CELLY_BY_MISSION", "SUMMON_CELLY", "BATTLE_WITH_CELLY", "IN_GACHA_4", "IN_GACHA_3", "IN_GACHA_2", "IN_GACHA_1",
    "CONDITION_TRIGGER", "POINT_PVP", "POINT_PVE_HERO", "POINT_STORE", "POINT_SPECIAL_DUNGEON1",
    "POINT_SPECIAL_DUNGEON2", "POINT_FORGE", "POINT_TOWER", "POINT_GUILD", "POINT_FOREST", "MAP_POINT_PVP",
    "MAP_POINT_SPECIAL_DUNGEON1", "MAP_POINT_SPECIAL_DUNGEON2", "MAP_POINT_FORGE", "MAP_POINT_TOWER", "MAP_POINT_GUILD",
    "MAP_POINT_FOREST", "MAP_UPGRADE_SKILL_OF_ALEN", "FINISH"};
constexpr const char* kPlaces[] = {
    "MAIN", "GACHA", "MAP", "MAP_INFO", "TEAM_SETTING", "CHAR_LIST", "QUEST", "PROG_BATTLE", "ANY"};
constexpr const char* kActions[] = {"SUMMON", "SHOW", "HIDE", "DRAG", "POINTING", "PAUSE", "JUMP"};
// For steps only. Jumps have an attribute of the same name, "continue", but its words come from
// kConditions.
constexpr const char* kContinues[] = {"TOUCH_TARGET", "TOUCH_NEXT", "DELAY", "FX_DELAY"};
constexpr const char* kParents[] = {"VIEW", "MENU", "POPUP", "RT"};
constexpr const char* kTargets[] = {"NPCL", "NPCR", "CHAT_BOX_UL", "CHAT_TEXT_UL", "CHAT_BTN_NEXT_UL", "CHAT_BOX_UR",
    "CHAT_TEXT_UR", "CHAT_BTN_NEXT_UR", "CHAT_BOX_DL", "CHAT_TEXT_DL", "CHAT_BTN_NEXT_DL", "CHAT_BOX_DR",
    "CHAT_TEXT_DR", "CHAT_BTN_NEXT_DR", "MSG_BOX", "TEXT", "BTN_NEXT", "BG", "ALEN", "ALEN_FX", "PROLOG_FX",
    "PROG_BATTLE", "POPUP", "BGM", "PROLOG_PRE_ARM", "PROLOG_POST_ARM", "TXT_RESET_NICK", "PROLOG_PRE_LOADING",
    "PROLOG_PRE_COVER", "SKIP_UL", "SKIP_UR", "SKIP_DL", "SKIP_DR", "PROLOG_POST_LOADING", "PROLOG_POST_COVER"};
constexpr const char* kConditions[] = {"MAP_CLEAR", "USER_RANK", "ENTER_TEAM_SETTING", "NUM_HERO"};

// Checks the length of the two longest lists, not their order. A name added to any list must go to
// the same position as in its enum, or the names after it shift by one.
static_assert(std::size(kGroups) == CTutorialGroup::FINISH + 1);
static_assert(std::size(kTargets) == CTutorialStep::PROLOG_POST_COVER + 1);

// Serves constant and changeable lists alike: auto* becomes a pointer to const when the list is
// const. The pointer leads into the vector, so it must not be kept while items are still being
// added.
template <class List>
auto* itemAt(List& list, int index)
{
    return index >= 0 && index < static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(index)] : nullptr;
}

// Each sets a value of the record when the attribute is there.

template <class Owner, class T>
void take(const table::Record& from, const char* attribute, Owner& to, void (Owner::*set)(const T&))
{
    // The setter runs only if the attribute was read, so the default that the owner was built with
    // survives a missing one.
    if (T value{}; from.read(attribute, value))
        (to.*set)(value);
}

template <class Owner, class Enum>
void take(const table::Record& from, const char* attribute, Owner& to, void (Owner::*set)(const Enum&),
    Enum (*convert)(const std::string&))
{
    // A missing attribute keeps the default, but one with an unknown name does call the setter,
    // with the fallback value of convert.
    if (std::string name; from.read(attribute, name))
        (to.*set)(convert(name));
}

// "true" does not count here.
void takeOne(
    const table::Record& from, const char* attribute, CTutorialStep& to, void (CTutorialStep::*set)(const bool&))
{
    // Reads a number and takes only 1 as true: 0 and 2 both set false, while a missing attribute
    // sets nothing.
    if (int value = 0; from.read(attribute, value))
        (to.*set)(value == 1);
}

CTutorialJump readJump(const table::Record& from)
{
    using Jump = CTutorialJump;
    Jump jump;
    // Converted by the jump's own string2ContinueType, so "USER_RANK" is understood here and
    // "DELAY" is not; in a step it is the other way round.
    take(from, "continue", jump, &Jump::setContinueType, &Jump::string2ContinueType);
    take(from, "group_type", jump, &Jump::setTargetGroupType, &CTutorialGroup::string2Type);
    take(from, "target_tag", jump, &Jump::setTargetTag);
    take(from, "place", jump, &Jump::setPlaceType, &CTutorialStep::string2PlaceType);
    // The second place and the second group use the same names as the first ones, so they share
    // the converters.
    take(from, "place2", jump, &Jump::setPlaceType2, &CTutorialStep::string2PlaceType);
    take(from, "group_type2", jump, &Jump::setGroupType2, &CTutorialGroup::string2Type);
    return jump;
}

CTutorialStep readStep(const table::Record& from)
{
    using Step = CTutorialStep;
    Step step;
    take(from, "place", step, &Step::setPlaceType, &Step::string2PlaceType);
    take(from, "act", step, &Step::setActionType, &Step::string2ActionType);
    take(from, "continue", step, &Step::setContinueType, &Step::string2ContinueType);
    take(from, "target", step, &Step::setTargetType, &Step::string2TargetType);
    take(from, "parent", step, &Step::setParentType, &Step::string2ParentType);
    // These three are written as numbers in the data and go through takeOne; the flags further
    // down are read as bool. The attribute names, "fowardGroup" included, must stay spelt as the
    // data has them.
    takeOne(from, "groupStart", step, &Step::setIsGroupStart);
    takeOne(from, "fowardGroup", step, &Step::setIsGroupSearchDirForward);
    takeOne(from, "nametag", step, &Step::setIsWithNameTag);
    take(from, "act_delay", step, &Step::setActDelay);
    take(from, "act_duration", step, &Step::setActDuration);
    take(from, "continue_delay", step, &Step::setContinueDelay);
    take(from, "msg", step, &Step::setStrMsg);
    take(from, "target_tag", step, &Step::setTargetTag);
    take(from, "target_parent_tag", step, &Step::setTargetParentTag);
    take(from, "src_tag", step, &Step::setSrcTag);
    take(from, "target_char_unique", step, &Step::setTargetCharUnique);
    take(from, "target_index", step, &Step::setTargetIndex);
    take(from, "target_item_unique", step, &Step::setTargetItemUnique);
    take(from, "target_skill_unique", step, &Step::setTargetSkillUnique);
    take(from, "reservedAction", step, &Step::setReservedAction);
    take(from, "group_type", step, &Step::setTargetGroupType, &CTutorialGroup::string2Type);
    take(from, "hide_all", step, &Step::setIsHideAll);
    take(from, "must_find", step, &Step::setIsMustFind);
    take(from, "network_wait", step, &Step::setIsNeedNetworkResponse);
    take(from, "force_trigger", step, &Step::setIsForceTrigger);
    take(from, "loop", step, &Step::setIsLoop);

    // Coordinates are read one by one into local points, so a record with only posX still gives a
    // point, with y as Point starts it. Unlike the values above, both points are set even when no
    // attribute is there.
    engine::Point point, textOffset;
    from.read("posX", point.x);
    from.read("posY", point.y);
    from.read("text_offset_x", textOffset.x);
    from.read("text_offset_y", textOffset.y);
    step.setPoint(point);
    step.setTextOffset(textOffset);

    // Jumps are added in the order of their records, which is the index that getJump takes.
    table::forEachChild(from, "jump", [&](const table::Record& jump) { step.pushJump(readJump(jump)); });
    return step;
}

CTutorialGroup readGroup(const table::Record& from)
{
    using Group = CTutorialGroup;
    Group group;
    take(from, "type", group, &Group::setType, &Group::string2Type);
    take(from, "force", group, &Group::setIsForcePlay);
    take(from, "skipable", group, &Group::setIsSkipable);
    take(from, "target_char_unique", group, &Group::setTargetCharUnique);
    // A step is complete, jumps included, before it is copied into the group. Its position here is
    // its index in getTutorialStep.
    table::forEachChild(from, "step", [&](const table::Record& step) { group.addStep(readStep(step)); });
    return group;
}

}

std::optional<std::vector<CTutorialGroup>> readTutorialScript(const std::string& path)
{
    std::vector<CTutorialGroup> groups;
    const auto add = [&](const table::Record& group) { groups.push_back(readGroup(group)); };
    // An empty path or a failed read gives nullopt, and groups gathered before the failure are
    // dropped with it. The caller gets the whole script or none.
    if (path.empty() || !table::forEachRecord(path.c_str(), "root", "group", add))
        return std::nullopt;
    return groups;
}

// --- Names

CTutorialGroup::ETYPE CTutorialGroup::string2Type(const std::string& name)
{
    // The names are case-sensitive: "prolog" gives NONE.
    return numberOf(name, kGroups, NONE);
}

CTutorialStep::EPLACE CTutorialStep::string2PlaceType(const std::string& name)
{
    // NOWHERE means that the name is not in the list; "ANY" is a listed place with a number of its
    // own.
    return numberOf(name, kPlaces, NOWHERE);
}

CTutorialStep::EACTION CTutorialStep::string2ActionType(const std::string& name)
{
    return numberOf(name, kActions, NO_ACTION);
}

CTutorialStep::ECONTINUE CTutorialStep::string2ContinueType(const std::string& name)
{
    // An unknown word gives NEVER, not the first entry, TOUCH_TARGET.
    return numberOf(name, kContinues, NEVER);
}

CTutorialStep::ETARGET CTutorialStep::string2TargetType(const std::string& name)
{
    return numberOf(name, kTargets, NO_TARGET);
}

CTutorialStep::EPARENT CTutorialStep::string2ParentType(const std::string& name)
{
    return numberOf(name, kParents, NO_PARENT);
}

CTutorialJump::ECONTINUE CTutorialJump::string2ContinueType(const std::string& name)
{
    // This NEVER belongs to the jump's own enum and is not the one of the steps.
    return numberOf(name, kConditions, NEVER);
}

// --- Lists

void CTutorialGroup::addStep(const CTutorialStep& step)
{
    // Stores a copy, so later changes to the caller's step don't reach the group. Growing the
    // vector may move the steps, which makes pointers from getTutorialStep invalid.
    steps_.push_back(step);
}

int CTutorialGroup::getStepCount() const
{
    // An int, like the index of getTutorialStep, so that callers can count and compare without
    // mixing signs.
    return static_cast<int>(steps_.size());
}

const CTutorialStep* CTutorialGroup::getTutorialStep(int index) const
{
    // Null past the last step as well as for a negative index; callers have to check unless they
    // stay below getStepCount.
    return itemAt(steps_, index);
}

CTutorialStep* CTutorialGroup::getTutorialStep(int index)
{
    return itemAt(steps_, index);
}

void CTutorialStep::pushJump(const CTutorialJump& jump)
{
    // As with steps, adding a jump may invalidate pointers that getJump gave out before.
    jumps_.push_back(jump);
}

const CTutorialJump* CTutorialStep::getJump(int index) const
{
    return itemAt(jumps_, index);
}

CTutorialJump* CTutorialStep::getJump(int index)
{
    // The changeable twin of the getter above: what is written through this pointer changes the
    // stored jump itself.
    return itemAt(jumps_, index);
}

int CTutorialStep::getJumpCount() const
{
    // Zero for a step without jump records, and then getJump gives null for every index.
    return static_cast<int>(jumps_.size());
}
