/*
 * Applies the replies of the trials tower: experience and quest progress after a fight, paid
 * renewals of the fixed reward, and the stored renewal counts. Those counts arrive as a clearing
 * reply followed by replies that fill them in.
 */
#include "GameContext.h"
#include "data/TrialsTowerInfoMgr.h"
#include "net/RepliesCore.h"
#include "net/RepliesModes.h"

namespace {

void floorFought(const Reply& reply, Player& player)
{
    if (const int exp = reply.i16(4); exp >= 1) {
        int added = 0;
        player.AddPlayerExp(exp, added);
        // Records what AddPlayerExp reports as added, which need not equal the amount in the
        // reply.
        player.recordExpGain(added);
    }
    // Outside the condition, so a fight that brings no experience still counts for the daily
    // quest.
    player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_TRIALS_TOWER, 1, Player::getCurrentTimeT());
}

void fixedRewardRenewed(const Reply& reply, Player& player)
{
    const int difficulty = reply.u8(4);
    // The reply names just the difficulty, so the number and price of the renewal are worked out
    // here. With 2 renewals so far, this is number 3 and costs the price listed for 3.
    const int renewal = player.GetTrialsTowerFixedInitCount(difficulty) + 1;
    const auto tables = CInfoMgr::GetInstance()->GetInfos(reply.hub.GetDataVersion());
    // Leaves before both changes, so the count never rises without the payment.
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
    // One byte, one byte and a 16-bit number make an entry; entries follow the count byte, at 1,
    // 5, 9 and so on. The loop also ends where the packet does, whatever the count says.
    constexpr std::size_t size = 4;
    for (std::size_t i = 0, at = 1; i < reply.u8(0) && reply.holds(at, size); ++i, at += size)
        player.setTrialsTowerInitInfo(reply.u8(at), reply.u8(at + 1), reply.i16(at + 2));
}

constexpr ReplyRow kReplies[] = {
    {170, whenAccepted<floorFought>, Forward::OnSuccess},
    {176, whenAccepted<fixedRewardRenewed>, Forward::Always},
    {520, clearRepeats, Forward::Never},
    {521, addRepeats, Forward::Never},
};

constexpr std::uint16_t kForScreens[] = {
    162, 163, 164, 166, // the run: three parts, begun anew
    168, // mercenary
    172, 517, // rewards
    174, // difficulty
    519, // deck
};

}

std::span<const ReplyRow> towerReplies()
{
    static const auto rows = joinReplies({kReplies}, kForScreens);
    return rows;
}
