/*
 * Lets the player look at one of a hero's gear places and put on what belongs there. A press
 * becomes a slot, and opening it stores slot and item for the later steps. Putting on takes the
 * hero's stats before sending the request, and the reply is answered by comparing them with the
 * new ones. The tutorial is paused from the request until a successful reply.
 */
#include "game/system/heroes/HeroEquipment.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroResults.h"
#include "game/system/items/ItemGuide.h"
#include "manager/EffectManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kFirstPlace = 6007002;
constexpr int kPutOn = 22007002;
constexpr int kWorn = 22007005;

// The call fills the states of all slots at once, so both arrays must hold kEquipSlots entries.
// The index isn't checked here.
int stateOf(int heroId, int slot)
{
    int items[kEquipSlots];
    int states[kEquipSlots];
    CharacterListLayer::player()->Get_character_equiped(heroId, items, states);
    return states[slot];
}

void shine(const CharacterListLayer& screen, int slot)
{
    float length = 0;
    sounds().playEffect(SoundManager::CHARACTER_EQIUPITEM);
    effects().LoadXML("e/gacha_spark0.xml");
    const auto spark = effects().startEffect("e/gacha_spark0.xml", "gacha_spark0", length);
    // Slot 2 leads to the holder under 30000, as the places in the popup count from 10000.
    if (engine::Node* holder = ui::find(screen.infoPopup(), {20000, (slot + 1) * 10000, 8005}); holder && spark)
        holder->add(spark);
}

}

bool HeroEquipment::press(Node& button)
{
    // The tags of the places run on from the first: 6007004 gives slot 2.
    const int slot = button.tag() - kFirstPlace;
    if (slot < 0 || slot >= kEquipSlots)
        return false;
    screen.settle([this, slot] { open(slot); });
    return true;
}

void HeroEquipment::open(int slot)
{
    slot_ = slot;
    item_ = screen.gearItem(slot);
    const Player& me = *CharacterListLayer::player();
    const ST_ItemInfo* item = me.GetItemInfoMgr()->GetItemInfo(item_);
    if (!screen.hero() || !item)
        return;
    const bool isWorn = stateOf(screen.heroId(), slot) == EQUIP_WORN;
    Node* root = screen.guide().open(ItemGuide::ITEM);
    // Only worn gear has a star rank of its own; for the rest 0 is shown.
    screen.guide().showItem(item_, isWorn ? me.characters().Get_ucEquipItemStarRank(screen.heroId(), slot) : 0);
    if (screen.hero()->level < item->slEquipMinLevel)
        ui::setColor(root, {ItemGuide::ITEM, 9000}, {255, 128, 112});
    ui::show(root, {ItemGuide::ITEM, kWorn}, isWorn);
    ui::show(root, {ItemGuide::ITEM, kPutOn}, !isWorn);
    // Gear that isn't worn keeps the button in sight, but it can be pressed only when the item is
    // owned.
    ui::enable(root, {ItemGuide::ITEM, kPutOn}, stateOf(screen.heroId(), slot) == EQUIP_OWNED);
    screen.inPopup(kPutOn, [this](Node*) { putOn(); });
    screen.guide().follow(item_);
}

void HeroEquipment::showIn(Node&)
{
    // The guide may have moved on to another item, whose button must not follow the count of this
    // one.
    if (!screen.isTopPopup(ItemGuide::kPopup) || screen.guide().itemShown() != item_)
        return;
    screen.guide().showCount();
    ui::enable(screen.popupRoot(), {ItemGuide::ITEM, kPutOn}, CharacterListLayer::player()->GetItemCount(item_) > 0);
}

void HeroEquipment::putOn()
{
    const ST_ItemInfo* item = CharacterListLayer::player()->GetItemInfoMgr()->GetItemInfo(item_);
    if (!screen.hero() || !item || screen.guide().isReplaying())
        return;
    // Checked before the state, so that a hero of too low a level gets a message and not silence.
    if (screen.hero()->level < item->slEquipMinLevel)
        return ui::toast(screen.popupRoot(), {100000}, ui::words("ui.Error.1"));
    if (stateOf(screen.heroId(), slot_) != EQUIP_OWNED)
        return;
    screen.guide().close();
    // Must come before the request: when the reply is heard, the player's state has already
    // changed.
    before_ = heroStats(screen.heroId());
    tutorial().pauseProc(true);
    CharacterListLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_EQUIP_ITEM(
        screen.heroId(), static_cast<std::uint8_t>(slot_));
}

void HeroEquipment::hear(const Packet& packet)
{
    const PacketReader answer = packet.payloadReader();
    if (packet.id != reply::ItemEquipped || answer.i32(0) != 1)
        return;
    tutorial().resumeProc();
    screen.updateCharacterInfoPopup();
    // The screen may show another hero by now, and the stored stats would be compared with the
    // wrong one.
    if (answer.i32(4) == screen.heroId()) {
        showGains(screen, before_);
        shine(screen, answer.u8(8));
    }
    screen._refreshRightTopNoty();
}
