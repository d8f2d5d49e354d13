/*
 * Plays battles through their Lua scripts and checks what they leave behind in C++. A test usually
 * builds a BattleEnterData, hands it to startLuaBattle(), lets some time pass with step(), and
 * then has the rest simulated or touches the screen. The outcome is read from
 * Utils::share()->battle(), not from the struct that was handed in. The tests of BridgeTest start
 * no battle: they fill Utils or Lua tables themselves and check what passes between the two sides.
 */
#include "lua/BattleKit.h"
#include "lua/GameBindings.h"
#include "net/GameContextValues.h"
#include "net/ScreenServices.h"

// --- Battles of the sample

TEST_F(BattleKit, TellsTheOutcomeOfAMapToTheResultScreen)
{
    ASSERT_TRUE(startLuaBattle(onMap(1, 20)));
    step(4);
    // Lua counts from 1, so this is own[0], the first id in team()'s default list.
    EXPECT_EQ(ask("g_cd.char[1].m_id"), "9");
    call("gameScene_Simulate");
    settle();
    EXPECT_EQ(topScene(), SCENE_RESULT);
    EXPECT_EQ(engine::director().runningScene(), layouts().getScene()) << "nothing of the battle is left above";
    EXPECT_FALSE(hub->getIsInLuaBattle());
    EXPECT_TRUE(engine::textures().find("battleBG"));

    const BattleEnterData& battle = Utils::share()->battle();
    float damage = 0;
    for (const auto& hero : battle.own) {
        EXPECT_GT(hero.CurLifeForce, 0);
        damage += hero.rlSumDamage;
    }
    EXPECT_GT(damage, 0);
    EXPECT_GT(battle.enemies[0].ssSkillRemainCount, 0) << "who it was, by the number in the map file";
}

TEST_F(BattleKit, EveryKindOfBattleComesToItsEnd)
{
    for (const int kind : {1, 8, 11, 14, 17, 18, 20, 22}) {
        SCOPED_TRACE(kind);
        // The round before ended on the result screen, so the team screen has to be opened again.
        open<TeamScreen, SCENE_MAP_ENTER_CHARACTER>();
        BattleEnterData battle = against(kind, 60, 5);
        // Zero life means already dead, and the battle must neither revive this one nor stumble
        // over it. At level 60 against 5 the other four are sure to fall too, so the check below
        // can ask for zero from the whole team.
        battle.enemies[1].CurLifeForce = 0; // fell in an earlier battle
        ASSERT_TRUE(startLuaBattle(battle, {5, "Ab~x"}));
        step(0.5);
        call("gameScene_Simulate");
        settle();
        EXPECT_EQ(topScene(), SCENE_RESULT);
        for (const auto& enemy : Utils::share()->battle().enemies)
            EXPECT_EQ(enemy.CurLifeForce, 0);
    }
}

// Who leaves at once has neither lost nor won any life; skills and a guild's help count in the fight alone.
TEST_F(BattleKit, AFightThatNobodyFoughtHealsNobody)
{
    BattleEnterData battle = against(22, 50, 50);
    battle.own[1].CurLifeForce = 1507;
    battle.ownBuffs.fill(1);
    battle.enemyBuffs.fill(1);
    startLuaBattle(battle);
    step(0.5);
    // Reports at once, while the wounded hero still has the 1507 it came with.
    ask("require('battle.fight').report()");
    const BattleEnterData& after = Utils::share()->battle();
    EXPECT_EQ(after.own[1].CurLifeForce, 1507);
    // The data holds two figures for life, and this makes sure they differ; otherwise the
    // comparison below couldn't tell which of them is reported.
    EXPECT_GT(battle.own[0].wholeLife, battle.own[0].rlLifeForce);
    // Place 1 is left out because it came in wounded. The others return with their whole life,
    // give or take one for rounding, although the buffs were set.
    for (const std::size_t place : {0, 2, 3, 4})
        EXPECT_NEAR(static_cast<double>(after.own[place].CurLifeForce), battle.own[place].wholeLife, 1) << place;
}

TEST_F(BattleKit, TheRaidBossKeepsItsWounds)
{
    BattleEnterData battle = onMap(7001, 20);
    battle.ucBattleType = 16;
    battle.enemies[0].slCharacterUniqueNumber = 201;
    // So little life that the team finishes the boss; the second battle gives it more than they
    // can take away.
    battle.enemies[0].CurLifeForce = 500;
    startLuaBattle(battle);
    step(0.5);
    call("gameScene_Simulate");
    EXPECT_EQ(Utils::share()->battle().enemies[0].CurLifeForce, 0);

    open<TeamScreen, SCENE_MAP_ENTER_CHARACTER>();
    battle.enemies[0].CurLifeForce = 900000;
    startLuaBattle(battle);
    step(0.5);
    EXPECT_EQ(ask("require('battle.panel').boss.fighter.life"), "900000") << "on the large bar";
    call("gameScene_Simulate");
    // The life left must lie strictly between zero and what the boss came with: the battle counts
    // down from the life handed in and reports the rest.
    const std::int64_t left = Utils::share()->battle().enemies[0].CurLifeForce;
    EXPECT_GT(left, 0);
    EXPECT_LT(left, 900000);
}

TEST_F(BattleKit, WaitsWhilePausedAndIsLostByWhoLeaves)
{
    startLuaBattle(against(14, 20, 20));
    step(4);
    call("gameScene_ShowPausePopup");
    const std::string time = ask("require('battle.fight').battle.time");
    step(2);
    EXPECT_EQ(ask("require('battle.fight').battle.time"), time);
    // The same call closes the popup when it is open and opens it when it is not. Here it lets the
    // battle go on; further down it brings the popup back.
    call("gameScene_PausePopup");
    step(1);
    EXPECT_NE(ask("require('battle.fight').battle.time"), time);

    call("gameScene_PausePopup");
    // Gives the popup a moment to appear before it is touched.
    step(0.1);
    touch({495, 270});
    settle();
    EXPECT_EQ(topScene(), SCENE_RESULT);
    EXPECT_EQ(Utils::share()->lostValue(), 1);
}

TEST_F(BattleKit, NobodyLeavesTheFirstLesson)
{
    BattleEnterData battle = onMap(1, 20);
    battle.ucFirstTutorialMap = 1;
    startLuaBattle(battle);
    step(4);
    call("gameScene_PausePopup");
    step(0.1);
    touch({495, 270}); // where others leave
    EXPECT_NE(ask("require('battle.stage').popup"), "nil");
    // This button closes the popup and goes on with the battle, which shows that touches do arrive
    // and that the one before was ignored.
    touch({640, 270});
    EXPECT_EQ(ask("require('battle.stage').popup"), "nil");
}

TEST_F(BattleKit, TheStoryGoesOnAfterItsBattle)
{
    ASSERT_TRUE(battles().runPrologue());
    step(2);
    EXPECT_NE(engine::director().runningScene(), layouts().getScene());
    // Runs a second at a time until the screens' own scene is back. The limit of 90 lets a story
    // that hangs fail in the checks below instead of running forever.
    for (int second = 0; second < 90 && engine::director().runningScene() != layouts().getScene(); ++second)
        step(1);
    settle();
    EXPECT_EQ(layer<TeamScreen>().returns, 1);
    EXPECT_FALSE(hub->getIsInLuaBattle());
}

TEST_F(BattleKit, AnErrorInAScriptLeadsBackToTheScreen)
{
    int told = 0;
    screenServices().showFailedBattle = [&told](AbsLayer&) { ++told; };
    struct Case {
        const char* name;
        std::function<void()> fail;
    };
    for (const Case& c : {
             Case{"nobody fights", [] { startLuaBattle({}); }},
             Case{"in a frame",
                 [this] {
                     startLuaBattle(onMap(1, 5));
                     step(1);
                     // The question changes the rules while the battle runs: ask() takes an
                     // expression, where an assignment can't stand, so rawset does it. The module
                     // table is shared, so the next frame meets false where it needs a number and
                     // fails.
                     ask("rawset(require('battle.rules'), 'interval', false)");
                 }},
         }) {
        SCOPED_TRACE(c.name);
        told = 0;
        c.fail();
        step(4);
        settle();
        // One failure is told once, though four more seconds pass after it.
        EXPECT_EQ(told, 1);
        EXPECT_FALSE(hub->getIsInLuaBattle());
        EXPECT_EQ(engine::director().runningScene(), layouts().getScene());
        EXPECT_EQ(layer<TeamScreen>().returns, 0) << "the screen doesn't take it for an ordinary return";
    }
}

TEST_F(BattleKit, IsFairAndRepeatsItselfWithTheSameSeed)
{
    startLuaBattle(against(14, 40, 40));
    // Fights 300 battles with the rules alone, without the screen. Each takes new fighters from
    // the entries in g_cd, since a finished battle has used up the old ones, and a seed of its
    // own. The two fights with seed 42 must last equally long.
    const std::string fights = R"((function()
        local fighters, rules = require('battle.fighters'), require('battle.rules')
        local function fight(seed)
            local own, others = {}, {}
            for i, entry in ipairs(g_cd.char) do own[i] = fighters.fromEntry(entry, i) end
            for i, entry in ipairs(g_cd.enemy) do others[i] = fighters.fromEntry(entry, i) end
            local battle = rules.new(own, {others}, {seed = seed})
            while not battle.outcome do battle:advance(5) end
            return battle
        end
        local won = 0
        for i = 1, 300 do won = won + (fight(i * 7919).outcome.isWon and 1 or 0) end
        local once, again = fight(42), fight(42)
        return won .. (once.time == again.time and ' same' or ' other')
    end)())";
    const std::string answer = ask(fights);
    EXPECT_TRUE(answer.ends_with(" same")) << answer;
    // atoi stops at the space and reads just the number of wins. For even chances the standard
    // deviation is about 8.7, so 45 is more than five of them: luck won't fail this, a favoured
    // side will.
    EXPECT_NEAR(std::atoi(answer.c_str()), 150, 45) << "equal teams";
}

TEST_F(BattleKit, TheEventBattleIsFoughtInTurn)
{
    startLuaBattle(against(18, 40, 40));
    // The listener checks at each strike that both fighters are the first living ones of their
    // sides. If one isn't, the assert ends the chunk and ask() answers "error", which is neither
    // of the accepted results. Either side may win, as the teams are equal.
    const std::string fight = R"((function()
        local battle, strikes = require('battle.fight').battle, 0
        local function first(side)
            for _, fighter in ipairs(side) do if fighter.life > 0 then return fighter end end
        end
        battle.listener = {strike = function(from, to)
            assert(from == first(battle.sides[from.side]) and to == first(battle.sides[to.side]))
            strikes = strikes + 1
        end}
        while not battle.outcome do battle:advance(0.05) end
        return battle.outcome.reason .. ' ' .. tostring(strikes > 20)
    end)())";
    const std::string answer = ask(fight);
    EXPECT_TRUE(answer == "won true" || answer == "fallen true") << answer;
    // The three of kind 1 gain 5 each and the single one of kind 0 gains nothing: 2 + 5, 0 and 0 +
    // 5, joined to "705".
    EXPECT_EQ(ask(R"((function()
        local team = {{kind = 1, bonus = 2}, {kind = 0, bonus = 0}, {kind = 1, bonus = 0}, {kind = 1, bonus = 0}}
        require('battle.fighters').unite(team)
        return team[1].bonus .. team[2].bonus .. team[3].bonus
    end)())"),
        "705");
}

// --- The bridge

class BridgeTest : public BattleKit {
protected:
    // Sets up an engine without a battle. The bindings have to be registered before a script can
    // name Utils or Node.
    BridgeTest()
    {
        scripts = engine::ScriptEngine::create("key", "");
        scripts->install();
        register_all_custom(scripts->state());
    }
    engine::RefPtr<engine::ScriptEngine> scripts;
};

TEST_F(BridgeTest, DescribesTheBattle)
{
    Utils& utils = *Utils::share();
    utils.battle() = against(8, 20, 20);
    auto& hero = utils.battle().own[0];
    // The script gets a 1 first and then the levels up to the first zero, so the 5 behind it isn't
    // passed on.
    hero.skillLevels = {3, 2, 0, 5};
    hero.CurLifeForce = 77;
    utils.keyText = "key";
    utils.displaysLoading = true;
    // Without a name the table is written to g_cd, otherwise to the global of that name. A hero
    // whose life wasn't set has no m_curLife, so the script can tell "unhurt" from a number.
    utils.getBattleEnterData(nullptr);
    struct Case {
        const char* expression;
        const char* value;
    };
    for (const Case& c : {Case{"table.concat(g_cd.char[1].m_sl, ' ')", "1 3 2"}, Case{"g_cd.char[1].m_curLife", "77"},
             Case{"g_cd.char[2].m_curLife", "nil"}, Case{"#g_cd.enemy", "5"}, Case{"g_cd.m_ssKey", "key"},
             Case{"g_cd.bDisplayLoading + g_cd.bForestGold", "2"}, Case{"g_cd.gdi", "nil"}})
        EXPECT_EQ(ask(c.expression), c.value) << c.expression;

    utils.isPrologue = utils.isReplay = true;
    utils.getBattleEnterData("story");
    // The sum is 2 although three flags are added: loading was shown for the first call and is 0
    // by now. A missing flag would be nil and make the sum an error. The prologue, too, holds for
    // one call, and "after" has its teams again.
    EXPECT_EQ(ask("story.isPrologue + story.bReplay + story.bDisplayLoading"), "2");
    EXPECT_EQ(ask("story.char"), "nil");
    utils.getBattleEnterData("after");
    EXPECT_EQ(ask("after.isPrologue"), "nil");
    EXPECT_EQ(ask("#after.char"), "5");
}

TEST_F(BridgeTest, ReadsTheOutcomeByKeysAsText)
{
    Utils::share()->battle() = against(16, 20, 20);
    // The life of the first is beyond 32 bits and must survive whole. Key 10 lies outside the five
    // places and "name" is no number, so neither may touch a hero.
    scripts->runText(R"(
        g_brcl = {[1] = "9000000000", [5] = "0", [10] = "5", name = "6"}
        g_brcd = {[2] = "12.5"}
        g_brel = {[1] = "-4"}
        g_ssKey = {[1] = "a", [2] = "c", [10] = "b"})");
    std::map<std::string, std::string> table;
    getTable(scripts->state(), "g_ssKey", table);
    std::string joined;
    for (const auto& [key, value] : table)
        joined += value;
    // The keys are sorted as text, "1", "10", "2", which puts the b before the c.
    EXPECT_EQ(joined, "abc");

    scripts->runText("Utils:share():sendMapClearInfo(false, 3)");
    const BattleEnterData& battle = Utils::share()->battle();
    EXPECT_EQ(battle.own[0].CurLifeForce, 9000000000);
    EXPECT_EQ(battle.own[4].CurLifeForce, 0);
    EXPECT_EQ(battle.own[1].rlSumDamage, 12.5f);
    // The script gave -4; life below zero is sent as zero.
    EXPECT_EQ(NS_GAME_CTX::sl64SendGuildRaidBossCurrentLife, 0);
    EXPECT_EQ(Utils::share()->lostValue(), 3);
}

TEST_F(BridgeTest, WrongCallsYieldNothing)
{
    // Globals, because each question below is a chunk of its own.
    scripts->runText("utils, node = Utils:share(), Node:create():keep()");
    struct Case {
        const char* call;
        const char* results;
    };
    // select('#') counts results and so tells a call that returned nothing from one that returned
    // nil. One argument too many, a wrong object or a missing last argument gives none; the full
    // call to playEffectNode gives one.
    for (const Case& c : {
             Case{"utils:get_microseconds(1)", "0"},
             Case{"Utils.get_milliseconds(node)", "0"},
             Case{"EffectManager:getEffectManager():playEffectNode(node, 'f', 'm', 1, 0)", "0"},
             Case{"EffectManager:getEffectManager():playEffectNode(node, 'f', 'm', 1, 0, false)", "1"},
             Case{"EffectBlur:create()", "1"},
             Case{"utils:getFileContents('Kelda/data/skill.xml')", "2"},
         })
        EXPECT_EQ(ask("select('#', " + std::string(c.call) + ")"), c.results) << c.call;
    EXPECT_EQ(ask("utils:getFileContents('nothing.xml')"), "nil");
    EXPECT_EQ(ask("EffectAction:create(Action:wait(1), 'a.png'):getTag()"), "-100");
    scripts->runText("old = Utils:share(); old.purge(old); fresh = Utils:share() ~= old");
    EXPECT_EQ(ask("fresh"), "true");
}
