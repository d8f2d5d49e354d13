/*
 * Lets the player choose how many random boxes to open, sends the order and shows what came out.
 * boxes_ carries the item and count from the popup to the reply, where onBoxesOpened takes the
 * boxes away, applies each reward and starts the reveal. When the reveal ends, showBoxRewards
 * lists the same rewards with alike ones added up.
 */
#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "engine/widget/Widgets.h"
#include "game/system/items/EquipmentLayer.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <algorithm>

namespace {

constexpr const char* kPopup = "EquipmentUseRandomBoxPopup.xml";
constexpr int kCount = 6000;
constexpr int kMinus = 22007003;
constexpr int kPlus = 22007004;
constexpr int kMost = 22007005;
constexpr int kLeast = 22007006;

}

void EquipmentLayer::showUseRandomBoxPopup()
{
    // Set before chooseBoxes, because mostBoxes looks up the owned count by boxes_.itemId.
    boxes_ = {items_.selected(), 1};
    pushPopup(kPopup, true);
    ui::showItem(ui::find(popupRoot(), {20000}), items_.selected());
    ui::setText(popupRoot(), {20000, 9000}, ui::itemName(items_.selected()));
    ui::setText(popupRoot(), {9000}, std::to_string(player()->GetItemCount(items_.selected())));
    if (auto* box = ui::find<engine::EditBox>(popupRoot(), {kCount}))
        box->setDelegate(this);
    chooseBoxes(1);
    inPopup(kMinus, [this](Node*) { chooseBoxes(boxes_.count - 1); });
    inPopup(kPlus, [this](Node*) { chooseBoxes(boxes_.count + 1); });
    inPopup(kMost, [this](Node*) { chooseBoxes(mostBoxes()); });
    inPopup(kLeast, [this](Node*) { chooseBoxes(1); });
    onPopup(ui::kPopupOk, [this] {
        hub().ZYRplayer_ZYRPlayer_PACKET_REQ_ITEM_RANDOMBOX_USE(boxes_.itemId, static_cast<std::uint8_t>(boxes_.count));
    });
}

int EquipmentLayer::mostBoxes() const
{
    constexpr int atOnce = 100;
    // Owning 250 gives 100 and owning 30 gives 30. Owning none still gives 1, which keeps the
    // range in chooseBoxes valid, and the top of 100 fits the byte that is sent.
    return std::clamp(player()->GetItemCount(boxes_.itemId), 1, atOnce);
}

void EquipmentLayer::chooseBoxes(int count)
{
    // Buttons may pass a count one step outside the range: with 30 owned, 31 becomes 30 and the
    // plus and most buttons go dark.
    boxes_.count = static_cast<std::int16_t>(std::clamp(count, 1, mostBoxes()));
    ui::setText(popupRoot(), {kCount}, std::to_string(boxes_.count));
    for (const int button : {kMinus, kLeast})
        ui::enable(popupRoot(), {button}, boxes_.count > 1);
    for (const int button : {kPlus, kMost})
        ui::enable(popupRoot(), {button}, boxes_.count < mostBoxes());
}

void EquipmentLayer::editBoxReturn(engine::EditBox* box)
{
    if (!isTopPopup(kPopup))
        return AbsLayer::editBoxReturn(box);
    const long typed = std::strtol(box->text().c_str(), nullptr, 10);
    // Text that isn't a number reads as 0 and so becomes 1. Clamping comes before the cast, so a
    // huge number can't wrap around.
    chooseBoxes(static_cast<int>(std::clamp(typed, 1L, static_cast<long>(mostBoxes()))));
}

void EquipmentLayer::onBoxesOpened(const PacketReader& reply)
{
    constexpr std::size_t atOnce = 100;
    // Taking the order out of boxes_ means that a repeated reply finds no count and neither pays
    // nor rewards twice.
    const ST_Item opened = std::exchange(boxes_, {});
    if (reply.i32(0) != 1 || opened.count <= 0)
        return;
    player()->pay(POINT_ITEM, opened.count, opened.itemId);

    std::vector<Revealed> things;
    boxRewards_.clear();
    for (const ST_Point& row : reply.records<ST_Point>(4, 5, atOnce)) {
        ST_Point applied;
        const bool isTaken = player()->ChangePoint(row.type, row.value, row.param, applied, true);
        const bool isHero = row.type == POINT_HERO;
        // A hero may be applied as something else, so what ChangePoint reports is shown for it;
        // other rewards are shown as the reply lists them.
        const ST_Point received = isHero && isTaken && applied.type != POINT_NONE ? applied : row;
        things.push_back(isHero ? revealedHero(received) : Revealed{received});

        // Rows of the same type and param become one: values 3 and 2 are listed as 5, while the
        // reveal still plays both.
        const auto alike = std::find_if(boxRewards_.begin(), boxRewards_.end(),
            [&](const ST_Point& other) { return other.type == received.type && other.param == received.param; });
        if (alike != boxRewards_.end())
            alike->value += received.value;
        else
            boxRewards_.push_back(received);
    }
    reloadData();
    if (things.empty())
        return;
    reveal_.begin(std::move(things));
    reveal_.playOneByOne([this] { showBoxRewards(); });
}

void EquipmentLayer::showBoxRewards()
{
    reveal_.leave();
    pushPopup("EquipmentRandomboxRewardPopup.xml");
    ui::fillTable(popupRoot(), {580000}, boxRewards_.size(),
        [this](Node& row, int index) { showNamedReward(&row, boxRewards_[static_cast<std::size_t>(index)], true); });
}
