/*
 * Applies the replies about the forest to the player: gathering, searching for an enemy, looting,
 * being robbed, and stamina. Stored state comes first, in packets whose fields start at byte 0,
 * and ForestLoaded then opens the forest. Replies to the player's own requests are applied through
 * whenAccepted or by a handler that checks for itself. A search has to come before its loot,
 * because lootReceived() reads the enemy that is kept in player.forest.searched.
 */
#include "data/Lookup.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "net/Screens.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/ForestRecords.h"
#include "player/Player.h"

namespace {

using Gather = ST_MysteriousForest_GatherStatus;
using Enemy = ST_MysteriousForest_GatherStatusWithPlayerData;

constexpr std::size_t kEnemyTextSize = 32;
constexpr int kGrowthPotion = 1203;
constexpr int kGatherAlarms[] = {7, 8, 9, 10};

// The same record arrives at byte 0 when the state is loaded and at byte 4 in the reply to a new
// gathering. A packet too short for it changes nothing.
template <std::size_t offset>
void storeGather(const Reply& reply, Player& player)
{
    if (reply.holds(offset, sizeof(Gather)))
        player.SetMysteriousForest_GatherStatus(reply.at<Gather>(offset));
}

void enemyFoundEarlier(const Reply& reply, Player& player)
{
    // The text fills bytes 2 to 33, so the enemy starts at 34. The statuses at 697 leave 663 bytes
    // for it; if kEnemyTextSize or either record changes, these offsets have to follow.
    player.SetMysteriousForest_SearchedDataBasic(reply.i16(0), reply.text(2, kEnemyTextSize).c_str(),
        reply.at<Enemy>(34), reply.at<std::array<ST_CharacterBattleStatus, kDeckSize>>(697));
}

// Two lists of the same length, heroes behind statuses. Places without a hero are empty.
void heroesUsedAgainstEnemy(const Reply& reply, Player& player)
{
    constexpr std::size_t places = 64;
    constexpr std::size_t statusesAt = 1;
    // The heroes start behind all 64 statuses, used or not, so the number of places is part of the
    // packet's layout. Hero i belongs to status i.
    constexpr std::size_t heroesAt = statusesAt + places * sizeof(ST_CharacterBattleStatus);
    std::array<ST_CharacterBattleStatus, places> statuses;
    std::array<ST_Character, places> heroes;
    for (std::size_t i = 0; i < places; ++i) {
        statuses[i] = reply.at<ST_CharacterBattleStatus>(statusesAt + i * sizeof(ST_CharacterBattleStatus));
        heroes[i] = reply.at<ST_Character>(heroesAt + i * sizeof(ST_Character));
    }
    player.SetMysteriousForest_SearchedDataOffenseUsedCharacters(reply.u8(0) != 0, heroes, statuses);
}

void stateLoaded(const Reply&, Player& player)
{
    player.forest.isOpen = true;
    // Appended, so alarms that are already there are kept.
    player.alarms.insert(player.alarms.end(), std::begin(kGatherAlarms), std::end(kGatherAlarms));
}

void gatherEnded(const Reply& reply, Player& player)
{
    reply.toScreens(); // they still show what was gathered
    if (!reply.succeeded())
        return;
    ST_Point received;
    ST_Point crystals;
    ST_Point summonStones;
    // The arguments don't follow the order of the packet, where byte 6 comes before the number at
    // 7. The three points are passed in for the player to fill.
    player.SetMysteriousForest_GatherEnd(reply.u8(4), reply.u8(5), reply.i32(7), reply.u8(6), reply.u8(11),
        reply.u8(12), received, crystals, summonStones);
    screens().updateTopMenuData();
}

void enemySearched(const Reply& reply, Player& player)
{
    int fee = 0;
    // The check also supplies the fee that the start then takes. The enemy is stored only if both
    // agree; its fields lie four bytes further on than in enemyFoundEarlier().
    if (player.CanMysteriousForest_EnemySearch_Start(fee) && player.SetMysteriousForest_EnemySearch_Start(fee))
        player.SetMysteriousForest_EnemySearch_Result(
            reply.i16(4), reply.text(6, kEnemyTextSize).c_str(), reply.at<Enemy>(38));
}

void lootReceived(const Reply& reply, Player& player)
{
    // Without a searched enemy the kind of loot can't be told, so the reply is only passed on, as
    // a refused one is.
    if (!reply.succeeded() || !player.forest.searched)
        return reply.toScreens();
    const int amount = reply.i32(5);
    if (player.forest.searched->enemy.gather.type == 1)
        player.grantUpToCap(POINT_GAME_MONEY, amount);
    else
        player.grantUpToCap(POINT_ITEM, amount, kGrowthPotion);
    // A second reward, with its type and its amount in one byte each.
    player.grantUpToCap(reply.u8(9), reply.u8(10));
    reply.toScreens();
    // Comes last, so the screens are told while the searched enemy is still there.
    player.SetMysteriousForest_EnemySearch_Init();
}

// The yield so far is settled, and the robber's share of it is gone.
void gatherRobbed(const Reply& reply, Player& player)
{
    Gather* gather = entryAt(player.forest.gatherSlots, reply.u8(0));
    if (!gather)
        return;
    const std::int32_t time = reply.i32(1);
    // Both functions work from the old start time, so that is replaced only afterwards. With 100
    // gathered and a share of 30, 70 stay and gathering goes on from the time of the robbery.
    gather->gathered = gatheredUntil(*gather, time) - robbedShare(*gather, time);
    gather->startTime = time;
}

void staminaCharged(const Reply&, Player& player)
{
    int crystals = 0;
    // Traced only if the player's rules allowed the charge, together with the crystals left after
    // it.
    if (player.MysteriousForestStaminaCharge(crystals))
        GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_MYSTERIOUSFOREST_STAMINA(
            crystals, player.purse.crystals);
}

void defenceRewarded(const Reply&, Player& player)
{
    player.grantUpToCap(POINT_FOREST_STAMINA, 1);
}

void allDefencesRewarded(const Reply& reply, Player& player)
{
    // The stamina comes as one sum at byte 4, and it counts only if the number at byte 8 is 1.
    if (reply.i32(8) == 1)
        player.grantUpToCap(POINT_FOREST_STAMINA, reply.i32(4));
}

// The two handlers marked ByHandler call toScreens() on every path, so the screens see refusals as
// well.
constexpr ReplyRow kReplies[] = {
    {179, storeGather<0>, Forward::Never},
    {180, enemyFoundEarlier, Forward::Never},
    {181, heroesUsedAgainstEnemy, Forward::Never},
    {reply::ForestLoaded, stateLoaded, Forward::Always},
    {reply::ForestGatherBegun, whenAccepted<storeGather<4>>, Forward::Always},
    {reply::ForestGatherEnded, gatherEnded, Forward::ByHandler},
    {reply::ForestEnemyFound, whenAccepted<enemySearched>, Forward::Always},
    {reply::ForestLootReceived, lootReceived, Forward::ByHandler},
    {reply::ForestRobbed, gatherRobbed, Forward::Always},
    {reply::ForestStaminaBought, whenAccepted<staminaCharged>, Forward::Always},
    {reply::ForestDefenceRewarded, whenAccepted<defenceRewarded>, Forward::Always},
    {reply::ForestDefencesRewarded, allDefencesRewarded, Forward::Always},
    {reply::ForestDeckChanged, nullptr, Forward::Always},
    {reply::ForestAttackBegun, nullptr, Forward::Always},
    {reply::ForestAttackEnded, nullptr, Forward::Always},
    {reply::ForestDefencesBegin, nullptr, Forward::Always},
    {reply::ForestDefences, nullptr, Forward::Always},
    {reply::ForestDefencesEnd, nullptr, Forward::Always},
};

}

std::span<const ReplyRow> forestReplies()
{
    return kReplies;
}
