/*
 * Plays random actions on a sample player and checks the books after every one. Each turn lets
 * time pass, tops up staminas and tickets, takes a snapshot and calls step(), which carries out
 * the action of a given number and notes in a Deal what money and crystals should change by. If
 * step() returns true, the purse must differ by that Deal; if false, belongings() must equal the
 * snapshot. Afterwards the point balances are checked against zero and their caps.
 */
#include "SampleWorldPlayer.h"
#include "data/DefineInformation.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "data/StoreRecords.h"
#include "player/GameDay.h"
#include <random>

namespace {

// Random weeks of maps, leagues, purchases, quests and the tower: whatever is refused must leave the player as he was,
// and whatever is done must cost and pay what the rule has named.
class AdventureCareer : public SampleWorldPlayer {
protected:
    // What a step is about to change in the purse.
    struct Deal {
        std::int64_t money = 0;
        std::int64_t crystals = 0;

        // Points of other kinds leave the Deal alone, as it follows just money and crystals. A
        // price can be passed too if it is negative.
        void give(const ST_Point& point)
        {
            money += point.type == POINT_GAME_MONEY ? int{point.value} : 0;
            crystals += point.type == POINT_CRYSTAL ? int{point.value} : 0;
        }
    };

    // Puts what a refused action must leave alone into one list, so that a single comparison
    // covers it. Hero points are left out of the loop; the team's experience is read per hero
    // instead. Items are listed in their order, so a changed order counts as a difference too.
    std::vector<std::int64_t> belongings() const
    {
        std::vector<std::int64_t> all;
        for (int type = POINT_STAMINA; type <= POINT_GUILD_WAR; ++type)
            if (type != POINT_HERO && type != POINT_HERO_EXP)
                all.push_back(player.GetPointValue(type));
        for (const int id : team)
            all.push_back(player.GetCharacterExp(id));
        for (int i = 0; i < player.items().GetItemListCount(); ++i)
            all.insert(all.end(), {player.items().GetItemList()[i].itemId, player.items().GetItemList()[i].count});
        for (int i = 0; i < player.mapProgress().getMapClearInfoSize(); ++i) {
            const ST_MapClear clear = player.mapProgress().getMapClearInfo(i);
            all.insert(all.end(), {clear.mapId, clear.todayClearCount, clear.todayAdditionCount});
        }
        return all;
    }

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }

    // The first or second map of one of eight id ranges, for example 3001 or 3002.
    int anyMap()
    {
        constexpr int firstOfKind[] = {1, 1001, 3001, 4001, 5001, 5011, 5021, 6001};
        return firstOfKind[below(8)] + below(2);
    }

    // Resets what the previous seed left and deals out a new purse and shop. The clock is not
    // reset: it runs on from seed to seed, so a seed run alone meets other dates.
    void begin(unsigned seed)
    {
        random.seed(seed);
        events.EventClear();
        player.mapProgress().Init();
        player.items().init();
        player.pvp = {};
        player.PVP1_Prepare(1000, team);
        player.PVP3_Prepare(team);
        player.purse.gameMoney = below(1000000);
        player.purse.crystals = below(20000);
        player.purse.chargedCrystals = below(180000);
        ST_ShopData shop;
        // The latest time there is, so the shop does not close while the clock runs on.
        shop.closeTime = std::numeric_limits<std::int32_t>::max();
        shop.goodsCount = kShopGoods;
        for (ST_ShopItem& good : shop.goods)
            good = {1201 + below(5), static_cast<std::int16_t>(1 + below(99)), POINT_CRYSTAL, below(20), 0};
        player.Client_SetShopData(shop);
    }

    // The server sends its notices at the end of a day, a week and a month.
    void pass(int seconds)
    {
        const std::time_t day = gameDayStart(now);
        const std::time_t month = gameMonthStart(now);
        now += seconds;
        // A turn passes less than 1800 seconds, so at most one day ends here. Weekly and monthly
        // notices need a new game day first; the month is that of the new day's start.
        if (gameDayStart(now) == day)
            return;
        player.SCHEDULE_EACH_05_AM_A_DAY();
        if (serverWallClock(gameDayStart(now)).tm_wday == 1)
            player.SCHEDULE_EACH_MONDAY_05_AM_A_WEEK();
        if (gameMonthStart(gameDayStart(now)) != month)
            player.SCHEDULE_EACH_1DAY_05_AM_A_MONTH();
        player.UpdateDailyBonus();
    }

    bool fight(Deal& deal)
    {
        int fee = 0;
        GuildGain gain;
        const MapEnterRequest battle{.mapId = anyMap(), .characters = team};
        // The question is asked before the deed, and the two must agree; the fee it names goes
        // into Map_Enter().
        const bool isAllowed = player.Can_Map_Enter(battle, fee) == 1;
        EXPECT_EQ(player.Map_Enter(battle, 9, fee, gain) == 1, isAllowed) << battle.mapId;
        if (isAllowed) {
            EXPECT_EQ(player.Map_Clear(battle.mapId, 9, true, 2 + below(2), gain), 1) << battle.mapId;
            deal.money += player.battle.gameMoney;
        }
        return isAllowed;
    }

    bool sweep(Deal& deal)
    {
        constexpr int tickets[] = {0, 5, 11, 12};
        GuildGain gain;
        const int repeat = 1 + below(5);
        // Either no ticket is bought or one for each repeat: with repeat 3 and buying, the
        // crystals drop by three times the fee.
        const MapEnterRequest request{
            .mapId = anyMap(), .repeat = repeat, .ticketsBought = below(2) * repeat, .ticketType = tickets[below(4)]};
        if (player.Map_Clear_By_PassTicket(request, gain) != 1)
            return false;
        deal.money += player.battle.gameMoney;
        deal.crystals -= player.GetDefineInformation()->pass_ticket_buy_fee * request.ticketsBought;
        return true;
    }

    bool climb(Deal& deal)
    {
        int exp = 0;
        int heroExp = 0;
        ST_Point reward;
        // Asks for the current stage or the next one; both checks fill in values that are then
        // handed to the result call unchanged.
        const int stage = player.pvp.underGroundStage + below(2);
        if (!player.CanReceivePVPUnderGroundResult(stage, exp, heroExp)
            || !player.PVPUnderGroundGetReward(stage, reward))
            return false;
        deal.give(reward);
        return player.PVPUnderGroundResult(stage, reward, exp, heroExp, team);
    }

    bool buyProduct(Deal& deal)
    {
        ST_CashItemInfo product{};
        product.kind = static_cast<std::uint8_t>(2 + below(11));
        product.extraCrystals = static_cast<std::int16_t>(below(500));
        product.hours = 24;
        CashItemCheck check;
        bool isFirst = false;
        bool isVipRaised = false;
        if (!player.Can_CashItem_Purchase(product, check))
            return false;
        deal.crystals += product.extraCrystals;
        EXPECT_TRUE(player.CashItem_Purchase(product, isFirst, isVipRaised));
        EXPECT_EQ(player.purchases.dailyGold.end, check.dailyGoldEnd);
        EXPECT_EQ(player.purchases.expBooster.end, check.expBoosterEnd);
        return true;
    }

    bool buyMoney(Deal& deal)
    {
        int batch = 0;
        int crystals = 0;
        int money = 0;
        if (!player.Get_GameMoney_ChargeInfo(batch, crystals, money))
            return false;
        // One result per charge in the batch, all of the same amount: a batch of 3 with 200 each
        // pays 600, while crystals is the price of the whole batch.
        const std::vector<std::int32_t> results(static_cast<std::size_t>(batch), 1 + below(5000));
        deal.money += std::int64_t{results[0]} * batch;
        deal.crystals -= crystals;
        EXPECT_TRUE(player.GameMoney_Charge_Client(results, crystals, money));
        return true;
    }

    bool attend(Deal& deal)
    {
        const ST_Point gift{POINT_GAME_MONEY, 1 + below(900), 0};
        // About half the draws are free; the others cost up to 29999 crystals, which can exceed
        // the purse.
        const int price = below(2) * below(30000);
        ST_Point received;
        const bool isAllowed = player.CanReceiveDailyBonus(gift.type, gift.value, 0, price);
        EXPECT_EQ(player.ReceiveDailyBonus(1, gift.type, gift.value, 0, received, 1, price), isAllowed);
        deal.give(received);
        deal.crystals -= price;
        return isAllowed;
    }

    // Cases that break leave their cost in crystals, which is taken off at the end; cases that
    // return have settled the Deal themselves or expect no change of money and crystals. map
    // serves as a spare output and holds the money paid in the tower case. A false result promises
    // that nothing changed, which the caller checks.
    bool step(int action, Deal& deal)
    {
        int crystals = 0;
        int map = 0;
        ST_Point price;
        ST_Point goods;
        const ST_ShopItem good = player.GetShopData(0)->goods[below(kShopGoods)];
        bool isDone = false;
        switch (action) {
        case 0:
            return fight(deal);
        case 1:
            return sweep(deal);
        case 2:
            isDone = player.HeroMapTodayClearCountInit(anyMap(), crystals);
            break;
        case 3:
            isDone = player.SpecialMapTodayClearCountAddition(2 + below(5), crystals, map);
            break;
        case 4:
            return player.PVP1_Start(1, team, 5, below(2000)) && player.PVP1_End(true, 1 + below(2000), price, goods);
        case 5: // the opponents leave every morning
            player.pvp.opponents[0].player.uniqueNumber = 5;
            player.pvp.opponentCount = below(2);
            return player.PVP3_Start(1, team, 5) && player.PVP3_End(5, below(50), below(5000) - 2500);
        case 6:
            isDone = player.PVPStaminaCharge(1 + below(3), crystals);
            break;
        case 7:
            // The place is drawn anew, so the item id may not be the one on sale there. The price
            // is added, so it has to come back as a negative amount.
            isDone = player.PurcahseShopItem(0, below(kShopGoods), good.itemId, price, goods);
            deal.give(price);
            break;
        case 8:
            return climb(deal);
        case 9: {
            const ST_Point cost{POINT_CRYSTAL, below(900), 0};
            isDone = player.TrialsTower_RewardRepeatReceive_Common(
                below(500), {POINT_ITEM, below(9), 1201}, map, goods, cost, below(9));
            deal.money += map;
            deal.crystals -= cost.value;
            break;
        }
        case 10:
            return buyProduct(deal);
        case 11:
            return buyMoney(deal);
        case 12:
            isDone = player.Stamina_Charge(crystals, map);
            // Added and not subtracted: here the call reports the change of the purse itself, so
            // this case returns before the common deduction.
            deal.crystals += crystals;
            return isDone;
        case 13:
            isDone = player.DailyQuest_RewardReceive(1 + below(21), map, price, goods);
            deal.give(price);
            deal.give(goods);
            break;
        case 14:
            isDone = player.Mission_RewardReceive(1 + below(16), price, goods);
            deal.give(price);
            deal.give(goods);
            break;
        default:
            return attend(deal);
        }
        deal.crystals -= crystals;
        return isDone;
    }

    std::mt19937 random;
};

TEST_F(AdventureCareer, NothingIsLostOrCreated)
{
    constexpr int actions = 16;
    std::array<int, actions> done{};
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        begin(seed);
        for (int turn = 0; turn < 500; ++turn) {
            // Time and gifts come before the snapshot, so that their changes are not held against
            // the action.
            pass(below(1800));
            for (const int type : {POINT_STAMINA, POINT_PVP1_STAMINA, POINT_FOREST_STAMINA})
                player.grantUpToCap(type, below(3));
            for (const int type : {5, 11, 12})
                player.grantUpToCap(POINT_ITEM, below(2), player.items().GetTicketItemUniqueNumber(type));
            const int action = below(actions);
            const std::vector<std::int64_t> before = belongings();
            const std::int64_t money = player.purse.gameMoney;
            const std::int64_t crystals = player.purse.crystals;
            Deal deal;
            if (step(action, deal)) {
                ++done[static_cast<std::size_t>(action)];
                ASSERT_EQ(player.purse.gameMoney, money + deal.money) << "action " << action;
                ASSERT_EQ(player.purse.crystals, crystals + deal.crystals) << "action " << action;
            } else {
                ASSERT_EQ(belongings(), before) << "action " << action;
            }
            for (int type = POINT_STAMINA; type <= POINT_GUILD_WAR; ++type) {
                int receivable = 0;
                ASSERT_GE(player.GetPointValue(type), 0) << "type " << type;
                ASSERT_TRUE(type == POINT_HERO_EXP || player.CanReceivePoint(type, 1, 0, receivable, true))
                    << "above its cap: type " << type;
            }
        }
    }
    // An action that was refused on each try would have left its Deal unchecked.
    for (int action = 0; action < actions; ++action)
        EXPECT_GT(done[static_cast<std::size_t>(action)], 0) << "never succeeded: " << action;
}

}
