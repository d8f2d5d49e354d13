/*
 * Decodes UTF-8 into characters and breaks them into lines of index ranges with measured widths. A
 * Breaker splits the text at line ends and fills each paragraph greedily, going back to the last
 * allowed break when a visible character passes the room. The room and the continued state apply
 * to the first line alone; endLine then sets the full width for those after it.
 */
#include "engine/text/TextLines.h"

#include "engine/base/Utf8.h"
#include "engine/text/FontFace.h"

namespace engine {

namespace {

constexpr float kTolerance = 0.01f; // a text must fit into its own measured width

// Scripts written without blanks between words.
bool isIdeographic(char32_t c)
{
    return (c >= 0x2e80 && c <= 0x9fff) || (c >= 0xf900 && c <= 0xfaff) || (c >= 0xff00 && c <= 0xffef)
        || (c >= 0x20000 && c <= 0x3ffff);
}

bool isClosing(char32_t c)
{
    return std::u32string_view(U"、。，．！？）」』】〉》：；,.!?):;").find(c) != std::u32string_view::npos;
}
bool isOpening(char32_t c)
{
    return std::u32string_view(U"（「『【〈《(").find(c) != std::u32string_view::npos;
}

// The order of the tests matters: between two blanks there is no break, after the last one there
// is. Closing marks don't start a line and opening marks don't end one where ideographs would
// otherwise allow a break.
bool canBreakBetween(char32_t left, char32_t right)
{
    if (isBlank(right))
        return false; // blanks stay with the line before
    if (isBlank(left))
        return true;
    return (isIdeographic(left) || isIdeographic(right)) && !isClosing(right) && !isOpening(left);
}

class Breaker {
public:
    Breaker(const Font* font, const std::u32string& text, float width, float firstRoom, bool isContinued)
        : font_(font)
        , text_(text)
        , width_(width)
        , room_(firstRoom)
        , isContinued_(isContinued)
    {
    }

    // Yields at least one line for each paragraph, so "a\n" gives two, the second empty. May run
    // once, as the lines are moved out.
    std::vector<TextLine> run()
    {
        std::size_t start = 0;
        for (;;) {
            const std::size_t end = std::min(text_.find(U'\n', start), text_.size());
            // Drops the return of a "\r\n" pair. The test end > start keeps it from looking into
            // the paragraph before.
            const bool hasReturn = end > start && end < text_.size() && text_[end - 1] == U'\r';
            breakParagraph(start, hasReturn ? end - 1 : end);
            lines_.back().endsParagraph = end < text_.size();
            if (end == text_.size())
                return std::move(lines_);
            start = end + 1;
        }
    }

private:
    void endLine(std::size_t first, std::size_t last, float width)
    {
        lines_.push_back({first, last, width, false});
        room_ = width_;
        isContinued_ = false;
    }

    // Without a font everything measures 0, so just line ends break. The first character of a line
    // has no kerning.
    float advance(std::size_t first, std::size_t i) const
    {
        if (!font_)
            return 0;
        return font_->advance(text_[i]) + (i > first ? font_->kerning(text_[i - 1], text_[i]) : 0);
    }

    // With letters of 30, a blank of 20 and width 100, "ab cd" reaches 110 at c. The line ends
    // before c with width 60, the blank not counted, and c is measured again.
    void breakParagraph(std::size_t first, std::size_t end)
    {
        float width = 0, inked = 0; // with and without blanks at the end
        std::size_t chance = first; // the last place where a line may end
        float chanceWidth = 0;
        for (std::size_t i = first; i < end; ++i) {
            if (i > first && canBreakBetween(text_[i - 1], text_[i])) {
                chance = i;
                chanceWidth = inked;
            }
            width += advance(first, i);
            if (isBlank(text_[i]))
                continue;
            // A first character wider than the line stays there, or the loop would not advance.
            // Behind other words it may move down instead.
            if (width_ > 0 && width > room_ + kTolerance && (i > first || isContinued_)) {
                const bool atWord = chance > first;
                // Without a break so far, a continued line ends empty and its word gets a full
                // line; any other line is cut before this character.
                const std::size_t next = atWord || isContinued_ ? chance : i;
                endLine(first, next, atWord || isContinued_ ? chanceWidth : inked);
                first = chance = next;
                // For next 0 this wraps around, and the loop's ++i brings it back to 0.
                i = next - 1; // measured again from the start of the new line
                width = inked = chanceWidth = 0;
                continue;
            }
            inked = width;
        }
        // The paragraph's last line counts its blanks, which a following run needs.
        endLine(first, end, width);
    }

    const Font* font_;
    const std::u32string& text_;
    float width_;
    float room_;
    bool isContinued_;
    std::vector<TextLine> lines_;
};

} // namespace

std::u32string toCharacters(std::string_view utf8)
{
    std::u32string characters;
    characters.reserve(utf8.size());
    while (!utf8.empty())
        characters.push_back(utf8::decode(utf8));
    return characters;
}

std::vector<TextLine> breakLines(const Font* font, const std::u32string& text, float width)
{
    return Breaker(font, text, width, width, false).run();
}

// Less room than the width marks the first line as continued.
std::vector<TextLine> breakLines(const Font* font, const std::u32string& text, float width, float firstRoom)
{
    return Breaker(font, text, width, firstRoom, firstRoom < width).run();
}

} // namespace engine
