/*
 * Checks that a word filter finds its words inside running text, whatever their case, replaces
 * them with asterisks, and reads further words from a file.
 */
#include "manager/FxWordFilter.h"
#include "TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(FxWordFilterTest, MasksEveryWordWhereverItStands)
{
    CFxWordFilter filter;
    for (const char* word : {"bad", "ab", "bc", "**", "욕"})
        EXPECT_GT(filter.add(word), 0);
    EXPECT_EQ(filter.add(""), -1);

    struct Case {
        const char* name;
        const char* text;
        const char* masked;
    };
    // Masks count bytes, so the single Korean letter gives three asterisks. Touching masks form
    // one run of at most three, which is why the nine letters of badbadbad give three as well.
    for (const Case& c : {
             Case{"clean", "good day", "good day"},
             Case{"twice", "BaD bad", "*** ***"},
             Case{"inside a longer word", "xbadge", "x***ge"},
             Case{"overlapping words", "abc", "***"},
             Case{"no length shows", "badbadbad", "***"},
             Case{"short ones keep theirs", "xab", "x**"},
             Case{"typed asterisks", "*****", "***"},
             Case{"another alphabet", "a욕b", "a***b"},
         }) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(filter.replace(c.text), c.masked);
        EXPECT_EQ(filter.check(c.text), std::string(c.text) != c.masked);
    }
}

TEST(FxWordFilterTest, LoadsTheLinesThatAreComplete)
{
    TemporaryFolder folder;
    // The word three has no line ending and is not taken, and initialize drops old, so the last
    // check finds neither.
    folder.write("words.txt", "one\r\n\r\nTwo\r\nthree");
    CFxWordFilter filter;
    filter.add("old");
    filter.initialize();
    filter.load(folder / "words.txt");
    filter.load(folder / "missing.txt");
    EXPECT_TRUE(filter.check("ONE"));
    EXPECT_TRUE(filter.check("two"));
    EXPECT_FALSE(filter.check("three old"));
}
