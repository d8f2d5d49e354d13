// The order in which the hero screen lists heroes: who can be summoned now, who is there (strongest first), who still
// lacks soul stones (closest first). Rows hold two, so a 0 fills up the last row before those who lack some.
#pragma once

#include <array>
#include <vector>

class Player;
struct ST_Character;

struct HeroCollection {
    static constexpr int kPositions = 3;

    std::vector<int> all;
    std::array<std::vector<int>, kPositions> byPosition;
    int collectible = 0; // heroes that have soul stones
    float growth = 0; // of all of them, owned or not: 0 to 1

    // A hero that the tutorial is about comes first; 0: none.
    static HeroCollection of(const Player& player, int firstHero = 0);
};

// The strongest first: level, then stars, then grade. Equals stay in the order in which they came.
std::vector<int> heroesByStrength(const Player& player);
