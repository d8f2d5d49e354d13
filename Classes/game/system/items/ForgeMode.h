// One of the forge's three works: strengthening gear, melting soul stones, working on a weapon. The layer keeps what
// they share: the tabs, the hero, and the table of materials with its plus and minus.
#pragma once

#include "AbsLayer.h"

#include <memory>
#include <vector>

class ForgeLayer;

class ForgeMode {
public:
    using Node = engine::Node;
    using Packet = AbsLayer::Packet;

    explicit ForgeMode(ForgeLayer& owner)
        : forge(owner)
    {
    }
    virtual ~ForgeMode() = default;

    virtual void begin() { } // the tab was chosen, or the player's things have changed: nothing is selected
    virtual void show() = 0; // the whole panel
    virtual void selectionChanged() = 0; // of the materials
    virtual bool mayAdd() { return true; } // one more of a material
    virtual bool press(Node& /*button*/) { return false; }
    virtual void hear(const Packet& /*reply*/) { }

    virtual std::vector<ST_Item> materials() const = 0; // all that fit, with what the player has of each
    virtual std::vector<ST_Item>& selected() const = 0; // what goes into the work; requests read it

    // Heroes to choose from
    virtual bool isHeroLocked(const ST_Character&) const { return false; }
    virtual std::string heroNote(const ST_Character&) const { return {}; }

protected:
    Node* panel() const;

    ForgeLayer& forge;
};

std::unique_ptr<ForgeMode> makeForgeReinforcement(ForgeLayer& forge);
std::unique_ptr<ForgeMode> makeForgeDivide(ForgeLayer& forge);
std::unique_ptr<ForgeMode> makeForgeWeapon(ForgeLayer& forge);
