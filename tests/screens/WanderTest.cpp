// Presses whatever can be pressed, for a long time, on all screens that a rich player can reach. Nothing may crash, and
// there must always be a way back to the town, also when the server swallows or delays answers and hangs up.
//
//     WANDER=5000 WANDER_SEED=7 test_screens --gtest_filter='Wander*'     a longer walk, or another one
#include "screens/LiveKit.h"

#include "app/DesktopDevice.h"

#include "engine/base/Random.h"
#include "engine/storage/Settings.h"

#include <fstream>
#include <unistd.h>

class Wander : public LiveKit {
protected:
    struct Choice {
        Node* button;
        std::string where;
    };

    static int number(const char* name, int fallback)
    {
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : fallback;
    }

    // Megabytes in use.
    static long memory()
    {
        std::ifstream statm("/proc/self/statm");
        long whole = 0, resident = 0;
        statm >> whole >> resident;
        return resident * sysconf(_SC_PAGESIZE) / 1048576;
    }

    void collect(Node* node, std::vector<Node*>& out)
    {
        if (!node || !node->visible())
            return;
        for (const auto& child : node->children())
            collect(child, out);
        const bool isButton = dynamic_cast<engine::MenuItem*>(node) || dynamic_cast<CustomActionButton*>(node)
            || dynamic_cast<engine::Button*>(node);
        const engine::Point middle =
            isButton ? node->toWorld({node->width() / 2, node->height() / 2}) : engine::Point{};
        if (isButton && middle.x > 0 && middle.x < 1280 && middle.y > 0 && middle.y < 720)
            out.push_back(node);
    }

    std::string place()
    {
        AbsScene* scene = layouts().getScene();
        AbsLayer* shown = scene ? scene->getAbsLayer() : nullptr;
        const std::string popup = shown && shown->getPopup() ? shown->getPopup()->name() : "";
        return std::to_string(scene ? scene->getSceneTag() : 0) + " " + popup;
    }

    // What ends the walk for good: signing out, deleting the account, the shop's real money, another language.
    static bool isLeftAlone(const std::string& where)
    {
        for (const char* name : {"Withdraw", "setting", "Setting", "Language", "region", "AppClose", "ChangeProfileUI"})
            if (where.find(name) != std::string::npos)
                return true;
        return false;
    }

    std::vector<Node*> buttonsInReach()
    {
        AbsScene* scene = layouts().getScene();
        AbsLayer* shown = scene ? scene->getAbsLayer() : nullptr;
        std::vector<Node*> buttons;
        collect(shown && shown->getPopup() ? shown->getPopup() : static_cast<Node*>(scene), buttons);
        return buttons;
    }
    void pressSomething()
    {
        const std::vector<Node*> buttons = buttonsInReach();
        if (isLeftAlone(place()) || buttons.empty() || engine::random31() % 12 == 0)
            return pressBack();
        Node* button = buttons[static_cast<std::size_t>(engine::random31()) % buttons.size()];
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }

    void misbehave()
    {
        constexpr int longest = 400; // frames: 20 seconds
        const int whim = engine::random31() % 12;
        if (whim < 3)
            local->game.faults.add(server::Fault::parse(std::array{"silence", "hangup", "half"}[whim]));
        else if (whim == 3)
            sleepingFrames = engine::random31() % longest;
    }
    // It ends by itself when nobody holds it, and the back key holds it or lets it go on.
    void sitOutBattle()
    {
        constexpr int longest = 300; // seconds
        for (int tries = 0; tries < 2 && hub->getIsInLuaBattle(); ++tries) {
            for (int second = 0; second < longest && hub->getIsInLuaBattle(); ++second)
                play(1);
            if (hub->getIsInLuaBattle())
                pressBack();
        }
    }
    // Once the server behaves again.
    void goHome()
    {
        local->game.faults.clear();
        sleepingFrames = 0;
        const std::string from = place();
        for (int time = 0; time < 100; ++time) {
            sitOutBattle();
            if (place() == std::to_string(SCENE_SYSTEM) + " " && hub->getNetDelayedCmd() == 0)
                return;
            if (time % 3 == 2 && !isLeftAlone(place()))
                pressSomething();
            else
                pressBack();
            play(0.5);
            stayHere();
        }
        FAIL() << "no way home from " << from << ", but to " << place() << (hub->getIsInLuaBattle() ? " in battle" : "");
    }
    void stayHere() // who has signed out is back at once
    {
        if (layouts().getScene() && layouts().getScene()->getSceneTag() <= SCENE_START) {
            layouts().openScene(SCENE_SYSTEM, false, false);
            play(1);
        }
    }
    void walk(int presses, bool isServerReliable);
};

void Wander::walk(int presses, bool isServerReliable)
{
    constexpr int homesick = 30; // presses
    const bool tells = std::getenv("WANDER");
    signIn();
    app->createView("wander", {16, 9}, false); // without one the phone is not heard
    connectDesktopDevice();
    engine::seedRandom(static_cast<std::uint32_t>(number("WANDER_SEED", 1)));
    layouts().openScene(SCENE_SYSTEM, false, false);
    play(2);
    std::map<std::string, int> visits;
    const long before = memory();
    for (int i = 1; i <= presses; ++i) {
        SCOPED_TRACE(i);
        ++visits[place()];
        if (!isServerReliable)
            misbehave();
        pressSomething();
        play(0.3);
        stayHere();
        if (i % homesick == 0) {
            ASSERT_NO_FATAL_FAILURE(goHome());
        }
    }
    play(3); // the last answers
    if (isServerReliable) // a purchase whose answer is lost is credited with a later product list
        expectTheSame();
    if (!tells)
        return;
    std::printf("memory %ld -> %ld MB\n", before, memory());
    for (const auto& [where, count] : visits)
        std::printf("%6d  %s\n", count, where.c_str());
}

TEST_F(Wander, ThroughAllScreens)
{
    walk(number("WANDER", 300), true);
}
TEST_F(Wander, BeforeAServerThatMisbehaves)
{
    walk(number("WANDER", 60), false);
}
