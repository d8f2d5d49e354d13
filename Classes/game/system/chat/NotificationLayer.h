// The chat: one layer above all screens for the whole run. It shows nothing, the newest message in a strip, or the
// whole conversation with a box to write in; and it announces guild wars.
#pragma once

#include "AbsLayer.h"
#include "game/system/chat/ChatLine.h"
#include "manager/TutorialAndChat.h"

#include <deque>
#include <string>

class CustomRichText;

class NotificationLayer : public AbsLayer, public ChatOverlay {
public:
    enum ChatType { TO_ALL = 0, TO_GUILD = 1, TO_PERSON = 2 }; // a list of messages, and where a text is sent

    NotificationLayer();
    static engine::RefPtr<AbsLayer> create();

    // --- Screen layer

    bool init(const char* param) override;
    void initData(const char* param) override; // forgets all messages
    void initBG() override { }
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void keyReleased(int key) override; // during battles; the screens hear it themselves

    int numberOfCellsInTableView(engine::TableView* view) override;
    engine::Size tableCellSizeForIndex(engine::TableView* view, int index) override;
    engine::RefPtr<engine::TableCell> tableCellAtIndex(engine::TableView* view, int index) override;
    void tableCellTouched(engine::TableView* view, engine::TableCell* cell) override;
    void editBoxEditingDidBegin(engine::EditBox*) override { }
    void editBoxReturn(engine::EditBox* box) override;

    // --- What is shown

    void showChat() override; // as it was before hideChat
    void hideChat() override;
    void nextChatMode() override;
    void displayChatNone();
    void displayChatLine1(bool show);
    void displayChatFull(bool show);
    bool isChatModeNone() const { return mode_ == None; }
    bool isChatModeLine1() const { return mode_ == Line1; }
    bool isChatModeFull() override; // and not hidden
    void refreshButtonUI() override; // in the current language
    void setCurAbsLayerInfo(AbsLayer* layer) override { currentScreen_ = layer; }
    AbsLayer* getCurAbsLayerInfo() const { return currentScreen_.get(); }
    void forgetLayer(AbsLayer* layer) override;

    // --- Messages

    void setChatType(ChatType type) { shownList_ = sendTarget_ = type; }
    void sendPersonalChat(const char* nickName) override;
    void updateEditBox(const char* text);
    void updatePersonalMsgTo(const ST_ChatMsgData& message);
    void updateMsgLine(CustomRichText* line, CustomRichText* time, const ST_ChatMsgData& message);
    float getHightMsgLine(const ST_ChatMsgData& message); // of its line in the window
    void showGuildMsgBox(std::uint8_t kind, std::uint8_t flag);
    static bool isSpaceAll(const std::string& text);

private:
    enum Mode { None = 0, Line1 = 1, Full = 2 }; // as the setting has it; anything else shows nothing and stays
    using Messages = std::deque<ST_ChatMsgData>; // newest first

    Node* content() const; // all that the layout has built
    engine::TableView* table() const;
    const Messages& shownMessages() const;
    const ST_ChatMsgData* shownMessage(int index) const;
    void openFull();
    void openTab(ChatType type);
    void showTabs();
    void showTarget();
    void reloadTable();
    void setMode(Mode mode);
    void coverChatButton();
    void callBattle(const char* function) const;

    void onHistory(const Packet& packet);
    void onMessage(const Packet& packet);
    void nextTarget();
    void aim(ChatType target);
    void send(const std::string& text);
    void whisper(const std::string& text);

    Messages all_;
    Messages guild_;
    Messages personal_;
    std::string whisperTarget_; // nickname
    engine::WeakPtr<engine::EditBox> editBox_;
    int mode_ = Line1;
    int savedMode_ = Line1;
    ChatType shownList_ = TO_ALL;
    ChatType sendTarget_ = TO_ALL;
    engine::WeakPtr<AbsLayer> currentScreen_;
};
