// The left column of the town's menu: a week of gifts for beginners, another for who comes back after a long time, and
// the rewards for levels that are bought once.
#include "GameContext.h"
#include "data/DailyBonusInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "engine/text/RichText.h"
#include "game/system/town/SystemLayer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

constexpr int kDays = 7;
// In seconds from special.startTime. Seven gifts at one per game day fit in twice, so a player may
// miss up to seven days and still get them all.
constexpr int kGiftLasts = 14 * kDaySeconds; // for who comes back
constexpr int kLevelUpProduct = 11;
constexpr const char* kLevelUpPopup = "PopupLevelUpMissionBonus.xml";

bool isTakenToday(std::time_t lastTime)
{
    // A time of 0 means that nothing was ever taken. Otherwise the gift is blocked until the game
    // day after lastTime begins, not for 24 hours: one taken shortly before the day changes is
    // followed by the next shortly after.
    return lastTime > 0 && Player::getCurrentTimeT() < nextGameDayStart(lastTime);
}

bool isSpecialOver(const Player& player)
{
    return Player::getCurrentTimeT() > player.attendance.special.startTime + kGiftLasts;
}

// Serves the tables of both weeks, which share these field names. An unknown type or a value of 0
// gives an empty reward. Where several params are possible, the first one stands for them.
template <class Info>
ST_Point shownReward(const Info& info)
{
    if (info.ucPointType > POINT_TYPE_MAX || info.siPointValue == 0)
        return {};
    return {info.ucPointType, info.siPointValue, info.siPointParam.empty() ? 0 : info.siPointParam[0]};
}

// Searches the ordinary products before those with a duration. Null means that the rewards can't
// be bought now, which also keeps their button out of the left column.
const ST_CashItemInfo* findLevelUpProduct()
{
    for (const auto list : {AbsLayer::hub().GetCashItemInfoList(), AbsLayer::hub().GetDurationCashItemInfoList()})
        for (const ST_CashItemInfo& product : list)
            if (product.kind == kLevelUpProduct)
                return &product;
    return nullptr;
}

}

// --- A week of gifts

struct SystemLayer::SevenDays {
    // One row of a table in the form the shared popups need. With more than one choice, or a VIP
    // share, the table can't tell what the player will really get, so the reward popup shows the
    // received one instead.
    struct Gift {
        ST_Point reward;
        int picture = 0; // 0: the reward's own
        std::size_t choices = 0; // of what it may be
        bool hasVipShare = false;
    };

    const char* popup;
    const char* title;
    // This and isTakenToday are copies from the moment the struct was built. After a gift has been
    // received, build a new one through beginnerDays or specialDays before drawing again.
    int received;
    bool isTakenToday;
    std::function<std::optional<Gift>(int day)> gift; // from 0
    void (*take)(SystemLayer& town);
};

// Days count from 0 in the table but from 1 in the request. After 3 received gifts the next one is
// gift(3), and day 4 is asked for. The count is read at the press, not when the popup was opened.
SystemLayer::SevenDays SystemLayer::beginnerDays() const
{
    const auto gift = [](int day) -> std::optional<SevenDays::Gift> {
        const auto* table = player()->GetDailyBonusInfoMgr();
        const auto* info = table ? table->GetDailyBonusForBeginnerInfo(static_cast<std::uint8_t>(day)) : nullptr;
        if (!info)
            return std::nullopt;
        return SevenDays::Gift{
            shownReward(*info), info->ucResType, info->siPointParam.size(), info->ucMaxVIPLevelCondition != 0};
    };
    return {"Popup7DaysBonus.xml", "ui.7daysbonus.text", player()->attendance.beginnerDays,
        checkCanBeginnerReceived_Reward(), gift, [](SystemLayer&) {
            hub().ZYRPlayer_PACKET_REQ_DAILYBONUS_FOR_BEGINNER_RECEIVE(player()->attendance.beginnerDays + 1);
        }};
}

// The row also depends on the number of the running gift, as there can be several such weeks.
// Expiry is checked at the press too, because the popup may have been left open past the deadline.
SystemLayer::SevenDays SystemLayer::specialDays() const
{
    const auto gift = [](int day) -> std::optional<SevenDays::Gift> {
        const auto* table = player()->GetDailyBonusInfoMgr();
        const auto* info = table
            ? table->GetDailySpecialBonusInfo(player()->attendance.special.uniqueNumber, static_cast<std::uint8_t>(day))
            : nullptr;
        if (!info)
            return std::nullopt;
        return SevenDays::Gift{shownReward(*info), info->ucCustomResourceID, info->siPointParam.size(), false};
    };
    return {"Popup7DaysSpecialBonus.xml", "ui.7daysbonus.special.text", player()->attendance.special.receivedDays,
        CanSpecialBonusReceived_Reward(), gift, [](SystemLayer& town) {
            if (isSpecialOver(*player()))
                return town.closeExpiredGift();
            hub().ZYRPlayer_PACKET_REQ_DAILY_SPECIAL_BONUS_RECEIVE(player()->attendance.special.receivedDays + 1);
        }};
}

bool SystemLayer::checkCanBeginnerReceived_Reward()
{
    // Without a player this is false, the same answer as for a gift not yet taken, so callers who
    // go on to use the player check for it themselves.
    return player() && isTakenToday(player()->attendance.beginnerTime);
}

bool SystemLayer::CanSpecialBonusReceived_Reward()
{
    return player() && isTakenToday(player()->attendance.special.receiveTime);
}

void SystemLayer::showSevenDays(const SevenDays& gifts)
{
    pushPopup(gifts.popup);
    const auto openTickets = [this] { makeChargeCrystalPopup("Duration"); };
    onPopup(22007010, openTickets);
    onPopup(22007011, openTickets);
    // The handler copies only the function pointer. The gifts are a temporary of the caller and
    // are gone by the time a button is pressed, so don't capture them by reference.
    for (int day = 0; day < kDays; ++day)
        inPopup(ui::kPopupOk + day, [this, take = gifts.take](Node*) { take(*this); });
    addKeeper(ui::find(popupRoot(), {8001}), "e/npc_tutorial.xml", "npc_tutorial");
    updateSevenDays(gifts);
}

// Days gone by carry a mark, the next one that is to come a light, and the one that may be taken a button.
void SystemLayer::updateSevenDays(const SevenDays& gifts)
{
    Node* popup = getPopupByName(gifts.popup);
    Node* root = ui::find(popup, {ui::kPopupRoot});
    // Index of the row that gets the light. With 3 received and today's still open, row 3 has the
    // button and row 4 the light; once today's is taken, received is 4 and row 4 keeps the light
    // without a button.
    const int tomorrow = gifts.received + (gifts.isTakenToday ? 0 : 1);
    // A closed popup gives no root and the loop doesn't run, so this may be called whether or not
    // the popup is open. A day without table entry or row ends the drawing.
    for (int day = 0; root && day < kDays; ++day) {
        const auto gift = gifts.gift(day);
        Node* row = ui::find(root, {(day + 1) * 10000});
        if (!gift || !row)
            return;
        _makeRewardBox(row, gift->reward, gift->picture);
        ui::show(row, {8010}, day == gifts.received);
        ui::show(row, {8003}, day < gifts.received);
        ui::show(row, {22007009}, day == tomorrow);
        ui::enable(row, {22007009}, false);
        ui::show(row, {ui::kPopupOk + day}, day == gifts.received && !gifts.isTakenToday);
    }
}

void SystemLayer::showSevenDaysReward(const SevenDays& gifts, const ST_Point& received)
{
    pushPopup("Popup7DaysReward.xml");
    Node* root = popupRoot();
    // The count already includes the gift just received, so it has to be raised before this call.
    // With 3 received, today is gift(2) and tomorrow gift(3); with 7 there is no tomorrow and its
    // box stays hidden.
    const auto today = gifts.gift(gifts.received - 1);
    if (!today)
        return;
    ui::setText(root, {9000}, ui::words(gifts.title, gifts.received));
    ui::setText(root, {10000, 9001}, ui::words("ui.7daysbonus.todayreward"));

    // What was given tells more than the table where the table leaves a choice.
    const bool isVipShare = today->hasVipShare && received.type == POINT_CRYSTAL;
    if (isVipShare)
        ui::toast(root, {40000}, ui::words("ui.7days_reward.VIP"));
    if (isVipShare || today->choices > 1)
        _makeRewardBox(ui::find(root, {10000}), received, 0);
    else
        _makeRewardBox(ui::find(root, {10000}), today->reward, today->picture);

    const auto next = gifts.received < kDays ? gifts.gift(gifts.received) : std::nullopt;
    ui::show(root, {20000}, next.has_value());
    if (!next)
        return;
    ui::setText(root, {20000, 9001}, ui::words("ui.7daysbonus.tomorrowreward"));
    _makeRewardBox(ui::find(root, {20000}), next->reward, next->picture);
}

void SystemLayer::_show7DaysBonusPopup()
{
    if (player())
        showSevenDays(beginnerDays());
}
void SystemLayer::_update7DaysBonusPopup()
{
    updateSevenDays(beginnerDays());
}
void SystemLayer::_show7DaysRewardPopup(const ST_Point& received)
{
    showSevenDaysReward(beginnerDays(), received);
}
void SystemLayer::_show7DaysSpecialBonusPopup()
{
    if (player())
        showSevenDays(specialDays());
}
void SystemLayer::_update7DaysSpecialBonusPopup()
{
    updateSevenDays(specialDays());
}
void SystemLayer::_show7DaysSpecialBonusRewardPopup(const ST_Point& received)
{
    SevenDays gifts = specialDays();
    // The old function is copied into the new one before the assignment replaces it; calling
    // gifts.gift from inside would make it call itself without end. A row without params keeps 0
    // choices and is shown from the table.
    gifts.gift = [table = gifts.gift](int day) {
        auto gift = table(day);
        if (gift && gift->choices == 1)
            gift->choices = 2; // even a single one is shown as it was given
        return gift;
    };
    showSevenDaysReward(gifts, received);
}

void SystemLayer::onSevenDaysReward(const Packet& packet)
{
    Player* owner = player();
    if (!owner)
        return;
    const PacketReader in = packet.payloadReader();
    const bool isSpecial = packet.id == reply::SpecialBonusRewarded;
    // The reply begins with its result, where 1 means given; the reward follows at byte 4. Of the
    // refusals only one for an expired special gift tells the player something, others change
    // nothing.
    if (in.i32(0) != 1)
        return isSpecial && isSpecialOver(*owner) ? closeExpiredGift() : void();

    PlayerAttendance& days = owner->attendance;
    // Count and time change before anything is drawn, since the popups and the column read them
    // from the player. Going from 2 to 3 marks the third row and takes its button away.
    ++(isSpecial ? days.special.receivedDays : days.beginnerDays);
    (isSpecial ? days.special.receiveTime : days.beginnerTime) = Player::getCurrentTimeT();
    const auto reward = in.at<ST_Point>(4);
    ST_Point received;
    // Adds the gift to what the player owns and fills in received, which the reward popup shows
    // afterwards.
    owner->ChangePoint(reward.type, reward.value, reward.param, received, true);
    isSpecial ? _update7DaysSpecialBonusPopup() : _update7DaysBonusPopup();
    _updateLeftMenuUI();
    isSpecial ? _show7DaysSpecialBonusRewardPopup(received) : _show7DaysRewardPopup(received);
}

void SystemLayer::closeExpiredGift()
{
    // Closed only if it is on top, or another popup would go in its place. toastBox() depends on
    // whether a popup is open, so it is asked after the closing.
    if (isTopPopup("Popup7DaysSpecialBonus.xml"))
        popPopup(true);
    ui::toast(toastBox(), {}, ui::words("ui.7daysbonus.special.expire"));
    _updateLeftMenuUI();
}

// --- The column

void SystemLayer::_updateLeftMenuUI()
{
    if (!player() || !hubMenu())
        return;
    const PlayerAttendance& days = player()->attendance;
    const auto* missions = player()->GetMissionInfoMgr();
    const int mission = player()->purchases.levelUpMission;
    // Mission 0 means not bought yet, so the button needs a product to sell. Later the number is
    // that of the next reward, counted from 1: with a table of 8 the button is still there at 8
    // and gone at 9.
    const bool hasMission = mission == 0 ? findLevelUpProduct() != nullptr
                                         : missions && missions->GetLevelUpMissionRewardInfoSize() >= mission;
    ST_Point reward;
    // From top to bottom, whether each gift has a button at all and whether it carries the mark
    // for something to take. giftPlaces_ has one height per row, so another gift needs another
    // place there.
    const struct {
        int button;
        bool isOffered;
        bool isReady;
    } gifts[] = {
        {30000, days.beginnerDays < kDays, !checkCanBeginnerReceived_Reward()},
        {80000,
            days.special.uniqueNumber > 0 && days.special.receivedDays < kDays
                && Player::getCurrentTimeT() < days.special.startTime + kGiftLasts,
            !CanSpecialBonusReceived_Reward()},
        {90000, hasMission && player()->GetDefineInformation(), player()->CanReceiveLevelUpMissionReward(reward)},
    };
    std::size_t place = 0;
    for (const auto& gift : gifts) {
        Node* button = ui::find(hubMenu(), {gift.button});
        if (!button)
            continue;
        button->setVisible(gift.isOffered);
        ui::show(button, {8000}, gift.isReady);
        // The place moves on only for offered gifts. If the special week isn't running, the level
        // rewards take the second height instead of the third. The heights must be stored in
        // giftPlaces_ before this runs.
        if (gift.isOffered)
            button->setY(giftPlaces_[place++]); // no gaps
    }
}

// --- Rewards for levels

void SystemLayer::_showLevelUpMissionPopup()
{
    constexpr int buy = 22007010, lastReward = 22007009;
    pushPopup(kLevelUpPopup);
    inPopup(buy, [this](Node*) {
        // Looked up at the press, as the products may have changed since the popup opened.
        // buyCrystal takes no argument, so the product is set in the hub first.
        if (const ST_CashItemInfo* product = findLevelUpProduct()) {
            hub().SetPurchaseProductId(product->productId);
            buyCrystal();
        }
    });
    // All reward buttons do the same, because the request names no reward: it is for the player's
    // current one. The check at the press sends nothing when that one can't be received.
    for (int button = ui::kPopupOk; button <= lastReward; ++button)
        inPopup(button, [](Node*) {
            ST_Point reward;
            if (player()->CanReceiveLevelUpMissionReward(reward))
                hub().ZYRPlayer_PACKET_REQ_LEVELUP_MISSION_REWARD_RECEIVE();
        });
    addKeeper(ui::find(popupRoot(), {8000}), "e/effect_npc_mission.xml", "effect_npc_dailyquest");
    _updateLevelUpMissionPopup();
}

void SystemLayer::_updateLevelUpMissionPopup()
{
    constexpr engine::Color3 green{121, 201, 24};
    Node* root = ui::find(getPopupByName(kLevelUpPopup), {ui::kPopupRoot});
    const auto* table = player() ? player()->GetMissionInfoMgr() : nullptr;
    if (!root || !table)
        return;
    const int current = player()->purchases.levelUpMission;
    ui::show(root, {22007010}, current == 0);
    ui::show(root, {8004}, current != 0);
    // Numbers count from 1 and the table from 0: number 3 is row 30000, entry 2 and button
    // 22007004. Lower numbers than the current one carry the mark of a received reward, and the
    // current one gets its button once the level is reached. Before the purchase current is 0, so
    // no row has either. A missing row is skipped and the others are still drawn.
    for (int number = 1; number <= table->GetLevelUpMissionRewardInfoSize(); ++number) {
        Node* row = ui::find(root, {number * 10000});
        const auto* info = table->GetLevelUpMissionRewardInfo(number - 1);
        if (!row || !info)
            continue;
        _makeRewardBox(row, info->reward, 0);
        ui::setText(row, {9002}, std::to_string(int{info->reward.value}));
        LayoutManager::makeRichTextUI(ui::find<engine::RichText>(row, {9001}),
            ui::words("ui.LevelUpMission.conditionLevel", int{info->ssReceiveLevel}), nullptr, ui::kWhite, green, 19);
        ui::show(row, {8003}, number < current);
        ui::show(row, {22007001 + number}, number == current && player()->purse.level >= info->ssReceiveLevel);
    }
}

void SystemLayer::onLevelUpReward(const Packet& packet)
{
    ST_Point received;
    if (packet.payloadReader().i32(0) != 1 || !player())
        return;
    // Moves the player's own data on and fills in what was given. With POINT_NONE there is nothing
    // to show, but the popup and the column are refreshed all the same.
    player()->ReceiveLevelUpMissionReward(received);
    if (received.type != POINT_NONE) {
        const std::string title =
            text::format("%s : %s", ui::words("ui.reward"), ui::words("ui.BillingText.LevelUpMission"));
        showRewardPopup(title.c_str(), received, {});
    }
    _updateLevelUpMissionPopup();
    _updateLeftMenuUI();
}

void SystemLayer::addKeeper(Node* place, const char* file, const char* motion)
{
    // The effect file is made ready before its loop is started. Without a place no loop begins,
    // and where the effect can't be started the popup simply has no keeper.
    useEffects(file);
    const auto keeper = place ? effects().startLoop(file, motion) : nullptr;
    if (keeper)
        place->add(keeper);
}
