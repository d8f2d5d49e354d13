/*
 * Keeps the player's guild in step with the server: membership, position, settings, mercenaries,
 * reinforcement and blessings. Replies to the player's own requests go mostly to CGuildMgr, which
 * may refuse a change, and the wrapper named in the table then decides whether the screens hear of
 * it. Chat messages are a second source: their first byte selects a handler when they report a
 * departure, an expulsion, a new position, a new master or a declared war. Handlers share
 * player.guild, whose number and position later calls depend on.
 */
#include "net/RepliesGuild.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

#include "GameContext.h"

namespace {

// Both ends count. Positions from the server pass through here before they are stored, so an
// out-of-range value never replaces the known one.
bool isPosition(int position)
{
    return position >= GUILD_MEMBER && position <= GUILD_MASTER;
}

// The other members come with a list of their own.
void guildLoaded(const Reply& reply, Player& player)
{
    CGuildMgr& guilds = *player.GetGuildMgr();
    // Byte 4 holds the position, so the guild's record starts at byte 5.
    const auto guild = reply.at<ST_GuildData>(5);
    const std::int64_t id = guild.uniqueNumber;
    guilds.Init_GuildMember(id); // takes the count with it, so the data comes after
    guilds.Guild_Data_Register_OR_Update(id, guild);
    player.guild.uniqueNumber = id;
    // An unknown position leaves the earlier one standing, and that one then goes into the member
    // entry below.
    if (isPosition(reply.u8(4)))
        player.guild.position = reply.u8(4);

    const auto now = static_cast<std::int32_t>(Player::getCurrentTimeT());
    // Copies the position, so it has to be settled before this line. Both times are set to the
    // present.
    const ST_GuildMember self{player.GetPlayerBasic(), static_cast<std::uint8_t>(player.guild.position), 0, now, now};
    // The player is left out of the member list when the basic data is not valid or the clock
    // gives no positive time.
    if (self.player.isValid() && now >= 1)
        guilds.Register_GuildMember(id, self, false);
}

// A refusal by the server is shown as well; after a success the screens hear of it only if
// Guild_Create agrees.
bool guildCreated(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Guild_Create(player, reply.at<ST_GuildData>(4));
}

void guildJoined(const Reply& reply, Player& player)
{
    // Guild_Join is given just the number, so the guild's data has to be registered under it
    // first.
    const auto guild = reply.at<ST_GuildData>(4);
    player.GetGuildMgr()->Guild_Data_Register_OR_Update(guild.uniqueNumber, guild);
    player.GetGuildMgr()->Guild_Join(player, guild.uniqueNumber);
}

bool guildLeft(const Reply&, Player& player)
{
    return player.GetGuildMgr()->Guild_Withdrawal(player);
}

bool memberExpelled(const Reply& reply, Player& player)
{
    // The expelled member is named by a 64-bit number in bytes 4 to 11.
    return player.GetGuildMgr()->Guild_KickOut(player, reply.i64(4));
}

bool positionChanged(const Reply& reply, Player& player)
{
    // The new position follows the 8 bytes of the member's number: 4 + 8 = 12.
    return player.GetGuildMgr()->Guild_Position_Change(player, reply.i64(4), reply.u8(12));
}

bool noticeSet(const Reply& reply, Player& player)
{
    // The size of the notice field limits how much text is read. The temporary string lives until
    // the call returns, so its pointer must not be kept longer.
    return player.GetGuildMgr()->Guild_Notice_Set(player, reply.text(4, sizeof(ST_GuildData::notice)).c_str());
}

bool joinOptionSet(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Guild_Join_Option_Setting(player, reply.u8(4), reply.i16(5));
}

bool emblemChanged(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Guild_Emblem_Change(player, reply.at<EmblemIds>(4));
}

bool mercenaryLent(const Reply& reply, Player& player)
{
    // The start of the loan is taken from the local clock; the reply carries only the hero.
    return player.GetGuildMgr()->Guild_Mercenary_Register(player, reply.i32(4), Player::getCurrentTimeT());
}

bool mercenaryRewarded(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Guild_Mercenary_Reward_Receive(
        player, reply.i32(4), Player::getCurrentTimeT(), reply.i32(8));
}

bool guildReinforced(const Reply& reply, Player& player)
{
    return player.GetGuildMgr()->Guild_Reinforcement(player, reply.u8(4));
}

bool memberBlessed(const Reply& reply, Player& player)
{
    // The byte comes first in the reply and the member's number behind it, the reverse of the
    // argument order.
    return player.GetGuildMgr()->Guild_Church_Bless(player, reply.i64(5), reply.u8(4));
}

// There is nothing to read from this reply, and its row never passes it on to the screens.
void blessingReceived(const Reply&, Player& player)
{
    player.Guild_Church_Blessed();
}

bool blessingsRewarded(const Reply&, Player& player)
{
    int gameMoney = 0;
    return player.Guild_Church_Blessed_Reward_Receive(gameMoney);
}

// --- What chat messages tell about the player

void memberLeft(const Reply& message, Player& player)
{
    // The message may be about another member, so it counts only when the number at byte 37 is the
    // player's own. From then on the guild number is -1.
    if (message.i64(37) == player.profile.uniqueNumber)
        player.guild.uniqueNumber = -1;
}

void memberWasExpelled(const Reply& message, Player& player)
{
    // Unlike a departure, an expulsion goes through the player's own method instead of just
    // setting the number.
    if (message.i64(37) == player.profile.uniqueNumber)
        player.Guild_KickOut();
}

void memberGotPosition(const Reply& message, Player& player)
{
    // This kind has the member's number at byte 5 and the position right behind it, 5 + 8 = 13.
    if (message.i64(5) == player.profile.uniqueNumber && isPosition(message.u8(13)))
        player.guild.position = message.u8(13);
}

void masterChanged(const Reply& message, Player& player)
{
    // The new master's number stands at byte 45, not at 37 where the messages about leaving and
    // expulsion have theirs.
    if (message.i64(45) == player.profile.uniqueNumber)
        player.guild.position = GUILD_MASTER;
}

void warDeclared(const Reply& message, Player& player)
{
    // The key is the pair of guild numbers, and their order matters: first and second are told
    // apart below and when the war ends.
    const ST_GuildWarKey war{message.i64(5), message.i64(13)};
    // Later war replies do not repeat the two guilds but take the key from the hub, so it has to
    // be set here.
    message.hub.SetGuildWarKey(war);
    player.GetGuildMgr()->Notify_GuildWar_Start_Click({war.first, war.second, message.i32(53), message.i32(57),
        message.i32(61), message.i32(65), message.u8(69), message.u8(70)});
    // The war is made known to the manager first; only members of the second guild go on to this
    // step.
    if (std::int64_t{war.second} == player.guild.uniqueNumber)
        player.GetGuildMgr()->GuildWar_Start_Click(player, 1);
}

// Message kinds without a row here change nothing. The chat message itself still reaches the
// screens, because its row in the reply table always forwards.
void chatMessage(const Reply& message, Player& player)
{
    constexpr struct {
        std::uint8_t kind;
        void (*apply)(const Reply& message, Player& player);
    } kinds[] = {
        {5, memberLeft},
        {7, memberWasExpelled},
        {8, memberGotPosition},
        {16, masterChanged},
        {27, warDeclared},
    };
    // The loop does not stop at a match, so a kind listed twice would have both its handlers run.
    for (const auto& row : kinds)
        if (message.u8(0) == row.kind)
            row.apply(message, player);
}

// Rows with ByHandler leave it to the handler's wrapper to call toScreens. Rows without a handler
// change no player data here and just pass the reply on, as with the lists that come as begin,
// content and end.
constexpr ReplyRow kReplies[] = {
    {reply::GuildLoaded, whenAccepted<guildLoaded>, Forward::Always},
    {reply::GuildCreated, showUnlessImpossible<guildCreated>, Forward::ByHandler},
    {reply::GuildJoined, whenAccepted<guildJoined>, Forward::Always},
    {reply::GuildApplicantRejected, nullptr, Forward::OnSuccess},
    {reply::GuildLeft, showUnlessImpossible<guildLeft>, Forward::ByHandler},
    {reply::GuildMemberExpelled, showUnlessImpossible<memberExpelled>, Forward::ByHandler},
    {reply::GuildNoticeSet, showWhenApplied<noticeSet>, Forward::ByHandler},
    {reply::GuildJoinOptionSet, showWhenApplied<joinOptionSet>, Forward::ByHandler},
    {reply::GuildPositionChanged, showUnlessImpossible<positionChanged>, Forward::ByHandler},
    {reply::GuildEmblemChanged, showWhenApplied<emblemChanged>, Forward::ByHandler},
    {reply::GuildMercenaryLent, showWhenApplied<mercenaryLent>, Forward::ByHandler},
    {reply::GuildMercenaryRewarded, showWhenApplied<mercenaryRewarded>, Forward::ByHandler},
    {reply::GuildReinforced, showWhenApplied<guildReinforced>, Forward::ByHandler},
    {reply::GuildMemberBlessed, showWhenApplied<memberBlessed>, Forward::ByHandler},
    {270, blessingReceived, Forward::Never},
    {reply::GuildBlessingsRewarded, showWhenApplied<blessingsRewarded>, Forward::ByHandler},
    {reply::ChatMessage, chatMessage, Forward::Always},
    {reply::GuildEmblemsBegin, nullptr, Forward::Always},
    {reply::GuildEmblems, nullptr, Forward::Always},
    {reply::GuildEmblemsEnd, nullptr, Forward::Always},
    {reply::GuildsToJoinBegin, nullptr, Forward::Always},
    {reply::GuildsToJoin, nullptr, Forward::Always},
    {reply::GuildsToJoinEnd, nullptr, Forward::Always},
    {reply::GuildsFoundBegin, nullptr, Forward::Always},
    {reply::GuildsFound, nullptr, Forward::Always},
    {reply::GuildsFoundEnd, nullptr, Forward::Always},
    {reply::GuildJoinRequested, nullptr, Forward::Always},
    {reply::GuildApplicantsBegin, nullptr, Forward::Always},
    {reply::GuildApplicants, nullptr, Forward::Always},
    {reply::GuildApplicantsEnd, nullptr, Forward::Always},
    {reply::GuildApplicantAccepted, nullptr, Forward::Always},
    {reply::GuildMembersBegin, nullptr, Forward::Always},
    {reply::GuildMembers, nullptr, Forward::Always},
    {reply::GuildMembersEnd, nullptr, Forward::Always},
    {reply::GuildMercenariesBegin, nullptr, Forward::Always},
    {reply::GuildMercenaries, nullptr, Forward::Always},
    {reply::GuildMercenariesEnd, nullptr, Forward::Always},
    {reply::ChatHistoryBegin, nullptr, Forward::Always},
    {reply::ChatHistory, nullptr, Forward::Always},
    {reply::ChatHistoryEnd, nullptr, Forward::Always},
    {reply::GuildLogBegin, nullptr, Forward::Always},
    {reply::GuildLog, nullptr, Forward::Always},
    {reply::GuildLogEnd, nullptr, Forward::Always},
};

}

// Refers to the static table above, so callers may keep the span.
std::span<const ReplyRow> guildReplies()
{
    return kReplies;
}
