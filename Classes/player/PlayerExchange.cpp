/*
 * Trades materials picked by the player, plus an optional cost, for the rewards of an offer.
 * CanExchange gives the code 1 for yes, 0 for an unusable offer, 2 outside its period, 3 for a
 * lack of means and 5 at the limit. Exchange asks it first, then checks the amounts handed over,
 * pays and grants.
 */
#include "data/ExchangeInfoMgr.h"
#include "player/Player.h"

bool Player::GetExchangeCost(std::int64_t id, CExchangeInfoMgr& offers, ST_Point& cost) const
{
    if (id <= 0 || !offers.GetExchangeInfo(id))
        return false;
    // The cost depends on how often the player has used the offer. Without a step for that count
    // it is an empty point, which costs nothing, and the answer is still true.
    const ST_Point* step = offers.GetExchangeCostPoint(id, GetExchangeCount(id));
    cost = step ? *step : ST_Point{};
    return true;
}

bool Player::GetExchangeReward(std::int64_t id, CExchangeInfoMgr& offers, std::array<ST_Point, 5>& rewards) const
{
    const ST_ExchangeInfo_Client* offer = offers.GetExchangeInfo(id);
    if (!offer)
        return false;
    if (offers.GetExchangeRandomItemInfo(id))
        offers.GetExchangeRandomItemList(id, rewards.data());
    else
        std::copy(std::begin(offer->rewards), std::end(offer->rewards), rewards.begin());
    return true;
}

int Player::GetExchangePointCount() const
{
    int count = 0;
    for (const ST_Point& material : selections.exchangeMaterials)
        if (material.type != POINT_NONE && material.value > 0)
            count += material.value;
    return count;
}

int Player::CanExchange(std::int64_t id, CExchangeInfoMgr& offers, ST_Point& cost) const
{
    cost.Init();
    const ST_ExchangeInfo_Client* offer = id > 0 ? offers.GetExchangeInfo(id) : nullptr;
    if (!offer || offer->kind < 1 || offer->kind > 3)
        return 0;
    const std::time_t now = getCurrentTimeT();
    // The period counts only when both ends are set, and both ends belong to it.
    if (offer->startTime > 0 && offer->endTime > 0 && (now < offer->startTime || now > offer->endTime))
        return 2;
    if (!GetExchangeCost(id, offers, cost))
        return 0;
    if (cost.type != POINT_NONE && !canPay(cost.type, cost.value, cost.param))
        return 3;
    if (std::ssize(selections.exchangeMaterials) < std::min<int>(offer->materialCount, kHandedMaterials))
        return 3;
    // A limit of 0 means unlimited.
    return offer->limit == 0 || GetExchangeLimitCount(id) < offer->limit ? 1 : 5;
}

// How many units an offer takes. One with a material that makes no sense takes none.
static std::int64_t neededMaterials(const ST_ExchangeInfo_Client& offer)
{
    if (offer.kind != 3)
        return offer.materials[0].value;
    // Kind 3 adds up its materials, so 5, 10 and 2 need 17 units.
    std::int64_t needed = 0;
    for (int i = 0; i < std::min<int>(offer.materialCount, kHandedMaterials); ++i) {
        if (offer.materials[i].type == POINT_NONE || offer.materials[i].value < 1)
            return 0;
        needed += offer.materials[i].value;
    }
    return needed;
}

int Player::Exchange(std::int64_t id, CExchangeInfoMgr& offers, ST_Point& cost, const std::array<ST_Point, 5>& rewards)
{
    const int code = CanExchange(id, offers, cost);
    if (code != 1)
        return code;
    const ST_ExchangeInfo_Client& offer = *offers.GetExchangeInfo(id);
    if (selections.exchangeMaterials.empty() || GetExchangePointCount() != neededMaterials(offer))
        return 3;

    // The cost may be of the same kind as a material.
    std::map<std::pair<int, int>, std::int64_t> spending;
    for (const ST_Point& material : selections.exchangeMaterials)
        if (material.type != POINT_NONE && material.value > 0)
            spending[{int{material.type}, int{material.param}}] += material.value;
    if (cost.type != POINT_NONE)
        spending[{int{cost.type}, int{cost.param}}] += cost.value;
    // Costs and materials are merged by type and param and tested as sums: 60 as material and 50
    // as cost fail with 100 owned, though each alone would pass. This loop finishes before the
    // first payment, so a shortage found here takes nothing.
    for (const auto& [point, amount] : spending)
        if (!canPay(point.first, amount, point.second))
            return 3;
    for (const auto& [point, amount] : spending)
        if (!pay(point.first, amount, point.second))
            return 3;

    for (const ST_Point& reward : rewards)
        if (reward.type != POINT_NONE)
            grant(reward.type, reward.value, reward.param);
    // Offers without a limit leave both counters alone. The counters rise last, because the first
    // of them selects the cost.
    if (offer.limit != 0) {
        exchange_.SetExchangeCount(id, GetExchangeCount(id) + 1);
        exchange_.SetExchangeLimitCount(id, GetExchangeLimitCount(id) + 1);
    }
    return 1;
}
