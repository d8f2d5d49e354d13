/*
 * Runs the player's side of the battle modes: two leagues ordered by rank, one scored by battle
 * points, and a climb through underground stages. Their state sits in pvp. The const checks fill
 * out parameters, and their counterparts then change the state. In the rank leagues a prepare call
 * stores the rank that a start needs, the start spends stamina and keeps the attack deck, and the
 * end trains that deck. For PVP3 and the underground, the caller carries the numbers from the
 * check into the call that applies them.
 */
#include "data/CharacterInfoMgr.h"
#include "data/PVP3GradeInfoMgr.h"
#include "data/PVPInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "lib/Edition.h"
#include "player/Player.h"
#include <cmath>

constexpr int kFirstBattlePoint = 120000;
constexpr int kLowestBattlePoint = 110000;
constexpr int kPvp1OnlyCharge = 5; // of the pair that knows PVP1 alone

// The two rank leagues: PVP1 and PVP2.
static constexpr int kRankStamina[] = {POINT_PVP1_STAMINA, POINT_PVP2_STAMINA};

// Rows stand in league order because the charge methods index them with league - 1; a misplaced
// row would sell one league's stamina at another's fee.
static constexpr struct {
    int staminaType;
    int charge;
    std::int16_t (CPVPInfoMgr::*fee)(int) const;
} kStaminaCharges[] = {
    {POINT_PVP1_STAMINA, Player::GetChargePVP1Stamina(), &CPVPInfoMgr::GetPVP1StaminaChargeFee},
    {POINT_PVP2_STAMINA, Player::GetChargePVP2Stamina(), &CPVPInfoMgr::GetPVP2StaminaChargeFee},
    {POINT_PVP3_STAMINA, 5, &CPVPInfoMgr::GetPVP3StaminaChargeFee},
};

// Leagues count from 1 here but from 0 in pvp.leagues. The returned reference lets the const check
// read the counter and the charge raise it.
static auto& chargeCount(auto& pvp, int league)
{
    return league == 3 ? pvp.pvp3StaminaChargeCount : pvp.leagues[league - 1].staminaChargeCount;
}

bool Player::CanPVPStaminaCharge(int league, int& crystals) const
{
    crystals = 0;
    if (!GetPVPInfoMgr() || league < 1 || league > 3)
        return false;
    const auto& row = kStaminaCharges[league - 1];
    // A charge is sold only at zero stamina; with one point left it is refused and the price stays
    // 0.
    if (HasPoint(row.staminaType, 1))
        return false;
    // The fee is that of the charge about to be bought: after two charges, the third is looked up.
    // The price stays in crystals even when the player can't afford it.
    crystals = (GetPVPInfoMgr()->*row.fee)(chargeCount(pvp, league) + 1);
    return HasPoint(POINT_CRYSTAL, crystals);
}

bool Player::PVPStaminaCharge(int league, int& crystals)
{
    if (!CanPVPStaminaCharge(league, crystals) || !pay(POINT_CRYSTAL, crystals))
        return false;
    const auto& row = kStaminaCharges[league - 1];
    ++chargeCount(pvp, league);
    return grant(row.staminaType, row.charge);
}

// Unlike CanPVPStaminaCharge, this doesn't ask whether stamina is used up, but it needs a table
// row for the VIP level. Both ways of charging share the PVP1 counter.
bool Player::CanPVP1StaminaCharge(int& crystals) const
{
    crystals = 0;
    if (!GetPVPInfoMgr() || !GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(GetVIPLevel())))
        return false;
    crystals = GetPVPInfoMgr()->GetPVP1StaminaChargeFee(pvp.leagues[0].staminaChargeCount + 1);
    return HasPoint(POINT_CRYSTAL, crystals);
}

bool Player::PVP1StaminaCharge(int& crystals)
{
    if (!CanPVP1StaminaCharge(crystals) || !pay(POINT_CRYSTAL, crystals))
        return false;
    ++pvp.leagues[0].staminaChargeCount;
    return grant(POINT_PVP1_STAMINA, kPvp1OnlyCharge);
}

// An empty place of one deck counts as taken by an empty place of the other.
static bool isDisjoint(const HeroIds& a, const HeroIds& b)
{
    return std::none_of(a.begin(), a.end(), [&](int id) { return std::find(b.begin(), b.end(), id) != b.end(); });
}

// An id of 0 or less is an empty place, which passes only when isFull is false; then even a wholly
// empty deck passes.
static bool ownsAll(const Player& player, const HeroIds& ids, bool isFull)
{
    return std::all_of(ids.begin(), ids.end(), [&](int id) { return id > 0 ? player.HasCharacter(id) : !isFull; });
}

bool Player::Can_PVP1_DeckSetting(const HeroIds& ids) const
{
    return isDisjoint(ids, pvp.leagues[1].defenseDeck);
}

bool Player::Can_PVP2_DeckSetting(const HeroIds& ids) const
{
    return ownsAll(*this, ids, true) && isDisjoint(ids, pvp.leagues[0].defenseDeck);
}

bool Player::Can_PVP3_DeckSetting(const HeroIds& ids) const
{
    return ownsAll(*this, ids, true);
}

// A smaller rank is better and 0 means no rank yet: 5 beats 9 and 0, but not another 5, and 0
// beats nothing.
static bool isBetterRank(int rank, int than)
{
    return rank > 0 && (than == 0 || rank < than);
}

static void prepare(PvpLeague& league, int rank, const HeroIds& ids)
{
    league.currentRank = rank;
    if (isBetterRank(rank, league.bestRank))
        league.bestRank = rank;
    league.defenseDeck = ids;
}

bool Player::PVP1_Prepare(int rank, const HeroIds& ids)
{
    prepare(pvp.leagues[0], rank, ids);
    return true;
}

bool Player::PVP2_Prepare(int rank, const HeroIds& ids)
{
    prepare(pvp.leagues[1], rank, ids);
    return true;
}

bool Player::PVP3_Prepare(const HeroIds& ids)
{
    pvp.pvp3Deck = ids;
    if (pvp.battlePoint < 1)
        pvp.battlePoint = kFirstBattlePoint;
    return true;
}

static bool canAttack(const Player& player, int staminaType, std::int64_t battleKey, const HeroIds& ids,
    std::int64_t opponent, bool& countsQuest)
{
    // Set before the checks, so it holds an answer even when the attack is refused, and it doesn't
    // influence the result.
    countsQuest = player.dailyQuests().CanIncreaseDailyQuestClearCount(QUEST_PVP, Player::getCurrentTimeT());
    return battleKey > 0 && opponent != player.profile.uniqueNumber && player.HasPoint(staminaType, 1)
        && ownsAll(player, ids, false);
}

// Only those who stand higher can be attacked.
static bool canAttackRank(const Player& player, int league, std::int64_t battleKey, const HeroIds& ids,
    std::int64_t opponent, int opponentRank, bool& countsQuest)
{
    // league counts from 0 here. An own rank of 0 bars the attack, and an equal rank passes: rank
    // 50 may attack 50 or 12, but not 51.
    const int ownRank = player.pvp.leagues[league].currentRank;
    return canAttack(player, kRankStamina[league], battleKey, ids, opponent, countsQuest) && opponentRank >= 0
        && ownRank > 0 && ownRank >= opponentRank;
}

// Call this only after canAttack has passed: the result of pay isn't looked at, since the check
// has already found the one stamina needed.
static void startAttack(Player& player, int staminaType, std::int64_t battleKey)
{
    player.pay(staminaType, 1);
    player.pvp.battleKey = battleKey;
    player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_PVP, 1, Player::getCurrentTimeT());
}

static bool startRankAttack(
    Player& player, int league, std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank)
{
    bool countsQuest = false;
    if (!canAttackRank(player, league, battleKey, ids, opponent, opponentRank, countsQuest))
        return false;
    startAttack(player, kRankStamina[league], battleKey);
    // endRankBattle receives no ids, so it trains the heroes that are stored here.
    player.pvp.leagues[league].attackDeck = ids;
    return true;
}

bool Player::Can_PVP1_Start(
    std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank, bool& countsQuest) const
{
    return canAttackRank(*this, 0, battleKey, ids, opponent, opponentRank, countsQuest);
}

bool Player::Can_PVP2_Start(
    std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank, bool& countsQuest) const
{
    return canAttackRank(*this, 1, battleKey, ids, opponent, opponentRank, countsQuest);
}

bool Player::PVP1_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank)
{
    return startRankAttack(*this, 0, battleKey, ids, opponent, opponentRank);
}

bool Player::PVP2_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank)
{
    return startRankAttack(*this, 1, battleKey, ids, opponent, opponentRank);
}

static const ST_PVP3_PlayerInfo* findOpponent(const PlayerPvp& pvp, std::int64_t opponent)
{
    const auto end = pvp.opponents.begin() + std::clamp(pvp.opponentCount, 0, PlayerPvp::kOpponents);
    const auto found = std::find_if(
        pvp.opponents.begin(), end, [&](const auto& info) { return info.player.uniqueNumber == opponent; });
    // Without the test for a positive number, an opponent of 0 could match an entry whose
    // uniqueNumber is 0. The pointer refers into pvp.opponents.
    return opponent > 0 && found != end ? &*found : nullptr;
}

bool Player::Can_PVP3_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, bool& countsQuest) const
{
    return canAttack(*this, POINT_PVP3_STAMINA, battleKey, ids, opponent, countsQuest) && pvp.battlePoint > 0
        && findOpponent(pvp, opponent);
}

bool Player::PVP3_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent)
{
    bool countsQuest = false;
    if (!Can_PVP3_Start(battleKey, ids, opponent, countsQuest))
        return false;
    startAttack(*this, POINT_PVP3_STAMINA, battleKey);
    return true;
}

bool Player::endRankBattle(int league, bool isWin, int newRank, ST_Point& reward, ST_Point& reward2)
{
    reward.Init();
    reward2.Init();
    if (!GetPVPInfoMgr())
        return false;
    // The key is cleared for a loss too, before the early return that leaves ranks and exp as they
    // were.
    pvp.battleKey = 0;
    if (!isWin)
        return true;
    const auto* level = GetPlayerInfoMgr()->GetPlayerLevelInfo(static_cast<std::int16_t>(purse.level));
    if (!level)
        return false;

    PvpLeague& state = pvp.leagues[league];
    // The reward spans the climb from the old best rank, so it is worked out before bestRank is
    // overwritten. Climbing from 40 to 25 earns it; falling to 30 and winning back 25 earns
    // nothing more.
    if (isBetterRank(newRank, state.bestRank)) {
        if (league == 0)
            GetPVPInfoMgr()->GetPVP1Reward_Ascendant(state.bestRank, newRank, reward, true);
        else
            GetPVPInfoMgr()->GetPVP2Reward_Ascendant(state.bestRank, newRank, reward, true);
        state.bestRank = newRank;
    }
    state.currentRank = newRank;

    if (!trainCharacters(state.attackDeck, boostedExp(level->ssPVPWinExp)))
        return false;
    int added = 0;
    const int exp = boostedExp(level->ssPVPWinPVEExp);
    return exp == 0 || AddPlayerExp(exp, added) || isAtTopLevel();
}

bool Player::PVP1_End(bool isWin, int newRank, ST_Point& reward, ST_Point& reward2)
{
    return endRankBattle(0, isWin, newRank, reward, reward2);
}

bool Player::PVP2_End(bool isWin, int newRank, ST_Point& reward, ST_Point& reward2)
{
    return endRankBattle(1, isWin, newRank, reward, reward2);
}

// The chance to win by the difference of points decides how many change hands.
// Single precision: the result must be the server's.
int Player::GetChangeBattlePoint(bool isWin, int opponentPoint) const
{
    // Stored points are a hundred times the figure used here; opponentPoint arrives already
    // divided.
    const int ownPoint = pvp.battlePoint / 100;
    const float difference = static_cast<float>(opponentPoint - ownPoint) / 400.0F;
    const auto odds = static_cast<float>(std::pow(10.0, static_cast<double>(difference)));
    const float expected = 1.0F / (1.0F + odds);
    // With 1200 on both sides, expected is 0.5 and the stake 360000, so a win brings 360000 / 60 *
    // 0.5 = 3000 and a loss takes 3000. Against 1600 the odds are 10, expected is 1/11, and a win
    // brings 4848 once the fraction is dropped.
    const auto stake = static_cast<float>((6000 - opponentPoint - ownPoint) * 100);
    return static_cast<int>(stake / 60.0F * ((isWin ? 1.0F : 0.0F) - expected));
}

bool Player::CanPVP3_End(std::int64_t opponent, bool isWin, int& points, int& battlePointChange) const
{
    points = battlePointChange = 0;
    if (pvp.battlePoint < 1 || opponent < 1 || !GetPVP3GradeInfoMgr())
        return false;
    const ST_PVP3_PlayerInfo* enemy = findOpponent(pvp, opponent);
    // An opponent who isn't in the stored list still lets the battle end, with no points and no
    // change.
    if (!enemy)
        return true;
    const int offered = GetPVP3GradeInfoMgr()->GetPVP3PointByBattlePoint(pvp.battlePoint, isWin);
    if (!CanReceivePoint(POINT_PVP3, offered, 0, points, true))
        return false;
    battlePointChange = GetChangeBattlePoint(isWin, enemy->battlePoint / 100);
    return true;
}

bool Player::PVP3_End(std::int64_t opponent, int points, int battlePointChange)
{
    if (opponent < 1)
        return false;
    // The floor limits a loss: 111000 with a change of -3000 becomes 110000, not 108000.
    pvp.battlePoint = std::max(pvp.battlePoint + battlePointChange, kLowestBattlePoint);
    ST_Point applied;
    return points == 0 || ChangePoint(POINT_PVP3, points, 0, applied, true);
}

static const ST_PVPUnderGroundInfo* findStage(const Player& player, int stage)
{
    const CPVPUnderGroundInfoMgr* stages = player.GetPVPUnderGroundInfoMgr();
    return stages ? stages->GetPVPUnderGroundInfo(static_cast<std::int16_t>(stage)) : nullptr;
}

bool Player::CanReceivePVPUnderGroundResult(int stage, int& playerExp, int& characterExp) const
{
    playerExp = characterExp = 0;
    const ST_PVPUnderGroundInfo* info = findStage(*this, stage);
    int receivable = 0;
    // Stages are taken strictly in order: with 7 reached, only 8 is accepted.
    if (!info || stage != pvp.underGroundStage + 1
        || !CanReceivePoint(info->dropitem.type, info->dropitem.value, info->dropitem.param, receivable, true))
        return false;
    // The return value isn't used, so a player who can't take exp may still receive the stage's
    // drop; a negative amount becomes 0.
    CanReceivePoint(POINT_PLAYER_EXP, boostedExp(info->player_exp), 0, playerExp, true);
    playerExp = std::max(playerExp, 0);
    characterExp = boostedExp(info->character_exp);
    return true;
}

std::array<ST_Character, kDeckSize> Player::PVPUnderGroundTeam(int stage) const
{
    std::array<ST_Character, kDeckSize> team{};
    const ST_PVPUnderGroundInfo* info = findStage(*this, stage);
    if (!info || !GetCharacterInfoMgr() || !GetSkillInfoMgr())
        return team;
    for (std::size_t place = 0; place < team.size(); ++place) {
        ST_Character& hero = team[place];
        const ST_CharacterInfo* heroInfo = GetCharacterInfoMgr()->GetCharacterInfo(info->character_id[place]);
        if (info->character_id[place] < 1)
            continue;
        hero.id = info->character_id[place];
        hero.reinforcementRank = info->character_grade;
        hero.star = info->character_star;
        hero.level = info->character_level;
        // The grade indexes equipItems, so one of kHeroGrades or more must skip the lookup and
        // leaves the equipment unset.
        for (int slot = 0; slot < kEquipSlots; ++slot)
            if (heroInfo && info->character_grade < kHeroGrades)
                hero.equips[slot].itemId = heroInfo->equipItems[info->character_grade][slot];
        for (std::uint8_t slot = 0; slot < kSkillSlots; ++slot) {
            const ST_SkillLevelInfo* rule = GetSkillInfoMgr()->GetSkillLevelInfo(slot);
            // A skill below its opening rank keeps the default level. An open one gets a
            // percentage of level plus limit: level 40, limit 10 and skill 50 give 50 * 50 / 100 =
            // 25.
            if (rule && rule->ucSkillOpenReinforcementRank <= info->character_grade)
                hero.skillLevels[slot] = static_cast<std::int16_t>(
                    (info->character_level + rule->ssSkillLevelLimit) * info->character_skill / 100);
        }
    }
    return team;
}

bool Player::PVPUnderGroundGetReward(int stage, ST_Point& reward) const
{
    const ST_PVPUnderGroundInfo* info = findStage(*this, stage);
    reward = info ? info->dropitem : ST_Point{};
    return info != nullptr;
}

bool Player::PVPUnderGroundResult(
    int stage, const ST_Point& reward, int playerExp, int characterExp, const HeroIds& ids)
{
    int receivable = 0;
    // A stage at or below the one reached is refused, so the same result can't be applied twice.
    if (stage <= pvp.underGroundStage || !CanReceivePoint(reward.type, reward.value, reward.param, receivable, true))
        return false;
    pvp.underGroundStage = stage;
    if (!grantUpToCap(reward.type, reward.value, reward.param))
        return false;
    int added = 0;
    // AddPlayerExp must stay ahead of the edition test: it runs in both editions, while its
    // failure ends the method only in the global one, below the top level.
    if (playerExp > 0 && !AddPlayerExp(playerExp, added) && IS_GLOBAL_VERSION && !isAtTopLevel())
        return false;
    return trainCharacters(ids, characterExp);
}
