/*
 * Opens the store screen on a shop list built in memory and checks which packets leave when goods
 * are bought or junk is sold. Most tests prepare the player, then call enter, which gives the
 * player and the screen the same offering; after that they press buttons by tag and compare
 * sentIds with what is expected. The server's answers are written by hand. Time stands still at
 * the member now until a test moves it, which is how a trader gets to leave.
 */
#include "data/ItemInfoMgr.h"
#include "game/system/items/StoreLayer.h"
#include "lib/PacketWriter.h"
#include "net/ReplyIds.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

class StoreTest : public ScreenKit {
protected:
    StoreTest()
    {
        // The device clock is global and calls back into this fixture, so the destructor has to
        // take it away before the object is gone.
        CLocalTimer::setDeviceClock([this] { return now; });
        enterWorld();
        hub->setRegionString("us");
        signIn(77, 88);
        me().purse.level = 30;
        connectToGame();
    }
    ~StoreTest() override { CLocalTimer::setDeviceClock(nullptr); }

    Player& me() { return *hub->GetPlayer(); }
    // The tests count on these places and prices: button 3007002 opens the first good, 500 in game
    // money, and 3007003 the second, 10 crystals.
    static ST_ShopData offering(int shop, std::time_t until)
    {
        ST_ShopData list;
        list.shopType = static_cast<std::uint8_t>(shop);
        list.closeTime = static_cast<std::int32_t>(until);
        list.goodsCount = 4;
        list.goods[0] = {2003, 1, POINT_GAME_MONEY, 500, 0};
        list.goods[1] = {1211, 3, POINT_CRYSTAL, 10, 0};
        list.goods[2] = {1301, 5, POINT_GAME_MONEY, 20, 1};
        list.goods[3] = {1234, 5, POINT_GAME_MONEY, 999999, 0};
        return list;
    }
    // The player holds the list before the screen opens, and the answer brings the same one. What
    // opening sent is thrown away, so a later sentIds shows only what the test itself caused.
    void enter(int shop, std::time_t until)
    {
        me().Client_SetShopData(offering(shop, until));
        open<StoreLayer, SCENE_STORE>(std::to_string(shop).c_str());
        sent();
        reply(reply::ShopListed, PacketWriter().u8(1).put(offering(shop, until)));
        eventually([this] { return frame(), !hub->getNetDelayedCmd(); });
    }
    std::time_t now = 1700000000;
};

TEST_F(StoreTest, AGoodIsBoughtOnceAndAsShown)
{
    me().purse.gameMoney = 5000;
    enter(SHOP_NORMAL, now + 3600);
    look("shop");
    pressInRow({10000, 10000, 500000}, 0, 3007002);
    look("buy");
    press(22007008);
    EXPECT_EQ(sentIds(), "77 ");
    reply(reply::GoodsBought, PacketWriter().i32(1));
    ASSERT_TRUE(eventually([this] { return frame(), me().GetItemCount(2003) == 1; }));
    // 5000 less the 500 of the first good.
    EXPECT_EQ(me().purse.gameMoney, 4500);
    pressInRow({10000, 10000, 500000}, 0, 3007002);
    EXPECT_EQ(popupName(), "") << "it is sold";
}

// While somebody thinks about a good, the shop gets new ones, or a sale ends.
TEST_F(StoreTest, OnlyWhatThePopupShowsIsBought)
{
    constexpr int wagonSale = 36;
    struct Case {
        const char* name;
        std::function<void(ST_ShopItem& good)> change;
        const char* sent;
    };
    me().purse.crystals = 100;
    me().purse.gameMoney = 100000;
    hub->setSecret1ShopCloseDateTimeT(static_cast<int>(now + 7200));
    // The popup shows good 1211, three for crystals, while the sale runs. Changing the item, the
    // count, the currency or the sale behind the open popup must keep the request from being sent.
    for (const Case& c : {
             Case{"the same again", [](ST_ShopItem&) {}, "77 "},
             Case{"another thing", [](ST_ShopItem& good) { good.itemId = 1301; }, ""},
             Case{"fewer", [](ST_ShopItem& good) { good.count = 1; }, ""},
             Case{"for gold", [](ST_ShopItem& good) { good.priceType = POINT_GAME_MONEY; }, ""},
             Case{"the sale is over", [this](ST_ShopItem&) { hub->GetEventMgr()->EventClear(); }, ""},
         }) {
        SCOPED_TRACE(c.name);
        // Added in each round, because a case may clear the events.
        hub->GetEventMgr()->AddEvent(wagonSale, now - 60, now + 60, 50, 50, 0);
        enter(SHOP_SECRETE_1, now + 3600);
        pressInRow({10000, 10000, 500000}, 0, 3007003);
        ASSERT_EQ(popupName(), "PopupShopBuy.xml");
        ST_ShopData fresh = offering(SHOP_SECRETE_1, now + 3600);
        c.change(fresh.goods[1]);
        me().Client_SetShopData(fresh);
        press(22007008);
        EXPECT_EQ(sentIds(), c.sent);
        reply(reply::GoodsBought, PacketWriter().i32(0));
        eventually([this] { return frame(), !hub->getNetDelayedCmd(); });
    }
}

TEST_F(StoreTest, GearNamesItsWearers)
{
    constexpr int hero = 1;
    int needed = 0;
    me().grantUpToCap(POINT_HERO, 1, hero);
    me().ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(hero, 0, needed);
    enter(SHOP_NORMAL, now + 3600);
    // Put in after enter, which would overwrite it with the plain offering, and before the popup
    // opens, which then finds gear that the hero can wear.
    me().GetShopData(SHOP_NORMAL)->goods[0].itemId = needed;
    pressInRow({10000, 10000, 500000}, 0, 3007002);
    look("wearers");
    const auto* wearers = dynamic_cast<engine::TableView*>(at({30000, 550000}));
    ASSERT_TRUE(wearers && wearers->visibleInTree());
    EXPECT_TRUE(wearers->cell(0));
}

TEST_F(StoreTest, WhoCannotPayIsTakenToWhereMoneyIs)
{
    enter(SHOP_NORMAL, now + 3600);
    pressInRow({10000, 10000, 500000}, 0, 3007003);
    press(22007008);
    EXPECT_EQ(sentIds(), "");
    EXPECT_NE(popupName(), "");
}

TEST_F(StoreTest, ATraderWhoHasLeftSellsNothing)
{
    me().purse.gameMoney = 5000;
    hub->setSecret1ShopCloseDateTimeT(static_cast<int>(now + 60));
    enter(SHOP_SECRETE_1, now + 60);
    look("wagon");
    pressInRow({10000, 10000, 500000}, 0, 3007002);
    // One second past the closing time, with the popup still open. The step lets the screen notice
    // before the purchase is confirmed.
    now += 61;
    step(1.2);
    press(22007008);
    EXPECT_EQ(sentIds(), "");
}

TEST_F(StoreTest, JunkIsSoldAsOftenAsItTakes)
{
    int kinds = 0;
    // Up to twelve kinds of type 7, two of each. The popup that offers to sell them comes without
    // a press.
    for (int id = 1; id < 4000 && kinds < 12; ++id)
        if (const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(id); item && item->ucType == 7) {
            me().grantUpToCap(POINT_ITEM, 2, id);
            ++kinds;
        }
    ASSERT_GT(kinds, 0);
    enter(SHOP_NORMAL, now + 3600);
    EXPECT_EQ(popupName(), "PopupCellItem.xml");
    look("junk");
    press(22007012);
    EXPECT_EQ(sentIds(), "49 ");
}

// The guild's trading house pays more, by its own level and not by a neighbour's.
TEST_F(StoreTest, TheGuildAddsToWhatJunkBrings)
{
    for (int id = 1; id < 4000 && me().items().GetItemListCount() == 0; ++id)
        if (const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(id); item && item->ucType == 7)
            me().grantUpToCap(POINT_ITEM, 100, id);
    ST_GuildData guild;
    guild.uniqueNumber = 5;
    guild.reinforcementLevels[2] = 3;
    // The registered guild and the player's own number have to agree, here on 5.
    ASSERT_TRUE(hub->GetGuildMgr()->Register_Guild(guild, {}));
    me().guild.uniqueNumber = 5;
    enter(SHOP_GUILD, now + 3600);
    look("guild_junk");
    EXPECT_NE(textAt({9001}).find("(+"), std::string::npos) << textAt({9001});
}

TEST_F(StoreTest, AShopThatDoesntExistClosesItself)
{
    open<StoreLayer, SCENE_STORE>("9");
    EXPECT_EQ(sentIds(), "");
}
