/*
 * Builds the popup that tells what an item can become, who can wear it and where it drops. The
 * sections are first laid out as a flat list of rows, each a header, a note or up to two entries,
 * and the table then draws any row through fillDetail. Each section brings its own function for
 * filling a slot, so the drawing code needn't know what the entries are.
 */
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "game/system/items/EquipmentLayer.h"
#include "game/system/items/ItemSources.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/HeroGrades.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kInRow = 2;

using Fill = std::function<void(engine::Node& slot, int index)>;

// A row with neither header, note nor entries draws as blank space.
struct DetailRow {
    const char* header = nullptr; // none: entries
    int first = 0;
    int count = 0;
    Fill fill = {};
    std::string note = {}; // in place of entries
};

// Its header stands even over nothing.
void addSection(std::vector<DetailRow>& rows, const char* header, int count, const Fill& fill,
    const std::string& nothing = ui::words("ui.bag.nothing"))
{
    rows.push_back({header});
    if (count == 0)
        rows.push_back({.note = nothing});
    // Each row keeps the full count, not its own share. With 5 entries the rows start at 0, 2 and
    // 4, and the last one hides its second slot because index 5 is past the end.
    for (int first = 0; first < count; first += kInRow)
        rows.push_back({nullptr, first, count, fill});
}

void fillDetail(engine::Node& row, const DetailRow& content)
{
    ui::show(&row, {30000}, content.header);
    ui::show(&row, {9000}, !content.note.empty());
    ui::setText(&row, {9000}, content.note);
    if (content.header)
        ui::setMaskPicture(&row, {30000, 8000}, text::format("Kelda/ko/image/mask/%s", content.header));
    for (int column = 0; column < kInRow; ++column) {
        engine::Node* slot = ui::find(&row, {(column + 1) * 10000});
        const int index = content.first + column;
        ui::show(slot, {}, index < content.count);
        // Header and note rows have a count of 0, so they stop here and their empty fill is never
        // called.
        if (!slot || index >= content.count)
            continue;
        // Each fill sets only the parts it uses, so the slot is emptied first.
        for (const int text : {9000, 9002})
            ui::setText(slot, {text}, "");
        ui::setRichText(slot, {9001}, {}, 24);
        ui::hide(slot, {10000});
        content.fill(*slot, index);
    }
}

void fillThing(engine::Node& slot, int item)
{
    ui::show(&slot, {10000});
    ui::showItem(ui::find(&slot, {10000}), item);
    ui::setText(&slot, {9000}, ui::itemName(item));
}

// Heroes wear an item at one grade: code is hero * 1000 + grade.
void fillWearer(engine::Node& slot, int code)
{
    // For example, 12003 is hero 12 at grade 3.
    const int hero = code / 1000;
    const int grade = code % 1000;
    ui::show(&slot, {10000});
    if (engine::Node* box = ui::find(&slot, {10000}))
        LayoutManager::makeCharacterBoxUI(box, hero, grade, 0, 0, 8000, 8001, 8002, 0);
    ui::setRichText(
        &slot, {9001}, {{ui::heroName(hero), {248, 255, 185}}, {ui::gradeSuffix(grade), ui::gradeColor(grade)}}, 24);
}

}

void EquipmentLayer::showDetailInfoPopup()
{
    const int id = items_.selected();
    const ItemInfoMgr& items = *player()->GetItemInfoMgr();
    const CharacterInfoMgr& heroes = *player()->GetCharacterInfoMgr();
    const CMapInfoMgr& maps = *player()->GetMapInfoMgr();
    const int kind = itemInfoOf(id)->ucType;
    // A soul stone's image number is the id of its hero, which is how the stone leads to the
    // hero's source text.
    const ST_CharacterInfo* hero =
        kind == ITEM_SOUL_STONE ? heroes.GetCharacterInfo(itemInfoOf(id)->slItemImageUniqueNumber) : nullptr;
    std::string nowhere = hero ? soulStoneSource(*hero) : "";
    if (nowhere.empty())
        nowhere = ui::words("ui.bag.nothing");
    std::vector<DetailRow> rows;
    // Kinds 1 and 2 get all three sections, kind 4 gets no wearers, and the rest get only the
    // places.
    if (kind == 1 || kind == 2 || kind == 4)
        addSection(rows, "txt_enable_evolution", items.GetItemTargetItemSize(id),
            [&items, id](Node& slot, int i) { fillThing(slot, items.GetItemTargetItem(id, i)); });
    if (kind == 1 || kind == 2)
        addSection(rows, "txt_enable_equiphero", heroes.GetEquipItemTargetCharacterSize(id),
            [&heroes, id](Node& slot, int i) { fillWearer(slot, heroes.GetEquipItemTargetCharacter(id, i)); });
    addSection(
        rows, "txt_enable_dropmap", maps.GetItemDropedMapSize(id),
        [&maps, id](Node& slot, int i) {
            // A map that can't be found leaves its slot without text.
            if (const CMapInfo* map = maps.findMapInfo(maps.GetItemDropedMap(id, i)))
                ui::setText(&slot, {9002}, placeOfMap(*map));
        },
        nowhere);
    rows.push_back({}); // room below the last one

    pushPopup("EquipmentDetailPopup.xml");
    // The table's function owns a copy of the rows, so it doesn't depend on this method's locals.
    // The fills inside refer to the player's managers and hold the item id by value.
    ui::fillTable(popupRoot(), {560000}, rows.size(),
        [rows](Node& row, int index) { fillDetail(row, rows[static_cast<std::size_t>(index)]); });
}
