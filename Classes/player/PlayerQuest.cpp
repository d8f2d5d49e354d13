/*
 * Decides whether quests, missions, mail gifts and similar claims may be paid out, and pays them.
 * A typical claim looks up its table row, tests the condition against the player's state, checks
 * that the rewards fit, grants them and then records the claim. Mission tests read live state such
 * as hero counts, level and cleared maps, or a stored counter that the update methods raise. Some
 * const methods just report a reward and leave the granting to their caller.
 */
#include "data/DefineInformation.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "player/Player.h"

constexpr int kMissionHeroMap = 6;

// A quest or mission may have only one reward; the table fills the place of the other with anything.
static bool isEmpty(const ST_Point& reward)
{
    return reward.type == POINT_NONE || reward.value <= 0;
}

static bool canGrantReward(const Player& player, const ST_Point& reward)
{
    // An empty place passes, so a quest with one reward isn't refused because of the other.
    return isEmpty(reward) || player.canGrant(reward.type, reward.value, reward.param);
}

static void grantReward(Player& player, const ST_Point& reward)
{
    if (!isEmpty(reward))
        player.grantUpToCap(reward.type, reward.value, reward.param);
}

bool Player::DailyQuest_RewardReceive(int type, int& rewardedVipLevel, ST_Point& reward0, ST_Point& reward1)
{
    const std::time_t now = getCurrentTimeT();
    // Both rewards are checked before either is granted, so a refusal of the second doesn't leave
    // the first paid out. One reading of the time serves the check and the completion mark.
    if (!dailyQuests_.GetDailyQuest_RewardReceive(
            type, now, GetVIPLevel(), now < purchases.dailyCrystal.end, rewardedVipLevel, reward0, reward1, purse.exp)
        || !canGrantReward(*this, reward0) || !canGrantReward(*this, reward1))
        return false;
    grantReward(*this, reward0);
    grantReward(*this, reward1);
    dailyQuests_.SetDailyQuestCompleteStatus(type, now, rewardedVipLevel);
    return true;
}

// The quests that a clear counts for, by map kind.
struct MapQuestRow {
    int mapType;
    // Places left out of the table are 0, and the counting loop skips them.
    int quests[2];
};

static constexpr MapQuestRow kMapQuests[] = {
    {CMapInfo::TYPE_STORY, {QUEST_MAP}},
    {CMapInfo::TYPE_STORY_DIFFICULTY1, {QUEST_MAP}},
    {CMapInfo::TYPE_STORY_DIFFICULTY2, {QUEST_MAP}},
    {CMapInfo::TYPE_HERO, {QUEST_MAP, QUEST_HERO_MAP}},
    {2, {QUEST_SPECIAL_MAP_A}},
    {3, {QUEST_SPECIAL_MAP_A}},
    {4, {QUEST_SPECIAL_MAP_B}},
    {5, {QUEST_SPECIAL_MAP_B}},
    {6, {QUEST_SPECIAL_MAP_B}},
    {CMapInfo::TYPE_PROVE, {QUEST_PROVING_MAP}},
    {CMapInfo::TYPE_FOOD, {}},
};

// Clearing a hero map three times adds 3 to both of its quests. A food map returns true without
// counting anything, because it has a row with no quests; an unknown map or a type without a row
// returns false.
bool Player::DailyQuest_UpdateStatus_MapClear(int mapId, int count)
{
    const CMapInfo* map = GetMapInfoMgr() ? GetMapInfoMgr()->findMapInfo(mapId) : nullptr;
    const auto* row = std::find_if(std::begin(kMapQuests), std::end(kMapQuests),
        [&](const MapQuestRow& r) { return map && r.mapType == map->getType(); });
    if (row == std::end(kMapQuests))
        return false;
    for (const int quest : row->quests)
        if (quest != 0)
            dailyQuests_.IncreaseDailyQuestClearCount(quest, count, getCurrentTimeT());
    return true;
}

// current is written even when the condition isn't met, so a caller can show progress; null skips
// it.
static bool reaches(int value, int condition, int* current)
{
    if (current)
        *current = value;
    return value >= condition;
}

bool Player::Get_checkGetCharacterMission(int count, int* current) const
{
    return reaches(characters_.GetCharacterCount(), count, current);
}

bool Player::Get_CheckReinforcementCharacterMission(int rank, int count, int* current) const
{
    return reaches(characters_.GetReinforcementRankCharacterCount(rank), count, current);
}

bool Player::Get_CheckEvolutionCharacterMission(int star, int count, int* current) const
{
    return reaches(characters_.GetEvolutionCharacterCount(star), count, current);
}

bool Player::Get_CheckPlayerLevelUpMission(int playerLevel, int* current) const
{
    return reaches(purse.level, playerLevel, current);
}

bool Player::Get_CheckClearMapMission(int mapId) const
{
    return mapProgress_.findMapClearInfo(mapId) != nullptr;
}

// The meaning of the condition changes with the type: a number of heroes, a player level, a map id
// or a counter to reach. For kMissionHeroMapRetry the condition names the map, so the number of
// clears stands in ucMissionClearParam instead. Types without a case of their own are tested as
// evolution missions.
static bool isMissionDone(const Player& player, const ST_MissionInfo& info, int type, int counter)
{
    const int condition = info.slMissionClearCondition;
    switch (type) {
    case 1:
        return player.Get_checkGetCharacterMission(condition);
    case 2:
        return player.Get_CheckReinforcementCharacterMission(info.ucMissionClearParam, condition);
    case 3:
    case 4:
        return player.Get_CheckPlayerLevelUpMission(condition);
    case 5:
    case kMissionHeroMap:
    case 13:
    case 14:
        return player.Get_CheckClearMapMission(condition);
    case kMissionEquipReinforcement:
        return counter >= condition;
    case kMissionHeroMapRetry:
        return counter >= info.ucMissionClearParam;
    default:
        return player.Get_CheckEvolutionCharacterMission(info.ucMissionClearParam, condition);
    }
}

static const ST_MissionInfo* findMission(const CMissionInfoMgr* missions, int type, int index)
{
    return missions && type >= 1 && type <= 16
        ? missions->GetMissionInfo(static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(index))
        : nullptr;
}

// Grants nothing. A place without a positive value stays as Init left it, and both places go
// through fitPlayerExpReward, which can refuse the whole claim.
bool Player::Get_Mission_RewardReceive(int type, int index, int counter, ST_Point& reward0, ST_Point& reward1) const
{
    reward0.Init();
    reward1.Init();
    const ST_MissionInfo* info = findMission(GetMissionInfoMgr(), type, index);
    if (!info || !isMissionDone(*this, *info, type, counter))
        return false;
    ST_Point* const outs[] = {&reward0, &reward1};
    for (int i = 0; i < 2; ++i) {
        if (info->rewards[i].value > 0)
            outs[i]->Set(info->rewards[i]);
        if (!fitPlayerExpReward(GetPlayerInfoMgr(), purse.exp, *outs[i]))
            return false;
    }
    return true;
}

bool Player::Mission_RewardReceive(int type, ST_Point& reward0, ST_Point& reward1)
{
    if (!Get_Mission_RewardReceive(
            type, missions_.GetCurrentMissionIndex(type), missions_.GetMissionClearCount(type), reward0, reward1)
        || !canGrantReward(*this, reward0) || !canGrantReward(*this, reward1))
        return false;
    grantReward(*this, reward0);
    grantReward(*this, reward1);
    // Marked complete only after the checks have passed, so a refused claim can be tried again.
    missions_.Set_Mission_CompleteStatus(type);
    return true;
}

// A chain that has come to its end has passed every map.
bool Player::HasHeroMapMissionPassed(int mapId) const
{
    if (!missions_.GetMissionStatus(kMissionHeroMap))
        return false;
    const int index = missions_.GetCurrentMissionIndex(kMissionHeroMap);
    const auto* next = findMission(GetMissionInfoMgr(), kMissionHeroMap, index);
    // Hero maps are passed in order of id: if the next mission asks for map 610, then 609 has been
    // passed and 610 hasn't. Without a next row, an index of 0 means that nothing has been passed.
    return next ? mapId < next->slMissionClearCondition : index > 0;
}

// Counts for a map that is asked to be cleared once more after the chain of hero maps has passed it.
void Player::Mission_UpdateStatus_HeroMap_RetryClear(int mapId, int count)
{
    const CMapInfo* map = GetMapInfoMgr() ? GetMapInfoMgr()->findMapInfo(mapId) : nullptr;
    const auto* retry =
        findMission(GetMissionInfoMgr(), kMissionHeroMapRetry, missions_.GetCurrentMissionIndex(kMissionHeroMapRetry));
    if (!map || map->getType() != CMapInfo::TYPE_HERO || !retry || retry->slMissionClearCondition != mapId
        || !HasHeroMapMissionPassed(mapId))
        return;
    // IncreaseMissionClearCount takes no amount, so it is called once per clear; a count of 0 or
    // less adds nothing.
    for (int i = 0; i < count; ++i)
        missions_.IncreaseMissionClearCount(kMissionHeroMapRetry);
}

bool Player::CanReceiveLevelUpMissionReward(ST_Point& reward) const
{
    reward.Init();
    // levelUpMission counts from 1 and the lookup from 0, so a value of 3 reads entry 2.
    const auto* info =
        GetMissionInfoMgr() ? GetMissionInfoMgr()->GetLevelUpMissionRewardInfo(purchases.levelUpMission - 1) : nullptr;
    if (!info || info->ssReceiveLevel > purse.level)
        return false;
    reward = info->reward;
    int receivable = 0;
    return CanReceivePoint(reward.type, reward.value, reward.param, receivable, false);
}

bool Player::ReceiveLevelUpMissionReward(ST_Point& received)
{
    ST_Point reward;
    if (!CanReceiveLevelUpMissionReward(reward)
        || !ChangePoint(reward.type, reward.value, reward.param, received, false))
        return false;
    // Advances only after the points have been changed, so a failed claim stays open and a paid
    // one moves on to the next reward.
    ++purchases.levelUpMission;
    return true;
}

int Player::MailBox_GiftReceive(std::int64_t id, std::array<ST_Point, 5>& received, int& count, int& kind)
{
    enum { REFUSED, OK, EXPIRED };

    count = kind = 0;
    const ST_MailBoxGift* found = mailBox_.GetMailBoxGift(id);
    if (id <= 0 || !found || found->isReceived)
        return REFUSED;
    // A copy, so that the loop and kind don't depend on the mailbox entry while points are being
    // applied.
    const ST_MailBoxGift gift = *found;
    // An expiry of 0 means no limit, and a gift that expires this very second is still accepted.
    if (gift.expiryTime > 0 && gift.expiryTime < getCurrentTimeT())
        return EXPIRED;
    for (int i = 0; i < std::min<int>(gift.pointCount, static_cast<int>(received.size())); ++i) {
        ST_Point applied;
        // Points that can't be applied leave no gap: if the second of three fails, received holds
        // two entries and count is 2. Entries from count onwards aren't written.
        if (ChangePoint(gift.points[i].type, gift.points[i].value, gift.points[i].param, applied, true))
            received[static_cast<std::size_t>(count++)] = applied;
    }
    kind = gift.kind;
    return mailBox_.DeleteGift(id) ? OK : REFUSED;
}

void Player::HistoricalArchive_SetInitLevel()
{
    if (infos_)
        historicalArchive_.SetInitLevel();
}

// Looks the rewards up without granting them; an unknown type or level gives three default points
// and false.
bool Player::HistoricalArchive_RewardReceive(int type, int level, std::array<ST_Point, 3>& rewards) const
{
    const auto* info = GetHistoricalArchiveInfoMgr() ? GetHistoricalArchiveInfoMgr()->GetHistoricalArchiveInfo(
                           static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(level))
                                                     : nullptr;
    rewards = info ? info->reward : std::array<ST_Point, 3>{};
    return info != nullptr;
}

bool Player::CanReceiveTodayConnectRequestReward(int count, int& granted) const
{
    granted = 0;
    const CDefineInformation* define = GetDefineInformation();
    if (!define || attendance.connectRequestRewards >= define->max_daily_connectrequest_receive_count)
        return false;
    // With a limit of 10 and 8 already taken, a request for 5 is cut to 2; a negative request
    // becomes 0 and is refused.
    granted =
        std::max(0, std::min(count, define->max_daily_connectrequest_receive_count - attendance.connectRequestRewards));
    int receivable = 0;
    return granted > 0
        && CanReceivePoint(define->daily_connectrequest_receive_type, define->daily_connectrequest_receive_value,
            define->daily_connectrequest_receive_param, receivable, true);
}

bool Player::ReceiveTodayConnectRequestReward(int count)
{
    int granted = 0;
    if (!CanReceiveTodayConnectRequestReward(count, granted))
        return false;
    attendance.connectRequestRewards += granted;
    // The successful check has already shown that the definition isn't null. Widening to 64 bits
    // before multiplying keeps the product from overflowing an int.
    const CDefineInformation& define = *GetDefineInformation();
    return grantUpToCap(define.daily_connectrequest_receive_type,
        std::int64_t{define.daily_connectrequest_receive_value} * granted, define.daily_connectrequest_receive_param);
}
