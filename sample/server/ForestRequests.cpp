// The mysterious forest: heroes gather there, and rob what others have gathered.
#include "Families.h"

#include "Accounts.h"
#include "Guilds.h"
#include "data/CharacterStat.h"
#include "data/MysteriousForestInfoMgr.h"

namespace server {
namespace {

// The name stands for the player's own server in attack records, for the server of a found enemy,
// and in the packet that says no enemy is searched.
constexpr const char* kServerName = "Lantern";
constexpr int kHour = 3600;
constexpr int kGathered = 1; // kind of a gathering: game money; growth potions otherwise

enum SearchResult { FOUND = 1, NOBODY = 2 };

// The client reckons with the same yield when it changes a team.
float yieldOf(const Player& player, std::span<const ST_Character> heroes, int kind)
{
    // Places with an id of 0 or below are empty and add no power. A team without heroes therefore
    // reaches forestYieldPerMinute with power 0, and beginGathering refuses any yield that isn't
    // above zero.
    int power = 0;
    for (const ST_Character& hero : heroes)
        if (hero.id > 0)
            power += GetCharacterBattlePower(hero, player.GetCharacterInfoMgr(), player.GetItemInfoMgr(),
                player.GetSkillInfoMgr(), player.GetWeaponInfoMgr());
    return Player::forestYieldPerMinute(kind, power);
}

// Somebody comes by from time to time and tries his luck with one of the player's teams.
void letRobbersCome(const Request& r)
{
    // The same 2400 seconds serve two tests: the time since the last recorded attack, and the time
    // a gathering must have run since its startTime.
    constexpr int pause = 40 * 60;
    constexpr std::size_t mostRecords = 50;
    auto& attacks = r.save.forestAttacks;
    // The list of records is also the clock. The time of its last entry decides whether somebody
    // may come again, and with an empty list a robber may come at once.
    if (!attacks.empty() && now() - attacks.back().time < pause)
        return;
    // The first slot that is still gathering and has run for 40 minutes is attacked, and the
    // return at the end of the loop body leaves the later slots alone. A robbery sets startTime to
    // now, so a robbed slot is passed over for the next 40 minutes too.
    for (ST_MysteriousForest_GatherStatus& gather : r.player.forest.gatherSlots) {
        if (gather.endTime <= now() || now() - gather.startTime < pause)
            continue;
        const std::int64_t near = Strangers::nearLevel(r.player.purse.level);
        // The draw adds 0 to 19 to near, and the clamp keeps the sum a valid stranger number: with
        // near at kCount - 5, a draw of 12 would lead to kCount + 7 and becomes kCount.
        const Stranger& robber =
            r.world.strangers.get(std::clamp<std::int64_t>(near + lrand48() % 20, 1, Strangers::kCount));
        ST_MysteriousForest_DefenseLog attack;
        // Ids count on from the newest record, not from the size of the list. With 50 records
        // ending at id 80 the next one is 81, so an id isn't given twice while records remain, and
        // rewardAttacks can find a record by it.
        attack.id = attacks.empty() ? 1 : attacks.back().id + 1;
        attack.serverNumber = 1;
        copyText(attack.serverName, kServerName);
        attack.attacker = robber.basic;
        attack.time = now();
        attack.isRobbed = lrand48() % 2 == 0;
        attack.type = gather.type;
        std::copy(std::begin(gather.characters), std::end(gather.characters), attack.defenders);
        std::copy(robber.heroes.begin(), robber.heroes.end(), attack.attackers);
        for (int place = 0; place < kDeckSize; ++place) {
            // The first value is 0 for the side that lost and -1 for the side that won, so the two
            // lines must stay mirror images of each other.
            attack.defenderStatuses[place] = {attack.isRobbed ? 0 : -1, 400, -1};
            attack.attackerStatuses[place] = {attack.isRobbed ? -1 : 0, 400, -1};
        }
        if (attack.isRobbed) {
            // The loot and what is left are both reckoned from the gathering as it was before the
            // robbery. They must come before startTime is moved, as both hand gather itself to the
            // helpers.
            attack.amount = GetAvailableStealValue(gather, now());
            gather.gathered = gatheredUntil(gather, now()) - robbedShare(gather, now());
            gather.startTime = now();
            r.send(197, PacketWriter().u8(gather.slot).i32(now()));
        }
        attacks.push_back(attack);
        // Records stand in order of time, so dropping the front keeps the latest 50. The newest
        // must stay at the back, because both the pause and the next id are read from there.
        if (attacks.size() > mostRecords)
            attacks.erase(attacks.begin());
        return;
    }
}

void showForest(const Request& r)
{
    const PlayerForest& forest = r.player.forest;
    for (std::uint8_t slot = 0; slot < kForestSlots; ++slot) {
        // A slot without a gathering is sent as well, as a blank status that carries its slot
        // number.
        ST_MysteriousForest_GatherStatus empty;
        empty.slot = slot;
        r.send(179, PacketWriter().put(r.player.IsGatherStatus(slot) ? forest.gatherSlots[slot] : empty));
    }
    // The slots have gone out by now, so their packets show the gatherings before any robbery. If
    // one happens here, packet 197 follows and gives the new start time of the robbed slot.
    letRobbersCome(r);
    if (!forest.searched || forest.searched->value <= 0) {
        r.send(180, PacketWriter().i16(0).raw(kServerName, std::strlen(kServerName)));
    } else {
        const ST_MysteriousForest_SearchedData& found = *forest.searched;
        r.send(180,
            PacketWriter()
                .i16(found.value)
                .raw(found.text, sizeof found.text)
                .put(found.enemy)
                .put(found.enemyStatuses));
        constexpr std::size_t places = 64;
        // The count only decides whether packet 181 is sent. Both arrays then go out with all 64
        // places, however few are used.
        const std::size_t used = std::min<std::size_t>(found.usedCount, places);
        if (used > 0)
            r.send(181,
                PacketWriter()
                    .u8(1)
                    .raw(found.usedStatuses, places * sizeof found.usedStatuses[0])
                    .raw(found.usedCharacters, places * sizeof found.usedCharacters[0]));
    }
    r.player.forest.isOpen = true;
    r.send(182);
}

void beginGathering(const Request& r)
{
    const std::uint8_t slot = r.in.u8(16);
    const std::uint8_t kind = r.in.u8(17);
    const std::uint8_t tree = r.in.u8(18);
    const auto ids = r.in.at<HeroIds>(19);
    // The value of tree is also the length of the gathering in hours: 3 leads to an endTime 10800
    // seconds after the start. A new kind of tree has to be allowed here, and endGathering derives
    // its rewards from the same number.
    const bool isTree = tree == 1 || tree == 3 || tree == 10;
    if (!r.player.CanGahterStart(slot) || (kind != 1 && kind != 2) || !isTree)
        return r.refuse();
    ST_MysteriousForest_GatherStatus gather;
    gather.slot = slot;
    gather.type = kind;
    gather.tree = tree;
    gather.startTime = now();
    gather.endTime = gather.startTime + tree * kHour;
    gather.multiplier = 1;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        // A hero who is already in use in the forest is treated like one the player doesn't have:
        // the place stays blank and the others still go.
        const ST_Character* hero = r.player.IsMysteriousUseCharacter(ids[i]) ? nullptr : r.player.GetCharacter(ids[i]);
        if (hero)
            gather.characters[i] = *hero;
    }
    // The yield is taken from the heroes that were really placed, so a request in which every id
    // was dropped ends in a refusal when no yield comes out. Nothing has been stored up to this
    // point.
    gather.yieldPerMinute = yieldOf(r.player, gather.characters, kind);
    if (gather.yieldPerMinute <= 0)
        return r.refuse();
    r.player.SetMysteriousForest_GatherStatus(gather);
    r.reply(r.result(1).put(gather));
}

void changeGatherers(const Request& r)
{
    const std::uint8_t slot = r.in.u8(16);
    if (slot >= kForestSlots || !r.player.IsGatherStatus(slot))
        return r.refuse();
    // This is a copy, so the old yield and start time stay at hand whatever the change of team
    // does to the slot.
    const ST_MysteriousForest_GatherStatus gather = r.player.forest.gatherSlots[slot];
    std::array<ST_Character, kDeckSize> heroes;
    // The client sends whole hero records, but only the id at the start of each is read. The hero
    // himself comes from the player's own data.
    for (std::size_t i = 0; i < heroes.size(); ++i)
        if (const ST_Character* hero = r.player.GetCharacter(r.in.i32(17 + i * sizeof(ST_Character))))
            heroes[i] = *hero;
    // What the old team has gathered is settled before the new yield applies. Time after endTime
    // doesn't count: a change ten minutes too late is reckoned as if made at endTime.
    const float gathered = gatheredUntil(gather, std::min(now(), int{gather.endTime}));
    const float yield = yieldOf(r.player, heroes, gather.type);
    r.player.SetMysteriousForest_GatherDeckAlter(slot, yield, now(), gathered, heroes);
    r.reply(r.result(1).u8(slot).i32(now()).f32(gathered));
}

void endGathering(const Request& r)
{
    const std::uint8_t slot = r.in.u8(16);
    if (slot >= kForestSlots || !r.player.IsGatherStatus(slot) || r.player.forest.gatherSlots[slot].endTime > now())
        return r.refuse();
    const ST_MysteriousForest_GatherStatus gather = r.player.forest.gatherSlots[slot];
    // The fraction is cut off and at least 1 is paid, so a stock of 0.7 gives 1 and one of 12.9
    // gives 12.
    const int amount = std::max(static_cast<int>(gatheredUntil(gather, gather.endTime)), 1);
    const std::uint8_t crystals = gather.tree;
    // Whole division: trees 1, 3 and 10 give 0, 1 and 3 stones, next to 1, 3 and 10 crystals.
    const std::uint8_t stones = gather.tree / 3;
    ST_Point received[3];
    r.player.SetMysteriousForest_GatherEnd(
        slot, gather.type, amount, gather.multiplier, crystals, stones, received[0], received[1], received[2]);
    r.reply(r.result(1).u8(slot).u8(gather.type).u8(gather.multiplier).i32(amount).u8(crystals).u8(stones));
}

ST_MysteriousForest_GatherStatusWithPlayerData findGatherer(const Request& r)
{
    const std::int64_t near = Strangers::nearLevel(r.player.purse.level);
    // The draw runs from 5 below near to 14 above it, then is held between 1 and kCount.
    const std::int64_t number = std::clamp<std::int64_t>(near + lrand48() % 20 - 5, 1, Strangers::kCount);
    const Stranger& stranger = r.world.strangers.get(number);
    ST_MysteriousForest_GatherStatusWithPlayerData found;
    found.serverNumber = 1;
    copyText(found.serverName, kServerName);
    found.player = stranger.basic;
    ST_MysteriousForest_GatherStatus& gather = found.gather;
    gather.type = static_cast<std::uint8_t>(lrand48() % 2 + 1);
    // The made-up gathering fits its tree of three hours: it began one hour ago and ends in two.
    gather.tree = 3;
    gather.startTime = now() - kHour;
    gather.endTime = gather.robDeadline = now() + 2 * kHour;
    gather.multiplier = 1;
    std::copy(stranger.heroes.begin(), stranger.heroes.end(), gather.characters);
    gather.yieldPerMinute = yieldOf(r.player, gather.characters, gather.type);
    return found;
}

void searchEnemy(const Request& r)
{
    int fee = 0;
    if (!r.player.CanMysteriousForest_EnemySearch_Start(fee))
        return r.refuse();
    const auto found = findGatherer(r);
    r.player.SetMysteriousForest_EnemySearch_Start(fee);
    r.player.SetMysteriousForest_EnemySearch_Result(found.serverNumber, found.serverName, found);
    // Loot of an earlier robbery has to go here. endRobbery reckons new loot only while the amount
    // is 0, so an old amount would be paid for the new enemy.
    r.save.loot = {};
    r.reply(r.result(FOUND).i16(found.serverNumber).raw(found.serverName, sizeof found.serverName).put(found));
}

using Fighter = Player::Fighter;

void beginRobbery(const Request& r)
{
    constexpr int notForHire = 3;
    const auto ids = r.in.at<HeroIds>(27);
    const std::int64_t owner = r.in.i64(47);
    const std::size_t place = r.in.u8(55);
    auto& searched = r.player.forest.searched;
    if (!searched || searched->value <= 0)
        return r.reply(r.result(2));
    std::optional<ST_MercenaryCharacterWithPlayerDataAndBattleStatus> hired;
    // A mercenary is wanted only if an owner is named and the place lies within the team. The one
    // already kept with this enemy may fight again; another is hired only while none is kept, and
    // any other wish is answered with notForHire.
    if (owner > 0 && place < ids.size()) {
        const auto& known = searched->mercenary;
        if (known.ownerUniqueNumber == owner && known.character.id == ids[place])
            hired = known;
        else if (known.ownerUniqueNumber <= 0)
            hired = hireMercenary(r.world, r.player, owner, ids[place], MERCENARY_FOREST);
        if (!hired)
            return r.reply(r.result(notForHire));
    }
    // The pointer leads into the local optional, which lives until the end of this function.
    const int result = r.player.SetMysteriousForest_AttackStart(ids, hired ? &*hired : nullptr);
    if (result == 1)
        r.player.dailyQuests().IncreaseDailyQuestClearCount(QUEST_FOREST_ATTACK, 1, now());
    r.reply(r.result(result));
}

void keepWounds(const Request& r, bool isWin)
{
    // The search is read without a test, so the caller must have made sure that there is one, as
    // endRobbery does.
    const auto& enemy = r.player.forest.searched->enemy.gather;
    const auto statuses = r.in.at<std::array<ST_CharacterBattleStatus, kDeckSize>>(107);
    const auto own = r.in.at<std::array<Fighter, kDeckSize>>(28);
    std::vector<Fighter> enemies; // a battle closes the gaps in a team
    // The client numbers the enemies without gaps. For ids 7, 0, 9 the statuses 0 and 1 belong to
    // heroes 7 and 9, which is why the index is the size of the list so far and not the place in
    // the team.
    for (const ST_Character& hero : enemy.characters)
        if (hero.id > 0)
            enemies.push_back({hero.id, statuses[enemies.size()]});
    const std::size_t place = r.in.u8(106);
    const bool isHired = r.in.i64(98) > 0 && place < own.size();
    r.player.SetMysteriousForest_AttackResult(isWin, own, enemies, isHired ? int{own[place].characterId} : 0);
}

void endRobbery(const Request& r)
{
    auto& searched = r.player.forest.searched;
    if (!searched || searched->value <= 0 || searched->enemy.player.uniqueNumber != r.in.i64(18))
        return r.refuse();
    const bool isWin = r.in.u8(27) != 0;
    keepWounds(r, isWin);
    Loot& loot = r.save.loot;
    // The loot is reckoned once and kept in the save until it is paid. A repeated report of the
    // same victory finds an amount above 0 and is answered with the same figures.
    if (isWin && loot.amount == 0) {
        const auto& gather = searched->enemy.gather;
        std::int32_t bonus = 0;
        std::uint8_t type = POINT_CRYSTAL;
        r.player.GetMysteriousForestInfoMgr()->GetBattlen_WinReward(type, bonus);
        loot = {GetAvailableStealValue(gather, now()), type, static_cast<std::uint8_t>(std::clamp(bonus, 0, 255)),
            searched->enemy.gather.type};
    }
    // Both forms have the same length after the result: 4 + 1 + 1 + 2 bytes for a victory, 8 zeros
    // for a defeat.
    r.reply(isWin ? r.result(1).i32(loot.amount).u8(loot.bonusType).u8(loot.bonus).i16(0) : r.result(1).zeros(8));
}

Loot payLoot(Save& save)
{
    constexpr std::int32_t potion = 1203;
    // The loot is taken out of the save before anything is granted, so a second call finds an
    // amount of 0 and pays nothing. Callers tell from the returned amount whether there was
    // something to pay.
    const Loot loot = std::exchange(save.loot, {});
    if (loot.amount <= 0)
        return loot;
    if (loot.kind == kGathered)
        save.player.grantUpToCap(POINT_GAME_MONEY, loot.amount);
    else
        save.player.grantUpToCap(POINT_ITEM, loot.amount, potion);
    save.player.grantUpToCap(loot.bonusType, loot.bonus);
    // Payment also ends the search, so the next robbery needs a new one.
    save.player.SetMysteriousForest_EnemySearch_Init();
    return loot;
}

void takeLoot(const Request& r)
{
    const Loot loot = payLoot(r.save);
    if (loot.amount <= 0)
        return r.refuse();
    r.reply(r.result(1).u8(0).i32(loot.amount).u8(loot.bonusType).u8(loot.bonus));
}

void chargeStamina(const Request& r)
{
    int crystals = 0;
    r.replyIf(r.player.MysteriousForestStaminaCharge(crystals));
}

void listAttacks(const Request& r)
{
    // This comes before the list is opened, so an attack that happens now is already among the
    // records sent below.
    letRobbersCome(r);
    r.send(201);
    for (const auto& attack : r.save.forestAttacks)
        r.send(202, PacketWriter().put(attack));
    r.send(203);
}

// A point of stamina for each attack, whoever has won.
int rewardAttacks(const Request& r)
{
    constexpr std::size_t most = 32;
    int rewarded = 0;
    // Ids without a record are passed over. An id named twice counts once, because the first pass
    // marks the record and the second then fails the isRewarded test.
    for (const std::int64_t id : r.in.records<std::int64_t>(16, 17, most))
        for (auto& attack : r.save.forestAttacks)
            if (attack.id == id && attack.isRewarded == 0 && r.player.MysteriousForestDefenseRewardReceive(1)) {
                attack.isRewarded = 1;
                ++rewarded;
            }
    return rewarded;
}
void rewardAttack(const Request& r)
{
    r.replyIf(rewardAttacks(r) > 0);
}
void rewardAllAttacks(const Request& r)
{
    const int rewarded = rewardAttacks(r);
    r.reply(PacketWriter().i32(rewarded).i32(rewarded).i32(rewarded > 0));
}

constexpr RequestRow kRows[] = {
    {request::LoadForest, reply::ForestLoaded, showForest},
    {request::BeginGathering, reply::ForestGatherBegun, beginGathering},
    {request::ChangeGatherers, reply::ForestDeckChanged, changeGatherers},
    {request::EndGathering, reply::ForestGatherEnded, endGathering},
    {request::SearchForestEnemy, reply::ForestEnemyFound, searchEnemy},
    {request::BeginRobbery, reply::ForestAttackBegun, beginRobbery},
    {request::EndRobbery, reply::ForestAttackEnded, endRobbery},
    {request::ReceiveForestLoot, reply::ForestLootReceived, takeLoot},
    {request::BuyForestStamina, reply::ForestStaminaBought, chargeStamina},
    {request::ListForestDefences, reply::ForestDefencesEnd, listAttacks},
    {request::RewardForestDefence, reply::ForestDefenceRewarded, rewardAttack},
    {request::RewardForestDefences, reply::ForestDefencesRewarded, rewardAllAttacks},
};

}

void payForgottenLoot(Save& save)
{
    // While a search is still there, the loot is left for takeLoot to pay.
    if (!save.player.forest.searched)
        payLoot(save);
}

RequestRows forestRequests()
{
    return kRows;
}

}
