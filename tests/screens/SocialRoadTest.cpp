// The restaurant, its trader and the mail against a server: both sides hold the same in the end, whatever is late,
// full, or came meanwhile.
#include "data/RestaurantFoodInfoMgr.h"
#include "game/system/social/DailyQuestLayer.h"
#include "game/system/social/MailBoxLayer.h"
#include "game/system/social/RestaurantLayer.h"
#include "game/system/social/SocialLayer.h"
#include "net/ReplyIds.h"
#include "sample/server/Mail.h"
#include "screens/LiveKit.h"

class SocialRoad : public LiveKit {
protected:
    SocialRoad()
    {
        // The game's clock is the real one plus a shift that a test can enlarge at will. The
        // function keeps a pointer to this fixture, so the destructor has to take it away again.
        CLocalTimer::setDeviceClock([this] { return std::time(nullptr) + ahead; });
    }
    ~SocialRoad() override { CLocalTimer::setDeviceClock(nullptr); }

    server::Save& save() { return *local->world.find(mine().profile.uniqueNumber); }
    void lose(const char* fault) { local->game.faults.add(server::Fault::parse(fault)); }
    bool playUntilPopup(const std::string& name)
    {
        return playUntil([&] { return popupName() == name; });
    }
    // Waits in whole seconds, up to twenty, until the client gives up on the answer. Then it asks
    // again and leaves two seconds for the reply.
    void tryAgain()
    {
        for (int second = 0; second < 20 && popupName() != "popup_net_error"; ++second)
            play(1);
        ASSERT_EQ(popupName(), "popup_net_error");
        press(22007003);
        play(2);
    }
    // The server answers now, the player hears of it later.
    void hearLater(int seconds)
    {
        // The hub is updated once to let the request out and then left alone while the server
        // works. The answer therefore lies unread until the clock has been moved, and play reads
        // it at the later time.
        hub->Update(0);
        for (int i = 0; i < 20; ++i)
            local->step(5);
        ahead += seconds;
        play(1);
    }
    void openTrader(int tab)
    {
        press(2007004);
        ASSERT_TRUE(playUntilPopup("RestaurantExchangePopup.xml"));
        // The tabs have consecutive tags, so tab 0 is 22007006 and tab 1 would be 22007007.
        press(22007006 + tab);
    }

    int ahead = 0;
};

TEST_F(SocialRoad, ADishTakenInItsLastSecondCounts)
{
    signIn();
    open<RestaurantLayer, SCENE_RESTAURANT>();
    press(2007002);
    pressInRow({10000, 550000}, 0, 22007002);
    press(22007008);
    press(22007904);
    // Waits for the server's count, because the dish has to be on both stoves before the clock
    // jumps.
    ASSERT_TRUE(playUntil([&] { return theirs().restaurantFood().GetRestaurantMakeFoodCount() == 1; }));
    play(1);
    const ST_RestaurantFoodInfo& dish = *mine().GetRestaurantFoodInfoMgr()->GetRestaurantFoodInfo(1);
    // Jumps to five seconds before the dish is lost. The claim goes out within that time, and
    // hearLater adds twenty seconds, so the answer is read about fifteen seconds too late by the
    // client's clock. The server's word has to count all the same.
    ahead += dish.completeSeconds + dish.getLimitSeconds - 5;
    play(1.5);
    const std::int64_t gold = mine().purse.gameMoney;
    pressInRow({10000, 550000}, 0, 22007003);
    press(22007002);
    hearLater(20);
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    play(2);
    look("road_late_dish");
    // The full price is paid although the client would by now call the dish spoiled.
    EXPECT_EQ(mine().purse.gameMoney, gold + dish.siFoodSellMoney);
    EXPECT_FALSE(RestaurantLayer::hasNotiFood()) << "nothing is left on the stove";
    expectTheSame();
}

TEST_F(SocialRoad, TheTraderRemembersAndGoesOnAfterALostAnswer)
{
    signIn();
    open<RestaurantLayer, SCENE_RESTAURANT>();
    openTrader(0);
    look("road_trader");
    const auto trade = [&] {
        pressInRow({10000, 560000}, 0, 22007002);
        for (int i = 0; i < 10; ++i) { // of two kinds
            pressInRow({550000}, 0, 22007002);
            pressInRow({550000}, 0, 22007004);
        }
        look("road_choice");
        // The news arrives while the choice is half made and must not clear it, or the next press
        // would have nothing to trade.
        tell(::reply::DataLoaded); // any news
        press(22007010);
        pressInRow({10000, 560000}, 0, 22007004);
        press(22007002);
    };
    const std::int64_t gold = mine().purse.gameMoney;
    // The first trade gets no answer, so the client cannot know whether it was made.
    lose("silence:536");
    trade();
    tryAgain();
    // Asked twice, but paid and counted once.
    EXPECT_EQ(mine().purse.gameMoney, gold - 10000);
    EXPECT_EQ(mine().GetExchangeLimitCount(2), 1);
    trade();
    ASSERT_TRUE(playUntilPopup("RestaurantExchangeRewardPopup.xml"));
    // The first trade cost 10000 and the second 20000, which makes 30000 together.
    EXPECT_EQ(mine().purse.gameMoney, gold - 30000) << "the second one costs more";
    expectTheSame();

    // Writes the world out and reads it back, to show that the counts are part of what the server
    // keeps.
    const std::string state = local->world.state();
    ASSERT_TRUE(local->world.restore(state));
    EXPECT_EQ(theirs().GetExchangeLimitCount(2), 2);
    // The client forgets its counts, so the two that it shows afterwards can only have come from
    // the server.
    mine().InitExchangeCount();
    mine().InitExchangeLimitCount();
    hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    EXPECT_TRUE(playUntil([&] { return mine().GetExchangeLimitCount(2) == 2 && mine().GetExchangeCount(2) == 2; }));
}

TEST_F(SocialRoad, WhatFullBagsCantHoldWaitsInTheMail)
{
    signIn();
    constexpr int water = 1203, most = ItemMgr::kMaxCount;
    // The new gift has to be the only one, since row 0 is pressed and a single gift is expected to
    // remain.
    save().gifts.clear();
    // With any water in the bag already, a full load of it cannot fit. The crystals have no such
    // trouble.
    server::sendGift(save(), server::GIFT_OF_WAR, 0, {{POINT_ITEM, most, water}, {POINT_CRYSTAL, 5, 0}});
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return !MailBoxLayer::s_oDataMgr.gifts().empty(); }));
    const int held = mine().GetItemCount(water);
    pressInRow({10000, 10000, 10000, 500000}, 0, 3007002);
    look("road_full_bags");
    press(22007002);
    ASSERT_TRUE(playUntilPopup("PopupGiftRecv.xml"));
    ASSERT_TRUE(playUntil([&] { return MailBoxLayer::s_oDataMgr.gifts().size() == 1; }));
    press(22007001);
    look("road_rest");
    const ST_MailBoxGift& rest = MailBoxLayer::s_oDataMgr.gifts()[0];
    // The crystals are gone from the gift, and only the water that found no room is left in it.
    EXPECT_EQ(rest.pointCount, 1);
    // No water is lost or doubled. If 3 were held and the bag stops at most, 3 stay in the mail,
    // and the sum is again 3 + most.
    EXPECT_EQ(mine().GetItemCount(water) + rest.points[0].value, held + most);
    expectTheSame();
}

TEST_F(SocialRoad, AGiftThatCameMeanwhileIsNotLost)
{
    signIn();
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return !MailBoxLayer::s_oDataMgr.gifts().empty(); }));
    // Sent after the list was loaded, so the client does not know of this gift when it claims all.
    // If the server paid it out unseen, the two purses would differ by 500 crystals.
    server::sendGift(save(), server::GIFT_OF_WAR, 0, {{POINT_CRYSTAL, 500, 0}});
    press(2007006);
    ASSERT_TRUE(playUntilPopup("PopupGiftRecv.xml"));
    play(1);
    look("road_meanwhile");
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    EXPECT_TRUE(MailBoxLayer::s_oDataMgr.gifts().empty());
}

TEST_F(SocialRoad, AClaimWithoutAnAnswerIsMadeUpFor)
{
    signIn();
    open<MailBoxLayer, SCENE_MAIL_BOX>();
    ASSERT_TRUE(playUntil([&] { return !MailBoxLayer::s_oDataMgr.gifts().empty(); }));
    lose("silence:105");
    press(2007006);
    // Long enough for the claim to leave, after which the connection is dropped without an answer.
    play(0.5);
    hub->Network_GiveUp();
    press(22007002); // reconnect
    play(3);
    EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    EXPECT_TRUE(MailBoxLayer::s_oDataMgr.gifts().empty());
    // The gift has moved to the received ones and has not just vanished from the list.
    EXPECT_FALSE(MailBoxLayer::s_oDataMgr.receivedGifts().empty());

    // The same for a quest.
    for (Player* player : {&mine(), &theirs()})
        player->dailyQuests().IncreaseDailyQuestClearCount(QUEST_SUMMON, 99, Player::getCurrentTimeT());
    // Nobody really summons here. The count was raised by hand on both sides, since the server
    // would refuse a claim for a quest that only the client believes done.
    open<DailyQuestLayer, SCENE_DAILY_QUEST>();
    play(0.5);
    lose("silence:113");
    pressInRow({10000, 10000, 500000}, 0, 2007002);
    tryAgain();
    look("road_quest");
    EXPECT_EQ(mine().purse.exp, theirs().purse.exp);
    // Both sides must have noted when the reward was taken, or it could be claimed again.
    for (Player* player : {&mine(), &theirs()})
        EXPECT_GT(int{player->dailyQuests().GetDailyQuestStatus(QUEST_SUMMON)->receiveTime}, 0);
}

TEST_F(SocialRoad, FriendsAreListedEvenWhenSomethingElseIsAsked)
{
    signIn();
    open<SocialLayer, SCENE_SOCIAL>();
    play(1);
    // Another request is under way when the screen opens anew. The friends must be listed
    // nevertheless.
    hub->ZYRPlayer_PACKET_REQ_GUILD_DATA();
    open<SocialLayer, SCENE_SOCIAL>();
    auto* list = dynamic_cast<engine::TableView*>(at({10000, 10000, 30000, 10000, 500000}));
    ASSERT_TRUE(list);
    EXPECT_TRUE(playUntil([&] { return list->source()->cellCount(list) == 4; }));
    press(3007004);
    ASSERT_TRUE(playUntil([&] { return isShown({10000, 10000, 30000, 30000, 4007006}); }));
    look("road_found"); // nobody who is a friend already
}
