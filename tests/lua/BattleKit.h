// Fights battles of the sample's scripts: heroes of one strength against a map, or against themselves.
#pragma once

#include "engine/script/ScriptEngine.h"
#include "lua/BattleStart.h"
#include "player/Player.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/ScreenKit.h"

#include <lua.hpp>

// Opens a team screen to start battles from and has a result screen ready for their end. The
// helpers build the data of a battle, and call() and ask() reach into the script that is running.
// Battles, scripts and Utils are shared by the whole process, so the destructor removes them
// before the next test.
class BattleKit : public ScreenKit {
protected:
    class TeamScreen : public AbsLayer {
    public:
        // Counts the times the screen is entered by going back, which tells an ordinary return
        // from other ways to it.
        void notifyEnter(bool isBack) override { returns += isBack; }
        int returns = 0;
    };
    class ResultScreen : public AbsLayer { };

    BattleKit()
    {
        // Comes first, since team() takes the characters of the hub's player.
        enterWorld();
        installBattles();
        registerScenes({{SCENE_RESULT, ScreenScene<ResultScreen, SCENE_RESULT>::create}});
        open<AbsLayer, SCENE_SYSTEM>();
        open<TeamScreen, SCENE_MAP_ENTER_CHARACTER>();
    }
    ~BattleKit() override
    {
        engine::ScriptEngine::removeInstalled();
        Utils::purge();
        install(static_cast<Battles*>(nullptr));
        CTutorialProcMgr::removeInstance();
    }

    static ST_Character hero(int id, int level, int star, int rank)
    {
        ST_Character hero;
        hero.id = id;
        hero.level = static_cast<std::int16_t>(level);
        hero.star = static_cast<std::uint8_t>(star);
        hero.reinforcementRank = static_cast<std::uint8_t>(rank);
        for (int slot = 0; slot < 4; ++slot)
            hero.skillLevels[slot] = hero.level;
        return hero;
    }
    // Stars and rank follow from the level by whole division: level 60 gives 4 stars and rank 7,
    // and from level 88 the rank stays at 11. The order of the ids is the order of the places, and
    // there must be no more ids than places.
    BattleEnterData::Team team(int level, std::initializer_list<int> ids = {9, 4, 2, 5, 1})
    {
        BattleEnterData::Team team;
        std::size_t slot = 0;
        for (const int id : ids) {
            const ST_Character fighter = hero(id, level, 1 + level / 20, std::min(11, level / 8));
            setCharacterBattleData(&team[slot++], &hub->GetPlayer()->characters(), &fighter, -1, -1, -1);
        }
        return team;
    }
    BattleEnterData onMap(int map, int level)
    {
        BattleEnterData battle;
        battle.own = team(level);
        battle.ucCharacterCount = 5;
        battle.slMapUniqueNumber = map;
        // Map 1 becomes map_0001.xml. The enemies aren't filled in here; a test that needs a
        // certain one sets it itself.
        battle.MapFileName = text::format("Kelda/data/map_%04d.xml", map);
        return battle;
    }
    // Both teams have the same heroes, so equal levels make an even fight.
    BattleEnterData against(int kind, int level, int enemyLevel)
    {
        BattleEnterData battle;
        battle.ucBattleType = static_cast<std::uint8_t>(kind);
        battle.own = team(level);
        battle.enemies = team(enemyLevel);
        battle.MyNickName = "[Owls] Robin";
        battle.EnemyNickName = "[Foxes] Marian";
        battle.EnemyPlayerUniqueNumber = 7;
        return battle;
    }

    static void call(const char* function) { battles().callScript(function); }
    // Runs the expression in the global state of the current script engine, which must exist. Nil
    // comes back as "nil" and a Lua error as "error", so a failed question shows up in the
    // comparison. Locals don't last from one call to the next, but changes to globals and to
    // loaded modules do.
    static std::string ask(const std::string& expression) // of the running script
    {
        lua_State* state = engine::ScriptEngine::current()->state();
        if (luaL_dostring(state, ("return tostring(" + expression + ")").c_str()) != 0)
            return "error";
        const std::string answer = lua_tostring(state, -1);
        lua_pop(state, 1);
        return answer;
    }
    static int topScene() { return layouts().topSceneTag(); }
};
