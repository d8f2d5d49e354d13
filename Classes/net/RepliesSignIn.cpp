/*
 * Takes the player from entering the game server to loaded data. enteredGameServer keeps the
 * session values and then either requests the data or has a player created first, in which case
 * playerCreated requests the data. playerLoaded reads the main record and sends the requests that
 * depend on it. Items, maps, quests, missions, heroes and used mercenaries come as a clearing
 * reply and adding ones. Other replies announce a new day, week or month.
 */
#include "GameContext.h"
#include "GameUserData.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "net/AccountRecords.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "net/Screens.h"
#include "net/StoredText.h"
#include "platform/AdjustSDK.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "player/PlayerData.h"

namespace {

// Number of the request that enteredGameServer sends; playerCreated handles reply 5.
constexpr std::uint16_t kCreatePlayer = 4;
constexpr std::size_t kNickNameSize = 32;
constexpr int kMysteriousForest = 12; // among the contents that open with the player's level

void report(const char* milestone, void (*send)(const char* token))
{
    // A milestone without a token is skipped. The string lives until the end of the if statement,
    // so the pointer is valid throughout the call to send.
    if (const std::string token = GameUserData().attributionToken(milestone); !token.empty())
        send(token.c_str());
}

// Development builds choose another player of the account by a setting.
std::int64_t chosenPlayer()
{
    const std::string server = std::to_string(engine::settings().getInt("strGameServerNumber"));
    const std::string account = std::to_string(GameContext::GetAccountUniqueNumber());
    // For server 3 and account 42 the key is strGameServer3.42.PN. A missing setting gives "0",
    // and text that isn't a number also parses to 0, which the caller takes as no choice.
    const std::string stored = engine::settings().getText("strGameServer" + server + "." + account + ".PN", "0");
    return std::strtoll(stored.c_str(), nullptr, 10);
}

// Proposes the name of the account the player signed in with. If the account type isn't in the
// table, or no name is stored for it, the result is GUEST.
std::string proposedNickName()
{
    constexpr struct {
        int account;
        const char* nameKey;
    } kNames[] = {
        {ACCOUNT_FACEBOOK, "strFaceBookAccountName"},
        {ACCOUNT_TWITTER, "strTwitterAccountName"},
        {ACCOUNT_GOOGLE, "strGoogleAccountName"},
    };
    const int account = engine::settings().getInt("strAccountType", ACCOUNT_SIGNED_OUT);
    for (const auto& row : kNames)
        if (row.account == account)
            if (const std::string name = engine::settings().getText(row.nameKey, kNoData); hasData(name))
                return name;
    return "GUEST";
}

void enteredGameServer(const Reply& reply, Player& player)
{
    // Comes before the check, because the row is Forward::ByHandler and the screens must hear of a
    // refusal too.
    reply.toScreens();
    if (reply.u8(0) != 1)
        return;
    GameContext& hub = reply.hub;
    // Stored ahead of the branches below, since the request to create a player carries it.
    player.profile.gameKey = reply.i64(1);
    CLocalTimer::setServerTimeAtLogin(reply.i32(170), reply.i32(176));

    const bool hasPlayer = reply.u8(9) != 0;
    if (hasPlayer) {
        report("Login", AdjustSDK::TrackEvent_Login);
        const std::int64_t chosen = chosenPlayer();
        // A chosen player above 0 wins over the one in the reply. This must be set before the data
        // is requested, because the request is given no player number here.
        player.profile.uniqueNumber = chosen > 0 ? chosen : reply.i64(10);
        hub.ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    } else {
        // The data isn't requested on this path; playerCreated does that once the new player has a
        // number.
        hub.Network_SendPacket(
            {kCreatePlayer, PacketWriter().i64(player.profile.gameKey).text(proposedNickName(), kNickNameSize)});
    }
    player.profile.isAppReviewed = reply.u8(175) != 0;
    hub.setIsNewAccount(!hasPlayer);
}

void playerCreated(const Reply& reply, Player& player)
{
    report("SignUp", AdjustSDK::TrackEvent_SignUp);
    player.profile.uniqueNumber = reply.i64(4);
    reply.hub.ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

// A guild that is known only by its number until its own reply comes.
void registerOwnGuild(Player& player)
{
    CGuildMgr* guilds = player.GetGuildMgr();
    // A guild that is already known is left alone, so this nearly empty entry can't replace fuller
    // data.
    if (!guilds || !player.isGuildMember() || guilds->FindGuild(player.guild.uniqueNumber))
        return;
    ST_GuildData guild;
    guild.uniqueNumber = player.guild.uniqueNumber;
    guilds->Guild_Data_Register_OR_Update(guild.uniqueNumber, guild);
}

void playerLoaded(const Reply& reply, Player& player)
{
    // The finished tutorials have no clearing reply of their own, so the list is emptied here and
    // reply 13 has to come afterwards. It is emptied even when reading the data fails.
    guidance().clearFinishedGroupList();
    // If the data can't be read, none of the requests and updates below are made.
    if (!readPlayerData(reply, player))
        return;
    reply.hub.ZYRPlayer_PACKET_REQ_GUILDCHATMSG_LIST();
    // Whether the content is open depends on the player's level, so this has to follow
    // readPlayerData.
    if (player.Check_ContentsOpen_ByContentsType(kMysteriousForest))
        reply.hub.ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
    player.UpdateDailyBonus();
    // Needs the guild number from the player's data.
    registerOwnGuild(player);
    reply.hub.ZYRPlayer_PACKET_DATA_TRACKING(1);
}

void clearUsedMercenaries(const Reply&, Player& player)
{
    player.guild.usedMercenaries.clear();
}
void addUsedMercenaries(const Reply& reply, Player& player)
{
    const auto used = reply.list<ST_UsedGuildMercenary>();
    // Appends, so a long list may be split over several replies; without the clearing reply, a
    // second load would leave duplicates.
    player.guild.usedMercenaries.insert(player.guild.usedMercenaries.end(), used.begin(), used.end());
}

void addFinishedTutorials(const Reply& reply, Player&)
{
    for (const std::uint8_t group : reply.list<std::uint8_t>())
        guidance().addFinishedGroupFromServer(group);
}

void clearItems(const Reply&, Player& player)
{
    player.items().init();
}
void addItems(const Reply& reply, Player& player)
{
    const auto items = reply.list<ST_Item>();
    player.items().SetItemData(items.data(), static_cast<int>(items.size()));
}

void clearMaps(const Reply&, Player& player)
{
    player.mapProgress().Init();
}
void addMaps(const Reply& reply, Player& player)
{
    for (const ST_MapClear& clear : reply.list<ST_MapClear>())
        player.mapProgress().pushMapClearInfo(clear);
}

void secretShopsClose(const Reply& reply, Player&)
{
    // Both closing times are overwritten even by 0, whereas secretShopsFound keeps the old time in
    // that case.
    reply.hub.setSecret1ShopCloseDateTimeT(reply.i32(0));
    reply.hub.setSecret2ShopCloseDateTimeT(reply.i32(4));
}

void clearDailyQuests(const Reply&, Player& player)
{
    player.dailyQuests().Init();
}
void addDailyQuests(const Reply& reply, Player& player)
{
    for (const ST_DailyQuestStatus& status : reply.list<ST_DailyQuestStatus>())
        player.dailyQuests().AddDailyQuestStatus(status);
}

void clearMissions(const Reply&, Player& player)
{
    player.missions().Init();
}
void addMissions(const Reply& reply, Player& player)
{
    for (const ST_MissionStatus& status : reply.list<ST_MissionStatus>())
        player.missions().AddMissionStatus(status);
}

void clearHeroes(const Reply&, Player& player)
{
    player.characters().init();
}
void addHeroes(const Reply& reply, Player& player)
{
    const auto heroes = reply.list<ST_Character>();
    player.characters().SetCharacterData(heroes.data(), static_cast<int>(heroes.size()));
}

// This handler and the next two run when the server's reply arrives; they don't look at a clock
// themselves.
void monthBegins(const Reply&, Player& player)
{
    player.SCHEDULE_EACH_1DAY_05_AM_A_MONTH();
}
void dayBegins(const Reply& reply, Player& player)
{
    player.SCHEDULE_EACH_05_AM_A_DAY();
    // Without a guild manager the contribution in the reply is skipped, but the daily schedule has
    // already run.
    if (CGuildMgr* guilds = player.GetGuildMgr())
        guilds->Guild_ContributionIn7Days_Set(player.guild.uniqueNumber, player.profile.uniqueNumber, reply.i32(8));
}
void weekBegins(const Reply&, Player& player)
{
    player.SCHEDULE_EACH_MONDAY_05_AM_A_WEEK();
}

// Rows with Forward::Never fill in data without telling the screens; DataLoaded, which has no
// handler, is passed on to them.
constexpr ReplyRow kReplies[] = {
    {3, enteredGameServer, Forward::ByHandler},
    {5, whenAccepted<playerCreated>, Forward::Never},
    {reply::MaintenancePlanned, nullptr, Forward::Always},
    {reply::MaintenanceNow, nullptr, Forward::Always},

    {reply::DataLoad, playerLoaded, Forward::Always},
    {10, clearUsedMercenaries, Forward::Never},
    {11, addUsedMercenaries, Forward::Never},
    {13, addFinishedTutorials, Forward::Never},
    {15, clearItems, Forward::Never},
    {16, addItems, Forward::Never},
    {18, clearMaps, Forward::Never},
    {19, addMaps, Forward::Never},
    {21, secretShopsClose, Forward::Never},
    {22, clearDailyQuests, Forward::Never},
    {23, addDailyQuests, Forward::Never},
    {25, clearMissions, Forward::Never},
    {26, addMissions, Forward::Never},
    {28, clearHeroes, Forward::Never},
    {29, addHeroes, Forward::Never},
    {reply::DataLoaded, nullptr, Forward::Always},

    {32, monthBegins, Forward::Never},
    {reply::DayBegan, dayBegins, Forward::Always},
    {34, weekBegins, Forward::Never},
};

}

std::span<const ReplyRow> signInReplies()
{
    // The table is a constant with static storage, so the span stays valid for the whole run.
    return kReplies;
}
