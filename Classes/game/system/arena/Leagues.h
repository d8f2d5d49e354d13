// What the arena's screens share: the three leagues, their seasons, defence teams and prices.
#pragma once

#include "data/BattleKinds.h"
#include "player/PlayerRecords.h"

#include <cstdint>
#include <ctime>
#include <string>

class AbsLayer;
namespace engine {
class Node;
}

enum E_PVP_TYPE : std::uint8_t { PVP1 = 1, PVP2, PVP3 }; // team battle, event battle, special league

constexpr int kMostFights = 5; // of any league

#pragma pack(push, 1)

struct ST_PVPStatus {
    std::uint8_t league = 0; // E_PVP_TYPE; 0: the server has not told yet
    std::int32_t start = 0;
    std::int32_t end = 0;

    bool hasBegun(std::time_t now) const { return start <= now; }
    bool isOn(std::time_t now) const { return start < now && now < end; }
};
static_assert(sizeof(ST_PVPStatus) == 9);

#pragma pack(pop)

struct LeagueRow {
    const char* feature; // hides the league where the data switches it off; null: always there
    int contents; // what a player's level opens; 0: open to all
    std::uint8_t news; // red dot
    std::uint8_t stamina; // point type of its fights
    BattleKind attack;
    BattleKind defence;
};
const LeagueRow& leagueRow(E_PVP_TYPE league);

bool isLeagueComing(E_PVP_TYPE league); // this data doesn't have it yet
bool hasUncheckedPVPRecord(E_PVP_TYPE league);
int fightsLeft(E_PVP_TYPE league);
const HeroIds& defenceDeck(E_PVP_TYPE league);
bool lacksDefence(E_PVP_TYPE league); // a place is empty
void saveDefenceDeck(E_PVP_TYPE league); // where the team selection finds it
void offerFights(AbsLayer& layer, E_PVP_TYPE league); // for crystals

// For a server that knows no defence team: the one chosen on this device, or the first good heroes.
bool setPVPDeck(E_PVP_TYPE league); // false: none was chosen
void create_PVP_initial_deck(E_PVP_TYPE league);

// The special league's battle point is kept times 100.
int Get_MyPVP3BattlePoint();
int gradeOf(int battlePoint); // 1 is the best, 0: none
std::string gradeName(int grade);
std::string gradePicture(int grade);

void shine(engine::Node* glow); // behind a prize
