#include "RealClient.h"

#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "net/GameContextValues.h"
#include "sample/server/SaveFile.h"

namespace {

// Everything that a data load tells about a player.
std::string allOf(Player& player)
{
    server::StateWriter out;
    server::describeBasics(out, player);
    server::describeManagers(out, player);
    return out.bytes();
}

constexpr int kFirstMap = 1;

}

// What the client works out by itself is what the server works out: after each deed, without a new load.
TEST_F(RealClient, ADayInTheLifeOfAVeteran)
{
    start(server::Beginning::Veteran);
    const auto expectSame = [&](const char* deed) { EXPECT_EQ(hex(allOf(mine())), hex(allOf(theirs()))) << deed; };
    const auto after = [&](const char* deed, int reply) {
        SCOPED_TRACE(deed);
        EXPECT_TRUE(hears(reply));
        expectSame(deed);
    };
    expectSame("load");

    std::vector<GameContext::_SELL_ITEM> junk;
    for (const ST_ItemInfo& item : mine().GetItemInfoMgr()->GetItemInfoList())
        if (item.ucType == ITEM_JUNK && junk.size() < 3)
            junk.push_back(
                {item.slItemUniqueNumber, static_cast<std::int16_t>(mine().GetItemCount(item.slItemUniqueNumber))});
    hub->ZYRPlayer_PACKET_REQ_ITEMS_SELL(junk, 0);
    after("sell", 50);
    hub->ZYRPlayer_PACKET_REQ_ITEM_USE_FOR_CHARACTEREXP(11, 1203, 5);
    after("teach a hero", 52);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_REINFORCEMENT(9);
    after("reinforce a hero", 68);
    hub->ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(SHOP_NORMAL);
    after("look at the shop", 74);
    hub->ZYRPlayer_PACKET_REQ_STAMINA_CHARGE();
    after("buy stamina", 88);
    hub->ZYRPlayer_PACKET_REQ_GAMEMONEY_CHARGE(1);
    after("buy gold", 86);

    const HeroIds team{9, 2, 1, 4, 5};
    const int stamina = mine().GetCurrentStamina();
    hub->ZYRPlayer_PACKET_REQ_MAP_ENTER(kFirstMap, team, 0, 0);
    after("enter a map", 40);
    EXPECT_LT(mine().GetCurrentStamina(), stamina);
    hub->ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, 0, 0, 0, 0);
    after("win", 484);
    EXPECT_EQ(mine().GetMapClear_TodayCount(kFirstMap), 1);
    hub->ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, 0, 0, 0, 0);
    ASSERT_TRUE(hears(484));
    EXPECT_EQ(theirs().GetMapClear_TodayCount(kFirstMap), 1) << "a battle is won once";

    // The screens apply these replies; without them the client has to load.
    const int crystals = theirs().purse.crystals;
    hub->ZYRPlayer_PACKET_REQ_GACHA_RUN(GACHA_4, true);
    ASSERT_TRUE(hears(158));
    EXPECT_LT(theirs().purse.crystals, crystals);
    hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    after("summon and load", 31);
}
