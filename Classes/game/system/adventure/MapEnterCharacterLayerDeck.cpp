// Teams that only the server keeps: to defend in a league, or to gather in the forest.
#include "GameContext.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapEnterCharacterLayer.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

namespace {

// Sends a team to the server for keeping and applies the answer to the player's data. pressSave
// checks the size, and storeDeck chooses between a league deck, a new gathering and a change to a
// running one. A second path, offerToMove, takes a hero out of another gathering with the same
// change request. awaitsMove_ tells onGatherersChanged which of the two was answered, and
// gatherers_ must keep the list that was sent until then.
constexpr int kGatherAlarms = 7; // the alarm of slot 0
constexpr const char* kMovePopup = "ExistInOtherDeck_PopupOkCancel.xml";
constexpr int kMoveCancel = 22007004;

}

// --- The forest: a hero gathers in one place at a time

void MapEnterCharacterLayer::clearFinishedGatherings()
{
    // The end time counts as finished here, while otherGatherSlot asks for a later one, so no
    // gathering is both cleared and still busy.
    for (ST_MysteriousForest_GatherStatus& gather : player()->forest.gatherSlots)
        if (gather.endTime <= Player::getCurrentTimeT())
            std::fill(std::begin(gather.characters), std::end(gather.characters), ST_Character());
}

int MapEnterCharacterLayer::otherGatherSlot(int hero) const
{
    // The slot being edited does not count as another place. Without a caller, -1 matches no slot
    // and every one is searched.
    const int own = caller() ? caller()->gatherChoice().slot : -1;
    const auto& gatherings = player()->forest.gatherSlots;
    for (int slot = 0; slot < static_cast<int>(gatherings.size()); ++slot) {
        const auto& gather = gatherings[static_cast<std::size_t>(slot)];
        if (slot != own && gather.endTime > Player::getCurrentTimeT()
            && std::any_of(std::begin(gather.characters), std::end(gather.characters),
                [&](const ST_Character& other) { return other.id == hero; }))
            return slot;
    }
    return -1;
}

void MapEnterCharacterLayer::offerToMove(int hero)
{
    if (IS_GLOBAL_VERSION)
        return;
    // The hero must be busy in another slot: movedFrom_ is used as an index right away, and the -1
    // of a failed search is no valid one.
    movedFrom_ = otherGatherSlot(hero);
    gatherers_ = {};
    std::size_t left = 0;
    // The others move up without gaps. From 4, 9 and an empty place, moving 9 leaves just 4 at the
    // front.
    for (const ST_Character& other : player()->forest.gatherSlots[static_cast<std::size_t>(movedFrom_)].characters)
        if (other.id > 0 && other.id != hero)
            gatherers_[left++] = other;
    // Taking the only hero would leave the gathering empty, so this is refused and nothing is
    // sent.
    if (left == 0)
        return toast("ui.mysteryforest.popuptext.existinotherdeckonly");
    pushMessage("PopupOkCancel.xml", kMovePopup, ui::words("ui.mysteryforest.popuptext.existinotherdeck"),
        {ui::kPopupOk, kMoveCancel});
    onPopup(kMoveCancel, {});
    inPopup(ui::kPopupOk, [this](Node*) { // open until the server answers
        // The exchange lets only the first press send; later ones find the flag set until the
        // answer clears it.
        if (!std::exchange(awaitsMove_, true))
            hub().ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(
                gatherers_, static_cast<std::uint8_t>(movedFrom_));
    });
}

// --- Saving

void MapEnterCharacterLayer::pressSave()
{
    player()->InitMapClearData();
    // Only a new gathering outside the global edition may have fewer heroes than kDeckSize.
    const bool mayBeSmall = entry_.kind == BATTLE_GATHER && !IS_GLOBAL_VERSION;
    if (!mayBeSmall)
        return team_.size() == kDeckSize ? storeDeck() : toast("ui.pvp2.deck.set.error.5");
    if (team_.empty())
        return toast("ui.map.enter.min.member");
    if (team_.size() == kDeckSize || player()->characters().GetCharacterCount() < kDeckSize)
        return storeDeck();
    Node* root = pushMessage("PopupOkCancel.xml", "popup.warn.set.member.count", ui::words("ui.map.enter.set.continue"),
        {ui::kPopupClose, ui::kPopupOk});
    ui::setText(root, {9001}, ui::words("ui.map.enter.not.enough.member"));
    onPopup(ui::kPopupOk, [this] { storeDeck(); });
}

void MapEnterCharacterLayer::storeDeck()
{
    // A league number of 0 means no league. This request needs nothing from the caller, so it
    // comes before that check.
    if (const int league = rules().league)
        return hub().ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(static_cast<std::uint8_t>(league), teamIds());
    if (!caller())
        return;
    const GatherChoice choice = caller()->gatherChoice();
    if (entry_.kind == BATTLE_GATHER)
        return hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_START(
            teamIds(), choice.slot, choice.type, choice.tree);
    // Built anew without gaps and kept, because onGatherersChanged calculates and stores from it.
    // awaitsMove_ stays false, so that answer closes the screen.
    gatherers_ = {};
    std::size_t count = 0;
    for (const int id : teamIds())
        if (const ST_Character* hero = player()->GetCharacter(id))
            gatherers_[count++] = *hero;
    hub().ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(gatherers_, choice.slot);
}

void MapEnterCharacterLayer::onLeagueDeckStored()
{
    if (!storesDeck() || isGathering())
        return;
    const PlayerPvp& pvp = player()->pvp;
    const auto league = static_cast<std::size_t>(rules().league);
    // Leagues count from 1: league 1 reads leagues[0]. A number beyond the list takes the separate
    // pvp3Deck.
    CTeamSetMgr::save(entry_.kind, league <= pvp.leagues.size() ? pvp.leagues[league - 1].defenseDeck : pvp.pvp3Deck);
    if (caller())
        caller()->leagueDeckStored();
    layouts().CloseScene(true, 1);
}

void MapEnterCharacterLayer::onGatheringBegun(const PacketReader& reply)
{
    const int slot = reply.u8(4);
    // The slot comes from the packet and is checked before it serves as slot and alarm number.
    if (reply.i32(0) == 1 && slot < kForestSlots)
        leaveGatherers(slot);
}

void MapEnterCharacterLayer::leaveGatherers(int slot)
{
    if (entry_.kind != BATTLE_GATHER)
        return;
    if (caller())
        caller()->forestTeamDone(BATTLE_GATHER, slot);
    // Slot 2, for example, gives alarm 9.
    player()->alarms.push_back(kGatherAlarms + slot);
    layouts().CloseScene(true, 1);
}

void MapEnterCharacterLayer::onGatherersChanged(const PacketReader& reply)
{
    // Cleared even when the server refuses, so that the button in the popup can send again.
    const bool isMove = std::exchange(awaitsMove_, false);
    const std::size_t slot = reply.u8(4);
    auto& gatherings = player()->forest.gatherSlots;
    if (reply.i32(0) != 1 || slot >= gatherings.size())
        return;
    // The yield follows from the type of the slot and the power of the list that was sent.
    const float yield = Player::forestYieldPerMinute(gatherings[slot].type, ui::battlePower(gatherers_));
    player()->SetMysteriousForest_GatherDeckAlter(
        static_cast<int>(slot), yield, reply.i32(5), reply.f32(9), gatherers_);
    // A plain change ends the screen; a move only cleared the way for picking the hero, so the
    // screen stays.
    if (!isMove) {
        if (caller())
            caller()->forestTeamDone(static_cast<BattleKind>(entry_.kind), -1);
        return layouts().CloseScene(true, 1);
    }
    closePopupNamed(kMovePopup, true);
    showList(); // the hero can be picked now
}
