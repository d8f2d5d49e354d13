/*
 * Lists the maps where an item drops and leads to them. The rows of the table and the buttons in
 * them share one lookup, from item and row number to map, which is made anew at each press, so no
 * map pointer is kept in between. The popup for soul stones uses the same table when the stones
 * drop on maps, and shows a sentence otherwise.
 */
#include "game/system/items/ItemSources.h"

#include "AbsLayer.h"
#include "data/CharacterInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "player/Player.h"

namespace {

constexpr int kLock = 8002;
constexpr int kGo = 22007018;
constexpr int kOnMaps = 1; // where a hero's soul stones come from

void fillSource(engine::Node& row, const CMapInfo& map)
{
    const bool isOpen = AbsLayer::player()->isMapReachable(map.getId());
    ui::setPicture(&row, {8001}, text::format("Kelda/image/mapicon/%s.jpg", map.getBGName()));
    ui::setGrey(&row, {8001}, !isOpen);
    ui::setText(&row, {9001}, placeOfMap(map));
    ui::show(&row, {kLock}, !isOpen);
    ui::show(&row, {kGo}, isOpen);
}

}

std::string placeOfMap(const CMapInfo& map)
{
    // Without a chapter the name stands alone, and the marks for hero and food maps are left off
    // too.
    const int chapter = AbsLayer::player()->Get_ChapterID_byMapUniqueNumber(map.getId());
    if (chapter <= 0)
        return ui::localized(map.getEngName());
    std::string place = ui::words("ui.unlock.contents.type.1", chapter, ui::localized(map.getEngName()));
    if (map.getType() == CMapInfo::TYPE_HERO)
        place += " (" + ui::words("ui.hero") + ")";
    else if (map.getType() == CMapInfo::TYPE_FOOD)
        place += " (" + ui::words("ui.foodmap") + ")";
    return place;
}

void showItemSources(AbsLayer& screen, engine::Node* root, ui::Path table, int itemId, engine::Node* toast)
{
    if (!AbsLayer::player() || !AbsLayer::player()->GetMapInfoMgr())
        return;
    // Holds the id by value, since the button handlers keep this lookup after the function has
    // returned.
    const auto mapAt = [itemId](int index) {
        const CMapInfoMgr& maps = *AbsLayer::player()->GetMapInfoMgr();
        return maps.findMapInfo(maps.GetItemDropedMap(itemId, index));
    };
    ui::fillTable(root, table, AbsLayer::player()->GetMapInfoMgr()->GetItemDropedMapSize(itemId),
        [mapAt](engine::Node& row, int index) {
            if (const CMapInfo* map = mapAt(index))
                fillSource(row, *map);
        });
    // The handlers may outlive the toast's node, hence the weak pointer.
    const auto go = [mapAt, toast = engine::WeakPtr<engine::Node>(toast)](engine::Node* sender) {
        const CMapInfo* map = mapAt(ui::rowOf(sender));
        // On a closed map only kGo is hidden. The other two buttons lead here as well, so the map
        // is checked again and the toast tells why nothing opens.
        if (!map || !AbsLayer::player()->isMapReachable(map->getId()))
            return ui::toast(toast.get(), {}, ui::words("ui.Characterinfo.itemDropMap.close"));
        openMapInfo(stageOfItemSource(map->getId()));
    };
    for (const int button : {22007016, kGo, 22007020})
        screen.inPopup(button, go);
}

std::string soulStoneSource(const ST_CharacterInfo& hero)
{
    // The type becomes the end of the text's key: 3 asks for "ui.CharacterSoul.DropMapType.3".
    return hero.ucSoulItemDropType == kOnMaps
        ? ""
        : ui::words(text::format("ui.CharacterSoul.DropMapType.%d", int{hero.ucSoulItemDropType}));
}

void openSoulStoneSources(AbsLayer& screen, const ST_CharacterInfo& hero, int stone, const std::string& owned)
{
    const bool isOnMaps = hero.ucSoulItemDropType == kOnMaps;
    // Has to come first, since popupRoot() below must be the new popup's.
    screen.pushPopup(kSoulStonePopup);
    engine::Node* content = ui::find(screen.popupRoot(), {10000});
    ui::showItem(ui::find(content, {30000, 10000}), stone);
    ui::setText(content, {9000}, ui::itemName(stone));
    ui::setText(content, {9001}, owned);
    ui::show(content, {30000, 570000}, isOnMaps);
    ui::setText(content, {30000, 9000}, soulStoneSource(hero));
    if (isOnMaps)
        showItemSources(screen, content, {30000, 570000}, stone, ui::find(screen.popupRoot(), {100000}));
}
