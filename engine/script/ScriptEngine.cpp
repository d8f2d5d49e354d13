/*
 * Creates a Lua state with the engine's classes in it and runs scripts by name, as text or as a
 * global function. Both run and Lua's require go through load, which finds the file and deciphers
 * it before it is compiled. callTop runs chunks and functions protected and hands errors to fail.
 * One engine can be installed for the whole program, while each state finds its own engine through
 * the registry.
 */
#include "engine/script/ScriptEngine.h"

#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/script/Binding.h"
#include "engine/script/ScriptTypes.h"
#include "engine/storage/Files.h"

#include <algorithm>

namespace engine {
namespace {

constexpr const char* kSelf = "engine.script";

RefPtr<ScriptEngine>& installed()
{
    // Allocated once and never deleted, so the end of the program does not release the engine
    // through a static destructor.
    static auto* engine = new RefPtr<ScriptEngine>;
    return *engine;
}

int withTrace(lua_State* state)
{
    const char* message = lua_tostring(state, 1);
    // Runs while the stack of the failed call still stands, which is why the trace is made here
    // and not after lua_pcall. Level 1 leaves this function out of the trace.
    luaL_traceback(state, state, message ? message : "error without a text", 1);
    return 1;
}

} // namespace

ScriptEngine::ScriptEngine()
    : types_(std::make_unique<Types>())
{
}

ScriptEngine::~ScriptEngine()
{
    // state_ is emptied first, because lua_close runs finalizers, and code called from them then
    // sees no state instead of one that is closing.
    if (lua_State* state = std::exchange(state_, nullptr))
        lua_close(state);
}

RefPtr<ScriptEngine> ScriptEngine::create(const std::string& key, const std::string& sign)
{
    auto engine = make<ScriptEngine>();
    lua_State* state = luaL_newstate();
    if (!state) {
        log(LogLevel::Error, "script", "no memory for Lua");
        return nullptr;
    }
    engine->state_ = state;
    engine->key_ = key;
    engine->sign_ = sign;
    luaL_openlibs(state);
    // A bare pointer and not a reference: the engine owns the state, so a reference back would
    // keep both alive for good.
    lua_pushlightuserdata(state, engine.get());
    lua_setfield(state, LUA_REGISTRYINDEX, kSelf);

    // "require" looks into what is loaded already, then along the search paths, and nowhere else.
    lua_getglobal(state, "package");
    // Entry 1, the preloaded modules, stays. search replaces the loader for Lua files, and entries
    // 3 and 4, which would load native libraries, are cleared.
    lua_getfield(state, -1, "loaders");
    lua_pushcfunction(state, search);
    lua_rawseti(state, -2, 2);
    for (int i = 3; i <= 4; ++i) {
        lua_pushnil(state);
        lua_rawseti(state, -2, i);
    }
    lua_pop(state, 2);

    lua::registerEngine(state);
    return engine;
}

ScriptEngine* ScriptEngine::of(lua_State* state)
{
    lua_getfield(state, LUA_REGISTRYINDEX, kSelf);
    auto* engine = static_cast<ScriptEngine*>(lua_touserdata(state, -1));
    lua_pop(state, 1);
    return engine;
}

void ScriptEngine::install()
{
    installed() = this;
}
ScriptEngine* ScriptEngine::current()
{
    return installed();
}
void ScriptEngine::removeInstalled()
{
    installed() = nullptr;
}
void resetScripts()
{
    ScriptEngine::removeInstalled();
}

std::optional<std::string> ScriptEngine::load(const std::string& name, std::string& chunkName) const
{
    // The ending goes first, or its dot would become a slash too: "ui.menu.lua" becomes "ui.menu",
    // then "ui/menu", then "ui/menu.lua".
    std::string path = name.ends_with(".lua") ? name.substr(0, name.size() - 4) : name;
    std::replace(path.begin(), path.end(), '.', '/');
    path += ".lua";
    const std::string full = files().fullPath(path);
    if (full.empty()) {
        log(LogLevel::Error, "script", "missing script " + path);
        return std::nullopt;
    }
    // The @ tells Lua that the chunk is named after a file, so messages read like ui/menu.lua:3.
    chunkName = "@" + path;
    const std::string bytes = files().readText(full);
    // Downloaded scripts have to prove that they come from who knows the key.
    const bool proven = sign_.empty() || bytes.starts_with(sign_) || !full.starts_with(files().writableFolder());
    // When a sign is set, a script without it is refused in the writable folder; elsewhere
    // decipherScript passes it through as it is.
    const auto text = proven ? decipherScript(bytes, key_, sign_) : std::nullopt;
    if (!text)
        log(LogLevel::Error, "script", full + " was not enciphered with this key");
    return text;
}

bool ScriptEngine::compile(const std::string& code, const std::string& chunkName)
{
    // "t" admits source text only, no precompiled chunks. On failure the message stays on the
    // stack, where runText picks it up.
    return luaL_loadbufferx(state_, code.data(), code.size(), chunkName.c_str(), "t") == 0;
}

int ScriptEngine::search(lua_State* state)
{
    std::size_t length = 0;
    const char* name = luaL_checklstring(state, 1, &length);
    // lua_error may leave by a long jump that skips destructors. The inner block therefore ends
    // the life of the strings first, and only this flag is needed after it.
    bool good = false;
    {
        ScriptEngine* engine = of(state);
        std::string chunkName;
        const auto code = engine->load({name, length}, chunkName);
        if (!code) {
            // A loader that returns a string has found nothing, and require adds the string to its
            // own error message.
            lua_pushliteral(state, "\n\tnot found along the search paths");
            return 1;
        }
        good = luaL_loadbufferx(state, code->data(), code->size(), chunkName.c_str(), "t") == 0;
    }
    return good ? 1 : lua_error(state);
}

bool ScriptEngine::callTop(int arguments, int results)
{
    // With five values on the stack and two arguments, the function is at 3. The trace handler is
    // inserted there and moves the function to 4.
    const int function = lua_gettop(state_) - arguments;
    std::string error;
    lua_pushcfunction(state_, withTrace);
    lua_insert(state_, function);
    const bool good = lua_pcall(state_, arguments, results, function) == 0;
    if (!good) {
        const char* message = lua_tostring(state_, -1);
        // Copied before the pop, since Lua may free the text once it is off the stack.
        error = message ? message : "error";
        lua_pop(state_, 1);
    }
    lua_remove(state_, function);
    if (!good)
        fail(error);
    return good;
}

void ScriptEngine::fail(const std::string& error)
{
    log(LogLevel::Error, "script", error);
    // The handler is taken out before it is called, so an error raised from within it does not
    // call it again.
    if (const auto handler = std::exchange(errorHandler_, nullptr))
        handler(error);
}

bool ScriptEngine::run(const std::string& name)
{
    std::string chunkName;
    const auto code = load(name, chunkName);
    if (!code)
        fail("no script " + name);
    return code && runText(*code, chunkName);
}

bool ScriptEngine::runText(const std::string& code, const std::string& chunkName)
{
    if (compile(code, chunkName))
        return callTop(0, 0);
    const std::string error = lua_tostring(state_, -1);
    lua_pop(state_, 1);
    fail(error);
    return false;
}

bool ScriptEngine::callGlobal(const std::string& name)
{
    lua_pushlstring(state_, name.data(), name.size());
    lua_rawget(state_, LUA_GLOBALSINDEX); // scripts may forbid to read globals that are not there
    if (lua_isfunction(state_, -1))
        return callTop(0, 0);
    lua_pop(state_, 1);
    log(LogLevel::Warning, "script", "no function " + name);
    return false;
}

} // namespace engine
