// Gold and stamina for crystals, and the questions that lead there when something runs short.
#include "AbsLayer.h"
#include "GameContext.h"
#include "data/ChargeInfoMgr.h"
#include "data/Contents.h"
#include "data/VIPInfoMgr.h"
#include "engine/action/Actions.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <cmath>

using engine::Node;

namespace {

constexpr const char* kGoldPopup = "ChargeGameMoneyPopup.xml";
constexpr const char* kGoldMorePopup = "ChargeGameMoneyMorePopup.xml";
constexpr const char* kStaminaPopup = "ChargeWingPopup.xml";
constexpr const char* kGrowList = "schedule_runAction";
constexpr int kToast = 30000;
constexpr float kSlideSeconds = 0.2f;

// Rows are numbered from 1 by purchase: after 3 purchases the next one costs what row 4 says. Null
// when there is no player, no table or no such row; callers then offer nothing.
const ST_ChargeGamemoney* nextGold()
{
    const Player* player = AbsLayer::player();
    const ChargeInfoMgr* charges = player ? player->GetChargeInfoMgr() : nullptr;
    return charges
        ? charges->GetChargeGamemoneyInfo(static_cast<std::int16_t>(player->purchases.gameMoneyChargeCount + 1))
        : nullptr;
}

const ST_ChargeWing* nextStamina()
{
    const Player* player = AbsLayer::player();
    const ChargeInfoMgr* charges = player ? player->GetChargeInfoMgr() : nullptr;
    // Same rule as for gold, but with its own counter and table.
    return charges ? charges->GetChargeWingInfo(static_cast<std::int16_t>(player->purchases.staminaChargeCount + 1))
                   : nullptr;
}

// What the player's VIP level adds to a purchase.
class VipBonus {
public:
    // The member pointer picks which rate of the VIP row applies, so gold and stamina share this
    // class. A missing player, table or row gives a rate of 0, meaning no bonus.
    explicit VipBonus(float ST_VIPInfo::*rate)
    {
        const Player* player = AbsLayer::player();
        const auto* table = player ? player->GetVIPInfoMgr() : nullptr;
        const auto* info = table ? table->GetVIPInfo(static_cast<std::uint8_t>(player->GetVIPLevel())) : nullptr;
        rate_ = info ? info->*rate : 0;
    }
    explicit operator bool() const { return rate_ > 0; }
    // Rounded, because a float product can land just under the whole number and a plain cast would
    // then show one percent too little. A rate of 0.15 shows as 15.
    int percent() const { return static_cast<int>(std::lround(rate_ * 100)); }
    // Returns the whole amount with the bonus in it, not the bonus alone.
    int added(int amount) const { return amount + vipBonus(amount, rate_); }

private:
    float rate_;
};

std::string vipBonusText(const char* key, const VipBonus& bonus)
{
    // The player is read only when there is a bonus, and a bonus above 0 can't exist without a
    // player.
    return bonus ? ui::words(key, ui::vipName(AbsLayer::player()->GetVIPLevel()), bonus.percent()) : "";
}

void showCrystalTickets(Node* root, int button)
{
    ui::show(root, {90000});
    // Exactly the button passed in stays visible; the other two are hidden, since the three
    // questions share one layout.
    for (const int tag : {22007008, 22007009, 22007010})
        ui::show(root, {90000, tag}, tag == button);
}

}

// --- Something runs short

static void offer(AbsLayer& layer, const char* name, const char* question, int ticketButton)
{
    if (Node* root = layer.pushMessage("PopupOkCancel_goCharge.xml", name, ui::words(question)))
        showCrystalTickets(root, ticketButton);
}

void AbsLayer::makeGoChargeCrystalPopup()
{
    offer(*this, "GoChargeCrystal_PopupOkCancel.xml", "ui.PopupText.GoChargeCrystal", 22007010);
}

void AbsLayer::makeGoChargeGamemoneyPopup()
{
    constexpr const char* name = "GoChargeGamemoney_PopupOkCancel.xml";
    // Tested before offer pushes the popup, so the voice speaks once and not again while the
    // question is already on top.
    if (!isTopPopup(name))
        keeperVoice().playSystemMessage("insufficient_gold");
    offer(*this, name, "ui.PopupText.GoChargeGameMoney", 22007009);
}

void AbsLayer::makeGoChargeWingPopup()
{
    offer(*this, "GoChargeWing_PopupOkCancel.xml", "ui.PopupText.GoChargeWing", 22007008);
}

bool AbsLayer::canPayOrOffer(const ST_Point& price)
{
    // True has no side effect. False means the player has already been told, by a question or a
    // toast, so callers simply stop. No player counts as unable to pay.
    if (player() && player()->canPay(price.type, price.value, price.param))
        return true;
    switch (price.type) {
    case POINT_CRYSTAL:
        makeGoChargeCrystalPopup();
        break;
    case POINT_GAME_MONEY:
        makeGoChargeGamemoneyPopup();
        break;
    case POINT_STAMINA:
        makeGoChargeWingPopup();
        break;
    default:
        // Kinds without a shop of their own get a toast whose text key is built from the type:
        // type 7 reads "ui.need.point.type.7".
        layouts().showToast(ui::words(text::format("ui.need.point.type.%d", price.type), int{price.value}));
    }
    return false;
}

// --- Gold

void AbsLayer::chargeGoldOrOfferCrystals()
{
    const auto* next = nextGold();
    // Without a next purchase nothing happens, and no question is asked either.
    if (next && canPayOrOffer({POINT_CRYSTAL, next->ssCrystal, 0}))
        goChargeGamemoneyPopup();
}

void AbsLayer::goChargeGamemoneyPopup()
{
    Node* toast = ui::find(popupRoot(), {100000});
    if (!check_OpenContents(CONTENTS_GOLD_PURCHASE, 0, toast ? toast : ui::find(getMenu(), {20000})))
        return;
    // The row counters and the history are emptied together, because fillGoldRow uses the counters
    // as indexes into the history. It has to happen before the popup is made, which reads shown to
    // decide whether the list appears.
    goldRows_ = {};
    player()->clearGameMoneyHistory();
    makeChargeGamemoneyPopup();
}

void AbsLayer::makeChargeGamemoneyPopup()
{
    if (isTopPopup(kGoldPopup))
        return;
    pushPopup(kGoldPopup);
    Node* root = popupRoot();
    // False when the popup is opened fresh, true after onGoldBought. With rows the buttons start
    // disabled, and fillGoldRow enables them once the last new row has arrived.
    const bool hasRows = goldRows_.shown > 0;
    ui::show(root, {20000}, hasRows);
    ui::show(root, {90000});
    makeChargeGamemoneyPopupButton(!hasRows);
    auto* table = ui::find<engine::TableView>(root, {20000, 500000});
    if (!table)
        return;
    table->setVisible(true);
    table->setFillOrder(engine::FillOrder::TopDown);
    table->setSource(&tableView_);
    table->setDelegate(&tableView_);
    // Source and delegate have to be set first, since reloading asks them for the rows.
    if (hasRows)
        table->reload();
}

void AbsLayer::makeChargeGamemoneyPopupButton(bool enable)
{
    if (!isTopPopup(kGoldPopup))
        return;
    Node* root = popupRoot();
    for (const int button : {22007002, 22007003}) {
        ui::show(root, {button});
        ui::enable(root, {button}, enable);
    }
    ui::enable(root, {20000, 25007003}, !enable); // keeps touches from the list while it grows

    ui::showOnly(root, {10000}, 10000, {10000, 20000});
    ui::setText(root, {10000, 9000}, ui::words("ui.PopupText.ChargeGameMoney"));
    const VipBonus bonus(&ST_VIPInfo::fGameMoneyChargeBonusPercent);
    // Without a next row both labels keep the text they had.
    if (const auto* next = nextGold()) {
        ui::setText(root, {10000, 10000, 9000}, std::to_string(next->ssCrystal));
        ui::setText(root, {10000, 10000, 9001}, std::to_string(bonus.added(next->slGameMoney)));
    }
    ui::setText(root, {10000, 9001}, vipBonusText("ui.PopupText.ChargeGameMoney.vipbonus", bonus));
}

void AbsLayer::makeChargeGamemoneyMorePopup()
{
    if (isTopPopup(kGoldMorePopup) || !player())
        return;
    pushPopup(kGoldMorePopup);
    int count = 0;
    int crystals = 0;
    int gold = 0;
    // Fills all three numbers for the largest purchase on offer. The return value isn't needed
    // here; buyGoldOften asks again and uses it when the player confirms.
    player()->Get_GameMoney_ChargeInfo(count, crystals, gold);
    Node* group = ui::find(popupRoot(), {10000});
    ui::setText(group, {9000}, ui::words("ui.PopupText.TryChargeGameMoneyCount", count));
    ui::setText(group, {9001}, std::to_string(crystals));
    ui::setText(group, {9002}, std::to_string(gold));
    ui::setText(group, {9003},
        vipBonusText("ui.PopupText.ChargeGameMoney.vipbonus", VipBonus(&ST_VIPInfo::fGameMoneyChargeBonusPercent)));
}

// --- The list of gold purchases: the latest on top, each new one pushes the others down

void AbsLayer::onGoldBought(const Packet& packet)
{
    // base is the number of rows from earlier purchases, shown those visible now, and target where
    // the list ends. A first purchase of 3 starts with base 0, shown 1 and target 3; a following
    // one of 2 starts with base 3, shown 3 and target 5. The rest come in one by one.
    goldRows_.shown = std::max(goldRows_.shown, 1);
    goldRows_.added = packet.payloadReader().u8(4);
    goldRows_.target = goldRows_.base + goldRows_.added;
    keeperVoice().playSystemMessage("buy_gold_ok");
    // The open popup is closed first, as makeChargeGamemoneyPopup does nothing while one of its
    // kind is on top.
    popPopup(false);
    makeChargeGamemoneyPopup();
}

static void popWithBlinks(Node* label, unsigned blinks)
{
    if (!label)
        return;
    label->setScale(1.3f);
    label->run(engine::together({engine::scaleTo(0.1f, 1), engine::blink(0.1f, blinks)}));
}

void AbsLayer::fillGoldRow(Node& row, int index)
{
    const auto& history = player()->gameMoneyHistory();
    // The history runs from oldest to newest and the list the other way: with 3 rows shown, row 0
    // is purchase 2 and row 2 is purchase 0. The check below covers a history shorter than the
    // counters say.
    const int purchase = goldRows_.shown - 1 - index;
    if (purchase < 0 || purchase >= static_cast<int>(history.gameMoney.size()))
        return;
    const auto at = static_cast<std::size_t>(purchase);
    const VipBonus bonus(&ST_VIPInfo::fGameMoneyChargeBonusPercent);
    ui::setText(&row, {9000}, std::to_string(history.crystals[at]));
    ui::setText(&row, {9001}, ui::words("ui.use"));
    ui::setText(&row, {9002}, std::to_string(history.gameMoney[at]));
    ui::setText(&row, {9003}, ui::words("ui.get"));
    ui::setText(&row, {9004}, bonus ? ui::words("ui.PopupText.ChargeGameMoney.vipbonus.get", bonus.percent()) : "");
    // Only the top row drives the growth; otherwise each row filled would start another step.
    if (index != 0)
        return;

    // False for the first fill after a later purchase, when the top row is still an old one and
    // mustn't blink.
    const bool isNew = goldRows_.base < goldRows_.shown;
    const bool growsOn = goldRows_.shown < goldRows_.target;
    if (isNew)
        popWithBlinks(ui::find(&row, {9004}), growsOn ? 5 : 3);
    // Each step starts the next: this timer slides the rows down, the reload adds one, and filling
    // the new top row comes back here until shown reaches target.
    if (growsOn)
        return once(kGrowList, 0.1f, [this](float dt) { schedule_runAction(dt); });
    // The list is complete. Moving base up keeps these rows from counting as new at the next
    // purchase.
    goldRows_.base = goldRows_.shown;
    makeChargeGamemoneyPopupButton(true);
}

void AbsLayer::schedule_runAction(float)
{
    // If the popup is no longer on top, the growth ends here and no reload is scheduled.
    auto* table = isTopPopup(kGoldPopup) ? ui::find<engine::TableView>(popupRoot(), {20000, 500000}) : nullptr;
    if (!table)
        return;
    // Every visible row moves down by its own height and leaves a gap at the top. The reload waits
    // as long as the slide takes, so the new row appears only when the gap is open.
    for (engine::TableCell* cell : table->cells())
        cell->run(engine::moveBy(kSlideSeconds, {0, -cell->height()}));
    once("callfunction_reloadData", kSlideSeconds, [this](float) { callfunction_reloadData(); });
}

void AbsLayer::callfunction_reloadData()
{
    // Capped at target, so that a late call can't ask for a purchase the history lacks. The
    // counter grows even if the popup has been closed meanwhile.
    goldRows_.shown = std::min(goldRows_.shown + 1, goldRows_.target);
    if (auto* table = isTopPopup(kGoldPopup) ? ui::find<engine::TableView>(popupRoot(), {20000, 500000}) : nullptr)
        table->reload();
}

// --- Stamina

void AbsLayer::makeChargeWingPopup()
{
    // A second popup isn't pushed over an open one of the same kind.
    if (!player() || !player()->GetDefineInformation() || isTopPopup(kStaminaPopup))
        return;
    pushPopup(kStaminaPopup);
    Node* root = popupRoot();
    ui::setText(root, {ui::kText}, "");
    ui::show(root, {90000});
    Node* group = ui::find(root, {10000});
    ui::setText(group, {9000}, ui::words("ui.PopupText.ChargeGameWing"));
    const VipBonus bonus(&ST_VIPInfo::fStaminaChargeBonusPercent);
    ui::setText(group, {9003}, vipBonusText("ui.PopupText.ChargeGameWing.vipbonus", bonus));
    if (const auto* next = nextStamina()) {
        ui::setText(group, {9001}, std::to_string(next->ssCrystal));
        ui::setText(group, {9002}, std::to_string(bonus.added(next->ssWing)));
    }
}

// --- Buttons

namespace {

void offerCrystals(AbsLayer& layer)
{
    layer.popPopup(true);
    layer.makeGoChargeCrystalPopup();
}

void buyGold(AbsLayer& layer, int count)
{
    std::int64_t gold = 0;
    if (!AbsLayer::player()->GetMaxChargeGameMoney(count, gold))
        return;
    // The amount is added up in 64 bits but checked as an int, so it is cut at the int limit:
    // 3000000000 becomes 2147483647 instead of wrapping to a negative number.
    const int amount = static_cast<int>(std::min<std::int64_t>(gold, std::numeric_limits<int>::max()));
    // The request leaves only if the check lets the added gold through; the node passed along is
    // the popup's own place for the message.
    if (layer.check_PointOver(POINT_GAME_MONEY, amount, 0, ui::find(layer.popupRoot(), {kToast})))
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_GAMEMONEY_CHARGE(static_cast<std::uint8_t>(count));
}

void buyGoldOnce(AbsLayer& layer)
{
    const auto* next = nextGold();
    if (next && layer.canPayOrOffer({POINT_CRYSTAL, next->ssCrystal, 0}))
        buyGold(layer, 1);
}

void buyGoldOften(AbsLayer& layer)
{
    int count = 0;
    int crystals = 0;
    int gold = 0;
    // False leads to the crystal question, which replaces this popup.
    if (AbsLayer::player()->Get_GameMoney_ChargeInfo(count, crystals, gold))
        buyGold(layer, count);
    else
        offerCrystals(layer);
}

void buyStamina(AbsLayer& layer)
{
    const auto* next = nextStamina();
    if (!next)
        return;
    // Tested by hand and not with canPayOrOffer, because the stamina popup has to close before the
    // crystal question opens.
    if (!AbsLayer::player()->canPay(POINT_CRYSTAL, next->ssCrystal))
        return offerCrystals(layer);
    if (layer.check_PointOver(POINT_STAMINA, next->ssWing, 0, ui::find(layer.popupRoot(), {kToast})))
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_STAMINA_CHARGE();
}

// One row per button, valid only while its popup is on top: the same tag means different things in
// different popups. The actions use the player without a test, as chargeMenuCallback requires one
// before it calls them.
constexpr struct {
    const char* popup;
    int button;
    void (*act)(AbsLayer& layer);
} kButtons[] = {
    {kGoldPopup, 22007002, buyGoldOnce},
    {kGoldPopup, 22007004, buyGoldOnce},
    {kGoldPopup, 22007003,
        [](AbsLayer& layer) {
            layer.popPopup(false);
            layer.makeChargeGamemoneyMorePopup();
        }},
    {kGoldPopup, 22007005,
        [](AbsLayer& layer) {
            layer.popPopup(false);
            layer.makeChargeVIPPopup();
        }},
    {kGoldMorePopup, 22007002, buyGoldOften},
    {kGoldMorePopup, 22007003,
        [](AbsLayer& layer) {
            layer.popPopup(false);
            layer.makeChargeGamemoneyPopup();
        }},
    {kStaminaPopup, 22007002, buyStamina},
    {kStaminaPopup, 22007003, [](AbsLayer& layer) { layer.popPopup(true); }},
    {kStaminaPopup, 22007010,
        [](AbsLayer& layer) {
            layer.popPopup(false);
            layer.makeChargeCrystalPopup("Duration");
        }},
};

}

bool AbsLayer::chargeMenuCallback(Node* sender)
{
    for (const auto& row : kButtons)
        if (isTopPopup(row.popup) && sender->tag() == row.button && player()) {
            // Returns right after the action, which may have closed the popup or opened another
            // that a later row would match.
            row.act(*this);
            return true;
        }
    return false;
}
