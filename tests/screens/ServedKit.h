// Screens before the local server: what the player presses is answered and kept.
#pragma once

#include "sample/server/Beginnings.h"
#include "sample/server/LocalServer.h"
#include "ui/ScreenKit.h"

// Client and server share one process, and play moves both on. Tests press on the client's side
// and then compare its player with the one in the server's save.
class ServedKit : public ScreenKit {
protected:
    // The front server gives the account number that the game server's login needs, so the order
    // is fixed. Characters in the player's hands are the sign that the data has arrived. A failed
    // ASSERT leaves only this method, not the test that called it.
    void signInToServer(server::Beginning beginning)
    {
        enterWorld();
        local = std::make_unique<server::LocalServer>(server::Ports{}, downloadFolder(), beginning);
        hub->setFrontServerIP("127.0.0.1");
        hub->setFrontServerPort(local->front.port());
        hub->Network_ConnectTry();
        ASSERT_TRUE(playUntil([] { return session().isConnected; }));
        hub->FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr);
        ASSERT_TRUE(playUntil([] { return GameContext::GetAccountUniqueNumber() > 0; }));
        hub->Network_ConnectTry("127.0.0.1", local->game.port());
        ASSERT_TRUE(playUntil([this] { return mine().characters().GetCharacterCount() > 0; }));
        play(0.5);
    }

    // The condition is asked after a short play, never before the first one.
    template <class Condition>
    bool playUntil(Condition condition)
    {
        const auto limit = std::chrono::seconds(std::getenv("PICTURES") ? 120 : 10); // drawing takes its time
        return eventually(
            [&] {
                play(1.0 / LayoutManager::UI_FPS);
                return condition();
            },
            limit);
    }
    void play(double seconds)
    {
        constexpr float frameTime = 1.0f / LayoutManager::UI_FPS;
        for (double left = seconds; left > 0; left -= frameTime) {
            local->step();
            hub->Update(frameTime);
            app->frame(frameTime);
        }
    }

    // Keeps a picture where somebody wants to see them: PICTURES names the folder.
    void look(const std::string& name)
    {
        // Without PICTURES no time passes here either, so a test must not count on this call to
        // let something finish.
        const char* pictures = std::getenv("PICTURES");
        if (!pictures)
            return;
        play(0.8); // fades are over
        savePicture(std::string(pictures) + "/" + name + ".png");
    }

    Player& mine() { return *hub->GetPlayer(); }
    // Looks the save up by the number the client got at sign-in, so there must have been one.
    Player& theirs() { return local->world.find(mine().profile.uniqueNumber)->player; }

    std::unique_ptr<server::LocalServer> local;
};
