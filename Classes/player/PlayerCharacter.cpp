/*
 * Changes a player's heroes: wearing equipment, raising rank, star and skill levels, and turning
 * experience items into levels. Quick rank-up, star growth, equipping and item use each start from
 * a const query that works out the cost and gain without touching anything; the changing method
 * runs that query again, then pays and updates the hero. Limits and prices come from the info
 * managers, while the hero records, the item store and the purse are the state shared by the
 * methods. Two static helpers, one to raise a rank and one to open a skill, serve both rank-up
 * paths.
 */
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/ItemInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "player/Player.h"

constexpr int kTopRankToLeave = 10; // rank 11 is the last one

// Slot 0 means that nothing opens, and a slot outside the array is ignored. A skill already at
// level 1 or higher keeps its level, so opening the same slot twice does no harm.
static void openSkill(ST_Character& hero, int slot)
{
    if (slot > 0 && slot < kSkillSlots && hero.skillLevels[slot] < 1)
        hero.skillLevels[slot] = 1;
}

// The worn equipment becomes part of the hero.
static void raiseRank(ST_Character& hero, int skillSlot)
{
    // The experience of the worn pieces is lost here, so anything computed from it, such as the
    // rank-up reward, must be worked out before this call.
    std::fill(std::begin(hero.equips), std::end(hero.equips), ST_EquipItem{});
    ++hero.reinforcementRank;
    openSkill(hero, skillSlot);
}

bool Player::ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(int id, int slot, int& itemId) const
{
    int items[kEquipSlots];
    // The short-circuit matters: items is left unset until the lookup succeeds, and it is read
    // only when isKnown is true. A failed lookup gives itemId 0 and so returns false.
    const bool isKnown = slot >= 0 && slot < kEquipSlots && characters_.GetCharacterEquipItems(id, items);
    itemId = isKnown ? items[slot] : 0;
    return itemId > 0;
}

bool Player::Get_character_equiped(int id, int (&items)[kEquipSlots], int (&states)[kEquipSlots]) const
{
    std::fill(std::begin(items), std::end(items), 0);
    std::fill(std::begin(states), std::end(states), 0);
    const ST_Character* hero = GetCharacter(id);
    if (!hero)
        return false;
    characters_.GetCharacterEquipItems(id, items);
    // Each slot is judged on its own. If two empty slots call for the same item and the player has
    // one, both show EQUIP_OWNED, unlike the quick plan, which reserves items as it goes.
    for (int slot = 0; slot < kEquipSlots; ++slot) {
        if (hero->equips[slot].itemId > 0)
            states[slot] = EQUIP_WORN;
        else if (items_.HasItem(items[slot], 1))
            states[slot] = EQUIP_OWNED;
        else
            states[slot] = items_.CanQuickCompositeItem(items[slot], 1) ? EQUIP_COMPOSABLE : EQUIP_MISSING;
    }
    return true;
}

bool Player::ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(int id, int slot)
{
    int item = 0;
    // The order of this chain matters: the lookup fills item before pay uses it, and the slot is
    // filled only after the item has been paid.
    return ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(id, slot, item) && pay(POINT_ITEM, 1, item)
        && characters_.UpdateCharacterEquipItem(id, slot, item);
}

// What a rank-up gives for the experience in the equipment it uses up, and the skill slot it opens.
void Player::rankUpGain(const ST_Character& hero, int equipExp, ST_Point& reward, int& skillSlot) const
{
    reward.Init();
    GetCharacterInfoMgr()->GetCharacter_UpgradeRewardInfo(equipExp, reward);
    int receivable = 0;
    if (IsValidPointType(reward.type) && reward.value > 0
        && CanReceivePoint(reward.type, reward.value, reward.param, receivable, true) && receivable != 0)
        reward.value = receivable;

    // The lookup uses the rank the hero is about to reach, so a hero at rank 3 asks for rank 4. If
    // the hero's star is below the rule's minimum, skillSlot becomes 0, which openSkill ignores.
    const SkillInfoMgr& skills = *GetSkillInfoMgr();
    const int slot = skills.getOpenSkillIndexByReinforcementRank(static_cast<std::uint8_t>(hero.reinforcementRank + 1));
    const auto* rule = skills.GetSkillLevelInfo(static_cast<std::uint8_t>(slot));
    skillSlot = rule && hero.star >= rule->ucSkillOpenEvolutionRank ? slot : 0;
}

bool Player::Can_Character_Reinforcement(int id, ST_Point& reward, int& skillSlot) const
{
    // Both outputs are cleared first, so a refused call never leaves values from an earlier one.
    reward.Init();
    skillSlot = 0;
    const ST_Character* hero = GetCharacter(id);
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const auto* star =
        hero && heroes && heroes->GetCharacterInfo(id) ? heroes->GetCharacterEvolutionInfo(hero->star) : nullptr;
    if (!star || hero->reinforcementRank >= star->ucMaxCharacterReinforcement
        || hero->reinforcementRank > kTopRankToLeave)
        return false;

    int equipExp = 0;
    // Every slot must be worn; a single empty one refuses the rank-up. The summed experience
    // decides the reward.
    for (const ST_EquipItem& equip : hero->equips) {
        if (equip.itemId < 1)
            return false;
        equipExp += equip.exp;
    }
    rankUpGain(*hero, equipExp, reward, skillSlot);
    return true;
}

// Applies the skill slot and reward handed in instead of deriving them again. Star limit and worn
// equipment are not looked at here; Can_Character_Reinforcement is the query that covers them.
bool Player::Character_Reinforcement(int id, int skillSlot, const ST_Point& reward)
{
    ST_Character* hero = GetCharacter(id);
    if (!hero || !infos_ || hero->reinforcementRank > kTopRankToLeave)
        return false;
    // The server has said yes: a reward that finds no room must not cost the rank.
    grantUpToCap(reward.type, reward.value, reward.param);
    raiseRank(*hero, skillSlot);
    return true;
}

// Plans the owned experience items that lift the hero to a level.
bool Player::planHeroExp(const ST_Character& hero, int level, ItemPlan& parts, int& exp) const
{
    // Aims one point past slAccrueExp, in 64 bits. With 1000 in the table and 400 on the hero, 601
    // is needed. If the result is zero or less, the loop is skipped and the plan succeeds with exp
    // 0.
    const std::int64_t needed =
        std::int64_t{GetCharacterInfoMgr()->GetCharacterLevelInfo(static_cast<std::int16_t>(level))->slAccrueExp} + 1
        - hero.exp;
    const ItemInfoMgr& items = *GetItemInfoMgr();
    std::int64_t planned = 0;
    for (int i = 0; i < items.GetCharacterExpUpItemCount() && planned < needed; ++i) {
        const int item = items.GetCharacterExpUpItemUniqueNumber(static_cast<std::uint8_t>(i));
        const int each = items.GetItemInfo(item)->slExp;
        const auto taken = parts.find(item);
        // Units already reserved in parts, for example as equipment materials, are subtracted so
        // that they are not spent twice.
        const int held = GetItemCount(item) - (taken == parts.end() ? 0 : taken->second);
        if (each <= 0 || held <= 0)
            continue;
        // Rounds up to whole items, limited by what is held. For 601 needed at 250 each, (601 +
        // 249) / 250 gives 3 items and 750 points; with only 2 held, 500 are planned and later
        // items must cover the other 101.
        const auto units = std::min<std::int64_t>(held, (needed - planned + each - 1) / each);
        parts[item] += static_cast<int>(units);
        planned += units * each;
    }
    exp = static_cast<int>(std::min<std::int64_t>(planned, std::numeric_limits<int>::max()));
    return planned >= needed;
}

int Player::Get_Character_Quick_Reinforcement_Info(int id, QuickReinforcement& out) const
{
    // The caller compares the result with the literal 1, so OK must keep that value.
    enum { REFUSED, OK, RANK_TOO_HIGH, STAR_LIMIT, PART_MISSING, EXP_MISSING, PLAYER_LEVEL_TOO_LOW, MONEY_MISSING };

    out = {};
    const ST_Character* hero = GetCharacter(id);
    if (!hero)
        return REFUSED;
    if (hero->reinforcementRank > kTopRankToLeave)
        return RANK_TOO_HIGH;
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const auto* star = heroes ? heroes->GetCharacterEvolutionInfo(hero->star) : nullptr;
    if (!star)
        return REFUSED;
    if (hero->reinforcementRank >= star->ucMaxCharacterReinforcement)
        return STAR_LIMIT;
    int items[kEquipSlots];
    if (!characters_.GetCharacterEquipItems(id, items))
        return REFUSED;

    int equipExp = 0;
    int neededLevel = 0;
    // Worn slots add their experience to the reward; empty ones reserve a part and may raise the
    // level the hero needs.
    for (int slot = 0; slot < kEquipSlots; ++slot) {
        if (hero->equips[slot].itemId > 0) {
            equipExp += hero->equips[slot].exp;
            continue;
        }
        const ST_ItemInfo* info = GetItemInfoMgr()->GetItemInfo(items[slot]);
        if (!info)
            return REFUSED;
        neededLevel = std::max(neededLevel, info->slEquipMinLevel);
        // Counts units reserved by earlier slots. If two slots need the same item and one is held,
        // the first reserves it, the second asks for 2, fails, and falls through to composing.
        const auto planned = out.parts.find(items[slot]);
        if (items_.HasItem(items[slot], planned == out.parts.end() ? 1 : planned->second + 1))
            ++out.parts[items[slot]];
        else if (!items_.CanQuickCompositeItem(items[slot], 1, out.parts, out.money))
            return PART_MISSING;
    }

    if (hero->level < neededLevel) {
        const auto* playerLevel = GetPlayerInfoMgr()->GetPlayerLevelInfo(static_cast<std::int16_t>(purse.level));
        if (!playerLevel)
            return REFUSED;
        if (playerLevel->ssCharacterLevelMax < neededLevel)
            return PLAYER_LEVEL_TOO_LOW;
        // planHeroExp dereferences this table row without a test, so it has to be checked first.
        if (!heroes->GetCharacterLevelInfo(static_cast<std::int16_t>(neededLevel)))
            return REFUSED;
        if (!planHeroExp(*hero, neededLevel, out.parts, out.exp))
            return EXP_MISSING;
        // This call may also lower out.exp to what fits under the level cap, so it must follow
        // planHeroExp and come before the experience is granted.
        out.levelsGained = Get_PredictChangedLevel(id, out.exp);
    }
    // Tested after the loop because composing parts for any slot can add to the price.
    if (!canPay(POINT_GAME_MONEY, out.money))
        return MONEY_MISSING;
    rankUpGain(*hero, equipExp, out.reward, out.skillSlot);
    return OK;
}

bool Player::Character_Quick_Reinforcement(int id)
{
    QuickReinforcement plan;
    // Planning and paying the parts come before any change to the hero. The plan has already
    // tested the money, and its success also guarantees that GetCharacter finds the hero below.
    if (Get_Character_Quick_Reinforcement_Info(id, plan) != 1 || !pay(plan.parts))
        return false;
    pay(POINT_GAME_MONEY, plan.money);
    grantUpToCap(POINT_HERO_EXP, plan.exp, id);
    grantUpToCap(plan.reward.type, plan.reward.value, plan.reward.param);
    raiseRank(*GetCharacter(id), plan.skillSlot);
    return true;
}

bool Player::ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(int id, int& soulStone, int& owned, EvolutionParam& out) const
{
    soulStone = owned = 0;
    out = {};
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    // Only the table entry is required, not an owned hero, because the same query serves a hero
    // the player does not have yet.
    const ST_CharacterInfo* info = id > 0 && heroes ? heroes->GetCharacterInfo(id) : nullptr;
    if (!info)
        return false;
    soulStone = info->slSoulUniqueNumber;
    owned = GetItemCount(soulStone);
    return characters_.GetCharacterEvolutionParam(id, owned, out);
}

bool Player::ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(int id)
{
    int soulStone = 0;
    int owned = 0;
    EvolutionParam gain;
    // Both costs are tested before the hero changes, since payment comes last.
    if (!ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(id, soulStone, owned, gain)
        || !HasPoint(POINT_ITEM, gain.needed, soulStone) || !canPay(POINT_GAME_MONEY, gain.money))
        return false;

    if (ST_Character* hero = GetCharacter(id)) {
        hero->star = static_cast<std::uint8_t>(hero->star + gain.starUp);
        // A new star restarts the sub-stars: from star 3, sub-star 2, one sub-step gives 3 and 3,
        // while a star-up gives 4 and 0.
        hero->subStar = static_cast<std::uint8_t>(gain.starUp > 0 ? 0 : hero->subStar + gain.subStarSteps);
        openSkill(*hero, gain.skillSlot);
    } else if (!grant(POINT_HERO, 1, id)) {
        return false;
    }
    return pay(POINT_ITEM, gain.needed, soulStone) && pay(POINT_GAME_MONEY, gain.money);
}

bool Player::canRaiseSkill(const ST_Character* hero, int slot) const
{
    const SkillInfoMgr* skills = GetSkillInfoMgr();
    const auto* rule = skills && slot >= 0 && slot < kSkillSlots
        ? skills->GetSkillLevelInfo(static_cast<std::uint8_t>(slot))
        : nullptr;
    // Accepts a null hero, so callers can pass the result of GetCharacter directly. Unlike
    // openSkill, slot 0 is valid here.
    return hero && rule && hero->reinforcementRank >= rule->ucSkillOpenReinforcementRank;
}

bool Player::update_character_skilllevel(int id, int slot, int steps)
{
    ST_Character* hero = GetCharacter(id);
    if (steps < 0 || !canRaiseSkill(hero, slot))
        return false;
    constexpr int limit = std::numeric_limits<std::int16_t>::max();
    // Stops at the limit of the 16-bit field instead of wrapping: 32760 plus 10 steps gives 32767.
    hero->skillLevels[slot] = static_cast<std::int16_t>(std::min(hero->skillLevels[slot] + steps, limit));
    return true;
}

bool Player::CharacterSkillLevelIncrease(int id, const std::array<std::int16_t, kSkillSlots>& steps)
{
    const ST_Character* hero = GetCharacter(id);
    std::int64_t price = 0;
    int count = 0;
    // The first pass only checks and prices, using the levels before any increase, so one bad slot
    // refuses the whole request with nothing spent. Levels rise in a second pass, after a single
    // payment.
    for (int slot = 0; slot < kSkillSlots; ++slot) {
        if (steps[slot] == 0)
            continue;
        if (steps[slot] < 0 || !canRaiseSkill(hero, slot))
            return false;
        price += GetSkillInfoMgr()->GetSkillLevelUpTotalPrice(
            static_cast<std::uint8_t>(slot), hero->skillLevels[slot], steps[slot]);
        count += steps[slot];
    }
    if (count == 0 || !pay(POINT_GAME_MONEY, price))
        return false;
    for (int slot = 0; slot < kSkillSlots; ++slot)
        if (steps[slot] > 0)
            update_character_skilllevel(id, slot, steps[slot]);
    // Counts levels, not slots: 2 steps in one slot and 3 in another add 5.
    dailyQuests_.IncreaseDailyQuestClearCount(QUEST_SKILL_LEVEL, count, getCurrentTimeT());
    return true;
}

int Player::Get_Item_Use_Exp(int id, int item, int count) const
{
    const ST_Character* hero = GetCharacter(id);
    const ST_ItemInfo* info = GetItemInfoMgr() ? GetItemInfoMgr()->GetItemInfo(item) : nullptr;
    if (count <= 0 || !hero || !info)
        return 0;
    const std::int64_t offered = std::int64_t{info->slExp} * count;
    if (offered > std::numeric_limits<int>::max())
        return 0;
    const int gain = Get_CharacterUpExp(
        *hero, static_cast<int>(offered), static_cast<std::int16_t>(Get_Character_MaxLevel(id)), GetCharacterInfoMgr());
    // Refuses when more than one item's worth would be wasted. With 5 items of 100, a gain of 420
    // wastes 80 and passes; a gain of 350 wastes 150 and returns 0.
    return offered - gain <= info->slExp ? gain : 0;
}

bool Player::update_Item_Use_Exp(int id, int item, int count, bool& isGrantFailed)
{
    isGrantFailed = false;
    const int gain = Get_Item_Use_Exp(id, item, count);
    if (gain <= 0 || !pay(POINT_ITEM, count, item))
        return false;
    // The items are already spent at this point, so the method still returns true and reports a
    // failed grant through the flag.
    isGrantFailed = !grantUpToCap(POINT_HERO_EXP, gain, id);
    return true;
}

int Player::Get_Character_MaxLevel(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const PlayerInfoMgr* levels = GetPlayerInfoMgr();
    const auto* star = hero && heroes ? heroes->GetCharacterEvolutionInfo(hero->star) : nullptr;
    const auto* level = levels ? levels->GetPlayerLevelInfo(static_cast<std::int16_t>(purse.level)) : nullptr;
    // The lower of the star's cap and the player level's cap wins: 40 and 35 give 35. Zero means
    // that a hero or table entry is missing.
    return star && level ? std::min(star->ssMaxCharacterLevel, level->ssCharacterLevelMax) : 0;
}

int Player::Get_PredictChangedLevel(int id, int& exp) const
{
    const ST_Character* hero = GetCharacter(id);
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const int cap = Get_Character_MaxLevel(id);
    const auto* top = heroes ? heroes->GetCharacterLevelInfo(static_cast<std::int16_t>(cap)) : nullptr;
    if (exp == 0 || !hero || !top)
        return 0;
    const int oldLevel = heroes->GetLevelByExp(hero->exp);
    const int newLevel = heroes->GetLevelByExp(hero->exp + exp);
    if (newLevel <= cap)
        return newLevel - oldLevel;
    // Past the cap, exp is cut to what the hero can still take. With cap 30, a hero going from 28
    // to 33 gains 2 levels; a hero already above the cap gains 0.
    exp = std::max(0, Get_CharacterUpExp(*hero, exp, static_cast<std::int16_t>(cap), heroes));
    return std::max(0, cap - oldLevel);
}

int Player::Get_character_skillUniqueNumber(int id, int slot) const
{
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const ST_CharacterInfo* info = heroes ? heroes->GetCharacterInfo(id) : nullptr;
    // The slot must lie within both the hero's own skill count and the fixed array size; otherwise
    // the result is 0.
    return info && slot >= 0 && slot < std::min<int>(info->ucExtraSkillCount, kSkillSlots) ? info->exSkill[slot] : 0;
}

float Player::Get_skillScriptValue(int skill, int level, int index) const
{
    const ST_SkillInfo* info = GetSkillInfoMgr() ? GetSkillInfoMgr()->GetSkillInfo(skill) : nullptr;
    if (!info || level <= 0 || index < 0 || index >= kSkillEffects)
        return 0;
    // Level 1 already includes one step: a default of 10 and a plus of 2.5 give 12.5 at level 1
    // and 20 at level 4.
    return info->effects[index].rlDefaultValue + info->effects[index].rlPlusValue * static_cast<float>(level);
}
