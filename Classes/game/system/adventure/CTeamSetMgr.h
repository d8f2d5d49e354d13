// The teams that the player last chose, one for each kind of battle, kept in the settings.
#pragma once

#include "data/Records.h"
#include "player/PlayerRecords.h"

#include <array>
#include <cstdint>
#include <string>

struct SavedTeam {
    HeroIds heroes{}; // 0: an empty slot
    std::int32_t mercenary = 0; // a borrowed hero; 0: none
    std::int32_t mercenaryOwner = 0; // the low half of the owner's number: see isOwner

    bool isOwner(std::int64_t player) const { return static_cast<std::int32_t>(player) == mercenaryOwner; }
};

class CTeamSetMgr {
public:
    static const std::array<std::string, 23> s_strKey; // by kind of battle

    static std::string key(int battleKind); // empty where no team is kept
    static SavedTeam load(int battleKind);
    static void save(int battleKind, const HeroIds& heroes, std::int32_t mercenary = 0, std::int64_t mercenaryOwner = 0);
    static void clear(int battleKind) { save(battleKind, {}); }
};
