// The guild's screens before the local server: what a player presses is answered for real.
#pragma once

#include "game/system/SceneFactory.h"
#include "player/CGuildMgr.h"
#include "sample/server/LocalServer.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/ScreenKit.h"

class GuildKit : public ScreenKit {
protected:
    // Stands in for the screens of the sign-in.
    class Doorway : public AbsLayer {
    public:
        void updateDataOnTop(const Packet* packet) override { heard = packet ? int{packet->id} : 0; }
        int heard = 0;
    };

    void arrive(server::Beginning beginning = server::Beginning::Veteran)
    {
        enterWorld();
        hub->setRegionString("us");
        local = std::make_unique<server::LocalServer>(server::Ports{}, downloadFolder(), beginning);
        hub->setFrontServerIP("127.0.0.1");
        hub->setFrontServerPort(local->front.port());
        Doorway& door = open<Doorway, SCENE_START>();
        const auto hears = [&](int id) { return playUntil([&] { return door.heard == id; }); };
        hub->Network_ConnectTry();
        ASSERT_TRUE(hears(5));
        hub->FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr);
        ASSERT_TRUE(hears(27));
        hub->Network_ConnectTry("127.0.0.1", local->game.port());
        ASSERT_TRUE(hears(31));
        installScreens();
    }
    ~GuildKit() override { CTutorialProcMgr::removeInstance(); }

    template <class Condition>
    bool playUntil(Condition condition)
    {
        return eventually([&] {
            constexpr float frameTime = 1.0f / LayoutManager::UI_FPS;
            local->step();
            hub->Update(frameTime);
            app->frame(frameTime);
            return condition();
        });
    }
    void play(double seconds)
    {
        for (double left = seconds; left > 0; left -= 0.1) {
            local->step();
            hub->Update(0.1f);
            app->frame(0.1f);
        }
    }
    bool comesTo(int scene)
    {
        const bool came =
            playUntil([scene] { return layouts().topSceneTag() == scene && !layouts().getIsAsyncLoad(); });
        settle();
        return came;
    }

    void pressRow(int table, int row, int button)
    {
        auto* view = ui::find<engine::TableView>(layer().popupRoot(), {table});
        ASSERT_TRUE(view && view->cell(row)) << "no row " << row;
        Node* found = findButton(view->cell(row), button);
        ASSERT_TRUE(found) << "no button " << button;
        touch(found->toWorld({found->width() / 2, found->height() / 2}));
    }

    Player& mine() { return *hub->GetPlayer(); }
    Player& theirs() { return local->world.find(mine().profile.uniqueNumber)->player; }

    std::unique_ptr<server::LocalServer> local;
};
