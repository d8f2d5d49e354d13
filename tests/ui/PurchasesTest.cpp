// Buying for money, gold and stamina for crystals, and the banners that lead there.
#include "ui/ScreenKit.h"

#include "TownScreen.h"
#include "data/ChargeInfoMgr.h"
#include "data/DefineInformation.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "lib/Edition.h"
#include "platform/InAppPurchaseBridge.h"
#include "platform/JavaEvent.h"

namespace {

// The platform's store writes down what it is asked.
std::string asked;
// Bound as a plain function pointer, so it can't carry state and writes to the variable above. The
// first four events index the names. The prices event is noted without its text, since it concerns
// the whole list, and events that are not named here leave no trace.
int hearStore(int event, const char* text1, int, int, const char*)
{
    constexpr const char* names[] = {"buy", "check", "prices", "consume"};
    if (event < 4)
        asked += std::string(names[event]) + (event == 2 ? "" : " " + std::string(text1)) + ", ";
    else if (event == static_cast<int>(JavaEvent::Attribution))
        asked += std::string(text1) + ", ";
    return 0;
}

class Purchases : public TownKit {
protected:
    Purchases()
    {
        // The text outlives a single test, so what an earlier one left behind is dropped first.
        asked.clear();
        hub->bindXXOSFuncPtr(hearStore);
        ST_CashItemInfo product{};
        product.kind = 1;
        copyText(product.productId, "heap");
        product.group = 1;
        // One purchase is worth 100 crystals plus either 50 for the first time or 10 as the
        // repeated bonus. The tests below count with these numbers.
        product.crystals = 100;
        product.firstPurchaseBonus = 50;
        product.repeatBonus = 10;
        product.vipPoints = 100;
        copyText(product.priceText, "?");
        hub->SetCashItemInfoList({&product, 1});
    }
    // Empties the record while reading it, so each call tells what was asked since the last one. A
    // bare call throws away what a test doesn't care about.
    static std::string told() { return std::exchange(asked, {}); }
    // The bridge is shared by all tests, so a purchase that is left open in one could reach into
    // the next.
    static InAppPurchaseBridge& store() { return InAppPurchaseBridge::sharedIAP(); }

    Player& player = *hub->GetPlayer();
};

TEST_F(Purchases, AreReportedCreditedAndConsumed)
{
    Town& town = enterTown();
    connectToGame();
    // With the product's 100 points this becomes the 130 that is checked after the credit.
    player.purse.chargedCrystals = 30;
    town.makeChargeCrystalPopup("Normal");
    step(0.2);
    EXPECT_EQ(sentIds(), "490 ");
    press(22007002);
    EXPECT_EQ(told(), "buy heap, ");
    EXPECT_TRUE(town.isStoreBusy());
    press(22007002);
    EXPECT_EQ(told(), "") << "one purchase at a time";
    // A copy, because the packets below replace the list that it comes from.
    const ST_CashItemInfo product = hub->GetCashItemInfoList()[0];
    // A count of 1 followed by the record's bytes as they lie in memory.
    const PacketWriter list = PacketWriter().u8(1).raw(reinterpret_cast<const char*>(&product), sizeof product);
    tell(491, list);
    EXPECT_EQ(told(), "") << "the list that the shop has asked for comes late: the store is left to its purchase";

    // The store has taken the money. The receipt goes to the server as 121, and crystals are added
    // when 122 answers, not before.
    store().completeBuyCrystal("heap", "receipt", "signature");
    EXPECT_EQ(sentIds(), "121 ");
    press(22007002);
    pressBack();
    EXPECT_EQ(told(), "") << "the answer credits what was sold last";
    EXPECT_TRUE(town.isStoreBusy());
    const int before = player.purse.crystals;
    tell(122, PacketWriter().i32(1));
    // The 100 crystals come with the repeated bonus of 10 in the global edition and with the first
    // bonus of 50 otherwise.
    EXPECT_EQ(player.purse.crystals - before, IS_GLOBAL_VERSION ? 110 : 150);
    EXPECT_EQ(player.purse.chargedCrystals, 130);
    EXPECT_FALSE(town.isStoreBusy());
    // Used up in the store after the credit. In the other order, a break in between would lose a
    // purchase that was paid for.
    EXPECT_EQ(told(), "consume heap, ");
    store().consumeBuyCrystal();
    EXPECT_EQ(sentIds(), "490 ") << "the list may have changed";

    tell(491, list);
    EXPECT_EQ(told(), "prices, ");
    store().completeDisplayPrice("heap", "12345678901234567 €", nullptr);
    // Three nulls mark the end of the prices, and with them the store is free again.
    store().completeDisplayPrice(nullptr, nullptr, nullptr);
    EXPECT_FALSE(town.isStoreBusy());
    // The text is cut to the 15 characters that the field can hold, and the rest is dropped.
    EXPECT_STREQ(hub->GetCashItemInfoList()[0].priceText, "123456789012345");
    // 77 is the number of the player who is signed in, so the check is tied to that player.
    EXPECT_EQ(told(), "check 77, ") << "another one may still wait";
}

// Whatever comes late or twice.
TEST_F(Purchases, AreCountedOnce)
{
    constexpr int credited = 1, known = 2;
    Town& town = enterTown();
    connectToGame();
    // Takes the crystals out after each answer, so the result is what this one answer has added.
    const auto answer = [&](int result) {
        tell(122, PacketWriter().i32(result));
        return std::exchange(player.purse.crystals, 0);
    };
    player.purse.crystals = 0;
    // Stands for a purchase that the store still holds as not used up, found by a check and not by
    // pressing a button.
    const auto report = [] { store().checkedErrorBuyCrystal("heap", "receipt", "signature"); };
    town.makeChargeCrystalPopup("Normal");
    town.onDataLoaded();
    report();
    EXPECT_GT(answer(credited), 0);
    // The same answer a second time: its purchase is settled already, so nothing may be added.
    EXPECT_EQ(answer(credited), 0);

    town.onDataLoaded();
    report();
    // All that was sent so far, in order: 490 for the shop's list, 121 for the first report, 8 in
    // between, and 121 for the second report.
    EXPECT_EQ(sentIds(), "490 121 8 121 ");
    // Fresh player data arrives between the report and its answer. Adding the crystals on top
    // could count them twice, so the answer adds none but still lets the store use the purchase
    // up.
    town.onDataLoaded();
    store().checkedErrorBuyCrystal(nullptr, nullptr, nullptr);
    told();
    EXPECT_EQ(answer(credited), 0) << "the data has it already";
    EXPECT_EQ(told(), "consume heap, ");
    EXPECT_EQ(sentIds(), "8 ") << "or hasn't";

    town.onDataLoaded();
    report();
    told();
    // The server has credited this purchase before. It adds nothing, yet it is used up and not
    // shown as a failure, or the store would bring it back again and again.
    EXPECT_EQ(answer(known), 0);
    EXPECT_EQ(told(), "consume heap, ");
    EXPECT_NE(textAt({30000, 9000}), ui::words("ui.BillingText.Fail"));
}

// The server can only refuse when the money is gone.
TEST_F(Purchases, ThatWouldBeRefusedAreNotMade)
{
    Town& town = enterTown();
    const std::time_t now = Player::getCurrentTimeT();
    const int topLevel = player.GetDefineInformation()->max_levelup_mission_purchase_level;
    for (const int kind : {2, 3, 4, 6, 7, 8, 10, 11}) {
        ST_CashItemInfo ticket{};
        ticket.kind = static_cast<std::uint8_t>(kind);
        // The product id is the kind written as text, so the cases below can name a ticket by its
        // number.
        copyText(ticket.productId, std::to_string(kind).c_str());
        hub->AddTempDurationCashItemInfo(ticket);
    }
    hub->CopyDurationCashItemInfo();
    ST_CashItemPackageInfo package{};
    package.packageByte = 9;
    package.limitKind = package.purchaseLimit = 1;
    copyText(package.productId, "box");
    hub->AddTempCashItemPackageInfo(package);
    hub->CopyCashItemPackageInfo();

    struct Case {
        const char* product;
        std::function<void()> change; // after which it can't be had
    };
    PlayerPurchases& bought = player.purchases;
    // The offer of kind 3 runs for another hour, so that it can be bought until its case moves the
    // end into the past.
    bought.setOfferEnd = now + 3600;
    // The inner function refers to the ticket in the player's purchases and not to a copy, so
    // calling it changes what buyCrystal() looks at. The ticket then runs for 30 more days.
    const auto extend = [now](TicketState& ticket) { return [&ticket, now] { ticket.end = now + 30 * 86400; }; };
    for (const Case& c : {Case{"2", extend(bought.dailyCrystal)}, Case{"4", extend(bought.dailyStamina)},
             Case{"6", extend(bought.dailyGold)}, Case{"7", extend(bought.expBooster)},
             Case{"8", extend(bought.premiumCrystal)}, Case{"10", extend(bought.standardCrystal)},
             Case{"3", [&] { bought.setOfferEnd = now - 1; }}, Case{"11", [&] { bought.levelUpMission = 1; }},
             Case{"11", [&] { player.purse.level = topLevel + 1; }},
             Case{"box",
                 [&] {
                     bought.packageCounters = {{9, 0, 1}};
                 }},
             Case{"heap", [&] { player.purse.crystals = 99999999; }},
             Case{"heap", [&] { hub->SetCashItemInfoList({}); }}}) {
        SCOPED_TRACE(c.product);
        // Both are set back in each round, so that only the case's own change can be the reason.
        // The level case, for example, would otherwise still find the mission bought by the case
        // before it.
        bought.levelUpMission = player.purse.crystals = 0;
        hub->SetPurchaseProductId(c.product);
        town.buyCrystal();
        EXPECT_EQ(told(), "buy " + std::string(c.product) + ", ");
        // Ends the first purchase. Without this the second call would be turned down because the
        // store is busy, and the test would pass for the wrong reason.
        store().failBuyCrystal(0);
        c.change();
        town.buyCrystal();
        EXPECT_EQ(told(), "");
    }
}

TEST_F(Purchases, AreNotMadeByScrollingTheList)
{
    enterTown().makeChargeCrystalPopup("Normal");
    step(0.2);
    // The cast to a reference throws if the node is no table, which ends the test instead of
    // reading through a null pointer.
    const Node* row = ui::rowContent(dynamic_cast<engine::TableView&>(*at({10000, 560000})).cell(0));
    const Node* buy = ui::find(row, {22007002});
    const engine::Point place = buy->toWorld({buy->width() / 2, buy->height() / 2});
    engine::dispatcher().touchBegan(1, place);
    // The finger wanders up to 10 away and comes back to where it began. Start and end alone look
    // like a tap, so the way in between has to be remembered.
    for (const float way : {5.f, 10.f, 5.f, 0.f})
        engine::dispatcher().touchMoved(1, place + engine::Point{0, way});
    engine::dispatcher().touchEnded(1, place);
    step(0.1);
    EXPECT_EQ(told(), "");
    touch(place);
    EXPECT_EQ(told(), "buy heap, ");
    // Closes the purchase that the tap began, as the bridge is shared with other tests.
    store().failBuyCrystal(0);
}

TEST_F(Purchases, PromiseOnlyTheBonusThatIsCredited)
{
    Town& town = enterTown();
    for (const bool isGlobal : {false, true}) {
        SCOPED_TRACE(isGlobal);
        setEdition(isGlobal ? "us" : "ko");
        town.makeChargeCrystalPopup("Normal");
        // Looked up again in each round, because the row belongs to a popup that is removed at the
        // end of the round.
        const Node* row = ui::rowContent(dynamic_cast<engine::TableView&>(*at({10000, 560000})).cell(0));
        EXPECT_EQ(ui::find(row, {8001})->visible(), !isGlobal);
        // The same two bonuses that are credited: 10 in the global edition, 50 in the other.
        EXPECT_EQ(ui::textAt(row, {9003}),
            isGlobal ? ui::words("ui.BillingText.BasicBonus", 10) : ui::words("ui.BillingText.FirstBonus", 50));
        town.clearPopup();
    }
}

TEST_F(Purchases, ThatWereNeverCreditedAreFound)
{
    // Kept as a copy, because the empty list below removes the product, and it is put back later
    // on.
    const ST_CashItemInfo product = hub->GetCashItemInfoList()[0];
    Town& town = enterTown();
    connectToGame();
    tell(491, PacketWriter().u8(0));
    EXPECT_EQ(told(), "check 77, ") << "no shop is open";
    // The server is asked about the purchase even though the product is not in the list. A missing
    // entry must not cost the player what was paid.
    store().checkedErrorBuyCrystal("gone", "receipt", "signature");
    EXPECT_EQ(sentIds(), "121 ");
    tell(122, PacketWriter().i32(1));
    EXPECT_EQ(told(), "consume current, ") << "a product that is no longer listed";
    store().consumeBuyCrystal();
    EXPECT_EQ(told(), "check 77, ") << "until there is none";
    // The same purchase turns up again although it was to be used up, so it is not sent as 121 a
    // second time.
    store().checkedErrorBuyCrystal("gone", "receipt", "signature");
    EXPECT_EQ(sentIds(), "8 ") << "the store can't use it up now, so it isn't reported again";
    EXPECT_EQ(told(), "");

    hub->SetCashItemInfoList({&product, 1});
    town.makeChargeCrystalPopup("Normal");
    press(22007002);
    // The reason 1 has a text of its own, unlike a plain failure.
    store().failBuyCrystal(1);
    EXPECT_EQ(textAt({30000, 9000}), ui::words("ui.BillingText.Fail.None"));

    town.buyCrystal();
    // 31 frames of 1 each, one more than 30, to get past the wait for an answer.
    for (int second = 0; second <= 30; ++second)
        app->frame(1);
    EXPECT_FALSE(town.isStoreBusy()) << "a store that never answers";
}

TEST_F(Purchases, ThatAreFoundInABattleAreLookedForAfterIt)
{
    Town& town = enterTown();
    connectToGame();
    // Taken before the check starts, so that a reference held by the waiting check would show as a
    // difference.
    const int references = town.referenceCount();
    town.onDataLoaded();
    EXPECT_EQ(town.referenceCount(), references) << "a screen that is left goes, however late the store answers";
    hub->setIsInLuaBattle(true);
    // Drops the check that onDataLoaded() has begun, so the next comparison sees what happens
    // during the battle.
    told();
    store().checkedErrorBuyCrystal("heap", "receipt", "signature");
    step(3);
    EXPECT_EQ(told() + sentIds(), "");
    hub->setIsInLuaBattle(false);
    // What was found during the battle is not kept. The store is asked anew once it is over, and
    // the purchase is reported when it is found again.
    step(3);
    EXPECT_EQ(told(), "check 77, ");
    store().checkedErrorBuyCrystal("heap", "receipt", "signature");
    EXPECT_EQ(sentIds(), "121 ");
}

TEST_F(Purchases, AreCreditedToNobodyElse)
{
    Town& town = enterTown();
    connectToGame();
    town.onDataLoaded();
    // Another player signs in while the check is on its way. The purchase belongs to 77, so it is
    // dropped, and the store is then asked for 78.
    signIn(78, 1);
    store().checkedErrorBuyCrystal("heap", "receipt", "signature");
    EXPECT_EQ(sentIds(), "");
    told();
    step(2);
    EXPECT_EQ(told(), "check 78, ");
}

TEST_F(Purchases, VipMilestonesAreReportedOnce)
{
    folder.write("writable/UserGameData.xml",
        R"(<ROOT><ATTRIBUTION VIP40="a00040" VIP80="a00080" VIP120="a00120" VIP400="a00400" DailyPurchase="dayday"/></ROOT>)");
    // The file was written a moment ago, so what is remembered about file places is dropped before
    // it is read.
    engine::files().purgeLookup();
    Town& town = enterTown();
    player.purse.chargedCrystals = 130;
    told();
    // 130 is past 40, 80 and 120 but short of 400, so three marks go out, followed by the one for
    // the day's first purchase.
    town.TrankingIAP(1, "heap", 1, 100, 100);
    EXPECT_EQ(told(), "a00040, a00080, a00120, dayday, ");
    town.TrankingIAP(1, "heap", 1, 100, 0);
    EXPECT_EQ(told(), "") << "the day's first purchase only";
}

// --- Gold and stamina

TEST_F(Purchases, GoldComesRowByRow)
{
    Town& town = enterTown();
    connectToGame();
    player.purse.level = 60;
    player.purse.crystals = 1000;
    town.goChargeGamemoneyPopup();
    ASSERT_EQ(popupName(), "ChargeGameMoneyPopup.xml");
    step(0.2);
    press(22007002);
    EXPECT_EQ(sentIds(), "85 ");

    int crystals = 0;
    int gold = 0;
    const std::int32_t results[] = {1000, 2000, 3000};
    // The amounts are handed over before the answer comes. The packet below carries a result and a
    // count of 3, but no gold.
    ASSERT_TRUE(player.GameMoney_Charge_Client(results, crystals, gold));
    tell(86, PacketWriter().i32(1).u8(3));
    const auto rows = [&] { return town.numberOfCellsInTableView(nullptr); };
    const auto canBuy = [&] { return dynamic_cast<CustomActionButton*>(at({22007002}))->isEnabled(); };
    // New rows come in at the top, so the first cell holds the latest amount. The table is looked
    // up on each call.
    const auto newest = [&] {
        return ui::textAt(dynamic_cast<engine::TableView*>(at({20000, 500000}))->cell(0), {10000, 9002});
    };
    EXPECT_EQ(rows(), 1);
    EXPECT_EQ(newest(), "1000");
    // Buying stays locked while rows are still to come, and opens again when the third one is
    // there.
    EXPECT_FALSE(canBuy());
    step(2);
    EXPECT_EQ(rows(), 3);
    EXPECT_EQ(newest(), "3000");
    EXPECT_TRUE(canBuy());
}

TEST_F(Purchases, WhatRunsShortIsOffered)
{
    Town& town = enterTown();
    struct Case {
        std::uint8_t type;
        const char* question;
        int button;
        const char* next;
    };
    // Gold is paid for with crystals, and the player has too few of those too, so its offer leads
    // on to the one for crystals.
    for (const Case& c :
        {Case{POINT_CRYSTAL, "GoChargeCrystal_PopupOkCancel.xml", 22007002, "ChargeCrystalPopup_Normal.xml"},
            Case{POINT_CRYSTAL, "GoChargeCrystal_PopupOkCancel.xml", 22007010, "ChargeCrystalPopup_Duration.xml"},
            Case{POINT_STAMINA, "GoChargeWing_PopupOkCancel.xml", 22007002, "ChargeWingPopup.xml"},
            Case{POINT_GAME_MONEY, "GoChargeGamemoney_PopupOkCancel.xml", 22007002,
                "GoChargeCrystal_PopupOkCancel.xml"}}) {
        SCOPED_TRACE(c.question);
        EXPECT_FALSE(town.canPayOrOffer({c.type, 100000, 0}));
        // The second call finds the question open already and must not put another one on top.
        EXPECT_FALSE(town.canPayOrOffer({c.type, 100000, 0}));
        EXPECT_EQ(town.popupCount(), 1u) << "asked once";
        EXPECT_EQ(popupName(), c.question);
        step(0.2);
        press(c.button);
        EXPECT_EQ(popupName(), c.next);
        town.clearPopup();
        step(0.5);
    }
}

// --- Banners

class BannerRules : public Purchases {
protected:
    // A failed ASSERT leaves the test early, and the clock would then go on reading a local
    // variable that is gone. The destructor runs in that case too.
    ~BannerRules() override { CLocalTimer::setDeviceClock(nullptr); }

    void add(std::int64_t number, int position, int displayKind = 0, int condition = 0, int viewLimit = 0,
        int packageByte = 0)
    {
        ST_Banner banner;
        banner.packageByte = static_cast<std::uint8_t>(packageByte);
        banner.uniqueNumber = number;
        // Positions count from 1 and each has a bit: 27 sets bit 26. The constant is 64 bits wide,
        // because a plain int could not be shifted that far for higher positions.
        banner.openPositions = 1ull << (position - 1);
        banner.endTime = 2000000000;
        banner.displayKind = static_cast<std::uint8_t>(displayKind);
        banner.conditionValue = condition;
        banner.viewLimit = static_cast<std::uint8_t>(viewLimit);
        copyText(banner.image, "http://pictures/sale/");
        hub->storeBanner(banner);
        // Puts a picture into the folder where the banner's own is looked for, so there is one to
        // show without a network.
        const std::string path = AbsLayer::GetBannerSavePath("http://pictures/sale/");
        engine::files().makeFolder(path.substr(0, path.rfind('/')));
        engine::files().write(path + "big.jpg", engine::files().readText("Kelda/image/loading.png"));
    }
    // Banners are arranged after all of them are stored, so call add() before this. One that is
    // added later would not be sorted in.
    Town& shown()
    {
        hub->arrangeBanners();
        return enterTown();
    }
};

TEST_F(BannerRules, AreHiddenUntilAMorning)
{
    // Server and phone share a clock here: days begin at five in the morning of local time.
    const auto at = [](int day, int hour) {
        std::tm parts{};
        parts.tm_year = 117;
        parts.tm_mon = 5;
        parts.tm_mday = day;
        parts.tm_hour = hour;
        // Lets the library find out whether summer time applies, so the hours hold in any time
        // zone.
        parts.tm_isdst = -1;
        return std::mktime(&parts);
    };
    add(1, 1, 0);
    add(2, 13, 2);
    Town& town = shown();
    struct Case {
        const char* name;
        std::uint8_t position;
        std::time_t chosen, stillHidden, back;
    };
    // A choice at 23:00 on the 10th hides a daily banner until 5:00 on the 11th. At 2:00 on the
    // 10th the 9th is still running, so it ends at 5:00 the same morning. A week adds 7 days to
    // the running day: 10 gives the 17th, and 9 gives the 16th.
    for (const Case& c : {Case{"a day, late", 1, at(10, 23), at(11, 4), at(11, 6)},
             Case{"a day, after midnight", 1, at(10, 2), at(10, 4), at(10, 6)},
             Case{"a week, late", 13, at(10, 23), at(17, 4), at(17, 6)},
             Case{"a week, after midnight", 13, at(10, 2), at(16, 4), at(16, 6)}}) {
        SCOPED_TRACE(c.name);
        std::time_t now = c.chosen;
        CLocalTimer::setDeviceClock([&now] { return now; });
        // Forgets the choice of the case before, which would hide the banner from the start.
        engine::settings().remove("banner.unique.1");
        engine::settings().remove("banner.unique.2");
        ASSERT_TRUE(town.ShowBannerPopup(c.position, 0));
        step(0.2);
        press(22007002);
        now = c.stillHidden;
        EXPECT_FALSE(town.ShowBannerPopup(c.position, 0));
        now = c.back;
        EXPECT_TRUE(town.ShowBannerPopup(c.position, 0));
        town.clearPopup();
        // The clock refers to this round's variable, so it is taken away before that ends.
        CLocalTimer::setDeviceClock(nullptr);
    }
}

TEST_F(BannerRules, ShowOneAfterAnotherAndNotTooOften)
{
    // The first and third wait for the value 25 and the second for 30, so showing with 25 leaves
    // the second out. The third may be seen twice.
    add(1, 27, 0, 25);
    add(2, 27, 0, 30);
    add(3, 27, 0, 25, 2);
    Town& town = shown();
    const auto next = [&] {
        const Node* root = town.popupRoot();
        // The popup carries the number of its banner. It is read before the buttons are pressed,
        // since they close the popup, and 0 means that none is open.
        const std::int64_t number = root ? root->userWord() : 0;
        if (root) {
            step(0.2);
            press(22007004); // it may come again
            press(22007002);
        }
        return number;
    };
    for (int time = 1; time <= 3; ++time) {
        SCOPED_TRACE(time);
        town.ShowMultiBannerPopup(27, 0, 25);
        EXPECT_EQ(next(), 1);
        // The third round goes past the limit of 2, so nothing follows the first banner.
        EXPECT_EQ(next(), time <= 2 ? 3 : 0);
        EXPECT_EQ(next(), 0);
    }
}

// In Korea a ticket is bought from its banner, and two tickets may share one.
TEST_F(BannerRules, TheTicketOfTheRowIsBought)
{
    ST_CashItemInfo ticket{};
    ticket.group = 5;
    for (const char* id : {"week", "month"}) {
        copyText(ticket.productId, id);
        hub->AddTempDurationCashItemInfo(ticket);
    }
    hub->CopyDurationCashItemInfo();
    // The banner is tied to group 5, to which both tickets belong, so the banner alone can't tell
    // which one is meant.
    add(1, 30, 0, 0, 0, 5);
    setEdition("ko");
    Town& town = shown();
    town.makeChargeCrystalPopup("Duration");
    step(0.2);
    told();
    auto* table = dynamic_cast<engine::TableView*>(at({10000, 560000}));
    ASSERT_TRUE(table && table->cell(1));
    // Opens the banner from the second row. Its button has to buy that row's ticket and not the
    // first one of the group.
    touch(ui::find(table->cell(1), {10000, 22007002})->toWorld({20, 20}));
    ASSERT_EQ(popupName(), "ChargeCrystalPopup_Duration_BannerUITest.xml");
    step(0.2);
    press(22007003);
    EXPECT_EQ(told(), "buy month, ");
}

TEST_F(BannerRules, SoldOutPackagesHaveNone)
{
    ST_CashItemPackageInfo package{};
    package.packageByte = 9;
    package.saleEnd = 2000000000;
    package.purchaseLimit = 1;
    hub->AddTempCashItemPackageInfo(package);
    hub->CopyCashItemPackageInfo();
    ST_Banner banner;
    banner.endTime = 2000000000;
    banner.packageByte = 9;
    banner.linkKind = 4;
    EXPECT_TRUE(AbsLayer::CheckValidBanner(&banner));
    // One purchase is counted for package 9, which reaches its limit of 1, so the same banner is
    // no longer valid.
    player.purchases.packageCounters = {{9, 0, 1}};
    EXPECT_FALSE(AbsLayer::CheckValidBanner(&banner));
    banner.packageByte = 8;
    EXPECT_FALSE(AbsLayer::CheckValidBanner(&banner)) << "nobody sells it";
    banner.packageByte = 0;
    // One second after the epoch, so its time is long over.
    banner.endTime = 1;
    EXPECT_FALSE(AbsLayer::CheckValidBanner(&banner));
}

}
