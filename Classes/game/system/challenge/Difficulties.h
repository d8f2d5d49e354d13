// What the ruins and the proving ground share: a place has six difficulties, each a map of its own that opens at some
// player level, and a popup to choose one.
#pragma once

#include "data/BattleChapterInfo.h"

#include <array>
#include <functional>
#include <string>
#include <vector>

class AbsLayer;
class CMapInfo;

struct DifficultyPopup {
    std::array<bool, DifficultyMaps::DIFFICULTY_COUNT> isOpen = {};
    int triesLeft = 0; // today
    int stamina = 0;
    std::function<void(int difficulty)> choose = {}; // also a closed one; the popup stays open
};
void showDifficulties(AbsLayer& screen, const DifficultyPopup& popup);
void updateTriesLeft(AbsLayer& screen, int tries); // of the popup, if it is open
void refuseDifficulty(AbsLayer& screen, const std::string& reason); // a toast in the popup
void closeDifficulties(AbsLayer& screen);

const CMapInfo* mapOf(const DifficultyMaps& maps, int difficulty); // null: there is none
int staminaOf(const DifficultyMaps& maps); // the easiest tells it
std::vector<int> dropsOf(const DifficultyMaps& maps, bool lastStageOnly); // item ids
