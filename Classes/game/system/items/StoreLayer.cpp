/*
 * Shows one shop, whose kind initData() sets before initMenu() builds the screen. The goods live
 * in the player's data: requests go out through the hub, their replies come to updateDataOnTop(),
 * and callback_updateUI() draws the shelves anew from what is there then. A tick each second moves
 * the clock and asks for new goods when the old ones expire. kind_ and the closing time of the
 * list decide nearly everything else, above all whether a travelling trader is still there.
 */
#include "game/system/items/StoreLayer.h"

#include "GameContext.h"
#include "data/ShopRefreshInfoMgr.h"
#include "engine/base/Random.h"
#include "lib/ServerWallClock.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kRefresh = 4007002;
constexpr int kKeeper = 4007003;
constexpr int kCrystals = 4007004;
// The buy buttons of a row have the tags 3007002 to 3007004, one for each of the kInRow boxes.
constexpr int kFirstBuy = 3007002;
constexpr int kInRow = 3;

// The kind is used as an index without a check, so it must not be negative.
int shopRefreshCount(const Player& player, int kind)
{
    return player.shops.refreshCounts[static_cast<std::size_t>(kind)];
}

}

// One row for each kind of shop. The rows must stand in the order of E_SHOP_TYPE, because trader()
// takes kind_ as the index.
struct StoreLayer::Trader {
    const char* title;
    const char* figure; // its effect file and motion
    int person; // CNpcChatMgr
    int holder; // where it stands
    engine::Point offset;
    std::uint8_t currency; // of its own; POINT_NONE: the usual ones
    int currencyIcon; // in the top bar
    int banners; // position; 0: none
    int lines; // of thanks
};

const StoreLayer::Trader& StoreLayer::trader() const
{
    static const Trader traders[SHOP_TYPE_COUNT] = {
        {"txt_store", "npc_normal_shop", CNpcChatMgr::SHOP_NORMAL, 8004, {20, -30}, POINT_NONE, 0, 22, 3},
        {"txt_turist_shop", "npc_wagon_shop", CNpcChatMgr::SHOP_WAGON, 8004, {70, -30}, POINT_NONE, 0, 23, 4},
        {"txt_airplane_store", "npc_plane_shop", CNpcChatMgr::SHOP_PLANE, 8004, {55, -110}, POINT_NONE, 0, 24, 4},
        {"txt_pvp_shop", "npc_pvp_shop", CNpcChatMgr::SHOP_PVP, 8004, {40, 0}, POINT_PVP_MEDAL, 8001, 0, 3},
        {"txt_guild_store", "npc_guild_shop", CNpcChatMgr::SHOP_GUILD, 8005, {0, 0}, POINT_GUILD_MEDAL, 8003, 0, 4},
        {"txt_top_store", "npc_tower_shop", CNpcChatMgr::SHOP_TOWER, 8004, {0, -90}, POINT_TOWER_MEDAL, 8002, 0, 4},
        {"txt_pvp_shop", "npc_pvp_shop", CNpcChatMgr::SHOP_PVP, 8004, {40, 0}, POINT_PVP3, 8004, 0, 3},
    };
    // The clamp gives a kind_ of -1 the first row, which the destructor needs: it also runs for a
    // screen that never got a valid kind.
    return traders[std::clamp(kind_, 0, SHOP_TYPE_COUNT - 1)];
}

// An empty list counts as none, so callers have just one case to test.
const ST_ShopData* StoreLayer::goods() const
{
    const ST_ShopData* list = player() ? player()->GetShopData(kind_) : nullptr;
    return list && list->goodsCount > 0 ? list : nullptr;
}

// Null for a slot outside the list, -1 included. The pointer leads into the player's own list, so
// whoever needs the good later, as the buy popup does, has to copy it.
const ST_ShopItem* StoreLayer::good(int slot) const
{
    const ST_ShopData* list = goods();
    return list && slot >= 0 && slot < std::min<int>(list->goodsCount, kShopGoods) ? &list->goods[slot] : nullptr;
}

bool StoreLayer::isTravelling() const
{
    // The two kinds must follow each other, since their distance from SHOP_SECRETE_1, 0 or 1, is
    // the index of the flag. The player is touched for these two kinds alone.
    return (kind_ == SHOP_SECRETE_1 || kind_ == SHOP_SECRETE_2)
        && !player()->shops.isSecretShopOpened[static_cast<std::size_t>(kind_ - SHOP_SECRETE_1)];
}

bool StoreLayer::isShopOpen() const
{
    const int leaves =
        kind_ == SHOP_SECRETE_1 ? hub().getSecret1ShopCloseDateTimeT() : hub().getSecret2ShopCloseDateTimeT();
    // The hub's time counts for a travelling trader only; for the other kinds the first half is
    // already true.
    return !isTravelling() || Player::getCurrentTimeT() < leaves;
}

bool StoreLayer::hasLeft() const
{
    const ST_ShopData* list = goods();
    // Once a list is here, its own closing time decides; before that, the hub's does. A shop that
    // doesn't travel gives false either way.
    return list ? isTravelling() && Player::getCurrentTimeT() >= list->closeTime : !isShopOpen();
}

AbsLayer::Node* StoreLayer::toastBox() const
{
    return ui::find(getView(), {20000});
}

// --- Opening

void StoreLayer::initData(const char* kind)
{
    const int number = kind && *kind ? std::atoi(kind) : -1;
    // -1 marks a kind that can't be shown. initMenu() then leaves, and the methods that may still
    // be called test for a negative kind_.
    kind_ = number < SHOP_TYPE_COUNT ? number : -1;
}

StoreLayer::~StoreLayer()
{
    // The counterpart of LoadXML() in _triggerEffectNPC(); both build the same file name from
    // trader().
    effects().RemoveXML(text::format("e/%s.xml", trader().figure));
}

void StoreLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int greetings = 3;
    buildScreen(view, menu, "StoreUITest.xml");
    // The exit is scheduled, even with a delay of 0, so the scene isn't closed from within its own
    // building.
    if (kind_ < 0 || !player())
        return once("cb_exitScene", 0, [this](float) { cb_exitScene(); });
    callback_updateUI();
    // During asynchronous loading the offer to sell waits for finalizeAsyncLoad(), which makes it
    // after a fresh drawing.
    if (!layouts().getIsAsyncLoad())
        _checkSellItems();
    every("schedule_tickStoreTime", 1, [this](float) { schedule_tickStoreTime(); });
    // The first call comes at once, otherwise the clock would wait a second for its text.
    schedule_tickStoreTime();
    if (isShopOpen()) {
        hub().ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(static_cast<E_SHOP_TYPE>(kind_));
    } else {
        // The toast gets 1.5 seconds to be read before the screen closes.
        ui::toast(toastBox(), {}, ui::words("ui.shop.expire.open.time"));
        once("cb_exitScene", 1.5f, [this](float) { cb_exitScene(); });
    }
    _triggerEffectNPC();
    _setNpcChatText(engine::random31() % greetings);
    if (trader().banners > 0)
        ShowMultiBannerPopup(trader().banners, 0, 0);
}

void StoreLayer::finalizeAsyncLoad()
{
    // Without a packet this is a plain redraw.
    updateDataOnTop(nullptr);
    _checkSellItems();
}

void StoreLayer::cb_exitScene()
{
    layouts().CloseScene(true, 1);
}

void StoreLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // The purse may have changed on the other screen, and the colours of the prices depend on it.
    if (returning)
        callback_updateUI();
}

void StoreLayer::_triggerEffectNPC()
{
    const std::string file = text::format("e/%s.xml", trader().figure);
    Node* holder = ui::find(getView(), {10000, 10000, trader().holder});
    effects().LoadXML(file);
    const auto keeper = effects().startLoop(file, trader().figure);
    if (!holder || !keeper)
        return;
    // The offset is added to the present position, so a second call would move the keeper again;
    // initMenu() makes the only one.
    holder->setPosition(holder->x() + trader().offset.x, holder->y() + trader().offset.y);
    holder->add(keeper, 1);
}

// Who has been invited for good says so.
void StoreLayer::_setNpcChatText(int line)
{
    constexpr int lastGreeting = 2;
    const bool isGuest = kind_ == SHOP_SECRETE_1 || kind_ == SHOP_SECRETE_2;
    if (isGuest && !isTravelling() && line == lastGreeting)
        ++line;
    CNpcChatMgr::getInstance()->UI_setNpcString(trader().person, line, ui::find(getView(), {10000, 10000, 9000}));
}

// --- The goods

void StoreLayer::callback_updateUI()
{
    if (kind_ < 0 || !player())
        return;
    const ST_ShopData* list = goods();
    const int count = list ? std::min<int>(list->goodsCount, kShopGoods) : 0;
    // Rounded up to full rows: 7 goods make (7 + 2) / 3 = 3 rows, and the last one shows a single
    // box and hides two. Without a list there are 0 rows, which empties the table.
    ui::refillTable(getView(), {10000, 10000, 500000}, (count + kInRow - 1) / kInRow, [this](Node& row, int index) {
        for (int place = 0; place < kInRow; ++place) {
            const int slot = index * kInRow + place;
            Node* box = ui::find(&row, {(place + 1) * 10000});
            ui::show(box, {}, good(slot));
            if (box && good(slot))
                fillGood(*box, slot);
        }
    });
    for (const int tag : {8002, 9001})
        ui::show(getView(), {10000, 10000, tag}, list && kind_ == SHOP_NORMAL);
    ui::setText(getView(), {10000, 10000, 9001}, std::to_string(count));
    showClock();
    updateTopMenuData(nullptr);
    ui::setMaskPicture(getView(), {10000, 8000}, text::format("Kelda/ko/image/mask/%s", trader().title));
}

// The slot must hold a good; callback_updateUI() tests it before the call.
void StoreLayer::fillGood(Node& box, int slot)
{
    const ST_ShopItem& shown = *good(slot);
    std::vector<int> heroes;
    _searchCharacterUsesItem(shown.itemId, heroes);
    ui::showItem(&box, shown.itemId);
    ui::setText(&box, {9000}, ui::itemName(shown.itemId));
    ui::setText(&box, {9002}, std::to_string(shown.count));
    showDiscount(&box, slot);
    showPrice(&box, slot, 9001);
    for (const int mark : {8004, 8005})
        ui::show(&box, {mark}, shown.isSold != 0);
    // Marks what at least one owned hero has a slot for and isn't wearing there yet.
    ui::show(&box, {8007}, !heroes.empty());
}

void StoreLayer::showDiscount(Node* box, int slot)
{
    const int percent = player()->GetShopDiscount(kind_, slot);
    ui::show(box, {8008}, percent > 0);
    ui::setText(box, {9003}, percent > 0 ? text::format("%d%%", percent) : "");
}

void StoreLayer::showPrice(Node* box, int slot, int label)
{
    constexpr engine::Color3 enough{248, 255, 185}, tooMuch{255, 0, 0};
    ST_Point price;
    // Called for the price it writes; whether the player can pay is asked below and only colours
    // the number. The good must exist, as its item is read without a test.
    player()->CanPurcahseShopItem(kind_, slot, good(slot)->itemId, price);
    LayoutManager::makePointIconBoxUI(ui::find(box, {10000}), price.type, false, 8003, 8001);
    ui::setText(box, {label}, std::to_string(price.value));
    ui::setColor(box, {label}, player()->HasPoint(price.type, price.value) ? enough : tooMuch);
}

void StoreLayer::showClock()
{
    const ST_ShopData* list = goods();
    if (!list)
        return;
    const auto show = [this](const std::string& text) { ui::setText(getView(), {10000, 10000, 9002}, text); };
    if (isTravelling()) {
        // Never below 0, as the trader's screen may stay open past the closing time. 7385 seconds
        // show as 2 hours, 3 minutes and 5 seconds.
        const std::time_t shown = std::max(list->closeTime - Player::getCurrentTimeT(), std::time_t{0});
        return show(ui::words("ui.shop.open.remain.time", static_cast<int>(shown / 3600),
            static_cast<int>(shown / 60 % 60), static_cast<int>(shown % 60)));
    }
    const std::time_t next = list->closeTime;
    std::tm clock{};
    // The closing time in the device's own time zone; only the hour is shown.
    localtime_r(&next, &clock);
    show(text::format("%s : %02d%s", ui::words("ui.shop.refresh.time"), clock.tm_hour, ui::words("ui.time.hour")));
}

void StoreLayer::schedule_tickStoreTime()
{
    showClock();
    // Asks again at each tick until a list with a later closing time has come. A travelling trader
    // brings no new goods, so nothing is asked for him.
    if (goods() && !isTravelling() && Player::getCurrentTimeT() >= goods()->closeTime)
        hub().ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(static_cast<E_SHOP_TYPE>(kind_));
}

// --- New goods, for a price

void StoreLayer::showRefreshPopup()
{
    ST_Point price;
    // Only the price matters here, and POINT_NONE means that no refresh is to be had. Whether the
    // player can pay is tested in refresh(), after the OK.
    player()->CanRefreshShopData(kind_, price);
    if (price.type == POINT_NONE)
        return ui::toast(toastBox(), {}, ui::words("ui.shop.refresh.none"));
    Node* root = pushMessage("PopupOkCancel.xml", "popup.store.ok.cancel", ui::words("ui.shop.pupup.refresh.2"),
        {ui::kPopupClose, ui::kPopupOk});
    ui::setText(root, {9001}, ui::words(text::format("ui.need.point.type.%d", int{price.type}), int{price.value}));
    ui::setText(root, {9002}, ui::words("ui.shop.pupup.refresh.3", shopRefreshCount(*player(), kind_)));
    onPopup(ui::kPopupOk, [this] { refresh(); });
}

void StoreLayer::refresh()
{
    ST_Point price;
    // Asked anew, since price and purse may have changed while the popup was open. The shelves
    // stay as they are until ShopRefreshed arrives.
    if (!player()->CanRefreshShopData(kind_, price)) {
        if (price.type == POINT_CRYSTAL)
            makeGoChargeCrystalPopup();
        else
            ui::toast(toastBox(), {}, ui::words("ui.store.need.more.point"));
    } else if (hasLeft()) {
        ui::toast(toastBox(), {}, ui::words("ui.shop.expire.open.time"));
    } else {
        hub().ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST_REFRESH(static_cast<E_SHOP_TYPE>(kind_));
    }
}

// --- Presses and replies

bool StoreLayer::menuCallback(Node* sender)
{
    constexpr int firstTouch = 10, touches = 2;
    const int tag = sender->tag();
    if (tag >= kFirstBuy && tag < kFirstBuy + kInRow) {
        // The button tells the place and its row the rest: the second button of row 2 gives slot 2
        // * 3 + 1 = 7.
        _showItemBuyPopup(ui::rowOf(sender) * kInRow + tag - kFirstBuy);
        return true;
    }
    switch (tag) {
    case kRefresh:
        showRefreshPopup();
        return true;
    case kKeeper:
        _setNpcChatText(firstTouch + engine::random31() % touches);
        return true;
    case kCrystals:
        makeChargeCrystalPopup("Normal");
        return true;
    default:
        return false;
    }
}

void StoreLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return callback_updateUI();
    // The first number of the payload is 1 when the server has done what was asked.
    const bool isDone = packet->payloadReader().i32(0) == 1;
    switch (packet->id) {
    case reply::JunkSold:
        callback_updateUI();
        // A failed sale doesn't bring the offer back, or the player would meet the same popup
        // again at once.
        return isDone ? _checkSellItems() : void(); // one sale holds only so much
    case reply::DataLoaded: // what a lost reply has changed on the shelves isn't part of the player's data
        callback_updateUI();
        return hub().ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(static_cast<E_SHOP_TYPE>(kind_));
    case reply::DataLoad:
    case reply::ShopListed:
    case reply::GoldBought: // more can be paid for
    case reply::PurchaseReported:
        return callback_updateUI();
    case reply::ShopRefreshed:
        if (!isDone)
            return;
        callback_updateUI();
        return _setNpcChatText(CNpcChatData::REFRESH);
    case reply::GoodsBought:
        return onBought(isDone);
    default:
        return;
    }
}

bool StoreLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // Asking for the list twice does no harm. A sale, purchase or refresh isn't repeated, because
    // the server may have carried it out with only the reply lost; the player's data is loaded
    // instead, and DataLoaded then asks for the list.
    if (awaitedReply == reply::ShopListed)
        hub().ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(static_cast<E_SHOP_TYPE>(kind_));
    else if (awaitedReply == reply::JunkSold || awaitedReply == reply::GoodsBought
        || awaitedReply == reply::ShopRefreshed || awaitedReply == reply::DataLoad)
        hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    else
        return false;
    return true;
}

// A shop that takes medals shows how many there are.
void StoreLayer::updateTopMenuData(const Packet* packet)
{
    // The usual bar is filled first; a shop with a currency of its own then replaces it with that
    // one purse.
    AbsLayer::updateTopMenuData(packet);
    if (!player() || kind_ < 0 || trader().currency == POINT_NONE)
        return;
    showOnlyPurse(trader().currencyIcon, player()->GetPointValue(trader().currency));
}
