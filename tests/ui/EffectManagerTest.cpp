/*
 * Checks how motions written as XML become node trees that move, freeze, repeat, send
 * notifications and take queued callback records. A test writes its motions to a temporary folder,
 * has the manager load them, starts one in the shown scene and then steps time by hand, reading
 * positions, lengths or the heard list. The manager is one shared object that outlives a test, so
 * the fixture drops the test's XML before and after each one.
 */
#include "manager/EffectManager.h"
#include "TemporaryFolder.h"
#include "engine/EngineTest.h"
#include "engine/event/NotificationCenter.h"
#include "engine/storage/Files.h"

using namespace engine;

namespace {

class EffectManagerTest : public EngineTest {
protected:
    static constexpr const char* kFile = "e/test.xml";

    EffectManagerTest()
    {
        files().setSearchPaths({folder / ""});
        manager.init("pictures/", "pictures/ko/", "s/");
        manager.RemoveXML(kFile);
    }
    ~EffectManagerTest() override { manager.RemoveXML(kFile); }

    void write(const std::string& motions) { folder.write(kFile, "<Effects>" + motions + "</Effects>"); }
    void load(const std::string& motions, float speed = 1)
    {
        write(motions);
        manager.LoadXML(kFile, speed);
    }
    // The manager writes the motion's running time into length, which tests read afterwards. The
    // result is null when the file is not loaded, and only a real effect joins the scene.
    Node* start(const std::string& motion, float delay = 0, bool loop = false, bool stopAtEnd = false)
    {
        const auto effect = manager.startEffect(kFile, motion, length, false, false, delay, loop, stopAtEnd);
        if (effect)
            scene->add(effect);
        frame(0); // actions begin in the frame after
        return effect;
    }
    Node* firstPicture(Node* effect) { return effect->children().front(); }

    void hear(const char* name)
    {
        // Type and values are asked from the manager while the notification is being delivered.
        // Sounds carry strings, the other kinds numbers, and they are joined behind the name, as
        // in "nc_CHANGE_COUNT 12".
        notifications().observe(scene, name, [this, name](Object*) {
            std::string line = name;
            for (int i = 0; i < EffectManager::getNotiValueCount(manager.getNotiType()); ++i)
                line += manager.getNotiType() == EffectManager::NOTI_SOUND
                    ? " " + manager.getNotiStringAtIndex(i)
                    : " " + std::to_string(manager.getNotiValueAtIndex(i));
            heard.push_back(line);
        });
    }

    TemporaryFolder folder;
    EffectManager& manager = *EffectManager::getEffectManager();
    RefPtr<Scene> scene = showScene();
    float length = 0;
    std::vector<std::string> heard;
};

TEST_F(EffectManagerTest, KeyframesHoldTheirValuesOrGlideToThem)
{
    // Times are in frames at 30 a second: 30 + 30 + 15 + 30 = 105 frames give the 3.5 seconds
    // below. The third keyframe has no tween, so x jumps to 50 once its delay is over, at 2.5
    // seconds.
    load(R"(<Motion name="m"><node>
        <Keyframe frameCount="30" tween="1" x="10" y="100" alpha="2" onStart="visible:1"/>
        <Keyframe frameCount="30" tween="1" x="20" skewY="8"/>
        <Keyframe frameCount="30" delay="15" x="50"/></node></Motion>
        <Motion name="glides" FirstActionRemove="1"><node><Keyframe frameCount="30" x="10"/></node></Motion>)");
    Node* picture = firstPicture(start("m"));
    EXPECT_FLOAT_EQ(length, 3.5f);
    EXPECT_EQ(picture->position(), (Point{10, -100})) << "y grows downwards, and the first keyframe never glides";
    EXPECT_TRUE(picture->visible());
    EXPECT_EQ(picture->opacity(), 255);
    frame(0.5);
    EXPECT_EQ(picture->x(), 10);
    // 1.5 seconds in, the second keyframe is half done: x is midway from 10 to 20, y from -100 to
    // 0, skewY from 0 to 8.
    frame(1);
    EXPECT_NEAR(picture->x(), 15, 0.01);
    EXPECT_NEAR(picture->y(), -50, 0.01) << "a missing partner counts as 0";
    EXPECT_NEAR(picture->skewY(), 4, 0.01);
    frame(0.9);
    EXPECT_NEAR(picture->x(), 20, 0.01) << "waits";
    frame(0.2);
    EXPECT_NEAR(picture->x(), 50, 0.01);

    // FirstActionRemove lets the first keyframe glide from 0 even without tween, so x is 5 after
    // half of its second.
    Node* glides = firstPicture(start("glides"));
    frame(0.5);
    EXPECT_NEAR(glides->x(), 5, 0.01);
}

TEST_F(EffectManagerTest, SpeedCountsUntilTheFileIsForgotten)
{
    load(R"(<Motion name="m"><node><Keyframe frameCount="30"/></node></Motion>)", 2);
    // A second load of a known path changes nothing: 30 frames at speed 2 still last half a
    // second. Only after RemoveXML does a new speed count.
    manager.LoadXML(kFile, 1);
    start("m");
    EXPECT_FLOAT_EQ(length, 0.5f);
    manager.RemoveXML(kFile);
    EXPECT_FALSE(start("m"));
    manager.LoadXML(kFile, 1);
    start("m");
    EXPECT_FLOAT_EQ(length, 1);
}

TEST_F(EffectManagerTest, PicturesTakeTheirLookFromTheFile)
{
    load(R"(<Motion name="m">
        <node bitmapData="a.png" Tag="7" AnchorPoint="0:1" Modulate="1"><Keyframe/></node>
        <node Language="1" AnchorPoint=""><Keyframe/></node>
        <node/></Motion><Motion name="n" state="loop_2"><node><Keyframe frameCount="3"/></node></Motion>)");
    const auto pictures = start("m")->children();
    ASSERT_EQ(pictures.size(), 3u) << "one without keyframes keeps its place";
    EXPECT_EQ(pictures[0]->tag(), 7);
    EXPECT_EQ(pictures[0]->anchor(), (Point{0, 1}));
    EXPECT_EQ(pictures[1]->anchor(), (Point{0.5f, 0.5f}));
    EXPECT_NE(dynamic_cast<Sprite&>(*pictures[0]).blend(), Blend{});
    EXPECT_EQ(dynamic_cast<Sprite&>(*pictures[1]).blend(), Blend{});
    EXPECT_EQ(dynamic_cast<FileEffectSprite&>(*pictures[1]).GetFileName(), "noname_1");
    // Keyframes are counted over both motions: 1 + 1 + 0 + 1.
    EXPECT_EQ(manager.getXMLTotalActionCount(kFile), 3);
    EXPECT_TRUE(manager.getAnimation(kFile, "n", 0));
    EXPECT_FALSE(manager.getAnimation(kFile, "n", 1));
    start("n");
    EXPECT_EQ(length, 0) << "a motion without end has no length";
}

TEST_F(EffectManagerTest, AnEffectLeavesFreezesOrGoesOn)
{
    load(R"(<Motion name="m"><node><Keyframe frameCount="30" x="0" onStart="visible:1"/>
        <Keyframe frameCount="30" tween="1" x="70" onComplete="sound:end"/></node></Motion>)");
    hear(EffectManager::NC_PLAY_SOUND_EFF);
    // The references keep the nodes alive after they leave the scene, so their parent can still be
    // asked for.
    const RefPtr<Node> leaves = start("m");
    const RefPtr<Node> freezes = start("m", 1, false, true);
    const RefPtr<Node> loops = start("m", 1, true);
    EXPECT_FALSE(loops->visible());
    // The motion lasts two seconds. At a tenth of a second per step, 25 steps end the first effect
    // while the two delayed by a second still play. 10 more take them past their end at three
    // seconds, and by then each has sent its sound once.
    frames(25);
    EXPECT_FALSE(leaves->parent());
    EXPECT_TRUE(freezes->parent());
    EXPECT_TRUE(loops->visible());
    frames(10);
    EXPECT_EQ(firstPicture(freezes)->x(), 70);
    EXPECT_TRUE(freezes->isPaused());
    EXPECT_EQ(heard.size(), 3u) << "nobody's last keyframe is cut off";

    // 1.5 seconds into the new run x is midway between 0 and 70. One step moves it by 7, hence the
    // tolerance of 7.1.
    manager.playEffectNodeStop(freezes, kFile, "m", length, 0);
    frames(15);
    EXPECT_NEAR(firstPicture(freezes)->x(), 35, 7.1) << "a frozen effect plays again";
}

TEST_F(EffectManagerTest, AMissingFileIsReportedOnce)
{
    RecordingHost device;
    // The host is a local object, so it has to be taken out again before the test returns.
    setHost(&device);
    manager.LoadXML(kFile);
    manager.LoadXML(kFile);
    setHost(nullptr);
    ASSERT_EQ(device.messages.size(), 1u);
    EXPECT_EQ(device.messages[0].title, kFile);
    EXPECT_FALSE(start("m"));
    EXPECT_EQ(manager.getXMLToAllKeys(kFile).size(), 0u);
}

TEST_F(EffectManagerTest, CallbacksOutliveTheirFile)
{
    load(R"(<Motion name="m"><node>
        <Keyframe frameCount="30" onComplete="nothing:sound:coin, visible:1,trigger:x:sound"/></node></Motion>)");
    hear(EffectManager::NC_PLAY_SOUND_EFF);
    Node* picture = firstPicture(start("m", 0, false, true));
    // The record waits under the picture's id until the trigger entry in onComplete takes it and
    // hangs a child at 3:4 below the picture. The effect stops at its end instead of leaving, so
    // picture is still valid after 12 steps.
    manager.AddActionParam(
        {_ST_CALLBACK_PARAM::AddPicture, {{PICTURE_FILE, "none.png"}, {PICTURE_POSITION, "3:4"}}}, picture->id());
    manager.RemoveXML(kFile);
    frames(12);
    EXPECT_EQ(heard, std::vector<std::string>{"nc_PLAY_SOUND_EFF s/coin.mp3"});
    ASSERT_EQ(picture->childCount(), 1u);
    EXPECT_EQ(picture->children()[0]->position(), (Point{3, 4}));
}

TEST_F(EffectManagerTest, EachTriggerUsesUpOneRecord)
{
    using Param = _ST_CALLBACK_PARAM;
    load(R"(<Motion name="hit"><node Tag="5"><Keyframe frameCount="30"/></node></Motion>)");
    for (const char* name :
        {EffectManager::NC_CHANGE_HP, EffectManager::NC_CHANGE_COUNT, EffectManager::NC_CHANGE_STATE})
        hear(name);
    const auto picture = Node::create();
    scene->add(picture);
    const std::string nested = std::string(kFile) + ":hit";
    // Records are taken in the order they were added. The first stays silent, the second reports
    // 4, the third nests its effect in the picture itself, the fourth in the scene at 20:-3. The
    // fifth names an unknown file, so its count is not sent.
    for (const Param& param : {
             Param{Param::TellState, {{STATE, "4"}}}, // unconfirmed
             Param{Param::TellState, {{STATE, "4"}, {STATE_CONFIRMED, ""}}},
             Param{Param::NestedEffect, {{NESTED_EFFECT, nested}, {FOLLOW_UP, "3"}, {HP_NUMBERS, "1.5:2"}}},
             Param{Param::NestedEffect,
                 {{NESTED_EFFECT, nested}, {EFFECT_POSITION, "20:-3"}, {FOLLOW_UP, "2"}, {COUNT, "12"}}, 0, scene},
             Param{Param::NestedEffect, {{NESTED_EFFECT, "missing:hit"}, {FOLLOW_UP, "2"}, {COUNT, "1"}}},
         })
        manager.AddActionParam(param, picture->id());

    // Six triggers meet five records; the last one finds nothing and changes nothing.
    for (int i = 0; i < 6; ++i)
        manager.CallBackTrigger(picture);
    // HP numbers are sent as thousandths: 1.5 and 2 become 1500 and 2000, and the third value, not
    // given, arrives as -1000.
    EXPECT_EQ(
        heard, (std::vector<std::string>{"nc_CHANGE_STATE 4", "nc_CHANGE_HP 1500 2000 -1000", "nc_CHANGE_COUNT 12"}));
    EXPECT_EQ(picture->childCount(), 1u);
    EXPECT_EQ(scene->childNamed("hit")->position(), (Point{20, -3}));
    EXPECT_EQ(manager.GetActionParam(picture->id()).kind, Param::None);
}

TEST_F(EffectManagerTest, ARepeatedEffectStartsAnewAfterEachPause)
{
    load(R"(<Motion name="m"><node><Keyframe frameCount="6"/></node></Motion>)");
    const auto holder = manager.startEffectRepeatly(kFile, "m", 2, 1);
    scene->add(holder);
    frames(9);
    EXPECT_EQ(holder->childCount(), 0u) << "first comes a pause";
    int starts = 0;
    for (int i = 0; i < 200; ++i) {
        const std::size_t before = holder->childCount();
        frame();
        // A start is an empty holder gaining its child within one step. 200 steps of a tenth of a
        // second are twenty seconds, so 10 to 20 starts mean one every one to two seconds.
        starts += before == 0 && holder->childCount() == 1;
    }
    EXPECT_GE(starts, 10);
    EXPECT_LE(starts, 20);

    const auto restless = manager.startEffectRepeatly(kFile, "m", -1, -1);
    scene->add(restless);
    frames(3);
    // Holding the old effect keeps its memory in use, so the new one cannot get the same address
    // and look equal.
    const RefPtr<Node> first = restless->children().at(0);
    frame();
    EXPECT_NE(restless->children().at(0), first) << "without a pause once a frame";
}

TEST_F(EffectManagerTest, PreloadingCountsWhatHadToBeLoaded)
{
    load(R"(<Motion name="m"><node bitmapData="a.png"><Keyframe/></node>
        <node bitmapData="missing.png"><Keyframe/></node></Motion>)");
    folder.write("pictures/readme", "");
    Image::fromPixels(1, 1, PixelFormat::RGBA8888, {1, 2, 3, 255})->savePng(folder / "pictures/a.png");
    // Only one of the two pictures can be loaded, so the count is 1. The scene passed here keeps
    // its texture through removeUnused.
    EXPECT_EQ(manager.preloadEffect(kFile, "m", {}, scene), 1);
    textures().removeUnused();
    EXPECT_EQ(manager.preloadEffect(kFile, "m"), 0) << "the holder keeps it";
    EXPECT_EQ(manager.preloadEffect(kFile, "other"), 0);
}

TEST_F(EffectManagerTest, AShakeFadesAndPutsItsNodeBack)
{
    const auto node = Node::create();
    node->setPosition(100, 50);
    scene->add(node);
    const auto shake = ShakeAction::create(1, 10, true, 5);
    node->run(shake->clone());
    frame(0);
    Point last = node->position();
    int moves = 0;
    for (int i = 1; i < 20; ++i) {
        frame(0.05);
        moves += node->position() != last;
        last = node->position();
        EXPECT_EQ(last.y, 50);
        // The reach shrinks evenly from 10 to 0 within the second. Each of the five places is held
        // for 0.2 seconds, in which the limit sinks by 2, so an old place may exceed the present
        // limit by that much.
        EXPECT_LE(std::abs(last.x - 100), 10 * (1 - 0.05 * i) + 2.01);
    }
    EXPECT_EQ(moves, 4) << "and the first at once";
    frame(0.1);
    EXPECT_EQ(node->position(), (Point{100, 50}));

    node->run(ShakeAction::create(1, 10, false, 0));
    frame(0), frame(0.1);
    node->stopAll();
    EXPECT_EQ(node->position(), (Point{100, 50})) << "also when it is stopped early";
}

TEST_F(EffectManagerTest, AParallaxChildCanBePushed)
{
    const auto parallax = ParallaxNode_Extras::create();
    const auto child = Node::create();
    parallax->add(child, 0, {1, 1}, {3, 0});
    parallax->incrementOffset({5, 0}, child);
    parallax->incrementOffset({5, 0}, child);
    // The scene is no child of the parallax node, so this push is ignored: 3 + 5 + 5 = 13.
    parallax->incrementOffset({5, 0}, scene);
    EXPECT_EQ(parallax->entries()[0].offset, (Point{13, 0}));
}

} // namespace
