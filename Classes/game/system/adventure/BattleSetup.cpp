/*
 * Fills the record from which a battle starts, first the player's side and then the other. The
 * constructor writes the player's name and picture, join adds the heroes, and meetOpponent picks a
 * fill method by the kind of battle. Heroes must join before meetOpponent, because fillMap and
 * fillRaid copy the number of those who have joined. Battles against a team end in setEnemies,
 * while maps and raids name a map file instead. After a false from meetOpponent the record names
 * no opponent and must not start a battle.
 */
#include "game/system/adventure/BattleSetup.h"

#include "GameContext.h"
#include "data/MapInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "engine/storage/Settings.h"
#include "lua/BattleStart.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

GameContext& hub()
{
    return AbsLayer::hub();
}
// Dereferenced unchecked, so a player must exist before a BattleSetup is built.
const Player& me()
{
    return *AbsLayer::player();
}

// Guild "Owls" and name "Ana" give "[Owls] Ana". Without a guild the brackets hold the words for
// having none.
std::string withGuild(const std::string& guild, const std::string& name)
{
    return "[" + (guild.empty() ? ui::words("ui.profile.GuildNotJoin") : guild) + "] " + name;
}

std::string withServer(const std::string& server, const std::string& name)
{
    return "[" + server + " " + ui::words("ui.server") + "] " + name;
}

// The field may be full to its last byte with no closing zero, so the length is searched no
// further than its size.
template <std::size_t size>
std::string fieldText(const char (&field)[size])
{
    return {field, strnlen(field, size)};
}

_ENEMY_DROP_ITEM dropOf(const ST_EnemyDropItem& drop)
{
    _ENEMY_DROP_ITEM out;
    out.enemyId = drop.sourceId;
    // Cut to kDropItems, so that a larger count in the record can't lead the loop past that many
    // items.
    out.itemCount = std::min<std::uint8_t>(drop.count, kDropItems);
    for (std::size_t i = 0; i < out.itemCount; ++i)
        out.items[i] = {drop.items[i].itemId, drop.items[i].count};
    return out;
}

std::vector<_ENEMY_DROP_ITEM> dropsOf(std::span<const ST_EnemyDropItem> drops)
{
    std::vector<_ENEMY_DROP_ITEM> out(drops.size());
    std::transform(drops.begin(), drops.end(), out.begin(), dropOf);
    return out;
}

}

// --- The player's side

BattleSetup::BattleSetup(const TeamEntry& entry, TeamCaller* caller)
    : entry_(entry)
    , caller_(caller)
{
    // The entry is kept by reference and must outlive this object. The caller may be null, and
    // only fillOpponent looks at it.
    ST_GuildData guild;
    me().GetGuildMgr()->GetGuildData(me().guild.uniqueNumber, guild);
    data_.ucBattleType = static_cast<std::uint8_t>(entry.kind);
    data_.MyNickName = withGuild(fieldText(guild.name), fieldText(me().profile.nickName));
    data_.MyProfileImageUniqueNumber = me().profile.profileImage;
    data_.MyProfileFrameIndex = static_cast<std::uint8_t>(me().profile.frameIndex);
}

// Fills the places in the order of the calls. Once all are taken, further heroes are ignored and
// joined_ stays as it is.
void BattleSetup::join(const ST_Character& hero, const ST_CharacterBattleStatus& status)
{
    if (joined_ < data_.own.size())
        setCharacterBattleData(
            &data_.own[joined_++], &me().characters(), &hero, status.life, status.skillEnergy, status.remainingCount);
}

void BattleSetup::hire(int hero, std::int64_t owner)
{
    data_.siMercenaryCharacterUniqueNumber = hero;
    data_.sl64MercenaryPlayerUniqueNumber = owner;
}

// Guild drops are handed to the enemy of the first own drop: if that is 7, a guild drop listed for
// 3 becomes one of 7. Without own drops they keep their enemies.
void BattleSetup::drop(std::span<const ST_EnemyDropItem> own, std::span<const ST_EnemyDropItem> guilds)
{
    data_.drops = dropsOf(own);
    data_.guildDrops = dropsOf(guilds);
    if (!own.empty())
        for (_ENEMY_DROP_ITEM& drop : data_.guildDrops)
            drop.enemyId = own.front().sourceId;
}

void BattleSetup::tellEpisode()
{
    const ST_MapEpisodeInfo* episode = me().GetMapInfoMgr()->GetMapEpisodeInfoByMapID(entry_.mapId);
    data_.ucShowEpisode = episode && episode->ucEnterShow != 0;
}

// --- Whom they meet

bool BattleSetup::meetOpponent()
{
    // Taken out before the switch, because this opponent comes from the table of floors and not
    // from the way the battle is entered.
    if (entry_.kind == BATTLE_UNDERGROUND)
        return fillUnderground();
    switch (battleKind(entry_.kind).start) {
    case TeamStart::EnterMap:
        return fillMap();
    case TeamStart::EnterRaid:
        return fillRaid();
    case TeamStart::Rob:
        return fillForestEnemy();
    default:
        return fillOpponent();
    }
}

bool BattleSetup::fillMap()
{
    if (entry_.kind == BATTLE_MAP) {
        constexpr std::uint8_t never = 255;
        const ST_MapClear* clear = me().mapProgress().findMapClearInfo(entry_.mapId);
        // 255 marks a map that was never cleared, which keeps it apart from one cleared with 0
        // stars.
        data_.ucStarCount = clear ? clear->stars : never;
        data_.ucFirstTutorialMap = entry_.mapId == 1 && !clear;
    }
    data_.MapFileName = entry_.mapFile;
    data_.ucCharacterCount = static_cast<std::uint8_t>(joined_);
    data_.slMapUniqueNumber = entry_.mapId;
    if (entry_.mapId == 1 || entry_.mapId == 2)
        hub().ZYRPlayer_PACKET_DATA_TRACKING(entry_.mapId == 1 ? 30 : 39);
    return true;
}

bool BattleSetup::fillRaid()
{
    const CGuildMgr& guilds = *me().GetGuildMgr();
    const std::int64_t guild = me().guild.uniqueNumber;
    // A buff counts while its end lies after the present moment; one that ends at this very second
    // is over.
    for (int buff = 0; buff < kRaidBuffTypes; ++buff)
        data_.ownBuffs[static_cast<std::size_t>(buff)] =
            guilds.Get_Guild_Raid_Buff_EndDateTime(guild, entry_.place, buff) > Player::getCurrentTimeT();
    data_.MapFileName = entry_.mapFile;
    data_.ucCharacterCount = static_cast<std::uint8_t>(joined_);
    data_.slMapUniqueNumber = entry_.mapId;
    const CRaidMapInfo* map = me().GetMapInfoMgr()->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(entry_.place));
    // A place without a raid map still starts its battle, with the first enemy left as it was.
    if (!map)
        return true;
    const ST_GuildRaidStatus* status = guilds.Get_Guild_Raid_Status_BySpotID(guild, entry_.place);
    BattleEnterCharacterData& boss = data_.enemies[0];
    boss.slCharacterUniqueNumber = map->getBossEnemyCharacterID();
    // The boss enters with the life the guild has left it, but never more than the table grants:
    // 5000 in the table and 3200 in the status give 3200, a status of 9000 gives 5000, and no
    // status gives 5000.
    boss.CurLifeForce = status ? std::min(std::int64_t{map->getRaidBossLife()}, std::int64_t{status->bossLife})
                               : map->getRaidBossLife();
    return true;
}

bool BattleSetup::fillForestEnemy()
{
    const auto& searched = me().forest.searched;
    if (!searched)
        return false;
    const auto& enemy = searched->enemy;
    data_.EnemyNickName = withServer(fieldText(enemy.serverName), fieldText(enemy.player.nickName));
    // Replaces the guild name that the constructor wrote, so that both sides are shown with their
    // servers.
    data_.MyNickName = withServer(engine::settings().getText("strGameServerName"), fieldText(me().profile.nickName));
    Utils::share()->forestHasGold = enemy.gather.type == 1;
    setEnemies(enemy.player, enemy.gather.characters, searched->enemyStatuses);
    return true;
}

bool BattleSetup::fillUnderground()
{
    const CPVPUnderGroundInfoMgr& table = *me().GetPVPUnderGroundInfoMgr();
    // The next floor, but not past the last: with 50 floors, stage 4 leads to floor 5 and stage 50
    // to floor 50 again.
    const int floor = std::min(me().pvp.underGroundStage + 1, table.count());
    const auto team = me().PVPUnderGroundTeam(floor);
    if (team[0].id == 0)
        return false;
    // No real player stands behind this team, so only the picture is set, and it is that of the
    // first hero.
    ST_PlayerBasic keeper;
    keeper.profileImage = team[0].id;
    data_.EnemyNickName = ui::words("ui.pvp.under.enemyname", floor);
    setEnemies(keeper, team, TeamOpponent::unhurt());
    return true;
}

bool BattleSetup::fillOpponent()
{
    auto opponent = caller_ ? caller_->teamOpponent() : std::nullopt;
    if (!opponent)
        return false;
    data_.EnemyNickName = withGuild(opponent->guild, fieldText(opponent->player.nickName));
    if (entry_.kind == BATTLE_TOWER) {
        // The caller can't be null here, since an opponent was got from it above.
        Utils::share()->towerLevel = caller_->towerDifficulty();
        for (ST_CharacterBattleStatus& status : opponent->statuses)
            status.remainingCount = -1;
    }
    setEnemies(opponent->player, opponent->heroes, opponent->statuses);

    const int league = battleKind(entry_.kind).league;
    const std::int64_t number = opponent->player.uniqueNumber;
    if (league != 0)
        hub().setPVPTargetPlayerUnique(number);
    // The target's number is kept for every league but 0, its rank for leagues 1 and 2 alone.
    if (league == 1 || league == 2)
        hub().setPVPTargetPlayerRank(opponent->rank);
    const std::int64_t self = me().profile.uniqueNumber;
    // Keeps the time of the last practice against this player under both numbers, as in
    // "12.practicePVP.34". Practice against oneself leaves no entry.
    if (entry_.kind == BATTLE_PRACTICE && number != self)
        engine::settings().setInt(
            text::format("%lld.practicePVP.%lld", self, number), static_cast<int>(Player::getCurrentTimeT()));
    return true;
}

// Closes gaps among the enemies, but reads each status at the hero's old index: ids 5, 0, 9 put 5
// in place 0 with status 0, and 9 in place 1 with status 2. The statuses must therefore reach as
// far as the heroes do.
void BattleSetup::setEnemies(const ST_PlayerBasic& enemy, std::span<const ST_Character> heroes,
    std::span<const ST_CharacterBattleStatus> statuses)
{
    data_.EnemyProfileFrameIndex = enemy.frameIndex;
    data_.EnemyProfileImageUniqueNumber = enemy.profileImage;
    data_.EnemyPlayerUniqueNumber = enemy.uniqueNumber;
    std::size_t place = 0;
    for (std::size_t i = 0; i < heroes.size(); ++i)
        if (heroes[i].id > 0)
            setCharacterBattleData(&data_.enemies[place++], &me().characters(), &heroes[i], statuses[i].life,
                statuses[i].skillEnergy, statuses[i].remainingCount);
}
