// The missions of a lifetime, one at a time of each kind, and the collection: sets of heroes that give rewards as their
// stars grow.
#pragma once

#include "AbsScene.h"

struct ST_HistoricalArchiveInfo;

class MissionLayer : public AbsLayer {
public:
    struct ST_Mission_Display {
        std::uint8_t type = 0;
        std::uint8_t index = 0; // in the chain of its type
        std::int32_t counter = 0;
        bool isReceivable = false;
    };

    static void install();
    static bool hasUnReceivedReward();
    static void initDisplayData(std::vector<ST_Mission_Display>& list);

    ~MissionLayer() override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void reloadData(bool collection);

private:
    void say(int line);
    void _showMissionDLG(bool collection);
    void _showNotiButton();

    void fillMission(Node& row, const ST_Mission_Display& mission);
    void menuCallbackTableViewCell(Node* button);
    void onMissionRewarded(bool isDone);

    void fillArchive(Node& row, int type);
    void fillHeroes(Node& boxes, const ST_HistoricalArchiveInfo& record, bool showsGrade);
    void _showCollectionInfo(int type);
    void fillSteps(Node& steps, int type, int level);
    void claim(Node* stamp, int type, int level);
    void closeCollection();
    void onArchiveRewarded(const Packet& packet);
    void showSoulItemInfo(int slot);
    std::string ownedStones() const;

    std::vector<ST_Mission_Display> missions_;
    ST_Mission_Display asked_; // whose reward is under way; type 0: none
    int levelBefore_ = 0;
    bool isTutorialPaused_ = false;
    bool isCollection_ = false;
    int archive_ = 0; // the open one
    int hero_ = 0; // whose soul stones are looked at
};

using MissionScene = ScreenScene<MissionLayer, SCENE_MISSION>;
