/*
 * Moves values between C++ and Lua and builds the Lua tables that stand for C++ classes. A push()
 * leaves one value on the stack; a read() checks the kind, fills its output and leaves the stack
 * as it was. Objects travel as userdata holding a Handle, found again by id in a weak registry
 * table. addClass() feeds both the class tables and the list from which nameOf() picks a class,
 * and a handle keeps the class found when it was made. Function keeps a script function in the
 * registry and calls it through begin() and end().
 */
#include "engine/script/Binding.h"

#include "engine/script/ScriptTypes.h"

#include <cstdlib>
#include <new>

namespace engine {

const std::string& ScriptEngine::Types::nameOf(Object* object)
{
    const auto [entry, isNew] = names.try_emplace(typeid(*object));
    int depth = -1;
    // The deepest match wins: with matches at depths 0, 1 and 3 the object gets the class at 3,
    // and among equals the one added first. A subclass that was not added itself thus goes under
    // its deepest added base.
    for (const Class& known : classes)
        if (isNew && known.depth > depth && known.matches(object)) {
            entry->second = known.name;
            depth = known.depth;
        }
    return entry->second;
}

namespace lua {
namespace {

constexpr const char* kClasses = "engine.classes"; // by name: the class table, which is the objects' metatable too
constexpr const char* kObjects = "engine.objects"; // by id: the value that stands for the object, held weakly

// Lives inside the userdata. The link is set for every object; owned is filled by pushOwned()
// alone and keeps the object alive.
struct Handle {
    WeakPtr<Object> link;
    RefPtr<Object> owned;
};

int collect(lua_State* state)
{
    // Lua frees just the raw block, so the destructor has to be called here; it drops the weak
    // link and an owned reference.
    static_cast<Handle*>(lua_touserdata(state, 1))->~Handle();
    return 0;
}

void pushRegistryTable(lua_State* state, const char* name, const char* weakness = nullptr)
{
    lua_getfield(state, LUA_REGISTRYINDEX, name);
    if (lua_istable(state, -1))
        return;
    lua_pop(state, 1);
    lua_newtable(state);
    if (weakness) {
        lua_newtable(state);
        lua_pushstring(state, weakness);
        lua_setfield(state, -2, "__mode");
        lua_setmetatable(state, -2);
    }
    lua_pushvalue(state, -1);
    lua_setfield(state, LUA_REGISTRYINDEX, name);
}

// Only values with our clean-up function are ours: a script may bring userdata of other libraries.
Handle* handleAt(lua_State* state, int index)
{
    if (lua_type(state, index) != LUA_TUSERDATA || !lua_getmetatable(state, index))
        return nullptr;
    lua_pushliteral(state, "__gc");
    // Read raw, so that a __gc reached through some __index does not count.
    lua_rawget(state, -2);
    const bool ours = lua_tocfunction(state, -1) == collect;
    lua_pop(state, 2);
    return ours ? static_cast<Handle*>(lua_touserdata(state, index)) : nullptr;
}

Handle* pushHandle(lua_State* state, Object* object)
{
    pushRegistryTable(state, kObjects, "v");
    lua_pushnumber(state, object->id());
    lua_rawget(state, -2);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        // Built before the metatable is set, so that collect() never meets a block without a
        // Handle in it.
        new (lua_newuserdata(state, sizeof(Handle))) Handle{WeakPtr<Object>(object), nullptr};
        pushRegistryTable(state, kClasses);
        const ScriptEngine* engine = ScriptEngine::of(state);
        lua_getfield(state, -1, engine->types().nameOf(object).c_str());
        lua_remove(state, -2);
        lua_setmetatable(state, -2);
        lua_pushnumber(state, object->id());
        lua_pushvalue(state, -2);
        // The stack now holds objects table, handle, id, handle, which puts the table at -4.
        lua_rawset(state, -4);
    }
    lua_remove(state, -2);
    return static_cast<Handle*>(lua_touserdata(state, -1));
}

template <class... Fields>
void pushFields(lua_State* state, const Fields&... fields)
{
    lua_createtable(state, 0, sizeof...(Fields));
    const auto set = [&](const auto& field) {
        lua_pushnumber(state, field.second);
        lua_setfield(state, -2, field.first);
    };
    (set(fields), ...);
}

// The index must count from the bottom: the name pushed before the lookup would shift a negative
// one.
template <class Number>
bool readField(lua_State* state, int index, const char* name, Number& value)
{
    if (!lua_istable(state, index))
        return false;
    lua_pushstring(state, name);
    lua_rawget(state, index);
    const bool good = read(state, lua_gettop(state), value);
    lua_pop(state, 1);
    return good;
}

} // namespace

void push(lua_State* state, std::nullptr_t)
{
    lua_pushnil(state);
}
void push(lua_State* state, bool value)
{
    lua_pushboolean(state, value);
}
void push(lua_State* state, double value)
{
    lua_pushnumber(state, value);
}
void push(lua_State* state, const std::string& text)
{
    lua_pushlstring(state, text.data(), text.size());
}
void push(lua_State* state, const char* text)
{
    lua_pushstring(state, text);
}

void push(lua_State* state, Point p)
{
    pushFields(state, std::pair("x", p.x), std::pair("y", p.y));
}
void push(lua_State* state, Size s)
{
    pushFields(state, std::pair("width", s.width), std::pair("height", s.height));
}
void push(lua_State* state, const Rect& r)
{
    pushFields(
        state, std::pair("x", r.x), std::pair("y", r.y), std::pair("width", r.width), std::pair("height", r.height));
}
void push(lua_State* state, Color3 c)
{
    pushFields(state, std::pair("r", c.r), std::pair("g", c.g), std::pair("b", c.b));
}

void push(lua_State* state, Object* object)
{
    if (object)
        pushHandle(state, object);
    else
        lua_pushnil(state);
}

// Also works on a handle that scripts already hold, which then becomes an owner; a later plain
// push() does not undo that.
void pushOwned(lua_State* state, Object* object)
{
    if (object)
        pushHandle(state, object)->owned = object;
    else
        lua_pushnil(state);
}

bool read(lua_State* state, int index, bool& value)
{
    // Written even on failure: the number 0 gives true here, as in Lua, but the function returns
    // false.
    value = lua_toboolean(state, index);
    return lua_isboolean(state, index);
}

bool read(lua_State* state, int index, double& value)
{
    value = lua_tonumber(state, index);
    return lua_isnumber(state, index);
}

bool read(lua_State* state, int index, std::int64_t& value)
{
    // Text that looks like a number passes too: "9007199254740993" comes out exact, while a double
    // would make it end in 2. The limits for numbers lie just inside the 64-bit range, outside
    // which the cast is undefined; NaN fails them as well.
    if (!lua_isnumber(state, index))
        return false;
    // Text keeps all digits, a Lua number only 53 bits.
    if (lua_type(state, index) == LUA_TSTRING)
        value = std::strtoll(lua_tostring(state, index), nullptr, 10);
    else if (const double number = lua_tonumber(state, index); number > -9.2e18 && number < 9.2e18)
        value = static_cast<std::int64_t>(number);
    else
        return false;
    return true;
}

bool read(lua_State* state, int index, std::string& text)
{
    if (!lua_isstring(state, index))
        return false;
    lua_pushvalue(state, index); // reading a number as text would change it in place
    std::size_t length = 0;
    const char* bytes = lua_tolstring(state, -1, &length);
    text.assign(bytes, length);
    lua_pop(state, 1);
    return true;
}

bool read(lua_State* state, int index, Point& p)
{
    // Stops at the first field that fails, so x may be written already when y is missing.
    return readField(state, index, "x", p.x) && readField(state, index, "y", p.y);
}
bool read(lua_State* state, int index, Size& s)
{
    return readField(state, index, "width", s.width) && readField(state, index, "height", s.height);
}
bool read(lua_State* state, int index, Rect& r)
{
    return readField(state, index, "x", r.x) && readField(state, index, "y", r.y)
        && readField(state, index, "width", r.width) && readField(state, index, "height", r.height);
}
bool read(lua_State* state, int index, Color3& c)
{
    return readField(state, index, "r", c.r) && readField(state, index, "g", c.g) && readField(state, index, "b", c.b);
}

bool read(lua_State* state, int index, Function& function)
{
    if (!lua_isfunction(state, index))
        return false;
    function = Function(state, index);
    return true;
}

bool readObject(lua_State* state, int index, Object*& object)
{
    const Handle* handle = handleAt(state, index);
    object = handle ? handle->link.get() : nullptr;
    // An argument left out is none, not nil, so it fails like a dead object or foreign userdata.
    return object || lua_isnil(state, index);
}

// --- Functions of scripts

struct Function::Kept {
    WeakPtr<ScriptEngine> engine;
    int reference;

    // Runs when the last copy of the Function goes. Without the engine there is no state to give
    // the reference back to.
    ~Kept()
    {
        if (engine)
            luaL_unref(engine->state(), LUA_REGISTRYINDEX, reference);
    }
};

Function::Function(lua_State* state, int index)
{
    lua_pushvalue(state, index);
    kept_.reset(new Kept{ScriptEngine::of(state), luaL_ref(state, LUA_REGISTRYINDEX)});
}

// Puts the function on the engine's own stack, which need not be the one it was read from, such as
// a coroutine's. The caller then pushes the arguments and calls end(), but neither after null.
lua_State* Function::begin() const
{
    const ScriptEngine* engine = kept_ ? kept_->engine.callable() : nullptr;
    if (!engine || !lua_checkstack(engine->state(), LUA_MINSTACK))
        return nullptr;
    lua_rawgeti(engine->state(), LUA_REGISTRYINDEX, kept_->reference);
    return engine->state();
}

bool Function::end(int arguments, int results) const
{
    const auto kept = kept_; // the function may drop its own holder
    ScriptEngine* engine = kept->engine.get();
    const bool good = engine->callTop(arguments, results);
    if (!good || results == 0)
        return good;
    const bool answer = lua_toboolean(engine->state(), -1);
    lua_pop(engine->state(), results);
    return answer;
}

// --- Classes

Module::Module(lua_State* state, const std::string& name)
    : state_(state)
    , name_(name)
{
    if (name.empty())
        return;
    lua_getglobal(state, name.c_str());
    if (!lua_istable(state, -1)) {
        lua_newtable(state);
        lua_setglobal(state, name.c_str());
    }
    lua_pop(state, 1);
}

void Module::addClass(const std::string& name, const std::string& base, const std::vector<Method>& methods,
    std::type_index type, bool (*matches)(Object*))
{
    const int top = lua_gettop(state_);
    pushRegistryTable(state_, kClasses);
    lua_newtable(state_);
    const int table = lua_gettop(state_);
    for (const Method& method : methods) {
        lua_pushcfunction(state_, method.function);
        lua_setfield(state_, table, method.name);
    }
    // An object looks its methods up in its metatable's __index, so the class table points to
    // itself.
    lua_pushvalue(state_, table);
    lua_setfield(state_, table, "__index");
    // Needed in each class table: neither Lua nor handleAt() looks for __gc in the base.
    lua_pushcfunction(state_, collect);
    lua_setfield(state_, table, "__gc");

    lua_newtable(state_); // the class finds what it lacks in its base
    // The base table is taken as it stands now. An unknown name gives nil, which leaves __index
    // unset and ends the lookup at this class.
    lua_getfield(state_, top + 1, base.c_str());
    lua_setfield(state_, -2, "__index");
    lua_setmetatable(state_, table);

    lua_pushvalue(state_, table);
    lua_setfield(state_, top + 1, name.c_str());
    lua_getglobal(state_, name_.empty() ? "_G" : name_.c_str());
    lua_pushvalue(state_, table);
    lua_setfield(state_, -2, name.c_str());
    lua_settop(state_, top);

    ScriptEngine::Types& types = ScriptEngine::of(state_)->types();
    const auto known = types.depths.find(base);
    // A class without a known base has depth 0; one built on it gets 1 and so beats it in
    // nameOf().
    const int depth = known == types.depths.end() ? 0 : known->second + 1;
    types.depths[name] = depth;
    types.classes.push_back({name, depth, matches});
    types.names.clear(); // what went under a base may have a class of its own now
    types.names[type] = name;
}

} // namespace lua
} // namespace engine
