/*
 * Keeps the players' saves and what they share, and turns all of it into bytes and back. Saves are
 * keyed by player number; new ones and read ones both pass through bind(), so that their players
 * point at this world's managers. Questions about a player are answered from the strangers or from
 * the saves. state() and restore() run the same describe(), with a writer or a reader, so the
 * order of its steps is the format of the state. catchUp() moves one save on to the current game
 * day and queues pushes for its player.
 */
#include "World.h"

#include "Beginnings.h"
#include "Guilds.h"
#include "Offers.h"
#include "SaveFile.h"
#include "Wars.h"
#include "player/GameDay.h"

#include <numeric>

namespace server {
namespace {

constexpr std::int64_t kDataVersion = 17090600;
constexpr std::int32_t kStateVersion = 7; // a field that is new in a version: if (file.has(version)) ...
constexpr std::int32_t kOldestVersion = 4; // that can still be read
// Keeps the numbers of neighbouring accounts apart: account 7 gets player 701, account 8 gets 801.
// Another value here would change the numbers that create() hands out.
constexpr std::int64_t kPlayersPerAccount = 100;
constexpr std::int16_t kServerNumber = 1;
constexpr std::int64_t kMostGuilds = 100000; // a higher number is damage, and going through the guilds wouldn't end

}

World::World(Beginning beginning)
    : beginning_(beginning)
{
    guilds.Create();
    fillOffers(*this);
    lastGuild = kFirstOwnGuild;
    fillGuilds(*this);
    // Both ladders begin as the numbers 1 to Strangers::kCount in rising order. The best stands
    // first, so number 1 leads at the start.
    for (auto& ladder : ladders) {
        ladder.resize(Strangers::kCount);
        std::iota(ladder.begin(), ladder.end(), 1);
    }
}

// Hands out addresses of this world's own members. A save that is created or read needs this
// before its player can use the managers.
void World::bind(Save& save)
{
    save.player.SetDataVersion(kDataVersion);
    save.player.setGuildMgr(&guilds);
    save.player.setEventMgr(&events);
    save.player.setGachaInfoMgr(&gacha);
}

Save& World::create(std::int64_t account, const std::string& nickName)
{
    // The number follows from the account, so that clients may keep it when the state file is changed for another.
    const std::int64_t number = account * kPlayersPerAccount + 1;
    // Makes the entry, or takes the present one if the account has it already, which would then be
    // named and equipped again. Callers look for a save first, as findOnArrival() does.
    Save& save = saves_[number];
    save.account = account;
    save.day = gameDayStart(Player::getCurrentTimeT());
    bind(save);
    save.player.profile.uniqueNumber = number;
    save.player.SetNickName(nickName.empty() ? "GUEST" : nickName.c_str());
    beginning_ == Beginning::Veteran ? equipVeteran(save) : equipNewcomer(save);
    return save;
}

Save* World::find(std::int64_t player)
{
    const auto found = saves_.find(player);
    return found == saves_.end() ? nullptr : &found->second;
}

// Goes through the saves in the order of their numbers, so the lowest number wins if an account
// has several players.
Save* World::findByAccount(std::int64_t account)
{
    const auto found =
        std::find_if(saves_.begin(), saves_.end(), [&](const auto& entry) { return entry.second.account == account; });
    return found == saves_.end() ? nullptr : &found->second;
}

// The condition groups as (save or newcomer): an existing save is returned, a newcomer without one
// gets null, and a veteran without one is created under the name GUEST.
Save* World::findOnArrival(std::int64_t account)
{
    Save* save = findByAccount(account);
    return save || beginning_ == Beginning::Newcomer ? save : &create(account, "");
}

std::vector<PlayerEntry> World::playersOf(std::int64_t account) const
{
    std::vector<PlayerEntry> players;
    for (const auto& [number, save] : saves_)
        if (save.account == account)
            players.push_back({kServerNumber, number, save.player.profile.nickName,
                static_cast<std::int16_t>(save.player.purse.level)});
    return players;
}

ST_PlayerBasic World::basicOf(std::int64_t player)
{
    if (Strangers::isStranger(player))
        return strangers.get(player).basic;
    const Save* save = find(player);
    return save ? save->player.GetPlayerBasic() : ST_PlayerBasic{};
}

std::array<ST_Character, kDeckSize> World::teamOf(std::int64_t player)
{
    if (Strangers::isStranger(player))
        return strangers.get(player).heroes;
    std::array<ST_Character, kDeckSize> team;
    if (const Save* save = find(player)) {
        // This is a copy, so sorting leaves the player's own order alone. Heroes of equal level
        // keep their order from heroesOf(), and places beyond the number of heroes stay as
        // default-made ones.
        std::vector<ST_Character> heroes = heroesOf(save->player);
        std::stable_sort(heroes.begin(), heroes.end(),
            [](const ST_Character& a, const ST_Character& b) { return a.level > b.level; });
        std::copy_n(heroes.begin(), std::min(heroes.size(), team.size()), team.begin());
    }
    return team;
}

int World::powerOf(std::int64_t player)
{
    if (Strangers::isStranger(player))
        return strangers.get(player).power;
    const Save* save = find(player);
    return save ? save->player.GetTeamBattlePower() : 0;
}

// A number that belongs to nobody leads to guild 0. When the manager doesn't find the guild, the
// name is empty.
std::string World::guildNameOf(std::int64_t player)
{
    const Save* save = find(player);
    const std::int64_t id = Strangers::isStranger(player) ? guildOfStranger(*this, player)
        : save                                            ? save->player.guild.uniqueNumber
                                                          : 0;
    ST_GuildData guild;
    return guilds.GetGuildData(id, guild) ? guild.name : "";
}

// Saves come before strangers, so a player who bears a stranger's name is the one found.
std::int64_t World::findByName(const std::string& nickName)
{
    for (const auto& [number, save] : saves_)
        if (nickName == save.player.profile.nickName)
            return number;
    return strangers.findByName(nickName);
}

void World::forgetNow()
{
    // The number is set back to 0 while erasing. A further call then erases nothing, because
    // create() gives numbers of the form account * 100 + 1, which can't be 0.
    saves_.erase(std::exchange(leaving_, 0));
}

void World::push(std::int64_t player, std::uint16_t id, PacketWriter payload)
{
    pushes.push_back({player, id, std::move(payload)});
}

// However many days have passed, each schedule runs at most once per call: after three weeks away
// there is one daily and one weekly run.
void World::catchUp(Save& save)
{
    const std::time_t now = Player::getCurrentTimeT();
    // Stands before the early return, so the guild learns of the visit even when the game day is
    // still the same.
    if (CGuildCommon* guild = guilds.FindGuild(save.player.guild.uniqueNumber))
        guild->Guild_Member_Seen(save.player.GetPlayerBasic(), now);
    const std::time_t today = gameDayStart(now);
    if (save.day >= today)
        return;
    const std::int64_t player = save.player.profile.uniqueNumber;
    const std::tm before = serverWallClock(save.day);
    const std::tm after = serverWallClock(today);
    // Day 0 of Unix time was a Thursday, so adding 3 puts the step on Mondays: day 3, a Sunday,
    // gives 6 / 7 = 0, and day 4 gives 7 / 7 = 1.
    const auto week = [](std::time_t day) { return (day / kDaySeconds + 3) / 7; }; // Mondays begin one
    save.player.SCHEDULE_EACH_05_AM_A_DAY();
    push(player, 33, PacketWriter().zeros(12));
    if (week(save.day) != week(today)) {
        save.player.SCHEDULE_EACH_MONDAY_05_AM_A_WEEK();
        push(player, 34);
    }
    // The year counts too: from one May to the next the month is the same, yet months have begun.
    if (before.tm_mon != after.tm_mon || before.tm_year != after.tm_year) {
        save.player.SCHEDULE_EACH_1DAY_05_AM_A_MONTH();
        push(player, 32);
    }
    save.player.UpdateDailyBonus();
    // The guild is a local copy, so the changes need writing back. This runs for each member whose
    // day turns; max() keeps a stamina above 1 from being lowered by it.
    if (ST_GuildData guild; guilds.GetGuildData(save.player.guild.uniqueNumber, guild)) {
        guild.warStamina = std::max<std::uint8_t>(guild.warStamina, 1);
        guild.warStaminaPurchases = 0;
        guilds.Guild_Data_Register_OR_Update(guild.uniqueNumber, guild);
    }
    // Comes last, because the comparison of the weeks above still needs the old day.
    save.day = today;
}

// A step that is added or moved here changes writing and reading together. Code under File::kReads
// is compiled for the reader alone and rebuilds what the plain values can't hold.
template <class File>
void World::describe(File& file)
{
    for (auto& ladder : ladders)
        file.list(ladder);
    file.entries(saves_, [&](File& part, Save& save) {
        if constexpr (File::kReads)
            bind(save);
        describeSave(part, save);
    });
    std::map<std::int64_t, GuildRecord> records;
    forEachGuild(
        *this, [&](const CGuildCommon& guild) { records[guild.GetGuildUniqueNumber()] = recordOf(*this, guild); });
    file.value(lastGuild);
    file.entries(records, [](File& part, GuildRecord& record) { record.describe(part); });
    if constexpr (File::kReads)
        for (const auto& [id, record] : records)
            restoreGuild(*this, record);
    // Needs the saves and the guilds, so it runs after both are read. Saves whose castle isn't
    // below kWarCastles are passed over.
    if constexpr (File::kReads)
        for (auto& [number, save] : saves_)
            if (save.castle < kWarCastles)
                guilds.Register_GuildWar_DefensePlayer_Deck_Setting(save.player, save.castle, save.castleDeck);
    file.value(lastWar);
    file.list(finishedWars);
    file.entries(warScores, [](File& part, auto& scores) { part.list(scores); });
    auto running = recordsOfWars(*this);
    file.entries(running, [](File& part, WarRecord& record) { record.describe(part); });
    if constexpr (File::kReads)
        restoreWars(*this, running);
    // A state of version 4 ends before this value, and lastTreasure then stays as it was.
    if (file.has(5))
        file.value(lastTreasure);
}

std::string World::state()
{
    StateWriter file;
    file.value(kStateVersion);
    describe(file);
    return file.bytes();
}

// The version stands in front of everything else, because describe() needs it for file.has(). An
// unknown version is refused before anything is read. After any other refusal the world may
// already be partly overwritten, so a caller can't go on with it.
bool World::restore(const std::string& state)
{
    StateReader file(state);
    std::int32_t version = 0;
    file.value(version);
    file.setVersion(version);
    const bool isKnown = version >= kOldestVersion && version <= kStateVersion;
    if (isKnown)
        describe(file);
    return isKnown && file.isWhole() && lastGuild >= kFirstOwnGuild && lastGuild <= kMostGuilds;
}

}
