/*
 * Runs the restaurant screen, where foods are cooked over real time and taken as money or stamina
 * before they spoil. A food's state is not stored as truth but worked out from its start time and
 * the clock, by stateOf. Buttons send requests, and replies come back through updateDataOnTop,
 * which redraws whichever popups are open, found by name. foods_ holds the sorted rows of the
 * chef's list, food_ the food last pressed and slot_ the ingredient last opened; the popups and
 * requests lean on these, so pressFood must run before them. reloadData rebuilds everything after
 * a change.
 */
#include "game/system/social/RestaurantLayer.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "engine/armature/Armature.h"
#include "engine/base/Random.h"
#include "engine/storage/Settings.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

#include <set>

namespace {

// Tags need to be unique only within one popup: the chef's rows reuse 22007002 to 22007004, which
// in the food popup are the first three ingredient places.
enum Button {
    kChef = 2007002,
    kMap = 2007003,
    kExchange = 2007004,
    kEvent = 2007011,
    kAlarm = 22007005,
    kChefHimself = 22007011,
    // The places take kFirstPlace + 0 to + 5, so 22007002 to 22007007. The last equals kUse, which
    // is bound in the item popup instead.
    kFirstPlace = 22007002, // of the six ingredients
    kCook = 22007008,
    kUse = 22007007,
    kConfirmCosts = 22007904,
};

constexpr const char* kChefPopup = "RestaurantChefPopup.xml";
constexpr const char* kFoodPopup = "RestaurantFoodMakePopup.xml";
constexpr const char* kRewardPopup = "RestaurantGetReward.xml";
constexpr const char* kRevival = "restaurant_food_init.xml";
// Index 0 is the chef and index 1 the trader; initMenu and the chef popup rely on this order. The
// constructor and destructor walk the same list, so loads and removals stay paired.
constexpr const char* kKeepers[] = {"e/effect_npc_restaurant.xml", RestaurantExchange::kKeeper};
constexpr const char* kAlarmSetting = "RestaurantAlarmSetting";
constexpr int kRestaurantAlarm = 1000;
constexpr int kBannerPlace = 26;
constexpr int kEventPlace = 14;
constexpr int kIngredients = 6;

// How far an ingredient is for one place of a food. The numbers must match what
// Get_RestaurantFood_UsedItemState writes, and fillPlace uses them as an index into its labels.
// The state arrays start zeroed, and 0 matches none of these.
enum PlaceState { MISSING = 1, CRAFTABLE = 2, OWNED = 3, PLACED = 4 };

// Counts as wanted until a choice has been stored, because the default is true.
bool isAlarmWanted()
{
    return engine::settings().getBool(kAlarmSetting, true);
}

// Null without a player, so a caller that has checked this result may use the player as well.
const CRestaurantFoodInfoMgr* recipes()
{
    return AbsLayer::player() ? AbsLayer::player()->GetRestaurantFoodInfoMgr() : nullptr;
}

// Means something only for a food with a start time. With a start time of 0 it would return the
// whole clock value, so stateOf and update_timerText rule out idle foods first.
std::time_t elapsedOf(int food)
{
    return Player::getCurrentTimeT() - AbsLayer::player()->restaurantFood().GetRestaurantFoodStartTime(food);
}

bool isCooking(int food)
{
    return AbsLayer::player()->restaurantFood().GetRestaurantFoodStartTime(food) > 0;
}

// Both limits belong to the later state. With completeSeconds 600 and getLimitSeconds 300, a food
// is COOKING at 599 seconds, READY from 600 to 899 and SPOILED from 900.
RestaurantLayer::CookingState stateOf(const ST_RestaurantFoodInfo& info)
{
    if (!isCooking(info.siFoodUniqueNumber))
        return RestaurantLayer::IDLE;
    const std::time_t elapsed = elapsedOf(info.siFoodUniqueNumber);
    if (elapsed < info.completeSeconds)
        return RestaurantLayer::COOKING;
    return elapsed < info.completeSeconds + info.getLimitSeconds ? RestaurantLayer::READY : RestaurantLayer::SPOILED;
}

// How many foods may cook at once: the default plus the bonus of the player's VIP level, for
// example 2 + 1 = 3. A level without an entry adds 0. Needs a player and recipes.
int stoves()
{
    const Player& me = *AbsLayer::player();
    const ST_VIPInfo* vip =
        me.GetVIPInfoMgr() ? me.GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(me.GetVIPLevel())) : nullptr;
    return recipes()->GetDefaultCookingMaxCount() + (vip ? vip->ucRestaurantFoodIncreaseCount : 0);
}

std::string duration(std::time_t seconds)
{
    return AbsLayer::GetTimeString(seconds, 2, false, 0);
}

std::string labelled(const char* key, const std::string& value)
{
    return text::format("%s :%s", ui::words(key), value);
}

std::string foodPicture(int food)
{
    return text::format("Kelda/image/face/food_%d.jpg", food);
}

}

// Hands out a plain function without an object, so the question can be answered while no
// restaurant screen exists.
void RestaurantLayer::install()
{
    screenServices().foodIsReady = hasNotiFood;
}

// Works without the screen, hence the check for recipes. Idle foods are ruled out before the
// remaining time is looked at, so they can't count as finished.
bool RestaurantLayer::hasNotiFood()
{
    if (!recipes())
        return false;
    const auto& foods = recipes()->GetRestaurantFoodInfoMap();
    return std::any_of(foods.begin(), foods.end(), [](const auto& entry) {
        return isCooking(entry.first) && player()->Get_RestaurantFood_CompleteLeftTime(entry.first) <= 0;
    });
}

RestaurantLayer::RestaurantLayer()
    : guide_(*this, [this] { reloadData(); })
    , exchange_(*this)
{
    // The trader's effect is loaded here too, since initMenu starts both figures right after
    // building the screen.
    for (const char* keeper : kKeepers)
        effects().LoadXML(keeper);
    // Once a second the open list counts down from the clock; no request is needed for a food to
    // become ready or spoil.
    every("schedule_updateTimer", 1, [this](float) { schedule_updateTimer(); });
}

RestaurantLayer::~RestaurantLayer()
{
    for (const char* keeper : kKeepers)
        effects().RemoveXML(keeper);
}

void RestaurantLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "RestaurantUI.xml");
    const auto place = [view](int tag, const char* file, const char* motion) {
        const auto keeper = effects().startLoop(file, motion);
        if (Node* holder = ui::find(view, {10000, tag}); holder && keeper)
            holder->add(keeper);
    };
    place(8000, kKeepers[0], "effect_npc_restaurant_chef");
    place(8002, kKeepers[1], RestaurantExchange::kKeeperMotion);
    ui::show(getRightTopMenu(), {10000, 20000, 30000, 8001});
    if (ui::isFeatureOff("restaurant"))
        for (const int button : {kChef, kMap})
            ui::hide(view, {10000, button});
    // This button acts on press and release rather than on a click, which is why menuCallback
    // merely swallows kEvent.
    if (auto* button = ui::find<CustomActionButton>(view, {10000, kEvent}))
        button->setActionData(0, this, [this](int action, int, CustomActionButton*) { showEvent(action); });
    reloadData();
    ShowMultiBannerPopup(kBannerPlace, 0, 0);
}

// The event text stays up while the button is held. Release hides it even if event_ has become
// empty meanwhile, and other actions leave it alone.
void RestaurantLayer::showEvent(int action)
{
    if (action == CustomActionButton::Pressed || action == CustomActionButton::Released)
        setEventInfoVisible(
            ui::find(getView(), {10000, 100000}), action == CustomActionButton::Pressed && !event_.empty(), event_);
}

// True means the press is dealt with. While the guide replays, presses are swallowed so that they
// can't open something over it.
bool RestaurantLayer::menuCallback(Node* sender)
{
    if (guide_.isReplaying())
        return true;
    switch (sender->tag()) {
    case kChef:
        if (ui::isFeatureOff("restaurant"))
            ui::toast(getView(), {20000}, ui::words("ui.comingsoon"));
        else
            showRestaurantChefPopup();
        return true;
    case kMap:
        runDelayScene(SCENE_MAP, true, "restaurant");
        return true;
    case kExchange:
        exchange_.ask();
        return true;
    case kEvent:
        return true;
    default:
        return false;
    }
}

// The chef popup must go through its own closing method, because that is where the alarm choice is
// saved. Other popups are left to the caller by returning false.
bool RestaurantLayer::onBackKey_released()
{
    if (guide_.isReplaying())
        return true;
    if (!isTopPopup(kChefPopup))
        return false;
    closeRestaurantChefPopup();
    return true;
}

// Only the data load is handled here, by sending its request; false leaves other awaited replies
// to the caller.
bool RestaurantLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::DataLoad)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

// The recipe of the food last pressed, looked up anew at each call. Null without a player or
// recipes, or if the lookup finds nothing, so entry points test it before using the fields.
const ST_RestaurantFoodInfo* RestaurantLayer::food() const
{
    return recipes() ? recipes()->GetRestaurantFoodInfo(food_) : nullptr;
}

// --- Replies

void RestaurantLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet) { // perhaps from a map that the open popup led to
        reloadData();
        return guide_.refresh();
    }
    // The first number of the payload is the result, and 1 means success. Replies about
    // ingredients, cooking and rewards change nothing here when it is something else.
    const bool isDone = packet->payloadReader().i32(0) == 1;
    switch (packet->id) {
    case reply::ItemComposed:
    case reply::ItemComposedQuickly:
        guide_.hear(*packet);
        return _refreshRightTopNoty();
    case reply::FoodIngredientUsed:
        if (!isDone)
            return;
        showUseItemForFoodEffect();
        // Filling a place doesn't alter a cooking state, so the list keeps its order and scroll
        // position and only its contents are redrawn.
        refreshUse();
        updateRestaurantMakeFoodPopup();
        return updateRestaurantChefPopup(false);
    case reply::FoodCookingBegun:
    case reply::FoodCookedQuickly:
        return isDone ? onCookingStarted() : void();
    case reply::FoodReceived:
        return isDone ? onRewardReceived(*packet) : void();
    case reply::ExchangeListed:
        return exchange_.showRestaurantExchangePopup();
    case reply::Exchanged:
        return exchange_.onExchanged(*packet);
    default:
        return reloadData();
    }
}

// Rebuilds the list with the highest state value first. The sort is stable, so foods in the same
// state keep the order of the recipe map and don't jump about between reloads.
void RestaurantLayer::initDisplayData(std::vector<ST_RestaurantFood_Display>& list)
{
    list.clear();
    if (!recipes())
        return;
    for (const auto& [id, info] : recipes()->GetRestaurantFoodInfoMap())
        list.push_back({static_cast<std::uint8_t>(id), stateOf(info)});
    std::stable_sort(list.begin(), list.end(), [](const auto& a, const auto& b) { return a.state > b.state; });
}

// The list must be rebuilt before the chef popup is refilled, because rows find their food by
// index in foods_. refreshIngredient may go further than drawing: once nothing is missing it calls
// makeFood.
void RestaurantLayer::reloadData()
{
    if (!player())
        return;
    initDisplayData(foods_);
    updateTopMenuData(nullptr);
    updateRestaurantChefPopup(false);
    updateRestaurantMakeFoodPopup();
    refreshIngredient();
    exchange_.refresh();
    ui::show(getView(), {10000, 8001}, hasNotiFood());
    makeEventString(kEventPlace, event_);
    setVisibleEventMark(ui::find(getView(), {10000, kEvent}), !event_.empty());
}

// --- The chef and his list

void RestaurantLayer::chefSays(int line)
{
    if (Node* popup = getPopupByName(kChefPopup))
        CNpcChatMgr::getInstance()->UI_setNpcString(
            CNpcChatMgr::RESTAURANT_CHEF, line, ui::find(popup, {ui::kPopupRoot, 9000}));
}

void RestaurantLayer::showRestaurantChefPopup()
{
    constexpr int firstTouch = 10, touches = 4, greetings = 2;
    pushPopup(kChefPopup);
    const auto chef = effects().startLoop(kKeepers[0], "effect_npc_restaurant_chef");
    if (Node* holder = ui::find(popupRoot(), {8000}); holder && chef)
        holder->add(chef);
    chefSays(engine::random31() % greetings);
    ui::show(popupRoot(), {10000, 8001}, isAlarmWanted());
    inPopup(ui::kPopupClose, [this](Node*) { closeRestaurantChefPopup(); });
    // The press only flips the mark. The mark itself holds the pending choice until
    // closeRestaurantChefPopup compares it with the setting.
    inPopup(kAlarm, [this](Node*) {
        if (Node* mark = ui::find(popupRoot(), {10000, 8001}))
            mark->setVisible(!mark->visible());
    });
    inPopup(kChefHimself, [this](Node*) { chefSays(firstTouch + engine::random31() % touches); });
    for (const int button : {22007002, 22007003, 22007004})
        inPopup(button, [this](Node* sender) { pressFood(ui::rowOf(sender)); });
    updateRestaurantChefPopup(true);
}

// Redraws the list if its popup is open, covered or not. With resetOffset the list goes back to
// its start; otherwise the player keeps his place, which matters for redraws he didn't ask for.
void RestaurantLayer::updateRestaurantChefPopup(bool resetOffset)
{
    Node* root = ui::find(getPopupByName(kChefPopup), {ui::kPopupRoot});
    if (!root || !recipes())
        return;
    ui::setText(root, {10000, ui::kText},
        text::format("(%s : %d/%d)\n(%s : %d/%d)", ui::words("ui.restaurant.makefood.count"),
            player()->restaurantFood().GetRestaurantMakeFoodCount(), stoves(),
            ui::words("ui.restaurant.today.get.stamina"), int{player()->foodStamina},
            int{recipes()->GetTodayReceiveMaxStamina()}));
    (resetOffset ? ui::fillTable : ui::refillTable)(
        root, {10000, 550000}, foods_.size(), [this](Node& row, int index) { fillFood(row, index); });
}

void RestaurantLayer::closeRestaurantChefPopup()
{
    // The mark has to be read before the popup closes. Setting and alarm are touched only if the
    // choice differs from the stored one.
    const Node* mark = ui::find(getPopupByName(kChefPopup), {ui::kPopupRoot, 10000, 8001});
    if (mark && mark->visible() != isAlarmWanted()) {
        engine::settings().setBool(kAlarmSetting, mark->visible());
        player()->alarms.push_back(kRestaurantAlarm);
    }
    closePopupNamed(kChefPopup, true);
}

// Fills one row, locked or not according to the player's level. Locked rows grey the picture and
// show the required level in place of the stamina.
void RestaurantLayer::fillFood(Node& row, int index)
{
    const auto place = static_cast<std::size_t>(index);
    const ST_RestaurantFoodInfo* info =
        place < foods_.size() ? recipes()->GetRestaurantFoodInfo(foods_[place].food) : nullptr;
    if (!info)
        return;
    const bool isLocked = player()->purse.level < info->ssMakeMinLevel;
    ui::setText(&row, {9000}, ui::localized(info->cstrEngName));
    ui::setPicture(&row, {70000, 8000}, foodPicture(info->siFoodUniqueNumber));
    ui::setGrey(&row, {70000, 8000}, isLocked);
    fillIngredients(row, info->siFoodUniqueNumber);
    ui::show(&row, {8000}, isLocked);
    ui::show(&row, {100000}, isLocked);
    ui::show(&row, {90000, 8000}, !isLocked);
    ui::setText(
        &row, {90000, 9000}, isLocked ? "" : text::format("%s %d", ui::words("ui.get"), int{info->ucStaminaFromFood}));
    ui::setText(&row, {90000, 9001}, isLocked ? ui::words("ui.restaurant.makenot") : "");
    if (isLocked)
        ui::setText(&row, {100000, 9000}, ui::words("ui.restaurant.levelCondition", int{info->ssMakeMinLevel}));
    const bool cooks = isCooking(info->siFoodUniqueNumber);
    ui::show(&row, {8003}, !cooks);
    ui::show(&row, {8004}, cooks);
    // A row may have shown another food before. Passing IDLE as the state shown makes a running,
    // finished or spoiled food count as changed, so its motion is started afresh.
    foods_[place].state = update_timerText(*info, row, IDLE);
}

void RestaurantLayer::fillIngredients(Node& row, int foodId)
{
    const ST_RestaurantFoodInfo* info = recipes()->GetRestaurantFoodInfo(foodId);
    int states[kIngredients] = {};
    player()->Get_RestaurantFood_UsedItemState(foodId, states);
    // Place i sits under tag (i + 1) * 10000, so 10000 to 60000. Places without an ingredient are
    // hidden, the item is drawn once it is put in, and a mark shows that it could be.
    for (int i = 0; i < kIngredients; ++i) {
        Node* box = ui::find(&row, {(i + 1) * 10000});
        const int item = info->siNeedItemUniqueNumber[i];
        ui::show(box, {}, item > 0);
        ui::show(box, {8003}, states[i] == CRAFTABLE || states[i] == OWNED);
        for (const int part : {8000, 8001})
            ui::show(box, {part}, states[i] == PLACED);
        if (item > 0 && states[i] == PLACED)
            ui::showItem(box, item, {.mark = 0});
    }
}

// The figure over the stove is started only when the state changes.
RestaurantLayer::CookingState RestaurantLayer::update_timerText(
    const ST_RestaurantFoodInfo& info, Node& row, CookingState shown)
{
    constexpr const char* figure = "effect_cook";
    constexpr engine::Color3 green{51, 171, 31}, red{203, 33, 16};
    Node* holder = ui::find(&row, {70000, 8004});
    auto* steam = holder ? dynamic_cast<engine::Armature*>(holder->childNamed(figure)) : nullptr;
    // The figure is made on first use and kept in the row under its name, so later calls find it
    // instead of adding another.
    if (holder && !steam) {
        engine::armatures().load("Kelda/image/animation/goblin_restaurant_foodeff.csb");
        if (const auto made = engine::Armature::create("goblin_restaurant_foodeff")) {
            made->setName(figure);
            made->setVisible(false);
            holder->add(made);
            steam = made;
        }
    }

    const CookingState state = stateOf(info);
    const std::time_t elapsed = state == IDLE ? 0 : elapsedOf(info.siFoodUniqueNumber);
    const std::time_t keeps = info.completeSeconds + info.getLimitSeconds;
    // A null motion hides the figure. Seconds are held at 0 or above, so the text can't show a
    // negative time.
    const auto show = [&](const char* key, std::time_t seconds, double share, const char* motion) {
        ui::setText(&row, {9001}, labelled(key, duration(std::max(seconds, std::time_t{0}))));
        ui::setBar(&row, {80000, 8001}, share, 1);
        ui::setColor(&row, {80000, 8001}, state == READY ? red : green);
        if (steam)
            steam->setVisible(motion);
        if (steam && motion && state != shown)
            steam->play(motion);
    };
    ui::show(&row, {22007003}, state == READY);
    ui::show(&row, {22007004}, state == SPOILED);
    switch (state) {
    case IDLE:
        show("ui.restaurant.maketime", info.completeSeconds, 0, nullptr);
        break;
    case COOKING:
        // The bar fills while cooking: 150 of 600 seconds gives 450 left and a share of 0.25.
        show("ui.restaurant.left.maketime", info.completeSeconds - elapsed, double(elapsed) / info.completeSeconds,
            "cooking");
        break;
    case READY:
        // Here the bar empties and is red. With 600 to cook and 300 to collect, 700 seconds leave
        // 200 and a share of about 0.67. The divisor can't be 0, as READY needs a collecting time
        // above 0.
        show("ui.restaurant.left.get.limittime", keeps - elapsed, double(keeps - elapsed) / info.getLimitSeconds,
            "cook_end");
        break;
    case SPOILED:
        show("ui.restaurant.left.get.limittime", 0, 0, "cook_fail");
        break;
    }
    return state;
}

// Updates the rows in place without sorting again, so a food that becomes ready stays where it is
// until the next reloadData. Rows without content are skipped.
void RestaurantLayer::schedule_updateTimer()
{
    auto* table = ui::find<engine::TableView>(getPopupByName(kChefPopup), {ui::kPopupRoot, 10000, 550000});
    if (!table || !recipes())
        return;
    for (std::size_t i = 0; i < foods_.size(); ++i) {
        const ST_RestaurantFoodInfo* info = recipes()->GetRestaurantFoodInfo(foods_[i].food);
        if (Node* row = ui::rowContent(table->cell(static_cast<int>(i))); row && info)
            foods_[i].state = update_timerText(*info, *row, foods_[i].state);
    }
}

// Sets food_, on which the popups opened from here depend. The state is taken from the clock at
// this moment, not from the row, which may be up to a second old.
void RestaurantLayer::pressFood(int row)
{
    const auto place = static_cast<std::size_t>(row);
    if (place >= foods_.size())
        return;
    food_ = foods_[place].food;
    if (!food() || player()->purse.level < food()->ssMakeMinLevel)
        return;
    switch (stateOf(*food())) {
    case READY:
        return showGetRewardPopup();
    case SPOILED:
        showRevivalQuestion();
        return chefSays(CNpcChatData::RESTAURANT_COOKING_FAIL);
    case COOKING:
        // A food that is still cooking gets a remark and then opens its popup as well, where the
        // cook button is disabled.
        chefSays(CNpcChatData::RESTAURANT_COOKING_NOTEND);
        [[fallthrough]];
    default:
        return showRestaurantMakeFoodPopup();
    }
}

void RestaurantLayer::showRevivalQuestion()
{
    const int cost = food()->siRevivalCostCrystal;
    pushMessage("PopupOkCancel_NotClose.xml", kRevival, ui::words("ui.restaurant.getnot.des", cost));
    // Cost and food are captured by value, because food_ changes with the next row pressed. This
    // button pays crystals to revive the food, while the other one gives it up and resets it.
    onPopup(ui::kPopupSecond, [this, cost, id = food_] {
        if (player()->HasPoint(POINT_CRYSTAL, cost))
            hub().ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_REVIVAL(id);
        else
            makeGoChargeCrystalPopup();
    });
    onPopup(ui::kPopupOk, [id = food_] { hub().ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_INIT(id); });
}

// Expects food() to be valid, which pressFood has checked. The player takes either the money or
// the stamina, and both buttons end in takeReward.
void RestaurantLayer::showGetRewardPopup()
{
    pushPopup(kRewardPopup);
    Node* root = popupRoot();
    const ST_RestaurantFoodInfo& info = *food();
    ui::setText(root, {9000}, ui::localized(info.cstrEngName));
    ui::setPicture(root, {10000, 8000}, foodPicture(food_));
    ui::setText(root, {20000, 9000}, ui::localized(info.cstrEngScriptName));
    ui::setText(root, {30000, 9000}, std::to_string(info.siFoodSellMoney));
    ui::setText(root, {40000, 9000}, std::to_string(info.ucStaminaFromFood));
    inPopup(ui::kPopupOk, [this](Node*) { takeReward(POINT_GAME_MONEY, food()->siFoodSellMoney); });
    inPopup(ui::kPopupSecond, [this](Node*) { takeReward(POINT_STAMINA, food()->ucStaminaFromFood); });
}

void RestaurantLayer::takeReward(int kind, int amount)
{
    // The popup may stay open while the food spoils, so the time is checked again before asking
    // for the reward.
    if (elapsedOf(food_) > food()->completeSeconds + food()->getLimitSeconds) {
        popPopup(false);
        showRevivalQuestion();
        return chefSays(CNpcChatData::RESTAURANT_COOKING_FAIL);
    }
    const auto type = static_cast<std::uint8_t>(kind);
    // Must come before the popup is closed, since its message is given a node of that popup. If it
    // refuses, the popup stays and the other reward can still be chosen.
    if (!check_PointOver(type, amount, 0, ui::find(popupRoot(), {100000})))
        return;
    popPopup(false);
    hub().ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_REWARD(food_, type);
}

// --- One food

void RestaurantLayer::showRestaurantMakeFoodPopup()
{
    pushPopup(kFoodPopup, true);
    for (int slot = 0; slot < kIngredients; ++slot)
        inPopup(kFirstPlace + slot, [this, slot](Node*) { showItemInfoPopup(slot); });
    inPopup(kCook, [this](Node*) { makeFood(); });
    updateRestaurantMakeFoodPopup();
}

// Safe to call when the popup is closed or no food was chosen, so replies and reloadData call it
// freely.
void RestaurantLayer::updateRestaurantMakeFoodPopup()
{
    Node* root = ui::find(getPopupByName(kFoodPopup), {ui::kPopupRoot});
    if (!root || !food())
        return;
    ui::setText(root, {9000}, ui::localized(food()->cstrEngName));
    ui::setText(root, {9003}, ui::localized(food()->cstrEngScriptName));
    ui::setText(root, {9001}, ui::words("ui.restaurant.maketime"));
    ui::setText(root, {9002}, duration(food()->completeSeconds));
    ui::setPicture(root, {10000, 8000}, foodPicture(food_));
    for (int slot = 0; slot < kIngredients; ++slot)
        if (Node* place = ui::find(root, {20000, (slot + 1) * 10000}))
            fillPlace(*place, slot);
    ItemPlan parts;
    std::int64_t money = 0;
    // Asked only to decide whether the button blinks; parts and money are dropped, and makeFood
    // asks again. Blinking promises no success, since makeFood also checks the daily stamina and
    // free stoves.
    const bool canCook = player()->Can_Quick_CookingStart_RestaurantFood(food_, parts, money);
    ui::blink(root, {8000}, canCook, 20);
    ui::blink(root, {8001}, canCook, 150);
    ui::enable(root, {kCook}, !isCooking(food_));
}

void RestaurantLayer::fillPlace(Node& place, int slot)
{
    constexpr engine::Color3 plain{241, 230, 199}, ready{35, 157, 74};
    const int item = food()->siNeedItemUniqueNumber[slot];
    ui::show(&place, {}, item > 0);
    if (item <= 0)
        return;
    int states[kIngredients] = {};
    player()->Get_RestaurantFood_UsedItemState(food_, states);
    const int state = states[slot];
    ui::showItem(&place, item, {.mark = 0});
    ui::setGrey(&place, {8000}, state != PLACED);
    ui::show(&place, {8001}, state == PLACED);
    ui::show(&place, {8003}, state == OWNED || state == CRAFTABLE);
    ui::setText(&place, {9001},
        state == PLACED ? ""
                        : text::format("(%d/%d)", player()->GetItemCount(item), int{food()->ssNeedItemCount[slot]}));
    // Indexed by state, so it needs an entry for 0 to 4: OWNED (3) gives "ui.use", while 0 and
    // PLACED (4) give no text.
    const char* keys[] = {
        nullptr, "ui.Characterinfo.equipItemState.nothing", "ui.Characterinfo.equipItemState.craft", "ui.use", nullptr};
    ui::setText(&place, {9000}, keys[state] ? ui::words(keys[state]) : "");
    ui::setColor(&place, {9000}, state == MISSING ? plain : ready);
}

void RestaurantLayer::showItemInfoPopup(int slot)
{
    // Kept after the popup closes: the request sends it, and the spark of the reply finds its
    // place with it.
    slot_ = slot;
    const int item = food()->siNeedItemUniqueNumber[slot];
    if (item <= 0)
        return;
    guide_.open(ItemGuide::ITEM);
    guide_.showItem(item, 0, food()->ssNeedItemCount[slot]);
    refreshUse();
    inPopup(kUse, [this](Node*) {
        if (guide_.isReplaying())
            return;
        guide_.close();
        hub().ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_ITEM_ADD(food_, static_cast<std::uint8_t>(slot_));
    });
    guide_.follow(item);
}

// Whether the ingredient that is looked at can be put in.
void RestaurantLayer::refreshUse()
{
    if (!isTopPopup(ItemGuide::kPopup) || !food() || guide_.itemShown() <= 0)
        return;
    int states[kIngredients] = {};
    player()->Get_RestaurantFood_UsedItemState(food_, states);
    const bool isPlaced = states[slot_] == PLACED;
    ui::show(popupRoot(), {ItemGuide::ITEM, 22007005}, isPlaced);
    ui::show(popupRoot(), {ItemGuide::ITEM, kUse}, !isPlaced);
    // CRAFTABLE is not enough here: the ingredient must first be put together and so become OWNED.
    // Nothing can be added to a food on the stove.
    ui::enable(popupRoot(), {ItemGuide::ITEM, kUse}, states[slot_] == OWNED && !isCooking(food_));
}

// The open item popup after a change: the one ingredient, or the list of what is missing, which begins to cook by
// itself once nothing is.
void RestaurantLayer::refreshIngredient()
{
    if (!isTopPopup(ItemGuide::kPopup) || !food())
        return;
    if (guide_.itemShown() > 0) {
        guide_.showCount();
        return refreshUse();
    }
    const Node* list = ui::find(popupRoot(), {ItemGuide::MISSING});
    if (!list || !list->visible())
        return;
    const std::vector<ST_Point> missing = missingIngredients();
    if (missing.empty()) {
        // Closed first so that makeFood finds the food popup on top for its messages, and can open
        // the item popup anew for the costs.
        closePopupNamed(ItemGuide::kPopup);
        return makeFood();
    }
    const auto isFollowed = [this](const ST_Point& point) { return point.param == guide_.followed(); };
    // The way to an item is hidden once the player has some of it and it is no longer missing.
    // While too few are there, it stays.
    if (guide_.followed() > 0 && player()->GetItemCount(guide_.followed()) > 0
        && std::none_of(missing.begin(), missing.end(), isFollowed))
        guide_.hideWay();
    guide_.showList(missing);
}

void RestaurantLayer::showUseItemForFoodEffect()
{
    float length = 0;
    sounds().playEffect(SoundManager::CHARACTER_EQIUPITEM);
    effects().LoadXML("e/gacha_spark0.xml");
    const auto spark = effects().startEffect("e/gacha_spark0.xml", "gacha_spark0", length);
    // Found by name, because another popup may lie on top. Slot 0 is under tag 10000 and slot 5
    // under 60000.
    Node* popup = getPopupByName(kFoodPopup);
    if (Node* holder = ui::find(popup, {ui::kPopupRoot, 20000, (slot_ + 1) * 10000, 8005}); holder && spark)
        holder->add(spark);
}

// --- To the stove

void RestaurantLayer::makeFood()
{
    if (!food() || !player())
        return;
    const auto refuse = [this](const char* key) { ui::toast(popupRoot(), {100000}, ui::words(key)); };
    if (!player()->Can_TodayReceive_FoodStamina_Reward(food()->ucStaminaFromFood))
        return refuse("ui.restaurant.today.get.stamina.over");
    if (player()->restaurantFood().GetRestaurantMakeFoodCount() >= stoves())
        return refuse("ui.restaurant.foodOver");
    ItemPlan parts;
    std::int64_t money = 0;
    if (!player()->Can_Quick_CookingStart_RestaurantFood(food_, parts, money))
        return showQuickCookingStartNeedItemInfoPopup();
    if (parts.empty())
        hub().ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_COOKING_START(food_);
    else
        showQuickCookingStart(parts, money);
}

void RestaurantLayer::showQuickCookingStart(const ItemPlan& parts, std::int64_t money)
{
    // A shown cost holds 32 bits, so 3,000,000,000 would appear as 2,147,483,647. This affects the
    // display alone, as the request carries just the food.
    constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
    std::vector<ST_Point> costs;
    if (money > 0)
        costs.push_back({POINT_GAME_MONEY, static_cast<std::int32_t>(std::min(money, most)), 0});
    for (const auto& [item, count] : parts)
        costs.push_back({POINT_ITEM, count, item});
    guide_.open(ItemGuide::COSTS);
    guide_.showList(costs);
    inPopup(kConfirmCosts, [this](Node*) {
        if (guide_.isReplaying())
            return;
        guide_.close();
        hub().ZYRPlayer_PACKET_REQ_RESTAURANT_FOOD_QUICK_COOKING_START(food_);
    });
}

void RestaurantLayer::showQuickCookingStartNeedItemInfoPopup()
{
    const std::vector<ST_Point> missing = missingIngredients();
    if (missing.empty()) // only the money to put them together
        return ui::toast(popupRoot(), {100000}, ui::words("ui.Error.3"));
    guide_.open(ItemGuide::MISSING);
    guide_.showList(missing);
}

// What can neither be taken from the bag nor put together, as the number that there must be.
std::vector<ST_Point> RestaurantLayer::missingIngredients() const
{
    int placed[kIngredients] = {};
    player()->restaurantFood().GetUsedItemUniqueNumber(food_, placed);
    // Places already filled are left out. Two places that want 2 and 3 of one item, with
    // ucNeedCount 1, add up to 5.
    std::map<int, int> needed; // two places may want the same
    for (int i = 0; i < kIngredients; ++i)
        if (const ST_ItemInfo* item = player()->GetItemInfoMgr()->GetItemInfo(food()->siNeedItemUniqueNumber[i]);
            item && placed[i] == 0)
            needed[food()->siNeedItemUniqueNumber[i]] += food()->ssNeedItemCount[i] * item->ucNeedCount;

    // All direct needs are set aside before the first composite is worked out; in a single loop, a
    // composite could claim parts that a later ingredient needs. With 5 needed and 3 in the bag, 3
    // are set aside and 2 are lacking.
    ItemPlan used, missing;
    for (const auto& [id, count] : needed) // what the food takes itself can't become part of something else
        if (const int taken = std::min(count, player()->GetItemCount(id)); taken > 0)
            used[id] = taken;
    for (const auto& [id, count] : needed) {
        const int lacks = count - player()->GetItemCount(id);
        if (lacks <= 0)
            continue;
        // The entry surely exists, since ids without one were not put into needed. For an item
        // made of parts, the parts that can't be found are listed instead of the item.
        if (player()->GetItemInfoMgr()->GetItemInfo(id)->ucPartCount > 0)
            player()->items().GetQuickComposite_NotEnoughItem(id, lacks, used, missing);
        else
            missing[id] += lacks;
    }
    std::vector<ST_Point> points;
    for (const auto& [id, count] : missing)
        if (count > 0)
            points.push_back({POINT_ITEM, count + player()->GetItemCount(id), id});
    return points;
}

// The popups of the request may be gone by now, or covered.
void RestaurantLayer::onCookingStarted()
{
    // Must precede reloadData: with the list of missing things still on top, refreshIngredient
    // could call makeFood a second time.
    closePopupNamed(ItemGuide::kPopup);
    closePopupNamed(kFoodPopup, true);
    if (isAlarmWanted())
        player()->alarms.push_back(kRestaurantAlarm);
    reloadData();
    // reloadData has sorted the list anew but kept the scroll position; this goes back to the
    // start.
    updateRestaurantChefPopup(true);
    chefSays(CNpcChatData::RESTAURANT_COOKING_START);
}

void RestaurantLayer::onRewardReceived(const Packet& packet)
{
    const PacketReader in = packet.payloadReader();
    const ST_RestaurantFoodInfo* info = recipes() ? recipes()->GetRestaurantFoodInfo(in.i32(4)) : nullptr;
    // The payload holds the result at 0, the food at 4 and the kind of reward at 8. The amount
    // isn't read from it but taken from the recipe.
    const std::uint8_t kind = in.u8(8);
    reloadData();
    if (!info || !getPopupByName(kChefPopup))
        return;
    chefSays(CNpcChatData::RESTAURANT_COOKING_END);
    const int amount = kind == POINT_GAME_MONEY ? info->siFoodSellMoney : int{info->ucStaminaFromFood};
    // An unknown kind or an amount of 0 gives an empty reward, so the popup still opens with the
    // food's name.
    const ST_Point reward = kind <= POINT_TYPE_MAX && amount > 0 ? ST_Point{kind, amount, 0} : ST_Point{};
    showRewardPopup(ui::localized(info->cstrEngName).c_str(), reward, {});
}
