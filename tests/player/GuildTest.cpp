/*
 * Checks the rules of guild life: points, founding, joining and leaving, ranks and succession,
 * blessings, emblems, lent heroes and the preparations for a war. Most tests ask a Can_ method
 * first, which answers without changing anything, and then call the manager's method that does the
 * deed on both the guild and the player. Membership is kept in two places, the player's own record
 * and the guild's member list, and several tests set them apart on purpose. Limits are tried on
 * both sides, one step short and just reached.
 */
#include "GuildWorld.h"
#include "data/CharacterStat.h"
#include "lib/Edition.h"

#include <limits>

TEST(GuildRecords, GuildPointsStayWithinTheirRange)
{
    constexpr struct {
        int held, delta, after, applied;
        // Gains are cut to fit: 199800 + 500 stops at 200000 and 200 is applied. Spending is all
        // or nothing: 5 - 10 is refused and leaves 5. A guild already above the cap keeps its
        // 250000 but gains nothing.
        bool isDone;
    } cases[] = {{199800, 500, 200000, 200, true}, {5, -10, 5, 0, false}, {5, -5, 0, -5, true},
        {250000, 10, 250000, 0, false}, {0, std::numeric_limits<int>::max(), 200000, 200000, true}};
    for (const auto& c : cases) {
        ST_GuildData data;
        data.guildPoint = c.held;
        // Starts at a value no case expects, so a refusal has to write its 0 itself.
        int applied = 99;
        EXPECT_EQ(data.ChangeGuildPoint(c.delta, applied), c.isDone) << c.held;
        EXPECT_EQ(int{data.guildPoint}, c.after) << c.held;
        EXPECT_EQ(applied, c.applied) << c.held;
    }
}

TEST(GuildRecords, AMercenaryEarnsByTimeAndByUse)
{
    ST_GuildMercenaryData mercenary;
    mercenary.registerTime = 1000;
    mercenary.useCount = 2;
    // From 1000 to 4600 is one hour on loan, with two uses.
    EXPECT_EQ(mercenary.GetIncome(10000, 4600, 0), 51619);
    // The last argument is a bonus in percent, rounded down: 51619 * 110 / 100 = 56780.
    EXPECT_EQ(mercenary.GetIncome(10000, 4600, 10), 56780);
    mercenary.useCount = 32767;
    // 32767 times 2000000 is over 65 billion, far beyond a 32-bit int; with numbers this large the
    // income must still not turn negative.
    EXPECT_GT(mercenary.GetIncome(2000000, 4600, 200), 0);
}

class Guilds : public GuildWorld { };

TEST_F(Guilds, FoundingTakesTheCrystalsOnlyForAGuildThatStands)
{
    ST_GuildData data;
    data.uniqueNumber = 8;
    data.joinLevel = 10;
    copyText(data.name, "Wrens");
    data.emblems[0] = 20001;
    data.emblems[1] = 21003;
    data.emblems[2] = 22004;
    // Works on a copy, so a refused case differs from the data that is accepted at the end by the
    // one field its change touches.
    const auto found = [&](auto&& change) {
        ST_GuildData changed = data;
        change(changed);
        return guilds.Guild_Create(player, changed);
    };

    EXPECT_FALSE(found([](auto&) {})) << "in a guild already";
    // Clears the player's own record; otherwise the refusals below would come from the old
    // membership and prove nothing about the fields.
    player.guild = {};
    EXPECT_FALSE(found([](auto& d) { d.joinLevel = 0; }));
    EXPECT_FALSE(found([](auto& d) { d.joinLevel = 11; }));
    EXPECT_FALSE(found([](auto& d) { d.joinOption = 3; }));
    EXPECT_FALSE(found([](auto& d) { d.emblems[2] = 22005; }));
    EXPECT_FALSE(found([](auto& d) { d.name[0] = '\0'; }));
    player.purse.crystals = 499;
    EXPECT_FALSE(found([](auto&) {}));
    // A refused founding takes no crystals and leaves no guild behind. The price is 500, so 499
    // fall one short.
    EXPECT_EQ(player.purse.crystals, 499);
    EXPECT_EQ(guilds.FindGuild(8), nullptr);

    player.purse.crystals = 500;
    EXPECT_TRUE(found([](auto&) {}));
    EXPECT_EQ(player.purse.crystals, 0);
    EXPECT_EQ(player.guild.uniqueNumber, 8);
    EXPECT_EQ(player.guild.position, GUILD_MASTER);
    EXPECT_EQ(guilds.FindGuild(8)->emblems().size(), 10U);
    EXPECT_STREQ(guilds.FindGuild(8)->GetGuildMasterNickName(), "Mina");
    EXPECT_EQ(int{guilds.FindGuild(8)->data().memberCount}, 1);
}

TEST_F(Guilds, TheLastMemberTakesTheGuildAlong)
{
    ST_GuildData other;
    other.uniqueNumber = kGuild;
    // The number is taken, so registering again must neither succeed nor overwrite the guild's
    // name.
    EXPECT_FALSE(guilds.Register_Guild(other, {}));
    EXPECT_STREQ(guild().GetGuildName(), "Larks");
    EXPECT_FALSE(guilds.Guild_Data_Register_OR_Update(8, other));
    // Fills the name to its last byte with no terminator. The update has to end the text itself,
    // which leaves 31 characters.
    std::memset(other.name, 'x', sizeof(other.name));
    EXPECT_TRUE(guilds.Guild_Data_Register_OR_Update(kGuild, other));
    EXPECT_EQ(std::strlen(guild().GetGuildName()), 31U);

    add(member(2));
    int income = 0;
    // 2 is the refusal for a master who still has members. Once member 2 has been expelled the
    // master may go, and the guild is removed with the last member.
    EXPECT_EQ(guild().Can_Guild_Withdrawal(player, now, income), 2);
    EXPECT_FALSE(guilds.Guild_Withdrawal(player));
    EXPECT_TRUE(guilds.Guild_KickOut(player, 2));
    EXPECT_TRUE(guilds.Guild_Withdrawal(player));
    EXPECT_FALSE(player.isGuildMember());
    EXPECT_EQ(guilds.FindGuild(kGuild), nullptr);

    EXPECT_TRUE(guilds.Register_Guild(other, {}));
    EXPECT_EQ(guild().GetGuildMemberNum(), 0);
    // Whoever leaves waits two hours, 7200 seconds, before joining again: refused at 7199, let in
    // at 7200.
    now += 7199;
    EXPECT_FALSE(guilds.Guild_Join(player, kGuild));
    ++now;
    EXPECT_TRUE(guilds.Guild_Join(player, kGuild));
    // Joining an empty guild doesn't make the player its master.
    EXPECT_EQ(player.guild.position, GUILD_MEMBER);
    EXPECT_FALSE(guilds.Guild_Join(player, kGuild));
}

TEST_F(Guilds, WhoWasExpelledMayComeBack)
{
    add(member(2));
    player.Guild_KickOut(); // the guild's own list isn't told
    now += 7200;
    EXPECT_EQ(guild().Can_Guild_Join(player), 1);
    EXPECT_TRUE(guilds.Guild_Join(player, kGuild));
    EXPECT_EQ(player.guild.uniqueNumber, kGuild);
    EXPECT_EQ(int{guild().GetGuildMember(kSelf)->position}, GUILD_MEMBER);
    // The old entry is replaced and not doubled: member 2 and the player make 2. The player
    // returns as a plain member, though the stale entry said master.
    EXPECT_EQ(guild().GetGuildMemberNum(), 2);
}

TEST_F(Guilds, AnApplicantLearnsWhatStandsInTheWay)
{
    const struct {
        const char* name;
        // For join, 1 is yes, 2 level too low, 3 closed, 4 by request, 5 full; request uses the
        // same codes, except that 4 means the guild is open and needs no request. The order of the
        // checks differs. Joining looks at full first, then the option, then the level; a request
        // looks at the option, then the level, then full. So a full closed guild answers 5 to the
        // one and 3 to the other.
        int option, playerLevel, members, join, request;
    } cases[] = {
        {"open", GUILD_JOIN_OPEN, 5, 49, 1, 4},
        {"open, level", GUILD_JOIN_OPEN, 4, 49, 2, 4},
        {"by request", GUILD_JOIN_BY_REQUEST, 5, 49, 4, 1},
        {"by request, full", GUILD_JOIN_BY_REQUEST, 5, 50, 5, 5},
        {"by request, full and level", GUILD_JOIN_BY_REQUEST, 4, 50, 5, 2},
        {"closed", GUILD_JOIN_CLOSED, 4, 49, 3, 3},
        {"closed, full", GUILD_JOIN_CLOSED, 4, 50, 5, 3},
        {"unknown", 3, 5, 1, 0, 0},
    };
    player.guild = {};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ST_GuildData data = guild().data();
        data.joinOption = static_cast<std::uint8_t>(c.option);
        guilds.Guild_Data_Register_OR_Update(kGuild, data);
        // Empties the list, which also drops the player let in by the round before.
        guilds.Init_GuildMember(kGuild);
        for (int i = 1; i <= c.members; ++i)
            add(member(1000 + i));
        player.purse.level = c.playerLevel;
        // Both questions come before the join below, which would change the member count and the
        // player's own record.
        EXPECT_EQ(guild().Can_Guild_Join(player), c.join);
        EXPECT_EQ(guild().Can_Guild_Join_Request(player), c.request);
        // The option doesn't bind the server, which has let the player in by then.
        EXPECT_EQ(guilds.Guild_Join(player, kGuild), c.members < 50 && c.playerLevel >= 5);
        // Leaves without the two hours' wait, so the next round can join at the same time.
        player.guild = {};
    }
}

TEST_F(Guilds, OneMasterAndOutsideTheDomesticEditionFiveSubMasters)
{
    for (int id = 1; id <= 7; ++id)
        add(member(id));
    // These edition switches are globals shared by other tests, so they must be set back before
    // the test ends.
    IS_GLOBAL_VERSION = true;
    // Five sub masters are the limit here, so the sixth is refused. With the switch off the same
    // member is accepted.
    for (int id = 1; id <= 6; ++id)
        EXPECT_EQ(guilds.Guild_Position_Change(player, id, GUILD_SUB_MASTER), id <= 5) << id;
    IS_GLOBAL_VERSION = false;
    EXPECT_TRUE(guilds.Guild_Position_Change(player, 6, GUILD_SUB_MASTER));
    EXPECT_FALSE(guilds.Guild_Position_Change(player, 6, 4));
    // The master can't simply step down; the rank has to be handed to somebody else, as with
    // member 7 below.
    EXPECT_FALSE(guilds.Guild_Position_Change(player, kSelf, GUILD_MEMBER));

    EXPECT_TRUE(guilds.Guild_Position_Change(player, 7, GUILD_MASTER));
    EXPECT_EQ(int{guild().GetGuildMember(kSelf)->position}, GUILD_MEMBER);
    // The handover has to reach the player's own record as well as the guild's list, or the old
    // master would keep the right to set the notice.
    EXPECT_EQ(player.guild.position, GUILD_MEMBER);
    EXPECT_FALSE(guilds.Guild_Notice_Set(player, "mine!"));
}

TEST_F(Guilds, AnAbsentMasterIsFollowedByTheSeniorSubMaster)
{
    // Adds a member with the joining and last visit moved back by whole days of 86400 seconds.
    const auto addSeen = [&](std::int64_t id, int position, int joinedDaysAgo, int seenDaysAgo) {
        ST_GuildMember record = member(id, position);
        record.joinTime -= joinedDaysAgo * 86400;
        record.lastConnectionTime -= seenDaysAgo * 86400;
        add(record);
    };
    std::int64_t from = 0;
    std::int64_t to = 0;
    // An absence of 6 days is tolerated, 7 days are not.
    for (const int masterSeen : {0, 6, 7}) {
        guilds.Init_GuildMember(kGuild);
        addSeen(kSelf, GUILD_MASTER, 90, masterSeen);
        addSeen(1, GUILD_MEMBER, 90, 0);
        addSeen(2, GUILD_SUB_MASTER, 80, 7);
        addSeen(3, GUILD_SUB_MASTER, 10, 6);
        // Member 4 is the heir: member 1 has no rank, 2 joined earlier but has been away 7 days
        // too, and 3 joined later.
        addSeen(4, GUILD_SUB_MASTER, 20, 1);
        EXPECT_EQ(guild().Can_GuildMasterChange_NotConnected(from, to), masterSeen > 6) << masterSeen;
    }
    EXPECT_EQ(from, kSelf);
    EXPECT_EQ(to, 4);

    int income = 0;
    EXPECT_TRUE(guild().Can_GuildMasterChange_KickOut(kSelf, to, now, income));
    // When the master is expelled, the heirs' absence doesn't count, so member 2 follows with 80
    // days in the guild.
    EXPECT_EQ(to, 2);
    EXPECT_TRUE(guild().GuildMasterChange_KickOut(kSelf, to, now));
    EXPECT_EQ(guild().GetGuildMember(kSelf), nullptr);
    EXPECT_EQ(int{guild().GetGuildMember(2)->position}, GUILD_MASTER);
}

TEST_F(Guilds, ExperienceEarnsPointsForTheFirst600OfTheDay)
{
    player.guild.expContribution = 500;
    int points = 0;
    int levels = 0;
    EXPECT_TRUE(guilds.Guild_Exp_Change(kGuild, player, 250, points, levels));
    // 500 + 250 passes the daily 600, so just the first 100 earn points. The next 50 are still
    // accepted but earn none.
    EXPECT_EQ(points, 100);
    EXPECT_EQ(levels, 0);
    EXPECT_TRUE(guilds.Guild_Exp_Change(kGuild, player, 50, points, levels));
    EXPECT_EQ(points, 0);
    EXPECT_EQ(guild().GetGuildPoint(), 1100);

    EXPECT_TRUE(guilds.Guild_Exp_Change(kGuild, player, 1700, points, levels));
    // 250 + 50 + 1700 makes 2000 experience, and one call may raise the guild by more than one
    // level.
    EXPECT_EQ(levels, 2);
    // A stored level above the table's must not run round.
    ST_GuildData stale = guild().data();
    stale.level = 9;
    guilds.Guild_Data_Register_OR_Update(kGuild, stale);
    EXPECT_TRUE(guilds.Guild_Exp_Change(kGuild, player, 1, points, levels));
    EXPECT_EQ(levels, 0);
    EXPECT_EQ(int{guild().data().level}, 9);
}

TEST_F(Guilds, ReinforcementWaitsForTheEndOfAWar)
{
    // The guild is the second one named here, so being the opponent blocks the reinforcement too.
    ASSERT_TRUE(guilds.Notify_GuildWar_Start_Click({3, kGuild, 100, 100, 5, -3}));
    EXPECT_FALSE(guilds.Guild_Reinforcement(player, 0));
    ASSERT_TRUE(guilds.Init_GuildWar_Data_Client({3, kGuild}));
    EXPECT_TRUE(guilds.Guild_Reinforcement(player, 0));
    // The reinforcement costs 300 points.
    EXPECT_EQ(guild().GetGuildPoint(), 700);
    EXPECT_FALSE(guilds.Guild_Reinforcement(player, 0)) << "no further level";
    EXPECT_FALSE(guilds.Guild_Reinforcement(player, 4));
}

TEST_F(Guilds, BlessingsGoUpDownOrAnywhereForAFee)
{
    add(member(1, GUILD_MEMBER, 11));
    add(member(2, GUILD_MEMBER, 10));
    add(member(3, GUILD_MEMBER, 9));
    player.purse.chargedCrystals = 100;
    constexpr struct {
        int target, type;
        // Type 0 goes to a higher level, type 1 to a lower one, and type 2 to anyone for a fee.
        // Member 2 has the player's own level, 10, so types 0 and 1 both fail there. The fourth
        // blessing is refused.
        bool isAllowed;
    } cases[] = {{2, 0, false}, {3, 0, false}, {1, 1, false}, {2, 1, false}, {1, 3, false}, {1, 0, true}, {3, 1, true},
        {2, 2, true}, {2, 2, false}};
    for (const auto& c : cases)
        EXPECT_EQ(guilds.Guild_Church_Bless(player, c.target, c.type), c.isAllowed) << c.target << " " << c.type;
    // Three blessings were granted; the six refusals neither count nor cost.
    EXPECT_EQ(player.guild.blessingsGiven, 3);
    EXPECT_EQ(player.purse.stamina.stored, 11 + 22 + 63);
    EXPECT_EQ(player.purse.gameMoney, 1000000 - 500);
    EXPECT_EQ(player.purse.crystals, 1000 - 50);

    for (int i = 0; i < 3; ++i)
        player.Guild_Church_Blessed();
    int money = 0;
    EXPECT_TRUE(player.Guild_Church_Blessed_Reward_Receive(money));
    EXPECT_EQ(money, 3600);
    // Collecting pays the three blessings in one sum and uses them up.
    EXPECT_FALSE(player.Guild_Church_Blessed_Reward_Receive(money));
}

TEST_F(Guilds, ThreeEmblemsArePaidOutOfOnePurse)
{
    ST_GuildData data = guild().data();
    data.guildPoint = 899;
    guilds.Guild_Data_Register_OR_Update(kGuild, data);
    // 899 points don't cover the three together, and nothing may be taken for a part of them.
    EXPECT_FALSE(guilds.Guild_Emblem_Change(player, {10, 20, 30}));
    EXPECT_FALSE(guilds.Guild_Emblem_Change(player, {20, 10, 32})) << "in each other's place";
    EXPECT_EQ(guild().GetGuildPoint(), 899);

    EXPECT_TRUE(guilds.Guild_Emblem_Change(player, {10, 21, 32}));
    // The set takes 300 points and 100 crystals.
    EXPECT_EQ(guild().GetGuildPoint(), 599);
    EXPECT_EQ(player.purse.crystals, 900);
    EXPECT_TRUE(guilds.Guild_Emblem_Change(player, {10, 22, 32}));
    // Emblem 21 was paid for above and stays the guild's, so going to 22 and back costs nothing.
    EXPECT_TRUE(guilds.Guild_Emblem_Change(player, {10, 21, 32}));
    EXPECT_EQ(guild().GetGuildPoint(), 599);
    EXPECT_EQ(player.purse.crystals, 900);
    EXPECT_EQ(int{guild().data().emblems[1]}, 21);
}

class Mercenaries : public GuildWorld {
protected:
    // Puts a hero straight into the guild's list, so any owner number will do and the player need
    // not own the hero. A failed ASSERT leaves this helper, not the test that called it.
    void lend(std::int64_t owner, int hero)
    {
        ST_GuildMercenaryData lent;
        CreateNewCharacter(hero, player.GetCharacterInfoMgr(), lent.character);
        lent.registerTime = static_cast<std::int32_t>(now);
        ASSERT_TRUE(guilds.Register_GuildMercenaryData(kGuild, owner, lent));
    }
};

TEST_F(Mercenaries, AnOwnerLendsOnceADayAndTheTowerKeepsItsOwn)
{
    lend(1, 5);
    lend(1, 6);
    lend(2, 5);
    int fee = 0;
    ASSERT_TRUE(guilds.Can_Guild_MercenaryUse(player, 1, 5, MERCENARY_BATTLE, fee));
    EXPECT_GE(fee, 10000);
    player.purse.gameMoney = fee - 1;
    EXPECT_FALSE(guilds.Guild_MercenaryUse(player, 1, 5, MERCENARY_BATTLE));
    // A use that can't be paid must not be noted, or the owner would be used up for the day.
    EXPECT_TRUE(player.guild.usedMercenaries.empty());
    player.purse.gameMoney = 10 * fee;
    EXPECT_TRUE(guilds.Guild_MercenaryUse(player, 1, 5, MERCENARY_BATTLE));
    EXPECT_EQ(player.purse.gameMoney, 9 * fee);
    // The limit holds for the owner and not for the hero: owner 1 has lent hero 5 today, so hero 6
    // is refused as well.
    EXPECT_FALSE(guilds.Guild_MercenaryUse(player, 1, 6, MERCENARY_BATTLE));

    // The tower keeps a count of its own. The first use there costs the fee, the same hero again
    // is free, and another hero is refused.
    EXPECT_TRUE(guilds.Guild_MercenaryUse(player, 1, 5, MERCENARY_TOWER));
    EXPECT_EQ(player.purse.gameMoney, 8 * fee);
    EXPECT_TRUE(guilds.Guild_MercenaryUse(player, 1, 5, MERCENARY_TOWER));
    EXPECT_EQ(player.purse.gameMoney, 8 * fee);
    EXPECT_FALSE(guilds.Guild_MercenaryUse(player, 2, 5, MERCENARY_TOWER));
    EXPECT_TRUE(guilds.Guild_MercenaryUse(player, 2, 5, MERCENARY_FOREST));
    // Forest and battle share the daily limit, so owner 2 is used up by the forest.
    EXPECT_FALSE(guilds.Guild_MercenaryUse(player, 2, 5, MERCENARY_BATTLE));
    // One battle and two tower uses; the free one counts too.
    EXPECT_EQ(int{guild().GetGuildMercenaryData(1, 5)->useCount}, 3);

    IS_JAPAN_VERSION = true;
    lend(3, 5);
    EXPECT_TRUE(guilds.Guild_MercenaryUse(player, 3, 5, MERCENARY_BATTLE));
    IS_JAPAN_VERSION = false;
    EXPECT_EQ(player.purse.gameMoney, 7 * fee);
}

TEST_F(Mercenaries, ALentHeroComesHomeWithItsPay)
{
    own(5);
    own(6);
    EXPECT_TRUE(guild().Can_Guild_Mercenary_Register(player, 5));
    EXPECT_TRUE(guilds.Guild_Mercenary_Register(player, 5, now));
    EXPECT_FALSE(guild().Can_Guild_Mercenary_Register(player, 5));
    EXPECT_FALSE(guilds.Guild_Mercenary_Register(player, 5, now));
    // The refused second registration must not advance the daily quest.
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_GUILD_MERCENARY), 1);

    const ST_CharacterWeaponOption option{3, 40};
    EXPECT_TRUE(guilds.Update_GuildMercenaryCharacterWeaponOption(kGuild, kSelf, 5, 0, option));
    EXPECT_TRUE(guilds.Update_GuildMercenaryCharacterWeaponOption(kGuild, kSelf, 5, 12, option));
    // 12 is the highest number accepted, and the last of the twelve options, index 11, then holds
    // the value.
    EXPECT_FALSE(guilds.Update_GuildMercenaryCharacterWeaponOption(kGuild, kSelf, 5, 13, option));
    EXPECT_EQ(int{guild().GetGuildMercenaryData(kSelf, 5)->character.weaponOptions[11].value}, 40);

    int income = 0;
    // A hero must be lent for more than half an hour: 1800 seconds are too few, 1801 will do.
    EXPECT_FALSE(guild().Can_Guild_Mercenary_Reward_Receive(player, 5, now + 1800, income));
    EXPECT_TRUE(guild().Can_Guild_Mercenary_Reward_Receive(player, 5, now + 1801, income));
    EXPECT_GT(income, 700);

    // Asking what leaving would bring must not take the hero away.
    int settlement = 0;
    EXPECT_EQ(guild().Can_Guild_Withdrawal(player, now + 1801, settlement), 1);
    // Leaving the guild would pay the same sum as calling the hero home.
    EXPECT_EQ(settlement, income);

    EXPECT_TRUE(guilds.Guild_Mercenary_Reward_Receive(player, 5, now + 1801, income));
    EXPECT_EQ(player.purse.gameMoney, 1000000 + income);
    // The first call took the hero out of the guild's list, so the pay can't be collected twice.
    EXPECT_FALSE(guilds.Guild_Mercenary_Reward_Receive(player, 5, now + 1801, income));
}

TEST_F(Guilds, ACastleHasOneDefenderAndAMemberOneCastle)
{
    own(5);
    const HeroIds deck{5, 0, 0, 0, 0};
    EXPECT_FALSE(guilds.Register_GuildWar_DefensePlayer_Deck_Setting(player, 2, {6, 0, 0, 0, 0})) << "not owned";
    EXPECT_FALSE(guilds.Register_GuildWar_DefensePlayer_Deck_Setting(player, 7, deck));
    EXPECT_TRUE(guilds.Register_GuildWar_DefensePlayer_Deck_Setting(player, 2, deck));
    // The holder may set a new deck in the same castle, but may not take castle 3 besides.
    EXPECT_TRUE(guild().Can_Register_GuildWar_DefensePlayer_Deck_Setting(player, 2, deck));
    EXPECT_FALSE(guild().Can_Register_GuildWar_DefensePlayer_Deck_Setting(player, 3, deck));

    Player other;
    other.profile.uniqueNumber = 2;
    other.Guild_Join(kGuild, GUILD_SUB_MASTER);
    // Castle 2 is taken, whatever the deck; castle 3 is free and accepts even an empty one.
    EXPECT_FALSE(guild().Can_Register_GuildWar_DefensePlayer_Deck_Setting(other, 2, {}));
    EXPECT_TRUE(guild().Can_Register_GuildWar_DefensePlayer_Deck_Setting(other, 3, {}));
    EXPECT_FALSE(guild().Can_Unregister_GuildWar_DefensePlayer_Deck_Setting(other, kSelf, 2)) << "the master's";
    EXPECT_TRUE(guild().Can_Unregister_GuildWar_DefensePlayer_Deck_Setting(player, kSelf, 2));
    // The castle must match the one the member really holds.
    EXPECT_FALSE(guilds.Unregister_GuildWar_DefensePlayer_Deck_Setting(kGuild, kSelf, 3));
    EXPECT_TRUE(guilds.Unregister_GuildWar_DefensePlayer_Deck_Setting(kGuild, kSelf, 2));
}

TEST_F(Guilds, WarStaminaIsBoughtInOrderAndNeverRunsRound)
{
    EXPECT_FALSE(guilds.GuildWar_Start_Click(player, 1));
    // The stamina is unsigned in spirit: a start refused at 0 must leave 0 and not count below it.
    EXPECT_EQ(int{guild().data().warStamina}, 0);
    int fee = 0;
    // The second argument is the number of purchases the player knows of. None has been made, so 1
    // is out of date and 0 is right.
    EXPECT_FALSE(guild().Can_GuildWar_Stamina_Buy(player, 1, fee)) << "somebody else bought meanwhile";
    ASSERT_TRUE(guild().Can_GuildWar_Stamina_Buy(player, 0, fee));
    EXPECT_EQ(fee, 30);
    EXPECT_TRUE(guild().GuildWar_Stamina_Buy(player, fee));
    EXPECT_EQ(player.purse.crystals, 970);
    EXPECT_TRUE(guild().Can_GuildWar_Start_Click(player, 8));
    EXPECT_FALSE(guild().Can_GuildWar_Start_Click(player, kGuild));
    EXPECT_TRUE(guilds.GuildWar_Start_Click(player, 8));
    // The purchase gave one point of stamina and the start has used it.
    EXPECT_EQ(int{guild().data().warStamina}, 0);

    guilds.Notify_GuildWar_End(kGuild, 50);
    guilds.Notify_GuildWar_End(kGuild, -2000);
    guilds.Notify_GuildWar_End(kGuild, 0);
    // 1000 + 50 is 1050. A loss of 2000 is more than the guild holds, so no points are taken for
    // it, though the three endings leave one win and one loss.
    EXPECT_EQ(guild().GetGuildPoint(), 1050);
    EXPECT_EQ(int{guild().data().warWins}, 1);
    EXPECT_EQ(int{guild().data().warLosses}, 1);
}
