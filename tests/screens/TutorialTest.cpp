/*
 * Runs the tutorial manager on small scripts that each test puts together as XML, or on the
 * sample's own data, and checks the overlay, the current group and step, and the packets sent. The
 * string helpers build steps, jumps and groups; the fixture zips them, loads them and starts a
 * group on a town screen with two buttons. A script has to be loaded and a screen opened before a
 * group is started, and time moves on only when a test steps it. The manager is a singleton, so
 * tests that run several cases in a row must reset what the last case left in it.
 */
#include "ZipForTests.h"
#include "data/TableReader.h"
#include "engine/widget/Widgets.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/ScreenKit.h"

using Group = CTutorialGroup;

namespace {

// Tag of the button that ends a TOUCH_NEXT step. The tests look for it on the overlay and press it
// by this number.
constexpr int kNext = 21007021;

// Notes which presses get through to the screen, so that a test can tell a press that the tutorial
// swallowed from one that it let pass.
class TownLayer : public AbsLayer {
public:
    void initMenu(Sprite* view, Sprite*, Sprite*) override { layouts().createLayer(view, "Town.xml"); }
    bool menuCallback(Node* sender) override
    {
        // The space ends each tag, so one press of 2007002 compares as "2007002 " and two presses
        // can't run together.
        pressed += std::to_string(sender->tag()) + " ";
        return true;
    }
    std::string pressed;
};

// The number is part of the tag's name, and the tests then meet the tag as 2007001 plus that
// number: button 1 is 2007002, button 2 is 2007003 and button 6 is 2007007.
std::string button(int number, int x)
{
    return "<MENU tag='TAG_MENU_1' x='" + std::to_string(x) + "' y='300'><MENUITEMSPRITE tag='TAG_BUTTON"
        + std::to_string(number) + "' normalImage='icon.png'/></MENU>";
}

// Three steps: the first two go on by themselves after a delay, the third stays until the next
// button is pressed. So a talk that has been left running rests at index 2. The groupStart on the
// first step marks where a talk that was broken off is taken up again.
const std::string kTalk = "<step place='MAIN' act='SHOW' target='MSG_BOX' continue='DELAY' groupStart='1'/>"
                          "<step place='MAIN' act='SHOW' target='TEXT' continue='DELAY' msg='ui.tutorial.alen.1'/>"
                          "<step place='MAIN' act='SHOW' target='BTN_NEXT' continue='TOUCH_NEXT' continue_delay='-1'/>";
// Waits at the town's first button: pressing that button is what completes the step.
const std::string kPoint = "<step place='MAIN' act='POINTING' parent='VIEW' target_tag='2007002' groupStart='1' "
                           "continue='TOUCH_TARGET' continue_delay='-1'/>";
const std::string kToHub = "<step place='MAIN' act='JUMP' group_type='CONDITION_TRIGGER'/>";

// What is passed as more lands among the attributes of the group, for example force='true', so it
// has to be well-formed attribute text.
std::string group(const std::string& type, const std::string& steps, const std::string& more = "")
{
    return "<group type='" + type + "' " + more + ">" + steps + "</group>";
}

// The group the manager rests in between lessons. Its single step pauses, and the jumps inside it
// name the lessons that may start from there and their conditions.
std::string waiting(const std::string& jumps)
{
    return group("CONDITION_TRIGGER", "<step place='ANY' act='PAUSE' groupStart='1'>" + jumps + "</step>");
}

// For a jump, target_tag carries the number that the rule compares with, not the tag of a button:
// USER_RANK with 10 asks for rank 10, MAP_CLEAR with 4 for map 4.
std::string jump(const std::string& rule, int value, const std::string& to, const std::string& more = "place='MAIN'")
{
    return "<jump continue='" + rule + "' target_tag='" + std::to_string(value) + "' group_type='" + to + "' " + more
        + "/>";
}

}

class TutorialTest : public ScreenKit {
protected:
    TutorialTest()
    {
        layout("Town.xml", button(1, 300) + button(2, 600));
        enterWorld();
        layouts().initEffects("Kelda/image/effect/", "Kelda/en/image/effect/", "s/");
        for (int hero : {1, 2, 3, 4, 5})
            hub->GetPlayer()->grant(POINT_HERO, 1, hero);
    }
    // Without this the next test would start with the groups, the state and the finished list of
    // this one.
    ~TutorialTest() override { CTutorialProcMgr::removeInstance(); }

    static CTutorialProcMgr& guide() { return *CTutorialProcMgr::getInstance(); }

    // Loads through the same archive reader as the game does, by pointing it at a zip made for the
    // occasion. The result is that of load(), so a test can also check whether a script was
    // accepted.
    bool script(const std::string& groups)
    {
        const std::string path = folder / "script.zip";
        // A test may load several scripts under this one path, so the archive of the previous case
        // has to go first.
        std::filesystem::remove(path);
        makeZip(path, {{"script.xml", "<root>" + groups + "</root>"}});
        table::setArchivePath([path] { return path; });
        const bool isLoaded = guide().load("script.xml");
        // Back to the sample's archive, whether or not the load worked: screens and tables read
        // later in the test expect their data there.
        table::setArchivePath([] { return sampleFolder() + "/data.zip"; });
        return isLoaded;
    }
    TownLayer& town() { return open<TownLayer, SCENE_SYSTEM>(); }
    // Starts a group directly, past the conditions that would normally choose it. Type and index
    // must be set before _process(), which acts on the current step. The half second afterwards
    // lets steps with a short delay run through, so a talk already stands at its third step when
    // this returns.
    void begin(Group::ETYPE type)
    {
        guide().setState(CTutorialProcMgr::RUNNING);
        guide().setCurGroupType(type);
        guide().setIdxCurStep(0);
        guide()._process();
        step(0.5);
    }
    Node* overlay(ui::Path path) { return ui::find(layer().getTutorialView()->childByTag(10000), path); }
    // A node that is missing, hidden or faded out completely counts as not seen, so a false result
    // doesn't tell which of the three it was.
    bool sees(ui::Path path)
    {
        const Node* node = overlay(path);
        return node && node->visibleInTree() && node->shownOpacity() > 0;
    }
    // Group and step, "!" for a finished group.
    std::string progress()
    {
        // Packet 206 holds the group in byte 16, the step in the two bytes from 17 and the
        // finished flag in byte 19. Group 2 at step 0 reads "2.0 ", and "2.0! " with the flag set.
        std::string all;
        for (const auto& packet : sent())
            if (packet.id == 206) {
                const PacketReader in = packet.payloadReader();
                all += std::to_string(in.u8(16)) + "." + std::to_string(in.i16(17)) + (in.u8(19) ? "! " : " ");
            }
        return all;
    }
};

// --- Script

TEST_F(TutorialTest, ReadsWhatTheScriptLeavesOutAndMisspells)
{
    // Unknown elements such as other, note and hop are passed over. The second GET_ALEN has one
    // step, so a count of two below proves that the first was kept, and "GET ALEN" with a space
    // matches no type and ends up under NONE.
    ASSERT_TRUE(script("<other/>"
        + group("GET_ALEN",
            "<step act='SHOW' target='TEXT' nametag='true' posY='7' act_delay='x'/>"
            "<step nametag='1' target='NOBODY' loop='no'><jump/><hop/></step><note/>")
        + group("GET_ALEN", kToHub) + group("GET ALEN", "")));
    const Group* group = guide().getTutorialGroup(Group::GET_ALEN);
    ASSERT_TRUE(group);
    ASSERT_EQ(group->getStepCount(), 2) << "the first of two groups of a type counts";
    EXPECT_TRUE(guide().getTutorialGroup(Group::NONE)) << "an unknown type is none";

    const CTutorialStep& first = *group->getTutorialStep(0);
    EXPECT_EQ(first.getTargetType(), CTutorialStep::TEXT);
    EXPECT_FALSE(first.getIsWithNameTag()) << "only 1 counts there";
    // The script gives posY alone; the coordinate left out is 0.
    EXPECT_EQ(first.getPoint(), (engine::Point{0, 7}));
    EXPECT_EQ(first.getPlaceType(), CTutorialStep::NOWHERE);
    const CTutorialStep& second = *group->getTutorialStep(1);
    EXPECT_TRUE(second.getIsWithNameTag());
    EXPECT_FALSE(second.getIsLoop());
    EXPECT_EQ(second.getTargetType(), CTutorialStep::NO_TARGET);
    ASSERT_EQ(second.getJumpCount(), 1);
    // A jump without a rule gets NEVER rather than a rule that might hold by accident.
    EXPECT_EQ(second.getJump(0)->getContinueType(), CTutorialJump::NEVER);
    // Indexes outside 0 to count - 1, negative ones too, give a null pointer, so callers have to
    // check before they use the result.
    EXPECT_FALSE(second.getJump(1) || second.getJump(-1) || group->getTutorialStep(2));

    EXPECT_FALSE(guide().load("missing.xml"));
    EXPECT_FALSE(guide().load(""));
    EXPECT_TRUE(guide().getTutorialGroup(Group::GET_ALEN)) << "a script that can't be read replaces nothing";
}

// --- Talking

TEST_F(TutorialTest, TalksUntilThePlayerPressesOnAndTellsTheServerEachStep)
{
    // GET_ALEN has five steps here: the talk is 0 to 2, hiding the box is 3 and the jump to the
    // waiting group is 4.
    script(group("GET_ALEN", kTalk + "<step place='MAIN' act='HIDE' target='MSG_BOX' continue='DELAY'/>" + kToHub)
        + waiting(jump("USER_RANK", 5, "POINT_PVP")) + group("POINT_PVP", kTalk));
    connectToGame();
    TownLayer& screen = town();
    begin(Group::GET_ALEN);
    EXPECT_TRUE(sees({8000}) && sees({8001}) && sees({9001}) && sees({kNext}));
    EXPECT_TRUE(guide().IsPlayingTutorial());
    EXPECT_FALSE(guide().IsForcePlaying());

    press(kNext);
    step(0.5);
    // The script hides just the message box, yet the next button must be gone as well.
    EXPECT_FALSE(sees({8000}) || sees({kNext}));
    EXPECT_EQ(guide().getState(), CTutorialProcMgr::WAITING);
    // Group 2 reports its steps 0 to 4 and then that it is finished, with step 0 in that packet;
    // after it group 19, the waiting one, reports its first step. The order matters as much as the
    // numbers.
    EXPECT_EQ(progress(), "2.0 2.1 2.2 2.3 2.4 2.0! 19.0 ");
    press(2007002);
    EXPECT_EQ(screen.pressed, "2007002 ") << "while it waits the player plays";
}

TEST_F(TutorialTest, GoesOnWithTheTalkOnTheNextScreen)
{
    script(group("GET_ALEN", kTalk, "force='true'"));
    connectToGame();
    open<TownLayer, SCENE_START>();
    guide().resume(&layer(), Group::GET_ALEN, 0, 5);
    step(0.5);
    // Called to use up the packets sent so far, so that the comparison below covers just what the
    // change of screen sends.
    progress();
    TownLayer& screen = town();
    step(0.5);
    EXPECT_TRUE(sees({8000}) && sees({9001}) && sees({kNext}));
    EXPECT_EQ(progress(), "") << "the server knows this step";
    press(2007002);
    EXPECT_EQ(screen.pressed, "") << "a forced talk can't be left";
    // This script ends with the talk and has no jump to the waiting group, so the manager stops
    // instead of waiting.
    press(kNext);
    EXPECT_EQ(guide().getState(), CTutorialProcMgr::STOPPED);
}

TEST_F(TutorialTest, AsksBeforeAForcedLessonIsLeft)
{
    // A skip button and a next button in a lesson that is both forced and skipable: other presses
    // can't end it, but the skip button may, after a question.
    script(group("GET_ALEN",
               "<step place='MAIN' act='SHOW' target='SKIP_UL' continue='DELAY'/>"
               "<step place='MAIN' act='SHOW' target='CHAT_BTN_NEXT_UL' continue='TOUCH_NEXT'/>",
               "force='true' skipable='true'")
        + waiting(jump("USER_RANK", 5, "POINT_PVP")));
    town();
    begin(Group::GET_ALEN);
    press(21007015);
    ASSERT_EQ(popupName(), "skip_popup");
    step(0.3);
    press(22007001); // no
    step(0.3);
    EXPECT_EQ(guide().getCurGroupType(), Group::GET_ALEN);
    press(21007015);
    step(0.3);
    // The lesson has no jump step of its own, so it is the skipping that leads to the waiting
    // group.
    press(22007002);
    EXPECT_EQ(guide().getCurGroupType(), Group::CONDITION_TRIGGER);
}

// --- Pointing

TEST_F(TutorialTest, PointsAtAButton)
{
    struct Case {
        const char* name;
        const char* force;
        int press;
        const char* reachesScreen;
        int groupAfter;
    };
    // While forced, just the target gets through. Without force a press elsewhere does two things:
    // it reaches the screen and it gives up the lesson for the waiting group.
    for (const Case& c : {
             Case{"the right one", "force='true'", 2007002, "2007002 ", Group::CONDITION_TRIGGER},
             Case{"another one while forced", "force='true'", 2007003, "", Group::GET_ALEN},
             Case{"another one leaves the lesson", "", 2007003, "2007003 ", Group::CONDITION_TRIGGER},
         }) {
        SCOPED_TRACE(c.name);
        script(group("GET_ALEN", kPoint + kToHub, c.force) + waiting(jump("USER_RANK", 5, "POINT_PVP")));
        // Opened anew for each case, so that the list of presses starts empty.
        TownLayer& screen = town();
        begin(Group::GET_ALEN);
        EXPECT_TRUE(sees({8003}) && sees({8005}));
        EXPECT_EQ(guide().getCurButtonTargetTag(), 2007002);
        press(c.press);
        EXPECT_EQ(screen.pressed, c.reachesScreen);
        EXPECT_EQ(guide().getCurGroupType(), c.groupAfter);
    }
}

TEST_F(TutorialTest, LooksForAButtonThatIsNotThereYet)
{
    // The town has 2007002 and 2007003 only, so this target is never found.
    const std::string missing = "<step place='MAIN' act='POINTING' parent='VIEW' target_tag='2007009'/>";
    script(group("GET_ALEN", missing) + group("IN_GACHA", missing, "force='true'")
        + waiting(jump("USER_RANK", 5, "POINT_PVP")));
    town();
    begin(Group::GET_ALEN);
    // With the half second in begin() the search has lasted 3.5 seconds here and 7.5 after the
    // next step, so the limit must lie between the two.
    step(3);
    EXPECT_EQ(guide().getCurGroupType(), Group::GET_ALEN);
    step(4);
    EXPECT_EQ(guide().getCurGroupType(), Group::CONDITION_TRIGGER) << "an optional lesson gives up";
    begin(Group::IN_GACHA);
    // A forced lesson has no such limit: 10.5 seconds of searching change nothing.
    step(10);
    EXPECT_EQ(guide().getCurGroupType(), Group::IN_GACHA);
}

TEST_F(TutorialTest, HoldsTheFlowWhileAScreenIsBusy)
{
    script(group("GET_ALEN", kTalk));
    town();
    // Done by hand instead of with begin(), whose half second would carry the talk past its first
    // step before the pause.
    guide().setCurGroupType(Group::GET_ALEN);
    guide().setIdxCurStep(0);
    guide()._process();
    guide().pauseProc(true);
    step(4);
    // A second pause starts the five seconds again. Eight seconds after the first one the step is
    // still 0, since just four have passed since this one; 1.5 more make 5.5, and the two delayed
    // steps run on to index 2.
    guide().pauseProc(true);
    step(4);
    EXPECT_EQ(guide().getIdxCurStep(), 0);
    step(1.5);
    EXPECT_EQ(guide().getIdxCurStep(), 2) << "five seconds after the last pause it goes on by itself";
}

// --- What starts a group

TEST_F(TutorialTest, StartsTheLastGroupWhoseConditionHolds)
{
    // IN_GACHA_1 and POINT_GUILD are named by jumps but have no group in this script. POINT_GUILD
    // comes last and shares map 4 with POINT_STORE, so it would win if groups without steps
    // counted.
    const std::string groups = group("POINT_PVP", kTalk) + group("POINT_STORE", kTalk) + group("SUMMON_LES", kTalk)
        + waiting(jump("USER_RANK", 10, "POINT_PVP") + jump("MAP_CLEAR", 4, "POINT_STORE")
            + jump("NUM_HERO", 5, "IN_GACHA_1", "place='GACHA'") + jump("MAP_CLEAR", 9, "SUMMON_LES")
            + jump("MAP_CLEAR", 4, "POINT_GUILD"));
    struct Case {
        const char* name;
        std::vector<int> maps;
        int rank;
        int finished;
        int started;
    };
    // With map 4 and rank 10 the jumps to POINT_PVP, POINT_STORE and POINT_GUILD all hold. The
    // last is passed over for want of steps, which leaves POINT_STORE; once that is finished, the
    // choice falls back to POINT_PVP. Map 9 alone doesn't satisfy the rule for map 4.
    for (const Case& c : {
             Case{"nothing yet", {1, 2}, 9, 0, Group::CONDITION_TRIGGER}, Case{"rank", {}, 10, 0, Group::POINT_PVP},
             Case{"both: the later one; a group without steps does not count", {4}, 10, 0, Group::POINT_STORE},
             Case{"not twice", {4}, 10, Group::POINT_STORE, Group::POINT_PVP},
             Case{"its goal is met", {9}, 1, 0, Group::CONDITION_TRIGGER}, // Les is there
         }) {
        SCOPED_TRACE(c.name);
        // The finished list outlives the loading of a script, so each case has to begin by
        // emptying it.
        guide().clearFinishedGroupList();
        guide().addFinishedGroupFromServer(static_cast<std::uint8_t>(c.finished));
        script(groups);
        town();
        begin(Group::CONDITION_TRIGGER);
        ASSERT_EQ(guide().getState(), CTutorialProcMgr::WAITING);
        guide().triggerAtCondition(c.maps, c.rank);
        EXPECT_EQ(guide().getCurGroupType(), c.started);
    }
    EXPECT_EQ(guidance().storeMap(), 4);
    // Changes the number in the loaded jump itself, from 10 to 33, so conditions checked later use
    // the new rank.
    guide().setTriggerContentsUserRank(Group::POINT_PVP, 33);
    EXPECT_EQ(guide().getTutorialGroup(Group::CONDITION_TRIGGER)->getTutorialStep(0)->getJump(0)->getTargetTag(), 33);
}

TEST_F(TutorialTest, ResumesWhereTheServerLeftIt)
{
    const std::string plain = "<step place='MAIN' act='SHOW' target='TEXT'/>";
    // In IN_GACHA the talk takes up steps 1 to 3 between two plain ones. Only step 1 has a
    // groupStart, so resuming at 4 goes back to 1. POINT_PVP has none at all, and so nowhere to
    // resume.
    script(group("PROLOG", kTalk) + group("GET_ALEN", kTalk + kToHub) + group("IN_GACHA", plain + kTalk + plain)
        + group("POINT_PVP", plain) + waiting(jump("USER_RANK", 5, "POINT_PVP")));
    struct Case {
        const char* name;
        int group, step, heroes;
        int resumedGroup, resumedStep;
        CTutorialProcMgr::ESTATE state;
    };
    // Group 0 has two meanings, told apart by the step: 0 is a player who hasn't begun, 1 one who
    // is through.
    for (const Case& c : {
             Case{"a new player", 0, 0, 1, Group::PROLOG, 0, CTutorialProcMgr::RUNNING},
             Case{"everything done", 0, 1, 9, Group::NONE, -1, CTutorialProcMgr::STOPPED},
             Case{"back to where a talk began", Group::IN_GACHA, 4, 5, Group::IN_GACHA, 1, CTutorialProcMgr::RUNNING},
             Case{"no place to resume", Group::POINT_PVP, 0, 5, Group::NONE, -1, CTutorialProcMgr::STOPPED},
             Case{"hub", Group::CONDITION_TRIGGER, 0, 5, Group::CONDITION_TRIGGER, 0, CTutorialProcMgr::WAITING},
             Case{"hub, but few heroes", Group::CONDITION_TRIGGER, 0, 3, Group::CONDITION_TRIGGER, 0,
                 CTutorialProcMgr::WAITING},
             Case{"unknown group", Group::FINISH, 0, 5, Group::NONE, -1, CTutorialProcMgr::RUNNING},
         }) {
        SCOPED_TRACE(c.name);
        town();
        // Clears what the previous case left behind. NONE and -1 stand for no lesson, and they are
        // also what the cases without a resumed lesson expect to find afterwards.
        guide().setState(CTutorialProcMgr::RUNNING);
        guide().setCurGroupType(Group::NONE);
        guide().setIdxCurStep(-1);
        guide().resume(&layer(), c.group, c.step, c.heroes);
        EXPECT_EQ(guide().getCurGroupType(), c.resumedGroup);
        EXPECT_EQ(guide().getIdxCurStep(), c.resumedStep);
        EXPECT_EQ(guide().getState(), c.state);
    }
}

TEST_F(TutorialTest, SurvivesItsScreenAndALostConnection)
{
    script(group("GET_ALEN", kTalk, "force='true'"));
    town();
    // Set up by hand so that the delay of the first step is still running when its layer is taken
    // away.
    guide().setCurGroupType(Group::GET_ALEN);
    guide().setIdxCurStep(0);
    guide()._process();
    guide().forgetLayer(&layer());
    step(1); // the delayed next step has nowhere to go
    EXPECT_FALSE(guide().getCurAbsLayer());

    // The manager needs a layer again before a group can be started on it.
    guide().setCurAbsLayerInfo(&layer(), nullptr);
    begin(Group::GET_ALEN);
    guidance().onNetworkConnectFail();
    EXPECT_EQ(guide().getCurGroupType(), Group::NONE);
    EXPECT_FALSE(guide().IsPlayingTutorial());
    EXPECT_TRUE(guide().getIsStopedWithError());
    ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
    EXPECT_FALSE(guide().getIsStopedWithError()) << "the game has been started again";

    // While it waits there is no lesson to break off, however few heroes there are.
    guide().setCurAbsLayerInfo(&layer(), nullptr);
    begin(Group::CONDITION_TRIGGER);
    guidance().onNetworkConnectFail();
    EXPECT_EQ(guide().getCurGroupType(), Group::CONDITION_TRIGGER);
}

// --- The sample's first hour

TEST_F(TutorialTest, TheSamplesFirstHourCanBePlayed)
{
    ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
    // Goes through the whole range of types; those without a group in the script give null and are
    // passed over by the inner loop's condition.
    for (int type = Group::PROLOG; type <= Group::FINISH; ++type) {
        const Group* lesson = guide().getTutorialGroup(type);
        for (int i = 0; lesson && i < lesson->getStepCount(); ++i) {
            const CTutorialStep& step = *lesson->getTutorialStep(i);
            // Only texts that start with "ui." are keys and need a translation; anything else
            // passes.
            EXPECT_TRUE(!step.getStrMsg().starts_with("ui.") || !ui::localized(step.getStrMsg()).empty())
                << step.getStrMsg();
            EXPECT_TRUE(
                step.getActionType() != CTutorialStep::JUMP || guide().getTutorialGroup(step.getTargetGroupType()))
                << "group " << type;
        }
    }
    // The lesson points at 2007007, which the fixture's town doesn't have, so the layout is
    // replaced before the screen is opened.
    layout("Town.xml", button(6, 640));
    town();
    begin(Group::GET_ALEN);
    // Each of the three talks gets two seconds to reach its next button; pressed sooner, the
    // button might not be there yet.
    for (int text = 0; text < 3; ++text) {
        step(2);
        press(kNext);
    }
    step(2);
    EXPECT_EQ(guide().getCurButtonTargetTag(), 2007007) << "the summoning circle";
}

// --- The people of the town

TEST_F(TutorialTest, PeopleSayTheirLines)
{
    CNpcChatMgr& people = *CNpcChatMgr::getInstance();
    ASSERT_TRUE(people.load("Kelda/data/npc_chat.xml"));
    const auto label = engine::Label::create("-", ui::defaultFont(), 20);
    people.UI_setNpcString(CNpcChatMgr::FORGE, CNpcChatData::ENTER1, label);
    EXPECT_EQ(label->text(), "Mind the sparks.");
    // Neither a missing line nor a person and line out of range may clear the label, so both calls
    // must leave the first text standing.
    people.UI_setNpcString(CNpcChatMgr::FORGE, CNpcChatData::BUY4, label);
    people.UI_setNpcString(99, 99, label);
    EXPECT_EQ(label->text(), "Mind the sparks.") << "who has nothing to say changes nothing";

    // The screens draw one of several lines: all of them must be there.
    using Line = CNpcChatData;
    struct Case {
        int person, first, last;
    };
    // Each range runs through neighbouring values of the enum, so first and last also take in
    // every kind of line between them. Reordering the enum changes what is checked here.
    for (const auto& [person, first, last] : {
             Case{CNpcChatMgr::SHOP_NORMAL, Line::ENTER1, Line::ENTER3},
             Case{CNpcChatMgr::SHOP_NORMAL, Line::BUY1, Line::BUY3},
             Case{CNpcChatMgr::SHOP_PVP, Line::ENTER1, Line::ENTER3},
             Case{CNpcChatMgr::SHOP_PVP, Line::BUY1, Line::BUY3},
             Case{CNpcChatMgr::SHOP_TOWER, Line::ENTER1, Line::ENTER3},
             Case{CNpcChatMgr::SHOP_TOWER, Line::BUY1, Line::NPC_TOUCH2},
             Case{CNpcChatMgr::SHOP_WAGON, Line::ENTER1, Line::NPC_TOUCH2},
             Case{CNpcChatMgr::SHOP_PLANE, Line::ENTER1, Line::NPC_TOUCH2},
             Case{CNpcChatMgr::SHOP_GUILD, Line::ENTER1, Line::ENTER3},
             Case{CNpcChatMgr::SHOP_GUILD, Line::BUY1, Line::NPC_TOUCH2},
             Case{CNpcChatMgr::DAILY_QUEST, Line::ENTER1, Line::ENTER3},
             Case{CNpcChatMgr::DAILY_QUEST, Line::NPC_TOUCH1, Line::NPC_TOUCH6},
             Case{CNpcChatMgr::MISSION, Line::ENTER1, Line::ENTER2},
             Case{CNpcChatMgr::MISSION, Line::NPC_TOUCH1, Line::NPC_TOUCH2},
             Case{CNpcChatMgr::FORGE, Line::ENTER1, Line::ENTER3},
             Case{CNpcChatMgr::FORGE, Line::NPC_TOUCH1, Line::NPC_TOUCH2},
             Case{CNpcChatMgr::RESTAURANT_CHEF, Line::ENTER1, Line::ENTER2},
             Case{CNpcChatMgr::RESTAURANT_CHEF, Line::NPC_TOUCH1, Line::NPC_TOUCH4},
             Case{CNpcChatMgr::RESTAURANT_EXCHANGE, Line::ENTER1, Line::ENTER4},
             Case{CNpcChatMgr::RESTAURANT_EXCHANGE, Line::NPC_TOUCH1, Line::REFRESH},
         })
        for (int line = first; line <= last; ++line)
            EXPECT_NE(people.getChatData(person, line), "") << person << " " << line;
    // The name without its second T is accepted for this type. Names are also compared with their
    // case, so "forge" is no kind.
    EXPECT_EQ(CNpcChatData::string2Type("GUILD_REINFORCEMEN2"), CNpcChatData::GUILD_REINFORCEMENT2);
    EXPECT_EQ(CNpcChatMgr::string2KindType("forge"), CNpcChatMgr::NO_KIND);
    install(static_cast<KeeperVoice*>(nullptr));
}
