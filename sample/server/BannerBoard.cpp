/*
 * Builds the list of adverts from a fixed table: a call walks the rows in order and fills one
 * banner per row with its number, places, end time, link and picture folder. The clock is read
 * once per call, so the banners of one list end together, and a row's place in the table decides
 * its order numbers.
 */
#include "BannerBoard.h"

#include "lib/CLocalTimer.h"
#include "player/PlayerRecords.h"

namespace server {
namespace {

// Places of the game where a banner opens.
enum Position : std::uint8_t {
    TownAfterLogin = 1,
    Summon = 2,
    TownBar = 3,
    TownButton = 4,
    CrystalShopBar = 5,
    StartUp = 7,
    Packages = 8,
    Attendance = 9,
    Tickets = 30,
    TownIcon = 31,
};

// Thirty days in seconds, 2592000, not a calendar month.
constexpr int kMonth = 30 * 86400;

constexpr struct {
    std::int64_t number;
    const char* folder;
    std::uint8_t displayKind; // 0 may be hidden for a day, 1 never, 2 for a week
    std::uint8_t linkKind;
    std::initializer_list<Position> positions;
    std::uint8_t offer = 0; // the package, or the group of the ticket, that it sells
} kBoard[] = {
    {501, "harvest", 0, 0, {StartUp, TownBar, TownButton, TownIcon, Attendance}},
    {502, "summoning", 2, 0, {TownAfterLogin, Summon, TownBar, TownIcon}},
    {503, "crystals", 1, 1, {TownBar, CrystalShopBar}},
    {511, "package_start", 1, 4, {Packages}, 1},
    {512, "package_week", 1, 4, {Packages}, 2},
    {517, "ticket_crystal", 1, 4, {Tickets}, 7},
    {518, "ticket_stamina", 1, 4, {Tickets}, 8},
    {519, "ticket_gold", 1, 4, {Tickets}, 9},
    {520, "booster_exp", 1, 4, {Tickets}, 10},
    {521, "pass_level", 1, 4, {Tickets}, 11},
};

}

std::vector<ST_Banner> bannerBoard(const std::string& address)
{
    const std::time_t now = CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT();
    std::vector<ST_Banner> banners;
    for (const auto& row : kBoard) {
        ST_Banner banner;
        banner.uniqueNumber = row.number;
        // Place n sets bit n - 1, so no place may be 0. Row 503 with places 3 and 5 gives 4 + 16 =
        // 20.
        for (const Position position : row.positions)
            banner.openPositions |= std::uint64_t{1} << (position - 1);
        // Rounds up to the next multiple of 30 days since the epoch: at 6000000 the end is (2 + 1)
        // * 2592000 = 7776000.
        banner.endTime = static_cast<std::int32_t>((now / kMonth + 1) * kMonth);
        banner.displayKind = row.displayKind;
        banner.linkKind = row.linkKind;
        banner.packageByte = row.offer;
        copyText(banner.image, (address + "banner/" + row.folder + "/").c_str());
        // Taken before the push, so the first row gets 1.
        banner.listOrder = banner.iconOrder = static_cast<std::uint8_t>(banners.size() + 1);
        banners.push_back(banner);
    }
    return banners;
}

}
