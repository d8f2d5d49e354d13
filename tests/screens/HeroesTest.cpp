/*
 * Checks the hero list, the hero popup, crafting, universal soul stones and the opening of maps,
 * with the server's answers written by hand as packets. The player is set up with join() and
 * grants, then a screen is opened, buttons are pressed, and what was sent and what the player
 * holds are compared. Tests that look at requests call connectToGame() first. Reading sentIds()
 * also empties it, so a check sees just what was sent since the last one.
 */
#include "data/BattleChapterInfoMgr.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "lib/PacketWriter.h"
#include "manager/EffectManager.h"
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
    // Works on the player's own record, not on a copy. A hero who is there already is not granted
    // again but overwritten, with the defaults where no value is given: join(9) makes level 1,
    // star 1 and grade 0.
    ST_Character& join(int id, int level = 1, int star = 1, int rank = 0)
    {
        if (!me().HasCharacter(id))
            me().grant(POINT_HERO, 1, id);
        ST_Character& hero = *me().GetCharacter(id);
        hero.level = static_cast<std::int16_t>(level);
        // Level and experience are set together, one point above the total that the table gives
        // for this level, so that they don't contradict each other.
        hero.exp = me().GetCharacterInfoMgr()->GetCharacterLevelInfo(hero.level)->slAccrueExp + 1;
        hero.star = static_cast<std::uint8_t>(star);
        hero.reinforcementRank = static_cast<std::uint8_t>(rank);
        return hero;
    }
    int soulStone(int hero) { return me().GetCharacterInfoMgr()->GetCharacterInfo(hero)->slSoulUniqueNumber; }
    void tap(int hero) // as the tutorial finds the card
    {
        // A failed ASSERT leaves only tap(); the test itself goes on without the touch.
        auto* button = dynamic_cast<Node*>(ask("nc_query_ui_tag_by_char_id", hero)->object.get());
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    int gear(int hero, int slot)
    {
        int item = 0;
        me().ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(hero, slot, item);
        return item;
    }
    void giveMaterialsFor(int item)
    {
        // Grants the missing count plus what the plan takes from the stock: a part with 3 missing
        // and 2 used gets 5 more. Money is not included, so the caller sets it.
        ItemPlan used;
        ItemPlan missing;
        me().items().GetQuickComposite_NotEnoughItem(item, 1, used, missing);
        for (const auto& [part, count] : missing)
            me().grant(POINT_ITEM, count + used[part], part);
    }
    // The popup of a piece of gear whose parts have to be crafted first; what it is.
    int openGearOfParts()
    {
        // Materials and money are there before the popup opens. The check at the end makes sure
        // that the piece can't be made in one step, or the tests would miss the crafting of parts.
        join(9, 75, 4, 6);
        const int item = gear(9, 0);
        giveMaterialsFor(item);
        me().purse.gameMoney = 10000000;
        openHeroes().showCharacterInfoPopup(9);
        press(6007002);
        EXPECT_FALSE(me().items().CanCompositeItem(item));
        return item;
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

    // Hero 1 leads, as his 10 stones are enough to summon him. Then come those who are there, 6 at
    // level 30 before 4 and 9 at level 10, and after them 8 with 5 stones before 7 with 3.
    const auto heroes = HeroCollection::of(me());
    const std::vector<int> first(heroes.all.begin(), heroes.all.begin() + 6);
    EXPECT_EQ(first, (std::vector<int>{1, 6, 4, 9, 8, 7})) << "equals stay in the order in which they came";
    const auto& front = heroes.byPosition[0];
    EXPECT_EQ(std::vector<int>(front.begin(), front.begin() + 3), (std::vector<int>{4, 9, 7}));
    const auto& middle = heroes.byPosition[1];
    EXPECT_EQ(middle[0], 8) << "nobody is there, so no row has to be filled up";

    // The second argument brings hero 9 to the front. The count shows that he is moved and not
    // listed twice, and the growth must not depend on the order.
    const auto forTutorial = HeroCollection::of(me(), 9);
    EXPECT_EQ(forTutorial.all[0], 9);
    EXPECT_EQ(std::count(forTutorial.all.begin(), forTutorial.all.end(), 9), 1);
    EXPECT_FLOAT_EQ(forTutorial.growth, heroes.growth);
}

TEST_F(HeroesTest, NothingIsLeftToGrowWhenEverybodyIsAtTheTop)
{
    const CharacterInfoMgr& heroes = *me().GetCharacterInfoMgr();
    // Heroes without a soul stone are left out here, so the growth can reach 1 only if it doesn't
    // count them. Grades start at 0, which makes kHeroGrades - 1 the last.
    for (const ST_CharacterInfo& info : heroes.GetCharacterInfoList())
        if (info.slSoulUniqueNumber > 0)
            join(info.slCharacterUniqueNumber, heroes.GetCharacterLevelInfoCount(), kHeroStars, kHeroGrades - 1);
    EXPECT_FLOAT_EQ(HeroCollection::of(me()).growth, 1);
}

// Stones found on a map bring a hero to the front of the tab that was left.
TEST_F(HeroesTest, SortsTheOpenTabAgainWhenThePlayerComesBack)
{
    join(4, 10);
    auto& screen = openHeroes();
    press(2007003);
    const auto isFirst = [](int hero) {
        // The card is looked up anew at each call, as sorting may put it on another button.
        // Without a card the answer is false.
        const auto* button = dynamic_cast<Node*>(ask("nc_query_ui_tag_by_char_id", hero)->object.get());
        return button && ui::rowOf(button) == 0 && button->tag() == 3007002;
    };
    EXPECT_TRUE(isFirst(4));
    me().grant(POINT_ITEM, 500, soulStone(7));
    screen.updateDataOnTop(nullptr);
    EXPECT_TRUE(isFirst(7));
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

TEST_F(HeroesTest, CraftsAPieceOfGearWithAllItsPartsAndPutsItOn)
{
    connectToGame();
    const int item = openGearOfParts();
    press(22007008);
    EXPECT_EQ(sentIds(), "55 ");
    const std::int64_t money = me().purse.gameMoney;
    // The price must be worked out before the answer comes, because the crafting uses up the parts
    // it is based on.
    ItemPlan parts;
    std::int64_t price = 0;
    ASSERT_TRUE(me().items().CanQuickCompositeItem(item, 1, parts, price));

    reply(56, PacketWriter().i32(1).i32(item));
    // The comma runs a frame first and then gives the value of the condition.
    ASSERT_TRUE(eventually([&] { return frame(), layer<CharacterListLayer>().guide().isReplaying(); }));
    pressBack();
    EXPECT_EQ(popupName(), ItemGuide::kPopup) << "the steps must all be applied";
    step(9); // the network waits longer
    EXPECT_EQ(me().GetItemCount(item), 1);
    EXPECT_EQ(money - me().purse.gameMoney, price);
    EXPECT_EQ(sentIds(), "");

    press(22007002);
    EXPECT_EQ(sentIds(), "57 ");
    EXPECT_EQ(popupName(), CharacterListLayer::kInfoPopup);
    reply(58, PacketWriter().i32(1).i32(9).u8(0));
    EXPECT_TRUE(eventually([&] { return frame(), isShown({20000, 10000, 8001}); })) << "it shines";
}

TEST_F(HeroesTest, CraftsAgainAfterARefusal)
{
    connectToGame();
    join(2, 58, 3, 5);
    const int item = gear(2, 0);
    for (const int part : me().GetItemInfoMgr()->GetItemInfo(item)->slItemUniqueNumberPart)
        if (part > 0)
            me().grant(POINT_ITEM, 20, part);
    me().purse.gameMoney = 1000000;
    openHeroes().showCharacterInfoPopup(2);
    press(6007002);
    // The number is both the server's verdict and the expected count: 0 leaves no item, 1 leaves
    // one. The refusal comes first, so the second round shows that the button works after it.
    for (const int isAccepted : {0, 1}) {
        press(22007006);
        ASSERT_EQ(sentIds(), "53 ");
        reply(54, PacketWriter().i32(isAccepted).i32(item));
        ASSERT_TRUE(eventually([&] { return frame(), hub->getNetDelayedCmd() == 0; }));
        EXPECT_EQ(me().GetItemCount(item), isAccepted);
    }
    press(22007006);
    EXPECT_EQ(sentIds(), "") << "not before the new one lies there";
    step(3);
    press(22007006);
    EXPECT_EQ(sentIds(), "53 ");
}

TEST_F(HeroesTest, AsksForEverythingWhenTheReplayOfACompositionIsInterrupted)
{
    connectToGame();
    const int item = openGearOfParts();
    tell(56, PacketWriter().i32(1).i32(item));
    layer().pushMessage("PopupOkCancel.xml", "notice", "Hello");
    step(5);
    // Request 8 loads the player's data. The steps of the replay were cut short, so the whole
    // state is asked for instead.
    EXPECT_EQ(sentIds(), "8 ");
    layer().popPopup(false);
    pressBack();
    EXPECT_EQ(popupName(), CharacterListLayer::kInfoPopup) << "buttons work again";
}

TEST_F(HeroesTest, MovesUniversalSoulStonesAndSendsThemAtTheEnd)
{
    connectToGame();
    join(9);
    const int universal = me().items().GetChangeableSoulStoneUniqueNumber();
    me().grant(POINT_ITEM, 7, universal);
    openHeroes().showCharacterInfoPopup(9);
    press(5007011);
    press(22007003);
    EXPECT_EQ(textAt({10000, 20000, 9000}), "0") << "there are no ten";
    for (int i = 0; i < 2; ++i) {
        press(22007002);
        step(2);
    }
    EXPECT_EQ(textAt({10000, 20000, 9000}), "2");
    EXPECT_EQ(sentIds(), "");
    pressBack();
    const auto requests = sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].id, 596);
    // Until the answer the moves exist only in the popup, and all 7 stones are still there. Answer
    // 597 takes 2 away, which leaves 5, and gives the hero those 2.
    EXPECT_EQ(me().GetItemCount(universal), 7);
    tell(597, PacketWriter().i32(1));
    EXPECT_EQ(me().GetItemCount(universal), 5);
    EXPECT_EQ(me().GetItemCount(soulStone(9)), 2);

    press(5007011);
    pressBack();
    EXPECT_EQ(sentIds(), "");
}

TEST_F(HeroesTest, MapsOpenOneAfterTheOther)
{
    const auto& chapter = *me().GetBattleChapterInfoMgr()->getBattleChapterInfoByIndex(0);
    // Goes from a button of the first chapter by the map's file name to its id; 0 means that no
    // map was found.
    const auto mapAt = [&](int button, int link) {
        const CMapInfo* map =
            me().GetMapInfoMgr()->findMapInfoByFileName(chapter.getMapLinkInfo(button)->getMapXmlFileName(link));
        return map ? map->getId() : 0;
    };
    const int first = mapAt(0, CMapLinkInfo::LINK_NORMAL);
    const int second = mapAt(1, CMapLinkInfo::LINK_NORMAL);
    const int third = mapAt(2, CMapLinkInfo::LINK_NORMAL);
    EXPECT_TRUE(me().isMapReachable(first));
    EXPECT_FALSE(me().isMapReachable(second));
    me().mapProgress().pushMapClearInfo({.mapId = first, .stars = 3});
    EXPECT_TRUE(me().isMapReachable(first));
    EXPECT_TRUE(me().isMapReachable(second));
    EXPECT_FALSE(me().isMapReachable(third));
    EXPECT_FALSE(me().isMapReachable(123456));
}
