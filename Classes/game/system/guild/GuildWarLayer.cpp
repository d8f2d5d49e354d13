/*
 * Runs the screen of a guild war: the castles and who holds them, both scores, the time left, the
 * player's team and the way into a battle. The war is looked up in the guild model at each use and
 * may be absent, so the getters can give null. Replies and notices arrive in updateDataOnTop and
 * mostly end in updateUI, which redraws from the model, while tick adds the points that grow with
 * time. heldCastle_ is a remembered result, so findHeldCastle has to run before the getters for
 * the player's own castle are asked. An attack goes from onAttackBegun to startBattle, and
 * notifyEnter restores the screen afterwards.
 */
#include "game/system/guild/GuildWarLayer.h"

#include "GameContext.h"
#include "data/BattleKinds.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "game/system/guild/GuildParts.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"

namespace {

constexpr const char* kMusic = "s/ZYR_SOUND_BGM_EP1.mp3";
constexpr const char* kLoading = "BATTLE_LOADING";
constexpr const char* kTick = "update";
constexpr const char* kPlayDeck = "playDeck";
constexpr int kScorePanel = 20000;
constexpr int kCastles = 90000;
constexpr int kDeckPanel = 100000;
constexpr int kBattlePanel = 100000; // among the castles
constexpr int kFirstCastle = 3007002;
constexpr float kEndNewsSeconds = 5;
constexpr engine::Color3 kAttackers{252, 157, 0};
constexpr engine::Color3 kDefenders{46, 106, 214};

// What a castle brings grows with the time that it is held.
int pace(std::time_t seconds)
{
    // The steps lie just after 30, 150 and 300 seconds: 30 gives 0, 31 gives 1, 151 gives 2, 300
    // still gives 2 and 301 gives 3.
    return seconds >= 301 ? 3 : seconds > 150 ? 2 : seconds > 30 ? 1 : 0;
}

}

GuildWarLayer::GuildWarLayer()
{
    sounds().playBGM(kMusic, 0.5f);
}

GuildWarLayer::~GuildWarLayer()
{
    engine::armatures().clear();
    sounds().playBGM(SoundManager::BGM_MAIN, 0.5f);
}

void GuildWarLayer::initData(const char* status)
{
    // The pointer carries the bytes of a status struct and not text. The cast checks nothing, so
    // whoever opens this screen must pass exactly that type. The struct is copied, and null leaves
    // the status as it was.
    if (status)
        status_ = *reinterpret_cast<const GuildWarMenuLayer::ST_GuildWarStatusData_Custom*>(status);
}

void GuildWarLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "GuildWarUI.xml");
    addFigures();
    Node* panel = ui::find(view, {kScorePanel});
    // The guild at index 1 attacks and the one at index 0 defends, in the same order as in the
    // war's key. Fields 9000 and 9001 therefore belong to the attack and defence scores that tick
    // writes into 9002 and 9003.
    ui::setText(panel, {9000}, status_.guilds[1].name);
    ui::setText(panel, {9001}, status_.guilds[0].name);
    guild::showEmblem(ui::find(panel, {10000}), status_.guilds[1].emblems);
    guild::showEmblem(ui::find(panel, {20000}), status_.guilds[0].emblems);
    for (int castle = 0; castle < kWarCastles; ++castle)
        if (auto* button =
                ui::find<CustomActionButton>(field({kCastles, (castle + 1) * 10000}), {kFirstCastle + castle})) {
            // The castle's index travels as the button's value, so one callback serves all the
            // castles.
            button->setActionData(castle, this,
                [this](int event, int value, CustomActionButton*) { actionCallbackCastle(event, value); });
            button->setRepeatTimes(0.3f, 0.3f);
        }
    // The order matters: the team is taken from the held castle if there is one, so that castle
    // must be found first, and updateUI then draws the team.
    findHeldCastle();
    setting_MyGuildWarDeckCharacterUniqueNumber();
    updateUI();
    updateGuildWarCastleBattleInfo();
    every(kTick, 0, [this](float) { tick(); });
}

void GuildWarLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    engine::armatures().clear(); // a battle has loaded many more
    if (!returning)
        return;
    sounds().playBGM(kMusic, 0.5f);
    layouts().showChat();
    // tick does nothing while this flag is set, so the clock and the scores would stand still
    // without this.
    hub().setIsInLuaBattle(false);
    ui::hide(childNamed(kLoading), {});
    updateUI();
    // The war may have ended during the battle. Then the model has none any more, and what is left
    // to show is its result.
    if (!war())
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_LASTWAR_RESULT();
}

// --- The war as the model has it

const CGuildWarCommon* GuildWarLayer::war() const
{
    return player()->GetGuildMgr()->GetGuildWarCommon(hub().GetGuildWarKey());
}

const ST_GuildWar_Player* GuildWarLayer::GetGuildWar_Player(std::int64_t number) const
{
    const CGuildWarCommon* model = war();
    // Zero and negative numbers mean nobody, such as the attacker of a castle that is not under
    // attack, and are not looked up.
    return model && number > 0 ? model->GetGuildWar_Player(number) : nullptr;
}

const ST_GuildWar_Player* GuildWarLayer::GetGuildWar_Player_Me() const
{
    return GetGuildWar_Player(player()->profile.uniqueNumber);
}

const ST_GuildWar_OccupationData* GuildWarLayer::GetGuildWar_OccupationData(int castle) const
{
    const CGuildWarCommon* model = war();
    const ST_GuildWar_OccupationData* data = model ? model->GetGuildWar_OccupationData(castle) : nullptr;
    // An entry without a valid occupier counts as no entry, so for all callers a non-null result
    // means that somebody holds the castle.
    return data && data->occupier.isValid() ? data : nullptr;
}

const ST_GuildWar_OccupationData* GuildWarLayer::GetGuildWar_OccupationData_Me() const
{
    // An index equal to kWarCastles, one past the last castle, stands for "holds none".
    return heldCastle_ < kWarCastles ? GetGuildWar_OccupationData(heldCastle_) : nullptr;
}

bool GuildWarLayer::isAttacker(std::int64_t guild) const
{
    // The second guild of the war's key is the attacking one. This is the side in the whole war
    // and not who began a single fight.
    return guild == hub().GetGuildWarKey().second;
}

bool GuildWarLayer::isOwnCastleFought() const
{
    const ST_GuildWar_OccupationData* own = GetGuildWar_OccupationData_Me();
    // The answer depends on the clock, so it can change without any packet. While it is true, the
    // player may not change his team.
    return own && own->IsBattleStatus(Player::getCurrentTimeT());
}

// --- Figures

AbsLayer::Node* GuildWarLayer::field(ui::Path path) const
{
    return ui::find(ui::find(getView(), {10000}), path);
}

void GuildWarLayer::toast(const std::string& text)
{
    ui::toast(getView(), {100000}, text);
}

engine::RefPtr<engine::Armature> GuildWarLayer::addFigure(
    Node* stage, const std::string& name, const std::string& motion)
{
    auto figure = ui::makeFigure(name);
    // A figure that could not be made, or has no stage, gives null. Such a null may land in
    // figures_, which is why the play functions test the pointer.
    if (!figure || !stage)
        return nullptr;
    if (!motion.empty())
        figure->play(motion);
    stage->add(figure, 0, name);
    return figure;
}

void GuildWarLayer::addFigures()
{
    // From the ground up.
    constexpr struct {
        const char* name;
        const char* motion; // added to the name
        int figure; // Count: it only moves
    } parts[] = {
        {"bg_guildwars_base2", "", Count},
        {"bg_guildwars_lightning", "", Lightning},
        {"bg_guildwars_base", "", Count},
        {"bg_guildwars_center_all", "_1", Centre},
        {"bg_guildwars_eastgate_all", "_1", EastGate},
        {"bg_guildwars_southgate_all", "_1", SouthGate},
        {"bg_guildwars_fog", "", Count},
        {"bg_guildwars_front", "", Count},
        {"bg_guildwars_westgate_all", "_1", WestGate},
        {"bg_guildwars_northgate_all", "_1", NorthGate},
        {"bg_guildwars_sky", "_1", Sky},
    };
    for (const auto& part : parts) {
        // All of these are added with the same order number 0, so the sequence in the table
        // decides what covers what.
        const auto figure = addFigure(field({10000}), part.name, std::string(part.name) + part.motion);
        if (part.figure != Count)
            figures_[static_cast<std::size_t>(part.figure)] = figure;
    }
    // Lightning stays hidden until playSkyAnimation is called with level 2.
    ui::hide(figures_[Lightning].get(), {});

    const engine::Size window = engine::director().visibleSize();
    for (const auto& [line, name, rise] :
        {std::tuple{SystemLine, "ui_ani_line", 100.f}, std::tuple{OccupationLine, "ui_ani_line2", 0.f}}) {
        const auto figure = ui::makeFigure(name);
        if (!figure)
            continue;
        figure->setPosition(window.width / 2, window.height / 2 + rise);
        add(figure, 110, name);
        figures_[line] = figure;
    }
}

void GuildWarLayer::playFigure(Figure figure, const std::string& motion)
{
    engine::Armature* armature = figures_[figure].get();
    // A motion that is already set is not started again, so frequent refreshes do not throw a loop
    // back to its beginning.
    if (armature && armature->currentMotion() != motion)
        armature->play(motion);
}

void GuildWarLayer::playCastleAnimation(Figure castle, int level)
{
    // The castle's Figure value is used as the index, so these names must stay in the order of the
    // enum, with the five castles as its first values.
    constexpr const char* names[] = {"center", "westgate", "southgate", "eastgate", "northgate"};
    if (engine::Armature* armature = figures_[castle].get())
        armature->play(text::format("bg_guildwars_%s_all_%d", names[castle], level));
}

void GuildWarLayer::playSkyAnimation(int level)
{
    // Level 0 is the calm sky. Levels 1 and 2 share the same loop, and level 2 adds the lightning
    // and node 8002.
    ui::show(field({8002}), {}, level == 2);
    ui::show(figures_[Lightning].get(), {}, level == 2);
    playFigure(Sky, level == 0 ? "bg_guildwars_sky_1" : "bg_guildwars_sky_2_loop");
}

void GuildWarLayer::playLineSystemAnimation(int line)
{
    constexpr int none = 3;
    ui::show(figures_[SystemLine].get(), {}, line != none);
    if (line != none)
        playFigure(SystemLine, line >= 1 ? text::format("ui_ani_line_%02d", line) : "ui_ani_line_loop");
}

void GuildWarLayer::playLineOccupationAnimation(int line, int castle)
{
    const bool namesCastle = line == 2 || line == 3;
    playFigure(OccupationLine,
        namesCastle ? text::format("ui_ani_line2_%d_%d", line, castle) : text::format("ui_ani_line2_%d", line));
}

// --- Refresh

void GuildWarLayer::updateUI()
{
    updateTopMenuData(nullptr);
    const CGuildWarCommon* model = war();
    // The sums are rebuilt from the members' points at each refresh. They leave out the points for
    // the time a castle is held, which tick adds just for display.
    scores_ = {};
    if (model)
        for (const auto& [number, member] : model->players())
            (member.guildUniqueNumber == hub().GetGuildWarKey().first ? scores_.defence : scores_.attack) +=
                member.warPoint;

    // Notices may have given the player a castle or taken his, and both the deck panel and the
    // castle's popup below rely on the answer.
    findHeldCastle();
    int attacked = 0;
    for (int castle = 0; castle < kWarCastles; ++castle) {
        updateCastle(castle);
        const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData(castle);
        attacked += held && isAttacker(held->guildUniqueNumber);
    }
    if (!getPopupByName("GuildWarSelectPlayDeckPopup.xml")) // there it may still be given up
        save_MyGuildWarDeckCharacterUniqueNumber();

    // The more castles the attackers hold, the wilder the scene: above half is 3, above three
    // tenths is 2. If there were 9 castles, 2 would give 1, 3 would give 2 (30 > 27) and 5 would
    // give 3 (50 > 45). The comparison in whole numbers avoids rounding.
    const int level = attacked * 10 > kWarCastles * 5 ? 3 : attacked * 10 > kWarCastles * 3 ? 2 : 1;
    playSkyAnimation(level - 1);
    for (const Figure castle : {Centre, WestGate, SouthGate, EastGate, NorthGate})
        playCastleAnimation(castle, level);
    updateDeckPanel();
    updateGuildWarCastleInfoPopup();
}

void GuildWarLayer::findHeldCastle()
{
    // Starts from "none", so a castle that was lost since the last refresh does not stay
    // remembered.
    heldCastle_ = kWarCastles;
    for (int castle = 0; castle < kWarCastles; ++castle)
        if (const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData(castle);
            held && held->occupier.uniqueNumber == player()->profile.uniqueNumber)
            heldCastle_ = castle;
}

void GuildWarLayer::updateCastle(int castle)
{
    Node* node = field({kCastles, (castle + 1) * 10000});
    const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData(castle);
    const bool isAttacked = held && isAttacker(held->guildUniqueNumber);
    war::showCastleName(node, {8001}, castle);
    ui::show(node, {10000}, held);
    ui::setPicture(
        node, {8000}, isAttacked ? "Kelda/image/mask/guildwar_door_offense.png" : "Kelda/image/mask/guildwar_door.png");
    // Orange marks a castle of the attacking guild, blue one of the defending guild and white an
    // empty one.
    ui::setColor(node, {10000, 8007}, isAttacked ? kAttackers : held ? kDefenders : ui::kWhite);
    if (held)
        makeGuildWarFaceUI(
            ui::find(node, {10000}), held->occupier, {isAttacked, held->IsBattleStatus(Player::getCurrentTimeT())});
}

void GuildWarLayer::updateDeckPanel()
{
    Node* panel = field({kDeckPanel});
    const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData_Me();
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    ui::show(panel, {8002}, held);
    ui::show(panel, {8001}, !held);
    // Both sources are read by slot number, so the chosen team is first brought to the full size,
    // for it may have fewer heroes. A slot whose ID is not among the player's heroes in this war
    // hides its box.
    const HeroIds deck = war::filledUp<kDeckSize>(playDeck_);
    for (int slot = 0; slot < kDeckSize; ++slot) {
        const int id = held ? int{held->characters[slot]} : int{deck[static_cast<std::size_t>(slot)]};
        const auto* hero = own ? own->GetCharacterWithBattleStatus(id) : nullptr;
        Node* box = ui::find(panel, {(slot + 1) * 10000});
        ui::show(box, {}, hero);
        if (hero)
            showWarHero(box, *hero);
    }
}

void GuildWarLayer::makeGuildWarFaceUI(Node* node, const ST_PlayerBasic& occupier, const Face& face) const
{
    ui::showPlayer(node, occupier, {8000, 8001, 9001, 9000});
    ui::setPicture(
        node, {8003}, face.isAttacking ? "Kelda/ko/image/mask/txt_offense.png" : "Kelda/ko/image/mask/txt_defense.png");
    Node* place = ui::find(node, {8006});
    ui::show(place, {}, face.isFought);
    war::playIn(place, "ui_ani_knife", face.isFought ? "ui_ani_knife" : "ui_ani_knife2");
}

// The attack on the selected castle, beside it.
void GuildWarLayer::updateGuildWarCastleBattleInfo()
{
    Node* panel = field({kCastles, kBattlePanel});
    const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData(selectedCastle_);
    // The attacker counts just while the fight is going on. Without a fight, or when the attacker
    // is not in the model, the panel is hidden.
    const ST_GuildWar_Player* enemy =
        held && held->IsBattleStatus(Player::getCurrentTimeT()) ? GetGuildWar_Player(held->attacker) : nullptr;
    ui::show(panel, {}, enemy);
    if (!enemy)
        return;
    const bool isAttacked = isAttacker(held->guildUniqueNumber);
    war::showCastleName(panel, {8001}, selectedCastle_);
    makeGuildWarFaceUI(ui::find(panel, {10000}), held->occupier, {isAttacked, true});
    // The opponent always gets the other side's label: if the attacking guild holds this castle,
    // the one who storms it belongs to the defending guild. The fight mark is shown at the
    // holder's face alone.
    makeGuildWarFaceUI(ui::find(panel, {20000}), enemy->player, {!isAttacked, false});
    ui::setColor(panel, {10000, 8007}, isAttacked ? kAttackers : kDefenders);
    ui::setColor(panel, {20000, 8007}, isAttacked ? kDefenders : kAttackers);
}

// --- Every frame

void GuildWarLayer::tick()
{
    Node* panel = ui::find(getView(), {kScorePanel});
    // During a battle nothing is counted, not even the end of the war. The first frame afterwards
    // catches up, because the time left comes from the clock and not from the number of frames.
    if (hub().getIsInLuaBattle() || !panel || !field({kCastles}) || !war())
        return;
    const std::time_t now = Player::getCurrentTimeT();
    // Works on a copy, as the points for holding a castle are computed from its whole time each
    // frame. Added to scores_ itself, they would pile up frame by frame.
    Scores shown = scores_;
    for (int castle = 0; castle < kWarCastles; ++castle)
        if (const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData(castle)) {
            (isAttacker(held->guildUniqueNumber) ? shown.attack : shown.defence) +=
                GetGuildWar_Occupation_TimeBattlePoint(now, held->occupationTime);
            update_CastleOccupationInfo(castle, *held, now);
        }
    const std::time_t left = std::max<std::time_t>(status_.end - now, 0);
    ui::setText(panel, {9002}, std::to_string(shown.attack));
    ui::setText(panel, {9003}, std::to_string(shown.defence));
    ui::setText(panel, {9004}, text::format("%02d:%02d", std::int64_t{left / 60}, std::int64_t{left % 60}));

    // The value of the last frame is swapped out, so that passing a mark can be noticed once even
    // if several seconds were skipped.
    const std::time_t before = std::exchange(timeLeft_, left);
    // For the mark 60, a step from 61 to 60 counts and so does one from 62 to 59. Staying at 60
    // does not, nor does going from 60 to 59, since the mark was already reported.
    const auto passes = [&](std::time_t second) {
        return left == second ? before != left : before > second && left < second;
    };
    // The later mark comes first: after a gap from 200 to 50 seconds just the news for the last
    // minute is played.
    if (passes(60))
        playLineSystemAnimation(1);
    else if (passes(180))
        playLineSystemAnimation(2);
    if (left > 0)
        return;
    // Without this the end would be met again in each frame and the delayed request below would be
    // queued over and over.
    cancel(kTick);
    // The server tells when the war is over; who has missed that asks.
    run(engine::sequence({engine::wait(kEndNewsSeconds), engine::call([this] {
                              if (war() && !hub().getIsInLuaBattle())
                                  askForWar();
                          })}));
}

// What happened while the connection was gone was told to nobody here.
void GuildWarLayer::askForWar()
{
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_DETAIL(hub().GetGuildWarKey());
}

void GuildWarLayer::update_CastleOccupationInfo(int castle, const ST_GuildWar_OccupationData& held, std::time_t now)
{
    Node* node = field({kCastles, (castle + 1) * 10000, 10000});
    ui::show(node, {8006}, held.IsBattleStatus(now));
    const std::time_t seconds = now - held.occupationTime;
    // An unset time would otherwise look like a castle held since 1970 and get the highest speed.
    const int speed = held.occupationTime < 1 ? 0 : pace(seconds);
    ui::show(node, {8004}, speed > 0);
    if (speed == 0)
        return;
    war::playIn(ui::find(node, {8004}), "ui_ani_text", text::format("ui_ani_text_%d", speed));

    std::time_t& shownAt = plateTimes_[static_cast<std::size_t>(castle)];
    Node* plate = ui::find(node, {8005});
    // This runs each frame, but the plate is to rise once in every fifth second. The remembered
    // second keeps the other frames of that same second from starting it again.
    if (!plate || seconds % 5 != 0 || shownAt == now)
        return;
    shownAt = now;
    // Speeds 1 to 3 pick the pictures 5 to 7. A castle held by the attackers for 155 seconds has
    // speed 2 and shows txt_plus_6_o.png.
    ui::setPicture(plate, {},
        text::format("Kelda/image/mask/txt_plus_%d%s.png", speed + 4, isAttacker(held.guildUniqueNumber) ? "_o" : ""));
    // The plate is one node used again and again, so running actions are stopped and it goes back
    // to its start, invisible, before it fades in and rises by 40.
    plate->stopAll();
    plate->setOpacity(0);
    plate->setPosition(30, 60);
    plate->run(engine::sequence(
        {engine::fadeIn(0.1f), engine::moveTo(0.4f, {30, 100}), engine::wait(1), engine::fadeOut(0.3f)}));
}

// --- Buttons

bool GuildWarLayer::menuCallback(Node* sender)
{
    // The tags follow each other without a gap: 2007005 to 2007007 play the castle levels 1 to 3,
    // and 2007008 to 2007010 the sky levels 0 to 2. They change just the animations, until the
    // next updateUI sets them again.
    constexpr int firstCastleLevel = 2007005;
    constexpr int firstSkyLevel = 2007008;
    const int tag = sender->tag();
    if (tag == 2007002) {
        if (isOwnCastleFought())
            toast(ui::words("ui.guild.war.deck.change.err"));
        else
            showGuildWarSelectPlayDeckPopup();
        return true;
    }
    if (tag == 2007003) {
        showGuildWarRebirthSelectDeckPopup();
        return true;
    }
    if (tag >= firstCastleLevel && tag < firstSkyLevel) {
        for (const Figure castle : {Centre, WestGate, SouthGate, EastGate, NorthGate})
            playCastleAnimation(castle, tag - firstCastleLevel + 1);
        return true;
    }
    if (tag >= firstSkyLevel && tag < firstSkyLevel + 3) {
        playSkyAnimation(tag - firstSkyLevel);
        return true;
    }
    return false;
}

void GuildWarLayer::actionCallbackCastle(int event, int castle)
{
    Node* panel = field({kCastles, kBattlePanel});
    switch (event) {
    case CustomActionButton::Released:
        // A short press opens the castle's popup. A long one moves the battle panel next to the
        // castle and fills it, and letting go hides it again.
        selectedCastle_ = castle;
        return showGuildWarCastleInfoPopup(castle);
    case CustomActionButton::LongPress:
        selectedCastle_ = castle;
        if (const Node* node = field({kCastles, (castle + 1) * 10000}); node && panel)
            panel->setPosition(node->x() + 146, node->y() + 100);
        return updateGuildWarCastleBattleInfo();
    case CustomActionButton::ReleasedAfterLongPress:
        return ui::hide(panel, {});
    default:
        return;
    }
}

// --- The team that attacks

void GuildWarLayer::setting_MyGuildWarDeckCharacterUniqueNumber()
{
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    playDeck_.clear();
    // A player who holds a castle has his team there, so that team replaces the saved one. Empty
    // slots are dropped, which keeps playDeck_ a plain list without gaps.
    if (const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData_Me()) {
        for (const int id : held->characters)
            if (id > 0)
                playDeck_.push_back(id);
    } else {
        playDeck_ = war::loadHeroes(kPlayDeck, kDeckSize);
        // The saved choice may come from an earlier war, so heroes that do not take part in this
        // one are removed.
        std::erase_if(playDeck_, [own](int id) { return !own || !own->GetCharacterWithBattleStatus(id); });
    }
    save_MyGuildWarDeckCharacterUniqueNumber();
}

void GuildWarLayer::save_MyGuildWarDeckCharacterUniqueNumber() const
{
    war::saveHeroes(kPlayDeck, playDeck_);
}

// --- Replies

void GuildWarLayer::updateDataOnTop(const Packet* packet)
{
    // A call without a packet gets an empty reader and ID 0, so that the switch can treat it like
    // the others.
    const PacketReader in = packet ? packet->payloadReader() : PacketReader();
    switch (packet ? packet->id : 0) {
    case reply::DataLoaded: // the war comes apart from the player's data
        return askForWar();
    case reply::WarCastleDeckChanged:
        return onCastleDeckChanged(in.i32(0));
    case reply::WarHeroesRevived:
        return onRevived(in);
    case reply::WarAttackBegun:
        return onAttackBegun(in);
    case reply::WarEntered:
        if (in.i32(0) == 0) // there is no such war any more
            hub().ZYRPlayer_PACKET_REQ_GUILDWAR_LASTWAR_RESULT();
        return;
    case reply::WarLoaded:
    case reply::WarBuffBoughtNotice:
    case reply::WarHeroesChosenNotice:
    case reply::WarCastleDeckChangedNotice:
    case reply::WarHeroesRevivedNotice:
    case reply::WarAttackBegunNotice:
        return updateUI();
    case reply::WarAttackEndedNotice:
        return onAttackEnded(in);
    case reply::WarEnded:
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_LASTWAR_RESULT();
    case reply::LastWarBegin:
        result_ = in.at<ST_GuildWar_History_Basic>(4);
        // The result comes in pieces: this first one clears the list, the middle ones add members,
        // and the last one opens the popup. Without the clearing, a repeated request would list
        // the members twice.
        members_ = {};
        return;
    case reply::LastWar:
        return members_.add(result_, in.records<ST_GuildWar_History_Detail>(0, 1, 255));
    case reply::LastWarEnd:
        // Other popups belong to a war that is over, so they go before the result appears.
        clearPopup();
        return showGuildWarResultPopup();
    default:
        updateTopMenuData(packet);
    }
}

// Whatever the lost reply has changed, the whole war tells it.
bool GuildWarLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // A result that broke off halfway is asked for from the start, which is harmless because its
    // first piece empties the list.
    if (awaitedReply == reply::LastWarEnd)
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_LASTWAR_RESULT();
    else
        askForWar();
    return true;
}

void GuildWarLayer::onCastleDeckChanged(int result)
{
    if (result != 1) { // the attack began before the choice was made
        toast(ui::words("ui.guild.war.deck.change.err"));
        return askForWar();
    }
    save_MyGuildWarDeckCharacterUniqueNumber();
    // The reply brings just a result code, so the model is changed here with the team that was
    // asked for. That must come before updateUI, which draws from the model.
    player()->GetGuildMgr()->GuildWar_Castle_Deck_Setting_Change(
        player()->profile.uniqueNumber, hub().GetGuildWarKey(), changedCastle_, war::filledUp<kDeckSize>(playDeck_));
    updateUI();
    closePopupNamed("GuildWarCastleInfoPopup.xml", true);
    toast(ui::words("ui.guild.war.ok.msg.defensedeck.change"));
}

void GuildWarLayer::onRevived(const PacketReader& in)
{
    const bool isDone = in.i32(0) == 1;
    // The chosen heroes are passed on to the model and forgotten on success alone. After a refusal
    // the choice stays, and the screen is redrawn in both cases.
    if (isDone) {
        player()->GetGuildMgr()->GuildWar_Characters_Rebirth(
            *player(), hub().GetGuildWarKey(), in.i16(4), war::filledUp<kWarHeroes>(revived_));
        revived_.clear();
    }
    updateUI();
    updateGuildWarRebirthSelectDeckPopup();
    // The popup may have been closed while the reply was on its way.
    if (isDone && popupRoot())
        ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.ok.msg.rebirth"));
}

void GuildWarLayer::onAttackBegun(const PacketReader& in)
{
    using Enemies = std::array<ST_CharacterWithBattleStatus, kDeckSize>;
    save_MyGuildWarDeckCharacterUniqueNumber();
    // The enemy's team begins at byte 13 and is read just if the packet holds it whole. A packet
    // that is too short is handled like a refusal: the player is told so and the war is loaded
    // anew.
    if (in.i32(0) != 1 || !in.holds(13, sizeof(Enemies))) {
        ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.play.battle.err"));
        return askForWar();
    }
    const std::int64_t defender = in.i64(4);
    // The model learns of the attack before the redraw, so that the castle is already drawn as it
    // stands after the start.
    player()->GetGuildMgr()->GuildWar_Attack_Start(hub().GetGuildWarKey(), in.u8(12), player()->profile.uniqueNumber,
        defender, Player::getCurrentTimeT(), war::filledUp<kDeckSize>(playDeck_));
    updateUI();
    // Without a defender there is nobody to fight, so no battle starts and the refresh above is
    // all that happens.
    if (defender > 0 && defender != player()->profile.uniqueNumber)
        startBattle(defender, in.at<Enemies>(13));
}

void GuildWarLayer::onAttackEnded(const PacketReader& in)
{
    // The values are the numbers of the motions that playLineOccupationAnimation builds. 1 is left
    // out, and just 2 and 3 name the castle.
    enum Line { AllOurs, OursTook = 2, EnemyTook, OwnFell, OwnStands };
    const int castle = in.u8(9);
    const std::int64_t ownGuild = player()->guild.uniqueNumber;
    const bool isMine = in.i64(10) == player()->profile.uniqueNumber;
    int ours = 0;
    for (int each = 0; each < kWarCastles; ++each)
        if (const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData(each))
            ours += held->guildUniqueNumber == ownGuild;
    // Zero means that the castle did not change hands. Then there is news just for the player
    // whose number is at byte 10.
    if (in.u8(0) == 0) {
        if (isMine)
            playLineOccupationAnimation(OwnStands, castle);
    } else if (castle == heldCastle_ && !isMine) {
        playLineOccupationAnimation(OwnFell, castle);
    } else {
        // Holding all castles outranks the news of a single one. Otherwise the guild number at
        // byte 57 decides which side's line is shown.
        playLineOccupationAnimation(ours == kWarCastles ? AllOurs
                : in.i64(57) == ownGuild                ? OursTook
                                                        : EnemyTook,
            castle);
    }
    updateGuildWarRebirthSelectDeckPopup();
    // This has to come after the choice of the news: heldCastle_ still names the castle held
    // before the attack, and the refresh would already have forgotten a fallen one.
    updateUI();
}

// --- Battle

void GuildWarLayer::startBattle(
    std::int64_t defender, const std::array<ST_CharacterWithBattleStatus, kDeckSize>& enemies)
{
    const ST_GuildWar_Player* enemy = GetGuildWar_Player(defender);
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    // Both lookups give null without a war, so past this point war() can be used directly for the
    // buffs below.
    if (!enemy || !own)
        return;
    const auto named = [](const std::string& guild, const char* nickName) {
        return "[" + (guild.empty() ? ui::localized("ui.profile.GuildNotJoin") : guild) + "] " + nickName;
    };
    const auto ownGuild = guild::own();
    const ST_PlayerBasic me = player()->GetPlayerBasic();
    // The status lists the guilds in the order of the key, so the enemy's name is at the index
    // that is not the player's own.
    const bool isFirst = hub().GetGuildWarKey().first == player()->guild.uniqueNumber;

    BattleEnterData battle;
    battle.ucBattleType = BATTLE_GUILD_WAR;
    battle.MyNickName = named(ownGuild ? ownGuild->name : "", me.nickName);
    battle.MyProfileFrameIndex = me.frameIndex;
    battle.MyProfileImageUniqueNumber = me.profileImage;
    battle.EnemyNickName = named(status_.guilds[isFirst ? 1 : 0].name, enemy->player.nickName);
    battle.EnemyProfileFrameIndex = enemy->player.frameIndex;
    battle.EnemyProfileImageUniqueNumber = enemy->player.profileImage;
    battle.EnemyPlayerUniqueNumber = defender;

    // The dead stay behind, the others close up.
    const auto enter = [](BattleEnterData::Team& team, std::size_t& next, const ST_CharacterWithBattleStatus* hero) {
        // `next` moves on just when a hero is placed, so from a team of A, a dead B and C, C lands
        // in the second place. The check against the size keeps a longer list from writing past
        // the team.
        if (hero && hero->character.id > 0 && hero->status.life != 0 && next < team.size())
            setCharacterBattleData(&team[next++], &player()->characters(), &hero->character, hero->status.life,
                hero->status.skillEnergy, hero->status.remainingCount);
    };
    std::size_t fighters = 0;
    std::size_t opponents = 0;
    for (const int id : playDeck_)
        enter(battle.own, fighters, own->GetCharacterWithBattleStatus(id));
    // The enemy's heroes are taken from the reply and not from the model, so they fight with the
    // life and energy the server has just sent.
    for (const ST_CharacterWithBattleStatus& hero : enemies)
        enter(battle.enemies, opponents, &hero);
    battle.ucCharacterCount = static_cast<std::uint8_t>(fighters);
    // The slots count from 0 but the types of the buffs from 1, so slot 0 holds type 1 and slot 3
    // type 4.
    for (int buff = 0; buff < 4; ++buff) {
        const auto slot = static_cast<std::size_t>(buff);
        battle.ownBuffs[slot] = war()->Has_GuildWar_BuffType(me.uniqueNumber, buff + 1);
        battle.enemyBuffs[slot] = war()->Has_GuildWar_BuffType(defender, buff + 1);
    }

    Node* loading = childNamed(kLoading);
    const std::string file = text::format("Kelda/%s/image/battle_loading1.jpg", hub().getLocaleString());
    // The picture is made at the first battle and then kept hidden for the next ones. If the file
    // is missing, the battle starts without it.
    if (!loading && engine::files().exists(file)) {
        const auto picture = Sprite::create(file);
        const engine::Size window = engine::director().visibleSize();
        picture->setPosition(window.width / 2, window.height / 2);
        add(picture, 10, kLoading);
    }
    ui::show(loading, {});
    // The start is put off to a later frame, so that the loading picture can be drawn before the
    // battle takes over the thread. The battle data is captured by value because this function has
    // returned by then.
    run(engine::sequence({engine::wait(0.001f), engine::call([this, battle] {
                              layouts().hideChat();
                              if (startLuaBattle(battle))
                                  return;
                              // If the battle could not start, nobody will return from it through
                              // notifyEnter, so the chat and the picture have to be put back here.
                              layouts().showChat();
                              ui::hide(childNamed(kLoading), {});
                          })}));
}
