/*
 * Runs Lua text and files through the script engine and checks which scripts are accepted, how
 * errors end and how long objects last when C++ and Lua both know them. The fixture gives the
 * engine a temporary folder, gathers the log in a string and binds a small class for the calls.
 * Most tests set something up in Lua and then ask for an expression as text, which goes through a
 * global of the script state. Objects last until the end of a frame, so frames are run between
 * dropping one and asking for it.
 */
#include "engine/script/ScriptEngine.h"

#include "EngineTest.h"
#include "TemporaryFolder.h"
#include "engine/base/Log.h"
#include "engine/event/Events.h"
#include "engine/script/Binding.h"
#include "engine/storage/Files.h"

using namespace engine;

namespace {

const std::string kKey = "0123456789a";

class Hero : public Node {
public:
    static RefPtr<Hero> create() { return make<Hero>(); }
    int sum(int a, int b) const { return a + b; }
};
class Veteran : public Hero { }; // has no class of its own in Lua

class ScriptTest : public EngineTest {
protected:
    ScriptTest()
    {
        // Comes first, so that messages from setting up the files and the engine are gathered too.
        listenToLog([this](LogLevel, std::string_view, std::string_view text) { logged += std::string(text) + "\n"; });
        files().setWritableFolder(folder / "own");
        // The writable folder is searched before the other one, so a script in it is found by its
        // bare name.
        files().setSearchPaths({folder / "own", folder / "res"});
        scripts = ScriptEngine::create(kKey, "T");
        scripts->install();
        lua::Module(scripts->state())
            .addClass<Hero>(
                "Hero", "Node", {{"create", lua::factory<&Hero::create>}, {"sum", lua::method<&Hero::sum>}});
    }
    // The listener writes into a member of this object and must be gone before the members are.
    ~ScriptTest() override { listenToLog(nullptr); }

    // Evaluates in Lua and carries the value over as text by way of a global. If the expression
    // fails, the assignment doesn't happen and the former value comes back. The pop leaves the
    // stack as it was.
    std::string result(const std::string& expression)
    {
        scripts->runText("result = tostring(" + expression + ")");
        lua_getglobal(scripts->state(), "result");
        std::string text;
        lua::read(scripts->state(), -1, text);
        lua_pop(scripts->state(), 1);
        return text;
    }

    TemporaryFolder folder;
    std::string logged;
    RefPtr<ScriptEngine> scripts;
};

TEST_F(ScriptTest, EncipheredScriptsAreFoundAndRequireEachOther)
{
    folder.write("res/main.lua", encipherScript("local m = require 'battle.rules'; result = m.life", kKey, "T"));
    // The dot in the required name stands for the folder. This one is plain text and is accepted,
    // unlike the plain one in the writable folder further down.
    folder.write("res/battle/rules.lua", "return {life = 7}");
    EXPECT_TRUE(scripts->run("main"));
    EXPECT_EQ(result("result"), "7");

    std::string changed = encipherScript("result = 'changed'", kKey, "T");
    // One flipped bit near the end is enough for the whole script to be turned down.
    changed[changed.size() - 3] ^= 1;
    folder.write("res/changed.lua", changed);
    folder.write("res/foreign.lua", encipherScript("result = 'foreign'", "another key", "T"));
    folder.write("own/downloaded.lua", "result = 'unproven'");
    for (const char* name : {"changed", "foreign", "downloaded", "missing"})
        EXPECT_FALSE(scripts->run(name)) << name;
    // Each refused script that has a body would have changed this global, so the old value shows
    // that not even a part of one ran.
    EXPECT_EQ(result("result"), "7");
}

TEST_F(ScriptTest, ErrorsAreLoggedWithTheirPlaceAndHarmNothing)
{
    // The leading = makes Lua use the name as it stands in messages, so the error on the second
    // line is logged with "attack:2:".
    EXPECT_FALSE(scripts->runText("local x = nil\nx.y = 1", "=attack"));
    EXPECT_NE(logged.find("attack:2:"), std::string::npos);
    EXPECT_FALSE(scripts->runText("this is no Lua"));
    // The error value is a table and not a text, which reporting it must cope with.
    EXPECT_FALSE(scripts->runText("error({})"));
    EXPECT_FALSE(scripts->runText("require 'missing'"));
    EXPECT_FALSE(scripts->callGlobal("missing"));
    // From here on reading an undeclared global raises an error, so even looking for the function
    // can fail; the answer must still be a plain false.
    scripts->runText("setmetatable(_G, {__index = function(_, name) error('undeclared ' .. name) end})");
    EXPECT_FALSE(scripts->callGlobal("missing")) << "even where reading it is an error";
    // None of the failures above may leave a value on the stack, or they would pile up over a long
    // run.
    EXPECT_EQ(lua_gettop(scripts->state()), 0);
}

TEST_F(ScriptTest, WrongCallsYieldNothing)
{
    scripts->runText("hero = Hero:create()");
    struct Case {
        const char* call;
        const char* expected;
    };
    // select('#', ...) counts the values returned, so "0" means none at all, where a nil would
    // count as 1. Too few, too many and wrongly typed arguments end alike, and so does a wrong
    // object, be it another node or a value of Lua's own library.
    for (const Case& c : {Case{"hero:sum(1, 2)", "3"}, Case{"select('#', hero:sum(1))", "0"},
             Case{"select('#', hero:sum(1, 2, 3))", "0"}, Case{"select('#', hero:sum(1, {}))", "0"},
             Case{"select('#', Hero.sum(Node:create(), 1, 2))", "0"}, // not a hero
             Case{"select('#', Hero.sum(io.stdout, 1, 2))", "0"}, Case{"hero:tag()", "-1"}})
        EXPECT_EQ(result(c.call), c.expected) << c.call;
}

TEST_F(ScriptTest, AnObjectIsTheSameValueOfItsRunTimeClassUntilItDies)
{
    auto veteran = make<Veteran>();
    for (const char* name : {"a", "b"}) {
        // Pushed as a plain Node, twice. The class is found from the object itself: Veteran isn't
        // bound, so the nearest bound one, Hero, supplies sum. The comparison below holds only if
        // both pushes gave the same value.
        lua::push(scripts->state(), static_cast<Node*>(veteran));
        lua_setglobal(scripts->state(), name);
    }
    EXPECT_EQ(result("a == b and a:sum(2, 2)"), "4");
    veteran = nullptr;
    frame();
    // The Lua value outlives the object. Calling it then returns nothing instead of reaching into
    // freed memory.
    EXPECT_EQ(result("select('#', a:sum(2, 2))"), "0");

    const auto scene = showScene();
    // New objects last until the end of the frame unless something holds them.
    scripts->runText("kept, lost = Node:create(), Node:create(); kept:setTag(5); Director:runningScene():add(kept)");
    frame();
    EXPECT_EQ(result("select('#', lost:tag())"), "0");
    EXPECT_EQ(result("kept:tag()"), "5");
    // Here Lua becomes a holder, so the object survives the frame although nothing in C++ keeps
    // it.
    lua::pushOwned(scripts->state(), Hero::create());
    lua_setglobal(scripts->state(), "owned");
    frame();
    EXPECT_EQ(result("owned:tag()"), "-1");
}

TEST_F(ScriptTest, FunctionsLeftInNodesFallSilentWithTheEngine)
{
    const auto scene = showScene();
    // Leaves a function in each kind of place that calls back later: timers of a node and of the
    // scheduler, an action and a touch handler.
    scripts->runText(R"(
        count = 0
        function onFrame() count = count + 1 end
        local scene = Director:runningScene()
        scene:every("t", 0, onFrame)
        scene:run(Action:forever(Action:sequence({Action:wait(0.1), Action:call(onFrame)})))
        scene:onTouch(false, function(kind, x, y) last = kind .. x; return true end)
        Scheduler:every("t", 0, onFrame))");
    frames(3);
    dispatcher().touchBegan(0, {5, 5});
    dispatcher().touchEnded(0, {6, 5});
    EXPECT_EQ(result("last"), "ended6");
    // The two timers with interval 0 run once a frame, which makes 6 in three frames; the action
    // may add more.
    EXPECT_GE(std::stoi(result("count")), 6);

    // The script ends its own battle.
    lua_pushcfunction(scripts->state(), lua::factory<&ScriptEngine::removeInstalled>);
    lua_setglobal(scripts->state(), "leave");
    // Once the fixture lets go, the installed engine is held by its installation alone, and a
    // plain pointer is enough to start the last script.
    ScriptEngine* running = scripts;
    scripts = nullptr;
    // The engine is uninstalled from within its own script, and the rest of the text must still
    // run to its end. The nil stands where Hero:create() passes its class.
    EXPECT_TRUE(running->runText("leave(nil) Scheduler:once('late', 0, onFrame) Scheduler:cancel('t')"));
    EXPECT_EQ(ScriptEngine::current(), nullptr);
    // The timers and the touch handler are still in their places and are called for here, with no
    // engine left to run them.
    frames(3);
    dispatcher().touchBegan(0, {5, 5});
}

} // namespace
