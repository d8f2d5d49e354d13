/*
 * Fills a given page node with running samples: actions on sprites, menu items, buttons and text
 * boxes, scrolling views, and animated figures. Each function builds its nodes, puts them at fixed
 * coordinates and hooks up callbacks that report through a label on the same page. The functions
 * don't depend on one another and can run in any order. What they build hangs on the page, except
 * the row source of the tables, which has to outlive them.
 */
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/gallery/Pages.h"
#include "engine/gallery/Pictures.h"
#include "engine/widget/Menu.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"

namespace gallery {

using namespace engine;

void showActions(Node& page)
{
    struct Sample {
        const char* name;
        RefPtr<Action> action;
    };
    // Pairs a motion with its way back. The samples repeat for ever, so a one-way move would drift
    // off its place after a few rounds.
    const auto there = [](RefPtr<Action> out, RefPtr<Action> back) { return sequence({out, back}); };
    const Sample samples[] = {
        {"moveBy", there(moveBy(1, {60, 0}), moveBy(1, {-60, 0}))},
        {"scaleTo", there(scaleTo(1, 1.5f), scaleTo(1, 1))},
        {"rotateBy", rotateBy(2, 360)},
        {"skewTo", there(skewTo(1, 30, 0), skewTo(1, 0, 0))},
        {"fadeOut, fadeIn", there(fadeOut(1), fadeIn(1))},
        {"tintTo", there(tintTo(1, {80, 80, 255}), tintTo(1, {}))},
        {"blink", blink(2, 4)},
        {"easeExpIn", there(easeExpIn(moveBy(1, {60, 0})), moveBy(1, {-60, 0}))},
        {"easeElasticOut", there(easeElasticOut(scaleTo(1, 1.4f)), scaleTo(1, 1))},
        {"frames",
            frames({SpriteFrame::create(textures().find(kArrow), {0, 0, 64, 64}),
                       SpriteFrame::create(textures().find(kBall), {0, 0, 64, 64})},
                0.5f)},
        {"together", together({rotateBy(2, 180), there(moveBy(1, {0, 30}), moveBy(1, {0, -30}))})},
        {"hide, show, place", sequence({wait(0.5f), hide(), wait(0.5f), show(), wait(0.5f)})},
    };
    int i = 0;
    for (const Sample& sample : samples) {
        // Four samples to a row, 310 apart, with rows 170 apart going down. Sample 5 gets column 1
        // and row 1, so it stands at (460, 370) with its name at (460, 300).
        const Point place{150 + static_cast<float>(i % 4) * 310, 540 - static_cast<float>(i / 4) * 170};
        put(page, Sprite::create(kArrow), place)->run(forever(sample.action));
        caption(page, sample.name, {place.x, place.y - 70});
        ++i;
    }
}

void showButtons(Node& page)
{
    Label* heard = caption(page, "press something", {640, 120}, 28);
    auto menu = put(page, Menu::create(), {});
    for (int i = 0; i < 3; ++i) {
        // Called three times per item, so that each state has a node of its own. The insets give
        // the start and size of the middle part, not four margins: a picture 48 wide keeps 16 on
        // the left, stretches 16 and keeps 48 - 16 - 16 = 16 on the right.
        const auto picture = [](const char* file) {
            auto slice = NineSlice::create(file, {16, 16, 16, 16});
            slice->setContentSize({220, 70});
            return slice;
        };
        // The callback holds a bare pointer to the label, so the label has to live as long as the
        // item. It reads the tag when pressed, which is why the tag may be set afterwards.
        auto item = SpriteItem::create(picture(kPanel), picture(kPressed), picture(kDisabled),
            [heard](Node* sender) { heard->setText("item " + std::to_string(sender->tag())); });
        item->setTag(i);
        item->setSelected(i == 1);
        item->setEnabled(i != 2);
        put(*menu, item, {250, 560 - static_cast<float>(i) * 90});
        static constexpr const char* kNames[] = {"normal", "selected", "disabled"};
        put(*item, Label::create(kNames[i], {}, 24), {110, 35}, 1);
    }

    auto button = Button::create(kPanel, kPressed, kDisabled);
    button->setNineSlice(true, {16, 16, 16, 16});
    button->setContentSize({220, 70});
    button->setCallback([heard](Button*, ButtonEvent event) {
        // Indexed by the value of the event, so the names must keep the order and number of the
        // ButtonEvent values.
        static constexpr const char* kEvents[] = {"began", "moved", "ended", "cancelled"};
        heard->setText(std::string("button ") + kEvents[static_cast<int>(event)]);
    });
    put(page, button, {640, 560});
    put(*button, Label::create("button", {}, 24), {110, 35});
    put(page, ImageView::create(kStar), {640, 440});
    caption(page, "image view", {640, 375});

    const char* const texts[] = {"typed text", "", "secret"};
    for (int i = 0; i < 3; ++i) {
        auto box = EditBox::create({260, 50}, kPanel);
        box->setFont({}, 22);
        box->setPlaceholder("placeholder");
        box->setPassword(i == 2);
        box->setText(texts[i]);
        put(page, box, {1020, 560 - static_cast<float>(i) * 90});
    }
}

namespace {

// Has no state, so one object can serve several tables at once.
class Rows : public TableSource {
public:
    int cellCount(TableView*) override { return 50; }
    // Rows 0, 3, 6 and so on are 70 high, the others 50. The 50 rows make 17 * 70 + 33 * 50 = 2840
    // in all, far more than the 400 a table shows.
    Size cellSize(TableView*, int index) override { return {300, index % 3 ? 50.f : 70.f}; }
    // Builds a new cell on each call and takes none back from the view. The height comes from
    // cellSize, so the picture and the table agree on it.
    RefPtr<TableCell> cellAt(TableView* view, int index) override
    {
        const Size size = cellSize(view, index);
        auto cell = TableCell::create();
        auto back =
            put(*cell, NineSlice::create(index % 3 ? kPanel : kPressed, {16, 16, 16, 16}), {150, size.height / 2});
        // Centred and 4 smaller than the cell, which leaves 2 free on each side and a gap of 4
        // between neighbouring rows.
        back->setContentSize({size.width - 4, size.height - 4});
        caption(*cell, "row " + std::to_string(index), {150, size.height / 2}, 22);
        return cell;
    }
};

} // namespace

void showLists(Node& page)
{
    // Static because the tables get its address and go on asking for rows after this function has
    // returned.
    static Rows rows;
    for (const bool isTopDown : {true, false}) {
        const float x = isTopDown ? 60 : 400;
        auto table = put(page, TableView::create(&rows, {300, 400}), {x, 180});
        table->setFillOrder(isTopDown ? FillOrder::TopDown : FillOrder::BottomUp);
        // Comes after the fill order, so that the rows are laid out with the order already set.
        table->reload();
        outline(page, {x - 1, 179, 302, 402});
        caption(page, isTopDown ? "first row on top" : "first row at the bottom", {x + 150, 150});
    }

    auto panel = put(page, ScrollPanel::create({200, 400}), {740, 180});
    // 900 of content in a window 400 high leaves 500 to scroll. The nine pictures stand 100 apart
    // from 850 down to 50, so both ends keep a margin of 50.
    panel->setInnerSize({200, 900});
    for (int i = 0; i < 9; ++i)
        put(*panel, Sprite::create(i % 2 ? kBall : kStar), {100, 850 - static_cast<float>(i) * 100});
    outline(page, {739, 179, 202, 402});
    caption(page, "scroll panel", {840, 150});

    auto pages = put(page, PageView::create({260, 400}), {980, 180});
    for (int i = 0; i < 3; ++i) {
        auto sheet = Panel::create({260, 400});
        put(*sheet, ColorLayer::create({static_cast<std::uint8_t>(60 + i * 60), 80, 120, 255}, {260, 400}), {});
        caption(*sheet, "page " + std::to_string(i), {130, 200}, 36);
        pages->addPage(sheet);
    }
    caption(page, "page view", {1110, 150});
}

void showArmatures(Node& page)
{
    // Loaded before the loop, since the figures are then created by name alone.
    armatures().load(kFigure);
    float x = 320;
    for (const char* motion : {"walk", "wink", "walk"}) {
        // Without a figure the caption still appears and the next motion keeps its place.
        if (auto figure = Armature::create("walker")) {
            figure->play(motion);
            // x takes the values 320, 640 and 960, so only the third figure is mirrored, by its
            // negative horizontal scale.
            figure->setScale(x > 900 ? -1.4f : 1.4f, 1.4f);
            put(page, figure, {x, 400});
        }
        caption(page, motion, {x, 180});
        x += 320;
    }
}

} // namespace gallery
