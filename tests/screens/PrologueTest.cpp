/*
 * Takes a newcomer through the picture story, its prologue battle and the talk that ends in the
 * town, then shows new heroes and plays the story again from the chapter map. Time passes just in
 * step(), so each wait is chosen to fall before or after a page turns or a popup opens. The guide
 * is one shared object: the fixture loads it before a test and removes it afterwards, so no lesson
 * leaks into the next test. A battle is replaced where the test wants to decide when it ends.
 */
#include "engine/event/NotificationCenter.h"
#include "engine/storage/Settings.h"
#include "game/system/adventure/MapChapterLayer.h"
#include "game/system/adventure/MapLayer.h"
#include "game/system/start/PrologLayer.h"
#include "lib/PacketWriter.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/ScreenKit.h"

using Group = CTutorialGroup;

namespace {

// A scene with a menu and nothing else, used under several scene tags where the screen's own
// content doesn't matter.
class EmptyScreen : public AbsLayer {
public:
    void initMenu(Sprite*, Sprite* menu, Sprite*) override { layouts().createLayer(menu, "MainUIMenuTest.xml"); }
};

// Claims that the prologue battle has begun and counts the calls, but never reports an end. The
// test has to send the player back itself.
class RecordingBattles : public Battles {
public:
    bool runPrologue() override
    {
        ++fought;
        return true;
    }
    int fought = 0;
};

}

class NewcomerTest : public ScreenKit {
protected:
    NewcomerTest()
    {
        enterWorld();
        // The end of the story opens the town, so a scene must be registered for it. An empty one
        // will do.
        registerScenes({{SCENE_SYSTEM, ScreenScene<EmptyScreen, SCENE_SYSTEM>::create}});
        layouts().initEffects("Kelda/image/effect/", "Kelda/en/image/effect/", "s/");
        signIn(77, 88);
        hub->GetPlayer()->purse.level = 1;
        hub->GetPlayer()->grant(POINT_HERO, 1, 9);
        hub->setIsNewAccount(true);
        guide().load("Kelda/data/tutorial_info.xml");
    }
    ~NewcomerTest() override
    {
        // The arena is a local variable of the test and is gone when this destructor runs, so the
        // pointer to it may not stay installed.
        install(static_cast<Battles*>(nullptr));
        CTutorialProcMgr::removeInstance();
    }

    static CTutorialProcMgr& guide() { return *CTutorialProcMgr::getInstance(); }
    // Empty when the guide has no current step, which is how the tests see that the story is
    // waiting.
    std::string page() // of the picture book
    {
        const auto* step = guide().getCurTutorialStep();
        return step ? step->getStrMsg() : "";
    }
    void pressThroughTalk()
    {
        // Two texts follow one another, and each gets two seconds before its "next" is pressed.
        for (int text = 0; text < 2; ++text) {
            step(2);
            press(21007021);
        }
        step(2);
    }
    int topScene() { return layouts().getScene()->getSceneTag(); }
};

// --- The story

TEST_F(NewcomerTest, HearsTheStoryAndComesToTheTown)
{
    RecordingBattles arena;
    install(&arena);
    open<PrologLayer, SCENE_PROLOG>();
    ASSERT_EQ(popupName(), "popup.prologue.skip");
    press(22007002);
    EXPECT_EQ(page(), "s1");
    // The first button asks whether to skip and 21007020 confirms. Here nobody confirms: after 4 +
    // 2.2 seconds the page has turned by itself and must have taken the question with it.
    step(4);
    press(21007019);
    const Node* hint = ui::find(layer().getTutorialView(), {10000, 8010});
    EXPECT_TRUE(hint->visible());
    step(2.2);
    EXPECT_EQ(page(), "s2");
    EXPECT_FALSE(hint->visible()) << "the question was about the page before";

    press(21007019);
    EXPECT_EQ(page(), "s2") << "one press only asks";
    step(5.5);
    // Asked and confirmed in one go, this skips all the pages that are left, and the battle is
    // started once.
    press(21007019);
    press(21007020);
    step(1);
    EXPECT_EQ(arena.fought, 1) << "who skips a page skips the rest of them";
    step(5);
    EXPECT_EQ(page(), "") << "the battle takes its time";

    // Stands for the return from the battle. Until then the story has no page, however long it
    // waits.
    layer().notifyEnter(true);
    step(0.2);
    EXPECT_EQ(page(), "s11");
    EXPECT_EQ(engine::settings().getInt("ProcessCode"), 10);
    step(13);
    pressThroughTalk();
    EXPECT_EQ(topScene(), SCENE_SYSTEM);
    EXPECT_EQ(guide().getCurGroupType(), Group::GET_ALEN);
}

TEST_F(NewcomerTest, HearsTheWholeStoryWhereNothingCanBeShownOrFought)
{
    const std::string nothing = folder / "nothing";
    std::filesystem::create_directories(nothing);
    open<PrologLayer, SCENE_PROLOG>();
    // The files are taken away after the screen has opened, so just the story's own pictures are
    // missing. No arena is installed either. The story must still get to the talk with its "next"
    // button instead of waiting for something that can't come.
    engine::files().setPackageRoot(nothing);
    engine::files().setSearchPaths({nothing});
    press(22007002);
    step(3);
    EXPECT_EQ(guide().getCurTutorialStep()->getTargetType(), CTutorialStep::BTN_NEXT);
}

TEST_F(NewcomerTest, MaySkipTheStory)
{
    connectToGame();
    open<PrologLayer, SCENE_PROLOG>();
    pressBack();
    EXPECT_NE(popupName(), "") << "there is nothing behind the question";
    press(22007003);
    const auto requests = sent();
    ASSERT_FALSE(requests.empty());
    EXPECT_EQ(requests[0].id, 206);
    // The byte at offset 16 names the lesson to go on with. The player's own record has moved to
    // it as well, although no answer was told.
    EXPECT_EQ(requests[0].payloadReader().u8(16), Group::GET_ALEN);
    EXPECT_EQ(hub->GetPlayer()->gacha.tutorialStep, Group::GET_ALEN);
    EXPECT_EQ(topScene(), SCENE_SYSTEM);
    EXPECT_EQ(guide().getCurGroupType(), Group::GET_ALEN);
}

TEST_F(NewcomerTest, GetsASimplerPictureAfterAStoryThatBrokeOff)
{
    auto& settings = engine::settings();
    open<PrologLayer, SCENE_PROLOG>();
    EXPECT_FALSE(settings.has("BGEffectSetting"));
    settings.setBool("BGEffectSetting", true);
    // A second opening without an end to the first counts as a story that broke off, and the
    // effects and the frame rate are turned down.
    open<PrologLayer, SCENE_PROLOG>();
    // The fallback values, true here and 2 below, are the opposite of what is expected, so a
    // setting that was never written fails the test.
    EXPECT_FALSE(settings.getBool("BGEffectSetting", true));
    EXPECT_EQ(settings.getInt("FrameRate", 2), 0);
    // The player turns the effects on again. A further opening must respect that choice.
    settings.setBool("BGEffectSetting", true);
    open<PrologLayer, SCENE_PROLOG>();
    EXPECT_TRUE(settings.getBool("BGEffectSetting")) << "only once";
}

// --- A new hero

class NewHeroTest : public NewcomerTest {
protected:
    NewHeroTest()
    {
        for (const int hero : {1, 2, 3, 4, 5})
            hub->GetPlayer()->grant(POINT_HERO, 1, hero);
        // The guide is stopped so that no lesson mixes with the presentation.
        guide().setState(CTutorialProcMgr::STOPPED);
    }
    bool shows(int name) // picture of the hero's name
    {
        // The node exists in the layout either way. Only a child named "src" shows that a picture
        // was really loaded into it.
        const Node* picture = at({10000, 10000, name});
        return picture && picture->childNamed("src");
    }
};

TEST_F(NewHeroTest, IsShownUntilThePlayerHasSeenEnough)
{
    struct Case {
        const char* name;
        int scene;
        const char* locale;
        int stones;
        bool hasAgain;
        bool hasLocalName;
    };
    for (const Case& c : {
             Case{"anywhere", SCENE_STORE, "en", 0, false, false},
             Case{"after a summons", SCENE_GACHA, "en", 0, true, false},
             Case{"twice", SCENE_GACHA, "ko", 3, false, true},
         }) {
        SCOPED_TRACE(c.name);
        hub->setLocaleString(c.locale);
        // The scene tag is a template argument, so the table's value can't be passed on and each
        // tag needs its own call.
        if (c.scene == SCENE_GACHA)
            open<EmptyScreen, SCENE_GACHA>();
        else
            open<EmptyScreen, SCENE_STORE>();
        bool isOver = false;
        presentNewHero(layer(), 27, c.stones, [&] { isOver = true; });
        EXPECT_FALSE(layer().getMenu()->visible());
        step(1);
        // One second in, neither a tap nor Back may end the presentation. The popup that can be
        // closed is there after six seconds.
        guide().menuCallback(nullptr);
        pressBack();
        EXPECT_FALSE(isOver) << "not yet";
        step(5);
        ASSERT_EQ(popupName(), "PopupGachaContinue.xml");
        EXPECT_EQ(isShown({22007020}), c.hasAgain);
        EXPECT_EQ(isShown({9000}), c.stones > 0);
        EXPECT_TRUE(shows(8002));
        EXPECT_EQ(shows(8003), c.hasLocalName);

        // Both ways out are covered: Back where there are stones, the button where there are none.
        // Either has to call the callback and bring the menu back.
        c.stones ? pressBack() : press(22007001);
        EXPECT_TRUE(isOver);
        EXPECT_TRUE(layer().getMenu()->visible());
        step(0.5);
        EXPECT_FALSE(layer().getView()->childNamed("char_summon_fx"));
    }
}

TEST_F(NewHeroTest, LeavesOtherScreensAlone)
{
    open<EmptyScreen, SCENE_STORE>();
    bool isOver = false;
    // For an unknown hero the callback comes at once. Otherwise a caller that waits for it would
    // never go on.
    presentNewHero(layer(), 9999, 0, [&] { isOver = true; });
    EXPECT_TRUE(isOver) << "nobody to be shown";

    presentNewHero(layer(), 9);
    step(1);
    // The scene is closed in the middle of the presentation. Its popup, due some seconds later,
    // must not turn up on the screen that has taken its place.
    layouts().CloseScene(false, 1);
    open<EmptyScreen, SCENE_MISSION>();
    step(6);
    EXPECT_EQ(popupName(), "");
}

TEST_F(NewcomerTest, MaySeeTheStoryAgain)
{
    RecordingBattles arena;
    install(&arena);
    guide().setState(CTutorialProcMgr::STOPPED);
    open<EmptyScreen, SCENE_SYSTEM>();
    registerScenes({{SCENE_MAP, MapScene::create}});
    open<MapChapterLayer, SCENE_MAP_CHAPTER>();
    const auto isShown = [this](int part) {
        const Node* node = ui::find(layer().getTutorialView(), {10000, part});
        return node && node->visible();
    };
    press(7007003);
    EXPECT_TRUE(isShown(21007019));
    press(21007019);
    EXPECT_TRUE(isShown(21007020));
    // The question lapses after about five seconds and the first button returns. Back then asks it
    // again, just as a press would.
    step(5.2);
    EXPECT_TRUE(isShown(21007019)) << "the player has thought better of it";
    pressBack();
    EXPECT_TRUE(isShown(21007020));
    press(21007020);
    step(2);
    ASSERT_TRUE(hub->getIsInLuaBattle());
    // The prologue is fought for real here, up to 300 seconds, and the loop stops as soon as it is
    // over.
    for (int second = 0; second < 300 && hub->getIsInLuaBattle(); ++second)
        step(1);
    step(1);
    EXPECT_TRUE(isShown(21007019)) << "what became of it";
    press(21007019);
    press(21007020);
    step(1);
    // The map must open after a second skip, which shows that nothing of the story still covers
    // the chapter's buttons.
    press(7007002);
    settle();
    EXPECT_EQ(topScene(), SCENE_MAP);
}
