/*
 * Builds the tables of functions through which Lua scripts reach the engine's objects and
 * services, and hands them to a Module. Most entries wrap a C++ function in method or factory.
 * Hand-written functions take the Lua state themselves, where arguments may be left out or the
 * calling script engine is needed; they read arguments through Call and return the number of Lua
 * results. Functions that scripts pass in are captured by value in C++ callbacks, which call them
 * later. registerEngine ties each table to a class name and a base.
 */
#include "engine/action/Actions.h"
#include "engine/app/Application.h"
#include "engine/armature/Armature.h"
#include "engine/audio/Audio.h"
#include "engine/event/Events.h"
#include "engine/render/DrawingNodes.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"
#include "engine/script/Binding.h"
#include "engine/storage/Settings.h"
#include "engine/text/Label.h"

namespace engine::lua {
namespace {

// --- Where scripts may leave arguments out

int addChild(lua_State* state)
{
    // Accepts (child), (child, z), (child, z, tag) and (child, z, name). The chain relies on args
    // refusing a list of another length, since otherwise the first form would swallow the longer
    // ones.
    const Call call(state);
    auto* self = call.self<Node>();
    Node* child = nullptr;
    int z = 0;
    int tag = 0;
    std::string name;
    if (!self)
        return 0;
    // The first form that fits wins. The tag form stands before the name form, so a third value
    // that both would take counts as a tag; add(child, 5, "hud") fails the first three and arrives
    // at the last. A null child fits no branch, so nothing is added.
    if (call.args(child) && child)
        self->add(child);
    else if (call.args(child, z) && child)
        self->add(child, z);
    else if (call.args(child, z, tag) && child)
        self->add(child, z, tag);
    else if (call.args(child, z, name) && child)
        self->add(child, z, name);
    return 0;
}

int setScale(lua_State* state)
{
    const Call call(state);
    auto* self = call.self<Node>();
    float x = 1;
    float y = 1;
    // One number goes to the one-argument setScale, two go in as x and y. Any other list falls
    // through without touching the node.
    if (self && call.args(x))
        self->setScale(x);
    else if (self && call.args(x, y))
        self->setScale(x, y);
    return 0;
}

int playMotion(lua_State* state)
{
    const Call call(state);
    auto* self = call.self<Armature>();
    std::string motion;
    int blend = -1;
    int loop = -1;
    // The || chain stops at the first list that fits, so whatever the script left out is still -1
    // when play gets it: play("run", 5) passes blend 5 and loop -1.
    if (self && (call.args(motion) || call.args(motion, blend) || call.args(motion, blend, loop)))
        self->play(motion, blend, loop);
    return 0;
}

// The member pointer is a template parameter, so each instantiation is a plain Lua function that
// fits into a method table; one body serves both replace and push.
template <void (Director::*Switch)(Scene*, float)>
int switchScene(lua_State* state)
{
    const Call call(state);
    Scene* scene = nullptr;
    float fade = 0;
    // A fade that was left out stays 0. A null scene never reaches the director.
    if ((call.args(scene) || call.args(scene, fade)) && scene)
        (director().*Switch)(scene, fade);
    return 0;
}

int playEffect(lua_State* state)
{
    const Call call(state);
    std::string path;
    bool loop = false;
    // loop stays false when only the path is given. If neither list fits, nothing is played and
    // the script gets no result.
    return call.args(path) || call.args(path, loop) ? call.give(audio().playEffect(path, loop)) : 0;
}

// --- Functions that scripts leave with the engine

// Timers of the script itself belong to the engine that runs it, which need not be the installed one any more.
template <void (Scheduler::*Schedule)(Trackable*, const std::string&, float, Scheduler::Callback)>
int schedule(lua_State* state)
{
    const Call call(state);
    std::string name;
    float seconds = 0;
    Function function;
    // All three arguments are needed. The timer is filed under the engine of this state as its
    // owner, together with the name, and cancelTimer has to pass the same pair to reach it.
    if (call.args(name, seconds, function))
        (scheduler().*Schedule)(ScriptEngine::of(state), name, seconds, function);
    return 0;
}

int cancelTimer(lua_State* state)
{
    std::string name;
    // The owner must be the same as in schedule, the engine of this state, because the scheduler
    // is asked for owner and name together.
    if (Call(state).args(name))
        scheduler().cancel(ScriptEngine::of(state), name);
    return 0;
}

// function(kind, x, y, id): "began" answers whether it wants the rest of the touch.
void onTouch(Node& node, bool swallow, Function function)
{
    // Makes one handler for each kind of touch event. The function is copied into the handler
    // because the listener outlives this call. The kind is kept as a bare pointer, so pass only
    // literals or other text that lives as long as the listener.
    const auto tell = [function](const char* kind) {
        return [function, kind](const Touch& t) { function(kind, t.location.x, t.location.y, t.id); };
    };
    TouchListener listener;
    // This one is not made by tell because its result counts: asks brings the script's answer
    // back, while the handlers from tell return nothing.
    listener.began = [function](const Touch& t) { return function.asks("began", t.location.x, t.location.y, t.id); };
    listener.moved = tell("moved");
    listener.ended = tell("ended");
    listener.cancelled = tell("cancelled");
    listener.swallow = swallow;
    // The listener is filed under the node, the same pointer by which ignoreTouches removes it. It
    // is moved away here, so everything must be set on it before.
    dispatcher().listen(&node, std::move(listener));
}

void onFrameEvent(Armature& figure, Function function)
{
    // The script's function is called as function(figure, bone, event, frame). The copy in the
    // lambda keeps it for as long as the figure keeps this handler.
    figure.setFrameEvent([function](Armature* sender, const std::string& bone, const std::string& event, int frame) {
        function(sender, bone, event, frame);
    });
}

void onMotionEnded(Armature& figure, Function function)
{
    // The script's function is called as function(figure, motion, looped), with looped handed on
    // just as the figure reports it.
    figure.setMotionEnded(
        [function](Armature* sender, const std::string& motion, bool looped) { function(sender, motion, looped); });
}

RefPtr<Action> callFunction(Function function)
{
    // The action carries its own copy of the function, so the script need not hold on to it; the
    // function gets the node as its one argument.
    return callWithNode([function](Node* node) { function(node); });
}

// An object that stands in no scene dies with the frame; a kept one lives until the script forgets it.
int keep(lua_State* state)
{
    Object* self = Call(state).self<Object>();
    // Exactly one value may be on the stack, the object itself, as in object:keep(). Anything more
    // gives no result.
    if (!self || lua_gettop(state) != 1)
        return 0;
    // Pushes the result itself instead of going through method, because the value must be an
    // owning one. The script has to store what is returned, not just call this.
    pushOwned(state, self);
    return 1;
}

void pauseTree(Node& node)
{
    // The node comes first, then each child with all below it. Scripts also have the plain pause,
    // which is called for the one node only.
    node.pause();
    for (const auto& child : node.children())
        pauseTree(*child);
}

void resumeTree(Node& node)
{
    // Nothing records which nodes were already paused on their own before pauseTree, so resume is
    // called for those as well.
    node.resume();
    for (const auto& child : node.children())
        resumeTree(*child);
}

// One picture after the other, from their files.
RefPtr<Action> pictures(std::vector<std::string> files, float secondsEach)
{
    std::vector<RefPtr<SpriteFrame>> list;
    // A file that gives no texture is skipped, so the animation gets shorter instead of failing:
    // of three files with one missing, two frames remain, each still shown for secondsEach. Every
    // frame covers its whole texture.
    for (const std::string& file : files)
        if (Texture* texture = textures().load(file))
            list.push_back(SpriteFrame::create(texture, {0, 0, texture->size().width, texture->size().height}));
    // Without a single picture there is no action at all. The script then gets a null action,
    // which run, times, forever and the easing functions of these tables let pass without a call.
    return list.empty() ? nullptr : frames(std::move(list), secondsEach);
}

void loadFigures(std::string file, Function done)
{
    // done serves as the progress callback and gets the float that loadAsync reports. The lambda
    // holds a copy, because loading may go on after this function has returned.
    armatures().loadAsync(file, [done](float progress) { done(progress); });
}

void drawInto(RenderTarget& target, Node* node)
{
    // Checked before begin, so that begin and end stay a pair around one draw. Each draw from a
    // script is a complete pass of its own.
    if (!node)
        return;
    target.begin();
    target.draw(node);
    target.end();
}

bool keepPicture(RenderTarget& target, std::string name)
{
    // Reads the image back from the target and files it in the texture cache. The comparison turns
    // the pointer into a plain yes or no for the script.
    return textures().put(name, target.readImage()) != nullptr;
}

// --- What each class can do

const std::vector<Method> kObject = {
    {"id", method<+[](Object& object) { return object.id(); }>},
    {"keep", keep},
};

// Entries in method work on the object before the colon, those in factory are called without one,
// and bare names such as addChild are ready Lua functions. The plus sign turns a lambda without
// captures into a plain function pointer, which then serves as the template argument. Such lambdas
// pick one overload, adapt the argument types or catch a null.
const std::vector<Method> kNode = {
    {"create", factory<&Node::create>},
    {"add", addChild},
    {"detach", method<+[](Node& n) { n.detach(); }>},
    {"removeAll", method<+[](Node& n) { n.removeAll(); }>},
    {"parent", method<&Node::parent>},
    {"children", method<&Node::children>},
    {"childByTag", method<&Node::childByTag>},
    {"childNamed", method<&Node::childNamed>},
    {"tag", method<&Node::tag>},
    {"setTag", method<&Node::setTag>},
    {"name", method<&Node::name>},
    {"setName", method<&Node::setName>},
    {"z", method<&Node::z>},
    {"setZ", method<&Node::setZ>},
    {"x", method<&Node::x>},
    {"y", method<&Node::y>},
    {"setX", method<&Node::setX>},
    {"setY", method<&Node::setY>},
    {"setPosition", method<+[](Node& n, float x, float y) { n.setPosition(x, y); }>},
    {"scaleX", method<&Node::scaleX>},
    {"scaleY", method<&Node::scaleY>},
    {"setScale", setScale},
    {"rotation", method<&Node::rotation>},
    {"setRotation", method<&Node::setRotation>},
    {"setAnchor", method<+[](Node& n, float x, float y) { n.setAnchor(x, y); }>},
    {"width", method<&Node::width>},
    {"height", method<&Node::height>},
    {"setContentSize", method<+[](Node& n, float w, float h) {
         // Scripts pass two plain numbers, and the braces make the one size value that the node
         // takes.
         n.setContentSize({w, h});
     }>},
    {"boundingBox", method<&Node::boundingBox>},
    {"toWorld", method<&Node::toWorld>},
    {"fromWorld", method<&Node::fromWorld>},
    {"visible", method<&Node::visible>},
    {"setVisible", method<&Node::setVisible>},
    {"opacity", method<&Node::opacity>},
    {"setOpacity", method<&Node::setOpacity>},
    {"setColor", method<&Node::setColor>},
    {"setCascadeOpacity", method<&Node::setCascadeOpacity>},
    {"setCascadeColor", method<&Node::setCascadeColor>},
    {"pause", method<&Node::pause>},
    {"resume", method<&Node::resume>},
    {"pauseTree", method<pauseTree>}, // with all that stands on it
    {"resumeTree", method<resumeTree>},
    {"run", method<+[](Node& n, Action* action) { return action ? n.run(action) : nullptr; }>},
    {"stopAll", method<&Node::stopAll>},
    {"stopTagged", method<&Node::stopTagged>},
    {"every", method<+[](Node& n, std::string name, float t, Function f) { n.every(name, t, f); }>},
    {"once", method<+[](Node& n, std::string name, float t, Function f) { n.once(name, t, f); }>},
    {"cancel", method<&Node::cancel>},
    {"onTouch", method<onTouch>},
    {"ignoreTouches", method<+[](Node& n) { dispatcher().removeAll(&n); }>},
};

// Only create is listed; the other functions come from Node, which registerEngine names as the
// base.
const std::vector<Method> kScene = {{"create", factory<&Scene::create>}};

const std::vector<Method> kLayer = {{"create", factory<&Layer::create>}};

const std::vector<Method> kColorLayer = {{"create", factory<+[](Color3 c, std::uint8_t opacity) {
                                              // Scripts give the colour and the opacity apart, and
                                              // both are joined here: a colour of 255, 0, 0 with
                                              // opacity 128 becomes {255, 0, 0, 128}.
                                              return ColorLayer::create({c.r, c.g, c.b, opacity});
                                          }>}};

const std::vector<Method> kParallaxNode = {
    {"create", factory<&ParallaxNode::create>},
    {"addMoving", method<+[](ParallaxNode& n, Node* child, int z, Point ratio, Point offset) {
         // A script may hand over nil, in which case nothing is added.
         if (child)
             n.add(child, z, ratio, offset);
     }>},
};

// setAdditive(false) sets a default Blend. It does not bring back a blend that was set before by
// other means.
const std::vector<Method> kSprite = {
    {"create", factory<+[](std::string file) { return Sprite::create(file); }>},
    {"load", method<&Sprite::load>},
    {"setRect", method<&Sprite::setRect>},
    {"setFlipX", method<&Sprite::setFlipX>},
    {"setFlipY", method<&Sprite::setFlipY>},
    {"setAdditive", method<+[](Sprite& s, bool on) { s.setBlend(on ? Blend::additive() : Blend{}); }>},
    {"setProgramState", method<&Sprite::setProgramState>},
};

const std::vector<Method> kLabel = {
    {"create", factory<+[](std::string t, std::string font, float size) { return Label::create(t, font, size); }>},
    {"text", method<&Label::text>},
    {"setText", method<&Label::setText>},
    {"setFontSize", method<&Label::setFontSize>},
    {"setBox", method<&Label::setBox>},
    {"setAlign", method<&Label::setAlign>},
};

const std::vector<Method> kBitmapLabel = {
    {"create", factory<&BitmapLabel::create>},
    {"text", method<&BitmapLabel::text>},
    {"setText", method<&BitmapLabel::setText>},
};

const std::vector<Method> kProgressBar = {
    {"create", factory<+[](std::string file) { return ProgressBar::create(file); }>},
    {"percent", method<&ProgressBar::percent>},
    {"setPercent", method<&ProgressBar::setPercent>},
};

const std::vector<Method> kNineSlice = {
    {"create", factory<+[](std::string file) { return NineSlice::create(file); }>},
};

const std::vector<Method> kClippingNode = {
    {"create", factory<&ClippingNode::create>},
    {"setStencil", method<&ClippingNode::setStencil>},
    {"setInverted", method<&ClippingNode::setInverted>},
    {"setAlphaThreshold", method<&ClippingNode::setAlphaThreshold>},
};

// The usual order is create, one or more calls of draw, then keepAs to give the result a name. The
// class is registered under Object, so the functions of Node are not offered for it.
const std::vector<Method> kRenderTarget = {
    {"create", factory<&RenderTarget::create>},
    {"draw", method<drawInto>},
    {"keepAs", method<keepPicture>}, // under this name in the texture cache
};

// load, loadInBackground and create are called without a figure; the other entries need one. play
// is hand-written because blend and loop may be left out.
const std::vector<Method> kArmature = {
    {"load", factory<+[](std::string file) { return armatures().load(file); }>},
    {"loadInBackground", factory<loadFigures>},
    {"figureBox", method<&Armature::figureBox>},
    {"create", factory<&Armature::create>},
    {"play", playMotion},
    {"stop", method<&Armature::stop>},
    {"pauseMotion", method<&Armature::pauseMotion>},
    {"resumeMotion", method<&Armature::resumeMotion>},
    {"setSpeed", method<&Armature::setSpeed>},
    {"currentMotion", method<&Armature::currentMotion>},
    {"frameCount", method<&Armature::frameCount>},
    {"bone", method<&Armature::bone>},
    {"onFrameEvent", method<onFrameEvent>},
    {"onMotionEnded", method<onMotionEnded>},
};

// There is no create here; a script gets a bone by asking a figure with its bone function.
const std::vector<Method> kBone = {{"display", method<&Bone::display>}};

// Holds both the functions of an action and the factories that build one; an action built here is
// started by handing it to a node's run. The factories around another action check it for null and
// pass the null on. So if pictures finds no file, forever(pictures(...)) is null too, and run
// starts nothing.
const std::vector<Method> kAction = {
    {"setTag", method<&Action::setTag>},
    {"duration", method<&Action::duration>},
    {"clone", method<&Action::clone>},
    {"reversed", method<&Action::reversed>},
    {"moveTo", factory<moveTo>},
    {"moveBy", factory<moveBy>},
    {"scaleTo", factory<+[](float t, float x, float y) { return scaleTo(t, x, y); }>},
    {"rotateTo", factory<rotateTo>},
    {"rotateBy", factory<rotateBy>},
    {"skewTo", factory<skewTo>},
    {"fadeTo", factory<fadeTo>},
    {"fadeIn", factory<fadeIn>},
    {"fadeOut", factory<fadeOut>},
    {"tintTo", factory<tintTo>},
    {"blink", factory<blink>},
    {"wait", factory<wait>},
    {"pictures", factory<pictures>},
    {"progressTo", factory<progressTo>},
    {"progressFromTo", factory<progressFromTo>},
    {"show", factory<show>},
    {"hide", factory<hide>},
    {"place", factory<place>},
    {"call", factory<callFunction>},
    {"removeSelf", factory<+[] { return removeSelf(); }>},
    {"sequence", factory<sequence>},
    {"together", factory<together>},
    {"times", factory<+[](Action* a, unsigned n) { return a ? repeat(a, n) : nullptr; }>},
    {"forever", factory<+[](Action* a) { return a ? forever(a) : nullptr; }>},
    {"easeExpIn", factory<+[](Action* a) { return a ? easeExpIn(a) : nullptr; }>},
    {"easeElasticOut", factory<+[](Action* a, float period) { return a ? easeElasticOut(a, period) : nullptr; }>},
};

// Services have no object; their functions are called like static ones.
struct NoObject : Object { };

// replace and push are hand-written because the fade may be left out. The other entries are
// factories, as there is no director object on the script's side.
const std::vector<Method> kDirector = {
    {"replace", switchScene<&Director::replace>},
    {"push", switchScene<&Director::push>},
    {"pop", factory<+[] { director().pop(); }>},
    {"runningScene", factory<+[] { return static_cast<Object*>(director().runningScene()); }>},
    {"visibleSize", factory<+[] { return director().visibleSize(); }>},
    {"setFrameInterval", factory<+[](double seconds) {
         // Without a running Application the call does nothing.
         if (Application* app = Application::instance())
             app->setFrameInterval(seconds);
     }>},
};

// These timers belong to the script engine and not to a node; for timers that belong to a node,
// scripts have every, once and cancel on the node itself.
const std::vector<Method> kScheduler = {
    {"every", schedule<&Scheduler::every>},
    {"once", schedule<&Scheduler::once>},
    {"cancel", cancelTimer},
};

const std::vector<Method> kSettings = {
    {"getBool", factory<+[](std::string key, bool fallback) { return settings().getBool(key, fallback); }>},
    {"setBool", factory<+[](std::string key, bool value) { settings().setBool(key, value); }>},
    {"getInt", factory<+[](std::string key, int fallback) { return settings().getInt(key, fallback); }>},
    {"setInt", factory<+[](std::string key, int value) { settings().setInt(key, value); }>},
};

// playEffect is hand-written because its loop may be left out; playMusic takes loop as an ordinary
// argument.
const std::vector<Method> kAudio = {
    {"playMusic", factory<+[](std::string path, bool loop) { audio().playMusic(path, loop); }>},
    {"stopMusic", factory<+[] { audio().stopMusic(); }>},
    {"preloadEffect", factory<+[](std::string path) { audio().preloadEffect(path); }>},
    {"playEffect", playEffect},
    {"stopEffect", factory<+[](int id) { audio().stopEffect(id); }>},
};

} // namespace

// Each base named in the second string has been added further up, so a new class has to come after
// its base. An empty string means that there is no base.
void registerEngine(lua_State* state)
{
    Module module(state);
    module.addClass<Object>("Object", "", kObject);
    module.addClass<Node>("Node", "Object", kNode);
    module.addClass<Scene>("Scene", "Node", kScene);
    module.addClass<Layer>("Layer", "Node", kLayer);
    module.addClass<ColorLayer>("ColorLayer", "Layer", kColorLayer);
    module.addClass<ParallaxNode>("ParallaxNode", "Node", kParallaxNode);
    // The empty table adds no functions, but gives the type a class in Lua, so that such an object
    // can be handed to a sprite's setProgramState.
    module.addClass<ProgramState>("ProgramState", "Object", {});
    module.addClass<Sprite>("Sprite", "Node", kSprite);
    module.addClass<Label>("Label", "Node", kLabel);
    module.addClass<BitmapLabel>("BitmapLabel", "Node", kBitmapLabel);
    module.addClass<ProgressBar>("ProgressBar", "Node", kProgressBar);
    module.addClass<NineSlice>("NineSlice", "Node", kNineSlice);
    module.addClass<ClippingNode>("ClippingNode", "Node", kClippingNode);
    module.addClass<RenderTarget>("RenderTarget", "Object", kRenderTarget);
    module.addClass<Armature>("Armature", "Node", kArmature);
    module.addClass<Bone>("Bone", "Node", kBone);
    module.addClass<Action>("Action", "Object", kAction);
    // This type and the next two have no functions of their own. Their classes let scripts use the
    // functions of Action on them, through the chain of bases.
    module.addClass<IntervalAction>("IntervalAction", "Action", {});
    module.addClass<SequenceAction>("SequenceAction", "IntervalAction", {});
    module.addClass<ForeverAction>("ForeverAction", "Action", {});
    // The four services share the type NoObject, so only their names and tables tell them apart.
    module.addClass<NoObject>("Director", "", kDirector);
    module.addClass<NoObject>("Scheduler", "", kScheduler);
    module.addClass<NoObject>("Settings", "", kSettings);
    module.addClass<NoObject>("Audio", "", kAudio);
}

} // namespace engine::lua
