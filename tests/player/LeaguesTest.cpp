/*
 * Checks the rules of three player leagues and of the underground against a prepared sample world.
 * A battle in a league runs from preparing a defence deck, through a start that spends stamina and
 * remembers the attackers, to an end that moves ranks or points and pays. The matching checks can
 * be called without starting or ending anything. Where rewards and fees come from the world's
 * tables, the tests look them up there instead of fixing the numbers.
 */
#include "SampleWorldPlayer.h"
#include "data/PVP3GradeInfoMgr.h"
#include "data/PVPInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"

namespace {

class Leagues : public SampleWorldPlayer {
protected:
    Leagues()
    {
        // The first two leagues keep stamina in a structure with a stored amount, the third as a
        // plain number. Starting a battle takes one point.
        player.purse.pvp1Stamina.stored = player.purse.pvp2Stamina.stored = 5;
        player.purse.pvp3Stamina = 5;
    }
};

TEST_F(Leagues, AHeroDefendsOneRankLeagueOnly)
{
    EXPECT_FALSE(player.Can_PVP1_DeckSetting({4, 5, 9, 6, 0})) << "an empty place meets the other deck's empty places";
    EXPECT_TRUE(player.Can_PVP1_DeckSetting(team));
    // This deck shares heroes with the team, so the second league must refuse the team. The next
    // preparation replaces it with heroes the team does not use, which frees them.
    player.PVP1_Prepare(100, {4, 5, 9, 6, 1});
    EXPECT_FALSE(player.Can_PVP2_DeckSetting(team));
    player.PVP1_Prepare(100, {1, 2, 3, 7, 8});
    EXPECT_TRUE(player.Can_PVP2_DeckSetting(team));
    EXPECT_FALSE(player.Can_PVP2_DeckSetting({4, 5, 9, 6, 10})) << "not owned";
    EXPECT_FALSE(player.Can_PVP3_DeckSetting({4, 5, 9, 6, 0}));
}

TEST_F(Leagues, OnlyHigherRanksCanBeAttacked)
{
    player.PVP1_Prepare(100, team);
    struct Case {
        const char* name;
        std::int64_t key;
        std::int64_t opponent;
        int rank;
        bool isAllowed;
    };
    bool countsQuest = false;
    // A smaller number is a better rank: from 100, rank 80 may be attacked and 101 may not. 77 is
    // the player's own number, and key 0 stands for no battle.
    for (const Case& c : {
             Case{"higher", 1, 5, 80, true},
             Case{"lower", 1, 5, 101, false},
             Case{"oneself", 1, 77, 80, false},
             Case{"no battle", 0, 5, 80, false},
         }) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(player.Can_PVP1_Start(c.key, team, c.opponent, c.rank, countsQuest), c.isAllowed);
    }
    EXPECT_FALSE(player.Can_PVP2_Start(1, team, 5, 0, countsQuest)) << "not ranked there";
    EXPECT_TRUE(player.PVP1_Start(1, team, 5, 80));
    EXPECT_EQ(player.GetCurrentPVP1Stamina(), 4);
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_PVP), 1);
    EXPECT_EQ(player.pvp.leagues[0].attackDeck, team);
}

TEST_F(Leagues, ClimbingPaysOnlyForNewBestRanks)
{
    player.PVP1_Prepare(100, team);
    player.PVP1_Start(1, team, 5, 80);
    const auto* level = player.GetPlayerInfoMgr()->GetPlayerLevelInfo(50);
    const std::int64_t exp = player.purse.exp;
    const std::int64_t heroExp = player.GetCharacterExp(4);
    ST_Point expected;
    ST_Point reward;
    ST_Point reward2;
    // Takes the reward for climbing from 100 to 80 from the table, and the check after it makes
    // sure that this is not an empty reward.
    player.GetPVPInfoMgr()->GetPVP1Reward_Ascendant(100, 80, expected, true);
    ASSERT_GT(int{expected.value}, 0);

    EXPECT_TRUE(player.PVP1_End(true, 80, reward, reward2));
    EXPECT_EQ(reward, expected);
    EXPECT_EQ(player.pvp.leagues[0].bestRank, 80);
    EXPECT_EQ(player.purse.exp, exp + level->ssPVPWinPVEExp);
    EXPECT_EQ(player.GetCharacterExp(4), heroExp + level->ssPVPWinExp);

    // A win at 90 is worse than the best rank of 80, so the best stays and nothing is paid, though
    // the current rank does change. The loss that follows leaves the current rank alone.
    EXPECT_TRUE(player.PVP1_End(true, 90, reward, reward2));
    EXPECT_EQ(reward, ST_Point{});
    EXPECT_EQ(player.pvp.leagues[0].bestRank, 80);
    EXPECT_EQ(player.pvp.leagues[0].currentRank, 90);
    EXPECT_TRUE(player.PVP1_End(false, 95, reward, reward2));
    EXPECT_EQ(player.pvp.leagues[0].currentRank, 90);
}

TEST_F(Leagues, BattlePointsMoveByTheOdds)
{
    struct Case {
        int own;
        int opponent;
        bool isWin;
        int change;
    };
    for (const Case& c : {
             Case{1500, 1500, true, 2500},
             Case{1500, 1500, false, -2500},
             Case{1500, 1900, true, 3939}, // 2600 * 100 / 60 * 10 / 11
             Case{1500, 1900, false, -393},
         }) {
        // Points are kept in hundredths. The extra 99 must be dropped before the odds are worked
        // out, or equal players would not get the same 2500 either way.
        player.pvp.battlePoint = c.own * 100 + 99;
        EXPECT_EQ(player.GetChangeBattlePoint(c.isWin, c.opponent), c.change) << c.own << " - " << c.opponent;
    }

    // Losing 2500 would lead to 108000, but the points stop at the floor of 110000.
    player.pvp.battlePoint = 110500;
    EXPECT_TRUE(player.PVP3_End(5, 12, -2500));
    EXPECT_EQ(player.pvp.battlePoint, 110000);
    EXPECT_EQ(player.purse.pvp3Points, 12);
    EXPECT_FALSE(player.PVP3_End(0, 12, 100));
}

TEST_F(Leagues, TheThirdLeagueKnowsItsOpponents)
{
    bool countsQuest = false;
    // The opponent sits in the second place, so the search has to use the count and go beyond the
    // first.
    player.pvp.opponents[1].player.uniqueNumber = 5;
    player.pvp.opponentCount = 2;
    EXPECT_FALSE(player.PVP3_Start(1, team, 5)) << "never prepared";
    player.PVP3_Prepare(team);
    EXPECT_EQ(player.pvp.battlePoint, 120000);
    EXPECT_FALSE(player.Can_PVP3_Start(1, team, 6, countsQuest));
    EXPECT_TRUE(player.PVP3_Start(1, team, 5));
    EXPECT_EQ(player.purse.pvp3Stamina, 4);

    int points = 0;
    int change = 0;
    EXPECT_TRUE(player.CanPVP3_End(5, true, points, change));
    EXPECT_EQ(points, player.GetPVP3GradeInfoMgr()->GetPVP3PointByBattlePoint(120000, true));
    // An opponent not on the list cannot be started against, but ending against one is accepted
    // and brings no points.
    EXPECT_TRUE(player.CanPVP3_End(6, true, points, change));
    EXPECT_EQ(points, 0);
}

TEST_F(Leagues, StaminaIsSoldWhenItIsUsedUp)
{
    int crystals = 0;
    // Refused because five points are left; stamina has to be used up first.
    EXPECT_FALSE(player.PVPStaminaCharge(1, crystals));
    player.purse.pvp1Stamina = {};
    player.purse.pvp3Stamina = 0;
    // The fee is looked up for the first charge, since none has been bought yet.
    const int fee = player.GetPVPInfoMgr()->GetPVP1StaminaChargeFee(1);
    EXPECT_TRUE(player.PVPStaminaCharge(1, crystals));
    EXPECT_EQ(crystals, fee);
    EXPECT_EQ(player.purse.crystals, 10000 - fee);
    EXPECT_EQ(player.GetCurrentPVP1Stamina(), 6);
    EXPECT_EQ(player.getSiPVP1StaminaChargeCount(), 1);
    EXPECT_TRUE(player.PVPStaminaCharge(3, crystals));
    EXPECT_EQ(player.purse.pvp3Stamina, 5);
    EXPECT_FALSE(player.PVPStaminaCharge(4, crystals));
}

TEST_F(Leagues, TheUndergroundIsClimbedStageByStage)
{
    int exp = 0;
    int heroExp = 0;
    // Stage 2 is closed until stage 1 has been cleared.
    EXPECT_FALSE(player.CanReceivePVPUnderGroundResult(2, exp, heroExp));
    // The booster runs for one more moment, so it still counts and doubles both kinds of
    // experience.
    player.purchases.expBooster.end = now + 1;
    ASSERT_TRUE(player.CanReceivePVPUnderGroundResult(1, exp, heroExp));
    const ST_PVPUnderGroundInfo& info = *player.GetPVPUnderGroundInfoMgr()->GetPVPUnderGroundInfo(1);
    EXPECT_EQ(exp, 2 * info.player_exp);
    EXPECT_EQ(heroExp, 2 * info.character_exp);

    const std::int64_t before = player.purse.exp;
    // The amounts found by the check are handed back here and paid as given. Clearing the stage
    // closes it, so the same call fails the second time.
    EXPECT_TRUE(player.PVPUnderGroundResult(1, {POINT_CRYSTAL, 30, 0}, exp, heroExp, team));
    EXPECT_EQ(player.purse.crystals, 10030);
    EXPECT_EQ(player.purse.exp, before + exp);
    EXPECT_FALSE(player.PVPUnderGroundResult(1, {POINT_CRYSTAL, 30, 0}, exp, heroExp, team)) << "paid once";
}

}
