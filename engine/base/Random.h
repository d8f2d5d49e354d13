// The one source of chance: 31-bit numbers of the standard 48-bit generator (lrand48),
// which the game's rules draw from as well. Seeded once at start-up; tests reseed.
#pragma once

#include <cstdint>

namespace engine {

void seedRandom(std::int32_t seed);
std::int32_t random31();

} // namespace engine
