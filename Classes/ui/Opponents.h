// What the screens of fights against others show alike: teams of five, opponents, rules, how long ago it was.
#pragma once

#include "player/PlayerRecords.h"
#include "ui/NodeTools.h"

#include <ctime>
#include <span>
#include <string>
#include <vector>

class AbsLayer;

namespace ui {

// --- Teams

int battlePower(const ST_Character& hero); // 0 for an empty place
int battlePower(std::span<const ST_Character> team);
std::vector<ST_Character> ownHeroes(const HeroIds& ids); // those that the player has, in this order
// The back row first, and the weakest first in each row. Heroes that the tables don't know are dropped.
void sortCharUniqueByPosition(std::vector<ST_Character>& team);

// Where a panel keeps the parts of its five hero boxes.
struct TeamTags {
    int face; // the frame follows it
    int faceStep; // from one box to the next; the others are numbered one by one
    int star;
    int starStep;
    int plate; // what only comes and goes with the hero
    int level;
};
inline constexpr TeamTags kTeamPanel{8004, 2, 8014, 1, 8019, 9004};
inline constexpr TeamTags kTeamPopup{8000, 3, 8002, 3, 8015, 9000};
// Boxes without a hero are hidden.
void showTeam(
    Node* panel, std::span<const ST_Character> team, const TeamTags& tags = kTeamPanel, bool fromTheEnd = false);

// --- Opponents

void showFace(Node* box, const ST_PlayerBasic& player, int faceTag, int frameTag, int levelTag);
// The picture of a computer's team is one of its heroes.
int faceOfTeam(std::span<const ST_Character> team);
std::string guildName(const char (&name)[32], const std::string& without);
std::string timeSince(std::time_t time); // 3h ago
std::string lastSeen(bool isOnline, std::time_t lastLogin); // Online, 3h 20m ago
const char* presenceLight(bool isOnline, std::time_t lastLogin); // the picture that says it at a glance
long practiceWait(std::int64_t opponent); // seconds until the player may practise against him again
// PopupPVPEnemyInfo.xml; its button 22007002 is the caller's. A mixed team keeps its order.
void showPlayerDetailInfoPopup(const ST_PVP12_PlayerInfo& info, AbsLayer* layer, bool isMixedTeam, bool hasButton);

// --- Rules

// One label below the other from the first one's place down. The answer is the height that the further ones take.
float stackTexts(Node* box, int firstTag, const std::vector<std::string>& lines, float gap = 6);
void lower(Node* root, std::initializer_list<int> tags, float height); // makes room above these
void lengthen(Node* root, Path path, float height); // the inside of a scrolling window, at its end

} // namespace ui
