// Runs the Lua scripts. Those that begin with the sign are deciphered with the key.
#pragma once

#include "engine/base/Object.h"

#include <string>

struct lua_State;

namespace engine {

class ScriptEngine : public Object {
public:
    static RefPtr<ScriptEngine> create(const std::string& key, const std::string& sign);
    void install(); // takes the place of an earlier one
    static ScriptEngine* current();
    static void removeInstalled(); // waits until Lua has returned

    bool run(const std::string& name); // found through the search paths; errors are logged
    bool runText(const std::string& code, const std::string& chunkName = "text");
    bool callGlobal(const std::string& name); // no arguments; a missing one is logged and skipped
    lua_State* state() const { return state_; }

protected:
    ~ScriptEngine() override;

private:
    friend RefPtr<ScriptEngine> make<ScriptEngine>();
    ScriptEngine() = default;
    lua_State* state_ = nullptr;
    std::string key_;
    std::string sign_;
    int depth_ = 0;
};

// The packing tool and the loader share these.
std::string encipherScript(const std::string& text, const std::string& key, const std::string& sign);
std::string decipherScript(const std::string& bytes, const std::string& key, const std::string& sign);

} // namespace engine
