// Lines for the platform log. Tests can listen.
#pragma once

#include <functional>
#include <string_view>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error };

void log(LogLevel level, std::string_view tag, std::string_view text);
void listenToLog(std::function<void(LogLevel, std::string_view tag, std::string_view text)> listener);

// Says where a promise was broken and goes on.
void logBrokenAssertion(const char* expression, const char* file, const char* function, int line);

} // namespace engine

#define ENGINE_ASSERT(expression) \
    ((expression) ? true : (engine::logBrokenAssertion(#expression, __FILE__, __func__, __LINE__), false))
