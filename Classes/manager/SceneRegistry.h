// Scene ids and who builds them. The screens stand on the floor above and register there from one table.
#pragma once

#include "engine/base/Object.h"

#include <initializer_list>

class AbsScene;

enum E_SCENETAG : int {
    SCENE_INIT = 2,
    SCENE_START = 3,
    SCENE_SYSTEM = 4, // the town
    SCENE_MAP_CHAPTER = 5,
    SCENE_MAP = 6,
    SCENE_MAP_INFO = 7,
    SCENE_MAP_ENTER_CHARACTER = 8,
    SCENE_STORE = 9,
    SCENE_FORGE = 10,
    SCENE_CHARACTER_LIST = 11,
    SCENE_EQUIPMENT = 12,
    SCENE_PIECE = 13,
    SCENE_MISSION = 14,
    SCENE_DAILY_QUEST = 15,
    SCENE_TOWER = 16,
    SCENE_GACHA = 17,
    SCENE_DAILY_ATTEND = 18,
    SCENE_MAIL_BOX = 19,
    SCENE_SOCIAL = 20,
    SCENE_HISTORIC_SITE = 21,
    SCENE_PVP_MAIN = 22,
    SCENE_PVP_RANKING = 23,
    SCENE_MYSTERIOUS_FOREST = 24,
    SCENE_RESULT = 25,
    SCENE_RANKING = 26,
    SCENE_GUILD = 27,
    SCENE_GUILD_MAIN = 28,
    SCENE_GUILD_RAID = 29,
    SCENE_GUILD_WAR_MENU = 30,
    SCENE_GUILD_WAR = 31,
    SCENE_PROLOG = 32,
    SCENE_PROVE = 33,
    SCENE_RESTAURANT = 34,
    SCENE_PVP_ENTER = 35,
    SCENE_PVP_UNDERGROUND = 36,
    SCENE_PVP_SPECIAL = 37,
    SCENE_TEST = 38,
};

constexpr bool isSceneTag(int tag)
{
    return tag >= SCENE_INIT && tag <= SCENE_TEST;
}

// These stand at the bottom of the scene stack.
constexpr bool isRootScene(int tag)
{
    return tag == SCENE_INIT || tag == SCENE_START || tag == SCENE_SYSTEM || tag == SCENE_PROLOG;
}

using SceneMaker = engine::RefPtr<AbsScene> (*)();

struct SceneRow {
    int tag;
    SceneMaker make;
};

void registerScenes(std::initializer_list<SceneRow> rows); // a later row takes the place of an earlier one
SceneMaker findScene(int tag); // null: no such screen yet
