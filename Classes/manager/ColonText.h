// Values in one text with colons between them: "0.5:1", "e/coin.xml:spin".
#pragma once

#include <algorithm>
#include <cstdlib>
#include <span>
#include <string>

// Nothing is left of a text with fewer fields; an apostrophe ends the last one.
inline std::string getStringByIndex(const std::string& text, int index)
{
    std::size_t start = 0;
    for (; index > 0; --index) {
        start = text.find(':', start);
        if (start == std::string::npos)
            return {};
        ++start;
    }
    return text.substr(start, text.find_first_of(":'", start) - start);
}

// Fills from the start; values beyond the fields keep what they are.
inline void getStringByFloatArray(const std::string& text, std::span<float> values)
{
    std::size_t start = 0;
    for (float& value : values) {
        if (start >= text.size())
            return;
        value = std::strtof(text.c_str() + start, nullptr);
        start = std::min(text.find(':', start), text.size()) + 1;
    }
}
