// The scene half of every screen: it owns the layer, plays the music of the screens that have their own, and hands
// everything else on to the layer. A new screen needs one line beside its layer class:
//
//     using GuildScene = ScreenScene<GuildLayer, SCENE_GUILD>;
#pragma once

#include "AbsLayer.h"
#include "engine/scene/Layer.h"
#include "manager/SceneRegistry.h"

class AbsScene : public engine::Scene {
public:
    static constexpr float s_fSCENE_TRANSIT_TIME = 0.5f;

    explicit AbsScene(int sceneTag);

    virtual void runThisScene(const char* param); // makes the layer and shows the scene
    virtual int getSceneTag() { return sceneTag_; }
    virtual AbsLayer* getAbsLayer() const { return layer_; }
    virtual bool getIsAsyncMode() const { return isAsync_; }
    virtual void setIsAsyncMode(bool async) { isAsync_ = async; }
    virtual float getCurBGMVolume() const { return savedMusicVolume_; }

    void entered() override;
    void exited() override;

    // From LayoutManager and the session's watchdog, for the top scene
    void updateLayer(const LQuindle::ST_Packet* packet, bool active); // null: refresh everything
    void updateTopMenuData();
    bool menuCallback(engine::Node* sender);
    bool topMenuCallback(engine::Node* sender);
    bool righttopMenuCallback(engine::Node* sender);
    bool popupMenuCallback(engine::Node* sender);
    bool menuCallback_networkError(engine::Node* sender);
    void netwait_show_msg(int kind);
    bool netwait_do_proper_action(std::uint16_t awaitedReply);
    void showNetworkErrorPopup(bool gameServer);
    void response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj* result);
    void onSceneClose(bool opensNormalScene);
    void drawPageviewAtIndex(int index);
    void finalizeAsyncLoad();
    void setReturnsUnnoticed(bool unnoticed) { returnsUnnoticed_ = unnoticed; } // its layer already knows
    void displayLoading(bool show);
    void schedule_fadeOutBGM(float dt);

    void show(const char* param); // pushed or put in place of the running one, as its number asks

protected:
    ~AbsScene() override;
    virtual engine::RefPtr<AbsLayer> makeLayer() = 0;

private:
    void playMusic();

    const int sceneTag_;
    bool isReturning_ = false; // covered, or coming back from it
    bool returnsUnnoticed_ = false;
    bool isAsync_ = false;
    float savedMusicVolume_ = 1;
    AbsLayer* layer_ = nullptr; // a child
};

template <class LayerType, int Tag>
class ScreenScene : public AbsScene {
public:
    ScreenScene()
        : AbsScene(Tag)
    {
    }
    static engine::RefPtr<AbsScene> create() { return engine::make<ScreenScene>(); } // for the table of scenes

protected:
    engine::RefPtr<AbsLayer> makeLayer() override { return engine::make<LayerType>(); }
};
