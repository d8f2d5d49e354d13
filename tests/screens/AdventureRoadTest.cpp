// From the town through a battle to its result and back, before the local server.
#include "data/BattleKinds.h"
#include "engine/script/ScriptEngine.h"
#include "game/system/SceneFactory.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "game/system/adventure/MapRoad.h"
#include "lua/Utils.h"
#include "screens/LiveKit.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"

// A null spot, a wrong popup or a missing button ends these walks early, so whatever a test opened
// is torn down in the destructor and not at the end of the test.
class AdventureRoad : public LiveKit {
protected:
    static constexpr int kMap = 7;

    // The script engine, Utils, the installed Battles and the tutorial manager are reached through
    // static or free calls and belong to no fixture. Without this they would outlive the test and
    // meet the next one.
    ~AdventureRoad() override
    {
        engine::ScriptEngine::removeInstalled();
        Utils::purge();
        install(static_cast<Battles*>(nullptr));
        CTutorialProcMgr::removeInstance();
    }

    void openStage()
    {
        // The scene takes its parameter as raw bytes behind a const char*. The struct is a local,
        // so the pointer holds good only until openStage returns.
        const MapInfoEnterParam stage = stageOfItemSource(kMap);
        open<MapInfoLayer, SCENE_MAP_INFO>(reinterpret_cast<const char*>(&stage));
    }
};

TEST_F(AdventureRoad, FromTheTownToAVictoryAndBack)
{
    // A failed ASSERT in here leaves only the lambda, so the test itself walks on after an arrival
    // that did not happen.
    const auto arrive = [this](int scene) {
        ASSERT_TRUE(playUntil([scene] { return layouts().topSceneTag() == scene && !layouts().getIsAsyncLoad(); }));
        play(1.5);
        constexpr int waiting = 25007002; // swallows presses until the server has answered
        ASSERT_TRUE(playUntil([] { return !findButton(layouts().getScene(), waiting); }));
        layer().clearPopup();
    };
    signIn(server::Beginning::Veteran);
    installScreens();
    layouts().openScene(SCENE_SYSTEM, false, false);
    arrive(SCENE_SYSTEM);
    // Taken before the battle because a victory moves the frontier on; the end of the test
    // compares the new frontier with this map.
    const MapStop next = findFrontier(CMapInfo::TYPE_STORY).stop;
    constexpr HeroIds team{9, 2, 1, 4, 5};
    for (const int id : team) {
        mine().GetCharacter(id)->level = 100;
        mine().GetCharacter(id)->star = 7;
    }
    CTeamSetMgr::save(BATTLE_MAP, team);

    const int stamina = mine().GetCurrentStamina();
    const std::int64_t money = mine().purse.gameMoney;
    press(2007010);
    arrive(SCENE_MAP);
    look("road_map");
    auto* pages = ui::find<engine::PageView>(layer().getView(), {10000, 10000});
    Node* page = pages->page(pages->currentPage());
    // The spot tagged 1 on the current page comes first; if it is absent or hidden, the spot is
    // found by the button of the frontier stop.
    Node* spot = ui::find(page, {1});
    if (!spot || !spot->visible())
        spot = ui::find(page, {next.button});
    const Node* enter = ui::find(spot, {2007002});
    touch(enter->toWorld({enter->width() / 2, enter->height() / 2}));
    arrive(SCENE_MAP_INFO);
    look("road_stage");
    press(2007005);
    arrive(SCENE_MAP_ENTER_CHARACTER);
    look("road_team");
    press(4007002);
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    play(12);
    look("road_battle");
    // Gives the battle up to 300 seconds, one at a time. Running out is no failure yet; the
    // arrival below decides.
    for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    arrive(SCENE_RESULT);
    play(4);
    look("road_result");
    layer().clearPopup();
    EXPECT_LT(mine().GetCurrentStamina(), stamina);
    EXPECT_GT(mine().purse.gameMoney, money);
    EXPECT_EQ(theirs().purse.gameMoney, mine().purse.gameMoney);
    press(2007003);
    arrive(SCENE_MAP);
    look("road_back");
    EXPECT_NE(findFrontier(CMapInfo::TYPE_STORY).stop.mapId, next.mapId);
    EXPECT_TRUE(theirs().mapProgress().findMapClearInfo(next.mapId));
    pressBack();
    arrive(SCENE_SYSTEM);
}

TEST_F(AdventureRoad, ASweepIsPaidAndItsFindsAreKept)
{
    signIn(server::Beginning::Veteran);
    open<AbsLayer, SCENE_SYSTEM>();
    openStage();
    const int ticket = mine().items().GetTicketItemUniqueNumber(ITEM_TICKET);
    const int tickets = mine().GetItemCount(ticket);
    const int stamina = mine().GetCurrentStamina();
    ASSERT_GT(tickets, 0);
    press(2007004);
    ASSERT_TRUE(playUntil([this] { return popupName() == "PopupTicketResult.xml"; }));
    EXPECT_EQ(mine().GetCurrentStamina(), stamina - 6);
    // Walks the client's items and looks each one up on the other side. An item held by theirs()
    // alone would go unnoticed.
    for (int i = 0; i < mine().items().GetItemListCount(); ++i) {
        const ST_Item item = mine().items().GetItemList()[i];
        EXPECT_EQ(theirs().GetItemCount(item.itemId), item.count) << int{item.itemId};
    }
}

TEST_F(AdventureRoad, ASweepWhoseAnswerIsLostIsKnownAfterThePlayerHasLeft)
{
    signIn(server::Beginning::Veteran);
    open<AbsLayer, SCENE_SYSTEM>();
    openStage();
    const int stamina = mine().GetCurrentStamina();
    // Has to be in place before the press, since 483 is the request that a sweep sends.
    local->game.faults.add(server::Fault::parse("silence:483"));
    press(2007004);
    play(0.1);
    layouts().CloseScene(false, 1);
    play(3);
    EXPECT_LT(mine().GetCurrentStamina(), stamina);
    expectTheSame();
}
