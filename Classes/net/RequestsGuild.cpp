/*
 * Packs guild, guild raid and guild war actions into binary requests and sends them. A method
 * gives the kind of request, its whole size and a Rule, writes its arguments at fixed byte offsets
 * and calls send(); where the sole argument is a 64-bit number, sendAbout() takes over all of
 * that. Fields start at 16 and four bytes follow the last one, so a lone 32-byte name makes a
 * request of 52. Limits on arguments are either passed to Request as a fourth argument or tested
 * before anything is built. Some war requests also carry the current war's key, read from
 * GameContext.
 */
#include "net/RequestsGuild.h"

#include "GameContext.h"
#include "net/RequestBuilder.h"

namespace {

// Hands out the key by reference from GameContext, so a request carries the war that is known at
// the moment it is built. The context must exist before the first call.
const ST_GuildWarKey& currentWar()
{
    return GameContext::getCtx()->GetGuildWarKey();
}

}

// --- Joining and leaving

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_DATA()
{
    // No field is set here, yet the size is 28, eight more than the other requests without fields
    // in this file.
    Request(request::LoadGuild, 28, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_EMBLEMLIST()
{
    Request(request::ListGuildEmblems, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_CREATE(
    std::int16_t joinLevel, std::uint8_t joinOption, const char* name, const EmblemIds& emblems)
{
    // One part of 0 or less spoils the whole emblem: {3, 0, 5} gives false, and the condition
    // below then fails even if the name has text.
    const bool isEmblemWhole = std::all_of(emblems.begin(), emblems.end(), [](int part) { return part > 0; });
    // joinLevel takes 16 and 17, joinOption 18, the name 19 to 50 and the emblem 51 to 62; four
    // more bytes give 67. A wider name would move the emblem and the total along with it.
    Request(request::CreateGuild, 67, Rule::Zeros, isEmblemWhole && hasText(name))
        .i16(16, joinLevel)
        .u8(18, joinOption)
        .text(19, 32, name)
        .put(51, emblems)
        .send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_LIST_FOR_JOIN()
{
    Request(request::ListGuildsToJoin, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_SEARCH(const char* name)
{
    Request(request::FindGuilds, 52, Rule::Zeros, hasText(name)).text(16, 32, name).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_JOIN(std::int64_t guild)
{
    // Joining and applying both send just a guild number; the kind of request is what tells them
    // apart.
    sendAbout(request::JoinGuild, guild);
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_JOIN_REQUEST(std::int64_t guild)
{
    sendAbout(request::AskToJoinGuild, guild);
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_JOIN_REQUEST_LIST()
{
    Request(request::ListGuildApplicants, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_JOIN_ALLOW(std::int64_t player)
{
    sendAbout(request::AcceptGuildApplicant, player);
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_JOIN_REJECT(std::int64_t player)
{
    sendAbout(request::RejectGuildApplicant, player);
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_WITHDRAWL()
{
    Request(request::LeaveGuild, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_KICKOUT(std::int64_t player)
{
    sendAbout(request::ExpelGuildMember, player);
}

// --- Guild life

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_NOTICE_SET(const char* notice)
{
    // Unlike a guild name, the notice isn't tested for text, so an empty one is passed on too.
    Request(request::SetGuildNotice, 148, Rule::Zeros).text(16, 128, notice).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_JOIN_OPTION_SETTING(std::uint8_t option, std::int16_t level)
{
    // Fields are packed without padding, so the 16-bit level sits at the odd offset 17.
    // GUILD_CREATE has the two the other way round, level first.
    Request(request::SetGuildJoinOption, 23, Rule::Zeros).u8(16, option).i16(17, level).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_POSITION_CHANGE(std::int64_t player, std::uint8_t position)
{
    // Compares by the order of the enum, both ends included, so a new position has to be numbered
    // between these two to pass.
    const bool isPosition = position >= GUILD_MEMBER && position <= GUILD_MASTER;
    Request(request::ChangeGuildPosition, 29, Rule::Zeros, player > 0 && isPosition)
        .i64(16, player)
        .u8(24, position)
        .send();
}

void RequestsGuild::ZYRPLAYER_PACKET_REQ_GUILD_EMBLEM_CHANGE(const EmblemIds& emblems)
{
    // The emblem takes 12 bytes here as in GUILD_CREATE; both sizes are literals and must follow
    // any change to EmblemIds.
    Request(request::ChangeGuildEmblem, 32, Rule::Zeros).put(16, emblems).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_MEMBER_LIST(std::int64_t guild)
{
    sendAbout(request::ListGuildMembers, guild);
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REGISTER(int hero)
{
    Request(request::LendMercenary, 24, Rule::Zeros, hero > 0).i32(16, hero).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REWARD_RECEIVE(int hero)
{
    Request(request::RewardMercenary, 24, Rule::Zeros, hero > 0).i32(16, hero).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_CHARACTER_LIST()
{
    Request(request::ListMercenaries, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_REINFORCEMENT(std::uint8_t type)
{
    Request(request::ReinforceGuild, 21, Rule::Zeros).u8(16, type).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_CHURCH_BLESS(std::uint8_t blessType, std::int64_t player)
{
    // The type comes first and pushes the player number to 17 to 24. GUILD_POSITION_CHANGE is also
    // 29 long but has the player first, so the two layouts can't be swapped.
    Request(request::BlessGuildMember, 29, Rule::Zeros, player > 0).u8(16, blessType).i64(17, player).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_CHURCH_BLESSED_REWARD_RECEIVE()
{
    Request(request::RewardBlessings, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_LOG_LIST()
{
    Request(request::ListGuildLog, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDCHATMSG_LIST()
{
    Request(request::ListChatHistory, 20, Rule::Zeros).send();
}

// --- Guild raid

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_OPEN(std::uint8_t spot)
{
    // Spot 0 ends here and no Request is built, whereas DAMAGE_RANK_LIST hands the same test to
    // Request and calls send() in either case.
    if (spot != 0)
        Request(request::OpenRaidSpot, 21, Rule::Zeros).u8(16, spot).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_ORDER(int item)
{
    if (item > 0)
        Request(request::OrderRaidItem, 24, Rule::Zeros).i32(16, item).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_INFO_LIST()
{
    Request(request::LoadRaidSpots, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER_WAIT(std::uint8_t spot)
{
    Request(request::WaitForRaid, 21, Rule::Plain).u8(16, spot).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_DAMAGE_RANK_LIST(std::uint8_t spot)
{
    Request(request::ListRaidDamage, 21, Rule::Zeros, spot != 0).u8(16, spot).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_REWARD_LIST()
{
    Request(request::ListRaidRewards, 20, Rule::Plain).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_ORDER_LIST()
{
    Request(request::ListRaidOrders, 20, Rule::Plain).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILD_RAID_BUFF_USE(std::uint8_t spot, std::uint8_t buff, int seconds)
{
    // Stands before the assignment so that a call turned away here leaves the duration of an
    // earlier request as it was.
    if (!GameContext::getCtx()->canSend(request::UseRaidHelp)) // the answer doesn't say for how long
        return;
    NS_GAME_CTX::siGuildRaidBuffDuration = seconds;
    Request request(request::UseRaidHelp, 26, Rule::Plain, spot != 0 && seconds > 0);
    // Fields are written just for a valid request, but send() is called either way.
    if (request.isValid())
        request.u8(16, spot).u8(17, buff).i32(18, seconds);
    request.send();
}

// --- Guild war

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC()
{
    Request(request::LoadWarStatus, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_DETAIL(const ST_GuildWarKey& war)
{
    // The key takes 16 to 31, hence 36 in all.
    Request(request::EnterWar, 36, Rule::Zeros).put(16, war).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_FIND_ENEMY()
{
    Request(request::FindWarEnemies, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET()
{
    Request(request::LoadWarDecks, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_REGISTER(
    std::uint8_t castle, const HeroIds& heroes)
{
    // Holds neither a war key nor a player number: castle at 16, then 20 bytes of heroes, 17 + 20
    // + 4 = 41. castle is unsigned, so the upper bound is the whole test.
    Request(request::RegisterWarDeck, 41, Rule::Zeros, castle < kWarCastles).u8(16, castle).put(17, heroes).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_UNREGISTER(
    std::int64_t player, std::uint8_t castle)
{
    // Unlike the registration, the removal says whose deck it is, which moves the castle to 24.
    Request(request::RemoveWarDeck, 29, Rule::Zeros, player > 0 && castle < kWarCastles)
        .i64(16, player)
        .u8(24, castle)
        .send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_STAMINA_BUY(std::uint8_t todayCount)
{
    // Kept before sending, so the context already shows this count while the answer is still to
    // come.
    NS_GAME_CTX::ucGuildWarStamina_TodayBuyCount = todayCount;
    Request(request::BuyWarStamina, 21, Rule::Zeros).u8(16, todayCount).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_START_CLICK(std::int64_t enemyGuild, int ownPoints, int enemyPoints)
{
    Request(request::DeclareWar, 36, Rule::Zeros, enemyGuild > 0 && ownPoints > 0 && enemyPoints > 0)
        .i64(16, enemyGuild)
        .i32(24, ownPoints)
        .i32(28, enemyPoints)
        .send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_BUFF_BUY(std::uint8_t buff)
{
    // The key fills 16 to 31, which moves the buff to 32.
    Request(request::BuyWarBuff, 37, Rule::Zeros, buff >= 1 && buff <= 4).put(16, currentWar()).u8(32, buff).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_USECHARACTER_SETTING(const WarHeroIds& heroes)
{
    // The heroes take 40 bytes after the key: 32 + 40 + 4 = 76. A change to WarHeroIds has to be
    // carried over to this size and to the one in CHARACTERS_REBIRTH, which has the same layout.
    Request(request::ChooseWarHeroes, 76, Rule::Zeros).put(16, currentWar()).put(32, heroes).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_CASTLE_DECK_SETTING_CHANGE(std::uint8_t castle, const HeroIds& heroes)
{
    // The same castle and heroes as in DEFENSEPLAYER_DECK_SETTING_REGISTER, but tied to the
    // current war: the key goes first and shifts them by 16 bytes, from 16 and 17 to 32 and 33.
    Request(request::ChangeCastleDeck, 57, Rule::Zeros, castle < kWarCastles)
        .put(16, currentWar())
        .u8(32, castle)
        .put(33, heroes)
        .send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_CHARACTERS_REBIRTH(const WarHeroIds& heroes)
{
    Request(request::ReviveWarHeroes, 76, Rule::Zeros).put(16, currentWar()).put(32, heroes).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_START(
    std::uint8_t castle, std::int64_t occupier, const HeroIds& heroes)
{
    // Remembers the castle of the latest call in the context, as the method itself keeps nothing.
    NS_GAME_CTX::ucGuildWarCastleIndex = castle;
    // Key at 16, castle at 32, occupier at 33 to 40 and heroes at 41 to 60; with the last four
    // bytes that is 65.
    Request(request::BeginWarAttack, 65, Rule::Zeros, castle < kWarCastles && occupier >= 0)
        .put(16, currentWar())
        .u8(32, castle)
        .i64(33, occupier)
        .put(41, heroes)
        .send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_HISTORY_BASIC()
{
    Request(request::ListWarHistory, 20, Rule::Zeros).send();
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_HISTORY_DETAIL(std::int64_t war)
{
    // One 64-bit number names the war here, not the 16-byte ST_GuildWarKey.
    sendAbout(request::LoadWarHistoryDetail, war);
}

void RequestsGuild::ZYRPlayer_PACKET_REQ_GUILDWAR_LASTWAR_RESULT()
{
    // Asks with the key the context holds at the time of the call; the caller can't choose another
    // war.
    Request(request::LoadLastWar, 36, Rule::Zeros).put(16, currentWar()).send();
}
