/*
 * Drives the bag screen: the shelf holds the selection, the item's type decides which action
 * button stands beside it, and a press starts the matching popup. Selling, training, stones and
 * the box reveal each live in a helper object that is offered the presses, replies or back key it
 * may need. DataLoad drops what is still pending, and DataLoaded redraws from the new data.
 */
#include "game/system/items/EquipmentLayer.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr unsigned kTabs[] = {
    ItemShelf::kEverything, ItemShelf::kinds({1, 2}), // gear
    ItemShelf::kinds({4}), // gear made from gear
    ItemShelf::kinds({ITEM_SOUL_STONE}), ItemShelf::kinds({5, 6, 7, 8, 11, 12, 13, 14, 15}),
    ItemShelf::kinds({ITEM_PIECE, ITEM_HIGH_PIECE}), ItemShelf::kinds({10}), // food
};

// The values run on from Sell to Open, 4007002 to 4007007. They are the button tags in the layout
// too, and menuCallback tests them as one range, so a new action belongs between the two ends.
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

}

EquipmentLayer::EquipmentLayer()
    : items_(*this, kTabs, describe)
    , trade_(*this, [this] { reloadData(); })
    , reveal_(*this)
    , training_(*this, "EquipmentUsePopup.xml", [this] { reloadData(); })
    , stones_(*this)
{
}

void EquipmentLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "EquipmentUITest.xml");
    Node* entry = ui::find(getRightTopMenu(), {10000, 20000, 20000});
    ui::enable(entry, {23007005}, false); // the player is here
    ui::show(entry, {8001});
    items_.open();
}

void EquipmentLayer::reloadData()
{
    updateTopMenuData(nullptr);
    items_.refresh();
}

void EquipmentLayer::describe(Node& panel, const ST_ItemInfo& item)
{
    const bool isForSale = item.slSellMoney > 0;
    ui::setText(&panel, {9001}, isForSale ? std::to_string(item.slSellMoney) : "");
    ui::setText(&panel, {9002}, isForSale ? "" : ui::words("ui.shop.item.sell.impossible"));
    ui::show(&panel, {Sell}, isForSale);
    ui::showOnly(&panel, {}, actionOf(item), {Detail, Use, Compose, Change, Open});
}

bool EquipmentLayer::menuCallback(Node* sender)
{
    const int tag = sender->tag();
    // The order matters: the reveal may take a press even under a popup, an open popup then keeps
    // presses from the list behind it, and a running reveal swallows the rest.
    if (reveal_.press(tag))
        return true;
    if (getPopup())
        return false;
    if (reveal_.isPlaying())
        return true;
    if (items_.press(*sender))
        return true;
    if (tag < Sell || tag > Open)
        return false;
    // The actions below count on a known item; showDetailInfoPopup reads its info without checking
    // again.
    if (!itemInfoOf(items_.selected()))
        return true;
    switch (tag) {
    case Sell:
        trade_.offerSale("EquipmentSellPopup.xml", items_.selected());
        break;
    case Detail:
        showDetailInfoPopup();
        break;
    case Use:
        training_.open(
            items_.selected(), text::format("(%s %d)", ui::words("ui.profile.HeroMaxLevel"), topHeroLevel()));
        break;
    case Compose:
        trade_.offerComposition(items_.selected());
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
        // Experience not yet sent and boxes still being opened are dropped before the new data
        // arrives, so neither is applied on top of it.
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
    // The first part that handles the key ends the chain. A running reveal with no popup over it
    // just swallows the key.
    return training_.close() || stones_.close() || (reveal_.isPlaying() && !getPopup());
}
