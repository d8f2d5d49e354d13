#pragma once

#include "data/InfoMgr.h"
#include "data/Records.h"
#include <map>
#include <span>
#include <vector>

// Units by item id: what a rule is going to spend. Lists are merged into one before anything is tested.
using ItemPlan = std::map<int, int>;

ItemPlan mergeItems(std::span<const ST_Item> stacks);

// The player's items. New stacks come first, those of the data load last.
// A stack moves when others come and go: keep its id, not its address.
class ItemMgr {
public:
    static constexpr int kMaxStacks = 512;
    static constexpr int kMaxCount = 9999;

    ItemMgr();
    virtual ~ItemMgr() = default;
    void init();
    void setInfos(std::shared_ptr<const CInfos> infos) { infos_ = std::move(infos); }

    int GetItemListCount() const { return static_cast<int>(stacks_.size()); }
    const ST_Item* GetItemList() const { return stacks_.data(); }
    ST_Item* GetItem(int id);
    const ST_Item* GetItem(int id) const;
    int GetItemCount(int id) const;
    bool HasItem(int id, std::int64_t count) const;
    bool hasStackFor(int id) const { return GetItem(id) || stacks_.size() < kMaxStacks; }

    int GetTicketItemUniqueNumber() const;
    int GetTicketItemUniqueNumber(int ticketType) const; // 5, 11 or 12
    int GetChangeableSoulStoneUniqueNumber() const;

    bool addItemData(const ST_Item& stack);
    void SetItemData(const ST_Item* stacks, int count);
    void SetItem(const ST_Item& stack, int id); // replaces the stack of that id, or appends it
    bool insertItemToFront(const ST_Item& stack);
    bool removeItemData(int id);
    int ChangeItemData(int id, std::int64_t delta); // what was changed; 0 refuses

    bool GetCompositePartsList(int id, int count, ItemPlan& parts) const;
    bool CanCompositeItem(int id, int& missingPartIndex, int& missingPartId) const;
    bool CanCompositeItem(int id) const;
    // Adds to the plan and the money; a refusal may leave both half filled.
    bool CanQuickCompositeItem(int id, int count, ItemPlan& parts, std::int64_t& money) const;
    bool CanQuickCompositeItem(int id, int count) const;
    // The same plan for a player who lacks some parts: those that can't be composed are listed instead.
    bool GetQuickComposite_NotEnoughItem(int id, int count, ItemPlan& used, ItemPlan& missing) const;

private:
    bool planComposite(int id, int count, ItemPlan& parts, std::int64_t& money, ItemPlan* missing, int depth = 0) const;
    void rebuildIndex();

    std::vector<ST_Item> stacks_;
    std::map<int, int> indexById_;
    std::shared_ptr<const CInfos> infos_;
};
