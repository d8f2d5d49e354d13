// The font library's side of a font; shared by the files of this folder only.
#pragma once

#include "engine/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <cstdint>
#include <unordered_map>
#include <vector>

namespace engine {

struct Font::Face {
    struct Measure {
        bool exists = false;
        float advance = 0;
        float width = 0;
        float height = 0;
    };

    ~Face() { FT_Done_Face(ft); }
    const Measure& measure(char32_t character);
    bool setSize(float size);

    std::shared_ptr<const std::vector<std::uint8_t>> bytes; // read by the library for as long as it lives
    FT_Face ft = nullptr;
    std::unordered_map<char32_t, Measure> measures;
};

constexpr bool isBlank(char32_t c)
{
    return c == ' ' || c == '\t' || c == 0xa0 || c == 0x3000;
}

// Characters that steer and have no shape of their own.
constexpr bool isInvisible(char32_t c)
{
    return (c < 0x20 && c != '\t') || (c >= 0x200b && c <= 0x200f) || (c >= 0xfe00 && c <= 0xfe0f) || c == 0xfeff;
}

} // namespace engine
