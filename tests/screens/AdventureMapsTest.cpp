/*
 * Drives the adventure map screens by touch and reads back what they show. The fixture signs in a
 * player strong enough for the maps, registers the map, chapter and info scenes and opens an empty
 * scene below them. Tests write cleared maps straight into the player's progress, open the map and
 * press buttons or places. The outcome is read from the top scene, the current page, the page
 * dots, toasts and popups. Pages are counted from 0, and time has to be stepped on before a page
 * turn or scene change is looked at.
 */
#include "data/BattleChapterInfoMgr.h"
#include "game/system/adventure/MapChapterLayer.h"
#include "game/system/adventure/MapLayer.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "lib/PacketWriter.h"
#include "ui/ScreenKit.h"


class MapsTest : public ScreenKit {
protected:
    static constexpr int kStory = 6007002;
    static constexpr int kHeroes = 6007003;
    static constexpr int kPrevious = 6007004;
    static constexpr int kNext = 6007005;
    static constexpr int kChapters = 6007006;
    static constexpr int kDifficulty = 6007009;
    static constexpr int kFrontier = 1; // a big place; small ones keep their tag

    MapsTest()
    {
        enterWorld();
        signIn(77, 88);
        me().purse.level = 90;
        for (int hero = 1; hero <= 5; ++hero) // fewer are a beginner's
            me().grant(POINT_HERO, 1, hero);
        registerScenes({{SCENE_MAP, MapScene::create}, {SCENE_MAP_CHAPTER, MapChapterScene::create},
            {SCENE_MAP_INFO, MapInfoScene::create}});
        open<AbsLayer, SCENE_SYSTEM>();
    }
    Player& me() { return *hub->GetPlayer(); }
    // Progress is written without any server, so it has to be in place before the screen that
    // shows it reads it.
    void clear(int first, int last, int stars = 3)
    {
        for (int map = first; map <= last; ++map)
            me().mapProgress().pushMapClearInfo({map, static_cast<std::uint8_t>(stars), 1, 0});
    }
    void openMap(const char* param = nullptr) { open<MapLayer, SCENE_MAP>(param); }
    int topScene() { return layouts().topSceneTag(); }

    engine::PageView* pages() { return ui::find<engine::PageView>(layer().getView(), {10000, 10000}); }
    void pressIn(Node* parent, int tag, int button)
    {
        Node* found = ui::find(parent, {tag, button});
        ASSERT_TRUE(found);
        touch(found->toWorld({found->width() / 2, found->height() / 2}));
    }
    // Places on different pages may share a tag, so the search starts from the page now shown.
    void pressSpot(int tag) { pressIn(pages()->page(pages()->currentPage()), tag, 2007002); }
    std::string toastText() { return textAt({110000, 9000}); }
    std::string dots() // from left to right: o a page, * the one to be seen
    {
        // Sorted by position, as the order of the children need not be the order on the screen.
        std::map<float, char> shown;
        const Node* row = ui::find(layer().getView(), {10000, 20000});
        for (const auto& dot : row->children())
            if (dot->visible())
                shown[dot->position().x] = dot->tag() == 8019 ? '*' : 'o';
        std::string out;
        for (const auto& [x, sign] : shown)
            out += sign;
        return out;
    }
};

TEST_F(MapsTest, ANewcomerSeesOneWay)
{
    openMap();
    look("map_new");
    EXPECT_EQ(dots(), "");
    pressSpot(20000);
    EXPECT_EQ(topScene(), SCENE_MAP) << "the second place is closed";
    pressSpot(10000);
    EXPECT_EQ(topScene(), SCENE_MAP_INFO);
}

TEST_F(MapsTest, PagesTurnOnAllStoryRoadsTogether)
{
    clear(1, 30);
    openMap();
    // Five pages with the last one shown, so the step back below lands on index 3.
    EXPECT_EQ(dots(), "oooo*");
    press(kPrevious);
    step(0.5);
    EXPECT_EQ(dots(), "ooo*o");
    look("map_story");
    press(kDifficulty);
    step(0.5);
    press(22007003);
    step(0.5);
    EXPECT_EQ(pages()->currentPage(), 3) << "the same chapter, harder";
    EXPECT_EQ(lastStoryMapType(), CMapInfo::TYPE_STORY_DIFFICULTY1);
    press(kHeroes);
    step(0.5);
    EXPECT_EQ(pages()->currentPage(), 0);
    look("map_heroes");
    press(kStory);
    step(0.5);
    // The story comes back to the page it was left on, although the heroes' road was at page 0.
    EXPECT_EQ(pages()->currentPage(), 3);
}

TEST_F(MapsTest, AChapterBeyondTheRoadOpensItsLastPage)
{
    clear(1, 30);
    MapChapterLayer::s_eLinkType = CMapLinkInfo::LINK_FOOD;
    // Far more than there are chapters; the target is cut down to the last page.
    MapLayer::s_idxTargetChapter = 100;
    openMap();
    step(0.5);
    const int last = pages()->pageCount() - 1;
    // The step back below needs a page before the last.
    ASSERT_GT(last, 0);
    EXPECT_EQ(pages()->currentPage(), last);
    press(kPrevious);
    step(0.5);
    EXPECT_EQ(pages()->currentPage(), last - 1);
    // The link type is static and would otherwise carry over into the tests that follow.
    MapChapterLayer::s_eLinkType = CMapLinkInfo::LINK_NORMAL;
}

TEST_F(MapsTest, ASmallPlaceIsPassedOnce)
{
    clear(1, 2, 2);
    openMap();
    pressSpot(10000);
    step(0.5);
    // The first place stays shut although the second opens, and both are cleared with two stars:
    // being cleared does not close a place by itself.
    EXPECT_EQ(topScene(), SCENE_MAP);
    pressSpot(20000);
    settle();
    EXPECT_EQ(topScene(), SCENE_MAP_INFO);
}

TEST_F(MapsTest, TellsWhatIsMissing)
{
    openMap("hero");
    pressSpot(kFrontier);
    EXPECT_EQ(toastText(), "Clear the story map first.");
    clear(1, 6);
    rememberStoryMapType(CMapInfo::TYPE_STORY_DIFFICULTY1);
    press(kStory);
    step(0.5);
    pressSpot(kFrontier);
    EXPECT_EQ(toastText(), "Collect all stars on Normal first.");
    // Map 7 completes the stars of the first chapter, so what is left to stop the player is the
    // level, lowered just below.
    clear(7, 7);
    me().purse.level = 5;
    pressSpot(kFrontier);
    EXPECT_EQ(toastText(), "Opens at level 13.");
    EXPECT_EQ(topScene(), SCENE_MAP);
}

TEST_F(MapsTest, ACompletedChapterLeadsToTheNext)
{
    clear(1, 6);
    openMap();
    pressSpot(kFrontier);
    settle();
    ASSERT_EQ(topScene(), SCENE_MAP_INFO);
    // The last map of the chapter is won while its info scene is open, so the map finds out when
    // that scene closes and it is on top again.
    clear(7, 7);
    layouts().CloseScene(false, 1);
    step(1);
    ASSERT_EQ(topScene(), SCENE_MAP_CHAPTER);
    EXPECT_EQ(popupName(), "Popup_ShowAppReview.xml");
    look("chapters_review");
    press(22007002);
    press(22007003);
    look("chapters");
    press(7007002);
    settle();
    EXPECT_EQ(topScene(), SCENE_MAP);
    // The scene of the fixture and the map: the chapter list has closed instead of staying between
    // them.
    EXPECT_EQ(layouts().sceneCount(), 2u);
    EXPECT_EQ(pages()->currentPage(), 1);
    press(kChapters);
    settle();
    EXPECT_EQ(popupName(), "") << "only after a chapter";
    pressIn(layer().getView(), 10000, 6007002);
    settle();
    EXPECT_EQ(pages()->currentPage(), 0);
}

TEST_F(MapsTest, StarsArePaidForInOrder)
{
    connectToGame();
    clear(1, 7);
    // Maps 1001 to 1007 are the same chapter one difficulty up, so both rewards are due and their
    // order matters.
    clear(1001, 1007);
    openMap();
    press(kPrevious);
    step(0.5);
    press(kDifficulty);
    step(0.5);
    press(22007003);
    step(0.5);
    press(6007010);
    EXPECT_EQ(toastText(), "Claim the easier reward first.");
    EXPECT_EQ(sentIds().find("554"), std::string::npos);
    // Marks the easier reward as taken, after which the same button sends the request.
    me().mapProgress().Chapter_Clear(1, 0);
    press(6007010);
    EXPECT_NE(sentIds().find("554"), std::string::npos);
    const ST_Point reward{POINT_CRYSTAL, 110, 0};
    me().mapProgress().Chapter_Clear(1, 1);
    // Result 1, chapter 1, difficulty 1 and the reward as raw bytes, so the layout of `ST_Point`
    // is part of the message.
    tell(555, PacketWriter().i32(1).u8(1).u8(1).raw(&reward, sizeof reward));
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    press(22007002);
    EXPECT_EQ(popupName(), "");
    look("map_reward");
    layer().clearPopup();
    EXPECT_FALSE(isShown({40000, 10000}));
    look("map_rewarded");
}
