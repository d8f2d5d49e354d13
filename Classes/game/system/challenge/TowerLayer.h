// The trials tower: fifteen floors, each kept by another team. Wounds stay on both sides until the tower is begun anew.
// The run is kept beside the screen, since a battle reports its end while the screen is covered.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"

#include <map>

struct TowerBattleResult;

class TowerLayer : public AbsLayer, public TeamCaller {
public:
    using Enemy = ST_TrialsTower_EnemyPlayerInfo;

    static void install();
    static int getCurFloor() { return run_.floor; }
    static const Enemy* getEnemyInfoByIndex(int floor); // null outside the tower, and before it is known
    static const Enemy* getCurLevelEnemyInfo() { return getEnemyInfoByIndex(run_.floor); }
    static void setBattleResInfo(const TowerBattleResult& result);

    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    void onSceneClose(bool opensNormalScene) override;
    bool onBackKey_released() override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    bool onChildTouchBegan(const engine::Touch& touch) override;
    void onChildTouchMoved(const engine::Touch& touch) override;
    void onChildTouchEnded(const engine::Touch& touch) override;

    std::optional<TeamOpponent> teamOpponent() override;
    int towerDifficulty() override { return run_.difficulty; }
    std::optional<ST_CharacterBattleStatus> towerStatus(int hero) override;

protected:
    ~TowerLayer() override;

private:
    struct Run {
        int difficulty = 0; // 1 to 3; 0: not chosen yet
        std::array<ST_Point, 2> topRewards{}; // of difficulties 2 and 3
        std::vector<Enemy> enemies; // by floor
        int floor = 0; // that the screen points at, and an attack is aimed at
        std::map<int, ST_CharacterBattleStatus> heroes; // who has fought here
        bool isWon = false; // the last battle, and its reward wasn't asked for
    };
    static Run run_;

    // Replies
    void onStatus(const PacketReader& reply);
    void onEnemies(const PacketReader& reply);
    void onLoaded();
    void onBegunAnew();
    void onReward(const PacketReader& reply);
    void onRepeated(const PacketReader& reply);
    void onTopRewardRenewed(const PacketReader& reply);
    void onEnemyChanged(const PacketReader& reply);
    void askForReward(int floor);
    void loadAgain(); // scrolls to the floor where it goes on

    // Floors
    bool isCleared(int floor) const { return isComplete_ || floor < currentFloor_; }
    void _refreshUI(bool animate);
    void fillStorey(Node& row, int index);
    float cellHeight() const;
    void _setTableViewOffsetAtTargetFloor(int floor, bool animate);
    void scroll(float seconds);
    void pressFloor(int floor);
    void actionCallbackEventIcon(int action);

    // TowerLayerPopups.cpp
    void showKeeper(int floor);
    void fillKeeper(Node& box, const ST_Character& hero, const ST_CharacterBattleStatus& status, bool isCleared);
    void attack();
    void askForOtherEnemy(int floor);
    void showReward(const ST_Point& reward, int money, int medals);
    void askForRepeat(int floor);
    void showTopReward();
    void share();
    void chooseDifficulty();
    void fillDifficulties();
    void confirmDifficulty(int difficulty);
    void renewTopReward(int difficulty);
    bool isOpen(int difficulty); // else the player is told the level
    void showDifficulty();
    void askForReset();
    void explain();
    void onClosing(std::function<void()> action); // by its button or the back key

    int currentFloor_ = 0; // the first one that isn't cleared
    bool isComplete_ = false;
    int resetsUsed_ = 0;
    int resetsAllowed_ = 1;
    int rewardFloor_ = -1; // whose reward was asked for
    int changedFloor_ = -1; // whose keeper is being exchanged
    bool isRewardOpen_ = false; // the current floor is won, but its reward never came
    bool wasRefused_ = false; // the open reward: it is asked for once
    bool isAnimated_ = false; // the next refresh
    bool isBlocked_ = false; // there is no tower to show

    std::optional<float> touchedAt_;
    bool isDragging_ = false;
    float targetOffset_ = 0;
    std::string events_;
};

using TowerScene = ScreenScene<TowerLayer, SCENE_TOWER>;
