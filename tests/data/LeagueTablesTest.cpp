/*
 * Packs small XML tables, loads them through the league, forest, archive and underground managers,
 * and compares the lookups with values that can be worked out by hand. LeagueTablesTest builds the
 * grade tables and keeps their manager, while the other tests create their managers locally.
 * Packing has to come before loading, because the managers read the packed files. The rows put
 * boundaries, gaps and refused values next to ordinary ones, so a changed number in a row usually
 * changes an expected result too.
 */
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/MysteriousForestInfoMgr.h"
#include "data/PVP3GradeInfoMgr.h"
#include "data/PVPInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "data/TableFixture.h"

namespace {

class LeagueTablesTest : public TableFixture {
protected:
    // Grades are {bp_min, reward, group}.
    bool loadGrades(const std::vector<std::array<int, 3>>& grades, const std::string& loseConstant = "2")
    {
        std::string rows;
        int number = 0;
        // Grades are numbered from 1 in the order given, so an expected grade is simply the
        // position of its entry in the list.
        for (const auto& [threshold, reward, group] : grades)
            rows += "<grade grade='" + std::to_string(++number) + "' bp_min='" + std::to_string(threshold)
                + "' ssReward='" + std::to_string(reward) + "' group='" + std::to_string(group) + "'/>";
        pack({{"g.xml", "<root>" + rows + "</root>"},
            {"c.xml",
                "<root><constparam pvp3point_constparam='10' pvp3point_lose_constparam='" + loseConstant
                    + "'/></root>"}});
        // A new manager for each call keeps the outcome of an earlier load out of the next one,
        // which matters when a refused load comes first.
        m_grades = std::make_unique<PVP3GradeInfoMgr>();
        return m_grades->load("Kelda/data/g.xml", "Kelda/data/c.xml");
    }

    std::unique_ptr<PVP3GradeInfoMgr> m_grades;
};

TEST_F(LeagueTablesTest, PointsGiveGradeGroupAndReward)
{
    ASSERT_TRUE(loadGrades({{3000, 30, 1}, {2000, 20, 1}, {1000, 10, 2}}));
    // Thresholds are inclusive: 3000 is grade 1 and 2999 is grade 2. Group 1 spans the two upper
    // grades, so 2999 stays inside it. At 1999 grade and group part ways: the grade is already 3,
    // but group 2 only reaches up to 1998. Below the lowest threshold the grade is -1 and the
    // group 0.
    const struct {
        int points, grade, group;
    } cases[] = {
        {3500, 1, 1}, {3000, 1, 1}, {2999, 2, 1}, {2000, 2, 1}, {1999, 3, 0}, {1998, 3, 2}, {1000, 3, 2}, {999, -1, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(m_grades->getGradeByPoint(c.points), c.grade) << c.points;
        EXPECT_EQ(m_grades->getPVP3RankingGroupByBattlePoint(c.points), c.group) << c.points;
    }
    EXPECT_EQ(m_grades->GetPVP3PointByBattlePoint(250000, true), 250 + 20);
    // The loser's 125 is half of 250, in step with the losing constant of 2 that loadGrades writes
    // by default.
    EXPECT_EQ(m_grades->GetPVP3PointByBattlePoint(250000, false), 125);
    EXPECT_EQ(m_grades->GetPVP3PointByBattlePoint(99, true), 0);
    // The largest 32-bit input yields 32767, the highest signed 16-bit value, instead of a wrapped
    // number.
    EXPECT_EQ(m_grades->GetPVP3PointByBattlePoint(2147483647, true), 32767);
}

TEST_F(LeagueTablesTest, GradesMustFall)
{
    // Equal thresholds are enough for a refusal, so each grade must start strictly below the one
    // before.
    EXPECT_FALSE(loadGrades({{2000, 1, 1}, {2000, 1, 1}}));
    // A losing constant of 0 still loads, and the loser then gets no points.
    ASSERT_TRUE(loadGrades({{2000, 1, 1}}, "0"));
    EXPECT_EQ(m_grades->GetPVP3PointByBattlePoint(250000, false), 0);
}

std::string band(int low, int high, int league, int kind, double value)
{
    // The value goes through std::to_string as a double, so 0.5 is written as 0.500000 and a band
    // can pay fractions per rank.
    std::string row = "<b minRank='" + std::to_string(low) + "' maxRank='" + std::to_string(high) + "' ucPVPType='"
        + std::to_string(league)
        + "' ucpvpSeasonalRewardType='3' slpvpSeasonalRewardValue='9' ucpvpAscendantRewardType='" + std::to_string(kind)
        + "' slpvpAscendantRewardValue='" + std::to_string(value) + "'";
    // The five numbered rewards are alike. Their parameter 70000 doesn't fit in 16 bits, so a
    // field that is too narrow shows up when it is read back.
    for (int i = 0; i < 5; ++i) {
        const std::string n = std::to_string(i);
        row += " ucpvpRewardType" + n + "='1' slpvpRewardValue" + n + "='2' ucpvpRewardParam" + n + "='70000'";
    }
    return row + "/>";
}

TEST_F(LeagueTablesTest, ClimbingPaysForTheRanksPassed)
{
    const std::string fees = "<pvpstamina><f count='1' crystal='10'/><f count='5' crystal='50'/></pvpstamina>";
    pack({{"pvp_reward_season.xml",
              "<root>" + band(1, 10, 1, 3, 2) + band(11, 100, 1, 3, 0.5) + band(101, 200, 1, 4, 9)
                  + band(201, 300, 1, 3, 9) + band(1, 100, 2, 3, 0.1) + "</root>"},
        {"pvp_stamina_chargefee.xml", fees}, {"pvp2_stamina_chargefee.xml", fees}, {"pvp3_stamina_chargefee.xml", fees},
        {"pvp3_reward.xml", "<root/>"}, {"pvp3_reward_season.xml", "<root/>"}});
    CPVPInfoMgr pvp;
    ASSERT_TRUE(pvp.load());
    // Climbing from 50 to 5 counts ranks 5 to 49: six at 2 and 39 at 0.5 make 31.5, cut to 31.
    // Without crystals the cut sum is multiplied by 100, hence 3100 and not 3150. From 300 the sum
    // is 12 + 45 = 57, since neither the band of kind 4 nor the one behind it adds anything.
    const struct {
        int from, to;
        bool crystals;
        int value;
    } cases[] = {{50, 5, true, 31}, {50, 5, false, 3100}, {300, 5, true, 57}, {5, 50, true, 0}, {5, 5, true, 0}};
    for (const auto& c : cases) {
        // Starting from ones proves that a climb without a reward writes a value of 0 instead of
        // leaving the caller's data alone.
        ST_Point reward{1, 1, 1};
        EXPECT_EQ(pvp.GetPVP1Reward_Ascendant(c.from, c.to, reward, c.crystals), c.value != 0);
        EXPECT_EQ(std::int32_t{reward.value}, c.value) << c.from << " to " << c.to;
    }
    // One rank at 0.1 would be cut to 0, but the least reward for a climb is 1.
    ST_Point small;
    EXPECT_TRUE(pvp.GetPVP2Reward_Ascendant(9, 8, small, true));
    EXPECT_EQ(std::int32_t{small.value}, 1) << "never nothing";

    ASSERT_NE(pvp.GetPVP1Reward_Info(11), nullptr);
    EXPECT_EQ(std::int32_t{pvp.GetPVP1Reward_Info(11)->minRank}, 11);
    EXPECT_EQ(std::int32_t{pvp.GetPVP1Reward_Info(11)->rewards[4].param}, 70000);
    EXPECT_EQ(pvp.GetPVP1Reward_Info(0), nullptr);
    // The table has fees for counts 1 and 5 only. Beyond the last count the last fee applies,
    // while 0 and the gap at 3 give 0.
    EXPECT_EQ(pvp.GetPVP1StaminaChargeFee(9), 50);
    EXPECT_EQ(pvp.GetPVP1StaminaChargeFee(0), 0);
    EXPECT_EQ(pvp.GetPVP1StaminaChargeFee(3), 0);
}

TEST_F(LeagueTablesTest, TheForestNeedsEveryPercentage)
{
    // Writes one row whose percentages are numbered from 0, each with its own number as value, so
    // that index 40 must read back as 40.
    const auto gather = [](const char* amount, const std::string& percent, int count) {
        std::string row = "<Root><g ucHour='1' " + std::string(amount) + "='5'";
        for (int i = 0; i < count; ++i)
            row += " " + percent + std::to_string(i) + "='" + std::to_string(i) + "'";
        return row + "/></Root>";
    };
    Files files = {{"mysteriousforest_searchfee.xml",
                       "<Root><s ucStep='1' usSearchFee='10'/><s ucStep='3' usSearchFee='7'/></Root>"},
        {"mysteriousforest_staminarefill.xml", "<Root><s ucStep='2' usCrystalFee='30'/></Root>"},
        {"mysteriousforest_gathercrystalinfo.xml", gather("ucCrystal", "usCrystalPercent", 41)},
        {"mysteriousforest_battlecrystalinfo.xml",
            "<Root><b ucCrystalCount='1' ucSummonCount='0' ssProbability='999' ssCrystalProbability='1000'/>"
            "<b ucCrystalCount='1' ucSummonCount='4' ssProbability='1000' ssCrystalProbability='1000'/></Root>"},
        {"mysteriousforest_battlestaminainfo.xml", "<Root><b ucStaminaCount='3' ucProbability='0'/></Root>"},
        {"mysteriousforest_gathersummoninfo.xml", gather("ucSummon", "ucSummonPercent", 41)}};
    pack(files);
    CMysteriousForestInfoMgr forest;
    ASSERT_TRUE(forest.load());
    // Steps 1 and 3 give a highest step of 2, which is the number of rows. The fee is the 7 of the
    // last row, not the larger 10.
    EXPECT_EQ(forest.GetMaxSearchStep(), 2);
    EXPECT_EQ(forest.GetMaxSearchFee(), 7);
    EXPECT_EQ(forest.GetStaminaRefillFees().at(1), 30);
    EXPECT_EQ(forest.GetGatherCrystalInfo(1)->usCrystalPercent[40], 40);
    std::uint8_t type = 0;
    std::int32_t amount = 0;
    // A hundred draws make it all but certain that the row with probability 999 would turn up if
    // its ucSummonCount of 0 didn't shut it out.
    for (int i = 0; i < 100; ++i) {
        EXPECT_TRUE(forest.GetBattlen_WinReward(type, amount)) << "a row without an amount must never be drawn";
        EXPECT_EQ(amount, 4);
        EXPECT_EQ(type, POINT_CRYSTAL);
    }

    // Only this file changes, so the refusal can come from nothing but the missing forty-first
    // percentage.
    files["mysteriousforest_gathercrystalinfo.xml"] = gather("ucCrystal", "usCrystalPercent", 40);
    pack(files);
    EXPECT_FALSE(CMysteriousForestInfoMgr().load());
}

TEST_F(LeagueTablesTest, TheArchiveKnowsItsFirstAndLastLevel)
{
    std::string rows;
    for (int level = 1; level <= 3; ++level) {
        rows += "<a type='1' quest_level='" + std::to_string(level) + "'";
        for (int slot = 1; slot <= 6; ++slot) {
            const std::string n = "0" + std::to_string(slot);
            // Two of the six slots hold hero 5 and the others hold 0, which counts as empty. Three
            // levels with two filled slots each give the 6 expected below, though it is the same
            // hero every time.
            rows += " char" + n + "_id='" + (slot <= 2 ? "5" : "0") + "' need" + n + "_star='3'";
        }
        for (const char* n : {"01", "02", "03"})
            rows += std::string(" reward") + n + "_type='3' reward" + n + "_amount='4' reward" + n + "_id='0'";
        rows += "/>";
    }
    pack({{"h.xml", "<root>" + rows + "</root>"}});
    CHistoricalArchiveInfoMgr archive;
    ASSERT_TRUE(archive.load("Kelda/data/h.xml"));
    EXPECT_EQ(archive.GetHistoricalArchiveAllCharacterCount(), 6);
    // Level 4 isn't in the table and has no neighbour on either side, not even level 3.
    const struct {
        int level;
        bool previous, next;
    } cases[] = {{1, false, true}, {2, true, true}, {3, true, false}, {4, false, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(archive.PreviousHistoricalArchiveInfo(1, c.level), c.previous) << c.level;
        EXPECT_EQ(archive.NextHistoricalArchiveInfo(1, c.level), c.next) << c.level;
    }
    EXPECT_FALSE(archive.NextHistoricalArchiveInfo(2, 1));
}

TEST_F(LeagueTablesTest, UndergroundTeamsMustBeComplete)
{
    // Returns the level of floor 1, or -1 if the load is refused, so a floor that loads but is
    // emptied can be told apart by its 0.
    const auto floor = [&](const std::string& star, const std::string& dropType) {
        pack({{"u.xml",
            "<root><f index='1' character_01_id='1' character_02_id='2' character_03_id='3' "
            "character_04_id='4' character_05_id='5' character_level='60' character_grade='4' "
            "character_skill='10' dropitem_id='0' dropitem_amount='6' player_exp='0' character_exp='0' "
            "character_star='"
                + star + "' dropitem_type='" + dropType + "'/></root>"}});
        CPVPUnderGroundInfoMgr floors;
        return floors.load("Kelda/data/u.xml") ? int{floors.GetPVPUnderGroundInfo(1)->character_level} : -1;
    };
    EXPECT_EQ(floor("5", "3"), 60);
    EXPECT_EQ(floor("5", "51"), 0) << "an unknown drop empties the floor";
    EXPECT_EQ(floor("0", "3"), -1);
    // 256 becomes 0 in eight bits and is therefore refused just like a star of 0.
    EXPECT_EQ(floor("256", "3"), -1) << "values are checked as they are stored";
}

}
