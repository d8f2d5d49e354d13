/*
 * Loads the complete sample world and checks that its tables fit together, where the other tests
 * look at one table at a time. SampleWorldTest loads everything anew for each test and can equip a
 * hero to match an enemy. The tests then compare strengths, look for the maps where promised soul
 * stones drop, and follow shop places to their goods. A failure here usually points to the data
 * and not to the code.
 */
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/InfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfo.h"
#include "data/MapInfoMgr.h"
#include "data/ShopInfoMgr.h"
#include "data/ShopRecords.h"
#include "data/ShopSlotInfoMgr.h"
#include "data/TableFixture.h"

#include <algorithm>

namespace {

constexpr std::int32_t kAlen = 9;

class SampleWorldTest : public TableFixture {
protected:
    void SetUp() override
    {
        // The world has to be in place before Load reads from it. If the load fails, the assertion
        // ends the test before its body runs.
        useWorld();
        ASSERT_TRUE(set.Load(1));
    }

    // A hero as the story expects one at an enemy's level: same level, star and grade, gear of the grade put on.
    ST_Character rivalOf(const CEnemyInfo& enemy, std::int32_t heroId)
    {
        ST_Character hero;
        CreateNewCharacter(heroId, set.characters.get(), hero);
        hero.level = static_cast<std::int16_t>(enemy.getLevel());
        // A hero may start with more stars than the enemy has, and these are kept.
        hero.star = static_cast<std::uint8_t>(std::max<int>(hero.star, enemy.getStar()));
        hero.reinforcementRank = static_cast<std::uint8_t>(enemy.getGrade());
        // The grade picks the row of the hero's gear list, so it must be a valid index there.
        for (int slot = 0; slot < kEquipSlots; ++slot)
            hero.equips[slot].itemId = set.characters->GetCharacterInfo(heroId)->equipItems[enemy.getGrade()][slot];
        return hero;
    }

    CInfos set;
};

// Whoever changes the lists or the growth rules of the world should notice here when the story gets out of hand.
TEST_F(SampleWorldTest, EnemiesGrowWithTheHeroesWhoMeetThem)
{
    for (int map = 1; map <= 70; ++map) {
        // The first enemy of the first stage stands for the whole map.
        const CEnemyInfo& enemy = *set.maps->findMapInfo(map)->getStageInfo(0)->getEnemyInfo(0);
        SCOPED_TRACE("map " + std::to_string(map) + ", " + enemy.getName());
        const ST_Character hero = rivalOf(enemy, kAlen);
        const float life =
            GetCharacterLifeForce(hero, set.characters.get(), set.items.get(), set.skills.get(), set.weapons.get());
        const float attack = GetCharacterPhysicalAttack(
            hero, set.characters.get(), set.items.get(), set.skills.get(), set.weapons.get());
        // The bounds are shares of the hero's own values: against a life of 1000 the enemy must
        // have more than 100 and less than 600.
        EXPECT_GT(enemy.getLife(), life * 0.1F);
        EXPECT_LT(enemy.getLife(), life * 0.6F);
        // The stronger of the two attacks counts, so an enemy may rely on either kind.
        EXPECT_GT(std::max(enemy.getPhygicAttack(), enemy.getMagicAttack()), attack * 0.25F);
        EXPECT_LT(std::max(enemy.getPhygicAttack(), enemy.getMagicAttack()), attack * 0.8F);
    }
}

TEST_F(SampleWorldTest, EveryPromiseOfAnItemCanBeKept)
{
    for (const ST_CharacterInfo& hero : set.characters->GetCharacterInfoList()) {
        // Heroes without a soul stone, or with another drop type, make no promise about maps.
        if (hero.slSoulUniqueNumber > 0 && hero.ucSoulItemDropType == 1) {
            EXPECT_GT(set.maps->GetItemDropedMapSize(hero.slSoulUniqueNumber), 0) << hero.cstrEngName;
        }
    }
    EXPECT_TRUE(set.items->UpdateItemRandomBoxProbability()) << "the chances of a box";
}

TEST_F(SampleWorldTest, EveryShopHasGoodsForEveryLevel)
{
    constexpr int kPlaces = 12;
    for (int shop = 0; shop <= 6; ++shop)
        for (int level = 1; level <= 100; ++level) {
            SCOPED_TRACE("shop " + std::to_string(shop) + ", level " + std::to_string(level));
            // The buffer has more room than the twelve places expected, so a surplus place shows
            // up in the count.
            std::int32_t slots[16] = {};
            ASSERT_EQ(set.shops->GetShopGoodsSlotIDList(shop, level, slots, 16), kPlaces);
            for (int place = 0; place < kPlaces; ++place)
                ASSERT_NE(set.shopSlots->findShopSlot(shop, slots[place]), nullptr) << slots[place];
        }
}

}
