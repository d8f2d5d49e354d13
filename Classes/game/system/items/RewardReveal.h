// What chance has given appears before the player's eyes: all things of a summon together, or one after the other. The
// effects are files in "e/"; each thing has its socket there, the picture with the tag 1 for the first, whose trigger
// tells that it lands. A hero who lands has a stage of his own, and the rest waits for him.
//
//     reveal_.begin({{{POINT_HERO, 1, 7}, 7}, {{POINT_ITEM, 3, 1203}}});
//     reveal_.playOneByOne([this] { showRewards(); });
//
// Menus, side menu and chat are gone from begin() to leave(); nothing else on the screen can be pressed until the end.
#pragma once

#include "AbsLayer.h"

#include <functional>
#include <string>
#include <vector>

struct Revealed {
    ST_Point thing;
    int hero = 0; // who appears; 0: nobody
    int stones = 0; // that the player gets in place of a hero whom he has; or kNoRoomForStones
};
Revealed revealedHero(const ST_Point& received); // a hero, or his soul stones

class RewardReveal {
public:
    using Node = engine::Node;

    // The two buttons of the screen's view that skip: the first shows the second.
    enum Button { WantsSkip = 21007002, Skip = 21007003 };

    explicit RewardReveal(AbsLayer& screen, std::function<void()> heroSeen = {});

    void begin(std::vector<Revealed> things);
    void playTogether(const std::string& motion, std::function<void()> done);
    void playOneByOne(std::function<void()> done);
    void showAll(const std::string& motion); // what was drawn, until leave()
    void leave();

    bool isPlaying() const { return isPlaying_; }
    bool press(int button); // true: it was one of the two
    int presented() const { return presented_; } // the hero on the stage; 0: nobody has been there

private:
    Node* start(const std::string& motion, const char* name, bool loops, float& length);
    void fill(Node& effect, int socket, std::size_t index, float sparkDelay);
    void showStep(std::size_t index);
    void land(engine::Object* picture);
    void present(const Revealed& thing);
    void endPresentation();
    void pause(bool isPaused);
    void finish();
    void dropEffect(const char* name);
    void addSkipParts();
    void removeSkipParts();
    Node* effect() const;
    bool isOnTop() const;

    AbsLayer& screen_;
    std::function<void()> heroSeen_;
    std::function<void()> done_;
    std::vector<Revealed> things_;
    engine::RefPtr<Node> shield_;
    int presented_ = 0;
    bool isPlaying_ = false;
};

// A box of a layout with one thing: 8000 to 8004 its picture, 9000 the number, 9001 the name.
void showNamedReward(engine::Node* box, const ST_Point& thing, bool countBehindName);
