/*
 * Plays the forest through the player: gathering with heroes, searching for an enemy, attacking it
 * with own heroes and a hired one, and refilling forest stamina. Fees come from the two small
 * tables that the fixture loads. An attack needs a searched enemy first; player.forest.searched
 * then carries the wounds of the used heroes and of the mercenary from one attack to the next,
 * which is why the tests read and write it directly.
 */
#include "GrowthWorld.h"

class Forest : public GrowthWorld {
protected:
    Forest()
    {
        enter({{"mysteriousforest_searchfee.xml",
                   "<Root><f ucStep='1' usSearchFee='100'/><f ucStep='2' usSearchFee='200'/></Root>"},
            {"mysteriousforest_staminarefill.xml",
                "<Root><f ucStep='1' usCrystalFee='30'/><f ucStep='2' usCrystalFee='50'/></Root>"}});
        player.profile.uniqueNumber = 100;
        player.SetNickName("Mina");
        player.purse.forestStamina.stored = 40;
    }

    void findEnemy()
    {
        ST_MysteriousForest_GatherStatusWithPlayerData enemy;
        enemy.player.Set(2, "Rival", 1, 1, 10);
        ASSERT_TRUE(player.SetMysteriousForest_EnemySearch_Result(1, "x", enemy));
    }

    static ST_MercenaryCharacterWithPlayerDataAndBattleStatus mercenary(std::int64_t owner, int hero)
    {
        ST_MercenaryCharacterWithPlayerDataAndBattleStatus mercenary;
        mercenary.ownerUniqueNumber = owner;
        mercenary.character.id = hero;
        return mercenary;
    }
};

TEST_F(Forest, AHarvestKeepsWhatFits)
{
    ST_MysteriousForest_GatherStatus gather;
    gather.slot = 1;
    gather.type = 2;
    // An end this far in the past makes the harvest ready at once.
    gather.endTime = 1;
    // A hero counts as busy from any place in the party, not just the first.
    gather.characters[4].id = kHero;
    player.SetMysteriousForest_GatherStatus(gather);
    player.forest.isOpen = true;
    EXPECT_TRUE(player.IsMysteriousUseCharacter(kHero));
    EXPECT_TRUE(player.CanGahterStart(0));
    EXPECT_FALSE(player.CanGahterStart(1));
    EXPECT_FALSE(player.CanGahterStart(2)) << "two slots without VIP";

    // A full purse does not stop the harvest: items and summon stones arrive while the crystals
    // stay at the limit. Ending it frees the slot, so a second end fails.
    player.purse.crystals = 99999999;
    ST_Point main;
    ST_Point crystals;
    ST_Point stones;
    const auto end = [&](int type) {
        return player.SetMysteriousForest_GatherEnd(1, type, 3, 2, 5, 1, main, crystals, stones);
    };
    EXPECT_FALSE(end(1)) << "another kind of harvest";
    EXPECT_TRUE(end(2));
    EXPECT_EQ(player.GetItemCount(1203), 6);
    EXPECT_EQ(player.purse.summonStones, 2);
    EXPECT_EQ(player.purse.crystals, 99999999);
    EXPECT_FALSE(player.IsGatherStatus(1));
    EXPECT_FALSE(end(2));
}

TEST_F(Forest, SearchesAndRefillsCostMoreEachTime)
{
    // The table has two rows, and from the third search on the fee of the last one is asked again.
    for (const int expected : {100, 200, 200}) {
        int fee = 0;
        EXPECT_TRUE(player.CanMysteriousForest_EnemySearch_Start(fee));
        EXPECT_EQ(fee, expected);
        EXPECT_TRUE(player.SetMysteriousForest_EnemySearch_Start(fee));
    }
    EXPECT_EQ(player.purse.gameMoney, 1000000 - 500);

    int crystals = 0;
    // A refill adds 10, and 90 + 10 would pass the limit of 99, so it is refused before crystals
    // are taken.
    player.purse.forestStamina.stored = 90;
    EXPECT_FALSE(player.MysteriousForestStaminaCharge(crystals)) << "100 of 99";
    EXPECT_EQ(player.purse.crystals, 1000);
    player.purse.forestStamina.stored = 40;
    EXPECT_TRUE(player.MysteriousForestStaminaCharge(crystals));
    EXPECT_TRUE(player.MysteriousForestStaminaCharge(crystals));
    // Unlike the search fee, the last refill price does not repeat: after both rows are used,
    // refills end.
    EXPECT_FALSE(player.MysteriousForestStaminaCharge(crystals));
    EXPECT_EQ(player.purse.crystals, 1000 - 80);
    EXPECT_EQ(player.purse.forestStamina.stored, 60);
}

TEST_F(Forest, HeroesKeepTheirWoundsAndOneMercenaryHelps)
{
    own(5);
    // Code 2 means there is no searched enemy to attack.
    EXPECT_EQ(player.SetMysteriousForest_AttackStart({5}, nullptr), 2);
    findEnemy();
    for (const ST_CharacterBattleStatus& status : player.forest.searched->enemyStatuses) {
        EXPECT_EQ(int{status.life}, -1);
        EXPECT_TRUE(status.skillEnergy >= 100 && status.skillEnergy < 400);
    }

    // Hero 6 is not owned, so the party is accepted only with a mercenary who brings that hero.
    EXPECT_EQ(player.SetMysteriousForest_AttackStart({5, 6}, nullptr), 0);
    const auto hired = mercenary(9, 6);
    EXPECT_EQ(player.SetMysteriousForest_AttackStart({5, 6}, &hired), 1);
    ASSERT_EQ(int{player.forest.searched->usedCount}, 1);
    // Wounds are written by hand to see that the next attack keeps them. It refreshes the hero's
    // level to 4, but neither heals anyone nor lists hero 5 a second time.
    player.forest.searched->usedStatuses[0].life = 77;
    player.forest.searched->mercenary.status.life = 33;
    player.GetCharacter(5)->level = 4;
    EXPECT_EQ(player.SetMysteriousForest_AttackStart({5, 6}, &hired), 1);
    EXPECT_EQ(int{player.forest.searched->mercenary.status.life}, 33);
    EXPECT_EQ(int{player.forest.searched->usedCount}, 1);
    EXPECT_EQ(int{player.forest.searched->usedStatuses[0].life}, 77);
    EXPECT_EQ(int{player.forest.searched->usedCharacters[0].level}, 4);

    // The same hero from another owner is refused, because this enemy has already been attacked
    // with the mercenary of owner 9.
    const auto another = mercenary(10, 6);
    EXPECT_EQ(player.SetMysteriousForest_AttackStart({5, 6}, &another), 0);
    EXPECT_EQ(player.purse.forestStamina.stored, 36);
}

TEST_F(Forest, AHiredHeroIsNotThePlayersOwnOne)
{
    own(5);
    own(6);
    findEnemy();
    // The player owns a hero 6 as well, but with the mercenary in the party id 6 means the hired
    // one. It is kept out of the used list, and its life goes to the mercenary's own status.
    const auto hired = mercenary(9, 6);
    EXPECT_EQ(player.SetMysteriousForest_AttackStart({5, 6}, &hired), 1);
    const std::array<Player::Fighter, 2> left{{{5, {80, 10, 2}}, {6, {30, 20, 2}}}};
    player.SetMysteriousForest_AttackResult(true, left, {}, 6);
    ASSERT_EQ(int{player.forest.searched->usedCount}, 1);
    EXPECT_EQ(int{player.forest.searched->usedStatuses[0].life}, 80);
    EXPECT_EQ(int{player.forest.searched->mercenary.status.life}, 30);
    // With false as the result, the lives of 80 and 30 that are passed in do not count; both
    // fighters are set to 0.
    player.SetMysteriousForest_AttackResult(false, left, {}, 6);
    EXPECT_EQ(int{player.forest.searched->usedStatuses[0].life}, 0);
    EXPECT_EQ(int{player.forest.searched->mercenary.status.life}, 0);
}

TEST_F(Forest, TheListOfUsedHeroesEndsAtItsSize)
{
    findEnemy();
    std::array<ST_Character, kDeckSize> heroes;
    const std::array<ST_CharacterBattleStatus, kDeckSize> statuses{};
    for (ST_Character& hero : heroes)
        hero.id = 1;
    // All heroes share id 1, so this call appends without merging equal ids. Once the list is full
    // it still returns true and the count stays at kMaxOwnedHeroes.
    for (int i = 0; i < 110; ++i)
        EXPECT_TRUE(player.SetMysteriousForest_SearchedDataOffenseUsedCharacters(true, heroes, statuses));
    EXPECT_EQ(int{player.forest.searched->usedCount}, kMaxOwnedHeroes);
}
