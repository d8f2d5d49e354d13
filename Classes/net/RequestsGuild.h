// Guild, guild raid and guild war. Entering a raid is in RequestsMap, what ends a battle in RequestsBattle.
// A base of GameContext.
#pragma once

#include "player/GuildRecords.h"

// Offers guild actions as methods that pack their arguments and send at most one request each.
// Nothing is returned, so a caller learns neither the answer nor that an argument was out of
// range. The class has no data of its own: the war methods that need a key but don't take one use
// the key in GameContext, which therefore has to be up to date before they are called.
class RequestsGuild {
public:
    // Joining and leaving
    void ZYRPlayer_PACKET_REQ_GUILD_DATA();
    void ZYRPlayer_PACKET_REQ_GUILD_EMBLEMLIST();
    // name has to contain text, and every part of the emblem has to be above 0.
    void ZYRPlayer_PACKET_REQ_GUILD_CREATE(
        std::int16_t joinLevel, std::uint8_t joinOption, const char* name, const EmblemIds& emblems);
    void ZYRPlayer_PACKET_REQ_GUILD_LIST_FOR_JOIN();
    void ZYRPlayer_PACKET_REQ_GUILD_SEARCH(const char* name);
    void ZYRPlayer_PACKET_REQ_GUILD_JOIN(std::int64_t guild);
    void ZYRPlayer_PACKET_REQ_GUILD_JOIN_REQUEST(std::int64_t guild);
    void ZYRPlayer_PACKET_REQ_GUILD_JOIN_REQUEST_LIST();
    void ZYRPlayer_PACKET_REQ_GUILD_JOIN_ALLOW(std::int64_t player);
    void ZYRPlayer_PACKET_REQ_GUILD_JOIN_REJECT(std::int64_t player);
    void ZYRPlayer_PACKET_REQ_GUILD_WITHDRAWL();
    void ZYRPlayer_PACKET_REQ_GUILD_KICKOUT(std::int64_t player);

    // Guild life
    void ZYRPlayer_PACKET_REQ_GUILD_NOTICE_SET(const char* notice);
    void ZYRPlayer_PACKET_REQ_GUILD_JOIN_OPTION_SETTING(std::uint8_t option, std::int16_t level);
    // player must be above 0; GUILD_MASTER is accepted as a position like the lower ones.
    void ZYRPlayer_PACKET_REQ_GUILD_POSITION_CHANGE(std::int64_t player, std::uint8_t position);
    void ZYRPLAYER_PACKET_REQ_GUILD_EMBLEM_CHANGE(const EmblemIds& emblems);
    void ZYRPlayer_PACKET_REQ_GUILD_MEMBER_LIST(std::int64_t guild);
    // hero must be above 0, here and when the reward is collected.
    void ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REGISTER(int hero);
    void ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REWARD_RECEIVE(int hero);
    void ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_CHARACTER_LIST();
    void ZYRPlayer_PACKET_REQ_GUILD_REINFORCEMENT(std::uint8_t type);
    void ZYRPlayer_PACKET_REQ_GUILD_CHURCH_BLESS(std::uint8_t blessType, std::int64_t player);
    void ZYRPlayer_PACKET_REQ_GUILD_CHURCH_BLESSED_REWARD_RECEIVE();
    void ZYRPlayer_PACKET_REQ_GUILD_LOG_LIST();
    void ZYRPlayer_PACKET_REQ_GUILDCHATMSG_LIST();

    // Guild raid
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_OPEN(std::uint8_t spot);
    // Sends nothing for an item of 0 or less.
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_ORDER(int item);
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST();
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER_WAIT(std::uint8_t spot);
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_DAMAGE_RANK_LIST(std::uint8_t spot);
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_REWARD_LIST();
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_ORDER_LIST();
    // spot must not be 0 and seconds must be above 0. Nothing is stored or sent if canSend()
    // refuses.
    void ZYRPlayer_PACKET_REQ_GUILD_RAID_BUFF_USE(std::uint8_t spot, std::uint8_t buff, int seconds);

    // Guild war; castles count from 0
    void ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
    // The one method that takes its war key from the caller, so it can ask about a war other than
    // the current one.
    void ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_DETAIL(const ST_GuildWarKey& war);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_FIND_ENEMY();
    void ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET();
    void ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_REGISTER(std::uint8_t castle, const HeroIds& heroes);
    // player must be above 0 and castle below kWarCastles.
    void ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_UNREGISTER(std::int64_t player, std::uint8_t castle);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_STAMINA_BUY(std::uint8_t todayCount);
    // All three values must be above 0.
    void ZYRPlayer_PACKET_REQ_GUILDWAR_START_CLICK(std::int64_t enemyGuild, int ownPoints, int enemyPoints);
    // buff runs from 1 to 4, unlike castles.
    void ZYRPlayer_PACKET_REQ_GUILDWAR_BUFF_BUY(std::uint8_t buff);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_USECHARACTER_SETTING(const WarHeroIds& heroes);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_CASTLE_DECK_SETTING_CHANGE(std::uint8_t castle, const HeroIds& heroes);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_CHARACTERS_REBIRTH(const WarHeroIds& heroes);
    // occupier may be 0, but not negative.
    void ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_START(std::uint8_t castle, std::int64_t occupier, const HeroIds& heroes);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_HISTORY_BASIC();
    void ZYRPlayer_PACKET_REQ_GUILDWAR_HISTORY_DETAIL(std::int64_t war);
    void ZYRPlayer_PACKET_REQ_GUILDWAR_LASTWAR_RESULT();
};
