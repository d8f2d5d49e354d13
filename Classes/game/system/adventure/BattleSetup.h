// The record of a battle that begins on the team screen: the heroes join, then the opponent is looked up by its kind.
//
//     BattleSetup battle(entry, caller);
//     battle.join(hero, status);
//     if (battle.meetOpponent())
//         startLuaBattle(battle.data());
#pragma once

#include "game/system/adventure/TeamEntry.h"
#include "net/BattleEnterData.h"

#include <span>
#include <vector>

class BattleSetup {
public:
    BattleSetup(const TeamEntry& entry, TeamCaller* caller); // null: the opener doesn't answer

    void join(const ST_Character& hero, const ST_CharacterBattleStatus& status);
    void hire(int hero, std::int64_t owner); // who has joined already
    void drop(std::span<const ST_EnemyDropItem> own, std::span<const ST_EnemyDropItem> guilds);
    void tellEpisode(); // before the battle of a map
    bool meetOpponent(); // false: there is nobody to fight

    const BattleEnterData& data() const { return data_; }

private:
    bool fillMap();
    bool fillRaid();
    bool fillForestEnemy();
    bool fillUnderground();
    bool fillOpponent(); // whom the opener names
    void setEnemies(const ST_PlayerBasic& enemy, std::span<const ST_Character> heroes,
        std::span<const ST_CharacterBattleStatus> statuses);

    const TeamEntry& entry_;
    TeamCaller* caller_;
    std::size_t joined_ = 0;
    BattleEnterData data_;
};
