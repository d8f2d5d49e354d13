/*
 * Prepares the pool of heroes for one kind of battle, turns presses into a team and hands server
 * replies to the steps that start or store it. Control runs from initData, which builds heroes_
 * and restores the last team, to initMenu, which needs both, and then to menuCallback and
 * updateDataOnTop. Three lists carry the state: heroes_ holds who may join, listed_ the part on
 * the open tab, team_ the picks in their order. A change of the picks by press ends in
 * teamChanged, which saves, redraws the list and then the figures. A mercenary is told from an own
 * hero of the same id by his owner, where 0 means the player.
 */
#include "game/system/adventure/MapEnterCharacterLayer.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/PlayerInfoMgr.h"
#include "engine/armature/Armature.h"
#include "engine/base/Log.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kInRow = 3;
constexpr int kFirstTab = 2007002;
// Box tags run on from here for the three places of a row, 3007002 to 3007004, and kMercenaryBox
// takes the next number. More places in a row would collide with it.
constexpr int kFirstBox = 3007002;
constexpr int kMercenaryBox = 3007005;
constexpr int kStart = 4007002;
constexpr int kSave = 4007003;
constexpr int kFirstFigure = 5007002;
constexpr int kNormalMaps = 0;
// Whole multiples light lamps: an energy of 2500 lights two.
constexpr int kFullEnergy = 1000; // of one skill
constexpr const char* kRaidClock = "raidCountdown";
constexpr const char* kRaidTimeOver = "guild_raid_enter_wait_timeover.xml";

constexpr engine::Color3 kBusy{100, 100, 100};

}

void MapEnterCharacterLayer::install()
{
    screenServices().showFailedBattle = [](AbsLayer& layer) {
        // The cast lets a layer of another type pass without effect.
        if (auto* team = dynamic_cast<MapEnterCharacterLayer*>(&layer))
            team->showErrorExitLuaPopup();
    };
}

MapEnterCharacterLayer::MapEnterCharacterLayer()
{
    if (player())
        shownEpisodes_ = player()->maps.highestEpisodeMap;
}

MapEnterCharacterLayer::~MapEnterCharacterLayer()
{
    // Without a player there is nothing to save for, and saveTeam isn't reached.
    if (player())
        saveTeam();
    // Presses are ignored while the heroes run. If the screen goes in that time, the lock has to
    // be lifted here, for it belongs to the layout manager and outlives this layer.
    if (isRunning_)
        layouts().setIsIgnoreMenuEvent(false);
    if (isLoadingFigures())
        tutorial().resumeProc();
    detachFigures();
}

TeamCaller* MapEnterCharacterLayer::caller() const
{
    // Null in two cases: the opener is gone, or it is a layer that doesn't implement TeamCaller.
    // Callers have to test for it at each use.
    return dynamic_cast<TeamCaller*>(opener_.get());
}

// --- Opening

void MapEnterCharacterLayer::initData(const char* entry)
{
    // The entry is copied, so the pointer needn't stay valid after this call. With null the
    // default entry stays.
    if (entry)
        entry_ = *reinterpret_cast<const TeamEntry*>(entry);
    ENGINE_ASSERT(entry_.kind >= 0 && entry_.kind < BATTLE_KIND_COUNT);
    // The weak pointer takes over from the raw one, which is then cleared so that nobody uses it
    // later by mistake.
    opener_ = entry_.caller;
    entry_.caller = nullptr; // it may die before this screen
    if (!player())
        return;
    if (isGathering())
        clearFinishedGatherings();
    // The order counts: restoreTeam accepts only ids found in heroes_, and it resets mercenary_,
    // so the mercenary has to be restored after it.
    listHeroes();
    restoreTeam();
    restoreMercenary();
    if (isGathering() && player()->isGuildMember()) {
        awaitsLent_ = true;
        hub().ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_CHARACTER_LIST();
    }
}

bool MapEnterCharacterLayer::mayJoin(const ST_Character& hero) const
{
    // This kind goes by gender alone and skips the level test. A hero without an info record is
    // refused.
    if (entry_.kind == BATTLE_SPECIAL_WOMAN) {
        const ST_CharacterInfo* info = player()->GetCharacterInfoMgr()->GetCharacterInfo(hero.id);
        return info && info->gender != 0;
    }
    const std::uint8_t contents = rules().noticeContents;
    // Contents of 0 mean no level limit. Otherwise a hero at exactly the opening level may join.
    return contents == 0 || hero.level >= player()->GetPlayerInfoMgr()->Get_OpenLevel_ByContentsType(contents);
}

void MapEnterCharacterLayer::listHeroes()
{
    heroes_.clear();
    const CharacterMgr& owned = player()->characters();
    std::vector<const ST_Character*> sorted;
    for (int i = 0; i < owned.GetCharacterCount(); ++i)
        if (const ST_Character& hero = owned.GetCharacterList()[i]; mayJoin(hero))
            sorted.push_back(&hero);
    const auto worth = [](const ST_Character* hero) {
        // The first three values are negated to sort downwards, so level outweighs star and star
        // outweighs rank: level 40 with 3 stars comes before level 39 with 5. The id, sorted
        // upwards, settles ties and keeps the order the same on each call.
        return std::tuple(-hero->level, -hero->star, -hero->reinforcementRank, int{hero->id});
    };
    std::sort(sorted.begin(), sorted.end(), [&](auto* one, auto* other) { return worth(one) < worth(other); });
    for (const ST_Character* hero : sorted)
        heroes_.push_back(int{hero->id});
    // Picks may have vanished since the last listing. heroOf looks at the mercenary first, so he
    // stays in the team though the player doesn't own him.
    std::erase_if(team_, [this](int id) { return !heroOf(id); });
}

void MapEnterCharacterLayer::restoreTeam()
{
    team_.clear();
    mercenary_.reset();
    const SavedTeam saved = CTeamSetMgr::load(entry_.kind);
    // Before the first normal map is cleared, a saved team is deleted and the screen starts empty.
    const bool isBeginner = entry_.kind == BATTLE_MAP && !player()->mapProgress().findLastMapClearInfo(kNormalMaps);
    // One saved hero who is owned but may not join discards the whole team, not just himself.
    // HasCharacter is asked first because the next call's result is dereferenced.
    const bool hasOutsider = entry_.kind == BATTLE_SPECIAL_WOMAN
        && std::any_of(saved.heroes.begin(), saved.heroes.end(),
            [this](int id) { return player()->HasCharacter(id) && !mayJoin(*player()->GetCharacter(id)); });
    if (isBeginner || hasOutsider)
        return CTeamSetMgr::clear(entry_.kind);
    for (const int id : saved.heroes) {
        const bool isListed = std::find(heroes_.begin(), heroes_.end(), id) != heroes_.end();
        // The mercenary's id is left out here, since restoreMercenary deals with him. isInTeam
        // drops duplicates, and the search in heroes_ drops ids that are no longer owned or no
        // longer qualify.
        if (isListed && id != saved.mercenary && !isInTeam(id) && !defendsElsewhere(id) && !isDead(id, 0))
            team_.push_back(id);
    }
}

// A lesson may want a hero in the team. He stands first in the list then.
void MapEnterCharacterLayer::tellTutorial()
{
    CTutorialProcMgr& guide = *CTutorialProcMgr::getInstance();
    const int wanted = guide.getCurTeamSetConditionCharUnique();
    const CTutorialStep* step = guide.getCurTutorialStep();
    // Goes on only if the lesson names a hero and its current step is a pause.
    if (wanted <= 0 || !step || step->getActionType() != CTutorialStep::PAUSE)
        return;
    // One jump of the step has to continue at the team setting and aim at this very hero.
    // Otherwise the condition belongs to another screen and must not be triggered.
    bool isAsked = false;
    for (int i = 0; i < step->getJumpCount(); ++i)
        isAsked |= step->getJump(i)->getContinueType() == CTutorialJump::ENTER_TEAM_SETTING
            && step->getJump(i)->getTargetTag() == wanted;
    if (!isAsked)
        return;
    const auto place = std::find(heroes_.begin(), heroes_.end(), wanted);
    // He can join if he is in the team already, or if he is listed and a place is free.
    const bool canJoin = isInTeam(wanted) || (team_.size() < kDeckSize && place != heroes_.end());
    // Moves him to the front and keeps the order of the others: 7, 3, 9 becomes 9, 7, 3 when 9 is
    // wanted. canJoin has ruled out the end of the list here, so place + 1 is valid.
    if (canJoin && !isInTeam(wanted))
        std::rotate(heroes_.begin(), place, place + 1);
    // The guide is told of both outcomes, 1 for possible and 0 for not.
    guide.triggerAtCondition(canJoin ? 1 : 0);
}

void MapEnterCharacterLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "MapEnterCharacterUITest.xml");
    if (!player())
        return;
    // Has to come before openTab, which draws the list in the order that this call may change.
    tellTutorial();
    Node* stage = ui::find(view, {10000, 10000});
    const bool hasMercenaries = rules().hasMercenaries && player()->isGuildMember();
    ui::show(stage, {kFirstTab + Mercenaries}, hasMercenaries);
    ui::show(stage, {kFirstTab + OtherHeroes}, !storesDeck());
    ui::show(stage, {kStart}, !storesDeck());
    ui::show(stage, {kSave}, storesDeck());
    showNotice();
    openTab(AllHeroes);
    // While the tutorial forces the player's steps he stays on the first tab. On map 1, before any
    // normal map is cleared, the list can't be scrolled either, so the hero put in front stays in
    // view.
    if (tutorial().IsForcePlaying()) {
        for (int tab = 0; tab < TabCount; ++tab)
            ui::enable(stage, {kFirstTab + tab}, false);
        auto* list = ui::find<engine::TableView>(stage, {10000, 500000});
        if (list && entry_.mapId == 1 && !player()->mapProgress().findLastMapClearInfo(kNormalMaps))
            list->setTouchEnabled(false);
    }
    showDoor();
    sounds().preloadEffect("s/opendoor.mp3");
}

void MapEnterCharacterLayer::showNotice()
{
    std::string notice = ui::localized(rules().notice);
    if (const std::uint8_t contents = rules().noticeContents)
        notice = ui::words(rules().notice, player()->GetPlayerInfoMgr()->Get_OpenLevel_ByContentsType(contents));
    constexpr int lastRoad = 15;
    // Road maps replace the text of the kind by one that depends on the place: none below 1, the
    // first text from 1 to 14, the second from 15 on.
    if (entry_.kind == BATTLE_MAP || entry_.kind == BATTLE_FOOD)
        notice = entry_.place < 1
            ? ""
            : ui::localized(entry_.place < lastRoad ? "ui.army.set.notion.00" : "ui.army.set.notion.01");
    ui::setText(getView(), {9009}, notice);
    if (entry_.kind != BATTLE_GUILD_RAID)
        return;

    const ST_GuildRaidStatus* spot =
        player()->GetGuildMgr()->Get_Guild_Raid_Status_BySpotID(player()->guild.uniqueNumber, entry_.place);
    const bool isMine = spot && spot->holder.uniqueNumber == player()->profile.uniqueNumber;
    // Only the holder of the spot gets a real deadline. For others it is 0, which lies in the
    // past, so the first tick of the countdown ends their stay.
    raidDeadline_ = isMine ? spot->waitStartTime + CGuildRaidMgr::kWaitLimit : 0;
    // Shown until the clock ticks for the first time.
    ui::setText(getView(), {9009}, ui::words(rules().notice, 0, 0));
    showRaidCountdown();
}

void MapEnterCharacterLayer::showRaidCountdown()
{
    every(kRaidClock, 1, [this](float) {
        const auto left = static_cast<int>(raidDeadline_ - Player::getCurrentTimeT());
        // Minutes and seconds, so 125 seconds left give 2 and 5. The clamp keeps negative numbers
        // off the screen when time has run out.
        ui::setText(getView(), {9009}, ui::words(rules().notice, std::max(left, 0) / 60, std::max(left, 0) % 60));
        // Zero still counts as in time; the first negative value ends the wait.
        if (left >= 0)
            return;
        // The clock is stopped before the popup is pushed, or each further tick would push
        // another.
        cancel(kRaidClock);
        pushMessage("PopupOk_NotClose.xml", kRaidTimeOver, ui::words("ui.army.set.notion.08.err"));
        onPopup(ui::kPopupOk, [] { layouts().CloseScene(true, 1); });
    });
}

// --- Coming and going

void MapEnterCharacterLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    isEntering_ = false;
    if (!player())
        return;
    // The flag is cleared as it is read, so a later entry isn't taken for the end of the same
    // battle.
    if (std::exchange(isInBattle_, false))
        return leaveAfterBattle();
    // A screen above may have changed levels or the set of owned heroes, so the pool is rebuilt
    // before it is drawn.
    if (returning) {
        listHeroes();
        showList();
        showDoor();
    }
    showTeamSoon(returning ? 0.01f : 0.4f);
}

// The script ended without an outcome: otherwise the result screen would have taken this one's place.
void MapEnterCharacterLayer::leaveAfterBattle()
{
    hub().setIsInLuaBattle(false);
    ui::hide(childNamed("battle_loading"), {});
    sounds().applySettings();
    sounds().playBGM(SoundManager::BGM_MAIN, 0.5f, true);
    layouts().showChat();
    if (checkAppOrPatchKickOut())
        return;
    const int scenes = rules().scenesToClose;
    if (rules().start == TeamStart::EnterMap && entry_.kind != BATTLE_PROVE && hub().getRegionString() != "ko")
        hub().ZYRPlayer_PACKET_REQ_MAP_CLEAR(false, 0, 0, 0, 0, 0);
    // In the next frame: this one is still showing the screen that is to go.
    once("leave", 0, [scenes](float) { layouts().CloseScene(scenes == 1, scenes); });
}

bool MapEnterCharacterLayer::onBackKey_released()
{
    // Going back also calls off a start that waits for figures to load.
    startsWhenLoaded_ = false;
    // True swallows the key: while entering there is no way back.
    if (isEntering_)
        return true;
    if (!isTopPopup(kRaidTimeOver))
        return false;
    // The back key does here what the popup's OK does, so it can't be used to stay after the time
    // is over.
    popPopup(false);
    layouts().CloseScene(true, 1);
    return true;
}

// What the lost reply has changed is known after a whole data load.
bool MapEnterCharacterLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // Replies this screen waits for. For others false leaves the matter to the caller.
    constexpr std::uint16_t ours[] = {reply::DataLoad, reply::MapEnterEnd, reply::ForestGatherBegun,
        reply::ForestDeckChanged, reply::ForestAttackBegun, reply::RaidGuildDrops, reply::LeagueDeckSet,
        reply::LeagueAttackBegun};
    if (std::find(std::begin(ours), std::end(ours), awaitedReply) == std::end(ours))
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

void MapEnterCharacterLayer::discardData(std::uint16_t awaitedReply)
{
    // The reply is compared first, so another lost reply doesn't clear awaitsMove_. If no move was
    // pending, the popup stays as it is.
    if (awaitedReply != reply::ForestDeckChanged || !std::exchange(awaitsMove_, false))
        return;
    closePopupNamed("ExistInOtherDeck_PopupOkCancel.xml");
    clearFinishedGatherings();
}

void MapEnterCharacterLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return updateTopMenuData(nullptr);
    const PacketReader body = packet->payloadReader();
    switch (packet->id) {
    case reply::DataLoad:
        updateTopMenuData(nullptr);
        // The data load that netwait_do_proper_action asked for begins, so the unanswered start is
        // given up. The lists are rebuilt at DataLoaded.
        return startAgain();
    case reply::DataLoaded:
        listHeroes();
        // Has to precede openTab: showList draws no mercenaries while awaitsOffers_ is set.
        awaitsOffers_ = awaitsLent_ = awaitsMove_ = false; // their answer may be lost
        openTab(tab_);
        return showTeamSoon(0);
    case reply::GuildMercenariesBegin:
    case reply::GuildMercenaries:
    case reply::GuildMercenariesEnd:
        return onMercenaries(*packet);
    case reply::MapEntered:
        return onMapEntered(body);
    case reply::MapDrops:
        // A map comes in several packets: the entry sets the terms, drops are gathered from any
        // number of packets, and MapEnterEnd starts the battle. Without an accepted entry, drops
        // and end are ignored.
        if (isAccepted_)
            for (const auto& drop : body.records<ST_EnemyDropItem>(0, 1, 32))
                drops_.push_back(drop);
        return;
    case reply::MapEnterEnd:
        return isAccepted_ ? _startBattleEnterAction() : void();
    case reply::TowerEntered:
        return onTowerEntered(body);
    case reply::ForestAttackBegun:
        return onRobberyBegun(body);
    case reply::LeagueAttackBegun:
        return onAttackBegun(body);
    case reply::LeagueAttackEnded:
        return body.i32(0) == 1 ? layouts().CloseScene(true, 1) : void();
    case reply::RaidEntered:
        return onRaidEntered(body);
    case reply::RaidGuildDrops:
        if (!isAccepted_)
            return;
        // A first byte of 0 means no drop. The battle starts either way, for this is the raid's
        // last packet.
        if (body.u8(0) != 0)
            guildDrops_.push_back(body.at<ST_EnemyDropItem>(1));
        return _startBattleEnterAction();
    case reply::LeagueDeckSet:
        return body.i32(0) == 1 ? onLeagueDeckStored() : void();
    case reply::ForestLoaded: // the answer to the start was lost
        // The slot already gathers, so the start did reach the server and the heroes are treated
        // as sent.
        if (caller() && player()->IsGatherStatus(caller()->gatherChoice().slot))
            leaveGatherers(caller()->gatherChoice().slot);
        return;
    case reply::ForestGatherBegun:
        return onGatheringBegun(body);
    case reply::ForestDeckChanged:
        return onGatherersChanged(body);
    default:
        return;
    }
}

// --- The list

void MapEnterCharacterLayer::openTab(int tab)
{
    tab_ = tab;
    ui::chooseTab(getView(), {10000, 10000}, kFirstTab, TabCount, tab);
    if (tab == Mercenaries)
        askForMercenaries();
    ui::fillTable(getView(), {10000, 10000, 10000, 500000}, 0, {}); // from the first row
    showList();
}

void MapEnterCharacterLayer::showList()
{
    Node* list = ui::find(getView(), {10000, 10000, 10000});
    const auto fill = [this](Node& row, int index) { fillRow(row, index); };
    if (tab_ == Mercenaries) {
        // Mercenaries take a row each. While the offers are awaited the table is empty, so old
        // offers can't be pressed.
        ui::refillTable(list, {500000}, awaitsOffers_ ? 0 : offers_.size(), fill);
        return;
    }
    listed_.clear();
    // The tabs from FrontHeroes on follow the numbers of GetPosition: front is 0, middle 1, back
    // 2.
    for (const int hero : heroes_)
        if (tab_ == AllHeroes || tab_ - FrontHeroes == player()->characters().GetPosition(hero))
            listed_.push_back(hero);
    // Rounds up, so 7 heroes fill 3 rows.
    ui::refillTable(list, {500000}, (listed_.size() + kInRow - 1) / kInRow, fill);
}

void MapEnterCharacterLayer::fillRow(Node& row, int index)
{
    const bool isMercenary = tab_ == Mercenaries;
    ui::show(&row, {40000}, isMercenary);
    for (int place = 0; place < kInRow; ++place) {
        // Row 2, place 1 shows entry 7 of listed_. menuCallback reckons the same way from row and
        // tag, and the two have to agree.
        const auto listed = static_cast<std::size_t>(index * kInRow + place);
        Node* box = ui::find(&row, {(place + 1) * 10000});
        // Null hides the box: on the mercenary tab for all three places, elsewhere for those past
        // the end of the list.
        const ST_Character* hero =
            !isMercenary && listed < listed_.size() ? player()->GetCharacter(listed_[listed]) : nullptr;
        ui::show(box, {}, hero != nullptr);
        if (!box || !hero)
            continue;
        ui::showHero(box, *hero);
        markBox(*box, *hero, 0);
    }
    if (isMercenary)
        fillMercenary(row, index);
}

void MapEnterCharacterLayer::markBox(Node& box, const ST_Character& hero, std::int64_t owner)
{
    // isInTeam knows only ids, and the player may own the hero he hires. If hero 12 is hired from
    // owner 500, only the box with that owner is marked as chosen, not the player's own 12.
    const std::int64_t ownerInTeam = mercenary_ && mercenary_->hero.id == hero.id ? mercenary_->owner : 0;
    const bool isChosen = isInTeam(hero.id) && ownerInTeam == owner;
    const bool gathersElsewhere = owner == 0 && isGathering() && otherGatherSlot(hero.id) >= 0;
    const bool isBarred = owner == 0 && (lent_.contains(int{hero.id}) || defendsElsewhere(hero.id));
    ui::show(&box, {8003}, isChosen);
    ui::show(&box, {8008}, gathersElsewhere);
    ui::show(&box, {8011}, isBarred);
    ui::setColor(&box, {8000}, isChosen || gathersElsewhere || isBarred ? kBusy : ui::kWhite);

    // The badge shows the place in team_, so the third pick gets node 8002. All badges are set
    // each time because table rows are reused.
    const auto picked = std::find(team_.begin(), team_.end(), int{hero.id});
    for (int order = 0; order < kDeckSize; ++order)
        ui::show(&box, {30000, 8000 + order},
            rules().isInPickOrder && picked != team_.end() && picked - team_.begin() == order);
    markWounds(box, hero, owner);
}

// Who fights on with what the last fight has left.
void MapEnterCharacterLayer::markWounds(Node& box, const ST_Character& hero, std::int64_t owner)
{
    // A mercenary has wounds to show only if he was hired earlier in this climb or robbery.
    const bool isShown =
        (entry_.kind == BATTLE_TOWER || entry_.kind == BATTLE_ROBBERY) && (owner == 0 || storedMercenary());
    for (const int part : {8004, 8005, 8009, 8010, 20000})
        ui::show(&box, {part}, isShown);
    ui::show(&box, {8006}, isShown && isDead(hero.id, owner));
    if (!isShown)
        return;
    const auto status = statusOf(hero.id, owner);
    const double full = GetCharacterLifeForce(hero, player()->GetCharacterInfoMgr(), player()->GetItemInfoMgr(),
        player()->GetSkillInfoMgr(), player()->GetWeaponInfoMgr(), nullptr, nullptr);
    // No status, or a negative life, stands for an unhurt hero and gives a full bar.
    const double life = status && status->life >= 0 ? int{status->life} : full;
    const int energy = status ? std::max(int{status->skillEnergy}, 0) : 0;
    // The range is kept at 1 or more, so a full life of 0 gives an empty bar and no division by
    // zero.
    ui::setBar(&box, {8005}, full > 0 ? life : 0, std::max(full, 1.0));
    ui::setBar(&box, {8010}, energy, kFullEnergy);
    _displaySkillPointLight(&box, hero.star, energy / kFullEnergy);
}

void MapEnterCharacterLayer::_displaySkillPointLight(Node* box, int star, int points)
{
    struct Lamps {
        int group;
        std::vector<int> lamps;
    };
    // Up to 2 stars there is one lamp, with 3 or 4 two, from 5 on three. Lamp tags repeat between
    // the groups, so each lamp is addressed through its group.
    static const std::array<Lamps, 3> kinds{{{8000, {8004}}, {8001, {8007, 8008}}, {8002, {8004, 8005, 8006}}}};
    const std::size_t shown = star <= 2 ? 0 : star <= 4 ? 1 : 2;
    for (std::size_t kind = 0; kind < kinds.size(); ++kind) {
        ui::show(box, {20000, kinds[kind].group}, kind == shown);
        for (std::size_t lamp = 0; lamp < kinds[kind].lamps.size(); ++lamp)
            ui::show(box, {20000, kinds[kind].group, kinds[kind].lamps[lamp]}, static_cast<int>(lamp) < points);
    }
}

// --- Presses

bool MapEnterCharacterLayer::menuCallback(Node* sender)
{
    const int tag = sender->tag();
    startsWhenLoaded_ = false; // the player has thought of something else
    if (isEntering_ && tag == ui::kBackButton)
        return true;
    // Under an open popup the press isn't handled here.
    if (!player() || getPopup())
        return false;
    if (tag >= kFirstTab && tag < kFirstTab + TabCount) {
        openTab(tag - kFirstTab);
    } else if (tag >= kFirstBox && tag < kFirstBox + kInRow) {
        const int index = ui::rowOf(sender) * kInRow + tag - kFirstBox;
        // The last row may have empty places, and listed_ may have shrunk since the row was drawn.
        if (index >= 0 && index < static_cast<int>(listed_.size()))
            pressHero(listed_[static_cast<std::size_t>(index)]);
    } else if (tag == kMercenaryBox) {
        pressMercenary(ui::rowOf(sender));
    } else if (tag >= kFirstFigure && tag < kFirstFigure + kDeckSize) {
        // Figures stand in display order, which needn't be the order of the picks, so the hero is
        // looked up there and not in team_.
        const std::vector<int> shown = displayOrder();
        const auto index = static_cast<std::size_t>(tag - kFirstFigure);
        if (index >= shown.size())
            return true;
        sounds().playEffect(SoundManager::CHARACTER_POP);
        leaveTeam(shown[index]);
        teamChanged();
    } else if (tag == kStart) {
        pressStart();
    } else if (tag == kSave) {
        pressSave();
    } else {
        return false;
    }
    return true;
}

void MapEnterCharacterLayer::pressHero(int hero)
{
    if (isInTeam(hero)) {
        // This box is the player's own hero, but the one in the team is the mercenary of the same
        // id. He isn't removed from here, and the own hero can't join beside him.
        if (mercenary_ && mercenary_->hero.id == hero)
            return toast("ui.battle.enter.deck.err");
        leaveTeam(hero);
    } else {
        if (!canPick(hero))
            return;
        joinTeam(hero);
    }
    teamChanged();
}

bool MapEnterCharacterLayer::canPick(int hero)
{
    if (defendsElsewhere(hero) || lent_.contains(hero)) {
        toast("ui.guild.mercenary.character.use.err");
        return false;
    }
    if (isGathering() && otherGatherSlot(hero) >= 0) {
        // The hero doesn't join now. He can only after the player has agreed to the move and the
        // server has answered.
        offerToMove(hero);
        return false;
    }
    // A dead hero or a full team is refused without a message.
    return !isDead(hero, 0) && team_.size() < kDeckSize;
}

void MapEnterCharacterLayer::joinTeam(int hero)
{
    team_.push_back(hero);
    if (tutorial().IsPlayingTutorial())
        return;
    // Shared by all instances, so quick picks cut off the previous voice instead of talking over
    // it. Hero 7 speaks v07_team.mp3.
    static int voice = -1;
    sounds().stopEffect(voice);
    voice = sounds().playEffect(text::format("s/avatar/v%02d_team.mp3", hero));
}

void MapEnterCharacterLayer::leaveTeam(int hero)
{
    std::erase(team_, hero);
    // The mercenary's record must go with his id, or heroOf would still find him.
    if (mercenary_ && mercenary_->hero.id == hero)
        mercenary_.reset();
}

void MapEnterCharacterLayer::teamChanged()
{
    saveTeam();
    showList();
    showSelectedCharacter();
}

// A league's defence is kept by the server alone.
void MapEnterCharacterLayer::saveTeam() const
{
    // Gathering teams are stored by the server too, but are also saved here so that they can be
    // offered again.
    if (storesDeck() && !isGathering())
        return;
    CTeamSetMgr::save(
        entry_.kind, teamIds(), mercenary_ ? int{mercenary_->hero.id} : 0, mercenary_ ? mercenary_->owner : 0);
}

void MapEnterCharacterLayer::toast(const std::string& key)
{
    ui::toast(getView(), {20000}, ui::localized(key));
}

// --- The team

HeroIds MapEnterCharacterLayer::teamIds() const
{
    // Sorts a copy, because team_ has to keep the order of the picks. Unless the kind wants that
    // order, picks 12 and 5 become 5, 12 and zeros for the empty places.
    std::vector<int> ordered = team_;
    if (!rules().isInPickOrder)
        std::sort(ordered.begin(), ordered.end());
    HeroIds ids{};
    std::copy_n(ordered.begin(), std::min(ordered.size(), ids.size()), ids.begin());
    return ids;
}

bool MapEnterCharacterLayer::isInTeam(int hero) const
{
    return std::find(team_.begin(), team_.end(), hero) != team_.end();
}

const ST_Character* MapEnterCharacterLayer::heroOf(int id) const
{
    // The mercenary comes first, for the player may own a hero of the same id with other values.
    // The pointer to him is valid only until mercenary_ is reset.
    return mercenary_ && mercenary_->hero.id == id ? &mercenary_->hero : player()->GetCharacter(id);
}

bool MapEnterCharacterLayer::defendsElsewhere(int hero) const
{
    constexpr int rankLeagues = 2;
    const int league = rules().league;
    if (league < 1 || league > rankLeagues)
        return false;
    // Leagues count from 1 and the array from 0, so this picks the other one: league 1 gives index
    // 1, league 2 gives index 0.
    const HeroIds& other = player()->pvp.leagues[static_cast<std::size_t>(rankLeagues - league)].defenseDeck;
    // An id of 0 is an empty place and must not match the empty places of that deck.
    return hero > 0 && std::find(other.begin(), other.end(), hero) != other.end();
}

std::optional<ST_CharacterBattleStatus> MapEnterCharacterLayer::statusOf(int hero, std::int64_t owner) const
{
    if (owner != 0) {
        const StoredMercenary* stored = storedMercenary();
        // Both hero and owner have to match, so a newly hired mercenary doesn't inherit the wounds
        // of an earlier one.
        const bool isStored = stored && stored->character.id == hero && stored->ownerUniqueNumber == owner;
        return isStored ? std::optional(stored->status) : std::nullopt;
    }
    if (entry_.kind == BATTLE_TOWER)
        return caller() ? caller()->towerStatus(hero) : std::nullopt;
    const auto& searched = player()->forest.searched;
    // The count comes with the data, so it is capped at the number of heroes the arrays are meant
    // for.
    if (entry_.kind == BATTLE_ROBBERY && searched)
        for (int i = 0; i < std::min(int{searched->usedCount}, int{kMaxOwnedHeroes}); ++i)
            if (searched->usedCharacters[i].id == hero)
                return searched->usedStatuses[i];
    return {};
}

bool MapEnterCharacterLayer::isDead(int hero, std::int64_t owner) const
{
    const auto status = statusOf(hero, owner);
    // Only a life of exactly 0 is dead. No status or a negative life means unhurt, as in
    // markWounds.
    return status && status->life == 0;
}
