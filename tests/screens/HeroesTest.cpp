#include "data/CharacterInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "net/Query.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

class HeroesTest : public ScreenKit {
protected:
    HeroesTest()
    {
        enterWorld();
        signIn(77, 88);
        me().purse.level = 60;
    }

    Player& me() { return *hub->GetPlayer(); }
    ST_Character& join(int id, int level = 1, int star = 1, int rank = 0)
    {
        if (!me().HasCharacter(id))
            me().grant(POINT_HERO, 1, id);
        ST_Character& hero = *me().GetCharacter(id);
        hero.level = static_cast<std::int16_t>(level);
        hero.exp = me().GetCharacterInfoMgr()->GetCharacterLevelInfo(hero.level)->slAccrueExp + 1;
        hero.star = static_cast<std::uint8_t>(star);
        hero.reinforcementRank = static_cast<std::uint8_t>(rank);
        return hero;
    }
    int soulStone(int hero) { return me().GetCharacterInfoMgr()->GetCharacterInfo(hero)->slSoulUniqueNumber; }
    void tap(int hero) // as the tutorial finds the card
    {
        auto* button = dynamic_cast<Node*>(ask("nc_query_ui_tag_by_char_id", hero)->object.get());
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    CharacterListLayer& openHeroes(const char* purpose = nullptr)
    {
        return open<CharacterListLayer, SCENE_CHARACTER_LIST>(purpose);
    }
};

// Silas to Greta come from maps; Silas takes 10 stones.
TEST_F(HeroesTest, ListsWhoIsReadyFirstAndWhoLacksStonesLast)
{
    join(4, 10);
    join(9, 10);
    join(6, 30);
    me().grant(POINT_ITEM, 10, soulStone(1));
    me().grant(POINT_ITEM, 3, soulStone(7));
    me().grant(POINT_ITEM, 5, soulStone(8));

    const auto heroes = HeroCollection::of(me());
    const std::vector<int> first(heroes.all.begin(), heroes.all.begin() + 6);
    EXPECT_EQ(first, (std::vector<int>{1, 6, 4, 9, 8, 7})) << "equals stay in the order in which they came";
    const auto& front = heroes.byPosition[0];
    EXPECT_EQ(std::vector<int>(front.begin(), front.begin() + 3), (std::vector<int>{4, 9, 7}));
    const auto& middle = heroes.byPosition[1];
    EXPECT_EQ(middle[0], 8) << "nobody is there, so no row has to be filled up";

    const auto forTutorial = HeroCollection::of(me(), 9);
    EXPECT_EQ(forTutorial.all[0], 9);
    EXPECT_EQ(std::count(forTutorial.all.begin(), forTutorial.all.end(), 9), 1);
    EXPECT_FLOAT_EQ(forTutorial.growth, heroes.growth);
}

TEST_F(HeroesTest, WalksThroughTheHeroesOfTheOpenTab)
{
    join(4, 10);
    join(9, 20);
    join(6, 30); // stands behind
    openHeroes();
    press(2007003);
    tap(9);
    EXPECT_EQ(layer<CharacterListLayer>().heroId(), 9);
    press(5007010);
    EXPECT_EQ(layer<CharacterListLayer>().heroId(), 4);
    press(5007010);
    EXPECT_EQ(layer<CharacterListLayer>().heroId(), 9) << "past those who aren't there, round to the first";
    pressBack();
    EXPECT_EQ(popupName(), "");
    pressBack();
}
