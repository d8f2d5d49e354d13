// Crystals for seven days: sold for a short time, then one gift a day.
#include "GameContext.h"
#include "data/DailyBonusInfoMgr.h"
#include "engine/action/Actions.h"
#include "game/system/town/SystemLayer.h"
#include "manager/TutorialAndChat.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

// Number of gifts and also of rows in the popup; once this many are received, checkSubstantialSet
// hides the gift box.
constexpr int kDays = 7;
constexpr const char* kPopup = "SubstantialSetPopup.xml";
constexpr const char* kCountdown = "schedule_SubstantialSet";

bool isBought(const PlayerPurchases& purchases)
{
    return purchases.isSetBought || purchases.isNewSetBought;
}

// The new set has its own table of gifts and goes first if both sets are marked as bought. The
// result is null without a table, so callers have to test it.
const ST_DailyCrystalForBeginnerInfo* giftOfDay(const Player& player, int day) // from 1
{
    const auto* table = player.GetDailyBonusInfoMgr();
    const auto number = static_cast<std::uint8_t>(day);
    if (!table)
        return nullptr;
    return player.purchases.isNewSetBought ? table->GetNewDailyCrystalForBeginnerInfo(number)
                                           : table->GetDailyCrystalForBeginnerInfo(number);
}

void fillDay(Node& row, int index, const Player& player)
{
    const ST_DailyCrystalForBeginnerInfo* gift = giftOfDay(player, index + 1);
    if (!gift)
        return;
    // With 2 days received, rows 0 and 1 are marked as taken and row 2 is next. If a gift can be
    // taken now, row 2 has the button for it and row 3 the one that answers "tomorrow"; if not,
    // row 2 itself has the "tomorrow" button.
    const int received = player.purchases.setReceivedDays;
    const bool canTake = SystemLayer::checkCanSubstantialSetReceived_Reward();
    const bool isNext = index == received;
    ui::show(&row, {100000}, isNext);
    ui::show(&row, {ui::kPopupSecond}, isNext && canTake);
    ui::show(&row, {ui::kPopupOk}, index == received + (canTake ? 1 : 0));
    ui::show(&row, {90000}, index < received);
    ui::show(&row, {8000}, index < received);
    ui::setText(&row, {9000}, ui::words("ui.substantialset.title.item", index + 1));
    for (int i = 0; i < static_cast<int>(gift->rewards.size()); ++i) {
        // Places beyond rewardCount get an empty reward, so that their boxes are written too when
        // the table is refilled.
        const ST_Point reward = i < gift->rewardCount ? gift->rewards[static_cast<std::size_t>(i)] : ST_Point{};
        Node* box = ui::find(&row, {(i + 1) * 10000});
        ui::showReward(box, reward);
        ui::setText(box, {9000}, text::format("%s\r\nx %d", ui::pointName(reward), int{reward.value}));
    }
}

}

// A time of 0 or less means that no gift was received yet, so the first can be taken at once.
// After that the next game day has to begin, however few hours that takes.
bool SystemLayer::checkCanSubstantialSetReceived_Reward()
{
    const std::time_t last = player() ? player()->purchases.setReceiveTime : 0;
    return last <= 0 || Player::getCurrentTimeT() >= nextGameDayStart(last);
}

// --- In the menu: the offer with its countdown, then the daily gift

void SystemLayer::checkSubstantialSet()
{
    Node* box = ui::find(hubMenu(), {40000});
    if (!box || !player() || tutorial().IsPlayingTutorial() || player()->purchases.setOfferState == 0)
        return;
    const PlayerPurchases& purchases = player()->purchases;
    // Offer and gifts exclude each other, since one needs a set that is not bought and the other a
    // bought one. Both are hidden when the offer has run out unbought or all days are received.
    const bool isOffered = !isBought(purchases) && purchases.setOfferEnd > Player::getCurrentTimeT();
    const bool hasGifts = isBought(purchases) && purchases.setReceivedDays < kDays;
    ui::show(box, {10000}, isOffered);
    ui::show(box, {20000}, hasGifts);
    ui::show(box, {20000, 8000}, checkCanSubstantialSetReceived_Reward());
    if (isOffered) {
        // The timer first fires after a second, so the time is also written once right away.
        every(kCountdown, 1, [this](float dt) { schedule_SubstantialSet(dt); });
        showTimeLeft(box);
    }
    updateIconNBarBannerPosition();
}

void SystemLayer::showTimeLeft(Node* box)
{
    // Hours are not cut at a day: 93784 seconds give 26:03:04. The caller makes sure that there is
    // a player and that the time is not negative.
    const std::time_t left = player()->purchases.setOfferEnd - Player::getCurrentTimeT();
    ui::setText(box, {10000, 9000}, text::format("%02d:%02d:%02d", left / 3600, left / 60 % 60, left % 60));
}

void SystemLayer::schedule_SubstantialSet(float)
{
    Node* box = ui::find(hubMenu(), {40000});
    const Node* offer = ui::find(box, {10000});
    // The timer ends itself once the offer is hidden, for example after checkSubstantialSet has
    // found the set bought.
    if (!player() || !offer || !offer->visible())
        return cancel(kCountdown);
    const std::time_t left = player()->purchases.setOfferEnd - Player::getCurrentTimeT();
    // At exactly 0 the countdown still shows 00:00:00; the offer disappears with the next tick.
    if (left < 0) {
        ui::hide(box, {10000});
        cancel(kCountdown);
        return updateIconNBarBannerPosition();
    }
    showTimeLeft(box);
    Node* button = ui::find(offer, {1007011});
    // The time left serves as the clock for the shaking: the button moves at 10, at 5 and at 0
    // seconds, for instance.
    if (button && left % 5 == 0)
        button->run(ui::shake());
}

// --- The popup

void SystemLayer::showSubstantialSetPopup()
{
    if (!player())
        return;
    pushPopup(kPopup);
    inPopup(ui::kPopupSecond, [this](Node*) {
        // Asks for the day after the last one received: with 2 received it requests day 3. The
        // count is read when the button is pressed, so it includes gifts taken while the popup is
        // open.
        hub().ZYRPlayer_PACKET_REQ_DAILYCRYSTAL_FOR_BEGINNER_RECEIVE(player()->purchases.setReceivedDays + 1);
        checkSubstantialSet();
    });
    inPopup(ui::kPopupOk, [this](Node*) {
        ui::toast(popupRoot(), {40000}, ui::words("ui.substantialset.message.tomorrow"));
        checkSubstantialSet();
    });
    for (const int tickets : {22007010, 22007011})
        onPopup(tickets, [this] {
            makeChargeCrystalPopup("Duration");
            checkSubstantialSet();
        });
    addKeeper(ui::find(popupRoot(), {8002}), "e/npc_tutorial.xml", "npc_tutorial");
    ui::fillTable(popupRoot(), {550000}, kDays, [](Node& row, int day) { fillDay(row, day, *player()); });
}

void SystemLayer::onCrystalGift()
{
    checkSubstantialSet();
    // The menu is brought up to date in any case, but rows and message are only for a player who
    // still has this popup in front.
    if (!isTopPopup(kPopup))
        return;
    // The rows are refilled before the message is pushed, while this popup is still the top one.
    ui::refillTable(popupRoot(), {550000}, kDays, [](Node& row, int day) { fillDay(row, day, *player()); });
    pushMessage("PopupOkCancel.xml", "SubstantialSet_PopupOkCancel.xml",
        ui::words("ui.substantialset.get.success", player()->purchases.setReceivedDays), {ui::kPopupSecond});
    onPopup(ui::kPopupSecond, [this] { checkSubstantialSet(); });
}
