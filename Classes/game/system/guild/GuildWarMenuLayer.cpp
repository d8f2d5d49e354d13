/*
 * Runs the lobby screen of the guild war, whose four views updateUI shows one at a time. Button
 * presses, replies and a one-second timer pick the view. With reload set, the enemy, defence and
 * history views show a spinner and send a request; the reply fills the list and calls updateUI
 * again without reload, so the redraw does not ask twice. Replies pass from updateDataOnTop
 * through three takers, for the war, the decks and the history. All of this hangs on view_,
 * isAtWar_ and status_, which takeStatus sets from the server's answer.
 */
#include "game/system/guild/GuildWarMenuLayer.h"

#include "GameContext.h"
#include "data/Contents.h"
#include "data/PlayerInfoMgr.h"
#include "engine/base/Log.h"
#include "game/system/guild/GuildParts.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

namespace {

constexpr int kBar = 90000; // tabs and stamina
// Indexed by the value of View, so the order must follow that enum: Enemies is 10000, War 20000,
// Defence 30000, History 40000.
constexpr int kPages[] = {10000, 20000, 30000, 40000}; // by View
constexpr int kEnemyTable = 500000;
constexpr int kHistoryTable = 510000;
// The castles' buttons have consecutive tags from here on, and menuCallback subtracts this one to
// get the castle's index.
constexpr int kFirstCastle = 3007002;
// First byte of the one kind of ChatMessage that makes this screen reload; takeWarReply swallows
// the other kinds.
constexpr std::uint8_t kWarDeclaredNotice = 27;

// Minutes are not split into hours: 3725 seconds give "62:05". A time that has already passed
// gives "00:00" and not a negative clock.
std::string clock(std::int64_t seconds)
{
    seconds = std::max<std::int64_t>(seconds, 0);
    return text::format("%02d:%02d", seconds / 60, seconds % 60);
}

}

GuildWarMenuLayer::Phase GuildWarMenuLayer::ST_GuildWarStatusData_Custom::GetGuildWarStatus(std::time_t now) const
{
    // Both ends count as war: at exactly start it is Battle already, and at exactly end it still
    // is. A cleared status has start and end at 0, so that any positive time lies after its end
    // and gives NoWar. The start is widened before the subtraction, which keeps the sum in time_t.
    if (now <= 0 || now < std::time_t{start} - kWarPreparation || now > end)
        return NoWar;
    return now < start ? Preparation : Battle;
}

void GuildWarMenuLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    // The screen has to be built first, since reloadData and updateUI look up their nodes in it.
    // The first drawing uses the still empty data; the two requests bring the decks and the
    // status, and their replies draw again.
    buildScreen(view, menu, "GuildWarMenuUI.xml");
    reloadData();
    updateUI(view_, false);
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET();
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
    every("schedule_guildwar_timer", 1, [this](float) { schedule_guildwar_timer(); });
}

void GuildWarMenuLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // The first entry needs no request here because initMenu sends it. On the way back from
    // another scene the war may have begun or ended, so the status is asked for anew.
    if (returning)
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
}

// --- Views

AbsLayer::Node* GuildWarMenuLayer::panel(int tag) const
{
    return ui::find(getView(), {10000, 10000, tag});
}

void GuildWarMenuLayer::toast(const std::string& text)
{
    ui::toast(getView(), {100000}, text);
}

void GuildWarMenuLayer::toastInPopup(const std::string& text)
{
    ui::toast(popupRoot(), {100000}, text);
}

void GuildWarMenuLayer::reloadData()
{
    // Without a guild the stamina text stays as it was.
    updateTopMenuData(nullptr);
    if (const auto own = guild::own())
        ui::setText(panel(kBar), {9000}, ui::words("ui.guild.war.stamina.count", own->warStamina));
}

void GuildWarMenuLayer::updateUI(View view, bool reload)
{
    // Popups belong to the view they were opened from. A redraw of the same view leaves them open,
    // so a reply that comes in does not close what the player is reading.
    if (view != view_)
        clearPopup();
    // Has to be set before the page is filled: updateWar calls the timer function, which returns
    // at once unless view_ is War.
    view_ = view;
    Node* bar = panel(kBar);
    // The tabs come in pairs, one node for the open view and one for when another is open. During
    // a war the single node 2007003 takes the place of both enemy nodes.
    ui::show(bar, {2007002}, !isAtWar_ && view != Enemies);
    ui::show(bar, {2007008}, !isAtWar_ && view == Enemies);
    ui::show(bar, {2007003}, isAtWar_);
    ui::show(bar, {2007004}, view != Defence);
    ui::show(bar, {2007009}, view == Defence);
    ui::show(bar, {2007005}, view != History);
    ui::show(bar, {2007010}, view == History);
    for (int page = Enemies; page <= History; ++page)
        ui::show(panel(kPages[page]), {}, page == view);
    // War gets no reload flag because its data comes with the status reply and not from a request
    // of its own.
    switch (view) {
    case Enemies:
        return updateEnemies(reload);
    case War:
        return updateWar();
    case Defence:
        return updateDefence(reload);
    case History:
        return updateHistory(reload);
    }
}

void GuildWarMenuLayer::updateEnemies(bool reload)
{
    Node* page = panel(kPages[Enemies]);
    ui::showSpinner(page, {8000}, reload);
    ui::show(page, {kEnemyTable}, !reload);
    if (reload) {
        // Emptied before the request, since the WarEnemies reply appends to the list. Otherwise
        // guilds from the last search would stay among the new ones.
        enemies_.clear();
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_FIND_ENEMY();
        return;
    }
    ui::fillTable(page, {kEnemyTable}, enemies_.size(),
        [this](Node& row, int index) { fillEnemy(row, enemies_[static_cast<std::size_t>(index)]); });
}

void GuildWarMenuLayer::updateWar()
{
    setting_MyDeckGuildWarUseCharacterUniqueNumber();
    Node* page = panel(kPages[War]);
    // Without a valid pair of guilds the emblems and names stay untouched. Side 0, the defender,
    // goes to node 10000 and side 1 to node 20000.
    if (status_.key().isValid())
        for (int side = 0; side < 2; ++side) {
            Node* guild = ui::find(page, {(side + 1) * 10000});
            guild::showEmblem(guild, status_.guilds[side].emblems);
            ui::setText(guild, {9000}, status_.guilds[side].name);
        }
    // Fills in the clock at once instead of leaving it blank until the next tick. With no war
    // running the call is left out, and the next tick moves the screen on to Defence.
    if (status_.GetGuildWarStatus(Player::getCurrentTimeT()) != NoWar)
        schedule_guildwar_timer();
}

void GuildWarMenuLayer::updateDefence(bool reload)
{
    Node* page = panel(kPages[Defence]);
    ui::show(page, {10000}, !reload);
    ui::showSpinner(page, {8000}, reload);
    // decks_ is not emptied here; WarDecksBegin does that when the answer arrives, and WarDecksEnd
    // draws the castles.
    if (reload)
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET();
    for (int castle = 0; castle < kWarCastles; ++castle)
        fillCastle(ui::find(page, {10000, (castle + 1) * 10000}), castle);
}

void GuildWarMenuLayer::updateHistory(bool reload)
{
    Node* page = panel(kPages[History]);
    ui::showSpinner(page, {8000}, reload);
    ui::show(page, {kHistoryTable}, !reload);
    if (reload) {
        history_.clear();
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_HISTORY_BASIC();
    }
    ui::fillTable(page, {kHistoryTable}, history_.size(), [this](Node& row, int index) {
        const ST_GuildWar_History_Basic& result = history_[static_cast<std::size_t>(index)];
        const war::Outcome own = war::outcomeOf(result);
        guild::showEmblem(ui::find(&row, {10000}), result.opponentEmblems);
        ui::setText(&row, {9000}, std::to_string(result.opponentLevel));
        war::showLine(&row, {9001}, "ui.guildname", result.opponentName);
        war::showLine(&row, {9002}, "ui.guild.membercount3",
            text::format("%d/%d", int{result.opponentMembers}, kGuildMemberLimit));
        war::showLine(&row, {9003}, own.isLost ? "ui.guild.war.lose.guildpoint" : "ui.guild.war.win.guildpoint",
            std::to_string(own.isLost ? result.lostPoints : result.wonPoints));
        // The age is at least one second, so a war that ended just now, or slightly ahead of the
        // local clock, does not show zero or a negative time.
        ui::setText(&row, {9004},
            GetTimeString(std::max<std::time_t>(Player::getCurrentTimeT() - result.time, 1), 2, false, 0) + " "
                + ui::localized("ui.time.before"));
        ui::setPicture(&row, {8001},
            own.isLost ? "Kelda/ko/image/mask/guildwar_plag_lose.png" : "Kelda/ko/image/mask/guildwar_plag_win.png");
        ui::setPicture(&row, {8002},
            own.isDefender ? "Kelda/ko/image/mask/txt_defense.png" : "Kelda/ko/image/mask/txt_offense.png");
    });
}

// Runs each second and also straight from updateWar. It keeps the countdown going and notices by
// itself that the war is over, without waiting for a reply.
void GuildWarMenuLayer::schedule_guildwar_timer()
{
    if (view_ != War)
        return;
    const std::time_t now = Player::getCurrentTimeT();
    const Phase phase = status_.GetGuildWarStatus(now);
    if (phase == NoWar || !isAtWar_) {
        // Cleared before updateUI, which picks the tabs by it. The switch to Defence also ends the
        // work of later ticks, as they return on the check of view_.
        isAtWar_ = false;
        return updateUI(Defence, false);
    }
    Node* page = panel(kPages[War]);
    const bool isPreparing = phase == Preparation;
    ui::setText(
        page, {9000}, ui::localized(isPreparing ? "ui.guild.war.start.prepare" : "ui.guild.war.start.lefttime"));
    // Counts down to the start during Preparation and to the end during Battle. With start 1000
    // and end 4600, a preparing guild sees "01:00" at 940, and at 1000 the clock turns to "60:00".
    ui::setText(page, {9001}, clock((isPreparing ? status_.start : status_.end) - now));
    // The two buttons exclude each other: before the start heroes can be set up for later, and
    // from the start on the war can be entered.
    ui::show(page, {5007003}, isPreparing);
    ui::show(page, {5007004}, !isPreparing);
}

// --- Buttons

bool GuildWarMenuLayer::menuCallback(Node* sender)
{
    // A player who has lost his guild while the screen was open is sent to the main scene,
    // whichever button he presses.
    if (!player()->isGuildMember()) {
        layouts().GoMainScene();
        return true;
    }
    const int tag = sender->tag();
    const int row = ui::rowOf(sender);
    switch (tag) {
    case 2007002:
    case 2007008:
        pressEnemies();
        return true;
    case 2007003:
        updateUI(isAtWar_ ? War : Enemies, false);
        return true;
    case 2007004:
    case 2007009:
        pressDefence();
        return true;
    case 2007005:
    case 2007010:
        updateUI(History, true);
        return true;
    case 2007006:
        layouts().openScene(SCENE_GACHA, true, false, "guildwar");
        return true;
    case 2007007:
        pressStamina();
        return true;
    case 2007011:
        showRules();
        return true;
    case 4007002:
        showGuildWarEnemyDetailPopup(row);
        return true;
    case 5007002:
        showGuildWarBuyBuffPopup();
        return true;
    case 5007003:
        showGuildWarUseCharacterSettingPopup(HeroChoice::Setting);
        return true;
    case 5007004:
        // The battlefield does not open here. That is up to enterWar, once WarLoaded has come in.
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_DETAIL(status_.key());
        return true;
    case 6007002:
        if (row >= 0 && row < static_cast<int>(history_.size())) {
            // A copy, because history_ can be emptied by a reload before the detail arrives, and
            // both the scores and the popup need this entry then.
            openedHistory_ = history_[static_cast<std::size_t>(row)];
            hub().ZYRPlayer_PACKET_REQ_GUILDWAR_HISTORY_DETAIL(openedHistory_.war);
        }
        return true;
    default:
        // Tag 3007004 gives castle 2. Tags outside the range of castles return false, which tells
        // the caller that the press was not handled here.
        if (tag < kFirstCastle || tag >= kFirstCastle + kWarCastles)
            return false;
        showGuildWarDefenseDeckInfoPopup(tag - kFirstCastle);
        return true;
    }
}

void GuildWarMenuLayer::pressEnemies()
{
    // The war may have begun after the tabs were drawn, so the state is checked again at the
    // press. Plain members are turned away before any search for enemies is sent.
    if (isAtWar_) {
        toast(ui::words("ui.guild.war.menu.click.err"));
        return updateUI(War, true);
    }
    if (player()->guild.position == GUILD_MEMBER)
        return toast(ui::words("ui.guild.reinforcement.positionErr2"));
    updateUI(Enemies, true);
}

void GuildWarMenuLayer::pressDefence()
{
    if (isAtWar_) {
        toast(ui::words("ui.guild.war.menu.click.err"));
        return updateUI(War, true);
    }
    updateUI(Defence, areDecksKnown_);
}

// Two passes: the first sets the texts and adds up the heights, the second places the labels,
// since the positions count from the top of a total that is known only at the end.
void GuildWarMenuLayer::showRules()
{
    constexpr int lines = 20;
    constexpr float gap = 10;
    constexpr float width = 670;
    pushPopup("GuildWarRulePopup.xml");
    auto* scroll = ui::find<engine::ScrollPanel>(popupRoot(), {20000});
    Node* inner = ui::find(scroll, {10000});
    Node* list = ui::find(inner, {10000});
    if (!ENGINE_ASSERT(inner && list))
        return;
    const PlayerInfoMgr* levels = player()->GetPlayerInfoMgr();
    std::vector<Node*> labels;
    float height = 0;
    for (int line = 0; line < lines; ++line) {
        const std::string key = text::format("ui.guild.war.rule.%d", line + 1);
        Node* label = ui::find(list, {9000 + line});
        // Two rules carry a number: the first one the level that opens the guild war, the sixth
        // one the server's hour 5 turned into the hour on the device.
        const std::string words = line == 0
            ? ui::words(key, levels ? int{levels->Get_OpenLevel_ByContentsType(CONTENTS_GUILD_WAR)} : 0)
            : line == 5 ? ui::words(key, CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(5, nullptr))
                        : ui::localized(key);
        ui::show(label, {}, !words.empty());
        if (!label || words.empty())
            continue; // there are fewer rules than lines
        ui::setText(label, {}, words);
        labels.push_back(label);
        height += label->height() + gap;
    }
    // Stretched to at least the visible height, so that a short text begins at the top of the
    // panel and not at the bottom.
    height = std::max(height, scroll->viewSize().height);
    inner->setContentSize({width, height});
    scroll->setInnerSize({width, height});
    list->setPosition({0, 0});
    // Y grows upwards and a label is placed by its middle. Labels of 40 and 20 with gaps of 10
    // make a height of 80: the first one lands at 60, the second at 20.
    for (float top = height; Node * label : labels) {
        label->setY(top - label->height() / 2);
        top -= label->height() + gap;
    }
}

// --- Replies

void GuildWarMenuLayer::updateDataOnTop(const Packet* packet)
{
    // Without a packet there is nothing to read, so the call just refreshes what is shown.
    // Otherwise the takers are asked in turn until one returns true for the id; what none of them
    // claims goes to the top menu.
    if (!packet)
        return reloadData();
    const PacketReader in = packet->payloadReader();
    if (!takeWarReply(in, packet->id) && !takeDeckReply(in, packet->id) && !takeHistoryReply(in, packet->id))
        updateTopMenuData(packet);
}

bool GuildWarMenuLayer::takeWarReply(const PacketReader& in, std::uint16_t id)
{
    // Read before the id is looked at, so it means a result only for the replies that use it:
    // WarEntered, WarDeclared and WarBuffBought.
    const int result = in.i32(0);
    switch (id) {
    case reply::DataLoaded: // the war comes apart from the player's data
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET();
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
        return true;
    case reply::WarStatus:
        takeStatus(in);
        return true;
    case reply::WarEntered:
        if (result == 0 || result == 2)
            toast(ui::words(result == 0 ? "ui.guild.war.enter.err" : "ui.guild.war.enter.err.newbie"));
        return true;
    case reply::WarLoaded:
        enterWar();
        return true;
    case reply::WarHeroesChosenNotice:
        // The notice names the player whose heroes were set; one about somebody else must not pull
        // this player into the battlefield.
        if (in.i64(0) == player()->profile.uniqueNumber)
            openBattlefield();
        return true;
    case reply::WarEnemies:
        for (ST_GuildWar_GuildData_Basic enemy : in.records<ST_GuildWar_GuildData_Basic>(4, 5, 255)) {
            // Who presses twice is answered twice.
            if (std::none_of(enemies_.begin(), enemies_.end(),
                    [&](const auto& known) { return known.uniqueNumber == enemy.uniqueNumber; }))
                enemies_.push_back(enemy);
        }
        // The player may have left the view meanwhile. Then the guilds are kept but nothing is
        // drawn, which would throw him back to Enemies.
        if (view_ == Enemies)
            updateUI(Enemies, false);
        return true;
    case reply::WarDeclared:
        onDeclared(result);
        return true;
    case reply::WarStaminaBought:
        reloadData();
        return true;
    case reply::WarBuffBought:
        if (result == 1)
            onBuffBought(in.u8(4));
        return true;
    case reply::ChatMessage:
        if (in.u8(0) != kWarDeclaredNotice)
            return true;
        [[fallthrough]];
    case reply::GuildLoaded:
        reloadData();
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
        return true;
    default:
        return false;
    }
}

// Byte 0 is the state, the guilds' records of 100 bytes each start at 1 and 101, the times are at
// 201 and 205, and the buffs of types 1 to 4 are at 210 to 213.
void GuildWarMenuLayer::takeStatus(const PacketReader& in)
{
    const int start = in.i32(201);
    const int end = in.i32(205);
    // Reset first, so that without both times no guild of an earlier war remains and
    // GetGuildWarStatus answers NoWar.
    status_ = {};
    if (start > 0 && end > 0) {
        status_.guilds[0] = in.at<ST_GuildWar_GuildData_Basic>(1);
        status_.guilds[1] = in.at<ST_GuildWar_GuildData_Basic>(101);
        status_.start = start;
        status_.end = end;
    }
    for (std::size_t type = 1; type < boughtBuffs_.size(); ++type)
        boughtBuffs_[type] = in.u8(209 + type) != 0;
    isAtWar_ = in.u8(0) == 1;
    // A running war takes the player out of Enemies and Defence, but leaves History open. In the
    // other cases the open view loads its data again.
    if (isAtWar_ && (view_ == Enemies || view_ == Defence))
        updateUI(War, false);
    else
        updateUI(view_, true);
    reloadData();
}

void GuildWarMenuLayer::onDeclared(int result)
{
    if (result == 1) {
        reloadData();
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
    }
    // Each refusal has its own text, chosen by number: result 2 shows
    // "ui.guild.war.start.click.err.2".
    toast(ui::words(text::format("ui.guild.war.start.click.err.%d", result)));
    constexpr int atWar = 3;
    if (result == atWar)
        return updateUI(War, false);
    hub().ZYRPlayer_PACKET_REQ_GUILD_DATA();
    updateUI(Enemies, true);
}

// All of the war is there. Who has chosen his heroes goes straight to the battlefield.
void GuildWarMenuLayer::enterWar()
{
    const CGuildWarCommon* war = player()->GetGuildMgr()->GetGuildWarCommon(hub().GetGuildWarKey());
    // Null when the war is not there or the player has no entry in it; both count as heroes not
    // chosen yet.
    const ST_GuildWar_Player* own = war ? war->GetGuildWar_Player(player()->profile.uniqueNumber) : nullptr;
    if (own && own->isCharactersSet)
        openBattlefield();
    else if (is_Saved_CurGuildWarUseDeck())
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_USECHARACTER_SETTING(war::filledUp<kWarHeroes>(warHeroes_));
    else
        showGuildWarUseCharacterSettingPopup(HeroChoice::Entry);
}

void GuildWarMenuLayer::openBattlefield()
{
    // The last argument is no text here but the address of status_, cast to fit the parameter. It
    // points into this layer, so it is valid only as long as the layer lives, and it shows
    // whatever takeStatus last wrote.
    layouts().openScene(SCENE_GUILD_WAR, true, false, reinterpret_cast<const char*>(&status_));
}

// Both the list and the detail come as a begin, any number of parts and an end. The begin empties
// the store, the parts add to it, and drawing waits for the end.
bool GuildWarMenuLayer::takeHistoryReply(const PacketReader& in, std::uint16_t id)
{
    switch (id) {
    case reply::WarHistoryBegin:
        history_.clear();
        return true;
    case reply::WarHistory:
        for (const ST_GuildWar_History_Basic& result : in.records<ST_GuildWar_History_Basic>(0, 1, 255))
            history_.push_back(result);
        return true;
    case reply::WarHistoryEnd:
        if (view_ == History)
            updateUI(History, false);
        return true;
    case reply::WarHistoryDetailBegin:
        scores_ = {};
        return true;
    case reply::WarHistoryDetail:
        scores_.add(openedHistory_, in.records<ST_GuildWar_History_Detail>(0, 1, 255));
        return true;
    case reply::WarHistoryDetailEnd:
        // A second press on the row brings a second answer; the check keeps it from stacking the
        // same popup twice.
        if (view_ == History && !isTopPopup("GuildWarHistoryDetailPopup.xml"))
            war::showGuildWarHistoryDetailPopup(*this, openedHistory_, scores_);
        return true;
    default:
        return false;
    }
}
