// The regions that this build offers, in the popup "SelectServerPopup.xml" of the boot and the title screen. Its rows
// are a choice of one, see ui/NodeTools.h.
#pragma once

#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace regions {

std::vector<std::string> offered(); // in the order of the rows; empty: there is no choice
void fillRows(engine::Node* list, const std::string& marked = {}); // a region without a name keeps its row hidden
void choose(const std::string& region); // from the next connection on

}
