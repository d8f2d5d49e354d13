/*
 * Reports to the server how battles ended. ZYRPlayer_PACKET_REQ_BATTLECLEAR moves to the result
 * scene, finds the battle's kind in kEndings and hands the outcome on to a sender, which lays ids,
 * life and energy at fixed offsets. Battle keys, the map being tried and the last result live in
 * NS_GAME_CTX variables, some of which are overwritten before it is clear whether a request can go
 * out. The last part checks for news since the player's last look, whose time is kept in the
 * settings.
 */
#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "manager/SoundManager.h"
#include "net/BattleEnterData.h"
#include "net/RequestBuilder.h"
#include "net/ScreenServices.h"
#include "net/Screens.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

#include <limits>

using namespace NS_GAME_CTX;

namespace {

constexpr std::size_t kProofWidth = 7;
constexpr int kMaxEnergy = 1000;

GameContext& hub()
{
    return *GameContext::getCtx();
}

std::int32_t elapsedSeconds()
{
    const Player* player = hub().GetPlayer();
    return player ? static_cast<std::int32_t>(Player::getCurrentTimeT() - player->getMapEnterTimeT()) : 0;
}

// The key that the enter reply gave goes back hidden behind the player's own numbers.
std::int64_t returnedBattleKey()
{
    // XOR undoes itself: key 12 and player 10 give 6, and 6 ^ 10 is 12 again. Without an identity
    // the key goes back as it is.
    return sl64BattleClearKey ^ PlayerIdentity::current().unique;
}

std::int64_t returnedPvpKey()
{
    const PlayerIdentity identity = PlayerIdentity::current();
    const Player* player = hub().GetPlayer();
    return (player ? player->pvp.battleKey : 0) ^ identity.gameKey ^ identity.unique;
}

// --- What is left of the heroes

std::int32_t toLife(double life)
{
    // Casting a double outside the range of an int32 is undefined, so it is clamped first: 3e9
    // becomes 2147483647.
    constexpr double most = std::numeric_limits<std::int32_t>::max();
    return static_cast<std::int32_t>(std::clamp(life, -most, most));
}

ST_CharacterBattleStatus statusOf(const BattleEnterCharacterData& hero)
{
    return {toLife(static_cast<double>(hero.CurLifeForce)), toLife(hero.rlSkillEnegy), hero.ssSkillRemainCount};
}

// Who survives a floor of the tower recovers a little.
ST_CharacterBattleStatus recoveredStatusOf(const BattleEnterCharacterData& hero)
{
    ST_CharacterBattleStatus status = statusOf(hero);
    // A fallen hero recovers nothing and loses the energy he had; his life stays as it was, even
    // below 0.
    if (status.life <= 0) {
        status.skillEnergy = 0;
        return status;
    }
    const double life = static_cast<double>(hero.CurLifeForce) + hero.rlLifeForceAfterBattle;
    // The larger of rlLifeForce and wholeLife caps the sum: 900 left plus 200, with a cap of 1000,
    // gives 1000.
    status.life = toLife(std::min<double>(std::max(hero.rlLifeForce, hero.wholeLife), life));
    status.skillEnergy = std::min(kMaxEnergy, toLife(hero.rlSkillEnegy + hero.rlEnergyAfterBattle));
    return status;
}

HeroIds idsOf(const BattleEnterData::Team& team)
{
    // A hero keeps his place in the team; an empty place holds 0, and a negative number becomes 0
    // too.
    HeroIds ids{};
    std::transform(team.begin(), team.end(), ids.begin(),
        [](const BattleEnterCharacterData& hero) { return std::max(hero.slCharacterUniqueNumber, 0); });
    return ids;
}

RequestsBattle::HeroEntries entriesOf(const BattleEnterData::Team& team)
{
    // Empty places stay zeroed, so an entry's index is still the hero's place.
    RequestsBattle::HeroEntries entries{};
    for (std::size_t i = 0; i < team.size(); ++i)
        if (team[i].slCharacterUniqueNumber > 0)
            entries[i] = {team[i].slCharacterUniqueNumber, statusOf(team[i])};
    return entries;
}

RequestsBattle::Statuses statusesOf(const BattleEnterData::Team& team)
{
    RequestsBattle::Statuses statuses{};
    std::transform(team.begin(), team.end(), statuses.begin(), statusOf);
    return statuses;
}

TowerBattleResult towerResult(const BattleEnterData& battle, bool isWin)
{
    TowerBattleResult result;
    result.isWin = isWin;
    const HeroIds own = idsOf(battle.own);
    const HeroIds enemies = idsOf(battle.enemies);
    for (std::size_t i = 0; i < own.size(); ++i) {
        result.ownIds[i] = own[i];
        result.enemyIds[i] = enemies[i];
        if (own[i] > 0)
            result.own[i] = recoveredStatusOf(battle.own[i]);
        if (enemies[i] > 0)
            result.enemies[i] = statusOf(battle.enemies[i]);
        // The check for more than 0 keeps an empty place from passing for the mercenary when that
        // number is 0 as well.
        if (own[i] > 0 && own[i] == battle.siMercenaryCharacterUniqueNumber)
            result.mercenarySlot = static_cast<std::uint8_t>(i);
    }
    result.mercenaryOwner = battle.sl64MercenaryPlayerUniqueNumber;
    return result;
}

// --- By kind of battle

struct Outcome {
    // Refers to the caller's battle and proof, so an Outcome must not outlive the call it is made
    // for.
    const BattleEnterData& battle;
    bool isWin;
    std::uint8_t stars;
    std::int16_t value;
    std::int64_t bossLife;
    const std::string& proof;
};

void mapEnded(const Outcome& o)
{
    // Map 0 means the one already noted in slTryingMapUnique.
    hub().ZYRPlayer_PACKET_REQ_MAP_CLEAR(o.isWin, o.stars, 0, 0, 0, 0);
}

void provingGroundEnded(const Outcome& o)
{
    // Here a lost battle isn't reported at all; in other regions it goes out as a map result
    // without a win, and no record follows.
    if (!o.isWin && hub().getRegionString() == "ko")
        return;
    mapEnded(o);
    if (o.isWin)
        hub().ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_SET(
            hub().getProveBossCharUnique(), hub().getProveMapDifficulty(), o.value);
}

void guildWarEnded(const Outcome& o)
{
    // Set before the war is looked up, so it holds the result even if the war is over.
    isPVPWin = o.isWin;
    const CGuildMgr* guilds = hub().GetGuildMgr();
    if (!guilds || !guilds->GetGuildWarCommon(hub().GetGuildWarKey())) {
        // The war is over: the screen hears what the server would have said.
        constexpr std::uint16_t attackEndReply = 321;
        return screens().updataData({attackEndReply, PacketWriter().i32(-1)});
    }
    RequestsBattle::HeroEntries own = entriesOf(o.battle.own);
    for (auto& hero : own)
        if (hero.status.life < 0)
            hero.status.skillEnergy = 0;
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_END(
        o.isWin, ucGuildWarCastleIndex, o.battle.EnemyPlayerUniqueNumber, entriesOf(o.battle.enemies), own);
}

// Kinds without a row send nothing. The lambdas capture nothing, which lets them stand as plain
// function pointers.
constexpr struct {
    std::uint8_t kind;
    void (*ended)(const Outcome&);
} kEndings[] = {
    {0, mapEnded},
    {3, mapEnded}, // special maps
    {4, mapEnded},
    {5, mapEnded},
    {6, mapEnded},
    {7, mapEnded},
    {1, [](const Outcome& o) { hub().ZYRPlayer_PACKET_REQ_PVP12_ATTACK_END(1, o.isWin, o.proof); }},
    {18, [](const Outcome& o) { hub().ZYRPlayer_PACKET_REQ_PVP12_ATTACK_END(2, o.isWin, o.proof); }},
    {20, [](const Outcome& o) { hub().ZYRPlayer_PACKET_REQ_PVP3_ATTACK_END(o.isWin, o.proof); }},
    {8, [](const Outcome& o) { hub().ZYRPlayer_PACKET_REQ_TRIALSTOWER_ATTACK_RESULT(towerResult(o.battle, o.isWin)); }},
    {11,
        [](const Outcome& o) {
            hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_RESULT(
                o.isWin, entriesOf(o.battle.own), statusesOf(o.battle.enemies));
        }},
    {13, provingGroundEnded},
    {16,
        [](const Outcome& o) {
            hub().ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_END(
                static_cast<std::uint8_t>(slTryingMapUnique), o.bossLife, o.proof);
        }},
    {17, [](const Outcome& o) { hub().ZYRPlayer_PACKET_REQ_PVP_UNDERGROUND_RESULT(o.isWin, idsOf(o.battle.own)); }},
    {22, guildWarEnded},
};

}

void RequestsBattle::ZYRPlayer_PACKET_REQ_BATTLECLEAR(const BattleEnterData* battle, bool win, std::uint8_t stars,
    std::int16_t value, std::int64_t bossLife, const std::string& proof)
{
    if (!battle)
        return;
    sounds().applySettings();
    screens().moveResultScene(battle->ucBattleType, win, stars);
    // The loop doesn't stop at a match, so a kind entered twice in the table would be reported
    // twice.
    for (const auto& ending : kEndings)
        if (ending.kind == battle->ucBattleType)
            ending.ended({*battle, win, stars, value, bossLife, proof});
}

// --- Maps

void RequestsBattle::ZYRPlayer_PACKET_REQ_MAP_CLEAR(
    bool win, std::uint8_t stars, int buy, int tickets, int map, std::uint8_t value)
{
    if (map > 0)
        slTryingMapUnique = map;
    // These are overwritten even when no map is noted and nothing is sent; a loss counts no stars.
    isWin = win;
    nCntSendMapClearStar = win ? stars : 0;
    buyTicketMapClear = buy;
    cntTicketMapClear = tickets;
    if (slTryingMapUnique < 1)
        return;
    Request(request::ClearMap, 41, Rule::Plain)
        .i32(16, slTryingMapUnique)
        .i64(20, returnedBattleKey())
        .u8(28, win)
        .u8(29, stars)
        .u8(30, static_cast<std::uint8_t>(buy))
        .u8(31, static_cast<std::uint8_t>(tickets))
        .u8(32, value)
        .i32(33, elapsedSeconds())
        .send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_SET(int boss, std::int16_t index, std::int16_t value)
{
    // An index outside 0 to 5 or a negative boss neither changes the local record nor sends one.
    if (boss < 0 || index < 0 || index > 5)
        return;
    screenServices().setProveMapData(boss, index, value);
    Request(request::KeepProveRecord, 28, Rule::Plain).i32(16, boss).i16(20, index).i16(22, value).send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_END(
    std::uint8_t map, std::int64_t bossLife, const std::string& proof)
{
    sl64SendGuildRaidBossCurrentLife = bossLife;
    // The key is checked in the form it is sent in, after the XOR, and must be above 0.
    const std::int64_t key = returnedBattleKey();
    Request(request::EndRaid, 48, Rule::Zeros, map != 0 && key > 0 && bossLife >= 0 && !proof.empty())
        .u8(16, map)
        .i64(17, key)
        .i64(25, bossLife)
        .i32(33, elapsedSeconds())
        .text(37, kProofWidth, proof.c_str())
        .send();
}

// --- Tower, forest, war: heroes go on with what they have left

void RequestsBattle::ZYRPlayer_PACKET_REQ_TRIALSTOWER_ATTACK_RESULT(const TowerBattleResult& result)
{
    constexpr std::size_t statusSize = sizeof(ST_CharacterBattleStatus);
    screenServices().setBattleResInfo(result);
    Request request(request::EndTowerBattle, 171, Rule::IfKnown);
    const int floor = screenServices().getCurFloor();
    // With a floor out of range both floor and win stay unwritten, while the heroes still go out.
    if (floor >= 0 && floor < kTowerFloors)
        request.u8(16, static_cast<std::uint8_t>(floor)).u8(17, result.isWin);
    // Ids take 4 bytes and statuses 10, so the own hero at index 2 has his id at 26 and his status
    // at 58. The mercenary's owner and slot are written along with an own hero; without one they
    // stay unwritten.
    for (std::size_t i = 0; i < kDeckSize; ++i) {
        if (result.ownIds[i] > 0)
            request.i32(18 + 4 * i, result.ownIds[i])
                .put(38 + statusSize * i, result.own[i])
                .i64(158, result.mercenaryOwner)
                .u8(166, result.mercenarySlot);
        if (result.enemyIds[i] > 0)
            request.i32(88 + 4 * i, result.enemyIds[i]).put(108 + statusSize * i, result.enemies[i]);
    }
    request.send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_RESULT(
    bool win, const HeroEntries& own, const Statuses& enemies)
{
    Request request(request::EndRobbery, 161, Rule::IfKnown);
    request.u8(27, win).put(107, enemies);
    // An entry is an id and a status, 14 bytes, so index 2 lies at 28 + 28 = 56. Five entries end
    // at 98, where the mercenary's owner stands.
    for (std::size_t i = 0; i < own.size(); ++i)
        if (own[i].characterId > 0)
            request.put(28 + sizeof own[i] * i, own[i]);

    const Player* player = hub().GetPlayer();
    // Without an attackable enemy from the search, 16 to 26 and the mercenary's fields stay
    // unwritten, but the win and the heroes go out.
    if (player && player->forest.searched) {
        const auto& enemy = player->forest.searched->enemy;
        const std::int64_t owner = sl64GuildMercenaryCharacter_PlayerUniqueNumber;
        if (enemy.isAttackable() && owner >= 0)
            request.i16(16, enemy.serverNumber)
                .i64(18, enemy.player.uniqueNumber)
                .u8(26, enemy.gather.slot)
                .i64(98, owner)
                .u8(106, ucGuildMercenarayCharacterDeckIndex);
    }
    request.send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_END(
    bool win, std::uint8_t castle, std::int64_t enemyPlayer, const HeroEntries& enemies, const HeroEntries& own)
{
    // The war key takes 16 to 31, and the player's number goes a second time at 42. Five entries
    // of 14 bytes fill 50 to 119 and 120 to 189, which makes 194 with the header. A castle out of
    // range blanks it all.
    Request(request::EndWarAttack, 194, Rule::Zeros, castle < kWarCastles)
        .put(16, hub().GetGuildWarKey())
        .u8(32, win)
        .u8(33, castle)
        .i64(34, enemyPlayer)
        .i64(42, PlayerIdentity::current().unique)
        .put(50, enemies)
        .put(120, own)
        .send();
}

// --- Leagues

void RequestsBattle::ZYRPlayer_PACKET_REQ_PVP12_ATTACK_END(std::uint8_t league, bool win, const std::string& proof)
{
    // Set even when the checks below blank the request.
    isPVPWin = win;
    const bool isLeague = league >= 1 && league <= 4;
    Request(request::EndLeagueAttack, 61, Rule::Zeros, isLeague && !proof.empty() && sl64PVP1LogUniqueNumber > 0)
        .u8(16, league)
        .u8(17, win)
        .i64(18, returnedPvpKey())
        .i64(26, hub().getPVPTargetPlayerUnique())
        .i32(34, hub().getPVPTargetPlayerRank())
        .i64(38, sl64PVP1LogUniqueNumber)
        .i32(46, elapsedSeconds())
        .text(50, kProofWidth, proof.c_str())
        .send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_PVP3_ATTACK_END(bool win, const std::string& proof)
{
    isPVPWin = win;
    Request(request::EndSpecialAttack, 52, Rule::Zeros, !proof.empty() && sl64PVP1LogUniqueNumber > 0)
        .u8(16, win)
        .i64(17, returnedPvpKey())
        .i64(25, hub().getPVPTargetPlayerUnique())
        .i64(33, sl64PVP1LogUniqueNumber)
        .text(41, kProofWidth, proof.c_str())
        .send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_PVP_UNDERGROUND_RESULT(bool win, const HeroIds& heroes)
{
    const Player* player = hub().GetPlayer();
    // Only wins are reported; after a loss slCharIdList keeps its earlier value too.
    if (!win || !player)
        return;
    slCharIdList = heroes;
    // The stage lies between the two identity numbers: unique at 0, stage at 8, key at 10, heroes
    // from 18. A player with underGroundStage 4 sends 5.
    Request(request::EndUndergroundBattle, 42, Rule::Plain)
        .identityAt(0, 10)
        .i16(8, static_cast<std::int16_t>(player->pvp.underGroundStage + 1))
        .put(18, heroes)
        .send();
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_DATASET_PVPBATTLE_RESULTDATA(const BattleEnterData* battle, bool win)
{
    enum Result : std::uint8_t { Lost, Won, Undecided };
    constexpr std::size_t entrySize = 6;
    if (!battle)
        return;
    const auto isAlive = [](const auto& hero) { return hero.slCharacterUniqueNumber > 0 && hero.CurLifeForce > 0; };
    // A battle not won with own heroes still standing is undecided for both sides; with none left,
    // the own side lost and the enemies won.
    const bool anyLeft = std::any_of(battle->own.begin(), battle->own.end(), isAlive);
    const Result own = win ? Won : anyLeft ? Undecided : Lost;
    const Result enemies = win ? Lost : anyLeft ? Undecided : Won;

    Request request(request::ReportLeagueBattle, 80, Rule::IfKnown);
    std::size_t offset = 16;
    const auto write = [&](const BattleEnterData::Team& team, Result result) {
        for (const BattleEnterCharacterData& hero : team) {
            // Empty places leave no gap: after three own heroes the enemies start at 16 + 18 = 34.
            // Ten entries fill the length, 4 + 16 + 60 = 80.
            if (hero.slCharacterUniqueNumber <= 0)
                continue;
            request.i32(offset, hero.slCharacterUniqueNumber).u8(offset + 4, result).u8(offset + 5, isAlive(hero));
            offset += entrySize;
        }
    };
    write(battle->own, own);
    write(battle->enemies, enemies);
    request.send();
}

// --- Red dots and tracking

namespace {

constexpr std::uint8_t kStatusKinds = 12;
constexpr std::uint8_t kEventsKind = 12; // known here; the others only the server knows

std::string lastLookKey(int kind)
{
    // The number in the key keeps the looks of several players on one device apart.
    return "unique." + std::to_string(PlayerIdentity::current().unique) + ".ms.change.check." + std::to_string(kind);
}

void askForChange(std::uint8_t kind, std::int32_t since)
{
    Request(request::CountNews, 25, Rule::Zeros).u8(16, kind).i32(17, since).send();
}

bool hasNewEvent(std::int32_t since)
{
    std::vector<ST_EventStatus> events;
    if (const CEventMgr* manager = hub().GetEventMgr())
        manager->GetEventStatusList(events);
    const std::time_t now = Player::getCurrentTimeT();
    return std::any_of(events.begin(), events.end(),
        [&](const ST_EventStatus& event) { return event.isActive(now) && event.startTime > since; });
}

}

void RequestsBattle::ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind)
{
    if (kind < 1 || kind > kStatusKinds)
        return;
    // Without a recorded look this is 1, so practically any active event counts as new.
    const std::int32_t since = engine::settings().getInt(lastLookKey(kind), 1);
    // Events are answered on the spot, and only if there is a new one; otherwise the screens hear
    // nothing.
    if (kind != kEventsKind)
        askForChange(kind, since);
    else if (hasNewEvent(since))
        screens().set_RES_MAINSTATUS_CHANGE_CHECK(kind, 1);
}

void RequestsBattle::ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK()
{
    constexpr int twoWeeks = 14 * 86400;
    // Asks about the last 1209600 seconds, whatever look is recorded for this kind.
    askForChange(3, static_cast<std::int32_t>(Player::getCurrentTimeT() - twoWeeks));
}

void RequestsBattle::Record_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind)
{
    if (kind < 1 || kind > kStatusKinds)
        return;
    const std::time_t now = CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT();
    // Later checks of this kind count from here, and the screens get 0 at once without asking the
    // server.
    engine::settings().setInt(lastLookKey(kind), static_cast<std::int32_t>(now));
    screens().set_RES_MAINSTATUS_CHANGE_CHECK(kind, 0);
}

void RequestsBattle::ZYRPlayer_PACKET_DATA_TRACKING(int step)
{
    // Rule::Plain would let this out with an identity of zeros, so the player is checked here.
    if (hub().GetPlayer())
        Request(request::TrackProgress, 21, Rule::Plain).u8(16, static_cast<std::uint8_t>(step)).send();
}
