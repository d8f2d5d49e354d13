/*
 * Crafts, sells and reinforces items, and turns soul stones into upgrade materials or other soul
 * stones. Each operation works out its cost and result first, tests that the player can pay, and
 * only then takes and gives. Reinforcement and division read what the player has picked from
 * selections, where one item may appear in several stacks, so stacks are merged before they are
 * paid. A division is rolled in CanDivideSoulStone, and its result has to be handed on unchanged
 * to DivideSoulStone.
 */
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/SoulStoneDivideInfoMgr.h"
#include "player/Player.h"
#include <numeric>

constexpr int kDivideForCrystals = 1;

static int clampToInt(std::int64_t value)
{
    // The lower limit is the negated maximum, so the callers that flip the sign of a clamped price
    // can't overflow.
    constexpr std::int64_t limit = std::numeric_limits<std::int32_t>::max();
    return static_cast<int>(std::clamp(value, -limit, limit));
}

const ST_ItemInfo* Player::findItemInfo(int id) const
{
    return GetItemInfoMgr() ? GetItemInfoMgr()->GetItemInfo(id) : nullptr;
}

bool Player::update_Item_Composite(int id)
{
    // Room for the product is tested before the parts are paid, so a full inventory costs nothing.
    // GetCompositePartsList fills parts and therefore has to run before pay(parts).
    const ST_ItemInfo* info = findItemInfo(id);
    ItemPlan parts;
    if (!info || !HasPoint(POINT_GAME_MONEY, info->sl64CompositeUseGameMoney)
        || !items_.GetCompositePartsList(id, 1, parts) || !canGrant(POINT_ITEM, 1, id) || !pay(parts))
        return false;
    return pay(POINT_GAME_MONEY, info->sl64CompositeUseGameMoney) && grant(POINT_ITEM, 1, id);
}

bool Player::Can_Item_Composite_Quick(int id, ItemPlan& parts, std::int64_t& money) const
{
    // Both outputs are reset first, so nothing from an earlier query mixes with the parts and
    // money collected here.
    parts.clear();
    money = 0;
    return items_.CanQuickCompositeItem(id, 1, parts, money) && HasPoint(POINT_GAME_MONEY, money)
        && canGrant(POINT_ITEM, 1, id);
}

bool Player::update_Item_Composite_Quick(int id)
{
    ItemPlan parts;
    std::int64_t money = 0;
    return Can_Item_Composite_Quick(id, parts, money) && pay(parts) && pay(POINT_GAME_MONEY, money)
        && grant(POINT_ITEM, 1, id);
}

bool Player::update_Item_Sell(int id, int count)
{
    const ST_ItemInfo* info = findItemInfo(id);
    // An unknown item gets the value 0 and is refused below, just like an item with no selling
    // price. The product is 64 bits wide, as price times count may not fit an int.
    const std::int64_t value = info ? std::int64_t{info->slSellMoney} * count : 0;
    return count > 0 && value > 0 && HasPoint(POINT_ITEM, count, id) && canGrant(POINT_GAME_MONEY, value)
        && pay(POINT_ITEM, count, id) && grant(POINT_GAME_MONEY, value);
}

bool Player::CanUseItemRandomBox(int count, int id) const
{
    const ST_ItemInfo* info = findItemInfo(id);
    return info && info->ucType == ITEM_RANDOM_BOX && items_.HasItem(id, count);
}

int Player::Get_Item_ReinforcementExp(int id, int count) const
{
    const ST_ItemInfo* info = findItemInfo(id);
    return info ? clampToInt(std::int64_t{info->ssReinforcementGage} * count) : 0;
}

int Player::Get_Item_ReinforcementUseGameMoney(int id, int exp) const
{
    const ST_ItemInfo* info = findItemInfo(id);
    return info ? clampToInt(std::int64_t{GetItemInfoMgr()->GetReinforcementGameMoney(info->ucRank)} * exp) : 0;
}

// Turns total experience into stars and a gauge. With steps of 100, 200 and 300, 250 exp gives
// star 1 and a gauge of 150 out of 200. With 650 all three stars are reached, the gauge is full
// and overflow is 50. The result is true only while the item is below its top star.
bool Player::Get_Item_ReinforcementGageExp(int id, int exp, EquipReinforcement& out) const
{
    out.gauge = out.gaugeMax = out.overflow = out.star = 0;
    const ST_ItemInfo* info = findItemInfo(id);
    const std::int16_t* steps = info ? GetItemInfoMgr()->GetItemReinforcementList(info->ucRank) : nullptr;
    // Capping at kItemStars keeps the loop from reading more steps than that, whatever rank the
    // item data allows.
    const int topStar = info ? std::min<int>(info->ucMaxReinforcementRank, kItemStars) : 0;
    if (!steps || topStar == 0)
        return false;

    for (; out.star < topStar; ++out.star) {
        out.gaugeMax = steps[out.star];
        if (exp < out.gaugeMax) {
            out.gauge = exp;
            return true;
        }
        exp -= out.gaugeMax;
    }
    out.gauge = out.gaugeMax;
    out.overflow = exp;
    return false;
}

static bool canGainStars(const ItemInfoMgr& items, const ST_ItemInfo* info)
{
    return info && info->ucRank != 0 && info->ucMaxReinforcementRank != 0
        && items.GetItemReinforcementList(info->ucRank);
}

bool Player::Get_Character_EquipItem_Reinforcement_Info(int id, int slot, EquipReinforcement& out) const
{
    out = {};
    const ST_EquipItem* equip = GetCharacterEquipItem(id, slot);
    if (!equip || !canGainStars(*GetItemInfoMgr(), findItemInfo(equip->itemId)))
        return false;
    std::int64_t gained = 0;
    for (const ST_Item& material : selections.reinforcementMaterials)
        gained += Get_Item_ReinforcementExp(material.itemId, material.count);
    out.gained = clampToInt(gained);
    // The return value is ignored on purpose of the flow: reaching the top star is no failure
    // here, and the surplus is found in out.overflow.
    Get_Item_ReinforcementGageExp(equip->itemId, clampToInt(gained + equip->exp), out);
    // Experience beyond the top star isn't charged. If the steps add up to 600, an item with 500
    // that gains 150 overflows by 50 and pays for 100.
    out.money = Get_Item_ReinforcementUseGameMoney(equip->itemId, out.gained - out.overflow);
    return HasPoint(POINT_GAME_MONEY, out.money);
}

// The caller must already have found equipment in this slot, since neither the character nor the
// slot is tested. The sum is capped because exp is stored in 16 bits, and a negative gain counts
// as 0.
void Player::addEquipExp(int id, int slot, int exp)
{
    constexpr int limit = std::numeric_limits<std::int16_t>::max();
    ST_EquipItem& equip = GetCharacter(id)->equips[slot];
    equip.exp = static_cast<std::int16_t>(std::min(equip.exp + std::max(exp, 0), limit));
    dailyQuests_.IncreaseDailyQuestClearCount(QUEST_EQUIP_REINFORCEMENT, 1, getCurrentTimeT());
    missions_.IncreaseMissionClearCount(kMissionEquipReinforcement);
}

bool Player::Character_EquipItem_Reinforcement(int id, int slot, EquipReinforcement& out)
{
    const bool isAffordable = Get_Character_EquipItem_Reinforcement_Info(id, slot, out);
    // An item picked in two stacks has to be paid as one sum; tested one by one, each stack could
    // pass although the player lacks the total.
    const ItemPlan materials = mergeItems(selections.reinforcementMaterials);
    // Unknown materials would add no experience and still be used up, so they stop the whole
    // operation.
    const bool areKnown =
        std::all_of(materials.begin(), materials.end(), [&](const auto& entry) { return findItemInfo(entry.first); });
    if (!isAffordable || !areKnown || !pay(materials))
        return false;
    pay(POINT_GAME_MONEY, out.money);
    addEquipExp(id, slot, out.gained - out.overflow);
    // On success the caller gets the change to the balance: a price of 1000 comes back as -1000.
    // On failure the price stays positive.
    out.money = -out.money;
    return true;
}

bool Player::Get_Character_EquipItem_Reinforcement_Info_VIP(int id, int slot, int& missingExp, int& crystals) const
{
    missingExp = crystals = 0;
    const ST_EquipItem* equip = GetCharacterEquipItem(id, slot);
    const ST_ItemInfo* info = equip ? findItemInfo(equip->itemId) : nullptr;
    const std::int16_t* steps = info ? GetItemInfoMgr()->GetItemReinforcementList(info->ucRank) : nullptr;
    if (!steps || info->ucRank == 0 || info->ucMaxReinforcementRank == 0)
        return false;
    const int topStar = std::min<int>(info->ucMaxReinforcementRank, kItemStars);
    // What is left up to the top star: steps of 100, 200 and 300 with 500 already gained leave
    // 100, and each missing point is charged at the crystal rate of the item's rank.
    missingExp = std::accumulate(steps, steps + topStar, 0) - equip->exp;
    crystals = GetItemInfoMgr()->GetReinforcementCrystal(info->ucRank) * missingExp;
    return HasPoint(POINT_CRYSTAL, crystals);
}

bool Player::Character_EquipItem_Reinforcement_VIP(int id, int slot, int& missingExp, int& crystals)
{
    if (!Get_Character_EquipItem_Reinforcement_Info_VIP(id, slot, missingExp, crystals)
        || !pay(POINT_CRYSTAL, crystals))
        return false;
    addEquipExp(id, slot, missingExp);
    crystals = -crystals;
    return true;
}

// The best rank whose chance beats the roll.
static int rollMaterialRank(const ST_SoulStoneDivideInfo& rule, long roll)
{
    // Entries work as running totals from the best rank down. If ranks 3, 2 and 1 hold 50, 200 and
    // 500 and higher ones 0, a roll of 120 stops at rank 2, and 700 falls through to rank 0, whose
    // entry isn't read.
    int rank = kItemRanks - 1;
    while (rank > 0 && rule.ssProbabilityRank[rank] <= roll)
        --rank;
    return rank;
}

static bool addResult(ST_Item& result, int item)
{
    if (item <= 0)
        return false;
    // Adds a single unit per call. At kMaxCount the count stays put and the unit is lost, though
    // the call still succeeds.
    result = {item, static_cast<std::int16_t>(std::min(result.count + 1, ItemMgr::kMaxCount))};
    return true;
}

const ST_SoulStoneDivideInfo* Player::findDivideRule(int divideType, int soulStone) const
{
    const ST_ItemInfo* info = findItemInfo(soulStone);
    // For a soul stone, the image number doubles as the id of its character, whose ucpremium then
    // selects the rule.
    const ST_CharacterInfo* hero = info && info->ucType == ITEM_SOUL_STONE
        ? GetCharacterInfoMgr()->GetCharacterInfo(info->slItemImageUniqueNumber)
        : nullptr;
    return hero
        ? GetSoulStoneDivideInfoMgr()->GetSoulStoneDivideInfo(static_cast<std::uint8_t>(divideType), hero->ucpremium)
        : nullptr;
}

bool Player::priceOfDivision(int divideType, std::span<const ST_Item> soulStones, SoulStoneDivision& out) const
{
    std::int64_t money = 0;
    std::int64_t crystals = 0;
    for (const ST_Item& stack : soulStones) {
        const ST_SoulStoneDivideInfo* rule = findDivideRule(divideType, stack.itemId);
        if (!rule)
            return false;
        money += std::int64_t{rule->siDivideCostGold} * stack.count;
        // Only this type of division costs crystals; for the others the total stays 0.
        if (divideType == kDivideForCrystals)
            crystals += std::int64_t{rule->ssDivideCostCrystal} * stack.count;
    }
    out.money = clampToInt(money);
    out.crystals = clampToInt(crystals);
    return true;
}

// Together: two new kinds don't fit where there is room for one.
bool Player::hasRoomFor(const SoulStoneDivision& division) const
{
    int newKinds = 0;
    for (const ST_Item& result : division.results) {
        if (!canGrant(POINT_ITEM, result.count, result.itemId))
            return false;
        // Counts only results that were rolled and that the player doesn't hold yet, as the others
        // join an existing stack.
        newKinds += result.count > 0 && !items_.GetItem(result.itemId);
    }
    return items_.GetItemListCount() + newKinds <= ItemMgr::kMaxStacks;
}

// Draws one material per stone and returns 0, 1 or 2 in the order of the enum. Each call rolls
// anew, so a second call gives other results. Results and price are also filled in when the price
// is missing.
int Player::CanDivideSoulStone(int divideType, SoulStoneDivision& out) const
{
    enum { REFUSED, OK, PRICE_MISSING };

    out = {};
    const ItemPlan stones = mergeItems(selections.soulStones);
    if (!canPay(stones) || !priceOfDivision(divideType, selections.soulStones, out))
        return REFUSED;
    for (const auto& [stone, count] : stones)
        for (int unit = 0; unit < count; ++unit) {
            // The rule can't be null, because priceOfDivision has already found one for every
            // selected stone. The roll runs from 0 to 999.
            const int rank = rollMaterialRank(*findDivideRule(divideType, stone), lrand48() % 1000);
            if (!addResult(out.results[rank],
                    GetItemInfoMgr()->GetWeaponUpgradeItemUniqueNumber(static_cast<std::uint8_t>(rank))))
                return REFUSED;
        }
    if (!hasRoomFor(out))
        return REFUSED;
    return canPay(POINT_GAME_MONEY, out.money) && canPay(POINT_CRYSTAL, out.crystals) ? OK : PRICE_MISSING;
}

bool Player::DivideSoulStone(const SoulStoneDivision& division)
{
    // Game money is tested before the crystals are taken, so that its payment below is covered.
    // The stones themselves are taken by DivideSoulStoneRemoveItem, in a separate call.
    if (!hasRoomFor(division) || !canPay(POINT_GAME_MONEY, division.money) || !pay(POINT_CRYSTAL, division.crystals))
        return false;
    pay(POINT_GAME_MONEY, division.money);
    return std::all_of(division.results.begin(), division.results.end(),
        [&](const ST_Item& result) { return grant(POINT_ITEM, result.count, result.itemId); });
}

bool Player::DivideSoulStoneRemoveItem()
{
    return DivideSoulStoneRemoveItem(selections.soulStones);
}

bool Player::DivideSoulStoneRemoveItem(std::span<const ST_Item> stacks)
{
    return pay(mergeItems(stacks));
}

int Player::CanChangeSoulStone(int soulStone, int count) const
{
    enum { REFUSED, OK, STONES_MISSING, NO_ROOM };

    if (soulStone <= 0 || count <= 0)
        return REFUSED;
    if (!HasPoint(POINT_ITEM, count, items_.GetChangeableSoulStoneUniqueNumber()))
        return STONES_MISSING;
    return canGrant(POINT_ITEM, count, soulStone) ? OK : NO_ROOM;
}

bool Player::ChangeSoulStone(int soulStone, int count)
{
    // The 1 is OK in the enum local to CanChangeSoulStone. Stones are exchanged one for one.
    return CanChangeSoulStone(soulStone, count) == 1
        && pay(POINT_ITEM, count, items_.GetChangeableSoulStoneUniqueNumber()) && grant(POINT_ITEM, count, soulStone);
}
