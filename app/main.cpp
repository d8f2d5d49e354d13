// The game on a desktop: client [--data FOLDER] [--save FOLDER] [--headless --frames N [--shot FOLDER] [--every N]]
#include "GameApplication.h"
#include "app/DesktopDevice.h"
#include "engine/render/Renderer.h"
#include "engine/storage/Files.h"
#include "game/system/SceneFactory.h"
#include "manager/LayoutManager.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

namespace {

struct Options {
    bool isHeadless = false;
    int frames = 300;
    int every = 30; // frames from one picture to the next
    std::string shots;
    std::string data = PACKAGE_ROOT; // what a phone finds in its package
    std::string save; // what the game writes
};

std::string defaultSaveFolder()
{
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    return (data ? std::string(data) : std::string(home ? home : ".") + "/.local/share") + "/kelda";
}

bool readOptions(int count, char** words, Options& options)
{
    const struct {
        const char* name;
        std::string* text;
        int* number;
    } rows[] = {
        {"--frames", nullptr, &options.frames},
        {"--every", nullptr, &options.every},
        {"--shot", &options.shots, nullptr},
        {"--data", &options.data, nullptr},
        {"--save", &options.save, nullptr},
    };
    options.save = defaultSaveFolder();
    for (int i = 1; i < count; ++i) {
        if (!std::strcmp(words[i], "--headless")) {
            options.isHeadless = true;
            continue;
        }
        const auto row = std::find_if(
            std::begin(rows), std::end(rows), [&](const auto& entry) { return !std::strcmp(words[i], entry.name); });
        if (row == std::end(rows) || ++i == count)
            return false;
        if (row->text)
            *row->text = words[i];
        else
            *row->number = std::max(1, std::atoi(words[i]));
    }
    return true;
}

bool takeShot(const std::string& folder, int frame)
{
    char name[32];
    std::snprintf(name, sizeof name, "/frame-%05d.png", frame);
    const auto picture = engine::renderer().readFrame();
    return picture && picture->savePng(folder + name);
}

int runFrames(GameApplication& game, const Options& options)
{
    if (!game.launched())
        return 1;
    for (int i = 1; i <= options.frames && !game.isQuitting(); ++i) {
        game.pollPlatform();
        game.frame(game.frameInterval());
        const bool isDue = i % options.every == 0 || i == options.frames;
        if (isDue && !options.shots.empty() && !takeShot(options.shots, i))
            return 1;
    }
    return 0;
}

}

int main(int count, char** words)
{
    Options options;
    if (!readOptions(count, words, options)) {
        std::fputs(
            "client [--data FOLDER] [--save FOLDER] [--headless --frames N [--shot FOLDER] [--every N]]\n", stderr);
        return 2;
    }
    if (options.isHeadless) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    }
    std::filesystem::create_directories(options.save);
    if (!options.shots.empty())
        std::filesystem::create_directories(options.shots);
    engine::files().setPackageRoot(options.data + "/");
    engine::files().setWritableFolder(options.save + "/");

    GameApplication game;
    installScreens();
    connectDesktopDevice();
    const int result = options.isHeadless ? runFrames(game, options) : game.run();
    LayoutManager::removeLayoutManager();
    return result;
}
