// The two rank leagues, the grade league and the underground tower.
#include "Families.h"

#include "Accounts.h"
#include "data/PVP3GradeInfoMgr.h"
#include "data/PVPInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "player/GameDay.h"

namespace server {
namespace {

constexpr int kNoDeck = 50005;
constexpr int kInvalidTarget = 50001;
// Also the fixed length of a number field in the opponents packet, so it is part of the format.
constexpr int kOpponents = 6;
constexpr std::size_t kMostRecords = 10;
constexpr int kGradeLeague = 3;

using Ladder = std::vector<std::int64_t>;

// Leagues 1 and 2 have ladders at index 0 and 1. Null for another number is how callers turn to
// the grade league, refuse or list nothing.
Ladder* ladderOf(const Request& r, int league)
{
    return league == 1 || league == 2 ? &r.world.ladders[static_cast<std::size_t>(league - 1)] : nullptr;
}

// 0: not placed
int rankIn(const Ladder& ladder, std::int64_t player)
{
    // The order of the ladder is the ranking itself: the first entry is rank 1, and no rank is
    // stored anywhere else in it.
    const auto found = std::find(ladder.begin(), ladder.end(), player);
    return found == ladder.end() ? 0 : static_cast<int>(found - ladder.begin()) + 1;
}

HeroIds heroesAt(const Request& r, std::size_t offset)
{
    return r.in.at<HeroIds>(offset);
}

std::array<ST_Character, kDeckSize> deckOf(const Request& r, std::int64_t number, int league)
{
    Save* save = r.world.find(number);
    // A number without a save belongs to a stranger, whose team comes from the world.
    if (!save)
        return r.world.teamOf(number);
    const PlayerPvp& pvp = save->player.pvp;
    const HeroIds& ids = league == kGradeLeague ? pvp.pvp3Deck : pvp.leagues[league == 2].defenseDeck;
    std::array<ST_Character, kDeckSize> deck;
    for (std::size_t i = 0; i < deck.size(); ++i)
        if (const ST_Character* hero = save->player.GetCharacter(ids[i]))
            deck[i] = *hero;
    return deck;
}

// The order of these fields is the packet format, shared by the opponent lists and the ladder
// rankings.
void writeRow(PacketWriter& out, const Request& r, std::int64_t number, int rank)
{
    out.put(r.world.basicOf(number)).i32(rank).i32(r.world.powerOf(number)).text(r.world.guildNameOf(number), 32);
}

void writeOpponent(PacketWriter& out, const Request& r, std::int64_t number, int league, int rank)
{
    writeRow(out, r, number, rank);
    out.put(deckOf(r, number, league));
}

void tellSeason(const Request& r)
{
    const std::time_t today = gameDayStart(Player::getCurrentTimeT());
    // Goes back to the Monday of this week. tm_wday is 0 on Sunday, so Sunday gives (0 + 6) % 7 =
    // 6 days back, Monday 0 and Wednesday 2. The season ends seven days after that Monday.
    const std::time_t monday = today - (serverWallClock(today).tm_wday + 6) % 7 * kDaySeconds;
    r.reply(PacketWriter()
                .u8(r.in.u8(16))
                .i32(static_cast<std::int32_t>(monday))
                .i32(static_cast<std::int32_t>(monday + 7 * kDaySeconds)));
}

void setDeck(const Request& r)
{
    const std::uint8_t league = r.in.u8(16);
    const HeroIds ids = heroesAt(r, 17);
    int rank = 0;
    bool isSet = false;
    if (Ladder* ladder = ladderOf(r, league)) {
        const bool isAllowed = league == 1 ? r.player.Can_PVP1_DeckSetting(ids) : r.player.Can_PVP2_DeckSetting(ids);
        // The first allowed deck places the player at the bottom of the ladder. This comes before
        // the rank is read, because the preparation below needs it. Later decks find him placed
        // and leave his rank alone.
        if (isAllowed && rankIn(*ladder, r.player.profile.uniqueNumber) == 0)
            ladder->push_back(std::int64_t{r.player.profile.uniqueNumber});
        rank = rankIn(*ladder, r.player.profile.uniqueNumber);
        isSet = isAllowed && (league == 1 ? r.player.PVP1_Prepare(rank, ids) : r.player.PVP2_Prepare(rank, ids));
    } else {
        // The grade league has no ladder, so the reply's rank stays 0.
        isSet = r.player.Can_PVP3_DeckSetting(ids) && r.player.PVP3_Prepare(ids);
    }
    r.reply(r.result(isSet).u8(league).i32(rank).put(ids));
}

// --- Opponents

void listRankOpponents(const Request& r, const Ladder& ladder, int league)
{
    const int own = rankIn(ladder, r.player.profile.uniqueNumber);
    // Without a place on the ladder there is nobody to count from; the two zero bytes stand where
    // the other reply has its two leading bytes.
    if (own == 0)
        return r.send(458, r.result(kNoDeck).zeros(2));
    // Opponents stand above the player, spread wider the lower he is. Rank 57 has step 5 and meets
    // 56, 51, 46, 41, 36 and 31; rank 4 has step 1 and meets 3, 2 and 1. The first gets an empty
    // list.
    const int step = std::max(own / 10, 1);
    std::vector<int> ranks;
    for (int rank = own - 1; rank >= 1 && ranks.size() < kOpponents; rank -= step)
        ranks.push_back(rank);
    PacketWriter out = r.result(1);
    out.u8(0).u8(static_cast<std::uint8_t>(ranks.size())).zeros(4 * kOpponents);
    for (const int rank : ranks)
        writeOpponent(out, r, ladder[static_cast<std::size_t>(rank - 1)], league, rank);
    r.send(458, out);
}

// Strangers with low numbers are the strongest: number 1 has 308400 points, number 100 has 150000.
// Opponent choice and the grade ranking both use this, so a stranger shows the same points in
// both.
int battlePointOf(std::int64_t stranger)
{
    return 310000 - static_cast<int>(stranger) * 1600; // from the best grade down to where everybody begins
}

void chooseGradeOpponents(const Request& r)
{
    PlayerPvp& pvp = r.player.pvp;
    pvp.opponentCount = PlayerPvp::kOpponents;
    constexpr int reach = 6; // each is drawn from strangers of its own
    // Starts two blocks of six below the stranger near the player's level: near 50, the start is
    // 38, and the first two opponents come from 38 to 43 and 44 to 49. Blocks don't overlap, so
    // nobody is drawn twice. The upper bound leaves room for all blocks, so the last draw stays
    // within the strangers.
    const std::int64_t first = std::clamp<std::int64_t>(
        Strangers::nearLevel(r.player.purse.level) - 2 * reach, 1, Strangers::kCount - PlayerPvp::kOpponents * reach);
    for (int i = 0; i < pvp.opponentCount; ++i) {
        const std::int64_t number = first + i * reach + lrand48() % reach;
        const Stranger& stranger = r.world.strangers.get(number);
        // Emptied first, so that nothing of an earlier opponent remains.
        ST_PVP3_PlayerInfo& info = pvp.opponents[static_cast<std::size_t>(i)] = {};
        info.player = stranger.basic;
        info.battlePoint = battlePointOf(number);
        std::copy(stranger.heroes.begin(), stranger.heroes.end(), info.characters);
    }
}

void listGradeOpponents(const Request& r)
{
    const PlayerPvp& pvp = r.player.pvp;
    // The choice is kept in the player, so asking again shows the same opponents until
    // endGradeAttack sets the count to 0. Without battle points none are chosen, and only the
    // opening and closing packets go out.
    if (pvp.battlePoint > 0 && pvp.opponentCount == 0)
        chooseGradeOpponents(r);
    r.send(500, r.result(1).i32(pvp.battlePoint).put(pvp.pvp3Deck));
    if (pvp.battlePoint > 0)
        sendList<ST_PVP3_PlayerInfo>(
            r.client, 501, std::span(pvp.opponents).first(static_cast<std::size_t>(pvp.opponentCount)));
    r.send(502);
}

void listOpponents(const Request& r)
{
    const int league = r.in.u8(16);
    // Any league but 1 and 2 is taken for the grade league.
    if (const Ladder* ladder = ladderOf(r, league))
        listRankOpponents(r, *ladder, league);
    else
        listGradeOpponents(r);
}

// --- Battles

void beginAttack(const Request& r)
{
    const int league = r.in.u8(16);
    const HeroIds ids = heroesAt(r, 17);
    const std::int64_t target = r.in.i64(37);
    const std::int64_t key = randomKey();
    const Ladder* ladder = ladderOf(r, league);
    const int rank = ladder ? rankIn(*ladder, target) : 0;
    // In the two rank leagues the target must be on the ladder, which is checked before the start
    // is tried. The grade league has no rank to check and leaves the decision to PVP3_Start.
    const bool isStarted = league == 1 ? rank > 0 && r.player.PVP1_Start(key, ids, target, rank)
        : league == 2                  ? rank > 0 && r.player.PVP2_Start(key, ids, target, rank)
                                       : r.player.PVP3_Start(key, ids, target);
    // Remembered for endsHere. A failed start puts 0 here, which no end of a battle can match.
    r.save.arenaTarget = isStarted ? target : 0;
    r.reply(r.result(isStarted ? 1 : kInvalidTarget)
                .i64(isStarted ? key : 0)
                .u8(0)
                .i64(key)
                .zeros(4)
                .u8(3)
                .text("lamp", 7));
}

// A battle ends once, and against the one it began with.
bool endsHere(const Request& r, std::int64_t target, std::int64_t log)
{
    // The tests against 0 matter: a failed start leaves arenaTarget at 0 and a finished grade
    // battle leaves battleKey at 0, and a request full of zeros would match both.
    return log > 0 && log == r.player.pvp.battleKey && target == r.save.arenaTarget && target > 0;
}

void keepRecord(std::vector<ArenaRecord>& records, const ArenaRecord& record)
{
    records.push_back(record);
    // Records stand oldest first, so the eleventh pushes out the first.
    if (records.size() > kMostRecords)
        records.erase(records.begin());
}

ArenaRecord recordOf(const Request& r, std::int64_t target, int league)
{
    ArenaRecord record;
    record.isAttack = 1;
    record.opponent = r.world.basicOf(target);
    copyText(record.guild, r.world.guildNameOf(target).c_str());
    record.time = now();
    // Heroes are copied into the record as they are now, so later changes to a deck don't alter
    // it.
    const auto own = deckOf(r, r.player.profile.uniqueNumber, league);
    const auto other = deckOf(r, target, league);
    std::copy(own.begin(), own.end(), record.attackers);
    std::copy(other.begin(), other.end(), record.defenders);
    return record;
}

// The winner takes the place of the one he has beaten.
void endRankAttack(const Request& r)
{
    const std::uint8_t league = r.in.u8(16);
    const bool isWin = r.in.u8(17) != 0;
    const std::int64_t target = r.in.i64(26);
    Ladder* ladder = ladderOf(r, league);
    if (!ladder || !endsHere(r, target, r.in.i64(38)))
        return r.refuse();

    // Both ranks are read now, not taken from the start of the battle, as others may have moved
    // meanwhile.
    const int own = rankIn(*ladder, r.player.profile.uniqueNumber);
    const int other = rankIn(*ladder, target);
    // Only a win over a better placed opponent moves anybody. From rank 12 a win over rank 7 swaps
    // the two, and the record holds 12 to 7 and 7 to 12. An own rank of 0 never passes, so the
    // swap can't reach in front of the ladder.
    const bool isClimb = isWin && other > 0 && other < own;
    if (isClimb)
        std::swap((*ladder)[static_cast<std::size_t>(own - 1)], (*ladder)[static_cast<std::size_t>(other - 1)]);
    const int rank = isClimb ? other : own;
    ArenaRecord record = recordOf(r, target, league);
    record.ranks = {{own, rank}, {other, isClimb ? own : other}};
    keepRecord(r.save.arenaRecords[league == 2], record);

    // Taken before the battle is closed and the prizes are granted, so that the reply tells the
    // change from both together.
    const std::int64_t exp = r.player.purse.exp;
    ST_Point reward;
    ST_Point reward2;
    // Gets the rank after the swap, so a climber is rewarded for his new place.
    league == 1 ? r.player.PVP1_End(isWin, rank, reward, reward2) : r.player.PVP2_End(isWin, rank, reward, reward2);
    for (const ST_Point& prize : {reward, reward2})
        r.player.grantUpToCap(prize.type, prize.value, prize.param);
    r.reply(r.result(1).u8(league).i32(rank).i16(static_cast<std::int16_t>(r.player.purse.exp - exp)));
}

void endGradeAttack(const Request& r)
{
    const bool isWin = r.in.u8(16) != 0;
    const std::int64_t target = r.in.i64(25);
    int points = 0;
    int change = 0;
    // The identity of the battle is checked first; CanPVP3_End then works out points and change,
    // which PVP3_End below applies.
    if (!endsHere(r, target, r.in.i64(33)) || !r.player.CanPVP3_End(target, isWin, points, change))
        return r.refuse();
    r.player.PVP3_End(target, points, change);
    ArenaRecord record = recordOf(r, target, kGradeLeague);
    record.isWon = isWin;
    record.pointChange = static_cast<float>(change);
    keepRecord(r.save.arenaRecords[2], record);
    // With the key at 0 endsHere refuses the same battle a second time.
    r.player.pvp.battleKey = 0;
    r.player.pvp.opponentCount = 0; // others next time
    r.reply(r.result(1).u8(isWin).i32(points).i32(change));
}

void listRecords(const Request& r)
{
    const int league = r.in.u8(16);
    const bool isGrade = league == kGradeLeague;
    // The two kinds of league use separate packet numbers but the same pattern: begin, begin + 1
    // with the records, begin + 2 as the end.
    const std::uint16_t begin = isGrade ? 510 : 465;
    r.send(begin);
    // Must come before the list is indexed. An unknown league still gets both ends of the frame.
    if (league < 1 || league > kGradeLeague)
        return r.send(begin + 2);
    // Index 0 and 1 are the rank leagues and 2 is the grade league, the same places that the two
    // ending handlers write to.
    const auto& records = r.save.arenaRecords[static_cast<std::size_t>(league - 1)];
    PacketWriter out;
    out.u8(0).u8(static_cast<std::uint8_t>(records.size()));
    for (const ArenaRecord& record : records) {
        out.i64(0).u8(record.isAttack).put(record.opponent).raw(record.guild, sizeof record.guild).u8(record.isWon);
        // The one field that differs: points won or lost in the grade league, ranks before and
        // after in the others.
        isGrade ? out.f32(record.pointChange) : out.put(record.ranks);
        out.i32(record.time).raw(record.attackers, sizeof record.attackers);
        out.raw(record.defenders, sizeof record.defenders);
    }
    r.send(begin + 1, out);
    r.send(begin + 2);
}

void chargeStamina(const Request& r)
{
    int crystals = 0;
    r.reply(r.result(r.player.PVPStaminaCharge(r.in.u8(16), crystals)).u8(r.in.u8(16)));
}

// --- Rankings

constexpr std::size_t kRankingRows = 30;

// Kinds after SEASON carry no reward; rewardOf relies on this order.
enum RankingKind { DAILY = 1, WEEKLY, SEASON, BY_STRENGTH, BY_LEVEL };

int rewardOf(const Request& r, int league, int kind, int rank)
{
    const auto& table = *r.player.GetPVPInfoMgr();
    const auto* info = league == 1 ? table.GetPVP1Reward_Info(rank) : table.GetPVP2Reward_Info(rank);
    // A rank without a table row gives 0. Daily shows the first reward, weekly and season both
    // show the season's.
    return !info || kind > SEASON ? 0 : kind == DAILY ? int{info->rewards[0].value} : int{info->seasonReward.value};
}

// The best ones, and whoever asks.
void listRanking(const Request& r)
{
    const int league = r.in.u8(16);
    const int kind = r.in.u8(17);
    r.send(469);
    if (const Ladder* ladder = ladderOf(r, league)) {
        // Sorted as a copy, because the order of the real ladder is everybody's rank. For the
        // first three kinds the ladder's order is kept as it is, and with the stable sort equals
        // stay in it too.
        Ladder listed = *ladder;
        const auto worth = [&](std::int64_t number) {
            return kind == BY_STRENGTH ? r.world.powerOf(number) : int{r.world.basicOf(number).level};
        };
        if (kind == BY_STRENGTH || kind == BY_LEVEL)
            std::stable_sort(listed.begin(), listed.end(), [&](auto a, auto b) { return worth(a) > worth(b); });
        std::vector<int> ranks;
        for (std::size_t i = 0; i < std::min(listed.size(), kRankingRows); ++i)
            ranks.push_back(static_cast<int>(i) + 1);
        // Whoever asks from below the listed rows takes the last one: rank 57 of 80 gets rows 1 to
        // 29 and 57. An own rank above 0 means that the list has entries, so there is a last row
        // to replace.
        if (const int own = rankIn(listed, r.player.profile.uniqueNumber); own > static_cast<int>(ranks.size()))
            ranks.back() = own;

        PacketWriter out;
        out.u8(0).u8(static_cast<std::uint8_t>(ranks.size()));
        for (const int rank : ranks)
            out.i32(rewardOf(r, league, kind, rank));
        // The reward field has a fixed length of 30 numbers. With 12 rows, 18 numbers or 72 bytes
        // are filled with zeros, so that the rows begin where the client looks for them.
        out.zeros(4 * (kRankingRows - ranks.size()));
        for (const int rank : ranks)
            writeRow(out, r, listed[static_cast<std::size_t>(rank - 1)], rank);
        r.send(470, out);
    }
    r.send(471);
}

void showDeck(const Request& r)
{
    PacketWriter out;
    out.u8(1);
    // The rank is the one in the request, repeated and not looked up.
    writeOpponent(out, r, r.in.i64(18), r.in.u8(16), r.in.i32(26));
    r.reply(out);
}

void listGradeRanking(const Request& r)
{
    int lowest = 0;
    int highest = 0;
    r.player.GetPVP3GradeInfoMgr()->GetBattlePointByPVP3RankingGroup(r.in.u8(16), lowest, highest);
    // Ranks the player who asks among all strangers; other players don't appear.
    std::vector<std::pair<int, std::int64_t>> ranked{{r.player.pvp.battlePoint, r.player.profile.uniqueNumber}};
    for (std::int64_t number = 1; number <= Strangers::kCount; ++number)
        ranked.emplace_back(battlePointOf(number), number);
    // The group's limits count in hundreds of points: 308400 becomes 3084 and stays when the
    // limits are 3000 and 3100. The player himself drops out too when he is in another group.
    std::erase_if(ranked, [&](const auto& row) { return row.first / 100 < lowest || row.first / 100 > highest; });
    // Sorting backwards puts the most points first, and among equals the higher number.
    std::sort(ranked.rbegin(), ranked.rend());
    ranked.resize(std::min(ranked.size(), kRankingRows));

    PacketWriter out;
    out.u8(static_cast<std::uint8_t>(ranked.size()));
    for (const auto& [point, number] : ranked)
        out.i32(0).put(r.world.basicOf(number)).i32(point).text(r.world.guildNameOf(number), 32);
    r.send(507);
    r.send(508, out);
    r.send(509);
}

// --- Underground tower

void winUnderground(const Request& r)
{
    // This request has its fields from byte 8 on, with the heroes at 18, where the others here
    // begin at 16.
    const std::int16_t stage = r.in.i16(8);
    int playerExp = 0;
    int heroExp = 0;
    ST_Point reward;
    // The order matters: the first call checks the stage and fills both amounts of experience, the
    // second fills the reward, and the third receives all of them. Each runs only if the one
    // before succeeded, and a failure is answered with stage 0.
    const bool isDone = r.player.CanReceivePVPUnderGroundResult(stage, playerExp, heroExp)
        && r.player.PVPUnderGroundGetReward(stage, reward)
        && r.player.PVPUnderGroundResult(stage, reward, playerExp, heroExp, heroesAt(r, 18));
    r.reply(r.result(isDone).i32(0).i16(isDone ? stage : std::int16_t{0}).put(reward));
}

// The league number inside the packet, not the row, chooses between ladder and grade league,
// except for the requests that end a grade battle or list its ranking.
constexpr RequestRow kRows[] = {
    {request::LoadLeague, reply::LeagueStatus, tellSeason},
    {request::EndUndergroundBattle, reply::UndergroundWon, winUnderground, 0, 10},
    {request::SetLeagueDeck, reply::LeagueDeckSet, setDeck},
    {request::ListLeagueOpponents, reply::LeagueOpponents, listOpponents},
    {request::BeginLeagueAttack, reply::LeagueAttackBegun, beginAttack},
    {request::EndLeagueAttack, reply::LeagueAttackEnded, endRankAttack},
    {request::ListLeagueRecords, reply::LeagueRecordsEnd, listRecords},
    {request::ListLeagueRankings, reply::LeagueRankingsEnd, listRanking},
    {request::LoadLeagueRankingDeck, reply::LeagueRankingOwn, showDeck},
    {request::BuyLeagueStamina, reply::LeagueStaminaBought, chargeStamina},
    {request::EndSpecialAttack, reply::SpecialAttackEnded, endGradeAttack},
    {request::ListSpecialRankings, reply::SpecialRankingsEnd, listGradeRanking},
    {616, 0, [](const Request&) {}}, // statistics
};

}

RequestRows arenaRequests()
{
    return kRows;
}

}
