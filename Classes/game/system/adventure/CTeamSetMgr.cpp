/*
 * Keeps a team for each kind of battle in the settings, under names built from the current
 * player's number and the key of the kind. Players on one device thus keep their teams apart, and
 * kinds with the same key share a team. A kind without a key loads as an empty team and is not
 * saved.
 */
#include "game/system/adventure/CTeamSetMgr.h"

#include "engine/storage/Settings.h"
#include "lib/TextFormat.h"
#include "net/RequestBuilder.h"

namespace {

std::string settingOf(const char* format, const std::string& key)
{
    return text::format(format, PlayerIdentity::current().unique, key);
}

// Player 12 with key "TeamSetPVP" and slot 0 gives "unique.12.TeamSetPVP.0".
std::string slotSetting(const std::string& key, std::size_t slot)
{
    return text::format("unique.%lld.%s.%d", PlayerIdentity::current().unique, key, static_cast<int>(slot));
}

constexpr const char* kMercenary = "unique_mercenary_character.%lld.%s";
constexpr const char* kOwner = "unique_mercenary_player.%lld.%s";

}

// The index is the kind of battle, so a new entry in the middle shifts all later kinds. A changed
// key leaves the teams saved under the old one unread.
const std::array<std::string, 23> CTeamSetMgr::s_strKey = {
    "MapEnterCharacterLayer", // story maps
    "TeamSetPVP",
    "TeamSetPVPDefence",
    "TeamSetSpecial_lab",
    "TeamSetSpecial_storage",
    "TeamSetSpecial_sword",
    "TeamSetSpecial_magic",
    "TeamSetSpecial_girl",
    "TeamTower",
    "TeamForest_gather", // the gathering team and its change are the same
    "TeamForest_gather",
    "TeamForest_rob",
    "episode",
    "TeamProve",
    "TeamPractice",
    "TeamFood",
    "TeamGuildRaid",
    "TeamPvpUnderGround",
    "TagPVP",
    "TagPVPDefence",
    "PVPSpecial",
    "PVPSpecialDefense",
    "", // guild war
};

std::string CTeamSetMgr::key(int battleKind)
{
    const bool isKind = battleKind >= 0 && battleKind < static_cast<int>(s_strKey.size());
    return isKind ? s_strKey[static_cast<std::size_t>(battleKind)] : std::string();
}

SavedTeam CTeamSetMgr::load(int battleKind)
{
    SavedTeam team;
    const std::string name = key(battleKind);
    if (name.empty())
        return team;
    const auto& settings = engine::settings();
    for (std::size_t slot = 0; slot < team.heroes.size(); ++slot)
        team.heroes[slot] = settings.getInt(slotSetting(name, slot), 0);
    team.mercenary = settings.getInt(settingOf(kMercenary, name), 0);
    team.mercenaryOwner = settings.getInt(settingOf(kOwner, name), 0);
    return team;
}

void CTeamSetMgr::save(int battleKind, const HeroIds& heroes, std::int32_t mercenary, std::int64_t mercenaryOwner)
{
    const std::string name = key(battleKind);
    if (name.empty())
        return;
    auto& settings = engine::settings();
    // Empty slots are written too, or heroes of the former team would stay; clear relies on this.
    for (std::size_t slot = 0; slot < heroes.size(); ++slot)
        settings.setInt(slotSetting(name, slot), heroes[slot]);
    settings.setInt(settingOf(kMercenary, name), mercenary);
    // Keeps the low 32 bits, so 4294967303 becomes 7; isOwner cuts its number the same way before
    // comparing.
    settings.setInt(settingOf(kOwner, name), static_cast<std::int32_t>(mercenaryOwner));
}
