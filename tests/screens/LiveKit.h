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
#include "player/CGuildMgr.h"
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
                serve();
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
            serve();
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

    // What somebody holds, by name. Clocks are left out: they differ by the time that an answer takes.
    using Belongings = std::map<std::string, std::string>;
    static Belongings belongings(const Player& player)
    {
        Belongings lines;
        for (const int type : {POINT_CRYSTAL, POINT_GAME_MONEY, POINT_TOWER_MEDAL, POINT_PVP_MEDAL, POINT_PVP3,
                 POINT_GUILD_MEDAL, POINT_PLAYER_EXP, POINT_COLLECTION_MEDAL, POINT_SUMMON_STONE, POINT_GUILD_WAR})
            lines["point " + std::to_string(type)] = std::to_string(player.GetPointValue(type));
        for (int i = 0; i < player.items().GetItemListCount(); ++i)
            if (const ST_Item& stack = player.items().GetItemList()[i]; stack.count > 0)
                lines["item " + std::to_string(stack.itemId)] = std::to_string(stack.count);
        for (int i = 0; i < player.characters().GetCharacterCount(); ++i) {
            const ST_Character& hero = player.characters().GetCharacterList()[i];
            lines["hero " + std::to_string(hero.id)] = hex(PacketWriter().put(hero));
        }
        lines["summons today"] = std::to_string(player.dailyQuests().GetDailyQuestClearCount(QUEST_SUMMON));
        if (ST_GuildData guild; player.GetGuildMgr()->GetGuildData(player.guild.uniqueNumber, guild))
            lines["guild points"] = std::to_string(guild.guildPoint);
        return lines;
    }
    static std::string onlyIn(const Belongings& one, const Belongings& other)
    {
        std::string lines;
        for (const auto& [name, value] : one)
            if (const auto found = other.find(name); found == other.end() || found->second != value)
                lines += name + ": " + value + "\n";
        return lines;
    }
    void expectTheSame()
    {
        const Belongings here = belongings(mine()), there = belongings(theirs());
        EXPECT_EQ(onlyIn(here, there), onlyIn(there, here)) << "here and there";
    }

    int sleepingFrames = 0; // the server does nothing for so long

private:
    void serve()
    {
        if (sleepingFrames > 0)
            --sleepingFrames;
        else
            local->step();
    }
};
