/*
 * Plans how units of one item are shared out, without changing the player. choose starts a plan
 * with the number owned, and give books units to a hero in units_ and used_ together, so used_ is
 * the sum over all heroes. progress and untilTop add the planned units to the hero's real
 * experience.
 */
#include "game/system/heroes/HeroTraining.h"

#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "player/Player.h"

void HeroTraining::choose(const Player& player, int item)
{
    *this = {};
    item_ = item;
    owned_ = player.GetItemCount(item);
}

int HeroTraining::unitsOf(int hero) const
{
    const auto found = units_.find(hero);
    return found == units_.end() ? 0 : found->second;
}

static std::int64_t expWith(const Player& player, int hero, int item, int units)
{
    return player.GetCharacterExp(hero) + player.Get_Item_Use_Exp(hero, item, units);
}

HeroTraining::Progress HeroTraining::progress(const Player& player, int hero) const
{
    const std::int64_t exp = expWith(player, hero, item_, unitsOf(hero));
    std::int64_t before = 0;
    std::int64_t needed = 0;
    Progress out;
    out.level = player.GetCharacterInfoMgr()->GetLevelInfoByExp(exp, before, needed);
    // A level that needs nothing counts as full, which also avoids dividing by 0.
    out.share = needed > 0 ? std::min(1.0, static_cast<double>(exp - before) / static_cast<double>(needed)) : 1;
    out.isFinished = out.share >= 1 && out.level >= player.Get_Character_MaxLevel(hero);
    return out;
}

HeroTraining::Offer HeroTraining::untilTop(const Player& player, int hero) const
{
    const CharacterInfoMgr& heroes = *player.GetCharacterInfoMgr();
    const std::int64_t exp = expWith(player, hero, item_, unitsOf(hero));
    const int topLevel = player.Get_Character_MaxLevel(hero);
    const auto* top = heroes.GetCharacterLevelInfo(static_cast<std::int16_t>(topLevel));
    const ST_ItemInfo* item = player.GetItemInfoMgr()->GetItemInfo(item_);
    // One more than the top level's value. With 950 now, 1000 there and 20 per unit, 51 are
    // missing, and rounding up gives (51 + 19) / 20 = 3 units.
    const std::int64_t missing = top ? top->slAccrueExp - exp + 1 : 0;
    if (missing <= 0 || !item || item->slExp <= 0)
        return {0, heroes.GetLevelByExp(exp)};
    const std::int64_t units = (missing + item->slExp - 1) / item->slExp;
    if (units <= unitsLeft())
        return {static_cast<int>(units), topLevel};
    return {unitsLeft(), heroes.GetLevelByExp(exp + std::int64_t{unitsLeft()} * item->slExp)};
}

bool HeroTraining::give(const Player& player, int hero, int units)
{
    const int before = unitsOf(hero);
    // Units that would add no experience are refused, so none are wasted.
    if (units <= 0 || units > unitsLeft()
        || expWith(player, hero, item_, before + units) <= expWith(player, hero, item_, before))
        return false;
    units_[hero] += units;
    used_ += units;
    return true;
}
