// The maps where an item is found, as rows of a table in the open popup. Those that are open lead there; the others
// tell so in the toast.
#pragma once

#include "ui/NodeTools.h"

class AbsLayer;
class CMapInfo;
struct ST_CharacterInfo;

void showItemSources(AbsLayer& screen, engine::Node* root, ui::Path table, int itemId, engine::Node* toast);
// The popup that tells where a hero's soul stones come from; `owned` stands beside their name.
inline constexpr const char* kSoulStonePopup = "CharacterSoulInfoPopup.xml";
void openSoulStoneSources(AbsLayer& screen, const ST_CharacterInfo& hero, int stone, const std::string& owned);
std::string soulStoneSource(const ST_CharacterInfo& hero); // where they are had elsewhere than on maps; empty: on maps
std::string placeOfMap(const CMapInfo& map); // its chapter and name
