/*
 * Turns calls about maps, tower, forest and leagues into messages to the server. Most methods only
 * fill fixed offsets of a Request and send it; none returns a result. Those that begin a battle
 * first store what is needed afterwards, such as the map, the team or the target, in variables
 * that the next such call overwrites. Fields start at offset 16, and the size given to a Request
 * also counts 4 bytes of packet header, so a new field changes both.
 */
#include "net/RequestsMap.h"

#include "GameContext.h"
#include "net/RequestBuilder.h"
#include "player/Player.h"

using namespace NS_GAME_CTX;

namespace {

// Stamps the player with the time of the request, not of the reply. Without a player there is
// nothing to stamp.
void startBattleClock()
{
    if (Player* player = GameContext::getCtx()->GetPlayer())
        player->setMapEnterTimeT(Player::getCurrentTimeT());
}

// Kept for the reply, also when nothing goes out.
void keepBattle(int map, const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place)
{
    // Set before the check for 0: map 0 replaces the last map and team, while the lender and the
    // clock keep their earlier values.
    slTryingMapUnique = map;
    slCharIdList = heroes;
    if (map == 0)
        return;
    // An owner of 0 clears the lender of an earlier battle, which would otherwise be taken for
    // this one's. With owner 7 and place 2, the third hero of the team is the borrowed one; a
    // place behind the team gives hero 0.
    const bool isBorrowed = mercenaryOwner > 0;
    sl64MercenaryPlayerUniqueNumber = isBorrowed ? mercenaryOwner : 0;
    siMercenaryCharacterUniqueNumber = isBorrowed && place < heroes.size() ? heroes[place] : 0;
    startBattleClock();
}

// The hero ids take 20 bytes; a borrowed hero adds the owner at +20 and the place at +28. For a
// map the offset is 20, so these land on 40 and 48, and 49 plus the header's 4 gives the size 53.
// Returns the same request, so that the caller can send it in one chain.
Request& writeTeam(
    Request& request, std::size_t offset, const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place)
{
    request.put(offset, heroes);
    if (mercenaryOwner > 0)
        request.i64(offset + sizeof heroes, mercenaryOwner).u8(offset + sizeof heroes + 8, place);
    return request;
}

// Both reward requests share this layout: a count at 16, then the record numbers. The size is 17 +
// 32 * 8 + 4 = 277 however few there are, so the count tells how many places are used. Of 40
// records, 8 are left for another call.
void sendRobberies(std::uint16_t id, std::span<const std::int64_t> records)
{
    constexpr std::size_t most = 32;
    // Asking first() for more than the span holds is undefined, hence the min. It also keeps the
    // count within its byte.
    const auto sent = records.first(std::min(records.size(), most));
    Request(id, 277, Rule::IfKnown)
        .u8(16, static_cast<std::uint8_t>(sent.size()))
        .raw(17, sent.data(), sent.size_bytes())
        .send();
}

// Callers hand the result to the Request as its condition instead of returning early.
bool isLeague(std::uint8_t league)
{
    return league >= 1 && league <= 4;
}

bool isDifficulty(std::uint8_t difficulty)
{
    return difficulty >= 1 && difficulty <= 3;
}

}

// --- Entering a battle

void RequestsMap::ZYRPlayer_PACKET_REQ_MAP_ENTER(
    int map, const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place)
{
    // Turned away before anything is kept, so the battle tried last stays known.
    if (map < 0)
        return;
    keepBattle(map, heroes, mercenaryOwner, place);
    if (map == 0)
        return;
    // The condition doesn't look at the owner: the place has to lie within the team even when
    // nobody is borrowed.
    Request request(request::EnterMap, 53, Rule::IfArguments, place < heroes.size());
    writeTeam(request.i32(16, map), 20, heroes, mercenaryOwner, place).send();
}

// The spot goes into the same variable as a map number, so whoever reads it has to know which kind
// of battle was entered. It takes one byte instead of four, which moves the team to 17 and makes
// the message three bytes shorter.
void RequestsMap::ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER(
    std::uint8_t spot, const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place)
{
    keepBattle(spot, heroes, mercenaryOwner, place);
    if (spot == 0)
        return;
    Request request(request::EnterRaid, 50, Rule::IfArguments, place < heroes.size());
    writeTeam(request.u8(16, spot), 17, heroes, mercenaryOwner, place).send();
}

// --- Maps

void RequestsMap::ZYRPlayer_PACKET_REQ_MAP_HEROMAP_TODAYCLEARCOUNT_INIT(int map)
{
    // Checked before the variable is set, so a refused call leaves the map tried last untouched.
    if (map <= 0)
        return;
    slTryingMapUnique = map;
    Request(request::ReopenHeroMap, 24, Rule::Plain).i32(16, map).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MAP_GUILDRAIDMAP_TODAYCLEARCOUNT_ADDITION(int map)
{
    slTryingMapUnique = map;
    Request(request::ExtendRaidMap, 24, Rule::Plain).i32(16, map).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MAP_SPECIALMAP_TODAYCLEARCOUNT_ADDITION(std::int16_t mapType)
{
    // Holds a map type here, not a map number.
    slTryingMapUnique = mapType;
    Request(request::ExtendSpecialMap, 22, Rule::Plain).i16(16, mapType).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_SPECIALMAP_MAXCOUNT()
{
    Request(request::LoadSpecialMapLimits, 20, Rule::Plain).send();
}

void RequestsMap::LZYRPlayer_PACKET_REQ_MAP_CHAPTER_CLEAR(std::uint8_t chapter, std::uint8_t difficulty)
{
    Request(request::RewardChapter, 22, Rule::Zeros).u8(16, chapter).u8(17, difficulty).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PROVEMAP_DATA_GET()
{
    Request(request::LoadProveMap, 20, Rule::Plain).send();
}

// --- Trials tower

void RequestsMap::ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_GET()
{
    Request(request::LoadTower, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_TRIALSTOWER_STATUS_INIT()
{
    Request(request::BeginTowerAnew, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_TRIALSTOWER_GUILD_MERCENARY_USE(std::int64_t owner, int hero)
{
    Request(request::HireForTower, 32, Rule::Zeros, owner > 0 && hero > 0).i64(16, owner).i32(24, hero).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_TRIALSTOWER_REWARD_RECEIVE(int floor)
{
    // The range is tested on the int, before the cast: as a byte, -1 would be 255.
    Request(request::RewardTower, 21, Rule::Zeros, floor >= 0 && floor < kTowerFloors)
        .u8(16, static_cast<std::uint8_t>(floor))
        .send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(std::uint8_t difficulty)
{
    Request(request::SetTowerDifficulty, 21, Rule::Zeros, isDifficulty(difficulty)).u8(16, difficulty).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_TRIALSTOWER_FIXED_REWARD_INIT(std::uint8_t difficulty)
{
    Request(request::RenewTowerReward, 21, Rule::Zeros, isDifficulty(difficulty)).u8(16, difficulty).send();
}

void RequestsMap::LZYRPlayer_PACKET_REQ_TRIALSTOWER_REPEAT_REWARD_RECEIVE(int floor)
{
    Request(request::RewardTowerRepeatedly, 21, Rule::Plain).u8(16, static_cast<std::uint8_t>(floor)).send();
}

void RequestsMap::LZYRPlayer_PACKET_REQ_TRIALSTOWER_DECK_INIT(int floor)
{
    Request(request::ChangeTowerEnemy, 21, Rule::Plain).u8(16, static_cast<std::uint8_t>(floor)).send();
}

// --- Mysterious forest

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET()
{
    Request(request::LoadForest, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_START(
    const HeroIds& heroes, std::uint8_t slot, std::uint8_t type, std::uint8_t tree)
{
    Request(request::BeginGathering, 43, Rule::IfKnown).u8(16, slot).u8(17, type).u8(18, tree).put(19, heroes).send();
}

// The characters go out as they lie in memory, so a change to the layout of ST_Character changes
// the message. The size leaves 571 - 4 - 17 = 550 bytes for the whole deck.
void RequestsMap::ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(
    std::span<const ST_Character, kDeckSize> deck, std::uint8_t slot)
{
    Request request(request::ChangeGatherers, 571, Rule::IfKnown);
    if (slot < kForestSlots)
        request.u8(16, slot).raw(17, deck.data(), deck.size_bytes());
    request.send();
}

void RequestsMap::ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_END(std::uint8_t slot)
{
    Request(request::EndGathering, 21, Rule::IfKnown).u8(16, slot < kForestSlots ? slot : 0).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH()
{
    Request(request::SearchForestEnemy, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_START(
    const HeroIds& heroes, std::int64_t mercenaryOwner, std::uint8_t place)
{
    // Kept before the enemy is looked at, so both are replaced even when the fields below stay
    // unwritten.
    sl64GuildMercenaryCharacter_PlayerUniqueNumber = mercenaryOwner;
    ucGuildMercenarayCharacterDeckIndex = place;
    Request request(request::BeginRobbery, 60, Rule::IfKnown);
    const Player* player = GameContext::getCtx()->GetPlayer();
    // Player and search result can both be missing, so each is tested before it is read. An owner
    // of 0 passes, a negative one doesn't.
    if (player && player->forest.searched && player->forest.searched->enemy.isAttackable() && mercenaryOwner >= 0) {
        const auto& enemy = player->forest.searched->enemy;
        // The target comes from the last search, not from the caller. Unlike in writeTeam, owner
        // and place are written also when nobody is borrowed.
        request.i16(16, enemy.serverNumber)
            .i64(18, enemy.player.uniqueNumber)
            .u8(26, enemy.gather.slot)
            .put(27, heroes)
            .i64(47, mercenaryOwner)
            .u8(55, place);
    }
    request.send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_WIN_RESULT_RECEIVE()
{
    Request(request::ReceiveForestLoot, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_STAMINA_CHARGE()
{
    Request(request::BuyForestStamina, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_LIST()
{
    Request(request::ListForestDefences, 20, Rule::Zeros).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_RECEIVE(
    std::span<const std::int64_t> records)
{
    sendRobberies(request::RewardForestDefence, records);
}

void RequestsMap::ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_ALL_RECEIVE(
    std::span<const std::int64_t> records)
{
    sendRobberies(request::RewardForestDefences, records);
}

// --- Leagues

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(std::uint8_t league)
{
    Request(request::LoadLeague, 21, Rule::Zeros, isLeague(league)).u8(16, league).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(std::uint8_t league, const HeroIds& heroes)
{
    Request(request::SetLeagueDeck, 41, Rule::Zeros, isLeague(league)).u8(16, league).put(17, heroes).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP_ENEMY_LIST(std::uint8_t league)
{
    Request(request::ListLeagueOpponents, 21, Rule::Zeros, isLeague(league)).u8(16, league).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP_ATTACK_BEGIN(
    std::uint8_t league, const HeroIds& heroes, std::int64_t target, int targetRank)
{
    // Target and clock are set whatever the league is; only the Request gets the league check.
    siPVPTargetPlayerUnique = target;
    startBattleClock();
    Request(request::BeginLeagueAttack, 53, Rule::Zeros, isLeague(league))
        .u8(16, league)
        .put(17, heroes)
        .i64(37, target)
        .i32(45, targetRank)
        .send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP_STAMINA_CHARGE(std::uint8_t league)
{
    Request(request::BuyLeagueStamina, 21, Rule::Plain).u8(16, league).send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP12_RECORD(std::uint8_t league)
{
    Request(request::ListLeagueRecords, 21, Rule::IfArguments, isLeague(league)).u8(16, league).send();
}

// The offset goes out negated, 20 as -20, and only the low byte of kind is sent.
void RequestsMap::ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYERLIST(std::uint8_t league, int kind, int offset)
{
    Request(request::ListLeagueRankings, 26, Rule::IfArguments, isLeague(league))
        .u8(16, league)
        .u8(17, static_cast<std::uint8_t>(kind))
        .i32(18, -offset)
        .send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYER_DECKSETTING_GET(
    std::uint8_t league, std::int64_t player, int rank)
{
    Request(request::LoadLeagueRankingDeck, 34, Rule::IfArguments, isLeague(league))
        .u8(16, league)
        .u8(17, 3)
        .i64(18, player)
        .i32(26, rank)
        .send();
}

void RequestsMap::ZYRPlayer_PACKET_REQ_PVP3_RANK_PLAYERLIST(std::uint8_t group)
{
    Request(request::ListSpecialRankings, 21, Rule::Plain).u8(16, group).send();
}
