#include "GrowthWorld.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/StatType.h"
#include <random>

// Random careers on the sample world: whatever is refused must leave the player as he was.
class GrowthCareer : public GrowthWorld {
protected:
    struct Belongings {
        std::map<int, int> items;
        std::int64_t money;
        int crystals;
        std::string heroes;
        bool operator==(const Belongings&) const = default;
    };

    Belongings belongings() const
    {
        const CharacterMgr& heroes = player.characters();
        return {bag(), player.purse.gameMoney, player.purse.crystals,
            std::string(reinterpret_cast<const char*>(heroes.GetCharacterList()),
                sizeof(ST_Character) * static_cast<std::size_t>(heroes.GetCharacterCount()))};
    }

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }
    int anyItem()
    {
        return player.GetItemInfoMgr()->GetItemInfoList()[static_cast<std::size_t>(below(items))].slItemUniqueNumber;
    }
    int heldItem()
    {
        const int count = player.items().GetItemListCount();
        return count > 0 ? player.items().GetItemList()[below(count)].itemId : 0;
    }

    void begin(unsigned seed)
    {
        random.seed(seed);
        srand48(static_cast<long>(seed));
        player.init();
        player.SetDataVersion(2);
        items = player.GetItemInfoMgr()->GetItemInfoCount();
        player.purse.level = 1 + below(80);
        player.purse.gameMoney = below(2000000);
        player.purse.crystals = below(20000);
        for (int id = 1; id <= kHeroes; id += 2)
            own(id, 1 + below(6)).weaponLevel = static_cast<std::uint8_t>(below(6));
    }

    // Half of it is gear that some hero waits for.
    void findSomething()
    {
        int gear = 0;
        player.ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(1 + below(kHeroes), below(kEquipSlots), gear);
        player.grantUpToCap(POINT_ITEM, 1 + below(300), gear > 0 ? gear : anyItem());
    }

    bool step(int action)
    {
        const int hero = 1 + below(kHeroes);
        const int slot = below(kEquipSlots);
        const int count = 1 + below(5);
        int a = 0;
        int b = 0;
        int c = 0;
        bool flag = false;
        ST_Point point;
        EquipReinforcement equip;
        player.selections.reinforcementMaterials = {{heldItem(), static_cast<std::int16_t>(count)}};
        player.selections.soulStones = player.selections.reinforcementMaterials;
        const auto& materials = player.selections.reinforcementMaterials;
        switch (action) {
        case 0:
            for (int next = 0; next < kEquipSlots; ++next)
                flag |= player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(hero, next);
            return flag;
        case 1:
            return player.Can_Character_Reinforcement(hero, point, a) && player.Character_Reinforcement(hero, a, point);
        case 2: {
            QuickReinforcement plan;
            const bool isAllowed = player.Get_Character_Quick_Reinforcement_Info(hero, plan) == 1;
            EXPECT_EQ(player.Character_Quick_Reinforcement(hero), isAllowed);
            return isAllowed;
        }
        case 3:
            return player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(hero);
        case 4:
            return player.CharacterSkillLevelIncrease(hero, {static_cast<std::int16_t>(count)});
        case 5:
            return player.update_Item_Use_Exp(hero, heldItem(), count, flag);
        case 6:
            return player.update_Item_Composite_Quick(anyItem());
        case 7:
            return player.update_Item_Composite(anyItem());
        case 8:
            return player.update_Item_Sell(heldItem(), count);
        case 9:
            return player.Character_EquipItem_Reinforcement(hero, slot, equip);
        case 10:
            return player.Character_EquipItem_Reinforcement_VIP(hero, slot, a, b);
        case 11:
            return player.CanWeaponUpgrade(hero, materials, a, flag) == 1
                && player.WeaponUpgrade(hero, materials, a, flag);
        case 12:
            return player.CanWeaponOptionUpgrade(hero, count, a, b, c) == 1
                && player.WeaponOptionUpgrade(hero, a, count, b, c);
        case 13:
            return player.CanWeaponOptionDelete(hero, count, a) == 1 && player.WeaponOptionDelete(hero, a, count, b, c);
        case 14: {
            SoulStoneDivision division;
            return player.CanDivideSoulStone(below(2), division) == 1 && player.DivideSoulStoneRemoveItem()
                && player.DivideSoulStone(0, division);
        }
        default:
            return player.ChangeSoulStone(heldItem(), count);
        }
    }

    static constexpr int kHeroes = 8;
    std::mt19937 random;
    int items = 0;
};

TEST_F(GrowthCareer, ARefusalChangesNothing)
{
    useWorld();
    ASSERT_TRUE(CInfoMgr::GetInstance()->Req_Load(2));
    constexpr int actions = 16;
    std::array<int, actions> done{};
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        begin(seed);
        for (int day = 0; day < 600; ++day) {
            findSomething();
            const int action = below(actions);
            const Belongings before = belongings();
            if (step(action))
                ++done[static_cast<std::size_t>(action)];
            else
                ASSERT_EQ(belongings(), before) << "action " << action;
            ASSERT_GE(player.purse.gameMoney, 0);
            ASSERT_GE(player.purse.crystals, 0);
        }
    }
    for (int action = 0; action < actions; ++action)
        EXPECT_GT(done[static_cast<std::size_t>(action)], 0) << "never succeeded: " << action;
}
