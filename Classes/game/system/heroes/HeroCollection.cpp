/*
 * Builds ordered lists of hero ids, overall and by position, with the number of collectible heroes
 * and their average growth. HeroCollection::of splits the heroes the player lacks by whether their
 * stones suffice, takes the owned ones from heroesByStrength and passes them all through one add
 * step. The order of those calls is the order of the lists.
 */
#include "game/system/heroes/HeroCollection.h"

#include "data/CharacterInfoMgr.h"
#include "player/Player.h"

namespace {

using Ids = std::vector<int>;

// Level 30 with 4 stars and rank 3 gives 3043, so level decides first, then stars, as long as
// ranks stay below 10.
int strength(const ST_Character& hero)
{
    return hero.level * 100 + hero.star * 10 + hero.reinforcementRank;
}

// The mean of three shares: 0.5, 0.25 and 0.75 give 0.5. Rank counts from 0, hence the + 1.
float growthOf(const ST_Character& hero, const CharacterInfoMgr& heroes)
{
    const auto share = [](int reached, int whole) { return whole > 0 ? static_cast<float>(reached) / whole : 0.f; };
    return (share(hero.level, heroes.GetCharacterLevelInfoCount()) + share(hero.reinforcementRank + 1, kHeroGrades)
               + share(hero.star, heroes.GetCharacterEvolutionInfoCount()))
        / 3;
}

// Pads an odd list with id 0, so three ids become four; an empty list stays empty.
void fillRow(Ids& ids)
{
    if (ids.size() % 2 == 1)
        ids.push_back(0);
}

}

std::vector<int> heroesByStrength(const Player& player)
{
    const CharacterMgr& heroes = player.characters();
    std::vector<const ST_Character*> records;
    for (int i = 0; i < heroes.GetCharacterCount(); ++i)
        records.push_back(heroes.GetCharacterList() + i);
    // Stable, so heroes of equal strength keep the order of the player's list.
    std::stable_sort(records.begin(), records.end(),
        [](const auto* one, const auto* other) { return strength(*one) > strength(*other); });
    Ids ids;
    for (const ST_Character* hero : records)
        ids.push_back(int{hero->id});
    return ids;
}

HeroCollection HeroCollection::of(const Player& player, int firstHero)
{
    HeroCollection out;
    const CharacterInfoMgr* heroes = player.GetCharacterInfoMgr();
    if (!heroes)
        return out;

    // Heroes without a stone are left out unless asked for as firstHero. Growth comes only from
    // owned heroes.
    const auto add = [&](int id) {
        const ST_CharacterInfo* info = heroes->GetCharacterInfo(id);
        if (!info || (info->slSoulUniqueNumber == 0 && id != firstHero))
            return;
        out.all.push_back(id);
        if (info->ucPosition < kPositions)
            out.byPosition[info->ucPosition].push_back(id);
        if (const ST_Character* hero = player.GetCharacter(id))
            out.growth += growthOf(*hero, *heroes);
    };
    const auto addOthers = [&](const Ids& ids) {
        for (const int id : ids)
            if (id != firstHero)
                add(id);
    };

    Ids summonable;
    std::vector<std::pair<int, int>> lacking; // stones, hero
    for (const ST_CharacterInfo& info : heroes->GetCharacterInfoList()) {
        if (info.slSoulUniqueNumber == 0)
            continue;
        ++out.collectible;
        const int id = info.slCharacterUniqueNumber;
        if (player.HasCharacter(id))
            continue;
        int soulStone = 0;
        int owned = 0;
        EvolutionParam summon;
        player.ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(id, soulStone, owned, summon);
        if (owned < summon.needed)
            lacking.emplace_back(owned, id);
        else
            summonable.push_back(id);
    }
    std::stable_sort(
        lacking.begin(), lacking.end(), [](const auto& one, const auto& other) { return one.first > other.first; });

    if (firstHero > 0)
        add(firstHero);
    addOthers(summonable);
    addOthers(heroesByStrength(player));
    // Padded before the lacking heroes are added, so that they start on a new row of two.
    fillRow(out.all);
    for (Ids& ids : out.byPosition)
        fillRow(ids);
    for (const auto& [stones, id] : lacking)
        if (id != firstHero)
            add(id);
    // Lacking heroes count as 0: two owned at 0.5 among ten collectible give 0.1.
    if (out.collectible > 0)
        out.growth /= static_cast<float>(out.collectible);
    return out;
}
