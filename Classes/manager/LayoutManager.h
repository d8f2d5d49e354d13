// Builds screens from layout files, keeps the stack of screens, routes every button press, and shows what belongs to
// no single screen: toasts, notices, icon boxes. One for the whole run.
// Each section is implemented in the file it names.
#pragma once

#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Menu.h"
#include "engine/widget/ScrollView.h"
#include "manager/NoticeRecords.h"
#include "manager/SceneRegistry.h"
#include "net/Screens.h"

#include <array>
#include <deque>
#include <initializer_list>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

class AbsScene;
namespace engine {
class Button;
class RichText;
enum class ButtonEvent;
}
namespace pugi {
class xml_document;
class xml_node;
}

// The alignment names of layout files.
engine::HAlign String2HALIGNMENT(const char* text);
engine::VAlign String2VALIGNMENT(const char* text);
engine::ScrollDirection String2DIRECTION(const char* text);

namespace LAYOUT_HELPER {
extern bool useMaskImage; // masked pictures come as two files
void triggerAction(engine::Node* node, const pugi::xml_node& element);
}

class LayoutManager : public Screens, public engine::TableSource, public engine::TableDelegate {
public:
    using Node = engine::Node;
    using Sprite = engine::Sprite;
    using Point = engine::Point;
    using Element = pugi::xml_node;
    using Tags = std::initializer_list<int>;

    static constexpr int UI_FPS = 30;

    static LayoutManager* getLayoutManager(); // installs itself as the hub's screens
    static void removeLayoutManager();

    // --- LayoutManager.cpp: layout files and what their elements share

    pugi::xml_document* createLayer(Node* parent, const std::string& file, bool flag = false);
    pugi::xml_document* preload_UIXml(const std::string& file); // parsed once, kept for the run
    std::vector<std::string> picturesOf(const std::string& file); // that the layout names
    void addChilden(Node* parent, Element first);
    void getPositionSize(const Node* parent, Element element, int& x, int& y, int& width, int& height) const;

    // Masked pictures: one or two pictures named "src" and "mask" in a holder.
    engine::Size addMaskImage(Node* holder, Element element, const char* baseName = nullptr);
    static engine::Size createMaskSprite(Node* holder, const std::string& baseName);
    static void setTextureMaskImage(Node* holder, const std::string& baseName, Point anchor = {}, bool resize = false);
    static void setTextureImage(Sprite* sprite, const std::string& path); // of the locale

    // --- LayoutElements.cpp, LayoutContainers.cpp: one builder for each element

    void addScale9Sprite(Node* parent, Element element);
    void addSprite(Node* parent, Element element);
    void addAnimation(Node* parent, Element element);
    void addEFFectSprite(Node* parent, Element element);
    void addMaskSprite(Node* parent, Element element);
    void addDialog(Node* parent, Element element);
    void addMaskDialog(Node* parent, Element element);
    void addParallaxNode(Node* parent, Element element);
    void addParallaxDialog(Node* parent, Element element);
    void addImageView(Node* parent, Element element);
    void addLRichText(Node* parent, Element element);
    void addLabel(Node* parent, Element element);
    void addBMFont(Node* parent, Element element);
    void addEditBox(Node* parent, Element element);
    void addClippingNode(Node* parent, Element element);
    void addMenu(Node* parent, Element element);
    void addMaskMenu(Node* parent, Element element);
    void addActionButton(Node* parent, Element element);
    void addUIButton(Node* parent, Element element);
    void addTableView(Node* parent, Element element);
    void addTextTableView(Node* parent, Element element);
    void addPageView(Node* parent, Element element);
    void addScrollView(Node* parent, Element element);
    void addLayout(Node* parent, Element element);
    void _addChildToRollView(Node* container, Element element);

    // Cells from the table's templates; a screen's own table source takes them from here and fills them.
    int numberOfCellsInTableView(engine::TableView*) { return 0; }
    engine::Size tableCellSizeForIndex(engine::TableView* view, int index);
    engine::RefPtr<engine::TableCell> tableCellAtIndex(engine::TableView* view, int index);
    int cellCount(engine::TableView* view) override { return numberOfCellsInTableView(view); }
    engine::Size cellSize(engine::TableView* view, int index) override { return tableCellSizeForIndex(view, index); }
    engine::RefPtr<engine::TableCell> cellAt(engine::TableView* view, int index) override
    {
        return tableCellAtIndex(view, index);
    }

    // --- LayoutAsync.cpp: pictures that arrive after the layout that needs them

    struct _ASYN_LOAD {
        struct _NODE {
            engine::RefPtr<Node> node; // shows the placeholder
            std::string element;
            int pattern = -1; // layout::Pattern
            int width = 0;
            int height = 0;
            int corner = 0;
            engine::RefPtr<engine::Texture> placeholder; // null: none
        };
        std::vector<_NODE> nodes;
    };
    bool waitsForPicture(const std::string& file) const; // it has to be loaded in the background
    void _pushAsyncLoadFile(const std::string& file, _ASYN_LOAD::_NODE entry);
    void CB_asyncImageLoaded(const std::string& file, engine::Texture* texture);

    // --- LayoutManagerRouter.cpp: button presses

    void menuCallback(Node* sender);
    void uiButtonEvent(engine::Button* sender, engine::ButtonEvent event);
    void pageViewEvent(Node* sender, int page);
    bool getIsEventAtThisFrame() const { return hadEventThisFrame_; }
    void setIsEventAtThisFrame(bool had) { hadEventThisFrame_ = had; }
    bool getIsIgnoreMenuEvent() const { return ignoresMenuEvents_; }
    void setIsIgnoreMenuEvent(bool ignore) { ignoresMenuEvents_ = ignore; }
    bool getIsPlaySndEffect() const { return playsClick_; }
    void setIsPlaySndEffect(bool play) { playsClick_ = play; } // false: the next press is silent
    static void enableAllButtons(Node* node, bool enable, Tags exceptions = {}); // direct children may be left out
    static void enableAllEvent(Node* node, bool enable, Tags exceptions = {}); // for nodes about to go away
    static void setMenuEnable(engine::Menu* menu, bool enable);
    static void forceTouchEnded(Node* node);

    // --- LayoutManagerScenes.cpp: the stack of screens

    enum ETRANSIT_TYPE { TRANSIT_SCENE = 1 };
    struct _SCENE_HISTORY {
        int sceneTag;
        int kind; // 0 opened, 1 uncovered, 2 a root scene
    };
    AbsScene* getScene() const; // the top one; null when there is none
    AbsScene* getSceneByIndex(int index) const;
    std::size_t sceneCount() const { return stack_.size(); }
    const std::vector<_SCENE_HISTORY>& history() const { return history_; }
    AbsScene* getAbsScene() const { return pending_; }
    AbsScene* getAsyncScene() const { return asyncScene_; }
    bool getIsAsyncLoad() const { return isAsyncLoad_; }
    bool getIsFinishLoadXML() const { return isLayoutBuilt_; }

    void CreateScene(int sceneTag, bool showLoading, bool replaceTop);
    void RunScene(const char* param); // a text, or a record that the screen reads in initData
    void openScene(int sceneTag, bool showLoading, bool replaceTop, const char* param = nullptr) override;
    void CloseScene(bool animate, int count);
    void GoMainScene() override;
    void GoInitScene(bool logout) override;
    void RunSideMenu(int sceneTag);
    void moveResultScene(int mode, bool flag, int value) override;
    void ExitLuaNotPopScene();
    void dropForeignScenes(); // of scripts, above the framework's own
    void cb_closeScene();
    bool startSceneTransitLoading(int, int, ETRANSIT_TYPE) { return true; }
    void finalizeSceneTransitLoading() { }
    void instantRender(const std::string&) { }

    // --- LayoutManagerReplies.cpp: what the hub has to tell the top screen

    void updataData(const LQuindle::ST_Packet& packet) override;
    void updataChatData(const LQuindle::ST_Packet& packet);
    void updateTopMenuData() override;
    void response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj& result) override;
    void netwait_blockButtons(bool block) override;
    void netwait_displayLoading(bool show) override;
    void netwait_show_msg(int kind) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply);
    void discardData(std::uint16_t awaitedReply) override;
    void showNetworkErrorPopup(bool gameServer) override;
    void keepNetworkErrorPopup() override;
    void showKickOutPopup(int kind) override;
    int topSceneTag() override;
    std::string effectNoticeText(int index) override;
    void initEffects(const std::string& common, const std::string& localized, const std::string& sounds) override;

    // --- LayoutManagerNotice.cpp: chat overlay, notices, toasts, red dots

    void setNotificationLayer();
    void showChat();
    void hideChat();
    void nextChatMode();
    bool isChatModeFull();
    void displayMaintanenceNotice(int startTime, int endTime);
    void displayEmergencyMaintanenceNotice(int endTime);
    void quitAndHideNotice();
    void pushRealTimeNoti(const ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE* record);
    void cb_displayRealTimeNoti();
    static void showMessageBox(Node* box, const char* text, float delay = 0, float hold = 1.4f); // a toast
    void showToast(const std::string& text); // on any screen, without a box of its own

    using E_MAINSTATUS_CHANGE_CHECK_TYPE = std::uint8_t; // 1 to 12
    using MainStatus = ST_LZYRPlayer_PACKET_RES_MAINSTATUS_CHANGE_CHECK;
    void set_RES_MAINSTATUS_CHANGE_CHECK(const MainStatus& record);
    void set_RES_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind, std::int32_t value) override;
    MainStatus get_RES_MAINSTATUS_CHANGE_CHECK(E_MAINSTATUS_CHANGE_CHECK_TYPE kind) const;
    bool checkVisibleSideMenu() const;
    void setDebugMsg(int, const char*) { }
    bool getIsBannerShowed() const { return areBannersShown_; }
    void setIsBannerShowed(bool shown) { areBannersShown_ = shown; }

    // --- LayoutManagerIcons.cpp: the standard boxes; a missing child is left out

    static void makeItemBoxUI(Node* box, int imageNumber, int grade, int itemKind, int faceTag = 8000,
        int frameTag = 8001, int markTag = 8002, bool clip = true);
    static void makeCharacterBoxUI(Node* box, int heroId, int grade, int star, int level, int faceTag = 8000,
        int frameTag = 8001, int starTag = 8002, int levelTag = 9004);
    static void makePointIconUI(Sprite* sprite, int pointType, int itemId = 0);
    static void makePointIconBoxUI(Node* box, int pointType, bool large, int iconTag = 8003, int backTag = 8004);
    static void makeGuildEmbelmBoxUI(Node* box, int shape, int mark, int subMark);
    static void makeRichTextUI(engine::RichText* richText, const std::string& text, engine::Label* sizingLabel,
        engine::Color3 color, engine::Color3 markedColor, float fontSize, char openMark = '[', char closeMark = ']');
    static engine::RefPtr<Sprite> maskedSpriteWithSprite(Sprite* picture, Sprite* mask);
    static bool checkEnableFontChar(const engine::Label* label, const std::string& text);

    // Pictures from addresses
    bool downLoadImage(Sprite* sprite, const std::string& url);
    bool setTextureByImageURL(Sprite* sprite, const std::string& url);
    static bool setImageByImageURL(Sprite* sprite, const std::string& url);

private:
    LayoutManager();
    ~LayoutManager() override;

    void Clear_UIXml();
    void cb_endOfTriggerAction();
    friend void LAYOUT_HELPER::triggerAction(Node*, const pugi::xml_node&);

    // Layout elements
    engine::RefPtr<Sprite> makePicture(Element element, int width, int height);
    Sprite* fillWhenLoaded(Sprite* placeholder, const std::string& file, Element element, int width, int height);
    void addModalDialog(Node* parent, Element menu, Element dialog);
    static engine::MenuItem::Callback pressed();
    static Element cellTemplate(engine::TableView* view, int index);

    // Scenes
    void beginAsyncLoad();
    void cancelAsyncLoad();
    void _finalizeAsyncLoad();
    void addLoadingDimmer();
    void removeLoadingDimmer(Node* scene);
    struct Carried;
    static Carried carryVisibleParts(AbsScene* closing);
    void landVisibleParts(const Carried& parts, AbsScene* revealed, bool animated);
    void restart();
    AbsScene* findOwner(Node* sender) const;

    // Notices
    Node* noticeBar() const;
    engine::Label* noticeLabel() const;
    void showMaintenance(const std::string& text);
    void resumeNotices();

    std::map<std::string, std::unique_ptr<pugi::xml_document>> documents_;
    std::map<std::string, _ASYN_LOAD> asyncFiles_;
    int requestedPictures_ = 0;
    int loadedPictures_ = 0;
    bool isAsyncLoad_ = false;
    bool isLayoutBuilt_ = false;
    engine::RefPtr<AbsScene> asyncScene_;

    std::vector<engine::RefPtr<AbsScene>> stack_; // null: an id without a scene
    std::vector<_SCENE_HISTORY> history_;
    engine::RefPtr<AbsScene> pending_;

    bool hadEventThisFrame_ = false;
    bool ignoresMenuEvents_ = false;
    bool playsClick_ = true;

    std::deque<ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE> notices_;
    bool startsNotices_ = false;
    std::array<MainStatus, 12> mainStatus_{};
    bool areBannersShown_ = false;
    std::map<std::string, engine::RefPtr<engine::Texture>> webPictures_;
};

inline LayoutManager& layouts()
{
    return *LayoutManager::getLayoutManager();
}
