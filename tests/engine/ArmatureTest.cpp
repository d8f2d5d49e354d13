/*
 * Plays small armatures frame by frame and compares bone positions, displays and the order of
 * events. The fixture loads the figures from a temporary folder, puts one hero on a scene and logs
 * its frame events and motion ends. Time moves only through frame and frames, with 60 motion
 * frames to a second, so 10 / 60.0 advances a motion by ten. Later tests cover blending, events
 * that change the figure under way, and the store being emptied or filled in the background.
 */
#include "engine/armature/Armature.h"

#include "EngineTest.h"
#include "TemporaryFolder.h"
#include "engine/storage/Files.h"

using namespace engine;

namespace {

using Log = std::vector<std::string>;

// The walk loops over 60 frames and the jump runs once over 30. The last jump key has no x or
// rotation, to show that they hold over from the key before. The snake carries itself as a
// display, which must not make its creation endless.
constexpr const char* kFigures = R"(
<armatures>
  <armature name="hero">
    <bone name="body" x="10"><display name="stand"/><display name="jump"/><display armature="eyes"/></bone>
    <bone name="arm" parent="body" x="5" z="-1"><display name="zeropoint"/></bone>
    <motion name="walk" frames="60" loop="true">
      <track bone="body"><key frame="0" event="left"/><key frame="30" x="40" event="right"/></track>
    </motion>
    <motion name="jump" frames="30">
      <track bone="body">
        <key frame="0" x="0"/>
        <key frame="20" x="20" rotation="90" display="jump" event="top"/>
        <key frame="30" display="eyes" event="land"/>
      </track>
    </motion>
  </armature>
  <armature name="eyes"><motion name="blink" frames="10" loop="true"/></armature>
  <armature name="snake"><bone name="tail"><display armature="snake"/></bone></armature>
</armatures>)";

class ArmatureTest : public EngineTest {
protected:
    // The search path has to be set before the load. broken.csb is only written here; the
    // background test loads it.
    ArmatureTest()
    {
        folder.write("hero.csb", kFigures);
        folder.write("broken.csb", "<armature");
        files().setSearchPaths({folder / ""});
        armatures().load("hero.csb");
        hero = Armature::create("hero");
        hero->setFrameEvent(
            [this](Armature*, const std::string&, const std::string& event, int) { log.push_back(event); });
        hero->setMotionEnded([this](Armature*, const std::string& motion, bool) { log.push_back("end " + motion); });
        showScene()->add(hero);
    }

    TemporaryFolder folder;
    RefPtr<Armature> hero;
    Log log;
};

TEST_F(ArmatureTest, ASingleMotionEndsOnItsLastFrameAndCanBeAskedForAgain)
{
    EXPECT_EQ(hero->frameCount("jump"), 30);
    hero->play("jump");
    frame(10 / 60.0);
    // Frame 10 lies halfway between the key at 0 with x 0 and the key at 20 with x 20.
    EXPECT_NEAR(hero->bone("body")->x(), 10, 0.01f);
    EXPECT_EQ(hero->bone("body")->dataName(), "stand");
    EXPECT_EQ(hero->currentMotion(), "jump");
    frame(5); // a late frame loses no event
    // The motion's name is cleared once it has ended, unlike that of a loop.
    EXPECT_EQ(hero->currentMotion(), "");
    EXPECT_EQ(log, (Log{"top", "land", "end jump"}));
    EXPECT_EQ(hero->bone("body")->x(), 20);
    EXPECT_EQ(hero->bone("body")->displayKind(), Bone::DisplayKind::Armature);
    // The arm hangs on the turned body, and is drawn before it.
    EXPECT_NEAR(hero->bone("arm")->x(), 20, 0.01f);
    // Turned by 90, the arm's offset (5, 0) becomes (0, -5), which puts it at (20, -5) with the
    // body at 20.
    EXPECT_NEAR(hero->bone("arm")->y(), -5, 0.01f);
}

TEST_F(ArmatureTest, ALoopTellsItsEventsOncePerRound)
{
    // Twelve steps of 10 frames make 120, exactly two rounds; the left of a third round isn't told
    // yet.
    hero->play("walk");
    for (int i = 0; i < 12; ++i)
        frame(10 / 60.0);
    EXPECT_EQ(log, (Log{"left", "right", "end walk", "left", "right", "end walk"}));
    hero->pauseMotion();
    frame(1);
    EXPECT_EQ(log.size(), 6u);
    // An unknown name leaves the current motion in place.
    hero->play("unknown");
    EXPECT_EQ(hero->currentMotion(), "walk");
}

TEST_F(ArmatureTest, AnEventMayStartAnotherMotionOrDropTheFigure)
{
    // Both branches act on the figure while it is still telling its events: right starts a motion
    // from within another, and land drops the last reference the test holds. No end jump may
    // follow, and the third frame shows that nothing goes on afterwards.
    hero->setFrameEvent([this](Armature* sender, const std::string&, const std::string& event, int) {
        log.push_back(event);
        if (event == "right")
            sender->play("jump");
        if (event == "land")
            hero->detach(), hero = nullptr;
    });
    hero->play("walk");
    frame(1);
    EXPECT_EQ(hero->currentMotion(), "jump");
    frame(1);
    frame(1);
    EXPECT_EQ(log, (Log{"left", "right", "top", "land"}));
}

TEST_F(ArmatureTest, ANewMotionIsBlendedIn)
{
    // The 0 turns the loop off, so after two seconds the walk rests on its end with x 40.
    hero->play("walk", -1, 0);
    frame(2);
    hero->play("jump", 10);
    EXPECT_EQ(hero->bone("body")->x(), 40); // where it was
    frame(5 / 60.0);
    // The jump already runs while it is blended in: after 5 of 10 frames it stands at x 5, and
    // halfway between 40 and 5 is 22.5.
    EXPECT_NEAR(hero->bone("body")->x(), 22.5f, 0.01f);
    frame(5 / 60.0);
    // With the blend over, only the jump's own value at frame 10 counts.
    EXPECT_NEAR(hero->bone("body")->x(), 10, 0.01f);
}

TEST_F(ArmatureTest, LivingFiguresOutliveTheStore)
{
    // Emptying the store stops new figures from being created, but the hero keeps what it needs to
    // finish its motion.
    armatures().clear();
    EXPECT_FALSE(armatures().has("hero"));
    EXPECT_EQ(Armature::create("hero"), nullptr);
    hero->play("jump");
    frame(5);
    EXPECT_EQ(log.back(), "end jump");
}

TEST_F(ArmatureTest, LoadingInTheBackgroundAnswersOnceWhateverHappens)
{
    armatures().clear();
    // A good file, a missing one, a broken one and a repeated one: each request gets one answer,
    // in the order asked, and never from inside loadAsync.
    for (const char* file : {"hero.csb", "missing.csb", "broken.csb", "hero.csb"})
        armatures().loadAsync(file, [this, file](float) { log.push_back(file); });
    // Must not cancel the requests still waiting, or their callers would wait for ever.
    armatures().clear(); // another screen closes meanwhile
    EXPECT_TRUE(log.empty());
    frames(5);
    EXPECT_EQ(log, (Log{"hero.csb", "missing.csb", "broken.csb", "hero.csb"}));
    EXPECT_TRUE(armatures().has("hero"));
    EXPECT_TRUE(Armature::create("snake")); // carries itself
}

} // namespace
