#include "game/system/heroes/PieceLayer.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kInRow = 4;
constexpr int kFirstTab = 2007002; // all pieces, then each kind
constexpr int kTabs = 3;
constexpr int kFirstSlot = 3007002;
constexpr int kSell = 4007002;
constexpr int kCompose = 4007003;

bool isListed(const ST_ItemInfo& item, int tab)
{
    const bool isPiece = item.ucType == ITEM_PIECE;
    const bool isHighPiece = item.ucType == ITEM_HIGH_PIECE;
    return (isPiece && tab != 2) || (isHighPiece && tab != 1);
}

bool isEnough(const ST_Item& stack, const ST_ItemInfo& item)
{
    return stack.count >= item.ucNeedCount;
}

// What is ready to be put together comes first.
std::vector<int> piecesOf(const Player& player, int tab)
{
    std::vector<int> ready;
    std::vector<int> others;
    for (int i = 0; i < player.items().GetItemListCount(); ++i) {
        const ST_Item& stack = player.items().GetItemList()[i];
        const ST_ItemInfo* item = player.GetItemInfoMgr()->GetItemInfo(stack.itemId);
        if (item && isListed(*item, tab))
            (isEnough(stack, *item) ? ready : others).push_back(int{stack.itemId});
    }
    ready.insert(ready.end(), others.begin(), others.end());
    return ready;
}

}

PieceLayer::PieceLayer()
    : trade_(*this, [this] { reloadData(); })
{
}

void PieceLayer::initData(const char*)
{
    if (!player() || !player()->GetItemInfoMgr())
        return;
    pieces_ = piecesOf(*player(), tab_);
    if (player()->GetItemCount(selected_) == 0)
        selected_ = 0;
}

void PieceLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "PieceUITest.xml");
    ui::chooseTab(view, {10000}, kFirstTab, kTabs, tab_);
    showPieces(true);
    showSelectedItem();
}

void PieceLayer::reloadData()
{
    updateTopMenuData(nullptr);
    initData(nullptr);
    showPieces(false);
    showSelectedItem();
}

void PieceLayer::showPieces(bool fromTop)
{
    ui::show(getView(), {10000, 9000}, pieces_.empty());
    const auto fill = fromTop ? ui::fillTable : ui::refillTable;
    fill(getView(), {10000, 10000, 500000}, (pieces_.size() + kInRow - 1) / kInRow,
        [this](Node& row, int index) { fillRow(row, index); });
}

void PieceLayer::fillRow(Node& row, int index)
{
    for (int place = 0; place < kInRow; ++place) {
        const std::size_t at = static_cast<std::size_t>(index * kInRow + place);
        Node* slot = ui::find(&row, {(place + 1) * 10000});
        const ST_ItemInfo* item = at < pieces_.size() ? itemInfoOf(pieces_[at]) : nullptr;
        ui::show(slot, {}, item);
        if (!item)
            continue;
        const int count = player()->GetItemCount(pieces_[at]);
        ui::showItem(slot, pieces_[at]);
        ui::setText(slot, {9000}, std::to_string(count));
        ui::show(slot, {8003}, count >= item->ucNeedCount);
    }
}

void PieceLayer::showSelectedItem()
{
    Node* panel = ui::find(getView(), {20000});
    const ST_ItemInfo* item = itemInfoOf(selected_);
    ui::show(panel, {}, item);
    if (!item)
        return;
    const int count = player()->GetItemCount(selected_);
    ui::setText(panel, {9000}, std::to_string(count));
    ui::setText(panel, {9001}, text::format("%d / %d", count, item->ucNeedCount));
    ui::setNumber(panel, {9002}, item->slSellMoney);
    ui::showItem(ui::find(panel, {10000}), selected_);
    ui::setText(panel, {10000, 9000}, ui::itemName(selected_));
    std::string stats;
    std::string description;
    makeItemStatString(selected_, stats, description);
    ui::setText(panel, {20000, 9000}, stats);
    ui::setText(panel, {20000, 9001}, description);
}

bool PieceLayer::menuCallback(Node* sender)
{
    const int tag = sender->tag();
    if (tag >= kFirstTab && tag < kFirstTab + kTabs) {
        tab_ = tag - kFirstTab;
        ui::chooseTab(getView(), {10000}, kFirstTab, kTabs, tab_);
        initData(nullptr);
        showPieces(true);
        return true;
    }
    if (tag >= kFirstSlot && tag < kFirstSlot + kInRow) {
        const int at = ui::rowOf(sender) * kInRow + tag - kFirstSlot;
        if (at >= 0 && at < static_cast<int>(pieces_.size()))
            selected_ = pieces_[static_cast<std::size_t>(at)];
        showSelectedItem();
        return true;
    }
    if (tag == kSell)
        return trade_.offerSale("PieceSellPopup.xml", selected_), true;
    if (tag == kCompose)
        return trade_.offerComposition(selected_), true;
    return false;
}

// --- Replies

void PieceLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return reloadData();
    trade_.hear(*packet);
    if (packet->id == reply::DataLoaded) {
        clearPopup(); // it shows counts of before
        reloadData();
    }
}

bool PieceLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::ItemComposed)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}
