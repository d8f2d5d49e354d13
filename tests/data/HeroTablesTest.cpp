/*
 * Tests the hero, skill, weapon and soul stone tables at their edges: missing or surplus records,
 * values out of range and borders between levels. A test edits the inherited texts, calls load and
 * asks the managers, or packs a file of its own for tables outside that set. Texts changed
 * directly stay changed for the rest of the test, while loadWith puts them back.
 */
#include "data/HeroTables.h"
#include "data/SoulStoneDivideInfoMgr.h"

namespace {

class HeroTablesTest : public HeroTables {
protected:
    // Swaps in one table's records for a single load and restores the old text whether or not the
    // load worked, so the cases of a loop don't affect one another's texts. The managers keep what
    // this load gave them.
    bool loadWith(const std::string& file, const std::string& records)
    {
        const std::string before = std::exchange(texts[file], records);
        const bool loaded = load();
        texts[file] = before;
        return loaded;
    }

    // Each grade wears item 2 in two slots. The item has power 7, so a grade adds 14.
    static std::string grades(int hero, int count)
    {
        std::string rows;
        for (int grade = 0; grade < count; ++grade)
            rows += "<e slCharacterUniqueNumber='" + std::to_string(hero) + "' ucReinforcementRank='"
                + std::to_string(grade) + "' slItemUniqueNumber1='2' slItemUniqueNumber2='2'/>";
        return rows;
    }
};

TEST_F(HeroTablesTest, PlayableHeroesHaveTheSameNumberOfGrades)
{
    texts["hero"] = "<h slCharacterUniqueNumber='5' slSoulUniqueNumber='50'/><h slCharacterUniqueNumber='6'/>"
                    "<h slCharacterUniqueNumber='150'/>";
    // Hero 6 is one grade short of hero 5, which refuses the load. In the second try hero 150 is
    // short as well but doesn't count, and the surplus grade of hero 6 does no harm.
    texts["equip"] = grades(5, 12) + grades(6, 11);
    EXPECT_FALSE(load());
    texts["equip"] = grades(5, 12) + grades(6, 13) + grades(150, 11); // there is no thirteenth grade
    ASSERT_TRUE(load());
    EXPECT_EQ(heroes->get_MAX_RANK_COUNT(), 12);
    EXPECT_EQ(heroes->GetEquipItemTargetCharacterSize(2), 12) << "worn in two slots, by heroes with soul stones";
    // Hero and grade are packed into one number: 5 * 1000 + 4.
    EXPECT_EQ(heroes->GetEquipItemTargetCharacter(2, 4), 5004);
    const ST_CharacterInfo* hero = heroes->GetCharacterInfo(5);
    // The sum covers the grades below the one asked for: none at 0, one at 1 and eleven at 11,
    // which makes 154. Grade 12 is out of range and gives 0 instead of a full sum.
    EXPECT_EQ(hero->GetEquipItemAccumulateStat(0, STAT_POWER), 0);
    EXPECT_EQ(hero->GetEquipItemAccumulateStat(1, STAT_POWER), 14);
    EXPECT_EQ(hero->GetEquipItemAccumulateStat(11, STAT_POWER), 11 * 14);
    EXPECT_EQ(hero->GetEquipItemAccumulateStat(12, STAT_POWER), 0);
}

TEST_F(HeroTablesTest, TheSkillCountDecidesHowManySkillsAreRead)
{
    std::string skillIds;
    for (int i = 1; i <= 12; ++i)
        skillIds += " exSkill" + std::to_string(i) + "='" + std::to_string(i) + "'";
    // Without a count, four skills are read although the stored count is 0. A count of 12 is cut
    // to 10, and a count of 1 leaves the other attributes unread. Ids start at 1, so a slot at 0
    // is one that wasn't read.
    const struct {
        const char* count;
        int stored, read;
    } cases[] = {{"", 0, 4}, {" ucExtraSkillCount='12'", 10, 10}, {" ucExtraSkillCount='1'", 1, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.count);
        ASSERT_TRUE(loadWith("hero", "<h slCharacterUniqueNumber='5'" + skillIds + c.count + "/>"));
        const ST_CharacterInfo* hero = heroes->GetCharacterInfo(5);
        EXPECT_EQ(hero->ucExtraSkillCount, c.stored);
        EXPECT_EQ(std::count(std::begin(hero->exSkill), std::end(hero->exSkill), 0), kSkillSlots - c.read);
    }
}

TEST_F(HeroTablesTest, ExperienceGivesTheLowerLevelAtABorder)
{
    ASSERT_TRUE(load());
    // Level 1 ends at 100 and level 2 at 100 + 200 = 300, and a border value belongs to the lower
    // level. Experience beyond the table stays at level 2, even 2 to the 40th, which doesn't fit
    // in 32 bits.
    const struct {
        std::int64_t exp;
        int level;
    } cases[] = {{0, 1}, {100, 1}, {101, 2}, {300, 2}, {301, 2}, {1LL << 40, 2}};
    for (const auto& c : cases)
        EXPECT_EQ(heroes->GetLevelByExp(c.exp), c.level) << c.exp;
}

TEST_F(HeroTablesTest, EvolutionCountsItsSubStars)
{
    // The negative second cost is stored as 0 but doesn't end the count, so the third cost still
    // makes it 3 steps.
    texts["evolution"] = evolution(1, "ssSubNeedSoulCount1='10' ssSubNeedSoulCount2='-3' ssSubNeedSoulCount3='20'");
    ASSERT_TRUE(load());
    EXPECT_EQ(heroes->GetCharacterEvolutionInfo(1)->subStarSteps, 3);
    EXPECT_EQ(int{heroes->GetCharacterEvolutionInfo(1)->ssSubNeedSoulCount[1]}, 0);
    EXPECT_EQ(heroes->GetCharacterEvolutionInfo(2), nullptr);
}

TEST_F(HeroTablesTest, BadRecordsRefuseTheTable)
{
    // The other tables keep their good defaults, so a refusal comes from the record shown. Some
    // pairs mark a limit: sub star 5 loads and 6 doesn't. Others show what is let through, such as
    // a slot index of 10.
    const struct {
        const char* file;
        const char* records;
        bool loads;
    } cases[] = {
        {"substar", "<s ucStarRank='0' ucSubStarRank='1'/>", false},
        {"substar", "<s ucStarRank='8' ucSubStarRank='1'/>", false},
        {"substar", "<s ucStarRank='7' ucSubStarRank='6'/>", false},
        {"substar", "<s ucStarRank='7' ucSubStarRank='5'/>", true},
        {"power", "<p ucGrade='1'/>", false},
        {"evolution", "<e ucStartRank='1'/>", false},
        {"weapon", "<w ucWeaponLevel='13'/>", false},
        {"weapon", "<w/>", false},
        {"upgrade", "<u ucWeaponLevel='13'/>", false},
        {"upgrade", "<u ucWeaponLevel='0' siPowerMin='1'/>", true},
        {"option", "<o ucStatType='25'/>", false},
        {"option", "<o ucStatType='4' rlStatBattlePower='1'/><o ucStatType='4'/>", false},
        {"slot", "<s ucSkillIndex='10'/>", true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(loadWith(c.file, c.records), c.loads) << c.file << ": " << c.records;
}

TEST_F(HeroTablesTest, UpgradeRewardsAndAvatars)
{
    pack({{"reward.xml",
              "<Root><r ssEqiupItemExpSumMin='1' ssEqiupItemExpSumMax='100' ucUpgradeReward_PointType='3'"
              " ssUpgradeReward_PointValue='1' siUpgradeReward_PointParam='0'/>"
              "<r ssEqiupItemExpSumMin='50' ssEqiupItemExpSumMax='0' ucUpgradeReward_PointType='3'"
              " ssUpgradeReward_PointValue='2' siUpgradeReward_PointParam='0'/></Root>"},
        {"avatar.xml", "<Root><a id='5' ad='12' fn='x;Fn:unshowBone:hat;y'/><a id='6' fn='other'/></Root>"}});
    CharacterInfoMgr tables(nullptr);
    ASSERT_TRUE(tables.load_character_upgrade_reward("Kelda/data/reward.xml"));
    // The ranges overlap, and at 60 the first record wins. The second has a highest sum of 0,
    // which means no upper end, so 150 falls to it. At 0 no range fits, and the 9s put in
    // beforehand show that the point is cleared.
    for (const auto& [sum, value] : {std::pair{0, 0}, {60, 1}, {100, 1}, {150, 2}}) {
        ST_Point point{9, 9, 9};
        tables.GetCharacter_UpgradeRewardInfo(sum, point);
        EXPECT_EQ(std::int32_t{point.value}, value) << sum;
    }
    EXPECT_FALSE(tables.loadAvatarXml(""));
    ASSERT_TRUE(tables.loadAvatarXml("Kelda/data/avatar.xml"));
    EXPECT_EQ(tables.getAd_byUnique(5), 12);
    EXPECT_EQ(tables.getAd_byUnique(6), -1);
    EXPECT_EQ(tables.getUnShowBoneName_byUnique(5), "x;Fn:unshowBone:hat;y");
    EXPECT_EQ(tables.getUnShowBoneName_byUnique(6), "");
}

TEST_F(HeroTablesTest, SkillSlotsOpenByRankAndStar)
{
    // Slot 0 opens on rank alone. Slot 3 has the same rank but names no star either, and it stays
    // shut at rank 5 and star 1. Slot 4 needs both rank 2 and star 3, and two cases miss one of
    // them at a time. Slots 5 and 10 have no record.
    texts["slot"] = "<s ucSkillIndex='0' ucSkillOpenReinforcementRank='5'/>"
                    "<s ucSkillIndex='3' ucSkillOpenReinforcementRank='5'/>"
                    "<s ucSkillIndex='4' ucSkillOpenReinforcementRank='2' ucSkillOpenEvolutionRank='3'/>";
    texts["price"] = "<p ssSkillLevel='1' siLevelUpPrice5='10'/><p ssSkillLevel='2' siLevelUpPrice5='20'/>";
    ASSERT_TRUE(load());
    const struct {
        int rank, star, slot;
        bool open;
    } cases[] = {{5, 1, 0, true}, {4, 1, 0, false}, {5, 1, 3, false}, {2, 3, 4, true}, {2, 2, 4, false},
        {1, 3, 4, false}, {11, 7, 5, false}, {11, 7, 10, false}};
    for (const auto& c : cases)
        EXPECT_EQ(skills.CanUseSkill(static_cast<std::uint8_t>(c.rank), static_cast<std::uint8_t>(c.star),
                      static_cast<std::uint8_t>(c.slot)),
            c.open)
            << "rank " << c.rank << " star " << c.star << " slot " << c.slot;
    EXPECT_EQ(skills.getOpenSkillIndexByEvolutionRank(3), 4);
    // Slots count from 0 but the price attributes from 1, so slot 4 reads siLevelUpPrice5. The
    // total asked for up to level 5 is 10 + 20, since levels without a record add nothing.
    EXPECT_EQ(skills.GetSkillLevelUpPrice(4, 2), 20);
    EXPECT_EQ(skills.GetSkillLevelUpTotalPrice(4, 1, 5), 30);
    EXPECT_EQ(skills.GetSkillLevelUpTotalPrice(10, 1, 5), 0);

    pack({{"charge.xml", "<root><c point='10'/><c/><c point='20'/><c point='50'/></root>"}});
    EXPECT_EQ(skills.getSkillPointChargePrice(0), 0);
    ASSERT_TRUE(skills.load_skillpoint_chargeInfo("Kelda/data/charge.xml"));
    // The empty record takes no place, so 10, 20 and 50 are charges 0, 1 and 2. Numbers outside
    // that are held at the nearest end.
    for (const auto& [n, price] : {std::pair{-1, 10}, {0, 10}, {1, 20}, {7, 50}})
        EXPECT_EQ(skills.getSkillPointChargePrice(n), price) << n;
}

TEST_F(HeroTablesTest, WeaponLevelsFollowTheOrderOfTheFile)
{
    texts["upgrade"] = "<u ucWeaponLevel='5'/><u ucWeaponLevel='2' siPowerMin='3' siPowerMax='9' siAgilityMax='9'/>";
    // A second record for level 1 must not turn into level 3 by its place in the file.
    texts["weapon"] += "<w ucWeaponLevel='1' siOnwerCharacterUniqueNumber='5' siPower='30'/>";
    ASSERT_TRUE(load());
    EXPECT_EQ(weapons.GetMaxWeaponLevel(), 2) << "of the last record";
    EXPECT_EQ(weapons.GetWeaponBasicStatValue(5, 2, STAT_POWER), 20);
    EXPECT_EQ(weapons.GetWeaponInfo(5, 3), nullptr);
    EXPECT_EQ(weapons.GetWeaponInfo(5, 0), nullptr);
    EXPECT_EQ(weapons.GetWeaponOptionAddStatValueMin(2, STAT_POWER), 3);
    EXPECT_EQ(weapons.GetWeaponOptionAddStatValueMax(2, STAT_POWER), 9);
    EXPECT_EQ(weapons.GetWeaponOptionAddStatValueMax(2, STAT_AGILITY), 0) << "no range without a minimum";
}

TEST_F(HeroTablesTest, SoulStoneChancesSumToAThousandInEachRecord)
{
    const std::string costs = "ucDivideType='1' ucPremium='0' siDivideCostGold='5' ssDivideCostCrystal='6' ";
    // These three chances add up to 950, and a case built on them supplies the rest. The negative
    // case does reach 1000, as 950 + 60 - 10, and is refused all the same.
    const std::string full = costs + "ssProbabilityRank0='500' ssProbabilityRank1='300' ssProbabilityRank2='150' ";
    const struct {
        const char* name;
        std::string attributes;
        bool loads;
    } cases[] = {
        {"four ranks", full + "ssProbabilityRank3='50'", true},
        {"one short", full + "ssProbabilityRank3='49'", false},
        {"a negative chance", full + "ssProbabilityRank3='60' ssProbabilityRank4='-10'", false},
        {"no type", "ssProbabilityRank0='1000'", false},
        {"a type that isn't there",
            "ucDivideType='9' ucPremium='0' siDivideCostGold='5' ssDivideCostCrystal='6'"
            " ssProbabilityRank0='1000'",
            true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        pack({{"d.xml", "<SOULSTONEDIVIDEINFO><d " + c.attributes + "/></SOULSTONEDIVIDEINFO>"}});
        CSoulStoneDivideInfoMgr divide;
        EXPECT_EQ(divide.load("Kelda/data/d.xml"), c.loads);
    }
    // The loop ended with the type 9 record packed, so the good one is packed again before the
    // lookups.
    pack({{"d.xml", "<SOULSTONEDIVIDEINFO><d " + cases[0].attributes + "/></SOULSTONEDIVIDEINFO>"}});
    CSoulStoneDivideInfoMgr divide;
    ASSERT_TRUE(divide.load("Kelda/data/d.xml"));
    EXPECT_EQ(int{divide.GetSoulStoneDivideInfo(1, 0)->ssProbabilityRank[1]}, 300);
    EXPECT_EQ(divide.GetSoulStoneDivideInfo(2, 0), nullptr);
}

}
