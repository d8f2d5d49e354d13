// Gives C++ classes to scripts. A call with the wrong number or kind of arguments, or on an object that is gone,
// does nothing and yields no results; it is never an error in Lua.
//
//     lua::Module(state).addClass<Effect>("Effect", "Object", {
//         {"setTarget", lua::method<&Effect::setTarget>},
//         {"create", lua::factory<&Effect::create>},
//         {"blur", [](lua_State* state) { lua::Call call(state); ... }},
//     });
#pragma once

#include "engine/base/Geometry.h"
#include "engine/script/ScriptEngine.h"

#include <cstdint>
#include <functional>
#include <lua.hpp>
#include <tuple>
#include <typeindex>
#include <vector>

namespace engine::lua {

// --- Values

void push(lua_State* state, std::nullptr_t);
void push(lua_State* state, bool value);
void push(lua_State* state, double value);
void push(lua_State* state, const std::string& text);
void push(lua_State* state, const char* text); // null: nil
void push(lua_State* state, Point point); // {x, y}
void push(lua_State* state, Size size); // {width, height}
void push(lua_State* state, const Rect& rect); // {x, y, width, height}
void push(lua_State* state, Color3 color); // {r, g, b}
// The same object is the same value each time, of the class of its run-time type. Lua does not keep it alive.
void push(lua_State* state, Object* object);
void pushOwned(lua_State* state, Object* object); // lives until Lua collects it

template <class T>
requires std::is_integral_v<T> || std::is_floating_point_v<T> || std::is_enum_v<T>
void push(lua_State* state, T value)
{
    push(state, static_cast<double>(value));
}
template <class T>
void push(lua_State* state, const RefPtr<T>& object)
{
    push(state, static_cast<Object*>(object.get()));
}
template <class T>
void push(lua_State* state, const std::vector<T>& list)
{
    lua_createtable(state, static_cast<int>(list.size()), 0);
    for (std::size_t i = 0; i < list.size(); ++i) {
        push(state, list[i]);
        lua_rawseti(state, -2, static_cast<int>(i) + 1);
    }
}

// A function of a script, to be called later. Does nothing once the engine is gone.
class Function {
public:
    Function() = default;
    Function(lua_State* state, int index);
    explicit operator bool() const { return kept_ != nullptr; }

    template <class... Args>
    void operator()(const Args&... args) const
    {
        if (lua_State* state = begin()) {
            (push(state, args), ...);
            end(sizeof...(Args), 0);
        }
    }
    // Calls and tells whether the answer was true.
    template <class... Args>
    bool asks(const Args&... args) const
    {
        lua_State* state = begin();
        if (!state)
            return false;
        (push(state, args), ...);
        return end(sizeof...(Args), 1);
    }

private:
    lua_State* begin() const;
    bool end(int arguments, int results) const;
    struct Kept;
    std::shared_ptr<Kept> kept_;
};

bool read(lua_State* state, int index, bool& value);
bool read(lua_State* state, int index, double& value);
bool read(lua_State* state, int index, std::int64_t& value); // numbers and decimal text
bool read(lua_State* state, int index, std::string& text);
bool read(lua_State* state, int index, Point& point);
bool read(lua_State* state, int index, Size& size);
bool read(lua_State* state, int index, Rect& rect);
bool read(lua_State* state, int index, Color3& color);
bool read(lua_State* state, int index, Function& function);
bool readObject(lua_State* state, int index, Object*& object); // nil is null; false when it is gone

template <class T>
requires std::is_integral_v<T> || std::is_floating_point_v<T> || std::is_enum_v<T>
bool read(lua_State* state, int index, T& value)
{
    double number = 0;
    if (!read(state, index, number))
        return false;
    if constexpr (std::is_floating_point_v<T>)
        value = static_cast<T>(number);
    else if (number > -9.2e18 && number < 9.2e18) // wraps like the game's own numbers
        value = static_cast<T>(static_cast<std::int64_t>(number));
    else
        return false;
    return true;
}
template <class T>
requires std::is_base_of_v<Object, T>
bool read(lua_State* state, int index, T*& value)
{
    Object* object = nullptr;
    if (!readObject(state, index, object))
        return false;
    value = dynamic_cast<T*>(object);
    return value || !object;
}
template <class T>
bool read(lua_State* state, int index, RefPtr<T>& value)
{
    T* object = nullptr;
    const bool good = read(state, index, object);
    value = object;
    return good;
}
template <class T>
bool read(lua_State* state, int index, std::vector<T>& list)
{
    if (!lua_istable(state, index))
        return false;
    const auto count = static_cast<int>(lua_objlen(state, index));
    list.resize(static_cast<std::size_t>(count));
    bool good = true;
    for (int i = 0; i < count && good; ++i) {
        lua_rawgeti(state, index, i + 1);
        good = read(state, lua_gettop(state), list[static_cast<std::size_t>(i)]);
        lua_pop(state, 1);
    }
    return good;
}

// --- Calls

// One call from a script. Index 1 holds the object, or the class when the method is static.
class Call {
public:
    explicit Call(lua_State* state)
        : state_(state)
    {
    }
    int count() const { return lua_gettop(state_); } // with the object

    template <class T>
    T* self() const
    {
        T* object = nullptr;
        return read(state_, 1, object) ? object : nullptr;
    }

    // True when exactly these follow the object.
    template <class... Args>
    bool args(Args&... out) const
    {
        int index = 1;
        return count() == 1 + static_cast<int>(sizeof...(Args)) && (read(state_, ++index, out) && ...);
    }

    template <class... Results>
    int give(const Results&... results) const
    {
        luaL_checkstack(state_, sizeof...(Results) + 4, "results");
        (push(state_, results), ...);
        return sizeof...(Results);
    }

private:
    lua_State* state_;
};

template <class Invoke, class... Args>
int invoke(const Call& call, Invoke function, std::tuple<Args...> args)
{
    if (!std::apply([&](auto&... each) { return call.args(each...); }, args))
        return 0;
    if constexpr (std::is_void_v<decltype(std::apply(function, args))>)
        return std::apply(function, args), 0;
    else
        return call.give(std::apply(function, args));
}

template <class C, class R, class... A, class F>
int callOnObject(lua_State* state, F function)
{
    const Call call(state);
    C* self = call.self<C>();
    const auto bound = [&](auto&... args) -> R { return std::invoke(function, *self, args...); };
    return self ? invoke(call, bound, std::tuple<std::decay_t<A>...>()) : 0;
}
template <class C, class R, class... A>
int callMethod(lua_State* state, R (C::*function)(A...))
{
    return callOnObject<C, R, A...>(state, function);
}
template <class C, class R, class... A>
int callMethod(lua_State* state, R (C::*function)(A...) const)
{
    return callOnObject<C, R, A...>(state, function);
}
template <class C, class R, class... A>
int callMethod(lua_State* state, R (*function)(C&, A...))
{
    return callOnObject<C, R, A...>(state, function);
}
template <class R, class... A>
int callFactory(lua_State* state, R (*function)(A...))
{
    return invoke(Call(state), function, std::tuple<std::decay_t<A>...>());
}

// A member function, or a free one that takes the object first.
template <auto F>
int method(lua_State* state)
{
    return callMethod(state, F);
}
// A function that needs no object.
template <auto F>
int factory(lua_State* state)
{
    return callFactory(state, F);
}

// --- Classes

struct Method {
    const char* name;
    lua_CFunction function;
};

// A table of classes; without a name the global one.
class Module {
public:
    explicit Module(lua_State* state, const std::string& name = {});

    // `base` is the Lua name of a class that stands already, or empty.
    template <class T>
    void addClass(const std::string& name, const std::string& base, const std::vector<Method>& methods)
    {
        addClass(name, base, methods, typeid(T), [](Object* object) { return dynamic_cast<T*>(object) != nullptr; });
    }

private:
    void addClass(const std::string& name, const std::string& base, const std::vector<Method>& methods,
        std::type_index type, bool (*matches)(Object*));
    lua_State* state_;
    std::string name_;
};

void registerEngine(lua_State* state); // nodes, pictures, actions and what else scripts build with

} // namespace engine::lua
