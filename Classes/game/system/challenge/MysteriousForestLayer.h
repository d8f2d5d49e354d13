// The mysterious forest: teams gather gold or nectar there, and rob the gatherers of others. A page for each gathering,
// one for a gatherer that was found, and the last one to begin.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"
#include "player/ForestRecords.h"

#include <vector>

class MysteriousForestLayer : public AbsLayer, public TeamCaller {
public:
    MysteriousForestLayer();
    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void discardData(std::uint16_t awaitedReply) override;
    bool onBackKey_released() override;
    bool onChildTouchBegan(const engine::Touch& touch) override;
    void onChildTouchEnded(const engine::Touch& touch) override;
    void drawPageviewAtIndex(int index) override;

    GatherChoice gatherChoice() override { return choice_; }
    void forestTeamDone(BattleKind kind, int slot) override;

protected:
    ~MysteriousForestLayer() override;

private:
    using Gather = ST_MysteriousForest_GatherStatus;
    using Attack = ST_MysteriousForest_DefenseLog;

    struct Page {
        enum Kind { Start, Gathering, Robbery } kind = Start;
        int slot = 0;
        int type = 0; // 1 gold, 2 nectar
        int size = 0; // of the tree, 1 to 3
    };
    struct Spoils { // what is being carried home
        int amount = 0;
        int crystals = 0;
        int summonStones = 0;
    };
    enum Goal { ToStart, ToGathering, ToRobbery };

    // Pages
    void updatePageView(Goal goal);
    void addPage(Page::Kind kind, int slot, const Gather& gather);
    bool isTurningBlocked() const;
    void turnPage(int step);
    const Page& page() const;
    const Gather* gatherOf(const Page& page) const;
    Node* section() const; // of the open page
    void showIndicators();
    void schedule_updateData();
    void updateStamina();
    void updateStaminaPanel();
    void updateStart();
    void updateGathering();
    void updateRobbery();
    void showSpoils(Node* stage, const std::string& motion, const std::vector<engine::RefPtr<Node>>& labels,
        const char* title = nullptr);

    // Gathering and robbing
    const ST_MysteriousForest_SearchedData* found() const; // null: nobody
    bool isLootPending() const;
    bool isRobbed() const;
    bool isTrailCold() const;
    void leaveColdTrail();
    bool hasStamina() const;
    void chooseTree(int type);
    void beginGathering(int type, int tree);
    void showOwnTeam();
    void collect();
    void searchEnemy();
    void endSearch();
    void onSearched(int result);
    void showEnemyTeam();
    void receiveLoot();
    void askForLoot();
    void onLootRefused();
    void carryHome(const Spoils& spoils); // shows it, and goes on when it has been seen
    void returnFromTeam();
    void makeStaminaChargePopup();
    void close();
    void explain();
    void actionCallbackEventIcon(int action);

    // MysteriousForestLayerRecords.cpp: attacks on the player's own gatherers
    void showAttacks();
    void onAttacks(const Packet& packet);
    void listAttacks();
    void fillAttack(Node& row, int index);
    void showAttackTeams(int index);
    void takeGift(int index);
    void takeAllGifts();
    void onGiftsTaken(const std::string& message);

    std::vector<Page> pages_;
    int current_ = 0;
    GatherChoice choice_;
    int returnKind_ = -1; // what the team screen has done
    bool isWaiting_ = false; // for an answer, or for the search
    std::optional<Spoils> spoils_;
    std::function<void()> next_; // after the spoils
    int unseenAttacks_ = 0;
    std::vector<Attack> attacks_; // the latest first
    std::vector<Attack> arriving_;
    std::vector<std::int64_t> asked_; // attacks whose gift was asked for
    std::string events_;
};

using MysteriousForestScene = ScreenScene<MysteriousForestLayer, SCENE_MYSTERIOUS_FOREST>;
