// Screens of a player who is signed in at a local server:
//
//     TEST_F(LiveKit, ...)
//     {
//         signIn();
//         layouts().openScene(SCENE_PVP_ENTER, false, false);
//         ASSERT_TRUE(playUntil([&] { return isShown({10000, 8001}); }));
#pragma once

#include "ui/ScreenKit.h"

#include "game/system/SceneFactory.h"
#include "sample/server/LocalServer.h"
#include "tutorial/TutorialProcMgr.h"

#include <thread>

class LiveKit : public ScreenKit {
protected:
    ~LiveKit() override { CTutorialProcMgr::removeInstance(); }

    void signIn(server::Beginning beginning = server::Beginning::Veteran)
    {
        enterWorld();
        local = std::make_unique<server::LocalServer>(server::Ports{}, downloadFolder(), beginning);
        install(&screens);
        hub->setFrontServerIP("127.0.0.1");
        hub->setFrontServerPort(local->front.port());
        hub->Network_ConnectTry();
        ASSERT_TRUE(hears(5));
        hub->FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr);
        ASSERT_TRUE(hears(27));
        hub->Network_ConnectTry("127.0.0.1", local->game.port());
        ASSERT_TRUE(hears(31));
        install(&layouts());
        installScreens();
    }

    template <class Condition>
    bool playUntil(Condition condition)
    {
        const auto limit = std::chrono::seconds(std::getenv("PICTURES") ? 120 : 30); // drawing takes its time
        return eventually(
            [&] {
                constexpr float frameTime = 1.0f / LayoutManager::UI_FPS;
                local->step();
                hub->Update(frameTime);
                app->frame(frameTime);
                return condition();
            },
            limit);
    }
    // Until the answers have come and what moves has arrived.
    void play(double seconds = 1)
    {
        constexpr float longFrame = 0.05f;
        for (double left = seconds; left > 0; left -= longFrame) {
            local->step();
            hub->Update(longFrame);
            app->frame(longFrame);
        }
    }

    // While an answer is awaited, the screen swallows touches.
    void beforeTouch() override
    {
        constexpr int patience = 40; // frames: some answers never come
        for (int i = 0; i < patience && local && hub->getNetDelayedCmd() != 0; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            play(1.0 / LayoutManager::UI_FPS);
        }
    }

    Player& mine() { return *hub->GetPlayer(); }
    Player& theirs() { return local->world.find(mine().profile.uniqueNumber)->player; }
    // What the player holds, here and there.
    void expectTheSame()
    {
        for (int i = 0; i < theirs().items().GetItemListCount(); ++i) {
            const ST_Item& stack = theirs().items().GetItemList()[i];
            EXPECT_EQ(mine().GetItemCount(stack.itemId), int{stack.count}) << int{stack.itemId};
        }
        EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);
        ASSERT_EQ(mine().characters().GetCharacterCount(), theirs().characters().GetCharacterCount());
        for (int i = 0; i < theirs().characters().GetCharacterCount(); ++i) {
            const ST_Character& hero = theirs().characters().GetCharacterList()[i];
            EXPECT_EQ(std::memcmp(mine().GetCharacter(hero.id), &hero, sizeof hero), 0) << int{hero.id};
            EXPECT_EQ(mine().GetCharacterExp(hero.id), theirs().GetCharacterExp(hero.id)) << int{hero.id};
        }
        EXPECT_EQ(mine().dailyQuests().GetDailyQuestClearCount(QUEST_SUMMON),
            theirs().dailyQuests().GetDailyQuestClearCount(QUEST_SUMMON));
    }

    std::unique_ptr<server::LocalServer> local;

private:
    bool hears(int id)
    {
        const std::string line = "packet " + std::to_string(id) + ",";
        std::string told;
        return eventually([&] {
            local->step();
            frame();
            told += screens.told() + ",";
            return told.find(line) != std::string::npos;
        });
    }
};
