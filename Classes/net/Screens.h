// What the hub, the session and the reply dispatcher ask of the floors above them.
// Each interface does nothing until a higher floor installs its own; tests install recording ones.
#pragma once

#include "data/Records.h"

#include <cstdint>
#include <string>
#include <vector>

namespace LQuindle {
struct ST_Packet;
struct ST_Response_AsyncHttpObj;
}

// The scene stack and everything that shows itself on its top screen (installed by LayoutManager).
class Screens {
public:
    virtual ~Screens() = default;

    virtual void updataData(const LQuindle::ST_Packet&) { }
    virtual void updateTopMenuData() { }
    virtual void response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj&) { }
    virtual void netwait_blockButtons(bool) { }
    virtual void netwait_displayLoading(bool) { }
    virtual void netwait_show_msg(int /*kind*/) { }
    virtual void discardData(std::uint16_t /*awaitedReply*/) { } // the wait was given up
    virtual void showNetworkErrorPopup(bool /*gameServer*/) { }
    virtual void keepNetworkErrorPopup() { } // it may have gone with its screen

    virtual int topSceneTag() { return 0; } // 0: none
    virtual void openScene(int /*sceneTag*/, bool /*showLoading*/, bool /*replaceTop*/, const char* /*param*/ = nullptr) { }
    virtual void GoMainScene() { }
    virtual void GoInitScene(bool /*logout*/) { }
    virtual void moveResultScene(int /*mode*/, bool /*flag*/, int /*value*/) { }
    virtual void showKickOutPopup(int /*kind*/) { }

    // A red-dot record: a main-menu feature has, or no longer has, unseen changes.
    virtual void set_RES_MAINSTATUS_CHANGE_CHECK(std::uint8_t /*kind*/, std::int32_t /*value*/) { }
    virtual std::string effectNoticeText(int /*index*/) { return {}; } // of the last effect notice
    virtual void initEffects(const std::string& /*common*/, const std::string& /*localized*/, const std::string& /*sounds*/) { }
};

// The tutorial, the chat overlay and the keeper's lines.
class Guidance {
public:
    virtual ~Guidance() = default;

    virtual bool IsPlayingTutorial() { return false; }
    virtual void onNetworkConnectFail() { }
    virtual void clearFinishedGroupList() { }
    virtual void addFinishedGroupFromServer(std::uint8_t /*group*/) { }
    virtual bool inFirstGroup() { return false; } // a new account's opening
    virtual int getIdxCurStep() { return 0; }
    virtual int storeMap() { return 0; } // the map whose clear opens the store; 0: none
};

// Battles in progress.
class Battles {
public:
    virtual ~Battles() = default;

    virtual void callScript(const char* /*globalFunction*/) { }
    virtual std::string deckKey(int /*battleKind*/) { return {}; } // CTeamSetMgr::s_strKey
    virtual bool runPrologue() { return false; } // false: there is none, the story goes on without it
    virtual void setBackground(bool /*hasEffects*/, bool /*halfResolution*/) { } // of the next battle
};

Screens& screens();
Guidance& guidance();
Battles& battles();
void install(Screens*); // null: the silent one again
void install(Guidance*);
void install(Battles*);
