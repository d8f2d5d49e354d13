/*
 * Runs the screen with the special places: which are open, how many tries are left today and what
 * they drop. Whether a place is open is worked out once in initData, while the tries are read anew
 * in each refresh, after server replies and on coming back. Pressing a place leads through
 * pressPlace to an offer of extra tries, the difficulty popup or the reason why it is closed. From
 * the popup, enter hands the chosen map to the stage screen. chosen_ remembers the place whose
 * tries the popup shows.
 */
#include "game/system/challenge/HistoricSiteLayer.h"

#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/BattleKinds.h"
#include "data/MapInfo.h"
#include "engine/base/Random.h"
#include "game/system/adventure/EventMark.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/challenge/Difficulties.h"
#include "lib/CLocalTimer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/CEventMgr.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kFirstPlace = 2007002;
constexpr int kKeeper = 2007007;
constexpr int kToast = 20000;
constexpr int kDrops = 500000;
constexpr const char* kKeeperFile = "e/npc_special_battle.xml";
constexpr engine::Color3 kClosed{100, 100, 100};
constexpr engine::Color3 kNothingLeft{255, 0, 0};
constexpr const char* kNames[] = {"ui.special.map.lab", "ui.special.map.treasure", "ui.special.map.sword",
    "ui.special.map.magic", "ui.special.map.woman"};

// Events open places on days when they are closed.
bool isForcedOpen(int category)
{
    // Events 32, 33 and 34 each open all places. 31 opens categories 0 and 1, and 30 those from 2
    // on.
    const CEventMgr* events = AbsLayer::hub().GetEventMgr();
    const auto isOn = [&](int type) { return events && events->IsExistEventStatus(type, Player::getCurrentTimeT()); };
    constexpr int goblinPlaces = 2;
    if (isOn(32) || isOn(33) || isOn(34))
        return true;
    return isOn(31) ? category < goblinPlaces : isOn(30) && category >= goblinPlaces;
}

}

void HistoricSiteLayer::initData(const char*)
{
    const auto* maps = player()->GetBattleChapterInfoMgr();
    for (int i = 0; maps && i < CSpecialMapInfo::CATEGORY_COUNT; ++i)
        isOpen_[static_cast<std::size_t>(i)] =
            maps->queryEnterCategory(i, Player::getCurrentTimeT(), player()->purse.level, 0, 1, isForcedOpen(i));
    hub().ZYRPlayer_PACKET_REQ_SPECIALMAP_MAXCOUNT();
}

void HistoricSiteLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int banners = 20;
    constexpr int keeperPlace = 8012;
    buildScreen(view, menu, "HistoricSiteUI.xml");
    // -1 stands for no place: the title and the list of drops start empty.
    showDrops(-1);
    refresh();
    // The effect file has to be loaded before its loop can start; the destructor removes it again.
    effects().LoadXML(kKeeperFile);
    Node* stage = ui::find(view, {keeperPlace});
    if (const auto keeper = effects().startLoop(kKeeperFile, "npc_special_battle"); keeper && stage)
        stage->add(keeper);
    speak(CNpcChatData::ENTER1);
    ShowMultiBannerPopup(banners, 0, 0);
}

HistoricSiteLayer::~HistoricSiteLayer()
{
    effects().RemoveXML(kKeeperFile);
}

void HistoricSiteLayer::speak(int firstLine)
{
    // Picks one of three lines, firstLine to firstLine + 2, so each kind of greeting needs three
    // consecutive numbers.
    const int line = firstLine + engine::random31() % 3;
    CNpcChatMgr::getInstance()->UI_setNpcString(CNpcChatMgr::SPECIAL_DUNGEON, line, ui::find(getView(), {9009}));
}

const CSpecialMapInfo* HistoricSiteLayer::place(int category)
{
    const auto* maps = player()->GetBattleChapterInfoMgr();
    return maps ? maps->getSpecialMapInfoByCategory(category) : nullptr;
}

int HistoricSiteLayer::triesLeft(int category)
{
    // A place without data has a limit of 0 and so no tries left; pressPlace relies on this. max
    // keeps the count at 0 when more clears are recorded than the limit allows.
    const int limit = place(category) ? place(category)->getMaxClearCount() : 0;
    return std::max(limit - player()->mapProgress().getTodayClearCount(CMapMgr::category2MapType(category)), 0);
}

void HistoricSiteLayer::refresh()
{
    // Each place adds its category to these tags. The frames 8014 to 8018 end right before 8019,
    // and the door buttons right before the keeper's 2007007, so a sixth place would collide with
    // both.
    constexpr int firstCount = 9000, firstFrame = 8014, firstExhausted = 8019;
    Node* view = getView();
    for (int i = 0; i < CSpecialMapInfo::CATEGORY_COUNT; ++i) {
        const bool isOpen = isOpen_[static_cast<std::size_t>(i)];
        const int left = triesLeft(i);
        if (auto* door = ui::find<CustomActionButton>(view, {kFirstPlace + i})) {
            door->setColor(isOpen ? ui::kWhite : kClosed);
            door->setApplyClickAction(isOpen);
        }
        for (const int node : {firstCount, firstFrame})
            ui::show(view, {node + i}, isOpen);
        ui::show(view, {firstExhausted + i}, isOpen && left == 0);
        ui::setText(view, {firstCount + i}, text::format("%d/%d", left, place(i) ? place(i)->getMaxClearCount() : 0));
        ui::setColor(view, {firstCount + i}, left == 0 ? kNothingLeft : ui::kGreen);
    }
    // The difficulty popup may be open while extra tries arrive, so its count is renewed along
    // with the doors.
    updateTriesLeft(*this, triesLeft(chosen_));
    showEventMark(*this, {8, 7});
}

bool HistoricSiteLayer::menuCallback(Node* sender)
{
    const int button = sender->tag();
    if (button == kKeeper)
        speak(CNpcChatData::NPC_TOUCH1);
    else if (button >= kFirstPlace && button < kFirstPlace + CSpecialMapInfo::CATEGORY_COUNT)
        pressPlace(button - kFirstPlace);
    else
        return false;
    return true;
}

void HistoricSiteLayer::pressPlace(int category)
{
    // This check comes first and also covers a place without data. Past it, place(category) and
    // the chapter data are known to exist, which chooseDifficulty and enter use without a check.
    if (triesLeft(category) == 0) {
        chosen_ = category;
        return offerExtraClear(*this, CMapMgr::category2MapType(category));
    }
    if (isOpen_[static_cast<std::size_t>(category)]) {
        chosen_ = category;
        showDrops(category);
        return chooseDifficulty(category);
    }
    // A level that is too low is told first, since waiting for an opening day would not help such
    // a player.
    if (const int level = place(category) ? place(category)->getLevel() : 0; player()->purse.level < level)
        return ui::toast(getView(), {kToast}, ui::words("ui.ContentsUnlock.Type.Other", level));
    tellOpeningDays(category);
}

void HistoricSiteLayer::showDrops(int category)
{
    const std::vector<int> items = place(category) ? dropsOf(*place(category), false) : std::vector<int>();
    ui::setText(getView(), {9006}, category < 0 ? "" : ui::localized(kNames[category]));
    // The lambda keeps its own copy of items, so rows can still be filled after this method has
    // returned.
    ui::fillTable(getView(), {kDrops}, items.size(), [items](Node& row, int i) { ui::showItem(&row, items[i]); });
}

void HistoricSiteLayer::tellOpeningDays(int category)
{
    constexpr int lines = 500000, mostItems = 10;
    constexpr const char* days[] = {"ui.week.sunday", "ui.week.monday", "ui.week.tuesday", "ui.week.wednesday",
        "ui.week.thursday", "ui.week.friday", "ui.week.saturday"};
    const CSpecialMapInfo* info = place(category);
    if (!info)
        return;
    int shift = 0; // the device may live on another day
    const int hour = CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(CSpecialMapInfo::getOpenTime(), &shift);
    std::string open;
    // Server days are moved to the device's days. Adding the week's length keeps the index from
    // going negative: Sunday, 0, with a shift of -1 gives (0 - 1 + 7) % 7 = 6, Saturday.
    for (int day = 0; day < CSpecialMapInfo::WEEK_COUNT; ++day)
        if (info->getOpened(day))
            open += (open.empty() ? "" : ", ")
                + ui::localized(days[(day + shift + CSpecialMapInfo::WEEK_COUNT) % CSpecialMapInfo::WEEK_COUNT]);

    pushPopup("PopupSpecialMapInfo.xml");
    ui::setText(popupRoot(), {lines},
        ui::words("ui.open.date") + " : " + open + text::format(" %02d:00//n", hour) + ui::words(kNames[category])
            + "//n" + ui::words("ui.reward") + ":");
    const std::vector<int> items = dropsOf(*info, true);
    for (std::size_t i = 0; i < mostItems; ++i) {
        // The boxes have the tags 10000 to 100000. Those without an item are hidden, and items
        // after the tenth are left out.
        Node* box = ui::find(popupRoot(), {static_cast<int>(i + 1) * 10000});
        ui::show(box, {}, i < items.size());
        if (i < items.size())
            ui::showItem(box, items[i]);
    }
}

void HistoricSiteLayer::chooseDifficulty(int category)
{
    const auto& maps = *player()->GetBattleChapterInfoMgr();
    DifficultyPopup popup{.triesLeft = triesLeft(category), .stamina = staminaOf(*place(category))};
    for (int i = 0; i < DifficultyMaps::DIFFICULTY_COUNT; ++i)
        popup.isOpen[static_cast<std::size_t>(i)] = maps.queryEnterMap(
            category, i, Player::getCurrentTimeT(), player()->purse.level, 0, isForcedOpen(category));
    // The order of the checks decides what the player is told: a difficulty without a level is
    // still to come, then a closed one names the level it needs. The tries are read at the press,
    // not when the popup opened, because they may have changed meanwhile. isOpen is a copy, as
    // popup ends with this method.
    popup.choose = [this, category, isOpen = popup.isOpen](int difficulty) {
        const int level = place(category) ? place(category)->getMapInfo(difficulty).level : 0;
        if (level <= 0)
            refuseDifficulty(*this, ui::words("ui.comingsoon"));
        else if (!isOpen[static_cast<std::size_t>(difficulty)])
            refuseDifficulty(*this, ui::words("ui.special.map.level.error", level));
        else if (triesLeft(category) == 0)
            offerExtraClear(*this, CMapMgr::category2MapType(category));
        else
            enter(category, difficulty);
    };
    showDifficulties(*this, popup);
}

void HistoricSiteLayer::enter(int category, int difficulty)
{
    const CMapInfo* map = mapOf(*place(category), difficulty);
    if (!map)
        return;
    MapInfoEnterParam stage;
    // The battle kinds of the places must follow BATTLE_SPECIAL_LAB in the order of the
    // categories.
    stage.enterType = BATTLE_SPECIAL_LAB + category;
    stage.mapId = map->getId();
    stage.mapFile = place(category)->getMapInfo(difficulty).fileName;
    stage.difficulty = difficulty;
    stage.maxClearCount = place(category)->getMaxClearCount();
    stage.remainClearCount = triesLeft(category);
    openMapInfo(stage);
}

void HistoricSiteLayer::updateDataOnTop(const Packet* packet)
{
    const std::uint16_t id = packet ? packet->id : 0;
    // Each of these replies can change the limits or the clears that triesLeft counts with, so the
    // top bar and the doors are redrawn.
    if (id == reply::SpecialMapLimits || id == reply::SpecialMapExtended || id == reply::DataLoaded) {
        updateTopMenuData(nullptr);
        refresh();
    }
}

void HistoricSiteLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // A battle may have used up a try in the meantime.
    if (returning)
        refresh();
}
