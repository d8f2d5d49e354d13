// The other players of the world, made up from the tables: they fill ladders, towers, forests and guilds.
#pragma once

#include "player/Player.h"

#include <map>

namespace server {

struct Stranger {
    ST_PlayerBasic basic;
    std::array<ST_Character, kDeckSize> heroes;
    int power = 0;
};

class Strangers {
public:
    static constexpr int kCount = 120;

    // Their numbers are 1 to kCount, from the strongest to the weakest; real players have higher ones.
    static bool isStranger(std::int64_t number) { return number >= 1 && number <= kCount; }
    const Stranger& get(std::int64_t number);
    std::int64_t findByName(const std::string& name);
    // The first of those whose level is not above this one.
    static std::int64_t nearLevel(int level);

private:
    Stranger make(int number);

    std::map<std::int64_t, Stranger> made_;
    Player workshop_; // heroes are trained here by the rules
};

}
