/*
 * Fills the table of the open tab from the player's bag, and beside it the panel for the chosen
 * item. Opening a tab or refreshing rebuilds items_, and both the rows and press() count into that
 * list, so refresh() has to follow a change of the bag before positions match again. The choice is
 * kept as an item id, not as a position, and so it outlives a change of tab or order.
 */
#include "game/system/items/ItemShelf.h"

#include "data/ItemInfoMgr.h"
#include "game/system/items/ItemTrade.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kInRow = 4;
constexpr int kFirstTab = 2007002;
constexpr int kFirstSlot = 3007002;
constexpr unsigned kPieces = ItemShelf::kinds({ITEM_PIECE, ITEM_HIGH_PIECE});

// Kinds from 32 up have no bit, and shifting a 32-bit number that far is undefined, so only
// kEverything lets them in. With kinds 0b1000, type 3 gives 1 and type 2 gives 0.
bool isIn(unsigned kinds, const ST_ItemInfo& item)
{
    return item.ucType < 32 ? (kinds >> item.ucType & 1) != 0 : kinds == ItemShelf::kEverything;
}

bool isReady(const ST_ItemInfo& item, int count) // to be put together
{
    return isIn(kPieces, item) && count >= item.ucNeedCount;
}

// Pieces come last, those first that are ready.
std::vector<int> itemsOf(const Player& player, unsigned kinds)
{
    // One pass sorts into three lists, so within each the order of the bag is kept.
    std::vector<int> others;
    std::vector<int> ready;
    std::vector<int> pieces;
    for (int i = 0; i < player.items().GetItemListCount(); ++i) {
        const ST_Item& stack = player.items().GetItemList()[i];
        const ST_ItemInfo* item = itemInfoOf(stack.itemId);
        if (!item || !isIn(kinds, *item))
            continue;
        if (!isIn(kPieces, *item))
            others.push_back(int{stack.itemId});
        else
            (isReady(*item, stack.count) ? ready : pieces).push_back(int{stack.itemId});
    }
    others.insert(others.end(), ready.begin(), ready.end());
    others.insert(others.end(), pieces.begin(), pieces.end());
    return others;
}

}

ItemShelf::ItemShelf(AbsLayer& screen, std::span<const unsigned> tabs, Describe describe)
    : screen_(screen)
    , tabs_(tabs)
    , describe_(std::move(describe))
{
}

void ItemShelf::open()
{
    openTab(tab_);
    showSelected();
}

void ItemShelf::refresh()
{
    showItems(false);
    showSelected();
}

void ItemShelf::openTab(int tab)
{
    tab_ = tab;
    ui::chooseTab(screen_.getView(), {10000}, kFirstTab, static_cast<int>(tabs_.size()), tab_);
    showItems(true);
}

void ItemShelf::showItems(bool fromTop)
{
    const Player* player = AbsLayer::player();
    if (player && player->GetItemInfoMgr()) {
        items_ = itemsOf(*player, tabs_[static_cast<std::size_t>(tab_)]);
        // The choice falls back to 0 once the last one is gone.
        if (player->GetItemCount(selected_) == 0)
            selected_ = 0;
    }
    ui::show(screen_.getView(), {10000, 9000}, items_.empty());
    const auto fill = fromTop ? ui::fillTable : ui::refillTable;
    // Rounded up to whole rows: 9 items give (9 + 3) / 4 = 3 rows, none give 0.
    fill(screen_.getView(), {10000, 10000, 500000}, (items_.size() + kInRow - 1) / kInRow,
        [this](engine::Node& row, int index) { fillRow(row, index); });
}

void ItemShelf::fillRow(engine::Node& row, int index)
{
    for (int place = 0; place < kInRow; ++place) {
        const std::size_t at = static_cast<std::size_t>(index * kInRow + place);
        engine::Node* slot = ui::find(&row, {(place + 1) * 10000});
        // Places behind the end of the list get null and are hidden: with 9 items, row 2 shows
        // place 0 only.
        const ST_ItemInfo* item = at < items_.size() ? itemInfoOf(items_[at]) : nullptr;
        ui::show(slot, {}, item);
        if (!item)
            continue;
        const int count = AbsLayer::player()->GetItemCount(items_[at]);
        ui::showItem(slot, items_[at]);
        ui::setText(slot, {9000}, std::to_string(count));
        ui::show(slot, {8003}, isReady(*item, count));
    }
}

void ItemShelf::showSelected()
{
    engine::Node* panel = ui::find(screen_.getView(), {20000});
    const ST_ItemInfo* item = itemInfoOf(selected_);
    ui::show(panel, {}, item);
    if (!panel || !item)
        return;
    ui::setText(panel, {9000}, std::to_string(AbsLayer::player()->GetItemCount(selected_)));
    ui::showItem(ui::find(panel, {10000}), selected_);
    ui::setText(panel, {10000, 9000}, ui::itemName(selected_));
    std::string stats;
    std::string description;
    AbsLayer::makeItemStatString(selected_, stats, description);
    ui::setText(panel, {20000, 9000}, stats);
    ui::setText(panel, {20000, 9001}, description);
    // Called last and only with an item at hand, so the screen can add to the panel or replace
    // what stands there.
    describe_(*panel, *item);
}

bool ItemShelf::press(engine::Node& sender)
{
    const int tab = sender.tag() - kFirstTab;
    if (tab >= 0 && tab < static_cast<int>(tabs_.size())) {
        openTab(tab);
        return true;
    }
    const int place = sender.tag() - kFirstSlot;
    if (place < 0 || place >= kInRow)
        return false;
    const int at = ui::rowOf(&sender) * kInRow + place;
    // Row 2, place 1 is position 9. A place behind the end leaves the choice alone, but the press
    // still counts as taken.
    if (at >= 0 && at < static_cast<int>(items_.size()))
        selected_ = items_[static_cast<std::size_t>(at)];
    showSelected();
    return true;
}
