// Screens of a player who is signed in at a local server:
//
//     TEST_F(LiveKit, ...)
//     {
//         signIn();
//         layouts().openScene(SCENE_PVP_ENTER, false, false);
//         ASSERT_TRUE(playUntil([&] { return isShown({10000, 8001}); }));
#pragma once

#include "server/RealClient.h"
#include "ui/ScreenKit.h"

#include "game/system/SceneFactory.h"
#include "tutorial/TutorialProcMgr.h"

#include <thread>

class LiveKit : public AtLocalServer<ScreenKit> {
protected:
    ~LiveKit() override { CTutorialProcMgr::removeInstance(); }

    void signIn(server::Beginning beginning = server::Beginning::Veteran)
    {
        start(beginning);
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

    // What the player holds, here and there.
    void expectTheSame()
    {
        for (int i = 0; i < theirs().items().GetItemListCount(); ++i) {
            const ST_Item& stack = theirs().items().GetItemList()[i];
            EXPECT_EQ(mine().GetItemCount(stack.itemId), int{stack.count}) << int{stack.itemId};
        }
        EXPECT_EQ(mine().items().GetItemListCount(), theirs().items().GetItemListCount());
        EXPECT_EQ(mine().purse.gameMoney, theirs().purse.gameMoney);
        EXPECT_EQ(mine().purse.crystals, theirs().purse.crystals);
        ASSERT_EQ(mine().characters().GetCharacterCount(), theirs().characters().GetCharacterCount());
        for (int i = 0; i < theirs().characters().GetCharacterCount(); ++i) {
            const ST_Character& hero = theirs().characters().GetCharacterList()[i];
            EXPECT_EQ(std::memcmp(mine().GetCharacter(hero.id), &hero, sizeof hero), 0) << int{hero.id};
            EXPECT_EQ(mine().GetCharacterExp(hero.id), theirs().GetCharacterExp(hero.id)) << int{hero.id};
        }
        EXPECT_EQ(mine().dailyQuests().GetDailyQuestClearCount(QUEST_SUMMON),
            theirs().dailyQuests().GetDailyQuestClearCount(QUEST_SUMMON));
    }
};
