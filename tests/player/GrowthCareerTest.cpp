/*
 * Plays twenty seeded random careers, each a run of 600 turns, and checks the books after every
 * turn. A turn grants an item, takes a snapshot of the player, then lets step() attempt one random
 * action and note in a Deal what the game's own checks announce for it. After a refusal the
 * snapshot must still hold. After a success it must equal the old snapshot with the Deal applied
 * by after(), except for the heroes, whose new state is accepted as found. The test ends by
 * demanding that each kind of action succeeded at least once.
 */
#include "GrowthWorld.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "data/StatType.h"
#include <random>

// Random careers on the sample world: whatever is refused must leave the player as he was, and whatever is done must
// take and give exactly what its check has announced.
class GrowthCareer : public GrowthWorld {
protected:
    struct Belongings {
        std::map<int, int> items;
        std::int64_t money;
        int crystals;
        // Raw bytes of the hero list, so a refused step that alters a single byte of a hero fails
        // the comparison.
        std::string heroes;
        bool operator==(const Belongings&) const = default;
    };

    // What a step is about to change, beside the heroes.
    struct Deal {
        // Signed changes by item id: what is taken counts below zero. Entries for the same id add
        // up, so an item both used and won is forecast by its net change.
        std::map<int, int> items;
        std::int64_t money = 0;
        int crystals = 0;

        void take(const ItemPlan& plan)
        {
            for (const auto& [id, count] : plan)
                items[id] -= count;
        }
        // A point of a type other than item, game money or crystal leaves the deal as it is.
        void give(const ST_Point& point)
        {
            if (point.type == POINT_ITEM)
                items[int{point.param}] += point.value;
            money += point.type == POINT_GAME_MONEY ? int{point.value} : 0;
            crystals += point.type == POINT_CRYSTAL ? int{point.value} : 0;
        }
    };

    // Applies the net change first and the cap second: 3 taken and 5 given raise a stack by 2, and
    // only that sum is cut to kMaxCount.
    static Belongings after(Belongings held, const Deal& deal)
    {
        for (const auto& [id, change] : deal.items)
            held.items[id] = std::min(held.items[id] + change, ItemMgr::kMaxCount);
        // A stack used up has to vanish, since a map with an entry of 0 differs from one without
        // it. A stack forecast below zero stays in and makes the comparison fail.
        std::erase_if(held.items, [](const auto& stack) { return stack.second == 0; });
        held.money += deal.money;
        held.crystals += deal.crystals;
        return held;
    }

    Belongings belongings() const
    {
        const CharacterMgr& heroes = player.characters();
        // The length is passed explicitly because the records may contain zero bytes, at which a
        // plain C string would end.
        return {bag(), player.purse.gameMoney, player.purse.crystals,
            std::string(reinterpret_cast<const char*>(heroes.GetCharacterList()),
                sizeof(ST_Character) * static_cast<std::size_t>(heroes.GetCharacterCount()))};
    }

    // Draws from 0 to limit - 1. The limit must be at least 1, or the range of the distribution
    // would be reversed.
    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }
    int anyItem()
    {
        return player.GetItemInfoMgr()->GetItemInfoList()[static_cast<std::size_t>(below(items))].slItemUniqueNumber;
    }
    int heldItem()
    {
        const int count = player.items().GetItemListCount();
        // An empty bag gives 0, which also keeps below() from being called with a limit of 0.
        return count > 0 ? player.items().GetItemList()[below(count)].itemId : 0;
    }

    void begin(unsigned seed)
    {
        random.seed(seed);
        // Both generators are seeded, so that draws from the C library's family repeat with the
        // seed as well.
        srand48(static_cast<long>(seed));
        player.init();
        player.SetDataVersion(2);
        // Read once the data version is set, because the list is reached through the player;
        // anyItem() depends on this count.
        items = player.GetItemInfoMgr()->GetItemInfoCount();
        player.purse.level = 1 + below(80);
        player.purse.gameMoney = below(2000000);
        player.purse.crystals = below(20000);
        // Heroes 1, 3, 5 and 7 are owned at the start with 1 to 6 stars and weapon level 0 to 5.
        // The steps draw from 1 to 8, so they also try heroes that were not granted here.
        for (int id = 1; id <= kHeroes; id += 2)
            own(id, 1 + below(6)).weaponLevel = static_cast<std::uint8_t>(below(6));
    }

    // Half of it is gear that some hero waits for.
    void findSomething()
    {
        // Stays 0 if the query names no item, and then any item of the table is granted instead.
        int gear = 0;
        player.ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(1 + below(kHeroes), below(kEquipSlots), gear);
        player.grantUpToCap(POINT_ITEM, 1 + below(300), gear > 0 ? gear : anyItem());
    }

    // Attempts one action and returns whether it was done. Forecasts are read from the checks
    // before the action where they depend on state that it changes, such as a skill level. The
    // caller ignores the deal after a false result, so it may be filled in for an action that is
    // then refused.
    bool step(int action, Deal& deal)
    {
        const int hero = 1 + below(kHeroes);
        const int slot = below(kEquipSlots);
        const int count = 1 + below(5);
        // Actions 6 and 7 make an item and so draw from the whole table; the others work with
        // something held, or with 0 when the bag is empty.
        const int item = action == 6 || action == 7 ? anyItem() : heldItem();
        const ST_ItemInfo* info = player.GetItemInfoMgr()->GetItemInfo(item);
        int a = 0;
        int b = 0;
        int c = 0;
        bool flag = false;
        ST_Point point;
        EquipReinforcement equip;
        ItemPlan parts;
        std::int64_t money = 0;
        // One stack of 1 to 5 pieces, which can be more than the player holds, so refusals for
        // lack of material occur too.
        player.selections.reinforcementMaterials = {{item, static_cast<std::int16_t>(count)}};
        player.selections.soulStones = player.selections.reinforcementMaterials;
        const auto& materials = player.selections.reinforcementMaterials;
        switch (action) {
        case 0:
            // Every slot is tried in turn, and each success takes one piece of the item named for
            // it. One filled slot is enough to count as done.
            for (int next = 0; next < kEquipSlots; ++next) {
                player.ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(hero, next, a);
                if (player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(hero, next)) {
                    deal.take({{a, 1}});
                    flag = true;
                }
            }
            return flag;
        case 1:
            if (!player.Can_Character_Reinforcement(hero, point, a))
                return false;
            // Only the reward is entered, so the comparison also demands that this step takes no
            // items and no money.
            deal.give(point);
            return player.Character_Reinforcement(hero, a, point);
        case 2: {
            QuickReinforcement plan;
            const bool isAllowed = player.Get_Character_Quick_Reinforcement_Info(hero, plan) == 1;
            deal.take(plan.parts);
            deal.money -= plan.money;
            deal.give(plan.reward);
            // The action is run even when the check refuses, so that both must agree in either
            // direction.
            EXPECT_EQ(player.Character_Quick_Reinforcement(hero), isAllowed);
            return isAllowed;
        }
        case 3: {
            EvolutionParam plan;
            player.ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(hero, a, b, plan);
            deal.take({{a, plan.needed}});
            deal.money -= plan.money;
            return player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(hero);
        }
        case 4:
            // The price starts from the current level of the first skill and must be read before
            // the increase raises it.
            if (const ST_Character* owned = player.GetCharacter(hero))
                deal.money -= player.GetSkillInfoMgr()->GetSkillLevelUpTotalPrice(0, owned->skillLevels[0], count);
            return player.CharacterSkillLevelIncrease(hero, {static_cast<std::int16_t>(count)});
        case 5:
            deal.take({{item, count}});
            return player.update_Item_Use_Exp(hero, item, count, flag);
        case 6: {
            const bool isAllowed = player.Can_Item_Composite_Quick(item, parts, money);
            deal.take(parts);
            deal.money -= money;
            deal.give({POINT_ITEM, 1, item});
            EXPECT_EQ(player.update_Item_Composite_Quick(item), isAllowed);
            return isAllowed;
        }
        case 7:
            player.items().GetCompositePartsList(item, 1, parts);
            deal.take(parts);
            deal.money -= info->sl64CompositeUseGameMoney;
            deal.give({POINT_ITEM, 1, item});
            return player.update_Item_Composite(item);
        case 8:
            deal.take({{item, count}});
            // The item can be 0 here, hence the test of info; action 7 draws its item from the
            // table itself.
            deal.money += info ? info->slSellMoney * count : 0;
            return player.update_Item_Sell(item, count);
        case 9:
            deal.take({{item, count}});
            flag = player.Character_EquipItem_Reinforcement(hero, slot, equip);
            // Added as reported, unlike the costs subtracted elsewhere, so the amount has to carry
            // its own sign. The crystals of the next action are handled the same way.
            deal.money += equip.money;
            return flag;
        case 10:
            flag = player.Character_EquipItem_Reinforcement_VIP(hero, slot, a, b);
            deal.crystals += b;
            return flag;
        case 11:
            if (player.CanWeaponUpgrade(hero, materials, a, flag) != 1)
                return false;
            deal.take({{item, count}});
            deal.money -= a;
            return player.WeaponUpgrade(hero, materials, a, flag);
        case 12:
            if (player.CanWeaponOptionUpgrade(hero, count, a, b, c) != 1)
                return false;
            deal.crystals -= a;
            return player.WeaponOptionUpgrade(hero, a, count, b, c);
        case 13:
            if (player.CanWeaponOptionDelete(hero, count, a) != 1)
                return false;
            deal.crystals -= a;
            return player.WeaponOptionDelete(hero, a, count, b, c);
        case 14: {
            SoulStoneDivision division;
            if (player.CanDivideSoulStone(0, division) != 1)
                return false;
            deal.take({{item, count}});
            deal.money -= division.money;
            for (const ST_Item& result : division.results)
                deal.give({POINT_ITEM, result.count, result.itemId});
            // Removal comes first and the results follow only if it succeeded. If the second half
            // alone failed, the step would count as refused and the missing stones would show in
            // the comparison.
            return player.DivideSoulStoneRemoveItem() && player.DivideSoulStone(division);
        }
        default:
            // Swaps count pieces of one stone for as many of the drawn item; if both are the same
            // id, the net change is 0.
            deal.take({{player.items().GetChangeableSoulStoneUniqueNumber(), count}});
            deal.give({POINT_ITEM, count, item});
            return player.ChangeSoulStone(item, count);
        }
    }

    static constexpr int kHeroes = 8;
    std::mt19937 random;
    int items = 0;
};

TEST_F(GrowthCareer, NothingIsLostOrCreated)
{
    useWorld();
    ASSERT_TRUE(CInfoMgr::GetInstance()->Req_Load(2));
    // Cases 0 to 14 of step() and its default; a new case needs this number raised, or it is not
    // drawn.
    constexpr int actions = 16;
    std::array<int, actions> done{};
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        begin(seed);
        for (int day = 0; day < 600; ++day) {
            // Comes before the snapshot, so the find is not mistaken for an effect of the step.
            findSomething();
            const int action = below(actions);
            const Belongings before = belongings();
            Deal deal;
            Belongings expected = before;
            if (step(action, deal)) {
                ++done[static_cast<std::size_t>(action)];
                expected = after(before, deal);
                expected.heroes = belongings().heroes; // they are what was paid for
            }
            ASSERT_EQ(belongings(), expected) << "action " << action;
            ASSERT_GE(player.purse.gameMoney, 0);
            ASSERT_GE(player.purse.crystals, 0);
        }
    }
    // Without this, an action refused on every turn would pass unnoticed, as a refusal only has to
    // change nothing.
    for (int action = 0; action < actions; ++action)
        EXPECT_GT(done[static_cast<std::size_t>(action)], 0) << "never succeeded: " << action;
}
