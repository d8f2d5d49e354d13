#include "player/CharacterMgr.h"

#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/SkillInfoMgr.h"
#include "lib/Edition.h"
#include "player/PlayerRecords.h"

CharacterMgr::CharacterMgr()
{
    characters_.reserve(kMaxOwnedHeroes);
}

void CharacterMgr::init()
{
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
    return const_cast<CharacterMgr*>(this)->GetCharacter(id);
}

void CharacterMgr::SetCharacter(ST_Character* record, int id)
{
    byId_[id] = record;
}

bool CharacterMgr::addCharacterData(const ST_Character& record)
{
    if (characters_.size() >= kMaxOwnedHeroes)
        return false;
    characters_.push_back(record);
    SetCharacter(&characters_.back(), record.id);
    return true;
}

void CharacterMgr::SetCharacterData(const ST_Character* records, int count)
{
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

int CharacterMgr::GetLevel(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? GetCharacterLevel(*hero) : 1;
}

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

bool CharacterMgr::GetCharacterEquipItems(int id, int (&items)[kEquipSlots]) const
{
    std::fill(std::begin(items), std::end(items), 0);
    const ST_Character* hero = GetCharacter(id);
    const ST_CharacterInfo* info = findInfo(id);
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
    hero->equips[slot] = {itemId, 0};
    return true;
}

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
    for (int step = hero.subStar; step < current->subStarSteps; ++step) {
        param.total += current->ssSubNeedSoulCount[step];
        if (ownedStones >= param.total) {
            param.needed = param.total;
            ++param.subStarSteps;
        }
    }
    if (param.subStarSteps == 0)
        param.needed = hero.subStar < kSubStars ? current->ssSubNeedSoulCount[hero.subStar] : 0;
    else if (next && param.needed == param.total) {
        param.starUp = 1;
        param.subStarSteps = 0;
        param.money = next->slEvolutionUseGameMoney;
    }
    return param;
}

bool CharacterMgr::GetCharacterEvolutionParam(int id, int ownedStones, EvolutionParam& out) const
{
    out = {};
    const ST_CharacterInfo* info = findInfo(id);
    if (!info)
        return false;
    const CharacterInfoMgr& heroes = *infos_->characters;
    const ST_Character* hero = GetCharacter(id);
    if (!hero) {
        out = summonParam(*info, heroes);
        return true;
    }

    const auto nextStar = static_cast<std::uint8_t>(hero->star + 1);
    const auto* next = heroes.GetCharacterEvolutionInfo(nextStar);
    out = IS_JAPAN_VERSION ? subStarParam(*hero, ownedStones, heroes.GetCharacterEvolutionInfo(hero->star), next)
                           : starParam(next);
    if (out.starUp > 0) {
        const std::uint8_t slot = infos_->skills->getOpenSkillIndexByEvolutionRank(nextStar);
        const auto* rule = infos_->skills->GetSkillLevelInfo(slot);
        out.skillSlot = rule && hero->reinforcementRank >= rule->ucSkillOpenReinforcementRank ? slot : 0;
    }
    return true;
}

int CharacterMgr::GetReinforcementRankCharacterCount(int rank) const
{
    return static_cast<int>(std::count_if(characters_.begin(), characters_.end(),
        [&](const ST_Character& hero) { return hero.reinforcementRank >= rank; }));
}

int CharacterMgr::GetEvolutionCharacterCount(int star) const
{
    return static_cast<int>(std::count_if(characters_.begin(), characters_.end(), [&](const ST_Character& hero) {
        const ST_CharacterInfo* info = findInfo(hero.id);
        return info && hero.star >= star && info->ucStartStarRank < star;
    }));
}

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

const ST_CharacterInfo* CharacterMgr::findInfo(int id) const
{
    return infos_ ? infos_->characters->GetCharacterInfo(id) : nullptr;
}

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

float CharacterMgr::GetStatValue_ByType(int statType, int id, float& base, float& bonus) const
{
    base = bonus = 0;
    const ST_Character* hero = GetCharacter(id);
    return hero && infos_
        ? GetCharacterStatValue_ByType(static_cast<std::uint8_t>(statType), *hero, infos_->characters.get(),
            infos_->items.get(), infos_->skills.get(), infos_->weapons.get(), &base, &bonus)
        : 0;
}

#define SKILLED_STAT(name)                                                                                             \
    float CharacterMgr::Get##name(int id, float& base, float& bonus, bool skipSkills) const                            \
    {                                                                                                                  \
        base = bonus = 0;                                                                                              \
        const ST_Character* hero = GetCharacter(id);                                                                   \
        return hero && infos_ ? GetCharacter##name(*hero, infos_->characters.get(), infos_->items.get(),               \
                   infos_->skills.get(), infos_->weapons.get(), &base, &bonus, skipSkills)                             \
                              : 0;                                                                                     \
    }
SKILLED_STAT(Power)
SKILLED_STAT(Agility)
SKILLED_STAT(Intelligence)
SKILLED_STAT(LifeForce)
SKILLED_STAT(PhysicalAttack)
SKILLED_STAT(MagicAttack)
SKILLED_STAT(PhysicalDefenseProbability)
SKILLED_STAT(MagicDefenseProbability)
SKILLED_STAT(PhysicalFatalAttackProbability)
SKILLED_STAT(MagicFatalAttackProbability)
SKILLED_STAT(Bloodsucking)
SKILLED_STAT(SideStepProbability)
#undef SKILLED_STAT

#define PLAIN_STAT(name)                                                                                               \
    int CharacterMgr::Get##name(int id, int& base, int& bonus) const                                                   \
    {                                                                                                                  \
        base = bonus = 0;                                                                                              \
        const ST_Character* hero = GetCharacter(id);                                                                   \
        return hero && infos_ ? GetCharacter##name(                                                                    \
                   *hero, infos_->characters.get(), infos_->items.get(), infos_->weapons.get(), &base, &bonus)         \
                              : 0;                                                                                     \
    }
PLAIN_STAT(AvoidancePhysicalDefenseProbability)
PLAIN_STAT(AvoidanceMagicDefenseProbability)
PLAIN_STAT(LifeForceAfterBattle)
PLAIN_STAT(EnergyAfterBattle)
PLAIN_STAT(MinusEnergyProbability)
PLAIN_STAT(RemedialValueProbability)
#undef PLAIN_STAT

#define PERCENT_STAT(name)                                                                                             \
    float CharacterMgr::Get##name(int id, float& base, float& bonus) const                                             \
    {                                                                                                                  \
        base = bonus = 0;                                                                                              \
        const ST_Character* hero = GetCharacter(id);                                                                   \
        return hero && infos_ ? GetCharacter##name(*hero, infos_->characters.get(), infos_->items.get(),               \
                   infos_->skills.get(), infos_->weapons.get(), &base, &bonus)                                         \
                              : 0;                                                                                     \
    }
PERCENT_STAT(PhysicalAttackPlusPercent)
PERCENT_STAT(MagicAttackPlusPercent)
PERCENT_STAT(LifeForcePlusPercent)
PERCENT_STAT(DamagePlusPercent)
PERCENT_STAT(EnemyDamageMinusPercent)
PERCENT_STAT(DamagePlusPercent_CounterType)
PERCENT_STAT(EnemyDamageMinusPercent_CounterType)
#undef PERCENT_STAT
