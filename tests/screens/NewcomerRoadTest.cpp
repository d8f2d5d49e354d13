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
