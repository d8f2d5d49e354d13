// The proving ground: every game day another boss asks for proof. One page shows who is there now and how long he
// stays, the others show who comes next.
#pragma once

#include "AbsScene.h"
#include "data/BattleChapterInfo.h"

#include <array>
#include <ctime>

class ProveLayer : public AbsLayer {
public:
    struct MapData { // as the server sends it
        std::int32_t boss = 0; // hero id
        std::array<std::int16_t, DifficultyMaps::DIFFICULTY_COUNT> bestSeconds{};
    };
    static MapData s_oMapData;
    static void install(); // answers for who doesn't know this screen

    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    void drawPageviewAtIndex(int page) override;

private:
    int pageCount() const;
    const CProveMapInfo* bossOf(int page) const; // null: there is none
    int triesLeft() const; // of today's boss

    void buildPages();
    void fillPage(Node& page, int index);
    void refresh();
    void turnTo(int page);
    void countDown();
    void chooseDifficulty();
    void enter(int difficulty);

    int first_ = -1; // today's place in the table
    int page_ = 0;
    std::time_t change_ = 0; // when the next boss comes
};

using ProveScene = ScreenScene<ProveLayer, SCENE_PROVE>;
