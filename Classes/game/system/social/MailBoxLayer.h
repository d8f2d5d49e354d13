// The player's mail: gifts to take, letters, news of friends, and the operator's notices.
#pragma once

#include "AbsScene.h"
#include "game/system/social/MailBoxData.h"
#include "lib/PacketReader.h"

class MailBoxLayer : public AbsLayer {
public:
    static CMailBoxDataMgr s_oDataMgr;

    static void install();
    static void updateMessageList(const PacketReader& body);
    static void updateGiftList(const PacketReader& body);
    static void updateMailboxFriendsList(const PacketReader& body);
    static void receiveItems(bool isGranted); // the server's answer to a claim
    static void checkGifts(); // once the list is complete

    MailBoxLayer();
    void initData(const char* param) override; // "last": opens with the notices
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void notifyEnter(bool returning) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void drawPageviewAtIndex(int index) override;

protected:
    ~MailBoxLayer() override;

private:
    enum Tab { GIFTS, MESSAGES, FRIENDS_NEWS, NOTICES };

    void openTab(Tab tab);
    void callback_updateUI(bool fromTheTop = false);
    void callback_endOfReceiveMsg();
    void refreshMarks();
    Node* panel() const;

    // Gifts
    void fillGift(Node& row, int index);
    void schedule_mailBox(); // the time that is left to take them
    void claim(std::int64_t id); // -1: all
    void take(std::int64_t id);
    bool chaeck_canReceiveItems(std::int64_t id);
    void _displayGiftRecvPopup();

    // Letters and news
    void fillMessage(Node& row, const ST_MailBoxMessage& message);
    void fillNews(Node& row, const ST_MailBoxFriends& news);
    void writeToSomebody();
    void showReceivers();

    // Notices
    void _showNoticeTab();
    void _refreshNoticeUI();
    void turnNotice(int index);
    void callback_pageTouchMoved(Node* touch);

    Tab tab_ = GIFTS;
    bool isNoticeWanted_ = false; // as soon as there is one
    int notice_ = 0;
    engine::RefPtr<Node> noticeTemplate_;
    std::vector<ST_PlayerBasic> receivers_; // who can be written to
};

using MailBoxScene = ScreenScene<MailBoxLayer, SCENE_MAIL_BOX>;
