// The six places for gear in the info popup.
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "player/Player.h"
#include "ui/HeroGrades.h"
#include "ui/NodeTools.h"

#include <set>

namespace {

constexpr engine::Color3 kPlain{241, 230, 199};
constexpr engine::Color3 kReady{35, 157, 74};
constexpr engine::Color3 kShade{100, 100, 100};

// Which items a hero's gear still lacks. The places share what the player owns: a part that two of them need must be
// there twice.
class Shortage {
public:
    // Keeps references to the item table and the player's items, so it must not outlive the
    // player. fillEquipment() makes a new one for each fill and so starts with nothing booked.
    explicit Shortage(const Player& player)
        : items_(*player.GetItemInfoMgr())
        , owned_(player.items())
    {
    }

    void need(int id) { need(id, {}); }
    bool concerns(int id) const { return concerns(id, {}); }

private:
    using Way = std::set<int>; // from the gear down to a part: a table may lead back to where it came from

    // The way is taken by value: two parts of one item each get their own copy, so a part that
    // occurs in both branches isn't taken for a circle.
    static Way further(Way way, int id)
    {
        way.insert(id);
        return way;
    }

    // Books the item from what the player owns; where that doesn't cover it, its parts are needed
    // instead, and what has no parts is short. Two places that need 3 of a part ask for 3 and then
    // for 6: with 5 owned, the first is booked and the second goes on to the parts.
    void need(int id, const Way& way)
    {
        const ST_ItemInfo* item = items_.GetItemInfo(id);
        // An id on its own way down would recurse without end; one already short needs no second
        // look.
        if (!item || short_.count(id) || way.count(id))
            return;
        int& needed = needed_[id];
        if (owned_.HasItem(id, needed + item->ucNeedCount)) {
            needed += item->ucNeedCount;
        } else if (item->ucPartCount > 0) {
            for (const int part : item->slItemUniqueNumberPart)
                need(part, further(way, id));
        } else {
            short_.insert(id);
        }
    }

    // Looks down the tree for something short, so its answer is complete only after need() has run
    // for all open places.
    bool concerns(int id, const Way& way) const
    {
        const ST_ItemInfo* item = items_.GetItemInfo(id);
        if (!item || way.count(id))
            return false;
        return short_.count(id)
            || std::any_of(std::begin(item->slItemUniqueNumberPart), std::end(item->slItemUniqueNumberPart),
                [&](int part) { return concerns(part, further(way, id)); });
    }

    const ItemInfoMgr& items_;
    const ItemMgr& owned_;
    std::map<int, int> needed_;
    std::set<int> short_;
};

}

int CharacterListLayer::gearItem(int slot) const
{
    int item = 0;
    if (player())
        player()->ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(heroId_, slot, item);
    return item;
}

void CharacterListLayer::fillEquipment(Node& info)
{
    int items[kEquipSlots];
    int states[kEquipSlots];
    player()->Get_character_equiped(heroId_, items, states);
    const auto isOpen = [&](int slot) { return states[slot] == EQUIP_COMPOSABLE || states[slot] == EQUIP_OWNED; };
    Shortage shortage(*player());
    // All needs are booked before the first place is drawn: a later slot can run out of a part
    // that an earlier one shares, and both are then shaded. Lower slots book first.
    for (int slot = 0; slot < kEquipSlots; ++slot)
        if (isOpen(slot))
            shortage.need(items[slot]);
    for (int slot = 0; slot < kEquipSlots; ++slot)
        if (Node* place = ui::find(&info, {20000, (slot + 1) * 10000}))
            fillGearPlace(*place, slot, items[slot], states[slot], isOpen(slot) && shortage.concerns(items[slot]));

    QuickReinforcement plan;
    const bool canRise = player()->Get_Character_Quick_Reinforcement_Info(heroId_, plan) == 1;
    ui::blink(&info, {8007}, canRise, 20);
    ui::blink(&info, {8011}, canRise, 150);
}

void CharacterListLayer::fillGearPlace(Node& place, int slot, int itemId, int state, bool isShort)
{
    // The popup is filled again after changes, so the marks of the former state go first.
    for (const int tag : {8001, 8002, 8003, 8004})
        ui::hide(&place, {tag});
    ui::setText(&place, {9001}, "");
    const ST_ItemInfo* item = player()->GetItemInfoMgr()->GetItemInfo(itemId);
    ui::show(&place, {}, item); // the last grade has no gear
    if (!item)
        return;
    ui::showItem(&place, itemId, {.mark = 0});
    ui::setGrey(&place, {8000}, state != EQUIP_WORN);
    ui::show(&place, {8001}, state == EQUIP_WORN);

    const auto write = [&](const char* key, engine::Color3 color) {
        ui::setText(&place, {9000}, ui::words(key));
        ui::setColor(&place, {9000}, color);
    };
    // hero() isn't tested here: the fill starts in updateCharacterInfoPopup(), which stops without
    // a hero.
    const bool isReady = hero()->level >= item->slEquipMinLevel;
    switch (state) {
    case EQUIP_WORN:
        ui::setText(&place, {9000}, "");
        if (const int star = player()->characters().Get_ucEquipItemStarRank(heroId_, slot); star > 0) {
            ui::setMaskPicture(&place, {8004}, text::format("Kelda/image/mask/icon_item_star%d", star));
            ui::show(&place, {8004});
        }
        return;
    case EQUIP_MISSING:
        return write("ui.Characterinfo.equipItemState.nothing", kPlain);
    case EQUIP_COMPOSABLE:
        write("ui.Characterinfo.equipItemState.craft", kReady);
        break;
    case EQUIP_OWNED:
        if (isReady)
            write("ui.Characterinfo.equipItemState.equip", kReady);
        else
            write("ui.Characterinfo.equipItemState.notequip", kPlain);
        // An item can be owned and still be short, when need() asked for more of it than there is,
        // for example 2 with 1 owned.
        if (isShort)
            ui::setText(
                &place, {9001}, text::format("%s : %d", ui::words("ui.have"), player()->GetItemCount(itemId)));
        break;
    }
    // Worn and missing gear has returned above. What is left gets 8003 when the hero's level
    // reaches slEquipMinLevel, else 8002.
    ui::show(&place, {isReady ? 8003 : 8002});
    // White is set as well, or the shade of an earlier fill would stay.
    for (const int mark : {8002, 8003})
        ui::setColor(&place, {mark}, isShort ? kShade : ui::kWhite);
}
