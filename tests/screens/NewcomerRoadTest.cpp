// A new player's first quarter of an hour against the local server: from the story to the first battle won, pressing
// nothing but what the finger shows.
#include "screens/LiveKit.h"

#include "tutorial/TutorialTags.h"

class NewcomerRoad : public LiveKit {
protected:
    static CTutorialProcMgr& guide() { return *CTutorialProcMgr::getInstance(); }
    static int scene() { return layouts().topSceneTag(); }

    void skipStory()
    {
        signIn(server::Beginning::Newcomer);
        ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
        for (int later = CTutorialGroup::POINT_PVP; later <= CTutorialGroup::POINT_FOREST; ++later)
            guide().setTriggerContentsUserRank(later, 99);
        layouts().openScene(SCENE_PROLOG, false, false);
        ASSERT_TRUE(playUntil([this] { return popupName() == "popup.prologue.skip"; }));
        press(22007003);
        ASSERT_TRUE(playUntil([] { return scene() == SCENE_SYSTEM; }));
    }
    // Where the ring is, or the owl's "next".
    void pressWhatIsShown()
    {
        const Node* ring = ui::find(layer().getTutorialView(), {tag::Overlay, tag::Ring});
        if (ring && ring->visible())
            touch(ring->parent()->toWorld(ring->position()));
        else
            press(guide().getCurButtonTargetTag());
    }
};

TEST_F(NewcomerRoad, LeadsToAWonBattleWhateverElseIsPressed)
{
    const engine::Point besides[] = {{60, 670}, {1230, 130}, {420, 260}, {1096, 96}, {640, 360}};
    skipStory();
    int presses = 0;
    for (int quarter = 0; quarter < 1600 && scene() != SCENE_RESULT; ++quarter) {
        play(0.25);
        if (hub->getIsInLuaBattle())
            continue;
        if (quarter % 4 == 0)
            for (const engine::Point place : besides)
                touch(place);
        if (guide().getCurButtonTargetTag() < 0)
            continue;
        look("finger" + std::to_string(100 + presses++));
        pressWhatIsShown();
    }
    play(3);
    look("result");
    ASSERT_EQ(scene(), SCENE_RESULT);
    const ST_MapClear* clear = theirs().mapProgress().findMapClearInfo(1);
    ASSERT_TRUE(clear);
    EXPECT_EQ(int{clear->stars}, 3);
}

TEST_F(NewcomerRoad, LaterShowsTheHeroMapsAndLeavesThemOpen)
{
    constexpr int heroMaps = 6007003;
    signIn();
    ASSERT_TRUE(guide().load("Kelda/data/tutorial_info.xml"));
    guide().clearFinishedGroupList();
    for (int lesson = CTutorialGroup::PROLOG; lesson < CTutorialGroup::FINISH; ++lesson)
        if (lesson != CTutorialGroup::POINT_PVE_HERO)
            guide().addFinishedGroupFromServer(static_cast<std::uint8_t>(lesson));
    layouts().openScene(SCENE_SYSTEM, false, false);
    play();
    guide().resume(&layer(), CTutorialGroup::CONDITION_TRIGGER, 0, kDeckSize);
    tutorial().triggerAtCondition({}, mine().purse.level);
    for (int quarter = 0; quarter < 200 && scene() != SCENE_MAP; ++quarter) {
        play(0.25);
        if (guide().getCurButtonTargetTag() >= 0)
            pressWhatIsShown();
    }
    ASSERT_EQ(scene(), SCENE_MAP);
    play(2);
    const auto* button = dynamic_cast<CustomActionButton*>(findButton(layouts().getScene(), heroMaps));
    ASSERT_TRUE(button);
    EXPECT_TRUE(button->isEnabled());
}
