// The one source of chance: the numbers of lrand48, which the game's rules call themselves. Seeded once at start-up;
// tests reseed.
#pragma once

#include <cstdint>

namespace engine {

void seedRandom(std::int32_t seed);
std::int32_t random31();

} // namespace engine
