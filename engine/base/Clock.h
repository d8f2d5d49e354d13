// Wall clock, steady clock and local time. Tests replace the wall clock.
#pragma once

#include <cstdint>
#include <ctime>

namespace engine {

std::int64_t wallMicroseconds();
double steadySeconds();

// Thread safe; a zone changed while running is honoured.
std::tm toLocalTime(std::time_t time);
std::time_t fromLocalTime(std::tm local);

} // namespace engine
