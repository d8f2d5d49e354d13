// UTF-8 by characters. Malformed bytes count as one character each, so that every loop makes progress.
#pragma once

#include <string>
#include <string_view>

namespace engine::utf8 {

std::size_t length(std::string_view text);
std::string substring(std::string_view text, std::size_t first, std::size_t count = std::string_view::npos);
std::size_t nextSize(std::string_view text); // bytes of the first character, 0 for an empty text
char32_t decode(std::string_view& text);     // takes the first character off
std::string encode(char32_t character);
std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view text);

} // namespace engine::utf8
