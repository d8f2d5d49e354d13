// How a screen opens the team selection, and what it answers there about the opponent:
//
//     class TowerLayer : public AbsLayer, public TeamCaller {
//         std::optional<TeamOpponent> teamOpponent() override;
//     };
//     openTeamScreen({.kind = BATTLE_TOWER, .caller = this});
#pragma once

#include "AbsLayer.h"
#include "data/BattleKinds.h"
#include "player/PlayerRecords.h"

#include <array>
#include <optional>
#include <string>

struct TeamOpponent {
    ST_PlayerBasic player;
    std::string guild; // empty: none
    int rank = 0; // in leagues 1 and 2
    std::array<ST_Character, kDeckSize> heroes{}; // an id of 0: an empty place
    std::array<ST_CharacterBattleStatus, kDeckSize> statuses = unhurt();

    static constexpr std::array<ST_CharacterBattleStatus, kDeckSize> unhurt()
    {
        std::array<ST_CharacterBattleStatus, kDeckSize> all{};
        all.fill({-1, -1, -1});
        return all;
    }
};

struct GatherChoice {
    std::uint8_t slot = 0;
    std::uint8_t type = 0; // 1 game money, 2 growth potions
    std::uint8_t tree = 0; // 1, 3 or 10
};

// Implemented by the screens that open the team selection, as far as their kinds of battles ask.
class TeamCaller {
public:
    virtual ~TeamCaller() = default;

    // Leagues, practice and tower: whom the player has chosen. None: no battle starts.
    virtual std::optional<TeamOpponent> teamOpponent() { return {}; }

    // Leagues: a deck was stored, an attack was answered. Ask the server again when the screen comes back.
    virtual void leagueDeckStored() { }
    virtual void leagueAttackAnswered() { }

    // Tower
    virtual int towerDifficulty() { return 1; }
    virtual std::optional<ST_CharacterBattleStatus> towerStatus(int /*hero*/) { return {}; } // none: not used yet

    // Forest: the slot of the gather page, and what the player did before the screen comes back. The kind is
    // BATTLE_GATHER, BATTLE_GATHER_CHANGE or BATTLE_ROBBERY, the slot -1 where none was started.
    virtual GatherChoice gatherChoice() { return {}; }
    virtual void forestTeamDone(BattleKind /*kind*/, int /*slot*/) { }
};

struct TeamEntry {
    int kind = BATTLE_MAP;
    AbsLayer* caller = nullptr; // the screen below; a TeamCaller where its kind needs answers
    std::string mapFile = {}; // map kinds and guild raid
    int place = -1; // the chapter of a map, the spot of a guild raid
    int mapId = 0;
    int difficulty = -1; // proving ground
    int bossHero = 0; // proving ground and guild raid
};

void openTeamScreen(const TeamEntry& entry);
