// The first team: until it is whole the player is shown around, and every summons brings a new hero.
#pragma once

#include "player/Player.h"

inline int missingHeroes(const Player& player)
{
    return std::max(kDeckSize - player.characters().GetCharacterCount(), 0);
}
