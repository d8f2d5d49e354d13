// Starts a battle from a record that its screen has filled in, and takes care of its end. The battle puts a scene of
// its own above the screen; reports of scripts come through Utils.
//
//     BattleEnterData battle;
//     battle.ucBattleType = 14;
//     setCharacterBattleData(&battle.own[0], &player.characters(), hero, -1, -1, -1);
//     startLuaBattle(battle);
#pragma once

#include "lua/Utils.h"
#include "player/CharacterMgr.h"

#include <string>

// From the reply that lets a battle begin; the kinds whose reply has none leave it empty.
struct BattleKey {
    std::int32_t shift = 0;
    std::string text;
};

// False: the script can't run, and nothing has changed on the screen. What counts for one battle only (the tower's
// level, the forest's gold, the loading display) is set on Utils::share() before.
bool startLuaBattle(const BattleEnterData& battle, const BattleKey& key = {});
bool startPrologueBattle(bool isReplay);

void endLuaBattle(); // the script has told the outcome
void leaveFailedBattle(); // the script can't go on: its scene goes, the screen below shows that something went wrong

// One fighter from a hero's record, owned or not; passive skills are the script's business. A negative life is a full
// one; -1, -1, -1 for who comes fresh.
void setCharacterBattleData(BattleEnterCharacterData* data, const CharacterMgr* manager, const ST_Character* hero,
    int curLife, int skillEnergy, std::int16_t skillRemainCount);

void installBattles(); // for the floors below (net/Screens.h)
