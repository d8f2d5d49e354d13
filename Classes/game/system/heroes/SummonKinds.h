// How each kind of summon is paid for, and what it is called where that is asked.
#pragma once

#include "data/GachaInfoMgr.h"
#include "data/Records.h"

struct SummonKind {
    E_GACHA_TYPE paid; // the kind that costs something: the free ones are followed by it
    std::uint8_t currency;
    int icon; // in the popup of the result
    const char* question; // the name of the popup that asks before ten
};

constexpr SummonKind kSummonKinds[] = {
    {},
    {GACHA_2, POINT_GAME_MONEY, 8001, ""},
    {GACHA_2, POINT_GAME_MONEY, 8001, "gacha.gold.10"},
    {GACHA_4, POINT_CRYSTAL, 8002, ""},
    {GACHA_4, POINT_CRYSTAL, 8002, "gacha.crystal.10"},
    {GACHA_VIP, POINT_CRYSTAL, 8002, ""},
    {GACHA_6, POINT_SUMMON_STONE, 8003, "gacha.summon.10"},
    {GACHA_7, POINT_GUILD_WAR, 8004, "gacha.guildwar.character.10"},
    {GACHA_8, POINT_GUILD_WAR, 8004, "gacha.guildwar.item.10"},
    {GACHA_9, POINT_CRYSTAL, 8002, "gacha.soulstone.10"},
    {GACHA_10, POINT_CRYSTAL, 8002, "gacha.item.10"},
};

constexpr bool isSummonKind(int kind)
{
    return kind >= GACHA_1 && kind <= GACHA_10;
}

// VIPs pay for one, whatever is drawn.
constexpr int summonPrice(const ST_GachaInfo* summon, bool isTen)
{
    if (!summon)
        return 0;
    return isTen && summon->category != GACHA_VIP ? summon->tenPrice : summon->price;
}
