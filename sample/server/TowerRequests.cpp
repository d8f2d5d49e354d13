// The trials tower: fifteen floors, each held by another player's team.
#include "Families.h"

#include "Guilds.h"
#include "Mail.h"
#include "data/TrialsTowerInfoMgr.h"

namespace server {
namespace {

// Status of a hero who hasn't fought yet: life -1 stands for full, as kFullLife does in the wars,
// while 0 is dead.
constexpr ST_CharacterBattleStatus kUntouched{-1, 0, -1};

const CTrialsTowerInfoMgr& tables()
{
    return *CInfoMgr::GetInstance()->GetLastInfos()->trialsTower;
}

// Counts from floor 0 and stops at the first one that isn't both cleared and rewarded. With floors
// 0 to 4 beaten and receivedRewards at 4 the result is 4, as floor 4 still waits for its reward.
int clearedFloors(const Player& player)
{
    int floor = 0;
    while (floor < kTowerFloors && player.IsTrialsTowerStepCleared(floor) && player.tower.receivedRewards > floor)
        ++floor;
    return floor;
}

// The higher the floor, the stronger its holder.
void fillFloor(const Request& r, int floor)
{
    // Strangers with lower numbers are stronger, so each floor goes down by two, and chance takes
    // one more off. If nearLevel() gives 500, floor 10 is held by 480 or 479. The clamp keeps the
    // upper floors of a beginner from going below number 1.
    const std::int64_t weakest = Strangers::nearLevel(r.player.purse.level * 2 / 3);
    const std::int64_t number = std::clamp<std::int64_t>(weakest - floor * 2 - lrand48() % 2, 1, Strangers::kCount);
    const Stranger& stranger = r.world.strangers.get(number);
    ST_TrialsTower_EnemyPlayerInfo info;
    info.player = stranger.basic;
    std::copy(stranger.heroes.begin(), stranger.heroes.end(), info.characters);
    std::fill(std::begin(info.statuses), std::end(info.statuses), kUntouched);
    r.player.SetTrialsTower_EnemyPlayerInfo(floor, info);
}

void rollFixedRewards(PlayerTower& tower)
{
    // The place is the difficulty less two, and takeReward() and renewFixedReward() count on that.
    // Difficulty 1 has no fixed reward.
    for (const int difficulty : {2, 3})
        tables().GetTrialsTowerFixedRewardInfo(difficulty, &tower.rewards[static_cast<std::size_t>(difficulty - 2)]);
}

void showTower(const Request& r)
{
    PlayerTower& tower = r.player.tower;
    if (tower.rewards[0].type == POINT_NONE)
        rollFixedRewards(tower); // they are part of the choice
    const int cleared = clearedFloors(r.player);
    PacketWriter status = r.result(1);
    status.u8(static_cast<std::uint8_t>(tower.reinitCount)).u8(r.save.towerLevel);
    // With all floors cleared there is no next one to point at, so the first byte stays at 14
    // while the second says 15.
    status.u8(static_cast<std::uint8_t>(std::min(cleared, kTowerFloors - 1))).u8(static_cast<std::uint8_t>(cleared));
    for (const int count : tower.fixedRewardInitCounts)
        status.i16(static_cast<std::int16_t>(count));
    status.put(tower.rewards).u16(static_cast<std::uint16_t>(tower.usedCharacters.size())).put(tower.mercenary);
    status.raw(tower.usedCharacters.data(), tower.usedCharacters.size() * sizeof tower.usedCharacters[0]);
    r.send(162, status);
    // The enemies are drawn in chooseLevel(), so before a difficulty is chosen there are no floors
    // to show.
    if (r.save.towerLevel == 0)
        return;
    // Fifteen floors make five packets. This number must divide kTowerFloors, or the last packet
    // would read past the enemies.
    constexpr int perPacket = 3;
    for (int first = 0; first < kTowerFloors; first += perPacket) {
        PacketWriter floors;
        floors.u8(perPacket);
        for (int i = 0; i < perPacket; ++i)
            floors.u8(static_cast<std::uint8_t>(first + i));
        for (int i = 0; i < perPacket; ++i)
            floors.put(tower.enemies[static_cast<std::size_t>(first + i)]);
        r.send(163, floors);
    }
    r.send(164);
}

void chooseLevel(const Request& r)
{
    const std::uint8_t level = r.in.u8(16);
    // A difficulty can be set only while it is 0, so it stays with its enemies until beginAgain()
    // puts it back to 0.
    if (r.save.towerLevel != 0 || level < 1 || level > CTrialsTowerInfoMgr::kDifficulties)
        return r.refuse();
    r.save.towerLevel = level;
    for (int floor = 0; floor < kTowerFloors; ++floor)
        fillFloor(r, floor);
    r.replyIf(true);
}

void beginAgain(const Request& r)
{
    const bool isAllowed = r.player.Can_TrialsTower_Init();
    if (isAllowed) {
        r.player.InitTrialsTowerInfo(true);
        r.save.towerLevel = 0;
    }
    r.replyIf(isAllowed);
}

void hire(const Request& r)
{
    const auto mercenary = hireMercenary(r.world, r.player, r.in.i64(16), r.in.i32(24), MERCENARY_TOWER);
    if (mercenary)
        r.player.SetTrialsTower_MercenaryCharacterWithPlayerDataAndBattleStatus(*mercenary);
    r.replyIf(mercenary.has_value());
}

void finishBattle(const Request& r)
{
    const int floor = r.in.u8(16);
    const bool isWin = r.in.u8(17) != 0;
    if (!r.player.Can_TrialsTower_Attack(r.save.towerLevel, floor, 0, 0))
        return r.refuse();
    const auto own = r.in.at<HeroIds>(18);
    const auto enemies = r.in.at<HeroIds>(88);
    // Without a mercenary the place is kDeckSize, which the loop below never reaches, so each slot
    // is then taken for the player's own hero.
    const std::size_t hiredPlace = r.in.i64(158) > 0 ? r.in.u8(166) : kDeckSize;
    for (std::size_t i = 0; i < kDeckSize; ++i) {
        const auto ownStatus = r.in.at<ST_CharacterBattleStatus>(38 + i * sizeof(ST_CharacterBattleStatus));
        auto enemyStatus = r.in.at<ST_CharacterBattleStatus>(108 + i * sizeof(ST_CharacterBattleStatus));
        // A win counts as all enemies dead, whatever life the client reported for them.
        if (isWin)
            enemyStatus.life = 0;
        if (i == hiredPlace)
            r.player.SetTrialsTower_MercenaryCharacterBattleStatus(ownStatus);
        else if (r.player.HasCharacter(own[i]))
            r.player.SetTrialsTower_MyUsedCharacterStatus(own[i], ownStatus);
        r.player.SetTrialsTower_EnemyCharacterStatus(floor, enemies[i], enemyStatus);
    }
    const std::int16_t exp = isWin ? tables().GetTrialsTowerRewardPlayerExp(floor) : std::int16_t{0};
    int added = 0;
    if (exp > 0)
        r.player.AddPlayerExp(exp, added);
    // A lost battle counts for the daily quest too; experience comes only with a win.
    r.player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_TRIALS_TOWER, 1, Player::getCurrentTimeT());
    r.reply(r.result(1).i16(exp));
}

void takeReward(const Request& r)
{
    const int floor = r.in.u8(16);
    std::int32_t money = 0;
    ST_Point reward;
    std::uint16_t medals = 0;
    int receivedMoney = 0;
    ST_Point received;
    int receivedMedals = 0;
    // The order matters: first the right to the reward, then the tables fill money, reward and
    // medals, and only then are these handed over. A step that fails stops the ones after it.
    const bool isDone = r.player.Can_TrialsTower_RewardReceive(floor)
        && tables().GetTrialsTowerRewardInfo(floor, r.save.towerLevel, static_cast<std::int16_t>(r.player.purse.level),
            false, 1, money, &reward, medals, 1, false)
        && r.player.TrialsTower_RewardReceive_Common(money, reward, medals, receivedMoney, received, receivedMedals);
    // Floors count from 0, so the top is 14. Difficulty 2 takes rewards[0] and 3 takes rewards[1].
    if (isDone && floor == kTowerFloors - 1 && r.save.towerLevel >= 2) {
        const ST_Point top = r.player.tower.rewards[r.save.towerLevel - 2U];
        sendGift(r.save, GIFT_WITH_TEXT, 0, {top}, "The top of the Trials Tower");
    }
    r.reply(r.result(isDone).i32(money).put(reward).u16(medals));
}

void repeatReward(const Request& r)
{
    const int floor = r.in.u8(16);
    std::int32_t money = 0;
    ST_Point reward;
    std::uint16_t medals = 0;
    int receivedMoney = 0;
    ST_Point received;
    // A negative count is taken as no repeats yet. The count is raised only once the reward has
    // been given, so a failed try doesn't change the price of the next one.
    const int repeats = std::max(r.player.getTrialsTowerInitInfo(floor), 0);
    const ST_Point cost{POINT_CRYSTAL, tables().GetTrialsTowerRewardRepeatPriceInfo(floor, repeats), 0};
    // Only a floor whose first reward was taken can be repeated, and a price of zero or less means
    // that it isn't for sale.
    const bool isDone = floor < r.player.tower.receivedRewards && cost.value > 0
        && tables().GetTrialsTowerRepeatRewardInfo(floor, r.save.towerLevel,
            static_cast<std::int16_t>(r.player.purse.level), false, money, &reward, medals, 1, 1)
        && r.player.TrialsTower_RewardRepeatReceive_Common(money, reward, receivedMoney, received, cost, medals);
    if (isDone)
        r.player.setTrialsTowerInitInfo(floor, 1, repeats + 1);
    r.reply(r.result(isDone).i32(money).put(reward).zeros(10).i32(medals));
}

void renewFixedReward(const Request& r)
{
    const std::uint8_t level = r.in.u8(16);
    const int count = r.player.GetTrialsTowerFixedInitCount(level);
    // The price is that of the coming renewal: after two of them it asks for the third. Paying
    // stands last, so a negative count refuses the request before crystals are touched.
    if (count < 0 || !r.player.pay(POINT_CRYSTAL, tables().GetTrialsTowerFixedRewardInitPrice(count + 1)))
        return r.refuse();
    r.player.SetTrialsTowerFixedInitCount(level, count + 1);
    ST_Point& reward = r.player.tower.rewards[level - 2U];
    tables().GetTrialsTowerFixedRewardInfo(level, &reward);
    r.reply(r.result(1).u8(level).put(reward));
}

void exchangeEnemy(const Request& r)
{
    const int floor = r.in.u8(16);
    const bool isOpen = floor < kTowerFloors && r.save.towerLevel != 0 && !r.player.IsTrialsTowerStepCleared(floor);
    if (!isOpen || !r.player.pay(POINT_CRYSTAL, tables().GetTrialsTowerDeckInitPriceInfo(floor)))
        return r.refuse();
    // The new holder is drawn by the same rule as the first, but from the player's present level,
    // and comes with full life. Chance may bring the same stranger again.
    fillFloor(r, floor);
    r.reply(r.result(1).zeros(9).put(r.player.tower.enemies[static_cast<std::size_t>(floor)]));
}

constexpr RequestRow kRows[] = {
    {request::LoadTower, reply::TowerOwnHeroes, showTower},
    {request::BeginTowerAnew, reply::TowerBegunAnew, beginAgain},
    {request::HireForTower, reply::TowerEntered, hire},
    {request::EndTowerBattle, reply::TowerFought, finishBattle},
    {request::RewardTower, reply::TowerRewarded, takeReward},
    {request::SetTowerDifficulty, reply::TowerDifficultySet, chooseLevel},
    {request::RenewTowerReward, reply::TowerRewardRenewed, renewFixedReward},
    {request::RewardTowerRepeatedly, reply::TowerRepeatRewarded, repeatReward},
    {request::ChangeTowerEnemy, reply::TowerEnemyChanged, exchangeEnemy},
};

}

RequestRows towerRequests()
{
    return kRows;
}

}
