/*
 * Shows one stage and turns presses into a fight, a sweep with tickets, a reset or a change of
 * difficulty. The state hangs on stage_: map() looks the map up by its id at each call, openStage
 * derives the ticket kind and the lists of enemies and drops from it, fillStage draws what stays
 * fixed for the map, and _refreshUI draws what replies can change. A new map id therefore needs
 * those three in that order. Sweeps run through sentPasses_, which is above 0 while one is under
 * way and blocks further passes until a reply sets it back.
 */
#include "game/system/adventure/MapInfoLayer.h"

#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "engine/base/Log.h"
#include "game/system/adventure/DropList.h"
#include "game/system/adventure/ShopNotice.h"
#include "game/system/adventure/TeamEntry.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/CEventMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kMostPasses = 10; // at once
constexpr const char* kPassResult = "PopupTicketResult.xml";
constexpr int kFullStars = 3;
// Tags of nodes in the layout. The two table tags also tell cellPressed which table was touched.
constexpr int kSpecialPassPanel = 40000;
constexpr int kPassPanel = 30000;
constexpr int kItemBubble = 50000;
constexpr int kEnemyBubble = 60000;
constexpr int kDrops = 500000;
constexpr int kEnemies = 510000;

bool isSpecial(int mapType)
{
    return mapType >= CMapInfo::TYPE_SPECIAL_FIRST && mapType <= CMapInfo::TYPE_SPECIAL_LAST;
}

// Hero and food maps: their clears of the day can be bought back.
bool isResettable(int mapType)
{
    return mapType == CMapInfo::TYPE_HERO || mapType == CMapInfo::TYPE_FOOD;
}

}

// --- What the stage is

void MapInfoLayer::initData(const char* param)
{
    // The parameter is copied, so it need not outlive this call. Without one the default map id 0
    // stays.
    if (param)
        stage_ = *reinterpret_cast<const MapInfoEnterParam*>(param);
    ENGINE_ASSERT(stage_.enterType >= 0 && stage_.enterType < BATTLE_KIND_COUNT);
    openStage();

    const auto* levels = player() ? player()->GetVIPInfoMgr() : nullptr;
    const ST_VIPInfo* vip = nullptr;
    // Finds the lowest VIP level that may use ten tickets at once. The search ends at level 15 or
    // at the first level missing from the table, and the member's default stays if none qualifies.
    for (std::uint8_t level = 1; levels && level <= 15 && (vip = levels->GetVIPInfo(level)); ++level)
        if (vip->ucIsTenPassTicketUseAvailable == 1) {
            multiPassVipLevel_ = level;
            break;
        }
    for (int i = 0; i < 10; ++i)
        sounds().preloadEffect(text::format("s/gacha_pop%d.mp3", i));
}

// Also runs after a change of difficulty, which sets the ticket choice back to the plain one. It
// reads stage_.mapId, so that must be set before.
void MapInfoLayer::openStage()
{
    const bool takesSpecialTickets = isSpecial(mapType()) || mapType() == CMapInfo::TYPE_PROVE;
    ticketType_ = takesSpecialTickets ? ITEM_SPECIAL_TICKET : ITEM_TICKET;
    listEnemies();
    listDrops();
}

const CMapInfo* MapInfoLayer::map() const
{
    // Looked up each time instead of being kept, so a new stage_.mapId takes effect at once in the
    // type, the stamina and the clears. The result is null until the player's tables and the id
    // are there.
    const auto* maps = player() ? player()->GetMapInfoMgr() : nullptr;
    return maps ? maps->findMapInfo(stage_.mapId) : nullptr;
}

int MapInfoLayer::mapType() const
{
    return map() ? map()->getType() : CMapInfo::TYPE_NONE;
}

bool MapInfoLayer::isProvingGround() const
{
    // Goes by the battle kind the screen was opened with, whereas tickets and daily clears go by
    // the type of the map.
    return stage_.enterType == BATTLE_PROVE;
}

int MapInfoLayer::stamina() const
{
    return map() ? map()->getCostEnterEnergy() + map()->getCostClearEnergy() : 0;
}

MapInfoLayer::Clears MapInfoLayer::clears() const
{
    const CMapInfo* stage = map();
    if (!stage)
        return {};
    // These counts come with the parameter and are kept up to date by updateDataOnTop; those of
    // the other maps are read from the player's records below.
    if (isSpecial(mapType()) || mapType() == CMapInfo::TYPE_PROVE)
        return {stage_.maxClearCount, std::min(stage_.remainClearCount, kMostPasses)};
    const int limit = stage->getUsableCountPerDay();
    const ST_MapClear* clear = player()->mapProgress().findMapClearInfo(stage_.mapId);
    // A hero map that has a clear record takes its allowance from the player, which may differ
    // from the table's limit; the limit is still what the screen shows after the slash.
    const int today =
        clear && mapType() == CMapInfo::TYPE_HERO ? player()->GetHeroMapCanEnterCount(stage_.mapId) : limit;
    const int done = clear ? clear->todayClearCount : 0;
    // An allowance of 0 means no limit and yields the full 10. An allowance of 3 with 1 clear done
    // leaves 2, and more clears than allowed leave 0, never a negative count.
    return {limit, today == 0 ? kMostPasses : std::clamp(today - done, 0, kMostPasses)};
}

void MapInfoLayer::listEnemies()
{
    enemies_.clear();
    if (isProvingGround()) {
        const auto* chapters = player() ? player()->GetBattleChapterInfoMgr() : nullptr;
        // Only the hero's id and rank are known here, which is why fillStage leaves out the level
        // for the proving ground.
        if (const CProveMapInfo* proof = chapters ? chapters->getProveMapInfo(stage_.proveMapIndex) : nullptr)
            for (const RecommendedHero& hero : proof->getMapInfo(stage_.difficulty).recommendedHeroes)
                enemies_.push_back({hero.characterId, hero.reinforcementRank});
        return;
    }
    if (!map())
        return;
    const auto& stages = map()->getStageInfos();
    // Held back until all stages are read, so that the boss ends the list: fillStage raises the
    // last entry and scrolls to it.
    MetEnemy boss;
    for (const CStageInfo& stage : stages)
        for (const CEnemyInfo& enemy : stage.getEnemyInfos()) {
            // The address tells whether this is the last stage, which works because the loop
            // variable is a reference into the same container. The boss's enemy id in an earlier
            // stage counts as an ordinary enemy.
            const bool isBoss = &stage == &stages.back() && enemy.getId() == map()->getBossEnemyId();
            const MetEnemy met{enemy.getCharId(), enemy.getGrade(), enemy.getStar(), enemy.getLevel(), isBoss};
            // The boss skips the test for duplicates. Among the others a hero is listed once, with
            // the grade and level of the first meeting, so the same hero can appear as an ordinary
            // enemy and again as the boss.
            if (isBoss)
                boss = met;
            else if (std::none_of(enemies_.begin(), enemies_.end(),
                         [&](const MetEnemy& other) { return other.heroId == met.heroId; }))
                enemies_.push_back(met);
        }
    if (boss.heroId > 0)
        enemies_.push_back(boss);
}

void MapInfoLayer::listDrops()
{
    constexpr int rareRate = 200; // per mille; what falls more seldom is a surprise
    constexpr int eventOrder = 3;
    constexpr int storyGift = 17;
    constexpr int heroGift = 18;

    drops_.clear();
    const ItemInfoMgr* items = player() ? player()->GetItemInfoMgr() : nullptr;
    if (!map() || !items)
        return;
    // Tickets, hero experience and reinforcement items are left out except in the special lab, and
    // so are ids that the item table doesn't know.
    const auto isListed = [&](int itemId) {
        const ST_ItemInfo* item = items->GetItemInfo(itemId);
        const bool isUsedUp = item
            && (item->ucType == ITEM_TICKET || item->ucType == ITEM_HERO_EXP || item->ucType == ITEM_REINFORCEMENT);
        return item && (!isUsedUp || stage_.enterType == BATTLE_SPECIAL_LAB);
    };
    DropList list;
    for (const CStageInfo& stage : map()->getStageInfos())
        for (const CEnemyInfo& enemy : stage.getEnemyInfos()) {
            int order = 0;
            for (const CDropItem& group : enemy.getDropItems()) {
                if (group.getRate() >= rareRate)
                    for (const CItemCandidate& candidate : group.getItemCandidates())
                        if (isListed(candidate.getItemId()))
                            list.meet(candidate.getItemId(), order);
                // Groups that were skipped count too, so the order is the group's place in the
                // enemy's table: with rates of 500, 100 and 300 the third group is met with order
                // 2.
                ++order;
            }
        }
    // Only the first story difficulty and hero maps have an event gift; 0 stands for none and
    // skips the lookup.
    const int gift = mapType() == CMapInfo::TYPE_STORY ? storyGift : mapType() == CMapInfo::TYPE_HERO ? heroGift : 0;
    const CEventMgr* events = hub().GetEventMgr();
    if (gift > 0 && events && events->IsExistEventStatus(gift, Player::getCurrentTimeT()))
        if (const int item = events->GetEventSatusParam2(gift); item > 0)
            list.place(item, eventOrder);
    drops_ = list.sorted(*items);
}

// --- Showing it

void MapInfoLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    // The nodes must exist before the two fill steps look them up by tag.
    buildScreen(view, menu, "MapInfoUITest.xml");
    fillStage();
    _refreshUI();
}

void MapInfoLayer::fillStage()
{
    Node* view = getView();
    const CMapInfo* stage = map();
    if (!stage)
        return;
    ui::setText(view, {9004}, std::to_string(stamina()));
    ui::setText(view, {9001}, ui::localized(stage->getEngScriptName()));
    ui::setText(view, {9000},
        isProvingGround() ? text::format("%s / %s", ui::words("ui.prove.title"), ui::heroName(stage_.proveMapNumber))
                          : ui::localized(stage->getEngName()));
    // Seconds are split for display: 125 gives 2 minutes and 5 seconds. With 0, or outside the
    // proving ground, both labels are hidden.
    const int best = stage_.proveBestSeconds;
    for (const int label : {9002, 9003})
        ui::show(view, {label}, isProvingGround() && best > 0);
    ui::setText(view, {9003},
        text::format(" %d%s %d%s ", best / 60, ui::words("ui.time.minute"), best % 60, ui::words("ui.time.second")));
    ui::show(view, {8010}, !isProvingGround());
    ui::show(view, {8011}, isProvingGround());

    // The row callbacks read drops_ and enemies_ by index when a row is built, so the tables must
    // be filled again whenever the lists change. The delegate brings touches to cellPressed.
    const auto fill = [&](int table, std::size_t count, ui::FillRow row) {
        if (engine::TableView* list = ui::fillTable(view, {table}, count, std::move(row))) {
            list->setDelegate(this);
            if (list->scrollSize().width > list->width())
                list->setOffset(list->minOffset()); // the boss, and the last drops
        }
    };
    fill(kDrops, drops_.size(), [this](Node& row, int index) { ui::showItem(&row, drops_[index]); });
    fill(kEnemies, enemies_.size(), [this](Node& row, int index) {
        const MetEnemy& enemy = enemies_[index];
        const bool isRaised = !isProvingGround() && index + 1 == static_cast<int>(enemies_.size());
        Node* box = ui::find(&row, {10000});
        LayoutManager::makeCharacterBoxUI(
            box, enemy.heroId, enemy.grade, enemy.star, enemy.level, 8000, 8001, 8002, isProvingGround() ? 0 : 9004);
        ui::show(&row, {8003}, isRaised);
        ui::show(box, {8004}, !isProvingGround()); // behind the level
        if (box && isRaised) {
            box->setPosition(box->position().x, box->position().y + 6);
            box->setScale(1.1f);
        }
    });
}

void MapInfoLayer::_refreshUI()
{
    const CMapInfo* stage = map();
    Node* view = getView();
    if (!stage)
        return;
    // Only the button of the current difficulty remains visible, and pressing it opens the choice.
    // On small maps and other kinds the buttons are left as they are.
    if (CMapMgr::IsNormalMapType(mapType()) && !stage->getIsSmallMap())
        for (int i = 0; i < CHAPTER_DIFFICULTY_COUNT; ++i)
            ui::show(view, {FirstDifficulty + i}, i == CMapMgr::MapInfoType2ChapterDifficultyType(mapType()));

    const int stars = player()->mapProgress().GetClearStarRank(stage_.mapId);
    for (int i = 0; i < kFullStars; ++i)
        ui::show(view, {8001 + i}, stars > i);

    const Clears today = clears();
    ui::show(view, {20000}, today.limit > 0);
    ui::setText(view, {20000, ui::kText}, text::format("%d/%d", today.left, today.limit));
    ui::show(view, {Reset}, isResettable(mapType()) && today.limit > 0 && today.left == 0);
    showPasses(today);
    // Runs with each refresh, so the buttons come back as soon as a reply has set sentPasses_ to
    // 0.
    _enable_btn_pass_n_go(sentPasses_ == 0);
}

void MapInfoLayer::showPasses(const Clears& today)
{
    Node* view = getView();
    // Sweeping needs all three stars on this very map; below that the panels, the buttons and the
    // count are hidden.
    const bool canPass = player()->mapProgress().GetClearStarRank(stage_.mapId) >= kFullStars;
    const bool isSpecialTicket = ticketType_ == ITEM_SPECIAL_TICKET;
    ui::show(view, {kSpecialPassPanel}, canPass && isSpecialTicket);
    ui::show(view, {kPassPanel}, canPass && !isSpecialTicket);
    ui::setText(view, {kSpecialPassPanel, ui::kText}, std::to_string(ticketCount(ITEM_SPECIAL_TICKET)));
    ui::setText(view, {kPassPanel, 9000}, std::to_string(ticketCount(ITEM_ADVANCED_TICKET)));
    ui::setText(view, {kPassPanel, 9001}, std::to_string(ticketCount(ITEM_TICKET)));
    // The button of the ticket in use is disabled, which marks the choice and leaves the other one
    // to press.
    ui::enable(view, {kPassPanel, AdvancedTicket}, ticketType_ != ITEM_ADVANCED_TICKET);
    ui::enable(view, {kPassPanel, NormalTicket}, ticketType_ != ITEM_TICKET);

    for (const int button : {PassMany, PassOnce})
        ui::show(view, {button}, canPass);
    ui::show(view, {9005}, canPass);
    // The number on the button for many passes. Story maps show 10; others show what is left, or
    // the day's limit once nothing is: 2 of 3 left shows 2, 0 of 3 shows 3.
    const int passes = CMapMgr::IsNormalMapType(mapType()) ? kMostPasses : today.left > 0 ? today.left : today.limit;
    ui::setText(view, {9005}, std::to_string(passes));
}

// --- Presses

bool MapInfoLayer::menuCallback(Node* sender)
{
    // Tested before the check for an open popup, since the result is itself a popup and that check
    // would drop the press that closes it.
    if (isTopPopup(kPassResult) && ui::menuPart(sender->tag()) == ui::kPopupRoot) {
        closePassResult();
        return true;
    }
    if (getPopup() || !map())
        return false;
    switch (sender->tag()) {
    case Reset:
        askForReset();
        return true;
    case PassMany:
        // The three ways to use up a clear ask this first; true means that the press was already
        // answered with an offer or a notice.
        if (!offersMoreClears())
            passMany();
        return true;
    case PassOnce:
        if (!offersMoreClears())
            pass(1);
        return true;
    case Enter:
        if (!offersMoreClears())
            enter();
        return true;
    case FirstDifficulty:
    case FirstDifficulty + 1:
    case FirstDifficulty + 2:
        if (sentPasses_ == 0) // whose result is shown with this map's bonus
            showDifficultyPopup(*this, stage_.chapterId, [this](int type) { _selectNormalMapType(type); });
        return true;
    case AdvancedTicket:
    case NormalTicket:
        ticketType_ = sender->tag() == AdvancedTicket ? ITEM_ADVANCED_TICKET : ITEM_TICKET;
        _refreshUI();
        return true;
    default:
        return false;
    }
}

MapInfoLayer::Node* MapInfoLayer::ask(
    const std::string& name, const std::string& title, const std::string& text, const std::string& note)
{
    // The named popup sits in the common frame with its two buttons; the caller then attaches the
    // action to kPopupOk.
    Node* root = pushMessage("PopupOkCancel.xml", name, text);
    ui::setText(root, {9001}, title);
    ui::setText(root, {9002}, note);
    return root;
}

bool MapInfoLayer::offersMoreClears()
{
    const int type = mapType();
    const bool isCounted = isSpecial(type) || type == CMapInfo::TYPE_PROVE;
    const bool isCleared = player()->mapProgress().findMapClearInfo(stage_.mapId);
    // Hero and food maps are held back only if they have a clear record, as without one there is
    // nothing to reset.
    if (clears().left > 0 || !(isCounted || (isResettable(type) && isCleared)))
        return false;
    if (isSpecial(type))
        offerExtraClear(*this, type);
    else if (isResettable(type))
        askForReset();
    else
        ui::toast(getView(), {100000}, ui::words("ui.map.error.try.count"));
    return true;
}

void MapInfoLayer::enter()
{
    // Checked against the cost of a single fight, entering and clearing added up, before the team
    // screen opens.
    if (player()->GetCurrentStamina() < stamina())
        return makeGoChargeWingPopup();
    openTeamScreen({
        .kind = stage_.enterType,
        .caller = this,
        .mapFile = stage_.mapFile,
        .place = stage_.chapterId,
        .mapId = stage_.mapId,
        .difficulty = stage_.difficulty,
        .bossHero = stage_.proveMapNumber,
    });
}

void MapInfoLayer::askForReset()
{
    // Evaluated for the question and again at the press, so the purse is compared with the current
    // price.
    const auto price = [this] {
        int crystals = 0;
        player()->CanHeroMapTodayClearCountInit(stage_.mapId, crystals);
        return crystals;
    };
    std::string question = ui::words("ui.tower.ask.init");
    if (mapType() == CMapInfo::TYPE_HERO)
        question += "\n" + ui::words("ui.map.reset.hero.plus");
    ask("map_reset_popup", ui::words("ui.need.point.type.3", price()), question,
        ui::words("ui.map.reset.count", player()->GetVIPHeroMapTodayInitCount(stage_.mapId)));
    onPopup(ui::kPopupOk, [this, price] {
        if (player()->purse.crystals < price())
            return makeChargeCrystalPopup("Normal");
        hub().ZYRPlayer_PACKET_REQ_MAP_HEROMAP_TODAYCLEARCOUNT_INIT(stage_.mapId);
    });
}

// --- Another difficulty

std::string MapInfoLayer::fileOfType(int type) const
{
    const auto* chapters = player()->GetBattleChapterInfoMgr();
    const CBattleChapterInfo* chapter = chapters ? chapters->findBattleChapterInfo(stage_.chapterId) : nullptr;
    if (!chapter)
        return {};
    // The stage has no number shared between difficulties. Its button in the chapter is found by
    // the file it has in the current difficulty, and the same button then names the file for the
    // wanted one.
    const int link = CMapMgr::MapInfoType2MapLinkType(mapType());
    for (const CMapLinkInfo& button : chapter->getMapLinkInfos())
        if (button.getMapXmlFileName(link) == stage_.mapFile)
            return button.getMapXmlFileName(CMapMgr::MapInfoType2MapLinkType(type));
    return {};
}

void MapInfoLayer::_selectNormalMapType(int type)
{
    if (!CMapMgr::IsNormalMapType(type) || type == mapType())
        return;
    const std::string file = fileOfType(type);
    const CMapInfo* next = file.empty() ? nullptr : player()->GetMapInfoMgr()->findMapInfoByFileName(file);
    if (!next)
        return;

    // All tests come before stage_ is touched, so a refusal leaves the screen on the old map.
    std::string refusal = difficultyRefusal(stage_.chapterId, type);
    // Stages follow each other by id, so in the higher difficulties the map with the id before
    // must have been cleared: 205 asks for 204. If the table has no 204, nothing is asked.
    const int before = next->getId() - 1;
    if (refusal.empty() && type != CMapInfo::TYPE_STORY && player()->GetMapInfoMgr()->findMapInfo(before)
        && !player()->mapProgress().findMapClearInfo(before))
        refusal = ui::words("ui.error.map.enter.5");
    if (!refusal.empty())
        return ui::toast(getView(), {100000}, refusal);
    // File and id must change together: the next call of fileOfType compares the file, while map()
    // goes by the id.
    stage_.mapFile = file;
    stage_.mapId = next->getId();
    openStage();
    fillStage();
    _refreshUI();
    rememberStoryMapType(type);
}

// --- Replies

void MapInfoLayer::updateDataOnTop(const Packet* packet)
{
    // A call without a packet counts as loaded data: it ends a waiting sweep and redraws.
    switch (packet ? packet->id : std::uint16_t{reply::DataLoaded}) {
    case reply::DataLoaded:
        sentPasses_ = 0;
        return _refreshUI();
    case reply::SpecialMapExtended:
        // The count came with the parameter and not from the player's records, so it has to be
        // raised here.
        ++stage_.remainClearCount;
        return _refreshUI();
    case reply::HeroMapReopened:
        updateTopMenuData(nullptr);
        return _refreshUI();
    case reply::MapCleared:
        // Emptied before the first item list arrives, or the gains of the last sweep would be
        // shown again.
        obtained_.clear();
        // With 1 the sweep goes on and its item lists are awaited, so the buttons stay blocked;
        // another value ends it here.
        if (packet->payloadReader().i32(0) == 1)
            return;
        sentPasses_ = 0;
        return _refreshUI();
    case reply::SweptItems:
        // Each packet adds one list, so the position in obtained_ is the number of the pass.
        obtained_.push_back(packet->payloadReader().records<ST_Item>(1, 2, 255));
        return;
    case reply::SweptItemsEnd:
        // The count is taken and set to 0 in one step, which lets the refresh below enable the
        // buttons again. With 5 clears left, 3 passes leave 2.
        if (const int passes = std::exchange(sentPasses_, 0); passes > 0) { // else of a stage that was left before
            stage_.remainClearCount = std::max(stage_.remainClearCount - passes, 0);
            showPassResult();
        }
        return _refreshUI();
    default:
        return;
    }
}

void MapInfoLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    if (!returning)
        return;
    // The player may have spent or gained something on the screen he comes back from, so the top
    // bar is redrawn.
    updateTopMenuData(nullptr);
    if (!tutorial().IsPlayingTutorial())
        showShopNotice(*this);
}

bool MapInfoLayer::onBackKey_released()
{
    // True tells that the key was used up here; with false it is left to the caller.
    if (!isTopPopup(kPassResult))
        return false;
    closePassResult();
    return true;
}

// --- A finger rests on an item or an enemy

void MapInfoLayer::cellPressed(engine::TableView* view, engine::TableCell* cell)
{
    // Cells were filled from these lists in the same order, so the cell's index is also the
    // entry's.
    if (view->tag() == kDrops)
        showItemBubble(ui::find(getView(), {kItemBubble}), drops_.at(cell->index()), *cell);
    else if (view->tag() == kEnemies)
        showEnemyBubble(ui::find(getView(), {kEnemyBubble}), enemies_.at(cell->index()), *cell);
}

void MapInfoLayer::cellReleased(engine::TableView*, engine::TableCell*)
{
    // Both bubbles are hidden, so it doesn't matter which table the finger left.
    ui::hide(getView(), {kItemBubble});
    ui::hide(getView(), {kEnemyBubble});
}
