// Heroes, items and weapons. The rules are the player's own, so the client comes to the same result.
#include "Families.h"

#include "data/GuildInfoMgr.h"
#include "data/ItemInfoMgr.h"

namespace server {
namespace {

// The shop byte at offset 16 of a SellJunk request; with this value the guild's sale bonus is
// added.
constexpr int kGuildShop = 4;

// The fields lie at 24 and 28, while the other requests here that carry fields start at 16. Its
// row in kRows is also the only one with two further numbers.
void sellItem(const Request& r)
{
    r.replyIf(r.player.update_Item_Sell(r.in.i32(24), r.in.i16(28)));
}

// A percentage of the sale, rounded down: 1255 at 10 percent gives 125. Multiplying before
// dividing keeps small sums from losing their bonus, and the 64-bit money gives the product room.
// No guild or no reinforcement entry means no bonus.
int guildBonus(const Request& r, std::int64_t money)
{
    ST_GuildData guild;
    if (!r.world.guilds.GetGuildData(r.player.guild.uniqueNumber, guild))
        return 0;
    const auto* info = r.player.GetGuildInfoMgr()->GetGuildReinforcementInfo(
        CGuildInfoMgr::REINFORCEMENT_ITEM_SALE, guild.reinforcementLevels[CGuildInfoMgr::REINFORCEMENT_ITEM_SALE]);
    return info ? static_cast<int>(money * info->ucGrowValue[0] / 100) : 0;
}

// Whole stacks are sold: the request names no counts.
void sellItems(const Request& r)
{
    ItemPlan items;
    std::int64_t money = 0;
    for (const std::int32_t id : r.in.records<std::int32_t>(17, 18, 10)) {
        const ST_ItemInfo* item = r.player.GetItemInfoMgr()->GetItemInfo(id);
        items[id] = r.player.GetItemCount(id);
        money += item ? std::int64_t{item->slSellMoney} * items[id] : 0;
    }
    if (r.in.i8(16) == kGuildShop)
        money += guildBonus(r, money);
    // The order matters: the bonus is already in the sum when canGrant tests it, and pay runs only
    // if the money can be taken, so no items go for money that can't be granted. An empty list
    // counts as not sold.
    const bool isSold = !items.empty() && r.player.canGrant(POINT_GAME_MONEY, money) && r.player.pay(items);
    if (isSold)
        r.player.grant(POINT_GAME_MONEY, money);
    r.reply(r.result(isSold).i32(static_cast<std::int32_t>(money)));
}

// The count arrives as 16 bits but goes back as 32.
void giveExperience(const Request& r)
{
    const std::int32_t hero = r.in.i32(16);
    const std::int32_t item = r.in.i32(20);
    const std::int16_t count = r.in.i16(24);
    bool isGrantFailed = false;
    r.reply(r.result(r.player.update_Item_Use_Exp(hero, item, count, isGrantFailed)).i32(hero).i32(item).i32(count));
}

// The item number is sent back whether or not the composition succeeds.
void composeItem(const Request& r)
{
    r.reply(r.result(r.player.update_Item_Composite(r.in.i32(16))).i32(r.in.i32(16)));
}

void composeWithParts(const Request& r)
{
    r.reply(r.result(r.player.update_Item_Composite_Quick(r.in.i32(16))).i32(r.in.i32(16)));
}

void equipItem(const Request& r)
{
    const bool isEquipped = r.player.ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(r.in.i32(16), r.in.u8(20));
    r.reply(r.result(isEquipped).i32(r.in.i32(16)).u8(r.in.u8(20)));
}

// All rewards are drawn before the boxes are paid for and anything is granted. A draw may yield
// nothing, so the reply gives the number of rewards and not of boxes. The count is a single byte,
// so the number of rewards fits one too.
void openBoxes(const Request& r)
{
    const int count = r.in.u8(16);
    const std::int32_t box = r.in.i32(17);
    if (!r.player.CanUseItemRandomBox(count, box))
        return r.refuse();
    std::vector<ST_Point> rewards;
    for (int i = 0; i < count; ++i)
        if (const ST_Point* reward = r.player.GetItemInfoMgr()->GetRandomBoxItemInfo(box))
            rewards.push_back(*reward);
    r.player.pay(POINT_ITEM, count, box);
    for (const ST_Point& reward : rewards)
        r.player.grantUpToCap(reward.type, reward.value, reward.param);
    // The rewards are sent as they lie in memory, so the layout of ST_Point is part of the
    // protocol.
    r.reply(r.result(1)
                .u8(static_cast<std::uint8_t>(rewards.size()))
                .raw(rewards.data(), rewards.size() * sizeof(ST_Point)));
}

// Opens a series of requests: begin, any number of adds, then end. Hero and slot wait in the save
// and the materials in the player's selections. Clearing here drops what an unfinished series has
// left behind.
void beginReinforcement(const Request& r)
{
    r.save.batchHero = r.in.i32(16);
    r.save.batchSlot = r.in.u8(20);
    r.player.selections.reinforcementMaterials.clear();
}

// Appends, so that a long list can be spread over several requests.
void addMaterials(const Request& r)
{
    auto& selected = r.player.selections.reinforcementMaterials;
    const auto more = r.in.records<ST_Item>(16, 17, 128);
    selected.insert(selected.end(), more.begin(), more.end());
}

void endReinforcement(const Request& r)
{
    EquipReinforcement out;
    // The materials aren't handed over as an argument but wait in the selections, so the list may
    // be cleared only after this call. It is cleared after a failure too, and the client must then
    // begin again.
    r.replyIf(r.player.Character_EquipItem_Reinforcement(r.save.batchHero, r.save.batchSlot, out));
    r.player.selections.reinforcementMaterials.clear();
}

// Needs no begin or add: hero and slot come in this one request, and no materials are read from
// it.
void reinforceForCrystals(const Request& r)
{
    int missingExp = 0;
    int crystals = 0;
    r.replyIf(r.player.Character_EquipItem_Reinforcement_VIP(r.in.i32(16), r.in.u8(20), missingExp, crystals));
}

void reinforceHero(const Request& r)
{
    const std::int32_t hero = r.in.i32(16);
    ST_Point reward;
    int skillSlot = 0;
    // The check fills in reward and skillSlot, which the reinforcement then uses; && makes sure
    // that it doesn't run with the initial values after a failed check.
    const bool isDone = r.player.Can_Character_Reinforcement(hero, reward, skillSlot)
        && r.player.Character_Reinforcement(hero, skillSlot, reward);
    r.reply(r.result(isDone).i32(hero));
}

void reinforceHeroQuickly(const Request& r)
{
    r.reply(r.result(r.player.Character_Quick_Reinforcement(r.in.i32(16))).i32(r.in.i32(16)));
}

void evolveHero(const Request& r)
{
    r.reply(r.result(r.player.ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(r.in.i32(16))).i32(r.in.i32(16)));
}

// The request has one byte per skill slot, starting at 20, with the number of steps to raise. They
// are widened to 16 bits for the player's rules, while the reply repeats the bytes as they came,
// after the hero and even on failure.
void raiseSkills(const Request& r)
{
    std::array<std::int16_t, kSkillSlots> steps{};
    PacketWriter levels;
    for (std::size_t slot = 0; slot < steps.size(); ++slot) {
        steps[slot] = r.in.u8(20 + slot);
        levels.u8(r.in.u8(20 + slot));
    }
    const bool isDone = r.player.CharacterSkillLevelIncrease(r.in.i32(16), steps);
    r.reply(r.result(isDone).i32(r.in.i32(16)).raw(levels.data(), levels.size()));
}

void chargeSkillPoints(const Request& r)
{
    r.replyIf(r.player.ChargeSkillPoint());
}

void changeSoulStones(const Request& r)
{
    r.replyIf(r.player.ChangeSoulStone(r.in.i32(16), r.in.i16(20)));
}

// Begins a series like that for reinforcement, but with a list of its own, so the two don't mix.
void beginDivision(const Request& r)
{
    r.player.selections.soulStones.clear();
}

void addSoulStones(const Request& r)
{
    auto& selected = r.player.selections.soulStones;
    const auto more = r.in.records<ST_Item>(16, 17, 50);
    selected.insert(selected.end(), more.begin(), more.end());
}

// Code 1 alone lets the division happen; other codes change nothing and go to the client as they
// are. The stones are removed only if the division succeeded, and the selection is emptied in
// either case, after both steps.
void endDivision(const Request& r)
{
    const std::uint8_t kind = r.in.u8(16);
    SoulStoneDivision division;
    const int code = r.player.CanDivideSoulStone(kind, division);
    if (code == 1)
        r.player.DivideSoulStone(division) && r.player.DivideSoulStoneRemoveItem();
    r.player.selections.soulStones.clear();
    r.reply(r.result(code).u8(kind).u8(0).put(division.results));
}

// The check settles the price and whether the upgrade is lucky, and both are handed on. So the
// upgrade and the reply rest on the same result instead of working it out twice.
void upgradeWeapon(const Request& r)
{
    const std::int32_t hero = r.in.i32(16);
    const auto materials = r.in.records<ST_Item>(20, 21, 5);
    int money = 0;
    bool isLucky = false;
    const int code = r.player.CanWeaponUpgrade(hero, materials, money, isLucky);
    if (code == 1)
        r.player.WeaponUpgrade(hero, materials, money, isLucky);
    r.reply(r.result(code).u8(isLucky).i32(hero));
}

// As with the upgrade, the check chooses stat and value, and the same pair is applied and
// reported. If it refuses before choosing, the reply carries zeros.
void addWeaponOption(const Request& r)
{
    const std::int32_t hero = r.in.i32(16);
    const std::uint8_t level = r.in.u8(20);
    int crystals = 0;
    int statType = 0;
    int value = 0;
    const int code = r.player.CanWeaponOptionUpgrade(hero, level, crystals, statType, value);
    if (code == 1)
        r.player.WeaponOptionUpgrade(hero, crystals, level, statType, value);
    r.reply(r.result(code)
                .i32(hero)
                .u8(level)
                .u8(static_cast<std::uint8_t>(statType))
                .i16(static_cast<std::int16_t>(value)));
}

// The check supplies the price in crystals that the deletion takes. The reply names only hero and
// level, not the option that was there.
void deleteWeaponOption(const Request& r)
{
    const std::int32_t hero = r.in.i32(16);
    const std::uint8_t level = r.in.u8(20);
    int crystals = 0;
    int oldStatType = 0;
    int oldValue = 0;
    const int code = r.player.CanWeaponOptionDelete(hero, level, crystals);
    if (code == 1)
        r.player.WeaponOptionDelete(hero, crystals, level, oldStatType, oldValue);
    r.reply(r.result(code).i32(hero).u8(level));
}

// Ties each request to its reply and handler. A reply of 0 stands with the begin and add steps,
// whose handlers send none; the client hears the result at the end of the series.
constexpr RequestRow kRows[] = {
    {request::SellItem, reply::ItemSold, sellItem, 8, 16},
    {request::SellJunk, reply::JunkSold, sellItems},
    {request::GiveExperience, reply::ExperienceGiven, giveExperience},
    {request::ComposeItem, reply::ItemComposed, composeItem},
    {request::ComposeItemQuickly, reply::ItemComposedQuickly, composeWithParts},
    {request::EquipItem, reply::ItemEquipped, equipItem},
    {request::OpenRandomBox, reply::RandomBoxOpened, openBoxes},
    {request::ReinforceEquipmentBegin, 0, beginReinforcement},
    {request::ReinforceEquipmentAdd, 0, addMaterials},
    {request::ReinforceEquipmentEnd, reply::EquipmentReinforced, endReinforcement},
    {request::ReinforceEquipmentForCrystals, reply::EquipmentReinforcedForCrystals, reinforceForCrystals},
    {request::ReinforceHero, reply::HeroReinforced, reinforceHero},
    {request::ReinforceHeroQuickly, reply::HeroReinforcedQuickly, reinforceHeroQuickly},
    {request::EvolveHero, reply::HeroEvolved, evolveHero},
    {request::RaiseSkills, reply::SkillsRaised, raiseSkills},
    {request::BuySkillPoints, reply::SkillPointsBought, chargeSkillPoints},
    {request::DivideSoulStonesBegin, 0, beginDivision},
    {request::DivideSoulStonesAdd, 0, addSoulStones},
    {request::DivideSoulStonesEnd, reply::SoulStonesDivided, endDivision},
    {request::UpgradeWeapon, reply::WeaponUpgraded, upgradeWeapon},
    {request::AddWeaponOption, reply::WeaponOptionAdded, addWeaponOption},
    {request::DeleteWeaponOption, reply::WeaponOptionDeleted, deleteWeaponOption},
    {request::ChangeSoulStones, reply::SoulStonesChanged, changeSoulStones},
};

}

// kRows lives as long as the program, so the result may refer to it without a copy.
RequestRows heroRequests()
{
    return kRows;
}

}
