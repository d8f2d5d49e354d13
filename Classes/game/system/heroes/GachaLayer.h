// The summoning circle: heroes and things for gold, crystals, summon stones or, opened with "guildwar", for war points.
// Each way of summoning is a kind (E_GACHA_TYPE) whose prices come from the server.
// Each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "data/GachaInfoMgr.h"
#include "game/system/items/RewardReveal.h"
#include "lib/PacketReader.h"

#include <vector>

// What was asked for last.
namespace UI_GACHA {
extern std::uint8_t eCurRequstedGachaType; // E_GACHA_TYPE; 0: nothing
extern std::uint8_t ucTenTry; // 1: ten at once, and always for VIPs
}

class GachaLayer : public AbsLayer {
public:
    struct Drawn {
        bool isHero = false; // he is shown, also when the player has him and gets stones
        int id = 0; // hero or item
        int count = 0;
        bool isConverted = false; // into the stones that id and count tell
    };

    // --- GachaLayerServices.cpp: what works without the screen

    static std::vector<Drawn> s_vectItems; // by the last summon
    static void install();
    static void processRunGacha(const PacketReader& reply);
    static bool hasFreeGacha();
    static void loadEffects(bool load);

    // --- GachaLayer.cpp: prices, clocks and buttons

    GachaLayer();
    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void notifyEnter(bool returning) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void updateTopMenuData(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void discardData(std::uint16_t awaitedReply) override;
    bool onBackKey_released() override;

protected:
    ~GachaLayer() override;

private:
    struct VipSummon {
        int hero = 0;
        int items[3] = {};
        int grade = 0;
    };

    Node* list() const; // of the panels
    void setUpHelp();
    void _refreshUI();
    void showPrices();
    void showVipSummon();
    void showEvents();
    void schedule_updateTimer();
    void chooseBanner();

    void summonForGold();
    void summonForCrystals();
    void summonForVips();
    void summonOrOffer(E_GACHA_TYPE kind, bool isTen);
    void askForTen(E_GACHA_TYPE kind);
    void chooseCurrency(bool isForStones);
    void offerMissing(E_GACHA_TYPE kind);
    void _runGacha(E_GACHA_TYPE kind, bool isTen);
    void speak(int firstLine, int lines);

    // --- GachaLayerResult.cpp: what was drawn, and once more

    void _triggerEffect();
    void _endEffect_ShowUI();
    void drawAgain();
    void closeResult();
    void onSummoned(bool isAccepted);
    void giveUpDraw(); // the answer won't come, or there is nothing to show
    void boast();

    bool isForGuildWar_ = false;
    bool isDrawing_ = false; // the server hasn't answered
    bool isLesson_ = false; // sent with so few heroes that the tutorial waits for the answer
    int vipLevelNeeded_ = 0;
    int banner_ = -1;
    VipSummon vip_;
    std::string events_;
    RewardReveal reveal_;
};

using GachaScene = ScreenScene<GachaLayer, SCENE_GACHA>;
