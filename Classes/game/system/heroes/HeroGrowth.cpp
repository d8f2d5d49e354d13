#include "game/system/heroes/HeroGrowth.h"

std::vector<std::unique_ptr<HeroGrowth>> makeHeroGrowth(CharacterListLayer& screen)
{
    std::vector<std::unique_ptr<HeroGrowth>> ways;
    for (const auto make : {makeHeroLevels, makeHeroGrade, makeHeroStars, makeHeroSkills})
        ways.push_back(make(screen));
    return ways;
}
