/*
 * Turns presses into popups and requests, and server replies into new state and a redrawn page.
 * Requests that must not overlap set isWaiting_, which holds back the page's own buttons until a
 * reply or discardData clears it. Loot passes through spoils_: a reply fills it, the open page
 * plays it, and next_ then runs whatever was put off until the loot had been seen. The team screen
 * only leaves a note through forestTeamDone, and the note is acted on once this scene has been
 * entered again.
 */
#include "game/system/challenge/MysteriousForestLayer.h"

#include "GameContext.h"
#include "data/MysteriousForestInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/base/Random.h"
#include "engine/storage/Settings.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/challenge/RuleBook.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

namespace {

constexpr int kBanner = 18;
constexpr std::uint8_t kEventPlace = 12;
constexpr int kEventBubble = 90000;
constexpr std::uint8_t kAttackNews = 3;
constexpr int kAttackStamina = 2;
constexpr int kRefill = 10;
constexpr int kRuleCount = 12;
constexpr int kSearchOverlay = 50000;
constexpr const char* kUpdate = "updateData";
constexpr const char* kGlass = "eff_reading_glasses";
constexpr const char* kEffects = "e/mysteriousforest_reward.xml";
constexpr const char* kTrees = "MysteriousForestSelectTreePopup.xml";
constexpr const char* kOwnTeam = "MysteriousForestGatherDeckInfoPopup.xml";
constexpr const char* kEnemyTeam = "MysteriousForestRobDeckInfoPopup.xml";
// Indexed by size from 0. sizeOfTree in the pages' file turns the same codes back into sizes 1 to
// 3, so the two must change together.
constexpr std::uint8_t kTreeCodes[] = {1, 3, 10};

// Tags from the layouts; those without a number follow on, so Search is 2007004 and Rules is
// 5007005. menuCallback takes GatherGold and Rules as the ends of its range, so a tag outside them
// would not be treated as this screen's own.
enum Button {
    GatherGold = 2007002,
    GatherNectar,
    Search,
    GatherGold2,
    GatherNectar2,
    Search2,
    Event = 2007011,
    OwnTeam = 3007002, // three buttons, one for each size of a tree; so are the next
    Collect = 3007005,
    EnemyTeam = 4007002,
    Receive = 4007005,
    SearchAgain = 4007008,
    Previous = 5007002,
    Next,
    Attacks,
    Rules,
};

// Folds three neighbouring tags into the first and leaves others alone: with first 3007005, the
// tag 3007007 gives 3007005, while 3007008 stays.
constexpr int firstOfThree(int button, int first)
{
    return button >= first && button < first + 3 ? first : button;
}

// The player's number is part of the key, so that accounts on one device do not share their hidden
// heroes.
std::string hiddenKey(int number)
{
    return text::format("unique.%lld.GatherStatusHide%d", AbsLayer::player()->profile.uniqueNumber, number);
}

// The hidden list holds places in the team, from 0. A hidden hero shows part 8003 instead of 8000
// to 8002, and an empty place loses its whole box. As soon as one hero is hidden, text 9004 is
// blanked in every box.
void showTeam(engine::Node* boxes, const ST_Character (&team)[kDeckSize], const std::vector<int>& hidden = {})
{
    for (int place = 0; place < kDeckSize; ++place) {
        engine::Node* box = ui::find(boxes, {(place + 1) * 10000});
        const bool isHidden = std::find(hidden.begin(), hidden.end(), place) != hidden.end();
        ui::show(box, {}, team[place].id > 0);
        ui::showHero(box, team[place]);
        ui::show(box, {8003}, isHidden);
        for (const int part : {8000, 8001, 8002})
            ui::show(box, {part}, !isHidden);
        if (!hidden.empty())
            ui::setText(box, {9004}, "");
    }
}

}

// --- Opening

MysteriousForestLayer::MysteriousForestLayer()
{
    // Paired with RemoveXML in the destructor; showSpoils starts its effects from this file for as
    // long as the layer lives.
    effects().LoadXML(kEffects);
}

MysteriousForestLayer::~MysteriousForestLayer()
{
    engine::armatures().release(text::format("Kelda/image/animation/%s.csb", kGlass));
    effects().RemoveXML(kEffects);
}

void MysteriousForestLayer::initData(const char*)
{
    // Loot won on an earlier visit and not yet taken is asked for at once; without any, this does
    // nothing.
    receiveLoot();
    hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
}

void MysteriousForestLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "MysteriousForestUI.xml");
    makeEventString(kEventPlace, events_);
    setVisibleEventMark(ui::find(view, {Event}), !events_.empty());
    if (auto* button = ui::find<CustomActionButton>(view, {Event}))
        button->setActionData(0, this, [this](int event, int, CustomActionButton*) { actionCallbackEventIcon(event); });
    // ToStart opens the last page, which is there whatever the player has. From then on the timer
    // redraws the open page each second, which moves the countdowns and notices a gathering that
    // ended or an enemy who can no longer be robbed.
    updatePageView(ToStart);
    every(kUpdate, 1, [this](float) { schedule_updateData(); });
    hub().ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK();
    ShowMultiBannerPopup(kBanner, 0, 0);
}

void MysteriousForestLayer::actionCallbackEventIcon(int action)
{
    Node* bubble = ui::find(getView(), {kEventBubble});
    if (action == CustomActionButton::Pressed)
        setEventInfoVisible(bubble, true, events_);
    else if (action == CustomActionButton::Released)
        setEventInfoVisible(bubble, false, {});
}

// --- Coming back from the team screen

void MysteriousForestLayer::forestTeamDone(BattleKind kind, int slot)
{
    // Only noted here, as the team screen still has to go; returnFromTeam acts on it. A negative
    // slot keeps the one chosen before.
    returnKind_ = kind;
    if (slot >= 0)
        choice_.slot = static_cast<std::uint8_t>(slot);
}

void MysteriousForestLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    if (returning)
        once("return", 0, [this](float) { returnFromTeam(); }); // its scene has gone by then
}

void MysteriousForestLayer::returnFromTeam()
{
    // Tells whether the popup was on top, so that the caller can open it again with fresh
    // contents.
    const auto closeIfTop = [this](const char* popup) {
        const bool isOpen = isTopPopup(popup);
        if (isOpen)
            popPopup(false);
        return isOpen;
    };
    updateTopMenuData(nullptr);
    // Read and reset in one step, so that a later return without a new result ends in the default
    // case.
    switch (std::exchange(returnKind_, -1)) {
    case BATTLE_GATHER:
        closeIfTop(kTrees);
        return updatePageView(ToGathering);
    case BATTLE_GATHER_CHANGE: {
        const bool wasOpen = closeIfTop(kOwnTeam);
        updatePageView(ToGathering);
        // The list was just rebuilt, and the gathering may be gone from it; then the start page is
        // open and there is no team to show.
        if (wasOpen && page().kind == Page::Gathering)
            showOwnTeam();
        return;
    }
    case BATTLE_ROBBERY:
        closeIfTop(kEnemyTeam);
        return updatePageView(ToRobbery);
    default:
        return;
    }
}

// --- Replies

bool MysteriousForestLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    constexpr std::uint16_t ours[] = {
        reply::DataLoad, reply::ForestLoaded, reply::ForestGatherEnded, reply::ForestStaminaBought};
    if (std::find(std::begin(ours), std::end(ours), awaitedReply) == std::end(ours))
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

void MysteriousForestLayer::discardData(std::uint16_t)
{
    // Gives the buttons back, since endSearch clears isWaiting_. Dropping next_ keeps a close or a
    // search that waited for this loot from running after some later one.
    endSearch();
    next_ = nullptr;
}

void MysteriousForestLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return;
    const PacketReader body = packet->payloadReader();
    // Where a reply carries a result, it leads the payload and 1 is success. ForestEnemyFound
    // passes the number on instead, because 2 has a meaning of its own there.
    const bool isAccepted = body.i32(0) == 1;
    switch (packet->id) {
    case reply::ForestLoaded:
        endSearch();
        // Spoils that are playing keep their page; showSpoils goes to the start by itself when
        // they end.
        return spoils_ ? void() : updatePageView(ToStart);
    case reply::ForestGatherBegun:
        if (isAccepted && body.u8(4) < kForestSlots) {
            // Set before the page view is rebuilt, because ToGathering looks for the page with
            // this very slot.
            choice_.slot = body.u8(4);
            updatePageView(ToGathering);
        }
        return;
    case reply::ForestGatherEnded:
        isWaiting_ = false;
        // Spoils are drawn on the open page, so an answer for another slot must not fill them. The
        // multiplier applies to all three amounts: with 2, an amount of 500 and 1 crystal become
        // 1000 and 2.
        if (isAccepted && page().kind == Page::Gathering && body.u8(4) == page().slot) {
            const int multiplier = body.u8(6);
            carryHome({body.i32(7) * multiplier, body.u8(11) * multiplier, body.u8(12) * multiplier});
        }
        return;
    case reply::ForestEnemyFound:
        return onSearched(body.i32(0));
    case reply::ForestLootReceived: {
        isWaiting_ = false;
        // A robbery brings one bonus, and byte 9 says whether byte 10 counts crystals or summon
        // stones; the other field stays 0.
        const bool areCrystals = body.u8(9) == POINT_CRYSTAL;
        if (!isAccepted)
            return onLootRefused();
        // Filled before the list is rebuilt: leaveColdTrail spares the enemy while there are
        // spoils, and his page is where they are shown.
        spoils_ = {body.i32(5), areCrystals ? body.u8(10) : 0, areCrystals ? 0 : body.u8(10)};
        return updatePageView(ToRobbery);
    }
    case reply::ForestRobbed:
        return schedule_updateData();
    case reply::ForestStaminaBought:
        if (isAccepted) {
            closePopupNamed("MysteryforestStaminaCharge_PopupOkCancel.xml");
            updateTopMenuData(nullptr);
            schedule_updateData();
        }
        return;
    case reply::MainStatus:
        if (const auto status = body.at<LayoutManager::MainStatus>(0); status.kind == kAttackNews) {
            unseenAttacks_ = status.value;
            layouts().set_RES_MAINSTATUS_CHANGE_CHECK(status);
            schedule_updateData();
        }
        return;
    default:
        return onAttacks(*packet);
    }
}

// --- What the player has there

const ST_MysteriousForest_SearchedData* MysteriousForestLayer::found() const
{
    const auto& searched = player()->forest.searched;
    // A record with a value of 0 or less counts as nobody. The pointer leads into the player's own
    // data, not to a copy, so do not keep it across a call that changes the record.
    return searched && searched->value > 0 ? &*searched : nullptr;
}

bool MysteriousForestLayer::isLootPending() const
{
    // Either an amount or a bonus is enough. This checks for null itself, so it may be asked when
    // nobody was found.
    return found() && (found()->robbedAmount > 0 || found()->bonusValue != 0);
}

bool MysteriousForestLayer::isRobbed() const
{
    // A use or a hired hero's owner on the record means that the one attack is spent. The caller
    // must have made sure that found() is not null; the same holds for isTrailCold.
    return found()->usedCount > 0 || found()->mercenary.ownerUniqueNumber > 0;
}

// One attack on each gatherer, and only as long as he can be found.
bool MysteriousForestLayer::isTrailCold() const
{
    return isRobbed() || found()->enemy.gather.robDeadline <= Player::getCurrentTimeT();
}

// He is forgotten. What was won against him, and never heard of, is asked for first.
void MysteriousForestLayer::leaveColdTrail()
{
    // He is kept as long as something depends on him: loot to take, an answer on its way, or
    // spoils playing on his page.
    if (!found() || !isTrailCold() || isLootPending() || isWaiting_ || spoils_)
        return;
    // The flag is cleared as the question goes out, so it is not asked over and over. If the
    // answer is a refusal, onLootRefused forgets him.
    if (isRobbed() && std::exchange(player()->forest.mayHaveLoot, false))
        askForLoot();
    else
        player()->SetMysteriousForest_EnemySearch_Init();
}

bool MysteriousForestLayer::hasStamina() const
{
    return player()->GetCurrentMysteriousForestStamina() >= kAttackStamina;
}

// --- Presses

bool MysteriousForestLayer::onBackKey_released()
{
    // The key is taken over only when loot is waiting, which is then shown before the screen
    // closes. With a popup open, a step already planned or no loot, false hands the key back to
    // the caller.
    if (popupCount() > 0 || next_ || !isLootPending())
        return false;
    close();
    return true;
}

void MysteriousForestLayer::close()
{
    // Planned before the loot is asked for: it runs after the effect in showSpoils, or straight
    // away in onLootRefused. Spoils already playing need no new request.
    next_ = [] { layouts().CloseScene(true, 1); };
    if (!spoils_)
        receiveLoot();
}

bool MysteriousForestLayer::menuCallback(Node* sender)
{
    const int button = sender->tag();
    if (button == ui::kBackButton)
        return onBackKey_released();
    const bool isOurs = button >= GatherGold && button <= Rules;
    // While an answer is awaited or spoils play, the screen's own buttons do nothing but still
    // count as handled.
    if (!isOurs || isWaiting_ || spoils_)
        return isOurs;
    // Each call folds one group of three, and as the groups do not overlap their order is free:
    // 4007006 becomes Receive, while 4007008 remains SearchAgain.
    switch (firstOfThree(firstOfThree(firstOfThree(firstOfThree(button, OwnTeam), Collect), EnemyTeam), Receive)) {
    case GatherGold:
    case GatherGold2:
        chooseTree(1);
        break;
    case GatherNectar:
    case GatherNectar2:
        chooseTree(2);
        break;
    case Search:
    case Search2:
        searchEnemy();
        break;
    case SearchAgain:
        if (!isLootPending()) {
            searchEnemy();
            break;
        }
        // The loot of the last robbery comes first; the new search waits until it has been seen.
        next_ = [this] { searchEnemy(); };
        receiveLoot();
        break;
    case OwnTeam:
        showOwnTeam();
        break;
    case Collect:
        collect();
        break;
    case EnemyTeam:
        showEnemyTeam();
        break;
    case Receive:
        receiveLoot();
        break;
    case Previous:
        turnPage(-1);
        break;
    case Next:
        turnPage(1);
        break;
    case Attacks:
        showAttacks();
        break;
    case Rules:
        explain();
        break;
    default:
        break;
    }
    return true;
}

void MysteriousForestLayer::explain()
{
    showRuleBook(*this, "MysteriousForestExplanationPopup.xml", "ui.mysteryforest.rule", kRuleCount);
}

// --- Gathering

void MysteriousForestLayer::chooseTree(int type)
{
    int slot = 0;
    while (slot < kForestSlots && !player()->CanGahterStart(slot))
        ++slot;
    // No slot can start a gathering, so the press does nothing.
    if (slot == kForestSlots)
        return;
    pushPopup(kTrees);
    ui::showOnly(popupRoot(), {}, type * 10000, {10000, 20000});
    constexpr int firstButtons[] = {22007002, 22007005};
    // Tags run by type and then by size: for type 2 the middle button is 22007006 and picks the
    // tree with code 3.
    for (int size = 0; size < 3; ++size)
        inPopup(firstButtons[type - 1] + size, [this, slot, type, size](Node*) {
            // Filled only on the press, since the team screen reads it through gatherChoice. The
            // saved team is cleared because showOwnTeam stores the team of a running gathering
            // under the same kind.
            choice_ = {static_cast<std::uint8_t>(slot), static_cast<std::uint8_t>(type), kTreeCodes[size]};
            CTeamSetMgr::clear(BATTLE_GATHER);
            openTeamScreen({.kind = BATTLE_GATHER, .caller = this});
        });
}

void MysteriousForestLayer::showOwnTeam()
{
    const Gather* gather = gatherOf(page());
    if (page().kind != Page::Gathering || !gather)
        return;
    // Holds its own copy of the gathering, because the button runs this later, when the pointer
    // may no longer be good.
    const auto saveTeam = [gather = *gather] {
        HeroIds ids{};
        std::transform(std::begin(gather.characters), std::end(gather.characters), ids.begin(),
            [](const ST_Character& hero) { return int{hero.id}; });
        CTeamSetMgr::save(BATTLE_GATHER, ids);
    };
    pushPopup(kOwnTeam);
    Node* root = popupRoot();
    ui::showPlayer(root, player()->GetPlayerBasic(), {.level = 9001, .name = 9000});
    ui::setText(root, {9002}, "");
    ui::showOnly(root, {}, gather->type == 1 ? 20000 : 30000, {20000, 30000});
    // The yield by the minute is shown by the hour. Adding 0.05 before the fraction is cut off
    // makes up for rounding: a single-precision 0.7 times 60 is just under 42 and still shows 42,
    // or 84 with a multiplier of 2.
    for (const int kind : {20000, 30000})
        ui::setText(root, {kind, 9000},
            ui::words("ui.mysteryforest.per.time",
                gather->multiplier * static_cast<int>(0.05 + 60 * double{gather->yieldPerMinute})));
    showTeam(ui::find(root, {10000}), gather->characters);
    ui::setText(root, {9003}, std::to_string(ui::battlePower(gather->characters)));
    saveTeam();
    inPopup(ui::kPopupOk, [this, saveTeam](Node*) {
        saveTeam();
        openTeamScreen({.kind = BATTLE_GATHER_CHANGE, .caller = this});
    });
}

void MysteriousForestLayer::collect()
{
    const Gather* gather = gatherOf(page());
    // The end second itself already counts as finished, just as in updateGathering, so the button
    // works as soon as it is seen.
    if (page().kind != Page::Gathering || !gather || gather->endTime > Player::getCurrentTimeT())
        return;
    isWaiting_ = true;
    hub().ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_END(static_cast<std::uint8_t>(page().slot));
}

void MysteriousForestLayer::carryHome(const Spoils& spoils)
{
    spoils_ = spoils;
    schedule_updateData();
}

// --- Robbing

void MysteriousForestLayer::searchEnemy()
{
    // Stamina comes before the fee, because an enemy found without it could not be attacked.
    if (!hasStamina())
        return makeStaminaChargePopup();
    if (!canPayOrOffer({POINT_GAME_MONEY, player()->GetMysteriousForest_EnemySearch_Fee(), 0}))
        return;
    constexpr float fade = 0.5f;
    constexpr float look = 2;
    // Set before the animation and not with the request, so that nothing else can be pressed in
    // between.
    isWaiting_ = true;
    Node* overlay = ui::find(getView(), {kSearchOverlay});
    Node* place = ui::find(overlay, {10000});
    if (place) {
        place->removeAll();
        if (const auto glass = ui::makeFigure(kGlass)) {
            glass->play("Animation2");
            place->add(glass);
        }
        overlay->setVisible(true);
        overlay->setCascadeOpacity(true);
        overlay->setOpacity(0);
        overlay->run(engine::fadeIn(fade));
    }
    // The request leaves after 2.5 seconds, 0.5 of fading in and 2 of looking. The timer has a
    // name so that endSearch can cancel a request that has not gone out.
    once("search", fade + look, [](float) { hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH(); });
}

void MysteriousForestLayer::endSearch()
{
    isWaiting_ = false;
    cancel("search");
    Node* overlay = ui::find(getView(), {kSearchOverlay});
    if (!overlay || !overlay->visible())
        return;
    // Stops a fade-in that is still running, which would otherwise work against the fade-out.
    overlay->stopAll();
    overlay->run(engine::sequence({engine::fadeOut(0.5f), engine::hide()}));
}

void MysteriousForestLayer::onSearched(int result)
{
    constexpr int nobody = 2;
    endSearch();
    updateTopMenuData(nullptr);
    if (result == nobody) {
        pushMessage("PopupOkCancel.xml", "NotExist_PopupOkCancel.xml", ui::words("ui.mysteryforest.popuptext.notexist"),
            {ui::kPopupSecond});
        return onPopup(ui::kPopupSecond, nullptr);
    }
    if (result != 1 || !found())
        return;
    const auto& team = found()->enemy.gather.characters;
    const int count = static_cast<int>(
        std::count_if(std::begin(team), std::end(team), [](const ST_Character& hero) { return hero.id > 0; }));
    int first = 0;
    int second = 0;
    // Draws two different heroes. The step from the first is 1 to count - 1, so it cannot come
    // round to the same one: with 5 heroes, first 3 and a step of 3, second is 6 % 5 = 1. A lone
    // hero is number 0 for both.
    if (count > 1) {
        first = engine::random31() % count;
        second = (first + engine::random31() % (count - 1) + 1) % count;
    }
    // Stored, so that opening the popup again hides the same two until the next search draws new
    // ones.
    engine::settings().setInt(hiddenKey(1), first);
    engine::settings().setInt(hiddenKey(2), second);
    updatePageView(ToRobbery);
}

void MysteriousForestLayer::showEnemyTeam()
{
    if (!found() || isLootPending())
        return;
    const auto& enemy = found()->enemy;
    pushPopup(kEnemyTeam);
    Node* root = popupRoot();
    ui::showPlayer(root, enemy.player, {.level = 9001, .name = 9000});
    ui::setText(root, {9001}, "?");
    // The name may fill its array without a closing zero, so the length is bounded by the array's
    // size.
    ui::setText(root, {9002}, std::string(enemy.serverName, strnlen(enemy.serverName, sizeof enemy.serverName)));
    ui::showOnly(root, {20000, 10000}, hasStamina() ? 9001 : 9000, {9000, 9001});
    ui::showOnly(root, {40000}, enemy.gather.type == 1 ? 20000 : 30000, {20000, 30000});
    for (const int kind : {20000, 30000})
        ui::setNumber(root, {40000, kind, 9000}, GetAvailableStealValue(enemy.gather, Player::getCurrentTimeT()));

    // The scouts count the heroes, not the places.
    std::vector<int> places;
    for (int place = 0; place < kDeckSize; ++place)
        if (enemy.gather.characters[place].id > 0)
            places.push_back(place);
    std::vector<int> hidden;
    // Turns a stored number into a place: with heroes in places 0, 2 and 4, number 1 hides place
    // 2. Without stored numbers the first two heroes are hidden, and a number beyond the team is
    // passed over.
    for (const int number : {1, 2}) {
        const int hero = engine::settings().getInt(hiddenKey(number), number - 1);
        if (hero >= 0 && hero < static_cast<int>(places.size()))
            hidden.push_back(places[static_cast<std::size_t>(hero)]);
    }
    showTeam(ui::find(root, {30000}), enemy.gather.characters, hidden);
    inPopup(ui::kPopupOk, [this](Node*) {
        // Asked again on the press, as stamina may have changed since the popup opened.
        if (hasStamina())
            return openTeamScreen({.kind = BATTLE_ROBBERY, .caller = this});
        popPopup(false);
        makeStaminaChargePopup();
    });
}

void MysteriousForestLayer::receiveLoot()
{
    // Callers need not check for loot themselves. askForLoot skips this test, because
    // leaveColdTrail asks exactly when no loot is on record.
    if (!isLootPending() || isWaiting_)
        return;
    askForLoot();
}

void MysteriousForestLayer::askForLoot()
{
    isWaiting_ = true;
    hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_WIN_RESULT_RECEIVE();
}

// There is none, or it was received when nobody heard the answer.
void MysteriousForestLayer::onLootRefused()
{
    // Read before the reset, which works on the same record. A refusal although loot was on record
    // means that the local data are behind, so they are loaded anew.
    const bool wasWon = isLootPending();
    player()->SetMysteriousForest_EnemySearch_Init();
    if (wasWon)
        hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    updatePageView(ToStart);
    // Emptied before the call, so that a step planned by next itself would not be wiped.
    if (const auto next = std::exchange(next_, nullptr))
        next();
}

void MysteriousForestLayer::makeStaminaChargePopup()
{
    const CMysteriousForestInfoMgr* tables = player()->GetMysteriousForestInfoMgr();
    const int most = tables ? tables->GetMaxStaminaRefillStep() : 0;
    const int count = player()->forest.staminaChargeCount;
    // Without tables the limit is 0 and any count from 0 up ends here, which is why the tables can
    // be used below without a check.
    if (count >= most) {
        pushMessage("PopupOkCancel.xml", "MysteryforestStaminaChargeCountMax_PopupOkCancel.xml",
            ui::words("ui.mysteryforest.popuptext.staminachargecountmax", most), {ui::kPopupSecond});
        return onPopup(ui::kPopupSecond, nullptr);
    }
    const auto& fees = tables->GetStaminaRefillFees();
    // Fees go by the number of refills already made; a count without an entry shows a price of 0.
    const auto fee = fees.find(static_cast<std::uint8_t>(count));
    const int price = fee == fees.end() ? 0 : fee->second;
    pushMessage("PopupOkCancel.xml", "MysteryforestStaminaCharge_PopupOkCancel.xml",
        ui::words("ui.mysteryforest.popuptext.staminacharge", price, kRefill, count, most),
        {ui::kPopupClose, ui::kPopupOk});
    // The price is captured, so the check on the press is against the very number the player was
    // shown.
    inPopup(ui::kPopupOk, [this, price](Node*) {
        if (canPayOrOffer({POINT_CRYSTAL, price, 0}))
            hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_STAMINA_CHARGE();
    });
}
