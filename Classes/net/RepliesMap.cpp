/*
 * Applies the replies about entering, clearing and sweeping battle maps, and about extra tries and
 * chapter rewards. The replies say little about what was asked: map, heroes, ticket counts and win
 * flag are read from the shared game context, where they must stay unchanged until the reply
 * comes. mapEntered stores the clear key that a fought battle later hands back through mapCleared.
 * mapCleared resets part of that context once the screens have seen the reply.
 */
#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"

using namespace NS_GAME_CTX;

namespace {

// The reply holds one byte for each category, so the category number is also the byte's offset.
constexpr int kSpecialMapCategories = 5;

void grantItems(std::span<const ST_Item> items, Player& player)
{
    // An item is granted as a point of kind POINT_ITEM, with the count as its value and the item
    // id as its parameter.
    for (const ST_Item& item : items)
        player.grantUpToCap(POINT_ITEM, item.count, item.itemId);
}

void mapEntered(const Reply& reply, Player& player)
{
    // Stored in the context and not just passed on, because battleWonOrLost needs the same key
    // when the battle ends.
    sl64BattleClearKey = reply.i64(8);
    player.maps.enteredMapByte = reply.u8(40);
    MapEnterRequest battle;
    battle.mapId = slTryingMapUnique;
    battle.characters = slCharIdList;
    battle.mercenaryOwner = sl64MercenaryPlayerUniqueNumber;
    battle.mercenaryCharacter = siMercenaryCharacterUniqueNumber;
    int mercenaryFee = 0;
    GuildGain guildGain;
    player.Map_Enter(battle, sl64BattleClearKey, mercenaryFee, guildGain);
}

void addBattleDrops(const Reply& reply, Player& player)
{
    for (const ST_EnemyDropItem& drop : reply.list<ST_EnemyDropItem>())
        for (const ST_Item& item : std::span(drop.items).first(std::min<std::size_t>(drop.count, kDropItems)))
            player.AddDropItem(item);
}

void itemsGranted(const Reply& reply, Player& player)
{
    // The count is the byte at 1 and the records start at 2; 255 is the most a byte can say, so
    // the limit cuts nothing off.
    grantItems(reply.records<ST_Item>(1, 2, 255), player);
}

void heroMapReopened(const Reply&, Player& player)
{
    int crystals = 0;
    if (player.HeroMapTodayClearCountInit(slTryingMapUnique, crystals))
        GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_HEROMAP_INIT(
            crystals, 1);
}

void specialMapLimits(const Reply& reply, Player&)
{
    const auto tables = CInfoMgr::GetInstance()->GetInfos(reply.hub.GetDataVersion());
    // Without tables for this data version the loop doesn't run and the limits stay as they were.
    for (int category = 0; tables && category < kSpecialMapCategories; ++category)
        tables->battleChapters->setSpecialMapMaxClearCount(category, reply.u8(static_cast<std::size_t>(category)));
}

void raidMapExtended(const Reply& reply, Player& player)
{
    int crystals = 0;
    // The reply's number is tested first, so a value below 1 neither adds a try nor reaches the
    // screens.
    if (reply.i32(0) >= 1 && player.GuildRaidMapTodayClearCountAddition(slTryingMapUnique, crystals))
        reply.toScreens();
}

void specialMapExtended(const Reply& reply, Player& player)
{
    int crystals = 0;
    int mapId = 0;
    // For this request the context variable carries a map type, not a map id, and it has to fit in
    // 16 bits. The id comes back through mapId.
    const auto mapType = static_cast<std::int16_t>(slTryingMapUnique);
    if (reply.i32(0) >= 1 && player.SpecialMapTodayClearCountAddition(mapType, crystals, mapId))
        reply.toScreens();
}

void battleWonOrLost(Player& player)
{
    GuildGain guildGain;
    // Called after a defeat too, with isWin false; the drops are granted after a win only.
    player.Map_Clear(slTryingMapUnique, sl64BattleClearKey, isWin, nCntSendMapClearStar, guildGain);
    if (isWin)
        grantItems(player.battle.drops, player);
}

void mapSwept(int ticketType, Player& player)
{
    MapEnterRequest sweep;
    sweep.mapId = slTryingMapUnique;
    sweep.repeat = cntTicketMapClear;
    sweep.ticketsBought = buyTicketMapClear;
    sweep.ticketType = ticketType;
    GuildGain guildGain;
    player.Map_Clear_By_PassTicket(sweep, guildGain);
    // A sweep for which no tickets were bought sends no report.
    if (buyTicketMapClear >= 1)
        GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_MAPPASS_TICKET(
            buyTicketMapClear, buyTicketMapClear);
}

// A clear may make a secret shop appear for a while.
void secretShopsFound(const Reply& reply)
{
    const std::time_t now = Player::getCurrentTimeT();
    // A time below 1 means no shop was found and keeps the earlier closing time. Otherwise the
    // notice depends on the clock: with close at 1000 it is set at 999 and unset at 1000.
    if (const int close = reply.i32(4); close >= 1) {
        reply.hub.setSecret1ShopCloseDateTimeT(close);
        reply.hub.setIsNeedNotiSecret1Shop(now < close);
    }
    if (const int close = reply.i32(8); close >= 1) {
        reply.hub.setSecret2ShopCloseDateTimeT(close);
        reply.hub.setIsNeedNotiSecret2Shop(now < close);
    }
}

void mapCleared(const Reply& reply, Player& player)
{
    // A failed clear is still shown, but returns before the resets below, so the values that were
    // sent remain in the context.
    if (!reply.succeeded())
        return reply.toScreens();
    // The ticket count tells the two kinds of clear apart: 0 is a fought battle, 1 or more is a
    // sweep.
    if (cntTicketMapClear < 1)
        battleWonOrLost(player);
    else
        mapSwept(reply.u8(41), player);
    secretShopsFound(reply);
    reply.toScreens(); // they still ask what was sent
    nCntSendMapClearStar = -1;
    // If the ticket count were left standing, the next fought battle would be handled as a sweep.
    buyTicketMapClear = cntTicketMapClear = 0;
    isWin = false;
}

bool chapterRewarded(const Reply& reply, Player& player)
{
    // The result tells showWhenApplied whether the player took the reward.
    return player.ChapterClearReward(reply.u8(4), reply.u8(5), reply.at<ST_Point>(6));
}

void clearChapters(const Reply&, Player& player)
{
    player.mapProgress().InitChapterClear();
}
void addChapters(const Reply& reply, Player& player)
{
    for (const ST_ChapterClear& clear : reply.list<ST_ChapterClear>())
        player.mapProgress().AddChapterClear(clear);
}

constexpr ReplyRow kReplies[] = {
    {reply::MapEntered, whenAccepted<mapEntered>, Forward::Always},
    {reply::MapDrops, addBattleDrops, Forward::Always},
    {reply::MapEnterEnd, nullptr, Forward::Always},
    {reply::SweptItems, itemsGranted, Forward::Always},
    {reply::SweptItemsEnd, nullptr, Forward::Always},
    {reply::HeroMapReopened, whenAccepted<heroMapReopened>, Forward::OnSuccess},
    {reply::SpecialMapLimits, specialMapLimits, Forward::Always},
    {reply::RaidMapExtended, raidMapExtended, Forward::ByHandler},
    {reply::SpecialMapExtended, specialMapExtended, Forward::ByHandler},
    {reply::MapCleared, mapCleared, Forward::ByHandler},
    {reply::ChapterRewarded, showWhenApplied<chapterRewarded>, Forward::ByHandler},
    {556, clearChapters, Forward::Never},
    {557, addChapters, Forward::Never},
};

}

std::span<const ReplyRow> mapReplies()
{
    return kReplies;
}
