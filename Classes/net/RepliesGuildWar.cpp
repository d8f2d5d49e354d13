/*
 * Carries the guild war from its announcement to its result. A summary or declaration puts the
 * pair of guilds on the hub as the war's key, and the later replies use that key to find the war
 * in CGuildMgr, so it must be set before they arrive. Players, castles and buffs are then added
 * from lists, and notices of what one player did are applied only if that player belongs to the
 * war. An attack on the player's own castle and the end of the war also produce a chat notice made
 * locally.
 */
#include "GameContext.h"
#include "data/GuildWarInfoMgr.h"
#include "net/RepliesGuild.h"
#include "net/ReplyIds.h"
#include "net/Screens.h"
#include "player/Player.h"

using namespace NS_GAME_CTX;

namespace {

// The reply id under which the locally made notices are given to the screens.
constexpr std::uint16_t kChatMessage = 341;
// These values are written as the first byte of the message, which is where chat messages have
// their kind.
enum ChatNotice : std::uint8_t { OWN_CASTLE_ATTACKED = 29, WAR_ENDED = 30 };

// Builds a message as the server would send it: kind at byte 0, the time in bytes 1 to 4, the flag
// at byte 5. It goes directly to the screens, so no reply handler sees it.
void showChatNotice(ChatNotice kind, bool isGood)
{
    const auto now = static_cast<std::int32_t>(Player::getCurrentTimeT());
    screens().updataData({kChatMessage, PacketWriter().u8(kind).i32(now).u8(isGood)});
}

// The summaries of the two guilds carry no terms: those follow from the points of the second.
void warSummary(const Reply& reply, Player& player)
{
    // The two summaries are 100 bytes apart: numbers at 1 and 101, points at 55 and 155.
    const ST_GuildWarKey war{reply.i64(1), reply.i64(101)};
    reply.hub.SetGuildWarKey(war);
    const int secondPoint = reply.i32(155);
    // A win brings 5 percent of the second guild's points, and a defeat costs 60 percent of that;
    // both are cut to whole numbers. With 1250 points, 62.5 becomes 62, and 62 * 0.6 = 37.2
    // becomes -37.
    const int winPoint = static_cast<int>(secondPoint * 0.05);
    const int losePoint = -static_cast<int>(winPoint * 0.6);
    // The war's data is reset before the new terms are entered; the other way round they would be
    // lost.
    player.GetGuildMgr()->Init_GuildWar_Data_Client(war);
    // The summary has nothing for the last two values, so they are 0.
    player.GetGuildMgr()->Notify_GuildWar_Start_Click(
        {war.first, war.second, reply.i32(55), secondPoint, winPoint, losePoint, 0, 0});
}

void warEntered(const Reply& reply, Player& player)
{
    // This reply does not name the guilds; the key must already have been set by a summary or a
    // declaration.
    const ST_GuildWarKey& war = reply.hub.GetGuildWarKey();
    player.GetGuildMgr()->Init_GuildWar_Data_Client(war);
    player.GetGuildMgr()->Notify_GuildWar_Start_Click(
        {war.first, war.second, reply.i32(4), reply.i32(8), reply.i32(20), reply.i32(24), reply.u8(28), reply.u8(29)});
    // Starting comes last, when the war has been reset and its terms are known.
    player.GetGuildMgr()->GuildWar_Start(war);
}

// One handler for the three lists of players, castles and buffs. The record type and the manager's
// method are template arguments, so a row with a method for another record does not compile.
template <class Record, bool (CGuildMgr::*add)(const ST_GuildWarKey& war, std::span<const Record> records)>
void addToWar(const Reply& reply, Player& player)
{
    (player.GetGuildMgr()->*add)(reply.hub.GetGuildWarKey(), reply.list<Record>());
}

// The first purchase of a day was asked for with a count of 0.
void staminaCharged(const Reply&, Player& player)
{
    const CGuildWarInfoMgr* tables = player.GetGuildWarInfoMgr();
    std::int16_t fee = 0;
    // The price is that of the next purchase: a count of 0 looks up the fee for number 1. Without
    // a table or an entry, nothing is paid.
    if (tables
        && tables->GetGuildWar_StaminaChargeFee(static_cast<std::uint8_t>(ucGuildWarStamina_TodayBuyCount + 1), fee))
        player.pay(POINT_CRYSTAL, fee);
    // The count is reset whether or not a fee was found.
    ucGuildWarStamina_TodayBuyCount = 0;
}

void staminaBought(const Reply&, Player& player)
{
    player.GetGuildMgr()->GuildWar_Stamina_Buy_Client(player.guild.uniqueNumber);
}

// --- What one of the war's players has done

// A war that is known must know the player too.
bool isStranger(const Reply& reply, const CGuildMgr& guilds, std::int64_t player)
{
    // A war that the manager does not know makes nobody a stranger, so its notices pass. Only a
    // known war without this player holds them back.
    const CGuildWarCommon* war = guilds.GetGuildWarCommon(reply.hub.GetGuildWarKey());
    return war && !war->GetGuildWar_Player(player);
}

// playerAt is the byte offset of the acting player's number, which differs between notices. The
// handlers passed as apply return nothing, so once the player is accepted the screens are told in
// any case.
template <std::size_t playerAt, void (*apply)(const Reply& reply, CGuildMgr& guilds, std::int64_t player)>
void whenInWar(const Reply& reply, Player& player)
{
    // A notice about a stranger is dropped entirely: no change and no forwarding.
    if (isStranger(reply, *player.GetGuildMgr(), reply.i64(playerAt)))
        return;
    apply(reply, *player.GetGuildMgr(), reply.i64(playerAt));
    reply.toScreens();
}

void buffBought(const Reply& reply, CGuildMgr& guilds, std::int64_t player)
{
    guilds.Notify_GuildWar_Buff_Buy(player, reply.i64(0), reply.u8(48));
}

// The chosen heroes follow the player's 8-byte number as a fixed array of kWarHeroes records.
void heroesChosen(const Reply& reply, CGuildMgr& guilds, std::int64_t player)
{
    guilds.GuildWar_UseCharacter_Setting(
        player, reply.hub.GetGuildWarKey(), reply.at<std::array<ST_CharacterWithBattleStatus, kWarHeroes>>(8));
}

void castleDeckChanged(const Reply& reply, CGuildMgr& guilds, std::int64_t player)
{
    HeroIds heroes{};
    // Byte 8 is the castle, so the records start at 9. Only the hero's number at the head of each
    // record is read, and the step is the size of the whole record.
    for (std::size_t i = 0; i < heroes.size(); ++i)
        heroes[i] = reply.i32(9 + i * sizeof(ST_CharacterWithBattleStatus));
    guilds.GuildWar_Castle_Deck_Setting_Change(player, reply.hub.GetGuildWarKey(), reply.u8(8), heroes);
}

void heroesRevived(const Reply& reply, CGuildMgr& guilds, std::int64_t player)
{
    // The handler gets just the number of the acting player, so the tables are reached through the
    // hub. They supply the limit on revivals; without them nothing is revived.
    if (const CGuildWarInfoMgr* tables = reply.hub.GetPlayer()->GetGuildWarInfoMgr())
        guilds.Notify_GuildWar_Characters_Rebirth(reply.hub.GetGuildWarKey(), player, reply.at<WarHeroIds>(8),
            tables->GetGuildWar_CharactersRebirthMaxCount());
}

void attackStarted(const Reply& reply, CGuildMgr& guilds, std::int64_t player)
{
    // The acting player's number is at byte 1 here, behind the castle in byte 0, hence the 1 in
    // this notice's row.
    guilds.GuildWar_Attack_Start(
        reply.hub.GetGuildWarKey(), reply.u8(0), player, reply.i64(49), reply.i32(97), reply.at<HeroIds>(101));
}

// The statuses follow the 8-byte number. Their type is taken from the field itself, so the amount
// read always fits it.
GuildWarFighter fighterAt(const Reply& reply, std::size_t offset, int points)
{
    return {reply.i64(offset), reply.at<decltype(GuildWarFighter::statuses)>(offset + 8), points};
}

void attackEnded(const Reply& reply, Player& player)
{
    CGuildMgr& guilds = *player.GetGuildMgr();
    // The fighters come attacker first, at 101 and 179, but their points come defender first, at
    // bytes 5 and 1.
    const GuildWarFighter attacker = fighterAt(reply, 101, reply.i32(5));
    const GuildWarFighter defender = fighterAt(reply, 179, reply.i32(1));
    // Does the check of whenInWar by hand, because the player's own profile is needed further
    // down. Only the attacker is tested.
    if (isStranger(reply, guilds, attacker.uniqueNumber))
        return;
    const int result = reply.u8(0);
    guilds.GuildWar_Attack_End(
        reply.hub.GetGuildWarKey(), reply.u8(9), result != 0, attacker, defender, Player::getCurrentTimeT());
    reply.toScreens();
    // Only the defender gets this notice, after the screens have seen the result. It counts as bad
    // news when the result is exactly 1.
    if (defender.uniqueNumber == player.profile.uniqueNumber)
        showChatNotice(OWN_CASTLE_ATTACKED, result != 1);
}

void warEnded(const Reply& reply, Player& player)
{
    const ST_GuildWarKey& war = reply.hub.GetGuildWarKey();
    const bool isSecond = std::int64_t{war.second} == player.guild.uniqueNumber;
    // A byte other than 0 means that the second guild won. So the second guild wins with 1 and the
    // first with 0; in the other two cases the player's guild has lost.
    const bool isWon = isSecond == (reply.u8(0) != 0);
    // Widened to 64 bits so that the negation below cannot overflow.
    const std::int64_t points = reply.i32(1);
    player.GetGuildMgr()->Init_GuildWar_Data_Client(war);
    // The player's guild gains or loses the same amount: 40 points are passed as 40 or -40.
    player.GetGuildMgr()->Notify_GuildWar_End(player.guild.uniqueNumber, static_cast<int>(isWon ? points : -points));
    // During a Lua battle the reply is kept from the screens, but the stored data is updated and
    // the chat notice below still appears.
    if (!reply.hub.getIsInLuaBattle())
        reply.toScreens();
    showChatNotice(WAR_ENDED, isWon);
}

// Notices about one player's deeds use ByHandler, since whenInWar and attackEnded drop those of
// strangers. The replies without a handler leave the war data alone and are meant for the screens.
constexpr ReplyRow kReplies[] = {
    {reply::WarStatus, warSummary, Forward::Always},
    {reply::WarEntered, whenAccepted<warEntered>, Forward::Always},
    {reply::WarPlayers, addToWar<ST_GuildWar_Player, &CGuildMgr::Register_GuildWar_Player_Client>, Forward::Always},
    {reply::WarCastles, addToWar<ST_GuildWar_OccupationData, &CGuildMgr::Register_GuildWar_Occupation_Client>,
        Forward::Always},
    {reply::WarBuffs,
        addToWar<ST_GuildWar_BuffUseDataWithPlayerUniqueNumber, &CGuildMgr::Register_GuildWar_BuffUseList_Client>,
        Forward::Always},
    {301, whenAccepted<staminaCharged>, Forward::Never},
    {reply::WarStaminaBought, staminaBought, Forward::Always},
    {reply::WarBuffBoughtNotice, whenInWar<8, buffBought>, Forward::ByHandler},
    {reply::WarHeroesChosen, nullptr, Forward::OnSuccess},
    {reply::WarHeroesChosenNotice, whenInWar<0, heroesChosen>, Forward::ByHandler},
    {reply::WarCastleDeckChangedNotice, whenInWar<0, castleDeckChanged>, Forward::ByHandler},
    {reply::WarHeroesRevivedNotice, whenInWar<0, heroesRevived>, Forward::ByHandler},
    {reply::WarAttackBegunNotice, whenInWar<1, attackStarted>, Forward::ByHandler},
    {reply::WarAttackEndedNotice, attackEnded, Forward::ByHandler},
    {reply::WarEnded, warEnded, Forward::ByHandler},
    {reply::WarPlayersBegin, nullptr, Forward::Always},
    {reply::WarPlayersEnd, nullptr, Forward::Always},
    {reply::WarCastlesBegin, nullptr, Forward::Always},
    {reply::WarCastlesEnd, nullptr, Forward::Always},
    {reply::WarBuffsBegin, nullptr, Forward::Always},
    {reply::WarBuffsEnd, nullptr, Forward::Always},
    {reply::WarLoaded, nullptr, Forward::Always},
    {reply::WarEnemies, nullptr, Forward::Always},
    {reply::WarDecksBegin, nullptr, Forward::Always},
    {reply::WarDecks, nullptr, Forward::Always},
    {reply::WarDecksEnd, nullptr, Forward::Always},
    {reply::WarDeckRegistered, nullptr, Forward::Always},
    {reply::WarDeckRegisteredNotice, nullptr, Forward::Always},
    {reply::WarDeckRemoved, nullptr, Forward::Always},
    {reply::WarDeckRemovedNotice, nullptr, Forward::Always},
    {reply::WarDeclared, nullptr, Forward::Always},
    {reply::WarBuffBought, nullptr, Forward::Always},
    {reply::WarCastleDeckChanged, nullptr, Forward::Always},
    {reply::WarHeroesRevived, nullptr, Forward::Always},
    {reply::WarAttackBegun, nullptr, Forward::Always},
    {reply::WarAttackEnded, nullptr, Forward::Always},
    {reply::LastWarBegin, nullptr, Forward::Always},
    {reply::LastWar, nullptr, Forward::Always},
    {reply::LastWarEnd, nullptr, Forward::Always},
    {reply::WarHistoryBegin, nullptr, Forward::Always},
    {reply::WarHistory, nullptr, Forward::Always},
    {reply::WarHistoryEnd, nullptr, Forward::Always},
    {reply::WarHistoryDetailBegin, nullptr, Forward::Always},
    {reply::WarHistoryDetail, nullptr, Forward::Always},
    {reply::WarHistoryDetailEnd, nullptr, Forward::Always},
};

}

// Callers get a view of the static table, not a copy.
std::span<const ReplyRow> guildWarReplies()
{
    return kReplies;
}
