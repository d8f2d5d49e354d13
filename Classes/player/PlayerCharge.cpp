/*
 * Works out and carries out what a player buys: products and packages from the cash shop, and
 * charges of game money, stamina and skill points paid in crystals. Can_CashItem_Purchase previews
 * a product without changing the player and CashItem_Purchase applies it; both use kTickets and
 * extendedEnd, so the previewed end of a ticket follows the same rule as the real one. The charge
 * methods test the balance, pay, grant and then raise a counter. That counter picks the table row
 * of the next charge, so rows have to be read before it rises.
 */
#include "data/ChargeInfoMgr.h"
#include "data/DefineInformation.h"
#include "data/SkillInfoMgr.h"
#include "data/StoreRecords.h"
#include "data/VIPInfoMgr.h"
#include "lib/Edition.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include <numeric>

// Tickets can be bought again in their last three days, the booster in its last one.
constexpr std::time_t kTicketWindow = 3 * kDaySeconds;
constexpr std::time_t kBoosterWindow = kDaySeconds;
constexpr int kMaxGameMoneyBatch = 128;

enum E_CASH_ITEM {
    CASH_CRYSTAL_TICKET = 2,
    CASH_SET = 3,
    CASH_STAMINA_TICKET = 4,
    CASH_GOLD_TICKET = 6,
    CASH_EXP_BOOSTER = 7,
    CASH_PREMIUM_TICKET = 8,
    CASH_STANDARD_TICKET = 10,
    CASH_LEVELUP_MISSION = 11,
    CASH_NEW_SET = 12,
};

// Ties a product kind to two pointers to members: the ticket's state in PlayerPurchases and its
// end in CashItemCheck. A kind without a row in kTickets makes findTicket return null, and buying
// it then moves no end.
struct TicketRow {
    int kind;
    TicketState PlayerPurchases::*state;
    std::time_t CashItemCheck::*end;
};

static constexpr TicketRow kTickets[] = {
    {CASH_CRYSTAL_TICKET, &PlayerPurchases::dailyCrystal, &CashItemCheck::dailyCrystalEnd},
    {CASH_STAMINA_TICKET, &PlayerPurchases::dailyStamina, &CashItemCheck::dailyStaminaEnd},
    {CASH_GOLD_TICKET, &PlayerPurchases::dailyGold, &CashItemCheck::dailyGoldEnd},
    {CASH_EXP_BOOSTER, &PlayerPurchases::expBooster, &CashItemCheck::expBoosterEnd},
    {CASH_PREMIUM_TICKET, &PlayerPurchases::premiumCrystal, &CashItemCheck::premiumCrystalEnd},
    {CASH_STANDARD_TICKET, &PlayerPurchases::standardCrystal, &CashItemCheck::standardCrystalEnd},
};

static const TicketRow* findTicket(int kind)
{
    const auto* row =
        std::find_if(std::begin(kTickets), std::end(kTickets), [&](const TicketRow& t) { return t.kind == kind; });
    return row == std::end(kTickets) ? nullptr : row;
}

// A running ticket is extended. A new one ends with a game day, a new booster after its hours.
static std::time_t extendedEnd(int kind, std::time_t end, int hours, std::time_t now)
{
    // Negative hours count as 0. The hours become a time_t before the multiplication, so the
    // product isn't computed in int; 24 hours give 86400.
    const std::time_t duration = std::time_t{std::max(hours, 0)} * 3600;
    // Counting from the old end keeps the time that is left: with 5 hours to go, 24 more make 29.
    // An end of 0 or in the past counts as no running ticket.
    if (end > 0 && now < end)
        return end + duration;
    return kind == CASH_EXP_BOOSTER ? now + duration : nextGameDayStart(now + duration);
}

static int withBonus(int amount, float rate)
{
    return amount + vipBonus(amount, rate);
}

static bool canRenew(const TicketState& ticket, std::time_t window)
{
    // With an end of 500000 and a window of 200000 the first accepted second is 300001. An end of
    // 0 or one already past is accepted as well, so a player without the ticket can buy it.
    return Player::getCurrentTimeT() >= ticket.end - window + 1;
}

static std::time_t restTime(const TicketState& ticket)
{
    // Seconds until the renewal window, negative once inside it. It is tied to kTicketWindow and
    // so doesn't suit the booster, whose window is shorter.
    return ticket.end - Player::getCurrentTimeT() - kTicketWindow;
}

bool Player::CanPurcahseDailyCrystalTicketCashItem() const
{
    return canRenew(purchases.dailyCrystal, kTicketWindow);
}
bool Player::CanPurcahseDailyStaminaTicketCashItem() const
{
    return canRenew(purchases.dailyStamina, kTicketWindow);
}
bool Player::CanPurcahseDailyGoldTicketCashItem() const
{
    return canRenew(purchases.dailyGold, kTicketWindow);
}
bool Player::CanPurcahseEXPBoosterCashItem() const
{
    return canRenew(purchases.expBooster, kBoosterWindow);
}
bool Player::CanPurcahseDailyPremiumCrystalTicketCashItem() const
{
    return canRenew(purchases.premiumCrystal, kTicketWindow);
}
bool Player::CanPurcahseDailyStandardCrystalTicketCashItem() const
{
    return canRenew(purchases.standardCrystal, kTicketWindow);
}

std::time_t Player::CanPurcahseDailyCrystalTicketCashItemRestTime() const
{
    return restTime(purchases.dailyCrystal);
}
std::time_t Player::CanPurcahseDailyStaminaTicketCashItemRestTime() const
{
    return restTime(purchases.dailyStamina);
}
std::time_t Player::CanPurcahseDailyGoldTicketCashItemRestTime() const
{
    return restTime(purchases.dailyGold);
}
std::time_t Player::CanPurcahseDailyPremiumCrystalTicketCashItemRestTime() const
{
    return restTime(purchases.premiumCrystal);
}
std::time_t Player::CanPurcahseDailyStandardCrystalTicketCashItemRestTime() const
{
    return restTime(purchases.standardCrystal);
}

const ST_VIPInfo* Player::vipInfo(int level) const
{
    // Null without the table; callers read a null row as a bonus of 0.
    return GetVIPInfoMgr() ? GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(level)) : nullptr;
}

// A product without a group has no first-purchase bonus.
bool Player::isNewPurchaseGroup(int group) const
{
    return group != 0
        && std::none_of(purchases.firstPurchases.begin(), purchases.firstPurchases.end(),
            [&](const FirstPurchase& bought) { return bought.group == group; });
}

bool Player::Can_CashItem_Purchase(const ST_CashItemInfo& product, CashItemCheck& out) const
{
    out = {};
    // All ends are copied first, so the caller also sees the tickets this product leaves alone.
    // The one it extends is overwritten further down.
    for (const TicketRow& ticket : kTickets)
        out.*ticket.end = (purchases.*ticket.state).end;
    if (!GetVIPInfoMgr())
        return false;

    out.isFirstPurchase = !IS_GLOBAL_VERSION && isNewPurchaseGroup(product.group);
    const ST_VIPInfo* oldVip = vipInfo(GetVIPLevel(purse.chargedCrystals));
    const ST_VIPInfo* newVip = vipInfo(GetVIPLevel(purse.chargedCrystals + product.vipPoints));
    // The rise is the difference between the VIP rows before and after the product's points: 10 to
    // 15 gives 5. A missing old row counts as 0, and a lower new value gives 0 rather than a
    // negative rise.
    if (newVip)
        out.skillPointRise =
            std::max(0, newVip->ucIncreaseMaxSkillPoint - (oldVip ? oldVip->ucIncreaseMaxSkillPoint : 0));

    const std::time_t now = getCurrentTimeT();
    if (const TicketRow* ticket = findTicket(product.kind))
        out.*ticket->end = extendedEnd(product.kind, out.*ticket->end, product.hours, now);
    // Sets are on sale up to and including the second at which the offer ends.
    if (product.kind == CASH_SET || product.kind == CASH_NEW_SET)
        return purchases.setOfferEnd >= now;
    // The mission can be bought once, while levelUpMission is still 0, and by players up to the
    // level limit.
    if (product.kind == CASH_LEVELUP_MISSION)
        return purchases.levelUpMission == 0
            && purse.level <= GetDefineInformation()->max_levelup_mission_purchase_level;
    return true;
}

void Player::addVipPoints(int points, bool& isVipRaised)
{
    // The old level has to be read before the points are added, because UpdateVIP is given both.
    const int oldLevel = GetVIPLevel();
    purse.chargedCrystals += points;
    UpdateVIP(oldLevel, GetVIPLevel(), isVipRaised);
}

bool Player::CashItem_Purchase(const ST_CashItemInfo& product, bool& isFirstPurchase, bool& isVipRaised)
{
    isFirstPurchase = isVipRaised = false;
    if (!GetVIPInfoMgr())
        return false;
    // Kept apart from isFirstPurchase: the global edition pays no first-purchase bonus but still
    // records the group below.
    const bool isNewGroup = isNewPurchaseGroup(product.group);
    isFirstPurchase = isNewGroup && !IS_GLOBAL_VERSION;

    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    // The VIP bonus applies to the base crystals alone and uses the level held before this
    // purchase. Base 100 with a VIP bonus of 10, a first-purchase bonus of 50 and 5 extra crystals
    // makes 165.
    const int crystals = withBonus(product.crystals, vip ? vip->fCrystalBonusPercent : 0)
        + (isFirstPurchase ? product.firstPurchaseBonus : product.repeatBonus) + product.extraCrystals;
    // The last point of refusal, placed ahead of every change so that a refused purchase leaves
    // tickets, sets and VIP points as they were.
    if (crystals > 0 && !canGrant(POINT_CRYSTAL, crystals))
        return false;

    if (const TicketRow* ticket = findTicket(product.kind)) {
        std::time_t& end = (purchases.*ticket->state).end;
        end = extendedEnd(product.kind, end, product.hours, getCurrentTimeT());
    }
    if (product.kind == CASH_SET)
        purchases.isSetBought = true;
    if (product.kind == CASH_NEW_SET)
        purchases.isNewSetBought = true;
    if (product.kind == CASH_LEVELUP_MISSION && purchases.levelUpMission == 0)
        purchases.levelUpMission = 1;

    addVipPoints(product.vipPoints, isVipRaised);
    grant(POINT_CRYSTAL, std::max(crystals, 0));
    // Recorded after the bonus has been decided, since the entry makes isNewPurchaseGroup false
    // for this group from now on. Group 0 never gets here, and a full list takes no more entries.
    if (isNewGroup && purchases.firstPurchases.size() < PlayerPurchases::kMaxFirstPurchases)
        purchases.firstPurchases.push_back({product.kind, product.group});
    return true;
}

bool Player::CashItem_Purchase(const ST_CashItemPackageInfo& package, PackageReward& out)
{
    out = {};
    if (!GetVIPInfoMgr())
        return false;
    // The contents are handed to the caller in out, not granted here; what this method changes on
    // the player is the VIP points and the counter. The count is limited to the room in
    // out.rewards.
    out.count = std::min<int>(package.contentsCount, static_cast<int>(out.rewards.size()));
    std::copy_n(package.contents, out.count, out.rewards.begin());
    out.vipPoints = package.vipPoints;
    bool isVipRaised = false;
    addVipPoints(package.vipPoints, isVipRaised);

    // A package is counted per id and period kind, so the same id under another period kind gets a
    // counter of its own, starting at 1.
    auto& counters = purchases.packageCounters;
    const auto counter = std::find_if(counters.begin(), counters.end(), [&](const PackageCounter& c) {
        return c.packageId == package.packageByte && c.periodKind == package.limitPeriodKind;
    });
    if (counter != counters.end())
        ++counter->count;
    else if (counters.size() < PlayerPurchases::kMaxPackageCounters)
        counters.push_back({package.packageByte, package.limitPeriodKind, 1});
    return true;
}

int Player::GetPurchasedCashItemPackageCount(int packageId) const
{
    const auto& counters = purchases.packageCounters;
    const auto counter = std::find_if(
        counters.begin(), counters.end(), [&](const PackageCounter& c) { return c.packageId == packageId; });
    return counter == counters.end() ? 0 : counter->count;
}

// The n-th step from now, from 1.
const ST_ChargeGamemoney* Player::gameMoneyStep(int n) const
{
    // Rows are numbered by the charges already made: after 4 charges, n = 1 reads row 5. A null
    // result means that there is no table or no such row.
    const ChargeInfoMgr* charges = GetChargeInfoMgr();
    return charges ? charges->GetChargeGamemoneyInfo(static_cast<std::int16_t>(purchases.gameMoneyChargeCount + n))
                   : nullptr;
}

bool Player::Get_GameMoney_ChargeInfo(int& batch, int& crystals, int& gameMoney) const
{
    batch = crystals = gameMoney = 0;
    const ST_ChargeGamemoney* first = gameMoneyStep(1);
    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    if (!first || !GetVIPInfoMgr())
        return false;
    // Each batch is as large as the two before it together; the day begins with a batch of 1.
    const int last = purchases.lastGameMoneyBatch > 0 ? purchases.lastGameMoneyBatch : 2;
    // The defaults 2 and -1 produce the first batch of 1. GameMoney_Charge_Client then stores 2
    // and 1, so full batches run 1, 3, 4, 7, 11, 18 and so on, up to kMaxGameMoneyBatch.
    const int earlier = purchases.earlierGameMoneyBatch > 0 ? purchases.earlierGameMoneyBatch : -1;
    batch = std::min(last + earlier, kMaxGameMoneyBatch);
    // The whole batch costs the crystal price of its first step, while the game money is added up
    // from each step's own row.
    crystals = first->ssCrystal * batch;
    for (int n = 1; n <= batch; ++n) {
        const ST_ChargeGamemoney* step = gameMoneyStep(n);
        if (!step)
            return false;
        gameMoney += withBonus(step->slGameMoney, vip ? vip->fGameMoneyChargeBonusPercent : 0);
    }
    // Too few crystals also give false, but by then all three outputs are complete and can still
    // be shown.
    return HasPoint(POINT_CRYSTAL, crystals);
}

static int bestMultiplier(const ST_ChargeGamemoney& step)
{
    // The chance of multiplier m sits at index m - 2, so 9 is read at index 7 and 3 at index 1.
    // The search runs downwards, so the first positive chance belongs to the highest multiplier.
    for (int multiplier = 9; multiplier >= 3; --multiplier)
        if (step.ssProbabilityx[static_cast<std::size_t>(multiplier - 2)] > 0)
            return multiplier;
    return 1;
}

bool Player::GetMaxChargeGameMoney(int count, std::int64_t& gameMoney) const
{
    gameMoney = 0;
    const ST_ChargeGamemoney* first = gameMoneyStep(1);
    if (!first || first->ssCrystal == 0 || count < 1)
        return false;
    // The sum is kept aside and stored at the end, so a missing row leaves gameMoney at 0. Steps
    // of 1000 at 5 times and 1200 at 3 times give 8600.
    std::int64_t best = 0;
    for (int n = 1; n <= count; ++n) {
        const ST_ChargeGamemoney* step = gameMoneyStep(n);
        if (!step || step->slGameMoney <= 0)
            return false;
        best += std::int64_t{step->slGameMoney} * bestMultiplier(*step);
    }
    gameMoney = best;
    return true;
}

bool Player::GameMoney_Charge_Client(std::span<const std::int32_t> results, int& crystalChange, int& gameMoney)
{
    crystalChange = gameMoney = 0;
    const ST_ChargeGamemoney* first = gameMoneyStep(1);
    if (results.empty() || !first || first->ssCrystal <= 0)
        return false;
    const int count = static_cast<int>(results.size());
    // Added up in 64 bits, so that the test below sees the true total before it is narrowed to
    // int.
    const std::int64_t total = std::accumulate(results.begin(), results.end(), std::int64_t{0});
    if (total > std::numeric_limits<int>::max())
        return false;
    // Negative because it is a change of the balance: 3 charges at 20 crystals give -60.
    crystalChange = -first->ssCrystal * count;
    gameMoney = static_cast<int>(total);
    if (!GameMoney_Charge_Common(count, crystalChange, gameMoney))
        return false;

    // The history is written after payment has succeeded, but before gameMoneyChargeCount rises;
    // otherwise gameMoneyStep would return the rows of later charges.
    for (int n = 1; n <= count; ++n) {
        const int result = results[static_cast<std::size_t>(n - 1)];
        const ST_ChargeGamemoney* step = gameMoneyStep(n);
        gameMoneyHistory_.crystals.push_back(first->ssCrystal);
        gameMoneyHistory_.gameMoney.push_back(result);
        // The multiplier is worked out from the result by whole division: 5200 on a base of 1000
        // counts as 5. It is at least 1, also where no row is found.
        gameMoneyHistory_.multipliers.push_back(
            step && step->slGameMoney > 0 ? std::max(result / step->slGameMoney, 1) : 1);
    }
    purchases.earlierGameMoneyBatch = purchases.lastGameMoneyBatch > 0 ? purchases.lastGameMoneyBatch : 2;
    purchases.lastGameMoneyBatch = count;
    purchases.gameMoneyChargeCount += count;
    return true;
}

bool Player::GameMoney_Charge_Common(int count, int& crystalChange, int& gameMoney)
{
    // Both sides are tested before either moves, so crystals aren't taken for game money that has
    // no room. The change is negative, hence the sign: -60 asks for 60.
    if (!HasPoint(POINT_CRYSTAL, -std::int64_t{crystalChange}) || !canGrant(POINT_GAME_MONEY, gameMoney))
        return false;
    pay(POINT_CRYSTAL, -std::int64_t{crystalChange});
    grant(POINT_GAME_MONEY, gameMoney);
    dailyQuests_.IncreaseDailyQuestClearCount(QUEST_GAME_MONEY_CHARGE, count, getCurrentTimeT());
    return true;
}

bool Player::Stamina_Charge(int& crystals, int& stamina)
{
    crystals = stamina = 0;
    // The row is that of the coming charge, counted from 1. Without either table there is no row
    // and nothing is charged.
    const ST_ChargeWing* wing = GetChargeInfoMgr() && GetVIPInfoMgr()
        ? GetChargeInfoMgr()->GetChargeWingInfo(static_cast<std::int16_t>(purchases.staminaChargeCount + 1))
        : nullptr;
    if (!wing || !HasPoint(POINT_CRYSTAL, wing->ssCrystal) || !pay(POINT_CRYSTAL, wing->ssCrystal))
        return false;
    crystals = -wing->ssCrystal;
    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    grantUpToCap(POINT_STAMINA, withBonus(wing->ssWing, vip ? vip->fStaminaChargeBonusPercent : 0), 0, &stamina);
    dailyQuests_.IncreaseDailyQuestClearCount(QUEST_STAMINA_CHARGE, 1, getCurrentTimeT());
    ++purchases.staminaChargeCount;
    return true;
}

bool Player::ChargeSkillPoint()
{
    // Here the counter itself is the step, so the first charge asks for step 0, unlike stamina,
    // which starts at 1.
    const int price =
        GetSkillInfoMgr() ? GetSkillInfoMgr()->getSkillPointChargePrice(purchases.skillPointChargeCount) : 0;
    if (!HasPoint(POINT_CRYSTAL, price) || !pay(POINT_CRYSTAL, price))
        return false;
    grantUpToCap(POINT_SKILL, kSkillPointsPerCharge);
    ++purchases.skillPointChargeCount;
    return true;
}
