/*
 * Runs the gallery either in a window, where the user turns the pages, or headless, where each
 * page is drawn for some frames and saved as a picture. The options are read first, then the
 * application sets up a temporary folder for its files. Launching opens the view, makes the
 * pictures and puts a browser into a new scene. The browser rebuilds its content from the page
 * table at every turn.
 */
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/event/Events.h"
#include "engine/gallery/Pages.h"
#include "engine/gallery/Pictures.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"

#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

using namespace engine;

namespace {

// The frame count and the picture folder count only together with headless; a windowed run doesn't
// look at them.
struct Options {
    bool headless = false;
    int frames = 30;
    std::string shots;
};

// Shows one page at a time; a click beside anything that listens, or an arrow key, turns the page.
class Browser : public Layer {
public:
    Browser()
    {
        TouchListener listener;
        // Takes only touches that begin in the bottom strip, where the page number stands, and
        // leaves the rest of the page to the samples.
        listener.began = [](const Touch& touch) { return touch.location.y < 60; };
        listener.ended = [this](const Touch& touch) { turn(touch.location.x < 640 ? -1 : 1); };
        listener_ = dispatcher().listen(this, std::move(listener));
        every("keys", 0, [this](float) { readArrows(); });
        show(0);
    }

    void show(int number)
    {
        const int count = static_cast<int>(gallery::kPages.size());
        // Adding the count first keeps the remainder from going negative: with 12 pages, a step
        // back from page 0 gives (-1 + 12) % 12 = 11.
        number_ = (number + count) % count;
        removeAll();
        add(ColorLayer::create({24, 28, 38, 255}));
        auto page = Node::create();
        add(page);
        const gallery::Page& shown = gallery::kPages[static_cast<std::size_t>(number_)];
        gallery::caption(*page, shown.title, {640, 680}, 32);
        gallery::caption(
            *page, "<   " + std::to_string(number_ + 1) + " of " + std::to_string(count) + "   >", {640, 30}, 22);
        shown.fill(*page);
    }

private:
    void turn(int step) { show(number_ + step); }

    // Turns once per key press. The last step is remembered, and only a change from 0 turns the
    // page, so a held key doesn't race through them. Both arrows together cancel out to 0, and
    // going from one arrow straight to the other does nothing until both are up.
    void readArrows()
    {
        const Uint8* keys = SDL_GetKeyboardState(nullptr);
        const int step = keys[SDL_SCANCODE_RIGHT] - keys[SDL_SCANCODE_LEFT];
        if (step != 0 && held_ == 0)
            turn(step);
        held_ = step;
    }

    int number_ = 0;
    int held_ = 0;
    TouchListenerRef listener_;
};

class Gallery : public Application {
public:
    explicit Gallery(const Options& options)
        : options_(options)
        , folder_(std::filesystem::temp_directory_path() / ("gallery-" + std::to_string(wallSecondsNow())))
    {
        std::filesystem::create_directories(folder_);
        // The folder is both written and searched, so a file written during the run can be found
        // by its bare name.
        files().setWritableFolder(folder_.string() + "/");
        files().setSearchPaths({folder_.string() + "/"});
    }

    ~Gallery() override { std::filesystem::remove_all(folder_); }

    bool launched() override
    {
        if (!createView("Gallery", {1280, 720}, !options_.headless))
            return false;
        // Has to come before the browser, whose constructor already fills the first page.
        gallery::makePictures();
        auto scene = Scene::create();
        browser_ = make<Browser>();
        scene->add(browser_);
        director().replace(scene);
        return true;
    }

    int takeShots()
    {
        if (!launched())
            return 1;
        std::filesystem::create_directories(options_.shots);
        for (int i = 0; i < static_cast<int>(gallery::kPages.size()); ++i) {
            browser_->show(i);
            // A fixed step makes the shots independent of the machine's speed: 30 frames bring
            // every page to half a second.
            for (int k = 0; k < options_.frames; ++k)
                frame(1.0 / 60);
            const auto picture = renderer().readFrame();
            char name[32];
            std::snprintf(name, sizeof name, "page-%02d.png", i + 1);
            if (!options_.shots.empty() && !(picture && picture->savePng(options_.shots + "/" + name)))
                return 1;
        }
        return 0;
    }

private:
    // Gives raw ticks of the performance counter, not a time of day. They serve only to tell the
    // folders of different runs apart.
    static long long wallSecondsNow() { return static_cast<long long>(SDL_GetPerformanceCounter()); }

    Options options_;
    std::filesystem::path folder_;
    RefPtr<Browser> browser_;
};

// Unknown words are passed over. An option that needs a value is ignored when it is the last word;
// otherwise its value is skipped, so it isn't read as an option itself.
Options readOptions(int count, char** words)
{
    Options options;
    for (int i = 1; i < count; ++i) {
        const bool hasValue = i + 1 < count;
        if (!std::strcmp(words[i], "--headless"))
            options.headless = true;
        else if (!std::strcmp(words[i], "--frames") && hasValue)
            options.frames = std::atoi(words[++i]);
        else if (!std::strcmp(words[i], "--shot") && hasValue)
            options.shots = words[++i];
    }
    return options;
}

} // namespace

int main(int count, char** words)
{
    const Options options = readOptions(count, words);
    if (options.headless) {
        // Set before the application exists, because SDL reads them when it starts. The final 0
        // keeps values that the user has already set.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    }
    Gallery gallery(options);
    return options.headless ? gallery.takeShots() : gallery.run();
}
