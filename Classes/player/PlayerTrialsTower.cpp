/*
 * Keeps the player's run through the trials tower, with floors counted from 0 and used directly as
 * array indexes. Enemy records are stored for a floor and their battle statuses updated after
 * fights; from these IsTrialsTowerStepCleared decides whether a floor is beaten, and that answer
 * gates both the next attack and the reward. Rewards are taken strictly floor by floor, checked
 * for room before anything is given. A restart swaps in a fresh run and carries over just the
 * counters that must outlive it.
 */
#include "data/VIPInfoMgr.h"
#include "player/GameDay.h"
#include "player/Player.h"

constexpr int kDifficulties = 3;
constexpr int kMarkLimit = 255;

// Guards the arrays of kTowerFloors entries; the public methods that take a floor from the caller
// go through it before indexing.
static bool isFloor(int floor)
{
    return floor >= 0 && floor < kTowerFloors;
}

bool Player::Can_TrialsTower_Init() const
{
    // One restart is free and the VIP level adds to it: an increase of 2 allows 3, so a
    // reinitCount of 2 still passes and 3 doesn't. Without a VIP entry just the free one remains.
    const ST_VIPInfo* vip =
        GetVIPInfoMgr() ? GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(GetVIPLevel())) : nullptr;
    return tower.reinitCount < (vip ? vip->ucTowerIncreaseUseCount : 0) + 1;
}

// A mercenary hired for the tower today stays spent: it counts as one used in battle.
static void releaseTowerMercenary(std::vector<ST_UsedGuildMercenary>& used, std::time_t now)
{
    const auto entry =
        std::find_if(used.begin(), used.end(), [](const auto& item) { return item.kind == MERCENARY_TOWER; });
    if (entry == used.end())
        return;
    // An entry from before the start of the game day is dropped, which frees its place in the
    // list.
    if (entry->time < gameDayStart(now))
        used.erase(entry);
    else
        entry->kind = MERCENARY_BATTLE;
}

void Player::InitTrialsTowerInfo(bool isReinit)
{
    // Whatever isn't copied into the fresh run is lost: enemies, used heroes, mercenary and
    // received rewards. The repeat infos survive both kinds of reset, the other counters only a
    // restart.
    PlayerTower fresh;
    fresh.initInfos = tower.initInfos;
    if (isReinit) {
        const std::time_t now = getCurrentTimeT();
        const int marked = tower.reinitMark.count;
        fresh.reinitCount = tower.reinitCount + 1;
        // A mark of 4 becomes 5 with the present time; 0 and kMarkLimit leave the new run with an
        // empty mark.
        if (marked != 0 && marked != kMarkLimit)
            fresh.reinitMark = {marked + 1, now};
        fresh.fixedRewardInitCounts = tower.fixedRewardInitCounts;
        fresh.dayCounters = tower.dayCounters;
        releaseTowerMercenary(guild.usedMercenaries, now);
    }
    tower = std::move(fresh);
}

bool Player::IsTrialsTowerStepCleared(int floor) const
{
    if (!isFloor(floor))
        return false;
    const ST_TrialsTower_EnemyPlayerInfo& enemy = tower.enemies[floor];
    // Places without a hero id are passed over. A life other than 0, including the -1 of an unhurt
    // hero, keeps the floor standing.
    for (int i = 0; i < kDeckSize; ++i)
        if (enemy.characters[i].id > 0 && enemy.statuses[i].life != 0)
            return false;
    return true;
}

bool Player::Can_TrialsTower_Attack(
    int difficulty, int floor, std::int64_t mercenaryOwner, int mercenaryCharacter) const
{
    // The floor itself must still stand and the one below it must be beaten; floor 0 has none
    // below.
    if (difficulty < 1 || difficulty > kDifficulties || !isFloor(floor) || IsTrialsTowerStepCleared(floor)
        || (floor > 0 && !IsTrialsTowerStepCleared(floor - 1)))
        return false;
    // Going without a mercenary is allowed; one that is named must be the one recorded for this
    // run.
    if (mercenaryOwner <= 0 || mercenaryCharacter <= 0)
        return true;
    return tower.mercenary.ownerUniqueNumber == mercenaryOwner && tower.mercenary.character.id == mercenaryCharacter;
}

bool Player::Can_TrialsTower_RewardReceive(int floor) const
{
    // The count of received rewards is also the index of the next one: after 4 rewards only floor
    // 4 passes.
    return IsTrialsTowerStepCleared(floor) && floor == tower.receivedRewards;
}

static bool hasRoom(const Player& player, int type, int amount, int param)
{
    // The receivable amount is required by the call but not used. Amounts of 0 or below pass, so a
    // reward without medals doesn't block the rest.
    int receivable = 0;
    return amount <= 0 || player.CanReceivePoint(type, amount, param, receivable, true);
}

static bool give(Player& player, int type, int amount, int param, ST_Point& received)
{
    received.Init();
    return amount <= 0 || player.ChangePoint(type, amount, param, received, true);
}

bool Player::TrialsTower_RewardReceive_Common(
    int gameMoney, const ST_Point& reward, int medals, int& receivedMoney, ST_Point& received, int& receivedMedals)
{
    receivedMoney = receivedMedals = 0;
    received.Init();
    // All three are checked before the first is given, so a full store refuses the reward as a
    // whole.
    if (!hasRoom(*this, POINT_GAME_MONEY, gameMoney, 0) || !hasRoom(*this, reward.type, reward.value, reward.param)
        || !hasRoom(*this, POINT_TOWER_MEDAL, medals, 0))
        return false;

    ST_Point money;
    ST_Point medal;
    if (!give(*this, POINT_GAME_MONEY, gameMoney, 0, money)
        || !give(*this, reward.type, reward.value, reward.param, received)
        || !give(*this, POINT_TOWER_MEDAL, medals, 0, medal))
        return false;
    receivedMoney = money.value;
    receivedMedals = medal.value;
    // Raised only after everything was given; this is what opens the next floor's reward.
    ++tower.receivedRewards;
    return true;
}

bool Player::TrialsTower_RewardRepeatReceive_Common(
    int gameMoney, const ST_Point& reward, int& receivedMoney, ST_Point& received, const ST_Point& cost, int medals)
{
    receivedMoney = 0;
    received.Init();
    // The cost is checked together with the room, before anything changes. Unlike the first
    // receipt, a repeat leaves receivedRewards alone.
    if (!hasRoom(*this, POINT_GAME_MONEY, gameMoney, 0) || !hasRoom(*this, reward.type, reward.value, reward.param)
        || !hasRoom(*this, POINT_TOWER_MEDAL, medals, 0) || !HasPoint(cost.type, cost.value, cost.param))
        return false;

    ST_Point money;
    ST_Point medal;
    if (!give(*this, POINT_GAME_MONEY, gameMoney, 0, money)
        || !give(*this, reward.type, reward.value, reward.param, received) || !pay(cost.type, cost.value, cost.param))
        return false;
    receivedMoney = money.value;
    // The medals given aren't reported back to the caller; only money and the main reward are.
    return give(*this, POINT_TOWER_MEDAL, medals, 0, medal);
}

void Player::SetTrialsTower_MyUsedCharacterStatus(int id, const ST_CharacterBattleStatus& status)
{
    bool isKnown = false;
    for (auto& used : tower.usedCharacters)
        if (used.characterId == id) {
            used.status = status;
            isKnown = true;
        }
    // Heroes are added at their first report, up to kMaxOwnedHeroes; known ones are still updated
    // when the list is full.
    if (!isKnown && id > 0 && tower.usedCharacters.size() < kMaxOwnedHeroes)
        tower.usedCharacters.push_back({id, status});
}

int Player::GetTrialsTower_MyUsedCharacterDeadCount() const
{
    // -1 is a hero who hasn't been hurt yet.
    return static_cast<int>(std::count_if(tower.usedCharacters.begin(), tower.usedCharacters.end(),
        [](const auto& used) { return used.status.life == 0; }));
}

void Player::SetTrialsTower_MercenaryCharacterWithPlayerDataAndBattleStatus(
    const ST_MercenaryCharacterWithPlayerDataAndBattleStatus& record)
{
    tower.mercenary = record;
    terminate(tower.mercenary.ownerNickName);
}

void Player::SetTrialsTower_MercenaryCharacterBattleStatus(const ST_CharacterBattleStatus& status)
{
    // Owner and hero stay as recorded, since Can_TrialsTower_Attack compares them.
    tower.mercenary.status = status;
}

bool Player::SetTrialsTower_EnemyPlayerInfo(int floor, const ST_TrialsTower_EnemyPlayerInfo& record)
{
    if (!isFloor(floor))
        return false;
    ST_TrialsTower_EnemyPlayerInfo& enemy = tower.enemies[floor];
    enemy = record;
    terminate(enemy.player.nickName);
    terminate(enemy.guildName);
    // Only ever rises, so writing a lower floor again doesn't lower it.
    tower.highestFloor = std::max(tower.highestFloor, floor);
    return true;
}

bool Player::SetTrialsTower_EnemyCharacterStatus(int floor, int id, const ST_CharacterBattleStatus& status)
{
    if (!isFloor(floor) || id <= 0)
        return false;
    ST_TrialsTower_EnemyPlayerInfo& enemy = tower.enemies[floor];
    // The status belongs to the place where the id is found. Setting the last living enemy's life
    // to 0 here is what makes the floor count as cleared.
    for (int i = 0; i < kDeckSize; ++i)
        if (enemy.characters[i].id == id) {
            enemy.statuses[i] = status;
            return true;
        }
    return false;
}

void Player::setTrialsTowerInitInfo(int floor, int kind, int value)
{
    if (isFloor(floor))
        tower.initInfos[floor] = {kind, value};
}

int Player::getTrialsTowerInitInfo(int floor) const
{
    // The -1 tells a floor that doesn't exist from one with 0 repeats.
    return isFloor(floor) ? tower.initInfos[floor].value : -1;
}

void Player::SetTrialsTowerFixedInitCount(int difficulty, int count)
{
    // Difficulties 2 and 3 map to indexes 0 and 1; others and negative counts are ignored.
    if ((difficulty == 2 || difficulty == 3) && count >= 0)
        tower.fixedRewardInitCounts[difficulty - 2] = count;
}

int Player::GetTrialsTowerFixedInitCount(int difficulty) const
{
    return difficulty == 2 || difficulty == 3 ? tower.fixedRewardInitCounts[difficulty - 2] : -1;
}
