// The only place that knows all screens. A new one adds its header and its row, and puts its answers for other screens
// (net/ScreenServices.h) where it has any.
#include "game/system/SceneFactory.h"

#include "game/system/adventure/MapChapterLayer.h"
#include "game/system/adventure/MapEnterCharacterLayer.h"
#include "game/system/adventure/MapInfoLayer.h"
#include "game/system/adventure/MapLayer.h"
#include "game/system/adventure/ResultLayer.h"
#include "game/system/arena/PVPEnterLayer.h"
#include "game/system/arena/PVPMainLayer.h"
#include "game/system/arena/PVPSpecialLayer.h"
#include "game/system/arena/PVPUndergroundLayer.h"
#include "game/system/arena/RankingLayer.h"
#include "game/system/challenge/HistoricSiteLayer.h"
#include "game/system/challenge/ProveLayer.h"
#include "game/system/challenge/MysteriousForestLayer.h"
#include "game/system/challenge/TowerLayer.h"
#include "game/system/chat/NotificationLayer.h"
#include "game/system/guild/GuildLayer.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildRaidLayer.h"
#include "game/system/guild/GuildWarLayer.h"
#include "game/system/guild/GuildWarMenuLayer.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/GachaLayer.h"
#include "game/system/heroes/PieceLayer.h"
#include "game/system/items/EquipmentLayer.h"
#include "game/system/items/ForgeLayer.h"
#include "game/system/items/StoreLayer.h"
#include "game/system/social/DailyQuestLayer.h"
#include "game/system/social/MissionLayer.h"
#include "game/system/social/RestaurantLayer.h"
#include "game/system/social/MailBoxLayer.h"
#include "game/system/social/SocialLayer.h"
#include "game/system/start/InitLayer.h"
#include "game/system/start/PrologLayer.h"
#include "game/system/start/StartLayer.h"
#include "game/system/start/TestLayer.h"
#include "game/system/town/DailyAttendLayer.h"
#include "game/system/town/SystemLayer.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "manager/SceneRegistry.h"
#include "net/ScreenServices.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"

// Works in three steps: it asks for the managers, gives the scene registry a create function for
// each scene number, and lets the screens put their services where others find them. No scene is
// built here, because the rows hold the functions themselves and not their results.
void installScreens()
{
    // The results of these three calls are dropped. What counts is that each manager has been
    // asked for once before the scenes are registered.
    LayoutManager::getLayoutManager();
    CTutorialProcMgr::getInstance();
    CNpcChatMgr::getInstance();
    // The number is what other screens use to open a scene, as MapChapterLayer does with
    // SCENE_MAP, and what they compare with getSceneTag to learn which scene lies below. A row
    // must therefore pair a number with the scene that carries it, or a press opens the wrong
    // screen.
    registerScenes({
        {SCENE_INIT, InitScene::create},
        {SCENE_START, StartScene::create},
        {SCENE_SYSTEM, SystemScene::create},
        {SCENE_CHARACTER_LIST, CharacterListScene::create},
        {SCENE_GACHA, GachaScene::create},
        {SCENE_PIECE, PieceScene::create},
        {SCENE_EQUIPMENT, EquipmentScene::create},
        {SCENE_MAP_ENTER_CHARACTER, MapEnterCharacterScene::create},
        {SCENE_DAILY_ATTEND, DailyAttendScene::create},
        {SCENE_HISTORIC_SITE, HistoricSiteScene::create},
        {SCENE_PROVE, ProveScene::create},
        {SCENE_MAP, MapScene::create},
        {SCENE_MAP_CHAPTER, MapChapterScene::create},
        {SCENE_MAIL_BOX, MailBoxScene::create},
        {SCENE_SOCIAL, SocialScene::create},
        {SCENE_MAP_INFO, MapInfoScene::create},
        {SCENE_RESULT, ResultScene::create},
        {SCENE_GUILD, GuildScene::create},
        {SCENE_GUILD_MAIN, GuildMainScene::create},
        {SCENE_GUILD_RAID, GuildRaidScene::create},
        {SCENE_GUILD_WAR, GuildWarScene::create},
        {SCENE_GUILD_WAR_MENU, GuildWarMenuScene::create},
        {SCENE_PVP_ENTER, PVPEnterScene::create},
        {SCENE_PVP_MAIN, PVPMainScene::create},
        {SCENE_PVP_RANKING, PVPRankingScene::create},
        {SCENE_PVP_SPECIAL, PVPSpecialScene::create},
        {SCENE_PVP_UNDERGROUND, PVPUndergroundScene::create},
        {SCENE_RANKING, RankingScene::create},
        {SCENE_PROLOG, PrologScene::create},
        {SCENE_DAILY_QUEST, DailyQuestScene::create},
        {SCENE_MISSION, MissionScene::create},
        {SCENE_FORGE, ForgeScene::create},
        {SCENE_STORE, StoreScene::create},
        {SCENE_RESTAURANT, RestaurantScene::create},
        {SCENE_MYSTERIOUS_FOREST, MysteriousForestScene::create},
        {SCENE_TOWER, TowerScene::create},
        {SCENE_TEST, TestScene::create},
    });
    // Each install is called without an instance, so a service can be there before its screen was
    // ever opened. They have to run before another screen asks for one of the services.
    CharacterListLayer::install();
    // The one call among these that is a free function and not a layer's own.
    installBattles();
    DailyAttendLayer::install();
    GachaLayer::install();
    // Sets showStoryChapters, which puts the chapter screen back to the normal links. It touches a
    // static member alone, so it works while no chapter screen is open.
    MapChapterLayer::install();
    MailBoxLayer::install();
    MapEnterCharacterLayer::install();
    PVPMainLayer::install();
    PVPSpecialLayer::install();
    PVPUndergroundLayer::install();
    ProveLayer::install();
    SystemLayer::install();
    DailyQuestLayer::install();
    MissionLayer::install();
    RestaurantLayer::install();
    TowerLayer::install();
    // Set directly, without an install of the layer's own. The create function itself is stored,
    // so nothing is made until somebody calls makeChatOverlay, and whoever does so needs no header
    // of the chat.
    screenServices().makeChatOverlay = NotificationLayer::create;
}
