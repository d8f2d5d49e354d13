/*
 * Describes one war between two guilds: its terms, the players with their heroes and points, the
 * castles and the bought buffs. A war is created from its terms, filled with records, started, and
 * then changed by attacks, garrison changes, purchases and rebirths until the end compares the
 * guilds. Most actions come as a pair, a const Can_ test that reports a price, points or a code,
 * and the call that applies it. The object does no locking of its own.
 */
#pragma once

#include "player/GuildRecords.h"
#include <array>
#include <ctime>
#include <map>

// The header uses Player only by reference, so this declaration is enough.
class Player;

// What a declaration of war settles.
struct GuildWarTerms {
    std::int64_t firstGuild = 0;
    std::int64_t secondGuild = 0;
    int firstGuildPoint = 0;
    int secondGuildPoint = 0;
    int winPoint = 0; // at least 1
    int losePoint = 0; // below 0
    int value1 = 0; // two bytes that the status reply carries
    int value2 = 0;

    // The order of the two guilds is part of the key and also decides whose points count as first
    // in GuildWar_End.
    ST_GuildWarKey key() const { return {firstGuild, secondGuild}; }
};

// One side of a finished attack.
struct GuildWarFighter {
    std::int64_t uniqueNumber = 0;
    // One entry for each team slot; after a won attack, slot n here becomes slot n of the castle's
    // garrison.
    std::array<ST_CharacterBattleStatusWithCharacterUniqueNumber, kDeckSize> statuses;
    int points = 0;
};

// The war points of holding a castle from since to now.
int GetGuildWar_Occupation_TimeBattlePoint(std::time_t now, std::time_t since);

// One war of two guilds over seven castles. Pooled: reached through CGuildWarMgr.
class CGuildWarCommon {
public:
    void Init();
    bool Create(const GuildWarTerms& terms);
    bool GuildWar_Start();
    int getStatus() const { return status_; } // E_WAR_STATE
    const GuildWarTerms& terms() const { return terms_; }

    bool Register_GuildWar_Player(const ST_GuildWar_Player& record);
    // Replaces an earlier record of the same castle, whereas the calls above and below keep the
    // first one.
    bool Register_GuildWar_OccupationData(const ST_GuildWar_OccupationData& record);
    bool Register_GuildWar_BuffUseList(const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber& record);

    const ST_GuildWar_OccupationData* GetGuildWar_OccupationData(int castle) const;
    ST_GuildWar_Player* GetGuildWar_Player(std::int64_t player);
    const ST_GuildWar_Player* GetGuildWar_Player(std::int64_t player) const;
    const std::map<std::int64_t, ST_GuildWar_Player>& players() const { return players_; }

    const ST_GuildWar_BuffUseData* GetGuildWar_BuffUseData(std::int64_t player) const;
    bool Has_GuildWar_BuffType(std::int64_t player, int buffType) const;
    bool Get_GuildWar_BuffUseDataList(std::int64_t player, ST_GuildWar_BuffUseData& out) const;
    // Sets crystals to the price, and to 0 when the buff cannot be bought at any price.
    bool Can_GuildWar_Buff_Buy(const Player& player, int buffType, int& crystals) const;
    bool GuildWar_Buff_Buy(Player& player, int buffType);
    // For a purchase that is already paid; takes no crystals.
    bool Notify_GuildWar_Buff_Buy(std::int64_t player, int buffType);

    int Can_GuildWar_Attack_Start(
        int castle, std::int64_t attacker, std::int64_t defender, std::time_t now, const HeroIds& heroes) const;
    bool GuildWar_Attack_Start(
        int castle, std::int64_t attacker, std::int64_t defender, std::time_t now, const HeroIds& heroes);
    // Both point values are outputs and are 0 when the result is false.
    bool Can_GuildWar_Attack_End(int castle, bool isWin, std::int64_t attacker, std::int64_t defender, std::time_t now,
        int& attackerPoints, int& defenderPoints) const;
    bool GuildWar_Attack_End(
        int castle, bool isWin, const GuildWarFighter& attacker, const GuildWarFighter& defender, std::time_t now);

    bool Can_GuildWar_Castle_Deck_Setting_Change(std::int64_t player, int castle, const HeroIds& heroes) const;
    bool GuildWar_Castle_Deck_Setting_Change(std::int64_t player, int castle, const HeroIds& heroes);
    bool Can_GuildWar_UseCharacter_Setting(const Player& player, const WarHeroIds& heroes) const;
    bool GuildWar_UseCharacter_Setting(
        std::int64_t player, const std::array<ST_CharacterWithBattleStatus, kWarHeroes>& heroes);

    bool Can_GuildWar_Characters_Rebirth(const Player& player, int& crystals, const WarHeroIds& heroes) const;
    bool GuildWar_Characters_Rebirth(Player& player, int crystals, const WarHeroIds& heroes);
    // Revives without payment; limit is the highest rebirth count that is recorded.
    bool Notify_GuildWar_Characters_Rebirth(std::int64_t player, const WarHeroIds& heroes, int limit);

    bool Can_GuildWar_End(int) const { return true; }
    bool GuildWar_End(std::time_t now, bool& isSecondGuildAhead);

private:
    // Goes from WAR_NONE to WAR_DECLARED in Create, to WAR_RUNNING in GuildWar_Start, and back to
    // WAR_NONE in GuildWar_End.
    int status_ = WAR_NONE;
    GuildWarTerms terms_;
    // Keyed by the player's unique number, which is above 0, so a lookup with 0 finds nobody.
    std::map<std::int64_t, ST_GuildWar_Player> players_;
    // The index is the castle number, from 0; an occupier number of 0 means that the castle is
    // free.
    std::array<ST_GuildWar_OccupationData, kWarCastles> castles_;
    // A player has an entry only after a registered list or a purchase.
    std::map<std::int64_t, ST_GuildWar_BuffUseData> buffs_;
};
