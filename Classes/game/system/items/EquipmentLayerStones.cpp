/*
 * Lists the player's heroes two to a row in the soul stone popup and hands the pressed one to
 * stones_. heroes_ keeps the order on display, so a button's row and column lead back to a hero.
 * The list is built when the popup opens and again once stones_ has handled a reply.
 */
#include "data/CharacterInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "game/system/heroes/HeroCollection.h"
#include "game/system/items/EquipmentLayer.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kPopup = "EquipmentUseSoulStonePopup.xml";
constexpr int kInRow = 2;

}

int EquipmentLayer::topHeroLevel()
{
    const auto* level =
        player()->GetPlayerInfoMgr()->GetPlayerLevelInfo(static_cast<std::int16_t>(player()->purse.level));
    // A level without an entry gives 0.
    return level ? level->ssCharacterLevelMax : 0;
}

void EquipmentLayer::showUseSoulStonePopup()
{
    pushPopup(kPopup);
    for (int column = 0; column < kInRow; ++column)
        inPopup(22007002 + column, [this, column](Node* sender) {
            // Row 3, column 1 is hero 7. The check drops a press that matches no listed hero.
            const int at = ui::rowOf(sender) * kInRow + column;
            if (at >= 0 && at < static_cast<int>(heroes_.size()))
                stones_.open(heroes_[static_cast<std::size_t>(at)]);
        });
    showStoneHeroes(true);
}

void EquipmentLayer::showStoneHeroes(bool fromTop)
{
    // Found by name because a reply can come when this popup is no longer open; then there is
    // nothing to fill.
    Node* root = ui::find(getPopupByName(kPopup), {ui::kPopupRoot});
    if (!root)
        return;
    heroes_ = heroesByStrength(*player());
    const auto fill = fromTop ? ui::fillTable : ui::refillTable;
    // Rounded up, so 5 heroes take 3 rows and fillStoneHero hides the spare box.
    fill(root, {570000}, (heroes_.size() + kInRow - 1) / kInRow, [this](Node& row, int index) {
        for (int column = 0; column < kInRow; ++column)
            fillStoneHero(row, index, column);
    });
}

void EquipmentLayer::fillStoneHero(Node& row, int index, int column)
{
    const std::size_t at = static_cast<std::size_t>(index * kInRow + column);
    Node* box = ui::find(&row, {(column + 1) * 10000});
    const ST_Character* hero = at < heroes_.size() ? player()->GetCharacter(heroes_[at]) : nullptr;
    ui::show(box, {}, hero);
    if (!box || !hero)
        return;
    ui::showHero(box, *hero);
    ui::setMaskPicture(box, {8003},
        text::format("Kelda/ko/image/mask/txt_character_type%d", player()->characters().GetType(hero->id)));
    ui::setText(box, {9000}, ui::heroName(hero->id));
    ui::setText(box, {9001}, std::to_string(hero->level));

    int soulStone = 0;
    int owned = 0;
    EvolutionParam next;
    player()->ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(hero->id, soulStone, owned, next);
    // No stones needed for a next grade means the top one: the plain "owned/needed" text gives way
    // to the wording for the highest grade.
    const bool isTopStar = next.total < 1;
    ui::setBar(box, {8006}, owned, next.total);
    ui::setText(box, {9002}, isTopStar ? "" : text::format("%d/%d", owned, next.total));
    ui::setText(box, {9003}, isTopStar ? text::format("%d/%s", owned, ui::words("ui.max.grade")) : "");
}
