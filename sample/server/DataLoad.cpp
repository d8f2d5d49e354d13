// What a player owns, as the client loads it after a login and whenever it has lost track.
#include "Offers.h"
#include "Records.h"
#include "Request.h"
#include "player/PlayerData.h"

namespace server {
namespace {

// The packet that clears goes out first, even for an empty list. A load may be repeated, and the
// records then replace the former ones instead of joining them.
template <class Record>
void sendAll(const Request& request, std::uint16_t clear, std::uint16_t add, const std::vector<Record>& records,
    std::size_t atMost = 255)
{
    request.send(clear);
    sendList<Record>(request.client, add, records, atMost);
}

void sendBasics(const Request& request)
{
    PacketWriter basics;
    writePlayerData(request.player, basics);
    request.send(9, basics);
}

// Both packets have a fixed size: a count, then parallel arrays with room for the maximum, zeros
// in the unused slots. The lists must not outgrow those maxima, or entries would run into the next
// array.
void sendPurchases(const Request& request)
{
    const PlayerPurchases& purchases = request.player.purchases;
    PacketWriter groups;
    groups.u8(static_cast<std::uint8_t>(purchases.firstPurchases.size()))
        .zeros(2 * PlayerPurchases::kMaxFirstPurchases);
    for (std::size_t i = 0; i < purchases.firstPurchases.size(); ++i) {
        groups.set(1 + i, static_cast<std::uint8_t>(purchases.firstPurchases[i].kind));
        groups.set(
            1 + PlayerPurchases::kMaxFirstPurchases + i, static_cast<std::uint8_t>(purchases.firstPurchases[i].group));
    }
    request.send(489, groups);

    constexpr std::size_t slots = PlayerPurchases::kMaxPackageCounters;
    PacketWriter packages;
    // One byte for the count, then slots bytes of kinds, slots bytes of ids and two bytes per slot
    // for counts. Entry 2 has its kind at 3, its id at 3 + slots and its count at 5 + 2 * slots.
    packages.u8(static_cast<std::uint8_t>(purchases.packageCounters.size())).zeros(4 * slots);
    for (std::size_t i = 0; i < purchases.packageCounters.size(); ++i) {
        const PackageCounter& counter = purchases.packageCounters[i];
        packages.set(1 + i, static_cast<std::uint8_t>(counter.periodKind));
        packages.set(1 + slots + i, static_cast<std::uint8_t>(counter.packageId));
        packages.set(1 + 2 * slots + 2 * i, static_cast<std::int16_t>(counter.count));
    }
    request.send(595, packages);
}

}

// The basic record goes first and the bare packet 31 last, after all the lists.
void sendPlayerData(const Request& request)
{
    const Player& player = request.player;
    sendBasics(request);
    sendAll(request, 10, 11, player.guild.usedMercenaries);
    // No clearing packet precedes this list, unlike its neighbours.
    sendList<std::uint8_t>(request.client, 13, request.save.finishedTutorials);
    sendAll(request, 15, 16, itemsOf(player));
    sendAll(request, 18, 19, mapClearsOf(player));
    request.send(21, PacketWriter().i32(request.save.foundShopEnds[0]).i32(request.save.foundShopEnds[1]));
    sendAll(request, 22, 23, dailyQuestsOf(player));
    sendAll(request, 25, 26, missionsOf(player));
    sendAll(request, 28, 29, heroesOf(player));
    sendAll(request, 383, 384, archiveOf(player));
    sendAll(request, 396, 397, foodsOf(player));
    // This list and the next pass a smaller limit than the default 255.
    sendAll(request, 523, 524, exchangesOf(player), 20);
    sendAll(request, 538, 539, limitedExchangesOf(player), 50);
    sendAll(request, 556, 557, chapterClearsOf(player));
    sendPurchases(request);

    // Events belong to the world, not to the player.
    std::vector<ST_EventStatus> events;
    request.world.events.GetEventStatusList(events);
    sendAll(request, 388, 389, events);
    request.send(602);
    sendList<ST_GachaInfo>(request.client, 603, summonOffers());
    request.send(31);
}

}
