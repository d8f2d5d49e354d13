/*
 * Plays through the town screen as a signed-in player: coming home, buildings, scenery, gifts and
 * the profile. Requests are checked by their packet ids with sentIds(), and tell() delivers the
 * replies, whose effect is then read from popups, nodes and the player's data. The fixture swaps
 * in its own clock, keeper's voice and tutorial guide, and its destructor puts the earlier ones
 * back. Moving now and calling step() are separate things: the first changes the time of day, the
 * second lets the screen run and notice it. Data changed behind the screen's back shows after
 * comeBack().
 */
#include "game/system/town/SystemLayer.h"

#include "data/MissionInfoMgr.h"
#include "engine/armature/Armature.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "manager/SoundManager.h"
#include "player/CEventMgr.h"
#include "ui/CustomParallaxNode.h"

#include "ui/ScreenKit.h"

namespace {

// Records what the keeper would say, each name followed by a space, so that a test can compare the
// words, their order and their number in one string.
class QuietVoice : public KeeperVoice {
public:
    void playSystemMessage(const std::string& name) override { said += name + " "; }
    std::string said;
};

class TownTest : public ScreenKit {
protected:
    TownTest()
    {
        CLocalTimer::setDeviceClock([this] { return now; });
        // The login time is taken from the same fixed clock, so that server time and device time
        // agree from the start.
        CLocalTimer::setServerTimeAtLogin(now, 0);
        enterWorld();
        hub->setRegionString("us");
        connectToGame();
        signIn(77, 88);
        player().SetNickName("Ann");
        player().purse.level = 22;
        layouts().setIsBannerShowed(true); // they have been asked for
        SystemLayer::install();
        install(&voice);
        // The cast picks the overload of install() for guides; a bare nullptr would not say which
        // one is meant.
        install(static_cast<TutorialGuide*>(nullptr)); // few heroes would mean a lesson
        layouts().setIsBannerShowed(true); // once in a run
    }
    ~TownTest() override
    {
        // voice is a member and dies with the fixture, so the earlier voice has to be back in
        // place before that.
        install(&earlierVoice);
        install(&earlierGuide);
        // The device clock is released first, so that deviceTime() in the next line reads the real
        // time and not now.
        CLocalTimer::setDeviceClock(nullptr);
        CLocalTimer::setServerTimeAtLogin(CLocalTimer::deviceTime(), 0);
    }

    Player& player() { return *hub->GetPlayer(); }
    SystemLayer& enterTown() { return open<SystemLayer, SCENE_SYSTEM>(); }
    void tap(int button) // once replies have come and popups have grown to their size
    {
        hub->on_received_wait_packet();
        step(0.2);
        press(button);
    }
    // Repeats what the screen goes through when it is on top again, without building it anew.
    // Tests call it after changing the player's data directly.
    void comeBack() // from another screen
    {
        layer().notifyEnter(true);
        layer().updateDataOnTop(nullptr);
        step(0);
    }
    Node* menu(ui::Path path) { return ui::find(ui::find(layer().getMenu(), {10000, 10000}), path); }
    Node* building(ui::Path path) { return ui::find(ui::find(layer().getView(), {26000001, 20000}), path); }
    static bool isVisible(const Node* node) { return node && node->visible(); }
    void add(int hero)
    {
        ST_Character record;
        record.id = hero;
        record.star = 1;
        record.level = 1;
        player().Add_Character(record);
    }

    std::time_t now = 1'600'000'000; // a Sunday, 12:26:40 UTC
    QuietVoice voice;
    // These initializers run before the constructor's body, so they still see the voice and guide
    // that it replaces.
    KeeperVoice& earlierVoice = keeperVoice();
    TutorialGuide& earlierGuide = tutorial();
};

// Builds the payload of packet 359: one byte for the kind of news and four for its value.
PacketWriter status(int kind, int value)
{
    return PacketWriter().u8(static_cast<std::uint8_t>(kind)).i32(value);
}

// --- Coming home

TEST_F(TownTest, AsksForNewsOnEveryEntry)
{
    enterTown();
    // Each "358 " takes four characters, so substr(4) drops one of the requests from the list.
    const std::string news = "358 358 358 358 358 358 358 358 358 358 358 ";
    EXPECT_EQ(sentIds(), "35 214 " + news.substr(4) + "274 ");
    tell(215);
    EXPECT_EQ(layouts().topSceneTag(), SCENE_SYSTEM) << "the first answer opens nothing";

    // With an offer running, 481 goes out where 274 stood. Packets 35 and 214 belong to the first
    // entry and are not repeated.
    player().purchases.setOfferState = 1;
    comeBack();
    EXPECT_EQ(sentIds(), news.substr(4) + "481 ") << "banners and war wait until the offer's end is known";
}

TEST_F(TownTest, ALetterOpensTheMailBoxOnlyOnTheFirstVisit)
{
    class MailLayer : public AbsLayer {
    public:
        void initData(const char* param) override { opened = param ? param : ""; }
        std::string opened;
    };
    registerScenes({{SCENE_MAIL_BOX, ScreenScene<MailLayer, SCENE_MAIL_BOX>::create}});
    enterTown();
    // No letters: the keeper greets the player, but the mail box stays shut and its one opening
    // isn't used up. The next report, with three letters, still opens it.
    tell(359, status(4, 0));
    EXPECT_EQ(voice.said, "welcome ");
    tell(359, status(4, 3));
    step(0.5);
    settle();
    EXPECT_EQ(layer<MailLayer>().opened, "last");
    layouts().CloseScene(false, 1);
    settle();
    // The same news after the return must neither open the mail box again nor bring a second
    // greeting.
    tell(359, status(4, 3));
    step(0.5);
    EXPECT_EQ(layouts().topSceneTag(), SCENE_SYSTEM);
    EXPECT_EQ(voice.said, "welcome ") << "said once";
}

TEST_F(TownTest, NewcomersHearItsMusicInsteadOfAWelcomeBack)
{
    // The flag has to be set before the town opens, since the first status reply already decides
    // about the greeting.
    hub->setIsNewAccount(true);
    enterTown();
    tell(359, status(4, 0));
    EXPECT_EQ(voice.said, "");
    EXPECT_EQ(sounds().getVolumeBGM(), 1);
    hub->setIsNewAccount(false);
}

TEST_F(TownTest, TheKeeperSpeaksAfterAMinute)
{
    SystemLayer& town = enterTown();
    // Drops whatever was said on entering, so that only the keeper's own remarks count.
    voice.said.clear();
    step(59);
    // 59 + 2 seconds pass the minute, but a popup is open. After it closes another 59 seconds stay
    // silent, so the wait starts over instead of being made up for.
    town.pushPopup("PopupOkCancel.xml");
    step(2);
    EXPECT_EQ(voice.said, "") << "not over a popup";
    town.popPopup(false);
    step(59);
    EXPECT_EQ(voice.said, "");
    step(2);
    // Only that something is said is checked, not which remark it is.
    EXPECT_NE(voice.said, "");
}

TEST_F(TownTest, RedDotsFollowTheNews)
{
    bool isFree = false;
    screenServices().summonIsFree = [&] { return isFree; };
    enterTown();
    struct Case {
        int kind;
        // A function and not a pointer, so that the node is looked up at each check.
        std::function<Node*()> dot;
    };
    const Case cases[] = {{10, [&] { return menu({8005}); }}, {7, [&] { return menu({8006}); }},
        {3, [&] { return building({8010}); }}, {5, [&] { return building({8012}); }}};
    // Each dot starts hidden, appears with value 1 and goes with value 0, so a kind wired to the
    // wrong dot fails under its own number.
    for (const Case& c : cases) {
        SCOPED_TRACE(c.kind);
        EXPECT_FALSE(isVisible(c.dot()));
        tell(359, status(c.kind, 1));
        EXPECT_TRUE(isVisible(c.dot()));
        tell(359, status(c.kind, 0));
        EXPECT_FALSE(isVisible(c.dot()));
    }
    // No packet reports a free summon; the screen asks the service, so the dot can only follow on
    // the next visit.
    isFree = true;
    comeBack();
    EXPECT_TRUE(isVisible(building({8013})));
}

// --- Buildings

TEST_F(TownTest, LockedBuildingsSayWhy)
{
    player().purse.level = 9;
    enterTown();
    sent();
    EXPECT_TRUE(isVisible(building({8024}))) << "guild";
    EXPECT_TRUE(isVisible(building({8023}))) << "forge";
    // At level 9 the press must stay on this side and send nothing. The same press at level 22
    // sends 214.
    tap(2007006);
    EXPECT_EQ(sentIds(), "");
    layer().clearPopup();
    player().purse.level = 22;
    comeBack();
    sent();
    EXPECT_FALSE(isVisible(building({8024})));
    tap(2007006);
    EXPECT_EQ(sentIds(), "214 ");
}

TEST_F(TownTest, TheProvingGroundHearsAPressOnItsName)
{
    player().purse.level = 60;
    enterTown();
    hub->on_received_wait_packet();
    step(0.2);
    const Node* door = findButton(layer().getView(), 2007014);
    ASSERT_TRUE(door);
    constexpr float nameAt = 32; // between the columns
    registerScenes({{SCENE_PROVE, ScreenScene<AbsLayer, SCENE_PROVE>::create}});
    // press() goes by the button's tag and would not show where the door can be hit. This touches
    // a point in the door's own coordinates, at half its width and 32 up, turned into world
    // coordinates.
    touch(door->toWorld({door->width() / 2, nameAt}));
    step(0.5);
    EXPECT_EQ(layouts().topSceneTag(), SCENE_PROVE);
}

TEST_F(TownTest, TheArenaWantsAChosenName)
{
    class ArenaLayer : public AbsLayer { };
    registerScenes({{SCENE_PVP_ENTER, ScreenScene<ArenaLayer, SCENE_PVP_ENTER>::create}});
    SystemLayer& town = enterTown();
    tap(2007004);
    // The name "Ann" given in the fixture doesn't count as chosen, because nothing records a
    // change of name.
    ASSERT_EQ(popupName(), "ChangeProfileNickNamePopup.xml");
    EXPECT_EQ(textAt({9000}), ui::words("ui.notice.create.nickname"));
    auto* box = dynamic_cast<engine::EditBox*>(at({6000}));
    box->beginEditing();
    box->type("Annabel");
    box->pressReturn();
    // Clears the requests made so far, leaving 147 as the only one to be seen.
    sent();
    tap(22007002);
    EXPECT_EQ(sentIds(), "147 ");
    // Reply 2 keeps the popup open for another try. Reply 1 closes it and carries on to the arena,
    // without a second press on the building.
    tell(148, PacketWriter().i32(2));
    EXPECT_EQ(popupName(), "ChangeProfileNickNamePopup.xml") << "taken by somebody else";
    tell(148, PacketWriter().i32(1));
    EXPECT_EQ(town.popupCount(), 0u);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_PVP_ENTER);
}

TEST_F(TownTest, EventsFloatOverTheirPlaces)
{
    auto& events = *hub->GetEventMgr();
    const auto start = now - 10, end = now + 10;
    events.AddEvent(4, start, end, 2, 0, 0); // arena
    events.AddEvent(8, start, end, 2, 0, 0); // two for the adventure
    events.AddEvent(11, start, end, 2, 0, 0);
    events.AddEvent(19, now + 5, end, 2, 0, 0); // not yet
    events.AddEvent(200, start, end, 2, 0, 0); // of a later version
    enterTown();
    // Lists each visible mark with its number of running actions. "8005:1" means that two events
    // for one place share a mark and that its floating was started once.
    const auto shown = [&] {
        std::string tags;
        for (int tag = 8000; tag <= 8010; ++tag)
            if (const Node* mark = building({50000, tag}); isVisible(mark))
                tags += std::to_string(tag) + ":" + std::to_string(mark->runningActions()) + " ";
        return tags;
    };
    EXPECT_EQ(shown(), "8003:1 8005:1 ");
    // The height at rest. After 0.3 seconds of floating a return has to start from here again, or
    // the mark would wander a little with each visit.
    const float height = building({50000, 8003})->y();
    step(0.3);
    comeBack();
    EXPECT_EQ(building({50000, 8003})->y(), height);
}

TEST_F(TownTest, TheGuildWarCountsDown)
{
    enterTown();
    // Sends the war's start and end as seconds from now; they follow 201 bytes that are left at
    // zero. Returns the countdown's text, or nothing if it is hidden.
    const auto war = [&](int startsIn, int endsIn) {
        tell(275, PacketWriter().zeros(201).i32(static_cast<int>(now) + startsIn).i32(static_cast<int>(now) + endsIn));
        return isVisible(menu({110000})) ? ui::textAt(menu({110000}), {9000}) : "";
    };
    // The countdown begins three minutes ahead: 181 seconds is too early, and 180 reads "03:00".
    EXPECT_EQ(war(181, 4000), "");
    EXPECT_EQ(war(180, 4000), "03:00");
    now += 180;
    step(1);
    // The war has begun, so the clock counts to its end: 4000 - 180 = 3820 seconds, which is 63
    // minutes and 40 seconds.
    EXPECT_EQ(ui::textAt(menu({110000}), {9000}), "63:40") << "minutes go beyond an hour";
    // One second more than the 3820 that were left. The empty reply further down must not bring
    // the countdown back.
    now += 3821;
    step(1);
    EXPECT_FALSE(isVisible(menu({110000})));
    tell(275);
    EXPECT_FALSE(isVisible(menu({110000})));
}

// --- Scenery

TEST_F(TownTest, MovementCanBeSwitchedOff)
{
    enterTown();
    const Node* castle = building({8003});
    EXPECT_EQ(castle->childCount(), 0u);
    engine::settings().setBool("BGEffectSetting", true);
    comeBack();
    EXPECT_EQ(castle->childCount(), 4u);

    auto& slots = player().forest.gatherSlots;
    // Slot 0 is busy for another 100 seconds. The lamp shines while it is, and 101 seconds later
    // it is dark.
    slots.resize(4);
    slots[0].type = 1;
    slots[0].endTime = static_cast<int>(now) + 100;
    comeBack();
    // Searches the castle's children at each call, by the name of the figure's data, because the
    // figures come and go with the setting. The castle node itself stays.
    const auto shines = [&] {
        for (const auto& child : castle->children())
            if (auto* figure = dynamic_cast<engine::Armature*>(child.get()); figure->dataName() == "bg_maintown_lamp")
                return figure->visible();
        return false;
    };
    EXPECT_TRUE(shines());
    now += 101;
    comeBack();
    EXPECT_FALSE(shines());

    engine::settings().setBool("BGEffectSetting", false);
    comeBack();
    EXPECT_EQ(castle->childCount(), 0u);
}

TEST_F(TownTest, AStillPictureCanStandForTheTown)
{
    SystemLayer& town = enterTown();
    Node* ground = ui::find(town.getView(), {26000001});
    // Stands for a player who has scrolled the town. The new ground must take up the same place
    // after the old one is removed.
    ground->setPosition(-100, 0);
    town.RemoveBG();
    EXPECT_FALSE(ui::find(town.getView(), {26000001}));
    // An update can arrive while the picture stands in for the town, so it has to get by without
    // the ground node.
    town.updateDataOnTop(nullptr);
    town.initBG();
    EXPECT_EQ(ui::find(town.getView(), {26000001})->x(), -100);
}

// --- Gifts

TEST_F(TownTest, OneGiftADay)
{
    enterTown();
    EXPECT_TRUE(isVisible(menu({30000, 8000})));
    tap(1007009);
    // The first day has button 22007002 in container 10000, the second 22007003 in 20000, and so
    // on.
    EXPECT_TRUE(isShown({10000, 22007002}));
    EXPECT_FALSE(isShown({20000, 22007003}));
    sent();
    tap(22007002);
    EXPECT_EQ(sentIds(), "91 ");
    // The refusal carries a reward as well, so the result has to be looked at before the points
    // are booked.
    tell(92, PacketWriter().i32(0).put(ST_Point{POINT_GAME_MONEY, 500, 0}));
    EXPECT_EQ(player().purse.gameMoney, 0) << "refused";
    tell(92, PacketWriter().i32(1).put(ST_Point{POINT_GAME_MONEY, 500, 0}));
    EXPECT_EQ(player().purse.gameMoney, 500);
    EXPECT_EQ(popupName(), "Popup7DaysReward.xml");
    layer().popPopup(false);
    EXPECT_TRUE(isShown({10000, 8003}));
    EXPECT_FALSE(isShown({20000, 22007003})) << "tomorrow";
    EXPECT_FALSE(isVisible(menu({30000, 8000})));
}

TEST_F(TownTest, TheGameDayBeginsAtFive)
{
    const std::time_t midnight = 1'599'955'200;
    struct Case {
        const char* name;
        int taken, asked; // in minutes after midnight
        bool isTaken;
    };
    // Minute 300 is 05:00. A gift taken at 299 belongs to the day before, while one taken at 300
    // lasts through minute 1739, which is 04:59 of the next night.
    for (const Case& c :
        {Case{"before five, then at five", 299, 300, false}, Case{"at five, later that day", 300, 1439, true},
            Case{"the next night", 300, 1440 + 299, true}, Case{"the next morning", 300, 1440 + 300, false}}) {
        SCOPED_TRACE(c.name);
        player().attendance.beginnerTime = player().purchases.setReceiveTime = midnight + c.taken * 60;
        now = midnight + c.asked * 60;
        EXPECT_EQ(SystemLayer::checkCanBeginnerReceived_Reward(), c.isTaken);
        // The two checks answer opposite questions: the first is true once the gift has been
        // taken, the second while it can still be taken.
        EXPECT_EQ(SystemLayer::checkCanSubstantialSetReceived_Reward(), !c.isTaken);
    }
}

TEST_F(TownTest, TheColumnOfGiftsHasNoGaps)
{
    enterTown();
    // The places are read before any gift is used up, as the measure for the moves below.
    const float top = menu({30000})->y();
    const float second = menu({80000})->y();
    player().attendance.special = {1, 0, 0, now};
    player().purchases.levelUpMission = 1;
    player().attendance.beginnerDays = 7;
    // The second round shows that a button's place is worked out anew and not moved up again on
    // each visit.
    for (int round = 0; round < 2; ++round) {
        comeBack();
        EXPECT_FALSE(isVisible(menu({30000})));
        EXPECT_EQ(menu({80000})->y(), top);
        EXPECT_EQ(menu({90000})->y(), second);
    }
    // One second beyond 14 days ends the special gift, and the button behind it moves up to the
    // top.
    now += 14 * 86400 + 1;
    comeBack();
    EXPECT_FALSE(isVisible(menu({80000})));
    EXPECT_EQ(menu({90000})->y(), top);
}

TEST_F(TownTest, AnExpiredGiftSaysGoodbye)
{
    // Two days are taken, so the third is on offer: container 30000 with button 22007004.
    player().attendance.special = {1, 2, 0, now};
    enterTown();
    tap(1007020);
    EXPECT_TRUE(isShown({30000, 22007004}));
    // Time runs out while the popup is open, so the press itself has to check it: it sends
    // nothing, closes the popup and leaves a notice.
    now += 14 * 86400 + 1;
    sent();
    tap(22007004);
    EXPECT_EQ(sentIds(), "");
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(textAt({20000, 9000}), ui::words("ui.7daysbonus.special.expire"));
}

TEST_F(TownTest, RewardsForLevelsAreSoldAsATicketToo)
{
    ST_CashItemInfo pass{};
    pass.kind = 11;
    copyText(pass.productId, "pass");
    // The item goes into the temporary list first and is then copied over, in that order.
    hub->AddTempDurationCashItemInfo(pass);
    hub->CopyDurationCashItemInfo();
    enterTown();
    tap(1007021);
    // levelUpMission hasn't been set here, so the popup sells the pass. The test below sets it to
    // 1 and gets rewards instead.
    tap(22007010);
    EXPECT_EQ(hub->GetPurchaseProductId(), "pass");
}

TEST_F(TownTest, RewardsForLevelsComeOneByOne)
{
    player().purchases.levelUpMission = 1;
    player().purse.level = 10;
    enterTown();
    tap(1007021);
    EXPECT_TRUE(isShown({10000, 22007002}));
    sent();
    tap(22007002);
    EXPECT_EQ(sentIds(), "117 ");
    tell(118, PacketWriter().i32(1));
    // An exact match, so the purse must have had no crystals before and the reward is booked once.
    EXPECT_EQ(player().purse.crystals, int{player().GetMissionInfoMgr()->GetLevelUpMissionRewardInfo(0)->reward.value});
    layer().popPopup(false);
    EXPECT_TRUE(isShown({10000, 8003}));
    // Unlike the daily gifts, the next reward can be taken at once, because the level and not the
    // day decides.
    EXPECT_TRUE(isShown({20000, 22007003}));
}

TEST_F(TownTest, CrystalsForSevenDays)
{
    PlayerPurchases& purchases = player().purchases;
    purchases.setOfferState = 1;
    purchases.setOfferEnd = now + 3;
    enterTown();
    EXPECT_EQ(ui::textAt(menu({40000}), {10000, 9000}), "00:00:03");
    // The end itself still belongs to the offer: at zero seconds it is shown as 00:00:00, and it
    // goes a second later.
    now += 3;
    step(1);
    EXPECT_EQ(ui::textAt(menu({40000}), {10000, 9000}), "00:00:00");
    now += 1;
    step(1);
    EXPECT_FALSE(isVisible(menu({40000, 10000})));

    // Container 20000 takes over from 10000 once the set is bought.
    purchases.isSetBought = true;
    comeBack();
    ASSERT_TRUE(isVisible(menu({40000, 20000})));
    tap(1007012);
    sent();
    tap(22007003);
    EXPECT_EQ(sentIds(), "479 ");
    purchases.setReceivedDays = 1; // as the reply has it
    purchases.setReceiveTime = now;
    tell(480, PacketWriter().i32(1));
    EXPECT_EQ(textAt({9000}), ui::words("ui.substantialset.get.success", 1));
    tap(22007003);
    EXPECT_EQ(popupName(), "SubstantialSetPopup.xml");
    EXPECT_FALSE(isVisible(menu({40000, 20000, 8000})));
}

// --- Profile

TEST_F(TownTest, ANewNameCostsCrystalsAndPatience)
{
    SystemLayer& town = enterTown();
    struct Case {
        const char* name;
        int daysAgo; // -1: never changed
        int crystals;
        const char* popup;
    };
    // The first change is free. After that more than seven full days must have passed, so exactly
    // 7 is too soon, and 100 crystals are needed, so 99 won't do.
    for (const Case& c : {Case{"first time", -1, 0, "ChangeProfileNickNamePopup.xml"},
             Case{"too soon", 7, 500, "ChangeProfileUI.xml"}, Case{"too poor", 8, 99, "ChangeProfileUI.xml"},
             Case{"fine", 8, 100, "ChangeProfileNickName_PopupOkCancel.xml"}}) {
        SCOPED_TRACE(c.name);
        player().profile.nickNameChangeTime = c.daysAgo < 0 ? 0 : now - c.daysAgo * 86400;
        player().purse.crystals = c.crystals;
        tap(1007002);
        tap(22007004);
        EXPECT_EQ(popupName(), c.popup);
        town.clearPopup();
    }
}

TEST_F(TownTest, RefusedNamesAreNotSent)
{
    SystemLayer& town = enterTown();
    town.makeChangeNickNamePopup();
    sent();
    struct Case {
        const char* typed;
        const char* error;
    };
    for (const Case& c : {Case{"A", "Length"}, Case{"Ann", "Compare"}, Case{"A\"nn", "BadWord"}}) {
        SCOPED_TRACE(c.typed);
        auto* box = dynamic_cast<engine::EditBox*>(at({6000}));
        // setText() is followed by editBoxReturn() by hand, so that the town hears of the text as
        // if return had been pressed.
        box->setText(c.typed);
        town.editBoxReturn(box);
        tap(22007002);
        EXPECT_EQ(textAt({10000, 9000}), ui::words(std::string("ui.profile.MessageText.NickName.Error.") + c.error));
        step(2);
    }
    // The record was emptied before the loop, so this covers all the refused names.
    EXPECT_EQ(sentIds(), "");
}

TEST_F(TownTest, FacesAreThoseOfOwnedHeroes)
{
    for (int hero = 10; hero < 17; ++hero)
        add(hero);
    SystemLayer& town = enterTown();
    town.makeChangeProfileUIPopup();
    town.makeChangeImagePopup();
    // The hero list is emptied under the open popup. The press must still send hero 16, so the
    // popup can't look its faces up in the player's list by then.
    player().Init_Characters(); // a data load has begun meanwhile
    sent();
    tap(22007003);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].payloadReader().i32(16), 16) << "second in the last row";
    // The image popup is closed before its reply comes. The late success must leave the profile
    // popup beneath it alone.
    town.popPopup(false);
    tell(150, PacketWriter().i32(1));
    EXPECT_EQ(popupName(), "ChangeProfileUI.xml") << "only the popup that asked closes";
}

TEST_F(TownTest, FramesAreEarned)
{
    SystemLayer& town = enterTown();
    town.makeChangeImageFramePopup();
    sent();
    // This frame is locked, so the press gives a notice and no request, while the one beside it is
    // sent.
    tap(22007003);
    EXPECT_EQ(sentIds(), "");
    EXPECT_EQ(textAt({20000, 9000}), ui::words("ui.MessageText.profile.VIPCondition"));
    tap(22007002);
    EXPECT_EQ(sentIds(), "151 ");
    town.popPopup(false);

    // The popup is built again after the trophy is set, since the order of the frames depends on
    // what has been earned.
    player().setIsPVP1ChampionTrophy_Has(true);
    town.makeChangeImageFramePopup();
    Node* list = at({10000, 10000});
    EXPECT_GT(ui::find(list, {70000})->y(), ui::find(list, {20000})->y()) << "above the locked ones";
    tap(22007006);
    EXPECT_EQ(sentIds(), "151 ");
}

}
