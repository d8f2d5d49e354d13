#include "game/system/heroes/HeroGrowth.h"

std::vector<std::unique_ptr<HeroGrowth>> makeHeroGrowth(CharacterListLayer&)
{
    return {};
}
