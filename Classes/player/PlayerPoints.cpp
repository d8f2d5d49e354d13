/*
 * Reads, caps, gains and spends the player's points, with a table that tells where each type is
 * stored. Changes pass through ChangePoint: gains are cut or refused by the room under the cap,
 * spending is tested against what the player has, and both end in the same booking step. The pay
 * and grant helpers wrap this and let an amount of 0 succeed. Types that refill with time are kept
 * as a stored value and a start time, and their rule is looked up afresh on each use. A rise in
 * level or VIP can lift a maximum, so that code also restarts stopped clocks.
 */
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/PlayerInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "player/GameDay.h"
#include "player/Player.h"

constexpr int kAlarmSkillPoint = 5;
constexpr int kAlarmStamina = 6;
constexpr int kBaseSkillPoints = 10;
// Ceiling for values that have to fit in one byte.
constexpr int kByteLimit = 255;

// How a point type is held: a plain counter, a refilling clock, or (neither) a store of its own.
struct PointRow {
    int type;
    int cap = 0; // 0: none, or one that the tables give
    // Pointers to members, so that one constant table serves the purse of whichever player is
    // asked.
    int PlayerPurse::*counter = nullptr;
    RegenClock PlayerPurse::*clock = nullptr;
};

// findPoint uses the type minus 1 as the index, so the rows must follow the order of the enum from
// POINT_ITEM on without a gap. A cap of 0 doesn't always mean unlimited: findRoom asks the level
// tables for experience, and the clock rules and ChangePVP3Stamina set limits of their own.
static constexpr PointRow kPoints[] = {
    {POINT_ITEM, ItemMgr::kMaxCount},
    {POINT_STAMINA, 99999, nullptr, &PlayerPurse::stamina},
    {POINT_CRYSTAL, 99999999, &PlayerPurse::crystals},
    {POINT_GAME_MONEY, 99999999},
    {POINT_FOREST_STAMINA, 99, nullptr, &PlayerPurse::forestStamina},
    {POINT_TOWER_MEDAL, 99999999, &PlayerPurse::towerMedals},
    {POINT_PVP_MEDAL, 99999999, &PlayerPurse::pvpMedals},
    {POINT_PVP3, 99999999, &PlayerPurse::pvp3Points},
    {POINT_GUILD_MEDAL, 99999999, &PlayerPurse::guildMedals},
    {POINT_SKILL, 0, nullptr, &PlayerPurse::skillPoint},
    {POINT_PLAYER_EXP},
    {POINT_PVP1_STAMINA, 0, nullptr, &PlayerPurse::pvp1Stamina},
    {POINT_PVP3_STAMINA, 0, &PlayerPurse::pvp3Stamina},
    {POINT_HERO},
    {POINT_HERO_EXP},
    {POINT_COLLECTION_MEDAL, 99999999, &PlayerPurse::collectionMedals},
    {POINT_SUMMON_STONE, 99999999, &PlayerPurse::summonStones},
    {POINT_PVP2_STAMINA, 0, nullptr, &PlayerPurse::pvp2Stamina},
    {POINT_GUILD_WAR, 99999999, &PlayerPurse::guildWarPoints},
};

// 3000000000 becomes 2147483647. The lower end is -2147483647, so the result can be negated
// without overflow.
static int clampToInt(std::int64_t value)
{
    constexpr std::int64_t limit = std::numeric_limits<std::int32_t>::max();
    return static_cast<int>(std::clamp(value, -limit, limit));
}

// Gives null for a type outside the table; most callers turn that into 0 or a refusal.
static const PointRow* findPoint(std::int64_t type)
{
    return type >= POINT_ITEM && type <= POINT_GUILD_WAR ? &kPoints[type - 1] : nullptr;
}

// For a refilling type this is the value as last stored, without what has grown back since.
// currentPoint is the one that counts up to now, and spending is tested with that.
std::int64_t Player::GetPointValue(std::int64_t type, int param) const
{
    const PointRow* row = findPoint(type);
    if (!row)
        return 0;
    return row->clock ? (purse.*row->clock).stored : currentPoint(row->type, param);
}

// `param` is the item or hero id for the types that need one and is ignored by the rest. A hero
// counts as 1 or 0.
std::int64_t Player::currentPoint(int type, int param) const
{
    const PointRow* row = findPoint(type);
    if (!row)
        return 0;
    if (row->counter)
        return purse.*row->counter;
    if (row->clock)
        return currentClock(type);
    switch (type) {
    case POINT_ITEM:
        return GetItemCount(param);
    case POINT_GAME_MONEY:
        return purse.gameMoney;
    case POINT_PLAYER_EXP:
        return purse.exp;
    case POINT_HERO:
        return HasCharacter(param);
    case POINT_HERO_EXP:
        return GetCharacterExp(param);
    default:
        return 0;
    }
}

bool Player::HasPoint(int type, std::int64_t amount, int param) const
{
    // An amount of 0 is "not held" here, which is why canPay and pay handle 0 themselves. Both
    // kinds of experience can't be spent, and this line is what makes spendPoint refuse them.
    if (amount < 1 || type == POINT_PLAYER_EXP || type == POINT_HERO_EXP)
        return false;
    if (type == POINT_HERO)
        return HasCharacter(param);
    return currentPoint(type, param) >= amount;
}

// How much of a gain fits. Some types have no cap: there everything does.
bool Player::findRoom(int type, std::int64_t amount, int param, bool& isCapped, std::int64_t& room) const
{
    // `room` and `isCapped` are set only when the result is true. False means that the gain is
    // impossible as such: no positive amount, an unknown type, no stack for the item, or a hero
    // the player lacks.
    const PointRow* row = findPoint(type);
    if (amount <= 0 || !row)
        return false;

    if (type == POINT_ITEM && (param < 1 || !items_.hasStackFor(param)))
        return false;

    std::int64_t cap = row->cap;
    // Without the level table the cap stays 0, so the gain counts as uncapped.
    if (type == POINT_PLAYER_EXP && GetPlayerInfoMgr())
        cap = GetPlayerInfoMgr()->GetMaxExp();
    if (type == POINT_HERO_EXP) {
        const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
        const auto* top = heroes && HasCharacter(param)
            ? heroes->GetCharacterLevelInfo(static_cast<std::int16_t>(Get_Character_MaxLevel(param)))
            : nullptr;
        if (!top)
            return false;
        // A hero can fill up the last level it may reach: if that level starts at 900 and needs
        // 100, the cap is 1000.
        cap = std::int64_t{top->slAccrueExp} + top->slNeedExp;
    }
    isCapped = cap > 0;
    // Holding 95 under a cap of 99, a gain of 10 has room for 4. The room turns negative when the
    // player is already above the cap, and callers have to expect that.
    room = isCapped ? std::min(amount, cap - currentPoint(type, param)) : amount;
    return true;
}

bool Player::CanReceivePoint(int type, std::int64_t amount, int param, int& receivable, bool partial) const
{
    receivable = 0;
    bool isCapped = false;
    std::int64_t room = 0;
    if (!findRoom(type, amount, param, isCapped, room))
        return false;
    // For a type without a cap `receivable` stays 0 although everything fits, so 0 together with
    // true doesn't mean that there is no room.
    if (!isCapped)
        return true;
    receivable = static_cast<int>(room);
    // With `partial` a full store still counts as able to receive, with 0 as the amount. Otherwise
    // the whole gain has to fit.
    return partial ? room >= 0 : room == amount;
}

// The way in for gains (amount above 0) and spending (below 0). `partial` matters for gains only:
// it allows the part that fits, while spending is all or nothing. `applied` tells what really
// happened.
bool Player::ChangePoint(int type, std::int64_t amount, int param, ST_Point& applied, bool partial)
{
    if (amount == 0)
        return false;
    // Filled with what was asked for; the booking step later replaces the value. The range test
    // keeps a type that doesn't fit from being narrowed to a byte.
    if (type >= 0 && type <= POINT_TYPE_MAX)
        applied = {static_cast<std::uint8_t>(type), clampToInt(amount), param};
    if (amount < 0)
        return spendPoint(type, amount, param, applied);
    if (type == POINT_HERO)
        return grantCharacter(param, applied, partial);
    // For this type the amount is a number of days and `param` the VIP level: 3 sets the end to
    // three days from now.
    if (type == POINT_VIP_TRIAL) {
        SetVIPExperienceData(getCurrentTimeT() + amount * kDaySeconds, param);
        return true;
    }

    bool isCapped = false;
    std::int64_t room = 0;
    // With room for 4 out of 10, a partial gain goes on with 4, and a full one is refused before
    // anything has changed.
    if (!findRoom(type, amount, param, isCapped, room) || room < 0 || (!partial && room < amount))
        return false;
    // Only a partial gain gets here. A store that is already full is a success, and the emptied
    // `applied` shows that nothing was added.
    if (room == 0) {
        applied.Init();
        return true;
    }
    return gainPoint(type, room, param, applied);
}

bool Player::spendPoint(int type, std::int64_t amount, int param, ST_Point& applied)
{
    const PointRow* row = findPoint(type);
    // Heroes need a test of their own: HasPoint is true for an owned hero, so without it the
    // spending would go through.
    if (!row || type == POINT_HERO || !HasPoint(type, -amount, param))
        return false;
    return gainPoint(type, amount, param, applied);
}

// The amount, gained or spent, is known to be possible.
bool Player::gainPoint(int type, std::int64_t amount, int param, ST_Point& applied)
{
    // Not tested for null, because both callers have already looked up the type.
    // POINT_PVP3_STAMINA also has a counter, so its branch must stay above the counter's, which
    // would add without the ceiling of 255.
    const PointRow* row = findPoint(type);
    if (row->clock)
        amount = changeClock(type, amount);
    else if (type == POINT_PVP3_STAMINA)
        amount = ChangePVP3Stamina(amount);
    else if (row->counter)
        purse.*row->counter += static_cast<int>(amount);
    else if (type == POINT_ITEM)
        amount = items_.ChangeItemData(param, amount);
    else if (type == POINT_GAME_MONEY)
        purse.gameMoney += amount;
    else if (type == POINT_PLAYER_EXP)
        ChangePVEExp(amount);
    else if (type == POINT_HERO_EXP)
        Change_CharacterExp(*GetCharacter(param), static_cast<int>(amount),
            static_cast<std::int16_t>(Get_Character_MaxLevel(param)), GetCharacterInfoMgr());
    // Overwrites the amount asked for with the amount booked, negative for spending.
    applied.value = clampToInt(amount);
    return amount != 0;
}

// A hero that the player has already comes as its soul stones.
bool Player::grantCharacter(int id, ST_Point& applied, bool partial)
{
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    if (HasCharacter(id)) {
        // The stones go through ChangePoint as an item, so their own cap and `partial` apply, and
        // `applied` then describes the stones and not the hero. A hero without a soul item can't
        // be given twice.
        const ST_CharacterInfo* info = heroes ? heroes->GetCharacterInfo(id) : nullptr;
        return info && info->slSoulUniqueNumber > 0
            && ChangePoint(
                POINT_ITEM, Convert_SoulCount_ByCharacter(id, heroes), info->slSoulUniqueNumber, applied, partial);
    }
    ST_Character hero;
    if (!CreateNewCharacter(id, heroes, hero) || !Add_Character(hero))
        return false;
    // For a new hero the value carries its stars, not a count.
    applied.value = hero.star;
    return true;
}

// Nothing to pay is fine; a negative amount fails in HasPoint.
bool Player::canPay(int type, std::int64_t amount, int param) const
{
    return amount == 0 || HasPoint(type, amount, param);
}

// Takes the full amount or nothing, since spendPoint tests the holding before it books.
bool Player::pay(int type, std::int64_t amount, int param)
{
    ST_Point spent;
    return amount == 0 || (amount > 0 && ChangePoint(type, -amount, param, spent, true));
}

// Asks for room for the whole amount, to match grant, which refuses to give a part.
bool Player::canGrant(int type, std::int64_t amount, int param) const
{
    int receivable = 0;
    return amount == 0 || CanReceivePoint(type, amount, param, receivable, false);
}

bool Player::grant(int type, std::int64_t amount, int param)
{
    ST_Point received;
    return amount == 0 || (amount > 0 && ChangePoint(type, amount, param, received, false));
}

// At the cap this still returns true, so a caller that must know how much arrived has to pass
// `applied`: 10 given at 95 of 99 puts 4 there.
bool Player::grantUpToCap(int type, std::int64_t amount, int param, int* applied)
{
    ST_Point received;
    const bool isGranted = amount == 0 || (amount > 0 && ChangePoint(type, amount, param, received, true));
    if (applied)
        *applied = isGranted ? received.value : 0;
    return isGranted;
}

// An entry is an item id and its count. Each one is compared with the whole stock, which is right
// as long as an id appears once in the plan.
bool Player::canPay(const ItemPlan& plan) const
{
    return std::all_of(
        plan.begin(), plan.end(), [&](const auto& entry) { return canPay(POINT_ITEM, entry.second, entry.first); });
}

bool Player::pay(const ItemPlan& plan)
{
    // The whole plan is tested before the first item is taken, so a lack of the last material
    // can't cost the player the others. An empty plan succeeds.
    if (!canPay(plan))
        return false;
    for (const auto& [id, count] : plan)
        pay(POINT_ITEM, count, id);
    return true;
}

// Periods are seconds per point: 360 means one point of stamina every six minutes. The maxima for
// stamina and skill points depend on level and VIP, so a rule must not be kept across a change of
// either. Each type named here needs a clock in kPoints, because the functions below dereference
// that pointer once they have a rule.
std::optional<RegenRule> Player::clockRule(int type) const
{
    switch (type) {
    case POINT_STAMINA: {
        const auto* levels = GetPlayerInfoMgr();
        const auto* level = levels ? levels->GetPlayerLevelInfo(static_cast<std::int16_t>(purse.level)) : nullptr;
        if (!level)
            return std::nullopt;
        return RegenRule{.period = 360, .maximum = level->ssStaminaMax, .toleratesClockBehind = true};
    }
    case POINT_SKILL:
        return RegenRule{.period = 300, .maximum = GetMaxSkillPoint(), .storeLimit = kByteLimit};
    case POINT_FOREST_STAMINA:
        return RegenRule{.period = 1200, .maximum = 30, .storeLimit = kByteLimit};
    case POINT_PVP1_STAMINA:
    case POINT_PVP2_STAMINA:
        return RegenRule{.period = 3600, .maximum = 5};
    default:
        return std::nullopt;
    }
}

Player::StaminaTimes Player::staminaTimes() const
{
    const auto rule = clockRule(POINT_STAMINA);
    if (!rule)
        return {};
    // At or above the maximum nothing refills, so only the period is filled in.
    if (GetCurrentStamina() >= rule->maximum)
        return {rule->period};
    // A start time that lies in the future counts as no time passed.
    const std::time_t elapsed = std::max(getCurrentTimeT() - purse.stamina.start, std::time_t{0});
    const std::time_t missing = rule->maximum - purse.stamina.stored;
    // With a period of 360, a maximum of 60, 50 stored and 800 seconds gone, the next point is due
    // in 360 - 80 = 280 seconds and the full value in 10 * 360 - 800 = 2800.
    return {rule->period, rule->period - elapsed % rule->period, missing * rule->period - elapsed};
}

int Player::currentClock(int type) const
{
    const auto rule = clockRule(type);
    return rule ? (purse.*findPoint(type)->clock).current(*rule, getCurrentTimeT()) : 0;
}

// Also tells since when the value counts: now, while the clock runs and the value stays below the maximum.
int Player::currentClock(int type, bool needsPeriod, std::time_t& time) const
{
    const auto rule = clockRule(type);
    const RegenClock& clock = purse.*findPoint(type)->clock;
    const int current = currentClock(type);
    // `needsPeriod` also demands that at least one point has grown back since the value was
    // stored. When the conditions don't hold, `time` is 0.
    const bool counts = clock.start > 0 && current < rule->maximum && (!needsPeriod || current > clock.stored);
    time = counts ? getCurrentTimeT() : 0;
    return current;
}

bool Player::updateClock(int type)
{
    const auto rule = clockRule(type);
    return rule && (purse.*findPoint(type)->clock).update(*rule, getCurrentTimeT());
}

int Player::changeClock(int type, std::int64_t amount)
{
    const auto rule = clockRule(type);
    if (amount == 0 || !rule)
        return 0;
    // Points grown back so far are settled before the change, so the amount is added to the value
    // of this moment.
    updateClock(type);
    if (type == POINT_STAMINA)
        alarms.push_back(kAlarmStamina);
    if (type == POINT_SKILL)
        alarms.push_back(kAlarmSkillPoint);
    // Refuses to go below zero and leaves the settled value as it is.
    if (amount < 0 && !HasPoint(type, -amount))
        return 0;
    (purse.*findPoint(type)->clock).add(*rule, amount, getCurrentTimeT());
    return clampToInt(amount);
}

int Player::GetCurrentStamina() const
{
    return currentClock(POINT_STAMINA);
}
bool Player::UpdateStamina()
{
    return updateClock(POINT_STAMINA);
}
int Player::ChangeStamina(std::int64_t amount)
{
    return changeClock(POINT_STAMINA, amount);
}

int Player::GetCurrentSkillPoint() const
{
    return currentClock(POINT_SKILL);
}
int Player::GetCurrentSkillPoint(std::time_t& time) const
{
    // Skill points get a time only once a point has grown back. The PVP variants below pass false,
    // and there a running clock below the maximum is enough.
    return currentClock(POINT_SKILL, true, time);
}
bool Player::UpdateSkillPoint()
{
    return updateClock(POINT_SKILL);
}
int Player::ChangeSkillPoint(std::int64_t amount)
{
    return changeClock(POINT_SKILL, amount);
}

int Player::GetCurrentMysteriousForestStamina() const
{
    return currentClock(POINT_FOREST_STAMINA);
}
bool Player::UpdateMysteriousForestStamina()
{
    return updateClock(POINT_FOREST_STAMINA);
}
int Player::ChangeMysteriousForestStamina(std::int64_t amount)
{
    return changeClock(POINT_FOREST_STAMINA, amount);
}

int Player::GetCurrentPVP1Stamina() const
{
    return currentClock(POINT_PVP1_STAMINA);
}
int Player::GetCurrentPVP1Stamina(std::time_t& time) const
{
    return currentClock(POINT_PVP1_STAMINA, false, time);
}
bool Player::UpdatePVP1Stamina()
{
    return updateClock(POINT_PVP1_STAMINA);
}
int Player::ChangePVP1Stamina(std::int64_t amount)
{
    return changeClock(POINT_PVP1_STAMINA, amount);
}

int Player::GetCurrentPVP2Stamina() const
{
    return currentClock(POINT_PVP2_STAMINA);
}
int Player::GetCurrentPVP2Stamina(std::time_t& time) const
{
    return currentClock(POINT_PVP2_STAMINA, false, time);
}
bool Player::UpdatePVP2Stamina()
{
    return updateClock(POINT_PVP2_STAMINA);
}
int Player::ChangePVP2Stamina(std::int64_t amount)
{
    return changeClock(POINT_PVP2_STAMINA, amount);
}

int Player::ChangePVP3Stamina(std::int64_t amount)
{
    if (amount < 0 && !HasPoint(POINT_PVP3_STAMINA, -amount))
        return 0;
    // Adds in 64 bits before the cut, so a huge gain can't overflow: 250 plus 10 ends at 255.
    purse.pvp3Stamina = static_cast<int>(std::min<std::int64_t>(purse.pvp3Stamina + amount, kByteLimit));
    return clampToInt(amount);
}

bool Player::PredictChangePVP12Stamina(int league, int change, int& delta) const
{
    // Any other number falls to the second type here, but `isPossible` tests the league first and
    // refuses it. A change of 0 is refused too, because HasPoint rejects it.
    const int type = league == 1 ? POINT_PVP1_STAMINA : POINT_PVP2_STAMINA;
    const bool isPossible = (league == 1 || league == 2) && (change > 0 || HasPoint(type, -std::int64_t{change}));
    delta = isPossible ? change : 0;
    return isPossible;
}

bool Player::PredictChangePVP3Stamina(int change, int& delta) const
{
    delta = 0;
    if (change < 0 && !HasPoint(POINT_PVP3_STAMINA, -std::int64_t{change}))
        return false;
    // The change that the ceiling leaves: at 250 a gain of 10 is predicted as 5.
    delta = std::min(purse.pvp3Stamina + change, kByteLimit) - purse.pvp3Stamina;
    return true;
}

bool Player::PredictChangePVP1Stamina(int change, int& delta, std::time_t& start) const
{
    return predictClock(POINT_PVP1_STAMINA, change, delta, start);
}

bool Player::PredictChangePVP2Stamina(int change, int& delta, std::time_t& start) const
{
    return predictClock(POINT_PVP2_STAMINA, change, delta, start);
}

// Works out what a change would do to the clock without touching it, so that it can be known in
// advance. `start` stays 0 unless points are spent and the rest lies below the maximum.
bool Player::predictClock(int type, int change, int& delta, std::time_t& start) const
{
    delta = 0;
    start = 0;
    if (change < 0 && !HasPoint(type, -std::int64_t{change}))
        return false;

    const RegenClock& clock = purse.*findPoint(type)->clock;
    // Can be dereferenced because the two PVP types passed in always have a rule.
    const RegenRule rule = *clockRule(type);
    const int current = currentClock(type);
    // Measured from the stored value, so it includes what has grown back: with 3 stored, 4 now and
    // 1 spent, the difference is 0.
    delta = change + current - clock.stored;
    if (change < 0 && current + change < rule.maximum) {
        const std::time_t now = getCurrentTimeT();
        const bool hasPeriod = clock.start > 0 && now - clock.start >= rule.period;
        start = !hasPeriod ? now : clock.start + (now - clock.start > rule.period ? rule.period : 0);
    }
    return true;
}

int Player::GetLevelByExp(std::int64_t exp) const
{
    const PlayerInfoMgr* levels = GetPlayerInfoMgr();
    const int count = levels ? levels->GetPlayerLevelInfoCount() : 0;
    for (int level = 1; level <= count; ++level) {
        const auto* info = levels->GetPlayerLevelInfo(static_cast<std::int16_t>(level));
        // A level runs from its starting sum up to, but not including, the next one: a start of
        // 100 and a need of 50 cover 100 to 149. A missing row ends the search at that level.
        if (!info || (exp >= info->slAccrueExp && exp < std::int64_t{info->slAccrueExp} + info->slNeedExp))
            return level;
    }
    // Experience beyond the table belongs to the last level, and without a table the level is 1.
    return std::max(count, 1);
}

std::int64_t Player::ChangePVEExp(std::int64_t amount)
{
    purse.exp += amount;
    const PlayerInfoMgr* levels = GetPlayerInfoMgr();
    const int oldLevel = purse.level;
    // The level only ever rises here. Without the tables the experience is still added.
    if (!levels || GetLevelByExp(purse.exp) <= oldLevel)
        return amount;
    // Has to be set before the clock is touched, because the rule for stamina takes its maximum
    // from purse.level.
    purse.level = GetLevelByExp(purse.exp);
    // Full stamina may lie below the new maximum, where it only counts while its clock runs.
    purse.stamina.startIfStopped(getCurrentTimeT());
    UpdateStamina();
    // Pays the bonus of each level passed, so a jump from 4 to 7 gives those of 5, 6 and 7. The
    // grant is limited by the cap in kPoints and not by the level's maximum, so stamina may end
    // above that maximum.
    for (int level = oldLevel + 1; level <= purse.level; ++level)
        if (const auto* info = levels->GetPlayerLevelInfo(static_cast<std::int16_t>(level)))
            grantUpToCap(POINT_STAMINA, info->ssLevelUpBonusStamina);
    return amount;
}

// Cuts the amount to what still fits under the highest experience. Unlike grantUpToCap it returns
// false when nothing fits.
bool Player::AddPlayerExp(int amount, int& added)
{
    added = 0;
    int receivable = 0;
    return amount > 0 && CanReceivePoint(POINT_PLAYER_EXP, amount, 0, receivable, true) && receivable > 0
        && grantUpToCap(POINT_PLAYER_EXP, receivable, 0, &added);
}

bool Player::isAtTopLevel() const
{
    return GetPlayerInfoMgr() && purse.level >= GetPlayerInfoMgr()->GetMaxLevel();
}

// Leaves a battle that holds just this experience and the two drop lists. They must be moved out
// before the assignment, which sets everything else, the map id and battle key included, back to
// its defaults.
void Player::recordExpGain(int exp)
{
    PlayerBattle notice;
    notice.playerExp = exp;
    notice.drops = std::move(battle.drops);
    notice.guildDrops = std::move(battle.guildDrops);
    battle = std::move(notice);
}

int Player::GetVIPLevel(int chargedCrystals) const
{
    return GetVIPInfoMgr() ? GetVIPInfoMgr()->GetVIPLevel(chargedCrystals) : 0;
}

int Player::GetVIPLevel() const
{
    const int level = GetVIPLevel(purse.chargedCrystals);
    const bool isTrialActive = purse.vipTrialEnd > 0 && getCurrentTimeT() < purse.vipTrialEnd;
    // The higher level counts, so a trial below the level already reached takes nothing away.
    return isTrialActive ? std::max(level, purse.vipTrialLevel) : level;
}

static int skillPointBonus(const CVIPInfoMgr* vip, int level)
{
    const ST_VIPInfo* info = vip ? vip->GetVIPInfo(static_cast<std::uint8_t>(level)) : nullptr;
    return info ? info->ucIncreaseMaxSkillPoint : 0;
}

int Player::GetMaxSkillPoint() const
{
    // A bonus of 5 makes 15.
    return std::min(kBaseSkillPoints + skillPointBonus(GetVIPInfoMgr(), GetVIPLevel()), kByteLimit);
}

void Player::SetVIPExperienceData(std::time_t end, int level)
{
    // Both fields are set before GetMaxSkillPoint is asked, as it reads them through GetVIPLevel.
    // A player at 10 of 10 may have a stopped clock; when the trial lifts the maximum to 15, it
    // must run again for the new points to grow.
    purse.vipTrialEnd = end;
    purse.vipTrialLevel = level;
    if (purse.skillPoint.stored < GetMaxSkillPoint())
        purse.skillPoint.startIfStopped(getCurrentTimeT());
}

// Compares the bonuses and not just the levels, since a higher level may bring no more skill
// points and then the clock is left alone. `isRaised` and the return value are the same.
bool Player::UpdateVIP(int oldLevel, int newLevel, bool& isRaised)
{
    isRaised =
        oldLevel < newLevel && skillPointBonus(GetVIPInfoMgr(), newLevel) > skillPointBonus(GetVIPInfoMgr(), oldLevel);
    if (isRaised) {
        purse.skillPoint.startIfStopped(getCurrentTimeT());
        UpdateSkillPoint();
    }
    return isRaised;
}
