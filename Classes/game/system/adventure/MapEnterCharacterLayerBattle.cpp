// The way into the battle: the server is asked, the heroes run to the door, and the script gets its record.
#include "GameContext.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "engine/text/RichText.h"
#include "game/system/adventure/BattleSetup.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapEnterCharacterLayer.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// Carries a chosen team from the start button into the running battle. pressStart checks the team,
// confirmMercenary leads on to _goBattle, and sendStart sends a request or starts at once,
// depending on rules().start. An answer either gives the button back through startAgain, records
// the acceptance, or goes on to _startBattleEnterAction, which fills battle_ before anything
// moves. Timers then play the run, and _transitToGamePlay hands battle_ to the Lua script.
// isAsked_ lasts from the request until that hand-over, and isRunning_ covers the animation,
// during which startAgain does nothing.
constexpr int kStart = 4007002;
constexpr int kAccepted = 1;
constexpr int kSingleOk = ui::kPopupSecond;
constexpr const char* kLoadingPicture = "battle_loading";
constexpr const char* kGatheringEnded = "ResultFailGatherEnded_PopupOkCancel.xml";
constexpr const char* kTrailIsCold = "RobTimeOver_PopupOkCancel.xml";
constexpr const char* kGatheringEndedText = "ui.mysteryforest.popuptext.gatherfinish";

// The tower and robbery answers use this text directly, because their result codes are not looked
// up in kMapRefusals.
constexpr const char* kMercenaryRefused = "ui.E_MAP_ENTER_RESULT_FAIL_CAN_NOT_USE_GUILD_MERCENARY";

// Indexed by the result code of the map answer, so the order is part of the protocol: code 2 gives
// the stamina text, and the last valid code is 13. The gap at 1 keeps later entries in place;
// onMapEntered returns on kAccepted before it reads the table, so the null is not shown.
constexpr const char* kMapRefusals[] = {
    "ui.E_MAP_ENTER_RESULT_FAIL",
    nullptr, // accepted
    "ui.E_MAP_ENTER_RESULT_FAIL_STAMINA_NEED",
    "ui.E_MAP_ENTER_RESULT_FAIL_PASSTICKET_NEED",
    "ui.E_MAP_ENTER_RESULT_FAIL_PASSTICKET_BUY",
    "ui.E_MAP_ENTER_RESULT_FAIL_PASSTICKET_BUY_CRYSTAL_USE",
    "ui.E_MAP_ENTER_RESULT_FAIL_MAKE_DROPITEM_FAIL",
    "ui.E_MAP_ENTER_RESULT_FAIL_NOT_EXIST_GUILD_MERCENARY",
    "ui.E_MAP_ENTER_RESULT_FAIL_CAN_NOT_USE_GUILD_MERCENARY",
    "ui.E_MAP_ENTER_RESULT_FAIL_ITEMEVENT_MULTIPLY",
    "ui.E_MAP_ENTER_RESULT_FAIL_GAMEMONEYEVENT_MULTIPLY",
    "ui.E_MAP_ENTER_RESULT_FAIL_SPECIALMAP_CLEARCOUNT_MULTIPLY",
    "ui.E_MAP_ENTER_RESULT_FAIL_SPECIALMAP_ENTERTRY_FAIL",
    "ui.E_MAP_ENTER_RESULT_FAIL_GUILDEXP_CHANGE",
};

// Every code gets a text, since unlisted ones fall to the UNKNOWN key; the caller can pass the
// result straight to toast.
const char* attackRefusal(int result)
{
    switch (result) {
    case 50000:
        return "ui.PVP_ATTACK_END_ERROR.TIME";
    case 50001:
        return "ui.pvp.error.target.invalid";
    case 50002:
        return "ui.PVP_ATTACK_END_ERROR.INVALID_TARGET";
    default:
        return "ui.PVP_ATTACK_END_ERROR.UNKNOWN";
    }
}

}

// --- Asking the server

void MapEnterCharacterLayer::pressStart()
{
    if (team_.empty() || isAsked_ || isEntering_)
        return;
    // The press is remembered, not lost: _finishLoad calls pressStart again when the last figure
    // is there, and the checks then run anew on the team as it is by that time.
    if (isLoadingFigures()) { // they all run to the door
        startsWhenLoaded_ = true;
        return;
    }
    // Teams in pick order must be full. The other kinds may go with fewer heroes, after a warning.
    if (rules().isInPickOrder)
        return team_.size() == kDeckSize ? confirmMercenary() : toast("ui.pvp2.deck.set.error.5");
    // A player who owns fewer than kDeckSize heroes cannot fill the team, so the warning would be
    // pointless.
    if (team_.size() == kDeckSize || player()->characters().GetCharacterCount() < kDeckSize)
        return confirmMercenary();
    Node* root = pushMessage("PopupOkCancel.xml", "popup.warn.member.count", ui::words("ui.map.enter.continue"),
        {ui::kPopupClose, ui::kPopupOk});
    ui::setText(root, {9001}, ui::words("ui.map.enter.not.enough.member"));
    onPopup(ui::kPopupOk, [this] { confirmMercenary(); });
}

void MapEnterCharacterLayer::_goBattle()
{
    // Checked again because a popup may have been open since pressStart made the same test.
    if (isAsked_ || isEntering_)
        return;
    // Must be set before sendStart: the answer handlers drop answers while it is false, and the
    // direct starts run the whole of _startBattleEnterAction inside that call, whose failure path
    // clears it again.
    isAsked_ = true;
    isAccepted_ = false;
    ui::enable(getView(), {10000, 10000, kStart}, false);
    layouts().setIsPlaySndEffect(false);
    // False means that nothing was sent or started, so no answer will come to release the button.
    if (!sendStart())
        startAgain();
}

// Among the team's places; 0 without one, too.
std::uint8_t MapEnterCharacterLayer::mercenaryPlace() const
{
    // The place is an index into the same teamIds() order that the request carries. With ids 7,
    // 12, 30 and mercenary 12 the result is 1; without a mercenary the search is for ids[0] and
    // ends at 0.
    const HeroIds ids = teamIds();
    const auto found = std::find(ids.begin(), ids.end(), mercenary_ ? int{mercenary_->hero.id} : ids[0]);
    return static_cast<std::uint8_t>(found - ids.begin());
}

// Returns true once a request is out or the entrance was tried, false if the caller has to undo
// its preparations. An owner of 0 tells the server that no mercenary comes along.
bool MapEnterCharacterLayer::sendStart()
{
    const HeroIds ids = teamIds();
    const std::int64_t owner = mercenary_ ? mercenary_->owner : 0;
    const std::uint8_t place = mercenaryPlace();
    switch (rules().start) {
    case TeamStart::AttackPlayer:
        return attackPlayer();
    case TeamStart::Rob:
        return rob();
    case TeamStart::ClimbTower:
        // A newly chosen mercenary has to be granted by the server first, and onTowerEntered
        // continues from there. With a stored one, or none, there is nothing to ask and the case
        // falls through to the immediate start.
        if (mercenary_ && !storedMercenary()) {
            hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_GUILD_MERCENARY_USE(owner, mercenary_->hero.id);
            return true;
        }
        [[fallthrough]];
    case TeamStart::AtOnce:
        sounds().playEffect(SoundManager::BATTLE_START);
        _startBattleEnterAction();
        return true;
    case TeamStart::EnterRaid:
        isEntering_ = true;
        // Drops of an earlier try must go, because fillBattle passes whatever these lists hold to
        // the battle.
        drops_.clear();
        guildDrops_.clear();
        // The countdown would otherwise go on behind the entrance; startAgain brings it back for a
        // guild raid.
        cancel("raidCountdown");
        hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER(static_cast<std::uint8_t>(entry_.place), ids, owner, place);
        return true;
    case TeamStart::EnterMap:
        isEntering_ = true;
        drops_.clear();
        // The map request has no field for the boss hero or the difficulty, so the hub is given
        // both before it is sent.
        if (entry_.kind == BATTLE_PROVE) {
            hub().setProveBossCharUnique(entry_.bossHero);
            hub().setProveMapDifficulty(static_cast<std::uint8_t>(entry_.difficulty));
        }
        hub().ZYRPlayer_PACKET_REQ_MAP_ENTER(entry_.mapId, ids, owner, place);
        return true;
    // These kinds do not lead into a battle from here; a deck to be stored goes through pressSave.
    case TeamStart::None:
    case TeamStart::StoreDeck:
        return false;
    }
    return false;
}

bool MapEnterCharacterLayer::attackPlayer()
{
    if (!ENGINE_ASSERT(caller()))
        return false;
    const auto opponent = caller()->teamOpponent();
    // A negative unique number counts as no opponent, and the attack is not sent.
    if (!opponent || opponent->player.uniqueNumber < 0)
        return false;
    hub().ZYRPlayer_PACKET_REQ_PVP_ATTACK_BEGIN(
        static_cast<std::uint8_t>(rules().league), teamIds(), opponent->player.uniqueNumber, opponent->rank);
    return true;
}

bool MapEnterCharacterLayer::rob()
{
    const auto& searched = player()->forest.searched;
    if (!caller() || !searched)
        return false;
    // At least one whole second must remain. With a deadline of 1000 the request still goes out at
    // 999, but at 1000 the difference is 0 and the popup comes instead.
    if (searched->enemy.gather.robDeadline - Player::getCurrentTimeT() < 1) {
        showGatheringIsOver(kTrailIsCold, "ui.mysteryforest.popuptext.robtimeover");
        return false;
    }
    hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_START(
        teamIds(), mercenary_ ? mercenary_->owner : 0, mercenaryPlace());
    return true;
}

void MapEnterCharacterLayer::startAgain()
{
    // Once the heroes run, the timed steps can no longer be called back, so a late refusal must
    // not open the way for a second start.
    if (isRunning_)
        return;
    isAsked_ = isAccepted_ = isEntering_ = false;
    // An empty team keeps the button off, in line with the first check in pressStart.
    ui::enable(getView(), {10000, 10000, kStart}, !team_.empty());
    if (entry_.kind == BATTLE_GUILD_RAID)
        showRaidCountdown();
}

// --- The answers

void MapEnterCharacterLayer::onMapEntered(const PacketReader& reply)
{
    if (!isAsked_)
        return;
    const int result = reply.i32(0);
    // Acceptance is only noted here and the sound played; unlike the tower and robbery answers,
    // this one does not open the door itself.
    if (result == kAccepted) {
        isAccepted_ = true;
        sounds().playEffect(SoundManager::BATTLE_START);
        return;
    }
    // A code outside the table has no text, so the player simply gets the button back.
    if (result < 0 || result >= static_cast<int>(std::size(kMapRefusals)))
        return startAgain();
    // isAsked_ stays set after a known refusal, so presses during the second before the reload
    // have no effect.
    toast(kMapRefusals[result]);
    // The answer to the data load allows the next try.
    once("reload", 1, [](float) { hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD(); });
}

void MapEnterCharacterLayer::onTowerEntered(const PacketReader& reply)
{
    // The tower request is sent only for a new mercenary; without one this answer belongs to
    // nothing chosen here.
    if (!isAsked_ || !mercenary_)
        return;
    if (reply.i32(0) != kAccepted) {
        startAgain();
        return toast(kMercenaryRefused);
    }
    // Tested again so that a mercenary who is already stored is not booked with the guild a second
    // time.
    if (!storedMercenary()) {
        player()->GetGuildMgr()->Guild_MercenaryUse(*player(), mercenary_->owner, mercenary_->hero.id, MERCENARY_TOWER);
        player()->SetTrialsTower_MercenaryCharacterWithPlayerDataAndBattleStatus(hiredNow());
    }
    sounds().playEffect(SoundManager::BATTLE_START);
    _startBattleEnterAction();
}

void MapEnterCharacterLayer::onRobberyBegun(const PacketReader& reply)
{
    if (!isAsked_)
        return;
    const int result = reply.i32(0);
    if (result != kAccepted) {
        startAgain();
        // Results 0 and 2 mean that the robbed gathering is over, and the popup leads out of the
        // forest. Another refusal, such as 3, concerns the mercenary, and the player may change
        // the team and try again.
        return result == 0 || result == 2 ? showGatheringIsOver(kGatheringEnded, kGatheringEndedText)
                                          : toast(kMercenaryRefused);
    }
    player()->dailyQuests().IncreaseDailyQuestClearCount(QUEST_FOREST_ATTACK, 1, Player::getCurrentTimeT());
    const StoredMercenary hired = hiredNow();
    // The use is booked before SetMysteriousForest_AttackStart receives the hired hero, while
    // storedMercenary still tells a new hire from a known one.
    if (mercenary_ && !storedMercenary())
        player()->GetGuildMgr()->Guild_MercenaryUse(
            *player(), mercenary_->owner, mercenary_->hero.id, MERCENARY_FOREST);
    player()->SetMysteriousForest_AttackStart(teamIds(), mercenary_ ? &hired : nullptr);
    // The -1 says that no gathering slot is meant; leaveGatherers passes a real one.
    if (caller())
        caller()->forestTeamDone(BATTLE_ROBBERY, -1);
    _startBattleEnterAction();
}

void MapEnterCharacterLayer::onAttackBegun(const PacketReader& reply)
{
    // The caller hears of the answer even if this screen no longer waits for it, so this has to
    // precede the isAsked_ check.
    if (caller())
        caller()->leagueAttackAnswered();
    if (!isAsked_)
        return;
    if (const int result = reply.i32(0); result != kAccepted) {
        // There is no startAgain here: the button stays off for the two seconds until the scene
        // closes.
        toast(attackRefusal(result));
        return once("leave", 2, [](float) { layouts().CloseScene(true, 1); });
    }
    sounds().playEffect(SoundManager::BATTLE_START);
    // The numbers are fixed offsets in the packet: the battle key at 13, the shift key at 25, and
    // the text of six right behind it at 26. The raid answer has the same pair at 46 and 47.
    const std::int64_t battleKey = reply.i64(13);
    shiftKey_ = reply.u8(25);
    keyText_ = reply.text(26, 6);
    // The opponent is asked for again, as attackPlayer did not keep him; if he is gone by now, the
    // start is given up.
    const auto opponent = caller() ? caller()->teamOpponent() : std::nullopt;
    if (!opponent)
        return startAgain();
    const std::int64_t target = opponent->player.uniqueNumber;
    // The first two leagues record the opponent's rank as well; any other league number ends in
    // the PVP3 branch, which does without it.
    if (rules().league == 1)
        player()->PVP1_Start(battleKey, teamIds(), target, opponent->rank);
    else if (rules().league == 2)
        player()->PVP2_Start(battleKey, teamIds(), target, opponent->rank);
    else
        player()->PVP3_Start(battleKey, teamIds(), target);
    _startBattleEnterAction();
}

void MapEnterCharacterLayer::onRaidEntered(const PacketReader& reply)
{
    if (!isAsked_)
        return;
    drops_.clear();
    if (reply.i32(0) != kAccepted) {
        // The raid does not look up its code: every refusal shows the general text of entry 0.
        toast(kMapRefusals[0]);
        return startAgain();
    }
    isAccepted_ = true;
    shiftKey_ = reply.u8(46);
    keyText_ = reply.text(47, 6);
    // The byte at 5 says whether a drop record follows at 54. When it is 0, drops_ stays empty.
    if (reply.u8(5) != 0)
        drops_.push_back(reply.at<ST_EnemyDropItem>(54));
}

void MapEnterCharacterLayer::showGatheringIsOver(const char* name, const char* key)
{
    // The popup is given a single button, and that button leads to leaveForest, since there is
    // nobody left to rob.
    pushMessage("PopupOkCancel.xml", name, ui::words(key), {kSingleOk});
    onPopup(kSingleOk, [this] { leaveForest(); });
}

void MapEnterCharacterLayer::leaveForest()
{
    player()->SetMysteriousForest_EnemySearch_Init();
    if (caller())
        caller()->forestTeamDone(static_cast<BattleKind>(entry_.kind), -1);
    layouts().CloseScene(true, 1);
}

// --- Through the door

void MapEnterCharacterLayer::_startBattleEnterAction()
{
    // The record comes first: while isRunning_ is still false, startAgain can undo everything.
    // After the lines below it no longer would.
    if (!fillBattle())
        return startAgain();
    layouts().hideChat();
    isEntering_ = true;
    isRunning_ = true;
    // showDoor may have failed to load the door; the entrance then goes on without it.
    if (s_pBGMapEnterArm)
        s_pBGMapEnterArm->play("door_start");
    sounds().playEffect("s/opendoor.mp3");
    once("runHeroes", 0.001f, [this](float) { CB_runHeros(); });
}

void MapEnterCharacterLayer::CB_runHeros()
{
    // Input is locked for the whole run. _transitToGamePlay must undo each of these three locks.
    layouts().setIsIgnoreMenuEvent(true);
    LayoutManager::enableAllButtons(getView(), false);
    LayoutManager::enableAllButtons(getMenu(), false);

    Node* stage = ui::find(getView(), {10000, 10000});
    // A node that this layout does not have is skipped, so one list of moves serves the different
    // kinds of battle.
    const auto move = [stage](int tag, float seconds, engine::Point way) {
        if (Node* node = ui::find(stage, {tag}))
            node->run(engine::moveBy(seconds, way));
    };
    for (int tab = 0; tab < TabCount; ++tab)
        move(2007002 + tab, 0.5f, {0, 1000});
    move(9003, 0.5f, {0, 1000});
    move(10000, 0.5f, {0, 1000});
    move(kStart, 1, {0, -1000});
    ui::hide(stage, {100000});
    ui::hide(getView(), {8008});
    ui::hide(getView(), {9009});

    for (std::size_t slot = 0; slot < slots_.size(); ++slot) {
        Node* place = slotNode(slot);
        // Name, power, mercenary mark and order marks would stay behind in the empty place when
        // the figure runs off.
        for (const int part : {8000, 9000, 9001, 8003, 10000})
            ui::hide(place, {part});
        for (const char* part : {"mask", "src"})
            ui::hide(place ? place->childNamed(part) : nullptr, {});
        // The shadow gets the same distance and time as the figure, which keeps the two together.
        // Both moves would take 2.5 seconds, but the battle begins at 2.2, when detachFigures
        // stops the figures on their way.
        if (Node* shadow = ui::find(place, {8004}))
            shadow->run(engine::moveBy(2.5f, {1300, 0}));
        if (slots_[slot].figure) {
            slots_[slot].figure->play("run");
            slots_[slot].figure->run(engine::moveBy(2.5f, {1300, 0}));
        }
    }
    showLoadingPicture();
    // These times fit the loading picture, which starts to fade in at 1.9 and is opaque at 2.1.
    // The stage vanishes as the fade begins, and the battle starts 0.1 seconds after its end.
    once("hideAll", 1.9f, [this](float) { callbackHide(); });
    once("battle", 2.2f, [this](float) { _transitToGamePlay(); });
}

void MapEnterCharacterLayer::callbackHide()
{
    // The background hidden here is shown again by showErrorExitLuaPopup if the script does not
    // start.
    for (const int part : {int{BG}, int{MENU}, int{RIGHT_TOP_MENU}, 5})
        ui::hide(this, {part});
    ui::hide(getView(), {10000, 8009});
    ui::hide(getView(), {10000, 10000});
}

// What opens soon is announced; otherwise anything that the player can use.
static const ST_Battle_Loading_Info* chooseLoadingPicture(const Player& player)
{
    const PlayerInfoMgr& table = *player.GetPlayerInfoMgr();
    const auto& pictures = table.GetBattleLoadingInfoList();
    // The next level is looked at first, then the one after. At level 9, contents that open at 10
    // win over those of 11.
    for (const int ahead : {1, 2}) {
        const int contents =
            table.Get_OpenContentsType_ByPlayerLevel(static_cast<std::int16_t>(player.purse.level + ahead));
        if (contents == 0)
            continue;
        const auto found = std::find_if(
            pictures.begin(), pictures.end(), [&](const auto& picture) { return picture.ucContentsType == contents; });
        if (found != pictures.end())
            return &*found;
        // Contents without a picture of their own end the search; the second level ahead is not
        // tried, and the general choice below follows.
        break;
    }
    // Keeps pictures from advertising what cannot be bought now. The set offer needs at least one
    // second left and neither set bought; product numbers not listed here pass.
    const auto isOnSale = [&player](int product) {
        const PlayerPurchases& purchases = player.purchases;
        switch (product) {
        case 2:
            return player.CanPurcahseDailyCrystalTicketCashItem();
        case 4:
        case 6:
            return player.CanPurcahseDailyStaminaTicketCashItem();
        case 3:
            return purchases.setOfferEnd - Player::getCurrentTimeT() >= 1 && !purchases.isSetBought
                && !purchases.isNewSetBought;
        default:
            return true;
        }
    };
    std::vector<const ST_Battle_Loading_Info*> known;
    // Contents with an opening level must already be open to the player; a level of 0 or less
    // means that there is no such condition.
    for (const ST_Battle_Loading_Info& picture : pictures)
        if (isOnSale(picture.ucCashItemType)
            && (table.Get_OpenLevel_ByContentsType(picture.ucContentsType) <= 0
                || player.Check_ContentsOpen_ByContentsType(picture.ucContentsType)))
            known.push_back(&picture);
    return known.empty() ? nullptr : known[static_cast<std::size_t>(engine::random31()) % known.size()];
}

void MapEnterCharacterLayer::showLoadingPicture()
{
    const ST_Battle_Loading_Info* chosen = chooseLoadingPicture(*player());
    // Without a choice the number is 0, so battle_loading0.jpg of the current language is tried.
    const std::string file = text::format(
        "Kelda/%s/image/battle_loading%d.jpg", hub().getLocaleString(), chosen ? int{chosen->ucLoadingID} : 0);
    // No file, or a picture already there, means no new one; the timers of the entrance do not
    // depend on it.
    if (childNamed(kLoadingPicture) || !engine::files().exists(file))
        return;
    const auto picture = Sprite::create(file);
    picture->setPosition(engine::director().visibleSize().width / 2, engine::director().visibleSize().height / 2);
    picture->setCascadeOpacity(true);
    picture->setOpacity(0);
    picture->run(engine::sequence({engine::wait(1.9f), engine::fadeIn(0.2f)}));
    add(picture, 10, kLoadingPicture);

    // The text needs an opening level above 0. It therefore also appears for contents already open
    // that came from the random choice.
    const int level = chosen ? player()->GetPlayerInfoMgr()->Get_OpenLevel_ByContentsType(chosen->ucContentsType) : 0;
    if (level <= 0)
        return;
    const auto announcement = engine::make<engine::RichText>();
    const std::string contents = ui::words(text::format("ui.unlock.contents.type.%d", int{chosen->ucContentsType}));
    LayoutManager::makeRichTextUI(announcement, ui::words("ui.ContentsOpen.BattleLoading", contents, level),
        ui::find<engine::Label>(getView(), {9000}), {213, 207, 207}, {228, 135, 42}, 30, '(', ')');
    announcement->setPosition(picture->width() / 2, 110);
    // Hidden until the picture itself begins to appear at 1.9 seconds.
    announcement->setVisible(false);
    announcement->run(engine::sequence({engine::wait(1.9f), engine::show()}));
    picture->add(announcement);
}

void MapEnterCharacterLayer::_transitToGamePlay()
{
    LayoutManager::enableAllButtons(getView(), true);
    LayoutManager::enableAllButtons(getMenu(), true);
    layouts().setIsIgnoreMenuEvent(false);
    isRunning_ = false;
    isAsked_ = false;
    // Ends the unfinished run and takes the figures off this screen before the script takes over,
    // as they are shared and used again.
    detachFigures();
    isInBattle_ = true;
    if (!startLuaBattle(battle_, {shiftKey_, keyText_}))
        showErrorExitLuaPopup();
}

void MapEnterCharacterLayer::showErrorExitLuaPopup()
{
    // The picture would cover the message, and callbackHide has removed the background behind it.
    ui::hide(childNamed(kLoadingPicture), {});
    ui::show(this, {BG});
    pushMessage("PopupOk_NotClose.xml", "ErrorExitLuaPopup.xml", ui::localized("battle_error_msg"));
    onPopup(ui::kPopupOk, [this] {
        isInBattle_ = true;
        notifyEnter(true);
    });
}

// --- The record

bool MapEnterCharacterLayer::fillBattle()
{
    // Where no key belongs to the battle, the values of an earlier start must not reach the script
    // through _transitToGamePlay.
    if (!keepsKey()) {
        shiftKey_ = 0;
        keyText_.clear();
    }
    const Player& me = *player();
    constexpr std::size_t wholeTeam = kDeckSize;
    // During the forced tutorial, before any map is cleared, a player with exactly kDeckSize
    // heroes takes them all, even if fewer were picked.
    if (tutorial().IsForcePlaying() && entry_.kind == BATTLE_MAP && !me.mapProgress().findLastMapClearInfo(0)
        && me.characters().GetCharacterCount() == kDeckSize && team_.size() < wholeTeam) {
        // Rebuilt from nothing, not topped up, so that a hero already picked does not appear
        // twice.
        team_.clear();
        for (int i = 0; i < kDeckSize; ++i)
            team_.push_back(me.characters().GetCharacterList()[i].id);
        saveTeam();
    }

    BattleSetup battle(entry_, caller());
    for (const int id : teamIds()) {
        const ST_Character* hero = heroOf(id);
        // An id without a hero is passed over, so a team below full size works.
        if (!hero)
            continue;
        // The owner is part of the status lookup: 0 stands for the player's own heroes.
        const std::int64_t owner = mercenary_ && mercenary_->hero.id == id ? mercenary_->owner : 0;
        // Used when no status is kept from an earlier battle. For a robbery the middle value is 0,
        // the same start that hiredNow gives a mercenary.
        const ST_CharacterBattleStatus fresh{-1, entry_.kind == BATTLE_ROBBERY ? 0 : -1, -1};
        battle.join(*hero, statusOf(id, owner).value_or(fresh));
    }
    if (mercenary_)
        battle.hire(mercenary_->hero.id, mercenary_->owner);
    battle.drop(drops_, guildDrops_);
    // The exchange compares with the old mark and then moves it up. With a mark of 12, map 13
    // tells its episode; if the highest episode map is 13, the next entry into 13 does not. Other
    // kinds of battle stop at the first condition and leave the mark alone.
    if (entry_.kind == BATTLE_MAP && entry_.mapId > std::exchange(shownEpisodes_, me.maps.highestEpisodeMap))
        battle.tellEpisode();
    if (!battle.meetOpponent()) {
        if (entry_.kind == BATTLE_ROBBERY)
            showGatheringIsOver(kGatheringEnded, kGatheringEndedText);
        return false;
    }
    // Written only after an opponent was found, so a failed start leaves the previous record
    // untouched.
    battle_ = battle.data();
    return true;
}
