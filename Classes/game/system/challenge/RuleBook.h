// How a place works, line by line, in a popup with a scrolling window.
#pragma once

#include "ui/NodeTools.h"

// The title is label 9000 of the window's inside, and the rules follow it: "ui.tower.exp.rule" has a title and numbers.
// The first rule may name a level.
void showRuleBook(AbsLayer& layer, const char* popup, const std::string& key, int rules, int level = 0);
