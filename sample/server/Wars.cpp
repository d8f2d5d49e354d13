/*
 * Takes guild wars from declaration to rewards, driven by repeated calls of passWarTime().
 * declareWar() puts a war into world.wars; after the preparation begin() registers the fighters
 * and mans castles, and fight() then settles and starts the strangers' duels until time is up.
 * Duels decided here and attacks that a side reports both end in endAttack(), so the model's
 * checks hold for both. finish() writes the history, pays the fighters and may declare a war in
 * return. A War and its model in world.guilds are tied by the key, whose first guild is the
 * defender and second the attacker.
 */
#include "Wars.h"

#include "Accounts.h"
#include "Guilds.h"
#include "Mail.h"
#include "data/CharacterStat.h"
#include "net/ReplyIds.h"

#include <cstring>
#include <json/value.h>

namespace server {
namespace {

constexpr int kPreparation = 60; // seconds; the screens show up to kWarPreparation of them
constexpr int kWarLength = 1200;
constexpr int kFightersPerSide = 8;
constexpr int kHeldCastles = 5; // the others are there to be taken
constexpr int kAttackEvery = 25;
// Shorter than kAttackEvery, so a stranger's duel is normally settled before the next one begins.
constexpr int kDuelLength = 12;
constexpr std::size_t kHistorySize = 30;
constexpr int kFullLife = -1;

CGuildWarCommon* modelOf(World& world, const War& war)
{
    return world.guilds.GetGuildWarCommon(war.guilds);
}

void tellNews(World& world, const War& war, ChatNews kind)
{
    for (const std::int64_t guild : {std::int64_t{war.guilds.first}, std::int64_t{war.guilds.second}}) {
        const bool isDefender = guild == war.guilds.first;
        const std::string opponent = summaryOf(world, isDefender ? war.guilds.second : war.guilds.first).name;
        PacketWriter news = chatNews(kind);
        if (kind == WAR_DECLARED)
            news.i64(war.guilds.first).i64(war.guilds.second);
        else
            news.u8(isDefender);
        tellGuild(world, guild, reply::ChatMessage, news.text(opponent, 32));
    }
}

// --- Who fights

ST_GuildWar_Player fighterOf(World& world, std::int64_t player, std::int64_t guild, bool isDefending)
{
    ST_GuildWar_Player fighter;
    fighter.player = world.basicOf(player);
    fighter.guildUniqueNumber = guild;
    const Save* save = world.find(player);
    fighter.isCharactersSet = save == nullptr;
    // A player brings the team of his castle; the others he chooses when he enters.
    const auto team = world.teamOf(player);
    for (int slot = 0; slot < kDeckSize; ++slot) {
        ST_CharacterWithBattleStatus& hero = fighter.characters[slot];
        if (!save)
            hero.character = team[static_cast<std::size_t>(slot)];
        else if (isDefending && save->castle < kWarCastles)
            if (const ST_Character* own = save->player.GetCharacter(save->castleDeck[static_cast<std::size_t>(slot)]))
                hero.character = *own;
        hero.status = {kFullLife, 0, 0};
    }
    return fighter;
}

std::vector<std::int64_t> fightersOf(World& world, std::int64_t guild)
{
    std::vector<std::int64_t> players;
    std::vector<std::int64_t> strangers;
    if (const CGuildCommon* model = world.guilds.FindGuild(guild))
        for (const auto& [number, member] : model->members())
            (Strangers::isStranger(number) ? strangers : players).push_back(number);
    // The limit is for strangers alone: a guild of 3 players and 20 strangers sends 11 fighters. A
    // guild that isn't found sends nobody.
    strangers.resize(std::min<std::size_t>(strangers.size(), kFightersPerSide));
    players.insert(players.end(), strangers.begin(), strangers.end());
    return players;
}

void occupy(CGuildWarCommon& model, int castle, const ST_GuildWar_Player& player, std::int32_t since)
{
    ST_GuildWar_OccupationData record;
    record.castle = static_cast<std::uint8_t>(castle);
    record.occupier = player.player;
    record.guildUniqueNumber = player.guildUniqueNumber;
    for (int slot = 0; slot < kDeckSize; ++slot)
        record.characters[slot] = player.characters[slot].character.id;
    record.occupationTime = since;
    model.Register_GuildWar_OccupationData(record);
}

int castleOf(const CGuildWarCommon& model, std::int64_t player)
{
    for (int castle = 0; castle < kWarCastles; ++castle)
        if (model.GetGuildWar_OccupationData(castle)->occupier.uniqueNumber == player)
            return castle;
    // One past the last castle means none, as it does in the castle of a Save.
    return kWarCastles;
}

void begin(World& world, War& war)
{
    // Set before the model is looked for, so that a war begins once even when it has no model.
    war.isBegun = 1;
    war.nextAttack = war.start + kAttackEvery;
    CGuildWarCommon* model = modelOf(world, war);
    if (!model)
        return;
    // The fighters must be registered before castles are given out, because both loops below walk
    // the model's players.
    for (const std::int64_t guild : {std::int64_t{war.guilds.first}, std::int64_t{war.guilds.second}})
        for (const std::int64_t player : fightersOf(world, guild))
            model->Register_GuildWar_Player(fighterOf(world, player, guild, guild == war.guilds.first));
    // Teams on the walls keep their castles, strangers man some of the others.
    int held = 0;
    for (const auto& [number, player] : model->players())
        if (const Save* save = world.find(number);
            save && player.guildUniqueNumber == war.guilds.first && save->castle < kWarCastles) {
            occupy(*model, save->castle, player, war.start);
            ++held;
        }
    int castle = 0;
    // The castle moves on only past places that are taken, and occupy() takes one, so each
    // stranger gets his own. With two castles held by players three strangers follow, which makes
    // kHeldCastles; with five or more none do.
    for (const auto& [number, player] : model->players()) {
        while (castle < kWarCastles && model->GetGuildWar_OccupationData(castle)->occupier.isValid())
            ++castle;
        if (castle < kWarCastles && held < kHeldCastles && player.guildUniqueNumber == war.guilds.first
            && Strangers::isStranger(number)) {
            occupy(*model, castle, player, war.start);
            ++held;
        }
    }
    world.guilds.GuildWar_Start(war.guilds);
    tellNews(world, war, WAR_BEGUN);
}

// --- Attacks of strangers

GuildWarFighter standing(const CGuildWarCommon& model, std::int64_t player, const std::int32_t (&heroes)[kDeckSize],
    const ST_CharacterBattleStatus* after)
{
    GuildWarFighter fighter{player, {}, 0};
    for (int slot = 0; slot < kDeckSize; ++slot) {
        auto& hero = fighter.statuses[static_cast<std::size_t>(slot)];
        hero.characterId = heroes[slot];
        const ST_GuildWar_Player* record = model.GetGuildWar_Player(player);
        const auto* known = record ? record->GetCharacterWithBattleStatus(heroes[slot]) : nullptr;
        // A status given by the caller goes before the one that the model knows, and a hero
        // unknown to the model gets an empty one.
        hero.status = after ? *after : known ? known->status : ST_CharacterBattleStatus{};
    }
    return fighter;
}

// Of the heroes who stand on the castle, not of all that the player owns.
int powerOnCastle(World& world, const ST_GuildWar_OccupationData& castle)
{
    const std::int64_t holder = castle.occupier.uniqueNumber;
    const Save* save = world.find(holder);
    // A stranger has no save to look heroes up in, so his whole power counts. For a player, ids
    // that he doesn't own add nothing.
    if (!save)
        return world.powerOf(holder);
    const Player& player = save->player;
    int power = 0;
    for (const std::int32_t id : castle.characters)
        if (const ST_Character* hero = player.GetCharacter(id))
            power += GetCharacterBattlePower(*hero, player.GetCharacterInfoMgr(), player.GetItemInfoMgr(),
                player.GetSkillInfoMgr(), player.GetWeaponInfoMgr());
    return power;
}

void finishDuel(World& world, const War& war, CGuildWarCommon& model, const ST_GuildWar_OccupationData& castle)
{
    const std::int64_t attacker = castle.attacker;
    const std::int64_t defender = castle.occupier.uniqueNumber;
    // Luck is a percentage from 70 to 130 that follows from the player and the time of the attack,
    // so the same duel always ends the same way. Player 100 attacking at 1000 gives 4100 % 61 =
    // 13, hence 83. Equal products leave the castle to the defender.
    const auto luck = [&](std::int64_t player) { return 70 + (player * 31 + castle.attackTime) % 61; };
    const bool isWin = world.powerOf(attacker) * luck(attacker) > powerOnCastle(world, castle) * luck(defender);
    // A player whose castle has fallen finds his heroes on the ground.
    constexpr ST_CharacterBattleStatus fallen{0, 0, 0};
    const ST_GuildWar_Player* record = model.GetGuildWar_Player(attacker);
    std::int32_t heroes[kDeckSize] = {};
    for (int slot = 0; record && slot < kDeckSize; ++slot)
        heroes[slot] = record->characters[slot].character.id;
    std::int32_t held[kDeckSize];
    std::copy(std::begin(castle.characters), std::end(castle.characters), held);
    // Only the heroes of a player fall with his castle. A beaten stranger and the attacker keep
    // the statuses that the model has for them.
    endAttack(world, war.guilds, castle.castle, isWin, standing(model, attacker, heroes, nullptr),
        standing(model, defender, held, isWin && world.find(defender) ? &fallen : nullptr));
}

// Lets a stranger go into his next attack unhurt. The heroes below full life are revived in the
// model and named to both guilds, so that the clients' picture matches; when nobody is hurt,
// nothing is sent.
void wake(World& world, const War& war, CGuildWarCommon& model, const ST_GuildWar_Player& stranger)
{
    WarHeroIds hurt{};
    std::size_t count = 0;
    for (const ST_CharacterWithBattleStatus& hero : stranger.characters)
        if (hero.character.id > 0 && hero.status.life != kFullLife)
            hurt[count++] = hero.character.id;
    if (count == 0)
        return;
    const std::int64_t number = stranger.player.uniqueNumber;
    model.Notify_GuildWar_Characters_Rebirth(number, hurt, 255);
    tellFighters(world, war.guilds, 316, PacketWriter().i64(number).put(hurt));
}

void beginDuel(World& world, War& war, CGuildWarCommon& model)
{
    // Worked out before nextAttack is overwritten. A nextAttack of 1000 gives turn 40 and 1025
    // gives 41, which moves the first castle tried by three and the choice of attacker by one. The
    // next attack is counted from now(), so a late call doesn't bring a row of attacks at once.
    const int turn = war.nextAttack / kAttackEvery;
    war.nextAttack = now() + kAttackEvery;
    for (int step = 0; step < kWarCastles; ++step) {
        const ST_GuildWar_OccupationData& castle = *model.GetGuildWar_OccupationData((turn * 3 + step) % kWarCastles);
        if (!castle.occupier.isValid() || castle.IsBattleStatus(now()))
            continue;
        // Strangers of the other side who hold no castle; those who hold one stay on it. The
        // pointers lead into the model's players and are used only within this call.
        std::vector<const ST_GuildWar_Player*> idle;
        for (const auto& [number, player] : model.players())
            if (Strangers::isStranger(number) && player.guildUniqueNumber != castle.guildUniqueNumber
                && castleOf(model, number) == kWarCastles)
                idle.push_back(&player);
        if (idle.empty())
            continue;
        const ST_GuildWar_Player& attacker = *idle[static_cast<std::size_t>(turn) % idle.size()];
        HeroIds heroes{};
        for (std::size_t slot = 0; slot < heroes.size(); ++slot)
            heroes[slot] = attacker.characters[slot].character.id;
        wake(world, war, model, attacker);
        const std::int64_t defender = castle.occupier.uniqueNumber;
        model.GuildWar_Attack_Start(castle.castle, attacker.player.uniqueNumber, defender, now(), heroes);
        return tellFighters(world, war.guilds, 319,
            PacketWriter()
                .u8(castle.castle)
                .put(attacker.player)
                .zeros(1)
                .put(castle.occupier)
                .zeros(1)
                .i32(now())
                .put(heroes));
    }
}

void fight(World& world, War& war, CGuildWarCommon& model)
{
    // Only attacks of strangers are settled here: one begun at 100 ends from 112 on. This comes
    // before beginDuel(), so that a castle whose duel is over can be attacked again in the same
    // pass.
    for (int castle = 0; castle < kWarCastles; ++castle) {
        const ST_GuildWar_OccupationData& target = *model.GetGuildWar_OccupationData(castle);
        if (Strangers::isStranger(target.attacker) && now() >= target.attackTime + kDuelLength)
            finishDuel(world, war, model, target);
    }
    if (now() >= war.nextAttack)
        beginDuel(world, war, model);
}

// --- The end

void finish(World& world, const War& war)
{
    // The war must already be out of world.wars, as passWarTime() sees to it. Otherwise
    // declareWar() at the end would find both guilds still at war and refuse.
    CGuildWarCommon* model = modelOf(world, war);
    if (!model)
        return;
    FinishedWar finished{war, 0};
    bool isAttackerAhead = false;
    model->GuildWar_End(war.end, isAttackerAhead);
    finished.isAttackerAhead = isAttackerAhead;
    auto& scores = world.warScores[war.id];
    for (const auto& [number, player] : model->players()) {
        ST_GuildWar_History_Detail detail{player.guildUniqueNumber, number, player.warPoint, 0, {}};
        copyText(detail.nickName, player.player.nickName);
        scores.push_back(detail);
    }
    world.finishedWars.push_back(finished);
    // The 31st war pushes out the oldest together with its scores. The one just added is at the
    // back and keeps its own.
    if (world.finishedWars.size() > kHistorySize) {
        world.warScores.erase(world.finishedWars.front().war.id);
        world.finishedWars.erase(world.finishedWars.begin());
    }

    for (const std::int64_t guild : {std::int64_t{war.guilds.first}, std::int64_t{war.guilds.second}}) {
        const ST_GuildWar_History_Basic history = historyFor(world, finished, guild);
        // True for the attacker when he is ahead and for the defender when he isn't, so exactly
        // one side has won.
        const bool isWon = (guild == war.guilds.second) == isAttackerAhead;
        // historyFor() gives lostPoints as a negative number, so this is an amount without a sign.
        // If the defender had 1020 points, the winner gets 51; the loser is told 30, and his guild
        // is given -30.
        const int points = isWon ? history.wonPoints : -history.lostPoints;
        Json::Value fields;
        fields["strGuildName"] = history.opponentName;
        fields["ucIsWin"] = int{isWon};
        writeChronicle(world, guild, 16, fields);
        tellGuild(world, guild, 323, PacketWriter().u8(isAttackerAhead).i32(points));
        world.guilds.Notify_GuildWar_End(guild, isWon ? points : -points);
    }
    for (const ST_GuildWar_History_Detail& score : scores) {
        const bool isWon = (score.guild == war.guilds.second) == isAttackerAhead;
        Save* save = world.find(score.player);
        // A score of 250 pays 25 on the winning side and 7 on the beaten one. Strangers have no
        // save and get nothing, and a share cut down to 0 sends no gift.
        if (const int pay = static_cast<int>(score.score * (isWon ? 0.1 : 0.03)); save && pay > 0)
            sendGift(*save, GIFT_OF_WAR, 0, {{POINT_GUILD_WAR, pay, 0}});
    }
    world.guilds.Init_GuildWar_Data_Client(war.guilds);

    const bool hasTeams = std::any_of(world.saves().begin(), world.saves().end(), [&](const auto& entry) {
        return entry.second.player.guild.uniqueNumber == war.guilds.second && entry.second.castle < kWarCastles;
    });
    // The sides change places: the beaten defender now attacks. It happens only for guilds
    // numbered up to kOldGuilds, and only if a player among the winners has a team on a castle.
    if (isAttackerAhead && hasTeams && war.guilds.first <= kOldGuilds)
        declareWar(world, war.guilds.first, war.guilds.second);
}

}

const War* warOf(const World& world, std::int64_t guild)
{
    for (const auto& [id, war] : world.wars)
        if (guild > 0 && (war.guilds.first == guild || war.guilds.second == guild))
            return &war;
    return nullptr;
}

ST_GuildWar_GuildData_Basic summaryOf(World& world, std::int64_t guild)
{
    ST_GuildWar_GuildData_Basic summary;
    if (const CGuildCommon* model = world.guilds.FindGuild(guild))
        model->GetGuildWar_GuildData_Basic(summary);
    return summary;
}

void tellFighters(World& world, const ST_GuildWarKey& war, std::uint16_t id, const PacketWriter& payload)
{
    tellGuild(world, war.first, id, payload);
    tellGuild(world, war.second, id, payload);
}

bool declareWar(World& world, std::int64_t attacker, std::int64_t defender)
{
    War war;
    war.guilds = {defender, attacker};
    war.defenderPoints = summaryOf(world, defender).guildPoint;
    war.attackerPoints = summaryOf(world, attacker).guildPoint;
    war.start = now() + kPreparation;
    war.end = war.start + kWarLength;
    // The stake is a twentieth of the defender's points whichever side wins, and the loser gives
    // six tenths of it. historyFor() and restoreWars() work out the same numbers, so the three
    // must change together.
    const int win = war.defenderPoints / 20;
    const GuildWarTerms terms{
        defender, attacker, war.defenderPoints, war.attackerPoints, win, -static_cast<int>(win * 0.6), 0, 0};
    // Running wars are looked for first, so the model isn't asked to start one for a guild that is
    // busy. A refused war uses up no number.
    if (warOf(world, attacker) || warOf(world, defender) || !world.guilds.Notify_GuildWar_Start_Click(terms))
        return false;
    war.id = ++world.lastWar;
    world.wars[war.id] = war;
    tellNews(world, war, WAR_DECLARED);
    return true;
}

bool endAttack(
    World& world, const ST_GuildWarKey& war, int castle, bool isWin, GuildWarFighter attacker, GuildWarFighter defender)
{
    CGuildWarCommon* model = world.guilds.GetGuildWarCommon(war);
    if (!model
        || !model->Can_GuildWar_Attack_End(
            castle, isWin, attacker.uniqueNumber, defender.uniqueNumber, now(), attacker.points, defender.points))
        return false;
    model->GuildWar_Attack_End(castle, isWin, attacker, defender, now());
    // Sent after the model has changed, so the castle's record in the packet is the one that holds
    // after the attack.
    tellFighters(world, war, 322,
        PacketWriter()
            .u8(isWin)
            .i32(defender.points)
            .i32(attacker.points)
            .put(*model->GetGuildWar_OccupationData(castle))
            .i64(attacker.uniqueNumber)
            .put(attacker.statuses)
            .i64(defender.uniqueNumber)
            .put(defender.statuses));
    return true;
}

void passWarTime(World& world)
{
    std::vector<War> over;
    for (auto& [id, war] : world.wars) {
        // A war whose whole time went by between two calls is begun and ended in the same pass, so
        // its end still finds fighters.
        if (!war.isBegun && now() >= war.start)
            begin(world, war);
        if (now() > war.end)
            over.push_back(war);
        else if (CGuildWarCommon* model = war.isBegun ? modelOf(world, war) : nullptr)
            fight(world, war, *model);
    }
    // Done after the loop above, because erasing a war there, or adding the one that finish() may
    // declare, would disturb the walk through world.wars. For the same reason the ended wars are
    // kept as copies.
    for (const War& war : over) {
        world.wars.erase(war.id);
        finish(world, war);
    }
}

ST_GuildWar_History_Basic historyFor(World& world, const FinishedWar& finished, std::int64_t guild)
{
    const War& war = finished.war;
    const auto bonus = [&](std::int64_t side) {
        int percent = 0;
        if (const CGuildCommon* model = world.guilds.FindGuild(side))
            model->GetGuildWar_Increase_GuildPointReward_Percent(percent);
        return static_cast<std::uint8_t>(percent);
    };
    // The opponent's name, level and members, like the bonuses, are those of the moment of asking,
    // while the points of both guilds are the ones noted at the declaration.
    const ST_GuildWar_GuildData_Basic opponent =
        summaryOf(world, guild == war.guilds.first ? war.guilds.second : war.guilds.first);
    ST_GuildWar_History_Basic history;
    history.war = war.id;
    history.attacker = war.guilds.second;
    history.defender = war.guilds.first;
    history.defenderPoints = war.defenderPoints;
    history.attackerPoints = war.attackerPoints;
    history.isAttackerAhead = finished.isAttackerAhead;
    history.wonPoints = war.defenderPoints / 20;
    history.lostPoints = -static_cast<std::int32_t>(history.wonPoints * 0.6);
    history.defenderBonus = bonus(war.guilds.first);
    history.attackerBonus = bonus(war.guilds.second);
    history.time = war.end;
    history.opponentMembers = opponent.memberCount;
    copyText(history.opponentName, opponent.name);
    history.opponentLevel = opponent.level;
    std::memcpy(history.opponentEmblems, opponent.emblems, sizeof history.opponentEmblems);
    return history;
}

std::map<std::int64_t, WarRecord> recordsOfWars(World& world)
{
    std::map<std::int64_t, WarRecord> records;
    for (const auto& [id, war] : world.wars) {
        WarRecord& record = records[id];
        record.war = war;
        const CGuildWarCommon* model = modelOf(world, war);
        // A war without a model is still recorded, with its lists empty.
        if (!model)
            continue;
        for (const auto& [number, player] : model->players()) {
            record.players.push_back(player);
            if (const ST_GuildWar_BuffUseData* buffs = model->GetGuildWar_BuffUseData(number))
                record.buffs.push_back({number, *buffs});
        }
        for (int castle = 0; castle < kWarCastles; ++castle) {
            record.castles.push_back(*model->GetGuildWar_OccupationData(castle));
            record.castles.back().castle = static_cast<std::uint8_t>(castle); // a free one doesn't know its place
        }
    }
    return records;
}

void restoreWars(World& world, const std::map<std::int64_t, WarRecord>& records)
{
    world.wars.clear();
    for (const auto& [id, record] : records) {
        const War& war = world.wars[id] = record.war;
        const int win = war.defenderPoints / 20;
        // The steps follow a live war: declaration, fighters, castles, buffs, and the start only
        // if it had begun. The terms come from the recorded points, so the stake stays what it
        // was.
        world.guilds.Notify_GuildWar_Start_Click({war.guilds.first, war.guilds.second, war.defenderPoints,
            war.attackerPoints, win, -static_cast<int>(win * 0.6), 0, 0});
        world.guilds.Register_GuildWar_Player_Client(war.guilds, record.players);
        world.guilds.Register_GuildWar_Occupation_Client(war.guilds, record.castles);
        world.guilds.Register_GuildWar_BuffUseList_Client(war.guilds, record.buffs);
        if (war.isBegun)
            world.guilds.GuildWar_Start(war.guilds);
    }
}

}
