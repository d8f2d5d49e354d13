/*
 * Checks the running text that is pushed to the notice bar, the maintenance texts that interrupt
 * it, and the pictures that LayoutManager puts into boxes. The fixture stops the clock and
 * supplies a small chat overlay, whose inner dialog serves as the bar. A test pushes texts with
 * say(), lets time pass with step() and reads the bar back with shown(), so a result depends on
 * the order of those calls. The red dot and box tests use no bar.
 */
#include "ui/ScreenKit.h"

#include "lib/CLocalTimer.h"

namespace {

constexpr std::time_t kNow = 1500000000;

class Chat : public AbsLayer, public ChatOverlay {
public:
    void initMenu(Sprite* view, Sprite*, Sprite*) override { layouts().createLayer(view, "Chat.xml"); }
    void refreshButtonUI() override { }
    void showChat() override { }
    void hideChat() override { }
    void nextChatMode() override { }
    bool isChatModeFull() override { return false; }
    void setCurAbsLayerInfo(AbsLayer*) override { }
    void forgetLayer(AbsLayer*) override { }
};

class Notices : public ScreenKit {
protected:
    Notices()
    {
        // The device clock stands still at kNow and the server time at login is the same, so
        // countdowns come out as fixed numbers.
        CLocalTimer::setDeviceClock([] { return kNow; });
        CLocalTimer::setServerTimeAtLogin(kNow, 0);
        // Has to be registered before a Chat builds its menu from it. The nested dialogs are found
        // as 10000 and the label as 9000.
        layout("Chat.xml",
            "<DIALOG tag='TAG_DLG_1'><DIALOG tag='TAG_DLG_1'><LABEL tag='TAG_TEXT_1' "
            "fontSize='20'/></DIALOG></DIALOG>");
        screenServices().makeChatOverlay = [] {
            const auto chat = engine::make<Chat>();
            chat->init(nullptr);
            return chat;
        };
    }
    // The clock is set outside of the fixture and would otherwise stay stopped for later tests.
    ~Notices() override { CLocalTimer::setDeviceClock(nullptr); }

    // A count above 255 wraps in the 8-bit field. The record is a local, so its pointer is good
    // just for the duration of the call.
    void say(const std::string& text, int times, bool urgent = false)
    {
        ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE notice;
        notice.repeatCount = static_cast<std::uint8_t>(times);
        notice.isUrgent = urgent;
        copyText(notice.text, text.c_str());
        layouts().pushRealTimeNoti(&notice);
    }
    // A hidden bar reads as an empty text, whatever its label still holds.
    std::string shown()
    {
        Node* bar = ui::find(chatLayer(), {1, 10000, 10000});
        return bar->visible() ? ui::textAt(bar, {9000}) : "";
    }
};

TEST_F(Notices, FollowEachOther)
{
    say("nobody sees this one", 1);
    layouts().setNotificationLayer();
    say("first", 2);
    EXPECT_EQ(shown(), "nobody sees this one") << "it had to wait for the bar";
    say("never", 0);
    say("last", 1);
    step(8);
    EXPECT_EQ(shown(), "first");
    // Takes the bar at once, although "first" and "last" were still due.
    say("urgent", 1, true);
    EXPECT_EQ(shown(), "urgent");
    step(8);
    EXPECT_EQ(shown(), "") << "an urgent one empties the queue";
}

TEST_F(Notices, GoOnAfterAMaintenanceNotice)
{
    layouts().setNotificationLayer();
    say("hello", 2);
    // 90 seconds ahead is told as 1 whole minute.
    layouts().displayMaintanenceNotice(kNow + 90, kNow + 3600);
    EXPECT_EQ(shown().find(ui::words("ui.notice.ment.02", 1)), 0u) << shown();
    // Begun already: 3660 seconds to the end are told as 1 hour and 1 minute.
    layouts().displayMaintanenceNotice(kNow - 600, kNow + 3660);
    EXPECT_NE(shown().find(ui::words("ui.notice.ment.07", 1, 1)), std::string::npos) << shown();
    step(46);
    EXPECT_EQ(shown(), "hello");
    layouts().quitAndHideNotice();
    EXPECT_EQ(shown(), "");
    say("again", 1);
    EXPECT_NE(shown(), "");
}

TEST_F(Notices, RedDotsAreKeptByKind)
{
    layouts().set_RES_MAINSTATUS_CHANGE_CHECK(12, 5);
    layouts().set_RES_MAINSTATUS_CHANGE_CHECK(13, 6);
    EXPECT_EQ(int{layouts().get_RES_MAINSTATUS_CHANGE_CHECK(12).value}, 5);
    // 6 was set for 13, yet it reads as 0, and the 5 of kind 12 is untouched.
    EXPECT_EQ(int{layouts().get_RES_MAINSTATUS_CHANGE_CHECK(13).value}, 0);
}

TEST_F(Notices, BoxesShowTheirLimits)
{
    layout("Box.xml",
        "<SPRITE tag='TAG_SPRITE_1'/><MASKSPRITE tag='TAG_SPRITE_2' filename='zeropoint'/>"
        "<MASKSPRITE tag='TAG_SPRITE_3' filename='zeropoint'/><LABEL tag='TAG_TEXT_5'/>");
    const auto box = Node::create();
    layouts().createLayer(box, "Box.xml");
    // A node with a "src" child shows its picture there, others carry it themselves. Without a
    // slash rfind gives npos, and npos + 1 is 0, so the whole name is returned.
    const auto picture = [&](int tag) {
        const std::string& file = ui::find(box, {tag})->childNamed("src")
            ? dynamic_cast<engine::Sprite*>(ui::find(box, {tag})->childNamed("src"))->texture()->file()
            : ui::find<engine::Sprite>(box, {tag})->texture()->file();
        return file.substr(file.rfind('/') + 1);
    };
    // Too much is cut to the highest picture there is: 15 becomes 12 and 9 becomes 7. The -1 is
    // shown as a question mark.
    LayoutManager::makeCharacterBoxUI(box, 1, 15, 9, -1);
    EXPECT_EQ(picture(8000), "a1.png");
    EXPECT_EQ(picture(8001), "frame_reinforcement_12.png");
    EXPECT_EQ(picture(8002), "icon_character_star7.png");
    EXPECT_EQ(ui::textAt(box, {9004}), "?");
    LayoutManager::makePointIconBoxUI(box, POINT_SUMMON_STONE, false, 8001, 0);
    EXPECT_FLOAT_EQ(ui::find(box, {8001})->scale(), 1.1f);
    LayoutManager::makePointIconBoxUI(box, POINT_CRYSTAL, false, 8001, 0);
    EXPECT_FLOAT_EQ(ui::find(box, {8001})->scale(), 1) << "nothing is left of what it showed before";
    // Fills the same box as an item first, so that a leftover "clip" would be noticed on the
    // character.
    LayoutManager::makeItemBoxUI(box, 1, 1, 9, 8000, 8001, 8002, true);
    LayoutManager::makeCharacterBoxUI(box, 1, 1, 1, 1);
    EXPECT_FALSE(ui::find(box, {8000})->childNamed("clip"));
}

}
