/*
 * Holds the summons, store goods, exchange offers and events as constant tables and loads part of
 * them into a world. fillOffers registers exchange, events and summons; the store is only handed
 * out through the span functions at the end. Summons name whole grades here, and the items and
 * heroes behind a grade are looked up in the game tables, so those must be loaded first.
 */
#include "Offers.h"

#include "data/CharacterInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/ItemInfoMgr.h"

namespace server {
namespace {

constexpr int kHour = 3600;
// The seven chances of every summon add up to this, as 5500 + 4000 + 500 do for GACHA_1. Keep the
// sum when changing a row.
constexpr int kWhole = 10000; // chances are per ten thousand

// --- Summons: category, free draws a day, seconds between two free ones, price type, price, price of ten; then the
// chances of the grades: study books, soul stones, materials, nothing yet in three grades, heroes

constexpr ST_GachaInfo kSummons[] = {
    {GACHA_1, 5, kHour / 6, POINT_GAME_MONEY, 10000, 90000, {}, {5500, 4000, 0, 0, 0, 0, 500}},
    {GACHA_2, 0, 0, POINT_GAME_MONEY, 10000, 90000, {}, {5500, 4000, 0, 0, 0, 0, 500}},
    {GACHA_3, 1, 46 * kHour, POINT_CRYSTAL, 250, 2250, {}, {0, 6000, 0, 0, 0, 0, 4000}},
    {GACHA_4, 0, 0, POINT_CRYSTAL, 250, 2250, {}, {0, 6000, 0, 0, 0, 0, 4000}},
    {GACHA_VIP, 0, 0, POINT_CRYSTAL, 400, 400, {}, {0, 0, 0, 0, 0, 6000, 4000}},
    {GACHA_6, 0, 0, POINT_SUMMON_STONE, 10, 90, {}, {0, 7000, 0, 0, 0, 0, 3000}},
    {GACHA_7, 0, 0, POINT_GUILD_WAR, 300, 2700, {}, {0, 8000, 0, 0, 0, 0, 2000}},
    {GACHA_8, 0, 0, POINT_GUILD_WAR, 100, 900, {}, {2000, 0, 8000, 0, 0, 0, 0}},
    {GACHA_9, 0, 0, POINT_CRYSTAL, 150, 1350, {}, {0, 10000, 0, 0, 0, 0, 0}},
    {GACHA_10, 0, 0, POINT_CRYSTAL, 100, 900, {}, {2000, 0, 8000, 0, 0, 0, 0}},
};

// What a grade draws from.
constexpr struct {
    // Counts from 1 along the columns of chances above, so grade 6 is where GACHA_VIP has its
    // 6000. Grades 4 and 5 have no row here because their chance is 0 in every summon.
    std::uint8_t grade;
    int itemType; // -1: heroes
} kGrades[] = {
    {1, ITEM_HERO_EXP},
    {2, ITEM_SOUL_STONE},
    {3, ITEM_REINFORCEMENT},
    {6, ITEM_SOUL_STONE},
    {kSummonedHeroes, -1},
};

// Collects what a grade can bring: with a negative type the heroes, else all items of that type.
std::vector<std::int32_t> idsFor(const CInfos& tables, int itemType)
{
    std::vector<std::int32_t> ids;
    if (itemType < 0) {
        // Heroes without a soul stone of their own are left out and can't be summoned.
        for (const ST_CharacterInfo& hero : tables.characters->GetCharacterInfoList())
            if (hero.slSoulUniqueNumber > 0)
                ids.push_back(hero.slCharacterUniqueNumber);
    } else {
        for (const ST_ItemInfo& item : tables.items->GetItemInfoList())
            if (item.ucType == itemType)
                ids.push_back(item.slItemUniqueNumber);
    }
    return ids;
}

void fillSummons(CGachaInfoMgr& gacha, const CInfos& tables)
{
    for (const ST_GachaInfo& summon : kSummons)
        gacha.RegisterGachaCategory(summon);
    // Each grade is registered for every summon, even where its chance there is 0; the chance of
    // the grade itself comes from kSummons.
    for (const auto& [grade, itemType] : kGrades) {
        const std::vector<std::int32_t> ids = idsFor(tables, itemType);
        const int count = static_cast<int>(ids.size());
        for (const ST_GachaInfo& summon : kSummons)
            for (int i = 0; i < count; ++i) {
                // Differences of rounded running totals, so that the shares add up to exactly
                // 10000 however many ids there are. Three ids get 3333, 3333 and 3334, where plain
                // division would lose one. Without ids the loop doesn't run, so nothing is divided
                // by 0.
                const int chance = kWhole * (i + 1) / count - kWhole * i / count;
                gacha.RegisterGachaRewardInfo(
                    {summon.category, grade, {}, ids[static_cast<std::size_t>(i)], static_cast<std::uint16_t>(chance)});
            }
    }
    // Comes after all rows are registered, as both work on the complete lists.
    gacha.UpdateGachaCategoryProbability();
    gacha.UpdateGachaRewardProbability();
}

// --- The store: kind, id, group, crystals, bonus of the first purchase, of others, extra, price, text, hours, VIP
// points

constexpr int kDay = 24;
// In hours, like all durations of the store: 720.
constexpr int kMonth = 30 * kDay;

constexpr ST_CashItemInfo kProducts[] = {
    {1, "kelda.crystal.1", 1, 60, 60, 0, 0, 0.99F, "$0.99", 0, 10, 0, 0},
    {1, "kelda.crystal.2", 2, 300, 300, 15, 0, 4.99F, "$4.99", 0, 50, 0, 0},
    {1, "kelda.crystal.3", 3, 620, 620, 45, 0, 9.99F, "$9.99", 0, 100, 0, 0},
    {1, "kelda.crystal.4", 4, 1280, 1280, 130, 0, 19.99F, "$19.99", 0, 200, 1, 0},
    {1, "kelda.crystal.5", 5, 3300, 3300, 500, 0, 49.99F, "$49.99", 0, 500, 0, 0},
    {1, "kelda.crystal.6", 6, 6800, 6800, 1400, 0, 99.99F, "$99.99", 0, 1000, 0, 1},
};
constexpr ST_CashItemInfo kTickets[] = {
    {2, "kelda.ticket.crystal", 7, 300, 0, 0, 0, 4.99F, "$4.99", kMonth, 50, 0, 0},
    {4, "kelda.ticket.stamina", 8, 0, 0, 0, 0, 2.99F, "$2.99", kMonth, 30, 0, 0},
    {6, "kelda.ticket.gold", 9, 0, 0, 0, 0, 2.99F, "$2.99", kMonth, 30, 0, 0},
    {7, "kelda.booster.exp", 10, 0, 0, 0, 0, 1.99F, "$1.99", 7 * kDay, 20, 0, 0},
    {11, "kelda.pass.level", 11, 0, 0, 0, 0, 9.99F, "$9.99", 0, 100, 0, 0},
};

// In seconds since 1970, which still fits into 32 signed bits.
constexpr int kForEver = 2000000000;

constexpr ST_CashItemPackageInfo kPackages[] = {
    {701, 1, "kelda.package.start", 0, 4.99F, 50, 0, kForEver, {}, 1, 0, 1, 0, 0, 0, 0, 3,
        {{POINT_CRYSTAL, 500, 0}, {POINT_GAME_MONEY, 100000, 0}, {POINT_ITEM, 50, 1203}}, "$4.99"},
    {702, 2, "kelda.package.week", 1, 9.99F, 100, 0, kForEver, {}, 1, 2, 2, 0, 0, 0, 0, 2,
        {{POINT_CRYSTAL, 900, 0}, {POINT_SUMMON_STONE, 30, 0}}, "$9.99"},
};

// --- The restaurant's exchange: id, kind, rank of the material, of the reward, tab, limit, item types, counts, times

constexpr ST_ExchangeInfo_Client kExchanges[] = {
    {1, 3, 0, 0, 1, 0, {}, {}, 1, 1, 0, 0, {{POINT_ITEM, 1, 1214}}, "Star Resin", {{POINT_ITEM, 20, 1211}}},
    {2, 2, 0, 0, 0, 5, {}, {}, 1, 1, 0, 0, {{POINT_ITEM, 5, 1234}}, "Wild Soul Stones", {{POINT_ITEM, 20, 0}}},
    {3, 3, 0, 0, 1, 3, {}, {}, 2, 2, 0, 0, {{POINT_CRYSTAL, 100, 0}, {POINT_ITEM, 1, 1246}}, "Fair Exchange",
        {{POINT_ITEM, 10, 1251}, {POINT_ITEM, 5, 1254}}},
};
// Every exchange above has at least one cost under its id. Exchange 2 has two, 10000 and 20000.
constexpr ST_ExchangeCostInfo kExchangeCosts[] = {
    {1, 1, {POINT_GAME_MONEY, 1000, 0}},
    {2, 1, {POINT_GAME_MONEY, 10000, 0}},
    {2, 2, {POINT_GAME_MONEY, 20000, 0}},
    {3, 1, {POINT_GAME_MONEY, 5000, 0}},
};

void fillExchange(CExchangeInfoMgr& exchange)
{
    for (const ST_ExchangeInfo_Client& offer : kExchanges)
        exchange.SetExchangeInfo(offer.id, offer);
    for (const ST_ExchangeCostInfo& cost : kExchangeCosts)
        exchange.SetExchangeCostInfo(cost.id, cost);
}

// --- Events: id, type, start, end, value, parameters. Their dates are shown without a year.

constexpr ST_EventStatus kEvents[] = {
    {1, 8, 0, 0, 0, 2, 0, 0}, // more of everything on the story maps
};

}

// Exchange and events need no game tables and are filled in any case. Without tables the function
// ends there, and the world has no summons.
void fillOffers(World& world)
{
    fillExchange(world.exchange);
    // Shorter than a year, so that a start and an end shown without a year can't be mistaken.
    constexpr int month = 30 * 86400, longest = 11 * month;
    for (ST_EventStatus event : kEvents) {
        // Rounded down to a multiple of 30 days, so restarts within that span show the same dates.
        // On day 100 an event starts at day 90 and ends at day 420; it always has more than 300
        // days left when it is set.
        event.startTime = now() / month * month;
        event.endTime = event.startTime + longest;
        world.events.AddEvent(event);
    }
    const auto tables = CInfoMgr::GetInstance()->GetLastInfos();
    if (!tables)
        return;
    fillSummons(world.gacha, *tables);
    tables->items->UpdateItemRandomBoxProbability();
}

// This span and the ones below look into constant tables that last as long as the program, so
// callers may keep them.
std::span<const ST_GachaInfo> summonOffers()
{
    return kSummons;
}
std::span<const ST_CashItemInfo> productOffers()
{
    return kProducts;
}
std::span<const ST_CashItemInfo> ticketOffers()
{
    return kTickets;
}
std::span<const ST_CashItemPackageInfo> packageOffers()
{
    return kPackages;
}

}
