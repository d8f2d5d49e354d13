/*
 * Finds and masks listed words in a text, ignoring the case of ASCII letters. Two separate lists
 * exist, each created on first use; load and add store the words in lower case, and check and
 * replace search a lowered copy of the text for them.
 */
#include "manager/FxWordFilter.h"

#include "engine/storage/Files.h"

#include <algorithm>

namespace {

// Changes only A to Z and keeps the length, so a position in the result is the same position in
// the original; replace depends on that.
std::string lowered(std::string_view text)
{
    std::string result(text);
    for (char& c : result)
        if (c >= 'A' && c <= 'Z')
            c = static_cast<char>(c - 'A' + 'a');
    return result;
}

} // namespace

CFxWordFilter& CFxWordFilter::instanceBadWordChat()
{
    static CFxWordFilter filter;
    return filter;
}

CFxWordFilter& CFxWordFilter::instanceBadWordNickName()
{
    static CFxWordFilter filter;
    return filter;
}

void CFxWordFilter::initialize()
{
    lowerWords_.clear();
}

void CFxWordFilter::load(const std::string& file)
{
    const std::string text = engine::files().readText(file);
    std::size_t start = 0;
    // Steps over CR and LF together; min keeps start inside the text when a CR is its last
    // character.
    for (std::size_t end; (end = text.find('\r', start)) != std::string::npos; start = std::min(end + 2, text.size()))
        add(text.substr(start, end - start));
}

int CFxWordFilter::add(const std::string& word)
{
    if (word.empty())
        return -1;
    lowerWords_.push_back(lowered(word));
    return static_cast<int>(lowerWords_.size());
}

bool CFxWordFilter::check(std::string_view text) const
{
    const std::string lower = lowered(text);
    return std::any_of(lowerWords_.begin(), lowerWords_.end(),
        [&lower](const std::string& word) { return lower.find(word) != std::string::npos; });
}

std::string CFxWordFilter::replace(std::string_view text) const
{
    std::string result(text);
    // The search runs on this unmasked copy, so words that overlap are both found although the
    // first is already starred in result.
    const std::string lower = lowered(text);
    for (const std::string& word : lowerWords_)
        for (std::size_t at = lower.find(word); at != std::string::npos; at = lower.find(word, at + word.size()))
            result.replace(at, word.size(), word.size(), '*');

    // No length shows: longer runs shrink to three.
    for (std::size_t at = 0; (at = result.find("****", at)) != std::string::npos;)
        result.erase(at, 1);
    return result;
}
