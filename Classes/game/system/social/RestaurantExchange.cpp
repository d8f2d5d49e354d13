/*
 * Runs a shop where the player trades materials for rewards, from the list of offers to the reply
 * of the server. The offers of the open tab are copied into offers_ and drawn as rows, and a press
 * on a row stores the offer's id in selected_, which the later steps look up again. For the choice
 * kinds a second popup collects items in choosing_ and moves them to chosen_ when confirmed. A
 * last popup shows what goes, then exchange() sends begin, add and end in that order, and
 * onExchanged() clears the picks and shows what came.
 */
#include "game/system/social/RestaurantExchange.h"

#include "GameContext.h"
#include "data/ExchangeInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "engine/base/Random.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "net/RequestIds.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

#include <numeric>
#include <span>

namespace {

enum Kind { EQUIPMENT = 1, SOUL_STONES = 2 }; // chosen by the player; all others are fixed

// These names are also how open popups are found again: kPopup is looked up by name before a
// redraw or a line of speech.
constexpr const char* kPopup = "RestaurantExchangePopup.xml";
constexpr const char* kConsumePopup = "RestaurantExchangeConsumePopup.xml";
constexpr const char* kRewardPopup = "RestaurantExchangeRewardPopup.xml";

// In the selection popup the tags from kChoose on are used again, two to a column: 22007002 to
// 22007009 for four columns. kConfirm, 22007010, comes right after them, so a fifth column would
// run into it.
constexpr int kChoose = 22007002;
constexpr int kPreview = 22007003;
constexpr int kExchange = 22007004;
constexpr int kFirstTab = 22007006;
constexpr int kConfirm = 22007010;
constexpr int kKeeperHimself = 22007011;

constexpr int kSoulStoneType = 9;
constexpr int kInRow = 4;
constexpr int kMostRewards = 5;

Player& me()
{
    return *AbsLayer::player();
}

CExchangeInfoMgr* offers()
{
    return AbsLayer::hub().GetExchangeInfoMgr();
}

bool isChoice(const ST_ExchangeInfo_Client& offer)
{
    return offer.kind == EQUIPMENT || offer.kind == SOUL_STONES;
}

// An endTime of 0 means no end. The second of endTime itself already counts as over.
bool isOver(const ST_ExchangeInfo_Client& offer)
{
    return offer.endTime != 0 && offer.endTime <= Player::getCurrentTimeT();
}

// A limit of 0 means that the offer may be used without end.
bool isUsedUp(const ST_ExchangeInfo_Client& offer)
{
    return offer.limit != 0 && me().GetExchangeLimitCount(offer.id) >= offer.limit;
}

// For the choice kinds the first material is not a certain item: its value is how many units the
// player must pick in all.
int neededUnits(const ST_ExchangeInfo_Client& offer)
{
    return offer.materials[0].value;
}

// A cost of another type than these makes canPayCost() false, so such an offer never becomes
// ready.
bool isPayable(const ST_Point& cost)
{
    return cost.type == POINT_CRYSTAL || cost.type == POINT_GAME_MONEY || cost.type == POINT_SUMMON_STONE;
}

// Null: this one costs nothing besides its materials.
const ST_Point* costOf(const ST_ExchangeInfo_Client& offer)
{
    // The lookup takes the number of exchanges made so far, so the price can differ from one
    // exchange to the next.
    const ST_Point* cost = offers()->GetExchangeCostPoint(offer.id, me().GetExchangeCount(offer.id));
    return cost && cost->value > 0 ? cost : nullptr;
}

std::span<const ST_Point> fixedMaterials(const ST_ExchangeInfo_Client& offer)
{
    // The count is cut to the boxes there are to show. The span copies nothing, so the offer must
    // outlive it.
    return {offer.materials, std::min<std::size_t>(offer.materialCount, kHandedMaterials)};
}

std::vector<ST_Point> rewardsOf(const ST_ExchangeInfo_Client& offer)
{
    return {offer.rewards, offer.rewards + std::min(int{offer.rewardCount}, int{kMostRewards})};
}

std::string counted(const ST_Point& point)
{
    return text::format("%s x%d", ui::pointName(point), int{point.value});
}

std::string titleOf(const ST_ExchangeInfo_Client& offer)
{
    constexpr std::size_t shown = 2;
    // A title of its own wins over the list of rewards. strnlen stops at the end of the field, so
    // a title that fills it without a closing zero is still read within bounds.
    if (offer.title[0] != '\0')
        return std::string(offer.title, strnlen(offer.title, sizeof offer.title));
    const std::vector<ST_Point> rewards = rewardsOf(offer);
    std::string title;
    // Two rewards at most are spelled out. With three, the result is like "A x1, B x2 + " and the
    // word for others.
    for (std::size_t i = 0; i < std::min(rewards.size(), shown); ++i)
        title += (i > 0 ? ", " : "") + counted(rewards[i]);
    return rewards.size() > shown ? title + " + " + ui::words("ui.others") : title;
}

// Only meaningful for an offer with an end, which the caller tests first. The largest unit that
// fits is taken and rounded down: 90000 seconds pass the first row, and 90000 / 86400 gives 1 day.
// Under a minute it shows 0 minutes.
std::string timeLeft(const ST_ExchangeInfo_Client& offer)
{
    const std::time_t left = offer.endTime - Player::getCurrentTimeT();
    constexpr struct {
        long seconds;
        const char* unit;
    } units[] = {{86400, "ui.time.day"}, {3600, "ui.time.hour.amount"}, {60, "ui.time.minute"}};
    for (const auto& row : units)
        if (left >= row.seconds)
            return text::format("%02d%s", left / row.seconds, ui::words(row.unit));
    return "0" + ui::words("ui.time.minute");
}

// What stands for "any gear of this rank", whole or in pieces.
void showAnyGear(engine::Node* box, const std::uint8_t (&types)[5], int rank)
{
    // Slots 1, 2 and 4 of the types stand for whole gear, 0 and 3 for pieces. An offer that takes
    // both gets one common picture, as no single frame would fit.
    const bool whole = types[1] || types[2] || types[4];
    const bool pieces = types[0] || types[3];
    if (whole && pieces)
        return ui::setPicture(box, {8000}, "Kelda/image/mask/exchange_unknown_reward_box.png");
    ui::setPicture(box, {8000}, text::format("Kelda/image/mask/exchange_equipment_%d.jpg", rank));
    // Frames of whole gear go up in threes with the rank: rank 1 gives 1, rank 2 gives 4, rank 3
    // gives 7, and rank 0 stays at 0. Frames of pieces use the rank as it is.
    ui::setMaskPicture(box, {8001},
        whole ? text::format("Kelda/image/mask/frame_reinforcement_%d", rank > 0 ? 3 * rank - 2 : 0)
              : text::format("Kelda/image/mask/frame_piece_reinforcement_%d", rank));
}

}

// --- The popup

void RestaurantExchange::ask()
{
    // This only sends the two requests. Nothing is redrawn here; refresh() does that from what the
    // managers hold.
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_INFO();
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_COST_INFO();
}

void RestaurantExchange::say(int line)
{
    // Without the open popup there is nobody to speak, so a late reply may call this without harm
    // to the screen.
    if (Node* popup = screen_.getPopupByName(kPopup))
        CNpcChatMgr::getInstance()->UI_setNpcString(
            CNpcChatMgr::RESTAURANT_EXCHANGE, line, ui::find(popup, {ui::kPopupRoot, 9000}));
}

void RestaurantExchange::showRestaurantExchangePopup()
{
    constexpr int greetings = 4, firstTouch = 10, touches = 7;
    // A popup that is already open is refreshed instead of being stacked a second time. Without a
    // player or offers refresh() returns at once, so nothing opens.
    if (screen_.getPopupByName(kPopup) || !AbsLayer::player() || !offers())
        return refresh();
    screen_.pushPopup(kPopup);
    const auto keeper = effects().startLoop(kKeeper, kKeeperMotion);
    if (Node* holder = ui::find(screen_.popupRoot(), {8000}); holder && keeper)
        holder->add(keeper);
    say(engine::random31() % greetings);
    screen_.inPopup(kFirstTab, [this](Node*) { chooseTab(DEFAULT_TAB); });
    screen_.inPopup(kFirstTab + 1, [this](Node*) { chooseTab(EVENT_TAB); });
    screen_.inPopup(kKeeperHimself, [this](Node*) { say(firstTouch + engine::random31() % touches); });
    // The three buttons exist in each row under the same tags, so the row is worked out from the
    // sender at the time of the press.
    for (const int button : {kChoose, kPreview, kExchange})
        screen_.inPopup(button, [this, button](Node* sender) { press(button, ui::rowOf(sender)); });
    // This must come before the first fill, because the rows print how much has been chosen.
    forgetChoices();
    updateRestaurantExchangePopup(true);
}

// choosing_ is the pick still being made for selected_, by item. chosen_ holds the confirmed
// picks, by offer id and then by item.
void RestaurantExchange::forgetChoices()
{
    selected_ = 0;
    choosing_.clear();
    chosen_.clear();
}

void RestaurantExchange::refresh()
{
    if (!AbsLayer::player() || !offers())
        return;
    updateRestaurantExchangePopup(false);
    const ST_ExchangeInfo_Client* offer = selected();
    // The popup's name carries the kind of its offer, so the candidates are filled again only
    // while the selection for the selected offer is on top.
    if (offer && screen_.isTopPopup(text::format("RestaurantExchangeSelectPopup%d.xml", int{offer->kind})))
        fillCandidates(false);
}

void RestaurantExchange::chooseTab(Tab tab)
{
    // offers_ holds the offers of one tab only, so a change of tab has to force a new list.
    tab_ = tab;
    updateRestaurantExchangePopup(true);
}

// Offers that are used up stand at the end.
bool RestaurantExchange::makeRestaurantExchangeInfo(bool force)
{
    // Unless forced, the list is kept until one of its offers runs out. An offer that was just
    // used up therefore keeps its place for now, and row numbers still match offers_. The result
    // tells the caller whether the list was made anew.
    if (!force && std::none_of(offers_.begin(), offers_.end(), isOver))
        return false;
    std::map<std::int64_t, ST_ExchangeInfo_Client> all;
    offers()->GetExchangeInfoList(all);
    offers_.clear();
    for (const auto& [id, offer] : all)
        if (offer.tab == tab_ && !isOver(offer))
            offers_.push_back(offer);
    // The map hands out offers by rising id, and the stable partition keeps that order in both
    // groups: 3, 5, 8 with 5 used up becomes 3, 8, 5.
    std::stable_partition(offers_.begin(), offers_.end(), [](const auto& offer) { return !isUsedUp(offer); });
    return true;
}

void RestaurantExchange::updateRestaurantExchangePopup(bool force)
{
    Node* root = ui::find(screen_.getPopupByName(kPopup), {ui::kPopupRoot});
    if (!root)
        return;
    const bool isNew = makeRestaurantExchangeInfo(force);
    ui::setText(root, {9005},
        ui::words(
            tab_ == EVENT_TAB ? "ui.restaurant.exchange.subtitle.event" : "ui.restaurant.exchange.subtitle.default"));
    ui::show(root, {30000, 8000}, tab_ == DEFAULT_TAB);
    ui::show(root, {30000, 8001}, tab_ == EVENT_TAB);
    ui::chooseTab(root, {}, kFirstTab, 2, tab_);
    (isNew ? ui::fillTable : ui::refillTable)(root, {10000, 560000}, offers_.size(), [this](Node& row, int index) {
        if (static_cast<std::size_t>(index) < offers_.size())
            showRestaurantExchangePopupCell(row, offers_[index]);
    });
}

void RestaurantExchange::showRestaurantExchangePopupCell(Node& row, const ST_ExchangeInfo_Client& offer)
{
    constexpr engine::Color3 grey{100, 100, 100};
    ui::setText(&row, {9000}, titleOf(offer));
    if (tab_ == DEFAULT_TAB && isChoice(offer))
        showChosenMaterials(row, offer);
    else
        showFixedMaterials(row, offer);
    ui::setText(&row, {9001}, offer.endTime != 0 ? ui::words("ui.restaurant.exchange.duration", timeLeft(offer)) : "");
    ui::setText(&row, {9002},
        offer.limit != 0 ? text::format("%d/%d", me().GetExchangeLimitCount(offer.id), int{offer.limit}) : "");
    ui::show(&row, {8001}, isUsedUp(offer));
    ui::show(&row, {kChoose}, isChoice(offer));
    ui::show(&row, {kPreview}, !isChoice(offer));
    // Grey is only a colour here. The press still reaches press(), which tells the player what is
    // in the way.
    ui::setColor(&row, {kExchange}, isReady(offer) && !isUsedUp(offer) ? ui::kWhite : grey);
}

// In the row: 10000, 20000 and 30000 are what goes, 70000 is what comes; 8005 marks what isn't there yet.
void RestaurantExchange::showChosenMaterials(Node& row, const ST_ExchangeInfo_Client& offer)
{
    Node* material = ui::find(&row, {10000});
    Node* cost = ui::find(&row, {20000});
    if (offer.kind == EQUIPMENT) {
        showAnyGear(material, offer.materialTypes, offer.materialRank);
        showAnyGear(ui::find(&row, {70000}), offer.rewardTypes, offer.rewardRank);
    } else {
        ui::setPicture(material, {8000}, "Kelda/image/mask/exchange_soulstone.jpg");
        ui::setPicture(&row, {70000, 8000}, "Kelda/image/mask/exchange_soulstone.jpg");
    }
    ui::setText(material, {ui::kText}, text::format("%d/%d", chosenCount(offer.id), neededUnits(offer)));
    // The mark goes away only at the exact number, the same test that isReady() makes.
    ui::show(material, {8005}, chosenCount(offer.id) != neededUnits(offer));
    const ST_Point* price = costOf(offer);
    ui::show(cost, {}, price);
    // A choice offer has just one kind of material and perhaps a cost, so the third box stays
    // empty.
    ui::hide(&row, {30000});
    if (!price)
        return;
    // A cost of another type gets no picture, but its number is still shown, with the mark, since
    // canPayCost() refuses it.
    if (isPayable(*price))
        ui::showReward(cost, *price);
    ui::setText(cost, {ui::kText}, std::to_string(price->value));
    ui::show(cost, {8005}, !canPayCost(offer));
}

void RestaurantExchange::showFixedMaterials(Node& row, const ST_ExchangeInfo_Client& offer)
{
    Node* reward = ui::find(&row, {70000});
    // Several rewards share one box picture; the preview button lists them one by one.
    if (offer.rewardCount < 2)
        ui::showReward(reward, offer.rewards[0]);
    else
        ui::setPicture(reward, {8000}, "Kelda/image/mask/exchange_reward_box.png");
    const auto materials = fixedMaterials(offer);
    // This goes over the boxes, not the materials, so a box without a material is hidden too.
    for (int i = 0; i < kHandedMaterials; ++i) {
        Node* box = ui::find(&row, {(i + 1) * 10000});
        const ST_Point material = i < static_cast<int>(materials.size()) ? materials[i] : ST_Point{};
        ui::show(box, {}, material.type != POINT_NONE);
        if (material.type == POINT_NONE)
            continue;
        ui::showReward(box, material);
        ui::setText(box, {ui::kText}, std::to_string(material.value));
        ui::show(box, {8005}, !me().HasPoint(material.type, material.value, material.param));
    }
}

const ST_ExchangeInfo_Client* RestaurantExchange::selected() const
{
    // The offer is looked up by id at each call, so no pointer is kept while the manager's data
    // changes. Callers must be ready for null.
    return offers() ? offers()->GetExchangeInfo(selected_) : nullptr;
}

int RestaurantExchange::chosenCount(std::int64_t offer) const
{
    // Each pick counts only as far as the player still owns it: 5 chosen with 3 left count as 3,
    // and the offer is no longer ready. Using find instead of [] also avoids adding an empty pick.
    const auto found = chosen_.find(offer);
    return found == chosen_.end()
        ? 0
        : std::accumulate(found->second.begin(), found->second.end(), 0,
            [](int sum, const auto& entry) { return sum + std::min(entry.second, me().GetItemCount(entry.first)); });
}

bool RestaurantExchange::canPayCost(const ST_ExchangeInfo_Client& offer) const
{
    const ST_Point* cost = costOf(offer);
    return !cost || (isPayable(*cost) && me().HasPoint(cost->type, cost->value));
}

// Choice offers need exactly the asked number of units; fixed ones need each material in the bag,
// where an empty slot passes. Both need the cost. The rows use this for colour, press() and
// exchange() to decide.
bool RestaurantExchange::isReady(const ST_ExchangeInfo_Client& offer) const
{
    if (isChoice(offer))
        return chosenCount(offer.id) == neededUnits(offer) && canPayCost(offer);
    const auto materials = fixedMaterials(offer);
    return canPayCost(offer) && std::all_of(materials.begin(), materials.end(), [](const ST_Point& point) {
        return point.type == POINT_NONE || me().HasPoint(point.type, point.value, point.param);
    });
}

void RestaurantExchange::press(int button, int row)
{
    // The cast turns a negative row into a huge number, so one test catches both ends.
    if (static_cast<std::size_t>(row) >= offers_.size())
        return;
    // This is a copy because a forced update clears offers_, which would leave a reference
    // hanging.
    const ST_ExchangeInfo_Client offer = offers_[row];
    selected_ = offer.id;
    const auto toast = [this](const char* key) { ui::toast(screen_.popupRoot(), {100000}, ui::words(key)); };
    // An offer can run out while its row is on screen. The forced update then takes it off the
    // list.
    if (isOver(offer))
        return updateRestaurantExchangePopup(true);
    if (button == kChoose && isChoice(offer))
        return showRestaurantExchangeSelectPopup(offer);
    if (button == kPreview && !isChoice(offer))
        return showRewards("RestaurantExchangeRewardPreviewPopup.xml", rewardsOf(offer),
            "ui.restaurant.exchange.title.rewardpreviewpopup");
    if (button != kExchange)
        return;
    // This is tested before the materials, so that nobody is sent to collect them for an offer
    // that is used up.
    if (isUsedUp(offer))
        return toast("ui.restaurant.exchange.max.count");
    if (!isReady(offer))
        return toast(isChoice(offer) ? "ui.restaurant.exchange.add.item" : "ui.restaurant.exchange.need.item");
    showRestaurantExchangeConsumePopup();
}

// --- Choosing what goes

void RestaurantExchange::showRestaurantExchangeSelectPopup(const ST_ExchangeInfo_Client& offer)
{
    // The selection starts from nothing, even if a pick was confirmed before. That earlier pick
    // stays in chosen_ until a new one is confirmed.
    choosing_.clear();
    screen_.pushPopup("RestaurantExchangeSelectPopup.xml");
    screen_.getPopup()->setName(text::format("RestaurantExchangeSelectPopup%d.xml", int{offer.kind}));
    // Column 2 has plus at 22007006 and minus at 22007007. The candidate is row * 4 + column, so
    // row 1, column 2 is number 6.
    for (int column = 0; column < kInRow; ++column)
        for (const int step : {1, -1})
            screen_.inPopup(kChoose + 2 * column + (step < 0),
                [this, column, step](Node* sender) { change(ui::rowOf(sender) * kInRow + column, step); });
    screen_.onPopup(kConfirm, [this] {
        chosen_[selected_] = std::exchange(choosing_, {});
        updateRestaurantExchangePopup(false);
    });
    fillCandidates(true);
}

// What has been chosen stays over a refresh, as far as it is still there.
void RestaurantExchange::fillCandidates(bool fromTop)
{
    const ST_ExchangeInfo_Client* offer = selected();
    if (!offer)
        return;
    // Soul stones fit by type alone. Gear must have the asked rank and a type marked in the offer,
    // and the type is checked against the size of that table before it is used as an index.
    const auto fits = [&](const ST_ItemInfo& item) {
        if (offer->kind == SOUL_STONES)
            return item.ucType == kSoulStoneType;
        return item.ucRank == offer->materialRank && item.ucType < std::size(offer->materialTypes)
            && offer->materialTypes[item.ucType] != 0;
    };
    candidates_.clear();
    // Building the pick anew drops items that are gone and cuts the others to what is owned: 4
    // chosen with 2 left become 2.
    Chosen kept;
    for (const ST_Item& owned : std::span(me().items().GetItemList(), me().items().GetItemListCount())) {
        const int id = owned.itemId;
        const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(id);
        if (!item || !fits(*item))
            continue;
        candidates_.push_back(id);
        if (const auto old = choosing_.find(id); old != choosing_.end())
            kept[id] = std::min(old->second, int{owned.count});
    }
    // This has to be set before the table is filled, as fillCandidate() reads it. The number of
    // rows is rounded up: 9 candidates give (9 + 3) / 4 = 3.
    choosing_ = std::move(kept);
    (fromTop ? ui::fillTable : ui::refillTable)(
        screen_.popupRoot(), {550000}, (candidates_.size() + kInRow - 1) / kInRow, [this](Node& row, int index) {
            for (int column = 0; column < kInRow; ++column) {
                // The last row may be partly empty: with 9 candidates, places 9 to 11 lie past the
                // end and their boxes are hidden.
                const std::size_t place = index * kInRow + column;
                Node* box = ui::find(&row, {(column + 1) * 10000});
                ui::show(box, {}, place < candidates_.size());
                if (!box || place >= candidates_.size())
                    continue;
                fillCandidate(*box, candidates_[place]);
                // Sign 0 is plus and 1 is minus, in step with the tags. Only the repeats of a held
                // button are handled here; the plain press comes through the handlers set when the
                // popup was opened.
                for (const int sign : {0, 1})
                    if (auto* button = ui::find<CustomActionButton>(box, {kChoose + 2 * column + sign})) {
                        button->setRepeatTimes(0.3f, 0.06f);
                        button->setActionData(sign, &screen_, [this, place](int event, int minus, CustomActionButton*) {
                            if (event == CustomActionButton::Repeated)
                                change(static_cast<int>(place), minus ? -1 : 1);
                        });
                    }
            }
        });
    showTotal();
}

void RestaurantExchange::fillCandidate(Node& box, int item)
{
    const auto found = choosing_.find(item);
    const int chosen = found == choosing_.end() ? 0 : found->second;
    ui::showItem(&box, item);
    ui::setText(&box, {ui::kText}, text::format("%d/%d", chosen, me().GetItemCount(item)));
    // The box isn't told which column it stands in, so the minus tags of all four columns are
    // tried.
    for (int column = 0; column < kInRow; ++column)
        ui::show(&box, {kChoose + 2 * column + 1}, chosen > 0);
}

void RestaurantExchange::change(int candidate, int step)
{
    const ST_ExchangeInfo_Client* offer = selected();
    if (!offer || candidate < 0 || candidate >= static_cast<int>(candidates_.size()))
        return;
    const int item = candidates_[candidate];
    const int total = std::accumulate(
        choosing_.begin(), choosing_.end(), 0, [](int sum, const auto& entry) { return sum + entry.second; });
    // This leaves an entry of 0 behind for an item whose step is refused, which is why the lists
    // of what goes must skip counts of 0.
    int& chosen = choosing_[item];
    // Plus stops at the owned count or once the whole need is met: with 5 needed and 3 + 2 chosen,
    // a further plus does nothing. Minus stops at 0.
    if (step > 0 ? chosen >= me().GetItemCount(item) || total >= neededUnits(*offer) : chosen <= 0)
        return;
    chosen += step;
    auto* table = ui::find<engine::TableView>(screen_.popupRoot(), {550000});
    // Only the one box is drawn again, and only if the table has a cell for its row. Candidate 6
    // is in row 1, box (2 + 1) * 10000 = 30000.
    if (Node* row = table ? ui::rowContent(table->cell(candidate / kInRow)) : nullptr)
        if (Node* box = ui::find(row, {(candidate % kInRow + 1) * 10000}))
            fillCandidate(*box, item);
    showTotal();
}

void RestaurantExchange::showTotal()
{
    const ST_ExchangeInfo_Client* offer = selected();
    Node* root = screen_.popupRoot();
    if (!offer)
        return;
    const int total = std::accumulate(
        choosing_.begin(), choosing_.end(), 0, [](int sum, const auto& entry) { return sum + entry.second; });
    ui::setBar(root, {10000, 8001}, total, neededUnits(*offer));
    ui::setText(root, {10000, 9001}, text::format("%d/%d", total, neededUnits(*offer)));
    // Confirming takes the exact total. The test above 0 keeps an empty pick from being confirmed
    // when the need is 0.
    ui::enable(root, {kConfirm}, total == neededUnits(*offer) && total > 0);
}

// --- The exchange

void RestaurantExchange::showRestaurantExchangeConsumePopup()
{
    const ST_ExchangeInfo_Client* offer = selected();
    if (!offer)
        return;
    // This list is for showing only and includes the cost. exchange() builds its own, without the
    // cost.
    std::vector<ST_Point> goes;
    if (isChoice(*offer)) {
        for (const auto& [item, count] : chosen_[selected_])
            if (count > 0)
                goes.push_back({POINT_ITEM, count, item});
    } else {
        const auto materials = fixedMaterials(*offer);
        goes.assign(materials.begin(), materials.end());
    }
    if (const ST_Point* cost = costOf(*offer))
        goes.push_back(*cost);
    showRewards(kConsumePopup, goes, nullptr);
    screen_.onPopup(ui::kPopupOk, [this] { exchange(); });
}

void RestaurantExchange::exchange()
{
    const ST_ExchangeInfo_Client* offer = selected();
    // The test is repeated because items or money can have changed while the confirming popup was
    // open.
    if (!offer || !isReady(*offer) || !AbsLayer::hub().canSend(request::ExchangeEnd)) // one at a time
        return;
    auto& materials = me().selections.exchangeMaterials;
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_BEGIN(offer->id);
    // The request to add takes no arguments, so the materials have to stand in the player's
    // selections before it is sent. Clearing first removes those of an earlier exchange.
    materials.clear();
    if (isChoice(*offer)) {
        for (const auto& [item, count] : chosen_[selected_])
            if (count > 0)
                materials.push_back({POINT_ITEM, count, item});
    } else {
        for (const ST_Point& point : fixedMaterials(*offer))
            if (point.value >= 0)
                materials.push_back(point);
    }
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_ADD();
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_END();
}

void RestaurantExchange::onExchanged(const AbsLayer::Packet& packet)
{
    constexpr int done = 1, tooMany = 4;
    const PacketReader in = packet.payloadReader();
    const int result = in.i32(0);
    // The reply has its result at 0, the number of rewards at 16 and the rewards from 17 on. In
    // this case the reward that found no room stands at 17 instead.
    if (result == tooMany)
        return showRestaurantExchangeRewardErrorPopup(in.at<ST_Point>(17));
    if (result != done) {
        // A result of 0 gets a line of its own; the remaining codes share the one for failure. The
        // picks are kept in both cases.
        say(result == 0 ? CNpcChatData::RESTAURANT_EXCHANGE_CANNOT : CNpcChatData::RESTAURANT_EXCHANGE_FAIL);
        screen_.pushMessage(
            "PopupOkCancel.xml", "popup_net_force_logout", ui::words("ui.err.pkt.delay.2"), {ui::kPopupSecond});
        return;
    }
    // The picks are spent, even if the popup is no longer on top. Clearing them before the update
    // lets the rows start again from 0.
    chosen_.clear();
    updateRestaurantExchangePopup(false);
    // With another popup on top, or none, the rewards are not presented.
    if (!screen_.isTopPopup(kPopup))
        return;
    say(CNpcChatData::RESTAURANT_EXCHANGE_SUCCESS);
    forgetChoices();

    std::vector<ST_Point> rewards;
    int hero = 0;
    for (ST_Point reward : in.records<ST_Point>(16, 17, kMostRewards)) {
        if (reward.type > POINT_TYPE_MAX || reward.value == 0)
            continue;
        // A hero is shown as one, whatever value came with it. Should there be several, the last
        // one gets the presentation, and all are in the list after it.
        if (reward.type == POINT_HERO) {
            reward.value = 1;
            hero = reward.param;
        }
        rewards.push_back(reward);
    }
    // The rewards are captured by copy, since the presentation of a hero may call this after the
    // function has returned.
    const auto show = [this, rewards] { showRewards(kRewardPopup, rewards, nullptr); };
    if (hero > 0)
        presentNewHero(screen_, hero, 0, show);
    else
        show();
}

void RestaurantExchange::showRewards(const char* name, const std::vector<ST_Point>& rewards, const char* title)
{
    // There are two layouts: the consuming popup has its own, and everything else, the preview
    // included, uses that of the rewards. The comparison is made with a std::string so that it
    // goes by text, not by address. The name given afterwards is the one asked for.
    screen_.pushPopup(name == std::string(kConsumePopup) ? kConsumePopup : kRewardPopup);
    screen_.getPopup()->setName(name);
    if (title)
        ui::setText(screen_.popupRoot(), {9000}, ui::words(title));
    // The row function keeps its own copy of the rewards, because callers pass lists that end with
    // their call while the table may still draw rows.
    ui::fillTable(screen_.popupRoot(), {550000}, rewards.size(), [rewards](Node& row, int index) {
        ui::showReward(&row, rewards[index]);
        ui::setText(&row, {ui::kText}, counted(rewards[index]));
    });
}

void RestaurantExchange::showRestaurantExchangeRewardErrorPopup(const ST_Point& reward)
{
    screen_.pushPopup("RestaurantExchangeRewardErrorPopup.xml", true);
    ui::showReward(ui::find(screen_.popupRoot(), {20000}), reward);
    ui::setText(screen_.popupRoot(), {9001}, ui::words("ui.restaurant.exchange.itemfull", ui::pointName(reward)));
}
