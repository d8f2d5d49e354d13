/*
 * Runs the screen of one guild raid: the boss with its life bars, the state of the raid, the
 * member now fighting, the drops and the damage ranking. initData picks the spot and must come
 * before initMenu, which builds the screen and draws it through reloadData. Buttons send requests,
 * and their replies reach updateDataOnTop, which mostly redraws everything from the guild
 * manager's data instead of patching single parts. Much of the code uses map() unchecked, so entry
 * points test it first. voice_ holds the sound now playing, and below 0 it lets the next refresh
 * make the boss speak.
 */
#include "game/system/guild/GuildRaidLayer.h"

#include "GameContext.h"
#include "data/BattleKinds.h"
#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/base/Random.h"
#include "engine/storage/Files.h"
#include "game/system/adventure/TeamEntry.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <cmath>

namespace {

constexpr int kDropTable = 500000;
constexpr int kBuffBox = 120000;
constexpr int kStage = 110000;
constexpr int kBubble = 50000;
constexpr int kFirstBuff = 3007002;
constexpr int kTalkButton = 2007007;
// Three days, counted from the raid's openTime.
constexpr int kQuickReward = 259200; // seconds; who is slower gets less
constexpr int kEntryWait = 59; // seconds in which a member may still choose his team
constexpr int kLastPhase = 5;
constexpr int kMostLines = 10;
constexpr std::uint8_t kCheaperWaking = 27; // event; its value divides the prices
constexpr const char* kFigure = "animation";

// Never below 1, so dividing a price by it cannot fail, and without the event prices stay as they
// are.
int costDivisor()
{
    const CEventMgr* events = AbsLayer::player()->getEventMgr();
    if (!events || !events->IsExistEventStatus(kCheaperWaking, Player::getCurrentTimeT()))
        return 1;
    return std::max(events->GetEventSatusParam(kCheaperWaking), 1);
}

}

// Expects the table index as text, as the raid map passes it, not a spotID. If the lookup fails,
// spot_ is left as it was.
void GuildRaidLayer::initData(const char* index)
{
    const CGuildRaidInfoMgr* table = player()->GetGuildRaidInfoMgr();
    const ST_GuildRaidSpotInfo* spot = table && index ? table->GetGuildRaidSpotInfo(std::atoi(index)) : nullptr;
    if (spot)
        spot_ = *spot;
}

void GuildRaidLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "GuildRaidUI.xml");
    // Without a raid map nothing below can work, and the timer for the buffs is not started
    // either.
    if (!map())
        return;
    const int bossId = map()->getBossEnemyCharacterID();
    ui::setPicture(panel(), {8001}, text::format("Kelda/image/bg_guild_raid%d.jpg", spot_.spotID));
    ui::setPicture(panel(), {10000, 8000}, text::format("Kelda/ko/image/name/t_a%d.png", bossId));
    // Spots with a stage of their own in the layout get an animated figure; the others get a still
    // picture of the boss.
    if (Node* stage = ui::find(panel(), {kStage, 8000 + spot_.spotID})) {
        const std::string name = text::format("char%03dwait", bossId);
        const std::string file = "a/" + name + ".csb";
        // Loading is tried only when the armature is not yet known and its file exists. If it
        // fails, the stage simply stays empty and showBoss finds no figure.
        if (engine::armatures().has(name) || (engine::files().exists(file) && engine::armatures().load(file)))
            if (const auto figure = engine::Armature::create(name)) {
                figure->play("wait");
                // The name is how showBoss finds the figure again to change its motion.
                stage->add(figure, 0, kFigure);
            }
    } else {
        ui::setPicture(panel(), {8000}, text::format("Kelda/image/character/illust_char%03d.png", bossId));
    }

    auto* scroll = ui::find<engine::ScrollPanel>(panel(), {40000, 10000});
    Node* inner = ui::find(scroll, {10000});
    if (Node* story = ui::find(inner, {9000})) {
        ui::setText(story, {}, ui::localized(map()->getEngScriptName()));
        const engine::Size window = scroll->viewSize();
        // The inner panel is at least as high as the window, so a short story still begins at the
        // top: a text of 100 in a window of 300 gives y = 300 - 50 = 250. A text of 500 makes the
        // panel 500 high and scrolls.
        const float height = std::max(story->height(), window.height);
        inner->setContentSize({window.width, height});
        scroll->setInnerSize({window.width, height});
        story->setY(height - story->height() / 2);
    }
    every("schedule_BuffBox", 0, [this](float) { schedule_BuffBox(); });
    reloadData();
}

// From a battle, or from the team.
void GuildRaidLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // On the first entry initMenu has already drawn the screen; only a return needs fresh data.
    if (returning)
        reloadData();
}

void GuildRaidLayer::onSceneClose(bool opensNormalScene)
{
    AbsLayer::onSceneClose(opensNormalScene);
    // The voice would otherwise go on over the next scene.
    stopVoice();
}

// --- What the tables and the guild know

AbsLayer::Node* GuildRaidLayer::panel() const
{
    return ui::find(getView(), {10000, 10000});
}

void GuildRaidLayer::toast(const std::string& text)
{
    ui::toast(getView(), {10000, 100000}, text);
}

// Null without the table, for a spotID of 0 or less, or when no raid map belongs to the spot.
// boss(), entriesLeft() and the drawing functions rely on a caller having checked this.
const CRaidMapInfo* GuildRaidLayer::map() const
{
    const auto* maps = player()->GetMapInfoMgr();
    return maps && spot_.spotID > 0 ? maps->findRaidMapInfoBySpotID(spot_.spotID) : nullptr;
}

// Null while the guild has no record of this raid. Callers fetch it anew rather than keep it,
// since replies may change the guild's data.
const ST_GuildRaidStatus* GuildRaidLayer::status() const
{
    return player()->GetGuildMgr()->Get_Guild_Raid_Status_BySpotID(player()->guild.uniqueNumber, spot_.spotID);
}

// Works out phase, number of lines and the filled part of the top line from the life left. Needs
// map().
GuildRaidLayer::BossState GuildRaidLayer::boss() const
{
    const std::int64_t whole = map()->getRaidBossLife();
    BossState boss;
    // A raid without a status shows a boss with full life, and a recorded life above the map's
    // maximum is cut down to it.
    boss.life = status() ? std::min(std::int64_t{status()->bossLife}, whole) : whole;
    std::uint8_t phase = 0;
    std::uint8_t lines = 0;
    map()->CalPhase(boss.life, phase, lines);
    // Phases count from 1; anything outside 1 to 5 is taken as the last, which keeps the phase
    // picture and the lookup below within range.
    boss.phase = phase >= 1 && phase <= kLastPhase ? phase : kLastPhase;
    boss.lines = std::min<int>(lines, kMostLines);
    const CPhaseInfo* info = map()->getPhaseInfo(boss.phase - 1);
    if (info && info->getLifeline() > 0 && !boss.isDead()) {
        // With 2500 life, a phase minimum of 1000 and 600 to a line, 1500 % 600 leaves 300, so the
        // top line is half full. A remainder of 0 means a line not yet touched, which is drawn
        // full rather than empty.
        const std::int64_t rest = (boss.life - info->getMinLife()) % info->getLifeline();
        const bool isWhole = rest < 1 || lines > kMostLines; // ten lines leave a little of the life over
        boss.lineLeft = isWhole ? 1 : static_cast<double>(rest) / static_cast<double>(info->getLifeline());
    }
    return boss;
}

// The day's allowance less today's clears of this map. Needs map().
int GuildRaidLayer::entriesLeft() const
{
    return map()->getUsableCountPerDay()
        - player()->mapProgress().GetTodayClearCountFromMapUniqueNumber(map()->getId());
}

// --- Refresh

void GuildRaidLayer::reloadData()
{
    updateTopMenuData(nullptr);
    if (!map())
        return;
    // One snapshot serves both the bars and the state box, so the two cannot disagree.
    const BossState state = boss();
    showBoss(state);
    ui::setText(panel(), {20000, 9000}, ui::words("ui.guild.raid.left.play.count", entriesLeft()));
    // The button for buying another entry appears once today's entries are used up; its tap leads
    // to askForEntry.
    ui::show(panel(), {20000, 2007008}, entriesLeft() == 0);
    showState(state);
    showFighter();
    const std::vector<int> items = drops();
    // The filler keeps its own copy of the items, as the local list is gone once this function
    // returns.
    ui::refillTable(panel(), {60000, kDropTable}, items.size(), [this, items](Node& row, int index) {
        const int item = items[static_cast<std::size_t>(index)];
        const std::size_t waiting = queueFor(item).size();
        ui::showItem(ui::find(&row, {10000}), item);
        // The number of members queued for the item; an empty text clears what a reused row showed
        // before.
        ui::setText(&row, {9000}, waiting > 0 ? std::to_string(waiting) : "");
        ui::show(&row, {8000}, item == reservedItem());
    });
    updateGuildRaidRewardOrderPopup(false);
}

void GuildRaidLayer::showBoss(const BossState& state)
{
    Node* bars = ui::find(panel(), {90000});
    const auto bar = [](int line) {
        return line > 0 ? text::format("Kelda/image/lua/raidHP%d.png", line) : std::string("zeropoint.png");
    };
    // The top picture belongs to the current line and the one behind it to the next, so the next
    // colour shows through as the bar shrinks. On the last line, and at 0, the picture behind is
    // the blank one.
    ui::setPicture(bars, {10000, 8000}, bar(state.lines));
    ui::setBar(bars, {10000, 8000}, state.lineLeft, 1);
    ui::setPicture(bars, {10000, 8001}, bar(state.lines - 1));
    ui::setPicture(bars, {8005}, text::format("Kelda/ko/image/mask/txt_guild_raid_phase%d.png", state.phase));
    ui::setText(bars, {9000}, text::format("x%d", state.lines));

    Node* stage = ui::find(panel(), {kStage, 8000 + spot_.spotID});
    auto* figure = stage ? dynamic_cast<engine::Armature*>(stage->childNamed(kFigure)) : nullptr;
    const std::string motion = state.isDead() ? "die" : "wait";
    // A figure that has finished its fall has no current motion. Without this test each refresh
    // would make the dead boss fall again.
    const bool hasFallen = figure && figure->currentMotion().empty(); // the fall has been played to its end
    if (figure && figure->currentMotion() != motion && !(state.isDead() && hasFallen))
        figure->play(motion);
    // Each phase has its own speaker: boss 100 in phase 3 talks as 102. A dead boss uses the
    // number one higher, so 105 when the phase is 5.
    lineCharacter_ = map()->getBossEnemyCharacterID() + state.phase - (state.isDead() ? 0 : 1);
    // A voice already started is not interrupted by a refresh, which may come with any member's
    // action.
    if (voice_ < 0)
        speak();
}

void GuildRaidLayer::showState(const BossState& state)
{
    Node* box = ui::find(panel(), {30000});
    const ST_GuildRaidStatus* raid = status();
    // A raid is over when it is marked cleared or when the boss has no life left, whichever the
    // data shows first.
    const bool isOver = raid && (raid->state == RAID_CLEARED || state.isDead());
    const bool isOpen = raid && !isOver && raid->state != 0;
    ui::setPicture(box, {10000, 8001},
        isOver       ? "Kelda/ko/image/mask/txt_guildraid_end.png"
            : isOpen ? "Kelda/ko/image/mask/txt_guildraid_ing.png"
                     : "Kelda/ko/image/mask/txt_guildraid_not.png");
    ui::show(panel(), {kBuffBox}, isOpen);
    // This button wakes the boss again, so it needs a raid that has been opened before.
    ui::show(box, {2007002}, isOver || isOpen);

    const std::time_t now = Player::getCurrentTimeT();
    // Without a raid the whole period is shown, as now cancels out. One opened 100000 seconds ago
    // has 159200 left; after 259200 the value turns negative.
    const std::time_t left = (raid ? std::time_t{raid->openTime} : now) + kQuickReward - now;
    // A raid that is over counts as late too, so it shows the lower line of conditions and
    // after7DaysReward.
    const bool isLate = isOver || left < 0;
    ui::setText(
        box, {9000}, ui::localized(isLate ? "ui.guild.raid.clear.condition2" : "ui.guild.raid.clear.condition"));
    // A finished raid shows the full period instead of a countdown, and one that has run past it
    // shows no time.
    if (isOver || left >= 0)
        ui::setText(box, {9001}, GetTimeString(isOver ? kQuickReward : left, 3, false, 0));
    else
        ui::setText(box, {9001}, "");
    ui::setText(box, {9002}, std::to_string(isLate ? spot_.after7DaysReward : spot_.clearBasicReward));
}

void GuildRaidLayer::showFighter()
{
    const ST_GuildRaidStatus* raid = status();
    Node* box = ui::find(panel(), {70000});
    // The box is hidden when nobody holds the raid, so the name of the last fighter does not stay
    // behind.
    ui::show(box, {}, raid && raid->holder.isValid());
    if (!raid || !raid->holder.isValid())
        return;
    ui::showPlayer(box, raid->holder, {8000, 8001, 9002, 9000});
    ui::setText(box, {9001}, ui::localized("ui.guild.raid.play.now"));
}

void GuildRaidLayer::schedule_BuffBox()
{
    constexpr engine::Color3 dark{60, 60, 60};
    Node* box = ui::find(panel(), {kBuffBox});
    const CGuildRaidInfoMgr* table = player()->GetGuildRaidInfoMgr();
    for (int type = 0; table && type < table->GetGuildRaidBuffInfoSize(); ++type) {
        const std::time_t end =
            player()->GetGuildMgr()->Get_Guild_Raid_Buff_EndDateTime(player()->guild.uniqueNumber, spot_.spotID, type);
        // Recomputed from the end time on each run rather than counted down, so a late or skipped
        // run does not make it drift.
        const std::int64_t left = end - Player::getCurrentTimeT();
        ui::setColor(box, {8009 + type}, left < 1 ? dark : ui::kWhite);
        // Minutes are not split into hours: 125 seconds read 02:05 and 4500 read 75:00.
        ui::setText(box, {9000 + type},
            left < 1 ? ui::localized("ui.setting.not.have") : text::format("%02d:%02d", left / 60, left % 60));
    }
}

// --- The boss talks

void GuildRaidLayer::speak()
{
    const std::string key = text::format("raid_boss_outside_ment.%d.%d", lineCharacter_, engine::random31() % 3 + 1);
    ui::setText(panel(), {kBubble, 9000}, ui::localized(key));
    // Stops all sound effects, not just the boss's last words.
    sounds().stopAllEffects();
    voice_ = sounds().playEffect("s/voice/raid/" + key + ".mp3");
}

void GuildRaidLayer::letBossTalk()
{
    stopVoice();
    speak();
    if (Node* words = ui::find(panel(), {kBubble, 9000})) {
        // A fade still running from an earlier tap would fight with the new one over the opacity.
        words->stopAll();
        words->setOpacity(0);
        words->run(engine::sequence({engine::wait(0.2f), engine::fadeIn(0.2f)}));
    }
    if (Node* bubble = ui::find(panel(), {kBubble})) {
        const auto step = [](float y) { return engine::easeExpIn(engine::moveBy(0.08f, {0, y})); };
        bubble->stopAll();
        // The steps are relative, so a shake cut off halfway would leave the bubble shifted, and
        // the shift would add up over several taps.
        bubble->setPosition(0, 0);
        bubble->run(engine::sequence({step(2), step(-2), step(2), step(-2)}));
    }
    if (Node* button = ui::find(panel(), {kTalkButton})) {
        // Hidden for a second, which keeps quick taps from restarting the speech.
        button->setVisible(false);
        button->run(engine::sequence({engine::wait(1), engine::show()}));
    }
}

void GuildRaidLayer::stopVoice()
{
    // The handle is reset while it is handed over, so a second call does nothing, and the next
    // refresh is free to speak again.
    if (voice_ >= 0)
        sounds().stopEffect(std::exchange(voice_, -1));
}

// --- Buttons

bool GuildRaidLayer::menuCallback(Node* sender)
{
    // The player may have lost his guild while this screen was open; any tap then leads back to
    // the main scene.
    if (!player()->isGuildMember()) {
        layouts().GoMainScene();
        return true;
    }
    const int tag = sender->tag();
    // The handlers below use map() without checking it, so this has to come before the switch.
    if (!map())
        return false;
    const bool isMember = player()->guild.position == GUILD_MEMBER;
    switch (tag) {
    case 2007002:
        // Always waking again: showState offers this button only for a raid that is open or over.
        isMember ? toast(ui::words("ui.guild.reinforcement.positionErr2")) : askToWake(true);
        return true;
    case 2007003:
        enter();
        return true;
    case 2007004:
        hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_DAMAGE_RANK_LIST(spot_.spotID);
        return true;
    case 2007005:
        showGuildRaidRewardOrderPopup();
        return true;
    case 2007006:
        showGuildRaidAttackInfoPopup();
        return true;
    case kTalkButton:
        letBossTalk();
        return true;
    case 2007008:
        askForEntry();
        return true;
    default:
        // Buff buttons lie in one run, and their distance from the first is the buff type.
        if (tag < kFirstBuff || tag >= kFirstBuff + kRaidBuffTypes)
            return false;
        showGuildRaidBuffPopup(tag - kFirstBuff);
        return true;
    }
}

// Checks run from the raid to the player, and the first that applies decides: never woken, held by
// another member, no entries left, boss dead. Only then is a place asked for.
void GuildRaidLayer::enter()
{
    const ST_GuildRaidStatus* raid = status();
    const bool isMember = player()->guild.position == GUILD_MEMBER;
    if (!raid)
        return isMember ? toast(ui::words("ui.guild.reinforcement.positionErr2")) : askToWake(false);
    const bool isOwn = raid->holder.uniqueNumber == player()->profile.uniqueNumber;
    if (raid->holder.isValid() && !isOwn)
        return toast(ui::words("ui.guild.raid.enter.member.err", raid->holder.nickName));
    if (entriesLeft() <= 0)
        return askForEntry();
    if (boss().isDead())
        return isMember ? toast(ui::words("ui.guild.raid.enter.complete.err")) : askToWake(true);
    // A hold of one's own lasts 59 seconds: begun at 1000, it still opens the team screen directly
    // at 1059. From 1060 on it has to be requested again.
    if (isOwn && std::time_t{raid->waitStartTime} + kEntryWait >= Player::getCurrentTimeT())
        return openTeamSelection();
    // The team screen is not opened here but in updateDataOnTop, once the reply grants the hold.
    hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER_WAIT(spot_.spotID);
}

// Needs map(). Passes this layer as the caller.
void GuildRaidLayer::openTeamSelection()
{
    stopVoice();
    openTeamScreen({.kind = BATTLE_GUILD_RAID,
        .caller = this,
        .mapFile = spot_.fileName,
        .place = spot_.spotID,
        .mapId = map()->getId(),
        .bossHero = map()->getBossEnemyCharacterID()});
}

void GuildRaidLayer::askToWake(bool again)
{
    const auto own = guild::own();
    if (!own)
        return;
    // Integer division, so a price of 500 with a divisor of 3 becomes 166. Waking again has its
    // own price.
    const int price = (again ? spot_.initGuildpoint : spot_.openGuildPoint) / costDivisor();
    pushMessage("PopupOkCancel.xml", again ? "Guild_Raid_Spot_Init.xml" : "Guild_Raid_Spot_Open.xml",
        ui::words(again ? "ui.guild.raid.spot.init" : "ui.guild.raid.spot.open", price,
            ui::localized(map()->getEngName()), int{own->guildPoint}));
    // The confirmed price is the one shown, even if the event begins or ends while the question is
    // open.
    onPopup(ui::kPopupOk, [this, price] { wake(price); });
}

// War and points are checked on confirmation, with fresh guild data, because both may have changed
// since the question was put.
void GuildRaidLayer::wake(int price)
{
    const auto own = guild::own();
    if (guild::isAtWar())
        toast(ui::words("ui.guild.war.menu.click.err"));
    else if (own && own->guildPoint >= price)
        hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_OPEN(spot_.spotID);
    else
        toast(ui::words(text::format("ui.need.point.type.%d", 50), price));
}

void GuildRaidLayer::askForEntry()
{
    // Filled in by the next call through its reference parameter.
    int price = 0;
    player()->CanGuildRaidMapTodayClearCountAddition(map()->getId(), price);
    pushMessage("PopupOkCancel.xml", "PopupClearCount_add.xml",
        ui::words("ui.battle.ask.add", price, player()->GetGuildRaidMapTodayInitCount(map()->getId())));
    onPopup(ui::kPopupOk, [this, price] {
        // The request goes out only if canPayOrOffer agrees to the price.
        if (canPayOrOffer({POINT_CRYSTAL, price, 0}))
            hub().ZYRPlayer_PACKET_REQ_MAP_GUILDRAIDMAP_TODAYCLEARCOUNT_ADDITION(map()->getId());
    });
}

// --- Replies

bool GuildRaidLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // When one of these replies is awaited, the outcome is uncertain, so the player's data is
    // loaded again instead of repeating the request, which might pay twice. The load's own reply
    // then asks for the guild's raids, and their arrival redraws the screen.
    constexpr std::uint16_t dataLoad = 9;
    for (const int id : {int{dataLoad}, int{reply::RaidMapExtended}, int{reply::RaidOrdered},
             int{reply::RaidSpotOpened}, int{reply::RaidWaiting}, int{reply::RaidRankingEnd}})
        if (awaitedReply == id) {
            hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
            return true;
        }
    return false;
}

void GuildRaidLayer::updateDataOnTop(const Packet* packet)
{
    // A missing packet gives an empty reader and counts as id 0, which means a plain refresh.
    const PacketReader in = packet ? packet->payloadReader() : PacketReader();
    const int result = in.i32(0);
    switch (packet ? packet->id : 0) {
    case 0:
    case reply::RaidMapExtended:
    case reply::RaidMemberOrdered:
    case reply::RaidMemberWaits:
    case reply::RaidMemberEnded:
    case reply::RaidMembersOrdered:
    case reply::RaidMemberOpenedSpot:
    case reply::RaidSpotsLoaded:
        return reloadData();
    case reply::DataLoaded: // after a lost reply; the guild's raids come apart from the player's data
        return hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST();
    case reply::RaidOrdered:
        return in.u8(0) != 0 ? reloadData() : void();
    case reply::RaidSpotOpened:
        // Any result but 1 is part of the text key: result 3 shows ui.guild.raid.spot.init.err3.
        if (result != 1)
            return toast(ui::words(text::format("ui.guild.raid.spot.init.err%d", result)));
        voice_ = -1; // the boss has something new to say
        return reloadData();
    case reply::RaidWaiting:
        // The map is checked here because openTeamSelection uses it unchecked.
        return result == 1 && map() ? openTeamSelection() : void();
    // The ranking comes in pieces: this reply empties the list, each following one appends to it,
    // and the end reply shows it. Without the clearing, a second request would add to the old
    // rows.
    case reply::RaidRankingBegin:
        return ranking_.clear();
    case reply::RaidRanking:
        return takeRanking(in);
    case reply::RaidRankingEnd:
        return showGuildRaidAttackRankPopup();
    default:
        return;
    }
}

// Damages stand in one list and the players in a second one behind it, which begins at a fixed place.
void GuildRaidLayer::takeRanking(const PacketReader& in)
{
    constexpr std::size_t most = 50;
    constexpr std::size_t damageSize = 22;
    // 1 + 50 * 22 = 1101, whatever the number of rows sent. Row 2 thus has its damage at 1 + 44 +
    // 8 = 53 and its player at 1101 + 120 = 1221.
    constexpr std::size_t firstPlayer = 1 + most * damageSize;
    constexpr std::size_t playerSize = 60;
    // The count comes from the packet and is capped at 50, as a higher row would read its damage
    // from within the players' list.
    for (std::size_t row = 0; row < std::min<std::size_t>(in.u8(0), most); ++row) {
        const std::size_t playerAt = firstPlayer + row * playerSize;
        // A packet cut short ends the list here; rows already read are kept. The damage lies
        // before the player, so this one check covers both.
        if (!in.holds(playerAt, sizeof(ST_PlayerBasic)))
            break;
        Damage entry{in.at<ST_PlayerBasic>(playerAt), in.i64(1 + row * damageSize + 8)};
        ranking_.push_back(entry);
    }
}
