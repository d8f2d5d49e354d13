/*
 * Plays the growth of one hero through the screens of a player signed in at a local server:
 * summon, levels, gear and grade, skill, star. Each step needs the one before it, so the presses
 * form one long course. mine() is the player here and theirs() the same player at the server; the
 * two are compared after the summon and again after the star.
 */
#include "LiveKit.h"

#include "data/CharacterInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "player/Player.h"

namespace {

// A missing hero gives text too, so a failed comparison shows which side lacks him.
std::string describe(const ST_Character* hero)
{
    return hero ? text::format("level %d, grade %d, star %d.%d, skills %d and %d", hero->level, hero->reinforcementRank,
               hero->star, hero->subStar, hero->skillLevels[0], hero->skillLevels[1])
                : "nobody";
}

}

// Summoned, dressed, taught and given a star; the server keeps all of it.
TEST_F(LiveKit, AHeroGrowsUp)
{
    signIn();
    layouts().openScene(SCENE_CHARACTER_LIST, false, false);
    settle();
    auto& screen = layer<CharacterListLayer>();
    const auto* list = ui::find<engine::TableView>(screen.getView(), {10000, 10000, 500000});
    const Node* card = ui::find(ui::rowContent(list->cell(0)), {10000, 3007002}); // whoever can be summoned comes first
    touch(card->toWorld({card->width() / 2, card->height() / 2}));
    const int hero = screen.heroId();
    ASSERT_FALSE(mine().HasCharacter(hero));
    play();
    press(22007002);
    ASSERT_TRUE(playUntil([&] { return popupName() == "PopupGachaContinue.xml"; }));
    play();
    press(22007001);
    play();
    EXPECT_EQ(describe(mine().GetCharacter(hero)), describe(theirs().GetCharacter(hero)));

    press(2007006); // the last of the pupils is the new one
    play();
    ui::find<engine::TableView>(screen.popupRoot(), {550000})->setOffset({0, 0});
    play();
    // Cards lie two to a row, so the parity of the last index picks the button: of 5 heroes the
    // last has index 4 and tag 22007004, of 6 it has index 5 and tag 22007005.
    press(22007004 + (mine().characters().GetCharacterCount() - 1) % 2);
    play();
    press(22007002);
    play();
    press(22007001);
    ASSERT_TRUE(playUntil([&] { return mine().GetCharacter(hero)->level > 1; }));
    play();

    screen.showCharacterInfoPopup(hero);
    play();
    press(5007003); // the next grade: gear comes out of the bag
    play();
    ASSERT_EQ(popupName(), "CharacterItemEquipPopup.xml");
    press(22007904);
    ASSERT_TRUE(playUntil([&] { return popupName() == "PopupEffectUpgrade.xml"; }));
    play();
    press(22007002);
    EXPECT_EQ(mine().GetCharacter(hero)->reinforcementRank, 1);

    play();
    press(4007002);
    press(5007010); // the next hero: the skill is paid first
    ASSERT_TRUE(playUntil([&] { return screen.heroId() != hero; }));
    EXPECT_EQ(mine().GetCharacter(hero)->skillLevels[1], 2) << "the one that the grade has opened";

    const int stones = mine().GetCharacterInfoMgr()->GetCharacterInfo(hero)->slSoulUniqueNumber;
    // Both sides get the stones, as grant() changes just the Player it is called on; otherwise the
    // two would disagree about what can be paid.
    for (Player* player : {&mine(), &theirs()})
        player->grant(POINT_ITEM, 500, stones);
    screen.popPopup(false);
    screen.showCharacterInfoPopup(hero);
    play();
    press(5007004);
    play();
    if (popupName() != CharacterListLayer::kInfoPopup && popupName() != "PopupEffectEvolution.xml")
        press(22007002);
    ASSERT_TRUE(playUntil([&] { return popupName() == "PopupEffectEvolution.xml"; }));
    EXPECT_EQ(describe(mine().GetCharacter(hero)), describe(theirs().GetCharacter(hero)));
}
