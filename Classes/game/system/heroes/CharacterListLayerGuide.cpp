// The tutorial asks for buttons by what they stand for. No answer: it can't be seen now.
#include "game/system/heroes/CharacterListLayer.h"
#include "data/CharacterInfoMgr.h"
#include "net/Query.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

// Each question comes as a notification whose object is the Query, and the answer is given to that
// object. Without an answer the query is left as it came.
void CharacterListLayer::answerTutorial()
{
    const auto hear = [this](const char* question, std::function<void(Query&)> answer) {
        engine::notifications().observe(this, question, [this, answer](engine::Object* object) {
            // Silent for an object that is no Query, and while the layer has no parent.
            if (auto* query = dynamic_cast<Query*>(object); query && parent())
                answer(*query);
        });
    };
    const auto answerWith = [](Query& query, Node* button) {
        if (button)
            query.answerWith(button);
    };
    hear("nc_query_ui_tag_by_char_id",
        [=, this](Query& query) { answerWith(query, cardButton(static_cast<int>(query.about))); });
    hear("nc_query_ui_tag_by_item_id",
        [=, this](Query& query) { answerWith(query, gearButton(static_cast<int>(query.about))); });
    hear("nc_query_ui_tag_by_skill_id",
        [=, this](Query& query) { answerWith(query, skillButton(static_cast<int>(query.about))); });
    // The other way round: the tutorial hands over a button and gets the id of its hero. An id of
    // 0 gives no answer.
    hear("nc_query_char_unique_at_charlist", [this](Query& query) {
        const auto* button = dynamic_cast<const Node*>(query.object.get());
        if (const int id = button ? heroOfButton(*button) : 0; id > 0)
            query.answer(id);
    });
    // fillRightPane() locks the stat tab during a forced tutorial. It opens again here, but only
    // while the skills are shown, since otherwise it is the chosen tab.
    engine::notifications().observe(this, "nc_force_tutorial_is_over", [this](engine::Object*) {
        if (parent())
            ui::enable(infoPopup(), {5007005}, showsSkills_);
    });
}

engine::Node* CharacterListLayer::cardButton(int heroId) const
{
    const auto found = std::find(list_.begin(), list_.end(), heroId);
    auto* table = ui::find<engine::TableView>(getView(), {10000, 10000, 500000});
    if (found == list_.end() || heroId <= 0 || !table)
        return nullptr;
    // Two cards share a row: place 5 is row 2, column 1, so the button is 3007003 under 20000.
    const int place = static_cast<int>(found - list_.begin());
    const int column = place % 2;
    return ui::find(ui::rowContent(table->cell(place / 2)), {(column + 1) * 10000, 3007002 + column});
}

// Finds gear that is owned but not worn yet; an item in slot 3 has the button 6007005 under 40000.
engine::Node* CharacterListLayer::gearButton(int itemId) const
{
    if (!infoPopup() || !player())
        return nullptr;
    int items[kEquipSlots];
    int states[kEquipSlots];
    player()->Get_character_equiped(heroId_, items, states);
    for (int slot = 0; slot < kEquipSlots; ++slot)
        if (items[slot] == itemId && states[slot] == EQUIP_OWNED)
            return ui::find(infoPopup(), {20000, (slot + 1) * 10000, 6007002 + slot});
    return nullptr;
}

engine::Node* CharacterListLayer::skillButton(int skillId) const
{
    auto* table = ui::find<engine::TableView>(infoPopup(), {40000, 510000});
    if (!table || !hero())
        return nullptr;
    for (engine::TableCell* cell : table->cells()) {
        const int slot = cell->index();
        // The slot is tested before it indexes skillLevels; a skill still at level 0 gives no
        // button.
        if (slot < kSkillSlots && hero()->skillLevels[slot] > 0
            && player()->Get_character_skillUniqueNumber(heroId_, slot) == skillId)
            return ui::find(ui::rowContent(cell), {10000, 4007002});
    }
    return nullptr;
}
