#include "data/WeaponInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/GameContextValues.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

namespace {

constexpr std::size_t kWeaponMaterials = 5; // that a request carries

// All or nothing: the gold must not be lost when a stack is missing, nor a stack when the gold has no room.
void itemsSold(const Reply& reply, Player& player)
{
    std::vector<SellItem>& selling = NS_GAME_CTX::vectItemsToSell;
    ItemPlan items;
    for (const SellItem& entry : selling)
        items[entry.itemId] += entry.count;
    const int gold = reply.i32(4);
    if (selling.empty() || !player.canGrant(POINT_GAME_MONEY, gold) || !player.pay(items))
        return;
    player.grant(POINT_GAME_MONEY, gold);
    reply.toScreens();
    selling.clear();
}

bool experienceGiven(const Reply& reply, Player& player)
{
    bool isGrantFailed = false;
    return player.update_Item_Use_Exp(reply.i32(4), reply.i32(8), reply.i16(12), isGrantFailed);
}

bool itemComposed(const Reply& reply, Player& player)
{
    return player.update_Item_Composite(reply.i32(4));
}

void itemEquipped(const Reply& reply, Player& player)
{
    player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(reply.i32(4), reply.u8(8));
}

void heroReinforced(const Reply& reply, Player& player)
{
    const int hero = reply.i32(4);
    ST_Point reward;
    int skillSlot = 0;
    if (player.Can_Character_Reinforcement(hero, reward, skillSlot))
        player.Character_Reinforcement(hero, skillSlot, reward);
}

void heroReinforcedQuickly(const Reply& reply, Player& player)
{
    if (!reply.succeeded() || player.Character_Quick_Reinforcement(reply.i32(4)))
        reply.toScreens();
}

void heroEvolved(const Reply& reply, Player& player)
{
    player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(reply.i32(4));
}

void skillsRaised(const Reply& reply, Player& player)
{
    std::array<std::int16_t, kSkillSlots> steps{};
    for (std::size_t slot = 0; slot < steps.size(); ++slot)
        steps[slot] = reply.u8(8 + slot);
    player.CharacterSkillLevelIncrease(reply.i32(4), steps);
}

void skillPointsCharged(const Reply&, Player& player)
{
    player.ChargeSkillPoint();
}

void soulStonesDivided(const Reply& reply, Player& player)
{
    const int divideType = reply.u8(4);
    SoulStoneDivision division;
    player.CanDivideSoulStone(divideType, division); // for the price; what comes out of it was drawn by the server
    division.results = reply.at<std::array<ST_Item, 5>>(6);
    if (player.canPay(mergeItems(player.selections.soulStones)) && player.DivideSoulStone(divideType, division))
        player.DivideSoulStoneRemoveItem();
}

void weaponUpgraded(const Reply& reply, Player& player)
{
    const std::vector<ST_Item>& selected = player.selections.reinforcementMaterials;
    const auto materials = std::span(selected).first(std::min(selected.size(), kWeaponMaterials));
    const int hero = reply.i32(5);
    int money = 0;
    bool localDraw = false;
    if (player.CanWeaponUpgrade(hero, materials, money, localDraw) != 1)
        return;
    player.WeaponUpgrade(hero, materials, money, reply.u8(4) != 0);
    reply.toScreens();
}

int optionPrice(const Player& player, std::uint8_t optionLevel)
{
    const WeaponInfoMgr* weapons = player.GetWeaponInfoMgr();
    return weapons ? weapons->GetWeaponOptionAddNeedCrystal(optionLevel) : 0;
}

void weaponOptionAdded(const Reply& reply, Player& player)
{
    const std::uint8_t level = reply.u8(8);
    player.WeaponOptionUpgrade(reply.i32(4), optionPrice(player, level), level, reply.u8(9), reply.i16(10));
}

void weaponOptionDeleted(const Reply& reply, Player& player)
{
    const std::uint8_t level = reply.u8(8);
    int oldStatType = 0;
    int oldValue = 0;
    player.WeaponOptionDelete(reply.i32(4), optionPrice(player, level), level, oldStatType, oldValue);
}

// Where there is no handler the screen that asked applies the reply itself.
constexpr ReplyRow kReplies[] = {
    {reply::ItemSold, nullptr, Forward::Always},
    {reply::JunkSold, whenAccepted<itemsSold>, Forward::ByHandler},
    {reply::ExperienceGiven, showWhenApplied<experienceGiven>, Forward::ByHandler},
    {reply::ItemComposed, showWhenApplied<itemComposed>, Forward::ByHandler},
    {reply::ItemComposedQuickly, nullptr, Forward::Always},
    {reply::ItemEquipped, whenAccepted<itemEquipped>, Forward::Always},
    {reply::RandomBoxOpened, nullptr, Forward::OnSuccess},
    {reply::EquipmentReinforced, nullptr, Forward::Always},
    {reply::EquipmentReinforcedForCrystals, nullptr, Forward::Always},
    {reply::HeroReinforced, whenAccepted<heroReinforced>, Forward::Always},
    {reply::HeroReinforcedQuickly, heroReinforcedQuickly, Forward::ByHandler},
    {reply::HeroEvolved, whenAccepted<heroEvolved>, Forward::Always},
    {reply::SkillsRaised, whenAccepted<skillsRaised>, Forward::Always},
    {reply::SkillPointsBought, whenAccepted<skillPointsCharged>, Forward::Always},
    {reply::SoulStonesDivided, whenAccepted<soulStonesDivided>, Forward::Always},
    {reply::WeaponUpgraded, whenAccepted<weaponUpgraded>, Forward::ByHandler},
    {reply::WeaponOptionAdded, whenAccepted<weaponOptionAdded>, Forward::Always},
    {reply::WeaponOptionDeleted, whenAccepted<weaponOptionDeleted>, Forward::Always},
    {reply::SoulStonesChanged, nullptr, Forward::OnSuccess},
};

}

std::span<const ReplyRow> growthReplies()
{
    return kReplies;
}
