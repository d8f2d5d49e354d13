// The road that every player walks, from the logos to the town, with real sockets and downloads.
#include "screens/BootKit.h"

#include "Enterance.h"
#include "game/system/SceneFactory.h"

#include <csignal>
#include <random>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace {

constexpr int kConfirmChoice = 22007021;

// No file grows beyond the room that is left.
class FullDisk {
public:
    // SIGXFSZ ends a process by default. It is ignored here before the limit drops, so that a
    // write past the room merely fails and the caller gets the error.
    explicit FullDisk(rlim_t room)
        : onSignal_(std::signal(SIGXFSZ, SIG_IGN))
    {
        getrlimit(RLIMIT_FSIZE, &before_);
        // The hard limit stays as it was, because an ordinary process could not raise it again
        // afterwards.
        const rlimit tight{room, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tight);
    }
    ~FullDisk()
    {
        // The limit goes back first. The other way round, a write in between could still meet the
        // tight limit with the default signal action.
        setrlimit(RLIMIT_FSIZE, &before_);
        std::signal(SIGXFSZ, onSignal_);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit before_{};
    void (*onSignal_)(int);
};

std::string noise(std::size_t size) // no archive makes it smaller
{
    // The seed is fixed, so each run packs the same bytes.
    std::minstd_rand random(1);
    std::string bytes(size, '\0');
    for (char& byte : bytes)
        byte = static_cast<char>(random() >> 8);
    return bytes;
}

class Road : public BootKit {
protected:
    Road()
    {
        installScreens();
        PushNotificationBridge::sharedPNS().setGooglePermissions(true);
    }

    // Settles only when the scene has come. A false result leaves the screens as they were when
    // the time ran out.
    bool playUntilScene(int scene)
    {
        const bool came = playUntil([scene] { return layouts().topSceneTag() == scene; });
        if (came)
            settle();
        return came;
    }
    // Frames of a tenth of a second keep long waits short: play(14) takes 140 rounds and play(150)
    // takes 1500. In each round the server moves first, then the hub, then the app.
    void play(double seconds)
    {
        constexpr float longFrame = 0.1f;
        for (double left = seconds; left > 0; left -= longFrame) {
            local->step();
            hub->Update(longFrame);
            app->frame(longFrame);
        }
    }
    bool playUntilShown(ui::Path path)
    {
        // The path is looked up anew on each try, as the node may not exist yet. A node under a
        // hidden parent does not count as shown.
        return playUntil([&] {
            const Node* node = ui::find(layer().getView(), path);
            return node && node->visibleInTree();
        });
    }

    // The program itself plays until the server has been asked for that file, and ends without a warning.
    void killedWhileLoading(const std::string& file)
    {
        // The program saves into the folder that the test itself reads, so the next boot finds
        // what the killed one left behind.
        const std::string save = folder / "writable";
        const char* words[] = {clientProgram().c_str(), "--headless", "--frames", "1000000", "--data",
            sampleFolder().c_str(), "--save", save.c_str(), nullptr};
        local->http.faults.add(server::Fault::parse("silence:" + file));
        pid_t program = 0;
        ASSERT_EQ(
            posix_spawn(&program, clientProgram().c_str(), nullptr, nullptr, const_cast<char**>(words), environ), 0);
        const auto isAsked = [&] {
            // The server lives in the test's process and has to be stepped here, or the program
            // would wait for it in vain.
            local->step();
            const auto& served = local->http.served;
            return std::find(served.begin(), served.end(), file) != served.end();
        };
        // A failure must not leave the method here, since the program still has to be killed and
        // waited for.
        EXPECT_TRUE(eventually(isAsked, std::chrono::seconds(60)));
        // SIGKILL cannot be caught, so the program gets no chance to finish or tidy its files. The
        // waitpid makes sure that it is gone before those files are read.
        kill(program, SIGKILL);
        waitpid(program, nullptr, 0);
        // Later checks of the served files should count only what the next boot asks for.
        local->http.served.clear();
        engine::settings().open(folder / "writable/settings.xml");
    }
};

}

// Each press relies on the popup or scene awaited before it, so those waits are fatal: after a
// miss the remaining presses would land on the wrong screen.
TEST_F(Road, FromTheLogosToTheTown)
{
    hub->setRegionString("");
    engine::director().replace(Enterance::createScene());
    ASSERT_TRUE(playUntilScene(SCENE_INIT));
    ASSERT_EQ(popupName(), "SelectLanguagePopup.xml");
    press(kConfirmChoice);
    ASSERT_TRUE(playUntilPopup("SelectServerPopup.xml"));
    press(22007002);
    press(kConfirmChoice);
    ASSERT_TRUE(playUntilPopup("fileDownload_NotiPopup.xml"));
    press(ui::kPopupSecond);
    ASSERT_TRUE(playUntilTitle());
    // The title may show only after the patch has been unpacked into the writable folder.
    EXPECT_EQ(folder.read("writable/res/news.txt"), "second");

    ASSERT_TRUE(playUntilPopup("StartSettingPopup.xml"));
    press(22007004);
    press(2007003);
    press(22007002);
    ASSERT_EQ(popupName(), "TYPE_NONE_AgreementPopup.xml");
    press(22007008);
    press(22007007);
    ASSERT_TRUE(playUntilShown({10000, 2007002}));
    press(2007014);
    ASSERT_EQ(popupName(), "ChangeServerPopup.xml");
    play(1); // the servers may be listed only now
    press(22007002);
    ASSERT_TRUE(playUntilPopup(""));

    press(2007002);
    ASSERT_TRUE(playUntilPopup("popup.prologue.skip"));
    press(22007003);
    ASSERT_TRUE(playUntilScene(SCENE_SYSTEM));
    const server::Save* save = local->world.find(hub->GetPlayer()->profile.uniqueNumber);
    ASSERT_TRUE(save);
    // The step is read from the server's save and not from the player's copy, so it counts only
    // once the server has it.
    EXPECT_TRUE(playUntil([&] { return save->player.gacha.tutorialStep == CTutorialGroup::GET_ALEN; }));
    EXPECT_EQ(setting("strGameServerName"), "Lantern");
}

// Three patches follow 17090601. The first is cut off twice, the second does not fit on the disk,
// and the third is no archive. After each trouble the kept version must name the last patch that
// was fully unpacked, so that the next try starts right behind it.
TEST_F(Road, WithEverythingInTheWay)
{
    // Three times the room that FullDisk leaves later. Since noise does not shrink, the download
    // itself is too large as well.
    serve("patch/17090603.zip", "res/large.bin", noise(300'000));
    folder.write("served/patch/17090604.zip", "no archive");
    settleIn();
    engine::settings().setBool("isOnceDeleteResoures_ObbCancel", false);
    engine::settings().setInt("mode_agreement", 1);
    engine::settings().setInt("sns_send_agreement", 0);

    killedWhileLoading("patch/17090602.zip");
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090601");
    EXPECT_EQ(folder.read("writable/res/news.txt"), "first");

    local->http.faults.add(server::Fault::parse("half:patch/17090602"));
    boot();
    ASSERT_TRUE(playUntilPopup("downloadErr_patchFile.xml")) << "half a file";
    // One request only: the patch that is already in is not fetched again, and nothing after the
    // broken one is asked for.
    EXPECT_EQ(local->http.served, std::vector<std::string>{"patch/17090602.zip"});
    {
        const FullDisk disk(100'000);
        press(ui::kPopupSecond);
        // The popup for the full disk has the same name as the one just pressed. That one has to
        // vanish first, or the next wait would be satisfied by it.
        ASSERT_TRUE(playUntilPopup(""));
        ASSERT_TRUE(playUntilPopup("downloadErr_patchFile.xml")) << "no room";
        // The retry brought in 17090602, which fits, and stopped at 17090603.
        EXPECT_EQ(setting("en.LastPatchVersion"), "17090602");
    }
    // The disk has room again, so 17090603 gets through and the road ends at the file that cannot
    // be unpacked.
    press(ui::kPopupSecond);
    ASSERT_TRUE(playUntilPopup("extractFail_popup.xml"));
    press(ui::kPopupSecond);
    EXPECT_TRUE(app->isQuitting());
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090603");

    serve("patch/17090604.zip", "res/news.txt", "last");
    boot();
    ASSERT_TRUE(playUntilTitle());
    EXPECT_EQ(folder.read("writable/res/news.txt"), "last");

    // The front server refuses, then hangs up.
    ASSERT_TRUE(playUntilShown({30000, 10000, 2007003}));
    settle();
    for (const char* fault : {"refuse:37:2", "hangup:37"})
        local->front.faults.add(server::Fault::parse(fault));
    const auto signIn = [this] {
        press(2007003);
        press(22007002);
    };
    signIn();
    ASSERT_TRUE(playUntilPopup("gameserver_ConnectFail.xml"));
    press(22007002);
    signIn();
    play(1);
    // Taking the fault for packet 37 yields nothing only if the second sign-in has used it up.
    // This proves that the third one meets a healthy server.
    EXPECT_EQ(local->front.faults.takeForPacket(37).kind, server::Fault::None) << "it has hung up";
    signIn();
    ASSERT_TRUE(playUntilShown({10000, 2007002}));

    // The game server refuses, then hangs up at the login, and twice in the middle of what it tells.
    for (const char* fault : {"refuse:2:2", "hangup:2", "hangup:4", "half:8"})
        local->game.faults.add(server::Fault::parse(fault));
    // The first press meets the refusal and the second the hang-up at packet 2. Pressing the
    // popup's button then connects again, which runs into the faults at packets 4 and 8, so the
    // loop sees three losses.
    press(2007002);
    play(1);
    press(2007002);
    for (int loss = 1; loss <= 3; ++loss) {
        SCOPED_TRACE(loss);
        // The popup has to come between 14 and 16 seconds after the loss, neither sooner nor
        // later.
        play(14);
        EXPECT_EQ(popupName(), "") << "the server may only be slow";
        play(2);
        ASSERT_EQ(popupName(), "gameserver_ConnectFail.xml");
        press(22007002);
    }

    // The player exists since the first try, but has seen nothing yet.
    ASSERT_TRUE(playUntilPopup("popup.prologue.skip"));
    // The first road leaves this popup by 22007003 and soon reaches the town. This button plays
    // the prologue.
    press(22007002);
    play(6);
    press(21007019);
    press(21007020);
    play(150); // the battle of the story
    for (int text = 0; text < 2; ++text) {
        play(2);
        press(21007021);
    }
    EXPECT_TRUE(playUntilScene(SCENE_SYSTEM));
}
