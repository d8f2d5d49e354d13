// Parting with items that the player owns: selling some of a stack, or putting pieces together. Keep one for each
// screen, and hand it the replies.
#pragma once

#include "AbsLayer.h"

#include <functional>
#include <optional>
#include <string>

struct ST_ItemInfo;

const ST_ItemInfo* itemInfoOf(int item); // null: no table knows it

class ItemTrade {
public:
    ItemTrade(AbsLayer& screen, std::function<void()> changed);

    void offerSale(const char* popup, int item);
    void offerComposition(int piece); // of the first thing that is made from it
    void hear(const AbsLayer::Packet& reply);

private:
    void sell(int item, int count);
    void onSold(bool isAccepted);
    std::optional<ST_Item> endSale(); // what was on its way
    void compose(int piece, int target);
    void onComposed();

    AbsLayer& screen_;
    std::function<void()> changed_;
    std::string salePopup_;
    std::optional<ST_Item> sale_; // on its way to the server
};
