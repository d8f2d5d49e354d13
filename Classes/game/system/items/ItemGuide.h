// The popup that tells how to get an item: what it is made of, part by part down to what can only be found, and the
// maps where that is found. Parts are put together here as well, one by one or all at once. The left side belongs to
// who opens it: an item, or a list of what is missing.
//
//     guide_.open(ItemGuide::ITEM);
//     guide_.showItem(itemId, star);
//     guide_.follow(itemId);
//
// Keep one for each screen, and hand it the replies. While a composition is replayed the screen takes no presses.
#pragma once

#include "AbsLayer.h"
#include "ui/NodeTools.h"

#include <functional>
#include <vector>

class ItemGuide {
public:
    using Node = engine::Node;
    enum Side { ITEM = 10000, MISSING = 30000, COSTS = 40000 }; // the left one; the other two are lists

    static constexpr const char* kPopup = "CharacterItemEquipPopup.xml";

    // `changed` is called when the player's items have changed: the screen behind the popup shows them too.
    ItemGuide(AbsLayer& screen, std::function<void()> changed);

    ~ItemGuide();

    Node* open(Side side); // the popup's root
    void showList(const std::vector<ST_Point>& rows); // on the left, four in a row; a press shows the way to one
    // On the left: name, number, description and stats. `needed`: the number says how many of them there must be.
    void showItem(int itemId, int star = 0, int needed = 0);
    void showCount(); // of the item on the left, after a change
    void follow(int itemId); // on the right: the way to it
    int itemShown() const { return item_; } // on the left
    int followed() const { return path_.empty() ? 0 : path_.front(); }
    void refresh(); // the way, after a visit to another screen
    void hideWay(); // the left side stands alone again
    void close();

    void hear(const AbsLayer::Packet& reply); // composed
    bool isReplaying() const { return isReplaying_; } // nothing may be pressed then

private:
    void button(int tag, std::function<void(Node*)> action);
    Node* way() const; // the right side
    Node* recipe() const;
    int shown() const { return path_.empty() ? 0 : path_.back(); }

    void showStep(); // a recipe or sources, whatever the item has
    void showPath();
    void showRecipe();
    void showParts(Node& parts);
    void showPrice(Node& recipe, int item);
    void showSources();
    void openPart(int index);
    void openRow(const Node& button);
    void stepBack();

    void compose();
    void composeQuickly();
    void playComposed();
    void flyParts(Node& recipe, int item);
    void afterComposed(int item);
    void replay();
    void endReplay(bool reload);
    bool findPartToCompose();
    void later(float seconds, std::function<void()> action);

    AbsLayer& screen_;
    std::function<void()> changed_;
    Side side_ = ITEM;
    int item_ = 0; // on the left
    int needed_ = 0; // of it; 0: nobody asks
    std::vector<ST_Point> rows_;
    std::vector<int> path_; // from what is wanted to the part that is looked at
    bool isReplaying_ = false;
    std::size_t replayDepth_ = 0; // where it began
};

// What an item gives: one line for each stat, rich texts from 9000 on.
void showItemStats(engine::Node* lines, int itemId, int star = 0);
