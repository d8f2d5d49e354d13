/*
 * Shows the special league's screen and answers its buttons, from the opponent list to the record
 * and grade popups. Server packets reach updateDataOnTop, which gathers opponents or starts a
 * popup, and in most cases ends in refresh to draw the state anew. An attack runs from
 * showOpponent, which remembers the chosen index, through attack to the team screen, which can get
 * the opponent back through teamOpponent. Fight records take another path: static functions
 * collect them in a list shared by all layers, and showRecords reads it once the end packet
 * arrives.
 */
#include "game/system/arena/PVPSpecialLayer.h"

#include "GameContext.h"
#include "data/PVP3GradeInfoMgr.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/Opponents.h"

#pragma pack(push, 1)

// The wire layout of one fight, so the order, widths and byte packing of the fields must stay as
// they are, the unread ones included.
struct ST_PVP3_Record {
    std::int64_t unread0 = 0;
    std::uint8_t isAttack = 0; // else the player was attacked
    ST_PlayerBasic opponent; // number 0: a computer's team
    char unread56[32] = {};
    std::uint8_t attackerWon = 0;
    float pointChange = 0; // times 100 on the wire
    std::int32_t time = 0;
    ST_Character first[kDeckSize];
    ST_Character second[kDeckSize];

    // The packet tells whether the attacker won, not the player. With isAttack 0 and attackerWon 0
    // both sides are false, so the player defended with success and the result is true.
    bool isWon() const { return (isAttack != 0) == (attackerWon != 0); }
    void endTexts() { opponent.endTexts(); }
};
static_assert(sizeof(ST_PVP3_Record) == 1197);

#pragma pack(pop)

namespace {

// Tags of the panels that part() looks up below the screen's root. Opponents and Notice take
// turns: refresh shows just one of them.
enum Part { Deck = 10000, News = 20000, Opponents = 30000, Notice = 40000 };

// Grades count downwards: 1 is the best and this is the lowest.
constexpr int kWorstGrade = 21;
constexpr const char* kRecordPopup = "PopupPVP3Record.xml";
constexpr engine::Color3 kLoss{233, 70, 37};
constexpr engine::Color3 kWin{20, 255, 20};

// Kept outside the layer because the functions that fill it are static and get no layer to write
// to.
std::vector<ST_PVP3_Record> records; // they come while other screens are on top

std::string points(double value)
{
    return text::format("%.02f", value);
}

}

// --- What the server tells about battles

void PVPSpecialLayer::install()
{
    // Static functions are registered, so records can be gathered while no layer of this kind
    // exists.
    screenServices().clearSpecialRecords = PVPRecord_clear;
    screenServices().updateSpecialRecords = PVPRecord_update;
}

void PVPSpecialLayer::PVPRecord_clear()
{
    // PVPRecord_update only appends, so without this step before a new answer the old fights would
    // be counted and listed again.
    records.clear();
}

void PVPSpecialLayer::PVPRecord_update(const PacketReader& packet)
{
    for (auto& record : packet.records<ST_PVP3_Record>(1, 2, 255)) {
        // A value of 1250 becomes 12.5 here, once for each record. The sums and the rows use the
        // stored number as it is and must not divide again.
        record.pointChange = record.pointChange / 100;
        records.push_back(record);
    }
}

// --- Coming and going

void PVPSpecialLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "PVPSpecialUI.xml");
    // The answer comes later through updateDataOnTop. Until then refresh draws the deck, the
    // player's own standing and whatever opponents are at hand.
    hub().ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(PVP3);
    refresh();
    if (!lacksDefence(PVP3))
        tellNewGrade();
}

void PVPSpecialLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // The flag is set by the two league callbacks in the header and is taken and reset in one
    // step, so one change leads to one request.
    const bool isOutdated = std::exchange(isOutdated_, false);
    // A first entry needs nothing here, as initMenu asks for the list and draws the screen itself.
    if (!returning)
        return;
    if (isOutdated)
        hub().ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(PVP3);
    refresh();
}

void PVPSpecialLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet || !player())
        return;
    const PacketReader in = packet->payloadReader();
    switch (packet->id) {
    case reply::SpecialLeagueEntered:
        // A value of 1 empties the list and returns without drawing, so the table keeps its old
        // rows for a while. With another value the code goes on to refresh, which shows what has
        // been gathered.
        if (in.i32(0) == 1)
            return clearOpponents();
        break;
    case reply::SpecialOpponents:
        // Opponents are only appended here, without a redraw; they become visible with the next
        // refresh.
        return addOpponents(in);
    case reply::SpecialRecordsEnd:
        showRecords();
        break;
    case reply::DataLoaded: // the opponents come apart from the player's data
        hub().ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(PVP3);
        break;
    case reply::SpecialBattlePoint:
        // This can come after every fight; the day check in tellNewGrade keeps the popup from
        // following each one.
        tellNewGrade();
        break;
    default:
        break;
    }
    refresh();
}

// --- What is shown

PVPSpecialLayer::Node* PVPSpecialLayer::part(int tag) const
{
    return ui::find(getView(), {10000, 10000, tag});
}

void PVPSpecialLayer::refresh()
{
    // Without a defence team the opponents give way to a notice. The hidden panel is still filled,
    // so it needs no extra step when it is shown again.
    const bool needsTeam = lacksDefence(PVP3);
    showDeck();
    ui::show(part(News), {8001}, hasUncheckedPVPRecord(PVP3));

    Node* list = part(Opponents);
    ui::show(list, {}, !needsTeam);
    // A grade of 0 or less has no name or picture to show, so both are left as they are.
    if (const int grade = gradeOf(Get_MyPVP3BattlePoint()); grade > 0) {
        ui::setText(list, {9000}, gradeName(grade));
        ui::setPicture(list, {8000}, gradePicture(grade));
    }
    const int coins = fightsLeft(PVP3);
    ui::setText(list, {9003}, std::to_string(Get_MyPVP3BattlePoint()));
    ui::setText(list, {9004}, ui::words("ui.pvp3.battle.coin"));
    ui::setText(list, {9005}, std::to_string(coins));
    ui::setText(list, {9006}, text::format(" / %d", kMostFights));
    ui::setText(list, {9007}, ui::words("ui.pvp3.battle.reward"));
    // The grade table may be absent; then the two reward labels keep their former text.
    if (const auto* grades = player()->GetPVP3GradeInfoMgr())
        for (const bool isWin : {true, false})
            ui::setText(list, {isWin ? 9008 : 9009},
                std::to_string(grades->GetPVP3PointByBattlePoint(player()->pvp.battlePoint, isWin)));
    // The button for more fights, answered in menuCallback by offerFights, is there only when no
    // fight is left.
    ui::show(list, {4007009}, coins == 0);
    ui::refillTable(list, {500000}, opponents_.size(), [this](Node& row, int index) { fillOpponent(row, index); });

    Node* notice = part(Notice);
    ui::show(notice, {}, needsTeam);
    ui::setText(notice, {9000}, "");
    ui::setText(notice, {9001}, ui::words("ui.pvp.need.deck.set"));
    ui::setText(notice, {9002}, "");
}

void PVPSpecialLayer::showDeck()
{
    // Runs on every refresh, but a missing defence team is not saved.
    if (!lacksDefence(PVP3))
        saveDefenceDeck(PVP3);
    std::vector<ST_Character> team = ui::ownHeroes(defenceDeck(PVP3));
    ui::sortCharUniqueByPosition(team);
    ui::showTeam(part(Deck), team);
    ui::setText(part(Deck), {9000}, std::to_string(ui::battlePower(team)));
}

// --- Opponents

// Only the first ones can be attacked: the player's rules know no more.
void PVPSpecialLayer::clearOpponents()
{
    // Both lists and the selection are reset together. A selection left over would point into the
    // next list and make teamOpponent name somebody else.
    opponents_.clear();
    selected_ = -1;
    player()->pvp.opponentCount = 0;
    player()->pvp.opponents = {};
}

void PVPSpecialLayer::addOpponents(const PacketReader& in)
{
    PlayerPvp& pvp = player()->pvp;
    for (const auto& opponent : in.records<ST_PVP3_PlayerInfo>(0, 1, 255)) {
        opponents_.push_back(opponent);
        // opponents_ takes everybody, the player's own array only the first kOpponents. Since both
        // are filled in the same order from empty, an index below that limit means the same
        // opponent in both.
        if (pvp.opponentCount < PlayerPvp::kOpponents)
            pvp.opponents[static_cast<std::size_t>(pvp.opponentCount++)] = opponent;
    }
}

namespace {

void showStanding(ui::Node* box, const ST_PVP3_PlayerInfo& opponent, int nameTag, int pointTag)
{
    // Whole points are used for the grade and the label: 123456 gives 1234, and the rest is
    // dropped.
    const int point = opponent.battlePoint / 100;
    const int grade = gradeOf(point);
    // Without a grade the picture and the name are hidden, so that a row used before for another
    // opponent does not keep that one's grade.
    ui::show(box, {8002}, grade > 0);
    ui::show(box, {nameTag}, grade > 0);
    if (grade > 0) {
        ui::setPicture(box, {8002}, gradePicture(grade));
        ui::setText(box, {nameTag}, gradeName(grade));
    }
    ui::setText(box, {pointTag}, std::to_string(point));
    // The change is divided by 100.0 and not by 100, so that 1250 is shown as 12.50 and not as
    // 12.00.
    for (const bool isWin : {true, false})
        ui::setText(box, {isWin ? 9010 : 9011}, points(AbsLayer::player()->GetChangeBattlePoint(isWin, point) / 100.0));
}

}

void PVPSpecialLayer::fillOpponent(Node& row, int index)
{
    // The table may still ask for rows counted from the former list after clearOpponents has
    // emptied the vector.
    if (index >= static_cast<int>(opponents_.size()))
        return; // a new list is coming
    const ST_PVP3_PlayerInfo& opponent = opponents_[static_cast<std::size_t>(index)];
    ui::setText(&row, {9000}, std::to_string(index + 1));
    ui::showFace(ui::find(&row, {10000}), opponent.player, 8000, 8001, 9000);
    ui::setText(&row, {9001}, opponent.player.nickName);
    ui::setText(&row, {9002}, ui::guildName(opponent.guildName, ui::words("ui.joined.no.guild")));
    showStanding(&row, opponent, 9003, 9004);
}

void PVPSpecialLayer::showOpponent(int index)
{
    if (index < 0 || index >= static_cast<int>(opponents_.size()))
        return;
    // Must be set before the team screen opens, since teamOpponent has no other way to know who
    // was chosen.
    selected_ = index;
    const ST_PVP3_PlayerInfo& opponent = opponents_[static_cast<std::size_t>(index)];
    pushPopup("PopupPVP3EnemyInfo.xml");
    Node* root = popupRoot();
    ui::showPlayer(root, opponent.player, {.level = 9009, .name = 9000});
    ui::setText(
        root, {9001}, text::format("[ %s ]", ui::guildName(opponent.guildName, ui::words("ui.joined.no.guild"))));
    ui::setText(root, {9004}, std::to_string(ui::battlePower(opponent.characters)));
    showStanding(root, opponent, 9002, 9003);
    onPopup(ui::kPopupSecond, [this] { attack(); });
}

void PVPSpecialLayer::attack()
{
    // Checked at the press and not when the popup opens, so the number of fights is the current
    // one. Without any left, the popup stays and a short message tells why.
    if (fightsLeft(PVP3) > 0)
        openTeamScreen({.kind = BATTLE_PVP3, .caller = this});
    else
        ui::toast(getView(), {20000}, ui::words("ui.pvp3.coin.insufficient"));
}

std::optional<TeamOpponent> PVPSpecialLayer::teamOpponent()
{
    // Also covers a list that was cleared or became shorter after the choice; the caller then gets
    // no opponent.
    if (selected_ < 0 || selected_ >= static_cast<int>(opponents_.size()))
        return {};
    const ST_PVP3_PlayerInfo& chosen = opponents_[static_cast<std::size_t>(selected_)];
    TeamOpponent opponent{.player = chosen.player, .guild = ui::guildName(chosen.guildName, "")};
    std::copy(std::begin(chosen.characters), std::end(chosen.characters), opponent.heroes.begin());
    return opponent;
}

bool PVPSpecialLayer::menuCallback(Node* sender)
{
    // While a popup is open the buttons of the screen below it do nothing.
    if (popupCount() > 0)
        return false;
    switch (sender->tag()) {
    case 2007002:
        layouts().CloseScene(true, 1);
        return true;
    case 4007002:
        openTeamScreen({.kind = BATTLE_PVP3_DEFENCE, .caller = this});
        return true;
    case 4007005:
        showRules();
        return true;
    case 4007006:
        layouts().openScene(SCENE_RANKING, false, false, "3");
        return true;
    case 4007007:
        // Only asks for the records. The popup opens when SpecialRecordsEnd arrives, after the
        // records themselves were collected.
        hub().ZYRPlayer_PACKET_REQ_PVP12_RECORD(PVP3);
        return true;
    case 4007008:
        layouts().openScene(SCENE_STORE, false, false, "6");
        return true;
    case 4007009:
        offerFights(*this, PVP3);
        return true;
    // Two buttons of a row lead to the same popup; the row's index is also the index in
    // opponents_.
    case 4007010:
    case 4007011:
        showOpponent(ui::rowOf(sender));
        return true;
    case 4007012:
        hub().ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(PVP3);
        return true;
    default:
        return false;
    }
}

// --- Records

void PVPSpecialLayer::showRecords()
{
    struct Sum {
        int fights = 0;
        double points = 0;
    } won, lost;
    for (const ST_PVP3_Record& record : records) {
        // Each fight goes into one of two sums, chosen by the player's result and not by the sign
        // of its points.
        Sum& sum = record.isWon() ? won : lost;
        ++sum.fights;
        sum.points += record.pointChange;
    }
    // Points keep the sign they were sent with, hence the addition: 12.5 won and -20 lost make
    // -7.50, shown in kLoss. A total of exactly 0 takes kWin.
    const double total = won.points + lost.points;

    closePopupNamed(kRecordPopup); // a second press before the answer
    pushPopup(kRecordPopup);
    Node* sums = ui::find(popupRoot(), {30000});
    const auto fights = [](int count) { return text::format("(%d%s)", count, ui::words("ui.battle")); };
    ui::setText(sums, {9000}, ui::words("ui.total"));
    ui::setText(sums, {9001}, points(total));
    ui::setColor(sums, {9001}, total < 0 ? kLoss : kWin);
    ui::setText(sums, {9002}, fights(won.fights + lost.fights));
    ui::setText(sums, {9003}, points(won.points));
    ui::setText(sums, {9004}, fights(won.fights));
    ui::setText(sums, {9005}, points(lost.points));
    ui::setText(sums, {9006}, fights(lost.fights));
    ui::fillTable(popupRoot(), {500000}, records.size(),
        [this, list = records](Node& row, int index) { fillRecord(row, list[static_cast<std::size_t>(index)]); });
    hub().Record_MAINSTATUS_CHANGE_CHECK(leagueRow(PVP3).news);
}

void PVPSpecialLayer::fillRecord(Node& row, const ST_PVP3_Record& record)
{
    ST_PlayerBasic opponent = record.opponent;
    // A computer's team has no profile picture, so a face is taken from the record's first team.
    // Only the local copy is changed.
    if (opponent.uniqueNumber == 0)
        opponent.profileImage = ui::faceOfTeam(record.first);
    ui::showPlayer(&row, opponent, {.face = 8006, .frame = 8007, .level = 9003, .name = 9001});
    ui::setText(&row, {9002}, ui::timeSince(record.time));
    const bool isWon = record.isWon();
    for (const int tag : {8001, 8009, 9009})
        ui::show(&row, {tag}, isWon);
    for (const int tag : {8002, 8010, 9010})
        ui::show(&row, {tag}, !isWon);
    // Both labels get the number, as the loops above have already hidden the one that does not fit
    // the result.
    for (const int tag : {9009, 9010})
        ui::setText(&row, {tag}, points(record.pointChange));
}

// --- Grades

void PVPSpecialLayer::tellNewGrade()
{
    // The player's number is part of the key, so accounts on one device do not mix: number 42 uses
    // unique.42.last.pvp3.time and the same with point.
    const std::string prefix = text::format("unique.%lld.last.pvp3.", player()->profile.uniqueNumber);
    auto& settings = engine::settings();
    const std::time_t now = Player::getCurrentTimeT();
    const std::time_t last = settings.getInt(prefix + "time");
    // Compares once per game day: a check made since the day began ends it here, and the stored
    // point stays the one from that check.
    if (last != 0 && last >= gameDayStart(now))
        return;
    settings.setInt(prefix + "time", static_cast<std::int32_t>(now));
    // The old point has to be read before the next line overwrites it.
    const int before = settings.getInt(prefix + "point");
    settings.setInt(prefix + "point", Get_MyPVP3BattlePoint());
    // On the very first check there is nothing to compare with; it only stores the starting point.
    if (last != 0 && gradeOf(before) != gradeOf(Get_MyPVP3BattlePoint()))
        _showGradePopup(gradeOf(before), gradeOf(Get_MyPVP3BattlePoint()));
}

void PVPSpecialLayer::_showGradePopup(int oldGrade, int newGrade)
{
    // Keeps both within 1 to kWorstGrade. Different values can become equal by this, such as 21
    // and 25, and then no popup appears.
    oldGrade = std::clamp(oldGrade, 1, kWorstGrade);
    newGrade = std::clamp(newGrade, 1, kWorstGrade);
    if (oldGrade == newGrade)
        return;
    // A smaller number is a better grade, so going from 5 to 4 is a rise.
    const bool isBetter = newGrade < oldGrade;
    const std::string key = isBetter ? "ui.pvp3.upgrade." : "ui.pvp3.downgrade.";
    pushPopup("PopupPVP3Grade.xml");
    Node* root = popupRoot();
    if (isBetter)
        shine(ui::find(root, {8009}));
    ui::show(root, {isBetter ? 8001 : 8002});
    ui::setText(root, {9000}, ui::words(key + "1"));
    ui::setText(root, {9001}, ui::words(key + "2", gradeName(newGrade)));
    ui::setText(root, {9002}, gradeName(oldGrade));
    ui::setText(root, {9003}, gradeName(newGrade));
    ui::setPicture(root, {8003}, gradePicture(oldGrade));
    ui::setPicture(root, {8004}, gradePicture(newGrade));
    onPopup(ui::kPopupOk, nullptr);
}

void PVPSpecialLayer::showRules()
{
    pushPopup("PopupPVP3Explanation.xml");
    Node* page = ui::find(popupRoot(), {50000, 10000, 10000});
    ui::setText(page, {9000}, ui::words("ui.pvp3.exp.title"));
    for (int line = 1; line <= 7; ++line)
        ui::setText(page, {9000 + line}, ui::words(text::format("ui.pvp3.rule.%d", line)));
}
