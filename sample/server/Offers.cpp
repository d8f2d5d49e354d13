#include "Offers.h"

namespace server {
namespace {

constexpr int kHour = 3600;

// category, free draws a day, seconds between two free ones, price type, price, price of ten
constexpr ST_GachaInfo kSummons[] = {
    {GACHA_1, 5, kHour / 6, POINT_GAME_MONEY, 10000, 90000, {}, {}},
    {GACHA_2, 0, 0, POINT_GAME_MONEY, 10000, 90000, {}, {}},
    {GACHA_3, 1, 46 * kHour, POINT_CRYSTAL, 250, 2250, {}, {}},
    {GACHA_4, 0, 0, POINT_CRYSTAL, 250, 2250, {}, {}},
    {GACHA_VIP, 0, 0, POINT_CRYSTAL, 400, 400, {}, {}},
    {GACHA_6, 0, 0, POINT_SUMMON_STONE, 10, 90, {}, {}},
    {GACHA_7, 0, 0, POINT_GUILD_WAR, 300, 2700, {}, {}},
    {GACHA_8, 0, 0, POINT_GUILD_WAR, 100, 900, {}, {}},
    {GACHA_9, 0, 0, POINT_CRYSTAL, 150, 1350, {}, {}},
    {GACHA_10, 0, 0, POINT_CRYSTAL, 100, 900, {}, {}},
};

}

void fillOffers(World& world)
{
    for (const ST_GachaInfo& summon : kSummons)
        world.gacha.RegisterGachaCategory(summon);
}

}
