#pragma once

#include "player/GuildRecords.h"

// The packed records that only the screens of the guild war and their server exchange.

constexpr int kWarPreparation = 180; // seconds from the declaration to the first attack

#pragma pack(push, 1)

// A member's team on one of the castles.
struct ST_GuildWar_DefensePlayer_Deck {
    ST_PlayerBasic player; // none: the castle is free
    std::uint8_t position = 0; // E_GUILD_POSITION
    std::uint8_t castle = 0;
    ST_Character characters[kDeckSize];

    void Init() { *this = {}; }
    bool isEmpty() const { return player.uniqueNumber <= 0; }
    void Set(const ST_PlayerBasic& owner, int ownerPosition, int onCastle, const ST_Character (&heroes)[kDeckSize])
    {
        if (ownerPosition < GUILD_MEMBER || ownerPosition > GUILD_MASTER || onCastle < 0 || onCastle >= kWarCastles)
            return;
        player = owner;
        position = static_cast<std::uint8_t>(ownerPosition);
        castle = static_cast<std::uint8_t>(onCastle);
        std::copy(std::begin(heroes), std::end(heroes), characters);
    }
    HeroIds heroIds() const
    {
        HeroIds ids{};
        for (std::size_t slot = 0; slot < ids.size(); ++slot)
            ids[slot] = characters[slot].id;
        return ids;
    }
    void endTexts() { player.endTexts(); }
};

// A finished war, as one of its guilds sees it.
struct ST_GuildWar_History_Basic {
    std::int64_t war = 0;
    std::int64_t attacker = 0; // guilds
    std::int64_t defender = 0;
    std::int32_t defenderPoints = 0; // guild points before the war
    std::int32_t attackerPoints = 0;
    std::uint8_t isAttackerAhead = 0;
    std::int32_t wonPoints = 0;
    std::int32_t lostPoints = 0;
    std::uint8_t defenderBonus = 0; // percent
    std::uint8_t attackerBonus = 0;
    std::int32_t time = 0;
    std::int16_t opponentMembers = 0;
    char opponentName[32] = {};
    std::int16_t opponentLevel = 0;
    std::int32_t opponentEmblems[kEmblemParts] = {};

    void endTexts() { terminate(opponentName); }
};

struct ST_GuildWar_History_Detail {
    std::int64_t guild = 0;
    std::int64_t player = 0;
    std::int32_t score = 0;
    std::int32_t unread20 = 0;
    char nickName[32] = {};

    void endTexts() { terminate(nickName); }
};

#pragma pack(pop)

static_assert(sizeof(ST_GuildWar_DefensePlayer_Deck) == 599);
static_assert(sizeof(ST_GuildWar_History_Basic) == 95);
static_assert(sizeof(ST_GuildWar_History_Detail) == 56);
