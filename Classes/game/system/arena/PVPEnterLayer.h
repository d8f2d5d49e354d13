// The arena's gate: the seasons of the three leagues and the way to their screens and to the dark ruins.
#pragma once

#include "AbsScene.h"
#include "game/system/arena/Leagues.h"

#include <array>

class PVPEnterLayer : public AbsLayer {
public:
    PVPEnterLayer();
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;

private:
    enum class Stage { Hidden, Locked, OffSeason, NotPlaced, Placed };

    Stage stageOf(E_PVP_TYPE league) const;
    Node* panelOf(E_PVP_TYPE league) const;
    void storeStatus(const ST_PVPStatus& told);
    void refresh();
    void refreshLeague(E_PVP_TYPE league);
    void refreshRuins();
    void refreshEvents();
    // False: a season has begun or ended, the server must tell more.
    bool showClocks();
    bool showClock(E_PVP_TYPE league);
    void enterLeague(E_PVP_TYPE league);

    std::array<ST_PVPStatus, 3> statuses_{};
    std::string events_;
};

using PVPEnterScene = ScreenScene<PVPEnterLayer, SCENE_PVP_ENTER>;
