/*
 * Sends each line to SDL's log first and then to the one listener, if set. A mutex guards the
 * listener, since lines may come from several threads.
 */
#include "engine/base/Log.h"

#include <SDL.h>

#include <mutex>
#include <string>

namespace engine {

namespace {

using Listener = std::function<void(LogLevel, std::string_view, std::string_view)>;

struct Listening {
    std::mutex mutex;
    Listener listener;
};

Listening& listening()
{
    // Never freed, so that destructors of static objects can still log.
    static auto& it = *new Listening;
    return it;
}

// Indexed by the value of LogLevel, so both must keep the same order.
constexpr SDL_LogPriority kPriorities[] = {
    SDL_LOG_PRIORITY_DEBUG, SDL_LOG_PRIORITY_INFO, SDL_LOG_PRIORITY_WARN, SDL_LOG_PRIORITY_ERROR};

} // namespace

void log(LogLevel level, std::string_view tag, std::string_view text)
{
    // The views need not end in a zero byte, hence the explicit lengths.
    SDL_LogMessage(SDL_LOG_CATEGORY_APPLICATION, kPriorities[static_cast<int>(level)], "%.*s: %.*s",
        static_cast<int>(tag.size()), tag.data(), static_cast<int>(text.size()), text.data());
    Listener listener;
    {
        // Only the copy is made under the lock; a listener may therefore log or replace itself
        // without a deadlock.
        std::lock_guard lock(listening().mutex);
        listener = listening().listener;
    }
    if (listener)
        listener(level, tag, text);
}

void listenToLog(Listener listener)
{
    std::lock_guard lock(listening().mutex);
    listening().listener = std::move(listener);
}

void logBrokenAssertion(const char* expression, const char* file, const char* function, int line)
{
    log(LogLevel::Error, "assert", std::string(file) + ":" + std::to_string(line) + " " + function + ": " + expression);
}

} // namespace engine
