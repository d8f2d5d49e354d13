// What the guild war's lobby and its battlefield share: lists of heroes that outlive the screens, lines and castles,
// and the account of a finished war.
#pragma once

#include "AbsLayer.h"
#include "player/GuildWarRecords.h"
#include "ui/NodeTools.h"

#include <string>
#include <vector>

namespace war {

using engine::Node;

// --- Lists of heroes, kept in the settings for each player

using HeroList = std::vector<int>;
std::string settingName(const char* name); // "useDeck"
HeroList loadHeroes(const char* name, std::size_t atMost);
void saveHeroes(const char* name, const HeroList& heroes);
bool isIn(const HeroList& heroes, int hero);

template <std::size_t size>
std::array<std::int32_t, size> filledUp(const HeroList& heroes) // with 0
{
    std::array<std::int32_t, size> ids{};
    std::copy_n(heroes.begin(), std::min(heroes.size(), size), ids.begin());
    return ids;
}

// --- Showing

struct LineStyle {
    engine::Color3 color{254, 200, 92};
    engine::Color3 valueColor{254, 254, 254};
    float fontSize = 24;
};
void showLine(Node* root, ui::Path path, const std::string& key, const std::string& value, const LineStyle& style = {});
void showCastleName(Node* root, ui::Path path, int castle);
std::string castleName(int castle);
void playIn(Node* place, const std::string& figure, const std::string& motion); // the figure is made when missing
void showFace(Node* root, const ST_PlayerBasic& player); // 8000 face, 8001 frame

// --- A finished war

struct Outcome {
    bool isDefender = false;
    bool isLost = false;
};
Outcome outcomeOf(const ST_GuildWar_History_Basic& result); // for the player's guild

struct Scores {
    std::vector<ST_GuildWar_History_Detail> defenders;
    std::vector<ST_GuildWar_History_Detail> attackers;

    void add(const ST_GuildWar_History_Basic& result, const std::vector<ST_GuildWar_History_Detail>& more);
};
struct Reward { // war points of one member
    int points = 0;
    int bonus = 0;
};
Reward rewardOf(const ST_GuildWar_History_Basic& result, const ST_GuildWar_History_Detail& member);
void showGuildWarHistoryDetailPopup(AbsLayer& layer, const ST_GuildWar_History_Basic& result, const Scores& scores);

}
