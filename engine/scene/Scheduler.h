// Timers, known by (target, name). They never keep their target alive and die with it.
#pragma once

#include "engine/base/Object.h"

#include <functional>
#include <string>

namespace engine {

class Scheduler {
public:
    using Callback = std::function<void(float dt)>;

    // Interval 0: each frame. An existing name gets the new interval and callback and keeps its elapsed time.
    void every(Trackable* target, const std::string& name, float interval, Callback callback);
    void once(Trackable* target, const std::string& name, float delay, Callback callback); // an existing one starts anew
    // The first run comes after `delay`, then `repeat` more.
    void times(Trackable* target, const std::string& name, float interval, float delay, unsigned repeat, Callback callback);
    void cancel(Trackable* target, const std::string& name);
    void cancelAll(Trackable* target);
    bool isScheduled(const Trackable* target, const std::string& name) const;

    void update(float dt);

    // Timers scheduled from now until the next update wait for the one after it. Returns what held before.
    bool holdNew(bool hold = true);
    void forget(Trackable* target);
    void reset();

    struct State;

private:
    friend Scheduler& scheduler();
    Scheduler();
    State* state_;
};

Scheduler& scheduler();

} // namespace engine
