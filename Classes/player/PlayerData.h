// The record with which the data load begins: everything about the player that is a single value. The lists follow in
// packets of their own.
#pragma once

#include "lib/PacketReader.h"
#include "lib/PacketWriter.h"

class Player;

constexpr std::size_t kPlayerDataSize = 553;

bool readPlayerData(const PacketReader& record, Player& player); // false, and nothing changed: it is cut short
void writePlayerData(const Player& player, PacketWriter& record);
