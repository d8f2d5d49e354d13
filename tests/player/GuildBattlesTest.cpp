/*
 * Takes a player of the sample world through story battles and raid fights that involve his guild,
 * and checks the result codes together with what was paid, gained or counted. The fixture
 * registers one guild, connects the player to it and gives him money. Each test then walks through
 * refusals towards a success, so the order of its calls matters: a later code depends on what the
 * earlier calls left behind.
 */
#include "SampleWorldPlayer.h"
#include "data/GuildRaidInfoMgr.h"
#include "player/CGuildMgr.h"

namespace {

constexpr int kGuild = 3;
constexpr int kSpot = 1;
constexpr int kStory = 2;
constexpr int kLender = 8;
constexpr int kLentHero = 10;

// Battles that a guild takes part in: lent heroes, its experience, its raid.
class GuildBattles : public SampleWorldPlayer {
protected:
    GuildBattles()
    {
        guilds.Create();
        ST_GuildData data;
        data.uniqueNumber = kGuild;
        copyText(data.name, "Owls");
        EXPECT_TRUE(guilds.Register_Guild(data, {}));
        // The player works on the fixture's own guilds, so what a test registers there directly is
        // seen by his battles.
        player.setGuildMgr(&guilds);
        player.guild.uniqueNumber = kGuild;
        player.SetNickName("Mina");
        player.purse.gameMoney = 1000000;
    }

    // Empties gain first, so a test reads only what this attempt brought. The 9 identifies the
    // battle and is the number that the Map_Clear calls pass again.
    int enter(const MapEnterRequest& request)
    {
        int fee = 0;
        gain = {};
        return player.Map_Enter(request, 9, fee, gain);
    }

    CGuildMgr guilds;
    GuildGain gain;
};

TEST_F(GuildBattles, AnUnknownGuildCostsThePlayerNothing)
{
    const CMapInfo& map = *player.GetMapInfoMgr()->findMapInfo(kStory);
    const MapEnterRequest battle{.mapId = kStory, .characters = team};
    ASSERT_EQ(enter(battle), 1);
    EXPECT_EQ(gain.guildPoint, map.getCostEnterEnergy());
    EXPECT_EQ(player.Map_Clear(kStory, 9, true, 3, gain), 1);
    EXPECT_EQ(gain.guildPoint, map.getCostClearEnergy());

    // The player now names guild 4, which was not registered. Entering and clearing report codes
    // of their own, yet he ends with more money than before.
    player.guild.uniqueNumber = kGuild + 1;
    const std::int64_t money = player.purse.gameMoney;
    EXPECT_EQ(enter(battle), 13);
    EXPECT_EQ(player.Map_Clear(kStory, 9, true, 3, gain), 11);
    EXPECT_GT(player.purse.gameMoney, money);
}

TEST_F(GuildBattles, ALenderIsAskedOnceADay)
{
    ST_GuildMercenaryData lent;
    lent.character.id = kLentHero;
    lent.character.level = 10;
    lent.character.star = 3;
    ASSERT_TRUE(guilds.Register_GuildMercenaryData(kGuild, kLender, lent));
    // Hero 10 stands in the fifth place as the borrowed one; without a lender named, the whole
    // team is refused.
    MapEnterRequest battle{.mapId = kStory, .characters = {4, 5, 9, 6, kLentHero}};
    EXPECT_EQ(enter(battle), 0) << "nobody lends the fifth hero";
    battle.mercenaryOwner = kLender;
    // The lender is right but hero 11 is not the one he registered, which gives a different code
    // from naming no lender.
    battle.mercenaryCharacter = kLentHero + 1;
    EXPECT_EQ(enter(battle), 8);
    battle.mercenaryCharacter = kLentHero;
    const std::int64_t money = player.purse.gameMoney;
    EXPECT_EQ(enter(battle), 1);
    EXPECT_LT(player.purse.gameMoney, money);
    // The same request that has just succeeded is refused, as this lender was already used today.
    EXPECT_EQ(enter(battle), 7);
}

TEST_F(GuildBattles, OnlyTheHolderFightsTheRaidBoss)
{
    const CRaidMapInfo& map = *player.GetMapInfoMgr()->findRaidMapInfoBySpotID(kSpot);
    const int needed = player.GetGuildRaidInfoMgr()->GetGuildRaidSpotInfoBySpotID(kSpot)->enterPlayerMinLevel;
    int fee = 0;
    int today = 0;
    // Asks for the phase number anew at each attempt, so the fight is entered with the guild's
    // current phase.
    const auto fight = [&] {
        return player.Guild_Raid_Map_Enter(
            guilds.Guild_Raid_GetPhaseNumber(kGuild, kSpot), kSpot, 9, team, 0, 0, fee, today);
    };
    EXPECT_EQ(player.Can_Guild_Raid_Map_EnterWait(kSpot), 6) << "not open";
    ASSERT_TRUE(guilds.Guild_UpdateStatus_Open(kGuild, map.getRaidBossLife(), kSpot, now));
    player.purse.level = needed - 1;
    EXPECT_EQ(player.Can_Guild_Raid_Map_EnterWait(kSpot), 8);
    player.purse.level = needed;
    EXPECT_EQ(player.Can_Guild_Raid_Map_EnterWait(kSpot), 1);
    // Passing the check for waiting is not enough: the fight is refused until Enter_Wait_GuildRaid
    // has made this player the holder of the spot.
    EXPECT_EQ(fight(), 0);

    ASSERT_TRUE(guilds.Enter_Wait_GuildRaid(kGuild, kSpot, player.GetPlayerBasic(), now));
    EXPECT_EQ(fight(), 1);
    EXPECT_EQ(today, 1);
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_GUILD_RAID), 1);
    EXPECT_EQ(player.Can_Guild_Raid_Map_End(map.getId(), 9), 1);
    // Ending a fight needs the number it was entered with, 9, as well as the raid's own map; each
    // mismatch has its own code.
    EXPECT_EQ(player.Can_Guild_Raid_Map_End(map.getId(), 8), 2);
    EXPECT_EQ(player.Can_Guild_Raid_Map_End(kStory, 9), 0);

    EXPECT_EQ(fight(), 1);
    EXPECT_EQ(fight(), 5) << "two a day";
    int crystals = 0;
    // Buying a reset lifts the limit of two. The crystals left are 10000 less its price, so the
    // fights before it took none.
    EXPECT_TRUE(player.GuildRaidMapTodayClearCountAddition(map.getId(), crystals));
    EXPECT_EQ(player.purse.crystals, 10000 - crystals);
    EXPECT_EQ(player.GetGuildRaidMapTodayInitCount(map.getId()), 1);
    EXPECT_EQ(fight(), 1);
}

}
