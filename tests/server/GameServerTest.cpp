#include "ServerTest.h"

#include "lib/CLocalTimer.h"
#include "player/GameDay.h"

TEST_F(ServerTest, ANewPlayerIsStillThereTheNextDay)
{
    const Identity account = signIn();
    PlainClient game = gameClient();
    const Identity player = login(game, account);
    ASSERT_GT(player.number, 0);
    const Answer before = load(game, player);
    EXPECT_EQ(before.payload.size(), 553U);
    EXPECT_EQ(before.in().text(5, 32), "Tester");
    EXPECT_EQ(game.received[29], 1) << "one hero to begin with";

    const std::string state = local->world.state();
    start();
    EXPECT_EQ(local->world.state(), state);
    EXPECT_EQ(local->world.find(player.number)->player.characters().GetCharacterCount(), 1);
}

TEST_F(ServerTest, AVeteranHasSeenTheWorld)
{
    start(server::Beginning::Veteran);
    const Identity account = signIn();
    PlainClient game = gameClient();
    const Identity player = login(game, account);
    load(game, player);
    const Player& veteran = local->world.find(player.number)->player;
    EXPECT_GE(veteran.characters().GetCharacterCount(), 20);
    EXPECT_GE(veteran.purse.level, 50);
    EXPECT_GE(veteran.mapProgress().getMapClearInfoSize(), 40);
    const std::string state = local->world.state();
    start();
    EXPECT_EQ(local->world.state(), state);
}

TEST_F(ServerTest, NobodyPlaysWithoutTheKeysOfTheSignIn)
{
    const Identity account = signIn();
    PlainClient game = gameClient();
    EXPECT_EQ(game.ask(2, obscured({account.number, account.key + 1}).i64(0), 3).in().u8(0), 0);
    const Identity player = login(game, account);

    PlainClient stranger = gameClient();
    stranger.send(8, obscured({player.number, player.key + 1}));
    EXPECT_TRUE(stranger.isHungUp());
}

TEST_F(ServerTest, ADayThatPassesIsReckonedOnce)
{
    std::time_t now = nextGameDayStart(std::time(nullptr)) + 60;
    CLocalTimer::setDeviceClock([&] { return now; });
    const Identity account = signIn();
    PlainClient game = gameClient();
    const Identity player = login(game, account);
    load(game, player);
    local->world.find(player.number)->player.gacha.freeCount = 0;

    now += kDaySeconds;
    load(game, player);
    load(game, player);
    game.ask(8, obscured(player), 31);
    EXPECT_EQ(game.received[33], 1);
    EXPECT_GT(local->world.find(player.number)->player.gacha.freeCount, 0);
    CLocalTimer::setDeviceClock(nullptr);
}
