#include "World.h"

#include "Beginnings.h"
#include "Offers.h"
#include "SaveFile.h"
#include "player/GameDay.h"

namespace server {
namespace {

constexpr std::int64_t kDataVersion = 17090600;
constexpr std::int32_t kStateVersion = 1;
constexpr std::int64_t kPlayersPerAccount = 100;
constexpr std::int16_t kServerNumber = 1;

}

World::World(Beginning beginning)
    : beginning_(beginning)
{
    guilds.Create();
    fillOffers(*this);
}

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

Save* World::findByAccount(std::int64_t account)
{
    const auto found =
        std::find_if(saves_.begin(), saves_.end(), [&](const auto& entry) { return entry.second.account == account; });
    return found == saves_.end() ? nullptr : &found->second;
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

void World::push(std::int64_t player, std::uint16_t id, PacketWriter payload)
{
    pushes.push_back({player, id, std::move(payload)});
}

void World::catchUp(Save& save)
{
    const std::time_t now = Player::getCurrentTimeT();
    const std::time_t today = gameDayStart(now);
    if (save.day >= today)
        return;
    const std::int64_t player = save.player.profile.uniqueNumber;
    const std::tm before = serverWallClock(save.day);
    const std::tm after = serverWallClock(today);
    const auto week = [](std::time_t day) { return (day / kDaySeconds + 3) / 7; }; // Mondays begin one
    save.player.SCHEDULE_EACH_05_AM_A_DAY();
    push(player, 33, PacketWriter().zeros(12));
    if (week(save.day) != week(today)) {
        save.player.SCHEDULE_EACH_MONDAY_05_AM_A_WEEK();
        push(player, 34);
    }
    if (before.tm_mon != after.tm_mon || before.tm_year != after.tm_year) {
        save.player.SCHEDULE_EACH_1DAY_05_AM_A_MONTH();
        push(player, 32);
    }
    save.player.UpdateDailyBonus();
    save.day = today;
}

template <class File>
void World::describe(File& file)
{
    file.entries(saves_, [this](File& part, Save& save) {
        if constexpr (File::kReads)
            bind(save);
        describeSave(part, save);
    });
}

std::string World::state()
{
    StateWriter file;
    file.value(kStateVersion);
    describe(file);
    return file.bytes();
}

bool World::restore(const std::string& state)
{
    StateReader file(state);
    std::int32_t version = 0;
    file.value(version);
    if (version == kStateVersion)
        describe(file);
    const bool isSound = version == kStateVersion && file.isWhole();
    if (!isSound)
        saves_.clear();
    return isSound;
}

}
