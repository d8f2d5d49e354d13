/*
 * Keeps one map from scene id to maker, built at its first use, so that rows can be registered
 * even during static initialization.
 */
#include "manager/SceneRegistry.h"

#include "AbsScene.h"

#include <map>

static std::map<int, SceneMaker>& makers()
{
    static std::map<int, SceneMaker> byTag;
    return byTag;
}

void registerScenes(std::initializer_list<SceneRow> rows)
{
    for (const SceneRow& row : rows)
        makers()[row.tag] = row.make;
}

SceneMaker findScene(int tag)
{
    const auto row = makers().find(tag);
    return row == makers().end() ? nullptr : row->second;
}
