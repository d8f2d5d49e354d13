// The heroes that guard a floor of the underground tower. The tower shows their strength, the battle fights them.
#pragma once

#include "player/PlayerRecords.h"

#include <array>
#include <optional>

class Player;

// None where the table has no such floor. An id of 0 is an empty place.
std::optional<std::array<ST_Character, kDeckSize>> undergroundTeam(const Player& player, int floor);
