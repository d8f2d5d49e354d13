/*
 * Exercises map entry, clearing, sweeping and chapter progress on the sample world's player. Tests
 * write stars, daily counts, currency and tickets straight into the player, ask for an entry or a
 * payment, then compare the returned code and what the purse holds. An accepted entry leaves its
 * rewards in player.battle, and a later clear pays them out only if it names the same map and key.
 * Code 1 means success and the other numbers tell the refusals apart. Loops over cases share one
 * player, so they reset whatever an earlier case could have left behind.
 */
#include "SampleWorldPlayer.h"
#include "data/VIPInfoMgr.h"

namespace {

constexpr int kStory = 2;
constexpr int kHeroMap = 3002; // three entries a day
constexpr int kLab = 5001; // kind 2, open on Mondays
constexpr int kTreasury = 5011; // kind 3, closed on Mondays
constexpr int kProving = 6001;

class Maps : public SampleWorldPlayer {
protected:
    // The item manager supplies the ticket's number, so no test depends on its value.
    Maps() { ticket = player.items().GetTicketItemUniqueNumber(); }

    // The id must be one that findMapInfo knows, because its result is dereferenced at once.
    const CMapInfo& map(int id) const { return *player.GetMapInfoMgr()->findMapInfo(id); }
    MapEnterRequest battle(int id) const { return {.mapId = id, .characters = team}; }
    // A sweep names no heroes, unlike a battle, which is refused without them. The count in bought
    // is how many of the repeat tickets are paid for with crystals.
    static MapEnterRequest sweep(int id, int repeat, int bought, int type = 0)
    {
        return {.mapId = id, .repeat = repeat, .ticketsBought = bought, .ticketType = type};
    }
    // Codes seen through here: 1 allowed, 0 not permitted, 2 too little stamina, 3 tickets
    // missing, 11 an event without a factor, 12 closed or used up. The fee is dropped, since these
    // tests compare the code alone.
    int check(const MapEnterRequest& request)
    {
        int fee = 0;
        return player.Can_Map_Enter(request, fee);
    }
    // Takes the stamina for entering and leaves the battle in player.battle under the key. The
    // same key has to be given to clear afterwards.
    int enter(const MapEnterRequest& request, std::int64_t key = 9)
    {
        int fee = 0;
        GuildGain gain;
        return player.Map_Enter(request, key, fee, gain);
    }
    // The key has no default, so a test must say which entry it means to finish.
    int clear(int id, std::int64_t key, bool isWin = true, int stars = 3)
    {
        GuildGain gain;
        return player.Map_Clear(id, key, isWin, stars, gain);
    }
    // Adds up the money of the enemies in all stages, which is the expected reward before an event
    // multiplies it.
    int gameMoneyOf(int id) const
    {
        int sum = 0;
        for (const CStageInfo& stage : map(id).getStageInfos())
            for (const CEnemyInfo& enemy : stage.getEnemyInfos())
                sum += enemy.getGameMoney();
        return sum;
    }
    // Pushing an id again replaces its earlier record. The hero map test relies on this when it
    // raises today's count from 2 to 3.
    void setClear(int id, int stars, int today, int additions = 0)
    {
        player.mapProgress().pushMapClearInfo({id, static_cast<std::uint8_t>(stars), static_cast<std::int16_t>(today),
            static_cast<std::uint8_t>(additions)});
    }

    int ticket = 0;
};

// Walks through the conditions for a sweep: three stars, a map that allows it, one to ten repeats,
// and tickets of the right type.
TEST_F(Maps, SweepsNeedStarsTicketsAndPrivileges)
{
    struct Case {
        const char* name;
        int stars;
        int held;
        MapEnterRequest request;
        int code;
    };
    for (const Case& c : {
             // One held and two bought would make three, but the answer is 3. Buying fewer than
             // the repeat count demands that the held tickets alone cover all of them; only buying
             // the full number, as in the next case, works with none held.
             Case{"held tickets must cover all when fewer are bought", 3, 1, sweep(kStory, 3, 2), 3},
             Case{"all bought", 3, 0, sweep(kStory, 3, 3), 1},
             Case{"all held", 3, 3, sweep(kStory, 3, 0), 1},
             Case{"two stars", 2, 9, sweep(kStory, 1, 0), 0},
             Case{"a small map", 3, 9, sweep(1, 1, 0), 0},
             Case{"eleven at once", 3, 20, sweep(kStory, 11, 0), 0},
             Case{"a negative number of tickets", 3, 9, sweep(kStory, 1, -1), 0},
             Case{"story tickets are not for sale", 3, 9, sweep(kStory, 1, 1, 12), 3},
             Case{"a ticket for special maps", 3, 9, sweep(kStory, 1, 0, 11), 0},
             Case{"the plain ticket on a special map", 3, 9, sweep(kLab, 1, 0), 0},
         }) {
        SCOPED_TRACE(c.name);
        // Emptying the bag keeps tickets granted in an earlier case from adding to this one's.
        player.items().init();
        player.grant(POINT_ITEM, c.held, ticket);
        setClear(c.request.mapId, c.stars, 0);
        EXPECT_EQ(check(c.request), c.code);
    }

    // The last case leaves nine tickets in the bag and three stars on the story map, so only the
    // lost VIP level can explain the refusal of two sweeps. A single one still passes.
    player.purse.chargedCrystals = 0;
    EXPECT_EQ(check(sweep(kStory, 1, 1)), 1);
    EXPECT_EQ(check(sweep(kStory, 2, 2)), 0) << "several at once is a VIP privilege";
    // With stamina emptied, the request that passed above now gives 2.
    player.purse.stamina = {};
    EXPECT_EQ(check(sweep(kStory, 1, 1)), 2);
}

TEST_F(Maps, HeroMapsHaveADailyCount)
{
    player.grant(POINT_ITEM, 100, ticket);
    EXPECT_EQ(check(battle(kHeroMap)), 1);
    // Two of three entries are used. One more battle or sweep fits, but a sweep of two would make
    // four.
    setClear(kHeroMap, 3, 2);
    EXPECT_EQ(check(battle(kHeroMap)), 1);
    EXPECT_EQ(check(sweep(kHeroMap, 1, 0)), 1);
    EXPECT_EQ(check(sweep(kHeroMap, 2, 0)), 0);

    int crystals = 0;
    EXPECT_FALSE(player.CanHeroMapTodayClearCountInit(kHeroMap, crystals)) << "entries are left";
    // A reset is sold only when no entry is left, so the third one has to be used up first.
    setClear(kHeroMap, 3, 3);
    const int price = player.GetMapInfoMgr()->get_initPriceCrystalByCount(1000, 1);
    // A price of zero would let the crystal checks below hold without anything having been paid.
    ASSERT_GT(price, 0);
    EXPECT_TRUE(player.HeroMapTodayClearCountInit(kHeroMap, crystals));
    EXPECT_EQ(crystals, price);
    EXPECT_EQ(player.purse.crystals, 10000 - price);
    // The reset sets today's count back to 0 and is itself counted, which the last check of this
    // test reads.
    EXPECT_EQ(player.GetMapClear_TodayCount(kHeroMap), 0);
    EXPECT_EQ(player.GetHeroMapCanEnterCount(kHeroMap), 4);
    EXPECT_EQ(player.GetVIPHeroMapTodayInitCount(kHeroMap), 1);
}

TEST_F(Maps, ABattleNeedsOwnHeroes)
{
    MapEnterRequest request = battle(kStory);
    request.characters = {};
    EXPECT_EQ(check(request), 0);
    // Zero marks an empty slot and is skipped, so one owned hero in any place is enough. A single
    // hero who isn't owned spoils the whole team, even beside a valid one.
    request.characters = {0, team[0], 0, 0, 0};
    EXPECT_EQ(check(request), 1);
    request.characters[0] = 10; // not owned
    EXPECT_EQ(check(request), 0);
}

TEST_F(Maps, SpecialMapsOpenByWeekdayAndEvent)
{
    struct Case {
        const char* name;
        int map;
        int today;
        std::vector<std::pair<int, int>> events; // with their parameters
        int code;
    };
    // The lab allows two entries a day, so a count of 2 closes it. An event with factor 2 raises
    // that to four and a count of 3 passes again, but only if the event covers this kind of map.
    // Event 33 does two things for the treasury: it opens it on a closed day and doubles its
    // entries. A factor of 0 gives code 11 even on an open day with entries left.
    for (const Case& c : {
             Case{"its day", kLab, 0, {}, 1},
             Case{"no entries left", kLab, 2, {}, 12},
             Case{"another day", kTreasury, 0, {}, 12},
             Case{"goblins every day", kTreasury, 0, {{31, 1}}, 1},
             Case{"training every day", kTreasury, 0, {{30, 1}}, 12},
             Case{"all every day, twice as often", kTreasury, 3, {{33, 2}}, 1},
             Case{"goblins twice as often", kLab, 3, {{2, 2}}, 1},
             Case{"training twice as often", kLab, 3, {{1, 2}}, 12},
             Case{"an event that forgot its factor", kLab, 0, {{3, 0}}, 11},
         }) {
        SCOPED_TRACE(c.name);
        // Events of the previous case would otherwise stay active and open maps that should be
        // closed.
        events.EventClear();
        for (const auto& [event, param] : c.events)
            activate(event, param);
        setClear(c.map, 3, c.today);
        EXPECT_EQ(check(battle(c.map)), c.code);
    }
}

TEST_F(Maps, ProvingMapsShareTheirDailyCount)
{
    const CProveMapInfo& ground = *player.GetBattleChapterInfoMgr()->getProveMapInfo(0);
    EXPECT_EQ(check(battle(kProving)), 1);
    // The count is recorded on another proving map than the one asked for, which shows that they
    // draw on one shared limit.
    setClear(kProving + 2, 1, ground.getMaxClearCount() + 1);
    EXPECT_EQ(check(battle(kProving)), 0);
    // Both refusals give 0, so the used count must be cleared first. Otherwise the next check
    // would pass without the level being looked at.
    player.mapProgress().Init();
    EXPECT_EQ(check(battle(kProving + 5)), 0) << "the level is too low";
}

TEST_F(Maps, RewardEventsMultiplyTheMoneyOrRefuse)
{
    struct Case {
        const char* name;
        int map;
        std::vector<std::pair<int, int>> events;
        int code;
        int factor;
    };
    // When events 8 and 9 are both active, 8 decides although 9 was activated first, and so the
    // money stays single instead of doubling. Hero maps ignore event 9 and follow 12, giving a
    // factor of 3 rather than 2 or 6. A parameter of 0 refuses the entry, with a different code
    // for each event shown here.
    for (const Case& c : {
             Case{"no event", kStory, {}, 1, 1},
             Case{"double money", kStory, {{9, 2}}, 1, 2},
             Case{"the first of the table decides", kStory, {{9, 2}, {8, 1}}, 1, 1},
             Case{"no factor", kStory, {{9, 0}}, 10, 0},
             Case{"both, no factor", kStory, {{10, 0}}, 9, 0},
             Case{"hero maps have their own", kHeroMap, {{9, 2}, {12, 3}}, 1, 3},
             Case{"hero map, no factor", kHeroMap, {{14, 0}}, 14, 0},
             Case{"hero map, reward list fails", kHeroMap, {{15, 0}}, 6, 0},
             Case{"special maps earn more on the server only", kLab, {{7, 5}}, 1, 1},
         }) {
        SCOPED_TRACE(c.name);
        events.EventClear();
        // Accepted entries cost stamina, so it is refilled to give the check below a fixed
        // starting point.
        player.purse.stamina.stored = 1000;
        for (const auto& [event, param] : c.events)
            activate(event, param);
        EXPECT_EQ(enter(battle(c.map)), c.code);
        // A refused entry must cost nothing. An accepted one costs the entering part only, as the
        // clearing part is taken by the clear.
        EXPECT_EQ(player.purse.stamina.stored, 1000 - (c.code == 1 ? map(c.map).getCostEnterEnergy() : 0));
        // Refused cases carry a factor of 0 that is never compared.
        if (c.code == 1) {
            EXPECT_EQ(player.battle.gameMoney, gameMoneyOf(c.map) * c.factor);
        }
    }
}

TEST_F(Maps, AClearPaysTheBattleThatWasEntered)
{
    const std::int64_t heroExp = player.GetCharacterExp(team[0]);
    const std::int64_t exp = player.purse.exp;
    ASSERT_EQ(enter(battle(kStory), 9), 1);
    // A wrong key gives 2 and a wrong map gives 0. Neither uses up the battle, since the right
    // pair is still accepted afterwards.
    EXPECT_EQ(clear(kStory, 8), 2);
    EXPECT_EQ(clear(kStory + 2, 9), 0);
    EXPECT_EQ(player.purse.gameMoney, 0);

    EXPECT_EQ(clear(kStory, 9, false), 1);
    EXPECT_EQ(player.purse.gameMoney, 0) << "a defeat pays nothing";
    // A defeat is accepted with code 1 but leaves no progress record, so the later win still
    // counts as the first clear.
    EXPECT_EQ(player.mapProgress().getMapClearInfoSize(), 0);

    // One second of booster time left is enough to double the player's experience. The money stays
    // single.
    player.purchases.expBooster.end = now + 1;
    ASSERT_EQ(enter(battle(kStory), 10), 1);
    // Read after entering, so that the difference below holds only the cost of clearing.
    const int beforeClear = player.purse.stamina.stored;
    EXPECT_EQ(clear(kStory, 10, true, 2), 1);
    EXPECT_EQ(player.purse.stamina.stored, beforeClear - map(kStory).getCostClearEnergy());
    EXPECT_EQ(player.purse.gameMoney, gameMoneyOf(kStory));
    EXPECT_EQ(player.purse.exp, exp + 2 * map(kStory).getRewardWinExp());
    EXPECT_EQ(player.battle.playerExp, 2 * map(kStory).getRewardWinExp());
    EXPECT_GT(player.GetCharacterExp(team[0]), heroExp);
    EXPECT_TRUE(player.battle.isFirstClear);
    EXPECT_EQ(player.mapProgress().GetClearStarRank(kStory), 2);
}

TEST_F(Maps, AFullPlayerStillGetsTheRest)
{
    // Experience at its maximum can't grow, yet the clear succeeds, reports 0 experience and still
    // pays the money.
    player.purse.exp = player.GetPlayerInfoMgr()->GetMaxExp();
    player.purse.level = player.GetPlayerInfoMgr()->GetMaxLevel();
    ASSERT_EQ(enter(battle(kStory)), 1);
    EXPECT_EQ(clear(kStory, 9), 1);
    EXPECT_EQ(player.battle.playerExp, 0);
    EXPECT_EQ(player.purse.gameMoney, gameMoneyOf(kStory));

    // Now the money is at its cap as well. Nothing is added, but the clear is still recorded,
    // making it the second one today.
    player.purse.gameMoney = 99999999;
    ASSERT_EQ(enter(battle(kStory)), 1);
    EXPECT_EQ(clear(kStory, 9), 1);
    EXPECT_EQ(player.battle.gameMoney, 0);
    EXPECT_EQ(player.GetMapClear_TodayCount(kStory), 2);
}

TEST_F(Maps, ASweepBuysUsesAndEarnsInOneGo)
{
    setClear(kStory, 3, 1);
    GuildGain gain;
    // Four tickets are bought at one crystal each and used at once, leaving none held. Stamina is
    // charged four times for entering and clearing together, and today's count goes from 1 to 5.
    EXPECT_EQ(player.Map_Clear_By_PassTicket(sweep(kStory, 4, 4), gain), 1);
    EXPECT_EQ(held(ticket), 0);
    EXPECT_EQ(player.purse.crystals, 10000 - 4);
    const int stamina = map(kStory).getCostEnterEnergy() + map(kStory).getCostClearEnergy();
    EXPECT_EQ(player.purse.stamina.stored, 1000 - 4 * stamina);
    EXPECT_EQ(player.purse.gameMoney, 4 * gameMoneyOf(kStory));
    EXPECT_EQ(player.GetMapClear_TodayCount(kStory), 5);
    ASSERT_EQ(player.battle.sweepRewards.size(), map(kStory).getTicketItemInfos().size());
    const CItemCandidate& item = map(kStory).getTicketItemInfos()[0];
    // The four runs are joined into one entry per ticket item, holding four times its count.
    EXPECT_EQ(held(item.getItemId()), 4 * item.getCount());

    // No ticket is held and none is bought. This call answers with 10, where check gives 3 for
    // missing tickets.
    EXPECT_EQ(player.Map_Clear_By_PassTicket(sweep(kStory, 4, 0), gain), 10);
}

TEST_F(Maps, TicketsAreNotTakenForCrystalsThatAreMissing)
{
    setClear(kStory, 3, 1);
    // Four tickets cost four crystals and three are held. The refusal must come before stamina or
    // tickets change.
    player.purse.crystals = 3;
    EXPECT_EQ(enter(sweep(kStory, 4, 4)), 5);
    EXPECT_EQ(player.purse.stamina.stored, 1000);
    EXPECT_EQ(held(ticket), 0);

    // Ten crystals would be enough, so only the room for tickets can refuse: 9998 and 4 would pass
    // the stack limit of 9999. The crystals must remain.
    player.purse.crystals = 10;
    player.grant(POINT_ITEM, 9998, ticket);
    EXPECT_EQ(enter(sweep(kStory, 4, 4)), 4);
    EXPECT_EQ(player.purse.crystals, 10);
}

TEST_F(Maps, SpecialEntriesAreSoldOnceAllAreUsed)
{
    int crystals = 0;
    int mapId = 0;
    // Entries are summed over the maps of a kind. One used on the lab leaves one free and blocks
    // the sale; a second on the next map uses up both.
    setClear(kLab, 3, 1);
    EXPECT_FALSE(player.SpecialMapTodayClearCountAddition(2, crystals, mapId));
    setClear(kLab + 1, 3, 1);
    EXPECT_EQ(player.GetSpecialMapDifficult(2, 50), 2);
    EXPECT_TRUE(player.SpecialMapTodayClearCountAddition(2, crystals, mapId));
    EXPECT_EQ(crystals, player.GetMapInfoMgr()->get_initSpecialPriceCrystalByCount(2, 4000, 1));
    EXPECT_EQ(player.purse.crystals, 10000 - crystals);
    EXPECT_EQ(mapId, kLab);
    // The sale takes one used entry back, from 2 to 1, and counts the addition separately.
    EXPECT_EQ(player.mapProgress().getTodayClearCount(2), 1);
    EXPECT_EQ(player.mapProgress().getTodaySpecialMapAdditionCount(2), 1);
    EXPECT_FALSE(player.CanSpecialMapTodayClearCountAddition(8, crystals));
}

TEST_F(Maps, AChapterRewardThatFindsNoRoomStaysOpen)
{
    ST_Point reward;
    // The reward is refused before each of the seven clears, so all seven maps are required and no
    // smaller number will do.
    for (int id = 1; id <= 7; ++id) {
        EXPECT_FALSE(player.CanChapterClearReward(1, 0, reward));
        setClear(id, 3, 0);
    }
    EXPECT_TRUE(player.CanChapterClearReward(1, 0, reward));
    EXPECT_GT(int{reward.value}, 0);

    // A full purse can't take the crystals, so the claim fails and no chapter record is made. This
    // is what lets the same claim succeed once there is room.
    player.purse.crystals = 99999999;
    EXPECT_FALSE(player.CanChapterClearReward(1, 0, reward));
    EXPECT_FALSE(player.ChapterClearReward(1, 0, reward));
    EXPECT_EQ(player.mapProgress().findChapterClearInfo(1), nullptr);

    player.purse.crystals = 0;
    EXPECT_TRUE(player.ChapterClearReward(1, 0, reward));
    EXPECT_EQ(player.purse.crystals, int{reward.value});
    EXPECT_TRUE(player.mapProgress().IsClearChpaterDifficulty(1, 0));
}

TEST_F(Maps, ProgressEndsAtTheFirstGap)
{
    CMapMgr& progress = player.mapProgress();
    EXPECT_EQ(progress.findLastMapClearInfo(0), nullptr);
    // Hero maps belong to the buttons 2, 4, 5 and 7 of the first chapter.
    for (const int id : {1, 2, 3, 4, 6, 3002, 3004, 3005})
        setClear(id, 3, 0);
    // Map 5 is missing, so the chain stops at 4 even though 6 is cleared. Hero map 3005 belongs to
    // button 5 and is ignored for the same reason, leaving 3004 as the last.
    EXPECT_EQ(int{progress.findLastMapClearInfo(0)->mapId}, 4);
    EXPECT_EQ(int{progress.findLastMapClearInfo(1)->mapId}, 3004) << "its story map is missing";

    // One star doesn't replace the three held, but the two clears are still added to today's
    // count.
    progress.Map_Clear(1, 1, 2);
    EXPECT_EQ(progress.GetClearStarRank(1), 3) << "a worse result doesn't count";
    EXPECT_EQ(progress.GetTodayClearCountFromMapUniqueNumber(1), 2);
    // Difficulties are remembered one by one: clearing 2 and 0 doesn't imply 1.
    progress.Chapter_Clear(1, 2);
    progress.Chapter_Clear(1, 0);
    EXPECT_FALSE(progress.IsClearChpaterDifficulty(1, 1));
    EXPECT_EQ(player.Get_ChapterID_byMapUniqueNumber(3009), 2);
    EXPECT_EQ(player.Get_MapFileName_byMapUniqueNumber(3009), "Kelda/data/map_3009.xml");
}

TEST_F(Maps, DropsOfOneItemMakeOneStack)
{
    EXPECT_TRUE(player.AddDropItem({7, 9000}));
    // The second drop is accepted but cut, since 9000 and 9000 would exceed 9999. The two refused
    // drops after it leave the list with that single stack.
    EXPECT_TRUE(player.AddDropItem({7, 9000}));
    EXPECT_FALSE(player.AddDropItem({7, 10000}));
    EXPECT_FALSE(player.AddDropItem({0, 1}));
    ASSERT_EQ(player.battle.drops.size(), 1U);
    EXPECT_EQ(int{player.battle.drops[0].count}, 9999);
    // The list holds 50 stacks and item 7 takes one, so only 49 of these hundred new items find a
    // place.
    for (std::int16_t id = 100; id < 200; ++id)
        player.AddDropItem({id, 1});
    EXPECT_EQ(player.battle.drops.size(), 50U);
}

}
