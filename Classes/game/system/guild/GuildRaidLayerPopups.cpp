// A raid spot's popups: helps, damage, the boss's skills, and the queues for what it drops.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "data/SkillInfoMgr.h"
#include "game/system/guild/GuildParts.h"
#include "game/system/guild/GuildRaidLayer.h"
#include "lib/ServerWallClock.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// Each of these two names both opens its popup and finds it again for an update, so the two uses
// have to share one constant. An update that comes while the popup is closed finds no root and
// returns.
constexpr const char* kBuff = "GuildMainRaidBuffPopup.xml";
constexpr const char* kOrder = "GuildMainRaidRewardOrderPopup.xml";
constexpr int kQueueTable = 560000;
constexpr int kItemTable = 570000;

// The guild gives one of each thing away every full hour.
std::string waitingTime(int place)
{
    // Minutes up to the next full hour on the server's clock: at 14:20 it is 40, and at 14:00 a
    // whole 60, so it never falls to 0.
    const int minutes = 60 - serverWallClock(Player::getCurrentTimeT()).tm_min;
    const std::string left =
        ui::localized("ui.time.left") + " " + text::format("%d%s", minutes, ui::localized("ui.time.minute"));
    if (place <= 1)
        return left;
    // The first place is served at the next full hour and each place behind it one hour later.
    // Place 3 at 14:20 waits 2 hours and 40 minutes, that is until 17:00.
    return ui::localized("ui.time.left") + " "
        + text::format(
            "%d%s %d%s", place - 1, ui::localized("ui.time.hour.amount"), minutes, ui::localized("ui.time.minute"));
}

}

// --- Helps

void GuildRaidLayer::showGuildRaidBuffPopup(int type)
{
    const CGuildRaidInfoMgr* table = player()->GetGuildRaidInfoMgr();
    const ST_GuildRaidBuffInfo* info = table->GetGuildRaidBuffInfo(type);
    const int steps = table->GetGuildRaidBuffPriceInfoSize();
    // The price buttons below divide by the number of steps, so an empty price table must not get
    // that far.
    if (!info || steps == 0)
        return;
    // The choice lives in the layer and not in the popup: the buttons change it, and
    // updateGuildRaidBuffPopup and the OK button read it. Each opening starts at the first price.
    buff_ = type;
    priceStep_ = 0;
    pushPopup(kBuff);
    Node* content = ui::find(popupRoot(), {10000});
    ui::setPicture(content, {8000}, text::format("Kelda/image/face/raid_buff_%d.jpg", info->ucBuffType));
    ui::setText(content, {9000}, ui::localized(info->cstrEngName));
    ui::setText(content, {9001}, ui::localized(info->cstrEngScriptName));
    // Binds a button to a rule that makes the new step out of the shown one, then redraws. The
    // rule is captured by value because the button is pressed long after this function has
    // returned.
    const auto turnTo = [this](int button, auto next) {
        inPopup(button, [this, next](Node*) {
            priceStep_ = next(priceStep_);
            updateGuildRaidBuffPopup();
        });
    };
    // Both directions wrap around. With 4 steps, going back from step 0 gives (0 + 4 - 1) % 4 = 3,
    // and going on from step 3 gives 0. Adding the number of steps first keeps the left side of %
    // from being negative. The third button jumps to the last step.
    turnTo(22007003, [steps](int step) { return (step + steps - 1) % steps; });
    turnTo(22007004, [steps](int step) { return (step + 1) % steps; });
    turnTo(22007005, [steps](int) { return steps - 1; });
    // The price is looked up when OK is pressed, so the request carries the step shown at that
    // moment and not the one of the opening. What is sent is the duration, not the number of the
    // step.
    onPopup(ui::kPopupOk, [this] {
        if (const auto* price = player()->GetGuildRaidInfoMgr()->GetGuildRaidBuffPriceInfo(priceStep_))
            hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_BUFF_USE(
                spot_.spotID, static_cast<std::uint8_t>(buff_), price->siBuffDuration);
    });
    updateGuildRaidBuffPopup();
}

void GuildRaidLayer::updateGuildRaidBuffPopup()
{
    Node* root = ui::find(getPopupByName(kBuff), {ui::kPopupRoot});
    const auto* price = player()->GetGuildRaidInfoMgr()->GetGuildRaidBuffPriceInfo(priceStep_);
    if (!root || !price)
        return;
    // The table holds the duration in seconds: 5400 is shown as 90 minutes.
    ui::setText(root, {10000, 9002}, text::format("%d%s", price->siBuffDuration / 60, ui::localized("ui.time.minute")));
    ui::setText(root, {10000, 9003}, std::to_string(price->ssNeedCrystal));
    // This has to be asked anew for each step because the answer depends on the chosen duration.
    // Any answer but 1 leaves the button disabled.
    ui::enable(root, {ui::kPopupOk},
        player()->GetGuildMgr()->Can_Guild_Raid_Use_Buff(*player(), spot_.spotID, buff_, price->siBuffDuration) == 1);
}

// --- Who has hurt the boss most

void GuildRaidLayer::showGuildRaidAttackRankPopup()
{
    if (!map())
        return;
    // Sorts the kept list itself, so a row's index is also its rank. Members with equal damage
    // keep the order they had.
    std::stable_sort(
        ranking_.begin(), ranking_.end(), [](const Damage& a, const Damage& b) { return a.damage > b.damage; });
    // At least 1, because the rows divide by it. A damage of 250000 out of a life of 2000000 is
    // shown as 12.50%.
    const auto whole = static_cast<double>(std::max<std::int64_t>(map()->getRaidBossLife(), 1));
    pushPopup("GuildMainRaidAttackRankPopup.xml");
    ui::fillTable(popupRoot(), {550000}, ranking_.size(), [this, whole](Node& row, int index) {
        const Damage& entry = ranking_[static_cast<std::size_t>(index)];
        const auto damage = static_cast<double>(entry.damage);
        ui::setText(&row, {9002}, std::to_string(index + 1));
        ui::showPlayer(&row, entry.player);
        ui::setText(&row, {9003}, text::format("%0.2f%%", damage / whole * 100));
        ui::setNumber(&row, {9004}, entry.damage);
        ui::setBar(&row, {10000, 8001}, damage, whole);
    });
}

// --- How to fight it

void GuildRaidLayer::showGuildRaidAttackInfoPopup()
{
    const int bossId = map()->getBossEnemyCharacterID();
    const int phase = boss().phase;
    // Each phase of a boss is a character of its own, numbered in a row from the boss's ID: boss
    // 700 in phase 3 is character 702. The title takes the name from the first of them, while the
    // description and the skills come from the current form.
    const int form = bossId + phase - 1;
    const CharacterInfoMgr* heroes = player()->GetCharacterInfoMgr();
    const ST_CharacterInfo* info = heroes ? heroes->GetCharacterInfo(form) : nullptr;
    pushPopup("GuildMainRaidAttackInfoPopup.xml");
    ui::setText(popupRoot(), {9000},
        text::format("%s [%s %d]", ui::localized(text::format("characterSimpleScript.%d", bossId)),
            ui::localized("ui.guild.raid.phase"), phase));
    ui::setText(popupRoot(), {9001}, info ? ui::localized(info->cstrEngScriptName) : "");

    // Slots without a known skill are skipped before the table is filled, so it has no empty rows
    // and its length is the number of skills found.
    std::vector<const ST_SkillInfo*> skills;
    for (int slot = 0; slot < kSkillSlots; ++slot)
        if (const ST_SkillInfo* skill =
                player()->GetSkillInfoMgr()->GetSkillInfo(player()->Get_character_skillUniqueNumber(form, slot)))
            skills.push_back(skill);
    ui::fillTable(popupRoot(), {580000}, skills.size(), [skills](Node& row, int index) {
        const ST_SkillInfo& skill = *skills[static_cast<std::size_t>(index)];
        ui::setPicture(&row, {8000}, text::format("Kelda/image/face/skill_%d.jpg", skill.slSkillUniqueNumber));
        ui::setText(&row, {9000}, ui::localized(skill.cstrEngName));
        ui::setText(&row, {9001}, ui::localized(skill.cstrEngScriptName));
    });

    std::vector<int> helpers;
    StringManager::getIntegerArray(spot_.recommendHeroes, helpers);
    ui::fillTable(popupRoot(), {590000}, helpers.size(), [helpers](Node& row, int index) {
        LayoutManager::makeCharacterBoxUI(ui::find(&row, {10000}), helpers[static_cast<std::size_t>(index)], 0, 0, 0);
        ui::hide(&row, {10000, 9004}); // it is about the hero, not about his level
    });
}

// --- What it drops

std::vector<int> GuildRaidLayer::drops() const
{
    std::vector<int> items;
    // The map is tested in the loop's condition, so a spot without one gives an empty list and the
    // popup still opens.
    for (int index = 0; map() && index < map()->getGuildDropItemCount(); ++index)
        items.push_back(map()->getGuildDropItemUniqueNumber(index));
    return items;
}

int GuildRaidLayer::reservedItem() const
{
    // The callers take 0 as "nothing is reserved".
    return player()->GetGuildMgr()->Get_Guild_Raid_Player_OrderItemUniqueNumber(
        player()->guild.uniqueNumber, player()->profile.uniqueNumber);
}

std::vector<ST_GuildRaidOrderInfo> GuildRaidLayer::queueFor(int item) const
{
    std::vector<ST_GuildRaidOrderInfo> queue;
    player()->GetGuildMgr()->Get_Guild_Raid_OrderedList(player()->guild.uniqueNumber, item, queue);
    // The order here is the order of service: an index plus one is a member's place. Equal times
    // stay as the model lists them, so places do not jump between two calls.
    std::stable_sort(queue.begin(), queue.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
    return queue;
}

int GuildRaidLayer::placeInQueue(int item) const
{
    // Goes through the same sorted queue as the popup's table, so the place named in a question
    // agrees with the number in the list.
    const auto queue = queueFor(item);
    for (std::size_t place = 0; place < queue.size(); ++place)
        if (queue[place].player.uniqueNumber == player()->profile.uniqueNumber)
            return static_cast<int>(place) + 1;
    return 0;
}

void GuildRaidLayer::showGuildRaidRewardOrderPopup()
{
    const std::vector<int> items = drops();
    // The queue of the first drop is shown at the start. Without drops it is 0, and the item table
    // stays empty.
    queuedItem_ = items.empty() ? 0 : items[0];
    pushPopup(kOrder);
    // Both buttons lead to the same question, since askToReserve works out by itself whether it is
    // an order, a change or a cancellation. The item comes from the button's user word, which
    // fillDrop has set.
    for (const int button : {22007002, 22007003})
        inPopup(button, [this](Node* sender) { askToReserve(static_cast<int>(sender->userWord())); });
    inPopup(22007004, [this](Node* sender) {
        queuedItem_ = static_cast<int>(sender->userWord());
        // The player has picked a row somewhere in the list, so the list is refilled without going
        // back to its start.
        updateGuildRaidRewardOrderPopup(false);
    });
    updateGuildRaidRewardOrderPopup(true);
}

void GuildRaidLayer::updateGuildRaidRewardOrderPopup(bool resetOffset)
{
    Node* root = ui::find(getPopupByName(kOrder), {ui::kPopupRoot});
    if (!root)
        return;
    const auto queue = queueFor(queuedItem_);
    const int inChest = player()->GetGuildMgr()->Get_Guild_Raid_Item_Count(player()->guild.uniqueNumber, queuedItem_);
    ui::fillTable(root, {kQueueTable}, queue.size(), [queue, inChest](Node& row, int index) {
        const ST_PlayerBasic& waiting = queue[static_cast<std::size_t>(index)].player;
        const int place = index + 1;
        const bool isOwn = waiting.uniqueNumber == player()->profile.uniqueNumber;
        ui::setText(&row, {9000}, std::to_string(place));
        ui::showPlayer(&row, waiting, {8000, 8001, 9001, 9002});
        ui::show(&row, {8004}, isOwn);
        // A time is promised just to the player himself, and just while the chest holds enough for
        // everyone up to his place. With 2 pieces in it, place 2 sees a time and place 3 an empty
        // text.
        ui::setText(&row, {9003}, isOwn && inChest >= place ? waitingTime(place) : "");
    });
    const std::vector<int> items = drops();
    const auto fill = [this, items](Node& row, int index) { fillDrop(row, items[static_cast<std::size_t>(index)]); };
    if (resetOffset)
        ui::fillTable(root, {kItemTable}, items.size(), fill);
    else
        ui::refillTable(root, {kItemTable}, items.size(), fill);
}

void GuildRaidLayer::fillDrop(Node& row, int item) const
{
    const std::size_t waiting = queueFor(item).size();
    const bool isReserved = item == reservedItem();
    ui::showItem(ui::find(&row, {10000}), item);
    ui::setText(&row, {9000}, ui::itemName(item));
    ui::setText(&row, {9001},
        ui::words("ui.guild.raid.reward.have",
            player()->GetGuildMgr()->Get_Guild_Raid_Item_Count(player()->guild.uniqueNumber, item)));
    ui::setText(&row, {9002}, waiting > 0 ? std::to_string(waiting) : "");
    ui::show(&row, {8004}, item == queuedItem_);
    ui::show(&row, {22007003}, !isReserved);
    ui::show(&row, {22007002}, isReserved);
    // The buttons have to get the item at each filling, or a row that now shows another item would
    // order the one it had before.
    for (const int button : {22007002, 22007003, 22007004})
        if (Node* node = ui::find(&row, {button}))
            node->setUserWord(item);
}

// To order the reserved thing again gives it up.
void GuildRaidLayer::askToReserve(int item)
{
    // The queue of this item is the one that the next update of the popup shows.
    queuedItem_ = item;
    const int reserved = reservedItem();
    const char* name = "Guild_Raid_Order_Request.xml";
    std::string question = ui::words("ui.guild.raid.order.request", ui::itemName(item));
    // The reserved item must be compared before the test for 0. With item 5 reserved, pressing 5
    // asks to cancel, and pressing 8 asks to change and names the place in the queue of 5. With
    // nothing reserved it stays the plain request.
    if (reserved == item) {
        name = "Guild_Raid_Order_Cancel.xml";
        question = ui::words("ui.guild.raid.order.cancel", ui::itemName(item), placeInQueue(item));
    } else if (reserved != 0) {
        name = "Guild_Raid_Order_Change.xml";
        question =
            ui::words("ui.guild.raid.order.change", ui::itemName(reserved), placeInQueue(reserved), ui::itemName(item));
    }
    pushMessage("PopupOkCancel.xml", name, question);
    // The same request goes out in all three cases; they differ in the question alone. Nothing is
    // changed locally here.
    onPopup(ui::kPopupOk, [item] { hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_ORDER(item); });
}
