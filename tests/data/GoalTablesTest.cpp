/*
 * Checks the reward and price tables for daily quests, level-up missions, guilds, raids, guild
 * wars and the trials tower. A test packs small XML texts through the fixture, loads them into a
 * manager and compares the answers with numbers worked out by hand. The tower tests share the
 * tables packed in SetUp and pass the fixture's members as outputs, so a value left by one call is
 * still there when the next begins.
 */
#include "data/DailyQuestInfoMgr.h"
#include "data/GuildInfoMgr.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/GuildWarInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "data/TableFixture.h"
#include "data/TrialsTowerInfoMgr.h"
#include "lib/Edition.h"

#include <set>

namespace {

class GoalTablesTest : public TableFixture { };

TEST_F(GoalTablesTest, QuestsWithoutATextAreEmpty)
{
    // The second reward slot has type 0 but value 1, which shows that a slot without a type is no
    // reward, whatever its value.
    const auto quest = [](int type, const std::string& title, int value) {
        return "<q cstrDailyQuestTitle='" + title + "' cstrDailyQuestDescription='d' ucDailyQuestType='"
            + std::to_string(type)
            + "' ucDailyQuestClearCount='3' ssLimitLevel='5' ucDailyQuestReward_PointType0='3' "
              "ssDailyQuestReward_PointValue0='"
            + std::to_string(value)
            + "' slDailyQuestReward_PointParam0='0' ucDailyQuestReward_PointType1='0' "
              "ssDailyQuestReward_PointValue1='1' "
              "slDailyQuestReward_PointParam1='0'/>";
    };
    pack({{"q.xml", "<Root>" + quest(1, "t", 4) + quest(2, "", 4) + quest(3, "t", 0) + quest(18, "t", 0) + "</Root>"},
        {"bad.xml", "<Root><q cstrDailyQuestTitle='t'/></Root>"}});
    CDailyQuestInfoMgr quests;
    ASSERT_TRUE(quests.load("Kelda/data/q.xml"));
    EXPECT_EQ(*quests.GetDailyQuestInfo(1)->GetDailyQuestReward_Point(0), (ST_Point{POINT_CRYSTAL, 4, 0}));
    EXPECT_EQ(quests.GetDailyQuestInfo(1)->GetDailyQuestReward_Point(1), nullptr);
    // The file gives this quest a clear count of 3. Reading 0 shows that an empty title keeps the
    // record's values out, while the lookup still returns a record and not null.
    EXPECT_EQ(quests.GetDailyQuestInfo(2)->ucDailyQuestClearCount, 0);
    EXPECT_EQ(quests.GetDailyQuestInfo(3)->GetDailyQuestReward_Point(0), nullptr);
    EXPECT_NE(quests.GetDailyQuestInfo(18)->GetDailyQuestReward_Point(0), nullptr) << "the VIP level sets its value";
    EXPECT_FALSE(quests.load("Kelda/data/bad.xml"));
}

TEST_F(GoalTablesTest, LevelUpRewardsKeepTheirPlace)
{
    // The record with level -5 still counts towards the size and reads as level 0 at place 1, so
    // the third record stays at place 2.
    pack({{"l.xml",
        "<root><l ssReceiveLevel='5' ucPointType='3' siPointValue='1'/><l ssReceiveLevel='-5' "
        "ucPointType='3' siPointValue='1'/><l ssReceiveLevel='15' ucPointType='3' siPointValue='3'/></root>"}});
    CMissionInfoMgr missions;
    ASSERT_TRUE(missions.levelUpMissionLoad("Kelda/data/l.xml"));
    EXPECT_EQ(missions.GetLevelUpMissionRewardInfoSize(), 3);
    EXPECT_EQ(std::int16_t{missions.GetLevelUpMissionRewardInfo(1)->ssReceiveLevel}, 0);
    ST_LevelUpMissionReward reward;
    EXPECT_TRUE(missions.GetLevelUpMissionReward(2, reward));
    EXPECT_EQ(std::int16_t{reward.ssReceiveLevel}, 15);
    // reward still holds level 15 from the call before, so the 0 read next proves that a refused
    // place clears the output.
    EXPECT_FALSE(missions.GetLevelUpMissionReward(0, reward));
    EXPECT_EQ(std::int16_t{reward.ssReceiveLevel}, 0);
}

TEST_F(GoalTablesTest, GuildTablesAnswerByLevelAndPlace)
{
    pack({{"level.xml",
              "<root><l ssLevel='1' siStartExp='0' siEndExp='99'/><l ssLevel='2' siStartExp='100' "
              "siEndExp='5000000000'/></root>"},
        {"re.xml",
            "<root><r ucType='1' ucGrowValue1='5' ucConditionReinforcementType='2'/><r ucType='4'/>"
            "<r ucType='1' ucGrowValue3='7' ucConditionReinforcementType='2' "
            "siNeedReinforcementUniquenNumber='1'/></root>"},
        {"bless.xml", "<root><b ssFeePointValue='9'/><b ssFeePointValue='9' ssRewardStaminaValue='3'/></root>"}});
    CGuildInfoMgr guild;
    ASSERT_TRUE(guild.guildLevelInfoLoad("Kelda/data/level.xml"));
    ASSERT_TRUE(guild.guildReinforcementInfoLoad("Kelda/data/re.xml"));
    ASSERT_TRUE(guild.guildBlessInfoLoad("Kelda/data/bless.xml"));
    // Both ends of a range belong to its level: 99 is still level 1 and 100 is level 2. Experience
    // past the last end keeps the last level. These numbers need 64 bits.
    const std::pair<std::int64_t, int> levels[] = {{0, 1}, {99, 1}, {100, 2}, {5000000000, 2}, {5000000001, 2}};
    for (const auto& [exp, level] : levels)
        EXPECT_EQ(guild.GetGuildLevel_ByExp(exp), level) << exp;
    EXPECT_EQ(guild.GetGuildReinforcementInfoLevelSize_ByType(1), 2);
    // Both type 1 records ask for condition type 2, but only the second names a needed number.
    // Without that number the condition reads as 0.
    EXPECT_EQ(guild.GetGuildReinforcementInfo(1, 0)->ucConditionReinforcementType, 0);
    EXPECT_EQ(guild.GetGuildReinforcementInfo(1, 1)->ucConditionReinforcementType, 2);
    EXPECT_EQ(guild.GetGuildReinforcementInfo(1, 1)->ucGrowValue[2], 7);
    EXPECT_EQ(guild.GetGuildReinforcementInfo(1, -1), nullptr);
    // The first blessing has a fee but no stamina reward, so its fee reads as 0, yet it keeps
    // place 0.
    EXPECT_EQ(guild.GetGuildBlessInfo(0)->ssFeePointValue, 0);
    EXPECT_EQ(guild.GetGuildBlessInfo(1)->ssFeePointValue, 9);
}

TEST_F(GoalTablesTest, EarlyRaidClearsEarnMore)
{
    pack({{"e.xml",
              "<root><earlyBonus ucEarlyMinClearTime='2' siEarlyBouns='20'/><earlyBonus ucEarlyMinClearTime='6' "
              "siEarlyBouns='60'/><earlyBonus ucEarlyMinClearTime='12' siEarlyBouns='120'/></root>"},
        {"m.xml", "<root><map spotID='1' clearBasicReward='1000' after7DaysReward='500'/></root>"}});
    CGuildRaidInfoMgr raid;
    ASSERT_TRUE(raid.loadEarlyClearBonusInfo("Kelda/data/e.xml"));
    ASSERT_TRUE(raid.loadGuildRaidMapInfo("Kelda/data/m.xml"));
    constexpr int kOpened = 1500000000;
    constexpr int kDeadline = kOpened + 3 * 86400;
    // One second past three days pays the 500 of after7DaysReward, and the deadline itself still
    // pays 1000. Two hours left meets the first step exactly, 1000 + 20. Seven hours lies between
    // 6 and 12 and takes the lower step, 1000 + 60. At the opening 72 hours are left and only the
    // top step counts, 1000 + 120.
    const std::pair<int, int> cases[] = {{kDeadline + 1, 500}, {kDeadline, 1000}, {kDeadline - 7200, 1020},
        {kDeadline - 7 * 3600, 1060}, {kOpened, 1120}};
    for (const auto& [cleared, expected] : cases)
        EXPECT_EQ(raid.GetClearReward(kOpened, cleared, 1), expected) << kDeadline - cleared << " seconds left";
    EXPECT_EQ(raid.GetClearReward(kOpened, kOpened, 2), 0);
}

TEST_F(GoalTablesTest, WarFeesBeyondTheTableStay)
{
    pack({{"s.xml",
        "<guildwar_stamina><f count='1' crystal='10'/><f count='3' crystal='30'/><f count='3' crystal='99'/>"
        "</guildwar_stamina>"}});
    CGuildWarInfoMgr war;
    ASSERT_TRUE(war.LoadGuildWar_StaminaChargeFee("Kelda/data/s.xml"));
    std::int16_t fee = 0;
    // Count 9 is past the last record and pays the fee of count 3. That fee is 30, so of the two
    // records for count 3 the first one wins.
    EXPECT_TRUE(war.GetGuildWar_StaminaChargeFee(9, fee));
    EXPECT_EQ(fee, 30);
    // Count 2 falls in a gap between records, which fails, unlike a count past the end.
    EXPECT_FALSE(war.GetGuildWar_StaminaChargeFee(2, fee));
    EXPECT_EQ(war.GetGuildWar_StaminaChargeFeeSize(), 2);
    EXPECT_FALSE(war.GetGuildWar_CharactersRebirth(1, fee));
}

// One step: money 10 to 15 times the base, and one reward of every kind.
class TrialsTowerTest : public TableFixture {
protected:
    // load takes no paths, so the packed names must match those it looks for. A failed ASSERT here
    // keeps the test body from running.
    void SetUp() override
    {
        const std::string steps = "<root><s ucStep='1' usRewardGameMoney_MinMultiply='10' "
                                  "usRewardGameMoney_MaxMultiply='15' usTrialsTowerPointValue='8' ssRewardPVEExp='6'/>"
                                  "<s ucStep='2' usRewardGameMoney_MinMultiply='10' usRewardGameMoney_MaxMultiply='10' "
                                  "usTrialsTowerPointValue='8' ssRewardPVEExp='6'/></root>";
        const auto items = [](int type) {
            return "<root><i ucStep='1' ucPointType='" + std::to_string(type)
                + "' ssMinPointValue='5' ssMaxPointValue='8' slPointParam='77' ssProbability='10000'/></root>";
        };
        const std::string fixed = "<root><i ucfixRewardType='3' ssfixRewardMinValue='5' ssfixRewardMaxValue='5' "
                                  "slfixRewardParam='0' ssProbability='10000'/></root>";
        pack({{"trialstower_rewardinfo.xml", steps}, {"trialstower_rewardinfo_intermediate.xml", steps},
            {"trialstower_rewardinfo_advanced.xml", steps}, {"trialstower_rewarditeminfo.xml", items(POINT_ITEM)},
            {"trialstower_rewarditeminfo_intermediate.xml", items(POINT_CRYSTAL)},
            {"trialstower_rewarditeminfo_advanced.xml", items(51)}, {"trialstower_fixitem_intermediate.xml", fixed},
            {"trialstower_fixitem_advanced.xml", "<root/>"}, {"trialstower_teambattlepower_machinginfo.xml", "<Root/>"},
            {"TrialsTower_Add.xml", "<root><a ucStep='2' ssDeckInit='5' ssRewardRepeat='50' ssIncrease='10'/></root>"},
            {"trialstower_bot_matching_probability.xml", "<root/>"},
            {"trialstower_fixitem_renew.xml",
                "<root><r ssRenewCount='1' ssCrystal='10'/><r ssRenewCount='2' "
                "ssCrystal='20'/><r ssRenewCount='4' ssCrystal='40'/></root>"}});
        ASSERT_TRUE(m_tower.load());
    }

    CTrialsTowerInfoMgr m_tower;
    std::int32_t m_money = 0;
    ST_Point m_point;
    std::uint16_t m_towerPoints = 0;
};

TEST_F(TrialsTowerTest, RewardsStayInTheirRange)
{
    // With 300 draws over three amounts, a fair draw is next to certain to show them all. The set
    // proves that the lowest value, 5, can come up and that the highest, 8, is left out.
    std::set<std::int32_t> amounts;
    for (int i = 0; i < 300; ++i) {
        ASSERT_TRUE(m_tower.GetTrialsTowerRewardInfo(0, 1, 100, false, 1, m_money, &m_point, m_towerPoints, 1, false));
        ASSERT_TRUE(m_money >= 1000 && m_money < 1500) << m_money;
        amounts.insert(std::int32_t{m_point.value});
    }
    EXPECT_EQ(amounts, (std::set<std::int32_t>{5, 6, 7}));
    EXPECT_EQ(m_towerPoints, 8);
    // This call returns false and sets the tower points back from 8 to 0, but it still writes the
    // money, 10 * 100.
    EXPECT_FALSE(m_tower.GetTrialsTowerRewardInfo(1, 1, 100, false, 0, m_money, &m_point, m_towerPoints, 2, false));
    EXPECT_EQ(m_money, 1000) << "a step without a spread pays its lowest";
    EXPECT_EQ(m_towerPoints, 0);
}

TEST_F(TrialsTowerTest, BonusesMultiplyByKindOfReward)
{
    // At difficulty 1 the bonuses add up rather than multiply: either one alone gives 2 and both
    // give 3, not 4. At difficulty 2 the extra bonus counts only while the item bonus is off.
    // Difficulty 3 succeeds with a value of 0.
    const struct {
        int difficulty;
        bool itemBonus, extraBonus;
        int factor;
    } cases[] = {{1, false, false, 1}, {1, true, false, 2}, {1, true, true, 3}, {1, false, true, 2}, {2, true, true, 1},
        {2, false, true, 2}, {3, false, false, 0}};
    for (const auto& c : cases) {
        // The same seed before both calls makes them draw the same amount, which can be compared
        // because the difficulties share the range 5 to 8.
        srand48(1);
        m_tower.GetTrialsTowerRewardInfo(0, 1, 100, false, 1, m_money, &m_point, m_towerPoints, 1, false);
        const std::int32_t plain = m_point.value;
        srand48(1);
        EXPECT_TRUE(m_tower.GetTrialsTowerRewardInfo(
            0, c.difficulty, 100, c.itemBonus, 1, m_money, &m_point, m_towerPoints, 1, c.extraBonus));
        EXPECT_EQ(std::int32_t{m_point.value}, plain * c.factor)
            << c.difficulty << " " << c.itemBonus << " " << c.extraBonus;
    }
}

TEST_F(TrialsTowerTest, RepeatsGiveTowerPointsByEdition)
{
    // The edition is a global, so it is put back at the end. EXPECT doesn't return early, so a
    // mismatch in the loop can't skip that.
    const bool edition = IS_GLOBAL_VERSION;
    for (const bool global : {true, false}) {
        IS_GLOBAL_VERSION = global;
        EXPECT_TRUE(m_tower.GetTrialsTowerRepeatRewardInfo(0, 1, 100, true, m_money, &m_point, m_towerPoints, 2, 0));
        EXPECT_EQ(m_towerPoints, global ? 8 : 0);
    }
    IS_GLOBAL_VERSION = edition;
}

TEST_F(TrialsTowerTest, PricesRiseAndStay)
{
    // The price starts at 50 and rises by 10 for each repeat: 50 + 3 * 10 = 80. Step 15 has no
    // record and costs 0.
    EXPECT_EQ(m_tower.GetTrialsTowerRewardRepeatPriceInfo(2, 3), 80);
    EXPECT_EQ(m_tower.GetTrialsTowerRewardRepeatPriceInfo(15, 3), 0);
    EXPECT_EQ(m_tower.GetTrialsTowerDeckInitPriceInfo(2), 5);
    // The records run 1, 2, 4. The missing 3 ends the usable prices, so 3 and 4 both cost 20
    // although the file has 40 for 4.
    const std::pair<int, int> renewals[] = {{0, -1}, {1, 10}, {2, 20}, {3, 20}, {4, 20}};
    for (const auto& [n, price] : renewals)
        EXPECT_EQ(m_tower.GetTrialsTowerFixedRewardInitPrice(n), price) << n;
    EXPECT_TRUE(m_tower.GetTrialsTowerFixedRewardInfo(2, &m_point));
    EXPECT_EQ(m_point, (ST_Point{POINT_CRYSTAL, 5, 0}));
    EXPECT_FALSE(m_tower.GetTrialsTowerFixedRewardInfo(3, &m_point));
}

}
