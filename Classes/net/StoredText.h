// Settings that hold a text say so when they have none.
#pragma once

#include <string_view>

inline constexpr const char* kNoData = "there is no data.";

inline bool hasData(std::string_view stored)
{
    return !stored.empty() && stored != kNoData;
}
