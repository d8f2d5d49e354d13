#pragma once

#include <cstdint>
#include <string_view>

// The number behind a tag name of the layout files and tables; 0 for any other name.
std::int32_t String2TAG(std::string_view name);
