// Two members of one guild at the local server: what one does reaches the other.
#include "ServerTest.h"

#include "data/GuildRaidInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "lib/CLocalTimer.h"

// Starts each test with a founded guild that the second player has already joined, and with a
// clock that moves only when the test changes now. Both players are veterans and stay connected
// through masters and friends.
class GuildOfTwo : public ServerTest {
protected:
    GuildOfTwo()
    {
        // The clock has to be set before the world starts, so that its times and the later jumps
        // of now are on one scale. now is initialised before this body runs.
        CLocalTimer::setDeviceClock([this] { return now; });
        start(server::Beginning::Veteran);
        masters = std::make_unique<PlainClient>(gameClient());
        friends = std::make_unique<PlainClient>(gameClient());
        master = play(*masters);
        friendly = play(*friends);
        const PacketWriter founding =
            as(master).i16(60).u8(GUILD_JOIN_BY_REQUEST).text("Night Owls", 32).put(EmblemIds{20001, 21003, 22004});
        masters->ask(220, founding, 221);
        guild = owned(master).guild.uniqueNumber;
        friends->ask(232, as(friendly).i64(guild), 233);
        masters->ask(238, as(master).i64(friendly.number), 239);
        EXPECT_EQ(news(*friends, 4).i64(5), friendly.number) << "he is in, and hears it";
    }
    // The clock reads a member of this object, so it is taken away first, before the members and
    // the base class with its server are destroyed.
    ~GuildOfTwo() override { CLocalTimer::setDeviceClock(nullptr); }

    // Skips other packets 341 until one of the wanted kind comes. With none, waitFor() reports the
    // failure and returns id 0, which ends the loop. The packet stays in heard so that its bytes
    // outlive the call, until the next news replaces them.
    PacketReader news(PlainClient& client, int kind)
    {
        do
            heard = client.waitFor(341);
        while (heard.id != 0 && heard.in().u8(0) != kind);
        return heard.in();
    }
    std::vector<ST_MailBoxGift>& mailOf(const Identity& player) { return local->world.find(player.number)->gifts; }
    // The first mail of that kind, or null. The pointer leads into the server's list and is not to
    // be kept across further requests.
    const ST_MailBoxGift* gift(const Identity& player, int kind)
    {
        for (const ST_MailBoxGift& mail : mailOf(player))
            if (mail.kind == kind)
                return &mail;
        return nullptr;
    }

    std::time_t now = std::time(nullptr);
    // As members of the derived class they are destroyed before the server in the base class, to
    // which they hold a reference.
    std::unique_ptr<PlainClient> masters, friends;
    Identity master, friendly;
    std::int64_t guild = 0;
    Answer heard;
};

constexpr HeroIds kTeam{9, 2, 1, 4, 5};

TEST_F(GuildOfTwo, LearnsWhatBecomesOfTheOther)
{
    masters->ask(250, as(master).i64(friendly.number).u8(GUILD_SUB_MASTER), 251);
    EXPECT_EQ(news(*friends, 8).u8(13), GUILD_SUB_MASTER);
    const Answer members = masters->ask(254, as(master).i64(guild), 256);
    EXPECT_EQ(members.in().u8(1) + members.in().u8(2), 2) << "both are here";

    // He leaves a team on the wall and a hero in the camp.
    friends->ask(294, as(friendly).u8(2).put(kTeam), 295);
    friends->ask(258, as(friendly).i32(9), 259);
    // Moved before he is put out, so that 30 hours lie between lending the hero and the mail of
    // kind 15 that is checked below.
    now += 30 * 3600;
    masters->ask(244, as(master).i64(friendly.number), 245);
    EXPECT_EQ(news(*friends, 7).i64(37), friendly.number);
    // Being put out ends more than the membership: castle must read kWarCastles although he has
    // just set a team there.
    EXPECT_FALSE(owned(friendly).isGuildMember());
    EXPECT_EQ(local->world.find(friendly.number)->castle, kWarCastles);
    ASSERT_TRUE(gift(friendly, 15));
    EXPECT_GT(std::int32_t{gift(friendly, 15)->points[0].value}, 10000);
}

// Follows one boss from the entry to the treasure: the spot admits one player at a time, the
// victory brings items and mail, and an item reserved from the chest arrives after a restart.
TEST_F(GuildOfTwo, SharesABossAndItsTreasure)
{
    masters->ask(422, as(master).u8(1), 423);
    ASSERT_EQ(masters->ask(428, as(master).u8(1), 429).in().i32(0), 1);
    EXPECT_EQ(friends->waitFor(448).in().i64(1), master.number);
    EXPECT_NE(friends->ask(428, as(friendly).u8(1), 429).in().i32(0), 1);
    // The master has been let in but never sent the request 498 that begins the battle. After 61
    // seconds his claim has run out, and packet 449 tells the friend so.
    now += 61;
    friends->waitFor(449);
    ASSERT_EQ(friends->ask(428, as(friendly).u8(1), 429).in().i32(0), 1) << "who never went in holds nobody up";

    const Answer entry = friends->ask(498, as(friendly).u8(1).put(kTeam).i64(0).u8(0), 499);
    ASSERT_EQ(entry.in().i32(0), 1);
    // A copy of what the server has drawn for this battle, to be compared with the inventory once
    // the victory is reported.
    const std::vector<ST_Item> won = owned(friendly).battle.drops;
    ASSERT_FALSE(won.empty());
    const int held = owned(friendly).GetItemCount(won[0].itemId);
    std::int64_t key = entry.in().i64(10);
    std::int64_t number = friendly.number;
    // The battle's key arrives obscured with the player's number. The same routine works in both
    // directions, so running it once more with that number yields the key that the report must
    // carry.
    LQuindle::LSecurity::LSecuirty_EncryptDecrypt(
        reinterpret_cast<unsigned char*>(&key), 8, reinterpret_cast<char*>(&number), 8);
    const PacketWriter victory = as(friendly).u8(1).i64(key).i64(0).i32(30).text("lamp", 7);
    ASSERT_EQ(friends->ask(433, victory, 434).in().i32(0), 1);
    EXPECT_EQ(owned(friendly).GetItemCount(won[0].itemId), held + won[0].count);

    const ST_GuildRaidSpotInfo& spot = *owned(master).GetGuildRaidInfoMgr()->GetGuildRaidSpotInfoBySpotID(1);
    ASSERT_TRUE(gift(master, 10));
    EXPECT_GE(std::int32_t{gift(master, 10)->points[0].value}, spot.clearBasicReward);
    for (const int kind : {10, 11, 13})
        EXPECT_TRUE(gift(friendly, kind)) << kind;
    EXPECT_FALSE(gift(master, 13)) << "the last blow was another's";

    // A reserved thing comes with the full hour, also when the server was closed meanwhile.
    const int item = owned(master).GetMapInfoMgr()->findRaidMapInfoBySpotID(1)->getGuildDropItemUniqueNumber(0);
    // Puts at least one piece into the chest, whatever the battle has left there; inChest is
    // counted afterwards.
    local->world.guilds.Guild_Raid_Reward_Add(guild, item, 1);
    const int inChest = local->world.guilds.Get_Guild_Raid_Item_Count(guild, item);
    masters->ask(420, as(master).i32(item), 421);
    // The clients refer to the server that start() is about to destroy.
    masters.reset();
    friends.reset();
    start();
    // From any moment, 3600 seconds cross exactly one full hour. The jump comes after the restart,
    // so the new server must know the reservation from the state file.
    now += 3600;
    local->step(1);
    ASSERT_TRUE(gift(master, 14));
    EXPECT_EQ(std::int32_t{gift(master, 14)->points[0].param}, item);
    EXPECT_EQ(local->world.guilds.Get_Guild_Raid_Item_Count(guild, item), inChest - 1);
}

TEST_F(GuildOfTwo, RemembersTheLastOfWhatWasSaid)
{
    constexpr std::size_t most = 200;
    auto& chat = local->world.guildChats[guild];
    // Filled to the limit, so that one more line has to push out the oldest: the size stays at 200
    // and the new line is the last.
    chat.assign(most, {});
    ST_ChatMsgData line;
    line.kind = 3;
    masters->send(340, as(master).put(line));
    // Waiting for the line to come back makes sure that the server has dealt with it before the
    // list is examined.
    news(*masters, line.kind);
    EXPECT_EQ(chat.size(), most);
    EXPECT_EQ(chat.back().kind, line.kind);
}
