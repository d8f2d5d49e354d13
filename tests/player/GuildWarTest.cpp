/*
 * Follows a war between two guilds from its declaration to its end: castles taken and held, heroes
 * revived, buffs bought and heroes chosen. The fixture declares and starts the war and enters one
 * fighter for each side, so the tests begin in the middle of it. The manager finds a war by its
 * key, and the war object answers the Can_ questions and keeps the points. News may arrive twice,
 * as reply and as notice, and must count once.
 */
#include "GuildWorld.h"

TEST(GuildWarPoints, GrowInStepsOfFiveSeconds)
{
    constexpr struct {
        // The time is first cut to a multiple of 5. The first 30 seconds give nothing, then each
        // step gives 5 points up to 150 seconds, 6 up to 300 and 7 beyond. So 154 counts as 150
        // and gives 120, 155 gives 126, and 305 gives 300 + 7 = 307.
        int seconds, points;
    } cases[] = {{-5, 0}, {29, 0}, {34, 0}, {35, 5}, {149, 115}, {150, 120}, {154, 120}, {155, 126}, {299, 294},
        {300, 300}, {305, 307}};
    for (const auto& c : cases)
        EXPECT_EQ(GetGuildWar_Occupation_TimeBattlePoint(1000 + c.seconds, 1000), c.points) << c.seconds;
}

class GuildWar : public GuildWorld {
protected:
    static constexpr std::int64_t kEnemy = 200;
    static constexpr std::int64_t kEnemyGuild = 8;
    static constexpr ST_GuildWarKey kKey{kGuild, kEnemyGuild};

    // The order is fixed: declare, start, then enter the fighters. ASSERT can't be used in a
    // constructor, hence EXPECT.
    GuildWar()
    {
        EXPECT_TRUE(guilds.Notify_GuildWar_Start_Click({kGuild, kEnemyGuild, 1000, 800, 40, -24}));
        EXPECT_TRUE(guilds.GuildWar_Start(kKey));
        const std::array fighters{fighter(kSelf, kGuild), fighter(kEnemy, kEnemyGuild)};
        EXPECT_TRUE(guilds.Register_GuildWar_Player_Client(kKey, fighters));
    }

    // Hero 1 fights unhurt, hero 2 has 50 life left, hero 3 is dead.
    static ST_GuildWar_Player fighter(std::int64_t id, std::int64_t guild)
    {
        ST_GuildWar_Player fighter;
        fighter.player.Set(id, "f", 1, 1, 10);
        fighter.guildUniqueNumber = guild;
        // A life of -1 stands for unhurt, 0 for dead.
        const int lives[] = {-1, 50, 0};
        for (int i = 0; i < 3; ++i) {
            fighter.characters[i].character.id = i + 1;
            fighter.characters[i].status = {lives[i], 300, 2};
        }
        return fighter;
    }

    static GuildWarFighter after(std::int64_t id, int life, int points)
    {
        GuildWarFighter fighter{id, {}, points};
        fighter.statuses[0] = {1, {life, 700, 1}};
        // Neither side has a hero 99; the report must be accepted all the same.
        fighter.statuses[1] = {99, {1, 1, 1}};
        return fighter;
    }

    // Follows the pointer unchecked, so it must not be called between a war's release and its next
    // declaration.
    CGuildWarCommon& war() { return *guilds.GetGuildWarCommon(kKey); }
    int points(std::int64_t id) { return war().GetGuildWar_Player(id)->warPoint; }
};

TEST_F(GuildWar, IsDeclaredOnceAndStartsAfreshAfterItsRelease)
{
    EXPECT_FALSE(guilds.Notify_GuildWar_Start_Click({kGuild, kEnemyGuild, 1, 1, 1, -1}));
    EXPECT_FALSE(guilds.Notify_GuildWar_Start_Click({kGuild, 9, 1, 1, 1, 0}));
    // The refused declarations must not overwrite the terms of the running war.
    EXPECT_EQ(war().terms().winPoint, 40);
    EXPECT_TRUE(guilds.Init_GuildWar_Data_Client(kKey));
    EXPECT_EQ(guilds.GetGuildWarCommon(kKey), nullptr);
    EXPECT_TRUE(guilds.Notify_GuildWar_Start_Click({kGuild, kEnemyGuild, 1, 1, 1, -1}));
    // The new war has the same key but inherits neither fighters nor the started state.
    EXPECT_TRUE(war().players().empty());
    EXPECT_EQ(war().getStatus(), WAR_DECLARED);
}

TEST_F(GuildWar, CastlesAreTakenAttackedAndHeld)
{
    const HeroIds deck{1, 2, 0, 0, 0};
    EXPECT_EQ(war().Can_GuildWar_Attack_Start(0, kEnemy, 0, now, deck), 1);
    EXPECT_EQ(war().Can_GuildWar_Attack_Start(7, kEnemy, 0, now, deck), 0);
    // The reply and the notice both tell of it.
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(guilds.GuildWar_Attack_Start(kKey, 0, kEnemy, 0, now, deck));
    // Taking an empty castle gives 50 points, and the repeated message doesn't make it 100.
    EXPECT_EQ(points(kEnemy), 50);
    // The third argument names the occupier the attacker expects. 0 means empty, which is out of
    // date by now, so the answer is 3.
    EXPECT_EQ(war().Can_GuildWar_Attack_Start(0, kSelf, 0, now, deck), 3);

    now += 300;
    EXPECT_TRUE(guilds.GuildWar_Attack_Start(kKey, 0, kSelf, kEnemy, now, deck));
    // An attack blocks the castle for 120 seconds (4). From then on a new one may begin, and the
    // old one can no longer be ended.
    EXPECT_EQ(war().Can_GuildWar_Attack_Start(0, kSelf, kEnemy, now + 119, deck), 4);
    EXPECT_EQ(war().Can_GuildWar_Attack_Start(0, kSelf, kEnemy, now + 120, deck), 1);
    int won = 0;
    int lost = 0;
    EXPECT_FALSE(war().Can_GuildWar_Attack_End(0, true, kSelf, kEnemy, now + 120, won, lost));
    EXPECT_TRUE(war().Can_GuildWar_Attack_End(0, false, kSelf, kEnemy, now, won, lost));
    // won is the attacker's share and lost the defender's. A failed attack gives 10 and 30.
    EXPECT_EQ(won, 10);
    EXPECT_EQ(lost, 30);
    EXPECT_TRUE(war().Can_GuildWar_Attack_End(0, true, kSelf, kEnemy, now, won, lost));
    EXPECT_EQ(won, 50);
    // The enemy held the castle for 300 seconds, which is worth 300 points, and gets 5 more for
    // the lost fight.
    EXPECT_EQ(lost, 305);

    EXPECT_TRUE(guilds.GuildWar_Attack_End(kKey, 0, true, after(kSelf, 20, won), after(kEnemy, 0, lost), now));
    EXPECT_EQ(points(kSelf), 50);
    // 50 for taking the castle and 305 from the fight.
    EXPECT_EQ(points(kEnemy), 355);
    const ST_GuildWar_OccupationData& castle = *war().GetGuildWar_OccupationData(0);
    EXPECT_EQ(std::int64_t{castle.occupier.uniqueNumber}, kSelf);
    EXPECT_EQ(std::int64_t{castle.attacker}, 0);
    EXPECT_EQ(int{castle.characters[0]}, 1);
    EXPECT_EQ(int{war().GetGuildWar_Player(kEnemy)->characters[0].status.life}, 0);

    EXPECT_TRUE(war().Can_GuildWar_Castle_Deck_Setting_Change(kSelf, 0, deck));
    EXPECT_FALSE(war().Can_GuildWar_Castle_Deck_Setting_Change(kSelf, 0, {3, 0, 0, 0, 0})) << "dead";
    EXPECT_FALSE(guilds.GuildWar_Castle_Deck_Setting_Change(kEnemy, kKey, 0, deck));

    // Starts as true, so the method has to write the answer itself.
    bool isSecondAhead = true;
    EXPECT_TRUE(war().GuildWar_End(now + 305, isSecondAhead));
    // The 305 seconds of holding add 307 to the 50. They must be added before the sides are
    // compared: 357 beats 355, while 50 would not.
    EXPECT_EQ(points(kSelf), 357);
    EXPECT_FALSE(isSecondAhead);
}

TEST_F(GuildWar, RevivingIsPaidByTheHeroAndCountedOnce)
{
    const WarHeroIds ids{2, 3};
    int fee = 0;
    // One unknown hero refuses the whole list.
    EXPECT_FALSE(war().Can_GuildWar_Characters_Rebirth(player, fee, {2, 99}));
    ASSERT_TRUE(war().Can_GuildWar_Characters_Rebirth(player, fee, ids));
    EXPECT_EQ(fee, 40);
    player.purse.crystals = 39;
    EXPECT_FALSE(guilds.GuildWar_Characters_Rebirth(player, kKey, fee, ids));
    player.purse.crystals = 40;
    EXPECT_TRUE(guilds.GuildWar_Characters_Rebirth(player, kKey, fee, ids));
    // The notice repeats what the purchase has already done, so the counts below must stay at 1.
    EXPECT_TRUE(guilds.Notify_GuildWar_Characters_Rebirth(kKey, kSelf, ids, 10));
    EXPECT_EQ(player.purse.crystals, 0);

    const ST_GuildWar_Player& self = *war().GetGuildWar_Player(kSelf);
    // Hero 2 was merely wounded and keeps the skill energy; hero 3 was dead and starts again at 0.
    const int energies[] = {300, 300, 0};
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(int{self.characters[i].status.life}, -1);
        EXPECT_EQ(int{self.characters[i].status.skillEnergy}, energies[i]);
        EXPECT_EQ(self.rebirthCounts[i], i > 0);
    }
    player.purse.crystals = 1000;
    EXPECT_TRUE(war().Can_GuildWar_Characters_Rebirth(player, fee, {2}));
    // One hero now costs what the two cost together the first time.
    EXPECT_EQ(fee, 40) << "the second time costs more";
}

TEST_F(GuildWar, ABuffIsBoughtOnce)
{
    EXPECT_FALSE(guilds.GuildWar_Buff_Buy(player, kKey, 0));
    EXPECT_TRUE(guilds.GuildWar_Buff_Buy(player, kKey, 4));
    EXPECT_FALSE(guilds.GuildWar_Buff_Buy(player, kKey, 4));
    EXPECT_FALSE(guilds.GuildWar_Buff_Buy(player, kKey, 5));
    // One purchase at 100 crystals; the refused ones are free.
    EXPECT_EQ(player.purse.crystals, 900);
    // The notice carries no war key, so the war is found through the guild. What one side's
    // fighter buys doesn't show up for the other's.
    EXPECT_TRUE(guilds.Notify_GuildWar_Buff_Buy(kEnemy, kEnemyGuild, 1));
    EXPECT_TRUE(guilds.Has_GuildWar_BuffType(kEnemy, kKey, 1));
    EXPECT_FALSE(guilds.Has_GuildWar_BuffType(kEnemy, kKey, 4));
}

TEST_F(GuildWar, WarHeroesJoinTheOnesThatFightAlready)
{
    std::array<ST_CharacterWithBattleStatus, kWarHeroes> chosen{};
    // The choice begins at hero 2, so it overlaps with heroes 2 and 3, who fight already.
    for (int i = 0; i < kWarHeroes; ++i)
        chosen[i].character.id = i + 2;
    EXPECT_TRUE(guilds.GuildWar_UseCharacter_Setting(kSelf, kKey, chosen));
    const ST_GuildWar_Player& self = *war().GetGuildWar_Player(kSelf);
    // Heroes 1 to 3 keep their places, the doubles are skipped and new ones fill up the rest, so
    // the last one chosen finds no room.
    for (int i = 0; i < kWarHeroes; ++i)
        EXPECT_EQ(int{self.characters[i].character.id}, i + 1);
    // Being chosen again must not heal a wounded hero.
    EXPECT_EQ(int{self.characters[1].status.life}, 50);
    EXPECT_FALSE(war().Can_GuildWar_UseCharacter_Setting(player, {}));
}
