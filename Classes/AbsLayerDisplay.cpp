// What the screens show alike: durations, count-downs, running events, the stats of items, guild emblems.
#include "AbsLayer.h"
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/GuildInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/StatType.h"
#include "engine/action/Actions.h"
#include "manager/LayoutManager.h"
#include "player/CEventMgr.h"
#include "player/Player.h"
#include "ui/CustomScale9GridSprit.h"
#include "ui/NodeTools.h"

// --- Times

std::string AbsLayer::GetTimeString(long seconds, std::uint8_t parts, bool clockStyle, std::uint8_t firstUnit)
{
    if (clockStyle) {
        // Hours aren't cut at a day: 90061 seconds read 25:01:01. Negative times show as zero.
        seconds = std::max(seconds, 0L);
        return text::format("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    }
    constexpr struct {
        long seconds;
        const char* name;
    } units[] = {{86400, "ui.time.day"}, {3600, "ui.time.hour.amount"}, {60, "ui.time.minute"}, {1, "ui.time.second"}};
    std::string out;
    // Units that come to 0 are skipped and don't use up a part: 86405 seconds in two parts give 1
    // day and 5 seconds. A later first unit takes over the larger ones, so 90000 seconds from the
    // hour on are 25 hours. Nothing left gives an empty text.
    for (std::size_t i = firstUnit; i < std::size(units) && parts > 0 && seconds > 0; ++i) {
        const long count = seconds / units[i].seconds;
        if (count == 0)
            continue;
        out += (out.empty() ? "" : " ") + std::to_string(count) + ui::localized(units[i].name);
        seconds %= units[i].seconds;
        --parts;
    }
    return out;
}

void AbsLayer::callback_LeftTimerUpdate(Node* label, int endTime)
{
    // An end time already past stays at 00:00:00.
    ui::setText(label, {}, GetTimeString(std::max(endTime - Player::getCurrentTimeT(), std::time_t{0}), 3, true, 0));
}

void AbsLayer::countDown(Node* label, int endTime)
{
    if (!label)
        return;
    // Written once right away, so the label doesn't keep its old text until the first tick. Two
    // ticks a second keep the display from lagging a whole second behind.
    callback_LeftTimerUpdate(label, endTime);
    label->every(kCountDown, 0.5f, [label, endTime](float) { callback_LeftTimerUpdate(label, endTime); });
}

// --- Events

// It never stops: begun anew with every refresh, the mark would sink a little each time.
void AbsLayer::setVisibleEventMark(Node* node, bool show)
{
    constexpr int bobbing = 1801;
    ui::show(node, {}, show);
    // The tag shows whether the action is already there. A hidden mark gets none until it is first
    // shown.
    if (!node || !show || node->actionTagged(bobbing))
        return;
    const auto action =
        engine::forever(engine::sequence({engine::moveBy(0.5f, {0, -3}), engine::moveBy(0.5f, {0, 3})}));
    action->setTag(bobbing);
    node->run(action);
}

void AbsLayer::setEventInfoVisible(Node* bubble, bool show, const std::string& text)
{
    ui::show(bubble, {}, show);
    auto* label = ui::find<engine::Label>(bubble, {ui::kText});
    auto* background = ui::find<Sprite>(bubble, {8000});
    if (!show || !label)
        return;
    // The text is set before the height is read, because the background follows the label: a label
    // 40 high gets a background of 70.
    label->setText(text);
    if (!background)
        return;
    constexpr float inset = 20;
    constexpr float margin = 30;
    CustomScale9GridSprit::setHeight(background, label->height() + margin, inset);
    background->setColor({100, 100, 100});
}

namespace {

// Where the town tells of an event: the place of each event type.
constexpr std::uint8_t kPlaceOfEvent[] = {0, 8, 8, 7, 4, 8, 8, 7, 1, 1, 1, 5, 5, 5, 5, 5, 5, 1, 5, 10, 10, 10, 10, 12,
    12, 12, 12, 11, 11, 11, 8, 7, 8, 8, 8, 33, 19, 20, 14, 33, 33, 33, 34, 34, 0, 0};

// For these types param2 is an item number and the line names the item; the other types use param.
constexpr bool isAboutItem(int eventType)
{
    return eventType == 17 || eventType == 18;
}

std::string eventLine(const ST_EventStatus& event)
{
    constexpr int raidSale = 27; // the parameter divides the price
    const std::string key = text::format("ui.special.event.title.%d", event.type);
    if (isAboutItem(event.type))
        return ui::words(key, ui::itemName(event.param2));
    // A divisor of 4 reads as 25 and one of 3 as 33, since the division drops the rest. A
    // parameter of 0 or less reads as 0 and avoids dividing by zero.
    if (event.type == raidSale)
        return ui::words(key, event.param > 0 ? 100 / event.param : 0);
    return ui::words(key, event.param);
}

}

void AbsLayer::makeEventString(std::uint8_t place, std::string& out)
{
    // Cleared even when there is no event manager, so an empty text means nothing to tell at this
    // place.
    out.clear();
    const CEventMgr* events = hub().GetEventMgr();
    if (!events)
        return;
    std::vector<ST_EventStatus> running;
    events->GetEventStatusList(running);
    const std::time_t now = Player::getCurrentTimeT();
    for (const ST_EventStatus& event : running) {
        // The size test has to come first, since the type is used as an index into the table.
        // Types beyond its end are passed over.
        if (event.type >= std::size(kPlaceOfEvent) || kPlaceOfEvent[event.type] != place || !event.isActive(now))
            continue;
        if (isAboutItem(event.type) && ui::itemName(event.param2).empty())
            return;
        // Two events give "- first" and "- second" on separate lines, with no line break at the
        // end. Events without a text leave no empty bullet.
        if (const std::string line = eventLine(event); !line.empty())
            out += (out.empty() ? "- " : "\r\n- ") + line;
    }
}

// --- Items

namespace {

const ItemInfoMgr* itemTable()
{
    return CInfoMgr::GetInstance()->GetItemInfoMgr(AbsLayer::hub().GetDataVersion());
}

std::string statName(int stat)
{
    return ui::localized(kStatDisplayKey[stat]);
}

// Things for every hero raise the first three stats alike; they share a line.
bool raisesAllAlike(const ItemInfoMgr& items, int itemId)
{
    // Also true when all three are 0; that does no harm, because statLines and
    // makeItemOneStatString drop stats without a value.
    const int power = items.GetItemStat_ByType(STAT_POWER, itemId);
    return power == items.GetItemStat_ByType(STAT_AGILITY, itemId)
        && power == items.GetItemStat_ByType(STAT_INTELLIGENCE, itemId);
}

std::string threeNames()
{
    return statName(STAT_POWER) + "," + statName(STAT_AGILITY) + "," + statName(STAT_INTELLIGENCE);
}

std::string statLines(const ItemInfoMgr& items, int itemId)
{
    const bool alike = raisesAllAlike(items, itemId);
    std::string lines;
    for (std::uint8_t stat = 0; stat < STAT_COUNT; ++stat) {
        const int value = items.GetItemStat_ByType(stat, itemId);
        // With 10 on each of the first three stats, power prints one line with all three names and
        // +10, and the other two are skipped here. If they differ, each gets its own line.
        if (value == 0 || (alike && (stat == STAT_AGILITY || stat == STAT_INTELLIGENCE)))
            continue;
        lines += text::format("%s+%d\n", alike && stat == STAT_POWER ? threeNames() : statName(stat), value);
    }
    return lines;
}

// How many stones the hero costs at the star that it comes with.
bool soulStoneText(const ST_ItemInfo& item, std::string& out)
{
    const auto* heroes = CInfoMgr::GetInstance()->GetCharacterInfoMgr(AbsLayer::hub().GetDataVersion());
    const auto* hero = heroes ? heroes->GetCharacterInfo(item.slItemImageUniqueNumber) : nullptr;
    if (!hero)
        return false;
    int stones = 0;
    // Adds up every step from star 1 to the starting star: a hero that starts at 3, with steps of
    // 10, 20 and 50, costs 80. Steps without a row add nothing, and a sum of 0 makes the function
    // return false.
    for (std::uint8_t star = 1; star <= hero->ucStartStarRank; ++star)
        if (const auto* step = heroes->GetCharacterEvolutionInfo(star))
            stones += step->ssNeedSoulCount;
    const std::string name = ui::localized(hero->cstrEngName);
    out = ui::words("heroStoneScrip", stones, name, name);
    return stones > 0;
}

}

bool AbsLayer::makeItemStatString(int itemId, std::string& stats, std::string& script)
{
    stats.clear();
    script.clear();
    const ItemInfoMgr* items = itemTable();
    const ST_ItemInfo* item = items ? items->GetItemInfo(itemId) : nullptr;
    if (!item)
        return false;
    stats = statLines(*items, itemId);
    // A soul stone is described by its hero, so it fails when the hero isn't found. The stats may
    // already be filled then, and callers should go by the return value.
    if (item->ucType != ITEM_SOUL_STONE)
        script = ui::localized(text::format("itemScript.%d", itemId));
    else if (!soulStoneText(*item, script))
        return false;
    // An item without stats returns its description in stats and leaves script empty, so the first
    // text is filled whenever there is one to show.
    if (stats.empty())
        stats.swap(script);
    return true;
}

bool AbsLayer::makeItemOneStatString(std::uint8_t stat, int itemId, std::uint8_t reinforcement, ST_DISPLAY_STAT& out)
{
    const ItemInfoMgr* items = itemTable();
    if (!items || stat >= STAT_COUNT)
        return false;
    const int value = items->GetItemStat_ByType(stat, itemId);
    const int bonus = items->GetItemPlusStat_ByType(stat, itemId, reinforcement);
    const bool alike = raisesAllAlike(*items, itemId);
    // Agility and intelligence are refused when power already speaks for all three, so a caller
    // going through the stats gets one shared line. A stat of 0 still counts if reinforcement adds
    // to it.
    if ((value == 0 && bonus == 0) || (alike && (stat == STAT_AGILITY || stat == STAT_INTELLIGENCE)))
        return false;
    out.name = (alike && stat == STAT_POWER ? threeNames() : statName(stat)) + " : ";
    out.value = std::to_string(value);
    out.bonus = bonus > 0 ? text::format("+%d", bonus) : "";
    return true;
}

// --- Guilds

void AbsLayer::makeEmblemBoxInfo(Node* box, const int* ids)
{
    const auto* guilds = CInfoMgr::GetInstance()->GetGuildInfoMgr(hub().GetDataVersion());
    if (!box || !ids || !guilds)
        return;
    int pictures[3];
    for (int i = 0; i < 3; ++i) {
        const auto* part = guilds->GetGuildEmblemInfoByUniqueNumber(ids[i]);
        // All three parts must be known before anything is drawn; one missing part leaves the box
        // as it was.
        if (!part)
            return;
        pictures[i] = part->siEmblemImageUniqueNumber;
    }
    LayoutManager::makeGuildEmbelmBoxUI(box, pictures[0], pictures[1], pictures[2]);
}
