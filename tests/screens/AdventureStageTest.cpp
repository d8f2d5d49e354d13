/*
 * Plays the stage screen against scripted answers instead of a running server. The fixture signs a
 * player in and writes progress, purse and tickets straight into it; a test then opens a map,
 * presses buttons by tag and reads labels and popups. Answers are fed in by message number with
 * tell, while sent and sentIds hand over the requests gathered so far and forget them. A stray
 * call to sent therefore clears the ground for the next check, and leaving it out would mix older
 * requests into the result.
 */
#include "data/MapInfoMgr.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "lib/PacketWriter.h"
#include "player/CEventMgr.h"
#include "ui/ScreenKit.h"

class StageTest : public ScreenKit {
protected:
    static constexpr int kFight = 2007005;
    static constexpr int kPassMany = 2007003;
    static constexpr int kPassOnce = 2007004;
    // Map 7 has no daily limit, while 3007 may be cleared three times a day; the table in
    // CountsTheClearsOfTheDay rests on this difference.
    static constexpr int kStoryMap = 7;
    static constexpr int kHeroMap = 3007;
    static constexpr int kPassTicket = 1231;
    static constexpr int kGoldenTicket = 1233;

    StageTest()
    {
        enterWorld();
        signIn(77, 88);
        // Enough for the Hard difficulty, which opens at level 13. The test of the difficulties
        // sets levels of its own.
        me().purse.level = 30;
        me().ChangeStamina(500);
    }
    Player& me() { return *hub->GetPlayer(); }
    // Stars and resets are narrowed to 8 bits and today's clears to 16, so larger numbers would
    // wrap without a warning.
    void cleared(int map, int stars, int today = 0, int resets = 0)
    {
        me().mapProgress().pushMapClearInfo({map, static_cast<std::uint8_t>(stars), static_cast<std::int16_t>(today),
            static_cast<std::uint8_t>(resets)});
    }
    MapInfoLayer& openStage(const MapInfoEnterParam& stage)
    {
        return open<MapInfoLayer, SCENE_MAP_INFO>(reinterpret_cast<const char*>(&stage));
    }
    // Brings its own limit in the parameter instead of taking it from the player's progress: with
    // 0 remaining, none of the 2 clears is left.
    static MapInfoEnterParam specialStage(int remaining)
    {
        MapInfoEnterParam stage = stageOfItemSource(5001);
        stage.enterType = 3;
        stage.maxClearCount = 2;
        stage.remainClearCount = remaining;
        return stage;
    }
};

TEST_F(StageTest, CountsTheClearsOfTheDay)
{
    struct Case {
        const char* name;
        int map;
        int stars, today, resets;
        std::string count; // empty: without a limit
        bool canPass, canReset;
        std::string passes;
    };
    // The count is what remains of three: one clear today gives "2/3" and offers 2 passes. With
    // three clears it is "0/3", yet the button offers the 3 that a reset would bring back. The
    // story map stays at 10 passes even after 30 clears.
    for (const Case& c : {
             Case{"story, never cleared", kStoryMap, 0, 0, 0, "", false, false, ""},
             Case{"story, two stars", kStoryMap, 2, 30, 0, "", false, false, ""},
             Case{"story, mastered", kStoryMap, 3, 30, 0, "", true, false, "10"},
             Case{"hero map, never cleared", kHeroMap, 0, 0, 0, "3/3", false, false, ""},
             Case{"hero map, once today", kHeroMap, 3, 1, 0, "2/3", true, false, "2"},
             Case{"hero map, nothing left", kHeroMap, 3, 3, 0, "0/3", true, true, "3"},
         }) {
        SCOPED_TRACE(c.name);
        // Forgets the clear of the row before. A row with zero stars pushes no entry at all, which
        // is what "never cleared" means here.
        me().mapProgress().Init();
        if (c.stars > 0)
            cleared(c.map, c.stars, c.today, c.resets);
        openStage(stageOfItemSource(c.map));
        EXPECT_EQ(isShown({20000, 9000}) ? textAt({20000, 9000}) : "", c.count);
        EXPECT_EQ(isShown({kPassMany}), c.canPass);
        EXPECT_EQ(isShown({2007002}), c.canReset);
        if (c.canPass) {
            EXPECT_EQ(textAt({9005}), c.passes);
        }
        layouts().CloseScene(false, 1);
    }
}

TEST_F(StageTest, SellsWhatIsUsedUpToday)
{
    connectToGame();
    cleared(kHeroMap, 3, 3);
    openStage(stageOfItemSource(kHeroMap));
    press(kFight);
    EXPECT_EQ(popupName(), "map_reset_popup");
    press(22007002); // without crystals
    EXPECT_EQ(popupName(), "ChargeCrystalPopup_Normal.xml");
    // Throws away what has gone out so far, so that the check below sees the reset request alone.
    sent();
    layer().clearPopup();
    me().grant(POINT_CRYSTAL, 100);
    press(2007002);
    press(22007002);
    EXPECT_EQ(sentIds(), "45 ");
    layouts().CloseScene(false, 1);

    openStage(specialStage(0));
    press(kFight);
    EXPECT_EQ(popupName(), "PopupClearCount_add.xml");
    layer().clearPopup();
    // Message 418 by itself raises the remaining clears from 0 to 1 of 2, and the stage has to
    // stay open while it does.
    tell(418);
    EXPECT_EQ(textAt({20000, 9000}), "1/2");
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MAP_INFO);
}

TEST_F(StageTest, OpensHarderDifficultiesOneByOne)
{
    openStage(stageOfItemSource(5));
    // The first press opens the choice of difficulties, which needs half a second before its own
    // button can be pressed. A refusal is then read from the label that is returned.
    const auto choose = [this](int button, int popupButton) {
        press(button);
        step(0.5);
        press(popupButton);
        return textAt({100000, 9000});
    };
    const auto chooseHard = [&](int button) { return choose(button, 22007003); };
    // The conditions are checked in a fixed order, and each step here removes the one that was
    // reported: first the level, then the stars on Normal, last the hard map before this one.
    me().purse.level = 2;
    EXPECT_EQ(chooseHard(2007006), "Opens at level 13.");
    me().purse.level = 90;
    EXPECT_EQ(chooseHard(2007006), "Collect all stars on Normal first.");
    for (int map = 1; map <= 7; ++map)
        cleared(map, 3);
    EXPECT_EQ(chooseHard(2007006), "Clear this map first.") << "the hard map before this one";
    // Map 5 is 1005 on Hard, so 1004 is the one before it. A single star is enough there, unlike
    // on Normal.
    cleared(1004, 1);
    chooseHard(2007006);
    EXPECT_FALSE(isShown({2007006}));
    EXPECT_TRUE(isShown({2007007}));
    EXPECT_EQ(lastStoryMapType(), CMapInfo::TYPE_STORY_DIFFICULTY1);
    EXPECT_EQ(choose(2007007, 22007004), "Collect all stars on Hard first.");
    EXPECT_FALSE(me().isMapReachable(2002)) << "nor by way of an item";
}

TEST_F(StageTest, AsksBeforeItSweeps)
{
    connectToGame();
    // Meant for the last row, whose popup warns of an event; the other rows run under the same
    // event.
    hub->GetEventMgr()->AddEvent(8, 1, 0x7fffffff, 2, 2, 0);
    struct Case {
        const char* name;
        int button;
        int crystals, charged, tickets, golden;
        bool usesGolden;
        std::string popup; // empty: sent at once
        bool isSent; // at last
    };
    // Ten passes with nine tickets buy ten and leave the nine alone. Ten tickets without charged
    // crystals are still refused, as the row for VIPs shows, while 9999 charged crystals let the
    // same press through.
    for (const Case& c : {
             Case{"one ticket", kPassOnce, 0, 0, 1, 0, false, "", true},
             Case{"buys one", kPassOnce, 50, 0, 0, 0, false, "buy_crystal_pass", true},
             Case{"can't buy one", kPassOnce, 0, 0, 0, 0, false, "buy_crystal_pass", false},
             Case{"many are for VIPs", kPassMany, 50, 0, 10, 0, false, "buy_crystal_popup", false},
             Case{"many", kPassMany, 0, 9999, 10, 0, false, "", true},
             Case{"buys all ten, not the missing one", kPassMany, 1000, 9999, 9, 0, false, "buy_crystal_pass", true},
             Case{"golden during an event", kPassOnce, 0, 0, 0, 1, true, "advaned_ticket_event_warnning", true},
         }) {
        SCOPED_TRACE(c.name);
        // Tickets left over from the row before would otherwise add to the ones granted below.
        me().items().init();
        me().purse.crystals = c.crystals;
        me().purse.chargedCrystals = c.charged;
        me().grant(POINT_ITEM, c.tickets, kPassTicket);
        me().grant(POINT_ITEM, c.golden, kGoldenTicket);
        cleared(kStoryMap, 3);
        openStage(stageOfItemSource(kStoryMap));
        sent(); // the stage before was left without its answer
        if (c.usesGolden)
            press(2007011);
        press(c.button);
        EXPECT_EQ(popupName(), c.popup);
        if (!c.popup.empty()) {
            EXPECT_EQ(sentIds(), "");
            press(22007002);
        }
        layer().clearPopup();
        press(c.button); // nothing more until the answer comes
        auto requests = sent();
        // Other requests may have gone out as well; 483 is the sweep, and two presses must not
        // lead to two of them.
        std::erase_if(requests, [](const auto& packet) { return packet.id != 483; });
        EXPECT_EQ(requests.empty(), !c.isSent);
        if (!requests.empty()) {
            EXPECT_EQ(requests.size(), 1u);
            // Byte 31 of the request holds the passes and byte 30 the tickets to be bought with
            // them: 10 and 10 for "buys all ten", 1 and 0 for "one ticket".
            const int passes = requests[0].payloadReader().u8(31);
            EXPECT_EQ(passes, c.button == kPassMany ? 10 : 1);
            EXPECT_EQ(requests[0].payloadReader().u8(30), c.popup == "buy_crystal_pass" ? passes : 0);
        }
        layer().clearPopup();
        layouts().CloseScene(false, 1);
    }
}

TEST_F(StageTest, ShowsOnePassAfterTheOther)
{
    connectToGame();
    cleared(kStoryMap, 3);
    me().grant(POINT_ITEM, 1, kPassTicket);
    openStage(stageOfItemSource(kStoryMap));
    // Message 44 closes a sweep. None was started on this screen, so it must not raise a popup.
    tell(44);
    EXPECT_EQ(popupName(), "") << "of a stage that was left";
    press(kPassOnce);
    const ST_Item items[] = {{1201, 1}, {1212, 2}};
    tell(484, PacketWriter().i32(1));
    // Claims 200 items but carries two, so reading has to end with the data and not with the
    // count.
    tell(43, PacketWriter().u8(0).u8(200).raw(items, sizeof items)); // states more than it holds
    tell(43, PacketWriter().u8(0).u8(0));
    tell(44);
    auto* table = ui::find<engine::TableView>(layer().popupRoot(), {550000});
    ASSERT_TRUE(table);
    const auto rows = [&] { return table->source()->cellCount(table); };
    EXPECT_EQ(rows(), 3) << "title, gains and items of the first pass";
    // The passes are revealed over time: all messages have already arrived when only three rows
    // are there, and the other five follow within these seconds.
    step(5);
    EXPECT_EQ(rows(), 8) << "two passes, and the bonus of the tickets";
    EXPECT_TRUE(isShown({8014}));
    pressBack();
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MAP_INFO);
}
