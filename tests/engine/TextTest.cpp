/*
 * These tests check line breaking, label sizes, glyph lookup, rich text layout and bitmap fonts
 * without depending on a particular font. Expected widths are measured with unboxed labels, and
 * heights are multiples of the font's line height, so the numbers hold for whatever font the
 * system supplies. An empty font name asks for that system font. Broken and missing files are
 * tried as well, since a font may have to fall back or fail to open.
 */
#include "EngineTest.h"
#include "TemporaryFolder.h"
#include "engine/render/Texture.h"
#include "engine/storage/Files.h"
#include "engine/text/RichText.h"

#include <cmath>

using namespace engine;

namespace {

class TextTest : public EngineTest { };

TEST_F(TextTest, LinesBreakWhereReadersExpectIt)
{
    const auto font = Font::openOrSystem({}, 20);
    ASSERT_TRUE(font);
    // A label without a box takes its natural width, which makes it the ruler for the boxes below.
    const auto widthOf = [](const std::string& text) { return Label::create(text, {}, 20)->width(); };
    // Each case gives a box as wide as its widest text. With room for five m's, "a mmmmmmmm"
    // becomes "a", "mmmmm" and "mmm", hence 3. Empty text still counts as one line.
    const struct {
        const char* name;
        std::string text;
        std::string widest; // what must just fit
        int lines;
    } cases[] = {
        {"nothing", "", "a", 1},
        {"fits exactly", "hello world", "hello world", 1},
        {"at a blank", "hello world", "hello wor", 2},
        {"blanks hang over the edge", "world      hello", "world", 2},
        {"unix and windows", "a\nb\r\nc", "abc", 3},
        {"an end makes an empty line", "a\n", "abc", 2},
        {"a word too long", "mmmmmmmm", "mmmm", 2},
        {"a long word starts on its own line", "a mmmmmmmm", "mmmmm", 3},
        {"without blanks between words", "日本語日本語", "日本語", 2},
        {"no line starts with a full stop", "日本語。", "日本語", 2},
        {"narrower than a character", "mmm", ".", 3},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // The box height of 0 leaves the height free, so it can follow from the number of lines.
        const auto label = Label::create(c.text, {}, 20, {widthOf(c.widest), 0});
        EXPECT_EQ(label->lineCount(), c.lines);
        EXPECT_EQ(label->height(), font->lineHeight() * static_cast<float>(c.lines));
    }
}

TEST_F(TextTest, SizesAreFinalAfterEverySetter)
{
    const auto label = Label::create("some words", {}, 20);
    const Size small = label->contentSize();
    EXPECT_EQ(small.width, std::ceil(small.width));
    label->setFontSize(40);
    // Glyph sizes are rounded, so doubling the font size need not double the width exactly; 1.9
    // leaves room for that.
    EXPECT_GT(label->width(), small.width * 1.9f);
    label->setBox({100, 0});
    EXPECT_EQ(label->width(), 100);
    EXPECT_GE(label->lineCount(), 2);
    // With both sides given, the box is the content size even though 10 is too low for the text.
    label->setBox({100, 10});
    EXPECT_EQ(label->contentSize(), (Size{100, 10}));
    // An empty box brings back the natural size, which must match the first measurement with
    // nothing left over from the steps between.
    label->setBox({});
    label->setFontSize(20);
    EXPECT_EQ(label->contentSize(), small);
}

TEST_F(TextTest, AFontTellsWhichCharactersItHas)
{
    EXPECT_FALSE(Font::open("missing.ttf", 20));
    TemporaryFolder folder;
    folder.write("broken.ttf", "no font at all");
    EXPECT_FALSE(Font::open(folder / "broken.ttf", 20));

    const auto label = Label::create("", folder / "broken.ttf", 20); // goes on with the system's
    EXPECT_TRUE(label->glyph(u'A').hasPicture);
    EXPECT_GT(label->glyph(u' ').width, 0);
    EXPECT_FALSE(label->glyph(u' ').hasPicture);
    // U+E000 lies in Unicode's private use area. A character the font lacks has neither picture
    // nor extent.
    const GlyphInfo missing = label->glyph(u'\xe000');
    EXPECT_TRUE(!missing.hasPicture && missing.width == 0 && missing.height == 0);
}

TEST_F(TextTest, RichTextWrapsItsRunsAndNodesAtItsWidth)
{
    const auto run = [](const char* text, float size = 20.f) {
        return make<RichTextElement>(1, Color3{}, std::uint8_t{255}, text, "", size);
    };
    const float line = Font::openOrSystem({}, 20)->lineHeight();
    const float words = Label::create("some words", {}, 20)->width();

    auto text = RichText::create();
    text->append(run("some words"));
    text->layout();
    EXPECT_EQ(text->contentSize(), (Size{words, line})) << "adapts to its content";

    text->setAdaptSize(false);
    // Five units more than the first run needs: it fits, but the next word has to wrap.
    text->setContentSize({words + 5, 0});
    text->append(run(" and more\r\nend"));
    auto icon = Node::create();
    icon->setContentSize({words, 10});
    text->append(make<RichNodeElement>(1, Color3{}, std::uint8_t{255}, icon));
    text->layout();
    EXPECT_EQ(text->height(), 3 * line + 10) << "some words, and more, end, the icon";
    text->append(run("\nlast"));
    text->layout();
    EXPECT_EQ(text->height(), 4 * line + 10) << "grows with what is added later";
}

TEST_F(TextTest, ABitmapFontNeedsItsPicture)
{
    // The description names its picture, but no such picture exists yet, so the first create fails
    // although the .fnt file can be read.
    TemporaryFolder folder;
    folder.write("digits.fnt",
        "info face=\"Some Font\" size=20\ncommon lineHeight=24 base=20\npage id=0 file=\"digits.png\"\n"
        "char id=49 x=0 y=0 width=10 height=20 xoffset=0 yoffset=2 xadvance=12 page=0\n"
        "kerning first=49 second=49 amount=-2\n");
    const std::string file = folder / "digits.fnt";
    EXPECT_FALSE(BitmapLabel::create(file, "1"));
    EXPECT_FALSE(BitmapLabel::create("missing.fnt", "1"));
    textures().put(folder / "digits.png", Image::fromPixels(10, 20, PixelFormat::A8, std::vector<std::uint8_t>(200)));
    const auto label = BitmapLabel::create(file, "11?1");
    ASSERT_TRUE(label);
    // The height is the lineHeight of 24. Three ones advance 3 * 12 = 36, so 32 shows that the
    // unlisted '?' takes no room and that the kerning of -2 counts.
    EXPECT_EQ(label->contentSize(), (Size{32, 24}));
}

} // namespace
