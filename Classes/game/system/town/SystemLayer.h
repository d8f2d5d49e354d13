// The town, where players come home to: its buildings open the other screens, its menu the popups of rewards, profile,
// banners and events. One class in several files; each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "engine/armature/Armature.h"
#include "net/Banners.h"
#include "player/PlayerRecords.h"

#include <optional>
#include <array>
#include <ctime>
#include <map>
#include <string>
#include <vector>

namespace SYSTEM_UI {

constexpr float fComeOnMsgTimeInSec = 60;

// Contents are what a player level opens; an event belongs to one of them. Numbers outside the tables give 0 or "".
extern const std::array<const char*, 35> strContentsIconFilePath; // masked pictures
extern const std::array<std::uint8_t, 36> ucContentsLinkScene;
extern const std::array<std::uint8_t, 48> ucEventContentsType;
std::string contentsIcon(int contentsType);
int contentsScene(int contentsType);
int contentsOfEvent(int eventKind);

} // namespace SYSTEM_UI

class SystemLayer : public AbsLayer {
public:
    static void install(); // answers for who doesn't know this screen

    // --- SystemLayer.cpp: building, entering, replies, presses

    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void notifyEnter(bool returning) override;
    bool menuCallback(Node* sender) override;
    bool menuCallbackMainView(Node* sender); // buildings
    bool quickMenuCallback(Node* sender);
    void updateDataOnTop(const Packet* packet) override;
    void updateTopMenuData(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void keyReleased(int key) override;
    bool onBackKey_released() override;

    // --- SystemLayerMarks.cpp: red dots, locks, next contents, events, guild war, the keeper's voice

    void _refreshUI();
    void _updateContentsOpenUI();
    void _updateEventNotiDisplay();
    void schedule_GuildWarTimer(float dt);
    void setVisibleGuildWarStatusBox(bool show);
    void triggerSystemMsgAction();
    void cb_playSystemMsg();
    void _enterMailBoxScene();

    // --- SystemLayerScenery.cpp: clouds, figures, and what the next screens need

    void initBG() override; // the town again after RemoveBG; refresh it afterwards
    void RemoveBG() override; // a still picture takes the town's place
    void _initBGArmature();
    void setBGOnOffArmature();
    void clearOnOffArm();
    void _preloadPVEArmature();
    void _managePVEArmature();
    void _preloadEtcResource();
    void _preloadSummonEffectResource();
    static void useEffects(const std::string& file); // nothing to load where the file is missing

    // --- SystemLayerBanner.cpp

    void cb_reqBanner();
    void onBannerList(); // reply 594
    void cb_setMainButtonBanner();
    void cb_setBarBanner();
    void _updateIconBanner();
    void updateIconNBarBannerPosition();
    void ShowBannerListPopup(E_BANNER_POSITION_TYPE position, int start);
    bool UpdateBannerListPopup(); // false: the current entry can't be shown
    bool _menucallback_bannerList(Node* sender);
    void showSubstantialSetInfoPopup();
    bool pressBanner(int buttonTag); // opens the list of the banner on this button

    // --- SystemLayerBonus.cpp, SystemLayerSubstantialSet.cpp: gifts of seven days, the reward for levels, the crystal
    // set

    static bool checkCanBeginnerReceived_Reward(); // true: today's is taken already
    static bool CanSpecialBonusReceived_Reward(); // the same
    static bool checkCanSubstantialSetReceived_Reward(); // true: today's may be taken
    void _updateLeftMenuUI();
    void _show7DaysBonusPopup();
    void _update7DaysBonusPopup();
    void _show7DaysRewardPopup(const ST_Point& received);
    void _show7DaysSpecialBonusPopup();
    void _update7DaysSpecialBonusPopup();
    void _show7DaysSpecialBonusRewardPopup(const ST_Point& received);
    void _showLevelUpMissionPopup();
    void _updateLevelUpMissionPopup();
    void showSubstantialSetPopup();
    void checkSubstantialSet();
    void schedule_SubstantialSet(float dt);

    // --- SystemLayerProfile.cpp

    void makeChangeProfileUIPopup();
    void updateChangeProfileUIPopup();
    static void showExperience(Node* box); // of the player, on the way to the next level
    void makeChangeNickNameCrystalFeePopup(int price);
    void makeChangeNickNamePopup();
    void makeChangeImagePopup();
    void makeChangeImageFramePopup();
    void editBoxReturn(engine::EditBox* box) override;

    // --- SystemLayerShopEvent.cpp: travelling shops, special events, questions and answers, what opens when

    static int _findOpenShopVIPLevel(int shopKind); // -1: none
    void _handleSpecialShopButtonOpen();
    bool pressSecretShop(int shopKind);
    void _displayShopOpenVIPUpgradePopUp(int shopKind, int vipLevel);
    void _displayShopOpenVIPBuyPopup(int shopKind);
    void onEventList(); // reply 369
    void initSpecialEventList();
    void _showSpecialEventPopup();
    void _showSpecialEventInfo(int index);
    void showFAQPopup();
    void showOpenContentsLvPopup();

protected:
    ~SystemLayer() override;

private:
    // Places that several files use
    Node* town() const; // the whole of it, with depth
    Node* buildings() const;
    Node* hubMenu() const;
    Node* toastBox() const; // of the view, where no popup is open
    void letDrag(bool allowed);

    // SystemLayer.cpp
    void coverWithBlack();
    void comeBack();
    void requestNews();
    bool enterAdventure();
    bool enterArena();
    bool enterSummons();
    void openNow(int sceneTag, const char* param = nullptr);
    void openLater(int sceneTag, const char* param = nullptr); // in the next frame; the map loads behind a dimmer
    void slideContentsPanel();
    bool hasPurchaseInProgress() const;
    void onMainStatus(const Packet& packet);

    // SystemLayerMarks.cpp
    void refreshMenuMarks();
    void refreshTownMarks();
    void rememberPlaces();
    void refreshLocks();
    void startPulse();
    void onGuildWarStatus(const Packet& packet);

    // SystemLayerScenery.cpp
    void buildTown(Sprite* view);
    void followGatherers();

    // SystemLayerBonus.cpp, SystemLayerSubstantialSet.cpp
    struct SevenDays; // what the gifts for beginners and for those who come back differ in
    SevenDays beginnerDays() const;
    SevenDays specialDays() const;
    void showSevenDays(const SevenDays& gifts);
    void updateSevenDays(const SevenDays& gifts);
    void showSevenDaysReward(const SevenDays& gifts, const ST_Point& received);
    void onSevenDaysReward(const Packet& packet);
    void closeExpiredGift();
    void onLevelUpReward(const Packet& packet);
    void onCrystalGift();
    void showTimeLeft(Node* box);
    void addKeeper(Node* place, const char* file, const char* motion);

    // SystemLayerBanner.cpp
    const ST_Banner* nextBanner(E_BANNER_POSITION_TYPE position, int& index) const; // after the index; null: none
    void turnBannerPage(int step);
    void rememberBannerCheck();

    // SystemLayerShopEvent.cpp
    void travel(int contentsType, int scene);
    void goToSpecialEvent(); // the selected one
    void goToContents(int contents);

    // SystemLayerProfile.cpp
    void onProfileReply(const Packet& packet);
    void onGuildData();
    void askNickName(bool forArena);
    void changeNickName();
    void sendNickName();
    void changeIntroduction();
    void sendIntroduction();
    void chooseFrame(int frame);
    void leaveGuild();

    // --- State

    bool isFirstEntry_ = true; // until the town is entered again from another screen
    bool isWelcomePending_ = false; // the keeper still has to say hello
    bool isGuildAskedOnEntry_ = true; // and the first answer opens nothing
    bool goesToRaid_ = false; // with the next guild data

    struct {
        std::time_t start = 0;
        std::time_t end = 0;
    } guildWar_;
    std::array<engine::Point, 11> ptOrgNotiPos{}; // where the marks of events stand
    std::array<float, 3> giftPlaces_{}; // heights of the left column, from its top

    std::array<engine::RefPtr<engine::Armature>, 12> figures_;
    engine::RefPtr<engine::Armature> sunshine_; // while somebody gathers in the forest
    engine::RefPtr<engine::Armature> lamp_;
    engine::RefPtr<engine::Texture> snapshot_;
    engine::Point townPosition_;

    // What stands in the top popup's box; nothing when the font can't show it, which the player is told.
    std::optional<std::string> typedText();
    bool opensArenaAfterNickName_ = false;

    struct {
        std::uint8_t position = 0;
        std::vector<ST_Banner> banners;
        int index = 0;
        std::map<std::int64_t, bool> isHidden; // by banner: not to be shown again for a while
        std::int64_t shown = 0;
    } bannerList_;
    int barBanner_ = 0;
    int mainButtonBanner_ = 0;

    std::vector<ST_EventStatus> specialEvents_;
    int specialEvent_ = -1; // selected
};

using SystemScene = ScreenScene<SystemLayer, SCENE_SYSTEM>;
