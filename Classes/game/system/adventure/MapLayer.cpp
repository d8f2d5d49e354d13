/*
 * Shows the adventure map as one page per chapter with a spot for each stage, and lets the player
 * switch between story difficulties, hero maps and food maps. Each map type has a road that keeps
 * its own frontier and page. On entry readProgress updates the roads, then showMap rebuilds the
 * pages, fills the spots and marks the frontier. Mode buttons and page turns change mapType_ or a
 * road's page first and redraw from that. A pressed spot is checked by refusal before entered_
 * goes to openMapInfo, and comeBack later compares entered_ with the new progress.
 */
#include "game/system/adventure/MapLayer.h"

#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/BattleKinds.h"
#include "data/MapClearEventBonusInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/event/NotificationCenter.h"
#include "game/system/adventure/EventMark.h"
#include "game/system/adventure/MapChapterLayer.h"
#include "game/system/adventure/ShopNotice.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

// Below zero means that no chapter was chosen. Being static it outlives the layer, and
// readProgress uses a chosen chapter once before putting -1 back.
int MapLayer::s_idxTargetChapter = -1;

namespace {

// Enter and Episode repeat in the spots, so the tag alone doesn't tell which stage was pressed;
// pressSpot gets that from the button's parent.
enum Button {
    Enter = 2007002, // in a spot
    Episode = 2007003,
    Story = 6007002,
    Heroes = 6007003,
    PreviousPage = 6007004,
    NextPage = 6007005,
    Chapters = 6007006,
    Food = 6007008,
    Difficulty = 6007009,
    ClaimStars = 6007010,
    StarHelp = 6007011,
};

// Below the view
constexpr int kMap = 10000;
// The same number may serve at several levels because nodes are found by a path of tags: the pages
// are 10000 inside the map, itself 10000.
constexpr int kPages = 10000; // in the map, with the dots
constexpr int kDots = 20000;
constexpr int kTitle = 8018;
constexpr int kFrontierSpot = 30000; // larger, in place of the spot itself
constexpr int kMovingSpot = 1;
constexpr int kStarPanel = 40000;
constexpr int kToast = 110000;
constexpr int kArrow = 8019;

// In a spot
constexpr int kFace = 8000;
constexpr int kFrame = 8001;
constexpr int kTriesLeft = 30000;
constexpr int kStars = 50000;
constexpr int kMarks = 60000;

constexpr engine::Color3 kClosed{100, 100, 100};
constexpr engine::Color3 kMissing{255, 23, 23};
constexpr engine::Color3 kDifficultyColors[] = {{62, 237, 12}, {242, 160, 32}, {255, 23, 23}};
constexpr int kRoads[] = {CMapInfo::TYPE_STORY, CMapInfo::TYPE_HERO, CMapInfo::TYPE_FOOD,
    CMapInfo::TYPE_STORY_DIFFICULTY1, CMapInfo::TYPE_STORY_DIFFICULTY2};

// The hero map file decides the size in each mode, so a spot stays big while story or food maps
// are shown.
bool isBig(const CMapLinkInfo& button)
{
    return !button.getMapXmlFileName(CMapLinkInfo::LINK_HERO).empty();
}

void moveInto(engine::Node& parent, engine::Node& node, engine::Point place)
{
    if (node.parent() != &parent) {
        node.detach();
        parent.add(&node);
    }
    node.setPosition(place);
    node.setVisible(true);
}

}

// --- Building

void MapLayer::initData(const char* param)
{
    // A null or unknown parameter ends at the story, on the difficulty played last.
    const std::string_view kind = param ? param : "";
    mapType_ = kind == "hero" ? CMapInfo::TYPE_HERO : kind == "restaurant" ? CMapInfo::TYPE_FOOD : lastStoryMapType();
    for (const char* turned : {"nc_page_scrolled_to_right", "nc_page_scrolled_to_left"})
        engine::notifications().observe(this, turned, [](engine::Object*) {
            if (layouts().topSceneTag() == SCENE_MAP)
                sounds().playEffect(SoundManager::MAP_MOVE);
        });
}

void MapLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int banners = 16;
    buildScreen(view, menu, "MapUITest.xml");
    // The pages are kept here because showMap empties the view and puts back just those that the
    // current road has.
    if (auto* pages = ui::find<engine::PageView>(view, {kMap, kPages}))
        for (int i = 0; i < pages->pageCount(); ++i)
            pages_.emplace_back(pages->page(i));
    if ((frontierSpot_ = ui::find(view, {kFrontierSpot})))
        frontierSpot_->setTag(kMovingSpot); // among the others its own would be a place's
    arrow_ = ui::find(view, {kArrow});
    ui::setText(view, {9010}, ui::words("ui.all.map"));
    ShowMultiBannerPopup(banners, 0, 0);
}

// --- What the player has reached

bool MapLayer::isStory() const
{
    return CMapMgr::IsNormalMapType(mapType_);
}

const CBattleChapterInfo* MapLayer::chapter(int index) const
{
    const auto* chapters = player()->GetBattleChapterInfoMgr();
    const CBattleChapterInfo* found = chapters ? chapters->getBattleChapterInfoByIndex(index) : nullptr;
    // For food maps a chapter counts only if its first big button has a food map; that one button
    // speaks for the whole chapter. Callers read null as the end of the row, so this also limits
    // paging and the arrow to the next page.
    if (!found || mapType_ != CMapInfo::TYPE_FOOD)
        return found;
    const auto& buttons = found->getMapLinkInfos();
    const auto firstBig = std::find_if(buttons.begin(), buttons.end(), isBig);
    const bool hasFood = firstBig != buttons.end() && !firstBig->getMapXmlFileName(CMapLinkInfo::LINK_FOOD).empty();
    return hasFood ? found : nullptr;
}

const CMapInfo* MapLayer::mapBehind(const CMapLinkInfo& button, int mapType) const
{
    const std::string& file = button.getMapXmlFileName(CMapMgr::MapInfoType2MapLinkType(mapType));
    return file.empty() ? nullptr : player()->GetMapInfoMgr()->findMapInfoByFileName(file);
}

// A road whose frontier has moved shows its page.
void MapLayer::readProgress()
{
    for (const int type : kRoads) {
        Road& road = roads_[type];
        // The old id has to be taken before the road is searched again. If the frontier stayed, so
        // does the page that the player last looked at.
        const int before = road.frontier.stop.mapId;
        road.frontier = findFrontier(type);
        if (road.frontier.stop.mapId != before)
            road.page = road.frontier.stop.chapter;
    }
    if (s_idxTargetChapter < 0)
        return;
    // The type has to change first, since page and chapter both depend on it. If chapter index 9
    // was chosen but the food road ends at index 6, the loop below steps back from 9 to 6.
    mapType_ = CMapMgr::MapLinkType2MapInfoType(MapChapterLayer::s_eLinkType);
    road().page = std::exchange(s_idxTargetChapter, -1);
    while (page() > 0 && !chapter(page())) // chosen while another road was shown, which leads further
        --road().page;
}

void MapLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    showEventMark(*this, {1, 5});
    tutorial().setIdCurClearedMap(-1);
    if (returning)
        return comeBack();
    readProgress();
    showMap(0);
}

void MapLayer::comeBack()
{
    const CMapMgr& progress = player()->mapProgress();
    // The road still holds the frontier from before the stage was entered, so a clear for it now
    // means a first clear. After readProgress the frontier may have moved on and this could no
    // longer be told.
    if (road().frontier.stop.mapId == entered_.mapId && progress.findMapClearInfo(entered_.mapId))
        tutorial().setIdCurClearedMap(entered_.mapId);
    std::vector<int> cleared;
    for (int i = 0; i < progress.getMapClearInfoSize(); ++i)
        cleared.push_back(progress.getMapClearInfo(i).mapId);
    tutorial().triggerAtCondition(cleared, player()->purse.level);

    // The difficulty may have been changed meanwhile. The page is copied before mapType_ switches,
    // so the same chapter stays in view.
    if (const int chosen = lastStoryMapType(); isStory() && chosen != mapType_) { // on the stage's screen
        roads_[chosen].page = page();
        mapType_ = chosen;
    }
    // A copy, because readProgress overwrites the frontier. A move from chapter index 2 to 3 opens
    // the chapter screen below; a move within a chapter leads to the shop notice.
    const MapStop expected = road().frontier.stop;
    readProgress();
    showMap(0);
    if (tutorial().IsPlayingTutorial())
        return;
    if (road().frontier.stop.chapter == expected.chapter + 1)
        run(engine::call([this] { openChapterScreen("review"); })); // not while this one is still coming
    else
        showShopNotice(*this);
}

// --- The whole map

void MapLayer::showMap(float scrollSeconds)
{
    updateTopMenuData(nullptr);
    auto* view = ui::find<engine::PageView>(getView(), {kMap, kPages});
    if (!view)
        return;
    // Removing the pages would lose the position. It is restored without a scroll, so that
    // scrollToPage at the end can glide from there to the road's page.
    const int shown = view->currentPage();
    view->removeAllPages();
    // The first chapter that the current road lacks ends the loop, which keeps the index of a page
    // in the view equal to its chapter index.
    for (std::size_t i = 0; i < pages_.size() && chapter(static_cast<int>(i)); ++i) {
        view->addPage(pages_[i]);
        for (const CMapLinkInfo& button : chapter(static_cast<int>(i))->getMapLinkInfos())
            if (Node* spot = ui::find(pages_[i], {button.getBtnTag()})) {
                // An earlier markFrontier may have hidden this spot behind the larger one.
                spot->setVisible(true);
                fillSpot(*spot, button);
            }
    }
    view->scrollTo(shown, 0);
    markFrontier();

    const auto isOpen = [&](int button) {
        return button == Story ? isStory() : mapType_ == (button == Heroes ? CMapInfo::TYPE_HERO : CMapInfo::TYPE_FOOD);
    };
    for (const int button : {Story, Heroes, Food})
        ui::enable(getView(), {button}, !isOpen(button));
    // This has to follow the loop, which would otherwise enable the button again.
    if (tutorial().IsForcePlaying())
        ui::enable(getView(), {Heroes}, false);
    ui::show(getView(), {Difficulty}, isStory());
    scrollToPage(scrollSeconds);
}

void MapLayer::showMapType(int mapType)
{
    // The page is handed over while mapType_ still names the old road; after the switch page would
    // already read the new one.
    if (isStory() && CMapMgr::IsNormalMapType(mapType)) // another difficulty of the same chapter
        roads_[mapType].page = page();
    mapType_ = mapType;
    showMap(0.3f);
}

void MapLayer::drawPageviewAtIndex(int index)
{
    turnTo(index);
}

void MapLayer::turnTo(int page)
{
    // Page -1 from the first page, or one past the last chapter, ends here without a change.
    if (page == road().page || page < 0 || !chapter(page))
        return;
    // The story difficulties turn together, so switching between them stays on the chapter; hero
    // and food maps turn alone.
    for (const int type : kRoads)
        if (type == mapType_ || (isStory() && CMapMgr::IsNormalMapType(type)))
            roads_[type].page = page;
    scrollToPage(0.3f);
}

void MapLayer::scrollToPage(float seconds)
{
    Node* view = getView();
    auto* pages = ui::find<engine::PageView>(view, {kMap, kPages});
    // After a swipe the view may already be on the page, and then no second scroll starts.
    if (pages && pages->currentPage() != page())
        pages->scrollTo(page(), seconds);
    ui::show(view, {PreviousPage}, page() > 0);
    ui::show(view, {NextPage}, chapter(page() + 1));
    ui::setMaskPicture(view, {kMap, kTitle}, text::format("Kelda/ko/image/mask/text_ch%02d", page() + 1));
    showPageDots();
    showStarReward();
}

// The row has room for so many chapters; the last dot stands for all beyond.
void MapLayer::showPageDots()
{
    // The dot numbers from left to right. Low numbers sit in the middle, so the used dots stay
    // centred: with 3 chapters dots 3, 1 and 2 are used, and page 0 falls on dot 3, whose tag is
    // 8002.
    constexpr int fromLeft[] = {13, 11, 9, 7, 5, 3, 1, 2, 4, 6, 8, 10, 12, 14};
    constexpr int marker = 8019;
    constexpr int mostDots = std::size(fromLeft);
    const int count = std::min(road().openChapters(), mostDots);
    const bool isShown = count > 1 && page() < road().openChapters();
    Node* dots = ui::find(getView(), {kMap, kDots});
    int place = 0;
    ui::hide(dots, {marker});
    for (const int number : fromLeft) {
        Node* dot = ui::find(dots, {7999 + number});
        const bool isUsed = isShown && number <= count;
        // The place advances only for used dots, because the test before it stops the evaluation.
        // With 20 open chapters 14 dots are used, and page index 16 is held at place 13, the last
        // one.
        const bool isPage = isUsed && place++ == std::min(page(), count - 1);
        ui::show(dot, {}, isUsed && !isPage);
        if (Node* star = ui::find(dots, {marker}); isPage && dot && star) {
            star->setVisible(true);
            star->setPosition(dot->position());
        }
    }
}

// --- Spots

void MapLayer::fillSpot(Node& spot, const CMapLinkInfo& button)
{
    const CMapInfo* map = mapBehind(button, mapType_);
    const ST_MapClear* clear = map ? player()->mapProgress().findMapClearInfo(map->getId()) : nullptr;
    const bool isFrontier = map && map->getId() == road().frontier.stop.mapId;
    ui::show(&spot, {Episode}, isStory());
    if (isBig(button)) {
        // A big stage stays open once it is cleared, while a small one can be entered only as the
        // uncleared frontier.
        fillBigSpot(spot, map, clear, clear || isFrontier);
    } else {
        ui::enable(&spot, {Enter}, isFrontier && !clear);
        ui::show(&spot, {kFace}, clear);
    }

    Node* marks = ui::find(&spot, {kMarks});
    if (!marks)
        return;
    // Spots are filled again on each redraw, so marks from another map type have to go before the
    // fitting ones are shown.
    for (const auto& mark : marks->children())
        mark->setVisible(false);
    if (map && !clear)
        showMissions(*marks, *map);
    if (map)
        showEventGift(*marks, *map, clear);
}

void MapLayer::fillBigSpot(Node& spot, const CMapInfo* map, const ST_MapClear* clear, bool isOpen)
{
    const CEnemyInfo* boss = findBossEnemy(map);
    ui::setPicture(&spot, {kFace},
        boss ? text::format("Kelda/image/face/a%d.png", boss->getCharId()) : "Kelda/image/face/cant_find.png");
    for (const int picture : {kFace, kFrame})
        ui::setColor(&spot, {picture}, isOpen ? ui::kWhite : kClosed);
    ui::enable(&spot, {Enter}, isOpen);

    constexpr int left = 8002, middle = 8003, right = 8004;
    const int stars = clear ? clear->stars : 0;
    // Stars light up from the middle: two stars show the middle and the left one.
    ui::show(&spot, {kStars, middle}, stars >= 1);
    ui::show(&spot, {kStars, left}, stars >= 2);
    ui::show(&spot, {kStars, right}, stars >= 3);

    // An open spot has a map, since both a clear and the frontier need one; that is why map can be
    // used below without a test.
    const bool isCounted = mapType_ == CMapInfo::TYPE_HERO && isOpen;
    ui::show(&spot, {kTriesLeft}, isCounted);
    if (isCounted) {
        // Today's clears are taken off the allowed entries: 5 allowed and 2 cleared leave 3.
        // Before the first clear nothing is taken off, and the text doesn't go below 0.
        const int tries = player()->GetHeroMapCanEnterCount(map->getId()) - (clear ? clear->todayClearCount : 0);
        ui::setText(
            &spot, {kTriesLeft, ui::kText}, text::format("%d/%d", std::max(tries, 0), map->getUsableCountPerDay()));
    }
}

void MapLayer::showMissions(Node& marks, const CMapInfo& map)
{
    constexpr int mapMissions[] = {5, 6};
    constexpr int badge = 40000;
    const CMissionInfoMgr* missions = player()->GetMissionInfoMgr();
    for (const int type : mapMissions) {
        const int index = player()->missions().GetCurrentMissionIndex(type);
        const ST_MissionInfo* mission = missions
            ? missions->GetMissionInfo(static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(index))
            : nullptr;
        // Only a current mission that names this very map gets the badge.
        if (!mission || mission->slMissionClearCondition != map.getId())
            continue;
        ui::show(&marks, {badge});
        // A mission without a count of its own, with 0 here, still shows x1.
        ui::setText(&marks, {badge, ui::kText}, text::format("x%d", std::max<int>(mission->ucMissionClearParam, 1)));
    }
}

void MapLayer::showEventGift(Node& marks, const CMapInfo& map, bool isCleared)
{
    constexpr int boss = 10000, bubble = 20000, tail = 8005;
    const auto* events = player()->GetMapClearEventBonusInfoMgr();
    // The gift is for a first clear, so a cleared stage gets no event mark. An event with a count
    // of 0 is treated as none.
    const auto* event = events && !isCleared ? events->GetMapClearEventBonusInfo(map.getId()) : nullptr;
    if (!event || event->count == 0)
        return;
    if (mapType_ == CMapInfo::TYPE_STORY && event->siboss_id > 0) {
        ui::show(&marks, {boss});
        ui::setPicture(&marks, {boss, kFace}, text::format("Kelda/image/face/a%d.png", event->siboss_id));
    }
    const ST_MapClearEventBonusPoint& gift = event->points[0];
    Node* box = ui::find(&marks, {bubble});
    if (!box || (gift.type != POINT_ITEM && gift.type != POINT_HERO) || gift.params.empty())
        return;
    for (const int part : {bubble, tail})
        ui::show(&marks, {part});
    // The layout is created once for each bubble and then only gets new contents when the spot is
    // filled again.
    if (!ui::find(box, {10000}))
        layouts().createLayer(box, "MapDropItem.xml");
    ui::showReward(ui::find(box, {10000}), {gift.type, gift.value, gift.params[0]});
}

// The next map to play, with an arrow beside it; a boss who waits there is shown larger.
void MapLayer::markFrontier()
{
    // Both are hidden before the checks, so an early return leaves no mark at a former frontier.
    for (const auto& mark : {frontierSpot_, arrow_})
        ui::hide(mark, {});
    const MapStop& stop = road().frontier.stop;
    const auto* button = player()->GetBattleChapterInfoMgr()->findMapLinkInfoByBtnId(stop.chapterId, stop.button);
    Node* page =
        stop.chapter < static_cast<int>(pages_.size()) ? pages_[static_cast<std::size_t>(stop.chapter)].get() : nullptr;
    // The larger spot may already be on this page, but its tag was changed to kMovingSpot, so this
    // finds the original.
    Node* spot = ui::find(page, {stop.button});
    if (!button || !spot || !frontierSpot_ || !arrow_)
        return;
    if (isBig(*button)) {
        moveInto(*page, *frontierSpot_, spot->position());
        fillSpot(*frontierSpot_, *button);
        // fillSpot shows the episode button on story maps in general; here it stays hidden if the
        // original spot has none.
        ui::show(frontierSpot_, {Episode}, isStory() && ui::find(spot, {Episode}));
        spot->setVisible(false);
    }
    const engine::Point beside = isBig(*button) ? engine::Point{-45, -20} : engine::Point{-26, 0};
    moveInto(*page, *arrow_, {spot->position().x + beside.x, spot->position().y + beside.y});
    // Without the stop each redraw would add another swing to those still running. One swing goes
    // 12 left and 12 back, so the arrow doesn't drift.
    arrow_->stopAll();
    arrow_->run(engine::forever(engine::sequence({engine::moveBy(0.4f, {-12, 0}), engine::moveBy(0.4f, {12, 0})})));
}

// --- Presses

bool MapLayer::menuCallback(Node* sender)
{
    const int button = sender->tag();
    switch (button) {
    case Enter:
    case Episode:
        pressSpot(*sender);
        return true;
    case Story:
        showMapType(lastStoryMapType());
        return true;
    case Heroes:
        if (check_OpenContents(CONTENTS_HERO_MAPS, 0, ui::find(getView(), {kToast})))
            showMapType(CMapInfo::TYPE_HERO);
        return true;
    case Food:
        if (ui::isFeatureOff("restaurant"))
            ui::toast(getView(), {kToast}, ui::words("ui.comingsoon"));
        else if (check_OpenContents(CONTENTS_RESTAURANT, 0, ui::find(getView(), {kToast})))
            showMapType(CMapInfo::TYPE_FOOD);
        return true;
    case PreviousPage:
    case NextPage:
        layouts().setIsPlaySndEffect(false);
        sounds().playEffect(SoundManager::MAP_MOVE);
        turnTo(page() + (button == NextPage ? 1 : -1));
        return true;
    case Chapters:
        openChapterScreen(nullptr);
        return true;
    case Difficulty:
        showDifficultyPopup(*this, page() + 1, [this](int mapType) {
            if (mapType == mapType_)
                return;
            // Stored before the redraw, because comeBack and the Story button read the difficulty
            // from lastStoryMapType and would otherwise return to the old one.
            rememberStoryMapType(mapType);
            showMapType(mapType);
        });
        return true;
    case ClaimStars:
        claimStarReward();
        return true;
    case StarHelp:
        ui::toast(getView(), {kToast}, ui::words("ui.chapter.claar.reward.help"));
        return true;
    default:
        return false;
    }
}

void MapLayer::pressSpot(Node& button)
{
    const CBattleChapterInfo* here = chapter(page());
    const Node* spot = button.parent();
    // The larger spot carries kMovingSpot as its tag, which belongs to no stage, so its real
    // button comes from the frontier. The others are known by their own tag.
    const int spotTag = spot == frontierSpot_ ? road().frontier.stop.button : spot->tag();
    const auto* link =
        here ? player()->GetBattleChapterInfoMgr()->findMapLinkInfoByBtnId(here->getId(), spotTag) : nullptr;
    const CMapInfo* map = link ? mapBehind(*link, mapType_) : nullptr;
    if (!map)
        return;
    if (button.tag() == Episode) {
        if (player()->mapProgress().findMapClearInfo(map->getId()))
            return playEpisode();
        return ui::toast(getView(), {kToast}, ui::words("ui.error.view.movie"));
    }

    layouts().setIsPlaySndEffect(false);
    sounds().playEffect(SoundManager::SELECT_ADVENTURE);
    // refusal reads the current chapter without a test; a map was found, so the chapter exists by
    // now.
    if (const std::string reason = refusal(*map, *link); !reason.empty())
        return ui::toast(getView(), {kToast}, reason);
    entered_ = {};
    entered_.mapId = map->getId();
    entered_.mapFile = link->getMapXmlFileName(CMapMgr::MapInfoType2MapLinkType(mapType_));
    entered_.chapterId = here->getId();
    entered_.mapButtonTag = spotTag;
    openMapInfo(entered_);
}

std::string MapLayer::refusal(const CMapInfo& map, const CMapLinkInfo& button)
{
    const CMapMgr& progress = player()->mapProgress();
    const auto& chapters = *player()->GetBattleChapterInfoMgr();
    const int chapterId = chapter(page())->getId();
    // A cleared stage skips these tests and only has to pass the chapter's level check below. An
    // uncleared hero or food map needs the story stage of the same button cleared, and an
    // uncleared story map has to satisfy its difficulty's rule.
    if (!progress.findMapClearInfo(map.getId())) {
        const CMapInfo* story = mapBehind(button, CMapInfo::TYPE_STORY);
        if (!isStory() && !(story && progress.findMapClearInfo(story->getId())))
            return ui::words("ui.error.map.enter.2");
        if (const std::string reason = isStory() ? difficultyRefusal(chapterId, mapType_) : ""; !reason.empty())
            return reason;
    }
    if (!check_OpenContents(CONTENTS_CHAPTER, chapterId, nullptr))
        return ui::words("ui.error.map.enter.1", chapters.getOpenLevel_ByChapterID(chapterId));
    return {};
}

void MapLayer::playEpisode()
{
    const auto* episode =
        player()->GetMapInfoMgr()->GetMapEpisodeInfoByChapterID(static_cast<std::uint8_t>(page() + 1));
    if (!episode || hub().getIsInLuaBattle())
        return;
    BattleEnterData story;
    story.slMapUniqueNumber = episode->mapID;
    story.ucBattleType = BATTLE_EPISODE;
    startLuaBattle(story);
}

void MapLayer::openChapterScreen(const char* param)
{
    // The chapter screen shares this link type, and readProgress turns it back into a map type
    // when a chapter was chosen.
    MapChapterLayer::s_eLinkType = CMapMgr::MapInfoType2MapLinkType(mapType_);
    // If the chapter screen is already below, closing this one returns to it instead of stacking a
    // second; the parameter isn't passed on then.
    if (isSceneBelow(SCENE_MAP_CHAPTER))
        layouts().CloseScene(true, 1);
    else
        layouts().openScene(SCENE_MAP_CHAPTER, false, false, param);
}

// --- The reward for all stars of a chapter

void MapLayer::showStarReward()
{
    constexpr int difficultyName = 9000, got = 9001, needed = 9002, amount = 9003, taken = 9004;
    constexpr int full = 8000, icon = 8001, open = 10000;
    Node* panel = ui::find(getView(), {kStarPanel});
    const int chapterNumber = page() + 1;
    const int difficulty = CMapMgr::MapInfoType2ChapterDifficultyType(mapType_);
    const auto* rule = player()->GetBattleChapterInfoMgr()->GetChapterDifficultyInfo(
        static_cast<std::uint8_t>(chapterNumber), static_cast<std::uint8_t>(difficulty));
    // Hero and food maps have no star reward, so the panel is hidden for them as well as for
    // chapters without a rule.
    ui::show(panel, {}, isStory() && rule);
    if (!isStory() || !rule)
        return;

    const CMapMgr& progress = player()->mapProgress();
    const bool isFull = progress.isChapterMaxStarCount(chapterNumber, difficulty);
    const bool isTaken = progress.IsClearChpaterDifficulty(chapterNumber, difficulty);
    ui::setText(panel, {difficultyName}, ui::words(text::format("ui.difficulty.%d", difficulty)));
    ui::setColor(panel, {difficultyName}, kDifficultyColors[difficulty]);
    ui::show(panel, {full}, isFull);
    ui::setText(panel, {got}, std::to_string(progress.getCurrentChapterStarCount(chapterNumber, difficulty)));
    ui::setColor(panel, {got}, isFull ? ui::kWhite : kMissing);
    ui::setText(panel, {needed}, text::format("/ %d", rule->ucMaxStar));
    LayoutManager::makePointIconUI(ui::find<Sprite>(panel, {icon}), rule->reward.type, rule->reward.param);
    ui::setText(panel, {amount}, std::to_string(rule->reward.value));
    // The panel has three states: taken shows only its label, full and not taken offers the claim,
    // and not yet full offers the help.
    ui::show(panel, {open}, !isTaken);
    ui::show(panel, {open, ui::kText}, isFull);
    ui::show(panel, {open, ClaimStars}, isFull);
    ui::show(panel, {open, StarHelp}, !isFull);
    ui::show(panel, {taken}, isTaken);
}

void MapLayer::claimStarReward()
{
    const int difficulty = CMapMgr::MapInfoType2ChapterDifficultyType(mapType_);
    if (!isStory())
        return;
    // Rewards are claimed from the easiest up: difficulty 2 needs the reward of 1 in the same
    // chapter, while difficulty 0 needs nothing before it.
    if (difficulty > 0 && !player()->mapProgress().IsClearChpaterDifficulty(page() + 1, difficulty - 1))
        return ui::toast(getView(), {kToast}, ui::words("ui.error.chapter.reward"));
    // Nothing changes on the screen yet; updateDataOnTop redraws the panel when the answer
    // arrives.
    hub().LZYRPlayer_PACKET_REQ_MAP_CHAPTER_CLEAR(
        static_cast<std::uint8_t>(page() + 1), static_cast<std::uint8_t>(difficulty));
}

void MapLayer::updateDataOnTop(const Packet* packet)
{
    if (packet && packet->id == reply::DataLoaded) {
        updateTopMenuData(nullptr);
        return showStarReward();
    }
    if (!packet || packet->id != reply::ChapterRewarded)
        return;
    // The answer holds the chapter at byte 4, the difficulty at byte 5 and the reward from byte 6
    // on.
    const PacketReader in = packet->payloadReader();
    const std::string difficulty = ui::words(text::format("ui.difficulty.%d", in.u8(5)));
    showRewardPopup(ui::words("ui.chapter.clear.reward", in.u8(4), difficulty).c_str(), in.at<ST_Point>(6), {});
    updateTopMenuData(nullptr);
    showStarReward();
}
