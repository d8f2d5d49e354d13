// A new player's first quarter of an hour against the local server: from the story to the first battle won, pressing
// nothing but what the finger shows.
#include "screens/LiveKit.h"

#include "tutorial/TutorialTags.h"

// Drives the real screens by polling: time moves in quarter seconds, and between steps the fixture
// asks the guide which button it wants. A negative target tag means that nothing is pointed at.
// mine() and theirs() are two separate records of the player, so a test can check whether
// something has reached the other side.
class NewcomerRoad : public LiveKit {
protected:
    static CTutorialProcMgr& guide() { return *CTutorialProcMgr::getInstance(); }
    static int scene() { return layouts().topSceneTag(); }

    // gtest's ASSERT macros return from the function they stand in. That is why this helper
    // returns void, and why a failure here ends the helper but not the test that called it.
    void skipStory()
    {
        signIn(server::Beginning::Newcomer);
        ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
        // Both ends are included, so this needs POINT_PVP to POINT_FOREST to be consecutive
        // enumerators. A lesson added between them is covered without a change here.
        for (int later = CTutorialGroup::POINT_PVP; later <= CTutorialGroup::POINT_FOREST; ++later)
            guide().setTriggerContentsUserRank(later, 99);
        layouts().openScene(SCENE_PROLOG, false, false);
        ASSERT_TRUE(playUntil([this] { return popupName() == "popup.prologue.skip"; }));
        press(22007003);
        ASSERT_TRUE(playUntil([] { return scene() == SCENE_SYSTEM; }));
    }
    // In the town, with so many heroes: the lesson that is due begins.
    void beginWith(int heroes)
    {
        signIn(server::Beginning::Newcomer);
        ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
        guide().clearFinishedGroupList();
        // One hero fewer than asked for is granted: beginWith(1) grants none, beginWith(5) grants
        // all four of these. The array sets the limit, so five is the largest number that may be
        // passed.
        constexpr int friends[] = {2, 1, 4, 5};
        // Both records get the same heroes, so that the two sides agree on how many there are.
        for (Player* player : {&mine(), &theirs()})
            for (int i = 0; i < heroes - 1; ++i)
                player->grant(POINT_HERO, 1, friends[i]);
        layouts().openScene(SCENE_SYSTEM, false, false);
        play();
        // layer() is asked for after the scene has been opened and played, so the guide is given
        // the town's layer and not that of an earlier screen.
        guide().resume(&layer(), CTutorialGroup::CONDITION_TRIGGER, 0, heroes);
        tutorial().triggerAtCondition({}, 0);
    }
    template <class Condition>
    bool followUntil(Condition isThere, int seconds = 120)
    {
        // Four rounds make a second, so the default of 120 seconds allows 480 rounds. The
        // condition is asked before each round and again before a press, because a press after the
        // goal is reached could lead away from it.
        for (int quarter = 0; quarter < 4 * seconds && !isThere(); ++quarter) {
            play(0.25);
            // The error popup goes first, as it would lie over whatever the finger shows.
            // Answering it lets a lesson go on after a lost reply. During a battle nothing is
            // pressed.
            if (popupName() == "popup_net_error")
                press(22007003);
            else if (!hub->getIsInLuaBattle() && guide().getCurButtonTargetTag() >= 0 && !isThere())
                pressWhatIsShown();
        }
        return isThere();
    }
    // Where the ring is, or the owl's "next".
    void pressWhatIsShown()
    {
        // The ring's position is relative to its parent, while touch() takes a place in the world,
        // hence the conversion. Without a visible ring the button is pressed by its tag.
        const Node* ring = ui::find(layer().getTutorialView(), {tag::Overlay, tag::Ring});
        if (ring && ring->visible())
            touch(ring->parent()->toWorld(ring->position()));
        else
            press(guide().getCurButtonTargetTag());
    }
};

TEST_F(NewcomerRoad, LeadsToAWonBattleWhateverElseIsPressed)
{
    // Places a curious player might touch although the finger is elsewhere. None of them may throw
    // the lessons off their road.
    const engine::Point besides[] = {{60, 670}, {1230, 130}, {420, 260}, {1096, 96}, {640, 360}};
    skipStory();
    int presses = 0;
    // 1600 quarters are 400 seconds of play at most, battle included. The loop ends sooner when
    // the result screen is on top.
    for (int quarter = 0; quarter < 1600 && scene() != SCENE_RESULT; ++quarter) {
        play(0.25);
        if (hub->getIsInLuaBattle())
            continue;
        // Once a second, on rounds 0, 4, 8 and so on, the stray touches come before the right one,
        // so the lesson has to survive them first.
        if (quarter % 4 == 0)
            for (const engine::Point place : besides)
                touch(place);
        if (guide().getCurButtonTargetTag() < 0)
            continue;
        // Counting from 100 keeps three digits in the picture names, so they sort in the order of
        // the presses.
        look("finger" + std::to_string(100 + presses++));
        pressWhatIsShown();
    }
    play(3);
    look("result");
    ASSERT_EQ(scene(), SCENE_RESULT);
    // The record is looked up in theirs(), which shows that the victory was reported and not just
    // displayed.
    const ST_MapClear* clear = theirs().mapProgress().findMapClearInfo(1);
    ASSERT_TRUE(clear);
    EXPECT_EQ(int{clear->stars}, 3);
}

TEST_F(NewcomerRoad, GoesOnAfterASummonThatCameToNothing)
{
    const auto isAsked = [] { return guide().getCurButtonTargetTag() == 4007002; };
    struct Case {
        const char* name;
        const char* fault;
        int sleepingFrames = 0;
    };
    beginWith(1);
    ASSERT_TRUE(followUntil([] { return scene() == SCENE_GACHA; }));
    // Forty presses, 0.05 seconds apart, cover two seconds, so Back is hit at many moments while
    // the screen is still opening.
    for (int time = 0; time < 40; ++time) {
        pressBack();
        play(0.05);
    }
    EXPECT_TRUE(followUntil(isAsked)) << "left as it opened";
    int heroes = 1;
    // A reply may be lost, refused or late. The cases share one run, and each leaves the lesson
    // where the next one begins.
    for (const Case& c : {Case{"lost", "silence:157"}, Case{"refused", "refuse:157"}, Case{"late", "", 400}}) {
        SCOPED_TRACE(c.name);
        ASSERT_TRUE(followUntil(isAsked));
        local->game.faults.add(server::Fault::parse(c.fault));
        pressWhatIsShown();
        sleepingFrames = c.sleepingFrames;
        ++heroes;
        // The count must be exact: 2, 3 and 4 heroes after the three cases. A summon that was
        // tried again may neither be lost nor pay twice, and the finger has to ask for the next
        // one.
        EXPECT_TRUE(followUntil([&] { return mine().characters().GetCharacterCount() == heroes && isAsked(); }))
            << "the finger points at " << guide().getCurButtonTargetTag();
    }
}

TEST_F(NewcomerRoad, AFirstBattleOutlivesAnOutage)
{
    constexpr int start = 4007002, chatStrip = 26007901;
    beginWith(kDeckSize);
    layouts().setNotificationLayer();
    ASSERT_TRUE(
        followUntil([] { return scene() == SCENE_MAP_ENTER_CHARACTER && guide().getCurButtonTargetTag() == start; }));
    pressWhatIsShown();
    ASSERT_TRUE(playUntil([] { return layouts().getIsIgnoreMenuEvent(); })); // the heroes run to the door
    // The connection goes after the battle was asked for and before it begins, so the fight has to
    // start and end without it.
    hub->Network_GiveUp();
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    play(1);
    look("battle");
    EXPECT_FALSE(findButton(chatLayer(), chatStrip)) << "it would lie over the heroes' cards";
    // This wait includes a whole battle, in which followUntil() just lets time pass, so it gets
    // 300 seconds instead of 120.
    ASSERT_TRUE(followUntil([] { return scene() == SCENE_RESULT; }, 300));
    EXPECT_TRUE(playUntil([this] { return theirs().mapProgress().findMapClearInfo(1); }));
    EXPECT_FALSE(guide().getIsStopedWithError()) << "\"connect again\" would begin anew, and forget the battle";
}

TEST_F(NewcomerRoad, AWonFirstBattleIsNotAskedForAgain)
{
    beginWith(kDeckSize);
    ASSERT_EQ(guide().getCurGroupType(), CTutorialGroup::FIRST_BATTLE);
    // The victory is entered in mine() alone, as if the end of the lesson had never been stored
    // elsewhere. The lesson must then stay away both when it is resumed directly and when it is
    // triggered from an empty list.
    mine().mapProgress().pushMapClearInfo({1, 3, 0, 0});
    guide().resume(&layer(), CTutorialGroup::FIRST_BATTLE, 3, kDeckSize);
    EXPECT_FALSE(guide().IsForcePlaying()) << "after a new start";
    guide().clearFinishedGroupList(); // the server hasn't heard of the lesson's end
    tutorial().triggerAtCondition({}, 0);
    EXPECT_FALSE(guide().IsForcePlaying()) << "in the same program";
}

TEST_F(NewcomerRoad, LaterShowsEachNewPlaceAndLeavesTheHeroMapsOpen)
{
    constexpr int heroMaps = 6007003;
    signIn();
    ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
    for (int shown = CTutorialGroup::POINT_FOREST; shown >= CTutorialGroup::POINT_PVP; --shown) {
        if (shown == CTutorialGroup::POINT_STORE)
            continue; // opened by a map
        SCOPED_TRACE(shown);
        guide().clearFinishedGroupList();
        // Every lesson but one is marked as finished, so the one under test is the only one that
        // can be due, whatever order the guide prefers.
        for (int lesson = CTutorialGroup::PROLOG; lesson < CTutorialGroup::FINISH; ++lesson)
            if (lesson != shown)
                guide().addFinishedGroupFromServer(static_cast<std::uint8_t>(lesson));
        layouts().openScene(SCENE_SYSTEM, false, false);
        play();
        guide().resume(&layer(), CTutorialGroup::CONDITION_TRIGGER, 0, kDeckSize);
        tutorial().triggerAtCondition({}, mine().purse.level);
        EXPECT_EQ(guide().getCurGroupType(), shown);
        // Following the finger has to lead somewhere within 20 seconds: to another scene or to a
        // popup.
        EXPECT_TRUE(followUntil([this] { return scene() != SCENE_SYSTEM || popupName() != ""; }, 20))
            << "the middle of the ring is air";
        play(2);
        if (shown != CTutorialGroup::POINT_PVE_HERO)
            continue;
        const auto* button = dynamic_cast<CustomActionButton*>(findButton(layouts().getScene(), heroMaps));
        ASSERT_TRUE(button);
        EXPECT_TRUE(button->isEnabled());
    }
}
