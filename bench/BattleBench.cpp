#include "GameContext.h"
#include "engine/app/Application.h"
#include "engine/scene/Director.h"
#include "engine/script/ScriptEngine.h"
#include "engine/storage/Files.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "player/Player.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <lua.hpp>

// A battle at the highest speed must leave most of a frame of 16 ms to the drawing, and one that is only worked out
// must take a small part of the time that it lasts.

namespace {

constexpr double kFrame = 1.0 / 60;

struct Arena {
    Arena()
    {
        engine::files().setPackageRoot(SAMPLE_DIR);
        engine::files().setSearchPaths({SAMPLE_DIR "/res"});
        engine::files().setWritableFolder(std::filesystem::temp_directory_path().string() + "/");
        GameContext& hub = *GameContext::getCtx();
        hub.setLocaleString("en");
        StringManager::getStringManager()->loadLocale();
        hub.SetDataVersion(1);
        hub.init();
        layouts().initEffects("Kelda/image/effect/", "Kelda/en/image/effect/", "s/");
        BattleEnterData battle;
        battle.ucBattleType = 14;
        std::size_t slot = 0;
        for (const int id : {9, 4, 2, 5, 1}) {
            ST_Character hero;
            hero.id = id;
            hero.level = 60;
            hero.star = 5;
            hero.reinforcementRank = 8;
            for (int skill = 0; skill < 4; ++skill)
                hero.skillLevels[skill] = 60;
            setCharacterBattleData(&battle.own[slot], &hub.GetPlayer()->characters(), &hero, -1, -1, -1);
            battle.enemies[slot] = battle.own[slot];
            ++slot;
        }
        engine::director().replace(engine::Scene::create());
        application.frame(kFrame);
        startLuaBattle(battle);
        for (int frame = 0; frame < 360; ++frame) // until everybody fights
            application.frame(kFrame);
    }
    engine::Application application;
};

Arena& arena()
{
    static Arena it;
    return it;
}

void workOutBattle(benchmark::State& state)
{
    arena();
    lua_State* lua = engine::ScriptEngine::current()->state();
    double lasted = 0;
    for (auto _ : state) {
        luaL_dostring(lua, R"(local battle = require('battle.fight').prepare(g_cd)
            while not battle.outcome do battle:advance(10) end
            return battle.time)");
        lasted += lua_tonumber(lua, -1);
        lua_settop(lua, 0);
    }
    state.counters["lasts_s"] = benchmark::Counter(lasted, benchmark::Counter::kAvgIterations);
}
BENCHMARK(workOutBattle)->Unit(benchmark::kMillisecond);

void battleFrame(benchmark::State& state)
{
    arena();
    for (auto _ : state)
        arena().application.frame(kFrame);
}
BENCHMARK(battleFrame)->Unit(benchmark::kMicrosecond)->Iterations(300);

// The figures go on moving, but nobody tells them what to do.
void battleFrameWithoutScripts(benchmark::State& state)
{
    arena();
    engine::ScriptEngine::removeInstalled();
    for (auto _ : state)
        arena().application.frame(kFrame);
}
BENCHMARK(battleFrameWithoutScripts)->Unit(benchmark::kMicrosecond)->Iterations(300);

}
