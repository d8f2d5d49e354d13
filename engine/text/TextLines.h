// Breaks a text into lines: at line ends, at blanks, and between characters where there is no other way.
#pragma once

#include "engine/text/Font.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextLine {
    std::size_t first = 0; // characters
    std::size_t last = 0; // one behind
    float width = 0; // blanks at a break don't count
    bool endsParagraph = false;
};

std::u32string toCharacters(std::string_view utf8);

// Width 0: free. The first line may have less room than the others, with other words before it already.
std::vector<TextLine> breakLines(const Font* font, const std::u32string& text, float width);
std::vector<TextLine> breakLines(const Font* font, const std::u32string& text, float width, float firstRoom);

} // namespace engine
