/*
 * Loses requests or their answers at a local server and checks that both sides agree in the end.
 * orders() lists things to pay for, each with its request, a way to open the screen and a way to
 * order. outliveAll() hands them one by one to outlive(), which orders under a fault, lets goOn()
 * repair the connection, compares the player here with the one at the server and orders once more.
 * The remaining tests follow cases that need a course of their own, such as the tower, guilds,
 * attendance and purchases.
 */
#include "LiveKit.h"

#include "app/DesktopDevice.h"
#include "data/CharacterInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "data/TrialsTowerInfoMgr.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "game/system/adventure/TeamEntry.h"
#include "game/system/challenge/TowerLayer.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "lua/Utils.h"
#include "net/RequestIds.h"
#include "platform/JavaEvent.h"
#include "player/Player.h"
#include "sample/server/Mail.h"

// What was paid for is there in the end, it was paid for once, and the screen's buttons work again.
class LostAnswer : public LiveKit {
protected:
    // With Lost the server does its part but the answer never comes. CutOffAfterwards is the same,
    // and then the connection goes too. With CutOffBefore it breaks before the request is carried
    // out, so nothing has been paid.
    enum Fate { Lost, CutOffAfterwards, CutOffBefore };

    // open runs once and give twice, with time 0 under the fault and time 1 after the repair.
    // Where the first order uses up a button or a row, time leads to the next one.
    struct Order {
        const char* name;
        int request; // of several: the last one
        std::function<void()> open; // the screen, and what the player needs for it twice
        std::function<void(int time)> give; // by pressing
    };

    LostAnswer()
    {
        // The game's clock can be put forward through ahead, so long waits need no real time.
        CLocalTimer::setDeviceClock([this] { return std::time(nullptr) + ahead; });
    }
    ~LostAnswer() override
    {
        // The clock's function holds a pointer to this object and must be gone before the object
        // is.
        CLocalTimer::setDeviceClock(nullptr);
        setJavaSide(nullptr);
    }

    // A fault is written as its kind and the number of the request it waits for, such as
    // silence:381.
    void lose(const std::string& fault) { local->game.faults.add(server::Fault::parse(fault)); }
    void tryAgain()
    {
        ASSERT_TRUE(playUntilLate([this] { return popupName() == "popup_net_error"; }));
        press(22007003);
        play(2);
        EXPECT_EQ(popupName(), "");
    }
    void pressAtOnce(int tag) // without waiting for an answer
    {
        // The touches go straight to the dispatcher, past beforeTouch(), which would hold them
        // back until the answer is there. Frames of length 0 let the screen react without time
        // passing. If there is no such button, nothing happens.
        if (Node* button = findButton(layouts().getScene(), tag)) {
            engine::dispatcher().touchBegan(1, button->toWorld({button->width() / 2, button->height() / 2}));
            app->frame(0);
            engine::dispatcher().touchEnded(1, button->toWorld({button->width() / 2, button->height() / 2}));
            app->frame(0);
        }
    }
    template <class Condition>
    bool playUntilLate(Condition condition)
    {
        // Counts played seconds, not those on the wall clock: up to 20 calls of play(1), each made
        // of 20 long frames. A condition that holds at once costs no time, and one met in the last
        // second still counts, as it is asked again at the end.
        for (int second = 0; second < 20 && !condition(); ++second)
            play(1);
        return condition();
    }

    void both(const std::function<void(Player&)>& change)
    {
        // A change made by hand has to reach both sides. Otherwise expectTheSame() would report a
        // difference that the test itself has made.
        change(mine());
        change(theirs());
    }
    void openStore() // the platform's
    {
        app->createView("store", {16, 9}, false); // without one it isn't heard
        connectDesktopDevice();
    }
    void goTo(int scene, const char* param = nullptr)
    {
        layouts().openScene(scene, false, false, param);
        // A scene can be on top while it is still loading, so both are waited for. The time after
        // that is for what the screen asks on opening.
        ASSERT_TRUE(playUntil([scene] { return layouts().topSceneTag() == scene && !layouts().getIsAsyncLoad(); }));
        play(2);
    }
    void leavePopups()
    {
        // Under one popup there may be another, so back is pressed up to six times, with half a
        // second each for closing.
        for (int time = 0; time < 6 && popupName() != ""; ++time) {
            pressBack();
            play(0.5);
        }
        EXPECT_EQ(popupName(), "") << "a popup that can't be left";
    }

    void winTowerFloor()
    {
        // No battle is fought. A level is set, the popup of the battle is opened and left, and a
        // victory is reported directly. The enemies in the report come from the server's own list
        // for the floor, so that both speak of the same battle. At the end the layer is told by
        // hand that it has been entered again, as no battle scene was there to return from.
        hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
        play(1);
        press(2007004);
        pressBack();
        TowerBattleResult won;
        won.isWin = true;
        for (std::size_t place = 0; place < kDeckSize; ++place)
            won.enemyIds[place] = theirs().tower.enemies[TowerLayer::getCurFloor()].characters[place].id;
        hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_ATTACK_RESULT(won);
        play(1);
        layer().notifyEnter(true);
    }

    void goOn(Fate fate)
    {
        if (fate == Lost) {
            // Here the game has to notice the silence by itself and offer another try. If no
            // message comes within 20 played seconds, that alone is no failure; the comparisons
            // afterwards decide.
            if (playUntilLate([this] { return popupName() == "popup_net_error"; }))
                press(22007003);
        } else {
            // The connection is ended at once instead of waiting for the game to notice, and the
            // button in the message connects again.
            hub->Network_GiveUp();
            ASSERT_EQ(popupName(), "gameserver_ConnectFail.xml");
            press(22007002);
        }
        play(3);
    }
    void outlive(Fate fate, const Order& order)
    {
        // A plain screen comes first, so that the order before leaves no open screen behind.
        open<AbsLayer, SCENE_SYSTEM>();
        order.open();
        const Belongings atFirst = belongings(theirs());
        // The fault is set only after open(), so that nothing sent while the screen is prepared
        // can use it up.
        lose((fate == CutOffBefore ? "hangup:" : "silence:") + std::to_string(order.request));
        order.give(0);
        play(0.5);
        // A fault that is still waiting shows that its request never reached the server, and then
        // the rest would prove nothing.
        ASSERT_EQ(local->game.faults.takeForPacket(static_cast<std::uint16_t>(order.request)).kind, server::Fault::None)
            << "nothing was ordered";
        const Belongings paid = belongings(theirs());
        EXPECT_TRUE(fate == CutOffBefore || paid != atFirst) << "the order was refused";
        goOn(fate);
        // After the repair the server must still hold what it held when the order was paid; a
        // second payment would show up as a changed line. With CutOffBefore the first payment may
        // come only now, so there is nothing to compare with.
        EXPECT_EQ(fate == CutOffBefore ? "" : onlyIn(belongings(theirs()), paid), "") << "paid twice";
        expectTheSame();

        leavePopups();
        // The second order meets no fault. It has to change something at the server, which shows
        // that the buttons react and that the order still goes through.
        const Belongings before = belongings(theirs());
        order.give(1);
        EXPECT_TRUE(playUntilLate([&] { return belongings(theirs()) != before; })) << "the screen is dead";
        play(2);
        expectTheSame();
    }
    std::vector<Order> orders();
    void outliveAll(Fate fate);

    int ahead = 0; // seconds
};

std::vector<LostAnswer::Order> LostAnswer::orders()
{
    constexpr int hero = 9;
    const auto ok = [this] { press(ui::kPopupOk); };
    const auto openHeroes = [this] {
        // Several orders share this hero, and each changes him. So he is put back to the same
        // grade, star, skill and empty gear on both sides, and gets new stones each time.
        both([](Player& player) {
            ST_Character& grown = *player.GetCharacter(hero);
            grown.star = 4;
            grown.reinforcementRank = 5;
            grown.skillLevels[0] = 1;
            std::ranges::fill(grown.equips, ST_EquipItem{});
            player.grant(POINT_ITEM, 900, player.GetCharacterInfoMgr()->GetCharacterInfo(hero)->slSoulUniqueNumber);
        });
        goTo(SCENE_CHARACTER_LIST);
    };
    const auto showHero = [this] {
        layer<CharacterListLayer>().showCharacterInfoPopup(hero);
        play(1);
    };
    const auto openForge = [this] {
        both([](Player& player) {
            ST_Character& smithy = *player.GetCharacter(hero);
            smithy.star = 5;
            smithy.reinforcementRank = 10;
            smithy.weaponLevel = 2;
            // Each slot gets the piece that the game names for this hero, so there is gear to
            // improve.
            for (int slot = 0; slot < kEquipSlots; ++slot) {
                int item = 0;
                player.ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(hero, slot, item);
                smithy.equips[slot] = {item, 0};
            }
        });
        goTo(SCENE_FORGE);
    };
    const auto chooseSmithy = [this] {
        press(2007002);
        pressInRow({550000}, 0, 5007002);
        play(1);
    };
    const auto openShop = [this] {
        goTo(SCENE_STORE, "0");
        // Such a popup can be followed by another, and while one is open it would be in the way of
        // the presses meant for the goods.
        while (popupName() == "PopupCellItem.xml") {
            press(22007012); // junk
            play(1);
        }
    };
    const auto openKitchen = [this] {
        // Both sides start over with the kitchen, so that an earlier order's food doesn't get in
        // the way of the next one.
        both([](Player& player) { player.restaurantFood().Init(); });
        goTo(SCENE_RESTAURANT);
    };
    const auto openRecipe = [this](int food) {
        press(2007002);
        pressInRow({10000, 550000}, food, 22007002);
    };
    // The argument is the row of the recipe. Where cook itself serves as give, it receives the
    // time, so the first order makes the dish in row 0 and the second the one in row 1.
    const auto cook = [this, openRecipe](int food) {
        openRecipe(food);
        press(22007008);
        press(22007904);
    };
    const auto joinGuild = [this] {
        // More than one order needs the guild, but the player stays a member between them, so it
        // is founded only once. Its data is asked for each time.
        if (!mine().isGuildMember())
            hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
        play();
        hub->ZYRPlayer_PACKET_REQ_GUILD_DATA();
        play();
    };
    // The helpers are captured by value because they are locals of orders(), while the returned
    // functions are called after it has ended. References to them would dangle.
    return {
        {"a hero's grade", request::ReinforceHeroQuickly, openHeroes,
            [=, this](int) {
                showHero();
                press(5007003);
                play();
                press(22007904);
            }},
        {"a hero's star", request::EvolveHero, openHeroes,
            [=, this](int) {
                showHero();
                press(5007004);
                play();
                if (popupName() != CharacterListLayer::kInfoPopup)
                    ok();
            }},
        {"a hero's skill", request::RaiseSkills, openHeroes,
            [=, this](int) {
                showHero();
                pressInRow({40000, 510000}, 0, 4007002);
                // Leaving the popup belongs to the order: the raised skill is paid when the player
                // moves on from the hero.
                pressBack();
            }},
        {"a summon", request::Summon, [this] { goTo(SCENE_GACHA); },
            [=, this](int) {
                press(4007002);
                if (popupName() != "") // no free one is left
                    ok();
            }},
        {"goods", request::BuyGoods, openShop,
            [this](int time) {
                // The first order buys at button 3007002 and the second at 3007003, so the second
                // doesn't depend on goods that are already sold.
                pressInRow({10000, 10000, 500000}, 0, 3007002 + time);
                press(22007008);
            }},
        {"new goods", request::RefreshShop, openShop,
            [=, this](int) {
                press(4007002);
                ok();
            }},
        {"a thing of pieces", request::ComposeItem, [this] { goTo(SCENE_PIECE); },
            [=, this](int) {
                press(3007002);
                press(4007003);
                ok();
            }},
        {"better gear", request::ReinforceEquipmentEnd, openForge,
            [=, this](int) {
                play(4); // the smith is deaf while he works
                chooseSmithy();
                press(3007002);
                pressInRow({10000, 10000, 10000, 40000, 500000}, 0, 4007002);
                press(2007003);
            }},
        {"molten stones", request::DivideSoulStonesEnd, openForge,
            [=, this](int) {
                play(4);
                press(2007006);
                pressInRow({10000, 10000, 20000, 40000, 500000}, 0, 4007002);
                press(2007009);
                ok();
            }},
        {"a better weapon", request::UpgradeWeapon, openForge,
            [=, this](int) {
                play(4);
                press(2007007);
                chooseSmithy();
                pressInRow({10000, 10000, 30000, 40000, 500000}, 0, 4007002);
                press(2007011);
                ok();
            }},
        {"a sweep", request::ClearMap,
            [this] {
                // The scene's parameter is a plain pointer, here to a local object. It stays valid
                // while the scene loads, since goTo() returns only after that.
                const MapInfoEnterParam stage = stageOfItemSource(7);
                goTo(SCENE_MAP_INFO, reinterpret_cast<const char*>(&stage));
            },
            [=, this](int) {
                press(2007004);
                if (popupName() != "")
                    ok();
            }},
        {"an ingredient", request::AddIngredient, openKitchen,
            [=, this](int time) {
                openRecipe(1);
                press(22007002 + time);
                press(22007007);
            }},
        {"a dish", request::CookQuickly, openKitchen, cook},
        {"a meal", request::ReceiveFood,
            [=, this] {
                // Two dishes are cooked in advance, one for each time that a meal is received. The
                // popups are left after each, so the next recipe can be opened.
                openKitchen();
                for (const int food : {0, 1}) {
                    cook(food);
                    play(1);
                    leavePopups();
                }
                // The clock jumps by the cooking time instead of waiting for it. ahead is not
                // taken back, so the orders after this one run at the later time too.
                ahead += mine().GetRestaurantFoodInfoMgr()->GetRestaurantFoodInfo(2)->completeSeconds;
                play(2);
            },
            [=, this](int) {
                press(2007002);
                press(22007003);
                ok();
            }},
        {"a trade", request::ExchangeEnd, openKitchen,
            [=, this](int) {
                press(2007004);
                ASSERT_TRUE(playUntil([this] { return popupName() == "RestaurantExchangePopup.xml"; }));
                press(22007006);
                pressInRow({10000, 560000}, 0, 22007002);
                for (int i = 0; i < 10; ++i) // of two kinds
                    for (const int kind : {22007002, 22007004})
                        pressInRow({550000}, 0, kind);
                press(22007010);
                pressInRow({10000, 560000}, 0, 22007004);
                ok();
            }},
        {"a gift", request::ReceiveGift,
            [this] {
                // One gift for each of the two orders, put directly into the mail at the server
                // before the mailbox is opened.
                for (const int crystals : {5, 7})
                    server::sendGift(*local->world.find(mine().profile.uniqueNumber), server::GIFT_OF_WAR, 0,
                        {{POINT_CRYSTAL, crystals, 0}});
                goTo(SCENE_MAIL_BOX);
            },
            [this](int) {
                pressInRow({10000, 10000, 10000, 500000}, 0, 3007002);
            }},
        {"a tower's chest", request::RewardTower, [this] { goTo(SCENE_TOWER); }, [this](int) { winTowerFloor(); }},
        {"a chapter's reward", request::RewardChapter, [this] { goTo(SCENE_MAP); },
            [this](int) {
                constexpr int claim = 6007010, nextChapter = 6007004;
                // Walks on until a chapter shows the button for its reward, at most 12 steps. The
                // second order finds the next such chapter in the same way.
                for (int chapter = 0; chapter < 12 && !findButton(layouts().getScene(), claim); ++chapter)
                    press(nextChapter);
                press(claim);
            }},
        {"a guild's house", request::ReinforceGuild,
            [=, this] {
                joinGuild();
                goTo(SCENE_GUILD_MAIN);
            },
            [=, this](int time) {
                press(2007012);
                pressInRow({620000}, time, 22007002);
                ok();
            }},
        {"a raid's help", request::UseRaidHelp,
            [=, this] {
                joinGuild();
                hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_OPEN(1);
                play();
                goTo(SCENE_GUILD_RAID, "0");
            },
            [=, this](int time) {
                press(3007003 + time);
                ok();
            }},
        {"crystals from the store", request::ReportPurchase,
            [this] {
                openStore();
                goTo(SCENE_SYSTEM);
            },
            [this](int) {
                layer().makeChargeCrystalPopup("Normal");
                play(1);
                pressInRow({10000, 560000}, 0, 22007002);
            }},
    };
}

void LostAnswer::outliveAll(Fate fate)
{
    // All orders share one sign-in, so what one leaves behind is there for the next. An ASSERT
    // that fails in outlive() ends just that order, and the trace names it.
    signIn();
    for (const Order& order : orders()) {
        SCOPED_TRACE(order.name);
        outlive(fate, order);
    }
}

TEST_F(LostAnswer, IsMadeUpFor)
{
    outliveAll(Lost);
}
TEST_F(LostAnswer, IsMadeUpForAfterAnOutage)
{
    outliveAll(CutOffAfterwards);
}
TEST_F(LostAnswer, IsNotPaidForWhenTheRequestIsLostToo)
{
    outliveAll(CutOffBefore);
}

TEST_F(LostAnswer, HalfOfAPlayerIsLoadedAgain)
{
    signIn();
    goTo(SCENE_GACHA);
    // Request 8 is the data load sent in the next line. It is disturbed halfway, and the player
    // must be complete again without any press.
    lose("half:8");
    hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    play(3);
    expectTheSame();
    leavePopups();
}

TEST_F(LostAnswer, TheRuinsAskForTheirLimitsAgain)
{
    signIn();
    lose("silence:381");
    layouts().openScene(SCENE_HISTORIC_SITE, false, false);
    tryAgain();
    // A count left above zero would mean that the game still waits for an answer, and
    // beforeTouch() would delay later presses.
    EXPECT_EQ(hub->getNetDelayedCmd(), 0);
    EXPECT_EQ(hub->getCntNetWaitRetry(), 0);
}

TEST_F(LostAnswer, AHiredClimberIsPaidOnce)
{
    constexpr int start = 4007002;
    signIn();
    hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
    play();
    for (const std::int64_t lender : {7, 8, 10}) // nobody lends to the same player twice a day
        local->world.guilds.Register_GuildMercenaryData(
            mine().guild.uniqueNumber, lender, {*theirs().GetCharacter(1), 1, 0});
    // Each fate uses up one of the three lenders, and the tower is set up anew in every round.
    for (const Fate fate : {Lost, CutOffAfterwards, CutOffBefore}) {
        SCOPED_TRACE(fate);
        hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
        play();
        open<AbsLayer, SCENE_SYSTEM>();
        goTo(SCENE_TOWER);
        // The team is saved before the team screen opens, so that the screen starts with these
        // heroes.
        CTeamSetMgr::save(BATTLE_TOWER, {9, 2, 4, 5});
        press(2007004);
        press(22007007);
        ASSERT_TRUE(playUntil([] { return !layouts().getIsAsyncLoad(); }));
        play(1.5);
        press(2007007);
        play(1);
        pressInRow({10000, 10000, 10000, 500000}, 0, 3007005);
        const int money = theirs().purse.gameMoney;
        lose(fate == CutOffBefore ? "hangup:167" : "silence:167");
        press(start);
        press(ui::kPopupOk);
        play(0.5);
        const int left = theirs().purse.gameMoney;
        // Money has gone at the server unless the request was cut off before it was carried out.
        // What is left now is the measure for the second try below.
        EXPECT_EQ(left < money, fate != CutOffBefore);
        goOn(fate);
        EXPECT_EQ(popupName(), "");
        press(start);
        EXPECT_EQ(textAt({9002}) == "0", fate != CutOffBefore) << "he is hired already";
        press(ui::kPopupOk);
        ASSERT_TRUE(playUntilLate([this] { return hub->getIsInLuaBattle(); }));
        // The second start may cost something only if the first payment never happened. After Lost
        // and CutOffAfterwards the price shown is 0 and the money stays the same.
        EXPECT_EQ(theirs().purse.gameMoney < left, fate == CutOffBefore);
        expectTheSame();
        Utils::sendErrorLog("no battle", false);
        play(1);
        press(ui::kPopupOk);
        play(1);
        // Puts the tower's state back, so that the next fate can choose a level again.
        hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_INIT();
        play(1);
    }
}

// Another keeper and another top reward are paid once, however often the player presses.
TEST_F(LostAnswer, ASecondPressInTheTowerPaysNothing)
{
    signIn();
    layouts().openScene(SCENE_TOWER, false, false);
    play(2);
    press(2007004);
    // Presses the button and the confirmation twice without waiting, so the second pair comes
    // while the first answer may still be on its way. Both sides must then have the same crystals.
    const auto pressTwice = [this](int opener) {
        for (int time = 0; time < 2; ++time) {
            pressAtOnce(opener);
            pressAtOnce(22007002);
        }
        play(2);
        EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
    };
    const int price = CInfoMgr::GetInstance()->GetLastInfos()->trialsTower->GetTrialsTowerFixedRewardInitPrice(1);
    int crystals = mine().purse.crystals;
    pressTwice(22007006);
    // Exactly one price is gone; a second payment would leave crystals - 2 * price.
    EXPECT_EQ(mine().purse.crystals, crystals - price);
    press(22007002); // the level
    press(22007002);
    play(2);
    press(2007004);
    // Read again, since the first purchase has already lowered the crystals. The next check is
    // about the second price alone.
    crystals = mine().purse.crystals;
    pressTwice(22007008);
    EXPECT_EQ(mine().purse.crystals,
        crystals - CInfoMgr::GetInstance()->GetLastInfos()->trialsTower->GetTrialsTowerDeckInitPriceInfo(0));
}

TEST_F(LostAnswer, AChestIsOpenedForWhoPressesOn)
{
    signIn();
    goTo(SCENE_TOWER);
    winTowerFloor();
    // press() would first wait for the answer about the chest. Pressed at once, the button leaves
    // the tower while the reward may still be open.
    pressAtOnce(4007003); // the shop
    play(2);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_STORE);
    layouts().CloseScene(false, 1);
    play(3);
    // The chest must be counted once at the server although the screen was left early.
    EXPECT_EQ(theirs().tower.receivedRewards, 1);
    expectTheSame();
    leavePopups();
    press(2007004);
    EXPECT_EQ(popupName(), "PopupTowerAttack.xml");
    EXPECT_TRUE(isShown({20000, 22007007}) || isShown({22007006})) << "the next floor can be fought for";
}

// Also what no screen waits for.
TEST_F(LostAnswer, IsKnownWhenTheConnectionHasComeBackByItself)
{
    signIn();
    goTo(SCENE_SYSTEM);
    // The order matters: leaving a guild changes something only after the entry before it has
    // joined one.
    const struct {
        int request;
        std::function<void()> give;
    } cases[] = {
        {request::RewardAttendance, [this] { hub->ZYRPlayer_PACKET_REQ_DAILYBONUS_RECEIVE(1); }},
        {request::ChangeProfileImage, [this] { hub->ZYRPlayer_PACKET_REQ_PROFILE_IMAGE_CHANGE(2); }},
        {request::RedeemCoupon, [this] { hub->ZYRPlayer_PACKET_REQ_REDEEMCODE_RECEIVE("WELCOME"); }},
        {request::JoinGuild, [this] { hub->ZYRPlayer_PACKET_REQ_GUILD_JOIN(3); }},
        {request::LeaveGuild, [this] { hub->ZYRPlayer_PACKET_REQ_GUILD_WITHDRAWL(); }},
    };
    // Just the fields that these requests change, so that one comparison serves all cases.
    const auto known = [](const Player& player) {
        return std::tuple(player.attendance.day, player.profile.profileImage, player.purse.crystals,
            std::int64_t{player.guild.uniqueNumber});
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.request);
        const auto before = known(theirs());
        lose("half:" + std::to_string(c.request));
        c.give();
        play(1);
        // Without a change at the server there would be nothing for the player here to catch up
        // on, and the last check would pass for no reason.
        EXPECT_NE(known(theirs()), before) << "nothing was ordered";
        hub->Network_Send_Heartbeat();
        goOn(Lost);
        EXPECT_EQ(known(mine()), known(theirs()));
    }
}

TEST_F(LostAnswer, AttendanceIsKnownAgain)
{
    signIn();
    goTo(SCENE_SYSTEM);
    goTo(SCENE_DAILY_ATTEND);
    lose("silence:89");
    Node* today = ui::find(ui::rowContent(dynamic_cast<engine::TableView*>(at({500000}))->cell(0)), {10000, 3007002});
    touch(today->toWorld({today->width() / 2, today->height() / 2}));
    play(0.5);
    // The server has counted the day although its answer is lost. After the repair the player here
    // must show 1 as well, and the comparison at the end would find a bonus that was given on one
    // side only.
    ASSERT_EQ(theirs().attendance.day, 1);
    goOn(Lost);
    EXPECT_EQ(mine().attendance.day, 1);
    expectTheSame();
}

TEST_F(LostAnswer, ATowersLevelIsChosenOnce)
{
    signIn();
    goTo(SCENE_TOWER);
    press(2007004);
    lose("silence:173");
    press(22007002);
    press(22007002); // sure
    goOn(Lost);
    leavePopups();
    press(2007004);
    // The popup of the battle, not the choice of a level, shows that the game knows the choice
    // already made.
    EXPECT_EQ(popupName(), "PopupTowerAttack.xml");
}

TEST_F(LostAnswer, AGuildIsJoinedOnce)
{
    signIn();
    goTo(SCENE_GUILD);
    press(2007002);
    play(2);
    lose("silence:230");
    // A row of the guild list. The name hides the kit's open() for the rest of this test.
    constexpr int open = 2;
    pressInRow({550000}, open, 22007002);
    play(1);
    press(22007002);
    play(1);
    // The server has let the player in before the repair begins, so only the news of it is missing
    // here.
    ASSERT_TRUE(theirs().isGuildMember());
    goOn(Lost);
    EXPECT_TRUE(mine().isGuildMember());
}

// The store keeps both until they are credited, also where the screen itself has much to ask after a data load.
TEST_F(LostAnswer, PurchasesWithoutAConnectionAreMadeUpFor)
{
    signIn();
    openStore();
    goTo(SCENE_STORE, "0");
    leavePopups();
    layer().makeChargeCrystalPopup("Normal");
    play(1);
    // Taken from the server before the connection goes, as the starting point for both purchases.
    const int points = theirs().purse.chargedCrystals;
    hub->Network_GiveUp();
    // Both purchases are made while there is no connection, so neither can be credited before the
    // player connects again.
    for (const char* product : {"kelda.crystal.1", "kelda.crystal.2"}) {
        hub->SetPurchaseProductId(product);
        layer().buyCrystal();
        play(0.1);
    }
    press(22007002); // connect again
    // The two products are worth 60 together. The test asks for exactly that sum, so one that is
    // missing or credited twice fails the checks below.
    playUntilLate([&] { return theirs().purse.chargedCrystals == points + 60; });
    play(1);
    EXPECT_EQ(theirs().purse.chargedCrystals, points + 60);
    EXPECT_EQ(mine().purse.chargedCrystals, points + 60);
    expectTheSame();
}
