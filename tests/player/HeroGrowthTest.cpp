/*
 * Checks how a hero is stored, equipped, ranked up, given stars, skills and experience, and what
 * that costs the player. A test usually calls own and give to set the scene, asks a checking
 * method, runs the action and compares the hero, the bag and the purse. Plans and rewards come
 * back through output parameters, and the plain rank up is handed the slot and reward that its
 * check found. Refusals matter as much as successes: they must leave items and money as they were.
 */
#include "GrowthWorld.h"
#include "lib/Edition.h"

class HeroGrowth : public GrowthWorld {
protected:
    // The flag is global and outlives the fixture. The star test ends with it set, so without this
    // reset later tests in the same process would buy stars step by step.
    ~HeroGrowth() override { IS_JAPAN_VERSION = false; }

    // Writes the swords straight into the hero, past the bag and the equip check. The hero must
    // already be owned, since the pointer is used unchecked.
    void wearEverything(int exp)
    {
        for (int slot = 0; slot < kEquipSlots; ++slot)
            player.GetCharacter(kHero)->equips[slot] = {kSword, static_cast<std::int16_t>(exp)};
    }
};

TEST_F(HeroGrowth, TheStoreHoldsNoMoreThanItsLimit)
{
    CharacterMgr heroes;
    std::vector<ST_Character> list(kMaxOwnedHeroes);
    // Numbers start at 1 because a hero with number 0 is refused.
    for (int i = 0; i < kMaxOwnedHeroes; ++i)
        list[static_cast<std::size_t>(i)].id = i + 1;
    EXPECT_FALSE(heroes.addCharacterData({})) << "nobody without a number";
    heroes.addCharacterData(list[0]);
    // Hero 1 is already stored, so a list as long as the whole store is one too many, even though
    // it names that hero again.
    heroes.SetCharacterData(list.data(), kMaxOwnedHeroes);
    EXPECT_EQ(heroes.GetCharacterCount(), 1) << "a list that does not fit is ignored whole";
    // Kept to show that filling the store does not move the heroes already in it; references to
    // them must stay valid.
    const ST_Character* first = heroes.GetCharacter(1);
    heroes.SetCharacterData(list.data() + 1, kMaxOwnedHeroes - 1);
    EXPECT_EQ(heroes.GetCharacterCount(), kMaxOwnedHeroes);
    EXPECT_FALSE(heroes.addCharacterData(list[0]));
    EXPECT_EQ(heroes.GetCharacter(1), first);
}

TEST_F(HeroGrowth, EquipmentIsShownByHowNearItIsAndWornOnce)
{
    own(kHero);
    give({{kSword, 1}, {kPlate, 1}, {kOre, 3}, {kStrap, 1}});
    int items[kEquipSlots];
    int states[kEquipSlots];
    // Wearing takes the one sword out of the bag, which is why the other four sword slots then
    // show 1.
    ASSERT_TRUE(player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(kHero, 0));
    ASSERT_TRUE(player.Get_character_equiped(kHero, items, states));
    // 4 is worn, 3 lies in the bag, 2 can be composed from parts and 1 is out of reach. The last
    // slot shows 2 because one plate, three ores for a second plate and a strap make its shield.
    EXPECT_EQ(std::to_array(states), (std::array{4, 1, 1, 1, 1, 2}));
    give({{kSword, 1}});
    player.Get_character_equiped(kHero, items, states);
    // A single new sword turns four slots to 3, as a slot is judged without regard to the others
    // that want the same item.
    EXPECT_EQ(std::to_array(states), (std::array{4, 3, 3, 3, 3, 2}));
    // There are six slots, so 6 is one past the last.
    EXPECT_FALSE(player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(kHero, 6));
    EXPECT_FALSE(player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(kHero, 5)) << "composable is not owned";
}

TEST_F(HeroGrowth, ARankUpTakesSixItemsAndRewardsTheirExperience)
{
    ST_Character& hero = own(kHero, 3, 1);
    ST_Point reward;
    int slot = 0;
    wearEverything(5);
    hero.equips[3] = {};
    EXPECT_FALSE(player.Can_Character_Reinforcement(kHero, reward, slot)) << "one slot is empty";

    wearEverything(5);
    // Leaves room for one powder below the limit of 9999, so the reward for six swords with 5
    // points apiece has to be cut.
    give({{kPowder, 9998}});
    ASSERT_TRUE(player.Can_Character_Reinforcement(kHero, reward, slot));
    EXPECT_EQ(reward, (ST_Point{POINT_ITEM, 1, kPowder})) << "cut to what the stack takes";
    // The slot that will open follows the new rank: going from rank 1 to 2 opens skill slot 2,
    // which then starts at level 1.
    EXPECT_EQ(slot, 2);
    ASSERT_TRUE(player.Character_Reinforcement(kHero, slot, reward));
    EXPECT_EQ(player.GetItemCount(kPowder), 9999);
    EXPECT_EQ(hero.reinforcementRank, 2);
    EXPECT_EQ(hero.skillLevels[2], 1);
    EXPECT_EQ(int{hero.equips[0].itemId}, 0);

    // Star 1 stops at rank 2, while star 3 may still rise from rank 10 but not from 11.
    const struct {
        int star;
        int rank;
        bool accepted;
    } cases[] = {{1, 1, true}, {1, 2, false}, {3, 10, true}, {3, 11, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.rank);
        hero.star = static_cast<std::uint8_t>(c.star);
        hero.reinforcementRank = static_cast<std::uint8_t>(c.rank);
        // Swords without experience are worth no powder, so the reward must come back empty
        // whether the rank up is accepted or refused.
        wearEverything(0);
        EXPECT_EQ(player.Can_Character_Reinforcement(kHero, reward, slot), c.accepted);
        EXPECT_EQ(reward, ST_Point{});
    }
}

TEST_F(HeroGrowth, AQuickRankUpPlansPaysAndKeepsTheRest)
{
    ST_Character& hero = own(kHero);
    give({{kSword, 6}, {kPlate, 1}, {kOre, 4}, {kStrap, 1}, {kSmallPotion, 1}, {kBigPotion, 3}});
    QuickReinforcement plan;
    ASSERT_EQ(player.Get_Character_Quick_Reinforcement_Info(kHero, plan), 1);
    // Five swords are taken as they are and the shield is broken down into one plate, three ores
    // and a strap. The experience needed is 201, since two big potions alone fall one point short
    // in the refusal test; the small one adds 10 to their 200.
    EXPECT_EQ(
        plan.parts, (ItemPlan{{kSword, 5}, {kPlate, 1}, {kOre, 3}, {kStrap, 1}, {kSmallPotion, 1}, {kBigPotion, 2}}));
    // 100 for the shield and 50 for the plate made from ore.
    EXPECT_EQ(plan.money, 150);
    EXPECT_EQ(plan.exp, 210);
    EXPECT_EQ(plan.levelsGained, 2);

    ASSERT_TRUE(player.Character_Quick_Reinforcement(kHero));
    EXPECT_EQ(bag(), (std::map<int, int>{{kSword, 1}, {kOre, 1}, {kBigPotion, 1}}));
    EXPECT_EQ(player.purse.gameMoney, 999850);
    EXPECT_EQ(hero.reinforcementRank, 1);
    EXPECT_EQ(int{hero.level}, 3);
    EXPECT_EQ(std::int64_t{hero.exp}, 210);
}

TEST_F(HeroGrowth, AFreeQuickRankUpIsNoRefusal)
{
    ST_Character& hero = own(kHero);
    wearEverything(0);
    // The six items are already worn and the bag is empty, so there is nothing to take. An empty
    // plan still has to count as a success.
    ASSERT_TRUE(player.Character_Quick_Reinforcement(kHero));
    EXPECT_EQ(hero.reinforcementRank, 1);
}

TEST_F(HeroGrowth, AFullBagCostsTheRewardNotTheRank)
{
    const ST_Character& hero = own(kHero);
    // Fills the bag to its last stack with items other than powder, so the powder reward would
    // need a stack that no longer fits.
    for (int id = 1000; player.items().GetItemListCount() < ItemMgr::kMaxStacks; ++id)
        give({{id, 1}});
    ST_Point reward;
    int slot = 0;
    wearEverything(5);
    ASSERT_TRUE(player.Can_Character_Reinforcement(kHero, reward, slot));
    EXPECT_TRUE(player.Character_Reinforcement(kHero, slot, reward));
    // The first rank up used up the worn items, so the slots are filled again.
    wearEverything(5);
    EXPECT_TRUE(player.Character_Quick_Reinforcement(kHero));
    EXPECT_EQ(hero.reinforcementRank, 2);
    EXPECT_EQ(player.GetItemCount(kPowder), 0);
}

TEST_F(HeroGrowth, AQuickRankUpNamesWhatIsMissing)
{
    // A refused row spoils one condition and keeps the others good, so its code can have one
    // cause. Money is 100 here, not 150, because both plates are in the bag.
    const struct {
        const char* name;
        int star, rank, playerLevel, potions, swords, money;
        int code;
    } cases[] = {
        {"rank", 3, 11, 10, 3, 6, 999, 2},
        {"star", 1, 2, 10, 3, 6, 999, 3},
        {"part", 3, 0, 10, 3, 4, 999, 4},
        {"one point of experience", 3, 0, 10, 2, 6, 999, 5},
        {"player level", 3, 0, 1, 3, 6, 999, 6},
        {"money", 3, 0, 10, 3, 6, 99, 7},
        {"nothing", 3, 0, 10, 3, 6, 100, 1},
    };
    // The rank needs a hero of level 3. A level 1 player may raise heroes to level 2 and is
    // refused, a level 10 player to level 8.
    enter({{"player_level.xml",
        "<root><l ssLevel='1' slNeedExp='9' ssCharacterLevelMax='2'/>"
        "<l ssLevel='10' slAccrueExp='9' ssCharacterLevelMax='8'/></root>"}});
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // The player is reused, so it is blanked first and then set up again; otherwise items and
        // money of the previous row would count.
        player.init();
        player.SetDataVersion(1);
        own(kHero, c.star, c.rank);
        give({{kSword, c.swords}, {kPlate, 2}, {kStrap, 1}, {kBigPotion, c.potions}});
        player.purse.level = c.playerLevel;
        player.purse.gameMoney = c.money;
        const auto held = bag();
        QuickReinforcement plan;
        EXPECT_EQ(player.Get_Character_Quick_Reinforcement_Info(kHero, plan), c.code);
        EXPECT_EQ(player.Character_Quick_Reinforcement(kHero), c.code == 1);
        // The check has to come before the first item or coin is taken, so a refusal must match
        // the snapshot.
        if (c.code != 1) {
            EXPECT_EQ(bag(), held);
            EXPECT_EQ(player.purse.gameMoney, c.money);
        }
    }
}

TEST_F(HeroGrowth, StarsCostStonesAndMoney)
{
    // A whole star costs 40 stones and 400 money. By steps it costs 18 stones: with 17, two steps
    // take 11 and the 6 left are short of the 7 for the third. Money is due with the last step, so
    // 17 stones work with an empty purse. If 18 stones meet 399 money, not even the first two
    // steps are taken.
    const struct {
        const char* name;
        bool byStep;
        int star, stones, money;
        bool accepted;
        int newStar, subStar, stonesLeft, moneyLeft;
    } cases[] = {
        {"one stone short", false, 3, 39, 400, false, 3, 0, 39, 400},
        {"money short", false, 3, 40, 399, false, 3, 0, 40, 399},
        {"exact", false, 3, 40, 400, true, 4, 0, 0, 0},
        {"the last star", false, 7, 999, 999, false, 7, 0, 999, 999},
        {"no step", true, 3, 4, 400, false, 3, 0, 4, 400},
        {"two steps of three", true, 3, 17, 0, true, 3, 2, 6, 0},
        {"all steps", true, 3, 18, 400, true, 4, 0, 0, 0},
        {"all steps without the money", true, 3, 18, 399, false, 3, 0, 18, 399},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Stones and heroes of the previous row must go, or they would add to this one.
        player.items().init();
        player.characters().init();
        IS_JAPAN_VERSION = c.byStep;
        const ST_Character& hero = own(kHero, c.star, 1);
        give({{kSoulStone, c.stones}});
        player.purse.gameMoney = c.money;
        EXPECT_EQ(player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(kHero), c.accepted);
        EXPECT_EQ(hero.star, c.newStar);
        EXPECT_EQ(hero.subStar, c.subStar);
        // The bool compares as 0 or 1: reaching star 4 opens skill slot 1 at level 1, and
        // otherwise it stays closed.
        EXPECT_EQ(hero.skillLevels[1], c.newStar == 4 && c.accepted);
        EXPECT_EQ(player.GetItemCount(kSoulStone), c.stonesLeft);
        EXPECT_EQ(player.purse.gameMoney, c.moneyLeft);
    }
}

TEST_F(HeroGrowth, SoulStonesCallAHeroAtItsStartStar)
{
    give({{kSoulStone, 61}});
    // The hero is not owned yet, so the same request calls it instead of adding a star, for 60
    // stones and 31 money.
    ASSERT_TRUE(player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(kHero));
    EXPECT_EQ(player.characters().GetStarRank(kHero), 3);
    EXPECT_EQ(player.GetItemCount(kSoulStone), 1);
    EXPECT_EQ(player.purse.gameMoney, 1000000 - 31);
    EXPECT_FALSE(player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(6)) << "it has no soul stones";
}

TEST_F(HeroGrowth, SkillsRiseOnlyWhenPaid)
{
    ST_Character& hero = own(kHero);
    // Two steps for slot 0 and none for the others; together they cost 30, so 29 must change
    // nothing.
    std::array<std::int16_t, kSkillSlots> steps{2};
    player.purse.gameMoney = 29;
    EXPECT_FALSE(player.CharacterSkillLevelIncrease(kHero, steps));
    EXPECT_EQ(int{hero.skillLevels[0]}, 1);
    player.purse.gameMoney = 30;
    EXPECT_TRUE(player.CharacterSkillLevelIncrease(kHero, steps));
    EXPECT_EQ(int{hero.skillLevels[0]}, 3);
    EXPECT_EQ(player.purse.gameMoney, 0);
    // The quest counts levels gained, not calls.
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_SKILL_LEVEL), 2);

    steps = {0, 1};
    EXPECT_FALSE(player.CharacterSkillLevelIncrease(kHero, steps)) << "the slot opens at rank 1";
}

TEST_F(HeroGrowth, APlayerWhoRisesKeepsHisStamina)
{
    enter({{"player_level.xml",
        "<root><l ssLevel='1' slNeedExp='9' ssStaminaMax='60'/>"
        "<l ssLevel='2' slAccrueExp='9' slNeedExp='9' ssStaminaMax='62'/>"
        "<l ssLevel='3' slAccrueExp='18' ssStaminaMax='64' ssLevelUpBonusStamina='20'/></root>"}});
    player.purse.level = 1;
    // Stamina is full at level 1, 60 of 60. The rise to level 2 lifts the maximum to 62 without
    // filling it, so recovery must start then.
    player.purse.stamina.stored = 60;
    ASSERT_TRUE(player.grant(POINT_PLAYER_EXP, 9));
    EXPECT_EQ(player.purse.level, 2);
    EXPECT_EQ(player.GetCurrentStamina(), 60);
    // One point returns after 360.
    now += 360;
    EXPECT_EQ(player.GetCurrentStamina(), 61);
    ASSERT_TRUE(player.grant(POINT_PLAYER_EXP, 9));
    // The bonus of 20 is added on top of 61 and may pass the maximum of 64; being above it,
    // stamina has no recovery running and its start is 0.
    EXPECT_EQ(player.GetCurrentStamina(), 81);
    EXPECT_EQ(player.purse.stamina.start, 0);
}

TEST_F(HeroGrowth, PotionsMayWasteLessThanOne)
{
    const ST_Character& hero = own(kHero);
    EXPECT_EQ(player.Get_Character_MaxLevel(kHero), 6);
    give({{kBigPotion, 9}});
    // A big potion is worth 100 and the hero can take 600. Six fit exactly, seven still give 600
    // and eight are refused with 0.
    EXPECT_EQ(player.Get_Item_Use_Exp(kHero, kBigPotion, 6), 600);
    EXPECT_EQ(player.Get_Item_Use_Exp(kHero, kBigPotion, 7), 600);
    EXPECT_EQ(player.Get_Item_Use_Exp(kHero, kBigPotion, 8), 0);

    // The amount is read and written: 250 gives two levels, while 5000 is cut to 600 and gives
    // five, from level 1 to the limit of 6.
    int exp = 250;
    EXPECT_EQ(player.Get_PredictChangedLevel(kHero, exp), 2);
    exp = 5000;
    EXPECT_EQ(player.Get_PredictChangedLevel(kHero, exp), 5);
    EXPECT_EQ(exp, 600);

    bool isGrantFailed = false;
    EXPECT_TRUE(player.update_Item_Use_Exp(kHero, kBigPotion, 6, isGrantFailed));
    EXPECT_EQ(int{hero.level}, 6);
    EXPECT_FALSE(player.update_Item_Use_Exp(kHero, kBigPotion, 1, isGrantFailed)) << "the hero is full";
    EXPECT_EQ(player.GetItemCount(kBigPotion), 3);
}

TEST_F(HeroGrowth, OwnedHeroesAreCountedForMissions)
{
    own(kHero, 5, 4);
    own(6, 5, 2);
    // The rank asked for is a minimum: rank 4 counts for 3, rank 2 does not.
    EXPECT_EQ(player.characters().GetReinforcementRankCharacterCount(3), 1);
    // Only stars gained by evolution count. The first hero starts at star 3, so it counts for 5
    // but not for 3.
    EXPECT_EQ(player.characters().GetEvolutionCharacterCount(3), 1) << "one of them started there";
    EXPECT_EQ(player.characters().GetEvolutionCharacterCount(5), 2);
}
