/*
 * Checks how a hero's stats, power, experience and starting values follow from the tables. The
 * fixture builds one hero, and each test gets its own, so changes to it don't reach the next test.
 * The fixture's tests call load() before they ask for values. stat() returns the total and leaves
 * its two parts in base and bonus. The last test looks at the hero's record alone and needs no
 * tables.
 */
#include "data/CharacterStat.h"
#include "data/HeroTables.h"

namespace {

class CharacterStatTest : public HeroTables {
protected:
    // Level 11, three and a half stars, one equipped item with two stars, a weapon with two options.
    CharacterStatTest()
    {
        hero.id = 5;
        hero.reinforcementRank = 1;
        hero.star = 3;
        hero.subStar = 2;
        hero.level = 11;
        hero.weaponLevel = 2;
        hero.skillLevels[0] = 4;
        hero.skillLevels[2] = 1; // behind a closed slot
        hero.equips[3] = {1, 30};
        hero.weaponOptions[0] = {STAT_POWER, 5};
        hero.weaponOptions[1] = {STAT_POWER, 6};
        hero.weaponOptions[3] = {STAT_POWER, 9}; // behind an empty one
    }

    // base and bonus are overwritten by the call, so they have to be checked before the next one.
    float stat(int type, bool skipSkills = false)
    {
        return GetCharacterStatValue_ByType(static_cast<std::uint8_t>(type), hero, heroes.get(), items.get(), &skills,
            &weapons, &base, &bonus, skipSkills);
    }

    ST_Character hero;
    // No test expects -1, so a call that leaves base or bonus unset is noticed.
    float base = -1;
    float bonus = -1;
};

TEST_F(CharacterStatTest, EveryPartOfTheHeroCounts)
{
    ASSERT_TRUE(load());
    // For power, base 153 and bonus 48 add up to 201; without skills the bonus is 45. Other totals
    // aren't plain sums: life is (1454 + 964) * 1.1, attack gets 5 more than 91 + 48, and side
    // step has a total of 0 beside a base of about 69.5.
    const struct {
        const char* name;
        int type;
        bool skipSkills;
        float total, base, bonus;
    } cases[] = {
        {"power", STAT_POWER, false, 201, 100 + 4 * 10 + 6 + 7, 14 + 3 + 31},
        {"power without skills", STAT_POWER, true, 198, 153, 45},
        {"agility", STAT_AGILITY, false, 70, 70, 0},
        {"life", STAT_LIFE_FORCE, false, 2418 * 1.1f, 500 + 18 * 53, 100 + 18 * 48},
        {"life without skills", STAT_LIFE_FORCE, true, 2364 * 1.1f, 1454, 100 + 18 * 45},
        {"attack, sub-star only in the total", STAT_PHYSICAL_ATTACK, false, 144, 30 + 8 + 53, 48},
        {"defence", STAT_PHYSICAL_DEFENSE, false, 53 / 7.0f + 20 / 14.0f + 48 / 7.0f, 9, 48 / 7.0f},
        {"side step, agility only in the base", STAT_SIDE_STEP, false, 0, 69.5134f, 0},
        {"side step without skills", STAT_SIDE_STEP, true, 0, 0, 0},
        {"a whole stat", STAT_REMEDIAL_VALUE, false, 4, 4, 0},
        {"a percent stat", STAT_LIFE_FORCE_PLUS_PERCENT, true, 10, 10, 0},
        {"no such stat", STAT_COUNT, false, 0, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_NEAR(stat(c.type, c.skipSkills), c.total, 0.001);
        EXPECT_NEAR(base, c.base, 0.001);
        EXPECT_NEAR(bonus, c.bonus, 0.001);
    }
    // The parts are 107 + 200.2 + 40 + 73 + 45 = 465.2, and the cast cuts this to 465.
    EXPECT_EQ(GetCharacterBattlePower(hero, heroes.get(), items.get(), &skills, &weapons),
        static_cast<int>((20 + 87) + 11 * (7 + 7) * 1.3 + (2 * 15 + 10) + (62 + 11) + (40 + 5)));
}

TEST_F(CharacterStatTest, TheAttackTypeChoosesTheStatBehindTheAttack)
{
    // Kept from before the loop, so that each round puts its type into the unchanged record.
    // substr(2) drops the "<h" that the new beginning supplies.
    const std::string record = texts["hero"];
    const struct {
        // Types 1 and 2 differ in the second part, 8 or 28. Type 3 has no base at all, which
        // leaves the 5 that goes into the total alone.
        int type;
        float total, base;
    } cases[] = {{1, 30 + 8 + 5, 38}, {2, 30 + 28 + 5, 58}, {3, 5, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        texts["hero"] = "<h ucType='" + std::to_string(c.type) + "'" + record.substr(2);
        ASSERT_TRUE(load());
        EXPECT_NEAR(stat(STAT_PHYSICAL_ATTACK), c.total, 0.001);
        EXPECT_NEAR(base, c.base, 0.001);
    }
}

TEST_F(CharacterStatTest, AStatOfAnUnknownItemOrHeroIsZero)
{
    ASSERT_TRUE(load());
    // One unknown item makes the whole stat zero, not just its own share.
    hero.equips[0] = {77, 0};
    EXPECT_EQ(stat(STAT_POWER), 0);
    EXPECT_EQ(base, 153) << "the base was known before the item was missed";
    EXPECT_EQ(bonus, 0);
    EXPECT_EQ(stat(STAT_REMEDIAL_VALUE), 0);
    // The slot is emptied first, so that the zeros below come from the unknown hero and not from
    // the item.
    hero.equips[0] = {};
    hero.id = 6;
    EXPECT_EQ(stat(STAT_POWER), 0);
    // A null hero table gives 0 as well.
    EXPECT_EQ(GetCharacterPower(hero, nullptr, items.get(), &skills, &weapons), 0);
    EXPECT_EQ(GetCharacterBattlePower(hero, heroes.get(), items.get(), &skills, &weapons), 0);
}

TEST_F(CharacterStatTest, GrowthStopsAtTheSeventhStar)
{
    ASSERT_TRUE(load());
    // Two sub-stars raise the growth from 3 to 4. At seven stars it is 8 with or without
    // sub-stars, and star counts of 0 and 8 give no growth.
    const struct {
        int star, subStar;
        float growth;
    } cases[] = {{3, 0, 3}, {3, 2, 4}, {7, 0, 8}, {7, 5, 8}, {0, 0, 0}, {8, 0, 0}};
    for (const auto& c : cases) {
        hero.star = static_cast<std::uint8_t>(c.star);
        hero.subStar = static_cast<std::uint8_t>(c.subStar);
        EXPECT_EQ(GetCharacterPowerIncrement(hero, heroes.get()), c.growth) << c.star << "." << c.subStar;
    }
}

TEST_F(CharacterStatTest, ExperienceFillsUpToTheLevelCapAndNeverFalls)
{
    ASSERT_TRUE(load());
    // With a level cap of 2 a hero can hold 300 experience. From 290 there is room for 10 of the
    // 100. From 500 the room is -200, of which nothing is applied, so the 500 stay.
    const struct {
        const char* name;
        std::int64_t exp;
        int gain, room, applied, level;
    } cases[] = {
        {"fits", 50, 20, 20, 20, 1},
        {"levels up", 50, 100, 100, 100, 2},
        {"cut at the cap", 290, 100, 10, 10, 2},
        {"above the cap already", 500, 100, -200, 0, 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        hero.exp = c.exp;
        hero.level = 1;
        // Asked before the change, since Change_CharacterExp() alters the experience from which
        // the room is worked out.
        EXPECT_EQ(Get_CharacterUpExp(hero, c.gain, 2, heroes.get()), c.room);
        EXPECT_EQ(Change_CharacterExp(hero, c.gain, 2, heroes.get()), c.applied);
        EXPECT_EQ(std::int64_t{hero.exp}, c.exp + c.applied);
        EXPECT_EQ(int{hero.level}, c.level);
    }
    EXPECT_EQ(Change_CharacterExp(hero, 5, 99, heroes.get()), 0) << "no such level";
    // The hero still has the 500 experience of the last case, which gave level 2 there. Being at 9
    // already, he isn't lowered to it.
    hero.level = 9;
    Change_CharacterExp(hero, 0, 2, heroes.get());
    EXPECT_EQ(int{hero.level}, 9);
}

TEST_F(CharacterStatTest, ANewHeroStartsAtItsStar)
{
    ASSERT_TRUE(load());
    // An unknown hero is refused before anything is written, so the record of the fixture
    // survives.
    EXPECT_FALSE(CreateNewCharacter(6, heroes.get(), hero));
    EXPECT_EQ(int{hero.level}, 11) << "untouched";
    // Success overwrites the old hero: level 1, the star from the table, no equipment. The first
    // skill starts at 1, and the one behind the closed slot stays at 0.
    ASSERT_TRUE(CreateNewCharacter(5, heroes.get(), hero));
    EXPECT_EQ(int{hero.level}, 1);
    EXPECT_EQ(hero.star, 3);
    EXPECT_EQ(int{hero.skillLevels[0]}, 1);
    EXPECT_EQ(int{hero.skillLevels[2]}, 0);
    EXPECT_EQ(std::int32_t{hero.equips[3].itemId}, 0);
    // The two counts differ, 7 and 9, so mixing up the functions would show.
    EXPECT_EQ(Convert_SoulCount_ByCharacter(5, heroes.get()), 7);
    EXPECT_EQ(Convert_Gacha_SoulCount_ByCharacter(5, heroes.get()), 9);
    EXPECT_EQ(Convert_SoulCount_ByCharacter(6, heroes.get()), 0);
}

TEST(CharacterRecord, WeaponOptionsEndAtTheFirstGap)
{
    ST_Character hero;
    // Index 3 is left out, so counting stops there with 3, although the option at 4 has a value.
    // With all filled, the count ends at kWeaponOptions.
    for (const int i : {0, 1, 2, 4})
        hero.weaponOptions[i].value = 1;
    EXPECT_EQ(hero.GetMaxWeaponOptionLevel(), 3);
    for (ST_WeaponOption& option : hero.weaponOptions)
        option.value = 1;
    EXPECT_EQ(hero.GetMaxWeaponOptionLevel(), kWeaponOptions);
}

}
