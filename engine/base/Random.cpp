#include "engine/base/Random.h"

namespace engine {

namespace {

constexpr std::uint64_t kMask = (std::uint64_t{1} << 48) - 1;
std::uint64_t state = 0x330E;

} // namespace

void seedRandom(std::int32_t seed)
{
    state = ((static_cast<std::uint64_t>(seed) << 16) | 0x330E) & kMask;
}

std::int32_t random31()
{
    state = (state * 0x5DEECE66D + 0xB) & kMask;
    return static_cast<std::int32_t>(state >> 17);
}

} // namespace engine
