/*
 * Shows one panel for each league, one for the dark ruins and an event bubble, and opens the
 * screens behind them. Entering asks the server for the first league's status; each answer is
 * stored in statuses_ and triggers the request for the next league. A league's stage is worked out
 * afresh from the data, the player's level, the stored season and the player's rank, and decides
 * which nodes of its panel are visible. A timer redraws the countdowns every second and starts the
 * chain of requests again when a stored season has run out.
 */
#include "game/system/arena/PVPEnterLayer.h"

#include "GameContext.h"
#include "data/Contents.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

constexpr E_PVP_TYPE kLeagues[] = {PVP1, PVP2, PVP3};
constexpr std::uint8_t kEventPlace = 4;
constexpr int kEventButton = 2007011;
constexpr int kEventBubble = 100000;

int levelToOpen(int contents)
{
    ST_CONTENTS_INFO info;
    // The check fills info as it answers, so the level is read only after it has refused. 0 means
    // already open.
    return AbsLayer::player()->Check_ContentsOpen_ByContentsType(contents, 0, &info) ? 0 : info.level;
}

bool isOpen(int contents)
{
    // Contents 0 stands for no condition, so the player isn't asked at all.
    return contents == 0 || AbsLayer::player()->Check_ContentsOpen_ByContentsType(contents);
}

std::string daysAndClock(long seconds)
{
    // A moment already past shows as zero, not as a negative time. 200000 seconds give 2 days, and
    // the remaining 27200 go to the clock, which is 7:33:20.
    seconds = std::max(seconds, 0L);
    return text::format(
        "%d%s %s", seconds / 86400, ui::localized("ui.time.day"), AbsLayer::GetTimeString(seconds % 86400, 3, true, 0));
}

}

PVPEnterLayer::PVPEnterLayer()
{
    // One outdated league is enough to ask again from PVP1 on; storeStatus() then goes through the
    // others. As long as the stored season stays outdated, the request is repeated with each tick.
    every("seasons", 1, [this](float) {
        if (!showClocks())
            hub().ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(PVP1);
    });
}

void PVPEnterLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "PVPEnterUI.xml");
    ShowMultiBannerPopup(BANNER_ARENA, 0, 0);
}

// --- What the server tells

void PVPEnterLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    hub().ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(PVP1);
}

void PVPEnterLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet || !player())
        return;
    if (packet->id == reply::LeagueStatus)
        storeStatus(packet->payloadReader().at<ST_PVPStatus>(0));
    else if (packet->id == reply::LeagueDeckSet)
        saveDefenceDeck(PVP1);
    // Runs for any packet, since the panels also depend on the player's data that other replies
    // may have changed.
    refresh();
    // Fills the countdown texts at once instead of up to a second later. The result is ignored
    // here: asking again is left to the timer.
    showClocks();
}

// One league after the other: the next one is asked for when this one is known.
void PVPEnterLayer::storeStatus(const ST_PVPStatus& told)
{
    // The league comes from the packet and becomes an array index below, so anything outside 1 to
    // 3 must stop here.
    if (told.league < PVP1 || told.league > PVP3)
        return;
    statuses_[told.league - 1u] = told;
    if (told.league == PVP3)
        return;
    const auto next = static_cast<E_PVP_TYPE>(told.league + 1);
    // A hidden league isn't asked for, and with no answer from it the chain ends there.
    if (!isLeagueComing(next))
        hub().ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(next);
}

// --- The panels

PVPEnterLayer::Node* PVPEnterLayer::panelOf(E_PVP_TYPE league) const
{
    // The last tag follows from the enum: PVP2 lies under 20000. The dark ruins use 40000 in the
    // same row.
    return ui::find(getView(), {10000, 10000, 10000 * league});
}

// The order of the checks matters: the first obstacle found names the stage, so a hidden league is
// never reported as locked and a locked one never as off season. A status not yet told has start
// and end 0, which isOn() refuses, so it counts as off season.
PVPEnterLayer::Stage PVPEnterLayer::stageOf(E_PVP_TYPE league) const
{
    if (isLeagueComing(league))
        return Stage::Hidden;
    if (!isOpen(leagueRow(league).contents))
        return Stage::Locked;
    if (!statuses_[league - 1u].isOn(Player::getCurrentTimeT()))
        return Stage::OffSeason;
    const PlayerPvp& pvp = player()->pvp;
    // The special league has points instead of ranks; in both cases 0 means that the player has no
    // place yet.
    const bool isPlaced = league == PVP3 ? pvp.battlePoint > 0 : pvp.leagues[league - 1u].currentRank > 0;
    return isPlaced ? Stage::Placed : Stage::NotPlaced;
}

void PVPEnterLayer::refresh()
{
    for (const E_PVP_TYPE league : kLeagues)
        refreshLeague(league);
    refreshRuins();
    refreshEvents();
}

// Each call sets every switch of the panel, shown or hidden, so it can follow any earlier stage
// without leaving nodes of that stage behind.
void PVPEnterLayer::refreshLeague(E_PVP_TYPE league)
{
    Node* panel = panelOf(league);
    const Stage stage = stageOf(league);
    const bool isOnSeason = stage == Stage::Placed || stage == Stage::NotPlaced;
    const bool isClosed = stage == Stage::Hidden || stage == Stage::Locked;
    ui::show(panel, {10000}, isOnSeason);
    ui::show(panel, {10000, 10000}, stage == Stage::Placed);
    ui::show(panel, {10000, 20000}, stage == Stage::NotPlaced);
    ui::show(panel, {20000}, !isOnSeason);
    ui::show(panel, {8001}, !isClosed && hasUncheckedPVPRecord(league));
    // The tag is built from the league, PVP1 giving 3007006, and must agree with the cases in
    // menuCallback().
    ui::show(panel, {3007005 + league}, !isClosed);

    // These two labels carry the countdown to the next season, which showClock() writes.
    for (const int label : {9000, 9001})
        ui::show(panel, {20000, label}, stage == Stage::OffSeason);
    ui::show(panel, {20000, 9002}, isClosed);
    ui::show(panel, {20000, 9003}, stage == Stage::Hidden);
    ui::show(panel, {20000, 8004}, stage == Stage::Locked);
    if (stage == Stage::Hidden)
        ui::setText(panel, {20000, 9002}, ui::words("ui.comingsoon"));
    else if (stage == Stage::Locked)
        ui::setText(
            panel, {20000, 9002}, ui::words("ui.ContentsUnlock.Type.Other", levelToOpen(leagueRow(league).contents)));
    else if (stage == Stage::NotPlaced)
        ui::setText(panel, {10000, 20000, 9000}, ui::words("ui.pvp.lets.start"));
    // What follows fills the rank, points and fights, which only a placed player sees.
    if (stage != Stage::Placed)
        return;

    Node* place = ui::find(panel, {10000, 10000});
    const std::string fights = text::format("%d/%d", fightsLeft(league), kMostFights);
    if (league != PVP3) {
        ui::setText(place, {9000},
            text::format("%s : %d%s", ui::words("ui.pvp.exp.cur.rank"), player()->pvp.leagues[league - 1u].currentRank,
                ui::words("ui.rank")));
        return ui::setText(place, {9001}, ui::words("ui.pvp.battle.time") + " : " + fights);
    }
    const int grade = gradeOf(Get_MyPVP3BattlePoint());
    ui::show(place, {8000}, grade > 0);
    ui::show(place, {9000}, grade > 0);
    // Without a grade there is neither a name nor a picture to load, and both nodes are hidden
    // above.
    if (grade > 0) {
        ui::setText(place, {9000}, gradeName(grade));
        ui::setPicture(place, {8000}, gradePicture(grade));
    }
    ui::setText(place, {9001}, std::to_string(Get_MyPVP3BattlePoint()));
    ui::setText(place, {9004}, ui::words("ui.pvp3.battle.coin") + " : " + fights);
}

void PVPEnterLayer::refreshRuins()
{
    Node* panel = ui::find(getView(), {10000, 10000, 40000});
    const bool isLocked = !isOpen(CONTENTS_DARK_RUINS);
    ui::show(panel, {10000}, !isLocked);
    ui::show(panel, {20000}, isLocked);
    if (isLocked)
        return ui::setText(
            panel, {20000, 9002}, ui::words("ui.ContentsUnlock.Type.Other", levelToOpen(CONTENTS_DARK_RUINS)));

    const auto* floors = player()->GetPVPUnderGroundInfoMgr();
    const int cleared = player()->pvp.underGroundStage;
    std::string next = ui::words("ui.pvp.under.finished");
    if (cleared == 0)
        next = ui::words("ui.pvp.under.not.yet.start");
    else if (floors && cleared < floors->count())
        next = ui::words("ui.pvp.under.current") + "\n" + ui::words("ui.pvp.under.floor", cleared + 1) + "!";
    ui::setText(panel, {10000, 9000}, next);
}

void PVPEnterLayer::refreshEvents()
{
    makeEventString(kEventPlace, events_);
    auto* button = ui::find<CustomActionButton>(getView(), {10000, kEventButton});
    setVisibleEventMark(button, !events_.empty());
    if (!button)
        return;
    // The handler reads events_ when the button is pressed, so it shows the text of the latest
    // refresh. Pressing opens the bubble and releasing closes it.
    button->setActionData(0, this, [this](int event, int, CustomActionButton*) {
        if (event == CustomActionButton::Pressed || event == CustomActionButton::Released)
            setEventInfoVisible(
                ui::find(getView(), {10000, kEventBubble}), event == CustomActionButton::Pressed, events_);
    });
}

// --- Countdowns

bool PVPEnterLayer::showClocks()
{
    // With no player or no built view there is nothing to update. True keeps the timer from asking
    // the server.
    if (!player() || !getView() || getView()->childCount() == 0)
        return true;
    bool isUpToDate = true;
    for (const E_PVP_TYPE league : kLeagues)
        isUpToDate &= showClock(league);
    return isUpToDate;
}

bool PVPEnterLayer::showClock(E_PVP_TYPE league)
{
    const ST_PVPStatus& status = statuses_[league - 1u];
    // No answer yet is not the same as outdated: the first request is already on its way.
    if (status.league == 0)
        return true;
    const std::time_t now = Player::getCurrentTimeT();
    const Stage stage = stageOf(league);
    Node* panel = panelOf(league);
    refreshLeague(league); // a season may have begun or ended since the last second
    if (stage == Stage::Placed) {
        ui::setText(panel, {10000, 10000, 9002}, ui::words("ui.pvp.end.of.season"));
        ui::setText(panel, {10000, 10000, 9003}, daysAndClock(status.end - now));
    }
    if (stage != Stage::OffSeason)
        return true;
    ui::setText(panel, {20000, 9000}, ui::words("ui.pvp.begin.of.next.season"));
    ui::setText(panel, {20000, 9001}, GetTimeString(status.start - now, 3, true, 0));
    // Off season with the start in the past means that the stored season is over. With start 1000
    // and end 2000, false comes from 2000 on; at 900 the countdown is still running and the result
    // is true.
    return status.start > now;
}

// --- Ways on

void PVPEnterLayer::enterLeague(E_PVP_TYPE league)
{
    Node* toast = ui::find(getView(), {20000});
    const LeagueRow& row = leagueRow(league);
    if (isLeagueComing(league))
        return ui::toast(toast, {}, ui::words("ui.comingsoon"));
    if (row.contents != 0 && !check_OpenContents(static_cast<std::uint8_t>(row.contents), 0, toast))
        return;
    // The special league's screen gets no status, so it opens even before the server has told one.
    if (league == PVP3)
        return layouts().openScene(SCENE_PVP_SPECIAL, false, false);
    const ST_PVPStatus& status = statuses_[league - 1u];
    // The struct travels as raw bytes behind a char pointer, not as text; PVPMainLayer::initData()
    // copies it back by size. Until the status is known a press does nothing.
    if (status.league != 0)
        layouts().openScene(SCENE_PVP_MAIN, false, false, reinterpret_cast<const char*>(&status));
}

bool PVPEnterLayer::menuCallback(Node* sender)
{
    Node* toast = ui::find(getView(), {20000});
    switch (sender->tag()) {
    case 2007002:
        layouts().CloseScene(true, 1);
        return true;
    case 2007006:
    case 3007006:
        enterLeague(PVP1);
        return true;
    case 2007007:
    case 3007007:
        enterLeague(PVP2);
        return true;
    case 2007008:
    case 3007008:
        enterLeague(PVP3);
        return true;
    case 2007009:
    case 3007009:
        if (check_OpenContents(CONTENTS_DARK_RUINS, 0, toast))
            layouts().openScene(SCENE_PVP_UNDERGROUND, false, false);
        return true;
    case 4007002:
        // Runs the check with the toast node and opens nothing, whatever the result.
        check_OpenContents(CONTENTS_EVENT_BATTLE, 0, toast);
        return true;
    case 4007004:
        check_OpenContents(CONTENTS_DARK_RUINS, 0, toast);
        return true;
    default:
        return false;
    }
}
