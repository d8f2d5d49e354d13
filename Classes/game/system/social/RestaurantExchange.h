// The trader in the restaurant. His offers come from the server, on two tabs: on one the player chooses which of his
// things go, on the other everything is fixed. Offers can end, run out, and grow dearer with every exchange.
#pragma once

#include "AbsLayer.h"
#include "data/ExchangeInfoMgr.h"

#include <map>
#include <vector>

class RestaurantExchange {
public:
    using Node = engine::Node;
    static constexpr const char* kKeeper = "e/effect_npc_restaurant_exchange.xml";
    static constexpr const char* kKeeperMotion = "effect_npc_restaurant_exchange";

    explicit RestaurantExchange(AbsLayer& screen)
        : screen_(screen)
    {
    }

    void ask(); // for the offers; the popup opens when they have come
    void showRestaurantExchangePopup();
    void refresh(); // offers and things may have changed
    void onExchanged(const AbsLayer::Packet& packet); // reply 537

private:
    using Chosen = std::map<int, int>; // items and how many of each
    enum Tab { DEFAULT_TAB, EVENT_TAB };

    bool makeRestaurantExchangeInfo(bool force);
    void updateRestaurantExchangePopup(bool force);
    void showRestaurantExchangePopupCell(Node& row, const ST_ExchangeInfo_Client& offer);
    void showChosenMaterials(Node& row, const ST_ExchangeInfo_Client& offer);
    void showFixedMaterials(Node& row, const ST_ExchangeInfo_Client& offer);
    void chooseTab(Tab tab);
    void press(int button, int row);
    bool isReady(const ST_ExchangeInfo_Client& offer) const;
    bool canPayCost(const ST_ExchangeInfo_Client& offer) const;
    int chosenCount(std::int64_t offer) const;
    const ST_ExchangeInfo_Client* selected() const;

    void showRestaurantExchangeSelectPopup(const ST_ExchangeInfo_Client& offer);
    void fillCandidates(bool fromTop);
    void fillCandidate(Node& box, int item);
    void change(int candidate, int step);
    void showTotal();

    void showRestaurantExchangeConsumePopup();
    void exchange();
    void showRewards(const char* name, const std::vector<ST_Point>& rewards, const char* title);
    void showRestaurantExchangeRewardErrorPopup(const ST_Point& reward);
    void forgetChoices();
    void say(int line);

    AbsLayer& screen_;
    Tab tab_ = DEFAULT_TAB;
    std::vector<ST_ExchangeInfo_Client> offers_; // of the shown tab
    std::int64_t selected_ = 0; // an offer's id
    std::vector<int> candidates_; // items that the open select popup offers
    Chosen choosing_; // in that popup
    std::map<std::int64_t, Chosen> chosen_; // confirmed, by offer
};
