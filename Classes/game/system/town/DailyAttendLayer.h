// The attendance board of the month: one reward a game day. Some days give a second share to players whose VIP level
// reaches the day's; who reaches it later that day may still take it.
#pragma once

#include "AbsScene.h"
#include "engine/render/Sprite.h"

#include <string>

struct ST_DailyBonusInfo;

// Outlives the screen: the server's answer may come when it is closed.
namespace DA_UI {

enum State { NotReceived, VipShareOpen, Done }; // today's reward

extern int curMonth; // 1 to 12
extern int idxSelectedItem; // the day that the server was asked for, from 0; -1: none
extern State eState;
extern bool isReceived_2X;
extern ST_Point oPointReceived;

}

class DailyAttendLayer : public AbsLayer {
public:
    static void install(); // answers for who doesn't know this screen
    static bool hasRewardToGet();
    static void receiveDailyBonus(); // the server has granted the day that was asked for

    DailyAttendLayer();
    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void updateDataOnTop(const Packet* packet) override;
    bool menuCallback(Node* sender) override;

private:
    void readToday();
    int rowCount() const;
    void scrollToToday();
    void fillRow(Node& row, int index);
    void fillDay(Node& slot, int day);
    void chooseBanner();

    void _showAttendPopup(int day);
    void showDayInfo(const ST_DailyBonusInfo& info);
    void offerVip(int vipLevel);
    bool _checkCanReceive_Reward(const ST_DailyBonusInfo& info);
    void _displayConfirmPopup();
    void closeConfirmPopup();
    void boast();

    int days_ = 0; // of this month
    int today_ = 0; // from 0
    int banner_ = -1; // among those of this screen
    engine::RefPtr<Node> glow_; // around today's reward
};

using DailyAttendScene = ScreenScene<DailyAttendLayer, SCENE_DAILY_ATTEND>;
