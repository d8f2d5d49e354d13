// Sweeping a stage: pass tickets, or crystals for plain ones, take the place of the battles.
#include "game/system/adventure/MapInfoLayer.h"

#include "GameContext.h"
#include "data/DefineInformation.h"
#include "data/MapInfoMgr.h"
#include "engine/action/Actions.h"
#include "game/system/adventure/ShopNotice.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "player/CEventMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr float kBeat = 0.25f; // one item after the other
constexpr int kItemsInRow = 5;
constexpr int kLight = 8014;

// The counter outlives a single popup and is read when an item shows, not when it is queued, so
// the sounds rise in the order of appearance and start again at 0 after 9.
int popSound = 0; // each is higher than the one before

// The place sets the delay: place 3 stays hidden for 3 × 0.25 = 0.75 seconds, then appears at one
// and a half times its size and springs back to 1. A null node is ignored.
void popIn(engine::Node* node, int place)
{
    if (!node)
        return;
    node->setVisible(false);
    node->setScale(1.5f);
    node->run(engine::sequence({engine::wait(static_cast<float>(place) * kBeat), engine::show(), engine::call([] {
                                    sounds().playEffect(text::format("s/gacha_pop%d.mp3", popSound));
                                    popSound = (popSound + 1) % 10;
                                }),
        engine::easeElasticOut(engine::scaleTo(kBeat, 1), 0.1f)}));
}

}

// --- Tickets

int MapInfoLayer::ticketCount(int ticketType) const
{
    const ItemInfoMgr* items = player()->GetItemInfoMgr();
    return items ? player()->GetItemCount(items->GetTicketItemUniqueNumber(static_cast<std::uint8_t>(ticketType))) : 0;
}

void MapInfoLayer::passMany()
{
    const int count = clears().left;
    // The VIP level matters only when the stamina would suffice; with too little, pass gets the
    // call and shows its stamina popup instead.
    if (player()->GetCurrentStamina() >= stamina() * count && player()->GetVIPLevel() < multiPassVipLevel_) {
        ask("buy_crystal_popup", ui::words("ui.map.pass.ticket.vip3", ui::vipName(multiPassVipLevel_)), "",
            ui::words("ui.map.pass.ticket.vip2"));
        return onPopup(ui::kPopupOk, [this] { makeChargeCrystalPopup("Normal"); });
    }
    pass(count);
}

// The checks run in a fixed order: a batch still pending, stamina, tickets, then the way to buy
// them. Tickets must cover the whole batch, so 3 tickets for 5 passes are handled as too few.
void MapInfoLayer::pass(int count)
{
    if (sentPasses_ > 0)
        return;
    if (player()->GetCurrentStamina() < stamina() * count)
        return makeGoChargeWingPopup();
    if (ticketCount(ticketType_) >= count) {
        // True means a warning is open and its OK button sends the batch, so nothing may be sent
        // here. The 0 says that no tickets are bought.
        if (!_eventTicketWarnningCheck(count))
            sendPass(0, count);
        return;
    }
    if (ticketType_ == ITEM_TICKET)
        return offerTickets(count);
    ui::toast(getView(), {100000},
        ui::words(ticketType_ == ITEM_SPECIAL_TICKET ? "ui.map.pass.ticket.buy1.special"
                                                     : "ui.map.pass.ticket.buy1.advanced"));
}

// All of them are bought, however many the player has.
void MapInfoLayer::offerTickets(int count)
{
    const auto* rules = player()->GetDefineInformation();
    if (!rules)
        return;
    // With a fee of 2, a player who holds 3 tickets and wants 5 passes pays 10, not 4.
    const int price = rules->pass_ticket_buy_fee * count;
    ask("buy_crystal_pass", ui::words("ui.map.pass.ticket.buy1"),
        count > 1 ? ui::words("ui.map.pass.ticket.buy2", price, count) : ui::words("ui.map.pass.ticket.buy3", price));
    onPopup(ui::kPopupOk, [this, price, count] {
        // The crystals are checked when OK is pressed, against the price that was shown; price and
        // count are copied into the callback because the locals are gone by then.
        if (!player()->HasPoint(POINT_CRYSTAL, price))
            return makeGoChargeCrystalPopup();
        sendPass(count, count);
    });
}

// Events that reward battles don't count the ones that golden tickets skip.
bool MapInfoLayer::_eventTicketWarnningCheck(int count)
{
    const CEventMgr* events = hub().GetEventMgr();
    if (ticketType_ != ITEM_ADVANCED_TICKET || !events)
        return false;
    const auto isOn = [&](int type) { return events->IsExistEventStatus(type, Player::getCurrentTimeT()); };
    const int type = map()->getType();
    // Normal maps look at one pair of event types and hero maps at another; for other map types
    // the result is false and no warning appears.
    const bool isTouched =
        CMapMgr::IsNormalMapType(type) ? isOn(8) || isOn(10) : type == CMapInfo::TYPE_HERO && (isOn(11) || isOn(13));
    if (!isTouched)
        return false;
    ask("advaned_ticket_event_warnning", "", ui::words("ui.advaned.pass.warnning"));
    onPopup(ui::kPopupOk, [this, count] { sendPass(0, count); });
    return true;
}

void MapInfoLayer::sendPass(int bought, int count)
{
    _enable_btn_pass_n_go(false);
    // Kept for closePassResult, which compares it with the level after the answer, so it has to be
    // read before the request goes out.
    levelBeforePass_ = player()->purse.level;
    sentPasses_ = count;
    // A count still above zero when the timer fires means that no answer has cleared it, so the
    // player's data is loaded afresh instead of repeating the passes.
    once("lostPass", 15, [this](float) { // the answer to the load frees the buttons
        if (sentPasses_ > 0)
            hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    });
    hub().ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, bought, count, stage_.mapId, static_cast<std::uint8_t>(ticketType_));
}

// Nobody waits for the answer any more, and it may be lost.
MapInfoLayer::~MapInfoLayer()
{
    if (sentPasses_ > 0 && player())
        hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

void MapInfoLayer::_enable_btn_pass_n_go(bool enable)
{
    for (const int button : {PassMany, PassOnce, Enter})
        ui::enable(getView(), {button}, enable);
}

// --- What the passes brought

void MapInfoLayer::showPassResult()
{
    pushPopup("PopupTicketResult.xml");
    ui::hide(popupRoot(), {kLight});
    shownSections_ = 0;
    isRevealing_ = true;
    revealNextPass();
}

// The bonus of the tickets is the section behind the passes.
std::vector<ST_Item> MapInfoLayer::itemsOfSection(int section) const
{
    const auto passes = static_cast<int>(obtained_.size());
    if (section < passes)
        return obtained_[section];
    // Counts are per pass: an item listed with 2 gives 10 after 5 passes. The section index equals
    // the number of passes here, one past the last of obtained_.
    std::vector<ST_Item> bonus;
    if (map())
        for (const CItemCandidate& item : map()->getTicketItemInfos())
            bonus.push_back({item.getItemId(), static_cast<std::int16_t>(item.getCount() * passes)});
    return bonus;
}

// Each call adds one section and queues the next call, until nothing is left and the light fades
// in.
void MapInfoLayer::revealNextPass()
{
    Node* root = popupRoot();
    auto* table = ui::find<engine::TableView>(root, {550000});
    if (!table)
        return;
    const auto passes = static_cast<int>(obtained_.size());
    // A pass without items still gets its section, but an empty bonus gets none.
    const bool hasMore = shownSections_ < passes || (shownSections_ == passes && !itemsOfSection(passes).empty());
    if (!hasMore) {
        isRevealing_ = false;
        if (auto* light = ui::find<Sprite>(root, {kLight})) {
            light->setVisible(true);
            light->setBlend(engine::Blend::additive());
            light->setOpacity(0);
            light->run(engine::forever(engine::rotateBy(3.5f, -180)));
            light->run(engine::fadeIn(1));
        }
        return;
    }

    const int section = shownSections_++;
    passRows_.clear();
    for (int shown = 0; shown < shownSections_; ++shown) {
        passRows_.push_back({PassRow::Title, shown, 0});
        if (shown < passes)
            passRows_.push_back({PassRow::Gains, shown, 0});
        const auto items = static_cast<int>(itemsOfSection(shown).size());
        // 12 items give rows starting at 0, 5 and 10. The test for 0 keeps one row even for no
        // items, where fillPassRow shows the label for an empty section.
        for (int first = 0; first == 0 || first < items; first += kItemsInRow)
            passRows_.push_back({PassRow::Items, shown, first});
    }
    table->setSource(this);
    table->reloadKeepingOffset();
    if (table->scrollSize().height > table->height())
        table->setOffset({0, 0}, kBeat); // to the bottom
    const auto items = static_cast<int>(itemsOfSection(section).size());
    // 7 items take 9 beats, or 2.25 seconds: the last one waits 6, springs for 1 and leaves 2 to
    // look at.
    const int beats = items < 1 ? 3 : items + 2;
    root->run(engine::sequence(
        {engine::wait(static_cast<float>(beats) * kBeat), engine::call([this] { revealNextPass(); })}));
}

int MapInfoLayer::numberOfCellsInTableView(engine::TableView* view)
{
    return isTopPopup("PopupTicketResult.xml") ? static_cast<int>(passRows_.size())
                                               : AbsLayer::numberOfCellsInTableView(view);
}

engine::Size MapInfoLayer::tableCellSizeForIndex(engine::TableView* view, int index)
{
    return layouts().tableCellSizeForIndex(view, passRows_.at(index).kind);
}

engine::RefPtr<engine::TableCell> MapInfoLayer::tableCellAtIndex(engine::TableView* view, int index)
{
    const auto cell = layouts().tableCellAtIndex(view, passRows_.at(index).kind);
    if (Node* row = ui::rowContent(cell))
        fillPassRow(*row, index);
    return cell;
}

void MapInfoLayer::fillPassRow(Node& row, int index)
{
    const PassRow& shown = passRows_.at(index);
    const auto passes = static_cast<int>(obtained_.size());
    const bool isBonus = shown.section >= passes;
    if (shown.kind == PassRow::Title) {
        ui::setText(&row, {9000}, std::to_string(shown.section + 1));
        ui::show(&row, {9000}, !isBonus);
        ui::show(&row, {8000}, !isBonus);
        return ui::show(&row, {8001}, isBonus);
    }
    if (shown.kind == PassRow::Gains) {
        // The battle holds totals over all passes, so each pass shows an equal share. Gains rows
        // are built only for real passes, so the divisor is at least 1.
        ui::setText(&row, {9000}, std::to_string(player()->battle.playerExp / passes));
        return ui::setText(&row, {9001}, std::to_string(player()->battle.gameMoney / passes));
    }

    const std::vector<ST_Item> items = itemsOfSection(shown.section);
    // Reloading the table fills older rows again; only the newest section pops in, the others
    // stand still.
    const bool isNew = isRevealing_ && shown.section == shownSections_ - 1;
    for (int i = 0; i < kItemsInRow; ++i) {
        Node* box = ui::find(&row, {(i + 1) * 10000});
        const std::size_t place = shown.firstItem + i;
        ui::show(box, {}, place < items.size());
        if (!box || place >= items.size())
            continue;
        ui::showItem(box, items[place].itemId);
        ui::setText(box, {ui::kText}, text::format("x %d", int{items[place].count}));
        if (isNew)
            popIn(box, static_cast<int>(place));
    }
    ui::show(&row, {9000}, items.empty());
    if (items.empty() && isNew)
        popIn(ui::find(&row, {9000}), 0);
}

void MapInfoLayer::closePassResult()
{
    popPopup(true);
    // Resetting the level keeps a later close from announcing the same rise twice.
    const int before = std::exchange(levelBeforePass_, 0);
    const int now = player()->purse.level;
    if (before > 0 && now > before)
        showTeamRankUPEffect(static_cast<short>(before), static_cast<short>(now));
    else
        showShopNotice(*this);
}

void MapInfoLayer::callFuncRankUpORUnlockEffectEnd()
{
    // The notice that closePassResult held back for the rank effect comes here.
    showShopNotice(*this);
}
