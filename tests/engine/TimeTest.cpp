// Timers and actions: what runs when, and what may happen meanwhile.
#include "EngineTest.h"

#include "engine/action/Actions.h"
#include "engine/event/Events.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

// The node belongs to no scene, so the constructor enters it by hand; timers and actions of a node
// that is not entered take no time. Callbacks add letters to the log, which then shows what ran
// and in which order.
struct TimeTest : EngineTest {
    TimeTest()
        : node(Node::create())
    {
        node->entered();
    }
    RefPtr<Action> mark(char c)
    {
        return call([this, c] { log += c; });
    }
    RefPtr<Node> node;
    std::string log;
};

// --- Timers

TEST_F(TimeTest, NothingRunsInTheFrameThatScheduledIt)
{
    // Each letter stands for one place to schedule from: a posted function, an action, a timer and
    // a touch. The timers have interval 0 and so are due in each frame.
    const auto schedule = [this](const char* name) { node->every(name, 0, [this, name](float) { log += name; }); };
    app.post([=] { schedule("p"); });
    node->run(call([=] { schedule("a"); }));
    node->once("timer", 0, [=](float) { schedule("t"); });
    dispatcher().listen(1, node, {.began = [=](const Touch&) { return schedule("i"), false; }});
    dispatcher().touchBegan(0, {});
    frame();
    EXPECT_EQ(log, "");
    frame();
    // The four may run in any order, so only the length is compared.
    EXPECT_EQ(log.size(), 4u) << log;
}

TEST_F(TimeTest, RepeatsAreAdditionalRuns)
{
    int runs = 0;
    // Interval 0, delay 0.5 and one repeat. With frames of 0.2 the delay is over in the third, at
    // 0.6; the repeat follows in the fourth, and then the timer is gone.
    scheduler().times(node, "t", 0, 0.5f, 1, [&](float) { ++runs; });
    const int expected[] = {0, 0, 1, 2, 2};
    for (int e : expected) {
        frame(0.2);
        EXPECT_EQ(runs, e);
    }
    EXPECT_FALSE(node->isScheduled("t"));
}

TEST_F(TimeTest, IntervalsKeepTheirRateAndLongFramesRunOnce)
{
    int runs = 0;
    float sum = 0;
    node->every("t", 1, [&](float dt) { ++runs, sum += dt; });
    // Ten seconds in small steps. Rounding may push the last run past the end, which would cost
    // one run and about one second of the sum.
    frames(300, 1.0 / 30);
    EXPECT_NEAR(runs, 10, 1);
    EXPECT_NEAR(sum, 10, 1.01);
    runs = 0;
    // Seven intervals pass at once but give one run, and the short frame after it shows that the
    // others are not made up for.
    frame(7.5);
    EXPECT_EQ(runs, 1);
    frame(0.1);
    EXPECT_EQ(runs, 1);
}

TEST_F(TimeTest, ReschedulingKeepsTheElapsedTimeOfEveryButNotOfOnce)
{
    // Both timers are set anew before each frame of 0.1. The repeating one still comes due at 0.5
    // and 1.0; the single one starts from zero each time and never gets there.
    for (int i = 0; i < 10; ++i) {
        node->every("every", 0.5f, [&](float) { log += 'e'; });
        node->once("once", 0.5f, [&](float) { log += 'o'; });
        frame(0.1);
    }
    EXPECT_EQ(log, "ee");
}

TEST_F(TimeTest, ACallbackMayReplaceOrCancelItself)
{
    const auto big = std::make_shared<std::string>("still here");
    node->every("t", 0, [&, big](float) {
        // Replaces the callback that is just running. The line after it reads what that callback
        // captured, so the old one must stay alive until it returns. Its successor runs a frame
        // later and cancels itself.
        node->every("t", 0, [&](float) { node->cancel("t"), log += '2'; });
        log += *big == "still here" ? '1' : '?';
    });
    frames(4);
    EXPECT_EQ(log, "12");
    EXPECT_EQ(big.use_count(), 1) << "a cancelled callback lets go of what it held";
}

TEST_F(TimeTest, NodesTakeTimeOnlyWhileEnteredAndNotPaused)
{
    auto child = Node::create();
    node->every("n", 0, [&](float) { log += 'n'; });
    child->every("c", 0, [&](float) { log += 'c'; });
    child->run(sequence({wait(0.1f), mark('a')}));
    frame();
    EXPECT_EQ(log, "n");
    // Adding the child to an entered node enters it. Its action spends the first frame beginning,
    // so 'a' comes in the second, before that frame's 'c'.
    node->add(child);
    node->pause(); // not its children
    frames(2);
    EXPECT_EQ(log, "ncac");
    node->exited();
    node->entered();
    frame();
    EXPECT_EQ(log, "ncacc") << "still paused";
    node->resume();
    // Without clean-up the child keeps its timer. It is silent for the frame it spends outside and
    // goes on once it is back.
    child->detach(false);
    frame();
    node->add(child);
    frame();
    EXPECT_EQ(log, "ncaccnnc");
}

TEST_F(TimeTest, ADroppedTargetIsNeverCalled)
{
    struct Delegate : Trackable { };
    auto delegate = std::make_unique<Delegate>();
    auto other = Node::create();
    other->entered();
    // A target need not be a node, only Trackable. This one dies before the first frame.
    scheduler().every(delegate.get(), "d", 0, [&](float) { log += 'd'; });
    // The second target dies during a frame, while its own timer is due in that same frame.
    node->once("t", 0, [&](float) { other = nullptr; });
    other->every("o", 0, [&](float) { log += 'o'; });
    delegate = nullptr;
    frames(3);
    EXPECT_EQ(log, "");
}

// --- Actions

TEST_F(TimeTest, TheFirstStepIsTheBeginningHoweverLongTheFrame)
{
    node->run(moveTo(1, {100, 0}));
    // The first step only sets the start, so these 30 seconds are not counted. The next 0.25 moves
    // a quarter of the way.
    frame(30);
    EXPECT_EQ(node->x(), 0);
    frame(0.25);
    EXPECT_EQ(node->x(), 25);
    frame(30);
    EXPECT_EQ(node->x(), 100);
    EXPECT_EQ(node->runningActions(), 0u);
}

TEST_F(TimeTest, ALateFrameCompletesEveryPartInOrder)
{
    node->run(sequence({mark('a'), wait(0.1f), mark('b'), moveTo(0.1f, {5, 5}), hide(),
        repeat(sequence({mark('r'), wait(0.1f)}), 3), mark('c'), wait(10)}));
    frame();
    EXPECT_EQ(log, "a");
    // The parts up to 'c' last 0.5 in all, so one step passes through them, including three rounds
    // of the repeat. The final wait of 10 keeps the sequence running.
    frame(5);
    EXPECT_EQ(log, "abrrrc");
    EXPECT_EQ(node->position(), (Point{5, 5}));
    EXPECT_FALSE(node->visible());
}

TEST_F(TimeTest, SurplusTimeGoesToTheNextRound)
{
    node->run(forever(moveBy(1, {100, 0})));
    frame(0);
    // 7 * 0.75 = 5.25 rounds of 100 each. If the rest of a round were lost, each would take two
    // frames and x would reach only 375.
    frames(7, 0.75);
    EXPECT_NEAR(node->x(), 525, 0.01);
}

TEST_F(TimeTest, ARoundWithoutLengthComesOnceAFrame)
{
    int rounds = 0;
    // Such a round uses up no time, so one frame could otherwise repeat it without end.
    node->run(forever(sequence({call([&] { ++rounds; }), wait(0.f)})));
    frames(3);
    EXPECT_EQ(rounds, 3);
}

TEST_F(TimeTest, ACurveThatOvershootsEndsItsPartsOnlyAtItsEnd)
{
    const auto parts = [this] { return sequence({moveBy(1, {10, 0}), mark('e')}); };
    // The same parts run bare, inside together() and inside repeat(), as each of these has to pass
    // on the difference between a value of 1 and the real end.
    for (const auto& action : {parts(), together({parts()}), repeat(parts(), 1)}) {
        log.clear();
        node->setPosition(0, 0);
        node->run(easeElasticOut(action));
        frame();
        // 39 steps reach 0.975, just before the end; two more go past it.
        frames(39, 1.0 / 40); // some of them fall where the curve crosses 1
        EXPECT_EQ(log, "");
        frames(2, 1.0 / 40);
        EXPECT_EQ(log, "e");
        EXPECT_NEAR(node->x(), 10, 0.01);
    }
}

TEST_F(TimeTest, MovesAddUp)
{
    node->run(moveBy(1, {100, 0}));
    node->run(moveBy(1, {0, 50}));
    node->run(repeat(moveBy(0.5f, {10, 0}), 2));
    frame(0);
    // 1.2 seconds finish all three moves. Since each adds its own share instead of setting a
    // position, x becomes 100 + 2 * 10.
    frames(3, 0.4);
    EXPECT_NEAR(node->x(), 120, 0.01);
    EXPECT_NEAR(node->y(), 50, 0.01);
}

TEST_F(TimeTest, StopComesOnEveryEndButNotBeforeTheStart)
{
    struct Shake : IntervalAction {
        explicit Shake(std::string& l)
            : IntervalAction(1)
            , log(l)
        {
        }
        // The copy writes to the same log, as it takes over the reference.
        RefPtr<Action> clone() const override { return make<Shake>(log); }
        void step(float) override { }
        void stop() override { IntervalAction::stop(), log += 's'; }
        std::string& log;
    };
    const auto shake = [this] { return make<Shake>(log); };
    node->run(shake());
    node->stopAll();
    EXPECT_EQ(log, "") << "it never began";
    // The wait without length is over within the first frame, so the shake has begun when
    // stopAll() comes.
    node->run(sequence({wait(0.f), shake()}));
    frame();
    node->stopAll();
    EXPECT_EQ(log, "s") << "early";
    // The shake ends at 1 while its partner waits until 2. The group is therefore still there at
    // the clean-up below, which must not stop the finished shake again.
    node->run(together({shake(), wait(2)}));
    frame();
    frame(1.5);
    EXPECT_EQ(log, "ss") << "normal";
    node->run(easeExpIn(shake()));
    frame();
    node->cleanup();
    EXPECT_EQ(log, "sss") << "clean-up";
    node->run(shake());
    frame();
    node = nullptr;
    frame();
    EXPECT_EQ(log, "sss") << "not on destruction";
}

TEST_F(TimeTest, AStepMayStripOrCloseItsNode)
{
    struct Case {
        const char* name;
        std::function<void(Node*)> deed;
    };
    const Case cases[] = {
        {"stop all", [](Node* n) { n->stopAll(); }},
        {"removed", [](Node* n) { n->detach(); }},
        {"parent emptied", [](Node* n) { n->parent()->removeAll(); }},
        {"tag", [](Node* n) { n->stopTagged(3); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        log.clear();
        auto child = Node::create();
        node->add(child);
        // The deed runs inside four nested actions. After it, none of them may go on: not to 'x'
        // next in line, 'y' beside it or 'z' after the group.
        auto inner = repeat(sequence({callWithNode(c.deed), mark('x')}), 2);
        auto action = sequence({together({inner, forever(mark('y'))}), mark('z')});
        action->setTag(3);
        child->run(action);
        // Leaves the child to the tree, so a deed that removes it also takes it from its owner in
        // the middle of a step.
        child = nullptr;
        frames(3);
        EXPECT_EQ(log, "");
    }
}

TEST_F(TimeTest, ActionsStartedByActionsBeginInTheNextFrame)
{
    auto later = Node::create();
    node->add(later);
    // Gives the node a running action, so that it already takes part in the frame in which 'x' is
    // added.
    later->run(wait(9));
    node->run(call([&] { later->run(mark('x')); }));
    frame();
    EXPECT_EQ(log, "");
    frame();
    EXPECT_EQ(log, "x");
}

TEST_F(TimeTest, ClonesAreDeepAndKeepTheirTag)
{
    auto original = sequence({moveBy(1, {10, 0}), together({fadeOut(1), mark('x')})});
    original->setTag(4);
    // Two copies run at once on one node. If they shared inner actions, they would disturb each
    // other's progress; separate ones give two marks and 2 * 10 of movement.
    node->run(original->clone());
    node->run(original->clone());
    EXPECT_TRUE(node->actionTagged(4));
    frames(25);
    EXPECT_EQ(log, "xx");
    EXPECT_NEAR(node->x(), 20, 0.01);
    EXPECT_EQ(node->opacity(), 0);
    EXPECT_FALSE(node->actionTagged(4));
}

TEST_F(TimeTest, BlinkingEndsAsItBegan)
{
    for (const bool visible : {true, false}) {
        node->setVisible(visible);
        node->run(blink(1, 5));
        // Stops about halfway through, where the blinking may have the node in either state;
        // stopping has to restore the first one.
        frames(4, 0.17);
        node->stopAll();
        EXPECT_EQ(node->visible(), visible);
    }
}

} // namespace
