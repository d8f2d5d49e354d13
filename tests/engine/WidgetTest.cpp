/*
 * These tests drive menus, tables, scroll panels, pages, edit boxes and buttons as a finger would,
 * by handing touches straight to the dispatcher in game coordinates. Callbacks write what they
 * hear into logs, and most tests compare such a log with the expected sequence. For tables, one
 * helper serves as both source and delegate, and the fixture turns the visible cells into short
 * texts of index and position. No window is opened; frames are run only where something has to
 * happen later.
 */
#include "EngineTest.h"
#include "engine/action/Actions.h"
#include "engine/widget/Menu.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"

#include <cmath>

using namespace engine;

namespace {

using Log = std::vector<std::string>;

class WidgetTest : public EngineTest {
protected:
    void press(Point at) { dispatcher().touchBegan(0, at); }
    void move(Point to) { dispatcher().touchMoved(0, to); }
    void release(Point at) { dispatcher().touchEnded(0, at); }
    void tap(Point at) { press(at), release(at); }

    // The anchor at the lower left makes the item cover 0 to 100 both ways. Items added one after
    // the other therefore overlap, and the log tells which of them was hit.
    RefPtr<SpriteItem> addItem(Node* menu, const std::string& name, Size size = {100, 100})
    {
        auto picture = Node::create();
        picture->setContentSize(size);
        auto item = SpriteItem::create(picture, nullptr, nullptr, [this, name](Node*) { log.push_back(name); });
        item->setAnchor(0, 0);
        menu->add(item);
        return item;
    }

    RefPtr<Scene> scene = showScene();
    Log log;
};

TEST_F(WidgetTest, AMenuHitsItsTopmostUsableItemAndSwallowsOnlyThen)
{
    auto below = Menu::create();
    auto menu = Menu::create();
    scene->add(below), scene->add(menu);
    addItem(below, "below");
    addItem(menu, "first");
    auto second = addItem(menu, "second");

    // The taps give "second", then "first" once the upper item is disabled, then "below" once the
    // whole menu is hidden. The press that slides off gives nothing.
    tap({50, 50});
    second->setEnabled(false);
    tap({50, 50});
    menu->setVisible(false);
    tap({50, 50});
    press({50, 50}), release({500, 50}); // slid off
    menu->setVisible(true), menu->setScale(0); // shown, but no finger can be on it
    tap({50, 50});
    EXPECT_EQ(log, (Log{"second", "first", "below", "below"}));
}

TEST_F(WidgetTest, AnItemMayCloseThePopupThatItStandsIn)
{
    auto popup = Node::create();
    auto menu = Menu::create();
    scene->add(popup), popup->add(menu);
    auto item = addItem(menu, "");
    const WeakPtr<Node> seen(popup);
    item->setCallback([&](Node* sender) {
        // Takes the popup out of the scene and then drops the last reference the test holds, while
        // the item inside it is still calling. The parents must stay reachable until the callback
        // is done.
        popup->detach();
        popup = nullptr;
        log.push_back(sender->parent()->parent() == seen.get() ? "whole" : "torn");
    });
    // With these gone, only the popup keeps the menu and its item alive.
    menu = nullptr, item = nullptr;
    tap({50, 50});
    EXPECT_EQ(log, Log{"whole"});
    // The popup may live on until the end of the touch, but not past the next frame.
    frame();
    EXPECT_FALSE(seen);
}

// A list of numbered rows, 100 high.
struct Rows : TableSource, TableDelegate {
    int cellCount(TableView*) override { return count; }
    Size cellSize(TableView*, int) override { return {200, 100}; }
    RefPtr<TableCell> cellAt(TableView* view, int index) override
    {
        ++asked;
        // Takes a cell that has scrolled out of view, if there is one, before a new one is made.
        auto cell = view->dequeue();
        if (!cell)
            cell = TableCell::create();
        cell->setTag(index);
        return cell;
    }
    void cellPressed(TableView*, TableCell* cell) override { log.push_back("press " + std::to_string(cell->index())); }
    void cellReleased(TableView*, TableCell* cell) override
    {
        log.push_back("release " + std::to_string(cell->index()));
    }
    void cellTouched(TableView*, TableCell* cell) override { log.push_back("touch " + std::to_string(cell->index())); }

    int count = 10;
    int asked = 0;
    Log log;
};

class TableTest : public WidgetTest {
protected:
    TableTest()
    {
        table->setDelegate(&rows);
        scene->add(table);
    }
    Log shown() const
    {
        // Adds the table's offset to the cell's place in the content, which gives its height above
        // the window's lower edge. With ten rows, row 0 lies at 900, and at offset -700 it reads
        // "0@200".
        Log all;
        for (const TableCell* cell : table->cells())
            all.push_back(
                std::to_string(cell->index()) + "@" + std::to_string(std::lround(cell->y() + table->offset().y)));
        return all;
    }

    // Must stand before the table, whose creation is given its address; the table is also
    // destroyed first.
    Rows rows;
    RefPtr<TableView> table = TableView::create(&rows, {200, 300});
};

TEST_F(TableTest, OnlyVisibleRowsAreBuiltFromTheRightEnd)
{
    // A window of 300 shows three of the ten rows, and no more are asked for.
    EXPECT_EQ(rows.asked, 3);
    EXPECT_EQ(shown(), (Log{"0@200", "1@100", "2@0"}));
    table->setOffset({0, 0});
    EXPECT_EQ(shown(), (Log{"7@200", "8@100", "9@0"}));
    table->setFillOrder(FillOrder::BottomUp);
    EXPECT_EQ(shown(), (Log{"0@0", "1@100", "2@200"}));
}

TEST_F(TableTest, ATapTouchesARowAndADragOnlyReleasesIt)
{
    tap({50, 250});
    // A move of 7 still counts as a tap, while 40 in the next line is a drag: that row is released
    // but not touched.
    press({50, 150}), move({50, 157}), release({50, 157});
    press({50, 150}), move({50, 190}), release({50, 190});
    EXPECT_EQ(
        rows.log, (Log{"press 0", "release 0", "touch 0", "press 1", "release 1", "touch 1", "press 1", "release 1"}));
    table->setTouchEnabled(false);
    tap({50, 250});
    EXPECT_EQ(rows.log.size(), 8u);
}

TEST_F(TableTest, OffsetsOutsideTheRangeStayUntilADrag)
{
    // Ten rows allow offsets from -700 to 0. Code may go beyond that; a drag brings the table back
    // into the range.
    table->setOffset({0, 1000});
    frames(5);
    EXPECT_EQ(table->offset().y, 1000);
    press({50, 150}), move({50, 190}), release({50, 190});
    frames(10);
    EXPECT_EQ(table->offset().y, 0);

    rows.count = 5;
    table->reloadKeepingOffset();
    EXPECT_EQ(table->offset().y, 0);
    table->setOffset({0, -700});
    // Five rows are 500 high, so the lowest offset is now 300 - 500 = -200, and a reload that
    // keeps the offset still has to limit it.
    table->reloadKeepingOffset();
    EXPECT_EQ(table->offset().y, -200);
    rows.count = 2; // fits: the rows hang from the top
    table->reloadKeepingOffset();
    EXPECT_EQ(shown(), (Log{"0@200", "1@100"}));
}

TEST_F(TableTest, GrowsWithoutHidingItsFirstRow)
{
    for (const int before : {0, 2, 9}) {
        SCOPED_TRACE(before);
        rows.count = before;
        table->reload();
        rows.count = 10;
        table->reloadKeepingOffset();
        EXPECT_EQ(shown(), (Log{"0@200", "1@100", "2@0"}));
    }
    // Moves row 2 to the top, at offset -500. Two more rows make the content 200 higher, so the
    // offset has to become -700 for the same rows to stay in view.
    table->setOffset(table->offset() + Point{0, 200});
    rows.count = 12;
    table->reloadKeepingOffset();
    EXPECT_EQ(shown(), (Log{"2@200", "3@100", "4@0"}));
}

TEST_F(TableTest, AReloadFromARowsOwnActionLeavesNoOldAction)
{
    int reloads = 0;
    // The three visible cells come due in the same frame. The first reload must end the actions of
    // the other two, and a cell that is used again must not bring its old one along.
    for (TableCell* cell : table->cells())
        cell->run(sequence({wait(0.1f), call([&] { ++reloads, table->reload(); })}));
    auto bar = Node::create();
    // A node that is no cell goes into the scrolled content and survives the reload.
    table->add(bar, 1000);
    frames(10);
    EXPECT_EQ(reloads, 1);
    EXPECT_EQ(shown(), (Log{"0@200", "1@100", "2@0"}));
    EXPECT_EQ(bar->parent(), table->content());
}

TEST_F(TableTest, AButtonScrolledOutOfTheListIsNotHit)
{
    auto menu = Menu::create();
    table->cell(2)->add(menu); // at 0..100
    addItem(menu, "hit");
    tap({50, 50});
    // Row 2 moves down by 50 and now covers -50 to 50. The tap at -20 is on the button but outside
    // the window, the one at 20 is inside both.
    table->setOffset({0, -750}); // the row's lower half is cut off
    tap({50, -20});
    tap({50, 20});
    EXPECT_EQ(log, (Log{"hit", "hit"}));
}

TEST_F(TableTest, ADeadSourceCountsAsNone)
{
    {
        // Source and delegate die at the end of this block while the table still has them set. The
        // tap and the reload afterwards must not reach them.
        Rows other;
        table->setSource(&other);
        table->setDelegate(&other);
    }
    tap({50, 250});
    table->reload();
    EXPECT_TRUE(table->cells().empty());
    EXPECT_EQ(table->scrollSize().height, 0);
}

TEST_F(WidgetTest, AScrollPanelShowsItsTopAndFindsItsChildren)
{
    auto panel = ScrollPanel::create({200, 300});
    auto child = Panel::create({200, 100});
    panel->add(child, 0, 7);
    // Children are looked up and removed through the panel itself, although it scrolls them.
    EXPECT_EQ(panel->childByTag(7), child);
    panel->removeByTag(7);
    EXPECT_EQ(child->parent(), nullptr);
    panel->setInnerSize({200, 1000});
    // 300 - 1000 = -700 puts the upper edge of the content at the top of the window.
    EXPECT_EQ(panel->offset().y, -700);
    panel->setInnerSize({0, 0}); // never smaller than the window
    EXPECT_EQ(panel->offset().y, 0);
}

TEST_F(WidgetTest, PageTurnsAreToldInALaterFrameUnchangedOnesToo)
{
    auto pages = PageView::create({400, 300});
    for (int i = 0; i < 3; ++i)
        pages->addPage(Panel::create({400, 300}));
    scene->add(pages);
    // Lets the callback turn the page once more from inside itself and then stop, as each turn
    // leads to another call.
    int budget = 2;
    pages->setTurned([&](PageView* sender) {
        log.push_back(std::to_string(sender->currentPage()));
        if (--budget > 0)
            sender->scrollTo(1, 0);
    });
    pages->scrollTo(0, 0);
    EXPECT_TRUE(log.empty());
    frames(5);
    EXPECT_EQ(log, (Log{"0", "1"}));
    EXPECT_EQ(pages->page(1)->x(), 0);

    // A drag of 250 across a page 400 wide is enough for the next page; the later one of 50 is
    // not.
    press({300, 100}), move({50, 100}), release({50, 100});
    frames(5);
    press({300, 100}), move({250, 100}), release({250, 100}); // too little, and there is no further page
    frames(5);
    EXPECT_EQ(log.back(), "2");
    EXPECT_EQ(pages->page(2)->x(), 0);
}

struct Typist : EditDelegate {
    void editBegan(EditBox*) override { log.push_back("began"); }
    void editChanged(EditBox*, const std::string& text) override { log.push_back(text); }
    void editEnded(EditBox*) override { log.push_back("ended"); }
    void editReturned(EditBox* box) override { log.push_back("returned " + box->text()); }
    Log log;
};

TEST_F(WidgetTest, AnEditBoxTellsWhatTheUserDoesAndNotWhatCodeDoes)
{
    Typist typist;
    auto box = EditBox::create({200, 50}, nullptr);
    box->setAnchor(0, 0);
    box->setDelegate(&typist);
    // The limit counts characters, not bytes: each Korean one takes three bytes in UTF-8, and two
    // of them still leave room for an 'a'.
    box->setMaxLength(3);
    scene->add(box);
    box->setText("한");
    tap({50, 25});
    // Reported once, as "한글a": the 'b' is over the limit, and the line end neither adds text nor
    // ends the editing.
    box->type("글ab\n");
    box->eraseLast();
    // The end is told before the return. Tapping elsewhere later gives the end alone.
    box->pressReturn();
    tap({50, 25});
    tap({500, 500}); // elsewhere
    EXPECT_EQ(typist.log, (Log{"began", "한글a", "한글", "ended", "returned 한글", "began", "ended"}));
    EXPECT_EQ(EditBox::active(), nullptr);
}

TEST_F(WidgetTest, AButtonTellsWhereTheFingerEnded)
{
    auto button = make<Button>();
    button->setContentSize({100, 100});
    button->setAnchor(0, 0);
    button->setCallback([this](Button*, ButtonEvent event) { log.push_back(std::to_string(static_cast<int>(event))); });
    scene->add(button);
    tap({50, 50});
    // x = 150 lies outside the button, so the drag gives 0, 1 and 3, where a release inside gives
    // 2 as its last event.
    press({50, 50}), move({150, 50}), release({150, 50});
    EXPECT_EQ(log, (Log{"0", "2", "0", "1", "3"}));
}

} // namespace
