// The special league: every fight changes the battle point, and the battle point decides the grade.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"
#include "game/system/arena/Leagues.h"
#include "lib/PacketReader.h"

#include <optional>
#include <vector>

struct ST_PVP3_Record;

class PVPSpecialLayer : public AbsLayer, public TeamCaller {
public:
    static void install(); // what the server tells about battles
    static void PVPRecord_clear();
    static void PVPRecord_update(const PacketReader& packet);

    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;

    std::optional<TeamOpponent> teamOpponent() override;
    void leagueDeckStored() override { isOutdated_ = true; }
    void leagueAttackAnswered() override { isOutdated_ = true; }

private:
    Node* part(int tag) const; // deck, opponents or notice
    void refresh();
    void showDeck();
    void fillOpponent(Node& row, int index);
    void clearOpponents();
    void addOpponents(const PacketReader& in);
    void showOpponent(int index);
    void attack();
    void showRecords();
    void fillRecord(Node& row, const ST_PVP3_Record& record);
    void tellNewGrade(); // once a game day
    void _showGradePopup(int oldGrade, int newGrade);
    void showRules();

    std::vector<ST_PVP3_PlayerInfo> opponents_;
    int selected_ = -1;
    bool isOutdated_ = false; // the server has changed what is shown here
};

using PVPSpecialScene = ScreenScene<PVPSpecialLayer, SCENE_PVP_SPECIAL>;
