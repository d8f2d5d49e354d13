/*
 * Owns the player's heroes and answers questions about them by id. The records lie in one vector,
 * and byId_ points straight into it, so the vector must not move its memory while heroes are held.
 * Questions join a hero's record with the shared tables, and the stats hand both to free functions
 * that hold the formulas. When the hero or the tables are missing, the stat getters zero their
 * outputs and return 0 instead of failing.
 */
#include "player/CharacterMgr.h"

#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/SkillInfoMgr.h"
#include "lib/Edition.h"
#include "player/PlayerRecords.h"

CharacterMgr::CharacterMgr()
{
    // Room for the full roster is taken up front. Growing later would move the records and leave
    // the pointers in byId_ dangling.
    characters_.reserve(kMaxOwnedHeroes);
}

void CharacterMgr::init()
{
    // Clearing a vector keeps its capacity, so the reserve of the constructor still holds. Both
    // containers have to be emptied together, or byId_ would point at destroyed records.
    characters_.clear();
    byId_.clear();
}

ST_Character* CharacterMgr::GetCharacter(int id)
{
    const auto it = id > 0 ? byId_.find(id) : byId_.end();
    return it == byId_.end() ? nullptr : it->second;
}

const ST_Character* CharacterMgr::GetCharacter(int id) const
{
    // Reuses the lookup above; nothing is changed, and the caller gets a pointer to const.
    return const_cast<CharacterMgr*>(this)->GetCharacter(id);
}

// Stores the pointer only. The record must live as long as its id can be looked up, and an earlier
// pointer for the same id is replaced.
void CharacterMgr::SetCharacter(ST_Character* record, int id)
{
    byId_[id] = record;
}

bool CharacterMgr::addCharacterData(const ST_Character& record)
{
    // The limit matches the reserved room, so the push below can't reallocate.
    if (record.id < 1 || characters_.size() >= kMaxOwnedHeroes)
        return false; // nobody would find a hero without a number
    characters_.push_back(record);
    SetCharacter(&characters_.back(), record.id);
    return true;
}

void CharacterMgr::SetCharacterData(const ST_Character* records, int count)
{
    // A batch goes in as a whole or not at all as far as room is concerned: with 3 places left, 4
    // records add none. Single records with an id below 1 are still skipped.
    if (!records || count < 1 || characters_.size() + count > kMaxOwnedHeroes)
        return;
    for (int i = 0; i < count; ++i)
        addCharacterData(records[i]);
}

std::int64_t CharacterMgr::GetExp(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? hero->exp : 0;
}

int CharacterMgr::GetReinforcementRank(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? hero->reinforcementRank : 0;
}

// Rank 0 stands for a hero the player doesn't own; the archives rely on that to leave a slot
// unfilled.
int CharacterMgr::GetStarRank(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? hero->star : 0;
}

int CharacterMgr::GetSubStarRank(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? hero->subStar : 0;
}

// Read from the tables rather than the player's record, so it also works for heroes not owned yet.
int CharacterMgr::GetType(int id) const
{
    const ST_CharacterInfo* info = findInfo(id);
    return info ? info->ucType : 0;
}

int CharacterMgr::GetPosition(int id) const
{
    const ST_CharacterInfo* info = findInfo(id);
    return info ? info->ucPosition : 0;
}

// A hero not owned counts as level 1, not 0.
int CharacterMgr::GetLevel(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? GetCharacterLevel(*hero) : 1;
}

// Level and progress are not stored but derived from the total experience. On a missing hero or
// missing tables both outputs are 0 and the level is 1.
int CharacterMgr::GetLevelInfo(int id, int& accrued, int& needed) const
{
    accrued = needed = 0;
    const ST_Character* hero = GetCharacter(id);
    if (!hero || !infos_)
        return 1;
    std::int64_t levelAccrued = 0;
    std::int64_t levelNeeded = 0;
    const int level = infos_->characters->GetLevelInfoByExp(hero->exp, levelAccrued, levelNeeded);
    accrued = static_cast<int>(levelAccrued);
    needed = static_cast<int>(levelNeeded);
    return level;
}

int CharacterMgr::Get_ucEquipItemStarRank(int id, int slot) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero && infos_ ? GetCharacterEquipItemStarRank(*hero, slot, infos_->items.get()) : 0;
}

// Lists the items that the hero's current reinforcement rank calls for, not those being worn;
// UpdateCharacterEquipItem sets the latter.
bool CharacterMgr::GetCharacterEquipItems(int id, int (&items)[kEquipSlots]) const
{
    std::fill(std::begin(items), std::end(items), 0);
    const ST_Character* hero = GetCharacter(id);
    const ST_CharacterInfo* info = findInfo(id);
    // The rank picks a row of the item table, so a rank of kHeroGrades or more would read past its
    // end. The caller then gets zeros and false.
    if (!hero || !info || hero->reinforcementRank >= kHeroGrades)
        return false;
    std::copy_n(info->equipItems[hero->reinforcementRank], kEquipSlots, items);
    return true;
}

bool CharacterMgr::UpdateCharacterEquipItem(int id, int slot, int itemId)
{
    ST_Character* hero = GetCharacter(id);
    if (!hero || slot < 0 || slot >= kEquipSlots)
        return false;
    // Replaces the slot as a whole, so its second value starts again from 0 and nothing carries
    // over from the old item.
    hero->equips[slot] = {itemId, 0};
    return true;
}

// A new hero arrives with its starting stars, so the soul stones of all stars up to there are
// added up. With a start at 3 stars and prices of 10, 20 and 50, total is 80. The money is
// overwritten on each pass, which leaves the price of the highest star found.
static EvolutionParam summonParam(const ST_CharacterInfo& info, const CharacterInfoMgr& heroes)
{
    EvolutionParam param;
    param.starUp = info.ucStartStarRank;
    for (int star = 1; star <= info.ucStartStarRank; ++star) {
        if (const auto* evolution = heroes.GetCharacterEvolutionInfo(static_cast<std::uint8_t>(star))) {
            param.total += evolution->ssNeedSoulCount;
            param.money = evolution->slSummonsUseGameMoney;
        }
    }
    param.needed = param.total;
    return param;
}

// One star at a time, paid in full. Without an entry for the next star nothing is filled in, and
// starUp tells the caller that there is no step to take.
static EvolutionParam starParam(const ST_CharacterEvolutionInfo* next)
{
    EvolutionParam param;
    if (next) {
        param.needed = param.total = next->ssNeedSoulCount;
        param.money = next->slEvolutionUseGameMoney;
        param.starUp = 1;
    }
    return param;
}

// Here a star is reached in steps, each with its own price in soul stones; only the star itself costs money.
static EvolutionParam subStarParam(const ST_Character& hero, int ownedStones, const ST_CharacterEvolutionInfo* current,
    const ST_CharacterEvolutionInfo* next)
{
    EvolutionParam param;
    if (!current)
        return param;
    // Walks the steps still open and notes how many of them the stones can pay for together. With
    // prices of 10, 20 and 30 and 35 stones, the running total goes 10, 30, 60: needed ends at 30
    // with 2 steps, while total is 60.
    for (int step = hero.subStar; step < current->subStarSteps; ++step) {
        param.total += current->ssSubNeedSoulCount[step];
        if (ownedStones >= param.total) {
            param.needed = param.total;
            ++param.subStarSteps;
        }
    }
    // Nothing is affordable, so show the price of the very next step as the goal.
    if (param.subStarSteps == 0)
        param.needed = hero.subStar < kSubStars ? current->ssSubNeedSoulCount[hero.subStar] : 0;
    else if (next && param.needed == param.total) {
        // All open steps are paid for, so they turn into the star itself. In the example above, 60
        // stones give starUp 1, no separate steps, and the money price of the next star.
        param.starUp = 1;
        param.subStarSteps = 0;
        param.money = next->slEvolutionUseGameMoney;
    }
    return param;
}

// Tells what the next growth of a hero costs and brings. Heroes not owned get the price of
// summoning, owned ones the price of the next star or steps. False means only that the tables
// don't know the hero; out is reset in any case.
bool CharacterMgr::GetCharacterEvolutionParam(int id, int ownedStones, EvolutionParam& out) const
{
    out = {};
    const ST_CharacterInfo* info = findInfo(id);
    if (!info)
        return false;
    // findInfo can only succeed with tables set, so infos_ is not null from here on.
    const CharacterInfoMgr& heroes = *infos_->characters;
    const ST_Character* hero = GetCharacter(id);
    if (!hero) {
        out = summonParam(*info, heroes);
        return true;
    }

    const auto nextStar = static_cast<std::uint8_t>(hero->star + 1);
    const auto* next = heroes.GetCharacterEvolutionInfo(nextStar);
    // The stones in hand matter only where stars are split into steps; elsewhere the price is the
    // same however many are owned.
    out = IS_JAPAN_VERSION ? subStarParam(*hero, ownedStones, heroes.GetCharacterEvolutionInfo(hero->star), next)
                           : starParam(next);
    // Only a full star can open a skill. Slot 0 reports none, also when the star would open one
    // but the hero's reinforcement rank is still too low for it.
    if (out.starUp > 0) {
        const std::uint8_t slot = infos_->skills->getOpenSkillIndexByEvolutionRank(nextStar);
        const auto* rule = infos_->skills->GetSkillLevelInfo(slot);
        out.skillSlot = rule && hero->reinforcementRank >= rule->ucSkillOpenReinforcementRank ? slot : 0;
    }
    return true;
}

// Counts heroes at this rank or above, not exactly at it.
int CharacterMgr::GetReinforcementRankCharacterCount(int rank) const
{
    return static_cast<int>(std::count_if(characters_.begin(), characters_.end(),
        [&](const ST_Character& hero) { return hero.reinforcementRank >= rank; }));
}

// Heroes that came with the star already don't count, only those raised to it. For star 3, a hero
// that started at 2 and is now at 4 counts, and one that started at 3 does not.
int CharacterMgr::GetEvolutionCharacterCount(int star) const
{
    return static_cast<int>(std::count_if(characters_.begin(), characters_.end(), [&](const ST_Character& hero) {
        const ST_CharacterInfo* info = findInfo(hero.id);
        return info && hero.star >= star && info->ucStartStarRank < star;
    }));
}

// Sums over the records and not over byId_, so each stored hero adds its power once. Without
// tables the sum is 0.
int CharacterMgr::GetCharactersBattlePower() const
{
    int power = 0;
    if (infos_)
        for (const ST_Character& hero : characters_)
            power += GetCharacterBattlePower(
                hero, infos_->characters.get(), infos_->items.get(), infos_->skills.get(), infos_->weapons.get());
    return power;
}

float CharacterMgr::Get_SKillValuebyType(const ST_CharacterInfo& info, const ST_Character& hero, int valueType) const
{
    return infos_
        ? GetCharacterSKillValuebyType(&info, infos_->skills.get(), hero, static_cast<std::uint8_t>(valueType))
        : 0;
}

// Null stands for missing tables as well as an unknown hero, so callers need a single test.
const ST_CharacterInfo* CharacterMgr::findInfo(int id) const
{
    return infos_ ? infos_->characters->GetCharacterInfo(id) : nullptr;
}

// The increments of power, agility and intelligence all come through here and differ only in the
// stat type they pass.
float CharacterMgr::GetStatIncrementValue_ByType(int statType, int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero && infos_
        ? GetCharacterStatIncrementValue_ByType(static_cast<std::uint8_t>(statType), *hero, infos_->characters.get())
        : 0;
}

float CharacterMgr::GetPowerIncrement(int id) const
{
    return GetStatIncrementValue_ByType(STAT_POWER, id);
}

float CharacterMgr::GetAgilityIncrement(int id) const
{
    return GetStatIncrementValue_ByType(STAT_AGILITY, id);
}

float CharacterMgr::GetIntelligenceIncrement(int id) const
{
    return GetStatIncrementValue_ByType(STAT_INTELLIGENCE, id);
}

// Returns the value and splits it into base and bonus through the outputs. They are zeroed first,
// so they hold a defined number even when there is no hero to compute.
float CharacterMgr::GetStatValue_ByType(int statType, int id, float& base, float& bonus) const
{
    base = bonus = 0;
    const ST_Character* hero = GetCharacter(id);
    return hero && infos_
        ? GetCharacterStatValue_ByType(static_cast<std::uint8_t>(statType), *hero, infos_->characters.get(),
            infos_->items.get(), infos_->skills.get(), infos_->weapons.get(), &base, &bonus)
        : 0;
}

// The three kinds of stats: skills count unless they are left out, no skill adds to it, or skills always count.

namespace {

// Formula is deduced from the function passed in, so one helper carries the null checks for a
// whole group of stats. The calls below only choose the function, and a formula with other
// parameters won't compile here.
template <class Formula>
float skilled(const ST_Character* hero, const CInfos* t, Formula* formula, float& base, float& bonus, bool skipSkills)
{
    base = bonus = 0;
    return hero && t ? formula(
               *hero, t->characters.get(), t->items.get(), t->skills.get(), t->weapons.get(), &base, &bonus, skipSkills)
                     : 0;
}

// Works in whole numbers, and the formula gets no skill table at all. That is why these getters
// have no skipSkills.
template <class Formula>
int plain(const ST_Character* hero, const CInfos* t, Formula* formula, int& base, int& bonus)
{
    base = bonus = 0;
    return hero && t ? formula(*hero, t->characters.get(), t->items.get(), t->weapons.get(), &base, &bonus) : 0;
}

// Takes the skill table but no switch, so callers can't ask for these values without skills.
template <class Formula>
float percent(const ST_Character* hero, const CInfos* t, Formula* formula, float& base, float& bonus)
{
    base = bonus = 0;
    return hero && t
        ? formula(*hero, t->characters.get(), t->items.get(), t->skills.get(), t->weapons.get(), &base, &bonus)
        : 0;
}

}

// Like the getters that follow, fetches the hero once and leaves the null checks to the helper. An
// id that isn't owned gives 0 for the result, base and bonus.
float CharacterMgr::GetPower(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterPower, base, bonus, skipSkills);
}
float CharacterMgr::GetAgility(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterAgility, base, bonus, skipSkills);
}
float CharacterMgr::GetIntelligence(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterIntelligence, base, bonus, skipSkills);
}
float CharacterMgr::GetLifeForce(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterLifeForce, base, bonus, skipSkills);
}
float CharacterMgr::GetPhysicalAttack(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterPhysicalAttack, base, bonus, skipSkills);
}
float CharacterMgr::GetMagicAttack(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterMagicAttack, base, bonus, skipSkills);
}
float CharacterMgr::GetPhysicalDefenseProbability(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterPhysicalDefenseProbability, base, bonus, skipSkills);
}
float CharacterMgr::GetMagicDefenseProbability(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterMagicDefenseProbability, base, bonus, skipSkills);
}
float CharacterMgr::GetPhysicalFatalAttackProbability(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterPhysicalFatalAttackProbability, base, bonus, skipSkills);
}
float CharacterMgr::GetMagicFatalAttackProbability(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterMagicFatalAttackProbability, base, bonus, skipSkills);
}
float CharacterMgr::GetBloodsucking(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterBloodsucking, base, bonus, skipSkills);
}
float CharacterMgr::GetSideStepProbability(int id, float& base, float& bonus, bool skipSkills) const
{
    return skilled(GetCharacter(id), infos_.get(), GetCharacterSideStepProbability, base, bonus, skipSkills);
}
// From here on the outputs are int, so the caller's variables have to be int too; a float can't
// bind to these references.
int CharacterMgr::GetAvoidancePhysicalDefenseProbability(int id, int& base, int& bonus) const
{
    return plain(GetCharacter(id), infos_.get(), GetCharacterAvoidancePhysicalDefenseProbability, base, bonus);
}
int CharacterMgr::GetAvoidanceMagicDefenseProbability(int id, int& base, int& bonus) const
{
    return plain(GetCharacter(id), infos_.get(), GetCharacterAvoidanceMagicDefenseProbability, base, bonus);
}
int CharacterMgr::GetLifeForceAfterBattle(int id, int& base, int& bonus) const
{
    return plain(GetCharacter(id), infos_.get(), GetCharacterLifeForceAfterBattle, base, bonus);
}
int CharacterMgr::GetEnergyAfterBattle(int id, int& base, int& bonus) const
{
    return plain(GetCharacter(id), infos_.get(), GetCharacterEnergyAfterBattle, base, bonus);
}
int CharacterMgr::GetMinusEnergyProbability(int id, int& base, int& bonus) const
{
    return plain(GetCharacter(id), infos_.get(), GetCharacterMinusEnergyProbability, base, bonus);
}
int CharacterMgr::GetRemedialValueProbability(int id, int& base, int& bonus) const
{
    return plain(GetCharacter(id), infos_.get(), GetCharacterRemedialValueProbability, base, bonus);
}
// Back to float outputs for the percent stats, which go through the third helper.
float CharacterMgr::GetPhysicalAttackPlusPercent(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterPhysicalAttackPlusPercent, base, bonus);
}
float CharacterMgr::GetMagicAttackPlusPercent(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterMagicAttackPlusPercent, base, bonus);
}
float CharacterMgr::GetLifeForcePlusPercent(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterLifeForcePlusPercent, base, bonus);
}
float CharacterMgr::GetDamagePlusPercent(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterDamagePlusPercent, base, bonus);
}
float CharacterMgr::GetEnemyDamageMinusPercent(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterEnemyDamageMinusPercent, base, bonus);
}
// The counter type variants have formulas of their own and are asked for separately; their value
// isn't merged into GetDamagePlusPercent here.
float CharacterMgr::GetDamagePlusPercent_CounterType(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterDamagePlusPercent_CounterType, base, bonus);
}
float CharacterMgr::GetEnemyDamageMinusPercent_CounterType(int id, float& base, float& bonus) const
{
    return percent(GetCharacter(id), infos_.get(), GetCharacterEnemyDamageMinusPercent_CounterType, base, bonus);
}
