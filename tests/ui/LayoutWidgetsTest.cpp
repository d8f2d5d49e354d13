/*
 * Checks the widgets that layouts are made of, from scroll bars and touch overlays to long texts,
 * pages, nine-slice pictures and a wide place that can be dragged. The fixture is itself the data
 * source of the tables, with cells of 100 by 50 and a row count that takes effect on reload.
 * Touches go through the dispatcher as press, move and release, and the tests then read offsets,
 * pages or the labels collected from the node tree.
 */
#include "TemporaryFolder.h"
#include "engine/EngineTest.h"
#include "engine/event/NotificationCenter.h"
#include "ui/BaseTextTableView.h"
#include "ui/CustomPageView.h"
#include "ui/CustomParallaxNode.h"
#include "ui/CustomRichText.h"
#include "ui/CustomScale9GridSprit.h"
#include "ui/CustomTableView.h"

using namespace engine;

namespace {

class LayoutWidgetsTest : public EngineTest, public TableSource {
protected:
    int cellCount(TableView*) override { return rows; }
    Size cellSize(TableView*, int) override { return {100, 50}; }
    RefPtr<TableCell> cellAt(TableView*, int) override { return CustomTableViewCell::create(); }

    void press(Point at) { dispatcher().touchBegan(0, at); }
    void move(Point to) { dispatcher().touchMoved(0, to); }
    void release(Point at) { dispatcher().touchEnded(0, at); }
    void drag(Point from, Point to) { press(from), move(to), release(to); }

    // All labels below a node, from the top line down.
    static std::vector<std::string> lines(const Node* node)
    {
        std::vector<const Label*> labels;
        collect(node, labels);
        // Heights within a point of each other count as one line, and the stable sort then keeps
        // the order of the tree.
        std::stable_sort(labels.begin(), labels.end(),
            [](const Label* a, const Label* b) { return a->toWorld({}).y > b->toWorld({}).y + 1; });
        std::vector<std::string> texts;
        for (const Label* label : labels)
            texts.push_back(label->text());
        return texts;
    }
    static void collect(const Node* node, std::vector<const Label*>& labels)
    {
        if (const auto* label = dynamic_cast<const Label*>(node))
            labels.push_back(label);
        for (const auto& child : node->children())
            collect(child, labels);
    }

    RefPtr<Scene> scene = showScene();
    int rows = 8;
};

TEST_F(LayoutWidgetsTest, TheScrollBarShowsWhereTheListStands)
{
    const auto view = CustomTableView::create(this, {100, 200});
    scene->add(view);
    view->LaunchScrollBar(ScrollBar::create(view));
    const ScrollBar* bar = view->getScrollBar();
    const Node* thumb = bar->childNamed("SCROLLBAR");

    struct Case {
        const char* name;
        float offset;
        float top;
        float length;
    };
    // Eight rows make 400 points behind a window of 200, so the thumb is 200 * 200 / 400 = 100
    // long. At -100, 100 points lie above the window: 100 * 200 / 400 plus a margin of 2 gives 52.
    // At the end it stops 2 short of the edge, 100 + 98 = 198. Pulling past either end shortens
    // it, down to 0 but not below.
    for (const Case& c : {
             Case{"first row", -200, 2, 100},
             Case{"in between", -100, 52, 100},
             Case{"last row", 0, 100, 98},
             Case{"pulled past the top", -220, 2, 90},
             Case{"pulled past the end", 20, 110, 88},
             Case{"pulled far away", 500, 350, 0},
         }) {
        SCOPED_TRACE(c.name);
        view->setOffset({0, c.offset});
        // The bar shifts against the offset, so the sum of both stays at the window's height.
        EXPECT_FLOAT_EQ(bar->y() + c.offset, 200) << "stays with the window";
        EXPECT_FLOAT_EQ(-thumb->y(), c.top);
        EXPECT_FLOAT_EQ(thumb->height(), c.length);
    }
    rows = 0;
    view->reload();
    EXPECT_FALSE(thumb->visible());
}

TEST_F(LayoutWidgetsTest, TheScrollBarComesWithTheFinger)
{
    const auto view = CustomTableView::create(this, {100, 200});
    scene->add(view);
    view->LaunchScrollBar(ScrollBar::create(view));
    const ScrollBar* bar = view->getScrollBar();
    EXPECT_FALSE(bar->visible());
    press({10, 10});
    frames(4);
    EXPECT_TRUE(bar->visible());
    EXPECT_EQ(bar->opacity(), 255);
    dispatcher().touchCancelled(0);
    frames(9);
    EXPECT_FALSE(bar->visible());

    // A bar needs a single direction, so none is made for a view that scrolls both ways.
    view->setDirection(ScrollDirection::Both);
    EXPECT_FALSE(ScrollBar::create(view));
}

TEST_F(LayoutWidgetsTest, TheChatOverlaysWidgetsHearTouchesBeforeTheScreens)
{
    std::vector<std::string> heard;
    const auto table = CustomNotificationTableView::create(this, {100, 200});
    const auto box = CustomNotificationEditBox::create({100, 200}, nullptr);
    scene->add(table), scene->add(box);
    box->setAnchor(0, 0);
    table->setActionEvent(), box->setActionEvent();
    const auto listen = [&](const char* name) {
        TouchListener listener;
        listener.swallow = true;
        listener.began = [&heard, name](const Touch&) { return heard.push_back(name), true; };
        return listener;
    };
    // The lock stands ahead of the screen and swallows the touch. The table scrolls all the same,
    // so it hears the touch before the lock and lets it pass on.
    dispatcher().listen(-1, scene, listen("lock"));
    dispatcher().listen(scene, listen("screen"));
    drag({50, 50}, {50, 90});
    EXPECT_EQ(heard, std::vector<std::string>{"lock"});
    EXPECT_GT(table->offset().y, -200) << "it scrolled";
    press({50, 50}), release({50, 50});
    EXPECT_TRUE(box->isEditing());
}

TEST_F(LayoutWidgetsTest, ALongTextIsReadFromItsFirstRow)
{
    const auto view = BaseTextTableView::create(300, 100);
    scene->add(view);
    struct Case {
        const char* text;
        std::vector<std::string> rows;
    };
    // A //n ends a row: at the end of the text it opens no further one, and two together leave an
    // empty row between.
    for (const Case& c : {
             Case{"one//ntwo//nthree", {"one", "two", "three"}},
             Case{"one//n", {"one"}},
             Case{"one//n//ntwo", {"one", "", "two"}},
             Case{"plain", {"plain"}},
         }) {
        view->setString(c.text);
        EXPECT_EQ(lines(view), c.rows) << c.text;
    }
    view->setLineHeight(40);
    view->setString("1//n2//n3//n4//n5");
    EXPECT_EQ(view->getTableView()->scrollSize().height, 200);
    EXPECT_EQ(lines(view).front(), "1");
}

TEST_F(LayoutWidgetsTest, PagesTurnAfterAHundredPoints)
{
    const auto view = CustomPageView::create();
    view->setContentSize({400, 100});
    scene->add(view);
    for (int i = 0; i < 3; ++i)
        view->addPage(Node::create());
    std::string log;
    // Character 20 is the r of right or the l of left, so the log shows the turns in order.
    for (const char* name : {"nc_page_scrolled_to_right", "nc_page_scrolled_to_left"})
        notifications().observe(scene, name, [&log, name](Object*) { log += name[20]; });
    Point before;
    // The notification carries a place as the content size of a node. It is where the touch stood
    // before the move, 200 and 50, not where it went.
    notifications().observe(scene, "nc_pageview_on_touch_moved", [&before](Object* place) {
        const Size size = dynamic_cast<Node&>(*place).contentSize();
        before = {size.width, size.height};
    });

    const auto turn = [&](float dx) {
        drag({200, 50}, {200 + dx, 50});
        frames(5);
        return view->currentPage();
    };
    // A page turns from 100 points on. Each call starts from the page the one before it left, so
    // the order of these lines matters.
    EXPECT_EQ(turn(-99), 0);
    EXPECT_EQ(turn(-100), 1);
    EXPECT_EQ(turn(99), 1);
    EXPECT_EQ(turn(-150), 2);
    EXPECT_EQ(turn(-150), 2) << "there is no further one";
    EXPECT_EQ(view->page(2)->x(), 0);
    EXPECT_EQ(turn(100), 1);
    EXPECT_EQ(log, "rrl");
    EXPECT_EQ(before, (Point{200, 50}));
}

TEST_F(LayoutWidgetsTest, CustomRichTextCutsWhereTheRoomEnds)
{
    const auto rich = CustomRichText::create();
    scene->add(rich);
    rich->SetCustom(true);
    rich->setAdaptSize(false);
    // Room is given in letters measured here, so the test does not depend on the font: 4.2 letters
    // hold four.
    const float letter = Label::create("m", "", 20)->width();
    const auto laidOut = [&](const std::string& text, float letters) {
        rich->removeAllElement();
        rich->setContentSize({letter * letters, 500});
        rich->append(CustomRichElementText::create(0, {255, 0, 0}, 200, text, "", 20));
        rich->formatText();
        return lines(rich);
    };
    using Lines = std::vector<std::string>;
    EXPECT_EQ(laidOut("mmmm", 5), (Lines{"mmmm"}));
    EXPECT_EQ(laidOut("mmmmmmmm", 4.2f), (Lines{"mmmm", "mmmm"}));
    EXPECT_EQ(laidOut("mm\r\nm\r\n", 5), (Lines{"mm", "m"}));
    EXPECT_EQ(laidOut("mmm", 0.5f), (Lines{"m", "m", "m"})) << "too narrow for a single letter";
    // Each broken byte takes a line of its own, so the cutting moves on even where no letter can
    // be read.
    EXPECT_EQ(laidOut("m\xff\xff", 0.1f).size(), 3u) << "broken text comes to an end too";
}

TEST_F(LayoutWidgetsTest, NineSlicesKeepTheirCorners)
{
    const auto texture =
        Texture::create(*Image::fromPixels(60, 60, PixelFormat::RGBA8888, std::vector<std::uint8_t>(60 * 60 * 4, 255)));
    const auto sprite = Sprite::create();
    // The second pass has to replace the nine pieces of the first, not add to them.
    for (const float width : {500.f, 200.f}) // built anew
        CustomScale9GridSprit::setTexture(sprite, texture, width, 100, 20);
    EXPECT_EQ(sprite->contentSize(), (Size{200, 100}));
    EXPECT_EQ(sprite->childCount(), 9u);
    const Node* top = sprite->childNamed("scale9-1");
    // Corners of 20 leave 160 by 60 for the middle, stretched from 20 by 20: 8 times across and 3
    // times up. Pieces are numbered row by row from the top left.
    EXPECT_EQ((Point{top->scaleX(), top->scaleY()}), (Point{8, 1}));
    EXPECT_EQ(sprite->childNamed("scale9-3")->scaleY(), 3);
    EXPECT_EQ(sprite->childNamed("scale9-0")->boundingBox(), (Rect{0, 80, 20, 20}));
    EXPECT_EQ(sprite->childNamed("scale9-8")->boundingBox(), (Rect{180, 0, 20, 20}));

    CustomScale9GridSprit::setTexture(sprite, texture, 40, 100, 20);
    // Two corners of 20 use up the width of 40, so the middle column of three pieces is left out.
    EXPECT_EQ(sprite->childCount(), 6u) << "no room between the corners";
}

TEST_F(LayoutWidgetsTest, AWidePlaceIsDraggedAsFarAsItReaches)
{
    const auto place = CustomParallaxNode::create();
    place->setWidth(2000);
    scene->add(place);
    struct Case {
        float dx;
        float x;
    };
    // A place 2000 wide on a screen of 1280 can go from 0 to -720. Each drag goes on from the
    // last: -300 - 900 is held at -720, and 100 back gives -620.
    for (const Case& c : {Case{50, 0}, Case{-300, -300}, Case{-900, -720}, Case{100, -620}}) {
        drag({640, 300}, {640 + c.dx, 300});
        EXPECT_EQ(place->x(), c.x);
    }
    place->setEnableDrag(false);
    drag({640, 300}, {600, 300});
    EXPECT_EQ(place->x(), -620);
}

} // namespace
