// What a player sees when a hero has grown: gains that float up, and the stages of a new grade and a new star.
#pragma once

#include "game/system/heroes/HeroStats.h"

#include <functional>
#include <vector>

class CharacterListLayer;
namespace engine {
class Label;
}

// Each gain rises from the anchor, one after the other.
void floatGains(const engine::Label* anchor, const HeroStats& before, const HeroStats& after, float delay = 0);

// Over the picture in the info popup: for what needs no stage of its own, like new gear.
void showGains(CharacterListLayer& screen, const HeroStats& before);

// `usedItems` were worn and have become part of the hero.
void showNewGrade(CharacterListLayer& screen, const HeroStats& before, const std::vector<int>& usedItems,
    const std::function<void()>& closed);
void showNewStar(CharacterListLayer& screen, const HeroStats& before);
void showNewSubStars(CharacterListLayer& screen, const HeroStats& before, int steps);
