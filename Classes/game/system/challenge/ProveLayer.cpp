/*
 * Shows today's boss and those after him as pages, and leads to the fight against the first. The
 * server's reply names the boss; updateDataOnTop finds his table place, keeps it in first_, sets
 * change_, then builds the pages and starts the clock that runs countDown every second. When
 * change_ is reached, countDown asks the server again and the same path runs for the next boss.
 * Bosses are addressed by page number, page 0 being today's, while page_ is the page in view. The
 * go button opens the difficulty popup, whose choice ends in enter.
 */
#include "game/system/challenge/ProveLayer.h"

#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/BattleKinds.h"
#include "data/MapInfo.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/challenge/Difficulties.h"
#include "lib/ServerWallClock.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

ProveLayer::MapData ProveLayer::s_oMapData;

namespace {

constexpr int kGo = 2007002;
constexpr int kPrevious = 6007004;
constexpr int kNext = 6007005;
constexpr int kMostPages = 4;
constexpr int kToast = 20000;
constexpr const char* kClock = "boss leaves";

// Parts of a page
constexpr int kPicture = 20000;
constexpr int kWords = 10000;
constexpr int kDrops = 500000;
constexpr int kTriesCaption = 9002;
constexpr int kTries = 9003;
constexpr int kTimeLeft = 9007;
constexpr int kOpening = 9009;

constexpr engine::Color3 kNameColor{28, 209, 254};
constexpr engine::Color3 kTimeColor{34, 255, 93};
constexpr engine::Color3 kNothingLeft{255, 0, 0};
constexpr float kFontSize = 26;

engine::PageView* pagesOf(engine::Node* view)
{
    return ui::find<engine::PageView>(view, {10000, 10000, 10000});
}

}

// Lets other code store the boss and a best time without having a ProveLayer, since s_oMapData is
// static. One call changes one difficulty and leaves the other times alone; at() throws if the
// difficulty lies outside the array.
void ProveLayer::install()
{
    screenServices().setProveMapData = [](std::int32_t boss, int difficulty, std::int16_t seconds) {
        s_oMapData.boss = boss;
        s_oMapData.bestSeconds.at(static_cast<std::size_t>(difficulty)) = seconds;
    };
}

void ProveLayer::initData(const char*)
{
    hub().ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_GET();
}

void ProveLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int banners = 19;
    buildScreen(view, menu, "ProveUI.xml");
    ShowMultiBannerPopup(banners, 0, 0);
}

// Stays 0 until a reply has set first_. A table with fewer than four bosses gives fewer pages, so
// the ring in bossOf never shows the same entry twice.
int ProveLayer::pageCount() const
{
    const auto* maps = player()->GetBattleChapterInfoMgr();
    return maps && first_ >= 0 ? std::min(kMostPages, maps->getCountProveMap()) : 0;
}

// Walks the table as a ring: with 10 bosses and first_ at 8, page 3 is entry 1. A missing table
// needs no check of its own because pageCount is then 0. The page must not be negative.
const CProveMapInfo* ProveLayer::bossOf(int page) const
{
    const auto* maps = player()->GetBattleChapterInfoMgr();
    return page < pageCount() ? maps->getProveMapInfo((first_ + page) % maps->getCountProveMap()) : nullptr;
}

// Clears on all difficulties draw on one limit: with 3 allowed, one clear on each of two
// difficulties leaves 1. Without a boss the answer is 0, which callers use as a guard.
int ProveLayer::triesLeft() const
{
    const CProveMapInfo* boss = bossOf(0);
    if (!boss)
        return 0;
    int done = 0;
    for (int i = 0; i < DifficultyMaps::DIFFICULTY_COUNT; ++i)
        if (const CMapInfo* map = mapOf(*boss, i))
            done += player()->mapProgress().GetTodayClearCountFromMapUniqueNumber(map->getId());
    return std::max(boss->getMaxClearCount() - done, 0);
}

// --- The pages

void ProveLayer::updateDataOnTop(const Packet* packet)
{
    const auto* maps = player()->GetBattleChapterInfoMgr();
    if (packet && packet->id == reply::DataLoaded && pageCount() > 0)
        return refresh();
    if (!packet || packet->id != reply::ProveMapData || !maps)
        return;
    const PacketReader in = packet->payloadReader();
    // The payload starts with the boss id in bytes 0 to 3, followed by a 16-bit best time for each
    // difficulty at 4, 6, 8 and so on.
    s_oMapData.boss = in.i32(0);
    for (std::size_t i = 0; i < s_oMapData.bestSeconds.size(); ++i)
        s_oMapData.bestSeconds[i] = in.i16(4 + 2 * i);
    // A boss that is not in the table leaves first_ and the pages as they were.
    for (int i = 0; i < maps->getCountProveMap(); ++i)
        if (maps->getProveMapInfo(i)->getBossCharUnique() == s_oMapData.boss) {
            first_ = i;
            page_ = 0;
            // Has to be set before buildPages: filling the pages prints opening times from change_
            // and runs countDown, which would take a stale value for a boss who has already left
            // and ask the server again.
            change_ = nextGameDayStart(Player::getCurrentTimeT());
            buildPages();
            every(kClock, 1, [this](float) { countDown(); });
            return refresh();
        }
}

void ProveLayer::buildPages()
{
    auto* pages = pagesOf(getView());
    if (!pages)
        return;
    pages->removeAllPages();
    for (int i = 0; i < pageCount(); ++i) {
        const auto sheet = Sprite::create();
        layouts().createLayer(sheet, "ProveLayout.xml");
        // The reference keeps the page alive between leaving its sheet and joining the page view.
        const engine::RefPtr<Node> page(ui::find(sheet, {10000}));
        if (!page)
            return;
        page->detach();
        // Added before it is filled, because for index 0 fillPage calls countDown, which looks the
        // page up in the page view.
        pages->addPage(page);
        fillPage(*page, i);
    }
    pages->scrollTo(0, 0);
}

void ProveLayer::fillPage(Node& page, int index)
{
    const CProveMapInfo& boss = *bossOf(index);
    const int hero = boss.getBossCharUnique();
    const std::string portrait = text::format("Kelda/image/character/illust_char%03d.png", hero);
    if (index == 0) // the others are out of sight
        ui::setPicture(&page, {kPicture, 8000}, portrait);
    else
        engine::textures().loadAsync(
            portrait,
            [&page](const std::string& file, engine::Texture*) {
                ui::setPicture(&page, {kPicture, 8000}, file);
            },
            &page);
    const std::vector<int> drops = dropsOf(boss, false);
    ui::fillTable(&page, {kPicture, kDrops}, drops.size(), [drops](Node& row, int i) { ui::showItem(&row, drops[i]); });

    Node* words = ui::find(&page, {kWords});
    ui::setText(words, {9000}, ui::words("ui.prove.boss.title"));
    ui::setText(words, {9001}, ui::heroName(hero));
    ui::setText(words, {kTriesCaption}, ui::words("ui.special.remain.count") + " :");
    ui::setText(words, {9004}, ui::words("ui.prove.story"));
    ui::setText(words, {9005}, ui::words(text::format("proveStoryScript.%d", hero)));
    ui::show(words, {kGo}, index == 0);
    if (index == 0)
        return countDown();

    constexpr std::time_t day = 24 * 60 * 60;
    // Page 1 opens at change_ itself, page 2 one day later, page 3 two days later. tm_mon counts
    // from 0, hence the 1 added when it is printed.
    const std::tm opening = serverWallClock(change_ + (index - 1) * day);
    ui::setRichText(words, {kOpening},
        {{ui::heroName(hero), kNameColor}, {ui::words("ui.prove.go.fight.2"), ui::kWhite},
            {text::format("%d%s %d%s %02d:%02d", opening.tm_mon + 1, ui::words("ui.time.month"), opening.tm_mday,
                 ui::words("ui.time.day"), opening.tm_hour, opening.tm_min),
                kTimeColor},
            {ui::words("ui.prove.go.fight.3"), ui::kWhite}},
        kFontSize);
}

// Hours run on past 24 while minutes and seconds wrap at 60: 5025 seconds print as 1 hour, 23
// minutes, 45 seconds. The text is skipped while another page is in view, but the check for the
// end still runs.
void ProveLayer::countDown()
{
    const std::time_t left = std::max<std::time_t>(change_ - Player::getCurrentTimeT(), 0);
    auto* pages = pagesOf(getView());
    if (page_ == 0 && bossOf(0) && pages)
        ui::setRichText(pages->page(0), {kWords, kTimeLeft},
            {{ui::heroName(bossOf(0)->getBossCharUnique()), kNameColor}, {ui::words("ui.prove.go.fight.0"), ui::kWhite},
                {text::format("%d%s %d%s %d%s ", left / 3600, ui::words("ui.time.hour.amount"), left / 60 % 60,
                     ui::words("ui.time.minute"), left % 60, ui::words("ui.time.second")),
                    kTimeColor},
                {ui::words("ui.prove.go.fight.1"), ui::kWhite}},
            kFontSize);
    if (left > 0)
        return;
    // Stopped before asking, or every further second at zero would send another request. The
    // difficulty popup closes as well, since its choices belong to the boss who is leaving.
    cancel(kClock); // the answer starts it again
    closeDifficulties(*this);
    hub().ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_GET();
}

void ProveLayer::refresh()
{
    constexpr int firstDot = 8000, marker = 8019;
    Node* view = getView();
    auto* pages = pagesOf(view);
    for (int i = 0; pages && i < pages->pageCount(); ++i) {
        Node* page = pages->page(i);
        ui::show(page, {kPicture, kDrops}, i == page_);
        for (const int label : {kTriesCaption, kTries})
            ui::show(page, {kWords, label}, i == 0);
        // Tries belong to today's boss, so the later pages have nothing more to update.
        if (i > 0)
            continue;
        ui::setText(page, {kWords, kTries}, text::format("%d/%d", triesLeft(), bossOf(0)->getMaxClearCount()));
        ui::setColor(page, {kWords, kTries}, triesLeft() > 0 ? kTimeColor : kNothingLeft);
    }
    ui::show(view, {10000, 10000, kPrevious}, page_ > 0);
    ui::show(view, {10000, 10000, kNext}, page_ < pageCount() - 1);

    Node* dots = ui::find(view, {10000, 20000});
    // The dot of the page in view is hidden and the marker takes its position: on page 1 of four,
    // dots 8000, 8002 and 8003 show and the marker sits where 8001 is.
    for (int i = 0; i < kMostPages; ++i)
        ui::show(dots, {firstDot + i}, i < pageCount() && i != page_);
    Node* here = ui::find(dots, {marker});
    const Node* dot = ui::find(dots, {firstDot + page_});
    ui::show(here, {}, pageCount() > 0);
    if (here && dot)
        here->setPosition(dot->position());
}

// Takes over the page it is given without scrolling, unlike turnTo, which moves the view itself.
void ProveLayer::drawPageviewAtIndex(int page)
{
    page_ = page;
    refresh();
}

// Steps past either end are dropped, so the arrow buttons can pass page_ - 1 or page_ + 1
// unchecked.
void ProveLayer::turnTo(int page)
{
    auto* pages = pagesOf(getView());
    if (!pages || page < 0 || page >= pageCount())
        return;
    page_ = page;
    pages->scrollTo(page);
    refresh();
}

// --- To the fight

bool ProveLayer::menuCallback(Node* sender)
{
    switch (sender->tag()) {
    case kGo:
        if (triesLeft() > 0)
            chooseDifficulty();
        else
            ui::toast(getView(), {kToast}, ui::words("ui.error.out.of.count"));
        return true;
    case kPrevious:
        turnTo(page_ - 1);
        return true;
    case kNext:
        turnTo(page_ + 1);
        return true;
    default:
        return false;
    }
}

void ProveLayer::chooseDifficulty()
{
    // Dereferenced without a check: the go button gets here only with tries left, and without a
    // boss triesLeft is 0.
    const CProveMapInfo& boss = *bossOf(0);
    DifficultyPopup popup{.triesLeft = triesLeft(), .stamina = staminaOf(boss)};
    for (int i = 0; i < DifficultyMaps::DIFFICULTY_COUNT; ++i) {
        // A level of 0 or less means the difficulty is closed to everyone. Otherwise the player
        // has to reach it: level 30 is open at 30 and shut at 29.
        const int level = boss.getMapInfo(i).level;
        popup.isOpen[static_cast<std::size_t>(i)] = level > 0 && player()->purse.level >= level;
    }
    popup.choose = [this](int difficulty) { enter(difficulty); };
    showDifficulties(*this, popup);
}

// Tests the choice again when it is made, as the popup holds values from when it was opened. The
// closed difficulty is refused first, so its level of 0 never ends up in the message about the
// required level.
void ProveLayer::enter(int difficulty)
{
    const CProveMapInfo* boss = bossOf(0);
    const CMapInfo* map = boss ? mapOf(*boss, difficulty) : nullptr;
    if (!map)
        return;
    const int level = boss->getMapInfo(difficulty).level;
    if (level <= 0)
        return refuseDifficulty(*this, ui::words("ui.comingsoon"));
    if (player()->purse.level < level)
        return refuseDifficulty(*this, ui::words("ui.special.map.level.error", level));
    if (triesLeft() == 0)
        return refuseDifficulty(*this, ui::words("ui.error.out.of.count"));
    MapInfoEnterParam stage;
    stage.enterType = BATTLE_PROVE;
    stage.mapId = map->getId();
    stage.mapFile = boss->getMapInfo(difficulty).fileName;
    stage.difficulty = difficulty;
    stage.maxClearCount = boss->getMaxClearCount();
    stage.remainClearCount = triesLeft();
    // The index is the boss's place in the table, the number below is his hero id; the two are not
    // interchangeable.
    stage.proveMapIndex = first_;
    stage.proveMapNumber = s_oMapData.boss;
    stage.proveBestSeconds = s_oMapData.bestSeconds[static_cast<std::size_t>(difficulty)];
    openMapInfo(stage);
}

void ProveLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    if (!returning)
        return;
    // Tries may have been used up since the screen was left, so the popup's count and the page's
    // counter are both renewed. A first entry skips this, because the server's reply draws the
    // pages.
    updateTriesLeft(*this, triesLeft());
    refresh();
}
