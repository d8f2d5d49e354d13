#pragma once

#include "data/InfoMgr.h"
#include "player/PlayerRecords.h"
#include <ctime>
#include <map>

// Clears of one daily quest type by one kind of deed.
enum E_DAILY_QUEST : std::uint8_t {
    QUEST_MAP = 1,
    QUEST_HERO_MAP = 2,
    QUEST_EQUIP_REINFORCEMENT = 3,
    QUEST_SKILL_LEVEL = 4,
    QUEST_TRIALS_TOWER = 5,
    QUEST_GAME_MONEY_CHARGE = 6,
    QUEST_SUMMON = 7,
    QUEST_PVP = 8,
    QUEST_SPECIAL_MAP_A = 9, // map kinds 2 and 3
    QUEST_SPECIAL_MAP_B = 10, // map kinds 4 to 6
    QUEST_GUILD_MERCENARY = 11,
    QUEST_GUILD_RAID = 12,
    QUEST_FOREST_ATTACK = 13,
    QUEST_NOON = 14,
    QUEST_EVENING = 15,
    QUEST_NIGHT = 16,
    QUEST_CRYSTAL_TICKET = 17,
    QUEST_VIP = 18,
    QUEST_PROVING_MAP = 19,
    QUEST_MORNING = 20,
    QUEST_STAMINA_CHARGE = 21,
};

// How far today's quests are. Player::DailyQuest_RewardReceive pays them out.
class CDailyQuestMgr {
public:
    void Init() { statuses_.clear(); }
    void setInfos(std::shared_ptr<const CInfos> infos) { infos_ = std::move(infos); }
    bool SCHEDULE_EACH_05_AM_A_DAY();

    void UpdateDailyQuestStatus(std::time_t now);
    bool CanIncreaseDailyQuestClearCount(int type, std::time_t now) const;
    // False when the quest is full already: most rules that count a deed don't care.
    bool IncreaseDailyQuestClearCount(int type, int count, std::time_t now);

    bool GetDailyQuest_RewardReceive(int type, std::time_t now, int vipLevel, bool isCrystalTicketActive,
        int& rewardedVipLevel, ST_Point& reward0, ST_Point& reward1, std::int64_t playerExp);
    void SetDailyQuestCompleteStatus(int type, std::time_t time, int vipLevel);

    const ST_DailyQuestStatus* GetDailyQuestStatus(int type) const;
    int GetDailyQuestClearCount(int type) const;
    void AddDailyQuestStatus(const ST_DailyQuestStatus& status);

private:
    bool isRewardDue(int type, int clearCount, std::time_t now, bool isCrystalTicketActive) const;

    std::map<int, ST_DailyQuestStatus> statuses_;
    std::shared_ptr<const CInfos> infos_;
};

// A reward of player experience is cut at the top level's limit, and turns into tower medals once that is reached.
// Other rewards stay as they are. False without the player-level table.
bool fitPlayerExpReward(const PlayerInfoMgr* levels, std::int64_t playerExp, ST_Point& reward);
