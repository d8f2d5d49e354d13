/*
 * Runs the screen shared by PVP1 and PVP2: the player's defence team, rank, opponents, remaining
 * fights and battle records. The opening parameter sets season and league, server replies change
 * the members, and refresh() redraws everything from them. Battle results and records arrive
 * through static handlers and wait in file-level variables, because this screen may not be on top
 * then. After an attack, notifyEnter() and refresh() compare the present rank with the remembered
 * one and celebrate a climb. Ranks are better the smaller they are, which all comparisons here
 * rely on.
 */
#include "game/system/arena/PVPMainLayer.h"

#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "ui/Opponents.h"

#include <cstring>

namespace {

// Tags of the screen's four parts, used with part(). The notice and the opponents' list take turns
// being visible.
enum Part { Deck = 10000, Standing = 20000, Opponents = 30000, Notice = 40000 };

constexpr int kNoDeck = 50005; // the server knows no defence team
constexpr int kMostOpponents = 6;
constexpr int kAttackButton = 2007010;
constexpr int kInfoButton = 2007014;
constexpr int kRecordButton = 2007006;
constexpr const char* kRecordPopup = "PopupPVPRecord.xml";

// These come while other screens are on top.
std::vector<ST_PVP12_Record> records;
// onAttackResult() sets isUntold, and refresh() clears it once the climb has been shown, so one
// attack is celebrated no more than once.
struct {
    bool isUntold = false;
    int crystals = 0;
} lastAttack;

}

// --- What the server tells about battles

void PVPMainLayer::install()
{
    // These handlers are called without a layer, so they may touch only the file-level variables
    // and no members.
    screenServices().onAttackResult = onAttackResult;
    screenServices().clearPVPRecords = PVPRecord_clear;
    screenServices().updatePVPRecords = PVPRecord_update;
}

void PVPMainLayer::onAttackResult(int rewardCrystal, int, bool)
{
    lastAttack = {true, rewardCrystal};
}

void PVPMainLayer::PVPRecord_clear()
{
    records.clear();
}

void PVPMainLayer::PVPRecord_update(const PacketReader& packet)
{
    // Records are added to those already there, so a list may come in several packets between
    // PVPRecord_clear() and the closing reply. Entries where the attacker has no rank before or
    // after are left out, as isWon() could not judge them.
    for (const auto& record : packet.records<ST_PVP12_Record>(1, 2, 255))
        if (record.attackerRankBefore != 0 && record.attackerRankAfter != 0)
            records.push_back(record);
}

bool ST_PVP12_Record::isWon() const
{
    // Only the attacker's rank decides. An attack from 12 to 8 is won, one that stays at 12 is
    // lost; a defence is won if the attacker's rank did not change.
    return isAttack ? attackerRankAfter < attackerRankBefore : attackerRankAfter == attackerRankBefore;
}

int ST_PVP12_Record::ranksMoved() const
{
    // Takes the ranks of the player's own side, the attacker's or the defender's. From 8 down to
    // 12 gives 4, without a sign; the direction comes from isWon().
    return isAttack ? std::abs(attackerRankBefore - attackerRankAfter)
                    : std::abs(defenderRankBefore - defenderRankAfter);
}

// --- Coming and going

void PVPMainLayer::initData(const char* param)
{
    // The counterpart of PVPEnterLayer::enterLeague(): param must point to a whole ST_PVPStatus,
    // since its size is copied whatever it holds.
    if (param)
        std::memcpy(&status_, param, sizeof status_);
    // Any league but PVP2 becomes PVP1, so the rest of the screen has just two cases to tell
    // apart.
    if (status_.league != PVP2)
        status_.league = PVP1;
    // Must follow the choice of the league, because standing() picks the ranks by it.
    rememberRanks();
}

void PVPMainLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "PVPMainUI.xml");
    saveDefenceDeck(league());
    // Must be set before refresh(), whose tick() would otherwise take a running season for one
    // that has just begun and ask for opponents a second time.
    wasOffSeason_ = isOffSeason();
    if (!needsDeck())
        askForOpponents();
    refresh();
    every("clocks", 1, [this](float) { tick(); });
    keeperVoice().playSystemMessage("pvp1_welcome2");
}

void PVPMainLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    hasReturned_ = returning;
    // Reads and clears the mark that leagueDeckStored() leaves, so a changed team leads to one
    // request only.
    const bool isOutdated = std::exchange(isOutdated_, false);
    if (!returning)
        return;
    refresh();
    // The reply brings the status, and updateDataOnTop() then asks for the opponents if the season
    // has begun.
    if (isOutdated && !needsDeck())
        hub().ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(league());
}

void PVPMainLayer::askForOpponents()
{
    hub().ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(league());
}

void PVPMainLayer::updateDataOnTop(const Packet* packet)
{
    if (!player())
        return;
    const PacketReader in = packet ? packet->payloadReader() : PacketReader();
    // No packet counts as id 0, which matches no case and leads to a plain refresh.
    switch (packet ? packet->id : 0) {
    case reply::LeagueStatus:
        // The gate's requests use the same reply, so the status of another league must not
        // overwrite this one.
        if (in.u8(0) != status_.league)
            return;
        status_ = in.at<ST_PVPStatus>(0);
        // Brought up to date here because the request follows below; otherwise tick() would see
        // the season begin and ask again.
        wasOffSeason_ = isOffSeason();
        if (!wasOffSeason_)
            askForOpponents();
        break;
    case reply::LeagueOpponents:
        readOpponents(in);
        break;
    case reply::LeagueDeckSet:
        saveDefenceDeck(PVP1);
        rememberRanks();
        if (in.i32(0) == 1 && opponents_.empty()) // a refused team would be refused again
            askForOpponents();
        break;
    case reply::LeagueRankChanged:
        // The new rank becomes the starting point, so a change the server reports by itself isn't
        // celebrated as the player's climb.
        rememberRanks();
        askForOpponents();
        break;
    case reply::DataLoaded: // the opponents come apart from the player's data
        if (!isOffSeason() && !needsDeck())
            askForOpponents();
        break;
    // Opens the popup only now, when the records gathered by PVPRecord_update() are complete.
    case reply::LeagueRecordsEnd:
        showRecords();
        break;
    default:
        break;
    }
    refresh();
}

void PVPMainLayer::leagueDeckStored()
{
    // Only leaves a mark; the request waits until notifyEnter() brings the player back to this
    // screen.
    isOutdated_ = true;
    rememberRanks();
}

const PvpLeague& PVPMainLayer::standing() const
{
    return player()->pvp.leagues[league() == PVP2];
}

bool PVPMainLayer::isFirst() const
{
    return standing().currentRank == 1;
}

void PVPMainLayer::rememberRanks()
{
    // Both values serve the popup after an attack: the rank tells how far the player climbed, the
    // best rank whether this is a record.
    seenRank_ = standing().currentRank;
    seenBestRank_ = standing().bestRank;
}

bool PVPMainLayer::isOffSeason() const
{
    // Looks at the start alone, unlike ST_PVPStatus::isOn(): with start 1000 and end 2000, it is
    // off season at 900 but not at 2500.
    return !status_.hasBegun(Player::getCurrentTimeT());
}

// --- What is shown

PVPMainLayer::Node* PVPMainLayer::part(int tag) const
{
    return ui::find(getView(), {10000, 10000, tag});
}

void PVPMainLayer::refresh()
{
    const bool isOff = isOffSeason();
    const bool needsTeam = needsDeck();
    showDeck();
    ui::show(part(Standing), {9000}, !isOff && !needsTeam);
    ui::setText(part(Standing), {9000}, std::to_string(standing().currentRank));
    ui::show(part(Standing), {8001}, hasUncheckedPVPRecord(league()));

    Node* list = part(Opponents);
    ui::show(list, {}, !isOff && !needsTeam);
    ui::setText(list, {9000}, ui::words("ui.pvp.pvp_count"));
    ui::setText(list, {9009}, ui::words("ui.main.wing.remain.time"));
    // The player in first place gets a row of their own above the opponents; fillOpponent() makes
    // up for the shift.
    const std::size_t rows = opponents_.size() + (isFirst() ? 1 : 0);
    ui::refillTable(list, {500000}, rows, [this](Node& row, int index) { fillOpponent(row, index); });

    Node* notice = part(Notice);
    ui::show(notice, {}, isOff || needsTeam);
    ui::setText(notice, {9000}, isOff ? ui::words("ui.pvp.season.text.1") : "");
    ui::setText(notice, {9001}, ui::words(isOff ? "ui.pvp.season.text.2" : "ui.pvp.need.deck.set"));
    // Emptied because only tick() below fills it, and just in the off season. With a missing team
    // it has to stay blank.
    ui::setText(notice, {9002}, "");
    tick();

    // Three things must meet: the player came back to this screen, an attack is still untold and
    // the rank is smaller than the remembered one, such as 8 after 12. If the new rank isn't known
    // yet, the flags stay for a later refresh.
    if (hasReturned_ && lastAttack.isUntold && standing().currentRank < seenRank_) {
        hasReturned_ = lastAttack.isUntold = false;
        _showBestRecordRankPopup();
        // Has to come after the popup, which still needs the old ranks to show the difference.
        rememberRanks();
    }
}

void PVPMainLayer::showDeck()
{
    Node* deck = part(Deck);
    // The tag follows from the league, 8002 for PVP1 and 8003 for PVP2; the others of the group
    // are hidden.
    ui::showOnly(deck, {10000}, 8001 + league(), {8002, 8003, 8004, 8005});
    std::vector<ST_Character> team = ui::ownHeroes(defenceDeck(league()));
    // Only PVP1 sorts the team by position; PVP2 shows it in the order of the deck.
    if (league() == PVP1)
        ui::sortCharUniqueByPosition(team);
    ui::showTeam(deck, team, ui::kTeamPanel, league() == PVP2);
    ui::show(deck, {20000}, league() == PVP2 && !needsDeck());
    ui::setText(deck, {9000}, std::to_string(ui::battlePower(team)));
}

void PVPMainLayer::fillOpponent(Node& row, int index)
{
    if (isFirst() && index == 0)
        return showOwnRow(row);
    // Turns the row into an index of opponents_. For a player in first place, row 3 shows
    // opponents_[2].
    const int place = index - (isFirst() ? 1 : 0);
    const Opponent& opponent = opponents_[static_cast<std::size_t>(place)];
    ui::showPlayer(&row, opponent.player, {.face = 8005, .frame = 8006, .level = 9003, .name = 9000});
    ui::setText(&row, {9001}, std::to_string(opponent.rank));
    ui::setText(&row, {9002}, std::to_string(opponent.battlePower));
    ui::hide(&row, {9004});
    for (const int button : {kAttackButton, kInfoButton})
        if (Node* node = ui::find(&row, {button}))
            node->setUserWord(place);
}

void PVPMainLayer::showOwnRow(Node& row)
{
    ui::showPlayer(&row, player()->GetPlayerBasic(), {.face = 8005, .frame = 8006, .level = 9003, .name = 9000});
    // Rows may have shown an opponent before, so what doesn't fit the player is hidden explicitly,
    // above all the buttons for attack and info.
    for (const int tag : {9001, 9002, 8001, 8002, kAttackButton, kInfoButton})
        ui::hide(&row, {tag});
    // The hour is kept in the text table as server time. It is read as a number and converted to
    // the device's hour before it is shown.
    const int hour = std::atoi(ui::localized("ui.pvp.1st.rank.H").c_str());
    ui::show(&row, {9004});
    ui::setText(&row, {9004},
        ui::words("ui.pvp.1st.rank", CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(hour, nullptr)));
}

// --- Clocks

void PVPMainLayer::tick()
{
    if (!player())
        return;
    showFights();
    if (isOffSeason())
        return showSeasonClock();
    // Passes once, when the season has just begun. The flag must be cleared before refresh(),
    // because refresh() calls tick() again and the two would never end.
    if (!std::exchange(wasOffSeason_, false))
        return;
    askForOpponents();
    refresh();
}

void PVPMainLayer::showSeasonClock()
{
    ui::setText(part(Notice), {9002}, GetTimeString(status_.start - Player::getCurrentTimeT(), 3, true, 0));
}

void PVPMainLayer::showFights()
{
    constexpr std::time_t period = 3600;
    Node* list = part(Opponents);
    const int fights = fightsLeft(league());
    const bool mustBuy = fights == 0;
    ui::show(list, {3007002}, !mustBuy);
    for (const int tag : {3007004, 8001, 8002, 9003})
        ui::show(list, {tag}, mustBuy);
    ui::hide(list, {9002});
    ui::setText(list, {9001}, text::format("%d / %d", fights, kMostFights));

    // With all fights at hand there is nothing to wait for, so the countdown disappears.
    for (const int tag : {9009, 9010})
        ui::show(list, {tag}, fights < kMostFights);
    const auto& clock = league() == PVP2 ? player()->purse.pvp2Stamina : player()->purse.pvp1Stamina;
    // Counts down to the next full hour since clock.start. After 4000 seconds, 400 of the current
    // hour are gone and 3200 remain, shown as 53:20. A start in the future counts as 0 and shows
    // 60:00.
    const std::time_t left = period - std::max<std::time_t>(Player::getCurrentTimeT() - clock.start, 0) % period;
    ui::setText(list, {9010}, text::format("%02d:%02d", left / 60, left % 60));
    if (!mustBuy)
        return;
    int crystals = 0;
    // The price arrives through the second argument and is only needed once no fight is left.
    player()->CanPVPStaminaCharge(league(), crystals);
    ui::setText(list, {9003}, std::to_string(crystals));
}

// --- Opponents

void PVPMainLayer::readOpponents(const PacketReader& in)
{
    // Six times of four bytes start at byte 6 and end at 30, where the list of opponents begins;
    // both constants and kMostOpponents belong together.
    constexpr std::size_t times = 6;
    constexpr std::size_t list = 30;
    opponents_.clear();
    // The old choice pointed into the list just cleared, so teamOpponent() must not find it any
    // more.
    selected_ = -1;
    if (in.i32(0) == kNoDeck)
        return create_PVP_initial_deck(league());
    for (const auto& told : in.records<ST_PVP12_PlayerInfo>(5, list, kMostOpponents)) {
        Opponent opponent{told};
        // The times lie in a table of their own, in the same order as the opponents. The number
        // stored so far is the index of this one, so no opponent may be skipped in this loop.
        opponent.attackableFrom = in.i32(times + 4 * opponents_.size());
        // An opponent with number 0 gets a face from the team and keeps the power the server told;
        // for the others the power is worked out from their heroes.
        if (told.player.uniqueNumber == 0)
            opponent.player.profileImage = ui::faceOfTeam(told.characters);
        else
            opponent.battlePower = ui::battlePower(told.characters);
        opponents_.push_back(opponent);
    }
}

// Gives the opponent chosen last in attack(), or nothing before a choice and after a new list. The
// heroes must have room for all characters, as the copy doesn't check.
std::optional<TeamOpponent> PVPMainLayer::teamOpponent()
{
    if (selected_ < 0 || selected_ >= static_cast<int>(opponents_.size()))
        return {};
    const Opponent& chosen = opponents_[static_cast<std::size_t>(selected_)];
    TeamOpponent opponent{.player = chosen.player, .guild = ui::guildName(chosen.guildName, ""), .rank = chosen.rank};
    std::copy(std::begin(chosen.characters), std::end(chosen.characters), opponent.heroes.begin());
    return opponent;
}

void PVPMainLayer::attack(int index)
{
    if (index < 0 || index >= static_cast<int>(opponents_.size()))
        return;
    if (fightsLeft(league()) < 1)
        return offerFights(*this, league());
    // Set before the team screen opens, because teamOpponent() finds the opponent through it.
    selected_ = index;
    // The time must have passed completely: with attackableFrom 1000 the attack opens from 1001
    // on. Otherwise the list is asked for anew, which also drops the choice.
    if (opponents_[static_cast<std::size_t>(index)].attackableFrom < Player::getCurrentTimeT())
        return openTeamScreen({.kind = leagueRow(league()).attack, .caller = this});
    ui::toast(getView(), {20000}, ui::words("ui.pvp.error.target.invalid"));
    askForOpponents();
}

bool PVPMainLayer::menuCallback(Node* sender)
{
    // While a popup is open, the buttons beneath it don't react.
    if (popupCount() > 0)
        return false;
    // Only the attack and info buttons get their value from fillOpponent(); the other cases don't
    // use it. Both users check its range, as the list may have changed since.
    const int index = static_cast<int>(sender->userWord());
    switch (sender->tag()) {
    case 2007002:
        layouts().CloseScene(true, 1);
        return true;
    case 2007004:
        openTeamScreen({.kind = leagueRow(league()).defence, .caller = this});
        return true;
    case 2007005:
        showLeagueRules(*this, league());
        return true;
    case 2007006:
        layouts().openScene(SCENE_RANKING, false, false, league() == PVP2 ? "2" : "1");
        return true;
    case 2007007:
        // Only asks; showRecords() opens the popup when the last record has come.
        hub().ZYRPlayer_PACKET_REQ_PVP12_RECORD(league());
        return true;
    case 2007008:
        layouts().openScene(SCENE_STORE, false, false, "3");
        return true;
    case kAttackButton:
        attack(index);
        return true;
    case kInfoButton:
        if (index >= 0 && index < static_cast<int>(opponents_.size()))
            ui::showPlayerDetailInfoPopup(opponents_[static_cast<std::size_t>(index)], this, league() == PVP2, false);
        return true;
    case 3007002:
        askForOpponents();
        return true;
    case 3007004:
        offerFights(*this, league());
        return true;
    default:
        return false;
    }
}

// --- Records

void PVPMainLayer::showRecords()
{
    const char* key = league() == PVP2 ? "num_userdata_pvp2_record" : "num_userdata_pvp1_record";
    // Stores how many defences the list holds, under a key made of the player's number and the
    // league, so accounts on one device stay apart.
    const auto defences =
        std::count_if(records.begin(), records.end(), [](const auto& each) { return !each.isAttack; });
    engine::settings().setInt(
        text::format("unique.%lld.%s", player()->profile.uniqueNumber, key), static_cast<int>(defences));

    closePopupNamed(kRecordPopup); // a second press before the answer
    pushPopup(kRecordPopup);
    // The rows draw from a copy of the list, so they don't depend on the shared records being
    // cleared or extended while the popup is open.
    ui::fillTable(popupRoot(), {500000}, records.size(),
        [this, list = records](Node& row, int index) { fillRecord(row, list[static_cast<std::size_t>(index)]); });
    inPopup(kRecordButton, [this](Node* sender) {
        const int index = ui::rowOf(sender);
        // The press reads the shared records, which may have become shorter since the popup
        // opened, hence the check.
        if (index >= 0 && index < static_cast<int>(records.size()))
            showRecordedTeam(records[static_cast<std::size_t>(index)]);
    });
    hub().Record_MAINSTATUS_CHANGE_CHECK(leagueRow(league()).news);
}

void PVPMainLayer::fillRecord(Node& row, const ST_PVP12_Record& record)
{
    // A copy, because an opponent with number 0 gets a face made from the team while the record
    // stays as it was.
    ST_PlayerBasic opponent = record.opponent;
    if (opponent.uniqueNumber == 0)
        opponent.profileImage = ui::faceOfTeam(record.opponentsTeam());
    ui::showPlayer(&row, opponent, {.face = 8006, .frame = 8007, .level = 9003, .name = 9001});

    const bool isWon = record.isWon();
    const int moved = record.ranksMoved();
    ui::show(&row, {8001}, isWon);
    ui::show(&row, {8002}, !isWon);
    // The arrows need a direction and a distance. A rank that did not move, as after a defence
    // that held, shows neither arrow nor number.
    ui::show(&row, {8003}, isWon && moved != 0);
    ui::show(&row, {8004}, !isWon && moved != 0);
    ui::show(&row, {9000}, moved != 0);
    ui::setText(&row, {9000}, std::to_string(moved));
    ui::setText(&row, {9002}, ui::timeSince(record.time));
}

void PVPMainLayer::showRecordedTeam(const ST_PVP12_Record& record)
{
    ST_PVP12_PlayerInfo info;
    info.player = record.opponent;
    info.rank = record.attackerRankAfter;
    // Copies as many bytes as the target has, so the record's field must be at least as long.
    std::memcpy(info.guildName, record.guildName, sizeof info.guildName);
    const auto team = record.opponentsTeam();
    std::copy(team.begin(), team.end(), info.characters);
    info.battlePower = ui::battlePower(team);
    ui::showPlayerDetailInfoPopup(info, this, league() == PVP2, false);
}

void PVPMainLayer::_showBestRecordRankPopup()
{
    const int rank = standing().currentRank;
    const int best = standing().bestRank;
    // Above 0 whenever refresh() calls this, since it checks for a smaller rank first: from 12 to
    // 8 gives 4.
    const int climbed = seenRank_ - rank;
    pushPopup(lastAttack.crystals != 0 ? "PopupPVPBestRecord.xml" : "PopupPVPWin.xml");
    // Both layouts get the same name, so the popup can be found by it whichever was loaded.
    getPopup()->setName("PopupPVPBestRecord.xml");
    Node* root = popupRoot();
    ui::show(root, {8000}, best < seenBestRank_);
    ui::show(root, {8008}, best >= seenBestRank_);
    ui::setText(root, {9000}, ui::words("ui.pvp.enemy.info.old.ranking") + " :");
    ui::setText(root, {9001}, std::to_string(seenBestRank_));
    ui::setText(root, {9002}, ui::words("ui.pvp.enemy.info.cur.ranking") + " :");
    ui::setText(root, {9003}, std::to_string(rank));
    ui::setText(root, {9005}, text::format("%d)", climbed));
    // The reward block appears only for crystals; they also chose the layout above.
    if (lastAttack.crystals > 0) {
        ui::show(root, {10000});
        ui::show(root, {10000, 8001});
        ui::setText(root, {10000, 9000}, std::to_string(lastAttack.crystals));
        ui::setText(root, {9008}, ui::words("ui.pvp.new.record.notion"));
    }
    shine(ui::find(root, {8009}));
    sounds().playEffect("s/pvp_rank_new_record.mp3");
    // One message at most: a climb by exactly one place comes before a new best rank, and other
    // climbs stay silent.
    if (climbed == 1)
        keeperVoice().playSystemMessage("pvp1_congratulate_rank1");
    else if (best < seenBestRank_)
        keeperVoice().playSystemMessage("pvp1_best_record");
    onPopup(ui::kPopupOk, nullptr);
}
