/*
 * Puts a recording screen through the layout manager to check how scenes open, cover each other,
 * load and close, how presses and replies reach them, and how popups stack. The screen writes its
 * callbacks as words into one text shared by its instances, so the text shows the order of calls
 * across a covered and a covering screen. Taking the text empties it, so an expectation sees just
 * what happened since the last one. Tests open a bottom screen first and go on from there. Several
 * compare the manager's scene count with the director's planned depth, because the two have to
 * agree.
 */
#include "ui/ScreenKit.h"

#include "data/PlayerInfoMgr.h"
#include "lib/CLocalTimer.h"

namespace {

// A screen that writes down what it is told.
class PlainLayer : public AbsLayer {
public:
    void initData(const char* param) override
    {
        note(std::string("data ") + (param ? param : "-"));
        // initData runs before initMenu builds the layout, so a screen can't look up its nodes
        // here yet.
        EXPECT_EQ(childCount(), 0u) << "the skeleton comes later";
    }
    void initMenu(Sprite* view, Sprite* menu, Sprite*) override
    {
        layouts().createLayer(view, "Plain.xml");
        menu->add(Node::create());
    }
    bool menuCallback(Node* sender) override
    {
        note("press " + std::to_string(sender->tag()));
        // Runs inside the press, after the note, so a test can do something while the callback is
        // still on the stack.
        if (onPress)
            onPress();
        return false;
    }
    void updateDataOnTop(const Packet* packet) override
    {
        note(packet ? "reply " + std::to_string(packet->id) : "refresh");
    }
    void updateDataOnPause() override { note("pause"); }
    void notifyEnter(bool returning) override
    {
        // Of the callbacks here, this is the one that also runs the base's handler.
        AbsLayer::notifyEnter(returning);
        note(returning ? "back" : "enter");
    }
    void onSceneClose(bool normal) override { note(normal ? "covered" : "replaced"); }
    void finalizeAsyncLoad() override { note("loaded"); }

    void note(const std::string& line) { lines += (lines.empty() ? "" : ", ") + line; }
    // Returns the text and leaves it empty; calling it without using the result throws away what a
    // setup step wrote.
    static std::string told() { return std::exchange(lines, {}); }
    // Static because the scene factories create the screens themselves, and the text has to
    // outlast a screen that closes.
    static std::string lines;
    static std::function<void()> onPress;
};
std::string PlainLayer::lines;
std::function<void()> PlainLayer::onPress;

// The plain screen's button. A press reports the tags of menu and button joined: TAG_BUTTON1 is
// 2007002 here, but 22007002 inside the popup's menu.
constexpr const char* kButton = R"(<MENU tag="TAG_MENU_1" x="300" y="300">
    <MENUITEMIMAGE tag="TAG_BUTTON1" normalImage="Kelda/image/loading.png"/></MENU>)";

class ScreenFlow : public ScreenKit {
protected:
    ScreenFlow()
    {
        // Both are static and would carry over from the test that ran before.
        PlainLayer::lines.clear();
        PlainLayer::onPress = nullptr;
        // The layouts have to be written before the first screen opens, since the manager keeps
        // what it has read.
        layout("Plain.xml", std::string(kButton) + R"(<DIALOG tag="TAG_DLG_1" filename="zeropoint.png"/>)");
        layout("UI_RifhtTop_Menu.xml", "");
        layout("PopupOkCancel.xml", R"(<MENU tag="TAG_MENU_POPUP" x="640" y="360">
            <MENUITEMDIALOG tag="TAG_BUTTON20" filename="Kelda/image/loading.png">
              <LABEL tag="TAG_TEXT_1" fontSize="20"/>
              <MENU tag="TAG_MENU_POPUP" x="10"><MENUITEMIMAGE tag="TAG_BUTTON1" normalImage="Kelda/image/loading.png"/></MENU>
              <MENU tag="TAG_MENU_POPUP" x="90"><MENUITEMIMAGE tag="TAG_BUTTON2" normalImage="Kelda/image/loading.png"/></MENU>
            </MENUITEMDIALOG></MENU>)");
    }
    // The parameter only has to show up again in the text, as "data slow"; the shop passes none
    // and gives "data -".
    PlainLayer& town() { return open<PlainLayer, SCENE_SYSTEM>("slow"); }
    PlainLayer& shop() { return open<PlainLayer, SCENE_STORE>(); }
    std::string told() { return PlainLayer::told(); }
    std::string history()
    {
        // One "sceneTag:kind" pair for each entry, in the order of the history.
        std::string text;
        for (const auto& entry : layouts().history())
            text += std::to_string(entry.sceneTag) + ":" + std::to_string(entry.kind) + " ";
        return text;
    }
};

TEST_F(ScreenFlow, CoverEachOtherAndComeBack)
{
    town();
    EXPECT_EQ(told(), "data slow, enter");
    shop();
    // The old screen hears that it is covered before the new one gets its data, and is paused only
    // just before the new one enters.
    EXPECT_EQ(told(), "covered, data -, pause, enter");
    tell(48);
    EXPECT_EQ(told(), "reply 48") << "only the top one hears replies";
    layouts().CloseScene(true, 1);
    settle();
    // Coming back gives no new "data", as the screen was kept alive; the refresh is an update with
    // a null packet.
    EXPECT_EQ(told(), "back, refresh");
    EXPECT_EQ(history(), "4:2 9:0 4:1 ");
    layouts().CloseScene(true, 1);
    EXPECT_EQ(layouts().sceneCount(), 1u) << "the last one stays";
}

TEST_F(ScreenFlow, ClosedBeforeTheyAreSeenLeaveTheShownOneAlone)
{
    registerScenes({{SCENE_STORE, ScreenScene<PlainLayer, SCENE_STORE>::create}});
    town();
    // No frame runs between creating or opening the store and closing it, so it goes away before
    // it was ever shown.
    layouts().CreateScene(SCENE_STORE, false, false);
    layouts().CloseScene(true, 1);
    EXPECT_EQ(layouts().sceneCount(), 1u);
    layouts().openScene(SCENE_STORE, false, false);
    layouts().CloseScene(true, 1);
    settle();
    EXPECT_TRUE(at({10000})) << "its dialog is not carried away";
    // Drops what opening and closing wrote, so that the press stands alone below.
    told();
    press(2007002);
    EXPECT_EQ(told(), "press 2007002");
}

TEST_F(ScreenFlow, LeftWhileAPopupGrowsLetTheTutorialGoOn)
{
    struct Guide : TutorialGuide {
        bool waits = false;
        void setIsPauseSearchTarget(bool wait) override { waits = wait; }
    } guide;
    install(&guide);
    layout("Growing.xml", R"(<DIALOG filename="zeropoint.png" action="1"/>)");
    town().pushPopup("Growing.xml");
    // No frame has passed since the push, so it is the push itself that makes the guide wait, not
    // the animation's first step.
    EXPECT_TRUE(guide.waits);
    shop();
    EXPECT_FALSE(guide.waits);
    // The guide is a local variable, so it is taken out before it goes out of scope.
    install(static_cast<TutorialGuide*>(nullptr));
}

TEST_F(ScreenFlow, GoHomeFromAnyDepth)
{
    town();
    for (int i = 0; i < 3; ++i)
        shop();
    // Screens with the same tag do stack: one town and three shops make four.
    EXPECT_EQ(layouts().sceneCount(), 4u);
    layouts().GoMainScene();
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_SYSTEM);
    EXPECT_EQ(engine::director().plannedDepth(), 1u);
    shop();
    // Opening the main screen empties the stack instead of adding to it, so two scenes become one,
    // not three.
    town(); // anew: nothing below it stays alive
    EXPECT_EQ(layouts().sceneCount(), 1u);
    EXPECT_EQ(engine::director().plannedDepth(), 1u);
}

TEST_F(ScreenFlow, TheSideMenuLeavesItsOwnScreensBehind)
{
    town();
    open<PlainLayer, SCENE_CHARACTER_LIST>();
    registerScenes({{SCENE_MISSION, ScreenScene<PlainLayer, SCENE_MISSION>::create}});
    layouts().RunSideMenu(SCENE_MISSION);
    settle();
    // The mission takes the place of the character list: still two scenes, not three. Running it
    // once more while it is on top adds nothing either.
    EXPECT_EQ(layouts().sceneCount(), 2u);
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MISSION);
    layouts().RunSideMenu(SCENE_MISSION);
    EXPECT_EQ(layouts().sceneCount(), 2u);
}

TEST_F(ScreenFlow, OneThatIsNotBuiltYetSaysSo)
{
    town();
    layouts().openScene(SCENE_TOWER, false, false);
    EXPECT_EQ(layouts().sceneCount(), 1u);
    // A known scene without a registered factory leaves the stack as it was and only shows a toast
    // on the running scene.
    EXPECT_TRUE(engine::director().runningScene()->childNamed("toast"));
    layouts().openScene(99, false, false);
    EXPECT_EQ(layouts().sceneCount(), 2u) << "an id of no screen is kept as none";
    layouts().CloseScene(false, 1);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_SYSTEM);
    // The entry for the unknown id counts in the manager, so closing it must not take a real scene
    // from the director: both have to end at one.
    EXPECT_EQ(engine::director().plannedDepth(), 1u);
}

TEST_F(ScreenFlow, WaitForTheirPictures)
{
    town();
    // Covers four cases: a picture that arrives, one that the screen replaces during the load, one
    // whose file is missing, and one nested in a dialog. The missing one has to count as finished,
    // or settle() would wait for it in vain.
    layout("Plain.xml", R"(<SPRITE tag="TAG_SPRITE_1" filename="Kelda/image/icon_reward_gold.png"/>
        <SPRITE tag="TAG_SPRITE_4" filename="Kelda/image/icon_reward_meat.png"/>
        <SPRITE tag="TAG_SPRITE_2" filename="missing.png"/><DIALOG tag="TAG_DLG_1" filename="Kelda/image/icon_reward_energy.png">
        <SPRITE tag="TAG_SPRITE_3" filename="Kelda/image/icon_reward_gold.png"/></DIALOG>)");
    layouts().removeLayoutManager(); // reads layouts again
    layouts();
    town();
    told();
    registerScenes({{SCENE_STORE, ScreenScene<PlainLayer, SCENE_STORE>::create}});
    layouts().openScene(SCENE_STORE, true, false);
    EXPECT_TRUE(layouts().getIsAsyncLoad());
    EXPECT_TRUE(engine::director().nextScene()->childByTag(22000001)) << "a dimmer meanwhile";
    // Neither "pause" nor "enter" yet: the change of screens is held back until the pictures are
    // there.
    EXPECT_EQ(told(), "covered, data -");
    const Node* inner = at({10000, 8002});
    const engine::Point place = inner->position();
    EXPECT_GT(place.x, 1) << "the dialog has its size already";
    // Chooses another picture while the layout's own is still loading; the late arrival must not
    // overwrite it.
    ui::setPicture(at({8003}), {}, "Kelda/image/loading.png");
    settle();
    EXPECT_EQ(at({8003})->contentSize(), *engine::Image::sizeOf("Kelda/image/loading.png")) << "the screen chose it";
    EXPECT_EQ(told(), "loaded, pause, enter");
    EXPECT_GT(at({8000})->width(), 1);
    // The load fills the nodes in place. A pointer that a screen took in the meantime stays good,
    // and nothing jumps when the pictures come.
    EXPECT_TRUE(at({10000, 8002}) == inner && inner->position() == place);
    layouts().CloseScene(false, 1);
    settle();
    EXPECT_FALSE(engine::director().runningScene()->childByTag(22000001));
}

TEST_F(ScreenFlow, LeavingDuringALoadForgetsIt)
{
    town();
    registerScenes({{SCENE_STORE, ScreenScene<PlainLayer, SCENE_STORE>::create},
        {SCENE_INIT, ScreenScene<PlainLayer, SCENE_INIT>::create}});
    layouts().CreateScene(SCENE_STORE, true, false);
    // Leaves while the store's load is still running. settle() waits for the load flag to clear,
    // so a load that was not forgotten would hold it up.
    layouts().GoInitScene(false);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_INIT);
    EXPECT_EQ(layouts().sceneCount(), 1u);
    EXPECT_EQ(engine::director().plannedDepth(), 1u);
}

// --- Presses

TEST_F(ScreenFlow, TakeOnePressAFrame)
{
    PlainLayer& shown = town();
    told();
    // The node found by this tag holds the item as its first child, and that item is the sender
    // the callback expects.
    Node* button = ui::find(shown.getView(), {2007002});
    layouts().menuCallback(button->children().front());
    // No frame lies between the two calls, so the second is dropped. press() runs frames of its
    // own, which is why the next one counts again.
    layouts().menuCallback(button->children().front());
    EXPECT_EQ(told(), "press 2007002");
    press(2007002);
    EXPECT_EQ(told(), "press 2007002");
}

TEST_F(ScreenFlow, PressesStopAtEveryGate)
{
    town();
    // Taken while the town is on top, because layer() finds only the top screen. The pointer stays
    // good, as the covered scene lives on.
    Node* covered = ui::find(layer().getView(), {2007002})->children().front();
    shop();
    told();
    const auto pressed = [this] {
        press(2007002);
        // Moves on to a later frame, so that a press which is refused next was stopped by the gate
        // under test and not by the limit of one press a frame.
        step(0.1);
        return told();
    };
    EXPECT_EQ(pressed(), "press 2007002");
    // Called directly, since a touch would land on the scene above and never get to this button.
    layouts().menuCallback(covered);
    step(0.1);
    EXPECT_EQ(told(), "") << "of a covered scene";
    layouts().setIsIgnoreMenuEvent(true);
    EXPECT_EQ(pressed(), "");
    layouts().setIsIgnoreMenuEvent(false);
    // The argument reads the other way round from the name: false shuts the presses off, true lets
    // them in again.
    layer().lockEventListener(false);
    EXPECT_EQ(pressed(), "");
    layer().lockEventListener(true);
    layouts().netwait_blockButtons(true);
    // press() still finds the button and touches its middle, but the blocker takes the touch and
    // reports its own tag.
    EXPECT_EQ(pressed(), "press 25007002") << "the blocker lies over everything";
    layouts().netwait_blockButtons(false);
    EXPECT_EQ(pressed(), "press 2007002");
}

TEST_F(ScreenFlow, APressMayCloseItsScreen)
{
    town();
    shop();
    // The screen closes itself from within its own menuCallback, so the layer and the button must
    // outlive the call that is still running on them.
    PlainLayer::onPress = [] { layouts().CloseScene(true, 1); };
    press(2007002);
    PlainLayer::onPress = nullptr;
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_SYSTEM);
}

TEST_F(ScreenFlow, AWaitEndsOnEveryScreenThatItBlocked)
{
    town();
    layouts().netwait_blockButtons(true);
    layouts().netwait_displayLoading(true);
    shop();
    // The wait began on the town but ends with the shop on top, so the blocker and the loading
    // sign have to be removed from the lower scene as well.
    layouts().netwait_blockButtons(false);
    layouts().netwait_displayLoading(false);
    EXPECT_FALSE(layouts().getSceneByIndex(0)->childNamed("net_delay_menu_enable"));
    EXPECT_FALSE(layouts().getSceneByIndex(0)->childNamed("net_delay_loading"));
}

// --- Popups

TEST_F(ScreenFlow, PopupsStandOverEachOther)
{
    AbsLayer& shown = town();
    for (int i = 0; i < 3; ++i)
        shown.pushPopup("PopupOkCancel.xml");
    EXPECT_EQ(shown.getPopup()->z(), 5);
    // Three popups share this name. The lookup must give the same node after the top one was
    // exchanged, so it does not return the top one.
    Node* second = shown.getPopupByName("PopupOkCancel.xml");
    shown.popPopup(true);
    EXPECT_EQ(shown.popupCount(), 2u) << "the one below is on top at once";
    shown.pushPopup("PopupOkCancel.xml");
    // The height follows from how many popups are open and not from a running counter: the third
    // gets 5 again after one was closed.
    EXPECT_EQ(shown.getPopup()->z(), 5);
    EXPECT_EQ(shown.getPopupByName("PopupOkCancel.xml"), second);
    Node* above = engine::director().notificationNode();
    // The closed popup no longer counts for its layer, but its node lives on under the
    // notification node until the animation is over.
    EXPECT_EQ(above->childCount(), 1u) << "it shrinks away";
    step(0.4);
    EXPECT_EQ(above->childCount(), 0u);
    pressBack();
    pressBack();
    pressBack();
    EXPECT_EQ(shown.popupCount(), 0u);
}

TEST_F(ScreenFlow, QuestionsCarryTheirAnswers)
{
    AbsLayer& shown = town();
    int asked = 0;
    const auto ask = [&] {
        // pushMessage refuses a name that is already open, and the answer is attached only when it
        // accepts. Otherwise one press would run the answer twice.
        if (shown.pushMessage("PopupOkCancel.xml", "leave?", "Leave?", {22007003}))
            shown.onPopup(22007003, [&] { ++asked; });
    };
    ask();
    ask();
    EXPECT_EQ(shown.popupCount(), 1u) << "asked once is enough";
    EXPECT_EQ(textAt({9000}), "Leave?");
    // Only the buttons in the list given to pushMessage are shown.
    EXPECT_FALSE(isShown({22007002}));
    press(22007003);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(popupName(), "");
}

TEST_F(ScreenFlow, ALostReplyIsAskedForAgain)
{
    town();
    layouts().netwait_show_msg(0);
    layouts().netwait_show_msg(0);
    EXPECT_EQ(layer().popupCount(), 1u);
    pressBack();
    EXPECT_EQ(popupName(), "popup_net_error") << "the back key does not get past it";
    connectToGame();
    signIn(1, 1);
    // A command is pending when the player agrees, yet what goes out is request 8 and not 86.
    hub->setNetDelayedCmd(86);
    press(22007003);
    EXPECT_EQ(sentIds(), "8 ") << "everything anew";
    EXPECT_EQ(popupName(), "");

    layouts().netwait_show_msg(1);
    layer().pushPopup("PopupOkCancel.xml");
    layouts().netwait_show_msg(2);
    EXPECT_EQ(popupName(), "PopupOkCancel.xml") << "closed from below another one";
    // The error popup lies second from the top here, so removing it has to pick out that one and
    // leave the upper one standing.
    EXPECT_EQ(layer().popupCount(), 1u);
}

TEST_F(ScreenFlow, TheBackKeyDoesNotHideThatTheServerIsGone)
{
    town().showNetworkErrorPopup(true);
    pressBack();
    EXPECT_EQ(popupName(), "gameserver_ConnectFail.xml");
    // The back key can't remove the first popup, so it is cleared by hand before the second case.
    layer().clearPopup();
    hub->setAccountPermission(0);
    layer().showKickOutPopup(3);
    pressBack();
    EXPECT_EQ(popupName(), "kickout_popup.xml");
}

TEST_F(ScreenFlow, LeavingShowsWhatTomorrowBrings)
{
    enterWorld();
    layout("AppClosePopup.xml", R"(<DIALOG tag="TAG_MENU_POPUP"><DIALOG tag="TAG_DLG_1">
        <DIALOG tag="TAG_DLG_1"><LABEL tag="TAG_TEXT_1"/></DIALOG><DIALOG tag="TAG_DLG_2">
          <DIALOG tag="TAG_DLG_1"/><DIALOG tag="TAG_DLG_2"><DIALOG tag="TAG_DLG_1"/><DIALOG tag="TAG_DLG_2"/>
            <DIALOG tag="TAG_DLG_3"><SPRITE tag="TAG_SPRITE_1"/></DIALOG><LABEL tag="TAG_TEXT_1"/></DIALOG>
        </DIALOG></DIALOG></DIALOG>)");
    town();
    pressBack();
    EXPECT_EQ(popupName(), "AppClosePopup.xml");
    EXPECT_EQ(textAt({10000, 10000, 9000}), ui::words("ui.AppClose.normal"));
    pressBack();
    EXPECT_EQ(popupName(), "") << "the back key takes it away again";

    Player& player = *hub->GetPlayer();
    player.profile.uniqueNumber = 1;
    player.purse.level = 3;
    const auto* level = player.GetPlayerInfoMgr()->GetPlayerLevelInfo(3);
    // One point short of the next level. If level 3 began at 100 and needed 50, this would be 149,
    // and the popup has to name the 1 that is missing.
    player.purse.exp = level->slAccrueExp + level->slNeedExp - 1;
    struct Case {
        int days;
        bool takenToday;
        bool isShown;
    };
    // The cases fit a row of seven daily rewards, with the days counting those already taken.
    // Tomorrow's is days + 1 if today's was taken, else days + 2: 6 taken gives 7 and is shown, 6
    // not taken gives 8 and is hidden, 5 not taken gives 7, 7 taken gives 8.
    for (const Case& c : {Case{6, true, true}, Case{6, false, false}, Case{5, false, true}, Case{7, true, false}}) {
        SCOPED_TRACE(c.days);
        player.attendance.beginnerDays = c.days;
        screenServices().beginnerRewardTaken = [&](int) { return c.takenToday; };
        pressBack();
        EXPECT_EQ(textAt({10000, 10000, 9000}), ui::words("ui.AppClose.teamexp", 1));
        EXPECT_EQ(isShown({10000, 20000, 20000}), c.isShown);
        EXPECT_EQ(textAt({10000, 20000, 20000, 9000}).empty(), !c.isShown);
        // Closes the popup again, so that the next case opens a new one with its own numbers.
        pressBack();
    }
}

// --- Replies that every screen handles

TEST_F(ScreenFlow, QuestionsOfTheSupportAreKeptByNumber)
{
    class Layer : public PlainLayer {
    public:
        // Opens the protected list of the base to the test.
        const auto& all() const { return questions_; }
    };
    Layer& shown = open<Layer, SCENE_SYSTEM>();
    const auto question = [](std::int64_t number, char fill) {
        // The number, two integers and 1000 bytes of text without a closing zero.
        return PacketWriter().i64(number).i32(1).i32(1).raw(std::string(1000, fill).data(), 1000);
    };
    tell(353, question(7, 'a'));
    tell(353, question(7, 'b'));
    tell(353, PacketWriter().i64(8)); // cut short
    // The second question 7 replaced the first, and the reply that breaks off after its number
    // added nothing.
    ASSERT_EQ(shown.all().size(), 1u);
    EXPECT_EQ(std::string(shown.all().at(7).question), std::string(499, 'b')) << "a text without an end is ended";
    // This reply empties the list, including questions that came before it.
    tell(352);
    EXPECT_TRUE(shown.all().empty());
}

}
