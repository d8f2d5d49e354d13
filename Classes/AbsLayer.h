// The layer half of every screen: background, view, bars, menu and side menu at fixed tags, the popup stack, and the
// popups that every screen can open. A screen overrides what it needs; `initData` and `initMenu` it must have.
// The handlers are called by AbsScene; `ui/NodeTools.h` is the toolbox for filling what a layout has built.
// Each section is implemented in the file it names.
#pragma once

#include "data/Records.h"
#include "engine/event/Events.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Layer.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"
#include "manager/NoticeRecords.h"
#include "net/ST_Packet.h"

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

class AbsLayer;
class GameContext;
class Player;
struct ST_Banner;
struct ST_CashItemInfo;
struct ST_CashItemPackageInfo;
struct ST_CONTENTS_INFO;
namespace LQuindle {
struct ST_Response_AsyncHttpObj;
}
namespace engine {
class Armature;
}
namespace pugi {
class xml_document;
}

namespace SYSTEM_UI {
constexpr int nTagPlaySysMsg = 7756; // action: a keeper speaks on the town screen; popups end it
}

// One line of an item's stats.
struct ST_DISPLAY_STAT {
    std::string name; // with " : "
    std::string value;
    std::string bonus; // of the reinforcement; empty when there is none
};

enum E_BANNER_POSITION_TYPE : std::uint8_t {
    BANNER_TOWN = 1,
    BANNER_SUMMON = 2,
    BANNER_TOWN_BAR = 3,
    BANNER_TOWN_BUTTON = 4,
    BANNER_CRYSTAL_SHOP_BAR = 5,
    BANNER_SUMMON_VIP = 6,
    BANNER_BOOT = 7,
    BANNER_PACKAGES = 8,
    BANNER_ATTENDANCE = 9,
    BANNER_CRYSTAL_CHARGE = 10,
    BANNER_GOLD_CHARGE = 11,
    BANNER_STAMINA_CHARGE = 12,
    BANNER_ARENA = 14,
    BANNER_RANKING = 25,
    BANNER_LEVEL_UP = 27,
    BANNER_DURATION = 30,
    BANNER_TOWN_ICON = 31,
};

// Tables and edit boxes of the popups that every screen can open. They ask the base, whatever the screen's own tables
// answer.
class AbsTableView : public engine::TableSource, public engine::TableDelegate {
public:
    void setOwner(AbsLayer* owner) { owner_ = owner; }
    int cellCount(engine::TableView* view) override;
    engine::Size cellSize(engine::TableView* view, int index) override;
    engine::RefPtr<engine::TableCell> cellAt(engine::TableView* view, int index) override;

private:
    AbsLayer* owner_ = nullptr;
};

class AbsEditBox : public engine::EditDelegate {
public:
    void setOwner(AbsLayer* owner) { owner_ = owner; }
    void editBegan(engine::EditBox* box) override;
    void editChanged(engine::EditBox* box, const std::string& text) override;
    void editEnded(engine::EditBox* box) override;
    void editReturned(engine::EditBox* box) override;

private:
    AbsLayer* owner_ = nullptr;
};

class AbsLayer : public engine::Layer,
                 public engine::TableSource,
                 public engine::TableDelegate,
                 public engine::EditDelegate {
public:
    using Node = engine::Node;
    using Sprite = engine::Sprite;
    using Packet = LQuindle::ST_Packet;

    enum Tag { BG, VIEW, MENU, RIGHT_TOP_MENU, TUTORIAL_VIEW, BARS = 6 };

    static bool s_bEnableDeviceBackBtn;
    static engine::RefPtr<engine::Armature> s_pBGMapEnterArm; // the door before a battle
    static std::map<std::string, engine::RefPtr<engine::Armature>> s_mapArmatureChar; // hero figures of the town

    AbsLayer();

    // --- What a screen overrides

    using Layer::init;
    virtual bool init(const char* param);
    virtual void RemoveBG() { }
    virtual void initData(const char* /*param*/) { } // before any node exists
    virtual void initBG() { }
    virtual void initMenu(Sprite* /*view*/, Sprite* /*menu*/, Sprite* /*extra*/) { } // build the layouts here
    virtual bool menuCallback(Node* /*sender*/) { return false; } // true: handled
    virtual void updateDataOnTop(const Packet* /*packet*/) { } // null: refresh everything
    virtual void updateDataOnPause() { }
    virtual void discardData(std::uint16_t /*awaitedReply*/) { } // the wait for it was given up
    virtual void updateTopMenuData(const Packet* packet);
    virtual void notifyEnter(bool returning); // call the base first
    virtual bool onChildTouchBegan(const engine::Touch&) { return true; }
    virtual void onChildTouchMoved(const engine::Touch&) { }
    virtual void onChildTouchEnded(const engine::Touch&) { }
    virtual void response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj*) { }
    virtual void showNetworkErrorPopup(bool gameServer);
    virtual void onSceneClose(bool /*opensNormalScene*/) { } // another scene opens above or instead
    virtual bool netwait_do_proper_action(std::uint16_t /*awaitedReply*/) { return false; } // true: sent again
    virtual bool netwait_do_proper_action_for_abslayer(std::uint16_t awaitedReply);
    virtual bool onBackKey_released() { return false; } // true: handled
    virtual void scrollViewDidScroll(engine::ScrollView*) { }
    virtual void scrollViewDidZoom(engine::ScrollView*) { }
    virtual void tableCellTouched(engine::TableView*, engine::TableCell*) { }
    virtual engine::Size tableCellSizeForIndex(engine::TableView* view, int index);
    virtual engine::RefPtr<engine::TableCell> tableCellAtIndex(engine::TableView* view, int index);
    virtual int numberOfCellsInTableView(engine::TableView* view);
    virtual void editBoxEditingDidBegin(engine::EditBox* box); // AbsLayerQnA.cpp
    virtual void editBoxEditingDidEnd(engine::EditBox*) { }
    virtual void editBoxTextChanged(engine::EditBox*, const std::string&) { }
    virtual void editBoxReturn(engine::EditBox* box); // AbsLayerQnA.cpp
    virtual void drawPageviewAtIndex(int /*index*/) { }
    virtual void finalizeAsyncLoad() { }
    virtual void callFuncRankUpORUnlockEffectEnd() { }

    // --- AbsLayer.cpp: skeleton, input lock, replies, side menu

    Sprite* getBG() const { return childAs<Sprite>({BG}); }
    Sprite* getView() const { return childAs<Sprite>({VIEW}); }
    Sprite* getMenu() const { return childAs<Sprite>({MENU}); }
    Sprite* getRightTopMenu() const { return childAs<Sprite>({RIGHT_TOP_MENU}); }
    Sprite* getTutorialView() const { return childAs<Sprite>({TUTORIAL_VIEW}); }
    static Player* player(); // null before the first data load
    static GameContext& hub();

    void lockEventListener(bool enable);
    void buildScreen(
        Sprite* view, Sprite* menu, const std::string& layoutFile); // for initMenu: with the top bar, filled
    bool getIgnoreMenuEvent() const { return ignoresMenuEvents_; }
    void updateAbsData(const Packet* packet);
    void showOnlyPurse(int icon, std::int64_t amount); // in the top bar, in place of gold, crystals and stamina
    void runDelayScene(int sceneTag, bool showLoading, const char* param); // runs in the next frame
    void schedule_runScene(float dt);
    void spreadRightTopMenu(bool open, float step);
    void _refreshRightTopNoty();

    // --- AbsLayerPopup.cpp: popup stack and back key

    // Every popup is a layout file; its container takes the file's name, or another given right after pushing.
    pugi::xml_document* pushPopup(const std::string& file, bool flag = false);
    void popPopup(bool animate);
    void cb_popPopup();
    void clearPopup();
    Node* getPopup() const;
    Node* getPopupByName(const std::string& name) const;
    Node* popupRoot() const; // the dialog in the top popup, null when there is none
    bool isTopPopup(const std::string& name) const;
    std::size_t popupCount() const { return popups_.size(); }
    void closePopupNamed(const std::string& name, bool animate = false); // wherever it stands in the stack

    // Popups that need no handler of their own:
    //     pushMessage("PopupOkCancel.xml", "guild_leave", words("ui.guild.leave"));
    //     onPopup(22007002, [this] { leaveGuild(); });
    // `buttons` names those that stay visible (none named: all). The answer is the popup's root; null when a popup of
    // that name is on top already.
    Node* pushMessage(const std::string& file, const std::string& name, const std::string& text,
        const std::vector<int>& buttons = {});
    void onPopup(int buttonTag, std::function<void()> action); // of the top popup, which closes first
    void inPopup(int buttonTag, std::function<void(Node* sender)> action); // the same, but it stays open
    void onPopupBack(std::function<void()> action); // what the back key does instead of closing it; null: nothing
    bool runPopupAction(Node* sender);

    void onKeyReleased(int key);
    void makeAppClosePopup();
    void getClosingment(std::string& out);
    std::string _makeRewardBox(Node* box, const ST_Point& reward, int specialDay);

    // --- AbsLayerMenu.cpp: top bar, buttons shared by all screens, connection failure, kick-out

    bool topMenuCallback(Node* sender);
    bool righttopMenuCallback(Node* sender);
    bool popupMenuCallback(Node* sender);
    bool farewellMenuCallback(Node* sender); // buttons of the popup before the game closes
    void actionCallback_Wing(int action, int value, Node* sender);
    void _showWingChargeInfoPopup(bool show);
    void schedule_updateWingChargeTime(float dt);
    void showKickOutPopup(std::uint8_t kind); // 1 application, 2 patch, 3 maintenance
    bool checkAppOrPatchKickOut(); // true: a kick-out that had to wait was shown

    // --- AbsLayerStore.cpp: crystal shop and purchases

    void makeChargeCrystalPopup(const char* tab); // "Normal", "Package", "Duration", "VIPInfo"
    void makeChargeVIPPopup() { makeChargeCrystalPopup("VIPInfo"); }
    void updateChargeCrystalPopup();
    void setPurchaseBarBanner();
    void setVIPTitle();
    void makeChargeVIPPopupInfo(Node* node, std::uint8_t level);
    std::string getVipInfoScript(std::uint8_t level);
    void buyCrystal(); // the selected product id
    bool isStoreBusy() const;
    void showStoreBusy(bool busy); // its buttons wait
    void IAPReult(bool ok, const char* productId, const char* receipt, const char* signature);
    void IAPConsumeReult(bool ok, const char* a, const char* b, const char* c);
    void IAPConsumeReultforRecovery(bool ok, const char* a, const char* b, const char* c);
    void IAPErrReult(bool ok, const char* productId, const char* receipt, const char* signature);
    void IAPPriceReult(bool ok, const char* productId, const char* price, const char* unused);
    void lookForUncredited(bool isAfterConsumption = false); // what was paid for at the store
    void TrankingIAP(std::uint8_t kind, const char* productId, float price, int crystals, int vipPoints);
    static bool isShopTab(const std::string& popup); // with products
    bool storeMenuCallback(Node* sender); // buttons of the shop's popups
    void onPurchaseReported(const Packet& packet); // reply 122
    void onProductList(const Packet& packet); // reply 491
    void onDataLoaded(); // what was paid for and not credited is made up for

    // --- AbsLayerBanner.cpp

    Node* ShowBannerPopup(std::uint8_t position, const ST_Banner* banner); // null: not shown
    Node* ShowBannerPopup(std::uint8_t position, int index);
    void ShowMultiBannerPopup(int position, int index, int filter); // E_BANNER_POSITION_TYPE
    void ShowNextMultiBannerPopup();
    void ShowBannerPuchaseDlg(const ST_Banner* banner);
    void UpdatePurchaseBannerPopupPrice();
    void bannerLinkAction(const ST_Banner* banner);
    bool _menucallback_banner(Node* sender);
    bool _menucallback_multibanner(Node* sender);
    bool _menucallback_package(Node* sender);
    bool _menucallback_duration(Node* sender);
    static bool CheckValidBanner(const ST_Banner* banner);
    static bool isBannerDismissed(const ST_Banner& banner); // for a day or a week, by the player
    static void dismissBanner(std::int64_t bannerNumber);
    static std::string GetBannerSavePath(std::string imageAddress); // a prefix: put the picture's name behind it
    static bool checkValidBannerImage(const std::string& path);
    static std::string bannerPicture(const ST_Banner* banner, const char* use); // "big.jpg"; empty: not there
    static void SetPackageEndTimeByCondition(std::uint8_t kind, std::uint8_t condition);

    // --- AbsLayerSettings.cpp: settings, language, coupons

    struct _SETTING {
        static constexpr int kAlarms = 13;
        bool music = true;
        bool effects = true;
        bool highResolution = true;
        bool movement = true;
        int frameRate = 2; // 0 low, 1 normal, 2 high
        std::array<bool, kAlarms> alarms{};
    };
    void makeSettingPopup();
    void _refreshSettingPopup();
    void _applyAlrams();
    void showRedeemcodeRewardPopup();
    bool settingMenuCallback(Node* sender);
    bool languageMenuCallback(Node* sender);
    static void openCommunity();
    static void openFanPage();
    void onCouponAnswered(const Packet& packet); // reply 356

    // --- AbsLayerQnA.cpp: questions to the support

    void makeRequestQnAPopup();
    void makeQnAListPopup();
    void makeQnADetailPopup();
    void makeQnAWithDrawalPopup();
    bool questionMenuCallback(Node* sender);
    void callback_Hide(Node* editBox);

    // --- AbsLayerPresent.cpp: rank-up and unlock presentations, checks with their messages

    void showTeamRankUPEffect(short oldLevel, short newLevel);
    void callFuncShowAllButtonRankUpEffectEnd();
    bool showTeamRankUPUnlockEffect();
    bool showUnlockEffect(const ST_CONTENTS_INFO& info);
    void callFuncShowAllButtonUnlockEffectEnd();
    void effectEndCallback();
    bool presentMenuCallback(Node* sender);
    float showCharacterLevelUpEffect(Node* node, float delay, bool flag);
    bool check_OpenContents(std::uint8_t contentType, int param, Node* toast);
    bool check_PointOver(std::uint8_t pointType, int amount, int itemId, Node* toast);
    void showRewardPopup(const char* text, const ST_Point& first, const ST_Point& second);

    // --- AbsLayerDisplay.cpp

    static std::string GetTimeString(long seconds, std::uint8_t parts, bool clockStyle, std::uint8_t firstUnit);
    static constexpr const char* kCountDown = "callback_LeftTimerUpdate"; // cancel it on the label to stop the clock
    static void countDown(Node* label, int endTime);
    static void callback_LeftTimerUpdate(Node* label, int endTime);
    static void setVisibleEventMark(Node* node, bool show);
    static void setEventInfoVisible(Node* bubble, bool show, const std::string& text);
    static void makeEventString(std::uint8_t place, std::string& out);
    static bool makeItemStatString(int itemId, std::string& stats, std::string& script);
    static bool makeItemOneStatString(std::uint8_t stat, int itemId, std::uint8_t reinforcement, ST_DISPLAY_STAT& out);
    static void makeEmblemBoxInfo(Node* box, const int* ids); // shape, mark, sub-mark

    // --- AbsLayerCharge.cpp: gold and stamina for crystals

    void makeGoChargeCrystalPopup();
    void makeGoChargeGamemoneyPopup();
    void makeGoChargeWingPopup();
    bool canPayOrOffer(const ST_Point& price); // false: the player was offered to buy what is missing
    void chargeGoldOrOfferCrystals();
    void goChargeGamemoneyPopup();
    void makeChargeGamemoneyPopup();
    void makeChargeGamemoneyPopupButton(bool enable);
    void makeChargeGamemoneyMorePopup();
    void schedule_runAction(float dt);
    void callfunction_reloadData();
    void makeChargeWingPopup();
    bool chargeMenuCallback(Node* sender);
    void onGoldBought(const Packet& packet); // reply 86

    // Engine callbacks; the operations above are theirs under the names of the screens.
    bool touchBegan(const engine::Touch& touch) override { return onChildTouchBegan(touch); }
    void touchMoved(const engine::Touch& touch) override { onChildTouchMoved(touch); }
    void touchEnded(const engine::Touch& touch) override { onChildTouchEnded(touch); }
    void keyReleased(int code) override { onKeyReleased(code); }
    int cellCount(engine::TableView* view) override { return numberOfCellsInTableView(view); }
    engine::Size cellSize(engine::TableView* view, int index) override { return tableCellSizeForIndex(view, index); }
    engine::RefPtr<engine::TableCell> cellAt(engine::TableView* view, int index) override
    {
        return tableCellAtIndex(view, index);
    }
    void cellTouched(engine::TableView* view, engine::TableCell* cell) override { tableCellTouched(view, cell); }
    void didScroll(engine::ScrollView* view) override { scrollViewDidScroll(view); }
    void didZoom(engine::ScrollView* view) override { scrollViewDidZoom(view); }
    void editBegan(engine::EditBox* box) override { editBoxEditingDidBegin(box); }
    void editChanged(engine::EditBox* box, const std::string& text) override { editBoxTextChanged(box, text); }
    void editEnded(engine::EditBox* box) override { editBoxEditingDidEnd(box); }
    void editReturned(engine::EditBox* box) override { editBoxReturn(box); }

protected:
    ~AbsLayer() override;

    struct GoldRows { // of the gold purchases made while their popup is open
        int base = 0; // shown completely before the latest purchase
        int target = 0; // to be shown after it
        int added = 0; // by it
        int shown = 0;
    };
    struct BannerSequence {
        std::uint8_t position = 0;
        int index = 0;
        std::int64_t bannerNumber = 0;
        int filter = 0;
    };

    std::vector<ST_Point> giftRewards_; // of a coupon
    std::vector<std::string> languages_; // offered by the language popup
    BannerSequence bannerSequence_;
    std::vector<int> packageBanners_; // on the package tab, as indices among the banners of its position
    GoldRows goldRows_;
    AbsTableView tableView_; // for the tables of the base's own popups
    AbsEditBox editBox_;
    int rankUpSound_ = 0;
    _SETTING setting_;
    int settingPage_ = 0;
    bool isShopOutdated_ = false;
    std::string reportedReceipt_; // of the last purchase
    std::string lastEditText_;
    engine::WeakPtr<engine::EditBox> questionBox_;
    std::string questionText_;
    std::map<std::int64_t, ST_LZYRPlayer_PACKET_RES_QA_LIST_ADD> questions_;

    void showShopTab(const char* tab);
    void turnShopTo(const std::string& popup);
    void refreshOutdatedShop();
    void listPackages();
    void buyFromRow(int index);
    void creditInMissionPopup();
    void selectAndReport(const char* productId, const char* receipt, const char* signature);
    void askPrices();

    bool pressSetting(const Node& sender);
    void sendCoupon();
    void saveSettings();
    void makeLanguagePopup();
    void chooseMarkedLanguage();
    void changeLanguage(const std::string& language);
    static void useLanguage(const std::string& language); // from now on, also in later runs
    void showQuestion(int index);
    bool takeLastLine();

    // Tables in the base's popups
    struct PopupTable {
        const char* popup;
        std::size_t (AbsLayer::*count)();
        void (AbsLayer::*fill)(Node& row, int index);
    };
    const PopupTable* popupTable() const; // of the top popup; null: none of the base's own
    std::size_t countProducts();
    std::size_t countPackages();
    std::size_t countDurations();
    std::size_t countGoldRows() { return static_cast<std::size_t>(goldRows_.shown); }
    std::size_t countGifts() { return giftRewards_.size(); }
    std::size_t countQuestions() { return questions_.size(); }
    void fillProductRow(Node& row, int index);
    void fillPackageRow(Node& row, int index);
    void fillDurationRow(Node& row, int index);
    void fillGoldRow(Node& row, int index);
    void fillGiftRow(Node& row, int index);
    void fillQuestionRow(Node& row, int index);

private:
    Sprite* addContainer(int tag, int z);
    void addBackground();
    void addBars(int sceneTag);
    void registerAsCurrent();
    void pressShownOk();
    void fillAttendanceBox(Node* dialog);
    void fillBeginnerBox(Node* dialog);

    std::vector<engine::RefPtr<Node>> popups_; // bottom first
    engine::RefPtr<Node> closingPopup_;
    std::string delayedParam_;
    engine::TouchListenerRef listener_;
    bool ignoresMenuEvents_ = false;
};

// What the settings popup reads and writes, and a deck that is sent when its league opens.
namespace ABS_LAYER {
extern const char* const alramKeys[AbsLayer::_SETTING::kAlarms];
void _loadSettingsFromFile(AbsLayer::_SETTING& setting);
void _flushSettinsToFile(const AbsLayer::_SETTING& setting);
void _set_settingBtn(bool on, engine::Node* half, const std::string& text);
void try_PVP3_DeckSet_AsBestHero();
}
