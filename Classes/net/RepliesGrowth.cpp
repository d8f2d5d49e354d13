/*
 * Applies the server's answers about selling, items, heroes, skills, soul stones and weapons to
 * the local player. Handlers read fields from the reply at fixed byte offsets and pass them to a
 * Player method, whose bool tells whether the change was made. Some answers name only the result,
 * so the stacks, stones or materials come from what the player had selected when asking. The table
 * at the end ties reply ids to handlers and forwarding modes, and growthReplies hands it out.
 */
#include "data/WeaponInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/GameContextValues.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

namespace {

constexpr std::size_t kWeaponMaterials = 5; // that a request carries

// All or nothing: the gold must not be lost when a stack is missing, nor a stack when the gold has no room.
bool itemsSold(const Reply& reply, Player& player)
{
    // A reference, so that the clear() after a sale empties the shared list itself.
    std::vector<SellItem>& selling = NS_GAME_CTX::vectItemsToSell;
    ItemPlan items;
    // Stacks of one item are added up, so two entries of 3 and 4 are paid as one of 7.
    for (const SellItem& entry : selling)
        items[entry.itemId] += entry.count;
    const int gold = reply.i32(4);
    // The room for the gold is checked before pay, because pay is the step that takes the items.
    // An empty list ends here, so a reply without a pending sale gives no gold.
    if (selling.empty() || !player.canGrant(POINT_GAME_MONEY, gold) || !player.pay(items))
        return false;
    player.grant(POINT_GAME_MONEY, gold);
    // Only after success: a failed sale keeps its list, and a repeated reply finds nothing left to
    // sell.
    selling.clear();
    return true;
}

bool experienceGiven(const Reply& reply, Player& player)
{
    bool isGrantFailed = false;
    // Only the return value decides the outcome; isGrantFailed is not read afterwards.
    return player.update_Item_Use_Exp(reply.i32(4), reply.i32(8), reply.i16(12), isGrantFailed);
}

bool itemComposed(const Reply& reply, Player& player)
{
    return player.update_Item_Composite(reply.i32(4));
}

bool itemEquipped(const Reply& reply, Player& player)
{
    return player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(reply.i32(4), reply.u8(8));
}

bool heroReinforced(const Reply& reply, Player& player)
{
    const int hero = reply.i32(4);
    ST_Point reward;
    int skillSlot = 0;
    // The check works out reward and skillSlot, and the reinforcement uses them, so the order
    // matters. A refused check leaves the hero untouched. Note that the two calls take these
    // arguments in opposite order.
    return player.Can_Character_Reinforcement(hero, reward, skillSlot)
        && player.Character_Reinforcement(hero, skillSlot, reward);
}

bool heroReinforcedQuickly(const Reply& reply, Player& player)
{
    return player.Character_Quick_Reinforcement(reply.i32(4));
}

bool heroEvolved(const Reply& reply, Player& player)
{
    return player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(reply.i32(4));
}

bool skillsRaised(const Reply& reply, Player& player)
{
    std::array<std::int16_t, kSkillSlots> steps{};
    // One byte per skill slot follows the hero's number: slot 0 is at byte 8, slot 2 at byte 10.
    // The bytes are widened to the 16 bits that the player's method takes.
    for (std::size_t slot = 0; slot < steps.size(); ++slot)
        steps[slot] = reply.u8(8 + slot);
    return player.CharacterSkillLevelIncrease(reply.i32(4), steps);
}

bool skillPointsCharged(const Reply&, Player& player)
{
    return player.ChargeSkillPoint();
}

bool soulStonesDivided(const Reply& reply, Player& player)
{
    // The reply does not repeat the stones, so the selection must stay unchanged until the answer
    // arrives.
    const std::vector<ST_Item>& stones = player.selections.soulStones;
    SoulStoneDivision division;
    // Pricing comes first and fills division; the drawn results are then added to the same object.
    if (!player.priceOfDivision(reply.u8(4), stones, division))
        return false;
    division.results = reply.at<std::array<ST_Item, 5>>(6); // drawn by the server
    // The stones are merged and checked beforehand because division and removal are separate
    // steps. A shortage noticed only at the removal would leave the results already granted.
    return player.canPay(mergeItems(stones)) && player.DivideSoulStone(division) && player.DivideSoulStoneRemoveItem();
}

bool weaponUpgraded(const Reply& reply, Player& player)
{
    const std::vector<ST_Item>& selected = player.selections.reinforcementMaterials;
    // first() must not be asked for more than the span holds, hence the minimum: 3 selected
    // materials give 3, and 8 give the first 5.
    const auto materials = std::span(selected).first(std::min(selected.size(), kWeaponMaterials));
    const int hero = reply.i32(5);
    int money = 0;
    bool localDraw = false;
    // The check does not return a plain bool, and only 1 lets the upgrade go on. It also supplies
    // the money to pay. Whether the upgrade works is decided by byte 4 of the reply, not by
    // localDraw.
    return player.CanWeaponUpgrade(hero, materials, money, localDraw) == 1
        && player.WeaponUpgrade(hero, materials, money, reply.u8(4) != 0);
}

// Adding and deleting an option both take their crystal price from here. Without the weapon table
// the price is 0.
int optionPrice(const Player& player, std::uint8_t optionLevel)
{
    const WeaponInfoMgr* weapons = player.GetWeaponInfoMgr();
    return weapons ? weapons->GetWeaponOptionAddNeedCrystal(optionLevel) : 0;
}

bool weaponOptionAdded(const Reply& reply, Player& player)
{
    // Read once, since the level both selects the price and goes to the player's method.
    const std::uint8_t level = reply.u8(8);
    return player.WeaponOptionUpgrade(reply.i32(4), optionPrice(player, level), level, reply.u8(9), reply.i16(10));
}

bool weaponOptionDeleted(const Reply& reply, Player& player)
{
    const std::uint8_t level = reply.u8(8);
    int oldStatType = 0;
    int oldValue = 0;
    return player.WeaponOptionDelete(reply.i32(4), optionPrice(player, level), level, oldStatType, oldValue);
}

// Where there is no handler the screen that asked applies the reply itself.
constexpr ReplyRow kReplies[] = {
    {reply::ItemSold, nullptr, Forward::Always},
    {reply::JunkSold, showWhenApplied<itemsSold>, Forward::ByHandler},
    {reply::ExperienceGiven, showWhenApplied<experienceGiven>, Forward::ByHandler},
    {reply::ItemComposed, showWhenApplied<itemComposed>, Forward::ByHandler},
    {reply::ItemComposedQuickly, nullptr, Forward::Always},
    {reply::ItemEquipped, whenAccepted<itemEquipped>, Forward::Always},
    {reply::RandomBoxOpened, nullptr, Forward::OnSuccess},
    {reply::EquipmentReinforced, nullptr, Forward::Always},
    {reply::EquipmentReinforcedForCrystals, nullptr, Forward::Always},
    {reply::HeroReinforced, whenAccepted<heroReinforced>, Forward::Always},
    {reply::HeroReinforcedQuickly, whenAccepted<heroReinforcedQuickly>, Forward::Always},
    {reply::HeroEvolved, whenAccepted<heroEvolved>, Forward::Always},
    {reply::SkillsRaised, whenAccepted<skillsRaised>, Forward::Always},
    {reply::SkillPointsBought, whenAccepted<skillPointsCharged>, Forward::Always},
    {reply::SoulStonesDivided, whenAccepted<soulStonesDivided>, Forward::Always},
    {reply::WeaponUpgraded, showWhenApplied<weaponUpgraded>, Forward::ByHandler},
    {reply::WeaponOptionAdded, whenAccepted<weaponOptionAdded>, Forward::Always},
    {reply::WeaponOptionDeleted, whenAccepted<weaponOptionDeleted>, Forward::Always},
    {reply::SoulStonesChanged, nullptr, Forward::OnSuccess},
};

}

// The table has static storage, so the span stays valid for the whole run.
std::span<const ReplyRow> growthReplies()
{
    return kReplies;
}
