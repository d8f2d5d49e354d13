/*
 * Feeds hand-built server packets to the client and checks what they change in the player's guild,
 * its raids and its wars. GuildReplies loads the guild before a test body runs; RaidReplies and
 * WarReplies build on it and add helpers for their own packets. A test writes the fields in wire
 * order with PacketWriter, hands them to arrives and compares the returned text, which names the
 * packets reported onward and is empty when nothing was. It then reads the state back through the
 * managers and the player, so the order of arrivals within a test matters.
 */
#include "data/MapInfoMgr.h"
#include "net/ReplyWorld.h"

using namespace NS_GAME_CTX;

namespace {

constexpr int kSuccess = 1;
constexpr int kRefused = 2;
constexpr std::int64_t kGuild = 7;
constexpr std::int64_t kEnemyGuild = 8;
constexpr std::int64_t kRival = 200;
constexpr std::uint8_t kSpot = 1;

ST_GuildData guildData()
{
    ST_GuildData data;
    data.uniqueNumber = kGuild;
    data.memberCount = 12;
    data.level = 1;
    data.guildPoint = 1000;
    data.joinLevel = 1;
    copyText(data.name, "Larks");
    return data;
}

class GuildReplies : public ReplyWorld {
protected:
    GuildReplies() { loadGuild(GUILD_MASTER); }

    void loadGuild(int position)
    {
        arrives(215, PacketWriter().i32(kSuccess).u8(static_cast<std::uint8_t>(position)).put(guildData()));
    }

    CGuildMgr& guilds() { return *hub->GetGuildMgr(); }
    // Needs the guild data to have arrived, since the result of FindGuild is dereferenced
    // directly.
    CGuildCommon& guild() { return *guilds().FindGuild(kGuild); }
};

TEST_F(GuildReplies, TheFirstGuildDataAlreadyKnowsThePlayer)
{
    ASSERT_NE(guild().GetGuildMember(kSelf), nullptr);
    EXPECT_EQ(int{guild().GetGuildMember(kSelf)->position}, GUILD_MASTER);
    // The player was entered as a member without raising the 12 that the server sent.
    EXPECT_EQ(int{guild().data().memberCount}, 12);
    // Position 4 leaves the master in place. The GUILD_MEMBER after it shows that a repeated 215
    // can change the position, so it was the value that was turned down.
    loadGuild(4);
    EXPECT_EQ(player().guild.position, GUILD_MASTER) << "no such position";
    loadGuild(GUILD_MEMBER);
    EXPECT_EQ(player().guild.position, GUILD_MEMBER);
}

TEST_F(GuildReplies, WhoeverIsRefusedStays)
{
    EXPECT_EQ(arrives(247, PacketWriter().i32(kRefused).text("no", 128)), "");
    EXPECT_EQ(arrives(247, PacketWriter().i32(kSuccess).text("hello", 128)), "packet 247");
    EXPECT_STREQ(guild().data().notice, "hello");
    EXPECT_EQ(arrives(245, PacketWriter().i32(kRefused).i64(kRival)), "packet 245");
    EXPECT_EQ(arrives(245, PacketWriter().i32(kSuccess).i64(kRival)), "") << "not a member";
    EXPECT_EQ(arrives(243, PacketWriter().i32(kRefused)), "packet 243");
    EXPECT_TRUE(player().isGuildMember());
    EXPECT_EQ(arrives(243, PacketWriter().i32(kSuccess)), "packet 243");
    EXPECT_FALSE(player().isGuildMember());
}

TEST_F(GuildReplies, ChatTellsWhatHappenedToThePlayer)
{
    // The offset of the id depends on the kind, so the table carries it. An eight-byte id set at 5
    // fills 5 to 12 and ends right before the position at 13; at 37 or 45 it lies clear of it.
    const auto message = [](int kind, std::size_t playerAt, std::int64_t who, int position) {
        return PacketWriter().u8(static_cast<std::uint8_t>(kind)).zeros(79).set(playerAt, who).set(13, position);
    };
    // The last two fields are what the player must have once the message names him. Leaving sets
    // the guild to -1 and keeps the old position, while expulsion sets both to 0.
    constexpr struct {
        const char* name;
        int kind;
        std::size_t playerAt;
        int position;
        std::int64_t guild;
        int newPosition;
    } cases[] = {
        {"left", 5, 37, 0, -1, GUILD_SUB_MASTER},
        {"expelled", 7, 37, 0, 0, 0},
        {"demoted", 8, 5, GUILD_MEMBER, kGuild, GUILD_MEMBER},
        {"unknown position", 8, 5, 4, kGuild, GUILD_SUB_MASTER},
        {"made master", 16, 45, 0, kGuild, GUILD_MASTER},
        {"something else", 6, 37, 0, kGuild, GUILD_SUB_MASTER},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Loaded anew for each case, because the one before may have taken the guild away: "left"
        // ends with -1, and "expelled" must start from guild 7 again.
        loadGuild(GUILD_SUB_MASTER);
        // The same message about somebody else comes first. It is reported too but must not touch
        // the player, which shows that the id is compared.
        EXPECT_EQ(arrives(341, message(c.kind, c.playerAt, kRival, c.position)), "packet 341");
        EXPECT_EQ(player().guild.uniqueNumber, kGuild);
        EXPECT_EQ(player().guild.position, GUILD_SUB_MASTER);
        arrives(341, message(c.kind, c.playerAt, kSelf, c.position));
        EXPECT_EQ(player().guild.uniqueNumber, c.guild);
        EXPECT_EQ(player().guild.position, c.newPosition);
    }
}

class RaidReplies : public GuildReplies {
protected:
    const CRaidMapInfo& map() { return *player().GetMapInfoMgr()->findRaidMapInfoBySpotID(kSpot); }
    // Returns a copy, so each call shows the state of that moment. The spot must have been opened
    // by packet 452 before; until then the lookup gives nullptr.
    ST_GuildRaidStatus status() { return *guilds().Get_Guild_Raid_Status_BySpotID(kGuild, kSpot); }
    static std::int32_t now() { return static_cast<std::int32_t>(Player::getCurrentTimeT()); }
};

TEST_F(RaidReplies, OnlyTheServersYesOpensASpot)
{
    EXPECT_EQ(arrives(423, PacketWriter().i32(4).u8(kSpot)), "packet 423");
    EXPECT_EQ(guilds().Get_Guild_Raid_Status_BySpotID(kGuild, kSpot), nullptr);
    EXPECT_EQ(arrives(452, PacketWriter().u8(250).i32(now())), "") << "no such spot";
    EXPECT_EQ(arrives(452, PacketWriter().u8(kSpot).i32(now())), "packet 452");
    EXPECT_EQ(std::int64_t{status().bossLife}, map().getRaidBossLife());
}

TEST_F(RaidReplies, ABattleBeginsAgainstTheBossAsTheServerSeesIt)
{
    player().purse.level = 60;
    slCharIdList = {kHero};
    // A tenth of the full life differs from the full life that 452 sets, so the check further down
    // proves that 499 has overwritten it.
    const std::int64_t life = map().getRaidBossLife() / 10;
    PacketWriter entry = PacketWriter().i32(kSuccess).u8(kSpot).u8(1).zeros(4).i64(99).i64(life);
    // Buff 2 ends 500 seconds from now. The others end at second 1, long past, and such an end is
    // read back as 0 below.
    for (int buff = 0; buff < kRaidBuffTypes; ++buff)
        entry.i32(buff == 2 ? now() + 500 : 1);
    entry.zeros(12).u8(3).put(ST_Item{1251, 2}).put(ST_Item{1252, 1}); // the third is cut short

    EXPECT_EQ(arrives(499, entry), "packet 499") << "a screen waits for it though the spot isn't known";
    EXPECT_EQ(player().battle.mapId, 0);

    arrives(452, PacketWriter().u8(kSpot).i32(now()));
    EXPECT_EQ(arrives(429, PacketWriter().i32(kSuccess).u8(kSpot)), "packet 429");
    // The same bytes as above, but now the spot is open, so this time the battle is set up.
    EXPECT_EQ(arrives(499, entry), "packet 499");
    EXPECT_EQ(player().battle.mapId, map().getId());
    EXPECT_EQ(player().battle.battleKey, 99);
    EXPECT_EQ(sl64BattleClearKey, 99);
    EXPECT_EQ(player().battle.drops.size(), 2u);
    EXPECT_EQ(std::int64_t{status().bossLife}, life);
    EXPECT_EQ(int{status().phase}, map().CalPhaseNum(life));
    EXPECT_EQ(int{status().state}, RAID_BATTLE);
    EXPECT_GT(guilds().Get_Guild_Raid_Buff_EndDateTime(kGuild, kSpot, 2), now());
    EXPECT_EQ(guilds().Get_Guild_Raid_Buff_EndDateTime(kGuild, kSpot, 1), 0);

    arrives(434, PacketWriter().i32(kSuccess).u8(kSpot).i32(700).i32(0).i16(30));
    EXPECT_EQ(player().purse.gameMoney, 1'000'700);
    EXPECT_EQ(player().battle.playerExp, 30);

    // What it left for the guild; a negative life changes nothing about the boss.
    arrives(449, PacketWriter().u8(2).u8(kSpot).zeros(8).i64(-1).i32(1251).u16(2).i32(1252).u16(1));
    // The -1 leaves the tenth in place while the state goes from RAID_BATTLE back to RAID_OPEN.
    // The next 449 carries a life of 0 and ends in RAID_CLEARED.
    EXPECT_EQ(std::int64_t{status().bossLife}, life);
    EXPECT_EQ(int{status().state}, RAID_OPEN);
    EXPECT_EQ(guilds().Get_Guild_Raid_Item_Count(kGuild, 1251), 2);
    arrives(449, PacketWriter().u8(0).u8(kSpot).zeros(8).i64(0));
    EXPECT_EQ(int{status().state}, RAID_CLEARED);
}

TEST_F(RaidReplies, ReservationsOfTheGuild)
{
    EXPECT_EQ(arrives(421, PacketWriter().u8(0).i32(1251)), "");
    EXPECT_EQ(arrives(421, PacketWriter().u8(1).i32(1251)), "packet 421");
    EXPECT_EQ(guilds().Get_Guild_Raid_Player_OrderItemUniqueNumber(kGuild, kSelf), 1251);
    // Fifty item numbers come before the ids: 1252 and 49 zeros fill 200 bytes, then the first id
    // belongs to the first item. The packet ends after that one id although its leading byte is
    // 255.
    PacketWriter orders = PacketWriter().u8(255).i32(1252).zeros(49 * 4).i64(kRival);
    EXPECT_EQ(arrives(451, orders), "packet 451");
    EXPECT_EQ(guilds().Get_Guild_Raid_Player_OrderItemUniqueNumber(kGuild, kRival), 1252);
    arrives(444, PacketWriter().u8(0));
    EXPECT_EQ(guilds().Get_Guild_Raid_Player_OrderItemUniqueNumber(kGuild, kSelf), 0);
}

class WarReplies : public GuildReplies {
protected:
    // The order matters: the player's guild is the second one, so the 1000 points in the packets
    // are its own. The second guild is also the one that declares, which is why this key costs
    // stamina in the declaration test and {kGuild, 9} does not.
    static constexpr ST_GuildWarKey kKey{kEnemyGuild, kGuild};

    static ST_GuildWar_Player fighter(std::int64_t id, std::int64_t guild)
    {
        ST_GuildWar_Player fighter;
        fighter.player.Set(id, "f", 1, 1, 10);
        fighter.guildUniqueNumber = guild;
        return fighter;
    }
    static PacketWriter summary(int secondPoint)
    {
        // Each guild starts with its id and has its points 46 bytes behind it. The second id
        // follows 100 bytes after the first: 8 + 46 + 4 + 42.
        return PacketWriter()
            .u8(1)
            .i64(kKey.first)
            .zeros(46)
            .i32(800)
            .zeros(42)
            .i64(kKey.second)
            .zeros(46)
            .i32(secondPoint);
    }

    // Of the rival upon a castle of the player; he wins or loses.
    static PacketWriter attackEnd(bool isWon, std::int64_t attacker)
    {
        PacketWriter out;
        out.u8(isWon).i32(30).i32(50).u8(3).zeros(91).i64(attacker).zeros(70).i64(kSelf).zeros(70);
        return out;
    }

    void enterWar()
    {
        // The summary must come first, as it creates the war that the next two packets fill.
        // Packet 279 names both fighters; an id outside that list counts as a stranger to the war.
        arrives(275, summary(1000));
        arrives(277, PacketWriter().i32(kSuccess).i32(800).i32(1000).zeros(8).i32(50).i32(-30).zeros(2));
        arrives(279, listOf<ST_GuildWar_Player>({fighter(kSelf, kGuild), fighter(kRival, kEnemyGuild)}));
        ASSERT_NE(war(), nullptr);
    }

    CGuildWarCommon* war() { return guilds().GetGuildWarCommon(kKey); }
};

TEST_F(WarReplies, TheSummariesOfBothGuildsSettleTheTerms)
{
    EXPECT_EQ(arrives(275, summary(1000)), "packet 275");
    ASSERT_NE(war(), nullptr);
    EXPECT_EQ(war()->terms().firstGuildPoint, 800);
    EXPECT_EQ(war()->terms().secondGuildPoint, 1000);
    // Neither 50 nor -30 is in the summary; both are worked out from the 800 and 1000 points.
    EXPECT_EQ(war()->terms().winPoint, 50);
    EXPECT_EQ(war()->terms().losePoint, -30);
    arrives(275, summary(0));
    EXPECT_EQ(war(), nullptr) << "there is none now";
}

TEST_F(WarReplies, StrangersToTheWarAreIgnored)
{
    enterWar();
    const auto buy = [&](std::int64_t who) {
        return arrives(307, PacketWriter().i64(kEnemyGuild).i64(who).zeros(32).u8(2));
    };
    EXPECT_EQ(buy(999), "");
    EXPECT_FALSE(war()->Has_GuildWar_BuffType(999, 2));
    EXPECT_EQ(buy(kRival), "packet 307");
    EXPECT_TRUE(war()->Has_GuildWar_BuffType(kRival, 2));
    EXPECT_EQ(arrives(322, attackEnd(true, 999)), "");
}

TEST_F(WarReplies, ACastleIsTakenHeldAndLost)
{
    enterWar();
    const auto attack = [&](std::int64_t attacker, std::int64_t defender) {
        // A defender of 0 means that nobody holds castle 3, and the attack then takes it at once,
        // without a 322. For a held castle the tests send 322 to settle who owns it.
        return arrives(319,
            PacketWriter()
                .u8(3)
                .i64(attacker)
                .zeros(40)
                .i64(defender)
                .zeros(40)
                .i32(static_cast<std::int32_t>(Player::getCurrentTimeT()))
                .i32(kHero)
                .zeros(16));
    };
    EXPECT_EQ(attack(kSelf, 0), "packet 319");
    EXPECT_EQ(std::int64_t{war()->GetGuildWar_OccupationData(3)->occupier.uniqueNumber}, kSelf);

    attack(kRival, kSelf);
    // One arrival reports two packets here, 322 itself and a 341 that it brings about.
    EXPECT_EQ(arrives(322, attackEnd(false, kRival)), "packet 322, packet 341");
    EXPECT_EQ(std::int64_t{war()->GetGuildWar_OccupationData(3)->occupier.uniqueNumber}, kSelf);
    attack(kRival, kSelf);
    arrives(322, attackEnd(true, kRival));
    EXPECT_EQ(std::int64_t{war()->GetGuildWar_OccupationData(3)->occupier.uniqueNumber}, kRival);
    EXPECT_EQ(int{war()->GetGuildWar_Player(kRival)->warPoint}, 50 + 50);
    // The two 30s match the two 322 packets: the defender gets his points whether he holds the
    // castle or loses it.
    EXPECT_EQ(int{war()->GetGuildWar_Player(kSelf)->warPoint}, 50 + 30 + 30);
}

TEST_F(WarReplies, TheEndOfAWarDoesNotDisturbABattle)
{
    enterWar();
    hub->setIsInLuaBattle(true);
    // During a battle the 323 itself is not reported, only the 341. The war is removed all the
    // same and the points are booked at once: 1000 + 50.
    EXPECT_EQ(arrives(323, PacketWriter().u8(1).i32(50)), "packet 341");
    EXPECT_EQ(war(), nullptr);
    EXPECT_EQ(int{guild().data().guildPoint}, 1050) << "the second guild has won";

    hub->setIsInLuaBattle(false);
    // A leading 0 means that the first guild has won, so the player's guild pays: 1050 - 50 =
    // 1000.
    EXPECT_EQ(arrives(323, PacketWriter().u8(0).i32(50)), "packet 323, packet 341");
    EXPECT_EQ(int{guild().data().guildPoint}, 1000);
}

TEST_F(WarReplies, ADeclarationCostsTheDeclaringGuildItsStamina)
{
    const auto declared = [](const ST_GuildWarKey& key) {
        return PacketWriter().u8(27).zeros(4).put(key).zeros(32).i32(800).i32(1000).i32(50).i32(-30).zeros(2);
    };
    arrives(302, PacketWriter().u8(0));
    // Starting from exactly 1 makes both checks below telling: being attacked leaves it at 1,
    // declaring takes it to 0.
    ASSERT_EQ(int{guild().data().warStamina}, 1);
    EXPECT_EQ(arrives(341, declared({kGuild, 9})), "packet 341");
    EXPECT_NE(guilds().GetGuildWarCommon({kGuild, 9}), nullptr);
    EXPECT_EQ(int{guild().data().warStamina}, 1) << "it was attacked";
    arrives(341, declared(kKey));
    EXPECT_EQ(int{guild().data().warStamina}, 0);
}

TEST_F(WarReplies, TheFirstStaminaOfADayIsNotFree)
{
    // This counter is a global, so it is set here instead of relying on what ran before.
    ucGuildWarStamina_TodayBuyCount = 0;
    EXPECT_EQ(arrives(301, PacketWriter().i32(kRefused)), "");
    EXPECT_EQ(player().purse.crystals, 1000);
    EXPECT_EQ(arrives(301, PacketWriter().i32(kSuccess)), "");
    EXPECT_LT(player().purse.crystals, 1000);
}

}
