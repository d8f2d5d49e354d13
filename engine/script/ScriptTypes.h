// Which Lua class stands for a C++ type.
#pragma once

#include "engine/script/ScriptEngine.h"

#include <map>
#include <typeindex>
#include <vector>

namespace engine {

struct ScriptEngine::Types {
    struct Class {
        std::string name;
        int depth; // how many bases it has
        bool (*matches)(Object*);
    };
    std::map<std::string, int> depths;
    std::vector<Class> classes;
    std::map<std::type_index, std::string> names;

    // A type that has no class of its own goes under its nearest base.
    const std::string& nameOf(Object* object);
};

} // namespace engine
