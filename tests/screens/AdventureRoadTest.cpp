// From the stage through a battle to its result, before the local server.
#include "data/BattleKinds.h"
#include "engine/script/ScriptEngine.h"
#include "game/system/SceneFactory.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "lua/Utils.h"
#include "screens/ServedKit.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"

class AdventureRoad : public ServedKit {
protected:
    static constexpr int kMap = 7;

    ~AdventureRoad() override
    {
        engine::ScriptEngine::removeInstalled();
        Utils::purge();
        install(static_cast<Battles*>(nullptr));
        CTutorialProcMgr::removeInstance();
    }

    void openStage()
    {
        const MapInfoEnterParam stage = stageOfItemSource(kMap);
        open<MapInfoLayer, SCENE_MAP_INFO>(reinterpret_cast<const char*>(&stage));
    }
};

TEST_F(AdventureRoad, ABattleIsFoughtAndItsGainsAreKept)
{
    signInToServer(server::Beginning::Veteran);
    installScreens();
    open<AbsLayer, SCENE_SYSTEM>();
    open<AbsLayer, SCENE_MAP>();
    openStage();
    CTeamSetMgr::save(BATTLE_MAP, {9, 2, 1, 4, 5});
    const int stamina = mine().GetCurrentStamina();
    const std::int64_t money = mine().purse.gameMoney;

    press(2007005);
    ASSERT_TRUE(playUntil([] { return layouts().topSceneTag() == SCENE_MAP_ENTER_CHARACTER; }));
    settle();
    play(1); // until the server has answered what the screen asks for
    press(4007002);
    for (int second = 0; second < 180 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT);
    play(6);
    layer().clearPopup();
    EXPECT_LT(mine().GetCurrentStamina(), stamina);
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
