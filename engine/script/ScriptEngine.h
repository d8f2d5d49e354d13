// Runs the Lua scripts. Those that begin with the sign are deciphered with the key.
#pragma once

#include "engine/base/Object.h"

#include <functional>
#include <optional>
#include <string>

struct lua_State;

namespace engine {

class ScriptEngine : public Object {
public:
    static RefPtr<ScriptEngine> create(const std::string& key, const std::string& sign);
    void install(); // takes the place of an earlier one
    static ScriptEngine* current();
    // Its scripts may be running: the engine goes at the end of the frame, and until then nothing new is called.
    static void removeInstalled();

    bool run(const std::string& name); // found through the search paths; errors are logged
    bool runText(const std::string& code, const std::string& chunkName = "text");
    bool callGlobal(const std::string& name); // no arguments; a missing one is logged and skipped
    lua_State* state() const { return state_; }
    // Hears of the first error only: who runs the scripts ends them there.
    void setErrorHandler(std::function<void(const std::string& error)> handler) { errorHandler_ = std::move(handler); }

    // Calls what lies on the stack under `arguments` values. An error is logged and leaves nothing behind.
    bool callTop(int arguments, int results);
    static ScriptEngine* of(lua_State* state);

    struct Types; // run-time types and the names of their classes in Lua
    Types& types() const { return *types_; }

    ScriptEngine();

protected:
    ~ScriptEngine() override;

private:
    static int search(lua_State* state);
    std::optional<std::string> load(const std::string& name, std::string& chunkName) const;
    bool compile(const std::string& code, const std::string& chunkName);
    void fail(const std::string& error);
    std::function<void(const std::string&)> errorHandler_;
    lua_State* state_ = nullptr;
    std::string key_;
    std::string sign_;
    std::unique_ptr<Types> types_;
};

// The packing tool and the loader share these. An enciphered script is the sign, then AES-256-GCM as in
// storage/Cipher.h under the SHA-256 of the key. Nothing: it was not made with this key.
std::string encipherScript(const std::string& text, const std::string& key, const std::string& sign);
std::optional<std::string> decipherScript(const std::string& bytes, const std::string& key, const std::string& sign);

} // namespace engine
