// One spot of the guild's raid: its boss, who fights there, what it drops and who waits for that, and the helps that
// run. The guild model has all of it, so news of other members only ask for a refresh.
// The popups stand in GuildRaidLayerPopups.cpp.
#pragma once

#include "AbsScene.h"
#include "data/GuildRaidInfoMgr.h"
#include "lib/PacketReader.h"
#include "player/GuildRecords.h"

#include <string>
#include <vector>

class CRaidMapInfo;

class GuildRaidLayer : public AbsLayer {
public:
    void initData(const char* index) override; // of the spot in its table, as text
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void onSceneClose(bool opensNormalScene) override;

private:
    struct Damage {
        ST_PlayerBasic player;
        std::int64_t damage = 0;
    };
    struct BossState {
        std::int64_t life = 0;
        int phase = 5;
        int lines = 0; // of life in this phase
        double lineLeft = 0; // of the broken one, 0 to 1

        bool isDead() const { return life <= 0; }
    };

    // GuildRaidLayer.cpp
    Node* panel() const;
    void toast(const std::string& text);
    const CRaidMapInfo* map() const;
    const ST_GuildRaidStatus* status() const; // null: the boss sleeps
    BossState boss() const;
    int entriesLeft() const;
    void reloadData();
    void showBoss(const BossState& boss);
    void showState(const BossState& boss);
    void showFighter();
    void schedule_BuffBox();
    void speak();
    void letBossTalk();
    void stopVoice();
    void enter();
    void openTeamSelection();
    void askToWake(bool again);
    void wake(int price);
    void askForEntry();
    void takeRanking(const PacketReader& in);

    // Popups
    std::vector<int> drops() const;
    int reservedItem() const;
    std::vector<ST_GuildRaidOrderInfo> queueFor(int item) const; // who waits longest stands first
    int placeInQueue(int item) const; // 0: none
    void fillDrop(Node& row, int item) const;
    void showGuildRaidBuffPopup(int type);
    void updateGuildRaidBuffPopup();
    void showGuildRaidAttackRankPopup();
    void showGuildRaidAttackInfoPopup();
    void showGuildRaidRewardOrderPopup();
    void updateGuildRaidRewardOrderPopup(bool resetOffset);
    void askToReserve(int item);

    ST_GuildRaidSpotInfo spot_; // spotID 0: there is no such spot
    int lineCharacter_ = 0; // whose lines the boss says: they change with its phase
    int voice_ = -1; // sound
    int queuedItem_ = 0; // whose queue the popup shows
    int buff_ = 0;
    int priceStep_ = 0;
    std::vector<Damage> ranking_;
};

using GuildRaidScene = ScreenScene<GuildRaidLayer, SCENE_GUILD_RAID>;
