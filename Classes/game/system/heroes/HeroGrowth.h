// The seam between the hero screen and the ways in which a hero grows: levels, grades, stars, skills, equipment, soul
// stones. Each way is one small class in files of its own. The screen makes them all (HeroGrowth.cpp lists them) and
// hands them what happens; what they need they ask of CharacterListLayer.
//
//     class HeroStars : public HeroGrowth {
//         using HeroGrowth::HeroGrowth;
//         bool press(Node& button) override; // 5007004: asks whether to pay, and sends
//         void hear(const Packet& reply) override; // reply 72: shows the new star
//         HeroStats before_; // as it was when the request was sent
//     };
//
// screen.guide() tells how to get an item, and lists missing ones with the way to each.
//
// Popups of its own a way opens with screen.pushPopup, fills and wires them there, with onPopup and inPopup. Their
// tables are filled with ui::fillTable, so nothing of them stands in the screen.
#pragma once

#include "AbsLayer.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class CharacterListLayer;

class HeroGrowth {
public:
    using Node = engine::Node;
    using Packet = AbsLayer::Packet;

    explicit HeroGrowth(CharacterListLayer& owner)
        : screen(owner)
    {
    }
    virtual ~HeroGrowth() = default;

    // The screen has been built; `purpose` is what it was opened for: "result" asks for the experience items.
    virtual void begin(const std::string& /*purpose*/) { }

    // A button of the list or of the info popup. True: it was this way's, the others aren't asked.
    virtual bool press(Node& /*button*/) { return false; }

    // A hero was tapped whom the player doesn't have yet.
    virtual bool meet(int /*heroId*/) { return false; }

    // The info popup has opened, or what it shows may have changed: fill this way's part of it.
    virtual void showIn(Node& /*infoPopup*/) { }

    // The player is back from another screen.
    virtual void comeBack() { }

    // Every reply that reaches the screen, refused ones too. The player's state has been changed already.
    virtual void hear(const Packet& /*reply*/) { }

    // The info popup is about to close or to show another hero. True: something must be sent first; `goOn` is then
    // called when that is over.
    virtual bool holdsBack(const std::function<void()>& /*goOn*/) { return false; }

    // Drop what isn't sent yet: the info popup opens for a hero, or all data of the player has been loaded again.
    virtual void forget() { }

    // The back key, before the screen's own rule. True: taken.
    virtual bool goBack() { return false; }

protected:
    CharacterListLayer& screen;
};

std::vector<std::unique_ptr<HeroGrowth>> makeHeroGrowth(CharacterListLayer& screen);

// The ways there are, each in the file of its name.
std::unique_ptr<HeroGrowth> makeHeroLevels(CharacterListLayer& screen);
std::unique_ptr<HeroGrowth> makeHeroGrade(CharacterListLayer& screen);
std::unique_ptr<HeroGrowth> makeHeroStars(CharacterListLayer& screen);
std::unique_ptr<HeroGrowth> makeHeroSkills(CharacterListLayer& screen);
