/*
 * Shows the tower as a list of floors and keeps the run in step with the server. A status request
 * starts each load: its reply resets the run, further replies bring the enemy teams, and the
 * loaded reply redraws the list and may ask for a reward still due. The run is static, so a battle
 * can write wounds and its result into it while this screen is covered, and notifyEnter acts on
 * them on return. Drags and scrolling end at a floor, which also becomes the floor an attack is
 * aimed at.
 */
#include "game/system/challenge/TowerLayer.h"

#include "GameContext.h"
#include "data/VIPInfoMgr.h"
#include "engine/action/Actions.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "ui/Clouds.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

#include <cmath>

namespace {

constexpr int kTopFloor = kTowerFloors - 1;
constexpr int kCells = kTowerFloors + 1; // the lowest one is the ground
constexpr int kBanner = 17;
constexpr std::uint8_t kEventPlace = 10;
constexpr int kEventBubble = 90000;
constexpr const char* kScroll = "scrollToFloor";

// These are node tags, which menuCallback switches on. The three difficulties need consecutive
// tags: FirstDifficulty is 4007005, so the third is 4007007.
enum Button { Plain = 2007002, Strong, Here, Event = 2007011, Rules = 4007002, Shop, Reset, FirstDifficulty };

// The stops on the way up: the lowest and the highest floor stand at the ends of the list.
constexpr float kHighest = -2125;
// Stops between the ends lie this much further up than whole cells. onChildTouchEnded takes it off
// again before it rounds to a floor.
constexpr float kRise = 60;

}

TowerLayer::Run TowerLayer::run_;

// --- What battles and the team screen ask

void TowerLayer::install()
{
    screenServices().getCurFloor = getCurFloor;
    screenServices().setBattleResInfo = setBattleResInfo;
}

const TowerLayer::Enemy* TowerLayer::getEnemyInfoByIndex(int floor)
{
    // The list is empty until a reply fills it and again after the destructor, so callers must
    // expect null for a valid floor too.
    return floor >= 0 && floor < static_cast<int>(run_.enemies.size()) ? &run_.enemies[static_cast<std::size_t>(floor)]
                                                                       : nullptr;
}

void TowerLayer::setBattleResInfo(const TowerBattleResult& result)
{
    // Only noted here. notifyEnter asks for the reward once the tower is back on top.
    run_.isWon = result.isWin;
    for (int i = 0; i < kDeckSize; ++i) {
        // Places without a hero have no positive id and nothing to record.
        if (result.ownIds[i] <= 0)
            continue;
        // A mercenary's wounds are kept with the player, not in run_.heroes, which is keyed by
        // hero id alone.
        if (result.mercenaryOwner > 0 && i == result.mercenarySlot)
            player()->SetTrialsTower_MercenaryCharacterBattleStatus(result.own[i]);
        else
            run_.heroes[result.ownIds[i]] = result.own[i];
    }
    // Teams of the server begin afresh. A battle closes the gaps in a team, so places don't match.
    const Enemy* met = getCurLevelEnemyInfo();
    if (!met || met->player.uniqueNumber < 1)
        return;
    // A non-null enemy above also proves that run_.floor is a valid index here.
    Enemy& enemy = run_.enemies[static_cast<std::size_t>(run_.floor)];
    for (int i = 0; i < kDeckSize; ++i)
        for (int place = 0; place < kDeckSize; ++place)
            if (result.enemyIds[i] > 0 && enemy.characters[place].id == result.enemyIds[i])
                enemy.statuses[place] = result.enemies[i];
}

std::optional<TeamOpponent> TowerLayer::teamOpponent()
{
    const Enemy* enemy = getCurLevelEnemyInfo();
    if (!enemy)
        return {};
    TeamOpponent opponent;
    opponent.player = enemy->player;
    opponent.guild = ui::guildName(enemy->guildName, "");
    std::copy(std::begin(enemy->characters), std::end(enemy->characters), opponent.heroes.begin());
    std::copy(std::begin(enemy->statuses), std::end(enemy->statuses), opponent.statuses.begin());
    return opponent;
}

std::optional<ST_CharacterBattleStatus> TowerLayer::towerStatus(int hero)
{
    // A hero who hasn't fought in this run has no entry, and the caller gets nullopt instead of a
    // made-up status.
    const auto found = run_.heroes.find(hero);
    return found == run_.heroes.end() ? std::nullopt : std::optional(found->second);
}

// --- Opening

TowerLayer::~TowerLayer()
{
    // The run outlives the object, so it has to be emptied here. Otherwise getEnemyInfoByIndex
    // would go on giving out teams of a closed tower.
    run_ = {};
}

void TowerLayer::initData(const char*)
{
    tutorial().helper_preloadCharSummonEffect();
    const auto* levels = player()->GetVIPInfoMgr();
    const ST_VIPInfo* vip = levels ? levels->GetVIPInfo(static_cast<std::uint8_t>(player()->GetVIPLevel())) : nullptr;
    // One reset is free of conditions and the VIP level adds to it. Without VIP data the one
    // remains.
    resetsAllowed_ = 1 + (vip ? vip->ucTowerIncreaseUseCount : 0);
    hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
}

void TowerLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "TowerUITest.xml");
    // The status has only been asked for, so this draws the list from the default values. The
    // replies draw it again.
    _refreshUI(false);
    ui::driftClouds(ui::find(view, {20000}), ui::find(view, {30000}));
    if (auto* button = ui::find<CustomActionButton>(view, {Event}))
        button->setActionData(0, this, [this](int event, int, CustomActionButton*) { actionCallbackEventIcon(event); });
    keeperVoice().playSystemMessage("tower_welcome");
    ShowMultiBannerPopup(kBanner, 0, 0);
}

void TowerLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // A win comes first: its reward is asked for the floor that was fought on. Otherwise a floor
    // still waiting for a reward or a new keeper means that the answer may have been missed, and
    // the status is loaded again.
    if (returning && run_.isWon)
        askForReward(run_.floor);
    else if (returning && (rewardFloor_ >= 0 || changedFloor_ >= 0))
        loadAgain();
    ui::setNumber(getView(), {40000, 9001}, player()->GetPointValue(POINT_TOWER_MEDAL));
    makeEventString(kEventPlace, events_);
    setVisibleEventMark(ui::find(getView(), {Event}), !events_.empty());
}

// An answer that another screen hears instead brings something that nobody adds.
void TowerLayer::onSceneClose(bool)
{
    if (rewardFloor_ >= 0 || changedFloor_ >= 0)
        hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

bool TowerLayer::onBackKey_released()
{
    // With a popup open the key must not close the tower beneath it.
    if (popupCount() == 0)
        onSceneClose(false);
    return false;
}

void TowerLayer::actionCallbackEventIcon(int action)
{
    Node* bubble = ui::find(getView(), {kEventBubble});
    if (action == CustomActionButton::Pressed)
        setEventInfoVisible(bubble, true, events_);
    else if (action == CustomActionButton::Released)
        setEventInfoVisible(bubble, false, {});
}

// --- Replies

bool TowerLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // When the heroes' reply is the one awaited, the status request is simply sent again. Other
    // waits are left to the caller.
    if (awaitedReply != reply::TowerOwnHeroes)
        return false;
    hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
    return true;
}

void TowerLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet || isBlocked_)
        return;
    const PacketReader body = packet->payloadReader();
    // Read before the switch for the replies that begin with a result. The enemies' reply has
    // floor numbers in these bytes, so its case doesn't use it.
    const bool isAccepted = body.i32(0) == 1;
    switch (packet->id) {
    case reply::DataLoaded: // the tower comes apart from the player's data
        return loadAgain();
    case reply::TowerOwnHeroes:
        return onStatus(body);
    case reply::TowerEnemies:
        return onEnemies(body);
    case reply::TowerLoaded:
        return onLoaded();
    case reply::TowerBegunAnew:
        return isAccepted ? onBegunAnew() : void();
    case reply::TowerRewarded:
        return onReward(body);
    case reply::TowerDifficultySet:
        if (isAccepted) {
            // The new difficulty isn't stored here. It arrives with the status that is asked for
            // next.
            closePopupNamed("PopupTowerSelectLevel.xml");
            hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
        }
        return;
    case reply::TowerRewardRenewed:
        return isAccepted ? onTopRewardRenewed(body) : void();
    case reply::TowerRepeatRewarded:
        return onRepeated(body);
    case reply::TowerEnemyChanged:
        return onEnemyChanged(body);
    default:
        return;
    }
}

void TowerLayer::onStatus(const PacketReader& reply)
{
    if (reply.i32(0) != 1) {
        // From here on presses and further replies are ignored, while the toast appears after 0.3
        // seconds and the scene closes 1.6 seconds later.
        isBlocked_ = true;
        once("toast", 0.3f, [this](float) {
            ui::toast(getMenu(), {20000}, ui::words("ui.tower.error.no.target"));
            once("close", 1.6f, [](float) { layouts().CloseScene(true, 1); });
        });
        return;
    }
    constexpr std::size_t mostHeroes = 512;
    run_.difficulty = reply.u8(5);
    run_.topRewards = reply.at<std::array<ST_Point, 2>>(12);
    resetsUsed_ = reply.u8(4);
    currentFloor_ = reply.u8(6);
    // Floors count from 0, so a value beyond the last index means that every floor is cleared.
    isComplete_ = reply.u8(7) > kTopFloor;
    for (const int difficulty : {2, 3})
        if (const int renewals = reply.i16(difficulty == 2 ? 8 : 10); renewals >= 0)
            player()->SetTrialsTowerFixedInitCount(difficulty, renewals);
    // Emptied first, or heroes missing from the reply would keep wounds of an earlier run.
    run_.heroes.clear();
    using Entry = ST_CharacterBattleStatusWithCharacterUniqueNumber;
    for (const Entry& entry : reply.records<Entry, std::uint16_t>(30, 192, mostHeroes))
        run_.heroes[int{entry.characterId}] = entry.status;
    // All floors get an empty entry, so that indexing by floor works before the teams arrive.
    run_.enemies.assign(kTowerFloors, {});
    player()->SetTrialsTower_MercenaryCharacterWithPlayerDataAndBattleStatus(
        reply.at<ST_MercenaryCharacterWithPlayerDataAndBattleStatus>(32));
    // A fresh status settles whatever was still awaited. onEnemies finds out anew whether a reward
    // is open.
    rewardFloor_ = changedFloor_ = -1;
    isRewardOpen_ = false;
    // With a difficulty chosen, the redraw is left to onLoaded, and isAnimated_ must keep its
    // value until then. Without one it happens below.
    if (run_.difficulty != 0)
        return closePopupNamed("PopupTowerSelectLevel.xml");
    _refreshUI(std::exchange(isAnimated_, false));
    if (isTopPopup("PopupTowerSelectLevel.xml")) // the player was faster
        fillDifficulties();
}

void TowerLayer::onEnemies(const PacketReader& reply)
{
    constexpr std::size_t most = 3; // there are no more places for their floors
    constexpr std::size_t first = 4;
    run_.enemies.resize(kTowerFloors);
    const auto enemies = reply.records<Enemy>(0, first, most);
    for (std::size_t i = 0; i < enemies.size(); ++i) {
        // Bytes 1 to 3 name the floors of the teams, in the same order. A floor past the top is
        // skipped, since it would be written beyond the list.
        const int floor = reply.u8(1 + i);
        if (floor > kTopFloor)
            continue;
        run_.enemies[static_cast<std::size_t>(floor)] = enemies[i];
        // If the whole team of the current floor has fallen but the floor still counts as current,
        // its reward was never received. onLoaded then asks for it.
        if (floor == currentFloor_ && !isComplete_)
            isRewardOpen_ = std::all_of(std::begin(enemies[i].statuses), std::end(enemies[i].statuses),
                [](const ST_CharacterBattleStatus& status) { return status.life == 0; });
    }
}

void TowerLayer::onLoaded()
{
    _refreshUI(std::exchange(isAnimated_, false));
    // Without this flag a refused reward would go round for ever: refusal, reload, the team still
    // fallen, the same request again. Both flags are cleared here, so a later load may try once
    // more.
    const bool wasRefused = std::exchange(wasRefused_, false);
    if (std::exchange(isRewardOpen_, false) && !wasRefused)
        askForReward(currentFloor_);
}

void TowerLayer::onBegunAnew()
{
    player()->InitTrialsTowerInfo(true);
    currentFloor_ = 0;
    isComplete_ = false;
    // Counted here so that the redraw below shows the right number of resets before the new status
    // arrives.
    ++resetsUsed_;
    run_.enemies.assign(kTowerFloors, {});
    run_.heroes.clear();
    keeperVoice().playSystemMessage("tower_has_been_init");
    _refreshUI(true);
    hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
}

void TowerLayer::askForReward(int floor)
{
    // Remembered for showReward, which needs the floor, and as a sign that an answer is still due.
    rewardFloor_ = floor;
    hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_REWARD_RECEIVE(floor);
}

void TowerLayer::loadAgain()
{
    isAnimated_ = true;
    hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
}

void TowerLayer::onReward(const PacketReader& reply)
{
    // Cleared whatever the answer, or the next return to this screen would ask for the same reward
    // again.
    run_.isWon = false;
    if (reply.i32(0) == 1)
        return showReward(reply.at<ST_Point>(8), reply.i32(4), reply.u16(17));
    wasRefused_ = true; // perhaps it was received when nobody heard the answer
    loadAgain();
}

void TowerLayer::onTopRewardRenewed(const PacketReader& reply)
{
    const int difficulty = reply.u8(4);
    if (difficulty != 2 && difficulty != 3)
        return;
    // Difficulty 2 is entry 0 and difficulty 3 is entry 1. Others have no entry, hence the check
    // above.
    run_.topRewards[static_cast<std::size_t>(difficulty - 2)] = reply.at<ST_Point>(5);
    if (isTopPopup("PopupTowerSelectLevel.xml"))
        fillDifficulties();
    updateTopMenuData(nullptr);
}

// --- Floors

void TowerLayer::_refreshUI(bool animate)
{
    ui::refillTable(
        getView(), {10000, 10000, 500000}, kCells, [this](Node& row, int index) { fillStorey(row, index); });
    _setTableViewOffsetAtTargetFloor(currentFloor_, animate);
    ui::setText(getView(), {40000, 9000},
        text::format("%s : %d", ui::words("ui.tower.count.todays.init"), std::max(resetsAllowed_ - resetsUsed_, 0)));
    ui::setNumber(getView(), {40000, 9001}, player()->GetPointValue(POINT_TOWER_MEDAL));
    // Before a choice the difficulty is 0, and all three marks stay hidden.
    for (int difficulty = 1; difficulty <= 3; ++difficulty)
        ui::show(getView(), {40000, FirstDifficulty + difficulty - 1}, difficulty == run_.difficulty);
}

void TowerLayer::fillStorey(Node& row, int index)
{
    constexpr int pulse = 1;
    ui::show(&row, {8000}, index == 0);
    ui::show(&row, {10000}, index > 0);
    if (index == 0)
        return;
    Node* storey = ui::find(&row, {10000});
    // Cell 0 is the ground, so cell 1 holds floor 0. Every third cell is a strong one: cells 3, 6
    // and 9 are floors 2, 5 and 8.
    const int floor = index - 1;
    const bool isStrong = index % 3 == 0;
    ui::show(storey, {8002}, floor == kTopFloor);
    ui::show(storey, {8003}, !isStrong);
    ui::show(storey, {8004}, isStrong);
    ui::show(storey, {Plain}, !isStrong);
    ui::show(storey, {Strong}, isStrong);
    ui::show(storey, {8001}, isCleared(floor));
    ui::setText(storey, {ui::kText}, std::to_string(index));
    for (const int button : {Plain, Strong, Here})
        if (Node* node = ui::find(storey, {button}))
            node->setUserWord(floor);

    Node* here = ui::find(storey, {Here});
    const bool isHere = floor == currentFloor_ && !isComplete_;
    ui::show(here, {}, isHere);
    // A row may be filled again while its button is already beating. The tag keeps a second beat
    // from being added.
    if (!here || !isHere || here->actionTagged(pulse))
        return;
    const auto beat = engine::forever(engine::sequence({engine::scaleTo(0.6f, 1.05f), engine::scaleTo(0.6f, 1)}));
    beat->setTag(pulse);
    here->run(beat);
}

float TowerLayer::cellHeight() const
{
    const auto* floors = ui::find<engine::TableView>(getView(), {10000, 10000, 500000});
    return floors ? floors->scrollSize().height / kCells : 0;
}

void TowerLayer::_setTableViewOffsetAtTargetFloor(int floor, bool animate)
{
    auto* floors = ui::find<engine::TableView>(getView(), {10000, 10000, 500000});
    // One floor past the top is accepted, and the next line brings it back to the top.
    if (!floors || floor < 0 || floor > kTowerFloors)
        return;
    run_.floor = std::min(floor, kTopFloor);
    // With cells 140 high, floor 3 stops at -2 * 140 - 60 = -340. The two ends have fixed stops
    // instead.
    targetOffset_ = floor == 0 ? 0
        : floor >= kTopFloor   ? kHighest
                               : -static_cast<float>(floor - 1) * cellHeight() - kRise;
    // An earlier scroll would otherwise go on pulling the list, even after it was set directly.
    cancel(kScroll);
    if (animate)
        every(kScroll, 0, [this](float seconds) { scroll(seconds); });
    else
        floors->setOffset({0, targetOffset_});
}

void TowerLayer::scroll(float seconds)
{
    constexpr float speed = 500;
    auto* floors = ui::find<engine::TableView>(getView(), {10000, 10000, 500000});
    if (!floors)
        return cancel(kScroll);
    const float y = floors->offset().y;
    const float left = targetOffset_ - y;
    const float step = speed * seconds;
    // The last step lands exactly on the target. With 25 left and steps of 10, the list moves 10,
    // 10 and then the remaining 5; without this it would swing around the stop.
    const bool arrives = std::abs(left) <= step;
    floors->setOffset({0, arrives ? targetOffset_ : y + std::copysign(step, left)});
    if (arrives)
        cancel(kScroll);
}

// --- Dragging: the list comes to rest at a floor

bool TowerLayer::onChildTouchBegan(const engine::Touch& touch)
{
    isDragging_ = false;
    touchedAt_.reset();
    // touchedAt_ stays empty when a popup or another scene is on top, and the moves that follow
    // are then ignored.
    if (popupCount() == 0 && layouts().topSceneTag() == SCENE_TOWER)
        touchedAt_ = touch.location.y;
    return true;
}

void TowerLayer::onChildTouchMoved(const engine::Touch& touch)
{
    constexpr float least = 4;
    // Small movements still count as a tap. Once it is a drag, the running scroll is stopped so
    // that it doesn't work against the finger.
    if (!touchedAt_ || std::abs(touch.location.y - *touchedAt_) < least)
        return;
    isDragging_ = true;
    cancel(kScroll);
}

void TowerLayer::onChildTouchEnded(const engine::Touch&)
{
    const auto* floors = ui::find<engine::TableView>(getView(), {10000, 10000, 500000});
    const int height = static_cast<int>(cellHeight());
    // The flag is cleared even if the list is missing. The height check also guards the division
    // below.
    if (!std::exchange(isDragging_, false) || !floors || height <= 0)
        return;
    constexpr int nearGround = 9;
    constexpr int nearTop = 2110;
    const int way = static_cast<int>(-floors->offset().y);
    if (way <= nearGround)
        return _setTableViewOffsetAtTargetFloor(0, true);
    if (way > nearTop)
        return _setTableViewOffsetAtTargetFloor(kTopFloor, true);
    const int rise = std::max(way - static_cast<int>(kRise), 0);
    // Reverses the formula of the stops, rounded to the nearest: with cells 140 high, a way of 340
    // gives a rise of 280, (280 + 69) / 140 = 2, and so floor 3.
    _setTableViewOffsetAtTargetFloor((rise + (height - 1) / 2) / height + 1, true);
}

// --- Presses

bool TowerLayer::menuCallback(Node* sender)
{
    if (isBlocked_)
        return false;
    switch (sender->tag()) {
    case ui::kBackButton:
        onSceneClose(false);
        return false;
    case Plain:
    case Strong:
    case Here:
        pressFloor(static_cast<int>(sender->userWord()));
        return true;
    case Rules:
        explain();
        return true;
    case Shop:
        layouts().openScene(SCENE_STORE, true, false, "5");
        return true;
    case Reset:
        askForReset();
        return true;
    case FirstDifficulty:
    case FirstDifficulty + 1:
    case FirstDifficulty + 2:
        showDifficulty();
        return true;
    default:
        return false;
    }
}

void TowerLayer::pressFloor(int floor)
{
    // No floor can be opened before a difficulty is chosen, so a press leads to that choice first.
    if (run_.difficulty == 0)
        return chooseDifficulty();
    if (popupCount() > 0)
        return;
    // Floors below the current one may still be opened; showKeeper then shows their teams as
    // fallen.
    if (floor > currentFloor_)
        return ui::toast(getMenu(), {20000}, ui::words("ui.tower.error.00"));
    showKeeper(floor);
}
