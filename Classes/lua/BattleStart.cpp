/*
 * Starts battles by running the Lua script "main" and clears up after them. The start functions
 * first put the battle's data into the shared Utils, where the script's table is later built from,
 * and then call runScript, which replaces the installed script engine. endLuaBattle removes the
 * engine after an outcome, leaveFailedBattle after an error. setCharacterBattleData prepares one
 * fighter of the record, and LuaBattles offers some of this through the Battles interface.
 */
#include "lua/BattleStart.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "engine/script/Binding.h"
#include "engine/storage/Files.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "lua/GameBindings.h"
#include "manager/LayoutManager.h"
#include "net/Screens.h"
#include "tutorial/TutorialProcMgr.h"

using engine::ScriptEngine;

namespace {

constexpr const char* kScript = "main";
constexpr const char* kSign = "T";

bool runScript()
{
    // Asked before anything is torn down, so a missing script leaves the installed engine and the
    // battle flag alone.
    if (!engine::files().exists(std::string(kScript) + ".lua"))
        return false;
    ScriptEngine::removeInstalled();
    // leaveFailedBattle does nothing unless this is set, so it has to be set before the script can
    // fail.
    GameContext::getCtx()->setIsInLuaBattle(true);
    const auto scripts = ScriptEngine::create(SCRIPT_KEY, kSign);
    if (!scripts)
        return false;
    scripts->install();
    register_all_custom(scripts->state());
    // The handler has to be in place before run, or errors of the script's first lines would miss
    // it.
    scripts->setErrorHandler([](const std::string& error) { Utils::sendErrorLog(error.c_str(), false); });
    scripts->run(kScript); // what goes wrong in it goes the way of all errors
    // Says that the script was started, not that it ran without errors.
    return true;
}

class LuaBattles : public Battles {
public:
    void callScript(const char* function) override
    {
        // Without an engine the call is dropped silently.
        if (ScriptEngine* scripts = ScriptEngine::current())
            scripts->callGlobal(function);
    }
    std::string deckKey(int battleKind) override { return CTeamSetMgr::key(battleKind); }
    bool runPrologue() override { return startPrologueBattle(false); }
    void setBackground(bool hasEffects, bool halfResolution) override
    {
        // Both count for one battle: Utils::getBattleEnterData hands them on and puts them back to
        // true and false.
        Utils::share()->hasBackgroundEffects = hasEffects;
        Utils::share()->halvesBackground = halfResolution;
    }
};

}

bool startLuaBattle(const BattleEnterData& battle, const BattleKey& key)
{
    Utils& utils = *Utils::share();
    utils.battle() = battle;
    utils.shiftKey = key.shift;
    utils.keyText = key.text;
    // While this is set, getBattleEnterData leaves out fighters and drops, so a value left over
    // from a prologue must not reach a normal battle.
    utils.isPrologue = false;
    CTutorialProcMgr::getInstance()->applyLUABattleBySetting();
    return runScript();
}

bool startPrologueBattle(bool isReplay)
{
    Utils& utils = *Utils::share();
    // The record in battle() is not touched here, since the table for a prologue gets no fighters
    // from it.
    utils.isPrologue = true;
    utils.isReplay = isReplay;
    utils.displaysLoading = false;
    return runScript();
}

void endLuaBattle()
{
    LayoutManager::getLayoutManager()->dropForeignScenes();
    ScriptEngine::removeInstalled();
}

void leaveFailedBattle()
{
    GameContext& hub = *GameContext::getCtx();
    if (!hub.getIsInLuaBattle())
        return; // one error leads to others
    // Cleared before the teardown, so that an error raised during it returns at the check above.
    hub.setIsInLuaBattle(false);
    ScriptEngine::removeInstalled();
    LayoutManager::getLayoutManager()->ExitLuaNotPopScene();
}

void setCharacterBattleData(BattleEnterCharacterData* data, const CharacterMgr* manager, const ST_Character* hero,
    int curLife, int skillEnergy, std::int16_t skillRemainCount)
{
    // When something is missing, data stays exactly as it was.
    if (!data || !manager || !hero || !manager->infos())
        return;
    const CInfos& infos = *manager->infos();
    // The formulas come in three shapes: stat passes the skills and a final true, withSkills the
    // skills without that flag, and whole neither of them, with its result turned into a float.
    const auto stat = [&](auto formula) {
        return formula(*hero, infos.characters.get(), infos.items.get(), infos.skills.get(), infos.weapons.get(),
            nullptr, nullptr, true);
    };
    const auto withSkills = [&](auto formula) {
        return formula(*hero, infos.characters.get(), infos.items.get(), infos.skills.get(), infos.weapons.get(),
            nullptr, nullptr);
    };
    const auto whole = [&](auto formula) {
        return static_cast<float>(
            formula(*hero, infos.characters.get(), infos.items.get(), infos.weapons.get(), nullptr, nullptr));
    };
    data->slCharacterUniqueNumber = hero->id;
    data->ucReinforcementRank = hero->reinforcementRank;
    data->rl64Exp = static_cast<double>(hero->exp);
    data->ucStarRank = hero->star;
    data->ucPosition = static_cast<std::uint8_t>(manager->GetPosition(hero->id));
    data->rlPower = stat(GetCharacterPower);
    data->rlAgility = stat(GetCharacterAgility);
    data->rlIntelligence = stat(GetCharacterIntelligence);
    // Any negative life becomes -1, which setLifeLeft in the script's table leaves out; 0 stays 0.
    data->CurLifeForce = std::max(curLife, -1);
    data->rlLifeForce = stat(GetCharacterLifeForce);
    data->wholeLife = GetCharacterLifeForce(
        *hero, infos.characters.get(), infos.items.get(), infos.skills.get(), infos.weapons.get());
    // Passed on without a limit, so the -1 of a fresh fighter reaches the script as -1.
    data->rlSkillEnegy = static_cast<float>(skillEnergy);
    data->rlPhysicalAttack = stat(GetCharacterPhysicalAttack);
    data->rlMagicAttack = stat(GetCharacterMagicAttack);
    data->rlPhysicalDefenseProbability = stat(GetCharacterPhysicalDefenseProbability);
    data->rlMagicDefenseProbability = stat(GetCharacterMagicDefenseProbability);
    data->rlPhysicalFatalAttackProbability = stat(GetCharacterPhysicalFatalAttackProbability);
    data->rlMagicFatalAttackProbability = stat(GetCharacterMagicFatalAttackProbability);
    data->rlBloodsucking = stat(GetCharacterBloodsucking);
    data->rlAvoidancePhysicalDefenseProbability = whole(GetCharacterAvoidancePhysicalDefenseProbability);
    data->rlSideStepProbability = stat(GetCharacterSideStepProbability);
    data->rlLifeForceAfterBattle = whole(GetCharacterLifeForceAfterBattle);
    data->rlEnergyAfterBattle = whole(GetCharacterEnergyAfterBattle);
    data->rlMinusEnergyProbability = whole(GetCharacterMinusEnergyProbability);
    data->rlAvoidanceMagicDefenseProbability = whole(GetCharacterAvoidanceMagicDefenseProbability);
    data->rlRemedialValueProbability = whole(GetCharacterRemedialValueProbability);
    data->rlDamagePlusPercent = withSkills(GetCharacterDamagePlusPercent);
    data->rlEnemyDamageMinusPercent = withSkills(GetCharacterEnemyDamageMinusPercent);
    data->rlDamagePlusPercent_CounterType = withSkills(GetCharacterDamagePlusPercent_CounterType);
    data->rlEnemyDamageMinusPercent_CounterType = withSkills(GetCharacterEnemyDamageMinusPercent_CounterType);
    data->ssSkillRemainCount = skillRemainCount;
    data->ucSkillCount = kSkillSlots;
    data->ssAvatarLevel = hero->level;
    // The ids are just slot numbers from 1: slot 0 gets id 1 together with the hero's first level.
    // The hero must have a level for every slot of data.
    for (std::size_t slot = 0; slot < data->skillIds.size(); ++slot) {
        data->skillIds[slot] = static_cast<std::int32_t>(slot) + 1;
        data->skillLevels[slot] = hero->skillLevels[slot];
    }
}

void installBattles()
{
    // install gets a pointer, so the object is static and outlives this call.
    static LuaBattles instance;
    install(&instance);
}
