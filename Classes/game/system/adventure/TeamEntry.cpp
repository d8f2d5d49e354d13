/*
 * Opens the team selection and passes the entry's address, not text, as its parameter.
 */
#include "game/system/adventure/TeamEntry.h"

#include "manager/LayoutManager.h"

void openTeamScreen(const TeamEntry& entry)
{
    LayoutManager::getLayoutManager()->openScene(
        SCENE_MAP_ENTER_CHARACTER, true, false, reinterpret_cast<const char*>(&entry));
}
