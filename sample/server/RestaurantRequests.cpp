// The restaurant's kitchen and its exchange.
#include "Families.h"

#include "Words.h"

namespace server {
namespace {

// Makes a handler out of a Player rule that takes one number. The number at 16 goes to the rule
// and back into the reply, after a code of 1 or 0.
template <bool (Player::*rule)(int)>
void cook(const Request& r)
{
    r.reply(r.result((r.player.*rule)(r.in.i32(16))).i32(r.in.i32(16)));
}

// The same for rules with a second argument, the byte at 20, which is sent back too.
template <bool (Player::*rule)(int, int)>
void cookWith(const Request& r)
{
    r.reply(r.result((r.player.*rule)(r.in.i32(16), r.in.u8(20))).i32(r.in.i32(16)).u8(r.in.u8(20)));
}

// The opening and closing packets go out even if there are no offers. Each title is translated in
// the list's own copy.
void listOffers(const Request& r)
{
    std::map<std::int64_t, ST_ExchangeInfo_Client> known;
    r.world.exchange.GetExchangeInfoList(known);
    std::vector<ST_ExchangeInfo_Client> offers;
    for (const auto& [id, offer] : known)
        translate(r.in.u8(16), offers.emplace_back(offer).title);
    r.send(527);
    sendList<ST_ExchangeInfo_Client>(r.client, 528, offers, 5);
    r.send(529, r.result(1));
}

// Each offer's cost steps are sent as a list of their own, between one opening and one closing
// packet.
void listCosts(const Request& r)
{
    CExchangeInfoMgr::CostLists costs;
    r.world.exchange.GetExchangeCostInfoList(costs);
    r.send(531);
    for (const auto& [id, steps] : costs)
        sendList<ST_ExchangeCostInfo>(r.client, 532, *steps, 25);
    r.send(533, r.result(1));
}

// Materials left from an exchange that was begun but not ended are dropped here, or they would be
// added to the new one.
void beginExchange(const Request& r)
{
    r.player.selections.exchangeId = r.in.i64(16);
    r.player.selections.exchangeMaterials.clear();
}

// Appends rather than replaces, so a long selection can come in several requests before
// endExchange.
void addMaterials(const Request& r)
{
    auto& selected = r.player.selections.exchangeMaterials;
    const auto more = r.in.records<ST_Point>(16, 17, 50);
    selected.insert(selected.end(), more.begin(), more.end());
}

// Rewards are looked up before anything is exchanged, because room for all of them is a condition.
// Whatever the outcome, the selected materials are forgotten at the end.
void endExchange(const Request& r)
{
    std::array<ST_Point, 5> rewards{};
    ST_Point cost;
    const std::int64_t id = r.player.selections.exchangeId;
    r.player.GetExchangeReward(id, r.world.exchange, rewards);
    int code = r.player.CanExchange(id, r.world.exchange, cost);
    const auto misfit = std::find_if(rewards.begin(), rewards.end(), [&](const ST_Point& reward) {
        int receivable = 0;
        return reward.type != POINT_NONE
            && !r.player.CanReceivePoint(reward.type, reward.value, reward.param, receivable, false);
    });
    // A refusal by CanExchange keeps its own code, and missing room is reported only if nothing
    // else stands in the way.
    if (code == 1 && misfit != rewards.end()) {
        constexpr int noRoom = 4;
        code = noRoom;
        // The braces build a new array before the assignment, so the point is copied out before
        // its old place is overwritten.
        rewards = {*misfit}; // the first point tells which
    } else if (code == 1) {
        code = r.player.Exchange(id, r.world.exchange, cost, rewards);
    }
    r.player.selections.exchangeMaterials.clear();
    const auto isEmpty = [](const ST_Point& reward) { return reward.type == POINT_NONE; };
    // Counts the points before the first empty one: two rewards and three empty places give 2. The
    // reply still carries all five.
    const auto count = std::find_if(rewards.begin(), rewards.end(), isEmpty) - rewards.begin();
    r.reply(r.result(code).i64(id).zeros(4).u8(static_cast<std::uint8_t>(count)).put(rewards));
}

// Begin and add have no reply of their own; the client hears the result at the end of the
// exchange.
constexpr RequestRow kRows[] = {
    {request::AddIngredient, reply::FoodIngredientUsed, cookWith<&Player::Use_Item_ForRestaurantFood>},
    {request::BeginCooking, reply::FoodCookingBegun, cook<&Player::CookingStart_RestaurantFood>},
    {request::CookQuickly, reply::FoodCookedQuickly, cook<&Player::Quick_CookingStart_RestaurantFood>},
    {request::ReceiveFood, reply::FoodReceived, cookWith<&Player::RestaurantFood_RewardReceive>},
    {request::ClearFoodSlot, reply::FoodSlotCleared, cook<&Player::Init_RestaurantFood>},
    {request::ReviveFood, reply::FoodRevived, cook<&Player::Revival_RestaurnatFood>},
    {request::ListExchangeOffers, reply::ExchangeOffersEnd, listOffers},
    {request::ListExchangeCosts, reply::ExchangeListed, listCosts},
    {request::ExchangeBegin, 0, beginExchange},
    {request::ExchangeAdd, 0, addMaterials},
    {request::ExchangeEnd, reply::Exchanged, endExchange},
};

}

// The span only points to kRows, which lives as long as the program, so it may be kept.
RequestRows restaurantRequests()
{
    return kRows;
}

}
