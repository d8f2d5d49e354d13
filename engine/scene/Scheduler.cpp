/*
 * Runs named callbacks after spans of frame time, once, a set number of times or endlessly. One
 * list owns the timers in order of scheduling, while a map from target to its live timers serves
 * the lookup by name. Cancelling takes a timer out of the map at once but only marks it in the
 * list, which is swept at the end of update(), so the walk there keeps its indexes when a callback
 * cancels. All state hangs on the one instance that scheduler() returns.
 */
#include "engine/scene/Scheduler.h"

#include "engine/app/Services.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace engine {

namespace {

constexpr unsigned kEndless = ~0u;

struct Timer {
    Scheduler::Callback callback;
    std::shared_ptr<Trackable::Link> link;
    float elapsed = 0; // since the last run or since scheduling
    float due = 0; // the elapsed time at which it runs
    float interval = 0;
    unsigned runsLeft = kEndless;
    bool cancelled = false;
    bool fresh = false; // scheduled in this frame: its time begins with the next
    std::string name;

    // A late run shortens the next wait, but never makes up for whole ones.
    float nextDue() const
    {
        // With due 1.0, interval 0.5 and elapsed 1.25 the run is 0.25 late, so the next wait is
        // 0.25. At elapsed 1.75 it is 0.75 late, more than an interval, and the wait is a full 0.5
        // again.
        const float late = elapsed - due;
        return late < interval ? interval - late : interval;
    }
};

} // namespace

struct Scheduler::State {
    std::vector<std::unique_ptr<Timer>> timers; // in order of scheduling
    // Holds just the timers that are not cancelled. The pointers stay good when the list grows,
    // since it holds timers by unique_ptr.
    std::unordered_map<const Trackable*, std::vector<Timer*>> byTarget;
    bool holding = false;
    bool updating = false;
    const Timer* running = nullptr;
    bool untidy = false;

    Timer* find(const Trackable* target, const std::string& name) const
    {
        const auto found = byTarget.find(target);
        if (found != byTarget.end())
            for (Timer* timer : found->second)
                if (timer->name == name)
                    return timer;
        return nullptr;
    }

    Timer& add(Trackable* target, const std::string& name)
    {
        auto timer = std::make_unique<Timer>();
        timer->link = target->link();
        timer->link->enlisted = true;
        timer->name = name;
        timer->fresh = holding || updating;
        byTarget[target].push_back(timer.get());
        timers.push_back(std::move(timer));
        return *timers.back();
    }

    void cancel(Timer* timer)
    {
        const auto found = byTarget.find(timer->link->target);
        if (found == byTarget.end())
            return;
        std::erase(found->second, timer);
        if (found->second.empty())
            byTarget.erase(found);
        retire(*timer);
    }

    void cancelAll(const Trackable* target)
    {
        const auto found = byTarget.find(target);
        if (found == byTarget.end())
            return;
        const std::vector<Timer*> all = std::move(found->second);
        // The entry leaves the map before a callback is destroyed, because destroying what it
        // captured may call back into the scheduler.
        byTarget.erase(found);
        for (Timer* timer : all)
            retire(*timer);
    }

    void retire(Timer& timer)
    {
        timer.cancelled = untidy = true;
        // Clearing a callback while it executes would destroy its captures under it, so that one
        // stays until tidy().
        if (&timer != running)
            timer.callback = nullptr;
    }

    void run(Timer& timer)
    {
        const float dt = timer.elapsed;
        // Must come before elapsed is cleared, which nextDue() reads.
        timer.due = timer.nextDue();
        timer.elapsed = 0;
        running = &timer;
        if (timer.runsLeft != kEndless && --timer.runsLeft == 0)
            cancel(&timer); // before the call, which may schedule the same name again
        timer.callback(dt);
        running = nullptr;
    }

    void tidy()
    {
        if (std::exchange(untidy, false))
            std::erase_if(timers, [](const auto& timer) { return timer->cancelled; });
    }
};

void Scheduler::every(Trackable* target, const std::string& name, float interval, Callback callback)
{
    Timer* timer = state_->find(target, name);
    if (timer && timer == state_->running) { // its callback must outlive the call
        state_->cancel(timer);
        timer = nullptr;
    }
    if (!timer)
        timer = &state_->add(target, name);
    // An existing timer keeps its elapsed time: with 0.4 elapsed, a new interval of 0.3 makes it
    // due at the next update that finds its target awake.
    timer->interval = timer->due = interval;
    timer->runsLeft = kEndless;
    timer->callback = std::move(callback);
}

void Scheduler::once(Trackable* target, const std::string& name, float delay, Callback callback)
{
    times(target, name, 0, delay, 0, std::move(callback));
}

void Scheduler::times(
    Trackable* target, const std::string& name, float interval, float delay, unsigned repeat, Callback callback)
{
    cancel(target, name);
    Timer& timer = state_->add(target, name);
    timer.interval = interval;
    timer.due = delay;
    // Counts the first run too, so repeat 2 gives 3 runs. The endless value is kept apart because
    // adding 1 would wrap it to 0.
    timer.runsLeft = repeat == kEndless ? kEndless : repeat + 1;
    timer.callback = std::move(callback);
}

void Scheduler::cancel(Trackable* target, const std::string& name)
{
    if (Timer* timer = state_->find(target, name))
        state_->cancel(timer);
}

void Scheduler::cancelAll(Trackable* target)
{
    state_->cancelAll(target);
}

void Scheduler::forget(Trackable* target)
{
    state_->cancelAll(target);
}

bool Scheduler::isScheduled(const Trackable* target, const std::string& name) const
{
    return state_->find(target, name);
}

bool Scheduler::holdNew(bool hold)
{
    return std::exchange(state_->holding, hold);
}

void Scheduler::update(float dt)
{
    State& s = *state_;
    s.updating = true;
    const std::size_t count = s.timers.size(); // those added meanwhile wait for the next frame
    for (std::size_t i = 0; i < count; ++i) {
        Timer& timer = *s.timers[i];
        // Uses up this update without counting dt, even when the target is asleep.
        if (timer.fresh) {
            timer.fresh = false;
            continue;
        }
        if (timer.cancelled || !timer.link->isAwake())
            continue;
        timer.elapsed += dt;
        if (timer.elapsed >= timer.due)
            s.run(timer);
    }
    // The update they had to wait out ends here, so they count time from the very next one instead
    // of skipping that as well.
    for (std::size_t i = count; i < s.timers.size(); ++i)
        s.timers[i]->fresh = false;
    s.holding = s.updating = false;
    s.tidy();
}

Scheduler::Scheduler()
    : state_(new State)
{
}

Scheduler& scheduler()
{
    // Never destroyed, so destructors of static objects can still reach it while the program ends.
    static auto& it = *new Scheduler;
    return it;
}

void Scheduler::reset()
{
    *state_ = State{};
}

void resetScheduler()
{
    scheduler().reset();
}

} // namespace engine
