/*
 * Lists today's quests, claims their rewards and leads to where each one is done. initDisplayData
 * builds the list from the quest table, the player's progress and the server's clock, and the
 * screen, the reward mark and the closing reminder all go by it. A press finds its quest in
 * quests_ by row index: receive checks the reward, keeps the type and level in asked_ and
 * levelBefore_ and sends the request, and onRewarded reads them back when the reply comes. Where a
 * reply is refused or missing, the whole game data is loaded again.
 */
#include "game/system/social/DailyQuestLayer.h"

#include "GameContext.h"
#include "data/DailyQuestInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "engine/base/Random.h"
#include "game/system/social/GoalReward.h"
#include "lib/CLocalTimer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kReceive = 2007002;
constexpr int kGo = 2007003;

constexpr int kBuyTicket = 2007005;
constexpr int kExtendTicket = 2007006;
constexpr int kClerk = 11000000;
constexpr int kBannerPlace = 13;
constexpr int kLastQuest = 21;

// Quests that are done by being there at a meal's time. They are listed for longer than they can be taken, and are
// shown as done from a minute before; when the reward may be taken is the rules' own matter.
struct Meal {
    int type;
    int listedFrom, listedTo; // hours of the server, the last one included
    int begins; // lasts two hours
    const char* setting; // its text tells the hour
};
// The listed hours don't overlap, so at most one meal stands in the list, and at 23 there is none.
// Each meal is listed up to the last hour it is served: noon begins at 12, is served through 13
// and is listed from 10 to 13.
constexpr Meal kMeals[] = {
    {QUEST_MORNING, 0, 9, 8, "ui.settings.Get8StaminaAlarmSetting.H"},
    {QUEST_NOON, 10, 13, 12, "ui.settings.Get12StaminaAlarmSetting.H"},
    {QUEST_EVENING, 14, 19, 18, "ui.settings.Get18StaminaAlarmSetting.H"},
    {QUEST_NIGHT, 20, 22, 21, "ui.settings.Get21StaminaAlarmSetting.H"},
};

const Meal* mealOf(int type)
{
    const auto found =
        std::find_if(std::begin(kMeals), std::end(kMeals), [=](const Meal& m) { return m.type == type; });
    return found == std::end(kMeals) ? nullptr : found;
}

// For a meal that begins at 12 this holds from 11:59 until 13:59 has passed. Only hour and minute
// are compared, so the day doesn't matter.
bool isServed(const Meal& meal, const std::tm& clock)
{
    return clock.tm_hour == meal.begins || clock.tm_hour == meal.begins + 1
        || (clock.tm_hour == meal.begins - 1 && clock.tm_min == 59);
}

bool serverClock(std::tm& clock)
{
    return CLocalTimer::getTM_DeviceTimeTsync2ServerTM(clock);
}

// Needs a logged-in player. Code that may run without one has to test player() first, as questInfo
// and initDisplayData do.
Player& me()
{
    return *AbsLayer::player();
}

const ST_DailyQuestInfo* questInfo(int type)
{
    const auto* table = AbsLayer::player() ? me().GetDailyQuestInfoMgr() : nullptr;
    return table ? table->GetDailyQuestInfo(static_cast<std::uint8_t>(type)) : nullptr;
}

// The ticket ends at the very second stored in end; from then on it no longer counts.
bool hasCrystalTicket()
{
    return Player::getCurrentTimeT() < me().purchases.dailyCrystal.end;
}

// Asks the rules whether the reward may be taken now, and fills in what it would bring. Nothing is
// booked here, so the list, the rows and receive can all ask as often as they need; the booking is
// done in onRewarded.
bool rewardsOf(int type, ST_Point& first, ST_Point& second)
{
    int rewardedVip = 0;
    return me().dailyQuests().GetDailyQuest_RewardReceive(type, Player::getCurrentTimeT(), me().GetVIPLevel(),
        hasCrystalTicket(), rewardedVip, first, second, me().purse.exp);
}

// A VIP reward is shown even if the table gives it no amount, because fillRewards takes the amount
// from rewardsOf instead.
bool isShown(int type, const ST_Point& reward)
{
    return reward.type != POINT_NONE && (type == QUEST_VIP || reward.value > 0);
}

// An ordinary quest leaves the list once its reward has been received. The crystal ticket stays,
// so that its row can show the days left, and the VIP reward comes back when the player's VIP
// level differs from the one in the status.
bool isListed(int type, const ST_DailyQuestStatus* status, int hour)
{
    if (status && type != QUEST_CRYSTAL_TICKET && type != QUEST_VIP && status->receiveTime > 0)
        return false;
    // For a meal any status at all means it is over for today, whether or not a receive time is
    // set.
    if (const Meal* meal = mealOf(type))
        return !status && hour >= meal->listedFrom && hour <= meal->listedTo;
    if (type != QUEST_VIP)
        return true;
    const int vip = me().GetVIPLevel();
    return vip > 0 && me().GetVIPInfoMgr() && me().GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(vip))
        && (!status || status->vipLevel != vip);
}

}

// --- What others ask

void DailyQuestLayer::install()
{
    screenServices().dailyQuestsHaveReward = hasUnReceivedReward;
    screenServices().dailyQuestReminder = getDailyQuestClosingment;
}

void DailyQuestLayer::initDisplayData(std::vector<ST_DailyQuest_Display>& list)
{
    // Cleared before the checks, so without a player or a server time the caller gets an empty
    // list and not an old one.
    list.clear();
    std::tm clock{};
    if (!player() || !serverClock(clock))
        return;
    CDailyQuestMgr& quests = me().dailyQuests();
    quests.UpdateDailyQuestStatus(Player::getCurrentTimeT()); // yesterday's are gone
    // The types are tried in rising order, which is also the order of the rows within each group
    // below. A quest without a table entry or above the player's level is left out.
    for (int type = 1; type <= kLastQuest; ++type) {
        const ST_DailyQuestInfo* info = questInfo(type);
        if (!info || me().purse.level < info->ssLimitLevel
            || !isListed(type, quests.GetDailyQuestStatus(type), clock.tm_hour))
            continue;
        ST_Point first, second;
        const auto count = static_cast<std::uint8_t>(quests.GetDailyQuestClearCount(type));
        const bool isReceivable = rewardsOf(type, first, second);
        // The VIP row has no progress to show, so it is listed only while it can be taken.
        // fillQuest relies on this when it marks the row as done.
        if (type != QUEST_VIP || isReceivable)
            list.push_back({static_cast<std::uint8_t>(type), count, isReceivable});
    }
    // Quests with a reward waiting move to the top and both groups keep their order: of 2, 5 and 9
    // with only 5 receivable, the list becomes 5, 2, 9.
    std::stable_partition(list.begin(), list.end(), [](const auto& quest) { return quest.isReceivable; });
}

bool DailyQuestLayer::hasUnReceivedReward()
{
    std::vector<ST_DailyQuest_Display> quests;
    initDisplayData(quests);
    return std::any_of(quests.begin(), quests.end(), [](const auto& quest) { return quest.isReceivable; });
}

// Appends the rewards in brackets to the text, separated by commas. The display must come from
// initDisplayData, which has made sure that the table knows its type.
void DailyQuestLayer::makeDailyQuestClosingment(const ST_DailyQuest_Display& display, std::string& text)
{
    std::string rewards;
    for (const ST_Point& reward : questInfo(display.type)->rewards)
        if (isShown(display.type, reward))
            rewards +=
                (rewards.empty() ? "" : ", ") + text::format("%s x %d", ui::pointName(reward), int{reward.value});
    text += "( " + rewards + " )";
}

bool DailyQuestLayer::getDailyQuestClosingment(std::string& text)
{
    // hasCount tells whether the sentence takes the remaining count before the rewards. Quests
    // without a row here, such as the meals, are never offered as a reminder.
    static constexpr struct {
        int type;
        const char* name;
        bool hasCount;
    } sentences[] = {
        {QUEST_MAP, "stageclear", true},
        {QUEST_HERO_MAP, "herostageclear", true},
        {QUEST_EQUIP_REINFORCEMENT, "forge", false},
        {QUEST_SKILL_LEVEL, "characterskilllevelup", true},
        {QUEST_TRIALS_TOWER, "trialstowertry", false},
        {QUEST_GAME_MONEY_CHARGE, "gamemoneycharge", false},
        {QUEST_SUMMON, "gacha", true},
        {QUEST_PVP, "pvpplay", true},
        {QUEST_SPECIAL_MAP_A, "goblinstorageclear", true},
        {QUEST_SPECIAL_MAP_B, "herotrainingclear", true},
        {QUEST_GUILD_MERCENARY, "guildheroregister", false},
        {QUEST_FOREST_ATTACK, "mysteriousforestplay", false},
        {QUEST_PROVING_MAP, "proveplay", false},
        {QUEST_STAMINA_CHARGE, "staminacharge", false},
    };
    std::vector<ST_DailyQuest_Display> quests;
    initDisplayData(quests);
    for (const ST_DailyQuest_Display& quest : quests) {
        // The first listed quest with something left to do and a sentence of its own wins. With 3
        // clears needed and 1 done, left is 2; at 0 the search goes on. If nothing is found, the
        // text stays as the caller gave it.
        const int left = questInfo(quest.type)->ucDailyQuestClearCount - quest.clearCount;
        const auto row = std::find_if(
            std::begin(sentences), std::end(sentences), [&](const auto& each) { return each.type == quest.type; });
        if (left <= 0 || row == std::end(sentences))
            continue;
        std::string rewards;
        makeDailyQuestClosingment(quest, rewards);
        const std::string key = text::format("ui.AppClose.daily.%s", row->name);
        text = row->hasCount ? ui::words(key, left, rewards) : ui::words(key, rewards);
        return true;
    }
    return false;
}

// --- The screen

void DailyQuestLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    // The clerk's lines are chosen by number: 0 to 2 greet, 10 to 15 answer touches and 17 to 19
    // thank for a reward taken.
    constexpr int greetings = 3, ownEntry = 23007006;
    // The layout has to be built first, since everything below looks up its nodes by tag.
    buildScreen(view, menu, "DailyQuestUI.xml");
    effects().LoadXML("e/effect_npc_mission.xml");
    const auto clerk = effects().startLoop("e/effect_npc_mission.xml", "effect_npc_dailyquest");
    if (Node* holder = ui::find(view, {10000, 10000, 8002}); holder && clerk)
        holder->add(clerk);
    reloadData();
    Node* entry = ui::find(getRightTopMenu(), {10000, 20000, 30000});
    ui::enable(entry, {ownEntry}, false);
    ui::show(entry, {8001});
    say(engine::random31() % greetings);
    ShowMultiBannerPopup(kBannerPlace, 0, 0);
}

void DailyQuestLayer::say(int line)
{
    CNpcChatMgr::getInstance()->UI_setNpcString(
        CNpcChatMgr::DAILY_QUEST, line, ui::find(getView(), {10000, 10000, 9000}));
}

void DailyQuestLayer::reloadData()
{
    initDisplayData(quests_);
    updateTopMenuData(nullptr);
    // The filler reads quests_ at the time it runs, so an index beyond the present list is
    // skipped.
    ui::refillTable(getView(), {10000, 10000, 500000}, quests_.size(), [this](Node& row, int index) {
        if (static_cast<std::size_t>(index) < quests_.size())
            fillQuest(row, quests_[index]);
    });
}

// Each kind of quest settles three things: how much counts as done, a note that replaces the
// progress, and the button for a quest that isn't done. The last lines turn these into the row.
void DailyQuestLayer::fillQuest(Node& row, const ST_DailyQuest_Display& quest)
{
    const ST_DailyQuestInfo& info = *questInfo(quest.type);
    const int needed = info.ucDailyQuestClearCount;
    int done = quest.clearCount;
    std::string note;
    std::string description = ui::localized(info.cstrDailyQuestDescription);
    int way = 0; // the button that leads on
    std::tm clock{};
    serverClock(clock);

    if (const Meal* meal = mealOf(quest.type)) {
        // The text of the setting is read as a server hour and turned into the hour on the
        // player's device, so the description may name other hours than kMeals.
        const int from = CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(
            std::atoi(ui::localized(meal->setting).c_str()), nullptr);
        // The end is two hours later and wraps only past 24: from 22 it reads 24, from 23 it reads
        // 1.
        description = text::format(description, from, from > 22 ? (from + 2) % 24 : from + 2);
        if (isServed(*meal, clock))
            done = needed;
        else
            note = ui::words("ui.dailyquest.rewardwait");
    } else if (quest.type == QUEST_CRYSTAL_TICKET) {
        // Here a status alone means that today's crystals were taken; its receive time isn't
        // looked at.
        const bool isTaken = me().dailyQuests().GetDailyQuestStatus(quest.type);
        done = 0; // taking it counts too, but nothing more is due today
        if (!hasCrystalTicket()) {
            note = ui::words("ui.dailyquest.CrystalTicket.notBuy");
            way = kBuyTicket;
        } else if (!isTaken) {
            note = ui::words("ui.dailyquest.rewardwait");
            done = needed;
        } else {
            // Only full days count: 200000 seconds left give 2, and less than a day gives 0.
            const std::time_t left = me().purchases.dailyCrystal.end - Player::getCurrentTimeT();
            note = ui::words("ui.dailyquest.rewardenddate", static_cast<int>(left / 86400));
            way = me().CanPurcahseDailyCrystalTicketCashItem() ? kExtendTicket : 0;
        }
    } else if (quest.type == QUEST_VIP) {
        done = needed;
    } else {
        way = kGo;
    }

    // A done quest gets the receive button whatever way says. Otherwise way picks one of the four,
    // and 0 picks none, as for a meal that isn't served yet.
    const bool isDone = done >= needed;
    ui::setText(&row, {9000}, ui::localized(info.cstrDailyQuestTitle));
    ui::setText(&row, {9001}, description);
    ui::setText(&row, {9002}, note.empty() ? text::format("%d/%d", done, needed) : "");
    ui::setText(&row, {9005}, note);
    ui::setMaskPicture(&row, {10000, 8003}, text::format("Kelda/image/mask/icon_dailyquest_%d", int{quest.type}));
    fillRewards(row, info);
    ui::show(&row, {8005}, isDone);
    ui::showOnly(&row, {}, isDone ? kReceive : way, {kReceive, kGo, kBuyTicket, kExtendTicket});
}

void DailyQuestLayer::fillRewards(Node& row, const ST_DailyQuestInfo& info)
{
    constexpr float medalScale = 1.8f;
    const int type = info.ucDailyQuestType;
    ST_Point due[2];
    // The VIP amounts depend on the player's level, so they are worked out by the same rules that
    // will pay them.
    if (type == QUEST_VIP)
        rewardsOf(type, due[0], due[1]);
    for (int i = 0; i < 2; ++i) {
        const bool isVisible = isShown(type, info.rewards[i]);
        Node* box = ui::find(&row, {(i + 2) * 10000});
        ui::show(box, {}, isVisible);
        // Emptied first, so that a reward that isn't shown leaves no amount from an earlier
        // filling of the row.
        ui::setText(&row, {9003 + i}, "");
        if (!isVisible)
            continue;
        // A copy, because fitPlayerExpReward changes the reward to suit the player's experience
        // and the table entry must stay as it is.
        ST_Point reward = info.rewards[i];
        fitPlayerExpReward(me().GetPlayerInfoMgr(), me().purse.exp, reward);
        ui::showReward(box, reward, {.icon = 8003, .back = 0, .count = 0});
        if (Node* icon = ui::find(box, {8003});
            icon && (reward.type == POINT_TOWER_MEDAL || reward.type == POINT_PVP_MEDAL))
            icon->setScale(medalScale);
        ui::setText(&row, {9003 + i}, text::format("x%d", type == QUEST_VIP ? int{due[i].value} : int{reward.value}));
    }
}

// --- Presses

bool DailyQuestLayer::menuCallback(Node* sender)
{
    constexpr int firstTouch = 10, lines = 6;
    switch (ui::menuPart(sender->tag())) {
    case kClerk:
        layouts().setIsPlaySndEffect(false);
        // Six lines in turn, 10 to 15, and then 10 again. They follow the order of the touches and
        // not chance.
        say(firstTouch + touches_);
        touches_ = (touches_ + 1) % lines;
        return true;
    case 2000000:
        menuCallbackTableViewCell(sender);
        return true;
    default:
        return false;
    }
}

void DailyQuestLayer::menuCallbackTableViewCell(Node* button)
{
    const auto row = static_cast<std::size_t>(ui::rowOf(button));
    // A negative row becomes a huge number in the cast, so this one test turns away both ends.
    if (row >= quests_.size())
        return;
    // The other three buttons all go on to the quest's own place; for both ticket buttons that is
    // the crystal popup.
    if (button->tag() == kReceive)
        receive(quests_[row].type);
    else
        go(quests_[row].type);
}

// The row may have been drawn some time ago, so the rules are asked again before anything is sent.
void DailyQuestLayer::receive(std::uint8_t type)
{
    ST_Point rewards[2];
    if (!rewardsOf(type, rewards[0], rewards[1]))
        return reloadData(); // its time is over
    // A single reward that doesn't fit stops the whole request, and nothing has been kept or sent
    // by then.
    for (const ST_Point& reward : rewards)
        if (reward.value > 0 && !check_PointOver(reward.type, reward.value, reward.param, ui::find(getView(), {20000})))
            return;
    // Both must be set before the reply is handled: onRewarded learns from them which quest was
    // paid and whether a level was gained.
    asked_ = type;
    levelBefore_ = me().purse.level;
    hub().ZYRPlayer_PACKET_REQ_DAILYQUEST_REWARD_RECEIVE(type);
}

void DailyQuestLayer::go(std::uint8_t type)
{
    switch (type) {
    case QUEST_HERO_MAP:
        return runDelayScene(SCENE_MAP, true, "hero");
    case QUEST_GAME_MONEY_CHARGE:
        return goChargeGamemoneyPopup();
    case QUEST_CRYSTAL_TICKET:
        return makeChargeCrystalPopup("Duration");
    case QUEST_STAMINA_CHARGE:
        return makeChargeWingPopup();
    case QUEST_GUILD_MERCENARY:
    case QUEST_GUILD_RAID:
        return hub().ZYRPlayer_PACKET_REQ_GUILD_DATA(); // the reply opens the guild
    default:
        break;
    }
    // A type found neither above nor in this table, such as a meal, leads nowhere.
    static constexpr std::pair<int, int> scenes[] = {{QUEST_MAP, SCENE_MAP}, {QUEST_EQUIP_REINFORCEMENT, SCENE_FORGE},
        {QUEST_SKILL_LEVEL, SCENE_CHARACTER_LIST}, {QUEST_TRIALS_TOWER, SCENE_TOWER}, {QUEST_SUMMON, SCENE_GACHA},
        {QUEST_PVP, SCENE_PVP_ENTER}, {QUEST_SPECIAL_MAP_A, SCENE_HISTORIC_SITE},
        {QUEST_SPECIAL_MAP_B, SCENE_HISTORIC_SITE}, {QUEST_FOREST_ATTACK, SCENE_MYSTERIOUS_FOREST},
        {QUEST_PROVING_MAP, SCENE_PROVE}};
    for (const auto& [quest, scene] : scenes)
        if (quest == type)
            runDelayScene(scene, scene == SCENE_MAP, nullptr);
}

// --- Replies

void DailyQuestLayer::updateDataOnTop(const Packet* packet)
{
    if (packet && packet->id == reply::DailyQuestRewarded) {
        // The payload begins with the result, and only 1 means that the reward was given.
        if (packet->payloadReader().i32(0) == 1)
            onRewarded();
        else // perhaps it was received when nobody heard the answer
            hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    } else if (packet && packet->id == reply::GuildLoaded) {
        runDelayScene(player() && player()->isGuildMember() ? SCENE_GUILD_MAIN : SCENE_GUILD, false, nullptr);
    } else {
        reloadData();
    }
}

// When the player's own rules refuse what the server has given, only the server knows what there is.
void DailyQuestLayer::onRewarded()
{
    // Both are reset as they are read, so a second reply doesn't book the same quest again.
    const std::uint8_t type = std::exchange(asked_, std::uint8_t{0});
    const int level = std::exchange(levelBefore_, 0);
    const ST_DailyQuestInfo* info = questInfo(type);
    int rewardedVip = 0;
    ST_Point first, second;
    if (!info || !me().DailyQuest_RewardReceive(type, rewardedVip, first, second))
        return hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    // The reward is already booked here, so the popup can compare the old level with the new one.
    // The list is rebuilt and the clerk gives thanks only when the popup closes.
    showGoalReward(*this, ui::localized(info->cstrDailyQuestTitle), first, second, level, [this] {
        constexpr int firstThanks = 17, thanks = 3;
        reloadData();
        say(firstThanks + engine::random31() % thanks);
    });
}

// Called with the reply that is being waited for. A reward isn't asked for a second time, since
// the server may have given it already; loading the data shows the true state either way.
bool DailyQuestLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::DataLoad && awaitedReply != reply::DailyQuestRewarded)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}
