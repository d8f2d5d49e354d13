// How long the game stands still while screens and battles open: a veteran goes through all of them, as the buttons of
// the game lead there, and each one's longest frame is told, in milliseconds of the main thread's processor time. No
// frame may take more than 33.
//
//     build/release/bench/visits ["name of one screen"]
#include "screens/LiveKit.h"

#include "data/MapInfoMgr.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/TeamEntry.h"
#include "sample/server/Guilds.h"
#include "sample/server/Wars.h"

#include <ctime>

namespace {

// Counts only the time in which the calling thread really computes: sleeping, waiting and the work
// of other threads don't show up in it.
double processorSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// One row of the tour. The last three members go to openScene() as they are; the name is both the
// label in the printed table and the word to give on the command line.
struct Screen {
    const char* name;
    int scene;
    bool showsLoading = false;
    const char* param = nullptr;
};

// Names must differ, since the times are collected by name and two rows with the same one would be
// merged.
constexpr Screen kScreens[] = {
    {"heroes", SCENE_CHARACTER_LIST},
    {"bag", SCENE_EQUIPMENT},
    {"pieces", SCENE_PIECE},
    {"missions", SCENE_MISSION},
    {"daily quests", SCENE_DAILY_QUEST},
    {"attendance", SCENE_DAILY_ATTEND},
    {"mail", SCENE_MAIL_BOX},
    {"friends", SCENE_SOCIAL},
    {"forge", SCENE_FORGE},
    {"shop", SCENE_STORE, true, "0"},
    {"summon", SCENE_GACHA},
    {"restaurant", SCENE_RESTAURANT},
    {"chapters", SCENE_MAP_CHAPTER},
    {"world map", SCENE_MAP, true},
    {"ruins", SCENE_HISTORIC_SITE, true},
    {"proving ground", SCENE_PROVE},
    {"tower", SCENE_TOWER, true},
    {"forest", SCENE_MYSTERIOUS_FOREST},
    {"rankings", SCENE_RANKING},
    {"arena", SCENE_PVP_ENTER},
    {"special league", SCENE_PVP_SPECIAL},
    {"underground arena", SCENE_PVP_UNDERGROUND},
    {"guild", SCENE_GUILD_MAIN, true},
    {"guild raid", SCENE_GUILD_RAID, true, "0"},
    {"guild war lobby", SCENE_GUILD_WAR_MENU, true},
};

// The kit brings the client, the server and play(); this class adds the timing. Time spent in
// play() doesn't enter the table, only frames run by watch() do.
class Visits : public LiveKit {
public:
    void run(const std::string& only)
    {
        only_ = only;
        signIn();
        app->createView("visits", {1280, 720}, false);
        // The guild has to exist before the tour: the guild screens show it and visitWar()
        // declares a war in its name.
        hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
        play(1);
        hub->ZYRPlayer_PACKET_REQ_GUILD_DATA();
        play(1);
        goAround();
        // The rows come out in the order of the alphabet, not of the visits, because a map holds
        // them. A frame of 0.0341 s is printed as 34.1 and marked.
        std::printf("%-28s %s\n", "", "longest frame, ms");
        for (const auto& [name, longest] : longest_)
            std::printf("%-28s %6.1f%s\n", name.c_str(), 1000 * longest, longest > 0.033 ? "  too long" : "");
    }

private:
    // GoogleTest leaves this pure virtual; an empty body lets main() create the object without a
    // TEST.
    void TestBody() override { }

    // Runs frames for the given seconds of game time and keeps the longest. At 30 frames a second,
    // 2.5 seconds would make about 75 frames. A second call with the same name goes on with the
    // same maximum.
    void watch(const std::string& name, double seconds)
    {
        constexpr float frameTime = 1.0f / LayoutManager::UI_FPS;
        for (double left = seconds; left > 0; left -= frameTime) {
            // The server's step and the pause stay outside the measured stretch, which begins
            // below.
            local->step();
            std::this_thread::sleep_for(std::chrono::milliseconds(10)); // the other threads have their turn, as in play
            const double begin = processorSeconds();
            hub->Update(frameTime);
            app->frame(frameTime);
            longest_[name] = std::max(longest_[name], processorSeconds() - begin);
        }
    }
    void visit(const std::string& name, std::function<void()> open)
    {
        // Posted rather than called, because nothing is being timed at this point; a direct call
        // would leave the opening out of the figures.
        app->post(std::move(open));
        watch(name, 2.5);
    }
    void home()
    {
        layouts().GoMainScene();
        play(1);
    }

    void goAround()
    {
        layouts().openScene(SCENE_START, false, false); // brings the fonts and the background of all screens
        play(1);
        // Holding the pictures keeps them loaded until the town has opened; afterwards they are
        // let go, so that the later screens don't profit from it.
        std::vector<engine::RefPtr<engine::Texture>> held; // as the title does it
        for (const char* layout : {"MainUITest.xml", "MainUIMenuTest.xml"})
            for (const std::string& picture : layouts().picturesOf(layout))
                held.emplace_back(engine::textures().load(picture));
        visit("town", [] { layouts().openScene(SCENE_SYSTEM, false, false); });
        held.clear();
        for (const Screen& screen : kScreens) {
            // The name must match exactly. The town is visited and printed in either case, while
            // stage, league and war are left out as soon as a name is given.
            if (!only_.empty() && only_ != screen.name)
                continue;
            visit(screen.name, [&] { layouts().openScene(screen.scene, screen.showsLoading, false, screen.param); });
            home();
        }
        if (!only_.empty())
            return;
        visitStage();
        visitLeague();
        visitWar();
    }

    // The stage, its team, the battle and the result.
    void visitStage()
    {
        constexpr HeroIds team{9, 2, 1, 4, 5};
        CTeamSetMgr::save(BATTLE_MAP, team);
        // Must outlive the visit: the scene gets its address, disguised as the text parameter.
        MapInfoEnterParam stage = stageOfItemSource(7);
        visit(
            "stage", [&] { layouts().openScene(SCENE_MAP_INFO, false, false, reinterpret_cast<const char*>(&stage)); });
        pressed("team", 2007005);
        pressed("battle", 4007002);
        // Adds to the row that pressed() has just begun, so "battle" covers 10.5 seconds, its
        // opening included.
        watch("battle", 8);
        // The rest of the battle is played untimed, for at most 300 rounds, so that one without an
        // end can't hang the run.
        for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
            play(1);
        watch("result", 3);
        home();
    }
    void visitLeague()
    {
        layouts().openScene(SCENE_PVP_ENTER, false, false);
        play(2);
        pressed("league", 3007006);
        home();
    }
    void visitWar()
    {
        server::declareWar(local->world, mine().guild.uniqueNumber, 1);
        server::War& war = local->world.wars.begin()->second;
        // Starting the war now spares the tour the wait for it.
        war.start = server::now();
        war.end = war.start + 1000;
        layouts().openScene(SCENE_GUILD_WAR_MENU, true, false);
        play(2);
        press(5007004);
        play(1);
        // Presses 22007002 to 22007008, one for each of seven heroes, before the button that is
        // timed.
        for (int hero = 0; hero < 7; ++hero)
            press(22007002 + hero);
        pressed("guild war", 22007010);
        home();
    }
    void pressed(const std::string& name, int button)
    {
        press(button);
        watch(name, 2.5);
    }

    std::string only_;
    std::map<std::string, double> longest_;
};

}

int main(int count, char** words)
{
    // The 0 keeps a value that is already set, so a caller can choose a real display. SDL reads
    // these when it starts, hence before anything else.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    testing::InitGoogleTest();
    Visits().run(count > 1 ? words[1] : "");
}
