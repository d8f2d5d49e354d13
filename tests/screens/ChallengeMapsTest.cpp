/*
 * Tests the ruins and the proof of the boss, two screens whose maps open by day, level and tries
 * left. The clock stands still at a moment the test sets, so a new day comes exactly when
 * setTime() says so. The tests set up the player's level and clears, open a screen, hand it the
 * server's answer where it waits for one, and then read the popup, the hint or the request that
 * follows a press.
 */
#include "data/BattleChapterInfoMgr.h"
#include "engine/text/RichText.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "game/system/challenge/HistoricSiteLayer.h"
#include "game/system/challenge/ProveLayer.h"
#include "lib/CLocalTimer.h"
#include "lib/PacketWriter.h"
#include "lib/ServerWallClock.h"
#include "player/CEventMgr.h"
#include "ui/ScreenKit.h"


// Begins on a Monday at 10:00 with level 40, which is enough for some difficulties and too low for
// others. The system screen lies below whatever a test opens.
class ChallengeMapsTest : public ScreenKit {
protected:
    ChallengeMapsTest()
    {
        enterWorld();
        signIn(77, 88);
        me().purse.level = 40;
        setTime(6, 10, 0, 0);
        registerScenes({{SCENE_MAP_INFO, MapInfoScene::create}});
        open<AbsLayer, SCENE_SYSTEM>();
    }
    // The clock refers to this object and must not outlive it.
    ~ChallengeMapsTest() override { CLocalTimer::setDeviceClock(nullptr); }

    Player& me() { return *hub->GetPlayer(); }
    void setTime(int day, int hour, int minute, int second) // of March 2017; the 6th is a Monday
    {
        std::tm clock{};
        // Years count from 1900 and months from 0, so 117 and 2 are March 2017.
        clock.tm_year = 117;
        clock.tm_mon = 2;
        clock.tm_mday = day;
        clock.tm_hour = hour;
        clock.tm_min = minute;
        clock.tm_sec = second;
        // Read as the server's wall time, so the zone of the machine running the test makes no
        // difference.
        now_ = fromServerWallClock(clock);
        // Reads now_ at each call, so it follows later changes.
        CLocalTimer::setDeviceClock([this] { return now_; });
    }
    // The third value is the number of clears today, which is what uses up the tries.
    void cleared(int map, int today) { me().mapProgress().pushMapClearInfo({map, 3, static_cast<std::int16_t>(today), 0}); }
    void answer(std::uint16_t id, const PacketWriter& payload) // of a request that screens wait for
    {
        reply(id, payload);
        // Goes on until neither the layouts nor the screen ignore touches; a press before that
        // would be lost. The app's frame of 0 lets no time pass.
        eventually([this] {
            frame();
            app->frame(0);
            return !layouts().getIsIgnoreMenuEvent() && !layer().getIgnoreMenuEvent();
        });
    }
    static std::string wordsBelow(Node* node) // of a rich text that has been drawn
    {
        // A label ends the descent; other nodes join the words of their children in order.
        if (const auto* label = dynamic_cast<engine::Label*>(node))
            return label->text();
        std::string words;
        for (const auto& child : node->children())
            words += wordsBelow(child);
        return words;
    }
    std::time_t now_ = 0;
};

TEST_F(ChallengeMapsTest, RuinsOpenByTheirDays)
{
    constexpr int laboratory = 2007002, treasury = 2007003;
    open<HistoricSiteLayer, SCENE_HISTORIC_SITE>();
    look("ruins");
    press(treasury);
    EXPECT_EQ(popupName(), "PopupSpecialMapInfo.xml");
    look("ruins_closed");
    layer().clearPopup();
    me().purse.level = 16;
    // The level is looked at as well as the day: 16 is one short of 17.
    press(treasury);
    EXPECT_EQ(textAt({20000, 9000}), "Opens at level 17.");
    me().purse.level = 40;

    press(laboratory);
    ASSERT_EQ(popupName(), "PopupHistoricSiteUI.xml");
    look("ruins_levels");
    press(22007009);
    EXPECT_EQ(textAt({20000, 9000}), "Opens at level 52.");
    press(22007006);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MAP_INFO);
    layouts().CloseScene(false, 2);
    settle();

    // An event from ten seconds ago to ten seconds ahead covers the standing clock, and opens on a
    // Monday what was closed above.
    hub->GetEventMgr()->AddEvent(31, now_ - 10, now_ + 10, 0, 0, 0);
    open<HistoricSiteLayer, SCENE_HISTORIC_SITE>();
    press(treasury);
    EXPECT_EQ(popupName(), "PopupHistoricSiteUI.xml") << "goblins have a feast";
}

TEST_F(ChallengeMapsTest, RuinsSellMoreTries)
{
    connectToGame();
    me().grant(POINT_CRYSTAL, 100);
    // Both of today's tries are used up, hence "0/2" below.
    cleared(5001, 2);
    open<HistoricSiteLayer, SCENE_HISTORIC_SITE>();
    answer(382, PacketWriter().u8(2).u8(2).u8(2).u8(2).u8(2));
    EXPECT_EQ(textAt({9000}), "0/2");
    press(2007002);
    ASSERT_EQ(popupName(), "PopupClearCount_add.xml");
    // Empties the list, so that sentIds() shows just what the next press sends.
    sent();
    press(22007002);
    EXPECT_EQ(sentIds(), "417 ");
    int price = 0, map = 0;
    // The test adds the try to the player itself, and the answer 418 then makes the screen show
    // it. Price and map are not looked at.
    me().SpecialMapTodayClearCountAddition(2, price, map);
    tell(418);
    EXPECT_EQ(textAt({9000}), "1/2");
}

TEST_F(ChallengeMapsTest, AnotherBossComesEveryDay)
{
    connectToGame();
    const auto& maps = *me().GetBattleChapterInfoMgr();
    // With the last boss as today's, the pages have to wrap around: page 0 is today's, page 1 goes
    // back to map 0.
    const int last = maps.getProveMapInfo(maps.getCountProveMap() - 1)->getBossCharUnique();
    open<ProveLayer, SCENE_PROVE>();
    look("prove_empty");
    answer(380, PacketWriter().i32(last).i16(75).raw("\0\0\0\0\0\0\0\0\0\0", 10));
    const auto page = [this](int index) {
        return ui::find<engine::PageView>(layer().getView(), {10000, 10000, 10000})->page(index);
    };
    const auto opening = [&](int index) { return wordsBelow(ui::find(page(index), {10000, 9009})); };
    EXPECT_EQ(ui::textAt(page(1), {10000, 9001}), ui::heroName(maps.getProveMapInfo(0)->getBossCharUnique()));
    // The labels that wordsBelow() reads come into being with the layout.
    ui::find<engine::RichText>(page(2), {10000, 9009})->layout();
    // Today is the 6th and page 1 is for the 7th, so page 2 opens on the 8th, at five in the
    // morning.
    EXPECT_NE(opening(2).find("3/ 8d 05:00"), std::string::npos) << opening(2);
    look("prove");
    for (int press_ = 0; press_ < 3; ++press_) {
        press(6007005);
        step(0.5);
    }
    EXPECT_FALSE(isShown({10000, 10000, 6007005}));
    look("prove_last");
    // Back to the first page, where today's boss can be entered.
    for (int press_ = 0; press_ < 3; ++press_) {
        press(6007004);
        step(0.5);
    }

    press(2007002);
    ASSERT_EQ(popupName(), "PopupHistoricSiteUI.xml");
    // One second before five it is still the old day, and the popup stays.
    setTime(7, 4, 59, 59);
    step(1);
    EXPECT_EQ(popupName(), "PopupHistoricSiteUI.xml");
    sent();
    // The new day closes the popup over yesterday's boss and asks the server for the next one.
    setTime(7, 5, 0, 0);
    step(2);
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(sentIds(), "379 ");
}

TEST_F(ChallengeMapsTest, ProofIsCountedOverAllDifficulties)
{
    const auto& boss = *me().GetBattleChapterInfoMgr()->getProveMapInfo(0);
    // 2 + 1 clears on two difficulties of the same boss together leave no try, so the popup does
    // not even open.
    cleared(6001, 2);
    cleared(6002, 1);
    open<ProveLayer, SCENE_PROVE>();
    tell(380, PacketWriter().i32(boss.getBossCharUnique()));
    press(2007002);
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(textAt({20000, 9000}), "No tries left today.");
    // Without clears the tries are back, and the level is what decides.
    me().mapProgress().Init();
    press(2007002);
    press(22007008);
    EXPECT_EQ(textAt({20000, 9000}), "Opens at level 50.");
    press(22007007);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MAP_INFO);
}
