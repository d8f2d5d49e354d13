/*
 * Draws from the C library's lrand48 generator, whose state is process-wide.
 */
#include "engine/base/Random.h"

#include <cstdlib>

namespace engine {

void seedRandom(std::int32_t seed)
{
    ::srand48(seed);
}

std::int32_t random31()
{
    // The range is 0 to 2^31 - 1, so the cast loses nothing.
    return static_cast<std::int32_t>(::lrand48());
}

} // namespace engine
