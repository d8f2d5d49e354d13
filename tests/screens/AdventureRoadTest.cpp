// From the stage to its result before the local server; the battle's script is left out.
#include "game/system/adventure/MapInfoLayer.h"
#include "game/system/adventure/ResultLayer.h"
#include "lua/Utils.h"
#include "screens/ServedKit.h"

class AdventureRoad : public ServedKit {
protected:
    static constexpr int kMap = 7;

    ~AdventureRoad() override { Utils::purge(); }

    void openStage()
    {
        const MapInfoEnterParam stage = stageOfItemSource(kMap);
        open<MapInfoLayer, SCENE_MAP_INFO>(reinterpret_cast<const char*>(&stage));
    }
};

TEST_F(AdventureRoad, ABattleIsFoughtAndItsGainsAreKept)
{
    signInToServer(server::Beginning::Veteran);
    open<AbsLayer, SCENE_SYSTEM>();
    open<AbsLayer, SCENE_MAP>();
    openStage();
    open<AbsLayer, SCENE_MAP_ENTER_CHARACTER>();
    registerScenes({{SCENE_RESULT, ResultScene::create}});

    const HeroIds team{9, 2, 1, 4, 5};
    BattleEnterData& battle = Utils::share()->battle();
    battle = {};
    battle.slMapUniqueNumber = kMap;
    for (std::size_t i = 0; i < team.size(); ++i) {
        battle.own[i].slCharacterUniqueNumber = team[i];
        battle.own[i].rl64Exp = static_cast<double>(mine().GetCharacterExp(team[i]));
    }
    const std::int64_t money = mine().purse.gameMoney;
    hub->ZYRPlayer_PACKET_REQ_MAP_ENTER(kMap, team, 0, 0);
    ASSERT_TRUE(playUntil([this] { return mine().battle.mapId == kMap; }));
    play(0.5);
    hub->ZYRPlayer_PACKET_REQ_BATTLECLEAR(&battle, true, 3, 0, 0, "");
    ASSERT_TRUE(playUntil([] { return layouts().topSceneTag() == SCENE_RESULT; }));
    settle();
    play(5);
    layer().clearPopup();
    EXPECT_GT(mine().purse.gameMoney, money);
    EXPECT_EQ(theirs().purse.gameMoney, mine().purse.gameMoney);
    press(2007003);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_MAP);
}

TEST_F(AdventureRoad, ASweepIsPaidAndItsFindsAreKept)
{
    signInToServer(server::Beginning::Veteran);
    open<AbsLayer, SCENE_SYSTEM>();
    openStage();
    const int ticket = mine().items().GetTicketItemUniqueNumber(ITEM_TICKET);
    const int tickets = mine().GetItemCount(ticket);
    const int stamina = mine().GetCurrentStamina();
    ASSERT_GT(tickets, 0);
    press(2007004);
    ASSERT_TRUE(playUntil([this] { return popupName() == "PopupTicketResult.xml"; }));
    EXPECT_EQ(mine().GetCurrentStamina(), stamina - 6);
    for (int i = 0; i < mine().items().GetItemListCount(); ++i) {
        const ST_Item item = mine().items().GetItemList()[i];
        EXPECT_EQ(theirs().GetItemCount(item.itemId), item.count) << int{item.itemId};
    }
}
