/*
 * Applies the server's trials tower replies to the player and lists them in one table, which
 * towerReplies hands out. Each row pairs a reply's id with a handler, or with none where the reply
 * changes nothing here, and with a rule for passing it on.
 */
#include "GameContext.h"
#include "data/TrialsTowerInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

namespace {

void floorFought(const Reply& reply, Player& player)
{
    if (const int exp = reply.i16(4); exp >= 1) {
        int added = 0;
        player.AddPlayerExp(exp, added);
        player.recordExpGain(added);
    }
    player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_TRIALS_TOWER, 1, Player::getCurrentTimeT());
}

void fixedRewardRenewed(const Reply& reply, Player& player)
{
    const int difficulty = reply.u8(4);
    // The price depends on the count after this renewal: with 2 renewals so far, 3 is stored and
    // the price for 3 is paid.
    const int renewal = player.GetTrialsTowerFixedInitCount(difficulty) + 1;
    const auto tables = CInfoMgr::GetInstance()->GetInfos(reply.hub.GetDataVersion());
    // Without tables neither the count nor the crystals change, so the two stay in step.
    if (renewal < 1 || !tables)
        return;
    player.SetTrialsTowerFixedInitCount(difficulty, renewal);
    player.pay(POINT_CRYSTAL, tables->trialsTower->GetTrialsTowerFixedRewardInitPrice(renewal));
}

void clearRepeats(const Reply&, Player& player)
{
    player.tower.initInfos = {};
}
void addRepeats(const Reply& reply, Player& player)
{
    constexpr std::size_t size = 4;
    // Entries follow the count byte, and a count beyond what the payload holds ends early: 3
    // entries promised in 9 bytes give two, at 1 and 5.
    for (std::size_t i = 0, at = 1; i < reply.u8(0) && reply.holds(at, size); ++i, at += size)
        player.setTrialsTowerInitInfo(reply.u8(at), reply.u8(at + 1), reply.i16(at + 2));
}

constexpr ReplyRow kReplies[] = {
    {reply::TowerFought, whenAccepted<floorFought>, Forward::OnSuccess},
    {reply::TowerRewardRenewed, whenAccepted<fixedRewardRenewed>, Forward::Always},
    {520, clearRepeats, Forward::Never},
    {521, addRepeats, Forward::Never},
    {reply::TowerOwnHeroes, nullptr, Forward::Always},
    {reply::TowerEnemies, nullptr, Forward::Always},
    {reply::TowerLoaded, nullptr, Forward::Always},
    {reply::TowerBegunAnew, nullptr, Forward::Always},
    {reply::TowerEntered, nullptr, Forward::Always},
    {reply::TowerRewarded, nullptr, Forward::Always},
    {reply::TowerRepeatRewarded, nullptr, Forward::Always},
    {reply::TowerDifficultySet, nullptr, Forward::Always},
    {reply::TowerEnemyChanged, nullptr, Forward::Always},
};

}

std::span<const ReplyRow> towerReplies()
{
    return kReplies;
}
