// The maps where an item is found, as rows of a table in the open popup. Those that are open lead there; the others
// tell so in the toast.
#pragma once

#include "ui/NodeTools.h"

class AbsLayer;
class CMapInfo;

void showItemSources(AbsLayer& screen, engine::Node* root, ui::Path table, int itemId, engine::Node* toast);
std::string placeOfMap(const CMapInfo& map); // its chapter and name
