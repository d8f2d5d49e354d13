// Who has attacked the player's gatherers, how it went, and the gift for each attack.
#include "GameContext.h"
#include "data/CharacterStat.h"
#include "game/system/challenge/MysteriousForestLayer.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// Fills a popup from records that the server sends one by one: showAttacks asks for them,
// onAttacks gathers them in arriving_ and moves them to attacks_ once the end packet is in, and
// listAttacks draws the rows. Row buttons hand back a row number that is used as an index into
// attacks_, so table and list have to keep the same order. A gift request notes its record ids in
// asked_, which blocks further requests until the reply; on success those records are marked as
// rewarded and the table is redrawn.
constexpr const char* kAttacks = "MysteriousForestDefenseRecordPopup.xml";
constexpr int kTakeAll = 22007004;
constexpr std::size_t kMostAsked = 32; // in one request

// Clamped at zero, so a record stamped ahead of the current time reads as 0 minutes. 93780 seconds
// give 1 day, 2 hours and 3 minutes; once there are days, hours are printed even when they are 0.
// The trailing space separates the age from the outcome that fillAttack appends.
std::string ageOf(std::time_t time)
{
    const long seconds = std::max<long>(Player::getCurrentTimeT() - time, 0);
    const long days = seconds / 86400;
    const long hours = seconds / 3600 % 24;
    std::string age;
    if (days > 0)
        age += text::format("%d%s ", days, ui::words("ui.time.day"));
    if (days > 0 || hours > 0)
        age += text::format("%d%s ", hours, ui::words("ui.time.hour.amount"));
    return age + text::format("%d%s ", seconds / 60 % 60, ui::words("ui.time.minute"));
}

// An id of 0 or less marks an empty place: its box is hidden and left unfilled.
void showFighter(engine::Node* box, const ST_Character& hero, const ST_CharacterBattleStatus& status)
{
    constexpr double fullEnergy = 1000;
    ui::show(box, {}, hero.id > 0);
    if (!box || hero.id <= 0)
        return;
    const Player& player = *AbsLayer::player();
    const double full = GetCharacterLifeForce(hero, player.GetCharacterInfoMgr(), player.GetItemInfoMgr(),
        player.GetSkillInfoMgr(), player.GetWeaponInfoMgr(), nullptr, nullptr);
    // A stored life of -1 stands for unhurt and is replaced by the full life, at least 1, so such
    // a fighter never gets the 8003 mark below.
    const double life = status.life == -1 ? std::max(full, 1.0) : int{status.life};
    ui::showHero(box, hero);
    // The maximum is held at 1 or more so that the bar never has an empty range; a full life of 0
    // draws an empty bar.
    ui::setBar(box, {8005}, full > 0 ? life : 0, std::max(full, 1.0));
    ui::setBar(box, {8007}, int{status.skillEnergy}, fullEnergy);
    ui::show(box, {8003}, life < 1);
}

}

void MysteriousForestLayer::showAttacks()
{
    attacks_.clear();
    asked_.clear();
    pushPopup(kAttacks);
    // Needs the popup pushed first, as it does nothing unless that is on top. With the list still
    // empty it also turns on the text for no attacks, which is why that is hidden right after.
    listAttacks();
    ui::hide(popupRoot(), {ui::kText}); // nobody knows yet
    inPopup(ui::kPopupOk, [this](Node* sender) { takeGift(ui::rowOf(sender)); });
    inPopup(ui::kPopupSecond, [this](Node* sender) { showAttackTeams(ui::rowOf(sender)); });
    inPopup(kTakeAll, [this](Node*) { takeAllGifts(); });
    hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_LIST();
}

void MysteriousForestLayer::onAttacks(const Packet& packet)
{
    const PacketReader body = packet.payloadReader();
    switch (packet.id) {
    case reply::ForestDefencesBegin:
        attacks_.clear();
        return arriving_.clear();
    case reply::ForestDefences:
        // A payload too short for a whole Attack is dropped instead of being read past its end.
        if (body.holds(0, sizeof(Attack)))
            arriving_.push_back(body.at<Attack>(0));
        return;
    case reply::ForestDefencesEnd:
        // Turns the order round: the last record to arrive becomes row 0.
        attacks_.assign(arriving_.rbegin(), arriving_.rend());
        arriving_.clear();
        return listAttacks();
    case reply::ForestDefenceRewarded:
        if (body.i32(0) == 1)
            return onGiftsTaken(ui::words("ui.mysteryforest.popuptext.attackedrewardreceive"));
        // A refusal has to empty asked_ too, or both gift buttons would stay dead until the popup
        // is opened anew.
        return asked_.clear();
    case reply::ForestDefencesRewarded:
        if (body.i32(8) == 1)
            return onGiftsTaken(
                ui::words("ui.mysteryforest.popuptext.attackedrewardallreceive", body.i32(0), body.i32(4)));
        asked_.clear();
        if (!isTopPopup(kAttacks))
            return;
        pushMessage("PopupOkCancel.xml", "MysteriousForestDefenseRecord.PopupOkCancel.xml",
            ui::words("ui.mysteryforest.popuptext.attackedrewardallreceivefail", body.i32(0), body.i32(4)),
            {ui::kPopupSecond});
        return onPopup(ui::kPopupSecond, nullptr);
    default:
        return;
    }
}

void MysteriousForestLayer::listAttacks()
{
    if (!isTopPopup(kAttacks))
        return;
    ui::show(popupRoot(), {kTakeAll},
        std::any_of(attacks_.begin(), attacks_.end(), [](const Attack& attack) { return attack.isRewarded == 0; }));
    ui::show(popupRoot(), {ui::kText}, attacks_.empty());
    ui::refillTable(popupRoot(), {550000}, attacks_.size(), [this](Node& row, int index) { fillAttack(row, index); });
}

void MysteriousForestLayer::fillAttack(Node& row, int index)
{
    const Attack& attack = attacks_[static_cast<std::size_t>(index)];
    const bool isGold = attack.type == 1;
    const char* outcome = attack.isRobbed == 0 ? "ui.mysteryforest.record.win"
        : isGold                               ? "ui.mysteryforest.gold.record.lose"
                                               : "ui.mysteryforest.grow.record.lose";
    ui::show(&row, {8000}, attack.isRobbed == 0);
    ui::show(&row, {8001}, attack.isRobbed != 0);
    // The name fields may fill all 32 bytes without a terminator, so strnlen bounds the read.
    ui::setText(&row, {9000}, std::string(attack.attacker.nickName, strnlen(attack.attacker.nickName, 32)));
    ui::setText(&row, {9001}, text::format("( %s )", std::string(attack.serverName, strnlen(attack.serverName, 32))));
    ui::setText(&row, {9002}, ageOf(attack.time) + ui::words(outcome));
    // Type 1 gets icon 8002, other types 8003; an amount of 0 hides both icons and the number.
    ui::show(&row, {8002}, attack.amount != 0 && isGold);
    ui::show(&row, {8003}, attack.amount != 0 && !isGold);
    ui::show(&row, {9003}, attack.amount != 0);
    ui::setNumber(&row, {9003}, attack.amount);
    ui::show(&row, {ui::kPopupOk}, attack.isRewarded == 0);
}

void MysteriousForestLayer::showAttackTeams(int index)
{
    if (index < 0 || index >= static_cast<int>(attacks_.size()))
        return;
    const Attack& attack = attacks_[static_cast<std::size_t>(index)];
    pushPopup("MysteriousForestDefenseRecordDeckInfoPopup.xml");
    const auto showSide = [this](int tag, const ST_PlayerBasic& fighter, bool isWinner, const auto& heroes,
                              const auto& statuses) {
        Node* side = ui::find(popupRoot(), {tag});
        ui::showPlayer(side, fighter);
        ui::show(side, {8003}, isWinner);
        ui::show(side, {8004}, !isWinner);
        // Boxes are tagged from 10000 upwards: place 0 is 10000, place 1 is 20000.
        for (int place = 0; place < kDeckSize; ++place)
            showFighter(ui::find(side, {10000, (place + 1) * 10000}), heroes[place], statuses[place]);
    };
    const bool isRobbed = attack.isRobbed != 0;
    showSide(10000, attack.attacker, isRobbed, attack.attackers, attack.attackerStatuses);
    showSide(20000, player()->GetPlayerBasic(), !isRobbed, attack.defenders, attack.defenderStatuses);
    hub().ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK();
}

// --- Gifts

void MysteriousForestLayer::takeGift(int index)
{
    if (index < 0 || index >= static_cast<int>(attacks_.size()) || !asked_.empty())
        return;
    const Attack& attack = attacks_[static_cast<std::size_t>(index)];
    if (attack.isRewarded == 0 && check_PointOver(POINT_FOREST_STAMINA, 1, 0, ui::find(popupRoot(), {20000}))) {
        // Set before sending, so a second tap finds asked_ filled and is ignored until the reply.
        asked_ = {attack.id};
        hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_RECEIVE(asked_);
    }
    hub().ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK();
}

// One request carries at most 32 ids: with 40 gifts open the first 32 rows are asked for, and the
// other 8 keep the button visible for another round. The stamina check is given the number of ids
// that will really be sent.
void MysteriousForestLayer::takeAllGifts()
{
    if (!asked_.empty())
        return;
    std::vector<std::int64_t> open;
    for (const Attack& attack : attacks_)
        if (attack.isRewarded == 0 && open.size() < kMostAsked)
            open.push_back(std::int64_t{attack.id});
    if (!open.empty()
        && check_PointOver(POINT_FOREST_STAMINA, static_cast<int>(open.size()), 0, ui::find(popupRoot(), {20000}))) {
        asked_ = std::move(open);
        hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_ALL_RECEIVE(asked_);
    }
    hub().ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK();
}

// Marks the records before looking for the popup, so attacks_ is right even if the popup is no
// longer on top. The table is redrawn before the message is pushed, because listAttacks gives up
// when another popup covers its own.
void MysteriousForestLayer::onGiftsTaken(const std::string& message)
{
    for (Attack& attack : attacks_)
        if (std::find(asked_.begin(), asked_.end(), std::int64_t{attack.id}) != asked_.end())
            attack.isRewarded = 1;
    asked_.clear();
    if (!isTopPopup(kAttacks))
        return;
    listAttacks();
    pushMessage("PopupOkCancel.xml", "MysteriousForestDefenseRecord.PopupOkCancel.xml", message, {ui::kPopupSecond});
    onPopup(ui::kPopupSecond, nullptr);
}
