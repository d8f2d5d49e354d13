// A sign that bobs while events are going on that matter to a screen. Held down, it tells of them in a bubble.
#pragma once

#include <cstdint>
#include <initializer_list>

class AbsLayer;

void showEventMark(AbsLayer& screen, std::initializer_list<std::uint8_t> places); // see AbsLayer::makeEventString
