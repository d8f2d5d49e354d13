/*
 * Checks that text::format fills printf-style placeholders from typed arguments, leaves one it
 * can't fill as it was written, and limits the length of its result, and that text::cut counts
 * bytes without splitting a character.
 */
#include "lib/TextFormat.h"

namespace {

TEST(TextFormat, FillsWhatTranslatorsWrite)
{
    // 12.25 is an exact tie and goes to the even digit, 12.2. The precision in %.2s counts bytes,
    // and "é" takes both.
    const struct {
        std::string made, expected;
    } cases[] = {
        {text::format("Lv.%d %s", 12, "Ann"), "Lv.12 Ann"},
        {text::format("%02d:%02d", 7, std::uint8_t{5}), "07:05"},
        {text::format("%lld/%ld/%u", std::int64_t{-9'000'000'000}, 3L, 4'000'000'000u), "-9000000000/3/4000000000"},
        {text::format("+%.1f%%", 12.25f), "+12.2%"},
        {text::format("%2$s: %1$d", 4, std::string("left")), "left: 4"},
        {text::format("%c%c %x", 'a', 0x20AC, -1), "a€ ffffffff"},
        {text::format("%-4s|%4s|%.2s", "ab", "cd", "é!"), "ab  |  cd|é"},
        {text::format("%s", static_cast<const char*>(nullptr)), ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.made, c.expected);
}

TEST(TextFormat, AWrongFormatIsShownAndReadsNothing)
{
    // A wrong placeholder doesn't stop the others: "%d %d" with one argument still fills the
    // first.
    const struct {
        std::string made, expected;
    } cases[] = {
        {text::format("%s has %d", 5, "x"), "%s has %d"},
        {text::format("%d %d", 1), "1 %d"},
        {text::format("%9$s %n %*d 100%", "x"), "%9$s %n %*d 100%"},
        {text::format("%f", 1), "%f"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.made, c.expected);
    EXPECT_EQ(text::format("%999999999d", 1).size(), 256u);
    EXPECT_LE(text::format("%.999999999f", 1e300).size(), 640u);
    EXPECT_LE(text::format("%s%s", std::string(20000, 'a'), std::string(20000, 'b')).size(), 16u * 1024);
}

TEST(TextFormat, CutKeepsWholeCharacters)
{
    // The emoji takes bytes 2 to 5, so a limit of four leaves just the "a".
    EXPECT_EQ(text::cut("a😀b", 4), "a");
    EXPECT_EQ(text::cut("a😀b", 5), "a😀");
    EXPECT_EQ(text::cut("abc", 9), "abc");
}

}
