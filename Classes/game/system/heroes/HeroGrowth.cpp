/*
 * Builds one object for each way to grow. Two are made directly, four through their factories, and
 * the screen gets them in the order of this list.
 */
#include "game/system/heroes/HeroGrowth.h"

#include "game/system/heroes/HeroEquipment.h"
#include "game/system/heroes/HeroSoulStones.h"

std::vector<std::unique_ptr<HeroGrowth>> makeHeroGrowth(CharacterListLayer& screen)
{
    std::vector<std::unique_ptr<HeroGrowth>> ways;
    ways.push_back(std::make_unique<HeroEquipment>(screen));
    ways.push_back(std::make_unique<HeroSoulStones>(screen));
    for (const auto make : {makeHeroLevels, makeHeroGrade, makeHeroStars, makeHeroSkills})
        ways.push_back(make(screen));
    return ways;
}
