#pragma once

#include "data/Records.h"

#include <cstdint>
#include <map>

#pragma pack(push, 1)

struct ST_DailyQuestInfo {
    char cstrDailyQuestTitle[64] = {};
    char cstrDailyQuestDescription[128] = {};
    std::uint8_t ucDailyQuestType = 0;
    std::uint8_t ucDailyQuestClearCount = 0;
    ST_Point rewards[2];
    std::int16_t ssLimitLevel = 0;

    // Null when the quest has no such reward.
    const ST_Point* GetDailyQuestReward_Point(int index) const;
};
static_assert(sizeof(ST_DailyQuestInfo) == 214);

#pragma pack(pop)

class CDailyQuestInfoMgr {
public:
    // The quest whose first reward is what the daily crystal ticket pays, and the daily reward of VIPs.
    static constexpr std::uint8_t kCrystalTicketQuest = 17;
    static constexpr std::uint8_t kVIPQuest = 18;

    bool load(const char* file);

    const ST_DailyQuestInfo* GetDailyQuestInfo(std::uint8_t type) const;
    const std::map<std::uint8_t, ST_DailyQuestInfo>& GetDailyQuestInfoMap() const { return m_quests; }
    const ST_Point* GetDailyCrystalTicket_RewardPoint() const;

private:
    std::map<std::uint8_t, ST_DailyQuestInfo> m_quests;
};
