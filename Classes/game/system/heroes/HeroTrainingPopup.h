// The popup that gives experience items to many heroes at once. Each press shows at once; the server is told when the
// player takes another item or leaves. Keep one for each screen, and hand it the replies.
#pragma once

#include "AbsLayer.h"
#include "game/system/heroes/HeroTraining.h"
#include "ui/NodeTools.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

class CustomActionButton;

class HeroTrainingPopup {
public:
    // `changed`: the server has confirmed everything; the screen behind the popup shows it too.
    HeroTrainingPopup(AbsLayer& screen, const char* file, std::function<void()> changed);

    void open(int item, const std::string& note); // the item can be changed where the layout lists them
    bool close(); // false: it isn't on top
    void hear(const AbsLayer::Packet& reply);
    void forget(); // what isn't sent yet
    bool isOpen() const { return root() != nullptr; }

private:
    using Node = engine::Node;
    static const Player& player() { return *AbsLayer::player(); }
    Node* root() const { return ui::find(screen_.getPopupByName(file_), {ui::kPopupRoot}); }

    void choose(int item);
    void chooseRow(int row);
    void show();
    void showItems();
    int heroAt(int row, int column) const;
    static Node* boxIn(const Node& row, int column);
    void fillHero(Node& row, int index, int column);
    static void showStarLimit(Node& box, const ST_Character& hero);
    void showOffer(Node& box, int hero);
    static void showFinished(Node& box, int column, bool isFinished);
    void showOffers();
    void pressOne(const Node& button);
    void askForMany(const Node& button);
    void give(const Node& button, int units);
    void give(int row, int column, int units);
    void fillBar(Node& box, int levels, float share);
    void send();
    void confirm(int hero);
    void stopWaiting();
    void unblock();

    AbsLayer& screen_;
    const char* file_;
    std::function<void()> changed_;
    HeroTraining training_;
    std::vector<int> heroes_; // as listed
    std::multiset<int> awaited_; // heroes whose experience the server hasn't confirmed, once for each order
    bool wasHeld_ = false;
};
