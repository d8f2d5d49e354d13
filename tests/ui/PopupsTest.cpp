// The popups that every screen can open: settings, questions, checks and presentations. Purchases: PurchasesTest.cpp.
#include "ui/ScreenKit.h"

#include "TownScreen.h"
#include "data/CharacterInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "manager/SoundManager.h"
#include "player/CEventMgr.h"

namespace {

class Popups : public TownKit {
protected:
    // The base class is constructed before this member, so hub can be used here.
    Player& player = *hub->GetPlayer();
};

// --- Top bar

TEST_F(Popups, TheTopBarShowsWhatThePlayerHas)
{
    // Set before the town is entered, because the bar is first filled on the way in.
    player.purse.gameMoney = 1234567;
    player.purse.stamina.stored = 200;
    Town& town = enterTown();
    Node* bar = ui::find(town.getMenu(), {10000, 30000});
    EXPECT_EQ(ui::textAt(bar, {10000, 10000, 9000}), "1,234,567");
    EXPECT_FALSE(ui::find(bar, {30000, 10000, 9000})->visible()) << "more than the maximum has two colours";
    EXPECT_TRUE(ui::find(bar, {30000, 10000, 9001})->visible());

    // A running action on the gold label is the sign that it pops.
    const auto pops = [&] { return ui::find(bar, {10000, 10000, 9000})->runningActions() > 0; };
    // Lets an action from the first filling run out, which would otherwise be taken for the one
    // that the change starts.
    step(1);
    player.purse.gameMoney = 5;
    town.updateTopMenuData(nullptr);
    EXPECT_TRUE(pops());
    step(1);
    town.updateTopMenuData(nullptr);
    EXPECT_FALSE(pops()) << "only when it has changed";
}

TEST_F(Popups, TheStaminaBubbleTellsWhenTheNextPointComes)
{
    Town& town = enterTown();
    // A point takes 360 seconds and 100 of them are gone, so 260 are left, which is 04:20.
    player.purse.stamina = {10, Player::getCurrentTimeT() - 100};
    town._showWingChargeInfoPopup(true);
    EXPECT_EQ(ui::textAt(town.getMenu(), {10000, 40000, 9001}), "Next point in: 04:20");
    // The time until full counts each missing point at 360 seconds, less the 100 that have passed
    // already.
    const int missing = player.GetPlayerInfoMgr()->GetPlayerLevelInfo(1)->ssStaminaMax - 10;
    EXPECT_EQ(ui::textAt(town.getMenu(), {10000, 40000, 9002}),
        "Full in: " + AbsLayer::GetTimeString(missing * 360 - 100, 3, true, 0));
}

TEST_F(Popups, AnotherScreenEndsAPressOnTheStaminaButton)
{
    Town& town = enterTown();
    Node* button = ui::find(town.getMenu(), {10000, 30000, 30000, 10000, 1007005});
    // The finger goes down and is not lifted again: the change of scene has to end the press, or
    // holding the button would open the offer later.
    engine::dispatcher().touchBegan(1, button->toWorld({button->width() / 2, button->height() / 2}));
    layouts().openScene(SCENE_STORE, false, false);
    settle();
    EXPECT_EQ(town.popupCount(), 0u) << "no offer waits behind it";
}

TEST_F(Popups, AKickOutWaitsForTheEndOfABattle)
{
    Town& town = enterTown();
    hub->setIsInLuaBattle(true);
    // During a battle the request is just remembered. The first check after it opens the popup and
    // returns true, and the next one returns false because nothing is left to show.
    town.showKickOutPopup(2);
    EXPECT_EQ(popupName(), "");
    EXPECT_FALSE(town.checkAppOrPatchKickOut());
    hub->setIsInLuaBattle(false);
    EXPECT_TRUE(town.checkAppOrPatchKickOut());
    EXPECT_EQ(popupName(), "kickout_popup.xml");
    EXPECT_EQ(textAt({9000}), ui::words("ui.patch.kickout"));
    EXPECT_FALSE(town.checkAppOrPatchKickOut());
    town.showNetworkErrorPopup(true);
    EXPECT_EQ(popupName(), "kickout_popup.xml") << "the server is away, and its button leads to what it tells";
}

// --- Settings

TEST_F(Popups, SettingsAreKeptWhenTheyAreSaved)
{
    Town& town = enterTown();
    connectToGame();
    auto& kept = engine::settings();
    // The short step lets the popup finish opening before its tab is pressed.
    const auto openPage = [&](int tab) {
        town.makeSettingPopup();
        step(0.2);
        press(tab);
    };
    openPage(22007005);
    EXPECT_FALSE(isShown({30000, 60000, 22007011})) << "full skill points are not told at first";
    EXPECT_TRUE(isShown({30000, 90000, 22007011}));
    // Flips the mark on the page. The stored setting stays as it is until the button below saves
    // the page.
    touch(at({30000, 90000, 22007011})->toWorld({40, 20})); // letters
    EXPECT_TRUE(kept.getBool("MessagePushSetting", true));
    press(22007002);
    EXPECT_FALSE(kept.getBool("MessagePushSetting", true));
    // The bits are stored as text: 9223372036854775807 has the lower 63 bits set, and taking 8
    // away leaves this number.
    EXPECT_EQ(kept.getText("pushOnOffOption"), "9223372036854775799") << "all bits but 8";
    EXPECT_EQ(sentIds(), "35 ");
    EXPECT_EQ(player.alarms.size(), 10u);

    openPage(22007003);
    // Flips a mark as above, but leaves by the closing button, so the change is dropped.
    press(22007011);
    press(22007001);
    EXPECT_TRUE(kept.getBool("SoundOnOffSetting", true)) << "closed without saving";
}

TEST_F(Popups, AnotherLanguageStartsTheGameAnew)
{
    Town& town = enterTown();
    // The order matters: the game starts in English, so the first pass chooses the current
    // language again and the second one really changes it. Each leads to a popup of its own.
    for (const auto& [button, popup, locale] : {std::tuple{22007002, "ChangeSettingsPopup.xml", "en"},
             std::tuple{22007003, "change_language_popup.xml", "ko"}}) {
        SCOPED_TRACE(locale);
        town.makeSettingPopup();
        step(0.2);
        press(22007018);
        step(0.2);
        if (std::string(locale) == "en")
            press(button); // unmarks the current one
        press(button);
        press(22007021);
        EXPECT_EQ(popupName(), popup);
        // True in the second pass, where the new language is set as soon as the choice is
        // confirmed. From then on the back key must not close the popup.
        if (hub->getLocaleString() == "ko") {
            pressBack();
            EXPECT_EQ(popupName(), popup) << "half of the game still speaks the old language";
        }
        EXPECT_EQ(hub->getLocaleString(), locale);
    }
    EXPECT_EQ(engine::settings().getText("Locale"), "ko");
}

TEST_F(Popups, CouponsGiveTheirRewards)
{
    Town& town = enterTown();
    connectToGame();
    town.makeSettingPopup();
    step(0.2);
    press(22007013);
    EXPECT_EQ(sentIds(), "") << "no code";
    auto* box = dynamic_cast<engine::EditBox*>(at({10000, 20000, 6000}));
    ASSERT_TRUE(box);
    box->beginEditing();
    box->type("HARVEST");
    press(22007013);
    EXPECT_EQ(sentIds(), "355 ");
    // Result 1, then a count of 3, then each gift as a kind and two numbers. The second gift has
    // an amount of 0 and gets no row, which leaves 2.
    tell(356, PacketWriter().i32(1).u8(3).u8(3).i32(50).i32(0).u8(4).i32(0).i32(0).u8(1).i32(2).i32(1202));
    EXPECT_EQ(popupName(), "PopupGiftRecv.xml");
    EXPECT_EQ(town.numberOfCellsInTableView(nullptr), 2) << "nothing of a kind is no gift";
    // The count claims 200 gifts while the bytes hold one. Reading has to stop at the end of the
    // packet instead of trusting the count.
    tell(356, PacketWriter().i32(1).u8(200).u8(3).i32(50).i32(0));
    EXPECT_EQ(town.numberOfCellsInTableView(nullptr), 1) << "only what the packet holds";

    town.clearPopup();
    // Result 4 is told inside the settings popup, so it has to be open again before the answer
    // comes.
    town.makeSettingPopup();
    tell(356, PacketWriter().i32(4));
    EXPECT_EQ(textAt({100000, 9000}), ui::words("ui.setting.coupon.already.received"));
}

// --- Questions

TEST_F(Popups, QuestionsGrowWithEachLine)
{
    Town& town = enterTown();
    connectToGame();
    town.makeRequestQnAPopup();
    step(0.2);
    auto* box = dynamic_cast<engine::EditBox*>(at({6000}));
    ASSERT_TRUE(box);
    box->beginEditing();
    // Lines are joined with nothing in between, so the space at the end has to be typed.
    box->type("Where's ");
    box->pressReturn();
    EXPECT_EQ(textAt({20000, 500000}), "Where's ");
    box->beginEditing();
    box->type("the king?");
    press(22007002);
    EXPECT_EQ(textAt({20000, 500000}), "Where's the king?") << "also what was not confirmed";
    const auto packets = sent();
    // Stops the test here if nothing was sent, as packets[0] would not exist.
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].id, 349);
    // The text is read from byte 16 of the payload, in a field of 500 bytes. Each apostrophe is
    // sent doubled, while the popup goes on showing a single one.
    EXPECT_EQ(packets[0].payloadReader().text(16, 500), "Where''s the king?");

    const std::string line(120, '.');
    // The question sent before is still there: its 17 characters are 18 with the doubled
    // apostrophe, and four lines of 120 make 498. The last apostrophe would need two more and
    // reach 500, so both halves are left out.
    for (const std::string& typed : {line, line, line, line, std::string("'")}) {
        box->beginEditing();
        box->type(typed);
        box->pressReturn();
    }
    press(22007002);
    const std::string longest = sent().at(0).payloadReader().text(16, 500);
    EXPECT_EQ(longest.size(), 498u);
    EXPECT_EQ(longest.back(), '.') << "no apostrophe stands alone";
}

TEST_F(Popups, AnAnswerShowsWithItsQuestion)
{
    enterTown();
    // The list comes in pieces: 352 opens it, each 353 adds one record, and 354 closes it, after
    // which the table is looked at.
    tell(352);
    // Number 2 arrives first and yet stands in the second row, below number 1. The checks of the
    // cells rely on that.
    for (const int number : {2, 1}) {
        ST_LZYRPlayer_PACKET_RES_QA_LIST_ADD record;
        record.number = number;
        record.isAnswered = number == 2;
        copyText(record.question, number == 2 ? "Why?" : "When?");
        copyText(record.answer, "Because.");
        tell(353, PacketWriter().raw(reinterpret_cast<const char*>(&record), sizeof record));
    }
    tell(354);
    step(0.2);
    auto* table = dynamic_cast<engine::TableView*>(at({20000, 550000}));
    ASSERT_TRUE(table && table->cell(1));
    EXPECT_TRUE(ui::find(table->cell(1), {10000, 9002})->visible());
    EXPECT_FALSE(ui::find(table->cell(0), {10000, 9002})->visible());
    // Both rows have a button with this tag, so it is looked up within its cell and touched by
    // position.
    touch(ui::find(table->cell(1), {10000, 22007002})->toWorld({20, 20}));
    EXPECT_EQ(popupName(), "QnADetailPopup.xml");
    EXPECT_EQ(textAt({20000, 500000}), "Why?");
    EXPECT_EQ(textAt({20000, 510000}), "Because.");
}

// --- Levels and what they open

TEST_F(Popups, ANewLevelIsShownAndOpensWhatItOpens)
{
    Town& town = enterTown();
    ST_CashItemPackageInfo package{};
    package.packageByte = 1;
    package.endConditionKind = 1;
    package.endConditionValue = 4;
    package.hoursAfterCondition = 2;
    // Packages are collected in a temporary list first. The copy on the next line puts them in
    // force, and without it the package would not be found.
    hub->AddTempCashItemPackageInfo(package);
    hub->CopyCashItemPackageInfo();

    player.purse.level = 5; // opens the arena
    // The level jumps from 2 to 5 and passes the package's 4 without stopping there. The sale then
    // lasts 2 hours, which is 7200 seconds, and the margin of 2 allows for a clock that moves on
    // during the test.
    town.showTeamRankUPEffect(2, 5);
    EXPECT_NEAR(hub->FindCashItemPackageInfo(1)->saleEnd, Player::getCurrentTimeT() + 7200, 2)
        << "the sale begins with a level in between";
    EXPECT_FALSE(isShown({22007002})) << "not before the effect is over";
    // The effect is still running, so the back key is ignored and the same popup stays. After
    // step(5) the same key moves on to the next one.
    pressBack();
    EXPECT_EQ(popupName(), "PopupEffectTeamRank.xml");
    step(5);
    pressBack();
    EXPECT_EQ(popupName(), "PopupEffectUnlockContents.xml") << "back does what the button does";
    step(5);
    press(22007002);
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(town.presentationsEnded, 1);
    EXPECT_FALSE(town.showUnlockEffect({35, 1, 0, 1}));

    player.purse.level = 6; // enough for the second chapter
    EXPECT_FALSE(town.showTeamRankUPUnlockEffect()) << "the first one isn't finished";
    std::vector<int> maps;
    player.DataSet_MapClearAll(maps);
    EXPECT_TRUE(town.showTeamRankUPUnlockEffect());
}

TEST_F(Popups, WhatCannotBeHadSaysWhy)
{
    Town& town = enterTown();
    Node* toast = ui::find(town.getMenu(), {20000});
    // A lock with a picture opens a popup, while the chapter below writes its reason into the
    // toast.
    EXPECT_FALSE(town.check_OpenContents(4, 0, toast));
    EXPECT_EQ(popupName(), "ContentsLockPopup.xml");
    town.clearPopup();
    EXPECT_FALSE(town.check_OpenContents(1, 3, toast));
    EXPECT_EQ(popupName(), "") << "chapters have no picture of their own";
    EXPECT_NE(ui::textAt(toast, {9000}), "");

    // True means that the amount still fits, despite the name. The 2000000000 is within the range
    // of an int but beyond what a player may hold.
    EXPECT_TRUE(town.check_PointOver(POINT_CRYSTAL, 10, 0, toast));
    EXPECT_FALSE(town.check_PointOver(POINT_CRYSTAL, 2000000000, 0, toast));
    EXPECT_EQ(ui::textAt(toast, {9000}), "You can't carry more Crystals.");
    // Emptied so that the next check can tell whether a new text was written or the old one
    // stayed.
    ui::setText(toast, {9000}, "");
    EXPECT_FALSE(town.check_PointOver(POINT_ITEM, 20000, 99999999, toast));
    EXPECT_EQ(ui::textAt(toast, {9000}), "") << "an unknown item has no name to tell";
}

// --- Texts

TEST_F(Popups, Durations)
{
    struct Case {
        long seconds;
        std::uint8_t parts;
        bool clock;
        std::uint8_t first;
        const char* text;
    };
    // 90061 seconds are 1d 1h 1m 1s, and three parts leave out the second. In 172805 the empty
    // hours and minutes don't use up a part, so 2d is followed by 5s. The last number names the
    // largest unit: from 2, minutes, 7200 gives 120m, and from 4 no unit is left. A clock doesn't
    // turn hours into days and shows a negative time as zero.
    for (const Case& c : {Case{0, 3, false, 0, ""}, Case{59, 3, true, 0, "00:00:59"}, Case{-5, 3, true, 0, "00:00:00"},
             Case{360000, 3, true, 0, "100:00:00"}, Case{90061, 3, false, 0, "1d 1h 1m"}, Case{3600, 3, false, 0, "1h"},
             Case{172805, 2, false, 0, "2d 5s"}, Case{7200, 3, false, 2, "120m"}, Case{7200, 3, false, 4, ""}})
        EXPECT_EQ(AbsLayer::GetTimeString(c.seconds, c.parts, c.clock, c.first), c.text) << c.seconds;
}

TEST_F(Popups, EventsAndItemsTellWhatTheyGive)
{
    const auto now = Player::getCurrentTimeT();
    hub->GetEventMgr()->AddEvent(27, now - 5, now + 5, 0, 4, 0);
    // Ended a second ago, so it adds no line to the text.
    hub->GetEventMgr()->AddEvent(28, now - 5, now - 1, 0, 4, 0);
    std::string events;
    AbsLayer::makeEventString(11, events);
    EXPECT_EQ(events, "- " + ui::words("ui.special.event.title.27", 25)) << "a price parted by 4 is 25 percent";
    hub->GetEventMgr()->EventClear();
    // A divisor of 0 must give 0 percent and not a division by zero. The text is compared as a
    // whole, so the string from the call before has to be replaced and not extended.
    hub->GetEventMgr()->AddEvent(27, now - 5, now + 5, 0, 0, 0);
    AbsLayer::makeEventString(11, events);
    EXPECT_EQ(events, "- " + ui::words("ui.special.event.title.27", 0));

    std::string stats;
    std::string script;
    EXPECT_FALSE(AbsLayer::makeItemStatString(99999999, stats, script));
    // Takes the first hero that has a soul stone, so the test doesn't depend on a certain item
    // number in the game's data.
    int soulStone = 0;
    for (const auto& hero : player.GetCharacterInfoMgr()->GetCharacterInfoList())
        if (hero.slSoulUniqueNumber > 0 && soulStone == 0)
            soulStone = hero.slSoulUniqueNumber;
    EXPECT_TRUE(AbsLayer::makeItemStatString(soulStone, stats, script));
    EXPECT_NE(stats.find("soul stones"), stats.npos) << "without stats the description takes their place: " << stats;
    EXPECT_EQ(script, "");
}

}
