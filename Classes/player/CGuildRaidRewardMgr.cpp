/*
 * Keeps the guild's pool of raid items as a count for each item, and a queue of reservations for
 * each item. The two maps are independent: a reservation does not check that the item is in the
 * pool, and taking an item out of the pool leaves its queue alone. Each change to a reservation
 * first looks through all queues for the player, which is how one reservation for each member is
 * kept. Item number 0 stands for no reservation.
 */
#include "player/CGuildRaidRewardMgr.h"

#include "data/Lookup.h"

#include <limits>

void CGuildRaidRewardMgr::Init()
{
    InitGuildRaidRewardMap();
    InitGuildRaidOrderMap();
}

// Empties the pool and the queues but keeps the keys of orders_, so an item can have an empty
// queue.
void CGuildRaidRewardMgr::InitGuildRaidRewardMap()
{
    rewards_.clear();
    for (auto& [item, queue] : orders_)
        queue.clear();
}

bool CGuildRaidRewardMgr::AddRewardItem(int item, int count)
{
    if (item < 1 || count < 1)
        return false;
    // A new item starts at 0 here. The count is capped before the sum, so the sum cannot overflow
    // an int, and the total is capped again: 32760 held plus 100 gives 32767.
    int& held = rewards_[item];
    held = std::min<int>(held + std::min<int>(count, std::numeric_limits<std::int16_t>::max()),
        std::numeric_limits<std::int16_t>::max());
    return true;
}

bool CGuildRaidRewardMgr::InsertRewardItem(int item, int count)
{
    // Adds only an item that the pool does not hold yet; AddRewardItem alone would raise the
    // count.
    return !rewards_.contains(item) && AddRewardItem(item, count);
}

bool CGuildRaidRewardMgr::DeleteRewardItem(int item)
{
    const auto it = rewards_.find(item);
    if (it == rewards_.end())
        return false;
    // Takes one piece, not the whole stock. The entry goes when the last piece does, because
    // InsertRewardItem takes a present key to mean that the item is held.
    if (--it->second < 1)
        rewards_.erase(it);
    return true;
}

int CGuildRaidRewardMgr::GetItemCount(int item) const
{
    const int* count = entryOf(rewards_, item);
    return count ? *count : 0;
}

static auto findOrder(std::vector<ST_GuildRaidOrderInfo>& queue, std::int64_t player)
{
    return std::find_if(
        queue.begin(), queue.end(), [&](const auto& order) { return order.player.uniqueNumber == player; });
}

// Searches every queue, since orders_ is keyed by item and not by player. An id of 0 or below
// matches nothing.
int CGuildRaidRewardMgr::GetOrderedItem(std::int64_t player) const
{
    for (const auto& [item, queue] : orders_)
        for (const ST_GuildRaidOrderInfo& order : queue)
            if (player > 0 && order.player.uniqueNumber == player)
                return item;
    return 0;
}

void CGuildRaidRewardMgr::GetOrderedList(int item, std::vector<ST_GuildRaidOrderInfo>& out) const
{
    const auto* queue = entryOf(orders_, item);
    out = queue ? *queue : std::vector<ST_GuildRaidOrderInfo>{};
}

// Refuses a player who waits for any item, this one included; UpdateOrder removes the old
// reservation first for that reason.
bool CGuildRaidRewardMgr::InsertOrder(const ST_PlayerBasic& player, int item, std::time_t time)
{
    if (item <= 0 || !player.isValid() || GetOrderedItem(player.uniqueNumber) != 0)
        return false;
    auto& queue = orders_[item];
    queue.push_back({player, item, static_cast<std::int32_t>(time)});
    terminate(queue.back().player.nickName);
    return true;
}

bool CGuildRaidRewardMgr::UpdateOrder(const ST_PlayerBasic& player, int item, std::time_t time)
{
    if (item <= 0 || !player.isValid())
        return false;
    // Must be read before the deletion. Asking again for the same item cancels it: with item 7
    // reserved, 7 leaves nothing reserved, while 9 puts the player at the end of the queue for 9.
    const int ordered = GetOrderedItem(player.uniqueNumber);
    DeleteOrder(player.uniqueNumber);
    return ordered == item || InsertOrder(player, item, time);
}

bool CGuildRaidRewardMgr::DeleteOrder(std::int64_t player)
{
    const int item = GetOrderedItem(player);
    return item != 0 && DeleteOrder(item, player);
}

bool CGuildRaidRewardMgr::DeleteOrder(int item, std::int64_t player)
{
    // Item 0 means whichever item the player has reserved.
    if (item == 0) {
        while (DeleteOrder(player)) { }
        return false;
    }
    auto* queue = entryOf(orders_, item);
    const auto order = queue ? findOrder(*queue, player) : std::vector<ST_GuildRaidOrderInfo>::iterator{};
    if (!queue || order == queue->end())
        return false;
    queue->erase(order);
    return true;
}

bool CGuildRaidRewardMgr::SetPlayerBasic(const ST_PlayerBasic& player)
{
    const int item = GetOrderedItem(player.uniqueNumber);
    if (item == 0)
        return false;
    // A record without a level does not overwrite the stored one, yet the call still succeeds
    // because the reservation exists.
    if (player.level > 0)
        findOrder(orders_[item], player.uniqueNumber)->player = player;
    return true;
}
