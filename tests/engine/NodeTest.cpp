/*
 * Builds small trees of nodes and checks their order, their places, their opacity and what happens
 * when they change while entering or leaving. The trees stand apart from the director: where
 * entering matters, entered() is called on the root by hand. Frames are run only where an object
 * without holders has to be gone.
 */
#include "EngineTest.h"

#include "engine/action/Actions.h"

using namespace engine;

namespace {

struct NodeTest : EngineTest { };

// Joins the names in the order in which the children are kept, so one short string shows the whole
// order.
std::string namesOf(const Node& node)
{
    std::string result;
    for (const auto& child : node.children())
        result += child->name();
    return result;
}

TEST_F(NodeTest, ChildrenAreOrderedByZThenByAdding)
{
    auto root = Node::create();
    auto a = Node::create(), b = Node::create(), c = Node::create();
    root->add(a, 1, "a");
    root->add(b, 0, "b");
    root->add(c, 1, "c");
    EXPECT_EQ(namesOf(*root), "bac");
    // The z is the same as before, yet setting it moves the node to the end of its equals.
    a->setZ(1);
    EXPECT_EQ(namesOf(*root), "bca") << "behind its equals";
    EXPECT_TRUE(a->isDrawnAfter(*c));
    b->setZ(-1);
    EXPECT_TRUE(root->isDrawnAfter(*b)) << "below zero comes before the parent's own picture";
    EXPECT_TRUE(a->isDrawnAfter(*root));
}

TEST_F(NodeTest, ANodeIsNeverInTwoPlacesNorInsideItself)
{
    auto a = Node::create(), b = Node::create();
    a->add(b);
    // Would close a ring, and is refused: a stays without a parent.
    b->add(a);
    // A node that has a parent isn't taken over by another one; it would have to be detached
    // first.
    Node::create()->add(b);
    a->add(nullptr);
    EXPECT_EQ(b->parent(), a);
    EXPECT_EQ(a->parent(), nullptr);
}

TEST_F(NodeTest, PlacesFollowScaleRotationAndAnchor)
{
    auto parent = Node::create(), child = Node::create();
    parent->setContentSize({100, 100});
    parent->setAnchor(0.5f, 0.5f);
    parent->setPosition(200, 200);
    parent->setRotation(90); // clockwise
    parent->add(child);
    // Seen from the parent's middle at (50, 50) this is (50, 0). A quarter turn clockwise makes it
    // (0, -50), and with the middle at (200, 200) the child ends at (200, 150).
    child->setPosition(100, 50); // the middle of the right edge
    EXPECT_NEAR(child->toWorld({}).x, 200, 1e-3);
    EXPECT_NEAR(child->toWorld({}).y, 150, 1e-3) << "now the middle of the lower edge";
    const Point back = child->fromWorld(child->toWorld({3, 4}));
    EXPECT_NEAR(back.x, 3, 1e-3);
    EXPECT_NEAR(back.y, 4, 1e-3);

    auto layer = Layer::create();
    layer->setPosition(10, 20);
    EXPECT_EQ(layer->toWorld({}), (Point{10, 20})) << "a layer stands on its corner";
    layer->setScale(0.5f);
    // The middle (640, 360) is the point that scaling leaves alone, so only the position is added:
    // (10 + 640, 20 + 360).
    EXPECT_EQ(layer->toWorld({640, 360}), (Point{650, 380})) << "but shrinks around its middle";
}

TEST_F(NodeTest, OpacityReachesOnlyThoseThatAskForIt)
{
    auto root = Node::create(), child = Node::create(), inner = Node::create();
    root->add(child);
    root->add(inner);
    inner->setFollowsParent(true);
    child->setOpacity(100);
    // Opacities multiply as parts of 255. The inner node follows its parent by its own wish and
    // shows 51; the child joins once the root cascades, with 100 * 51 / 255 = 20.
    root->setOpacity(51);
    EXPECT_EQ(child->shownOpacity(), 100);
    EXPECT_EQ(inner->shownOpacity(), 51);
    root->setCascadeOpacity(true);
    EXPECT_EQ(child->shownOpacity(), 20);
    child->detach();
    EXPECT_EQ(child->shownOpacity(), 100);
}

TEST_F(NodeTest, HandlersMayChangeTheTreeThatIsEnteringOrLeaving)
{
    // Empties its parent while that one is still telling its children to enter, and detaches
    // itself while it is already being removed.
    struct Leaver : Node {
        void entered() override
        {
            Node::entered();
            parent()->removeAll();
        }
        void exited() override
        {
            Node::exited();
            detach();
        }
    };
    auto root = Node::create();
    auto last = Node::create();
    // Added first, so it is entered first and last is removed before its turn or right after it.
    // Either way last must not count as entered in the end.
    root->add(make<Leaver>());
    root->add(last);
    root->entered();
    EXPECT_EQ(root->childCount(), 0u);
    EXPECT_FALSE(last->isEntered());
}

TEST_F(NodeTest, ChildrenThatOutliveTheirParentAreFree)
{
    auto child = Node::create();
    {
        auto parent = Node::create();
        parent->add(child);
        parent->entered();
    }
    // The parent was made in this frame and may last until its end, even though the block above
    // has let go of it.
    frame();
    EXPECT_EQ(child->parent(), nullptr);
    EXPECT_FALSE(child->isEntered());
}

TEST_F(NodeTest, TheUserWordHoldsOneKindAtATime)
{
    auto node = Node::create();
    auto other = Node::create();
    node->setUserWord(7);
    EXPECT_EQ(node->userWord(), 7);
    EXPECT_EQ(node->userLink(), nullptr);
    // Word and link share one place: setting the link makes the word read as 0, as the word before
    // made the link read as null.
    node->setUserLink(other);
    EXPECT_EQ(node->userWord(), 0);
    EXPECT_EQ(dynamic_cast<Node*>(node->userLink()), other);
    // The link doesn't keep its target alive. After the frame it reads as null instead of pointing
    // to what is gone.
    other = nullptr;
    frame();
    EXPECT_EQ(node->userLink(), nullptr);
}

} // namespace
