// Which items a stage can drop, in the order in which screens list them: junk, experience and reinforcement items
// first, soul stones last. Within a kind those come first that were met first.
#pragma once

#include <map>
#include <vector>

class ItemInfoMgr;

class DropList {
public:
    void meet(int itemId, int order) { orders_.try_emplace(itemId, order); }
    void place(int itemId, int order) { orders_[itemId] = order; } // even if it was met before
    std::vector<int> sorted(const ItemInfoMgr& items) const; // without items that no table knows

private:
    std::map<int, int> orders_;
};
