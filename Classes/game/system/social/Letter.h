// Writing to another player. The mail box and the friends screen open the same paper.
#pragma once

#include "player/PlayerRecords.h"

#include <cstdint>
#include <string>

class AbsLayer;
namespace engine {
class Node;
}

namespace letter {

inline constexpr const char* kToOne = "PopupMessageEditorTo.xml";

void write(AbsLayer& layer, const ST_PlayerBasic& receiver); // opens the paper
void address(engine::Node* popupRoot, const std::string& name);
void send(engine::Node* popupRoot, std::int64_t receiver);
std::string answer(bool isSent); // what the player is told

}
