/*
 * Shows the floors as one long list, lets the player attack the next one and tells the reward
 * after a victory. Everything hangs on the player's underGroundStage, the number of the highest
 * cleared floor: it decides the look of each row, where the list scrolls to and whether a reward
 * is due. The reward itself is delivered by a callback into a variable outside the layer and waits
 * there until notifyEnter finds a newly cleared floor. Meanwhile a repeating task shifts the
 * scenery according to the list's scroll offset.
 */
#include "game/system/arena/PVPUndergroundLayer.h"

#include "data/PVPUnderGroundInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "game/system/adventure/TeamEntry.h"
#include "manager/LayoutManager.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "ui/Opponents.h"

namespace {

constexpr int kTable = 500000;
constexpr int kAttackButton = 5007002;
constexpr int kRuleButton = 4007002;

// The values are at once a row's state and the tag of the child that shows it, so fillFloor can
// use the state directly in a path.
enum FloorView { Cleared = 10000, Next = 20000, Locked = 30000, NotReady = 40000 };

constexpr ui::RewardTags kReward{.icon = 8000, .back = 8001, .count = 0};

// Holds one reward until _showRewardPopup takes it out; a later one replaces it.
ST_Point lastReward;

// --- What moves behind the list

constexpr int kWalls = 10000; // behind the list
constexpr int kFront = 20000;

// One moving layer: root and layer form its path below the panel, and tiles lists its three pieces
// from top to bottom.
struct Scenery {
    int root;
    int layer;
    float speed; // of the list's
    int tiles[3];
};
// With a speed of 0.3 a list moved by 200 shifts the layer by 60, which makes it look far away;
// 1.0 keeps pace with the list and 1.3 overtakes it.
constexpr Scenery kScenery[] = {
    {kWalls, 10000, 0.3f, {8000, 8001, 8002}},
    {kWalls, 20000, 0.4f, {8000, 8001, 8002}},
    {kWalls, 30000, 0.5f, {8000, 8001, 8002}},
    {kWalls, 40000, 1.0f, {8000, 8001, 8002}},
    {kWalls, 50000, 0.7f, {8000, 8001, 8002}},
    {kWalls, 60000, 0.8f, {8000, 8001, 8002}},
    {kWalls, 70000, 0.7f, {8000, 8001, 8002}},
    {kWalls, 80000, 1.3f, {8000, 8001, 8002}},
    {kWalls, 100000, 0.7f, {10000, 20000, 30000}}, // clouds
    {kFront, 10000, 0.9f, {10000, 20000, 30000}},
};

// Takes the first tile it finds as the measure for all layers, so they must share one tile height.
// The result 0 means that none was found.
int tileHeight(const ui::Node* panel)
{
    for (const int layer : {10000, 20000, 30000, 40000})
        if (const ui::Node* tile = ui::find(panel, {kWalls, layer, 8000}))
            return static_cast<int>(tile->height());
    return 0;
}

// The tiles stand one above the other and begin anew after two of them.
void _scrollBG(ui::Node* layer, float offset, int height, const int (&tiles)[3])
{
    // The remainder keeps the sign of the offset. With a height of 1000 and an offset of -2300,
    // moved is -300 and the tiles stand at 1700, 700 and -300. At each jump the third tile takes
    // the place of the first, so these two have to look alike.
    const int moved = static_cast<int>(offset) % (2 * height);
    for (int place = 0; place < 3; ++place)
        if (ui::Node* tile = ui::find(layer, {tiles[place]}))
            tile->setPosition(tile->position().x, static_cast<float>((2 - place) * height + moved));
}

void _startClouds(ui::Node* layer)
{
    constexpr float left = -900;
    constexpr float right = 1400;
    constexpr int rounds = 5000;
    // These groups are the tiles that _scrollBG moves up and down. The clouds inside them are
    // moved sideways, so the two movements do not disturb each other.
    for (const int group : {10000, 20000, 30000})
        for (const int tag : {8000, 8001}) {
            ui::Node* cloud = ui::find(layer, {group, tag});
            if (!cloud)
                continue;
            const float y = cloud->position().y;
            // Somewhere from -900 up to, but not including, 1400, so the clouds do not start in a
            // row.
            const float x = left + static_cast<float>(engine::random31() % static_cast<int>(right - left));
            const float seconds = engine::random31() % 2 ? 102.5f : 61.5f;
            const bool startsRight = engine::random31() % 2;
            const engine::Point there{startsRight ? right : left, y};
            const engine::Point back{startsRight ? left : right, y};
            cloud->setPosition(x, y);
            // The first leg is only part of the way and gets the same part of the time: from x 250
            // to the right edge it is 1150 of 2300, so 51.25 of 102.5 seconds. The cloud thus
            // keeps its speed when the full legs begin.
            cloud->run(engine::sequence({engine::moveTo(seconds * std::abs(there.x - x) / (right - left), there),
                engine::repeat(
                    engine::sequence({engine::moveTo(seconds, back), engine::moveTo(seconds, there)}), rounds)}));
        }
}

}

void PVPUndergroundLayer::install()
{
    screenServices().setUndergroundReward = [](const ST_Point& reward) { lastReward = reward; };
}

void PVPUndergroundLayer::initData(const char*)
{
    // Floors cleared before the screen was opened count as told, so no reward popup comes for
    // them.
    toldFloor_ = player()->pvp.underGroundStage;
}

void PVPUndergroundLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "PVPUndergroundUI.xml");
    showFloors();
    // Started here and not in notifyEnter, which runs again on every return and would give each
    // cloud a second movement.
    _startClouds(ui::find(panel(), {kWalls, 100000}));
    _startClouds(ui::find(panel(), {kFront, 10000}));
    every("background", 0, [this](float) { moveBackground(); });
}

void PVPUndergroundLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // The stage may have grown during a battle, so the rows are filled anew before the list
    // scrolls.
    showFloors();
    scrollToNext();
    const int cleared = player()->pvp.underGroundStage;
    // toldFloor_ is moved on before the popup opens, which relies on it. With 4 told and 5 cleared
    // the popup appears and 5 is kept; the next return compares 5 with 5 and stays quiet.
    if (returning && cleared > std::exchange(toldFloor_, cleared))
        _showRewardPopup();
}

PVPUndergroundLayer::Node* PVPUndergroundLayer::panel() const
{
    return ui::find(getView(), {10000, 10000});
}

void PVPUndergroundLayer::moveBackground()
{
    const auto* list = ui::find<engine::TableView>(panel(), {kTable});
    const int height = tileHeight(panel());
    // A height of 0 must stop here, since _scrollBG divides by twice the height.
    if (!list || height == 0)
        return;
    for (const Scenery& part : kScenery)
        _scrollBG(ui::find(panel(), {part.root, part.layer}), list->offset().y * part.speed, height, part.tiles);
}

// --- The floors

int PVPUndergroundLayer::floorCount() const
{
    const auto* floors = player()->GetPVPUnderGroundInfoMgr();
    return floors ? floors->count() : 0;
}

// After the last floor a row tells that there are no more yet.
void PVPUndergroundLayer::showFloors()
{
    // Rows count from 0 and floors from 1, hence the added 1 in the callback.
    ui::refillTable(panel(), {kTable}, static_cast<std::size_t>(floorCount()) + 1,
        [this](Node& row, int index) { fillFloor(row, index + 1); });
}

void PVPUndergroundLayer::fillFloor(Node& row, int floor)
{
    const int cleared = player()->pvp.underGroundStage;
    const bool isFloor = floor <= floorCount();
    // The order of the tests matters. With 3 of 10 floors cleared, 1 to 3 are Cleared, 4 is Next,
    // 5 to 10 are Locked and row 11 is NotReady. With all 10 cleared, row 11 would otherwise count
    // as Next.
    const int state = !isFloor ? NotReady : floor <= cleared ? Cleared : floor == cleared + 1 ? Next : Locked;
    ui::showOnly(&row, {}, state, {Cleared, Next, Locked, NotReady});
    for (const int tag : {8001, 9000, 9001})
        ui::show(&row, {tag}, isFloor);
    if (!isFloor)
        return ui::setText(&row, {NotReady, 9000}, ui::words("ui.pvp.under.not.ready"));

    ui::setText(&row, {9000}, ui::words("ui.pvp.under.floor", floor));
    ui::setText(&row, {9001}, ui::words("ui.pvp.under.reward") + " :");
    ui::setText(&row, {state, 9003}, ui::words("ui.pvp.enemy.info.cur.force") + " :");
    ui::setText(&row, {state, 9004}, std::to_string(ui::battlePower(player()->PVPUnderGroundTeam(floor))));
    // Only the next floor's button works, which is why menuCallback can open the team screen
    // without asking for the row.
    ui::enable(&row, {state, kAttackButton}, state == Next);
    ST_Point reward;
    // The reward is shown on cleared floors only; the other rows are complete at this point.
    if (state != Cleared || !player()->PVPUnderGroundGetReward(floor, reward))
        return;
    ui::showReward(ui::find(&row, {Cleared, 10000}), reward, kReward);
    ui::setText(&row, {Cleared, 9000}, ui::pointName(reward));
    ui::setText(&row, {Cleared, 9001}, text::format("X %d%s", int{reward.value}, ui::words("ui.count")));
    ui::setText(&row, {Cleared, 9002}, ui::words("ui.pvp.under.obtained"));
}

// The floor above the next one is the first to be seen.
void PVPUndergroundLayer::scrollToNext()
{
    constexpr float seconds = 0.5f;
    auto* list = ui::find<engine::TableView>(panel(), {kTable});
    if (!list)
        return;
    // Once everything is cleared there is no next floor, so the last one is used.
    const int next = std::min(player()->pvp.underGroundStage + 1, floorCount());
    const float top = list->minOffset().y;
    // The extra row counts too, and it keeps the divisor above 0 when there are no floors.
    const float rowHeight = list->scrollSize().height / static_cast<float>(floorCount() + 1);
    float y = 0;
    if (next <= 2)
        y = top;
    else if (next < floorCount() - 1)
        y = std::min(top + static_cast<float>(next - 2) * rowHeight, 0.f);
    list->setOffset({list->offset().x, y}, seconds);
}

bool PVPUndergroundLayer::menuCallback(Node* sender)
{
    if (popupCount() > 0)
        return false;
    switch (sender->tag()) {
    case 2007002:
        layouts().CloseScene(true, 1);
        return true;
    case kRuleButton:
        _showRulePopup();
        return true;
    case kAttackButton:
        openTeamScreen({.kind = BATTLE_UNDERGROUND, .caller = this});
        return true;
    default:
        return false;
    }
}

// --- Popups

void PVPUndergroundLayer::_showRulePopup()
{
    pushPopup("PopupPVPUnderRule.xml");
    Node* page = ui::find(popupRoot(), {20000, 10000, 10000});
    ui::setText(page, {9000}, ui::words("ui.pvp.under.exp.rule.title") + " :");
    std::vector<std::string> rules;
    for (int line = 1; line <= 5; ++line)
        rules.push_back(ui::words(text::format("ui.pvp.under.exp.rule.%d", line)));
    ui::stackTexts(page, 9001, rules);
}

void PVPUndergroundLayer::_showRewardPopup()
{
    // Taken out and emptied in one step, so that the same reward is not shown again after a later
    // floor.
    ST_Point reward = std::exchange(lastReward, {});
    if (reward.type == POINT_NONE) // the answer was lost, the player's data loaded anew
        player()->PVPUnderGroundGetReward(toldFloor_, reward);
    pushPopup("PopupTowerReward_small.xml");
    Node* box = ui::find(popupRoot(), {20000});
    ui::show(box, {});
    // Parts of the popup's layout that this screen does not fill.
    for (const int tag : {9000, 10000, 9002, 8002, 8004})
        ui::hide(box, {tag});
    ui::show(box, {50000});
    ui::showReward(ui::find(box, {50000}), reward, kReward);
    ui::show(box, {9004});
    ui::setText(box, {9004}, text::format("x %d", int{reward.value}));
    onPopup(ui::kPopupOk, nullptr);
}
