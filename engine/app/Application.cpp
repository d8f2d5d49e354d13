/*
 * Runs the program from launch to quit. run() polls the platform, does one frame and sleeps until
 * the next is due; frame() takes posted work, finished loads, actions, timers, drawing and scene
 * switches in a fixed order. Platform events go first to the view, and those it doesn't take
 * become quitting, background, foreground, resizing or a rebuild of textures. Other threads hand
 * work over through post(), under a mutex, and the loop's thread runs it in its next frame.
 */
#include "engine/app/Application.h"

#include "engine/action/Action.h"
#include "engine/app/View.h"
#include "engine/armature/Armature.h"
#include "engine/audio/Audio.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/event/Events.h"
#include "engine/render/Texture.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"
#include "engine/script/ScriptEngine.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <clocale>
#include <mutex>
#include <thread>

namespace engine {

namespace {

Application* current = nullptr;

// A null target means the work belongs to no object and runs in any case.
struct Work {
    std::function<void()> function;
    std::shared_ptr<Trackable::Link> target;
};

} // namespace

struct Application::State {
    View view;
    std::atomic<bool> hasView = false; // asked from other threads
    double interval = 1.0 / 60;
    bool skipDelta = false;
    bool stopped = false;
    bool quitting = false;
    bool inBackground = false;

    std::mutex mutex;
    std::vector<Work> posted;

    void runPosted()
    {
        // Swapped out under the lock and run without it, so a function may itself call post()
        // without a deadlock. What it posts waits for the next frame. Work whose target can no
        // longer be called is dropped, not kept.
        std::vector<Work> work;
        {
            std::lock_guard lock(mutex);
            work.swap(posted);
        }
        for (const Work& item : work)
            if (!item.target || item.target->isCallable())
                item.function();
    }
};

Application::Application()
    : state_(std::make_unique<State>())
{
    // One Application at a time, since instance() has a single pointer to give.
    ENGINE_ASSERT(!current);
    current = this;
    std::setlocale(LC_NUMERIC, "C"); // else "1.5" reads as 1 on some devices
    seedRandom(static_cast<std::int32_t>(wallMicroseconds()));
}

Application::~Application()
{
    // The order matters: the director and the scripts let go of their objects first, and those are
    // destroyed while audio and textures still stand. The presenter points into state_, so it goes
    // before state_ does, and instance() still answers until the end.
    director().shutDown();
    ScriptEngine::removeInstalled();
    Object::destroyDropped();
    audio().shutDown();
    textures().shutDown();
    director().setPresenter(nullptr);
    current = nullptr;
}

Application* Application::instance()
{
    return current;
}

// --- View

bool Application::createView(const std::string& title, Size points, bool visible)
{
    if (!state_->view.open(title, points, visible))
        return false;
    // The view's address stays good because State lives on the heap and doesn't move.
    director().setPresenter([view = &state_->view] { view->present(); });
    state_->hasView = true;
    return true;
}

bool Application::hasView() const
{
    return state_->hasView;
}

void Application::pollPlatform()
{
    if (!state_->hasView)
        return;
    SDL_Event event;
    // event is a union, so its window part is read for window events alone. Other kinds pass 0,
    // which matches none of the window events tested.
    while (SDL_PollEvent(&event))
        if (!state_->view.handle(event))
            handleLifecycle(event.type, event.type == SDL_WINDOWEVENT ? event.window.event : 0);
}

void Application::handleLifecycle(unsigned type, int windowEvent)
{
    if (type == SDL_QUIT)
        return quit();
    if (type == SDL_APP_DIDENTERBACKGROUND || windowEvent == SDL_WINDOWEVENT_MINIMIZED)
        return enterBackground();
    if (type == SDL_APP_DIDENTERFOREGROUND || windowEvent == SDL_WINDOWEVENT_RESTORED)
        return enterForeground();
    if (windowEvent == SDL_WINDOWEVENT_SIZE_CHANGED)
        return state_->view.measure();
    if (type == SDL_RENDER_DEVICE_RESET) {
        textures().rebuild();
        dispatcher().dispatch(kContextRebuilt);
    }
}

void Application::enterBackground()
{
    // Phones and desktops report this in different ways, and headless runs call it by hand. The
    // flag lets a repeated call through once, so audio and toBackground() hear of it a single
    // time.
    if (std::exchange(state_->inBackground, true))
        return;
    audio().toBackground();
    toBackground();
}

void Application::enterForeground()
{
    if (!std::exchange(state_->inBackground, false))
        return;
    // Otherwise the time spent away could reach actions and timers as one huge step.
    skipNextDelta();
    audio().toForeground();
    toForeground();
}

// --- Loop

void Application::setFrameInterval(double seconds)
{
    // Zero makes the loop run without sleeping; negative values count as zero.
    state_->interval = std::max(seconds, 0.0);
}
double Application::frameInterval() const
{
    return state_->interval;
}
void Application::skipNextDelta()
{
    state_->skipDelta = true;
}
void Application::stopLoop()
{
    state_->stopped = true;
}
void Application::quit()
{
    state_->quitting = true;
}
bool Application::isQuitting() const
{
    return state_->quitting;
}

void Application::startLoop()
{
    // The delta is skipped so that starting again doesn't bring a jump.
    state_->stopped = false;
    skipNextDelta();
}

void Application::post(std::function<void()> work, Trackable* target)
{
    std::lock_guard lock(state_->mutex);
    state_->posted.push_back({std::move(work), target ? target->link() : nullptr});
}

int Application::run()
{
    using Clock = std::chrono::steady_clock;
    if (!launched())
        return 1;
    skipNextDelta();
    Clock::time_point last = Clock::now();
    while (!isQuitting()) {
        const Clock::time_point now = Clock::now();
        pollPlatform();
        // A stopped loop still polls, so it can be quit or started again, but posted work waits.
        // `last` moves on all the same, so the stopped time doesn't pile up.
        if (!state_->stopped)
            frame(std::chrono::duration<double>(now - last).count());
        last = now;
        // Counted from the start of the pass, so the frame's own time is taken off the sleep: at
        // 1/60, a frame of 10 ms leaves about 6.7 ms. A frame that overruns goes straight on to
        // the next.
        std::this_thread::sleep_until(
            now + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(state_->interval)));
    }
    return 0;
}

void Application::frame(double seconds)
{
    // The skip holds for one frame and clears itself. That frame still does its work and draws,
    // with a step of 0.
    const float dt = std::exchange(state_->skipDelta, false) ? 0 : static_cast<float>(seconds);
    scheduler().holdNew();
    state_->runPosted();
    textures().deliverLoaded();
    armatures().deliverLoaded();
    actionRunner().update(dt);
    scheduler().update(dt);
    director().advanceFade(dt);
    director().draw();
    director().applySwitches();
    Object::destroyDropped();
}

} // namespace engine
