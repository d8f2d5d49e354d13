#include "game/system/heroes/PieceLayer.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <algorithm>
#include <memory>

namespace {

constexpr int kInRow = 4;
constexpr int kFirstTab = 2007002; // all pieces, then each kind
constexpr int kTabs = 3;
constexpr int kFirstSlot = 3007002;
constexpr int kSell = 4007002;
constexpr int kCompose = 4007003;

constexpr int kMinus = 22007003;
constexpr int kPlus = 22007004;
constexpr int kMost = 22007005;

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
            (isEnough(stack, *item) ? ready : others).push_back(stack.itemId);
    }
    ready.insert(ready.end(), others.begin(), others.end());
    return ready;
}

const ST_ItemInfo* infoOf(int item)
{
    const Player* player = AbsLayer::player();
    return player && player->GetItemInfoMgr() ? player->GetItemInfoMgr()->GetItemInfo(item) : nullptr;
}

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
        const ST_ItemInfo* item = at < pieces_.size() ? infoOf(pieces_[at]) : nullptr;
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
    const ST_ItemInfo* item = infoOf(selected_);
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
        return showSellItemPopup(), true;
    if (tag == kCompose)
        return showCompositeItemPopup(), true;
    return false;
}

// --- Selling

void PieceLayer::showSellItemPopup()
{
    const ST_ItemInfo* item = infoOf(selected_);
    if (!item)
        return;
    const int owned = player()->GetItemCount(selected_);
    pushPopup("PieceSellPopup.xml", true);
    ui::showItem(ui::find(popupRoot(), {20000}), selected_);
    ui::setText(popupRoot(), {20000, 9000}, ui::itemName(selected_));
    ui::setText(popupRoot(), {9000}, std::to_string(owned));
    ui::setNumber(popupRoot(), {9001}, item->slSellMoney);

    const auto chosen = std::make_shared<int>(1);
    const auto choose = [this, chosen, owned, price = std::int64_t{item->slSellMoney}](int count) {
        *chosen = std::clamp(count, 1, owned);
        ui::setText(popupRoot(), {9002}, text::format("%d/%d", *chosen, owned));
        ui::setNumber(popupRoot(), {9003}, *chosen * price);
        ui::enable(popupRoot(), {kMinus}, *chosen > 1);
        ui::enable(popupRoot(), {kPlus}, *chosen < owned);
    };
    choose(1);
    ui::enable(popupRoot(), {ui::kPopupOk}, !sale_);
    inPopup(kMinus, [=](Node*) { choose(*chosen - 1); });
    inPopup(kPlus, [=](Node*) { choose(*chosen + 1); });
    inPopup(kMost, [=](Node*) { choose(owned); });
    inPopup(ui::kPopupOk, [this, chosen](Node*) { sell(*chosen); });
}

void PieceLayer::sell(int count)
{
    if (sale_)
        return;
    sale_ = ST_Item{selected_, static_cast<std::int16_t>(count)};
    ui::enable(popupRoot(), {ui::kPopupOk}, false);
    hub().ZYRPlayer_PACKET_REQ_ITEM_SELL(sale_->itemId, sale_->count);
}

void PieceLayer::onSold(bool isAccepted)
{
    const auto sold = std::exchange(sale_, std::nullopt);
    const bool isOpen = isTopPopup("PieceSellPopup.xml");
    if (sold && isAccepted && player()->update_Item_Sell(sold->itemId, sold->count)) {
        if (isOpen)
            popPopup(true);
        reloadData();
    } else if (isOpen) {
        ui::enable(popupRoot(), {ui::kPopupOk}, true);
    }
}

// --- Putting together

void PieceLayer::showCompositeItemPopup()
{
    const ST_ItemInfo* piece = infoOf(selected_);
    if (!piece)
        return;
    pushPopup("PieceCompositePopup.xml", true);
    ui::showItem(ui::find(popupRoot(), {20000}), selected_);
    ui::setText(popupRoot(), {9000}, text::format("%d/%d", player()->GetItemCount(selected_), piece->ucNeedCount));

    const int target = player()->GetItemInfoMgr()->GetItemTargetItem(selected_, 0);
    const ST_ItemInfo* result = infoOf(target);
    ui::show(popupRoot(), {30000}, result);
    if (!result)
        return;
    ui::showItem(ui::find(popupRoot(), {30000}), target);
    ui::setText(popupRoot(), {9001}, ui::itemName(target));
    ui::setNumber(popupRoot(), {9002}, result->sl64CompositeUseGameMoney);
    inPopup(ui::kPopupOk, [this, target](Node*) { compose(target); });
}

void PieceLayer::compose(int target)
{
    Node* message = ui::find(popupRoot(), {40000});
    if (player()->GetItemCount(selected_) < infoOf(selected_)->ucNeedCount)
        return ui::toast(message, {}, ui::words("ui.Error.2"));
    if (!player()->canPay(POINT_GAME_MONEY, infoOf(target)->sl64CompositeUseGameMoney))
        return ui::toast(message, {}, ui::words("ui.Error.3"));
    if (!player()->items().CanCompositeItem(target)) // it needs more than this piece
        return ui::toast(message, {}, ui::words("ui.Characterinfo.equipItem.firstCraft"));
    if (check_PointOver(POINT_ITEM, 1, target, message))
        hub().ZYRPlayer_PACKET_REQ_ITEM_COMPOSITE(target);
}

// --- Replies

void PieceLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return reloadData();
    const bool isAccepted = packet->payloadReader().i32(0) == 1;
    switch (packet->id) {
    case reply::ItemSold:
        return onSold(isAccepted);
    case reply::ItemComposed:
        if (!isAccepted)
            return;
        if (isTopPopup("PieceCompositePopup.xml"))
            popPopup(true);
        reloadData();
        return ui::toast(getView(), {30000}, ui::words("ui.PieceComposite.success"));
    case reply::DataLoad:
        sale_.reset();
        return;
    case reply::DataLoaded:
        clearPopup(); // it shows counts of before
        return reloadData();
    default:
        return;
    }
}

bool PieceLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::ItemComposed)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}
