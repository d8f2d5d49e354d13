// Maps, raid spots, trials tower, forest and PVP. What ends a battle is in RequestsBattle. A base of GameContext.
#pragma once

#include "player/PlayerRecords.h"

#include <span>

// Has no fields: what a battle needs later is kept in variables outside the class, so a second
// call replaces what the first one kept. Nothing is returned either, so a caller can't tell a
// refused call from one that was sent.
class RequestsMap {
public:
    // Entering a battle. A borrowed hero stands in one of the team's places; without one the owner is 0.
    void ZYRPlayer_PACKET_REQ_MAP_ENTER(
        int map, const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place);
    // A spot of 0 only replaces the kept spot and team; nothing is sent.
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER(
        std::uint8_t spot, const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place);

    // Maps
    void ZYRPlayer_PACKET_REQ_MAP_HEROMAP_TODAYCLEARCOUNT_INIT(int map);
    // Like entering a battle, this replaces the map that was tried last.
    void ZYRPlayer_PACKET_REQ_MAP_GUILDRAIDMAP_TODAYCLEARCOUNT_ADDITION(int map);
    void ZYRPlayer_PACKET_REQ_MAP_SPECIALMAP_TODAYCLEARCOUNT_ADDITION(std::int16_t mapType);
    void ZYRPlayer_PACKET_REQ_SPECIALMAP_MAXCOUNT();
    void LZYRPlayer_PACKET_REQ_MAP_CHAPTER_CLEAR(std::uint8_t chapter, std::uint8_t difficulty);
    void ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_GET();

    // Trials tower
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET();
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_INIT();
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_GUILD_MERCENARY_USE(std::int64_t owner, int hero);
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_REWARD_RECEIVE(int floor);
    // Difficulties run from 1 to 3, here and in the next method.
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(std::uint8_t difficulty);
    void ZYRPlayer_PACKET_REQ_TRIALSTOWER_FIXED_REWARD_INIT(std::uint8_t difficulty);
    void LZYRPlayer_PACKET_REQ_TRIALSTOWER_REPEAT_REWARD_RECEIVE(int floor);
    void LZYRPlayer_PACKET_REQ_TRIALSTOWER_DECK_INIT(int floor);

    // Mysterious forest
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_START(
        const HeroIds& heroes, std::uint8_t slot, std::uint8_t type, std::uint8_t tree);
    // Takes whole characters, where GATHER_START takes only their ids. The span's fixed length
    // makes the deck size part of the type, so it isn't checked at run time.
    void ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(
        std::span<const ST_Character, kDeckSize> deck, std::uint8_t slot);
    void ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_END(std::uint8_t slot);
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH();
    // A search has to have found an attackable enemy first; otherwise neither target nor team is
    // written into the request.
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_START(
        const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place); // against the enemy found last
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_WIN_RESULT_RECEIVE();
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_STAMINA_CHARGE();
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_LIST();
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_RECEIVE(std::span<const std::int64_t> records);
    // Differs from the method above only in the request id: the caller still has to list the
    // records, and more than 32 take further calls.
    void ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_ALL_RECEIVE(
        std::span<const std::int64_t> records); // both: the first 32

    // Leagues 1 to 4
    void ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(std::uint8_t league);
    void ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(std::uint8_t league, const HeroIds& heroes);
    void ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(std::uint8_t league);
    // Also starts the battle clock, so it belongs right before the battle.
    void ZYRPlayer_PACKET_REQ_PVP_ATTACK_BEGIN(
        std::uint8_t league, const HeroIds& heroes, std::int64_t target, int targetRank);
    void ZYRPlayer_PACKET_REQ_PVP_STAMINA_CHARGE(std::uint8_t league);
    void ZYRPlayer_PACKET_REQ_PVP12_RECORD(std::uint8_t league);
    void ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYERLIST(std::uint8_t league, int kind, int offset);
    void ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYER_DECKSETTING_GET(std::uint8_t league, std::int64_t player, int rank);
    // Takes a group instead of a league, so the range 1 to 4 isn't checked.
    void ZYRPlayer_PACKET_REQ_PVP3_RANK_PLAYERLIST(std::uint8_t group);
};
