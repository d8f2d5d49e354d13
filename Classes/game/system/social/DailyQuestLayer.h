// What can be done today: each quest with its progress and rewards, and the way to where it is done.
#pragma once

#include "AbsScene.h"

struct ST_DailyQuestInfo;

class DailyQuestLayer : public AbsLayer {
public:
    struct ST_DailyQuest_Display {
        std::uint8_t type = 0; // E_DAILY_QUEST
        std::uint8_t clearCount = 0;
        bool isReceivable = false;
    };

    static void install();
    static bool hasUnReceivedReward();
    static bool getDailyQuestClosingment(std::string& text); // what is still worth doing, for who leaves the game
    static void initDisplayData(std::vector<ST_DailyQuest_Display>& list);

    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void reloadData();

private:
    static void makeDailyQuestClosingment(const ST_DailyQuest_Display& display, std::string& text);
    void fillQuest(Node& row, const ST_DailyQuest_Display& quest);
    void fillRewards(Node& row, const ST_DailyQuestInfo& info);
    void menuCallbackTableViewCell(Node* button);
    void receive(std::uint8_t type);
    void go(std::uint8_t type);
    void onRewarded();
    void say(int line);

    std::vector<ST_DailyQuest_Display> quests_;
    std::uint8_t asked_ = 0; // whose reward is under way; 0: none
    int levelBefore_ = 0;
    int touches_ = 0; // of the clerk
};

using DailyQuestScene = ScreenScene<DailyQuestLayer, SCENE_DAILY_QUEST>;
