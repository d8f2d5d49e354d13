// Buying one good, and the offer to sell what is good for nothing else.
#include "GameContext.h"
#include "data/GuildInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "engine/base/Random.h"
#include "game/system/items/StoreLayer.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kJunk = 7; // an item's type
// Counts stacks, not pieces. After a sale that worked, updateDataOnTop() makes the next offer: 23
// stacks take three sales, of 10, 10 and 3.
constexpr std::size_t kInOneSale = 10;
constexpr int kBuy = 22007008;
constexpr int kSell = 22007012;
constexpr const char* kBuyPopup = "PopupShopBuy.xml";
constexpr const char* kSellPopup = "PopupCellItem.xml";

// What one sale can hold.
std::vector<ST_Item> junkOf(const Player& player)
{
    std::vector<ST_Item> junk;
    for (int i = 0; i < player.items().GetItemListCount() && junk.size() < kInOneSale; ++i) {
        const ST_Item& stack = player.items().GetItemList()[i];
        const ST_ItemInfo* item = player.GetItemInfoMgr()->GetItemInfo(stack.itemId);
        // Stacks without item data are left out, and _checkSellItems() relies on it when it reads
        // the selling price without a test.
        if (item && item->ucType == kJunk && stack.count > 0)
            junk.push_back(stack);
    }
    return junk;
}

}

// --- Buying

int StoreLayer::_searchCharacterUsesItem(int itemId, std::vector<int>& out)
{
    // Collects the owned heroes with a slot that takes the item but isn't wearing it. The result
    // is the number of all owned heroes, not of those found, so callers look at the list.
    out.clear();
    const CharacterMgr& owned = player()->characters();
    for (int i = 0; i < owned.GetCharacterCount(); ++i) {
        const int hero = owned.GetCharacterList()[i].id;
        int items[kEquipSlots] = {};
        int states[kEquipSlots] = {};
        player()->Get_character_equiped(hero, items, states);
        for (int slot = 0; slot < kEquipSlots; ++slot)
            if (items[slot] == itemId && states[slot] != EQUIP_WORN) {
                out.push_back(hero);
                // One slot is enough; without this a hero with two such slots would be listed
                // twice.
                break;
            }
    }
    return owned.GetCharacterCount();
}

void StoreLayer::_showItemBuyPopup(int slot)
{
    const ST_ShopItem* shown = good(slot);
    if (!shown)
        return;
    // A sold good opens no popup; the keeper answers with one of two lines.
    if (shown->isSold)
        return _setNpcChatText(CNpcChatData::SOLD1 + engine::random31() % 2);
    // Asked before the popup opens, so nobody is offered what he has no room for.
    if (!check_PointOver(POINT_ITEM, shown->count, shown->itemId, toastBox()))
        return;
    // A copy, because the list may be replaced while the popup is open. Together with the price it
    // is what _tryBuyItem() later compares with the shelf.
    const ST_ShopItem seen = *shown;
    const int id = seen.itemId;
    ST_Point price;
    player()->CanPurcahseShopItem(kind_, slot, id, price);
    pushPopup(kBuyPopup);
    Node* root = popupRoot();
    std::string names, values;
    makeItemStatString(id, names, values);
    const auto counted = [](const char* key, int count) {
        return text::format("%s %d%s", ui::words(key), count, ui::words("ui.count"));
    };
    ui::showItem(root, id);
    ui::setText(root, {9000}, ui::itemName(id));
    ui::setText(root, {9001}, counted("ui.have", player()->GetItemCount(id)));
    ui::setText(root, {9002}, names);
    ui::setText(root, {9007}, values);
    ui::setText(root, {9008}, counted("ui.buy", seen.count));
    showDiscount(root, slot);
    showPrice(root, slot, 9009);

    std::vector<int> heroes;
    _searchCharacterUsesItem(id, heroes);
    ui::show(root, {30000}, !heroes.empty());
    ui::setText(root, {30000, 9000}, ui::words("ui.shop.pupup.enable.equip"));
    // The lambda has its own copy of the heroes and doesn't depend on the local list.
    ui::fillTable(root, {30000, 550000}, heroes.size(), [heroes](Node& row, int index) {
        if (const ST_Character* hero = player()->GetCharacter(heroes[index]))
            LayoutManager::makeCharacterBoxUI(ui::find(&row, {10000}), hero->id, hero->reinforcementRank, hero->star,
                hero->level, 8000, 8001, 8002, 9000);
    });
    onPopup(kBuy, [this, slot, seen, price] { _tryBuyItem(slot, seen, price); });
}

// The shop may have new goods by now, or a sale is over: only what the player has seen is bought, at the price shown.
void StoreLayer::_tryBuyItem(int slot, const ST_ShopItem& seen, const ST_Point& price)
{
    const ST_ShopItem* wanted = good(slot);
    ST_Point now;
    // The price of this moment, to hold against the one shown: if 80 was shown in a sale and it is
    // 100 now, nothing is bought and the shelves are drawn anew.
    player()->CanPurcahseShopItem(kind_, slot, seen.itemId, now);
    if (!wanted || wanted->isSold || wanted->itemId != seen.itemId || wanted->count != seen.count
        || now.type != price.type || now.value != price.value) {
        callback_updateUI();
        return ui::toast(toastBox(), {}, ui::words("ui.shop.changed"));
    }
    // Crystals and game money lead to a popup for getting more, medals to a toast. Any other type
    // goes on to the request even when the purse here says no.
    if (!player()->HasPoint(price.type, price.value))
        switch (price.type) {
        case POINT_CRYSTAL:
            return makeGoChargeCrystalPopup();
        case POINT_GAME_MONEY:
            return makeGoChargeGamemoneyPopup();
        case POINT_TOWER_MEDAL:
        case POINT_PVP_MEDAL:
        case POINT_PVP3:
        case POINT_GUILD_MEDAL:
        case POINT_COLLECTION_MEDAL:
            return ui::toast(toastBox(), {}, ui::words("ui.store.need.more.point"));
        default:
            break; // the server knows
        }
    // Comes before the next test, which would otherwise catch a trader who has left and redraw
    // without a word.
    if (hasLeft())
        return ui::toast(toastBox(), {}, ui::words("ui.shop.expire.open.time"));
    // goods() can't be null here, since wanted was found in it. For a shop that stays,
    // schedule_tickStoreTime() is already asking for the new list.
    if (Player::getCurrentTimeT() >= goods()->closeTime)
        return callback_updateUI(); // new goods are on their way
    // The reply is matched against these two, so they are set before the request goes out.
    asked_ = *wanted;
    askedSlot_ = slot;
    hub().ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM(static_cast<E_SHOP_TYPE>(kind_), slot, seen.itemId);
}

void StoreLayer::onBought(bool isDone)
{
    // Emptied whether the purchase worked or not. A reply without a purchase under way finds slot
    // -1, hence no good, and if it reports success the data is loaded anew.
    const int slot = std::exchange(askedSlot_, -1);
    if (!isDone) {
        Node* root = pushMessage(
            "PopupOkCancel.xml", "popup.store.ok.cancel", "buy failed. check network..", {ui::kPopupSecond});
        return ui::setText(root, {9001}, "[ Fail Popup ]");
    }
    // The list may have changed between request and reply. The purchase is booked here only if the
    // same item is still in the slot and PurcahseShopItem() accepts it; otherwise the server's
    // data replaces what is here.
    const ST_ShopItem* bought = good(slot);
    ST_Point price, gained;
    if (!bought || bought->itemId != asked_.itemId
        || !player()->PurcahseShopItem(kind_, slot, asked_.itemId, price, gained))
        return hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD(); // the server has given what isn't known here
    callback_updateUI();
    // The number of lines from BUY1 on that this keeper has: with 3, the choice falls on BUY1 to
    // BUY1 + 2.
    const int thanks = kind_ == SHOP_NORMAL || kind_ == SHOP_PVP || kind_ == SHOP_PVP3 ? 3 : 4;
    _setNpcChatText(CNpcChatData::BUY1 + engine::random31() % thanks);
}

// --- Selling

void StoreLayer::_checkSellItems()
{
    // A trader who is gone buys nothing, so no offer is made at a closed shop.
    if (!player() || !player()->GetItemInfoMgr() || kind_ < 0 || !isShopOpen())
        return;
    const std::vector<ST_Item> junk = junkOf(*player());
    std::int64_t total = 0;
    // Reckoned in 64 bits from the first product on, as count times price may not fit into 32.
    for (const ST_Item& stack : junk)
        total += std::int64_t{stack.count} * player()->GetItemInfoMgr()->GetItemInfo(stack.itemId)->slSellMoney;
    std::int64_t bonus = 0;
    // Only the guild's shop pays a bonus, a percentage by the guild's level. Without the guild's
    // data no offer is made at all; without a row for the level the offer stands with a bonus of
    // 0. The division drops fractions: 15 percent of 1250 gives 187.
    if (kind_ == SHOP_GUILD) {
        constexpr auto trade = CGuildInfoMgr::REINFORCEMENT_ITEM_SALE;
        ST_GuildData guild;
        if (!hub().GetGuildMgr() || !hub().GetGuildMgr()->GetGuildData(player()->guild.uniqueNumber, guild))
            return;
        const auto* table = player()->GetGuildInfoMgr();
        const auto* level = table ? table->GetGuildReinforcementInfo(trade, guild.reinforcementLevels[trade]) : nullptr;
        bonus = level ? total * level->ucGrowValue[0] / 100 : 0;
    }
    if (junk.empty())
        return;
    pushPopup(kSellPopup);
    ui::fillTable(popupRoot(), {550000}, junk.size(), [junk](Node& row, int index) {
        ui::showItem(ui::find(&row, {10000}), junk[index].itemId);
        ui::setText(&row, {9000}, text::format("%s x %d", ui::itemName(junk[index].itemId), int{junk[index].count}));
    });
    std::string sum = StringManager::createWithCommaFormat(std::to_string(total));
    if (bonus > 0)
        sum += " (+" + StringManager::createWithCommaFormat(std::to_string(bonus)) + ")";
    ui::setText(popupRoot(), {9001}, sum);
    // The popup keeps the stacks it has listed, so what is sold is what the player saw. The bonus
    // stands apart in the text but is part of the gold.
    onPopup(kSell, [this, junk, gold = total + bonus] { sell(junk, gold); });
}

void StoreLayer::sell(const std::vector<ST_Item>& junk, std::int64_t gold)
{
    // The popup may have been open past the trader's closing time.
    if (hasLeft())
        return ui::toast(toastBox(), {}, ui::words("ui.shop.expire.open.time"));
    // The check takes an int, so a larger sum is cut to the highest one instead of turning
    // negative. The sum serves this check alone; the request carries only the stacks and the
    // shop's kind.
    const auto money = static_cast<int>(std::min<std::int64_t>(gold, std::numeric_limits<std::int32_t>::max()));
    if (!check_PointOver(POINT_GAME_MONEY, money, 0, toastBox()))
        return;
    std::vector<SellItem> items;
    for (const ST_Item& stack : junk)
        items.push_back({stack.itemId, stack.count});
    hub().ZYRPlayer_PACKET_REQ_ITEMS_SELL(items, static_cast<std::int8_t>(kind_));
}
