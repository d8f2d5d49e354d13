#include "game/system/items/EquipmentLayer.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kInRow = 4;
constexpr int kFirstTab = 2007002;
constexpr int kFirstSlot = 3007002;

// Which kinds of items a tab shows, as bits.
constexpr unsigned kinds(std::initializer_list<int> types)
{
    unsigned out = 0;
    for (const int type : types)
        out |= 1u << type;
    return out;
}
constexpr unsigned kPieces = kinds({ITEM_PIECE, ITEM_HIGH_PIECE});
constexpr unsigned kTabs[] = {
    ~0u, kinds({1, 2}), // gear
    kinds({4}), // gear made from gear
    kinds({ITEM_SOUL_STONE}), kinds({5, 6, 7, 8, 11, 12, 13, 14, 15}), kPieces, kinds({10}), // food
};

enum Action { Sell = 4007002, Detail, Use, Compose, Change, Open };

int actionOf(const ST_ItemInfo& item)
{
    switch (item.ucType) {
    case ITEM_PIECE:
    case ITEM_HIGH_PIECE:
        return Compose;
    case ITEM_HERO_EXP:
        return Use;
    case ITEM_CHANGEABLE_SOUL_STONE:
        return Change;
    case ITEM_RANDOM_BOX:
        return Open;
    default:
        return Detail;
    }
}

bool isIn(unsigned kinds, const ST_ItemInfo& item)
{
    return item.ucType < 32 ? (kinds >> item.ucType & 1) != 0 : kinds == ~0u;
}

// Pieces come last, those first that are ready to be put together.
std::vector<int> itemsOf(const Player& player, int tab)
{
    std::vector<int> others;
    std::vector<int> ready;
    std::vector<int> pieces;
    for (int i = 0; i < player.items().GetItemListCount(); ++i) {
        const ST_Item& stack = player.items().GetItemList()[i];
        const ST_ItemInfo* item = itemInfoOf(stack.itemId);
        if (!item || !isIn(kTabs[tab], *item))
            continue;
        if (!isIn(kPieces, *item))
            others.push_back(int{stack.itemId});
        else
            (stack.count >= item->ucNeedCount ? ready : pieces).push_back(int{stack.itemId});
    }
    others.insert(others.end(), ready.begin(), ready.end());
    others.insert(others.end(), pieces.begin(), pieces.end());
    return others;
}

}

EquipmentLayer::EquipmentLayer()
    : trade_(*this, [this] { reloadData(); })
    , reveal_(*this)
    , training_(*this, "EquipmentUsePopup.xml", [this] { reloadData(); })
    , stones_(*this)
{
}

void EquipmentLayer::initData(const char*)
{
    if (!player() || !player()->GetItemInfoMgr())
        return;
    items_ = itemsOf(*player(), tab_);
    if (player()->GetItemCount(selected_) == 0)
        selected_ = 0;
}

void EquipmentLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "EquipmentUITest.xml");
    Node* entry = ui::find(getRightTopMenu(), {10000, 20000, 20000});
    ui::enable(entry, {23007005}, false); // the player is here
    ui::show(entry, {8001});
    markOpenTab();
    showItems(true);
    showSelectedItem();
}

void EquipmentLayer::markOpenTab()
{
    ui::chooseTab(getView(), {10000}, kFirstTab, std::size(kTabs), tab_);
}

void EquipmentLayer::reloadData()
{
    updateTopMenuData(nullptr);
    initData(nullptr);
    showItems(false);
    showSelectedItem();
}

void EquipmentLayer::showItems(bool fromTop)
{
    ui::show(getView(), {10000, 9000}, items_.empty());
    const auto fill = fromTop ? ui::fillTable : ui::refillTable;
    fill(getView(), {10000, 10000, 500000}, (items_.size() + kInRow - 1) / kInRow,
        [this](Node& row, int index) { fillRow(row, index); });
}

void EquipmentLayer::fillRow(Node& row, int index)
{
    for (int place = 0; place < kInRow; ++place) {
        const std::size_t at = static_cast<std::size_t>(index * kInRow + place);
        Node* slot = ui::find(&row, {(place + 1) * 10000});
        const ST_ItemInfo* item = at < items_.size() ? itemInfoOf(items_[at]) : nullptr;
        ui::show(slot, {}, item);
        if (!item)
            continue;
        const int count = player()->GetItemCount(items_[at]);
        ui::showItem(slot, items_[at]);
        ui::setText(slot, {9000}, std::to_string(count));
        ui::show(slot, {8003}, isIn(kPieces, *item) && count >= item->ucNeedCount);
    }
}

void EquipmentLayer::showSelectedItem()
{
    Node* panel = ui::find(getView(), {20000});
    const ST_ItemInfo* item = itemInfoOf(selected_);
    ui::show(panel, {}, item);
    if (!item)
        return;
    const bool isForSale = item->slSellMoney > 0;
    ui::setText(panel, {9000}, std::to_string(player()->GetItemCount(selected_)));
    ui::setText(panel, {9001}, isForSale ? std::to_string(item->slSellMoney) : "");
    ui::setText(panel, {9002}, isForSale ? "" : ui::words("ui.shop.item.sell.impossible"));
    ui::showItem(ui::find(panel, {10000}), selected_);
    ui::setText(panel, {10000, 9000}, ui::itemName(selected_));
    std::string stats;
    std::string description;
    makeItemStatString(selected_, stats, description);
    ui::setText(panel, {20000, 9000}, stats);
    ui::setText(panel, {20000, 9001}, description);
    ui::show(panel, {Sell}, isForSale);
    ui::showOnly(panel, {}, actionOf(*item), {Detail, Use, Compose, Change, Open});
}

bool EquipmentLayer::menuCallback(Node* sender)
{
    const int tag = sender->tag();
    if (reveal_.press(tag))
        return true;
    if (getPopup())
        return false;
    if (reveal_.isPlaying())
        return true;
    if (tag >= kFirstTab && tag < kFirstTab + static_cast<int>(std::size(kTabs))) {
        tab_ = tag - kFirstTab;
        markOpenTab();
        initData(nullptr);
        showItems(true);
        return true;
    }
    if (tag >= kFirstSlot && tag < kFirstSlot + kInRow) {
        const int at = ui::rowOf(sender) * kInRow + tag - kFirstSlot;
        if (at >= 0 && at < static_cast<int>(items_.size()))
            selected_ = items_[static_cast<std::size_t>(at)];
        showSelectedItem();
        return true;
    }
    if (tag < Sell || tag > Open)
        return false;
    if (!itemInfoOf(selected_))
        return true;
    switch (tag) {
    case Sell:
        trade_.offerSale("EquipmentSellPopup.xml", selected_);
        break;
    case Detail:
        showDetailInfoPopup();
        break;
    case Use:
        training_.open(selected_, text::format("(%s %d)", ui::words("ui.profile.HeroMaxLevel"), topHeroLevel()));
        break;
    case Compose:
        trade_.offerComposition(selected_);
        break;
    case Change:
        showUseSoulStonePopup();
        break;
    default:
        showUseRandomBoxPopup();
    }
    return true;
}

void EquipmentLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return reloadData();
    trade_.hear(*packet);
    training_.hear(*packet);
    if (stones_.hear(*packet)) {
        showStoneHeroes(false);
        reloadData();
    }
    if (packet->id == reply::RandomBoxOpened)
        onBoxesOpened(packet->payloadReader());
    if (packet->id == reply::DataLoad) {
        training_.forget();
        boxes_ = {};
    }
    if (packet->id == reply::DataLoaded) {
        if (!reveal_.isPlaying())
            clearPopup(); // it shows counts of before
        reloadData();
    }
}

bool EquipmentLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::ItemComposed && awaitedReply != reply::RandomBoxOpened
        && awaitedReply != reply::SoulStonesChanged)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

bool EquipmentLayer::onBackKey_released()
{
    return training_.close() || stones_.close() || (reveal_.isPlaying() && !getPopup());
}
