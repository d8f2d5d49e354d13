/*
 * Holds a guild's raid items and the reservations on them, with reads handed out as const
 * references or copies so that changes pass through the checks of the methods.
 */
#pragma once

#include "player/GuildRecords.h"
#include <ctime>
#include <map>
#include <vector>

// The raid items that wait in the guild's pool, and who has reserved which. A member holds one reservation at most.
class CGuildRaidRewardMgr {
public:
    void Init();
    void InitGuildRaidRewardMap();
    void InitGuildRaidOrderMap() { orders_.clear(); }

    bool AddRewardItem(int item, int count);
    bool InsertRewardItem(int item, int count);
    bool DeleteRewardItem(int item);
    int GetItemCount(int item) const;
    const std::map<int, int>& rewards() const { return rewards_; }

    const std::map<int, std::vector<ST_GuildRaidOrderInfo>>& orders() const { return orders_; }
    int GetOrderedItem(std::int64_t player) const;
    void GetOrderedList(int item, std::vector<ST_GuildRaidOrderInfo>& out) const;
    bool InsertOrder(const ST_PlayerBasic& player, int item, std::time_t time);
    bool UpdateOrder(const ST_PlayerBasic& player, int item, std::time_t time);
    bool DeleteOrder(std::int64_t player);
    bool DeleteOrder(int item, std::int64_t player);
    bool SetPlayerBasic(const ST_PlayerBasic& player);

private:
    // Item to count, from 1 to 32767; an item without stock has no entry.
    std::map<int, int> rewards_;
    // Item to reservations in order of arrival; a queue can be empty while its key remains.
    std::map<int, std::vector<ST_GuildRaidOrderInfo>> orders_;
};
