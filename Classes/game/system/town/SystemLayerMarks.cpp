// What the town tells at a glance: news, locks, what opens next, events, the guild's war. And the keeper's voice.
#include "GameContext.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "game/system/town/SystemLayer.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ScreenServices.h"
#include "player/CEventMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <set>

// --- Contents

#define MASK "Kelda/image/mask/"
// Keeps the marks over the town and its menu up to date: news dots, locks, event marks, the next
// unlock and the guild war countdown. Three tables lead from an event kind to a contents type, and
// from a contents type to an icon or a scene. The refreshers read the player and the managers
// anew, then show or hide nodes by tag, so they can be repeated. The event marks need the places
// that rememberPlaces stored earlier. The war countdown and the keeper's spoken lines run on
// timers of their own.
const std::array<const char*, 35> SYSTEM_UI::strContentsIconFilePath = {
    MASK "zeropoint",
    MASK "icon_dailyquest_1",
    MASK "icon_contents_shop",
    MASK "icon_dailyquest_4",
    MASK "icon_dailyquest_8",
    MASK "icon_dailyquest_2",
    MASK "icon_dailyquest_6",
    MASK "icon_dailyquest_9",
    MASK "icon_dailyquest_10",
    MASK "icon_dailyquest_3",
    MASK "icon_dailyquest_5",
    MASK "icon_dailyquest_12",
    MASK "icon_dailyquest_13",
    MASK "icon_dailyquest_19",
    MASK "icon_restaurant",
    MASK "icon_contents_guildraid_1",
    MASK "icon_contents_event_battle",
    MASK "icon_contents_dark_ruins",
    MASK "icon_contents_special_league",
    MASK "icon_contents_shop_secret1",
    MASK "icon_contents_shop_secret2",
    MASK "icon_contents_event",
    MASK "icon_contents_weaponupgrade",
    MASK "icon_dailyquest_5",
    MASK "icon_dailyquest_5",
    MASK "icon_contents_guildraid_2",
    MASK "icon_contents_guildraid_3",
    MASK "icon_contents_guildraid_4",
    MASK "icon_contents_guildraid_5",
    MASK "icon_contents_guildraid_6",
    MASK "icon_contents_guildraid_7",
    MASK "icon_contents_guildraid_8",
    MASK "icon_contents_guildwar",
    "Kelda/image/icon_reward_crystal",
    MASK "icon_dailyquest_7",
};
#undef MASK

// Indexed by contents type like the icon table, but one entry longer: type 35 has a slot here and
// no icon.
const std::array<std::uint8_t, 36> SYSTEM_UI::ucContentsLinkScene = {
    0, 6, 0, 11, 35, 6, 0, 21, 21, 10, // 0 to 9
    16, 27, 24, 33, 34, 29, 35, 35, 35, 0, // 10 to 19
    0, 0, 10, 16, 16, 29, 29, 29, 29, 29, // 20 to 29
    29, 29, 30, 0, 0, 0, // 30 to 35
};

// Indexed by event kind; the value is a contents type, which in turn indexes the two tables above.
// Kinds may share a type: 1, 2, 5 and 6 all give 8.
const std::array<std::uint8_t, 48> SYSTEM_UI::ucEventContentsType = {
    0, 8, 8, 7, 4, 8, 8, 7, 1, 1, // kinds 0 to 9
    1, 5, 5, 5, 5, 5, 5, 1, 5, 10, // 10 to 19
    10, 10, 10, 12, 12, 12, 12, 11, 11, 11, // 20 to 29
    8, 7, 8, 8, 8, 33, 19, 20, 14, 33, // 30 to 39
    33, 33, 34, 34, 0, 0, 0, 0, // 40 to 47
};

namespace {

template <class Table>
typename Table::value_type valueAt(const Table& table, int index)
{
    // The sign is tested before the cast, because a negative index would become a huge unsigned
    // one. Outside the table the result is a null pointer for icons and 0 for numbers: event kind
    // 48 gives 0, just as 47 does.
    return index >= 0 && index < static_cast<int>(table.size()) ? table[static_cast<std::size_t>(index)]
                                                                : typename Table::value_type{};
}

}

std::string SYSTEM_UI::contentsIcon(int contentsType)
{
    const char* icon = valueAt(strContentsIconFilePath, contentsType);
    // A std::string must not be built from the null pointer that valueAt gives for an unknown
    // type. Callers get an empty string instead and can test for it, as _updateContentsOpenUI
    // does.
    return icon ? icon : "";
}

int SYSTEM_UI::contentsScene(int contentsType)
{
    return valueAt(ucContentsLinkScene, contentsType);
}

int SYSTEM_UI::contentsOfEvent(int eventKind)
{
    return valueAt(ucEventContentsType, eventKind);
}

// --- Red dots

namespace {

// The last level at which the button still pulses; from 60 on startPulse stops it.
constexpr int kPulsingUntilLevel = 59;
constexpr int kPulse = 7001;

bool hasNews(std::initializer_list<int> kinds)
{
    return std::any_of(kinds.begin(), kinds.end(), [](int kind) {
        const auto status = layouts().get_RES_MAINSTATUS_CHANGE_CHECK(static_cast<std::uint8_t>(kind));
        return status.value > 0;
    });
}

// Gold or potions that somebody gathers in the forest.
bool isHarvest(const ST_MysteriousForest_GatherStatus& slot)
{
    return slot.type == 1 || slot.type == 2;
}

}

void SystemLayer::_refreshUI()
{
    // A layer without children has nothing to mark yet, so the menu and the town are each
    // refreshed only once they are filled.
    if (getMenu() && getMenu()->childCount() > 0)
        refreshMenuMarks();
    if (getView() && getView()->childCount() > 0)
        refreshTownMarks();
}

void SystemLayer::refreshMenuMarks()
{
    checkSubstantialSet();
    _updateIconBanner();
    ui::show(hubMenu(), {8004}, screenServices().attendanceHasReward());
    ui::show(hubMenu(), {8005}, hasNews({1, 9, 10, 11}));
    ui::show(hubMenu(), {8006}, hasNews({7, 8}));
    ui::show(hubMenu(), {8007}, hasNews({12}));
}

void SystemLayer::refreshTownMarks()
{
    _updateLeftMenuUI();
    const std::time_t now = Player::getCurrentTimeT();
    // Without a player nothing is ripe. A slot counts from the very second its end time is
    // reached, and one ripe slot is enough.
    const bool isRipe = player()
        && std::any_of(player()->forest.gatherSlots.begin(), player()->forest.gatherSlots.end(),
            [now](const auto& slot) { return isHarvest(slot) && slot.endTime <= now; });
    ui::show(buildings(), {8010}, hasNews({3}));
    ui::show(buildings(), {8011}, isRipe);
    ui::show(buildings(), {8012}, hasNews({2, 5}));
    ui::show(buildings(), {8013}, screenServices().summonIsFree());
    ui::show(buildings(), {8014}, screenServices().foodIsReady());
    followGatherers();
    _handleSpecialShopButtonOpen();
}

// --- Locks, and what opens next

void SystemLayer::refreshLocks()
{
    constexpr struct {
        int contents;
        int layer;
        int mark;
    } locks[] = {{12, 20000, 8020}, {10, 20000, 8021}, {4, 20000, 8022}, {9, 20000, 8023}, {11, 20000, 8024},
        {2, 20000, 8026}, {7, 20000, 8027}, {13, 10000, 8008}, {14, 20000, 8028}};
    // With no player the locks are shown too, so nothing looks open before the player is there.
    for (const auto& lock : locks)
        ui::show(
            town(), {lock.layer, lock.mark}, !player() || !player()->Check_ContentsOpen_ByContentsType(lock.contents));
}

void SystemLayer::_updateContentsOpenUI()
{
    const auto* table = player() ? player()->GetPlayerInfoMgr() : nullptr;
    if (!table || table->GetOpenContentsTypes().empty())
        return;
    const auto& opens = table->GetOpenContentsTypes();
    // Finds the first unlock above the player's level. With unlocks at 5 and 10, a player at 5
    // sees 10. A player at 10 is past them all and goes on seeing the last one; stepping back from
    // the end is valid because an empty table has returned already.
    auto next = opens.upper_bound(static_cast<std::int16_t>(player()->purse.level));
    if (next == opens.end())
        --next;
    const auto [level, contents] = *next;
    const std::string icon = SYSTEM_UI::contentsIcon(contents);
    // A type without an icon leaves the panel as it was, texts included.
    if (icon.empty())
        return;
    Node* panel = ui::find(hubMenu(), {50000});
    ui::setMaskPicture(panel, {8000}, icon);
    ui::setText(panel, {9000}, text::format("%s%d", ui::words("ui.team.level"), level));
    ui::setText(panel, {9001}, ui::words(text::format("ui.unlock.contents.type.inbox.%d", contents)));
}

void SystemLayer::startPulse()
{
    Node* button = ui::find(hubMenu(), {70000, 8000});
    if (!button)
        return;
    if (player() && player()->purse.level > kPulsingUntilLevel) {
        // The pulse may be stopped while the button is shrunk, so full size is set by hand.
        button->stopTagged(kPulse);
        return button->setScale(1);
    }
    // A second pulse would change the same scale out of step with the first.
    if (button->actionTagged(kPulse))
        return;
    // A beat takes 0.4 seconds; two beats and a rest of 1.2 make a cycle of 2 seconds. The second
    // beat is a clone, so the same action object does not stand in the sequence twice.
    const auto beat = engine::sequence({engine::scaleTo(0.2f, 0.95f), engine::scaleTo(0.2f, 1)});
    const auto pulse = engine::forever(engine::sequence({beat, beat->clone(), engine::wait(1.2f)}));
    pulse->setTag(kPulse);
    button->run(pulse);
}

// --- Events

void SystemLayer::rememberPlaces()
{
    // Has to run before _updateEventNotiDisplay, which puts the marks back where they are recorded
    // here, and while they stand still. A mark that is not found leaves its entry unchanged.
    for (std::size_t i = 0; i < ptOrgNotiPos.size(); ++i)
        if (const Node* mark = ui::find(buildings(), {50000, 8000 + static_cast<int>(i)}))
            ptOrgNotiPos[i] = mark->position();
    for (std::size_t i = 0; i < giftPlaces_.size(); ++i)
        if (const Node* gift = ui::find(hubMenu(), {std::array{30000, 80000, 90000}[i]}))
            giftPlaces_[i] = gift->y();
}

void SystemLayer::_updateEventNotiDisplay()
{
    static const std::map<int, int> markOfContents = {{1, 8005}, {5, 8005}, {4, 8003}, {7, 8000}, {8, 8000}, {10, 8002},
        {11, 8009}, {12, 8004}, {14, 8006}, {19, 8007}, {20, 8008}, {34, 8010}};
    static const std::map<int, int> travellingShop = {{19, 2007012}, {20, 2007011}}; // not always in town

    Node* marks = ui::find(buildings(), {50000});
    for (std::size_t i = 0; i < ptOrgNotiPos.size(); ++i)
        if (Node* mark = ui::find(marks, {8000 + static_cast<int>(i)})) {
            // Each update starts from a clean slate: motion stopped, place restored, mark hidden.
            // Without restoring the place, a mark stopped in mid-motion would begin its next bob
            // from there and drift.
            mark->stopAll();
            mark->setPosition(ptOrgNotiPos[i]);
            mark->setVisible(false);
        }

    std::vector<ST_EventStatus> events;
    if (hub().GetEventMgr())
        hub().GetEventMgr()->GetEventStatusList(events);
    // A set, because several events can lead to one mark: contents 1 and 5 both use 8005, and it
    // should start only one bob.
    std::set<int> picked;
    for (const ST_EventStatus& event : events) {
        const int contents = SYSTEM_UI::contentsOfEvent(event.type);
        const auto mark = markOfContents.find(contents);
        if (!event.isActive(Player::getCurrentTimeT()) || mark == markOfContents.end())
            continue;
        const auto shop = travellingShop.find(contents);
        // The mark of a travelling shop needs its shop in sight. Event kind 36 gives contents 19,
        // so mark 8007 appears only while button 2007012 is visible; that button must be settled
        // before this runs.
        const Node* button = shop == travellingShop.end() ? nullptr : ui::find(buildings(), {shop->second});
        if (shop == travellingShop.end() || (button && button->visible()))
            picked.insert(mark->second);
    }
    for (const int tag : picked)
        if (Node* mark = ui::find(marks, {tag})) {
            mark->setVisible(true);
            mark->run(ui::bob());
        }
}

// --- Guild war

void SystemLayer::onGuildWarStatus(const Packet& packet)
{
    const PacketReader in = packet.payloadReader();
    const std::time_t start = in.i32(201);
    const std::time_t end = in.i32(205);
    // Both times must be positive to count. Otherwise the window stays at zero and the first tick
    // hides the box.
    guildWar_ = {};
    if (start > 0 && end > 0)
        guildWar_ = {start, end};
    // The timer is set before the direct call, since that call may cancel it. The direct call
    // spares the box a second of waiting.
    every("schedule_GuildWarTimer", 1, [this](float dt) { schedule_GuildWarTimer(dt); });
    schedule_GuildWarTimer(0);
}

void SystemLayer::schedule_GuildWarTimer(float)
{
    constexpr int preparation = 180;
    const std::time_t now = Player::getCurrentTimeT();
    // The window opens 180 seconds before the start and includes the end itself. Testing for now
    // >= 1 matters when both times are zero: a clock at 0 would otherwise fall inside the window.
    const bool isNear = now >= 1 && now >= guildWar_.start - preparation && now <= guildWar_.end;
    setVisibleGuildWarStatusBox(isNear);
    if (!isNear)
        return cancel("schedule_GuildWarTimer");
    const bool isRunning = now >= guildWar_.start;
    // Counts down to the start first, then to the end. For a war from 1000 to 1600, the time 880
    // shows 02:00 and 1000 shows 10:00. Minutes are not turned into hours, so 3725 seconds read
    // 62:05.
    const std::time_t left = (isRunning ? guildWar_.end : guildWar_.start) - now;
    Node* box = ui::find(hubMenu(), {110000});
    ui::setText(box, {9000}, text::format("%02d:%02d", left / 60, left % 60));
    ui::setPicture(box, {8000},
        isRunning ? "Kelda/ko/image/mask/txt_main_guildwar.png" : "Kelda/ko/image/mask/txt_main_guildwar_prepare.png");
}

void SystemLayer::setVisibleGuildWarStatusBox(bool show)
{
    ui::show(hubMenu(), {110000}, show);
}

// --- The keeper's voice

void SystemLayer::triggerSystemMsgAction()
{
    // Dropping the pending wait first keeps a single one alive; calling this again simply starts
    // the wait over.
    stopTagged(SYSTEM_UI::nTagPlaySysMsg);
    const auto later =
        engine::sequence({engine::wait(SYSTEM_UI::fComeOnMsgTimeInSec), engine::call([this] { cb_playSystemMsg(); })});
    later->setTag(SYSTEM_UI::nTagPlaySysMsg);
    run(later);
}

void SystemLayer::cb_playSystemMsg()
{
    constexpr const char* lines[] = {
        "enjoy_the_journy2", "check_remained_mission", "enjoy_the_journy", "should_upgrade_your_hero"};
    // The 4 has to match the number of lines above.
    keeperVoice().playSystemMessage(lines[engine::random31() % 4]);
    // Sets up the next wait, so the keeper goes on speaking until the tagged action is stopped.
    triggerSystemMsgAction();
}

void SystemLayer::_enterMailBoxScene()
{
    openNow(SCENE_MAIL_BOX, "last");
}
