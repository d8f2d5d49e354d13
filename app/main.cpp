// The game on a desktop: client [--data FOLDER] [--save FOLDER] [--headless --frames N [--shot FOLDER] [--every N]]
#include "GameApplication.h"
#include "app/DesktopDevice.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "game/system/SceneFactory.h"
#include "manager/LayoutManager.h"

#include <SDL.h>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string_view>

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

bool readNumber(const char* word, int& number)
{
    const char* const end = word + std::strlen(word);
    const auto [rest, error] = std::from_chars(word, end, number);
    return error == std::errc() && rest == end && number > 0;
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
        else if (!readNumber(words[i], *row->number))
            return false;
    }
    return true;
}

bool takeShot(const std::string& folder, int frame)
{
    char name[32];
    std::snprintf(name, sizeof name, "/frame-%05d.png", frame);
    const auto picture = engine::renderer().readFrame();
    if (picture && picture->savePng(folder + name))
        return true;
    std::fprintf(stderr, "%s%s could not be written\n", folder.c_str(), name);
    return false;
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

// Without one SDL takes a driver that draws where nobody sees it.
bool hasDisplay()
{
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

// The game changes the current folder when it unpacks, so places are settled before.
bool makeFolders(Options& options)
{
    try {
        for (std::string* folder : {&options.data, &options.save, &options.shots})
            if (!folder->empty())
                *folder = std::filesystem::absolute(*folder).string();
        std::filesystem::create_directories(options.save);
        if (!options.shots.empty())
            std::filesystem::create_directories(options.shots);
        return true;
    } catch (const std::filesystem::filesystem_error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return false;
    }
}

int runWindow(GameApplication& game)
{
    if (!hasDisplay()) {
        std::fputs("there is no display to open a window on: add --headless\n", stderr);
        return 1;
    }
    return game.run();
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
    if (!makeFolders(options))
        return 1;
    if (!std::filesystem::is_directory(options.data + "/res")) {
        std::fprintf(stderr, "%s is not a package: it has no folder res\n", options.data.c_str());
        return 1;
    }
    engine::files().setPackageRoot(options.data + "/");
    engine::files().setWritableFolder(options.save + "/");

    GameApplication game;
    installScreens();
    connectDesktopDevice();
    engine::director().keepWholeDesign(true);
    const int result = options.isHeadless ? runFrames(game, options) : runWindow(game);
    LayoutManager::removeLayoutManager();
    return result;
}
