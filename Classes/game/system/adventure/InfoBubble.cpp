/*
 * Fills an info bubble for an item or an enemy, fits its frames to the text and puts it beside the
 * pressed node. Both kinds use the same labels, so they share the last two steps. The order
 * matters: fit needs the text already set, and placeBeside needs the final height of the frame.
 */
#include "game/system/adventure/InfoBubble.h"

#include "AbsLayer.h"
#include "data/ItemInfoMgr.h"
#include "engine/render/DrawingNodes.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <algorithm>

using engine::Node;

namespace {

constexpr float kFingerOffset = 200; // to the right and up: the finger hides what lies below it

// The position is the frame's middle, so it has to move for the top to stay: a middle at 300 with
// height 100 has its top at 350, and height 200 then needs a middle at 250.
void setHeight(Node* bubble, int tag, float height)
{
    auto* frame = ui::find<engine::NineSlice>(bubble, {tag});
    if (!frame)
        return;
    const float top = frame->position().y + frame->height() / 2;
    frame->setContentSize({frame->width(), height});
    frame->setPosition(frame->position().x, top - height / 2);
}

// Everything hangs from the bubble's top, so only the frames grow.
void fit(Node* bubble)
{
    constexpr int longText = 3; // lines
    const auto* words = ui::find<engine::Label>(bubble, {9002});
    // Room for three lines at least: a font size of 20 and a label 30 high give 60, which makes
    // the frames 70 and 158 high.
    const float text = words ? std::max(words->height(), longText * words->fontSize()) : 0;
    setHeight(bubble, 8003, text + 10);
    setHeight(bubble, 8005, text + 88 + 10);
}

void placeBeside(Node* bubble, const Node& pressed)
{
    const engine::Size screen{1280, 720};
    const Node* frame = ui::find(bubble, {8005});
    if (!bubble->parent() || !frame)
        return;
    const float half = frame->width() / 2 + 10;
    const engine::Point finger = pressed.toWorld({pressed.width() / 2, pressed.height() / 2});
    const engine::Point top = bubble->parent()->fromWorld({finger.x + kFingerOffset, finger.y + kFingerOffset});
    // The y is the bubble's top. A frame 400 wide keeps x between 210 and 1070. The clamp needs
    // its lower bound below the upper, so a frame may be at most 1260 wide and 700 high.
    bubble->setPosition(
        std::clamp(top.x, half, screen.width - half), std::clamp(top.y, frame->height() + 10, screen.height - 10));
    bubble->setVisible(true);
}

// Neither worn nor kept for a level.
bool hasNoLevel(int itemType)
{
    switch (itemType) {
    case ITEM_TICKET:
    case ITEM_HERO_EXP:
    case ITEM_JUNK:
    case ITEM_REINFORCEMENT:
    case ITEM_SOUL_STONE:
    case ITEM_SPECIAL_TICKET:
    case ITEM_ADVANCED_TICKET:
        return true;
    default:
        return false;
    }
}

}

// Without a player or a known item the bubble stays as it was.
void showItemBubble(Node* bubble, int itemId, const Node& pressed)
{
    const ItemInfoMgr* items = AbsLayer::player() ? AbsLayer::player()->GetItemInfoMgr() : nullptr;
    const ST_ItemInfo* item = items ? items->GetItemInfo(itemId) : nullptr;
    if (!bubble || !item)
        return;
    ui::showItem(ui::find(bubble, {10000}), itemId);
    ui::setText(bubble, {9000}, ui::itemName(itemId));
    ui::setText(bubble, {9001}, text::format("%s : %d", ui::words("ui.map.equip_level"), int{item->slEquipMinLevel}));
    const bool isLevelShown = !hasNoLevel(item->ucType);
    ui::show(bubble, {9001}, isLevelShown);
    ui::showOnly(bubble, {}, isLevelShown ? 20000 : 30000, {20000, 30000});
    // Both price rows are filled, though only one is shown.
    for (const int price : {20000, 30000})
        ui::setText(bubble, {price, 9000}, std::to_string(item->slSellMoney));
    std::string stats;
    std::string script;
    AbsLayer::makeItemStatString(itemId, stats, script);
    // The description steps in only for items without stats.
    ui::setText(bubble, {9002}, stats.empty() ? script : stats);
    fit(bubble);
    placeBeside(bubble, pressed);
}

void showEnemyBubble(Node* bubble, const MetEnemy& enemy, const Node& pressed)
{
    if (!bubble)
        return;
    LayoutManager::makeCharacterBoxUI(
        ui::find(bubble, {10000}), enemy.heroId, enemy.grade, enemy.star, enemy.level, 8000, 8001, 8002, 0);
    ui::setText(bubble, {9000}, ui::heroName(enemy.heroId));
    ui::setText(bubble, {9001}, text::format("Lv.%d", enemy.level));
    ui::show(bubble, {9001}, enemy.level > 0);
    ui::show(bubble, {8006}, enemy.isBoss);
    ui::setText(bubble, {9002}, ui::localized(text::format("characterSimpleScript.%d", enemy.heroId)));
    fit(bubble);
    placeBeside(bubble, pressed);
}
