/*
 * Holds the player's item stacks in display order and plans what can be composed from them. An
 * index maps each id to its position in the vector; since inserting and erasing shift positions,
 * these operations rebuild it. Counts normally change through ChangeItemData, which creates,
 * adjusts or removes a stack. The composing checks only read the stacks: they collect the needed
 * units in an ItemPlan and the fee in money, and leave it to the caller to spend them.
 */
#include "player/ItemMgr.h"

#include "data/ItemInfoMgr.h"

// Recipes nest three or four deep; one that contains itself ends here.
constexpr int kMaxRecipeDepth = 16;

ItemPlan mergeItems(std::span<const ST_Item> stacks)
{
    ItemPlan plan;
    for (const ST_Item& stack : stacks)
        plan[int{stack.itemId}] += stack.count;
    return plan;
}

ItemMgr::ItemMgr()
{
    // Additions are refused beyond kMaxStacks, so the vector never has to reallocate. A pointer
    // from GetItem can still come to show another stack after an insertion at the front or a
    // removal.
    stacks_.reserve(kMaxStacks);
}

void ItemMgr::init()
{
    stacks_.clear();
    indexById_.clear();
}

ST_Item* ItemMgr::GetItem(int id)
{
    const auto it = id > 0 ? indexById_.find(id) : indexById_.end();
    return it == indexById_.end() ? nullptr : &stacks_[it->second];
}

const ST_Item* ItemMgr::GetItem(int id) const
{
    return const_cast<ItemMgr*>(this)->GetItem(id);
}

int ItemMgr::GetItemCount(int id) const
{
    const ST_Item* stack = GetItem(id);
    return stack ? stack->count : 0;
}

bool ItemMgr::HasItem(int id, std::int64_t count) const
{
    // Asking for 0 or fewer units is answered with false, even for an item that is held.
    return count > 0 && GetItemCount(id) >= count;
}

int ItemMgr::GetTicketItemUniqueNumber() const
{
    return infos_ ? infos_->items->GetTicketItemUniqueNumber(ITEM_TICKET) : 0;
}

int ItemMgr::GetTicketItemUniqueNumber(int ticketType) const
{
    return infos_ ? infos_->items->GetTicketItemUniqueNumber(static_cast<std::uint8_t>(ticketType)) : 0;
}

int ItemMgr::GetChangeableSoulStoneUniqueNumber() const
{
    return infos_ ? infos_->items->GetChangeableSoulStoneUniqueNumber() : 0;
}

bool ItemMgr::addItemData(const ST_Item& stack)
{
    if (stack.itemId < 1 || stack.count < 1 || stacks_.size() >= kMaxStacks)
        return false;
    stacks_.push_back(stack);
    rebuildIndex();
    return true;
}

void ItemMgr::SetItemData(const ST_Item* stacks, int count)
{
    // All or nothing: if the whole batch does not fit, no stack is taken. The batch is appended to
    // what is already there.
    if (!stacks || count < 1 || stacks_.size() + count > kMaxStacks)
        return;
    stacks_.insert(stacks_.end(), stacks, stacks + count);
    rebuildIndex();
}

void ItemMgr::SetItem(const ST_Item& stack, int id)
{
    if (ST_Item* held = GetItem(id))
        *held = stack;
    else
        addItemData(stack);
}

bool ItemMgr::insertItemToFront(const ST_Item& stack)
{
    if (stack.itemId < 1 || stack.count < 1 || stacks_.size() >= kMaxStacks)
        return false;
    stacks_.insert(stacks_.begin(), stack);
    rebuildIndex();
    return true;
}

bool ItemMgr::removeItemData(int id)
{
    const auto it = std::find_if(stacks_.begin(), stacks_.end(), [&](const ST_Item& s) { return s.itemId == id; });
    if (it == stacks_.end())
        return false;
    stacks_.erase(it);
    rebuildIndex();
    return true;
}

void ItemMgr::rebuildIndex()
{
    indexById_.clear();
    // emplace keeps the first entry, so of two stacks with one id the front one is found.
    // removeItemData also takes the front one.
    for (std::size_t i = 0; i < stacks_.size(); ++i)
        indexById_.emplace(int{stacks_[i].itemId}, static_cast<int>(i));
}

// Returns the change really made, and 0 if refused. With 5 held, -5 removes the stack and returns
// -5, while -6 changes nothing. A gain past kMaxCount is cut, and only the part that fitted is
// returned.
int ItemMgr::ChangeItemData(int id, std::int64_t delta)
{
    if (id <= 0 || delta == 0 || delta > kMaxCount)
        return 0;
    ST_Item* stack = GetItem(id);
    if (!stack) {
        const bool isAdded = delta > 0 && insertItemToFront({id, static_cast<std::int16_t>(delta)});
        return isAdded ? static_cast<int>(delta) : 0;
    }
    const int old = stack->count;
    if (old + delta < 0)
        return 0;
    if (old + delta == 0) {
        removeItemData(id);
        return static_cast<int>(delta);
    }
    stack->count = static_cast<std::int16_t>(std::min<std::int64_t>(old + delta, kMaxCount));
    return stack->count - old;
}

bool ItemMgr::GetCompositePartsList(int id, int count, ItemPlan& parts) const
{
    const ST_ItemInfo* item = infos_ ? infos_->items->GetItemInfo(id) : nullptr;
    if (count <= 0 || !item || item->ucPartCount == 0)
        return false;
    // Adds to whatever parts already holds; a part listed twice, with 2 and 3, ends up as 5 per
    // composed item.
    for (int i = 0; i < item->ucPartCount; ++i)
        parts[item->slItemUniqueNumberPart[i]] += count * item->partCounts[i];
    return true;
}

bool ItemMgr::CanCompositeItem(int id, int& missingPartIndex, int& missingPartId) const
{
    missingPartIndex = missingPartId = 0;
    ItemPlan parts;
    if (!GetCompositePartsList(id, 1, parts))
        return false;
    const ST_ItemInfo& item = *infos_->items->GetItemInfo(id);
    for (int i = 0; i < item.ucPartCount; ++i) {
        const int part = item.slItemUniqueNumberPart[i];
        // Compares with the merged need, so a part listed twice must cover both entries together.
        // If there is no recipe, missingPartId stays 0, which tells that case from a lacking part
        // at index 0.
        if (GetItemCount(part) < parts[part]) {
            missingPartIndex = i;
            missingPartId = part;
            return false;
        }
    }
    return true;
}

bool ItemMgr::CanCompositeItem(int id) const
{
    int index = 0;
    int part = 0;
    return CanCompositeItem(id, index, part);
}

// parts and money are added to, not reset, so start with an empty plan and 0. After false they may
// hold the results of the steps done before the failure.
bool ItemMgr::CanQuickCompositeItem(int id, int count, ItemPlan& parts, std::int64_t& money) const
{
    return planComposite(id, count, parts, money, nullptr);
}

bool ItemMgr::CanQuickCompositeItem(int id, int count) const
{
    ItemPlan parts;
    std::int64_t money = 0;
    return CanQuickCompositeItem(id, count, parts, money);
}

// True means that the recipe could be worked through, not that the items suffice; that is so only
// if missing stays empty.
bool ItemMgr::GetQuickComposite_NotEnoughItem(int id, int count, ItemPlan& used, ItemPlan& missing) const
{
    std::int64_t money = 0;
    return planComposite(id, count, used, money, &missing);
}

static int plannedUnits(const ItemPlan& plan, int id)
{
    const auto it = plan.find(id);
    return it == plan.end() ? 0 : it->second;
}

// Held units are planned first, only the shortfall is composed from its own parts. The plan is shared by the whole
// recipe, so no unit is counted twice.
bool ItemMgr::planComposite(int id, int count, ItemPlan& plan, std::int64_t& money, ItemPlan* missing, int depth) const
{
    ItemPlan parts;
    if (count > kMaxCount || depth > kMaxRecipeDepth || !GetCompositePartsList(id, count, parts))
        return false;
    for (auto [part, required] : parts) {
        // With 5 required, 3 held and 1 already planned, the shortfall is 3. The other 2 are
        // planned below, which brings the plan to the 3 held.
        const int shortfall = required + plannedUnits(plan, part) - GetItemCount(part);
        if (shortfall > 0) {
            const bool isComposite = infos_->items->GetItemInfo(part)->ucPartCount > 0;
            // A composite part passes its shortfall down one level. A basic part that falls short
            // ends the planning, unless a missing list is there to record it.
            if (isComposite ? !planComposite(part, shortfall, plan, money, missing, depth + 1) : !missing)
                return false;
            if (!isComposite)
                (*missing)[part] += shortfall;
            required -= shortfall;
        }
        if (required > 0)
            plan[part] += required;
    }
    // Each level adds its own fee for the units composed there; units taken from the stacks cost
    // nothing.
    money += std::int64_t{infos_->items->GetItemInfo(id)->sl64CompositeUseGameMoney} * count;
    return true;
}
