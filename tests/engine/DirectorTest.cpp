/*
 * Checks the director's scene stack, fades and immediate drawing, then the application that owns
 * the loop. Scene changes are only noted when asked for and carried out by the next frame, so
 * tests alternate between requests and frames. Each Screen writes +, - or ~ with its name to a
 * shared log, which makes the order of entering, leaving and dying comparable as one string.
 */
#include "EngineTest.h"

#include "engine/action/Actions.h"
#include "engine/event/Events.h"
#include "engine/render/Renderer.h"

#include <thread>

using namespace engine;

namespace {

struct DirectorTest : EngineTest {
    // Holds a reference to the fixture and writes to its log even while dying, so no Screen may
    // outlive the fixture.
    struct Screen : Scene {
        explicit Screen(DirectorTest& t, const char* name)
            : test(t)
        {
            setName(name);
        }
        ~Screen() override { test.log += "~" + name() + " "; }
        void entered() override
        {
            Scene::entered();
            test.log += "+" + name() + " ";
        }
        void exited() override
        {
            Scene::exited();
            test.log += "-" + name() + " ";
        }
        DirectorTest& test;
    };
    RefPtr<Screen> screen(const char* name) { return make<Screen>(*this, name); }
    // Empties the log as it returns it, so each expectation sees only what happened since the last
    // one.
    std::string take() { return std::exchange(log, {}); }
    // Scenes still held by the director die here and write to the log, which as a member is
    // destroyed only after this body.
    ~DirectorTest() override { resetServices(); }
    std::string log;
};

TEST_F(DirectorTest, OnlyTheDifferenceOfAFrameCounts)
{
    director().replace(screen("a"));
    EXPECT_EQ(director().runningScene(), nullptr);
    frame();
    // Both pushes fall within one frame, so b lies in the stack without ever being entered.
    director().push(screen("b"));
    director().push(screen("c"));
    frame();
    EXPECT_EQ(take(), "+a -a +c ");
    // The stack goes from a, b, c to a, d. Since b was never entered, it dies without a -b.
    director().pop();
    director().pop();
    director().push(screen("d"));
    EXPECT_EQ(director().runningScene()->name(), "c") << "the closing scene is whole until the frame ends";
    EXPECT_EQ(director().nextScene()->name(), "d");
    frame();
    EXPECT_EQ(take(), "-c +d ~c ~b ");
    director().popToRoot();
    director().pop(); // the last one stays
    frame();
    EXPECT_EQ(take(), "-d +a ~d ");
}

TEST_F(DirectorTest, ACoveredSceneStandsStillAndGoesOn)
{
    auto a = screen("a");
    director().replace(a);
    frame();
    int runs = 0;
    // An interval of 0 runs on each frame. The frame that carries out a push still runs a, hence 2
    // + 1 = 3 runs; the one that carries out the pop still belongs to b, so two more frames add
    // just one.
    a->every("t", 0, [&](float) { ++runs; });
    a->run(moveBy(1, {100, 0}));
    frames(2);
    director().push(screen("b"));
    frames(5);
    EXPECT_EQ(runs, 3);
    const float held = a->x();
    director().pop();
    frames(2);
    EXPECT_EQ(runs, 4);
    // That one frame lasts 0.1 seconds, a tenth of the move by 100.
    EXPECT_NEAR(a->x(), held + 10, 0.01);
}

TEST_F(DirectorTest, AFadeEntersAndExitsOnceAtItsStart)
{
    director().replace(screen("a"));
    frame();
    int touches = 0;
    // The comma counts the touch and then returns false, so the listener doesn't claim it.
    dispatcher().listen(1, nullptr, {.began = [&](const Touch&) { return ++touches, false; }});
    director().replace(screen("b"), 0.5f);
    frame();
    EXPECT_EQ(take(), "+a -a +b ");
    EXPECT_EQ(director().runningScene()->name(), "b");
    dispatcher().touchBegan(0, {});
    EXPECT_EQ(touches, 0);
    // Seven frames of 0.1 seconds outlast the fade of 0.5. Until then the old scene is kept alive
    // and touches are held back.
    frames(7);
    EXPECT_EQ(take(), "~a ");
    dispatcher().touchBegan(0, {});
    EXPECT_EQ(touches, 1);

    director().push(screen("c"), 9);
    frame();
    // The fade of 9 seconds has barely begun; c still gets its full enter and exit, and then dies
    // at once.
    director().pop(); // a new switch ends the fade at once
    frame();
    EXPECT_FALSE(director().isFading());
    EXPECT_EQ(take(), "-b +c -c +b ~c ");
}

TEST_F(DirectorTest, ASceneHeldByItsOwnActionDiesWhenClosed)
{
    director().replace(screen("a"));
    frame();
    auto b = screen("b");
    // The action captures its own scene, so the two keep each other alive, and 99 seconds never
    // pass here. Closing the scene has to drop its actions, or ~b would never come.
    b->run(sequence({wait(99), call([b] {})}));
    director().push(b);
    b = nullptr;
    frame();
    director().pop();
    frames(2);
    EXPECT_EQ(take(), "+a -a +b -b +a ~b ");
}

TEST_F(DirectorTest, DrawingNowPassesNoTimeAndDestroysNothing)
{
    struct Counted : Node {
        void draw(Renderer&, const Affine&, std::uint32_t) override
        {
            ++draws;
            // Called from inside a drawing; if it were obeyed, it would recurse without end.
            director().drawNow(this); // does not nest
        }
        int draws = 0;
    };
    auto scene = screen("a");
    director().replace(scene);
    frame();
    auto popup = make<Counted>();
    scene->add(popup);
    scene->run(moveBy(1, {10, 0}));
    // Dropped at once, yet its ~ must not show in the log after drawNow, since only a real frame
    // destroys what was dropped.
    screen("dropped");
    director().drawNow(popup);
    EXPECT_EQ(popup->draws, 1);
    EXPECT_EQ(scene->x(), 0);
    EXPECT_EQ(take(), "+a ");
    frame();
    EXPECT_EQ(popup->draws, 2);
}

TEST_F(DirectorTest, WorkFromOtherThreadsRunsOnTheEnginesUnlessItsTargetIsGone)
{
    auto node = Node::create(), gone = Node::create();
    std::thread::id ranOn;
    // join makes sure both jobs are posted before gone is dropped; the frame then runs the first
    // and discards the second.
    std::thread([&] {
        app.post([&] { ranOn = std::this_thread::get_id(); }, node);
        app.post([&] { log += "called"; }, gone);
    }).join();
    gone = nullptr;
    frame();
    EXPECT_EQ(ranOn, std::this_thread::get_id());
    EXPECT_EQ(log, "");
}

TEST_F(DirectorTest, ThePictureIsAlways1280Wide)
{
    director().setFrameSize({2400, 1080});
    // The height follows from the width: 1280 * 1080 / 2400 = 576.
    EXPECT_EQ(director().visibleSize(), (Size{1280, 576}));
    EXPECT_EQ(Scene::create()->contentSize(), (Size{1280, 576}));
    director().keepWholeDesign(true); // on a desktop: in the middle of the window
    EXPECT_EQ(director().visibleSize(), (Size{1280, 720}));
    // The smaller ratio decides: 1080 / 720 = 1.5 against 1.875. That gives 1920 by 1080, with
    // (2400 - 1920) / 2 = 240 left free on each side.
    EXPECT_EQ(fitted({1280, 720}, {2400, 1080}), (Rect{240, 0, 1920, 1080}));
    EXPECT_EQ(fitted({1280, 720}, {1280, 920}), (Rect{0, 100, 1280, 720}));
}

TEST(ApplicationTest, ServicesAnswerUntilItsDestructorIsThrough)
{
    struct Program : Application {
        // The running scene has to be there still in the derived destructor; it dies after this
        // body, and its own destructor can still reach the dispatcher.
        ~Program() override { EXPECT_TRUE(director().runningScene()); }
    };
    struct Closing : Scene {
        ~Closing() override { dispatcher().dispatch("closed"); }
    };
    resetServices();
    int closed = 0;
    dispatcher().on("closed", 1, [&](void*) { ++closed; });
    {
        Program program;
        director().replace(make<Closing>());
        // Carries out the replace, so that the scene is running when the program ends.
        program.frame(0);
    }
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(director().runningScene(), nullptr);
    EXPECT_EQ(Application::instance(), nullptr);
    resetServices();
}

TEST(ApplicationTest, TheLoopStepsFromZeroAndEndsAfterTheFrame)
{
    struct Program : Application {
        bool launched() override
        {
            setFrameInterval(0.001);
            director().replace(Scene::create());
            node = Node::create();
            // The node belongs to no scene, so the test enters it itself.
            node->entered();
            node->every("t", 0, [this](float dt) {
                steps.push_back(dt);
                // Quitting lets the current frame finish but starts no other, so exactly three
                // steps are recorded.
                if (steps.size() == 3)
                    quit();
            });
            return true;
        }
        RefPtr<Node> node;
        std::vector<float> steps;
    };
    resetServices();
    Program program;
    EXPECT_EQ(program.run(), 0);
    ASSERT_EQ(program.steps.size(), 3u);
    // The first frame has no earlier one to measure from, so its step is 0.
    EXPECT_EQ(program.steps[0], 0);
    EXPECT_GT(program.steps[2], 0);
}

} // namespace
