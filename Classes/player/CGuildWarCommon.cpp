/*
 * Carries out the rules of one war: who takes part, who holds each castle, which buffs are bought,
 * and how war points grow. The Can_ methods test a request and work out its price or points
 * without changing the war, while their counterparts apply the result and repeat only part of
 * those tests. Points go to the players, not to the guilds; GuildWar_End adds the last holding
 * time and only then sums them for each guild. An occupation time is thus the start of a period
 * not yet paid, and a change of holder restarts it.
 */
#include "player/CGuildWarCommon.h"

#include "data/GuildWarInfoMgr.h"
#include "data/Lookup.h"
#include "player/Player.h"

// A mark, not an amount: life is -1 when full and 0 when the hero is dead, so a test for a living
// hero must compare with 0 and not ask for a positive value.
constexpr int kFullLife = -1;

// War points
constexpr int kFreeCastle = 50;
constexpr int kAttackWon = 50;
constexpr int kAttackLost = 10;
constexpr int kDefenceWon = 30;
constexpr int kDefenceLost = 5; // on top of the holding time

static bool isCastle(int castle)
{
    return castle >= 0 && castle < kWarCastles;
}

// Buff types start at 1 and index isBought directly, so this test must come before any access to
// that array.
static bool isBuff(int buffType)
{
    return buffType >= 1 && buffType <= 4;
}

// Whole steps of five seconds pay, and pay more the longer the castle is held.
int GetGuildWar_Occupation_TimeBattlePoint(std::time_t now, std::time_t since)
{
    // Clamped before the cast: a start that lies in the future counts as 0 seconds, and the cap of
    // 30 days keeps the value and the products below within an int.
    const auto seconds = static_cast<int>(std::clamp<std::time_t>(now - since, 0, 30 * 86400));
    if (seconds < 30)
        return 0;
    // The tiers join without a jump. 34 seconds give 0 and 35 give 5; 149 give 23 steps, or 115;
    // 150 give 120 and 155 give 126; 300 give 300 and 305 give 307.
    if (seconds < 150)
        return (seconds - 30) / 5 * 5;
    if (seconds < 300)
        return (seconds - 150) / 5 * 6 + 120;
    return (seconds - 300) / 5 * 7 + 300;
}

// Sets all fields back to their defaults, so that a pooled object does not carry players, castles
// or buffs from one war into the next.
void CGuildWarCommon::Init()
{
    *this = {};
}

// Stores the terms and the status only; players and castles come through the Register_ calls.
bool CGuildWarCommon::Create(const GuildWarTerms& terms)
{
    terms_ = terms;
    status_ = WAR_DECLARED;
    return true;
}

bool CGuildWarCommon::GuildWar_Start()
{
    status_ = WAR_RUNNING;
    return true;
}

// The first record of a player stays: a second one is refused and changes nothing, so war points
// already gained are not overwritten.
bool CGuildWarCommon::Register_GuildWar_Player(const ST_GuildWar_Player& record)
{
    const std::int64_t player = record.player.uniqueNumber;
    if (player <= 0 || !players_.emplace(player, record).second)
        return false;
    terminate(players_.at(player).player.nickName);
    return true;
}

// Unlike a player record, a castle record replaces what is there. The castle number is the array
// index, hence the range test first.
bool CGuildWarCommon::Register_GuildWar_OccupationData(const ST_GuildWar_OccupationData& record)
{
    if (!isCastle(record.castle))
        return false;
    castles_[record.castle] = record;
    terminate(castles_[record.castle].occupier.nickName);
    return true;
}

// The first list of a player stays, and it also stands if Notify_GuildWar_Buff_Buy has already
// made an entry.
bool CGuildWarCommon::Register_GuildWar_BuffUseList(const ST_GuildWar_BuffUseDataWithPlayerUniqueNumber& record)
{
    const std::int64_t player = record.uniqueNumber;
    return player > 0 && buffs_.emplace(player, record.buffs).second;
}

const ST_GuildWar_OccupationData* CGuildWarCommon::GetGuildWar_OccupationData(int castle) const
{
    return entryAt(castles_, castle);
}

ST_GuildWar_Player* CGuildWarCommon::GetGuildWar_Player(std::int64_t player)
{
    return entryOf(players_, player);
}

const ST_GuildWar_Player* CGuildWarCommon::GetGuildWar_Player(std::int64_t player) const
{
    return entryOf(players_, player);
}

const ST_GuildWar_BuffUseData* CGuildWarCommon::GetGuildWar_BuffUseData(std::int64_t player) const
{
    return entryOf(buffs_, player);
}

bool CGuildWarCommon::Has_GuildWar_BuffType(std::int64_t player, int buffType) const
{
    const ST_GuildWar_BuffUseData* buffs = GetGuildWar_BuffUseData(player);
    return buffs && isBuff(buffType) && buffs->isBought[buffType];
}

// A player without purchases gets an empty record and still true; false means only that the id is
// not positive.
bool CGuildWarCommon::Get_GuildWar_BuffUseDataList(std::int64_t player, ST_GuildWar_BuffUseData& out) const
{
    const ST_GuildWar_BuffUseData* buffs = GetGuildWar_BuffUseData(player);
    out = buffs ? *buffs : ST_GuildWar_BuffUseData{};
    return player > 0;
}

// Leaves the price at 0 when the buff is unknown or already bought. When only the crystals are
// lacking, the price is filled in although the result is false.
bool CGuildWarCommon::Can_GuildWar_Buff_Buy(const Player& player, int buffType, int& crystals) const
{
    crystals = 0;
    const CGuildWarInfoMgr* tables = player.GetGuildWarInfoMgr();
    const ST_GuildWarBuffInfoData* info =
        tables && isBuff(buffType) ? tables->GetGuildWarBuffInfo(static_cast<std::uint8_t>(buffType)) : nullptr;
    if (!info || Has_GuildWar_BuffType(player.profile.uniqueNumber, buffType))
        return false;
    crystals = info->ssCrystalFee;
    return player.canPay(POINT_CRYSTAL, crystals);
}

// The order of the && chain matters: the check fills in the price, the payment uses it, and the
// buff is marked only after the payment succeeds.
bool CGuildWarCommon::GuildWar_Buff_Buy(Player& player, int buffType)
{
    int crystals = 0;
    return Can_GuildWar_Buff_Buy(player, buffType, crystals) && player.pay(POINT_CRYSTAL, crystals)
        && Notify_GuildWar_Buff_Buy(player.profile.uniqueNumber, buffType);
}

// Marks the buff without payment and makes the player's entry if needed; a repeat leaves the same
// state.
bool CGuildWarCommon::Notify_GuildWar_Buff_Buy(std::int64_t player, int buffType)
{
    if (player <= 0 || !isBuff(buffType))
        return false;
    buffs_[player].isBought[buffType] = 1;
    return true;
}

// Gives 1 when the attack may start, 0 for bad arguments or an attacker who is not in this war, 3
// when the castle's holder is not the expected defender, and 4 when a battle is under way there.
// Defender 0 stands for a castle that nobody holds.
int CGuildWarCommon::Can_GuildWar_Attack_Start(
    int castle, std::int64_t attacker, std::int64_t defender, std::time_t now, const HeroIds&) const
{
    if (!isCastle(castle) || attacker <= 0 || defender < 0 || now <= 0 || !GetGuildWar_Player(attacker))
        return 0;
    if (castles_[castle].occupier.uniqueNumber != defender)
        return 3;
    return castles_[castle].IsBattleStatus(now) ? 4 : 1;
}

// Restarts the occupation time, so holding points of the former holder must be worked out before
// this call.
static void occupy(ST_GuildWar_OccupationData& castle, const ST_GuildWar_Player& player, std::time_t now)
{
    castle.occupier = player.player;
    castle.guildUniqueNumber = player.guildUniqueNumber;
    castle.occupationTime = static_cast<std::int32_t>(now);
}

static void endAttack(ST_GuildWar_OccupationData& castle)
{
    castle.attacker = 0;
    castle.attackTime = 0;
}

// Two cases: with a defender the castle is only marked as under attack, and GuildWar_Attack_End
// settles it later. With defender 0 there is no battle, so the attacker takes the castle at once
// and gains the points for it.
bool CGuildWarCommon::GuildWar_Attack_Start(
    int castle, std::int64_t attacker, std::int64_t defender, std::time_t now, const HeroIds& heroes)
{
    if (!isCastle(castle) || attacker <= 0 || defender < 0 || now <= 0)
        return false;
    ST_GuildWar_OccupationData& target = castles_[castle];
    if (defender != 0) {
        target.attacker = attacker;
        target.attackTime = static_cast<std::int32_t>(now);
        return true;
    }

    ST_GuildWar_Player* player = GetGuildWar_Player(attacker);
    if (!player)
        return false;
    // The attacker's own reply and the notice to everybody both come here.
    if (target.occupier.uniqueNumber == attacker)
        return true;
    if (player->guildUniqueNumber > 0) {
        // The entry may never have been registered, so the castle number is written here as well.
        target.castle = static_cast<std::uint8_t>(castle);
        occupy(target, *player, now);
        endAttack(target);
        for (int slot = 0; slot < kDeckSize; ++slot)
            target.characters[slot] = heroes[slot];
    }
    player->warPoint += kFreeCastle;
    return true;
}

// Works out the points without awarding them. It needs the attack mark and the old occupation
// time, both of which GuildWar_Attack_End resets, so it has to be asked first.
bool CGuildWarCommon::Can_GuildWar_Attack_End(int castle, bool isWin, std::int64_t attacker, std::int64_t defender,
    std::time_t now, int& attackerPoints, int& defenderPoints) const
{
    attackerPoints = defenderPoints = 0;
    if (!isCastle(castle) || attacker <= 0 || defender <= 0 || now <= 0)
        return false;
    const ST_GuildWar_OccupationData& target = castles_[castle];
    // The result counts only for the attack that is marked on the castle, between the same two
    // players and while its battle still runs.
    if (target.occupier.uniqueNumber != defender || target.attacker != attacker || !target.IsBattleStatus(now))
        return false;
    attackerPoints = isWin ? kAttackWon : kAttackLost;
    // A beaten defender is paid for the time held: after 155 seconds 126 plus 5, so 131. A
    // defender who keeps the castle gets 30 and goes on earning for the time.
    defenderPoints =
        isWin ? GetGuildWar_Occupation_TimeBattlePoint(now, target.occupationTime) + kDefenceLost : kDefenceWon;
    return true;
}

// Adds the points and copies the state after the battle to the heroes that the record knows; other
// ids are skipped.
static void takeOver(ST_GuildWar_Player& player, const GuildWarFighter& fighter)
{
    player.warPoint += fighter.points;
    for (const ST_CharacterBattleStatusWithCharacterUniqueNumber& after : fighter.statuses)
        if (ST_CharacterWithBattleStatus* hero = player.GetCharacterWithBattleStatus(after.characterId))
            hero->status = after.status;
}

bool CGuildWarCommon::GuildWar_Attack_End(
    int castle, bool isWin, const GuildWarFighter& attacker, const GuildWarFighter& defender, std::time_t now)
{
    // Here winner is the attacker and loser the defender, whatever isWin says. Both must be
    // registered, or nothing changes.
    ST_GuildWar_Player* winner = GetGuildWar_Player(attacker.uniqueNumber);
    ST_GuildWar_Player* loser = GetGuildWar_Player(defender.uniqueNumber);
    if (!isCastle(castle) || !winner || !loser || now <= 0)
        return false;
    // The attack mark goes whether the attack was won or lost; otherwise the castle would still
    // name this attacker.
    endAttack(castles_[castle]);
    if (isWin) {
        occupy(castles_[castle], *winner, now);
        // The attacking team becomes the garrison, slot by slot.
        for (int slot = 0; slot < kDeckSize; ++slot)
            castles_[castle].characters[slot] = attacker.statuses[slot].characterId;
    }
    takeOver(*winner, attacker);
    takeOver(*loser, defender);
    return true;
}

// Only the present holder may change the garrison. Empty slots pass; a named hero must be in the
// player's war record and alive, and full life, stored as -1, counts as alive.
bool CGuildWarCommon::Can_GuildWar_Castle_Deck_Setting_Change(
    std::int64_t player, int castle, const HeroIds& heroes) const
{
    const ST_GuildWar_Player* record = GetGuildWar_Player(player);
    if (!record || !isCastle(castle) || castles_[castle].occupier.uniqueNumber != player)
        return false;
    return std::all_of(heroes.begin(), heroes.end(), [&](int id) {
        const ST_CharacterWithBattleStatus* hero = record->GetCharacterWithBattleStatus(id);
        return id <= 0 || (hero && hero->status.life != 0);
    });
}

// Tests the holder again but not the heroes, so their state has to be checked beforehand with the
// Can_ method.
bool CGuildWarCommon::GuildWar_Castle_Deck_Setting_Change(std::int64_t player, int castle, const HeroIds& heroes)
{
    if (!GetGuildWar_Player(player) || !isCastle(castle) || castles_[castle].occupier.uniqueNumber != player)
        return false;
    for (int slot = 0; slot < kDeckSize; ++slot)
        castles_[castle].characters[slot] = heroes[slot];
    return true;
}

// Refused once the choice has been made. Heroes that the record already holds in its first slots
// must be among the chosen ones; the first empty slot ends the check.
bool CGuildWarCommon::Can_GuildWar_UseCharacter_Setting(const Player& player, const WarHeroIds& heroes) const
{
    const ST_GuildWar_Player* record = GetGuildWar_Player(player.profile.uniqueNumber);
    if (!record || record->isCharactersSet)
        return false;
    for (int slot = 0; slot < kDeckSize; ++slot) {
        const int held = record->characters[slot].character.id;
        if (held <= 0)
            break;
        const bool isKept = std::find(heroes.begin(), heroes.end(), held) != heroes.end();
        if (!isKept || (heroes[slot] > 0 && !player.HasCharacter(heroes[slot])))
            return false;
    }
    return true;
}

// Adds to the heroes already there and never moves them, since rebirthCounts goes by the same
// position. A hero who is already present is skipped, which also covers a hero named twice, and
// one who finds no free slot is left out.
bool CGuildWarCommon::GuildWar_UseCharacter_Setting(
    std::int64_t player, const std::array<ST_CharacterWithBattleStatus, kWarHeroes>& heroes)
{
    ST_GuildWar_Player* record = GetGuildWar_Player(player);
    if (!record)
        return false;
    for (const ST_CharacterWithBattleStatus& hero : heroes) {
        if (hero.character.id <= 0 || record->GetCharacterWithBattleStatus(hero.character.id))
            continue;
        const auto end = std::end(record->characters);
        const auto slot = std::find_if(
            std::begin(record->characters), end, [](const auto& entry) { return entry.character.id <= 0; });
        if (slot != end)
            *slot = hero;
    }
    record->isCharactersSet = 1;
    return true;
}

// Adds up the fee of each hero's next rebirth: heroes revived 0 and 2 times cost the fees for the
// first and the third. One unknown hero or missing fee refuses the whole request and leaves the
// price at 0.
bool CGuildWarCommon::Can_GuildWar_Characters_Rebirth(
    const Player& player, int& crystals, const WarHeroIds& heroes) const
{
    crystals = 0;
    const CGuildWarInfoMgr* tables = player.GetGuildWarInfoMgr();
    const ST_GuildWar_Player* record = GetGuildWar_Player(player.profile.uniqueNumber);
    if (!tables || !record)
        return false;
    int total = 0;
    for (const int id : heroes) {
        if (id <= 0)
            continue;
        const ST_CharacterWithBattleStatus* hero = record->GetCharacterWithBattleStatus(id);
        if (!hero)
            return false;
        // The position in characters is also the index into rebirthCounts. The cap at 255 keeps
        // the number from wrapping to 0 in the byte used for the lookup.
        const int next = std::min(record->rebirthCounts[hero - record->characters] + 1, 255);
        std::int16_t fee = 0;
        if (!tables->GetGuildWar_CharactersRebirth(static_cast<std::uint8_t>(next), fee))
            return false;
        total += fee;
    }
    crystals = total;
    return player.canPay(POINT_CRYSTAL, crystals);
}

// Charges the price that the caller passes and does not work it out again. The tables and the war
// record are tested before the payment, so a player who is not in the war is not charged.
bool CGuildWarCommon::GuildWar_Characters_Rebirth(Player& player, int crystals, const WarHeroIds& heroes)
{
    const CGuildWarInfoMgr* tables = player.GetGuildWarInfoMgr();
    return tables && GetGuildWar_Player(player.profile.uniqueNumber) && player.pay(POINT_CRYSTAL, crystals)
        && Notify_GuildWar_Characters_Rebirth(
            player.profile.uniqueNumber, heroes, tables->GetGuildWar_CharactersRebirthMaxCount());
}

// Skipping heroes with full life keeps a second message from raising the count twice, and the
// count stops at limit.
bool CGuildWarCommon::Notify_GuildWar_Characters_Rebirth(std::int64_t player, const WarHeroIds& heroes, int limit)
{
    ST_GuildWar_Player* record = GetGuildWar_Player(player);
    if (!record)
        return false;
    for (const int id : heroes) {
        ST_CharacterWithBattleStatus* hero = record->GetCharacterWithBattleStatus(id);
        // Revived already: the player's own reply and the notice to everybody both come here.
        if (!hero || hero->status.life == kFullLife)
            continue;
        std::uint8_t& count = record->rebirthCounts[hero - record->characters];
        if (count < limit)
            ++count;
        // Only a dead hero loses skill energy and remaining count; a wounded one keeps both and
        // just gets full life.
        if (hero->status.life == 0)
            hero->status.skillEnergy = hero->status.remainingCount = 0;
        hero->status.life = kFullLife;
    }
    return true;
}

bool CGuildWarCommon::GuildWar_End(std::time_t now, bool& isSecondGuildAhead)
{
    isSecondGuildAhead = false;
    if (now < 1)
        return false;
    // Must run before the sums below, which read warPoint. A free castle has no holder in players_
    // and pays nobody.
    for (const ST_GuildWar_OccupationData& castle : castles_)
        if (ST_GuildWar_Player* holder = GetGuildWar_Player(castle.occupier.uniqueNumber))
            holder->warPoint += GetGuildWar_Occupation_TimeBattlePoint(now, castle.occupationTime);

    std::int64_t first = 0;
    std::int64_t second = 0;
    for (const auto& [id, player] : players_) {
        if (player.guildUniqueNumber == terms_.firstGuild)
            first += player.warPoint;
        else if (player.guildUniqueNumber == terms_.secondGuild)
            second += player.warPoint;
    }
    // A tie counts as false, so the first guild is then not behind.
    isSecondGuildAhead = second > first;
    status_ = WAR_NONE;
    return true;
}
