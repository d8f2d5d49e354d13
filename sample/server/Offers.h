// What the server offers to everyone and the tables don't know.
#pragma once

#include "World.h"
#include "data/StoreRecords.h"

#include <span>

namespace server {

// Grades of what a summon brings
constexpr std::uint8_t kSummonedHeroes = 7;
constexpr int kSummonedItems = 5; // at once

void fillOffers(World& world);

std::span<const ST_GachaInfo> summonOffers();
std::span<const ST_CashItemInfo> productOffers(); // crystals
std::span<const ST_CashItemInfo> ticketOffers(); // what lasts for days
std::span<const ST_CashItemPackageInfo> packageOffers();

}
