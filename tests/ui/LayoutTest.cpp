/*
 * Builds screens from small layout descriptions and checks where elements land, which tags they
 * get and how they answer touches. build stores a description under a fresh name and has the
 * layout code create it below a parent of 1280 by 720; tests then look elements up by the numbers
 * behind their tag names. The action button tests go on from there: make hangs a recorder on one
 * button, and touches sent to the dispatcher come back as a string of event digits.
 */
#include "ui/ScreenKit.h"

#include "engine/text/Label.h"
#include "ui/CustomTableView.h"

#include <pugixml.hpp>

namespace {

using engine::Point;
using engine::Size;

class Layouts : public ScreenKit {
protected:
    // Builds elements below a parent of the design's size.
    Node* build(const std::string& elements)
    {
        const std::string name = "test" + std::to_string(++count_) + ".xml";
        layout(name, elements);
        const auto parent = Node::create();
        parent->setContentSize({1280, 720});
        scene_->add(parent);
        layouts().createLayer(parent, name);
        return parent;
    }

    Layouts()
    {
        engine::director().replace(scene_);
        app->frame(0);
    }

    engine::RefPtr<engine::Scene> scene_ = engine::Scene::create();

private:
    int count_ = 0;
};

TEST_F(Layouts, AlignedBoxes)
{
    struct Case {
        const char* attributes;
        int x, y, w, h;
    };
    // Places are centres. A box 100 wide at the right edge lies at 1280 - 50 = 1230, and half of
    // 51 is cut to 25, so the top one lies at 720 - 25 = 695. Fractions are dropped towards zero,
    // so 10 with an offset of -10.5 ends at 0. An absent size means the parent's, an absent place
    // its middle.
    const Case cases[] = {
        {"layout_hAlignment='right' w='100' h='40'", 1230, 360, 100, 40},
        {"layout_vAlignment='top' w='60' h='51'", 640, 695, 60, 51},
        {"layout_vAlignment='bottom' x='7' h='51'", 640, 25, 1280, 51}, // without a width the place counts for nothing
        {"layout_hAlignment='left' layout_vAlignment='bottom' w='9' h='9'", 4, 4, 9, 9},
        {"", 640, 360, 1280, 720},
        {"x='10' w='-1'", 10, 360, 1280, 720},
        {"x='10' y='20' w='30' h='40' offsetx='-10.5' offsety='5'", 0, 25, 30, 40},
        {"x='' w='30' h='40'", 0, 360, 30, 40},
    };
    const auto parent = Node::create();
    parent->setContentSize({1280, 720});
    for (const Case& c : cases) {
        SCOPED_TRACE(c.attributes);
        pugi::xml_document document;
        document.load_string(("<SPRITE " + std::string(c.attributes) + "/>").c_str());
        int x = 0, y = 0, w = 0, h = 0;
        layouts().getPositionSize(parent, document.first_child(), x, y, w, h);
        EXPECT_EQ(x, c.x);
        EXPECT_EQ(y, c.y);
        EXPECT_EQ(w, c.w);
        EXPECT_EQ(h, c.h);
    }
}

TEST_F(Layouts, TextsComeFromTheStringTable)
{
    const std::string known = ui::words("ui.not.yet.support");
    // An empty text would also match a label that shows nothing, and the comparison below would
    // prove little.
    ASSERT_FALSE(known.empty());
    // What stands before @+id/ is dropped and the key behind it is looked up. The bitmap label's
    // @+id/x comes out as written, and a label whose font cannot be found is not made at all.
    Node* root = build(R"(
        <LABEL tag="TAG_TEXT_1" text="lost @+id/ui.not.yet.support" fontSize="20"/>
        <LABELBM tag="TAG_TEXT_2" text="@+id/x" font="f/BM_Gold_36.fnt"/>
        <LABELBM tag="TAG_TEXT_3" text="x" font="missing.fnt"/>
        <LABEL tag="tag_text_1" text="hidden" visible="nope"/>
        <NOTHING/>)");
    EXPECT_EQ(ui::textAt(root, {9000}), known);
    EXPECT_EQ(ui::textAt(root, {9001}), "@+id/x");
    EXPECT_FALSE(ui::find(root, {9002}));
    EXPECT_FALSE(ui::find(root, {0})->visible()) << "an unknown tag is 0";
}

TEST_F(Layouts, OtherRegionsHaveTheirOwnPlaces)
{
    const char* elements =
        R"(<DIALOG tag="TAG_DLG_1" x="5" y="5" ex="50" ey="60"/><DIALOG tag="TAG_DLG_2" x="5" y="5" ex="50"/>)";
    hub->setRegionString("ko");
    EXPECT_EQ(ui::find(build(elements), {10000})->position(), (Point{5, 5}));
    // For eu, ex and ey replace x and y, but only when both are given: the second dialog has no ey
    // and stays at 5, 5.
    hub->setRegionString("eu");
    Node* root = build(elements);
    EXPECT_EQ(ui::find(root, {10000})->position(), (Point{50, 60}));
    EXPECT_EQ(ui::find(root, {20000})->position(), (Point{5, 5}));
}

TEST_F(Layouts, ButtonsCarryTheSumOfTheirTags)
{
    Node* root = build(R"(
        <MENU tag="TAG_MENU_3"><MENUITEMIMAGE tag="TAG_BUTTON_CLOSE" normalImage="icon.png"/></MENU>
        <MENU tag="TAG_MENU_4"><SPRITE/></MENU><MENU tag="TAG_MENU_5"/>
        <MASKMENU tag="TAG_MENU_6"><MENUITEMSPRITE tag="TAG_BUTTON1" normalImage="Kelda/image/mask/ui_attend_wing"/></MASKMENU>
        <ACTIONBUTTON tag="TAG_MENU_7"><MENUITEMSPRITE tag="TAG_BUTTON2" normalImage="icon.png"/></ACTIONBUTTON>)");
    // A button's tag is its menu's plus its own, here 4000000 + 7001, and the sum is found twice,
    // one node inside the other.
    EXPECT_EQ(ui::find(root, {4007001, 4007001})->width(), engine::Image::sizeOf("icon.png")->width);
    EXPECT_GT(ui::find(root, {7007002, 7007002})->width(), 1);
    EXPECT_TRUE(ui::find<CustomActionButton>(root, {8007003}));
    // Menus 4 and 5 hold no button and are not made, which leaves three of the five.
    EXPECT_EQ(root->childCount(), 3u);
}

TEST_F(Layouts, APopupHasItsDialogOverADimmer)
{
    Node* root = build(R"(<MENU tag="TAG_MENU_POPUP" x="640" y="1"><MENUITEMDIALOG tag="TAG_BUTTON20" pattern="9"
        filename="Kelda/image/black_edit.png" w="400" h="300" size="10" hideAction="3"><LABEL tag="TAG_TEXT_1"/>
        </MENUITEMDIALOG></MENU>)");
    // The dialog carries the menu's tag alone, the dimmer the menu's plus the button's: 22000000 +
    // 7021. hideAction ends up as the user word of the parent.
    Node* dialog = ui::find(root, {22000000});
    EXPECT_EQ(dialog->contentSize(), (Size{400, 300}));
    EXPECT_TRUE(ui::find(dialog, {9000}));
    EXPECT_EQ(root->userWord(), 3);
    Node* dimmer = ui::find(root, {22007021});
    EXPECT_EQ(dimmer->position(), (Point{640, 360})) << "in the middle whatever the file says";
    EXPECT_LT(dimmer->z(), dialog->z());
}

TEST_F(Layouts, RowsComeFromTheirTemplates)
{
    Node* root = build(R"(
        <TABLEVIEW tag="TAG_TABLEVIEW1" w="300" h="200" layout_direction="vertical">
          <DIALOG tag="TAG_DLG_1" idx="0" w="300" h="50"><LABEL tag="TAG_TEXT_1"/></DIALOG>
          <DIALOG tag="TAG_DLG_1" idx="1" w="300" h="80"/></TABLEVIEW>
        <TABLEVIEW tag="TAG_TABLEVIEW2" w="300" h="200" layout_direction="vertical" activeScroll="false">
          <DIALOG tag="TAG_DLG_1" w="300" h="50"><LABEL tag="TAG_TEXT_1"/></DIALOG></TABLEVIEW>)");
    const auto size = [&](int table, int row) {
        return layouts().tableCellSizeForIndex(ui::find<engine::TableView>(root, {table}), row).height;
    };
    // The first table has templates for rows 0 and 1 only, so row 2 has no height. A template
    // without idx serves later rows too, as row 7 shows.
    EXPECT_EQ(size(500000, 1), 80);
    EXPECT_EQ(size(500000, 2), 0);
    EXPECT_EQ(size(510000, 7), 50);
    EXPECT_TRUE(ui::find<CustomTableView>(root, {500000})->getScrollBar());
    EXPECT_FALSE(ui::find<CustomTableView>(root, {510000})->getScrollBar());

    int filled = 0;
    auto* table = ui::fillTable(root, {510000}, 500, [&](Node& row, int index) {
        ++filled;
        ui::setText(&row, {9000}, std::to_string(index));
    });
    // A window of 200 shows four rows of 50, or parts of five, so a table of 500 rows fills at
    // most five at first.
    EXPECT_LE(filled, 5) << "only what can be seen";
    EXPECT_EQ(ui::textAt(ui::rowContent(table->cell(2)), {9000}), "2");
    EXPECT_EQ(ui::rowOf(ui::find(ui::rowContent(table->cell(3)), {9000})), 3);
}

TEST_F(Layouts, PagesAndPanels)
{
    Node* root = build(R"(
        <PAGEVIEW tag="TAG_DLG_1" w="300" h="200"><LAYOUT tag="TAG_DLG_2" count="3" w="300" h="200"><LABEL tag="TAG_TEXT_1"/></LAYOUT>
          <SPRITE/></PAGEVIEW>
        <SCROLLVIEW tag="TAG_DLG_3" w="-1" h="-1" inner_w="300" inner_h="2000" direction="vertical">
          <LAYOUT tag="TAG_DLG_4" x="5" y="1900" w="10" h="10"/></SCROLLVIEW>)");
    auto* pages = ui::find<engine::PageView>(root, {10000});
    // count turns one LAYOUT into three pages, the last with a label of its own, while the SPRITE
    // is no page.
    EXPECT_EQ(pages->pageCount(), 3);
    EXPECT_EQ(pages->currentPage(), 0);
    EXPECT_TRUE(ui::find(pages->page(2), {9000}));
    auto* panel = ui::find<engine::ScrollPanel>(root, {30000});
    // A width of -1 stands for the parent's. The view size is in the panel's own units, so the
    // scale has to be multiplied in.
    EXPECT_EQ(panel->viewSize().width * panel->scaleX(), 1280);
    EXPECT_EQ(ui::find(panel, {40000})->position(), (Point{5, 1900}));
}

TEST_F(Layouts, EditBoxesShowWhatIsTyped)
{
    Node* root = build(R"(<EDITBOX tag="TAG_EDITBOX_1" w="300" h="50" fontSize="20"/>
        <EDITBOX tag="TAG_EDITBOX_2" w="300" h="50" fontSize="20" password="" maxlength="3"/>)");
    const auto typed = [&](int tag) {
        auto* box = ui::find<engine::EditBox>(root, {tag});
        box->beginEditing();
        box->type("1234567890");
        box->pressReturn();
        app->frame(0.1);
        return ui::textAt(box, {9000});
    };
    // Without maxlength eight characters are kept; the second box keeps three and shows them as
    // asterisks.
    EXPECT_EQ(typed(6000), "12345678");
    EXPECT_EQ(typed(6001), "***");
}

// --- Action buttons

class ActionButtons : public Layouts {
protected:
    // The button is found under TAG_MENU_1 plus TAG_BUTTON1, 2000000 + 7002. The recorder appends
    // each event's number to events, so a test reads a whole press as a string such as 13. The
    // node tree owns the button, so the reference must not be used after detach.
    CustomActionButton& make(const std::string& attributes, const std::string& pictures = "normalImage='icon.png'")
    {
        Node* root = build("<ACTIONBUTTON tag='TAG_MENU_1' x='600' y='300' " + attributes
            + "><MENUITEMSPRITE tag='TAG_BUTTON1' " + pictures + "/></ACTIONBUTTON>");
        auto* button = ui::find<CustomActionButton>(root, {2007002});
        button->setActionData(
            5, nullptr, [this](int event, int, CustomActionButton*) { events += std::to_string(event); }, true);
        return *button;
    }
    void down(Point place) { engine::dispatcher().touchBegan(1, place); }
    void move(Point place) { engine::dispatcher().touchMoved(1, place); }
    void up(Point place) { engine::dispatcher().touchEnded(1, place); }

    const Point on{600, 300};
    std::string events;
};

TEST_F(ActionButtons, EveryPressEndsOnce)
{
    struct Case {
        const char* name;
        std::function<void()> run;
        const char* events;
    };
    const Case cases[] = {
        {"click", [&] { up(on); }, "13"},
        {"slides away",
            [&] {
                move(on + Point{0, 9});
                up(on);
            },
            "13"},
        {"slides a little",
            [&] {
                // 8 points on both axes, more than 11 in a straight line, still leave the press
                // going, so the slide is not measured by its length.
                move(on + Point{8, 8});
                EXPECT_EQ(events, "1");
                up(on);
            },
            "13"},
        {"held",
            [&] {
                // After a second the press repeats once, which adds the 2, and the log then closes
                // with 45 instead of 3.
                step(1.1);
                up(on);
            },
            "1245"},
        {"held and slid",
            [&] {
                step(1.1);
                move(on + Point{0, 9});
                up(on);
            },
            "1245"},
        {"taken away", [&] { engine::dispatcher().touchCancelled(1); }, "13"},
        {"lifted while buttons are off",
            [&] {
                layouts().setIsIgnoreMenuEvent(true);
                up(on);
                layouts().setIsIgnoreMenuEvent(false);
            },
            "13"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        CustomActionButton& button = make("sensitive='true'");
        events.clear();
        down(on);
        EXPECT_NE(button.childNamed("normalbtn")->scale(), 1);
        c.run();
        // Three more seconds would bring out a repeat that was still running or a second ending.
        step(3);
        EXPECT_EQ(events, c.events);
        EXPECT_EQ(button.childNamed("normalbtn")->scale(), 1);
        // Taken off so that the next case's button, at the same place, gets the touches alone.
        button.detach();
    }
}

TEST_F(ActionButtons, HoldingSpeedsUp)
{
    make("");
    down(on);
    const auto repeats = [&](double seconds) {
        events.clear();
        step(seconds);
        return std::count(events.begin(), events.end(), '2');
    };
    // The first repeats come at about 1 and 2 seconds. After more than 10 seconds there are still
    // at most 4 in 0.4 seconds, after more than 13 at least 16.
    EXPECT_EQ(repeats(0.9), 0);
    EXPECT_EQ(repeats(1.2), 2);
    repeats(8.5);
    EXPECT_LE(repeats(0.4), 4);
    repeats(2.5);
    EXPECT_GE(repeats(0.4), 16);
    up(on);
    EXPECT_EQ(repeats(1), 0);
}

TEST_F(ActionButtons, OnlyVisiblePixelsCount)
{
    for (const auto& [action, expected] : {std::pair{"1", ""}, std::pair{"2", "13"}}) {
        CustomActionButton& button =
            make("", std::string("normalImage='Kelda/image/loading.png' action='") + action + "'");
        // Two points inside the lower left corner: within the button's box, but on a see-through
        // part of the picture. Action 1 ignores a touch there, action 2 accepts it.
        const Point clearCorner = on - Point{button.width() / 2 - 2, button.height() / 2 - 2};
        events.clear();
        down(clearCorner);
        up(clearCorner);
        EXPECT_EQ(events, expected);
        button.detach();
    }
}

TEST_F(ActionButtons, DisabledOnesAreGreyAndDeaf)
{
    CustomActionButton& button = make("");
    button.setEnable(false);
    EXPECT_EQ(button.color(), (engine::Color3{100, 100, 100}));
    down(on);
    up(on);
    EXPECT_EQ(events, "");
}

}
