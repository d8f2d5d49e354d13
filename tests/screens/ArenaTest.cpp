/*
 * Checks the arena's screens against scripted answers, with a clock that the test moves by hand.
 * The fixture signs in a player with heroes, defence teams and five fights per league, then puts a
 * probe in place of the team selection, so that a press on an opponent ends in two recorded
 * numbers instead of a battle. Tests open a screen, feed it messages with tell and compare the
 * requests that leave; reading these also empties the queue. The last test uses LiveKit and lets a
 * local server answer.
 */
#include "data/CharacterStat.h"
#include "engine/storage/Settings.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/arena/PVPEnterLayer.h"
#include "game/system/arena/PVPMainLayer.h"
#include "game/system/arena/PVPSpecialLayer.h"
#include "game/system/arena/PVPUndergroundLayer.h"
#include "game/system/arena/RankingLayer.h"
#include "lib/PacketWriter.h"
#include "manager/LayoutManager.h"
#include "net/GameContextValues.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "screens/LiveKit.h"
#include "ui/Opponents.h"

namespace {

// Any fixed second would do; countdowns are written as distances from it, which makes their texts
// exact.
constexpr int kNow = 1700000000;

// Stands for the team selection and remembers what it was opened for.
struct TeamProbe : AbsLayer {
    static inline int kind = -1;
    static inline std::int64_t opponent = -1;
    void initData(const char* param) override
    {
        const auto& entry = *reinterpret_cast<const TeamEntry*>(param);
        kind = entry.kind;
        // A null caller, or one that is no TeamCaller, gives null here, and the opponent is then
        // recorded as -1.
        auto* caller = dynamic_cast<TeamCaller*>(entry.caller);
        const auto chosen = caller ? caller->teamOpponent() : std::nullopt;
        opponent = chosen ? chosen->player.uniqueNumber : -1;
    }
};

ST_PVP12_PlayerInfo ranked(std::int64_t number, int rank)
{
    ST_PVP12_PlayerInfo info;
    info.player.Set(number, "Rival", 1, 0, 30);
    info.player.uniqueNumber = number;
    info.rank = rank;
    info.battlePower = 4321;
    // Fills just the third place of the team; the others keep their defaults.
    info.characters[2].id = 7;
    return info;
}

}

class ArenaTest : public ScreenKit {
protected:
    ArenaTest()
    {
        // Set before the world is entered, so that signing in already sees the test's time. The
        // lambda holds the fixture's address, which is why the destructor has to take the clock
        // away again.
        CLocalTimer::setDeviceClock([this] { return now; });
        enterWorld();
        PVPMainLayer::install();
        PVPSpecialLayer::install();
        PVPUndergroundLayer::install();
        signIn(77, 88);
        me().purse.level = 90;
        // Levels follow the numbers, from 10 for hero 1 to 80 for hero 8. The strongest therefore
        // stands last in the list, which the choice of a first team relies on.
        for (const int id : {1, 2, 4, 5, 6, 7, 8})
            own(id, 10 * id);
        me().pvp.leagues[0].defenseDeck = me().pvp.leagues[1].defenseDeck = me().pvp.pvp3Deck = {1, 2, 4, 5, 6};
        me().pvp.leagues[0].currentRank = me().pvp.leagues[0].bestRank = 50;
        // Five fights in each league; tests that need an empty stock pay exactly these five.
        for (const int type : {POINT_PVP1_STAMINA, POINT_PVP2_STAMINA, POINT_PVP3_STAMINA})
            me().grant(type, 5);
        registerScenes({{SCENE_MAP_ENTER_CHARACTER, ScreenScene<TeamProbe, SCENE_MAP_ENTER_CHARACTER>::create}});
        TeamProbe::kind = -1;
        connectToGame();
    }
    ~ArenaTest() override
    {
        CLocalTimer::setDeviceClock(nullptr);
        screenServices() = {};
    }

    Player& me() { return *hub->GetPlayer(); }
    void own(int id, int level)
    {
        ST_Character hero;
        CreateNewCharacter(id, me().GetCharacterInfoMgr(), hero);
        hero.level = static_cast<std::int16_t>(level);
        me().characters().addCharacterData(hero);
    }
    // Start and end count from kNow and not from the moved clock, so -100 stays the same moment
    // after a test has changed now. The wait is lifted first, as a real answer would do.
    void season(int league, int start, int end)
    {
        hub->on_received_wait_packet(); // the server has answered
        tell(124, PacketWriter().u8(static_cast<std::uint8_t>(league)).i32(kNow + start).i32(kNow + end));
    }
    // Drops the requests of the opening, so a test sees only what its own steps cause. A positive
    // start opens the screen before the season begins.
    PVPMainLayer& openLeague(E_PVP_TYPE league = PVP1, int start = -100)
    {
        const ST_PVPStatus status{league, kNow + start, kNow + 9000};
        auto& screen = open<PVPMainLayer, SCENE_PVP_MAIN>(reinterpret_cast<const char*>(&status));
        sent();
        return screen;
    }
    void listOpponents(const std::vector<ST_PVP12_PlayerInfo>& list, int attackableFrom = 0)
    {
        PacketWriter out;
        out.i32(1).u8(0).u8(static_cast<std::uint8_t>(list.size()));
        // Six times are written however short the list is, and the opponents come after them.
        for (int place = 0; place < 6; ++place)
            out.i32(attackableFrom);
        for (const auto& opponent : list)
            out.put(opponent);
        tell(458, out);
    }
    Node* row(int index)
    {
        auto* table = ui::find<engine::TableView>(at({}), {10000, 10000, 30000, 500000});
        return table ? ui::rowContent(table->cell(index)) : nullptr;
    }

    std::time_t now = kNow;
};

// --- The gate

TEST_F(ArenaTest, TheGateAsksForOneSeasonAfterTheOther)
{
    open<PVPEnterLayer, SCENE_PVP_ENTER>();
    EXPECT_EQ(sentIds(), "123 ");
    // The answer for the first league sets off the question for the second, so there is one
    // request at a time and not three at once.
    season(1, -100, 9000);
    EXPECT_EQ(sentIds(), "123 ") << "what was not told yet is not asked for again";
    season(2, 3725, 9000);
    season(3, -100, 9000);
    sent();
    EXPECT_TRUE(isShown({10000, 10000, 10000, 10000, 10000})) << "placed";
    // 3725 seconds are one hour, two minutes and five seconds.
    EXPECT_EQ(textAt({10000, 10000, 20000, 20000, 9001}), "01:02:05");
    EXPECT_TRUE(isShown({10000, 10000, 30000, 10000, 20000})) << "no battle point yet";
    season(9, 1, 1); // no such league

    now += 3725;
    // The screen looks at the clock about once a second, so a little more than that has to pass
    // before it notices the new time.
    step(1.1);
    EXPECT_EQ(sentIds(), "123 ") << "the season has begun";
    // This season ended before now. Asking again at once would make a loop with a server that
    // keeps giving the same answer, so the question waits for the next second.
    season(3, -9000, -100);
    EXPECT_EQ(sentIds(), "") << "a server that tells of the old season is asked again in a second";
    step(1.1);
    EXPECT_EQ(sentIds(), "123 ");
}

TEST_F(ArenaTest, TheGateTellsWhatIsStillClosed)
{
    me().purse.level = 1;
    open<PVPEnterLayer, SCENE_PVP_ENTER>();
    for (const int league : {1, 2, 3})
        season(league, -100, 9000);
    EXPECT_TRUE(isShown({10000, 10000, 10000, 3007006}));
    // The buttons of leagues 2 and 3 are 3007007 and 3007008. At level 1 both are hidden and a
    // notice stands in their place.
    for (const int league : {2, 3}) {
        EXPECT_FALSE(isShown({10000, 10000, 10000 * league, 3007005 + league}));
        EXPECT_TRUE(isShown({10000, 10000, 10000 * league, 20000, 8004}));
    }
    EXPECT_TRUE(isShown({10000, 10000, 40000, 20000}));
}

// --- The ranked leagues

TEST_F(ArenaTest, TheFirstOneSeesHimselfAboveTheOthers)
{
    me().pvp.leagues[0].currentRank = 1;
    openLeague();
    listOpponents({ranked(500, 2)});
    EXPECT_TRUE(isShown({10000, 10000, 30000}));
    // Row 0 is the player himself and offers no attack, which moves the only opponent to row 1;
    // the press below has to reach that one.
    EXPECT_TRUE(ui::find(row(0), {9004})->visible());
    EXPECT_FALSE(ui::find(row(0), {2007010})->visible());
    EXPECT_EQ(ui::textAt(row(1), {9000}), "Rival");
    press(2007010);
    settle();
    EXPECT_EQ(TeamProbe::kind, BATTLE_PVP1);
    EXPECT_EQ(TeamProbe::opponent, 500);
}

TEST_F(ArenaTest, AnOpponentWhoWasJustBeatenIsLeftAlone)
{
    openLeague();
    // The time given for the places is the current second. The press then opens no team selection
    // and fetches a fresh list with 457 instead.
    listOpponents({ranked(500, 40)}, kNow);
    press(2007010);
    EXPECT_EQ(TeamProbe::kind, -1);
    EXPECT_EQ(sentIds(), "457 ");
}

TEST_F(ArenaTest, FightsAreBoughtWhenNoneIsLeft)
{
    me().pay(POINT_PVP1_STAMINA, 5);
    me().purse.crystals = 10;
    openLeague();
    listOpponents({ranked(500, 40)});
    EXPECT_EQ(textAt({10000, 10000, 30000, 9003}), "20");
    press(2007010);
    EXPECT_EQ(popupName(), "pvp.stamina.init");
    press(22007002);
    EXPECT_EQ(sentIds(), "") << "too few crystals";
    layer().clearPopup();
    me().purse.crystals = 1000;
    // The same purchase can be reached by a button of its own, without pressing an opponent first.
    press(3007004);
    press(22007002);
    EXPECT_EQ(sentIds(), "474 ");
}

// The server may know no team while the client does; it may also refuse the one that it is sent.
TEST_F(ArenaTest, ALostDefenceTeamIsSentOnce)
{
    openLeague();
    // A code other than 1 stands in front, and the 26 zeros fill the flag, the count and six times
    // of four bytes: 1 + 1 + 24. The client replies with its own defence team in 455.
    tell(458, PacketWriter().i32(50005).zeros(26));
    EXPECT_EQ(sentIds(), "455 ");
    hub->on_received_wait_packet();
    // Refused. Sending the team again would bring the same refusal without end, so nothing may
    // leave; only the acceptance below leads on to the list.
    tell(456, PacketWriter().i32(0).zeros(25));
    EXPECT_EQ(sentIds(), "");
    tell(456, PacketWriter().i32(1).zeros(25));
    EXPECT_EQ(sentIds(), "457 ");
}

TEST_F(ArenaTest, BetweenSeasonsThereIsOnlyAClock)
{
    openLeague(PVP1, 60);
    EXPECT_FALSE(isShown({10000, 10000, 30000}));
    EXPECT_EQ(textAt({10000, 10000, 40000, 9002}), "00:01:00");
    // Once the start is reached the clock gives way to the league, and the opponents are requested
    // without a press.
    now += 60;
    step(1.1);
    EXPECT_EQ(sentIds(), "457 ");
    EXPECT_TRUE(isShown({10000, 10000, 30000}));
}

TEST_F(ArenaTest, ABetterPlaceIsCelebratedOnTheWayBack)
{
    openLeague();
    listOpponents({ranked(500, 40)});
    press(2007010);
    settle();
    // The rank changes while the team selection covers the league, as it would in a battle. On
    // return the screen compares it with the 50 it knew before and shows 50, 40 and the prize of
    // 30.
    me().pvp.leagues[0].currentRank = me().pvp.leagues[0].bestRank = 40;
    PVPMainLayer::onAttackResult(30, 0, true);
    layouts().CloseScene(false, 1);
    settle();
    ASSERT_EQ(popupName(), "PopupPVPBestRecord.xml");
    EXPECT_EQ(textAt({9001}), "50");
    EXPECT_EQ(textAt({9003}), "40");
    EXPECT_EQ(textAt({10000, 9000}), "30");
    press(22007002);
    tell(463, PacketWriter().u8(1).i32(40));
    EXPECT_EQ(popupName(), "");
}

TEST_F(ArenaTest, RecordsTellWhoWonAndHowFar)
{
    struct Case {
        const char* name;
        bool isAttack;
        int ranks[4]; // attacker before, after, defender before, after
        bool isWon;
        int moved;
    };
    // A record speaks for its owner: when the attacker stays at 60, a defender has won. The
    // distance is that between the places before and after, so 60 to 50 is 10 whichever side moved
    // up.
    for (const Case& c : {
             Case{"attack won", true, {50, 40, 40, 50}, true, 10},
             Case{"attack lost", true, {50, 50, 40, 40}, false, 0},
             Case{"defence won", false, {60, 60, 50, 50}, true, 0},
             Case{"defence lost", false, {60, 50, 50, 60}, false, 10},
         }) {
        SCOPED_TRACE(c.name);
        ST_PVP12_Record record;
        record.isAttack = c.isAttack;
        record.attackerRankBefore = c.ranks[0];
        record.attackerRankAfter = c.ranks[1];
        record.defenderRankBefore = c.ranks[2];
        record.defenderRankAfter = c.ranks[3];
        EXPECT_EQ(record.isWon(), c.isWon);
        EXPECT_EQ(record.ranksMoved(), c.moved);
    }

    openLeague();
    PacketWriter out;
    out.u8(0).u8(3);
    ST_PVP12_Record record;
    // Three records are announced, but the second has rank 0 and the third lacks its last byte.
    // One remains, and that is the number stored under the player's own 77.
    for (const int rank : {50, 0, 60}) {
        record.attackerRankBefore = record.attackerRankAfter = rank;
        out.put(record);
    }
    const std::string bytes(out.data(), out.size() - 1); // the last one is cut
    PVPMainLayer::PVPRecord_clear();
    PVPMainLayer::PVPRecord_update({bytes.data(), bytes.size()});
    tell(467);
    EXPECT_EQ(engine::settings().getInt("unique.77.num_userdata_pvp1_record"), 1);
    press(2007006);
    EXPECT_EQ(popupName(), "PopupPVPEnemyInfo.xml");
}

TEST_F(ArenaTest, TeamsAreChosenAndShownInOrder)
{
    // Empty places are closed up and the order is kept, so {0, 8, 0, 2, 0} leaves as {8, 2, 0, 0,
    // 0}.
    CTeamSetMgr::save(BATTLE_PVP1_DEFENCE, {0, 8, 0, 2, 0});
    EXPECT_TRUE(setPVPDeck(PVP1));
    auto requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].payloadReader().at<HeroIds>(17), (HeroIds{8, 2, 0, 0, 0}));

    // The first five strengths count, whoever comes later.
    CTeamSetMgr::clear(BATTLE_PVP2_DEFENCE);
    // Lifts the wait that the first request has left behind, so that the second can go out.
    hub->on_received_wait_packet();
    create_PVP_initial_deck(PVP2);
    requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    // Heroes 1, 2, 4, 5 and 6 come first in the list and make up the team; 8 is left out in spite
    // of its level 80. Among the five, the strongest goes to the front.
    const auto deck = requests[0].payloadReader().at<HeroIds>(17);
    EXPECT_EQ(std::count(deck.begin(), deck.end(), 8), 0) << "the strongest stands last in the list";
    const auto power = [this](int id) { return ui::battlePower(*me().GetCharacter(id)); };
    EXPECT_TRUE(std::is_sorted(deck.begin(), deck.end(), [&](int a, int b) { return power(a) > power(b); }));

    auto team = ui::ownHeroes({8, 1, 7, 2, 6});
    // A hero the player does not own. Sorting drops it, so five of the six entries remain.
    team.emplace_back().id = 999999;
    ui::sortCharUniqueByPosition(team);
    EXPECT_EQ(team.size(), 5u);
    for (std::size_t i = 1; i < team.size(); ++i) {
        const int before = me().characters().GetPosition(team[i - 1].id);
        const int after = me().characters().GetPosition(team[i].id);
        // Higher positions come first, and within one position the lower level goes ahead.
        EXPECT_TRUE(before > after || (before == after && int{team[i - 1].level} <= int{team[i].level}));
    }
}

// --- The special league

TEST_F(ArenaTest, ANewGradeIsToldOnceADay)
{
    me().pvp.battlePoint = 120000;
    const auto look = [this] {
        open<PVPSpecialLayer, SCENE_PVP_SPECIAL>();
        const std::string popup = popupName();
        layouts().CloseScene(false, 1);
        settle();
        return popup;
    };
    // Something has to lie beneath the league, because look closes it again after each visit.
    open<AbsLayer, SCENE_TEST>();
    EXPECT_EQ(look(), "") << "nothing to compare with";
    me().pvp.battlePoint = 180000;
    EXPECT_EQ(look(), "") << "the same day";
    // The comparison is made once a day and against the grade seen last, so the rise to 180000 is
    // told a day late. The fall back to 120000 is told in the same way.
    now += 86400;
    EXPECT_EQ(look(), "PopupPVP3Grade.xml");
    me().pvp.battlePoint = 120000;
    EXPECT_EQ(look(), "");
    now += 86400;
    EXPECT_EQ(look(), "PopupPVP3Grade.xml");
}

TEST_F(ArenaTest, OnlyTheFirstSpecialOpponentsAreKept)
{
    me().pvp.battlePoint = 120000;
    open<PVPSpecialLayer, SCENE_PVP_SPECIAL>();
    sent();
    ST_PVP3_PlayerInfo opponent;
    opponent.player.Set(500, "Rival", 1, 0, 30);
    opponent.battlePoint = 130000;
    const auto list = [&](int count) {
        // A list comes in three messages: 500 opens it, 501 carries the opponents and 502 ends it.
        tell(500, PacketWriter().i32(1).i32(120000).zeros(20));
        PacketWriter out;
        out.u8(static_cast<std::uint8_t>(count));
        for (int i = 0; i < count; ++i)
            out.put(opponent);
        tell(501, out);
        tell(502);
    };
    list(5);
    EXPECT_EQ(me().pvp.opponentCount, 4);
    EXPECT_TRUE(row(4) || row(3));
    // A new list replaces the old one; adding to it would leave more than one opponent.
    list(1);
    EXPECT_EQ(me().pvp.opponentCount, 1);

    // With no fight left the confirmation must not reach the team selection. One granted fight is
    // enough to let the same two presses through.
    me().pay(POINT_PVP3_STAMINA, 5);
    tell(504);
    EXPECT_TRUE(isShown({10000, 10000, 30000, 4007009}));
    press(4007010);
    press(22007003);
    EXPECT_EQ(TeamProbe::kind, -1);
    EXPECT_TRUE(isShown({20000}));
    me().grant(POINT_PVP3_STAMINA, 1);
    press(4007010);
    press(22007003);
    settle();
    EXPECT_EQ(TeamProbe::kind, BATTLE_PVP3);
    EXPECT_EQ(TeamProbe::opponent, 500);
}

// --- Rankings

TEST_F(ArenaTest, APracticeIsPossibleOnceAnHour)
{
    open<RankingLayer, SCENE_RANKING>("1");
    season(1, -100, 9000);
    const auto look = [this](std::int64_t number) {
        layer().clearPopup();
        tell(473, PacketWriter().u8(1).put(ranked(number, 3)));
        return textAt({9005});
    };
    // The time of the last practice is kept per player and opponent. 3000 of 3600 seconds have
    // passed, so 500 still has to wait, while 501 has no entry and is free at once.
    engine::settings().setInt("77.practicePVP.500", kNow - 3000);
    EXPECT_NE(look(500), "");
    press(22007002);
    EXPECT_EQ(TeamProbe::kind, -1);
    EXPECT_EQ(look(501), "");
    press(22007002);
    settle();
    EXPECT_EQ(TeamProbe::kind, BATTLE_PRACTICE);
    EXPECT_EQ(TeamProbe::opponent, 501);
}

TEST_F(ArenaTest, RankingsAskForWhatIsChosen)
{
    open<RankingLayer, SCENE_RANKING>("1");
    season(1, -3 * 86400, 4 * 86400);
    sent();
    struct Step {
        const char* name;
        int button;
        const char* asked;
        // A byte offset into the request; 0 leaves the value unchecked.
        int number; // in the request, at its place
        int value;
    };
    // The steps build on each other and cannot be reordered. Choosing another league returns from
    // the week before to the current one, and opening or closing a menu asks for nothing.
    for (const Step& s : {
             Step{"weeks", 10007004, "468 ", 18, 0},
             Step{"a week ago", 6007004, "468 ", 18, -1},
             Step{"event battle", 4007004, "468 ", 18, 0},
             Step{"special league", 4007007, "506 ", 0, 0},
             Step{"guilds", 4007006, "210 ", 17, 0},
             Step{"raids", 7007006, "210 ", 17, 1},
             Step{"the next one", 6007005, "210 ", 17, 2},
             Step{"and back", 6007004, "210 ", 17, 1},
             Step{"closed", 7007004, "", 0, 0},
             Step{"open again", 3007004, "", 0, 0},
             Step{"the players", 7007002, "468 ", 18, 0},
         }) {
        SCOPED_TRACE(s.name);
        press(s.button);
        const auto requests = sent();
        std::string ids;
        for (const auto& request : requests)
            ids += std::to_string(request.id) + " ";
        EXPECT_EQ(ids, s.asked);
        if (s.number > 0 && !requests.empty()) {
            EXPECT_EQ(requests[0].payloadReader().i32(static_cast<std::size_t>(s.number)), s.value);
        }
    }
}

TEST_F(ArenaTest, ARankingStaysWhileTheNextOneComes)
{
    open<RankingLayer, SCENE_RANKING>("3");
    ST_PlayerBasic rival;
    rival.Set(5, "Rival", 1, 0, 30);
    tell(507);
    // The score counts hundredths, so 123456 is shown as 1234.56.
    tell(508, PacketWriter().u8(1).i32(0).put(rival).i32(123456).zeros(32));
    tell(509);
    auto* table = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 500000});
    ASSERT_TRUE(table && table->cell(0));
    EXPECT_EQ(ui::textAt(ui::rowContent(table->cell(0)), {10000, 10000, 9001}), "1234.56");
    // Begins a new list that is not filled yet. The old rows must survive a reload until the new
    // ones are complete.
    tell(507);
    table->reload(); // as when it is moved
    EXPECT_TRUE(table->cell(0));
}

// --- The dark ruins

TEST_F(ArenaTest, AFloorsRewardIsShownOnce)
{
    const int floors = 30;
    const TeamEntry entry{.kind = BATTLE_UNDERGROUND};
    // The first and the last floor: from 0 to 1 and from 29 to 30.
    for (const int cleared : {0, floors - 1}) {
        SCOPED_TRACE(cleared);
        me().pvp.underGroundStage = cleared;
        open<PVPUndergroundLayer, SCENE_PVP_UNDERGROUND>();
        const auto fightAndReturn = [&] {
            layouts().openScene(SCENE_MAP_ENTER_CHARACTER, false, false, reinterpret_cast<const char*>(&entry));
            settle();
            layouts().CloseScene(false, 1);
            settle();
            return popupName();
        };
        EXPECT_EQ(fightAndReturn(), "") << "lost";
        me().pvp.underGroundStage = cleared + 1;
        screenServices().setUndergroundReward({POINT_CRYSTAL, 70, 0});
        EXPECT_EQ(fightAndReturn(), "PopupTowerReward_small.xml");
        EXPECT_EQ(textAt({20000, 9004}), "x 70");
        layer().clearPopup();
        // Nothing was cleared since the last visit, so the reward that was already shown must not
        // come back.
        EXPECT_EQ(fightAndReturn(), "");
        layouts().CloseScene(false, 1);
    }
}

// --- With a server

TEST_F(LiveKit, AFightInTheLeague)
{
    signIn();
    // The probe takes the place of the team selection here too, so no battle runs and the test
    // reports its begin and end through the hub.
    registerScenes({{SCENE_MAP_ENTER_CHARACTER, ScreenScene<TeamProbe, SCENE_MAP_ENTER_CHARACTER>::create}});
    layouts().openScene(SCENE_PVP_ENTER, false, false);
    play();
    press(3007006);
    play();
    ASSERT_EQ(layouts().topSceneTag(), SCENE_PVP_MAIN);
    EXPECT_TRUE(isShown({10000, 10000, 40000})) << "no team yet";
    hub->ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(PVP1, {9, 2, 1, 4, 5});
    const auto attackButton = [this] {
        const auto* list = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 30000, 500000});
        return list && list->cell(0) ? ui::find(ui::rowContent(list->cell(0)), {2007010}) : nullptr;
    };
    // The list comes only after the server has accepted the defence team, so both the row and its
    // visible button are waited for.
    ASSERT_TRUE(playUntil([&] { return attackButton() && attackButton()->visibleInTree(); }));

    const int rank = mine().pvp.leagues[0].currentRank;
    auto& league = layer<PVPMainLayer>();
    touch(attackButton()->toWorld({20, 20}));
    const auto opponent = league.teamOpponent();
    ASSERT_TRUE(opponent);
    EXPECT_LT(opponent->rank, rank);
    const HeroIds& team = mine().pvp.leagues[0].defenseDeck;
    hub->ZYRPlayer_PACKET_REQ_PVP_ATTACK_BEGIN(PVP1, team, opponent->player.uniqueNumber, opponent->rank);
    // The end is sent only after the server has answered the begin with a number for this fight.
    ASSERT_TRUE(playUntil([] { return NS_GAME_CTX::sl64PVP1LogUniqueNumber != 0; }));
    hub->setPVPTargetPlayerUnique(opponent->player.uniqueNumber);
    hub->ZYRPlayer_PACKET_REQ_PVP12_ATTACK_END(PVP1, true, "lamp");
    // The winner takes over the opponent's place: from 120 against 100 he comes to 100, and the
    // record at the end says "20".
    ASSERT_TRUE(playUntil([&] { return mine().pvp.leagues[0].currentRank == opponent->rank; }));

    layouts().CloseScene(false, 1);
    play();
    ASSERT_EQ(popupName(), "PopupPVPBestRecord.xml");
    press(22007002);
    press(2007007);
    ASSERT_TRUE(playUntil([this] { return popupName() == "PopupPVPRecord.xml"; }));
    auto* records = ui::find<engine::TableView>(layer().popupRoot(), {500000});
    EXPECT_EQ(ui::textAt(ui::rowContent(records->cell(0)), {9000}), std::to_string(rank - opponent->rank));
}
