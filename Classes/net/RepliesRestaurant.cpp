/*
 * Applies the replies about restaurant foods and about the exchange of goods. Food replies share
 * two templates that turn a Player method into a handler, so a new food action needs a table row
 * and no function. Foods, exchange counts, limits, offers and costs are lists: a clearing reply
 * empties the old one and adding replies fill it, so the order matters. Foods, counts and limits
 * are kept by the player, offers and costs by the hub's exchange manager.
 */
#include "GameContext.h"
#include "data/ExchangeInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

namespace {

#pragma pack(push, 1)
// Read straight from the packet's bytes, so the packing is part of the format: a record is 8 + 2 =
// 10 bytes. With usual 8-byte alignment it would take 16, and records after the first would be
// read from wrong places.
struct ExchangeCount {
    std::int64_t id;
    std::int16_t count;
};
// Packed to 8 + 1 = 9 bytes for the same reason.
struct ExchangeLimitCount {
    std::int64_t id;
    std::uint8_t count;
};
#pragma pack(pop)

void clearFoods(const Reply&, Player& player)
{
    player.restaurantFood().Init();
}
void addFoods(const Reply& reply, Player& player)
{
    for (const auto& food : reply.list<ST_RestaurantFoodStatusData>())
        player.restaurantFood().AddRestaurantFoodStatusData(food);
}

// The Player method is a template argument, so every use becomes a plain function that fits the
// table. The method's signature decides between this overload and the next.
template <bool (Player::*rule)(int food)>
bool applyToFood(const Reply& reply, Player& player)
{
    return (player.*rule)(reply.i32(4));
}
// For methods that need a second number, taken from the byte right after the four bytes of the
// food number.
template <bool (Player::*rule)(int food, int detail)>
bool applyToFood(const Reply& reply, Player& player)
{
    return (player.*rule)(reply.i32(4), reply.u8(8));
}

void clearExchangeCounts(const Reply&, Player& player)
{
    player.InitExchangeCount();
}
void addExchangeCounts(const Reply& reply, Player& player)
{
    for (const ExchangeCount& entry : reply.list<ExchangeCount>(20))
        player.SetExchangeCount(entry.id, entry.count);
}
void clearExchangeLimits(const Reply&, Player& player)
{
    player.InitExchangeLimitCount();
}
void addExchangeLimits(const Reply& reply, Player& player)
{
    for (const ExchangeLimitCount& entry : reply.list<ExchangeLimitCount>(50))
        player.SetExchangeLimitCount(entry.id, entry.count);
}

void clearOffers(const Reply& reply, Player&)
{
    reply.hub.GetExchangeInfoMgr()->InitExchangeInfo();
}
void addOffers(const Reply& reply, Player&)
{
    for (const auto& offer : reply.list<ST_ExchangeInfo_Client>(5))
        reply.hub.GetExchangeInfoMgr()->SetExchangeInfo(offer.id, offer);
}
void offersListed(const Reply& reply, Player&)
{
    // A zero here ends the matter: the row is Forward::ByHandler, so the screens aren't told.
    if (reply.i32(0) != 0)
        reply.toScreens();
}
void clearCosts(const Reply& reply, Player&)
{
    reply.hub.GetExchangeInfoMgr()->InitExchangeCostInfo();
}
void addCosts(const Reply& reply, Player&)
{
    for (const auto& cost : reply.list<ST_ExchangeCostInfo>(25))
        reply.hub.GetExchangeInfoMgr()->SetExchangeCostInfo(cost.id, cost);
}

bool exchanged(const Reply& reply, Player& player)
{
    // Exchange gets all five places, however many rewards came; with two received, the other three
    // keep their initial value.
    std::array<ST_Point, 5> rewards{};
    // The count is the byte at 16 and the rewards start at 17. The limit is the array's size,
    // which keeps the copy below within bounds.
    const auto received = reply.records<ST_Point>(16, 17, rewards.size());
    std::copy(received.begin(), received.end(), rewards.begin());
    ST_Point cost;
    // The reply doesn't say which offer was taken, so the selection must still be the one that was
    // requested. Exchange returns a code, not a bool: 1 alone counts as success, and other nonzero
    // codes do not.
    return player.Exchange(player.selections.exchangeId, *reply.hub.GetExchangeInfoMgr(), cost, rewards) == 1;
}

constexpr ReplyRow kReplies[] = {
    {396, clearFoods, Forward::Never},
    {397, addFoods, Forward::Never},
    {reply::FoodIngredientUsed, whenAccepted<applyToFood<&Player::Use_Item_ForRestaurantFood>>, Forward::OnSuccess},
    {reply::FoodCookingBegun, whenAccepted<applyToFood<&Player::CookingStart_RestaurantFood>>, Forward::OnSuccess},
    {reply::FoodCookedQuickly, whenAccepted<applyToFood<&Player::Quick_CookingStart_RestaurantFood>>,
        Forward::OnSuccess},
    {reply::FoodReceived, whenAccepted<applyToFood<&Player::RestaurantFood_RewardReceive>>, Forward::OnSuccess},
    {reply::FoodSlotCleared, whenAccepted<applyToFood<&Player::Init_RestaurantFood>>, Forward::OnSuccess},
    {reply::FoodRevived, whenAccepted<applyToFood<&Player::Revival_RestaurnatFood>>, Forward::OnSuccess},

    {523, clearExchangeCounts, Forward::Never},
    {524, addExchangeCounts, Forward::Never},
    {527, clearOffers, Forward::Never},
    {528, addOffers, Forward::Never},
    {reply::ExchangeOffersEnd, offersListed, Forward::ByHandler},
    {531, clearCosts, Forward::Never},
    {532, addCosts, Forward::Never},
    {reply::ExchangeListed, nullptr, Forward::Always},
    {reply::Exchanged, whenAccepted<exchanged>, Forward::Always},
    {538, clearExchangeLimits, Forward::Never},
    {539, addExchangeLimits, Forward::Never},
};

}

std::span<const ReplyRow> restaurantReplies()
{
    return kReplies;
}
