/*
 * Feeds touches, keys, named events and notices in by hand and checks who hears them and in what
 * order. Listeners write a mark into a shared log, and the tests compare the whole string, so an
 * extra call shows as well as a missing one. Handlers also remove nodes, drop owners and add
 * observers while they are being called. A frame is run where dropped objects have to be really
 * gone before the next step.
 */
#include "EngineTest.h"

#include "engine/action/Actions.h"
#include "engine/event/Events.h"
#include "engine/event/NotificationCenter.h"

using namespace engine;

namespace {

struct EventTest : EngineTest {
    // The base is complete at this point, with fresh services and its app, so the scene can be
    // shown from here.
    EventTest()
        : scene(showScene())
    {
    }
    // Makes a listener that claims every touch offered to it and logs its mark for each call. The
    // mark is copied into the handlers, which outlive this call; the log is reached through this.
    TouchListener claiming(char mark, bool swallow = false)
    {
        TouchListener listener;
        listener.began = [=, this](const Touch&) { return log += mark, true; };
        listener.moved = listener.ended = listener.cancelled = [=, this](const Touch&) { log += mark; };
        listener.swallow = swallow;
        return listener;
    }
    // Marks before the dash heard the beginning, those after it the end. "12-1" means that two
    // claimed the touch and one was told of its end.
    std::string tap()
    {
        log.clear();
        dispatcher().touchBegan(0, {10, 10});
        log += '-';
        dispatcher().touchEnded(0, {10, 10});
        return log;
    }
    RefPtr<Scene> scene;
    std::string log;
};

TEST_F(EventTest, TouchesReachTheTopmostFirstAndMovesFollowTheSameOrder)
{
    auto low = Node::create(), high = Node::create(), inner = Node::create(), under = Node::create();
    auto overlay = Node::create();
    scene->add(high, 5);
    scene->add(low, 1);
    low->add(inner);
    low->add(under, -1);
    // Listeners without a node go by their number: below zero before the nodes, above zero after
    // them, smaller ones first. They are added out of order so that the order of adding can't pass
    // for the right one.
    dispatcher().listen(2, nullptr, claiming('9'));
    dispatcher().listen(-1, nullptr, claiming('1'));
    dispatcher().listen(-2, nullptr, claiming('0'));
    dispatcher().listen(1, nullptr, claiming('8'));
    dispatcher().listen(under, claiming('u'));
    dispatcher().listen(low, claiming('l'));
    dispatcher().listen(inner, claiming('i'));
    dispatcher().listen(high, claiming('h'));
    dispatcher().listen(overlay, claiming('n'));
    // The overlay is no part of the scene, yet comes before all nodes in it. It is entered by hand
    // here.
    director().setNotificationNode(overlay);
    overlay->entered();
    EXPECT_EQ(tap(), "01nhilu89-01nhilu89");
    // Moves low in front of high, and its children with it: i, l, u now stand before h. Within low
    // the order stays, as under has a z below zero and comes after its parent.
    low->setZ(7);
    EXPECT_EQ(tap(), "01niluh89-01niluh89");
}

TEST_F(EventTest, ASwallowedTouchIsHiddenFromAllLater)
{
    auto top = Node::create(), below = Node::create();
    scene->add(below);
    scene->add(top);
    dispatcher().listen(below, claiming('b'));
    // Added later at the same z, top is offered the touch first, and by swallowing it keeps it
    // from below.
    const auto listener = dispatcher().listen(top, claiming('t', true));
    EXPECT_EQ(tap(), "t-t");
    listener->enabled = false;
    EXPECT_EQ(tap(), "b-b");
    listener->enabled = true;
    top->pause();
    EXPECT_EQ(tap(), "b-b");
    top->resume();
    top->setVisible(false);
    EXPECT_EQ(tap(), "t-t") << "hidden ones decide for themselves";
    top->detach();
    EXPECT_EQ(tap(), "b-b");
}

TEST_F(EventTest, RemovalDuringDispatchHoldsAtOnce)
{
    auto first = Node::create(), second = Node::create();
    scene->add(second);
    scene->add(first);
    dispatcher().listen(second, claiming('2'));
    auto popup = claiming('1');
    // Takes the place of the handler from claiming() and empties the scene in the middle of the
    // dispatch. The second node has claimed the touch too, but must not hear its end.
    popup.ended = [&](const Touch&) {
        log += '1';
        first = nullptr;
        second = nullptr;
        scene->removeAll(); // a button closes the popup that it stands in
    };
    dispatcher().listen(first, popup);
    EXPECT_EQ(tap(), "12-1");
    // Lets the removed nodes go, after which nobody is left to claim a tap.
    frame();
    EXPECT_EQ(tap(), "-");
}

TEST_F(EventTest, ADisabledListenerLosesItsClaimSilently)
{
    const auto listener = dispatcher().listen(1, nullptr, claiming('x'));
    dispatcher().touchBegan(3, {});
    listener->enabled = false;
    // The move finds the listener disabled and takes the touch away from it. Enabling it again
    // doesn't bring the claim back, so the cancelling isn't heard.
    dispatcher().touchMoved(3, {1, 1});
    listener->enabled = true;
    dispatcher().touchCancelled(3);
    EXPECT_EQ(log, "x");
}

TEST_F(EventTest, FingersAreOfferedOneByOne)
{
    std::vector<int> moved;
    // Claims finger 2 alone by its answer, so the moves of finger 1 must not arrive although both
    // are down.
    dispatcher().listen(1, nullptr,
        {.began = [](const Touch& t) { return t.id == 2; }, .moved = [&](const Touch& t) { moved.push_back(t.id); }});
    dispatcher().touchBegan(1, {});
    dispatcher().touchBegan(2, {});
    dispatcher().touchMoved(1, {1, 1});
    dispatcher().touchMoved(2, {1, 1});
    dispatcher().touchMoved(7, {1, 1}); // began before anybody listened
    EXPECT_EQ(moved, std::vector{2});
}

TEST_F(EventTest, KeysGoToListeningLayersTopmostFirst)
{
    struct Keys : Layer {
        explicit Keys(std::string& l)
            : log(l)
        {
            setKeysEnabled(true);
        }
        void keyReleased(int code) override { log += name() + std::to_string(code); }
        std::string& log;
    };
    // The last one isn't added to the scene and has to stay silent, though it asks for keys like
    // the others.
    auto a = make<Keys>(log), b = make<Keys>(log), c = make<Keys>(log), outside = make<Keys>(log);
    scene->add(a, 2, "a");
    scene->add(b, 3, "b");
    scene->add(c, 4, "c");
    c->setKeysEnabled(false);
    dispatcher().keyReleased(KeyBack);
    EXPECT_EQ(log, "b6a6");
    b->pause();
    dispatcher().keyReleased(KeyBackspace);
    EXPECT_EQ(log, "b6a6a7");
}

TEST_F(EventTest, NamedEventsWorkFromDestructorsAndForgetTheirOwners)
{
    struct Closing : Node {
        // Dispatches while the object is being destroyed. Nothing holds the objects made below, so
        // this happens in the frame that follows.
        ~Closing() override { dispatcher().dispatch("closed"); }
    };
    auto owner = Node::create();
    const auto late = dispatcher().on("closed", 1, [&](void*) { log += '1'; });
    dispatcher().on("closed", -1, [&](void*) { log += '0'; });
    dispatcher().on(
        "closed", 0, [&](void*) { log += 'o'; }, owner);
    make<Closing>();
    frame();
    EXPECT_EQ(log, "0o1");
    // Ends the listener that was given this owner, without a call to remove it.
    owner = nullptr;
    dispatcher().remove(late);
    // Removing twice is allowed. Of the three only the one at -1 is left, which adds the final 0.
    dispatcher().remove(late);
    make<Closing>();
    frame();
    EXPECT_EQ(log, "0o10");
}

TEST_F(EventTest, NoticesGoToASnapshotOfWhoIsStillThere)
{
    auto a = Node::create(), b = Node::create(), question = Node::create();
    // Changes the list while it is being gone through. Whoever is taken off is skipped at once,
    // and whoever is new waits for the next post; so the first post counts one call, this one.
    notifications().observe(a, "query", [&](Object* object) {
        dynamic_cast<Node*>(object)->setUserWord(1);
        notifications().unobserve(b, "query");
        notifications().observe(a, "new", nullptr);
        notifications().observe(scene, "query", [&](Object*) { log += 'n'; });
        question = nullptr; // lives until the post returns
    });
    notifications().observe(b, "query", [&](Object*) { log += 'b'; });
    Node* asked = question;
    EXPECT_EQ(notifications().post("query", asked), 1);
    EXPECT_EQ(asked->userWord(), 1);
    EXPECT_EQ(notifications().post("nobody"), 0);
    a = nullptr;
    // Left is the observer the scene gained during the first post. The log shows that it was not
    // called back then.
    EXPECT_EQ(notifications().post("query"), 1) << "a dropped observer is not called";
    EXPECT_EQ(log, "n");
}

} // namespace
