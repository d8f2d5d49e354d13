// What the player owns, in tabs by kind and four in a row, and the panel that tells about the chosen thing. The bag and
// the screen for pieces are built around it.
#pragma once

#include "AbsLayer.h"

#include <functional>
#include <initializer_list>
#include <span>
#include <vector>

struct ST_ItemInfo;

class ItemShelf {
public:
    // Kinds of items (E_ITEM_TYPE), as bits.
    static constexpr unsigned kinds(std::initializer_list<int> types)
    {
        unsigned out = 0;
        for (const int type : types)
            out |= 1u << type;
        return out;
    }
    static constexpr unsigned kEverything = ~0u;

    using Describe = std::function<void(engine::Node& panel, const ST_ItemInfo& item)>;
    ItemShelf(AbsLayer& screen, std::span<const unsigned> tabs, Describe describe); // what only this screen tells

    void open(); // when the screen is built
    void refresh(); // the player's things have changed
    bool press(engine::Node& sender); // true: it was a tab or a thing
    int selected() const { return selected_; } // an item id; 0: none

private:
    void openTab(int tab);
    void showItems(bool fromTop);
    void fillRow(engine::Node& row, int index);
    void showSelected();

    AbsLayer& screen_;
    std::span<const unsigned> tabs_;
    Describe describe_;
    std::vector<int> items_; // of the open tab
    int tab_ = 0;
    int selected_ = 0;
};
