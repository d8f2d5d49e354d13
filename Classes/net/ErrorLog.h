#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The form body of an error report: quotes are taken out, the rest is escaped and cut to what a request holds.
std::string errorLogBody(std::int64_t accountUnique, int gameServer, std::string_view report);
