/*
 * Plays against the local server with plain clients that send numbered packets and read the
 * replies at byte offsets. Apart from the test of the damaged state file, each test signs in and
 * logs a player in before its own requests, then checks the replies against the server's record of
 * that player. Several tests keep the world's state, call start() and expect the same from the
 * state file. start() destroys the old server, so clients and references taken before it are not
 * used afterwards.
 */
#include "ServerTest.h"

#include "data/StoreRecords.h"
#include "lib/CLocalTimer.h"
#include "player/GameDay.h"
#include "sample/server/Guilds.h"
#include "sample/server/StateFile.h"

#include <random>

// Creating the player is part of login(): a new account has none yet, so it asks for one named
// "Tester", the name that the reply to the load must carry.
TEST_F(ServerTest, ANewPlayerIsStillThereTheNextDay)
{
    const Identity account = signIn();
    PlainClient game = gameClient();
    const Identity player = login(game, account);
    ASSERT_GT(player.number, 0);
    const Answer before = load(game, player);
    EXPECT_EQ(before.payload.size(), 553U);
    EXPECT_EQ(before.in().text(5, 32), "Tester");
    // load() waits for packet 31 and counts what it skips on the way, which is how the hero
    // packets with id 29 end up in received.
    EXPECT_EQ(game.received[29], 1) << "one hero to begin with";

    // A copy, because start() destroys this world and builds the next one from the state file.
    const std::string state = local->world.state();
    start();
    EXPECT_TRUE(local->world.state() == state);
    EXPECT_EQ(local->world.find(player.number)->player.characters().GetCharacterCount(), 1);
}

TEST_F(ServerTest, AVeteranHasSeenTheWorld)
{
    // The fixture has already started a newcomer's world. It is replaced before anybody signs in,
    // so the player is created under the veteran's beginning.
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
    EXPECT_TRUE(local->world.state() == state);
}

// Changes one byte of a good state file, once in each of two places. The server must then keep the
// bad file under another name and come up with a world as large as an untouched one.
TEST_F(ServerTest, ADamagedStateIsPutAsideAndTheWorldBeginsAnew)
{
    // The size of a world without players. It is the measure for the new world below, and it also
    // locates the state within the file: whole.size() - size is what precedes it.
    const std::size_t size = local->world.state().size();
    local.reset();
    const std::string whole = folder.read("state");
    server::StateWriter guilds;
    guilds.value(server::kFirstOwnGuild); // the last one's number
    guilds.value(static_cast<std::uint32_t>(server::kOldGuilds));
    const struct {
        const char* name;
        // The ladder is found by counting back from the end of the file, the guilds by searching
        // for the two values written above, so neither position depends on a fixed offset into the
        // whole file.
        std::size_t at;
    } cases[] = {{"length of a ladder", whole.size() - size + 7}, {"last guild", whole.find(guilds.bytes()) + 6}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        std::string damaged = whole;
        damaged.at(each.at) = 1;
        // Closed before the write. start() would close the old server only afterwards, and
        // whatever that one still saved would replace the damaged bytes.
        local.reset();
        folder.write("state", damaged);
        start();
        EXPECT_TRUE(folder.read("state.unreadable") == damaged);
        EXPECT_EQ(local->world.state().size(), size);
    }
}

// A key that is off by one is refused in two ways: the login gets a reply whose first byte is 0,
// while a load under a wrong player key ends the connection.
TEST_F(ServerTest, NobodyPlaysWithoutTheKeysOfTheSignIn)
{
    const Identity account = signIn();
    PlainClient game = gameClient();
    EXPECT_EQ(game.ask(2, obscured({account.number, account.key + 1}).i64(0), 3).in().u8(0), 0);
    // The same connection may try again with the right key after the refusal.
    const Identity player = login(game, account);

    PlainClient stranger = gameClient();
    stranger.send(8, obscured({player.number, player.key + 1}));
    EXPECT_TRUE(stranger.isHungUp());
}

TEST_F(ServerTest, ADayThatPassesIsReckonedOnce)
{
    // One minute into a game day. Adding kDaySeconds then lands one minute into the following day,
    // so exactly one change of day lies between the loads, whatever the hour of the test run.
    std::time_t now = nextGameDayStart(std::time(nullptr)) + 60;
    CLocalTimer::setDeviceClock([&] { return now; });
    const Identity account = signIn();
    PlainClient game = gameClient();
    const Identity player = login(game, account);
    load(game, player);
    // Emptied by hand, so that a count above zero at the end can only come from the new day.
    local->world.find(player.number)->player.gacha.freeCount = 0;

    now += kDaySeconds;
    load(game, player);
    load(game, player);
    // A third load on the new day. received covers the whole connection, so the single packet 33
    // is counted over all four loads, including the one before the day changed.
    game.ask(8, obscured(player), 31);
    EXPECT_EQ(game.received[33], 1);
    EXPECT_GT(local->world.find(player.number)->player.gacha.freeCount, 0);
    // The clock reads a local variable by reference and has to go before the function returns. An
    // ASSERT above would return early and leave it installed, hence the EXPECTs.
    CLocalTimer::setDeviceClock(nullptr);
}

namespace {

constexpr HeroIds kTeam{9, 2, 1, 4, 5};

}

TEST_F(ServerTest, TheLeagueIsClimbedByWinning)
{
    start(server::Beginning::Veteran);
    PlainClient game = gameClient();
    const Identity me = play(game);
    EXPECT_EQ(game.ask(457, as(me).u8(1), 458).in().i32(0), 50005) << "no deck yet";
    // Setting the deck is what enters the player into the league; the rank in this reply is the
    // starting point for the climb.
    const int rank = game.ask(455, as(me).u8(1).put(kTeam), 456).in().i32(5);
    const Answer enemies = game.ask(457, as(me).u8(1), 458);
    ASSERT_GT(enemies.in().u8(5), 0);
    // The first enemy's record begins at byte 30 and his rank lies 47 bytes into it, at byte 77.
    const std::int64_t enemy = enemies.in().i64(30);
    const int enemyRank = enemies.in().i32(30 + 47);
    // A smaller number is a better rank. Against a lower enemy the victory would have no rank to
    // win, and the check for enemyRank below would prove nothing.
    ASSERT_LT(enemyRank, rank);

    const Answer battle = game.ask(459, as(me).u8(1).put(kTeam).i64(enemy).i32(enemyRank), 460);
    ASSERT_EQ(battle.in().i32(0), 1);
    // The report repeats the enemy and rank from the list and the battle's number from the entry
    // reply. Sending the identical report twice shows that the server closes the battle with the
    // first one.
    const PacketWriter victory =
        as(me).u8(1).u8(1).i64(0).i64(enemy).i32(enemyRank).i64(battle.in().i64(4)).i32(60).text("lamp", 7);
    const Answer end = game.ask(461, victory, 462);
    EXPECT_EQ(end.in().i32(0), 1);
    EXPECT_EQ(end.in().i32(5), enemyRank);
    EXPECT_NE(game.ask(461, victory, 462).in().i32(0), 1) << "a battle ends once";
    EXPECT_EQ(game.ask(464, as(me).u8(1), 466).in().u8(1), 1);
    EXPECT_EQ(owned(me).pvp.leagues[0].currentRank, enemyRank);
}

TEST_F(ServerTest, TheTowerIsClimbedFloorByFloor)
{
    start(server::Beginning::Veteran);
    PlainClient game = gameClient();
    const Identity me = play(game);
    EXPECT_EQ(game.ask(161, as(me), 162).in().u8(5), 0) << "no level chosen";
    EXPECT_EQ(game.ask(173, as(me).u8(1), 174).in().i32(0), 1);
    EXPECT_NE(game.ask(171, as(me).u8(0), 172).in().i32(0), 1) << "no reward before the battle";

    // The enemies are read from the server's own record, because the report has to name the heroes
    // that stand on this floor.
    const auto& holder = owned(me).tower.enemies[0];
    PacketWriter victory = as(me);
    victory.u8(0).u8(1).put(kTeam);
    for (int i = 0; i < kDeckSize; ++i)
        victory.put(ST_CharacterBattleStatus{500, 100, 1});
    for (const ST_Character& hero : holder.characters)
        victory.i32(hero.id);
    victory.zeros(5 * 10 + 9);
    EXPECT_EQ(game.ask(169, victory, 170).in().i32(0), 1);
    // Taken as a number before the reward is fetched, since the purse itself changes with the next
    // request.
    const int medals = owned(me).purse.towerMedals;
    EXPECT_EQ(game.ask(171, as(me).u8(0), 172).in().i32(0), 1);
    EXPECT_GT(owned(me).purse.towerMedals, medals);
    // Floors count from 0: the battle was reported for floor 0, so the tower now stands at 1.
    EXPECT_EQ(game.ask(161, as(me), 162).in().u8(6), 1) << "the next floor";

    const std::string state = local->world.state();
    start();
    EXPECT_TRUE(local->world.state() == state);
}

// The whole way into a guild: the master founds it, the friend applies, the master sees one
// request and accepts it, and the friend is told by packet 341 without having asked.
TEST_F(ServerTest, AGuildForTwo)
{
    start(server::Beginning::Veteran);
    PlainClient first = gameClient();
    PlainClient second = gameClient();
    const Identity master = play(first);
    const Identity friendly = play(second);
    const PacketWriter founding =
        as(master).i16(60).u8(GUILD_JOIN_BY_REQUEST).text("Night Owls", 32).put(EmblemIds{20001, 21003, 22004});
    ASSERT_EQ(first.ask(220, founding, 221).in().i32(0), 1);
    const std::int64_t guild = owned(master).guild.uniqueNumber;

    EXPECT_EQ(second.ask(232, as(friendly).i64(guild), 233).in().i32(0), 1);
    EXPECT_EQ(first.ask(234, as(master), 236).in().u8(0), 1);
    EXPECT_EQ(first.ask(238, as(master).i64(friendly.number), 239).in().i32(0), 1);
    EXPECT_EQ(first.ask(254, as(master).i64(guild), 256).in().u8(0), 2);
    EXPECT_EQ(second.waitFor(341).in().u8(0), 4) << "he is in";

    // A chat line laid out by hand: 1 byte of kind, 4 zeros, 8 of number and 32 of name put the
    // text at byte 45. Its 451 bytes and the 40 zeros make 536, the length sent below.
    PacketWriter words;
    words.u8(3).zeros(4).i64(master.number).text("Tester", 32).text("Hoot", 451).zeros(40);
    first.send(340, as(master).raw(words.data(), 536));
    EXPECT_EQ(second.waitFor(341).in().text(45, 451), "Hoot");
    EXPECT_EQ(second.ask(336, as(friendly), 338).in().u8(0), 1);

    // Both the guild's list and the friend's own record must come back, as membership is kept on
    // either side.
    start();
    EXPECT_EQ(local->world.guilds.FindGuild(guild)->GetGuildMemberNum(), 2);
    EXPECT_EQ(owned(friendly).guild.uniqueNumber, guild);
}

TEST_F(ServerTest, MailIsTakenOnce)
{
    PlainClient game = gameClient();
    const Identity me = play(game);
    const Answer gifts = game.ask(96, PacketWriter().u8(2).i64(me.number).i64(me.key), 99);
    ASSERT_EQ(gifts.in().u8(0), 1);
    const int crystals = owned(me).purse.crystals;
    // The list starts with a count byte, so the number of the first mail is at byte 1. The same
    // request is sent twice, and the second one must find nothing to take.
    const PacketWriter take = as(me).i64(gifts.in().i64(1)).u8(0);
    EXPECT_EQ(game.ask(105, take, 106).in().i32(0), 1);
    EXPECT_GT(owned(me).purse.crystals, crystals);
    EXPECT_NE(game.ask(105, take, 106).in().i32(0), 1);
}

TEST_F(ServerTest, AReviewIsPaidOnceWithWordsThatThePlayerUnderstands)
{
    PlainClient game = gameClient();
    const Identity me = play(game);
    // Both requests are answered with 1, but only one gift may result: the list below holds two,
    // one of which was there from the beginning.
    for (int review = 0; review < 2; ++review)
        EXPECT_EQ(game.ask(360, as(me), 361).in().i32(0), 1);
    struct Case {
        std::uint8_t language;
        const char* thanks;
    };
    // The same gift is listed once in each language. Its text therefore has to follow the language
    // of the request, not that of the moment when the gift was made.
    for (const Case& c : {Case{1, "평가를 남겨 주셔서 감사합니다!"}, Case{2, "Thank you for your review!"}}) {
        const Answer list = game.ask(96, PacketWriter().u8(c.language).i64(me.number).i64(me.key), 99);
        const auto gifts = list.in().records<ST_MailBoxGift>(0, 1, 100);
        ASSERT_EQ(gifts.size(), 2U) << "one from the beginning";
        EXPECT_STREQ(gifts[1].text, c.thanks);
        EXPECT_EQ(int{gifts[1].points[0].value}, 50);
    }
}

TEST_F(ServerTest, AReceiptIsCreditedOnce)
{
    PlainClient first = gameClient();
    const Identity me = play(first);
    // Opens a new connection for each report, so a known receipt must be remembered by the server
    // beyond the connection that brought it.
    const auto report = [&](const char* receipt) {
        PlainClient game = gameClient();
        const PacketWriter purchase = as(me).text("kelda.package.start", 64).u8(1).text(receipt, 512).zeros(6988);
        return game.ask(121, purchase, 122).in().i32(0);
    };
    const auto& gifts = local->world.find(me.number)->gifts;
    const std::size_t before = gifts.size();
    // The packages are totals since the start, not gains: "first" leaves the total at 1 the second
    // time and at 2 the third time. An empty receipt is never taken for known, so two of them
    // raise the total from 2 to 4.
    const struct {
        const char* receipt;
        int result;
        std::size_t packages;
    } cases[] = {{"first", PURCHASE_CREDITED, 1}, {"first", PURCHASE_KNOWN, 1}, {"second", PURCHASE_CREDITED, 2},
        {"first", PURCHASE_KNOWN, 2}, {"", PURCHASE_CREDITED, 3}, {"", PURCHASE_CREDITED, 4}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.receipt);
        EXPECT_EQ(report(each.receipt), each.result);
        EXPECT_EQ(gifts.size(), before + each.packages);
    }

    start();
    EXPECT_EQ(report("first"), PURCHASE_KNOWN) << "also after a night";
}

// No request, however it is filled, takes the server down or leaves a player who can't be loaded.
TEST_F(ServerTest, NonsenseFromAPlayerHarmsNobody)
{
    start(server::Beginning::Veteran);
    PlainClient game = gameClient();
    const Identity me = play(game);
    // A fixed seed, so that a failing run can be repeated with the same requests.
    std::mt19937 chance(7);
    for (int round = 0; round < 4000; ++round) {
        // Ids from 9 to 618; the sign-in and load requests below 9 are left out.
        const auto id = static_cast<std::uint16_t>(9 + chance() % 610);
        if (id == 413)
            continue; // leaves for good
        // A valid identity comes first, so the request isn't turned away for its key and the
        // nonsense behind it gets read.
        PacketWriter nonsense = as(me);
        // Up to 89 bytes. About a third are arbitrary, the others lie between 0 and 9, where they
        // can pass for counts, kinds and slots and so get further into the handling.
        for (std::size_t left = chance() % 90; left > 0; --left)
            nonsense.u8(static_cast<std::uint8_t>(chance() % 3 == 0 ? chance() : chance() % 10));
        game.send(id, nonsense);
        // send() doesn't run the server. Waiting for a reply now and then lets it work through
        // what has piled up, and shows that it still answers.
        if (round % 50 == 0)
            game.ask(585, as(me), 586);
    }
    const Answer basics = load(game, me);
    EXPECT_EQ(basics.payload.size(), 553U);
    const std::string state = local->world.state();
    start();
    EXPECT_TRUE(local->world.state() == state);
}
