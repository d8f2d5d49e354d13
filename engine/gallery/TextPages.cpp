/*
 * Fills the gallery's text pages: alignment, sizes, wrapping, rich text and bitmap fonts. Most
 * samples are framed by an outline computed from the size that the label reports, so a wrong
 * measurement shows as text that leaves its box or does not fill it. A size may be read only once
 * the text is laid out, which RichText does here in an explicit layout call.
 */
#include "engine/gallery/Pages.h"
#include "engine/gallery/Pictures.h"
#include "engine/render/DrawingNodes.h"
#include "engine/text/RichText.h"

namespace gallery {

using namespace engine;

void showAlignment(Node& page)
{
    const HAlign columns[] = {HAlign::Left, HAlign::Center, HAlign::Right};
    const VAlign rows[] = {VAlign::Top, VAlign::Center, VAlign::Bottom};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            // The middles are 270 apart across and 160 down, which leaves 30 between the boxes of
            // 240 x 130.
            const Point middle{180 + static_cast<float>(column) * 270, 540 - static_cast<float>(row) * 160};
            outline(page, {middle.x - 120, middle.y - 65, 240, 130});
            put(page, Label::create("Aligned text\nof two lines", {}, 22, {240, 130}, columns[column], rows[row]),
                middle);
        }
    float y = 620;
    for (const float size : {12.f, 16.f, 20.f, 24.f, 32.f, 48.f}) {
        auto label = Label::create("Agjpqy " + std::to_string(static_cast<int>(size)), {}, size);
        label->setAnchor(0, 0);
        // Steps down by the label's own height before placing it, because the anchor is its lower
        // left corner. The larger the text, the larger the step, with 18 between the boxes.
        y -= label->height() + 18;
        outline(page, {940, y, label->width(), label->height()}, {90, 160, 255, 160});
        put(page, label, {940, y});
    }
}

void showWrapping(Node& page)
{
    static constexpr const char* kTexts[] = {
        "Words go to the next line at blanks; anextremelylongwordthatfitsnowhere breaks between its letters.",
        "한국어 문장은 띄어쓰기에서 줄을 바꾸고, 긴 문장도 상자 안에 머무릅니다.",
        "日本語の文字の間には空白がないので、どこでも改行できます。「点」は行の頭に立ちません。",
        "Ends of lines:\nunix,\r\nand with a return.\n\nOne empty line above.",
    };
    float x = 60;
    for (const char* text : kTexts) {
        // A height of 0 leaves it open: lines break at 260 and the label grows as tall as its text
        // needs.
        auto label = Label::create(text, {}, 24, {260, 0});
        // Anchored at the top left, so the columns start level at 600 whatever their number of
        // lines, and the box reaches down to 600 less the height.
        label->setAnchor(0, 1);
        put(page, label, {x, 600});
        outline(page, {x, 600 - label->height(), 260, label->height()});
        x += 295;
    }
    auto tinted = put(page, Label::create("Colour and opacity", {}, 40), {300, 150});
    tinted->setColor({250, 180, 60});
    tinted->setOpacity(150);
    put(page, Label::create("Rotated", {}, 40), {900, 150})->setRotation(-12);
}

void showRichText(Node& page)
{
    auto rich = RichText::create();
    // The width stays fixed at 500 so that the text wraps. The height given as 0 comes out of the
    // layout and is read for the outline afterwards.
    rich->setAdaptSize(false);
    rich->setContentSize({500, 0});
    auto icon = Sprite::create(kBall);
    // Brings the ball of 64 points down to 28, close to the size of the words around it.
    icon->setScale(28.f / 64);
    const auto text = [&](const char* words, Color3 color, float size = 24) {
        rich->append(make<RichTextElement>(1, color, std::uint8_t{255}, words, "", size));
    };
    text("Bring the ", {});
    text("golden crown", {255, 200, 60}, 34);
    text(" of the northern king ", {});
    rich->append(make<RichNodeElement>(2, Color3{}, std::uint8_t{255}, icon));
    // The return and line feed together should make one line break, not two.
    text(" back to the town hall before the third bell.\r\nReward: ", {});
    text("1,200", {120, 220, 120});
    text(" coins.", {});
    rich->layout();
    put(page, rich, {350, 470});
    outline(page, {100, 470 - rich->height() / 2, 500, rich->height()});

    // No size is set here, so the outline shows the one that the layout finds for the two pieces.
    auto single = RichText::create();
    single->append(make<RichTextElement>(1, Color3{255, 120, 120}, std::uint8_t{255}, "Own ", "", 24.f));
    single->append(make<RichTextElement>(1, Color3{120, 120, 255}, std::uint8_t{255}, "size", "", 24.f));
    single->layout();
    put(page, single, {900, 470});
    outline(page, {900 - single->width() / 2, 470 - single->height() / 2, single->width(), single->height()});

    // The font file holds the ten digits and no other characters.
    auto digits = BitmapLabel::create(kBitmapFont, "0123456789");
    put(page, digits, {350, 200});
    outline(page, {350 - digits->width() / 2, 200 - digits->height() / 2, digits->width(), digits->height()});
    auto tinted = put(page, BitmapLabel::create(kBitmapFont, "4096"), {900, 200});
    tinted->setColor({255, 200, 60});
    tinted->setScale(3);
}

} // namespace gallery
