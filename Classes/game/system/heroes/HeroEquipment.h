// What a hero wears: the six places of the info popup, each with the way to get what belongs there.
#pragma once

#include "game/system/heroes/HeroGrowth.h"
#include "game/system/heroes/HeroStats.h"

class HeroEquipment : public HeroGrowth {
public:
    using HeroGrowth::HeroGrowth;
    bool press(Node& button) override;
    void showIn(Node& infoPopup) override;
    void hear(const Packet& reply) override;

private:
    void open(int slot);
    void putOn();

    int slot_ = 0;
    int item_ = 0; // that belongs there
    HeroStats before_;
};
