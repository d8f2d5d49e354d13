// Named notices between parts that do not know each other.
#pragma once

#include "engine/base/Object.h"

#include <functional>
#include <string>

namespace engine {

class NotificationCenter {
public:
    using Callback = std::function<void(Object* object)>;

    // One observer for each (target, name): a second one takes the place of the first.
    void observe(Trackable* target, const std::string& name, Callback callback);
    void unobserve(Trackable* target, const std::string& name);
    void unobserveAll(Trackable* target);
    int post(const std::string& name, Object* object = nullptr); // how many were called
    void forget(Trackable* target);
    void reset();

    struct State;

private:
    friend NotificationCenter& notifications();
    NotificationCenter();
    State* state_;
};

NotificationCenter& notifications();

} // namespace engine
