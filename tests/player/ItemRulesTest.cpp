/*
 * Checks what items do in the bag and on a hero: stacking, composing, selling, strengthening
 * equipment and weapons, and exchanging soul stones. The bag has a limit per stack and the purse
 * one for money, and the tests probe both sides of these edges. Many actions come in two parts, a
 * check that fills in costs or results and a call that carries them out, so the order of the two
 * matters. Equipment materials and soul stones to divide are not passed as arguments but read from
 * the player's selections, which must be set beforehand.
 */
#include "GrowthWorld.h"
#include "data/StatType.h"

class ItemRules : public GrowthWorld {
protected:
    // A hero that wears a sword with so much experience in its first slot.
    ST_EquipItem& wear(int exp)
    {
        // The reference points into the stored hero, so a test can read the experience from it
        // after the player has changed it.
        ST_EquipItem& equip = own(kHero).equips[0];
        equip = {kSword, static_cast<std::int16_t>(exp)};
        return equip;
    }

    // Replaces the earlier choice and takes nothing from the bag; whether the items are held is
    // found out by the call that uses them.
    void choose(std::initializer_list<ST_Item> materials) { player.selections.reinforcementMaterials = materials; }
};

TEST_F(ItemRules, StacksComeInFrontAndCloseTheirGap)
{
    ItemMgr items;
    items.SetItemData(std::array{ST_Item{1, 9995}, ST_Item{2, 5}, ST_Item{3, 1}}.data(), 3);
    // The rows run in order on one store. Item 1 has room for 4 of 10 and then takes none. Taking
    // 6 of the 5 held does nothing, while taking 5 removes the stack. Number 0 is no item.
    const struct {
        int id;
        std::int64_t delta;
        int applied;
    } cases[] = {{1, 10, 4}, {1, 10000, 0}, {2, -6, 0}, {2, -5, -5}, {4, 3, 3}, {5, -1, 0}, {0, 1, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(items.ChangeItemData(c.id, c.delta), c.applied) << c.id << ' ' << c.delta;
    std::vector<int> order;
    for (int i = 0; i < items.GetItemListCount(); ++i)
        order.push_back(int{items.GetItemList()[i].itemId});
    // The new stack of item 4 goes to the front, and item 3 moves up into the place that item 2
    // left.
    EXPECT_EQ(order, (std::vector{4, 1, 3}));
    EXPECT_EQ(items.GetItemCount(3), 1);
}

TEST_F(ItemRules, PlainCompositionNeedsEveryPart)
{
    give({{kPlate, 1}, {kStrap, 2}});
    int index = 0;
    int part = 0;
    // A shield takes two plates and a strap. With one plate the check fails and names the plate as
    // the missing part.
    EXPECT_FALSE(player.items().CanCompositeItem(kShield, index, part));
    EXPECT_EQ(part, kPlate);
    EXPECT_FALSE(player.update_Item_Composite(kShield));
    EXPECT_FALSE(player.update_Item_Composite(kStrap)) << "it has no parts";

    give({{kPlate, 1}});
    // With all parts there, one coin too few must still leave both plates in the bag.
    player.purse.gameMoney = 99;
    EXPECT_FALSE(player.update_Item_Composite(kShield));
    EXPECT_EQ(player.GetItemCount(kPlate), 2);
    player.purse.gameMoney = 100;
    EXPECT_TRUE(player.update_Item_Composite(kShield));
    EXPECT_EQ(bag(), (std::map<int, int>{{kShield, 1}, {kStrap, 1}}));
    EXPECT_EQ(player.purse.gameMoney, 0);
}

TEST_F(ItemRules, QuickCompositionMakesOnlyWhatLacks)
{
    give({{kPlate, 1}, {kOre, 3}, {kStrap, 1}});
    ItemPlan parts;
    std::int64_t money = 0;
    // One plate is used as it is and the other is made from three ores, so the cost is 100 for the
    // shield plus 50 for that plate.
    ASSERT_TRUE(player.Can_Item_Composite_Quick(kShield, parts, money));
    EXPECT_EQ(parts, (ItemPlan{{kPlate, 1}, {kOre, 3}, {kStrap, 1}}));
    EXPECT_EQ(money, 150);
    EXPECT_FALSE(player.items().CanQuickCompositeItem(kShield, 2));
    // Item 114 lists itself among its parts, so the search through parts of parts has to end
    // instead of going round forever.
    EXPECT_FALSE(player.items().CanQuickCompositeItem(114, 1)) << "made of itself";

    ItemPlan used;
    ItemPlan missing;
    player.items().GetQuickComposite_NotEnoughItem(kShield, 2, used, missing);
    EXPECT_EQ(used, parts);
    // Two shields need four plates. One is held, so three must be made from nine ores, of which
    // six are missing, and the second strap is missing too.
    EXPECT_EQ(missing, (ItemPlan{{kOre, 6}, {kStrap, 1}}));

    EXPECT_TRUE(player.update_Item_Composite_Quick(kShield));
    EXPECT_EQ(bag(), (std::map<int, int>{{kShield, 1}}));
}

TEST_F(ItemRules, SellingPaysWholeOrNotAtAll)
{
    give({{kSword, 3}, {kOre, 1}});
    EXPECT_FALSE(player.update_Item_Sell(kSword, 4));
    EXPECT_FALSE(player.update_Item_Sell(kOre, 1)) << "worth nothing";
    // A sword brings 7. Two would bring 14 and pass the money limit by 1, so the sale is refused
    // whole rather than cut; one fits and leaves 6 below the limit.
    player.purse.gameMoney = 99999999 - 13;
    EXPECT_FALSE(player.update_Item_Sell(kSword, 2));
    EXPECT_TRUE(player.update_Item_Sell(kSword, 1));
    EXPECT_EQ(player.purse.gameMoney, 99999999 - 6);
    EXPECT_EQ(player.GetItemCount(kSword), 2);
}

TEST_F(ItemRules, TheGaugeWalksTheStars)
{
    // The stars cost 10, 20 and 30. With 59, the first two take 30 and 29 remain in the third
    // gauge. At 60 the top is reached and the gauge stays full, so 65 shows as an overflow of 5.
    const struct {
        int exp;
        bool isBelowTop;
        int star, gauge, gaugeMax, overflow;
    } cases[] = {{0, true, 0, 0, 10, 0}, {9, true, 0, 9, 10, 0}, {10, true, 1, 0, 20, 0}, {59, true, 2, 29, 30, 0},
        {60, false, 3, 30, 30, 0}, {65, false, 3, 30, 30, 5}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.exp);
        EquipReinforcement out;
        EXPECT_EQ(player.Get_Item_ReinforcementGageExp(kSword, c.exp, out), c.isBelowTop);
        EXPECT_EQ(out.star, c.star);
        EXPECT_EQ(out.gauge, c.gauge);
        EXPECT_EQ(out.gaugeMax, c.gaugeMax);
        EXPECT_EQ(out.overflow, c.overflow);
    }
}

TEST_F(ItemRules, EquipmentTakesOnlyTheExperienceThatFits)
{
    ST_EquipItem& equip = wear(50);
    give({{kPowder, 4}});
    // Two powders bring 14, which takes 50 to 64. The item holds 60, so 4 are reported as overflow
    // while the price still covers both powders.
    choose({{kPowder, 2}});
    player.purse.gameMoney = 20;
    EquipReinforcement out;
    ASSERT_TRUE(player.Get_Character_EquipItem_Reinforcement_Info(kHero, 0, out));
    EXPECT_EQ(out.gained, 14);
    EXPECT_EQ(out.overflow, 4);
    EXPECT_EQ(out.money, 20);

    player.purse.gameMoney = 19;
    EXPECT_FALSE(player.Character_EquipItem_Reinforcement(kHero, 0, out));
    // Entries for the same item must be added up: 3 and 3 are 6, but the bag holds 4.
    choose({{kPowder, 3}, {kPowder, 3}});
    player.purse.gameMoney = 20;
    EXPECT_FALSE(player.Character_EquipItem_Reinforcement(kHero, 0, out)) << "each stack alone would be held";
    EXPECT_EQ(player.GetItemCount(kPowder), 4);

    choose({{kPowder, 2}});
    EXPECT_TRUE(player.Character_EquipItem_Reinforcement(kHero, 0, out));
    EXPECT_EQ(int{equip.exp}, 60);
    EXPECT_EQ(player.purse.gameMoney, 0);
    EXPECT_EQ(player.GetItemCount(kPowder), 2);
    // One strengthening counts once, however many powders went into it.
    EXPECT_EQ(player.missions().GetMissionClearCount(kMissionEquipReinforcement), 1);
    EXPECT_EQ(player.dailyQuests().GetDailyQuestClearCount(QUEST_EQUIP_REINFORCEMENT), 1);

    player.purse.gameMoney = 1000;
    EXPECT_FALSE(player.Character_EquipItem_Reinforcement(kHero, 0, out)) << "full: the materials stay";
    EXPECT_EQ(player.GetItemCount(kPowder), 2);
    EXPECT_FALSE(player.Character_EquipItem_Reinforcement(kHero, 6, out));
}

TEST_F(ItemRules, CrystalsFillAnItemToItsTopStar)
{
    ST_EquipItem& equip = wear(15);
    int missing = 0;
    int crystals = 0;
    // From 15 to the top of 60 is 45 points at a crystal apiece, so 44 are refused.
    player.purse.crystals = 44;
    EXPECT_FALSE(player.Character_EquipItem_Reinforcement_VIP(kHero, 0, missing, crystals));
    player.purse.crystals = 45;
    EXPECT_TRUE(player.Character_EquipItem_Reinforcement_VIP(kHero, 0, missing, crystals));
    // The amount is given as the change to the purse, hence negative.
    EXPECT_EQ(crystals, -45);
    EXPECT_EQ(int{equip.exp}, 60);
    EXPECT_EQ(player.purse.crystals, 0);
    EXPECT_FALSE(player.Character_EquipItem_Reinforcement_VIP(kHero, 0, missing, crystals)) << "nothing is missing";
}

TEST_F(ItemRules, WeaponsNeedMoneyAndPower)
{
    ST_Character& hero = own(kHero);
    give({{kPowernite, 6}, {kPowernite + 1, 4}, {kPowder, 99}});
    const std::vector<ST_Item> enough{{kPowernite, 6}, {kPowernite + 1, 4}};
    // 1 allows the upgrade, 2 means too little money and 0 means unusable materials. In the row
    // with the stack named twice, 5 and 5 look like ten pieces although six are held.
    const struct {
        const char* name;
        int money;
        std::vector<ST_Item> materials;
        int code;
    } cases[] = {
        {"money", 499, enough, 2},
        {"none", 500, {}, 0},
        {"wrong kind", 500, {{kPowder, 99}}, 0},
        {"one stack named twice", 500, {{kPowernite, 5}, {kPowernite, 5}}, 0},
        {"enough", 500, enough, 1},
    };
    int money = 0;
    bool isSuccess = false;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        player.purse.gameMoney = c.money;
        EXPECT_EQ(player.CanWeaponUpgrade(kHero, c.materials, money, isSuccess), c.code);
    }
    // Still holds the result of the last row, which used full materials.
    EXPECT_TRUE(isSuccess) << "full power never fails";
    // The check decides success by chance beforehand; this call is told the outcome and carries it
    // out.
    ASSERT_TRUE(player.WeaponUpgrade(kHero, enough, money, true));
    EXPECT_EQ(hero.weaponLevel, 1);
    EXPECT_EQ(player.purse.gameMoney, 0);
    EXPECT_EQ(bag(), (std::map<int, int>{{kPowder, 99}}));
    hero.weaponLevel = 4;
    give({{kPowernite, 10}});
    // The purse is empty by now, so 0 instead of 2 shows that at weapon level 4 the refusal comes
    // before the money is looked at.
    EXPECT_EQ(player.CanWeaponUpgrade(kHero, std::array{ST_Item{kPowernite, 10}}, money, isSuccess), 0);
}

TEST_F(ItemRules, HalfThePowerWinsHalfTheTime)
{
    own(kHero);
    give({{kPowernite, 5}});
    int wins = 0;
    // The check takes nothing, so the same five stones serve for all rolls. The expected spread is
    // about 16 wins, which makes 60 nearly four times that and a chance failure rare.
    for (int i = 0; i < 1000; ++i) {
        int money = 0;
        bool isSuccess = false;
        player.CanWeaponUpgrade(kHero, std::array{ST_Item{kPowernite, 5}}, money, isSuccess);
        wins += isSuccess;
    }
    EXPECT_NEAR(wins, 500, 60);
}

TEST_F(ItemRules, WeaponOptionsFillFromTheFrontAndLeaveFromTheBack)
{
    ST_Character& hero = own(kHero);
    hero.weaponLevel = 3;
    int crystals = 0;
    int stat = 0;
    int value = 0;
    // Fills crystals, stat and value, which the upgrade call then needs, so it has to run first.
    const auto canAdd = [&](int level) { return player.CanWeaponOptionUpgrade(kHero, level, crystals, stat, value); };
    // Level 1 is still empty, so level 2 cannot be filled yet.
    EXPECT_EQ(canAdd(2), 2);
    for (int level = 1; level <= 3; ++level) {
        ASSERT_EQ(canAdd(level), 1);
        EXPECT_EQ(stat, STAT_POWER);
        EXPECT_TRUE(value >= 3 && value <= 5) << value;
        ASSERT_TRUE(player.WeaponOptionUpgrade(kHero, crystals, level, stat, value));
    }
    EXPECT_EQ(canAdd(4), 2) << "the weapon has three levels";
    EXPECT_EQ(player.purse.crystals, 940);

    // The codes differ from those for adding. Here 3 means that a later option is still in place
    // and 2 that crystals are short; for adding, 2 is a wrong level and 3 is short crystals.
    EXPECT_EQ(player.CanWeaponOptionDelete(kHero, 2, crystals), 3);
    EXPECT_EQ(player.CanWeaponOptionDelete(kHero, 13, crystals), 0);
    player.purse.crystals = 19;
    EXPECT_EQ(player.CanWeaponOptionDelete(kHero, 3, crystals), 2);
    EXPECT_FALSE(player.WeaponOptionDelete(kHero, crystals, 3, stat, value));
    EXPECT_EQ(hero.GetMaxWeaponOptionLevel(), 3);
    player.purse.crystals = 20;
    EXPECT_EQ(player.CanWeaponOptionDelete(kHero, 3, crystals), 1);
    EXPECT_TRUE(player.WeaponOptionDelete(kHero, crystals, 3, stat, value));
    EXPECT_GT(value, 0);
    EXPECT_EQ(hero.GetMaxWeaponOptionLevel(), 2);
    EXPECT_EQ(canAdd(3), 3);
    // The upgrade checks the purse itself, so ignoring a refused check gains nothing.
    EXPECT_FALSE(player.WeaponOptionUpgrade(kHero, crystals, 3, STAT_POWER, 5));
    EXPECT_EQ(hero.GetMaxWeaponOptionLevel(), 2);
}

TEST_F(ItemRules, SoulStonesBreakIntoOneMaterialEach)
{
    // The first two ranks have no chance and the third has all of it, so the random result is
    // fixed and can be compared.
    enter({{"soulstoneDivideInfo.xml",
        "<SOULSTONEDIVIDEINFO><d ucDivideType='1' ucPremium='1' siDivideCostGold='10' ssDivideCostCrystal='3'"
        " ssProbabilityRank0='0' ssProbabilityRank1='0' ssProbabilityRank2='1000'/></SOULSTONEDIVIDEINFO>"}});
    give({{kSoulStone, 10}, {kOre, 5}});
    // The two entries add up to ten stones. At 10 money and 3 crystals a stone that is 100 money
    // and 30 crystals, so 29 crystals are refused.
    player.selections.soulStones = {{kSoulStone, 4}, {kSoulStone, 6}};
    SoulStoneDivision division;
    player.purse.crystals = 29;
    EXPECT_EQ(player.CanDivideSoulStone(1, division), 2);
    player.purse.crystals = 30;
    ASSERT_EQ(player.CanDivideSoulStone(1, division), 1);
    EXPECT_EQ(int{division.results[2].itemId}, kPowernite + 2);
    EXPECT_EQ(int{division.results[2].count}, 10);
    EXPECT_EQ(division.money, 100);

    // The exchange takes two calls; the bag is compared after both, when ten materials have taken
    // the place of ten stones.
    EXPECT_TRUE(player.DivideSoulStone(division));
    EXPECT_TRUE(player.DivideSoulStoneRemoveItem());
    EXPECT_EQ(bag(), (std::map<int, int>{{kPowernite + 2, 10}, {kOre, 5}}));
    EXPECT_EQ(player.purse.crystals, 0);
    EXPECT_EQ(player.purse.gameMoney, 999900);
    EXPECT_EQ(player.CanDivideSoulStone(1, division), 0) << "the stones are gone";
    // Ore is held, but it is no soul stone and cannot be divided.
    player.selections.soulStones = {{kOre, 1}};
    EXPECT_EQ(player.CanDivideSoulStone(1, division), 0);
}

TEST_F(ItemRules, UniversalStonesBecomeAnyHeros)
{
    give({{kUniversalStone, 5}, {kSoulStone, 9995}, {kBox, 2}});
    // 0 is no amount, 6 is more than the five held, and 5 would take the stack from 9995 to 10000,
    // past its limit. 4 reaches 9999 exactly.
    EXPECT_EQ(player.CanChangeSoulStone(kSoulStone, 0), 0);
    EXPECT_EQ(player.CanChangeSoulStone(kSoulStone, 6), 2);
    EXPECT_EQ(player.CanChangeSoulStone(kSoulStone, 5), 3);
    EXPECT_TRUE(player.ChangeSoulStone(kSoulStone, 4));
    EXPECT_EQ(bag(), (std::map<int, int>{{kUniversalStone, 1}, {kSoulStone, 9999}, {kBox, 2}}));

    EXPECT_TRUE(player.CanUseItemRandomBox(2, kBox));
    EXPECT_FALSE(player.CanUseItemRandomBox(3, kBox));
    // The stone is held, yet it is not a box.
    EXPECT_FALSE(player.CanUseItemRandomBox(1, kUniversalStone));
}
