// The old ruins: five special places, each open on some days of the week and for a few clears a day.
#pragma once

#include "AbsScene.h"
#include "data/BattleChapterInfo.h"

#include <array>

class HistoricSiteLayer : public AbsLayer {
public:
    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;

protected:
    ~HistoricSiteLayer() override;

private:
    static const CSpecialMapInfo* place(int category); // null: the tables lack it
    static int triesLeft(int category);

    void refresh();
    void pressPlace(int category);
    void chooseDifficulty(int category);
    void enter(int category, int difficulty);
    void showDrops(int category);
    void tellOpeningDays(int category);
    void speak(int firstLine);

    std::array<bool, CSpecialMapInfo::CATEGORY_COUNT> isOpen_{};
    int chosen_ = 0; // category
};

using HistoricSiteScene = ScreenScene<HistoricSiteLayer, SCENE_HISTORIC_SITE>;
