#include "SampleWorldPlayer.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include <random>

namespace {

// Random weeks of maps, leagues, shops and the tower: whatever is refused must leave the player as he was.
class AdventureCareer : public SampleWorldPlayer {
protected:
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

    int anyMap()
    {
        constexpr int firstOfKind[] = {1, 1001, 3001, 4001, 5001, 5011, 5021, 6001};
        return firstOfKind[below(8)] + below(2);
    }

    void begin(unsigned seed)
    {
        random.seed(seed);
        events.EventClear();
        player.mapProgress().Init();
        player.items().init();
        player.pvp = {};
        player.PVP1_Prepare(1000, team);
        player.PVP3_Prepare(team);
        player.purse.crystals = below(20000);
        player.purse.chargedCrystals = below(180000);
        ST_ShopData shop;
        shop.closeTime = std::numeric_limits<std::int32_t>::max();
        shop.goodsCount = kShopGoods;
        for (ST_ShopItem& good : shop.goods)
            good = {1201 + below(5), static_cast<std::int16_t>(1 + below(99)), POINT_CRYSTAL, below(20), 0};
        player.Client_SetShopData(shop);
    }

    bool fight()
    {
        int fee = 0;
        GuildGain gain;
        const MapEnterRequest battle{.mapId = anyMap(), .characters = team};
        const bool isAllowed = player.Can_Map_Enter(battle, fee) == 1;
        EXPECT_EQ(player.Map_Enter(battle, 9, fee, gain) == 1, isAllowed) << battle.mapId;
        if (isAllowed) {
            EXPECT_EQ(player.Map_Clear(battle.mapId, 9, true, 2 + below(2), gain), 1) << battle.mapId;
        }
        return isAllowed;
    }

    bool sweep()
    {
        constexpr int tickets[] = {0, 5, 11, 12};
        GuildGain gain;
        const int repeat = 1 + below(5);
        const MapEnterRequest request{
            .mapId = anyMap(), .repeat = repeat, .ticketsBought = below(2) * repeat, .ticketType = tickets[below(4)]};
        return player.Map_Clear_By_PassTicket(request, gain) == 1;
    }

    bool climb()
    {
        int exp = 0;
        int heroExp = 0;
        ST_Point reward;
        const int stage = player.pvp.underGroundStage + below(2);
        return player.CanReceivePVPUnderGroundResult(stage, exp, heroExp)
            && player.PVPUnderGroundGetReward(stage, reward)
            && player.PVPUnderGroundResult(stage, reward, exp, heroExp, team);
    }

    bool step(int action)
    {
        int crystals = 0;
        int map = 0;
        ST_Point price;
        ST_Point goods;
        const ST_ShopItem good = player.GetShopData(0)->goods[below(kShopGoods)];
        switch (action) {
        case 0:
            return fight();
        case 1:
            return sweep();
        case 2:
            return player.HeroMapTodayClearCountInit(anyMap(), crystals);
        case 3:
            return player.SpecialMapTodayClearCountAddition(2 + below(5), crystals, map);
        case 4:
            return player.PVP1_Start(1, team, 5, below(2000)) && player.PVP1_End(true, 1 + below(2000), price, goods);
        case 5: // the opponents leave every morning
            player.pvp.opponents[0].player.uniqueNumber = 5;
            player.pvp.opponentCount = below(2);
            return player.PVP3_Start(1, team, 5) && player.PVP3_End(5, below(50), below(5000) - 2500);
        case 6:
            return player.PVPStaminaCharge(1 + below(3), crystals);
        case 7:
            return player.PurcahseShopItem(0, below(kShopGoods), good.itemId, price, goods);
        case 8:
            return climb();
        default:
            return player.TrialsTower_RewardRepeatReceive_Common(
                below(500), {POINT_ITEM, below(9), 1201}, map, goods, {POINT_CRYSTAL, below(900), 0}, below(9));
        }
    }

    std::mt19937 random;
};

TEST_F(AdventureCareer, ARefusalChangesNothing)
{
    constexpr int actions = 10;
    std::array<int, actions> done{};
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        begin(seed);
        for (int turn = 0; turn < 500; ++turn) {
            now += below(3600);
            if (turn % 100 == 0)
                player.SCHEDULE_EACH_05_AM_A_DAY();
            for (const int type : {POINT_STAMINA, POINT_PVP1_STAMINA, POINT_FOREST_STAMINA})
                player.grantUpToCap(type, below(3));
            for (const int type : {5, 11, 12})
                player.grantUpToCap(POINT_ITEM, below(2), player.items().GetTicketItemUniqueNumber(type));
            const int action = below(actions);
            const std::vector<std::int64_t> before = belongings();
            if (step(action))
                ++done[static_cast<std::size_t>(action)];
            else
                ASSERT_EQ(belongings(), before) << "action " << action;
            for (int type = POINT_STAMINA; type <= POINT_GUILD_WAR; ++type) {
                int receivable = 0;
                ASSERT_GE(player.GetPointValue(type), 0) << "type " << type;
                ASSERT_TRUE(type == POINT_HERO_EXP || player.CanReceivePoint(type, 1, 0, receivable, true))
                    << "above its cap: type " << type;
            }
        }
    }
    for (int action = 0; action < actions; ++action)
        EXPECT_GT(done[static_cast<std::size_t>(action)], 0) << "never succeeded: " << action;
}

}
