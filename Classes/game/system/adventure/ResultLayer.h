// What a battle has brought, whatever its kind. It waits for the server's answer to the battle's end, plays victory or
// defeat, and leads back to the screen that began the battle. ResultLayerViews.cpp shows heroes, gains and drops.
#pragma once

#include "AbsScene.h"
#include "data/BattleKinds.h"

#include <array>
#include <string>
#include <vector>

struct BattleEnterCharacterData;
class CRaidMapInfo;

class ResultLayer : public AbsLayer {
public:
    ResultLayer();

    void initData(const char* param) override; // three bytes: won, battle kind, value (a map's stars)
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void notifyEnter(bool returning) override;
    bool onBackKey_released() override;
    void callFuncRankUpORUnlockEffectEnd() override;

protected:
    ~ResultLayer() override;

private:
    enum Button { Again = 2007002, ContinueWon, ContinueLost, Details, HeroList = 4007002, Forge };
    enum class Reload { None, Asked, Answered }; // of all data, after a lost connection

    Node* board() const; // the main dialog
    void showBackground();
    void waitForAnswer();
    void showWayOut(); // the answer doesn't come
    void askForEverything();
    void begin(); // the answer is there

    // Answers
    void mapCleared(const PacketReader& answer);
    void forestRobbed(const PacketReader& answer);
    void keepForestHeroes();
    void raidEnded(const PacketReader& answer);
    void takeEventRewards(const PacketReader& answer);
    void announceEventRewards();
    bool _processErrorCode(int code); // false: there is nothing to say
    bool _processErrorCode_Raid(int code);
    void failWith(const std::string& key, float seconds = 2); // and leaves
    void CB_reqDataLoad();
    void traceMap(const char* what, int value);

    // Presentations
    void showOutcome() { isWon_ ? showWinEffect() : showLoseEffect(); }
    void showVictory(const std::string& title);
    void showWinEffect();
    void showRaidResultEffect();
    void showLoseEffect();
    void _showLoseTipUI();
    void showNotiEffect();
    void _createButtonUI();
    void showFirstClearOffers();

    // Views
    void _createFaceView();
    bool fillFace(Node& slot, const BattleEnterCharacterData& hero); // true: its experience grows
    void growExperience(Node& slot, std::int64_t before, std::int64_t now);
    void _createRewardBoxView();
    void _createFaceMoveDown();
    void _createItemView();
    void _createRaidItemView();
    void showDrops(bool inTwoRows);
    void fillDrop(Node& slot, const ST_Item& drop);
    void _createRaidRewardView();
    void showGuildRaidRewarPopup();
    void showResultDetailPopup();

    // Ways out
    bool _check_playEpisod();
    void exitScene();

    bool isWon_ = false;
    int kind_ = 255;
    int value_ = 0;
    bool isWaiting_ = false;
    bool checksUnlock_ = false;
    bool announcesEvent_ = false;
    std::array<ST_Point, 3> eventRewards_{};
    bool showsFirstLossTip_ = false;
    bool playsEpisode_ = false;
    bool isBattleKeyWrong_ = false;
    Reload reload_ = Reload::None;

    struct Raid {
        int spot = 0;
        std::int64_t damage = 0;
        std::int64_t money = 0;
        std::int64_t bossLife = 0; // what is left
        bool hasDrops = false;
        bool hasGuildRewards = false;
    };
    Raid raid_;
};

using ResultScene = ScreenScene<ResultLayer, SCENE_RESULT>;
