// Experience items shared out among heroes before the server is told: what each hero would become.
#pragma once

#include <map>

class Player;

class HeroTraining {
public:
    struct Progress {
        int level = 0;
        double share = 0; // of the experience that the level needs
        bool isFinished = false; // no item can add to it
    };
    struct Offer {
        int units = 0;
        int level = 0; // where they lead
    };

    void choose(const Player& player, int item); // forgets what was shared out
    int item() const { return item_; }
    int unitsLeft() const { return owned_ - used_; }
    int unitsOf(int hero) const;
    std::map<int, int> units() const { return units_; } // by hero

    Progress progress(const Player& player, int hero) const;
    Offer untilTop(const Player& player, int hero) const; // as far as the units go
    bool give(const Player& player, int hero, int units); // false: none are left, or the hero would gain nothing

private:
    int item_ = 0;
    int owned_ = 0;
    int used_ = 0;
    std::map<int, int> units_;
};
