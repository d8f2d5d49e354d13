// What the screen framework asks of the tutorial, the chat overlay and the keepers' voices.
// They stand on the floor above and install themselves; until then there is no tutorial, no overlay, no voice.
#pragma once

#include "engine/base/Object.h"
#include "net/Screens.h"

#include <string>
#include <vector>

class AbsLayer;
class AbsScene;
namespace engine {
class Node;
}

// Installing one also gives it to the hub.
class TutorialGuide : public Guidance {
public:
    virtual bool IsForcePlaying() { return false; } // only the button it points at may be pressed
    virtual bool isPresentingHero() { return false; } // until there is a button to end it
    virtual int getCurButtonTargetTag() { return -1; }
    virtual int getCurGroupType() { return 0; } // 1: a new account's opening
    virtual bool getIsStopedWithError() { return false; }
    virtual bool processButton(engine::Node* /*sender*/) { return false; } // true: the press was the tutorial's
    virtual bool menuCallback(engine::Node* /*sender*/) { return false; } // what no screen wanted
    virtual void setIsPauseSearchTarget(bool) { }
    virtual void pauseProc(bool /*autoResume*/) { }
    virtual void resumeProc() { }
    virtual void beginAnew() { } // what the lesson asked for has come to nothing
    virtual void setCurAbsLayerInfo(AbsLayer*, AbsScene*) { }
    virtual void forgetLayer(AbsLayer*) { } // it is being destroyed
    // The stored place in the script, after a sign-in.
    virtual void resume(AbsLayer*, int /*groupType*/, int /*stepIndex*/, int /*heroCount*/) { }
    virtual void triggerAtCondition(const std::vector<int>& /*clearedMaps*/, int /*playerLevel*/) { }
    virtual void setIdCurClearedMap(int) { }
    virtual void helper_preloadCharSummonEffect() { }
};

// Implemented by the layer that stands under the name "NotificationLayer" above all scenes.
class ChatOverlay {
public:
    static constexpr const char* kName = "NotificationLayer";

    virtual ~ChatOverlay() = default;
    virtual void refreshButtonUI() = 0;
    virtual void showChat() = 0;
    virtual void hideChat() = 0;
    virtual void nextChatMode() = 0;
    virtual bool isChatModeFull() = 0;
    virtual void sendPersonalChat(const char* /*nickName*/) { } // opens the window to write to that player
    virtual void setCurAbsLayerInfo(AbsLayer*) = 0;
    virtual void forgetLayer(AbsLayer*) = 0;
};

class KeeperVoice {
public:
    virtual ~KeeperVoice() = default;
    virtual void stopNpcSound() { }
    virtual void stopSystemMsgSound() { }
    virtual void playSystemMessage(const std::string& /*name*/) { }
};

TutorialGuide& tutorial();
KeeperVoice& keeperVoice();
ChatOverlay* chatOverlay(); // null while there is none
AbsLayer* chatLayer(); // the same, as a screen layer
void install(TutorialGuide*); // null: the silent one again
void install(KeeperVoice*);
