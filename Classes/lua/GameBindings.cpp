/*
 * Makes the game's effects, actions, sprites and battle services callable from Lua. Method tables
 * pair script names with C functions, and register_all_custom hands them to one Module together
 * with the name of each base class. Calls with a fixed signature are wrapped by the method and
 * factory templates; hand-written functions take the raw lua_State where a call has several
 * argument forms, several results or a strict stack layout. Those usually open a Call, test self
 * and the arguments, and return the number of results left for Lua, so a refused call yields no
 * value.
 */
#include "lua/GameBindings.h"

#include "engine/script/Binding.h"
#include "engine/action/Actions.h"
#include "lua/Utils.h"
#include "manager/EffectManager.h"
#include "ui/EffectSprite.h"
#include "ui/NodeTools.h"
#include "ui/ShaderArmature.h"

#include <utility>

using namespace engine;
using namespace engine::lua;

namespace {

// --- Effects: those without values of their own differ by name only

constexpr const char* kPlainEffects[] = {"EffectBanish", "EffectBloom", "EffectCelShading", "EffectColorBars",
    "EffectEdgeDetect", "EffectFireBall", "EffectFlower", "EffectFrozen", "EffectGlow", "EffectGreyScale",
    "EffectHeart", "EffectHorizontalColor", "EffectIce", "EffectInvisible", "EffectJulia", "EffectLensFlare",
    "EffectMandelbrot", "EffectMirror", "EffectMonjori", "EffectNoisy", "EffectNormal", "EffectOutline", "EffectPlasma",
    "EffectPosion", "EffectSepia", "EffectStone", "EffectTwist"};

// A separate C++ type for each index, so that each addClass call in addPlainEffects gets its own.
// No object of it is made here: create hands out what Effect::create returns.
template <std::size_t Kind>
struct PlainEffect : Effect { };

// The index is a template argument because a plain function pointer has no room for captured data;
// each index thus yields a function of its own. Kind 1, for example, asks Effect::create for
// "EffectBloom".
template <std::size_t Kind>
RefPtr<Effect> createEffect()
{
    return Effect::create(kPlainEffects[Kind]);
}

// The fold over the comma operator makes one addClass call per index, from left to right. The
// indexes follow the size of kPlainEffects, so a new name in that array is registered with no
// other change here, but Effect::create has to know it.
template <std::size_t... Kinds>
void addPlainEffects(Module& module, std::index_sequence<Kinds...>)
{
    (module.addClass<PlainEffect<Kinds>>(kPlainEffects[Kinds], "Effect", {{"create", factory<createEffect<Kinds>>}}), ...);
}

// Bound to the base class; the plain effects, EffectMultiTexture and EffectBlur name "Effect" as
// their base and add only create and their own settings.
const std::vector<Method> kEffect = {
    {"setTarget", method<+[](Effect& e, Sprite* sprite) { e.setTarget(sprite); }>},
    {"getGLProgramState", method<&Effect::programState>},
};

const std::vector<Method> kEffectMultiTexture = {{"create", factory<+[] { return EffectMultiTexture::create(); }>}};

const std::vector<Method> kEffectBlur = {
    {"create", factory<+[] { return EffectBlur::create(); }>},
    {"setBlurRadius", method<&EffectBlur::setBlurRadius>},
    {"setBlurSampleNum", method<&EffectBlur::setBlurSampleNum>},
};

// Hand-written because create takes a file alone or a file with a rect. When neither form fits,
// the script gets no value.
int createEffectSprite(lua_State* state)
{
    const Call call(state);
    std::string file;
    Rect rect;
    // The short form is tried first, so the form with a rect is reached only if args refuses a
    // call that has more values than its list.
    if (call.args(file))
        return call.give(EffectSprite::create(file));
    return call.args(file, rect) ? call.give(EffectSprite::create(file, rect)) : 0;
}

const std::vector<Method> kEffectSprite = {
    {"create", createEffectSprite},
    {"createWithSpriteFrameName", factory<&EffectSprite::createWithSpriteFrameName>},
    {"setEffect", method<&EffectSprite::setEffect>},
    {"addEffect", method<&EffectSprite::addEffect>},
    {"removeEffect", method<&EffectSprite::removeEffect>},
};

const std::vector<Method> kFileEffectSprite = {
    {"create", factory<&FileEffectSprite::create>},
    {"initWithFile", method<&FileEffectSprite::initWithFile>},
    {"initWithSpriteFrameName", method<&FileEffectSprite::initWithSpriteFrameName>},
    {"GetFileName", method<&FileEffectSprite::GetFileName>},
    {"SetFileName", method<&FileEffectSprite::SetFileName>},
};

// updateEffect accepts a boolean from the script, but the value is dropped and has no influence on
// the update.
const std::vector<Method> kShaderArmature = {
    {"new", factory<+[] { return make<ShaderArmature>(); }>},
    {"create", factory<&ShaderArmature::create>},
    {"init", method<+[](ShaderArmature& a, std::string name) { return a.init(name); }>},
    {"setEffect", method<&ShaderArmature::setEffect>},
    {"updateEffect", method<+[](ShaderArmature& a, bool) { a.updateEffect(); }>},
    {"removeEffect", method<&ShaderArmature::removeEffect>},
};

// --- Actions

int createEffectAction(lua_State* state)
{
    const Call call(state);
    // The defaults below stand for what the script leaves out: create(action, "a.png", 5) runs
    // with tag 5, modulate and language false, a default anchor and no repeat.
    Action* action = nullptr;
    std::string picture;
    int tag = EffectAction::kNoTag;
    bool modulate = false;
    bool language = false;
    Point anchor;
    bool repeats = false;
    // Values may be left off only from the end, so a script that wants repeats has to pass all
    // seven. The first form that fits ends the chain.
    const bool isGood = call.args(action, picture) || call.args(action, picture, tag)
        || call.args(action, picture, tag, modulate) || call.args(action, picture, tag, modulate, language)
        || call.args(action, picture, tag, modulate, language, anchor)
        || call.args(action, picture, tag, modulate, language, anchor, repeats);
    return isGood ? call.give(EffectAction::create(action, picture, tag, modulate, language, anchor, repeats)) : 0;
}

const std::vector<Method> kEffectAction = {
    {"new", factory<+[] { return make<EffectAction>(); }>},
    {"create", createEffectAction},
    {"initWithAction", method<&EffectAction::initWithAction>},
    {"getAction", method<&EffectAction::getAction>},
    {"getBitmapName", method<&EffectAction::getBitmapName>},
    {"getAnchorPoint", method<&EffectAction::getAnchorPoint>},
    {"setAnchorPoint", method<&EffectAction::setAnchorPoint>},
    {"getLanguage", method<&EffectAction::getLanguage>},
    {"setLanguage", method<&EffectAction::setLanguage>},
    {"getModulate", method<&EffectAction::getModulate>},
    {"setModulate", method<&EffectAction::setModulate>},
    {"getRepeatForever", method<&EffectAction::getRepeatForever>},
    {"setRepeatForever", method<&EffectAction::setRepeatForever>},
    {"getTag", method<&EffectAction::getTag>},
    {"setTag", method<+[](EffectAction& a, int tag) { a.setTag(tag); }>},
};

// What "new" gives has nothing to run yet.
const std::vector<Method> kEffectActionSequence = {
    {"new", factory<+[] { return make<EffectActionSequence>(wait(0), wait(0)); }>},
    {"create", factory<&EffectActionSequence::create>},
    {"createWithTwoActions", factory<&EffectActionSequence::createWithTwoActions>},
};

// Takes exactly one value on the stack, which is the class itself when the script calls with a
// colon. Other calls get nothing back.
int newRepeat(lua_State* state)
{
    if (lua_gettop(state) != 1)
        return 0;
    // The constructor is given an inner action, so new supplies a wait of 1, where the empty
    // sequence above uses waits of 0.
    pushOwned(state, make<EffectActionRepeatForever>(wait(1)));
    return 1;
}

const std::vector<Method> kEffectActionRepeatForever = {
    {"new", newRepeat},
    {"create", factory<&EffectActionRepeatForever::create>},
};

// Accepts three or four values. Without the fourth, rate stays 0 and is passed on as that.
int createShake(lua_State* state)
{
    const Call call(state);
    float duration = 0;
    float strength = 0;
    bool horizontalOnly = false;
    int rate = 0;
    const bool isGood
        = call.args(duration, strength, horizontalOnly) || call.args(duration, strength, horizontalOnly, rate);
    return isGood ? call.give(ShakeAction::create(duration, strength, horizontalOnly, rate)) : 0;
}

// new goes through create with a duration and strength of 0; a script sets other values through
// initWithDuration.
const std::vector<Method> kShakeAction = {
    {"new", factory<+[] { return ShakeAction::create(0, 0, false); }>},
    {"create", createShake},
    {"actionWithDuration", factory<&ShakeAction::actionWithDuration>},
    {"initWithDuration", method<&ShakeAction::initWithDuration>},
    {"stop", method<&ShakeAction::stop>},
};

const std::vector<Method> kParallaxNodeExtras = {
    {"create", factory<&ParallaxNode_Extras::create>},
    {"incrementOffset", method<+[](ParallaxNode_Extras& n, Point delta, Node* child) { n.incrementOffset(delta, child); }>},
};

// --- Effect animations

int startEffect(lua_State* state)
{
    const Call call(state);
    auto* effects = call.self<EffectManager>();
    std::string file;
    std::string motion;
    float length = 0;
    bool additive = false;
    bool frames = false;
    float delay = 0;
    bool repeats = false;
    // Five values are required. delay and then repeats may follow, so repeats cannot be given
    // without delay; left out, they stay 0 and false.
    const bool isGood = call.args(file, motion, length, additive, frames)
        || call.args(file, motion, length, additive, frames, delay)
        || call.args(file, motion, length, additive, frames, delay, repeats);
    // A missing manager and unfitting arguments end alike, with no result at all, so a script that
    // assigns two variables finds nil in both.
    if (!effects || !isGood)
        return 0;
    const auto node = effects->startEffect(file, motion, length, additive, frames, delay, repeats);
    // Lua receives two results: the node, then length as it stands once startEffect has returned.
    return call.give(node, length);
}

// Follows the same path as startEffect, but has no form with repeats: six values after self are
// the most it takes. The results are again the node and length.
int startEffectStop(lua_State* state)
{
    const Call call(state);
    auto* effects = call.self<EffectManager>();
    std::string file;
    std::string motion;
    float length = 0;
    bool additive = false;
    bool frames = false;
    float delay = 0;
    const bool isGood = call.args(file, motion, length, additive, frames)
        || call.args(file, motion, length, additive, frames, delay);
    if (!effects || !isGood)
        return 0;
    const auto node = effects->startEffectStop(file, motion, length, additive, frames, delay);
    return call.give(node, length);
}

// The script brings the node itself, so the only result is length, read after the manager has been
// called. The manager comes first as a reference, which lets method treat this free function like
// a member; playEffectNodeStop is built the same way.
float playEffectNode(EffectManager& e, Node* node, std::string file, std::string motion, float length, float delay,
    bool repeats)
{
    e.playEffectNode(node, file, motion, length, delay, repeats);
    return length;
}

float playEffectNodeStop(EffectManager& e, Node* node, std::string file, std::string motion, float length, float delay)
{
    e.playEffectNodeStop(node, file, motion, length, delay);
    return length;
}

int allMotions(lua_State* state)
{
    const Call call(state);
    const auto* effects = call.self<EffectManager>();
    std::string file;
    if (!effects || !call.args(file))
        return 0;
    // getMotion is asked first, so the keys are collected only for a file that it finds. An
    // unknown file gives an explicit null, while unfitting arguments give no value at all.
    return effects->getMotion(file) ? call.give(effects->getXMLToAllKeys(file)) : call.give(nullptr);
}

int addActionParam(lua_State* state)
{
    const Call call(state);
    auto* effects = call.self<EffectManager>();
    std::uint32_t node = 0;
    // count includes self, so a fitting call brings two more values. Position 3 is read as an
    // unsigned number; position 2 is accepted unread, and AddActionParam gets an empty first
    // argument.
    if (effects && call.count() == 3 && read(state, 3, node))
        effects->AddActionParam({}, node);
    return 0;
}

// The number of results depends on the current notification: getNotiValueType decides how its
// values are read, getNotiValueCount how many there are, and they are left on the Lua stack in
// index order.
int notificationValues(lua_State* state)
{
    const Call call(state);
    const auto* effects = call.self<EffectManager>();
    if (!effects || call.count() != 1)
        return 0;
    const int type = effects->getNotiType();
    const int kind = EffectManager::getNotiValueType(type);
    // A negative kind means there is nothing to hand over, so the count is not even asked for and
    // the script gets no results.
    const int count = kind < 0 ? 0 : EffectManager::getNotiValueCount(type);
    // Lua promises a C function only 20 free stack slots; pushing more without this check could
    // overrun the stack.
    luaL_checkstack(state, count, "values");
    // Kind 2 pushes texts. Kind 1 divides by 1000, so a stored 1500 reaches the script as 1.5;
    // other kinds keep their value, as the divisor is 1.0.
    for (int i = 0; i < count; ++i)
        if (kind == 2)
            push(state, effects->getNotiStringAtIndex(i));
        else
            push(state, effects->getNotiValueAtIndex(i) / (kind == 1 ? 1000.0 : 1.0));
    return count;
}

// Entries with a lambda settle the argument list that the script sees, such as file, motion and
// index for getAnimation. Raw functions stand where the number of arguments or results varies.
const std::vector<Method> kEffectManager = {
    {"getEffectManager", factory<&EffectManager::getEffectManager>},
    {"LoadXML", method<+[](EffectManager& e, std::string file) { e.LoadXML(file); }>},
    {"RemoveXML", method<&EffectManager::RemoveXML>},
    {"preloadEffect", method<+[](EffectManager& e, std::string f, std::string m) { return e.preloadEffect(f, m); }>},
    {"startEffect", startEffect},
    {"startEffectStop", startEffectStop},
    {"startEffectRepeatly", method<&EffectManager::startEffectRepeatly>},
    {"playEffectNode", method<playEffectNode>},
    {"playEffectNodeStop", method<playEffectNodeStop>},
    {"getAnimation", method<+[](EffectManager& e, std::string f, std::string m, int i) { return e.getAnimation(f, m, i); }>},
    {"getXMLTotalActionCount", method<&EffectManager::getXMLTotalActionCount>},
    {"getXMLToAllKeys", allMotions},
    {"AddActionParam", addActionParam},
    {"getNotiType", method<&EffectManager::getNotiType>},
    {"getNotiValue", notificationValues},
};

// --- The bridge

// Adds to the table that the script brings.
template <auto Fill>
int fillTable(lua_State* state)
{
    const Call call(state);
    const auto* utils = call.self<Utils>();
    // Only self and the table may be on the stack. The fill functions add to whatever is on top,
    // so a further argument would take the table's place there.
    if (!utils || call.count() != 2 || !lua_istable(state, 2))
        return 0;
    // A void fill has no value that give could take, hence the choice at compile time. A bool
    // becomes the number 1 or 0; since 0 counts as true in Lua, scripts must compare the result
    // with a number.
    if constexpr (std::is_void_v<decltype((utils->*Fill)(state))>)
        return (utils->*Fill)(state), 0;
    else
        return call.give((utils->*Fill)(state) ? 1 : 0);
}

// getBattleEnterDropItemData returns void, so fillTable yields no result and the 1 is added here.
// This relies on the fill leaving the table on top of the stack.
int fillDrops(lua_State* state)
{
    fillTable<&Utils::getBattleEnterDropItemData>(state);
    return lua_istable(state, -1) ? Call(state).give(1) : 0;
}

// Gives two results, the text and its size in bytes, or null and 0 when nothing could be read. The
// size comes from the std::string, so zero bytes inside the text are counted too.
int fileContents(lua_State* state)
{
    const Call call(state);
    std::string name;
    if (!call.self<Utils>() || !call.args(name))
        return 0;
    const auto text = Utils::getFileContents(name.c_str());
    return text ? call.give(*text, text->size()) : call.give(nullptr, 0);
}

// get_BattleEnterData goes through current, not share, so asking for the record never creates a
// Utils; without one the script gets null. Static services are wrapped with an unused Utils& so
// that scripts call them on the object like the others.
const std::vector<Method> kUtils = {
    {"share", factory<&Utils::share>},
    {"purge", factory<&Utils::purge>},
    {"getBattleEnterData", method<+[](Utils& u, std::string name) { return u.getBattleEnterData(name.c_str()) ? 1 : 0; }>},
    {"get_BattleEnterData", factory<+[] { return Utils::current() ? Utils::current()->record() : nullptr; }>},
    {"set_BattleEnterData", method<+[](Utils& u, BattleRecord* record) {
         // Copies the data into the record that Utils already has instead of swapping the object,
         // so a script still holding that record sees the new values. A null record changes
         // nothing.
         if (record)
             u.battle() = record->data;
     }>},
    {"getBattleEnterCharacterData", fillTable<&Utils::getBattleEnterCharacterData>},
    {"getPVPBattleEnterCharacterData", fillTable<&Utils::getPVPBattleEnterCharacterData>},
    {"getBattleEnterDropItemData", fillDrops},
    {"sendMapClearInfo", method<&Utils::sendMapClearInfo>},
    {"setMapClearInfo", method<&Utils::setMapClearInfo>},
    {"sendTrankingID", method<+[](Utils&, int step) { Utils::sendTrankingID(step); }>},
    {"sendErrorLog", method<+[](Utils&, std::string text, bool goesOn) { Utils::sendErrorLog(text.c_str(), goesOn); }>},
    {"sendEventToJava", method<+[](Utils&) { Utils::sendEventToJava(); }>},
    {"nextChatMode", method<+[](Utils&) { Utils::nextChatMode(); }>},
    {"showChatMode", method<+[](Utils&) { Utils::showChatMode(); }>},
    {"get_milliseconds", method<+[](Utils&) { return Utils::get_milliseconds(); }>},
    {"get_microseconds", method<+[](Utils&) { return Utils::get_microseconds(); }>},
    {"getFileContents", fileContents},
    {"freeBuffer", [](lua_State*) { return 0; }}, // Lua frees its texts
};

// The game's texts; no object stands behind it.
struct Texts : Object { };
const std::vector<Method> kTexts = {{"get", factory<ui::localized>}};

} // namespace

// Effect is added first, as the effect classes after it name it as their base. Bases such as
// Sprite, Armature and IntervalAction are not added here and have to come from elsewhere.
void register_all_custom(lua_State* state)
{
    Module module(state);
    module.addClass<Effect>("Effect", "Object", kEffect);
    addPlainEffects(module, std::make_index_sequence<std::size(kPlainEffects)>());
    module.addClass<EffectMultiTexture>("EffectMultiTexture", "Effect", kEffectMultiTexture);
    module.addClass<EffectBlur>("EffectBlur", "Effect", kEffectBlur);
    module.addClass<FileEffectSprite>("FileEffectSprite", "Sprite", kFileEffectSprite);
    module.addClass<EffectSprite>("EffectSprite", "Sprite", kEffectSprite);
    module.addClass<ShaderArmature>("ShaderArmature", "Armature", kShaderArmature);
    module.addClass<EffectAction>("EffectAction", "IntervalAction", kEffectAction);
    module.addClass<EffectActionSequence>("EffectActionSequence", "SequenceAction", kEffectActionSequence);
    module.addClass<EffectActionRepeatForever>("EffectActionRepeatForever", "ForeverAction", kEffectActionRepeatForever);
    module.addClass<ShakeAction>("ShakeAction", "IntervalAction", kShakeAction);
    module.addClass<ParallaxNode_Extras>("ParallaxNode_Extras", "ParallaxNode", kParallaxNodeExtras);
    module.addClass<EffectManager>("EffectManager", "Object", kEffectManager);
    module.addClass<Texts>("Texts", "", kTexts);
    // Scripts know the C++ type BattleRecord as BattleEnterData. It gets no methods here; scripts
    // fetch it with get_BattleEnterData and pass it back with set_BattleEnterData.
    module.addClass<BattleRecord>("BattleEnterData", "Object", {});
    module.addClass<Utils>("Utils", "Object", kUtils);
}
