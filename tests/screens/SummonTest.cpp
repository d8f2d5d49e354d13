/*
 * Checks summons from the button to the reward, in two ways. SummonTest writes the server's
 * records itself: apply hands one to GachaLayer::processRunGacha, which charges the purse and
 * leaves what was drawn in s_vectItems, while other tests open the screen and read the requests it
 * sends. SummonRoad plays whole visits against a local server, waits for the result popup with
 * watch and compares both sides at the end. The kind and number of the pending summon live in
 * static members of UI_GACHA, not in the record.
 */
#include "game/system/heroes/GachaLayer.h"

#include "lib/Edition.h"
#include "net/ReplyIds.h"
#include "screens/LiveKit.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"

namespace {

constexpr int kAlen = 9;
constexpr int kAlensStones = 4009;
constexpr int kNotebook = 1202;

// On the result popup Ok draws the same again and Enough closes it; on the question before a
// summon Ok confirms.
enum Button {
    GoldSingle = 2007002,
    GoldTen = 3007002,
    CrystalSingle = 4007002,
    CrystalTen = 5007002,
    WarHero = 8007002,
    Item = 13007002,
    Ok = 22007002,
    Enough = 22007003,
};

}

// A summon as the server tells it: rows of type, amount and parameter.
class SummonTest : public ScreenKit {
protected:
    SummonTest()
    {
        enterWorld();
        signIn(77, 88);
        setEdition("us");
        hub->setRegionString("us");
        me().purse.gameMoney = me().purse.crystals = 100000;
        me().gacha.freeCount = 2;
        // The prices for one and for ten follow the currency, and the tests below expect exactly
        // these: ten of GACHA_4 cost 2250, not ten times 250.
        for (const ST_GachaInfo& summon : {
                 ST_GachaInfo{GACHA_1, 5, 600, POINT_GAME_MONEY, 10000, 90000, {}, {}},
                 ST_GachaInfo{GACHA_2, 0, 0, POINT_GAME_MONEY, 10000, 90000, {}, {}},
                 ST_GachaInfo{GACHA_3, 1, 3600, POINT_CRYSTAL, 250, 2250, {}, {}},
                 ST_GachaInfo{GACHA_4, 0, 0, POINT_CRYSTAL, 250, 2250, {}, {}},
                 ST_GachaInfo{GACHA_VIP, 0, 0, POINT_CRYSTAL, 400, 3600, {}, {}},
                 ST_GachaInfo{GACHA_7, 0, 0, POINT_GUILD_WAR, 300, 2700, {}, {}},
                 ST_GachaInfo{GACHA_10, 0, 0, POINT_CRYSTAL, 100, 900, {}, {}},
             })
            hub->GetGachaInfoMgr()->RegisterGachaCategory(summon);
        GachaLayer::install();
    }

    Player& me() { return *hub->GetPlayer(); }
    // Only adds heroes, with ids from 1 upwards, until the player has that many. It counts the
    // player's heroes and not the grants, so an id that adds nobody is passed over.
    void haveHeroes(int count)
    {
        for (int hero = 1; me().characters().GetCharacterCount() < count; ++hero)
            me().grant(POINT_HERO, 1, hero);
    }
    // The header is a result of 1, the number of rows in one byte and ten bytes of zeros; the rows
    // follow without gaps.
    static PacketWriter drawn(const std::vector<ST_Point>& rows)
    {
        PacketWriter out;
        out.i32(1).u8(static_cast<std::uint8_t>(rows.size())).zeros(10);
        for (const ST_Point& row : rows)
            out.put(row);
        return out;
    }
    // The record doesn't say what was asked for, so kind and number must be set before it is
    // processed; the price is chosen by them. No screen has to be open.
    static void apply(int kind, bool isTen, const PacketWriter& record)
    {
        UI_GACHA::eCurRequstedGachaType = static_cast<std::uint8_t>(kind);
        UI_GACHA::ucTenTry = isTen;
        GachaLayer::processRunGacha({record.data(), record.size()});
    }
    // Taking the packets empties the list, so each call tells only of summons since the last one.
    // Ten of kind 4 would read "4x10 ", a single one "4 ".
    std::string asked() // kind and number of the summons that were sent
    {
        std::string out;
        for (const auto& packet : sent())
            if (packet.id == 157)
                out += std::to_string(packet.payloadReader().u8(16)) + (packet.payloadReader().u8(17) ? "x10 " : " ");
        return out;
    }
};

TEST_F(SummonTest, EachKindIsPaidForOnce)
{
    struct Case {
        const char* name;
        int kind;
        bool isTen;
        int gold, crystals, freeLeft;
    };
    haveHeroes(6);
    // GACHA_1 uses up one of the two free summons, while GACHA_3 is free without touching that
    // count. The VIP case asks for ten and still pays the single price of 400 instead of 3600.
    for (const Case& c : {
             Case{"free gold", GACHA_1, false, 0, 0, 1},
             Case{"gold", GACHA_2, false, 10000, 0, 2},
             Case{"ten for gold", GACHA_2, true, 90000, 0, 2},
             Case{"free crystals", GACHA_3, false, 0, 0, 2},
             Case{"ten for crystals", GACHA_4, true, 0, 2250, 2},
             Case{"VIPs pay for one", GACHA_VIP, true, 0, 400, 2},
         }) {
        SCOPED_TRACE(c.name);
        me().purse.gameMoney = me().purse.crystals = 100000;
        me().gacha.freeCount = 2;
        apply(c.kind, c.isTen, drawn({{POINT_ITEM, 3, kNotebook}}));
        EXPECT_EQ(me().purse.gameMoney, 100000 - c.gold);
        EXPECT_EQ(me().purse.crystals, 100000 - c.crystals);
        EXPECT_EQ(me().gacha.freeCount, c.freeLeft);
    }
    // The purse is filled again in each round but the bag is not: six draws of three make 18.
    EXPECT_EQ(me().GetItemCount(kNotebook), 18);
}

TEST_F(SummonTest, AHeroWhomThePlayerHasBringsStones)
{
    // Twelve heroes, so that number 9 is among those the player already has.
    haveHeroes(12);
    me().GetCharacter(kAlen)->reinforcementRank = 5;
    apply(GACHA_4, false, drawn({{POINT_HERO, 1, kAlen}}));
    ASSERT_EQ(GachaLayer::s_vectItems.size(), 1u);
    const GachaLayer::Drawn stones = GachaLayer::s_vectItems[0];
    EXPECT_TRUE(stones.isHero && stones.isConverted);
    EXPECT_EQ(stones.id, kAlensStones);
    // He had none of these stones before, so the count shown must be all that is now in the bag.
    EXPECT_EQ(stones.count, me().GetItemCount(kAlensStones));
    EXPECT_GT(stones.count, 0);

    // Fills the stones up to 9999, their limit. The same draw then adds nothing, yet it must stay
    // in the list as stones with a count of 0.
    me().grant(POINT_ITEM, 9999 - me().GetItemCount(kAlensStones), kAlensStones);
    apply(GACHA_4, false, drawn({{POINT_HERO, 1, kAlen}})); // no room for more
    EXPECT_EQ(GachaLayer::s_vectItems[0].id, kAlensStones) << "and he isn't greeted as somebody new";
    EXPECT_EQ(GachaLayer::s_vectItems[0].count, 0);
    // Drawing him twice must not replace his record with a fresh one.
    EXPECT_EQ(me().GetCharacter(kAlen)->reinforcementRank, 5);

    PacketWriter cut = drawn({});
    // The header promises 200 rows and only one follows, so reading has to end with the packet and
    // not with the count.
    cut = PacketWriter().i32(1).u8(200).zeros(10).put(ST_Point{POINT_ITEM, 1, kNotebook});
    apply(GACHA_4, true, cut);
    EXPECT_EQ(GachaLayer::s_vectItems.size(), 1u) << "only what has arrived";
}

TEST_F(SummonTest, TheFirstHeroesComeTrained)
{
    // With a single hero before him Alen is one of the first, and those join with rank 1 and a
    // skill already learnt.
    haveHeroes(1);
    apply(GACHA_3, false, drawn({{POINT_HERO, 1, kAlen}}));
    EXPECT_EQ(me().GetCharacter(kAlen)->reinforcementRank, 1);
    EXPECT_EQ(me().GetCharacter(kAlen)->skillLevels[1], 1);
}

TEST_F(SummonTest, ChoosesTheCheapestWay)
{
    struct Case {
        const char* name;
        int heroes;
        bool isFree;
        int crystals;
        int button;
        const char* asked;
        const char* popup;
    };
    connectToGame();
    // The Item button leads to GACHA_10, which costs 100 in the table above, yet 200 crystals are
    // turned down and 250 are enough: the price of a single GACHA_4 is what counts. With four
    // heroes the request goes out even without crystals, and the answer is left to the server.
    for (const Case& c : {
             Case{"free gold first", 6, true, 1000, GoldSingle, "1 ", ""},
             Case{"then for gold", 6, false, 1000, GoldSingle, "2 ", ""},
             Case{"the tutorial's are free", 2, false, 0, CrystalSingle, "3 ", ""},
             Case{"the fifth hero isn't checked", 4, false, 0, CrystalSingle, "4 ", ""},
             Case{"crystals", 6, false, 1000, CrystalSingle, "4 ", ""},
             Case{"no crystals", 6, false, 100, CrystalSingle, "", "GoChargeCrystal_PopupOkCancel.xml"},
             Case{"an item needs a hero's price", 6, false, 200, Item, "", "GoChargeCrystal_PopupOkCancel.xml"},
             Case{"item", 6, false, 250, Item, "10 ", ""},
         }) {
        SCOPED_TRACE(c.name);
        // haveHeroes can't take anybody away, so the list is emptied before a case with fewer
        // heroes than the last.
        me().characters().init();
        haveHeroes(c.heroes);
        me().purse.crystals = c.crystals;
        // 0 makes the free summon available at once; the current time means that it has just been
        // used.
        me().gacha.freeTime1 = me().gacha.freeTime3 = c.isFree ? 0 : Player::getCurrentTimeT();
        open<GachaLayer, SCENE_GACHA>();
        tell(reply::VipSummonPreview); // nothing is awaited any more
        hub->on_received_wait_packet();
        // Drops what opening the screen has sent, before the press that is tested.
        sent();
        press(c.button);
        EXPECT_EQ(asked(), c.asked);
        EXPECT_EQ(popupName(), c.popup);
        // The request of this round is never answered, so the wait is ended by hand or the next
        // round would start with it.
        hub->on_received_wait_packet();
    }
}

TEST_F(SummonTest, ComesBackFromADrawThatIsRefused)
{
    connectToGame();
    haveHeroes(6);
    open<GachaLayer, SCENE_GACHA>();
    hub->on_received_wait_packet();
    me().gacha.freeTime1 = Player::getCurrentTimeT();
    press(GoldSingle);
    const PacketWriter first = drawn({{POINT_ITEM, 3, kNotebook}});
    // tell reaches only the screens, so the record is applied to the player first; the screen then
    // shows what it left behind.
    GachaLayer::processRunGacha({first.data(), first.size()});
    hub->on_received_wait_packet();
    tell(reply::Summoned, first);
    step(5);
    ASSERT_EQ(popupName(), "PopupGacha.xml");
    EXPECT_FALSE(layer().getMenu()->visible());

    press(Ok);
    step(0.5);
    // The first press was not read until now, so both requests appear: the one from the menu and
    // the one from Ok.
    EXPECT_EQ(asked(), "2 2 ");
    hub->on_received_wait_packet();
    // A result of 0 has to undo what the second request began: the old result is gone and the menu
    // is back. The press that follows shows that nothing still blocks a new request.
    tell(reply::Summoned, PacketWriter().i32(0));
    EXPECT_EQ(popupName(), "");
    EXPECT_TRUE(layer().getMenu()->visible());
    press(GoldSingle);
    EXPECT_EQ(asked(), "2 ");
}

TEST_F(SummonTest, InAGuildWarOnlyWarPointsCount)
{
    connectToGame();
    haveHeroes(6);
    // One point short of the 300 that GACHA_7 costs. The second press succeeds without opening the
    // screen anew, so the purse is read at each press.
    me().purse.guildWarPoints = 299;
    open<GachaLayer, SCENE_GACHA>("guildwar");
    hub->on_received_wait_packet();
    for (const int panel : {20000, 30000, 40000, 50000, 80000, 90000})
        EXPECT_FALSE(isShown({10000, 10000, panel})) << panel;
    EXPECT_TRUE(isShown({10000, 10000, 60000}));
    EXPECT_EQ(ui::textAt(layer().getMenu(), {10000, 30000, 30000, 10000, 9000}), "299");
    press(WarHero);
    EXPECT_EQ(asked(), "");
    me().purse.guildWarPoints = 300;
    press(WarHero);
    EXPECT_EQ(asked(), "7 ");
}

// --- Before the local server

class SummonRoad : public LiveKit {
protected:
    SummonRoad()
    {
        GachaLayer::install();
        setEdition("us");
    }
    // Until the result; a hero who comes is greeted.
    void watch()
    {
        // Heroes' greetings are closed as they come, until the result stands. A failed ASSERT
        // leaves only this function, and the calling test goes on.
        ASSERT_TRUE(playUntil([this] {
            if (popupName() == "PopupGachaContinue.xml") {
                look("summon_hero");
                press(22007001);
            }
            return popupName() == "PopupGacha.xml";
        }));
    }
};

TEST_F(SummonRoad, TenAndTenMore)
{
    signIn(server::Beginning::Veteran);
    CNpcChatMgr::getInstance()->load("Kelda/data/npc_chat.xml");
    open<GachaLayer, SCENE_GACHA>();
    play(0.5);
    look("summon_panels");
    const int crystals = mine().purse.crystals;
    press(CrystalTen);
    look("summon_ask");
    press(Ok);
    watch();
    look("summon_result");
    press(Ok);
    // The first result is still open when Ok is pressed. Without waiting for it to go, watch would
    // take it for the second one and return at once.
    ASSERT_TRUE(playUntil([this] { return popupName() != "PopupGacha.xml"; }));
    play(2);
    watch();
    press(Enough);
    play(0.5);
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(mine().purse.crystals, crystals - 2 * 2250);
    look("summon_after");
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    expectTheSame();
}

// Each of the first summons brings somebody new; the tutorial leads here.
TEST_F(SummonRoad, ATeamForANewcomer)
{
    signIn(server::Beginning::Newcomer);
    open<GachaLayer, SCENE_GACHA>();
    const int crystals = mine().purse.crystals;
    // The newcomer starts with one hero. The summons that bring the second, third and fourth are
    // free, and the one that brings the fifth costs 250.
    for (int heroes = 2; heroes <= 5; ++heroes) {
        press(CrystalSingle);
        watch();
        press(Enough);
        play(0.3);
        EXPECT_EQ(mine().characters().GetCharacterCount(), heroes);
    }
    EXPECT_EQ(mine().purse.crystals, crystals - 250) << "only the last one is paid for";
    expectTheSame();
}

TEST_F(SummonRoad, TheTutorialLeadsThroughTheFirstSummons)
{
    signIn(server::Beginning::Newcomer);
    CTutorialProcMgr& guide = *CTutorialProcMgr::getInstance();
    ASSERT_TRUE(guide.load("Kelda/data/tutorial_info.xml"));
    open<GachaLayer, SCENE_GACHA>();
    // The screen is open before the guide starts, so that the buttons it points to can be found.
    guide.setState(CTutorialProcMgr::RUNNING);
    guide.setCurGroupType(CTutorialGroup::IN_GACHA_4);
    guide.setIdxCurStep(0);
    guide._process();
    int shown = 0;
    EXPECT_TRUE(playUntil([&] {
        const int target = guide.getCurButtonTargetTag();
        // Each target is pressed once, when it first appears and its button exists. Without shown
        // the same button would be pressed again in every round until the guide moves on.
        if (target > 0 && target != shown && findButton(layouts().getScene(), target)) {
            play(0.5);
            look("summon_lesson" + std::to_string(target));
            press(target);
            shown = target;
        }
        return mine().characters().GetCharacterCount() == 5;
    })) << "still at "
        << guide.getCurButtonTargetTag() << " of group " << guide.getCurGroupType() << " with "
        << mine().characters().GetCharacterCount() << " heroes, " << popupName();
    // The guide is shared by the whole program, and a running lesson would reach into the tests
    // that follow.
    CTutorialProcMgr::removeInstance();
}

// In Korea summon stones and VIPs have their places beside crystals, and things come along.
TEST_F(SummonRoad, KoreaChoosesBetweenCurrencies)
{
    signIn(server::Beginning::Veteran);
    CNpcChatMgr::getInstance()->load("Kelda/data/npc_chat.xml");
    setEdition("ko");
    hub->setRegionString("ko");
    // The server's copy of the player has to be Korean too, or the two sides would follow
    // different rules and differ at the end.
    local->world.find(mine().profile.uniqueNumber)->isKorean = true;
    hub->setLocaleString("ko");
    StringManager::getStringManager()->loadLocale();
    // Both free summons count as just used, so that the buttons lead to paid ones.
    mine().gacha.freeTime1 = mine().gacha.freeTime3 = Player::getCurrentTimeT();
    layouts().openScene(SCENE_EQUIPMENT, false, false);
    play(1);
    open<GachaLayer, SCENE_GACHA>();
    play(0.5);
    EXPECT_TRUE(isShown({10000, 10000, 40000, 10000})) << "the hero of the week";
    look("summon_korea");
    EXPECT_NE(textAt({10000, 10000, 9000}), "") << "the keeper greets";
    // This only opens the choice of currency. The crystals are noted after it and before Ok, so
    // the 250 belong to the summon alone.
    press(CrystalSingle);
    look("summon_choice");
    const int crystals = mine().purse.crystals;
    press(Ok);
    watch();
    look("summon_single");
    EXPECT_EQ(mine().purse.crystals, crystals - 250);
    pressBack();
    play(1);
    EXPECT_EQ(popupName(), "");
    EXPECT_TRUE(layer<GachaLayer>().getMenu()->visible()) << "back closes the result, not the screen";

    const int notes = mine().GetItemCount(1203);
    press(GoldSingle);
    watch();
    EXPECT_GT(mine().GetItemCount(1203), notes) << "what was really sold";
    expectTheSame();
}

TEST_F(SummonRoad, JapanSeesTenOneByOne)
{
    signIn(server::Beginning::Veteran);
    setEdition("jp");
    open<GachaLayer, SCENE_GACHA>();
    press(CrystalTen);
    press(Ok);
    ASSERT_TRUE(playUntil([this] { return layer().childNamed("gacha_multi_count") != nullptr; }));
    // Skipping takes two presses, the wish and its confirmation, and the result must then be there
    // without further playing.
    press(RewardReveal::WantsSkip);
    press(RewardReveal::Skip);
    EXPECT_EQ(popupName(), "PopupGacha.xml");
    press(Enough);
    EXPECT_TRUE(layer().getMenu()->visible());
}
