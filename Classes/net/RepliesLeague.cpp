/*
 * Applies the server's replies about the player-versus-player leagues to Player and passes them on
 * to the screens. The table at the end binds reply numbers to handlers; a row marked
 * Forward::ByHandler leaves it to the handler to call toScreens(), so an early return there keeps
 * the reply from the screens. Several handlers combine the reply with shared game context, such as
 * the win flag, the target player and the chosen heroes, which must still hold the values of the
 * request. Record lists arrive as a clearing reply followed by adding replies.
 */
#include "net/Dispatcher.h"
#include "net/GameContextValues.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"

using namespace NS_GAME_CTX;

namespace {

// These values travel in the packet and also serve as index plus one into player.pvp.leagues, so
// they can't be renumbered freely.
enum League : std::uint8_t { PVP1 = 1, PVP2 = 2 };

// The short-circuit makes the check run before the result is applied; if either call refuses, no
// experience is recorded and the screens hear nothing.
void undergroundWon(const Reply& reply, Player& player)
{
    const int stage = reply.i16(8);
    const auto reward = reply.at<ST_Point>(10);
    int playerExp = 0;
    int heroExp = 0;
    if (!player.CanReceivePVPUnderGroundResult(stage, playerExp, heroExp)
        || !player.PVPUnderGroundResult(stage, reward, playerExp, heroExp, slCharIdList))
        return;
    player.recordExpGain(playerExp);
    // Handed over before the reply is forwarded, so the reward is in place when the screens handle
    // it.
    screenServices().setUndergroundReward(reward);
    reply.toScreens();
}

void deckSet(const Reply& reply, Player& player)
{
    const int rank = reply.i32(5);
    const auto heroes = reply.at<HeroIds>(9);
    // Any byte other than 1 or 2 means the special league, whose preparation takes the heroes but
    // no rank.
    switch (reply.u8(4)) {
    case PVP1:
        player.PVP1_Prepare(rank, heroes);
        break;
    case PVP2:
        player.PVP2_Prepare(rank, heroes);
        break;
    default:
        player.PVP3_Prepare(heroes);
    }
}

void attackBegun(const Reply& reply, Player&)
{
    sl64PVP1LogUniqueNumber = reply.i64(4);
}

void attackEnded(const Reply& reply, Player& player)
{
    // The reply gives league and new rank, but not who won: that comes from isPVPWin, which has to
    // survive until this point.
    const int league = reply.u8(4);
    const int newRank = reply.i32(5);
    ST_Point reward;
    ST_Point reward2;
    if (league == PVP1)
        player.PVP1_End(isPVPWin, newRank, reward, reward2);
    else if (league == PVP2)
        player.PVP2_End(isPVPWin, newRank, reward, reward2);
    for (const ST_Point& prize : {reward, reward2})
        player.grantUpToCap(prize.type, prize.value, prize.param);
    // The braces refuse a narrowing conversion, so this stops compiling if the value type ever
    // outgrows int.
    screenServices().onAttackResult(int{reward.value}, int{reward2.value}, isPVPWin);
    // Experience of 0 or less leaves the recorded gain untouched.
    if (const int exp = reply.i16(9); exp >= 1)
        player.recordExpGain(exp);
}

void rankChanged(const Reply& reply, Player& player)
{
    const int league = reply.u8(0);
    // Guards the index below: league 1 writes leagues[0] and league 2 writes leagues[1], while a 0
    // would reach index -1.
    if (league != PVP1 && league != PVP2)
        return;
    player.pvp.leagues[league - 1].currentRank = reply.i32(1);
    reply.toScreens();
}

bool staminaCharged(const Reply& reply, Player& player)
{
    // Goes to analytics alone; PVPStaminaCharge isn't told this amount, so changing it alters the
    // report and not the stamina.
    constexpr int charge = 5;
    int crystals = 0;
    if (!player.PVPStaminaCharge(reply.u8(4), crystals))
        return false;
    // The report gets a positive amount whichever sign the player's method uses, so -50 is sent as
    // 50.
    GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_PVP1_STAMINA(
        std::abs(crystals), charge);
    return true;
}

void championOfPVP2(const Reply&, Player& player)
{
    player.setIsPVP2ChampionTrophy_Has(true);
}

void clearRecords(const Reply&, Player&)
{
    screenServices().clearPVPRecords();
}
void addRecords(const Reply& reply, Player&)
{
    screenServices().updatePVPRecords(reply);
}
void clearSpecialRecords(const Reply&, Player&)
{
    screenServices().clearSpecialRecords();
}
void addSpecialRecords(const Reply& reply, Player&)
{
    screenServices().updateSpecialRecords(reply);
}

void specialLeagueEntered(const Reply& reply, Player& player)
{
    const int battlePoint = reply.i32(4);
    if (battlePoint < 1)
        return;
    // Set before anything else happens, because specialOpponents holds its reply back while this
    // is below 1.
    player.pvp.battlePoint = battlePoint;
    player.PVP3_Prepare(reply.at<HeroIds>(8));
}

void specialOpponents(const Reply& reply, Player& player)
{
    if (player.pvp.battlePoint >= 1)
        reply.toScreens();
}

void specialAttackEnded(const Reply& reply, Player& player)
{
    player.PVP3_End(siPVPTargetPlayerUnique, reply.i32(5), reply.i32(9));
}

void ownBattlePoint(const Reply& reply, Player& player)
{
    // Stored as received, zero included; after a zero, specialOpponents stops forwarding.
    player.pvp.battlePoint = reply.i32(0);
}

void battlePointOfAPlayer(const Reply& reply, Player& player)
{
    const int battlePoint = reply.i32(8);
    // The reply may concern another player, so the number in bytes 0 to 7 must be our own. A zero
    // is ignored and the earlier points stay.
    if (reply.i64(0) == player.profile.uniqueNumber && battlePoint != 0)
        player.pvp.battlePoint = battlePoint;
}

// Rows with nullptr change nothing in Player and just go to the screens.
constexpr ReplyRow kReplies[] = {
    {reply::UndergroundWon, undergroundWon, Forward::ByHandler},
    {reply::LeagueDeckSet, whenAccepted<deckSet>, Forward::Always},
    {reply::LeagueAttackBegun, whenAccepted<attackBegun>, Forward::Always},
    {reply::LeagueAttackEnded, whenAccepted<attackEnded>, Forward::Always},
    {reply::LeagueRankChanged, rankChanged, Forward::ByHandler},
    {465, clearRecords, Forward::Never},
    {466, addRecords, Forward::Never},
    {reply::LeagueStaminaBought, showWhenApplied<staminaCharged>, Forward::ByHandler},
    {478, championOfPVP2, Forward::Never},

    {reply::SpecialLeagueEntered, whenAccepted<specialLeagueEntered>, Forward::Always},
    {reply::SpecialOpponents, specialOpponents, Forward::ByHandler},
    {reply::SpecialAttackEnded, whenAccepted<specialAttackEnded>, Forward::Always},
    {reply::SpecialBattlePoint, ownBattlePoint, Forward::Always},
    {510, clearSpecialRecords, Forward::Never},
    {511, addSpecialRecords, Forward::Never},
    {513, battlePointOfAPlayer, Forward::Never},
    {reply::LeagueStatus, nullptr, Forward::Always},
    {reply::LeagueOpponents, nullptr, Forward::Always},
    {reply::LeagueRecordsEnd, nullptr, Forward::Always},
    {reply::SpecialRecordsEnd, nullptr, Forward::Always},
    {reply::LeagueRankingsBegin, nullptr, Forward::Always},
    {reply::LeagueRankings, nullptr, Forward::Always},
    {reply::LeagueRankingsEnd, nullptr, Forward::Always},
    {reply::LeagueRankingOwn, nullptr, Forward::Always},
    {reply::SpecialRankingsBegin, nullptr, Forward::Always},
    {reply::SpecialRankings, nullptr, Forward::Always},
    {reply::SpecialRankingsEnd, nullptr, Forward::Always},
    {reply::SpecialOpponentsEnd, nullptr, Forward::Always},
};

}

std::span<const ReplyRow> leagueReplies()
{
    return kReplies;
}
