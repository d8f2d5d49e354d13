// Universal soul stones for the hero in the info popup.
#pragma once

#include "game/system/heroes/HeroGrowth.h"
#include "game/system/items/SoulStoneChange.h"

class HeroSoulStones : public HeroGrowth {
public:
    explicit HeroSoulStones(CharacterListLayer& owner);
    bool press(Node& button) override;
    void hear(const Packet& reply) override;

private:
    SoulStoneChange change_;
};
