/*
 * Carries out two kinds of trade, each from a popup through a request to the reply that hear()
 * sorts out. A sale is remembered in sale_ from the request until a reply, a timeout or a fresh
 * load of the data ends it; meanwhile no second sale can start and the buttons are blocked. A
 * composition keeps no such state: it is checked, sent, and finished when the reply accepts it.
 * Both end in changed_, after which the screen shows the new bag.
 */
#include "game/system/items/ItemTrade.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <algorithm>
#include <memory>

namespace {

constexpr const char* kCompositePopup = "PieceCompositePopup.xml";
constexpr int kMinus = 22007003;
constexpr int kPlus = 22007004;
constexpr int kMost = 22007005;
constexpr int kToast = 40000;
constexpr const char* kAnswerTime = "saleAnswer";
constexpr float kPatienceSeconds = 12; // as long as the hub waits for a reply

// Needs a player. The offers make sure of one through itemInfoOf(), which gives null without a
// player.
Player& me()
{
    return *AbsLayer::player();
}

// As many as the purse has room for; one can always be tried, so that the player is told why not.
int mostToSell(const ST_ItemInfo& item)
{
    constexpr std::int64_t fullPurse = 99999999;
    const int owned = me().GetItemCount(item.slItemUniqueNumber);
    const std::int64_t room = std::max<std::int64_t>(fullPurse - me().purse.gameMoney, 0);
    // With 99999000 in the purse and a price of 300, the room is 999 and 3 can be sold. A full
    // purse gives 0, raised to 1. The upper bound is at least 1 because clamp needs its bounds in
    // order, and a price of 0 is kept away from the division.
    return item.slSellMoney > 0
        ? static_cast<int>(std::clamp<std::int64_t>(room / item.slSellMoney, 1, std::max(owned, 1)))
        : owned;
}

}

const ST_ItemInfo* itemInfoOf(int item)
{
    const ItemInfoMgr* items = AbsLayer::player() ? me().GetItemInfoMgr() : nullptr;
    return items ? items->GetItemInfo(item) : nullptr;
}

ItemTrade::ItemTrade(AbsLayer& screen, std::function<void()> changed)
    : screen_(screen)
    , changed_(std::move(changed))
{
}

// --- Selling

void ItemTrade::offerSale(const char* popup, int id)
{
    const ST_ItemInfo* item = itemInfoOf(id);
    if (!item)
        return;
    salePopup_ = popup;
    screen_.pushPopup(popup, true);
    engine::Node* root = screen_.popupRoot();
    ui::showItem(ui::find(root, {20000}), id);
    ui::setText(root, {20000, 9000}, ui::itemName(id));
    ui::setText(root, {9000}, std::to_string(me().GetItemCount(id)));
    ui::setNumber(root, {9001}, item->slSellMoney);

    // The handlers below are separate copies, so the number they change and read lives in one
    // shared place for as long as they do.
    const auto chosen = std::make_shared<int>(1);
    const int most = mostToSell(*item);
    // Every change goes through here, which keeps the number in range and the texts and buttons in
    // step with it. At 1 of 3 only plus is enabled, at 3 of 3 only minus.
    const auto choose = [this, chosen, most, price = std::int64_t{item->slSellMoney}](int count) {
        *chosen = std::clamp(count, 1, most);
        ui::setText(screen_.popupRoot(), {9002}, text::format("%d/%d", *chosen, most));
        ui::setNumber(screen_.popupRoot(), {9003}, *chosen * price);
        ui::enable(screen_.popupRoot(), {kMinus}, *chosen > 1);
        ui::enable(screen_.popupRoot(), {kPlus}, *chosen < most);
    };
    choose(1);
    screen_.inPopup(kMinus, [=](engine::Node*) { choose(*chosen - 1); });
    screen_.inPopup(kPlus, [=](engine::Node*) { choose(*chosen + 1); });
    screen_.inPopup(kMost, [=](engine::Node*) { choose(most); });
    screen_.inPopup(ui::kPopupOk, [this, chosen, id](engine::Node*) { sell(id, *chosen); });
}

void ItemTrade::sell(int item, int count)
{
    const int money = count * itemInfoOf(item)->slSellMoney;
    // Things that bring no money skip the check of the purse.
    if (sale_
        || (money > 0 && !screen_.check_PointOver(POINT_GAME_MONEY, money, 0, ui::find(screen_.popupRoot(), {kToast}))))
        return;
    // Set before the request goes out, so that the reply finds it.
    sale_ = ST_Item{item, static_cast<std::int16_t>(count)};
    layouts().netwait_blockButtons(true); // only this screen can take what is sold out of the bag
    // Without a reply nobody knows whether the sale took place, so it is forgotten and the data is
    // loaded again. A reply that comes later finds sale_ empty and changes nothing.
    screen_.once(kAnswerTime, kPatienceSeconds, [this](float) {
        endSale();
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    });
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_ITEM_SELL(item, count);
}

std::optional<ST_Item> ItemTrade::endSale()
{
    // Only a running sale has blocked the buttons, so without one nothing is unblocked here.
    if (sale_) {
        screen_.cancel(kAnswerTime);
        layouts().netwait_blockButtons(false);
    }
    return std::exchange(sale_, std::nullopt);
}

void ItemTrade::onSold(bool isAccepted)
{
    // Comes before the checks, so that a refusal frees the buttons too.
    const auto sold = endSale();
    if (!sold || !isAccepted || !me().update_Item_Sell(sold->itemId, sold->count))
        return;
    if (screen_.isTopPopup(salePopup_))
        screen_.popPopup(true);
    changed_();
}

// --- Putting together

void ItemTrade::offerComposition(int id)
{
    const ST_ItemInfo* piece = itemInfoOf(id);
    if (!piece)
        return;
    screen_.pushPopup(kCompositePopup, true);
    engine::Node* root = screen_.popupRoot();
    ui::showItem(ui::find(root, {20000}), id);
    ui::setText(root, {9000}, text::format("%d/%d", me().GetItemCount(id), piece->ucNeedCount));

    const int target = me().GetItemInfoMgr()->GetItemTargetItem(id, 0);
    const ST_ItemInfo* result = itemInfoOf(target);
    ui::show(root, {30000}, result);
    // The popup stays open without a result, and its OK button gets no action from here.
    if (!result)
        return;
    ui::showItem(ui::find(root, {30000}), target);
    ui::setText(root, {9001}, ui::itemName(target));
    ui::setNumber(root, {9002}, result->sl64CompositeUseGameMoney);
    screen_.inPopup(ui::kPopupOk, [this, id, target](engine::Node*) { compose(id, target); });
}

void ItemTrade::compose(int piece, int target)
{
    engine::Node* message = ui::find(screen_.popupRoot(), {kToast});
    // The checks go from the nearest cause to the widest, and the first that fails says why: too
    // few of this piece, too little money, other parts missing, and last whether the bag can take
    // the result.
    if (me().GetItemCount(piece) < itemInfoOf(piece)->ucNeedCount)
        return ui::toast(message, {}, ui::words("ui.Error.2"));
    if (!me().canPay(POINT_GAME_MONEY, itemInfoOf(target)->sl64CompositeUseGameMoney))
        return ui::toast(message, {}, ui::words("ui.Error.3"));
    if (!me().items().CanCompositeItem(target)) // it needs more than this piece
        return ui::toast(message, {}, ui::words("ui.Characterinfo.equipItem.firstCraft"));
    if (screen_.check_PointOver(POINT_ITEM, 1, target, message))
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_ITEM_COMPOSITE(target);
}

void ItemTrade::onComposed()
{
    if (screen_.isTopPopup(kCompositePopup))
        screen_.popPopup(true);
    changed_();
    // Shown on the screen's own view, since the popup with its toast may just have been closed.
    ui::toast(screen_.getView(), {30000}, ui::words("ui.PieceComposite.success"));
}

void ItemTrade::hear(const AbsLayer::Packet& packet)
{
    const bool isAccepted = packet.payloadReader().i32(0) == 1;
    // A sale is passed on even when refused, as it has to be ended. A refused composition matches
    // no branch, and a load of data ends the sale whatever its first number says.
    if (packet.id == reply::ItemSold)
        onSold(isAccepted);
    else if (packet.id == reply::ItemComposed && isAccepted)
        onComposed();
    else if (packet.id == reply::DataLoad)
        endSale();
}
