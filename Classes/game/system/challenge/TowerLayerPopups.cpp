// Keepers, rewards and difficulties of the trials tower.
#include "GameContext.h"
#include "data/CharacterStat.h"
#include "data/ContentsHideInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/TrialsTowerInfoMgr.h"
#include "game/system/challenge/RuleBook.h"
#include "game/system/challenge/TowerLayer.h"
#include "manager/LayoutManager.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

namespace {

constexpr int kRuleCount = 9;
constexpr int kRepeat = 22007012;
constexpr const char* kDifficulties = "PopupTowerSelectLevel.xml";

const CTrialsTowerInfoMgr& tables()
{
    return *CInfoMgr::GetInstance()->GetLastInfos()->trialsTower;
}

// Both paid extras of the tower are off where the data says nothing about them.
bool isOffered(const char* extra)
{
    const auto* table = CInfoMgr::GetInstance()->GetContentsHideInfoMgr(AbsLayer::hub().GetDataVersion());
    return table && !table->isContentsHide(extra, true);
}

std::string nameAndCount(const ST_Point& reward)
{
    // Without a reward the text is empty, which also clears what the label showed before.
    return reward.type == POINT_NONE ? "" : text::format("%s x %d", ui::pointName(reward), int{reward.value});
}

int openLevel(int difficulty)
{
    const auto* levels = AbsLayer::player()->GetPlayerInfoMgr();
    const int contents = difficulty == 2 ? CONTENTS_TOWER_HARD : CONTENTS_TOWER_HEROIC;
    // Difficulty 1, or a missing table, gives 0, so no level is demanded.
    return levels && difficulty > 1 ? levels->Get_OpenLevel_ByContentsType(static_cast<std::uint8_t>(contents)) : 0;
}

int renewalPrice(int difficulty)
{
    // The price belongs to the next renewal: after two of them, the third is looked up.
    return tables().GetTrialsTowerFixedRewardInitPrice(
        AbsLayer::player()->GetTrialsTowerFixedInitCount(difficulty) + 1);
}

int repeatPrice(int floor)
{
    // The price depends on how often this floor's reward was repeated, so it changes as soon as
    // that count is raised.
    return tables().GetTrialsTowerRewardRepeatPriceInfo(floor, AbsLayer::player()->getTrialsTowerInitInfo(floor));
}

}

// Runs the action on either way out of the popup on top, so it has to be called after pushPopup.
// With the back key the popup is removed first, because the action may push another one, which
// would be removed in its place.
void TowerLayer::onClosing(std::function<void()> action)
{
    onPopup(ui::kPopupClose, action);
    onPopupBack([this, action = std::move(action)] {
        popPopup(false);
        action();
    });
}

// --- The keeper of a floor

void TowerLayer::showKeeper(int floor)
{
    const Enemy* enemy = getEnemyInfoByIndex(floor);
    if (!enemy)
        return;
    // Aims the attack at the opened floor, which needn't be the one where the list came to rest.
    // The battle's result is stored under it too.
    run_.floor = floor;
    pushPopup("PopupTowerAttack.xml");
    Node* root = popupRoot();
    ui::showPlayer(root, enemy->player, {.level = -1, .name = -1});
    ui::setText(root, {9000}, text::format("Rank.%d [%s]", int{enemy->player.level}, enemy->player.nickName));
    const std::string guild = ui::guildName(enemy->guildName, "");
    ui::setText(root, {9001},
        guild.empty() ? ui::words("ui.joined.no.guild")
                      : text::format("%s : [%s]", ui::words("ui.joined.guild"), guild));

    std::vector<ST_Character> team;
    // Empty places are dropped and the rest sorted, so a box number no longer matches an index in
    // the enemy's arrays.
    std::copy_if(std::begin(enemy->characters), std::end(enemy->characters), std::back_inserter(team),
        [](const ST_Character& hero) { return hero.id > 0; });
    ui::sortCharUniqueByPosition(team);
    bool isAnyoneLeft = false;
    for (std::size_t place = 0; place < kDeckSize; ++place) {
        Node* box = ui::find(root, {10000, static_cast<int>(place + 1) * 10000});
        ui::show(box, {}, place < team.size());
        if (!box || place >= team.size())
            continue;
        // Finds the hero's original index, since the statuses are still in the unsorted order. The
        // search succeeds because the team was copied from this very array.
        const auto* hero = std::find_if(std::begin(enemy->characters), std::end(enemy->characters),
            [&](const ST_Character& other) { return other.id == team[place].id; });
        const ST_CharacterBattleStatus& status = enemy->statuses[hero - enemy->characters];
        fillKeeper(*box, team[place], status, isCleared(floor));
        // On a cleared floor nobody counts as left, whatever life the status gives, and both forms
        // of the attack button stay hidden.
        isAnyoneLeft = isAnyoneLeft || (!isCleared(floor) && status.life != 0);
    }

    const bool canExchange = isOffered("tower_target_reload");
    // The attack button stands alone, or in a group with the exchange if that is offered. Both
    // attack buttons get the same action.
    ui::show(root, {22007006}, isAnyoneLeft && !canExchange);
    ui::show(root, {20000}, isAnyoneLeft && canExchange);
    for (const int button : {22007006, 22007007})
        onPopup(button, [this] { attack(); });
    onPopup(22007008, [this, floor] { askForOtherEnemy(floor); });
}

void TowerLayer::fillKeeper(Node& box, const ST_Character& hero, const ST_CharacterBattleStatus& status, bool isCleared)
{
    ui::showHero(&box, hero);
    const double full = GetCharacterLifeForce(hero, player()->GetCharacterInfoMgr(), player()->GetItemInfoMgr(),
        player()->GetSkillInfoMgr(), player()->GetWeaponInfoMgr(), nullptr, nullptr);
    const bool isFallen = isCleared || status.life == 0;
    // A negative life means unhurt. With a full life of 800, -1 shows 800, 300 shows 300, and 0 or
    // a cleared floor shows an empty bar.
    const double life = isFallen || full <= 0 ? 0 : status.life < 0 ? full : int{status.life};
    // The maximum is at least 1, so the bar never gets a range of zero.
    ui::setBar(&box, {8005}, life, std::max(full, 1.0));
    ui::show(&box, {8003}, isFallen);
}

void TowerLayer::attack()
{
    // Clears an earlier win, so that coming back without a battle isn't taken for a victory.
    run_.isWon = false;
    openTeamScreen({.kind = BATTLE_TOWER, .caller = this});
}

void TowerLayer::askForOtherEnemy(int floor)
{
    const int price = tables().GetTrialsTowerDeckInitPriceInfo(floor);
    pushPopup("PopupTowerEnemyRefresh.xml");
    ui::setText(popupRoot(), {9000},
        ui::words("ui.tower.change.target.1") + " " + ui::words("ui.tower.change.target.2", price));
    ui::setText(popupRoot(), {9001}, std::to_string(price));
    onPopup(ui::kPopupOk, [this, floor, price] {
        // Affordability is checked on the press. If it fails, nothing is sent and no floor is
        // marked as waiting.
        if (!canPayOrOffer({POINT_CRYSTAL, price, 0}))
            return;
        // onEnemyChanged takes the floor from here, so it is set before the request goes out.
        changedFloor_ = floor;
        hub().LZYRPlayer_PACKET_REQ_TRIALSTOWER_DECK_INIT(floor);
    });
}

void TowerLayer::onEnemyChanged(const PacketReader& reply)
{
    constexpr int tooOften = 3;
    // Taken and cleared at once, so a refusal doesn't leave the floor waiting and cause a reload
    // later.
    const int floor = std::exchange(changedFloor_, -1);
    const int result = reply.i32(0);
    if (result != 1)
        return ui::toast(getMenu(), {20000},
            ui::words(result == tooOften ? "ui.tower.change.target.error.2" : "ui.tower.change.target.error.1"));
    // A floor of -1 ends here as well, for example when a new status cleared it before the answer
    // came.
    if (!getEnemyInfoByIndex(floor))
        return;
    // The crystals leave the purse only after the server has agreed, at the price for the same
    // floor that the popup named.
    player()->pay(POINT_CRYSTAL, tables().GetTrialsTowerDeckInitPriceInfo(floor));
    run_.enemies[static_cast<std::size_t>(floor)] = reply.at<Enemy>(13);
    updateTopMenuData(nullptr);
    showKeeper(floor);
}

// --- Rewards

void TowerLayer::showReward(const ST_Point& reward, int money, int medals)
{
    ST_Point received;
    player()->ChangePoint(reward.type, reward.value, reward.param, received, true);
    player()->grantUpToCap(POINT_GAME_MONEY, money);
    if (medals > 0)
        player()->grantUpToCap(POINT_TOWER_MEDAL, medals);
    updateTopMenuData(nullptr);
    // Redrawn before the popup opens, so the list and the medals behind it are up to date.
    _refreshUI(false);

    // The floor is taken out of the field because nothing is awaited any more, and the popup code
    // below needs its own copy.
    const int floor = std::exchange(rewardFloor_, -1);
    // Everything is captured by value: after a new hero's presentation this runs later, when the
    // parameters are gone.
    const auto show = [this, reward, money, medals, floor] {
        pushPopup(medals > 0 ? "PopupTowerReward.xml" : "PopupTowerReward_small.xml");
        Node* root = popupRoot();
        ui::showReward(ui::find(root, {20000, 10000}), reward, {.count = 0});
        // A hero counts as one, whatever value the reward carries.
        ui::setText(root, {20000, 9000}, text::format("x %d", reward.type == POINT_HERO ? 1 : int{reward.value}));
        ui::setText(root, {20000, 9002}, text::format("x %d", money));
        ui::setText(root, {20000, 9001}, text::format("x %d", medals));
        // Repeating needs both the offer and a price above zero for this floor's first repeat.
        // Otherwise the plain close button is shown.
        const bool canRepeat =
            isOffered("tower_reward_reload") && tables().GetTrialsTowerRewardRepeatPriceInfo(floor, 0) > 0;
        ui::show(root, {ui::kPopupClose}, !canRepeat);
        ui::show(root, {50000}, canRepeat);
        // Leaving the popup loads the status again, and the list then scrolls to the floor where
        // the run goes on.
        onClosing([this] { loadAgain(); });
        onPopup(kRepeat, [this, floor] { askForRepeat(floor); });
        // Pushed after the floor's reward, so the top reward lies over it and is closed first.
        if (floor == kTowerFloors - 1)
            showTopReward();
    };
    // A hero is presented before the popup opens. If something else was received in its place, the
    // amount of that is handed over, else 0.
    if (reward.type == POINT_HERO)
        presentNewHero(*this, reward.param, received.type == POINT_HERO ? 0 : int{received.value}, show);
    else
        show();
}

void TowerLayer::askForRepeat(int floor)
{
    const int price = repeatPrice(floor);
    pushPopup("PopupTowerRewardRefresh.xml");
    Node* root = popupRoot();
    ui::setText(root, {20000, 9000},
        text::format("%s(%d%s)", ui::words("ui.tower.reward.refresh.time"), player()->getTrialsTowerInitInfo(floor),
            ui::words("ui.times")));
    ui::setText(root, {30000, 9000},
        ui::words("ui.tower.reward.refresh.1") + " " + ui::words("ui.tower.change.target.2", price));
    ui::setText(root, {30000, 9001}, std::to_string(price));
    onClosing([this] { loadAgain(); });
    onPopup(ui::kPopupOk, [this, floor, price] {
        if (!canPayOrOffer({POINT_CRYSTAL, price, 0}))
            return loadAgain(); // the way up goes on all the same
        // showReward has already reset this field, so it is set again. onRepeated rejects an
        // answer without it.
        rewardFloor_ = floor;
        hub().LZYRPlayer_PACKET_REQ_TRIALSTOWER_REPEAT_REWARD_RECEIVE(floor);
    });
}

void TowerLayer::onRepeated(const PacketReader& reply)
{
    if (reply.i32(0) != 1 || rewardFloor_ < 0) {
        rewardFloor_ = -1;
        return loadAgain();
    }
    const int floor = rewardFloor_;
    // Payment has to come before the count goes up, because repeatPrice reads the count. After one
    // repeat the price for a count of 1 is paid, and only then does it become 2.
    player()->pay(POINT_CRYSTAL, repeatPrice(floor));
    player()->setTrialsTowerInitInfo(floor, 0, player()->getTrialsTowerInitInfo(floor) + 1);
    // A negative number of medals counts as none, which also selects the small popup. The reward
    // popup can then offer the next repeat.
    showReward(reply.at<ST_Point>(8), reply.i32(4), std::max(reply.i32(27), 0));
}

void TowerLayer::showTopReward()
{
    // The lowest difficulty has no top reward, and its index would be -1, so it goes straight to
    // sharing.
    if (run_.difficulty <= 1)
        return share();
    const ST_Point reward = run_.topRewards[static_cast<std::size_t>(run_.difficulty - 2)];
    if (reward.type == POINT_NONE)
        return;
    pushPopup("PopupTowerTopFloorReward.xml");
    Node* root = popupRoot();
    ui::show(root, {8000}, run_.difficulty == 2);
    ui::show(root, {8001}, run_.difficulty == 3);
    ui::showReward(ui::find(root, {10000}), reward, {.count = 0});
    ui::setText(root, {9000}, nameAndCount(reward));
    // Sharing follows whether the popup is closed by its button or by the back key.
    onClosing([this] { share(); });
}

void TowerLayer::share()
{
    pushPopup("FacebookBoastingBannerPopup.xml");
    ui::show(popupRoot(), {8000});
    ui::setText(popupRoot(), {9000}, ui::words("ui.facebook.boast.tower"));
    onPopup(ui::kPopupOk, [] {
        FaceBookBridge::sharedFB().fbShare_Boast(nullptr, ui::words("ui.facebook.boast.tower").c_str(), nullptr);
    });
}

// --- Difficulties

void TowerLayer::chooseDifficulty()
{
    // The popup is already open, so only its contents are renewed and no second one is stacked on
    // it.
    if (isTopPopup(kDifficulties))
        return fillDifficulties();
    pushPopup(kDifficulties);
    fillDifficulties();
    constexpr struct {
        int button;
        int difficulty;
    } choices[] = {{22007002, 1}, {22007003, 1}, {22007004, 2}, {22007005, 2}, {22007007, 3}, {22007008, 3}};
    for (const auto& choice : choices)
        inPopup(choice.button, [this, difficulty = choice.difficulty](Node*) { confirmDifficulty(difficulty); });
    inPopup(22007006, [this](Node*) { renewTopReward(2); });
    inPopup(22007009, [this](Node*) { renewTopReward(3); });
}

void TowerLayer::fillDifficulties()
{
    for (const int difficulty : {2, 3}) {
        Node* choice = ui::find(popupRoot(), {difficulty * 10000});
        const ST_Point& reward = run_.topRewards[static_cast<std::size_t>(difficulty - 2)];
        ui::showReward(ui::find(choice, {10000}), reward, {.count = 0});
        ui::setText(choice, {9000}, nameAndCount(reward));
        ui::setText(choice, {9003}, std::to_string(renewalPrice(difficulty)));
        // Node 30000 shows while the player's level is too low. The buttons stay connected, and
        // isOpen refuses the press.
        ui::show(choice, {30000}, player()->purse.level < openLevel(difficulty));
    }
}

bool TowerLayer::isOpen(int difficulty)
{
    const int level = openLevel(difficulty);
    if (player()->purse.level >= level)
        return true;
    ui::toast(popupRoot(), {100000}, ui::words("ui.tower.enter.info", level));
    return false;
}

void TowerLayer::confirmDifficulty(int difficulty)
{
    if (!isOpen(difficulty))
        return;
    pushMessage("PopupOkCancel.xml", text::format("PopupTowerSelectLevel_%d.xml", difficulty),
        ui::words(text::format("ui.tower.enter.level.%d", difficulty)), {ui::kPopupClose, ui::kPopupOk});
    // Only sends the choice. The popup with the difficulties is closed when the server accepts it.
    onPopup(ui::kPopupOk,
        [difficulty] { hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(static_cast<std::uint8_t>(difficulty)); });
}

void TowerLayer::renewTopReward(int difficulty)
{
    const int price = renewalPrice(difficulty);
    // The level is checked first, so a player who is too low is told that and isn't offered
    // crystals for something still closed.
    if (!isOpen(difficulty) || !canPayOrOffer({POINT_CRYSTAL, price, 0}))
        return;
    pushMessage("PopupOkCancel.xml", text::format("PopupTowerSelectLevel_%d_ChangeReward.xml", difficulty),
        ui::words("ui.tower.change.reward", price), {ui::kPopupClose, ui::kPopupOk});
    onPopup(ui::kPopupOk, [difficulty] {
        hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_FIXED_REWARD_INIT(static_cast<std::uint8_t>(difficulty));
    });
}

void TowerLayer::showDifficulty()
{
    if (run_.difficulty == 0)
        return;
    pushPopup("PopupTowerSelectedLevel.xml");
    Node* root = popupRoot();
    ui::showOnly(root, {}, run_.difficulty * 10000, {10000, 20000, 30000});
    // Difficulty 1 has no top reward to show, and the index below would be negative.
    if (run_.difficulty == 1)
        return;
    const ST_Point& reward = run_.topRewards[static_cast<std::size_t>(run_.difficulty - 2)];
    ui::showReward(ui::find(root, {run_.difficulty * 10000, 10000}), reward, {.count = 0});
    ui::setText(root, {run_.difficulty * 10000, 9000}, nameAndCount(reward));
}

// --- Once more, and how it works

void TowerLayer::askForReset()
{
    // With two resets allowed and one used, the player is asked to confirm. With both used, the
    // second message offers a purchase instead.
    if (resetsUsed_ < resetsAllowed_) {
        pushMessage("PopupMiniOkCancel.xml", "PopupMiniOkCancel.xml", ui::words("ui.tower.ask.init"));
        return onPopup(ui::kPopupOk, [] { hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_INIT(); });
    }
    pushMessage(
        "PopupOkCancel.xml", "popup.buy.vip.ask", ui::words("ui.tower.error.01"), {ui::kPopupClose, ui::kPopupOk});
    onPopup(ui::kPopupOk, [this] { makeChargeCrystalPopup("Normal"); });
}

void TowerLayer::explain()
{
    const auto* levels = player()->GetPlayerInfoMgr();
    showRuleBook(*this, "PopupTowerExplanation.xml", "ui.tower.exp.rule", kRuleCount,
        levels ? levels->Get_OpenLevel_ByContentsType(CONTENTS_TOWER) : 0);
}
