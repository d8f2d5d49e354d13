/*
 * Feeds server replies for leagues, tower, forest, events and exchange into the hub and checks
 * what they change in the player. A payload is built field by field, arrives delivers it under its
 * id, and its result is what the screens were told, "" when they were told nothing. Several tests
 * send a refused reply first, then the accepted one, to show that a refusal neither pays nor
 * charges. State builds up within a test, so the order of the replies matters.
 */
#include "data/ExchangeInfoMgr.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "net/ReplyWorld.h"
#include "player/CEventMgr.h"

using namespace NS_GAME_CTX;

namespace {

constexpr int kSuccess = 1;
constexpr int kRefused = 50001;
constexpr int kPotion = 1203;

class LeagueReplies : public ReplyWorld { };

TEST_F(LeagueReplies, AnAttackFromItsBeginToItsNewRank)
{
    std::string result;
    screenServices().onAttackResult = [&](int, int, bool isWin) { result = isWin ? "won" : "lost"; };
    // The league is counted from 1 in the packet and from 0 in the player: league 1 is leagues[0].
    EXPECT_EQ(arrives(456, PacketWriter().i32(kSuccess).u8(1).i32(900).i32(kHero).zeros(16)), "packet 456");
    EXPECT_EQ(player().pvp.leagues[0].currentRank, 900);
    EXPECT_EQ(player().pvp.leagues[0].defenseDeck[0], kHero);
    EXPECT_EQ(arrives(460, PacketWriter().i32(kSuccess).i64(123)), "packet 460");
    EXPECT_EQ(sl64PVP1LogUniqueNumber, 123);

    // The closing reply carries league, rank and experience but not who won, so this must be set
    // before it arrives.
    isPVPWin = true;
    const PacketWriter end = PacketWriter().i32(kSuccess).u8(1).i32(800).i16(25);
    // set overwrites the result at offset 0 in a copy, and end stays usable. The refused reply
    // still reaches the screens, but rank and result remain as they were.
    EXPECT_EQ(arrives(462, PacketWriter(end).set(0, kRefused)), "packet 462");
    EXPECT_EQ(player().pvp.leagues[0].currentRank, 900);
    EXPECT_EQ(result, "");
    EXPECT_EQ(arrives(462, end), "packet 462");
    EXPECT_EQ(player().pvp.leagues[0].currentRank, 800);
    EXPECT_EQ(player().battle.playerExp, 25);
    EXPECT_EQ(result, "won");

    EXPECT_EQ(arrives(463, PacketWriter().u8(2).i32(70)), "packet 463");
    EXPECT_EQ(player().pvp.leagues[1].currentRank, 70);
    // Just leagues 1 and 2 have a place here; other numbers must neither reach the screens nor
    // touch a rank.
    for (const int league : {0, 3, 255})
        EXPECT_EQ(arrives(463, PacketWriter().u8(static_cast<std::uint8_t>(league)).i32(1)), "") << league;
    EXPECT_EQ(player().pvp.leagues[0].currentRank, 800);
}

TEST_F(LeagueReplies, TheSpecialLeagueShowsNobodyBeforeItIsEntered)
{
    // Nothing is told before reply 500 has brought the points and the deck; the same packet is
    // passed on afterwards.
    EXPECT_EQ(arrives(501, PacketWriter().u8(0)), "");
    EXPECT_EQ(arrives(500, PacketWriter().i32(kSuccess).i32(120000).i32(kHero).zeros(16)), "packet 500");
    EXPECT_EQ(player().pvp.pvp3Deck[0], kHero);
    EXPECT_EQ(arrives(501, PacketWriter().u8(0)), "packet 501");

    siPVPTargetPlayerUnique = kSelf + 1; // more than 32 bits hold
    // The 500 is added to the 120000 battle points, which gives 120500. Packet 513 below brings
    // the new total instead, and counts just for the player it names.
    arrives(504, PacketWriter().i32(kSuccess).u8(1).i32(30).i32(500));
    EXPECT_EQ(player().purse.pvp3Points, 30);
    EXPECT_EQ(player().pvp.battlePoint, 120500);

    EXPECT_EQ(arrives(513, PacketWriter().i64(kSelf + 1).i32(1)), "");
    EXPECT_EQ(player().pvp.battlePoint, 120500) << "another player's";
    arrives(513, PacketWriter().i64(kSelf).i32(130000));
    EXPECT_EQ(player().pvp.battlePoint, 130000);
}

TEST_F(LeagueReplies, UndergroundOnlyTheNextStageCounts)
{
    const ST_Point reward{POINT_CRYSTAL, 10, 0};
    ST_Point shown;
    screenServices().setUndergroundReward = [&](const ST_Point& won) { shown = won; };
    // Accepts the stage that follows the current one. From 0, stage 2 is dropped, stage 1 pays 10
    // crystals, and stage 1 a second time is dropped, so a repeated packet cannot pay twice.
    const auto won = [&](std::int16_t stage) { return arrives(454, PacketWriter().i64(1).i16(stage).put(reward)); };
    EXPECT_EQ(won(2), "");
    EXPECT_EQ(player().purse.crystals, 1000);
    EXPECT_EQ(won(1), "packet 454");
    EXPECT_EQ(player().purse.crystals, 1010);
    EXPECT_EQ(player().pvp.underGroundStage, 1);
    EXPECT_TRUE(shown == reward);
    EXPECT_EQ(won(1), "");
}

TEST_F(LeagueReplies, StaminaIsPaidForOnce)
{
    const PacketWriter charged = PacketWriter().i32(kSuccess).u8(1);
    // Unlike a refused end of an attack, this refusal is not passed to the screens.
    EXPECT_EQ(arrives(475, PacketWriter(charged).set(0, kRefused)), "");
    EXPECT_EQ(arrives(475, PacketWriter().i32(kSuccess).u8(9)), "") << "no such league";
    EXPECT_EQ(player().purse.crystals, 1000);
    EXPECT_EQ(arrives(475, charged), "packet 475");
    // The price comes from the tables, so the test asks merely that something was paid.
    EXPECT_LT(player().purse.crystals, 1000);
    EXPECT_EQ(player().GetCurrentPVP1Stamina(), 6);
    // The first charge left 6, and a charge is accepted just when the stamina is used up. The same
    // reply again therefore costs nothing.
    EXPECT_EQ(arrives(475, charged), "") << "there is some left";
}

class TowerReplies : public ReplyWorld { };

TEST_F(TowerReplies, FloorsAndRenewals)
{
    // A refused floor must not count for the daily quest, nor give its 40 experience.
    EXPECT_EQ(arrives(170, PacketWriter().i32(kRefused).i16(40)), "");
    EXPECT_EQ(player().dailyQuests().GetDailyQuestClearCount(QUEST_TRIALS_TOWER), 0);
    EXPECT_EQ(arrives(170, PacketWriter().i32(kSuccess).i16(40)), "packet 170");
    EXPECT_EQ(player().purse.exp, 40);
    EXPECT_EQ(player().battle.playerExp, 40);
    EXPECT_EQ(player().dailyQuests().GetDailyQuestClearCount(QUEST_TRIALS_TOWER), 1);

    arrives(176, PacketWriter().i32(kSuccess).u8(1)); // the first difficulty has nothing to renew
    EXPECT_EQ(player().purse.crystals, 1000);
    arrives(176, PacketWriter().i32(kSuccess).u8(2));
    EXPECT_EQ(player().GetTrialsTowerFixedInitCount(2), 1);
    EXPECT_LT(player().purse.crystals, 1000);

    // Each entry takes four bytes: number, one byte, and a value of two. Three are announced but
    // the third has two bytes, so it is dropped while the whole ones before it stay.
    arrives(521, PacketWriter().u8(3).u8(14).u8(1).i16(7).u8(15).u8(1).i16(8).u8(0).u8(1)); // the last is cut short
    EXPECT_EQ(player().getTrialsTowerInitInfo(14), 7);
    EXPECT_EQ(player().getTrialsTowerInitInfo(0), 0);
    // An empty list replaces the old one, so the earlier value 7 is gone.
    arrives(520, PacketWriter().u8(0));
    EXPECT_EQ(player().getTrialsTowerInitInfo(14), 0);
}

class ForestReplies : public ReplyWorld {
protected:
    static ST_MysteriousForest_GatherStatus gather(std::uint8_t slot, std::uint8_t type)
    {
        ST_MysteriousForest_GatherStatus gather;
        gather.slot = slot;
        gather.type = type;
        // Times are in seconds and the yield is per minute, so 60 seconds add 10 to what was
        // gathered.
        gather.startTime = 1000;
        gather.endTime = 5000;
        gather.yieldPerMinute = 10;
        return gather;
    }

    void findEnemy(std::uint8_t type)
    {
        ST_MysteriousForest_GatherStatusWithPlayerData enemy;
        enemy.player.Set(7, "Rival", 1, 1, 30);
        enemy.gather = gather(0, type);
        // The name of the place fills a fixed field of 32 bytes, and the enemy's record follows it
        // directly.
        arrives(190, PacketWriter().i32(kSuccess).i16(1).text("near", 32).put(enemy));
        ASSERT_TRUE(player().forest.searched);
    }
};

// Looks at the player when a packet reaches the screens.
class Onlooker : public RecordingScreens {
public:
    explicit Onlooker(std::function<int()> look)
        : look_(std::move(look))
    {
        // Takes the place of the fixture's screens from here on, so create it after the replies
        // that merely prepare the test.
        install(this);
    }
    // Looks while the packet is being handed over, which shows the state at that moment and not
    // the one after the reply is finished. A seen of -1 means no packet came.
    void updataData(const LQuindle::ST_Packet&) override { seen = look_(); }

    int seen = -1;

private:
    std::function<int()> look_;
};

TEST_F(ForestReplies, ARobberTakesMostOfTheYield)
{
    constexpr struct {
        const char* name;
        float gathered;
        float left;
    } cases[] = {{"above the limit", 500, 108}, {"below", 300, 102.3F}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ST_MysteriousForest_GatherStatus slot = gather(3, 1);
        slot.gathered = c.gathered;
        EXPECT_EQ(arrives(179, PacketWriter().put(slot)), "");
        EXPECT_EQ(arrives(197, PacketWriter().u8(3).i32(1060)), "packet 197");
        const ST_MysteriousForest_GatherStatus robbed = player().forest.gatherSlots[3];
        EXPECT_NEAR(float{robbed.gathered}, c.left, 0.01);
        // Gathering goes on from the time of the robbery, so the minute already counted is not
        // counted again.
        EXPECT_EQ(int{robbed.startTime}, 1060);
    }
    // There are four slots, 0 to 3. Packets for slot 4 or 255 must not write past them, nor pay
    // anything.
    for (const int slot : {4, 255}) {
        arrives(197, PacketWriter().u8(static_cast<std::uint8_t>(slot)).i32(1));
        arrives(188, PacketWriter().i32(kSuccess).u8(static_cast<std::uint8_t>(slot)).u8(1).u8(1).i32(5).zeros(2));
    }
    EXPECT_EQ(player().purse.gameMoney, 1'000'000);
}

TEST_F(ForestReplies, TheScreensSeeTheHarvestBeforeItIsCleared)
{
    arrives(184, PacketWriter().i32(kRefused).put(gather(1, 2)));
    EXPECT_FALSE(player().IsGatherStatus(1));
    arrives(184, PacketWriter().i32(kSuccess).put(gather(1, 2)));
    Onlooker onlooker([this] { return player().IsGatherStatus(1); });
    // The screens still find the slot occupied while they are told, and it is cleared after that.
    // The 3 in the reply arrives as 6 potions.
    arrives(188, PacketWriter().i32(kSuccess).u8(1).u8(2).u8(2).i32(3).u8(0).u8(4));
    EXPECT_EQ(onlooker.seen, 1);
    EXPECT_FALSE(player().IsGatherStatus(1));
    EXPECT_EQ(player().GetItemCount(kPotion), 6);
    EXPECT_EQ(player().purse.summonStones, 8);
}

TEST_F(ForestReplies, LootIsPaidOnce)
{
    findEnemy(2);
    EXPECT_LT(player().purse.gameMoney, 1'000'000) << "the search";
    // The same reply gives 7 potions and, as a point of its own, 3 crystals: 1000 become 1003.
    const PacketWriter loot = PacketWriter().i32(kSuccess).u8(0).i32(7).u8(POINT_CRYSTAL).u8(3);
    Onlooker onlooker([this] { return int{player().forest.searched->value}; });
    arrives(196, PacketWriter(loot).set(0, kRefused));
    EXPECT_EQ(player().GetItemCount(kPotion), 0);
    arrives(196, loot);
    // During the call the enemy is still there with value 1; the value is 0 once the reply is
    // done.
    EXPECT_EQ(onlooker.seen, 1) << "the enemy is forgotten last";
    EXPECT_EQ(int{player().forest.searched->value}, 0);
    EXPECT_EQ(player().GetItemCount(kPotion), 7);
    EXPECT_EQ(player().purse.crystals, 1003);
}

TEST_F(ForestReplies, EveryHeroOfEarlierAttacksIsRemembered)
{
    findEnemy(1);
    PacketWriter used;
    // The count comes first, then 64 statuses and 64 heroes, whatever the count says. The heroes
    // therefore begin after the unused statuses, and the seventh entry of both lists is checked to
    // catch a wrong offset.
    used.u8(7);
    for (int i = 0; i < 64; ++i)
        used.put(ST_CharacterBattleStatus{i < 7 ? i * 10 : 0, 0, 0});
    for (int i = 0; i < 64; ++i) {
        ST_Character hero;
        hero.id = i < 7 ? i + 1 : 0;
        used.put(hero);
    }
    EXPECT_EQ(arrives(181, used), "");
    const auto& searched = *player().forest.searched;
    ASSERT_EQ(int{searched.usedCount}, 7);
    EXPECT_EQ(int{searched.usedCharacters[6].id}, 7);
    EXPECT_EQ(int{searched.usedStatuses[6].life}, 60);
}

TEST_F(ForestReplies, EachStaminaChargeOfADayCostsItsOwnPrice)
{
    arrives(199, PacketWriter().i32(kSuccess));
    // The player starts with 1000 crystals, so this is the price of the first charge.
    const int first = 1000 - player().purse.crystals;
    EXPECT_GT(first, 0);
    EXPECT_EQ(player().forest.staminaChargeCount, 1);
    // In this packet the result stands last, after the two numbers. A refusal leaves the stamina
    // alone, success adds 3.
    arrives(515, PacketWriter().i32(3).i32(3).i32(kRefused));
    const int stamina = player().GetMysteriousForestStamina();
    arrives(515, PacketWriter().i32(3).i32(3).i32(kSuccess));
    EXPECT_EQ(player().GetMysteriousForestStamina(), stamina + 3);
}

class EventReplies : public ReplyWorld { };

TEST_F(EventReplies, EventsComeChangeAndGo)
{
    ST_EventStatus lasting{1, 27, 100, 200, 0, 2, 0, 0};
    // Its third and fourth values are both 100, where the other event has 100 and 200. The list of
    // 389 leaves such an event out, but 368 adds it.
    ST_EventStatus empty{2, 28, 100, 100, 0, 2, 0, 0};
    CEventMgr& events = *hub->GetEventMgr();
    EXPECT_EQ(arrives(389, listOf<ST_EventStatus>({lasting, empty})), "");
    EXPECT_EQ(events.GetEventSize(), 1);
    // Bytes left over after the announced records do no harm, whereas a list shorter than
    // announced changes nothing.
    arrives(368, listOf<ST_EventStatus>({empty}).u8(9)); // a byte too many
    EXPECT_EQ(events.GetEventSize(), 2);
    arrives(394, PacketWriter().u8(3));
    EXPECT_EQ(events.GetEventSize(), 2) << "cut short";

    // An update with action 2 takes the event out; packet 395 does the same by the event's number
    // alone.
    empty.action = 2;
    arrives(392, listOf<ST_EventStatus>({empty}));
    EXPECT_EQ(events.GetEventSize(), 1);
    arrives(395, PacketWriter().i64(1));
    EXPECT_EQ(events.GetEventSize(), 0);
}

TEST_F(EventReplies, TheLastLevelOfACollectionStays)
{
    const auto& [type, levels] = *player().GetHistoricalArchiveInfoMgr()->GetHistoricalArchiveInfoMap().begin();
    std::uint8_t last = 1;
    // Levels are asked for upwards from 1 until one is missing, so the test follows the tables
    // whatever their length. At least two are needed, since the first case completes the one
    // before the last.
    while (player().GetHistoricalArchiveInfoMgr()->GetHistoricalArchiveInfo(type, last + 1))
        ++last;
    ASSERT_GT(last, 1);
    // Completing the level before the last moves on to the last. Completing the last stays there
    // and marks it complete.
    for (const auto& [completed, current] : {std::pair<int, int>{last - 1, last}, {last, last}}) {
        SCOPED_TRACE(completed);
        // An empty list forgets the first case, so both start from the same state.
        arrives(383, PacketWriter().u8(0));
        const auto level = static_cast<std::uint8_t>(completed);
        arrives(384, listOf<ST_HistoricalArchiveStatus>({{type, level}}));
        EXPECT_EQ(int{player().historicalArchive().GetHistoricalArchiveStatus(type)->level}, current);
        EXPECT_EQ(player().historicalArchive().GetHistoricalArchiveComplete(type, current), completed == last);
    }
}

class ExchangeReplies : public ReplyWorld { };

TEST_F(ExchangeReplies, AnOfferIsListedAndTaken)
{
    std::vector<ST_ExchangeInfo_Client> offers(7);
    for (std::size_t i = 0; i < offers.size(); ++i) {
        offers[i].id = static_cast<std::int64_t>(i) + 1;
        offers[i].kind = 3;
        offers[i].limit = 2;
        offers[i].materialCount = 1;
        // Seven offers of one kind, each asking for 100 crystals. The fifth is kept and the sixth
        // is not, so there is an end to what one kind may list.
        offers[i].materials[0] = {POINT_CRYSTAL, 100, 0};
    }
    EXPECT_EQ(arrives(528, listOf(offers)), "");
    EXPECT_NE(hub->GetExchangeInfoMgr()->GetExchangeInfo(5), nullptr);
    EXPECT_EQ(hub->GetExchangeInfoMgr()->GetExchangeInfo(6), nullptr);
    // Adds a fee of 300 game money to offer 5, on top of its materials.
    arrives(532, listOf<ST_ExchangeCostInfo>({{5, 0, {POINT_GAME_MONEY, 300, 0}}}));

    // The reply names neither the offer nor what was paid; both are taken from this selection,
    // which must be set before the reply arrives.
    player().selections.exchangeId = 5;
    player().selections.exchangeMaterials = {{POINT_CRYSTAL, 100, 0}};
    const PacketWriter taken = PacketWriter().i32(kSuccess).zeros(12).u8(1).put(ST_Point{POINT_ITEM, 2, kPotion});
    // With 4 as the result the screens are told, but the crystals stay at 1000.
    EXPECT_EQ(arrives(537, PacketWriter(taken).set(0, 4)), "packet 537");
    EXPECT_EQ(player().purse.crystals, 1000);
    EXPECT_EQ(arrives(537, taken), "packet 537");
    // Taking the offer costs the 100 crystals and the fee, gives 2 potions and uses up one of its
    // 2 times.
    EXPECT_EQ(player().purse.crystals, 900);
    EXPECT_EQ(player().purse.gameMoney, 1'000'000 - 300);
    EXPECT_EQ(player().GetItemCount(kPotion), 2);
    EXPECT_EQ(player().GetExchangeLimitCount(5), 1);

    arrives(538, PacketWriter().u8(0));
    EXPECT_EQ(player().GetExchangeLimitCount(5), 0);
    // An entry is an offer's number in eight bytes and a count in one. The second lacks its count
    // and is dropped, while the first is kept.
    arrives(539, PacketWriter().u8(2).i64(5).u8(2).i64(4)); // the second is cut short
    EXPECT_EQ(player().GetExchangeLimitCount(5), 2);
    EXPECT_EQ(player().GetExchangeLimitCount(4), 0);
}

}
